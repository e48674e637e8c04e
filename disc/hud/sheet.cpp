#include "disc/hud/sheet.h"
#include <algorithm>
#include <iterator>

Texture sheet(const TK_SHEET &sheet, int bits, const Draw &draw) {
    return {sheet.key, bits, paint(sheet.w, sheet.h, draw)};
}

static bool is_empty(cairo_surface_t *sheet, const TK_RECT &cut) {
    cairo_surface_flush(sheet);
    const uint8_t *const alpha = cairo_image_surface_get_data(sheet) + 3;
    const int stride = cairo_image_surface_get_stride(sheet);
    for (int y = int(cut.y); y < int(cut.y + cut.h); y++)
        for (int x = int(cut.x); x < int(cut.x + cut.w); x++)
            if (alpha[y * stride + 4 * x])
                return false;
    return true;
}

void piece(cairo_t *c, const TK_PIECE &piece, const Draw &draw) {
    const TK_RECT &on = piece.at, &cut = piece.cut;
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_rectangle(c, cut.x, cut.y, cut.w, cut.h);
    cairo_clip(c);

    // From the screen's rectangle, as a square of side 1, to the sheet's.
    const cairo_matrix_t lay[] = {{cut.w, 0, 0, cut.h, cut.x, cut.y},
                                  {0, cut.h, -cut.w, 0, cut.x + cut.w, cut.y},
                                  {0, -cut.h, cut.w, 0, cut.x, cut.y + cut.h},
                                  {0, cut.h, cut.w, 0, cut.x, cut.y}};
    cairo_set_matrix(c, &lay[piece.turn]);
    cairo_scale(c, 1 / on.w, 1 / on.h);
    cairo_translate(c, -on.x, -on.y);
    cairo_scale(c, 1, kPixelsPerUnit);
    draw(c);
    cairo_restore(c);
    if (is_empty(cairo_get_target(c), cut))
        refuse("a piece of %s at %g, %g stays empty: it is painted beside its place", piece.sheet->key, cut.x,
               cut.y);
}

void label(cairo_t *c, const TK_RECT &within, double foot, std::string_view words, Type type, Colour colour,
           Align align) {
    const Point base = at(within.x + (align == kLeft     ? 0
                                      : align == kCentre ? within.w / 2
                                                         : within.w),
                          within.y + within.h - foot);
    cairo_save(c);
    cairo_translate(c, base.x, base.y);
    cairo_scale(c, std::min(1.0, within.w / width(c, words, type)), 1);
    text(c, 0, 0, words, type, colour, align);
    cairo_restore(c);
}

void words(cairo_t *c, const TK_PIECE &where, double foot, std::string_view words, Type type, Align align) {
    piece(c, where, [&](cairo_t *c) { label(c, where.at, foot, words, type, kPure, align); });
}

void plate(cairo_t *c, const TK_RECT &r, Colour colour) {
    shape(c, {at(r.x, r.y), at(r.x + r.w, r.y), at(r.x + r.w, r.y + r.h), at(r.x, r.y + r.h)}, colour);
}

const char *name_of(NAME name) {
    // The extra mode has a cell of its own for VEQ, and its briefing calls it what the story does. What the
    // player guards has one cell too, whether it is a carrier, its hangar or the gate of a lock.
    // clang-format off
    static const char *const kWords[] = {
        "UNKNOWN", "FRIEND",   "TAV",     "JOW",
        "BUQ",     "DEFEND",   "ZN",      "TRIM JET",
        "Q WING",  "KWO",      "YW1",     "YW2",
        "YUB",     "PUX",      "VEQ",     "KUX",
        "FIK",     "QOV",      "WUF",     "JIP",
        "HEB",     "KIB",      "VOK",     "HUV",
        "SOV",     "VUX",      "",        "YOZ",
        "JE2",     "HUW",      "QU1",     "XO1",
        "VEQ",     "DWI",      "YAZ",     "RUX",
        "TARGET",  "JOW 108",  "JOW 109", "ENEMY",
        "DEFEND",
    };
    // clang-format on
    static_assert(std::size(kWords) == size_t(NAME::defend) + 1);
    return kWords[size_t(name)];
}
