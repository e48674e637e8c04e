// The warm front: slow and heavy, brass over drums, and in its middle the answer from the title's theme.
#include "disc/sound/music.h"

namespace {

constexpr int kStrain = 8; // bars

// The march. Brass begins it, strings lie over it, and at last the guitar plays it too.
void march(Score &s, int bar, int players) {
    const std::string chords = "Cm7 Cm7 Abmaj7 Bb6 | Fm9 Cm/Eb Abmaj7 G7sus4:2 G7:2";
    const std::string theme = "c4:1 g4:2.5 f4:.5 | eb4:3 d4:1 | c4:1 ab4:2.5 g4:.5 | f4:3 d4:1 |"
                              " f4:1 c5:2.5 bb4:.5 | g4:3 eb4:1 | c5:1 eb5 c5 ab4 | g4:2 b4";
    s.steps(kPulse, bar, chords, "0-..0-0-u-..v-n.", 0.75);
    s.steps(kCello, bar, chords, "1.1.1.2.1.1.2.1.", 0.55, -12);
    s.chords(kPad, bar, chords, players == 1 ? 0.3 : 0.45);
    s.drum(kKick, bar, kStrain, "x.......x.x.....", 0.85);
    s.drum(kSnare, bar, kStrain, "....x.......x...", 0.6);
    s.drum(kLowTom, bar, kStrain, "x...o.x.x...x.o.x...o.x.x.o.x.xx", 0.55);
    s.drum(kHat, bar, kStrain, "o.x.o.x.", 0.5);
    s.drum(kCymbal, bar, 1, "x...............", 0.7);
    s.melody(kBrass, bar, theme, players == 1 ? 0.7 : 0.85);
    if (players >= 2)
        s.melody(kStrings, bar, "g5:4 | g5:3 f5:1 | eb5:4 | d5:3 f5:1 | ab5:4 | g5:3 eb5:1 | eb5:4 | d5:2 f5",
                 0.7, players == 3 ? 12 : 0);
    if (players == 3)
        s.melody(kLead, bar, theme, 0.6, 12);
}

// What it brings.
void warmth(Score &s, int bar, const Instrument &sings) {
    const std::string chords = "Ebmaj9 Bb/D Cm7 Gm7 | Abmaj9 Eb/G Fm9 G7sus4:2 G7:2";
    s.melody(sings, bar,
             "bb4:1 g5:2 f5:1 | f5:1.5 eb5:.5 d5:2 | c5:1 eb5:2 d5:1 | d5:1.5 c5:.5 bb4:2 |"
             " c5:1 eb5 g5 bb5 | ab5:.5 g5:1.5 eb5:2 | f5:1 g5 ab5 c6 | d6:2 b5",
             0.85);
    s.melody(kCello, bar, "g3:4 f3 eb3 d3 | c3:2 eb3 bb3:4 | ab3:2 f3 g3:4", 0.7);
    s.chords(kPad, bar, chords, 0.55);
    s.steps(kBass, bar, chords, "0-----v---u-n---", 0.8);
    s.steps(kPluck, bar, chords, "1.2.3.2.4.3.2.3.", 0.45, 12);
    s.drum(kKick, bar, kStrain, "x.....o...x.....", 0.75);
    s.drum(kSnare, bar, kStrain, "....x.......x...", 0.55);
    s.drum(kShaker, bar, kStrain, "o.o.x.o.o.o.x.oo", 0.5);
}

// The ford: a long way up, and down again.
void ford(Score &s, int bar) {
    const std::string chords = "Fm9 Bb7 Ebmaj7 Abmaj7 | Dm7b5 G7 Cm7 G7sus4:2 G7:2";
    s.melody(
        kStrings, bar,
        "ab5:2 c6 | bb5:2 ab5:1 f5 | g5:3 bb5:1 | c6:4 | f5:1 ab5 c6:2 | b5:2 g5:1 f5 | eb5:2 g5 | f5:2 b5",
        0.8);
    s.steps(kBrass, bar, chords, "c--.....c--.c-..", 0.5);
    s.chords(kPad, bar, chords, 0.5);
    s.steps(kPulse, bar, chords, "0-..0-0-v-..u-n.", 0.75);
    s.drum(kKick, bar, kStrain, "x.....x.x.......", 0.8);
    s.drum(kSnare, bar, kStrain, "....x..o....x...", 0.6);
    s.drum(kRide, bar, kStrain, "x.o.", 0.4);
    s.drum(kLowTom, bar + kStrain - 1, 1, "x.....x.x.x.xxxx", 0.65);
}

void still_air(Score &s, int bar, const Instrument &sings) {
    const std::string chords = "Abmaj7:8 Fm9:8 Cm7:8 G7sus4:4 G7:4";
    s.chords(kPad, bar, chords, 0.5);
    s.steps(kKeys, bar, chords, "1.2.3.4.3.2.4.3.", 0.45);
    s.steps(kBass, bar, chords, "0-------....v-n-", 0.45);
    s.melody(sings, bar, "c5:1 g5:3 | -:4 | c5:1 ab5:3 | -:4 | g5:1 eb5:1 d5:2 | -:4 | f5:4 | b5:4", 0.55);
    s.drum(kLowTom, bar + 4, 4, "x.......x.......x...x...x.x.xxxx", 0.7);
}

} // namespace

Bytes make(const std::string &) {
    constexpr int kHigher = 2;
    Score s(126);
    s.steps(kCello, 0, "Cm7:16", "1.1.1.2.1.1.2.1.", 0.6, -12);
    s.drum(kLowTom, 0, 4, "x.......x.......x.......x...x.x.", 0.7);
    s.melody(kWind, 2, "c5:4 g5:4", 0.4);

    int bar = 4;
    const auto then = [&](auto part, const auto &...how) {
        part(s, bar, how...);
        bar += kStrain;
    };
    then(march, 1);
    then(march, 2);
    then(warmth, kStrings);
    then(still_air, kGlass);
    then(march, 3);
    then(ford);
    s.free = true;
    s.key = kHigher;
    then(march, 2);
    then(warmth, kWind);
    then(ford);
    then(still_air, kKeys);
    s.key = 0;
    then(march, 1);
    then(warmth, kStrings);
    then(march, 2);
    then(ford);
    then(still_air, kGlass);
    then(march, 3);

    s.steps(kBrass, bar, "Cm7 Abmaj7:2 G7:2", "c--.....c--.....", 0.85);
    s.steps(kPulse, bar, "Cm7 Abmaj7:2 G7:2", "0--.....0--.....", 0.9);
    s.drum(kKick, bar, 2, "X.......X.......", 0.9);
    s.drum(kLowTom, bar, 2, "X..x..x.X..x.xxx", 0.7);
    s.drum(kCymbal, bar + 2, 1, "X...............", 0.9);
    s.chords(kPad, bar + 2, "Cmadd9:12", 0.6);
    s.melody(kBrass, bar + 2, "c4:1 g4:7 -:4", 0.7);
    s.steps(kBass, bar + 2, "Cmadd9:8", "0---------------................", 0.9);
    s.melody(kGlass, bar + 3, "c5:1 g5:3 | -:4", 0.5);
    return s.stream(2.4, 4600, bar);
}
