// The player's camera: behind and above his unit, which it shows whole, together with what that is locked on.
//
// It eases the unit's place, and the line from there to what it shows. Where it stands, where it looks and
// how wide its picture is all follow from these, so nothing else can lag or leap. It goes through walls:
// those between it and the unit are drawn faint, and none is drawn from within.
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit/unit_core.h"
#include <utility>

constexpr uint32_t kCameraProc = 0x02100000;
constexpr int kPlayerCamera = 1; // cut-scenes have camera 0

// The part of what is left that it makes up in a frame.
constexpr float kFollowsLevel = 0.35f, kFollowsHeight = 0.2f, kFollowsLine = 0.3f, kFollowsLength = 0.12f;

// The movement of the unit that it follows. This is a copy, since the sound outlasts the unit.
static VECTOR listener_move;

// ---- what it shows ----

static bool is_fallen(const _CTRL_CAMERA &cam) {
    return cam.subject_wz ? (cam.subject_wz->status & (kWzDead | kWzStopped)) == kWzDead
                          : cam.subject_field && !GmWzTargetIsThere(cam.subject_field);
}

// A building sinks into the ground as it falls. The view doesn't go there with it.
static VECTOR field_subject(const _CTRL_CAMERA &cam, VECTOR at) {
    const _ISH_TARGET_INF &target = *cam.subject_field;
    if (!target.think && (target.unit->effect & kObjEffBreaking || !GmWzTargetIsThere(cam.subject_field)))
        at.y = std::min(at.y, cam.pivot.y + GmFacing(cam.heading, cam.slope).y * cam.length);
    return at;
}

// A building or a ship. It takes its time to fall, and reaches up far beyond the point that is aimed at.
static bool is_great(const _ISH_TARGET_INF &target) {
    return !target.think || giIsShip(*target.think);
}

// It follows what the mission shows, or else the lock. When the target falls, it stays with it until that has
// burst, unless the player looks elsewhere, locks on to the next, or has rushed past.
static bool find_subject(_CTRL_CAMERA &cam, VECTOR &at) {
    constexpr int kGreatOneBurns = 100, kFieldUnitBurns = 40; // frames
    constexpr float kOverhead = 25 * kOneDegree;
    const _CTRL_WZ *const wz = cam.ctrlwz;
    for (const _ISH_THINKOBJ &unit : giGetFieldUnits())
        if (unit.status & kThinkShown) {
            at = giGetObjectCenterPos(unit.unit);
            return true;
        }
    if (wz->bns.flag & kLockedOn) {
        cam.subject_wz = wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : nullptr;
        cam.subject_field = wz->bns.target;
        // A jet that falls overhead would take the view round with it.
        cam.farewell = cam.subject_wz || is_great(*cam.subject_field) ? kGreatOneBurns
                       : cam.slope < -kOverhead                       ? 0
                                                                      : kFieldUnitBurns;
        at = cam.subject_wz ? wz->bns.pos : field_subject(cam, wz->bns.pos);
        return true;
    }
    if (cam.farewell == 0 || cam.cammove || wz->act.about > 0 || !is_fallen(cam)) {
        cam.farewell = 0;
        return false;
    }
    at = cam.subject_wz ? GmWzCentre(cam.subject_wz)
                        : field_subject(cam, giGetObjectCenterPos(cam.subject_field->unit));
    const float aside = GmTurnTo(GmWzHeading(wz), GmHeading(at - wz->wzparam.trans));
    cam.farewell = std::fabs(aside) > kHalfTurn / 2 ? 0 : cam.farewell - 1;
    return cam.farewell > 0;
}

// ---- where it stands ----

static void ease(float &value, float to, float part, bool cut) {
    value += (to - value) * (cut ? 1 : part);
}

static void ease_angle(float &angle, float to, float most, bool cut) {
    const float left = GmTurnTo(angle, to);
    angle = GmWrap(angle + (cut ? left : std::clamp(left * kFollowsLine, -most, most)));
}

