// Stage 12: the carrier.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The missions
// ------------

// For QUIR: stop the carrier, which starts after five minutes, before it reaches the line.
namespace quir {
using namespace script;

// clang-format off
constexpr ROUTE kEast1 = {{23300, 17010}, {15971.5f, 17010}, {8643, 17010}};
constexpr ROUTE kEast2 = {{23300, 13899}, {20914.5f, 13899}, {18529, 13899}};
constexpr ROUTE kNorth1 = {{9729, 23300}, {13972, 19429.5f}, {18215, 15559}};
constexpr ROUTE kNorth2 = {{10515, 23300}, {14910, 17954}, {19305, 12608}};
constexpr ROUTE kNorth3 = {{18199, 23300}, {16899.5f, 17759.5f}, {15600, 12219}};
constexpr ROUTE kSouth1 = {{18729, 6800}, {18264.5f, 10995.5f}, {17800, 15191}};
constexpr ROUTE kSouth2 = {{8446, 6800}, {12333.5f, 9819.5f}, {16221, 12839}};
constexpr ROUTE kSouth3 = {{6800, 6800}, {7312, 10305}, {7824, 13810}};
constexpr ROUTE kWest1 = {{6800, 14016}, {8823, 14643}, {10846, 15270}};
constexpr ROUTE kWest2 = {{6800, 19235}, {12305, 19235}, {17810, 19235}};
constexpr ROUTE kWest3 = {{6800, 21016}, {7509.5f, 17586}, {8219, 14156}};

constexpr ENTRY player = place({17932, 6510});
constexpr ENTRY ally_1 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kGuardsAgainstBombers).defends(
    {14899, 8728}, 4000);
constexpr ENTRY ally_2 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kGuardsAgainstBombers).defends(
    {22955, 12579}, 4000, -20_deg);
constexpr ENTRY ally_3 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kGuardsAgainstBombers).defends(
    {8113, 14974}, 4000, 45_deg);
constexpr ENTRY yw2_1 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kPrefersFirstAlly).walks(
    {{25089, 25060}, {22843, 23440}, {21922, 18383}, {15631, 10281}});
constexpr ENTRY yw2_2 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kPrefersFirstAlly).walks(
    {{26227, 23291}, {22126, 15103}, {18025, 6915}});
constexpr ENTRY yw2_3 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kTakesAnyFoe).walks(
    {{26840, 22637}, {22769, 17754}, {22769, 12871}});
constexpr ENTRY yw2_4 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kPrefersSecondAlly).walks(
    kWest3, kEast1);
constexpr ENTRY yw2_5 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kTakesAnyFoe).walks(kWest2, kEast2);
constexpr ENTRY yw2_6 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kTakesAnyFoe).walks(kSouth2, kNorth1);
constexpr ENTRY yw2_7 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kTakesAnyFoe).walks(kWest1, kEast1);
constexpr ENTRY yw2_8 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kTakesAnyFoe).walks(kWest3, kEast1);
constexpr ENTRY yw2_9 = machine(kWzYW2A1, kVorxPilot, kAlertTrooper, kTakesAnyFoe).walks(kSouth1, kNorth3);
constexpr ENTRY veq_1 = machine(kWzVEQB1, kVorxPilot, kSteppeLancer, kPrefersSecondAlly).walks(
    {{6800, 24096}, {7836, 21480}, {10778, 16394}},
    {{25452, 23300}, {22349, 16703.5f}, {19246, 10107}});
