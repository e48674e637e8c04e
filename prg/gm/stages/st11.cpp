// Stage 11: the pass.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"

namespace {

// The missions
// ------------

constexpr CAST kQuirCast = {};
constexpr SCRIPT kQuirScript = {};
constexpr CAST kVorxCast = {};
constexpr SCRIPT kVorxScript = {};

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {226, 257}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    // Clear
    {.light_col = {{1.52f, 1.5f, 1.51f}, {0.1f, 0.18f, 0.3f}},
     .light_amb = {0.25f, 0.3f, 0.35f},
     .pers = 60,
     .depth = 8000,
     .light_dir = {{-70, 110}, {40, -20}},
     .back_col = {156, 157, 153},
     .fog_nf = {6000, 8000},
     .fog_col = {135, 147, 158},
     .sky = {.type = kSkyBand, .height = -4300, .deg = -70, .loop = 1, .dy = 4.6f, .depth = 8000}},
    // Overcast
    {.light_col = {{0.76f, 0.71f, 0.61f}, {0.15f, 0.25f, 0.3f}},
     .light_amb = {0.3f, 0.3f, 0.3f},
     .pers = 60,
     .depth = 7000,
     .light_dir = {{-70, 110}, {40, -50}},
     .back_col = {100, 100, 100},
     .fog_nf = {0, 7000},
     .fog_col = {94, 94, 94},
     .sky = {.type = kSkyBand, .height = -6600, .deg = -80, .loop = 2, .dy = 4.3f, .depth = 8000}},
    // Evening
    {.light_col = {{2.56f, 1.71f, 1.21f}, {0.22f, 0.22f, 0.13f}},
     .light_amb = {0.23f, 0.24f, 0.3f},
     .pers = 60,
     .depth = 7000,
     .light_dir = {{-40, 90}, {50, -90}},
     .back_col = {102, 107, 118},
     .fog_nf = {5500, 7000},
     .fog_col = {102, 107, 118},
     .sky = {.type = kSkyBand, .height = -6900, .deg = -80, .loop = 1.5f, .dy = 3.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 4000, .x_min = 8000, .x_max = 30720, .z_min = 8000, .z_max = 24000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 60,
    .plates_z = 50,
    .area_cell = 320,
    .areas_x = 121,
    .areas_z = 100,
    .building_models = 199,
    .explored = 8000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .shadow = kShadowPlain,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"キヴ戦車", "XBD", kTypeQiv, kQuirUnit},
    {"ペルヴォロトップ", "XAE", kTypeZuv, kVorxUnit},
    {"ペルヴォロアタック", "XBC", kTypeSov, kVorxUnit},
    {"バス", "XCA", kTypeCar, kCivilian},
    {"乗用車Ａ", "XCC", kTypeCar, kCivilian},
    {"乗用車Ｂ", "XCD", kTypeCar, kCivilian},
    {"バイク", "XCH", kTypeCar, kCivilian},
    {"乗用車Ｃ", "XCY", kTypeCar, kCivilian},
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
constexpr SCORING kQuirScoring = {};
constexpr SCORING kVorxScoring = {};

// Scenes and game flow
// --------------------

constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring, {FILE_JSUBTTLB_XTS}},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring, {FILE_JSUBTTLB_XTS}},
};

} // namespace

constexpr STAGE kStage11 = {11, kFlow, kMissions, {}, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
