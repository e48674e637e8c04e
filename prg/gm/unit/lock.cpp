// What a unit sees, what it is locked on, and where its guns point.
#include "prg/cmn/pax_cam.h"
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include <optional>
#include <vector>

namespace {

constexpr float kLockReach = 10000;
constexpr float kLockCone = 60 * kOneDegree; // from the heading: the guns can follow it
constexpr int kUnseenFrames = 60;            // until it gives up a target of the field that it doesn't see
constexpr int kReleaseFrames = 15;
constexpr int kLookEvery = 3;   // frames between two looks at the target
constexpr int kSeriesEnds = 90; // frames after a press in which another one goes on to a further target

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
    return !(target.field->unit->attr & (kObjDestroyed | kObjSpent)); // It may still be falling.
}

VECTOR middle(const TARGET &target) {
    return target.wz ? GmWzCentre(target.wz) : giGetObjectCenterPos(target.field->unit);
}

// What the mission is about: buildings, ships, and the aircraft that are the player's to beat.
bool is_goal(const TARGET &target) {
    if (!target.field)
        return false;
    const _ISH_THINKOBJ *think = target.field->think;
    const ISH_OBJECT &unit = *target.field->unit;
    return target.field->kind == kVorxObject || target.field->kind == kQuirObject ||
           (think && (think->status & kThinkChases || unit.attr & kObjSurvives || giIsShip(*think)));
}

VECTOR eye(const _CTRL_WZ *wz) {
    return GmWzCentre(wz) - VECTOR{0, wz->coll_height * 0.6f, 0, 0};
}

bool sees(const _CTRL_WZ *wz, const TARGET &target) {
    if (wz->dazzled > 0)
        return false;
    const VECTOR from = eye(wz);
    if (target.wz)
        return giIsLineFree(from, eye(target.wz), kObjNoObstacle);
    // A building doesn't hide itself.
    ISH_SENSOR ground = {{from, middle(target)}}, map = ground;
    return !giGroundLineAtari(&ground) && (!giMapLineAtariMain(&map, kObjNoObstacle, false) ||
                                           giGetTopObject(map.object) == giGetTopObject(target.field->unit));
}

// Whether this point of a target can be seen. At its edges the point may lie beside it: then the line has to
// meet a building before, or a field unit beyond. Of what drives and flies, only ships hide others.
bool shows(const VECTOR &from, const VECTOR &point, const TARGET &target, bool edge) {
    ISH_SENSOR ground = {{from, point}}, map = ground, ship = ground;
    if (giGroundLineAtari(&ground))
        return false;
    if (giMapLineAtariMain(&ship, kObjNoObstacle, true) && ship.psm && giIsShip(*ship.psm) &&
        (target.wz || ship.psm != target.field->think))
        return false;
    if (giMapLineAtariMain(&map, kObjNoObstacle, false))
        return target.field && giGetTopObject(map.object) == giGetTopObject(target.field->unit);
    if (target.wz || !edge)
        return true;
    ISH_SENSOR hull = {{from, point + GmUnit(point - from) * GmLength(point - middle(target))}};
    return target.field->think && giMapLineAtariMain(&hull, kObjNoObstacle, true) &&
           hull.psm == target.field->think;
}

// The player has found a target when he sees any part of it, over his machine's shoulder too. The answer
// leads from its middle to one that the machine's gun can hit, or at least its eye sees, if there is one:
// that is where its shots go. Without one it is the middle; if he sees nothing of it, there is no answer.
std::optional<VECTOR> seen_part(const _CTRL_WZ *wz, const TARGET &target) {
    const VECTOR at = middle(target), way = GmUnit(GmLevel(at - eye(wz)));
    const float size = target.wz             ? target.wz->coll_height * 0.8f
                       : target.field->think ? giGetObjectRadius(target.field->unit) * 0.5f
                                             : target.field->unit->size * 0.5f;
    const VECTOR up = {0, -size, 0, 0}, aside = {way.z * size, 0, -way.x * size, 0};
    const VECTOR parts[] = {{}, up * 0.5f, up * 0.85f, up, aside * 0.5f, aside * -0.5f, aside, aside * -1.f};
    const auto seen_from = [&](const VECTOR &from) {
        return std::ranges::find_if(
            parts, [&](const VECTOR &p) { return shows(from, at + p, target, GmLength(p) > 0); });
    };
    const VECTOR gun = GmWzCentre(wz) - VECTOR{0, wz->coll_height * 0.2f, 0, 0};
    for (const VECTOR &from : {gun, eye(wz)})
        if (const VECTOR *found = seen_from(from); found != std::end(parts))
            return *found;
    if (seen_from(GmCtrlCameraWork->world_pos) != std::end(parts))
        return VECTOR{};
    return {};
}

