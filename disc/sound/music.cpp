#include "disc/sound/music.h"
#include "disc/make/recipe.h"
#include <algorithm>
#include <cmath>
#include <malloc.h>
#include <map>
#include <sstream>
#include <tuple>

constexpr int kBar = 4; // beats
constexpr int kStepsInBar = 16;

// ---- reading ----

static int pitch_class(const std::string &text, size_t &at) {
    static const int notes[7] = {9, 11, 0, 2, 4, 5, 7}; // a to g
    const int letter = std::tolower(text[at]) - 'a';
    if (letter < 0 || letter > 6)
        refuse("music: no note is called \"%s\"", text.c_str());
    ++at;
    int key = notes[letter];
    for (; at < text.size() && (text[at] == '#' || text[at] == 'b'); ++at)
        key += text[at] == '#' ? 1 : -1;
    return (key + 12) % 12;
}

static double length_of(std::string &word, double otherwise) {
    const size_t colon = word.find(':');
    if (colon == std::string::npos)
        return otherwise;
    const double length = std::stod(word.substr(colon + 1));
    word.resize(colon);
    return length;
}

namespace {
struct Chord {
    int bass;               // pitch class
    std::vector<int> tones; // pitch classes, the root among them only when there is little else
    double beats;
};
} // namespace

static Chord read_chord(std::string word) {
    static const std::map<std::string, std::vector<int>> kinds = {
        {"", {0, 4, 7}},           {"m", {0, 3, 7}},
        {"5", {0, 7, 12}},         {"6", {4, 7, 9, 0}},
        {"m6", {3, 7, 9, 0}},      {"7", {4, 7, 10, 0}},
        {"m7", {3, 7, 10, 0}},     {"maj7", {4, 7, 11, 0}},
        {"9", {4, 7, 10, 14}},     {"m9", {3, 7, 10, 14}},
        {"maj9", {4, 7, 11, 14}},  {"add9", {0, 4, 7, 14}},
        {"madd9", {0, 3, 7, 14}},  {"sus2", {0, 2, 7}},
        {"sus4", {0, 5, 7}},       {"7sus4", {5, 7, 10, 0}},
        {"9sus4", {5, 7, 10, 14}}, {"6/9", {4, 7, 9, 14}},
        {"m11", {3, 7, 10, 17}},   {"dim7", {0, 3, 6, 9}},
        {"m7b5", {3, 6, 10, 0}},   {"maj7#11", {4, 6, 11, 7}},
        {"7b9", {4, 7, 10, 13}},
    };
    Chord chord;
    chord.beats = length_of(word, kBar);
    size_t at = 0;
    const int root = pitch_class(word, at);
    std::string kind = word.substr(at);
    chord.bass = root;
    const size_t slash = kind.rfind('/');
    if (slash != std::string::npos && slash + 1 < kind.size() && std::isupper(kind[slash + 1])) {
        size_t bass = slash + 1;
        chord.bass = pitch_class(kind, bass);
        kind.resize(slash);
    }
    const auto found = kinds.find(kind);
    if (found == kinds.end())
        refuse("music: no chord is called \"%s\"", word.c_str());
    for (int tone : found->second)
        chord.tones.push_back((root + tone) % 12);
    return chord;
}

// The chord's tones around middle C, moving as little as can be from the chord before.
static std::vector<int> voiced(const Chord &chord, const std::vector<int> &before) {
    std::vector<int> best, tones = chord.tones;
    std::sort(tones.begin(), tones.end());
    double least = 1e9;
    for (size_t first = 0; first < tones.size(); ++first) {
        for (int octave = 3; octave <= 5; ++octave) {
            std::vector<int> keys;
            for (size_t i = 0; i < tones.size(); ++i) {
                int key = tones[(first + i) % tones.size()] + 12 * octave;
                while (!keys.empty() && key <= keys.back())
                    key += 12;
                keys.push_back(key);
            }
            double way = 0;
            for (size_t i = 0; i < keys.size(); ++i)
                way += std::fabs(keys[i] - 62.0) * 0.4 +
                       (before.empty() ? 0 : std::abs(keys[i] - before[std::min(i, before.size() - 1)]));
            if (way < least) {
                least = way;
                best = keys;
            }
        }
    }
    return best;
}

