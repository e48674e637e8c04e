// Close combat. One key starts it, and state, stick and target say with which blow. The weapons strike by
// themselves, in a window of frames that they count from the moment when `weapon_status` names the blow. What
// is left to do here is to bring the unit to its target by then.
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <span>

namespace {

constexpr float kBlowTurn = 10 * kOneDegree;
// In the last frames of a rush it hardly turns, so a late step escapes it. Only a sweep goes after that.
constexpr int kCommitted = 9;
constexpr float kCommittedTurn = 1.5f * kOneDegree;
// From the unit's middle to the target's surface, where blows stop.
constexpr float kBladeReach = 60, kFistReach = 50, kBodyReach = 38;
constexpr float kToBreast = 30; // above the middle of a machine, where it is broadest
constexpr float kDashFrom = 200, kDashTo = 2000, kLeapTo = 950, kPlungeTo = 750;
constexpr float kSetsOutFrom = 4000; // A dash from further than kDashTo ends on its way.
constexpr float kLunge = 10, kFastestLunge = 25, kRush = 45, kPlunge = 30;
constexpr float kAside = 50 * kOneDegree;   // a stick that is further from the heading sweeps
constexpr float kLevel = 100, kAbove = 150; // as high as itself; so much higher takes an uppercut
constexpr float kMostClimb = 40, kMostDrop = 30;
constexpr int kLongestApproach = 29; // frames, after which it strikes wherever it is
constexpr int kWindUp = 6;           // frames of the pattern before the weapon is at the enemy

// ---- the target ----

bool is_locked(const _CTRL_WZ *wz) {
    return wz->bns.flag & kLockedOn;
}

// Level, from the unit's middle to the surface of its target. That of a wall or a mast is where its line of
// sight ends, however far the middle of the building is.
float distance(const _CTRL_WZ *wz) {
    constexpr float kInto = 1.2f;
    const VECTOR from = GmWzCentre(wz), way = wz->bns.pos - from;
    if (wz->bns.lockno_wz >= 0)
        return GmLength(GmLevel(way)) - GmCtrlWzWork[wz->bns.lockno_wz]->coll_radius;
    ISH_SENSOR wall = {.line = {from, from + way * kInto}};
    return GmLength(GmLevel(giMapLineAtariMain(&wall, 0, true) ? wall.cp - from : way));
}

float reach(const _CTRL_WZ *wz, WZ_LIMB limb) {
    return limb == kLimbBody                          ? kBodyReach + wz->coll_radius - kBodyRadius
           : GmWzInfo[wz->wztype].melee <= kMeleeHeat ? kBladeReach
                                                      : kFistReach;
}

// How much nearer it can come to its target before that is within reach.
float gap(const _CTRL_WZ *wz, WZ_LIMB limb) {
    return distance(wz) - reach(wz, limb);
}

// What stands on the ground is struck there, be it taller or not.
float height_of_target(const _CTRL_WZ *wz) {
    const _ISH_TARGET_INF *target = wz->bns.target;
    if (!is_locked(wz) || (target && !target->think))
        return 0;
    return target ? GmWzCentre(wz).y - wz->bns.pos.y
                  : wz->wzparam.trans.y - GmCtrlWzWork[wz->bns.lockno_wz]->wzparam.trans.y;
}

bool is_near(const _CTRL_WZ *wz, float from, float to) {
    return is_locked(wz) && distance(wz) > from && distance(wz) <= to;
}

MELEE_WINDOW window_of(const _CTRL_WZ *wz, int blow) {
    return GmkGetMeleeWindow(GmWzBody(wz), blow);
}

// ---- when it is time for each blow ----

bool always(const _CTRL_WZ *) {
    return true;
}

bool has_struck_target(const _CTRL_WZ *wz) {
    const _CTRL_WZ *const target = wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : nullptr;
    return target && target->attack_wz == wz && target->status & (kWzFlinching | kWzDown);
}

// It can go on from this one, which has just become free. It steps after whom that has pushed away, and
// dashes at whom it has missed.
template <int... before> bool follows(const _CTRL_WZ *wz) {
    return wz->status & kWzStriking && ((wz->act.blow == before) || ...) &&
           !is_near(wz, has_struck_target(wz) ? 2 * kDashFrom : kDashFrom, kSetsOutFrom);
}

bool can_dash(const _CTRL_WZ *wz) {
    return is_near(wz, kDashFrom, kSetsOutFrom) && GmWzCanBoost(wz);
}

bool dashes_aside(const _CTRL_WZ *wz) {
    return can_dash(wz) && GmLength(wz->move) > 0.3f &&
           std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(wz->move))) > kAside;
}

