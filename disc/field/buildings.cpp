// Houses, halls, and the smaller things of towns and yards.
#include "disc/field/kit.h"
#include <cmath>

namespace kit {

constexpr double kEaves = .8;
constexpr int kSmallThings = 4500, kTallThings = 6500; // how far they are seen

static Colour between(const Colour (&two)[2], Dice &dice) {
    return mix(two[0], two[1], dice());
}

// Around the origin, between two heights.
static Solid cuboid(double wide, double deep, double from, double to, Colour colour) {
    return block({-wide / 2, from, -deep / 2}, {wide / 2, to, deep / 2}, colour);
}

// An outline in x and y, drawn out along z. It runs counter-clockwise as seen from the front.
static Solid extruded(const Points &outline, double deep, Colour colour) {
    std::vector<Ring> rings(2);
    for (const Point p : outline) {
        rings[0].push_back({p.x, p.y, -deep / 2});
        rings[1].push_back({p.x, p.y, deep / 2});
    }
    return loft(rings, {colour});
}

// Its ridge lies along z, and its gables are the wall's.
static Solid roof(double wide, double deep, double from, double pitch, Colour tiles, Colour gables) {
    const double x = wide / 2 + kEaves;
    Solid solid = extruded({{-x, from}, {x, from}, {0, from + pitch * x}}, deep + kEaves, tiles);
    for (Face &face : solid.faces)
        if (std::abs(face.normal().z) > .9)
            face.colour = mix(gables, tiles, .25);
    return solid;
}

static Body pitched(const Style &style, Dice &dice, double wide, double deep, int storeys, double pitch) {
    const Colour walls = between(style.wall, dice), tiles = between(style.roof, dice);
    const double top = storeys * kStorey, ridge = top + pitch * (wide / 2 + kEaves);
    Body body;
    body.add(cuboid(wide, deep, 0, top, walls), kWindows).add(roof(wide, deep, top, pitch, tiles, walls));
    return body.trim(
        cuboid(1.5, 2, top + 1, ridge + 1, mix(walls, kDark, .3)).move(wide * .14, 0, deep * dice(-.3, .3)));
}

static int hit_points(double wide, double deep, double high) {
    return 10 + int(wide * deep * high / 150);
}

Kind house(const Style &style, Dice &dice, double wide, double deep, int storeys) {
    Body body = pitched(style, dice, deep, wide, storeys, .62).turn('y', 90);
    if (storeys > 1 && dice() < .6) // a wing at the back
        body.add(pitched(style, dice, deep * .7, deep, storeys - 1, .62).move(wide * .22, 0, -deep * .8));
    return building(body, hit_points(wide, deep, storeys * kStorey));
}

Kind gabled_house(const Style &style, Dice &dice, double wide, double deep, int storeys) {
    return building(pitched(style, dice, wide, deep, storeys, dice(1, 1.45)),
                    hit_points(wide, deep, storeys * kStorey));
}

// What stands on a flat roof: a tank, a mast or a sign, which give a row of blocks different heads.
static Body on_roof(const Style &style, Dice &dice, double wide, double deep, double top) {
    Body body;
    const double x = wide * dice(.12, .26) * (dice() < .5 ? -1 : 1), z = deep * dice(-.2, .2);
    switch (dice.below(4)) {
    case 0:
        body.trim(lathe({{2.4, 1.6}, {2.6, 5.4}, {0, 6.8}}, 6, {style.roof[1], style.roof[0]}));
        body.trim(cuboid(3, 3, 0, 1.6, kDark));
        break;
    case 1:
        body.trim(limb({}, {0, 13, 0}, .4, .15, kSteel, 0, 3));
        body.trim(limb({-2.2, 8, 0}, {2.2, 8, 0}, .2, .2, kSteel, 0, 3));
        break;
    case 2:
        body.trim(cuboid(wide * .4, .8, 1.5, 6, mix(style.roof[0], kConcrete, .4)));
        break;
    }
    return body.move(x, top, z);
}

Kind tower_block(const Style &style, Dice &dice, double wide, double deep, int storeys) {
    const Colour walls = between(style.wall, dice), edge = between(style.roof, dice);
    const Pattern pattern = dice() < .45 ? kRibbons : kWindows;
    const int lower = storeys > 7 ? storeys - 2 - dice.below(3) : storeys; // tall ones step back
    const double shoulder = lower * kStorey, top = storeys * kStorey;
    Body body;
    // Shops below, which say how high a storey is to whoever stands before them.
    body.add(cuboid(wide, deep, 0, kStorey, mix(walls, edge, .55)), kArcades);
    body.add(cuboid(wide, deep, kStorey, shoulder, walls), pattern);
    body.trim(cuboid(wide + 2, deep + 2, kStorey - .3, kStorey + .3, edge));
    body.trim(cuboid(wide + 1.4, deep + 1.4, shoulder, shoulder + .9, edge));
    if (lower < storeys) {
        body.add(cuboid(wide * .68, deep * .68, shoulder, top, walls), pattern);
        body.trim(cuboid(wide * .68 + 1, deep * .68 + 1, top, top + .9, edge));
    }
    body.trim(cuboid(5, 6, top + .9, top + 3.8, walls).move(wide * dice(-.15, .15), 0, deep * .1));
    Dice roof(uint32_t(97 * wide + 13 * deep + storeys)); // so that it changes nothing else
    const double across = lower < storeys ? .68 : 1;
    body.add(on_roof(style, roof, wide * across, deep * across, top + .9));
    return building(body, hit_points(wide, deep, top));
}

Kind barn(const Style &style, Dice &dice, double wide, double deep) {
    const Colour walls = mix(between(style.wall, dice), kBark, .3);
    Body body;
    body.add(cuboid(wide, deep, 0, 2 * kStorey, walls), kSheeting);
    body.add(roof(wide, deep, 2 * kStorey, .8, between(style.roof, dice), walls));
    return building(body.trim(cuboid(6, 1.6, 0, 6, kDark).move(0, 0, deep / 2)), 30);
}

Kind shed(const Style &style, double wide, double deep) {
    const double top = 2 * kStorey;
    Points vault;
    for (int i = 0; i <= 5; i++)
        vault.push_back(
            {(wide / 2 + .5) * std::cos(i * M_PI / 5), top + wide * .24 * std::sin(i * M_PI / 5)});
    Body body;
    body.add(cuboid(wide, deep, 0, top, style.wall[0]), kSheeting)
        .add(extruded(vault, deep + 1, style.roof[1]));
    body.trim(cuboid(wide * .5, 1.6, 0, top - 1, kDark).move(0, 0, deep / 2));
    body.trim(cuboid(wide * .3, 2.4, top - .6, top + .4, kLamp).move(0, 0, deep / 2).lamp());
    return building(body, hit_points(wide, deep, top));
}

Kind works_hall(const Style &style, double wide, double deep, double high) {
    Body body;
    body.add(cuboid(wide, deep, 0, high, style.wall[0]), kSheeting);
    const int teeth = int(wide / 16);
    const double tooth = wide / teeth;
    for (int i = 0; i < teeth; i++) {
        const double x = i * tooth - wide / 2;
        Solid saw = extruded({{x, high}, {x + tooth, high}, {x + tooth, high + 7}}, deep, style.roof[1]);
        for (Face &face : saw.faces)
            if (face.normal().x > .9)
                face.colour = kDark;
        body.add(saw);
    }
    for (const double z : {-deep / 2, deep / 2})
        body.trim(cuboid(wide * .3, 2, 0, high * .7, kDark).move(0, 0, z));
    return building(body, hit_points(wide, deep, high) / 2);
}

Kind town_hall(const Style &style) {
    constexpr double kTower = 11 * kStorey;
    Body body;
    body.add(cuboid(22, 44, 0, 3 * kStorey, style.wall[1]).turn('y', 90), kArcades);
    body.add(roof(22, 44, 3 * kStorey, 1, style.roof[0], style.wall[1]).turn('y', 90));
    Body tower;
    tower.add(cuboid(11, 11, 0, kTower, style.wall[1]), kMasonry);
    tower.add(cuboid(9.5, 9.5, kTower, kTower + 3 * kStorey, style.wall[1]), kArcades);
    tower.add(lathe({{8.6, kTower + 3 * kStorey}, {3.4, kTower + 17}, {0, kTower + 34}}, 4, {style.roof[0]}));
    for (const int side : {0, 90, 180, 270}) { // clocks
        const Solid dial = lathe({{3.2, 0}, {3.2, 1}}, 10, {mix(style.wall[1], kWhite, .6)})
                               .add(block({-.3, 1, -2.6}, {.3, 1.6, .3}, kDark))
                               .add(block({-.3, 1, -.3}, {1.8, 1.6, .3}, kDark));
        tower.trim(dial.turn('x', 90).move(0, kTower - 5, 5.4).turn('y', side));
    }
    return building(body.add(tower.move(0, 0, 12)), 300);
}

Kind water_tower(const Style &style) {
    const Colour wall = style.wall[1];
    Body body;
    body.add(lathe({{3.4, 0}, {2.4, 34}, {9, 40}, {9, 47}, {9.6, 47}, {0, 51.5}}, 10,
                   {wall, style.wall[0], wall, kDark, style.roof[0]}));
    return building(body, 80);
}

Kind silo(const Style &style, int bins) {
    const double r = bins == 1 ? 6.8 : 4.4, apart = 2 * r + .4;
    Body body;
    for (int i = 0; i < bins; i++)
        body.add(lathe({{r, 0}, {r, 22}, {0, 25}}, 8, {style.wall[1], style.roof[1]})
                     .move(apart * (i - (bins - 1) / 2.), 0, 0));
    return building(body.trim(cuboid(5 * bins, 2, 23.5, 26, kSteel)), 40);
}

Kind fuel_tank(const Style &style, double radius, double high) {
    const Colour wall = style.wall[1];
    Body body;
    body.add(lathe(
        {{radius, 0}, {radius, high * .72}, {radius, high * .8}, {radius, high}, {0, high + radius * .2}}, 12,
        {wall, style.roof[0], wall, style.roof[1]}));
    body.trim(limb({radius + .5, 0, -3}, {radius * .9, high + 1, radius * .45}, .7, .7, kDark));
    return {kBursts, {body, burnt(rubble(body))}, {30}};
}

Kind stack(const Style &style) {
    const Colour wall = style.wall[0];
    Body body;
    body.add(cuboid(22, 22, 0, 3 * kStorey, wall), kMasonry);
    body.add(lathe({{8, 3 * kStorey}, {5.6, 62}, {5.3, 68}, {5, 74}, {4.7, 80}, {4.7, 84}}, 10,
                   {wall, kVorxDark, kVorxLight, kVorxDark, kVorxJoint}));
    return building(body, 150);
}

Kind crane() {
    constexpr double kTop = 46;
    Body body;
    body.add(limb({}, {0, kTop, 0}, 3, 2, kSteel, .5));
    body.trim(block({-1, kTop, -13}, {1, kTop + 2, 38}, kSteel));
    body.trim(block({-2.4, kTop - 5, -14}, {2.4, kTop, -8}, kConcrete));
    body.trim(block({-2.4, kTop - 4.5, 1}, {2.4, kTop, 5}, kDark));
    for (const double z : {-12, 0, 32})
        body.trim(limb({0, kTop + 2, z}, {0, kTop + 11, 0}, z ? .35 : 1.2, .35, kSteel, 0, 3));
    body.trim(limb({0, kTop - 20, 28}, {0, kTop, 28}, .3, .3, kDark, 0, 3));
    body.trim(block({-1.2, kTop - 22, 27}, {1.2, kTop - 20, 29}, kDark));
    return falling(body, 0);
}

Kind pipes(double long_) {
    Body body;
    for (const double z : {-1.7, 1.7})
        body.add(limb({-long_ / 2, 6.4, z}, {long_ / 2, 6.4, z}, 1.5, 1.5, z > 0 ? kConcrete : kSteel, 0, 6));
    for (const double x : {-long_ / 4, long_ / 4})
        body.add(cuboid(1.4, 6.4, 0, 5.2, kDark).move(x, 0, 0));
    return {kFalls, {body, burnt(body).passable().scale(1, .3, 1.3).turn('y', 6)}, {1}, kTallThings};
}

Kind crates(const Style &style, Dice &dice) {
    Body body;
    for (int i = 0; i < 3; i++) {
        const Colour colour = i % 2 ? between(style.roof, dice) : between(style.leaves, dice);
        const int high = 1 + dice.below(3);
        body.add(cuboid(4.6, 14, 0, high * kStorey, colour).move(5.4 * (i - 1), 0, dice(-2, 2)), kSheeting);
    }
    Kind kind = building(body, 10);
    kind.seen_to = kTallThings;
    return kind;
}

Kind wall(const Style &style, double long_, double high) {
    Body body;
    body.add(cuboid(long_, 3, 0, high, style.wall[0]), kMasonry);
    body.trim(cuboid(4, 5, 0, high + 1.6, style.wall[1]).move(long_ / 2 - 2, 0, 0));
    return building(body, 40);
}

Kind fence(double long_) {
    Body body;
    for (const double y : {2.2, 4.4})
        body.add(limb({-long_ / 2, y, 0}, {long_ / 2, y, 0}, .3, .3, kSteel, 0, 3));
    for (const double x : {-long_ / 3, 0., long_ / 3})
        body.add(limb({x, 0, 0}, {x, 6, 0}, .45, .45, kConcrete, 0, 3));
    return falling(body, 3500);
}

// Its arms reach across the row in which it stands, and so do a pylon's.
Kind pole() {
    Body body;
    body.add(limb({}, {0, 24, 0}, .55, .36, kSteel, 0, 3));
    for (const Point bar : Points{{3.8, 20}, {2.6, 22.2}})
        body.trim(limb({0, bar.y, -bar.x}, {0, bar.y, bar.x}, .32, .32, kSteel, 0, 3));
    return falling(body, kSmallThings);
}

Kind lamp_post(double high, double wide) {
    Body body;
    body.add(limb({}, {0, high, 0}, .3 + high / 60, .35, kSteel, 0, 3));
    body.trim(cuboid(wide, 1.2, high, high + .4 + .2 * wide, kLamp).lamp());
    Kind kind = falling(body, high > 20 ? 0 : kSmallThings);
    kind.states[1] = burnt(kind.states[1]);
    return kind;
}

Kind pylon() {
    Body body;
    for (const int side : {45, 135, 225, 315}) {
        body.add(limb({0, 0, 9}, {0, 40, 2}, .8, .6, kSteel, 0, 3).turn('y', side));
        body.trim(limb({0, 0, 9}, {5.8, 18, 0}, .4, .4, kSteel, 0, 3).turn('y', side));
        body.trim(limb({0, 18, 5.8}, {3, 34, 0}, .4, .4, kSteel, 0, 3).turn('y', side));
    }
    body.add(limb({0, 39, 0}, {0, 64, 0}, 2.6, .3, kSteel, .5));
    for (const Point arm : Points{{16, 41}, {11, 51}})
        body.trim(limb({0, arm.y + .6, 0}, {arm.x, arm.y, 0}, 1.5, .3, kSteel).both().turn('y', 90));
    return falling(body, 0);
}

Kind watchtower(const Style &style) {
    Body body;
    body.add(lathe({{4.5, 0}, {3.4, 30}, {7.4, 33}, {7.4, 34.5}}, 8, {style.wall[0]}));
    body.trim(lathe({{7, 34.5}, {7.6, 37.5}}, 8, {kLamp}).lamp());
    return building(body.add(lathe({{8.4, 37.5}, {0, 40}}, 8, {style.roof[0]})), 100);
}

Kind bunker(const Style &style) {
    const Colour wall = style.wall[0];
    Body body;
    body.add(lathe({{15, 0}, {12.5, 4.6}, {11.6, 4.6}, {11.6, 6.2}, {12.6, 6.2}, {10, 9}, {0, 10.2}}, 8,
                   {wall, wall, {0x22262A}, wall, style.wall[1]}));
    return building(body, 150);
}

Kind pier(const Style &style) {
    Body body;
    body.add(lathe({{9, 0}, {8, 7 * kStorey}}, 6, {style.wall[0]}).scale(1.7, 1, 1), kMasonry);
    body.trim(lathe({{9, 7 * kStorey}, {9, 7 * kStorey + 1.5}}, 6, {style.wall[1]}).scale(1.7, 1, 1));
    return fixture(body);
}

// Left at the kerb, where a machine treads it flat.
Kind parked(const Kind &vehicle) {
    const Body &whole = vehicle.states[0];
    return {kFalls, {whole, burnt(whole).passable().scale(1.15, .35, 1.05)}, {1}, kSmallThings};
}

Kind shelter(const Style &style) {
    Body body;
    body.add(cuboid(11, 3.4, 3.2, 3.7, style.roof[1])).add(cuboid(10, .4, .5, 3.2, kDark).move(0, 0, -1.2));
    for (const double x : {-4.6, 4.6})
        body.trim(cuboid(.5, .5, 0, 3.2, kSteel).move(x, 0, 1.2));
    return falling(body.trim(cuboid(7, .9, .8, 1.1, kBark).move(0, 0, -.4)), kSmallThings);
}

Kind kiosk(const Style &style) {
    Body body;
    body.add(lathe({{1.9, 0}, {1.9, 3.6}, {2.6, 3.6}, {2.2, 4.6}, {0, 5.8}}, 8,
                   {style.wall[1], kDark, style.roof[0], style.roof[1]}));
    return falling(body, kSmallThings);
}

Kind barricade(const Style &style, Dice &dice) {
    Body body;
    for (int i = 0; i < 4; i++) {
        const double high = dice(2.2, 3.2);
        const Solid block = hull(
            {{-1.9, 0, -1.3}, {1.9, 0, -1.3}, {-1.9, 0, 1.3}, {1.9, 0, 1.3}, {-1.7, high, 0}, {1.7, high, 0}},
            between(style.wall, dice));
        body.add(block.turn('y', dice(-14, 14)).move(4.1 * (i - 1.5), 0, dice(-.6, .6)));
    }
    return falling(body, kSmallThings);
}

Kind monument(const Style &style) {
    Body body;
    for (int i = 0; i < 3; i++)
        body.add(cuboid(16 - 4 * i, 16 - 4 * i, 1.4 * i, 1.4 * (i + 1), style.wall[i % 2]));
    body.add(lathe({{3.6, 4.2}, {2.4, 30}, {0, 34}}, 4, {style.wall[1], style.roof[0]}), kMasonry);
    return building(body, 100);
}

Kind obstacle() {
    Body body;
    for (const int side : {0, 120, 240})
        body.add(limb({0, 0, 3.4}, {0, 6.4, -3.4}, .6, .6, {0x4A4644}, 0, 3).turn('y', side));
    return {kFalls, {body, body.passable().scale(1.2, .2, 1.2)}, {1}, kSmallThings};
}

} // namespace kit
