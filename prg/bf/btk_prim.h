// What the briefings add to the sprite toolkit: blend presets, sprites that turn, and sprites made from the
// records of btk_layout.h.
#pragma once
#include "prg/bf/btk_layout.h"
#include "prg/cmn/ctk_prim.h"

// Returns the synthesizer's ALPHA value for a preset from 0 to 57, and 0 for any other number.
uint64_t TkReturnAlpha(int no);
constexpr int kTkBrighten = 7; // what lies below, times 1 + alpha
void TkSetAlphaNoG4(TK_G4 *g, int no);

// Draw it turned by `ang` radians. Here x and y are its middle, and it keeps its shape on the screen's wide
// pixels.
void TkRollAddGT4(TK_GT4 *gt, float ang);

constexpr uint32_t kBrfAsPainted = 0x80808080, kBrfFog = 0x80d8d8d8, kBrfNight = 0x80401818;

void brf_sprite(TK_GT4 *gt, uint32_t flg, const BRF_PICTURE &picture);
void brf_show(TK_GT4 *gt, const BRF_PICTURE &picture); // another picture, or the same one elsewhere
void brf_quad(TK_G4 *g, uint32_t flg, const BRF_PLACE &place, uint32_t colour);
void brf_move(TK_G4 *g, const BRF_PLACE &place);
// Lines in fog, each from (x, y) to (x + w, y + h).
_paxPriLINE_G2 *brf_lines(uint32_t flg, const BRF_PLACE *places, int num);

// These queue sprites, quads and arrays of them. All lie at one depth, and the first queued is in front.
inline void brf_add(TK_GT4 &gt) {
    TkAddGT4(&gt);
}
inline void brf_add(TK_G4 &g) {
    TkAddG4(&g);
}
template <class T, size_t N> void brf_add(T (&all)[N]) {
    for (T &one : all)
        brf_add(one);
}
template <class... T>
requires(sizeof...(T) > 1) void brf_add(T &...all) {
    (brf_add(all), ...);
}
