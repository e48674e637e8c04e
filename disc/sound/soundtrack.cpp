#include "disc/sound/soundtrack.h"
#include "disc/make/recipe.h"
#include <algorithm>
#include <array>
#include <cmath>

namespace {

// Four bars that go round, and a chord to end on.
struct Theme {
    double tempo;
    const Instrument &lead;
    std::array<const char *, 4> chords, tune;
    const char *last_chord, *last_note;
    const char *bass, *plucks, *drum;
};

// By mood. Most begin with the title's rising fifth.
// clang-format off
const Theme kThemes[] = {
    {76,  kGlass,   {"Dm9", "Bbmaj7", "Fmaj7", "C6"},  {"d5:1 a5:3", "g5:1 f5 d5:2", "c5:1 a5:3", "g5:2 e5"},
     "Dm9", "d5:4",    "0---------------", "..1...2...3...2.", nullptr},
    {72,  kCello,   {"Dm7", "Bbmaj7", "Gm9", "A7sus4"}, {"d3:3 a3:1", "bb3:3 a3:1", "g3:2 bb3", "a3:4"},
     "Dm9", "d3:4",    "0--.....0-......", "......3.......2.", "o.......o.o....."},
    {100, kStrings, {"Dm9", "Bbmaj7", "Fmaj7", "A7"},  {"d5:1 a5:3", "g5:1 f5 d5:2", "c5:1 a5:2 g5:1", "e5:2 c#5"},
     "Dm9", "d5:4",    "0.0.0-..0.0.0-..", "1.2.3.2.4.3.2.3.", "x...o...x.o.o..."},
    {88,  kStrings, {"Dadd9", "Gmaj7", "Bm7", "Asus4"}, {"d5:1 a5:3", "b5:1 a5 f#5:2", "f#5:1 b5:2 a5:1", "e5:2 a5"},
     "Dadd9", "d6:4",  "0-----..0---....", "1.2.3.4.3.2.3.2.", nullptr},
    {62,  kKeys,    {"Gm9", "Dm7", "Bbmaj7", "A7sus4"}, {"bb4:2 a4:1 g4", "f4:3 d4:1", "d4:2 f4", "e4:4"},
     "Dm9", "d4:4",    "0---------------", "........2.......", nullptr},
    {92,  kBrass,   {"Bbmaj7", "F", "Gm7", "C"},       {"f3:2 bb3:1.5 c4:.5", "a3:3 f3:1", "g3:2 d4", "c4:4"},
     "F", "f3:4",      "0--.0-..0--.0-..", "....1.......2...", "X.....x.x...o..."},
};
// clang-format on

} // namespace

// It is played a little faster or slower, so that the last chord comes on time.
Score background_music(Mood mood, double seconds) {
    const Theme &theme = kThemes[mood];
    const int bars = std::max(1, int(std::lround(seconds * theme.tempo / 60 / 4)));
    Score s(bars * 4 * 60 / seconds);
    for (int bar = 0; bar < bars; bar++) {
        const char *const chord = theme.chords[size_t(bar % 4)];
        s.chords(kPad, bar, chord, .45);
        s.steps(kBass, bar, chord, theme.bass, .5);
        s.steps(kPluck, bar, chord, theme.plucks, .3);
        s.melody(theme.lead, bar, theme.tune[size_t(bar % 4)], .5);
    }
    if (theme.drum)
        s.drum(kLowTom, 0, bars, theme.drum, .45);
    s.chords(kPad, bars, theme.last_chord, .5);
    s.steps(kBass, bars, theme.last_chord, "0---------------", .5);
    s.melody(theme.lead, bars, theme.last_note, .5);
    return s;
}

float *SoundTrack::from(double at, size_t frames) {
    const auto first = size_t(at * rate);
    mixed.resize(std::max(mixed.size(), 2 * (first + frames)));
    return &mixed[2 * first];
}

void SoundTrack::add(const Wave &wave, double at, double level, double pan) {
    const double angle = (pan + 1) * M_PI / 4;
    const auto left = float(level * M_SQRT2 * std::cos(angle)),
               right = float(level * M_SQRT2 * std::sin(angle));
    float *to = from(at, wave.size());
    for (const float sample : wave) {
        *to++ += sample * left;
        *to++ += sample * right;
    }
}

void SoundTrack::speak(const Wave &voice, double at, double level) {
    speeches.push_back({at, level, voice});
}

void SoundTrack::add(const Score &music, double at, double level) {
    std::vector<float> played = music.played();
    played.erase(played.begin(), played.begin() + 2 * std::lround(Score::kSilenceBefore * rate));
    float *to = from(at, played.size() / 2);
    for (const float sample : played)
        *to++ += sample * float(level);
}

const Wave &SoundTrack::effect(int number) {
    constexpr double kQuieter = 10; // decibels
    Wave &wave = effects[number];
    if (wave.empty()) {
        const Effect *e = std::ranges::find(kEffects, kEffects + kEffectCount, number, &Effect::number);
        if (e == kEffects + kEffectCount)
            refuse("there is no effect %d", number);
        wave = levelled(e->make(*set), e->decibels - kQuieter);
        if (!e->loop)
            wave = finished(wave);
    }
    return wave;
}

void SoundTrack::add_effect(int number, double at, double level, double pan) {
    constexpr double kStereoWidth = .7;
    add(effect(number), at, level, kStereoWidth * pan);
}

void SoundTrack::add_loop(int number, double seconds, const Curve &level) {
    const Wave &turn = effect(number);
    Wave all;
    while (double(all.size()) < seconds * rate)
        all.insert(all.end(), turn.begin(), turn.end());
    add(shaped(all, level), 0);
}

// The level that is left to all the rest. It is down when a voice begins, and comes back after it.
double SoundTrack::beside_speech(double now) const {
    constexpr double kLowest = 0.25, kGivesWay = 0.25; // 12 decibels down; seconds
    double apart = kGivesWay;
    for (const Speech &speech : speeches) {
        const double ends = speech.at + double(speech.voice.size()) / rate;
        apart = std::min(apart, std::max({speech.at - now, now - ends, 0.}));
    }
    return std::lerp(kLowest, 1, apart / kGivesWay);
}

std::vector<float> SoundTrack::frames(double seconds) const {
    constexpr double kFade = 0.6;
    std::vector<float> frames = mixed;
    frames.resize(2 * size_t(seconds * rate));
    for (size_t i = 0; i < frames.size(); i++)
        frames[i] *= float(beside_speech(double(i / 2) / rate));
    for (const Speech &speech : speeches) {
        const size_t first = 2 * size_t(speech.at * rate);
        for (size_t i = first; i < std::min(first + 2 * speech.voice.size(), frames.size()); i++)
            frames[i] += float(speech.level) * speech.voice[(i - first) / 2];
    }
    for (size_t i = 0; i < frames.size(); i++) {
        const double left = std::min((seconds - double(i / 2) / rate) / kFade, 1.);
        frames[i] *= float(left * left * (3 - 2 * left));
    }
    return frames;
}
