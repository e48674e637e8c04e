#include "disc/screen.h"
#include "prg/tl/tik_tex.h"
#include <algorithm>

void ScreenPictures::add(const Painting &screen, int first, int last, int bits, const char *table) {
    for (int i = first; i <= last; i++) {
        const IK_TextureINFO_tag &t = ikstTexInfo[size_t(i)];
        if (t.bmpName[0] &&
            std::none_of(set.begin(), set.end(), [&](const Texture &old) { return old.key == t.bmpName; }))
            set.push_back({t.bmpName, bits, cut(screen, int(t.x), int(t.y), int(t.w), int(t.h)), table});
    }
}

Painting screen(const Draw &draw) {
    return paint(512, 448, draw);
}

void menu_ground(cairo_t *c, const Points &front, const std::vector<Hill> &cold,
                 const std::vector<Hill> &warm) {
    ground(c, {cold, kColdLow, kColdHigh, -1.05, .75, kColdLines});
    cairo_save(c);
    clip_east(c, front);
    ground(c, {warm, {0xD08A25}, {0xE8AF4C}, -.6, 1.3, kWarmLines});
    cairo_restore(c);
}

void band_words(cairo_t *c, const char *words, double x, double wide) {
    constexpr double kBase = 341, kApart = 17;
    if (paragraph(c, x, kBase, words, kSentence, kWhite, wide, kApart) > kBase + kApart)
        refuse("more than two lines: %s", words);
}
void band_hints(cairo_t *c, const std::vector<Hint> &what) {
    hints(c, 476, 358, what, kSecondText, kRight);
}

void sheet(cairo_t *c) {
    box(c, kSheetX, kSheetY, kSheetWide, kSheetHigh, kWhite); // stands out on menus, too
}

static void choice(cairo_t *c, double x, const char *word, bool chosen) {
    constexpr double kPlate = 96;
    const double y = down(170), high = 24;
    box(c, x, y, kPlate, high, chosen ? kNight : kFog);
    text(c, x + kPlate / 2, y + 17.5, word, {Type::kBold, 16, .5}, chosen ? kWhite : kNight, kCentre);
}
void sheet_choices(cairo_t *c, bool yes, bool no) {
    choice(c, kSheetX + kPadding, "YES", yes);
    choice(c, kSheetX + 128, "NO", no);
}
