// The film that stands for all those that the sample disc doesn't have: the front passes, and a sentence says
// so.
#include "disc/film/film.h"
#include <cmath>

constexpr double kSeconds = 4;

Bytes make(const std::string &) {
    // Both grounds are painted whole, once, before the film starts; each picture then only moves
    // the line between them.
    const Painting cold = film_picture([](cairo_t *c) {
        ground(c, {{{110, 150, 130, -1}, {330, -20, 120, .7}, {300, 330, 100, .6}},
                   kColdLow,
                   kColdHigh,
                   -1,
                   .75,
                   kColdLines});
    });
    const Painting warm = film_picture([](cairo_t *c) {
        ground(c, {{{430, 190, 130, 1.2}, {520, -30, 120, -.6}, {230, 320, 90, -.5}},
                   kWarmLow,
                   kWarmHigh,
                   -.6,
                   1.3,
                   kWarmLines});
    });
    const auto draw = [&](cairo_t *c, double now) {
        // The front moves 17.5 units a second to the east: at 2 seconds x is 335.
        const double x = std::lerp(300, 370, now / kSeconds);
        const Points line = curve({{x + 70, -30}, {x + 30, 60}, {x - 20, 150}, {x - 35, 250}, {x - 90, 360}});
        lay(c, cold);
        // The clip has to end before the front and the words are drawn, or they would be cut off
        // west of the line.
        cairo_save(c);
        clip_east(c, line);
        lay(c, warm);
        cairo_restore(c);
        front(c, line, 48);
        word_mark(c, kLeftEdge, 80, 28, kNight);
        band(c, "The sample disc has no film for this part of the story.", {});
        // Comes last, so that the black covers the words as well.
        fade_ends(c, now, kSeconds);
    };

    Score music(100);
    music.chords(kPad, 0, "Dm9", 0.5);
    music.melody(kGlass, 0, "d5:1 a5:3", 0.6);
    SoundTrack sound;
    sound.add(music, 0, 0.7);
    return film(kSeconds, draw, sound);
}
