// Effects that distort a window's whole picture for as long as they run: heat wave and blur.
#pragma once
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_nn.h"

// The first member of both work records. Callers write the fields behind it at any time.
struct _paxWEffCTRL {
    paxWinCallback *pUserCallback; // KEPT: held for the caller, like its work, but never called
    void *pUserWork;
    int cntPrgDel; // frames left; negative: until told
    int error;
};

enum { kWEffHeatwave, kWEffBlur };

struct _paxWEffHEATWAVE {
    _paxWEffCTRL ctrl;
    _paxPriGT4 *pPrimTop;
    _paxNNCTRL *pCtrlTop;
    float pow;
};

struct _paxWEffBLUR {
    _paxWEffCTRL ctrl;
    _paxPriGT4 *pPrimTop;
    int nOldBlur, oldMode; // as built
    int nBlur;             // copies
    int mode;              // 0 translucent, else additive
    float pow;             // length
    float rotX, rotY;      // direction
};

// A null window means the system window.
_paxWEffCTRL *paxWinAutoEffectStart(_paxCrtWIN *win, int MODE, paxWinCallback *pFUNC, int FW_SIZE);
// Ends effects after TIME more frames, or with 0 in the next. The target is one effect, a window for all of
// its effects, or null for all there are. Any other pointer is ignored.
void paxWinAutoEffectEnd(void *target, int TIME);
