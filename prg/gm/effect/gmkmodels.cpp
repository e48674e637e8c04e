// The kinds that are one shared model each: rings, debris, a glint, and the lamp of the VYRE system.
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/unit_work.h"

// ---- a ring ----

namespace {

bool mkEffRing_Make(_MK_EFF_OBJ *obj, _MK_EFF_RING_SYS &ring) {
    if (ring.slctcol < 0 || ring.slctcol > 3) {
        ring.slctcol = 0;
        ring.subcol.x = -1;
    }
    obj->prm.scale = ring.sclinit;
    return ring.pxh >= 0 && ring.pxh < MODEL_COUNT;
}

void mkEffRing_Main(_MK_EFF_OBJ *obj, _MK_EFF_RING_SYS &ring) {
    if (ring.col[ring.slctcol] == 0) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    obj->prm.scale += ring.sclspd;
    for (int c = 0; c < 3; c++)
        ring.col[c] = std::clamp(ring.col[c] + ring.subcol[c], 0.f, 1.f);
    ring.col.w = std::max(ring.col.w + ring.subcol.w, 0.f);
}

void mkEffRing_Draw(_MK_EFF_OBJ *obj, _MK_EFF_RING_SYS &ring) {
    ring.rotptn == 1 ? paxCrdSetZXY(&obj->crd) : paxCrdSetYXZ(&obj->crd);
    const VECTOR pos = mkWorldPos(&obj->crd);
    if (ring.bFront == 1) {
        COORDPARAM prm = mkPlace(pos, obj->prm.scale, Cmn_Cam_Ang + VECTOR{kMkPi / 2, 0, 0, 0});
        COORDINATE facing;
        paxCrdInit(nullptr, &facing, &prm);
        return mkDrawModel(ring.pxh, &facing, ring.col, ring.dloop);
    }
    gmkPx3Obj[ring.pxh].color = ring.col;
    for (int i = 0; i < ring.dloop; i++)
        paxPx3AddLw(&gmkPx3Obj[ring.pxh], &obj->crd.workm);
}

} // namespace

int mkEffRing(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_RING_SYS>(
        obj, proc, {.make = mkEffRing_Make, .main = mkEffRing_Main, .draw = mkEffRing_Draw});
}

_MK_EFF_OBJ *mkMakeRing(const COORDPARAM &prm, const _MK_EFF_RING_SYS &ring, COORDINATE *super,
                        const void *addr) {
    return GmkMakeEffect(EFF_RING, &prm, super, &ring, addr);
}

_MK_EFF_OBJ *GmkEvent_MakePX3Object(COORDINATE *super, const COORDPARAM *prm,
                                    const _MK_EFF_EVENTOBJECT *data) {
    return mkMakeRing(*prm,
                      {data->pxh, data->sclinit, data->sclspd, data->col, data->subcol, data->dloop,
                       data->slctcol, 0, data->bFront},
                      super);
}

// ---- a piece of debris ----

namespace {

bool mkEffPiece_Make(_MK_EFF_OBJ *obj, _MK_EFF_PIECE_SYS &piece) {
    const COORDPARAM prm = mkPlace({}, piece.ptcl_scl);
    if (piece.bSmoke)
        piece.refPtcl =
            mkEffHandle(mkMakeParticle(&obj->crd, &prm, {}, piece.ptcl_idx, PTCLF_FACING | PTCLF_ALWAYS));
    return true;
}

// It waits for its smoke. Drag can stop it, but doesn't drive it back.
void mkEffPiece_Main(_MK_EFF_OBJ *obj, _MK_EFF_PIECE_SYS &piece) {
    constexpr float kTumble = .8f;
    if (--piece.delfrm < 0 && !mkEffFindObject2(piece.refPtcl)) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    const VECTOR before = piece.spdwrk;
    piece.spdwrk += piece.spdaccl;
    obj->prm.trans += piece.spdwrk;
    for (const int axis : {0, 2})
        if ((piece.spdwrk[axis] < 0) != (before[axis] < 0))
            piece.spdwrk[axis] = 0;
    obj->prm.rotate.x = mkWrapAngle(obj->prm.rotate.x + kTumble);
    obj->prm.rotate.y = mkWrapAngle(obj->prm.rotate.y + kTumble);
}

void mkEffPiece_Draw(_MK_EFF_OBJ *obj, _MK_EFF_PIECE_SYS &piece) {
    mkDrawModel(MODEL_DEBRIS, &obj->crd, piece.col);
}

} // namespace

