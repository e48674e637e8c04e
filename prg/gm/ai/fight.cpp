// A pilot in a fight: how it moves, attacks and defends itself, all by the rows of its character. In what
// follows, "the pilot" is the one whose `ai` this is, and "its target" the machine or field unit that it
// fights.
#include "prg/gm/ai/ai_core.h"
#include "prg/gm/field/field.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <utility>

namespace {

constexpr int kMoveEvery = 30;
constexpr float kElbowRoom = 250;   // that it wants free on a way that it has chosen
constexpr float kCloseEnough = 200; // it doesn't walk into its target
constexpr float kChainReach = 240, kDashReach = 900, kPlungeReach = 700, kPounceReach = 1400;
constexpr float kAimed = 12 * kOneDegree;
constexpr int kLongestAttack = 150; // frames, after which it thinks again
constexpr int kRapidFireFrames = 24;
constexpr int kAgainAfter = 8;
constexpr float kFarthestShot = 10000; // at a machine; a hit from beyond the gun's reach is luck
constexpr int kDefendEvery = 4, kGuardFrames = 20, kSlipsEvery = 60;
constexpr float kBlowThreatens = 500;
// How ready pilots are to defend themselves, in per cent: against a blow on its way at least so much, and
// more for a while after one has downed them; and against a special weapon, for which a machine visibly
// crouches.
constexpr int kReadyForBlows = 25, kWary = 60, kWaryFrames = 600, kReadyForSpecials = 60;
// A hit that staggers by kHardHit makes them so much readier for the next of its kind.
constexpr int kLearns = 5, kHardHit = 400, kMostLearnt = 20, kForgetsEvery = 30, kReadiest = 90;

bool is_blow(AI_ATTACK attack) {
    return attack >= AI_CHAIN;
}

float distance(const AI_DATA &ai) {
    return GmAI_IsThere(ai.combo.target) ? GmAI_Distance(ai.wz, ai.combo.target) : FLT_MAX;
}

template <class Band> const Band &band_at(const std::array<Band, 5> &bands, float distance) {
    for (const Band &band : bands)
        if (distance >= float(band.min) && distance < float(band.max))
            return band;
    return bands.back();
}

VECTOR to_target(const AI_DATA &ai) {
    return GmUnit(GmAI_WayTo(ai.wz, GmAI_TargetPos(ai.combo.target)));
}

VECTOR right_of(const VECTOR &way) {
    return {way.z, 0, -way.x, 0};
}

// The pilot spends only so much heat on manoeuvres, and keeps the rest for dodging and for blows. Under fire
// it spends none on them.
bool has_heat_to_spare(const AI_DATA &ai) {
    return ai.wz->vernier < ai.wz->vernier_overheat / 6 && ai.battle.grudge == 0;
}

void step(_CTRL_WZ *wz, const VECTOR &way) {
    wz->move = way;
    GmAI_Press(wz, kReqJump);
}

// With the stick aside, the same key would be a step.
void jump(AI_DATA &ai, int thrust) {
    ai.wz->move = {};
    if (GmAI_Press(ai.wz, kReqJump))
        ai.battle.thrust = thrust;
}

// ---- Reading an enemy ----

int attention(const AI_DATA &ai) { // per cent
    return ai.type.search.level / (ai.type.beginner ? 2 : 1);
}
bool is_attentive(const AI_DATA &ai) {
    return GmAI_Chance(attention(ai));
}

// `battle.even` counts the frames for which the target has kept its course. A way that bends slowly, as it
// does round an enemy, is still the same one, and a target that flinches hasn't changed it.
void watch_course(AI_DATA &ai) {
    constexpr float kFollows = 0.1f, kNewCourse = 5;
    AI_BATTLE_WORK &battle = ai.battle;
    const int slot = ai.combo.target.slot;
    const bool machine = slot >= 0 && GmWzIsAlive(GmCtrlWzWork[slot]);
    if (machine && GmCtrlWzWork[slot]->status & kWzFlinching)
        return;
    const VECTOR speed = machine ? GmLevel(GmCtrlWzWork[slot]->diff_vct) : VECTOR{};
    battle.course += (speed - battle.course) * kFollows;
    battle.even++;
    if (!machine || GmLength(speed - battle.course) > kNewCourse) {
        battle.course = speed;
        battle.even = 0;
    }
}

// Frames without a change of course, after which the pilot notices that. Keen eyes need fewer.
int sees_course_after(const AI_DATA &ai) {
    constexpr int kKeen = 90;
    return ai.type.search.level >= kKeen ? 20 : 30;
}

// A target that stands, or keeps running the same way, can be read: the pilot knows where it will be. This
// isn't used against wingmen, who may have to hold a post, against a target without rounds, which has to come
// straight at the pilot, nor against one that has its back to the pilot and can't see what is coming.
bool can_be_read(const AI_DATA &ai) {
    const int slot = ai.combo.target.slot;
    if (ai.battle.even < sees_course_after(ai) || (slot != kPlayerSlot && slot < kFirstEnemySlot))
        return false;
    const _CTRL_WZ *const mark = GmCtrlWzWork[slot];
    return !(mark->far.flag & kWeaponEmpty) &&
           std::fabs(GmAI_Bearing(mark, to_target(ai) * -1)) < kHalfTurn / 2;
}

// Within range such a target is also easy to hit. A pilot that sees this takes its heaviest gun, and fires
// until the target does something else.
bool is_easy_mark(const AI_DATA &ai) {
    return ai.wz->bns.flag & kLockInRange && can_be_read(ai);
}

// A target that can be read, and fires as soon as its gun is ready, will do so within the next frames.
bool is_about_to_be_shot_at(const AI_DATA &ai, int frames) {
    constexpr int kWindow = 2; // In the first of them the pilot may not be free.
    if (ai.combo.target.slot < 0)
        return false;
    const _CTRL_WZ *const enemy = GmCtrlWzWork[ai.combo.target.slot];
    return enemy->weapon_type == kGunInHand && !enemy->far.charge && !enemy->far.burst &&
           enemy->far.wait <= frames && enemy->far.wait > frames - kWindow && can_be_read(ai);
}

// The target reloads for long enough to be reached with the blade.
bool can_rush_reloading(const AI_DATA &ai) {
    constexpr int kTime = 45; // frames
    const int slot = ai.combo.target.slot;
    if (slot < 0 || ai.type.beginner || ai.type.battle[1].wp_select[AI_BLADE] == 0)
        return false;
    const _CTRL_WZ *const enemy = GmCtrlWzWork[slot];
    const float reach = ai.type.direct[AI_AIR_DASH - AI_CHAIN] > 0 ? kPounceReach : kDashReach;
    return enemy->weapon_type == kGunInHand && enemy->far.charge > kTime && distance(ai) < reach;
}

bool has_whip(const _CTRL_WZ *wz) {
    return wz->fix.kind >= 0 && GmkWeapon(wz->fix.kind)->chain;
}

// From here the pilot doesn't miss an easy mark.
float sure_distance(const _CTRL_WZ *wz) {
    constexpr float kSure = 0.6f, kWhips = 0.8f; // of its weapon's reach
    return has_whip(wz) ? GmWzWeaponReach(wz->fix) * kWhips : GmWzWeaponReach(wz->far) * kSure;
}

// The target is a machine, and too far away for the pilot to aim at.
bool is_out_of_reach(const AI_DATA &ai) {
    const AI_TARGET &target = ai.combo.target;
    return !target.field && GmAI_IsThere(target) &&
           distance(ai) > GmWzAimsWithin(ai.wz, GmCtrlWzWork[target.slot]);
}

// From out of reach hardly a shot hits, so the pilot comes nearer, also while it fires and dodges, or the
// target's shots would hold it where it is. A pilot that may only fire from afar does so too, if its preset
// lets it go for a target that is close.
bool has_to_close_in(const AI_DATA &ai) {
    if (ai.combo.target.slot < 0 || !GmAI_HasSight(ai))
        return false;
    const bool may_leave = ai.combo.conduct >= AI_SALLIES;
    if (is_out_of_reach(ai))
        return may_leave || ai.combo.attacktrig[AI_WHEN_CLOSE] >= AI_SALLIES;
    return may_leave && is_easy_mark(ai) && distance(ai) > sure_distance(ai.wz);
}

// ---- Moving ----

VECTOR chosen_way(const AI_DATA &ai) {
    const AI_BATTLE_WORK &battle = ai.battle;
    const VECTOR ahead = to_target(ai);
    return battle.way == AI_BACK    ? ahead * -1
           : battle.way == AI_SLIDE ? right_of(ahead) * float(battle.side)
                                    : VECTOR{};
}

// The pilot has left its post, and the target would draw it further away.
bool has_strayed(const AI_DATA &ai) {
    const VECTOR home = GmAI_WayTo(ai.wz, ai.combo.deffence_point);
    return ai.combo.conduct == AI_SALLIES && GmLength(home) > ai.combo.deffence_range &&
           sceVu0Dot(home, to_target(ai)) < 0;
}

// With its back to a wall it slides; with a wall at its side, to the other.
void give_way_to_walls(AI_DATA &ai) {
    AI_BATTLE_WORK &battle = ai.battle;
    for (int tries = 0; (battle.way == AI_BACK || battle.way == AI_SLIDE) &&
                        !GmAI_IsClear(ai.wz, chosen_way(ai), kElbowRoom);
         ++tries) {
        battle.way = tries < 2 ? AI_SLIDE : AI_FRONT;
        battle.side = -battle.side;
    }
}

// ---- Attacking ----

const _WEAPON &weapon_of(const _CTRL_WZ *wz, AI_ATTACK attack) {
    return attack == AI_CHARGED_SHOT ? wz->special : attack == AI_FIXED_GUN ? wz->fix : wz->far;
}

bool can_use(const AI_DATA &ai, AI_ATTACK attack) {
    const AI_TARGET &target = ai.combo.target;
    if (!target.field && GmCtrlWzWork[target.slot]->status & (kWzDown | kWzRising))
        return false;
    if (is_blow(attack))
        return !target.field;
    const _WEAPON &weapon = weapon_of(ai.wz, attack);
    const bool far_shot = !target.field && weapon.type != kThrown;
    return !(weapon.flag & kWeaponEmpty) && !weapon.charge && !weapon.overheat &&
           distance(ai) <= (far_shot ? kFarthestShot : GmWzWeaponReach(weapon));
}

float power_of_a_round(const _WEAPON &weapon) {
    const WEAPON &row = *GmkWeapon(weapon.kind);
    return float(row.chain ? row.chain->pow : row.flight ? row.flight->pow : row.shot.pow);
}

// The special weapon holds the pilot in its place. That pays when it hits much harder than the gun does.
// Under fire there is no time for a long salvo.
bool has_heavy_special(const AI_DATA &ai) {
    constexpr float kMuchHarder = 2.5f;
    const _CTRL_WZ *const wz = ai.wz;
    return can_use(ai, AI_CHARGED_SHOT) &&
           power_of_a_round(wz->special) > power_of_a_round(wz->far) * kMuchHarder &&
           (wz->special.burst_max == 1 || ai.battle.grudge == 0);
}

bool friend_is_in_line(const AI_DATA &ai) {
    const VECTOR from = GmWzCentre(ai.wz), line = GmAI_TargetPos(ai.combo.target) - from, way = GmUnit(line);
    return std::ranges::any_of(GmCtrlWzWork, [&](const _CTRL_WZ *other) {
        if (other == ai.wz || !GmWzIsAlive(other) || other->belong != ai.wz->belong)
            return false;
        const VECTOR to = GmWzCentre(other) - from;
        const float along = sceVu0Dot(to, way);
        return along > 0 && along < GmLength(line) && GmLength(to - way * along) < 2 * kBodyRadius;
    });
}

bool is_aimed(const AI_DATA &ai) {
    return GmAI_HasSight(ai) && std::fabs(GmAI_Bearing(ai.wz, to_target(ai))) < kAimed;
}

bool has_free_shot(const AI_DATA &ai) {
    return is_aimed(ai) && !friend_is_in_line(ai);
}

// The machine has such a blow, and it isn't out of place.
bool can_strike(const AI_DATA &ai, AI_ATTACK attack) {
    constexpr float kAbove = 150;
    const int blow = attack == AI_CHAIN ? kBlowNormal : kBlowDashV + int(attack - AI_DASH_V);
    const int slot = ai.combo.target.slot;
    if (slot < 0 || GmkGetMeleeWindow(*GmWzInfo[ai.wz->wztype].machine, blow).pow < 0)
        return false;
    const _CTRL_WZ *const target = GmCtrlWzWork[slot];
    // A pilot that can fly at its target doesn't run after it first.
    if (distance(ai) > kDashReach && ai.type.direct[AI_AIR_DASH - AI_CHAIN] > 0)
        return attack == AI_AIR_DASH;
    return attack == AI_COUNTER    ? target->weapon_type == kBladeInHand && distance(ai) < kDashReach
           : attack == AI_ANTI_AIR ? GmWzCentre(ai.wz).y - GmWzCentre(target).y > kAbove
                                   : true;
}

// A target that has caught two of the pilot's blows waits for the next one behind its guard. A stab goes
// through that.
AI_ATTACK draw_blow(const AI_DATA &ai) {
    constexpr int kSeesThrough = 2;
    if (ai.battle.caught >= kSeesThrough && !ai.type.beginner && can_strike(ai, AI_STAB))
        return AI_STAB;
    auto weights = ai.type.direct;
    for (int blow = AI_CHAIN; blow < AI_ATTACKS; ++blow)
        if (!can_strike(ai, AI_ATTACK(blow)))
            weights[size_t(blow - AI_CHAIN)] = 0;
    return AI_ATTACK(AI_CHAIN + GmAI_Draw(weights));
}

// False while the other weapon is in its hand, or on its way there.
bool takes_in_hand(_CTRL_WZ *wz, uint16_t weapon_type) {
    if (wz->weapon_type != weapon_type && !wz->act.change && wz->status & (kWzStanding | kWzMoving))
        GmAI_Press(wz, kReqChange);
    return wz->weapon_type == weapon_type && !wz->act.change;
}

void press(AI_DATA &ai, uint64_t key) {
    ai.battle.presses -= GmAI_Press(ai.wz, key);
}

// The key is held until it is charged and the moment is right.
void charge(AI_DATA &ai, bool now) {
    if (now && ai.wz->act.charge >= kWzChargeFrames)
        ai.battle.presses = 0;
    else
        ai.wz->req |= kReqAttack;
}

void shoot(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    const bool ready =
        GmWzWeaponReady(weapon_of(wz, battle.attack)) && wz->status & kWzArmsFree && has_free_shot(ai);
    if (battle.attack == AI_FIXED_GUN) {
        if (ready)
            press(ai, kReqFixed);
    } else if (!takes_in_hand(wz, kGunInHand)) {
        return;
    } else if (battle.attack == AI_CHARGED_SHOT) {
        charge(ai, ready && GmWzIsFree(wz));
    } else if (ready) {
        press(ai, kReqAttack);
        if (battle.persists && is_easy_mark(ai))
            battle.presses = 1;
    }
}

// The two states out of which most blows are struck. Each asks for its state, and is true once the pilot is
// in it.
bool steps_aside(AI_DATA &ai, float side) {
    if (!(ai.wz->status & kWzStepping) && GmWzIsFree(ai.wz))
        step(ai.wz, right_of(to_target(ai)) * side);
    return ai.wz->status & kWzStepping;
}
bool has_leapt(AI_DATA &ai) {
    if (GmWzIsFree(ai.wz) && distance(ai) < (ai.battle.attack == AI_AIR_DASH ? kPounceReach : kPlungeReach))
        jump(ai, 0);
    return ai.wz->status & kWzJumping && !ai.wz->act.crouches;
}

// One key starts every blow, so it brings about the state that asks for this one. True: it is time to press.
bool is_poised(AI_DATA &ai) {
    constexpr int kChasesFor = 75, kAwaitsBlow = 40; // frames; then it dashes after a target that keeps away
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    const bool hot = wz->vernier >= wz->vernier_overheat, flies = wz->status & kWzJumping;
    const bool is_high = wz->grav.vy > -8;
    switch (hot ? AI_CHAIN : battle.attack) {
    case AI_CUT_L:
    case AI_CUT_L2:
        return steps_aside(ai, -1);
    case AI_CUT_R:
    case AI_CUT_R2:
        return steps_aside(ai, 1);
    case AI_AIR_CUT:
        return has_leapt(ai);
    case AI_PLUNGE:
        return has_leapt(ai) && is_high;
    case AI_AIR_DASH:
        if (flies)
            wz->req |= kReqJump;
        return has_leapt(ai) && wz->vernier_status & kVernierHeld;
    case AI_COUNTER: // The answer follows by itself.
        battle.guard = battle.settle = kAwaitsBlow;
        battle.presses = 0;
        return false;
    case AI_DASH_H:
        wz->move = right_of(to_target(ai)) * float(battle.side);
        break;
    default:
        break;
    }
    if (flies)
        return has_leapt(ai) && is_high;
    const bool dashes = !hot && (battle.attack != AI_CHAIN || battle.attack_frames > kChasesFor);
    return GmWzIsFree(wz) &&
           (distance(ai) < kChainReach || (dashes && GmAI_IsClear(wz, to_target(ai), distance(ai))));
}

void strike(AI_DATA &ai) {
    constexpr int kGoesOn = 4; // the frame of a blow in which it asks for the next; the press waits
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    if (wz->status & kWzStriking && battle.attack != AI_STAB) {
        if (wz->act.swing == kGoesOn)
            press(ai, kReqAttack);
        return;
    }
    wz->move = {};
    if (distance(ai) > kCloseEnough)
        GmAI_Pursue(ai);
    const bool drawn = takes_in_hand(wz, kBladeInHand);
    const bool in_reach =
        drawn && is_aimed(ai) && distance(ai) < (battle.attack == AI_AIR_DASH ? kPounceReach : kDashReach);
    if (battle.attack == AI_STAB && wz->weapon_type == kBladeInHand)
        charge(ai, in_reach && GmWzIsFree(wz));
    else if (in_reach && is_poised(ai))
        press(ai, kReqAttack);
}

AI_WEAPON slot_of(AI_ATTACK attack) {
    return is_blow(attack)             ? AI_BLADE
           : attack == AI_CHARGED_SHOT ? AI_SPECIAL
           : attack == AI_FIXED_GUN    ? AI_FIX
                                       : AI_FAR;
}

// Frames until the next attack. A target of the field neither dodges nor guards: at full pace it would be
// gone before the player could come.
int pause_after(const AI_DATA &ai, const AI_BATTLE &band, size_t weapon) {
    constexpr int kSiegePace = 4, kBeginnersPace = 2;
    return band.wp_interval[weapon] * (ai.combo.target.field ? kSiegePace
                                       : ai.type.beginner    ? kBeginnersPace
                                                             : 1);
}

void end_attack(AI_DATA &ai) {
    AI_BATTLE_WORK &battle = ai.battle;
    const AI_BATTLE &band = band_at(ai.type.battle, distance(ai));
    const bool made = battle.presses <= 0;
    const bool again = made && !ai.combo.target.field && GmAI_Chance(band.cont);
    battle.attack_wait = again || !made ? kAgainAfter : pause_after(ai, band, slot_of(battle.attack));
    if (battle.persists && is_easy_mark(ai))
        battle.attack_wait = std::min(battle.attack_wait, kAgainAfter);
    battle.attack = AI_NO_ATTACK;
    if (made && !again && ai.combo.conduct >= AI_SALLIES && GmAI_Chance(band.leave)) {
        battle.way = AI_BACK;
        battle.move_wait = kMoveEvery;
        if (has_heat_to_spare(ai) && GmAI_IsClear(ai.wz, chosen_way(ai), 2 * kElbowRoom))
            step(ai.wz, chosen_way(ai));
    }
}

// ---- Defending ----

// A step that comes while the gun is still being raised is over too soon.
bool is_about_to_fire(const _CTRL_WZ *enemy) {
    constexpr int kLastFrames = 2;
    const auto is_raised = [](const _WEAPON &weapon) {
        return weapon.burst == 0 || weapon.wait <= kLastFrames;
    };
    return enemy->status & kWzFiring && is_raised(enemy->far) && is_raised(enemy->special);
}

// `enemy` has begun to attack, and points at `wz`.
bool menaces(const _CTRL_WZ *enemy, const _CTRL_WZ *wz) {
    const VECTOR way = GmAI_WayTo(enemy, wz->wzparam.trans);
    const float reach = is_about_to_fire(enemy)       ? enemy->radar_near
                        : enemy->status & kWzStriking ? kDashReach
                                                      : 0;
    return GmLength(way) < reach && std::fabs(GmAI_Bearing(enemy, way)) < kAimed;
}

// A shot of `enemy` will pass close by `wz` within a few frames.
bool shot_is_coming(const _CTRL_WZ *enemy, const _CTRL_WZ *wz) {
    constexpr float kFramesAhead = 14, kClose = 180;
    GmkGetWZBulInfo_StandBy();
    while (const _MK_BUL_WZINFO *shot = GmkGetWZBulInfo(enemy, 0)) {
        const VECTOR to = GmWzCentre(wz) - shot->pos, way = GmUnit(shot->dir);
        const float along = sceVu0Dot(to, way);
        _MK_BUL_DATA data;
        if (along > 0 && GmLength(to - way * along) < kClose &&
            GmkSetBulletBaseData(&data, shot->kind) == 0 &&
            along < std::max(data.spd, data.maxspd) * kFramesAhead)
            return true;
    }
    return false;
}

void defend(AI_DATA &ai, const AI_BATTLE &band, const _CTRL_WZ *enemy) {
    enum { kGuards, kSteps, kJumps };
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    const int how = GmAI_Draw(std::array{band.def_guard, band.def_step, band.def_jump});
    // A pilot that has just dodged a blow has to guard against the next one.
    const bool blow = enemy->status & kWzStriking;
    if (how == kGuards || (blow && battle.slipped > 0)) {
        battle.guard = kGuardFrames;
        return;
    }
    if (blow)
        battle.slipped = kSlipsEvery;
    // With its thrusters too hot, it comes on behind its shield, or changes its course.
    if (wz->vernier >= wz->vernier_overheat) {
        if (has_to_close_in(ai) && !(wz->status & kWzShieldBroken)) {
            battle.guard = kGuardFrames;
            return;
        }
        if (battle.move_wait < kMoveEvery - 2 * kDefendEvery) {
            battle.side *= battle.way == AI_SLIDE ? -1 : 1;
            battle.way = AI_SLIDE;
            battle.move_wait = kMoveEvery;
        }
        return;
    }
    battle.guard = 0;
    if (how == kJumps)
        return jump(ai, 0);
    constexpr float kSlant = 0.6f; // Further ahead, it would be a jump.
    const VECTOR ahead = GmUnit(GmAI_WayTo(wz, enemy->wzparam.trans)), right = right_of(ahead);
    if (GmAI_Chance(30) || !GmAI_IsClear(wz, right * float(battle.side), kElbowRoom))
        battle.side = -battle.side;
    step(wz, GmUnit(right * float(battle.side) + ahead * (has_to_close_in(ai) ? kSlant : 0)));
}

bool carries_enemy(const _CTRL_WZ *wz) {
    return std::ranges::any_of(GmCtrlWzWork, [=](const _CTRL_WZ *other) {
        return GmWzIsAlive(other) && other->belong != wz->belong && other->grav.flg & kGravOnMachine &&
               other->coll_wz == wz;
    });
}

bool is_drilled_guard(const AI_DATA &ai) {
    constexpr uint8_t kDrilled = 80;
    return band_at(ai.type.battle, distance(ai)).def_guard >= kDrilled;
}

// A shield that is raised when a far target fires would be down again when the shot comes. A pilot that
// guards rather than dodges fires on until the shot is near.
bool awaits_shots(const AI_DATA &ai) {
    constexpr float kFar = 3000;
    return distance(ai) > kFar && is_drilled_guard(ai) && can_be_read(ai);
}

// The pilot raises its shield just before a shot that it can time. If the shot takes long enough, the pilot
// leaps instead, so late that the shot goes to where it was.
bool meet_timed_shot(AI_DATA &ai) {
    constexpr float kTimeToLeap = 1800;
    constexpr int kRaisesBefore = 5, kLeapsBefore = 2; // frames
    const bool leaps = distance(ai) > kTimeToLeap;
    // The window has two frames, and he is asked in each: so often he notices about `attention` of the shots.
    const int chance = attention(ai) * attention(ai) / 100;
    if (awaits_shots(ai) || !is_about_to_be_shot_at(ai, leaps ? kLeapsBefore : kRaisesBefore) ||
        !GmAI_Chance(chance))
        return false;
    if (leaps)
        defend(ai, band_at(ai.type.battle, distance(ai)), GmCtrlWzWork[ai.combo.target.slot]);
    else
        ai.battle.guard = kGuardFrames;
    return true;
}

// A pilot that guards rather than dodges has its shield up while its gun reloads. Meanwhile only a stab or a
// blow from aside hurts it.
bool hides_while_reloading(const AI_DATA &ai) {
    const _CTRL_WZ *const wz = ai.wz;
    return wz->far.charge > 0 && wz->weapon_type == kGunInHand && ai.battle.attack == AI_NO_ATTACK &&
           ai.combo.target.slot >= 0 && !(wz->status & kWzShieldBroken) && GmAI_HasSight(ai) &&
           is_drilled_guard(ai);
}

int readiness(const AI_BATTLE_WORK &battle, const AI_BATTLE &band, bool blow) {
    const int least = !blow ? 0 : battle.wary ? kWary : kReadyForBlows;
    return std::min(std::max<int>(band.def_level, least) + battle.learnt[blow], kReadiest);
}

// Whether the pilot notices the attack that a slot has just begun. A raider that notices the player's counts
// all machines among its targets from then on.
bool GmAI_BattleJWDeffence(AI_DATA &ai, const AI_BATTLE &band, int slot) {
    const bool senses = GmAI_Chance(band.def_jw);
    if (senses && slot == kPlayerSlot && ai.combo.attacktrig[AI_WHEN_HURT] == AI_CARRIES_ON)
        ai.type.target |= AI_TARGET_EVERY_SLOT;
    return senses;
}

// The pilot gets readier for the kind of attack that has hurt it. What its guard has caught it answers: a
// shot at once, and a blow with its blade, if that is in its hand.
void heed_hits(AI_DATA &ai) {
    const _CTRL_WZ *wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    if (const int slot = ai.combo.target.slot; slot >= 0) {
        const _CTRL_WZ *const target = GmCtrlWzWork[slot];
        if (target->status & kWzHitByBlow && target->attack_wz == wz)
            battle.caught = target->status & kWzHitOnGuard ? battle.caught + 1 : 0;
    }
    battle.wary -= battle.wary > 0;
    battle.slipped -= battle.slipped > 0;
    if (ai.frames % kForgetsEvery == 0)
        for (int &learnt : battle.learnt)
            learnt -= learnt > 0;
    if (!(wz->status & kWzHit))
        return;
    const bool blow = wz->status & kWzHitByBlow;
    if (wz->status & kWzHitOnGuard) {
        battle.guard = std::min(battle.guard, 2);
        if (battle.attack == AI_NO_ATTACK)
            battle.attack_wait = 0;
    } else {
        battle.learnt[blow] =
            std::min(battle.learnt[blow] + kLearns * wz->hit_pow_accm / kHardHit, kMostLearnt);
    }
    if (!blow)
        return;
    if (wz->status & kWzDown) {
        battle.wary = kWaryFrames;
    } else if (wz->status & kWzHitOnGuard && wz->weapon_type == kBladeInHand && ai.combo.target.slot >= 0 &&
               wz->attack_wz == GmCtrlWzWork[ai.combo.target.slot]) {
        battle.guard = 0;
        GmAI_BeginAttack(ai, AI_CHAIN);
    }
}

} // namespace

