// YAZ, armed like its enemies: a tower of drums that widens upwards, with a wheel of mines on its back.
#include "disc/units/vorx/frame.h"

namespace vorx {

static Solid mine() {
    return lathe({{kB, {{.25, -1.5}, {.25, -.6}}},
                  {kR, {{.8, -.35}}},
                  {kO, {{.8, .35}}},
                  {kB, {{.25, .6}, {.25, 1.5}}}},
                 6);
}

static Solid wheel_of_mines() {
    Solid s = drum({{.9, -.5}, {.9, 1.4}}, 8, kB, .12).turn('x', 90);
    for (int i = 0; i < 8; i++)
        s.add(mine()
                  .turn('z', 90)
                  .move(0, 3.6, 0)
                  .add(limb({0, .6, 0}, {0, 3.1, 0}, .16, .16, kB))
                  .turn('z', 45 * i + 22.5));
    return s;
}

Walker yaz(Variant) {
    const Build build = {.leg = 1.42,
                         .girth = .78,
                         .stance = 2,
                         .shoulder = {4.9, 5, 0},
                         .drum = .85,
                         .arm = 1.15,
                         .brawn = .78,
                         .out = 7,
                         .elbow = 28};
    Walker w = frame(build);
    Model &m = w.model;
    Solid body =
        furnace(2.3, {{1.5, -1.7}, {2.1, -1}},
                {{2.4, 1.4}, {3.1, 1.9}, {3.1, 3}, {3.9, 3.5}, {3.9, 4.9}, {3.3, 5.3}, {1, 5.5}}, .88, 12);
    m.add("chest", "chest", body.move(0, 1.3, 0));
    m.add("sensor", "chest",
          wheel_of_mines().move(0, 7, -4.1).add(limb({0, 7, -3.4}, {0, 6, -2}, .5, .6, kB, .5, 6)));
    m.add("tank.l", "chest", boiler(.7, 2.4, 0).move(.9, .9, -2.7));
    add_thruster(m, "chest", {.9, .8, -2.7}, {16, 0, 0}, nozzle(), .85, burner(BURNER_YAZ));
    mark(m, "pack", "hips", {0, 3.3, 1.5});
    add_nozzle(m, "hip thruster.l", "pack", nozzle(), 1.1, burner(BURNER_YAZ_2));
    stand_up(w, build);
    add_belt_lamp(w, 1.3, 2, {0, 0, -8.7});
    add_vulcan(m, .55, 2.8, muzzle(WP_YAZ_VALCAN), kB);
    add_thrown(w, 34, "mine", "hips", {0, -.5, -2.3}, mine());
    m.bone("mine").pose = {0, 0, 90};
    hold_in_arm(w, 4.2, muzzle(WP_YAZ_GUN), machine_gun(4.2).scale(.85, 1, .85));
    hold_blade(w, tube(.4, 1.6).turn('x', -90).move(0, 0, 1.3));
    mark(m, "saber", "blade", {0, 0, 1.1}, hilt(ML_YAZ_SABER));
    mark_ram(m, blow(ML_YAZ_TACKLE));
    w.numbers.joints = {{4, "pack"},  {20, "aim"},      {30, "saber"},   {33, "ram"},
                        {64, "lamp"}, {68, "burner.l"}, {69, "burner.r"}};
    Manner &manner = w.manner;
    manner.slowness = 1.1, manner.toes = 20, manner.lift = .1, manner.sway = .07;
    return w;
}

} // namespace vorx
