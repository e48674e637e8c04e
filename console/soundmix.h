// The sound driver's mixer: voices over samples in memory and streams from the disc, added up to one vertical
// blank's samples per vertical blank.
#pragma once
#include "console/soundfiles.h"
#include <cstdint>

struct OggOpusFile;

namespace sound {

constexpr int kRate = 48000, kFrames = 800; // a second's; a vertical blank's
using Frame = float[2];

struct Voice {
    const int16_t *samples; // null: free
    uint32_t length, loop;
    uint64_t position, step; // in samples, 32 bits of them behind the point
    float left, right;       // the gains that the mix has come to
    float fade;              // 1 while the key is held, then down to 0
    float fade_step;         // for a vertical blank
    bool begun, released;

    // Wanted: what the mix goes to in the course of the next vertical blank.
    float volume, pan; // pan -1 left, 1 right
    float pitch, tune; // 1: as recorded; the second is this one's own

    uint8_t port, key, id;
};
constexpr uint8_t kNobody = 255; // the id of a voice that no message reaches any more

void mix(Voice &voice, float volume, Frame *out);

struct Stream {
    enum Status : uint32_t { ENDED = 0x100, SOUNDING = 0x200, PREPARING = 0x300, PAUSED = 0x500 };
    Status status; // as the game sees it: a stopped stream has ended, though it still fades out

    OggOpusFile *file;         // null: free
    uint32_t sector, at, size; // its first sector, and how much of its bytes has been read
    float gain, gain_step;
    bool stopped;
    int next, count;
    Frame frames[5760]; // read, and not yet played: the longest packet
};

void open_stream(Stream &stream, uint32_t sector, uint32_t size);
void mix(Stream &stream, Frame *out);

// The end of the road: limit to the range, and write into the panel's ring.
void deliver(const Frame *frames);

} // namespace sound
