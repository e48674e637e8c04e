// Stage 9: the mountain.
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
    {.light_col = {{1.12f, 1.21f, 1.15f}, {0.4f, 0.6f, 0.75f}},
     .light_amb = {0.42f, 0.47f, 0.35f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-40, 120}, {60, 180}},
     .back_col = {30, 27, 15},
     .fog_nf = {1800, 9000},
     .fog_col = {30, 27, 15},
     .sky = {.type = kSkyCeiling, .height = 10000, .deg = 12, .loop = 3, .dy = 1, .depth = 8000}},
};
constexpr ISH_AREA kGateBoxes[] = {
    {.limit_max = 1480, .x_min = 10460, .x_max = 13230, .z_min = 3700, .z_max = 15000},
};
constexpr ISH_AREA kHallBoxes[] = {
    {.limit_max = 1480, .x_min = 10460, .x_max = 13230, .z_min = 3700, .z_max = 15000},
    {.limit_max = 1480, .x_min = 4000, .x_max = 33000, .z_min = 13030, .z_max = 30000},
};
constexpr ISH_AREA kCorridorBoxes[] = {
    {.limit_max = -800, .x_min = 41760, .x_max = 42740, .z_min = 42300, .z_max = 57000},
};
constexpr ISH_AREA kMachineHallBoxes[] = {
    {.limit_max = 1480, .x_min = 28000, .x_max = 51000, .z_min = 23000, .z_max = 40700},
    {.limit_max = 1480, .x_min = 39000, .x_max = 60000, .z_min = 19000, .z_max = 29000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kGateBoxes, kHallBoxes, kCorridorBoxes, kMachineHallBoxes};
constexpr ISH_WATER kWater[] = {{125, 0.001f, 0.001f}};
constexpr FIELD kField = {
    .plates_x = 98,
    .plates_z = 96,
    .area_cell = 640,
    .areas_x = 98,
    .areas_z = 96,
    .building_models = 134,
    .explored = 10000,
    .ish_stage_env = kEnvironment,
    .has_sky = false,
    .ish_area_work_tbl = kAreaSets,
    .has_warning_zone = false,
    .water = kWater,
    .camera_over_water = true,
    .db_shadow = {128, 128, 128, 20, {2, 0, 0, 1}},
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"キヴ戦車", "XBD", kTypeQiv, kQuirUnit},
    {"ヌビコオレンジ", "XCB", kTypeCar, kCivilian},
    {"ヌビコアオ", "XCZ", kTypeCar, kCivilian},
    {"軍車", "XCK", kTypeCar, kCivilian},
    {"人", "XDA", kTypePerson, kCivilian},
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

constexpr STAGE kStage09 = {9, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