// The middle of the machine's body, which isn't above its feet when it lies.
static VECTOR body(const _CTRL_WZ *wz) {
    VECTOR sum = {};
    for (const VECTOR &ball : wz->part_sphere)
        sum += ball;
    sum = sum * (1.f / kWzParts);
    sum.w = 1;
    return sum;
}

// The player's lens without zoom: the distance at which the picture is 640 wide.
static float lens() {
    return 320 / std::tan(float(giGetEnvironment()->pers) / 2 * kOneDegree);
}

static void follow_unit(_CTRL_CAMERA &cam, const VECTOR &unit, bool cut) {
    constexpr float kMostBehind = 60; // A fall is faster than the eye that follows it.
    const VECTOR way = unit - cam.pivot;
    cam.pivot += cut ? way : GmLevel(way) * kFollowsLevel + VECTOR{0, way.y * kFollowsHeight, 0, 0};
    cam.pivot.y = std::clamp(cam.pivot.y, unit.y - kMostBehind, unit.y + kMostBehind);
}

// What throws the unit about jolts the picture, and so does any shot that it has to mind. That dies away at
// once.
static VECTOR take_kick(_CTRL_CAMERA &cam) {
    constexpr float kHard = 12, kShot = 6, kLeft = 0.5f;
    constexpr float kMinded = 0.02f; // of the whole life
    const _CTRL_WZ *const wz = cam.ctrlwz;
    if (wz->status & kWzHit && !(wz->status & kWzHitOnGuard)) {
        if (wz->status & (kWzHitByBlow | kWzDown))
            cam.kick = GmUnit(wz->hit_dir) * kHard;
        else if (float(wz->harm.lost) > kMinded * float(wz->life_max))
            cam.kick = GmUnit(wz->hit_dir) * kShot;
    }
    return std::exchange(cam.kick, cam.kick * kLeft);
}

// From 0 to 1, the nearer the subject is.
static float duel(const _CTRL_CAMERA &cam) {
    constexpr float kFrom = 650, kUntil = 200;
    return std::clamp((kFrom - cam.length) / (kFrom - kUntil), 0.f, 1.f);
}

// Turn the line towards what it has to show.
static void turn_line(_CTRL_CAMERA &cam, bool cut) {
    constexpr float kAhead = 900; // without a subject
    constexpr float kFastest = 8 * kOneDegree, kSteepestFarewell = 35 * kOneDegree;
    const _CTRL_WZ *const wz = cam.ctrlwz;
    VECTOR subject;
    if (!find_subject(cam, subject)) {
        cam.course = GmWzHeading(wz) + cam.swing;
        ease_angle(cam.heading, cam.course, kFastest, cut);
        ease_angle(cam.slope, wz->aim_pitch, kFastest, cut);
        ease(cam.length, kAhead, kFollowsLength / 2, cut);
        return;
    }
    const VECTOR way = subject - cam.pivot;
    const bool locked = wz->bns.flag & kLockedOn;
    // What is right overhead has no direction.
    const float level = std::min(2 * GmLengthXZ(way) / std::max(GmLength(way), 1.f), 1.f);
    ease_angle(cam.heading, GmHeading(way) + cam.swing, kFastest * level, cut);
    const float steepest = locked ? kHalfTurn / 2 : kSteepestFarewell;
    ease_angle(cam.slope, std::clamp(GmPitch(way), -steepest, steepest), kFastest, cut);
    ease(cam.length, GmLength(way), kFollowsLength, cut);
    cam.course = cam.heading;
}

// How steeply the ground behind the unit's head rises to a point so far back.
static float rise_behind(const VECTOR &head, float heading, float back) {
    const VECTOR at = head - GmFacing(heading) * back;
    return (head.y - giGetYGround(at.x, at.z)) / back;
}

