// Stage 2: the desert road.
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
    {.light_col = {{0.98f, 0.95f, 0.98f}, {0.41f, 0.3f, 0.1f}},
     .light_amb = {0.42f, 0.38f, 0.32f},
     .pers = 60,
     .depth = 15000,
     .light_dir = {{-48, 52}, {60, 180}},
     .back_col = {40, 73, 145},
     .fog_nf = {3800, 14000},
     .fog_col = {224, 208, 215},
     .sky = {.type = kSkyBand, .height = -4400, .deg = -80, .loop = 2, .dy = 2.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 5000, .x_max = 25000, .z_min = 38000, .z_max = 55000},
    {.limit_max = 5000, .x_min = 8500, .x_max = 20000, .z_min = 7000, .z_max = 40000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 47,
    .plates_z = 95,
    .area_cell = 1280,
    .areas_x = 24,
    .areas_z = 48,
    .building_models = 97,
    .explored = 15000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"フーヴ", "XAA", kTypeHuv, kVorxUnit},
    {"ベルノフーヴ", "XAB", kTypeHuv, kVorxUnit},
    {"ペルヴォロトップ", "XAE", kTypeZuv, kVorxUnit},
    {"ペルヴォロアタック", "XBC", kTypeSov, kVorxUnit},
    {"ソルヴァーク", "YBE", kTypeFod, kQuirUnit},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .hunters_seek = kSeekMachines | kSeekFieldUnits,
    .brake_by_target = true,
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

constexpr SCENE_ACTOR kE21Actors[] = {
    {0, {FILE_E21TAVC1_CRA, FILE_E21TAVC2_CRA, FILE_E21TAVC3_CRA}},
    {1, {FILE_E21JOW_CRA}},
    {2, {FILE_E21BUQ_CRA}},
};
constexpr SCENE_ACTOR kE23Actors[] = {
    {4, {FILE_E23PUX_CRA}},
    {6, {FILE_E23YW21_CRA}},
    {7, {FILE_E23YW22_CRA}},
};
constexpr SCENE_ACTOR kE24Actors[] = {
    {5, {FILE_E24YUB_CRA}},
};
constexpr SCENE_ACTOR kE25Actors[] = {
    {0, {FILE_E25TAVC1_CRA, FILE_E25TAVC2_CRA, FILE_E25TAVC3_CRA}},
    {5, {FILE_E25YUB_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E21", ROW_START, 502, FILE_E21DMY_CRA, kE21Actors},
    {"E22", ROW_FIRST_TURN, 499, FILE_E22DMY_CRA, {}, {}, FILE_ST02SC02_XTS, FILE_ST020201_CUT, 1},
    {"E23", ROW_SECOND_TURN, 500, FILE_E23DMY_CRA, kE23Actors, {}, FILE_ST02SC03_XTS, FILE_ST020301_CUT, 1},
    {"E24", ROW_THIRD_TURN, 501, FILE_E24DMY_CRA, kE24Actors, {}, FILE_ST02SC04_XTS, FILE_ST020401_CUT, 1},
    {"E25", ROW_WON, 498, FILE_E25DMY_CRA, kE25Actors, {}, FILE_ST02SC05_XTS, FILE_ST020501_CUT, 1},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .kill_total = KILLS_ADDED, .models_unlocked = VIEW_YUB};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL2_XTS, film_bit(FILE_MOVIE02_PSS)}},
};

} // namespace

constexpr STAGE kStage02 = {2, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
