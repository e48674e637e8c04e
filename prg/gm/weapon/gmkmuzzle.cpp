// What is seen at the muzzle: the flashes of the five kinds of bullet, and spent cases.
//
// A machine's gun lies along the y axis of its joint, and its flash is pitched down from there so that its z
// axis runs along the barrel. A Valcan sits in the body, and fires along -z. A field unit's muzzle is a point
// of the whole unit, whichever way its turret looks, so there the flash follows the shot.
#include "prg/cmn/cfbman.h"
#include "prg/gm/weapon/gmkbul.h"
#include "prg/gm/weapon/gmkkinds.h"
#include <algorithm>
#include <utility>

namespace {

// ---- machine guns and Valcans ----

// Each side of a flash is 1 + step * (rand() & mask) - offset times its model's.
struct SIZE_RANGE {
    int mask;
    float step, offset;
};
constexpr SIZE_RANGE kValcanSide{127, 0.008, 0.512};
// clang-format off
constexpr SIZE_RANGE val_mzl_scl[4][3] = {
    {kValcanSide, kValcanSide, kValcanSide},
    {kValcanSide, kValcanSide, {127, 0.016, 1.024}},
    {kValcanSide, kValcanSide, kValcanSide},
    {kValcanSide, kValcanSide, {127, 0.004, 0.256}},
};
constexpr SIZE_RANGE msg_mzl_scl[4][3] = {
    {},
    {{127, 0.004, 0.128}, {127, 0.004, 0.128}, {255, 0.004, 0.256}},
    {},
    {{255, 0.002, 0.128}, {255, 0.002, 0.128}, {127, 0.004, 0.128}},
};
// clang-format on

// Who fired last, and the rounds that were left: a round throws one case, however many pellets it has.
const _CTRL_WZ *msg_mzl_lastwz;
int64_t msg_mzl_lastwz_bulnum;

struct _MK_EFF_GUN_MZL_SYS {
    const _MK_EFF_GUN_MZL_PRIM *prim;
    int kind;
    _CTRL_WZ *user; // or null
    VECTOR dir;
    int type;      // which of the four models
    bool case_due; // it lives until it has thrown it
    int mplgt_idx = -1;
};

bool mkEffGunMzl_Make(_MK_EFF_OBJ *obj, _MK_EFF_GUN_MZL_SYS &work) {
    const bool valcan = obj->id == EFF_VALCAN_MZL;
    const _CTRL_WZ *wz = work.user;
    const int64_t round = wz ? mkSlotOf(*wz, work.kind).bullet : rand();
    work.type = round & 3;

    work.case_due = work.prim->bCtrg && obj->crd.super;
    if (work.case_due && wz) {
        work.case_due = wz != msg_mzl_lastwz || round != msg_mzl_lastwz_bulnum;
        msg_mzl_lastwz = wz;
        msg_mzl_lastwz_bulnum = round;
    }

    for (int axis = 0; axis < 3; axis++) {
        const SIZE_RANGE &range = (valcan ? val_mzl_scl : msg_mzl_scl)[work.type][axis];
        obj->prm.scale[axis] = 1 + range.step * (rand() & range.mask) - range.offset;
    }
    obj->prm.rotate.z = 0.01f * (rand() & 255);
    if (work.prim->plgt_stat.dist > 0) {
        // A machine's light is placed in the hand. A field unit has none, and is lit at the muzzle itself.
        const bool in_hand = work.kind < WP_FIELD_UNITS && obj->crd.super;
        _MK_PLGT_STAT light = work.prim->plgt_stat;
        if (!in_hand)
            light.pos = {0, 0, 0, 1};
        work.mplgt_idx = GmkGetMPLgtIndex();
        mkSetMPLgt(work.mplgt_idx, light, in_hand ? obj->crd.super : &obj->crd);
    }
    return true;
}

// The case flies up and to the right of the line of fire, and keeps the speed of the unit.
void throw_case(_MK_EFF_OBJ *obj, const _MK_EFF_GUN_MZL_SYS &work) {
    _MK_EFF_CARTRIDGE_SYS spent = work.prim->cartridge;
    VECTOR ang = mkAnglesOf(work.dir);
    const VECTOR right = mkHeadingOf({-ang.x, ang.y + kMkPi / 2});
    ang.y = mkWrapAngle(ang.y + kMkPi);
    ang.x += 0.02f * (rand() & 63) - 0.635f;
    spent.spd = {right.x * (4 + 0.1f * ((rand() & 15) - 7)), -8 + 0.1f * ((rand() & 31) - 12),
                 right.z * (4 + 0.1f * ((rand() & 15) - 7))};
    if (work.user)
        spent.spd = spent.spd + VECTOR{work.user->diff_vct.x, 0, work.user->diff_vct.z};
    const COORDPARAM prm = mkPlace(mkPointIn(obj->crd.super, spent.localpos), spent.scl, ang);
    GmkMakeEffect(EFF_CARTRIDGE, &prm, nullptr, &spent, nullptr);
}

void mkEffGunMzl_Main(_MK_EFF_OBJ *obj, _MK_EFF_GUN_MZL_SYS &work) {
    if (work.case_due && obj->frm >= work.prim->cartridge.startfrm) {
        throw_case(obj, work);
        work.case_due = false;
    }
    if (obj->frm > 0 && !work.case_due)
        obj->flg |= EFFF_FINISHED;
}

void mkEffGunMzl_Draw(_MK_EFF_OBJ *obj, _MK_EFF_GUN_MZL_SYS &work) {
    if (obj->frm < 2)
        mkDrawModel(work.prim->pxh_no + work.type, &obj->crd);
}

constexpr _MK_EFF_KIND<_MK_EFF_GUN_MZL_SYS> kGunFlash{
    .init = [] { msg_mzl_lastwz = nullptr; },
    .make = mkEffGunMzl_Make,
    .main = mkEffGunMzl_Main,
    .draw = mkEffGunMzl_Draw,
    .remove = [](_MK_EFF_OBJ *, _MK_EFF_GUN_MZL_SYS &work) { GmkReleaseMPLgtIndex(work.mplgt_idx); }};

void mkEffCartridge_Main(_MK_EFF_OBJ *obj, _MK_EFF_CARTRIDGE_SYS &work) {
    if (--work.delfrm < 0) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    work.spd = work.spd + work.spdaccl;
    obj->prm.trans = obj->prm.trans + work.spd;
}

void mkEffCartridge_Draw(_MK_EFF_OBJ *obj, _MK_EFF_CARTRIDGE_SYS &work) {
    mkDrawModel(MODEL_CASE, &obj->crd, work.col);
}

// ---- bazookas, cannons and launchers ----

struct _MK_EFF_MSLBAZ_MZL_SYS {
    const _MK_EFF_MSLBAZ_MZL_PRIM *prim;
    int smkidx[2] = {-1, -1}, ringidx = -1;
};

bool mkEffMslBazMzl_Make(_MK_EFF_OBJ *obj, _MK_EFF_MSLBAZ_MZL_SYS &work) {
    const _MK_EFF_MSLBAZ_MZL_PRIM &prim = *work.prim;
    COORDINATE *joint = obj->crd.super;
    const auto smoke = [&](int list, const VECTOR &pos, float size) {
        const COORDPARAM prm = mkPlace(pos, mkUniform(size));
        return mkEffHandle(
            mkMakeParticle(joint, &prm, {}, list, PTCLF_FACING | PTCLF_KEEPS_FOLLOWING, 0, obj->addr));
    };
    if (prim.scl_top > 0)
        work.smkidx[0] = smoke(prim.ptcl_top, obj->prm.trans, prim.scl_top);
    if (prim.scl_btm > 0 && joint)
        work.smkidx[1] = smoke(PTCL_BACKBLAST, prim.ofs_btm, prim.scl_btm);
    if (prim.bCannon) {
        constexpr _MK_EFF_RING_SYS kShock{
            MODEL_RING, {1, 1, 1}, {0.8, 0.8, 1}, {1, 0.8, 0.6, 2}, {-0.05, -0.04, -0.03, -0.2}};
        work.ringidx = mkEffHandle(mkMakeRing(obj->prm, kShock, joint));
        mkBurst(PTCL_SPARKS, mkPointIn(joint, obj->prm.trans), mkUniform(1));
    }
    return true;
}

void stop_smoke(_MK_EFF_OBJ *, _MK_EFF_MSLBAZ_MZL_SYS &work) {
    for (const int smoke : work.smkidx)
        mkEffDemandFinish(smoke);
}

void mkEffMslBazMzl_Main(_MK_EFF_OBJ *obj, _MK_EFF_MSLBAZ_MZL_SYS &work) {
    constexpr int kSmokeFrames = 10;
    if (obj->frm >= 1 && obj->frm <= int(std::size(work.prim->scl_obj)))
        obj->prm.scale = work.prim->scl_obj[obj->frm - 1];
    if (obj->frm == kSmokeFrames)
        stop_smoke(obj, work);
    if (obj->frm > kSmokeFrames && !mkEffFindObject2(work.smkidx[0]) && !mkEffFindObject2(work.smkidx[1]) &&
        !mkEffFindObject2(work.ringidx))
        obj->flg |= EFFF_FINISHED;
}

void mkEffMslBazMzl_Draw(_MK_EFF_OBJ *obj, _MK_EFF_MSLBAZ_MZL_SYS &work) {
    if (work.prim->pxh >= 0 && obj->prm.scale.x > 0)
        mkDrawModel(work.prim->pxh, &obj->crd, {1, 1, 1, 1});
}

// ---- beams ----

constexpr int kMostSparks = 64;

struct _MK_EFF_BEAMRIFLE_MZL_PTCL {
    VECTOR pos, spd; // from the muzzle, along the beam
    float size, alpha;
    bool passed; // the muzzle, as it gathered
};

struct _MK_EFF_BEAMRIFLE_MZL_SYS {
    struct REQUEST {
        const _MK_EFF_BEAMRIFLE_MZL_PRIM *prim;
        bool bMega;
    } data;
    bool bFinishMega, bursting;
    VECTOR ang; // the beam's, once it has left
    VECTOR dome;
    int mplgt_idx = -1;
    _paxPriGT4 *ptcl;
    _paxPriIROT *pIRot;
    MATRIX mat_irot;
    _MK_EFF_BEAMRIFLE_MZL_PTCL ptcl_wrk[kMostSparks];

