// The cold front: a pulse in sixteenths, toms, and long strings above.
#include "disc/make/recipe.h"
#include "disc/sound/music.h"

Bytes make(const std::string &) {
    const std::string front = "Em7:8 Cmaj7:8 Am9:8 Bm7:8", rise = "Cmaj7 D6 Em7 G/B | Cmaj7 D6 B7sus4 B7",
                      lull = "Am9:8 Em7:8 Fmaj7#11:8 B7sus4:4 B7:4";
    const std::string run = "0.0.0-0.0.0.0-0.", drive = "0.000.0-0.0.00.0";
    Score s(140);

    s.steps(kPulse, 0, "Em7:16", run, 0.6);
    s.melody(kWind, 0, "e5:8 b5:8", 0.4);
    s.drum(kLowTom, 2, 2, "x..x..x...x.x...x..x..x...xxx.xx", 0.6);

    for (int bar : {4, 12, 36}) {
        s.steps(kPulse, bar, front, drive, 0.75);
        s.chords(kPad, bar, front, 0.35);
        s.steps(kPluck, bar, front, "1.3.2.4.3.2.4.3.", bar == 4 ? 0.35 : 0.5, 12);
        s.drum(kKick, bar, 8, "x.....x...x.....x.....x.x.x.....", 0.85);
        s.drum(kSnare, bar, 8, "....x.......x.......x..o....x..o", 0.7);
        s.drum(kHat, bar, 8, "x.oox.oox.oox.ox", 0.55);
        s.drum(kLowTom, bar + 7, 1, "........x.x.x.xx", 0.7);
        s.drum(kCymbal, bar, 1, "x...............", 0.7);
    }
    s.melody(kStrings, 4, "e5:1 b5:5 a5:1 g5 | g5:3 e5:5 | c5:1 e5 a5:4 b5:2 | a5:3 f#5:5", 0.75);
    s.melody(kStrings, 12, "e5:1 b5:5 d6:1 b5 | c6:3 g5:5 | a5:1 b5 c6:4 e6:2 | d6:3 b5:5", 0.85);
    s.melody(kCello, 12, "g3:8 e3:8 c4:8 b3:8", 0.6);

    // The pressure climbs
    s.steps(kPulse, 20, rise, drive, 0.8);
    s.chords(kPad, 20, rise, 0.45);
    s.steps(kBrass, 20, rise, "c--...c--...c---", 0.55);
    s.melody(kLead, 20,
             "e5:1.5 g5 b5:1 | a5:3 f#5:1 | g5:1.5 b5 e6:1 | d6:3 b5:1 |"
             " c6:1.5 b5 g5:1 | a5:1.5 b5 d6:1 | e6:4 | d#6:4",
             0.8);
    s.drum(kKick, 20, 8, "x.....x.....x...", 0.85);
    s.drum(kSnare, 20, 7, "....x.......x...", 0.7);
    s.drum(kSnare, 27, 1, "o.o.o.o.ooooxxxx", 0.7);
    s.drum(kHat, 20, 8, "x.oox.oox.oox.ox", 0.55);
    s.drum(kCymbal, 20, 1, "x...............", 0.6);

    // The eye of it
    s.chords(kPad, 28, lull, 0.5);
    s.steps(kGlass, 28, lull, "1...3...2...4...", 0.4, 12);
    s.steps(kPluck, 30, "Em7:8 Fmaj7#11:8 B7sus4:4 B7:4", "1.3.2.4.3.2.4.3.", 0.3, 12);
    s.melody(kWind, 28, "-:2 e5:1 a5 | b5:4 | -:2 e5:1 g5 | b5:4 | a5:2 e5 | b5:4 | a5:4 | f#5:4", 0.6);
    s.drum(kLowTom, 32, 4, "x.....x.....x.......x...x.x.x.xx", 0.6);

    // The front
    s.melody(kLead, 36, "e5:1 b5:5 a5:1 g5 | g5:3 e5:5 | c5:1 e5 a5:4 b5:2 | a5:3 f#5:5", 0.7);
    s.melody(kStrings, 36, "e5:1 b5:5 a5:1 g5 | g5:3 e5:5 | c5:1 e5 a5:4 b5:2 | a5:3 f#5:5", 0.85, 12);
    s.melody(kBrass, 36, "b3:4 e4 | c4:4 g4 | e4:4 c4 | d4:4 f#4", 0.55);
    s.steps(kPulse, 44, rise, drive, 0.85);
    s.chords(kPad, 44, rise, 0.5);
    s.steps(kBrass, 44, rise, "c--...c--...c---", 0.6);
    s.melody(kStrings, 44,
             "e5:1.5 g5 b5:1 | a5:3 f#5:1 | g5:1.5 b5 e6:1 | d6:3 b5:1 |"
             " c6:1.5 b5 g5:1 | a5:1.5 b5 d6:1 | e6:4 | d#6:4",
             0.9);
    s.melody(kCello, 44, "c4:4 a3 b3 d4 | e4 d4 e4 f#4", 0.7);
    s.drum(kKick, 44, 8, "x.....x...x.x...", 0.9);
    s.drum(kSnare, 44, 7, "....x.......x..o", 0.75);
    s.drum(kSnare, 51, 1, "o.o.o.o.ooooxxxx", 0.75);
    s.drum(kHat, 44, 8, "x.oox.oox.oox.ox", 0.6);
    s.drum(kCymbal, 44, 1, "x...............", 0.8);

    // Three blows, and it has passed
    s.steps(kBrass, 52, "Em7", "c--...c--...c---", 0.8);
    s.steps(kPulse, 52, "Em7", "0--...0--...0---", 0.9);
    s.drum(kKick, 52, 1, "X.....X.....X...", 0.9);
    s.drum(kCymbal, 53, 1, "X...............", 0.9);
    s.drum(kLowTom, 53, 1, "X...............", 0.9);
    s.chords(kPad, 53, "Emadd9:12", 0.6);
    s.steps(kBass, 53, "Emadd9", "0---------------", 0.9);
    s.melody(kStrings, 53, "b5:8 -:4", 0.5);
    s.melody(kGlass, 53, "-:4 | e5:1 b5:3 | -:4", 0.5);
    return opus(s.played(2.2, 5200), 2, 112000);
}
