// What a stage has in its air: the sun and its flare in the lens, flare bombs, blowing sand and shimmering
// heat.
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_weff.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"
#include "prg/gm/unit_work.h"

// ---- the sun ----

namespace {

// Spots along the line from the middle of the screen (`dist` 0) to the sun (1), which is the first.
constexpr struct _MK_EFF_LENSFLARE_PRIM {
    int pxh;
    float dist, addscl;
    VECTOR col;
} eff_lensf_prims[] = {
    {MODEL_SUN, 1, 7, {.5f, .5f, .5f, 1}},
    {MODEL_LENS_SPOT, .95f, 2, {1, 1, 1, .4f}},
    {MODEL_LENS_SPOT + 2, 1.3f, 3, {1, 1, 1, .5f}},
    {MODEL_LENS_SPOT + 3, .5f, 7.5f, {1, 1, 1, .6f}},
    {MODEL_LENS_SPOT + 1, .4f, 2.5f, {.2f, .2f, 1, .5f}},
    {MODEL_LENS_SPOT + 4, .3f, 11, {1, .1f, .9f, 1}},
    {MODEL_LENS_SPOT + 4, -.1f, 4, {1, 1, 1, .6f}},
    {MODEL_LENS_SPOT + 4, .1f, 4, {1, 1, 1, .6f}},
    {MODEL_LENS_SPOT + 3, -.5f, 7.5f, {1, 1, 1, .6f}},
    {MODEL_LENS_SPOT + 4, -.2f, 14, {1, .1f, .9f, 1}},
    {MODEL_LENS_SPOT + 2, -.3f, 4.5f, {1, 1, 1, .5f}},
    {MODEL_LENS_SPOT + 1, -.6f, 4, {1, 1, 1, .5f}},
    {MODEL_LENS_SPOT, -.9f, 5, {1, 1, 1, .4f}},
};

struct _MK_EFF_LENSFLARE_SYS {
    VECTOR camofs, mulscl;
    float bright;
    int ndraw;
    bool bHit = false;            // something hides the sun
    _paxPriG4 *scrprim = nullptr; // the glare over the whole screen
};

bool mkEffLensFlare_Make(_MK_EFF_OBJ *, _MK_EFF_LENSFLARE_SYS &flare) {
    flare.scrprim = mkCreateScreenQuad(kMkAdd);
    return flare.scrprim;
}

void mkEffLensFlare_HitCheck(_MK_EFF_OBJ *, _MK_EFF_LENSFLARE_SYS &flare) {
    if (!mkInPlay())
        return;
    ISH_SENSOR sight{{Cmn_Cam_Pos, Cmn_Cam_Pos + flare.camofs}};
    flare.bHit = sceVu0Dot(gmkCamDir, flare.camofs) < 0 || giWzLineAtari(&sight) ||
                 giMapLineAtariMain(&sight, kObjSeeThrough, true) || giGroundLineAtari(&sight);
}

// The spots are placed here, when the frame's camera is known, so that they don't trail behind it.
void mkEffLensFlare_Draw(_MK_EFF_OBJ *obj, _MK_EFF_LENSFLARE_SYS &flare) {
    const float inner = sceVu0Dot(gmkCamDir, GmUnit(flare.camofs));
    if (!mkIsOnStage(obj) || inner <= 0)
        return;
    if (const float glare = flare.bright * (inner - .5f) * (flare.bHit ? .6f : 1); glare >= 1) {
        mkSetColour(*flare.scrprim, {128, 128, 128, glare});
        paxPriAdd(flare.scrprim, 1);
    }
    const _paxCrtWIN *const win = paxWinGetPointer(kMkMainWindow);
    const VECTOR sun = GmTurn(*paxWinGetWvMatrix(win), flare.camofs);
    for (const auto &spot : std::span(eff_lensf_prims).first(flare.bHit ? 1 : std::size(eff_lensf_prims))) {
        const VECTOR seen{sun.x * spot.dist, sun.y * spot.dist, sun.z, 1};
        const float size = GmLength(seen) / GmLength(sun) * inner * spot.addscl;
        obj->prm = mkPlace(GmPlace(*paxWinGetVwMatrix(win), seen), flare.mulscl * size, Cmn_Cam_Ang);
        if (spot.pxh != MODEL_SUN)
            gmkPx3Obj[spot.pxh].flg |= kPx3Front;
        mkDrawModel(spot.pxh, &obj->crd, {spot.col.x, spot.col.y, spot.col.z, spot.col.w * inner},
                    flare.ndraw);
    }
}

} // namespace

int mkEffLensFlare(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto remove = [](_MK_EFF_OBJ *, _MK_EFF_LENSFLARE_SYS &flare) { paxPriRelease(flare.scrprim); };
    return mkEffDispatch<_MK_EFF_LENSFLARE_SYS>(obj, proc,
                                                {.persistent = true,
                                                 .make = mkEffLensFlare_Make,
                                                 .main = mkEffLensFlare_HitCheck,
                                                 .draw = mkEffLensFlare_Draw,
                                                 .remove = remove});
}

