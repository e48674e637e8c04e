// A small band: a score of melodies, chords and drums, and the instruments that play it.
//
// Notes are written as in "d5:1 a5:3 | g5:.5 f5:1.5 d5:2": name, octave, length in beats (left out: as
// before).
// "-" is a rest, "#" and "b" follow the name, "|" ends a bar and is checked.
// Chords as in "Dm9 Bbmaj7 | C/E:2 Gsus4:2"; a chord lasts a bar when it has no length.
// Steps are sixteenths: a digit plays a tone of the chord, upwards from 1, "c" all of them, "-" holds what
// sounds,
// "." is silence. The bass has "0" for the root, "v" for the fifth, "u" for the octave, and "n" for a step
// towards the next chord's root. For drums, x strikes, X harder, o softer.
#pragma once
#include "disc/make/recipe.h"
#include "disc/sound/kit.h"
#include <string>
#include <vector>

struct Instrument {
    int bank, program; // in the sound font
    int key;           // the middle of its range; a drum's own
    double decibels;   // how loud it is in the band
    double pan;        // -1 to 1
    double room;       // how much of it goes into the room
    bool wide;         // its two sides differ
};

// Warm air: piano, low strings, round bass. Cold air: glass, wind, plucked strings.
extern const Instrument kKeys, kStrings, kCello, kBass, kPulse, kPad, kGlass, kWind, kPluck, kLead, kBrass;
extern const Instrument kKick, kSnare, kBrush, kRim, kHat, kOpenHat, kShaker, kLowTom, kHighTom, kCymbal,
    kRide;

struct Note {
    Wave left, right;
};
Note played(const Instrument &on, int key, double seconds, double velocity);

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

    int key = 0;       // semitones by which everything but the drums is moved
    bool free = false; // Melodies pass through the notes between theirs, as when a tune is played again.

    static constexpr double kSilenceBefore = 0.05; // the first beat, in seconds

    // Both channels, interleaved, at 48,000 a second, as loud as all music.
    std::vector<float> played(double room_seconds = 2.2, double brightness = 5000) const;
    // The file of the piece. At bar `turn` it can begin anew (console/soundmix.h), and what follows is its
    // ending.
    Bytes stream(double room_seconds, double brightness, int turn = 0) const;

private:
    struct Stroke {
        const Instrument *on;
        double beat, beats;
        int key;
        double velocity;
    };
    struct Sides {
        Wave side[2];
    };
    void add(const Instrument &on, double beat, double beats, int key, double velocity);
    Sides in_room(double room_seconds, double brightness, double from, double to) const; // in beats

    double tempo, swing;
    std::vector<Stroke> strokes;
};
