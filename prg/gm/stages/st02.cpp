// Stage 2: the desert road.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The mission
// -----------

// The carrier crosses the desert. Halfway it is attacked by a heavy fighter, or, once the story has been
// completed and the sky is nearly clear, by an ace. At the end of the road the commander waits.
namespace mission {
using namespace script;

// They have the carrier to themselves for as long as the commander keeps the player busy.
constexpr STRENGTH kAtLeisure = {.razes = 0.7f};

// clang-format off
constexpr ENTRY player = place({14000, 9000});
constexpr ENTRY zud = machine(kWzJOWB1, kZud, kJowPilot, kTakesAnyFoe).walks(
    {{13500, 10000}, {13700, 17800}, {12700, 22300}, {11300, 47500}});
constexpr ENTRY wox = machine(kWzBUQB1, kWox, kBuqPilot, kNeverChases).escorts_first_target(
    {0, 5000}, {{14152, 5049}, {16600, 13500}, {17300, 18800}, {16200, 26000}, {17500, 47100}});
constexpr ENTRY picket = machine(kWzYW2B1, kVorxPilot, kRecruit, kTakesAnyFoe).walks(
    {{13000, 27000}, {13000, 24500}, {13000, 20000}});
constexpr ENTRY second_picket = machine(kWzYW2B1, kVorxPilot, kRecruit, kTakesAnyFoe).walks(
    {{18000, 36000}, {18000, 33000}, {18000, 26000}});
constexpr ENTRY desert_ace = with(kAce, machine(kWzPUXA1, Pilot{12}, kDesertAce, kPrefersPlayer).walks(
    {{12500, 40000}, {12500, 35000}, {12500, 30000}}));
constexpr ENTRY left_hand = machine(kWzYW2B1, kVorxPilot, kRecruit, kHuntsWingmen).walks(
    {{12000, 40500}, {12000, 35500}, {12000, 30500}});
constexpr ENTRY right_hand = machine(kWzYW2B1, kVorxPilot, kRecruit, kHuntsWingmen).walks(
    {{13000, 40500}, {13000, 35500}, {13000, 30500}});
constexpr ENTRY commander = with(kAce, machine(kWzYUBA1, kVorxCommander, kCommander, kHuntsPlayer).walks(
    {{14500, 50000}, {14500, 45000}, {14500, 40000}}));
constexpr ENTRY eastern_raider = with(kAtLeisure, machine(kWzYW2B1, kVorxPilot, kRaider, kRaidsCarrier).walks(
    {{28000, 42000}, {21250, 41000}, {14500, 40000}}));
constexpr ENTRY western_raider = with(kAtLeisure, machine(kWzYW2B1, kVorxPilot, kRaider, kRaidsCarrier).walks(
    {{6000, 55000}, {10250, 47500}, {14500, 40000}}));
constexpr ENTRY arena = place({14500, 42000});
// clang-format on

constexpr FieldUnit carrier{0}, heavy_fighter{1};
constexpr FieldUnits first_fighters{10, 8}, second_fighters{20, 8}, fighters{10, 20},
    heavy_fighters_escort{30, 5}, near_tanks{40, 10}, near_tops{50, 10}, far_tanks{60, 10}, far_tops{70, 10},
    all_tanks{40, 40};
constexpr int kNearTanks = 6;
constexpr Flag far_tanks_awake, heavy_fighter_beaten = story_flag(STORY_LEAD_FIGHTER_BEATEN),
                                desert_ace_beaten = story_flag(STORY_PUX_BEATEN),
                                commander_beaten = story_flag(STORY_YUB_BEATEN_ON_ROAD);
constexpr Label kFightersDive{110}, kHeavyFighter{111}, kAceArrives{120}, kAce{121}, kRoadBarred{130},
    kDuel{131};

constexpr SCRIPT kScript = compile({
    once(enter(player), enter(zud), wreck_stays(zud), limit(kSideVorx, 3)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(tiq::kAnswerMe), go(kLost)),
    when(life(zud) <= 0).then(set(zud_lost)),
    when(life(wox) <= 0).then(set(wox_lost)),
    when(destroyed(carrier)).then(say(tiq::kCarrierLost), go(kLost)),
    in_step(kWon),
    in_step(kFightersDive),
    in_step(kAceArrives),
    in_step(kRoadBarred),
    when(hit_by_field_unit(player, kTypeHuv)).then(say(crew::kLookUp)),
    when(life(carrier) <= 50).then(say(tiq::kCarrierAtHalf)),
    when(life(carrier) <= 20).then(say(tiq::kCarrierNearlyLost)),

    in_step(kOpening),
    in_step(kHeavyFighter),
    in_step(kAce),
    in_step(kDuel),

    section(kOpening).then(music_once(kSettingOut), music_next(kColdFront), say(tiq::kCarrierMoves),
                           start(carrier), halt(near_tanks), halt(near_tops), halt(far_tanks), halt(far_tops),
                           start(first_fighters), enter(picket), enter(wox), wreck_stays(wox)),

    when(fighters_shot_down == 1).then(say(crew::kOneFighter)),
    when(fighters_shot_down == 2).then(say(crew::kTwoFighters)),
    when(fighters_shot_down == 3).then(say(crew::kThreeFighters)),
    when(fighters_shot_down == 4).then(say(crew::kFourFighters)),
    when(fighters_shot_down == 5).then(say(crew::kFiveFighters)),
    when(fighters_shot_down == 6).then(say(crew::kSixFighters)),
    when(fighters_shot_down == 7).then(say(crew::kSevenFighters)),

    when(since_last_scene >= 30_s).then(start(second_fighters)),
    when(fire_at_flying_player(fighters)).then(say(crew::kComeDown)),
    when(z_of(player) >= 18500).then(start(near_tanks), start(near_tops)),
    when(z_of(player) >= 18500, alive(near_tanks) <= kNearTanks - 1).then(say(crew::kTurretsFly)),
    when(z_of(player) >= 25500).then(start(far_tanks), start(far_tops), set(far_tanks_awake)),

    // Halfway, or with the road cleared
    when(z_of(carrier) >= 24000, story_completed, alive(fighters) <= 8).then(go(kAceArrives)),
    when(z_of(carrier) >= 24000).then(go(kFightersDive)),
    when(far_tanks_awake, destroyed(picket), alive(all_tanks) == 0, story_completed, alive(fighters) <= 8)
        .then(go(kAceArrives)),
    when(far_tanks_awake, destroyed(picket), alive(all_tanks) == 0).then(go(kFightersDive)),
    end_of_section,

    scene(kFightersDive, END_FIRST_TURN, kHeavyFighter, say(crew::kFromTheNorth)),

    section(kHeavyFighter)
        .then(music(kColdFront), free_radio, start(heavy_fighters_escort), start(heavy_fighter),
              undying(heavy_fighter), enter(second_picket)),
    when(life(heavy_fighter) <= 1).then(set(heavy_fighter_beaten), go(kRoadBarred)),
    when(hits(heavy_fighter, player)).then(say(enemy::kSandWontHideYou)),
    when(z_of(carrier) >= 39000).then(go(kRoadBarred)),
    when(far_tanks_awake, destroyed(second_picket), alive(all_tanks) == 0, alive(fighters) == 0,
         alive(heavy_fighters_escort) == 0)
        .then(say(tiq::kOnlyTheBigOne)),
    end_of_section,

    scene(kAceArrives, END_SECOND_TURN, kAce, say(crew::kFromTheNorth)),

    section(kAce).then(music(kColdFront), free_radio, withdraw(picket), enter(desert_ace),
                       undying(desert_ace), enter(left_hand), enter(right_hand)),
    when(beats(player, desert_ace)).then(set(desert_ace_beaten), go(kRoadBarred)),
    when(hits(desert_ace, player)).then(say(enemy::kSandWontHideYou)),
    when(z_of(carrier) >= 39000).then(go(kRoadBarred)),
    end_of_section,

    scene(kRoadBarred, END_THIRD_TURN, kDuel, say(tiq::kRoadIsBlocked)),

    section(kDuel).then(music(kStalking), free_radio, withdraw(desert_ace), withdraw(picket),
                        withdraw(second_picket), withdraw(left_hand), withdraw(right_hand),
                        withdraw(heavy_fighter), put(player, arena), enter(commander), undying(commander),
                        enter(eastern_raider), enter(western_raider)),
    when(hits(commander, player, kByShot)).then(say(ace::kTooSlow)),
    when(hits(commander, player, kByShot), radio_quiet).then(say(tiq::kWalkBehindGuard)), // the second time
    when(hits(commander, player, kByBlow)).then(say(ace::kYouLetMeClose)),
    when(hits(player, commander, kOnShield)).then(say(ace::kIsThatAll)),
    when(since_last_scene >= 30_s, radio_quiet).then(say(tiq::kCarrierIsEnough)),
    when(beats(player, commander))
        .then(set(commander_beaten), gives_up(commander), say(ace::kWeMeetAgain), go(kWon)),
    when(z_of(carrier) >= 54900).then(say(tiq::kCarrierIsThrough), go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player), undying(carrier)),
    ending(kLost, END_LOST),
});
constexpr CAST kCast = searched_downward(
    with({.hurts = 1.5f}, cast(kWzTAVC1, {{kWzJOWB1}, {kWzBUQB1}},
                               {{kWzPUXA1}, {kWzYUBA1}, {kWzYW2B1}, {kWzYW2B1}, {kWzYW2B1}})));
} // namespace mission
using mission::kCast, mission::kScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::tiq::kLeavingTheField, voices::tiq::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    {.light_col = {{0.98f, 0.95f, 0.98f}, {0.41f, 0.3f, 0.1f}},
     .light_amb = {0.42f, 0.38f, 0.32f},
     .pers = 60,
     .depth = 15000,
     .light_dir = {{-48, 52}, {60, 180}},
     .back_col = {40, 73, 145},
     .fog_nf = {3800, 14000},
     .fog_col = {224, 208, 215},
     .sky = {.type = kSkyBand, .height = -4400, .deg = -80, .loop = 2, .dy = 2.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 5000, .x_max = 25000, .z_min = 38000, .z_max = 55000},
    {.limit_max = 5000, .x_min = 8500, .x_max = 20000, .z_min = 7000, .z_max = 40000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 47,
    .plates_z = 95,
    .area_cell = 1280,
    .areas_x = 24,
    .areas_z = 48,
    .building_models = 97,
    .explored = 15000,
    .explored_by_side = true,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kFighter, kind::kLeadFighter, kind::kTankTop, kind::kTankBase,
                                     kind::kMothership};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .hunters_seek = kSeekMachines | kSeekFieldUnits,
    .brake_by_target = true,
    .counts_fighters = true,
};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{37, SE_ROTOR}, {34, SE_JET, .5f}, {31, SE_JET, .5f}};
constexpr EFFECTS kEffects = {
    .particle_clip = 12000,
    .sun = {{{-4420, -4050, -4000, 1}, 2.4f}},
    .desert = -20,
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kFighter = 31, kLeadFighter = 34, kCarrier = 37, kTankTop = 92, kTank = 95 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z          radius      centre     rim        jitter  speed
    {14000,      8900,      9383.598,   80.41893,  50.382812, 5,      4.99999},
    {14376.5625, 26803.125, 10061.9375, 65.28125,  44.703125, 5,      4.999985},
    {14576.5625, 37471.875, 8839.844,   74.89844,  49.898438, 5,      2.499977},
    {14253.125,  18012.5,   9664.844,   59.789062, 49.914062, 5,      4.999991},
    {11578.125,  47448.438, 7892.6113,  29.679688, 7.25,      5,      2.999998},
    {19835.938,  51259.375, 8359.375,   20.328125, 4.757812,  5,      1.5},
    {25000,      45659.375, 10389.844,  10.351562, 9.898438,  5,      1},
    {5000,       45826.562, 7467.9688,  10.226562, 4.921875,  5,      1},
    {9700,       55000,     7635.9375,  9.679688,  3.148438,  5,      1},
    {5000,       38678.125, 4433.5938,  14.78125,  2.226562,  5,      0.25},
};
// clang-format on

