// The six key sets: a pad between two columns that say what its keys do. All share one picture of the whole
// screen; where a set differs, pieces lie over it.
#include "disc/paint/screen.h"
#include "prg/tl/tik_option.h"
#include <cmath>

namespace {
struct Key {
    const char *sign; // null for a button that has a sign of its own
    Button button;
    Point on_pad;
};
} // namespace
enum {
    L2,
    L1,
    PAD,
    LEFT_STICK,
    L3,
    SELECT,
    R2,
    R1,
    TRIANGLE,
    CIRCLE,
    CROSS,
    SQUARE,
    RIGHT_STICK,
    R3,
    START,
    kKeys
};
constexpr int kRightColumn = R2;
static const Key kPad[kKeys] = {
    {"L2", {}, {206, 131}},         {"L1", {}, {206, 143}},        {"PAD", {}, {206, 177}},
    {"STICK", {}, {232, 211}},      {"L3", {}, {232, 211}},        {"SELECT", {}, {244, 180}},
    {"R2", {}, {306, 131}},         {"R1", {}, {306, 143}},        {nullptr, kTriangle, {306, 164}},
    {nullptr, kCircle, {319, 177}}, {nullptr, kCross, {306, 190}}, {nullptr, kSquare, {293, 177}},
    {"STICK", {}, {280, 211}},      {"R3", {}, {280, 211}},        {"START", {}, {268, 180}},
};

// What they do, as prg/gm/unit/pad.cpp has it: the first set, and how others differ.
using Words = std::array<const char *, kKeys>;
static const Words kFirst = {"Lock on",     "Turn left", "Wingmen",    "Move",         "Walk or run",
                             "Radar range", "Fixed gun", "Turn right", "Gun or blade", "Attack",
                             "Jump, step",  "Guard",     "Look round", "Turn about",   "Pause"};
static Words with(Words words, const std::vector<std::pair<int, const char *>> &changes) {
    for (const auto &[key, word] : changes)
        words[size_t(key)] = word;
    return words;
}
static const Words kBelow = with(kFirst, {{CIRCLE, "Jump, step"}, {CROSS, "Attack"}});
static const Words kBehind =
    with(kFirst, {{L2, "Turn left"}, {L1, "Lock on"}, {R2, "Turn right"}, {R1, "Fixed gun"}});
static const Words kSticks = with(kFirst, {{L1, "Step left"}, {R1, "Step right"}, {RIGHT_STICK, "Turn"}});

constexpr double kRowsTop = 84, kApart = 24, kColumns[] = {36, 346}, kWordsAt = 50;

static void pad(cairo_t *c) {
    cairo_save(c);
    cairo_translate(c, 256, 190); // between the columns
    cairo_scale(c, .84, .84);
    cairo_translate(c, -256, -196);
    const auto both = [&](const Points &left, Colour colour) {
        Points right;
        for (const Point &p : left)
            right.push_back({512 - p.x, p.y});
        shape(c, left, colour);
        shape(c, right, colour);
    };
    both({{186, 139}, {190, 126}, {222, 126}, {226, 139}}, kQuirJoint); // shoulders
    both({{256, 148},
          {256, 226},
          {214, 226},
          {196, 262},
          {176, 266},
          {166, 252},
          {176, 164},
          {190, 150},
          {222, 148}},
         kQuirDark);
    both({{214, 226}, {196, 262}, {176, 266}, {166, 252}, {169, 226}, {192, 216}},
         mix(kQuirDark, kQuirJoint, .5));
    for (const Point &p : {kPad[LEFT_STICK].on_pad, kPad[RIGHT_STICK].on_pad}) {
        disc(c, p.x, p.y, 14, kQuirJoint);
        disc(c, p.x, p.y, 9, kQuirLight);
    }
    const Point cross = kPad[PAD].on_pad;
    box(c, cross.x - 4.5, cross.y - 14, 9, 28, kQuirLight);
    box(c, cross.x - 14, cross.y - 4.5, 28, 9, kQuirLight);
    for (const int key : {TRIANGLE, CIRCLE, CROSS, SQUARE}) {
        const Point &p = kPad[key].on_pad;
        disc(c, p.x, p.y, 7.5, kNight);
        button(c, kPad[key].button, p.x, p.y, kWhite);
    }
    for (const int key : {SELECT, START})
        box(c, kPad[key].on_pad.x - 5, kPad[key].on_pad.y - 2, 10, 4, kQuirJoint);
    cairo_restore(c);
}

static void keys(cairo_t *c, const Words &words) {
    const Points line = curve({{500, -30}, {486, 60}, {496, 150}, {484, 230}, {492, 320}, {488, 410}});
    menu_ground(c, line, {{256, 190, 130, .9}, {20, 60, 120, -.6}, {480, 330, 120, -.7}, {60, 380, 110, .3}},
                {{560, 200, 90, .8}});
    front(c, line, 60, 44);
    text(c, kLeftEdge, 47, "KEY SET", kTitle, kNight);
    box(c, 180, 24, 332, kBarHeight, kNight);
    pad(c);
    for (int i = 0; i < kKeys; i++) {
        const bool right = i >= kRightColumn;
        const double x = kColumns[right], y = kRowsTop + kApart * (right ? i - kRightColumn : i);
        if (kPad[i].sign)
            key_sign(c, x, y + 12, kPad[i].sign, kNight);
        else
            button(c, kPad[i].button, x + 6, y + 8, kNight);
        text(c, x + kWordsAt, y + 12, words[size_t(i)], kSmall, kNight);
    }
    band(c);
    band_words(c, "Attack held and let go: the special weapon,\nor a stab through a guard.");
    band_hints(c, {{kSides, "Change"}, {kCircle, "Choose"}, {kCross, "Back"}});
}

// The rows of some keys, as a piece over the first set's picture.
static Painting rows(const Words &words, int first, int last) {
    return screen([&](cairo_t *c) {
        const bool right = first >= kRightColumn;
        const int row = right ? first - kRightColumn : first;
        cairo_rectangle(c, 0, kRowsTop + kApart * row, 512, kApart * (last - first + 1));
        cairo_clip(c);
        keys(c, words);
    });
}

Bytes make(const std::string &) {
    ScreenPictures pictures;
    const auto add = [&](const Painting &painting, int number) {
        pictures.add(painting, number, 8, "ground");
    };
    add(screen([](cairo_t *c) { keys(c, kFirst); }), kKeySheet);
    add(rows(kBelow, CIRCLE, CROSS), kAttackBelow);
    add(rows(kBehind, L2, L1), kTurnBehind[0]);
    add(rows(kBehind, R2, R1), kTurnBehind[1]);
    add(rows(kSticks, L2, L1), kTwoSticks[0]);
    add(rows(kSticks, R2, R1), kTwoSticks[1]);
    add(rows(kSticks, RIGHT_STICK, RIGHT_STICK), kTwoSticks[2]);
    for (int set = 0; set < kKeySets; set++)
        pictures.add(screen([=](cairo_t *c) {
                         box(c, 180, 24, 332, kBarHeight, kNight);
                         for (int i = 0; i < kKeySets; i++) {
                             const char digit[] = {char('1' + i), 0};
                             const double x = 212 + 40 * i;
                             if (i == set)
                                 box(c, x - 14, 29, 28, 22, kWhite);
                             text(c, x, 47, digit, kSetting, i == set ? kNight : kLockedOnNight, kCentre);
                         }
                     }),
                     kKeyNumber + set, 4, "sets");
    return texture_set(pictures.set);
}
