// The bodies of field units. VORX builds domes, drums and bells, QUIR wedges; both are light above and dark
// below. Civilians are grey.
#include "disc/field/kit.h"
#include "disc/units/equipment.h"
#include <cmath>

namespace kit {

constexpr int kTrafficSeenTo = 5000;

static Kind vehicle(const Body &body, int hit_points, Vec muzzle = {}) {
    return {kDrives, {body, wreck(body).passable()}, {hit_points}, 0, muzzle};
}

// It burns as it falls, and a second hit blows it up.
static Kind aircraft(const Body &body, int hit_points, Vec muzzle, Vec nozzle) {
    return {kFlies, {body, burnt(body), wreck(body).passable()}, {hit_points, 1}, 0, muzzle, {nozzle}};
}

static Kind ship(const Body &body, int hit_points, Vec muzzle, Vec nozzle) {
    return {kFlies, {body, burnt(body)}, {hit_points}, 0, muzzle, {nozzle}};
}

// A gun that turns to its target. Housing, trunnion and muzzle are given from its seat, the barrel too.
struct Turret {
    Vec seat;
    Body housing;
    Solid barrel;
    Vec trunnion, muzzle;
    Kind::Mount mount;
};
constexpr double kAllRound = 180;

// `make` gives the kind for the whole body, with the turrets at rest.
static Kind armed(const Body &carriage, const std::vector<Turret> &turrets,
                  const std::function<Kind(const Body &)> &make) {
    Body whole = carriage;
    std::vector<Kind> parts;
    for (const auto &[seat, housing, barrel, trunnion, muzzle, mount] : turrets) {
        whole.add(Body(housing).trim(barrel).turn('y', mount.rest).move(seat.x, seat.y, seat.z));
        const Kind gun = {.nature = kTurns,
                          .states = {Body().trim(barrel.move(trunnion * -1))},
                          .muzzle = muzzle - trunnion,
                          .seat = trunnion,
                          .mount = {0, 0, mount.elevation}};
        parts.push_back({.nature = kTurns,
                         .states = {housing.passable()},
                         .parts = {gun},
                         .seat = seat,
                         .mount = {mount.rest, mount.traverse, 0}});
    }
    Kind kind = make(whole);
    kind.carriage = carriage, kind.parts = parts;
    return kind;
}

static Kind armed_vehicle(const Body &carriage, const Turret &turret, int hit_points) {
    return armed(carriage, {turret}, [&](const Body &whole) { return vehicle(whole, hit_points); });
}

static Solid lying(const Solid &solid) { // its top comes to the front
    return solid.turn('x', 90);
}

// ---- VORX ----

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;

// A dome over a bowl, with the furnace's glow in the belt between them, which lies at height 0. Large ones
// have seams, by which the eye tells their size.
static Body cauldron(double r, double up, double down, int sides) {
    const double belt = std::min(r * .09, 2.2);
    Body body;
    body.add(lathe({{kR, {{.45 * r, -down}, {.86 * r, -.55 * down}}},
                    {kB, {{r, -belt}}},
                    {kO, {{r, belt}, {.84 * r, .56 * up}, {.45 * r, .9 * up}, {0, up}}}},
                   sides));
    body.trim(furnace_glow(r, sides, -.25 * belt, .25 * belt));
    for (int i = 1; r > 15 && i < sides; i += 2)
        body.trim(limb({0, belt, r}, {0, .56 * up, .84 * r}, r * .022, r * .022, kR)
                      .add(limb({0, .56 * up, .84 * r}, {0, .9 * up, .45 * r}, r * .022, r * .016, kR))
                      .turn('y', 360. * (i + .5) / sides));
    return body;
}

// Along z, with an intake in front and fire behind.
static Body engine(double r, double long_, int sides = 8) {
    const double z = long_ / 2;
    Solid barrel = lying(lathe({{.7 * r, -z}, {r, -.6 * z}, {r, .7 * z}, {.7 * r, z}}, sides, {kO}));
    for (Face &face : barrel.faces)
        face.colour = std::abs(face.normal().z) > .95 ? kB : face.normal().y < -.1 ? kR : kO;
    Body body;
    return body.add(barrel).trim(lying(lathe({{0, -z - .3 * r}, {.5 * r, -z}}, sides, {kVorxLamp})).lamp());
}

// From the middle out to the left, round at its tip.
static Solid plane(double span, double chord, double thick) {
    const auto half = [&](double y, Colour colour) {
        return hull({{0, 0, chord / 2},
                     {0, 0, -chord / 2},
                     {.8 * span, 0, .3 * chord},
                     {span, 0, 0},
                     {.85 * span, 0, -.4 * chord},
                     {0, y, 0},
                     {.8 * span, y / 2, 0}},
                    colour);
    };
    return half(thick, kO).add(half(-thick, kR));
}

static Solid barrel(Vec from, Vec to, double r) {
    const Vec lip = to - unit(to - from) * (2.5 * r);
    return limb(from, lip, r * 1.15, r, kB, 0, 6).add(limb(lip, to, r * 1.5, r * 1.5, kR, 0, 6));
}

static Body bell(double r, double high) { // hangs from the origin
    Body body;
    body.add(lathe({{kB, {{r, -high}}}, {kR, {{r, -.88 * high}, {.6 * r, -.25 * high}, {.35 * r, 0}}}}, 8));
    return body.trim(lathe({{0, -high - .25 * r}, {.75 * r, -high}}, 8, {kVorxLamp}).lamp());
}

static Solid track(double wide, double high, double long_, Colour colour) {
    Ring corners;
    for (const double x : {-wide / 2, wide / 2})
        for (const double end : {-1, 1})
            for (const Point p :
                 Points{{long_ / 2 - high * .6, 0}, {long_ / 2, high * .6}, {long_ / 2 - high * .3, high}})
                corners.push_back({x, p.y, end * p.x});
    return hull(corners, colour);
}

Kind fighter() {
    Body body = engine(2.3, 10);
    body.add(plane(8.5, 5, .5).both()).trim(dome(1.3, 1.3, 6, 2, kB).move(0, 1.9, 1.6));
    body.trim(barrel({0, -1.6, 2}, {0, -1.6, 7}, .3)).trim(plane(3.6, 3, .3).turn('z', 90).move(0, 1, -3.4));
    return aircraft(body, 5, {0, -1.6, 7}, {0, 0, -5});
}

Kind lead_fighter() {
    Body body = engine(2.3, 12).move(3.6, 0, 0).trim(plane(3.8, 3, .3).turn('z', 80).move(3.6, 1, -4)).both();
    body.add(plane(12.5, 6.4, .6).both()).add(cauldron(2.4, 2.2, 1.2, 8).move(0, .5, 1.5).passable());
    return aircraft(body.trim(barrel({0, -.8, 2}, {0, -.8, 8}, .4)), 300, {0, -.8, 8}, {3.6, 0, -6});
}

static Body bomber_body() {
    Body body = cauldron(52, 34, 22, 14).scale(1, 1, 1.3);
    body.add(plane(122, 58, 5).move(0, -5, 0).both());
    body.add(cauldron(11, 8, 3, 8).move(0, 29, 26).passable());
    body.trim(plane(34, 30, 2).turn('z', 72).move(20, 14, -50).both());
    body.trim(barrel({0, -10, 50}, {0, -12, 80}, 2));
    for (const double z : {-26, 0, 26}) // bomb bays
        body.add(bell(8, 8).move(14, -19, z).both().passable());
    return body.add(engine(6, 34).move(74, -11, 0).both().passable());
}

constexpr Vec kBomberEngine = {120.5, -9.6, 2.2}, kBomberMuzzle = {0, -30, 30},
              kBomberNozzle = {120.5, -9.6, -31};

Kind bomber() {
    const auto [x, y, z] = kBomberEngine;
    return ship(bomber_body().add(engine(13, 66, 10).move(x, y, z).both()), 2000, kBomberMuzzle,
                kBomberNozzle);
}

Kind vorx_carrier() {
    const auto [x, y, z] = kBomberEngine;
    Kind kind = ship(bomber_body(), 2000, kBomberMuzzle, kBomberNozzle);
    for (const double side : {-1, 1}) {
        kind.parts.push_back(ship(engine(13, 66, 10), 1000, {}, {}));
        kind.parts.back().seat = {side * x, y, z};
    }
    return kind;
}

Kind rotor() {
    Body body = cauldron(3.8, 3, 1.5, 8);
    body.add(bell(3, 4).move(0, -1, 0)).trim(limb({0, 2.8, 0}, {0, 4.6, 0}, .5, .4, kB));
    body.trim(lathe({{0, 4.3}, {9, 4.45}, {0, 4.6}}, 12, {faint(kB, .3)}));
    body.trim(barrel({3.6, -1, -1}, {3.6, -1.2, 4.6}, .5).both());
    return aircraft(body, 10, {0, -1.2, 4.6}, {0, -5, 0});
}

Kind scout() {
    Body body = engine(1.7, 9);
    body.add(plane(12, 3.6, .4).both()).add(cauldron(5.5, 1.4, 1.2, 10).move(0, 3.2, -.5));
    return aircraft(body, 10, {}, {0, 0, -4.5});
}

Kind tank_base() {
    Body body;
    body.add(track(2.8, 3, 11, kB).move(4, 0, 0).both());
    body.add(lathe({{kR, {{3.6, 1}, {4.6, 2.6}}}, {kB, {{4.6, 4.2}, {3.8, 4.6}}}}, 10));
    body.trim(block({2.4, 3, -4.6}, {5.6, 3.5, 4.6}, kO).both())
        .trim(barrel({1.5, 3.3, 4}, {1.5, 3.3, 8}, .35).both());
    return vehicle(body, 50, {0, 3.3, 8});
}

Kind tank_top() {
    Body body = cauldron(4.2, 3.4, 1, 10);
    body.trim(plane(7, 3, .3).both()).trim(barrel({0, 1.2, 3}, {0, 1.4, 9.5}, .5));
    return aircraft(body.move(0, 5.4, 0), 10, {0, 6.8, 9.5}, {0, 5, -4});
}

Kind great_aircraft() {
    Body body = cauldron(34, 22, 13, 14);
    for (const int side : {45, 135, 225, 315}) {
        Body leg = bell(12, 24).move(0, 0, 47);
        leg.trim(dome(9, 7, 8, 2, kO).move(0, -2, 47))
            .trim(limb({0, 0, 30}, {0, -1, 44}, 4.5, 3.5, kB, 0, 6));
        body.add(leg.turn('y', side));
    }
    // It breaks up: the hull lies open, with its engines about it.
    const Solid shell = body.pieces[0].solid;
    const Solid lid = shell.torn({0, 9, 0}, unit({-.2, -1, .1}), 7, kB).move(0, -9, 0);
    Body remains;
    remains.trim(shell.torn({0, 7, 0}, unit({.4, 1, .7}), 7, kB).turn('x', 9));
    remains.trim(lid.turn('x', 152).turn('y', 70).move(-62, 4, 20));
    const Body fallen = bell(12, 24).move(0, 12, 0);
    remains.add(fallen.turn('x', 84).turn('y', 35).move(48, 1, 40));
    remains.add(fallen.turn('x', 96).turn('y', 200).move(-26, 1, 62));
    remains.add(fallen.turn('z', 160).move(54, -3, -26));
    const Turret chin = {{0, -11, 19},
                         cauldron(7, 2, 6, 8).passable(),
                         barrel({0, -2.5, 3}, {0, -2.5, 22}, 2),
                         {0, -2.5, 0},
                         {0, -2.5, 22},
                         {0, kAllRound, 60}};
    return armed(body, {chin}, [&](const Body &whole) {
        Kind kind = ship(whole, 12000, {}, {});
        kind.states[1] = burnt(remains);
        kind.nozzles = {{33, -24, 33}, {33, -24, -33}}; // in its bells
        return kind;
    });
}

Kind small_aircraft() {
    const Turret top = {{0, 24, 0},
                        cauldron(9, 6.5, 3, 10).trim(plane(15, 6, .7).both()),
                        barrel({2.6, 2, 6}, {2.6, 2, 18}, .8).both(),
                        {0, 2, 4},
                        {2.6, 2, 18},
                        {0, kAllRound, 30}};
    return armed({}, {top}, [](const Body &whole) { return aircraft(whole, 300, {}, {0, 24, -9}); });
}

Kind landship() {
    Body body; // Its deck leaves room for a machine beside the great dome.
    body.add(lathe({{kB, {{22, 4}}}, {kR, {{29, 11}, {30, 21}}}, {kO, {{27, 23}, {0, 23}}}}, 12)
                 .scale(1.15, 1, 2.5));
    for (const double z : {-46, 0, 46}) {
        body.trim(track(11, 12, 40, kB).move(30, 0, z).both())
            .trim(block({23, 12, z - 18}, {37, 14, z + 18}, kO).both());
        for (const double wheel : {-12, -4, 4, 12})
            body.trim(limb({35, 5, z + wheel}, {36.4, 5, z + wheel}, 3.2, 2.6, kR, 0, 8).both());
    }
    body.add(block({-35, 0, -64}, {35, 12, 64}, kB).scale(.97, .97, .97));
    std::vector<Turret> turrets;
    for (const double z : {44, -44}) // The great dome stands between them.
        turrets.push_back({{0, 26, z},
                           cauldron(17, 13, 4, 10),
                           barrel({5, 5, 12}, {5, 6, 42}, 1.5).both(),
                           {0, 5, 8},
                           {5, 6, 42},
                           {z > 0 ? 0. : 180., 125, 30}});
    body.add(cauldron(25, 21, 14, 12).move(0, 37, 0)).add(cauldron(7, 2.2, 2, 8).move(0, 57.6, 3).passable());
    body.trim(lathe({{kR, {{3.4, 40}}}, {kB, {{3, 66}, {3.6, 66}, {3.6, 69}}}}, 8).move(11, 0, -17).both());
    return armed(body, turrets, [](const Body &whole) {
        Kind kind{kDrives, {whole, burnt(whole).scale(1, .85, 1)}, {10000}};
        kind.nozzles = {{11, 69, -17}}; // its chimneys
        return kind;
    });
}

static Kind battery(double r, double reach, int hit_points) {
    Body body;
    body.add(lathe({{1.5 * r, -3}, {1.15 * r, .5 * r}}, 10, {kB}));
    const Vec trunnion = {0, .3 * r, .3 * r}, muzzle = {0, .3 * r + reach * .04, reach};
    const Body dome = cauldron(r, .85 * r, .3 * r, 10);
    Kind kind = armed_vehicle(
        body, {{0, .8 * r, 0}, dome, barrel(trunnion, muzzle, r * .13), trunnion, muzzle, {0, kAllRound, 45}},
        hit_points);
    // Its dome is blown off, and crushed. Whoever has struck it down stands where it was, and what is left
    // there is lower than his knees.
    Body remains = Body().add(lathe({{1.5 * r, -3}, {1.3 * r, .12 * r}}, 10, {kB}));
    remains.add(dome.turn('x', -118).turn('y', 25).scale(1, .5, 1).move(.3 * r, .15 * r, -1.6 * r));
    remains.trim(barrel({-1.3 * r, .2 * r, .3 * r}, {1.2 * r, .24 * r, .9 * r}, r * .13));
    kind.states[1] = burnt(remains).passable();
    return kind;
}

Kind coast_gun() {
    return battery(9, 22, 250);
}

Kind beam_gun() {
    return battery(8, 29, 150);
}

// ---- QUIR ----

constexpr Colour kL = kQuirLight, kD = kQuirDark, kJ = kQuirJoint;

// Pointed in front, widest at a third of its height, where light and dark meet.
static Body wedge(double wide, double from, double to, double long_) {
    const double x = wide / 2, z = long_ / 2, waist = from + (to - from) * .4;
    const auto ring = [&](double y, double k) {
        return Ring{{-x * k, y, .3 * z * k},
                    {0, y, z * k},
                    {x * k, y, .3 * z * k},
                    {x * k, y, -z * k},
                    {-x * k, y, -z * k}};
    };
    Body body;
    return body.add(loft({ring(from, .85), ring(waist, 1), ring(to, .6)}, {kD, kL}));
}

static Solid wheels(double half_wide, double r, const std::vector<double> &axles) {
    Solid all;
    for (const double z : axles)
        all.add(limb({-half_wide, r, z}, {half_wide, r, z}, r, r, {0x33383C}, 0, 6));
    return all;
}

static Solid rack(double wide, double long_) {
    return block({-wide / 2, 0, -long_ / 2}, {wide / 2, wide * .45, long_ / 2}, kL)
        .add(block({-wide * .4, wide * .08, long_ / 2}, {wide * .4, wide * .37, long_ / 2 + .3}, kJ))
        .turn('x', -22);
}

Kind quir_carrier() {
    Body body;
    body.add(carrier());
    for (double z = -52; z < 30; z += 7) // portholes
        body.trim(block({17.4, 3, z}, {18.9, 4.6, z + 3}, kQuirLamp).lamp().both());
    // What is as small as a man or a machine tells its size: more decks, frames, a gate and aerials.
    for (double z = -42; z < 8; z += 7)
        body.trim(block({38.6, -6.6, z}, {39.6, -5.4, z + 2.4}, kQuirLamp).lamp().both());
    for (const double z : {-54, -34, -14, 6, 26})
        body.trim(limb({20, 0, z}, {7, -22, z * .7}, .7, .6, kJ, 0, 3)
                      .add(limb({20, 0, z}, {14, 13, z * .88}, .5, .4, kD, 0, 3))
                      .both());
    body.trim(block({-5, -22.8, -16}, {5, -21.8, 14}, kJ))
        .trim(block({5.2, -22.6, -16}, {5.9, -21.8, 14}, kQuirLamp).lamp().both());
    body.trim(limb({0, 34, -35}, {0, 50, -37}, .6, .15, kJ, 0, 3))
        .trim(limb({-6, 43, -36}, {6, 43, -36}, .3, .3, kJ, 0, 3));
    for (const Vec at : Ring{{8, 0, -63}, {30, -8, -46}}) {
        body.trim(lying(lathe({{6, -6}, {4.6, 3}}, 4, {kJ})).move(at).both());
        body.trim(lying(lathe({{0, -8}, {4.6, -6}}, 4, {kQuirLamp})).move(at).lamp().both());
    }
    return ship(body, 3000, {0, 22, 51}, {8, 0, -70});
}

Kind jet() {
    return ship(Body().add(trim_jet()), 300, {0, 0, 8}, {0, 0, -5});
}

Kind wing() {
    return ship(Body().add(q_wing()), 500, {0, 0, 7}, {0, 0, -5});
}

// Missiles steer by themselves, so a rack keeps its slope.
static Turret launcher(Vec seat, double wide, double long_) {
    const Body pivot = Body().trim(limb({0, -.5 * wide, 0}, {0, .1 * wide, 0}, .25 * wide, .2 * wide, kJ));
    return {seat, pivot, rack(wide, long_), {}, {0, .35 * long_, .5 * long_}, {0, kAllRound, 0}};
}

Kind rack_car() {
    return armed_vehicle(wedge(3.8, .7, 2.7, 9).trim(wheels(2.1, .8, {-2.8, -1, 1.6})),
                         launcher({0, 3.2, -1.2}, 2.6, 4), 10);
}

Kind gun_car() {
    const Vec trunnion = {0, .7, .6}, muzzle = {0, 1, 6.4};
    return armed_vehicle(wedge(3.8, .7, 2.5, 8.4).trim(wheels(2.1, .8, {-2.6, 1.4})),
                         {{0, 2.4, -.8},
                          wedge(2.4, 0, 1.3, 3.6),
                          limb(trunnion, muzzle, .3, .2, kJ),
                          trunnion,
                          muzzle,
                          {0, kAllRound, 50}},
                         10);
}

Kind quir_tank() {
    const Vec trunnion = {0, 1.1, 1.4}, muzzle = {0, 1.4, 10.5};
    return armed_vehicle(wedge(6.4, .8, 3.2, 12).add(track(1.6, 2, 10, kJ).move(3, 0, -.6).both()),
                         {{0, 3, -1},
                          wedge(4.2, 0, 2, 6),
                          limb(trunnion, muzzle, .45, .3, kJ),
                          trunnion,
                          muzzle,
                          {0, kAllRound, 35}},
                         50);
}

// It glides on a cushion of air, up a beach as well, with the infantry behind the ramp in its bow.
Kind missile_boat() {
    constexpr double kHalfWide = 5.2, kHalfLong = 14;
    constexpr Colour kRubber = {0x33383C};
    const auto ring = [](double y, double k) {
        const double x = kHalfWide * k, z = kHalfLong - kHalfWide * (1 - k);
        return Ring{{-x, y, z - 5}, {-.6 * x, y, z}, {.6 * x, y, z}, {x, y, z - 5}, {x, y, -z}, {-x, y, -z}};
    };
    Body body;
    body.trim(loft({ring(0, .9), ring(1.2, 1.08), ring(2.4, .98)}, {kRubber})); // Shots go through it.
    body.add(loft({ring(2.4, .92), ring(3.2, 1), ring(4.4, .9)}, {kD, kL}));
    body.trim(block({-2.6, 2.6, 13}, {2.6, 5.2, 13.8}, kD).add(block({-2.1, 2.9, 13.8}, {2.1, 4.9, 14}, kJ)));
    body.add(wedge(5.4, 4.2, 7.4, 8).move(0, 0, 3)).trim(limb({0, 7, 2}, {0, 12, 1.4}, .3, .1, kJ));
    Body fan;
    fan.trim(lying(lathe({{kD, {{2.5, -.9}}}, {kL, {{2.5, .9}}}}, 10)));
    for (const double z : {-1, 1})
        fan.trim(
            block({-2.1, -.3, z}, {2.1, .3, z + .1}, kJ).add(block({-.3, -2.1, z}, {.3, 2.1, z + .1}, kJ)));
    body.add(fan.move(2.6, 6.6, -12).both());
    return armed_vehicle(body, launcher({0, 5, -5}, 4, 6), 10);
}

Kind post_gun() {
    const Vec muzzle = {1.4, 3, 15};
    return armed_vehicle(Body().add(spindle({5, 5, 5}, {{-2, 1.2}, {3, .55}, {8.4, .4}}, kD)),
                         {{0, 8, 0},
                          wedge(8, 0, 5, 13),
                          limb({1.4, 2.6, 2}, muzzle, .55, .35, kJ).both(),
                          {0, 2.6, 2},
                          muzzle,
                          {0, kAllRound, 50}},
                         10);
}

// ---- civilians ----

static Kind traffic(const Body &body) {
    Kind kind = vehicle(body, 1);
    kind.seen_to = kTrafficSeenTo;
    return kind;
}

// With windows all round.
static Solid cabin(double wide, double from, double to, double back, double front, Colour colour) {
    const auto ring = [&](double y, double in) {
        const double x = wide / 2 - in * .4;
        return Ring{{-x, y, front - in}, {x, y, front - in}, {x, y, back + in}, {-x, y, back + in}};
    };
    const double waist = from + (to - from) * .55;
    return loft({ring(from, 0), ring(waist, 0), ring(to - .15, .4), ring(to, .5)}, {colour, kDark, colour});
}

Kind car(Colour colour) {
    Body body;
    body.add(cabin(2.2, .4, 2, -2.2, 1, colour)).add(block({-1.05, .4, 1}, {1.05, 1.2, 2.5}, colour));
    return traffic(body.trim(wheels(1.2, .45, {-1.4, 1.5})));
}

Kind bus() {
    return traffic(Body().add(cabin(2.9, .5, 3.6, -6, 6, kConcrete)).trim(wheels(1.55, .6, {-3.6, 3.8})));
}

static Body chassis() {
    return Body().add(cabin(2.8, .7, 3.3, 2.2, 4.8, kConcrete)).trim(wheels(1.5, .65, {-3.4, -1.9, 3.4}));
}

Kind lorry(Colour load) {
    return traffic(chassis().add(block({-1.5, 1.2, -4.8}, {1.5, 4, 2}, load)));
}

Kind tanker() {
    return traffic(chassis().add(limb({0, 2.5, -5}, {0, 2.5, 2}, 1.5, 1.5, {0xB4B9B6}, .5, 8)));
}

Kind digger() {
    Body body;
    body.add(cabin(3, 1.2, 3.8, -2.4, 1.2, kConcrete)).add(track(1, 1.2, 5.4, kDark).move(1.4, 0, 0).both());
    body.trim(
        limb({0, 2, 1}, {0, 6, 4.4}, .5, .4, kSteel).add(limb({0, 6, 4.4}, {0, 2, 6.6}, .4, .3, kSteel)));
    return traffic(body.trim(block({-.8, 1, 5.4}, {.8, 2.1, 7}, kDark)));
}

Kind bike() {
    Body body;
    body.add(block({-.3, .4, -1}, {.3, 1.1, 1}, kSteel)).add(block({-.35, 1.1, -.4}, {.35, 2.1, .1}, kDark));
    return traffic(body.trim(wheels(.15, .45, {-.9, .9})));
}

Kind balloon() {
    Body body;
    body.add(
        lying(lathe({{0, -16}, {4, -10}, {6, 0}, {5, 9}, {0, 14}}, 8, {{0xB4B9B6}, kConcrete, {0xB4B9B6}})));
    for (const int side : {0, 120, 240})
        body.trim(hull({{0, 0, -8}, {.4, 0, -14}, {-.4, 0, -14}, {0, 7, -16}}, kSteel).turn('z', side));
    return ship(body.trim(block({-1, -7.6, -2}, {1, -5.6, 3}, kDark)), 1, {}, {});
}

Kind person() {
    constexpr int kSteps = 6;
    Kind kind = {kWalks, {}, {}, 2500};
    for (int step = 0; step < kSteps; step++) {
        const double stride = .45 * std::sin(2 * M_PI * step / kSteps);
        Body &body = kind.states.emplace_back();
        body.trim(limb({0, .9, 0}, {0, 1.6, 0}, .26, .32, kConcrete, .5));
        body.trim(limb({0, 1.62, 0}, {0, 1.92, 0}, .16, .14, {0xB9AFA2}, .5));
        for (const double side : {-1, 1})
            body.trim(limb({side * .14, 0, side * stride}, {side * .12, .95, 0}, .1, .15, kDark, 0, 3));
    }
    return kind;
}

} // namespace kit
