// The battle display's sheets. The program cuts its pieces out of them at fixed places, and shows frames at
// half strength: they are painted solid, with the gauge's window left open.
#include "disc/paint/texture.h"

// A piece is painted where the program shows it, in pixels from the middle of the screen.
static Point at(double x, double y) {
    return {x, y / kPixelsPerUnit};
}

static void piece(cairo_t *c, Point on_screen, Point on_sheet, const Draw &draw) {
    cairo_save(c);
    cairo_translate(c, on_sheet.x - on_screen.x, (on_sheet.y - on_screen.y) / kPixelsPerUnit);
    draw(c);
    cairo_restore(c);
}

// A plate with a window in a white line.
static void frame(cairo_t *c, const Points &plate, const Points &window) {
    cairo_new_path(c);
    for (const Points *points : {&plate, &window}) {
        cairo_new_sub_path(c);
        for (const Point &p : *points)
            cairo_line_to(c, p.x, p.y);
        cairo_close_path(c);
    }
    cairo_set_fill_rule(c, CAIRO_FILL_RULE_EVEN_ODD);
    ink(c, kNight);
    cairo_fill(c);
    cairo_set_fill_rule(c, CAIRO_FILL_RULE_WINDING);
    Points closed = window;
    closed.insert(closed.end(), window.begin(), window.begin() + 2);
    line(c, closed, kWhite, 1.5);
}

static void life(cairo_t *c) {
    frame(c, {at(-92, 193), at(87, 193), at(79, 217), at(-92, 217)},
          {at(-83, 194), at(82, 194), at(86, 203), at(-87, 203)});
    for (int i = 1; i < 4; i++)
        line(c, {at(-83 + 165 * i / 4., 204), at(-84 + 165 * i / 4., 208)}, kWhite, 1.3);
    const Point p = at(-86, 215);
    text(c, p.x, p.y, "LIFE", kLabel, kWhite);
}

static void boost(cairo_t *c) {
    frame(c, {at(-238, -95), at(-215, -87), at(-215, 87), at(-238, 95)},
          {at(-235, -89), at(-227, -86), at(-227, 86), at(-235, 89)});
    for (int i = 0; i <= 10; i++)
        line(c, {at(-226, 84 - 16.8 * i), at(i % 5 ? -222 : -218, 84 - 16.8 * i)}, kWhite, 1.3);
}

static void compass(cairo_t *c) {
    shape(c, {at(-114, -204), at(115, -204), at(105, -185), at(-104, -185)}, kNight);
    line(c, {at(-114, -203), at(115, -203)}, kWhite, 1.5);
}

// A quarter of the compass tape, one pixel to the degree; its own direction is at 10.
static void tape(cairo_t *c, double y, const char *direction, const char *next) {
    const auto label = [&](double x, const char *word) {
        text(c, 1 + x, at(0, y + 8).y, word, {Type::kBold, 9, 0}, kWhite, kCentre);
    };
    label(10, direction);
    label(55, next);
    for (const int x : {25, 40, 70, 85})
        line(c, {at(1.5 + x, y + 1), at(1.5 + x, y + 8)}, kWhite, 1.2);
}

static void panel(cairo_t *c) {
    piece(c, {-92, 193}, {0, 109}, life);
    piece(c, {-114, -204}, {0, 133}, compass);
    // The boost gauge's frame lies on its side: its foot is at the left.
    cairo_save(c);
    const cairo_matrix_t lying = {0,   1 / kPixelsPerUnit,          -kPixelsPerUnit, 0,
                                  100, (152 + 238) / kPixelsPerUnit};
    cairo_transform(c, &lying);
    boost(c);
    cairo_restore(c);
    tape(c, 190, "N", "NE");
    tape(c, 200, "E", "SE");
    tape(c, 210, "S", "SW");
    tape(c, 220, "W", "NW");
    figures(c, 0, 231, 8, 10, "0123456789:", kWhite);
    figures(c, 0, 242, 12, 13, "0123456789", kWhite);
}

// Pure white: the program darkens it downwards.
static void result(cairo_t *c) {
    constexpr Colour kPure{0xFFFFFF};
    figures(c, 0, 1, 14, 21, "0123456789'\"-%", kPure);
}

Bytes make(const std::string &) {
    return texture_set({{"ind_panel_01", 8, paint(256, 256, panel)},
                        {"result_st", 4, paint(256, 256, result)},
                        {"result_ex", 4, paint(256, 256, result)}});
}
