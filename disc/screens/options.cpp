// The options: seven rows, each with what can be chosen and what is.
#include "disc/paint/screen.h"
#include "prg/tl/tik_option.h"
#include <cmath>

namespace {
struct Row {
    const char *name, *sentence;
    std::vector<const char *> choices;
    std::vector<Hint> hints;
};
} // namespace
static const Hint kChange{kSides, "Change"}, kBack{kCross, "Back"};
// The order must be that of the row numbers such as KEYS and CARD: the same index picks the text
// here, the height in `top` and the pieces in kOption. Rows without `choices` have values that are
// painted by code of their own.
static const Row kRows[kOptions] = {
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
// The two x positions of the values. `choices` takes kValues[i] for choice i, so a row can have no
// more than two.
constexpr double kBandTop = down(400), kValues[] = {236, 330}, kBarEnd = 438;
constexpr Type kWords{Type::kBold, 16, .5};

static double top(int row) {
    return down(kOptionTop + kOptionRows * row);
}

static void options(cairo_t *c) {
    // The curve runs from -30 to 410, past both ends of the 384 high picture, so that the front
    // has no visible end.
    const Points line = curve({{496, -30}, {474, 70}, {492, 170}, {470, 260}, {486, 340}, {480, 410}});
    menu_ground(c, line, {{60, 40, 170, .7}, {420, 330, 150, -.8}, {250, 180, 100, -.3}, {-40, 380, 100, .5}},
                {{560, 200, 90, .8}});
    front(c, line, 40, 44);
    text(c, kLeftEdge, 44.5, "OPTIONS", {Type::kBold, 22, 1}, kNight); // there is no room for more
    // Comes last, as it covers what the ground and the front have painted below kBandTop.
    box(c, 0, kBandTop, 512, 384 - kBandTop, kNight);
}

// How a row's words are painted.
enum Look { kPlain, kChosen, kOnBar, kOnPlate };

// Plate and underline are as wide as the letters measure, the plate with 9 more at either end. The
// plate has to be painted before the text, or it would cover it.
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
        // With `chosen` at 1 on the ground, choice 0 is plain and choice 1 underlined; on the bar,
        // choice 0 is kOnBar and choice 1 stands on a white plate. A `chosen` of -1 matches no
        // index, so nothing is marked.
        const Look look = int(i) == chosen ? on_bar ? kOnPlate : kChosen : on_bar ? kOnBar : kPlain;
        word(c, kValues[i], top(row), kRows[row].choices[i], look);
    }
}

// The ten blocks of the effects' volume. The program shows an eighth of the picture, and three fortieths more
// for each block.
static void blocks(cairo_t *c, Colour colour) {
    // A step is 256 * .075 = 19.2, so the blocks begin at 236, 255, 274, 294 and so on to 409.
    // Rounding keeps their sides on whole pixels, and makes the gaps between the 15 wide blocks 4
    // or 5.
    for (int i = 0; i < 10; i++)
        box(c, std::round(kValues[0] + 256 * .075 * i), top(EFFECTS) + 9, 15, 14, colour);
}

// The bar isn't blended, so its point is painted with hard steps.
static void bar(cairo_t *c, int row) {
    const double y = top(row);
    box(c, 0, y, kBarEnd, kBarHeight, kNight);
    cairo_set_antialias(c, CAIRO_ANTIALIAS_NONE);
    shape(c, {{kBarEnd, y + 16 - down(10)}, {kBarEnd + 10, y + 16}, {kBarEnd, y + 16 + down(10)}}, kNight);
    // Put back because callers go on painting in the same context.
    cairo_set_antialias(c, CAIRO_ANTIALIAS_DEFAULT);
}

static Bytes ground_and_question() {
    ScreenPictures pictures;
    pictures.add(screen(options), kOptionGround, 8, "ground");
    pictures.add(screen([](cairo_t *c) {
                     sheet(c);
                     paragraph(c, kSheetX + kPadding, kSheetY + 25,
                               "Save the changed options\nto the memory card?", kSentence, kNight, kSheetWide,
                               17);
                 }),
                 kSaveQuestion, 4, "question");
    for (const bool chosen : {false, true})
        pictures.add(screen([&](cairo_t *c) {
                         sheet(c);
                         sheet_choices(c, chosen, chosen);
                     }),
                     kSaveAnswers[chosen], 4, "question");
    return texture_set(pictures.set);
}

