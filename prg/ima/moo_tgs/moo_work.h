// The parts of the film player and the memory that they work in. A film runs through them in this order:
//
//     moo.cpp          from the call to its return: pad, pause, beginning and end
//     moo_stream.cpp   from the disc into the read ring, and on to picture and sound
//     moo_video.cpp    the decoder's thread
//     moo_display.cpp  decoded pictures onto the screen, a field at a time
//     moo_audio.cpp    sound into the sound processor's buffer
//
// The caller's thread and the decoder's take turns at switchThread; nothing that they share changes between
// two of its calls but by interrupt handlers.
#pragma once
#include "console/filmfile.h"
#include "console/mpeg.h"
#include "prg/ima/moo_tgs/moo.h"
#include <cstdio>

constexpr int kMooWidth = 640, kMooHeight = 480; // the largest film

// switchThread lets the other thread go on. Whoever moves bytes or pictures counts that in mooMoves. After a
// round in which nobody did, time passes, up to the next vertical blank.
extern uint32_t mooMoves;
void switchThread();

// One or two pieces of memory: a part of a ring.
struct _Area {
    uint8_t *ptr[2];
    uint32_t len[2];
};
_Area ringArea(uint8_t *data, uint32_t size, uint32_t pos, uint32_t len);
uint32_t copy2area(const _Area &to, const _Area &from); // all of it, or nothing

// ---- the stream ----

struct _StrFile {
    bool isOnCD;
    uint32_t size, pos;
    CDFILE fp;
    std::FILE *fd; // on the host
};
bool strFileOpen(_StrFile *file, MOVIE_PARAM *mp);
uint32_t strFileRead(_StrFile *file, uint8_t *buffer, uint32_t size); // the bytes read
void strFileClose(_StrFile *file);

struct _ReadBuf {
    static constexpr uint32_t kPart = 64 << 10, size = 12 * kPart;
    uint8_t data[size];
    uint32_t put, count;
};
void readBufCreate(_ReadBuf *b);
uint32_t readBufBeginPut(_ReadBuf *b, uint8_t **ptr); // the free bytes
void readBufEndPut(_ReadBuf *b, uint32_t n);
uint32_t readBufBeginGet(_ReadBuf *b, uint8_t **ptr); // the bytes held
void readBufEndGet(_ReadBuf *b, uint32_t n);

int videoCallback(const sceMpegPacket *packet, void *ring);
int pcmCallback(const sceMpegPacket *packet, void *ring);

// ---- video ----

struct _TimeStamp {
    int64_t pts, dts;  // -1: none
    uint32_t pos, len; // of its bytes in the video input
};

// The decoder's input: a ring of blocks, which it reads in place.
struct _ViBuf {
    static constexpr uint32_t kBlock = 2048, n = 256, buffSize = n * kBlock;
    uint8_t *data;
    uint32_t dmaStart, dmaN; // blocks that the decoder has been sent and hasn't read
    uint32_t readBytes;      // written behind them
    uint64_t totalBytes;
    static constexpr uint32_t n_ts = 512;
    _TimeStamp *ts;
    uint32_t count_ts, wt_ts;
};
_Area viBufBeginPut(_ViBuf *f);
void viBufEndPut(_ViBuf *f, uint32_t size);
bool viBufPutTs(_ViBuf *f, const _TimeStamp &ts);

enum { VD_NORMAL, VD_ABORT, VD_FLUSH, VD_ENDED };
struct _VideoDec {
    sceMpeg mpeg;
    _ViBuf vibuf;
    uint32_t state;
};
extern _VideoDec videoDec;
void videoDecCreate(_VideoDec *vd, uint8_t *data, _TimeStamp *ts);
void videoDecDelete(_VideoDec *vd);
bool videoDecFlush(_VideoDec *vd); // nothing more will come; false while there is no room to say so
void videoDecMain(void *vd);       // the thread

// ---- pictures ----

struct alignas(16) _Quadword {
    uint64_t low, high;
};

// The chains that put a frame on the screen: the picture and its even rows, then its odd ones.
struct alignas(64) _VoTag {
    static constexpr int kDraw = 1 + 16, kUpload = 1 + 3 + (kMooWidth / 16) * (kMooHeight / 16) * 6;
    int status; // 2: decoded; 1: its first field has come; 0: free, or on its way
    _Quadword even[kUpload + kDraw], odd[kDraw];
};

struct _VoBuf {
    static constexpr int size = 3;
    uint32_t (*data)[kMooWidth * kMooHeight];
    _VoTag *tag;
    int write, count;
};
extern _VoBuf voBuf;
void voBufCreate(_VoBuf *f, uint32_t (*data)[kMooWidth * kMooHeight], _VoTag *tag);
inline bool voBufIsFull(const _VoBuf *f) {
    return f->count == f->size;
}
inline bool voBufIsEmpty(const _VoBuf *f) {
    return f->count == 0;
}
uint32_t *voBufGetData(_VoBuf *f); // the next frame to fill; null: none is free
void voBufIncCount(_VoBuf *f);

void dispCreate();
void dispDelete();
void dispClear(uint32_t val);
void dispSetTags(int image_w, int image_h); // for films of this size
void dispInstall();                         // take the vertical blank, and the end of transfers
void dispRemove();
void startDisplay(int waitEven);
void endDisplay();

// ---- sound ----

struct _AudioDec {
    enum { HEADER, PRESET, PLAYING, PAUSED } state; // PRESET: the sound processor's buffer is filled first
    FilmSound sshd;
    FilmSoundBody ssbd;
    uint32_t hdrCount; // bytes of those two that have come

    static constexpr uint32_t size = 48 << 10; // of the ring
    uint8_t *data;
    uint32_t put, count, totalBytes;

    uint32_t iopLastPos, iopPausePos, totalBytesSent; // in the sound processor's buffer
};
extern _AudioDec audioDec;
void audioDecCreate(_AudioDec *ad, uint8_t *data);
void audioDecReset(_AudioDec *ad); // silence
_Area audioDecBeginPut(_AudioDec *ad);
void audioDecEndPut(_AudioDec *ad, uint32_t n);
bool audioDecIsPreset(const _AudioDec *ad);
void audioDecStart(_AudioDec *ad);
void audioDecPause(_AudioDec *ad);
uint32_t audioDecSendToIOP(_AudioDec *ad);
void audioDecRestore(); // the volumes that the game expects

// ---- the work memory ----

struct _MooWork {
    alignas(64) uint32_t voBufData[_VoBuf::size][kMooWidth * kMooHeight];
    _VoTag voBufTag[_VoBuf::size];
    uint8_t viBufData[_ViBuf::buffSize];
    uint8_t audioBuff[_AudioDec::size];
    _TimeStamp timeStamp[_ViBuf::n_ts];
    _ReadBuf readBuf;
};
static_assert(sizeof(_MooWork) <= 0x72720c, "callers have so much");