bool rushes_ahead(const _CTRL_WZ *wz) {
    return !is_locked(wz) && GmWzCanBoost(wz);
}

bool has_caught_a_blow(const _CTRL_WZ *wz) {
    return wz->act.caught > 0;
}

bool is_below_target(const _CTRL_WZ *wz) {
    return height_of_target(wz) > kAbove && distance(wz) <= kLeapTo && GmWzCanBoost(wz);
}

// Of a step aside, from the heading: above 0 to the right.
float side_of_step(const _CTRL_WZ *wz) {
    return wz->motion.legs == WZ_STEP_B ? 0 : GmTurnTo(GmWzHeading(wz), GmHeading(wz->act.way));
}
bool steps_left(const _CTRL_WZ *wz) {
    return side_of_step(wz) < 0;
}
bool steps_right(const _CTRL_WZ *wz) {
    return side_of_step(wz) > 0;
}

bool flies_at_target(const _CTRL_WZ *wz) {
    return wz->act.held & kReqJump && wz->vernier_status & kVernierHeld && is_near(wz, 0, kDashTo);
}

bool can_fly_to_target(const _CTRL_WZ *wz) {
    return is_near(wz, 0, kDashTo) && GmWzCanBoost(wz);
}

bool comes_down_on_target(const _CTRL_WZ *wz) {
    return !is_locked(wz) || is_near(wz, 0, kPlungeTo);
}

bool is_level_with_target(const _CTRL_WZ *wz) {
    return std::fabs(height_of_target(wz)) < kLevel && is_near(wz, 0, kLeapTo) && GmWzCanBoost(wz);
}

struct OCCASION {
    int blow;
    bool (*fits)(const _CTRL_WZ *);
};
// The first that fits, of those that the machine has. In the air, where none would reach the target, the
// press waits until one does.
constexpr OCCASION kInAir[] = {{kBlowDashU, flies_at_target},
                               {kBlowJump1, is_level_with_target},
                               {kBlowJump2, comes_down_on_target},
                               {kBlowDashU, can_fly_to_target}};
constexpr OCCASION kOutOfStep[] = {{kBlowDashL, steps_left}, {kBlowDashR, steps_right}};
constexpr OCCASION kOnGround[] = {{kBlowCounter, has_caught_a_blow},
                                  {kBlowAntiAir, is_below_target},
                                  {kBlowDashL2, follows<kBlowDashL>},
                                  {kBlowDashR2, follows<kBlowDashR>},
                                  {kBlowCont3, follows<kBlowCont2>},
                                  {kBlowCont2, follows<kBlowCont1>},
                                  {kBlowCont1, follows<kBlowNormal, kBlowDashV, kBlowDashH, kBlowCounter>},
                                  {kBlowDashH, dashes_aside},
                                  {kBlowDashV, can_dash},
                                  {kBlowNormal, always},
                                  {kBlowDashV, rushes_ahead}, // of machines without a plain blow,
                                  {kBlowCont1, always},
                                  {kBlowDashV, GmWzCanBoost}}; // or a chain

int choose_blow(const _CTRL_WZ *wz) {
    const auto first = [&](std::span<const OCCASION> occasions) -> int {
        for (const auto &[blow, fits] : occasions)
            if (window_of(wz, blow).pow >= 0 && fits(wz))
                return blow;
        return kBlowNone;
    };
    return wz->status & kWzJumping    ? first(kInAir)
           : wz->status & kWzStepping ? first(kOutOfStep)
                                      : first(kOnGround);
}

// ---- how each moves ----

// With its back to its target, a machine turns on the spot before it strikes.
bool looks_away(const _CTRL_WZ *wz) {
    const VECTOR way = GmLevel(wz->bns.pos - wz->wzparam.trans);
    return is_locked(wz) && GmLength(way) > kBodyRadius &&
           std::fabs(GmTurnTo(GmWzHeading(wz), GmHeading(way))) > kAside;
}

