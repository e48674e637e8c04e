// A unit's three weapon slots: triggers, bursts, reloading and heat, and the change between gun and blade.
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"

namespace {

constexpr int kSpecialFrames = 12; // from the release to the first round
constexpr int kLingerFrames = 36;  // the gun stays up after a shot
constexpr int kChangeFrames = 30;
constexpr int kStepFires = 6; // frames into a step, its arms are free
constexpr int kRapidRounds = 60, kOverheatFrames = 60;
constexpr int kSpecialPresses = 2, kSpecialMagazines = 6, kSpecialReload = 240;

enum SLOT { kFar, kFix, kSpecial };

_WEAPON &weapon_in(_CTRL_WZ *wz, SLOT slot) {
    return slot == kFar ? wz->far : slot == kFix ? wz->fix : wz->special;
}
const WZ_ARMS &arms_in(const _CTRL_WZ *wz, SLOT slot) {
    const _WZ_INFO &info = GmWzInfo[wz->wztype];
    return slot == kFar ? info.far : slot == kFix ? info.fix : info.special;
}

void choose_gun(_CTRL_WZ *wz, _WEAPON &weapon, int kind) {
    const WEAPON &row = *GmkWeapon(kind);
    weapon.kind = kind;
    weapon.type = row.trigger.type;
    const WZ_MUZZLE muzzle = GmWzMuzzle(GmWzBody(wz), kind);
    weapon.crddata[0] = muzzle.joint;
    weapon.crddata[1] = muzzle.twin;
}

void load(_CTRL_WZ *wz, SLOT slot) {
    _WEAPON &weapon = weapon_in(wz, slot);
    const WZ_ARMS &arms = arms_in(wz, slot);
    weapon = {};
    weapon.kind = weapon.type = -1;
    if (!arms.kinds)
        return GmWzEmptyWeapon(weapon);
    choose_gun(wz, weapon, arms.kind[0]);
    TRIGGER trigger = GmkWeapon(weapon.kind)->trigger;
    if (!trigger.rounds) {
        weapon.flag = kWeaponNoRounds;
    } else if (slot == kSpecial) {
        trigger.rounds = kSpecialPresses * trigger.burst;
        trigger.magazines = kSpecialMagazines;
        trigger.reload = kSpecialReload;
    }
    weapon.bullet = weapon.bullet_max = trigger.rounds;
    weapon.pack = trigger.magazines;
    weapon.charge_max = trigger.reload;
    weapon.burst_max = int16_t(trigger.burst);
    weapon.burst_wait = int16_t(trigger.burst_wait);
    weapon.interval = int16_t(trigger.interval);
    if (weapon.type == BUL_VALCAN) {
        weapon.contwait_max = weapon.interval;
        weapon.contcnt_max = kRapidRounds;
        weapon.overheat_max = kOverheatFrames;
    }
}

// ---- a round ----

// A cracker flies the same arc over the line of its throw, wherever that is aimed. This lowers the line by
// the arc's height at the point, or the bomb would pass over a target at middle distance.
VECTOR under_arc(const _CTRL_WZ *wz, VECTOR point) {
    constexpr float kArcLength = 1200, kArcHeight = 90;
    const float part = GmLength(point - GmWzCentre(wz)) / kArcLength;
    point.y += std::max(4 * kArcHeight * part * (1 - part), 0.f);
    return point;
}

void GmWzUseSpecialBulletWeapon(_CTRL_WZ *wz, int kind, COORDINATE *hand) {
    // What hangs on a chain is fast enough to be aimed ahead of a target.
    const WEAPON &weapon = *GmkWeapon(kind);
    const bool leads = weapon.chain && !(wz->act.held & kReqNoLead);
    const VECTOR point = GmWzAimPoint(wz, leads ? weapon.chain->spd : 0);
    switch (weapon.thrown) {
    case THROWN::hammer:
        GmkMakeHalvekHammer(wz, hand, point);
        break;
    case THROWN::lash:
        GmkMakeEmberLash(wz, hand, point, kind);
        break;
    case THROWN::mines:
        GmkMakeChainMine(wz, hand, point);
        break;
    case THROWN::grenade:
        GmkMakeGrenade(wz, hand, point);
        break;
    case THROWN::lamp:
        GmkMakeBlind(wz);
        break;
    case THROWN::cracker:
        GmkMakeCracker(wz, hand, under_arc(wz, point));
        break;
    case THROWN::nothing:
        break;
    }
}

void shoot(_CTRL_WZ *wz, int kind, bool left) {
    const WZ_MUZZLE muzzle = GmWzMuzzle(GmWzBody(wz), kind);
    COORDINATE *const joint = &wz->px3model->pJointCrd[left ? muzzle.twin : muzzle.joint];
    _MK_BUL_DATA data;
    if (GmkSetBulletBaseData(&data, kind) != 0)
        return GmWzUseSpecialBulletWeapon(wz, kind, joint);
    if (left)
        data.prm.trans.x = -data.prm.trans.x;
    if (wz->bns.flag & kLockInRange) {
        data.target_wz = wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : nullptr;
        data.target_unit = wz->bns.target ? wz->bns.target->think : nullptr;
    }
    data.bSE = true;
    // Of two guns, the left one always leads. So whoever runs on evenly is hit, and so is who turns back.
    const bool leads = data.type != BUL_MISSILE && (left || !(wz->act.held & kReqNoLead));
    GmkUserMakeBullet(joint, &data.prm, GmWzAimPoint(wz, leads ? data.spd : 0), data, wz);
}

// Every gun of the slot whose own burst isn't over yet. A gun with two muzzles uses them in turn.
void fire_round(_CTRL_WZ *wz, SLOT slot) {
    _WEAPON &weapon = weapon_in(wz, slot);
    const WZ_ARMS &arms = arms_in(wz, slot);
    const int round = weapon.burst_max - weapon.burst;
    for (int gun = 0; gun < arms.kinds; gun++) {
        const int kind = arms.kind[size_t(gun)], own = GmkWeapon(kind)->trigger.burst;
        if (arms.how == WZ_ARMS::kInTurn ? gun != weapon.turn : round >= own)
            continue;
        const bool two_muzzles = GmWzMuzzle(GmWzBody(wz), kind).twin != WZJ_NONE;
        // A single round changes sides with each press, those of a burst with each, and those of a long one
        // with every other.
        const int rounds = own == 1 ? weapon.burst_max : own > 2 ? 2 : 1;
        const bool other = weapon.bullet / rounds % 2;
        shoot(wz, kind, two_muzzles && arms.how != WZ_ARMS::kBothHands && other);
        if (two_muzzles && arms.how == WZ_ARMS::kBothHands)
            shoot(wz, kind, true);
    }
    GmWzSound(wz, GmkWeapon(weapon.kind)->trigger.sound);
    if (arms.how == WZ_ARMS::kInTurn) {
        weapon.turn = (weapon.turn + 1) % arms.kinds;
        choose_gun(wz, weapon, arms.kind[size_t(weapon.turn)]);
    }
    if (slot != kFix || weapon.type == kThrown) {
        GmWzKickLayer(wz);
        wz->act.linger = kLingerFrames;
    }
    if (slot == kSpecial)
        GmWzShake(wz, kShakeHard, 15);
}

void count_round(_CTRL_WZ *wz, _WEAPON &weapon) {
    const bool last = --weapon.burst == 0;
    weapon.wait =
        last ? int16_t(weapon.interval * (wz->status & kWzArmsBroken ? 3 : 2) / 2) : weapon.burst_wait;
    if (weapon.contcnt_max && ++weapon.contcnt >= weapon.contcnt_max)
        weapon.overheat = weapon.overheat_max;
    if (weapon.flag & kWeaponNoRounds || --weapon.bullet > 0)
        return;
    weapon.burst = 0;
    if (weapon.pack > 0)
        weapon.charge = weapon.charge_max;
    else
        GmWzEmptyWeapon(weapon);
}

// What a weapon does by itself: it cools and reloads. The AI's never run out of magazines.
void recover(_CTRL_WZ *wz, _WEAPON &weapon) {
    if (weapon.overheat > 0) {
        weapon.overheat--;
        weapon.contcnt = 0;
    } else if (weapon.contcnt > 0 && weapon.wait == 0 && weapon.burst == 0) {
        weapon.contcnt--;
    }
    if (weapon.wait > 0)
        weapon.wait--;
    if (weapon.charge > 0 && !(weapon.flag & kWeaponEmpty) && --weapon.charge == 0) {
        weapon.pack -= GmWzRules(wz).counts_magazines;
        weapon.bullet = weapon.bullet_max;
        if (wz->paxpad)
            GmWzSound(wz, SE_RELOAD);
    }
}

// ---- triggers ----

// Begin a burst, after the arm has come up. A gun that is still up from the last one fires at once.
void pull(_CTRL_WZ *wz, _WEAPON &weapon, int frames) {
    const int pattern = weapon.type == kThrown ? WZ_THROW : WZ_FIRE;
    if (pattern == WZ_THROW || wz->motion.layer != pattern) {
        GmWzRaiseLayer(wz, pattern, frames);
        GmWzSound(wz, SE_SERVO);
        weapon.wait = int16_t(frames + 1);
    }
    weapon.burst = weapon.burst_max;
    wz->act.linger = kLingerFrames;
}

} // namespace

