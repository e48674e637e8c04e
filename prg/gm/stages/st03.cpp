// Stage 3: the base at night.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// Machines come for the carrier's hangar until their commander is driven off. Then the bombers come.
namespace mission {
using namespace script;

// clang-format off
constexpr ROUTE kEastRoad = {{27800, 34800}, {27800, 24550}, {27800, 14300}};
constexpr ROUTE kMiddleRoad = {{29000, 21350}, {21700, 21350}, {14400, 21350}};
constexpr ROUTE kNorthRoad = {{7400, 30300}, {16350, 30300}, {25300, 30300}};
constexpr ROUTE kSouthRoadEastward = {{9230, 11100}, {18515, 11100}, {27800, 11100}};
constexpr ROUTE kSouthRoadWestward = {{27800, 11100}, {18515, 11100}, {9230, 11100}};

constexpr ENTRY player = place({19700, 25900});
constexpr ENTRY zud = machine(kWzJOWB1, kZud, kJowPilot, kGuardsInPlace).defends({20000, 21500}, 3000);
constexpr ENTRY wox = machine(kWzBUQB1, kWox, kBuqPilot, kGuardsInPlace).defends({19135, 21500}, 4000);
constexpr ENTRY western = machine(kWzYW2B1, kVorxPilot, kSoldier, kTakesAnyFoe).walks(
    {{17100, 38600}, {17100, 16300}, {11900, 16300}, {11900, 38600}});
constexpr ENTRY eastern = machine(kWzYW2B1, kVorxPilot, kSoldier, kTakesAnyFoe).walks(
    {{24000, 38700}, {24000, 25900}, {29050, 25900}, {29050, 38700}});
constexpr ENTRY commander = with(kAce, machine(kWzYUBA2, kVorxCommander, kCommanderAtNight, kHuntsPlayer).walks(
    {{11905, 40572}, {12888, 30393}, {17141, 30317}, {17128, 40548}},
    {{28955, 40084}, {30139, 30484}, {22806, 30266}, {22647, 38646}}));
constexpr ENTRY relief_1 = machine(kWzYW2B1, kVorxPilot, kBrawler, kTakesAnyFoe).walks(
    kMiddleRoad, kNorthRoad, kEastRoad, kNorthRoad);
constexpr ENTRY relief_2 = machine(kWzYW2B1, kVorxPilot, kSoldier, kTakesAnyFoe).walks(
    kMiddleRoad, kNorthRoad, kEastRoad, kNorthRoad);
constexpr ENTRY relief_3 = machine(kWzYW2B1, kVorxPilot, kBrawler, kTakesAnyFoe).walks(
    kMiddleRoad, kNorthRoad, kEastRoad, kNorthRoad);
constexpr ENTRY for_player = orders(kBrawler, kHuntsPlayerAnywhere).follows(
    player, {0, 600}, player.root[0].pos[0]);
constexpr ENTRY night_1 = machine(kWzYW2B1, kVorxPilot, kBrawler, kTakesAnyFoe).walks(
    kMiddleRoad, kSouthRoadEastward, kSouthRoadWestward, kSouthRoadEastward);
constexpr ENTRY night_2 = machine(kWzYW2B1, kVorxPilot, kSoldier, kTakesAnyFoe).walks(
    kMiddleRoad, kSouthRoadEastward, kSouthRoadWestward, kSouthRoadEastward);
constexpr ENTRY night_3 = machine(kWzYW2B1, kVorxPilot, kBrawler, kTakesAnyFoe).walks(
    kMiddleRoad, kSouthRoadEastward, kSouthRoadWestward, kSouthRoadEastward);
constexpr ENTRY night_4 = machine(kWzYW2B1, kVorxPilot, kSoldier, kTakesAnyFoe).walks(
    kMiddleRoad, kSouthRoadEastward, kSouthRoadWestward, kSouthRoadEastward);
constexpr ENTRY south_end = place({19400, 11100}, 180_deg);
// clang-format on

constexpr FieldUnit first_bomber{0}, second_bomber{1}, lead_bomber{2}, fourth_bomber{3}, fifth_bomber{4};
constexpr FieldUnits first_escort{10, 10}, second_escort{20, 10}, lead_escort{30, 10}, fourth_escort{40, 10},
    fifth_escort{50, 10};
constexpr Building hangar{.display_number = 168};
constexpr RouteChoice kByQuarter = by_quarter({19550, 25900});
constexpr RouteChoice kBySide = by_x(19550);
constexpr POINT kBase = {19500, 19500};
constexpr Flag told_of_wingman, told_of_base, commander_came, first_bomber_down,
    commander_beaten = story_flag(STORY_YUB_BEATEN_AT_BASE);
constexpr Timer since_first_bomber, since_western, since_eastern;
constexpr Label kCommanderRetires{110}, kBombers{111};

constexpr SCRIPT kScript = compile({
    once(enter(player), enter(zud), wreck_stays(zud), enter(wox), wreck_stays(wox), limit(kSideVorx, 3),
         watch(hangar)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(tiq::kAnswerMe), go(kLost)),
    when(life(zud) <= 0).then(set(zud_lost)),
    when(life(wox) <= 0).then(set(wox_lost)),
    in_step(kWon),
    when(buildings(kSideQuir) == 0).then(say(tiq::kHangarGone), go(kLost)),
    in_step(kCommanderRetires),
    when(life(player) <= 50).then(say(tiq::kWatchYourArmour)),
    when(life(player) <= 25).then(say(tiq::kArmourNearlyGone)),
    when(damage_state(hangar) == 1).then(say(tiq::kHangarHit)),

    in_step(kOpening),
    in_step(kBombers),

    section(kOpening).then(say(tiq::kTwoFromTheNorth), music(kStalking), enter(western, kByQuarter),
                           enter(eastern, kByQuarter)),

    // Each of the two is relieved while the player can bear it.
    when(destroyed(western), life(player) >= 40, room_for(relief_1))
        .then(enter(relief_1, kByQuarter), say(tiq::kAnotherMachine)),
    when(destroyed(eastern), life(player) >= 40, room_for(relief_2))
        .then(enter(relief_2, kByQuarter), say(tiq::kAnotherMachine)),
    when(!commander_came, battle_time >= 2_min, room_for(commander))
        .then(enter(commander, kBySide), undying(commander), set(commander_came), say(tiq::kAnotherMachine)),
    when(!commander_came, machines(kWzYW2B1) == 0, room_for(commander))
        .then(enter(commander, kBySide), undying(commander), set(commander_came), say(tiq::kAnotherMachine)),
    when(machines(kWzYW2B1) == 0, room_for(relief_3))
        .then(enter(relief_3, kByQuarter), say(tiq::kAnotherMachine)),

    // Whoever stays at the hangar isn't left alone there.
    when(on_field(relief_1)).then(restart(since_western)),
    when(on_field(relief_2)).then(restart(since_eastern)),
    when(on_field(commander), radio_quiet).then(say(tiq::kTheirCommander)),
    when(on_field(relief_1), since_western >= 20_s).then(order(relief_1, for_player)),
    when(on_field(relief_2), since_eastern >= 20_s).then(order(relief_2, for_player)),

    // The first two bombers
    when(battle_time >= 30_s).then(start(first_bomber), start(first_escort), say(tiq::kBomber)),
    when(battle_time >= 1_min + 30_s, z_of(second_bomber) >= 14307, life(second_bomber) >= 1)
        .then(say(tiq::kBomberOverFence)),
    when(battle_time >= 30_s, destroyed(first_bomber))
        .then(set(first_bomber_down), restart(since_first_bomber)),
    when(battle_time >= 1_min + 30_s)
        .then(start(second_bomber), start(second_escort), say(tiq::kSecondBomber)),
    when(battle_time >= 30_s, life(first_bomber) <= 0).then(say(tiq::kOneDown)),
    when(battle_time >= 1_min + 30_s, life(second_bomber) <= 0).then(say(tiq::kOneDown)),

    // Talk
    when(locks(player, commander)).then(say(ace::kLookAtMe)),
    when(locks(commander, player)).then(say(ace::kThereYouAre)),
    when(!told_of_wingman, is_hit(zud), hit_by_other_type(zud))
        .then(set(told_of_wingman), say(tiq::kWingmanUnderFire)),
    when(!told_of_wingman, is_hit(wox), hit_by_other_type(wox))
        .then(set(told_of_wingman), say(tiq::kWingmanUnderFire)),
    when(!told_of_base, within(6000, western, kBase)).then(set(told_of_base), say(tiq::kInsideTheBase)),
    when(!told_of_base, within(6000, eastern, kBase)).then(set(told_of_base), say(tiq::kInsideTheBase)),
    when(!told_of_base, within(6000, relief_1, kBase)).then(set(told_of_base), say(tiq::kInsideTheBase)),
    when(!told_of_base, within(6000, relief_2, kBase)).then(set(told_of_base), say(tiq::kInsideTheBase)),
    when(!told_of_base, within(6000, relief_3, kBase)).then(set(told_of_base), say(tiq::kInsideTheBase)),

    when(beats(player, commander))
        .then(set(commander_beaten), gives_up(commander), say(ace::kEnoughForOneNight),
              go(kCommanderRetires)),
    when(within(6000, commander, kBase)).then(say(tiq::kInsideTheBase), go(kCommanderRetires)),
    end_of_section,

    section(kCommanderRetires).then(hold_radio, step(kCommanderRetires)),
    // A hangar that has just been hit for the last time still has to fall. Then all is lost.
    when(radio_quiet, life(hangar) >= 1).then(end(END_FIRST_TURN), step(kBombers), stop_music),
    end_of_section,

    section(kBombers).then(withdraw(kSideVorx), withdraw(first_escort), withdraw(second_escort),
                           put(player, south_end), withdraw(commander), say(tiq::kThreeMoreBombers),
                           music(kWarmFront), free_radio, limit(kSideVorx, 1)),
    when(whole(first_bomber)).then(withdraw(first_bomber)),
    when(whole(second_bomber)).then(withdraw(second_bomber)),
    when(since_last_scene >= 5_s).then(start(lead_bomber), chase_player(lead_bomber), start(lead_escort)),
    when(since_last_scene >= 10_s).then(start(fourth_bomber), start(fourth_escort)),
    when(since_last_scene >= 15_s).then(start(fifth_bomber), start(fifth_escort)),
    when(life(player) >= 50).then(limit(kSideVorx, 2)),
    when(life(player) >= 40, room_for(night_1)).then(enter(night_1, kByQuarter)),
    when(life(player) >= 40, room_for(night_2)).then(enter(night_2, kByQuarter)),
    when(life(player) >= 40, room_for(night_3)).then(enter(night_3, kByQuarter)),
    when(life(player) >= 40, room_for(night_4)).then(enter(night_4, kByQuarter)),

    when(life(fourth_bomber) <= 0).then(say(tiq::kOneDown)),
    when(life(fifth_bomber) <= 0).then(say(tiq::kOneDown)),
    // KEPT: the stage is also won when the lead bomber arrives over the base.
    when(destroyed(lead_bomber)).then(go(kWon)),
    when(x_of(lead_bomber) >= 16375, x_of(lead_bomber) <= 22625, z_of(lead_bomber) >= 20500,
         z_of(lead_bomber) <= 26750)
        .then(go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player), say(crew::kNightIsOurs)),
    ending(kLost, END_LOST),
});
constexpr CAST kCast = with({.hurts = .85f, .razes = 1.3f},
                            cast(kWzTAVC1, {{kWzJOWB1}, {kWzBUQB1}}, {{kWzYUBA2}, {kWzYW2B1}, {kWzYW2B1}}));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::tiq::kLeavingTheField, voices::tiq::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{0.46f, 0.6f, 0.91f}, {0.45f, 0.28f, 0.2f}},
     .light_amb = {0.23f, 0.25f, 0.33f},
     .pers = 60,
     .depth = 7500,
     .light_dir = {{-60, 20}, {55, 170}},
     .back_col = {0, 0, 0},
     .fog_nf = {0, 7000},
     .fog_col = {10, 5, 0},
     .sky = {.type = kSkyBand, .height = -5600, .deg = -70, .loop = 2, .dy = 3, .depth = 8100}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 7000, .x_max = 32000, .z_min = 7000, .z_max = 42000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr int kWatched[] = {168, 84}; // The hangar, and the carrier in it.
