// Texture sets from paintings.
#pragma once
#include "disc/make/recipe.h"
#include "disc/paint/look.h"

struct Texture {
    std::string key;        // what the game asks for
    int bits;               // 4 or 8 with a table of colours; 16 or 24, whose pixels are solid or absent; 32
    Painting picture;       // sides: powers of two
    std::string table = {}; // pictures that name the same table share their colours; without a name, its own
    // Its table's colours are twice as opaque as they are painted, for a picture that the game shows faintly.
    bool strengthened = false;
};

// The texture set's file.
Bytes texture_set(const std::vector<Texture> &textures);
