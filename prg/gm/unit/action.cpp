// A unit's actions: which one follows which, and how it moves in each. Blows are in blow.cpp.
#include "prg/cmn/csystem.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"

// Of the type's running speed.
constexpr float kLamePace = 0.8f, kFlightPace = 2;
constexpr float kFramesToFullSpeed = 10, kFramesToStop = 6;

constexpr float kLockedTurn = 5 * kOneDegree, kAboutTurn = 15 * kOneDegree;
constexpr float kMostTwist = 100 * kOneDegree, kTwistRate = 18 * kOneDegree;

constexpr float kStepsFrom =
    50 * kOneDegree; // a stick that is further from the heading steps instead of jumping
constexpr float kLeap = 24, kClimb = 14;
constexpr float kHardLanding = 12; // from a slower fall it just walks on
constexpr float kQuick = 1.5f;     // the rate of jump, fall and rise
constexpr int kCooling = 6;
constexpr int kSafeAfterFlinch = 6, kSafeAfterRising = 30;
constexpr int kSpecialRecovers = 30;
constexpr int kShaken = 7; // frames of a flinch from a shot
constexpr int kStrikesFromStep = 6;
// The last frame in which a guard ends any stroke, and the frames before a blade strikes in which it comes
// down.
constexpr int kTakenBack = 4, kComesDown = 4;
constexpr float kDying = 2; // the rate of its end

static bool stands(const _CTRL_WZ *wz) {
    return wz->grav.flg & kGravStands;
}

static float running_speed(const _CTRL_WZ *wz) {
    return GmWzBody(wz).run * (wz->status & kWzLegsBroken ? kLamePace : 1);
}

// Of a way in the world, from the heading.
static float bearing(const _CTRL_WZ *wz, const VECTOR &way) {
    return GmTurnTo(GmWzHeading(wz), GmHeading(way));
}

static void lower_guard(_CTRL_WZ *wz) {
    if (wz->status & kWzGuarding)
        GmWzDropLayer(wz);
    wz->status &= ~kWzGuarding;
    wz->act.guard = 0;
}

// ---- beginnings ----

void GmWzBegin(_CTRL_WZ *wz, uint64_t action, int pattern, float rate) {
    wz->status = (wz->status & ~kWzActions) | action;
    wz->act.frames = 0;
    wz->act.crouches = pattern == WZ_JUMP;
    wz->weapon_status = kBlowNone;
    wz->vernier_status = 0;
    if (!(action & (kWzStanding | kWzMoving)))
        lower_guard(wz);
    if (!(action & kWzArmsFree))
        GmWzHoldFire(wz);
    GmWzPlay(wz, pattern, rate);
}

bool GmWzCanBoost(const _CTRL_WZ *wz) {
    return wz->vernier < wz->vernier_overheat;
}

static void heat(_CTRL_WZ *wz, int by) {
    wz->vernier = std::clamp<int64_t>(wz->vernier + by, 0, wz->vernier_max);
}

void GmWzBoost(_CTRL_WZ *wz) {
    heat(wz, wz->vernier_use_step);
    wz->vernier_status = kVernierFiring;
    GmWzSound(wz, SE_BOOST);
    GmWzShake(wz, kShakeLight, 10);
}

static void begin_step(_CTRL_WZ *wz, const VECTOR &way) {
    const float angle = bearing(wz, way);
    GmWzBegin(wz, kWzStepping,
              std::fabs(angle) > 0.7f * kHalfTurn ? WZ_STEP_B
              : angle < 0                         ? WZ_STEP_L
                                                  : WZ_STEP_R);
    wz->act.way = GmUnit(way);
    GmWzBoost(wz);
}

void GmWzLand(_CTRL_WZ *wz) {
    GmWzBegin(wz, kWzLanding, WZ_LAND);
    GmWzSound(wz, SE_LAND);
    GmWzShake(wz, kShakeHard, 10);
}

// A speed that loses this part of itself in every frame leads 1 / kBraking times as far.
constexpr float kBraking = 0.2f;

void GmWzRecoil(_CTRL_WZ *wz, const VECTOR &away) {
    wz->act.velocity = away * 12;
    GmWzShake(wz, kShakeLight, 10);
}