    std::span<_MK_EFF_BEAMRIFLE_MZL_PTCL> sparks() { return {ptcl_wrk, size_t(data.prim->nptcl)}; }
};
using BEAM_FLASH = _MK_EFF_BEAMRIFLE_MZL_SYS;

uint64_t bmr_ptcl_tex0;

VECTOR anywhere_ahead() {
    const float yaw = (rand() % 180 - 90) * kMkRadians, pitch = (rand() % 180 - 90) * kMkRadians;
    return {std::sin(yaw), -std::cos(yaw) * std::sin(pitch), std::cos(yaw) * std::cos(pitch)};
}

bool mkEffBeamRifleMzl_Make(_MK_EFF_OBJ *obj, BEAM_FLASH &work) {
    constexpr float kRadius = 96, kSize = 8, kPace = 0.03;
    work.ptcl = _paxPriCreateGT4(work.data.prim->nptcl, kMkPri3D | kPriOffset | kPriRotate);
    work.pIRot = _paxPriCreateIROT(1, 0);
    if (!work.ptcl || !work.pIRot)
        return false;
    work.pIRot->num = 1;
    work.pIRot->pMat = &work.mat_irot;
    for (int i = 0; i < work.data.prim->nptcl; i++) {
        work.ptcl[i].rmat_idx = 0;
        mkSetTexture(work.ptcl[i], bmr_ptcl_tex0, kMkAdd);
    }
    work.bFinishMega = !work.data.bMega;
    if (work.bFinishMega)
        return true;

    for (auto &spark : work.sparks()) {
        spark.pos = anywhere_ahead() * kRadius;
        spark.spd = spark.pos * -kPace;
        spark.size = kSize;
    }
    work.mplgt_idx = GmkGetMPLgtIndex();
    mkSetMPLgt(work.mplgt_idx, {{0, 0, 0, 1}, {}, 100, 1}, &obj->crd);
    return true;
}

// One more spark sets out for the muzzle in every frame. The beam may leave when all of them are there.
void gather(_MK_EFF_OBJ *obj, BEAM_FLASH &work) {
    const int started = std::clamp(obj->frm - 1, 0, work.data.prim->nptcl);
    constexpr float kLargest = 32, kBrightest = 127;
    int arrived = 0;
    for (auto &spark : work.sparks().first(started)) {
        if (spark.passed) {
            spark.size = std::min(spark.size + 0.4f, kLargest);
            arrived++;
        } else {
            spark.pos = spark.pos + spark.spd;
            spark.passed = sceVu0Dot(spark.pos, spark.spd) >= 0;
            spark.alpha = std::min(spark.alpha + 8, kBrightest);
            spark.size += 0.03f;
        }
    }
    mkColourLight(work.mplgt_idx, mkUniform(2 * work.ptcl_wrk[0].alpha / 128));
    if (arrived == work.data.prim->nptcl) {
        work.bFinishMega = true;
        GmkReleaseMPLgtIndex(std::exchange(work.mplgt_idx, -1));
        mkPlaySound(SE_MEGA_BEAM, nullptr, mkWorldPos(&obj->crd));
    }
}

void start_burst(BEAM_FLASH &work) {
    for (auto &spark : work.sparks()) {
        const VECTOR aside = anywhere_ahead() * (0.04f * (rand() % 70));
        spark.spd = {aside.x, aside.y, 0.4f * (rand() & 127)};
        spark.size = 2;
        spark.alpha = work.data.prim->col_root.w;
    }
    work.dome = mkUniform(1);
    work.bursting = true;
}

void mkEffBeamRifleMzl_Main(_MK_EFF_OBJ *obj, BEAM_FLASH &work) {
    constexpr float kFade = 8;
    if (!work.bFinishMega)
        return gather(obj, work);
    if (!work.bursting)
        return start_burst(work);
    if (work.ptcl_wrk[0].alpha < kFade)
        obj->flg |= EFFF_FINISHED;
    for (auto &spark : work.sparks()) {
        spark.pos = spark.pos + spark.spd;
        spark.alpha -= kFade;
    }
    const float width = std::max(work.dome.x - 0.08f, 0.f);
    work.dome = {width, width, std::max(work.dome.z - 0.04f, 0.f)};
}

void mkEffBeamRifleMzl_Draw(_MK_EFF_OBJ *obj, BEAM_FLASH &work) {
    const _MK_EFF_BEAMRIFLE_MZL_PRIM &prim = *work.data.prim;
    MATRIX frame = mkFrame(mkWorldPos(&obj->crd), work.ang);
    VECTOR colour = work.bursting ? prim.col_root : prim.ptcl_col;
    _paxPriGT4 *quad = work.ptcl;
    for (const auto &spark : work.sparks()) {
        colour.w = spark.alpha;
        quad->pos = GmPlace(frame, spark.pos);
        mkSetCorners(*quad, spark.size, spark.size);
        mkSetColour(*quad++, colour);
    }
    work.mat_irot = mkFrame({}, Cmn_Cam_Ang);
    paxPriCoord(nullptr);
    paxPriAdd(work.pIRot, 1);
    paxPriAdd(work.ptcl, prim.nptcl);
    if (work.dome.x > 0) {
        paxVu0ScaleMatrix(frame, frame, work.dome);
        mkDrawModel(prim.pxh_no, frame);
    }
}

void mkEffBeamRifleMzl_Delete(_MK_EFF_OBJ *, BEAM_FLASH &work) {
    GmkReleaseMPLgtIndex(work.mplgt_idx);
    paxPriRelease(work.ptcl);
    paxPriRelease(work.pIRot);
}

VECTOR turned_back(const MATRIX &frame, const VECTOR &way) {
    return {sceVu0Dot(frame[0], way), sceVu0Dot(frame[1], way), sceVu0Dot(frame[2], way)};
}

} // namespace

