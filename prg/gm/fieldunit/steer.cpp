// How a field unit gets where it wants to be: along its route or at its target, on the ground or in the air.
#include "prg/gm/fieldunit/think.h"
#include "prg/gm/unit_work.h"

namespace {

// Turns in a frame.
constexpr float kGroundTurn = 3 * kOneDegree, kAirTurn = 2 * kOneDegree, kShipTurn = 0.3f * kOneDegree;

constexpr float kSteepestFlight = 55 * kOneDegree, kBank = 45 * kOneDegree, kBankEase = 0.06f;
constexpr float kRouteAcceleration = 0.15f, kChaseAcceleration = 0.03f;
constexpr float kSteepestDrive = 0.866f; // how far the ground's normal has to rise, off the route: 30 degrees
constexpr float kAttackHeight = 350;     // above the ground, at least, of an aircraft that goes for a target
constexpr float kLowestFlight = 100;
constexpr float kLevelWith = 100; // a point is at a rotor's or a ship's height when it is no further off

float approach(float value, float goal, float up, float down) {
    return std::clamp(goal, value - down, value + up);
}

// Turn an angle towards another; returns how far it has turned.
float turn(float &angle, float goal, float rate) {
    const float by = GmTurnTo(angle, goal, rate);
    angle = GmWrap(angle + by);
    return by;
}

// Of a nose: above 0 is up.
float pitch_of(const VECTOR &way) {
    return -GmPitch(way);
}

float turn_rate(const THINK &think) {
    const UNIT_TYPE &type = kUnitTypes[think.num];
    return type.build == kBuildShip ? kShipTurn : type.unit_class == kClassAir ? kAirTurn : kGroundTurn;
}

// A point that is no further off may lie within its tightest turn, where it could never be reached.
float turning_radius(const THINK &think) {
    return std::max(std::fabs(think.cur_sca) / turn_rate(think), 10.0f);
}

// Whether it is at the point that it is heading for. It comes right up to the one at which it is to stand.
bool has_arrived(const THINK &think, bool stands_there) {
    const UNIT_TYPE &type = kUnitTypes[think.num];
    const VECTOR way = think.target_pos - think.unit->pos;
    if (type.build == kBuildPlane)
        return GmLength(way) <= turning_radius(think);
    if (GmLengthXZ(way) > turning_radius(think) ||
        (type.unit_class == kClassAir && std::fabs(way.y) > kLevelWith))
        return false;
    const float braking = think.cur_sca * think.cur_sca / (2 * kRouteAcceleration);
    return !stands_there || sceVu0Dot(way, GmFacing(think.unit->ang.y)) <= braking;
}

VECTOR point_of_route(const THINK &think) {
    return giPoint(ish_map.points[think.placement->route + think.point]);
}

int next_point(const THINK &think) {
    const FIELD_PLACEMENT &route = *think.placement;
    return think.point + 1 < route.points ? think.point + 1 : route.loop;
}

void giMakeNextTarget(THINK &think) {
    if (think.point < 0)
        return;
    think.target_pos = point_of_route(think);
    const int next = next_point(think);
    const bool circles = kUnitTypes[think.num].build == kBuildPlane;
    if (has_arrived(think, next < 0) && !(next < 0 && circles))
        think.point = next;
}

void giArrangeTraceMode(THINK &think, float area) {
    float speed = think.status & kThinkHalt || think.point < 0 ? 0 : think.sca;
    if (const THINK *parent = think.parent;
        speed > 0 && parent && giIsResident(*parent) && !(parent->status & kThinkLost)) {
        const float lag = sceVu0Dot(parent->unit->pos - think.unit->pos, GmFacing(think.unit->ang.y));
        speed *= lag > area ? 1.5f : lag < -area ? 0.75f : 1;
    }
    think.cur_sca = approach(think.cur_sca, speed, kRouteAcceleration, kRouteAcceleration);
}

void check_arrive_lock(THINK &think, const LOCK_REACH &reach, bool in_the_air) {
    const float size = giFollowLock(think);
    if (!(think.status & kThinkLocked))
        return;
    const VECTOR &pos = think.unit->pos;
    think.on_route = false;
    think.target_pos = think.aim_pos;
    think.target_pos.y =
        in_the_air ? std::min(think.aim_pos.y, giGetYGround(think.aim_pos.x, think.aim_pos.z) - kAttackHeight)
                   : pos.y;
    const VECTOR way = think.target_pos - pos;
    const float times = think.status & kThinkOnMachine     ? reach.machine
                        : think.status & kThinkOnFieldUnit ? reach.field_unit
                                                           : reach.object;
    if (std::max({std::fabs(way.x), std::fabs(way.y), std::fabs(way.z)}) <= size * times)
        think.status |= kThinkArrived;
}

} // namespace

void giCheckArriveLockONXZ(THINK &think, const LOCK_REACH &reach) {
    check_arrive_lock(think, reach, false);
}

void giCheckArriveLockONXYZ(THINK &think, const LOCK_REACH &reach) {
    constexpr float kSteepestDive = 50 * kOneDegree, kPullOut = 500;
    check_arrive_lock(think, reach, true);
    const ISH_OBJECT &unit = *think.unit;
    if (unit.ang.x < -kSteepestDive && giGetYGround(unit.pos.x, unit.pos.z) < unit.pos.y + kPullOut)
        giDropLock(think);
}

