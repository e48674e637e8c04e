// Stage 8: the river lock.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The missions
// ------------

constexpr CAST kCast = {};
constexpr SCRIPT kScript = {};
constexpr CAST kAlternativeCast = {};
constexpr SCRIPT kAlternativeScript = {};

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {416, 416}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{0.83f, 0.8f, 0.75f}, {0.2f, 0.35f, 0.4f}},
     .light_amb = {0.37f, 0.37f, 0.33f},
     .pers = 60,
     .depth = 9000,
     .light_dir = {{-50, -150}, {80, 0}},
     .back_col = {90, 102, 124},
     .fog_nf = {0, 5500},
     .fog_col = {73, 95, 122},
     .sky = {.type = kSkyBand, .height = -3900, .deg = -70, .loop = 2, .dy = 2.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 8000, .x_max = 26000, .z_min = 8000, .z_max = 30000},
    {.limit_max = 3000, .x_min = 20000, .x_max = 32600, .z_min = 21700, .z_max = 30000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr ISH_WATER kWater[] = {{163, 0.001f, 0.002f}};
constexpr int kWatched[] = {128, 81}; // The carrier, and the lock.
constexpr FIELD kField = {
    .plates_x = 70,
    .plates_z = 57,
    .area_cell = 640,
    .areas_x = 70,
    .areas_z = 57,
    .building_models = 171,
    .explored = 9000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .water = kWater,
    .camera_over_water = true,
    .watched = kWatched,
    .db_shadow = kFaintShadow,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"バイク", "XCH", kTypeCar, kCivilian},
    {"ヌビコ", "XCB", kTypeCar, kCivilian},
    {"ミサイルランチ", "XCV", kTypeFbb, kQuirUnit},
    {"トリムジェット", "XAG", kTypeYud, kQuirUnit},
    {"Ｑ－ウイング", "XAJ", kTypeNuz, kQuirUnit},
    {"キヴ戦車", "XBD", kTypeQiv, kQuirUnit},
    {"風船", "XAN", kTypeBalloon, kCivilian},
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
constexpr SCORING kAlternativeScoring = {};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE81Actors[] = {
    {0, {FILE_E81TAVC1_CRA, FILE_E81TAVC2_CRA, FILE_E81TAVC3_CRA}},
    {1, {FILE_E81JOW_CRA}},
    {2, {FILE_E81BUQ_CRA}},
    {5, {FILE_E81FIK1_CRA}},
    {6, {FILE_E81FIK2_CRA}},
};
constexpr SCENE_ACTOR kE82Actors[] = {
    {0, {FILE_E82TAVC1_CRA, FILE_E82TAVC2_CRA, FILE_E82TAVC3_CRA}},
    {1, {FILE_E82JOW_CRA}},
    {2, {FILE_E82BUQ_CRA}},
    {5, {FILE_E82FIK1_CRA}},
    {6, {FILE_E82FIK2_CRA}},
};
constexpr SCENE_ACTOR kE83Actors[] = {
    {0, {FILE_E83TAVC1_CRA, FILE_E83TAVC2_CRA, FILE_E83TAVC3_CRA}},
    {2, {FILE_E83BUQ_CRA}},
    {4, {FILE_E83WUF_CRA}},
};
constexpr SCENE_ACTOR kE84Actors[] = {
    {0, {FILE_E84TAVC1_CRA, FILE_E84TAVC2_CRA, FILE_E84TAVC3_CRA}},
    {2, {FILE_E84BUQ_CRA}},
};
constexpr SCENE_ACTOR kE85Actors[] = {
    {0, {FILE_E85TAVC1_CRA, FILE_E85TAVC2_CRA, FILE_E85TAVC3_CRA}},
    {2, {FILE_E85BUQ_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E81", ROW_START, 524, FILE_E81DMY_CRA, kE81Actors},
    {"E82", ROW_OTHER_START, 525, FILE_E82DMY_CRA, kE82Actors},
    {"E83", ROW_FIRST_TURN, 523, FILE_E83DMY_CRA, kE83Actors, {}, FILE_ST08SC03_XTS, FILE_ST080301_CUT, 1},
    {"E84", ROW_WON, 521, FILE_E84DMY_CRA, kE84Actors, {}, FILE_ST08SC04_XTS, FILE_ST080401_CUT, 2},
    {"E85", ROW_WON_OTHERWISE, 522, FILE_E85DMY_CRA, kE85Actors, {}, FILE_ST08SC04_XTS, FILE_ST080401_CUT, 2},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .models_unlocked = VIEW_FIK | VIEW_WUF};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL8_XTS, film_bit(FILE_MOVIE08_PSS)}},
    {GLB_ALTERNATIVE, kAlternativeScript, kAlternativeCast, kAlternativeScoring, {FILE_JSUBTTL8_XTS, film_bit(FILE_MOVIE08_PSS), ROW_OTHER_START}},
};

} // namespace

constexpr STAGE kStage08 = {8, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
