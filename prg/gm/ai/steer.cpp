// How a pilot gets somewhere, and where it wants to be while it isn't fighting.
//
// There is no map of ways. It feels ahead and turns off as little as it has to, keeping to one side. When
// that makes no headway it flies over the obstacle; when that fails too, it fires at it and tries the other
// side.
#include "prg/gm/ai/ai_core.h"
#include "prg/gm/field/field.h"

namespace {

constexpr float kFeelAhead = 400, kDetourStep = 30 * kOneDegree;
constexpr int kFeelEvery = 4, kDetourSteps = 6;
constexpr float kHeadway = 150; // so much nearer to the goal starts the count anew
constexpr int kJumpsAfter = 60, kTurnsAfter = 120, kBreachFrames = 45, kLongestVault = 150;
constexpr float kRouteArrival = 200, kPlaceArrival = 100, kLeftBehind = 2000;
constexpr float kOrphansRadius = 3000; // that a pilot defends when its leader is gone

// The last places of a machine, newest first.
struct TRAIL {
    static constexpr float kApart = 300;
    std::array<VECTOR, 64> point;
    size_t count;
};
TRAIL trails[kWzSlots];

VECTOR up(const VECTOR &point, float by) {
    return {point.x, point.y - by, point.z, 1};
}

bool is_outside(const VECTOR &point) {
    return giCheckArea(point) == kOutsideArea;
}

// A machine may come into the area, but not leave it.
bool is_barred(const _CTRL_WZ *wz, const VECTOR &point) {
    return giGetGroundInfoXZ(point.x, point.z) == kNoGround ||
           (is_outside(point) && !is_outside(wz->wzparam.trans));
}

// Three lines, as far apart as the body is wide, just above what it could step on.
bool body_passes(const VECTOR &from, const VECTOR &to) {
    const VECTOR way = GmUnit(GmLevel(to - from)), side = VECTOR{way.z, 0, -way.x, 0} * (kBodyRadius - 5);
    for (const float offset : {0.f, -1.f, 1.f}) {
        ISH_SENSOR sen = {
            {up(from + side * offset, kStepHeight + 15), up(to + side * offset, kStepHeight + 15)}};
        if (giMapLineAtariMain(&sen, kObjNoObstacle, false))
            return false;
    }
    return true;
}

// `to` is lifted onto the ground where that is higher.
bool ground_passes(const _CTRL_WZ *wz, const VECTOR &from, VECTOR &to) {
    const VECTOR way = to - from;
    for (const float part : {0.2f, 0.6f, 1.f}) {
        const VECTOR at = from + way * part, normal = giGetGroundNormal(at.x, at.z);
        const bool climbs = giGetYGround(at.x, at.z) < from.y - 1;
        if (is_barred(wz, at) || (climbs && -normal.y < kWalkableSlope))
            return false;
    }
    to.y = std::min(to.y, giGetYGround(to.x, to.z));
    return true;
}

bool machines_pass(const _CTRL_WZ *wz, const VECTOR &way, float length) {
    return std::ranges::none_of(GmCtrlWzWork, [&](const _CTRL_WZ *other) {
        if (other == wz || !GmWzIsAlive(other) || other->workno == wz->want_wz)
            return false;
        const VECTOR to = other->wzparam.trans - wz->wzparam.trans;
        const float ahead = sceVu0Dot(to, way);
        return ahead > 0 && ahead < std::min(length, 4 * kBodyRadius) &&
               GmLength(to - way * ahead) < 2 * kBodyRadius;
    });
}

// Whether it could fly over what is ahead before its thrusters are too hot.
bool can_vault(const _CTRL_WZ *wz, const VECTOR &way) {
    const VECTOR &feet = wz->wzparam.trans;
    constexpr float kHeatPerHeight = 0.65f;
    for (const float height : {250.f, 500.f, 900.f, 1400.f}) {
        VECTOR over = up(feet, height) + way * kFeelAhead;
        if (float(wz->vernier) + height * kHeatPerHeight > float(wz->vernier_overheat) + 50)
            return false;
        if (ground_passes(wz, up(feet, height), over) && body_passes(up(feet, height), over))
            return giIsLineFree(GmWzCentre(wz), up(GmWzCentre(wz), height), kObjNoObstacle);
    }
    return false;
}

// It climbs until the way is free, and flies on for as long as it would sink back in front of something.
void vault(AI_DATA &ai, const VECTOR &way) {
    _CTRL_WZ *const wz = ai.wz;
    const int frames = ai.steer.vault++;
    if (!(wz->status & kWzJumping)) {
        if (frames > 10)
            ai.steer.vault = 0;
        else
            GmAI_Press(wz, kReqJump);
        return;
    }
    const VECTOR &feet = wz->wzparam.trans;
    const auto passes = [&](float below) {
        VECTOR to = up(feet, -below) + way * kFeelAhead;
        return ground_passes(wz, up(feet, -below), to) && body_passes(up(feet, -below), to);
    };
    const bool level = passes(60);
    wz->move = way * (level ? 1 : 0.25f);
    if (frames < kLongestVault && (!level || !passes(160)))
        wz->req |= kReqJump;
}

// The smallest turn from `heading` that is free, on its side; on either while it has none.
void feel(AI_DATA &ai, float heading, float length) {
    AI_STEER_WORK &steer = ai.steer;
    const auto is_free = [&](float turn) {
        return GmAI_IsClear(ai.wz, GmFacing(heading + turn), turn ? kFeelAhead : length);
    };
    const bool was_free = steer.detour == 0;
    steer.felt = heading;
    steer.feel_wait = kFeelEvery;
    steer.detour = 0;
    if (is_free(0))
        return;
    if (was_free && GmAI_Chance(GmAI_MoveBand(ai).avoidjump) && !(ai.wz->status & kWzJumping) &&
        machines_pass(ai.wz, GmFacing(heading), length) && can_vault(ai.wz, GmFacing(heading))) {
        steer.vault = 1;
        return;
    }
    const bool chooses = was_free && steer.stalled < kJumpsAfter;
    for (int step = 1; step <= kDetourSteps; ++step)
        for (const int side : {steer.side, -steer.side})
            if ((side == steer.side || chooses) && is_free(kDetourStep * float(step * side))) {
                steer.side = side;
                steer.detour = kDetourStep * float(step * side);
                return;
            }
}

void watch_headway(AI_DATA &ai, const VECTOR &way) {
    AI_STEER_WORK &steer = ai.steer;
    const _CTRL_WZ *wz = ai.wz;
    constexpr int kPause = 30; // after so many frames of other things it is a new journey
    steer.headway += sceVu0Dot(wz->diff_vct, way);
    if (steer.headway > kHeadway || ai.frames - steer.last_frame > kPause) {
        steer.headway = 0;
        steer.stalled = 0;
        steer.patience = kTurnsAfter;
    }
    if (ai.frames - steer.last_frame > 1)
        steer.vault = steer.feel_wait = 0;
    steer.last_frame = ai.frames;
    if (!(wz->status & (kWzStanding | kWzMoving)) || wz->status & kWzGuarding || steer.vault)
        return;
    ++steer.stalled;
    if (steer.stalled >= kJumpsAfter && steer.stalled % 15 == 0 &&
        (steer.detour != 0 || wz->grav.flg & kGravBlocked) && can_vault(wz, way))
        steer.vault = 1;
    // Each try lasts longer than the last, so that it gets to the end of any wall.
    if (steer.stalled >= steer.patience) {
        steer.patience = steer.stalled * 3;
        steer.side = -steer.side;
        steer.breach = kBreachFrames;
    }
}

// Something that would break is ahead, and no building of its own side.
bool can_breach(const _CTRL_WZ *wz, const VECTOR &way) {
    ISH_SENSOR sen = {{GmWzCentre(wz), GmWzCentre(wz) + way * (2 * kFeelAhead)}};
    const uint32_t own = wz->belong == kSideQuir ? kObjQuirTarget : kObjVorxTarget;
    return giMapLineAtariMain(&sen, kObjNoObstacle, false) && !(sen.object->attr & (kObjUnbreakable | own));
}

void breach(_CTRL_WZ *wz, const VECTOR &way) {
    GmAI_Face(wz, way);
    if (std::fabs(GmAI_Bearing(wz, way)) < 10 * kOneDegree)
        GmAI_Press(wz, kReqAttack);
}

// The newest point of the trail that it can walk to, or the next one once it is there. A trail that is a long
// way round is of no use.
VECTOR trail_goal(const _CTRL_WZ *wz, const _CTRL_WZ *target) {
    constexpr float kLooksAsFarAs = 2500;
    const TRAIL &trail = trails[target->workno];
    const float longest = 3 * GmLength(GmAI_WayTo(wz, target->wzparam.trans)) + 1500;
    for (size_t i = 0; i < trail.count && float(i) * TRAIL::kApart < longest; ++i) {
        const float distance = GmLength(GmAI_WayTo(wz, trail.point[i]));
        if (distance < kRouteArrival)
            return i ? trail.point[i - 1] : target->wzparam.trans;
        if (distance < kLooksAsFarAs &&
            giIsLineFree(GmWzCentre(wz), up(trail.point[i], wz->coll_height), kObjNoObstacle))
            return trail.point[i];
    }
    return target->wzparam.trans;
}

// ---- Base behaviours ----

void GmAI_BaseActDeffence(AI_DATA &ai) {
    constexpr float kWorthARound = 2500, kRound = 0.22f; // of the radius that it defends
    constexpr int kStaysFor = 240, kCorners = 5;
    _CTRL_WZ *const wz = ai.wz;
    const float round = ai.combo.deffence_range >= kWorthARound ? kRound * ai.combo.deffence_range : 0;
    VECTOR post = ai.combo.deffence_point;
    // Once it is there it makes its rounds, as far as the way is free.
    if (round > 0 && GmLength(GmAI_WayTo(wz, post)) < round + 2 * kRouteArrival) {
        VECTOR corner =
            post + GmFacing(2 * kHalfTurn / kCorners * float(ai.frames / kStaysFor % kCorners)) * round;
        corner.y = giGetYGround(corner.x, corner.z);
        if (ai.steer.stalled < kJumpsAfter &&
            giIsLineFree(up(post, wz->coll_height), up(corner, wz->coll_height), kObjNoObstacle))
            post = corner;
    }
    if (GmLength(GmAI_WayTo(wz, post)) > kRouteArrival)
        GmAI_Travel(ai, post);
    else if (ai.battle.threat.w)
        GmAI_Face(wz, GmAI_WayTo(wz, ai.battle.threat));
}

void GmAI_BaseActRoute(AI_DATA &ai) {
    AI_COMBO_WORK &combo = ai.combo;
    const POINT &point = combo.route[combo.point];
    const VECTOR goal = {point.x, giGetYGround(point.x, point.z), point.z, 1};
    // Something may stand on the point; and one that led into the area can't be walked to again.
    const float arrival = ai.steer.stalled > kJumpsAfter / 2 ? 3 * kRouteArrival : kRouteArrival;
    if (GmLength(GmAI_WayTo(ai.wz, goal)) > arrival && !is_barred(ai.wz, goal))
        return GmAI_Travel(ai, goal);
    ai.steer.stalled = 0;
    ai.steer.headway = 0;
    if (++combo.point < combo.route.size())
        return;
    combo.point = 0;
    if (!(combo.mode & AI_MODE_LOOP)) {
        combo.base = AI_DEFENDS;
        combo.deffence_point = ai.wz->wzparam.trans;
    }
}

// Without its leader it walks on where that one would have, or stays.
void leave_formation(AI_DATA &ai) {
    const AI_COMBO_WORK *leaders = ai.combo.parent < kWzSlots ? &gm_WzAIData[ai.combo.parent].combo : nullptr;
    if (leaders && leaders->base == AI_WALKS) {
        GmAI_SetRouteMove(ai.wz->workno, leaders->route);
        ai.combo.point = leaders->point;
    } else {
        GmAI_SetDeffenceBattle(ai.wz->workno, kOrphansRadius);
    }
}

void GmAI_BaseActFormation(AI_DATA &ai) {
    _CTRL_WZ *const wz = ai.wz;
    const AI_COMBO_WORK &combo = ai.combo;
    const AI_TARGET leader =
        combo.parent < kWzSlots ? AI_TARGET{combo.parent} : AI_TARGET{.field = giGetTargetInfAll(nullptr)};
    if (!GmAI_IsThere(leader)) {
        if (!leader.field) // a field unit may have yet to wake
            leave_formation(ai);
        return;
    }
    const _CTRL_WZ *machine = leader.field ? nullptr : GmCtrlWzWork[leader.slot];
    const float heading = machine ? machine->wzparam.rotate.y : 0;
    const VECTOR speed = machine               ? machine->diff_vct
                         : leader.field->think ? leader.field->think->vec
                                               : VECTOR{};
    const VECTOR place = GmAI_TargetPos(leader) + GmFacing(heading + kHalfTurn / 2) * combo.offset.x +
                         GmFacing(heading) * combo.offset.z;
    const float behind = GmLength(GmAI_WayTo(wz, place));
    const float pace = GmLengthXZ(speed) / GmWzInfo[wz->wztype].machine->run;
    if (behind > kPlaceArrival)
        GmAI_Travel(ai, place, std::min(pace + behind / (5 * kPlaceArrival), 1.f));
    else if (pace > 0.1f)
        GmAI_Travel(ai, wz->wzparam.trans + GmUnit(GmLevel(speed)) * kFeelAhead, std::min(pace, 1.f));
    else
        GmAI_Face(wz, GmFacing(heading));
    if (behind > kLeftBehind && !ai.steer.vault && ai.steer.detour == 0)
        GmAI_Hurry(wz, wz->vernier_overheat / 2);
}

} // namespace

