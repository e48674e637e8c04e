#include "disc/sound/music.h"
#include "disc/make/recipe.h"
#include <algorithm>
#include <cmath>
#include <malloc.h>
#include <map>
#include <span>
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
    strokes.push_back({&on, beat, beats, key, velocity});
}

static void check_bar(double beat, const std::string &text) {
    if (std::fabs(beat / kBar - std::round(beat / kBar)) > 1e-6)
        refuse("music: a bar ends at beat %g in \"%.60s\"", beat, text.c_str());
}

// A phrase of four bars grows until it is past its middle, and comes to rest.
static double swell(double beat) {
    constexpr double kPhrase = 4 * kBar, kLeast = 0.86, kMore = 0.2;
    const double done = std::fmod(beat, kPhrase) / kPhrase;
    return kLeast + kMore * std::sin(M_PI * std::pow(done, 1.3));
}

int Score::melody(const Instrument &on, int bar, const std::string &text, double velocity, int transpose) {
    struct Tone {
        double beat, beats;
        int key;
    };
    std::vector<Tone> tones;
    bool scale[12] = {};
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
            const int tone = pitch_class(word, at);
            if (at >= word.size())
                refuse("music: %s has no octave", word.c_str());
            tones.push_back({beat, length, tone + 12 * (word[at] - '0' + 1)});
            scale[tone] = true;
        }
        beat += length;
    }
    check_bar(beat, text);

    for (size_t i = 0; i < tones.size(); ++i) {
        Tone now = tones[i];
        const double loud = velocity * swell(now.beat - bar * kBar);
        // Two notes a third apart are joined by the tune's own note between them.
        if (free && now.beats >= 1 && i + 1 < tones.size() && now.beat + now.beats == tones[i + 1].beat) {
            constexpr double kPassing = 0.5;
            const auto [low, high] = std::minmax({now.key, tones[i + 1].key});
            for (int between = low + 1; high - low <= 4 && between < high; ++between)
                if (scale[between % 12]) {
                    now.beats -= kPassing;
                    add(on, now.beat + now.beats, kPassing, between + transpose + key, 0.85 * loud);
                    break;
                }
        }
        add(on, now.beat, now.beats, now.key + transpose + key, loud);
    }
    return int(std::lround(beat / kBar));
}

// The chord, its keys, the beat and the chord after it.
template <class F> static int each_chord(int bar, const std::string &text, F play) {
    double beat = bar * kBar;
    std::vector<Chord> chords;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|") {
            check_bar(beat, text);
            continue;
        }
        chords.push_back(read_chord(word));
        beat += chords.back().beats;
    }
    check_bar(beat, text);
    beat = bar * kBar;
    std::vector<int> keys;
    for (size_t i = 0; i < chords.size(); ++i) {
        keys = voiced(chords[i], keys);
        play(chords[i], keys, beat, chords[(i + 1) % chords.size()]);
        beat += chords[i].beats;
    }
    return int(std::lround(beat / kBar));
}

// The chord's bass in the lowest octave, from G sharp up.
static int deep(const Chord &chord) {
    constexpr int kC = 36, kG = 7;
    return kC + chord.bass - (chord.bass > kG ? 12 : 0);
}

// The next root is reached from the side on which one is: by half a tone from below, by a whole one from
// above.
static int towards(const Chord &next, int from) {
    return from < deep(next) ? deep(next) - 1 : deep(next) + 2;
}

int Score::chords(const Instrument &on, int bar, const std::string &text, double velocity) {
    return each_chord(bar, text,
                      [&](const Chord &chord, const std::vector<int> &keys, double beat, const Chord &) {
                          for (int k : keys)
                              add(on, beat, chord.beats, k + key, velocity);
                      });
}

int Score::steps(const Instrument &on, int bar, const std::string &text, const std::string &steps,
                 double velocity, int transpose) {
    return each_chord(
        bar, text, [&](const Chord &chord, const std::vector<int> &keys, double beat, const Chord &next) {
            const int first = int(std::lround(beat * 4)), count = int(std::lround(chord.beats * 4));
            for (int i = 0; i < count; ++i) {
                const size_t at = size_t(first + i) % steps.size();
                const char step = steps[at];
                if (step == '.' || step == '-')
                    continue;
                int held = 1;
                while (i + held < count && steps[(at + size_t(held)) % steps.size()] == '-')
                    ++held;
                const double accent = (first + i) % 4 == 0 ? 1 : (first + i) % 2 ? 0.82 : 0.9;
                const auto play = [&](int k) {
                    add(on, (first + i) / 4.0, held / 4.0, k + transpose + key, velocity * accent);
                };
                const int root = deep(chord), tone = step - '1', tones = int(keys.size());
                switch (step) {
                case 'c':
                    std::for_each(keys.begin(), keys.end(), play);
                    break;
                case '0':
                    play(root);
                    break;
                case 'v': // above it, unless that is high for a bass
                    play(root + (root < 38 ? 7 : -5));
                    break;
                case 'u':
                    play(root + 12);
                    break;
                case 'n':
                    play(towards(next, root));
                    break;
                default:
                    if (tone < 0 || tone > 8)
                        refuse("music: no step is called \"%c\"", step);
                    play(keys[size_t(tone % tones)] + 12 * (tone / tones));
                }
            }
        });
}

// Nobody drums eight bars alike: every fourth has soft strokes that lead into the strong ones, and in every
// other one some of those that are written soft are left out.
static char drummed(const std::string &steps, int at) {
    const int bar = at / kStepsInBar;
    const char step = steps[size_t(at) % steps.size()], next = steps[size_t(at + 1) % steps.size()];
    if (bar % 4 == 3 && step == '.' && at % 2 && (next == 'x' || next == 'X'))
        return 'o';
    if (bar % 2 && step == 'o' && (at * 7 + bar) % 3 == 0)
        return '.';
    return step;
}