_MK_EFF_OBJ *GmkEvent_MakeLensFlare(const VECTOR &camofs, const VECTOR &scl, float bright, int collv) {
    const _MK_EFF_LENSFLARE_SYS flare{camofs, scl, bright, collv};
    return GmkMakeEffect(EFF_LENS_FLARE, &kMkIdentity, nullptr, &flare, nullptr);
}

void GmkEvent_ChangeLensFlareParam(_MK_EFF_OBJ *obj, const VECTOR &camofs, const VECTOR &scl, float bright,
                                   int collv) {
    if (auto *flare = mkEffLiveWork<_MK_EFF_LENSFLARE_SYS>(obj, EFF_LENS_FLARE))
        *flare = {camofs, scl, bright, collv, flare->bHit, flare->scrprim};
}

// ---- a flare bomb ----

namespace {

struct _MK_EFF_FLARE_BOMB_SYS {
    _MK_EFF_FLARE_BOMB data;
    VECTOR pow;
};

void mkEffFlareBomb_SetStatus(const _MK_EFF_OBJ *obj, _MK_EFF_FLARE_BOMB_SYS &bomb) {
    const _MK_EFF_FLARE_BOMB &data = bomb.data;
    for (int c = 0; c < 3; c++)
        bomb.pow[c] = obj->frm < data.finish ? std::min(bomb.pow[c] + data.add_pow[c], data.max_pow[c])
                                             : std::max(bomb.pow[c] - data.sub_pow[c], 0.f);
}

// KEPT: the light grows without bound as its target comes under it.
void mkEffFlareBomb_SetDlgtCol(const _MK_EFF_FLARE_BOMB_SYS &bomb) {
    const VECTOR way = bomb.data.world_pos - *bomb.data.target;
    const float distance = GmLengthXZ(way);
    const VECTOR col = bomb.pow * (distance > 0 ? std::max(bomb.data.length / distance - 1, 0.f) : 1);
    VECTOR ang;
    mkCalcVec2Ang(ang, way);
    paxPx3LightDir(gmkLight.dlgt, kMkOwnLight, ang.x, ang.y);
    paxPx3LightCol(gmkLight.dlgt, kMkOwnLight, col.x, col.y, col.z);
}

bool mkEffFlareBomb_Make(_MK_EFF_OBJ *obj, _MK_EFF_FLARE_BOMB_SYS &bomb) {
    obj->prm = mkPlace(bomb.data.world_pos, {8, 8, 8, 1});
    mkEffFlareBomb_SetStatus(obj, bomb);
    mkEffFlareBomb_SetDlgtCol(bomb);
    return true;
}

void mkEffFlareBomb_Main(_MK_EFF_OBJ *obj, _MK_EFF_FLARE_BOMB_SYS &bomb) {
    if (GmLength(bomb.pow) == 0) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    mkEffFlareBomb_SetDlgtCol(bomb);
    mkEffFlareBomb_SetStatus(obj, bomb);
}

void mkEffFlareBomb_Draw(_MK_EFF_OBJ *obj, _MK_EFF_FLARE_BOMB_SYS &bomb) {
    const VECTOR &pow = bomb.pow;
    obj->prm.rotate = Cmn_Cam_Ang;
    mkDrawModel(MODEL_GLOW, &obj->crd, {std::min(pow.x, 1.f), std::min(pow.y, 1.f), std::min(pow.z, 1.f), 1});
}

void mkEffFlareBomb_Delete(_MK_EFF_OBJ *, _MK_EFF_FLARE_BOMB_SYS &) {
    paxPx3LightCol(gmkLight.dlgt, kMkOwnLight, 0, 0, 0);
}

} // namespace

int mkEffFlareBomb(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_FLARE_BOMB_SYS, _MK_EFF_FLARE_BOMB>(obj, proc,
                                                                     {.make = mkEffFlareBomb_Make,
                                                                      .main = mkEffFlareBomb_Main,
                                                                      .draw = mkEffFlareBomb_Draw,
                                                                      .remove = mkEffFlareBomb_Delete});
}

// ---- blowing sand: one cloud after another, wherever the camera then is ----

