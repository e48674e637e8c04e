#include "console/clock.h"
#include "console/graph.h"
#include "console/pad.h"
#include "console/thread.h"
#include "prg/cmn/pax_mem.h"
#include "prg/ima/moo_tgs/moo_work.h"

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
    audioDecSendToIOP(&audioDec);
    return unread + buffer->count;
}

static uint32_t readMpeg(const MOVIE_PARAM *mp, _ReadBuf *buffer) {
    constexpr uint32_t kPicturesFirst = 11; // or one press would end two films
    constexpr int kStuck = 30;              // fields in which nothing has moved
    constexpr uint32_t kNothing = 4;        // the end code may be left over
    const uint32_t mask = mp->AbortButton | mp->PauseButton | mp->ReplayButton;
    uint32_t old = 0, ended_by = 0;
    bool paused = false, started = false, all_sent = false;
    int still = 0;
    while (paused || videoDec.state != VD_ENDED) {
        const uint32_t moves = mooMoves;
        controller_val = readPad();
        const uint32_t pressed = controller_val & ~old & mask;
        old = controller_val;
        if (pressed && uint32_t(videoDec.mpeg.frameCount) >= kPicturesFirst && videoDec.state != VD_ABORT) {
            if (pressed & mp->PauseButton) {
                paused = !paused;
                if (paused) {
                    endDisplay();
                    audioDecPause(&audioDec);
                } else {
                    startDisplay(1);
                    audioDecStart(&audioDec);
                }
            } else if (!paused) {
                ended_by = pressed;
                videoDec.state = VD_ABORT;
            }
        }
        if (videoDec.state == VD_ABORT) { // the pictures that are ready are still shown
            switchThread();
            continue;
        }
        const uint32_t left = moveData(buffer);
        still = mooMoves == moves ? still + 1 : 0;
        // What is left makes no packet, or has no room and never will.
        const bool stuck = still > kStuck && !paused;
        if (!all_sent && (left <= kNothing || stuck)) {
            all_sent = videoDecFlush(&videoDec);
            if (left > kNothing)
                std::fprintf(stderr, "film: its last %u bytes make no sense\n", left);
        }
        if (!started && ((voBufIsFull(&voBuf) && audioDecIsPreset(&audioDec)) || still)) {
            startDisplay(1);
            audioDecStart(&audioDec);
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

int mooPlayMovie(MOVIE_PARAM *mp) {
    constexpr uint32_t kBlack = 0x80000000;
    auto *work = reinterpret_cast<_MooWork *>(mp->BufferAddress);
    void *const own = work ? nullptr : _pxMalloc(sizeof(_MooWork) + alignof(_MooWork));
    if (!work && !own)
        return -1;
    if (own)
        work = reinterpret_cast<_MooWork *>((reinterpret_cast<uintptr_t>(own) + alignof(_MooWork) - 1) &
                                            ~(alignof(_MooWork) - 1));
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
    if (own)
        _pxFree(own);
    return result;
}
