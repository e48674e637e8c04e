// QOV, from flooded tunnels: a flat drum that hangs between two high shoulders, with arms that slide out.
#include "disc/units/vorx/frame.h"

namespace vorx {

// The arm that motions move is unseen. One of six sleeves reaches for its wrist, and the dial "stretch"
// pushes the sleeves out of one another.
static void add_sliding_arm(Walker &w, const std::string &side) {
    Model &m = w.model;
    const Bone elbow = m.bone("elbow" + side), hand = m.bone("hand" + side);
    const double upper = -elbow.at.y, lower = -hand.at.y;
    const auto sleeve = [&](const std::string &name, const std::string &parent, Vec at, Vec pose,
                            double radius, double length, Colour colour) {
        m.bones.push_back({name + side, parent + side, at, pose});
        m.add(name + side, name + side,
              lathe({{kB, {{radius * .8, -length}, {radius + .08, .15 - length}}},
                     {colour, {{radius, .5 - length}, {radius, 0}}}},
                    8));
    };
    mark(m, "wrist" + side, "elbow" + side, hand.at);
    mark(m, "stretch" + side, "arm" + side, {});
    mark(m, "reach" + side, "arm" + side, {});
    sleeve("sleeve 0", "reach", {}, {}, 1.05, upper - 1.2, kO);
    sleeve("sleeve 1", "sleeve 0", {}, {}, .82, upper - .7, kRim);
    sleeve("sleeve 2", "sleeve 1", {}, {}, .6, upper, kB);
    sleeve("sleeve 3", "sleeve 2", elbow.at, elbow.pose, 1.1, lower - 1.5, kR);
    sleeve("sleeve 4", "sleeve 3", {}, {}, .85, lower - 1, kRim);
    sleeve("sleeve 5", "sleeve 4", {}, {}, .62, lower - .4, kB);
    m["sleeve 3" + side].add(ball(1.15, kDeep));
    mark(m, "sleeve's end" + side, "sleeve 5" + side, hand.at);
    m.bone("hand" + side) = {"hand" + side, "sleeve's end" + side, {}};
    w.stand_ins["sleeve's end" + side] = "wrist" + side;
    w.rigs.push_back([=](Rigs &r) {
        const auto joint = [&](const char *name) { return r.joint(name + side); };
        r.upper.emplace_back().AIM = {CR_EXP_AIM, 1, joint("arm"), joint("reach"), joint("wrist"), kY, {}};
        r.upper.emplace_back().QOV_arm = {
            CR_EXP_QOV_ARM,
            1,
            joint("reach"),
            joint("sleeve 0"),
            joint("sleeve 3"),
            joint("sleeve's end"),
            joint("wrist"),
            float(upper * kUnitsPerMetre),
            float(lower * kUnitsPerMetre),
            1,
            joint("stretch"),
            {joint("sleeve 1"), joint("sleeve 2"), joint("sleeve 4"), joint("sleeve 5"), 0}};
    });
}

Walker qov(Variant) {
    const Build build = {.leg = 1.3,
                         .girth = .66,
                         .stance = 1.9,
                         .shoulder = {5, 5.6, -.2},
                         .drum = .9,
                         .arm = 1.35,
                         .out = 9,
                         .elbow = 30,
                         .arms = false,
                         .hands = false};
    Walker w = frame(build);
    Model &m = w.model;
    const Vec lamp = {0, 3.55, 0};
    Solid body = furnace(3.2, {{1.4, -2}, {2, -1}}, {{3.2, 1.1}, {2.6, 1.45}}).move(0, 1.5, 0);
    body.add(lantern(2.6, 1.2, 12).move(0, 2.9, 0))
        .add(lathe({{kEdge, {{3, 4.05}}}, {kO, {{3.1, 4.25}, {2.2, 4.6}, {.8, 4.75}}}}, 16));
    m.add("chest", "chest", body.add(limb({1.8, 1.6, -2}, {3.7, 5.6, -.6}, .8, .7, kB, .5, 8).both()));
    m.add("sensor", "chest", cupola(1.2, 2.7).move(0, 2.1, 0).turn('x', -42).move(build.shoulder).both());
    m.add("tank.l", "chest", boiler(.85, 3, 0).move(1, 1.2, -3.6));
    add_thruster(m, "chest", {1, 1.1, -3.6}, {10, 0, 0}, nozzle(), 1, burner(BURNER_QOV));
    m.add("hand.l", "hand.l", palm(1.3));
    stand_up(w, build);
    add_sliding_arm(w, ".r");
    add_sliding_arm(w, ".l");
    add_claws(w, CR_EXP_QOV_CLAW, 6, 1.15, talon(2.1, .28));
    add_track_lamp(w, CR_EXP_QOV_EYE, lamp, {0, -14.86, 0}, {0, -14.86, -27.53}, bead(.36));
    add_vulcan(m, 1, 3.1, {8.5, -28, -20}, kB);
    arm_palms(w, {0, 47.5, 0}, {}, 2.4, {0, 56, 0});
    for (int i = 0; i < 6; i++) // The missiles lie round the left palm's gun.
        m["hand.l"].add(tube(.22, .6).move(0, -.4, .78).turn('y', 60 * i));
    mark_ram(m, blow(ML_QOV_TACKLE), {90, 0, 0});
    w.numbers.joints = {{4, "ram"},   {6, "arm.r"}, {19, "fist.r"},   {30, "arm.l"},   {39, "fist.l"},
                        {44, "lamp"}, {46, "lamp"}, {58, "burner.l"}, {59, "burner.r"}};
    w.manner.toes = 18, w.manner.run = 1.6;
    return w;
}

} // namespace vorx
