// Film files: an MPEG-2 program stream with one video stream and one of plain sound. The generator writes
// them.
#pragma once
#include <cstdint>

// Stream numbers, which end the start codes 00 00 01 xx.
enum FilmStream : uint8_t {
    kFilmEnd = 0xB9,    // alone
    kFilmPack = 0xBA,   // 14 bytes, and as many more as the last one says in its low three bits
    kFilmSystem = 0xBB, // this and all that follow: 16 bits of length
    kFilmSound = 0xBD,  // the data begin with 4 bytes of their own: this stream's number first
    kFilmPadding = 0xBE,
    kFilmVideo = 0xE0,
};
constexpr int kFilmClock = 90'000; // time stamps in a second

// The sound stream begins with these two. Then come 256 samples for the left and 256 for the right in turn,
// as the sound processor takes them (console/sound.h).
struct FilmSound {
    char id[4]; // SShd
    uint32_t size, type, rate, ch, interSize, loopStart, loopEnd;
};
struct FilmSoundBody {
    char id[4]; // SSbd
    uint32_t size;
};
