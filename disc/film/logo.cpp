// The maker's logo: the wind dies down, and the gauge's cups are the mark.
#include "disc/film/shoot.h"

static void titles(cairo_t *c, double now) {
    text(c, 256, 330, "THREE CUPS", {Type::kBold, 25, 7},
         faint(kNight, between(now, moment(3), moment(3, .5))), kCentre);
}

Bytes make(const std::string &) {
    Score s(kTempo);
    s.melody(kWind, 0, "d4:6 a4:6", 0.45);
    s.melody(kWind, 0, "-:2 a4:6 e5:4", 0.3);
    s.melody(kPluck, 0, "d5:.25 a5 e5 d5 a5 e5 d5 a5 e5:.5 d5 a5 e5 | d5 a5 e5 d5 a5:1 e5 | d5:1.5 a5:2.5",
             0.3);
    s.chords(kPad, 1, "Bbmaj9 C6 Dadd9", 0.45);
    s.melody(kGlass, 3, "d5:.5 a5 f#6:3", 0.7);
    s.steps(kBass, 3, "D", "0-----------....", 0.6);
    SoundTrack sound;
    sound.add(s, 0, 0.8);
    return shoot("logo", titles, sound);
}
