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
    if (GmCtrlCameraWork && seen_from(GmCtrlCameraWork->world_pos) != std::end(parts))
        return VECTOR{};
    return {};
}

bool guns_reach(const _CTRL_WZ *wz, const VECTOR &point, float within) {
    const VECTOR way = point - GmWzCentre(wz);
    return GmLength(way) <= within && std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(way))) <= kLockCone;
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

// What a press takes first: only a machine at hand turns the view away from what he is looking at. Within
// each of these, the lowest rank comes first.
enum ORDER {
    AT_HAND,    // a machine within a blade's reach
    IN_PICTURE, // and in range
    TOO_FAR,    // in the picture
    ATTACKS,    // It has hurt him just now, from outside the picture.
    NEAR,       // a machine or a hunter outside the picture
    AHEAD,      // the rest
    FARTHER,    // what is beyond his reach as well, once he has asked for another than such a one
};

struct CANDIDATE {
    TARGET target;
    ORDER order;
    float rank;
};

// From 0 in the picture's middle to 1 at its sides; none out of the picture. Height counts half. Whoever is
// near is in the picture with any part of him.
std::optional<float> off_middle(const _CTRL_WZ *wz, const TARGET &target) {
    constexpr float kHalfWidth = 320, kHalfHeight = 240; // pixels
    const VECTOR point = middle(target);
    const _CTRL_CAMERA *cam = GmCtrlCameraWork;
    if (!cam)
        return std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(point - eye(wz)))) / kLockCone;
    const VECTOR at = GmPlace(*cam->paxcam->pCurrentWvMtx, point);
    if (at.z <= 0)
        return {};
    const float reach = target.wz ? target.wz->coll_height * 0.4f : target.field->unit->size / 2;
    const auto off = [&](float side, float half) {
        return std::max(std::fabs(side) - reach, 0.f) / at.z * cam->paxcam->prj / half;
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

bool too_far(const _CTRL_WZ *wz) {
    return wz->bns.flag & kLockedOn && GmLength(wz->bns.pos - eye(wz)) > GmWzAimsWithin(wz, locked(wz).wz);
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

bool is_behind(const _CTRL_WZ *wz, const TARGET &target) {
    return std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(middle(target) - eye(wz)))) > kLockCone;
}

