// The instruments of all music: those of a General MIDI sound font, played note by note.
#include "disc/make/recipe.h"
#include "disc/sound/music.h"
#include <algorithm>
#include <cmath>
#include <fluidsynth.h>
#include <map>
#include <tuple>

constexpr int kDrums = 128; // the bank whose keys are drums

// clang-format off
//                                    program key  dB     pan    room  wide
const Instrument kKeys        = {0,      0,   67, -21.5, -0.15, 0.30, true};  // piano
const Instrument kStrings     = {0,      48,  74, -23.9,  0.10, 0.55, true};
const Instrument kCello       = {0,      42,  52, -22.8,  0.25, 0.45, true};
const Instrument kBass        = {0,      33,  40, -27.7,  0.0,  0.03, false}; // played with fingers
const Instrument kPulse       = {0,      38,  40, -25.4,  0.0,  0.05, false}; // synthetic bass
const Instrument kPad         = {0,      49,  64, -29.9,  0.0,  0.45, true};  // slow strings
const Instrument kGlass       = {0,      11,  76, -24.2,  0.30, 0.60, false}; // vibraphone
const Instrument kWind        = {0,      73,  76, -27.4, -0.25, 0.80, true};  // flute
const Instrument kPluck       = {0,      45,  64, -28.5, -0.35, 0.35, true};  // plucked strings
const Instrument kLead        = {0,      30,  74, -23.3,  0.0,  0.40, false}; // overdriven guitar
const Instrument kBrass       = {0,      61,  60, -22.9,  0.15, 0.40, true};
const Instrument kKick        = {kDrums, 0,   36, -25.7,  0.0,  0.02, false};
const Instrument kSnare       = {kDrums, 0,   38, -25.1,  0.05, 0.22, false};
const Instrument kBrush       = {kDrums, 40,  38, -28.4,  0.05, 0.25, false};
const Instrument kRim         = {kDrums, 0,   37, -32.5,  0.25, 0.30, false};
const Instrument kHat         = {kDrums, 0,   42, -34.4,  0.30, 0.06, false};
const Instrument kOpenHat     = {kDrums, 0,   46, -33.9,  0.30, 0.08, false};
const Instrument kShaker      = {kDrums, 0,   70, -33.1, -0.40, 0.10, false};
const Instrument kLowTom      = {kDrums, 48,  41, -24.9, -0.30, 0.25, false};
const Instrument kHighTom     = {kDrums, 0,   48, -23.1,  0.30, 0.25, false};
const Instrument kCymbal      = {kDrums, 0,   49, -26.9,  0.0,  0.30, true};
const Instrument kRide        = {kDrums, 0,   51, -32.2,  0.40, 0.15, false};
// clang-format on

static fluid_synth_t *font() {
    static fluid_synth_t *const synth = [] {
        fluid_settings_t *settings = new_fluid_settings();
        fluid_settings_setnum(settings, "synth.sample-rate", rate);
        fluid_settings_setint(settings, "synth.reverb.active", 0); // all play in one room, the score's
        fluid_settings_setint(settings, "synth.chorus.active", 0);
        fluid_settings_setnum(settings, "synth.gain", 1);
        fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1); // a piece needs few of them
        fluid_synth_t *made = new_fluid_synth(settings);
        if (fluid_synth_sfload(made, SOUND_FONT, 0) == FLUID_FAILED)
            refuse("%s can't be read", SOUND_FONT);
        return made;
    }();
    return synth;
}

// The note as the font has it: what sounds until it is let go, and what rings on as long as it can be heard.
static Note recorded(const Instrument &on, int key, double seconds, double velocity) {
    constexpr int kFont = 1;
    constexpr double kPiece = 0.1, kLongestRelease = 3; // seconds
    constexpr float kInaudible = 0.00003f;
    fluid_synth_t *const synth = font();
    fluid_synth_all_sounds_off(synth, 0);
    fluid_synth_pin_preset(synth, kFont, on.bank, on.program); // or each note would read its samples again
    fluid_synth_program_select(synth, 0, kFont, on.bank, on.program);
    fluid_synth_noteon(synth, 0, key, std::clamp(int(35 + 92 * velocity), 1, 127));
    static Note tape; // It is long enough for the longest note so far.
    size_t length = 0;
    const auto record = [&](double time) {
        const size_t from = length;
        length += size_t(time * rate);
        for (Wave *side : {&tape.left, &tape.right})
            side->resize(std::max(side->size(), length));
        fluid_synth_write_float(synth, int(length - from), tape.left.data(), int(from), 1, tape.right.data(),
                                int(from), 1);
        return std::any_of(&tape.left[from], &tape.left[length],
                           [](float s) { return std::fabs(s) > kInaudible; });
    };
    record(std::max(seconds, 0.05));
    fluid_synth_noteoff(synth, 0, key);
    for (double rung = 0; rung < kLongestRelease && record(kPiece); rung += kPiece)
        ;
    return {Wave(tape.left.begin(), tape.left.begin() + std::ptrdiff_t(length)),
            Wave(tape.right.begin(), tape.right.begin() + std::ptrdiff_t(length))};
}

Note played(const Instrument &on, int key, double seconds, double velocity) {
    // In the font, instruments differ by 20 dB. Here a note in the middle of each is as loud as its row says.
    static std::map<std::pair<const Instrument *, double>, double> levels;
    double &level = levels[{&on, velocity}];
    if (!level) {
        const Note middle = recorded(on, on.key, 0.5, velocity);
        level = std::pow(10, (on.decibels - loudness(0.5 * (middle.left + middle.right))) / 20);
    }
    Note note = recorded(on, on.bank == kDrums ? on.key : key, seconds, velocity);
    if (!on.wide)
        note.left = note.right = 0.5 * (note.left + note.right);
    note.left = level * std::move(note.left);
    note.right = level * std::move(note.right);
    return note;
}
