// A kit for making sounds: sources, envelopes, filters and rooms, so that a recipe is a few lines. A wave is
// one channel; its samples lie between -1 and 1 when it is finished.
#pragma once
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

using Wave = std::vector<float>;

// Samples a second of everything that is made. Set it before the first wave.
extern double rate;

// A value that moves through points in time. Between two values above 0 it moves by equal ratios, as pitch
// and loudness are heard; from or to 0 in a straight line. After the last point it stays.
class Curve {
public:
    struct Point {
        double at, value; // seconds
    };
    Curve(double constant) : points{{0, constant}} {}
    Curve(std::initializer_list<Point> p) : points(p) {}
    Curve(std::vector<Point> p) : points(std::move(p)) {}
    Wave over(size_t samples, int every = 1) const; // so many values, one for `every` samples of time

private:
    std::vector<Point> points;
};

// ---- sources: seconds, and the pitch in Hz ----

Wave sine(double seconds, const Curve &pitch);
Wave saw(double seconds, const Curve &pitch);
Wave square(double seconds, const Curve &pitch, double width = 0.5);
Wave noise(double seconds, uint32_t seed = 1);
// A sine whose phase another one shakes: bells, motors, metal. `depth` in radians.
Wave fm(double seconds, const Curve &pitch, double ratio, const Curve &depth);
// Clicks at random, so many a second: gravel, crackling, rain.
Wave grains(double seconds, const Curve &density, uint32_t seed = 1);
// A struck body: its partials as ratios to the pitch, each dying away the sooner the higher it is.
Wave body(double seconds, double pitch, std::initializer_list<double> partials, double decay);

// ---- shaping ----

Wave shaped(Wave wave, const Curve &level);
Wave low(Wave wave, const Curve &cutoff, double resonance = 0.7);
Wave high(Wave wave, const Curve &cutoff, double resonance = 0.7);
Wave band(Wave wave, const Curve &centre, double resonance = 2);
Wave driven(Wave wave, double gain); // saturated: 1 hardly, 10 a lot
Wave slower(const Wave &wave, double ratio);
Wave later(Wave wave, double seconds);
Wave echoing(Wave wave, double seconds, double wet, double brightness = 4000); // in a room that long
Wave backwards(Wave wave);

// Sums and levels: a + b, 0.5 * a.
Wave operator+(Wave a, const Wave &b);
Wave operator*(double level, Wave wave);

// ---- finishing ----

// End softly, and cut what can't be heard any more.
Wave finished(Wave wave);
// Make a wave that can be repeated for ever: its last `fade` seconds are laid over its beginning.
Wave looped(Wave wave, double fade);
// Scales a wave so that its loudest third of a second, as the ear hears it, comes to `decibels` below full,
// and no peak above full.
Wave levelled(Wave wave, double decibels);
double loudness(const Wave &wave); // the same measure, in decibels

// ---- a room for music: two channels ----

class Room {
public:
    Room(double seconds, double brightness);
    void add(float in, float &left, float &right);

private:
    static constexpr int kLines = 8;
    std::vector<float> line[kLines];
    size_t at[kLines] = {};
    float damped[kLines] = {}, gain[kLines], damping;
};

// ---- files ----

// Ogg Opus, the driver's streams. Interleaved frames at 48,000 a second. Music that goes round does so after
// `turn` of them (console/soundfiles.h).
std::vector<uint8_t> opus(const std::vector<float> &frames, int channels, int bits_a_second, size_t turn = 0);
