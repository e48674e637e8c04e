// Stage 7: the forest.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The missions
// ------------

// Three brothers hunt the carrier. When one of them is hurt, they attack as one. The other mission differs in
// the aircraft.
namespace mission {
using namespace script;

// The brothers stay at the player all three together, so each of them hurts less than the others, who come
// only while he can bear it.
constexpr STRENGTH kBrother = {.lasts = 1.4f, .hurts = 0.6f};

// clang-format off
constexpr ROUTE kFromTheWest = {{3789, 13930}, {9347, 13547}, {14212, 15697}, {16883, 16071}, {21414, 15217}};

constexpr ENTRY player = place({26685, 17410});
constexpr ENTRY zud = machine(kWzJOWB1, kZud, kJowPilot, kTakesAnyFoe).walks(
    {{26198, 19182}, {25856, 20150}, {20129, 20196}, {19867, 27201}});
constexpr ENTRY wox = machine(kWzBUQB1, kWox, kBuqPilot, kGuardsInPlace).defends({21320, 15927}, 4000);
constexpr ENTRY eldest = with(kBrother, machine(kWzKUXA1, Pilot{6}, kEldestBrother, kPrefersPlayer).walks(
    {{18357, 34109}, {18315, 22625}, {20061, 20019}, {22669, 17355}}));
constexpr ENTRY second = with(kBrother, machine(kWzKUXA1, Pilot{7}, kCirclingBrother, kPrefersPlayer).walks(
    {{19170, 34410}, {20205, 27120}, {21240, 19830}}));
constexpr ENTRY youngest = with(kBrother, machine(kWzKUXA1, Pilot{8}, kChargingBrother, kRaidsBuildings).walks(
    {{11530, 7858}, {18746, 7855}, {22510, 11733}}));
constexpr ENTRY raider_1 = machine(kWzYW2A1, kVorxPilot, kVeteranGunner, kRaidsBuildings).walks(
    {{9368, 16682}, {16803, 17673}, {21657, 16705}});
constexpr ENTRY raider_2 = machine(kWzYW2A1, kVorxPilot, kVeteranBrawler, kRaidsBuildings).walks(
    {{3736, 15576}, {9372, 15055}, {14501, 12686}, {21459, 11667}});
constexpr ENTRY raider_3 = machine(kWzYW2A1, kVorxPilot, kVeteranGunner, kRaidsBuildings).walks(kFromTheWest);
constexpr ENTRY raider_4 = machine(kWzYW2A1, kVorxPilot, kVeteranBrawler, kRaidsBuildings).walks(
    kFromTheWest);
constexpr ENTRY players_stand = place({26025, 20099}, 90_deg);
constexpr ENTRY zuds_post = orders(kJowPilot, kGuardsAndSallies).defends({19231, 14568}, 3000, -45_deg);
constexpr ENTRY woxs_post = orders(kBuqPilot, kGuardsInPlace).defends({21320, 15927}, 4000);
constexpr ENTRY at_the_player = orders(kChargingBrother, kHuntsPlayerAnywhere).standing(POINT{}, {}, AI_NONE, {});
constexpr ENTRY head_of_file = place({{31060, 19970}, {27445, 20095}, {23830, 20220}}, -90_deg);
constexpr ENTRY middle_of_file = place({{31260, 19970}, {27645, 20095}, {24030, 20220}}, -90_deg);
constexpr ENTRY end_of_file = place({{31460, 19970}, {27845, 20095}, {24230, 20220}}, -90_deg);
// clang-format on

constexpr FieldUnit jet{0}, wing{1};
constexpr Building carrier{.display_number = 59, .body_alone = true};
constexpr Flag mourned, at_the_carrier, boasted;
constexpr Timer since_arrival;
constexpr Label kTheyLineUp{110}, kAllTogether{111};

constexpr SCRIPT kScript = compile({
    once(enter(player), enter(zud), wreck_stays(zud), enter(wox), wreck_stays(wox), watch(carrier),
         limit(kSideVorx, 4)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(qib::kBekLost), go(kLost)),
    when(life(zud) <= 0).then(set(zud_lost)),
    when(life(wox) <= 0).then(set(wox_lost)),
    in_step(kWon),
    when(life(carrier) <= 0).then(say(qib::kCarrierLost), go(kLost)),
    in_step(kTheyLineUp),

    // Talk
    when(life(player) <= 70).then(say(qib::kSeventy)),
    when(life(player) <= 30).then(say(qib::kThirty)),
    when(life(carrier) <= 50).then(say(qib::kCarrierAtHalf)),
    when(life(carrier) <= 20).then(say(qib::kCarrierNearlyLost)),
    when(stands_on(player, eldest), life(eldest) >= 1).then(say(enemy::kOffMyShoulders)),
    when(hits(eldest, player), !boasted, life(eldest) >= 1).then(say(enemy::kFeelThat), set(boasted)),
    when(hits(second, player), !boasted, life(eldest) >= 1).then(say(enemy::kFeelThat), set(boasted)),
    when(hits(youngest, player), !boasted, life(eldest) >= 1).then(say(enemy::kFeelThat), set(boasted)),

    when(boasted, life(player) <= 85).then(say(qib::kGuardHoldsShells)),

    in_step(kOpening),
    in_step(kAllTogether),

    section(kOpening).then(music(kWarmFront), say(qib::kNightWatch), enter(eldest), enter(second),
                           enter(youngest), undying(eldest), undying(second), undying(youngest)),
    when(life(eldest) <= 50, hits(player, eldest, kOnBody)).then(go(kTheyLineUp)),
    when(life(second) <= 50, hits(player, second, kOnBody)).then(go(kTheyLineUp)),
    when(life(youngest) <= 50, hits(player, youngest, kOnBody)).then(go(kTheyLineUp)),
    when(!at_the_carrier, within(10000, eldest, carrier))
        .then(say(qib::kClosingIn), set(at_the_carrier), restart(since_arrival)),
    when(!at_the_carrier, within(10000, second, carrier))
        .then(say(qib::kClosingIn), set(at_the_carrier), restart(since_arrival)),
    when(!at_the_carrier, within(10000, youngest, carrier))
        .then(say(qib::kClosingIn), set(at_the_carrier), restart(since_arrival)),
    when(at_the_carrier, since_arrival >= 5_s).then(say(enemy::kOpenTheDoor)),
    end_of_section,

    scene(kTheyLineUp, END_FIRST_TURN, kAllTogether, say(enemy::kBrothersToMe)),

    section(kAllTogether)
        .then(music(kColdFront), free_radio, say(enemy::kAllThreeTogether), put(player, players_stand),
              put(zud, zuds_post), order(zud, zuds_post), put(wox, woxs_post), order(wox, woxs_post),
              put(eldest, head_of_file), put(second, middle_of_file), put(youngest, end_of_file),
              mortal(eldest), mortal(second), mortal(youngest), form_file(eldest, second, youngest),
              file_attacks(player)),
    when(!alternative_mission).then(start(jet)),
    when(alternative_mission).then(start(wing)),

    // Raiders come for the carrier while the player can bear it.
    when(life(player) >= 50).then(enter(raider_1)),
    when(life(player) >= 50, destroyed(eldest), room_for(raider_2)).then(enter(raider_2)),
    when(life(player) >= 50, destroyed(second), room_for(raider_3)).then(enter(raider_3)),
    when(life(player) >= 50, destroyed(youngest), room_for(raider_4)).then(enter(raider_4)),

    when(since_last_scene >= 4_s).then(say(qib::kTheyMarchInFile)),
    when(destroyed(second), destroyed(youngest)).then(order(eldest, at_the_player)),
    when(destroyed(youngest), destroyed(eldest)).then(order(second, at_the_player)),
    when(destroyed(eldest), destroyed(second)).then(order(youngest, at_the_player)),
    when(on_field(raider_1), since_last_scene >= 9_s).then(say(qib::kRaiderFromTheWest)),
    when(on_field(raider_1), since_last_scene >= 15_s).then(say(qib::kTooClose)),
    when(life(eldest) <= 0).then(say(enemy::kFourthBrother)),
    when(!mourned, life(eldest) >= 1, destroyed(second)).then(say(enemy::kBrother), set(mourned)),
    when(!mourned, life(eldest) >= 1, destroyed(youngest)).then(say(enemy::kBrother), set(mourned)),
    when(machines(kSideVorx) == 0).then(say(qib::kCarrierIsSafe), go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
constexpr CAST kCast = with({.hurts = 2.2f}, cast(kWzTAVC1, {{kWzJOWB1}, {kWzBUQB1}},
                                                  {{kWzKUXA1},
                                                   {kWzKUXA1},
                                                   {kWzKUXA1},
                                                   with_foot_missiles(kWzYW2A1),
                                                   with_foot_missiles(kWzYW2A1),
                                                   with_foot_missiles(kWzYW2A1)}));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::qib::kLeavingTheField, voices::qib::kLeavingTheField}};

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

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kJet, kind::kWing};
constexpr FIELD_UNITS kFieldUnits = {.mapunit_list = kMapUnits};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{0, SE_JET, .5f}, {85, SE_JET, .5f}};
constexpr EFFECTS kEffects = {
    .particle_tint = {0, 0, .08f, 0},
    .flare_bombs = STAGE_FLARE_BOMBS{.shine_on_player = false},
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kWing = 0, kKwo = 14, kCarrier = 59, kJet = 85 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z           radius     centre     rim        jitter  speed
    {22948.682,  15098.109,  11096.033, 50,        14.539062, 5,      1.999999},
    {28959.318,  31695.121,  5716.4062, 14.890625, 0,         5,      1},
    {14763.301,  32995.26,   8335.7705, 20.195312, 10.226562, 5,      1.499999},
    {7500,       37289.062,  5322.6562, 10.46875,  3.492188,  5,      1.25},
    {24659.375,  37892.188,  6989.0625, 8.210938,  1.773438,  5,      1.499999},
    {35534.375,  35450,      6414.8438, 7.117188,  2.03125,   5,      1.999999},
    {23028.125,  26048.438,  7959.375,  15.203125, 2.523438,  5,      1.749999},
    {35423.438,  22470.312,  8688.281,  4.515625,  1.8125,    5,      1.499999},
    {32739.062,  10448.4375, 8864.489,  15.015625, 2.804688,  5,      1},
    {8617.1875,  22568.75,   8541.406,  9.9375,    2.46875,   5,      1},
    {11567.1875, 9104.6875,  8608.594,  20.414062, 4.9375,    5,      2.499999},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN | RADIO_UNIT | RADIO_CARRIER,
    .talkers = TALKS_QIB,
    .carrier_target = shown::kCarrier,
    .carrier = {CARRIER::BUILDING, shown::kCarrier},
};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kCarrier, NAME::vk_st},
    {shown::kWing, NAME::yix_st},
    {shown::kKwo, NAME::kwo_st},
    {shown::kJet, NAME::vix_st},
};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames, .veq_known_as = NAME::veq_st};

