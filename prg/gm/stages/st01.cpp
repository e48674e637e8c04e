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

constexpr AI kAi = {.saber_only = true, .warning_voice = {421, 421}};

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

constexpr SCENE_ACTOR kE11Actors[] = {
    {0, {FILE_E11TAV_CRA}},
    {4, {FILE_E11YW21_CRA}},
    {5, {FILE_E11YW22_CRA}},
};
constexpr SCENE_ACTOR kE12Actors[] = {
    {4, {FILE_E12YW2_CRA}},
};
constexpr SCENE_ACTOR kE13Actors[] = {
    {0, {FILE_E13TAV_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E11", ROW_START, 497, FILE_E11DMY_CRA, kE11Actors, {}, FILE_ST01SC01_XTS, FILE_ST010101_CUT, 1},
    {"E12", ROW_FIRST_TURN, 496, FILE_E12DMY_CRA, kE12Actors, {}, FILE_ST01SC02_XTS, FILE_ST010201_CUT, 1},
    {"E13", ROW_WON, 495, FILE_E13DMY_CRA, kE13Actors},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .fixed_unit = kWzTAVC1, .kill_total = KILLS_STARTED, .lights = {-1.0471976f, 0, {1.8000001f, 1.6500001f, 4.59f}, {0.16f, 0.22f, 0.36f}, {90, 100, 120}}};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL1_XTS, film_bit(FILE_MOVIE01_PSS)}},
};

} // namespace

constexpr STAGE kStage01 = {1, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
