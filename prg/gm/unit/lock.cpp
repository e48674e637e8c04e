// What a unit sees, what it is locked on, and where its guns point.
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include <vector>

namespace {

constexpr float kLockReach = 10000;
constexpr float kLockAllRound = 5000;        // this near, a target needn't be in view
constexpr float kInView = 35 * kOneDegree;   // from the view's middle
constexpr float kLockCone = 60 * kOneDegree; // from the heading: the guns can follow it
constexpr int kUnseenFrames = 60, kReleaseFrames = 15;
constexpr int kLookEvery = 3;   // frames between two looks at the target
constexpr int kSeriesEnds = 45; // frames after a press in which another one goes on to a further target

// A unit, or else a target of the field.
struct TARGET {
    _CTRL_WZ *wz = nullptr;
    _ISH_TARGET_INF *field = nullptr;

    const void *identity() const { return wz ? static_cast<const void *>(wz) : field; }
};

TARGET locked(const _CTRL_WZ *wz) {
    return {wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : nullptr, wz->bns.target};
}

// The list renews an entry only for those who walk it, so this asks what stands behind the entry.
bool is_there(const TARGET &target) {
    if (!target.field)
        return GmWzIsAlive(target.wz);
    if (const _ISH_THINKOBJ *think = target.field->think)
        return giIsResident(*think) && !(think->status & kThinkLost);
    return !(target.field->unit->attr & kObjDestroyed);
}

// The player sees what he has done.
bool is_falling(const TARGET &target) {
    constexpr int kWatches = 60; // frames
    return target.wz && target.wz->status & kWzDead && !(target.wz->status & (kWzStopped | kWzDestroyed)) &&
           target.wz->act.frames < kWatches;
}

VECTOR middle(const TARGET &target) {
    return target.wz ? GmWzCentre(target.wz) : giGetObjectCenterPos(target.field->unit);
}

VECTOR eye(const _CTRL_WZ *wz) {
    return GmWzCentre(wz) - VECTOR{0, wz->coll_height * 0.6f, 0, 0};
}

bool sees(const _CTRL_WZ *wz, const TARGET &target) {
    const VECTOR from = eye(wz);
    if (target.wz)
        return giIsLineFree(from, eye(target.wz), kObjNoObstacle);
    // A building doesn't hide itself.
    ISH_SENSOR ground = {{from, middle(target)}}, map = ground;
    return !giGroundLineAtari(&ground) && (!giMapLineAtariMain(&map, kObjNoObstacle, false) ||
                                           giGetTopObject(map.object) == giGetTopObject(target.field->unit));
}

bool guns_reach(const _CTRL_WZ *wz, const VECTOR &point) {
    const VECTOR way = point - GmWzCentre(wz);
    return GmLength(way) <= wz->bns_range &&
           std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(way))) <= kLockCone;
}

void lock_on(_CTRL_WZ *wz, const TARGET &target) {
    WZ_LOCK &bns = wz->bns;
    bns.flag |= kLockedOn;
    bns.lockno_wz = target.wz ? target.wz->workno : -1;
    bns.target = target.field;
    bns.unseen = 0;
    wz->act.about = 0;
}

// ---- the player's choice ----

struct CANDIDATE {
    TARGET target;
    float rank; // the lower, the sooner
};

// What is in view comes first, from the middle outwards and units before the field's targets; then what is
// near.
std::vector<CANDIDATE> candidates(const _CTRL_WZ *wz) {
    const _CTRL_CAMERA *cam = GmCtrlCameraWork;
    const VECTOR view = GmFacing(cam ? cam->course : GmWzHeading(wz), wz->aim_pitch);
    std::vector<CANDIDATE> all;
    const auto consider = [&](const TARGET &target) {
        if (!is_there(target))
            return;
        const VECTOR way = middle(target) - eye(wz);
        const float distance = GmLength(way), far = distance / kLockReach;
        const float angle = std::acos(std::clamp(sceVu0Dot(GmUnit(way), view), -1.f, 1.f)) / kInView;
        const float weight = target.wz ? 0.5f : 1;
        if (angle <= 1 && far <= 1)
            all.push_back({target, (angle + far) * weight});
        else if (distance <= kLockAllRound)
            all.push_back({target, 2 + far * weight});
    };
    for (_CTRL_WZ *other : GmCtrlWzWork)
        if (other && other->belong != wz->belong)
            consider({other});
    for (_ISH_TARGET_INF *entry = giGetTargetInf(nullptr); entry; entry = giGetTargetInf(entry))
        if ((entry->kind == kVorxUnit || entry->kind == kVorxObject) == (wz->belong == kSideQuir))
            consider({nullptr, entry});
    std::ranges::stable_sort(all, {}, &CANDIDATE::rank);
    return all;
}

