// Stage 7: the forest.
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
    {.light_col = {{0.43f, 0.57f, 0.88f}, {0.25f, 0.4f, 0.3f}},
     .light_amb = {0.22f, 0.27f, 0.35f},
     .pers = 60,
     .depth = 6500,
     .light_dir = {{-45, 27}, {70, 130}},
     .back_col = {0, 0, 0},
     .fog_nf = {500, 6500},
     .fog_col = {0, 0, 0},
     .sky = {.type = kSkyBand, .height = -6500, .deg = -70, .loop = 2, .dy = 4.6f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 7500, .x_max = 36000, .z_min = 6500, .z_max = 39000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr int kWatched[] = {59}; // The carrier.
constexpr FIELD kField = {
    .plates_x = 62,
    .plates_z = 70,
    .area_cell = 320,
    .areas_x = 124,
    .areas_z = 140,
    .building_models = 116,
    .explored = 3250,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .watched = kWatched,
    .shadow = kShadowOnGround,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"トリムジェット", "XAG", kTypeYud, kQuirUnit},
    {"Ｑ－ウイング", "XAJ", kTypeNuz, kQuirUnit},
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

constexpr SCENE_ACTOR kE71Actors[] = {
    {0, {FILE_E71TAVC1_CRA, FILE_E71TAVC2_CRA, FILE_E71TAVC3_CRA}},
    {1, {FILE_E71JOW_CRA}},
    {2, {FILE_E71BUQ_CRA}},
};
constexpr SCENE_ACTOR kE72Actors[] = {
    {0, {FILE_E72TAVC1_CRA, FILE_E72TAVC2_CRA, FILE_E72TAVC3_CRA}},
    {1, {FILE_E72JOW_CRA}},
    {2, {FILE_E72BUQ_CRA}},
};
constexpr SCENE_ACTOR kE73Actors[] = {
    {0, {FILE_E73TAVC1_CRA, FILE_E73TAVC2_CRA, FILE_E73TAVC3_CRA}},
    {4, {FILE_E73KUX1_CRA}},
    {5, {FILE_E73KUX2_CRA}},
    {6, {FILE_E73KUX3_CRA}},
};
constexpr SCENE_ACTOR kE74Actors[] = {
    {0, {FILE_E74TAVC1_CRA, FILE_E74TAVC2_CRA, FILE_E74TAVC3_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E71", ROW_START, 519, FILE_E71DMY_CRA, kE71Actors},
    {"E72", ROW_OTHER_START, 520, FILE_E72DMY_CRA, kE72Actors},
    {"E73", ROW_FIRST_TURN, 518, FILE_E73DMY_CRA, kE73Actors, {}, FILE_ST07SC03_XTS},
    {"E74", ROW_WON, 517, FILE_E74DMY_CRA, kE74Actors},
};
constexpr FLOW kFlow = {.models_unlocked = VIEW_KUX};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL7_XTS, film_bit(FILE_MOVIE07A_PSS)}},
    {GLB_ALTERNATIVE, kAlternativeScript, kAlternativeCast, kAlternativeScoring, {FILE_JSUBTTL7_XTS, film_bit(FILE_MOVIE07B_PSS), ROW_OTHER_START}},
};

} // namespace

constexpr STAGE kStage07 = {7, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