int mkMakeMuzzleFlash(const _MK_BUL_OBJ &bullet) {
    const _MK_BUL_DATA &data = bullet.buldat;
    COORDPARAM prm = data.prm;
    const VECTOR along = bullet.dir * (data.type == BUL_VALCAN ? -1 : 1);
    if (!bullet.mzlcrd)
        prm = mkPlace(bullet.prm.trans, mkUniform(1), mkAnglesOf(along));
    else if (data.kind >= WP_FIELD_UNITS)
        prm.rotate = mkAnglesOf(turned_back(bullet.mzlcrd->workm, along));
    else if (data.type != BUL_VALCAN)
        prm.rotate.x = mkWrapAngle(prm.rotate.x - kMkPi / 2);

    const auto make = [&](MK_KIND kind, const auto &request) {
        return mkEffHandle(GmkMakeEffect(kind, &prm, bullet.mzlcrd, &request, bullet.user.owner()));
    };
    switch (data.type) {
    case BUL_BEAMRIFLE:
        return make(EFF_BEAM_RIFLE_MZL, BEAM_FLASH::REQUEST{&data.look->beam, data.bMega});
    case BUL_VALCAN:
    case BUL_MACHINE_GUN:
        return make(data.type == BUL_VALCAN ? EFF_VALCAN_MZL : EFF_MACHINE_GUN_MZL,
                    _MK_EFF_GUN_MZL_SYS{&data.look->gun, data.kind, bullet.user.wz, bullet.dir});
    default:
        return make(EFF_MSLBAZ_MZL, _MK_EFF_MSLBAZ_MZL_SYS{&data.look->launcher});
    }
}

