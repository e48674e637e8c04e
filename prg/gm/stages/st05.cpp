// Stage 5: the works.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The mission
// -----------

constexpr CAST kCast = {};
constexpr SCRIPT kScript = {};

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {179, 179}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{1.35f, 1.3f, 1.05f}, {0.4f, 0.35f, 0.25f}},
     .light_amb = {0.4f, 0.35f, 0.33f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-40, 150}, {60, -130}},
     .back_col = {71, 101, 175},
     .fog_nf = {8000, 9000},
     .fog_col = {205, 175, 145},
     .sky = {.type = kSkyBand, .height = -2300, .deg = -70, .loop = 2, .dy = 1.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 8000, .x_max = 30400, .z_min = 7500, .z_max = 24000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 60,
    .plates_z = 50,
    .area_cell = 640,
    .areas_x = 60,
    .areas_z = 50,
    .building_models = 84,
    .explored = 10000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"ヴクス", "XAD", kTypeVux, kVorxUnit},
    {"ペルヴォロトップ", "XAE", kTypeZuv, kVorxUnit},
    {"ペルヴォロアタック", "XBC", kTypeSov, kVorxUnit},
    {"ボルヴー", "YEA", kTypeKib, kVorxUnit},
    {"ボルヴーリーダ", "XAF", kTypeJom, kVorxUnit},
    {"重荷電砲", "XCQ", kTypeHix, kVorxUnit},
    {"トラック", "XCE", kTypeCar, kCivilian},
    {"ショベルカー", "XCF", kTypeCar, kCivilian},
    {"タンクローリー", "XCG", kTypeCar, kCivilian},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .scouts_aim_for = kTypeHix,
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

constexpr SCENE_ACTOR kE51Actors[] = {
    {0, {FILE_E51TAV_CRA}},
};
constexpr SCENE_ACTOR kE52Actors[] = {
    {0, {FILE_E52TAV_CRA}},
};
constexpr SCENE_ACTOR kE53Actors[] = {
    {0, {FILE_E53TAV_CRA}},
};
constexpr SCENE kScenes[] = {
    {"E51", ROW_START, 511, FILE_E51DMY_CRA, kE51Actors, {}, FILE_ST05SC01_XTS, FILE_ST050101_CUT, 1},
    {"E52", ROW_FIRST_TURN, 510, FILE_E52DMY_CRA, kE52Actors, {}, FILE_ST05SC02_XTS, FILE_ST050201_CUT, 1},
    {"E53", ROW_WON, 509, FILE_E53DMY_CRA, kE53Actors, {}, FILE_ST05SC03_XTS, FILE_ST050301_CUT, 2},
};
constexpr FLOW kFlow = {.fixed_unit = kWzTAVD1, .kill_total = KILLS_ADDED};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL5_XTS, film_bit(FILE_MOVIE05_PSS)}},
};

} // namespace

constexpr STAGE kStage05 = {5, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
