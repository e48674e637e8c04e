// JOW, artillery on legs: squat, with great fists, and a cannon that looks over the first row. Its thrusters
// sit in its calves. Make C has the cannon on the other shoulder.
#include "disc/units/quir/frame.h"

namespace quir {

Walker jow(Variant type) {
    const Build build = {.leg = .84,
                         .calf = 1.6,
                         .stance = 1.65,
                         .arm = 1.08,
                         .brawn = 1.65,
                         .fist = 2.3,
                         .chest = {3.5, 2.7, 1.9},
                         .breast = 2.2,
                         .top = 3.3,
                         .waist = .42,
                         .collar = .72,
                         .shoulder = 4.4,
                         .pauldron = {1.35, .95, 1.5},
                         .shield = 1.15};
    Walker w = frame(build);
    Model &m = w.model;
    add_thruster(m, "knee.l", {0, -2.5, -1.3}, {14, 0, 0}, nozzle(), 1.1, burner(BURNER_JOW));
    mark(m, "fist.l", "hand.l", {0, -1.9, 0}, blow(ML_JOW_RIGHT));
    stand_up(w, build);

    const double side = type.letter == 'B' ? -1 : 1, rise = 24;
    const auto raised = [&](const Solid &s) { return s.turn('x', -90 - rise); };
    const Vec pivot = {2.1 * side, 4.3, -1.6};
    const Solid gun = raised(cannon(12, .5).move(0, -9.4, 0)).move(pivot);
    m.add("cannon", "chest", Solid(gun).add(hinge(.9, 1.2, kJ).move(pivot - Vec{0, .7, 0})));
    mark(m, "mount", "chest", pivot + Vec{0, 9.4 * .407, 9.4 * .914}, {}, {-rise, 0, 0});
    // The needle balances the cannon.
    m.bones.push_back({"needle", "chest", {-.9 * side, 1.4, -3.5}, {0, 0, 24 * side}});
    m.add("sensor", "needle", needle(6.4, 4.6, 1.6));
    add_vulcan(m, -.1, 2.1, muzzle(WP_JOW_VALCAN), kJ);
    hold_gun(w, "hand.r", {.3, -9.6, 1.5}, muzzle(WP_JOW_RIFLE), rifle(9.6, 1.5));

    // The tackle reaches along the -x of the joint from which the right fist is measured.
    mark_ram(m, blow(ML_JOW_TACKLE), {0, 90, 0});
    w.numbers.joints = {{1, "hips"}, {13, "burner.r"}, {20, "burner.l"}, {22, "knee.r"},
                        {24, "ram"}, {34, "fist.r"},   {37, "chest"},    {47, "fist.l"}};
    w.carry[1] = {{"arm.r", {6, 0, -14}},
                  {"elbow.r", {-80, 0, 0}},
                  {"hand.r", {}},
                  {"arm.l", {-8, 0, 14}},
                  {"elbow.l", {-70, 0, 0}}};
    Manner &manner = w.manner;
    manner.slowness = 1.15, manner.wrist = 0, manner.across = .5, manner.roll = 3, manner.kneel = .4;
    manner.lift = .09, manner.sink = .22, manner.tuck = .6;
    manner.square = true;
    return w;
}

} // namespace quir
