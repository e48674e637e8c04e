/*
 * Runs fades as effect callbacks whose work records begin with a common control block. Starting
 * one looks up its kind in a table, registers the callback and then fills in the timing. In each
 * frame the kind asks for the rate, which advances the counters and, once they run out, either
 * requests the deletion or marks the fade as held. Status and skip calls find fades by walking the
 * windows' effect chains. The hidden flag links successive fades: the end of a window's last
 * fade-out sets it, and the start of another fade clears it.
 */
#include "prg/cmn/pax_fade.h"
#include <algorithm>

namespace {

void _paxFade_not(_paxPriGT4 *, void *, int, void *) {}

void _paxFade_color(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxFadeCOLOR *>(work);
    switch (step) {
    case kEffInit:
        _paxFadeInit(&f->ctrl);
        _paxPriInitG4(&f->g4, 1, kPriDrawn | kPriBlend | kPriUnsorted | kPriBothFaces | kPri3D);
        break;
    case kEffFrame:
        // This call also advances the timing, so it comes before the test for a picture and is
        // made once per frame.
        if (!_paxFadeRate(&f->ctrl))
            break;
        if (f->ctrl.error) {
            paxWinEffectDelCallback(f);
        } else if (quad) {
            f->g4.v0 = quad->v0;
            f->g4.v1 = quad->v1;
            f->g4.v2 = quad->v2;
            f->g4.v3 = quad->v3;
            // The colour is read in every frame because the caller sets it after the init call. An
            // alpha of 128 is opaque to the synthesizer, so a rate of 0.25 gives 32.
            f->g4.c0 = f->g4.c1 = f->g4.c2 =
                f->g4.c3 = {uint8_t(f->r), uint8_t(f->g), uint8_t(f->b), uint8_t(128 * f->ctrl.rate)};
            paxWinEffectReadyToDraw(nullptr);
            paxWinEffectDraw(&f->g4, 1, nullptr);
        }
        break;
    case kEffEnd:
        _paxFadeEnd(&f->ctrl);
        break;
    }
}

constexpr uint32_t kOnBlack = kEffPresent | kEffClear;

bool is_window(const void *p) {
    return std::any_of(paxWinCtrl, paxWinCtrl + kMainWindow, [=](_paxCrtWIN &win) { return &win == p; });
}

// Hides or shows the windows that a fade on this one covers.
void set_hidden(const _paxCrtWIN *win, bool hidden) {
    // A fade on the system window affects all the windows in this range, any other fade only its
    // own.
    for (int i = 0; i <= kSystemWindow; i++)
        if (&paxWinCtrl[i] == win || win == paxCrtSys.pSysWin) {
            paxWinCtrl[i].flg &= ~kWinHidden;
            if (hidden)
                paxWinCtrl[i].flg |= kWinHidden;
        }
}

// Calls `found` for each automatic fade of an enabled window that goes in this direction.
template <class F> void each_fade(const _paxCrtWIN *win, int fIO, F found) {
    if (!(win->flg & kWinOn))
        return;
    for (_paxWinEFFECT *node = win->pAddEffect; node; node = node->pNext) {
        auto *ctrl = static_cast<_paxFadeCTRL *>(paxWinEffectGetWork(node));
        // The flag is tested first, because the work area of another kind of effect needn't begin
        // with a control block.
        if (node->flg & kEffFade && ctrl->fAuto && ctrl->fIO == fIO)
            found(ctrl);
    }
}

void end(void *target, int fIO) {
    if (!target)
        target = paxCrtSys.pSysWin;
    const bool all = is_window(target);
    for (int i = 0; i <= kSystemWindow; i++) {
        if (all && &paxWinCtrl[i] != target)
            continue;
        each_fade(&paxWinCtrl[i], fIO, [=](_paxFadeCTRL *ctrl) {
            if (!all && ctrl != target)
                return;
            // The next rate call then gives the end of the ramp, and with no wait left it ends the
            // fade in that same frame. A fade with `stop` set goes into its hold instead and stays
            // on the chain.
            ctrl->swait = ctrl->wait = 0;
            ctrl->cntNow = ctrl->cntTotal;
        });
    }
}

uint32_t status(const _paxCrtWIN *win, int fIO) {
    uint32_t mask = 0;
    if (!win) {
        // Each window gives 0 or 1, so fades on windows 0 and 2 make 1 | 4 = 5.
        for (int i = 0; i <= kSystemWindow; i++)
            mask |= status(&paxWinCtrl[i], fIO) << i;
    } else if (is_window(win)) {
        // A fade-out that has reached its hold counts as finished, though it is still on the
        // chain. A fade-in counts until it is unlinked.
        each_fade(win, fIO, [&](const _paxFadeCTRL *ctrl) { mask |= fIO || ctrl->stop != 2; });
    }
    return mask;
}

// MODE indexes the table unchecked and must be below kFades. The init call has already run when
// the timing is filled in, so a kind can't rely on it there. When init reports an error the caller
// gets null, but the node is still on the chain and is left for its frame call to delete.
_paxFadeCTRL *start(_paxCrtWIN *win, int fIO, int MODE, int SWAIT, int TIME, int WAIT, int STOP) {
    const _paxFadeTBL &row = fadeTbl[MODE];
    void *work = paxWinEffectCallback(win ? win : paxCrtSys.pSysWin, row.pCallback, row.size, row.flg, 1);
    auto *ctrl = static_cast<_paxFadeCTRL *>(work);
    if (!ctrl)
        return nullptr;
    ctrl->fAuto = 1;
    ctrl->fIO = fIO;
    ctrl->cntTotal = TIME;
    ctrl->swait = SWAIT;
    ctrl->wait = WAIT;
    ctrl->stop = STOP;
    return ctrl->error ? nullptr : ctrl;
}

} // namespace

