// The menus' music, made to be forgotten while one reads: an electric piano, a round bass, brushes, and now
// and then the rising fifth.
#include "disc/make/recipe.h"
#include "disc/sound/music.h"

Bytes make(const std::string &) {
    const std::string verse = "Am9 Fmaj9 Cmaj9 G6 | Dm9 Am7 Fmaj9 E7sus4",
                      bridge = "Fmaj9 G6 Em7 Am9 | Dm9 G9sus4 Cmaj9 E7sus4", start = "Am9 Fmaj9 Cmaj9 G6",
                      end = "Fmaj9 G6 Am9:8";
    const std::string comp = "c-------..c-----c-----....c-----", walk = "0--...0-0---..0-";
    Score s(94, 0.14);

    s.steps(kKeys, 0, start, comp, 0.38);
    s.chords(kPad, 0, start, 0.35);
    s.steps(kBass, 2, "Cmaj9 G6", walk, 0.6);
    s.drum(kShaker, 2, 2, "o.o.x.o.o.o.x.oo", 0.4);

    for (int bar : {4, 12, 20, 28}) {
        const std::string &chords = bar == 20 ? bridge : verse;
        s.steps(kKeys, bar, chords, comp, 0.38);
        s.steps(kBass, bar, chords, walk, 0.7);
        s.chords(kPad, bar, chords, bar == 4 ? 0.35 : 0.45);
        s.drum(kKick, bar, 8, "x.........o.x...", 0.5);
        s.drum(kBrush, bar, 8, "....x.......x...", 0.5);
        s.drum(kShaker, bar, 8, "o.o.x.o.o.o.x.oo", 0.4);
        s.drum(kRim, bar, 8, "...............................o..........o...............o......", 0.4);
    }

    s.melody(kGlass, 12,
             "a4:1 e5:3 | -:1 d5 c5:2 | b4:1 g5:2 e5:1 | d5:3 -:1 |"
             " d5:1 a5:2 g5:1 | e5:3 -:1 | g5:1 e5 c5:2 | b4:2 d5",
             0.6);
    s.melody(kWind, 20,
             "c5:1 a5:2 g5:1 | e5:2 d5 | b4:1 g5:2 e5:1 | b4:1 c5 e5:2 |"
             " f5:1 e5 a5:2 | g5:1 f5 d5:2 | e5:4 | -:2 a4:1 b4",
             0.6);
    s.melody(kKeys, 28,
             "a4:1 e5:3 | -:1 g5:.5 e5 c5:2 | b4:1 g5:2 e5:1 | d5:2.5 e5:.5 g5:1 |"
             " a5:1.5 f5:.5 d5:2 | e5:3 c5:1 | g5:1 e5 c5:2 | b4:2 a4",
             0.6);
    s.melody(kGlass, 32, "-:2 d6:2 | -:2 c6 | -:2 e6 | -:2 d6", 0.35);

    s.steps(kKeys, 36, "Fmaj9 G6", comp, 0.38);
    s.chords(kKeys, 38, "Am9:8", 0.5);
    s.chords(kPad, 36, end, 0.35);
    s.steps(kBass, 36, end, "0---------0---0-0---------------0---------------", 0.6);
    s.drum(kShaker, 36, 2, "o.o.x.o.o.o.x.oo", 0.35);
    s.melody(kGlass, 38, "a4:1 e5:1 b5:2 | -:4", 0.5);
    return s.stream(1.8, 4200, 36);
}