// From 0 straight ahead to 1 where his guns follow no further, and more behind that.
float aside(const _CTRL_WZ *wz, const VECTOR &point) {
    return std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(point - GmWzCentre(wz)))) / kLockCone;
}

bool guns_reach(const _CTRL_WZ *wz, const VECTOR &point, float within) {
    return GmLength(point - GmWzCentre(wz)) <= within && aside(wz, point) <= 1;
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

// What a press takes first. Within each of these, the lowest rank comes first.
enum ORDER {
    CLOSE, // a machine in the picture, or whoever has just hurt him
    IN_PICTURE,
    HURTS, // from outside the picture, and from farther off
    OUTSIDE,
};

struct CANDIDATE {
    TARGET target;
    ORDER order;
    bool in_reach; // of what he has in hand
    float rank;
};

// From 0 in the picture's middle to 1 at its sides; none out of the picture. Height counts half. Whoever is
// near is in the picture with any part of him.
std::optional<float> off_middle(const _CTRL_WZ *wz, const TARGET &target) {
    constexpr float kHalfWidth = 320, kHalfHeight = 240; // pixels
    constexpr float kAtHisSide = 2 * kLockCone;          // Beyond that the camera sees what is at his back.
    const _paxCAM &cam = *GmCtrlCameraWork->paxcam;
    const VECTOR at = GmPlace(*cam.pCurrentWvMtx, middle(target));
    const float reach = target.wz ? target.wz->coll_height * 0.4f : target.field->unit->size / 2;
    const float turn = GmTurnTo(GmCtrlCameraWork->world_ang.y, GmHeading(middle(target) - GmWzCentre(wz)));
    if (at.z <= 0 || std::fabs(turn) > kAtHisSide)
        return {};
    const auto off = [&](float side, float half) {
        return std::max(std::fabs(side) - reach, 0.f) / at.z * cam.prj / half;
    };
    const float right = off(at.x, kHalfWidth), down = off(at.y, kHalfHeight);
    return right > 1 || down > 1 ? std::optional<float>() : std::hypot(right, down / 2);
}

bool hunts(const TARGET &target, const _CTRL_WZ *wz) {
    if (target.wz)
        return target.wz->bns.lockno_wz == wz->workno;
    const _ISH_THINKOBJ *think = target.field->think;
    return think && think->status & kThinkOnMachine && think->lock_target.wz == wz;
}

void note_attacker(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    bns.struck++;
    if (!(wz->status & kWzHit) || wz->hit_pow == 0)
        return;
    bns.attacker = wz->attack_wz ? static_cast<const void *>(wz->attack_wz) : wz->attack_unit;
    bns.struck = 0;
}

bool attacks(const TARGET &target, const _CTRL_WZ *wz) {
    constexpr int kRemembered = 90; // frames
    const WZ_LOCK &bns = wz->bns;
    return bns.attacker && bns.struck < kRemembered &&
           bns.attacker == (target.wz ? static_cast<const void *>(target.wz) : target.field->think);
}

// 0 for one that this series of presses hasn't passed; of the others, the first has 1.
int passed_as(const WZ_LOCK &bns, const TARGET &target) {
    const std::span passed(bns.passed, bns.passes);
    const auto found = std::ranges::find(passed, target.identity());
    return found == passed.end() ? 0 : int(found - passed.begin()) + 1;
}

bool is_field_unit(const TARGET &target) {
    return target.field && target.field->think;
}

bool is_aircraft(const TARGET &target) {
    return target.field && target.field->unit->attr & kObjFlying && !is_goal(target);
}

// Until it flies off, a tank's top is no target of its own: the tank is left when the top is shot off. The
// tops on a ship's corners are targets.
bool is_top_of_tank(const TARGET &target) {
    constexpr float kOnATank = 200;
    const _ISH_THINKOBJ *const top = target.field ? target.field->think : nullptr;
    return top && top->status & kThinkRides &&
           GmLength(middle(target) - giGetObjectCenterPos(top->parent->unit)) < kOnATank;
}

std::vector<TARGET> enemies(const _CTRL_WZ *wz) {
    std::vector<TARGET> all;
    for (_CTRL_WZ *other : GmCtrlWzWork)
        if (other && other->belong != wz->belong)
            all.push_back({other});
    for (_ISH_TARGET_INF *entry = giGetTargetInf(nullptr); entry; entry = giGetTargetInf(entry))
        if ((entry->kind == kVorxUnit || entry->kind == kVorxObject) == (wz->belong == kSideQuir))
            all.push_back({nullptr, entry});
    std::erase_if(all, [](const TARGET &t) { return !is_there(t) || is_top_of_tank(t); });
    return all;
}

// A ship is as near as its hull.
float distance(const _CTRL_WZ *wz, const TARGET &target) {
    return GmLength(middle(target) - eye(wz)) - (target.field ? target.field->unit->size / 2 : 0);
}

// Whether his guns can do it harm, if need be after a few steps. What fills the sky isn't too far for him.
bool reaches(const _CTRL_WZ *wz, const TARGET &target) {
    constexpr float kAFewSteps = 1.25f;
    constexpr float kLooms = 0.2f; // by its distance
    const float away = distance(wz, target);
    return away <= kAFewSteps * wz->bns_range || (target.field && target.field->unit->size > kLooms * away);
}

// The nearer to the picture's middle, the sooner, above all until a lock turns his view: then he looks at
// whom he means. Of those beside each other, the nearer to the player, machines, the mission's goals and
// whoever is after him come first; aircraft, and what is out of reach, come last.
float rank(const _CTRL_WZ *wz, const TARGET &target, float off, bool in_reach) {
    constexpr float kMeant = 4, kOff = 1, kMachine = 0.75f, kGoal = 0.5f, kHunter = 0.25f, kAircraft = 0.75f,
                    kTooFar = 1;
    return (wz->bns.flag & kLockedOn ? kOff : kMeant) * off + distance(wz, target) / wz->bns_range -
           (target.wz ? kMachine : 0) - (is_goal(target) ? kGoal : 0) - (hunts(target, wz) ? kHunter : 0) +
           (is_aircraft(target) ? kAircraft : 0) + (in_reach ? 0 : kTooFar);
}

std::optional<CANDIDATE> candidate(const _CTRL_WZ *wz, const TARGET &target) {
    constexpr float kClose = 700; // Lightning strikes from 600 above.
    const float away = distance(wz, target), turn = aside(wz, middle(target));
    const bool blade_is_no_use = wz->weapon_type == kBladeInHand && is_aircraft(target);
    const bool is_close = away < kClose, in_reach = is_close || (!blade_is_no_use && reaches(wz, target)),
               hurts = attacks(target, wz), has_target = wz->bns.flag & kLockedOn;
    const std::optional<float> off = off_middle(wz, target);
    // Nothing turns him about but who has just hurt him, whom he has had before, and, while he has no target,
    // who is after him.
    const bool turns_him =
        hurts || passed_as(wz->bns, target) || (in_reach && !has_target && hunts(target, wz));
    if (away > kLockReach || !(off || turns_him || (in_reach && turn <= 1)))
        return {};
    const ORDER order = is_close && (hurts || (off && target.wz)) ? CLOSE
                        : off                                     ? IN_PICTURE
                        : hurts                                   ? HURTS
                                                                  : OUTSIDE;
    return CANDIDATE{target, order, in_reach, rank(wz, target, off.value_or(turn), in_reach)};
}

std::vector<CANDIDATE> candidates(const _CTRL_WZ *wz) {
    std::vector<CANDIDATE> all;
    for (const TARGET &target : enemies(wz))
        if (const std::optional<CANDIDATE> found = candidate(wz, target))
            all.push_back(*found);
    std::ranges::stable_sort(all, {}, [](const CANDIDATE &c) { return std::pair(c.order, c.rank); });
    return all;
}

// True if he sees it.
bool take(_CTRL_WZ *wz, const TARGET &target) {
    const std::optional<VECTOR> part = seen_part(wz, target);
    if (!part)
        return false;
    wz->bns.part = *part;
    lock_on(wz, target);
    GmWzSound(wz, SE_LOCK);
    GmCtrlCameraWork->swing = 0; // From where it looks now, the view goes there the short way.
    return true;
}

// Aircraft come in flocks, and tanks in file. When one has fallen, the lock goes on to another of its type in
// reach.
void go_on_in_group(_CTRL_WZ *wz, int type) {
    for (const CANDIDATE &c : candidates(wz))
        if (reaches(wz, c.target) && c.order <= IN_PICTURE && is_field_unit(c.target) &&
            c.target.field->think->num == type && take(wz, c.target))
            return;
}

// The view follows the lock, so the target before is always the nearest other one. To get any further,
// presses in quick succession remember what they have passed. They go round among all in reach, and on to
// what is too far only when there is no other.
void lock_next(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    const void *const present = locked(wz).identity();
    if (!present || bns.rested > kSeriesEnds)
        bns.passes = 0;
    bns.rested = 0;

    std::vector<CANDIDATE> all = candidates(wz);
    if (present)
        std::ranges::stable_sort(
            all, {}, [&](const CANDIDATE &c) { return std::pair(!c.in_reach, passed_as(bns, c.target)); });
    const auto next = std::ranges::find_if(
        all, [&](const CANDIDATE &c) { return c.target.identity() != present && take(wz, c.target); });
    if (next == all.end() || !present)
        return;

    const void **end = bns.passed + bns.passes;
    if (end == std::end(bns.passed)) // It forgets the first one.
        end = std::shift_left(bns.passed, end, 1);
    *end++ = present;
    bns.passes = int(std::remove(bns.passed, end, next->target.identity()) - bns.passed);
}

// With a target, the key asks for the next one when it comes up again, since it lets go of this one when it
// is held.
void follow_key(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    note_attacker(wz);
    bns.rested++;
    const bool down = wz->act.held & kReqLock;
    bns.held = down ? bns.held + 1 : 0;
    if (GmWzTakePress(wz, kReqLock)) {
        if (bns.flag & kLockedOn)
            bns.asked = true;
        else
            lock_next(wz);
    }
    if (!bns.asked || (down && bns.held < kReleaseFrames))
        return;
    bns.asked = false;
    if (down)
        GmWzUnlock(wz);
    else
        lock_next(wz);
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
        const bool reached =
            bns.dist[slot] <= wz->bns_range && guns_reach(wz, GmWzCentre(other), wz->bns_range);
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
    if (!is_there(target)) {
        GmWzUnlock(wz);
        if (wz->paxpad && is_field_unit(target))
            go_on_in_group(wz, target.field->think->num);
        return;
    }
    bns.speed = steady_speed(target);
    if (looks) {
        const std::optional<VECTOR> part = wz->paxpad         ? seen_part(wz, target)
                                           : sees(wz, target) ? std::optional(VECTOR{})
                                                              : std::nullopt;
        bns.part = part.value_or(VECTOR{});
        bns.unseen = part && GmLength(middle(target) - eye(wz)) <= kLockReach ? 0 : bns.unseen + kLookEvery;
    }
    bns.pos = middle(target) + bns.part;
    if (bns.unseen >= (target.wz ? GmWzRules(wz).remembers : kUnseenFrames))
        return GmWzUnlock(wz);
    const bool in_range = bns.unseen == 0 && guns_reach(wz, bns.pos, GmWzAimsWithin(wz, target.wz));
    const uint32_t bits = kLockInRange | (target.wz ? 1u << target.wz->workno : 0);
    bns.flag = in_range ? bns.flag | bits : bns.flag & ~bits;
}

} // namespace

