// What the two files of moves share: moves.cpp has the gaits and all else, blows.cpp close combat.
#pragma once
#include "disc/motion/walker.h"

// How a machine hangs in the air.
Pose airborne(const Manner &manner);

// The motions of all blows that the machine has, and their patterns.
std::vector<Motion> blows(const Manner &manner, Size size);
std::vector<Pattern> blow_patterns(const Manner &manner);
