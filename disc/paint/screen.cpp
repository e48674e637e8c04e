/*
 * Fills a set of textures from the rows of a table, and paints the grounds, captions and dialogue
 * parts that menus share. A row gives a picture its name and size, and, if it is cut from a whole
 * screen, its place there too. The painting functions keep no state, so their order is the order
 * of the layers: a ground or sheet first, then the words and choices on it.
 */
#include "disc/paint/screen.h"
#include <algorithm>

void ScreenPictures::add(const Painting &screen, int first, int last, int bits, const char *table) {
    for (int i = first; i <= last; i++) {
        const IK_TextureINFO_tag &t = rows[i];
        // Both ends of the range count. The first picture of a name stays, so of two screens that
        // show the same piece, the one added first decides its looks.
        if (t.bmpName[0] &&
            std::none_of(set.begin(), set.end(), [&](const Texture &old) { return old.key == t.bmpName; }))
            set.push_back({t.bmpName, bits, cut(screen, int(t.x), int(t.y), int(t.w), int(t.h)), table});
    }
}

// Unlike add, this doesn't look whether the name is in the set already, and texture_set refuses a
// name that comes twice.
void ScreenPictures::add_loose(int number, int bits, const char *table, const Draw &draw) {
    const IK_TextureINFO_tag &t = rows[number];
    set.push_back({t.bmpName, bits, paint(int(t.w), int(t.h), draw), table});
}

void ScreenPictures::add_plain(int number, Colour colour) {
    // All plain pictures share one table of 16 entries. The box is 8 units high, about 9.3 pixels,
    // so it fills all 8 rows.
    set.push_back(
        {rows[number].bmpName, 4, paint(8, 8, [&](cairo_t *c) { box(c, 0, 0, 8, 8, colour); }), "plain"});
}

Painting screen(const Draw &draw) {
    return paint(512, 448, draw);
}

void menu_ground(cairo_t *c, const Points &front, const std::vector<Hill> &cold,
                 const std::vector<Hill> &warm) {
    ground(c, {cold, kColdLow, kColdHigh, -1.05, .75, kColdLines});
    // The warm ground is painted over the cold one, and the clip keeps it east of the front.
    // Restoring ends the clip for whatever is painted next.
    cairo_save(c);
    clip_east(c, front);
    ground(c, {warm, {0xD08A25}, {0xE8AF4C}, -.6, 1.3, kWarmLines});
    cairo_restore(c);
}

void band_words(cairo_t *c, const char *words, double x, double wide) {
    constexpr double kBase = 341, kApart = 17;
    // The second line stands at 341 + 17 = 358, level with the hints of the band. A third would
    // stand at 375 and is refused.
    if (paragraph(c, x, kBase, words, kSentence, kWhite, wide, kApart) > kBase + kApart)
        refuse("more than two lines: %s", words);
}
void band_hints(cairo_t *c, const std::vector<Hint> &what) {
    hints(c, 476, 358, what, kSecondText, kRight);
}

constexpr double kStrip = down(64);

void dark_screen(cairo_t *c, const char *title) {
    // The front begins above the screen and ends below the strip, which is about 55 units high, so
    // neither end shows.
    const Points line = curve({{452, -30}, {430, 20}, {440, 60}, {420, 100}});
    cairo_save(c);
    cairo_rectangle(c, 0, 0, 512, kStrip);
    cairo_clip(c);
    menu_ground(c, line, {{70, 110, 110, .9}, {300, -30, 90, -.8}, {400, 90, 70, .5}}, {{520, 60, 90, .8}});
    front(c, line, 26, 44);
    cairo_restore(c);
    text(c, kLeftEdge, 45, title, kTitle, kNight);
    box(c, 0, kStrip, 512, 384 - kStrip, kNight);
}

void foot(cairo_t *c, const std::vector<Hint> &what) {
    box(c, 0, 0, 512, 384, kNight);
    band_hints(c, what);
}

void locked_caption(cairo_t *c, double x, const char *words) {
    constexpr double kBase = down(368) + 19;
    padlock(c, x + 6, kBase - 6, kLockedOnNight);
    text(c, x + 18, kBase, words, kSentence, kLockedOnNight);
}

void sheet(cairo_t *c) {
    box(c, kSheetX, kSheetY, kSheetWide, kSheetHigh, kWhite); // stands out on menus, too
}

static void choice(cairo_t *c, double x, const char *word, bool chosen) {
    constexpr double kPlate = 96;
    const double y = down(170), high = 24;
    // The plate is the whole sign of a choice that isn't chosen. A chosen one is filled with white
    // but for a rim of 2, and its word turns dark.
    box(c, x, y, kPlate, high, kNight);
    if (chosen) { // Its night edge sets it off from the sheet, and its point tells it from a plain frame.
        box(c, x + 2, y + 2, kPlate - 4, high - 4, kWhite);
        arrow(c, x + 14, y + high / 2, 90, kNight);
    }
    text(c, x + kPlate / 2, y + 17.5, word, {Type::kBold, 16, .5}, chosen ? kNight : kLockedOnNight, kCentre);
}
void sheet_choices(cairo_t *c, bool yes, bool no) {
    choice(c, kSheetX + kPadding, "YES", yes);
    choice(c, kSheetX + 128, "NO", no);
}
