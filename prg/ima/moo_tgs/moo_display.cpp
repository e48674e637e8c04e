// Decoded pictures wait in a queue of three. Each is shown in two fields: it goes to the synthesizer's memory
// as a texture, every second row of it is drawn into the even field's buffer, and the others into the odd
// field's. So the vertical blank sets the pace, and nothing else.
#include "console/clock.h"
#include "console/dma.h"
#include "console/graph.h"
#include "console/gs/registers.h"
#include "console/memory.h"
#include "prg/ima/moo_tgs/moo_work.h"

_VoBuf voBuf;

// Rows of the synthesizer's memory, which is one picture 640 wide: the fields' buffers, the decoded picture,
// and its half in which the rows of one field have come together.
enum { kEvenRow = 0, kOddRow = 256, kPictureRow = 512, kHalfRow = kPictureRow + kMooHeight, kEndRow = 1232 };
constexpr int kWidth64 = kMooWidth / 64;

static GsDispEnv dispenv;

// Shared with the interrupt handlers.
static bool isCountVblank; // the display runs
static bool isBusy;        // a chain is on its way
static bool isFrameEnd;    // that chain is the last that needs the frame's memory
static bool handler_error; // a chain was still on its way when this field began

// ---- packets ----

static _Quadword *setDMAscTag(_Quadword *p, DmaTag id, uint32_t qwc, const void *addr = nullptr) {
    *p = {id | qwc | uint64_t{address32(addr)} << 32, 0};
    return p + 1;
}

static _Quadword *setGIFad(_Quadword *p, gs::Register reg, uint64_t value) {
    *p = {value, reg};
    return p + 1;
}

static _Quadword *setGIFadTag(_Quadword *p, uint64_t registers, bool eop) {
    *p = {gs::gif_tag(registers, eop, gs::kPacked, 1), gs::AD};
    return p + 1;
}

namespace {
struct Rect {
    float x, y, w, h;
};
} // namespace

static _Quadword *setTexRect(_Quadword *p, const Rect &rect, const Rect &texrect) {
    constexpr uint64_t kTexturedSprite = 6 | 1 << 4 | 1 << 8;
    p = setGIFad(p, gs::PRIM, kTexturedSprite);
    p = setGIFad(p, gs::UV, gs::uv(texrect.x, texrect.y));
    p = setGIFad(p, gs::XYZ2, gs::xyz2(rect.x, rect.y, 0));
    p = setGIFad(p, gs::UV, gs::uv(texrect.x + texrect.w, texrect.y + texrect.h));
    return setGIFad(p, gs::XYZ2, gs::xyz2(rect.x + rect.w, rect.y + rect.h, 0));
}

static _Quadword *setFlatRect(_Quadword *p, const Rect &rect, uint32_t val) {
    p = setGIFad(p, gs::PRIM, 6);
    p = setGIFad(p, gs::XYZ2, gs::xyz2(rect.x, rect.y, 0));
    p = setGIFad(p, gs::RGBAQ, val);
    return setGIFad(p, gs::XYZ2, gs::xyz2(rect.x + rect.w, rect.y + rect.h, 0));
}

static void loadImage(const _Quadword *chain) {
    sceDmaSend(kDmaGif, chain);
}

static void send(const _Quadword *chain) {
    loadImage(chain);
    sceDmaSync(kDmaGif);
}

// ---- the display ----

static void dispSwitch(int odd) {
    constexpr uint64_t kBase = 0x1ff, kPage = 32; // rows
    const uint64_t row = odd ? kOddRow : kEvenRow;
    dispenv.dispfb = (dispenv.dispfb & ~kBase) | row / kPage * kWidth64;
    sceGsPutDispEnv(&dispenv);
}

void dispCreate() {
    isCountVblank = isBusy = isFrameEnd = handler_error = false;
    gs_threads(1);
    sceGsResetGraph(0, 1, 2, 1); // interlaced; each buffer is a field
    sceGsSetDefDispEnv(&dispenv, gs::PSMCT32, kMooWidth, 448, 0, 0);
    constexpr uint64_t kFirstShown = 16;
    dispenv.dispfb |= kFirstShown << 43;
    sceGsPutDispEnv(&dispenv);

    static _Quadword chain[9];
    _Quadword *p = setDMAscTag(chain, kDmaEND, 8);
    p = setGIFadTag(p, 7, true);
    p = setGIFad(p, gs::PRMODECONT, 1);
    p = setGIFad(p, gs::FRAME_1, gs::frame(0, kWidth64, gs::PSMCT24));
    p = setGIFad(p, gs::TEST_1, 0);
    p = setGIFad(p, gs::SCISSOR_1, gs::scissor(0, 0, kMooWidth, kEndRow + 1));
    p = setGIFad(p, gs::XYOFFSET_1, 0);
    // The texture is 1,024 wide. Clamping it to the picture's columns saves reading the others.
    p = setGIFad(p, gs::CLAMP_1, 2 | 1 << 2 | (kMooWidth - 1) << 14);
    setGIFad(p, gs::COLCLAMP, 1);
    send(chain);
}

void dispDelete() {
    gs_threads(0);
}

void dispClear(uint32_t val) {
    static _Quadword chain[6];
    _Quadword *p = setDMAscTag(chain, kDmaEND, 5);
    p = setGIFadTag(p, 4, true);
    setFlatRect(p, {0, 0, kMooWidth, kEndRow}, val);
    send(chain);
}