// ---- the score ----

Score::Score(double beats_a_minute, double swing) : tempo(60 / beats_a_minute), swing(swing) {}

void Score::add(const Instrument &on, double beat, double beats, int key, double velocity) {
    notes.push_back({&on, beat, beats, key, velocity});
}

static void check_bar(double beat, const std::string &text) {
    if (std::fabs(beat / kBar - std::round(beat / kBar)) > 1e-6)
        refuse("music: a bar ends at beat %g in \"%.60s\"", beat, text.c_str());
}

int Score::melody(const Instrument &on, int bar, const std::string &text, double velocity, int transpose) {
    double beat = bar * kBar, length = 1;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|") {
            check_bar(beat, text);
            continue;
        }
        length = length_of(word, length);
        if (word != "-") {
            size_t at = 0;
            int key_ = pitch_class(word, at);
            if (at >= word.size())
                refuse("music: %s has no octave", word.c_str());
            key_ += 12 * (word[at] - '0' + 1);
            add(on, beat, length, key_ + transpose + key, velocity);
        }
        beat += length;
    }
    check_bar(beat, text);
    return int(std::lround(beat / kBar));
}

template <class F> static int each_chord(int bar, const std::string &text, F play) {
    double beat = bar * kBar;
    std::vector<int> keys;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|") {
            check_bar(beat, text);
            continue;
        }
        const Chord chord = read_chord(word);
        keys = voiced(chord, keys);
        play(chord, keys, beat);
        beat += chord.beats;
    }
    check_bar(beat, text);
    return int(std::lround(beat / kBar));
}

int Score::chords(const Instrument &on, int bar, const std::string &text, double velocity) {
    return each_chord(bar, text, [&](const Chord &chord, const std::vector<int> &keys, double beat) {
        for (int k : keys)
            add(on, beat, chord.beats, k + key, velocity);
    });
}

int Score::steps(const Instrument &on, int bar, const std::string &text, const std::string &steps,
                 double velocity, int transpose) {
    return each_chord(bar, text, [&](const Chord &chord, const std::vector<int> &keys, double beat) {
        const int first = int(std::lround(beat * 4)), count = int(std::lround(chord.beats * 4));
        for (int i = 0; i < count; ++i) {
            const size_t at = size_t(first + i) % steps.size();
            const char step = steps[at];
            if (!std::isdigit(step) && step != 'c')
                continue;
            int held = 1;
            while (i + held < count && steps[(at + size_t(held)) % steps.size()] == '-')
                ++held;
            const double accent = (first + i) % 4 == 0 ? 1 : (first + i) % 2 ? 0.82 : 0.9;
            const auto play = [&](int k) {
                add(on, (first + i) / 4.0, held / 4.0, k + transpose + key, velocity * accent);
            };
            const int tone = step - '1', tones = int(keys.size());
            if (step == 'c')
                std::for_each(keys.begin(), keys.end(), play);
            else if (step == '0')
                play(36 + chord.bass - (chord.bass > 7 ? 12 : 0));
            else
                play(keys[size_t(tone % tones)] + 12 * (tone / tones));
        }
    });
}

int Score::drum(const Instrument &on, int bar, int bars, const std::string &steps, double velocity) {
    for (int i = 0; i < bars * kStepsInBar; ++i) {
        const char step = steps[size_t(i) % steps.size()];
        const double strength = step == 'X' ? 1 : step == 'x' ? 0.75 : step == 'o' ? 0.42 : 0;
        if (strength > 0)
            add(on, bar * kBar + i / 4.0, 0.25, 60, velocity * strength);
    }
    return bar + bars;
}

