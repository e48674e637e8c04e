// The list of bullets, their pass of a frame, and the table of the hits that it publishes.
#include "prg/gm/weapon/gmkbul.h"
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/weapon/gmkkinds.h"

_MK_BUL_OBJ *bul_obj_array;

namespace {

int bul_hit_array_index, bul_wzinfo_index;

// clang-format off
constexpr _MK_HOOKS::Kind kKinds[] = {
    {EFF_BULLET_HIT,      GmkBulletHit},
    {EFF_BEAM_RIFLE,      mkEffBeamRifle},
    {EFF_BEAM_RIFLE_MZL,  mkEffBeamRifleMzl},
    {EFF_BMR_HIT,         mkEffBmrHit},
    {EFF_VALCAN,          mkEffValcan},
    {EFF_MISSILE,         mkEffMissile},
    {EFF_BAZOOKA,         mkEffBazooka},
    {EFF_MACHINE_GUN,     mkEffMachineGun},
    {EFF_MACHINE_GUN_MZL, mkEffMachineGunMzl},
    {EFF_BEAM_SABER,      mkEffBeamSaber},
    {EFF_VALCAN_HIT,      mkEffValcanHit},
    {EFF_VALCAN_MZL,      mkEffValcanMzl},
    {EFF_MSLBAZ_HIT,      mkEffMslBazHit},
    {EFF_MSLBAZ_MZL,      mkEffMslBazMzl},
    {EFF_SPARK,           mkEffSpark},
    {EFF_LIGHTNING,       mkEffLightning},
    {EFF_MACHINE_GUN_HIT, mkEffMachineGunHit},
    {EFF_HEAT_WEAPON,     mkEffHeatWeapon},
    {EFF_BORVU_SPARK,     mkEffBorvuSpark},
    {EFF_EMBER_LASH,      mkEffEmberLash},
    {EFF_TAV_HMR,         mkEffTavHmr},
    {EFF_CRACKER,         mkEffCracker},
    {EFF_GRENADE,         mkEffGrenade},
    {EFF_BLIND,           mkEffBlind},
    {EFF_CHAIN_MINE,      mkEffChainMine},
    {EFF_ARM_ATTACK,      mkEffArmAttack},
    {EFF_SABER_HIT,       mkEffSaberHit},
    {EFF_TACKLE,          mkEffTackle},
    {EFF_CARTRIDGE,       mkEffCartridge},
};
// clang-format on

void mkBulDeleteObject(_MK_BUL_OBJ *obj) {
    mkEffDeleteObject2(mkEffFindObject2(obj->eff_index));
    mkEffLetGo(obj, sizeof *obj);
    mkFreeDelay(obj, 2);
}

void mkBulStep(_MK_BUL_OBJ &obj) {
    _MK_EFF_OBJ *trail = mkEffFindObject2(obj.eff_index);
    if (!trail) {
        obj.flg |= kBulRemove;
        return;
    }
    const _MK_BUL_KIND &kind = gmk_bul_func_tbl[obj.buldat.type];
    kind.main(obj, trail);
    if (obj.flg & kBulEnded)
        obj.flg |= kBulPublished;
    else if ((GmStageFlg & STG_IN_PLAY) && !(obj.flg & kBulRemove))
        kind.hit_check(obj, trail);
    obj.info = {obj.dir, obj.buldat.pow, obj.buldat.pow_accm, obj.buldat.kind, obj.prm.trans};
    obj.frm++;
}

// The hits that bullets have just made, newest bullet first, and then what has been appended since last time.
void mkGetHitBulletStatus() {
    bul_hit_array.num = 0;
    for (const _MK_BUL_OBJ *obj = bul_obj_array; obj; obj = obj->next)
        if ((obj->flg & (kBulEnded | kBulPublished | kBulExpired)) == kBulEnded)
            bul_hit_array.add(obj->hit_stat);
    for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array_tmp)
        bul_hit_array.add(hit);
    bul_hit_array_tmp.num = 0;
}

// Fighters that TAV's rifle, Valcan or saber has brought down, each once. A player without a rifle counts
// none.
void mkBulletEventCondition_huv_attack() {
    const _CTRL_WZ *player = GmCtrlWzWork[kPlayerSlot];
    if (player && (player->far.kind == WP_TAV_BAZOOKA || player->far.kind == WP_TAV_HAMMER))
        return;
    for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array) {
        const bool counts = hit.bUseSaber
                                ? hit.saber_kind == ML_TAV_SABER
                                : hit.bul_kind == WP_TAV_RIFLE || hit.bul_kind == WP_TAV_RIFLE_CHARGED ||
                                      hit.bul_kind == WP_TAV_VALCAN;
        if (!counts || !hit.unit || hit.unit->num != kTypeHuv)
            continue;
        ISH_OBJECT &fighter = *hit.unit->unit;
        if (fighter.arm[0] <= 0 && !(fighter.effect & kObjEffCounted)) {
            fighter.effect |= kObjEffCounted;
            GmEveHuvCount++;
        }
    }
}

_MK_BUL_HIT_STATUS *next_hit(int bFirst, int bUseSaber) {
    if (bFirst)
        bul_hit_array_index = 0;
    while (bul_hit_array_index < bul_hit_array.num) {
        _MK_BUL_HIT_STATUS *hit = &bul_hit_array.record[bul_hit_array_index++];
        if (hit->bUseSaber == bUseSaber)
            return hit;
    }
    return nullptr;
}

} // namespace

