// The sets of effects: one for each stage, of which title and briefings share the first.
#pragma once
#include "disc/sound/kit.h"

constexpr int kSets = 12;

enum Footing { GRASS, SAND, ASPHALT, CONCRETE, SHALLOWS, ROCK };

struct Set {
    Footing ground; // what steps sound like
    double echo;    // how long the place answers to what is heavy: 1 on open land
    Wave (*background)();
    int take = 0; // of a sound that comes so often that it has more than one
};
extern const Set kSet[kSets];

struct Effect {
    int number;
    double decibels;    // how loud the sample is
    int loop;           // 1: until it is stopped
    int volume;         // on top of the distance's
    int clip, priority; // world units, ten to a metre; the higher, the sooner it is kept
    int release, vary;  // milliseconds; cents
    Wave (*make)(const Set &set);
    int takes = 1; // 3 at most; the driver changes between them
};

// The game has 16 voices, and takes none from a sound at two thirds of the volume or more. So what matters
// little stays below that, and is recorded louder in return.
constexpr int kFullVolume = 96, kGivesWay = 63;
constexpr int loudest(const Effect &e) {
    return !e.loop && e.priority < 60 ? kGivesWay : kFullVolume;
}

extern const Effect kEffects[];
extern const int kEffectCount;

// The sounds that the driver plays on its own: 12 the stage's title, 13 its background, a loop.
Wave title_sound();
