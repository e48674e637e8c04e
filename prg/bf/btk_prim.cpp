#include "prg/bf/btk_prim.h"
#include "console/machine.h"
#include <bit>
#include <cmath>
#include <iterator>

// The blend is (A - B) x C + D. Presets go through every pair of C and D for each pair of A and B.
uint64_t TkReturnAlpha(int no) {
    static const uint8_t kAB[] = {0x08, 0x09, 0x00, 0x01, 0x04, 0x05, 0x0A, 0x02, 0x06};
    static const uint8_t kCD[] = {0x00, 0x40, 0x10, 0x50, 0x80, 0x90};
    static const uint8_t kLast[] = {0x00, 0x02, 0x03, 0x01};
    constexpr size_t kPairs = std::size(kAB) * std::size(kCD);
    const size_t n = unsigned(no);
    if (n < kPairs)
        return kAB[n / std::size(kCD)] | kCD[n % std::size(kCD)];
    return n - kPairs < std::size(kLast) ? kLast[n - kPairs] : 0;
}

void TkSetAlphaNoG4(TK_G4 *g, int no) {
    if (TkPrimSysInit && g && g->grf)
        g->grf->abr = g->abr = TkReturnAlpha(no);
}

void TkRollAddGT4(TK_GT4 *gt, float ang) {
    if (!TkPrimSysInit || !gt || !gt->grf)
        return;
    constexpr float kAspect = 7.0f / 6;
    const float cos = std::cos(ang), sin = std::sin(ang), hw = gt->w / 2, hh = gt->h / 2;
    const auto turned = [&](float px, float py) {
        return VECTOR{px * cos - py * sin + gt->x, (px * sin + py * cos) * kAspect + gt->y, gt->z, 1};
    };
    gt->grf->v0 = turned(-hw, -hh);
    gt->grf->v1 = turned(hw, -hh);
    gt->grf->v2 = turned(-hw, hh);
    gt->grf->v3 = turned(hw, hh);
    TkAddGT4(gt);
}

void brf_sprite(TK_GT4 *gt, uint32_t flg, const BRF_PICTURE &picture) {
    TkInitGT4(gt, flg, picture.key);
    TkSetColor1GT4(gt, kBrfAsPainted);
    brf_show(gt, picture);
}

void brf_show(TK_GT4 *gt, const BRF_PICTURE &picture) {
    const auto [x, y, w, h] = picture.place;
    TkSetTexGT4(gt, picture.key);
    TkSetSTGT4(gt, picture.s0, picture.s1, picture.t0, picture.t1);
    TkSetPosSizeGT4(gt, x, y, w, h);
}

void brf_quad(TK_G4 *g, uint32_t flg, const BRF_PLACE &place, uint32_t colour) {
    TkInitG4(g, flg);
    TkSetColor1G4(g, colour);
    brf_move(g, place);
}

void brf_move(TK_G4 *g, const BRF_PLACE &place) {
    TkSetPosSizeG4(g, place.x, place.y, place.w, place.h);
}

_paxPriLINE_G2 *brf_lines(uint32_t flg, const BRF_PLACE *places, int num) {
    constexpr float kDepth = 100; // the toolkit's
    _paxPriLINE_G2 *const lines = _paxPriCreateLINE_G2(num, flg);
    if (!lines)
        machine::stop("no memory for the briefing's lines");
    for (int i = 0; i < num; i++) {
        const auto [x, y, w, h] = places[i];
        lines[i].v0 = {x, y, kDepth, 1};
        lines[i].v1 = {x + w, y + h, kDepth, 1};
        lines[i].c0 = lines[i].c1 = std::bit_cast<_paxCVECTOR>(kBrfFog);
    }
    return lines;
}
