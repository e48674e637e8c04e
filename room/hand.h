// What a player does with a pad, and the pad's report of it.
#pragma once
#include "console/panel.h"

// In the order of the report's bits, from byte 3 up.
enum Button {
    kL2,
    kR2,
    kL1,
    kR1,
    kTriangle,
    kCircle,
    kCross,
    kSquare,
    kSelect,
    kL3,
    kR3,
    kStart,
    kUp,
    kRight,
    kDown,
    kLeft,
    kButtons
};
enum Stick { kRightX, kRightY, kLeftX, kLeftY, kSticks };

struct Hand {
    float button[kButtons] = {}; // how hard, 0 to 1
    float stick[kSticks] = {};   // -1 to 1; y is down

    bool operator==(const Hand &) const = default;
};

void write_report(const Hand &hand, PadReport &report);
