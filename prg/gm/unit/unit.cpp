// The twelve slots, and what happens to a unit in a frame.
#include "console/machine.h"
#include "console/memory.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_pad.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"

constexpr uint32_t kControlProc = 0x02110000, kDrawProc = 0x02120000; // plus the slot
constexpr uint32_t kSlotOfProc = 0xFF;
constexpr int kVernierMax = 1200, kVernierOverheat = 900;

// The voice that calls the player back into the area waits for so many frames beyond the line.
constexpr int kWarningRepeats = 900;
static bool warning_flag;
static int warning_wait;

// ---- signals ----

static int sound_owner(const _CTRL_WZ *wz) {
    return int(address32(wz->px3model));
}

void GmWzSound(_CTRL_WZ *wz, SE_NUMBER number) {
    if (GmStageFlg & STG_HEARD)
        CikSE_on2(number, sound_owner(wz), &wz->wzparam.trans.x, nullptr);
}

void GmWzShake(const _CTRL_WZ *wz, int strength, int frames) {
    if (wz->paxpad && CmnSaveData->system.vibration_on && GmStageFlg & STG_BATTLE)
        paxPadActDualShock(0, 0, strength, frames);
}

// While the script has its last words spoken, nobody is called back: the next scene would wait for it.
static void GmCallAreaWarningVoice(const _CTRL_WZ *wz) {
    if (!(GmStageFlg & STG_BATTLE) || wz->workno != kPlayerSlot || wz->status & kWzDead ||
        !(wz->grav.flg & kGravWarned) || GetGmEventWait())
        return;
    if (warning_flag) {
        warning_flag = --warning_wait >= 0;
    } else {
        warning_flag = true;
        warning_wait = kWarningRepeats;
        CikVOICE_start(GmStage->ai.warning_voice[size_t(wz->belong)].stream, 0);
    }
}

// The thrusters' roar is a loop.
static void roar(_CTRL_WZ *wz, bool on) {
    if (on && !wz->roars)
        GmWzSound(wz, SE_THRUST);
    else if (!on && wz->roars)
        CikSE_off(SE_THRUST, sound_owner(wz));
    wz->roars = on;
}

static void signal(_CTRL_WZ *wz) {
    wz->effect_flag &= ~(kWzEffFootR | kWzEffFootL | kWzEffLanding);
    for (const auto &[flag, bit] :
         {std::pair{WZF_FOOT_R, kWzEffFootR}, {WZF_FOOT_L, kWzEffFootL}, {WZF_LAND, kWzEffLanding}})
        if (GmWzFlag(wz, flag))
            wz->effect_flag |= bit;
    roar(wz, wz->vernier_status & kVernierHeld);
}

// ---- a frame ----

static bool runs(const _CTRL_WZ *wz) {
    return GmStageFlg & (STG_IN_PLAY | STG_GAME_OVER) && !(wz->status & kWzStopped);
}

static void note_place(_CTRL_WZ *wz) {
    wz->worldpos = wz->wzparam.trans;
    GmWzSetStatus(wz, kWzOnGround, wz->grav.flg & kGravStands);
    GmWzSetStatus(wz, kWzInAir, !(wz->grav.flg & kGravStands));
    GmWzSetSight(wz);
}

static void GmCtrlWz() {
    auto *const wz = static_cast<_CTRL_WZ *>(CmnCurProc->wk_adr);
    if (!runs(wz))
        return;
    wz->req = GmStageFlg & STG_BATTLE ? wz->req & ~kReqLocked : kReqLocked;
    if (wz->paxpad)
        GmCheckKeyData(wz, wz->paxpad);
    GmWzReadRequests(wz);
    if (GmStageFlg & STG_BATTLE)
        GmSetWzDamage(wz);
    GmCallAreaWarningVoice(wz);
    GmWzLock(wz);
    GmWzAct(wz);
    GmWzPullTriggers(wz);
    wz->move = {};
    wz->turn = 0;

    giMoveWz(wz, wz->act.stop > 0 ? VECTOR{} : wz->act.velocity, wz->act.lift);
    wz->diff_vct = wz->wzparam.trans - wz->worldpos;
    wz->diff_vct.w = 0;
    note_place(wz);
    GmWzPose(wz);
    GmWzFire(wz);

    signal(wz);
    if (wz->status & kWzDead)
        GmWzExplode(wz);
    if (wz->workno == kPlayerSlot)
        GmSetInfoIndicator(wz);
}

