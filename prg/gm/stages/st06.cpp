// Stage 6: the landship.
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
    {.light_col = {{1.23f, 1.15f, 1.11f}, {0.5f, 0.5f, 0.5f}},
     .light_amb = {0.4f, 0.32f, 0.2f},
     .pers = 60,
     .depth = 13000,
     .light_dir = {{-52, 30}, {60, 180}},
     .back_col = {50, 91, 193},
     .fog_nf = {100, 13000},
     .fog_col = {130, 135, 120},
     .sky = {.type = kSkyBand, .height = -3200, .deg = -70, .loop = 2, .dy = 2, .depth = 9000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 4000, .x_min = 8000, .x_max = 32000, .z_min = 8000, .z_max = 40000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 64,
    .plates_z = 76,
    .area_cell = 1280,
    .areas_x = 32,
    .areas_z = 38,
    .building_models = 70,
    .explored = 13000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .shadow = kShadowOnFieldUnits,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"ペルヴォロトップ", "XAE", kTypeZuv, kVorxUnit},
    {"テルメク", "YGA", kTypeVok, kVorxUnit},
    {"ソルヴァーク", "YBE", kTypeFod, kQuirUnit},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .mothership_burns = false,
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

constexpr SCENE_ACTOR kE61Actors[] = {
    {0, {FILE_E61TAV_CRA}},
    {1, {FILE_E61JOW_CRA}},
    {2, {FILE_E61BUQ_CRA}},
    {4, {FILE_E61VEQ_CRA}},
    {5, {FILE_E61YW21_CRA}},
    {6, {FILE_E61YW22_CRA}},
};
constexpr SCENE_ACTOR kE63Actors[] = {
    {0, {FILE_E63TAV_CRA}},
    {4, {FILE_E63VEQ_CRA}},
};
constexpr SCENE_ACTOR kE64Actors[] = {
    {0, {FILE_E64TAV_CRA}},
};
constexpr SCENE_ACTOR kE65Actors[] = {
    {0, {FILE_E65TAV_CRA}},
    {4, {FILE_E65VEQ_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E61", ROW_START, 516, FILE_E61DMY_CRA, kE61Actors},
    {"E62", ROW_FIRST_TURN, 514, FILE_E62DMY_CRA, {}},
    {"E63", ROW_SECOND_TURN, 515, FILE_E63DMY_CRA, kE63Actors, {}, FILE_ST06SC03_XTS, FILE_ST060301_CUT, 2},
    {"E64", ROW_WON, 512, FILE_E64DMY_CRA, kE64Actors},
    {"E65", ROW_WON_OTHERWISE, 513, FILE_E65DMY_CRA, kE65Actors, {}, FILE_ST06SC03_XTS, FILE_ST060301_CUT, 2},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .fixed_unit = kWzTAVD1, .kill_total = KILLS_JUDGED, .models_unlocked = VIEW_VEQ};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL6_XTS, film_bit(FILE_MOVIE06_PSS)}},
};

} // namespace

constexpr STAGE kStage06 = {6, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
