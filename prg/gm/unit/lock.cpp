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

// The player has found a target when he sees any part of it, over his machine's shoulder too. `part` leads
// from its middle to one that the machine's gun can hit, or at least its eye sees, if there is one: that is
// where its shots go.
bool player_sees(const _CTRL_WZ *wz, const TARGET &target, VECTOR &part) {
    part = {};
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
        if (const VECTOR *found = seen_from(from); found != std::end(parts)) {
            part = *found;
            return true;
        }
    return GmCtrlCameraWork && seen_from(GmCtrlCameraWork->world_pos) != std::end(parts);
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

// What a press takes first: nothing turns the view away from what he is looking at. Within each of these,
// the lowest rank does.
enum ORDER {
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

// The nearer to the picture's middle and to the player, the sooner. Machines, the mission's goals and whoever
// is after him come before the rest, and whoever has just hurt him before those. Aircraft come last for a
// blade, and beside a goal if they do no harm.
std::vector<CANDIDATE> candidates(const _CTRL_WZ *wz) {
    constexpr float kMachine = 0.75f, kGoal = 0.5f, kHunter = 0.25f, kAttacker = 1; // what each is ahead by
    constexpr float kAtHand = 1, kBladesWay = 500; // a machine that is so near
    constexpr float kAircraft = 10;
    // He looks at whom he means, until a lock turns his view, and most of all at whoever is in its middle.
    const bool looks = !(wz->bns.flag & kLockedOn);
    const float aside = looks ? 1.5f : 0.75f;
    constexpr float kMeant = 1, kMiddle = 0.25f;
    constexpr float kAllRound = 5000; // this near, it needn't be in the picture
    std::vector<CANDIDATE> all;
    const auto consider = [&](const TARGET &target) {
        if (!is_there(target) || is_top_of_tank(target))
            return;
        const VECTOR way = middle(target) - eye(wz);
        // A ship is as near as its hull.
        const float distance = GmLength(way) - (target.field ? target.field->unit->size / 2 : 0);
        const std::optional<float> off = off_middle(wz, target);
        const bool hunter = hunts(target, wz), idle = !target.wz && !hunter, attacker = attacks(target, wz);
        const float rank = distance / wz->bns_range + aside * off.value_or(0) - (target.wz ? kMachine : 0) -
                           (target.wz && distance < kBladesWay ? kAtHand : 0) -
                           (is_goal(target) ? kGoal : 0) - (hunter ? kHunter : 0) -
                           (attacker ? kAttacker : 0) -
                           (looks && off ? kMeant * std::max(1 - *off / kMiddle, 0.f) : 0);
        // What flies high before him is above the picture. He has seen it on the radar.
        const bool ahead = off || std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(way))) < kLockCone;
        if (distance > (ahead ? kLockReach : kAllRound))
            return;
        if (!ahead && idle) // Nothing turns him round for that.
            return;
        const bool far = distance > wz->bns_range;
        all.push_back({target,
                       off                  ? far ? TOO_FAR : IN_PICTURE
                       : far && too_far(wz) ? FARTHER
                       : attacker           ? ATTACKS
                       : idle               ? AHEAD
                                            : NEAR,
                       rank});
    };
    for (_CTRL_WZ *other : GmCtrlWzWork)
        if (other && other->belong != wz->belong)
            consider({other});
    for (_ISH_TARGET_INF *entry = giGetTargetInf(nullptr); entry; entry = giGetTargetInf(entry))
        if ((entry->kind == kVorxUnit || entry->kind == kVorxObject) == (wz->belong == kSideQuir))
            consider({nullptr, entry});
    const bool with_blade = wz->weapon_type == kBladeInHand;
    const auto is_goal_in_picture = [](const CANDIDATE &c) {
        return (c.order == IN_PICTURE || c.order == TOO_FAR) && is_goal(c.target);
    };
    if (with_blade || std::ranges::any_of(all, is_goal_in_picture))
        for (CANDIDATE &c : all)
            c.rank += is_aircraft(c.target) && (with_blade || !attacks(c.target, wz)) ? kAircraft : 0;
    // Whoever has an enemy before him isn't turned away from that, but to one who has hurt him. And nobody is
    // turned round for an aircraft before he has a target.
    const bool is_engaged = std::ranges::any_of(all, [&](const CANDIDATE &c) {
        VECTOR part;
        return c.order == IN_PICTURE && (c.target.wz || player_sees(wz, c.target, part));
    });
    std::erase_if(all, [&](const CANDIDATE &c) {
        const VECTOR at = middle(c.target);
        const bool behind = std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(at - eye(wz)))) > kLockCone;
        const bool locked = wz->bns.flag & kLockedOn;
        return c.order > TOO_FAR && ((is_aircraft(c.target) && (with_blade || (behind && !locked))) ||
                                     (is_engaged && c.order != ATTACKS && (behind || is_aircraft(c.target))));
    });
    std::ranges::stable_sort(all, {}, [](const CANDIDATE &c) { return std::pair(c.order, c.rank); });
    return all;
}