const AI_MOVE &GmAI_MoveBand(const AI_DATA &ai) {
    return band_at(ai.type.move, distance(ai));
}

bool GmAI_HasSight(const AI_DATA &ai) {
    const WZ_LOCK &bns = ai.wz->bns;
    return bns.flag & kLockedOn && bns.unseen == 0 && AI_TARGET{bns.lockno_wz, bns.target} == ai.combo.target;
}

void GmAI_BattleMove(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    const AI_MOVE &band = GmAI_MoveBand(ai);
    const bool chooses = --battle.move_wait <= 0;
    if (chooses) {
        battle.move_wait = kMoveEvery;
        if (battle.way == AI_HOMEWARD || !GmAI_Chance(band.cont)) {
            battle.way = AI_WAY(GmAI_Draw(std::array{band.front, band.back, band.slide, band.stop}));
            battle.side *= GmAI_Chance(band.turn) ? -1 : 1;
            battle.walks = GmAI_Chance(band.walk);
        }
        if (has_to_close_in(ai)) {
            battle.way = AI_FRONT;
            battle.walks = false;
        }
        if (has_strayed(ai))
            battle.way = AI_HOMEWARD;
    }
    if (battle.way == AI_HOMEWARD)
        return GmAI_Travel(ai, ai.combo.deffence_point);
    if (!GmAI_HasSight(ai))
        return GmAI_Pursue(ai);

    // Whoever has a friend between itself and the target makes room for a shot.
    if (chooses && battle.way != AI_BACK && friend_is_in_line(ai))
        battle.way = AI_SLIDE;
    if (chooses || ai.frames % 4 == 0)
        give_way_to_walls(ai);
    if (battle.way != AI_FRONT)
        wz->move = chosen_way(ai);
    else if (distance(ai) > kCloseEnough)
        GmAI_Pursue(ai);
    // Whoever is fired at from beyond his own reach flies there.
    if (battle.way == AI_FRONT && battle.grudge > 0 && is_out_of_reach(ai))
        GmAI_Hurry(wz, wz->vernier_overheat / 2);
    // At arm's length it walks round its enemy: nobody could follow one who runs there.
    constexpr float kArmsLength = 250;
    if (battle.walks || (battle.way == AI_SLIDE && distance(ai) < kArmsLength))
        wz->move = wz->move * kWzWalkPart;

    if (!chooses || battle.attack != AI_NO_ATTACK || ai.steer.vault || !has_heat_to_spare(ai) ||
        !GmWzIsFree(wz))
        return;
    if (battle.way != AI_FRONT && battle.way != AI_STOP && GmAI_Chance(band.step))
        step(wz, chosen_way(ai));
    else if (GmAI_Chance(band.jump))
        jump(ai, 15 + GmAI_Roll(25));
}

