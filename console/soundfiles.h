// What the sound driver reads from the disc. The generator writes these records.
#pragma once
#include <cstdint>

// VCSCTR00.IK: where the driver's files lie on the disc.
struct SoundFiles {
    struct Place {
        uint32_t sector, size; // size in bytes; 0: there is no such file
    };
    static constexpr int kStreams = 1024, kFiles = 78;
    Place stream[kStreams]; // Ogg Opus
    Place file[kFiles];     // banks: a header or its samples
};

// A bank's header.
struct SoundBank {
    static constexpr int kRate = 32000; // samples a second

    struct Sound {
        uint32_t start, length; // in 16-bit samples of the bank's own
        uint32_t loop;          // goes on from here for ever; equal to `length`: sounds once
        uint16_t release;       // milliseconds to silence after the key is let go
        uint16_t vary;          // each time up to so many cents higher or lower
    };
    Sound sound[128]; // by key; the other sounds by number. A length of 0: no such sound
};
static_assert(sizeof(SoundBank) == 2048);
