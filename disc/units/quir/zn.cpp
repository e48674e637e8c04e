// ZN, the cheap one of QUIR: small and thin, under a flat roof, and with the needle as a tail. Make B
// has two tails, and is blue below.
#include "disc/units/quir/frame.h"

namespace quir {

// One plate in the shape of an arrowhead covers chest and shoulders.
static Solid roof() {
    const Ring half = {{.06, 0, 3.4}, {4.6, -.1, -2.1}, {.06, 0, -1.3}};
    const auto side = [&](double y, Colour colour) { return hull({half, {{.06, y, 0}}}, colour); };
    return side(.75, kL).add(side(-.4, kD)).both().add(wedge({0, .1, 3}, {0, .3, -1.9}, .2, .55, kJ, .6));
}

Walker zn(Variant type) {
    const Build build = {.leg = .8,
                         .calf = .82,
                         .stance = .9,
                         .arm = .85,
                         .brawn = .85,
                         .chest = {2.3, 1.9, 1.1},
                         .breast = 2.7,
                         .top = 3.1,
                         .waist = .26,
                         .collar = .85,
                         .shoulder = 2.5,
                         .pauldron = {.6, .42, .7},
                         .shield = 1.2};
    Walker w = frame(build);
    Model &m = w.model;
    add_thruster(m, "chest", {.85, .35, -1.5}, {24, 0, 12}, nozzle(), .8, burner(BURNER_ZN));
    stand_up(w, build);
    m.add("roof", "chest", roof().move(0, 3.5, -.3));
    m.bones.push_back({"needle", "chest", {0, .9, -2.6}, {44, 0, 0}});
    const Solid tail = needle(1.6, 7, 1.1);
    m.add("sensor", "needle", type.letter == 'A' ? tail : tail.turn('z', 20).move(.7, 0, 0).both());
    w.followers.push_back({"needle", "hips", {.5, 0, 0}}); // It lifts in a run, and folds away in a fall.
    add_vulcan(m, -.8, 1.25, muzzle(WP_ZN_VALCAN), kJ);
    hold_in_fist(w, {1.6, 33.8, -9.8}, rifle(3.38, .9));
    hold_saber(w, "hand.r", kGrip, hilt(ML_ZN_SABER));
    w.numbers.joints = {{16, "blade"}, {35, "burner.l"}, {36, "burner.r"}};
    if (type.letter == 'B')
        paint(w, kL, {0x2E5D9E});
    return w;
}

} // namespace quir
