// The harm that a field unit does: with its bursts of fire, and when it crashes.
#include "prg/cmn/cik_number.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/fieldunit/think.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <cstdlib>
#include <optional>

namespace {

constexpr float kMissileReach = 2000; // it bursts about there
constexpr float kOnTarget = 10 * kOneDegree;
// Turns in a frame.
constexpr float kTraverse = 3 * kOneDegree, kElevate = 1.5f * kOneDegree;
constexpr float kSweep = 0.5f * kOneDegree; // of a battery that looks for a target

// The way from a part to its unit's target, in the frame of what the part turns on.
VECTOR way_to_target(const ISH_OBJECT &part) {
    MATRIX to_parent;
    sceVu0InversMatrix(to_parent, giGetWorldMatrix(part.parent));
    return GmPlace(to_parent, part.think->aim_pos) - part.pos;
}

// Whether a part's turret, if it is in one, points at the target.
bool bears(const ISH_OBJECT &part) {
    for (const ISH_OBJECT *turret = &part; turret->parent; turret = turret->parent)
        if (giGetKind(*turret).mount.traverse > 0)
            return std::fabs(GmWrap(GmHeading(way_to_target(*turret)) - turret->ang.y)) < kOnTarget;
    return true;
}

void traverse(ISH_OBJECT &turret, float heading) {
    const FIELD_MOUNT &mount = giGetKind(turret).mount;
    const float now = GmWrap(turret.ang.y - mount.rest), wanted = GmWrap(heading - mount.rest);
    // One that can't turn all round has to take the way by its rest.
    const float by = mount.traverse >= kHalfTurn ? GmWrap(wanted - now)
                                                 : std::clamp(wanted, -mount.traverse, mount.traverse) - now;
    turret.ang.y = GmWrap(turret.ang.y + std::clamp(by, -kTraverse, kTraverse));
}

void elevate(ISH_OBJECT &barrel, float pitch) {
    const float most = giGetKind(barrel).mount.elevation;
    barrel.ang.x += std::clamp(std::clamp(pitch, -most, most) - barrel.ang.x, -kElevate, kElevate);
}

// The muzzle whose turn it is, in the unit's frame. Parts that have been shot to pieces have none, nor have
// turrets that point elsewhere.
std::optional<VECTOR> next_muzzle(const THINK &think) {
    constexpr int kMostMuzzles = 32;
    VECTOR muzzles[kMostMuzzles];
    int count = 0;
    bool armed = false;
    MATRIX own;
    sceVu0UnitMatrix(own);
    giEachPart(*think.unit, own, [&](const ISH_OBJECT &part, const MATRIX &m) {
        const FIELD_KIND &kind = giGetKind(part);
        armed |= kind.muzzles > 0;
        if (part.attr & kObjDestroyed || !bears(part))
            return;
        for (const FIELD_POINT &muzzle : std::span(kind.muzzle, kind.muzzles))
            if (count < kMostMuzzles)
                muzzles[count++] = GmPlace(m, giPoint(muzzle));
    });
    if (count)
        return muzzles[think.shots % count];
    return armed ? std::nullopt : std::optional(VECTOR{0, 0, 0, 1});
}

// The point to aim a lobbed shell at, so that it comes down on the target after the longest flight there is.
std::optional<VECTOR> lob(const _MK_BUL_DATA &shell, const VECTOR &from, const VECTOR &target) {
    constexpr int kLongestFlight = 150;
    for (float frames = kLongestFlight; frames > 0; frames--) {
        const VECTOR aim =
            target - VECTOR{0, (shell.grav + shell.grav_accl * (frames + 1) / 2) * frames, 0, 0};
        if (GmLength(aim - from) <= shell.spd * frames)
            return aim;
    }
    return {};
}

// A salvo brackets a machine: its shells go to where that is, to where it will be if it runs on, and between.
VECTOR bracket(const THINK &think, const _MK_BUL_DATA &shell, const VECTOR &from) {
    constexpr int kSalvo = 3;
    const _CTRL_WZ *const wz = think.lock_target.wz;
    if (!wz)
        return think.aim_pos;
    const float flight = GmLength(think.aim_pos - from) / shell.spd;
    const float ahead = float(think.shots % kSalvo) / (kSalvo - 1);
    return think.aim_pos + GmLevel(wz->diff_vct) * (flight * ahead);
}

int sound_of(const _MK_BUL_DATA &shot) {
    switch (shot.type) {
    case BUL_VALCAN:
        return SE_VULCAN;
    case BUL_MACHINE_GUN:
        return SE_GUN;
    case BUL_MISSILE:
        return SE_MISSILE;
    case BUL_BAZOOKA:
        return shot.spd > 0 ? SE_CANNON : SE_THROW;
    default:
        return shot.bMega ? -1 : SE_BEAM; // A mega beam sounds by itself when it has gathered.
    }
}

void fire(THINK &think, WEAPON_ID weapon) {
    giFollowLock(think);
    const std::optional<VECTOR> muzzle = next_muzzle(think);
    _MK_BUL_DATA shot;
    if (!muzzle || GmkSetBulletBaseData(&shot, weapon) < 0)
        return;
    think.shots++;
    shot.prm.trans = *muzzle;
    const MATRIX world = giGetWorldMatrix(think.unit);
    const VECTOR from = GmPlace(world, *muzzle);
    VECTOR aim = think.aim_pos;
    if (weapon == WP_RUX_BOMB)
        aim = from + VECTOR{0, 1, 0, 0};
    else if (shot.bLobbed)
        aim = lob(shot, from, aim).value_or(aim);
    else if (weapon == WP_VOK_SHELL)
        aim = bracket(think, shot, from);
    else if (kUnitTypes[think.num].build == kBuildPlane && sceVu0Dot(aim - from, world[2]) < 0)
        aim = from + world[2] * think.dist; // It has flown past.
    GmkUserMakeBullet(&think.crd, &shot.prm, aim, shot, &think);
    if (const int sound = sound_of(shot); sound >= 0)
        mkPlaySound(sound, think.unit, think.unit->pos);
}

// Whether its fall from `from` to where it is now has met anything. That takes the damage, and the unit is
// put there.
bool giPlaneBullet(THINK &think, const VECTOR &from, int dam) {
    VECTOR &pos = think.unit->pos;
    ISH_SENSOR ground = {.line = {from, pos}, .id = kByFieldUnit + uint32_t(think.id)};
    ISH_SENSOR map = ground, machine = ground;
    giGroundLineAtari(&ground);
    giMapLineAtariMain(&map, kObjNoObstacle, true);
    giWzLineAtari(&machine);
    const ISH_SENSOR &first =
        *std::min({&ground, &map, &machine}, [](auto a, auto b) { return a->dis < b->dis; });
    if (first.dis == kNoHit)
        return false;
    if (&first == &map) {
        giDamageObject(*map.object, think.side, dam);
    } else if (&first == &machine) {
        _MK_BUL_HIT_STATUS hit = {};
        hit.wz = GmCtrlWzWork[machine.id];
        hit.wz_obj_no = int(machine.user);
        hit.pow = hit.pow_accm = dam;
        hit.dir = pos - from;
        hit.bul_kind = WP_NO_ATTACKER;
        GmkMakeHitBulletStatus(hit);
    }
    pos = first.cp;
    return true;
}

void blast_from(THINK &think, const EXPLOSION &explosion) {
    const ISH_BLAST blast = {think.unit->pos, explosion.rad, explosion.dam, 0, WP_NO_ATTACKER, 1,
                             nullptr,         &think};
    giMapSphereAtari(&blast);
}

// Where a ship's wreck lies on a slope, so that no side of it hangs in the air.
float lowest_ground_under(const ISH_OBJECT &ship) {
    float lowest = giGetYGround(ship.pos.x, ship.pos.z);
    for (int side = 0; side < 8; side++) {
        const VECTOR at = ship.pos + GmFacing(float(side) * kHalfTurn / 4) * (ship.size / 2);
        lowest = std::max(lowest, giGetYGround(at.x, at.z));
    }
    return lowest;
}

} // namespace

