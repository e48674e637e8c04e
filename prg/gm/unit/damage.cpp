// What hits do to a unit, and its end.
#include "prg/gm/ai_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <climits>

constexpr float kGuardArc = 70 * kOneDegree; // to each side
constexpr float kThroughGuard = 0.15f, kThroughBrokenGuard = 0.5f, kStaggerThroughGuard = 0.3f;
// A machine that reels gives way under a blade. A chain is to bring it down, and in full it would destroy
// most, and the player.
constexpr float kWhileReeling = 0.75f, kWhilePlayerReels = 0.5f;
constexpr int kReelsFrom = 300;                                                 // stagger
constexpr int kRecoilsFrom = 400;                                               // stagger on the guard
constexpr int kAnswersWithin = 20, kHitStop = 3, kLongHitStop = 7, kBound = 12; // frames
constexpr int kFlinchesFrom = 30;                                               // damage
constexpr int kStaggerFades = 4;                                                // in a frame
constexpr float kShockFades = 8.f / 30;                                         // in a frame
constexpr int kExplosionHides = 90; // frames of the explosion after which nothing is left to see

static int stagger_limit(const _CTRL_WZ *wz) {
    return GmWzBody(wz).gait == WZG_LEGS ? 1000 : 1600;
}

// The part of a blow that counts on a part of the body, and the piece that wears there.
struct WEAK_SPOT {
    float factor;
    WZ_BREAKABLE piece;
};
static WEAK_SPOT weak_spot(const _MK_BUL_HIT_STATUS &hit) {
    // The blast of a wreck is a warning to whoever has brought it down from near, no punishment. An electric
    // field looks the same here, but does little in each frame.
    constexpr float kWrecksBlast = 0.25f;
    constexpr int kFromABlast = 50;
    const int part = hit.wz_obj_no;
    if (part == kPartBlast && hit.bul_kind == WP_NO_ATTACKER && hit.pow >= kFromABlast)
        return {kWrecksBlast, WZ_BREAKABLES};
    if (part == kPartHead)
        return {1.25f, WZB_SENSOR};
    if (part < kPartFirstArm)
        return {1, WZ_BREAKABLES};
    return {0.8f, part < kPartFirstLeg ? WZB_ARMS : WZB_LEGS};
}

static void wear(_CTRL_WZ *wz, WZ_BREAKABLE piece, int by) {
    if (piece == WZ_BREAKABLES || wz->durability[piece] <= 0)
        return;
    wz->durability[piece] = std::max<int64_t>(wz->durability[piece] - by, 0);
    if (wz->durability[piece] > 0)
        return;
    GmWzBreakPiece(wz, piece);
    if (piece == WZB_SENSOR)
        wz->bns_range /= 2;
}

// A JOW has the player's rifle and armour, and a wingman in one would clear the field by himself. He strikes
// with its full force only when he has been called.
static float force_of(const _CTRL_WZ *attacker) {
    constexpr float kUncalled = 0.5f;
    const bool holds_back = attacker && (attacker->pilot == kPilotZud || attacker->pilot == kPilotWox) &&
                            GmWzInfo[attacker->wztype].far.kind[0] == WP_JOW_RIFLE &&
                            !(gm_WzAIData[attacker->workno].flag & AI_SUPPORTING);
    return holds_back ? kUncalled : attacker ? attacker->force : 1;
}

// A stab with the whole machine behind it breaks a guard, and a plunge comes from above it.
static bool passes_guard(const _MK_BUL_HIT_STATUS &hit) {
    return hit.bUseSaber && (hit.act_kind == kBlowDashStab || hit.act_kind == kBlowJump2);
}

// The player who thinks before he strikes finds his enemy open: after a blow that his guard has caught, and
// from the side, out of a step.
static float opening(const _MK_BUL_HIT_STATUS &hit) {
    constexpr float kAfterCaughtBlow = 2.5f, kFromAside = 1.6f;
    if (!hit.bUseSaber)
        return 1;
    switch (hit.act_kind) {
    case kBlowCounter:
        return kAfterCaughtBlow;
    case kBlowDashL:
    case kBlowDashR:
    case kBlowDashL2:
    case kBlowDashR2:
        return kFromAside;
    default:
        return 1;
    }
}

// Whatever hurts at all takes at least 1.
static int part_of(int amount, float factor) {
    return amount > 0 ? std::max(int(std::lround(float(amount) * factor)), 1) : 0;
}