// How far back it can stand. It looks over a bank, but into rock it can't go.
static float room_behind(const VECTOR &head, float heading, float wanted) {
    constexpr float kLeast = 40, kStep = 10, kSteepest = 0.35f, kSteepestBank = 0.7f;
    float room = kLeast, before = rise_behind(head, heading, kLeast);
    for (float arm = kLeast; arm < wanted; arm += kStep) {
        const float rise = rise_behind(head, heading, arm + kStep);
        if (rise <= kSteepest)
            room = arm + kStep;
        else if (before <= kSteepest) // It ends between the two, or the picture would tremble by whole steps.
            room = arm + kStep * (kSteepest - before) / (rise - before);
        if (rise > kSteepestBank)
            return room;
        before = rise;
    }
    return std::min(room, wanted);
}

// How steeply an arm of this length has to lead up, lest a bank hide the unit.
static float over_bank(const VECTOR &head, float heading, float arm) {
    constexpr float kClear = 60; // above the ground, and so is the camera
    constexpr int kSteps = 10;
    float steepest = -FLT_MAX;
    for (int step = 1; step <= kSteps; step++) {
        const float back = arm * float(step) / kSteps;
        steepest = std::max(steepest, rise_behind(head, heading, back) + kClear / back);
    }
    return std::atan(steepest);
}

