// A machine's step through the field: gravity, walls, slopes, floors, other machines and the area's edge.
//
// To walls a machine is a ball above its knees; to floors it is the point between its feet. Its way is cut
// into pieces so short that the ball can't get through a face, and each piece is taken, mended or dropped.
// A face holds only whoever comes from its front: wrecks and rocks are hollow, and whoever has got into one,
// since it came down on him, walks out.
#include "prg/gm/field/field_core.h"
#include "prg/gm/unit_work.h"

namespace {

constexpr float kBodyHeight = kStepHeight + kBodyRadius; // of the ball's centre above the feet
constexpr float kLongestPiece = kBodyRadius / 2;
constexpr float kGravity = 1, kFastestFall = 60, kCeilingDrag = 1;
constexpr float kSlide = 8;           // in a frame, down steep ground or off what it falls against
constexpr float kFloorSlope = 0.707f; // a face is a floor when its front looks up this much: 45 degrees
constexpr float kOverhead = 0.9f;     // and a roof when it pushes downwards this much
constexpr int kPushes = 3;
constexpr float kClearance = 0.05f; // from what it has been pushed out of
constexpr float kPerch = 70;        // it stands on a machine whose middle is no further aside

struct Floor {
    float y;
    ISH_OBJECT *object = nullptr;
    _CTRL_WZ *machine = nullptr;
};

float top_of(const _CTRL_WZ &wz) {
    return wz.wzparam.trans.y - 2 * wz.coll_height;
}

// The highest floor at `pos` that is no more than a step above it, and no further below than `reach`; or the
// ground, wherever that is.
Floor find_floor(const VECTOR &pos, float reach, const _CTRL_WZ *self) {
    Floor floor = {giGetYGround(pos.x, pos.z)};
    const float highest = pos.y - kStepHeight, lowest = std::min(pos.y + reach, floor.y);
    ISH_SENSOR sen = {.line = {{pos.x, highest, pos.z, 1}, {pos.x, lowest, pos.z, 1}}};
    if (highest < lowest &&
        giLineAtari(&sen, {.skip = kObjNoObstacle, .field_units = true, .upright = kFloorSlope}))
        floor = {sen.cp.y, sen.object};
    if (self)
        for (_CTRL_WZ *other : GmCtrlWzWork)
            if (other != self && GmWzIsAlive(other) && GmLengthXZ(other->wzparam.trans - pos) < kPerch &&
                top_of(*other) >= highest && top_of(*other) < floor.y)
                floor = {top_of(*other), nullptr, other};
    return floor;
}

// The face that reaches deepest into the ball of a machine at `pos`, which comes from `from`.
struct Wall {
    float depth = 0;
    VECTOR away = {}; // from it
    ISH_OBJECT *object = nullptr;
};

Wall find_wall(const VECTOR &pos, const VECTOR &from) {
    const VECTOR up = {0, -kBodyHeight, 0, 0}, centre = pos + up, before = from + up;
    Wall wall;
    giEachMeshNear(centre, kBodyRadius, [&](ISH_OBJECT &part, const FIELD_MESH &mesh, const MATRIX &world) {
        if (part.attr & kObjNoObstacle)
            return;
        const VECTOR away = centre - giGetNearestOnMesh(mesh, world, centre, &before);
        if (const float depth = kBodyRadius - GmLength(away); depth > wall.depth)
            wall = {depth, GmUnit(away), &part};
    });
    return wall;
}

// Where the ground is too steep: the level way down it. Else nothing.
VECTOR downhill(const VECTOR &pos) {
    const VECTOR normal = giGetGroundNormal(pos.x, pos.z);
    return -normal.y < kWalkableSlope ? GmUnit({normal.x, 0, normal.z, 0}) : VECTOR{};
}

bool has_ground(const VECTOR &pos) {
    return giGetGroundInfoXZ(pos.x, pos.z) != kNoGround;
}

// Slows a rise under the area's ceiling, and ends it there.
void giSetHeightLimit(ISH_GRAV &grav, const VECTOR &pos) {
    const ISH_AREA *area = giFindArea(pos);
    if (!area)
        return;
    const float room = pos.y + area->limit_max;
    if (grav.vy < 0 && room < area->slack)
        grav.vy = std::min(grav.vy + kCeilingDrag, 0.0f);
    grav.vy = std::max(grav.vy, std::min(-room, kFastestFall));
}

// Ships and vehicles, and what stands on them, take along who is on top. A jet flies off under his feet.
bool carries(const _ISH_THINKOBJ &unit) {
    return giIsShip(unit) || unit.parent || !(unit.unit->attr & kObjFlying);
}

struct Step {
    _CTRL_WZ &wz;
    VECTOR &pos = wz.wzparam.trans;
    ISH_GRAV &grav = wz.grav;
    bool stands = grav.flg & kGravStands && grav.vy >= 0;
    bool blocked = false;
    ISH_OBJECT *wall = nullptr; // that it has run into: the last step's, if that is among them

