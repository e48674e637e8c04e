// A machine is one record, with all that belongs to it. Its file is read only where a table is made from the
// records, so that a change of a number compiles a few files.
#pragma once
#include "disc/files.h"
#include "prg/gm/machines/looks.h"
#include "prg/gm/unit_types.h"
#include <span>

// The types of a machine are its paints, and what it holds.
struct TYPE {
    WZ_TYPE type;
    const char *name;    // of its files
    uint32_t first_file; // motions; patterns, model and texture set follow
    WZ_ARMS far, fix, special;
};

constexpr float kHeavy = 1.f / 3, kMedium = kWzMediumArmour, kLight = 0.53f; // armour

struct MACHINE {
    WZ_MACHINE body; // its muzzles are the weapons'
    WZ_SIDE side;
    WZ_MELEE melee;
    float armour;
    std::span<const TYPE> types;
    std::span<const WEAPON> weapons;
};
