#include "disc/units/equipment.h"
#include "disc/units/quir/frame.h"

using quir::kL, quir::kD, quir::kJ;

// Spindles stand upright; these lie, with their tops in front.
static Solid lying(const Solid &solid) {
    return solid.turn('x', 90);
}

// A lying spindle that is light above and dark below.
static Solid two_tone(const Shape &shape, const std::vector<Section> &sections) {
    Solid upper = lying(spindle(shape, sections, kL)).cut({}, {0, -1, 0}, kJ);
    return upper.add(lying(spindle(shape, sections, kD)).cut({}, {0, 1, 0}, kJ));
}

// A thin wedge from a root, between two points on the body, to its tip.
static Solid fin(Vec front, Vec back, Vec tip, double thick, Colour colour) {
    const Vec middle = front * .4 + back * .6, aside = unit(cross(back - front, tip - front)) * thick;
    return hull({front, back, tip, middle + aside, middle - aside}, colour);
}

// A flying hull with a flat deck, and a hangar on either side.
Solid carrier() {
    const auto body = [](double half_width, double deck, double keel, double stern, double bow) {
        const Ring belt = {{0, 0, bow}, {half_width, 0, bow - 2.4 * half_width}, {half_width, 0, stern}};
        Ring upper = belt, lower = belt;
        for (const Vec &v : belt) {
            upper.push_back({v.x * .7, deck, v.z * .88});
            lower.push_back({v.x * .35, -keel, v.z * .7});
        }
        const auto whole = [](const Ring &half, Colour colour) {
            Ring other = half;
            for (Vec &v : other)
                v.x = -v.x;
            return hull({half, other}, colour);
        };
        return whole(upper, kL).add(whole(lower, kD));
    };
    Solid s = body(20, 13, 22, -65, 80);
    s.add(body(10, 8, 11, -42, 42).move(30, -8, -6).both());
    // The bridge has a row of dark windows, and two guns stand before it.
    s.add(spindle({9, 22, 16}, {{12, 1, -30}, {26, .6, -33}}, kL));
    s.add(spindle({9, 22, 16}, {{26, .45, -33}, {29, .45, -33}}, kJ));
    s.add(spindle({9, 22, 16}, {{29, .75, -31}, {35, .3, -35}}, kL));
    s.add(fin({0, 12, -47}, {0, 12, -58}, {0, 58, -66}, 1.6, kL));
    s.add(fin({0, -20, -22}, {0, -20, -44}, {0, -42, -50}, 1.6, kD));
    for (const double z : {8, 34}) {
        s.add(spindle({5, 7, 5}, {{13, 1, z}, {19, .6, z}}, kD));
        s.add(limb({0, 17, z}, {0, 22, z + 17}, 1.2, .8, kJ));
    }
    return s;
}

Solid trim_jet() {
    Solid s = two_tone({1.2, .8, 1}, {{-5, .6}, {-1, 1}, {8, .03}});
    s.add(lying(spindle({.5, .1, .6}, {{.5, .2}, {2, 1}, {4.6, .05}}, kJ)).move(0, .55, 0));
    s.add(fin({.6, 0, 2.5}, {.6, 0, -4}, {6, -.2, -5.2}, .25, kL).both());
    return s.add(fin({0, .5, -1.6}, {0, .4, -5}, {0, 4, -6}, .2, kD));
}

Solid q_wing() {
    Solid s = two_tone({1.7, 1, 1.2}, {{-4.5, .4}, {0, 1}, {6.5, .03}});
    s.add(lying(spindle({.6, .1, .7}, {{.3, .2}, {1.6, 1}, {4, .05}}, kJ)).move(0, .7, 0));
    s.add(fin({1, 0, .5}, {.6, 0, -4.5}, {10, .3, 2}, .3, kL).both());
    s.add(two_tone({.6, .6, .6}, {{-6, .7}, {-2, 1}, {7.5, .1}})
              .move(3.6, 0, 0)
              .both()); // Each wing has a gun.
    return s.add(fin({3.6, .3, -2.6}, {3.6, .3, -6}, {4.8, 3.4, -7}, .18, kD).both());
}

Solid chained_hammer() {
    constexpr int kLinks = 11;
    const Vec from = {0, -.2, -3.2}, head = {0, .2, 3.4};
    Solid s = limb({0, .5, -5.4}, from, .24, .24, kJ, .5, 6).add(ball(.36, kD).move(0, .5, -5.4));
    const auto chain = [&](double t) { // The chain sags.
        return from + (head - from) * t - Vec{0, 1.1 * std::sin(M_PI * t), 0};
    };
    for (int i = 0; i < kLinks; i++) {
        const Vec a = chain(double(i) / kLinks), b = chain(double(i + 1) / kLinks), middle = (a + b) * .5;
        const double thick = i % 2 ? .2 : .32;
        for (const Vec end : {a, b})
            s.add(limb(middle, end, thick, .1, i % 2 ? kJ : kD));
    }
    // The head is two double wedges through one another.
    const Shape wedge = {1.3, 1.3, 1.3};
    Solid weight = spindle(wedge, {{0, 1}, {2.1, .02}}, kL).add(spindle(wedge, {{-2.1, .02}, {0, 1}}, kD));
    weight.add(two_tone({1.1, 1.1, 1.1}, {{-1.9, .02}, {0, 1}, {2.3, .02}}));
    return s.add(weight.turn('x', -8).move(head));
}

Solid beam_saber() {
    Solid s = lying(drum({{.24, -5}, {.24, -3.2}}, 6, kJ));
    s.add(two_tone({.3, .6, .6}, {{-3.4, .4}, {-3, 1}, {-2.4, .4}}));
    return s.add(lying(spindle({.1, .28, .28}, {{-2.4, .6}, {-1.4, 1}, {5.5, .05}}, kQuirBeam)).lamp());
}
