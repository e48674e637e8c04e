// The sound of a film or a cut-scene: voices, the game's effects and music, mixed into two channels.
#pragma once
#include "disc/sound/effects.h"
#include "disc/sound/music.h"
#include <map>

enum Mood { kCalm, kUneasy, kResolute, kGlad, kSad, kWarm };

// Music to lie under a voice. Its last chord comes after so many seconds.
Score background_music(Mood mood, double seconds);

class SoundTrack {
public:
    // Effects sound as they do in this stage.
    explicit SoundTrack(int stage = 1) : set(&kSet[stage - 1]) {}

    // Times are seconds from the first picture on, and `pan` goes from -1, which is left, to 1.
    void add(const Wave &wave, double at, double level = 1, double pan = 0);
    void add(const Score &music, double at = 0, double level = 1);
    // A voice in the middle. All that is added gives way to it.
    void speak(const Wave &voice, double at, double level);
    // An effect by its number (prg/cmn/cik_number.h), quiet enough to leave room for voice and music.
    void add_effect(int number, double at, double level, double pan);
    // An effect that loops, from the first picture on, at a level that changes.
    void add_loop(int number, double seconds, const Curve &level);

    // Both channels, interleaved, for so many seconds. What would go on fades out.
    std::vector<float> frames(double seconds) const;

private:
    struct Speech {
        double at, level;
        Wave voice;
    };

    const Wave &effect(int number);
    float *from(double at, size_t frames);
    double beside_speech(double now) const;

    const Set *set;
    std::map<int, Wave> effects; // those that have been made
    std::vector<float> mixed;    // all but the voices
    std::vector<Speech> speeches;
};
