// The instruments of all music.
#include "disc/make/recipe.h"
#include "disc/sound/music.h"
#include <algorithm>
#include <cmath>
#include <fluidsynth.h>
#include <map>

// A note that begins in `attack`, dies away by itself in `decay` and is let go after `seconds`.
static Wave held(Wave wave, double seconds, double attack, double decay, double release) {
    seconds = std::max(seconds, attack + 0.001);
    const double end = std::exp(-(seconds - attack) / decay);
    return shaped(std::move(wave), {{0, 0}, {attack, 1}, {seconds, end}, {seconds + release, end * 0.001}});
}

static double detuned(double pitch, double cents) {
    return pitch * std::exp2(cents / 1200);
}

// A pitch that a hand moves, once the note has stood for a moment.
static Curve vibrato(double pitch, double seconds, double cents, double hertz = 5.2) {
    std::vector<Curve::Point> points = {{0, pitch}, {0.28, pitch}};
    double sign = 1, wide = 0.3;
    for (double at = 0.28; at < seconds; at += 0.5 / hertz, sign = -sign, wide = std::min(1.0, wide + 0.15))
        points.push_back({at + 0.25 / hertz, detuned(pitch, sign * cents * wide)});
    return points;
}

static Wave keys(double pitch, double seconds, double velocity, int side) {
    const double all = seconds + 0.3, decay = std::clamp(500 / pitch, 0.5, 2.4);
    const Wave tone =
        fm(all, detuned(pitch, side * 3.0), 1, {{0, 0.3 + 1.7 * velocity}, {0.5, 0.5}, {2.5, 0.15}});
    const Wave tine = shaped(sine(all, std::min(pitch * 7, 7000.0)), {{0, 0.16 * velocity}, {0.12, 0.001}});
    return held(tone + tine, seconds, 0.003, decay, 0.3);
}

static Wave bowed(double pitch, double seconds, double attack, double release, const Curve &cutoff,
                  int side) {
    const double all = seconds + release, apart = side < 0 ? 0 : side ? 4 : -4;
    return held(low(0.4 * (saw(all, vibrato(detuned(pitch, apart), all, 9)) +
                           saw(all, detuned(pitch, -apart + 5)) + saw(all, detuned(pitch, apart - 7))),
                    cutoff, 0.6),
                seconds, attack, 40, release);
}
static Wave strings(double pitch, double seconds, double velocity, int side) {
    const double bright = 900 + 2600 * velocity;
    return bowed(pitch, seconds, 0.11, 0.35, {{0, bright * 0.6}, {0.5, bright}}, side);
}
static Wave cello(double pitch, double seconds, double velocity, int side) {
    return bowed(pitch, seconds, 0.08, 0.25, 500 + 1100 * velocity, side);
}
static Wave pad(double pitch, double seconds, double velocity, int side) {
    const double bright = 350 + 900 * velocity;
    return bowed(pitch, seconds, std::min(0.7, seconds * 0.4), std::clamp(seconds * 0.4, 0.6, 2.4),
                 {{0, bright * 0.5}, {seconds, bright * 1.4}}, side);
}

static Wave bass(double pitch, double seconds, double velocity, int) {
    const double all = seconds + 0.09;
    return held(driven(sine(all, pitch) +
                           0.5 * low(saw(all, pitch), {{0, pitch * (3 + 4 * velocity)}, {0.4, pitch * 2}}),
                       1.3),
                seconds, 0.006, 1.6, 0.09);
}
static Wave pulse(double pitch, double seconds, double velocity, int) {
    const double all = seconds + 0.05;
    return held(driven(low(saw(all, pitch) + 0.7 * square(all, pitch, 0.35),
                           {{0, pitch * (8 + 14 * velocity)}, {0.16, pitch * 3}}, 1.4) +
                           0.6 * sine(all, pitch),
                       1.2),
                seconds, 0.003, 0.5, 0.05);
}