// The blows of a chain step after a target that the one before has pushed away, or that walks off backwards.
float lunge(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const int swing = wz->act.swing;
    const float stride = sceVu0Dot(GmWzRootWay(wz), GmFacing(GmWzHeading(wz)));
    if (!is_locked(wz))
        return stride;
    const float left = gap(wz, window.limb), in_time = left / float(std::max(window.start - swing, 1));
    const bool closes = swing < window.end && left < 2 * kDashFrom;
    return std::min(closes ? std::clamp(in_time, kLunge, kFastestLunge) : stride, std::max(left, 0.f));
}

// It arrives as the window opens. A unit that is too far away for that holds its wind-up.
float rush(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const int swing = wz->act.swing;
    wz->motion.rate = GmWzPatternFrame(wz) < std::max({window.lands - kWindUp, 2, swing + 1});
    if (swing >= std::max(window.end, window.lands) || GmWzFlag(wz, WZF_FREE)) {
        wz->vernier_status = 0;
        return GmLength(wz->act.velocity) * 0.6f;
    }
    if (!is_locked(wz))
        return swing < window.start + 8 ? kRush * 0.7f : GmLength(wz->act.velocity) * 0.7f;
    const float left = std::max(gap(wz, window.limb), 0.f);
    const float in_time = left / float(std::max(window.start - swing, 1));
    return std::min({std::max(in_time, kRush / 2), kRush, left});
}

// A crate or a low wall holds it up, and it hops over that.
float rush_over(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    constexpr float kLow = 150, kHop = 20, kSink = 10;
    const VECTOR &at = wz->wzparam.trans;
    const float pace = GmLength(wz->act.velocity);
    const bool held_up = wz->act.frames > 2 && wz->act.swing < window.start && pace > kRush / 3 &&
                         GmLengthXZ(wz->diff_vct) < pace / 3 && giGetYGround(at.x, at.z) - at.y < kLow;
    if (held_up || wz->grav.vy < 0)
        wz->act.lift = wz->grav.vy + 1 + (held_up ? kHop : -kSink);
    return rush(wz, window);
}

// It hangs on its thrusters until it can come down on its target with the window open. One that comes from
// afar gains height on its way.
float plunge(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const bool presses = window.limb == kLimbBody, from_afar = wz->act.blow == kBlowDashU;
    const float pace = from_afar ? kRush : kPlunge;
    const float left =
        is_locked(wz) ? std::max(presses ? distance(wz) + kBodyRadius : gap(wz, window.limb), 0.f) : 0;
    const float floor = is_locked(wz) ? wz->bns.pos.y : giGetYFloor(wz->wzparam.trans) - wz->coll_height;
    const _CTRL_WZ *const below = wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : wz;
    const float above = std::max(floor - below->coll_height - wz->wzparam.trans.y, 0.f);
    const float falling = above / kPlunge; // frames
    const bool in_time = float(wz->act.swing) + falling >= float(window.start);
    const bool late = wz->act.frames > (from_afar ? 2 : 1) * kLongestApproach;
    const bool dives =
        wz->grav.vy > kPlunge / 2 || (in_time && (left <= pace * (falling + (presses ? 0.f : 1.f)) || late));
    const float climb = from_afar && above < 3 * kLevel ? kMostClimb / 2 : 0;
    wz->act.lift = wz->grav.vy + 1 - (dives ? kPlunge : climb > 0 ? -climb : wz->grav.vy * 0.5f);
    wz->vernier_status = kVernierFiring;
    return is_locked(wz) ? std::min(pace, left) : GmLength(wz->act.velocity) * 0.95f;
}

// Whoever stands on its own head is above it however high it climbs.
bool bears_target(const _CTRL_WZ *wz) {
    const _CTRL_WZ *const target = wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : nullptr;
    return target && target->grav.flg & kGravOnMachine && target->coll_wz == wz;
}

// A rush that comes to its target's height by the time when it arrives, and hangs there until the blow is
// over.
float rush_up(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const int swing = wz->act.swing;
    const bool in_air = !(wz->grav.flg & kGravStands);
    if (swing <= window.lands + kWindUp && (in_air || wz->act.frames >= 4)) {
        const float breast = window.limb == kLimbBody ? kToBreast : 0;
        const float above = bears_target(wz) ? 0 : height_of_target(wz) + breast;
        const float up = above / float(std::max(window.lands - swing - 3, 1));
        const float by = std::clamp(up, in_air ? -kMostDrop : 0, kMostClimb);
        if (by != 0 || in_air)
            wz->act.lift = wz->grav.vy + 1 + by;
    }
    return rush(wz, window);
}