constexpr RADIO kRadio = {
    .lvNormal = lvNormal,
    .checks = RADIO_OWN | RADIO_WINGMEN | RADIO_CARRIER | RADIO_CLOCK,
    .talkers = TALKS_BEK | TALKS_TIQ,
    .carrier_target = shown::kCarrier,
    .carrier = {CARRIER::FIELD_UNIT, 0},
};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kTank, NAME::pelvoro},   {shown::kTankTop, NAME::pelvoro}, {shown::kLeadFighter, NAME::huv_st},
    {shown::kFighter, NAME::huv_st}, {shown::kCarrier, NAME::vk_st},
};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames};

constexpr SCORING kScoring = {
    .par = 360 * kFramesPerSecond,
    .base = 50,
    .machines = kYW2Types,
    .others = {shown::kTank, shown::kTankTop, shown::kFighter},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 45, 45},
        {RATE_TERM::WINGMEN, 15},
        {RATE_TERM::CARRIER, 25},
    }},
    .basis_br_wz = {0, 5, 10, 30, 60, 100},
    .bands = {{{7, 2}, {13, 5}, {19, 10}, {25, 15}, {31, 25}, {34, 50}, {37, 80}, {46, 120}}},
    .experience = true,
    .experience_bonus = 100,
    .experience_bonus_bits = STORY_PUX_BEATEN | STORY_LEAD_FIGHTER_BEATEN,
    .voices = {471, 472, 473, 474, 475, 476, 477, 478},
};

