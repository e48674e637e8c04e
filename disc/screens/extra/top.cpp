// The top menu of the extra mode: the machines of both sides at the front, and three rows.
#include "disc/screens/extra/screens.h"

// The order is that of the rows: an item's number also picks its bar, its pieces and its message.
static const struct {
    const char *name, *sentence;
} kItems[kTopItems] = {
    {"QUIR MISSIONS", "Fly for the cold side. Good results open more of its machines."},
    {"VORX MISSIONS", "The same fields from the warm side, in the machines that you used to fight."},
    {"RECORDS", "The best machines of each mission, and their results."},
};

constexpr double kWords = 66, kBarWide = 296;

static double base(int item) {
    // The base line hangs on the bar's top edge, so words, bar and underline move together if the
    // table changes.
    return down(ikgXB_TMSelectedBar_Y[item]) + 20.5;
}

static void menu(cairo_t *c) {
    // The curve starts above the screen and ends below its 384 units, so neither end shows.
    const Points line = curve({{392, -30}, {372, 60}, {352, 150}, {290, 230}, {262, 320}, {250, 410}});
    menu_ground(c, line, {{110, 300, 130, -.9}, {150, 40, 140, .7}, {330, 60, 80, -.3}, {-40, 150, 90, .4}},
                {{470, 150, 130, 1}, {400, -40, 90, -.5}, {300, 400, 110, -.6}});
    front(c, line, 62, 44);
    portrait(c, machine_standing("TAV"), 160, 436, 12.5, 28, 4);
    portrait(c, machine_standing("YW2"), 446, 268, 11.5, -28, 4);
    word_mark(c, kWords + 1, 41, 13, kNight);
    text(c, kWords, 68, "TACTICS BATTLE", kTitle, kNight);
    foot_band(c, {{kCircle, "Select"}, {kCross, "Back"}});
}

// The program squeezes it into its place.
static Texture bar() {
    constexpr int kPixels = 512;
    const Painting bar = paint(kPixels, 32, [](cairo_t *c) {
        const double high = down(32);
        // Stretches the screen's units over all 512 pixels, so the shapes below can use the bar's
        // width on the screen. A place 256 wide would give a scale of 2. The height isn't scaled.
        cairo_scale(c, kPixels / place(kTopBar).w, 1);
        // The point starts one unit inside the bar's end, so no gap opens between them, and its
        // tip reaches 309.
        const Points point = {{kBarWide - 1, 3}, {kBarWide + 13, high / 2}, {kBarWide - 1, high - 3}};
        edge(c, point, mix(kColdLow, kColdHigh, .7), 1.2); // it isn't blended, so it brings some ground along
        shape(c, point, kNight);
        box(c, 0, 0, kBarWide, high, kNight);
    });
    return {place(kTopBar).bmpName, 4, bar};
}

static void message(cairo_t *c, const char *sentence) {
    constexpr double kX = 304, kY = down(288), kHigh = kFoot - kY;
    box(c, kX, kY, 512 - kX, kHigh, kNight);
    // The text wraps at 476 and must end at least 10 units above the foot. A longer sentence stops
    // the build instead of running into the band.
    if (paragraph(c, kX + kPadding, kY + 28, sentence, kSentence, kWhite, 476 - kX - kPadding, 17) >
        kY + kHigh - 10)
        refuse("too long for the top menu: %s", sentence);
}

static Bytes ground() {
    ExtraPictures pictures;
    pictures.ground(kTopGround, 8, "ground", menu);
    return texture_set(pictures.set);
}

static Bytes rows() {
    ExtraPictures pictures;
    // The bar has its own size and isn't cut from a screen, so it goes into the set directly.
    pictures.set.push_back(bar());
    for (int item = 0; item < kTopItems; item++) {
        const char *const name = kItems[item].name;
        const Pieces selected = ikgXB_TMSelectedName[item];
        // The distance from the selected names to the plain ones, taken from row 0 and used for
        // each row. It holds only while both groups are laid out alike: if selected names began at
        // 40 and plain ones at 30, a selected 42 would give 32.
        const int plain = kTopNames.first - ikgXB_TMSelectedName[0].first;
        pictures.whole({selected.first + plain, selected.last + plain}, 4, "names",
                       [&](cairo_t *c) { text(c, kWords, base(item), name, kRow, kNight); });
        pictures.whole(selected, 4, "words", [&](cairo_t *c) {
            box(c, kWords - 2, down(ikgXB_TMSelectedBar_Y[item]), width(c, name, kRow) + 4, down(32), kNight);
            text(c, kWords, base(item), name, kRow, kWhite);
        });
        pictures.whole(ikgXB_TMSelectedEffect[item], 4, "light", [&](cairo_t *c) {
            // The underline is one unit shorter than the name at both ends, and so stays within
            // the plate of the selected name.
            box(c, kWords + 1, base(item) + 3.4, width(c, name, kRow) - 2, down(2), kWhite);
        });
        pictures.whole(ikgXB_TMSelectedMessage[item], 4, "words",
                       [&](cairo_t *c) { message(c, kItems[item].sentence); });
    }
    return texture_set(pictures.set);
}

Bytes make(const std::string &name) {
    return name == "SA_TBM01.XTS" ? ground() : rows();
}
