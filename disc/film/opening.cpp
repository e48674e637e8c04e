// The opening: a bar for each side, and then they meet, to the title's theme.
#include "disc/film/shoot.h"

namespace {

void introduce(cairo_t *c, double now, int bar, Side side, const char *name, const char *sentence) {
    // The two spans don't overlap: the first ends at moment(1), the second begins at moment(1,
    // .75).
    caption(c, now, moment(bar, .75), moment(bar + 1), [=](cairo_t *c) {
        emblem(c, side, kLeftEdge + 12, kCaptionBase - 7, side == kQuir ? 15 : 12, false);
        const double x = kLeftEdge + 36;
        return caption_words(c, x, name, sentence);
    });
}

void titles(cairo_t *c, double now) {
    introduce(c, now, 0, kQuir, "QUIR", "The cold side.");
    introduce(c, now, 1, kVorx, "VORX", "The warm side.");
    closing_title(c, now, moment(7, .5), "Where they meet is the front.");
}

Score music() {
    // Five bars of chords, 2 to 6; the fifth is split between two. The pad adds Dadd9 for bar 7,
    // while pulse and pluck get the string as it is and end before the title.
    const std::string fight = "Dm9 Bbmaj7 Fmaj7 Gm9 | Bbmaj7:2 A7:2";
    // Six bars of four beats, so its long last note fills bar 7, the title's. A note without a
    // length takes the one before.
    const std::string theme =
        "d5:1 a5:3 | g5:1 f5 d5:2 | c5:1 a5:2 g5:1 | d5:1 bb5:2 a5:1 | f5:1 g5 a5 c#6 | d6:4";
    Score s(kTempo);

    // Cold air
    s.melody(kWind, 0, "d4:4", 0.5);
    s.melody(kGlass, 0, "d5:1 a5:3", 0.8);
    s.chords(kPad, 0, "Dm9 Bbmaj7:2 A7sus4:2", 0.4);

    // Warm air
    s.melody(kCello, 1, "bb2:2 a2", 0.9);
    s.melody(kBrass, 1, "f3:2 e3", 0.6);
    s.drum(kLowTom, 1, 1, "X...........x.xx", 0.9);
    s.drum(kSnare, 1, 1, "............ooxx", 0.6);

    // They meet. The drums keep still while the machine is in the air.
    s.melody(kStrings, 2, theme, 0.85);
    s.melody(kLead, 2, theme, 0.5);
    // Enters with bar 4 and lasts four bars, to end with the theme.
    s.melody(kBrass, 4, "a4:1 f5:2 e5:1 | bb4:1 g5:2 f5:1 | d5:2 e5 | f#5:4", 0.55);
    s.melody(kCello, 2, "d3:4 bb2 f3 g3 | bb2:2 a2 | d3:4", 0.7);
    s.chords(kPad, 2, fight + " Dadd9", 0.5);
    s.steps(kPulse, 2, fight, "0.00.00.0.00.0.0", 0.7);
    s.steps(kPluck, 2, fight, "1232432312324323", 0.35, 12);
    // Two bars each, so 2, 3, 5 and 6. Bar 4 has none of these three, only a cymbal and, in its
    // last beat, the toms that lead into bar 5.
    for (const int bar : {2, 5}) {
        s.drum(kKick, bar, 2, "X...x...X.x.x...", 0.8);
        s.drum(kSnare, bar, 2, "....x.......x..o", 0.6);
        s.drum(kHat, bar, 2, "o.xoo.xoo.xoo.xo", 0.5);
    }
    s.drum(kHighTom, 4, 1, "............xx..", 0.7);
    s.drum(kLowTom, 4, 1, "..............xX", 0.8);
    for (const int bar : {2, 4, 5, 7})
        s.drum(kCymbal, bar, 1, "x...............", 0.8);

    // The title
    s.drum(kKick, 7, 1, "X...............", 0.9);
    s.steps(kBass, 7, "D", "0---------------", 0.8);
    // Three halves, the first a rest, and 2.5 beats fill the bar. The f# makes the closing chord
    // major.
    s.melody(kGlass, 7, "-:.5 d5 a5 f#6:2.5", 0.7);
    return s;
}

} // namespace

Bytes make(const std::string &) {
    SoundTrack sound;
    sound.add(music());
    return shoot("opening", titles, sound);
}
