// The buildings that missions are about, and the works under the mountain. What belongs to a side wears its
// colours, so that it is seen to be more than scenery.
#include "disc/field/kit.h"
#include <cmath>

namespace kit {

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;

Kind jammer() {
    Body body;
    body.add(lathe(
        {{kR, {{9, 0}, {7.6, 5}}}, {kB, {{7, 5.4}, {7, 7}}}, {kO, {{7.8, 7}, {6.2, 10.4}, {2, 12.4}}}}, 10));
    body.add(limb({0, 12, 0}, {0, 34, 0}, 1.5, .9, kB, 0, 6));
    body.trim(furnace_glow(7, 10, 5.9, 6.5));
    const Solid dish = lathe({{kR, {{0, 0}, {4, 1.2}}}, {kO, {{6, 3.4}, {0, 1.6}}}}, 10)
                           .add(limb({0, 1.6, 0}, {0, 6, 0}, .4, .2, kB, 0, 3));
    for (int i = 0; i < 3; i++)
        body.trim(dish.turn('x', 75).move(0, 20 + 6 * i, 1).turn('y', 120 * i));
    body.trim(ball(1.6, kVorxLamp).move(0, 36, 0).lamp());
    return {kBursts, {body, burnt(rubble(body))}, {40}};
}

// Half an ellipse across x, from `z0` to `z1`, in slabs; a battered one lacks those marked in `gaps`.
static Body vault(double half, double high, double thick, double z0, double z1, Colour colour,
                  uint32_t gaps = 0) {
    constexpr int kSlabs = 8;
    const auto at = [&](int i, double out, double z) {
        const double a = M_PI * i / kSlabs;
        return Vec{(half + out) * std::cos(a), (high + out) * std::sin(a), z};
    };
    Body body;
    for (int i = 0; i < kSlabs; i++)
        if (!(gaps >> i & 1))
            body.add(hull({at(i, 0, z0), at(i, thick, z0), at(i + 1, 0, z0), at(i + 1, thick, z0),
                           at(i, 0, z1), at(i, thick, z1), at(i + 1, 0, z1), at(i + 1, thick, z1)},
                          colour));
    return body;
}

// The carrier hangs 50 m ahead of its origin, with its fin 97 m up.
Kind hangar(const Style &style) {
    constexpr double kHalf = 68, kHigh = 102, kBack = -34, kMiddle = 52, kFront = 138;
    const auto built = [&](uint32_t gaps) {
        Body body = vault(kHalf, kHigh, 4, kBack, kMiddle, style.wall[1]);
        body.add(vault(kHalf, kHigh, 4, kMiddle, kFront, style.wall[1], gaps));
        Ring back;
        for (int i = 0; i <= 8; i++)
            for (const double z : {kBack - 3, kBack})
                back.push_back(
                    {(kHalf + 4) * std::cos(M_PI * i / 8), (kHigh + 4) * std::sin(M_PI * i / 8), z});
        body.add(hull(back, style.wall[0]), kSheeting);
        for (double z = kBack; z <= kFront; z += 43) {
            body.add(vault(kHalf - 3, kHigh - 3, 11, z - 2, z + 2, kQuirDark).passable());
            body.trim(block({kHalf - 14, 34, z - 2.5}, {kHalf - 10, 37, z + 3}, kQuirLamp).lamp().both());
        }
        return body;
    };
    const Body whole = built(0);
    return {kCollapses, {whole, built(0b00110100), burnt(rubble(whole))}, {3000, 3000}};
}

// Its dome burns out before it falls.
Kind fort(const Style &style) {
    Body walls, works;
    walls.add(lathe({{62, 0}, {55, 6 * kStorey}}, 14, {style.wall[0]}), kMasonry);
    works.add(lathe({{kR, {{42, 22}}},
                     {kB, {{40, 36}, {38, 36}, {38, 40}}},
                     {kO, {{41, 40}, {34, 53}, {19, 62}, {0, 65}}}},
                    14));
    works.trim(furnace_glow(38, 14, 37.4, 38.4));
    works.trim(limb({0, 64, 0}, {0, 92, 0}, 1.6, .5, kB)).trim(ball(2, kVorxLamp).move(0, 92, 0).lamp());
    for (const int side : {45, 135, 225, 315}) {
        Body bastion;
        bastion.add(lathe({{15, 0}, {13, 7 * kStorey}}, 8, {style.wall[1]}), kMasonry);
        bastion.trim(dome(10, 7, 8, 2, kO).move(0, 7 * kStorey, 0));
        // A plainer one within bears whoever lands there: the mesh has no room for all its corners.
        bastion.add(dome(9.2, 6.6, 6, 2, kO).move(0, 7 * kStorey, 0));
        bastion.trim(limb({0, 29, 6}, {0, 32, 22}, 1.2, .9, kB, 0, 5));
        walls.add(bastion.move(0, 0, 60).turn('y', side));
    }
    walls.add(block({-10, 0, 52}, {10, 19, 62.5}, kB));
    const Body whole = Body(walls).add(works);
    return {kCollapses, {whole, Body(walls).add(burnt(works)), rubble(whole)}, {2500, 2500}};
}

Kind store(const Style &style) {
    Body body;
    body.add(lathe({{21, 0}, {19, 3 * kStorey}}, 10, {style.wall[0]}), kMasonry);
    body.add(lathe({{kR, {{17, 11}}}, {kO, {{17, 15}, {13, 22}, {6, 25.5}, {0, 26}}}}, 10));
    body.trim(block({-5, 0, 16}, {5, 9, 21.5}, kB));
    return {kBursts, {body, burnt(rubble(body))}, {300}};
}

// A chamber along z, from the water's level up, with the towers on the side of the town.
Kind lock(const Style &style) {
    constexpr double kHalf = 62, kLong = 112, kBed = -15, kTop = 6 * kStorey, kTower = 18 * kStorey;
    Body walls;
    walls.add(block({kHalf - 7, kBed, -kLong}, {kHalf + 7, kTop, kLong}, style.wall[1]), kMasonry);
    for (const double z : {-kLong + 6, kLong - 6}) // the gates meet at an angle
        walls.add(block({0, kBed, -2}, {kHalf, kTop - 3, 2}, kQuirDark).turn('y', -12).move(0, 0, z - 12),
                  kSheeting);
    Body body = walls.both();
    for (const double z : {-32, 32}) {
        Body tower;
        tower.add(block({-11, kBed, -11}, {11, kTower, 11}, style.wall[1]), kMasonry);
        tower.add(lathe({{19, kTower}, {0, kTower + 26}}, 4, {kQuirLight}));
        tower.trim(block({-11.6, kTower - 9, -11.6}, {11.6, kTower - 6, 11.6}, kQuirLamp).lamp());
        body.add(tower.move(kHalf + 4, 0, z));
    }
    // The gatehouses stand between a raider and the lock's middle, where the carrier would hide it.
    body.add(block({kHalf - 2, kTop, -21}, {kHalf + 10, 48 + 2 * kStorey, 21}, style.wall[0]).both(),
             kWindows);
    body.trim(block({kHalf + 6, 0, -21}, {kHalf + 9, kTop - 2, 21}, kQuirDark), kSheeting);
    return {kCollapses, {body, burnt(body).scale(1, .35, 1)}, {8000}};
}

Kind mast() {
    Body body;
    body.add(spindle({6, 6, 6}, {{0, 1}, {8, .8}, {44, .5}}, kQuirDark));
    body.add(spindle({6, 6, 6}, {{44, .5}, {52, .9}, {90, .04}}, kQuirLight));
    for (const double y : {56, 66})
        for (const int side : {0, 90})
            body.trim(limb({0, y, 0}, {40 - .45 * y, y + 2, 0}, 1.2, .2, kQuirLight).both().turn('y', side));
    body.trim(spindle({3.8, 3.8, 3.8}, {{39, 1}, {42, 1}}, kQuirLamp).lamp());
    const Body stump = Body().add(spindle({6, 6, 6}, {{0, 1}, {3, .6}}, kQuirDark));
    // Machines wade through what has come down.
    const Body fallen = burnt(body).passable().turn('x', 88).scale(1.2, .3, 1).move(0, .5, 4);
    return {kTopples, {body, burnt(stump).add(fallen)}, {4000}};
}

Kind pillar(const Style &style, double high) {
    Body body;
    body.add(lathe({{26, 0}, {22, 4 * kStorey}}, 8, {style.wall[0]}), kMasonry);
    body.add(
        lathe({{16, 15}, {13, high * .45}, {16, high * .8}, {40, high}}, 8, {style.rock[1], style.rock[0]}));
    return fixture(body.trim(lathe({{16.4, 26}, {16.2, 29}}, 8, {kLamp}).lamp()));
}

Kind rib(const Style &style, double wide, double high) {
    const double x = wide / 2;
    Body half;
    half.add(block({x, 0, -3}, {x + 8, high * .7, 3}, style.wall[0]), kMasonry);
    half.trim(limb({x + 4, high * .7 - 2, 0}, {x * .5, high, 0}, 4.6, 4, style.wall[1], .5));
    half.trim(limb({x * .5 + 2, high, 0}, {0, high, 0}, 4, 4, style.wall[1], .5));
    half.trim(block({x - 1, 14, -1.6}, {x, 24, 1.6}, kLamp).lamp());
    half.trim(block({x * .1, high - 4.4, -1.6}, {x * .3, high - 2.6, 1.6}, kLamp).lamp());
    return fixture(half.both());
}

Kind bulkhead(double wide, double high) {
    constexpr double kThick = 2.5, kBeam = 5;
    const double x = wide / 2, leaf = x - .6;
    Body half;
    half.add(block({.6, 0, -kThick}, {x, high, kThick}, kR), kSheeting);
    for (const double z : {-kThick - 1, kThick + 1}) { // both faces have beams and lamps
        for (const double y : {0., high * .36, high * .72})
            half.trim(block({.6, y, z - 1}, {x, y + kBeam, z + 1}, kB));
        half.trim(
            block({leaf * .3, high * .2, z - 1.2}, {leaf * .7, high * .2 + 2, z + 1.2}, kVorxLamp).lamp());
        // It covers the ends of leaf and beams, so that none of them lies in its own plane.
        half.trim(block({.3, 0, z - 1.2}, {1.6, high + .3, z + 1.2}, kVorxLamp).lamp());
    }
    Body whole = half.both();
    // No shot or look passes the seam.
    whole.add(block({-.6, 0, .6 - kThick}, {.6, high, kThick - .6}, kDark));
    return building(whole, 900);
}

Kind turbine(const Style &style) {
    Body body;
    body.add(block({-13, 0, -24}, {13, 2 * kStorey, 24}, style.wall[0]), kSheeting);
    const Solid drum = lathe({{style.roof[1], {{5, -27}, {13, -21}}},
                              {kDark, {{13, -8}}},
                              {style.roof[1], {{13, -4}}},
                              {kDark, {{13, 8}}},
                              {style.roof[1], {{13, 12}, {13, 21}, {5, 27}}}},
                             10);
    body.add(drum.turn('x', 90).move(0, 18, 0));
    body.trim(limb({0, 28, -14}, {0, 52, -14}, 3, 3, kSteel, 0, 6));
    body.trim(lathe({{3.6, 0}, {3.6, 55.4}}, 8, {kQuirLamp}).turn('x', 90).move(0, 18, -27.7).lamp());
    return {kBursts, {body, burnt(rubble(body))}, {200}};
}

} // namespace kit
