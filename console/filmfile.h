// Film files: an MPEG-2 program stream with one video stream and one of plain sound. The generator writes
// them.
#pragma once
#include <cstdint>

// A start code is 00 00 01 and one of these stream numbers.
enum FilmStream : uint8_t {
    kFilmEnd = 0xB9,    // Nothing follows it.
    kFilmPack = 0xBA,   // It has 14 bytes, and as many more as the last one says in its low three bits.
    kFilmSystem = 0xBB, // This and all that follow have 16 bits of length.
    // The data begin with 4 bytes of their own, of which the first is this stream's number.
    kFilmSound = 0xBD,
    kFilmPadding = 0xBE,
    kFilmVideo = 0xE0,
};
constexpr int kFilmClock = 90'000; // Time stamps count so many in a second.

// The sound stream begins with these two. Then come 256 samples for the left and 256 for the right in turn,
// as the sound processor takes them (console/sound.h).
struct FilmSound {
    char id[4]; // It reads "SShd".
    uint32_t size, type, rate, ch, interSize, loopStart, loopEnd;
};
struct FilmSoundBody {
    char id[4]; // It reads "SSbd".
    uint32_t size;
};