bool GmWzTargetIsThere(_ISH_TARGET_INF *target) {
    return is_there({nullptr, target});
}

float GmWzAimsWithin(const _CTRL_WZ *wz, const _CTRL_WZ *target) {
    return target && GmWzRules(target).evens_range ? std::min(wz->bns_range, target->bns_range)
                                                   : wz->bns_range;
}

bool GmWzSees(const _CTRL_WZ *wz, _CTRL_WZ *other, _ISH_TARGET_INF *target) {
    return sees(wz, {other, target});
}

void GmWzUnlock(_CTRL_WZ *wz) {
    wz->bns.flag &= ~(kLockedOn | kLockInRange);
    wz->bns.lockno_wz = -1;
    wz->bns.target = nullptr;
}

// All are still stopped when it is asked, so GmWzIsAlive wouldn't tell.
static bool stays_in_battle(const _CTRL_WZ *wz) {
    return wz && !(wz->status & (kWzDead | kWzDestroyed));
}

static void face(_CTRL_WZ *wz, const VECTOR &place) {
    GmSetWzRotate(wz, {0, GmHeading(place - wz->wzparam.trans), 0, 0});
}

void GmWzFaceBattle(_CTRL_WZ *wz, const VECTOR &subject) {
    wz->bns.asked = false;
    const TARGET target = locked(wz);
    if (!stays_in_battle(wz) || (target.field ? is_there(target) : stays_in_battle(target.wz)))
        return;
    GmWzUnlock(wz);
    if (subject.w == 1)
        return face(wz, subject);
    const _CTRL_WZ *nearest = nullptr;
    for (const _CTRL_WZ *other : GmCtrlWzWork)
        if (stays_in_battle(other) && other->belong != wz->belong &&
            (!nearest || GmLength(other->wzparam.trans - wz->wzparam.trans) <
                             GmLength(nearest->wzparam.trans - wz->wzparam.trans)))
            nearest = other;
    if (nearest)
        face(wz, nearest->wzparam.trans);
}

