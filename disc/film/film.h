// What the recipe of a film works with: pictures that are painted for each moment, and a sound track.
#pragma once
#include "disc/film/reel.h"
#include "disc/sound/soundtrack.h"

// A film's picture fills the screen, so it is painted in the screen's units.
constexpr double kUnitsWide = 512, kUnitsHigh = 384;
Painting film_picture(const Draw &draw);
// Such a picture into another, pixel for pixel: what doesn't move is painted once.
void lay(cairo_t *c, const Painting &picture);
// Pixels of the form 0xRRGGBB, stretched to a size.
void lay_pixels(cairo_t *c, const uint32_t *pixels, int wide, int high, double to_wide, double to_high);

// How far `now` is on the way between two moments: 0 before, 1 after. `eased` starts and stops softly.
double between(double now, double from, double to);
double eased(double now, double from, double to);

// Black over the whole picture, which comes out of it at the beginning and goes into it at the end.
void fade_ends(cairo_t *c, double now, double seconds);

// The file. `draw` paints the picture of each moment, in seconds, one after the other and on black.
Bytes film(double seconds, const std::function<void(cairo_t *, double now)> &draw, const SoundTrack &sound,
           Encoding encoding = {});
