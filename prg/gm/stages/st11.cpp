// Stage 11: the pass.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The missions
// ------------

// For QUIR: hold the pass against two waves.
namespace quir {
using namespace script;

// clang-format off
constexpr ROUTE kNorth1 =
    {{17607, 24038}, {17601, 20133}, {20145, 20108}, {20173, 12424}, {24001, 12413}, {23987, 20149}};
constexpr ROUTE kNorth2 = {{20149, 23990}, {20175, 20175}, {20167, 12469}, {24009, 12438}, {23997, 20149}};
constexpr ROUTE kNorth3 = {{28468, 23984}, {28474, 20156}, {20202, 20112}, {20167, 12466}, {23975, 12448}};
constexpr ROUTE kSouth1 = {{24030, 7969}, {24004, 12440}, {20155, 12482}, {20085, 20145}, {24026, 20161}};
constexpr ROUTE kSouth2 = {{27944, 8007}, {27940, 12449}, {20115, 12472}, {20254, 20141}, {24096, 20190}};
constexpr ROUTE kSouth3 = {{30771, 7842}, {27940, 12449}, {20115, 12472}, {20254, 20141}, {24096, 20190}};

constexpr ENTRY player = place({20168, 12476}, 90_deg);
constexpr ENTRY ally_1 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kNeverChases).defends(
    {23988, 12476}, 4000, 90_deg);
constexpr ENTRY ally_2 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kNeverChases).defends(
    {20158, 20158}, 4000, 90_deg);
constexpr ENTRY yw2_1 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kTakesAnyFoe).walks(
    {{30725, 20107}, {24004, 20145}, {20165, 20140}, {20165, 12474}, {23997, 12454}});
constexpr ENTRY yw2_2 = machine(kWzYW2A1, kVorxPilot, kSeasonedTrooper, kTakesAnyFoe).walks(
    {{30724, 12449}, {23985, 12478}, {20165, 12508}, {20128, 20127}, {24031, 20128}});
