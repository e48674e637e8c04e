/*
 * Paints what the result tables are made of: row plates, heads, labels, digits, signs and ranks.
 * Plates, heads and labels are painted at their place on the screen, while `add_result_values`
 * makes loose pictures with their corner at 0, 0, which the program sets where a value belongs.
 * Both kinds use the same row height, so a loose plate fits the row it is laid on. The page's
 * colour is handed down as `ground`.
 */
#include "disc/screens/results.h"
#include <iterator>

// Starts one line below the row's top and is one line less high, so it ends where the next row
// begins and leaves the line at the top to be seen.
void row_plate(cairo_t *c, double x, double y, double wide, Colour ground) {
    box(c, x, y + down(1), wide, kRowHigh - down(1), ground);
}

// The columns' heads stand flush right with the values, on either page.
void result_heads(cairo_t *c, Colour ground) {
    box(c, 0, down(102), 512, down(18), ground);
    text(c, 342, down(117), "LATEST", kHead, kSecondText, kRight);
    text(c, 458, down(117), "BEST", kHead, kSecondText, kRight);
}

void result_label(cairo_t *c, int row, Colour ground) {
    static const struct {
        const char *word;
        bool is_value;
    } kLabels[] = {{"TIME", true},       {"DESTROYED", false}, {"Machines", true},
                   {"Ships", true},      {"Others", true},     {"AT THE END", false},
                   {"Durability", true}, {"Secured", true},    {"ALTOGETHER", false}};
    static_assert(std::size(kLabels) == kRecordLabels);
    row_plate(c, 57, row_top(row), 128, ground);
    // Row 0, TIME, is a value but has no head above it, so it stays at 57. Row 2, Machines, is set
    // in to 73; row 1, DESTROYED, is a head and stands at 57.
    const bool indented = row && kLabels[row].is_value;
    text(c, indented ? 73 : 57, row_top(row) + kRowBase, kLabels[row].word,
         indented ? kName
         : row    ? kHead
                  : kWord,
         kLabels[row].is_value ? kWhite : kSecondText);
}

// ---- values ----

// The program puts the corner of their pictures at a row's top, or at 365 for large ranks.
static void grade(cairo_t *c, char letter, bool large, Colour ground) {
    const char word[] = {letter, 0};
    if (large) {
        box(c, 0, 0, 21, down(32), ground);
        text(c, 10, down(27), word, {Type::kBold, 27, 0}, kWhite, kCentre);
    } else {
        // Takes the plate's default night and not `ground`, as small ranks belong to the lists.
        row_plate(c, 0, 0, 21);
        text(c, 10, kRowBase + .8, word, kSetting, kWhite, kCentre);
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

void no_rank(cairo_t *c, bool large) {
    if (large)
        dash(c, 4, 16, 14, 3);
    else
        dash(c, 6, 12, 9, 2);
}

void add_result_values(ScreenPictures &pictures, const IK_RECORD_PICTURES &numbers, Colour ground) {
    const auto value = [&](int number, const Draw &draw) { pictures.add_loose(number, 4, "words", draw); };
    for (int i = 0; i < 10; i++)
        value(numbers.digits + i, [=](cairo_t *c) {
            const char digit[] = {char('0' + i), 0};
            row_plate(c, 0, 0, kRecordDigit, ground);
            figures(c, 0, 3, kRecordDigit, 16, digit, kWhite);
        });
    value(numbers.dash, [](cairo_t *c) { dash(c, 3, 11, 7, 2); });
    value(numbers.percent, [=](cairo_t *c) {
        row_plate(c, 0, 0, 16, ground);
        text(c, 2, kRowBase, "%", {Type::kBold, 11.5, 0}, kSecondText);
    });
    value(numbers.minutes, [](cairo_t *c) { box(c, 2, down(1), 2, down(5), kWhite); });
    value(numbers.seconds, [](cairo_t *c) {
        box(c, 1, down(1), 2, down(5), kWhite);
        box(c, 4, down(1), 2, down(5), kWhite);
    });
    for (const bool large : {true, false}) {
        const auto &rank = numbers.rank[large ? 0 : 1];
        // The letters follow the order of `grade`: 0 is G, 7 is S. The string has eight letters,
        // so `grade` can have no more than eight.
        for (size_t i = 0; i < std::size(rank.grade); i++)
            value(rank.grade[i], [=](cairo_t *c) { grade(c, "GFEDCBAS"[i], large, ground); });
        value(rank.plus, [=](cairo_t *c) { sign(c, true, large); });
        value(rank.minus, [=](cairo_t *c) { sign(c, false, large); });
    }
}
