// The screenplays of all cut-scenes, stage by stage. One that leads into a battle leaves the machines where
// the stage's script then has them. What is said is in lines.cpp, under the scenes' streams.
#include "disc/scene/phrases.h"
#include "prg/cmn/cik_number.h"
#include <algorithm>

using namespace phrases;

namespace {

using Screenplays = std::vector<Screenplay>;

// Slots. In the lock's stage the wingmen have changed machines, so these are named after the machines.
constexpr int kBek = 0, kJow = 1, kBuq = 2, kFoe = 4;

// A flare lights the night for a few seconds.
constexpr Vec kFlareLight = {.56, .48, .36}, kAfterglow = {.3, .25, .22};

// clang-format off
Screenplays town() {
    constexpr int kRackCars = 84, kGunCars = 86, kSouthern = 4, kWestern = 5;
    const Subject south = machine(kSouthern), cars = group(kRackCars);
    return {
    // Two machines walk at the town. Its cars can't stop them, and ours wakes.
    {.name = "E11", .mood = kUneasy, .portraits = {{1}}, .saber = Interval{14.4},
     .roles = {{kBek, kTo, {14184, 0, 23007}, -69, {kneel(12.8), wait(15.6), walk(16.8)}},
               {kWestern, kTo, {8653, 0, 24714}, 77, {wait(2.5), walk(7)}},
               {kSouthern, kTo, {14785, 0, 8001}, -3, {wait(4), walk(8), guard(8.8), fire(10.8, cars + Vec{0, 0, 170})}}},
     .groups = {{.object = kRackCars, .way = {{0, {14705, 0, 9700}}, {7, {14735, 0, 9050}}, {10, {14735, 0, 9050}}, {14, {14720, 0, 9400}}},
                 .heading = 177, .apart = 120, .formation = Group::kColumn},
                {.object = kGunCars, .way = {{0, {14675, 0, 10320}}, {7, {14705, 0, 9670}}, {10, {14705, 0, 9670}}, {14, {14690, 0, 10020}}},
                 .heading = 177, .apart = 120, .formation = Group::kColumn}},
     .shots = {survey(3.2, place(15700, 19700), 200, 2600), from_below(5.6, kWestern),
               watching(7, cars, {20, 260, 45}, 25),
               {9, cars, {168, 330, 90}, {170, 280, 70}, 50, Shot::kTravels, south, 40},
               facing(11.4, kSouthern, cars, kItsLeft), from_below(15.6, kBek, kItsLeft), from_behind(18, kBek)},
     .volleys = {{7.3, WP_UNIT_SHELL, cars + Vec{0, 45, 10}, chest(kSouthern), 7}},
     .glints = {{13.2, kBek}}},

    // The last one has seen enough. It turns, fires, and charges.
    {.name = "E12", .mood = kUneasy, .portraits = {{1}},
     .roles = {{kFoe, kTo, {13770, 0, 13530}, -5, {wait(1.6), turn(3, -5), fire(5.4, place(13670, 14690)), run(8.5)}}},
     .shots = {{3, machine(kFoe), {110, 620, 300}, {70, 460, 140}, 85}, close_up(4.2, kFoe),
               watching(5.8, machine(kFoe), {22, 520, 40}), from_below(8.2, kFoe)}},

    // He walks into the market place, puts the saber out, and kneels. The cars come up to him.
    {.name = "E13", .mood = kCalm, .saber = Interval{0, 4.6},
     .roles = {{kBek, kTo, {15500, 0, 19750}, 90, {walk(3.6), wait(6), kneel(kToTheEnd)}}},
     .groups = {{.object = kRackCars, .way = {{0, {16150, 0, 19600}}, {8, {15740, 0, 19660}}, {9, {15740, 0, 19660}}},
                 .heading = -80, .apart = 105, .formation = Group::kColumn},
                {.object = kGunCars, .way = {{0, {15950, 0, 20150}}, {9, {15700, 0, 19900}}, {10, {15700, 0, 19900}}},
                 .heading = -135, .apart = 105, .formation = Group::kColumn}},
     .shots = {watching(3.4, machine(kBek), {50, 460, 40}), close_up(5.6, kBek), facing(8.4, kBek, group(kRackCars)),
               parting(12.5, kBek, kItsRight)},
     .blasts = smoking(12, place(14700, 20500), 3)},
    };
}

Screenplays desert() {
    constexpr int kCarrier = 37, kLeader = 34, kFighters = 31, kPux = 4, kYub = 5, kLeftHand = 6, kRightHand = 7;
    const auto dive = [](int object, double late, double apart) {
        return Group{.object = object,
                     .way = {{late, {14200, 2500, 41500}, 25}, {late + 3, {15500, 1300, 38800}, 20}, {late + 6, {16000, 260, 35600}},
                             {late + 9, {16000, 900, 32200}, -25}},
                     .apart = apart, .engine = SE_JET, .tail = 50};
    };
    const auto drops_in = [](int slot, Vec at, double lands, Move then) {
        return Role{slot, kTo, at, 180, {fly(lands, 1500, -700), kLands, then}};
    };
    return {
    // The carrier sets out, and its machines drop from it into the sand.
    {.name = "E21", .mood = kResolute,
     .roles = {absent(kBek, 4), {kBek, kTo, {14000, 0, 9000}, 0, {fly(10, 2500, -760), kLands, wait(12.6), walk(16)}},
               absent(kJow, 3.6), {kJow, kTo, {13500, 0, 10000}, 1, {fly(9.4, 3000, -760), kLands, walk(16)}},
               {kBuq, kTo, {14152, 0, 5049}, 0, {walk(9)}}},
     .groups = {{.object = kCarrier, .way = {{0, {14300, 900, 5400}}, {6, {14350, 900, 6100}}, {16, {16000, 900, 7000}}},
                 .heading = 0, .engine = SE_ROTOR}},
     .shots = {watching(4, group(kCarrier), {35, 2100, -600}, 0),
               {6.6, machine(kBek), {-25, 560, 20}, {-45, 520, 60}, 130}, beside(8.6, kBuq, kItsLeft),
               watching(11.6, machine(kBek), {-30, 620, 20}), {13.6, machine(kBek), {-25, 420, 30}, {-32, 380, 30}, 150},
               from_behind(16, kBek)}},

    // Six fighters dive at the road, and rake it.
    {.name = "E22", .mood = kUneasy, .portraits = {{1}},
     .groups = {dive(kLeader, 0, 300), dive(kFighters, .3, 230)},
     .shots = {{2.2, group(kLeader), {25, 420, -40}, {50, 380, -20}, 0}, {3.8, group(kFighters), {-100, 800, 120}, {-125, 760, 220}, 0},
               {5.4, group(kLeader), {160, 1250, 900}, {168, 1150, 750}, 0}, watching(7.8, group(kLeader), {-40, 700, -420}, 0)},
     .volleys = {{4, WP_HUV_VALCAN, group(kLeader), place(16000, 35300), 4},
                 {4.7, WP_HUV_VALCAN, group(kFighters), place(15950, 34700), 4},
                 {5.5, WP_HUV_VALCAN, group(kLeader), place(16050, 34000), 4}}},

    // The PUX and its two companions come down across the way, and it tries its gun.
    {.name = "E23", .mood = kUneasy, .line = 2.4, .portraits = {{1}},
     .roles = {drops_in(kPux, {12500, 0, 40000}, 2.6, wait(5.6)), {kPux, kFrom, {12500, 0, 40000}, 180, {wait(5.8), fire(7, place(12500, 38600))}},
               drops_in(kLeftHand, {12000, 0, 40500}, 1.6, walk(4.6)), drops_in(kRightHand, {13000, 0, 40500}, 2, walk(5))},
     .shots = {watching(3.4, machine(kPux), {20, 1200, -100}), from_below(5.4, kPux), facing(7.4, kPux, place(12500, 38600), kItsLeft),
               {9, machine(kPux), {-12, 700, 40}, {-6, 900, 50}, 100}}},

    // The commander lands in the basin, and draws a line in the sand.
    {.name = "E24", .mood = kWarm, .line = 2.2, .portraits = {{1}},
     .roles = {{kYub, kTo, {14500, 0, 50000}, 180, {fly(1.8, 1600, -420), kLands, walk(4.6), wait(6.2), fire(8, place(14500, 49100))}}},
     .shots = {watching(2.8, machine(kYub), {35, 900, -60}), from_below(4.8, kYub, kItsLeft), close_up(6.4, kYub),
               facing(8.2, kYub, place(14500, 49100), kItsLeft), {9.6, machine(kYub), {8, 520, 50}, {4, 900, 70}, 100}},
     .glints = {{5.2, kYub}}},

    // He has had enough, and flies off. The carrier passes.
    {.name = "E25", .mood = kGlad, .line = 5.4, .portraits = {{1}},
     .roles = {{kBek, kFrom, {14500, 0, 50400}, 0, {wait(7), turn(8, 30)}},
               {kYub, kFrom, {14480, 0, 51300}, 180, {wait(2.4), turn(4.2, 130), kJumps, fly(7, 3600, 900)}}},
     .groups = {{.object = kCarrier, .way = {{0, {16000, 900, 49000}}, {15, {16000, 900, 53500}}}, .engine = SE_ROTOR}},
     .shots = {facing(1.3, kBek, machine(kYub)), from_below(3.2, kYub), watching(5.6, machine(kYub), {150, 900, -300}),
               {9.4, group(kCarrier), {30, 2100, -350}, {60, 1900, -250}, 0},
               {14.5, machine(kBek), {165, 420, 40}, {170, 700, 50}, 110, Shot::kTravels, group(kCarrier), 58}},
     .blasts = damaged(5.6, kYub)},
    };
}

Screenplays base() {
    constexpr int kCarrier = 84, kBombers = 129, kFighters = 126, kWestern = 5, kEastern = 6;
    const Group in_hangar = {.object = kCarrier, .way = {{0, {19522, 392, 19694}}}, .heading = 0};
    const auto raid = [](int object, const std::vector<Group::Waypoint> &way) {
        return object == kBombers ? Group{.object = object, .way = way, .apart = 2700, .engine = SE_ROTOR}
                                  : Group{.object = object, .way = way, .apart = 240, .engine = SE_JET, .tail = 50};
    };
    return {
    // He leaves the hangar. A flare shows who is coming, and they answer it.
    {.name = "E31", .mood = kUneasy, .portraits = {{1}},
     .roles = {{kBek, kFrom, {19521, 0, 20450}, 0, {wait(1), walk(10)}}, {kBek, kTo, {19700, 0, 25900}, 0, {walk(13.4)}},
               {kFoe, kTo, {11905, 0, 40572}, 174, {wait(6), walk(11.5)}},
               {kWestern, kTo, {17100, 0, 38600}, 180, {wait(3), walk(7), fire(9, place(17100, 37400))}},
               {kEastern, kTo, {24000, 0, 38700}, 180, {walk(9)}}},
     .groups = {in_hangar},
     .shots = {{3, place(19522, 20000), {10, 2500, 200}, {4, 2100, 140}, 330}, {5.2, machine(kBek), {20, 420, 35}, {10, 380, 35}, 130},
               from_below(7.2, kWestern), facing(9.2, kWestern, place(17100, 37400), kItsLeft), from_below(11.4, kFoe, kItsLeft),
               from_below(13, kBek, kItsLeft), from_behind(15, kBek)},
     .glows = {{0, .1, kAfterglow}, {5.8, .3, kFlareLight}, {11, 2, kAfterglow}}},

    // The commander, beaten or not, leaves the work to his bombers.
    {.name = "E32", .mood = kUneasy, .portraits = {{1}, {2}, {3}},
     .roles = {{kFoe, kFrom, {17100, 0, 29000}, 180, {wait(2.4), turn(4.3, 170), kJumps, fly(8, 3000, 900)}}},
     .groups = {in_hangar, raid(kBombers, {{0, {19400, 2000, 5000}}, {12, {19400, 2000, 8600}}}),
                raid(kFighters, {{0, {19400, 1300, 3500}}, {12, {19400, 1300, 10500}}})},
     .shots = {from_below(2, kFoe), close_up(3.2, kFoe, kItsLeft), watching(5.8, machine(kFoe), {130, 560, 0}),
               {7.6, group(kFighters), {75, 520, -60}, {90, 600, 20}, 0}, {9.6, group(kBombers), {-8, 2600, -500}, {6, 2300, -650}, 0},
               {12, group(kBombers), {160, 3200, 900}, {170, 3000, 1100}, 0}},
     .blasts = damaged(5.8, kFoe),
     .glows = {{0, .1, kFlareLight}}},

    // The three send their last shots after the bombers, which turn away. The fires go out.
    {.name = "E33", .mood = kCalm, .line = 4,
     .roles = {{kBek, kFrom, {19520, 0, 22300}, 0, {wait(1.8), fire(4, group(kBombers), 22), wait(6), walk(10)}},
               {kJow, kFrom, {19800, 0, 22150}, 0, {wait(1.6), fire(3.6, group(kBombers), 22), wait(6.4), walk(10.4)}},
               {kBuq, kFrom, {19240, 0, 22150}, 0, {wait(2), fire(3.4, group(kBombers), 22), wait(6), walk(10.4)}}},
     .groups = {in_hangar, raid(kBombers, {{0, {19300, 1900, 27200}}, {6, {20000, 2100, 29200}, 12}, {14, {23500, 2700, 31700}, 12}}),
                raid(kFighters, {{0, {19000, 1200, 26500}}, {5, {20500, 1500, 29500}, 25}, {14, {26000, 2200, 32500}}})},
     .shots = {{2, group(kBombers), {40, 2700, -200}, {55, 2500, -100}, 0},
               {4.6, machine(kBek), {170, 700, 50}, {175, 640, 50}, 110, Shot::kTravels, group(kBombers), 60},
               {8, machine(kBek), {25, 700, 50}, {8, 620, 45}, 130}, {13.6, machine(kBek), {-10, 600, 120}, {-25, 2000, 1100}, 110}},
     .blasts = {burning({3, 8}, place(19100, 21500), 1.4), burning({3, 10.5}, place(20150, 21700), 1.4), burning({0, 6}, place(20000, 23100))},
     .glows = {{0, .1, kFlareLight}, {8, 4, kAfterglow}}},
    };
}

Screenplays shore() {
    constexpr int kGun = 46, kBoat = 48;
    constexpr Vec kGunsMuzzle = {0, 115, 240};
    const Subject fort = place(23500, 40500), gun = group(kGun);
    const auto shelled = [](double second, int slot, Vec off) { return Blast{second, machine(slot) + off, PTCL_WATER_COLUMN, 3}; };
    return {
    // The boats come in behind the three. The guns on the hill open fire, and they wade ashore between the splashes.
    {.name = "E41", .mood = kResolute,
     .roles = {{kBek, kTo, {22500, 0, 13500}, 0, {wait(7), walk(13.6)}}, {kJow, kTo, {19500, 0, 12000}, 0, {wait(4), walk(10)}},
               {kBuq, kTo, {25500, 0, 12000}, -4, {wait(6), walk(11)}}},
     .groups = {{.object = kGun, .way = {{0, {20000, 0, 33500}}}, .heading = 170},
                {.object = kBoat, .way = {{0, {22700, 0, 10600}}, {14, {22700, 0, 12500}}}, .heading = 0, .apart = 260}},
     .shots = {{3.3, group(kBoat), {150, 1500, 330}, {162, 1400, 250}, 60}, {5.4, gun + Vec{0, 0, 100}, {-70, 620, 70}, {-50, 560, 60}, 80}, beside(7.6, kJow), beside(9.6, kBuq, kItsLeft),
               from_below(11.8, kBek), from_behind(14, kBek)},
     .volleys = {{3.7, WP_VOK_SHELL, gun + kGunsMuzzle, place(20900, 28500, 900)}, {4.7, WP_VOK_SHELL, gun + kGunsMuzzle, place(20900, 28500, 900)}},
     .blasts = {shelled(6.1, kJow, {-150, 0, 120}), shelled(6.8, kJow, {-260, 0, -120}), shelled(8.3, kBuq, {200, 0, 40}),
                shelled(10.4, kBek, {-140, 0, -160}), shelled(12.4, kBek, {190, 0, 620})}},

    // It is too quiet before the fort. Then the VEQ leaps over the wall, and fires.
    {.name = "E42", .mood = kUneasy, .portraits = {{1}},
     .roles = {{kBek, kTo, {23500, 0, 34000}, 29, {walk(2.6), wait(3.4), turn(4.2, 29), wait(9), guard(10.6)}},
               absent(kFoe, 5), {kFoe, kTo, {27500, 0, 39000}, 207, {fly(6.8, 1500, -520), kLands, wait(8), fire(9.4, place(27000, 38000))}}},
     .shots = {beside(2.8, kBek), close_up(5, kBek, kItsLeft), watching(7.6, machine(kFoe), {30, 900, -100}), from_below(9.2, kFoe),
               from_behind(11.4, kBek)},
     .blasts = {Blast{9.6, machine(kBek) + Vec{-90, 0, 220}, PTCL_BLAST, 2.5}, Blast{9.9, machine(kBek) + Vec{110, 0, 300}, PTCL_BLAST, 2.5}},
     .glints = {{7.9, kFoe}}},

    // The fort burns, and the VEQ gives it up. The three stand at the water.
    {.name = "E43", .mood = kCalm, .line = 4.6, .portraits = {{1}, {2}},
     .roles = {{kBek, kTo, {22500, 0, 17150}, 180, {wait(4), walk(9.5)}}, {kJow, kTo, {22250, 0, 17280}, 180, {wait(4), walk(10)}},
               {kBuq, kTo, {22760, 0, 17250}, 180, {wait(4), walk(10.3)}},
               {kFoe, kFrom, {24000, 0, 38600}, -30, {yield(.8), turn(2.7, 120), kJumps, fly(6, 2400, 800)}}},
     .groups = {{.object = kBoat, .way = {{0, {22900, 0, 13200}}, {14, {22900, 0, 15900}}}, .heading = 0, .apart = 330}},
     .shots = {{2.8, machine(kFoe), {160, 520, 110}, {166, 480, 100}, 130, Shot::kTravels, fort}, watching(4.8, machine(kFoe), {140, 700, -60}),
               {8, machine(kBek), {25, 640, 40}, {8, 560, 40}, 100}, close_up(10.4, kBek),
               {14.6, machine(kBek), {165, 520, 120}, {178, 1200, 380}, 120}},
     .blasts = {breaking({.2, 3}, fort, {650, 60, 650}, 2), smoking(5, fort, 6), damaged(4.8, kFoe)}},
    };
}

Screenplays works() {
    constexpr int kGreat = 62, kWreck = 63;
    constexpr Vec kDock = {18700, 290, 13900};
    const Subject great = group(kGreat);
    const auto docked = [&](double high, Vec off = {}) { return Vec{kDock.x, high, kDock.z} + off; };
    return {
    // The works and what lies in their dock. He comes in low over the snow, and ducks.
    {.name = "E51", .mood = kUneasy, .portraits = {{1}},
     .roles = {absent(kBek, 6), {kBek, kTo, {29300, 0, 18680}, -90, {fly(9, 2000, -130), kLands, kneel(11.4)}}},
     .groups = {{.object = kGreat, .way = {{0, kDock}}, .heading = 0}},
     .shots = {survey(3.2, place(20500, 15500), 70, 3600), survey(6, great, 20, 2000, 0), beside(8.4, kBek, kItsRight),
               watching(11.2, machine(kBek), {-30, 480, 40}), from_behind(13.4, kBek)},
     .blasts = lasting({2.4, 6}, great + Vec{0, 200, 0}, PTCL_STEAM, 3, 1.2)},

    // It rises out of the dock. He backs away, and it fires at his feet.
    {.name = "E52", .mood = kUneasy, .portraits = {{1}},
     .roles = {{kBek, kTo, {18890, 0, 16330}, 180, {wait(3.6), back(5.6), wait(7), guard(8.8)}}},
     .groups = {{.object = kGreat, .way = {{0, kDock}, {1, kDock}, {7, docked(1200)}, {10, docked(1400)}}, .heading = 0, .engine = SE_ROTOR}},
     .shots = {watching(3.4, great, {6, 1800, -100}, 0), close_up(4.8, kBek), {6.8, great, {-20, 1500, -600}, {-5, 1350, -650}, 0},
               {9.6, machine(kBek), {165, 430, 50}, {175, 500, 50}, 100, Shot::kTravels, great, 60}},
     .volleys = {{7.4, WP_UNIT_BEAM, great + Vec{0, -90, 500}, machine(kBek) + Vec{-60, 0, 330}},
                 {8, WP_UNIT_BEAM, great + Vec{0, -90, 500}, machine(kBek) + Vec{200, 0, 260}}},
     .blasts = {Blast{.9, place(19200, 14250), PTCL_DUST_CLOUD, 1.4}, Blast{1.3, place(18200, 14250), PTCL_DUST_CLOUD, 1.4},
                Blast{2, place(18700, 13400), PTCL_DUST_CLOUD, 1.6}}},

    // It breaks up, and falls back into its dock.
    {.name = "E53", .mood = kGlad, .line = 5.4, .portraits = {{1}, {2}},
     .roles = {{kBek, kFrom, {18890, 0, 16330}, 183, {wait(3.8), guard(6)}}},
     .groups = {{.object = kGreat, .way = {{0, docked(1300)}, {1, docked(1270, {0, 0, -40}), 6}, {2.8, docked(900), 20}, {4.4, docked(200), 28}},
                 .heading = 0, .seen = {0, 4.4}},
                {.object = kWreck, .way = {{0, docked(90)}}, .heading = 0, .seen = {4.4}}},
     .shots = {{2.6, great, {35, 1700, 100}, {15, 1600, 200}, 0}, watching(5.6, great, {-10, 2300, -100}, 0), close_up(7.8, kBek),
               {12.4, machine(kBek), {160, 380, 110}, {170, 800, 320}, 170, Shot::kTravels, group(kWreck)}},
     .blasts = {breaking({0, 4.2}, great, {400, 20, 400}, 1.6), Blast{4.3, group(kWreck) + Vec{0, 100, 400}, PTCL_EXPLOSION, 5},
                Blast{4.5, place(18700, 14300), PTCL_DUST_CLOUD, 2.5}, burning({4.4, 12.4}, group(kWreck) + Vec{0, 150, 200}, 4)}},
    };
}

Screenplays plain() {
    constexpr int kCarrier = 43, kLandship = 23, kWreck = 24, kRaider = 5, kStraggler = 6;
    constexpr double kCourse = 186;
    constexpr Vec kHalt = {17200, 0, 23000};
    const Subject ship = group(kLandship), wreck = group(kWreck), muzzle = ship + Vec{0, 350, 860};
    const Group waiting = {.object = kCarrier, .way = {{0, {16500, 720, 16500}}}, .heading = 125, .engine = SE_ROTOR};
    const Group wrecked = {.object = kWreck, .way = {{0, kHalt, 14}}, .heading = kCourse};
    // The ace is down, and leaves.
    const std::vector<Role> ace_yields = {
        {kBek, kFrom, {18300, 0, 18300}, 60, {wait(7), turn(8.2, 85)}},
        {kFoe, kFrom, {18950, 0, 18680}, 240, {yield(3.6), turn(5.6, 170), kJumps, fly(9, 3400, 700)}}};
    return {
    // Landship, ace and raiders fall on the carrier. It answers with its great beam, and so do the wingmen. He is
    // far away, and runs.
    {.name = "E61", .mood = kResolute,
     .roles = {{kBek, kTo, {13654, 0, 38199}, 137, {wait(10), run(14.4)}},
               {kJow, kFrom, {19682, 0, 19454}, 100, {wait(9.4), guard(10.2), fire(11.8, place(21500, 19100))}},
               {kBuq, kFrom, {13490, 0, 16600}, -80, {wait(8.2), fire(9.6, place(11800, 16900))}},
               {kFoe, kTo, {26923, 0, 17184}, -81, {wait(4), run(7.4), fire(8.8, place(25500, 17400))}},
               {kRaider, kTo, {8300, 0, 17660}, 101, {walk(8)}}, {kStraggler, kTo, {19989, 0, 432}, -6, {walk(1)}}},
     .groups = {{.object = kLandship, .way = {{0, {18320, 0, 34300}}, {14, {18250, 0, 33600}}}, .engine = SE_SHIP}, waiting},
     .shots = {{3.2, ship, {40, 2000, 120}, {25, 1750, 100}, 300}, {5.9, group(kCarrier), {-50, 2300, -300}, {-65, 2200, -250}, -260},
               {7.2, ship, {40, 2000, 120}, {35, 1900, 110}, 300}, from_below(8.4, kFoe), beside(9.6, kBuq),
               beside(11.4, kJow, kItsLeft), from_below(13, kBek), from_behind(14.6, kBek)},
     .volleys = {{2, WP_VOK_SHELL, muzzle, place(17000, 21000), 3},
                 {2.6, WP_FOD_MEGA_BEAM, group(kCarrier) + Vec{0, -245, 300}, ship + Vec{0, 300, 400}}},
     .blasts = {Blast{4.3, place(16500, 16300), PTCL_EXPLOSION, 1.6}, Blast{9.7, machine(kJow) + Vec{120, 0, 160}, PTCL_EXPLOSION, .8},
                lasting({0, 3}, ship + Vec{330, 0, -600}, PTCL_DUST_CLOUD, 1, 1)}},

    // The landship breaks.
    {.name = "E62", .mood = kWarm, .line = 5.4,
     .groups = {{.object = kLandship, .way = {{0, kHalt + Vec{15, 0, 146}}, {3, kHalt, 3}, {4.4, kHalt, 12}}, .heading = kCourse, .seen = {0, 4.4}},
                {.object = kWreck, .way = wrecked.way, .heading = kCourse, .seen = {4.4}}},
     .shots = {{2, ship, {35, 1700, 200}, {45, 1550, 160}, 280}, {3.6, ship, {-70, 1600, 300}, {-90, 1550, 300}, 300},
               survey(9.4, wreck, 50, 2300, 280)},
     .blasts = {breaking({.3, 4.2}, ship, {380, 260, 640}, 1.5), Blast{4.3, wreck + Vec{150, 400, 150}, PTCL_EXPLOSION, 5},
                Blast{4.5, wreck, PTCL_DUST_CLOUD, 3}, burning({4.4, 10}, wreck + Vec{100, 480, 0}, 3.5),
                burning({4.4, 10}, wreck + Vec{250, 230, 400}, 2)}},

    // The ace is beaten first, and the landship comes on.
    {.name = "E63", .mood = kUneasy, .line = 6, .portraits = {{1}}, .roles = ace_yields,
     .groups = {waiting, {.object = kLandship, .way = {{0, kHalt + Vec{55, 0, 540}}, {11, kHalt}}, .engine = SE_SHIP}},
     .shots = {facing(1.6, kBek, machine(kFoe)), from_below(4.6, kFoe), watching(7.2, machine(kFoe), {150, 700, 0}),
               {9.8, ship, {25, 1900, 100}, {15, 1700, 90}, 300}, facing(11.8, kBek, ship, kItsLeft)},
     .volleys = {{8.4, WP_VOK_SHELL, muzzle, place(17300, 16300), 2}},
     .blasts = damaged(7.2, kFoe)},

    // He walks up to the wreck, and the carrier comes over.
    {.name = "E64", .mood = kCalm,
     .roles = {{kBek, kTo, {16200, 0, 24060}, 137, {walk(5.6)}}},
     .groups = {{.object = kCarrier, .way = {{0, {16500, 1500, 19000}}, {10, {16900, 1500, 21000}}}, .engine = SE_ROTOR}, wrecked},
     .shots = {survey(3, wreck, 125, 1800, 260), facing(6, kBek, wreck + Vec{0, 150, 0}),
               {10, machine(kBek), {160, 380, 40}, {168, 700, 50}, 100, Shot::kTravels, group(kCarrier), 60}},
     .blasts = {smoking(10, wreck + Vec{0, 500, 0}, 5), lasting({0, 6}, wreck + Vec{400, 0, 300}, PTCL_DUST_CLOUD, 1.2, 2)}},

    // The ace is beaten last, and leaves the plain to the carrier.
    {.name = "E65", .mood = kGlad, .line = 1.8, .portraits = {{2}}, .roles = ace_yields, .groups = {waiting, wrecked},
     .shots = {facing(1.6, kBek, machine(kFoe), kItsLeft), from_below(4.6, kFoe, kItsLeft), watching(7.4, machine(kFoe), {150, 700, 0}),
               {11, machine(kBek), {165, 380, 60}, {172, 600, 110}, 100, Shot::kTravels, group(kCarrier), 60}},
     .blasts = {smoking(11, wreck + Vec{0, 500, 0}, 5), damaged(7.4, kFoe)}},
    };
}

Screenplays forest() {
    constexpr int kCarrier = 59, kJet = 85, kWing = 0, kEldest = 4, kSecond = 5, kYoungest = 6;
    constexpr Vec kClearing = {22966, 430, 14297};
    // The carrier lies in its clearing. The aircraft goes up and drops a flare, and the three take their posts.
    const auto night_watch = [&](const char *name, int aircraft) {
        return Screenplay{.name = name, .mood = kUneasy,
            .roles = {{kBek, kTo, {26685, 0, 17410}, 0, {kneel(10), wait(11.4), walk(13.4)}},
                      {kJow, kTo, {26198, 0, 19182}, -19, {wait(4.5), walk(8)}}, {kBuq, kTo, {21320, 0, 15927}, 0, {wait(6), walk(10)}}},
            .groups = {{.object = kCarrier, .way = {{0, kClearing}}, .heading = -30},
                       {.object = aircraft, .way = {{0, {22000, 700, 13000}}, {3, {23200, 900, 14900}, 20}, {13, {28500, 2000, 19500}}},
                        .engine = SE_JET, .tail = 50}},
            .shots = {survey(3.2, group(kCarrier), 50, 2300, 0), {5.4, group(aircraft), {-40, 320, 90}, {-100, 340, 120}, 0},
                      from_below(7.4, kJow), from_below(9.2, kBuq, kItsLeft), from_below(11.6, kBek), from_behind(13.6, kBek)},
            .glows = {{0, .1, kAfterglow}, {3.6, .3, kFlareLight}, {11, 2, kAfterglow}}};
    };
    // The brothers come abreast and close into a file. Then each fires past the one before him.
    const auto brother = [](int slot, double x, double aside, double fires, double beside) {
        return Role{slot, kTo, {x, 0, 19970}, -90,
                    {walk(1.4), {WZ_WALK, 4, 0, {aside, 0, 0}}, wait(fires), fire(fires + .9, machine(kBek) + Vec{beside, 0, 330})}};
    };
    return {
    night_watch("E71", kJet),
    night_watch("E72", kWing),
    {.name = "E73", .mood = kWarm, .line = 1.4, .overlay = 4.2,
     .roles = {{kBek, kFrom, {26025, 0, 20099}, 90, {wait(9.8), guard(12.4)}}, brother(kEldest, 31060, 0, 7.6, -150),
               brother(kSecond, 31260, 170, 8, 160), brother(kYoungest, 31460, -170, 8.4, 0)},
     .shots = {{2.6, machine(kEldest), {4, 700, 50}, {8, 560, 50}, 80}, {4.6, machine(kSecond), {40, 620, 330}, {60, 600, 260}, 70},
               {9.6, machine(kSecond), {60, 640, 70}, {35, 620, 60}, 85}, from_behind(12.6, kBek)},
     .glows = {{0, .1, kFlareLight}}},

    // He walks between what is left of them. The day comes, and the carrier lifts off.
    {.name = "E74", .mood = kGlad, .line = 3.6,
     .roles = {{kBek, kTo, {23900, 0, 15700}, 215, {walk(4.4)}}},
     .groups = {{.object = kCarrier, .way = {{0, kClearing}, {5, kClearing}, {12, kClearing + Vec{-200, 620, 350}}}, .heading = -30,
                 .engine = SE_ROTOR}},
     .shots = {beside(3.2, kBek), close_up(5, kBek, kItsLeft), watching(8, group(kCarrier), {60, 2000, -200}, 0),
               {11.4, machine(kBek), {165, 380, 45}, {172, 560, 45}, 100, Shot::kTravels, group(kCarrier), 62}},
     .blasts = {burning({0, 9}, place(24350, 15700), 1.3), burning({0, 6}, place(24200, 16150)), burning({0, 5}, place(23600, 15600)),
                lasting({5, 8}, place(22966, 14297), PTCL_DUST_CLOUD, 2.5, 1)},
     .glows = {{0, .1, kAfterglow}, {1.5, 7, {.82, .74, .7}}}},
    };
}

Screenplays river() {
    constexpr int kCarrier = 128, kJet = 159, kWing = 0, kLeader = 5, kSecond = 6;
    constexpr Vec kInLock = {33935, 285, 23564};
    constexpr double kRiver = 95, kDived = 90; // The water is so deep, and who hides in it has dug in so much more.
    // Two FIK stand up in the river, and one leaps on to the quay. Ours take their posts in the town.
    const auto lock_watch = [&](const char *name, int aircraft) {
        return Screenplay{.name = name, .mood = kUneasy,
            .roles = {{kBek, kTo, {15938, 0, 24170}, -137, {wait(11), walk(15)}}, {kJow, kTo, {15577, 0, 23996}, -136, {wait(10), walk(14.6)}},
                      {kBuq, kFrom, {15920, 0, 21150}, 131},
                      {kLeader, kFrom, {14600, -kDived, 9650}, -60, {wait(5.2), emerge(7, kDived), wait(8), fly(9.6, 400, 300)}},
                      {kLeader, kTo, {13466, 0, 10291}, -20, {fly(10.4, 400, -220), kLands, turn(12, 61)}},
                      {kSecond, kTo, {14824, 0, 9900}, 0, {wait(6), emerge(8, kDived), walk(10)}}},
            .groups = {{.object = kCarrier, .way = {{0, kInLock}}, .heading = 0},
                       {.object = aircraft, .way = {{0, {30000, 1300, 23500}}, {5, {22000, 1000, 21000}, -20}, {15, {15000, 1300, 14000}}},
                        .engine = SE_JET, .tail = 50}},
            .shots = {{2.8, group(kCarrier), {-25, 2500, 1000}, {-10, 2200, 750}, 50}, {4.8, group(aircraft), {-50, 340, 120}, {-120, 360, 160}, 0},
                      {7.6, place(14600, 9650), {-50, 380, 135}, {-40, 300, 130}, 120},
                      watching(9.6, machine(kLeader), {35, 560, 70}, 125), watching(11.4, machine(kLeader), {30, 520, -20}),
                      from_below(13.2, kBek), from_behind(15, kBek)},
            .blasts = {surfacing(5.6, place(14600, 9650, kRiver)), surfacing(6.6, place(14824, 9720, kRiver)),
                       Blast{8.1, place(14600, 9650, kRiver), PTCL_WATER_COLUMN, 2}}};
    };
    // The lock has filled, and the carrier rises in it. The two come down the long street, beside the cars that leave the
    // town, and the aircraft over them.
    const auto lock_held = [&](const char *name, int aircraft) {
        return Screenplay{.name = name, .mood = kGlad, .portraits = {{1}, {2, 2}},
            .roles = {{kBek, kTo, {31150, 0, 23960}, 90, {walk(5)}}, {kBuq, kTo, {30980, 0, 23810}, 90, {walk(5.6)}}},
            .groups = {{.object = kCarrier, .way = {{0, kInLock}, {2.6, kInLock}, {11, kInLock + Vec{0, 1000, 0}}}, .heading = 0, .engine = SE_ROTOR},
                       {.object = aircraft, .way = {{0, {24000, 700, 23600}}, {8, {31000, 420, 23700}}, {11, {33000, 1000, 25200}, -25}},
                        .engine = SE_JET, .tail = 50}},
            .shots = {{3, machine(kBek), {20, 520, 40}, {10, 460, 40}, 95}, watching(7, group(kCarrier), {-18, 2100, 300}, 0),
                      {11, machine(kBek), {172, 480, 60}, {178, 700, 70}, 110, Shot::kTravels, group(kCarrier), 58}}};
    };
    return {
    lock_watch("E81", kJet),
    lock_watch("E82", kWing),

    // The WUF comes out of the river and over the roofs, and fires up the street. The BUQ is back in time to answer.
    {.name = "E83", .mood = kWarm, .portraits = {{1}},
     .roles = {{kBek, kFrom, {18532, 0, 23726}, 180, {wait(10.2), guard(12)}},
               {kBuq, kTo, {15920, 0, 21150}, 131, {wait(7.6), run(9), fire(10.4, place(17000, 20200))}},
               {kFoe, kFrom, {18500, -kDived, 10100}, 0, {wait(.8), emerge(3, kDived), wait(3.8), fly(5.6, 500, 480)}},
               {kFoe, kTo, {18521, 0, 18592}, 0, {fly(6.8, 700, -420), kLands, fire(8.8, place(18530, 20400))}}},
     .shots = {{3.6, place(18500, 10100), {30, 420, 140}, {15, 320, 135}, 135}, watching(5.6, machine(kFoe), {60, 760, 60}, 130),
               watching(8.4, machine(kFoe), {10, 560, 10}), from_below(10.4, kBuq), from_behind(12.4, kBek)},
     .blasts = {surfacing(1, place(18500, 10100, kRiver)), Blast{4, place(18500, 10100, kRiver), PTCL_WATER_COLUMN, 2},
                Blast{10.9, machine(kBek) + Vec{60, 0, 420}, PTCL_BLAST_SPARKS, 3}}},
    lock_held("E84", kJet),
    lock_held("E85", kWing),
    };
}

Screenplays mountain() {
    constexpr int kTanks = 126, kSecondJow = 2, kZn = 3, kJip = 4, kHeb = 5;
    const Subject gate = place(11840, 4200), remains = place(41300, 37300);
    const auto tanks = [](const std::vector<Group::Waypoint> &way) {
        return Group{.object = kTanks, .way = way, .heading = 0, .apart = 170, .formation = Group::kColumn, .engine = SE_TRACKS};
    };
    return {
    // The three have come in by the tunnel. The wingmen turn round and fire at those who follow.
    {.name = "E91", .mood = kResolute, .portraits = {{1}, {2}, {3}},
     .roles = {{kBek, kTo, {11858, 0, 12198}, 180, {walk(10), turn(11.6, 180)}},
               {kJow, kTo, {11342, 0, 8628}, 180, {walk(4.2), turn(5.6, 180), wait(6), fire(7.6, place(11400, 6500))}},
               {kSecondJow, kTo, {12330, 0, 9297}, 180, {walk(5.4), turn(7, -180), wait(7.6), fire(9.4, place(12300, 7000))}}},
     .shots = {{3, machine(kSecondJow), {30, 700, 60}, {22, 520, 50}, 150, Shot::kTravels, {}, 60}, from_below(5.6, kJow), facing(7.8, kJow, gate, kItsLeft),
               beside(9.6, kSecondJow, kItsLeft), close_up(11.6, kBek), from_behind(13.6, kBek)},
     .glints = {{7.2, kFoe}}},

    // He comes into the hall with the tanks, and meets the ZN. The ace has been watching, and greets them.
    {.name = "E92", .mood = kWarm, .line = 3.6, .portraits = {{1}},
     .roles = {{kBek, kTo, {11857, 0, 20136}, -80, {walk(3), turn(4, -80), wait(9.2), guard(11)}},
               {kZn, kTo, {9700, 0, 20166}, -57, {wait(2), walk(5), wait(8), back(9), fire(10.6, place(8900, 21300))}},
               {kJip, kFrom, {8560, 0, 22400}, 150, {wait(7), fire(8.6, place(9300, 21000))}}},
     .groups = {tanks({{0, {11857, 0, 19000}}, {6, {11857, 0, 19650}}, {7, {11857, 0, 19650}}})},
     .shots = {{3.2, machine(kBek), {30, 620, 260}, {15, 480, 130}, 70}, beside(4.8, kZn), from_below(7.2, kJip),
               facing(9.2, kJip, machine(kZn), kItsLeft), from_behind(11.6, kBek)},
     .glints = {{5.2, kJip}}},

    // The ace is beaten, and flees down the corridor.
    {.name = "E93", .mood = kUneasy, .portraits = {{1}},
     .roles = {{kJip, kFrom, {42240, 0, 43300}, 180, {yield(2), turn(3.9, 180), kJumps, fly(8, 4000, 120)}}},
     .shots = {from_below(2, kJip), close_up(2.8, kJip, kItsLeft), {5.4, machine(kJip), {14, 420, 60}, {20, 480, 40}, 80},
               watching(7.4, machine(kJip), {176, 1500, 20})},
     .blasts = damaged(7.4, kJip)},

    // The ace kneels before the station's keeper. It rises out of the floor, asks what they want, and fires.
    {.name = "E94", .mood = kUneasy, .line = 5, .portraits = {{1, 1.6}},
     .roles = {{kBek, kTo, {42641, 0, 40015}, -149, {walk(1.6), wait(19.8), guard(22)}},
               {kJip, kTo, {40800, 0, 35000}, 210, {walk(2.6), kneel(7), back(9.4)}},
               {kHeb, kTo, {40548, 0, 34548}, 17, {wait(3), emerge(7.4, 240), wait(10.4), walk(12.2), wait(18.8), fire(20.4, place(41300, 37000))}}},
     .shots = {beside(1.6, kBek), {5, place(40560, 34560), {75, 900, 150}, {62, 800, 110}, 90},
               {8.2, place(40490, 34380), {0, 520, 30}, {-12, 440, 30}, 130}, close_up(9.8, kBek),
               {12.2, machine(kHeb), {-25, 420, 170}, {-8, 340, 150}, 150}, {15.6, machine(kHeb), {45, 640, 40}, {30, 600, 40}, 120},
               close_up(17.4, kBek), {20.2, machine(kHeb), {10, 420, 60}, {4, 330, 60}, 130}, from_behind(22, kBek)},
     .blasts = {lasting({2.8, 7}, place(40380, 34380), PTCL_STEAM, 1.6, 1.2), lasting({3.2, 7}, place(40620, 34330), PTCL_STEAM, 1.6, 1.2),
                lasting({3, 7.4}, place(40490, 34380), PTCL_DUST_RING, 1.4, 1), lasting({5, 8}, chest(kHeb), PTCL_ELECTRIC_BURST, 2, 1.1),
                Blast{20.6, machine(kBek) + Vec{-120, 0, 420}}, Blast{21, machine(kBek) + Vec{160, 0, 520}}},
     .glints = {{6.6, kHeb}}},

    // One lamp is left in what was the keeper. He looks at it, and walks back along the road, where the tanks come
    // to meet him.
    {.name = "E95", .mood = kGlad, .line = 1.6, .portraits = {{1}},
     .roles = {{kBek, kFrom, {41700, 0, 37900}, 214, {wait(5.6)}},
               {kBek, kTo, {11857, 0, 17600}, 180, {walk(12), wait(14), kneel(kToTheEnd)}}},
     .groups = {tanks({{0, {11857, 0, 16000}}, {12, {11857, 0, 17300}}, {13, {11857, 0, 17300}}})},
     .shots = {{3, remains, {-18, 520, 60}, {-6, 440, 70}, 70}, facing(5.6, kBek, remains, kItsLeft), from_below(8.4, kBek),
               facing(11.4, kBek, group(kTanks), kItsLeft), close_up(13.8, kBek), parting(17.4, kBek)},
     .blasts = {burning({0, 5.6}, remains + Vec{110, 0, -60}, 1.2), smoking(5.6, remains + Vec{0, 90, 0}, 1.6)},
     .wreck = Wreck{remains.at, 205}},
    };
}
// clang-format on

} // namespace

Bytes make(const std::string &name) {
    Screenplays all;
    for (const auto stage : {town, desert, base, shore, works, plain, forest, river, mountain})
        std::ranges::move(stage(), std::back_inserter(all));
    return direct(all, name);
}
