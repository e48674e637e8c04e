// The options: seven rows, each with what can be chosen and what is.
#include "disc/paint/screen.h"
#include "prg/tl/tik_tex.h"
#include <cmath>
#include <iterator>

namespace {
struct Row {
    const char *name, *sentence;
    std::vector<const char *> choices;
    std::vector<Hint> hints;
};
} // namespace
static const Hint kChange{kSides, "Change"}, kBack{kCross, "Back"};
static const Row kRows[] = {
    {"KEY SET", "Six ways to hold the pad.", {}, {{kCircle, "See them"}, kBack}},
    {"VIBRATION", "The pad shakes when you are hit.", {"ON", "OFF"}, {kChange, kBack}},
    {"SPEAKERS", "Stereo for two speakers, mono for one.", {"STEREO", "MONO"}, {kChange, kBack}},
    {"MUSIC", "Music in the battles.", {"ON", "OFF"}, {kChange, kBack}},
    {"EFFECTS", "How loud steps and shots are.", {}, {kChange, kBack}},
    {"MEMORY CARD",
     "Save the whole game now, or load it.",
     {"SAVE", "LOAD"},
     {kChange, {kCircle, "Do it"}, kBack}},
    {"AUTO-SAVE", "Saves after every stage.", {"ON", "OFF"}, {kChange, kBack}},
};
enum { KEYS, VIBRATION, SPEAKERS, MUSIC, EFFECTS, CARD, AUTO_SAVE };
constexpr double kBandTop = down(400), kValues[] = {236, 330}, kBarEnd = 438;
constexpr Type kWords{Type::kBold, 16, .5};

static double top(int row) {
    return down(kOptionTop + kOptionRows * row);
}

static void options(cairo_t *c) {
    const Points line = curve({{496, -30}, {474, 70}, {492, 170}, {470, 260}, {486, 340}, {480, 410}});
    menu_ground(c, line, {{60, 40, 170, .7}, {420, 330, 150, -.8}, {250, 180, 100, -.3}, {-40, 380, 100, .5}},
                {{560, 200, 90, .8}});
    front(c, line, 40, 44);
    text(c, kLeftEdge, 44.5, "OPTIONS", {Type::kBold, 22, 1}, kNight); // there is no room for more
    box(c, 0, kBandTop, 512, 384 - kBandTop, kNight);
}

// How a row's words are painted.
enum Look { kPlain, kChosen, kOnBar, kOnPlate };

static void word(cairo_t *c, double x, double y, const char *letters, Look look) {
    const double wide = width(c, letters, kWords);
    if (look == kOnPlate)
        box(c, x - 9, y + 5, wide + 18, 22, kWhite);
    if (look == kChosen)
        box(c, x, y + 25.2, wide, 2.6, kNight);
    text(c, x, y + 22, letters, kWords,
         look == kPlain   ? kLockedOnLight
         : look == kOnBar ? kLockedOnNight
                          : kNight);
}

// The choices of a row; `chosen` is the one that is painted as such.
static void choices(cairo_t *c, int row, int chosen, bool on_bar) {
    for (size_t i = 0; i < kRows[row].choices.size(); i++) {
        const Look look = int(i) == chosen ? on_bar ? kOnPlate : kChosen : on_bar ? kOnBar : kPlain;
        word(c, kValues[i], top(row), kRows[row].choices[i], look);
    }
}

// The ten blocks of the effects' volume. The program shows an eighth of the picture, and three fortieths more
// for each block.
static void blocks(cairo_t *c, Colour colour) {
    for (int i = 0; i < 10; i++)
        box(c, std::round(kValues[0] + 256 * .075 * i), top(EFFECTS) + 9, 15, 14, colour);
}

// The bar isn't blended, so its point is painted with hard steps.
static void bar(cairo_t *c, int row) {
    const double y = top(row);
    box(c, 0, y, kBarEnd, kBarHeight, kNight);
    cairo_set_antialias(c, CAIRO_ANTIALIAS_NONE);
    shape(c, {{kBarEnd, y + 16 - down(10)}, {kBarEnd + 10, y + 16}, {kBarEnd, y + 16 + down(10)}}, kNight);
    cairo_set_antialias(c, CAIRO_ANTIALIAS_DEFAULT);
}

static Bytes ground_and_question() {
    ScreenPictures pictures;
    pictures.add(screen(options), 119, 128, 8, "ground");
    pictures.add(screen([](cairo_t *c) {
                     sheet(c);
                     paragraph(c, kSheetX + kPadding, kSheetY + 25,
                               "Save the changed options\nto the memory card?", kSentence, kNight, kSheetWide,
                               17);
                 }),
                 129, 131, 4, "question");
    for (const bool chosen : {false, true})
        pictures.add(screen([&](cairo_t *c) {
                         sheet(c);
                         sheet_choices(c, chosen, chosen);
                     }),
                     chosen ? 134 : 132, chosen ? 135 : 133, 4, "question");
    return texture_set(pictures.set);
}

