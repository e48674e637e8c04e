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

constexpr AI kAi = {.warning_voice = {416, 416}};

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

constexpr SCENE_ACTOR kE91Actors[] = {
    {0, {FILE_E91TAVA1_CRA, FILE_E91TAVA2_CRA, FILE_E91TAVA3_CRA}},
    {1, {FILE_E91JOW1_CRA}},
    {2, {FILE_E91JOW2_CRA}},
};
constexpr SCENE_ACTOR kE92Actors[] = {
    {0, {FILE_E92TAVA1_CRA, FILE_E92TAVA2_CRA, FILE_E92TAVA3_CRA}},
    {3, {FILE_E92ZN__CRA}},
    {4, {FILE_E92JIP_CRA}},
};
constexpr SCENE_ACTOR kE93Actors[] = {
    {4, {FILE_E93JIP_CRA}},
};
constexpr SCENE_ACTOR kE94Actors[] = {
    {0, {FILE_E94TAVA1_CRA, FILE_E94TAVA2_CRA, FILE_E94TAVA3_CRA}},
    {4, {FILE_E94JIP_CRA}},
    {5, {FILE_E94HEB_CRA}},
};
constexpr SCENE_ACTOR kE95Actors[] = {
    {0, {FILE_E95TAVA1_CRA, FILE_E95TAVA2_CRA, FILE_E95TAVA3_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E91", ROW_START, 530, FILE_E91DMY_CRA, kE91Actors, {}, FILE_ST09SC01_XTS, FILE_ST090101_CUT, 3},
    {"E92", ROW_FIRST_TURN, 527, FILE_E92DMY_CRA, kE92Actors, {}, FILE_ST09SC02_XTS, FILE_ST090201_CUT, 1},
    {"E93", ROW_SECOND_TURN, 528, FILE_E93DMY_CRA, kE93Actors, {}, FILE_ST09SC03_XTS, FILE_ST090301_CUT, 1},
    {"E94", ROW_THIRD_TURN, 529, FILE_E94DMY_CRA, kE94Actors, {}, FILE_ST09SC04_XTS, FILE_ST090401_CUT, 1},
    {"E95", ROW_WON, 526, FILE_E95DMY_CRA, kE95Actors, {}, FILE_ST09SC05_XTS, FILE_ST090501_CUT, 1},
};
constexpr FLOW kFlow = {.models_unlocked = VIEW_ZN | VIEW_JIP | VIEW_QOV | VIEW_HEB, .ending = true};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL9_XTS, film_bit(FILE_MOVIE09_PSS) | film_bit(FILE_MOVIE10_PSS) | film_bit(FILE_PREVIEW_PSS)}},
};

} // namespace

constexpr STAGE kStage09 = {9, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
