// The records screen: a list of the stages, and the tables behind it.
#include "disc/machines.h"
#include "disc/results.h"
#include "disc/stages.h"
#include "prg/cmn/cik_record.h"
#include "prg/tl/tik_tex.h"
#include <iterator>

// ---- the list ----

static void machine(cairo_t *c) {
    box(c, 0, 0, 512, 384, kNight);
    portrait(c, tav().posed(), 100, row_top(10), 13.5, -28, 6);
}

// Rows count from 0, and the row just past the last stage stands for all of them. make() draws
// each row plain and chosen under separate numbers, with the words at the same places in both.
static void stage_row(cairo_t *c, int row, bool chosen) {
    const double y = row_top(row);
    if (chosen) {
        box(c, 192, y, 320, kRowHigh + down(1), kWhite);
        // The pointer sticks out 12 to the left of the plate, from 192 to 180, with its tip at
        // half the row's height.
        shape(c, {{192, y}, {180, y + kRowHigh / 2}, {192, y + kRowHigh}}, kWhite);
    } else {
        row_plate(c, 192, y, 320);
    }
    const Colour ink = chosen ? kNight : kWhite;
    // This has to return before the digit and the name are worked out, as kStages has no entry for
    // this row.
    if (row == int(std::size(kStages))) {
        text(c, 200, y + kRowBase, "ALL STAGES", kWord, ink);
        return;
    }
    // One character is enough for rows 0 to 8, which give '1' to '9'; row 9 would give ':'.
    const char digit[] = {char('1' + row), 0};
    text(c, 200, y + kRowBase, "STAGE", kWord, ink);
    text(c, 290, y + kRowBase, digit, kWord, ink);
    text(c, 308, y + kRowBase, kStages[row].name, kName, ink);
}

// ---- the tables ----

// A title over the table: "STAGE", and which.
static void title(cairo_t *c, const char *word, const char *digit = "", const char *name = "") {
    box(c, 0, down(71), 512, down(31), kNight);
    text(c, 210, 79, word, kSetting, kWhite);
    text(c, 276, 79, digit, kSetting, kWhite);
    text(c, 296, 79, name, kName, kSecondText);
}

// The ground starts at the same x as the word, so the label can be put at 67 and at 57 alike.
static void rank_label(cairo_t *c, double x) {
    box(c, x, down(365), 64, down(32), kNight);
    text(c, x, kRankBase, "RANK", kWord, kWhite);
}
static void rank_legend(cairo_t *c) {
    box(c, 134, down(365), 83, down(32), kNight);
    text(c, 138, kRankBase, "from G to S", kHead, kSecondText);
}

// The name goes unused: the same set is made whatever the file is called.
Bytes make(const std::string &) {
    ScreenPictures pictures;
    // Both ends of a range belong to it: 240 to 243 is followed by 244 on its own, and then by 245
    // to 246.
    const auto ground = [&](int first, int last, int bits, const char *table, const Draw &draw) {
        pictures.add(screen(draw), first, last, bits, table);
    };
    // These all share one table, and 4 bits tell only 16 colours apart, so a new shade in one
    // picture takes room from the others.
    const auto words = [&](int first, int last, const Draw &draw) { ground(first, last, 4, "words", draw); };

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
        box(c, 0, row_top(0), 512, kRowHigh, kNight);
        for (int i = 0; i < 2; i++)
            box(c, 0, row_top(i), 512, down(1), kLine);
    });
    // Row 0 takes more numbers than the rest. Plain, it has 256 to 258, row 1 has 259 and row 8
    // has 266; chosen, it has 269 to 273, row 1 has 274 and row 8 has 281. "ALL STAGES" follows at
    // 267 and 282, so a tenth stage would run into it.
    for (int row = 0; row < 9; row++) {
        words(row ? 258 + row : 256, 258 + row, [=](cairo_t *c) { stage_row(c, row, false); });
        words(row ? 273 + row : 269, row ? 273 + row : 273, [=](cairo_t *c) { stage_row(c, row, true); });
    }
    words(267, 268, [](cairo_t *c) { stage_row(c, 9, false); });
    words(282, 284, [](cairo_t *c) { stage_row(c, 9, true); });

    // Three runs are filled side by side: titles in 285 to 294, labels in 295 to 303 and the
    // table's rows in 328 to 338.
    for (int i = 0; i < 9; i++) {
        const char digit[] = {char('1' + i), 0};
        words(i ? 286 + i : 285, 286 + i, [&](cairo_t *c) { title(c, "STAGE", digit, kStages[i].name); });
        words(i ? 330 + i : 328, 330 + i, [&](cairo_t *c) {
            row_plate(c, 67, row_top(i), 224);
            text(c, 67, row_top(i) + kRowBase, "STAGE", kWord, kWhite);
            text(c, 165, row_top(i) + kRowBase, digit, kWord, kWhite);
            text(c, 183, row_top(i) + kRowBase, kStages[i].name, kName, kWhite);
        });
        words(295 + i, 295 + i, [=](cairo_t *c) { result_label(c, i, kNight); });
    }
    words(326, 327, [](cairo_t *c) { title(c, "ALL STAGES"); });
    words(365, 366, [](cairo_t *c) { result_heads(c, kNight); });
    words(367, 368, [](cairo_t *c) { rank_label(c, 67); });
    words(369, 369, [](cairo_t *c) { rank_label(c, 57); });
    words(370, 371, rank_legend);

    add_result_values(pictures, kTitleResults, kNight);
    pictures.add_loose(343, 4, "words", [](cairo_t *c) { no_rank(c, true); });
    pictures.add_loose(359, 4, "words", [](cairo_t *c) { no_rank(c, false); });
    return texture_set(pictures.set);
}
