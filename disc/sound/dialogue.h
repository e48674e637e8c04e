// What is said in a cut-scene: a line, or several people's, one after the other.
#pragma once
#include "disc/sound/kit.h"
#include "disc/sound/lines.h"
#include <span>

constexpr double kBetweenTurns = .35; // seconds

struct Dialogue {
    struct Turn {
        Speaker speaker;
        double from, to; // seconds
    };
    Wave wave;
    std::vector<Turn> turns;
};
Dialogue dialogue(std::span<const Line> lines);