constexpr FIELD kField = {
    .plates_x = 60,
    .plates_z = 75,
    .area_cell = 640,
    .areas_x = 61,
    .areas_z = 75,
    .building_models = 173,
    .explored = 3750,
    .explored_by_side = true,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .watched = kWatched,
    .shadow = kShadowOnFieldUnits,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kFighter, kind::kBomber};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .bombs_seek = kSeekMachines | kSeekObjects,
    .bomber = kBomberTwoPhases,
};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{129, SE_ROTOR}, {126, SE_JET, .5f}};
constexpr EFFECTS kEffects = {
    .particle_clip = 7000,
    .particle_tint = {0, 0, .08f, 0},
    .flare_bombs = STAGE_FLARE_BOMBS{.shine_on_player = true},
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kFighter = 126, kBomber = 129, kHangar = 168 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x          z          radius     centre     rim       jitter  speed
    {25763.621, 26346.672, 10700.781, 34.775383, 4.664062, 5,      1.999999},
    {13371.434, 14712.297, 11835.156, 35.078125, 2.632812, 5,      1.999999},
    {28671.434, 10074.797, 10949.219, 14.960938, 7,        5,      1},
    {12590.184, 35917.188, 14082.031, 29.710938, 2.851562, 5,      2.499999},
    {29918.309, 40385.938, 7399.0713, 14.617188, 2.164062, 5,      1.999999},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN | RADIO_CARRIER,
    .talkers = TALKS_TIQ,
    .carrier_target = shown::kHangar,
    .carrier = {CARRIER::BUILDING, shown::kHangar},
};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kBomber, NAME::rux_st},
    {shown::kFighter, NAME::huv_st},
    {shown::kHangar, NAME::vk_st},
};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames};

