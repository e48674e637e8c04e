// What a machine carries: its burners and its sensor lamp, as its record has them.
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_tex.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/machines/machine.h"
#include "prg/gm/unit_work.h"
#include <optional>
#include <utility>

// ---- the parts ----

namespace {

// A burner's colour goes by its side. Vehicles have some too, whose places the pattern events give.
struct _MK_EFF_BURNER_PRIM {
    int pxh_no;
    VECTOR light, mouth;
    COORDPARAM prm = kMkIdentity;
};
constexpr _MK_EFF_BURNER_PRIM burner(WZ_SIDE side, int model) {
    if (side == kSideQuir)
        return {model, {1.2f, 1.2f, 2, 1}, {64, 64, 186, 48}};
    return {model, {2, 1.2f, .8f, 1}, {186, 64, 64, 48}};
}
constexpr struct {
    MK_PART part;
    _MK_EFF_BURNER_PRIM prim;
} eff_bnr_unit[] = {
    {PART_FOD_BURNER, burner(kSideQuir, MODEL_FLAME_FOD)},
    {PART_RUX_BURNER, burner(kSideVorx, MODEL_FLAME_RUX)},
    {PART_HUV_BURNER, burner(kSideQuir, MODEL_FLAME_JET)},
    {PART_VUX_BURNER, burner(kSideQuir, MODEL_FLAME_JET)},
};

std::optional<_MK_EFF_BURNER_PRIM> find_burner(uint32_t kind) {
    for (const WZ_RECORD *machine : kWzRecords)
        for (const FLAME &flame : machine->flames)
            if (flame.part == kind) {
                const int own = machine->side == kSideQuir ? MODEL_FLAME_QUIR : MODEL_FLAME_VORX;
                _MK_EFF_BURNER_PRIM prim = burner(machine->side, flame.model < 0 ? own : flame.model);
                prim.prm = mkPlace(flame.trans, flame.scale, flame.rotate);
                return prim;
            }
    for (const auto &[part, prim] : eff_bnr_unit)
        if (part == kind)
            return prim;
    return {};
}

const LAMP *find_lamp(uint32_t kind) {
    for (const WZ_RECORD *machine : kWzRecords)
        if (machine->lamp.joint >= 0 && machine->lamp.part == kind)
            return &machine->lamp;
    return nullptr;
}

constexpr _MK_EFF_BURNER_SCLCTRL kFlameLife = {
    .bgn = {.4f, .4f, .05f, 0},
    .tar = {{2.5f, 2.5f, 3.1f, 0}, {1, 1, 1, 0}},
    .add_bgn = {{.4f, .4f, .1f, 0}, {0, 0, 0, 0}},
    .add_accl = {{.4f, .4f, .2f, 0}, {-.2f, -.2f, -.1f, 0}},
    .scldir = {{1, 1, 1}, {-1, -1, -1}},
    .fin = {-.4f, -.4f, -.6f, 0},
};

} // namespace

int mkPartEffect(uint32_t kind) {
    return find_burner(kind) ? WZEFF_BURNER : find_lamp(kind) ? WZEFF_VISLENT : -1;
}

int GmkSetEffectBaseData(void *eff_data, uint32_t kind) {
    if (const auto prim = find_burner(kind)) {
        *static_cast<_MK_EFF_BURNER *>(eff_data) = {
            .wz = nullptr,
            .kind = int(kind),
            .prm = prim->prm,
            .skip_start = 0,
            .use_plgt = 0,
            .col_mzl = prim->mouth,
            .col_tail = {},
            .bd_sclctrl = kFlameLife,
            .plgt_stat = {{0, 0, 200, 1}, prim->light, 100, 1},
        };
    } else if (const LAMP *lamp = find_lamp(kind)) {
        *static_cast<_MK_EFF_VISLENT *>(eff_data) = {
            .wz = nullptr,
            .kind = int(kind),
            .prm = mkPlace(lamp->trans, {1, 1, 1, 0}, {lamp->pitch, kMkPi, 0, 0}),
            .skip_start = 0,
            .col = lamp->colour,
            .col_add = {0, 0, 0, -32},
            .r_core = lamp->radius,
            .r_mul = .6f,
            .len_mul = .1f,
        };
    } else {
        return -1;
    }
    return 0;
}

_MK_EFF_OBJ *GmkUserMakeWZEffect(COORDINATE *super, const COORDPARAM *prm, const void *eff_data, int id) {
    if (id == WZEFF_BURNER)
        return GmkMakeEffect(EFF_BURNER, prm, super, eff_data,
                             static_cast<const _MK_EFF_BURNER *>(eff_data)->wz);
    if (id == WZEFF_VISLENT)
        return GmkMakeEffect(EFF_VISLENT, prm, super, eff_data,
                             static_cast<const _MK_EFF_VISLENT *>(eff_data)->wz);
    return nullptr;
}

