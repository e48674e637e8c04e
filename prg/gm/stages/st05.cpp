// Stage 5: the works.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// Alone against the works. When nothing is left of them, the great aircraft rises from its dock.
namespace mission {
using namespace script;

// clang-format off
constexpr ENTRY player = place({29300, 18680}, -90_deg);
// The garrison knows where it stands. The relief comes in a hurry, and only to whoever is still strong.
constexpr STRENGTH kGarrison = {.lasts = 1.2f, .hurts = 1.6f}, kRelief = {.hurts = .6f};
constexpr ENTRY gate_guard = with(kGarrison, machine(kWzYW2D1, kVorxPilot, kGuard, kGuardsAndChases).defends(
    {{22750, 16550}, {22750, 15460}, {22750, 14370}}, 3000));
constexpr ENTRY patrol = with(kGarrison, machine(kWzYW2D1, kVorxPilot, kGuard, kTakesAnyFoe).walks(
    {{18113, 10792}, {19197, 10792}, {20281, 10792}}));
constexpr ENTRY gunner = with(kGarrison, machine(kWzYW2D2, kVorxPilot, kGunner, kGuardsAndChases).defends(
    {{14380, 18230}, {14405, 14345}, {14430, 10460}}, 3000));
constexpr ENTRY relief_1 = with(kRelief, machine(kWzYW2D1, kVorxPilot, kReliefGuard, kTakesAnyFoe).walks(
    {{9653, 10328}, {10855, 12393}, {15115, 16318}, {19061, 16296}},
    {{25247, 23935}, {21918, 20760}, {18870, 18792}}));
constexpr ENTRY relief_2 = with(kRelief, machine(kWzYW2D1, kVorxPilot, kReliefGuard, kTakesAnyFoe).walks(
    {{9894, 9817}, {15027, 12741}, {21592, 14293}},
    {{27568, 24406}, {25408, 21558}, {22519, 20567}, {21642, 15730}}));
constexpr ENTRY relief_gunner = with(kRelief, machine(kWzYW2D2, kVorxPilot, kGunner, kTakesAnyFoe).walks(
    {{10255, 9533}, {14704, 9901}, {20242, 9706}, {24547, 12104}},
    {{29468, 21615}, {27442, 20434}, {25521, 16704}, {25501, 13529}, {21259, 11959}}));
constexpr ENTRY dock = place({18890, 16330}, 180_deg);
// clang-format on

constexpr FieldUnit great_aircraft{0};
constexpr FieldUnits guns{10, 10}, scouts{20, 10}, tanks{30, 10}, tops{40, 10};
constexpr FieldUnits others{50, 50}; // lorries, and the tanks that have a long way
constexpr RouteChoice kBySide = by_x(19200);
constexpr Label kItRises{110}, kGreatAircraft{111};

constexpr SCRIPT kScript = compile({
    once(enter(player), limit(kSideVorx, 4)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(go(kLost)),
    in_step(kWon),
    in_step(kItRises),
    when(life(player) <= 70).then(say(control::kSeventyAtTheWorks)),
    when(life(player) <= 30).then(say(control::kThirtyAtTheWorks)),

    in_step(kOpening),
    in_step(kGreatAircraft),

    section(kOpening).then(say(control::kBreakIn), music(kColdFront), enter(gate_guard), enter(patrol),
                           enter(gunner), start(guns), start(scouts), start(tanks), start(tops),
                           start(others)),
    when(since_last_scene >= 10_s).then(say(control::kAlarm), sound(SE_ALARM)),
    when(since_last_scene >= 15_s).then(stop_sound),
    when(machines(kSideVorx) == 2).then(say(control::kTwoMachinesLeft)),
    when(buildings(kSideVorx) == 0, alive(guns) == 0, machines(kSideVorx) == 0).then(go(kItRises)),
    end_of_section,

    scene(kItRises, END_FIRST_TURN, kGreatAircraft, say(control::kEnginesStart)),

    section(kGreatAircraft)
        .then(music(kWarmFront), free_radio, put(player, dock), start(great_aircraft),
              undying(great_aircraft)),
    when(is_hit(player, kOnBody), hit_by_field_unit(player, kTypeJom)).then(say(control::kSmallAircraft)),
    when(life(player) >= 50).then(enter(relief_1, kBySide), enter(relief_2, kBySide)),
    when(life(player) >= 70).then(enter(relief_gunner, kBySide)),
    when(life(great_aircraft) <= 15).then(go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player), say(control::kItBurns)), // It falls in the scene.
    ending(kLost, END_LOST, say(control::kStopTheAttack)),
});
constexpr CAST kCast =
    with({.hurts = .75f}, cast(kWzTAVD1, {}, {with_foot_missiles(kWzYW2D2), {kWzYW2D1}, {kWzYW2D1}}));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::control::kLeavingTheWorks, voices::control::kLeavingTheWorks}};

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
    .explored_by_side = true,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kScout,         kind::kTankTop,       kind::kTankBase,
                                     kind::kGreatAircraft, kind::kSmallAircraft, kind::kBeamCannon,
                                     kind::kLorry,         kind::kDigger,        kind::kTanker};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .scouts_aim_for = kTypeHix,
};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{62, SE_ROTOR}};
constexpr EFFECTS kEffects = {
    .particle_clip = 10000,
    .sun = {{{-920, -1850, 2000, 1}, 1}},
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum {
    kHall = 14,
    kStack = 18,
    kScout = 42,
    kTurret = 57,
    kGreatAircraft = 62,
    kTankTop = 69,
    kTank = 72,
    kBattery = 74
};
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x          z           radius     centre     rim        jitter  speed
    {17103.068, 19856.979,  5049.2188, 44.835938, 14.929688, 5,      1.999998},
    {26603.068, 19656.979,  5996.0938, 34.789062, 5.203125,  5,      1.999999},
    {22403.068, 12156.979,  5891.4062, 19.515625, 9.578125,  5,      1.499999},
    {11899.943, 12424.166,  6759.5366, 29.71875,  5.198087,  5,      0.999999},
    {10190.568, 22296.041,  5572.575,  10.070312, 5.257812,  5,      1},
    {21890.568, 23650,      3085.1562, 10.25,     2.1875,    5,      2.499998},
    {17740.625, 7500,       3999.7441, 10.203311, 2.664062,  5,      0.449999},
    {30314.062, 10531.5625, 6197.6562, 9.671875,  5.171875,  5,      2.499998},
};
// clang-format on

