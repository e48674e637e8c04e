/*
 * Runs two distortions of a window's picture as callbacks, which the window effect system enters
 * with a set-up, a frame or an end step. Starting one picks a table row and registers its
 * callback. The set-up step runs inside that registration, so the caller's callback and work size
 * reach it through one shared record, which must be filled first. Each frame advances the
 * countdown before it draws, and stopping an effect merely sets that countdown, leaving the
 * removal to the effect's own frame step.
 */
#include "prg/cmn/pax_weff.h"
#include "prg/cmn/pax_mem.h"
#include <cstdlib>

namespace {

constexpr uint32_t kSolid = kPriDrawn | kPriUnsorted | kPriBothFaces | kPri3D;
constexpr int kCells = 16; // across and down

// What the start operation hands to the set-up call, which runs inside it.
struct _paxWEffINFO {
    paxWinCallback *pFunc;
    int funcWorkSize;
} EI;

void init(_paxWEffCTRL *ctrl) {
    ctrl->pUserCallback = EI.pFunc;
    if (EI.pFunc && EI.funcWorkSize) {
        ctrl->pUserWork = _pxMalloc(EI.funcWorkSize);
        ctrl->error = !ctrl->pUserWork;
    }
}

// A negative count matches neither test, so the effect runs on. A count of 2 becomes 1 in the next
// frame and 0 in the one after, where the effect is deleted; a count of 0 deletes it at once.
void count(_paxWEffCTRL *ctrl) {
    if (ctrl->cntPrgDel > 0)
        ctrl->cntPrgDel--;
    if (ctrl->cntPrgDel == 0)
        paxWinEffectDelCallback(ctrl);
}

void heatwave(_paxWEffHEATWAVE *f, const _paxPriGT4 &quad) {
    for (int i = 0; i < kCells * kCells; i++)
        f->pPrimTop[i].tex = quad.tex;
    // The remainder lies between -200 and 199, so with a strength of 1 a texture coordinate moves
    // by at most about 0.0014.
    const auto jitter = [=] { return f->pow * (std::rand() % 400 - 200) / 140000; };
    // 16 by 16 cells meet in 15 by 15 inner corners, hence 225 offsets, drawn anew in each frame.
    for (int i = 0; i < (kCells - 1) * (kCells - 1); i++) {
        f->pCtrlTop[i].ofsSt.x = jitter();
        f->pCtrlTop[i].ofsSt.y = jitter();
    }
    _calcNN(f->pCtrlTop, kCells, kCells, f->pPrimTop);
    paxWinEffectReadyToDraw(nullptr);
    paxWinEffectDraw(f->pPrimTop, kCells * kCells, nullptr);
}

void blur(_paxWEffBLUR *f, _paxPriGT4 &quad) {
    // The copies are rebuilt only when their number or mode differs from what was built. The old
    // mode of -1 from the set-up forces this in the first frame.
    if (f->nBlur != f->nOldBlur || f->mode != f->oldMode) {
        paxPriRelease(f->pPrimTop);
        f->nOldBlur = 0;
        f->pPrimTop = _paxPriCreateGT4(f->nBlur, 0);
        if (!f->pPrimTop) {
            f->ctrl.error = 1;
            return;
        }
        paxPriCopy1toN(f->pPrimTop, &quad, f->nBlur);
        for (int i = 0; i < f->nBlur; i++) {
            _paxPriGT4 &q = f->pPrimTop[i];
            q.flg = kSolid | kPriBlend | kPriOffset;
            q.abr = f->mode ? 0x48 : 0; // source * source alpha + destination
            // The GS counts alpha 0x80 as one, so an additive copy has an eighth and a translucent
            // one a half.
            q.c0 = q.c1 = q.c2 = q.c3 = {0x80, 0x80, 0x80, uint8_t(f->mode ? 0x10 : 0x40)};
        }
        f->nOldBlur = f->nBlur;
        f->oldMode = f->mode;
    }
    MATRIX m;
    sceVu0UnitMatrix(m);
    sceVu0RotMatrixX(m, m, f->rotX);
    sceVu0RotMatrixY(m, m, f->rotY);
    VECTOR d;
    sceVu0ApplyMatrix(d, m, {0, 0, -1, 1});
    for (int i = 0; i < f->nBlur; i++) {
        // The farthest copy comes first. Five copies with a strength of 1 lie at 37, 29.6, 22.2,
        // 14.8 and 7.4.
        const float far = (f->nBlur - i) * 37 * f->pow / f->nBlur;
        f->pPrimTop[i].pos = {far / 2 * d.x, far / 2 * d.y, far * d.z, 0};
        f->pPrimTop[i].tex = quad.tex;
    }
    // The picture itself keeps its pixels. The flag leaves the filter on for the copies: they are larger, and
    // whole pixels that some of them repeat would show as dots.
    quad.flg |= kPriNearest;
    paxWinEffectReadyToDraw(nullptr);
    // The picture goes first, so that the copies blend over it.
    paxWinEffectDraw(&quad, 1, nullptr);
    paxWinEffectDraw(f->pPrimTop, f->nBlur, nullptr);
}

// Returns true when the effect is to be drawn in this frame.
bool frame(_paxWEffCTRL *ctrl, const _paxPriGT4 *quad) {
    // The countdown goes on even in a frame that brings no quad.
    if (ctrl->error)
        paxWinEffectDelCallback(ctrl);
    else
        count(ctrl);
    return quad && !ctrl->error;
}

void end(_paxWEffCTRL *ctrl) {
    if (ctrl->pUserWork)
        _pxFreeDelay(ctrl->pUserWork, 2);
}

void _paxWEff_heatwave(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxWEffHEATWAVE *>(work);
    if (step == kEffInit) {
        init(&f->ctrl);
        f->pCtrlTop = _createCtrlNN(quad, kCells - 1, kCells - 1, &f->pPrimTop, kSolid, 1);
        if (!f->pCtrlTop)
            f->ctrl.error = 1;
        f->pow = 1;
    } else if (step == kEffFrame) {
        if (frame(&f->ctrl, quad))
            heatwave(f, *quad);
    } else {
        end(&f->ctrl);
        paxPriRelease(f->pPrimTop);
        if (f->pCtrlTop)
            _pxFree(f->pCtrlTop);
    }
}

void _paxWEff_blur(_paxPriGT4 *quad, void *work, int step, void *) {
    auto *f = static_cast<_paxWEffBLUR *>(work);
    if (step == kEffInit) {
        init(&f->ctrl);
        // No copies are made here, so a caller can still change their number and mode before the
        // first frame.
        f->oldMode = -1;
        f->nBlur = 5;
        f->pow = 1;
    } else if (step == kEffFrame) {
        if (frame(&f->ctrl, quad))
            blur(f, *quad);
    } else {
        end(&f->ctrl);
        paxPriRelease(f->pPrimTop);
    }
}

// MODE is used directly as the index, so the rows must keep the order of the kWEff values.
const struct {
    paxWinCallback *pCallback;
    int size;
    uint32_t flg;
} weffTbl[] = {
    {_paxWEff_heatwave, sizeof(_paxWEffHEATWAVE), kEffPresent},
    {_paxWEff_blur, sizeof(_paxWEffBLUR), kEffPresent},
};

} // namespace