constexpr SCORING kScoring = {
    .par = 450 * kFramesPerSecond,
    .base = 50,
    .machines = kYW2Types,
    .ships = {shown::kBomber},
    .others = {shown::kFighter},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 55, 58},
        {RATE_TERM::CARRIER, 25},
    }},
    .basis_br_wz = {0, 2, 5, 10, 15, 25, 40, 60, 85, 100},
    .basis_br_bs = {0, 5, 25, 50, 75, 100},
    .bands = {{{6, 2}, {11, 5}, {16, 10}, {21, 15}, {26, 25}, {31, 40}, {36, 60}, {41, 85}, {45, 100}}},
    .experience = true,
    .voices = {471, 472, 473, 474, 475, 476, 477, 478},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE31Actors[] = {
    {0, {FILE_E31TAVC1_CRA, FILE_E31TAVC2_CRA, FILE_E31TAVC3_CRA}},
    {4, {FILE_E31YUB_CRA}},
    {5, {FILE_E31YW21_CRA}},
    {6, {FILE_E31YW22_CRA}},
};
constexpr SCENE_ACTOR kE32Actors[] = {
    {4, {FILE_E32YUB_CRA}},
};
constexpr SCENE_ACTOR kE33Actors[] = {
    {0, {FILE_E33TAVC1_CRA, FILE_E33TAVC2_CRA, FILE_E33TAVC3_CRA}},
    {1, {FILE_E33JOW_CRA}},
    {2, {FILE_E33BUQ_CRA}},
};
constexpr SCENE_PROP kE31Props[] = {{84, 79}};
constexpr SCENE_PROP kE32Props[] = {{84, 11},  {129, 54}, {129, 57}, {129, 60}, {129, 63}, {129, 66},
                                    {126, 69}, {126, 71}, {126, 73}, {126, 75}, {126, 77}, {126, 79},
                                    {126, 81}, {126, 83}, {126, 85}, {126, 87}, {126, 89}, {126, 91}};
constexpr SCENE_PROP kE33Props[] = {{84, 1},   {129, 103}, {129, 106}, {129, 109}, {129, 112}, {129, 115},
                                    {126, 59}, {126, 61},  {126, 63},  {126, 65},  {126, 67},  {126, 69},
                                    {126, 71}, {126, 73},  {126, 75},  {126, 77},  {126, 79},  {126, 81}};
constexpr SCENE kScenes[] = {
    {"E31", ROW_START, 505, FILE_E31DMY_CRA, kE31Actors, kE31Props, FILE_ST03SC01_XTS, FILE_ST030101_CUT, 1},
    {"E32", ROW_FIRST_TURN, 504, FILE_E32DMY_CRA, kE32Actors, kE32Props, FILE_ST03SC02_XTS, FILE_ST030201_CUT,
     3},
    {"E33", ROW_WON, 503, FILE_E33DMY_CRA, kE33Actors, kE33Props},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading,
                        .kill_total = KILLS_ADDED,
                        .lights = {-1.0471976f, 0.34906587f, {0.6f, 1.2f, 3}, {0.01f, 0.05f, 0.13f}}};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL3_XTS, film_bit(FILE_MOVIE03_PSS)}},
};

} // namespace

constexpr STAGE kStage03 = {3, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
