// The harm that a field unit does: with its bursts of fire, and when it crashes.
#include "prg/cmn/cik_number.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/fieldunit/think.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <optional>

namespace {

constexpr float kMissileReach = 2000; // it bursts about there

// The muzzle whose turn it is, in the unit's frame. Parts that have been shot to pieces have none.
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
        for (const FIELD_POINT &muzzle : std::span(kind.muzzle, part.attr & kObjDestroyed ? 0 : kind.muzzles))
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
    const std::optional<VECTOR> muzzle = next_muzzle(think);
    _MK_BUL_DATA shot;
    if (!muzzle || GmkSetBulletBaseData(&shot, weapon) < 0)
        return;
    think.shots++;
    giFollowLock(think);
    shot.prm.trans = *muzzle;
    const MATRIX world = giGetWorldMatrix(think.unit);
    const VECTOR from = GmPlace(world, *muzzle);
    VECTOR aim = think.aim_pos;
    if (weapon == WP_RUX_BOMB)
        aim = from + VECTOR{0, 1, 0, 0};
    else if (weapon == WP_YOZ_MORTAR)
        aim = lob(shot, from, aim).value_or(aim);
    else if (giGetUnitType(think.num).build == kBuildPlane && sceVu0Dot(aim - from, world[2]) < 0)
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
        return pos.y > giGetYGround(pos.x, pos.z); // off the map
    if (&first == &map) {
        giDamageObject(*map.object, think.side, dam);
    } else if (&first == &machine && dam) {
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

} // namespace

void giStartBurst(THINK &think, int inter, int first, int shots) {
    think.status |= kThinkFiring;
    think.bull = {inter, first, shots, shots};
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
    const std::optional<VECTOR> muzzle = next_muzzle(think);
    _MK_BUL_DATA shot;
    if (!muzzle || GmkSetBulletBaseData(&shot, weapon) < 0)
        return false;
    const VECTOR from = GmPlace(giGetWorldMatrix(think.unit), *muzzle);
    if (weapon == WP_YOZ_MORTAR)
        return lob(shot, from, think.aim_pos).has_value();
    if (shot.type == BUL_MISSILE && think.dist > kMissileReach)
        return false;
    return giIsLineFree(from, think.aim_pos, kObjTopples | kObjVorxTarget | kObjQuirTarget);
}

void giBlowUp(THINK &think, float rad, int dam) {
    constexpr float kSmallestFireball = 150;
    ISH_OBJECT &unit = *think.unit;
    giStopObjectWork(think);
    if (giGetUnitType(think.num).build != kBuildShip)
        think.step = kThinkAsleep;
    const ISH_BLAST blast = {unit.pos, rad, dam, 0, WP_NO_ATTACKER, 1, nullptr, &think};
    giMapSphereAtari(&blast);
    if (!(unit.attr & kObjDestroyed)) // Its fire would burn on where it was.
        GmkBreakFieldObject_ToNext(&unit);
    GmkMakeFireball(giGetObjectCenterPos(&unit), std::max(rad, kSmallestFireball));
    mkPlaySound(SE_BLAST, &unit, unit.pos);
}

void giDestroyUnitAir(THINK &think, const CRASH &crash) {
    constexpr float kFall = 0.4f, kSink = 0.06f; // how fast planes and ships gather speed
    constexpr float kDrag = 0.99f, kSpin = 4 * kOneDegree, kList = 0.05f * kOneDegree;
    ISH_OBJECT &unit = *think.unit;
    think.status |= kThinkCrashing;
    unit.effect |= kObjEffCrashing;
    giDelBurner(think);
    giDropLock(think);

    const bool ship = giGetUnitType(think.num).build == kBuildShip;
    const VECTOR from = unit.pos,
                 way = {think.vec.x * kDrag, think.vec.y + (ship ? kSink : kFall), think.vec.z * kDrag, 0};
    unit.pos += way;
    unit.ang.x = std::max(unit.ang.x - (ship ? kList : kSpin / 4), -kHalfTurn / 3);
    unit.ang.z = GmWrap(unit.ang.z + (ship ? kList : kSpin));
    if (giPlaneBullet(think, from, crash.contact))
        giBlowUp(think, crash.rad, crash.dam);
}
