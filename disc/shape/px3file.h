// Writes model files from joints and triangles. prg/cmn/px3.h describes the file, and its coordinates.
#pragma once
#include "console/libvu0.h"
#include "disc/make/recipe.h"

struct Px3Corner {
    float x, y, z; // in the joint's space
    float nx, ny, nz;
    uint8_t rgba[4] = {128, 128, 128, 128}; // 128: the texture's own colour, solid
    float s = 0, t = 0;
};
struct Px3Triangle {
    Px3Corner corner[3];
    int image; // of the model's textures
    bool both_sides = false;
};
struct Px3Object {
    std::string name;
    int joint;
    std::vector<Px3Triangle> opaque, translucent; // the latter are drawn in this order
};
struct Px3Joint {
    std::string name;
    int parent; // -1: the model itself
    MATRIX place;
};
struct Px3Model {
    std::string name;
    std::vector<std::string> images; // keys in a texture set
    std::vector<Px3Joint> joints;
    std::vector<Px3Object> objects;
};

Bytes px3_file(const Px3Model &model);
