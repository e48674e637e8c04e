// HUW, a gun with a machine round it: tall and narrow, under an upright needle, behind a shield like a door.
#include "disc/units/quir/frame.h"

namespace quir {

Walker huw(Variant) {
    const Build build = {.leg = 1.14,
                         .calf = 1.1,
                         .stance = 1.2,
                         .arm = .88,
                         .brawn = 1.1,
                         .fist = 1.2,
                         .chest = {1.8, 1.9, 1.3},
                         .breast = 2.3,
                         .top = 3,
                         .waist = .45,
                         .collar = .75,
                         .shoulder = 2.9,
                         .pauldron = {.8, .7, 1},
                         .shield = 2.1};
    Walker w = frame(build);
    Model &m = w.model;
    mark(m, "pack", "chest", {0, -.6, -.1});
    add_nozzle(m, "thruster.l", "pack", nozzle(), 1.1, burner(BURNER_HUW));
    m["chest"].add(rod({0, 1.5, -1.9}, {1.75, 1.45, -1.9}, .4, .34).both());
    m.bone("elbow.l").pose.x = -42;
    stand_up(w, build);
    m.bone("arm.r").pose.x = 2; // The long gun has to clear the knees.
    m.bones.push_back({"needle", "chest", {0, 2, -2.9}});
    m.add("sensor", "needle", needle(9.5, 5, .85).add(wedge({-2, 5.2, 0}, {2, 5.2, 0}, .3, .22, kD, .5)));
    add_vulcan(m, -.85, 1.45, muzzle(WP_HUW_VALCAN), kJ);

    // The shoulder gun, and below it the lamp that blinds.
    const Vec mouth = {1.4, 3.85, 3}, flash = {1.2, 2.3, 1};
    m.add("shoulder gun", "chest",
          cannon(4.2, .24).turn('x', -90).move(mouth).add(rod({1.2, 2.6, -.5}, {1.4, 3.7, -.5}, .3, .26)));
    m["chest"].add(wedge(flash - Vec{0, 0, .8}, flash + Vec{0, 0, .15}, .3, .3, kQuirLamp, .7).lamp());
    mark(m, "mount", "chest", mouth, muzzle(WP_HUW_CHEST_VALCAN));
    mark(m, "flash", "chest", flash, muzzle(WP_HUW_BLIND));

    hold_gun(w, "hand.r", {.1, -14, 1.5}, muzzle(WP_HUW_CANNON),
             cannon(17, .42).add(rod({0, 13.5, -1.2}, {0, 13.5, 0}, .2, .2)));
    hold_saber(w, "hand.r", kGrip * 1.2, hilt(ML_HUW_SABER));
    w.numbers.joints = {{4, "pack"}, {15, "blade"}, {22, "flash"}};
    w.manner.run = 1.6, w.manner.lift = .1, w.manner.tuck = .5, w.manner.toes = 22;
    return w;
}

} // namespace quir