void giArrangeLockMode(THINK &think, float area, float inc_a, float del_a) {
    if (!(think.status & kThinkLocked) || think.status & kThinkLost)
        giDropLock(think);
    else if (think.status & kThinkHalt)
        think.cur_sca = approach(think.cur_sca, 0, inc_a, del_a);
    else if (GmLength(think.target_pos - think.unit->pos) > area)
        think.cur_sca = std::min(think.cur_sca + kChaseAcceleration, 2 * think.sca);
    else if (think.status & kThinkArrived)
        giDropLock(think);
    else
        think.cur_sca = approach(think.cur_sca, think.sca, inc_a, del_a);
}

void giFollowRoute(THINK &think, float area) {
    think.on_route = true;
    giMakeNextTarget(think);
    giArrangeTraceMode(think, area);
}

void giGoRound(THINK &think, const _CTRL_WZ &wz) {
    const VECTOR &pos = think.unit->pos, &there = wz.wzparam.trans;
    const float room = wz.coll_radius + giGetObjectRadius(think.unit), distance = GmLengthXZ(there - pos);
    // A point of the route on which it stands can't be reached, and counts as passed.
    if (think.point >= 0 && GmLengthXZ(point_of_route(think) - there) < room) {
        if (distance < 2 * room)
            think.point = next_point(think);
        return;
    }
    const float bearing = GmHeading(there - pos), aside = std::asin(std::min(room / distance, 1.0f));
    const float off = GmWrap(GmHeading(think.target_pos - pos) - bearing);
    if (std::fabs(off) < aside && GmLengthXZ(think.target_pos - pos) > distance)
        think.target_pos = pos + GmFacing(bearing + std::copysign(aside, off)) * distance;
}

void giCalcUnitAngAir(THINK &think) {
    constexpr float kLookAhead = 40; // frames
    ISH_OBJECT &unit = *think.unit;
    const UNIT_BUILD build = kUnitTypes[think.num].build;
    const bool on_route = think.on_route;
    VECTOR way = think.target_pos - unit.pos;
    if (on_route && think.point < 0)
        way = GmFacing(unit.ang.y);

    if (build == kBuildPlane) {
        const VECTOR soon = unit.pos + GmFacing(unit.ang.y) * (kLookAhead * think.cur_sca);
        const float room = giGetYGround(soon.x, soon.z) - 2 * kLowestFlight - unit.pos.y;
        const VECTOR below = {0, kLowestFlight, 0, 0}, level = {soon.x, unit.pos.y, soon.z, 0};
        const bool is_free = giIsLineFree(unit.pos + below, level + below, kObjPassable);
        const float climb = is_free ? std::max(pitch_of(way), std::atan2(-room, kLookAhead * think.cur_sca))
                                    : kSteepestFlight;
        turn(unit.ang.x, std::clamp(climb, -kSteepestFlight, kSteepestFlight), kAirTurn);
        const float turned = turn(unit.ang.y, GmHeading(way), kAirTurn);
        unit.ang.z += (turned / kAirTurn * kBank - unit.ang.z) * kBankEase;
        unit.pos += GmFacing(unit.ang.y, -unit.ang.x) * think.cur_sca;
    } else if (on_route && GmLengthXZ(way) <= turning_radius(think) && std::fabs(way.y) > kLevelWith) {
        unit.pos.y += std::copysign(think.cur_sca, way.y);
    } else {
        turn(unit.ang.y, GmHeading(way), turn_rate(think));
        unit.pos += GmFacing(unit.ang.y, GmPitch(way)) * think.cur_sca;
    }
    if (build != kBuildShip) // which may lie in a dock
        unit.pos.y = std::min(unit.pos.y, giGetYGround(unit.pos.x, unit.pos.z) - kLowestFlight);
}

void giSetOnGround(THINK &think) {
    ISH_OBJECT &unit = *think.unit;
    unit.pos.y = giGetYGround(unit.pos.x, unit.pos.z);
    const UNIT_TYPE &type = kUnitTypes[think.num];
    if (type.build != kBuildShip && type.unit_class != kClassWalker)
        giGetFootAngle(unit.ang, unit.pos.x, unit.pos.z, unit.ang.y);
}

void giCalcUnitAngFixG(THINK &think) {
    ISH_OBJECT &unit = *think.unit;
    const bool on_route = think.on_route;
    if (on_route && think.cur_sca == 0)
        return;
    if (!on_route || think.point >= 0)
        turn(unit.ang.y, GmHeading(think.target_pos - unit.pos), turn_rate(think));
    const VECTOR move = GmFacing(unit.ang.y) * think.cur_sca, to = unit.pos + move;
    // A route has been kept clear. A tank that backs away has to mind what is behind it.
    const auto is_blocked = [&] {
        const VECTOR middle = giGetObjectCenterPos(&unit);
        return -giGetGroundNormal(to.x, to.z).y < kSteepestDrive ||
               (giFindArea(unit.pos) && !giFindArea(to)) || giGetGroundInfoXZ(to.x, to.z) == kNoGround ||
               !giIsLineFree(middle, middle + GmUnit(move) * giGetObjectRadius(&unit), kObjPassable);
    };
    if (on_route || think.cur_sca >= 0 || !is_blocked())
        unit.pos = to;
    giSetOnGround(think);
}

bool giZuvSeparate(THINK &think) {
    constexpr float kSlowing = 0.25f, kLevelling = 0.9f;
    ISH_OBJECT &unit = *think.unit;
    unit.pos.y -= think.cur_sca;
    unit.ang.x *= kLevelling;
    unit.ang.z *= kLevelling;
    think.cur_sca -= kSlowing;
    if (think.cur_sca > 0)
        return false;
    think.cur_sca = think.sca / 2;
    return true;
}
