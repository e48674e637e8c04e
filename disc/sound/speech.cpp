#include "disc/sound/speech.h"
#include "disc/make/recipe.h"
#include <algorithm>
#include <cctype>
#include <cstring>
#include <flite/flite.h>
#include <map>
#include <regex>
#include <sstream>

extern "C" {
cst_voice *register_cmu_us_slt(const char *);
cst_voice *register_cmu_us_rms(const char *);
cst_voice *register_cmu_us_awb(const char *);
}

namespace {

using Voice = cst_voice *(*)(const char *);
constexpr Voice kWoman = register_cmu_us_slt, kMan = register_cmu_us_rms, kScot = register_cmu_us_awb;

// A speaker is one of the three with a throat of another size. kMan keeps to the pitch that comes with it.
struct Throat {
    Voice voice;
    double size;    // 1: as recorded; above, smaller, with all of the voice higher
    double pitch;   // Hz, in the middle; 0: its own
    double melody;  // Hz up and down from there; 0: its own
    double stretch; // of its words
    double air;     // how bad the connection is; 0: nobody uses a radio
};

// Each fits the face (disc/paint/people.h), as far as there is one.
constexpr Throat kThroats[SPEAKERS] = {
    {kWoman, 0.97, 160, 0, 1.00, 0.7}, // CONTROL
    {kMan, 1.04, 0, 0, 0.98, 0.5},     // BEK
    {kMan, 1.14, 0, 0, 0.95, 0.8},     // ZUD
    {kScot, 1.05, 148, 0, 1.00, 0.8},  // WOX
    {kWoman, 1.00, 185, 0, 1.00, 0.5}, // TIQ
    {kMan, 0.97, 0, 0, 1.06, 0.6},     // QIB
    {kWoman, 0.98, 174, 0, 1.08, 0.6}, // YOV
    {kScot, 1.08, 120, 0, 1.16, 0.3},  // YIG
    {kScot, 1.13, 165, 0, 1.00, 0.8},  // DUI
    {kMan, 0.99, 0, 0, 1.02, 0.8},     // ZIF
    {kMan, 1.09, 0, 0, 0.95, 1.0},     // CREW
    {kScot, 1.00, 104, 0, 1.06, 0.9},  // ENEMY
    {kWoman, 0.93, 148, 0, 1.04, 0.9}, // DIVER
    {kScot, 1.03, 122, 0, 1.06, 0.5},  // ACE
    {kWoman, 1.00, 170, 6, 1.12, 0.0}, // MACHINE
    {kWoman, 1.00, 0, 0, 1.00, 0.0},   // TELLER
};

constexpr double kVoiceDecibels = -13.5; // Effects and music lie well below.

// ---- the text ----

// What flite is given: its words, and where in our text each of them begins.
struct Script {
    std::string words;
    std::vector<size_t> places;
};

// Words that flite mistakes for others or doesn't know, written as they sound.
const std::pair<std::regex, const char *> kAsTheySound[] = {
    {std::regex(R"(\blive\b)"), "liv"},
    {std::regex(R"(\bminute\b)"), "minnit"},
    {std::regex(R"(\breadings\b)"), "reedings"},
    {std::regex(R"(\bpractised\b)"), "practiced"},
    {std::regex(R"(\bkilometres\b)"), "kilometers"},
};

// The names of machines are spelt. With points between them, flite takes them for letters: T.A.V, and Y.W 2.
std::string spelt(std::string word) {
    for (const auto &[written, sound] : kAsTheySound)
        word = std::regex_replace(word, written, sound);
    static const std::regex letters(R"(^([A-Z])([A-Z])([A-Z])\b)"), number(R"(^([A-Z])([A-Z])([0-9])\b)"),
        two(R"(^([A-Z])([A-Z])\b)");
    return std::regex_replace(
        std::regex_replace(std::regex_replace(word, letters, "$1.$2.$3"), number, "$1.$2 $3"), two, "$1.$2");
}

Script script(const std::string &text) {
    Script script;
    for (size_t at = 0; (at = text.find_first_not_of(' ', at)) < text.size();) {
        const size_t end = std::min(text.find(' ', at), text.size());
        std::istringstream spoken(spelt(text.substr(at, end - at)));
        for (std::string word; spoken >> word;) {
            script.words += word + " ";
            script.places.push_back(at);
        }
        at = end;
    }
    return script;
}

// ---- the voice ----

cst_voice *voice_of(const Throat &throat) {
    static const int failed = flite_init();
    static std::map<Voice, cst_voice *> voices;
    cst_voice *&voice = voices[throat.voice];
    if (!voice)
        voice = throat.voice(nullptr);
    if (failed || !voice)
        refuse("flite has no voice");
    return voice;
}

Speech spoken(const Throat &throat, const char *text) {
    cst_voice *const voice = voice_of(throat);
    // Whatever is set for one speaker would stay for the next.
    const auto set = [&](const char *feature, double value) {
        if (value)
            feat_set_float(voice->features, feature, float(value));
        else
            feat_remove(voice->features, feature);
    };
    set("duration_stretch", throat.stretch * throat.size);
    set("int_f0_target_mean", throat.pitch / throat.size);
    set("int_f0_target_stddev", throat.melody);

    const Script script = ::script(text);
    cst_utterance *const utterance = flite_synth_text(script.words.c_str(), voice);
    const cst_wave *const wave = utterance ? utt_wave(utterance) : nullptr;
    if (!wave || !wave->num_samples)
        refuse("flite has nothing to say to \"%s\"", text);
    Speech said;
    for (int i = 0; i < wave->num_samples; i++)
        said.wave.push_back(float(wave->samples[i]) / 32768);
    const cst_item *token = relation_head(utt_relation(utterance, "Token"));
    for (const size_t place : script.places) {
        if (!token)
            refuse("flite has left out words of \"%s\"", text);
        // It begins where the sound before it ends. A dash alone has no sounds.
        if (const cst_item *const word = item_daughter(token))
            said.words.push_back(
                {place,
                 ffeature_float(word, "R:SylStructure.daughter1.daughter1.R:Segment.p.end") / throat.size});
        token = item_next(token);
    }
    said.wave = low(slower(said.wave, rate / wave->sample_rate / throat.size), 7500);
    delete_utterance(utterance);
    return said;
}

// A narrow band, a little too loud, with noise under it; the key clicks when it is pressed and let go.
constexpr double kKeyPressed = 0.07; // before the first word
Wave radio(Wave voice, double air) {
    const double seconds = double(voice.size()) / rate;
    voice = driven(2.5 * low(high(high(levelled(voice, -16), 320), 320), 4500, 1.1), 1 + air);
    const Wave bed = 0.018 * air * band(noise(seconds + 0.16), 1500, 0.6);
    const Wave key = 0.3 * shaped(band(noise(0.035, 3), 2000, 0.8), {{0, 0}, {0.002, 1}, {0.035, 0.02}});
    return key + later(voice, kKeyPressed) + bed + later(key, seconds + 0.13);
}

} // namespace

Speech speech(Speaker speaker, const char *text) {
    const Throat &throat = kThroats[speaker];
    Speech said = spoken(throat, text);
    if (throat.air > 0) {
        said.wave = radio(said.wave, throat.air);
        for (Speech::Word &word : said.words)
            word.at += kKeyPressed;
    } else {
        const bool in_hall = speaker == MACHINE;
        said.wave = echoing(high(said.wave, 110), in_hall ? 1.6 : 0.3, in_hall ? 0.1 : 0.12);
    }
    said.wave = levelled(finished(said.wave), kVoiceDecibels);
    return said;
}
