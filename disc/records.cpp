// The records screen: a list of the stages, and the tables behind it.
#include "disc/machines.h"
#include "disc/screen.h"
#include "disc/stages.h"
#include "prg/cmn/cik_record.h"
#include "prg/tl/tik_tex.h"
#include <iterator>

constexpr Type kHead{Type::kBold, 11.5, .5}, kWord{Type::kBold, 14, .5}, kName{Type::kRegular, 14, 0};
constexpr Colour kLine{0x5D5D7A};

// Rows of all tables, and where their words stand in them.
constexpr double kHigh = down(kRecordRows), kBase = 15.5;
static double top(int row) {
    return down(kRecordTop + kRecordRows * row);
}

// Pictures of a table cover its ground, but not its lines.
static void plate(cairo_t *c, double x, double y, double wide, double high = kHigh) {
    box(c, x, y + down(1), wide, high - down(1), kNight);
}

// ---- the list ----

static void machine(cairo_t *c) {
    box(c, 0, 0, 512, 384, kNight);
    portrait(c, tav().posed(), 100, top(10), 13.5, -28, 6);
}

static void stage_row(cairo_t *c, int row, bool chosen) {
    const double y = top(row);
    if (chosen) {
        box(c, 192, y, 320, kHigh + down(1), kWhite);
        shape(c, {{192, y}, {180, y + kHigh / 2}, {192, y + kHigh}}, kWhite);
    } else {
        plate(c, 192, y, 320);
    }
    const Colour ink = chosen ? kNight : kWhite;
    if (row == int(std::size(kStages))) {
        text(c, 200, y + kBase, "ALL STAGES", kWord, ink);
        return;
    }
    const char digit[] = {char('1' + row), 0};
    text(c, 200, y + kBase, "STAGE", kWord, ink);
    text(c, 290, y + kBase, digit, kWord, ink);
    text(c, 308, y + kBase, kStages[row].name, kName, ink);
}

// ---- the tables ----

// A title over the table: "STAGE", and which.
static void title(cairo_t *c, const char *word, const char *digit = "", const char *name = "") {
    box(c, 0, down(71), 512, down(31), kNight);
    text(c, 210, 79, word, kSetting, kWhite);
    text(c, 276, 79, digit, kSetting, kWhite);
    text(c, 296, 79, name, kName, kSecondText);
}

// Flush right with the values, on either page.
static void heads(cairo_t *c) {
    box(c, 0, down(102), 512, down(18), kNight);
    text(c, 342, down(117), "LATEST", kHead, kSecondText, kRight);
    text(c, 458, down(117), "BEST", kHead, kSecondText, kRight);
}

static void label(cairo_t *c, int row) {
    static const struct {
        const char *word;
        bool is_value;
    } kLabels[] = {{"TIME", true},       {"DESTROYED", false}, {"Machines", true},
                   {"Ships", true},      {"Others", true},     {"AT THE END", false},
                   {"Durability", true}, {"Orders met", true}, {"ALTOGETHER", false}};
    static_assert(std::size(kLabels) == kRecordLabels);
    plate(c, 57, top(row), 128);
    const bool indented = row && kLabels[row].is_value;
    text(c, indented ? 73 : 57, top(row) + kBase, kLabels[row].word, indented ? kName : kHead,
         kLabels[row].is_value ? kWhite : kSecondText);
}

constexpr double kRankBase = down(392);
static void rank_label(cairo_t *c, double x) {
    box(c, x, down(365), 64, down(32), kNight);
    text(c, x, kRankBase, "RANK", kWord, kWhite);
}
static void rank_legend(cairo_t *c) {
    box(c, 134, down(365), 83, down(32), kNight);
    text(c, 138, kRankBase, "from G to S", kHead, kSecondText);
}

// ---- values ----

// The program puts the corner of their pictures at a row's top, or at 365 for large ranks.
static void grade(cairo_t *c, char letter, bool large) {
    const char word[] = {letter, 0};
    if (large) {
        box(c, 0, 0, 21, down(32), kNight);
        text(c, 10, down(27), word, {Type::kBold, 27, 0}, kWhite, kCentre);
    } else {
        plate(c, 0, 0, 21);
        text(c, 10, kBase, word, kSetting, kWhite, kCentre);
    }
}
static void sign(cairo_t *c, bool plus, bool large) {
    const double x = 6, y = down(large ? 6 : 7), r = large ? 4 : 3, line = large ? 2 : 1.6;
    box(c, x - r, y - line / 2, 2 * r, line, kWhite);
    if (plus)
        box(c, x - line / 2, y - r, line, 2 * r, kWhite);
}
static void dash(cairo_t *c, double x, double y, double wide, double high) { // in pixels
    box(c, x, down(y), wide, down(high), kLockedOnNight);
}