constexpr ENTRY veq_2 = machine(kWzVEQB1, kVorxPilot, kSteppeLancer, kTakesAnyFoe).walks(kSouth1, kNorth2);
constexpr ENTRY veq_3 = machine(kWzVEQB1, kVorxPilot, kSteppeLancer, kTakesAnyFoe).walks(kWest2, kEast2);
constexpr ENTRY veq_4 = machine(kWzVEQB1, kVorxPilot, kSteppeLancer, kTakesAnyFoe).walks(kSouth3, kNorth1);
constexpr ENTRY kux_1 = machine(kWzKUXA1, kVorxPilot, kSkater, kTakesAnyFoe).walks(kSouth3, kNorth1);
constexpr ENTRY kux_2 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth2, kNorth2);
constexpr ENTRY kux_3 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth2, kNorth3);
constexpr ENTRY kux_4 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kWest1, kEast2);
constexpr ENTRY kux_5 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kSouth1, kNorth2);
constexpr ENTRY kux_6 = machine(kWzKUXA1, kVorxPilot, kQuickSkater, kTakesAnyFoe).walks(kWest3, kEast1);
constexpr ENTRY yaz = machine(kWzYAZA1, kVorxPilot, kSteppeChampion, kHuntsPlayer).walks(kSouth1, kNorth3);
// The last one on the field comes, wherever the player is.
constexpr ENTRY for_player = orders(kChargingTrooper, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
// clang-format on

constexpr FieldUnit carrier{1}, first_jet{50}, second_jet{51};
constexpr FieldUnits carriers_escort{10, 10}, carriers_first_flight{10, 3}, carriers_second_flight{13, 3},
    first_fighters{60, 4}, second_fighters{64, 4};
constexpr RouteChoice kByEastOrWest = by_x(15000);
constexpr RouteChoice kByNorthOrSouth = by_z(15000);
constexpr Flag first_told, second_told, carrier_left;
constexpr Timer second_wave;
constexpr Label kSecondWave{110};

constexpr SCRIPT kQuirScript = compile({
    once(enter(player), enter(ally_1), enter(ally_2), enter(ally_3), limit(kSideQuir, 4),
         limit(kSideVorx, 5)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(yov::kContactLost), go(kLost)),
    in_step(kWon),
    when(battle_time >= 30_min).then(say(yov::kTimeIsOver), go(kLost)),
    when(battle_time >= 5_min, whole(carrier), z_of(carrier) <= 5000)
        .then(say(yov::kOverTheLine), show(carrier), undying(carrier), go(kLost)),

    // Talk
    when(life(player) <= 70).then(say(yov::kSeventy)),
    when(life(player) <= 30).then(say(yov::kThirty)),
    when(battle_time >= 27_min).then(say(yov::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yov::kOneMinuteLeft)),

    // The carrier and the aircraft
    when(battle_time >= 5_min)
        .then(say(yov::kCarrierMoves), start(carrier), start(carriers_escort), set(carrier_left)),
    when(best_machine, battle_time >= 5_min, destroyed(carrier)).then(say(yov::kCarrierStopped)),
    when(lesser_machine, battle_time >= 5_min, destroyed(carrier)).then(say(yov::kCarrierStopped), go(kWon)),
    when(best_machine, battle_time >= 30_s).then(start(first_jet)),
    when(lesser_machine, battle_time >= 30_s).then(start(first_jet), start(second_jet)),
    when(best_machine, battle_time >= 1_min + 30_s).then(start(first_fighters), start(second_fighters)),
    when(lesser_machine, battle_time >= 1_min + 30_s).then(start(first_fighters), start(second_fighters)),

    reserve_system(player, 40),

    in_step(kOpening),
    in_step(kSecondWave),

    section(kOpening).then(music(kQuirHoldsTheLine), enter(yw2_1), enter(yw2_2), enter(yw2_3)),
    when(best_machine).then(say(yov::kHeavyGuard)),
    when(lesser_machine).then(say(yov::kStillInTheYard)),
    when(machines(kSideVorx) == 0).then(go(kSecondWave)),
    end_of_section,

    section(kSecondWave)
        .then(say(yov::kMoreOfThem), enter(veq_1, kByEastOrWest), enter(yw2_4, kByEastOrWest),
              enter(yw2_5, kByEastOrWest), restart(second_wave), step(kSecondWave)),
    tell_side(veq_1, first_told, x_of(veq_1) <= 15000, yov::kFromTheWest, yov::kFromTheEast),
    when(second_wave >= 2_min)
        .then(say(yov::kMoreOfThem), enter(kux_1, kByNorthOrSouth), enter(kux_2, kByNorthOrSouth)),
    tell_side(kux_1, second_told, z_of(kux_1) <= 15000, yov::kFromTheSouth, yov::kFromTheNorth),
    when(second_wave >= 2_min, life(player) >= 90, room_for(yw2_6)).then(enter(yw2_6, kByNorthOrSouth)),

    // Whoever falls is replaced while the player can bear it.
    when(life(player) >= 80, destroyed(veq_1), room_for(veq_2)).then(enter(veq_2, kByNorthOrSouth)),
    when(life(player) >= 20, destroyed(veq_2), room_for(yw2_7)).then(enter(yw2_7, kByEastOrWest)),
    when(life(player) >= 70, destroyed(yw2_7), room_for(veq_3)).then(enter(veq_3, kByNorthOrSouth)),
    when(life(player) >= 30, destroyed(veq_3), room_for(yw2_8)).then(enter(yw2_8, kByEastOrWest)),
    when(life(player) >= 60, destroyed(yw2_8), room_for(veq_4)).then(enter(veq_4, kByNorthOrSouth)),
    when(life(player) >= 60, destroyed(kux_1), room_for(kux_3)).then(enter(kux_3, kByNorthOrSouth)),
    when(life(player) >= 30, destroyed(kux_3), room_for(yw2_9)).then(enter(yw2_9, kByNorthOrSouth)),
    when(life(player) >= 60, destroyed(yw2_9), room_for(kux_5)).then(enter(kux_5, kByNorthOrSouth)),
    when(life(player) >= 60, destroyed(kux_2), room_for(kux_4)).then(enter(kux_4, kByEastOrWest)),
    when(life(player) >= 60, destroyed(kux_4), room_for(kux_6)).then(enter(kux_6, kByEastOrWest)),
    // After them, since none may be on its way already.
    when(second_wave >= 5_s, !carrier_left, machines(kSideVorx) == 0).then(say(yov::kQuietForNow)),

    when(second_wave >= 3_min, life(player) >= 60, licensed(EX_QU1), room_for(yaz))
        .then(enter(yaz, kByNorthOrSouth)),

    // Whoever has beaten the third wave as well meets the carrier's fighters before it starts, in two
    // flights.
    when(battle_time >= 3_min + 40_s, !carrier_left, destroyed(kux_1), machines(kSideVorx) == 0)
        .then(say(yov::kItsFighters), start(carriers_first_flight)),
    when(battle_time >= 4_min + 20_s, !carrier_left, destroyed(kux_1), machines(kSideVorx) == 0)
        .then(start(carriers_second_flight)),
    when_alone(kSideVorx, for_player, yw2_7, yw2_8, yw2_9, veq_2, veq_3, veq_4),
    when_alone(kSideVorx, for_player, kux_1, kux_2, kux_3, kux_4, kux_5, kux_6),
    // The best machines have to clear the field as well.
    when(best_machine, battle_time >= 5_min, battle_time >= 2_min, destroyed(carrier),
         machines(kSideVorx) == 0)
        .then(say(yov::kFieldIsClear), go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
// They come without a rest for five minutes.
constexpr CAST kQuirCast =
    with({.lasts = .72f, .hurts = .75f},
         cast(kWzBUQB1, {{kWzBUQB1}, {kWzBUQB1}, {kWzBUQB1}},
              {{kWzYW2A1}, {kWzYW2A1}, {kWzYW2A1}, {kWzVEQB1}, {kWzKUXA1}, {kWzKUXA1}, {kWzYAZA1}}));
} // namespace quir
using quir::kQuirCast, quir::kQuirScript;

// For VORX: bring the carrier over the line.
namespace vorx {
using namespace script;

// clang-format off
constexpr ENTRY player = place({21740, 21790}, -120_deg);
constexpr ENTRY ally_1 = machine(kWzYW2A1, kVorxPilot, kEscort, kTakesAnyFoe).follows(
    player, {-500, 100}, {{22856, 22042}, {19441, 15379.5f}, {16026, 8717}});
constexpr ENTRY ally_2 = machine(kWzYW2A1, kVorxPilot, kEscortLeader, kTakesAnyFoe).walks(
    {{17742, 20595}, {12371, 17486}, {7000, 14377}});
constexpr ENTRY ally_3 = machine(kWzYW2A1, kVorxPilot, kEscort, kTakesAnyFoe).follows(
    ally_2, {500, 100}, {{16906, 20011}, {12203, 16877}, {7500, 13743}});
constexpr ENTRY zn_1 = machine(kWzZN_A1, kQuirPilot, kAlertQuirTrooper, kTakesAnyFoe).walks(
    {{7520, 21283}, {11520, 19784.5f}, {15520, 18286}});
constexpr ENTRY zn_2 = machine(kWzZN_A1, kQuirPilot, kSeasonedTrooper, kTakesAnyFoe).walks(
    {{6801, 20443}, {9891, 18501}, {12981, 16559}});
constexpr ENTRY zn_3 = machine(kWzZN_A1, kQuirPilot, kShieldBearer, kTakesAnyFoe).walks(
    {{2533, 10810}, {6600, 10810}, {9484, 10932}},
    {{27166, 14219}, {22420, 14523.5f}, {17674, 14828}});
constexpr ENTRY zn_4 = machine(kWzZN_A1, kQuirPilot, kAlertQuirTrooper, kTakesAnyFoe).walks(
    {{18382, 5969}, {16424.5f, 9804.5f}, {14467, 13640}},
    {{5593, 26785}, {9401.5f, 22067.5f}, {13210, 17350}});
constexpr ENTRY zn_5 = machine(kWzZN_A1, kQuirPilot, kSeasonedTrooper, kTakesAnyFoe).walks(
    {{16016, 5694}, {15096, 9684}, {14176, 13674}},
    {{18252, 29615}, {18252, 23000}, {17038, 18322}});
constexpr ENTRY zn_6 = machine(kWzZN_A1, kQuirPilot, kAlertQuirTrooper, kIgnoresMachines).walks(
    {{14264, 5425}, {13676.5f, 8602.5f}, {13089, 11780}},
    {{9170, 29346}, {10302.5f, 22266}, {11435, 15186}});
constexpr ENTRY jow_1 = machine(kWzJOWB1, kQuirPilot, kLongGun, kIgnoresMachines).walks(
    {{14089, 5980}, {14083.5f, 9651.5f}, {14078, 13323}},
    {{11298, 29790}, {10593.5f, 22269}, {9889, 14748}});
constexpr ENTRY jow_2 = machine(kWzJOWB1, kQuirPilot, kLongGun, kTakesAnyFoe).walks(
    {{17657, 6095}, {15940, 9910.5f}, {14223, 13726}},
    {{11836, 29643}, {11836, 23400}, {14617, 17361}});
constexpr ENTRY jow_3 = machine(kWzJOWB1, kQuirPilot, kLongGun, kIgnoresMachines).walks(
    {{2857, 8166}, {6600, 8166}, {7901, 6658}},
    {{27450, 10878}, {19935.5f, 10344.5f}, {12421, 9811}});
constexpr ENTRY huw_1 = machine(kWzHUWA1, kQuirPilot, kHeavyGunner, kTakesAnyFoe).walks(
    {{6248, 19714}, {8655.5f, 17079}, {11063, 14444}});
constexpr ENTRY huw_2 = machine(kWzHUWA1, kQuirPilot, kHeavyFlanker, kIgnoresMachines).walks(
    {{2678, 12109}, {6600, 12109}, {9599, 10965}},
    {{26958, 14894}, {19952.5f, 13117}, {12947, 11340}});
constexpr ENTRY huw_3 = machine(kWzHUWA1, kQuirPilot, kHeavyGunner, kTakesAnyFoe).walks(
    {{1709, 23672}, {8083.5f, 20482.5f}, {14458, 17293}},
    {{26886, 11764}, {19478.5f, 9964}, {12071, 8164}});
// While the carrier is on its way, they come at it from both sides of the road.
constexpr ENTRY raider_1 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kRaidsBomber).walks(
    {{23300, 18500}, {22500, 20500}});
constexpr ENTRY raider_2 = machine(kWzHUWA1, kQuirPilot, kHeavyGunner, kRaidsBomber).walks(
    {{12000, 18500}, {16500, 18200}, {20500, 17800}});
constexpr ENTRY raider_3 = machine(kWzZN_A1, kQuirPilot, kChargingTrooper, kRaidsBomber).walks(
    {{23300, 13000}, {21500, 13500}, {18000, 15500}});
constexpr ENTRY raider_4 = machine(kWzJOWB1, kQuirPilot, kLongGun, kRaidsBomber).walks(
    {{7500, 15500}, {11500, 14500}, {15500, 12200}});
constexpr ENTRY xo1 = machine(kWzXO1A1, kQuirPilot, kOldHandAfield, kHuntsPlayer).walks(
    {{18467, 5411}, {15858.5f, 8745}, {13250, 12079}},
    {{1551, 13916}, {6812, 14180}, {9716, 10554}});
constexpr ENTRY qu1 = machine(kWzQU1A1, kQuirPilot, kFencerAfield, kHuntsPlayer).walks(
    {{10175, 29370}, {10774, 21961.5f}, {11373, 14553}},
    {{26825, 14184}, {20099.5f, 13050.5f}, {13374, 11917}});
// The last one on the field comes, wherever the player is.
constexpr ENTRY for_player = orders(kChargingTrooper, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
// clang-format on

constexpr FieldUnit carrier{1}, first_jet{50}, second_jet{51};
constexpr FieldUnits carriers_escort{10, 10}, first_fighters{60, 4}, second_fighters{64, 4};
constexpr RouteChoice kByEastOrWest = by_x(15000);
constexpr RouteChoice kByNorthOrSouth = by_z(15000);
constexpr Flag carrier_through, first_told, second_told, third_told, first_raid, carrier_left, second_raid,
    relieved;
constexpr Timer second_wave;
constexpr Label kSecondWave{110};

constexpr SCRIPT kVorxScript = compile({
    once(enter(player), enter(ally_1), enter(ally_2), enter(ally_3), limit(kSideVorx, 4),
         limit(kSideQuir, 5)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(yig::kHeIsOut), go(kLost)),
    in_step(kWon),
    when(battle_time >= 30_min).then(say(yig::kTooLate), go(kLost)),
    when(battle_time >= 5_min, destroyed(carrier)).then(say(yig::kCarrierLost), go(kLost)),

    // Talk
    when(life(player) <= 70).then(say(yig::kSeventy)),
    when(life(player) <= 30).then(say(yig::kThirty)),
    when(battle_time >= 27_min).then(say(yig::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yig::kOneMinuteLeft)),

    // The carrier and the aircraft
    when(battle_time >= 5_min)
        .then(say(yig::kCarrierStarts), start(carrier), start(carriers_escort), set(carrier_left)),
    when(z_of(carrier) <= 15000, life(carrier) >= 86).then(say(yig::kCarrierIsWhole)),
    // Half of its life is in the engines, and it falls when the hull is gone.
    when(battle_time >= 5_min, !carrier_through, life(carrier) <= 85).then(say(yig::kCarrierIsHurt)),
    when(battle_time >= 5_min, !carrier_through, life(carrier) <= 62).then(say(yig::kCarrierSmokes)),
    when(best_machine, battle_time >= 5_min, whole(carrier), z_of(carrier) <= 5000)
        .then(say(yig::kOverTheLine), undying(carrier), set(carrier_through)),
    when(lesser_machine, battle_time >= 5_min, whole(carrier), z_of(carrier) <= 5000)
        .then(say(yig::kOverTheLine), show(carrier), undying(carrier), go(kWon)),
    when(best_machine, battle_time >= 30_s).then(start(first_fighters), start(second_fighters)),
    when(lesser_machine, battle_time >= 30_s).then(start(first_fighters), start(second_fighters)),
    when(best_machine, battle_time >= 1_min + 30_s).then(start(first_jet), start(second_jet)),
    when(lesser_machine, battle_time >= 1_min + 30_s).then(start(first_jet)),

    // Whoever is through with the waves by now has the carrier to guard, in its yard already. There is
    // nothing to raid yet, so they come for him.
    when(!carrier_left, battle_time >= 3_min + 40_s, destroyed(huw_2), machines(kSideQuir) == 0)
        .then(say(yig::kAtTheYard), enter(raider_1), order(raider_1, for_player), set(first_raid)),
    when(!carrier_left, battle_time >= 4_min + 30_s, first_raid, machines(kSideQuir) == 0)
        .then(say(yig::kAtTheYard), enter(raider_2), order(raider_2, for_player), set(second_raid)),
    // The relief has its choice of the machines first. Nobody comes to where the carrier has been.
    when(relieved, !first_raid, z_of(carrier) <= 23500, z_of(carrier) >= 19000, machines(kSideQuir) <= 1)
        .then(say(yig::kFromTheEast), enter(raider_1)),
    when(relieved, !second_raid, room_for(raider_2), z_of(carrier) <= 19000, z_of(carrier) >= 14500,
         machines(kSideQuir) <= 1)
        .then(say(yig::kFromTheWest), enter(raider_2)),
    when(relieved, z_of(carrier) <= 14500, z_of(carrier) >= 10500, machines(kSideQuir) <= 1)
        .then(say(yig::kFromTheEast), enter(raider_3)),
    when(relieved, z_of(carrier) <= 10500, z_of(carrier) >= 8500, machines(kSideQuir) <= 1)
        .then(say(yig::kFromTheWest), enter(raider_4)),

    in_step(kOpening),
    in_step(kSecondWave),

    section(kOpening).then(music(kCloudComesDown), enter(zn_1), enter(zn_2), enter(huw_1)),
    when(best_machine).then(say(yig::kTheGoodOnes)),
    when(lesser_machine).then(say(yig::kSweepTheRoad)),
    when(machines(kSideQuir) == 0).then(go(kSecondWave)),
    end_of_section,

    section(kSecondWave)
        .then(say(yig::kSomeMore), enter(jow_1, kByNorthOrSouth), enter(jow_2, kByNorthOrSouth),
              restart(second_wave), step(kSecondWave)),
    tell_side(jow_1, first_told, z_of(jow_1) <= 15000, yig::kFromTheSouth, yig::kFromTheNorth),
    when(second_wave >= 5_s, !carrier_left, machines(kSideQuir) == 0).then(say(yig::kQuietForNow)),
    when(second_wave >= 2_min)
        .then(say(yig::kSomeMore), enter(huw_2, kByEastOrWest), enter(zn_3, kByEastOrWest)),
    when(second_wave >= 2_min).then(set(relieved)),
    tell_side(huw_2, second_told, x_of(huw_2) <= 15000, yig::kFromTheWest, yig::kFromTheEast),
    when(second_wave >= 2_min, life(player) >= 90, room_for(zn_4)).then(enter(zn_4, kByNorthOrSouth)),

    // Whoever falls is replaced while the player can bear it.
    when(life(player) >= 20, destroyed(zn_4), room_for(zn_5)).then(enter(zn_5, kByNorthOrSouth)),
    when(life(player) >= 30, destroyed(zn_5), room_for(zn_6)).then(enter(zn_6, kByNorthOrSouth)),
    when(life(player) >= 30, destroyed(huw_2), room_for(huw_3)).then(enter(huw_3, kByEastOrWest)),
    when(life(player) >= 70, destroyed(jow_1), destroyed(jow_2), room_for(jow_3))
        .then(enter(jow_3, kByEastOrWest)),
    tell_side(jow_3, third_told, x_of(jow_3) <= 15000, yig::kFromTheWest, yig::kFromTheEast),

    // Who has won both duels and the YAZ meets the duellists again.
    when(second_wave >= 3_min, life(player) >= 60, licensed(EX_QU1), licensed(EX_XO1), licensed(EX_YAZ),
         room_for(xo1))
        .then(enter(xo1, kByNorthOrSouth)),
    when(life(player) >= 50, destroyed(xo1), room_for(qu1)).then(enter(qu1, kByEastOrWest)),

    when_alone(kSideQuir, for_player, zn_6, huw_3, jow_3),
    // The best machines have to clear the field as well.
    when(best_machine, second_wave >= 2_min, second_wave >= 3_min, carrier_through, machines(kSideQuir) == 0)
        .then(say(yig::kNoneStanding), go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
// They are to bring the carrier down when the player leaves it alone.
constexpr CAST kVorxCast = with(
    {.hurts = .68f, .razes = 1.4f},
    cast(kWzYW2A1, {with_foot_missiles(kWzYW2A1), with_foot_missiles(kWzYW2A1), with_foot_missiles(kWzYW2A1)},
         {{kWzZN_A1}, {kWzZN_A1}, {kWzJOWB1}, {kWzJOWB1}, {kWzHUWA1}, {kWzQU1A1}, {kWzXO1A1}}));
} // namespace vorx
using vorx::kVorxCast, vorx::kVorxScript;

// The duel with the XO1. At 40 per cent he switches his reserve system on, which burns his engine out in
// three minutes.
namespace xo1_duel {
using namespace script;

// clang-format off
constexpr ENTRY player = place({22306, 20221}, -150_deg);
constexpr ENTRY old_hand = with(kAce, machine(kWzXO1A1, kQuirPilot, kOldHand, kHuntsPlayer).walks(
    {{19364, 8419}, {19876.5f, 11060.5f}, {20389, 13702}}));
// clang-format on

constexpr Flag on_reserve, burnt_out;
constexpr Timer time_on_reserve;

constexpr SCRIPT kXo1Script = compile({
    once(enter(player), enter(old_hand), undying(old_hand), wreck_stays(old_hand),
         fights_for(old_hand, kSideVorx)),

    in_step(kLost),
    when(life(player) <= 0).then(say(zif::kALesson), go(kLost)),
    in_step(kWon),
    once(music(kFastDuel), say(zif::kNeverLose)),
    when(life(old_hand) <= 0).then(say(zif::kNothingToTeach), go(kWon)),
    when(battle_time >= 30_min).then(say(yov::kTimeIsOver), go(kLost)),
    when(on_reserve, time_on_reserve >= 3_min).then(say(zif::kBurntOut), set(burnt_out), go(kWon)),
    when(life(old_hand) <= 40)
        .then(mortal(old_hand), set(on_reserve), restart(time_on_reserve), say(zif::kWhatItCanDo),
              reserve_on(old_hand)),

    // Talk
    when(life(player) <= 70).then(say(zif::kYouLeanLeft)),
    when(life(player) <= 30).then(say(zif::kBreathe)),
    when(life(old_hand) <= 70).then(say(zif::kPractised)),
    when(life(old_hand) <= 50).then(say(zif::kHalfGone)),
    when(battle_time >= 27_min).then(say(yov::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yov::kOneMinuteLeft)),
    reserve_system(player, 40),
    end_of_section,

    section(kWon).then(undying(player), hold_radio, step(kWon)),
    when(burnt_out, on_the_ground(old_hand)).then(collapse(old_hand)),
    when(radio_quiet).then(end(END_WON), stop_music),
    end_of_section,

    ending(kLost, END_LOST),
});
constexpr CAST kXo1Cast = cast(kWzXO1A1, {}, {{kWzXO1A1}});
} // namespace xo1_duel
using xo1_duel::kXo1Cast, xo1_duel::kXo1Script;

// The duel with the QU1.
namespace qu1_duel {
using namespace script;

// clang-format off
constexpr ENTRY player = place({8078, 14614}, 30_deg);
constexpr ENTRY fencer = with(kAce, machine(kWzQU1A1, kQuirPilot, kFencer, kHuntsPlayer).walks(
    {{13841, 23274}, {12834, 20650.5f}, {11827, 18027}}));
// clang-format on

constexpr SCRIPT kQu1Script = compile({
    once(enter(player), enter(fencer), wreck_stays(fencer), fights_for(fencer, kSideVorx)),

    in_step(kLost),
    when(life(player) <= 0).then(say(dui::kComeBackLater), go(kLost)),
    in_step(kWon),
    once(music(kStormyDuel), say(dui::kYouOrMe)),
    when(life(fencer) <= 0).then(say(dui::kIGiveIn), go(kWon)),
    when(battle_time >= 30_min).then(say(yov::kTimeIsOver), go(kLost)),

    // Talk
    when(life(player) <= 70).then(say(dui::kThatWasFree)),
    when(life(player) <= 30).then(say(dui::kWantToStop)),
    when(life(fencer) <= 70).then(say(dui::kVeryGood)),
    when(life(fencer) <= 30).then(say(dui::kNowAwake)),
    when(battle_time >= 27_min).then(say(yov::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yov::kOneMinuteLeft)),
    reserve_system(player, 40),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
constexpr CAST kQu1Cast = cast(kWzYW2A1, {}, {{kWzQU1A1}});
} // namespace qu1_duel
using qu1_duel::kQu1Cast, qu1_duel::kQu1Script;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::yov::kLeavingTheField, voices::yig::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    // Clear
    {.light_col = {{1.65f, 1.75f, 1.98f}, {0.3f, 0.28f, 0.1f}},
     .light_amb = {0.43f, 0.32f, 0.25f},
     .pers = 60,
     .depth = 20000,
     .light_dir = {{-60, 160}, {40, 0}},
     .back_col = {180, 215, 220},
     .fog_nf = {10000, 20000},
     .fog_col = {121, 156, 212},
     .sky = {.type = kSkyBand, .height = -6100, .deg = -70, .loop = 2, .dy = 4, .depth = 8000}},
    // Overcast
    {.light_col = {{0.54f, 0.66f, 0.76f}, {0.1f, 0.1f, 0.1f}},
     .light_amb = {0.36f, 0.31f, 0.26f},
     .pers = 60,
     .depth = 20000,
     .light_dir = {{-60, 160}, {50, 10}},
     .back_col = {121, 128, 133},
     .fog_nf = {0, 15000},
     .fog_col = {55, 56, 66},
     .sky = {.type = kSkyBand, .height = -6800, .deg = -80, .loop = 1, .dy = 4, .depth = 9000}},
    // Evening
    {.light_col = {{1.87f, 1.55f, 0.8f}, {1.05f, 0.6f, 0.15f}},
     .light_amb = {0.35f, 0.33f, 0.3f},
     .pers = 60,
     .depth = 20000,
     .light_dir = {{-35, 40}, {35, -130}},
     .back_col = {161, 130, 95},
     .fog_nf = {0, 20000},
     .fog_col = {100, 97, 103},
     .sky = {.type = kSkyBand, .height = -5390, .deg = -75, .loop = 2, .dy = 3.2f, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 5000, .x_min = 6500, .x_max = 23500, .z_min = 6500, .z_max = 23500},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr FIELD kField = {
    .plates_x = 47,
    .plates_z = 47,
    .area_cell = 1280,
    .areas_x = 24,
    .areas_z = 24,
    .building_models = 46,
    .explored = 20000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .shadow = kShadowPlain,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kFighter, kind::kBomber, kind::kJet};
constexpr FIELD_UNITS kFieldUnits = {
    .mapunit_list = kMapUnits,
    .hunters_seek = kSeekMachines | kSeekFieldUnits,
    .bombs_seek = kSeekMachines | kSeekFieldUnits,
    .bomber = kBomberNoRuns,
};

// Effects and sounds
// ------------------

constexpr STAGE_UNIT_SOUND kUnitSounds[] = {{0, SE_ROTOR}, {41, SE_JET, .5f}, {43, SE_JET, .5f}};
constexpr EFFECTS kEffects = {
    .sun = {{{-3420, -3550, 4000, 1}, 2}, {}, {{-10800, -3050, -9000, 1}, 5}},
    .unit_sounds = kUnitSounds,
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kBomber = 0, kJet = 41, kFighter = 43 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z           radius     centre     rim        jitter  speed
    {21168.75,   11525,      4894.5312, 55.210938, 29.53125,  5,      1.5},
    {12345.594,  22323.438,  4133.5938, 55.296875, 30.1875,   5,      1.5},
    {19959.375,  22343.75,   2731.25,   75.15625,  54.71875,  5,      2.499999},
    {18571.875,  17996.875,  3282.8125, 69.8125,   50.3125,   5,      1.749999},
    {13860.9375, 15332.8125, 3336.7188, 80.421875, 60.320312, 5,      2.999998},
    {11801.5625, 11345.3125, 3201.5625, 65.16406,  50.15625,  5,      2.249999},
    {9648.4375,  7045.3125,  3573.4375, 74.71875,  60.265625, 5,      1.999999},
    {8300,       16881.25,   4303.125,  34.828125, 15.03125,  5,      1},
    {23500,      18942.188,  3658.5938, 10.015625, 4.75,      5,      0.5},
    {23500,      23500,      2157.0312, 30.3125,   15.421875, 5,      1},
    {6500,       23206.25,   3628.9062, 15.179688, 5.335938,  5,      0.5},
    {16554.688,  21059.375,  3301.5625, 64.67969,  54.5625,   5,      1.749999},
    {6520.3125,  10596.875,  3297.6562, 34.703125, 9.804688,  5,      1.25},
    {16167.1875, 12350,      3426.5625, 60.460938, 44.65625,  5,      1.749999},
    {16254.6875, 6764.0625,  3646.0938, 29.851562, 20.28125,  5,      0.999999},
    {22640.625,  6500,       3328.125,  34.789062, 10.015625, 5,      0.5},
};
// clang-format on

constexpr RADIO kRadio = {.lvNormal = lvNormal, .shows_wingmen = false};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kJet, NAME::vix_st},
    {shown::kBomber, NAME::rux_st},
    {shown::kFighter, NAME::huv_st},
};
constexpr PAUSE_MAP kMap = {.radius = 160, .targets = kTargetNames, .veq_known_as = NAME::toz_st};

constexpr SCORING kQuirScoring = {
    .par = 480 * kFramesPerSecond,
    .base = 75,
    .machines = kYW2Types | wz_types(kWzVEQA1, kWzVEQC1) | wz_type(kWzKUXA1) | wz_type(kWzYAZA1),
    .ships = {shown::kBomber},
    .others = {shown::kFighter},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 75, 39},
        {RATE_TERM::KEPT,
         25,
         0,
         {.targets = {shown::kJet}, .types = wz_types(kWzBUQB1, kWzBUQC1), .machines = 2}},
    }},
    .basis_br_wz = {0,   5,   10,  15,  20,  25,  30,  45,  60,  75, 100,
                    115, 130, 145, 160, 180, 200, 225, 250, 275, 300},
    .basis_br_bs = {0, 50},
    .bands = {{{4, 5}, {7, 10}, {11, 50}, {15, 80}, {19, 120}}},
    .voices = {445, 446, 447, 448, 449, 450, 451, 452},
};

constexpr SCORING kVorxScoring = {
    .par = 600 * kFramesPerSecond,
    .base = 75,
    .machines = wz_types(kWzJOWB1, kWzJOWC1) | wz_types(kWzZN_A1, kWzZN_B1) | wz_type(kWzQU1A1) |
                wz_type(kWzHUWA1) | wz_type(kWzXO1A1),
    .others = {shown::kJet},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 75, 15},
        {RATE_TERM::KEPT,
         25,
         0,
         {.targets = {shown::kBomber, shown::kFighter}, .types = kYW2Types, .machines = 3}},
    }},
    .basis_br_wz = {0, 5, 10, 20, 30, 50, 70, 100, 120, 140, 160, 200, 225, 250, 280, 320},
    .voices = {453, 454, 455, 456, 457, 458, 459, 460},
};

// Scenes and game flow
// --------------------

constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring, {FILE_JSUBTTLC_XTS}},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring, {FILE_JSUBTTLC_XTS}},
    {GLB_SHAM_XO1, kXo1Script, kXo1Cast, kNoScoring, {FILE_JSUBTTLD_XTS}},
    {GLB_SHAM_QU1, kQu1Script, kQu1Cast, kNoScoring, {FILE_JSUBTTLE_XTS}},
};

} // namespace

constexpr STAGE kStage12 = {12, kFlow, kMissions, {}, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
