// Fades and distortions of a window.
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_weff.h"
#include "prg/show/show.h"

// The title's picture in a window of its own, as the briefings' menu has it, with plain ground behind it.
static void show_window(int frame) {
    if (frame == 0) {
        _paxCrtWIN *behind = paxWinGetPointer(0), *win = paxWinGetPointer(1);
        paxWinBackColor(behind, 0x3A, 0x47, 0x5C);
        win->flg = kWinOn | kWinNoClear;
        paxWinPrio(win, 3);
        paxWinAlpha(win, 1, kUsualBlend);
        paxWinTexSampling(win, 1);
    }
    paxPriPlane(1 << 1);
    show_title(frame);
}

void show_fade(int mode, int frame) {
    show_window(frame);
    if (frame == 1)
        paxWinAutoFadeOut(mode < kFadeSmallOver ? nullptr : paxWinGetPointer(1), mode, 0, 40, 0, 0);
}

void show_effect(int mode, int frame) {
    show_window(frame);
    if (frame == 1)
        paxWinAutoEffectStart(paxWinGetPointer(1), mode, nullptr, 0);
}