void GmkLinkWeapons() {
    gmkHooks.kinds = kKinds;
    gmkHooks.init_bullets = GmkInitBullet;
    gmkHooks.release_bullets = GmkReleaseBullet;
    gmkHooks.step_bullets = GmkBulletMain;
    gmkHooks.hold_bullets = GmkBulletHold;
    gmkHooks.draw_bullets = mkDrawBullet;
    gmkHooks.bullet_data = GmkSetBulletBaseData;
    gmkHooks.make_bullet = GmkUserMakeBullet;
    gmkHooks.make_blade = GmkMakeBlade;
}

void GmkInitBullet() {
    bul_obj_array = nullptr;
    GmkResetBullet();
}

void GmkResetBullet() {
    while (_MK_BUL_OBJ *obj = bul_obj_array) {
        bul_obj_array = obj->next;
        mkBulDeleteObject(obj);
    }
    bul_hit_array.num = bul_hit_array_tmp.num = 0;
}

void GmkReleaseBullet() {
    GmkResetBullet();
}

_MK_BUL_OBJ *GmkMakeBullet(const _MK_BUL_SHOT &shot) {
    const _MK_BUL_KIND &kind = gmk_bul_func_tbl[shot.buldat.type];
    void *memory = gmk_eff_func_tbl[kind.trail] ? mkMalloc(sizeof(_MK_BUL_OBJ)) : nullptr;
    if (!memory)
        return nullptr;
    _MK_BUL_OBJ &obj = *new (memory) _MK_BUL_OBJ{shot};
    obj.lastpos = obj.prm.trans = mkPointIn(obj.mzlcrd, obj.mzlpos);
    obj.dir = mkDirection(obj.prm.trans, obj.target);
    if (kind.aim)
        kind.aim(obj);
    obj.prm.rotate = mkAnglesOf(obj.dir);
    paxCrdInit(nullptr, &obj.crd, &obj.prm);
    paxCrdSetYXZ(&obj.crd);

    constexpr float kChargedThickness = 2;
    const _MK_EFF_TRAIL_SYS trail{obj.buldat.look, obj.buldat.bCharged ? kChargedThickness : 1,
                                  obj.buldat.bSE};
    obj.eff_index = mkEffHandle(GmkMakeEffect(kind.trail, &kMkIdentity, &obj.crd, &trail, nullptr));
    if (obj.eff_index < 0) {
        mkBulDeleteObject(&obj);
        return nullptr;
    }
    obj.mzl_idx = mkMakeMuzzleFlash(obj);
    obj.info = {obj.dir, obj.buldat.pow, obj.buldat.pow_accm, obj.buldat.kind, obj.prm.trans};
    obj.next = bul_obj_array;
    return bul_obj_array = &obj;
}

void GmkBulletMain() {
    for (_MK_BUL_OBJ **link = &bul_obj_array; _MK_BUL_OBJ *obj = *link;) {
        mkBulStep(*obj);
        if (obj->flg & kBulRemove) {
            *link = obj->next;
            mkBulDeleteObject(obj);
        } else {
            link = &obj->next;
        }
    }
    mkGetHitBulletStatus();
    if (GmStage->field_units.counts_fighters)
        mkBulletEventCondition_huv_attack();
}

void GmkBulletHold() {
    bul_hit_array.num = 0;
}

// KEPT: trails are drawn before this, so they show a bullet at the start of the step that it has just tested.
void mkDrawBullet() {
    paxPriPlane(1);
    paxPx3Plane(1);
    for (_MK_BUL_OBJ *obj = bul_obj_array; obj; obj = obj->next)
        paxCrdSetYXZ(&obj->crd);
}

bool mkBulOutOfCamera(const _MK_BUL_OBJ &obj) {
    constexpr float kOutDist = 2000;
    const auto ahead = [](const VECTOR &v) { return v.x * gmkCamDir.x + v.z * gmkCamDir.z >= 0; };
    if (mkGetDistanceXZ(obj.prm.trans, Cmn_Cam_Pos) >= kOutDist)
        return true;
    return !ahead(mkHeadingOf(obj.prm.rotate)) && !ahead(obj.prm.trans - Cmn_Cam_Pos);
}

_MK_BUL_HIT_STATUS *GmkGetBulletStatus(int bFirst) {
    return next_hit(bFirst, 0);
}

_MK_SABER_HIT_STATUS *GmkGetSaberStatus(int bFirst) {
    return next_hit(bFirst, 1);
}

bool GmkIsFiringMegaBeam(const _ISH_THINKOBJ &unit) {
    for (const _MK_BUL_OBJ *obj = bul_obj_array; obj; obj = obj->next)
        if (obj->user.unit == &unit && obj->buldat.bMega && !(obj->flg & (kBulEnded | kBulFullLength)))
            return true;
    return false;
}

void GmkGetWZBulInfo_StandBy() {
    bul_wzinfo_index = 0;
}

_MK_BUL_WZINFO *GmkGetWZBulInfo(const _CTRL_WZ *user, int frame) {
    int passed = 0;
    for (_MK_BUL_OBJ *obj = bul_obj_array; obj; obj = obj->next) {
        if (obj->user.wz == user && obj->frm >= frame && passed++ == bul_wzinfo_index) {
            bul_wzinfo_index++;
            return &obj->info;
        }
    }
    return nullptr;
}
