// YW1, the first model of VORX: an upright boiler with one tall chimney, on thin limbs.
#include "disc/units/vorx/frame.h"

namespace vorx {

Walker yw1(Variant) {
    const Build build = {.leg = 1.05,
                         .girth = .68,
                         .stance = 1.85,
                         .shoulder = {4.1, 4.3, 0},
                         .drum = .66,
                         .arm = 1.05,
                         .brawn = .7,
                         .out = 9,
                         .elbow = 30};
    Walker w = frame(build);
    Model &m = w.model;
    Solid body = furnace(2.85, {{2, -1.5}, {2.75, -.9}},
                         {{3, 2}, {3, 2.4}, {3, 3.7}, {3, 4.8}, {2.9, 5}, {1, 5.9}}, 1, 12);
    for (const double y : {2.05, 3.75}) // Two rows of rivets go round it.
        for (int i = 0; i < 12; i++)
            body.add(limb({0, y + .4, 2.8}, {0, y + .4, 3.08}, .2, .1, kB).turn('y', 30 * i));
    // In front it has a fire door.
    body.add(lathe({{kB, {{.95, 0}, {.95, .35}}}, {kR, {{.75, .35}, {.2, .6}}}}, 10)
                 .turn('x', 90)
                 .move(0, 3.05, 2.75));
    m.add("chest", "chest", body.move(0, 1, 0));
    m.add("sensor", "chest",
          lathe({{kB, {{.62, 0}, {.62, 3}}},
                 {kR, {{.66, 3}, {1.3, 4.3}}},
                 {kB, {{1.3, 4.6}, {1, 4.9}}},
                 {kDeep, {{.8, 4.9}, {0, 4}}}},
                10)
              .move(0, 6.5, 0));
    m.add("tank.l", "chest", boiler(.72, 3.4, 0).move(1.1, 1.6, -3.3));
    add_thruster(m, "chest", {1.1, 1.5, -3.3}, {}, nozzle(), .85, burner(BURNER_YW1));
    stand_up(w, build);
    add_belt_lamp(w, 1, 2.8, lamp(EYE_YW1));
    add_thrown(w, 22, "bomb", "hips", {.7, .3, -2.4}, bomb());
    add_thrown(w, 23, "grenade", "hips", {-.7, .3, -2.4}, bomb().scale(.8, 1.5, .8));
    // Missiles leave from the tube that lies on the gun.
    hold_in_arm(w, 3.6, muzzle(WP_YW1_GUN),
                machine_gun(3.6).scale(.75, 1, .75).add(tube(.42, 2.4).move(0, .1, -.9)));
    hold_axe(w, ML_YW1_TACKLE);
    w.numbers.joints = {{24, "aim"},  {34, "blade"},    {38, "ram"},     {52, "lamp"},
                        {54, "lamp"}, {56, "burner.r"}, {57, "burner.l"}};
    w.manner.toes = 18;
    return w;
}

} // namespace vorx