static void follow(_CTRL_CAMERA &cam, bool cut) {
    // In pixels of a picture of 640 by 480, from its middle: where the subject and the unit's head are on
    // level ground, and how far down the unit and how far up the subject may be.
    constexpr float kSubjectUp = 54, kHeadDown = 54, kLowest = 222, kHighest = 185, kAside = 190;
    constexpr float kZoomsFrom = 900, kZoomsUntil = 2500, kMostZoom = 1.6f, kSteep = 35 * kOneDegree;
    constexpr float kDuelAside = 42 * kOneDegree, kSlim = 24; // a body's radius
    constexpr float kLowestArm = -15 * kOneDegree, kHighestArm = 70 * kOneDegree;
    constexpr float kLongestArm = 3; // by the usual one
    constexpr float kLengthens = 45; // in a frame
    constexpr float kOverheadFrom = 45 * kOneDegree, kOverhead = 75 * kOneDegree, kWidest = 0.75f;
    constexpr float kPastHead = 0.7f; // by the unit's size above its middle
    const _CTRL_WZ *const wz = cam.ctrlwz;
    const float size = wz->coll_height, usual = GmWzInfo[wz->wztype].cam_radius;

    // The unit hasn't moved yet in this frame, and will go on as in the last. Who stands goes along the
    // ground: a ledge that he has come down lies behind him.
    VECTOR ahead = wz->diff_vct;
    if (wz->status & kWzOnGround) {
        const bool on_ground = !(wz->grav.flg & (kGravOnObject | kGravOnMachine));
        const VECTOR up = on_ground ? giGetGroundNormal(wz->worldpos.x, wz->worldpos.z) : VECTOR{0, -1, 0, 0};
        ahead.y -= sceVu0Dot(ahead, up) / up.y;
    } else { // Who lands doesn't fall on into the ground, or the picture would hop for a frame.
        const float ground = giGetYGround(wz->worldpos.x + ahead.x, wz->worldpos.z + ahead.z);
        ahead.y = std::min(ahead.y, std::max(ground - wz->worldpos.y, 0.f));
    }
    const VECTOR unit = body(wz) + ahead;
    follow_unit(cam, unit, cut);
    turn_line(cam, cut);
    // With rock at the unit's back it looks past its head.
    const float cornered = std::clamp(1 - cam.arm / usual, 0.f, 1.f);
    const VECTOR head = cam.pivot - VECTOR{0, size * std::lerp(1.f, kPastHead, cornered), 0, 0},
                 subject = cam.pivot + GmFacing(cam.heading, cam.slope) * cam.length;

    // In a duel it stands aside, so that the unit doesn't hide the other: the further, the broader that is.
    const float broad = std::sqrt(std::max(wz->part_sphere[1].w / kSlim, 1.f));
    const float arm_heading = cam.heading - duel(cam) * broad * kDuelAside;
    const float room = room_behind(head, arm_heading, usual * kLongestArm);

    // What is far away is enlarged, and the arm grows with it, so that the unit keeps its size. A picture
    // that looks over a bank has no room for that.
    const float flat = std::max(1 - std::fabs(cam.slope) / kSteep, 0.f);
    const float open = std::clamp(1 - over_bank(head, arm_heading, usual) / kSteep, 0.f, 1.f);
    const float far = std::clamp((cam.length - kZoomsFrom) / (kZoomsUntil - kZoomsFrom), 0.f, 1.f);
    const float zoom =
        std::clamp(std::lerp(1.f, kMostZoom, far * std::min(flat, open)), 1.f, std::max(room / usual, 1.f));
    // What is overhead needs a wide one, or the unit would leave no room for it.
    const float overhead =
        std::clamp((-cam.slope - kOverheadFrom) / (kOverhead - kOverheadFrom), 0.f, 1.f) * (1 - duel(cam));
    const float prj = zoom * std::lerp(1.f, kWidest, std::max(overhead, cornered)) * lens();
    const auto pixels = [=](float down) { return std::atan(down / prj); };

    // What is great and overhead is shown whole.
    constexpr float kGreatFrom = 15 * kOneDegree, kMostOfIt = 110; // pixels
    const _ISH_TARGET_INF *const target = wz->bns.flag & kLockedOn ? cam.subject_field : nullptr;
    const float above = std::clamp((-cam.slope - kGreatFrom) / (kOverheadFrom - kGreatFrom), 0.f, 1.f),
                reach = target && is_great(*target) ? above * target->unit->size / 2 : 0,
                above_subject = std::min(std::atan(reach / cam.length), pixels(kMostOfIt));

    // Under it the unit is small, and the gauge of its life would hide it.
    constexpr float kOverGauge = 200; // pixels
    const float lowest = std::lerp(kLowest, kOverGauge, above);

    VECTOR stand;
    float look = 0;
    // Whether both are in the picture with an arm of this length. If not, what is overhead gives way to the
    // unit, and the unit to what is ahead. Right beside each other they differ in height all the time, which
    // the arm doesn't follow.
    const auto fits = [&](float arm) {
        const float above = pixels(kHeadDown + kSubjectUp) * std::lerp(1 + arm / cam.length, 1.f, duel(cam));
        const float wanted = std::max(cam.slope * (1 - duel(cam)) + above, over_bank(head, arm_heading, arm));
        stand = head - GmFacing(arm_heading, std::clamp(wanted, kLowestArm, kHighestArm)) * arm;
        const auto half = [&](const VECTOR &of) {
            return std::asin(std::min(size / GmLength(of - stand), 1.f));
        };
        const float to_subject = GmPitch(subject - stand), to_unit = GmPitch(unit - stand),
                    unit_least = to_unit + half(unit) - pixels(lowest),
                    unit_most = to_unit - half(unit) + pixels(kLowest),
                    least = to_subject + half(subject) - pixels(kLowest),
                    most = to_subject + pixels(kHighest) - above_subject;
        look = std::min(std::max(to_subject + pixels(kSubjectUp), least), most);
        look = std::max(std::min(look, unit_most),
                        std::lerp(unit_least, std::min(unit_least, most), std::min(2 * flat, 1.f)));
        return std::max(least, unit_least) <= std::min(most, unit_most);
    };
    float arm = std::min(usual * zoom, room);
    if (!fits(arm)) {
        float longest = room;
        for (int i = 0; i < 10; i++) {
            const float middle = (arm + longest) / 2;
            (fits(middle) ? longest : arm) = middle;
        }
    }
    cam.arm = cut ? arm : std::min(arm, cam.arm + kLengthens);
    fits(cam.arm);

    // Sideways it looks between the two.
    const float to_unit = GmHeading(unit - stand), aside = pixels(kAside);
    const float turn = std::clamp(GmTurnTo(to_unit, GmHeading(subject - stand)) / 2, -aside, aside);
    stand += take_kick(cam);
    cam.radius = GmLength(unit - stand);
    cam.mode = kCamKeepsRadius;
    cam.local_pos = GmFacing(to_unit + turn, look) * -cam.radius;
    cam.target = stand - cam.local_pos;
    paxCamAngle(cam.paxcam_no, 2 * pixels(320) / kOneDegree);
}

