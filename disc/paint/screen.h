// What the recipes of menus share: paintings of whole screens, cut into the pictures of a program's table.
#pragma once
#include "disc/paint/texture.h"
#include "prg/tl/tik_tex.h"

struct ScreenPictures {
    const IK_TextureINFO_tag *rows = ikstTexInfo.data(); // the table
    std::vector<Texture> set = {};

    // Cuts pictures `first` to `last` of the table out of a screen, at their places. Numbers without a
    // picture, and pictures that the set has already, are passed over. They get 4 or 8 bits, and share the
    // colours of `table`.
    void add(const Painting &screen, int first, int last, int bits, const char *table);
    void add(const Painting &screen, Pieces pieces, int bits, const char *table) {
        add(screen, pieces.first, pieces.last, bits, table);
    }
    void add(const Painting &screen, int number, int bits, const char *table) {
        add(screen, number, number, bits, table);
    }
    // Adds a picture that the program moves about. It is painted from its own top left corner.
    void add_loose(int number, int bits, const char *table, const Draw &draw);
    // Adds a picture of one colour, which the program stretches over its place.
    void add_plain(int number, Colour colour);
};

// A painting of the whole screen.
Painting screen(const Draw &draw);

// The ground of menus: cold air to the front, warm air behind it.
void menu_ground(cairo_t *c, const Points &front, const std::vector<Hill> &cold,
                 const std::vector<Hill> &warm);

// These fill the band of a menu: one or two lines at the left, and at the right what the buttons do.
void band_words(cairo_t *c, const char *words, double x = kLeftEdge, double wide = 440);
void band_hints(cairo_t *c, const std::vector<Hint> &what);

// Paints the ground of the records and the gallery: the title on a strip of the menus' ground, and night
// below.
void dark_screen(cairo_t *c, const char *title);

void foot(cairo_t *c, const std::vector<Hint> &what); // of such a screen: what the buttons do
// Paints what the gallery says of a locked piece. It stands where the captions do, so that every caption
// covers it.
void locked_caption(cairo_t *c, double x, const char *words);

// Turns a height in pixels into units.
constexpr double down(double pixels) {
    return pixels / kPixelsPerUnit;
}

// The small dialogue in the middle of the screen, with a yes and a no at its foot.
constexpr double kSheetX = 96, kSheetY = down(96), kSheetWide = 320, kSheetHigh = down(128), kPadding = 16;
void sheet(cairo_t *c);
void sheet_choices(cairo_t *c, bool yes, bool no); // which are painted as chosen