// A machine has to be made out from its shaded side, and at night too. So it has an ambient light of its own,
// and a strong sun is dimmed to what is left.
static void tint(_CTRL_WZ *wz, float distance) {
    constexpr float kStrongSun = 0.85f, kSun = 0.52f, kMostFog = 0.72f;
    constexpr int kDarkFog = 40;
    constexpr VECTOR kShade = {0.66f, 0.66f, 0.68f, 0}, kNightShade = {0.4f, 0.43f, 0.52f, 0};
    static _paxPx3AMBI shades[kWzSlots]; // They are read when the frame is sent.
    _paxPx3AMBI &shade = shades[wz->workno];
    shade = {kPx3Ambi, 0, {}, {}};
    float light = giGetLightScale();
    const bool sunny = light < kStrongSun;
    if (sunny)
        light = std::min(light, kSun / std::ranges::max(giGetEnvironment()->light_col[0]));
    light *= giGetExposure() / giGetLightScale(); // Under a flare it is dimmed as the field is.
    VECTOR least;
    paxWinGetAmbient(paxWinGetPointer(kWorldWindow), &least);
    // A fog that is dark, by night or underground, would swallow whoever is in range. A machine's own light
    // makes up for it, as far as long guns carry.
    float through = 1;
    if (const ISH_ENV &env = *giGetEnvironment(); std::ranges::max(env.fog_col) < kDarkFog) {
        const float fog = (distance - float(env.fog_nf[0])) / float(env.fog_nf[1] - env.fog_nf[0]);
        through -= std::clamp(fog, 0.f, kMostFog);
    }
    const VECTOR own = (sunny ? kShade : kNightShade) * (1 / (light * through * through));
    shade.col = {std::max(own.x, least.x), std::max(own.y, least.y), std::max(own.z, least.z), 0};
    paxPx3AsignLight(wz->px3model, &shade);
    wz->px3model->color = {light, light, light, 1};
}

// Another machine between the player's and his camera is drawn faint, and his own when he has his back to a
// rock and the camera is right behind its head.
static bool is_in_the_way(const _CTRL_WZ *wz) {
    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    if (!player || !GmCtrlCameraWork || !(GmStageFlg & STG_IN_PLAY))
        return false;
    if (wz == player)
        return GmLength(GmCtrlCameraWork->world_pos - GmWzCentre(player)) < 2.5f * player->coll_height;
    const VECTOR from = GmCtrlCameraWork->world_pos, way = GmWzCentre(player) - from,
                 to = GmWzCentre(wz) - from;
    const float along = std::clamp(sceVu0Dot(to, way) / sceVu0Dot(way, way), 0.f, 1.f);
    return along < 0.88f && GmLength(to - way * along) < wz->coll_height * 1.3f;
}

static void GmDrawWz() {
    _CTRL_WZ *const wz = GmCtrlWzWork[CmnCurProc->id & kSlotOfProc];
    if (!runs(wz) || GmWzIsGone(wz))
        return;
    tint(wz, GmLength(wz->wzparam.trans - Cmn_Cam_Pos));
    constexpr float kFaint = 0.25f;
    const bool faint = is_in_the_way(wz);
    if (faint)
        wz->px3model->color.w = kFaint;
    for (int object = 0; object < wz->px3model->nObj; object++) {
        uint32_t &flg = wz->px3model->pObj[object].flg;
        flg = faint ? flg | kPx3Translucent : flg & ~kPx3Translucent;
    }
    paxPx3Plane(1);
    paxPx3Add(wz->px3model, 1);
}

// ---- placing ----

// It has been put somewhere: nothing of it sweeps over from where it was.
static void settle(_CTRL_WZ *wz) {
    wz->diff_vct = wz->act.velocity = {};
    note_place(wz);
    wz->px3model->cr_animation.variable[CR_SHOOT_TARGET] = wz->mainsight_worldpos;
    wz->px3model->cr_animation.variable[CR_HEADON_TARGET] = wz->mainsight_worldpos;
    wz->motion.ease = 0;
    wz->motion.waist = 0;
    GmWzPose(wz);
    if (GmCtrlCameraWork && GmCtrlCameraWork->ctrlwz == wz)
        GmSetCamUseWz(wz);
}

void GmSetWzTrans(_CTRL_WZ *wz, const VECTOR &position) {
    wz->wzparam.trans = {position.x, position.y, position.z, 1};
    giPlaceWz(wz);
    settle(wz);
}

void GmSetWzRotate(_CTRL_WZ *wz, const VECTOR &angles) {
    wz->wzparam.rotate = {angles.x, GmWrap(angles.y), angles.z, 0};
    settle(wz);
}

