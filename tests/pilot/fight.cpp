// The pilot in a battle, with the first key set.
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit/unit.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "tests/pilot/pilot.h"
#include <deque>
#include <random>
#include <utility>

namespace {

constexpr Button kAttack = kCircle, kJump = kCross, kGuard = kSquare, kChange = kTriangle, kLock = kL2,
                 kFixedGun = kR2;

// ---- what it sees ----

struct Enemy {
    const void *identity; // the machine's record, or the entry of the target list
    const ISH_OBJECT *object;
    VECTOR middle;
    float weight;
    uint64_t status;           // of a machine
    bool shoots_at_me = false; // with something that hurts
    bool is_machine() const { return !object; }
};

struct Shot {
    VECTOR pos, dir;
    int pow;
};

struct Sight {
    std::vector<Enemy> enemies;
    std::vector<Shot> shots;
    std::vector<VECTOR> wrecks; // that are about to blow up

    const Enemy *find(const void *identity) const {
        const auto found = std::ranges::find(enemies, identity, &Enemy::identity);
        return found == enemies.end() ? nullptr : &*found;
    }
};

struct {
    Manner manner;
    const Orders *orders;
    std::minstd_rand chance;
    const _ISH_TARGET_INF *targets;
    std::deque<Sight> sights; // The oldest is the one that it acts on.
    int frame;
    Hand hand, last_hand;

