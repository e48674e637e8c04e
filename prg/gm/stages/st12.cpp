// Stage 12: the carrier.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The missions
// ------------

constexpr CAST kQuirCast = {};
constexpr SCRIPT kQuirScript = {};
constexpr CAST kVorxCast = {};
constexpr SCRIPT kVorxScript = {};
constexpr CAST kXo1Cast = {};
constexpr SCRIPT kXo1Script = {};
constexpr CAST kQu1Cast = {};
constexpr SCRIPT kQu1Script = {};

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {226, 257}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    // Clear
    {.light_col = {{1.65f, 1.75f, 1.98f}, {0.3f, 0.28f, 0.1f}},
     .light_amb = {0.43f, 0.32f, 0.25f},
     .pers = 60,
     .depth = 20000,
     .light_dir = {{-60, 160}, {40, 0}},
     .back_col = {180, 215, 220},
     .fog_nf = {10000, 20000},
     .fog_col = {121, 156, 212},
     .sky = {.type = kSkyBand, .height = -6100, .deg = -70, .loop = 2, .dy = 4, .depth = 8000}},
    // Overcast
    {.light_col = {{0.54f, 0.66f, 0.76f}, {0.1f, 0.1f, 0.1f}},
     .light_amb = {0.36f, 0.31f, 0.26f},
     .pers = 60,
     .depth = 20000,
     .light_dir = {{-60, 160}, {50, 10}},
     .back_col = {121, 128, 133},
     .fog_nf = {0, 15000},
     .fog_col = {55, 56, 66},
     .sky = {.type = kSkyBand, .height = -6800, .deg = -80, .loop = 1, .dy = 4, .depth = 9000}},
    // Evening
    {.light_col = {{1.87f, 1.55f, 0.8f}, {1.05f, 0.6f, 0.15f}},
     .light_amb = {0.35f, 0.33f, 0.3f},
     .pers = 60,
     .depth = 20000,
     .light_dir = {{-35, 40}, {35, -130}},
     .back_col = {161, 130, 95},
     .fog_nf = {0, 20000},
     .fog_col = {100, 97, 103},
     .sky = {.type = kSkyBand, .height = -5390, .deg = -75, .loop = 2, .dy = 3.2f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 6500, .x_max = 23500, .z_min = 6500, .z_max = 23500},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 47,
    .plates_z = 47,
    .area_cell = 1280,
    .areas_x = 24,
    .areas_z = 24,
    .building_models = 46,
    .explored = 20000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .shadow = kShadowPlain,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"フーヴ", "XAA", kTypeHuv, kVorxUnit},
    {"ルクス", "YCA", kTypeRux, kVorxUnit},
    {"トリムジェット", "XAG", kTypeYud, kQuirUnit},
};
// clang-format on
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .hunters_seek = kSeekMachines | kSeekFieldUnits,
    .bombs_seek = kSeekMachines | kSeekFieldUnits,
    .bomber = kBomberNoRuns,
};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {};

// Radio, map and score
// --------------------

constexpr RADIO kRadio = {};
constexpr PAUSE_MAP kMap = {};
constexpr SCORING kQuirScoring = {};
constexpr SCORING kVorxScoring = {};
constexpr SCORING kXo1Scoring = {};
constexpr SCORING kQu1Scoring = {};

// Scenes and game flow
// --------------------

constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring, {FILE_JSUBTTLC_XTS}},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring, {FILE_JSUBTTLC_XTS}},
    {GLB_SHAM_XO1, kXo1Script, kXo1Cast, kXo1Scoring, {FILE_JSUBTTLD_XTS}},
    {GLB_SHAM_QU1, kQu1Script, kQu1Cast, kQu1Scoring, {FILE_JSUBTTLE_XTS}},
};

} // namespace

constexpr STAGE kStage12 = {12, kFlow, kMissions, {}, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
