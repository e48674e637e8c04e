// The 41 types of unit: their files, their arms, and how they stand up to fire. The disc's recipes
// read this table too. Lengths are world units.
#pragma once
#include "prg/gm/machines.h"
#include <algorithm>
#include <array>
#include <cstdint>
#include <initializer_list>

// clang-format off
enum WZ_TYPE {
    kWzTAVA1, kWzTAVA2, kWzTAVA3, kWzTAVC1, kWzTAVC2, kWzTAVC3, kWzTAVD1, kWzTAVE1, kWzTAVF1, kWzTAVG1,
    kWzJOWB1, kWzJOWC1, kWzBUQB1, kWzBUQC1, kWzZN_A1, kWzZN_B1, kWzYUBA1, kWzYUBA2, kWzYW2A1, kWzYW2B1,
    kWzYW2C1, kWzYW2C3, kWzYW2D1, kWzYW2D2, kWzPUXA1, kWzVEQA1, kWzVEQB1, kWzVEQC1, kWzYW1A1, kWzKUXA1,
    kWzJIPA1, kWzWUFA1, kWzFIKA1, kWzQOVA1, kWzHEBA1, kWzDWIA1, kWzQU1A1, kWzHUWA1, kWzXO1A1, kWzJE2A1,
    kWzYAZA1, kWzTypes
};
// clang-format on

enum WZ_SIDE { kSideQuir, kSideVorx };
// Missions are compiled with it. The machines' records know it too, and machines/tables.cpp compares.
constexpr WZ_SIDE GmWzSide(int type) {
    return type <= kWzZN_B1 || (type >= kWzQU1A1 && type <= kWzJE2A1) ? kSideQuir : kSideVorx;
}
enum WZ_MELEE { kMeleeSaber, kMeleeHeat, kMeleeArm, kMeleeBody };

// What a weapon slot holds: one or more guns, each a weapon id or the kind of a thrown weapon.
struct WZ_ARMS {
    enum HOW {
        kTogether,  // all guns fire at once
        kBothHands, // one gun, and its mirror image in the other hand
        kInTurn,    // one gun at a press
    };
    std::array<int16_t, 6> kind = {};
    int kinds = 0;
    HOW how = kTogether;

    constexpr WZ_ARMS() = default;
    constexpr WZ_ARMS(std::initializer_list<int16_t> guns, HOW fired = kTogether) : how(fired) {
        for (const int16_t gun : guns)
            kind[size_t(kinds++)] = gun;
    }
    constexpr const int16_t *begin() const { return kind.data(); }
    constexpr const int16_t *end() const { return kind.data() + kinds; }
    constexpr bool has(int gun) const { return std::find(begin(), end(), gun) != end(); }
};

// Places in _WZ_INFO::fileno.
enum { kWzFileXts, kWzFilePx3, kWzFileCra, kWzFilePtn };

// The part of a hit's damage that gets through. Machines with heavier armour have this against blades.
constexpr float kWzMediumArmour = 0.4f;

struct _WZ_INFO {
    const char *name; // of its files
    uint32_t wzid;    // bits 0-7 model, 8-15 the name's digit less 1, 16-23 its letter
    std::array<uint32_t, 4> fileno;
    const WZ_MACHINE *machine; // its body and its speed
    int belong;                // WZ_SIDE
    WZ_ARMS far, fix, special;
    WZ_MELEE melee;
    float armour; // the part of a blow's damage that gets through

    int64_t life = 1000;
    std::array<int64_t, 4> durability = {400, 400, 400, 600}; // by WZ_BREAKABLE
    int vernier_use = 9, vernier_use_hover = 6;               // heat of a frame of climbing, of level flight
    int vernier_use_step = 180;                               // and of a step or a dash
    float bns_range = 4000;
    float radar_near = 5000, radar_far = 10000;
    float cam_radius = 420;
    std::array<int, 2> crd_foot = {WZJ_FOOT_R, WZJ_FOOT_L};
};

extern const std::array<_WZ_INFO, kWzTypes> GmWzInfo;

// -1: no type has this id.
inline int GmGetWzTypeFromWzID(uint32_t wzid) {
    for (int type = 0; type < kWzTypes; type++)
        if (GmWzInfo[type].wzid == wzid)
            return type;
    return -1;
}

// These can carry missiles on their feet.
constexpr bool GmWzHasFootMissiles(int wztype) {
    return wztype >= kWzYUBA1 && wztype <= kWzYW2D2;
}
