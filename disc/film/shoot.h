// Films that are shot with the game's own renderer: SHOW plays a take (prg/show/takes.cpp) from the studio's
// disc, which has only what takes need, and saves its pictures and noises.
#pragma once
#include "disc/film/film.h"
#include "prg/show/footage.h"

constexpr double kTempo = 60. * kFilmRate / kBeat; // beats a minute
constexpr double moment(int bar, double beat = 0) {
    return (bar * kBar + beat * kBeat) / kFilmRate;
}

// The file. `titles` paints over each picture, and the take's noises join the sound.
//
// For the tests, and for whoever wants to see what encoding costs, every hundredth picture and the sound are
// kept as they went in: in the build's disc/proofs.
Bytes shoot(const std::string &take, int pictures, const std::function<void(cairo_t *, double now)> &titles,
            SoundTrack sound);

// Titles. They are wiped in from the left.

// A night plate at the foot of the picture, between two moments. `words` paints on it, and gives where it
// ends.
constexpr double kCaptionBase = 356;
void caption(cairo_t *c, double now, double from, double to, const std::function<double(cairo_t *)> &words);
double caption_words(cairo_t *c, double x, const char *word, const char *sentence);
// The word mark over the sky, and a sentence under it.
void closing_title(cairo_t *c, double now, double from, const char *sentence);
