// Stage 8: the river lock.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The missions
// ------------

// Two waves climb out of the river and make for the lock. Zud and Wox have changed machines.
namespace mission {
using namespace script;

// Whoever stays away from the lock loses it.
constexpr STRENGTH kBreaker = {.razes = 3};

// clang-format off
constexpr ROUTE kAlongTheQuay = {{15577, 23996}, {14692, 23088}, {14733, 20499}, {15930, 18585}};


constexpr ENTRY player = place({15938, 24170}, -135_deg);
constexpr ENTRY wox = machine(kWzJOWB1, kWox, kJowPilot, kKeepsItsHead).walks(kAlongTheQuay);
constexpr ENTRY zud = machine(kWzBUQB1, kZud, kBuqPilotAtTheLock, kKeepsItsHead).walks(
    {{15920, 21150}, {17220, 20025}, {18520, 18900}});
constexpr ENTRY fik_leader = machine(kWzFIKA1, Pilot{17}, kDiver, kTakesAnyFoe).walks(
    {{13466, 10291}, {15010, 12052}, {14986, 16101}, {15905, 18563}, {16014, 21178}, {19691, 21139},
     {19788, 23537}, {30330, 23612}});
constexpr ENTRY fik_2 = machine(kWzFIKA1, kVorxPilot, kBoldDiver, kTakesAnyFoe).walks(
    {{14824, 10090}, {16026, 12053}, {18532, 15859}, {19772, 24778}, {30233, 24679}});
constexpr ENTRY fik_3 = machine(kWzFIKA1, kVorxPilot, kCarefulDiver, kTakesAnyFoe).walks(
    {{10449, 3581}, {16133, 12297}, {17236, 16081}, {17203, 24946}, {29205, 25352}});
constexpr ENTRY fik_raider = with(kBreaker, machine(kWzFIKA1, kVorxPilot, kYoungDiver, kRaidsBuildings).walks(
    {{25421, 18592}, {25786, 22806}, {29773, 23229}}));
constexpr ENTRY wuf_leader = machine(kWzWUFA1, Pilot{14}, kLeaper, kTakesAnyFoe).walks(
    {{18521, 18592}, {18554, 23983}, {30664, 23571}});
constexpr ENTRY wuf_2 = machine(kWzWUFA1, kVorxPilot, kYoungLeaper, kTakesAnyFoe).walks(
    {{23432, 18514}, {19808, 21158}, {15936, 21103}, {15947, 23756}, {29768, 23693}});
constexpr ENTRY wuf_raider = with(kBreaker, machine(kWzWUFA1, kVorxPilot, kYoungLeaper, kRaidsBuildings).walks(
    {{25133, 2552}, {23917, 20463}, {23979, 23776}, {30073, 23716}}));
constexpr ENTRY crossing = place({18532, 23726}, 180_deg);
constexpr ENTRY woxs_round = orders(kJowPilot, kKeepsItsHead).walks(kAlongTheQuay);
// clang-format on

constexpr FieldUnit jet{0}, wing{1}, balloon{2};
constexpr FieldUnits tanks{10, 20}, boats{30, 4}, traffic{50, 50}, townsfolk{100, 50};
constexpr Building gate{.display_number = 81};
constexpr Flag mocked, warned;
constexpr float kAtTheLock = 5000;
constexpr Label kWufSurfaces{110}, kSecondWave{111};

// The two missions end in different scenes.
consteval SCRIPT script_ending_with(END_CODE won) {
    return compile({
        once(enter(player), enter(wox), wreck_stays(wox), watch(gate), limit(kSideVorx, 4)),

        // At any time
        in_step(kLost),
        when(life(player) <= 0).then(say(qib::kBekLost), go(kLost)),
        when(life(wox) <= 0).then(set(wox_lost)),
        when(life(zud) <= 0).then(set(zud_lost)),
        in_step(kWon),
        when(life(gate) <= 0).then(say(qib::kGateGone), go(kLost)),
        in_step(kWufSurfaces),

        // Talk
        when(life(player) <= 70).then(say(qib::kSeventy)),
        when(life(player) <= 30).then(say(qib::kThirty)),
        when(life(gate) <= 80).then(say(qib::kGateHit)),
        when(life(gate) <= 20).then(say(qib::kGateWontHold)),
        when(alive(boats) == 3).then(say(qib::kOneBoatGone)),

        in_step(kOpening),
        in_step(kSecondWave),

        section(kOpening).then(music(kWarmFront), say(crew::kUpTheRiver), enter(fik_leader), enter(fik_2),
                               enter(fik_3), start(balloon), start(tanks), start(boats), start(traffic),
                               start(townsfolk)),
        when(!alternative_mission).then(start(jet)),
        when(alternative_mission).then(start(wing)),
        when(battle_time >= 1_min).then(say(qib::kTheyWantTheLock)),
        when(machines(kSideVorx) == 0).then(go(kWufSurfaces)),
        when(!mocked, hit_by_tav_vulcan(fik_leader)).then(say(diver::kWaterCarriesShots), set(mocked)),
        when(!mocked, hit_by_tav_vulcan(fik_2)).then(say(diver::kWaterCarriesShots), set(mocked)),
        when(!mocked, hit_by_tav_vulcan(fik_3)).then(say(diver::kWaterCarriesShots), set(mocked)),
        end_of_section,

        scene(kWufSurfaces, END_FIRST_TURN, kSecondWave, say(qib::kSomethingElse)),

        section(kSecondWave)
            .then(music(kWarmFront), free_radio, enter(zud), wreck_stays(zud), put(player, crossing),
                  put(wox, woxs_round), order(wox, woxs_round), enter(wuf_leader), enter(wuf_2),
                  enter(wuf_raider), enter(fik_raider)),
        when(alive(boats) >= 1).then(say(qib::kBoatsStillFloat)),
        when(!warned, within(4000, player, wuf_leader)).then(say(qib::kTheyLeap), set(warned)),
        when(!warned, within(4000, player, wuf_2)).then(say(qib::kTheyLeap), set(warned)),
        when(life(fik_raider) >= 1, within(kAtTheLock, fik_raider, gate), machines(kSideVorx) == 1)
            .then(say(qib::kLastOneAtTheLock)),
        when(life(wuf_raider) >= 1, within(kAtTheLock, wuf_raider, gate), machines(kSideVorx) == 1)
            .then(say(qib::kLastOneAtTheLock)),
        when(battle_time >= 3_min + 5_s, machines(kSideVorx) == 0).then(go(kWon)),
        when(machines(kSideVorx) == 0).then(say(qib::kListening)), // to whoever was quick
        when(battle_time >= 3_min, !mocked, hit_by_tav_vulcan(fik_raider))
            .then(say(diver::kWaterCarriesShots), set(mocked)),
        end_of_section,

        ending(kWon, won, undying(player)),
        ending(kLost, END_LOST),
    });
}
constexpr SCRIPT kScript = script_ending_with(END_WON),
                 kAlternativeScript = script_ending_with(END_WON_OTHERWISE);
constexpr CAST kCast = with({.lasts = 1.2f, .hurts = .95f},
                            cast(kWzTAVC1, {{kWzJOWB1}, {kWzBUQB1}},
                                 {{kWzWUFA1}, {kWzFIKA1}, {kWzFIKA1}, {kWzWUFA1}, {kWzWUFA1}, {kWzFIKA1}}));
} // namespace mission
using mission::kCast, mission::kScript, mission::kAlternativeScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::qib::kLeavingTheField, voices::qib::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{0.83f, 0.8f, 0.75f}, {0.2f, 0.35f, 0.4f}},
     .light_amb = {0.37f, 0.37f, 0.33f},
     .pers = 60,
     .depth = 9000,
     .light_dir = {{-50, -150}, {80, 0}},
     .back_col = {90, 102, 124},
     .fog_nf = {0, 5500},
     .fog_col = {73, 95, 122},
     .sky = {.type = kSkyBand, .height = -3900, .deg = -70, .loop = 2, .dy = 2.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 8000, .x_max = 26000, .z_min = 8000, .z_max = 30000},
    {.limit_max = 3000, .x_min = 20000, .x_max = 32600, .z_min = 21700, .z_max = 30000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr ISH_WATER kWater[] = {{163, 0.001f, 0.002f}};
constexpr int kWatched[] = {128, 81}; // The carrier, and the lock.
constexpr FIELD kField = {
    .plates_x = 70,
    .plates_z = 57,
    .area_cell = 640,
    .areas_x = 70,
    .areas_z = 57,
    .building_models = 171,
    .explored = 9000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .water = kWater,
    .camera_over_water = true,
    .watched = kWatched,
    .db_shadow = kFaintShadow,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kBike, kind::kCar,  kind::kMissileBoat, kind::kJet,
                                     kind::kWing, kind::kTank, kind::kBalloon};
constexpr FIELD_UNITS kFieldUnits = {.mapunit_list = kMapUnits};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{0, SE_JET, .5f}, {159, SE_JET, .5f}};
constexpr EFFECTS kEffects = {
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kWing = 0, kLock = 81, kCarrier = 128, kQuirTank = 153, kJet = 159, kBoat = 161 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z           radius     centre     rim        jitter  speed
    {20229.688,  21028.125,  6777.133,  25.375,    2.835938,  5,      1},
    {11304.6875, 26545.312,  6806.25,   50,        9.65625,   5,      1.499999},
    {11839.0625, 12106.25,   6768.75,   59.601562, 10.446501, 5,      1.999999},
    {9500,       19479.688,  4835.1562, 14.953125, 0.15625,   5,      0.999999},
    {22504.688,  11489.0625, 8063.2095, 15.25,     2.429688,  5,      1.999999},
    {21753.125,  29287.5,    5562.5,    10.125,    2.484375,  5,      1.499999},
    {32600,      26000,      8517.969,  85.09375,  9.648438,  5,      2.249998},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN | RADIO_UNIT | RADIO_CARRIER,
    .talkers = TALKS_QIB | TALKS_QIB_OF_KILLS | TALKS_QIB_OF_CARRIER,
    .carrier_target = shown::kLock,
    .pilots_swapped = true,
    .second_wingman_after = STG_ANY_TURN_PLAYED,
    .carrier = {CARRIER::BUILDING, shown::kLock},
};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kQuirTank, NAME::vure}, {shown::kBoat, NAME::vure},   {shown::kLock, NAME::vk_st},
    {shown::kCarrier, NAME::vk_st}, {shown::kWing, NAME::yix_st}, {shown::kJet, NAME::vix_st},
};
constexpr PAUSE_MAP kMap = {.camera_height = 3900, .targets = kTargetNames, .veq_known_as = NAME::veq_st};

