// The title's theme: a fifth that rises and comes down in steps, first in cold air, then in warm.
#include "disc/make/recipe.h"
#include "disc/sound/music.h"

Bytes make(const std::string &) {
    const std::string cold = "Dm9 Bbmaj7 Fmaj7 C6 | Gm9 Dm7 Bbmaj7 A7sus4:2 A7:2",
                      warm = "Fmaj9 C/E Dm7 Am7 | Bbmaj9 F/A Gm9 A7sus4:2 A7:2",
                      again = "Dm9 Bbmaj7 Fmaj7 C6 | Gm9 Dm7 Bbmaj7 C9sus4", end = "Bbmaj9 C6 Dadd9:8";
    const std::string theme = "d5:1 a5:3 | g5:1 f5 d5:2 | c5:1 a5:2 g5:1 | e5:3 d5:1 | "
                              "d5:1 bb5:2 a5:1 | f5:1 g5 a5:2 | g5:1.5 f5:.5 e5:1 d5 | ";
    const std::string answer = "c5:1 a5:2 g5:1 | g5:1.5 f5:.5 e5:2 | d5:1 f5:2 e5:1 | e5:1.5 d5:.5 c5:2 | "
                               "d5:1 f5 a5 c6 | bb5:.5 a5:1.5 f5:2 | g5:1 a5 bb5 d6 | e6:2 c#6:2";
    Score s(88);

    // Air and glass
    s.melody(kWind, 0, "d4:8 a4:8", 0.35);
    s.melody(kWind, 0, "-:2 a4:6 d5:8", 0.3);
    s.melody(kGlass, 1, "d5:1 a5:3 | -:4 | d5:1 a5:1 g5:2", 0.6);
    s.chords(kPad, 2, "Bbmaj7 C6", 0.4);

    // The theme, alone
    s.melody(kKeys, 4, theme + "e5:4", 0.85);
    s.chords(kPad, 4, cold, 0.45);
    s.steps(kBass, 4, cold, "0---------0---0-", 0.55);
    s.steps(kKeys, 4, cold, "..2...3...4...3.", 0.3, -12);
    s.drum(kShaker, 8, 4, "o.o.x.o.o.o.x.oo", 0.4);

    // Warm air
    s.melody(kStrings, 12, answer, 0.7);
    s.melody(kCello, 12, "a3:4 g3 f3 e3 | d3:2 f3 c4:4 | bb3:2 g3 a3:4", 0.65);
    s.chords(kPad, 12, warm, 0.5);
    s.steps(kBass, 12, warm, "0-----0---0-0---", 0.7);
    s.steps(kPluck, 12, warm, "1.2.3.2.4.3.2.3.", 0.3, 12);
    s.drum(kKick, 12, 8, "x.........o.....", 0.6);
    s.drum(kBrush, 12, 8, "....x.......x...", 0.6);
    s.drum(kShaker, 12, 8, "o.o.x.o.o.o.x.oo", 0.45);

    // Both
    s.drum(kHighTom, 19, 1, "........x.x.....", 0.6);
    s.drum(kLowTom, 19, 1, "............x.xx", 0.7);
    s.drum(kCymbal, 20, 1, "x...............", 0.7);
    s.melody(kStrings, 20, theme + "d5:4", 0.85);
    s.melody(kLead, 20, theme + "d5:4", 0.5);
    s.melody(kBrass, 20,
             "a4:1 f5:3 | d5:2 bb4 | a4:1 f5:2 e5:1 | c5:4 | bb4:1 g5:2 f5:1 | d5:2 f5 | d5:2 bb4 | bb4:2 g4",
             0.45);
    s.melody(kCello, 20, "d3:4 bb2 f3 c3 | g3 d3 bb2 c3", 0.7);
    s.chords(kPad, 20, again, 0.55);
    s.steps(kBass, 20, again, "0-----0---0-0-0-", 0.8);
    s.steps(kPluck, 20, again, "1.2.3.2.4.3.2.3.", 0.4, 12);
    s.drum(kKick, 20, 8, "x.....o...x.....", 0.8);
    s.drum(kSnare, 20, 8, "....x.......x..o", 0.55);
    s.drum(kHat, 20, 8, "o.x.o.x.o.x.o.xo", 0.5);
    s.drum(kLowTom, 23, 1, "..............xx", 0.6);

    // And the air is clear
    s.drum(kCymbal, 28, 1, "x...............", 0.5);
    s.melody(kGlass, 28, "d5:1 a5:3 | e5:1 g5:3 | d5:1 a5:1 e6:2 | f#6:4", 0.6);
    s.melody(kStrings, 28, "f5:4 g5 a5:8", 0.45);
    s.melody(kWind, 28, "-:8 d5:8", 0.35);
    s.chords(kPad, 28, end, 0.5);
    s.chords(kKeys, 28, end, 0.4);
    s.steps(kBass, 28, end, "0---------------", 0.6);
    return s.stream(2.8, 5000);
}