const ISH_OBJECT &giGetLookout(const THINK &think) {
    for (const ISH_OBJECT *part = think.unit->child; part; part = part->sibling)
        if (giGetKind(*part).mount.traverse > 0)
            return *part;
    return *think.unit;
}

bool giTrainGuns(THINK &think) {
    if (GmkIsFiringMegaBeam(think))
        return false;
    const UNIT_TYPE &type = kUnitTypes[think.num];
    const bool locked = think.status & kThinkLocked;
    bool has_turret = false, one_bears = false;
    for (ISH_OBJECT *part = think.unit; (part = giTraceChildUnit(part, think.unit));) {
        const FIELD_MOUNT &mount = giGetKind(*part).mount;
        if (mount.elevation > 0)
            elevate(*part, locked ? -GmPitch(way_to_target(*part)) : 0);
        if (mount.traverse > 0) {
            const float idle = type.unit_class == kClassBattery ? part->ang.y + kSweep : mount.rest;
            traverse(*part, locked ? GmHeading(way_to_target(*part)) : idle);
            has_turret = true;
            one_bears |= locked && bears(*part);
        }
    }
    if (has_turret || !locked)
        return one_bears;
    const float aside = GmWrap(GmHeading(think.aim_pos - think.unit->pos) - think.unit->ang.y);
    return type.build == kBuildRotor || type.build == kBuildShip || std::fabs(aside) < kOnTarget;
}

