// Stage 4: the landing.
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
    {.light_col = {{0.58f, 0.58f, 0.65f}, {0.25f, 0.17f, 0.15f}},
     .light_amb = {0.28f, 0.32f, 0.41f},
     .pers = 60,
     .depth = 13000,
     .light_dir = {{-50, -20}, {60, 30}},
     .back_col = {192, 199, 205},
     .fog_nf = {4000, 13000},
     .fog_col = {140, 166, 188},
     .sky = {.type = kSkyBand, .height = -5500, .deg = -80, .loop = 3, .dy = 3.2f, .depth = 9000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 10000, .x_max = 36000, .z_min = 10000, .z_max = 45500},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr ISH_WATER kWater[] = {{43, 0.001f, 0.001f}, {44, 0.001f, 0.001f}};
constexpr int kWatched[] = {11}; // The fort.
constexpr FIELD kField = {
    .plates_x = 70,
    .plates_z = 87,
    .area_cell = 1280,
    .areas_x = 41,
    .areas_z = 44,
    .building_models = 52,
    .explored = 13000,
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
    {"ヨズ", "XAC", kTypeYoz, kVorxUnit},
    {"ヴクス", "XAD", kTypeVux, kVorxUnit},
    {"ペルヴォロトップ", "XAE", kTypeZuv, kVorxUnit},
    {"ペルヴォロアタック", "XBC", kTypeSov, kVorxUnit},
    {"固定砲台Ａ", "XCN", kTypeFba, kVorxUnit},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .scouts_aim_for = kTypeFba,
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

constexpr SCENE_ACTOR kE41Actors[] = {
    {0, {FILE_E41TAVC1_CRA, FILE_E41TAVC2_CRA, FILE_E41TAVC3_CRA}},
    {1, {FILE_E41JOW_CRA}},
    {2, {FILE_E41BUQ_CRA}},
};
constexpr SCENE_ACTOR kE42Actors[] = {
    {0, {FILE_E42TAVC1_CRA, FILE_E42TAVC2_CRA, FILE_E42TAVC3_CRA}},
    {4, {FILE_E42VEQ_CRA}},
};
constexpr SCENE_ACTOR kE43Actors[] = {
    {0, {FILE_E43TAVC1_CRA, FILE_E43TAVC2_CRA, FILE_E43TAVC3_CRA}},
    {1, {FILE_E43JOW_CRA}},
    {2, {FILE_E43BUQ_CRA}},
    {4, {FILE_E43VEQ_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E41", ROW_START, 508, FILE_E41DMY_CRA, kE41Actors},
    {"E42", ROW_FIRST_TURN, 507, FILE_E42DMY_CRA, kE42Actors, {}, FILE_ST04SC02_XTS, FILE_ST040201_CUT, 1},
    {"E43", ROW_WON, 506, FILE_E43DMY_CRA, kE43Actors, {}, FILE_ST04SC03_XTS, FILE_ST040301_CUT, 2},
};
constexpr FLOW kFlow = {.kill_total = KILLS_ADDED, .models_unlocked = VIEW_YW1};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL4_XTS, film_bit(FILE_MOVIE04_PSS)}},
};

} // namespace

constexpr STAGE kStage04 = {4, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
