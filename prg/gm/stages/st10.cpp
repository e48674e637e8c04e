// Stage 10: the three masts.
#include "prg/cmn/csave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/stages/kinds.h"
#include "prg/gm/stages/script.h"

namespace {

// The missions
// ------------

// For QUIR: hold the three masts against two waves.
namespace quir {
using namespace script;

// clang-format off
constexpr ENTRY player = place({15559, 42212}, 180_deg);
constexpr ENTRY yw2_1 = machine(kWzYW2A1, kVorxPilot, kTrooper, kHuntsPlayer).walks(
    {{15244, 13619}, {15244, 17939}, {14724, 21825}, {12124, 26116}, {11397, 30250}, {11826, 33452},
     {15120, 35563}});
constexpr ENTRY yw2_2 = machine(kWzYW2A1, kVorxPilot, kTrooper, kTakesAnyFoe).walks(
    {{15562, 13397}, {16312, 17757}, {14416, 25452}, {15820, 35855}});
constexpr ENTRY yw2_3 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kTakesAnyFoe).walks(
    {{14833, 13445}, {11386, 26929}, {11277, 34998}, {14715, 37307}});
constexpr ENTRY yw2_4 = machine(kWzYW2A1, kVorxPilot, kTrooper, kRaidsTargets).walks(
    {{28059, 16778}, {26543, 20136}, {22326, 31144}, {18205, 35436}},
    {{33949, 46230}, {27893, 43223}, {19629, 35524}});
constexpr ENTRY yw2_5 = machine(kWzYW2A1, kVorxPilot, kChargingTrooper, kRaidsTargets).walks(
    {{28726, 17018}, {28702, 19401}, {24864, 33719}, {19415, 36449}, {15965, 36753}},
    {{33752, 45020}, {28376, 42777}, {27194, 40253}, {19126, 38151}, {12997, 36449}});
constexpr ENTRY yw2_6 = machine(kWzYW2A1, kVorxPilot, kTrooper, kRaidsTargets).walks(
    {{1082, 37081}, {9772, 38583}, {14954, 35515}},
    {{33969, 37607}, {24422.5f, 36597}, {14876, 35587}});
constexpr ENTRY wuf_1 = machine(kWzWUFA1, kVorxPilot, kWader, kRaidsTargets).walks(
    {{26111, 6280}, {26007, 13584}, {21232, 19821}, {16212, 22205}, {16073, 25623}, {20480, 30409},
     {21029, 32053}, {18198, 35724}},
    {{8279, 48382}, {8782, 43400}, {11880, 41094}, {16507, 37991}, {18746, 36301}});
constexpr ENTRY wuf_2 = machine(kWzWUFA1, kVorxPilot, kChargingWader, kTakesAnyFoe).walks(
    {{26303, 5060}, {25640, 14538}, {22845, 17243}, {22273, 19761}, {16730, 21033}, {16012, 25584},
     {20690, 29918}, {19937, 32279}, {14544, 35925}},
    {{8373, 49440}, {8373, 40771}, {10983, 38243}, {16600, 35397}, {18888, 34730}});
constexpr ENTRY wuf_3 = machine(kWzWUFA1, kVorxPilot, kWader, kRaidsTargets).walks(
    {{20722, 17336}, {20758, 19517}, {18751, 20460}, {16094, 22646}, {16094, 25396}, {13088, 27756},
     {11484, 28925}, {10779, 32108}, {14372, 36061}},
    {{26916, 49210}, {25335, 42992}, {22134, 41710}, {14309, 36431}});
constexpr ENTRY wuf_4 = machine(kWzWUFA1, kVorxPilot, kLeapingWader, kTakesAnyFoe).walks(
    {{23081, 18425}, {21774, 19724}, {16478, 21374}, {15954, 25617}, {11632, 29046}, {11632, 32310},
     {14886, 33572}, {16384, 35451}},
    {{26907, 47906}, {25568, 42632}, {25430, 40202}, {21051, 38522}, {14560, 35009}});
constexpr ENTRY veq_1 = machine(kWzVEQB1, kVorxPilot, kValleyLancer, kHuntsPlayer).walks(
    {{28262, 15831}, {24618, 20573}, {22141, 30472}, {14669, 35778}},
    {{33636, 47835}, {20544, 42913}, {15546, 35890}});
constexpr ENTRY veq_2 = machine(kWzVEQB1, kVorxPilot, kValleyLancer, kTakesAnyFoe).walks(
    {{1125, 36170}, {15152, 37569}, {19072, 35855}},
    {{33850, 37204}, {28507, 36393}, {15209, 36393}});
constexpr ENTRY veq_3 = machine(kWzVEQB1, kVorxPilot, kValleyLancer, kRaidsTargets).walks(
    {{1418, 35309}, {6410, 33343}, {10288, 37173}, {16152, 37173}},
    {{33593, 36301}, {27326, 40209}, {22244, 41632}, {17053, 39620}, {14831, 35406}});
constexpr ENTRY dwi_1 = machine(kWzDWIA1, kVorxPilot, kWader, kHuntsPlayer).walks(
    {{26149, 7258}, {25956, 13896}, {23274, 16601}, {22182, 19617}, {16577, 21567}, {16155, 25598},
     {18644, 28283}, {17028, 31221}, {14915, 36153}},
    {{8266, 47437}, {8266, 40792}, {7796, 36585}, {14770, 36585}, {19784, 34724}});
constexpr ENTRY dwi_2 = machine(kWzDWIA1, kVorxPilot, kChargingWader, kTakesAnyFoe).walks(
    {{4901, 8179}, {10902.5f, 21932.5f}, {16904, 35686}},
    {{23663, 48647}, {20984, 42897}, {13025, 35762}});
constexpr ENTRY dwi_3 = machine(kWzDWIA1, kVorxPilot, kWader, kTakesAnyFoe).walks(
    {{5357, 7706}, {10241.5f, 21319.5f}, {15126, 34933}},
    {{24233, 48447}, {22307, 40991}, {20287, 35565}, {12090, 35512}});
// The last one on the field comes, wherever the player is.
constexpr ENTRY for_player = orders(kChargingTrooper, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
// clang-format on

constexpr FieldUnits guns_and_jets{10, 10}, vehicles{20, 20}, traffic{50, 50}, fighters_ahead{100, 4};
constexpr RouteChoice kByEastOrWest = by_x(17600);
constexpr RouteChoice kByNorthOrSouth = by_z(25280);
constexpr Flag begun, holds_longer, first_told, second_told, replacement_told[7];
constexpr Timer second_wave;
// How the radio says from which side somebody comes: several together, or one of those who come alone.
struct Calls {
    Voice north, south, west = {}, east = {};
};
constexpr Calls kSeveral = {yov::kFromTheNorth, yov::kFromTheSouth, yov::kFromTheWest, yov::kFromTheEast};
constexpr Calls kFromTheCorners = {.north = yov::kFromTheNorthEast, .south = yov::kFromTheSouthEast};
constexpr Calls kAnother = {yov::kAnotherFromTheNorth, yov::kAnotherFromTheSouth, yov::kAnotherFromTheWest,
                            yov::kAnotherFromTheEast};
constexpr Calls kOneMore = {yov::kOneMoreFromTheNorth, yov::kOneMoreFromTheSouth, yov::kOneMoreFromTheWest,
                            yov::kOneMoreFromTheEast};
constexpr Blocks tell_east_or_west(const ENTRY &who, const Flag &told, const Calls &calls) {
    return tell_side(who, told, x_of(who) <= 17600, calls.west, calls.east);
}
constexpr Blocks tell_north_or_south(const ENTRY &who, const Flag &told, const Calls &calls) {
    return tell_side(who, told, z_of(who) <= 25280, calls.south, calls.north);
}
constexpr Label kSecondWave{110};

constexpr SCRIPT kQuirScript = compile({
    once(enter(player), limit(kSideVorx, 6)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(yov::kContactLost), go(kLost)),
    in_step(kWon),
    when(buildings(kSideQuir) == 0).then(say(yov::kMastsGone), go(kLost)),
    when(battle_time >= 30_min).then(say(yov::kYouHeldOut), go(kWon)),

    // Talk. KEPT: the loss of the vehicles is reported twice. The second report doesn't wait until the first
    // has been spoken.
    when(life(player) <= 70).then(say(yov::kSeventy)),
    when(life(player) <= 30).then(say(yov::kThirty)),
    when(battle_time >= 27_min).then(say(yov::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yov::kOneMinuteLeft)),
    when(battle_time >= 10_s).then(say(yov::kInTheValley)),
    when(begun, alive(vehicles) == 15).then(say(yov::kLosingVehicles)),
    when(begun, alive(vehicles) == 15).then(say(yov::kLosingVehicles)),
    when(begun, buildings(kSideQuir) == 4).then(say(yov::kOneOfFiveLost)),
    when(begun, buildings(kSideQuir) == 2).then(say(yov::kTwoMastsLeft)),
    when(begun, buildings(kSideQuir) == 1).then(say(yov::kOneMastLeft)),
    reserve_system(player, 20),

    in_step(kOpening),
    in_step(kSecondWave),

    section(kOpening).then(music(kQuirHoldsTheLine), enter(yw2_1), enter(yw2_2), enter(yw2_3),
                           start(guns_and_jets), start(vehicles), start(traffic), set(begun)),
    when(best_machine).then(say(yov::kTheyKnowYou)),
    when(lesser_machine).then(say(yov::kNotNearTheMasts)),
    when(machines(kSideVorx) == 0).then(go(kSecondWave)),
    end_of_section,

    section(kSecondWave)
        .then(say(yov::kMoreOfThem), enter(veq_1, kByNorthOrSouth), enter(yw2_4, kByNorthOrSouth),
              enter(yw2_5, kByNorthOrSouth), start(fighters_ahead), restart(second_wave), step(kSecondWave)),
    tell_north_or_south(veq_1, first_told, kFromTheCorners),
    when(second_wave >= 1_min, room_for(wuf_1)).then(enter(wuf_1, kByNorthOrSouth), say(yov::kMoreOfThem)),
    when(second_wave >= 1_min, life(player) >= 70, room_for(dwi_1)).then(enter(dwi_1, kByNorthOrSouth)),
    when(second_wave >= 1_min, life(player) >= 80, room_for(wuf_2)).then(enter(wuf_2, kByNorthOrSouth)),
    tell_north_or_south(dwi_1, second_told, kSeveral),
    tell_north_or_south(wuf_1, second_told, kAnother), // whom the others haven't followed

    // Whoever falls is replaced while the player can bear it.
    when(destroyed(yw2_4), life(player) >= 80, room_for(yw2_6)).then(enter(yw2_6, kByEastOrWest)),
    when(destroyed(veq_1), life(player) >= 80).then(enter(veq_2, kByEastOrWest)),
    when(destroyed(veq_2), life(player) >= 50).then(enter(veq_3, kByEastOrWest)),
    when(destroyed(wuf_1), life(player) >= 60).then(enter(wuf_3, kByNorthOrSouth)),
    when(destroyed(wuf_2), life(player) >= 50).then(enter(wuf_4, kByNorthOrSouth)),
    when(destroyed(dwi_1), life(player) >= 60).then(enter(dwi_2, kByNorthOrSouth)),
    when(destroyed(dwi_2), life(player) >= 40).then(enter(dwi_3, kByNorthOrSouth)),
    // They come one at a time.
    tell_east_or_west(yw2_6, replacement_told[0], kOneMore),
    tell_east_or_west(veq_2, replacement_told[1], kAnother),
    tell_east_or_west(veq_3, replacement_told[2], kOneMore),
    tell_north_or_south(wuf_3, replacement_told[3], kAnother),
    tell_north_or_south(wuf_4, replacement_told[4], kOneMore),
    tell_north_or_south(dwi_2, replacement_told[5], kOneMore),
    tell_north_or_south(dwi_3, replacement_told[6], kAnother),

    // A lesser machine wins by holding out; the better it is doing, the longer.
    when(lesser_machine, second_wave >= 5_min, life(player) >= 50).then(set(holds_longer)),
    when(lesser_machine, holds_longer, second_wave >= 15_min).then(say(yov::kYouHeldOut), go(kWon)),
    when(lesser_machine, !holds_longer, second_wave >= 10_min).then(say(yov::kYouHeldOut), go(kWon)),
    when_alone(kSideVorx, for_player, yw2_4, yw2_5, yw2_6, veq_1, veq_2, veq_3),
    when_alone(kSideVorx, for_player, wuf_1, wuf_2, wuf_3, wuf_4),
    when_alone(kSideVorx, for_player, dwi_1, dwi_2, dwi_3),
    when(second_wave >= 1_min, machines(kSideVorx) == 1, radio_quiet).then(say(yov::kLastMachine)),
    when(second_wave >= 1_min, machines(kSideVorx) == 0).then(say(yov::kAllGone), go(kWon)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
// The masts are to cost VORX's player some time, and still fall to raiders whom nobody stops.
constexpr CAST kQuirCast = with(
    {.hurts = .85f, .razes = 2.2f},
    cast(kWzYW2A1, {}, {{kWzYW2A1}, {kWzYW2A1}, {kWzYW2A1}, {kWzWUFA1}, {kWzWUFA1}, {kWzVEQB1}, {kWzDWIA1}}));
} // namespace quir
using quir::kQuirCast, quir::kQuirScript;

// For VORX: go up the valley and destroy the masts.
namespace vorx {
using namespace script;

// clang-format off
// The masts last, so that the relief finds somebody there.
constexpr ENTRY player = place({26873, 9260}, -20_deg);
constexpr ENTRY ally_1 = machine(kWzYW2A1, kVorxPilot, kEscort, kHuntsMachines).walks(
    {{27312, 8040}, {27312, 16141}, {14909, 35124}});
constexpr ENTRY ally_2 = machine(kWzYW2A1, kVorxPilot, kEscort, kHuntsMachines).follows(
    ally_1, {500, -250}, {{27707, 7153}, {26513, 18609}, {14437, 33618}});
constexpr ENTRY ally_3 = machine(kWzYW2A1, kVorxPilot, kEscort, kHuntsMachines).walks(
    {{1397, 32386}, {8371, 33915.5f}, {15345, 35445}},
    {{33800, 32024}, {24327.5f, 33613}, {14855, 35202}});
constexpr ENTRY ally_4 = machine(kWzYW2A1, kVorxPilot, kEscort, kHuntsMachines).walks(
    {{1482, 31795}, {8316.5f, 32389}, {15151, 32983}},
    {{33797, 31541}, {24009, 32345}, {14221, 33149}});
constexpr ENTRY buq_1 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kGuardsAndSallies).defends(
    {{17600, 31943}, {18100, 31943}, {18600, 31943}}, 4000, 150_deg);
constexpr ENTRY buq_2 = machine(kWzBUQB1, kQuirPilot, kTrackedGun, kGuardsAndSallies).defends(
    {{10264, 34441}, {10264, 34941}, {10264, 35441}}, 4000, -150_deg);
constexpr ENTRY zn_1 = machine(kWzZN_A1, kQuirPilot, kChargingTrooper, kTakesAnyFoe).walks(
    {{14857, 34444}, {15357, 34444}, {15857, 34444}});
constexpr ENTRY zn_2 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(
    {{950, 42189}, {8303.5f, 40466.5f}, {15657, 38744}},
    {{33828, 40132}, {24468, 39835.5f}, {15108, 39539}});
constexpr ENTRY zn_3 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(
    {{941, 40357}, {7948.5f, 36688}, {14956, 33019}},
    {{33728, 39169}, {24411.5f, 38066}, {15095, 36963}});
constexpr ENTRY zn_4 = machine(kWzZN_A1, kQuirPilot, kChargingTrooper, kTakesAnyFoe).walks(
    {{1324, 31106}, {7490, 34342.5f}, {13656, 37579}},
    {{33997, 32483}, {24440.5f, 33431.5f}, {14884, 34380}});
constexpr ENTRY zn_5 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(
    {{1792, 30149}, {8585, 32262}, {15378, 34375}},
    {{33975, 31877}, {24315, 34881.5f}, {14655, 37886}});
constexpr ENTRY zn_6 = machine(kWzZN_A1, kQuirPilot, kShieldBearer, kTakesAnyFoe).walks(
    {{2257, 29690}, {8685, 32446.5f}, {15113, 35203}},
    {{33717, 31366}, {24002, 33017}, {14287, 34668}});
constexpr ENTRY zn_7 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(
    {{2381, 29080}, {8545, 30457}, {14709, 31834}},
    {{33712, 30964}, {26643, 34135}, {19574, 37306}});
constexpr ENTRY zn_8 = machine(kWzZN_A1, kQuirPilot, kChargingTrooper, kTakesAnyFoe).walks(
    {{6569, 13721}, {10515.5f, 24571.5f}, {14462, 35422}},
    {{14582, 49376}, {14582, 42478.5f}, {14582, 35581}});
constexpr ENTRY zn_9 = machine(kWzZN_A1, kQuirPilot, kQuirTrooper, kTakesAnyFoe).walks(
    {{5293, 13956}, {8717.5f, 25695.5f}, {12142, 37435}},
    {{17706, 49498}, {18432.5f, 43356.5f}, {19159, 37215}});
constexpr ENTRY huw_1 = machine(kWzHUWA1, kQuirPilot, kHeavyGunner, kTakesAnyFoe).walks(
    {{1255, 39158}, {8164, 38606}, {15073, 38054}},
    {{34004, 39768}, {24744, 38833}, {15484, 37898}});
constexpr ENTRY huw_2 = machine(kWzHUWA1, kQuirPilot, kHeavyLancer, kTakesAnyFoe).walks(
    {{1868, 35409}, {8496, 34619}, {15124, 33829}},
    {{33537, 36385}, {23855, 36533}, {14173, 36681}});
constexpr ENTRY huw_3 = machine(kWzHUWA1, kQuirPilot, kHeavyGunner, kTakesAnyFoe).walks(
    {{15511, 14063}, {15053.5f, 25072.5f}, {14596, 36082}},
    {{9969, 49435}, {12502.5f, 43717.5f}, {15036, 38000}});
constexpr ENTRY je2_1 = machine(kWzJE2A1, kQuirPilot, kTallGunner, kStaysAtRoutesEnd).walks(
    {{1099, 49517}, {7498.5f, 43643.5f}, {13898, 37770}},
    {{33904, 49493}, {24586.5f, 43827}, {15269, 38161}});
constexpr ENTRY je2_2 = machine(kWzJE2A1, kQuirPilot, kTallGunner, kStaysAtRoutesEnd).walks(
    {{9031, 13868}, {11607.5f, 23003.5f}, {14184, 32139}},
    {{24954, 49520}, {22164, 43160}, {19374, 36800}});
// He is for those whom nobody else has hurt. One of the first two has left him the machine, which nobody who is
// still due needs.
constexpr ENTRY best_gunner = with(
    {.lasts = 3, .hurts = 4},
    machine(kWzBUQB1, kQuirPilot, kTrackedGun, kHuntsPlayer).follows(player, {0, 600}, {15357, 34444}));
// The last of the first three comes for the player, or whoever passes it by would have no relief to fight.
constexpr ENTRY for_player = orders(kQuirTrooper, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
constexpr ENTRY gun_for_player = orders(kTrackedGun, kHuntsPlayer).follows(
    player, {0, 600}, player.root[0].pos[0]);
// clang-format on

constexpr FieldUnits guns_and_jets{10, 10}, vehicles{20, 20}, traffic{50, 50}, fighters_ahead{100, 4};
constexpr RouteChoice kByEastOrWest = by_x(17600);
constexpr RouteChoice kByNorthOrSouth = by_z(25280);
constexpr Flag begun, told, takes_his_time;
constexpr Timer second_wave;
constexpr Label kSecondWave{110};

constexpr SCRIPT kVorxScript = compile({
    once(enter(player), enter(ally_1), enter(ally_2), limit(kSideVorx, 3), limit(kSideQuir, 6)),

    // At any time
    in_step(kLost),
    when(life(player) <= 0).then(say(yig::kHeIsOut), go(kLost)),
    in_step(kWon),
    when(battle_time >= 30_min).then(say(yig::kTooLate), go(kLost)),
    when(life(player) <= 70).then(say(yig::kSeventy)),
    when(life(player) <= 30).then(say(yig::kThirty)),
    when(battle_time >= 27_min).then(say(yig::kThreeMinutesLeft)),
    when(battle_time >= 29_min).then(say(yig::kOneMinuteLeft)),
    when(z_of(player) >= 19200).then(say(yig::kOverTheirLine)),
    when(begun, buildings(kSideQuir) == 4, radio_quiet).then(say(yig::kOneIsDown)),
    when(begun, buildings(kSideQuir) == 1, radio_quiet).then(say(yig::kOneLeft)),
    // Whoever gets that far quickly and unhurt meets their best, who comes down on the terrace.
    when(battle_time >= 2_min + 55_s).then(set(takes_his_time)),
    when(begun, !takes_his_time, buildings(kSideQuir) == 2, life(player) >= 95, room_for(best_gunner))
        .then(enter(best_gunner, kFromAbove), say(yig::kSomeMore)),
    when(buildings(kSideQuir) == 0).then(say(yig::kMastsDown), go(kWon)),

    in_step(kOpening),
    in_step(kSecondWave),

    section(kOpening).then(music(kCloudComesDown), enter(buq_1), enter(buq_2), enter(zn_1),
                           start(guns_and_jets), start(vehicles), start(traffic), set(begun),
                           say(yig::kThreeMasts)),
    when_alone(kSideQuir, gun_for_player, buq_1, buq_2),
    when_alone(kSideQuir, for_player, zn_1),
    when(machines(kSideQuir) == 0).then(go(kSecondWave)),
    end_of_section,

    section(kSecondWave)
        .then(say(yig::kSomeMore), enter(huw_1, kByEastOrWest), enter(zn_2, kByEastOrWest),
              enter(zn_3, kByEastOrWest), start(fighters_ahead), restart(second_wave), step(kSecondWave)),
    tell_side(huw_1, told, x_of(huw_1) <= 17600, yig::kFromTheWest, yig::kFromTheEast),
    when(second_wave >= 1_min).then(enter(je2_1, kByEastOrWest)),
    when(destroyed(ally_1), destroyed(ally_2))
        .then(enter(ally_3, kByEastOrWest), enter(ally_4, kByEastOrWest)),

    // Whoever falls is replaced while the player can bear it.
    when(destroyed(huw_1), life(player) >= 70).then(enter(huw_2, kByEastOrWest)),
    when(destroyed(huw_2), life(player) >= 60).then(enter(huw_3, kByNorthOrSouth)),
    when(destroyed(huw_3), life(player) >= 50).then(enter(zn_6, kByEastOrWest)),
    when(destroyed(zn_2), life(player) >= 40).then(enter(zn_4, kByEastOrWest)),
    when(destroyed(zn_4), life(player) >= 40).then(enter(zn_7, kByEastOrWest)),
    when(destroyed(zn_3), life(player) >= 40).then(enter(zn_5, kByEastOrWest)),
    when(destroyed(zn_5), life(player) >= 40).then(enter(zn_8, kByNorthOrSouth)),
    when(destroyed(je2_1), life(player) >= 50).then(enter(je2_2, kByNorthOrSouth)),
    when(destroyed(je2_2), life(player) >= 40).then(enter(zn_9, kByNorthOrSouth)),
    when(second_wave >= 1_min, machines(kSideQuir) == 0).then(say(yig::kNowTheMasts)),
    when(battle_time >= 12_min, machines(kSideQuir) == 0).then(say(yig::kNowTheMasts)),
    end_of_section,

    ending(kWon, END_WON, undying(player)),
    ending(kLost, END_LOST),
});
// They are many, and most of VORX's machines take long over each.
constexpr CAST kVorxCast =
    with({.lasts = .7f, .hurts = .45f},
         cast(kWzYW2A1, {with_foot_missiles(kWzYW2A1), with_foot_missiles(kWzYW2A1)},
              {{kWzBUQB1}, {kWzBUQB1}, {kWzZN_A1}, {kWzZN_A1}, {kWzZN_A1}, {kWzHUWA1}, {kWzJE2A1}}));
} // namespace vorx
using vorx::kVorxCast, vorx::kVorxScript;

// The pilots
// ----------

constexpr AI kAi = {.warning_voice = {voices::yov::kLeavingTheField, voices::yig::kLeavingTheField}};

// The field
// ---------

constexpr ISH_ENV kEnvironment[] = {
    // Clear
    {.light_col = {{1.12f, 1.1f, 1.11f}, {0.23f, 0.38f, 0.5f}},
     .light_amb = {0.36f, 0.38f, 0.5f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-50, 160}, {60, 170}},
     .back_col = {57, 89, 159},
     .fog_nf = {9300, 10000},
     .fog_col = {207, 227, 224},
     .sky = {.type = kSkyBand, .height = -3400, .deg = -70, .loop = 2, .dy = 2, .depth = 8000}},
    // Overcast
    {.light_col = {{0.51f, 0.4f, 0.3f}, {0.3f, 0.3f, 0.3f}},
     .light_amb = {0.25f, 0.27f, 0.34f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-70, 160}, {70, -100}},
     .back_col = {84, 105, 128},
     .fog_nf = {5000, 7000},
     .fog_col = {84, 105, 128},
     .sky = {.type = kSkyBand, .height = -5600, .deg = -80, .loop = 2, .dy = 3.5f, .depth = 8000}},
    // Evening
    {.light_col = {{2.01f, 1.31f, 0.9f}, {0.25f, 0.2f, 0.5f}},
     .light_amb = {0.25f, 0.25f, 0.32f},
     .pers = 60,
     .depth = 10000,
     .light_dir = {{-40, 90}, {60, -100}},
     .back_col = {50, 58, 66},
     .fog_nf = {6200, 8000},
     .fog_col = {79, 84, 96},
     .sky = {.type = kSkyBand, .height = -5100, .deg = -90, .loop = 1.5f, .dy = 3, .depth = 8000}},
};
constexpr ISH_AREA kAreaBoxes[] = {
    {.limit_max = 3000, .x_min = 6400, .x_max = 28800, .z_min = 6400, .z_max = 44160},
};
constexpr ISH_AREA_SET kAreaSets[] = {kAreaBoxes};
constexpr ISH_WATER kWater[] = {{104, 0.001f, 0.001f}};
constexpr FIELD kField = {
    .plates_x = 55,
    .plates_z = 79,
    .area_cell = 320,
    .areas_x = 110,
    .areas_z = 159,
    .building_models = 115,
    .explored = 10000,
    .ish_stage_env = kEnvironment,
    .ish_area_work_tbl = kAreaSets,
    .water = kWater,
    .camera_over_water = true,
    .shadow = kShadowPlain,
};

// Field units
// -----------

constexpr ISH_MAPUNIT kMapUnits[] = {kind::kArmyLorry, kind::kArmyTanker, kind::kArmyCar, kind::kTank,
                                     kind::kPostGun,   kind::kJet,        kind::kFighter};
constexpr FIELD_UNITS kFieldUnits = {.mapunit_list = kMapUnits};

// Effects and sounds
// ------------------

constexpr EFFECTS kEffects = {
    .few_particles = true,
    .sun = {{{-1920, -3000, 3000, 1}, 1.5f}, {}, {{-7920, -2550, 2500, 1}, 3.2f}},
};

// Radio, map and score
// --------------------

// Display numbers of what is named or counted.
namespace shown {
enum { kMast = 27, kQuirTank = 93, kJet = 99, kFighter = 101, kMastGun = 105 };
}

// clang-format off
constexpr INTERFERENCE lvNormal[] = {
  // x           z           radius     centre     rim        jitter  speed
    {17288.96,   37992.812,  9272.656,  69.671875, 45.203125, 5,      1.749999},
    {25871.875,  22125.625,  5991.312,  25,        5.109375,  5,      1.25},
    {13889.0625, 12639.6875, 7583.5938, 34.882812, 14.8125,   5,      1.499999},
    {7609.375,   41572.5,    5685.9375, 10.41593,  2.421875,  5,      0.5},
    {28050,      40575.625,  6729.6875, 15.125,    7.804688,  5,      1.25},
    {6506.25,    31231.875,  6590.625,  15.484375, 2.507812,  5,      1},
    {25545.312,  30610,      6469.5312, 9.84375,   3.367188,  5,      1.5},
    {16250,      24777.188,  8040.625,  9.625,     2.171875,  5,      0.75},
    {6400,       20213.125,  7454.6875, 10.140625, 1.875,     5,      1},
    {6400,       9575,       6110.9375, 15.367188, 3.003274,  5,      1.499999},
    {24420.312,  15354.6875, 5845.3125, 14.9375,   3.203125,  5,      0.25},
    {24237.5,    8059.375,   7515.625,  50,        0,         5,      1},
};
// clang-format on

constexpr RADIO kRadio = {.lvNormal = lvNormal, .shows_wingmen = false};

constexpr TARGET_NAME kTargetNames[] = {
    {shown::kMast, NAME::vure_def},  {shown::kMastGun, NAME::vure_def}, {shown::kQuirTank, NAME::vure},
    {shown::kFighter, NAME::huv_st}, {shown::kJet, NAME::vix_st},
};
constexpr PAUSE_MAP kMap = {.targets = kTargetNames, .veq_known_as = NAME::toz_st};

constexpr SCORING kQuirScoring = {
    .par = 540 * kFramesPerSecond,
    .base = 75,
    .machines = kYW2Types | wz_types(kWzVEQA1, kWzVEQC1) | wz_type(kWzWUFA1) | wz_type(kWzDWIA1),
    .rate = {{
        {RATE_TERM::KILLS, 60, 16},
        {RATE_TERM::KEPT, 20, 0, {.targets = {shown::kQuirTank}}},
        {RATE_TERM::KEPT, 20, 0, {.targets = {shown::kMastGun}, .objects = {shown::kMast}}},
    }},
    .basis_br_wz = {0, 5, 10, 20, 30, 40, 50, 65, 80, 100, 125, 150, 175, 200, 225, 250, 280},
    .voices = {445, 446, 447, 448, 449, 450, 451, 452},
};

constexpr SCORING kVorxScoring = {
    .par = 420 * kFramesPerSecond,
    .base = 75,
    .machines =
        wz_types(kWzBUQB1, kWzBUQC1) | wz_types(kWzZN_A1, kWzZN_B1) | wz_type(kWzHUWA1) | wz_type(kWzJE2A1),
    .others = {shown::kQuirTank},
    .shows_others = true,
    .rate = {{
        {RATE_TERM::KILLS, 65, 28},
        {RATE_TERM::DESTROYED,
         20,
         0,
         {.targets = {shown::kMastGun}, .objects = {shown::kMast}},
         kAddsToOthers},
        {RATE_TERM::KEPT, 15, 0, {.types = kYW2Types, .machines = 4}},
    }},
    .basis_br_wz = {0, 5, 10, 20, 30, 40, 50, 65, 80, 100, 125, 150, 175, 200, 225, 250, 280},
    .bands = {{{4, 5}, {7, 10}, {11, 20}, {15, 80}, {19, 120}, {21, 150}}},
    .voices = {453, 454, 455, 456, 457, 458, 459, 460},
};

// Scenes and game flow
// --------------------

constexpr FLOW kFlow = {};
constexpr MISSION kMissions[] = {
    {0, kQuirScript, kQuirCast, kQuirScoring, {FILE_JSUBTTLA_XTS}},
    {GLB_VORX, kVorxScript, kVorxCast, kVorxScoring, {FILE_JSUBTTLA_XTS}},
};

} // namespace

constexpr STAGE kStage10 = {10, kFlow, kMissions, {}, kField, kFieldUnits, kEffects, kAi, kRadio, kMap};
