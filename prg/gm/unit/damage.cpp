// What hits do to a unit, and its end.
#include "prg/gm/ai_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit/unit_core.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <climits>

constexpr float kGuardArc = 70 * kOneDegree;                                    // to each side
constexpr int kReelsFrom = 300;                                                 // stagger
constexpr int kRecoilsFrom = 400;                                               // stagger on the guard
constexpr int kAnswersWithin = 20, kHitStop = 3, kLongHitStop = 7, kBound = 12; // frames
constexpr int kFlinchesFrom = 30;                                               // damage
// Frames on its feet again, before which no hit throws it. A gun whose every hit throws would only keep it on
// the ground, where it takes no harm.
constexpr int kStandsFirm = 150;
constexpr int kStaggerFades = 4;        // in a frame
constexpr float kShockFades = 8.f / 30; // in a frame
constexpr int kExplosionHides = 90;     // frames of the explosion after which nothing is left to see

// ---- what a hit costs ----

// An electric field looks the same here, but does little in each frame.
static bool is_wrecks_blast(const _MK_BUL_HIT_STATUS &hit) {
    constexpr int kFromABlast = 50;
    return hit.wz_obj_no == kWholeUnit && hit.bul_kind == WP_NO_ATTACKER && hit.pow >= kFromABlast;
}

struct SPOT {
    float factor;
    WZ_BREAKABLE piece; // that wears
};
static SPOT spot_of(const _MK_BUL_HIT_STATUS &hit) {
    // It is a warning to whoever has brought a machine down from near, no punishment.
    constexpr float kWrecksBlast = 0.25f;
    const int part = hit.wz_obj_no;
    if (is_wrecks_blast(hit))
        return {kWrecksBlast, WZ_BREAKABLES};
    if (part == kPartHead)
        return {1.25f, WZB_SENSOR};
    if (part < kPartFirstArm)
        return {1, WZ_BREAKABLES};
    return {0.8f, part < kPartFirstLeg ? WZB_ARMS : WZB_LEGS};
}

// A wingman puts his heart into it when he has been called.
static float force_of(const _CTRL_WZ *attacker) {
    constexpr float kCalled = 2;
    if (!attacker)
        return 1;
    return attacker->strength.hurts * (gm_WzAIData[attacker->workno].flag & AI_SUPPORTING ? kCalled : 1);
}

