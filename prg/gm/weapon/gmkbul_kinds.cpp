// How the five kinds of bullet fly, and what they do to the things that they meet.
#include "prg/gm/weapon/gmkbul.h"
#include "prg/gm/weapon/gmkhit.h"
#include <algorithm>

namespace {

void fly(_MK_BUL_OBJ &obj, const VECTOR &dir) {
    obj.lastpos = obj.prm.trans;
    obj.prm.trans = obj.prm.trans + dir * obj.buldat.spd;
}

void spread(_MK_BUL_OBJ &obj) {
    VECTOR ang = mkAnglesOf(obj.dir);
    for (float *angle : {&ang.x, &ang.y})
        *angle = mkWrapAngle(*angle + obj.buldat.randval * ((rand() & 511) - 256) * kMkPi / 512);
    obj.dir = mkHeadingOf(ang);
}

// Counts the frames out of view. False for a bullet that strikes nothing: nobody's, or one that has expired.
bool can_strike(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail) {
    if (mkBulOutOfCamera(obj) && --obj.lmtfrm <= 0) {
        obj.flg |= kBulEnded | kBulExpired;
        mkEffTrail_Finish(trail);
        return false;
    }
    return bool(obj.user);
}

constexpr float kBehind = 1; // from where a test goes on that something has let through

// What a machine would tread down doesn't stop a shot: it falls. No gun's sight takes notice of it.
MK_CONTACT find_contact(const _MK_BUL_OBJ &obj, const VECTOR &from, const VECTOR &to, uint32_t attr) {
    const VECTOR way = GmUnit(to - from) * kBehind;
    MK_CONTACT contact = mkFindContact(from, to, obj.user, attr);
    while (contact.topples()) {
        mkDamageMap(contact, obj.power());
        if (GmLength(to - contact.cp) <= kBehind)
            return {};
        contact = mkFindContact(contact.cp + way, to, obj.user, attr);
    }
    return contact;
}

MK_CONTACT test_step(const _MK_BUL_OBJ &obj, const VECTOR &from) {
    return find_contact(obj, from, obj.prm.trans, obj.buldat.attr);
}

// The same for what passes through water: the step goes on behind a surface, where somebody may be wading.
// Only the first surface of its flight is splashed.
MK_CONTACT test_step_through_water(_MK_BUL_OBJ &obj, void (*splash)(const _MK_BUL_OBJ &, const VECTOR &at)) {
    const VECTOR way = GmUnit(obj.prm.trans - obj.lastpos) * kBehind;
    MK_CONTACT contact = test_step(obj, obj.lastpos);
    while (contact.on_water()) {
        if (!(obj.flg & kBulSplashed))
            splash(obj, contact.cp);
        obj.flg |= kBulSplashed;
        if (GmLength(obj.prm.trans - contact.cp) <= kBehind)
            return {};
        contact = test_step(obj, contact.cp + way);
    }
    return contact;
}

// A charged shot strikes with a flash of its own, unless it is caught.
void end_on(_MK_BUL_OBJ &obj, const MK_CONTACT &contact, const VECTOR &dir) {
    const bool caught = contact.wz() && contact.wz()->status & kWzGuarding;
    if (obj.buldat.bCharged && !caught)
        GmkMakeBulletHit(contact.what == kStruckNothing ? obj.prm.trans : contact.cp, dir);
    obj.flg |= kBulEnded;
    obj.hit_stat = mkHitRecord(contact, obj.power(), dir);
}

// ---- rounds ----

MK_HIT_KIND round_hit_kind(const MK_CONTACT &contact) {
    if (contact.what == kStruckGround)
        return mkGroundHitKind(contact.cp) == kHitWater ? kHitWater : kHitGround;
    return contact.wz() ? kHitUnit : contact.on_water() ? kHitWater : kHitSolid;
}

void mkBulMachineGun_Main(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *) {
    fly(obj, obj.dir);
}

void show_round_hit(const _MK_BUL_OBJ &obj, const VECTOR &at, const VECTOR &nml, MK_HIT_KIND kind,
                    ISH_OBJECT *markable) {
    GmkMakeMachineGunHit(at, nml, kind, markable, obj.buldat.look->bDullHit);
    mkPlaySound(kind == kHitWater ? SE_SPLASH : SE_ROUND_HIT, nullptr, at);
}

// Below a water surface, only its hit on a unit is seen and heard.
void mkBulMachineGun_HitCheck(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail) {
    if (!can_strike(obj, trail))
        return;
    const MK_CONTACT contact = test_step_through_water(obj, [](const _MK_BUL_OBJ &round, const VECTOR &at) {
        show_round_hit(round, at, {0, -1, 0}, kHitWater, nullptr);
    });
    if (contact.what == kStruckNothing)
        return;
    if (contact.wz() || !(obj.flg & kBulSplashed))
        show_round_hit(obj, contact.cp, contact.vh, round_hit_kind(contact), contact.markable());
    mkDamageMap(contact, obj.power());
    end_on(obj, contact, obj.prm.trans - obj.lastpos);
    mkEffTrail_Finish(trail);
}

void mkBulValcan_Main(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail) {
    if (obj.length >= obj.buldat.lmtlen || (obj.flg & kBulEnded)) {
        obj.flg |= kBulEnded;
        mkEffTrail_Finish(trail);
        return;
    }
    fly(obj, obj.dir);
    obj.length += obj.buldat.spd;
}

void mkBulValcan_HitCheck(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *) {
    if (!obj.user)
        return;
    const MK_CONTACT contact = test_step(obj, obj.lastpos);
    if (contact.what == kStruckNothing)
        return;
    const MK_HIT_KIND kind = round_hit_kind(contact);
    const _MK_EFF_SPARK streaks{.num = 16,
                                .col = kHitSparks,
                                .spd_scl = 0.2,
                                .sub_alpha = 60,
                                .maxlen = obj.buldat.look->nm_maxlen,
                                .minlen = 0};
    GmkMakeValcanHit(contact.cp, obj.prm.rotate, streaks, kind);
    if (kind != kHitWater)
        mkPlaySound(SE_ROUND_HIT, nullptr, contact.cp);
    mkDamageMap(contact, obj.power());
    end_on(obj, contact, obj.prm.trans - obj.lastpos);
}

// ---- shells and missiles ----

void explode(const _MK_BUL_OBJ &obj, const VECTOR &pos, MK_HIT_KIND kind, int sound, const VECTOR &nml = {}) {
    const _MK_BUL_DATA &data = obj.buldat;
    const float size = data.type == BUL_MISSILE ? data.inflen_hit : data.sclhit;
    if (kind != kHitNone)
        GmkMakeMslBazHit(pos, data.look->expscl, kind, size, nml);
    mkPlaySound(sound, nullptr, pos);
}

void show_impact(const _MK_BUL_OBJ &obj, const MK_CONTACT &contact) {
    const bool cannon = obj.buldat.look->bCannon, splashed = obj.flg & kBulSplashed;
    const VECTOR &at = contact.cp;
    if (contact.what == kStruckUnit) {
        explode(obj, at, cannon ? kHitCannon : kHitUnit, cannon ? SE_SLAM : SE_BLAST_BODY, contact.vh);
    } else if (contact.what == kStruckMap && splashed) {
        return;
    } else if (cannon) {
        explode(obj, at, kHitNone, SE_SLAM);
    } else if (const MK_HIT_KIND kind = contact.what == kStruckMap ? kHitSolid : mkGroundHitKind(at);
               kind != kHitWater) {
        explode(obj, at, kind, SE_BLAST);
    } else if (obj.buldat.type == BUL_MISSILE) {
        explode(obj, at, kHitNone, SE_BLAST);
    } else if (!splashed) {
        explode(obj, at, kHitWater, SE_BIG_SPLASH);
    }
}

// A shell or a missile bursts on what it strikes, when its time is up, or as soon as its blast would reach
// something. A unit that is struck takes the blast too, unless it is of the shooter's side.
void mkBulBazooka_HitCheck(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail) {
    if (!can_strike(obj, trail))
        return;
    _MK_BUL_DATA &data = obj.buldat;
    const VECTOR &pos = obj.prm.trans;
    const MK_CONTACT contact = test_step_through_water(obj, [](const _MK_BUL_OBJ &shell, const VECTOR &at) {
        explode(shell, at, kHitWater, SE_BIG_SPLASH);
    });
    data.timer--;

    bool burst = false;
    if (contact.what != kStruckNothing) {
        show_impact(obj, contact);
        mkDamageMap(contact, obj.power());
        burst = true;
    } else if (data.timer <= 0) {
        explode(obj, pos, kHitSolid, SE_BLAST);
        burst = true;
    }

    // KEPT: the blast lies round the end of the step, which may be behind what was struck.
    if (!data.look->bCannon && (burst || obj.frm >= data.noinf)) {
        const bool reached = mkBlast(pos, burst ? data.inflen_hit : data.inflen, obj.power(), kSparesMap);
        if (reached && !burst && !(data.attr & kBulNoProximity)) {
            explode(obj, pos, kHitSolid, SE_BLAST_BODY);
            burst = true;
        }
    }
    if (burst) {
        end_on(obj, contact, pos - obj.lastpos);
        mkEffTrail_Finish(trail);
    }
}

void mkBulBazooka_Main(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *) {
    if (obj.flg & kBulEnded)
        return;
    fly(obj, obj.dir);
    obj.buldat.grav += obj.buldat.grav_accl;
    obj.prm.trans.y += obj.buldat.grav;
}

void leave_tube(_MK_BUL_OBJ &obj) {
    if (obj.mzlcrd && obj.buldat.shtdir.w != 0)
        obj.dir = mkDirection(obj.prm.trans, mkPointIn(obj.mzlcrd, obj.buldat.shtdir));
}

// A missile flies straight at first. Then it steers for `onhmg` frames, and further until it has passed its
// target.
bool mkBulMissile_HomingCheck(const _MK_BUL_OBJ &obj) {
    if (obj.frm <= obj.buldat.offhmg)
        return false;
    if (obj.frm <= obj.buldat.offhmg + obj.buldat.onhmg)
        return true;
    const VECTOR way = obj.target - obj.prm.trans, heading = mkHeadingOf(obj.prm.rotate);
    return way.x * heading.x + way.z * heading.z >= 0;
}

void mkBulMissile_Homing(_MK_BUL_OBJ &obj) {
    const auto turn = [](float &angle, float wanted, float rate) {
        const float left = mkWrapAngle(wanted - angle);
        angle = std::fabs(left) <= rate ? wanted : mkWrapAngle(angle + std::copysign(rate, left));
    };
    const VECTOR wanted = mkAnglesOf(obj.target - obj.prm.trans);
    turn(obj.prm.rotate.y, wanted.y, obj.buldat.hmgY);
    turn(obj.prm.rotate.x, wanted.x, obj.buldat.hmgX);
}

void mkBulMissile_Main(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *) {
    if (obj.flg & kBulEnded)
        return;
    _MK_BUL_DATA &data = obj.buldat;
    fly(obj, mkHeadingOf(obj.prm.rotate));
    data.spd = std::clamp(data.spd + data.accel, data.minspd, data.maxspd);

    // A target that is lost leaves the last point that it had.
    if (data.target_wz && !(data.target_wz->status & kWzDead))
        obj.target = data.target_wz->wzparam.trans;
    if (data.target_unit && !(data.target_unit->status & kThinkDestroyed))
        giGetThinkCenterPos(obj.target, data.target_unit, data.target_unit_parts);
    if (data.kind < WP_FIELD_UNITS && mkBulMissile_HomingCheck(obj))
        mkBulMissile_Homing(obj);
}

// ---- beams ----
//
// A beam's place is its tail. It grows out of the muzzle, travels as a bar, and when it has struck, its tail
// runs on into its head.

void mkBulBeamRifle_Main(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail) {
    const _MK_BUL_DATA &data = obj.buldat;
    _MK_EFF_OBJ *flash = mkEffFindObject2(obj.mzl_idx);
    if (data.bMega) {
        if (obj.user.unit && (obj.user.unit->status & kThinkDestroyed)) {
            mkEffDeleteObject3(obj.user.unit);
            obj.flg |= kBulRemove;
            return;
        }
        const bool gathers = flash && mkEffBeamRifleMzl_Gathers(flash);
        GmkEffSetDispState(trail, !gathers);
        if (gathers)
            return;
    }

    float &shown = mkEffWork<_MK_EFF_TRAIL_SYS>(trail).len;
    if (obj.flg & (kBulEnded | kBulFullLength)) {
        fly(obj, obj.dir);
        if (obj.flg & kBulEnded)
            shown -= data.spd;
    } else {
        obj.prm.trans = mkPointIn(obj.mzlcrd, obj.mzlpos);
        obj.dir = mkDirection(obj.prm.trans, obj.target);
        obj.prm.rotate = mkAnglesOf(obj.dir);
        obj.length += data.spd;
        shown = std::min(obj.length, data.length);
        if (obj.length >= data.length)
            obj.flg |= kBulFullLength;
    }
    paxCrdSetYXZ(&obj.crd);

    if (obj.lmtfrm <= 0 || !giIsOnMap(obj.prm.trans))
        obj.flg |= kBulEnded;
    if (obj.flg & kBulEnded)
        mkEffTrail_Finish(trail);
    if (flash)
        mkEffBeamRifleMzl_Aim(flash, obj.prm.rotate);
}

// The whole length of a beam is tested. Below a water surface it passes map objects too.
void mkBulBeamRifle_HitCheck(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *) {
    if (obj.length == 0)
        return;
    if (mkBulOutOfCamera(obj))
        obj.lmtfrm--;
    if (!obj.user)
        return;
    const bool splashed = obj.flg & kBulSplashed;
    const VECTOR beam = obj.dir * obj.length;
    const MK_CONTACT contact =
        find_contact(obj, obj.prm.trans, obj.prm.trans + beam, splashed ? uint32_t{kBulNoMap} : 0);
    if (contact.what == kStruckNothing)
        return;

    MK_HIT_KIND kind = contact.on_water() ? kHitWater : kHitSolid;
    if (contact.wz())
        kind = contact.wz()->status & kWzGuarding ? kHitGuard : kHitUnit;
    else if (contact.what == kStruckGround)
        kind = std::max(mkGroundHitKind(contact.cp), kHitSolid);
    if (contact.wz() || !splashed) {
        GmkMakeBmrHit(contact.cp, contact.vh, kind, contact.markable(), obj.user.sensor_id());
        mkPlaySound(kind == kHitWater ? SE_BIG_SPLASH : SE_BLAST_BODY, nullptr, contact.cp);
    }
    if (contact.on_water()) {
        obj.flg |= kBulSplashed;
        return;
    }
    mkDamageMap(contact, obj.power());
    end_on(obj, contact, beam);
}

} // namespace

// clang-format off
const _MK_BUL_KIND gmk_bul_func_tbl[5] = {
    {EFF_BEAM_RIFLE,  nullptr,    mkBulBeamRifle_Main,  mkBulBeamRifle_HitCheck},
    {EFF_VALCAN,      spread,     mkBulValcan_Main,     mkBulValcan_HitCheck},
    {EFF_BAZOOKA,     nullptr,    mkBulBazooka_Main,    mkBulBazooka_HitCheck},
    {EFF_MACHINE_GUN, spread,     mkBulMachineGun_Main, mkBulMachineGun_HitCheck},
    {EFF_MISSILE,     leave_tube, mkBulMissile_Main,    mkBulBazooka_HitCheck},
};
// clang-format on