static Wave glass(double pitch, double seconds, double velocity, int) {
    const double all = std::max(seconds, 0.6) + 1.2;
    return shaped(body(all, pitch, {1, 3.98, 9.1}, 0.9), {{0, 0}, {0.002, 1}, {all, 0.001}}) +
           0.1 * velocity * shaped(band(noise(0.02), std::min(pitch * 4, 9000.0)), {{0, 1}, {0.02, 0}});
}
static Wave wind(double pitch, double seconds, double velocity, int side) {
    const double all = seconds + 0.8;
    return held(9 * band(band(noise(all, uint32_t(side + 7)), pitch, 45), pitch, 12) +
                    0.35 * sine(all, vibrato(pitch, all, 7, 4.4)) +
                    0.1 * velocity * band(noise(all, uint32_t(side + 17)), pitch * 3, 6),
                seconds, std::min(0.3, seconds * 0.3), 30, 0.8);
}
static Wave pluck(double pitch, double seconds, double velocity, int side) {
    const double all = seconds + 0.22, bright = std::min(pitch * (5 + 9 * velocity), 12000.0);
    return held(low(saw(all, detuned(pitch, side * 5.0)) + 0.5 * square(all, detuned(pitch, -4), 0.25),
                    {{0, bright}, {0.14, pitch * 2.2}}, 1.1),
                seconds, 0.002, 0.22, 0.22);
}
static Wave lead(double pitch, double seconds, double velocity, int) {
    const double all = seconds + 0.18;
    return held(
        low(square(all, vibrato(pitch, all, 14), 0.42) + 0.5 * saw(all, vibrato(detuned(pitch, 4), all, 14)),
            {{0, 900}, {0.09, 1500 + 2400 * velocity}}, 0.8) +
            0.06 * band(noise(all, 3), pitch * 2, 3),
        seconds, 0.03, 20, 0.18);
}
static Wave brass(double pitch, double seconds, double velocity, int side) {
    const double all = seconds + 0.16, apart = side < 0 ? 0 : side ? 5 : -5;
    return held(low(0.6 * (saw(all, detuned(pitch, apart)) + saw(all, detuned(pitch, 3 - apart))),
                    {{0, pitch * 1.5}, {0.07, pitch * (3 + 6 * velocity)}, {0.5, pitch * (2 + 3 * velocity)}},
                    0.8),
                seconds, 0.025, 6, 0.16);
}

// ---- drums ----

static Wave skin(double from, double to, double seconds) {
    return shaped(sine(seconds, {{0, from}, {seconds * 0.25, to}, {seconds, to * 0.94}}),
                  {{0, 0}, {0.001, 1}, {seconds * 0.4, 0.35}, {seconds, 0}});
}
static Wave snap(double seconds, double pitch, uint32_t seed) {
    return shaped(high(noise(seconds, seed), pitch), {{0, 1}, {seconds, 0.002}});
}
static Wave metal(double seconds, double pitch, uint32_t seed) {
    return shaped(high(0.5 * noise(seconds, seed) + 0.3 * square(seconds, 317 * 7.1) +
                           0.3 * square(seconds, 421 * 7.7) + 0.3 * square(seconds, 533 * 8.9),
                       pitch, 0.9),
                  {{0, 1}, {seconds * 0.15, 0.4}, {seconds, 0.002}});
}

static Wave kick(double, double, double velocity, int) {
    return driven(skin(165, 54, 0.3) + 0.12 * velocity * snap(0.012, 1500, 1), 1.5);
}
static Wave snare(double, double, double velocity, int) {
    return 0.7 * skin(260, 185, 0.16) + (0.4 + 0.4 * velocity) * snap(0.21, 1300, 2);
}
static Wave brush(double, double, double, int) {
    return shaped(band(noise(0.2, 4), 2700, 0.6), {{0, 0}, {0.025, 1}, {0.2, 0.003}}) +
           0.25 * skin(230, 180, 0.1);
}
static Wave rim(double, double, double, int) {
    return body(0.09, 830, {1, 2.2, 3.7}, 0.014) + 0.2 * snap(0.01, 3000, 5);
}
static Wave hat(double, double, double, int) {
    return metal(0.07, 7200, 6);
}
static Wave open_hat(double, double, double, int) {
    return metal(0.34, 6600, 7);
}
static Wave shaker(double, double, double, int) {
    return shaped(band(noise(0.09, 8), 6200, 0.9), {{0, 0}, {0.022, 1}, {0.09, 0.01}});
}
static Wave low_tom(double, double, double, int) {
    return driven(skin(135, 72, 0.5), 1.4) + 0.06 * snap(0.05, 900, 9);
}
static Wave high_tom(double, double, double, int) {
    return driven(skin(215, 118, 0.38), 1.4) + 0.06 * snap(0.05, 1200, 10);
}
static Wave cymbal(double, double, double, int side) {
    return metal(2.6, 3600, uint32_t(11 + side));
}
static Wave ride(double, double, double, int) {
    return 0.5 * metal(0.7, 5200, 13) + 0.25 * body(0.7, 2950, {1, 1.47, 2.09}, 0.25);
}

// ---- sampled instruments: a General MIDI sound font, played note by note ----

