// EFFECT00.XTS: the pictures of particles, as flat facets that are lit from the upper left.
#include "disc/effect/kit.h"
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr double kTurn = 2 * std::numbers::pi;

// From the lit side to the far one.
using Tones = std::array<Colour, 3>;
constexpr Tones kCloud{{{0xFFFFFF}, {0xEAEAEA}, {0xD4D4D4}}}, kHard{{{0xFFFFFF}, {0xC0C0C0}, {0x888888}}},
    kBurning{{{0xFFF0CC}, {0xFFDE9C}, {0xEDBF70}}};
constexpr Colour kPure{0xFFFFFF};

// Corners around the middle, every second of them drawn in to `notch`, and all a little out of place.
Points outline(int corners, double notch, unsigned seed, double wide = 1, double high = 1) {
    std::mt19937 dice(seed);
    const auto chance = [&] { return dice() / double(dice.max()); };
    const double start = chance();
    Points around;
    for (int i = 0; i < corners; i++) {
        const double angle = kTurn * (start + (i + .45 * chance()) / corners);
        const double reach = (i % 2 ? notch : 1) * (1 - .18 * chance());
        around.push_back({wide * reach * std::cos(angle), high * reach * std::sin(angle)});
    }
    return around;
}

// A cut stone: a flat top of this size, and a facet from each edge of that down to the outline.
Draw gem(const Points &around, const Tones &tones, double top, Colour top_colour) {
    return [=](cairo_t *c) {
        const auto raised = [=](Point p) {
            return Point{p.x * top - .1 * (1 - top), p.y * top - .14 * (1 - top)};
        };
        shape(c, around, tones[1]);
        Points table;
        for (size_t i = 0; i < around.size(); i++) {
            const Point a = around[i], b = around[(i + 1) % around.size()];
            const double lit = -std::cos(std::atan2(a.x - b.x, b.y - a.y) - 1);
            shape(c, {a, b, raised(b), raised(a)}, tones[lit > .35 ? 0 : lit > -.45 ? 1 : 2]);
            table.push_back(raised(a));
        }
        shape(c, table, top_colour);
    };
}

// In three steps from the rim to the middle, each of which adds this much cover to what shows through. Smoke
// that is solid up to its rim looks like boulders, and fire like popcorn.
Draw thinning(const Points &around, double cover, const Draw &draw) {
    return [=](cairo_t *c) {
        for (const double part : {1., .8, .6}) {
            cairo_save(c);
            for (const Point &p : around)
                cairo_line_to(c, part * p.x, part * p.y);
            cairo_clip(c);
            cairo_push_group(c);
            draw(c);
            cairo_pop_group_to_source(c);
            cairo_paint_with_alpha(c, cover);
            cairo_restore(c);
        }
    };
}

Draw puff(const Points &around) {
    return thinning(around, .5, gem(around, kCloud, .52, {0xF3F3F3}));
}

Draw flame(const Points &around) {
    return thinning(around, .65, gem(around, kBurning, .55, kPure));
}

Draw burst(const Points &around) {
    return thinning(around, .5, [=](cairo_t *c) { shape(c, around, kPure); });
}

// Light on its left, darker on its right.
void kite(cairo_t *c, Point foot, Point tip, double half_width, double belly) {
    const Point mid{std::lerp(foot.x, tip.x, belly), std::lerp(foot.y, tip.y, belly)};
    shape(c, {foot, {mid.x - half_width, mid.y}, tip, {mid.x + half_width, mid.y}}, kCloud[0]);
    shape(c, {foot, tip, {mid.x + half_width, mid.y}}, kCloud[2]);
}

Draw lozenge(double half_width, double belly, double lean = 0) {
    return [=](cairo_t *c) { kite(c, {-lean, 1}, {lean, -1}, half_width, belly); };
}

// Water that springs from one point at the foot. Fewer and solid ones would look like crystals.
Draw sheaf(const Points &tips) {
    return [=](cairo_t *c) {
        for (const Point &tip : tips) {
            cairo_push_group(c);
            kite(c, {tip.x * .2, 1}, tip, .14, .6);
            cairo_pop_group_to_source(c);
            cairo_paint_with_alpha(c, .55);
        }
    };
}

} // namespace

Bytes make(const std::string &) {
    std::vector<Texture> set = {
        {kPlainTexture, 4, paint(8, 8, [](cairo_t *c) { box(c, 0, 0, 8, 8, kPure); })}};
    const auto add = [&](int number, int pixels, const Draw &draw) {
        char key[16];
        std::snprintf(key, sizeof key, "EPTCL%02d", number);
        set.push_back(sprite(key, pixels, draw));
    };
    for (int i = 0; i < 4; i++) {
        add(TEX_PUFF + i, 128, puff(outline(7 + i % 2, 1, 11 + i)));
        add(TEX_FLAME + i, 128, flame(outline(8 + i % 2 * 2, .86, 21 + i)));
        add(TEX_SHARD + i, 32, gem(outline(3 + i % 2, 1, 31 + i), kHard, 0, kPure));
    }
    for (int i = 0; i < 2; i++) {
        add(TEX_STAR + i, 128, burst(outline(18 - 4 * i, .72, 71 + i)));
        add(TEX_SPARK + i, 32, lozenge(.5, .5, i ? .4 : -.2));
        add(TEX_DROP + i, 32, lozenge(.5 + .15 * i, .3));
        add(TEX_LEAF + i, 32, gem(outline(4, .5, 41 + i), kHard, 0, kPure));
        add(TEX_WISP + i, 64, gem(outline(8, .9, 51 + i, 1, .45), kCloud, .6, {0xF3F3F3}));
        add(TEX_BLOCK + i, 32, gem(outline(4 + i, 1, 61 + i), kHard, .55, {0xE0E0E0}));
    }
    add(TEX_JET, 128,
        sheaf({{-.85, -.1},
               {.8, -.3},
               {-.42, -.7},
               {.4, -.55},
               {0, -1},
               {-.62, -.45},
               {.6, -.05},
               {-.2, -.4},
               {.2, -.8}}));
    add(TEX_JET + 1, 128,
        sheaf(
            {{.85, 0}, {-.75, -.4}, {.45, -.8}, {-.15, -1}, {-.5, 0}, {.65, -.45}, {-.45, -.7}, {.15, -.5}}));
    add(TEX_RING, 128, [](cairo_t *c) {
        for (int i = 0; i < 12; i++)
            cairo_line_to(c, .93 * std::cos(kTurn * i / 12), .93 * std::sin(kTurn * i / 12));
        cairo_close_path(c);
        cairo_set_line_width(c, .1);
        ink(c, kPure);
        cairo_stroke(c);
    });
    add(TEX_BEAD, 32, [](cairo_t *c) { disc(c, 0, 0, 1, kPure); });
    add(TEX_LAMP, 32, [](cairo_t *c) { shape(c, {{-1, 0}, {0, -1}, {1, 0}, {0, 1}}, kPure); });
    for (int i = 0; i < 3; i++)
        add(TEX_STREAK + i, 32, lozenge(.16, .5, .6 * (i - 1)));
    add_weapon_textures(set);
    return texture_set(set);
}
