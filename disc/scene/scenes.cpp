// The screenplays of all cut-scenes. One that leads into a battle leaves the machines where the stage's
// script then has them.
#include "disc/scene/screenplay.h"

namespace {

constexpr auto kFrom = Role::kFrom, kTo = Role::kTo;
constexpr int kBek = 0, kZud = 1, kWox = 2, kFoe = 4; // slots

Subject machine(int slot) {
    return {Subject::kMachine, slot};
}
Subject group(int object) {
    return {Subject::kGroup, object};
}
Subject place(double x, double z) {
    return {Subject::kPlace, 0, {x, 0, z}};
}
Move walk(double seconds) {
    return {WZ_WALK, seconds};
}
Move run(double seconds) {
    return {WZ_RUN, seconds};
}
Move wait(double seconds) {
    return {WZ_STAND, seconds};
}
Move turn(double degrees) {
    return {WZ_TURN, 1.2, degrees};
}
Move kneel(double seconds) {
    return {WZ_CROUCH, seconds};
}
Move guard(double seconds) {
    return {WZ_GUARD, seconds};
}
Move fly(double seconds, double ahead, double rise) {
    return {WZ_FLIGHT, seconds, 0, ahead, rise};
}
constexpr Move kJump = {WZ_JUMP};

// ---- kinds of shots of a machine; `side` is 1 for its right and -1 for its left ----

Shot from_below(double seconds, int slot, double side = 1) {
    return {seconds, machine(slot), {40 * side, 400, 35}, {20 * side, 340, 30}, 105};
}
Shot face(double seconds, int slot, double side = 1) {
    return {seconds, machine(slot), {-28 * side, 250, 115}, {-14 * side, 205, 120}, 122};
}
Shot beside(double seconds, int slot, double side = 1) {
    return {seconds, machine(slot), {85 * side, 520, 70}, {55 * side, 480, 80}, 95};
}
Shot over_shoulder(double seconds, int slot) {
    return {seconds, machine(slot), {150, 330, 170}, {176, 440, 210}, 150};
}
Shot from_above(double seconds, int slot) {
    return {seconds, machine(slot), {50, 1300, 650}, {25, 950, 380}, 90};
}
Shot parting(double seconds, int slot) {
    return {seconds, machine(slot), {-20, 380, 80}, {-55, 1200, 480}, 110};
}

// ---- and of greater things, from so far away ----

Shot coming(double seconds, Subject subject, double far) {
    return {seconds, subject, {25, far * 1.1, -far * .1}, {55, far * .9, -far * .08}, 40};
}
Shot passing(double seconds, Subject subject, double far) {
    return {seconds, subject, {-60, far, far * .22}, {-110, far, far * .3}, 40};
}
Shot survey(double seconds, Subject subject, double bearing, double far, double aim = 200) {
    return {seconds, subject, {bearing - 12, far * 1.1, far * .33}, {bearing + 12, far * .9, far * .22}, aim};
}

// Blasts all over something that reaches so far from its middle.
std::vector<Blast> breaking(Subject subject, double reach, double high, double first, int count) {
    std::vector<Blast> blasts;
    for (int i = 0; i < count; i++)
        blasts.push_back(
            {first + i * .45, subject, {(i * 3 % 5 - 2) * reach / 4, high, (i * 4 % 7 - 3) * reach / 3}});
    return blasts;
}

// ---- scenes that are played in two ways ----

constexpr int kCarrier6 = 43, kLandship = 23, kWreck = kLandship + 1, kWing = 0;

// The field hides its carrier in scenes, so a prop stands in.
constexpr Group kCarrierAtBase = {84, {19522, 392, 19694}, {19522, 392, 19695}},
                kCarrierInForest = {59, {22966, 430, 14297}, {22965, 430, 14299}},
                kCarrierAtRiver = {128, {33935, 285, 23564}, {33935, 285, 23565}};

Screenplay ace_yields(const char *name) {
    return {name,
            kRelief,
            {{kBek, kFrom, {18300, 0, 18300}, 60, {guard(3)}},
             {kFoe, kFrom, {18900, 0, 18650}, 240, {kneel(2.5), turn(170), run(5)}}},
            {{kCarrier6, {16500, 720, 16500}, {16501, 720, 16499}}},
            {from_below(3, kFoe), over_shoulder(3, kBek), parting(3, kBek)}};
}

Screenplay forest_watch(const char *name, int aircraft) {
    return {name,
            kSetOut,
            {{kBek, kTo, {26685, 0, 17410}, 0, {wait(7), walk(3)}},
             {kZud, kTo, {26198, 0, 19182}, -19, {wait(3), walk(3)}},
             {kWox, kTo, {21320, 0, 15927}, 0, {wait(5), walk(2)}}},
            {kCarrierInForest, {aircraft, {22000, 1400, 13500}, {25500, 1500, 19500}}},
            {survey(3, place(22966, 14297), 40, 2600, 450), passing(2, group(aircraft), 450), beside(2, kZud),
             from_below(2, kWox, -1), face(2, kBek), over_shoulder(2.5, kBek)}};
}

Screenplay river_watch(const char *name, int aircraft) {
    return {name,
            kSetOut,
            {{kBek, kTo, {15938, 0, 24170}, -137, {wait(8), walk(2)}},
             {kZud, kTo, {15577, 0, 23996}, -136, {wait(7), walk(2)}},
             {kWox, kFrom, {15920, 0, 21150}, 131},
             {5, kTo, {13466, 0, 10291}, 41, {kneel(5), walk(3)}},
             {6, kTo, {14824, 0, 10090}, 31, {kneel(6), walk(2)}}},
            {kCarrierAtRiver, {aircraft, {26000, 1300, 23500}, {19000, 1300, 22000}}},
            {survey(2.5, place(33935, 23564), 120, 2500, 350),
             passing(2, group(aircraft), 450),
             from_below(3, 5),
             {2, machine(6), {-50, 480, 220}, {-30, 420, 200}, 150},
             from_below(2, kBek),
             over_shoulder(2.5, kBek)},
            {{5, machine(5), {0, 0, -60}, Blast::kWater}, {7.6, machine(6), {0, 0, -60}, Blast::kWater}}};
}

Screenplay river_held(const char *name, int aircraft) {
    return {name,
            kRelief,
            {{kBek, kTo, {31300, 0, 23700}, 90, {walk(4)}}, {kWox, kTo, {30950, 0, 23560}, 90, {walk(4)}}},
            {kCarrierAtRiver, {aircraft, {28000, 900, 23000}, {33000, 1400, 24500}}},
            {beside(3, kBek), passing(2, group(aircraft), 450), over_shoulder(3.5, kBek)}};
}

// clang-format off
std::vector<Screenplay> screenplays() {
    constexpr int kRackCars = 84, kGunCars = 86, kCarrier2 = 37, kLeader = 34, kFighters2 = 31, kBombers = 129,
                  kFighters3 = 126, kGreat = 62, kJet7 = 85, kJet8 = 159, kTanks = 126;
    return {
    // Two machines walk at the town's cars, and ours wakes.
    {"E11", kThreat,
     {{kBek, kTo, {14184, 0, 23007}, -69, {kneel(12.5), walk(1.5)}},
      {4, kTo, {7399, 0, 11368}, 82, {wait(3), walk(6)}}, {5, kTo, {14785, 0, 8001}, -3, {wait(6), walk(5)}}},
     {{kRackCars, {15650, 0, 19500}, {15650, 0, 19100}, 120}, {kGunCars, {15650, 0, 19950}, {15650, 0, 19550}, 120}},
     {survey(3.5, place(15700, 19700), 200, 2600), from_below(3, 4), face(2.5, 5),
      {2.5, group(kRackCars), {20, 330, 50}, {40, 260, 70}, 15}, from_below(3.5, kBek, -1), over_shoulder(3, kBek)}},
    {"E12", kThreat, {{kFoe, kTo, {10738, 0, 25178}, 78, {wait(1.5), turn(70), wait(1), run(2.5)}}}, {},
     {from_above(2.5, kFoe), face(2, kFoe), from_below(3, kFoe)}},
    {"E13", kRelief, {{kBek, kTo, {15500, 0, 19750}, 90, {walk(3), wait(1.5), kneel(9)}}},
     {{kRackCars, {15950, 0, 19600}, {15850, 0, 19600}, 110}, {kGunCars, {15750, 0, 20100}, {15700, 0, 20000}, 110}},
     {beside(3.5, kBek), face(3, kBek), parting(5, kBek)}},

    // The carrier sets out over the desert, with three machines under it.
    {"E21", kSetOut,
     {{kBek, kTo, {14000, 0, 9000}, 0, {wait(8), walk(5)}}, {kZud, kTo, {13500, 0, 10000}, 1, {wait(4), walk(7)}},
      {kWox, kTo, {14152, 0, 5049}, 0, {wait(3), walk(6)}}},
     {{kCarrier2, {16000, 900, 5400}, {16000, 900, 7000}}},
     {coming(4, group(kCarrier2), 2700), beside(2.5, kWox, -1), from_below(2.5, kZud), from_below(3, kBek, -1),
      over_shoulder(3, kBek)}},
    {"E22", kThreat, {},
     {{kLeader, {15000, 2300, 41000}, {15000, 1300, 37000}}, {kFighters2, {15000, 2330, 41260}, {15000, 1330, 37260}, 200}},
     {coming(2.5, group(kLeader), 420), passing(2, group(kFighters2), 750),
      {2.5, group(kFighters2), {160, 900, 280}, {175, 1300, 420}, 0}}},
    {"E23", kThreat,
     {{4, kTo, {12500, 0, 40000}, 180, {walk(5)}}, {6, kTo, {12000, 0, 40500}, 180, {walk(5.5)}},
      {7, kTo, {13000, 0, 40500}, 180, {walk(6)}}}, {},
     {from_above(2.5, 4), beside(2, 6), from_below(2, 4), face(2, 4)}},
    {"E24", kThreat, {{5, kTo, {14500, 0, 50000}, 180, {run(2), wait(2), guard(2)}}}, {},
     {beside(2.5, 5), from_below(2.5, 5, -1), face(3, 5)}},
    {"E25", kRelief,
     {{kBek, kFrom, {14500, 0, 50500}, 0, {guard(4)}},
      {5, kFrom, {14450, 0, 51200}, 180, {wait(1), turn(120), kJump, fly(4, 3000, 900)}}},
     {{kCarrier2, {16000, 900, 51500}, {16000, 900, 53500}}},
     {from_below(2.5, 5), over_shoulder(2.5, kBek), passing(3, group(kCarrier2), 2600),
      {3, machine(kBek), {-120, 420, 50}, {-135, 650, 60}, 190}}},

    // The base by night.
    {"E31", kThreat,
     {{kBek, kTo, {19700, 0, 25900}, 0, {wait(9), walk(4)}}, {4, kTo, {11905, 0, 40572}, 174, {wait(4), walk(6)}},
      {5, kTo, {17100, 0, 38600}, 180, {walk(7)}}, {6, kTo, {24000, 0, 38700}, 180, {walk(7)}}}, {kCarrierAtBase},
     {survey(4, place(19522, 19694), 8, 2500, 300), beside(2.5, 5), from_below(2.5, 4), from_below(3, kBek, -1),
      over_shoulder(3, kBek)}},
    {"E32", kThreat, {{kFoe, kFrom, {17100, 0, 27000}, 170, {wait(2), turn(170), kJump, fly(3, 2500, 900)}}},
     {kCarrierAtBase, {kBombers, {19400, 2000, 3000}, {19400, 2000, 5200}, 1700}, {kFighters3, {19400, 1300, 4800}, {19400, 1300, 7500}, 260}},
     {face(2, kFoe), beside(3, kFoe), passing(2.5, group(kFighters3), 800), coming(3, group(kBombers), 2700)}},
    {"E33", kRelief,
     {{kBek, kTo, {19600, 0, 22300}, 0, {walk(6)}}, {kZud, kTo, {20000, 0, 21900}, 0, {walk(6)}},
      {kWox, kTo, {19200, 0, 21900}, 0, {walk(6)}}},
     {kCarrierAtBase, {kBombers, {21000, 2000, 27000}, {23500, 2500, 30000}, 1700}, {kFighters3, {21000, 1650, 27500}, {24000, 2200, 31000}, 260}},
     {survey(3, group(kBombers), 40, 2800, 0), from_below(3, kBek), over_shoulder(2, kBek), parting(3.5, kBek)}},

    // The shore and its fort.
    {"E41", kSetOut,
     {{kBek, kTo, {22500, 0, 13500}, 0, {wait(7), walk(5)}}, {kZud, kTo, {19500, 0, 12000}, 0, {wait(3), walk(5)}},
      {kWox, kTo, {25500, 0, 12000}, -4, {wait(5), walk(4)}}}, {},
     {survey(3.5, place(23500, 40500), 180, 2600), beside(2.5, kZud), beside(2.5, kWox, -1), from_below(2.5, kBek),
      over_shoulder(3, kBek)}},
    {"E42", kThreat,
     {{kBek, kTo, {23500, 0, 34000}, 29, {walk(1), wait(3), guard(2)}}, {kFoe, kTo, {27500, 0, 39000}, 207, {wait(1.5), walk(4)}}}, {},
     {face(2, kBek), from_below(2.5, kFoe), face(1.5, kFoe, -1), over_shoulder(2.5, kBek)}},
    {"E43", kRelief,
     {{kBek, kTo, {22500, 0, 17000}, 180, {wait(3), walk(4)}}, {kZud, kTo, {22100, 0, 17300}, 180, {wait(3), walk(4)}},
      {kWox, kTo, {22900, 0, 17300}, 180, {wait(3), walk(4)}},
      {kFoe, kFrom, {26500, 0, 37000}, 207, {turn(180), kJump, fly(3, 2500, 900)}}}, {},
     {beside(3.5, kFoe), from_below(3, kBek), over_shoulder(2, kBek), parting(3.5, kBek)}},

    // The works, and the great aircraft in their dock.
    {"E51", kThreat, {{kBek, kTo, {29300, 0, 18680}, -90, {wait(7), walk(2), kneel(1.5)}}},
     {{kGreat, {18700, 290, 13900}, {18700, 290, 13901}}},
     {survey(3.5, place(22750, 16550), 70, 2800), survey(3.5, group(kGreat), 30, 2400, 40), beside(3, kBek),
      over_shoulder(3, kBek)}},
    {"E52", kThreat, {{kBek, kTo, {18890, 0, 16330}, 180, {wait(4), {WZ_BACK, 1.5}}}},
     {{kGreat, {18700, 290, 13900}, {18700, 1100, 13950}}},
     {survey(3, group(kGreat), 40, 2200, 40), face(1.5, kBek), {4, machine(kBek), {165, 430, 60}, {175, 520, 50}, 150}},
     {{.5, group(kGreat), {500, -250, 300}, Blast::kDust}, {1, group(kGreat), {-500, -250, 300}, Blast::kDust}}},
    {"E53", kRelief, {{kBek, kFrom, {18890, 0, 16330}, 180, {guard(6)}}},
     {{kGreat, {18700, 1500, 12800}, {18700, 300, 13900}}},
     {passing(3, group(kGreat), 2200), coming(2, group(kGreat), 1800), over_shoulder(2.5, kBek), face(2, kBek)},
     breaking(group(kGreat), 700, 150, .5, 16)},

    // The landship.
    {"E61", kThreat,
     {{kBek, kTo, {13654, 0, 38199}, 137, {wait(8), run(2)}}, {kZud, kFrom, {19682, 0, 19454}, 0, {wait(6), guard(2)}},
      {kWox, kFrom, {13490, 0, 16600}, -132}, {4, kTo, {26923, 0, 17184}, -81, {walk(6)}},
      {5, kTo, {8300, 0, 17660}, 101, {walk(6)}}, {6, kTo, {19989, 0, 432}, -6, {wait(6), walk(1)}}},
     {{kLandship, {25400, 0, 10218}, {25000, 0, 10500}}, {kCarrier6, {16500, 720, 16500}, {16501, 720, 16499}}},
     {survey(3, group(kLandship), 35, 2300), from_below(2, 4), passing(2, group(kCarrier6), 2600), beside(1.5, kZud),
      from_below(2, kBek), over_shoulder(2, kBek)},
     {{5.3, group(kCarrier6), {-400, -700, 500}}, {6, group(kCarrier6), {-600, -700, -300}},
      {7.3, machine(kZud), {-150, 0, 200}}}},
    {"E62", kThreat, {}, {{kLandship, {22060, 0, 12575}, {22000, 0, 12617}}},
     {survey(2.5, group(kLandship), 40, 1900), passing(2, group(kLandship), 1500), survey(2.5, group(kLandship), 150, 2600)},
     breaking(group(kLandship), 600, 380, .4, 14)},
    ace_yields("E63"),
    {"E64", kRelief, {{kBek, kTo, {20500, 0, 13700}, 125, {walk(5)}}},
     {{kCarrier6, {18500, 900, 16000}, {19700, 900, 15200}}, {kWreck, {22001, 0, 12616}, {22000, 0, 12617}}},
     {survey(3, group(kWreck), 60, 2000), over_shoulder(2.5, kBek), {3.5, machine(kBek), {25, 380, 40}, {10, 800, 60}, 170}},
     {{.5, group(kWreck), {400, 100, 300}, Blast::kDust}, {1.5, group(kWreck), {400, 100, -300}, Blast::kDust}}},
    ace_yields("E65"),

    // The forest, and the three brothers.
    forest_watch("E71", kJet7),
    forest_watch("E72", kWing),
    {"E73", kThreat,
     {{kBek, kFrom, {26025, 0, 20099}, 90, {wait(9), guard(2)}}, {4, kTo, {31060, 0, 19970}, -90, {walk(5)}},
      {5, kTo, {31260, 0, 19970}, -90, {walk(5)}}, {6, kTo, {31460, 0, 19970}, -90, {walk(5)}}}, {},
     {beside(3, 5), from_below(6, 4), face(1.5, kBek), over_shoulder(2, kBek)}},
    {"E74", kRelief, {{kBek, kTo, {26025, 0, 20099}, 90, {walk(3), wait(1), turn(40)}}}, {},
     {beside(3, kBek), face(2.5, kBek), parting(3.5, kBek)}},

    // The river's lock.
    river_watch("E81", kJet8),
    river_watch("E82", kWing),
    {"E83", kThreat,
     {{kBek, kFrom, {18532, 0, 23726}, 180, {wait(5), guard(2)}}, {kWox, kFrom, {15920, 0, 21150}, 131},
      {kFoe, kTo, {18521, 0, 18592}, 0, {kneel(1), walk(2.5)}}}, {},
     {beside(2.5, kFoe), from_below(2, kFoe), from_below(1.5, kWox), over_shoulder(2.5, kBek)}},
    river_held("E84", kJet8),
    river_held("E85", kWing),

    // Under the mountain.
    {"E91", kSetOut,
     {{kBek, kTo, {11858, 0, 12198}, 180, {wait(7), walk(3)}}, {kZud, kTo, {11342, 0, 8628}, 180, {wait(2), walk(4)}},
      {kWox, kTo, {12330, 0, 9297}, 180, {wait(4), walk(4)}}}, {},
     {from_above(3.5, kZud), beside(3, kWox), from_below(2.5, kBek), face(1.5, kBek), over_shoulder(2.5, kBek)}},
    {"E92", kThreat,
     {{kBek, kTo, {11857, 0, 20136}, -80, {walk(2), turn(-80)}}, {3, kTo, {9700, 0, 20166}, -57, {wait(2), walk(2)}},
      {kFoe, kFrom, {8560, 0, 22400}, 86, {wait(6), guard(2)}}},
     {{kTanks, {11857, 0, 19000}, {11857, 0, 19500}, 170}},
     {from_above(2.5, kBek), beside(2, 3), from_below(2.5, kFoe), over_shoulder(2, kBek)}},
    {"E93", kThreat, {{kFoe, kTo, {42704, 0, 56888}, 188, {wait(1.5), turn(90), run(2)}}}, {},
     {face(2, kFoe), beside(2, kFoe), over_shoulder(2, kFoe)}},
    {"E94", kThreat,
     {{kBek, kTo, {42641, 0, 40015}, -149, {walk(2), wait(6), guard(2)}}, {kFoe, kFrom, {41100, 0, 35300}, 200, {wait(1), kneel(9)}},
      {5, kTo, {40548, 0, 34548}, 17, {kneel(5.5), walk(1.5)}}}, {},
     {beside(2, kBek), over_shoulder(2.5, kFoe), {4, machine(5), {30, 620, 40}, {10, 480, 35}, 115}, over_shoulder(2.5, kBek)}},
    {"E95", kRelief, {{kBek, kTo, {11857, 0, 17600}, 180, {walk(6)}}},
     {{kTanks, {11857, 0, 16700}, {11857, 0, 17100}, 170}},
     {from_below(3, kBek), over_shoulder(3, kBek), face(2, kBek), parting(3.5, kBek)}},
    };
}
// clang-format on

} // namespace

Bytes make(const std::string &name) {
    return direct(screenplays(), name);
}
