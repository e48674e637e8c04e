// A stage's field as cut-scenes and films need it. Places are in the game's units: x to the east, y upwards
// from the sea, z to the north.
#pragma once
#include "disc/field/scenery.h"
#include "disc/make/recipe.h"
#include "disc/motion/body.h"
#include "disc/shape/solid.h"
#include <optional>

class Location {
public:
    static const Location &of(int stage);

    double ground(double x, double z) const;      // Beyond the field's edge it is as high as there.
    Vec over_ground(Vec place) const;             // For a place whose y counts from the ground.
    std::optional<double> water(Vec place) const; // The height of its surface, where there is any.
    bool is_free(Vec from, Vec to) const;         // The line meets no ground, water or map object.

    Scenery scenery;

private:
    explicit Location(int stage);
    std::optional<double> meets(const Scenery::Piece &piece, Vec from,
                                Vec to) const; // By what part of the way.
};

// What another recipe has made, by its path in the disc's build folder.
Bytes made_file(const std::string &path);

// Turned about y, from north to east.
Vec headed(Vec v, double degrees);
double heading_of(Vec way);