void GmAI_BeginAttack(AI_DATA &ai, AI_ATTACK attack) {
    AI_BATTLE_WORK &battle = ai.battle;
    const AI_BATTLE &band = band_at(ai.type.battle, distance(ai));
    battle.attack = attack;
    battle.attack_frames = 0;
    battle.presses = 1;
    if (attack == AI_CUT_L2 || attack == AI_CUT_R2)
        battle.presses = 2;
    for (int links = attack == AI_CHAIN ? 3 : attack == AI_DASH_V; links > 0 && GmAI_Chance(band.cont);
         --links)
        ++battle.presses;
    battle.settle = attack == AI_FIXED_GUN && ai.wz->fix.contcnt_max ? kRapidFireFrames : 4;
    battle.stands = battle.persists = false;
    battle.leads = is_attentive(ai);
}

void GmAI_ChooseAttack(AI_DATA &ai) {
    AI_BATTLE_WORK &battle = ai.battle;
    watch_course(ai);
    if (battle.even == sees_course_after(ai) && is_easy_mark(ai))
        battle.attack_wait = std::min(battle.attack_wait, kAgainAfter);
    const bool rushes = can_rush_reloading(ai);
    if (rushes)
        battle.attack_wait = 0;
    if (battle.attack != AI_NO_ATTACK || --battle.attack_wait > 0 || !has_free_shot(ai))
        return;
    if (rushes)
        return GmAI_BeginAttack(ai, draw_blow(ai));
    const AI_BATTLE &band =
        band_at(ai.type.battle, battle.wary && distance(ai) < kDashReach ? 0 : distance(ai));
    const AI_ATTACK attacks[kAiWeapons] = {draw_blow(ai), AI_SHOT, AI_FIXED_GUN, AI_CHARGED_SHOT};
    size_t weapon = size_t(GmAI_Draw(band.wp_select));
    // The weapon that stands in for an unusable one is used as readily as that would have been.
    const bool easy = is_easy_mark(ai) && is_attentive(ai);
    const bool throws = weapon == AI_FIX && ai.wz->fix.type == kThrown;
    if (easy && weapon != AI_BLADE)
        weapon = (throws || has_whip(ai.wz)) && can_use(ai, AI_FIXED_GUN) ? AI_FIX
                 : has_heavy_special(ai)                                  ? AI_SPECIAL
                                                                          : AI_FAR;
    // Within a blade's way of its target, a pilot doesn't let more chances pass than these.
    constexpr int kHesitates = 2;
    const bool dares =
        band.wp_atklevel[weapon] > 0 && distance(ai) < kDashReach && battle.hesitated >= kHesitates;
    const bool uses = easy || dares || GmAI_Chance(band.wp_atklevel[weapon]);
    battle.hesitated = uses ? 0 : battle.hesitated + 1;
    if (!can_use(ai, attacks[weapon]))
        weapon = AI_FAR;
    if (!can_use(ai, attacks[weapon])) {
        battle.attack_wait = kAgainAfter;
    } else if (!uses) {
        battle.attack_wait = is_easy_mark(ai) ? kAgainAfter : pause_after(ai, band, weapon);
    } else {
        const int manner = weapon == AI_FAR ? GmAI_Draw(band.atk_normal) : 0;
        const bool charged = (manner == 2 || manner == 4) && can_use(ai, AI_CHARGED_SHOT);
        GmAI_BeginAttack(ai, charged ? AI_CHARGED_SHOT : attacks[weapon]);
        battle.stands = manner != 0;
        battle.leads |= easy;
        battle.persists = easy;
    }
}