static Bytes rows() {
    ScreenPictures pictures;
    // On the ground.
    const auto on_ground = [&](int first, int last, const Draw &draw) {
        pictures.add(screen([&](cairo_t *c) {
                         options(c);
                         draw(c);
                     }),
                     first, last, 8, "ground");
    };
    on_ground(136, 148, [](cairo_t *c) {
        for (int i = 0; i < int(std::size(kRows)); i++)
            row(c, top(i), kRows[i].name, false, kSetting);
    });
    on_ground(177, 190, [](cairo_t *c) {
        for (int i = 0; i < int(std::size(kRows)); i++)
            choices(c, i, -1, false);
        for (int i = 0; i < 2; i++) // these do something: neither is ever the chosen one
            text(c, kValues[i], top(CARD) + 22, kRows[CARD].choices[size_t(i)], kWords, kNight);
        blocks(c, faint(kNight, .4));
    });
    static const int kChosenNumbers[][2] = {
        {VIBRATION, 191}, {SPEAKERS, 193}, {MUSIC, 195}, {AUTO_SAVE, 200}};
    for (const auto &[row, number] : kChosenNumbers)
        for (int i = 0; i < 2; i++)
            on_ground(number + i, number + i, [&](cairo_t *c) { choices(c, row, i, false); });
    pictures.add(screen([](cairo_t *c) { blocks(c, kNight); }), 197, 4, "blocks");
    for (int type = 0; type < 6; type++) {
        static const int kNumber[] = {231, 232, 234, 235, 237, 239};
        const char digit[] = {char('1' + type), 0};
        const auto value = [&](cairo_t *c) {
            text(c, kValues[0], top(KEYS) + 22, "TYPE", kWords, kNight);
            text(c, 285, top(KEYS) + 22, digit, kWords, kNight);
        };
        on_ground(230, 230, value);
        on_ground(kNumber[type], kNumber[type], value);
        pictures.add(screen([&](cairo_t *c) {
                         bar(c, KEYS);
                         text(c, 285, top(KEYS) + 22, digit, kWords, kWhite);
                     }),
                     222 + 3 * (type / 2) + type % 2, 4, "bar");
    }

    // On the selected row's bar.
    const auto on_bar = [&](int row, int first, int last, const Draw &draw) {
        pictures.add(screen([&](cairo_t *c) {
                         bar(c, row);
                         draw(c);
                     }),
                     first, last, 4, "bar");
    };
    for (int i = 0; i < int(std::size(kRows)); i++) {
        on_bar(i, 149 + 2 * i, 149 + 2 * i,
               [&](cairo_t *c) { text(c, kLeftEdge, top(i) + 22, kRows[i].name, kSetting, kWhite); });
        pictures.add(screen([&](cairo_t *c) {
                         box(c, 0, kBandTop, 512, 384 - kBandTop, kNight);
                         text(c, kLeftEdge, 360, kRows[i].sentence, kSmall, kWhite);
                         hints(c, 476, 360, kRows[i].hints, kSecondText, kRight);
                     }),
                     150 + 2 * i, 4, "words");
    }
    on_bar(KEYS, 221, 221, [](cairo_t *c) { text(c, kValues[0], top(KEYS) + 22, "TYPE", kWords, kWhite); });
    static const int kOnBarNumbers[][4] = {// row; all; the first and the second as the chosen one
                                           {VIBRATION, 204, 208, 213},
                                           {SPEAKERS, 206, 214, 216},
                                           {CARD, 211, 219, 220}};
    for (const auto &[row, all, first, second] : kOnBarNumbers) {
        on_bar(row, all, all + 1, [&](cairo_t *c) { choices(c, row, -1, true); });
        on_bar(row, first, first + (row == SPEAKERS), [&](cairo_t *c) { choices(c, row, 0, true); });
        on_bar(row, second, second, [&](cairo_t *c) { choices(c, row, 1, true); });
    }
    on_bar(EFFECTS, 209, 210, [](cairo_t *) {});
    on_bar(EFFECTS, 217, 218, [](cairo_t *c) {
        box(c, kValues[0] - 9, top(EFFECTS) + 5, 205, 22, kWhite);
        blocks(c, mix(kWhite, kNight, .3));
    });
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    return name == "SA_OP01.XTS" ? ground_and_question() : rows();
}
