// The pilot's feeling for its machine: where its own keys will have taken it, and what would hit it there.
#pragma once
#include "tests/pilot/sight.h"

// What its hands ask of the legs and the shield in one frame.
struct Move {
    VECTOR way = {}; // level, of length 1 or 0
    enum { kRuns, kSteps, kGuards, kFlies } gait = kRuns;
    float turn = 0;
};

// A rough likeness of its machine.
struct Body {
    explicit Body(const Sight &sight);
    void advance(const Move &move);
    bool can_step() const { return stepping == 0 && busy == 0 && !in_air && heat < too_hot; }

    VECTOR middle, speed, step_way;
    std::optional<VECTOR> faces; // what it is locked on
    float heading, run, step_rate;
    int heat, too_hot, step_heat;
    int stepping; // frames since a step began, from 1; or 0
    int guarded;  // frames
    int busy;     // frames until it takes keys again
    bool in_air;
};

// The damage to expect, before armour, if it makes this move from now on. `now` is kReaction frames on from
// the sight.
float harm_of(const Move &move, const Body &now, const Sight &sight);