void GmSetWzNeutral(_CTRL_WZ *wz) {
    if (wz->status & kWzDead)
        return;
    GmWzHoldFire(wz);
    GmWzDropLayer(wz);
    wz->act = {};
    wz->status &= ~(kWzGuarding | kWzChanging | kWzFiring);
    wz->motion.twist = 0;
    GmWzBegin(wz, kWzStanding, WZ_STAND);
    settle(wz);
}

// ---- cut-scenes ----

static void show_all(_CTRL_WZ *wz, bool whole) {
    for (int object = 0; object < wz->px3model->nObj; object++)
        wz->px3model->pObj[object].flg |= kPx3Shown;
    GmWzShowPieces(wz, whole);
}

void GmWzEnterScene(_CTRL_WZ *wz, COORDINATE *parent, uint32_t cra_addr, uint32_t ptn_addr) {
    show_all(wz, true);
    tint(wz, 0); // Whoever acts is near.
    GmWzUseMotionFiles(wz, parent, cra_addr, ptn_addr);
    cr_Animation_pattern_start(wz->px3model, 0, 1);
}

void GmWzLeaveScene(_CTRL_WZ *wz) {
    show_all(wz, false);
    GmWzStartMotion(wz);
    GmSetWzNeutral(wz);
    if (wz->status & kWzDead) {
        wz->motion.legs = WZ_DIE;
        cr_Animation_pattern_start_end(wz->px3model, WZ_DIE + wz->weapon_type * kWeaponSetPatterns);
        settle(wz);
    }
}

// ---- slots ----

void GmWzVyreSystemOnOff(_CTRL_WZ *wz, int on) {
    const _WZ_INFO &info = GmWzInfo[wz->wztype];
    const int part = on ? 3 : 1;
    GmWzSetStatus(wz, kWzVyre, on);
    wz->vernier_use = info.vernier_use / part;
    wz->vernier_use_step = info.vernier_use_step / part;
    wz->vernier_use_hover = info.vernier_use_hover / part;
}

// Of the record, only what ties it to its model and its effects outlasts an entry.
static void clear(_CTRL_WZ *wz) {
    const _CTRL_WZ old = *wz;
    *wz = {};
    wz->workno = old.workno;
    wz->wztype = old.wztype;
    wz->status = old.status & kWzStopped;
    wz->px3model = old.px3model;
    wz->px3_addr = old.px3_addr;
    wz->cra_addr = old.cra_addr;
    wz->ptn_addr = old.ptn_addr;
    paxCrdParamInit(&wz->wzparam);
    paxCrdInit(nullptr, &wz->wzcoord, &wz->wzparam);
    paxCrdSetYXZ(&wz->wzcoord);
}

void GmInitWzWorkParam(int workno, int wztype, int pilot, const VECTOR &initpos) {
    _CTRL_WZ *const wz = GmCtrlWzWork[workno];
    const _WZ_INFO &info = GmWzInfo[wztype];
    if (!wz || wz->wztype != wztype)
        machine::stop("GmInitWzWorkParam: slot %d holds no %s", workno, info.name);
    for (_CTRL_WZ *other : GmCtrlWzWork) // Whoever was locked on to the last machine of this slot
        if (other && other->bns.lockno_wz == workno)
            GmWzUnlock(other);
    const bool had_blade = wz->weapon_type == kBladeInHand;
    roar(wz, false);
    clear(wz);
    wz->effect_flag = had_blade ? uint32_t{kWzEffSaberOff} : 0;
    wz->pilot = pilot;
    wz->belong = info.belong;
    wz->status |= kWzStanding;
    wz->want_wz = wz->bns.lockno_wz = -1;
    wz->paxpad = workno == kPlayerSlot ? &paxPad[0] : nullptr;
    wz->assignment = GmGetKeySet(CmnSaveData->system.key_config_type);

    wz->coll_height = info.machine->height / 2;
    wz->coll_radius = std::max(kBodyRadius, info.machine->radius);
    wz->life = wz->life_max = info.life;
    std::ranges::copy(info.durability, wz->durability);
    std::ranges::copy(info.durability, wz->durability_max);
    wz->vernier_max = kVernierMax;
    wz->vernier_overheat = kVernierOverheat;
    GmWzVyreSystemOnOff(wz, false);
    wz->bns_range = info.bns_range;
    wz->radar_near = info.radar_near;
    wz->radar_far = info.radar_far;
    wz->radar_mode = 1; // A mission begins with the question where to go.
    std::ranges::fill(wz->bns.dist, FLT_MAX);
    std::ranges::fill(wz->updateframe.blow, 1.f);
    wz->updateframe.damage = wz->updateframe.chargeshot = wz->updateframe.fixweapon = 1;

    wz->weapon_status = kBlowNone;
    GmWzInitWeapons(wz);
    wz->bns_range = std::max(wz->bns_range, GmWzWeaponReach(wz->far));
    if (workno == kPlayerSlot && GmStage->ai.saber_only) {
        GmChangeWeaponWz(wz);
        GmWzEmptyWeapon(wz->far);
        GmWzEmptyWeapon(wz->special);
    }
    show_all(wz, false);
    GmWzStartMotion(wz);
    GmSetWzTrans(wz, initpos);
}

