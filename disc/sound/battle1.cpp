// The cold front: a pulse in sixteenths, toms, and long strings above.
#include "disc/sound/music.h"

namespace {

constexpr int kStrain = 8; // bars
const std::string kRun = "0.0.0-0.0.0.v-n.", kDrive = "0.000.0-0.00u.vn";

void pulse(Score &s, int bar, const std::string &chords, double velocity) {
    s.steps(kPulse, bar, chords, kDrive, velocity);
    s.drum(kHat, bar, kStrain, "x.oox.oox.oox.ox", 0.75 * velocity);
    s.drum(kCymbal, bar, 1, "x...............", 0.9 * velocity);
}

// The front itself. The first time strings alone sing it, then with the cellos, and at last with all.
void front(Score &s, int bar, int players) {
    const std::string chords = "Em7:8 Cmaj7:8 Am9:8 Bm7:8";
    pulse(s, bar, chords, 0.75);
    s.chords(kPad, bar, chords, 0.35);
    s.steps(kPluck, bar, chords, "1.3.2.4.3.2.4.3.", players == 1 ? 0.35 : 0.5, 12);
    s.drum(kKick, bar, kStrain, "x.....x...x.....x.....x.x.x.....", 0.85);
    s.drum(kSnare, bar, kStrain, "....x.......x.......x..o....x..o", 0.7);
    s.drum(kLowTom, bar + kStrain - 1, 1, "........x.x.x.xx", 0.7);

    const std::string tune = "e5:1 b5:5 a5:1 g5 | g5:3 e5:5 | c5:1 e5 a5:4 b5:2 | a5:3 f#5:5";
    if (players == 2) {
        s.melody(kStrings, bar, "e5:1 b5:5 d6:1 b5 | c6:3 g5:5 | a5:1 b5 c6:4 e6:2 | d6:3 b5:5", 0.85);
        s.melody(kCello, bar, "g3:8 e3:8 c4:8 b3:8", 0.6);
        return;
    }
    s.melody(kStrings, bar, tune, players == 1 ? 0.75 : 0.85, players == 1 ? 0 : 12);
    if (players == 3) {
        s.melody(kLead, bar, tune, 0.7);
        s.melody(kBrass, bar, "b3:4 e4 | c4:4 g4 | e4:4 c4 | d4:4 f#4", 0.55);
    }
}

// The pressure climbs.
void rise(Score &s, int bar, const Instrument &sings, double velocity) {
    const std::string chords = "Cmaj7 D6 Em7 G/B | Cmaj7 D6 B7sus4 B7";
    pulse(s, bar, chords, velocity);
    s.chords(kPad, bar, chords, 0.45);
    s.steps(kBrass, bar, chords, "c--...c--...c---", 0.7 * velocity);
    s.melody(kCello, bar, "c4:4 a3 b3 d4 | e4 d4 e4 f#4", 0.6);
    s.melody(sings, bar,
             "e5:1.5 g5 b5:1 | a5:3 f#5:1 | g5:1.5 b5 e6:1 | d6:3 b5:1 |"
             " c6:1.5 b5 g5:1 | a5:1.5 b5 d6:1 | e6:4 | d#6:4",
             velocity);
    s.drum(kKick, bar, kStrain, "x.....x...x.x...", 0.85);
    s.drum(kSnare, bar, kStrain - 1, "....x.......x..o", 0.7);
    s.drum(kSnare, bar + kStrain - 1, 1, "o.o.o.o.ooooxxxx", 0.7);
}

// The eye of it.
void lull(Score &s, int bar, const Instrument &sings) {
    const std::string chords = "Am9:8 Em7:8 Fmaj7#11:8 B7sus4:4 B7:4";
    s.chords(kPad, bar, chords, 0.5);
    s.steps(kGlass, bar, chords, "1...3...2...4...", 0.4, 12);
    s.steps(kPluck, bar + 2, "Em7:8 Fmaj7#11:8 B7sus4:4 B7:4", "1.3.2.4.3.2.4.3.", 0.3, 12);
    s.steps(kBass, bar, chords, "0-------....v-n-", 0.45);
    s.melody(sings, bar, "-:2 e5:1 a5 | b5:4 | -:2 e5:1 g5 | b5:4 | a5:2 e5 | b5:4 | a5:4 | f#5:4", 0.6);
    s.drum(kLowTom, bar + 4, 4, "x.....x.....x.......x...x.x.x.xx", 0.6);
}

// Squalls, from all sides.
void squall(Score &s, int bar) {
    const std::string chords = "Cmaj7 D6 Bm7 Em7 | Cmaj7 Am7 F#m7b5 B7";
    pulse(s, bar, chords, 0.8);
    s.chords(kPad, bar, chords, 0.45);
    s.steps(kCello, bar, chords, "1.11.1.21.11.1.3", 0.55, -12);
    s.melody(kBrass, bar,
             "e5:2 g5 | f#5:2 a5 | b5:3 a5:1 | g5:4 | g5:1 e5 c5:2 | e5:1 c5 a4:2 | c5:2 e5 | d#5:4", 0.75);
    s.melody(kWind, bar, "-:3 b5:1 | -:3 a5:1 | -:3 d6:1 | -:2 b5:2 | -:4 | -:3 e6:1 | -:4 | b5:4", 0.6);
    s.drum(kKick, bar, kStrain, "x..x....x.x.....", 0.85);
    s.drum(kSnare, bar, kStrain, "....x..o.o..x...", 0.7);
    s.drum(kLowTom, bar, kStrain, "..............xx............x.xx", 0.6);
}

} // namespace

Bytes make(const std::string &) {
    constexpr int kHigher = 3;
    Score s(140);
    s.steps(kPulse, 0, "Em7:16", kRun, 0.6);
    s.melody(kWind, 0, "e5:8 b5:8", 0.4);
    s.drum(kLowTom, 2, 2, "x..x..x...x.x...x..x..x...xxx.xx", 0.6);

    int bar = 4;
    const auto then = [&](auto part, const auto &...how) {
        part(s, bar, how...);
        bar += kStrain;
    };
    then(front, 1);
    then(front, 2);
    then(rise, kLead, 0.8);
    then(lull, kWind);
    then(front, 3);
    then(squall);
    then(rise, kStrings, 0.9);
    then(lull, kGlass);
    s.free = true;
    s.key = kHigher;
    then(front, 1);
    then(squall);
    then(front, 2);
    then(rise, kStrings, 0.85);
    s.key = 0;
    then(lull, kKeys);
    then(front, 2);
    then(squall);
    then(front, 3);
    then(rise, kLead, 0.9);

    // Three blows, and it has passed
    s.steps(kBrass, bar, "Em7", "c--...c--...c---", 0.8);
    s.steps(kPulse, bar, "Em7", "0--...0--...0---", 0.9);
    s.drum(kKick, bar, 1, "X.....X.....X...", 0.9);
    s.drum(kCymbal, bar + 1, 1, "X...............", 0.9);
    s.drum(kLowTom, bar + 1, 1, "X...............", 0.9);
    s.chords(kPad, bar + 1, "Emadd9:12", 0.6);
    s.steps(kBass, bar + 1, "Emadd9", "0---------------", 0.9);
    s.melody(kStrings, bar + 1, "b5:8 -:4", 0.5);
    s.melody(kGlass, bar + 1, "-:4 | e5:1 b5:3 | -:4", 0.5);
    return s.stream(2.2, 5200, bar);
}
