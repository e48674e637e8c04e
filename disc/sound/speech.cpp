#include "disc/sound/speech.h"
#include "disc/make/recipe.h"
#include <cstring>
#include <espeak-ng/speak_lib.h>

namespace {
struct Throat {
    const char *voice;       // of espeak-ng, with its variant
    int speed, pitch, range; // words a minute; 0 to 100
    double air;              // how bad the connection is; 0: nobody uses a radio
};
} // namespace

static const Throat kThroats[SPEAKERS] = {
    {"en+m3", 158, 38, 45, 0.7},             // CONTROL
    {"en+m1", 165, 48, 50, 0.5},             // BEK
    {"en-us+m7", 180, 62, 65, 0.8},          // ZUD
    {"en+f4", 172, 58, 60, 0.8},             // WOX
    {"en+f2", 165, 62, 55, 0.5},             // TIQ
    {"en-gb-x-rp+m4", 145, 30, 40, 0.6},     // QIB
    {"en-us+f3", 170, 68, 60, 0.6},          // YOV
    {"en-gb-scotland+m2", 155, 22, 50, 0.9}, // YIG
    {"en-gb-x-rp+m5", 148, 40, 45, 0.9},     // DUI
    {"en-gb-scotland+f5", 152, 46, 50, 0.9}, // ZIF
    {"en-us+m6", 178, 52, 65, 1.2},          // CREW
    {"en+m8", 140, 10, 40, 1.2},             // ENEMY
    {"en-gb-x-rp+m2", 142, 26, 45, 1.0},     // ACE
    {"en-us+f1", 140, 45, 8, 0.0},           // MACHINE
    {"en+f2", 160, 50, 50, 0.0},             // TELLER
};

static Speech spoken(const Throat &throat, const char *text) {
    static const int its_rate = espeak_Initialize(AUDIO_OUTPUT_RETRIEVAL, 0, nullptr, 0);
    if (its_rate <= 0 || espeak_SetVoiceByName(throat.voice) != EE_OK)
        refuse("espeak-ng has no voice %s", throat.voice);
    espeak_SetSynthCallback([](short *samples, int count, espeak_EVENT *event) {
        Speech &said = *static_cast<Speech *>(event->user_data);
        for (int i = 0; samples && i < count; i++)
            said.wave.push_back(float(samples[i]) / 32768);
        for (; event->type != espeakEVENT_LIST_TERMINATED; event++)
            if (event->type == espeakEVENT_WORD)
                said.words.push_back({size_t(event->text_position - 1), event->audio_position / 1000.0});
        return 0;
    });
    espeak_SetParameter(espeakRATE, throat.speed, 0);
    espeak_SetParameter(espeakPITCH, throat.pitch, 0);
    espeak_SetParameter(espeakRANGE, throat.range, 0);
    Speech said;
    espeak_Synth(text, std::strlen(text) + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr, &said);
    espeak_Synchronize();
    if (said.wave.empty())
        refuse("espeak-ng has nothing to say to \"%s\"", text);
    said.wave = low(slower(said.wave, rate / its_rate), 9000);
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
