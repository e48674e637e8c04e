// Stage 4: the landing.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// Twelve boats bring the infantry. They come in over the open sea in three lines, go up the beach and on into
// the valley, and guns, machines and aircraft hunt them. If half of them are lost, so is the landing. When
// the guns are silent the ace comes out of the fort with an old hand, who gives up when he does. He and the
// fort have to fall.
namespace mission {
using namespace script;

// clang-format off
constexpr ENTRY player = place({22500, 13500});
constexpr ENTRY zud = machine(kWzJOWB1, kZud, kJowPilot, kTakesAnyFoe).walks(
    {{19500, 12000}, {19500, 19000}, {20000, 24500}, {21500, 31000}, {23000, 35000}, {24500, 30000},
     {22000, 24000}});
constexpr ENTRY wox = machine(kWzBUQB1, kWox, kBuqPilot, kStaysAtRoutesEnd).walks(
    {{25500, 12000}, {25000, 18500}, {23500, 21500}}); // He stays with the boats.
constexpr ENTRY western = machine(kWzYW2B1, kVorxPilot, kSoldier, kRaidsCarrier).walks(
    {{18500, 24500}, {19000, 20500}, {22000, 20000}, {21500, 24500}});
constexpr ENTRY eastern = machine(kWzYW2B1, kVorxPilot, kCarefulSoldier, kPrefersPlayer).walks(
    {{26000, 25000}, {26500, 20500}, {23500, 20500}, {23500, 25000}});
constexpr ENTRY partner = machine(kWzYW2B1, Pilot{kPilotPartner}, kBrawler, kNeverChases).walks(
    {{21500, 36500}, {21500, 31000}, {21500, 24500}, {23500, 25000}, {23500, 29000}});
constexpr ENTRY old_timer = with({.lasts = 3}, machine(kWzYW1A1, Pilot{18}, kGunner, kWaitsForPartner).defends(
    {24700, 38900}, 3500, 180_deg)); // He and Zud keep each other busy.
constexpr ENTRY veq =
    with({.lasts = kAce.lasts, .hurts = 1.65f}, machine(kWzVEQB1, kVeqAce, kShoreAce, kChasesPlayerAnywhere).walks(
        {{27500, 39000}, {26500, 37000}, {23000, 35000}}));
constexpr ENTRY before_the_fort = place({23500, 34000}, 30_deg);
constexpr ENTRY zud_before_the_fort = orders(kJowPilot, kGuardsBesideAce).defends({22300, 33000}, 4000);
// clang-format on

constexpr FieldUnits guns{0, 5}, guns_by_the_beach{0, 2}, aircraft_and_tanks{10, 60}, boats{80, 12},
    out_of_the_fort{100, 20}, forts_guard{120, 4}, forts_last{125, 4}, forts_guns{130, 4};
constexpr Building fort{.display_number = 11};
constexpr Flag relieved, eastern_came, told_of_boats, beach_is_clear;
constexpr Timer since_beach_is_clear;
constexpr Label kAceComesOut{110}, kFort{111};

constexpr SCRIPT kScript = compile({
    once(enter(player), enter(zud), wreck_stays(zud), enter(wox), wreck_stays(wox), limit(kSideVorx, 3),
         watch(fort)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(tiq::kAnswerMe), go(kLost)),
    when(life(zud) <= 0).then(set(zud_lost)),
    when(life(wox) <= 0).then(set(wox_lost)),
    in_step(kWon),
    // Also while the last gun's words are said, since after the scene nobody could help them any more.
    when(battle_time >= 1_s, alive(boats) <= 6).then(say(crew::kBoatsLost), go(kLost)),
    in_step(kAceComesOut),
    when(life(player) <= 70).then(say(tiq::kWatchYourArmour)),
    when(life(player) <= 30).then(say(tiq::kArmourNearlyGone)),

    in_step(kOpening),
    in_step(kFort),

    section(kOpening).then(music(kSettingOut), say(bek::kOnlyWater), enter(western), start(guns),
                           start(aircraft_and_tanks), start(boats)),
    when(!eastern_came, alive(guns) <= 4).then(enter(eastern), set(eastern_came)),
    when(!eastern_came, battle_time >= 20_s).then(enter(eastern), set(eastern_came)),
    when(!relieved, alive(guns) <= 2).then(enter(partner), set(relieved)),
    when(eastern_came, destroyed(western), destroyed(eastern))
        .then(set(beach_is_clear), restart(since_beach_is_clear)),
    when(!relieved, beach_is_clear, since_beach_is_clear >= 20_s).then(enter(partner), set(relieved)),
    when(relieved, destroyed(partner)).then(start(out_of_the_fort), say(tiq::kOutOfTheFort)),
    when(life(fort) <= 90).then(start(forts_guard)),
    when(battle_time >= 45_s).then(say(crew::kFirstBoats)),
    when(alive(boats) <= 11).then(say(crew::kBoatHit)),
    when(!told_of_boats, alive(boats) <= 8).then(say(crew::kFourBoatsLost), set(told_of_boats)),
    when(alive(guns_by_the_beach) == 0).then(say(crew::kHillIsQuiet)),
    when(alive(guns) == 0).then(go(kAceComesOut)),
    end_of_section,

    scene(kAceComesOut, END_FIRST_TURN, kFort, say(bek::kLastGun)),

    section(kFort).then(music(kStalking), free_radio, put(player, before_the_fort), enter(veq), undying(veq),
                        enter(old_timer), halt(forts_guns), say(ace::kMyShore)),
    // He has been told to stay close. He takes on the old hand, and the ace when he is called.
    when(life(zud) >= 1).then(put(zud, zud_before_the_fort), order(zud, zud_before_the_fort)),
    when(!told_of_boats, alive(boats) <= 8).then(say(crew::kFourBoatsLost), set(told_of_boats)),
    when(hits(veq, player)).then(say(ace::kBackIntoTheWater)),
    when(life(fort) <= 0, life(veq) >= 1).then(say(ace::kBackIntoTheWater)), // He is left.
    when(beats(player, veq))
        .then(say(ace::kShoreIsYours), gives_up(veq), gives_up(old_timer), start(forts_last)),
    when(life(fort) <= 90).then(start(forts_guns)),
    when(destroyed(veq), life(fort) <= 0).then(go(kWon)),
    when(destroyed(veq), radio_quiet).then(say(tiq::kNowTheFort), start(forts_guns)),
    end_of_section,

    ending(kWon, END_WON, undying(player), say(crew::kFortIsDown)),
    ending(kLost, END_LOST),
});
constexpr CAST kCast =
    with({.hurts = .6f}, cast(kWzTAVC1, {{kWzJOWB1}, {kWzBUQB1}},
                              {{kWzVEQB1}, {kWzYW2B1}, {kWzYW2B1}, {kWzYW2B1}, {kWzYW1A1}}));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::tiq::kLeavingTheField, voices::tiq::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{0.58f, 0.58f, 0.65f}, {0.25f, 0.17f, 0.15f}},
     .light_amb = {0.28f, 0.32f, 0.41f},
     .pers = 60,
     .depth = 13000,
     .light_dir = {{-50, -20}, {60, 30}},
     .back_col = {192, 199, 205},
     .fog_nf = {4000, 13000},
     .fog_col = {140, 166, 188},
     .sky = {.type = kSkyBand, .height = -5500, .deg = -80, .loop = 3, .dy = 3.2f, .depth = 9000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 10000, .x_max = 36000, .z_min = 10000, .z_max = 45500},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr ISH_WATER kWater[] = {{43, 0.001f, 0.001f}, {44, 0.001f, 0.001f}};
