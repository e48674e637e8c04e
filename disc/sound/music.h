// A small band: a score of melodies, chords and drums, and the instruments that play it.
//
// Notes are written as in "d5:1 a5:3 | g5:.5 f5:1.5 d5:2": name, octave, length in beats (left out: as
// before).
// "-" is a rest, "#" and "b" follow the name, "|" ends a bar and is checked.
// Chords as in "Dm9 Bbmaj7 | C/E:2 Gsus4:2"; a chord lasts a bar when it has no length.
// Steps are sixteenths: a digit plays a tone of the chord (0 its root, deep; then its tones upwards), "-"
// holds it,
// "." is silence. For drums, x strikes, X harder, o softer.
#pragma once
#include "disc/sound/kit.h"
#include <string>
#include <vector>

struct Instrument {
    // `side` is 0 or 1, and -1 for an instrument that isn't wide: the two sides of a wide one differ a
    // little.
    Wave (*note)(double pitch, double seconds, double velocity, int side);
    double level;
    double pan;  // -1 to 1
    double room; // how much of it goes into the room
    bool wide;
};

// Warm air: electric piano, low strings, round bass. Cold air: glass, wind with a pitch, plucked metal.
extern const Instrument kKeys, kStrings, kCello, kBass, kPulse, kPad, kGlass, kWind, kPluck, kLead, kBrass;
extern const Instrument kKick, kSnare, kBrush, kRim, kHat, kOpenHat, kShaker, kLowTom, kHighTom, kCymbal,
    kRide;

class Score {
public:
    explicit Score(double beats_a_minute, double swing = 0);

    // All of these begin at a bar, counted from 0, and return the bar after their last.
    int melody(const Instrument &on, int bar, const std::string &notes, double velocity = 0.8,
               int transpose = 0);
    int chords(const Instrument &on, int bar, const std::string &chords, double velocity = 0.6);
    int steps(const Instrument &on, int bar, const std::string &chords, const std::string &steps,
              double velocity = 0.7, int transpose = 0);
    int drum(const Instrument &on, int bar, int bars, const std::string &steps, double velocity = 0.8);

    int key = 0; // semitones by which everything but the drums is moved

    static constexpr double kSilenceBefore = 0.05; // the first beat, in seconds

    // Both channels, interleaved, at 48,000 a second, as loud as all music.
    std::vector<float> played(double room_seconds = 2.2, double brightness = 5000, int round_bars = 0) const;

private:
    struct Note {
        const Instrument *on;
        double beat, beats;
        int key;
        double velocity;
    };
    void add(const Instrument &on, double beat, double beats, int key, double velocity);

    double tempo, swing;
    std::vector<Note> notes;
};