void *GmAddUnitProc(uint32_t id, const char *name, void (*func)(), uint32_t wk_size) {
    const _PROC_HEADER *const proc = CmnAddProc(kUnitLayer, id, name, func, wk_size);
    if (!proc)
        machine::stop("no memory for the process %s", name);
    return proc->wk_adr;
}

void GmInitWzWork(int workno, int wztype, int pilot, const VECTOR &initpos) {
    const _WZ_INFO &info = GmWzInfo[wztype];
    GmCloseWzWork(workno);
    auto *const wz = static_cast<_CTRL_WZ *>(
        GmAddUnitProc(kControlProc + uint32_t(workno), "GmCtrlWz", GmCtrlWz, sizeof(_CTRL_WZ)));
    GmAddUnitProc(kDrawProc + uint32_t(workno), "GmDrawWz", GmDrawWz, 0);
    GmCtrlWzWork[workno] = wz;
    wz->workno = workno;
    wz->wztype = wztype;
    wz->px3_addr = address32(GmStageFile(info.fileno[kWzFilePx3]));
    wz->cra_addr = address32(GmStageFile(info.fileno[kWzFileCra]));
    wz->ptn_addr = address32(GmStageFile(info.fileno[kWzFilePtn]));
    paxPx3MappingModel(wz->px3_addr, nullptr);
    wz->px3model = paxPx3CreateModel(wz->px3_addr, kPx3Override | kPx3Shown | kPx3DLight | kPx3PLight |
                                                       kPx3Fog | kPx3Clip | kPx3KeepHue);
    if (!wz->px3model)
        machine::stop("no memory for the model of %s", info.name);
    for (void *light : ish_hooks.lights)
        if (light)
            paxPx3AsignLight(wz->px3model, light);

    // The damage effect begins by clearing `effect_flag`, where the parameters may have asked for the saber.
    GmInitWzWorkParam(workno, wztype, pilot, initpos);
    const uint32_t signals = wz->effect_flag;
    GmkCreateWZEffect(wz);
    GmkCreateWZWeapon(wz);
    wz->effect_flag = signals;
}

void GmCloseWzWork(int workno) {
    _CTRL_WZ *const wz = GmCtrlWzWork[workno];
    if (!wz)
        return;
    roar(wz, false);
    CikSE_breakoff(sound_owner(wz));
    GmkReleaseWZEffect(wz);
    cr_Animation_clean_instance(wz->px3model);
    paxPx3Release(wz->px3model);
    if (GmCtrlCameraWork && GmCtrlCameraWork->ctrlwz == wz)
        GmCtrlCameraWork->ctrlwz = nullptr;
    GmCtrlWzWork[workno] = nullptr;
    CmnDelProc(0, kUnitLayer, kDrawProc + uint32_t(workno));
    CmnDelProc(0, kUnitLayer, kControlProc + uint32_t(workno));
}

void GmEnableWzProcess(int workno) {
    if (_CTRL_WZ *wz = GmCtrlWzWork[workno])
        wz->status &= ~kWzStopped;
}

void GmDisableWzProcess(int workno) {
    if (_CTRL_WZ *wz = GmCtrlWzWork[workno]) {
        wz->status |= kWzStopped;
        roar(wz, false);
    }
}

void GmInitWz() {
    paxPadSetMode(0, PAD_PRESSURE, 0);
    paxPadActOn(0, 1);
    std::ranges::fill(GmBrokenWzCount, 0);
    InfoIndicator = {};
    InfoIndicator.lockon_wz = InfoIndicator.lockon_unit = -1;
    warning_flag = false;
}

void GmCloseWz() {
    for (int slot = 0; slot < kWzSlots; slot++)
        GmCloseWzWork(slot);
}
