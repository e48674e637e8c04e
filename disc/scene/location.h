// A stage's field as the director needs it, in the screenplays' units, but with y counted from the sea.
#pragma once
#include "disc/field/scenery.h"
#include "disc/make/recipe.h"
#include "disc/motion/body.h"
#include "disc/shape/solid.h"

class Location {
public:
    explicit Location(int stage);
    Vec over_ground(Vec place) const;     // from a screenplay's place
    bool is_free(Vec from, Vec to) const; // of ground, water and map objects

private:
    Scenery scenery;
};

// What another recipe has made, by its path in the disc's build folder.
Bytes made_file(const std::string &path);

// Turned about y, from north to east.
Vec headed(Vec v, double degrees);
