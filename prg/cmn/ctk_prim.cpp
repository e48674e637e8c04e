#include "prg/cmn/ctk_prim.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_mem.h"
#include <algorithm>
#include <bit>
#include <cstdio>
#include <iterator>
#include <type_traits>

_TK_PRIM TkPrim;
int TkPrimSysInit;

// The pools.

static bool told; // A full pool is asked again and again, and reported only once.

static void report() {
    if (!told)
        printf("primitive alloc error in TK primitive\n");
    told = true;
}

int TkInitPrimSystem() {
    if (TkPrimSysInit)
        return 1;
    TkPrim = {};
    TkPrim.gt4_pool = _paxPriCreateGT4(kTkGT4Pool, 0);
    if (TkPrim.gt4_pool)
        TkPrim.g4_pool = _paxPriCreateG4(kTkG4Pool, 0);
    if (!TkPrim.g4_pool) {
        if (TkPrim.gt4_pool)
            _pxFree(TkPrim.gt4_pool);
        TkPrim.gt4_pool = nullptr;
        report();
        return 0;
    }
    TkPrimSysInit = 1;
    told = false;
    return 1;
}

void TkReleasePrimSystem() {
    if (!TkPrimSysInit)
        return;
    paxPriRelease(TkPrim.gt4_pool);
    paxPriRelease(TkPrim.g4_pool);
    TkPrim.gt4_pool = nullptr;
    TkPrim.g4_pool = nullptr;
    TkPrimSysInit = 0;
}

// Takes `num` packets for a record. Returns null when the pool has fewer left.
template <class P> static P *take(P *pool, int *taken, int size, int num) {
    if (*taken + num > size) {
        report();
        return nullptr;
    }
    *taken += num;
    return pool + *taken - num;
}

// Tells whether a record's packets belong to the pools that exist now. It may have got none, or be left over
// from before a release.
static bool live(const _paxPriGT4 *grf) {
    return TkPrimSysInit && grf >= TkPrim.gt4_pool && grf < TkPrim.gt4_pool + TkPrim.gt4_num;
}
static bool live(const _paxPriG4 *grf) {
    return TkPrimSysInit && grf >= TkPrim.g4_pool && grf < TkPrim.g4_pool + TkPrim.g4_num;
}

// What sprites, rectangles and digits have in common.

template <class P> static void set_rect(P *grf, float x, float y, float w, float h, float z) {
    grf->v0 = {x, y, z, 1};
    grf->v1 = {x + w, y, z, 1};
    grf->v2 = {x, y + h, z, 1};
    grf->v3 = {x + w, y + h, z, 1};
}

template <class RECORD> static void place(RECORD *rec, float x, float y, float w, float h) {
    if (!rec || !live(rec->grf))
        return;
    rec->x = x;
    rec->y = y;
    rec->w = w;
    rec->h = h;
    set_rect(rec->grf, x, y, w, h, rec->z);
}

template <class P> static void set_colour(P *grf, uint32_t c0, uint32_t c1, uint32_t c2, uint32_t c3) {
    grf->c0 = std::bit_cast<_paxCVECTOR>(c0);
    grf->c1 = std::bit_cast<_paxCVECTOR>(c1);
    grf->c2 = std::bit_cast<_paxCVECTOR>(c2);
    grf->c3 = std::bit_cast<_paxCVECTOR>(c3);
}
template <class P> static void set_colour(P *grf, uint32_t c) {
    set_colour(grf, c, c, c, c);
}

static void set_st(_paxPriGT4 *grf, float s0, float s1, float t0, float t2) {
    grf->s0 = grf->s2 = s0;
    grf->s1 = grf->s3 = s1;
    grf->t0 = grf->t1 = t0;
    grf->t2 = grf->t3 = t2;
}

constexpr uint32_t kHalfClear = 0x40808080, kDigit = 0x70808080;