void GmWzFlinch(_CTRL_WZ *wz, const VECTOR &away) {
    const float from = bearing(wz, away * -1), side = std::fabs(from) / kHalfTurn;
    const bool aims = wz->far.burst > 0 && wz->far.burst == wz->far.burst_max;
    GmWzBegin(wz, kWzFlinching,
              side < 0.25f   ? WZ_HIT_FRONT
              : side > 0.75f ? WZ_HIT_BACK
              : from < 0     ? WZ_HIT_LEFT
                             : WZ_HIT_RIGHT,
              wz->updateframe.damage);
    wz->act.velocity = away * (40 * kBraking);
    wz->damage_wait = kSafeAfterFlinch;
    wz->act.stunned = wz->status & kWzHitByBlow;
    if (aims && GmWzRules(wz).fires_after_all)
        GmWzPressAgain(wz, kReqAttack);
    GmWzShake(wz, kShakeLight, 15);
}

void GmWzKnockDown(_CTRL_WZ *wz, const VECTOR &away) {
    GmWzBegin(wz, kWzDown, WZ_FALL, kQuick);
    wz->act.velocity = away * (200 * kBraking);
    GmWzSound(wz, SE_FALL);
    GmWzShake(wz, kShakeHard, 20);
}

void GmCallWzDeadMotion(_CTRL_WZ *wz) {
    GmWzDie(wz, {});
}

void GmWzDie(_CTRL_WZ *wz, const VECTOR &push) {
    if (wz->status & kWzDead)
        return;
    wz->life = 0;
    // A hard hit from ahead throws it on its back. All else lets it sink forward.
    const bool thrown = GmLength(push) > 0 && sceVu0Dot(push, GmFacing(GmWzHeading(wz))) < 0;
    GmWzBegin(wz, kWzDead, thrown ? WZ_FALL : WZ_DIE, kDying);
    wz->act.velocity = push * (250 * kBraking);
    GmWzShake(wz, kShakeHard, 30);
}

static bool start_leap(_CTRL_WZ *wz) {
    if (!GmWzCanBoost(wz))
        return false;
    const VECTOR right = GmFacing(GmWzHeading(wz) + kHalfTurn / 2);
    const VECTOR way = GmLength(wz->move) > 0.3f ? wz->move : wz->act.asked; // He may have let go by now.
    if (GmWzTakePress(wz, kReqStepL))
        begin_step(wz, right * -1);
    else if (GmWzTakePress(wz, kReqStepR))
        begin_step(wz, right);
    else if (!GmWzTakePress(wz, kReqJump))
        return false;
    else if (GmLength(way) > 0.3f && std::fabs(bearing(wz, way)) > kStepsFrom)
        begin_step(wz, way);
    else {
        GmWzBegin(wz, kWzJumping, WZ_JUMP, kQuick);
        GmWzSound(wz, SE_JUMP);
    }
    wz->act.asked = {};
    return true;
}

static bool start_special(_CTRL_WZ *wz) {
    if (wz->weapon_type != kGunInHand || wz->act.change || !GmWzWeaponReady(wz->special) ||
        !GmWzTakePress(wz, kReqCharged))
        return false;
    GmWzBegin(wz, kWzSpecial, WZ_CROUCH, wz->updateframe.chargeshot);
    GmWzStartSpecial(wz);
    return true;
}

// What a unit that is free does next. Without a request, the end of an action plays on.
static void choose(_CTRL_WZ *wz) {
    const bool idle = wz->status & (kWzStanding | kWzMoving);
    if (!stands(wz))
        return GmWzBegin(wz, kWzJumping, WZ_FLIGHT);
    if (wz->status & kWzDestroyed) // He has given up, and sits there until the end.
        return GmWzBegin(wz, kWzDown, WZ_YIELD);
    if (!GmWzIsTethered(wz) && (start_leap(wz) || start_special(wz) || GmWzStartBlow(wz)))
        return;
    const bool asked = GmLength(wz->move) > 0 || wz->turn != 0 || wz->act.held & (kReqGuard | kReqFixed) ||
                       GmWzPressed(wz, kReqAttack) || GmWzPressed(wz, kReqChange);
    if (!idle && (asked || GmWzPatternEnded(wz)))
        GmWzBegin(wz, kWzStanding, WZ_STAND);
}

