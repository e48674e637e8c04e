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
};

// Places in _WZ_INFO::fileno.
enum { kWzFileXts, kWzFilePx3, kWzFileCra, kWzFilePtn };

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

namespace wz_table {
// A type's files follow one another on the disc: motions, patterns, model, texture set.
constexpr _WZ_INFO row(const char *name, uint32_t model, uint32_t first_file, int belong, WZ_ARMS far,
                       WZ_ARMS fix, WZ_ARMS special, WZ_MELEE melee, float armour, uint32_t xts_file = 0) {
    const uint32_t wzid = model | uint32_t(name[4] - '1') << 8 | uint32_t(name[3] - 'A') << 16;
    const std::array files = {xts_file ? xts_file : first_file + 3, first_file + 2, first_file,
                              first_file + 1};
    _WZ_INFO info = {name, wzid, files, &GmWzMachine(wzid), belong, far, fix, special, melee, armour};
    constexpr float kHeightsAway = 2.85f; // From there a tall machine is still seen down to its feet.
    info.cam_radius = std::max(info.cam_radius, kHeightsAway * info.machine->height);
    return info;
}
constexpr WZ_ARMS both(int16_t gun) {
    return WZ_ARMS({gun}, WZ_ARMS::kBothHands);
}
constexpr float kHeavy = 1.f / 3, kMedium = 0.4f, kLight = 0.53f;

// clang-format off
inline constexpr _WZ_INFO GmWzInfo[] = {
    //  name     model file  side       far         fix         special       melee        armour
    row("TAVA1",  0,   139, kSideQuir, {0},        {4},        {1},          kMeleeSaber, kHeavy),
    row("TAVA2",  0,   143, kSideQuir, {2},        {4},        {3},          kMeleeSaber, kHeavy),
    row("TAVA3",  0,   147, kSideQuir, {5},        {4},        {5},          kMeleeSaber, kHeavy),
    row("TAVC1",  0,   151, kSideQuir, {0},        {4},        {1},          kMeleeSaber, kHeavy),
    row("TAVC2",  0,   155, kSideQuir, {2},        {4},        {3},          kMeleeSaber, kHeavy),
    row("TAVC3",  0,   159, kSideQuir, {5},        {4},        {5},          kMeleeSaber, kHeavy),
    row("TAVD1",  0,   163, kSideQuir, {0},        {4},        {1},          kMeleeSaber, kHeavy),
    row("TAVE1",  0,   167, kSideQuir, {0},        {4},        {1},          kMeleeSaber, kHeavy),
    row("TAVF1",  0,   171, kSideQuir, {0},        {4},        {1},          kMeleeSaber, kHeavy),
    row("TAVG1",  0,   175, kSideQuir, {0},        {4},        {1},          kMeleeSaber, kHeavy),
    row("JOWB1",  1,   187, kSideQuir, {300},      {301},      {302},        kMeleeArm,   kHeavy),
    row("JOWC1",  1,   191, kSideQuir, {300},      {301},      {302},        kMeleeArm,   kHeavy),
    row("BUQB1",  2,   123, kSideQuir, {1300},     {},         {1301},       kMeleeBody,  kHeavy),
    row("BUQC1",  2,   127, kSideQuir, {1300},     {},         {1301},       kMeleeBody,  kHeavy),
    row("ZN_A1", 15,   179, kSideQuir, {200},      {202},      {201},        kMeleeSaber, kMedium),
    row("ZN_B1", 15,   183, kSideQuir, {200},      {202},      {201},        kMeleeSaber, kMedium),
    row("YUBA1",  4,   199, kSideVorx, {1803},     {1802},     {1804},       kMeleeHeat,  kMedium),
    row("YUBA2",  4,   203, kSideVorx, {1800},     {1802},     {1801},       kMeleeHeat,  kMedium),
    row("YW2A1",  3,    59, kSideVorx, {100},      {104},      {103},        kMeleeHeat,  kLight),
    row("YW2B1",  3,    63, kSideVorx, {100},      {104},      {103},        kMeleeHeat,  kLight),
    row("YW2C1",  3,    67, kSideVorx, {100},      {104},      {103},        kMeleeHeat,  kLight),
    row("YW2C3",  3,    71, kSideVorx, {102},      {104},      {103},        kMeleeHeat,  kLight),
    row("YW2D1",  3,    75, kSideVorx, {100},      {104},      {103},        kMeleeHeat,  kLight),
    row("YW2D2",  3,    79, kSideVorx, {101},      {104},      {103},        kMeleeHeat,  kLight),
    row("PUXA1",  6,   107, kSideVorx, {2000},     {2002},     {2001},       kMeleeHeat,  kLight),
    row("VEQA1",  7,   111, kSideVorx, {700},      {701},      {702},        kMeleeHeat,  kMedium, 122),
    row("VEQB1",  7,   114, kSideVorx, {700},      {701},      {702},        kMeleeHeat,  kMedium),
    row("VEQC1",  7,   118, kSideVorx, {700},      {701},      {702},        kMeleeHeat,  kMedium),
    row("YW1A1", 14,    83, kSideVorx, {2100},     {{2102, 2103}, WZ_ARMS::kInTurn},
                                                               {2101},       kMeleeHeat,  kLight),
    row("KUXA1",  8,   195, kSideVorx, {600},      {602},      {601},        kMeleeHeat,  kMedium),
    row("JIPA1", 11,   207, kSideVorx, both(1900), {1902},     both(1901),   kMeleeArm,   kLight),
    row("WUFA1", 10,    87, kSideVorx, both(1100), {1102},     both(1101),   kMeleeArm,   kMedium),
    row("FIKA1",  9,   131, kSideVorx, both(1200), {1202},     both(1201),   kMeleeArm,   kMedium),
    row("QOVA1", 12,   215, kSideVorx, {1500},     {1501},     {1502},       kMeleeArm,   kMedium),
    row("HEBA1", 13,    55, kSideVorx, {1600},     {1601},     {1602, 1603, 1604, 1605, 1606, 1607},
                                                                             kMeleeBody,  kMedium),
    row("DWIA1", 21,   103, kSideVorx, both(1000), {1002},     both(1001),   kMeleeArm,   kMedium),
    row("QU1A1", 16,    95, kSideQuir, {500},      {501},      {502},        kMeleeSaber, kHeavy),
    row("HUWA1", 17,   135, kSideQuir, {400},      {401, 402}, {403},        kMeleeSaber, kMedium),
    row("XO1A1", 18,   211, kSideQuir, {1400},     {1402},     {1401, 1403}, kMeleeSaber, kMedium),
    row("JE2A1", 19,    91, kSideQuir, {1700},     {1702},     {1701},       kMeleeSaber, kMedium),
    row("YAZA1", 20,    99, kSideVorx, {2300},     {2301},     {2302},       kMeleeSaber, kMedium),
};
// clang-format on
} // namespace wz_table
using wz_table::GmWzInfo;
static_assert(std::size(GmWzInfo) == kWzTypes);

// -1: no type has this id.
constexpr int GmGetWzTypeFromWzID(uint32_t wzid) {
    for (int type = 0; type < kWzTypes; type++)
        if (GmWzInfo[type].wzid == wzid)
            return type;
    return -1;
}

// These can carry missiles on their feet.
constexpr bool GmWzHasFootMissiles(int wztype) {
    return wztype >= kWzYUBA1 && wztype <= kWzYW2D2;
}