// Gives a record its packet and its first look. Returns false if there is none left.
template <class RECORD> static bool init(RECORD *rec, uint32_t flg) {
    if (!TkInitPrimSystem() || !rec)
        return false;
    if constexpr (std::is_same_v<RECORD, TK_GT4>)
        rec->grf = take(TkPrim.gt4_pool, &TkPrim.gt4_num, kTkGT4Pool, 1);
    else
        rec->grf = take(TkPrim.g4_pool, &TkPrim.g4_num, kTkG4Pool, 1);
    rec->z = 100;
    rec->abr = 0;
    if (!rec->grf)
        return false;
    rec->grf->flg = flg;
    set_colour(rec->grf, kHalfClear);
    return true;
}
template <class RECORD> static void colour(RECORD *rec, uint32_t colour) {
    if (rec && live(rec->grf))
        set_colour(rec->grf, colour);
}
template <class RECORD> static void add(RECORD *rec) {
    if (rec && live(rec->grf))
        paxPriAdd(rec->grf, 1);
}

// Sprites.

void TkInitGT4(TK_GT4 *rec, uint32_t flg, const char *key) {
    if (!init(rec, flg))
        return;
    TkSetPosSizeGT4(rec, 0, 0, 100, 100);
    set_st(rec->grf, 0, 1, 0, 1);
    TkSetTexGT4(rec, key);
}

void TkSetPosSizeGT4(TK_GT4 *rec, float x, float y, float w, float h) {
    place(rec, x, y, w, h);
}

void TkSetColor1GT4(TK_GT4 *rec, uint32_t rgba) {
    colour(rec, rgba);
}

void TkSetColor4GT4(TK_GT4 *rec, const uint32_t colour[4]) {
    if (rec && live(rec->grf))
        set_colour(rec->grf, colour[0], colour[1], colour[2], colour[3]);
}

void TkSetSTGT4(TK_GT4 *rec, float s0, float s1, float t0, float t2) {
    if (rec && live(rec->grf))
        set_st(rec->grf, s0, s1, t0, t2);
}

void TkSetTexGT4(TK_GT4 *rec, const char *key) {
    if (rec && live(rec->grf))
        rec->grf->tex = CmnGetXtsTex0(key, 1, uint32_t(rec->abr));
}

void TkSetTexAddrGT4(TK_GT4 *rec, int64_t tex0) {
    if (rec && live(rec->grf))
        rec->grf->tex = tex0;
}

void TkAddGT4(TK_GT4 *rec) {
    add(rec);
}

// Rectangles.

void TkInitG4(TK_G4 *rec, uint32_t flg) {
    if (init(rec, flg))
        TkSetPosSizeG4(rec, 0, 0, 100, 100);
}

void TkSetPosSizeG4(TK_G4 *rec, float x, float y, float w, float h) {
    place(rec, x, y, w, h);
}

void TkSetColor1G4(TK_G4 *rec, uint32_t rgba) {
    colour(rec, rgba);
}

void TkAddG4(TK_G4 *rec) {
    add(rec);
}

// Quads of any shape.

void TkInitG4F(TK_G4F *rec, uint32_t flg) {
    if (init(rec, flg))
        TkSetPosSizeG4F(rec, {});
}

void TkSetPosSizeG4F(TK_G4F *rec, TK_QUAD_POS pos) {
    if (!rec || !live(rec->grf))
        return;
    rec->pos = pos;
    rec->grf->v0 = {pos.x0, pos.y0, rec->z, 1};
    rec->grf->v1 = {pos.x1, pos.y1, rec->z, 1};
    rec->grf->v2 = {pos.x2, pos.y2, rec->z, 1};
    rec->grf->v3 = {pos.x3, pos.y3, rec->z, 1};
}

void TkSetColor1G4F(TK_G4F *rec, uint32_t rgba) {
    colour(rec, rgba);
}

void TkSetColor4G4F(TK_G4F *rec, const uint32_t colour[4]) {
    if (rec && live(rec->grf))
        set_colour(rec->grf, colour[0], colour[1], colour[2], colour[3]);
}

void TkAddG4F(TK_G4F *rec) {
    add(rec);
}

// Numbers.

