// Stage 9: the mountain.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// Four rooms: the gate, the great hall with the commander, the corridor down which he flees, and the machine
// hall.
namespace mission {
using namespace script;

// clang-format off
constexpr ROUTE kFromTheEast =
    {{30776, 26424}, {29124, 21802}, {26261, 21493}, {21397, 20886}, {18051, 22232}};
constexpr ROUTE kFromTheEastByTheWall = {{29490, 26460}, {25279, 26470}, {23546, 23255}, {19988, 23215}};
constexpr ROUTE kFromTheGate = {{11863, 9694}, {13186, 13680}, {17528, 13885}, {18089, 23625}};
constexpr ROUTE kFromTheGateByTheWall = {{11342, 10733}, {11310, 20137}, {12735, 22108}, {16832, 22982}};

// The gate
constexpr ENTRY player = place({11858, 12198}, 180_deg);
constexpr ENTRY zud = machine(kWzJOWB1, kZud, kJowPilot, kGuardsAndSallies).defends(
    {11342, 8628}, 3000, 180_deg);
constexpr ENTRY wox = machine(kWzJOWB1, kWox, kJowPilot, kGuardsAndSallies).defends(
    {12330, 9297}, 3000, 180_deg);
constexpr ENTRY drop_1 = machine(kWzYW2A1, kVorxPilot, kHallSoldier, kTakesAnyFoe).walks(
    {{10922, 2642}, {11351, 4765}, {11827, 8402}});
constexpr ENTRY drop_2 = machine(kWzYW2A1, kVorxPilot, kHallBrawler, kTakesAnyFoe).walks(
    {{11132, 2642}, {12415, 5628}, {11822, 10289}});
constexpr ENTRY drop_3 = machine(kWzYW2A1, kVorxPilot, kHallSoldier, kTakesAnyFoe).walks(
    {{11028, 2642}, {11835, 3952}, {11039, 9591}});
constexpr ENTRY drop_4 = machine(kWzYW2A1, kVorxPilot, kHallBrawler, kTakesAnyFoe).walks(
    {{10985, 2642}, {12378, 6444}, {12632, 13423}});
constexpr ENTRY drop_qov = machine(kWzQOVA1, kVorxPilot, kHallDiver, kTakesAnyFoe).walks(
    {{10846, 2642}, {11374, 5347}, {11883, 12711}});

// The great hall
constexpr ENTRY hall_door = place({11857, 20136}, -80_deg);
constexpr ENTRY helper_1 = machine(kWzZN_A1, kQuirPilot, kHelper, kSparesAce).walks(
    {{9700, 20166}, {6087, 22520}, {18033, 23363}});
constexpr ENTRY helper_2 = machine(kWzZN_A1, kQuirPilot, kHelper, kSparesAce).walks(
    {{2598, 17554}, {10222, 17583}, {10878, 20138}, {17980, 20051}, {18033, 23363}},
    {{25062, 27991}, {24667, 24903}, {22393, 21806}, {17787, 22789}, {17940, 18275}});
constexpr ENTRY commander = with(kAce, machine(kWzJIPA1, kVorxCommander, kCommanderAtBay, kHuntsPlayer).walks(
    {{8560, 22400}, {18655, 23190}, {28750, 23980}},
    {{28750, 23980}, {18655, 23190}, {8560, 22400}}));
constexpr ENTRY qov_1 = machine(kWzQOVA1, kVorxPilot, kHallDiver, kTakesAnyFoe).walks(
    {{4780, 23270}, {8325, 21715}, {11870, 20160}});
constexpr ENTRY qov_2 = machine(kWzQOVA1, kVorxPilot, kHallDiver, kTakesAnyFoe).walks(
    kFromTheGate, kFromTheEast);
constexpr ENTRY qov_3 = machine(kWzQOVA1, kVorxPilot, kHallDiver, kTakesAnyFoe).walks(
    kFromTheGateByTheWall, kFromTheEastByTheWall);
constexpr ENTRY for_player = orders(kHallDiver, kHuntsPlayerAnywhere).follows(
    player, {0, 600}, player.root[0].pos[0]);
constexpr ENTRY yw2_1 = machine(kWzYW2A1, kVorxPilot, kHallSoldier, kTakesAnyFoe).walks(
    {{3720, 21627}, {7132, 21627}, {10248, 23197}});
constexpr ENTRY yw2_2 = machine(kWzYW2A1, kVorxPilot, kHallBrawler, kTakesAnyFoe).walks(
    kFromTheGateByTheWall, kFromTheEastByTheWall);
constexpr ENTRY yw2_3 = machine(kWzYW2A1, kVorxPilot, kHallSoldier, kTakesAnyFoe).walks(
    kFromTheGate, kFromTheEast);

// The corridor
// There is no room to step aside here, and no time in the machine hall.
constexpr STRENGTH kInTheDeep = {.hurts = .4f};
constexpr ENTRY corridor_door = place({42300, 42500});
constexpr ENTRY enough = orders(kCommanderAtBay, kFightsNoMore).defends({18655, 23190}, 800);
constexpr ENTRY corridors_end = orders(kCommanderAtBay, kFightsNoMore).defends(
    {42704, 56888}, 800, -170_deg);
constexpr ENTRY bodyguard_1 = with(kInTheDeep,
    machine(kWzYW2A1, kVorxPilot, kBodyguard, kGuardsAndSallies).defends({42495, 50501}, 800, 180_deg));
constexpr ENTRY bodyguard_2 = with(kInTheDeep,
    machine(kWzYW2A1, kVorxPilot, kBodyguard, kGuardsAndSallies).defends({42066, 53585}, 800, 180_deg));
constexpr ENTRY bodyguard_qov = with(kInTheDeep,
    machine(kWzQOVA1, Pilot{15}, kDeepDiver, kGuardsAndSallies).defends(
        {{42227, 48366}, {42198, 46455}, {42297, 44617}, {42159, 42400}}, 800));

// The machine hall
constexpr ENTRY last_door = place({42641, 40015}, -150_deg);
constexpr ENTRY rescuer_1 = machine(kWzZN_A1, kQuirPilot, kHelper, kSparesAce).walks(
    {{43308, 30237}, {46771, 26762}, {49637, 26545}});
constexpr ENTRY rescuer_2 = machine(kWzZN_A1, kQuirPilot, kHelper, kSparesAce).walks(
    {{30859, 27635}, {32967, 28257}, {34017, 30590}, {40146, 34562}});
constexpr ENTRY keeper_1 = with(kInTheDeep,
    machine(kWzQOVA1, kVorxPilot, kDeepDiver, kTakesAnyFoe).walks(
        {{42225, 49564}, {42190, 38934}, {41360, 36548}}));
constexpr ENTRY keeper_2 = with(kInTheDeep,
    machine(kWzQOVA1, kVorxPilot, kDeepDiver, kTakesAnyFoe).walks(
        {{52203, 25126}, {49684, 26785}, {46073, 27872}, {41852, 32977}}));
// The player comes to it with few rounds left, and has to go where it hurts most.
constexpr ENTRY sleeper = with({.lasts = 2.4f, .hurts = 2.6f},
    machine(kWzHEBA1, Pilot{16}, kSleeper, kHuntsPlayer).walks(
        {{40548, 34548}, {41415, 37329}, {42521, 39390}}));
// clang-format on

constexpr FieldUnits tanks{10, 20}, tunnel_cars{50, 10}, hall_cars{60, 30}, hall_people{90, 40};
constexpr RouteChoice kBySide = by_x(17898);
constexpr Flag third_dropped, help_called, greeted, side_told, open, more_told;
constexpr Timer since_third, since_open;
constexpr Label kHallOpens{110}, kGreatHall{111}, kHeFlees{120}, kCorridor{121}, kItWakes{130},
    kMachineHall{131};

constexpr SCRIPT kScript = compile({
    once(enter(player), enter(zud), wreck_stays(zud), enter(wox), wreck_stays(wox), limit(kSideVorx, 6)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(qib::kBekLost), go(kLost)),
    when(life(zud) <= 0).then(set(zud_lost)),
    when(life(wox) <= 0).then(set(wox_lost)),
    in_step(kWon),
    in_step(kHallOpens),
    in_step(kHeFlees),
    in_step(kItWakes),
    when(life(player) <= 70).then(say(qib::kSeventy)),
    when(life(player) <= 30).then(say(qib::kThirty)),

    in_step(kOpening),
    in_step(kGreatHall),
    in_step(kCorridor),
    in_step(kMachineHall),

    section(kOpening).then(music(kSettingOut), say(qib::kAtTheGate), start(tanks), start(tunnel_cars),
                           area(0)),
    when(battle_time >= 10_s).then(say(zud_says::kFromTheRoof), enter(drop_1, kFromAbove)),
    when(battle_time >= 20_s).then(say(wox_says::kAnotherOne), enter(drop_2, kFromAbove)),
    when(battle_time >= 30_s, room_for(drop_3))
        .then(enter(drop_3, kFromAbove), set(third_dropped), restart(since_third)),
    when(third_dropped, since_third >= 5_s, life(player) >= 75).then(enter(drop_qov, kFromAbove)),
    when(third_dropped, since_third >= 10_s, room_for(drop_4)).then(enter(drop_4, kFromAbove)),
    when(third_dropped, since_third >= 15_s, machines(kSideVorx) == 0).then(go(kHallOpens)),
    end_of_section,

    scene(kHallOpens, END_FIRST_TURN, kGreatHall, say(qib::kHoldTheGate)),

    section(kGreatHall)
        .then(music(kUnderTheMountain), free_radio, say(qib::kTwoInTheHall), put(player, hall_door),
              withdraw(zud), withdraw(wox), enter(helper_1), enter(qov_1), enter(yw2_1), area(1),
              withdraw(tunnel_cars), start(hall_cars), start(hall_people)),
    when(room_for(helper_2)).then(enter(helper_2, by_x(18217))),
    when(!more_told, machines(kSideVorx) == 1, x_of(player) <= 17898)
        .then(say(qib::kMoreFromTheEast), set(more_told)),
    when(!more_told, machines(kSideVorx) == 1).then(say(qib::kMoreFromTheGate), set(more_told)),
    when(destroyed(qov_1)).then(enter(qov_2, kBySide)),
    when(destroyed(qov_2), life(player) >= 45).then(enter(qov_3, kBySide)),
    when(destroyed(yw2_1)).then(enter(yw2_2, kBySide)),
    when(destroyed(yw2_2), life(player) >= 45).then(enter(yw2_3, kBySide)),
    when_alone(kSideVorx, for_player, qov_2, qov_3),
    when(destroyed(qov_1), destroyed(qov_2), destroyed(yw2_1), destroyed(yw2_2))
        .then(enter(commander, kBySide), undying(commander)),
    tell_side(commander, side_told, x_of(commander) <= 17898, qib::kCommanderInTheWest,
              qib::kCommanderInTheEast),

    when(!greeted, locks(player, commander)).then(say(ace::kWatchedLongEnough), set(greeted)),
    when(!greeted, hits(player, commander)).then(say(ace::kWatchedLongEnough), set(greeted)),
    when(life(commander) <= 80).then(say(ace::kDontHoldBack)),
    when(life(commander) <= 50).then(say(ace::kNeverTired)),
    when(life(commander) <= 30).then(say(ace::kMyOwnBearings)),
    when(beats(player, commander)).then(order(commander, enough), go(kHeFlees)),
    end_of_section,

    scene(kHeFlees, END_SECOND_TURN, kCorridor, say(ace::kYouMaySeeIt)),

    section(kCorridor).then(music(kUnderTheMountain), free_radio, say(ace::kMyGuards),
                            put(player, corridor_door), put(commander, corridors_end),
                            order(commander, corridors_end), withdraw(helper_1), withdraw(helper_2),
                            withdraw(qov_1), withdraw(qov_2), withdraw(qov_3), withdraw(yw2_1),
                            withdraw(yw2_2), withdraw(yw2_3), enter(bodyguard_1), enter(bodyguard_2),
                            enter(bodyguard_qov), area(2), withdraw(hall_cars), withdraw(hall_people)),
    when(destroyed(bodyguard_1), destroyed(bodyguard_2), destroyed(bodyguard_qov)).then(say(ace::kWalkOn)),
    when(z_of(player) >= 55800).then(go(kItWakes)),
    when(hits(player, commander)).then(go(kItWakes)),
    end_of_section,

    scene(kItWakes, END_THIRD_TURN, kMachineHall, say(ace::kINeverDared)),

    section(kMachineHall)
        .then(music(kLastEnemy), free_radio, say(on_board::kPressureRising), put(player, last_door),
              withdraw(commander), withdraw(bodyguard_1), withdraw(bodyguard_2), withdraw(bodyguard_qov),
              enter(sleeper), wreck_stays(sleeper), area(3)),

    // Help comes for a weak player, and more enemies for a strong one.
    when(life(player) <= 40).then(enter(rescuer_1), set(help_called), say(qib::kAWayIn)),
    when(life(player) >= 50).then(enter(keeper_1), say(on_board::kAttendants)),
    when(life(player) >= 60).then(enter(keeper_2)),
    when(help_called, room_for(rescuer_2)).then(enter(rescuer_2)),

    when(life(sleeper) <= 80).then(say(on_board::kShellOpen), set(open), restart(since_open)),
    when(open, since_open >= 3_s).then(say(qib::kCutItOpen)),
    when(life(sleeper) <= 50).then(say(qib::kHalfOfItIsGone)),
    when(life(sleeper) <= 40).then(say(on_board::kCoreTooHot)),
    when(life(sleeper) <= 0).then(say(on_board::kPressureFalls), go(kWon)),
    end_of_section,

    // The sleeper has its last word before it bursts. It counts as destroyed at once, so that the battle is
    // over by then, and no display stands before it.
    section(kWon).then(undying(player), hold_radio, step(kWon)),
    when(radio_quiet).then(wreck_explodes(sleeper), gives_up(sleeper)),
    when(destroyed(sleeper)).then(end(END_WON), stop_music),
    end_of_section,

    ending(kLost, END_LOST),
});
// Sixteen machines and two that count for more fill a quarter of an hour, so none of them may hurt much.
constexpr CAST kCast =
    with({.hurts = .4f}, cast(kWzTAVA1, {{kWzJOWB1}, {kWzJOWB1}, {kWzZN_A1}},
                              {{kWzJIPA1}, {kWzHEBA1}, {kWzQOVA1}, {kWzQOVA1}, {kWzYW2A1}, {kWzYW2A1}}));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::qib::kLeavingTheField, voices::qib::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{1.12f, 1.21f, 1.15f}, {0.4f, 0.6f, 0.75f}},
     .light_amb = {0.42f, 0.47f, 0.35f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-40, 120}, {60, 180}},
     .back_col = {30, 27, 15},
     .fog_nf = {1800, 9000},
     .fog_col = {30, 27, 15},
     .sky = {.type = kSkyCeiling, .height = 10000, .deg = 12, .loop = 3, .dy = 1, .depth = 8000}},
};
constexpr ISH_AREA kGateBoxes[] = {
    {.limit_max = 1480, .x_min = 10460, .x_max = 13230, .z_min = 3700, .z_max = 15000},
};
constexpr ISH_AREA kHallBoxes[] = {
    {.limit_max = 1480, .x_min = 10460, .x_max = 13230, .z_min = 3700, .z_max = 15000},
    {.limit_max = 1480, .x_min = 4000, .x_max = 33000, .z_min = 13030, .z_max = 30000},
};
constexpr ISH_AREA kCorridorBoxes[] = {
    {.limit_max = -800, .x_min = 41760, .x_max = 42740, .z_min = 42300, .z_max = 57000},
};
constexpr ISH_AREA kMachineHallBoxes[] = {
    {.limit_max = 1480, .x_min = 28000, .x_max = 51000, .z_min = 23000, .z_max = 40700},
    {.limit_max = 1480, .x_min = 39000, .x_max = 60000, .z_min = 19000, .z_max = 29000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kGateBoxes, kHallBoxes, kCorridorBoxes, kMachineHallBoxes};
constexpr ISH_WATER kWater[] = {{125, 0.001f, 0.001f}};
constexpr FIELD kField = {
    .plates_x = 98,
    .plates_z = 96,
    .area_cell = 640,
    .areas_x = 98,
    .areas_z = 96,
    .building_models = 134,
    .explored = 10000,
    .ish_stage_env = kEnvironment,
    .has_sky = false,
    .ish_area_work_tbl = kAreaSets,
    .has_warning_zone = false,
    .water = kWater,
    .camera_over_water = true,
    .db_shadow = {128, 128, 128, 20, {2, 0, 0, 1}},
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kTank,   kind::kCar,     kind::kFifthCar, kind::kArmyCar,
                                     kind::kPerson, kind::kTankTop, kind::kTankBase, kind::kCoastGun};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .hunters_seek = kSeekMachines | kSeekFieldUnits,
};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kQuirTank = 126 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x          z           radius     centre     rim        jitter  speed
    {11908.125, 6131.25,    3888.2812, 55.117188, 19.9375,   5,      1.499999},
    {11939.375, 13142.1875, 6319.5312, 40.164062, 15.421875, 5,      1.5},
    {7876.5625, 23404.688,  11953.125, 29.765625, 9.84375,   5,      1.249999},
    {32795.312, 13296.875,  7044.5312, 14.6875,   4.928373,  5,      1},
    {42245.746, 43573.438,  4903.9062, 59.539062, 45.187344, 5,      1.25},
    {42233.438, 57000,      5306.25,   50,        35.109375, 5,      1.25},
    {42340,     50400,      4961.7188, 54.710938, 40.4375,   5,      1.499999},
    {59801.562, 23915.625,  8435.156,  29.601562, 15.4375,   5,      1.999999},
    {40054.688, 31840.625,  10958.594, 30.0625,   10.171875, 5,      1},
    {48004.688, 23193.75,   11730.469, 19.75,     10.296875, 5,      0.999999},
    {31264.062, 40700,      8975,      14.953125, 5.25,      5,      1.5},
    {51085.938, 40700,      7270.3125, 14.867188, 5.179688,  5,      1},
    {23085.781, 23650.066,  12962.5,   29.59375,  10.476562, 5,      1.499999},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN,
    .talkers = TALKS_QIB | TALKS_QIB_OF_KILLS,
    .wingmen_silent_after = STG_ANY_TURN_PLAYED,
    .kills_silent_after = STG_THIRD_TURN_PLAYED,
};

