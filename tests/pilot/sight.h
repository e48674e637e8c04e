// What the pilot knows of the game. Everything here is a copy, and kReaction frames old when it gets it.
#pragma once
#include "prg/gm/gmvector.h"
#include "prg/gm/unit_work.h"
#include "tests/pilot/pilot.h"
#include <bitset>
#include <optional>

struct Enemy {
    const void *identity; // a machine's record, or a map object; outside sight.cpp it is only compared
    enum { kMachine, kFieldUnit, kBuilding, kMark } kind;
    VECTOR middle;
    float weight; // by the orders
    bool outside; // of the area
    bool after_me = false;
    VECTOR speed = {}; // These two are of machines.
    uint64_t status = 0;
    bool takes_lock = true;
};

// Something that may hurt: a shot on its way, a round that has yet to leave its barrel, or a blow.
struct Threat {
    enum { kFlies, kHomes, kToBeFired, kBlow } kind;
    VECTOR from;
    VECTOR way; // of one that flies
    float speed;
    int wait;    // frames until it is fired, or the blow falls
    float blast; // how far from the body it may pass and still hurt
    int pow;
    float led = 0; // the chance that it is aimed ahead of a machine that runs
};

// Where the pilot wants to go: to within `near` of the place, and into sight of the enemy if there is one.
struct Errand {
    VECTOR place;
    float near;
    const void *enemy = nullptr;
};

struct Sight {
    _CTRL_WZ self; // What its pointers lead to isn't part of the copy.
    const void *locked;
    float course; // the heading that the stick's up means
    bool has_wingmen;
    std::vector<Enemy> enemies;
    std::vector<Threat> threats;
    std::vector<VECTOR> wrecks; // that are about to blow up

    // The enemy that it had in mind, if nothing hid it; and how far ahead that one's wall is.
    const void *in_view;
    std::optional<float> wall;

    std::vector<VECTOR> way; // the next points of its errand
    static constexpr int kWays = 16;
    std::bitset<kWays> open; // the headings in which it can run for a step's length
    bool is_open(const VECTOR &direction) const {
        return open[size_t(std::lround(GmHeading(direction) / kHalfTurn * kWays / 2) + kWays) % kWays];
    }
};

void open_eyes(const Orders &orders);
// Once in each frame. It gives what was seen kReaction frames ago, or null in the first frames.
const Sight *look(const void *in_mind, const std::optional<Errand> &errand);
// The way is searched anew at the next look.
void forget_way();
