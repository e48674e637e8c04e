#include "disc/sound/speech.h"
#include "disc/make/recipe.h"
#include <cstring>
#include <flite/flite.h>
#include <map>

namespace {
struct Throat {
    cst_voice *(*voice)(const char *);
    double size;    // 1: as recorded; above, smaller and higher
    double stretch; // of its words
    double air;     // how bad the connection is; 0: nobody uses a radio
};
} // namespace

extern "C" {
cst_voice *register_cmu_us_slt(const char *);
cst_voice *register_cmu_us_rms(const char *);
cst_voice *register_cmu_us_awb(const char *);
}
constexpr auto kSlt = register_cmu_us_slt, kRms = register_cmu_us_rms, kAwb = register_cmu_us_awb;

static const Throat kThroats[SPEAKERS] = {
    {kRms, 1.00, 0.95, 0.7}, // CONTROL
    {kAwb, 1.06, 0.95, 0.5}, // BEK
    {kRms, 1.12, 0.92, 0.8}, // ZUD
    {kSlt, 1.04, 0.95, 0.8}, // WOX
    {kSlt, 1.00, 0.98, 0.5}, // TIQ
    {kAwb, 0.97, 1.00, 0.6}, // QIB
    {kSlt, 1.05, 1.02, 0.6}, // YOV
    {kAwb, 0.95, 1.08, 0.9}, // YIG
    {kRms, 0.93, 1.00, 0.9}, // DUI
    {kSlt, 0.91, 0.98, 0.9}, // ZIF
    {kRms, 1.08, 0.88, 1.2}, // CREW
    {kRms, 0.92, 1.05, 1.2}, // ENEMY
    {kAwb, 1.00, 1.00, 1.0}, // ACE
    {kSlt, 1.03, 1.05, 0.0}, // MACHINE
    {kSlt, 0.95, 0.90, 0.0}, // TELLER
};

static Speech spoken(const Throat &throat, const char *text) {
    static const int begun = flite_init();
    static std::map<decltype(throat.voice), cst_voice *> voices;
    cst_voice *&voice = voices[throat.voice];
    if (!voice)
        voice = throat.voice(nullptr);
    feat_set_float(voice->features, "duration_stretch", float(throat.stretch * throat.size));
    cst_utterance *const said_ = flite_synth_text(text, voice);
    const cst_wave *const wave = said_ && !begun ? utt_wave(said_) : nullptr;
    if (!wave || !wave->num_samples)
        refuse("flite has nothing to say to \"%s\"", text);
    Speech said;
    for (int i = 0; i < wave->num_samples; i++)
        said.wave.push_back(float(wave->samples[i]) / 32768);
    // The words of the text, one after the other, are its tokens.
    size_t letter = 0;
    for (const cst_item *token = relation_head(utt_relation(said_, "Token")); token;
         token = item_next(token)) {
        letter += std::strspn(text + letter, " ");
        if (const cst_item *const word = item_daughter(token)) {
            const char *const kStart = "R:SylStructure.daughter1.daughter1.R:Segment.p.end";
            said.words.push_back({letter, ffeature_float(word, kStart) / throat.size});
        }
        letter += std::strcspn(text + letter, " ");
    }
    said.wave = low(slower(said.wave, rate / wave->sample_rate / throat.size), 9000);
    delete_utterance(said_);
    return said;
}

// A narrow band, a little too loud, with noise under it; the key clicks when it is pressed and let go.
static Wave radio(Wave voice, double air) {
    const double seconds = double(voice.size()) / rate;
    voice = driven(2.5 * low(high(high(levelled(voice, -16), 380), 380), 3000, 0.9), 1 + air);
    const Wave bed = 0.035 * air * band(noise(seconds + 0.16), 1500, 0.6);
    const Wave key = 0.3 * shaped(band(noise(0.035, 3), 2000, 0.8), {{0, 0}, {0.002, 1}, {0.035, 0.02}});
    return key + later(voice, 0.07) + bed + later(key, seconds + 0.13);
}

Speech speech(Speaker speaker, const char *text) {
    const Throat &throat = kThroats[speaker];
    Speech said = spoken(throat, text);
    if (throat.air > 0)
        said.wave = radio(said.wave, throat.air);
    else
        said.wave =
            echoing(high(said.wave, 110), speaker == MACHINE ? 1.6 : 0.3, speaker == MACHINE ? 0.6 : 0.12);
    said.wave = levelled(finished(said.wave), -16);
    return said;
}