void GmWzLock(_CTRL_WZ *wz) {
    if (wz->status & kWzDead)
        return GmWzUnlock(wz);
    wz->dazzled = std::max(wz->dazzled - 1, 0);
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

static bool too_far(const _CTRL_WZ *wz) {
    return wz->bns.flag & kLockedOn && GmLength(wz->bns.pos - eye(wz)) > GmWzAimsWithin(wz, locked(wz).wz);
}

// What its sensors don't reach it can't aim at: most of these shots go by.
static VECTOR sway(const _CTRL_WZ *wz) {
    constexpr float kWidest = 0.15f;
    const VECTOR right = GmFacing(GmWzHeading(wz) + kHalfTurn / 2);
    const float angle = float(wz->bns.frames) * 2.4f,
                wide = wz->bns_range * kWidest * std::fabs(std::sin(angle * 0.3f));
    return right * (std::cos(angle) * wide) + VECTOR{0, std::sin(angle) * wide / 2, 0, 0};
}

VECTOR GmWzAimPoint(const _CTRL_WZ *wz, float speed) {
    const WZ_LOCK &bns = wz->bns;
    if (!(bns.flag & kLockInRange))
        return too_far(wz) ? wz->mainsight_worldpos + sway(wz) : wz->mainsight_worldpos;
    VECTOR point = bns.pos;
    if (speed > 0)
        for (int pass = 0; pass < 2; pass++) // the second allows for the way that the first has added
            point = bns.pos + bns.speed * (GmLength(point - eye(wz)) / speed);
    return point;
}
