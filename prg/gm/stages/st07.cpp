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

constexpr AI kAi = {};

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

constexpr SCENE kScenes[1] = {};
constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring},
    {GLB_ALTERNATIVE, kAlternativeScript, kAlternativeCast, kAlternativeScoring},
};

} // namespace

constexpr STAGE kStage07 = {7, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
