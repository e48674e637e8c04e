// Timed transitions that cover a window, or the whole screen, and uncover it again.
//
// A fade is a callback on the window's effect chain. The start operations return its control block, the first
// member of its kind's work record; callers set the kind's own fields there in the frame of the start, and
// poll the status until it is 0. A null window is the system window, which stands for the whole screen.
#pragma once
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_nn.h"
#include <cstdint>

struct _paxFadeCTRL {
    int fAuto; // 0: the rate is the window's `fadeRate`, and the fade never ends by itself
    int fIO;   // 0 out, 1 in
    int cntNow, cntTotal;
    int swait, wait; // frames still to wait before the ramp, and to hold its end
    int stop;        // not 0: hold the end without ending; 2 once that has begun
    float rate;      // 0: the window as it is; 1: covered
    int error;
};

// The rows of the fade table. Those of the first half draw on black, those of the second over what lies
// below.
enum {
    kFadeNot,
    kFadeColor,
    kFadeSmall,
    kFadeBomb,
    kFadeKuru1,
    kFadePage,
    kFadeRaster,
    kFadeSmallOver,
    kFadeBombOver,
    kFadeKuru2,
    kFadePageOver,
    kFadeRasterOver,
    kFades
};

struct _paxFadeTBL {
    paxWinCallback *pCallback;
    int size;
    uint32_t flg;
};
extern const _paxFadeTBL fadeTbl[kFades];

struct _paxFadeCOLOR {
    _paxFadeCTRL ctrl;
    _paxPriG4 g4;
    int r, g, b;
};

struct _paxFadeSMALLCRD {
    COORDINATE crd;
    COORDPARAM param;
};

struct _paxFadeSMALL { // shrink
    _paxFadeCTRL ctrl;
    int nOldPrim;
    _paxPriGT4 *pPrimTop;
    _paxFadeSMALLCRD *pCrdTop;
    uint32_t flg; // 0x1 zoom into the picture, 0x2 a trail of `nPrim` copies, 0x4 spin
    int nPrim;
    float rot_z_spd, rot_y_spd;
};

struct _paxFadeBOMB { // shatter
    _paxFadeCTRL ctrl;
    int nPrim, nOldPrim;
    _paxPriGT4 *pPrimTop;
    _paxNNDIV *pPrimOfs;
    uint32_t flg; // 0x1 keep the colours, 0x2 don't turn the pieces
    int divX, divY;
    float zrate;
};

struct _paxFadeKURU { // swirl
    _paxFadeCTRL ctrl;
    _paxPriG4 g4;
    int init;
    _paxPriGT4 *pPrimTop;
    _paxNNCTRL *pCtrlTop;
    int r, g, b;
    float pow;
};

struct _paxFadePAGE {
    _paxFadeCTRL ctrl;
    int nOldPrim;
    int nPrim; // strips, an even number
    _paxPriGT4 *pPrimTop, *pPrimForm;
};

struct _paxFadeRASTER {
    _paxFadeCTRL ctrl;
    int init;
    _paxPriGT4 *pPrimTop;
    _paxNNCTRL *pCtrlTop;
    float pow[4];
    uint32_t flg; // 0x1 rows sway sideways, 0x2 columns up and down, 0x4 in depth
    float cycle;
};

// A fade waits SWAIT frames, takes TIME for its ramp and waits WAIT after it; STOP holds the end. These
// return null when memory is short.
_paxFadeCTRL *paxWinAutoFadeOut(_paxCrtWIN *win, int MODE, int SWAIT, int TIME, int WAIT, int STOP);
_paxFadeCTRL *paxWinAutoFadeIn(_paxCrtWIN *win, int MODE, int SWAIT, int TIME);

// These skip to the end of one fade, given its control block, or of all fades on a window. Any other pointer
// is ignored.
void paxWinAutoFadeOutEnd(void *target);
void paxWinAutoFadeInEnd(void *target);
void paxWinAutoFadeOutAllEnd();
void paxWinAutoFadeInAllEnd();

// These return 1 while such a fade runs on the window. For a null window, bit i tells of window i.
uint32_t paxWinGetAutoFadeOutStatus(const _paxCrtWIN *win);
uint32_t paxWinGetAutoFadeInStatus(const _paxCrtWIN *win);

// The kinds of fade call these. The first returns true when the kind has to draw its shape; at rate 0 it
// draws the plain picture itself.
bool _paxFadeStep(_paxFadeCTRL *ctrl, _paxPriGT4 *quad);
int _paxFadeRate(_paxFadeCTRL *ctrl);
void _paxFadeInit(_paxFadeCTRL *ctrl);
void _paxFadeEnd(_paxFadeCTRL *ctrl);
void _paxFade_small(_paxPriGT4 *quad, void *work, int step, void *scratch);
void _paxFade_bomb(_paxPriGT4 *quad, void *work, int step, void *scratch);
void _paxFade_kuru1(_paxPriGT4 *quad, void *work, int step, void *scratch);
void _paxFade_kuru2(_paxPriGT4 *quad, void *work, int step, void *scratch);
void _paxFade_page(_paxPriGT4 *quad, void *work, int step, void *scratch);
void _paxFade_raster(_paxPriGT4 *quad, void *work, int step, void *scratch);