constexpr ENTRY yw2_3 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY yw2_4 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY yw2_5 = machine(kWzYW2A1, kVorxPilot, kSeasonedTrooper, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY yw2_6 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY yw2_7 = machine(kWzYW2A1, kVorxPilot, kVorxShieldBearer, kTakesAnyFoe).walks(
    kSouth2, kNorth2);
constexpr ENTRY yw2_8 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY yw2_9 = machine(kWzYW2A1, kVorxPilot, kTrooper, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY veq_1 = machine(kWzVEQB1, kVorxPilot, kPassLancer, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY veq_2 = machine(kWzVEQB1, kVorxPilot, kPassLancer, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY veq_3 = machine(kWzVEQB1, kVorxPilot, kPassLancer, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY veq_4 = machine(kWzVEQB1, kVorxPilot, kPassLancer, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY kux_1 = machine(kWzKUXA1, kVorxPilot, kSkater, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY kux_2 = machine(kWzKUXA1, kVorxPilot, kSkater, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY kux_3 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY kux_4 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY kux_5 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY kux_6 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY yaz = machine(kWzYAZA1, kVorxPilot, kVorxChampion, kHuntsPlayer).walks(kSouth1, kNorth2);
// The last one on the field comes, wherever the player is.
constexpr ENTRY for_player = orders(kChargingTrooper, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
// clang-format on

constexpr FieldUnits own_tanks{10, 10}, tanks_and_traffic{40, 50}, flying_turrets{90, 6};
constexpr RouteChoice kFromAfar = by_z(16000);
constexpr Flag begun, holds_longer, first_told, second_told, next_are_near;
constexpr Timer second_wave;
constexpr Label kSecondWave{110};

constexpr SCRIPT kQuirScript = compile({
    once(enter(player), enter(ally_1), enter(ally_2), limit(kSideVorx, 5)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(yov::kContactLost), go(kLost)),
    in_step(kWon),
    when(battle_time >= 30_min).then(say(yov::kYouHeldOut), go(kWon)),
    when(life(player) <= 70).then(say(yov::kSeventy)),
    when(life(player) <= 30).then(say(yov::kThirty)),
    when(battle_time >= 27_min).then(say(yov::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yov::kOneMinuteLeft)),
    when(battle_time >= 5_s).then(say(yov::kThreeOfThem)),
    reserve_system(player, 40),

    in_step(kOpening),
    in_step(kSecondWave),

    section(kOpening).then(music(kQuirHoldsTheLine), enter(yw2_1), enter(yw2_2), enter(yw2_3),
                           start(own_tanks), start(tanks_and_traffic), set(begun)),
    when(best_machine).then(say(yov::kTheirBest)),
    when(lesser_machine).then(say(yov::kFindAGoodPlace)),
    when_alone(kSideVorx, for_player, yw2_1, yw2_2, yw2_3),
    when(machines(kSideVorx) == 0).then(go(kSecondWave)),
    end_of_section,

    section(kSecondWave)
        .then(say(yov::kMoreOfThem), enter(veq_1, kFromAfar), enter(yw2_4, kFromAfar),
              enter(yw2_5, kFromAfar), restart(second_wave), step(kSecondWave)),
    tell_side(veq_1, first_told, z_of(veq_1) <= 16000, yov::kFromTheSouth, yov::kFromTheNorth),
    when(second_wave >= 2_min).then(enter(kux_1, kFromAfar), say(yov::kMoreOfThem)),
    when(second_wave >= 2_min, life(player) >= 70).then(enter(kux_2, kFromAfar)),
    tell_side(kux_2, second_told, z_of(kux_2) <= 16000, yov::kFromTheSouth, yov::kFromTheNorth),
    tell_side(kux_1, second_told, z_of(kux_1) <= 16000, yov::kAnotherFromTheSouth, yov::kAnotherFromTheNorth),
    when(second_wave >= 2_min, life(player) >= 90, room_for(yw2_6)).then(enter(yw2_6, kFromAfar)),

    // Whoever falls is replaced while the player can bear it.
    when(life(player) >= 80, destroyed(veq_1), room_for(veq_2)).then(enter(veq_2, kFromAfar)),
    when(life(player) >= 20, destroyed(veq_2), room_for(yw2_7)).then(enter(yw2_7, kFromAfar)),
    when(life(player) >= 50, destroyed(yw2_7), room_for(veq_3)).then(enter(veq_3, kFromAfar)),
    when(life(player) >= 30, destroyed(veq_3), room_for(yw2_8)).then(enter(yw2_8, kFromAfar)),
    when(life(player) >= 60, destroyed(yw2_8), room_for(veq_4)).then(enter(veq_4, kFromAfar)),
    when(life(player) >= 60, destroyed(kux_1), room_for(kux_3)).then(enter(kux_3, kFromAfar)),
    when(life(player) >= 30, destroyed(kux_3), room_for(yw2_9)).then(enter(yw2_9, kFromAfar)),
    when(life(player) >= 60, destroyed(yw2_9), room_for(kux_5)).then(enter(kux_5, kFromAfar)),
    when(life(player) >= 60, destroyed(kux_2), room_for(kux_4)).then(enter(kux_4, kFromAfar)),
    when(life(player) >= 60, destroyed(kux_4), room_for(kux_6)).then(enter(kux_6, kFromAfar)),

    when(second_wave >= 3_min, life(player) >= 70, licensed(EX_QU1), room_for(yaz))
        .then(enter(yaz, kFromAfar)),

    // A lesser machine wins by holding out; the better it is doing, the longer.
    when(lesser_machine, second_wave >= 8_min, life(player) >= 50).then(set(holds_longer)),
    when(lesser_machine, holds_longer, second_wave >= 15_min).then(say(yov::kYouHeldOut), go(kWon)),
    when(lesser_machine, !holds_longer, second_wave >= 10_min).then(say(yov::kYouHeldOut), go(kWon)),
    when_alone(kSideVorx, for_player, yw2_4, yw2_5, yw2_6, yw2_7, yw2_8, yw2_9),
    when_alone(kSideVorx, for_player, veq_1, veq_2, veq_3, veq_4),
    when_alone(kSideVorx, for_player, kux_1, kux_2, kux_3, kux_4, kux_5, kux_6),
    when(second_wave >= 2_min + 2_s, machines(kSideVorx) == 1).then(say(yov::kLastMachine)),
    when(second_wave >= 2_min + 2_s, machines(kSideVorx) == 0).then(say(yov::kAllGone), go(kWon)),
    // Said after that test, so that nobody is promised more when it was the last.
    when(second_wave >= 5_s, machines(kSideVorx) == 0).then(say(yov::kQuietForNow)),
    // Whoever has beaten it that soon isn't left alone until the next ones come.
    when(second_wave >= 1_min + 35_s).then(set(next_are_near)),
    when(second_wave >= 5_s, !next_are_near, machines(kSideVorx) == 0, radio_quiet)
        .then(say(yov::kFlyingTurrets), start(flying_turrets)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
constexpr CAST kQuirCast =
    with({.lasts = 1.45f, .hurts = 1.05f},
         cast(kWzBUQB1, {{kWzBUQB1}, {kWzBUQB1}},
              {{kWzYW2A1}, {kWzYW2A1}, {kWzYW2A1}, {kWzVEQB1}, {kWzKUXA1}, {kWzKUXA1}, {kWzYAZA1}}));
} // namespace quir
using quir::kQuirCast, quir::kQuirScript;

// For VORX: the same, from the other end.
namespace vorx {
using namespace script;

// clang-format off
constexpr ROUTE kNorth1 =
    {{8303, 23659}, {10153, 20337}, {13756, 20140}, {13756, 12468}, {20215, 12468}, {20206, 20159}};
constexpr ROUTE kNorth2 = {{9940, 23962}, {9940, 20147}, {20152, 20147}, {20152, 12500}, {13769, 12451}};
constexpr ROUTE kNorth3 = {{17611, 23896}, {17611, 20074}, {17611, 12455}, {20198, 12455}, {20178, 20138}};
constexpr ROUTE kNorth4 = {{20177, 23976}, {20177, 20128}, {20177, 12408}, {13774, 12461}, {13774, 20130}};
constexpr ROUTE kSouth1 = {{8935, 8086}, {13757, 12435}, {13757, 20138}, {20224, 20138}, {20224, 12410}};
constexpr ROUTE kSouth2 = {{12645, 8115}, {12671, 12514}, {20067, 12514}, {20219, 20134}, {13787, 20126}};
constexpr ROUTE kSouth3 =
    {{15112, 8130}, {16791, 12513}, {20136, 12516}, {20136, 20066}, {13815, 20109}, {13815, 12440}};
constexpr ROUTE kSouth4 = {{20170, 8099}, {20170, 12534}, {13775, 12444}, {13775, 20158}, {20165, 20158}};

constexpr ENTRY player = place({20154, 20148}, -90_deg);
constexpr ENTRY ally_1 = machine(kWzYW2A1, kVorxPilot, kEscortLeader, kSalliesOnSight).defends(
    {17591, 20148}, 3000, -90_deg);
constexpr ENTRY ally_2 = machine(kWzYW2A1, kVorxPilot, kTrooper, kNeverChases).defends(
    {20152, 12466}, 3000, -90_deg);
constexpr ENTRY zn_1 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(
    {{8097, 15683}, {13763, 15683}, {13763, 20134}, {20180, 20144}, {20180, 12481}, {13789, 12481}});
constexpr ENTRY zn_2 = machine(kWzZN_A1, kQuirPilot, kChargingTrooper, kTakesAnyFoe).walks(kNorth2);
constexpr ENTRY zn_3 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY zn_4 = machine(kWzZN_A1, kQuirPilot, kChargingTrooper, kTakesAnyFoe).walks(kSouth4, kNorth4);
constexpr ENTRY zn_5 = machine(kWzZN_A1, kQuirPilot, kShieldBearer, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY zn_6 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY jow_1 = machine(kWzJOWB1, kQuirPilot, kLongGun, kTakesAnyFoe).walks(
    {{8068, 9546}, {9016, 10487}, {15306, 10465}, {17498, 12549}, {20203, 12549}, {20203, 20121},
     {13789, 20121}, {13789, 12469}});
constexpr ENTRY jow_2 = machine(kWzJOWB1, kQuirPilot, kLongGun, kTakesAnyFoe).walks(kSouth4, kNorth4);
constexpr ENTRY jow_3 = machine(kWzJOWB1, kQuirPilot, kLongGun, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY huw_1 = machine(kWzHUWA1, kQuirPilot, kHeavyGunner, kTakesAnyFoe).walks(kSouth3, kNorth3);
constexpr ENTRY huw_2 = machine(kWzHUWA1, kQuirPilot, kHeavyLancer, kTakesAnyFoe).walks(kSouth1, kNorth1);
constexpr ENTRY huw_3 = machine(kWzHUWA1, kQuirPilot, kHeavyFlanker, kTakesAnyFoe).walks(kSouth4, kNorth4);
constexpr ENTRY tav = machine(kWzTAVC1, kQuirPilot, kQuirChampion, kHuntsPlayer).walks(
    kSouth1, {{24012, 23939}, {24012, 20139}, {17623, 20139}, {17623, 12396}, {24027, 12451}});
// The last one on the field comes, wherever the player is.
constexpr ENTRY for_player = orders(kChargingTrooper, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
// clang-format on

constexpr FieldUnits own_tanks{20, 20}, tanks_and_traffic{40, 50}, tanks_from_the_west{100, 6};
constexpr RouteChoice kFromAfar = by_z(16000);
constexpr Flag begun, holds_longer, first_told, second_told, next_are_near;
constexpr Timer second_wave;
constexpr Label kSecondWave{110};

constexpr SCRIPT kVorxScript = compile({
    once(enter(player), enter(ally_1), enter(ally_2), limit(kSideVorx, 4), limit(kSideQuir, 4)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(yig::kHeIsOut), go(kLost)),
    in_step(kWon),
    when(battle_time >= 30_min).then(say(yig::kYouHeldOut), go(kWon)),
    when(life(player) <= 70).then(say(yig::kSeventy)),
    when(life(player) <= 30).then(say(yig::kThirty)),
    when(battle_time >= 27_min).then(say(yig::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yig::kOneMinuteLeft)),
    when(battle_time >= 5_s).then(say(yig::kThreeOfThem)),

    in_step(kOpening),
    in_step(kSecondWave),

    section(kOpening).then(music(kCloudComesDown), enter(zn_1), enter(zn_2), enter(jow_1), start(own_tanks),
                           start(tanks_and_traffic), set(begun), say(yig::kPassIsOurs)),
    when_alone(kSideQuir, for_player, zn_1, zn_2, jow_1),
    when(machines(kSideQuir) == 0).then(go(kSecondWave)),
    end_of_section,

    section(kSecondWave)
        .then(say(yig::kSomeMore), enter(huw_1, kFromAfar), enter(jow_2, kFromAfar), restart(second_wave),
              step(kSecondWave)),
    tell_side(huw_1, first_told, z_of(huw_1) <= 16000, yig::kFromTheSouth, yig::kFromTheNorth),
    when(second_wave >= 2_min).then(say(yig::kSomeMore), enter(zn_3, kFromAfar)),
    tell_side(zn_3, second_told, z_of(zn_3) <= 16000, yig::kFromTheSouth, yig::kFromTheNorth),
    when(second_wave >= 2_min, life(player) >= 70).then(enter(zn_4, kFromAfar)),
    when(life(player) >= 90, room_for(jow_3)).then(enter(jow_3, kFromAfar)),

    // Whoever falls is replaced while the player can bear it.
    when(life(player) >= 50, destroyed(jow_3), room_for(zn_5)).then(enter(zn_5, kFromAfar)),
    when(life(player) >= 30, destroyed(zn_5), room_for(zn_6)).then(enter(zn_6, kFromAfar)),
    when(destroyed(huw_1), life(player) >= 60, room_for(huw_2)).then(enter(huw_2, kFromAfar)),
    when(destroyed(huw_2), life(player) >= 70, room_for(huw_3)).then(enter(huw_3, kFromAfar)),

    when(second_wave >= 3_min, life(player) >= 80, licensed(EX_TAV), room_for(tav))
        .then(enter(tav, kFromAfar)),

    // A lesser machine wins by holding out; the better it is doing, the longer.
    when(lesser_machine, second_wave >= 8_min, life(player) >= 50).then(set(holds_longer)),
    when(lesser_machine, holds_longer, second_wave >= 15_min).then(say(yig::kYouHeldOut), go(kWon)),
    when(lesser_machine, !holds_longer, second_wave >= 10_min).then(say(yig::kYouHeldOut), go(kWon)),
    when_alone(kSideQuir, for_player, huw_1, huw_2, huw_3, jow_2, jow_3),
    when_alone(kSideQuir, for_player, zn_3, zn_4, zn_5, zn_6),
    when(second_wave >= 2_min + 2_s, machines(kSideQuir) == 1).then(say(yig::kLastMachine)),
    when(second_wave >= 2_min, machines(kSideQuir) == 0).then(say(yig::kNoneStanding), go(kWon)),
    when(second_wave >= 5_s, machines(kSideQuir) == 0).then(say(yig::kQuietForNow)),
    when(second_wave >= 1_min + 35_s).then(set(next_are_near)),
    when(second_wave >= 5_s, !next_are_near, machines(kSideQuir) == 0, radio_quiet)
        .then(say(yig::kTanksFromTheWest), start(tanks_from_the_west)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
constexpr CAST kVorxCast =
    with({.lasts = 1.2f, .hurts = .5f},
         cast(kWzYW2A1, {with_foot_missiles(kWzYW2A1), with_foot_missiles(kWzYW2A1)},
              {{kWzZN_A1}, {kWzZN_A1}, {kWzZN_A1}, {kWzJOWB1}, {kWzJOWB1}, {kWzHUWA1}, {kWzTAVC1}}));
} // namespace vorx
using vorx::kVorxCast, vorx::kVorxScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::yov::kLeavingTheField, voices::yig::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    // Clear
    {.light_col = {{1.52f, 1.5f, 1.51f}, {0.1f, 0.18f, 0.3f}},
     .light_amb = {0.25f, 0.3f, 0.35f},
     .pers = 60,
     .depth = 8000,
     .light_dir = {{-70, 110}, {40, -20}},
     .back_col = {156, 157, 153},
     .fog_nf = {6000, 8000},
     .fog_col = {135, 147, 158},
     .sky = {.type = kSkyBand, .height = -4300, .deg = -70, .loop = 1, .dy = 4.6f, .depth = 8000}},
    // Overcast
    {.light_col = {{0.76f, 0.71f, 0.61f}, {0.15f, 0.25f, 0.3f}},
     .light_amb = {0.3f, 0.3f, 0.3f},
     .pers = 60,
     .depth = 7000,
     .light_dir = {{-70, 110}, {40, -50}},
     .back_col = {100, 100, 100},
     .fog_nf = {0, 7000},
     .fog_col = {94, 94, 94},
     .sky = {.type = kSkyBand, .height = -6600, .deg = -80, .loop = 2, .dy = 4.3f, .depth = 8000}},
    // Evening
    {.light_col = {{2.56f, 1.71f, 1.21f}, {0.22f, 0.22f, 0.13f}},
     .light_amb = {0.23f, 0.24f, 0.3f},
     .pers = 60,
     .depth = 7000,
     .light_dir = {{-40, 90}, {50, -90}},
     .back_col = {102, 107, 118},
     .fog_nf = {5500, 7000},
     .fog_col = {102, 107, 118},
     .sky = {.type = kSkyBand, .height = -6900, .deg = -80, .loop = 1.5f, .dy = 3.5f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 4000, .x_min = 8000, .x_max = 30720, .z_min = 8000, .z_max = 24000},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 60,
    .plates_z = 50,
    .area_cell = 320,
    .areas_x = 121,
    .areas_z = 100,
    .building_models = 199,
    .explored = 8000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .shadow = kShadowPlain,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kTank,      kind::kTankTop,  kind::kTankBase, kind::kBus,
                                     kind::kSecondCar, kind::kThirdCar, kind::kBike,     kind::kFourthCar};
constexpr FIELD_UNITS kFieldUnits = {.mapunit_list = kMapUnits};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {
    .sun = {{{-1800, -2050, 1000, 1}, 1}, {}, {{-7800, -2550, 2500, 1}, 3.4f}},
    .ripple_level = 70,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kQuirTank = 0, kTankTop = 11, kTank = 14 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z          radius     centre     rim        jitter  speed
    {27426.86,   13134.75,  5953.1177, 30.304688, 14.90625,  5,      1.249999},
    {26829.984,  22542.188, 5167.1875, 29.757812, 9.53125,   5,      1.25},
    {11136.234,  18771.875, 5200.7812, 29.96875,  11.757812, 5,      1.249999},
    {14782.8125, 11856.25,  4714.0625, 20.304688, 10.046875, 5,      1},
    {20392.188,  17600,     4993.75,   15.414062, 7.484375,  5,      1.499999},
    {10132.8125, 24000,     4050,      10.459913, 3.320312,  5,      1},
    {18010.938,  24000,     4921.875,  10.5,      1.773438,  5,      0.5},
    {30720,      18221.875, 2945.3125, 9.96875,   2.532226,  5,      0.25},
    {9542.1875,  10668.75,  4881.25,   7.882812,  2.351562,  5,      0.25},
    {21570.312,  9306.25,   5366.4062, 9.90625,   2.117188,  5,      1},
    {29129.375,  8000,      3395.3125, 5.492188,  0,         5,      0.25},
};
// clang-format on

constexpr RADIO kRadio = {.lvNormal = lvNormal, .shows_wingmen = false};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kQuirTank, NAME::vure},
    {shown::kTankTop, NAME::pelvoro},
    {shown::kTank, NAME::pelvoro},
};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames, .veq_known_as = NAME::toz_st};

constexpr SCORING kQuirScoring = {
    .par = 600 * kFramesPerSecond,
    .base = 75,
    .machines = kYW2Types | wz_types(kWzVEQA1, kWzVEQC1) | wz_type(kWzKUXA1) | wz_type(kWzYAZA1),
    .others = {shown::kTankTop, shown::kTank},
    .rate = {{
        {RATE_TERM::KILLS, 75, 20},
        {RATE_TERM::KEPT,
         25,
         0,
         {.targets = {shown::kQuirTank}, .types = wz_types(kWzBUQB1, kWzBUQC1), .machines = 2}},
    }},
    .basis_br_wz = {0,   5,   10,  15,  20,  25,  30,  45,  60,  75, 100,
                    115, 130, 145, 160, 180, 200, 225, 250, 275, 300},
    .voices = {445, 446, 447, 448, 449, 450, 451, 452},
};

constexpr SCORING kVorxScoring = {
    .par = 600 * kFramesPerSecond,
    .base = 75,
    .machines = wz_types(kWzTAVA1, kWzTAVG1) | wz_types(kWzJOWB1, kWzJOWC1) | wz_types(kWzZN_A1, kWzZN_B1) |
                wz_type(kWzHUWA1),
    .others = {shown::kQuirTank},
    .rate = {{
        {RATE_TERM::KILLS, 75, 13},
        {RATE_TERM::KEPT,
         25,
         0,
         {.targets = {shown::kTankTop, shown::kTank}, .types = kYW2Types, .machines = 2}},
    }},
    .basis_br_wz = {0, 5, 10, 20, 30, 50, 70, 100, 120, 140, 160, 200, 225, 250},
    .voices = {453, 454, 455, 456, 457, 458, 459, 460},
};

// Scenes and game flow
// --------------------

constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring, {FILE_JSUBTTLB_XTS}},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring, {FILE_JSUBTTLB_XTS}},
};

} // namespace

constexpr STAGE kStage11 = {11, kFlow, kMissions, {}, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