// The view follows the lock, so the target before is always the nearest other one. To get any further,
// presses in quick succession remember what they have passed.
void lock_next(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    if (bns.rested > kSeriesEnds || bns.passes == int(std::size(bns.passed)))
        bns.passes = 0;
    bns.rested = 0;
    const void *const present = locked(wz).identity();
    if (present)
        bns.passed[bns.passes++] = present;

    const std::vector<CANDIDATE> all = candidates(wz);
    for (int round = 0; round < 2; round++, bns.passes = 0)
        for (const auto &[target, rank] : all)
            if (target.identity() != present &&
                !std::count(bns.passed, bns.passed + bns.passes, target.identity()) && sees(wz, target)) {
                lock_on(wz, target);
                GmWzSound(wz, SE_LOCK);
                return;
            }
}

void follow_key(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    bns.rested++;
    if (GmWzTakePress(wz, kReqLock))
        lock_next(wz);
    bns.held = wz->act.held & kReqLock ? bns.held + 1 : 0;
    if (bns.held == kReleaseFrames)
        GmWzUnlock(wz);
}

// ---- the AI's ----

void follow_wish(_CTRL_WZ *wz, bool looks) {
    const TARGET wanted =
        wz->want_wz >= 0 ? TARGET{GmCtrlWzWork[wz->want_wz]} : TARGET{nullptr, wz->want_target};
    if (wanted.identity() == locked(wz).identity())
        return;
    GmWzUnlock(wz);
    if (looks && is_there(wanted) && GmLength(middle(wanted) - eye(wz)) <= kLockReach && sees(wz, wanted))
        lock_on(wz, wanted);
}

// ---- every frame ----

// A line of sight is dear, so it looks at one slot in a frame.
void watch_slots(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    for (int slot = 0; slot < kWzSlots; slot++) {
        _CTRL_WZ *const other = GmCtrlWzWork[slot];
        const uint32_t bit = 1u << slot;
        const bool there = other != wz && GmWzIsAlive(other);
        bns.dist[slot] = there ? GmLength(other->wzparam.trans - wz->wzparam.trans) : FLT_MAX;
        const bool reached = bns.dist[slot] <= wz->bns_range && guns_reach(wz, GmWzCentre(other));
        if (!reached)
            bns.flag &= ~bit;
        else if (slot == bns.frames % kWzSlots)
            bns.flag = sees(wz, {other}) ? bns.flag | bit : bns.flag & ~bit;
    }
}

// Shots lead what goes on evenly. A step is there to spoil that.
VECTOR steady_speed(const TARGET &target) {
    if (target.wz)
        return target.wz->status & (kWzMoving | kWzJumping) ? GmLevel(target.wz->diff_vct) : VECTOR{};
    const _ISH_THINKOBJ *think = target.field->think;
    return think ? VECTOR{think->vec.x, think->vec.y, think->vec.z, 0} : VECTOR{};
}

void track(_CTRL_WZ *wz, bool looks) {
    WZ_LOCK &bns = wz->bns;
    const TARGET target = locked(wz);
    if (!is_there(target) && !(wz->paxpad && is_falling(target)))
        return GmWzUnlock(wz);
    bns.pos = middle(target);
    bns.speed = steady_speed(target);
    if (looks)
        bns.unseen =
            GmLength(bns.pos - eye(wz)) <= kLockReach && sees(wz, target) ? 0 : bns.unseen + kLookEvery;
    if (bns.unseen >= kUnseenFrames)
        return GmWzUnlock(wz);
    const bool in_range = bns.unseen == 0 && guns_reach(wz, bns.pos);
    const uint32_t bits = kLockInRange | (target.wz ? 1u << target.wz->workno : 0);
    bns.flag = in_range ? bns.flag | bits : bns.flag & ~bits;
}

} // namespace

bool GmWzTargetIsThere(_ISH_TARGET_INF *target) {
    return is_there({nullptr, target});
}

bool GmWzSees(const _CTRL_WZ *wz, _CTRL_WZ *other, _ISH_TARGET_INF *target) {
    return sees(wz, {other, target});
}

void GmWzUnlock(_CTRL_WZ *wz) {
    wz->bns.flag &= ~(kLockedOn | kLockInRange);
    wz->bns.lockno_wz = -1;
    wz->bns.target = nullptr;
}

void GmWzLock(_CTRL_WZ *wz) {
    if (wz->status & kWzDead)
        return GmWzUnlock(wz);
    const bool looks = ++wz->bns.frames % kLookEvery == 0;
    if (wz->paxpad)
        follow_key(wz);
    else
        follow_wish(wz, looks);
    watch_slots(wz);
    track(wz, looks);
}

void GmWzSetSight(_CTRL_WZ *wz) {
    const float pitch = wz->bns.flag & kLockedOn ? GmPitch(wz->bns.pos - eye(wz)) : wz->aim_pitch;
    wz->mainsight_worldpos = eye(wz) + GmFacing(GmWzHeading(wz), pitch) * wz->bns_range;
}

VECTOR GmWzAimPoint(const _CTRL_WZ *wz, float speed) {
    const WZ_LOCK &bns = wz->bns;
    if (!(bns.flag & kLockInRange))
        return wz->mainsight_worldpos;
    VECTOR point = bns.pos;
    if (speed > 0 && !(wz->act.held & kReqNoLead))
        for (int pass = 0; pass < 2; pass++) // the second allows for the way that the first has added
            point = bns.pos + bns.speed * (GmLength(point - eye(wz)) / speed);
    return point;
}