namespace {

// It has a height of its own; where that lies underground, it blows over the ground.
bool make_cloud(_MK_EFF_OBJ *obj, _MK_EFF_SANDSMOKE_SYS &sand) {
    constexpr float kOverGround = 20;
    COORDPARAM prm = mkPlace(sand.camofs + VECTOR{Cmn_Cam_Pos.x, 0, Cmn_Cam_Pos.z, 1}, sand.scale);
    prm.trans.y = std::min(prm.trans.y, giGetYGround(prm.trans.x, prm.trans.z) - kOverGround);
    constexpr uint32_t kFlags = PTCLF_FACING | PTCLF_CARRIED | PTCLF_DRAWN_BEHIND | PTCLF_ALWAYS;
    sand.effidx = mkEffHandle(mkMakeParticle(obj->crd.super, &prm, {}, sand.ptcl_no, kFlags));
    sand.frmcnt = 0;
    return true;
}

void mkEffSandSmoke_Main(_MK_EFF_OBJ *obj, _MK_EFF_SANDSMOKE_SYS &sand) {
    sand.frmcnt++;
    if (sand.effidx == -1) {
        if (sand.frmcnt >= sand.waitfrm)
            make_cloud(obj, sand);
    } else if (sand.frmcnt >= sand.dispfrm) {
        mkEffDemandFinish(sand.effidx);
        sand.effidx = -1;
        sand.frmcnt = 0;
    }
    mkEffShow(sand.effidx, mkIsOnStage(obj));
}

} // namespace

int mkEffSandSmoke(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto remove = [](_MK_EFF_OBJ *, _MK_EFF_SANDSMOKE_SYS &sand) {
        mkEffDemandFinish(sand.effidx);
    };
    return mkEffDispatch<_MK_EFF_SANDSMOKE_SYS>(
        obj, proc, {.persistent = true, .make = make_cloud, .main = mkEffSandSmoke_Main, .remove = remove});
}

// ---- the stage's choice of all these ----

namespace {

struct {
    int lens_ref, fbom_idx; // handles
    int fbom_cnt;           // frames until the next flare bomb, once the last has gone out
    _paxWEffHEATWAVE *pHeatWave;
} gmkStage;

void start_heat_wave() {
    gmkStage.pHeatWave = reinterpret_cast<_paxWEffHEATWAVE *>(
        paxWinAutoEffectStart(paxWinGetPointer(kMkNearWindow), kWEffHeatwave, nullptr, 0));
}

void set_heat_wave(float pow) {
    if (paxWinEffectFind(gmkStage.pHeatWave))
        gmkStage.pHeatWave->pow = pow;
}

void drop_flare_bombs(const STAGE_FLARE_BOMBS &bombs) {
    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    if (!player || !mkInPlay() || mkEffFindObject2(gmkStage.fbom_idx) || --gmkStage.fbom_cnt > 0)
        return;
    const float angle = float(std::rand() % 360 - 180) * kMkRadians;
    const auto astray = [] { return float(std::rand() % 1000 - 500); };
    _MK_EFF_FLARE_BOMB bomb = bombs.bomb;
    bomb.target = bombs.shine_on_player ? &player->worldpos : &Cmn_Cam_Pos;
    bomb.world_pos.x = player->worldpos.x + bombs.distance * std::sin(angle) + astray();
    bomb.world_pos.z = player->worldpos.z + bombs.distance * std::cos(angle) + astray();
    gmkStage.fbom_idx = mkEffHandle(GmkMakeEffect(EFF_FLARE_BOMB, &kMkIdentity, nullptr, &bomb, nullptr));
    gmkStage.fbom_cnt = bombs.pause;
}

} // namespace

void mkInitStageEffect() {
    constexpr float kSunBright = 160;
    constexpr int kSunLayers = 2, kCloudFrames = 90;
    const EFFECTS &stage = GmStage->effects;
    gmkStage = {};
    gmk_ptcl_clip_max = stage.particle_clip;
    gmk_particle_amb = stage.particle_tint;
    if (const auto &[camofs, scale] = stage.sun[GmWeather]; scale > 0)
        gmkStage.lens_ref =
            mkEffHandle(GmkEvent_MakeLensFlare(camofs, {scale, scale, scale, 0}, kSunBright, kSunLayers));
    if (stage.desert) {
        const _MK_EFF_SANDSMOKE_SYS sand{
            {-100, *stage.desert, 0, 1}, {.5f, .5f, .5f, 0}, kCloudFrames, 0, PTCL_SAND_DRIFT};
        GmkMakeEffect(EFF_SAND_SMOKE, &kMkIdentity, nullptr, &sand, nullptr);
        start_heat_wave();
    }
}

void mkStageEffectMain() {
    set_heat_wave(1);
    if (GmStage->effects.flare_bombs)
        drop_flare_bombs(*GmStage->effects.flare_bombs);
}

void mkEffPause() {
    set_heat_wave(0);
}

void mkCloseStageEffect() {
    if (gmkStage.pHeatWave)
        paxWinAutoEffectEnd(gmkStage.pHeatWave, 0);
    gmkStage.pHeatWave = nullptr;
}

void mkEffBeforeEvent() {
    if (GmStage->effects.desert)
        mkEffShow(gmkStage.lens_ref, false);
    mkCloseStageEffect();
}

void mkEffAfterEvent() {
    mkEffShow(gmkStage.lens_ref, true);
    if (GmStage->effects.desert && !gmkStage.pHeatWave)
        start_heat_wave();
}