bool GmWzWeaponReady(const _WEAPON &weapon) {
    return !(weapon.flag & kWeaponEmpty) && !weapon.charge && !weapon.overheat && !weapon.burst &&
           weapon.wait <= 1;
}

float GmWzWeaponReach(const _WEAPON &weapon) {
    return weapon.kind < 0 ? 0 : GmkWeapon(weapon.kind)->trigger.reach;
}

bool GmWzIsTethered(const _CTRL_WZ *wz) {
    return wz->effect_flag & (kWzEffWhipOut | kWzEffWhipReturns | kWzEffHammerOut | kWzEffHammerReturns);
}

void GmWzEmptyWeapon(_WEAPON &weapon) {
    weapon.flag |= kWeaponEmpty;
    weapon.bullet = weapon.pack = weapon.burst = 0;
    weapon.charge = weapon.charge_max;
}

void GmWzInitWeapons(_CTRL_WZ *wz) {
    for (const SLOT slot : {kFar, kFix, kSpecial})
        load(wz, slot);
    GmWzFootMissileDispOnOff(wz, false);
}

void GmWzFootMissileDispOnOff(_CTRL_WZ *wz, int on) {
    if (!GmWzHasFootMissiles(wz->wztype))
        return;
    wz->foot_missiles = on;
    GmWzShowPieces(wz);
    if (wz->special.kind != WP_YW2_MISSILE)
        return;
    if (on)
        load(wz, kSpecial);
    else
        GmWzEmptyWeapon(wz->special);
}