bool mkEffBeamRifleMzl_Gathers(_MK_EFF_OBJ *flash) {
    return !mkEffWork<BEAM_FLASH>(flash).bFinishMega;
}

void mkEffBeamRifleMzl_Aim(_MK_EFF_OBJ *flash, const VECTOR &ang) {
    mkEffWork<BEAM_FLASH>(flash).ang = ang;
}

int mkEffValcanMzl(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch(obj, proc, kGunFlash);
}

int mkEffMachineGunMzl(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch(obj, proc, kGunFlash);
}

int mkEffCartridge(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_CARTRIDGE_SYS>(obj, proc,
                                                {.main = mkEffCartridge_Main, .draw = mkEffCartridge_Draw});
}

int mkEffMslBazMzl(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_MSLBAZ_MZL_SYS>(obj, proc,
                                                 {.make = mkEffMslBazMzl_Make,
                                                  .main = mkEffMslBazMzl_Main,
                                                  .draw = mkEffMslBazMzl_Draw,
                                                  .remove = stop_smoke});
}

int mkEffBeamRifleMzl(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<BEAM_FLASH, BEAM_FLASH::REQUEST>(
        obj, proc,
        {.init = [] { bmr_ptcl_tex0 = CmnGetXtsTex0("ELIGHT00", 1, 0); },
         .make = mkEffBeamRifleMzl_Make,
         .main = mkEffBeamRifleMzl_Main,
         .draw = mkEffBeamRifleMzl_Draw,
         .remove = mkEffBeamRifleMzl_Delete,
         .finish = [](_MK_EFF_OBJ *obj, BEAM_FLASH &) { obj->flg |= EFFF_FINISHED; }});
}
