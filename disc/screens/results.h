// The tables of results, as the records of both menu programs have them.
#pragma once
#include "disc/paint/screen.h"
#include "prg/cmn/cik_record.h"

constexpr Type kHead{Type::kBold, 11.5, .5}, kWord{Type::kBold, 14, .5}, kName{Type::kRegular, 14, 0};
constexpr Colour kLine{0x5D5D7A};

// Rows of all tables, and where their words stand in them; the rank stands below the rows.
constexpr double kRowHigh = down(kRecordRows), kRowBase = 15.5, kRankBase = down(392);
constexpr double row_top(int row) {
    return down(kRecordTop + kRecordRows * row);
}

// Pictures of a table cover its ground, but not its lines.
void row_plate(cairo_t *c, double x, double y, double wide, Colour ground = kNight);

void result_heads(cairo_t *c, Colour ground);
void result_label(cairo_t *c, int row, Colour ground);

// Digits, signs and ranks, for a result's page of this colour. Ranks of lists stand on night.
void add_result_values(ScreenPictures &pictures, const IK_RECORD_PICTURES &numbers, Colour ground);
void no_rank(cairo_t *c, bool large); // in the place of a rank's picture
