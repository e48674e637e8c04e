// What is seen of a bullet in flight. A trail hangs on its bullet's coordinate, and so needs no moving.
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/weapon/gmkbul.h"
#include "prg/gm/weapon/gmkkinds.h"
#include <algorithm>

namespace {

using TRAIL = _MK_EFF_TRAIL_SYS;

bool make(_MK_EFF_OBJ *obj, TRAIL &work) {
    obj->prm.scale = work.prim->scl;
    obj->prm.scale.x *= work.thick;
    obj->prm.scale.y *= work.thick;
    if (work.prim->smkscl > 0) {
        const COORDPARAM prm = mkPlace({}, mkUniform(work.prim->smkscl));
        const int list = obj->id == EFF_MISSILE ? PTCL_MISSILE_TRAIL : PTCL_SMOKE_TRAIL;
        work.obj_smk_idx =
            mkEffHandle(mkMakeParticle(obj->crd.super, &prm, {}, list, PTCLF_ALWAYS | PTCLF_FACING, 0, obj));
    }
    work.bSE &= obj->id == EFF_BAZOOKA;
    if (work.bSE)
        mkPlaySound(SE_SHELL, obj, obj->crd.super->param->trans);
    return true;
}

void step(_MK_EFF_OBJ *obj, TRAIL &work) {
    if (work.ending && !mkEffFindObject2(work.obj_smk_idx))
        obj->flg |= EFFF_FINISHED;
}

void remove(_MK_EFF_OBJ *obj, TRAIL &work) {
    mkEffDemandFinish(work.obj_smk_idx);
    if (work.bSE)
        CikSE_breakoff(mkSoundKey(obj));
    GmkReleaseMPLgtIndex(work.mplgt_idx);
}

void show(_MK_EFF_OBJ *obj, TRAIL &work, bool on) {
    GmkEffSetDispState(mkEffFindObject2(work.obj_smk_idx), on);
    obj->flg = on ? obj->flg | EFFF_VISIBLE : obj->flg & ~EFFF_VISIBLE;
}

void draw_shell(_MK_EFF_OBJ *obj, TRAIL &work) {
    if (!work.ending)
        mkDrawModel(work.prim->pxh_no, &obj->crd);
}

// In its first frame a round is still in the muzzle's flash.
void draw_round(_MK_EFF_OBJ *obj, TRAIL &work) {
    if (obj->frm > 1)
        draw_shell(obj, work);
}

void mkEffMissile_Draw(_MK_EFF_OBJ *obj, TRAIL &work) {
    if (work.ending)
        return;
    obj->prm.scale = work.prim->scl;
    mkDrawModel(work.prim->pxh_no, &obj->crd);
    for (int axis = 0; axis < 3; axis++)
        obj->prm.scale[axis] = 1 + 0.004f * (rand() % 100);
    mkDrawModel(MODEL_MISSILE_FLAME, &obj->crd);
}

bool mkEffBeamRifle_Make(_MK_EFF_OBJ *, TRAIL &work) {
    work.mplgt_idx = GmkGetMPLgtIndex();
    return true;
}

// A beam thins in its first frames, and carries its light at its head.
void mkEffBeamRifle_Main(_MK_EFF_OBJ *obj, TRAIL &work) {
    if (work.ending && work.len <= 0) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    work.width = std::max(work.width - 0.2f, 1.f);
    obj->prm.scale = {work.width * work.thick, work.width * work.thick, work.len, 1};
    _MK_PLGT_STAT light = work.prim->plgt_stat;
    light.pos.z += work.len;
    if (!(obj->flg & EFFF_VISIBLE))
        light.col = {};
    mkSetMPLgt(work.mplgt_idx, light, obj->crd.super);
}

void mkEffBeamRifle_Draw(_MK_EFF_OBJ *obj, TRAIL &work) {
    if (work.len > 0)
        mkDrawModel(work.prim->pxh_no, &obj->crd);
}

int dispatch(_MK_EFF_OBJ *obj, uint32_t proc, _MK_EFF_KIND<TRAIL>::Step *draw) {
    return mkEffDispatch<TRAIL>(obj, proc,
                                {.make = make, .main = step, .draw = draw, .remove = remove, .show = show});
}

} // namespace

void mkEffTrail_Finish(_MK_EFF_OBJ *trail) {
    TRAIL &work = mkEffWork<TRAIL>(trail);
    if (!work.ending)
        mkEffDemandFinish(work.obj_smk_idx);
    work.ending = true;
}

int mkEffMachineGun(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, draw_round);
}

int mkEffValcan(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, draw_round);
}

int mkEffBazooka(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, draw_shell);
}

int mkEffMissile(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, mkEffMissile_Draw);
}

int mkEffBeamRifle(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<TRAIL>(obj, proc,
                                {.make = mkEffBeamRifle_Make,
                                 .main = mkEffBeamRifle_Main,
                                 .draw = mkEffBeamRifle_Draw,
                                 .remove = remove,
                                 .finish = [](_MK_EFF_OBJ *obj, TRAIL &) { obj->flg |= EFFF_FINISHED; }});
}