// What the player has lost of late may reach what he has left. Of all that would come beyond that he takes
// only a part, so that whoever runs into heavy fire has time to see what hits him, and to get out of it. Who
// just stands there isn't spared.
static float shock; // what he has lost of late
static int spared(const _CTRL_WZ *wz, int damage) {
    constexpr float kSpared = 0.8f;
    if (!wz->paxpad)
        return damage;
    const float beyond = std::clamp(shock + float(damage - wz->life), 0.f, float(damage));
    const int lost = damage - (wz->status & kWzStickAtRest ? 0 : int(beyond * kSpared));
    shock += float(lost);
    return lost;
}

// Once the player is on his feet again, no hit throws him for so many frames, and one that wouldn't even make
// him flinch never does. Guns from afar could else keep him on the ground, and a guard would end in a fall.
constexpr int kStandsFirm = 150;
static bool stands_firm(const _CTRL_WZ *wz, int lost) {
    return wz->paxpad && (wz->act.firm > 0 || lost < kFlinchesFrom);
}

// Where it goes. At arm's length a gun's mouth may be behind the shield that its shot is to strike.
static VECTOR way_of(const _CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit) {
    constexpr float kArmsLength = 300;
    const VECTOR way = hit.user_wz ? wz->wzparam.trans - hit.user_wz->wzparam.trans : VECTOR{};
    const bool close = !hit.bUseSaber && hit.user_wz && hit.user_wz != wz && GmLength(way) < kArmsLength;
    return GmUnit(GmLevel(close ? way : hit.dir));
}

constexpr float kCaughtRing = 4, kOpenRing = 7; // so large is the ring of a caught blow, and of its answer

static VECTOR before_breast(const _CTRL_WZ *wz, const VECTOR &away) {
    constexpr float kBreast = 20; // above its middle
    return GmWzCentre(wz) - VECTOR{0, kBreast, 0, 0} - away * (1.3f * wz->coll_radius);
}