// Whoever thinks before he strikes finds his enemy open: after a blow that his guard has caught, and from the
// side, out of a step.
static float opening(const _MK_BUL_HIT_STATUS &hit) {
    constexpr float kAfterCaughtBlow = 2, kFromAside = 1.6f;
    if (!hit.bUseSaber || !hit.user_wz || !GmWzRules(hit.user_wz).finds_openings)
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

// Where it goes. At arm's length a gun's mouth may be behind the shield that its shot is to strike. What
// comes straight from above counts as coming from the front.
static VECTOR way_of(const _CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit) {
    constexpr float kArmsLength = 300;
    const VECTOR way = hit.user_wz ? wz->wzparam.trans - hit.user_wz->wzparam.trans : VECTOR{};
    const bool close = !hit.bUseSaber && hit.user_wz && hit.user_wz != wz && GmLength(way) < kArmsLength;
    const VECTOR level = GmUnit(GmLevel(close ? way : hit.dir));
    return GmLength(level) > 0 ? level : GmFacing(GmWzHeading(wz)) * -1;
}

// A stab with the whole machine behind it breaks a guard, and a plunge comes from above it.
static bool is_guarded(const _CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit, const VECTOR &away) {
    const bool passes = hit.bUseSaber && (hit.act_kind == kBlowDashStab || hit.act_kind == kBlowJump2);
    return wz->act.guard >= kWzGuardFrames && !passes &&
           -sceVu0Dot(away, GmFacing(GmWzHeading(wz))) >= std::cos(kGuardArc);
}

// Whatever hurts at all takes at least 1.
static int part_of(int amount, float factor) {
    return amount > 0 ? std::max(int(std::lround(float(amount) * factor)), 1) : 0;
}

// What it has lost of late may reach what it has left. Of all that would come beyond that the player takes
// only a part, so that whoever runs into heavy fire has time to see what hits him, and to get out of it.
static int spared(const _CTRL_WZ *wz, int damage) {
    const float beyond = std::clamp(wz->shock + float(damage - wz->life), 0.f, float(damage));
    return wz->status & kWzStickAtRest ? 0 : int(beyond * GmWzRules(wz).spared);
}

static WZ_HARM harm_of(const _CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit) {
    // A blade finds the joints: against it all armour is alike, and what makes a machine last longer in a
    // mission helps it less.
    constexpr float kBladesShare = 0.75f;
    constexpr float kThroughGuard = 0.15f, kThroughBrokenGuard = 0.5f, kStaggerThroughGuard = 0.3f;
    const bool blade = hit.bUseSaber;
    const float endurance = 1 / wz->strength.lasts;
    WZ_HARM harm = {};
    harm.away = way_of(wz, hit);
    harm.guarded = is_guarded(wz, hit, harm.away);
    const SPOT spot = harm.guarded ? SPOT{1, WZB_SHIELD} : spot_of(hit);
    harm.piece = spot.piece;

    harm.armour = blade ? kWzMediumArmour : GmWzInfo[wz->wztype].armour;
    harm.endurance = blade ? std::pow(endurance, kBladesShare) : endurance;
    harm.part = spot.factor;
    harm.reeling = blade && wz->stagger >= kReelsFrom ? GmWzRules(wz).reeling : 1;
    harm.opening = opening(hit);
    harm.force = force_of(hit.user_wz);
    harm.dealt = part_of(wz->hit_pow,
                         harm.armour * harm.endurance * harm.part * harm.reeling * harm.opening * harm.force);

    const float through = !harm.guarded                  ? 1
                          : wz->status & kWzShieldBroken ? kThroughBrokenGuard
                                                         : kThroughGuard;
    const int most = hit.user_wz ? int(float(wz->life_max) * GmWzRules(wz).most) : INT_MAX;
    harm.damage = std::min(part_of(harm.dealt, through), most);
    harm.lost = harm.damage - spared(wz, harm.damage);
    // Whoever has brought the last one down from near has won.
    if (is_wrecks_blast(hit) && GmWzRules(wz).outlives_wrecks)
        harm.lost = std::min(harm.lost, std::max(int(wz->life) - 1, 0));
    harm.stagger = part_of(wz->hit_pow_accm, harm.guarded ? kStaggerThroughGuard : 1);
    return harm;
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

static void lose(_CTRL_WZ *wz, const WZ_HARM &harm) {
    wear(wz, harm.piece, harm.guarded ? harm.dealt - harm.damage : harm.damage);
    wz->shock += float(harm.lost);
    wz->life = std::max<int64_t>(wz->life - harm.lost, wz->flag & kWzUndying ? 1 : 0);
    wz->stagger += harm.stagger;
}

// ---- what is seen and heard of it ----

static void show(_CTRL_WZ *wz, const WZ_HARM &harm) {
    constexpr float kBreast = 20; // above its middle
    const VECTOR before_breast =
        GmWzCentre(wz) - VECTOR{0, kBreast, 0, 0} - harm.away * (1.3f * wz->coll_radius);
    const bool glances_off = harm.lost < harm.damage / 2; // So it sounds when he is spared.
    if (harm.guarded || glances_off)
        GmWzSound(wz, SE_GUARD);
    if (harm.guarded && wz->status & kWzHitByBlow) {
        GmkMakeClash(before_breast, harm.away);
        GmWzSound(wz, SE_CLASH);
    }
    if (harm.guarded)
        return;
    if (wz->status & kWzHitByBlow && wz->attack_wz && GmWzInfo[wz->attack_wz->wztype].melee == kMeleeBody) {
        // The rings of a ram lie between the two hulls, so the player sees it flash on his side of this one.
        constexpr float kOutOfHull = 60;
        const VECTOR to_eye = GmUnit(Cmn_Cam_Pos - GmWzCentre(wz));
        GmkMakeBulletHit(GmWzCentre(wz) + to_eye * kOutOfHull, to_eye * -1);
        GmWzSound(wz, SE_SLAM);
    } else if (harm.opening > 1) {
        GmkMakeBulletHit(before_breast, harm.away);
        GmWzSound(wz, SE_SLAM);
    }
}

// ---- what it does about it ----

static int stagger_limit(const _CTRL_WZ *wz) {
    return GmWzBody(wz).gait == WZG_LEGS ? 1000 : 1600;
}

// A blade that lands holds both for a moment. A shield binds it, and leaves time for an answer.
static void hold(_CTRL_WZ *wz, _CTRL_WZ *attacker, const WZ_HARM &harm) {
    if (harm.guarded)
        wz->act.caught = kAnswersWithin;
    if (!attacker)
        return;
    attacker->act.stop = harm.guarded ? kBound : harm.opening > 1 ? kLongHitStop : kHitStop;
    if (!harm.guarded) {
        wz->act.stop = attacker->act.stop;
        attacker->act.landed = true;
    }
}

static bool strikes_on(const _CTRL_WZ *wz, const WZ_HARM &harm) {
    const WZ_RULES &rules = GmWzRules(wz);
    return wz->status & kWzStriking && !harm.guarded &&
           (wz->status & kWzHitByBlow ? rules.strikes_on && harm.opening <= 1
                                      : harm.damage < rules.stroke_ends_from);
}

// False when the unit takes no further hits in this frame.
static bool react(_CTRL_WZ *wz, const WZ_HARM &harm) {
    const bool blade = wz->status & kWzHitByBlow, hard = wz->hit_pow_accm >= kRecoilsFrom;
    if (blade)
        hold(wz, wz->attack_wz, harm);
    if (wz->life == 0) {
        if (blade && wz->attack_wz) // The rest of the chain was meant for this one.
            GmWzTakePress(wz->attack_wz, kReqAttack);
        GmWzDie(wz, hard ? harm.away : VECTOR{});
        return false;
    }
    // Whom the mission lets live is beaten at 1 per cent, as missions count it, and falls when the player
    // hits him. Nobody else throws him, or he would lie, where nothing hits him, whenever the player could.
    const bool beaten = wz->flag & kWzUndying && 100 * wz->life / wz->life_max <= 1;
    if (beaten && !harm.guarded && wz->attack_wz && wz->attack_wz->paxpad) {
        GmWzKnockDown(wz, harm.away);
        return false;
    }
    const bool goes_on = strikes_on(wz, harm);
    if (wz->stagger > stagger_limit(wz)) {
        wz->stagger = 0;
        if (goes_on)
            return true;
        if (!beaten && wz->act.firm == 0 && harm.lost >= GmWzRules(wz).thrown_from)
            GmWzKnockDown(wz, harm.away);
        else if (harm.guarded)
            GmWzRecoil(wz, harm.away);
        else
            GmWzFlinch(wz, harm.away);
        return false;
    }
    if (harm.guarded && hard) {
        GmWzRecoil(wz, harm.away);
        return false;
    }
    if (!harm.guarded && !goes_on && harm.damage >= kFlinchesFrom)
        GmWzFlinch(wz, harm.away);
    // KEPT: a round of this one gun shields the unit from all that follows it in the table.
    return blade || wz->hit_bul_kind != WP_TAV_VALCAN;
}

static void note(_CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit) {
    const bool friendly = hit.user_wz ? hit.user_wz->belong == wz->belong
                                      : hit.user_unit && hit.user_unit->side == giGetSideOf(*wz);
    wz->attack_wz = hit.user_wz;
    wz->attack_unit = hit.user_unit;
    wz->hit_bul_kind = hit.bul_kind;
    wz->hit_pow = friendly ? 0 : hit.pow;
    wz->hit_pow_accm = friendly ? 0 : hit.pow_accm;
    wz->hit_dir = hit.dir;
    wz->harm = harm_of(wz, hit);
    wz->status |= kWzHit;
    GmWzSetStatus(wz, kWzHitOnGuard, wz->harm.guarded);
    GmWzSetStatus(wz, kWzHitByBlow, hit.bUseSaber);
}

static bool take(_CTRL_WZ *wz, const _MK_BUL_HIT_STATUS &hit) {
    note(wz, hit);
    lose(wz, wz->harm);
    show(wz, wz->harm);
    return react(wz, wz->harm);
}

void GmSetWzDamage(_CTRL_WZ *wz) {
    wz->status &= ~(kWzHit | kWzHitOnGuard | kWzHitByBlow);
    wz->stagger = std::max(wz->stagger - kStaggerFades, 0);
    // A machine that is whole has lost nothing yet.
    wz->shock = wz->life == wz->life_max ? 0 : std::max(wz->shock - kShockFades, 0.f);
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
