// How a field unit finds what to attack, and keeps track of it.
#include "prg/gm/fieldunit/think.h"
#include "prg/gm/unit_work.h"

namespace {

constexpr float kNearestSeen = 64;

struct Quarry {
    uint32_t sort; // kThinkOnMachine, kThinkOnFieldUnit or kThinkOnObject
    decltype(THINK::lock_target) who;
    VECTOR pos;
};

bool is_alive(const THINK &think) {
    return giIsResident(think) && !(think.status & kThinkLost);
}
bool is_alive(const ISH_OBJECT &object) {
    return !(object.attr & (kObjDestroyed | kObjSpent));
}

Quarry quarry(_CTRL_WZ *wz) {
    return {kThinkOnMachine, {wz, nullptr, nullptr}, GmWzCentre(wz)};
}

// The kinds of target that are a unit's enemies; false if it looks for none.
bool giSetEnemyFlg(const THINK &think, int *obj_side, int *unit_side, uint32_t mask) {
    *obj_side = think.side == kQuirUnit ? kVorxObject : kQuirObject;
    *unit_side = think.side == kQuirUnit ? kVorxUnit : kQuirUnit;
    return !(mask & kAvoidMachines) && think.side != kCivilian;
}

// Call f(quarry) for all of the other side that `mask` allows, until it returns true: the target list in its
// order, then the machines.
template <class F> bool each_enemy(const THINK &think, uint32_t mask, F f) {
    int objects, side;
    if (!giSetEnemyFlg(think, &objects, &side, mask))
        return false;
    if (mask & (kSeekFieldUnits | kSeekObjects))
        for (_ISH_TARGET_INF *t = nullptr; (t = giGetTargetInf(t));) {
            const bool counts = t->think
                                    ? mask & kSeekFieldUnits && t->think->side == side && is_alive(*t->think)
                                    : mask & kSeekObjects && t->kind == objects && is_alive(*t->unit);
            if (counts && f(Quarry{t->think ? kThinkOnFieldUnit : kThinkOnObject,
                                   {nullptr, t->think, t->unit},
                                   giGetObjectCenterPos(t->unit)}))
                return true;
        }
    if (mask & kSeekMachines)
        for (_CTRL_WZ *wz : GmCtrlWzWork)
            if (GmWzIsAlive(wz) && giGetSideOf(*wz) == side && f(quarry(wz)))
                return true;
    return false;
}

bool lock(THINK &think, const Quarry &on) {
    giDropLock(think);
    think.status |= kThinkLocked | on.sort;
    think.lock_target = on.who;
    think.aim_pos = on.pos;
    think.dist = GmLength(on.pos - think.unit->pos);
    return true;
}

} // namespace

void giSetUnitSearchTiming(THINK &think, int time) {
    if (think.status & (kThinkLost | kThinkSearchDue | kThinkFiring))
        return;
    if (!(think.status & kThinkTimed)) { // Units search in different frames.
        think.status |= kThinkTimed;
        think.search_cnt = (think.id + time - 1) % time + 1;
    }
    if (--think.search_cnt <= 0) {
        think.status |= kThinkSearchDue;
        think.search_cnt = time;
    }
}

bool giSearchEnemy2D(THINK &think, float rad, float ang, uint32_t mask) {
    return each_enemy(think, mask, [&](const Quarry &q) {
        const VECTOR way = q.pos - think.unit->pos;
        return GmLengthXZ(way) <= rad && std::fabs(GmWrap(GmHeading(way) - think.unit->ang.y)) <= ang &&
               lock(think, q);
    });
}

bool giSearchEnemy3D(THINK &think, uint32_t mask) {
    MATRIX to_eye;
    sceVu0InversMatrix(to_eye, giGetWorldMatrix(&giGetLookout(think)));
    const auto [w, h, d] = kUnitTypes[think.num].sight;
    const auto locks_in_sight = [&](const Quarry &q) {
        const VECTOR p = GmPlace(to_eye, q.pos);
        return p.z >= kNearestSeen && p.z <= d && std::fabs(p.x) * d <= w * p.z &&
               std::fabs(p.y) * d <= h * p.z && lock(think, q);
    };
    // Map objects come first.
    return each_enemy(think, mask & (kAvoidMachines | kSeekObjects), locks_in_sight) ||
           each_enemy(think, mask & ~kSeekObjects, locks_in_sight);
}

bool giSearchEnemyCircle(THINK &think, float rad, uint32_t mask) {
    if (mask & kAvoidMachines)
        for (const _CTRL_WZ *wz : GmCtrlWzWork)
            if (wz && !GmWzIsGone(wz) && GmLengthXZ(wz->wzparam.trans - think.unit->pos) <= rad)
                giGoRound(think, *wz);
    return giSearchEnemy2D(think, rad, kHalfTurn, mask);
}

bool giSearchNearestEnemy(THINK &think, float rad, uint32_t mask) {
    bool found = false;
    each_enemy(think, mask, [&](const Quarry &q) {
        if (const float distance = GmLengthXZ(q.pos - think.unit->pos); distance <= rad) {
            rad = distance;
            found = lock(think, q);
        }
        return false;
    });
    return found;
}

void giLockOn(THINK &think, _CTRL_WZ *wz) {
    lock(think, quarry(wz));
}

void giDropLock(THINK &think) {
    think.status &= ~(kThinkLockBits | kThinkArrived);
    think.lock_target = {};
}

void giLeakEnemyInfo(const THINK &think, int type, float dist) {
    if (!(think.status & kThinkLocked))
        return;
    for (THINK &other : ish_map.units)
        if (other.num == type && is_alive(other) && !(other.status & kThinkLocked) &&
            GmLengthXZ(other.unit->pos - think.aim_pos) <= dist)
            lock(other, {think.status & kThinkLockBits, think.lock_target, think.aim_pos});
}

float giFollowLock(THINK &think) {
    if (!(think.status & kThinkLocked))
        return 0;
    const auto &[wz, other, object] = think.lock_target;
    if (!(wz ? GmWzIsAlive(wz) : other ? is_alive(*other) : object && is_alive(*object))) {
        giDropLock(think);
        return 0;
    }
    think.aim_pos = wz ? GmWzCentre(wz) : giGetObjectCenterPos(object);
    think.dist = GmLength(think.aim_pos - think.unit->pos);
    return wz ? wz->coll_height : giGetObjectRadius(object);
}
