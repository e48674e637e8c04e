// The sound driver's mixer: voices over samples in memory and streams from the disc, added up to one vertical
// blank's samples per vertical blank.
#pragma once
#include "console/soundfiles.h"
#include <cstdint>

struct OggOpusFile;

namespace sound {

constexpr int kRate = 48000, kFrames = 800; // A second, and a vertical blank, have so many frames.
using Frame = float[2];

struct Voice {
    const int16_t *samples; // It is null while the voice is free.
    uint32_t length, loop;
    uint64_t position, step; // These count samples, with 32 bits behind the point.
    float left, right;       // The mix has come to these gains.
    float fade;              // It is 1 while the key is held, and then goes down to 0.
    float fade_step;         // It goes down by this in each vertical blank.
    float heard;             // This is the last sample behind the air that takes the highs away.
    bool begun, released;

    // The mix goes to these in the course of the next vertical blank.
    float volume, pan; // The pan is -1 at the left and 1 at the right.
    float pitch, tune; // With 1 it sounds as recorded. The tune is this voice's own variation.

    uint8_t port, key, id;
};
constexpr uint8_t kNobody = 255; // No message reaches a voice with this id any more.

void mix(Voice &voice, float volume, Frame *out);

struct Stream {
    enum Status : uint32_t { ENDED = 0x100, SOUNDING = 0x200, PREPARING = 0x300, PAUSED = 0x500 };
    Status status; // To the game a stopped stream has ended, though it still fades out.

    OggOpusFile *file;         // It is null while the stream is free.
    uint32_t sector, at, size; // The file begins at this sector, and `at` of its bytes have been read.
    float gain, gain_step;
    bool stopped;
    bool speech; // The disc's voices have one channel, and its music has two.

    // Music goes round without a gap: some blanks before frame `turn` it is said to have ended, and if the
    // game asks for it again before that frame comes, it begins anew there. Otherwise it plays on to an
    // ending of its own.
    uint32_t turn, played;
    bool again;
    // Where it begins, out of silence or anew, the jump to its first frame is bent straight within some
    // milliseconds. A piece that goes round begins in the reverb of its own end.
    Frame last, bend;

    int next, count;
    Frame frames[5760]; // These are read and not yet played. The longest packet fits.
};

void open_stream(Stream &stream, uint32_t sector, uint32_t size);
// Whether the stream that begins there has been said to have ended and can still go round. Then it will.
bool go_round(Stream &stream, uint32_t sector);
void mix(Stream &stream, Frame *out);

// Turns music and effects down while somebody speaks, the further the louder they are, so that the radio is
// understood in the thick of a battle. Only where speech lies are they turned down all the way, and elsewhere
// by half as many decibels: a gun still thumps and cracks.
struct Duck {
    float gain = 1;
    float below[2] = {},
          within[2] = {}; // What the filters around the band of speech remember, for each side.
};
void duck(Duck &state, Frame *frames, bool speaking);

// Limit the mix to the samples' range, and write it into the panel's ring from frame `at` on, together with
// what a program has left there.
void deliver(Frame *frames, uint64_t at);
// The next frames to be delivered don't follow the last ones, but begin here.
void begin_at(uint64_t at);

} // namespace sound
