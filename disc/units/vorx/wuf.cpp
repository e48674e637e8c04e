// WUF, a diving bell on legs of bellows, with six tubes on its back; and JIP, which was rebuilt from one for
// an ace: taller, with longer claws, and with two floats that stand up behind its shoulders.
#include "disc/units/vorx/frame.h"
#include <cmath>

namespace vorx {

// The rings follow a curve from the hip to the ankle, which bows as far as the unseen knee is bent.
static void add_bellows_legs(Walker &w, const Build &b) {
    constexpr double kAt[] = {0, .18, .42, .96};
    Model &m = w.model;
    const double length = 4.95 * b.leg;
    const Solid boot = lathe({{kB, {{1.8, -.1}}},
                              {kRim, {{2, .1}}},
                              {kR, {{1.9, .4}, {1.6, .36 * length}}},
                              {kB, {{1.3, .42 * length}}}},
                             10);
    for (const std::string side : {".r", ".l"}) {
        const auto ring = [side](int i) { return "ring " + std::to_string(i) + side; };
        const Bone knee = m.bone("knee" + side);
        const double bent = knee.pose.x * kDegree, shin = 2.65 * b.leg;
        const Vec end = knee.at - Vec{0, shin * std::cos(bent), shin * std::sin(bent)};
        mark(m, "leg's start" + side, "hip" + side, {});
        mark(m, "leg's end" + side, "hip" + side, end);
        for (int i = 0; i < 4; i++) {
            m.bones.push_back(
                along(ring(i), "hip" + side, end * .65 + Vec{0, 0, 4 / M_PI * bent}, end, kAt[i]));
            m.add(ring(i), ring(i),
                  i < 3 ? bellows(1.1 + .1 * i, .3 * length) : boot.scale(1.12 * b.girth, 1, 1.12 * b.girth));
        }
        m.add("greave" + side, ring(3), cupola(.85, .5).turn('x', 80).move(0, .24 * length, 1.75 * b.girth));
        w.rigs.push_back([=](Rigs &r) {
            const int16_t foot = r.joint("leg's end" + side);
            r.lower.emplace_back().CNS = {CR_EXP_CNS_TRANSLATE, 1, foot, r.joint("ankle" + side), 1};
            r.lower.emplace_back().CNS = {CR_EXP_CNS_ROTATE, 1, foot, r.joint("knee" + side), 0};
            r.lower.emplace_back().WUF_leg = {
                CR_EXP_WUF_LEG,
                1,
                {r.joint(ring(0)), r.joint(ring(1)), r.joint(ring(2)), r.joint(ring(3))},
                {r.joint("leg's start" + side), foot}};
        });
    }
}

static void open_flaps(Rigs &r, const std::string &side) {
    r.upper.emplace_back().WUF_arm = {CR_EXP_WUF_ARM,
                                      1,
                                      {0, r.joint("front flap" + side), r.joint("rear flap" + side)},
                                      {0, r.joint("arm" + side), 0}};
}

static Walker diver(double leg, double girth, double arm, double claws) {
    const Build build = {.leg = leg,
                         .girth = girth,
                         .stance = 2.3,
                         .neck = .75,
                         .shoulder = {5.2, 4.2, 0},
                         .drum = .78,
                         .arm = arm,
                         .brawn = .85,
                         .out = 20,
                         .thighs = false,
                         .shins = false,
                         .hands = false};
    Walker w = frame(build);
    Model &m = w.model;
    const Vec lamp = {0, 7.3, .3}, tubes = {0, 9.6, -3};
    Solid body = furnace(4.2, {{2.6, -1.3}, {3.9, -.7}},
                         {{3.7, 1.9}, {3.3, 3.4}, {3.05, 4.6}, {2.6, 5.5}, {1.9, 5.95}}, .95)
                     .move(0, .9, 0);
    m.add("chest", "chest", body.add(lantern(1.85, 1.5, 8).move(0, 6.6, lamp.z)));
    Solid lid = lathe({{kEdge, {{2.15, 0}}}, {kO, {{2.2, .2}, {1.3, .7}, {.4, .9}}}}, 8);
    for (int i = 0; i < 8; i++) // The bell is lifted by this ring.
        lid.add(limb({-.5, 1, 0}, {.5, 1, 0}, .28, .28, kB, .5).turn('z', 45 * i).move(0, 1.8, 0));
    m.add("sensor", "chest", lid.move(0, 8.05, lamp.z));
    Solid rack = boiler(1.7, 4.4, 0).turn('x', 180).move(0, -.7, 0);
    for (int i = 0; i < 6; i++)
        rack.add(lathe({{0, .4}, {.36, 0}, {.52, 0}, {.46, 1.2}}, 6, {kDeep, kRim, kB})
                     .turn('x', 180)
                     .move(0, 0, 1.2)
                     .turn('y', 60 * i));
    // They lean forward, and the missiles leave still flatter, since they turn slowly.
    m.add("tubes", "chest",
          rack.turn('x', 40).move(tubes).add(limb({0, 6.6, -5}, {0, 4, -2.6}, .7, .8, kB, .5, 6)));
    mark(m, "mount", "chest", tubes, {0, -50.5, -3}, {72, 0, 0});
    add_thruster(m, "chest", {1.7, 1.6, -3.9}, {18, 0, 8}, nozzle(), 1.1, burner(BURNER_WUF));
    m.add("hand.l", "hand.l", palm(1.15));
    // A flap on either side of each forearm opens as the arm comes up, and lets the gun's heat out.
    m.bones.push_back({"flaps.l", "elbow.l", {0, -1.1, 0}, {0, 90, 0}});
    for (const double z : {1, -1}) {
        const std::string flap = z > 0 ? "front flap.l" : "rear flap.l";
        mark(m, flap, "flaps.l", {0, 0, 1.62 * build.brawn * z});
        m.add(flap, flap, block({-.5, -1.6, -.08}, {.5, 0, .16}, kO).bevel(.07).turn('y', z > 0 ? 0 : 180));
    }
    stand_up(w, build);
    add_bellows_legs(w, build);
    add_claws(w, CR_EXP_WUF_CLAW, 3, 1, talon(claws, .42));
    add_rigs(w, open_flaps);
    add_track_lamp(w, CR_EXP_WUF_EYE, lamp, {0, -37.5, -6.5}, {0, -36.5, -27}, bead(.36));
    arm_palms(w, muzzle(WP_WUF_BEAM), {}, claws, blow(ML_WUF_RIGHT));
    mark_ram(m, blow(ML_WUF_TACKLE), {90, 0, 0});
    w.numbers.joints = {{4, "ram"},   {12, "fist.r"},   {28, "fist.l"},
                        {39, "lamp"}, {47, "burner.l"}, {57, "burner.r"}};
    return w;
}

Walker wuf(Variant) {
    Walker w = diver(1, .9, 1.05, 2.3);
    w.numbers.joints.insert({{5, "arm.r"}, {21, "arm.l"}});
    return w;
}

Walker jip(Variant) {
    Walker w = diver(1.25, .8, 1.1, 3.6);
    w.model.add("floats", "chest", boiler(1.3, 7.4, 1.6).turn('z', -26).move(2.4, 4.2, -3).both());
    w.numbers.joints.insert({{38, "arm.r"}, {52, "arm.l"}});
    w.manner.slowness = 1.1;
    return w;
}

} // namespace vorx
