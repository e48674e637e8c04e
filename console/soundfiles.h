// What the sound driver reads from the disc. The generator writes these records.
#pragma once
#include <cstdint>

// VCSCTR00.IK tells where the driver's files lie on the disc.
struct SoundFiles {
    struct Place {
        uint32_t sector, size; // The size counts bytes, and is 0 if there is no such file.
    };
    static constexpr int kStreams = 1024, kFiles = 78;
    Place stream[kStreams]; // These are Ogg Opus.
    Place file[kFiles];     // Each is a bank's header or its samples.
};

// This tag of a stream of music counts the frames before it may begin anew. What follows them is its ending.
constexpr char kTurnTag[] = "TURN";

// A bank's header.
struct SoundBank {
    static constexpr int kRate = 32000; // A bank has so many samples a second.

    struct Sound {
        uint32_t start, length; // These count the bank's own 16-bit samples.
        uint32_t loop;          // It repeats from here for ever, or sounds once if this is `length`.
        uint16_t release;       // It falls silent so many milliseconds after the key is let go.
        uint8_t vary;           // Each time it is up to so many cents higher or lower.
        uint8_t next; // This is the key of another take of the sound, or 0. The last leads to the first.
    };
    static constexpr int kFirstTake = 90; // The game asks for no key from here on.
    Sound sound[128]; // They go by key, or in port 0 by number. One that is missing has the length 0.
};
static_assert(sizeof(SoundBank) == 2048);