// ---- a machine's set ----

namespace {

void fit(_CTRL_WZ *wz, const FLAME &flame) {
    _MK_EFF_BURNER burner;
    GmkSetEffectBaseData(&burner, flame.part);
    burner.wz = wz;
    for (const auto &[joint, how] : flame.on) {
        if (joint < 0)
            break;
        burner.use_plgt = bool(how & kLit);
        burner.prm = mkPlace(flame.trans, flame.scale, flame.rotate);
        auto &[trans, rotate, scale] = burner.prm;
        if (how & kOtherSide)
            trans.x = -trans.x;
        if (how & kTurned)
            rotate = {rotate.x, -rotate.y, -rotate.z, 0};
        if (how & kOtherEnd)
            trans.z = -trans.z;
        GmkUserMakeWZEffect(mkJoint(wz->px3model, joint), &burner.prm, &burner, WZEFF_BURNER);
    }
}

void fit(_CTRL_WZ *wz, const LAMP &lamp) {
    _MK_EFF_VISLENT eye;
    GmkSetEffectBaseData(&eye, lamp.part);
    eye.wz = wz;
    GmkUserMakeWZEffect(mkJoint(wz->px3model, lamp.joint), &eye.prm, &eye, WZEFF_VISLENT);
}

} // namespace

int GmkCreateWZEffect(_CTRL_WZ *wz) {
    if (!wz || !mkMakeWZDamage(wz))
        return -1;
    const WZ_RECORD &machine = GmWzRecord(wz->wztype);
    for (const FLAME &flame : machine.flames)
        fit(wz, flame);
    if (machine.lamp.joint >= 0)
        fit(wz, machine.lamp);
    GmkMakeDecorateWZ(wz, &machine.dust);
    GmkMakeVYRE(wz);
    return 0;
}

int GmkReleaseWZEffect(_CTRL_WZ *wz) {
    mkEffDeleteObject3(wz);
    if (wz && wz->px3model)
        mkEffLetGo(wz->px3model->pJointCrd, wz->px3model->nJoint * sizeof(COORDINATE));
    return 0;
}

// ---- a burner ----

namespace {

struct _MK_EFF_BURNER_SYS {
    _MK_EFF_BURNER data;
    int pxh_no;
    enum { kOff, kIgnites, kFlaresUp, kSettles, kBurns, kDies } stat;
    VECTOR scale, bd_add_scl; // of the flame without its flicker, and what that changes by
    COORDPARAM bodyprm;
    COORDINATE bodycrd;
    int mplgt_idx = -1;
    bool lit;
};

// The player's burner has a light of its own, which no other effect can take from it.
void set_light(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b, bool on) {
    if (b.data.use_plgt != 1 || !(on || b.lit))
        return;
    _MK_PLGT_STAT light = b.data.plgt_stat;
    light.dist *= b.scale.z;
    if (b.data.wz && b.data.wz == GmCtrlWzWork[kPlayerSlot]) {
        const VECTOR col = on ? light.col : VECTOR{};
        _paxPx3PLGT *const own = gmkLight.plgt_super;
        own->pSuper[kMkOwnLight] = on ? obj->crd.super : nullptr;
        paxPx3LightPos(own, kMkOwnLight, light.pos.x, light.pos.y, light.pos.z, light.dist, light.ns);
        paxPx3LightCol(own, kMkOwnLight, col.x, col.y, col.z);
    } else if (on) {
        if (!b.lit)
            b.mplgt_idx = GmkGetMPLgtIndex();
        mkSetMPLgt(b.mplgt_idx, light, obj->crd.super);
    }
    if (!on)
        GmkReleaseMPLgtIndex(std::exchange(b.mplgt_idx, -1));
    b.lit = on;
}

bool mkEffBurner_Make(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) {
    const auto prim = find_burner(b.data.kind);
    if (!prim)
        return false;
    b.pxh_no = prim->pxh_no;
    b.bodyprm = kMkIdentity;
    if (b.data.skip_start == 1) {
        b.stat = b.kBurns;
        b.scale = b.bodyprm.scale = b.data.bd_sclctrl.tar[1];
    }
    paxCrdInit(&obj->crd, &b.bodycrd, &b.bodyprm);
    return true;
}

// True once the flame has the phase's size along all three axes.
bool grow(_MK_EFF_BURNER_SYS &b, int phase) {
    const _MK_EFF_BURNER_SCLCTRL &life = b.data.bd_sclctrl;
    b.scale += b.bd_add_scl;
    b.bd_add_scl += life.add_accl[phase];
    int arrived = 0;
    for (int axis = 0; axis < 3; axis++) {
        const float target = life.tar[phase][axis];
        if (life.scldir[phase][axis] > 0 ? b.scale[axis] >= target : b.scale[axis] <= target) {
            b.scale[axis] = target;
            arrived++;
        }
    }
    return arrived == 3;
}

void mkEffBurner_Main(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) {
    const _MK_EFF_BURNER_SCLCTRL &life = b.data.bd_sclctrl;
    const _CTRL_WZ *const wz = b.data.wz;
    const uint32_t thrust = wz && !(wz->status & kWzStopped) ? wz->vernier_status : 0;
    if (b.stat == b.kOff && thrust & kVernierFiring && !(wz->status & (kWzStanding | kWzMoving)))
        b.stat = b.kIgnites;
    switch (b.stat) {
    case b.kOff:
        return;
    case b.kIgnites:
        b.scale = life.bgn;
        b.bd_add_scl = life.add_bgn[0];
        b.stat = b.kFlaresUp;
        break;
    case b.kFlaresUp:
        if (grow(b, 0)) {
            b.bd_add_scl = life.add_bgn[1];
            b.stat = b.kSettles;
        }
        break;
    case b.kSettles:
        if (grow(b, 1))
            b.stat = b.kBurns;
        break;
    case b.kBurns:
        if (wz && !(thrust & (kVernierFiring | kVernierHeld)))
            b.stat = b.kDies;
        break;
    case b.kDies:
        for (int axis = 0; axis < 3; axis++)
            b.scale[axis] = std::max(b.scale[axis] + life.fin[axis], 0.f);
        if (GmLength(b.scale) == 0)
            b.stat = b.kOff;
        break;
    }
    if (b.lit || b.stat == b.kFlaresUp)
        set_light(obj, b, b.stat != b.kOff);
    for (int axis = 0; axis < 3; axis++)
        b.bodyprm.scale[axis] =
            b.scale[axis] + float(std::rand() % 100) * (b.stat == b.kDies ? .0006f : .002f);
}

void mkEffBurner_Draw(_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) {
    if (b.stat == b.kOff || (b.data.wz && b.data.wz->status & kWzStopped))
        return;
    paxCrdSetYXZ(&obj->crd);
    mkDrawModel(b.pxh_no, &b.bodycrd, {1, 1, 1, 1});
}

} // namespace