_paxWEffCTRL *paxWinAutoEffectStart(_paxCrtWIN *win, int MODE, paxWinCallback *pFUNC, int FW_SIZE) {
    EI = {pFUNC, FW_SIZE};
    const auto &row = weffTbl[MODE];
    void *work = paxWinEffectCallback(win ? win : paxCrtSys.pSysWin, row.pCallback, row.size, row.flg, 0);
    auto *ctrl = static_cast<_paxWEffCTRL *>(work);
    if (!ctrl)
        return nullptr;
    ctrl->cntPrgDel = -1;
    // After a failed set-up the caller gets null, but the effect stays registered until its next
    // frame step sees the error and removes it.
    return ctrl->error ? nullptr : ctrl;
}

void paxWinAutoEffectEnd(void *target, int TIME) {
    for (int i = 0; i <= kSystemWindow; i++)
        for (_paxWinEFFECT *node = paxWinCtrl[i].pAddEffect; node; node = node->pNext) {
            void *work = paxWinEffectGetWork(node);
            // The target is only compared, never read through, so a pointer to an effect that has
            // already ended does no harm here.
            if (!(node->flg & kEffFade) && (!target || target == &paxWinCtrl[i] || target == work))
                static_cast<_paxWEffCTRL *>(work)->cntPrgDel = TIME;
        }
}
