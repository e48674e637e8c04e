// DWI, of which nobody knows who has drawn it: an onion with a lantern, arms like ropes, and thighs of rings.
#include "disc/units/vorx/frame.h"

namespace vorx {

// Three rings lie on a curve from the hip to a point beyond the knee. It bows as the ankle turns, and a spur
// on the heel turns against it.
static void add_ring_thighs(Walker &w, const Build &b) {
    constexpr double kAt[] = {.02, .25, .5};
    Model &m = w.model;
    const Vec end = {0, -2.3 * b.leg / .72, 0};
    for (const std::string side : {".r", ".l"}) {
        const auto ring = [side](int i) { return "ring " + std::to_string(i) + side; };
        mark(m, "leg's end" + side, "hip" + side, end);
        m.add("thigh" + side, "hip" + side,
              limb({}, end * .72, .6, .6, kDeep, .5, 6).add(ball(.85, kDeep).move(end * .72)));
        for (int i = 0; i < 3; i++) {
            m.bones.push_back(along(ring(i), "hip" + side, end * .65, end, kAt[i]));
            m.add(ring(i), ring(i), bellows(1.35 - .1 * i, 1.3));
        }
        m.bones.push_back({"spur" + side, "knee" + side, {0, -1.2, -.9}, {20, 0, 0}});
        m.add("spur" + side, "spur" + side, talon(1.9, .3).turn('x', 50));
        w.rigs.push_back([=](Rigs &r) {
            const int16_t foot = r.joint("leg's end" + side);
            r.lower.emplace_back().CNS = {CR_EXP_CNS_ROTATE, 1, foot, r.joint("ankle" + side), 0};
            r.lower.emplace_back().DWI_leg = {
                CR_EXP_DWI_LEG,
                1,
                r.joint("hip" + side),
                {r.joint(ring(0)), r.joint(ring(1)), r.joint(ring(2)), r.joint("spur" + side)},
                {0, foot, 0},
                side == ".l" ? -1.f : 1.f};
        });
    }
}

Walker dwi(Variant) {
    const Build build = {.leg = 1.4,
                         .girth = .6,
                         .stance = 1.7,
                         .neck = .3,
                         .shoulder = {4.2, 3.4, 0},
                         .drum = .6,
                         .arm = 1.85,
                         .out = 26,
                         .elbow = 64,
                         .thighs = false,
                         .arms = false,
                         .hands = false};
    Walker w = frame(build);
    Model &m = w.model;
    const Vec lamp = {0, 4.5, 2.6}, tubes = {2.5, 5.5, .4};
    Solid body =
        furnace(3.5, {{1.3, -2.5}, {2.8, -1.4}}, {{3.5, 1.6}, {2.7, 2.9}, {1.5, 3.9}, {.75, 4.9}}, 1, 12)
            .move(0, 2, 0);
    body.add(lantern(1.05, 1.2, 6)
                 .move(0, -.6, 0)
                 .add(cupola(1.15, .6).cut({0, -.05, 0}, {0, -1, 0}, kB).move(0, .6, 0))
                 .move(lamp));
    for (const Vec at : {Vec{.35, -.2, 0}, {-.3, .3, 0}})
        body.add(tube(.4, 3).turn('x', -100).move(tubes + at).both());
    m.add("chest", "chest", body);
    m.add("sensor", "chest",
          lathe({{kO, {{.6, 6.8}, {.32, 9.3}}},
                 {kR, {{.32, 9.3}, {.62, 9.8}, {.2, 10.3}}},
                 {kB, {{.14, 10.3}, {0, 12}}}},
                8));
    // Flames and tackle share this joint: it leans forward, so that both point the right way.
    m.bones.push_back({"keel", "chest", {0, -2, -1.5}, {30, 0, 0}});
    add_nozzle(m, "thruster.l", "keel", nozzle(), 1.3, burner(BURNER_DWI));
    m.add("hand.l", "hand.l", palm(1.05));
    stand_up(w, build);
    std::vector<Link> links;
    for (const double at : {.12, .22, .32, .42, .52, .62})
        links.push_back({at, bellows(.72, 1.25)});
    links.push_back({.72, bellows(.72, 1.25).add(limb({}, {0, -1.5, 0}, .45, .45, kB, .5, 6))});
    links.push_back({.98, bellows(.85, 1.3).move(0, 1.1, 0).add(limb({}, {0, 2.2, 0}, .45, .45, kB, .5, 6))});
    add_rope_arms(w, CR_EXP_DWI_ARM, links);
    add_ring_thighs(w, build);
    add_claws(w, CR_EXP_DWI_CLAW, 4, .85, talon(2.4, .28));
    add_track_lamp(w, CR_EXP_DWI_EYE, lamp, {0, -37.4, -21}, {0, -36.48, -33.53}, bead(.32));
    arm_palms(w, muzzle(WP_DWI_BEAM), {}, 2.4, {0, 50, 0});
    mark(m, "mount 2", "chest", tubes, {25, -33, -20},
         {38, 0, 0}); // The missiles leave level, not at 45 degrees.
    w.numbers.joints = {{38, "keel"},  {39, "arm.r"},  {49, "fist.r"},
                        {64, "arm.l"}, {74, "fist.l"}, {92, "lamp"}};
    w.manner.toes = 20, w.manner.run = 1.5, w.manner.roll = 8;
    w.manner.sits = .5; // Its spurs would dig in.
    return w;
}

} // namespace vorx