int mkEffPiece(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_PIECE_SYS>(
        obj, proc, {.make = mkEffPiece_Make, .main = mkEffPiece_Main, .draw = mkEffPiece_Draw});
}

// ---- a glint ----

namespace {

struct _MK_EFF_TAVEYE_SYS {
    _MK_EFF_TAVEYE data;
    float alpha;
    enum { kRises, kBright, kFalls, kDim, kOver } step;
    int wait;
};

void mkEffTavEye_Main(_MK_EFF_OBJ *obj, _MK_EFF_TAVEYE_SYS &eye) {
    const _MK_EFF_TAVEYE &data = eye.data;
    switch (eye.step) {
    case eye.kRises:
        eye.alpha = std::min(eye.alpha + data.alphadd, data.alphmax);
        eye.wait = data.maxfrm;
        if (eye.alpha == data.alphmax)
            eye.step = eye.kBright;
        break;
    case eye.kBright:
        if (--eye.wait <= 0)
            eye.step = eye.kFalls;
        break;
    case eye.kFalls:
        eye.alpha = std::max(eye.alpha - data.alphsub, data.alphmin);
        eye.wait = data.minfrm;
        if (eye.alpha == data.alphmin)
            eye.step = eye.kDim;
        break;
    case eye.kDim:
        if (--eye.wait <= 0)
            eye.step = eye.kOver;
        break;
    case eye.kOver:
        obj->flg |= EFFF_FINISHED;
        break;
    }
}

void mkEffTavEye_Draw(_MK_EFF_OBJ *obj, _MK_EFF_TAVEYE_SYS &eye) {
    mkDrawModel(MODEL_EYE_FLASH, &obj->crd, {1, 1, 1, eye.alpha});
}

} // namespace

int mkEffTavEye(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_TAVEYE_SYS, _MK_EFF_TAVEYE>(
        obj, proc, {.main = mkEffTavEye_Main, .draw = mkEffTavEye_Draw});
}

_MK_EFF_OBJ *GmkEvent_MakeHalvekEye(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_TAVEYE *data) {
    return GmkMakeEffect(EFF_TAV_EYE, prm, super, data, nullptr);
}

// ---- the VYRE system's lamp: once lit, it stays so ----

namespace {

struct _MK_EFF_VYRE_SYS {
    _CTRL_WZ *wz;
    bool lit = false;
    float alpha = 0;
};

void mkEffVYRE_Main(_MK_EFF_OBJ *, _MK_EFF_VYRE_SYS &lamp) {
    if (lamp.lit)
        lamp.alpha = std::min(lamp.alpha + .05f, 1.f);
    lamp.lit |= bool(lamp.wz->status & kWzVyre);
}

void mkEffVYRE_Draw(_MK_EFF_OBJ *obj, _MK_EFF_VYRE_SYS &lamp) {
    if (lamp.lit && !(lamp.wz->status & kWzStopped))
        mkDrawModel(MODEL_VYRE, &obj->crd, {1, 0, 0, lamp.alpha});
}

} // namespace

int mkEffVYRE(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_VYRE_SYS>(
        obj, proc, {.persistent = true, .main = mkEffVYRE_Main, .draw = mkEffVYRE_Draw});
}

int GmkMakeVYRE(_CTRL_WZ *wz) {
    constexpr int kLampJoint = 35;
    if (!wz || wz->wztype != kWzXO1A1)
        return -1;
    const _MK_EFF_VYRE_SYS lamp{wz};
    return GmkMakeEffect(EFF_VYRE, &kMkIdentity, mkJoint(wz->px3model, kLampJoint), &lamp, wz) ? 0 : -1;
}
