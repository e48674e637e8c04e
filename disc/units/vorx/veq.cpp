// VEQ, made for the sand: a scorpion on feet like plates, with a low shell and a sting over it. It has a reel
// of whip on its left arm, and a blade as long as itself. Make B has two stings, one under the other, and
// make C three, and paint of its own.
#include "disc/motion/body.h"
#include "disc/units/vorx/frame.h"

namespace vorx {

// It leaves the back, rises and bends forward over the body. The last ring is a bulb with a hooked sting.
static Solid tail(double size) {
    constexpr int kRings = 7;
    constexpr double kFirst = -75, kBend = 25; // degrees
    Solid s;
    Vec at = {};
    double lean = kFirst;
    const double length = 1.25 * size;
    const auto onwards = [&](double by) { return turned({lean, 0, 0}) * Vec{0, by * length, 0}; };
    for (int i = 0; i < kRings; i++, lean += kBend) {
        const double r = size * (1 - .06 * i);
        s.add(lathe({{kB, {{.6 * r, -.15 * length}, {.7 * r, .1 * length}}},
                     {kRim, {{1.1 * r, .12 * length}}},
                     {kR, {{1.1 * r, .3 * length}, {.8 * r, .85 * length}}},
                     {kB, {{.6 * r, 1.05 * length}}}},
                    8)
                  .turn('x', lean)
                  .move(at));
        at = at + onwards(1);
    }
    s.add(lathe({{kR, {{.5 * size, -.1 * length}, {.75 * size, .9 * length}, {.3 * size, 1.7 * length}}}}, 8)
              .turn('x', lean)
              .move(at));
    at = at + onwards(1.6);
    lean += 1.5 * kBend;
    return s.add(limb(at, at + onwards(2.2), .3 * size, .04, kB, .5, 8));
}

static Solid sickle() {
    Solid s = limb({0, 0, -.4}, {0, 0, 2.4}, .34, .34, kB, .5, 6);
    return s.add(
        hull({kite(1.8, .26, 0, .2, 1.7, -.2), kite(8.5, .26, -.4, .16, .7, -.9), {{.26, 14.3, -1}}}, kR)
            .turn('x', 90));
}

Walker veq(Variant type) {
    const Build build = {.leg = 1.22,
                         .girth = .62,
                         .foot = 1.75,
                         .stance = 2.75,
                         .shoulder = {6.5, 1.9, 0},
                         .drum = 1,
                         .brawn = .8,
                         .out = 8,
                         .elbow = 50};
    Walker w = frame(build);
    Model &m = w.model;
    m.add("chest", "chest",
          furnace(5, {{2.4, -1.9}, {4.2, -.9}}, {{5.9, .9}, {4.5, 1.9}, {3.2, 2.3}, {1.6, 2.4}}, .95, 8)
              .move(0, 1.5, 0));
    Solid tails;
    for (int i = 0; i <= type.letter - 'A'; i++)
        tails.add(tail(1.3 - .34 * i).move(0, 2.4 + .1 * i, 1.9 * i - 3));
    m.add("sensor", "chest", tails);
    m.add("tank", "chest", boiler(.9, 5, 0).turn('z', 90).move(2.5, .9, -4.5));
    add_thruster(m, "chest", {1.5, .2, -4.6}, {20, 0, 0}, nozzle(), 1, burner(BURNER_VEQ));
    stand_up(w, build);
    add_belt_lamp(w, 1.5, 5, lamp(EYE_VEQ));
    // The whip is wound on this reel.
    m["forearm.l"].add(lathe({{kO, {{.5, -.6}}},
                              {kB, {{1.3, -.42}, {1.5, -.4}, {1.5, -.25}}},
                              {kEdge, {{1.15, -.25}}},
                              {kB, {{1.15, .25}, {1.5, .25}, {1.5, .4}}}},
                             10)
                           .turn('z', 90)
                           .move(1.35, -2.2, .7));
    mark(m, "gun.l", "hand.l", {0, -.8, 0}, {0, 16.9, -6}); // The whip starts at twice its offset.
    // Four barrels, whose flashes point along the -y of their joint.
    Solid barrels = drum({{1, .9}, {1, 2.3}}, 8, kO);
    for (const double turn : {45, 135, 225, 315})
        barrels.add(tube(.34, 1).move(0, 0, .52).turn('y', turn));
    hold_in_arm(w, 2.2, {0, 19, -4}, barrels, {180, 0, 0});
    hold_blade(w, sickle());
    mark_ram(m, blow(ML_VEQ_TACKLE));
    w.numbers.joints = {{6, "aim"},   {15, "blade"},    {18, "ram"},     {34, "lamp"},
                        {36, "lamp"}, {38, "burner.r"}, {39, "burner.l"}};
    w.manner.slowness = 1.15, w.manner.toes = 8, w.manner.lift = .1;
    if (type.letter == 'C')
        paint(w, {0xE6D6B4}, kR);
    return w;
}

} // namespace vorx