void GmAI_ResetTrails() {
    std::ranges::fill(trails, TRAIL{});
}

void GmAI_LayTrails() {
    for (int slot = 0; slot < kWzSlots; ++slot) {
        const _CTRL_WZ *wz = GmCtrlWzWork[slot];
        TRAIL &trail = trails[slot];
        const float way = GmWzIsAlive(wz) && trail.count ? GmLength(GmAI_WayTo(wz, trail.point[0])) : FLT_MAX;
        if (way > 2 * TRAIL::kApart) // it has been put somewhere else
            trail.count = 0;
        if (way < TRAIL::kApart || !GmWzIsAlive(wz))
            continue;
        std::shift_right(trail.point.begin(), trail.point.end(), 1);
        trail.point[0] = wz->wzparam.trans;
        trail.count = std::min(trail.count + 1, trail.point.size());
    }
}

bool GmAI_IsClear(const _CTRL_WZ *wz, const VECTOR &way, float length) {
    const VECTOR &from = wz->wzparam.trans;
    VECTOR to = from + way * length;
    return machines_pass(wz, way, length) && ground_passes(wz, from, to) && body_passes(from, to);
}

void GmAI_Face(_CTRL_WZ *wz, const VECTOR &way) {
    wz->turn = std::clamp(GmAI_Bearing(wz, way) / kWzTurnRate, -1.f, 1.f);
    if (std::fabs(wz->turn) < 0.1f)
        wz->turn = 0;
}

