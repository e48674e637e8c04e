// What SHOW saves of a take, for the disc's films to be made from: the number of its pictures in 32 bits, and
// then one record for each.
#pragma once
#include <cstdint>

// Takes are cut to their music, whose beat is one step of a QUIR machine.
constexpr int kBeat = 18, kBar = 4 * kBeat; // in pictures, 30 a second

struct Exposure {
    static constexpr int kWidth = 640, kHeight = 448, kMostNoises = 16;
    struct Noise {
        int32_t effect; // SE_...
        float level, pan;
    };
    uint32_t noises;
    Noise noise[kMostNoises];         // They begin with this picture.
    uint32_t pixel[kHeight * kWidth]; // 0xRRGGBB
};
