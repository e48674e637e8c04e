// JE2, QUIR's flier: a long prow on a bird's legs, two needles for wings, and six thrusters.
#include "disc/units/quir/frame.h"

namespace quir {

Walker je2(Variant) {
    const Build build = {.leg = 1.04,
                         .calf = 1.05,
                         .stance = 1.15,
                         .arm = .82,
                         .brawn = .9,
                         .chest = {2, 4.3, 1.3},
                         .breast = 1.7,
                         .top = 2.6,
                         .waist = .26,
                         .collar = .45,
                         .shoulder = 3.1,
                         .pauldron = {.7, .6, 1.7},
                         .shield = .8,
                         .bird = true};
    Walker w = frame(build);
    Model &m = w.model;
    mark(m, "calf.l", "knee.l", {0, .2, .75});
    add_nozzle(m, "upper thruster.l", "calf.l", nozzle(), .7, burner(BURNER_JE2_3));
    add_nozzle(m, "thruster.l", "calf.l", nozzle(), .7, burner(BURNER_JE2_3, 1));
    m.bone("elbow.l").pose.x = -55; // Its knees come up high behind.
    stand_up(w, build);
    mark(m, "pack", "chest", {0, -.3, -.55});
    add_nozzle(m, "low thruster", "pack", nozzle(), 1, burner(BURNER_JE2));
    add_nozzle(m, "high thruster", "pack", nozzle(), 1.4, burner(BURNER_JE2_2));
    m.bones.push_back({"needle", "chest", {0, 2.5, -2.1}, {-24, 0, 0}});
    m.add("sensor", "needle", needle(9.5, 1.2, 1.25).turn('z', -58).move(1.5, .3, 0).both());
    add_vulcan(m, -.3, 1.5, muzzle(WP_JE2_VALCAN), kJ);
    hold_gun(w, "hand.r", {.17, -12.5, 1.02}, muzzle(WP_JE2_RIFLE), rifle(12.5, 1.35));
    hold_saber(w, "hand.r", kGrip, hilt(ML_JE2_SABER));
    w.numbers.joints = {{9, "calf.r"}, {16, "calf.l"}, {22, "pack"}, {33, "blade"}};
    w.manner.kneel = .45, w.manner.lift = .1, w.manner.tuck = .5, w.manner.toes = 22;
    return w;
}

} // namespace quir
