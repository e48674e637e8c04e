// The tables of bodies and types, which the game and the disc's recipes read.
#include "prg/gm/machines/records.h"

namespace {

constexpr WZ_MUZZLE kRight = {WZJ_GUN_R}, kLeft = {WZJ_GUN_L}, kBoth = {WZJ_GUN_R, WZJ_GUN_L},
                    kVulcan = {WZJ_VULCAN, WZJ_VULCAN}, kMount = {WZJ_MOUNT},
                    kPair = {WZJ_MOUNT_2, WZJ_MOUNT_2};

// The balls are top, chest, belly, hips; shoulder, elbow, forearm; thigh, shin, foot.
// clang-format off
constexpr WZ_MACHINE kOtherBodies[] = {
    {WZM_TAV, "TAV", WZG_LEGS, 11, 145, {kRight, kRight, kRight, kRight, kVulcan, kRight}, {9, 11, 13, 15, 17, -1},
     {{-33, 2, 14}, {-16, 0, 24}, {0, 3, 21}, {4, -1, 14}, {-3, 0, 19}, {-4, 0, 15}, {18, 0, 20}, {17, 0, 19}, {14, 0, 25}, {-8, -5, 14}}},
    {WZM_JOW, "JOW", WZG_LEGS, 9, 136, {kRight, kVulcan, kMount}, {21, 24, 26, -1, -1, -1},
     {{-37, 2, 14}, {-18, 2, 34}, {-1, 5, 31}, {4, -1, 18}, {-3, 0, 18}, {-4, 0, 15}, {26, -1, 27}, {14, 0, 16}, {11, -1, 21}, {-8, -6, 18}}},
    {WZM_BUQ, "BUQ", WZG_TRACKS, 6, 116, {kRight, kMount}, {55, -1, -1, -1, -1, -1},
     {{-33, 2, 14}, {-16, 2, 29}, {0, 4, 26}, {6, -12, 45}, {-3, 0, 15}, {-4, 0, 15}, {17, 0, 19}, {6, 28, 24}, {-6, -32, 22}, {-16, 0, 22}}},
    {WZM_ZN, "ZN_", WZG_LEGS, 9, 123, {kRight, kRight, kVulcan}, {9, 12, 13, 15, 17, -1},
     {{-27, 1, 14}, {-12, 3, 20}, {1, 5, 14}, {4, -1, 14}, {-3, 0, 14}, {-4, 0, 15}, {16, 0, 18}, {14, 0, 16}, {11, 0, 20}, {-8, -4, 14}}},
    {WZM_JE2, "JE2", WZG_LEGS, 11, 139, {kRight, kRight, kVulcan}, {17, 19, 21, 25, 26, -1},
     {{-30, 5, 14}, {-14, -8, 28}, {1, -2, 23}, {4, -1, 14}, {-3, 0, 15}, {-4, 0, 15}, {18, 0, 20}, {18, 0, 19}, {14, 0, 26}, {-8, -5, 14}}},
    {WZM_HUW, "HUW", WZG_LEGS, 9, 156, {kRight, kVulcan, kMount, kMount}, {9, 11, 14, -1, -1, 16},
     {{-34, 2, 14}, {-16, 4, 23}, {0, 5, 14}, {4, -1, 14}, {-3, 0, 14}, {-4, 0, 15}, {20, 0, 22}, {19, 0, 21}, {16, 0, 28}, {-8, -5, 14}}},
    {WZM_XO1, "XO1", WZG_LEGS, 11, 142, {kRight, kMount, kVulcan, kPair}, {7, 9, 11, 13, 16, -1},
     {{-32, 3, 14}, {-15, 1, 28}, {0, 4, 24}, {4, -1, 14}, {-3, 0, 14}, {-4, 0, 15}, {19, 1, 21}, {17, 0, 18}, {13, 0, 24}, {-8, -5, 15}}},
    {WZM_QU1, "QU1", WZG_LEGS, 11, 148, {kRight, kVulcan, kMount}, {11, 13, 16, 19, 20, 22},
     {{-33, 3, 14}, {-16, 2, 24}, {0, 4, 21}, {4, -1, 14}, {-4, 0, 19}, {-4, 0, 15}, {18, 0, 20}, {18, 0, 20}, {14, 0, 26}, {-8, -5, 14}}},
    {WZM_YW1, "YW1", WZG_LEGS, 7.5f, 141, {kRight, kRight, kLeft, kLeft}, {20, 26, 32, -1, -1, -1},
     {{-62, 0, 17}, {-34, -1, 31}, {-8, 0, 28}, {0, 0, 23}, {0, 0, 15}, {-4, 0, 15}, {28, 0, 20}, {12, 0, 16}, {9, 0, 15}, {-10, 0, 16}}},
    {WZM_YUB, "YUB", WZG_LEGS, 9, 161, {kRight, kRight, kLeft, kRight, kRight}, {44, 26, 32, -1, -1, -1},
     {{-71, 0, 14}, {-39, 0, 38}, {-10, 0, 35}, {2, 0, 29}, {0, 0, 28}, {-4, 0, 15}, {29, 0, 20}, {14, 0, 16}, {10, 0, 20}, {-10, 0, 21}}},
    {WZM_PUX, "PUX", WZG_LEGS, 9, 144, {kRight, kRight, kVulcan}, {42, 24, 31, -1, -1, -1},
     {{-44, -3, 16}, {-24, -3, 32}, {-4, -3, 30}, {0, 0, 22}, {0, 0, 17}, {-4, 0, 15}, {28, 0, 20}, {17, 0, 19}, {15, 0, 17}, {-10, 0, 15}}},
    {WZM_VEQ, "VEQ", WZG_LEGS, 9, 119, {kRight, kLeft, kLeft}, {7, 9, 11, 14, 16, -1},
     {{-34, 0, 24}, {-18, 0, 53}, {-3, 0, 45}, {0, 0, 32}, {0, 0, 16}, {-4, 0, 15}, {27, -8, 19}, {14, 0, 16}, {11, 0, 14}, {-10, 0, 25}}},
    {WZM_KUX, "KUX", WZG_HOVER, 7.5f, 122, {kRight, kRight, kMount}, {18, 21, 23, -1, -1, -1},
     {{-45, -2, 20}, {-25, 0, 40}, {-5, 0, 36}, {23, 0, 56}, {0, 0, 32}, {-4, 0, 15}, {26, 0, 19}, {10, 0, 24}, {6, 0, 30}, {-12, 0, 32}}},
    {WZM_FIK, "FIK", WZG_LEGS, 7.5f, 145, {kBoth, kBoth, kPair}, {13, 15, 17, 19, 21, 23},
     {{-68, -22, 14}, {-38, -4, 46}, {-10, -4, 44}, {1, 0, 28}, {0, 0, 18}, {-6, 0, 20}, {38, 0, 22}, {11, 0, 16}, {7, 0, 16}, {-10, 0, 22}}},
    {WZM_WUF, "WUF", WZG_LEGS, 7.5f, 155, {kBoth, kBoth, kMount}, {7, 9, 12, 14, 16, 18},
     {{-73, 0, 14}, {-41, 0, 39}, {-11, 0, 40}, {2, 0, 29}, {0, 0, 18}, {-4, 0, 15}, {23, 0, 16}, {11, 0, 16}, {10, 0, 19}, {-10, 0, 21}}},
    {WZM_JIP, "JIP", WZG_LEGS, 9, 169, {kBoth, kBoth, kMount}, {7, 9, 12, 14, 16, 18},
     {{-73, 0, 14}, {-41, 0, 39}, {-11, 0, 40}, {1, 0, 28}, {0, 0, 18}, {-4, 0, 15}, {24, 0, 17}, {14, 0, 16}, {13, 0, 19}, {-10, 0, 18}}},
    {WZM_QOV, "QOV", WZG_LEGS, 7.5f, 144, {kRight, kVulcan, kLeft}, {15, 17, 19, -1, -1, 21},
     {{-53, 1, 18}, {-29, 0, 35}, {-6, 0, 30}, {0, 0, 23}, {0, 0, 21}, {-6, 0, 20}, {34, 0, 22}, {15, 0, 16}, {12, 0, 15}, {-10, 0, 15}}},
    {WZM_DWI, "DWI", WZG_LEGS, 7.5f, 161, {kBoth, kBoth, kPair}, {37, 38, 40, 42, 44, 46},
     {{-62, -5, 19}, {-34, -1, 36}, {-8, 0, 33}, {0, 0, 21}, {0, 0, 14}, {-6, 0, 20}, {46, 0, 22}, {16, 0, 18}, {14, 0, 16}, {-10, 0, 14}}},
};
// What the display calls the other machines, and their numbers in the extra mode.
constexpr struct { WZ_MODEL model; EXTRA_UNIT extra; WZ_SHOWN shown; } kOthersShown[] = {
    {WZM_TAV, EX_TAV, {NAME::tav_st, "tav", "name_qv34"}},
    {WZM_JOW, EX_JOW, {NAME::jow_st, "jow", "name_qv33"}},
    {WZM_BUQ, EX_BUQ, {NAME::buq_st, "buq", "name_qv31"}},
    {WZM_ZN, EX_ZN, {NAME::zn_st, "zn", "name_jvq62"}},
    {WZM_YUB, EX_YUB, {NAME::yub_st, "dx13s", "name_dx13s"}},
    {WZM_PUX, EX_PUX, {NAME::pux_st, "dx13fs", "name_dx13fs", true}},
    {WZM_VEQ, EX_VEQ, {NAME::veq_st, "dx14", "name_dx14b", true}},
    {WZM_YW1, EX_YW1, {NAME::yw1_st, "dx12", "name_dx12"}},
    {WZM_KUX, EX_KUX, {NAME::kux_st, "dx16", "name_dx16", true}},
    {WZM_JIP, EX_JIP, {NAME::jip_st, "dxk44", "name_dxk44s"}},
    {WZM_WUF, EX_WUF, {NAME::wuf_st, "dxk44", "name_dxk44"}},
    {WZM_FIK, EX_FIK, {NAME::fik_st, "dxk40", "name_dxk40"}},
    {WZM_QOV, EX_QOV, {NAME::qov_st, "dxk41", "name_dxk41"}},
    {WZM_DWI, EX_DWI, {NAME::dwi_st, "dxk40c", "name_dxk40c"}},
    {WZM_QU1, EX_QU1, {NAME::qu1_st, "qu1", "name_qv34qu1"}},
    {WZM_HUW, EX_HUW, {NAME::huw_st, "qv35g", "name_qv35g"}},
    {WZM_XO1, EX_XO1, {NAME::xo1_st, "xo1", "name_qv35xo1"}},
    {WZM_JE2, EX_JE2, {NAME::je2_st, "znsp", "name_jvq62sp"}},
};
// clang-format on

constexpr std::array<WZ_MACHINE, kMachines> all_bodies() {
    std::array<WZ_MACHINE, kMachines> bodies = {};
    size_t row = 0;
    for (const WZ_MACHINE &other : kOtherBodies) {
        WZ_MACHINE &body = bodies.at(row++) = other;
        for (const auto &[model, extra, shown] : kOthersShown)
            if (model == body.model)
                body.extra = extra, body.shown = shown;
    }
    for (const MACHINE *machine : kRecords) {
        WZ_MACHINE &body = bodies.at(row++) = machine->body;
        for (const WEAPON &weapon : machine->weapons) {
            if (!weapon.trigger.reach || bool(weapon.shot.look) == (weapon.thrown != THROWN::nothing))
                throw "a weapon has no trigger, or doesn't either shoot or throw";
            body.muzzle[weapon.id % 100] = weapon.muzzle;
        }
    }
    if (row != kMachines)
        throw "a machine has no record";
    for (const WZ_MACHINE &body : bodies)
        if (!body.shown.icons)
            throw "the display doesn't know a machine";
    return bodies;
}

} // namespace

