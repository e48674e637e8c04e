// VEQ, made for the sand: a flat lens under an air filter, on feet like plates. It has a reel of whip on its
// left arm, and a blade as long as itself. Make B has two filters, and make C three.
#include "disc/units/vorx/frame.h"

namespace vorx {

static Solid filter(double height) {
    return lathe({{kB, {{.5, 0}, {.5, height}}},
                  {kR, {{1.7, height + .2}}},
                  {kO, {{1.8, height + .55}, {1.2, height + 1.1}, {.3, height + 1.35}}}},
                 10);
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
                         .drum = .72,
                         .brawn = .8,
                         .out = 8,
                         .elbow = 50};
    Walker w = frame(build);
    Model &m = w.model;
    m.add("chest", "chest",
          furnace(5.5, {{2.4, -1.9}, {4.6, -.9}}, {{5, 1.3}, {3.6, 1.9}, {2.2, 2.2}, {.8, 2.35}}, .92)
              .move(0, 1.5, 0));
    Solid filters = type.letter == 'B' ? Solid{} : filter(3).move(0, 3.6, -.8);
    if (type.letter != 'A')
        filters.add(filter(1.7).move(2.3, 3.2, -1.7).both());
    m.add("sensor", "chest", filters);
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
    return w;
}

} // namespace vorx