// Scenes and game flow
// --------------------

constexpr SCENE_ACTOR kE21Actors[] = {
    {0, {FILE_E21TAVC1_CRA, FILE_E21TAVC2_CRA, FILE_E21TAVC3_CRA}},
    {1, {FILE_E21JOW_CRA}},
    {2, {FILE_E21BUQ_CRA}},
};
constexpr SCENE_ACTOR kE23Actors[] = {
    {4, {FILE_E23PUX_CRA}},
    {6, {FILE_E23YW21_CRA}},
    {7, {FILE_E23YW22_CRA}},
};
constexpr SCENE_ACTOR kE24Actors[] = {
    {5, {FILE_E24YUB_CRA}},
};
constexpr SCENE_ACTOR kE25Actors[] = {
    {0, {FILE_E25TAVC1_CRA, FILE_E25TAVC2_CRA, FILE_E25TAVC3_CRA}},
    {5, {FILE_E25YUB_CRA}},
};
constexpr SCENE_PROP kE21Props[] = {{37, 19}};
constexpr SCENE_PROP kE22Props[] = {{34, 21}, {31, 23}, {31, 25}, {31, 27}, {31, 29}, {31, 31}};
constexpr SCENE_PROP kE25Props[] = {{37, 39}};
// clang-format off
constexpr SCENE kScenes[] = {
    {"E21", ROW_START, 502, FILE_E21DMY_CRA, kE21Actors, kE21Props},
    {"E22", ROW_FIRST_TURN, 499, FILE_E22DMY_CRA, {}, kE22Props,
     FILE_ST02SC02_XTS, FILE_ST020201_CUT, 1, {15000, 37000}},
    {"E23", ROW_SECOND_TURN, 500, FILE_E23DMY_CRA, kE23Actors, {},
     FILE_ST02SC03_XTS, FILE_ST020301_CUT, 1, {12500, 40000}},
    {"E24", ROW_THIRD_TURN, 501, FILE_E24DMY_CRA, kE24Actors, {}, FILE_ST02SC04_XTS, FILE_ST020401_CUT, 1},
    {"E25", ROW_WON, 498, FILE_E25DMY_CRA, kE25Actors, kE25Props, FILE_ST02SC05_XTS, FILE_ST020501_CUT, 1},
};
// clang-format on
constexpr FLOW kFlow = {.loading_wait = kLongLoading, .kill_total = KILLS_ADDED, .models_unlocked = VIEW_YUB};
constexpr MISSION kMissions[] = {
    {0, kScript, kCast, kScoring, {FILE_JSUBTTL2_XTS, film_bit(FILE_MOVIE02_PSS)}},
};

} // namespace

constexpr STAGE kStage02 = {2, kFlow, kMissions, kScenes, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