// The player's own, or that of the enemy with whom a mission ends: the mission keeps it from bursting for as
// long as there is something to say. The view stays there when nothing is left of it.
static const _CTRL_WZ *shown_wreck(const _CTRL_CAMERA &cam) {
    if (cam.ctrlwz->status & kWzDead)
        return cam.ctrlwz;
    if (cam.objective_view)
        return cam.subject_wz;
    const auto last = std::ranges::find_if(GmCtrlWzWork, [&](const _CTRL_WZ *wz) {
        return wz && wz->status & kWzDead && wz->flag & kWzWreckStays && wz->belong != cam.ctrlwz->belong;
    });
    return last != std::end(GmCtrlWzWork) ? *last : nullptr;
}

// It rises over what stands in its way, and goes nearer where there is a roof.
static void circle_wreck(_CTRL_CAMERA &cam, const _CTRL_WZ *wreck) {
    constexpr float kTurns = 0.8f * kOneDegree, kSlope = 20 * kOneDegree, kSteepest = 70 * kOneDegree;
    constexpr float kLooksAhead = 15 * kOneDegree, kOffWalls = 30, kNearest = 90, kEases = 0.1f;
    const ISH_OBJECT *const floor = wreck->grav.floor;
    if (wreck->status & kWzStopped && floor && floor->think) // It has burst. What it stood on drives on.
        cam.pivot += floor->think->vec;
    else
        cam.pivot += (GmWzCentre(wreck) - cam.pivot) * kFollowsHeight;
    cam.target = cam.pivot;
    cam.heading = GmWrap(cam.heading + kTurns);
    // It backs off from one that burns, to see the whole blast.
    constexpr float kBacksOff = 1.6f;
    const bool burns = wreck->effect_flag & kWzEffExplode || wreck->status & kWzStopped;
    const float usual = GmWzInfo[wreck->wztype].cam_radius * (burns ? kBacksOff : 1);
    const auto room = [&](float slope) {
        float least = usual;
        for (const float ahead : {0.f, kLooksAhead}) {
            const VECTOR way = GmFacing(cam.heading + ahead, slope) * -(usual + kOffWalls);
            ISH_SENSOR sight{{cam.pivot, cam.pivot + way}};
            if (giMapLineAtariMain(&sight, kObjWater, true))
                least = std::min(least, sight.dis - kOffWalls);
        }
        return least;
    };
    float slope = kSlope;
    while (slope < kSteepest && room(slope) < usual)
        slope += kSlope / 2;
    if (room(slope) < usual)
        slope = kSlope;
    ease(cam.slope, slope, kEases, false);
    ease(cam.radius, std::max(room(slope), kNearest), kEases, false);
    cam.mode = 0;
    cam.local_pos = GmFacing(cam.heading, cam.slope) * -cam.radius;
    paxCamAngle(cam.paxcam_no, float(giGetEnvironment()->pers));
}

static void GmChangeSphereRadius(VECTOR &vec, float radius) {
    vec = GmLength(vec) > 0 ? GmUnit(vec) * radius : VECTOR{0, 0, radius, 0};
}

static void GmSetCameraDir(_CTRL_CAMERA *cam, const VECTOR &target) {
    cam->world_pos = target + cam->local_pos;
    const VECTOR view = cam->local_pos * -1;
    cam->world_ang = cam->local_ang = {-GmPitch(view), GmHeading(view), 0, 0};
}

