// Films: a program stream (filmfile.h) is taken apart into packets, and MPEG-2 video becomes pictures.
//
// The video decoder works on the thread of the game that asks for a picture. Programs that show films link
// with `mpeg`; the others would only start more slowly.
#pragma once
#include "console/filmfile.h"
#include <cstddef>

struct sceMpeg {
    int width, height;
    int frameCount;   // pictures delivered before the current one
    int64_t pts, dts; // of the current one; -1: none
    struct MpegDecoder *decoder;
};

// What the decoder asks the program, in sceMpegGetPicture; the demultiplexer reports errors, too.
struct sceMpegCallbacks {
    // It has read all blocks: send more, or tell with 0 that there won't be any.
    int (*nodata)(void *data);
    // The time stamps that belong to the next byte it reads; -1 for none.
    void (*timestamp)(int64_t *pts, int64_t *dts, void *data);
    // Something is damaged; it goes on.
    void (*error)(const char *message, void *data);
    void *data;
};

void sceMpegCreate(sceMpeg *mp, const sceMpegCallbacks *callbacks);
void sceMpegDelete(sceMpeg *mp);

// Send the decoder a block of memory, which it reads in place after those before it; and the byte that it
// reads next. Null before the first block.
void sceMpegSend(sceMpeg *mp, const uint8_t *block, size_t size);
const uint8_t *sceMpegPosition(const sceMpeg *mp);

// The next picture: columns of 16 x 16 blocks, from top to bottom, r, g, b and 0x80 in each pixel. False when
// there isn't one any more; a film whose pictures are larger than `width` x `height` ends before the first.
bool sceMpegGetPicture(sceMpeg *mp, uint32_t *to, int width, int height);

// A packet of a stream. The data may run past the end of the ring and go on at its beginning.
struct sceMpegPacket {
    const uint8_t *data;
    uint32_t len;
    int64_t pts, dts; // -1: none
};
// 1 when the packet was taken; 0 stops the demultiplexer before it.
using sceMpegStrCallback = int (*)(const sceMpegPacket *packet, void *data);
void sceMpegAddStrCallback(sceMpeg *mp, FilmStream stream, sceMpegStrCallback callback, void *data);

// Take apart what a ring of `ring_size` bytes at `ring` holds from `from` on. Returns the bytes that are done
// with: up to a packet that was refused or isn't there completely.
uint32_t sceMpegDemuxPssRing(sceMpeg *mp, const uint8_t *from, uint32_t size, const uint8_t *ring,
                             uint32_t ring_size);