void GmChangeWeaponWz(_CTRL_WZ *wz) {
    wz->weapon_type = 1 - wz->weapon_type;
    const bool blade = wz->weapon_type == kBladeInHand;
    GmWzSetStatus(wz, kWzBladeInHand, blade);
    wz->effect_flag =
        (wz->effect_flag & ~(kWzEffSaberOn | kWzEffSaberOff)) | (blade ? kWzEffSaberOn : kWzEffSaberOff);
}

void GmWzHoldFire(_CTRL_WZ *wz) {
    for (const SLOT slot : {kFar, kFix, kSpecial})
        weapon_in(wz, slot).burst = 0;
    wz->act.linger = 0;
    if (wz->motion.layer != WZ_GUARD)
        GmWzDropLayer(wz);
}

void GmWzStartSpecial(_CTRL_WZ *wz) {
    pull(wz, wz->special, kSpecialFrames);
}

static void change_weapon(_CTRL_WZ *wz) {
    const bool saber = GmWzInfo[wz->wztype].melee == kMeleeSaber;
    WZ_ACTION &act = wz->act;
    if (act.change > 0 && --act.change == 0 && saber && wz->weapon_type == kBladeInHand)
        GmWzSound(wz, SE_BLADE_ON);
    // The pattern starts anew with the other weapon, which only a loop can do unseen.
    const bool loops = wz->status & (kWzStanding | kWzMoving) || wz->motion.legs == WZ_FLIGHT;
    if (loops && !act.change && !GmWzIsTethered(wz) && GmWzTakePress(wz, kReqChange)) {
        GmWzHoldFire(wz);
        GmWzDropLayer(wz);
        GmChangeWeaponWz(wz);
        GmWzPlay(wz, wz->motion.legs, wz->motion.rate);
        act.guard = 0; // a guard that is held is raised anew
        act.change = kChangeFrames;
        GmWzSound(wz, saber && wz->weapon_type == kGunInHand ? SE_BLADE_OFF : SE_CHANGE);
    }
    GmWzSetStatus(wz, kWzChanging, act.change > 0);
}

void GmWzPullTriggers(_CTRL_WZ *wz) {
    WZ_ACTION &act = wz->act;
    wz->effect_flag &= ~(kWzEffWhipBack | kWzEffHammerBack);
    change_weapon(wz);
    // The gun comes down. What is mounted elsewhere fires on.
    if (act.linger > 0 && !GmWzIsTethered(wz) && !(wz->status & kWzSpecial) && --act.linger == 0 &&
        wz->motion.layer != WZ_GUARD)
        GmWzDropLayer(wz);
    if (!(wz->status & kWzArmsFree) || wz->status & kWzGuarding || GmWzIsTethered(wz) ||
        (wz->status & kWzStepping && act.frames < kStepFires))
        return;

    _WEAPON &far = wz->far, &fix = wz->fix;
    const bool throws = fix.type == kThrown, arm_busy = far.burst || (throws && fix.burst);
    if (wz->weapon_type == kGunInHand && !act.change && !GmWzPressed(wz, kReqChange) && !arm_busy &&
        GmWzWeaponReady(far) && GmWzTakePress(wz, kReqAttack))
        pull(wz, far, far.type == kThrown ? kThrowFrame : kAimFrames);
    else if (throws && !arm_busy && GmWzWeaponReady(fix) && GmWzTakePress(wz, kReqFixed))
        pull(wz, fix, kThrowFrame);

    if (!throws && GmWzWeaponReady(fix) &&
        (GmWzTakePress(wz, kReqFixed) || (fix.contcnt_max && act.held & kReqFixed)))
        fix.burst = fix.burst_max;
}

void GmWzFire(_CTRL_WZ *wz) {
    bool fires = false;
    for (const SLOT slot : {kFar, kFix, kSpecial}) {
        _WEAPON &weapon = weapon_in(wz, slot);
        recover(wz, weapon);
        fires = fires || weapon.burst > 0 || (weapon.contcnt_max && weapon.wait > 0);
        if (weapon.burst > 0 && weapon.wait == 0) {
            fire_round(wz, slot);
            count_round(wz, weapon);
        }
    }
    GmWzSetStatus(wz, kWzFiring, fires);
}