static Bytes rows() {
    ScreenPictures pictures;
    // On the ground.
    const auto on_ground = [&](Pieces pieces, const Draw &draw) {
        pictures.add(screen([&](cairo_t *c) {
                         // The ground comes first, so that a piece of this painting holds the
                         // words together with what lies behind them.
                         options(c);
                         draw(c);
                     }),
                     pieces, 8, "ground");
    };
    on_ground({kOption[KEYS].name.first, kOption[AUTO_SAVE].name.last}, [](cairo_t *c) {
        for (int i = 0; i < kOptions; i++)
            row(c, top(i), kRows[i].name, false, kSetting);
    });
    on_ground({kOption[VIBRATION].choices.first, kOption[AUTO_SAVE].choices.last}, [](cairo_t *c) {
        for (int i = 0; i < kOptions; i++)
            choices(c, i, -1, false);
        // The loop above has already painted SAVE and LOAD as plain choices. These go over them at
        // the same place, so they must come after it.
        for (int i = 0; i < 2; i++) // these do something: neither is ever the chosen one
            text(c, kValues[i], top(CARD) + 22, kRows[CARD].choices[size_t(i)], kWords, kNight);
        blocks(c, faint(kNight, .4));
    });
    // The rows where one of two values is in force. Value 0 goes to `chosen.first`, value 1 to the
    // number after it.
    for (const int row : {VIBRATION, SPEAKERS, MUSIC, AUTO_SAVE})
        for (int i = 0; i < 2; i++) {
            const int number = kOption[row].chosen.first + i;
            on_ground({number, number}, [&](cairo_t *c) { choices(c, row, i, false); });
        }
    // The same blocks at the places of the faint ones above, but at full strength and without a
    // ground.
    pictures.add(screen([](cairo_t *c) { blocks(c, kNight); }), kOption[EFFECTS].chosen, 4, "blocks");
    for (int type = 0; type < kKeySets; type++) {
        const char digit[] = {char('1' + type), 0};
        const auto value = [&](cairo_t *c) {
            text(c, kValues[0], top(KEYS) + 22, "TYPE", kWords, kNight);
            text(c, 285, top(KEYS) + 22, digit, kWords, kNight);
        };
        for (const int number : {kKeyValue[0].word, kKeyValue[type].number})
            on_ground({number, number}, value);
        // The digit stays at 285 as on the ground, so it doesn't shift when the bar comes.
        pictures.add(screen([&](cairo_t *c) {
                         bar(c, KEYS);
                         text(c, 285, top(KEYS) + 22, digit, kWords, kWhite);
                     }),
                     kKeyBar[type].number, 4, "bar");
    }

    // On the selected row's bar.
    const auto on_bar = [&](int row, Pieces pieces, const Draw &draw) {
        pictures.add(screen([&](cairo_t *c) {
                         bar(c, row);
                         draw(c);
                     }),
                     pieces, 4, "bar");
    };
    for (int i = 0; i < kOptions; i++) {
        on_bar(i, {kOption[i].bar, kOption[i].bar},
               [&](cairo_t *c) { text(c, kLeftEdge, top(i) + 22, kRows[i].name, kSetting, kWhite); });
        pictures.add(screen([&](cairo_t *c) {
                         box(c, 0, kBandTop, 512, 384 - kBandTop, kNight);
                         text(c, kLeftEdge, 360, kRows[i].sentence, kSmall, kWhite);
                         hints(c, 476, 360, kRows[i].hints, kSecondText, kRight);
                     }),
                     kOption[i].words, 4, "words");
    }
    on_bar(KEYS, {kKeyBar[0].word, kKeyBar[0].word},
           [](cairo_t *c) { text(c, kValues[0], top(KEYS) + 22, "TYPE", kWords, kWhite); });
    // MUSIC and AUTO-SAVE have the same ON and OFF as VIBRATION, and get no pictures here.
    for (const int row : {VIBRATION, SPEAKERS, CARD}) {
        on_bar(row, kOption[row].on_bar, [&](cairo_t *c) { choices(c, row, -1, true); });
        for (int i = 0; i < 2; i++)
            on_bar(row, kOption[row].on_plate[i], [&](cairo_t *c) { choices(c, row, i, true); });
    }
    on_bar(EFFECTS, kOption[EFFECTS].on_bar, [](cairo_t *) {});
    on_bar(EFFECTS, kOption[EFFECTS].on_plate[0], [](cairo_t *c) {
        // The plate reaches from 227 to 432, which leaves 9 before the first block and 8 after the
        // last, whose end is at 424.
        box(c, kValues[0] - 9, top(EFFECTS) + 5, 205, 22, kWhite);
        blocks(c, mix(kWhite, kNight, .3));
    });
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    return name == "SA_OP01.XTS" ? ground_and_question() : rows();
}
