// The records screen: a list of the stages, and the tables behind it.
#include "disc/screens/results.h"
#include "disc/stages/stages.h"
#include "disc/units/machines.h"
#include "prg/tl/tik_record.h"

// ---- the list ----

// Paints the machine that stands beside the list, from the strip to the screen's foot.
static void machine(cairo_t *c) {
    // The clip keeps the ground and the portrait inside the left 168 columns. Its height of 384
    // reaches past the picture's foot, so only its top edge and its sides matter.
    cairo_rectangle(c, 0, down(64), 168, 384);
    cairo_clip(c);
    ground(c, {{{84, 200, 110, -1.1}, {200, 20, 120, .7}, {-30, 400, 120, .5}},
               kTitleColdLow,
               kTitleColdHigh,
               -1.05,
               .75,
               kColdLines});
    portrait(c, machine_standing("TAV"), 92, 356, 13, -18, 6);
}

// "STAGE" is one picture for all rows, and ends where the row's own begins, at `x`.
static void stage_name(cairo_t *c, double x, int row, Colour ink) {
    // With `x` at 288, "STAGE" ends at 284, the number starts at 290 and the name at 310. The gap
    // at `x` keeps the shared word apart from what changes with the row.
    const double base = row_top(row) + kRowBase;
    text(c, x - 4, base, "STAGE", kWord, ink, kRight);
    text(c, x + 2, base, std::to_string(row + 1), kWord, ink);
    text(c, x + 22, base, kStages[row].name, kName, ink);
}

static void stage_row(cairo_t *c, int row, bool chosen) {
    constexpr double kNames = 288;
    const double y = row_top(row);
    if (chosen) {
        // Taller than a row by one line, so that it hides the line at the row's top and the one at
        // the next row's. The plate of a row that isn't chosen starts below its line instead.
        box(c, 192, y, 320, kRowHigh + down(1), kWhite);
        shape(c, {{192, y}, {180, y + kRowHigh / 2}, {192, y + kRowHigh}}, kWhite);
        needle(c, 212, y + kRowHigh / 2, 30);
    } else {
        row_plate(c, 192, y, 320);
    }
    const Colour ink = chosen ? kNight : kWhite;
    // Rows from kStoryStages on have no stage. Their words begin where "STAGE" begins in the other
    // rows: its width is taken off the point where it ends, 284.
    if (row < kStoryStages)
        stage_name(c, kNames, row, ink);
    else
        text(c, kNames - 4 - width(c, "STAGE", kWord), y + kRowBase, "ALL STAGES", kWord, ink);
}

// ---- the tables ----

// A title over the table: "STAGE", and which.
static void title(cairo_t *c, const char *word, const char *digit = "", const char *name = "") {
    // The three texts have fixed places, so a title can be split into a shared "STAGE" and the
    // digit and name that change. The empty defaults leave just the word.
    box(c, 0, down(71), 512, down(31), kNight);
    text(c, 210, 79, word, kSetting, kWhite);
    text(c, 276, 79, digit, kSetting, kWhite);
    text(c, 296, 79, name, kName, kSecondText);
}

// The last row. Both pages have the same picture of "RANK", and each its own word before it.
static void rank_label(cairo_t *c, const char *whose) {
    box(c, 0, down(365), 512, down(32), kNight);
    text(c, 57, kRankBase, whose, kWord, kWhite);
    text(c, 113, kRankBase, "RANK", kWord, kWhite);
}

Bytes make(const std::string &) {
    ScreenPictures pictures;
    const auto ground = [&](Pieces pieces, int bits, const char *table, const Draw &draw) {
        pictures.add(screen(draw), pieces, bits, table);
    };
    const auto words = [&](Pieces pieces, const Draw &draw) { ground(pieces, 4, "words", draw); };

    ground(kRecordStrip, 8, "ground", [](cairo_t *c) { dark_screen(c, "RECORDS"); });
    pictures.add_plain(kRecordGround, kNight);
    words(kListFoot, [](cairo_t *c) { foot(c, {{kCircle, "Open"}, {kCross, "Back"}}); });
    words(kPageFoot, [](cairo_t *c) {
        foot(c, {{kSides, "Turn the page"}, {kCross, "Back"}});
        text(c, 57, 358, "Ranks go from G up to A, and S.", kSmall, kSecondText);
    });

    ground(kListMachine, 8, "machine", machine);
    // One row's ground, with the line at its top and the one at the next row's top.
    words({kRecordCell, kRecordCell}, [](cairo_t *c) {
        box(c, 0, row_top(0), 512, kRowHigh, kNight);
        for (int i = 0; i < 2; i++)
            box(c, 0, row_top(i), 512, down(1), kLine);
    });
    for (int row = 0; row < 9; row++) {
        // Row 0 takes the range from the shared "STAGE" to its own name; row 3 takes just
        // kListName + 3. The shared picture is thus made once.
        words({row ? kListName + row : kListWord.first, kListName + row},
              [=](cairo_t *c) { stage_row(c, row, false); });
        // Row 0 again brings the shared pieces, here from kChosenPoint to kChosenEnd; the other
        // rows bring their name alone.
        words({row ? chosen_name(row) : kChosenPoint, row ? chosen_name(row) : kChosenEnd},
              [=](cairo_t *c) { stage_row(c, row, true); });
    }
    words(kListTotal, [](cairo_t *c) { stage_row(c, 9, false); });
    words(kChosenTotal, [](cairo_t *c) { stage_row(c, 9, true); });

    for (int i = 0; i < 9; i++) {
        const char digit[] = {char('1' + i), 0};
        words({i ? kPageStage + i : kPageWord, kPageStage + i},
              [&](cairo_t *c) { title(c, "STAGE", digit, kStages[i].name); });
        words({i ? kTotalStage + i : kTotalWord.first, kTotalStage + i}, [&](cairo_t *c) {
            row_plate(c, 67, row_top(i), 224);
            stage_name(c, 163, i, kWhite);
        });
        // There are as many labels as stages, nine, so one loop serves both.
        words({kPageLabel + i, kPageLabel + i}, [=](cairo_t *c) { result_label(c, i, kNight); });
    }
    words(kTotalTitle, [](cairo_t *c) { title(c, "ALL STAGES"); });
    words({kLast, kBest}, [](cairo_t *c) { result_heads(c, kNight); });
    words(kTotalRankWord, [](cairo_t *c) { rank_label(c, "TOTAL"); });
    words(kPageRankWord, [](cairo_t *c) { rank_label(c, "STAGE"); });

    add_result_values(pictures, kTitleResults, kNight);
    // The dash for a missing rank has a large size and, for the list, a small one.
    pictures.add_loose(kNoRank, 4, "words", [](cairo_t *c) { no_rank(c, true); });
    pictures.add_loose(kNoRankInList, 4, "words", [](cairo_t *c) { no_rank(c, false); });
    return texture_set(pictures.set);
}
