// Stage 10: the three masts.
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
    {.light_col = {{1.12f, 1.1f, 1.11f}, {0.23f, 0.38f, 0.5f}},
     .light_amb = {0.36f, 0.38f, 0.5f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-50, 160}, {60, 170}},
     .back_col = {57, 89, 159},
     .fog_nf = {9300, 10000},
     .fog_col = {207, 227, 224},
     .sky = {.type = kSkyBand, .height = -3400, .deg = -70, .loop = 2, .dy = 2, .depth = 8000}},
    // Overcast
    {.light_col = {{0.51f, 0.4f, 0.3f}, {0.3f, 0.3f, 0.3f}},
     .light_amb = {0.25f, 0.27f, 0.34f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-70, 160}, {70, -100}},
     .back_col = {84, 105, 128},
     .fog_nf = {5000, 7000},
     .fog_col = {84, 105, 128},
     .sky = {.type = kSkyBand, .height = -5600, .deg = -80, .loop = 2, .dy = 3.5f, .depth = 8000}},
    // Evening
    {.light_col = {{2.01f, 1.31f, 0.9f}, {0.25f, 0.2f, 0.5f}},
     .light_amb = {0.25f, 0.25f, 0.32f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-40, 90}, {60, -100}},
     .back_col = {50, 58, 66},
     .fog_nf = {6200, 8000},
     .fog_col = {79, 84, 96},
     .sky = {.type = kSkyBand, .height = -5100, .deg = -90, .loop = 1.5f, .dy = 3, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 6400, .x_max = 28800, .z_min = 6400, .z_max = 44160},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr ISH_WATER kWater[] = {{104, 0.001f, 0.001f}};
constexpr FIELD kField = {
    .plates_x = 55,
    .plates_z = 79,
    .area_cell = 320,
    .areas_x = 110,
    .areas_z = 159,
    .building_models = 115,
    .explored = 10000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .water = kWater,
    .camera_over_water = true,
    .shadow = kShadowPlain,
};

// Field units
// -----------

// clang-format off
constexpr ISH_MAPUNIT kMapUnits[] = {
    {"軍トラックＡ", "XCI", kTypeCar, kCivilian},
    {"軍トラックＢ", "XCJ", kTypeCar, kCivilian},
    {"軍車", "XCK", kTypeCar, kCivilian},
    {"キヴ戦車", "XBD", kTypeQiv, kQuirUnit},
    {"固定砲台Ｂ", "XCW", kTypeFbc, kQuirUnit},
    {"トリムジェット", "XAG", kTypeYud, kQuirUnit},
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
    {0, kQuirScript, kQuirCast, kQuirScoring, {FILE_JSUBTTLA_XTS}},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring, {FILE_JSUBTTLA_XTS}},
};

} // namespace

constexpr STAGE kStage10 = {10, kFlow, kMissions, {}, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
