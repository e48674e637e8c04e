// The battle display's sheets. Their cells lie at fixed pixels: the program cuts them out.
#include "disc/texture.h"

static void panel(cairo_t *c) {
    figures(c, 0, 231, 8, 10, "0123456789:", kWhite);
    figures(c, 0, 242, 12, 13, "0123456789", kWhite);
}

// Pure white: the program darkens it downwards.
static void result(cairo_t *c) {
    constexpr Colour kPure{0xFFFFFF};
    figures(c, 0, 1, 14, 21, "0123456789'\"-%", kPure);
}

Bytes make(const std::string &) {
    return texture_set({{"ind_panel_01", 4, paint(256, 256, panel)},
                        {"result_st", 4, paint(256, 256, result)},
                        {"result_ex", 4, paint(256, 256, result)}});
}
