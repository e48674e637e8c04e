// Stage 1: the town.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The mission
// -----------

constexpr CAST kCast = {};
constexpr SCRIPT kScript = {};

// The pilots
// ----------

constexpr AI kAi = {};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{1.51f, 1.49f, 1.43f}, {0.15f, 0.22f, 0.15f}},
     .light_amb = {0.35f, 0.37f, 0.48f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-60, 0}, {80, -90}},
     .back_col = {214, 230, 248},
     .fog_nf = {5990, 10000},
     .fog_col = {214, 230, 248},
     .sky = {.type = kSkyBand, .height = -7000, .deg = -65, .loop = 2, .dy = 4, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 6000, .x_max = 20500, .z_min = 6000, .z_max = 26000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 41,
    .plates_z = 57,
    .area_cell = 640,
    .areas_x = 42,
    .areas_z = 57,
    .building_models = 102,
    .explored = 10000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"人", "XDA", kTypePerson, kCivilian},
    {"ヌビコ", "XCB", kTypeCar, kCivilian},
    {"有線ミサイ", "XBA", kTypeWmc, kQuirUnit},
    {"対ボグ", "XBB", kTypeWib, kQuirUnit},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {.mapunit_list = kMapUnits};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {};

// Radio, map and score
// --------------------

constexpr RADIO kRadio = {};
constexpr PAUSE_MAP kMap = {};
constexpr SCORING kScoring = {};

// Scenes and game flow
// --------------------

constexpr SCENE kScenes[1] = {};
constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring},
};

} // namespace

constexpr STAGE kStage01 = {1, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