bool GmWzIsFree(const _CTRL_WZ *wz) {
    if (wz->status & (kWzStanding | kWzMoving))
        return true;
    if (wz->status & (kWzJumping | kWzDown | kWzSpecial | kWzDead) || wz->motion.legs == WZ_PLUNGE)
        return false;
    // A shot shakes a machine, a blow stuns it.
    const int reels = wz->act.stunned ? GmWzRules(wz).stunned : kShaken;
    if (wz->status & kWzFlinching && wz->act.frames >= reels)
        return true;
    return GmWzFlag(wz, WZF_FREE) || GmWzPatternEnded(wz);
}

// ---- turning ----

static void turn_by(_CTRL_WZ *wz, float angle) {
    wz->wzparam.rotate.y = GmWrap(GmWzHeading(wz) + angle);
    GmWzSetStatus(wz, kWzTurning, std::fabs(angle) > 0.5f * kOneDegree);
}

// A machine that turns where it stands is heard. On its way its steps are louder.
static void sound_turn(_CTRL_WZ *wz) {
    constexpr uint32_t kLasts = 50; // vertical blanks
    static uint32_t began[kWzSlots];
    if (!(wz->status & kWzTurning) || CmnVSyncCnt - began[wz->workno] < kLasts)
        return;
    GmWzSound(wz, SE_BIG_SERVO);
    began[wz->workno] = CmnVSyncCnt;
}

void GmWzFaceTarget(_CTRL_WZ *wz, float most) {
    const VECTOR way = GmLevel(wz->bns.pos - wz->wzparam.trans);
    if (wz->bns.flag & kLockedOn && GmLength(way) > 30) // right overhead it has no direction
        turn_by(wz, GmTurnTo(GmWzHeading(wz), GmHeading(way), most));
}

static void steer(_CTRL_WZ *wz) {
    float &about = wz->act.about;
    if (GmWzTakePress(wz, kReqAbout) && about == 0) {
        GmWzUnlock(wz);
        about = kHalfTurn;
    }
    if (wz->bns.flag & kLockedOn)
        return GmWzFaceTarget(wz, kLockedTurn);
    const float part = std::min(about, kAboutTurn);
    about -= part;
    turn_by(wz, part > 0 ? part : wz->turn * kWzTurnRate);
}

// ---- the actions ----

static void keep_guard(_CTRL_WZ *wz) {
    if (!(wz->act.held & kReqGuard) || GmWzIsTethered(wz))
        return lower_guard(wz);
    if (wz->act.guard++ == 0) {
        GmWzHoldFire(wz);
        GmWzRaiseLayer(wz, WZ_GUARD, kWzGuardFrames + 1);
        wz->status |= kWzGuarding;
    }
}

// Standing and moving. The gait plays as fast as the unit goes, so that its feet hold. Returns the twist that
// the legs want: they turn into the way that it goes, while the waist keeps the aim.
static float walk(_CTRL_WZ *wz) {
    keep_guard(wz);
    steer(wz);
    heat(wz, -kCooling);
    const VECTOR stick = GmWzIsTethered(wz) ? VECTOR{} : wz->move;
    const bool moves = GmLength(stick) > 0;
    const float angle = moves ? bearing(wz, stick) : 0, run = running_speed(wz);
    // A few degrees of slack keep the legs from swinging to and fro where the two gaits meet.
    const bool back = std::fabs(angle) > kMostTwist + (wz->motion.legs == WZ_BACK ? -4 : 4) * kOneDegree;
    const float most = wz->status & (kWzWalkChosen | kWzGuarding) ? kWzWalkPart : back ? kWzBackPart : 1;
    const float pace = GmLength(stick) * most;

    VECTOR &velocity = wz->act.velocity;
    const VECTOR wanted = GmUnit(stick) * (pace * run);
    const bool brakes = sceVu0Dot(wanted - velocity, velocity) < 0;
    velocity = GmApproach(velocity, wanted, run / (brakes ? kFramesToStop : kFramesToFullSpeed));
    wz->status = (wz->status & ~kWzActions) | (moves ? kWzMoving : kWzStanding);

    if (!moves) {
        sound_turn(wz);
        GmWzKeepPlaying(wz, wz->status & kWzTurning ? WZ_TURN : WZ_STAND);
        wz->motion.rate = 1;
        return 0;
    }
    GmWzKeepPlaying(wz, back ? WZ_BACK : pace > 0.55f ? WZ_RUN : WZ_WALK);
    wz->motion.rate = GmLength(velocity) / GmWzMotionSpeed(wz);
    return back ? GmWrap(angle + kHalfTurn) : angle;
}