constexpr RADIO kRadio = {.lvNormal = lvNormal, .checks = RADIO_OWN};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kHall, NAME::vorx_def},    {shown::kStack, NAME::vorx_def},
    {shown::kBattery, NAME::vorx_def}, {shown::kGreatAircraft, NAME::kib_st},
    {shown::kTurret, NAME::vorx},      {shown::kScout, NAME::vux_st},
    {shown::kTank, NAME::pelvoro},     {shown::kTankTop, NAME::pelvoro},
};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames};

constexpr SCORING kScoring = {
    .par = 420 * kFramesPerSecond,
    .base = 60,
    .machines = kYW2Types,
    .others = {shown::kTurret, shown::kTank, shown::kTankTop, shown::kScout},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 80, 29},
        {RATE_TERM::KEY_TARGETS,
         20,
         16,
         {.targets = {shown::kBattery}, .objects = {shown::kStack, shown::kHall}},
         kAddsToOthers},
    }},
    .basis_br_wz = {0, 10, 30, 60, 90, 120, 150},
    .bands =
        {{{4, 2}, {9, 6}, {13, 10}, {16, 15}, {19, 22}, {25, 30}, {28, 50}, {33, 75}, {36, 100}, {39, 130}}},
    .voices = {487, 488, 489, 490, 491, 492, 493, 494},
};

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
constexpr SCENE_PROP kE51Props[] = {{62, 39}};
constexpr SCENE_PROP kE53Props[] = {{62, 39}, {63, 48}};
constexpr SCENE kScenes[] = {
    {"E51", ROW_START, 511, FILE_E51DMY_CRA, kE51Actors, kE51Props, FILE_ST05SC01_XTS, FILE_ST050101_CUT, 1},
    {"E52", ROW_FIRST_TURN, 510, FILE_E52DMY_CRA, kE52Actors, kE51Props, FILE_ST05SC02_XTS, FILE_ST050201_CUT,
     1},
    {"E53", ROW_WON, 509, FILE_E53DMY_CRA, kE53Actors, kE53Props, FILE_ST05SC03_XTS, FILE_ST050301_CUT, 2},
};
constexpr FLOW kFlow = {.fixed_unit = kWzTAVD1, .kill_total = KILLS_ADDED};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL5_XTS, film_bit(FILE_MOVIE05_PSS)}},
};

} // namespace

constexpr STAGE kStage05 = {5, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
