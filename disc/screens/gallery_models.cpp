// The model viewer: the grid of the units' names, the frame of their pages, and the words of each.
#include "disc/paint/screen.h"
#include "disc/units/roster.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_units.h"
#include <iterator>

static_assert(std::size(kRoster) == kUnits);

// ---- the grid ----

// The program dims buttons to five eighths, and lights the chosen locked one up to twice its colour.
constexpr Colour kButton{0xF0F4FF}, kButtonWord = kNight, kLockedButton{0x383A5C}, kLock{0x8488B0};
constexpr double kButtonHigh = down(31);

static void button(cairo_t *c, double x, double y, const char *word, Colour plate, Colour ink) {
    box(c, x, y, 126, kButtonHigh, plate);
    text(c, x + 12, y + 19.5, word, kSetting, ink);
}

static void side(cairo_t *c, Side which, double x, double y, const char *word) {
    box(c, x, y, 64, down(96), kNight);
    emblem(c, which, x + 32, y + 27, 25, false);
    text(c, x + 32, y + 70, word, kHint, kSecondText, kCentre);
}

// ---- a unit's page ----

constexpr double kText = 48, kTextWide = 168; // the left column

static void page(cairo_t *c) {
    const Points line = curve({{500, -30}, {470, 90}, {486, 170}, {462, 260}, {474, 330}, {450, 410}});
    ground(c, {{{356, 220, 120, -1.1}, {500, -20, 120, .7}, {230, 400, 120, .5}},
               kTitleColdLow,
               kTitleColdHigh,
               -1.05,
               .75,
               kColdLines});
    cairo_save(c);
    clip_east(c, line);
    ground(c, {{{560, 200, 110, .8}, {500, 40, 90, -.4}}, {0xD08A25}, {0xE8AF4C}, -.6, 1.3, kWarmLines});
    cairo_restore(c);
    front(c, line, 60, 44);
}

static void page_hints(cairo_t *c) {
    box(c, 0, 0, 256, 384, kNight);
    hints(c, kText, 306, {{kSides, "Turn"}, {kTriangle, "Near"}, {kSquare, "Far"}}, kSecondText);
    hints(c, kText, 325, {{{}, "Put it back", "SELECT"}}, kSecondText);
    hints(c, kText, 344, {{{}, "Listen", "START"}}, kSecondText);
    hints(c, kText, 364, {{kCross, "Back"}}, kSecondText);
}

static void page_button(cairo_t *c, int which, bool chosen) {
    static const char *const kWords[] = {"ABOUT", "ARMS"};
    const double x = which ? 136 : kText, y = down(283);
    const double word = x + key_sign(c, x, y + 17, which ? "R1" : "L1", kLockedOnNight) + 5;
    const double wide = text(c, word, y + 17, kWords[which], kHint, chosen ? kWhite : kLockedOnNight);
    if (chosen)
        box(c, word, y + 21, wide, 2.6, kWhite);
}

static Bytes common() {
    ScreenPictures pictures;
    const auto words = [&](Pieces pieces, const char *table, const Draw &draw) {
        pictures.add(screen(draw), pieces, 4, table);
    };
    const auto word = [&](int number, const char *table, const Draw &draw) {
        words({number, number}, table, draw);
    };
    pictures.add(screen([](cairo_t *c) { dark_screen(c, "MODELS"); }), kModelStrip, 8, "ground");
    pictures.add_plain(kModelGround, kNight);
    words(kModelFoot, "words", [](cairo_t *c) { foot(c, {{kCircle, "Show"}, {kCross, "Back"}}); });
    pictures.add(screen([](cairo_t *c) {
                     side(c, kQuir, 14, down(86), "QUIR");
                     side(c, kVorx, 14, down(216), "VORX");
                 }),
                 kModelSides, 8, "sides");
    for (int slot = 0; slot < kSlots; slot++) {
        if (slot == kEmptySlot)
            continue;
        const int unit = unit_at(slot), number = ikgWZ[unit].chooseName;
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(number)];
        const double x = t.x, y = down(t.y);
        word(number, "buttons",
             [=](cairo_t *c) { button(c, x, y, kRoster[unit].name, kButton, kButtonWord); });
        word(number - kChosenButtons, "chosen",
             [=](cairo_t *c) { button(c, x, y, kRoster[unit].name, kWhite, kNight); });
    }
    word(kEmptyButton, "buttons", [](cairo_t *c) {
        button(c, 0, 0, "", kLockedButton, kLock);
        padlock(c, 63, 13, kLock);
    });

    pictures.add_plain(kPageGround, kNight);
    word(kPageLine, "words", [](cairo_t *c) { box(c, 0, 0, 16, down(1), kLockedOnNight); });
    pictures.add(screen(page), kPageView, 8, "page");
    word(kPageHints, "words", page_hints);
    const auto page_buttons = [&](Pieces pieces, int chosen) {
        words(pieces, "words", [=](cairo_t *c) {
            box(c, kText, down(277), kTextWide, down(38), kNight);
            for (int i = 0; i < 2; i++)
                page_button(c, i, i == chosen);
        });
    };
    page_buttons({kPageNames, kPageNames}, -1);
    page_buttons(kPageChosen[0], 0);
    page_buttons(kPageChosen[1], 1);
    return texture_set(pictures.set);
}

static Bytes unit_page(int unit) {
    const RosterUnit &words = kRoster[unit];
    const GALLERY_WZ &numbers = ikgWZ[unit];
    ScreenPictures pictures;
    pictures.add(screen([&](cairo_t *c) {
                     box(c, 0, 0, 512, 384, kNight);
                     const double wide = text(c, kText, 47, words.name, kTitle, kWhite);
                     const double x = kText + wide + 14;
                     if (x + text(c, x, 47, words.role, kSmall, kSecondText) >
                         kText + 64 * (numbers.viewExplain - numbers.viewName))
                         refuse("%s: its name's pieces are too few for \"%s\"", words.name, words.role);
                 }),
                 numbers.viewName, numbers.viewExplain - 1, 4, "words");
    const auto column = [&](int number, double end, const Draw &draw) {
        pictures.add(screen([&](cairo_t *c) {
                         box(c, kText, down(80), kTextWide, end - down(80), kNight);
                         draw(c);
                     }),
                     number, 4, "words");
    };
    column(numbers.viewExplain + 1, down(272), [&](cairo_t *c) {
        if (paragraph(c, kText, down(80) + 12, words.about, kSmall, kWhite, kTextWide, 15) > down(270))
            refuse("%s: its text is too long", words.name);
    });
    column(numbers.viewExplain, down(208), [&](cairo_t *c) {
        double y = down(80) + 12;
        for (const char *arm : arms_of(words)) {
            text(c, kText, y, arm, kSmall, kWhite);
            y += 16.5;
        }
    });
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    static const char *const kSets[kUnits] = {
        "SA_WZR04", "SA_WZR02", "SA_WZR03", "SA_WZR01", "SA_WZR05", "SA_WZR06", "SA_WZR07",
        "SA_WZR08", "SA_WZZ07", "SA_WZZ01", "SA_WZZ08", "SA_WZZ10", "SA_WZZ02", "SA_WZZ03",
        "SA_WZZ04", "SA_WZZ05", "SA_WZZ09", "SA_WZZ06", "SA_WZZ12", "SA_WZZ11", "SA_WZZ13"};
    for (int unit = 0; unit < kUnits; unit++)
        if (name == std::string(kSets[unit]) + ".XTS")
            return unit_page(unit);
    return common();
}
