/*
 * Paints the layers of a battlefield map and the signs that stand on them. Everything goes
 * straight onto the context, so a later call covers an earlier one, and the ground has to come
 * first. All the signs end in sign, which paints a white edge and then the tinted shape over it,
 * so that they stand out from the land.
 */
#include "disc/paint/map.h"
#include <cmath>

constexpr double kEdge = 1.5; // white, round every sign
constexpr Colour kFriend{0x0060D0}, kWater{0x6E879E};

void map_ground(cairo_t *c, const std::vector<Hill> &hills) {
    ground(c, {hills, {0xB9C4CB}, {0xF4F3EC}, -.45, 1.2, {0x8593A5, .8}});
}

void map_water(cairo_t *c, const Points &river, double wide) {
    line(c, river, kWater, wide);
}

void map_held(cairo_t *c, const Points &corners) {
    shape(c, corners, faint(kVorxLight, .42));
}

// The way needs at least two points, and the last two must differ, since the direction of its
// point is taken from them.
void map_way(cairo_t *c, const Points &way) {
    constexpr double kDashes[] = {5, 3};
    cairo_set_dash(c, kDashes, 2, 0);
    line(c, way, kNight, 2);
    // The dashes stay set on the context, so later lines would be broken too if they weren't
    // switched off here.
    cairo_set_dash(c, nullptr, 0, 0);
    const Point end = way.back(), before = way[way.size() - 2];
    const double length = std::hypot(end.x - before.x, end.y - before.y);
    const Point u = {(end.x - before.x) / length, (end.y - before.y) / length};
    // For a way that ends eastwards, u is (1, 0): the tip lies 7 beyond the end, the other corners
    // 4 below and above it.
    shape(c,
          {{end.x + 7 * u.x, end.y + 7 * u.y},
           {end.x - 4 * u.y, end.y + 4 * u.x},
           {end.x + 4 * u.y, end.y - 4 * u.x}},
          kNight);
}

static void sign(cairo_t *c, const Points &corners, Colour colour) {
    edge(c, corners, kWhite, kEdge);
    shape(c, corners, colour);
}

static void triangle(cairo_t *c, double x, double y, double r) {
    sign(c, {{x, y - r}, {x + .9 * r, y + .7 * r}, {x - .9 * r, y + .7 * r}}, kFriend);
}
void map_player(cairo_t *c, double x, double y) {
    triangle(c, x, y, 6.5);
}
void map_wingman(cairo_t *c, double x, double y) {
    triangle(c, x, y, 5.3);
}
void map_carrier(cairo_t *c, double x, double y) {
    sign(c, {{x - 7.5, y}, {x - 2, y - 4}, {x + 8.5, y}, {x - 2, y + 4}}, kFriend);
}

void map_enemy(cairo_t *c, double x, double y, Side side) {
    constexpr double kRadius = 6;
    Points corners;
    // The half-round runs in 16 steps from the right over the top to the left. Its base is 3 below
    // y and its top 3 above, so it is centred like the lozenge.
    if (side == kQuir)
        corners = {{x, y - kRadius - 1}, {x + 4, y}, {x, y + kRadius + 1}, {x - 4, y}};
    else
        for (int i = 0; i <= 16; i++)
            corners.push_back(
                {x + kRadius * std::cos(M_PI * i / 16), y + kRadius / 2 - kRadius * std::sin(M_PI * i / 16)});
    sign(c, corners, side == kQuir ? kQuirDark : kVorxDark);
}

static void diamond(cairo_t *c, double x, double y, double r, Goal whose) {
    sign(c, {{x, y - r}, {x + r, y}, {x, y + r}, {x - r, y}}, whose == kOurs ? kFriend : kDamage);
}
void map_goal(cairo_t *c, double x, double y, char letter, Goal whose) {
    const char word[] = {letter, 0};
    diamond(c, x, y, 9, whose);
    text(c, x, y + 4, word, {Type::kBold, 11, 0}, kWhite, kCentre);
}

void map_lesser_goal(cairo_t *c, double x, double y, Goal whose) {
    diamond(c, x, y, 4, whose);
}
