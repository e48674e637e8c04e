// The decoder's thread, and the ring of blocks that it reads its bytes from.
#include "console/machine.h"
#include "prg/ima/moo_tgs/moo_work.h"
#include <algorithm>
#include <cstring>

_VideoDec videoDec;

// ---- the input ----

static void viBufCreate(_ViBuf *f, uint8_t *data, _TimeStamp *ts) {
    *f = {};
    f->data = data;
    f->ts = ts;
}

static uint32_t viBufCount(const _ViBuf *f) {
    return f->dmaN * f->kBlock + f->readBytes;
}

// Two blocks always stay free.
_Area viBufBeginPut(_ViBuf *f) {
    const uint32_t pos = (f->dmaStart * f->kBlock + viBufCount(f)) % f->buffSize;
    return ringArea(f->data, f->buffSize, pos, f->buffSize - 2 * f->kBlock - viBufCount(f));
}

void viBufEndPut(_ViBuf *f, uint32_t size) {
    f->readBytes += size;
    f->totalBytes += size;
}

// Whole blocks go to the decoder, and those that it has read become free.
static void viBufAddDMA(_ViBuf *f, sceMpeg *mpeg) {
    if (const uint8_t *position = sceMpegPosition(mpeg)) {
        const uint32_t consumed = (uint32_t(position - f->data) / f->kBlock - f->dmaStart + f->n) % f->n;
        f->dmaStart = (f->dmaStart + consumed) % f->n;
        f->dmaN -= consumed;
    }
    for (; f->readBytes >= f->kBlock; f->readBytes -= f->kBlock, f->dmaN++, mooMoves++)
        sceMpegSend(mpeg, f->data + (f->dmaStart + f->dmaN) % f->n * f->kBlock, f->kBlock);
}

// Fill the last block up.
static void viBufFlush(_ViBuf *f) {
    const uint32_t size = (f->kBlock - f->readBytes % f->kBlock) % f->kBlock;
    const _Area rest = viBufBeginPut(f);
    std::memset(rest.ptr[0], 0, std::min(size, rest.len[0]));
    f->readBytes += size;
}

// ---- time stamps: which belongs to which bytes of the input ----

static bool IsPtsInRegion(uint32_t tgt, uint32_t pos, uint32_t len, uint32_t size) {
    return (tgt - pos + size) % size < len;
}

static _TimeStamp &oldest(_ViBuf *f, uint32_t i) {
    return f->ts[(f->wt_ts - f->count_ts + i + f->n_ts) % f->n_ts];
}

// New bytes take the place of those that old stamps belong to.
static void viBufModifyPts(_ViBuf *f, const _TimeStamp &written) {
    while (f->count_ts) {
        _TimeStamp &ts = oldest(f, 0);
        if (!ts.len || !written.len || !IsPtsInRegion(ts.pos, written.pos, written.len, f->buffSize))
            return;
        const uint32_t cut =
            std::min(ts.len, written.len - (ts.pos - written.pos + f->buffSize) % f->buffSize);
        ts.pos = (ts.pos + cut) % f->buffSize;
        ts.len -= cut;
        if (ts.len)
            return;
        f->count_ts--;
    }
}

bool viBufPutTs(_ViBuf *f, const _TimeStamp &ts) {
    if (f->count_ts == f->n_ts)
        return false;
    viBufModifyPts(f, ts);
    if (ts.pts >= 0 || ts.dts >= 0) {
        f->ts[f->wt_ts] = ts;
        f->wt_ts = (f->wt_ts + 1) % f->n_ts;
        f->count_ts++;
    }
    return true;
}

// The stamp of the byte that the decoder reads next. It is given once.
static void viBufGetTs(_ViBuf *f, uint32_t pos, int64_t *pts, int64_t *dts) {
    *pts = *dts = -1;
    for (uint32_t i = 0; i < f->count_ts; i++)
        if (const _TimeStamp ts = oldest(f, i); IsPtsInRegion(pos, ts.pos, ts.len, f->buffSize)) {
            *pts = ts.pts;
            *dts = ts.dts;
            f->count_ts -= i + 1; // those before it are over
            return;
        }
}

// ---- the decoder's questions ----

static int mpegNodata(void *) {
    switchThread();
    viBufAddDMA(&videoDec.vibuf, &videoDec.mpeg);
    return videoDec.state != VD_ABORT && (videoDec.state == VD_NORMAL || viBufCount(&videoDec.vibuf));
}

static void mpegTS(int64_t *pts, int64_t *dts, void *) {
    viBufGetTs(&videoDec.vibuf, uint32_t(sceMpegPosition(&videoDec.mpeg) - videoDec.vibuf.data), pts, dts);
}

static void mpegError(const char *message, void *) {
    std::fprintf(stderr, "%s\n", message);
}

// ---- the decoder ----

void videoDecCreate(_VideoDec *vd, uint8_t *data, _TimeStamp *ts) {
    const sceMpegCallbacks callbacks = {mpegNodata, mpegTS, mpegError, nullptr};
    vd->state = VD_NORMAL;
    sceMpegCreate(&vd->mpeg, &callbacks);
    viBufCreate(&vd->vibuf, data, ts);
}

void videoDecDelete(_VideoDec *vd) {
    sceMpegDelete(&vd->mpeg);
}

bool videoDecFlush(_VideoDec *vd) {
    static uint8_t end_code[] = {0, 0, 1, 0xB7};
    const uint32_t n = copy2area(viBufBeginPut(&vd->vibuf), {{end_code, nullptr}, {sizeof end_code, 0}});
    if (!n)
        return false;
    viBufEndPut(&vd->vibuf, n);
    viBufFlush(&vd->vibuf);
    if (vd->state == VD_NORMAL)
        vd->state = VD_FLUSH;
    return true;
}

static void decBs0(_VideoDec *vd) {
    for (;;) {
        if (vd->state == VD_ABORT) {
            machine::trace("decode thread: aborted");
            return;
        }
        uint32_t *frame;
        while (!(frame = voBufGetData(&voBuf)))
            switchThread();
        if (!sceMpegGetPicture(&vd->mpeg, frame, kMooWidth, kMooHeight))
            return;
        if (vd->mpeg.frameCount == 0)
            dispSetTags(vd->mpeg.width, vd->mpeg.height);
        voBufIncCount(&voBuf);
        switchThread();
    }
}

void videoDecMain(void *data) {
    auto *const vd = static_cast<_VideoDec *>(data);
    decBs0(vd);
    while (!voBufIsEmpty(&voBuf)) // up to the last one shown
        switchThread();
    vd->state = VD_ENDED;
}
