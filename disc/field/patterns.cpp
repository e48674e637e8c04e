// The patterns on walls, water and ground: white or grey pictures that repeat, and take their face's colour.
#include "disc/field/files.h"
#include "disc/paint/texture.h"

namespace kit {
namespace {

constexpr Colour kPane{0x808C96}, kSill{0xE4E6E4}, kJoint{0xD2D4D2};

Colour grey(double level) {
    return {uint32_t(std::lround(level * 255)) * 0x010101};
}

// Also where it comes in again on the other side of a picture that repeats.
void scattered(cairo_t *c, double size, const Points &corners, Colour colour) {
    for (const double x : {-size, 0., size})
        for (const double y : {-size, 0., size}) {
            Points moved = corners;
            for (Point &p : moved)
                p = {p.x + x, p.y + y};
            shape(c, moved, colour);
        }
}

void lit_windows(cairo_t *c) {
    constexpr int kCell = 64 / kLitAcross;
    constexpr uint32_t kLit = 0b0100'0010'1000'0101;
    const auto dimmed = [](Colour colour) { return mix({0}, colour, kLitWall); };
    box(c, 0, 0, 64, 64, dimmed({0xFFFFFF}));
    for (int i = 0; i < kLitAcross * kLitAcross; i++)
        box(c, i % kLitAcross * kCell + 5, i / kLitAcross * kCell + 4, 6, 8,
            kLit >> i & 1 ? Colour{0xFFDE9C} : dimmed(kPane));
}

void ripples(cairo_t *c) {
    box(c, 0, 0, 64, 64, {0xD4D8DA});
    Dice dice(2);
    for (int i = 0; i < 26; i++) {
        const Point at = {dice(0, 64), 64. * i / 26}, size = {dice(5, 14), dice(.8, 1.7)};
        scattered(
            c, 64,
            {{at.x - size.x, at.y}, {at.x, at.y - size.y}, {at.x + size.x, at.y}, {at.x, at.y + size.y}},
            i % 3 ? Colour{0xC2C8CC} : Colour{0xF4F6F6});
    }
}

// The ground's pictures give the eye something to measure machines and speed by. They have no smaller
// versions for the distance, where strong contrasts would flicker.
constexpr int kGround = 128;

// Flat facets, `across` and `along` the picture.
void facets(cairo_t *c, Dice &dice, int across, int along, double dark, double light) {
    std::vector<Point> knots;
    for (int i = 0; i < across * along; i++)
        knots.push_back(
            {(i % across + dice(0, .7)) * kGround / across, (i / across + dice(0, .7)) * kGround / along});
    const auto knot = [&](int x, int y) {
        const Point p = knots[size_t(y % along * across + x % across)];
        return Point{p.x + x / across * kGround, p.y + y / along * kGround};
    };
    box(c, 0, 0, kGround, kGround, grey((dark + light) / 2));
    for (int y = 0; y < along; y++)
        for (int x = 0; x < across; x++) {
            scattered(c, kGround, {knot(x, y), knot(x + 1, y), knot(x, y + 1)}, grey(dice(dark, light)));
            scattered(c, kGround, {knot(x + 1, y), knot(x + 1, y + 1), knot(x, y + 1)},
                      grey(dice(dark, light)));
        }
}

// Each has a light side and a dark one.
void tufts(cairo_t *c, Dice &dice, int count, double least, double most) {
    for (int i = 0; i < count; i++) {
        const Point p = {dice(0, kGround), dice(0, kGround)};
        const double size = dice(least, most);
        const Point top = {p.x, p.y - size}, foot = {p.x, p.y + size * .6};
        scattered(c, kGround, {{p.x - size, p.y + size * .5}, top, foot}, grey(1));
        scattered(c, kGround, {{p.x + size, p.y + size * .5}, top, foot}, grey(.75));
    }
}

void stains(cairo_t *c, Dice &dice, int count, double most) {
    for (int i = 0; i < count; i++) {
        const Point p = {dice(0, kGround), dice(0, kGround)};
        const double size = dice(most * .3, most);
        scattered(c, kGround,
                  {{p.x - size, p.y}, {p.x, p.y - size * .6}, {p.x + size, p.y}, {p.x, p.y + size * .7}},
                  grey(dice(.78, .86)));
    }
}

void soil(cairo_t *c) {
    Dice dice(3);
    facets(c, dice, 6, 6, .86, .96);
    tufts(c, dice, 46, 1.2, 3.4);
}

void drifts(cairo_t *c) {
    Dice dice(4);
    facets(c, dice, 3, 9, .87, .97);
    tufts(c, dice, 7, 1, 2.2);
}

void slabs(cairo_t *c) {
    constexpr int kSlab = 32;
    Dice dice(5);
    box(c, 0, 0, kGround, kGround, grey(.84));
    for (int x = 0; x < kGround; x += kSlab)
        for (int y = 0; y < kGround; y += kSlab)
            box(c, x + 1, y + 1, kSlab - 1, kSlab - 1, grey(dice(.87, .97)));
    stains(c, dice, 10, 5);
}

// Mended again and again.
void tarmac(cairo_t *c) {
    Dice dice(6);
    box(c, 0, 0, kGround, kGround, grey(.92));
    for (int i = 0; i < 9; i++) {
        const Point p = {dice(0, kGround), dice(0, kGround)}, size = {dice(8, 34), dice(8, 34)};
        scattered(c, kGround, {p, {p.x + size.x, p.y}, {p.x + size.x, p.y + size.y}, {p.x, p.y + size.y}},
                  grey(dice(.86, .98)));
    }
    stains(c, dice, 12, 4);
}

// A lamp's light, which fills a plate. Such ground is drawn twice as bright (lamplit), so grey of one half is
// the unlit ground about it.
void lamplight(cairo_t *c) {
    constexpr Colour kLit{0xFFD07C};
    constexpr int kSteps = 14;
    box(c, 0, 0, 64, 64, grey(.5));
    for (int i = 1; i <= kSteps; i++)
        disc(c, 32, 32, 30 * (1 - .95 * i / kSteps), mix(grey(.5), kLit, std::pow(double(i) / kSteps, .8)));
}

const struct {
    std::string key;
    int size;
    Draw draw; // in its own pixels, on white
} kPatternPictures[kPatterns] = {
    {kWhiteTexture, 64, [](cairo_t *) {}}, // for lamps
    {"FWINDOW", 64, [](cairo_t *c) { box(c, 19, 16, 26, 30, kPane), box(c, 16, 46, 32, 4, kSill); }},
    {"FRIBBON", 64,
     [](cairo_t *c) { box(c, 0, 18, 64, 26, kPane), box(c, 29, 18, 6, 26, mix(kPane, kSill, .45)); }},
    {"FARCADE", 64,
     [](cairo_t *c) {
         box(c, 22, 24, 20, 30, kPane), disc(c, 32, 24, 10, kPane), box(c, 0, 60, 64, 4, kSill);
     }},
    {"FSHEET", 64, [](cairo_t *c) { box(c, 0, 0, 7, 64, kJoint), box(c, 32, 0, 4, 64, kSill); }},
    {"FSTONE", 64,
     [](cairo_t *c) {
         box(c, 0, 0, 64, 32, mix(kSill, kWhite, .7));
         box(c, 0, 0, 64, 3, kJoint), box(c, 0, 32, 64, 3, kJoint);
         box(c, 8, 0, 3, 32, kJoint), box(c, 40, 32, 3, 32, kJoint);
     }},
    {"FRIPPLE", 64, ripples},
    {"FLIT", 64, lit_windows},
    {"FSOIL", kGround, soil},
    {"FDRIFT", kGround, drifts},
    {"FSLAB", kGround, slabs},
    {"FTARMAC", kGround, tarmac},
    {"FLAMP", 64, lamplight},
};

} // namespace

std::vector<std::string> pattern_keys() {
    std::vector<std::string> keys;
    for (const auto &pattern : kPatternPictures)
        keys.push_back(pattern.key);
    return keys;
}

Painting pattern_picture(Pattern pattern, int size) {
    const auto &[key, own_size, draw] = kPatternPictures[pattern];
    const int pixels = size ? size : own_size;
    return paint(pixels, pixels, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        cairo_scale(c, 1. * pixels / own_size, 1. * pixels / own_size);
        box(c, 0, 0, own_size, own_size, {0xFFFFFF});
        draw(c);
    });
}

Bytes pattern_textures() {
    std::vector<Texture> set;
    for (int i = 0; i < kPatterns; i++)
        set.push_back({kPatternPictures[i].key, 4, pattern_picture(Pattern(i))});
    return texture_set(set);
}

} // namespace kit