    // Whether the area, or the ground, ends between here and there.
    bool is_beyond_edge(const VECTOR &to) const {
        return (giFindArea(pos) && !giFindArea(to)) || (has_ground(pos) && !has_ground(to));
    }

    bool is_up_steep_ground(const VECTOR &to) const {
        const float ground = giGetYGround(to.x, to.z);
        return ground < pos.y - kStepHeight || (ground < pos.y - kClearance && GmLengthXZ(downhill(to)) > 0);
    }

    void settle(VECTOR &to) const {
        const float reach = stands ? kStepHeight : 0;
        if (const float floor = find_floor(to, reach, &wz).y; floor <= to.y + reach)
            to.y = floor;
    }

    // Go to `to`, or to where the walls there push it. False if there is no such place.
    bool go(VECTOR to) {
        const VECTOR wanted = to;
        for (int pushes = 0; pushes <= kPushes && !is_beyond_edge(to) && !is_up_steep_ground(to); pushes++) {
            to.y = wanted.y;
            settle(to);
            const Wall in = find_wall(to, pos);
            if (!in.object) {
                pos = to;
                return true;
            }
            if (wall != grav.wall || !wall)
                wall = in.object;
            if (in.away.y > kOverhead && wanted.y < pos.y)
                return false;
            const float level = GmLengthXZ(in.away);
            const VECTOR aside =
                level > 0 ? VECTOR{in.away.x / level, 0, in.away.z / level, 0} : VECTOR{1, 0, 0, 0};
            to += aside * std::min(in.depth / std::max(level, 0.5f) + kClearance, kLongestPiece + 1);
        }
        to = wanted;
        if (is_beyond_edge(to) || is_up_steep_ground(to))
            return false;
        settle(to);
        // One that is wedged between two walls goes on between them, and doesn't step down into them.
        if (to.y > wanted.y && !find_wall(wanted, pos).object) {
            pos = wanted;
            return true;
        }
        // One that a wall has come upon may go wherever that takes it no deeper.
        const float depth = find_wall(pos, pos).depth;
        if (depth == 0)
            return false;
        if (find_wall(to, pos).depth > depth + kClearance)
            return false;
        pos = to;
        return true;
    }

    void walk(const VECTOR &move) {
        const int pieces = int(std::ceil(GmLengthXZ(move) / kLongestPiece));
        for (int i = 0; i < pieces; i++) {
            const VECTOR wanted = {move.x / float(pieces), 0, move.z / float(pieces), 0}, from = pos;
            VECTOR piece = wanted;
            if (is_up_steep_ground(pos + piece)) {
                const VECTOR down = downhill(pos + piece);
                piece = piece - down * std::min(sceVu0Dot(piece, down), 0.0f);
            }
            if (is_beyond_edge(pos + piece)) {
                if (is_beyond_edge(pos + VECTOR{piece.x, 0, 0, 0}))
                    piece.x = 0;
                if (is_beyond_edge(pos + piece))
                    piece.z = 0;
            }
            go(pos + piece);
            blocked |= GmLengthXZ(pos - from - wanted) > kClearance;
        }
    }

