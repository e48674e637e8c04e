// YUB, the commanders' machine: three domes on one another, great shoulders, a row of pipes behind, and
// on top the governor that keeps the others in step.
#include "disc/units/vorx/frame.h"

namespace vorx {

static Solid governor() {
    const Vec top = {0, 4, 0}, weight = {2.1, 2.5, 0};
    Solid arm = limb(top, weight, .16, .16, kB).add(limb({0, 1.9, 0}, (top + weight) * .5, .12, .12, kB));
    return arm.add(ball(.75, kR).move(weight))
        .both()
        .add(limb({0, 1.2, 0}, top + Vec{0, .3, 0}, .3, .24, kB, .5, 6));
}

Walker yub(Variant type) {
    const Build build = {.leg = 1.25,
                         .girth = .9,
                         .stance = 2.35,
                         .shoulder = {5.7, 4.1, -.1},
                         .drum = 1.22,
                         .arm = 1.1,
                         .brawn = .92,
                         .out = 10};
    Walker w = frame(build);
    Model &m = w.model;
    Solid body = furnace(3.9, {{2.1, -3}, {2.9, -1.4}}, {{4, 1.5}, {3.5, 2.6}, {2.5, 3.3}}, .9);
    m.add("chest", "chest", body.add(cupola(2.5, 1.7).move(0, 3.5, 0)).move(0, 2.5, 0));
    m.add("sensor", "chest", cupola(1.35, 1.2).add(governor()).move(0, 8.1, 0));
    Solid pipes = boiler(1, 5.6, 0).turn('z', 90).move(2.8, 2.3, -3.9);
    for (int i = -2; i <= 2; i++)
        pipes.add(chimney(.4, 6.6 - 1.1 * std::abs(i)).turn('z', -9 * i).move(.95 * i, 2.8, -3.9));
    m.add("pipes", "chest", pipes);
    add_thruster(m, "chest", {1.6, 1.3, -3.9}, {8, 0, 0}, nozzle(), 1.2, burner(BURNER_YUB));
    stand_up(w, build);
    add_belt_lamp(w, 2.5, 3.5, lamp(EYE_YUB));
    add_hoses(w);
    add_foot_missiles(w, build);
    add_thrown(w, 36, "bomb", "hips", {0, .35, -2.9}, bomb());
    if (type.digit == '1')
        hold_in_arm(w, 4, muzzle(WP_YUB_GUN), machine_gun(4));
    else
        hold_in_arm(w, 5.8, muzzle(WP_YUB_BAZOOKA), bazooka(5.8, .85));
    hold_axe(w, ML_YUB_TACKLE);
    w.numbers.joints = kStandardJoints;
    w.manner.slowness = 1.15;
    return w;
}

} // namespace vorx