// The motion says how fast it goes, and the stick has said where.
static void step(_CTRL_WZ *wz) {
    steer(wz);
    const float speed = GmLength(wz->motion.root);
    // A step has to get it out of the way of a shot that has left: it hurries through its crouch, skidding
    // meanwhile, and through the leap's first frames.
    const bool gathers = wz->act.frames < 3 && speed < 1;
    wz->motion.rate = gathers ? 4 : wz->act.frames < 4 ? kQuick : 1;
    wz->act.velocity = gathers ? wz->act.velocity * 0.6f : wz->act.way * speed;
    if (wz->act.frames > 4 && !GmWzFlag(wz, WZF_THRUST) && speed < 10)
        wz->vernier_status = 0;
    if (wz->grav.vy > 0 && wz->vernier_status) // over an edge, the thrusters carry it
        wz->act.lift = 1;
}

static void take_off(_CTRL_WZ *wz) {
    wz->act.crouches = false;
    wz->grav.vy = -kLeap;
    wz->act.velocity = wz->move * (running_speed(wz) * 1.4f);
    wz->vernier_status = kVernierFiring;
    GmWzShake(wz, kShakeLight, 10);
}

static void fly(_CTRL_WZ *wz) {
    const float run = running_speed(wz), vy = wz->grav.vy;
    const bool level = GmLength(wz->move) > 0.3f;
    const bool thrusts =
        wz->act.held & kReqJump &&
        (wz->vernier_status & kVernierHeld ? wz->vernier < wz->vernier_max : GmWzCanBoost(wz));
    if (thrusts) {
        // The leap is left to run out first.
        wz->act.lift = std::clamp(vy + 1 + (level ? 0 : kClimb), 0.f, 3.5f);
        heat(wz, level ? wz->vernier_use_hover : wz->vernier_use);
        wz->vernier_status = kVernierFiring | kVernierHeld;
    } else if (vy > -kClimb || wz->vernier_status & kVernierHeld) {
        wz->vernier_status = 0;
    }
    wz->act.velocity = GmApproach(wz->act.velocity, wz->move * (run * (thrusts ? kFlightPace : 1.4f)),
                                  run / (thrusts ? 8 : 24));
}

static void jump(_CTRL_WZ *wz) {
    steer(wz);
    if (!wz->act.crouches) {
        if (GmWzPatternEnded(wz))
            GmWzPlay(wz, WZ_FLIGHT);
        fly(wz);
    } else if (GmWzFlag(wz, WZF_THRUST) || GmWzPatternEnded(wz)) {
        take_off(wz);
    } else {
        wz->act.velocity = wz->act.velocity * (1 - kBraking);
    }
}

// It goes on as far as it was pushed.
static void slide(_CTRL_WZ *wz) {
    if (wz->act.frames > 0)
        wz->act.velocity = wz->act.velocity * (1 - kBraking);
}

// A beaten machine is about to burst.
static bool is_beside_wreck(const _CTRL_WZ *wz) {
    constexpr float kBlast = 400;
    return std::ranges::any_of(GmCtrlWzWork, [&](const _CTRL_WZ *other) {
        return other && (other->status & (kWzDead | kWzDestroyed)) == kWzDead &&
               !(other->flag & kWzWreckStays) && GmLength(other->worldpos - wz->worldpos) < kBlast;
    });
}