struct MOVE {
    float (*speed)(_CTRL_WZ *, const MELEE_WINDOW &); // level; it may set `act.lift` too
    bool rushes;                                      // on its thrusters, from afar
};
constexpr MOVE kMoves[kWzBlows] = {
    {lunge, false},    {lunge, false},    {lunge, false},    {lunge, false}, // the chain
    {rush_over, true}, {rush_over, true}, {rush_over, true},                 // dashes
    {rush, true},      {rush, true},      {rush, true},      {rush, true},   // out of a step
    {rush_up, true},   {plunge, false},   {rush_up, true},                   // in the air
    {lunge, false},    {rush_up, true},                                      // counter, anti-air
};

bool begin(_CTRL_WZ *wz, int blow) {
    const bool steps = wz->status & kWzStepping; // whose thrusters burn already
    // A machine without arms comes down on what it flies at.
    const bool plunges = blow == kBlowDashU && window_of(wz, blow).limb == kLimbBody;
    GmWzBegin(wz, kWzStriking, plunges ? int(WZ_PLUNGE) : WzBlowPattern(blow), wz->updateframe.blow[blow]);
    if (kMoves[blow].rushes && !steps)
        GmWzBoost(wz);
    else if (blow == kBlowJump2) // Whoever doesn't see it above him hears where it hangs.
        GmWzSound(wz, SE_BOOST);
    wz->act.blow = blow;
    wz->act.swing = -1;
    wz->act.caught = 0;
    wz->act.landed = false;
    return true;
}

} // namespace

bool GmWzStartBlow(_CTRL_WZ *wz) {
    if (wz->weapon_type != kBladeInHand || wz->act.change || GmWzPressed(wz, kReqChange) ||
        GmWzIsTethered(wz))
        return false;
    if (!(wz->status & kWzJumping) && GmWzCanBoost(wz) && window_of(wz, kBlowDashStab).pow >= 0 &&
        GmWzTakePress(wz, kReqCharged))
        return begin(wz, kBlowDashStab);
    if (!GmWzPressed(wz, kReqAttack))
        return false;
    const int blow = choose_blow(wz);
    return blow != kBlowNone && GmWzTakePress(wz, kReqAttack) && begin(wz, blow);
}

void GmWzStrike(_CTRL_WZ *wz) {
    WZ_ACTION &act = wz->act;
    const MELEE_WINDOW window = window_of(wz, act.blow);
    const bool plunges = wz->motion.legs == WZ_PLUNGE;
    const auto &[speed, rushes] = kMoves[plunges ? int(kBlowJump2) : act.blow];
    if (plunges && wz->grav.flg & kGravStands && act.swing > window.start + 2) {
        act.velocity = {};
        return GmWzLand(wz);
    }

    // A rush always waits for one frame: the weapons tell two blows of a kind apart by the pause between
    // them.
    const bool turns = act.swing <= 0 && looks_away(wz);
    const bool near =
        !turns && (!is_locked(wz) || gap(wz, window.limb) <= kRush * float(std::max(window.start, 1)));
    if (!rushes) // which hold their wind-up themselves
        wz->motion.rate = turns ? 0 : wz->updateframe.blow[act.blow];
    if (act.swing >= 0 || !(rushes || turns) || (act.frames > 0 && near) || act.frames >= kLongestApproach) {
        act.swing++;
        wz->weapon_status = int16_t(act.blow);
    }
    if (act.swing == std::max(window.start - 3, 0))
        GmWzSound(wz, GmWzInfo[wz->wztype].melee <= kMeleeHeat ? SE_BLADE_SWING : SE_ARM_SWING);

    const bool committed =
        rushes && act.blow != kBlowDashH && act.swing > std::max(window.start - kCommitted, -1);
    if (act.swing <= window.start || plunges)
        GmWzFaceTarget(wz, committed ? kCommittedTurn : kBlowTurn);
    const float pace = speed(wz, window);
    act.velocity = GmFacing(GmWzHeading(wz)) * (turns ? 0 : pace);
}
