// Trees and rocks.
#include "disc/field/kit.h"
#include <cmath>

namespace kit {

constexpr int kTreesSeenTo = 7500;

// Around the y axis like a lathe's work, but every corner is pushed in or out by up to `rough` of its radius,
// and every facet has a tint of its own. Each band's colour lies between the two.
struct Level {
    double r, y, tint;
};
static Solid lump(const std::vector<Level> &profile, int sides, double rough, const Colour (&two)[2],
                  Dice &dice) {
    std::vector<double> bulge;
    for (int i = 0; i < sides; i++)
        bulge.push_back(1 + rough * dice(-1, 1));
    std::vector<Ring> rings;
    Colours colours;
    for (const Level &level : profile) {
        Ring &ring = rings.emplace_back();
        for (int i = 0; i < sides; i++) {
            const double a = 2 * M_PI * i / sides,
                         r = level.r * bulge[size_t(i)] * (1 + rough * dice(-.35, .35));
            ring.push_back({r * std::sin(a), level.y, r * std::cos(a)});
        }
        colours.push_back(mix(two[0], two[1], level.tint));
    }
    Solid solid = loft(rings, colours);
    for (Face &face : solid.faces)
        face.colour = mix(face.colour, two[dice.below(2)], .14);
    return solid;
}

static Solid stem(double radius, double high) {
    return limb({}, {0, high, 0}, radius, radius * .7, kBark, 0, 3);
}

Kind poplar(const Style &style, Dice &dice) {
    const double high = dice(17, 26), r = dice(2.6, 3.4), tint = dice(0, .6);
    Body body;
    body.add(lump({{0, 2, tint}, {r, .3 * high, tint + .15}, {.75 * r, .66 * high, tint + .3}, {0, high, 1}},
                  5, .1, style.leaves, dice));
    return falling(body.add(stem(.6, 4)), kTreesSeenTo);
}

Kind broadleaf(const Style &style, Dice &dice) {
    const double high = dice(14, 21), r = high * dice(.36, .46), tint = dice(0, .55);
    Body body;
    body.add(lump(
        {{0, .22 * high, tint}, {r, .44 * high, tint + .2}, {.82 * r, .8 * high, tint + .45}, {0, high, 1}},
        6, .2, style.leaves, dice));
    return falling(body.add(stem(1, .35 * high)), kTreesSeenTo);
}

Kind fir(const Style &style, Dice &dice) {
    const double high = dice(30, 42), r = high * dice(.17, .21), tint = dice(0, .5);
    Body body;
    for (int tier = 0; tier < 3; tier++)
        body.add(lump({{r * (1 - .27 * tier), high * (.14 + .25 * tier), tint + .22 * tier},
                       {0, high * (.62 + .19 * tier), 1}},
                      5, .12, style.leaves, dice)
                     .turn('y', 36 * tier));
    return falling(body.add(stem(1.1, .2 * high)), kTreesSeenTo);
}

Kind grove(Kind (*tree)(const Style &, Dice &), const Style &style, Dice &dice) {
    Kind all = {kFalls, {{}, {}}, {1}, kTreesSeenTo};
    for (int i = 0; i < 3; i++) {
        const Kind one = tree(style, dice);
        const double a = (i + dice(0, .5)) * 2 * M_PI / 3, out = dice(8, 11);
        for (size_t state = 0; state < 2; state++)
            all.states[state].add(one.states[state].move(out * std::sin(a), 0, out * std::cos(a)));
    }
    return all;
}

Kind hedge(const Style &style, Dice &dice, double long_) {
    Body body;
    const int bushes = 1 + int(long_ / 18);
    for (int i = 0; i < bushes; i++) {
        const double high = dice(4.5, 7.5);
        body.add(lump({{1, 0, .1}, {.9, .7 * high, dice(.4, .9)}, {0, high, 1}}, 5, .15, style.leaves, dice)
                     .scale(.62 * long_ / bushes, 1, 3.6)
                     .move(long_ * ((i + .5) / bushes - .5), 0, 0));
    }
    return {kFalls, {body, body.passable().scale(1, .2, 1.2)}, {1}, 5000};
}

Kind trunk(Dice &dice) {
    const double half = dice(12, 17);
    Body body;
    body.add(limb({-half, 1.3, 0}, {half, .8, 0}, 1.5, .9, mix(kBark, kConcrete, .3), 0, 5));
    body.trim(limb({-half - 1, 1.6, 0}, {-half + 1, 1.4, 0}, 3.4, 1.5, kBark, 0, 5));
    body.trim(limb({half / 3, 1, 0}, {half / 2, 5.5, 2}, .5, .2, kBark, 0, 3));
    return fixture(body, 4000);
}

Kind boulder(const Style &style, Dice &dice, double radius, double high) {
    const Solid rock =
        lump({{.9 * radius, 0, 0}, {radius, .35 * high, .45}, {.66 * radius, .85 * high, .9}, {0, high, 1}},
             6, .24, style.rock, dice);
    return fixture(Body().add(rock.scale(1, 1, dice(.65, .9))), radius < 8 ? 6000 : 0);
}

Kind needle_rock(const Style &style, Dice &dice, double radius, double high) {
    const double r = radius, h = high;
    return fixture(Body().add(lump({{r, 0, .4},
                                    {.66 * r, .16 * h, .1},
                                    {.56 * r, .42 * h, .7},
                                    {.48 * r, .5 * h, .3},
                                    {.4 * r, .78 * h, .9},
                                    {.2 * r, .96 * h, 1},
                                    {0, h, 1}},
                                   6, .22, style.rock, dice)));
}

// Scree, then cliffs in layers, and a level top.
Kind mesa(const Style &style, Dice &dice, double radius, double high) {
    const double r = radius, h = high;
    return fixture(Body().add(lump({{r, 0, .75},
                                    {.76 * r, .36 * h, .1},
                                    {.73 * r, .62 * h, .6},
                                    {.72 * r, .7 * h, .2},
                                    {.69 * r, .94 * h, .85},
                                    {.64 * r, h, 1},
                                    {0, h, 1}},
                                   11, .16, style.rock, dice)
                                  .scale(1, 1, dice(.7, .95))));
}

Kind rock_arch(const Style &style, Dice &dice) {
    const double half = dice(45, 80), high = dice(50, 80), lean = dice(-.3, .3);
    constexpr int kStones = 7, kSides = 5;
    std::vector<Ring> rings;
    Colours colours;
    for (int i = 0; i <= kStones; i++) {
        const double a = M_PI * i / kStones,
                     thick = half * (.38 - .22 * std::sin(a)) * (1 + lean * std::cos(a));
        const Vec out = {std::cos(a), std::sin(a), 0},
                  middle = {half * out.x, high * std::sqrt(out.y + 1e-9) * (1 + lean * out.x), 0};
        Ring &ring = rings.emplace_back();
        for (int k = 0; k < kSides; k++) {
            const double b = 2 * M_PI * k / kSides;
            ring.push_back(middle + (out * std::sin(b) + Vec{0, 0, std::cos(b)}) * (thick * dice(.85, 1.15)));
        }
        colours.push_back(mix(style.rock[0], style.rock[1], dice(.2, .9)));
    }
    return fixture(Body().add(loft(rings, colours)));
}

Kind standing_stone(const Style &style, Dice &dice) {
    const double high = dice(26, 56), r = high * dice(.2, .28);
    Body body;
    body.add(lump({{.85 * r, -1, .1}, {r, .4 * high, .5}, {.7 * r, .9 * high, .9}, {0, high, 1}}, 5, .2,
                  style.rock, dice)
                 .scale(1, 1, .55));
    return building(body.turn('z', dice(-6, 6)), 100);
}

} // namespace kit