// `bns.part` leads to what he sees of it.
void take(_CTRL_WZ *wz, const TARGET &target) {
    lock_on(wz, target);
    GmWzSound(wz, SE_LOCK);
    if (GmCtrlCameraWork) // From where it looks now, the view goes there the short way.
        GmCtrlCameraWork->swing = 0;
}

// Aircraft come in flocks, and tanks in file. When one has fallen, the lock goes on to another that is next.
void go_on_in_group(_CTRL_WZ *wz) {
    const std::vector<CANDIDATE> all = candidates(wz);
    if (!all.empty() && all[0].order == IN_PICTURE && is_field_unit(all[0].target) &&
        player_sees(wz, all[0].target, wz->bns.part))
        take(wz, all[0].target);
}

// The view follows the lock, so the target before is always the nearest other one. To get any further,
// presses in quick succession remember what they have passed. They go round among what can be fought in the
// picture and whoever hurts him from outside, and after the last target among all.
void lock_next(_CTRL_WZ *wz) {
    WZ_LOCK &bns = wz->bns;
    const void *const present = locked(wz).identity();
    if (!present || bns.rested > kSeriesEnds || bns.passes == int(std::size(bns.passed)))
        bns.passes = 0;
    bns.rested = 0;
    if (present)
        bns.passed[bns.passes++] = present;

    const std::vector<CANDIDATE> all = candidates(wz);
    const std::span passed(bns.passed, bns.passes);
    const auto is_new = [&](const CANDIDATE &c) {
        return std::ranges::find(passed, c.target.identity()) == passed.end();
    };
    const auto take_first = [&](const auto &wanted) {
        for (const CANDIDATE &c : all)
            if (c.target.identity() != present && wanted(c) && player_sees(wz, c.target, bns.part)) {
                take(wz, c.target);
                return true;
            }
        return false;
    };
    const auto take_passed = [&](bool in_picture) {
        for (const void *&first : passed)
            if (take_first([&](const CANDIDATE &c) {
                    return c.target.identity() == first && (!in_picture || c.order == IN_PICTURE);
                })) {
                std::shift_left(&first, passed.data() + passed.size(), 1);
                bns.passes--;
                return true;
            }
        return false;
    };
    take_first([&](const CANDIDATE &c) { return c.order == IN_PICTURE && is_new(c); }) ||
        (passed.size() > 1 &&
         take_first([&](const CANDIDATE &c) { return c.order == ATTACKS && is_new(c); })) ||
        take_passed(true) || take_first(is_new) || take_passed(false);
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
        const bool seen = wz->paxpad ? player_sees(wz, target, bns.part) : sees(wz, target);
        bns.unseen = seen && GmLength(middle(target) - eye(wz)) <= kLockReach ? 0 : bns.unseen + kLookEvery;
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
