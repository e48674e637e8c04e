// Films: a program stream (filmfile.h) is taken apart into packets, and MPEG-2 video becomes pictures.
//
// The video decoder works on the thread of the game that asks for a picture. Programs that show films link
// with `mpeg`; the others would only start more slowly.
#pragma once
#include "console/filmfile.h"
#include <cstddef>

struct sceMpeg {
    int width, height;
    int frameCount;   // So many pictures came before the current one.
    int64_t pts, dts; // These are the current picture's time stamps, or -1.
    struct MpegDecoder *decoder;
};

// The decoder asks the program these, in sceMpegGetPicture. The demultiplexer reports errors, too.
struct sceMpegCallbacks {
    // It has read all blocks: send more, or tell with 0 that there won't be any.
    int (*nodata)(void *data);
    // Tell the time stamps that belong to the next byte it reads, or -1 for none.
    void (*timestamp)(int64_t *pts, int64_t *dts, void *data);
    // Something is damaged; it goes on.
    void (*error)(const char *message, void *data);
    void *data;
};

void sceMpegCreate(sceMpeg *mp, const sceMpegCallbacks *callbacks);
void sceMpegDelete(sceMpeg *mp);

// Send the decoder a block of memory, which it reads in place after those before it; or ask for the byte that
// it reads next, which is null before the first block.
void sceMpegSend(sceMpeg *mp, const uint8_t *block, size_t size);
const uint8_t *sceMpegPosition(const sceMpeg *mp);

// The next picture comes as columns of 16 x 16 blocks, from top to bottom, with r, g, b and 0x80 in each
// pixel. This is false when there isn't one any more; a film whose pictures are larger than `width` x
// `height` ends before the first.
bool sceMpegGetPicture(sceMpeg *mp, uint32_t *to, int width, int height);

// The data of a stream's packet may run past the end of the ring and go on at its beginning.
struct sceMpegPacket {
    const uint8_t *data;
    uint32_t len;
    int64_t pts, dts; // They are -1 if it has none.
};
// The callback answers 1 when it has taken the packet; 0 stops the demultiplexer before it.
using sceMpegStrCallback = int (*)(const sceMpegPacket *packet, void *data);
void sceMpegAddStrCallback(sceMpeg *mp, FilmStream stream, sceMpegStrCallback callback, void *data);

// Take apart what a ring of `ring_size` bytes at `ring` holds from `from` on. It returns the bytes that are
// done with: up to a packet that was refused or isn't there completely.
uint32_t sceMpegDemuxPssRing(sceMpeg *mp, const uint8_t *from, uint32_t size, const uint8_t *ring,
                             uint32_t ring_size);