// False when the unit takes no further hits in this frame.
static bool take(_CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit) {
    const bool friendly = hit.user_wz && hit.user_wz->belong == wz->belong;
    wz->attack_wz = hit.user_wz;
    wz->attack_unit = hit.user_unit;
    wz->hit_bul_kind = hit.bul_kind;
    wz->hit_part = hit.wz_obj_no;
    wz->hit_pow = friendly ? 0 : hit.pow;
    wz->hit_pow_accm = friendly ? 0 : hit.pow_accm;
    wz->hit_dir = hit.dir;

    // What comes straight from above counts as coming from the front.
    const VECTOR facing = GmFacing(GmWzHeading(wz)), level = way_of(wz, hit);
    const VECTOR away = GmLength(level) > 0 ? level : facing * -1;
    const bool guarded = wz->act.guard >= kWzGuardFrames && !passes_guard(hit) &&
                         -sceVu0Dot(away, facing) >= std::cos(kGuardArc);
    wz->status |= kWzHit;
    GmWzSetStatus(wz, kWzHitOnGuard, guarded);
    GmWzSetStatus(wz, kWzHitByBlow, hit.bUseSaber);

    const WEAK_SPOT spot = guarded ? WEAK_SPOT{1, WZB_SHIELD} : weak_spot(hit);
    const float reels = wz->paxpad ? kWhilePlayerReels : kWhileReeling;
    const float follows = hit.bUseSaber && wz->stagger >= kReelsFrom ? reels : 1;
    const float opened = hit.user_wz && hit.user_wz->paxpad ? opening(hit) : 1;
    // A blade finds the joints: against it, heavy armour is no better than medium, and what makes a machine
    // last longer in a mission helps it less.
    constexpr float kBladesShare = 0.75f;
    const float plate = GmWzInfo[wz->wztype].armour,
                armour = hit.bUseSaber
                             ? std::max(plate, kWzMediumArmour) * std::pow(wz->plating, kBladesShare)
                             : plate * wz->plating;
    const int dealt = part_of(wz->hit_pow, armour * spot.factor * follows * opened * force_of(hit.user_wz));
    const float through = !guarded ? 1 : wz->status & kWzShieldBroken ? kThroughBrokenGuard : kThroughGuard;
    // The player survives the heaviest blow or beam of another machine, and can learn from it.
    const int most = hit.user_wz && wz->paxpad ? int(wz->life_max / 4) : INT_MAX;
    const int damage = std::min(part_of(dealt, through), most);
    wear(wz, spot.piece, guarded ? dealt - damage : damage);
    const int lost = spared(wz, damage);
    wz->life = std::max<int64_t>(wz->life - lost, wz->flag & kWzUndying ? 1 : 0);
    wz->stagger += part_of(wz->hit_pow_accm, guarded ? kStaggerThroughGuard : 1);
    if (guarded || lost < damage / 2) // A hit that he is spared sounds as if it had glanced off.
        GmWzSound(wz, SE_GUARD);
    if (guarded && hit.bUseSaber) { // The shield binds the blade, and leaves time for an answer.
        wz->act.caught = kAnswersWithin;
        GmkMakeClash(before_breast(wz, away), away, kCaughtRing);
        if (hit.user_wz)
            hit.user_wz->act.stop = kBound;
    }
    if (!guarded && hit.bUseSaber && hit.user_wz) {
        wz->act.stop = hit.user_wz->act.stop = opened > 1 ? kLongHitStop : kHitStop;
        hit.user_wz->act.landed = true;
        if (opened > 1) {
            GmkMakeClash(before_breast(wz, away), away, kOpenRing);
            GmWzSound(wz, SE_SLAM);
        }
    }

    if (wz->life == 0) {
        if (hit.bUseSaber && hit.user_wz) // The rest of the chain was meant for this one.
            GmWzTakePress(hit.user_wz, kReqAttack);
        GmWzDie(wz, hit.pow_accm >= kRecoilsFrom ? away : VECTOR{});
        return false;
    }
    // What is small doesn't stop the player's stroke, or he would never get near; and only an answer stops
    // that of a colossus.
    constexpr int kStopsABlow = 80;
    const bool shrugs =
        wz->paxpad ? !hit.bUseSaber && damage < kStopsABlow : wz->coll_radius > kBodyRadius && opened <= 1;
    const bool goes_on = wz->status & kWzStriking && !guarded && shrugs;
    if (wz->stagger > stagger_limit(wz)) {
        wz->stagger = 0;
        if (goes_on)
            return true;
        if (!stands_firm(wz, lost))
            GmWzKnockDown(wz, away);
        else if (guarded)
            GmWzRecoil(wz, away);
        else
            GmWzFlinch(wz, away);
        return false;
    }
    if (guarded && wz->hit_pow_accm >= kRecoilsFrom) {
        GmWzRecoil(wz, away);
        return false;
    }
    if (!guarded && !goes_on && damage >= kFlinchesFrom)
        GmWzFlinch(wz, away);
    // KEPT: a round of this one gun shields the unit from all that follows it in the table.
    return hit.bUseSaber || hit.bul_kind != WP_TAV_VALCAN;
}

void GmSetWzDamage(_CTRL_WZ *wz) {
    wz->status &= ~(kWzHit | kWzHitOnGuard | kWzHitByBlow);
    wz->stagger = std::max(wz->stagger - kStaggerFades, 0);
    if (wz->paxpad) // A machine that is whole has lost nothing yet.
        shock = wz->life == wz->life_max ? 0 : std::max(shock - kShockFades, 0.f);
    wz->act.caught -= wz->act.caught > 0;
    const bool lies = wz->status & (kWzDead | kWzDown | kWzRising);
    wz->act.firm = lies ? kStandsFirm : std::max(wz->act.firm - 1, 0);
    if (wz->damage_wait > 0 && --wz->damage_wait > 0)
        return;
    if (lies)
        return;
    for (const auto next : {GmkGetBulletStatus, GmkGetSaberStatus})
        for (const _MK_BUL_HIT_STATUS *hit = next(1); hit; hit = next(0))
            if (hit->wz == wz && !take(wz, *hit))
                return;
}

// It burns from its first frame, while it still falls. The effect says when it has burst.
void GmWzExplode(_CTRL_WZ *wz) {
    if (wz->flag & kWzWreckStays)
        return;
    if (wz->effect_flag & kWzEffExploded) {
        wz->effect_flag &= ~(kWzEffExplode | kWzEffExploded);
        wz->status |= kWzExploding | kWzDestroyed | kWzStopped;
        if (uint8_t &count = GmBrokenWzCount[wz->wztype]; count < UINT8_MAX)
            count++;
    } else if (!(wz->effect_flag & kWzEffExplode)) {
        wz->effect_flag |= kWzEffExplode;
        wz->effect_count = kExplosionHides;
    } else if (wz->effect_count > 0) {
        wz->effect_count--;
    }
    if (GmWzPatternEnded(wz))
        wz->status |= kWzExploding;
}
