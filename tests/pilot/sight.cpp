// The pilot's eyes: the one place where it reads the battle.
#include "tests/pilot/sight.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/unit/unit.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <deque>

namespace {

constexpr float kLed = 0.7f; // of the machines' shots
constexpr float kHuntersWeight = 0.7f;

struct {
    const Orders *orders;
    const _ISH_TARGET_INF *targets;
    std::vector<const ISH_OBJECT *> marks;
    std::deque<Sight> sights;
    int frame;
    std::bitset<Sight::kWays> open;
    std::vector<VECTOR> way;
    int next_search;
} eyes;

const _CTRL_WZ &self() {
    return *GmCtrlWzWork[kPlayerSlot];
}

VECTOR feet() {
    const VECTOR &at = self().worldpos;
    return {at.x, giGetYGround(at.x, at.z), at.z, 1};
}

// ---- enemies ----

// Without a shooter, those of the field units.
void see_shots(Sight &sight, const _CTRL_WZ *shooter) {
    GmkGetWZBulInfo_StandBy();
    while (const _MK_BUL_WZINFO *shot = GmkGetWZBulInfo(shooter, 0))
        if (_MK_BUL_DATA data; GmkSetBulletBaseData(&data, shot->kind) == 0 && data.type != BUL_VALCAN)
            sight.threats.push_back({data.type == BUL_MISSILE ? Threat::kHomes : Threat::kFlies, shot->pos,
                                     GmUnit(shot->dir), std::max(data.spd, data.maxspd), 0, data.inflen,
                                     shot->pow});
}

// It can't tell their guns apart, and takes each for a tank's. They aim at where a machine is.
void see_gunner(Sight &sight, const _ISH_THINKOBJ &unit, const VECTOR &middle) {
    constexpr float kShellSpeed = 180;
    constexpr int kShellPow = 25;
    if (unit.status & kThinkFiring && unit.bull.bull_cnt > 0)
        sight.threats.push_back(
            {Threat::kToBeFired, middle, {}, kShellSpeed, unit.bull.inter_cnt, 0, kShellPow});
    sight.threats.push_back({Threat::kToBeFired, middle, {}, kShellSpeed, kReaction + 10, 0, kShellPow});
}

bool is_target(const ISH_OBJECT *object) {
    const _ISH_TARGET_INF *target = eyes.targets;
    while (target && target->unit != object)
        target = target->next;
    return target;
}

void see_field(Sight &sight) {
    constexpr float kHunterWithin = 4200;
    const Orders &orders = *eyes.orders;
    see_shots(sight, nullptr);
    for (const _ISH_TARGET_INF *target = eyes.targets; target; target = target->next) {
        if ((target->kind == kVorxUnit || target->kind == kVorxObject) != (self().belong == kSideQuir))
            continue;
        const _ISH_THINKOBJ *const unit = target->think;
        if (unit ? !giIsResident(*unit) || unit->status & kThinkLost : target->unit->attr & kObjDestroyed)
            continue;
        if (std::ranges::count(eyes.marks, target->unit))
            continue;
        const VECTOR middle = giGetObjectCenterPos(target->unit);
        const bool hunts_me = unit && unit->status & kThinkOnMachine && unit->lock_target.wz == &self();
        if (hunts_me)
            see_gunner(sight, *unit, middle);
        const bool near = hunts_me && unit->dist < kHunterWithin;
        const bool is_goal = target->kind == kVorxObject || target->kind == kQuirObject;
        float weight = !unit || (is_goal && orders.thrifty) ? orders.buildings : orders.field_units;
        if (unit && unit->id >= orders.chief.from && unit->id <= orders.chief.to)
            weight = orders.chief.weight;
        else if (near)
            weight = std::min(weight, kHuntersWeight);
        else if (orders.thrifty && !is_goal)
            weight = 0;
        sight.enemies.push_back({target->unit, unit ? Enemy::kFieldUnit : Enemy::kBuilding, middle, weight,
                                 giCheckArea(middle) == kOutsideArea, near});
    }
    for (const ISH_OBJECT *mark : eyes.marks)
        if (!(mark->attr & kObjBroken) && giCheckArea(giGetObjectCenterPos(mark)) != kOutsideArea)
            sight.enemies.push_back({.identity = mark,
                                     .kind = Enemy::kMark,
                                     .middle = giGetObjectCenterPos(mark),
                                     .weight = orders.buildings,
                                     .outside = false,
                                     .takes_lock = is_target(mark)});
}

// A gun that is coming up, and the rest of its burst; a blow that has begun.
void see_attack(Sight &sight, const _CTRL_WZ &enemy) {
    constexpr float kRushes = 45, kReaches = 110;
    const VECTOR from = GmWzCentre(&enemy);
    for (const _WEAPON *weapon : {&enemy.far, &enemy.special})
        if (_MK_BUL_DATA data; GmkSetBulletBaseData(&data, weapon->kind) == 0 && data.type != BUL_MISSILE)
            for (int round = 0; round < weapon->burst; round++)
                sight.threats.push_back({Threat::kToBeFired,
                                         from,
                                         {},
                                         data.spd,
                                         weapon->wait + round * weapon->burst_wait,
                                         data.inflen,
                                         data.pow,
                                         kLed});
    // A gun that stays up after a shot is as likely as not to fire again, and without a warning.
    if (_MK_BUL_DATA data; enemy.act.linger > enemy.far.wait && enemy.far.wait > 0 && !enemy.far.burst &&
                           GmkSetBulletBaseData(&data, enemy.far.kind) == 0 && data.type != BUL_MISSILE)
        sight.threats.push_back(
            {Threat::kToBeFired, from, {}, data.spd, enemy.far.wait + 1, data.inflen, data.pow / 2, kLed});
    if (!(enemy.status & kWzStriking))
        return;
    const MELEE_WINDOW window = GmkGetMeleeWindow(*GmWzInfo[enemy.wztype].machine, enemy.act.blow);
    if (window.end >= 0 && enemy.act.swing > window.start) // It has fallen.
        return;
    const int arrives = int((enemy.bns.dist[kPlayerSlot] - kReaches) / kRushes);
    sight.threats.push_back(
        {Threat::kBlow, from, {}, 0, std::max(window.start - enemy.act.swing, arrives), 0, window.pow});
}

void see_machines(Sight &sight) {
    constexpr float kWoundedsWeight = 0.7f, kRaidersWeight = 0.4f, kRaidsWithin = 4000;
    const _ISH_THINKOBJ *const ward = giGetSerialUnitAdd(eyes.orders->ward);
    for (const _CTRL_WZ *wz : GmCtrlWzWork) {
        if (wz && wz->status & kWzDead && !(wz->status & kWzStopped) && !(wz->flag & kWzWreckStays))
            sight.wrecks.push_back(wz->worldpos);
        if (!GmWzIsAlive(wz) || wz->belong == self().belong)
            continue;
        const bool after_me = wz->bns.lockno_wz == kPlayerSlot;
        const bool spared = eyes.orders->spares_aces && wz->flag & kWzUndying && wz->life < wz->life_max / 2;
        const bool raids =
            ward && giIsResident(*ward) && GmLengthXZ(ward->unit->pos - wz->worldpos) < kRaidsWithin;
        const float weight = (spared ? 0 : eyes.orders->machines) * (raids ? kRaidersWeight : 1) *
                             (wz->life < wz->life_max / 2 ? kWoundedsWeight : 1) *
                             (after_me ? kHuntersWeight : 1);
        sight.enemies.push_back({wz, Enemy::kMachine, GmWzCentre(wz), weight,
                                 giCheckArea(wz->worldpos) == kOutsideArea, after_me, GmLevel(wz->diff_vct),
                                 wz->status});
        see_shots(sight, wz);
        if (after_me)
            see_attack(sight, *wz);
    }
}

// Whoever is behind a mark can wait until that is broken, and does no harm until then.
void see_barriers(Sight &sight) {
    constexpr float kLater = 100;
    if (std::ranges::none_of(sight.enemies, [](const Enemy &enemy) { return enemy.kind == Enemy::kMark; }))
        return;
    for (Enemy &enemy : sight.enemies) {
        ISH_SENSOR line = {{GmWzCentre(&self()), enemy.middle}};
        if (enemy.kind != Enemy::kMark && giMapLineAtariMain(&line, kObjNoObstacle, false) &&
            std::ranges::count(eyes.marks, giGetTopObject(line.object))) {
            enemy.weight *= kLater;
            enemy.after_me = false;
        }
    }
}

const Enemy *find(const Sight &sight, const void *identity) {
    const auto found = std::ranges::find(sight.enemies, identity, &Enemy::identity);
    return found == sight.enemies.end() ? nullptr : &*found;
}

// A building doesn't hide itself.
bool in_view(const VECTOR &feet, const Enemy &enemy) {
    ISH_SENSOR ground = {{feet - VECTOR{0, 100, 0, 0}, enemy.middle}}, map = ground;
    return !giGroundLineAtari(&ground) &&
           (!giMapLineAtariMain(&map, kObjNoObstacle, false) || giGetTopObject(map.object) == enemy.identity);
}

void see_closely(Sight &sight, const Enemy &enemy) {
    if (in_view(self().worldpos, enemy))
        sight.in_view = enemy.identity;
    const VECTOR from = GmWzCentre(&self());
    ISH_SENSOR wall = {{from, from + GmLevel(enemy.middle - from)}};
    if (enemy.kind != Enemy::kMachine && giMapLineAtariMain(&wall, kObjNoObstacle, true))
        sight.wall = wall.dis;
}

// ---- ways ----

// It looks at a quarter of them in a frame.
void see_room(Sight &sight) {
    constexpr float kRoom = 380;
    for (int way = eyes.frame % 4; way < Sight::kWays; way += 4)
        eyes.open[size_t(way)] =
            can_walk(feet(), feet() + GmFacing(float(way) * 2 * kHalfTurn / Sight::kWays) * kRoom);
    sight.open = eyes.open;
}

void see_way(Sight &sight, const Errand &errand) {
    constexpr float kPassed = 120;
    constexpr size_t kLooksAhead = 12; // points
    std::vector<VECTOR> &way = eyes.way;
    if (eyes.frame >= eyes.next_search) {
        const Enemy *const enemy = find(sight, errand.enemy);
        way = find_way(feet(), errand.place, [&](const VECTOR &place) {
            return enemy ? GmLength(enemy->middle - place) < errand.near && in_view(place, *enemy)
                         : GmLengthXZ(errand.place - place) < errand.near;
        });
        eyes.next_search = eyes.frame + (way.empty() ? 60 : 150);
    }
    size_t passed = 0;
    while (passed < way.size() && GmLengthXZ(way[passed] - feet()) < kPassed)
        passed++;
    if (eyes.frame % 6 == 0) // It cuts corners.
        for (size_t i = passed; i < std::min(way.size(), kLooksAhead); i++)
            if (can_walk(feet(), way[i]))
                passed = i;
    way.erase(way.begin(), way.begin() + long(passed));
    if (passed && way.empty())
        forget_way();
    sight.way.assign(way.begin(), way.begin() + long(std::min(way.size(), kLooksAhead)));
}

} // namespace

