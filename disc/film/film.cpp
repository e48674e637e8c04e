/*
 * Paints a film picture by picture: each moment's painting goes straight to the encoder and is
 * dropped before the next one is painted. The sound is then made for the same number of pictures,
 * and both are joined into the file. The other functions are for use inside a recipe's `draw`,
 * where easing and fades rest on one clamped time scale.
 */
#include "disc/film/film.h"
#include <algorithm>
#include <cmath>

Painting film_picture(const Draw &draw) {
    return paint(kFilmWidth, kFilmHeight, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        cairo_scale(c, kFilmWidth / kUnitsWide, kFilmHeight / kUnitsHigh);
        draw(c);
    });
}

void lay(cairo_t *c, const Painting &picture) {
    cairo_save(c);
    // Without this the picture, already in pixels, would be enlarged again by 640 / 512 = 1.25.
    cairo_identity_matrix(c);
    cairo_set_source_surface(c, picture.surface.get(), 0, 0);
    cairo_paint(c);
    cairo_restore(c);
}

void lay_pixels(cairo_t *c, const uint32_t *pixels, int wide, int high, double to_wide, double to_high) {
    auto *const bytes = reinterpret_cast<uint8_t *>(const_cast<uint32_t *>(pixels)); // They are only read.
    cairo_surface_t *const picture = cairo_image_surface_create_for_data(bytes, CAIRO_FORMAT_RGB24, wide,
                                                                         high, wide * int(sizeof *pixels));
    cairo_save(c);
    cairo_scale(c, to_wide / wide, to_high / high);
    cairo_set_source_surface(c, picture, 0, 0);
    // Beyond the picture its edge pixels go on; otherwise stretching would blend the edge with
    // nothing.
    cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_PAD);
    cairo_paint(c);
    cairo_restore(c);
    cairo_surface_destroy(picture);
}

// `from` and `to` must differ.
double between(double now, double from, double to) {
    return std::clamp((now - from) / (to - from), 0., 1.);
}

double eased(double now, double from, double to) {
    const double t = between(now, from, to);
    return t * t * (3 - 2 * t);
}

void fade_ends(cairo_t *c, double now, double seconds) {
    constexpr double kFade = 10. / kFilmRate, kLast = 1. / kFilmRate;
    // Black is reached as the last picture begins, not at `seconds`, which no picture shows: in 4
    // seconds the light falls from 3.633 to 3.967.
    const double light = between(now, 0, kFade) - between(now, seconds - kLast - kFade, seconds - kLast);
    if (light < 1)
        box(c, 0, 0, kUnitsWide, kUnitsHigh, {0x000000, 1 - light});
}

Bytes film(double seconds, const std::function<void(cairo_t *, double)> &draw, const SoundTrack &sound,
           Encoding encoding) {
    const auto pictures = size_t(std::lround(seconds * kFilmRate));
    Reel reel(kFilmWidth, kFilmHeight, encoding);
    for (size_t i = 0; i < pictures; i++)
        reel.add(film_picture([&](cairo_t *c) { draw(c, double(i) / kFilmRate); }));
    return film_file(reel.finish(), film_sound(sound.frames(seconds), pictures));
}