constexpr SCORING kScoring = {
    .par = 300 * kFramesPerSecond,
    .base = 65,
    .machines = wz_type(kWzWUFA1) | wz_type(kWzFIKA1),
    .rate = {{
        {RATE_TERM::KILLS, 20, 7},
        {RATE_TERM::KEPT, 15, 0, {.targets = {shown::kQuirTank}}},
        {RATE_TERM::KEPT, 20, 0, {.targets = {shown::kBoat}}},
        {RATE_TERM::WINGMEN, 15},
        {RATE_TERM::CARRIER, 15},
    }},
    .basis_br_wz = {0, 2, 5, 10, 35, 70, 110, 160},
    .experience = true,
    .experience_bonus = 100,
    .voices = {461, 462, 463, 464, 465, 467, 468, 470},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE81Actors[] = {
    {0, {FILE_E81TAVC1_CRA, FILE_E81TAVC2_CRA, FILE_E81TAVC3_CRA}},
    {1, {FILE_E81JOW_CRA}},
    {2, {FILE_E81BUQ_CRA}},
    {5, {FILE_E81FIK1_CRA}},
    {6, {FILE_E81FIK2_CRA}},
};
constexpr SCENE_ACTOR kE82Actors[] = {
    {0, {FILE_E82TAVC1_CRA, FILE_E82TAVC2_CRA, FILE_E82TAVC3_CRA}},
    {1, {FILE_E82JOW_CRA}},
    {2, {FILE_E82BUQ_CRA}},
    {5, {FILE_E82FIK1_CRA}},
    {6, {FILE_E82FIK2_CRA}},
};
constexpr SCENE_ACTOR kE83Actors[] = {
    {0, {FILE_E83TAVC1_CRA, FILE_E83TAVC2_CRA, FILE_E83TAVC3_CRA}},
    {2, {FILE_E83BUQ_CRA}},
    {4, {FILE_E83WUF_CRA}},
};
constexpr SCENE_ACTOR kE84Actors[] = {
    {0, {FILE_E84TAVC1_CRA, FILE_E84TAVC2_CRA, FILE_E84TAVC3_CRA}},
    {2, {FILE_E84BUQ_CRA}},
};
constexpr SCENE_ACTOR kE85Actors[] = {
    {0, {FILE_E85TAVC1_CRA, FILE_E85TAVC2_CRA, FILE_E85TAVC3_CRA}},
    {2, {FILE_E85BUQ_CRA}},
};
constexpr SCENE_PROP kE81Props[] = {{128, 39}, {159, 111}};
constexpr SCENE_PROP kE82Props[] = {{128, 39}, {0, 112}};
constexpr SCENE_PROP kE84Props[] = {{128, 39}, {159, 58}};
constexpr SCENE_PROP kE85Props[] = {{128, 39}, {0, 59}};
constexpr SCENE kScenes[] = {
    {"E81", ROW_START, 524, FILE_E81DMY_CRA, kE81Actors, kE81Props},
    {"E82", ROW_OTHER_START, 525, FILE_E82DMY_CRA, kE82Actors, kE82Props},
    {"E83", ROW_FIRST_TURN, 523, FILE_E83DMY_CRA, kE83Actors, {}, FILE_ST08SC03_XTS, FILE_ST080301_CUT, 1},
    {"E84", ROW_WON, 521, FILE_E84DMY_CRA, kE84Actors, kE84Props, FILE_ST08SC04_XTS, FILE_ST080401_CUT, 2},
    {"E85", ROW_WON_OTHERWISE, 522, FILE_E85DMY_CRA, kE85Actors, kE85Props, FILE_ST08SC04_XTS,
     FILE_ST080401_CUT, 2},
};
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .models_unlocked = VIEW_FIK | VIEW_WUF};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL8_XTS, film_bit(FILE_MOVIE08_PSS)}},
    {GLB_ALTERNATIVE,
     kAlternativeScript,
     kCast,
     kScoring,
     {FILE_JSUBTTL8_XTS, film_bit(FILE_MOVIE08_PSS), ROW_OTHER_START}},
};

} // namespace

constexpr STAGE kStage08 = {8, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
