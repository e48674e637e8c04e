// YW2, the furnace of VORX: one great dome, and boilers on its back. Its makes differ in chimneys and paint.
#include "disc/units/vorx/frame.h"

namespace vorx {

static Solid boilers(char make) {
    const double stack = make == 'C' ? 3 : make == 'D' ? 0 : 1.15;
    Solid s = boiler(1.05, 3.6, stack).move(1.5, 1.3, -4.3).both();
    if (make == 'B')
        s.add(chimney(.42, 4.6).move(0, 2.8, -3.9));
    if (make == 'D')
        s.add(boiler(.8, 4.6, 0).turn('z', 90).move(2.3, 5.4, -4.1));
    return s;
}

Walker yw2(Variant type) {
    const Build build = {.neck = .3};
    Walker w = frame(build);
    Model &m = w.model;
    Solid body = furnace(4.35, {{2.9, -2}, {4.05, -.9}},
                         {{4.46, 1.53}, {3.98, 2.63}, {3.45, 3.33}, {2.2, 4.18}, {1.2, 4.53}}, .86);
    m.add("chest", "chest", body.add(drum({{1.15, 4.4}, {1.15, 4.72}}, 10, kB, .12)).move(0, 1.42, 0));
    m.add("sensor", "chest", boilers(type.letter));
    add_thruster(m, "chest", {1.5, 1.1, -4.3}, {}, nozzle(), 1.05, burner(BURNER_YW2));
    stand_up(w, build);
    add_belt_lamp(w, 1.42, 3.75, lamp(EYE_YW2));
    add_hoses(w);
    add_foot_missiles(w, build);
    add_thrown(w, 36, "bomb", "hips", {0, .35, -3}, bomb());
    if (type.digit == '1')
        hold_in_arm(w, 3.8, muzzle(WP_YW2_GUN), machine_gun(3.8));
    else if (type.digit == '2')
        hold_in_arm(w, 5.6, muzzle(WP_YW2_BAZOOKA), bazooka(5.6, .85));
    else
        hold_in_arm(w, 10, muzzle(WP_YW2_CANNON), long_gun(10));
    hold_axe(w, ML_YW2_TACKLE);
    w.numbers.joints = kStandardJoints;
    if (type.letter == 'B')
        paint(w, {0xE8BE4A}, {0x5E4636});
    if (type.letter == 'C')
        paint(w, {0xE6D6B4}, kR);
    if (type.letter == 'D')
        paint(w, {0xC7652E}, {0x5A3A3A});
    return w;
}

} // namespace vorx
