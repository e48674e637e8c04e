// PUX, an ace's machine: a slim egg on long legs, with half a sun on its back that cools its gun.
#include "disc/units/vorx/frame.h"
#include <cmath>

namespace vorx {

// Fins that stand out like rays between two arcs.
static Solid sun() {
    constexpr int kRays = 8;
    const auto at = [](double radius, double ray, double z) {
        return Vec{radius * std::cos(M_PI * ray / kRays), radius * std::sin(M_PI * ray / kRays), z};
    };
    Solid s;
    for (int i = 0; i < kRays; i++) {
        const auto sector = [&](double from, double to, double gap, double thick, Colour colour) {
            Ring corners;
            for (const double radius : {from, to})
                for (const double ray : {i + gap, i + 1 - gap})
                    corners.insert(corners.end(), {at(radius, ray, thick), at(radius, ray, -thick)});
            s.add(hull(corners, colour));
        };
        sector(1, 3.4, 0, .4, kR);
        sector(3.2, 6.1, .09, .16, kO);
        sector(6, 6.5, 0, .3, kR);
    }
    return s;
}

Walker pux(Variant) {
    const Build build = {.leg = 1.5,
                         .girth = .64,
                         .stance = 1.8,
                         .shoulder = {3.9, 2.7, 0},
                         .drum = .74,
                         .arm = 1.05,
                         .brawn = .7,
                         .out = 10,
                         .elbow = 32};
    Walker w = frame(build);
    Model &m = w.model;
    m.add("chest", "chest",
          furnace(2.6, {{1.3, -2}, {2.2, -1}}, {{2.7, 1.4}, {2.3, 2.4}, {1.6, 3.1}, {.6, 3.5}}, 1.4, 12)
              .move(0, 1.5, .3));
    m.add("sensor", "chest", sun().move(0, 2.9, -3.7));
    m.add("hub", "chest", drum({{1.3, -.7}, {1.3, 1.2}}, 10, kB, .15).turn('x', 90).move(0, 2.9, -3.7));
    add_thruster(m, "chest", {1.3, 1.7, -3.5}, {14, 0, 10}, nozzle(), 1.15, burner(BURNER_PUX));
    stand_up(w, build);
    add_belt_lamp(w, 1.5, 3.85, lamp(EYE_PUX));
    add_vulcan(m, .7, 4, muzzle(WP_PUX_VALCAN), kB);
    add_hoses(w);
    hold_in_arm(w, 10.5, muzzle(WP_PUX_CANNON), long_gun(10.5));
    hold_axe(w, ML_PUX_TACKLE);
    w.numbers.joints = kStandardJoints;
    Manner &manner = w.manner;
    manner.slowness = 1.1, manner.toes = 22, manner.lift = .11, manner.sway = .06, manner.across = .4;
    return w;
}

} // namespace vorx