    const void *chosen; // enemy
    std::vector<VECTOR> way;
    int next_search;
    float side = 1; // to which it circles
    int until_turn, until_lock, until_step, flight, charge, detour, guard, guarded, under_fire;
    int64_t life;
    VECTOR last_place;
} p;

const _CTRL_WZ &self() {
    return *GmCtrlWzWork[kPlayerSlot];
}

int some(int least, int most) {
    return least + int(p.chance() % unsigned(most - least + 1));
}

bool is_light(const _WEAPON &weapon) {
    return weapon.type == BUL_MACHINE_GUN || weapon.type == BUL_VALCAN;
}

void see_field(Sight &sight) {
    const Orders &orders = *p.orders;
    for (const _ISH_TARGET_INF *target = p.targets; target; target = target->next) {
        if ((target->kind == kVorxUnit || target->kind == kVorxObject) != (self().belong == kSideQuir))
            continue;
        const _ISH_THINKOBJ *const unit = target->think;
        if (unit ? !giIsResident(*unit) || unit->status & kThinkLost : target->unit->attr & kObjDestroyed)
            continue;
        const bool hunts_me =
            unit && unit->status & kThinkOnMachine && unit->lock_target.wz == &self() && unit->dist < 3500;
        const bool chief = unit && unit->id >= orders.chief.from && unit->id <= orders.chief.to;
        sight.enemies.push_back({target, target->unit, giGetObjectCenterPos(target->unit),
                                 chief  ? orders.chief.weight
                                 : unit ? std::min(orders.field_units, hunts_me ? 0.7f : orders.field_units)
                                        : orders.buildings,
                                 0});
    }
}

void look() {
    Sight sight;
    for (const _CTRL_WZ *wz : GmCtrlWzWork) {
        if (wz && wz->status & kWzDead && !(wz->status & kWzStopped) && !(wz->flag & kWzWreckStays))
            sight.wrecks.push_back(wz->worldpos);
        if (!GmWzIsAlive(wz) || wz->belong == self().belong)
            continue;
        const bool heavy =
            wz->status & kWzSpecial || (wz->status & kWzFiring && wz->far.type == BUL_BEAMRIFLE);
        sight.enemies.push_back({wz, nullptr, GmWzCentre(wz),
                                 p.orders->machines * (wz->life < wz->life_max / 2 ? 0.7f : 1), wz->status,
                                 heavy && wz->bns.lockno_wz == kPlayerSlot});
        GmkGetWZBulInfo_StandBy();
        while (const _MK_BUL_WZINFO *shot = GmkGetWZBulInfo(wz, 0))
            sight.shots.push_back({shot->pos, GmUnit(shot->dir), shot->pow});
    }
    see_field(sight);
    p.sights.push_back(std::move(sight));
    if (p.sights.size() > kReaction + 1)
        p.sights.pop_front();
}

bool in_sight(const VECTOR &feet, const Enemy &enemy) {
    ISH_SENSOR ground = {{feet - VECTOR{0, 100, 0, 0}, enemy.middle}}, map = ground;
    return !giGroundLineAtari(&ground) &&
           (!giMapLineAtariMain(&map, kObjNoObstacle, false) || giGetTopObject(map.object) == enemy.object);
}

const void *locked() {
    const WZ_LOCK &bns = self().bns;
    return bns.lockno_wz >= 0 ? static_cast<const void *>(GmCtrlWzWork[bns.lockno_wz]) : bns.target;
}

// It sticks to its choice unless another is much better.
const Enemy *choose(const Sight &sight) {
    const Enemy *best = nullptr;
    float least = 0;
    for (const Enemy &enemy : sight.enemies) {
        const float distance = GmLength(enemy.middle - self().worldpos);
        float cost = (distance + 500) * enemy.weight;
        if (enemy.identity == p.chosen || enemy.identity == locked())
            cost *= 0.6f;
        if (giCheckArea(enemy.middle) == kOutsideArea && distance > self().bns_range)
            cost *= 4;
        if (enemy.weight > 0 && (!best || cost < least)) {
            best = &enemy;
            least = cost;
        }
    }
    if (best && best->identity != p.chosen) {
        p.chosen = best->identity;
        p.next_search = 0;
    }
    return best;
}

// ---- its hands ----

void hold(Button button) {
    p.hand.button[button] = 1;
}

// A button has to be let go between two presses.
void tap(Button button) {
    p.hand.button[button] = 1 - p.last_hand.button[button];
}

void push_stick(const VECTOR &way) {
    constexpr float kNotches = 16; // Few enough to keep a recording short.
    const float angle = GmHeading(way) - GmCtrlCameraWork->course;
    p.hand.stick[kLeftX] = std::round(std::sin(angle) * kNotches) / kNotches;
    p.hand.stick[kLeftY] = std::round(-std::cos(angle) * kNotches) / kNotches;
}

void turn_to(const VECTOR &way) {
    const float angle = GmTurnTo(self().wzparam.rotate.y, GmHeading(way));
    if (std::fabs(angle) > 2 * kWzTurnRate)
        hold(angle > 0 ? kR1 : kL1);
}

void let_go_of_lock() {
    if (locked())
        hold(kLock);
}

void take_in_hand(int weapon_type) {
    if (self().weapon_type != weapon_type && !(self().status & kWzChanging) && p.frame % 8 == 0)
        hold(kChange);
}

bool cool(int64_t margin = 0) {
    return self().vernier + margin < self().vernier_overheat;
}

// ---- getting there ----

void travel(const VECTOR &goal, const std::function<bool(const VECTOR &)> &arrived) {
    const VECTOR at = self().worldpos, feet = {at.x, giGetYGround(at.x, at.z), at.z, 1};
    if (p.frame >= p.next_search) {
        p.way = find_way(feet, goal, arrived);
        p.next_search = p.frame + (p.way.empty() ? 60 : 150);
    }
    size_t passed = 0;
    while (passed < p.way.size() && GmLengthXZ(p.way[passed] - at) < 120)
        passed++;
    if (p.frame % 6 == 0) // It cuts corners.
        for (size_t i = passed; i < std::min(p.way.size(), size_t{12}); i++)
            if (can_walk(feet, p.way[i]))
                passed = i;
    p.way.erase(p.way.begin(), p.way.begin() + long(passed));
    if (passed && p.way.empty())
        p.next_search = 0;

    const VECTOR ahead = GmLevel((p.way.empty() ? goal : p.way.front()) - at);
    // Under fire it doesn't come straight at the guns.
    const VECTOR slant = GmFacing(GmHeading(ahead) + p.side * 50 * kOneDegree);
    const bool weaves =
        p.manner == kGood && p.frame < p.under_fire && !p.flight && can_walk(feet, feet + slant * 300);
    push_stick(weaves ? slant : ahead);
    turn_to(ahead);
    const bool faces_it = std::fabs(GmTurnTo(self().wzparam.rotate.y, GmHeading(ahead))) < 0.3f;
    if (!p.flight && faces_it && self().vernier < 100 && self().status & kWzMoving &&
        GmLength(ahead) > 1200 && p.frame >= p.under_fire && GmLengthXZ(goal - at) > 5000)
        p.flight = some(70, 100);
}

// When it has made no headway it flies, and tries another side.
void watch_headway() {
    constexpr int kEvery = 45;
    if (p.frame % kEvery)
        return;
    const bool pushes = p.hand.stick[kLeftX] != 0 || p.hand.stick[kLeftY] != 0;
    if (pushes && self().status & (kWzMoving | kWzStanding) &&
        GmLengthXZ(self().worldpos - p.last_place) < 60) {
        p.side = -p.side;
        p.next_search = 0;
        p.detour = some(20, 40);
    }
    p.last_place = self().worldpos;
}

void use_thrusters() {
    if (p.detour) { // It rises with the stick at rest, and then flies on.
        p.hand.stick[kLeftX] = p.hand.stick[kLeftY] = 0;
        hold(kJump);
        if (--p.detour == 0)
            p.flight = 40;
    } else if (p.flight) {
        p.flight--;
        hold(kJump);
    }
}

// ---- the fight ----

const Shot *coming_shot(const Sight &sight) {
    const auto shot = std::ranges::find_if(sight.shots, [](const Shot &shot) {
        const VECTOR to_me = GmWzCentre(&self()) - shot.pos;
        const float along = sceVu0Dot(to_me, shot.dir);
        return shot.pow >= 30 && along > 0 && along < 2500 &&
               GmLength(to_me - shot.dir * along) < 250 + along / 5;
    });
    return shot == sight.shots.end() ? nullptr : &*shot;
}

bool in_front(const VECTOR &place) {
    return std::fabs(GmTurnTo(self().wzparam.rotate.y, GmHeading(place - self().worldpos))) < 60 * kOneDegree;
}

// Across the line of fire. Towards the front the same key would be a jump.
VECTOR out_of_line(const VECTOR &line, const VECTOR &preferred) {
    VECTOR across = GmFacing(GmHeading(line) + kHalfTurn / 2);
    if (sceVu0Dot(across, preferred) < 0)
        across = across * -1;
    const bool blocked = !can_walk(self().worldpos, self().worldpos + across * 350);
    return in_front(self().worldpos + across) || blocked ? across * -1 : across;
}

// It takes on the shield what comes from close in front, and steps aside from the rest. True if that takes
// its hands for this frame. After guarding for long it answers, whatever comes.
bool defend(const Sight &sight, const VECTOR &aside) {
    constexpr int kLongestGuard = 60, kAnswer = 20;
    const _CTRL_WZ &wz = self();
    const float too_near_to_run = wz.belong == kSideQuir ? 1600 : 6000; // VORX's machines are wide and slow.
    if (p.manner != kGood || wz.status & kWzStriking || p.charge > 0)
        return false;
    for (const VECTOR &wreck : sight.wrecks)
        if (GmLength(wreck - wz.worldpos) < 650) {
            push_stick(wz.worldpos - wreck);
            if (cool() && GmLength(wreck - wz.worldpos) < 400 && in_front(wreck))
                tap(kJump);
            return true;
        }

    const Shot *const shot = coming_shot(sight);
    const bool can_step = p.until_step <= 0 && cool();
    VECTOR line = shot ? shot->dir : VECTOR{};
    bool threat = shot, ahead = shot && in_front(shot->pos) && !(wz.status & kWzStepping) &&
                                (!can_step || GmLength(shot->pos - wz.worldpos) < 2200);
    for (const Enemy &enemy : sight.enemies) {
        const float distance = GmLength(enemy.middle - wz.worldpos);
        if ((enemy.status & kWzStriking && distance < 900) || (enemy.shoots_at_me && distance < 6000)) {
            threat = true;
            if (!shot)
                line = wz.worldpos - enemy.middle;
            ahead |= distance < too_near_to_run && in_front(enemy.middle);
        }
        ahead |= wz.far.charge > kReaction && enemy.status & kWzFiring && distance < 4000 &&
                 in_front(enemy.middle);
    }
    if (ahead && !(wz.status & kWzShieldBroken && can_step))
        p.guard = 5;
    if (p.guarded >= kLongestGuard)
        p.guarded = -kAnswer;
    if (p.guard-- > 0 && ++p.guarded > 0) {
        hold(kGuard);
        push_stick(aside);
        return true;
    }
    p.guarded = std::min(p.guarded + (p.guard < 0), 0);
    if (!threat || !can_step)
        return false;
    push_stick(out_of_line(line, aside));
    tap(kJump);
    if (wz.status & kWzStepping)
        p.until_step = some(12, 24);
    return true;
}

void strike(const Enemy &enemy, const VECTOR &way, const VECTOR &aside) {
    take_in_hand(kBladeInHand);
    float distance = GmLengthXZ(way);
    ISH_SENSOR wall = {{GmWzCentre(&self()), GmWzCentre(&self()) + GmLevel(way)}};
    if (enemy.object && giMapLineAtariMain(&wall, kObjNoObstacle, true))
        distance = wall.dis + kBodyRadius + 30;
    const bool helpless = enemy.status & (kWzDown | kWzRising);
    push_stick(p.manner == kGood && distance > 1000 ? GmUnit(GmLevel(way)) + aside * 0.6f : way);
    if (distance > 1500 && cool(3 * self().vernier_use_step) && locked() == enemy.identity) {
        push_stick(way);
        hold(kJump);
    }
    if (self().weapon_type == kBladeInHand && !helpless &&
        (distance < 230 || (enemy.is_machine() && distance < 900 && cool())))
        tap(kAttack);
    else if (p.manner == kGood && distance < 2500 && !helpless && !cool())
        hold(kGuard);
}

void shoot(const Enemy &enemy, const VECTOR &way, const VECTOR &aside, float reach) {
    const _CTRL_WZ &wz = self();
    take_in_hand(kGunInHand);
    const float distance = GmLength(way), best = reach * (is_light(wz.far) ? 0.55f : 0.7f);
    const float closing = std::clamp((distance - best) / 500, -0.7f, 1.f);
    push_stick(p.manner == kGood ? GmUnit(GmLevel(way)) * closing + aside : way);
    if (wz.weapon_type != kGunInHand || !(wz.bns.flag & kLockInRange) || distance > reach)
        return;
    if (p.charge > 0) {
        if (--p.charge > 0)
            hold(kAttack);
    } else if (GmWzWeaponReady(wz.special) && distance > 1500 && !enemy.shoots_at_me &&
               some(0, enemy.is_machine() ? 150 : 60) == 0) {
        p.charge = kWzChargeFrames + 3;
    } else if (GmWzWeaponReady(wz.far)) {
        if (!(enemy.status & (kWzDown | kWzRising)) && some(0, 1) == 0)
            tap(kAttack);
    } else if (wz.far.charge > 0 && GmWzWeaponReady(wz.fix) && distance < GmWzWeaponReach(wz.fix)) {
        hold(kFixedGun);
    }
}

void attack(const Sight &sight, const Enemy &enemy) {
    const _CTRL_WZ &wz = self();
    const bool has_gun = !GmStage->ai.saber_only && !(wz.far.flag & kWeaponEmpty);
    const float reach = has_gun ? std::min(GmWzWeaponReach(wz.far), wz.bns_range) : 0;
    const float near = std::max(reach * 0.9f, 2000.f);
    const VECTOR way = enemy.middle - GmWzCentre(&wz);
    if (--p.until_turn <= 0) {
        p.side = some(0, 1) ? 1 : -1;
        p.until_turn = some(60, 180);
    }
    VECTOR aside = GmFacing(GmHeading(way) + p.side * kHalfTurn / 2);
    if (p.frame % 4 == 0 && wz.status & kWzOnGround && !can_walk(wz.worldpos, wz.worldpos + aside * 300)) {
        p.side = -p.side;
        aside = aside * -1;
    }
    if (wz.status & kWzOnGround && defend(sight, aside))
        return;

    const bool engaged = GmLength(way) < near + (locked() == enemy.identity ? 400 : 0) &&
                         (in_sight(wz.worldpos, enemy) || (locked() == enemy.identity && wz.bns.unseen < 12));
    if (!engaged) {
        if (locked() != enemy.identity || wz.bns.unseen || GmLength(way) > 2 * near)
            let_go_of_lock();
        take_in_hand(has_gun ? kGunInHand : kBladeInHand);
        return travel(enemy.middle, [&](const VECTOR &place) {
            return GmLength(enemy.middle - place) < near * 0.8f && in_sight(place, enemy);
        });
    }

    p.flight = 0;
    p.next_search = 0;
    if (p.manner == kGood && enemy.is_machine() && locked() == enemy.identity && !GmStage->is_extra() &&
        p.frame % 90 == 0)
        hold(p.frame % 180 ? kLeft : kRight); // It calls a wingman.
    if (locked() != enemy.identity) {
        turn_to(way);
        if (--p.until_lock <= 0) {
            hold(kLock);
            p.until_lock = kReaction;
        }
    }
    const bool close = enemy.is_machine() && (p.manner != kGood || wz.far.charge > 30) &&
                       GmLength(way) < (wz.weapon_type == kBladeInHand ? 700 : 250);
    // A machine gun takes minutes over a building.
    const bool hews = is_light(wz.far) && enemy.object && !enemy.object->think;
    if (!has_gun || close || hews)
        strike(enemy, way, aside);
    else
        shoot(enemy, way, aside, reach);
}

} // namespace

void begin_battle(Manner manner, unsigned seed, const Orders &orders) {
    p.manner = manner;
    p.orders = &orders;
    p.chance.seed(seed * 7919 + 1);
    p.targets = giGetTargetInfAll(nullptr);
}

Hand fly_frame() {
    p.last_hand = std::exchange(p.hand, {});
    p.frame++;
    p.until_step--;
    if (p.manner == kIdle || !GmWzIsAlive(&self()))
        return p.hand;
    look();
    if (std::exchange(p.life, self().life) > self().life)
        p.under_fire = p.frame + 150;
    const Sight &sight = p.sights.front();
    const VECTOR post = {p.orders->post.x, 0, p.orders->post.z, 1};
    if (const Enemy *enemy = choose(sight))
        attack(sight, *enemy);
    else if (post.x != 0 && GmLengthXZ(post - self().worldpos) > 600)
        travel(post, [&](const VECTOR &place) { return GmLengthXZ(post - place) < 400; });
    watch_headway();
    use_thrusters();
    return p.hand;
}