void open_eyes(const Orders &orders) {
    eyes.orders = &orders;
    eyes.targets = giGetTargetInfAll(nullptr);
    for (const ISH_OBJECT &object : giGetObjects())
        if (std::ranges::count(orders.marks, giGetDisp0Object(&object)) && !(object.attr & kObjTemplate))
            eyes.marks.push_back(&object);
}

void forget_way() {
    eyes.next_search = 0;
}

const Sight *look(const void *in_mind, const std::optional<Errand> &errand) {
    eyes.frame++;
    Sight &sight = eyes.sights.emplace_back();
    const WZ_LOCK &bns = self().bns;
    sight.self = self();
    if (bns.lockno_wz >= 0)
        sight.locked = GmCtrlWzWork[bns.lockno_wz];
    else if (bns.target)
        sight.locked = bns.target->unit;
    sight.course = GmCtrlCameraWork->course;
    sight.has_wingmen = !GmStage->is_extra();
    see_machines(sight);
    see_field(sight);
    see_barriers(sight);
    if (const Enemy *enemy = find(sight, in_mind))
        see_closely(sight, *enemy);
    see_room(sight);
    if (errand)
        see_way(sight, *errand);
    else
        forget_way();

    if (eyes.sights.size() > kReaction + 1)
        eyes.sights.pop_front();
    return eyes.sights.size() > kReaction ? &eyes.sights.front() : nullptr;
}