// One note as the font has it: the part before it is let go, and what rings on.
static Wave played(int bank, int program, int key, double seconds, double velocity, int side) {
    constexpr int kFont = 1; // the first that is loaded
    static fluid_synth_t *synth = [] {
        fluid_settings_t *settings = new_fluid_settings();
        fluid_settings_setnum(settings, "synth.sample-rate", 48000);
        fluid_settings_setint(settings, "synth.reverb.active", 0);
        fluid_settings_setint(settings, "synth.chorus.active", 0);
        fluid_settings_setnum(settings, "synth.gain", 1);
        fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1); // a piece needs few of them
        fluid_synth_t *made = new_fluid_synth(settings);
        if (fluid_synth_sfload(made, SOUND_FONT, 0) != kFont)
            refuse("%s can't be read", SOUND_FONT);
        return made;
    }();
    fluid_synth_system_reset(synth);
    fluid_synth_pin_preset(synth, kFont, bank, program); // or each note would read its samples again
    fluid_synth_program_select(synth, 0, kFont, bank, program);
    fluid_synth_noteon(synth, 0, key, std::clamp(int(35 + 92 * velocity), 1, 127));
    Wave left, right;
    const auto render = [&](size_t count) {
        const size_t from = left.size();
        left.resize(from + count);
        right.resize(from + count);
        fluid_synth_write_float(synth, int(count), left.data(), int(from), 1, right.data(), int(from), 1);
    };
    render(size_t(std::max(seconds, 0.05) * rate));
    fluid_synth_noteoff(synth, 0, key);
    for (int i = 0; i < 30 && fluid_synth_get_active_voice_count(synth); ++i)
        render(size_t(0.1 * rate));
    return side < 0 ? 0.5 * (left + right) : side ? right : left;
}

template <Wave (*SYNTH)(double, double, double, int), int BANK, int PROGRAM, int KEY, int REFERENCE>
static Wave sampled(double pitch, double seconds, double velocity, int side) {
    // As loud as the synthesised instrument that it stands in for, at each of the four velocities.
    static std::map<int, double> levels;
    double &level = levels[int(velocity * 4)];
    if (!level) {
        const double hz = 440 * std::exp2((REFERENCE - 69) / 12.0);
        level = std::pow(10, (loudness(SYNTH(hz, 0.5, velocity, -1)) -
                              loudness(played(BANK, PROGRAM, KEY ? KEY : REFERENCE, 0.5, velocity, -1))) /
                                 20);
    }
    const int key = KEY ? KEY : int(std::lround(69 + 12 * std::log2(pitch / 440)));
    return level * played(BANK, PROGRAM, key, seconds, velocity, side);
}

// ---- who sits where ----

const Instrument kKeys = {sampled<keys, 0, 0, 0, 67>, 0.180, -0.15, 0.30, true};
const Instrument kStrings = {sampled<strings, 0, 48, 0, 74>, 0.190, 0.10, 0.55, true};
const Instrument kCello = {sampled<cello, 0, 42, 0, 52>, 0.180, 0.25, 0.45, true};
const Instrument kBass = {sampled<bass, 0, 33, 0, 40>, 0.150, 0.0, 0.03, false};
const Instrument kPulse = {sampled<pulse, 0, 38, 0, 40>, 0.180, 0.0, 0.05, false};
const Instrument kPad = {sampled<pad, 0, 49, 0, 64>, 0.145, 0.0, 0.45, true};
const Instrument kGlass = {sampled<glass, 0, 11, 0, 76>, 0.100, 0.30, 0.60, false};
const Instrument kWind = {sampled<wind, 0, 73, 0, 76>, 0.160, -0.25, 0.80, true};
const Instrument kPluck = {sampled<pluck, 0, 45, 0, 64>, 0.145, -0.35, 0.35, true};
const Instrument kLead = {sampled<lead, 0, 30, 0, 74>, 0.080, 0.0, 0.40, false};
const Instrument kBrass = {sampled<brass, 0, 61, 0, 60>, 0.130, 0.15, 0.40, true};
const Instrument kKick = {sampled<kick, 128, 0, 36, 60>, 0.260, 0.0, 0.02, false};
const Instrument kSnare = {sampled<snare, 128, 0, 38, 60>, 0.280, 0.05, 0.22, false};
const Instrument kBrush = {sampled<brush, 128, 40, 38, 60>, 0.340, 0.05, 0.25, false};
const Instrument kRim = {sampled<rim, 128, 0, 37, 60>, 0.170, 0.25, 0.30, false};
const Instrument kHat = {sampled<hat, 128, 0, 42, 60>, 0.260, 0.30, 0.06, false};
const Instrument kOpenHat = {sampled<open_hat, 128, 0, 46, 60>, 0.130, 0.30, 0.08, false};
const Instrument kShaker = {sampled<shaker, 128, 0, 70, 60>, 0.200, -0.40, 0.10, false};
const Instrument kLowTom = {sampled<low_tom, 128, 48, 41, 60>, 0.220, -0.30, 0.25, false};
const Instrument kHighTom = {sampled<high_tom, 128, 0, 48, 60>, 0.200, 0.30, 0.25, false};
const Instrument kCymbal = {sampled<cymbal, 128, 0, 49, 60>, 0.085, 0.0, 0.30, true};
const Instrument kRide = {sampled<ride, 128, 0, 51, 60>, 0.100, 0.40, 0.15, false};