Bytes make(const std::string &) {
    ScreenPictures pictures;
    const auto ground = [&](int first, int last, int bits, const char *table, const Draw &draw) {
        pictures.add(screen(draw), first, last, bits, table);
    };
    const auto words = [&](int first, int last, const Draw &draw) { ground(first, last, 4, "words", draw); };
    const auto value = [&](int number, const Draw &draw) {
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(number)];
        pictures.set.push_back({t.bmpName, 4, paint(int(t.w), int(t.h), draw), "words"});
    };

    ground(240, 243, 8, "ground", [](cairo_t *c) { dark_screen(c, "RECORDS"); });
    pictures.add_plain(244, kNight);
    words(247, 250, [](cairo_t *c) {
        box(c, 0, 0, 512, 384, kNight);
        band_hints(c, {{kCircle, "Open"}, {kCross, "Back"}});
    });
    words(251, 254, [](cairo_t *c) {
        box(c, 0, 0, 512, 384, kNight);
        band_hints(c, {{kSides, "Turn the page"}, {kCross, "Back"}});
    });

    ground(245, 246, 8, "machine", machine);
    words(255, 255, [](cairo_t *c) {
        box(c, 0, top(0), 512, kHigh, kNight);
        for (int i = 0; i < 2; i++)
            box(c, 0, top(i), 512, down(1), kLine);
    });
    for (int row = 0; row < 9; row++) {
        words(row ? 258 + row : 256, 258 + row, [=](cairo_t *c) { stage_row(c, row, false); });
        words(row ? 273 + row : 269, row ? 273 + row : 273, [=](cairo_t *c) { stage_row(c, row, true); });
    }
    words(267, 268, [](cairo_t *c) { stage_row(c, 9, false); });
    words(282, 284, [](cairo_t *c) { stage_row(c, 9, true); });

    for (int i = 0; i < 9; i++) {
        const char digit[] = {char('1' + i), 0};
        words(i ? 286 + i : 285, 286 + i, [&](cairo_t *c) { title(c, "STAGE", digit, kStages[i].name); });
        words(i ? 330 + i : 328, 330 + i, [&](cairo_t *c) {
            plate(c, 67, top(i), 224);
            text(c, 67, top(i) + kBase, "STAGE", kWord, kWhite);
            text(c, 165, top(i) + kBase, digit, kWord, kWhite);
            text(c, 183, top(i) + kBase, kStages[i].name, kName, kWhite);
        });
        words(295 + i, 295 + i, [=](cairo_t *c) { label(c, i); });
    }
    words(326, 327, [](cairo_t *c) { title(c, "ALL STAGES"); });
    words(365, 366, heads);
    words(367, 368, [](cairo_t *c) { rank_label(c, 67); });
    words(369, 369, [](cairo_t *c) { rank_label(c, 57); });
    words(370, 371, rank_legend);

    for (int i = 0; i < 10; i++)
        value(312 + i, [=](cairo_t *c) {
            const char digit[] = {char('0' + i), 0};
            plate(c, 0, 0, kRecordDigit);
            figures(c, 0, 3, kRecordDigit, 16, digit, kWhite);
        });
    value(322, [](cairo_t *c) { dash(c, 3, 11, 7, 2); });
    value(323, [](cairo_t *c) {
        plate(c, 0, 0, 16);
        text(c, 2, kBase, "%", {Type::kBold, 11.5, 0}, kSecondText);
    });
    value(324, [](cairo_t *c) { box(c, 2, down(1), 2, down(5), kWhite); });
    value(325, [](cairo_t *c) {
        box(c, 1, down(1), 2, down(5), kWhite);
        box(c, 4, down(1), 2, down(5), kWhite);
    });
    for (int i = 0; i < 8; i++) {
        const char letter = i < 7 ? char('A' + i) : 'S';
        value(344 + i, [=](cairo_t *c) { grade(c, letter, false); });
        value(i < 7 ? 352 + i : 360, [=](cairo_t *c) { grade(c, letter, true); });
    }
    value(343, [](cairo_t *c) { dash(c, 4, 16, 14, 3); });
    value(359, [](cairo_t *c) { dash(c, 6, 12, 9, 2); });
    value(361, [](cairo_t *c) { sign(c, true, false); });
    value(362, [](cairo_t *c) { sign(c, false, false); });
    value(363, [](cairo_t *c) { sign(c, true, true); });
    value(364, [](cairo_t *c) { sign(c, false, true); });
    return texture_set(pictures.set);
}
