// The voices: spoken by espeak-ng, most of them over the radio.
#include "disc/recipe.h"
#include "disc/sound/kit.h"
#include "disc/sound/lines.h"
#include <algorithm>
#include <cstring>
#include <espeak-ng/speak_lib.h>

struct Throat {
    const char *voice;       // of espeak-ng, with its variant
    int speed, pitch, range; // words a minute; 0 to 100
    double air;              // how bad the connection is; 0: nobody uses a radio
};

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

static Wave spoken(const Throat &throat, const char *text) {
    static std::vector<short> said;
    const int its_rate = espeak_Initialize(AUDIO_OUTPUT_RETRIEVAL, 0, nullptr, 0);
    if (its_rate <= 0 || espeak_SetVoiceByName(throat.voice) != EE_OK)
        refuse("espeak-ng has no voice %s", throat.voice);
    espeak_SetSynthCallback([](short *samples, int count, espeak_EVENT *) {
        if (samples)
            said.insert(said.end(), samples, samples + count);
        return 0;
    });
    espeak_SetParameter(espeakRATE, throat.speed, 0);
    espeak_SetParameter(espeakPITCH, throat.pitch, 0);
    espeak_SetParameter(espeakRANGE, throat.range, 0);
    espeak_Synth(text, std::strlen(text) + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr, nullptr);
    espeak_Synchronize();
    if (said.empty())
        refuse("espeak-ng has nothing to say to \"%s\"", text);
    Wave wave(said.size());
    std::transform(said.begin(), said.end(), wave.begin(), [](short s) { return float(s) / 32768; });
    return low(slower(wave, rate / its_rate), 9000);
}

// A narrow band, a little too loud, with noise under it; the key clicks when it is pressed and let go.
static Wave radio(Wave voice, double air) {
    const double seconds = double(voice.size()) / rate;
    voice = driven(2.5 * low(high(high(levelled(voice, -16), 380), 380), 3000, 0.9), 1 + air);
    const Wave bed = 0.035 * air * band(noise(seconds + 0.16), 1500, 0.6);
    const Wave key = 0.3 * shaped(band(noise(0.035, 3), 2000, 0.8), {{0, 0}, {0.002, 1}, {0.035, 0.02}});
    return key + later(voice, 0.07) + bed + later(key, seconds + 0.13);
}

Bytes make(const std::string &name) {
    const int number = std::atoi(name.c_str() + 1);
    const Line *line =
        std::find_if(kLines, kLines + kLineCount, [=](const Line &l) { return l.stream == number; });
    if (line == kLines + kLineCount)
        refuse("disc/sound/lines.cpp has no line for it");
    const Throat &throat = kThroats[line->speaker];
    Wave wave = spoken(throat, line->text);
    if (throat.air > 0)
        wave = radio(wave, throat.air);
    else
        wave = echoing(high(wave, 110), line->speaker == MACHINE ? 1.6 : 0.3,
                       line->speaker == MACHINE ? 0.6 : 0.12);
    wave = levelled(finished(wave), -16);
    return opus(later(wave, 0.02), 1, 28000);
}