std::vector<float> Score::played(double room_seconds, double brightness, int round_bars) const {
    // Waves come and go by the thousand. Asking the system for each of them takes a fifth of the time.
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    // The same note sounds the same, so it is made once. Loud notes are brighter: there are four kinds.
    std::map<std::tuple<const Instrument *, int, int, int, int>, Wave> made;
    Wave channel[2], sent[2];
    uint32_t seed = 1;
    for (const Note &note : notes) {
        const int kind = std::clamp(int(std::lround(note.velocity * 4)), 1, 4);
        // Nobody plays exactly on the beat.
        seed = seed * 1664525 + 1013904223;
        const double human = (double(seed >> 8) * 0x1p-24 - 0.5) * 0.007;
        const double sixteenth = note.beat * 4,
                     late = int(std::lround(sixteenth)) % 2 ? swing * tempo / 4 : 0;
        const size_t start = size_t(std::max(0.0, note.beat * tempo + late + human + kSilenceBefore) * rate);
        for (int side = 0; side < 2; ++side) {
            const int which = note.on->wide ? side : -1;
            const double seconds = note.beats * tempo;
            Wave &wave = made[{note.on, note.key, int(seconds * 1000), kind, which}];
            if (wave.empty())
                wave = note.on->note(440 * std::exp2((note.key - 69) / 12.0), seconds, kind / 4.0, which);
            const double angle = (note.on->pan + 1) * M_PI / 4;
            const double level =
                note.on->level * note.velocity * (side ? std::sin(angle) : std::cos(angle)) * 1.414;
            if (channel[side].size() < start + wave.size()) {
                channel[side].resize(start + wave.size());
                sent[side].resize(start + wave.size());
            }
            for (size_t i = 0; i < wave.size(); ++i) {
                channel[side][start + i] += float(wave[i] * level);
                sent[side][start + i] += float(wave[i] * level * note.on->room);
            }
        }
    }

    const size_t length = std::max(channel[0].size(), channel[1].size()) + size_t(room_seconds * rate);
    for (int side = 0; side < 2; ++side) {
        channel[side].resize(length);
        sent[side].resize(length);
    }
    Room room(room_seconds, brightness);
    const Wave send = high(0.5 * (sent[0] + sent[1]), 180);
    for (size_t i = 0; i < length; ++i) {
        float left = 0, right = 0;
        room.add(send[i], left, right);
        channel[0][i] += left;
        channel[1][i] += right;
    }

    // As loud to the ear as all music, and well below the voices; single peaks are rounded.
    double power = 0;
    for (Wave &side : channel) {
        side = high(side, 35);
        for (float s : high(side, 120) + 0.6 * high(side, 1800))
            power += s * s;
    }
    const double gain = std::pow(10, -24.0 / 20) / std::sqrt(power / double(2 * length));
    std::vector<float> frames(2 * length);
    for (size_t i = 0; i < 2 * length; ++i) {
        const double x = channel[i % 2][i / 2] * gain, rest = std::fabs(x) - 0.6;
        frames[i] = float(rest <= 0 ? x : std::copysign(0.6 + 0.3 * std::tanh(rest / 0.3), x));
    }
    if (round_bars) { // It goes round: what rings after the last bar rings on under the first.
        const size_t turn = size_t(round_bars * kBar * tempo * rate) * 2;
        for (size_t i = turn; i < frames.size() && i - turn < turn; ++i)
            frames[i - turn] += frames[i];
        frames.resize(turn);
        return frames;
    }
    while (frames.size() > 2 && std::fabs(frames.back()) < 0.0005 &&
           std::fabs(frames[frames.size() - 2]) < 0.0005)
        frames.resize(frames.size() - 2);
    const size_t fade = std::min(size_t(0.5 * rate), frames.size() / 2);
    for (size_t i = 0; i < 2 * fade; ++i)
        frames[frames.size() - 1 - i] *= float(i / 2) / float(fade);
    frames.resize(frames.size() + size_t(1.2 * rate) * 2); // it may begin again: a breath between
    return frames;
}
