// FIK, from the river: a low boat with a periscope, and arms of four links that nearly drag on the ground.
#include "disc/units/vorx/frame.h"

namespace vorx {

Walker fik(Variant) {
    const Build build = {.leg = .92,
                         .girth = .74,
                         .foot = 1.3,
                         .stance = 2.3,
                         .neck = .3,
                         .shoulder = {4.7, 3, .6},
                         .drum = .8,
                         .arm = 1.55,
                         .out = 36,
                         .elbow = 52,
                         .arms = false,
                         .hands = false};
    Walker w = frame(build);
    Model &m = w.model;
    Solid hull =
        furnace(3.3, {{1.7, -1.9}, {2.8, -1}}, {{3.2, 1.4}, {2.4, 2.1}, {1, 2.5}}, 1.7).move(0, 1.5, .4);
    const Vec tube_at = {1.99, 3.3, 4.6}, lamp = {0, 6.2, 2.2};
    hull.add(tube(.55, 3).turn('x', -90).move(tube_at).both());
    m.add("chest", "chest",
          hull.add(limb({0, 3.5, 1.9}, lamp, .7, .5, kB, .5, 8))
              .add(lantern(.95, 1.1, 6)
                       .add(cupola(1.05, .5).cut({}, {0, -1, 0}, kB).move(0, 1.1, 0))
                       .move(lamp - Vec{0, .45, 0})));
    m.add("sensor", "chest",
          cupola(1.3, .9).move(0, 3.8, -1.6).add(chimney(.3, 3).turn('x', -25).move(0, 4.3, -2)));
    // Flames and tackle share this joint: it leans forward, so that both point the right way.
    m.bones.push_back({"keel", "chest", {0, 0, -.9}, {20, 0, 0}});
    add_nozzle(m, "thruster.l", "keel", nozzle(), 1.1, burner(BURNER_FIK));
    m.add("hand.l", "hand.l", palm(1.25));
    stand_up(w, build);
    add_rope_arms(w, CR_EXP_FIK_ARM,
                  {{.2, bellows(1, 2.5)},
                   {.45, bellows(1.05, 2.3)},
                   {.7, bellows(1.12, 2.1)},
                   {.92, bellows(1.2, 1.5)}});
    add_claws(w, CR_EXP_FIK_CLAW, 5, 1, talon(2.4, .32));
    add_track_lamp(w, CR_EXP_FIK_EYE, lamp, {0, -4, -4}, {0, -11.8, -10}, bead(.36));
    arm_palms(w, muzzle(WP_FIK_BEAM), {90, 0, 0}, 2.6, {0, 50, 0});
    mark(m, "mount 2", "chest", tube_at, muzzle(WP_FIK_MISSILE));
    w.numbers.joints = {{4, "keel"},    {6, "arm.r"}, {16, "fist.r"}, {28, "arm.l"},
                        {38, "fist.l"}, {52, "lamp"}, {55, "lamp"}};
    w.manner.toes = 8, w.manner.prone = 62;
    return w;
}

} // namespace vorx