constexpr int kWatched[] = {11}; // The fort.
constexpr FIELD kField = {
    .plates_x = 70,
    .plates_z = 87,
    .area_cell = 1280,
    .areas_x = 41,
    .areas_z = 44,
    .building_models = 52,
    .explored = 13000,
    .explored_by_side = true,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .water = kWater,
    .camera_over_water = true,
    .watched = kWatched,
    .db_shadow = kFaintShadow,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kRotor,    kind::kScout,    kind::kTankTop,
                                     kind::kTankBase, kind::kCoastGun, kind::kLandingBoat};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .scouts_aim_for = kTypeFba,
};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{34, SE_ENGINE}};
constexpr EFFECTS kEffects = {
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kStore = 7, kFort = 11, kRotor = 34, kScout = 36, kTank = 38, kTankTop = 40, kGun = 46, kBoat = 48 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z           radius     centre     rim        jitter  speed
    {24015.625,  35470.074,  11167.969, 64.99219,  30.414062, 5,      3.499992},
    {30904.688,  21474.762,  8518.41,   39.742188, 24.976562, 5,      2.499999},
    {14834.375,  23043.512,  9170.3125, 40.171875, 25.109375, 5,      1.999999},
    {22971.875,  13701.324,  8457.031,  25.460938, 10.296875, 5,      1.499999},
    {34871.875,  10921.637,  6384.375,  14.703125, 3.03125,   5,      1},
    {12285.9375, 12001.5625, 7159.375,  14.523438, 1.96875,   5,      1},
    {13821.875,  36532.812,  7706.25,   44.84375,  20.140625, 5,      2.499998},
    {15606.25,   45500,      7096.0938, 34.710938, 10.3125,   5,      1.499999},
    {35117.188,  43607.812,  7764.8438, 19.65625,  5.132812,  5,      1},
    {36000,      33207.812,  7585.9375, 14.90625,  3.296875,  5,      1.5},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN | RADIO_CLOCK,
    .talkers = TALKS_BEK | TALKS_TIQ,
};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kStore, NAME::vorx_def},  {shown::kFort, NAME::vorx_def}, {shown::kGun, NAME::vorx_def},
    {shown::kScout, NAME::vux_st},    {shown::kRotor, NAME::yoz_st},  {shown::kTank, NAME::pelvoro},
    {shown::kTankTop, NAME::pelvoro}, {shown::kBoat, NAME::vure},
};
constexpr PAUSE_MAP kMap = {.radius = 178, .targets = kTargetNames};