namespace {
// A sheet of digits, measured in texels of 256. Digit d starts at d times the cell's width.
struct Font {
    const char *key;
    float top, bottom, cell;
    float wider; // the right edge lies so far beyond the cell
};
} // namespace
static const Font fonts[] = {
    {"ind_panel_01", 231, 241, 8, 1},
    {"ind_panel_01", 242, 255, 12, 0},
    {"result_st", 1, 22, 14, 0},
    {"result_ex", 1, 22, 14, 0},
};

static const Font *font_of(const TK_COUNTER *rec) {
    return unsigned(rec->font_type) < std::size(fonts) ? &fonts[rec->font_type] : nullptr;
}

// Counts the digits of a number; 0 and below have none.
static int digits(int num) {
    int count = 0;
    for (; num > 0; num /= 10)
        count++;
    return count;
}

void TkInitCounter(TK_COUNTER *rec, int min, int max, int font, uint32_t flg) {
    if (!TkInitPrimSystem() || !rec)
        return;
    rec->keta = digits(max);
    rec->mode = 0;
    rec->min = min;
    rec->max = rec->now_num = max;
    rec->font_type = font;
    rec->z = 100;
    rec->abr = 0;
    rec->grf = take(TkPrim.gt4_pool, &TkPrim.gt4_num, kTkGT4Pool, rec->keta);
    if (!rec->grf)
        return;
    const Font *sheet = font_of(rec);
    for (_paxPriGT4 *grf = rec->grf; grf != rec->grf + rec->keta; grf++) {
        grf->flg = flg;
        grf->t0 = grf->t1 = sheet ? sheet->top / 256 : 0;
        grf->t2 = grf->t3 = sheet ? sheet->bottom / 256 : 0;
        grf->tex = sheet ? CmnGetXtsTex0(sheet->key, 1, 0) : 0;
    }
    TkSetColorCounter(rec, kDigit);
    TkSetCounter(rec, max);
    TkSetPosSizeCounter(rec, 0, 0, 40, 40);
}

// KEPT: the cell from x to x + w stays empty. Layouts count on it.
void TkSetPosSizeCounter(TK_COUNTER *rec, float x, float y, float w, float h) {
    if (!rec || !live(rec->grf))
        return;
    rec->x = x;
    rec->y = y;
    rec->w = w;
    rec->h = h;
    for (int i = 0; i < rec->keta; i++)
        set_rect(&rec->grf[i], x + w * (rec->keta - i), y, w, h, rec->z);
}

void TkSetCounter(TK_COUNTER *rec, int num) {
    if (!rec || !live(rec->grf))
        return;
    num = rec->now_num = std::min(std::max(num, rec->min), rec->max);
    const Font *font = font_of(rec);
    for (int i = 0; font && i < rec->keta; i++, num /= 10) {
        _paxPriGT4 &grf = rec->grf[i];
        const float left = num % 10 * font->cell;
        grf.s0 = grf.s2 = left / 256;
        grf.s1 = grf.s3 = (left + font->cell + font->wider) / 256;
    }
}

void TkSetColorCounter(TK_COUNTER *rec, uint32_t colour) {
    if (rec && live(rec->grf))
        for (int i = 0; i < rec->keta; i++)
            set_colour(&rec->grf[i], colour);
}

void TkSetColor4Counter(TK_COUNTER *rec, const uint32_t colour[4]) {
    if (rec && live(rec->grf))
        for (int i = 0; i < rec->keta; i++)
            set_colour(&rec->grf[i], colour[0], colour[1], colour[2], colour[3]);
}

void TkAddCounter(TK_COUNTER *rec) {
    if (!rec || !live(rec->grf))
        return;
    if (rec->mode == 0)
        paxPriAdd(rec->grf, rec->keta);
    else if (rec->mode == 1)
        paxPriAdd(rec->grf, std::min(std::max(digits(rec->now_num), 1), rec->keta));
}

void TkFrameToTime(uint32_t frame, int *minute, int *second, int *hundredths) {
    *minute = frame / 1800;
    *second = frame / 30 % 60;
    *hundredths = int(frame % 30 * 3.4f);
    if (frame >= 180000) {
        *minute = 99;
        *second = 59;
        *hundredths = 99;
    }
}