// How far it is below the lowest place where it may be. Whoever stands in deep water is looked at level from
// there, so the near plane would cut a hole into the water before him: there it stays higher.
static float too_low(const VECTOR &at, bool &on_water) {
    constexpr float kHigher = 20;
    const float base = giGetCameraBase(at, &on_water), depth = giGetYGround(at.x, at.z) - base;
    return at.y - (base - kCameraMargin - std::clamp(depth, 0.f, kHigher));
}

static void GmCheckTrespassCamera(_CTRL_CAMERA *cam, const VECTOR &target) {
    bool on_water = false;
    const float below = too_low(cam->world_pos, on_water);
    if (below <= 0)
        return;
    cam->local_pos.y -= below;
    if (cam->local_pos.y < 0 && !on_water) {
        cam->radius =
            cam->mode & kCamKeepsRadius ? GmLength(cam->local_pos) : GmWzInfo[cam->ctrlwz->wztype].cam_radius;
        GmChangeSphereRadius(cam->local_pos, cam->radius);
    }
    GmSetCameraDir(cam, target);
    // Scaled, it has come over other ground.
    cam->local_pos.y -= std::max(too_low(cam->world_pos, on_water), 0.f);
    GmSetCameraDir(cam, target);
}

static void GmCtrlCamera() {
    _CTRL_CAMERA &cam = *GmCtrlCameraWork;
    if (!cam.ctrlwz || !(GmStageFlg & (STG_IN_PLAY | STG_GAME_OVER)))
        return;
    const _CTRL_WZ *const wreck = shown_wreck(cam);
    if (wreck && !cam.objective_view) { // It begins where it stands, wherever it has looked.
        const VECTOR way = cam.pivot - cam.world_pos;
        cam.heading = GmHeading(way), cam.slope = GmPitch(way), cam.radius = GmLength(way);
        cam.subject_wz = wreck;
    }
    cam.objective_view = cam.objective_view_mode = wreck != nullptr;
    if (wreck)
        circle_wreck(cam, wreck);
    else
        follow(cam, cam.mode & kCamCut);
    if (GmStageFlg & STG_GAME_OVER) // The words of the continue screen hang before the plain lens.
        paxCamAngle(cam.paxcam_no, float(giGetEnvironment()->pers));
    GmSetCameraDir(&cam, cam.target);
    GmCheckTrespassCamera(&cam, cam.target);

    giSetCamera(cam.paxcam_no, cam.world_pos, cam.world_ang);
    Cmn_Cam_Pos = cam.world_pos;
    Cmn_Cam_Ang = cam.world_ang;
    listener_move = cam.ctrlwz->diff_vct;
    for (const int window : {0, 2, 3})
        paxWinCamera(paxWinGetPointer(window), cam.paxcam_no);
}

void GmInitCamera() {
    GmCtrlCameraWork = static_cast<_CTRL_CAMERA *>(
        GmAddUnitProc(kCameraProc, "GmCtrlCamera", GmCtrlCamera, sizeof(_CTRL_CAMERA)));
    GmCtrlCameraWork->paxcam_no = kPlayerCamera;
    GmCtrlCameraWork->paxcam = &paxCam[kPlayerCamera];
    paxCamSet(kPlayerCamera, nullptr);

    // The field is heard from where it is seen.
    listener_move = {};
    CikSetListenPosition(&Cmn_Cam_Pos.x);
    CikSetListenAngle(&Cmn_Cam_Ang.x);
    CikSetListenMoveVector(&listener_move.x);
}

void GmCloseCamera() {
    CmnDelProc(0, kUnitLayer, kCameraProc);
    GmCtrlCameraWork = nullptr;
}

void GmSetCamUseWz(_CTRL_WZ *wz) {
    _CTRL_CAMERA &cam = *GmCtrlCameraWork;
    cam.ctrlwz = wz;
    cam.mode = kCamCut;
    cam.swing = 0;
    cam.farewell = 0;
    cam.objective_view = 0;
    cam.course = GmWzHeading(wz);
}