constexpr TARGET_NAME kTargetNames[] = {{shown::kQuirTank, NAME::vure}};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames, .veq_known_as = NAME::veq_st, .jow_by_slot = true};

constexpr SCORING kScoring = {
    .par = 840 * kFramesPerSecond,
    .base = 65,
    .machines = kYW2Types | wz_type(kWzQOVA1) | wz_type(kWzHEBA1),
    .rate = {{
        {RATE_TERM::KILLS, 45, 17},
        {RATE_TERM::KEPT,
         35,
         0,
         {.targets = {shown::kQuirTank}, .types = wz_types(kWzZN_A1, kWzZN_B1), .machines = 4}},
        {RATE_TERM::WINGMEN, 10},
    }},
    .basis_br_wz = {0, 0, 1, 3, 5, 8, 10, 15, 20, 30, 40, 60, 70, 100, 125, 150, 175, 200},
    .experience = true,
    .voices = {461, 462, 463, 464, 465, 467, 468, 470},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE91Actors[] = {
    {0, {FILE_E91TAVA1_CRA, FILE_E91TAVA2_CRA, FILE_E91TAVA3_CRA}},
    {1, {FILE_E91JOW1_CRA}},
    {2, {FILE_E91JOW2_CRA}},
};
constexpr SCENE_ACTOR kE92Actors[] = {
    {0, {FILE_E92TAVA1_CRA, FILE_E92TAVA2_CRA, FILE_E92TAVA3_CRA}},
    {3, {FILE_E92ZN__CRA}},
    {4, {FILE_E92JIP_CRA}},
};
constexpr SCENE_ACTOR kE93Actors[] = {
    {4, {FILE_E93JIP_CRA}},
};
constexpr SCENE_ACTOR kE94Actors[] = {
    {0, {FILE_E94TAVA1_CRA, FILE_E94TAVA2_CRA, FILE_E94TAVA3_CRA}},
    {4, {FILE_E94JIP_CRA}},
    {5, {FILE_E94HEB_CRA}},
};
constexpr SCENE_ACTOR kE95Actors[] = {
    {0, {FILE_E95TAVA1_CRA, FILE_E95TAVA2_CRA, FILE_E95TAVA3_CRA}},
};
constexpr SCENE_PROP kE92Props[] = {{126, 39}, {126, 40}, {126, 41}, {126, 42}, {126, 43},
                                    {126, 44}, {126, 45}, {126, 46}, {126, 47}, {126, 48}};
constexpr SCENE kScenes[] = {
    {"E91", ROW_START, 530, FILE_E91DMY_CRA, kE91Actors, {}, FILE_ST09SC01_XTS, FILE_ST090101_CUT, 3},
    {"E92", ROW_FIRST_TURN, 527, FILE_E92DMY_CRA, kE92Actors, kE92Props, FILE_ST09SC02_XTS, FILE_ST090201_CUT,
     1},
    {"E93", ROW_SECOND_TURN, 528, FILE_E93DMY_CRA, kE93Actors, {}, FILE_ST09SC03_XTS, FILE_ST090301_CUT, 1},
    {"E94", ROW_THIRD_TURN, 529, FILE_E94DMY_CRA, kE94Actors, {}, FILE_ST09SC04_XTS, FILE_ST090401_CUT, 1},
    {"E95", ROW_WON, 526, FILE_E95DMY_CRA, kE95Actors, kE92Props, FILE_ST09SC05_XTS, FILE_ST090501_CUT, 1},
};
constexpr FLOW kFlow = {.models_unlocked = VIEW_ZN | VIEW_JIP | VIEW_QOV | VIEW_HEB, .ending = true};
constexpr MISSION kMissions[] = {
    {0,
     kScript,
     kCast,
     kScoring,
     {FILE_JSUBTTL9_XTS,
      film_bit(FILE_MOVIE09_PSS) | film_bit(FILE_MOVIE10_PSS) | film_bit(FILE_PREVIEW_PSS)}},
};

} // namespace

constexpr STAGE kStage09 = {9, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