bool is_at_hand(const _CTRL_WZ *wz, const TARGET &target) {
    constexpr float kBladesWay = 500;
    return target.wz && GmLength(middle(target) - eye(wz)) < kBladesWay;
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

// The nearer to the picture's middle and to the player, the sooner. Machines, the mission's goals and whoever
// is after him come before the rest, and whoever has just hurt him before those.
float rank(const _CTRL_WZ *wz, const TARGET &target, float distance, std::optional<float> off) {
    constexpr float kMachine = 0.75f, kGoal = 0.5f, kHunter = 0.25f, kAttacker = 1; // what each is ahead by
    // He looks at whom he means, until a lock turns his view, and most of all at whoever is in its middle.
    constexpr float kMeant = 1, kMiddle = 0.25f;
    const bool looks = !(wz->bns.flag & kLockedOn);
    return distance / wz->bns_range + (looks ? 1.5f : 0.75f) * off.value_or(0) -
           (looks && off ? kMeant * std::max(1 - *off / kMiddle, 0.f) : 0) - (target.wz ? kMachine : 0) -
           (is_goal(target) ? kGoal : 0) - (hunts(target, wz) ? kHunter : 0) -
           (attacks(target, wz) ? kAttacker : 0);
}

std::optional<CANDIDATE> candidate(const _CTRL_WZ *wz, const TARGET &target) {
    constexpr float kAllRound = 5000; // this near, it needn't be in the picture
    constexpr float kLooms = 0.2f;    // What is so large, by its distance, isn't too far for him.
    const float size = target.field ? target.field->unit->size : 0, away = GmLength(middle(target) - eye(wz)),
                distance = away - size / 2; // A ship is as near as its hull.
    const std::optional<float> off = off_middle(wz, target);
    // What flies high before him is above the picture. He has seen it on the radar.
    const bool ahead = off || !is_behind(wz, target), idle = !target.wz && !hunts(target, wz);
    if (distance > (ahead ? kLockReach : kAllRound) || (!ahead && idle)) // Nothing turns him round for that.
        return {};
    const bool far = distance > wz->bns_range && size < kLooms * away;
    const ORDER order = is_at_hand(wz, target) ? AT_HAND
                        : off                  ? far ? TOO_FAR : IN_PICTURE
                        : far && too_far(wz)   ? FARTHER
                        : attacks(target, wz)  ? ATTACKS
                        : idle                 ? AHEAD
                                               : NEAR;
    return CANDIDATE{target, order, rank(wz, target, distance, off)};
}

// Aircraft come last for a blade, and beside a goal if they do no harm. Nobody is turned round for one before
// he has a target.
void set_back_aircraft(const _CTRL_WZ *wz, std::vector<CANDIDATE> &all) {
    constexpr float kLast = 10;
    const bool with_blade = wz->weapon_type == kBladeInHand, locked = wz->bns.flag & kLockedOn;
    const bool has_goal =
        std::ranges::any_of(all, [](const CANDIDATE &c) { return c.order <= TOO_FAR && is_goal(c.target); });
    std::erase_if(all, [&](const CANDIDATE &c) {
        return c.order > TOO_FAR && is_aircraft(c.target) &&
               (with_blade || (!locked && is_behind(wz, c.target)));
    });
    for (CANDIDATE &c : all)
        if (is_aircraft(c.target) && (with_blade || (has_goal && !attacks(c.target, wz))))
            c.rank += kLast;
}

// Whoever has an enemy before him isn't turned away from that, but to one who has hurt him.
void keep_to_picture(const _CTRL_WZ *wz, std::vector<CANDIDATE> &all) {
    const bool is_engaged = std::ranges::any_of(all, [&](const CANDIDATE &c) {
        return c.order <= IN_PICTURE && (c.target.wz || seen_part(wz, c.target));
    });
    if (is_engaged)
        std::erase_if(all, [&](const CANDIDATE &c) {
            return c.order > TOO_FAR && c.order != ATTACKS &&
                   (is_aircraft(c.target) || is_behind(wz, c.target));
        });
}

std::vector<CANDIDATE> candidates(const _CTRL_WZ *wz) {
    std::vector<CANDIDATE> all;
    for (const TARGET &target : enemies(wz))
        if (const std::optional<CANDIDATE> found = candidate(wz, target))
            all.push_back(*found);
    set_back_aircraft(wz, all);
    keep_to_picture(wz, all);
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
    if (GmCtrlCameraWork) // From where it looks now, the view goes there the short way.
        GmCtrlCameraWork->swing = 0;
    return true;
}

// Aircraft come in flocks, and tanks in file. When one has fallen, the lock goes on to another that is next.
void go_on_in_group(_CTRL_WZ *wz) {
    const std::vector<CANDIDATE> all = candidates(wz);
    if (!all.empty() && all[0].order == IN_PICTURE && is_field_unit(all[0].target))
        take(wz, all[0].target);
}

// The view follows the lock, so the target before is always the nearest other one. To get any further,
// presses in quick succession remember what they have passed. They go round among what can be fought in the
// picture and whoever hurts him from outside, and after the last target among all.
enum TURN {
    AT_ONCE, // a machine at hand: after whatever is further off, and always while it strikes
    NEXT_IN_PICTURE,
    NEXT_ATTACKER,
    AGAIN_IN_PICTURE,
    NEXT,
    AGAIN,
};

void lock_next(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    const TARGET present = locked(wz);
    if (!present.identity() || bns.rested > kSeriesEnds || bns.passes == int(std::size(bns.passed)))
        bns.passes = 0;
    bns.rested = 0;
    if (present.identity())
        bns.passed[bns.passes++] = present.identity();
    const std::span passed(bns.passed, bns.passes);

    const auto turn = [&](const CANDIDATE &c, bool is_new) {
        if (c.order == AT_HAND && (is_new || !is_at_hand(wz, present) || attacks(c.target, wz)))
            return AT_ONCE;
        if (c.order <= IN_PICTURE)
            return is_new ? NEXT_IN_PICTURE : AGAIN_IN_PICTURE;
        if (c.order == ATTACKS && is_new && passed.size() > 1)
            return NEXT_ATTACKER;
        return is_new ? NEXT : AGAIN;
    };
    const auto by_turn = [&](const CANDIDATE &c) { // Of those that were passed, the first comes first.
        const auto before = std::ranges::find(passed, c.target.identity());
        const bool is_new = before == passed.end();
        return std::pair(turn(c, is_new), is_new ? 0 : before - passed.begin());
    };
    std::vector<CANDIDATE> all = candidates(wz);
    std::erase_if(all, [&](const CANDIDATE &c) { return c.target.identity() == present.identity(); });
    std::ranges::stable_sort(all, {}, by_turn);
    const auto next = std::ranges::find_if(all, [&](const CANDIDATE &c) { return take(wz, c.target); });
    if (next != all.end())
        bns.passes = int(std::ranges::remove(passed, next->target.identity()).begin() - passed.begin());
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
            go_on_in_group(wz);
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