int mkEffBurner(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto remove = [](_MK_EFF_OBJ *obj, _MK_EFF_BURNER_SYS &b) { set_light(obj, b, false); };
    return mkEffDispatch<_MK_EFF_BURNER_SYS, _MK_EFF_BURNER>(obj, proc,
                                                             {.persistent = true,
                                                              .make = mkEffBurner_Make,
                                                              .main = mkEffBurner_Main,
                                                              .draw = mkEffBurner_Draw,
                                                              .remove = remove});
}

void GmkEvent_BurnerNextStatus(_MK_EFF_OBJ *obj) {
    if (auto *b = mkEffLiveWork<_MK_EFF_BURNER_SYS>(obj, EFF_BURNER))
        b->stat = b->stat == b->kOff ? b->kIgnites : b->stat == b->kBurns ? b->kDies : b->stat;
}

void GmkEvent_DeleteBurner(_MK_EFF_OBJ *obj) {
    if (mkEffLiveWork<_MK_EFF_BURNER_SYS>(obj, EFF_BURNER))
        mkEffDeleteObject2(obj);
}

// ---- the sensor lamp ----

namespace {

constexpr int kStreak = 6; // quads

struct _MK_EFF_VISLENT_SYS {
    _MK_EFF_VISLENT data;
    _paxPriGT4 *gt4;
    _paxPriG4 *g4;
    int pauseBlarFrame;
    VECTOR vpos[kStreak + 1]; // where the camera has seen it, newest first
    VECTOR looked;            // the camera's direction then
};

VECTOR as_seen(const VECTOR &world) {
    return GmPlace(*paxWinGetWvMatrix(paxWinGetPointer(kMkMainWindow)), world);
}

bool mkEffVisLent_Make(_MK_EFF_OBJ *, _MK_EFF_VISLENT_SYS &eye) {
    eye.gt4 = _paxPriCreateGT4(1, kMkPri3D);
    eye.g4 = _paxPriCreateG4(kStreak, kMkPri3D);
    if (!eye.gt4 || !eye.g4)
        return false;
    eye.pauseBlarFrame = 1; // it has no past yet
    VECTOR col = eye.data.col;
    mkSetTexture(*eye.gt4, paxTexGetFlameTexture("EPTCL28"), kMkAdd);
    mkSetCorners(*eye.gt4, eye.data.r_core, eye.data.r_core);
    mkSetColour(*eye.gt4, col);
    for (_paxPriG4 &quad : std::span(eye.g4, kStreak)) {
        mkSetCorners(quad, 0, 0);
        quad.abr = kMkAdd;
        quad.c0 = quad.c2 = mkColour(col);
        sceVu0AddVector(col, col, eye.data.col_add);
        quad.c1 = quad.c3 = mkColour(col);
    }
    return true;
}

// The streak lies in the lamp's own space, and narrows along the way that the lamp has come over the screen.
void lay_streak(const MATRIX &lw, _MK_EFF_VISLENT_SYS &eye) {
    MATRIX to_lamp, turn;
    sceVu0InversMatrix(to_lamp, lw);
    sceVu0MulMatrix(to_lamp, to_lamp, *paxWinGetVwMatrix(paxWinGetPointer(kMkMainWindow)));
    VECTOR past[kStreak + 1];
    std::ranges::transform(eye.vpos, past, [&](const VECTOR &seen) { return GmPlace(to_lamp, seen); });
    sceVu0UnitMatrix(turn);
    sceVu0RotMatrixZ(turn, turn, mkCalcAngleXY(past[0], past[1]));

    float r = eye.data.r_core;
    VECTOR upper = GmPlace(turn, {past[0].x, r, 0, 1}), lower = GmPlace(turn, {past[0].x, -r, 0, 1});
    for (int i = 0; i < kStreak; i++) {
        const VECTOR way = i ? past[i + 1] - past[i] : VECTOR{};
        const float length = eye.data.len_mul * GmLengthXZ(i ? way : past[0]);
        r *= eye.data.r_mul;
        _paxPriG4 &quad = eye.g4[i];
        quad.v0 = upper;
        quad.v2 = lower;
        quad.v1 = upper = GmPlace(turn, {length, r, 0, 1}) + way;
        quad.v3 = lower = GmPlace(turn, {length, -r, 0, 1}) + way;
    }
}

// KEPT: whether it faces the camera decides anew in every frame if it is shown, whatever it was told.
void mkEffVisLent_Main(_MK_EFF_OBJ *obj, _MK_EFF_VISLENT_SYS &eye) {
    std::shift_right(std::begin(eye.vpos), std::end(eye.vpos), 1);
    eye.vpos[0] = as_seen(mkWorldPos(&obj->crd));
    // A cut to another camera is no way that the lamp has come.
    constexpr float kCut = 0.25f;  // of its distance, in one frame
    constexpr float kTurn = 0.96f; // the cosine of the camera's own
    const float turn = sceVu0Dot(std::exchange(eye.looked, gmkCamDir), gmkCamDir);
    if (turn < kTurn || GmLength(eye.vpos[0] - eye.vpos[1]) > kCut * GmLength(eye.vpos[0]))
        eye.pauseBlarFrame = std::max(eye.pauseBlarFrame, 1);
    if (eye.pauseBlarFrame > 0) {
        eye.pauseBlarFrame--;
        std::ranges::fill(eye.vpos, VECTOR{eye.vpos[0]});
    }
    lay_streak(obj->crd.workm, eye);
    const VECTOR &across = (obj->crd.super ? obj->crd.super : &obj->crd)->workm[0];
    const bool faces_camera = gmkCamDir.x * across.z - gmkCamDir.z * across.x < 0;
    obj->flg = faces_camera ? obj->flg | EFFF_VISIBLE : obj->flg & ~EFFF_VISIBLE;
    if (eye.data.wz && eye.data.wz->status & kWzStopped) // it will enter somewhere else
        eye.pauseBlarFrame = 1;
}

void mkEffVisLent_Draw(_MK_EFF_OBJ *obj, _MK_EFF_VISLENT_SYS &eye) {
    if (!mkIsOnStage(obj) || (eye.data.wz && eye.data.wz->status & kWzStopped))
        return;
    paxPriCoord(&obj->crd);
    paxPriAdd(eye.gt4, 1);
    paxPriAdd(eye.g4, kStreak);
}

void mkEffVisLent_Delete(_MK_EFF_OBJ *, _MK_EFF_VISLENT_SYS &eye) {
    paxPriRelease(eye.gt4);
    paxPriRelease(eye.g4);
}

} // namespace

int mkEffVisLent(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_VISLENT_SYS, _MK_EFF_VISLENT>(obj, proc,
                                                               {.persistent = true,
                                                                .make = mkEffVisLent_Make,
                                                                .main = mkEffVisLent_Main,
                                                                .draw = mkEffVisLent_Draw,
                                                                .remove = mkEffVisLent_Delete});
}

void GmkEvent_VisLent_PauseBlar(_MK_EFF_OBJ *obj, int frame) {
    if (auto *eye = mkEffLiveWork<_MK_EFF_VISLENT_SYS>(obj, EFF_VISLENT))
        eye->pauseBlarFrame = std::max(frame, 1);
}
