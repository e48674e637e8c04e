// Close combat. The weapons strike by themselves, in a window of frames that they count from the moment when
// `weapon_status` names a blow. What is left to do here is to bring the unit to its target by then.
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"

constexpr float kBlowTurn = 10 * kOneDegree;
// In the last frames of a rush it hardly turns, so a late step escapes it.
constexpr int kCommitted = 9;
constexpr float kCommittedTurn = 1.5f * kOneDegree;
constexpr float kBladeReach = 110; // between the two units' middles, where blows stop
constexpr float kDashFrom = 250, kDashTo = 1000;
constexpr float kLunge = 10, kRush = 45, kPlunge = 30;
constexpr float kAbove = 150, kMostClimb = 40; // a target that is so much higher takes an uppercut
constexpr int kLongestApproach = 24;           // frames, after which it strikes wherever it is

static bool is_locked(const _CTRL_WZ *wz) {
    return wz->bns.flag & kLockedOn;
}

// How much nearer it can come to its target before it is `reach` from it.
static float gap(const _CTRL_WZ *wz, float reach) {
    const float bulk =
        wz->bns.target ? std::max(giGetObjectRadius(wz->bns.target->unit) * 0.6f - kBodyRadius, 0.f) : 0;
    return GmLength(GmLevel(wz->bns.pos - wz->wzparam.trans)) - bulk - reach;
}

static bool has(const _CTRL_WZ *wz, int blow) {
    return GmkGetMeleeWindow(wz->wztype, blow).pow >= 0;
}

static float height_of_target(const _CTRL_WZ *wz) {
    return is_locked(wz) ? GmWzCentre(wz).y - wz->bns.pos.y : 0;
}

// `like` is the blow for which the pattern was made.
static void begin(_CTRL_WZ *wz, int pattern, int blow, int like = kBlowNone) {
    const float made_for = like < 0 ? 1 : float(GmkGetMeleeWindow(wz->wztype, like).start);
    const float start = like < 0 ? 1 : float(std::max(GmkGetMeleeWindow(wz->wztype, blow).start, 4));
    wz->act.pace = wz->updateframe.blow[blow] * std::max(made_for, 1.f) / start;
    GmWzBegin(wz, kWzStriking, pattern, wz->act.pace);
    wz->act.blow = blow;
    wz->act.swing = -1;
}

static void begin_rush(_CTRL_WZ *wz, int pattern, int blow, int like = kBlowNone) {
    begin(wz, pattern, blow, like);
    GmWzBoost(wz);
}

// A chain goes on from a blow or a dash that has just become free.
static void begin_chain(_CTRL_WZ *wz) {
    const int before = wz->status & kWzStriking ? wz->motion.legs : -1;
    const int link = before == WZ_STRIKE_1 || before == WZ_DASH ? 1 : before == WZ_STRIKE_2 ? 2 : 0;
    static constexpr int kUsual[] = {kBlowNormal, kBlowCont1, kBlowCont3};
    static constexpr int kWithoutPlainBlow[] = {kBlowCont1, kBlowCont2, kBlowCont3};
    begin(wz, WZ_STRIKE_1 + link, (has(wz, kBlowNormal) ? kUsual : kWithoutPlainBlow)[link]);
}

bool GmWzStartBlow(_CTRL_WZ *wz) {
    if (wz->weapon_type != kBladeInHand || wz->act.change || GmWzIsTethered(wz))
        return false;
    if (wz->status & kWzJumping) {
        if (!GmWzTakePress(wz, kReqAttack))
            return false;
        begin(wz, WZ_PLUNGE, kBlowJump2);
        return true;
    }
    if (GmWzCanBoost(wz) && has(wz, kBlowDashStab) && GmWzTakePress(wz, kReqCharged)) {
        begin_rush(wz, WZ_RAM, kBlowDashStab);
        return true;
    }
    if (!GmWzPressed(wz, kReqAttack))
        return false;
    const bool chains = has(wz, kBlowCont1), goes_on = wz->status & kWzStriking;
    const float distance = is_locked(wz) ? gap(wz, 0) : 0;
    if (wz->act.caught > 0 && has(wz, kBlowCounter)) {
        wz->act.caught = 0;
        begin(wz, WZ_STRIKE_1, kBlowCounter, kBlowNormal);
        return GmWzTakePress(wz, kReqAttack);
    }
    if (height_of_target(wz) > kAbove && distance <= kDashTo && GmWzCanBoost(wz) && has(wz, kBlowAntiAir)) {
        begin_rush(wz, WZ_UPPERCUT, kBlowAntiAir, kBlowDashV);
        return GmWzTakePress(wz, kReqAttack);
    }
    if (wz->status & kWzStepping) {
        const int blow = GmTurnTo(GmWzHeading(wz), GmHeading(wz->act.way)) > 0 ? kBlowDashR : kBlowDashL;
        if (!has(wz, blow) || distance > kDashTo)
            return false;
        begin(wz, WZ_DASH, blow, kBlowDashV);
        return GmWzTakePress(wz, kReqAttack);
    }
    const bool far = distance > (goes_on ? 2 * kDashFrom : kDashFrom) && distance <= kDashTo;
    if ((far || !chains) && GmWzCanBoost(wz))
        begin_rush(wz, WZ_DASH, kBlowDashV);
    else if (chains)
        begin_chain(wz);
    else
        return false;
    return GmWzTakePress(wz, kReqAttack);
}