void GmAI_Travel(AI_DATA &ai, const VECTOR &goal, float pace) {
    _CTRL_WZ *const wz = ai.wz;
    AI_STEER_WORK &steer = ai.steer;
    const VECTOR to_goal = GmAI_WayTo(wz, goal), way = GmUnit(to_goal);
    const float heading = GmHeading(way);
    // It goes as near to a goal outside the area as it can.
    if (is_barred(wz, goal) && is_barred(wz, wz->wzparam.trans + way * kFeelAhead))
        return GmAI_Face(wz, way);

    watch_headway(ai, way);
    if (steer.breach && !can_breach(wz, way))
        steer.breach = 0;
    if (steer.breach)
        return breach(wz, way);
    if (!steer.vault && (--steer.feel_wait <= 0 || std::fabs(GmTurnTo(steer.felt, heading)) > kDetourStep))
        feel(ai, heading, std::min(GmLength(to_goal), kFeelAhead));
    if (steer.vault) {
        GmAI_Face(wz, way);
        return vault(ai, way);
    }
    const VECTOR course = GmFacing(heading + steer.detour);
    wz->move = course * pace;
    GmAI_Face(wz, course);
}

void GmAI_Pursue(AI_DATA &ai) {
    constexpr int kLookEvery = 10;
    const AI_TARGET &target = ai.combo.target;
    if (target.field || GmAI_HasSight(ai)) {
        // It can't get any nearer to a target outside the area. While that is hidden, it goes back to where
        // its route has led it.
        const VECTOR goal = GmAI_TargetPos(target);
        const bool hidden = !GmAI_HasSight(ai) && ai.combo.base == AI_WALKS && is_barred(ai.wz, goal);
        const POINT end = hidden ? ai.combo.route.back() : POINT{};
        return GmAI_Travel(ai, hidden ? VECTOR{end.x, giGetYGround(end.x, end.z), end.z, 1} : goal);
    }
    if (ai.frames % kLookEvery == 0 || ai.frames - ai.steer.last_frame > 1 || !ai.steer.trail_goal.w)
        ai.steer.trail_goal = trail_goal(ai.wz, GmCtrlWzWork[target.slot]);
    GmAI_Travel(ai, ai.steer.trail_goal);
}

