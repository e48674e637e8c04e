// A role as one machine plays it: the motions of its battles, with a root that carries it over the field.
#pragma once
#include "disc/motion/crafile.h"
#include "disc/scene/location.h"
#include "disc/scene/screenplay.h"

constexpr int kSceneRate = 30; // frames a second

struct Spot {
    Vec at;
    double heading;
};

struct Acting {
    std::vector<Spot> way; // for each frame
    std::vector<Action> actions;
    Timeline events;
    std::vector<int> footfalls; // frames
};

// `type` is the name of the machine's files. The acting lasts at least so many frames.
Acting act(const Role &role, const std::string &type, const Location &location, int frames);

// A key in the game's space, where y points down.
inline DATA_LINEAR32_3 place_key(Vec at, int frame) {
    return {float(at.x), float(-at.y), float(at.z), float(frame)};
}
inline DATA_LINEAR32_3 heading_key(double degrees, int frame) {
    return {0, float(degrees), 0, float(frame)};
}
