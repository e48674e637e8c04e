// Stage 1: the town.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// Two machines walk into the town. If the western one falls first, the other turns to charge.
namespace mission {
using namespace script;

// clang-format off
constexpr ENTRY player = place({14184, 23007}, -70_deg);
constexpr ENTRY southern = machine(kWzYW2A1, Pilot{9}, kFirstSoldier, kHuntsPlayerAndTargets).walks(
    {{14785, 8001}, {14661, 10603}, {13869, 11361}, {13828, 17405}, {15122, 23489}, {16980, 23458},
     {16862, 16487}, {15370, 15045}, {16000, 12315}, {16260, 9082}, {15681, 8075}});
constexpr ENTRY western = machine(kWzYW2A1, Pilot{10}, kFirstCarefulSoldier, kHuntsPlayerAndTargets).walks(
    {{8653, 24714}, {10738, 25178}, {13675, 25257}, {13794, 23484}, {13888, 18288}, {11639, 17212},
     {10539, 18366}, {10277, 21794}, {9169, 24156}});
constexpr ENTRY latecomer = machine(kWzYW2A1, Pilot{11}, kTimidSoldier, kHuntsPlayerAndTargets).walks(
    {{7399, 11368}, {9574, 11661}, {11447, 14528}, {13845, 14477}, {13788, 21548}, {12352, 23490},
     {12373, 25216}, {9811, 25092}, {9969, 21168}, {11449, 17718}, {8709, 15184}, {7091, 14795}});
// clang-format on

constexpr FieldUnits missile_cars{0, 10}, gun_cars_and_townsfolk{10, 118}, spare_serials{128, 128};
constexpr Flag one_fell, told_to_guard, told_of_blast, jammers_down, told_of_jammers,
    latecomer_beaten = story_flag(STORY_THIRD_YW2_BEATEN);
constexpr Timer since_one_fell;
constexpr Label kTurn{110}, kLastOne{111};

constexpr SCRIPT kScript = compile({
    once(enter(player), limit(kSideVorx, 3)),

    // How it ends
    in_step(kLost),
    when(life(player) <= 0).then(say(control::kMachineLost), go(kLost)),
    in_step(kWon),
    when(battle_time >= 20_min).then(say(control::kTimeIsUp), go(kLost)),
    in_step(kTurn),
    when(destroyed(latecomer)).then(set(latecomer_beaten)),
    when(battle_time >= 10_s, machines(kSideVorx) == 0).then(go(kWon)),
    when(destroyed(western), life(southern) >= 1).then(go(kTurn)),

    // Whoever has been through the story meets a third machine.
    when(story_completed, machines(kSideVorx) == 1).then(enter(latecomer)),
    when(on_field(latecomer), since_last_scene >= 2_s, radio_quiet).then(say(control::kThirdMachine)),

    // Talk
    when(!one_fell, life(southern) <= 0).then(set(one_fell), restart(since_one_fell)),
    when(!one_fell, life(western) <= 0).then(set(one_fell), restart(since_one_fell)),
    when(one_fell, since_one_fell >= 3_s).then(say(control::kOneIsDown)),
    when(!told_of_blast, life(southern) <= 0).then(set(told_of_blast), say(control::kGetClear)),
    when(!told_of_blast, life(western) <= 0).then(set(told_of_blast), say(control::kGetClear)),
    when(!told_to_guard, hits(western, player, kByBlow))
        .then(say(control::kGuardAndStrike), set(told_to_guard)),
    when(!told_to_guard, hits(southern, player, kByBlow))
        .then(say(control::kGuardAndStrike), set(told_to_guard)),
    when(battle_time >= 5_s, buildings(kSideVorx) == 0).then(say(control::kJammersDown), set(jammers_down)),
    when(!jammers_down, !told_of_jammers, machines(kSideVorx) == 1, life(southern) <= 60, life(southern) >= 1)
        .then(say(control::kJammersFirst), set(told_of_jammers)),
    when(!jammers_down, !told_of_jammers, machines(kSideVorx) == 1, life(western) <= 60, life(western) >= 1)
        .then(say(control::kJammersFirst), set(told_of_jammers)),
    when(battle_time >= 10_s, alive(missile_cars) == 0).then(say(control::kVehiclesGone)),
    when(life(player) <= 70).then(say(control::kSeventy)),
    when(life(player) <= 30).then(say(control::kThirty)),
    when(battle_time >= 10_min).then(say(control::kTenMinutesGone)),
    when(battle_time >= 15_min).then(say(control::kFiveMinutesLeft)),
    when(battle_time >= 30_s).then(say(control::kLookAtTheRadar)),
    when(battle_time >= 1_min).then(say(control::kUseTheBoosters)),
    when(battle_time >= 2_min).then(say(control::kHousesAreCover)),

    in_step(kOpening),
    in_step(kLastOne),

    section(kOpening).then(enter(southern), enter(western), start(missile_cars),
                           start(gun_cars_and_townsfolk), start(spare_serials), music_once(kColdFront),
                           music_next(kWarmFront), say(control::kTwoMachines)),
    end_of_section,

    // The other one may fall before the radio is quiet.
    section(kTurn).then(hold_radio, step(kTurn)),
    when(life(southern) <= 0).then(free_radio, step(kOpening)),
    when(radio_quiet).then(end(END_FIRST_TURN), stop_music, step(kLastOne)),
    end_of_section,

    section(kLastOne).then(music(kWarmFront), say(control::kItComesAtYou), assault(southern, player),
                           free_radio),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
constexpr CAST kCast = cast(kWzTAVC1, {}, {{kWzYW2A1}, {kWzYW2A1}, {kWzYW2A1}});
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.saber_only = true,
                    .warning_voice = {voices::control::kLeavingTheTown, voices::control::kLeavingTheTown}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{1.51f, 1.49f, 1.43f}, {0.15f, 0.22f, 0.15f}},
     .light_amb = {0.35f, 0.37f, 0.48f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-60, 0}, {80, -90}},
     .back_col = {214, 230, 248},
     .fog_nf = {5990, 10000},
     .fog_col = {214, 230, 248},
     .sky = {.type = kSkyBand, .height = -7000, .deg = -65, .loop = 2, .dy = 4, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 6000, .x_max = 20500, .z_min = 6000, .z_max = 26000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 41,
    .plates_z = 57,
    .area_cell = 640,
    .areas_x = 42,
    .areas_z = 57,
    .building_models = 102,
    .explored = 10000,
    .explored_by_side = true,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kPerson, kind::kCar, kind::kMissileCar, kind::kGunCar};
constexpr FIELD_UNITS kFieldUnits = {.mapunit_list = kMapUnits};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kEastJammer = 77, kWestJammer = 81, kCar = 84, kGunCar = 86 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x          z           radius     centre     rim        jitter  speed
    {9257.682,  23243.455,  4300.7812, 34.625874, 15.234375, 5,      1,     shown::kWestJammer},
    {15965.494, 12878.125,  5467.9688, 15.101562, 7.75,      5,      1},
    {12854.557, 18237.5,    4084.375,  25.352829, 20.403778, 5,      0.25},
    {19968.75,  18640.625,  4466.4062, 50,        0,         5,      1,     shown::kEastJammer},
    {19448.438, 7965.625,   3944.169,  9.703125,  2.109375,  5,      0.5},
    {12209.375, 6693.75,    4580.4688, 15.320312, 5.375,     5,      1},
    {8632.8125, 13017.1875, 4400,      19.617188, 8.117188,  5,      1},
    {6000,      6884.375,   3682.0312, 10.25,     2.773438,  5,      0.5},
    {6184.375,  18198.438,  3710.9375, 19.53125,  5.234375,  5,      0.75},
    {15484.375, 24670.312,  4260.1562, 14.984375, 5.273438,  5,      1},
    {20500,     24870.312,  3970.3125, 15.429688, 4.898438,  5,      0.5},
};
// clang-format on

