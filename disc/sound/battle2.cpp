// The warm front: slow and heavy, brass over drums, and in its middle the answer from the title's theme.
#include "disc/make/recipe.h"
#include "disc/sound/music.h"

Bytes make(const std::string &) {
    const std::string march = "Cm7 Cm7 Abmaj7 Bb6 | Fm9 Cm/Eb Abmaj7 G7sus4:2 G7:2",
                      warm = "Ebmaj9 Bb/D Cm7 Gm7 | Abmaj9 Eb/G Fm9 G7sus4:2 G7:2";
    const std::string theme = "c4:1 g4:2.5 f4:.5 | eb4:3 d4:1 | c4:1 ab4:2.5 g4:.5 | f4:3 d4:1 |"
                              " f4:1 c5:2.5 bb4:.5 | g4:3 eb4:1 | c5:1 eb5 c5 ab4 | g4:2 b4";
    const std::string answer = "bb4:1 g5:2 f5:1 | f5:1.5 eb5:.5 d5:2 | c5:1 eb5:2 d5:1 | d5:1.5 c5:.5 bb4:2 |"
                               " c5:1 eb5 g5 bb5 | ab5:.5 g5:1.5 eb5:2 | f5:1 g5 ab5 c6 | d6:2 b5";
    const std::string tread = "0-..0-0-0-..0-..", toms = "x...o.x.x...x.o.x...o.x.x.o.x.xx";
    Score s(126);

    s.steps(kCello, 0, "Cm7:16", "1.1.1.2.1.1.2.1.", 0.6, -12);
    s.drum(kLowTom, 0, 4, "x.......x.......x.......x...x.x.", 0.7);
    s.melody(kWind, 2, "c5:4 g5:4", 0.4);

    for (int bar : {4, 12, 36}) {
        s.steps(kPulse, bar, march, tread, 0.75);
        s.steps(kCello, bar, march, "1.1.1.2.1.1.2.1.", 0.55, -12);
        s.chords(kPad, bar, march, bar == 4 ? 0.3 : 0.45);
        s.drum(kKick, bar, 8, "x.......x.x.....", 0.85);
        s.drum(kSnare, bar, 8, "....x.......x...", 0.6);
        s.drum(kLowTom, bar, 8, toms, 0.55);
        s.drum(kHat, bar, 8, "o.x.o.x.", 0.5);
        s.drum(kCymbal, bar, 1, "x...............", 0.7);
        s.melody(kBrass, bar, theme, bar == 4 ? 0.7 : 0.85);
    }
    s.melody(kStrings, 12, "g5:4 | g5:3 f5:1 | eb5:4 | d5:3 f5:1 | ab5:4 | g5:3 eb5:1 | eb5:4 | d5:2 f5",
             0.7);

    // What it brings
    s.melody(kStrings, 20, answer, 0.85);
    s.melody(kCello, 20, "g3:4 f3 eb3 d3 | c3:2 eb3 bb3:4 | ab3:2 f3 g3:4", 0.7);
    s.chords(kPad, 20, warm, 0.55);
    s.steps(kBass, 20, warm, "0-----0---0-0---", 0.8);
    s.steps(kPluck, 20, warm, "1.2.3.2.4.3.2.3.", 0.45, 12);
    s.drum(kKick, 20, 8, "x.....o...x.....", 0.75);
    s.drum(kSnare, 20, 8, "....x.......x...", 0.55);
    s.drum(kShaker, 20, 8, "o.o.x.o.o.o.x.oo", 0.5);

    // Still air
    s.chords(kPad, 28, "Abmaj7:8 Fm9:8 Cm7:8 G7sus4:4 G7:4", 0.5);
    s.steps(kKeys, 28, "Abmaj7:8 Fm9:8 Cm7:8 G7sus4:4 G7:4", "1.2.3.4.3.2.4.3.", 0.45);
    s.melody(kGlass, 28, "c5:1 g5:3 | -:4 | c5:1 ab5:3 | -:4 | g5:1 eb5:1 d5:2 | -:4 | f5:4 | b5:4", 0.55);
    s.drum(kLowTom, 32, 4, "x.......x.......x...x...x.x.xxxx", 0.7);

    s.melody(kLead, 36, theme, 0.6, 12);
    s.melody(kStrings, 36, "g5:4 | g5:3 f5:1 | eb5:4 | d5:3 f5:1 | ab5:4 | g5:3 eb5:1 | eb5:4 | d5:2 f5",
             0.75, 12);

    s.steps(kBrass, 44, "Cm7 Abmaj7:2 G7:2", "c--.....c--.....", 0.85);
    s.steps(kPulse, 44, "Cm7 Abmaj7:2 G7:2", "0--.....0--.....", 0.9);
    s.drum(kKick, 44, 2, "X.......X.......", 0.9);
    s.drum(kLowTom, 44, 2, "X..x..x.X..x.xxx", 0.7);
    s.drum(kCymbal, 46, 1, "X...............", 0.9);
    s.chords(kPad, 46, "Cmadd9:12", 0.6);
    s.melody(kBrass, 46, "c4:1 g4:7 -:4", 0.7);
    s.steps(kBass, 46, "Cmadd9:8", "0---------------................", 0.9);
    s.melody(kGlass, 47, "c5:1 g5:3 | -:4", 0.5);
    return opus(s.played(2.4, 4600), 2, 112000);
}
