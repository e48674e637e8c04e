// The pictures of the memory-card dialogs: how the texture set calls them, and where they stand. The dialogs
// and the disc's recipe share this table. A message lies in up to three pieces beside one another.
#pragma once

struct IK_MCTextureINFO_tag {
    char bmpName[12];
    float x, y, z, w, h; // pixels from the top left corner
};

constexpr int kMCTextures = 72;
extern const IK_MCTextureINFO_tag ikstMCTexInfo[kMCTextures];
