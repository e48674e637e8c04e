// QU1, the other trial machine: shoulders like a yoke, four needles that make an open kite, and a gun that
// unfolds on its right forearm.
#include "disc/units/quir/frame.h"

namespace quir {

// The rig moves its three slides along its own z and y, and so the gun's bone has its z pointing inwards.
static void add_gatling(Walker &w) {
    Model &m = w.model;
    m.bones.push_back({"gatling", "elbow.r", {.35, -.9, 0}, {0, 90, 0}});
    mark(m, "barrels", "gatling", {});
    mark(m, "cover", "gatling", {0, 0, -1.15});
    mark(m, "breech", "gatling", {0, .58, -.704});
    mark(m, "arm of the gatling", "breech", {0, -.58, -.45});
    mark(m, "slide", "arm of the gatling", {0, -1.05, 0});
    mark(m, "spindle", "slide", {});
    Solid barrels = drum({{.5, -1.9}, {.5, -1.6}}, 6, kD);
    for (const double turn : {0, 90, 180, 270})
        barrels.add(limb({.27, .8, 0}, {.27, -2.3, 0}, .15, .15, kJ).turn('y', turn));
    m.add("barrels", "spindle", barrels);
    m.add("breech", "breech", block({-.5, -1.5, -.9}, {.5, .3, .3}, kJ).bevel(.08));
    m.add("cover", "cover",
          spindle({.85, .1, .45}, {{-3, .1, -.6}, {0, 1, -.6}, {1.5, .15, -.6}}, kL).bevel(.06));
    // Its flash points along the -y of its joint.
    mark(m, "mount", "slide", {0, -2.3, 0}, muzzle(WP_QU1_GUN), {180, 0, 0});
    w.rigs.push_back([](Rigs &r) {
        r.upper.emplace_back().QU1_gat = {
            CR_EXP_QU1_GAT,
            1,
            {r.joint("spindle"), r.joint("cover"), r.joint("breech"), r.joint("slide")},
            r.joint("barrels")};
    });
}

// The pilot sees the enemy through it.
static Solid open_kite() {
    const Vec top = {-.15, 8.6, 0}, side = {3.7, 2.9, 0}, foot = {-.15, -3.4, 0};
    Solid half = wedge(side, top, .62, .3, kL, .14).add(wedge(side, foot, .62, .3, kD, .14));
    half.add(rod({}, side, .26, .16)).add(drum({{.5, -.36}, {.5, .36}}, 4, kJ).turn('x', 90).move(side));
    half = half.both().add(wedge({0, 6.6, 0}, {0, 9.6, 0}, .8, .36, kL, .4));
    return half.add(needle(2.4, 2.4, .8));
}

Walker qu1(Variant) {
    const Build build = {.leg = 1.05,
                         .calf = .92,
                         .chest = {2.1, 2.2, 1.2},
                         .waist = .26,
                         .pauldron = {.7, .45, .9},
                         .shield = .9};
    Walker w = frame(build);
    Model &m = w.model;
    add_thruster(m, "chest", {1.1, .5, -1.6}, {28, 0, 14}, nozzle(), 1, burner(BURNER_QU1));
    stand_up(w, build);
    const Solid yoke = wedge({-.6, .55, 0}, {4.2, 1.1, -.3}, .5, 1.2, kL, .25).turn('z', -kArmOut);
    m["pauldron.l"].add(yoke);
    m["pauldron.r"].add(yoke.mirror());
    m.bones.push_back({"needle", "chest", {0, 1.6, -2.7}, {-8, 0, 0}});
    m.add("sensor", "needle", open_kite());
    add_vulcan(m, -.8, 1.3, muzzle(WP_QU1_VALCAN), kJ);
    add_gatling(w);
    hold_in_fist(w, muzzle(WP_QU1_RIFLE),
                 rifle(length_of(WP_QU1_RIFLE), 1.1).add(rod({0, 5.9, -1.2}, {0, 5.9, -.5}, .14, .14)));
    hold_saber(w, "hand.r", kGrip, hilt(ML_QU1_SABER));
    w.numbers.joints = {{15, "blade"}, {40, "burner.r"}, {41, "burner.l"}};
    // Its wide shoulder plates give way sideways only.
    w.followers.clear();
    return w;
}

} // namespace quir
