// Films that are shot with the game's own renderer: SHOW plays a take (prg/show/takes.cpp) from the studio's
// disc, which has only what takes need, and saves its pictures and noises.
#pragma once
#include "disc/film/film.h"
#include "prg/show/footage.h"
#include <cstdio>
#include <memory>

constexpr double kTempo = 60. * kFilmRate / kBeat; // beats a minute
constexpr double moment(int bar, double beat = 0) {
    return (bar * kBar + beat * kBeat) / kFilmRate;
}

// A take while SHOW plays it.
class Footage {
public:
    explicit Footage(const std::string &take);

    double seconds() const { return double(pictures) / kFilmRate; }
    // Paints the picture of a moment of the take, which must be no earlier than the one before. The noises up
    // to it join the sound, in which the take begins at `begins`.
    void develop(cairo_t *c, double moment, SoundTrack &sound, double begins = 0);

private:
    std::string take;
    std::unique_ptr<std::FILE, int (*)(std::FILE *)> pipe;
    std::unique_ptr<Exposure> exposure = std::make_unique<Exposure>();
    int32_t pictures = 0, read = 0;
};

// The file of a film that is one take. `titles` paints over each picture, which comes out of black at the
// beginning and goes into it at the end.
//
// For the tests, and for whoever wants to see what encoding costs, every hundredth picture and the sound are
// kept as they went in: in the build's disc/proofs.
Bytes shoot(const std::string &take, const std::function<void(cairo_t *, double now)> &titles,
            SoundTrack sound);

// Titles. They are wiped in from the left.

// A night plate at the foot of the picture, between two moments. `words` paints on it, and gives where it
// ends.
constexpr double kCaptionBase = 356;
void caption(cairo_t *c, double now, double from, double to, const std::function<double(cairo_t *)> &words);
double caption_words(cairo_t *c, double x, const char *word, const char *sentence);
// The word mark over the sky, and a sentence under it.
void closing_title(cairo_t *c, double now, double from, const char *sentence);
