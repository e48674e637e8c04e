// All music by stream: the pieces, each time in a key and at a pace of its own. Which piece it is, says the
// recipe in files.txt.
#pragma once
#include "disc/recipe.h"

struct Version {
    int stream;
    int key; // semitones away from the key in which the piece is written
    double tempo;
};

constexpr Version kVersions[] = {
    // The title
    {81, 0, 88},
    {78, -2, 80},
    {83, 3, 92},
    {92, -5, 84},
    {99, 2, 96},
    // Menus; 87 where VORX plans
    {84, 0, 94},
    {87, -3, 86},
    {86, 2, 98},
    {93, -5, 82},
    {101, 5, 90},
    // The cold front
    {79, 0, 140},
    {82, -2, 146},
    {90, 1, 150},
    {91, -4, 136},
    {96, 3, 144},
    {98, 3, 152},
    {102, -3, 154},
    {103, -1, 142},
    // The warm front
    {85, 0, 126},
    {80, -3, 118},
    {88, 2, 132},
    {89, 5, 124},
    {97, 1, 120},
    {100, -1, 130},
    {104, -2, 122},
    {105, 4, 128},
    {106, 3, 138},
    {107, -4, 116},
};

inline const Version &version(const std::string &name) {
    const int stream = std::stoi(name.substr(1));
    for (const Version &v : kVersions)
        if (v.stream == stream)
            return v;
    refuse("disc/sound/versions.h doesn't know it");
}
