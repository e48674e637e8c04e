// A window's chain of effect callbacks: small state machines that draw over the window, or present its
// picture themselves, once per frame in the window's draw pass.
#pragma once
#include "prg/cmn/pax_crt.h"

// `quad` is the window's picture, null while the window isn't drawn. `scratch` is free until the call
// returns.
enum { kEffInit, kEffFrame, kEffEnd };
using paxWinCallback = void(_paxPriGT4 *quad, void *work, int step, void *scratch);

enum : uint32_t {
    kEffPresent = 0x1, // drawn onto the work buffer, from the frame composed so far
    kEffZTest = 0x2,   // on a cleared Z buffer, with the depth test
    kEffClear = 0x4,   // on a cleared buffer
    kEffFade = 0x8
};

struct _paxWinEFFECT {
    uint32_t flg, step;
    _paxWinEFFECT *pPrev, *pNext;
    paxWinCallback *pCallback;
    void *pWork;
    _paxPriGT4 gt4;
};

// Returns the callback's work area, which starts as zeros; null without memory. `order` 0 puts it in front of
// the chain.
void *paxWinEffectCallback(_paxCrtWIN *win, paxWinCallback *callback, int work_size, uint32_t flg, int order);
void paxWinEffectDelCallback(void *work); // The callback gets one more frame call, and then its end call.

_paxWinEFFECT *paxWinEffectFind(void *work); // null when no window's chain holds it
void *paxWinEffectGetWork(const _paxWinEFFECT *node);
_paxCrtWIN *paxWinEffectGetWin(void *work); // the control copy that the callback was registered on

void _winEffChainTop(_paxWinEFFECT *node, _paxCrtWIN *win);
void _winEffChianLast(_paxWinEFFECT *node, _paxCrtWIN *win);

// These may be called only from inside a callback.
void paxWinEffectReadyToDraw(COORDINATE *crd);
void paxWinEffectDraw(void *packets, int num, COORDINATE *crd);

// These run a window's effects: the first for a window that is drawn, the second for one that isn't. The
// first returns true when an effect has put the window's picture onto the frame.
bool _paxCrtEffectCall(_paxCrtWIN *win);
void _paxCrtEffectCallDummy(_paxCrtWIN *win);
