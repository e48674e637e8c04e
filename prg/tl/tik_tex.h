// The pictures of OPENER's screens: how the texture sets call them, and where they stand. The programs and
// the disc's recipes share this table, so a picture is painted for its place.
#pragma once

struct IK_TextureINFO_tag {
    char bmpName[12];
    float x, y, z, w, h; // pixels from the top left corner
};

constexpr int kTitleTextures = 36; // from number 0 on
extern const IK_TextureINFO_tag ikstTexInfo[kTitleTextures];
