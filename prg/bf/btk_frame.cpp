// What the briefing's screens have in common.
#include "prg/bf/btk_briefing.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_pad.h"
#include <cstdlib>
#include <iterator>

using namespace brf_frame;

// Only valid inside the menu's process: called from the manager, it would return the manager's
// work area under the wrong type.
_tag_TK_BRIEFING *brf_work() {
    return static_cast<_tag_TK_BRIEFING *>(CmnCurProc->wk_adr);
}

bool brf_pressed(uint32_t buttons) {
    return paxPad[0].trig & buttons;
}

void brf_sound(int number) {
    CikSE_on2(number, 0, nullptr, nullptr);
}

uint32_t brf_pulse(int *flash_counter) {
    constexpr int kFrames = 25, kFaintest = 0x20, kStep = 8;
    // The counter runs from 0 to 24. Alpha is 0x80 at 0, falls to 0x20 at 12 and is back at 0x80
    // at 24, so the wrap to 0 shows no jump.
    const uint32_t alpha = kFaintest + kStep * std::abs(*flash_counter - kFrames / 2);
    *flash_counter = (*flash_counter + 1) % kFrames;
    return alpha << 24 | kBrfUnseen;
}

void brf_init_bands(TK_G4 white[2], TK_G4 *head, uint32_t flg) {
    brf_quad(&white[0], flg, {-256, 184, 128, 40}, kBrfFog);
    brf_quad(&white[1], flg, {128, 167, 128, 57}, kBrfFog);
    brf_quad(head, flg, {-256, -224, 512, 61}, kBrfNight);
}

constexpr BRF_PLACE kLines[] = {
    {-256, 149, 512, 0}, {-256, 150, 512, 0}, {-256, 153, 512, 0}, {-256, 154, 512, 0}};

void brf_init_frame(TK_BRF_FRAME *frame, uint32_t flg, const OWN &own) {
    frame->flash_counter = 0;
    brf_sprite(&frame->title, flg, own.title);
    brf_sprite(&frame->ornament[0], flg, kOrnament);
    brf_sprite(&frame->ornament[1], flg, own.foot);
    for (int i = 0; i < 2; i++)
        brf_sprite(&frame->guide_line[i], flg, kGuideLines[i]);
    brf_sprite(&frame->exit_sign, flg, kExitSign);
    brf_sprite(&frame->caption, flg, kCaption);
    brf_sprite(&frame->symbol, flg, kSymbol);
    brf_init_bands(frame->white, &frame->back[0], flg);
    // Fills the gap between the lowest line and the left foot band, which starts at 155 + 29 =
    // 184.
    brf_quad(&frame->back[1], flg, {-256, 155, 512, 29}, kBrfNight);
    frame->line = brf_lines(flg, kLines, std::size(kLines));
}

void brf_add_frame_lines(TK_BRF_FRAME *frame) {
    paxPriAdd(frame->line, std::size(kLines));
}

// The cover starts at the meter's right end and has a negative width, so it grows leftwards. With
// a width of 100, 30 of 40 gives -100 / 40 * 10 = -25; a full meter gives 0. `full` must not be 0.
BRF_PLACE brf_meter_cover(const BRF_PLACE &meter, float value, float full) {
    return {meter.x + meter.w, meter.y, -meter.w / full * (full - value), meter.h};
}
