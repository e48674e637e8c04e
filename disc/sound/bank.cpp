// The banks: a stage's effects, and its background with the sound of its title. In BANK14.IK, the samples are
// the driver's file 14, and the first sector, which tells what lies where in them, is its file 15.
#include "console/soundfiles.h"
#include "disc/make/recipe.h"
#include "disc/sound/effects.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <numeric>

namespace {
struct Bank {
    SoundBank head;
    std::vector<int16_t> samples;
};
} // namespace

static void put(std::vector<int16_t> &samples, const Wave &wave) {
    for (float s : wave)
        samples.push_back(int16_t(std::lrint(std::clamp(s, -1.0f, 1.0f) * 32767)));
}

// A wave that lies off the middle thumps when it is turned up or down. Blasts and steps also lose their
// deepest rumble, which few speakers play, and which would take the room of all that can be heard.
static Wave centred(Wave wave, bool loops) {
    if (!loops)
        return high(wave, 55);
    const double middle = std::accumulate(wave.begin(), wave.end(), 0.0) / double(wave.size());
    for (float &s : wave)
        s -= float(middle);
    return wave;
}

// A voice is busy until its sound's last sample, so the end that nobody hears in a battle is cut.
static Wave brief(Wave wave) {
    constexpr float kHeard = 0.01f; // of the peak
    float peak = 0;
    for (float s : wave)
        peak = std::max(peak, std::fabs(s));
    while (!wave.empty() && std::fabs(wave.back()) < peak * kHeard)
        wave.pop_back();
    return finished(wave);
}

// Around each sound lie the samples that the mixer looks at: one before, two after.
static void add(Bank &bank, int key, Wave wave, bool loops, int release, int vary) {
    if (!loops)
        wave = brief(wave);
    SoundBank::Sound &sound = bank.head.sound[key];
    sound.release = uint16_t(release);
    sound.vary = uint8_t(vary);
    put(bank.samples, {0});
    sound.start = uint32_t(bank.samples.size());
    if (loops) { // it swells out of its own end, or each start would click
        const size_t swell = std::min(size_t(rate * 0.06), wave.size());
        Wave start(wave.end() - std::ptrdiff_t(swell), wave.end());
        put(bank.samples, shaped(start, {{0, 0}, {0.06, 1}}));
        sound.loop = uint32_t(swell);
    }
    put(bank.samples, wave);
    sound.length = uint32_t(bank.samples.size()) - sound.start;
    put(bank.samples, loops ? Wave{wave[0], wave[1]} : Wave{0, 0});
    if (!loops)
        sound.loop = sound.length;
}

// What loudest() holds down is recorded louder, by what the driver makes of the volume. A little is left to
// the blows and blasts.
static double decibels(const Effect &e) {
    constexpr double kStandsBack = 3;
    const double lower = 40 * std::log10(double(kFullVolume) / loudest(e));
    return lower ? e.decibels + lower - kStandsBack : e.decibels;
}

static Bank effects(const Set &set) {
    Bank bank = {};
    int free = SoundBank::kFirstTake;
    for (int i = 0; i < kEffectCount; ++i) {
        const Effect &e = kEffects[i];
        const int first = e.number + 1;
        Set of = set;
        for (int key = first; of.take < e.takes; ++of.take) {
            add(bank, key, levelled(centred(e.make(of), e.loop), decibels(e)), e.loop, e.release, e.vary);
            if (e.takes > 1)
                key = bank.head.sound[key].next = uint8_t(of.take + 1 < e.takes ? free++ : first);
        }
    }
    if (free > int(std::size(bank.head.sound)))
        refuse("too many takes");
    return bank;
}

static Bank others(const Set &set) {
    Bank bank = {};
    add(bank, 12, levelled(title_sound(), -18), false, 200, 0);
    add(bank, 13, levelled(set.background(), -27), true, 1000, 0);
    return bank;
}

static const int kFiles[kSets][2] = {{12, 14}, {18, 20}, {24, 26}, {30, 32}, {36, 38}, {42, 44},
                                     {48, 50}, {54, 56}, {60, 62}, {66, 68}, {70, 72}, {74, 76}};

Bytes make(const std::string &name) {
    rate = SoundBank::kRate;
    for (int set = 0; set < kSets; ++set)
        for (int which = 0; which < 2; ++which) {
            if (name != "BANK" + std::to_string(kFiles[set][which]) + ".IK")
                continue;
            const Bank bank = which ? effects(kSet[set]) : others(kSet[set]);
            const size_t size = bank.samples.size() * sizeof bank.samples[0];
            Bytes bytes(sizeof bank.head + size);
            std::memcpy(bytes.data(), &bank.head, sizeof bank.head);
            std::memcpy(bytes.data() + sizeof bank.head, bank.samples.data(), size);
            return bytes;
        }
    refuse("no set of effects has this bank");
}
