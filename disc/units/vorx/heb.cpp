// HEB, the fortress: a keep of three storeys that floats on four bells, with a turret on either side that
// fires to the front and to the back, and a mortar on top.
#include "disc/units/vorx/frame.h"
#include <algorithm>

namespace vorx {

constexpr double kHips = 5.6, kKeep = 2; // The deck above the ground, and the belt above the chest's joint.

static Solid deck() {
    Solid s = lathe(
        {{kB, {{3, -3.4}}}, {kR, {{6, -2.2}}}, {kRim, {{7.4, -.9}}}, {kB, {{7.5, -.4}, {7, .1}, {5, 1}}}},
        16);
    for (const double turn : {45, 135, 225, 315})
        s.add(boiler(1.9, 3.8, 0).move(0, -3.1, 7).turn('y', turn));
    return s;
}

static Solid keep() {
    Solid s = furnace(7.3, {{5, -2.2}, {6.7, -1}}, {{7.2, 2}, {6.3, 3.6}, {5.3, 4.4}, {4.7, 4.6}})
                  .move(0, kKeep, 0);
    s.add(lantern(4.75, 2.3, 16).move(0, 6.4, 0));
    s.add(lathe({{kEdge, {{5.3, 8.6}}}, {kO, {{5.4, 8.9}, {4.6, 10}, {3, 10.9}, {1.8, 11.2}}}}, 16));
    return s.add(tube(1.25, 3.2).turn('x', 180).move(0, 14, 0))
        .add(drum({{1.7, 10.9}, {1.7, 12}}, 10, kR, .15));
}

// It has two barrels above one another, each open at both ends.
static Solid turret() {
    Solid s = drum({{1.5, -2.9}, {1.5, 2.9}}, 10, kR, .3);
    for (const double y : {2.09, -1.9}) {
        Solid half = tube(.62, 3.4)
                         .add(lathe({{kO, {{.6, 2.6}, {1.05, 3.4}, {1.05, 5.65}}}}, 8))
                         .turn('x', -90)
                         .move(0, y, 5.65);
        s.add(half).add(half.turn('y', 180));
    }
    return s;
}

Walker heb(Variant) {
    const Build build = {.shoulder = {8.7, 5, 0},
                         .drum = 1.25,
                         .out = 0,
                         .elbow = 0,

                         .arms = false,
                         .hands = false,
                         .hovers = kHips};
    Walker w = frame(build);
    Model &m = w.model;
    m.bone("hip.l") = {"hip.l", "hips", {4.95, -1.2, -4.95}};
    m.bone("knee.l") = {"knee.l", "hip.l", {0, 0, 9.9}};
    m.bone("ankle.l") = {"ankle.l", "knee.l", {0, -3.4, -4.95}};
    m.bone("arm.l") = {"arm.l", "shoulder.l", {3.3, 0, 0}};
    m.bone("elbow.l").at = {0, -.1, 0};
    m.bone("hand.l").at = {};
    m.add("hips", "hips", deck());
    m.add("greave.l", "hips", cupola(1.5, .8).turn('x', 110).move(0, -1.7, 6.5).turn('y', 18));
    m.add("chest", "chest", keep());
    m.add("sensor", "chest",
          chimney(.7, 6).move(2.6, 7.5, -4.7).add(chimney(.55, 4.4).move(4.3, 6, -3.9)).both());
    m.add("turret.l", "arm.l", turret().add(limb({-2.5, 0, 0}, {}, .9, .9, kDeep, .5, 8)));
    std::ranges::find(m.parts, "shield", &Part::name)->bone = "chest";
    m["shield"] =
        drum({{1.5, -.4}, {1.5, .35}, {.6, .6}}, 10, kR, .12).turn('x', 62).move(0, 4.8, 6.7).turn('y', 40);

    // The game mirrors the offset of the four flames from one to the next, in x and in z.
    const Vec right = burner(BURNER_HEB).offset;
    const Vec front = {-right.x, right.y, right.z}, rear = {-right.x, right.y, -right.z};
    mark(m, "front burner.l", "hips", {4.95, -4.6, 4.95}, front);
    mark(m, "rear burner.l", "hips", {4.95, -4.6, -4.95}, rear);
    add_nozzle(m, "thruster.l", "front burner.l", nozzle(), 2, {front});
    add_nozzle(m, "rear thruster.l", "rear burner.l", nozzle(), 2, {rear});
    mark(m, "deck", "hips", {0, 2, 0});
    add_nozzle(m, "side thruster.l", "deck", nozzle(), 1.5, burner(BURNER_HEB_2));
    m["hips"].add(limb({6, -.9, 0}, {9.1, -.6, 0}, .8, .75, kB, .5, 8).both());
    stand_up(w, build);

    add_track_lamp(w, CR_EXP_HEB_EYE, {0, 7.1, 0}, {0, -86.4, -20}, {0, -86.41, -70.58}, bead(.5));
    mark(m, "gun.r", "arm.r", {});
    mark(m, "gun.l", "arm.l", {});
    mark(m, "muzzle", "arm.r", in_metres(muzzle(WP_HEB_BEAM)));
    mark(m, "mount", "chest", {0, 14, 0}, muzzle(WP_HEB_TOP_BEAM));
    mark(m, "ram", "root", {0, 10, 0}); // The dust rises 10 m below it.
    mark(m, "press", "root", {0, -5, 0}, blow(ML_HEB_PRESS));
    w.numbers.joints = {{3, "deck"},
                        {34, "ram"},
                        {66, "lamp"},
                        {72, "press"},
                        {73, "front burner.r"},
                        {74, "front burner.l"},
                        {77, "rear burner.r"},
                        {78, "rear burner.l"}};
    w.carry[1] = {};
    Manner &manner = w.manner;
    manner.two_guns = true, manner.slowness = 1.5, manner.pitch = 10;
    manner.stiff = {{"hips", {.25, .6, .4}}, {"torso", {.15, .7, .15}}, {"arm.r", {.06, 0, 0}},
                    {"arm.l", {.06, 0, 0}},  {"elbow.r", {}},           {"elbow.l", {}}};
    return w;
}

} // namespace vorx
