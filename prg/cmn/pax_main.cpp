/*
 * Starts the graphics library and frames each picture between paxMainBegin and paxMainDraw. The
 * begin call empties one list per window plus the main one and gives each window's list its
 * default settings. paxMainDraw fills and closes the windows' lists, has the main list jump to
 * them in sorted order, and starts the result as one chain. paxCrtSys carries the choice of
 * buffers through all of this.
 */
#include "prg/cmn/pax_main.h"
#include "console/clock.h"
#include "console/memory.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_px3.h"
#include <utility>

uint8_t *paxSpadAddr;

void paxInit() {
    paxSpadAddr = reinterpret_cast<uint8_t *>(kScratchpad);
    sceVu0UnitMatrix(*reinterpret_cast<MATRIX *>(paxSpadAddr + kSpadUnitMatrix));
    *reinterpret_cast<VECTOR *>(paxSpadAddr + kSpadOrigin) = {0, 0, 0, 1};

    paxPadInit();
    paxDmaInit();
    paxCamInit();
    paxLgtInit();
    paxPriInit();
    paxPx3Init();
    paxCrtInit(gs::PSMCT24, gs::PSMZ16S, 512, 448, kFrameMode);
    paxHSyncInit();
}

void paxMainInit() {
    paxCamSet(kSystemCamera, nullptr);
    paxCamPos(kSystemCamera, 0, 0, -paxCam[kSystemCamera].prj);
    paxCamSet(0, nullptr);
    paxCamPos(0, 0, 0, -paxCam[0].prj);
    paxCrtSys.odev = sceGsSyncV(0);
}

void paxMainBegin() {
    // Counts one frame off the delayed blocks and frees only those that are due.
    _pxFreeDelayMain(0);
    _paxCrtCDMS();
    _paxCrtRestoreWinParam(0);
    _paxCrtLightCalc();

    paxVif1ResetList(&paxVif1Super, kMainWindow);
    for (int i = 0; i <= kSystemWindow; i++)
        paxVif1ResetList(&paxVif1Plane[i], i);
    paxVif1StartList(&paxVif1Super);
    for (int i = 0; i <= kSystemWindow; i++) {
        paxVif1CurrentList(&paxVif1Plane[i]);
        _paxVif1ClearOT(paxCrtWin[i].ot_bit);
        _paxCrtDefaultSetting();
    }
    paxCrtSys.hofs = paxCrtSys.i_mode == kFieldMode && paxCrtSys.odev ? 8 : 0;
    paxPx3FrameInit();

    uint32_t plane = 0;
    // One bit per window that is on, without the system window: windows 0 and 2 give 5.
    for (int i = 0; i < kSystemWindow; i++)
        if (paxCrtWin[i].flg & kWinOn)
            plane |= 1u << i;
    paxPriPlane(plane);
    static _paxPriFOG fog; // gives every window its fog distances before anything else
    if (!fog.id)
        _paxPriInitFOG(&fog, 1, 0);
    paxPriAdd(&fog, 1);
}

namespace {

// Returns the buffer that a window is drawn into. A window that is composed later, or whose effects present
// its picture, needs a buffer of its own, unless nothing has been drawn yet.
int target(const _paxCrtWIN &win, bool first) {
    const _paxCrtSYS &sys = paxCrtSys;
    // The order of the tests matters: a direct window stays in the draw buffer even if it also
    // asks to accumulate.
    if (first || win.flg & kWinDirect)
        return sys.iFbpDraw;
    // Not cleared, so that the window adds to what is already there.
    if (win.flg & kWinAccumulate)
        return sys.iFbpTex;
    if (win.flg & kWinComposite || (win.pAddEffect && win.pAddEffect->flg & kEffPresent)) {
        const int buffer = sys.iFbpTex;
        _paxCrtCls(buffer, 0, 0, 0);
        return buffer;
    }
    return sys.iFbpDraw;
}

} // namespace

void paxMainDraw() {
    _paxCrtSYS &sys = paxCrtSys;
    _paxPx3Add2Draw();
    _paxPriAdd2Draw(paxSpadAddr);
    for (int i = 0; i <= kSystemWindow; i++)
        if (paxCrtWin[i].flg & kWinOn) {
            paxVif1CurrentList(&paxVif1Plane[i]);
            _paxVif1DrawOT();
        }

    paxVif1CurrentList(&paxVif1Super);
    _paxCrtSortWin();
    _paxCrtCls(sys.iFbpDraw, 0, 0, 0);
    _paxCrtCls(sys.iFbpTex, 0, 0, 0);
    bool first = true;
    for (int k = 0; k <= kSystemWindow; k++) {
        _paxCrtWIN &win = paxCrtWin[sys.sort[k]];
        if (!(win.flg & kWinOn) || win.flg & kWinHidden || sys.stat == kDispOff) {
            // `first` stays set here, so it marks the first window really drawn, whatever the
            // sorting.
            _paxCrtEffectCallDummy(&win);
            continue;
        }
        _paxCrtSetWinMode(&win, target(win, first));
        _paxVif1JmpListTop(&paxVif1Plane[sys.sort[k]]);
        _paxCrtDrawWin(&win);
        first = false;
    }
    // The two buffers change roles here if iLastDraw isn't the draw buffer, before the display is
    // switched below.
    if (sys.iFbpDraw != sys.iLastDraw)
        std::swap(sys.iFbpDraw, sys.iFbpTex);
    paxVif1EndList();

    // The next chain starts when the one before has been drawn and its picture can be shown.
    paxVif1Wait();
    wait_hsync(sys.v_wait);
    sceGsSyncV(0);
    paxHSync(-1);
    // Switched right after the vertical blank begins, so that the picture doesn't tear, and before
    // the new chain starts drawing.
    _paxCrtSwapDispEnv();
    paxVif1Go();
    _paxVif1ChgBuf();
}

void paxRelease() {
    paxDmaRelease();
    paxCrtRelease();
    paxPriDestruct();
}
