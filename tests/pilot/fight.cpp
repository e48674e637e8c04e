// The pilot in a battle, with the first key set. It knows the game only from its sight, and makes up for
// that one's age by remembering what it has pressed since.
#include "prg/gm/unit/unit.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "tests/pilot/foresight.h"
#include <deque>
#include <random>
#include <utility>

namespace {

constexpr Button kAttack = kCircle, kJump = kCross, kGuard = kSquare, kChange = kTriangle, kLock = kL2,
                 kFixedGun = kR2;
constexpr int kSeesResult = kReaction + 2; // frames after a press
constexpr int kCallsEvery = 150;           // frames: now one wingman, now the other
constexpr float kQuarterTurn = kHalfTurn / 2;

struct {
    Manner manner;
    const Orders *orders;
    std::minstd_rand chance;
    int frame;
    const Sight *sight;
    std::deque<Move> moves;   // since that sight
    std::optional<Body> body; // as it must be by now
    Hand hand, last_hand;
    Move move; // of this frame

    const void *chosen; // enemy
    std::optional<Errand> errand;
    float side = 1; // to which it circles
    // The frames from which on it may do these things again.
    int next_choice, next_turn, next_lock, next_change, next_blow;
    int under_fire; // until this frame
    // Frames that are left: of flying to save time, of getting over an obstacle, of charging a shot.
    int flight, vault, charge;
    int cowered; // grows while it guards, for that alone wins nothing
    int64_t life;
    VECTOR last_place;
} p;

const _CTRL_WZ &self() {
    return p.sight->self;
}

int some(int least, int most) {
    return least + int(p.chance() % unsigned(most - least + 1));
}

bool is_light(const _WEAPON &weapon) {
    return weapon.type == BUL_MACHINE_GUN || weapon.type == BUL_VALCAN;
}

// Each of its hits throws the target down, where nothing can hurt that for seconds. So it comes after its
// shots with the blade, as long as it can bear the answers.
bool follows_up() {
    constexpr int kThrows = 1000; // stagger
    _MK_BUL_DATA shot;
    return p.manner == kGood && self().life > self().life_max / 2 &&
           GmkSetBulletBaseData(&shot, self().far.kind) == 0 && shot.pow_accm >= kThrows;
}
constexpr float kFollowsUpWithin = 900;

VECTOR way_to(const Enemy &enemy) {
    return enemy.middle + enemy.speed * kReaction - p.body->middle;
}

float bearing(const VECTOR &way) {
    return GmTurnTo(p.body->heading, GmHeading(way));
}

bool cool(int steps = 0) {
    return p.body->heat + steps * p.body->step_heat < p.body->too_hot;
}

bool is_hunted(float within) {
    return std::ranges::any_of(p.sight->enemies, [&](const Enemy &enemy) {
        return enemy.after_me && GmLength(way_to(enemy)) < within;
    });
}

// One that it may not beat is after it. It outruns that one, and lets the wingmen help with its real target.
bool flees() {
    return std::ranges::any_of(p.sight->enemies, [](const Enemy &enemy) {
        return enemy.kind == Enemy::kMachine && enemy.after_me && enemy.weight == 0;
    });
}

// It sticks to its choice unless another is much better, and a new choice it gives time to work.
float loyalty(const Enemy &enemy) {
    constexpr float kKnown = 0.6f, kFresh = 0.4f, kLockedGunner = 0.35f; // The lock takes long among many.
    const bool locked = enemy.identity == p.sight->locked, chosen = enemy.identity == p.chosen;
    const float part = locked && enemy.after_me && enemy.kind == Enemy::kFieldUnit ? kLockedGunner
                       : locked || chosen                                          ? kKnown
                                                                                   : 1;
    return chosen && p.frame < p.next_choice ? part * kFresh : part;
}

const Enemy *choose() {
    constexpr float kAtLeast = 500, kOutOfReach = 4, kLater = 100, kAtItsHeels = 1200;
    constexpr int kFreshFor = 90; // frames
    const std::vector<Enemy> &enemies = p.sight->enemies;
    // Buildings can wait while it is hunted. Marks can't, if the last machine's fall would end the battle;
    // but it doesn't turn its back on a blade for them.
    const bool hunted = is_hunted(self().bns_range);
    const bool last_chance = !is_hunted(kAtItsHeels) &&
                             std::ranges::count(enemies, Enemy::kMachine, &Enemy::kind) == 1 &&
                             std::ranges::count(enemies, Enemy::kMark, &Enemy::kind) > 0;
    const Enemy *best = nullptr;
    float least = 0;
    for (const Enemy &enemy : enemies) {
        const float distance = GmLength(way_to(enemy));
        float cost = (distance + kAtLeast) * enemy.weight * loyalty(enemy);
        if (last_chance ? enemy.kind == Enemy::kMachine : enemy.kind >= Enemy::kBuilding && hunted)
            cost *= kLater;
        if (enemy.outside && distance > self().bns_range)
            cost *= kOutOfReach;
        if (enemy.weight > 0 && (!best || cost < least)) {
            best = &enemy;
            least = cost;
        }
    }
    if (best && std::exchange(p.chosen, best->identity) != best->identity) {
        p.next_choice = p.frame + kFreshFor;
        forget_way();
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

// It waits to see what the press has done before it makes another.
void press_once(Button button, int &next) {
    if (p.frame < next)
        return;
    hold(button);
    next = p.frame + kSeesResult;
}

void go(const VECTOR &way) {
    p.move.way = GmUnit(GmLevel(way));
}

void turn_to(const VECTOR &way) {
    if (const float angle = bearing(way); std::fabs(angle) > 2 * kWzTurnRate)
        p.move.turn = angle > 0 ? 1 : -1;
}

void take_in_hand(int weapon_type) {
    if (self().weapon_type != weapon_type && !(self().status & kWzChanging))
        press_once(kChange, p.next_change);
}

void make_move() {
    constexpr float kNotches = 16; // Few enough to keep a recording short.
    const Move &move = p.move;
    if (GmLength(move.way) > 0) {
        const float course = p.sight->course + p.body->heading - self().wzparam.rotate.y;
        const float angle = GmHeading(move.way) - course;
        p.hand.stick[kLeftX] = std::round(std::sin(angle) * kNotches) / kNotches;
        p.hand.stick[kLeftY] = std::round(-std::cos(angle) * kNotches) / kNotches;
    }
    if (move.turn != 0)
        hold(move.turn > 0 ? kR1 : kL1);
    if (move.gait == Move::kSteps)
        tap(kJump);
    else if (move.gait != Move::kRuns)
        hold(move.gait == Move::kGuards ? kGuard : kJump);
}

// ---- getting there ----

void travel(const Errand &errand) {
    constexpr float kPassed = 100, kSlant = 50 * kOneDegree;
    constexpr float kLongLeg = 1200, kLongWay = 5000, kWatchedFrom = 6000;
    const bool outruns = flees();
    p.errand = errand;
    const VECTOR at = p.body->middle;
    const std::vector<VECTOR> &way = p.sight->way;
    const auto next = std::ranges::find_if(way, [&](const VECTOR &point) {
        return GmLengthXZ(point - at) > kPassed &&
               sceVu0Dot(GmLevel(point - at), point - self().worldpos) > 0;
    });
    const VECTOR ahead = GmLevel((next == way.end() ? errand.place : *next) - at);
    // Under fire it doesn't come straight at the guns.
    const VECTOR slant = GmFacing(GmHeading(ahead) + p.side * kSlant);
    const bool under_fire = p.frame < p.under_fire;
    go(p.manner == kGood && under_fire && !p.flight && p.sight->is_open(slant) ? slant : ahead);
    turn_to(ahead);
    if (is_hunted(kWatchedFrom) && !outruns) // In the air it could neither step nor guard.
        p.flight = 0;
    else if (!p.flight && (!under_fire || outruns) && std::fabs(bearing(ahead)) < 0.3f &&
             p.body->heat < 100 && self().status & kWzMoving && GmLength(ahead) > kLongLeg &&
             (GmLengthXZ(errand.place - at) > kLongWay || outruns))
        p.flight = some(70, 100);
}

constexpr int kFliesOn = 40; // the last frames of a vault

// When it has made no headway it flies, and tries another side.
void watch_headway() {
    constexpr int kEvery = 45;
    if (p.frame % kEvery)
        return;
    const bool pushes = GmLength(p.moves.front().way) > 0 && GmLength(self().diff_vct) < 3;
    if (pushes && self().status & (kWzMoving | kWzStanding) &&
        GmLengthXZ(self().worldpos - p.last_place) < 60) {
        p.side = -p.side;
        p.vault = kFliesOn + some(20, 40);
        forget_way();
    }
    p.last_place = self().worldpos;
}

void use_thrusters() {
    if (p.vault > kFliesOn) // It rises with the stick at rest.
        p.move = {};
    if (p.vault || p.flight)
        p.move.gait = Move::kFlies;
    p.vault -= p.vault > 0;
    p.flight -= p.flight > 0;
}

// ---- defence ----

// A blow would keep it from defending itself.
void hold_blade() {
    if (self().weapon_type == kBladeInHand)
        p.hand.button[kAttack] = 0;
}

void leave_wrecks() {
    constexpr float kBlast = 650, kTooNearToRun = 400;
    for (const VECTOR &wreck : p.sight->wrecks)
        if (GmLength(wreck - p.body->middle) < kBlast) {
            p.move = {.turn = p.move.turn};
            hold_blade();
            go(p.body->middle - wreck);
            if (p.body->can_step() && GmLength(wreck - p.body->middle) < kTooNearToRun &&
                std::fabs(bearing(p.move.way)) > kQuarterTurn)
                p.move.gait = Move::kSteps;
        }
}

// If what it meant to do would get it hurt, it takes the move that does least harm. A change of course costs
// little; a step costs heat, and a guard its own shots.
void defend() {
    constexpr float kStepsFrom = 60 * kOneDegree; // Further ahead, the same key would be a jump.
    constexpr float kDetourCost = 5, kGuardCost = 8, kStepCost = 45, kCostOfHeat = 0.05f,
                    kCostOfCowering = 0.5f;
    constexpr float kWorseThanABlow = 100;
    constexpr int kLightShell = 30;
    const Body &body = *p.body;
    const Move meant = p.move;
    float least = harm_of(meant, body, *p.sight);
    if (least > kWorseThanABlow)
        hold_blade();
    // Tanks are too many to step or guard for each. Against them it only keeps moving.
    const bool serious = std::ranges::any_of(
        p.sight->threats, [](const Threat &threat) { return threat.pow > kLightShell || threat.led > 0; });
    const auto consider = [&](const Move &move, float cost) {
        if (cost < least && (cost += harm_of(move, body, *p.sight)) < least) {
            least = cost;
            p.move = move;
        }
    };
    if (serious)
        consider({meant.way, Move::kGuards, meant.turn}, kGuardCost + float(p.cowered) * kCostOfCowering);
    for (int eighth = 0; eighth < 8; eighth++) {
        const VECTOR way = GmFacing(body.heading + float(eighth) * kQuarterTurn / 2);
        if (!p.sight->is_open(way))
            continue;
        const float detour = kDetourCost * (2 - sceVu0Dot(way, meant.way));
        consider({way, Move::kRuns, meant.turn}, detour);
        if (serious && body.can_step() && std::fabs(bearing(way)) > kStepsFrom && !p.last_hand.button[kJump])
            consider({way, Move::kSteps, meant.turn}, detour + kStepCost + float(body.heat) * kCostOfHeat);
    }
    p.cowered = p.move.gait == Move::kGuards ? p.cowered + 2 : std::max(p.cowered - 1, 0);
    if (p.move.gait != meant.gait || GmLength(p.move.way - meant.way) > 0) {
        p.flight = 0;
        if (const float aside = std::sin(bearing(p.move.way)); std::fabs(aside) > 0.5f)
            p.side = aside > 0 ? 1 : -1;
    }
}

// ---- attack ----

bool is_helpless(const Enemy &enemy) {
    return enemy.status & (kWzDown | kWzRising);
}

// Against another blade it strikes once, and covers itself until it has seen what came of that.
void fence(const Enemy &enemy, float distance, bool in_reach) {
    constexpr float kSafeFrom = 400;
    constexpr int kBlowTakes = 45, kPatience = 10;
    const bool rested = p.frame >= p.next_blow;
    const bool opening = enemy.status & kWzFlinching || p.frame >= p.next_blow + kPatience ||
                         (rested && distance > kSafeFrom && !(enemy.status & (kWzGuarding | kWzStriking)));
    if (opening && in_reach) {
        tap(kAttack);
        p.next_blow = p.frame + kBlowTakes;
    } else if (!rested || distance < kSafeFrom) {
        p.move.gait = Move::kGuards;
    }
}

void strike(const Enemy &enemy, const VECTOR &aside) {
    constexpr float kChainReach = 230, kDashReach = 900, kOwnBulk = 80, kStandsOff = 700, kFliesFrom = 1500;
    take_in_hand(kBladeInHand);
    const VECTOR way = way_to(enemy), ahead = GmUnit(GmLevel(way));
    const float distance = p.sight->wall ? *p.sight->wall + kOwnBulk : GmLengthXZ(way);
    const bool locked = p.sight->locked == enemy.identity;
    if (p.manner == kGood && is_helpless(enemy))
        return go(distance < kStandsOff ? aside - ahead : aside);
    go(p.manner == kGood && distance > 1000 ? ahead + aside * 0.6f : ahead);
    if (distance > kFliesFrom && cool(3) && locked)
        p.move = {ahead, Move::kFlies};
    if (self().weapon_type != kBladeInHand || is_helpless(enemy))
        return;
    if (p.manner == kGood && locked && distance < GmWzWeaponReach(self().fix) && self().fix.contcnt_max)
        hold(kFixedGun);
    const bool in_reach = distance < kChainReach ||
                          (enemy.kind == Enemy::kMachine && locked && distance < kDashReach && cool());
    if (p.manner == kGood && enemy.status & kWzBladeInHand && distance < kDashReach)
        fence(enemy, distance, in_reach);
    else if (in_reach)
        tap(kAttack);
}

// It backs away from machines that are near, whichever it is fighting.
VECTOR elbow_room() {
    constexpr float kNear = 2500;
    VECTOR away = {};
    for (const Enemy &enemy : p.sight->enemies)
        if (const VECTOR way = GmLevel(way_to(enemy));
            enemy.kind == Enemy::kMachine && enemy.after_me && enemy.identity != p.chosen)
            away += GmUnit(way) * -std::max(1 - GmLength(way) / kNear, 0.f);
    return away * 2;
}

void shoot(const Enemy &enemy, const VECTOR &aside, float reach) {
    constexpr float kBestPart = 0.75f, kBestPartOfSpray = 0.65f; // of its reach
    constexpr float kFarEnough = 3750; // From farther away, too many shells miss who keeps moving.
    constexpr float kTooNear = 1500;
    constexpr float kOutOfItsReach = 1000; // with blade and whip
    const _CTRL_WZ &wz = self();
    take_in_hand(kGunInHand);
    const VECTOR way = way_to(enemy), ahead = GmUnit(GmLevel(way));
    const float distance = GmLength(way),
                best = enemy.kind == Enemy::kMachine && follows_up()
                           ? kFollowsUpWithin
                           : std::min(reach * (is_light(wz.far) && enemy.kind == Enemy::kMachine
                                                   ? kBestPartOfSpray
                                                   : kBestPart),
                                      kFarEnough);
    // With more than a little of the stick pulled back, the legs would only walk.
    const float closing = std::clamp((distance - best) / 500, distance < kTooNear ? -1.f : -0.15f, 1.f);
    go(p.manner == kGood ? ahead * closing + aside + elbow_room() : way);
    if (flees() && is_hunted(kOutOfItsReach) && cool(1) && !p.flight) { // It gets away first.
        go(elbow_room() + aside * 0.5f);
        p.flight = some(25, 35);
    }
    if (p.manner == kGood && !p.sight->is_open(p.move.way))
        go(aside);
    if (wz.weapon_type != kGunInHand || !(wz.bns.flag & kLockInRange) || distance > reach)
        return;

    // The special weapon roots it to the spot. Against what can't dodge it, that is worth some risk.
    const bool dares = p.manner != kGood || (flees() && !is_hunted(kOutOfItsReach)) ||
                       (!is_hunted(FLT_MAX) && p.sight->threats.empty() && p.frame >= p.under_fire);
    if (p.charge > 0) {
        if (--p.charge > 0)
            hold(kAttack);
    } else if (GmWzWeaponReady(wz.special) && distance > kTooNear && dares &&
               some(0, flees() ? 5 : 60) == 0) {
        p.charge = kWzChargeFrames + 3;
    } else if (!is_helpless(enemy) && !wz.far.charge && wz.far.wait <= kReaction + 4 && some(0, 1) == 0) {
        tap(kAttack);
    }
    if (!is_helpless(enemy) && !(wz.fix.flag & kWeaponEmpty) && distance < GmWzWeaponReach(wz.fix) * 0.8f)
        (wz.fix.contcnt_max ? hold : tap)(kFixedGun);
}

VECTOR circle_round(const VECTOR &way) {
    if (p.frame >= p.next_turn && p.sight->threats.empty()) {
        p.side = some(0, 1) ? 1 : -1;
        p.next_turn = p.frame + some(60, 180);
    }
    const VECTOR aside = GmFacing(GmHeading(way) + p.side * kQuarterTurn);
    if (p.sight->is_open(aside) || !p.sight->is_open(aside * -1))
        return aside;
    p.side = -p.side;
    return aside * -1;
}

void attack(const Enemy &enemy) {
    const _CTRL_WZ &wz = self();
    const bool has_gun = !(wz.far.flag & kWeaponEmpty), locked = p.sight->locked == enemy.identity;
    const float reach = has_gun ? std::min(GmWzWeaponReach(wz.far), wz.bns_range) : 0;
    const float near = std::max(reach * 0.9f, 2000.f);
    const VECTOR way = way_to(enemy), aside = circle_round(way);
    const float distance = GmLength(way);

    const bool engaged = distance < near + (locked ? 400 : 0) &&
                         (p.sight->in_view == enemy.identity || (locked && wz.bns.unseen < 12));
    if (!engaged) {
        if (p.sight->locked && (!locked || wz.bns.unseen || distance > 2 * near))
            hold(kLock); // It lets go.
        take_in_hand(has_gun ? kGunInHand : kBladeInHand);
        return travel({enemy.middle, near * 0.8f, enemy.identity});
    }

    if (!flees())
        p.flight = 0;
    if (p.manner == kGood && (enemy.kind == Enemy::kMachine || flees()) && locked && p.sight->has_wingmen &&
        p.frame % kCallsEvery == 0)
        hold(p.frame % (2 * kCallsEvery) ? kLeft : kRight); // It calls a wingman.
    if (!locked)
        turn_to(way);
    // A machine gun takes minutes over a building.
    const bool hews = enemy.kind == Enemy::kMark || (is_light(wz.far) && enemy.kind == Enemy::kBuilding);
    // At a mast's foot the lock takes whoever is in the picture, and turns the blade away from it.
    constexpr float kFoot = 500;
    const bool lockable = enemy.takes_lock && !(hews && GmLengthXZ(way) < kFoot);
    if (!lockable && !locked && p.sight->locked)
        hold(kLock);
    else if (lockable && !locked)
        press_once(kLock, p.next_lock);
    // A rifle is of no use at arm's length while it reloads.
    constexpr float kDrawsAt = 250, kSheathesAt = 750;
    const float farther = follows_up() ? kFollowsUpWithin - kDrawsAt : 0;
    const bool close = enemy.kind == Enemy::kMachine && !is_light(wz.far) &&
                       (p.manner != kGood || wz.far.charge > 30 || farther > 0) &&
                       distance < farther + (wz.weapon_type == kBladeInHand ? kSheathesAt : kDrawsAt);
    if (!has_gun || close || hews)
        strike(enemy, aside);
    else
        shoot(enemy, aside, reach);
}

void fly() {
    constexpr int kWary = 150; // frames after a hit
    p.body.emplace(*p.sight);
    for (const Move &move : p.moves)
        p.body->advance(move);
    if (std::exchange(p.life, self().life) > self().life)
        p.under_fire = p.frame + kWary;

    constexpr float kAtPost = 600;
    const VECTOR post = {p.orders->post.x, 0, p.orders->post.z, 1};
    if (const Enemy *enemy = choose())
        attack(*enemy);
    else if (post.x != 0 && GmLengthXZ(post - p.body->middle) > kAtPost)
        travel({post, kAtPost * 2 / 3});
    watch_headway();
    use_thrusters();
    if (p.manner == kGood) {
        leave_wrecks();
        defend();
    }
    make_move();
}

} // namespace

void begin_battle(Manner manner, unsigned seed, const Orders &orders) {
    p = {};
    p.manner = manner;
    p.orders = &orders;
    p.chance.seed(seed * 7919 + 1);
    // A habit makes no choices: the seed only says how long it hesitates.
    p.frame = manner >= kStill ? -int(seed % 60) : 0;
    p.moves.resize(kReaction);
    open_eyes(orders);
}

Hand fly_frame() {
    if (p.manner == kIdle)
        return {};
    p.frame++;
    if (p.manner >= kStill)
        return p.frame > 0 ? habitual_hand(p.manner, p.frame) : Hand{};
    p.last_hand = std::exchange(p.hand, {});
    p.move = {};
    p.sight = look(p.chosen, std::exchange(p.errand, {}));
    if (p.sight && GmWzIsAlive(&self()))
        fly();
    p.moves.pop_front();
    p.moves.push_back(p.move);
    return p.hand;
}
