// The demonstration: a fight in the town, with a word for each thing that the machine does.
#include "disc/film/shoot.h"

namespace {

struct Lesson {
    double from, to;
    const char *word, *sentence;
};
constexpr Lesson kLessons[] = {
    {moment(0, .75), moment(1), "RUN", "The town is full of them."},
    {moment(1), moment(2), "STEP", "Never stand where they aim."},
    {moment(2), moment(3), "FIRE", "Keep walking while you shoot."},
    {moment(3), moment(4), "GUARD", "For as long as it takes."},
    {moment(4, 1), moment(5, 2), "RISE", "It took longer."},
    {moment(5, 2), moment(6, 2), "JUMP", "They are slow to turn."},
    {moment(6, 2), moment(7, 1), "STRIKE", "One blow leads to the next."},
};

void titles(cairo_t *c, double now) {
    for (const Lesson &l : kLessons)
        caption(c, now, l.from, l.to,
                [&](cairo_t *c) { return caption_words(c, kLeftEdge, l.word, l.sentence); });
    closing_title(c, now, moment(7, 1), "Now you.");
}

Score music() {
    const std::string street = "Am7 Am7 Fmaj7 G6", down = "Dm9 | Esus4:2 E7:2", over = "Fmaj7:2 G6:2";
    Score s(kTempo);

    s.steps(kPulse, 0, street, "0.0.00.0.00.0.00", 0.75);
    s.steps(kKeys, 0, street, "c--..c-...c-....", 0.5);
    s.melody(kLead, 1, "a4:.5 e5:1.5 d5:.5 c5 a4:1 | a4:.5 e5:1.5 f5:.5 e5 c5:1 | d5:1.5 e5:.5 b4:2", 0.75);
    s.drum(kKick, 0, 4, "X...x..xX...x...", 0.8);
    s.drum(kHat, 0, 4, "o.xoo.xoo.xoo.xo", 0.5);
    s.drum(kSnare, 1, 3, "....x.......x.o.", 0.6);

    // On the ground, and up again
    s.chords(kPad, 4, down + " " + over + " Aadd9", 0.55);
    s.melody(kCello, 4, "d3:4 | e3:2 g#3 | a3 b3 | a3:4", 0.75);
    s.melody(kWind, 4, "a4:4", 0.4);
    s.drum(kLowTom, 4, 2, "X.......o...o...o.o.x.xx........", 0.8);
    s.melody(kStrings, 5, "-:2 b4:.5 d5 e5 g#5 | a5:2 b5 | c#6:4", 0.85);
    s.steps(kPluck, 5, "E7 " + over, "........123456785432543254325432", 0.4, 12);

    s.steps(kPulse, 6, over, "0.0.00.0.00.0.00", 0.75);
    s.drum(kKick, 6, 2, "....X...x..xX.x.X...............", 0.85);
    s.drum(kSnare, 6, 1, "....x.......x.xx", 0.65);
    for (const int bar : {4, 7})
        s.drum(kCymbal, bar, 1, "x...............", 0.8);
    s.steps(kBass, 7, "A", "0---------------", 0.8);
    s.melody(kGlass, 7, "-:1 a5:.5 e6:2.5", 0.7);
    return s;
}

} // namespace

Bytes make(const std::string &) {
    SoundTrack sound;
    sound.add(music());
    return shoot("demo", titles, sound);
}
