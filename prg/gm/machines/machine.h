// A machine is one record, with all that belongs to it. Its file is read only where a table is made from the
// records, so that a change of a number compiles a few files.
#pragma once
#include "disc/files.h"
#include "prg/gm/machines/looks.h"
#include "prg/gm/unit_types.h"
#include <span>

// What a machine holds.
struct ARMS {
    WZ_ARMS far, fix, special;
};
constexpr WZ_ARMS in_both_hands(int16_t gun) {
    return WZ_ARMS({gun}, WZ_ARMS::kBothHands);
}
constexpr WZ_ARMS in_turn(int16_t first, int16_t then) {
    return WZ_ARMS({first, then}, WZ_ARMS::kInTurn);
}

// The types of a machine are its paints, and differ in what they hold. Four files of a type follow one
// another on the disc: motions, patterns, model, texture set.
struct TYPE {
    WZ_TYPE type;
    const char *name; // of its files
    uint32_t first_file;
    ARMS arms;
    uint32_t textures = 0; // a texture set that lies elsewhere
};
#define MACHINE_TYPE(name) kWz##name, #name, FILE_##name##_CRA

constexpr float kHeavy = 1.f / 3, kMedium = kWzMediumArmour, kLight = 0.53f; // armour

struct MACHINE {
    WZ_MACHINE body; // its muzzles are the weapons'
    WZ_SIDE side;
    WZ_MELEE melee;
    float armour;
    std::span<const TYPE> types;
    std::span<const WEAPON> weapons;
};
