// A row of a program's picture table. Programs and the disc's recipes share these tables, so that a picture
// is painted for its place.
#pragma once

struct IK_TextureINFO_tag {
    char bmpName[12];    // how the texture sets call it; rows can share a picture
    float x, y, z, w, h; // pixels from the screen's top left corner; smaller z is nearer
};