constexpr SCORING kScoring = {
    .par = 300 * kFramesPerSecond,
    .base = 60,
    .machines = kYW2Types | wz_type(kWzYW1A1),
    .others = {shown::kRotor, shown::kScout, shown::kTank, shown::kTankTop},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 50, 56},
        {RATE_TERM::KEY_TARGETS,
         20,
         8,
         {.targets = {shown::kGun}, .objects = {shown::kFort, shown::kStore}},
         kAddsToOthers},
        {RATE_TERM::WINGMEN, 15},
    }},
    .basis_br_wz = {0, 20, 50, 100, 200},
    .bands = {{{14, 5},
               {19, 15},
               {26, 25},
               {31, 40},
               {37, 55},
               {46, 70},
               {53, 95},
               {59, 120},
               {66, 150},
               {69, 180}}},
    .experience = true,
    .voices = {471, 472, 473, 474, 475, 476, 477, 478},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE41Actors[] = {
    {0, {FILE_E41TAVC1_CRA, FILE_E41TAVC2_CRA, FILE_E41TAVC3_CRA}},
    {1, {FILE_E41JOW_CRA}},
    {2, {FILE_E41BUQ_CRA}},
};
constexpr SCENE_ACTOR kE42Actors[] = {
    {0, {FILE_E42TAVC1_CRA, FILE_E42TAVC2_CRA, FILE_E42TAVC3_CRA}},
    {4, {FILE_E42VEQ_CRA}},
};
constexpr SCENE_ACTOR kE43Actors[] = {
    {0, {FILE_E43TAVC1_CRA, FILE_E43TAVC2_CRA, FILE_E43TAVC3_CRA}},
    {1, {FILE_E43JOW_CRA}},
    {2, {FILE_E43BUQ_CRA}},
    {4, {FILE_E43VEQ_CRA}},
};
constexpr SCENE_PROP kE41Props[] = {{46, 39}, {48, 40}, {48, 41}, {48, 42}, {48, 43}};
constexpr SCENE_PROP kE43Props[] = {{48, 39}, {48, 40}, {48, 41}};
constexpr SCENE kScenes[] = {
    {"E41", ROW_START, 508, FILE_E41DMY_CRA, kE41Actors, kE41Props},
    {"E42", ROW_FIRST_TURN, 507, FILE_E42DMY_CRA, kE42Actors, {}, FILE_ST04SC02_XTS, FILE_ST040201_CUT, 1},
    {"E43", ROW_WON, 506, FILE_E43DMY_CRA, kE43Actors, kE43Props, FILE_ST04SC03_XTS, FILE_ST040301_CUT, 2},
};
constexpr FLOW kFlow = {.kill_total = KILLS_ADDED, .models_unlocked = VIEW_YW1};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL4_XTS, film_bit(FILE_MOVIE04_PSS)}},
};

} // namespace

constexpr STAGE kStage04 = {4, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
