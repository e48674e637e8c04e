// Stage 3: the base at night.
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
    {.light_col = {{0.46f, 0.6f, 0.91f}, {0.45f, 0.28f, 0.2f}},
     .light_amb = {0.23f, 0.25f, 0.33f},
     .pers = 60,
     .depth = 7500,
     .light_dir = {{-60, 20}, {55, 170}},
     .back_col = {0, 0, 0},
     .fog_nf = {0, 7000},
     .fog_col = {10, 5, 0},
     .sky = {.type = kSkyBand, .height = -5600, .deg = -70, .loop = 2, .dy = 3, .depth = 8100}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 7000, .x_max = 32000, .z_min = 7000, .z_max = 42000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr int kWatched[] = {168, 84}; // The hangar, and the carrier in it.
constexpr FIELD kField = {
    .plates_x = 60,
    .plates_z = 75,
    .area_cell = 640,
    .areas_x = 61,
    .areas_z = 75,
    .building_models = 173,
    .explored = 3750,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .watched = kWatched,
    .shadow = kShadowOnFieldUnits,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"フーヴ", "XAA", kTypeHuv, kVorxUnit},
    {"ルクス", "YCA", kTypeRux, kVorxUnit},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .bombs_seek = kSeekMachines | kSeekObjects,
    .bomber = kBomberTwoPhases,
};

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

constexpr SCENE_ACTOR kE31Actors[] = {
    {0, {FILE_E31TAVC1_CRA, FILE_E31TAVC2_CRA, FILE_E31TAVC3_CRA}},
    {4, {FILE_E31YUB_CRA}},
    {5, {FILE_E31YW21_CRA}},
    {6, {FILE_E31YW22_CRA}},
};
constexpr SCENE_ACTOR kE32Actors[] = {
    {4, {FILE_E32YUB_CRA}},
};
constexpr SCENE_ACTOR kE33Actors[] = {
    {0, {FILE_E33TAVC1_CRA, FILE_E33TAVC2_CRA, FILE_E33TAVC3_CRA}},
    {1, {FILE_E33JOW_CRA}},
    {2, {FILE_E33BUQ_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E31", ROW_START, 505, FILE_E31DMY_CRA, kE31Actors, {}, FILE_ST03SC01_XTS, FILE_ST030101_CUT, 1},
    {"E32", ROW_FIRST_TURN, 504, FILE_E32DMY_CRA, kE32Actors, {}, FILE_ST03SC02_XTS, FILE_ST030201_CUT, 3},
    {"E33", ROW_WON, 503, FILE_E33DMY_CRA, kE33Actors},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .kill_total = KILLS_ADDED, .lights = {-1.0471976f, 0.34906587f, {0.6f, 1.2f, 3}, {0.01f, 0.05f, 0.13f}}};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL3_XTS, film_bit(FILE_MOVIE03_PSS)}},
};

} // namespace

constexpr STAGE kStage03 = {3, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