constexpr SCORING kScoring = {
    .par = 330 * kFramesPerSecond,
    .base = 60,
    .machines = kYW2Types | wz_type(kWzKUXA1),
    .rate = {{
        {RATE_TERM::KILLS, 45, 7},
        {RATE_TERM::WINGMEN, 15},
        {RATE_TERM::CARRIER, 25},
    }},
    .basis_br_wz = {0, 2, 5, 10, 35, 70, 110, 160},
    .experience = true,
    .experience_bonus = 100,
    .voices = {479, 480, 481, 482, 483, 484, 485, 486},
};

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
constexpr SCENE_PROP kE71Props[] = {{59, 39}, {85, 92}};
constexpr SCENE_PROP kE72Props[] = {{59, 39}, {0, 92}};
constexpr SCENE_PROP kE74Props[] = {{59, 39}};
constexpr SCENE kScenes[] = {
    {"E71", ROW_START, 519, FILE_E71DMY_CRA, kE71Actors, kE71Props},
    {"E72", ROW_OTHER_START, 520, FILE_E72DMY_CRA, kE72Actors, kE72Props},
    {"E73", ROW_FIRST_TURN, 518, FILE_E73DMY_CRA, kE73Actors, {}, FILE_ST07SC03_XTS},
    {"E74", ROW_WON, 517, FILE_E74DMY_CRA, kE74Actors, kE74Props},
};
constexpr FLOW kFlow = {.models_unlocked = VIEW_KUX};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL7_XTS, film_bit(FILE_MOVIE07A_PSS)}},
    {GLB_ALTERNATIVE,
     kScript,
     kCast,
     kScoring,
     {FILE_JSUBTTL7_XTS, film_bit(FILE_MOVIE07B_PSS), ROW_OTHER_START}},
};

} // namespace

constexpr STAGE kStage07 = {7, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
