// XO1, the trial machine with VYRE: broad in the chest, with four short needles crossed behind it.
#include "disc/units/quir/frame.h"

namespace quir {

static Solid machine_gun(double length) {
    Solid s = cannon(length + 1, .24);
    return s.add(wedge({0, length - 2, -.5}, {0, length - 1.4, 1.8}, .3, .7, kD, .6))
        .add(rod({0, length - .4, -1}, {0, length - .4, 0}, .18, .18));
}

Walker xo1(Variant) {
    const Build build = {.leg = .98,
                         .calf = 1.25,
                         .stance = 1.15,
                         .brawn = 1.2,
                         .fist = 1.15,
                         .chest = {2.9, 2.5, 1.3},
                         .top = 2.8,
                         .waist = .24,
                         .collar = .5,
                         .shoulder = 3.5,
                         .pauldron = {.9, .65, 1.1},
                         .shield = .8};
    Walker w = frame(build);
    Model &m = w.model;
    mark(m, "pack", "chest", {0, -.7, .5});
    add_nozzle(m, "thruster.l", "pack", nozzle(), 1, burner(BURNER_XO1));
    stand_up(w, build);
    m.bones.push_back({"needle", "chest", {0, 1.3, -2.9}});
    m.add("sensor", "needle",
          needle(8, 7.4, 1.05).turn('z', 44).add(needle(8, 7.4, 1.05).turn('z', -44).move(0, 0, -.8)));
    add_vulcan(m, -.7, 1.3, muzzle(WP_XO1_VALCAN), kJ);

    const Vec tube = {1.45, 1.75, 1.7}, mouth = {-1.7, 3.45, 2.2};
    m["chest"].add(
        lathe({{0, .3}, {.3, 0}, {.44, 0}, {.44, 1.6}}, 6, {kDeep, kJ}).turn('x', -90).move(tube).both());
    mark(m, "mount 2", "chest", tube, muzzle(WP_XO1_MISSILE));
    m.add("shoulder gun", "chest",
          cannon(3.4, .2).turn('x', -90).move(mouth).add(rod({-1.6, 2.2, -.4}, {-1.7, 3.3, -.4}, .26, .22)));
    mark(m, "mount", "chest", mouth, muzzle(WP_XO1_CHEST_GUN));
    mark(m, "glow", "chest", {0, 3.1, .5}); // before the wedge that it has for a head

    hold_in_fist(w, muzzle(WP_XO1_GUN), machine_gun(length_of(WP_XO1_GUN)));
    hold_saber(w, "hand.r", kGrip * 1.15, hilt(ML_XO1_SABER));
    w.numbers.joints = {{4, "pack"}, {15, "blade"}, {35, "glow"}};
    w.manner.square = true;
    return w;
}

} // namespace quir
