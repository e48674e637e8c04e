// Stage 6: the landship.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// The landship and the ace have to be beaten, in either order, and the carrier has to live.
namespace mission {
using namespace script;

// clang-format off
constexpr ENTRY player = place({13654, 38199}, 135_deg);
// The two hold on until the landship has been stopped and somebody can come.
constexpr ENTRY zud = with({.lasts = 2}, machine(kWzJOWC1, kZud, kHesitant, kGuardsBesideAce).defends(
    {{19682, 19454}, {22769, 19454}, {25938, 16870}}, 3000));
constexpr ENTRY wox = with({.lasts = 1.5f}, machine(kWzBUQC1, kWox, kBuqPilot, kGuardsInPlace).defends(
    {13490, 16600}, 4000, -130_deg));
constexpr ENTRY veq =
    with({.lasts = 1.8f, .hurts = 1.3f}, machine(kWzVEQB1, kVeqAce, kShoreAce, kPrefersPlayer).walks(
        {{26923, 17184}, {24097, 17607}, {21169, 19249}, {19400, 19434}}));
constexpr ENTRY late_raider = machine(kWzYW2C3, Pilot{20}, kPlodder, kRaidsCarrier).walks(
    {{19989, 432}, {19040, 8815}, {17679, 11481}, {17679, 14155}, {16038, 14941}, {16038, 16095}});
constexpr ENTRY raider = machine(kWzYW2C3, kVorxPilot, kFlanker, kRaidsCarrier).walks(
    {{8300, 17660}, {10895, 17130}, {13490, 16600}});
constexpr ENTRY relief_1 = machine(kWzYW2C3, kVorxPilot, kFlanker, kRaidsCarrier).walks(
    {{3450, 26280}, {11575, 22940}, {19700, 19600}},
    {{38000, 20750}, {28725, 20060}, {19450, 19370}});
constexpr ENTRY relief_2 = machine(kWzYW2C3, kVorxPilot, kFlanker, kRaidsCarrier).walks(
    {{2894, 24845}, {8536, 22143}, {19958, 19408}},
    {{38360, 18880}, {29055, 19110}, {19750, 19340}});
constexpr ENTRY beside_the_ship = place({15400, 27000}, 120_deg);
// clang-format on

constexpr FieldUnit landship{0}, carrier{1};
constexpr FieldUnits tops{10, 10};
constexpr RouteChoice kBySide = by_x(22400);
constexpr Flag too_late_for_relief;
constexpr Label kShipBreaks{110}, kAceIsLeft{111}, kAceYields{120}, kShipIsLeft{121}, kWonByShip{210};

constexpr SCRIPT kScript = compile({
    once(enter(player), enter(zud), wreck_stays(zud), enter(wox), wreck_stays(wox), limit(kSideVorx, 3)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(tiq::kAnswerMe), go(kLost)),
    when(destroyed(carrier)).then(say(tiq::kCarrierLost), go(kLost)),
    when(life(zud) <= 0).then(set(zud_lost)),
    when(life(wox) <= 0).then(set(wox_lost)),
    in_step(kWon),
    in_step(kWonByShip),
    in_step(kShipBreaks),
    in_step(kAceYields),

    // Talk
    when(life(player) <= 70).then(say(tiq::kWatchYourArmour)),
    when(life(player) <= 30).then(say(tiq::kArmourNearlyGone)),
    when(life(landship) <= 50, life(landship) >= 26).then(say(tiq::kShipAtHalf)),
    // From now on it lasts until the scene, in which it breaks apart.
    when(life(landship) <= 25, life(landship) >= 2).then(say(tiq::kShipAtQuarter), undying(landship)),
    when(charge_thrown).then(say(tiq::kChargesOnDeck)),
    when(life(carrier) <= 50).then(say(tiq::kCarrierAtHalf)),
    when(life(carrier) <= 20).then(say(tiq::kCarrierNearlyLost)),
    when(life(zud) >= 1, within(3000, player, zud)).then(say(zud_says::kWithYou)),
    when(hits(veq, player, kOnBody)).then(say(ace::kHoldStill)),
    when(life(veq) <= 80, life(veq) >= 21, hits(player, veq, kShotOnBody)).then(say(ace::kAScratch)),
    when(life(veq) <= 80, life(veq) >= 21, hits(player, veq, kBlowOnBody)).then(say(ace::kCloseEnough)),
    when(life(veq) <= 20, hits(player, veq, kOnBody)).then(say(ace::kLikeBadWeather)),

    in_step(kOpening),
    in_step(kAceIsLeft),
    in_step(kShipIsLeft),

    section(kOpening).then(music(kSettingOut), say(tiq::kLandship), start(landship), start(carrier),
                           enter(veq), undying(veq), enter(raider)),
    when(life(landship) <= 1).then(go(kShipBreaks)),
    when(beats(player, veq)).then(gives_up(veq), go(kAceYields)),
    when(battle_time >= 1_min).then(enter(late_raider)),
    end_of_section,

    scene(kShipBreaks, END_FIRST_TURN, kAceIsLeft),

    section(kAceIsLeft)
        .then(music(kLastEnemy), free_radio, say(tiq::kNowTheAce), put(player, beside_the_ship),
              mortal(landship), wreck(landship), halt(landship), start(tops)),
    when(!too_late_for_relief, room_for(relief_1), life(player) >= 50).then(enter(relief_1, kBySide)),
    when(!too_late_for_relief, room_for(relief_2), life(player) >= 70).then(enter(relief_2, kBySide)),
    once(set(too_late_for_relief)),
    when(beats(player, veq)).then(gives_up(veq), go(kWon)),
    end_of_section,

    scene(kAceYields, END_SECOND_TURN, kShipIsLeft),

    section(kShipIsLeft)
        .then(music(kLastEnemy), free_radio, say(tiq::kNowTheShip), withdraw(veq), start(tops)),
    when(!too_late_for_relief, room_for(relief_1), life(player) >= 50).then(enter(relief_1, kBySide)),
    when(!too_late_for_relief, room_for(relief_2), life(player) >= 70).then(enter(relief_2, kBySide)),
    once(set(too_late_for_relief)),
    when(life(landship) <= 1).then(go(kWonByShip)),
    end_of_section,

    ending(kWon, END_WON_OTHERWISE, undying(player), undying(carrier)),
    ending(kWonByShip, END_WON, undying(player), undying(carrier)),
    ending(kLost, END_LOST),
});
constexpr CAST kCast =
    with({.hurts = .95f}, cast(kWzTAVD1, {{kWzJOWC1}, {kWzBUQC1}},
                               {{kWzVEQB1}, with_foot_missiles(kWzYW2C3), with_foot_missiles(kWzYW2C3)}));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::tiq::kLeavingTheField, voices::tiq::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{1.23f, 1.15f, 1.11f}, {0.5f, 0.5f, 0.5f}},
     .light_amb = {0.4f, 0.32f, 0.2f},
     .pers = 60,
     .depth = 13000,
     .light_dir = {{-52, 30}, {60, 180}},
     .back_col = {50, 91, 193},
     .fog_nf = {100, 13000},
     .fog_col = {130, 135, 120},
     .sky = {.type = kSkyBand, .height = -3200, .deg = -70, .loop = 2, .dy = 2, .depth = 9000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 4000, .x_min = 8000, .x_max = 32000, .z_min = 8000, .z_max = 40000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 64,
    .plates_z = 76,
    .area_cell = 1280,
    .areas_x = 32,
    .areas_z = 38,
    .building_models = 70,
    .explored = 13000,
    .explored_by_side = true,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .shadow = kShadowOnFieldUnits,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kTankTop, kind::kLandship, kind::kMothership};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .mothership_burns = false,
};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{23, SE_SHIP}};
constexpr EFFECTS kEffects = {
    .sun = {{{-1900, -2550, -3000, 1}, 1.4f}},
    .desert = 140,
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kLandship = 23, kCarrier = 43, kTankTop = 65, kTank = 68 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z          radius     centre     rim        jitter  speed
    {16100.02,   18823.438, 8692.969,  50,        10.125,    5,      2.999998},
    {15368.77,   32709.375, 5567.4062, 24.742188, 6.546875,  5,      1.499999},
    {27818.75,   33695.312, 5214.8438, 34.710938, 10.398438, 5,      1.999999},
    {29248.438,  39556.25,  5482.8125, 9.9375,    0,         5,      1},
    {20478.125,  38612.5,   6543.75,   7.773438,  2.898438,  5,      1.499999},
    {10245.3125, 37654.688, 6149.2188, 6.757812,  1.710938,  5,      1.249999},
    {22251.562,  26621.875, 7389.8438, 15.015625, 10.09375,  5,      2.249998},
    {8681.25,    26139.062, 7624.2188, 9.601562,  3.0625,    5,      1.749999},
    {27156.25,   14850,     8834.375,  14.726562, 4.859375,  5,      2.999998},
    {32000,      25885.938, 6647.5405, 10.070312, 2.398438,  5,      1.499999},
    {8000,       13765.625, 7558.5938, 10.117188, 1.828125,  5,      1.999998},
    {17508.688,  8563.0625, 5788.2812, 15.265625, 2.976562,  5,      2.999997},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN | RADIO_CARRIER,
    .talkers = TALKS_TIQ,
    .carrier_target = shown::kCarrier,
    .carrier = {CARRIER::FIELD_UNIT, 1},
};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kLandship, NAME::vok_st},
    {shown::kTank, NAME::pelvoro},
    {shown::kTankTop, NAME::pelvoro},
    {shown::kCarrier, NAME::vk_st},
};
constexpr PAUSE_MAP kMap = {.radius = 177, .targets = kTargetNames, .veq_known_as = NAME::veq_st};