int Score::drum(const Instrument &on, int bar, int bars, const std::string &steps, double velocity) {
    for (int i = 0; i < bars * kStepsInBar; ++i) {
        const char step = drummed(steps, i);
        const double strength = step == 'X' ? 1 : step == 'x' ? 0.75 : step == 'o' ? 0.42 : 0;
        if (strength > 0)
            add(on, bar * kBar + i / 4.0, 0.25, on.key, velocity * strength);
    }
    return bar + bars;
}

// ---- playing it ----

// What is struck between two beats, and all that rings on after them, in the room.
Score::Sides Score::in_room(double room_seconds, double brightness, double from, double to) const {
    // Waves come and go by the thousand. Asking the system for each of them takes a fifth of the time.
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    // The same note sounds the same, so it is made once. Loud notes are brighter: there are four kinds.
    static std::map<std::tuple<const Instrument *, int, int, int>, Note> made;
    double last = 0;
    for (const Stroke &stroke : strokes)
        if (stroke.beat >= from && stroke.beat < to)
            last = std::max(last, (stroke.beat + stroke.beats) * tempo);
    constexpr double kRings = 5; // seconds, for the longest release with all that makes a note late
    const auto length = size_t((last + kRings + room_seconds) * rate);
    Sides direct;
    Wave sent(length);
    for (Wave &side : direct.side)
        side.resize(length);
    uint32_t seed = 1;
    for (const Stroke &stroke : strokes) {
        // Nobody plays exactly on the beat.
        seed = seed * 1664525 + 1013904223;
        const double human = (double(seed >> 8) * 0x1p-24 - 0.5) * 0.007;
        if (stroke.beat < from || stroke.beat >= to)
            continue;
        const double late = int(std::lround(stroke.beat * 4)) % 2 ? swing * tempo / 4 : 0;
        const auto start = size_t(std::max(0.0, stroke.beat * tempo + late + human + kSilenceBefore) * rate);
        const int kind = std::clamp(int(std::lround(stroke.velocity * 4)), 1, 4);
        const double seconds = stroke.beats * tempo;
        Note &note = made[{stroke.on, stroke.key, int(seconds * 1000), kind}];
        if (note.left.empty())
            note = ::played(*stroke.on, stroke.key, seconds, kind / 4.0);
        const double angle = (stroke.on->pan + 1) * M_PI / 4;
        for (int side = 0; side < 2; ++side) {
            const Wave &wave = side ? note.right : note.left;
            const auto level = float(stroke.velocity * (side ? std::sin(angle) : std::cos(angle)) * M_SQRT2),
                       to_room = float(0.5 * level * stroke.on->room);
            const size_t count = std::min(wave.size(), length - std::min(length, start));
            float *const dry = &direct.side[side][start], *const wet = &sent[start];
            for (size_t i = 0; i < count; ++i) {
                dry[i] += wave[i] * level;
                wet[i] += wave[i] * to_room;
            }
        }
    }

    Room room(room_seconds, brightness);
    const Wave send = high(std::move(sent), 180);
    for (size_t i = 0; i < length; ++i) {
        float left = 0, right = 0;
        room.add(send[i], left, right);
        direct.side[0][i] += left;
        direct.side[1][i] += right;
    }
    return direct;
}

// As loud to the ear as all music, and well below the voices; single peaks are rounded.
static std::vector<float> finished(Wave *side) { // two
    constexpr double kDecibels = -24;
    double power = 0;
    for (Wave &wave : std::span(side, 2)) {
        wave = high(wave, 35);
        for (float s : high(wave, 120) + 0.6 * high(wave, 1800))
            power += s * s;
    }
    const size_t length = side[0].size();
    const double gain = std::pow(10, kDecibels / 20) / std::sqrt(power / double(2 * length));
    std::vector<float> frames(2 * length);
    for (size_t i = 0; i < 2 * length; ++i) {
        const double x = side[i % 2][i / 2] * gain, rest = std::fabs(x) - 0.6;
        frames[i] = float(rest <= 0 ? x : std::copysign(0.6 + 0.3 * std::tanh(rest / 0.3), x));
    }
    while (frames.size() > 2 && std::fabs(frames.back()) < 0.0005 &&
           std::fabs(frames[frames.size() - 2]) < 0.0005)
        frames.resize(frames.size() - 2);
    const size_t fade = std::min(size_t(0.5 * rate), frames.size() / 2);
    for (size_t i = 0; i < 2 * fade; ++i)
        frames[frames.size() - 1 - i] *= float(i / 2) / float(fade);
    return frames;
}

constexpr double kNever = 1e9; // beats

std::vector<float> Score::played(double room_seconds, double brightness) const {
    Sides all = in_room(room_seconds, brightness, 0, kNever);
    return finished(all.side);
}

Bytes Score::stream(double room_seconds, double brightness, int turn) const {
    constexpr int kBitsInSecond = 112000;
    if (!turn)
        return opus(played(room_seconds, brightness), 2, kBitsInSecond);
    Sides all = in_room(room_seconds, brightness, 0, turn * kBar);
    const Sides ending = in_room(room_seconds, brightness, turn * kBar, kNever);
    const auto frames = size_t(turn * kBar * tempo * rate);
    for (int side = 0; side < 2; ++side) {
        Wave &wave = all.side[side];
        const Wave tail(wave.begin() + std::ptrdiff_t(std::min(frames, wave.size())), wave.end());
        wave = wave + ending.side[side] + tail; // What rings after the last bar rings on under the first.
    }
    return opus(finished(all.side), 2, kBitsInSecond, frames);
}