void giStartBurst(THINK &think, const BURST &burst) {
    think.status |= kThinkFiring;
    think.bull = {burst.inter, burst.first, burst.shots, burst.shots};
}

void giSetUnitDefAttack(THINK &think, WEAPON_ID weapon) {
    if (!(think.status & kThinkFiring) || think.status & kThinkLost || !(GmStageFlg & STG_BATTLE))
        return;
    auto &bull = think.bull;
    if (bull.inter_cnt > 0) {
        bull.inter_cnt--;
    } else if (bull.bull_cnt > 0) {
        fire(think, weapon);
        bull.inter_cnt = bull.inter;
        bull.bull_cnt--;
    } else {
        think.status &= ~kThinkFiring;
    }
}

bool giCanReach(const THINK &think, WEAPON_ID weapon) {
    _MK_BUL_DATA shot;
    if (GmkSetBulletBaseData(&shot, weapon) < 0)
        return false;
    // A turret that is still turning has no muzzle on the target's side yet.
    const std::optional<VECTOR> muzzle = next_muzzle(think);
    const VECTOR from =
        muzzle ? GmPlace(giGetWorldMatrix(think.unit), *muzzle) : giGetWorldMatrix(&giGetLookout(think))[3];
    if (shot.bLobbed)
        return lob(shot, from, think.aim_pos).has_value();
    if (shot.type == BUL_MISSILE && think.dist > kMissileReach)
        return false;
    return giIsLineFree(from, think.aim_pos, kObjTopples | kObjVorxTarget | kObjQuirTarget);
}

void giBlowUp(THINK &think, const EXPLOSION &explosion) {
    constexpr float kSmallestFireball = 150;
    ISH_OBJECT &unit = *think.unit;
    giStopObjectWork(think);
    if (!giIsShip(think))
        think.step = kThinkAsleep;
    else
        GmkMakePressureWave(unit.pos, unit.size);
    blast_from(think, explosion);
    GmkBreakFieldObject_ToNext(&unit); // Else smoke would rise where an aircraft has gone.
    GmkMakeFireball(giGetObjectCenterPos(&unit), std::max(explosion.rad, kSmallestFireball));
    mkPlaySound(SE_BLAST, &unit, unit.pos);
}

void giDestroyUnitAir(THINK &think, const CRASH &crash) {
    constexpr float kFall = 0.4f, kSink = 0.06f; // how fast planes and ships gather speed
    constexpr float kDrag = 0.99f, kSpin = 4 * kOneDegree, kList = 0.05f * kOneDegree;
    constexpr float kTouches = 1;
    constexpr int kFramesBetweenBursts = 8; // of a ship, on average
    constexpr float kBurst = 300;
    ISH_OBJECT &unit = *think.unit;
    think.status |= kThinkCrashing;
    unit.effect |= kObjEffCrashing;
    giDelBurner(think);
    giDropLock(think);

    const bool ship = giIsShip(think);
    const VECTOR from = unit.pos,
                 way = {think.vec.x * kDrag, think.vec.y + (ship ? kSink : kFall), think.vec.z * kDrag, 0};
    unit.pos += way;
    unit.ang.x = std::max(unit.ang.x - (ship ? kList : kSpin / 4), -kHalfTurn / 3);
    unit.ang.z = GmWrap(unit.ang.z + (ship ? kList : kSpin));
    if (ship && std::rand() % kFramesBetweenBursts == 0)
        GmkMakeFireball(giGetHullPoint(think), kBurst);
    const bool met = crash.contact && giPlaneBullet(think, from, crash.contact);
    const float ground = giGetYGround(unit.pos.x, unit.pos.z);
    if (met && ship) { // No machine holds its wreck up.
        ISH_SENSOR below = {
            .line = {unit.pos - VECTOR{0, kTouches, 0, 0}, {unit.pos.x, ground, unit.pos.z, 1}}};
        unit.pos.y = giMapLineAtariMain(&below, kObjNoObstacle, false) ? below.cp.y : ground;
    }
    if (unit.pos.y > ground - kTouches) {
        unit.pos.y = ship ? lowest_ground_under(unit) : ground;
        blast_from(think, crash.on_ground);
    } else if (!met) {
        return;
    }
    giBlowUp(think, crash.on_contact);
}

void giFlyOnBroken(THINK &think, const CRASH &crash) {
    think.status |= kThinkCrashing;
    const VECTOR from = think.unit->pos;
    giCalcUnitAngAir(think);
    const VECTOR to = think.unit->pos;
    if (giPlaneBullet(think, from, crash.contact))
        blast_from(think, crash.on_contact);
    think.unit->pos = to;
}