    // Each of two machines gives way by half, in its own step, and the slimmer altogether. A beaten one
    // pushes nobody, but it is in the way: a wreck until it bursts, and whoever has given up for as long as
    // he sits there.
    void give_way() {
        for (_CTRL_WZ *other : GmCtrlWzWork) {
            const bool beaten = other && other->status & (kWzDead | kWzDestroyed) &&
                                !(other->status & kWzStopped) && !(other->flag & kWzWreckStays);
            if (other == &wz || !(GmWzIsAlive(other) || beaten) || !GmWzIsAlive(&wz))
                continue;
            const VECTOR &there = other->wzparam.trans;
            const float apart = GmLengthXZ(pos - there), room = wz.coll_radius + other->coll_radius;
            if (apart >= room || pos.y <= top_of(*other) + kStepHeight || there.y <= top_of(wz) + kStepHeight)
                continue;
            const VECTOR away = apart > 0 ? (pos - there) * (1 / apart)
                                          : VECTOR{wz.workno < other->workno ? -1.f : 1.f, 0, 0, 0};
            const float overlap = room - apart;
            const float come_nearer = std::max(GmLengthXZ(wz.worldpos - there) - apart, 0.f);
            const float yields = wz.coll_radius < other->coll_radius ? overlap : overlap / 2;
            walk(away * (beaten ? std::min(come_nearer, overlap) : yields));
            wz.coll_wz = other;
            blocked = true;
        }
    }

    // One that falls reaches far beyond its ball. It slides back from the wall or the machine that its head
    // or its hands have come to. Whoever has given up lies there for long, and no machine shoves him along.
    void make_room_to_lie() {
        const VECTOR &head = wz.part_sphere[0], feet = {pos.x, head.y, pos.z, 1};
        const VECTOR along = GmUnit(GmLevel(head - feet));
        if (!(wz.status & (kWzDead | kWzDown)) || GmLengthXZ(head - feet) < kBodyRadius)
            return;
        float reach = 0;
        for (const VECTOR &ball : wz.part_sphere)
            reach = std::max(reach, sceVu0Dot(ball - feet, along) + ball.w);
        ISH_SENSOR body = {.line = {feet, feet + along * reach}};
        float free =
            giLineAtari(&body, {.skip = kObjNoObstacle, .field_units = true}) ? float(body.dis) : reach;
        for (const _CTRL_WZ *other : GmCtrlWzWork) {
            if (!other || other == &wz || (wz.status | other->status) & kWzDestroyed ||
                other->status & kWzStopped ||
                std::fabs(other->wzparam.trans.y - pos.y) > 2 * other->coll_height)
                continue;
            for (const VECTOR &there : {other->wzparam.trans, other->part_sphere[0]}) {
                const VECTOR way = GmLevel(there - feet);
                const float ahead = sceVu0Dot(way, along), aside = GmLength(way - along * ahead);
                if (ahead > 0 && aside < kBodyRadius)
                    free = std::min(free, ahead - kBodyRadius);
            }
        }
        walk(along * -std::clamp(reach - free, 0.f, kSlide));
    }

    // Its speed after gravity, thrust and the area's ceiling.
    void accelerate(float lift) {
        grav.vy = std::min(grav.vy + kGravity - lift, kFastestFall);
        giSetHeightLimit(grav, pos);
        stands &= grav.vy >= 0;
    }

    // Rise or fall, and find what it stands on. One that is wedged between two walls stands too.
    Floor fall() {
        const int pieces = int(std::ceil(std::fabs(grav.vy) / kLongestPiece));
        Floor floor = find_floor(pos, kClearance, &wz);
        const auto is_down = [&] { return grav.vy >= 0 && floor.y <= pos.y + kClearance; };
        stands = false;
        for (int i = 0; i < pieces && !is_down(); i++) {
            if (!go(pos + VECTOR{0, grav.vy / float(pieces), 0, 0})) {
                stands = grav.vy > 0;
                grav.vy = 0;
                return {pos.y};
            }
            floor = find_floor(pos, kClearance, &wz);
        }
        stands = is_down();
        if (!stands)
            return {pos.y};
        pos.y = floor.y;
        grav.vy = 0;
        return floor;
    }

