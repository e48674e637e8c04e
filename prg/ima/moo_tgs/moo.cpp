#include "console/clock.h"
#include "console/graph.h"
#include "console/pad.h"
#include "console/thread.h"
#include "prg/cmn/pax_mem.h"
#include "prg/ima/moo_tgs/moo_work.h"
#include <memory>
#include <utility>

uint32_t mooMoves;

static _StrFile infile;
static uint32_t controller_val; // the pad's buttons

void switchThread() {
    thread_local uint32_t seen;
    const bool still = seen == mooMoves;
    seen = mooMoves;
    if (still)
        sceGsSyncV(0);
    else
        RotateThreadReadyQueue(1);
}

static uint32_t readPad() {
    uint8_t report[kPadReport];
    return scePadRead(0, 0, report) ? uint16_t(~(report[2] << 8 | report[3])) : 0;
}

// ---- one play ----

static Thread *videoDecTh;

static void termAll() {
    TerminateThread(videoDecTh);
    dispRemove();
    videoDecDelete(&videoDec);
    strFileClose(&infile);
}

static bool initAll(MOVIE_PARAM *mp, _MooWork *work) {
    if (!strFileOpen(&infile, mp))
        return false;
    readBufCreate(&work->readBuf);
    videoDecCreate(&videoDec, work->viBufData, work->timeStamp);
    audioDecCreate(&audioDec, work->audioBuff);
    sceMpegAddStrCallback(&videoDec.mpeg, kFilmVideo, videoCallback, &work->readBuf);
    sceMpegAddStrCallback(&videoDec.mpeg, kFilmSound, pcmCallback, &work->readBuf);
    voBufCreate(&voBuf, work->voBufData, work->voBufTag);
    videoDecTh = StartThread("film", videoDecMain, &videoDec);
    scePadPortOpen(0, 0);
    dispInstall();
    return true;
}

// Move on what has been read, and read more. Returns the bytes that are still to come.
static uint32_t moveData(_ReadBuf *buffer) {
    uint8_t *at;
    uint32_t unread = infile.size - infile.pos;
    if (unread && readBufBeginPut(buffer, &at) >= _ReadBuf::kPart) {
        const uint32_t n = strFileRead(&infile, at, _ReadBuf::kPart);
        readBufEndPut(buffer, n);
        mooMoves += n > 0;
        unread = infile.size - infile.pos;
    }
    switchThread();
    if (const uint32_t held = readBufBeginGet(buffer, &at)) {
        const uint32_t n = sceMpegDemuxPssRing(&videoDec.mpeg, at, held, buffer->data, buffer->size);
        readBufEndGet(buffer, n);
        mooMoves += n > 0;
    }
    return unread + buffer->count;
}

static void startOutput() {
    startDisplay(1);
    audioDecStart(&audioDec);
}

static void pauseOutput() {
    endDisplay();
    audioDecPause(&audioDec);
}

static uint32_t readMpeg(const MOVIE_PARAM *mp, _ReadBuf *buffer) {
    constexpr int kPicturesFirst = 11; // No button counts before these, or one press would end two films.
    constexpr int kStuck = 30;         // fields in which nothing has moved
    constexpr uint32_t kNothing = 4;   // the end code may be left over
    const uint32_t mask = mp->AbortButton | mp->PauseButton | mp->ReplayButton;
    uint32_t old = 0, ended_by = 0;
    bool paused = false, started = false;
    int still = 0;
    while (paused || videoDec.state != VD_ENDED) {
        controller_val = readPad();
        const uint32_t pressed = controller_val & ~old & mask;
        old = controller_val;
        if (pressed && videoDec.mpeg.frameCount >= kPicturesFirst && videoDec.state != VD_ABORT) {
            if (pressed & mp->PauseButton) {
                paused = !paused;
                paused ? pauseOutput() : startOutput();
            } else if (!paused) {
                ended_by = pressed;
                videoDec.state = VD_ABORT;
            }
        }

        // Once the decoder has been told of the end, by a button or by the data, it gets nothing more; the
        // pictures that are ready are still shown, with their sound.
        const uint32_t moves = mooMoves;
        if (videoDec.state == VD_NORMAL) {
            const uint32_t left = moveData(buffer);
            const bool over = left <= kNothing || still > kStuck; // what is left makes no packet
            if (over && videoDecFlush(&videoDec) && left > kNothing)
                std::fprintf(stderr, "film: its last %u bytes make no sense\n", left);
        } else {
            switchThread();
        }
        audioDecSendToIOP(&audioDec);
        still = mooMoves == moves && !paused ? still + 1 : 0;

        if (!started && ((voBufIsFull(&voBuf) && audioDecIsPreset(&audioDec)) || still)) {
            startOutput();
            started = true;
        }
    }
    endDisplay();
    audioDecReset(&audioDec);
    return controller_val | ended_by;
}

static int movie(MOVIE_PARAM *mp, _MooWork *work) {
    if (!initAll(mp, work))
        return -1;
    controller_val = readMpeg(mp, &work->readBuf);
    termAll();
    return int(controller_val);
}

// ---- the call ----

static void *MemoryStack; // the work memory as the heap has given it; null when it is the caller's

static _MooWork *mooAllocMemory() {
    size_t size = sizeof(_MooWork) + alignof(_MooWork);
    void *at = MemoryStack = _pxMalloc(uint32_t(size));
    return at ? static_cast<_MooWork *>(std::align(alignof(_MooWork), sizeof(_MooWork), at, size)) : nullptr;
}

static void mooFreeMemory() {
    if (MemoryStack)
        _pxFree(std::exchange(MemoryStack, nullptr));
}

int mooPlayMovie(MOVIE_PARAM *mp) {
    constexpr uint32_t kBlack = 0x80000000;
    auto *const work = mp->BufferAddress ? reinterpret_cast<_MooWork *>(mp->BufferAddress) : mooAllocMemory();
    if (!work)
        return -1;
    dispCreate();
    dispClear(kBlack);
    int result;
    do
        result = movie(mp, work);
    while (result > 0 && !(result & mp->AbortButton) && result & mp->ReplayButton);
    if (result > 0)
        result &= mp->AbortButton;
    dispClear(kBlack);
    dispDelete();
    audioDecRestore();
    mooFreeMemory();
    return result;
}
