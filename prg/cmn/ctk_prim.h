// Sprites, flat quads and number displays for screens: small records of the caller's, each bound once to
// packets from two fixed pools. The caller chooses the window with paxPriPlane before it adds.
//
// Positions are pixels from the middle of the screen. Colours are words of r, g, b, a from the lowest byte
// up; 0x80 is full. A record that got no packet, because its pool had run out, draws nothing.
#pragma once
#include "prg/cmn/pax_pri.h"
#include <cstdint>

constexpr int kTkGT4Pool = 850, kTkG4Pool = 1430;

struct _TK_PRIM {
    int gt4_num, g4_num; // how many packets were handed out
    _paxPriGT4 *gt4_pool;
    _paxPriG4 *g4_pool;
};
extern _TK_PRIM TkPrim;
extern int TkPrimSysInit; // 1 while the pools exist

struct TK_GT4 {
    _paxPriGT4 *grf;
    float x, y, w, h, z;
    uint64_t abr; // texture function for TkSetTexGT4
};

struct TK_G4 {
    _paxPriG4 *grf;
    float x, y, w, h, z;
    uint64_t abr;
};

struct TK_QUAD_POS {
    float x0, x1, x2, x3, y0, y1, y2, y3;
};

struct TK_G4F {
    _paxPriG4 *grf;
    TK_QUAD_POS pos;
    float z;
    uint64_t abr;
};

struct TK_COUNTER {
    int mode; // 0 with leading zeros, 1 without, others: not drawn
    int now_num;
    int keta;        // digits
    _paxPriGT4 *grf; // `keta` packets, units first
    int max, min;
    float x, y, w, h; // the first digit stands at x + w
    float z;
    uint64_t abr;
    int font_type;
};

int TkInitPrimSystem(); // Returns 1, or 0 when the heap is full. The first request for a packet calls it.
void TkReleasePrimSystem();

void TkInitGT4(TK_GT4 *rec, uint32_t flg, const char *key);
void TkSetPosSizeGT4(TK_GT4 *rec, float x, float y, float w, float h);
void TkSetColor1GT4(TK_GT4 *rec, uint32_t colour);
void TkSetColor4GT4(TK_GT4 *rec, const uint32_t colour[4]);
void TkSetSTGT4(TK_GT4 *rec, float s0, float s1, float t0, float t2);
void TkSetTexGT4(TK_GT4 *rec, const char *key);
void TkSetTexAddrGT4(TK_GT4 *rec, int64_t tex0);
void TkAddGT4(TK_GT4 *rec);

void TkInitG4(TK_G4 *rec, uint32_t flg);
void TkSetPosSizeG4(TK_G4 *rec, float x, float y, float w, float h);
void TkSetColor1G4(TK_G4 *rec, uint32_t colour);
void TkAddG4(TK_G4 *rec);

void TkInitG4F(TK_G4F *rec, uint32_t flg);
void TkSetPosSizeG4F(TK_G4F *rec, TK_QUAD_POS pos);
void TkSetColor1G4F(TK_G4F *rec, uint32_t colour);
void TkSetColor4G4F(TK_G4F *rec, const uint32_t colour[4]);
void TkAddG4F(TK_G4F *rec);

void TkInitCounter(TK_COUNTER *rec, int min, int max, int font, uint32_t flg);
void TkSetPosSizeCounter(TK_COUNTER *rec, float x, float y, float w, float h);
void TkSetCounter(TK_COUNTER *rec, int num);
void TkSetColorCounter(TK_COUNTER *rec, uint32_t colour);
void TkSetColor4Counter(TK_COUNTER *rec, const uint32_t colour[4]);
void TkAddCounter(TK_COUNTER *rec);

// Turns frames, 30 a second, into a time. From 100 minutes on it stays at 99:59:99.
void TkFrameToTime(uint32_t frame, int *minute, int *second, int *hundredths);