    // Trees, poles and fences.
    void topple() const {
        const VECTOR shins = {pos.x, pos.y - kBodyRadius, pos.z, 1};
        giEachMeshNear(shins, kBodyRadius,
                       [&](ISH_OBJECT &part, const FIELD_MESH &mesh, const MATRIX &world) {
                           if ((part.attr & (kObjTopples | kObjBroken)) == kObjTopples &&
                               GmLength(giGetNearestOnMesh(mesh, world, shins) - shins) < kBodyRadius)
                               giDamageObject(part, giGetSideOf(wz), -1);
                       });
    }

    // A contact costs the object a hit point when it begins.
    void touch(ISH_OBJECT *&last, ISH_OBJECT *object, uint32_t bears) const {
        if (std::exchange(last, object) != object && object && !(object->attr & bears))
            giDamageObject(*object, giGetSideOf(wz), 1);
    }
};

void note_place(_CTRL_WZ &wz, const Floor &floor, bool stands) {
    const VECTOR &pos = wz.wzparam.trans;
    ISH_GRAV &grav = wz.grav;
    grav.flg &= kGravBeenWithin;
    if (stands)
        grav.flg |= kGravStands;
    if (floor.object)
        grav.flg |= kGravOnObject;
    if (floor.machine) {
        grav.flg |= kGravOnMachine;
        wz.coll_wz = floor.machine;
    }
    if (giCheckArea(pos) == kWithinArea)
        grav.flg |= kGravBeenWithin;
    else if (grav.flg & kGravBeenWithin && warn_point_cnt)
        grav.flg |= kGravWarned;
    grav.cur_area = giFindArea(pos);
    wz.grd_info = giGetGroundInfoXZ(pos.x, pos.z);
}

} // namespace

void giMoveWz(_CTRL_WZ *wz, const VECTOR &move, float lift) {
    Step step = {*wz};
    ISH_GRAV &grav = wz->grav;
    const bool stood = grav.flg & kGravStands;
    const _CTRL_WZ *const below = grav.flg & kGravOnMachine ? wz->coll_wz : nullptr;
    wz->coll_wz = nullptr;

    step.accelerate(lift);
    VECTOR way = move;
    if (step.stands && grav.floor && grav.floor->think)
        way += carries(*grav.floor->think) ? grav.floor->think->vec : VECTOR{};
    else if (step.stands && below && !wz->paxpad) // Only the player keeps his balance on another's head.
        way += GmUnit(GmLevel(step.pos - below->wzparam.trans) + VECTOR{1, 0, 0, 0}) * kSlide;
    else if (step.stands && !(grav.flg & (kGravOnObject | kGravOnMachine)))
        way += downhill(step.pos) * kSlide;
    step.walk(way);
    step.give_way();
    step.make_room_to_lie();
    // Whoever hovers gives way to a ship that comes upon him, and beneath its keel he sinks.
    const Wall in = find_wall(step.pos, step.pos);
    if (step.stands)
        step.go(step.pos);
    else if (in.object && in.object->think && giIsShip(*in.object->think))
        step.go(step.pos + VECTOR{0, in.away.y > kOverhead ? in.depth / in.away.y + kClearance : 0, 0, 0});
    else
        step.settle(step.pos);
    const Floor floor = step.fall();

    step.topple();
    step.touch(grav.wall, step.wall, kObjBearsContact);
    step.touch(grav.floor, floor.object, kObjBearsLanding);
    note_place(*wz, floor, step.stands);
    if (step.stands && !stood)
        grav.flg |= kGravLanded;
    if (step.blocked)
        grav.flg |= kGravBlocked;
}

void giPlaceWz(_CTRL_WZ *wz) {
    VECTOR &pos = wz->wzparam.trans;
    pos.y = std::min(pos.y, giGetYGround(pos.x, pos.z));
    const Floor floor = find_floor(pos, kStepHeight, nullptr);
    const bool stands = floor.y <= pos.y + kStepHeight;
    if (stands)
        pos.y = floor.y;
    wz->grav = {};
    wz->coll_wz = nullptr;
    note_place(*wz, stands ? floor : Floor{pos.y}, stands);
}

float giGetYFloor(const VECTOR &pos) {
    return find_floor(pos, INFINITY, nullptr).y;
}