// The decoder's blocks of 16 x 16 pixels lie in columns, from top to bottom.
static _Quadword *uploadPicture(_Quadword *p, const uint32_t *picture, int w, int h) {
    constexpr int kSide = 16, kQuadwords = kSide * kSide / 4;
    constexpr uint64_t kTexture = kPictureRow / 32 * kWidth64 * 32;
    p = setDMAscTag(p, kDmaCNT, 3);
    p = setGIFadTag(p, 2, false);
    p = setGIFad(p, gs::BITBLTBUF, kTexture << 32 | uint64_t{kWidth64} << 48 | uint64_t{gs::PSMCT32} << 56);
    p = setGIFad(p, gs::TRXREG, kSide | uint64_t{kSide} << 32);
    for (uint64_t x = 0; x < uint64_t(w); x += kSide)
        for (uint64_t y = 0; y < uint64_t(h); y += kSide, picture += kSide * kSide) {
            p = setDMAscTag(p, kDmaCNT, 4);
            p = setGIFadTag(p, 2, false);
            p = setGIFad(p, gs::TRXPOS, x << 32 | y << 48);
            p = setGIFad(p, gs::TRXDIR, 0);
            *p++ = {gs::gif_tag(kQuadwords, false, gs::kImage, 0), 0};
            p = setDMAscTag(p, kDmaREF, kQuadwords, picture);
        }
    return p;
}

// Gathers every second row of the texture without a filter, and then scales them, filtered, to the height of
// a field. A television shows less than the whole picture.
static void drawRows(_Quadword *p, int odd, const Rect &place, int w, int h) {
    constexpr uint64_t kTexture = kPictureRow / 32 * kWidth64 * 32;
    constexpr uint64_t kNearest = 0, kBilinear = 1 << 5 | 1 << 6;
    const float width = float(w), height = float(h);
    p = setDMAscTag(p, kDmaEND, 16);
    p = setGIFadTag(p, 15, true);
    p = setGIFad(p, gs::TEXFLUSH, 0);
    p = setGIFad(p, gs::TEX1_1, kNearest);
    p = setGIFad(p, gs::TEX0_1, gs::tex0(kTexture, kWidth64, gs::PSMCT32, 10, 10, false, 1));
    p = setTexRect(p, {0, kHalfRow, width, height / 2}, {.5f, .5f + float(odd), width, height});
    p = setGIFad(p, gs::TEXFLUSH, 0);
    p = setGIFad(p, gs::TEX1_1, kBilinear);
    setTexRect(p, {place.x, place.y + float(odd ? kOddRow : kEvenRow), place.w, place.h},
               {.5f, kHalfRow - kPictureRow + .5f, width, height / 2});
}

void dispSetTags(int image_w, int image_h) {
    const int shown = int(image_h * 0.933);
    const Rect place = {float((kMooWidth - image_w) / 2), float((kMooHeight - shown + 32) / 4),
                        float(image_w), float(shown / 2)};
    for (int i = 0; i < voBuf.size; i++) {
        _VoTag &tag = voBuf.tag[i];
        drawRows(uploadPicture(tag.even, voBuf.data[i], image_w, image_h), 0, place, image_w, image_h);
        drawRows(tag.odd, 1, place, image_w, image_h);
    }
}

// ---- the queue ----

void voBufCreate(_VoBuf *f, uint32_t (*data)[kMooWidth * kMooHeight], _VoTag *tag) {
    f->data = data;
    f->tag = tag;
    f->write = f->count = 0;
    for (int i = 0; i < f->size; i++)
        tag[i].status = 0;
}

uint32_t *voBufGetData(_VoBuf *f) {
    return voBufIsFull(f) ? nullptr : f->data[f->write];
}

void voBufIncCount(_VoBuf *f) {
    f->tag[f->write].status = 2;
    f->write = (f->write + 1) % f->size;
    f->count++;
    mooMoves++;
}

static _VoTag *voBufGetTag(_VoBuf *f) {
    return voBufIsEmpty(f) ? nullptr : &f->tag[(f->write - f->count + f->size) % f->size];
}

static void voBufDecCount(_VoBuf *f) {
    if (f->count > 0)
        f->count--;
    mooMoves++;
}

// ---- interrupts ----

// A picture is shown one field after its rows were drawn, and its odd rows are drawn by the chain of the
// frame behind it, since they come from the texture that it has left. Late pictures repeat the last one.
static void showField(bool odd) {
    _VoTag *const tag = voBufGetTag(&voBuf);
    if (tag && !odd && tag->status == 2) {
        dispSwitch(0);
        loadImage(tag->odd);
        tag->status = 1;
        isBusy = true;
    } else if (tag && odd && tag->status == 1) {
        dispSwitch(1);
        loadImage(tag->even);
        tag->status = 0;
        isBusy = isFrameEnd = true;
    }
}

static int vblankHandler() {
    handler_error = isBusy;
    if (isCountVblank && !isBusy)
        showField(gs_field());
    return 0;
}

static void handler_endimage(void *) {
    if (isFrameEnd)
        voBufDecCount(&voBuf);
    isBusy = isFrameEnd = false;
    if (isCountVblank && handler_error) // it isn't too late yet
        showField(gs_field());
    handler_error = false;
}

void dispInstall() {
    sceGsSyncVCallback(vblankHandler);
    dma_at_end(kDmaGif, handler_endimage, nullptr);
}

void dispRemove() {
    dma_at_end(kDmaGif, nullptr, nullptr);
    sceGsSyncVCallback(nullptr);
}

void startDisplay(int waitEven) {
    while (sceGsSyncV(0) == waitEven)
        ;
    isCountVblank = true;
}

void endDisplay() {
    isCountVblank = false;
}