// The rows stand in the order of the kFade values. Each size must fit the record that the callback
// casts its work area to, and kEffFade is what makes a row visible to the status and skip calls.
const _paxFadeTBL fadeTbl[kFades] = {
    {_paxFade_not, sizeof(_paxFadeCTRL), kEffFade},
    {_paxFade_color, sizeof(_paxFadeCOLOR), kEffFade},
    {_paxFade_small, sizeof(_paxFadeSMALL), kEffFade | kOnBlack},
    {_paxFade_bomb, sizeof(_paxFadeBOMB), kEffFade | kOnBlack | kEffZTest},
    {_paxFade_kuru1, sizeof(_paxFadeKURU), kEffFade | kOnBlack | kEffZTest},
    {_paxFade_page, sizeof(_paxFadePAGE), kEffFade | kOnBlack | kEffZTest},
    {_paxFade_raster, sizeof(_paxFadeRASTER), kEffFade | kOnBlack | kEffZTest},
    {_paxFade_small, sizeof(_paxFadeSMALL), kEffFade | kEffPresent},
    {_paxFade_bomb, sizeof(_paxFadeBOMB), kEffFade | kEffPresent | kEffZTest},
    {_paxFade_kuru2, sizeof(_paxFadeKURU), kEffFade | kEffPresent | kEffZTest},
    {_paxFade_page, sizeof(_paxFadePAGE), kEffFade | kEffPresent | kEffZTest},
    {_paxFade_raster, sizeof(_paxFadeRASTER), kEffFade | kEffPresent | kEffZTest},
};

_paxFadeCTRL *paxWinAutoFadeOut(_paxCrtWIN *win, int MODE, int SWAIT, int TIME, int WAIT, int STOP) {
    return start(win, 0, MODE, SWAIT, TIME, WAIT, STOP);
}

_paxFadeCTRL *paxWinAutoFadeIn(_paxCrtWIN *win, int MODE, int SWAIT, int TIME) {
    return start(win, 1, MODE, SWAIT, TIME, 0, 0);
}

void paxWinAutoFadeOutEnd(void *target) {
    end(target, 0);
}
void paxWinAutoFadeInEnd(void *target) {
    end(target, 1);
}

void paxWinAutoFadeOutAllEnd() {
    for (int i = 0; i <= kSystemWindow; i++)
        end(&paxWinCtrl[i], 0);
}

void paxWinAutoFadeInAllEnd() {
    for (int i = 0; i <= kSystemWindow; i++)
        end(&paxWinCtrl[i], 1);
}

uint32_t paxWinGetAutoFadeOutStatus(const _paxCrtWIN *win) {
    return status(win, 0);
}
uint32_t paxWinGetAutoFadeInStatus(const _paxCrtWIN *win) {
    return status(win, 1);
}

// Advances a fade by one frame. With swait 2, cntTotal 4, wait 1 and stop 0, a fade-out gives 0,
// 0, then 0, 0.25, 0.5, 0.75, then 1, 1, and requests its deletion in the last of these frames. A
// cntTotal of 0 goes straight to 1 without a division.
int _paxFadeRate(_paxFadeCTRL *c) {
    const _paxCrtWIN *win = paxWinEffectGetWin(c);
    if (!c->fAuto || c->fIO)
        set_hidden(win, false);
    if (!c->fAuto) {
        c->rate = win->fadeRate;
        return c->rate != 0;
    }
    float rate = 0;
    if (c->swait > 0) {
        c->swait--;
    } else {
        rate = c->cntNow < c->cntTotal ? float(c->cntNow) / c->cntTotal : 1;
        if (c->cntNow < c->cntTotal)
            c->cntNow++;
        else if (c->wait > 0)
            c->wait--;
        else if (!c->stop)
            paxWinEffectDelCallback(c);
        else
            c->stop = 2;
    }
    // A fade-in runs the same ramp backwards, so it covers the window fully while it waits to
    // begin.
    c->rate = c->fIO ? 1 - rate : rate;
    return c->rate != 0;
}

void _paxFadeInit(_paxFadeCTRL *ctrl) {
    // An earlier fade-out may have left the window hidden. The direction isn't known yet at init,
    // so this is done for both.
    set_hidden(paxWinEffectGetWin(ctrl), false);
}

// A window stays dark after its last fade-out.
void _paxFadeEnd(_paxFadeCTRL *ctrl) {
    if (ctrl->fIO)
        return;
    const _paxCrtWIN *win = paxWinEffectGetWin(ctrl);
    // The end call comes before the node is unlinked, so the status would still find it.
    ctrl->fIO = 1; // So this fade isn't counted among the fade-outs.
    if (!paxWinGetAutoFadeOutStatus(win))
        set_hidden(win, true);
    ctrl->fIO = 0;
}

// At rate 0 the plain picture has to be drawn here, since the effect pass reports a presenting
// kind's window as drawn in any case. After an error the result is false, so the kind skips its
// shape while the deletion goes through.
bool _paxFadeStep(_paxFadeCTRL *ctrl, _paxPriGT4 *quad) {
    if (!_paxFadeRate(ctrl)) {
        if (quad) {
            paxWinEffectReadyToDraw(nullptr);
            paxWinEffectDraw(quad, 1, nullptr);
        }
        return false;
    }
    if (ctrl->error)
        paxWinEffectDelCallback(ctrl);
    return quad && !ctrl->error;
}
