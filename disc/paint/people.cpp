/*
 * Builds faces from flat polygons in a square of 64. Most parts are given as one half, which both
 * mirrors about the middle and darkens on the right. bust paints from back to front, so each later
 * part hides the edges of those before it. eyelid and open_mouth go over a finished bust, and
 * their measures have to fit the eyes and lips that features paints.
 */
#include "disc/paint/people.h"

namespace people {
namespace {

constexpr Colour kDark{0x23283A}, kLips{0x5E2F2C};
constexpr double kMiddle = 32;

// Used twice in a row, this gives a third, deeper tone, as for the nose and the lines of age.
Colour shaded(Colour colour) {
    return mix(colour, kDark, .2);
}

// Paints a shape and its mirror image, which lies in the shade. The corners are counted from the middle
// outwards.
void both(cairo_t *c, const Points &half, Colour colour) {
    // A corner at {10, 8} comes to x = 22 on the left and 42 on the right. Halves that begin and
    // end at 0 meet in the middle, and others, such as the ears, stay two separate pieces.
    Points left, right;
    for (const Point &p : half) {
        left.push_back({kMiddle - p.x, p.y});
        right.push_back({kMiddle + p.x, p.y});
    }
    shape(c, left, colour);
    shape(c, right, shaded(colour));
}

// This has to come before the face, which then covers all but what juts out: the sides of a bob,
// or a knot above the head.
void hair_behind(cairo_t *c, const Person &p) {
    if (p.cut == kBob)
        both(c, {{0, 5}, {12, 7}, {19, 17}, {20, 43}, {14, 47}, {0, 47}}, shaded(p.hair));
    if (p.cut == kKnot)
        both(c, {{0, 0}, {5, 1}, {7, 6}, {0, 9}}, p.hair);
}

void hair_in_front(cairo_t *c, const Person &p) {
    // clang-format off
    switch (p.cut) {
    // The fringe, the bob and the swept hair are lopsided, so they are single shapes in the
    // square's own coordinates, without a shaded half.
    case kFringe:
        shape(c, {{16, 28}, {15, 15}, {21, 7}, {33, 4}, {45, 8}, {49, 17}, {48, 28}, {45, 21}, {38, 16}, {27, 20},
                  {19, 19}}, p.hair);
        break;
    case kBob:
        shape(c, {{17, 36}, {15, 17}, {21, 7}, {32, 5}, {44, 7}, {49, 17}, {47, 36}, {44, 22}, {27, 15}, {20, 22}},
              p.hair);
        break;
    case kSwept:
        shape(c, {{16, 27}, {14, 13}, {19, 9}, {18, 3}, {28, 6}, {32, 1}, {38, 5}, {49, 3}, {47, 10}, {50, 16},
                  {48, 27}, {44, 17}, {34, 14}, {30, 21}, {27, 15}, {20, 18}}, p.hair);
        break;
    case kCropped:
        both(c, {{0, 7}, {10, 8}, {15, 14}, {15, 26}, {13, 25}, {11, 15}, {0, 14}}, p.hair);
        break;
    case kKnot:
        both(c, {{0, 6}, {11, 8}, {16, 16}, {15, 28}, {13, 22}, {7, 16}, {0, 13}}, p.hair);
        break;
    case kBald:
        both(c, {{15.5, 18}, {15.5, 29}, {13, 27}, {13, 20}}, p.hair);
        break;
    }
    // clang-format on
}

void features(cairo_t *c, const Person &p, bool tense) {
    // Moves the inner ends of the brows, and y grows downwards. Tense, they drop to 25.3, below
    // the outer ends at 23; calm, they are at 23.1, almost level.
    const double knit = tense ? 1.8 : -.4;
    both(c, {{3, 23.5 + knit}, {10.5, 23}, {10.5, 24.8}, {3, 25.5 + knit}}, mix(p.hair, kDark, .5));
    both(c, {{3.5, 28}, {10, 27.6}, {9.5, 30.8}, {4, 30.8}}, kWhite);
    both(c, {{4.6, 27.8}, {8, 27.8}, {8, 31}, {4.6, 31}}, kDark);
    shape(c, {{kMiddle, 29}, {kMiddle + 3, 36.5}, {kMiddle - 2, 36.5}}, shaded(shaded(p.skin)));
    if (p.wears & kLined)
        both(c, {{5, 35}, {8.6, 41}, {7.4, 41}}, shaded(shaded(p.skin)));
    // The beard comes before the lips, so that it doesn't cover them, and the moustache after
    // them, so that it hangs over them. The beard reaches 1 beyond the corners of the chin,
    // whatever the jaw.
    if (p.wears & kBeard)
        both(c, {{0, 43.5}, {6, 43}, {13.5, 34}, {p.jaw + 1, 45}, {4, 50}, {0, 50.5}}, p.hair);
    if (tense)
        both(c, {{0, 39.4}, {3, 39.6}, {4.4, 42.6}, {0, 42.8}}, kLips);
    else
        both(c, {{0, 40.4}, {5.2, 39.2}, {2.8, 42}, {0, 42.4}}, kLips);
    if (p.wears & kMoustache)
        both(c, {{0, 37}, {5, 37}, {8, 41}, {0, 39.4}}, p.hair);
    if (p.wears & kGlasses)
        for (const double s : {-1, 1}) {
            // Mirrors by hand, since both fills shapes and glasses are lines of one colour. Each
            // side starts at the middle, where the two make the bridge.
            const auto x = [&](double out) { return kMiddle + s * out; };
            line(c, {{x(0), 28}, {x(2), 26.6}, {x(12), 26.6}, {x(11), 33}, {x(3), 33}, {x(2), 26.6}}, kFog,
                 1.1);
        }
}

void gear(cairo_t *c, const Person &p) {
    if (p.wears & kHeadset) {
        shape(c, {{13, 24}, {18, 22}, {18, 36}, {13, 34}}, kQuirLight);
        line(c, {{15, 35}, {19, 43}, {25, 44}}, kQuirLight, 1.6);
    }
    if (p.wears & kHelmet) {
        // The outline goes down the outside and comes back up the inside, which leaves the face
        // open.
        both(c, {{0, 2}, {12, 4}, {19, 14}, {20, 36}, {14, 47}, {12, 45}, {15, 33}, {14, 19}, {0, 17}},
             kQuirLight);
        both(c, {{0, 5}, {4, 13}, {0, 13}}, kQuirDark);
    }
    if (p.wears & kCap) {
        both(c, {{0, 2}, {18, 6}, {20, 10}, {15, 16}, {0, 15}}, kQuirLight);
        both(c, {{0, 14}, {15, 15}, {16, 19}, {8, 21.5}, {0, 22}}, kQuirJoint);
        both(c, {{0, 5}, {2.2, 9}, {0, 13}}, kQuirDark);
    }
}

} // namespace

void ground(cairo_t *c, const Person &p) {
    // The ground covers -64 to 128 both ways, three times the square, so a picture may show more
    // than the bust without bare edges.
    const Colour dark = p.side == kQuir ? Colour{0x2B3850} : Colour{0x6A2E22};
    box(c, -64, -64, 192, 192, dark);
    shape(c, {{-64, -64}, {128, -64}, {128, 8}, {-64, 74}}, mix(dark, kWhite, .1));
}

void bust(cairo_t *c, const Person &p, bool tense) {
    hair_behind(c, p);
    both(c, {{0, 47}, {18, 52}, {28, 64}, {0, 64}}, p.suit);
    both(c, {{0, 38}, {7, 38}, {8, 51}, {0, 57}}, shaded(p.skin));
    both(c, {{14, 26}, {16.5, 26}, {16, 33}, {13, 35}}, shaded(p.skin));
    // p.jaw sets only the corners at the chin, so a larger one makes the face squarer but no wider
    // at the cheeks.
    both(c, {{0, 8}, {9, 9}, {14, 16}, {14, 33}, {p.jaw, 43.5}, {2.5, 48}, {0, 48}}, p.skin);
    features(c, p, tense);
    hair_in_front(c, p);
    gear(c, p);
}

void name_plate(cairo_t *c, const Person &p) {
    constexpr Type kName{Type::kBold, 9.3, 1};
    constexpr double kWidest = 60;
    box(c, 0, 52, 64, 12, kNight);
    cairo_save(c);
    cairo_translate(c, kMiddle, 60);
    // Fits the name to the plate along x only. One 80 wide is squeezed by .75 to 60, and one 30
    // wide is stretched by no more than 1.4, to 42.
    cairo_scale(c, std::min(1.4, kWidest / width(c, p.name, kName)), 1);
    text(c, 0, 0, p.name, kName, kWhite, kCentre);
    cairo_restore(c);
}

void eyelid(cairo_t *c, const Person &p, bool right, double closed) {
    // The lid takes the tone of the half of the face that it lies on, or it would show as a patch.
    const auto x = [=](double out) { return right ? kMiddle + out : kMiddle - out; };
    // The lid's edge goes from 27.6 when open to 31.2 when shut, just below the eye, which ends at
    // 31.
    const double edge = 27.6 + 3.6 * closed;
    shape(c, {{x(3.1), 27.4}, {x(10.4), 27.1}, {x(10.2), edge}, {x(3.3), edge}},
          right ? shaded(p.skin) : p.skin);
    line(c, {{x(3.6), edge - .6}, {x(9.8), edge - .6}}, kDark, .7);
}

void open_mouth(cairo_t *c, double open) {
    // Only the lower lip moves: its middle sinks from 42.6 to 45, while the upper lip and the
    // teeth stay.
    both(c, {{0, 40}, {4.6, 39.7}, {3.4, 42.2 + 1.6 * open}, {0, 42.6 + 2.4 * open}}, kLips);
    both(c, {{0, 40.3}, {3.4, 40.1}, {3, 41}, {0, 41.2}}, kWhite);
}

} // namespace people