constexpr std::array<WZ_MACHINE, kMachines> kWzMachines = all_bodies();

namespace {

// A type's files follow one another on the disc: motions, patterns, model, texture set.
constexpr _WZ_INFO row(const char *name, uint32_t model, uint32_t first_file, int belong, WZ_ARMS far,
                       WZ_ARMS fix, WZ_ARMS special, WZ_MELEE melee, float armour, uint32_t xts_file = 0) {
    const uint32_t wzid = model | uint32_t(name[4] - '1') << 8 | uint32_t(name[3] - 'A') << 16;
    const std::array files = {xts_file ? xts_file : first_file + 3, first_file + 2, first_file,
                              first_file + 1};
    const WZ_MACHINE *const body = std::ranges::find(kWzMachines, WZ_MODEL(model), &WZ_MACHINE::model);
    _WZ_INFO info = {name, wzid, files, body, belong, far, fix, special, melee, armour};
    constexpr float kHeightsAway = 2.85f; // From there a tall machine is still seen down to its feet.
    info.cam_radius = std::max(info.cam_radius, kHeightsAway * info.machine->height);
    return info;
}
constexpr WZ_ARMS both(int16_t gun) {
    return WZ_ARMS({gun}, WZ_ARMS::kBothHands);
}
// clang-format off
constexpr _WZ_INFO kOtherTypes[] = {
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
    row("DWIA1", 21,   103, kSideVorx, both(1000), {1002},     both(1001),   kMeleeArm,   kMedium),
    row("QU1A1", 16,    95, kSideQuir, {500},      {501},      {502},        kMeleeSaber, kHeavy),
    row("HUWA1", 17,   135, kSideQuir, {400},      {401, 402}, {403},        kMeleeSaber, kMedium),
    row("XO1A1", 18,   211, kSideQuir, {1400},     {1402},     {1401, 1403}, kMeleeSaber, kMedium),
    row("JE2A1", 19,    91, kSideQuir, {1700},     {1702},     {1701},       kMeleeSaber, kMedium),
};
// clang-format on

// The records' types stand in their places, and the others fill the rest.
constexpr std::array<_WZ_INFO, kWzTypes> all_types() {
    std::array<_WZ_INFO, kWzTypes> types = {};
    for (const MACHINE *m : kRecords)
        for (const TYPE &type : m->types) {
            for (const WZ_ARMS *arms : {&type.far, &type.fix, &type.special})
                for (const int id : *arms)
                    if (std::ranges::find(m->weapons, id, &WEAPON::id) == m->weapons.end())
                        throw "a type holds a weapon that its machine doesn't have";
            types[type.type] = row(type.name, m->body.model, type.first_file, m->side, type.far, type.fix,
                                   type.special, m->melee, m->armour);
        }
    auto other = std::begin(kOtherTypes);
    for (_WZ_INFO &type : types)
        if (!type.name)
            type = *other++;
    for (int type = 0; type < kWzTypes; type++)
        if (types[type].belong != GmWzSide(type))
            throw "a type is on the wrong side";
    return types;
}

} // namespace

constexpr std::array<_WZ_INFO, kWzTypes> GmWzInfo = all_types();