// Who has struck his enemy down gets away from the wreck without ending his stroke. A guard that is asked for
// as a stroke begins comes instead of it, and once the stroke has hit, in place of its end.
static void break_off(_CTRL_WZ *wz) {
    const bool hit = wz->act.landed && wz->act.stop == 0 && wz->act.held & kReqGuard;
    const int strikes = GmkGetMeleeWindow(GmWzBody(wz), wz->act.blow).start - kComesDown;
    const bool begins =
        wz->act.frames <= kTakenBack || (GmWzRules(wz).guards_late && wz->act.swing < strikes);
    if (stands(wz) && (hit || (begins && GmWzTakePress(wz, kReqGuard))))
        return GmWzBegin(wz, kWzStanding, WZ_STAND);
    if (!stands(wz) || !is_beside_wreck(wz) || start_leap(wz))
        return;
    if (GmLength(wz->move) > 0.3f && std::fabs(bearing(wz, wz->move)) > kStepsFrom)
        GmWzBegin(wz, kWzStanding, WZ_STAND);
}

// The ends of actions that don't wait for a request.
static void finish(_CTRL_WZ *wz) {
    WZ_ACTION &act = wz->act;
    if (wz->status & kWzJumping && !act.crouches) {
        if (!stands(wz))
            GmWzStartBlow(wz);
        else if (wz->diff_vct.y >= kHardLanding || act.frames > 15)
            GmWzLand(wz);
        else
            GmWzBegin(wz, kWzStanding, WZ_STAND);
    } else if (wz->status & kWzStepping) {
        if (act.frames >= kStrikesFromStep)
            GmWzStartBlow(wz);
    } else if (wz->status & kWzStriking) {
        break_off(wz);
    } else if ((wz->status & (kWzDown | kWzDestroyed)) == kWzDown && GmWzPatternEnded(wz) && stands(wz)) {
        GmWzBegin(wz, kWzRising, WZ_RISE, kQuick);
    } else if (wz->status & kWzSpecial) {
        if (wz->special.burst > 0)
            act.frames = 0;
        if (act.frames >= kSpecialRecovers && !GmWzIsTethered(wz))
            GmWzBegin(wz, kWzStanding, WZ_STAND);
    }
}

static void tell_direction(_CTRL_WZ *wz) {
    wz->status &= ~(kWzAhead | kWzBack | kWzLeft | kWzRight);
    GmWzSetStatus(wz, kWzStickAtRest, GmLength(wz->move) == 0);
    if (!(wz->status & (kWzMoving | kWzStepping | kWzJumping)) || GmLength(wz->act.velocity) < 1)
        return;
    const float angle = bearing(wz, wz->act.velocity), side = std::fabs(angle) / kHalfTurn;
    wz->status |= side < 0.25f ? kWzAhead : side > 0.75f ? kWzBack : angle < 0 ? kWzLeft : kWzRight;
}

void GmWzAct(_CTRL_WZ *wz) {
    if (GmWzTakePress(wz, kReqWalk))
        wz->status ^= kWzWalkChosen;
    if (GmWzTakePress(wz, kReqRadar))
        wz->radar_mode ^= 1;
    wz->status &= ~kWzTurning;
    wz->act.lift = 0;

    if (wz->status & kWzRising)
        wz->damage_wait = kSafeAfterRising;
    if (GmWzIsFree(wz))
        choose(wz);
    else
        finish(wz);

    float twist = 0;
    switch (wz->status & kWzActions) {
    case kWzStanding:
    case kWzMoving:
        twist = walk(wz);
        break;
    case kWzStepping:
        step(wz);
        break;
    case kWzJumping:
        jump(wz);
        break;
    case kWzStriking:
        GmWzStrike(wz);
        if (!wz->vernier_status)
            heat(wz, -kCooling / 2);
        break;
    case kWzLanding:
    case kWzSpecial:
        steer(wz);
        slide(wz);
        break;
    default:
        slide(wz);
    }
    if (wz->act.stop == 0) // While a hit holds the pose, the whole body would turn with the legs.
        wz->motion.twist += std::clamp(twist - wz->motion.twist, -kTwistRate, kTwistRate);
    wz->act.frames++;
    tell_direction(wz);
}
