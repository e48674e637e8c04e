// KUX, heavy and slow: it has no legs, and rides on a cushion of air under one great bell.
#include "disc/units/vorx/frame.h"

namespace vorx {

constexpr double kGap = .8, kBellTop = 6.2; // From the ground to the bell, and to its top.

static Solid bell() {
    Solid s = lathe({{kVorxLamp, {{0, -4.6}}},
                     {kDeep, {{2.6, -4.7}}},
                     {kB, {{5, -5.4}, {5.6, -5.3}, {5.7, -4.7}}},
                     {kRim, {{5.4, -4.4}}},
                     {kR, {{5.1, -4.2}, {4.1, -2.9}}},
                     {kDeep, {{3.5, -1.6}}},
                     {kR, {{3.45, -1.45}}},
                     {kB, {{3, 0}, {2.6, .9}}}},
                    16);
    for (int i = 0; i < 8; i++)
        s.add(tube(.55, 1.4).turn('x', -50).move(0, -3.9, 5.3).turn('y', 45 * i + 22.5));
    return s;
}

Walker kux(Variant) {
    const Build build = {.shoulder = {5.9, 4.3, -.1},
                         .drum = 1.3,
                         .arm = .95,
                         .brawn = 1.1,
                         .out = 14,
                         .elbow = 58,
                         .hovers = kBellTop};
    Walker w = frame(build);
    Model &m = w.model;
    m.bone("hip.l") = {"hip.l", "hips", {1.5, -.5, 0}};
    m.bone("knee.l") = {"knee.l", "hip.l", {.9, -2.4, 0}};
    m.bone("ankle.l") = {"ankle.l", "knee.l", {0, 2.9 + kGap - kBellTop, 0}};
    m.add("hips", "hips", bell());
    m.add("greave.l", "hips", cupola(1.3, .8).turn('x', 58).move(0, -2.3, 3.85).turn('y', 32));
    m.add("chest", "chest",
          furnace(3.9, {{2.7, -1.9}, {3.6, -.9}}, {{3.9, 1.6}, {3.1, 2.9}, {1.5, 3.6}}).move(0, 1.5, 0));
    m.add("sensor", "chest", cupola(1.5, 1).move(0, 5.2, .3));
    m.add("tank.l", "chest", boiler(1.35, 3.4, 0).move(1.6, 1.6, -4.3));
    add_thruster(m, "chest", {1.6, 1.5, -4.3}, {22, 0, 0}, nozzle(), 1.4, burner(BURNER_KUX));
    stand_up(w, build);
    add_belt_lamp(w, 1.5, 3.85, lamp(EYE_KUX), CR_EXP_KUX_EYE);
    const Vec flash = {1.5, 3.6, 3.6};
    m["chest"].add(tube(.62, 1).turn('x', -90).move(flash)).add(bead(.42).move(flash - Vec{0, 0, .2}));
    mark(m, "mount", "chest", flash, muzzle(WP_KUX_BLIND));
    hold_in_arm(w, 7, muzzle(WP_KUX_BAZOOKA), bazooka(7, 1.15));
    hold_blade(w, limb({.3, -.5, -.4}, {.3, -.5, 2.4}, .5, .5, kB, .5, 6)
                      .add(limb({.3, -.5, 2.4}, {.3, -.5, 15.2}, .36, .18, kR, .5, 6)));
    mark_ram(m, blow(ML_KUX_TACKLE));
    w.numbers.joints = {{22, "mount"}, {24, "aim"},      {34, "blade"},    {37, "ram"}, {51, "lamp"},
                        {53, "lamp"},  {56, "burner.r"}, {57, "burner.l"}, {62, "root"}};
    w.manner.stiff = {{"hips", {.4, 1, .7}}, {"torso", {.7, 1, 1}}};
    w.manner.pitch = 25;
    return w;
}

} // namespace vorx