// The first blows of a chain step after a target that the one before has pushed away.
static float lunge(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const float stride = sceVu0Dot(GmWzRootWay(wz), GmFacing(GmWzHeading(wz)));
    if (!is_locked(wz))
        return stride;
    const float left = gap(wz, kBladeReach);
    const bool closes = wz->act.swing < window.end && left < kDashFrom;
    return std::min(closes ? kLunge : stride, std::max(left, 0.f));
}

// Dash and ram arrive as their window opens. A unit that is too far away for that holds its wind-up.
static float rush(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const int swing = wz->act.swing;
    const float pace = wz->act.pace;
    const bool holds =
        float(GmWzPatternFrame(wz)) >= pace * float(std::max({window.start - 5, 2, swing + 1}));
    wz->motion.rate = holds ? 0 : pace;
    if (swing >= window.end || GmWzFlag(wz, WZF_FREE)) {
        wz->vernier_status = 0;
        return GmLength(wz->act.velocity) * 0.6f;
    }
    if (!is_locked(wz))
        return swing < window.start + 8 ? kRush * 0.7f : GmLength(wz->act.velocity) * 0.7f;
    const float left = std::max(gap(wz, wz->motion.legs == WZ_RAM ? 2 * kBodyRadius - 5 : kBladeReach), 0.f);
    const float in_time = left / float(std::max(window.start - swing, 1));
    return std::min({std::max(in_time, kRush / 2), kRush, left});
}

// It hangs on its thrusters until it can come down on its target with the window open.
static float plunge(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const bool presses = GmWzInfo[wz->wztype].melee == kMeleeBody;
    const float left = is_locked(wz) ? std::max(gap(wz, presses ? 0 : kBladeReach), 0.f) : 0;
    const float floor = is_locked(wz) ? wz->bns.pos.y : giGetYFloor(wz->wzparam.trans) - wz->coll_height;
    const float falling = std::max(floor - wz->coll_height - wz->wzparam.trans.y, 0.f) / kPlunge; // frames
    const bool in_time = float(wz->act.swing) + falling >= float(window.start);
    const bool dives = wz->grav.vy > kPlunge / 2 ||
                       (in_time && (left <= kPlunge * (falling + 1) || wz->act.frames > kLongestApproach));
    wz->act.lift = wz->grav.vy + 1 - (dives ? kPlunge : wz->grav.vy * 0.5f);
    wz->vernier_status = kVernierFiring;
    return is_locked(wz) ? std::min(kPlunge, left) : GmLength(wz->act.velocity) * 0.95f;
}

// It climbs to its target's height by the time when the window opens, and hangs there until it is over.
static void climb(_CTRL_WZ *wz, const MELEE_WINDOW &window) {
    const float left = height_of_target(wz) - 20, frames = float(std::max(window.start - wz->act.swing, 1));
    const float up = wz->act.frames < 4 || wz->act.swing > window.start + 8
                         ? 0
                         : std::clamp(left / frames, 0.f, kMostClimb);
    if (up > 0 || !(wz->grav.flg & kGravStands))
        wz->act.lift = wz->grav.vy + 1 + up;
}

void GmWzStrike(_CTRL_WZ *wz) {
    WZ_ACTION &act = wz->act;
    const MELEE_WINDOW window = GmkGetMeleeWindow(wz->wztype, act.blow);
    const int pattern = wz->motion.legs;
    const bool rushes = pattern == WZ_DASH || pattern == WZ_RAM || pattern == WZ_UPPERCUT;
    if (pattern == WZ_PLUNGE && wz->grav.flg & kGravStands && act.swing > window.start + 2) {
        act.velocity = {};
        return GmWzLand(wz);
    }

    // A rush always waits for one frame: the weapons tell two blows of a kind apart by the pause between
    // them.
    const bool near = !is_locked(wz) || gap(wz, kBladeReach) <= kRush * float(window.start);
    if (act.swing >= 0 || !rushes || (act.frames > 0 && near) || act.frames >= kLongestApproach) {
        act.swing++;
        wz->weapon_status = int16_t(act.blow);
    }
    if (act.swing == std::max(window.start - 3, 0))
        GmWzSound(wz, GmWzInfo[wz->wztype].melee <= kMeleeHeat ? SE_BLADE_SWING : SE_ARM_SWING);

    if (act.swing <= window.start || pattern == WZ_PLUNGE)
        GmWzFaceTarget(wz, rushes && act.swing > window.start - kCommitted ? kCommittedTurn : kBlowTurn);
    const float speed = rushes                 ? rush(wz, window)
                        : pattern == WZ_PLUNGE ? plunge(wz, window)
                                               : lunge(wz, window);
    if (pattern == WZ_UPPERCUT)
        climb(wz, window);
    act.velocity = GmFacing(GmWzHeading(wz)) * speed;
}