void GmAI_Hurry(_CTRL_WZ *wz, int64_t heat) {
    if (wz->status & kWzJumping) {
        if (wz->vernier < heat)
            wz->req |= kReqJump;
    } else if (wz->vernier < heat / 4 && wz->status & kWzMoving &&
               std::fabs(GmAI_Bearing(wz, wz->move)) < 30 * kOneDegree) {
        GmAI_Press(wz, kReqJump);
    }
}

void GmAI_LeaveLineFree(_CTRL_WZ *wz) {
    constexpr float kWide = 3 * kBodyRadius;
    const _CTRL_WZ *player = GmCtrlWzWork[kPlayerSlot];
    if (!GmWzIsAlive(player) || player->belong != wz->belong || !(player->bns.flag & kLockedOn) ||
        !GmWzIsFree(wz))
        return;
    const VECTOR line = GmAI_WayTo(player, player->bns.pos), way = GmUnit(line),
                 to = GmAI_WayTo(player, wz->wzparam.trans);
    const float ahead = sceVu0Dot(to, way);
    const VECTOR aside = to - way * ahead, right = {way.z, 0, -way.x, 0};
    if (ahead <= 0 || ahead >= GmLength(line) - kWide || GmLength(aside) >= kWide)
        return;
    const VECTOR out = sceVu0Dot(aside, right) < 0 ? right * -1 : right;
    wz->move = GmUnit(wz->move * 0.5f + out);
}

void GmAI_BaseAct(AI_DATA &ai) {
    if (ai.combo.base == AI_DEFENDS)
        GmAI_BaseActDeffence(ai);
    else if (ai.combo.base == AI_WALKS)
        GmAI_BaseActRoute(ai);
    else if (ai.combo.base == AI_FOLLOWS)
        GmAI_BaseActFormation(ai);
}