void GmAI_BattleAttack(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    if (battle.attack == AI_NO_ATTACK)
        return;
    if (battle.stands && !(wz->status & kWzJumping) && !has_to_close_in(ai))
        wz->move = {};
    if (!battle.leads)
        wz->req |= kReqNoLead;

    if (++battle.attack_frames > kLongestAttack || wz->status & kWzDown ||
        (is_blow(battle.attack) && !can_use(ai, battle.attack))) {
        end_attack(ai);
    } else if (battle.presses > 0) {
        (is_blow(battle.attack) ? strike : shoot)(ai);
    } else if (battle.settle-- > 0) {
        if (battle.attack == AI_FIXED_GUN && wz->fix.contcnt_max)
            wz->req |= kReqFixed;
    } else if (!(wz->status & (kWzFiring | kWzSpecial)) && (!(wz->status & kWzStriking) || GmWzIsFree(wz))) {
        end_attack(ai);
    }
}

void GmAI_BattleDeffence(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    AI_BATTLE_WORK &battle = ai.battle;
    if (battle.thrust > 0 && --battle.thrust > 0 && wz->status & kWzJumping && GmLength(wz->move) > 0.3f)
        wz->req |= kReqJump;

    heed_hits(ai);
    if (GmWzIsFree(wz) && carries_enemy(wz)) // It steps out from under him.
        return step(wz, right_of(GmFacing(wz->wzparam.rotate.y)) * float(battle.side));

    const uint32_t menacing = std::exchange(battle.menacing, 0);
    bool may_react = GmWzIsFree(wz) && !ai.steer.vault && !(ai.flag & AI_IN_FILE);
    // Behind its shield it waits for the shot that it expects. A step would only uncover it.
    if (may_react && (meet_timed_shot(ai) || (battle.guard > 0 && can_be_read(ai))))
        may_react = false;
    for (int slot = 0; slot < kWzSlots; ++slot) {
        if (ai.search.defID[slot] & (AI_FRIEND | AI_ABSENT))
            continue;
        const _CTRL_WZ *enemy = GmCtrlWzWork[slot];
        battle.menacing |= uint32_t{menaces(enemy, wz)} << slot;
        if (!may_react)
            continue;
        const float apart = GmAI_Distance(wz, {slot});
        const AI_BATTLE &band = band_at(ai.type.battle, apart);
        const bool begins = (battle.menacing & ~menacing) >> slot & 1;
        const bool senses =
            begins && (GmAI_BattleJWDeffence(ai, band, slot) ||
                       (enemy->status & kWzSpecial && (GmAI_Chance(kReadyForSpecials) || is_easy_mark(ai))));
        const bool blow =
            battle.menacing >> slot & 1 && enemy->status & kWzStriking && apart < kBlowThreatens;
        const bool awaits = slot == ai.combo.target.slot && awaits_shots(ai);
        const int level = readiness(battle, band, blow);
        if (senses || (ai.frames % kDefendEvery == 0 && (awaits ? is_attentive(ai) : GmAI_Chance(level)) &&
                       (blow || shot_is_coming(enemy, wz)))) {
            ai.search.defID[slot] |= AI_DETECTED;
            ai.search.unseen[slot] = 0;
            defend(ai, band, enemy);
            may_react = false;
        }
    }
    if (hides_while_reloading(ai))
        battle.guard = std::max(battle.guard, 1);
    if (battle.guard > 0) {
        --battle.guard;
        wz->req |= kReqGuard;
    }
}
