/*
 * Keeps a doubly linked chain of callbacks on a window and runs it once per frame. Registering one
 * allocates a node and a zeroed work area, makes the init call at once and leaves the frame calls
 * to the window's draw pass. That pass chooses a buffer for each node and hands over the window's
 * picture; for a window that isn't drawn the chain still runs, with a null picture.
 * `paxCrtSys.pCallbackWin` tells the drawing calls which window they serve. Deleting only marks a
 * node; the pass unlinks it after its end call.
 */
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include <cstring>

namespace {

// This header lies before a callback's work area.
struct alignas(16) Work {
    _paxCrtWIN *win;
};

// Runs a node for one frame. A node stays readable for two frames after its end, because the pass walks on
// from it and the chain being sent holds what it drew.
void run(_paxWinEFFECT *node, _paxCrtWIN *win, _paxPriGT4 *quad) {
    auto *work = static_cast<Work *>(node->pWork);
    paxCrtSys.pCallbackWin = win;
    node->pCallback(quad, work + 1, kEffFrame, paxSpadAddr);
    // paxWinEffectDelCallback may have set the step before this pass or during the frame call just
    // made. In both cases the end call follows at once.
    if (node->step != kEffEnd)
        return;
    // Without a current window, paxWinEffectReadyToDraw and paxWinEffectDraw return early, so the
    // end call can't draw through them.
    paxCrtSys.pCallbackWin = nullptr;
    node->pCallback(quad, work + 1, kEffEnd, paxSpadAddr);
    if (node->pPrev)
        node->pPrev->pNext = node->pNext;
    else
        work->win->pAddEffect = node->pNext;
    if (node->pNext)
        node->pNext->pPrev = node->pPrev;
    _pxFreeDelay(work, 2);
    _pxFreeDelay(node, 2);
}

// Place what is drawn next: the window's own composite by the window's coordinate, anything else by `crd`.
void place(_paxCrtWIN *win, COORDINATE *crd) {
    _paxPriCRD &packet = win->subPrim.effCrd;
    if (paxCrtSys.fFinalDraw) {
        // Null lets later draws with a null `crd` go on without being placed again.
        win->sub.pLastCoord = nullptr;
        packet.pCrd = &win->coord;
    } else {
        if (crd) {
            paxCrdUpdate(crd);
            // The parent link lasts for one placement, so a caller that wants a parent sets it
            // again each time.
            crd->super = nullptr;
        }
        win->sub.pLastCoord = crd;
        packet.pCrd = crd;
    }
    _paxPriDraw(&packet, 1);
}

} // namespace

void _winEffChainTop(_paxWinEFFECT *node, _paxCrtWIN *win) {
    node->pPrev = nullptr;
    node->pNext = win->pAddEffect;
    if (node->pNext)
        node->pNext->pPrev = node;
    win->pAddEffect = node;
}

void _winEffChianLast(_paxWinEFFECT *node, _paxCrtWIN *win) {
    _paxWinEFFECT **link = &win->pAddEffect;
    node->pPrev = node->pNext = nullptr;
    // This walks the links, not the nodes, so an empty chain needs no case of its own: `link`
    // stays at the head and `pPrev` stays null.
    while (*link) {
        node->pPrev = *link;
        link = &(*link)->pNext;
    }
    *link = node;
}

void *paxWinEffectCallback(_paxCrtWIN *win, paxWinCallback *callback, int work_size, uint32_t flg,
                           int order) {
    auto *node = static_cast<_paxWinEFFECT *>(_pxMalloc(sizeof(_paxWinEFFECT)));
    if (!node)
        return nullptr;
    auto *work = static_cast<Work *>(_pxMalloc(sizeof(Work) + work_size));
    if (!work) {
        _pxFree(node);
        return nullptr;
    }
    std::memset(work + 1, 0, work_size);
    work->win = win;
    node->flg = flg;
    node->pCallback = callback;
    node->pWork = work;
    _paxPriInitGT4(&node->gt4, 1, kPriDrawn);
    node->gt4.v0.z = node->gt4.v1.z = node->gt4.v2.z = node->gt4.v3.z = 0;
    if (order)
        _winEffChianLast(node, win);
    else
        _winEffChainTop(node, win);

    paxCrtSys.pCallbackWin = win;
    node->step = kEffInit;
    _draw_win_get_gt4(win, &node->gt4, 1, 0);
    // The init call sees only zeros in the work area, because the caller can set fields only after
    // the return. The step is overwritten afterwards, so a callback can't end itself from here.
    callback(&node->gt4, work + 1, kEffInit, paxSpadAddr);
    node->step = kEffFrame;
    return work + 1;
}

void *paxWinEffectGetWork(const _paxWinEFFECT *node) {
    return static_cast<Work *>(node->pWork) + 1;
}
_paxCrtWIN *paxWinEffectGetWin(void *work) {
    return (static_cast<Work *>(work) - 1)->win;
}

// Compares addresses without reading through `work`, so a pointer that isn't on a chain just gives
// null.
_paxWinEFFECT *paxWinEffectFind(void *work) {
    for (const _paxCrtWIN &win : paxWinCtrl)
        for (_paxWinEFFECT *node = win.pAddEffect; node; node = node->pNext)
            if (paxWinEffectGetWork(node) == work)
                return node;
    return nullptr;
}

void paxWinEffectDelCallback(void *work) {
    if (_paxWinEFFECT *node = paxWinEffectFind(work))
        node->step = kEffEnd;
}

void paxWinEffectReadyToDraw(COORDINATE *crd) {
    if (!paxCrtSys.pCallbackWin)
        return;
    _paxPriSpad(paxSpadAddr);
    place(paxCrtSys.pCallbackWin, crd);
}

void paxWinEffectDraw(void *packets, int num, COORDINATE *crd) {
    _paxCrtWIN *win = paxCrtSys.pCallbackWin;
    if (!win || !packets)
        return;
    // Only the pointers are compared. After changing a coordinate in place, call
    // paxWinEffectReadyToDraw, which places without this test.
    if (crd != win->sub.pLastCoord)
        place(win, crd);
    _paxPriDraw(packets, num);
}

// The flag kEffPresent alone makes the result true, so a callback with that flag has to draw the
// picture even in a frame where it changes nothing.
bool _paxCrtEffectCall(_paxCrtWIN *win) {
    bool presented = false;
    for (_paxWinEFFECT *node = win->pAddEffect; node; node = node->pNext) {
        const bool present = node->flg & kEffPresent;
        presented = presented || present;
        const int buffer = present ? paxCrtSys.iFbpTex : paxCrtSys.iFbpDraw;
        if (node->flg & kEffClear)
            _paxCrtCls(buffer, 0, 0, 0);
        // KEPT: a cleared work buffer stays without a depth test, whatever the node asks for.
        if (!present || !(node->flg & kEffClear))
            _paxCrtSetTarget(buffer, kWinNoClear | (node->flg & kEffZTest ? kWinClearZ : kWinNoZTest));
        _draw_win_get_gt4(win, &node->gt4, 1, present);
        run(node, win, &node->gt4);
    }
    return presented;
}

// Keeps the callbacks' counters running and completes pending deletions while the window isn't
// drawn.
void _paxCrtEffectCallDummy(_paxCrtWIN *win) {
    for (_paxWinEFFECT *node = win->pAddEffect; node; node = node->pNext)
        run(node, win, nullptr);
}