constexpr RADIO kRadio = {.lvNormal = lvNormal, .checks = RADIO_OWN};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kCar, NAME::vure},
    {shown::kGunCar, NAME::vure},
};
constexpr PAUSE_MAP kMap = {.radius = 170, .targets = kTargetNames};

constexpr SCORING kScoring = {
    .par = 180 * kFramesPerSecond,
    .base = 50,
    .machines = kYW2Types,
    .rate = {{
        {RATE_TERM::KILLS, 10, 3},
        {RATE_TERM::KEY_TARGETS, 60, 2, {.objects = {shown::kEastJammer, shown::kWestJammer}}},
        {RATE_TERM::KEPT, 30, 0, {.targets = {shown::kCar, shown::kGunCar}}},
    }},
    .basis_br_wz = {0, 0, 50, 100},
    .voices = {461, 462, 463, 464, 465, 466, 468, 469},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE11Actors[] = {
    {0, {FILE_E11TAV_CRA}},
    {4, {FILE_E11YW21_CRA}},
    {5, {FILE_E11YW22_CRA}},
};
constexpr SCENE_ACTOR kE12Actors[] = {
    {4, {FILE_E12YW2_CRA}},
};
constexpr SCENE_ACTOR kE13Actors[] = {
    {0, {FILE_E13TAV_CRA}},
};
constexpr SCENE_PROP kE11Props[] = {{84, 16}, {84, 17}, {84, 18}, {84, 19}, {84, 20},
                                    {84, 21}, {84, 22}, {84, 23}, {84, 24}, {84, 25},
                                    {86, 26}, {86, 27}, {86, 28}, {86, 29}, {86, 30}};
constexpr SCENE kScenes[] = {
    {"E11", ROW_START, 497, FILE_E11DMY_CRA, kE11Actors, kE11Props, FILE_ST01SC01_XTS, FILE_ST010101_CUT, 1},
    {"E12", ROW_FIRST_TURN, 496, FILE_E12DMY_CRA, kE12Actors, {}, FILE_ST01SC02_XTS, FILE_ST010201_CUT, 1},
    {"E13", ROW_WON, 495, FILE_E13DMY_CRA, kE13Actors, kE11Props},
};
constexpr FLOW kFlow = {
    .loading_wait = kLongLoading,
    .fixed_unit = kWzTAVC1,
    .kill_total = KILLS_STARTED,
    .lights = {-1.0471976f, 0, {1.8000001f, 1.6500001f, 4.59f}, {0.16f, 0.22f, 0.36f}, {90, 100, 120}}};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL1_XTS, film_bit(FILE_MOVIE01_PSS)}},
};

} // namespace

constexpr STAGE kStage01 = {1, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
