// The weapon panel's icons: white shapes of 32 x 16 pixels, seen from the side, that point to the right.
#include "disc/hud/sheet.h"
#include <cmath>

namespace {

// Corners in pixels.
void part(cairo_t *c, Points corners) {
    for (Point &p : corners)
        p = at(p.x, p.y);
    shape(c, corners, kPure);
}
void bar(cairo_t *c, float x, float y, float w, float h) {
    plate(c, {x, y, w, h}, kPure);
}
void ball(cairo_t *c, double x, double y, double radius) {
    disc(c, x, at(x, y).y, radius, kPure);
}
void grip(cairo_t *c, double x) {
    part(c, {{x + 1, 8}, {x + 5, 8}, {x + 3.5, 14}, {x, 14}});
}

void rifle(cairo_t *c) {
    part(c, {{1, 5}, {9, 5}, {12, 3}, {20, 3}, {22, 6}, {31, 6}, {31, 8}, {21, 9}, {8, 10}, {1, 12}});
    grip(c, 12);
}
void pistol(cairo_t *c) {
    part(c, {{6, 4}, {21, 4}, {23, 5}, {27, 5}, {27, 8}, {6, 9}});
    grip(c, 7);
}
void long_gun(cairo_t *c) {
    part(c, {{0, 6}, {13, 5}, {14, 7}, {29, 7}, {29, 6}, {32, 6}, {32, 10}, {29, 10}, {29, 9}, {0, 11}});
    bar(c, 5, 2, 7, 2);
    grip(c, 5);
}
void machine_gun(cairo_t *c) {
    part(c, {{2, 5}, {21, 4}, {22, 6}, {30, 6}, {30, 8}, {22, 9}, {2, 10}});
    grip(c, 6);
    ball(c, 17, 11, 3.6);
}
void bazooka(cairo_t *c) {
    part(c, {{1, 2}, {5, 4}, {26, 4}, {31, 2}, {31, 11}, {26, 9}, {5, 9}, {1, 11}});
    grip(c, 14);
}
void cannon(cairo_t *c) {
    part(c, {{2, 13}, {4, 4}, {13, 3}, {15, 5}, {30, 5}, {30, 9}, {16, 9}, {17, 13}});
}
void vulcan(cairo_t *c) {
    part(c, {{3, 5}, {6, 2}, {14, 2}, {14, 13}, {6, 13}, {3, 10}});
    for (const float y : {3.f, 6.5f, 10.f})
        bar(c, 14, y, 15, 2);
    bar(c, 23, 2, 2, 11);
}
void missiles(cairo_t *c) {
    for (const double y : {4, 11})
        part(c, {{3, y - 3}, {8, y - 1.5}, {23, y - 1.5}, {29, y}, {23, y + 1.5}, {8, y + 1.5}, {3, y + 3}});
}
void beam_hand(cairo_t *c) {
    part(c, {{2, 5}, {12, 2}, {16, 5}, {16, 11}, {12, 14}, {2, 11}});
    part(c, {{18, 6}, {31, 8}, {18, 10}});
}
// The main weapon again, after it has gathered its strength.
void charged(cairo_t *c) {
    part(c, {{1, 8}, {7, 6}, {9, 1}, {11, 5}, {31, 8}, {11, 11}, {9, 15}, {7, 10}});
}
void bomb(cairo_t *c) {
    ball(c, 21, 8, 5.5);
    bar(c, 5, 6.5, 12, 3);
}
void blind(cairo_t *c) {
    ball(c, 16, 8, 2.6);
    for (int i = 0; i < 8; i++) {
        const double x = std::cos(i * M_PI / 4), y = std::sin(i * M_PI / 4), far = i % 4 ? 6.6 : 12;
        line(c, {{16 + 4 * x, 6.86 + 4 * y}, {16 + far * x, 6.86 + far * y}}, kPure, 1.5);
    }
}
void chain(cairo_t *c, int links, double radius) {
    for (int i = 0; i < links; i++)
        ball(c, 4 + (2 * radius + 1) * i, 8, radius);
}
void hammer(cairo_t *c) {
    chain(c, 4, 1.5);
    ball(c, 24, 8, 4.6);
    part(c, {{24, 0}, {26, 6}, {31.5, 8}, {26, 10}, {24, 16}, {22, 10}, {17, 8}, {22, 6}});
}
void mines(cairo_t *c) {
    chain(c, 4, 3.2);
    bar(c, 1, 7.3f, 29, 1.4f);
}
void whip(cairo_t *c) {
    bar(c, 1, 9, 7, 4);
    line(c, curve({at(7, 11), at(13, 4), at(20, 12), at(26, 5), at(31, 4)}), kPure, 1.8);
}
void saber(cairo_t *c) {
    bar(c, 1, 6, 7, 4);
    part(c, {{9, 6}, {27, 6.5}, {32, 8}, {27, 9.5}, {9, 10}});
}
void heat_blade(cairo_t *c) {
    bar(c, 1, 5, 10, 3);
    part(c, {{10, 3}, {31, 3}, {28, 9}, {22, 12}, {10, 11}});
}
void fist(cairo_t *c) {
    part(c, {{3, 5}, {14, 5}, {17, 2}, {23, 2}, {23, 14}, {17, 14}, {14, 11}, {3, 11}});
    for (const float y : {2.f, 6.3f, 10.6f})
        bar(c, 24, y, 4, 3.4f);
}
void claws(cairo_t *c) {
    part(c, {{2, 5}, {12, 3}, {12, 13}, {2, 11}});
    for (const double y : {4, 8, 12})
        part(c, {{13, y - 2}, {23, y * 1.25 - 3.5}, {30, y * .8 + 1.6}, {22, y * 1.25 - .5}, {13, y + 1.5}});
}
void ram(cairo_t *c) {
    for (const double x : {5, 16})
        part(c, {{x, 2}, {x + 6, 2}, {x + 12, 8}, {x + 6, 14}, {x, 14}, {x + 6, 8}});
}

using Icon = void (*)(cairo_t *);

// clang-format off
constexpr struct {
    const char *name;
    Icon main, blade, fixed, special;
} kSets[] = {
    {"tav",    rifle,       saber,      vulcan,    charged},
    {"jow",    long_gun,    fist,       vulcan,    cannon},
    {"buq",    missiles,    ram,        long_gun,  nullptr},
    {"zn",     pistol,      saber,      vulcan,    charged},
    {"dx13s",  bazooka,     heat_blade, bomb,      charged},
    {"dx13",   machine_gun, heat_blade, bomb,      missiles},
    {"dx13fs", long_gun,    heat_blade, vulcan,    charged},
    {"dx14",   machine_gun, heat_blade, whip,      whip},
    {"dx12",   machine_gun, heat_blade, bomb,      missiles},
    {"dx16",   bazooka,     heat_blade, blind,     charged},
    {"dxk44",  beam_hand,   claws,      missiles,  charged},
    {"dxk40",  beam_hand,   claws,      missiles,  charged},
    {"dxk41",  beam_hand,   claws,      vulcan,    missiles},
    {"dxk47",  beam_hand,   ram,        beam_hand, charged},
    {"dxk40c", beam_hand,   claws,      missiles,  charged},
    {"qu1",    rifle,       saber,      vulcan,    machine_gun},
    {"qv35g",  long_gun,    saber,      vulcan,    blind},
    {"xo1",    machine_gun, saber,      vulcan,    missiles},
    {"znsp",   long_gun,    saber,      vulcan,    charged},
    {"dx25e",  machine_gun, saber,      vulcan,    mines},
};
// clang-format on

} // namespace

std::vector<Texture> weapon_icons() {
    std::vector<Texture> icons;
    const auto add = [&](const std::string &name, Icon icon) {
        if (icon)
            icons.push_back({"ico_" + name, 4, paint(32, 16, icon), "icons"});
    };
    for (const auto &set : kSets) {
        const std::string name = set.name;
        add(name + "_a01", set.main);
        add(name + "_b01", set.blade);
        add(name + "_c01", set.fixed);
        add(name + "_d01", set.special);
    }
    add("tav_a02", bazooka);
    add("tav_a03", hammer);
    add("buq_d01_a", long_gun);
    return icons;
}