constexpr SCORING kScoring = {
    .par = 300 * kFramesPerSecond,
    .base = 60,
    .machines = kYW2Types,
    .bonus_machines = 1,
    .ships = {shown::kLandship},
    .others = {shown::kTankTop},
    .ships_always_count = true,
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 50, 10},
        {RATE_TERM::WINGMEN, 15},
        {RATE_TERM::CARRIER, 20},
    }},
    .basis_br_wz = {0, 20, 40, 60, 80, 100},
    .basis_br_bs = {0, 30},
    .bands = {{{2, 25}, {3, 50}, {4, 75}, {5, 100}}},
    .experience = true,
    .experience_bonus = 100,
    .voices = {479, 480, 481, 482, 483, 484, 485, 486},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE61Actors[] = {
    {0, {FILE_E61TAV_CRA}}, {1, {FILE_E61JOW_CRA}},  {2, {FILE_E61BUQ_CRA}},
    {4, {FILE_E61VEQ_CRA}}, {5, {FILE_E61YW21_CRA}}, {6, {FILE_E61YW22_CRA}},
};
constexpr SCENE_ACTOR kE63Actors[] = {
    {0, {FILE_E63TAV_CRA}},
    {4, {FILE_E63VEQ_CRA}},
};
constexpr SCENE_ACTOR kE64Actors[] = {
    {0, {FILE_E64TAV_CRA}},
};
constexpr SCENE_ACTOR kE65Actors[] = {
    {0, {FILE_E65TAV_CRA}},
    {4, {FILE_E65VEQ_CRA}},
};
constexpr SCENE_PROP kE61Props[] = {{23, 39}, {43, 51}};
constexpr SCENE_PROP kE62Props[] = {{23, 39}, {24, 40}};
constexpr SCENE_PROP kE63Props[] = {{43, 39}, {23, 58}};
constexpr SCENE_PROP kE64Props[] = {{43, 39}, {24, 58}};
constexpr SCENE kScenes[] = {
    {"E61", ROW_START, 516, FILE_E61DMY_CRA, kE61Actors, kE61Props},
    {"E62", ROW_FIRST_TURN, 514, FILE_E62DMY_CRA, {}, kE62Props},
    {"E63", ROW_SECOND_TURN, 515, FILE_E63DMY_CRA, kE63Actors, kE63Props, FILE_ST06SC03_XTS,
     FILE_ST060301_CUT, 2},
    {"E64", ROW_WON, 512, FILE_E64DMY_CRA, kE64Actors, kE64Props},
    {"E65", ROW_WON_OTHERWISE, 513, FILE_E65DMY_CRA, kE65Actors, kE64Props, FILE_ST06SC03_XTS,
     FILE_ST060301_CUT, 2},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading,
                        .fixed_unit = kWzTAVD1,
                        .kill_total = KILLS_JUDGED,
                        .models_unlocked = VIEW_VEQ};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL6_XTS, film_bit(FILE_MOVIE06_PSS)}},
};

} // namespace

constexpr STAGE kStage06 = {6, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
