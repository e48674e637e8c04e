// The player's camera: behind and above his unit, and along the line to its target.
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit/unit_core.h"

constexpr uint32_t kCameraProc = 0x02100000;
constexpr int kPlayerCamera = 1; // cut-scenes have camera 0

// In pixels of a picture of 640 by 480, from its middle: where the unit's head and the target are on level
// ground, and how far the unit's feet may be down, its head up, and all of it aside.
constexpr float kHeadDown = 54, kTargetUp = 54, kFeetDown = 212, kHeadUp = 165, kAside = 190;
constexpr float kMostArm = 72 * kOneDegree, kMostPitch = 50 * kOneDegree;
constexpr float kSteepFrom = 15 * kOneDegree;
constexpr float kLeastHeight = 45; // above the ground
constexpr float kMostZoom = 1.6f, kLeastZoom = 0.8f, kZoomsFrom = 900, kZoomsUntil = 2500;
constexpr float kTargetAtMostUp = 195;
// The part of what is left that it makes up in a frame.
constexpr float kFollowsLevel = 0.35f, kFollowsHeight = 0.2f, kFollowsAngle = 0.2f, kFollowsZoom = 0.08f;
constexpr float kBacksOut = 15; // in a frame, once a wall is out of the way
constexpr float kFromWalls = 30;
constexpr float kWidest = 50 * kOneDegree; // from the unit's feet to its subject
constexpr float kRoomForUnit = 1.8f;       // by its height
constexpr float kLeastRoom = 1.5f;  // the same: so far it goes into a wall, which isn't drawn from within
constexpr float kHeadOfTarget = 50; // above its middle
constexpr float kLying = 0.4f;      // of its height, what a machine that lies takes up

// The movement of the unit that it follows. This is a copy, since the sound outlasts the unit.
static VECTOR listener_move;

// ---- what it shows ----

static bool is_fallen(const _CTRL_CAMERA &cam) {
    return cam.subject_wz ? (cam.subject_wz->status & (kWzDead | kWzDestroyed)) == kWzDead
                          : cam.subject_field && !GmWzTargetIsThere(cam.subject_field);
}

// It follows the lock. When the target falls, it stays with it until that has burst, unless the player looks
// elsewhere or locks on to the next.
static bool find_subject(_CTRL_CAMERA &cam, VECTOR &at) {
    constexpr int kFarewell = 50;
    const _CTRL_WZ *const wz = cam.ctrlwz;
    if (wz->bns.flag & kLockedOn) {
        cam.subject_wz = wz->bns.lockno_wz >= 0 ? GmCtrlWzWork[wz->bns.lockno_wz] : nullptr;
        cam.subject_field = wz->bns.target;
        cam.farewell = kFarewell;
        at = wz->bns.pos;
        return true;
    }
    if (cam.farewell == 0 || cam.cammove || wz->act.about > 0 || !is_fallen(cam)) {
        cam.farewell = 0;
        return false;
    }
    cam.farewell--;
    at = cam.subject_wz ? GmWzCentre(cam.subject_wz) : giGetObjectCenterPos(cam.subject_field->unit);
    return true;
}

// ---- where it stands ----

// How much of an arm of this length is free: its picture begins ahead of it, and is as wide as a machine
// there.
static float free_arm(const _CTRL_CAMERA &cam, float heading, float pitch, float wanted) {
    const VECTOR back = GmFacing(heading, pitch) * -1, right = GmFacing(heading + kHalfTurn / 2) * kFromWalls;
    float radius = wanted;
    for (const float side : {0.f, -1.f, 1.f}) {
        ISH_SENSOR sen = {{cam.pivot, cam.pivot + back * (wanted + kFromWalls) + right * side}};
        if (giMapLineAtariMain(&sen, kObjNoObstacle, false))
            radius = std::min(radius, std::max(sen.dis - kFromWalls, sen.dis / 2));
    }
    return radius;
}

// With a wall at its back the arm is raised or turned until the whole unit has room in the picture, and then
// until a subject can be seen that something hides; but never so far that the subject leaves the picture.
static void find_room(_CTRL_CAMERA &cam, float aside, float wanted, const VECTOR &feet,
                      const VECTOR *subject) {
    constexpr struct {
        float lift, turn; // degrees
    } kTries[] = {{0, 0}, {10, 0}, {20, 0}, {0, -45}, {0, 45}, {15, -45}, {15, 45}, {32, 0}, {44, 0}};
    constexpr int kAll = 7;
    const float needed = kRoomForUnit * 2 * cam.ctrlwz->coll_height,
                least = kLeastRoom * 2 * cam.ctrlwz->coll_height;
    int most = -1;
    for (const auto &[lift, turn] : kTries) {
        const float pitch = cam.arm + lift * kOneDegree, heading = cam.yaw - aside - turn * kOneDegree;
        if (most == kAll || (turn != 0 && !subject) || pitch > kMostArm)
            continue;
        const float room = std::max(free_arm(cam, heading, pitch, wanted), least);
        const VECTOR stand = cam.pivot - GmFacing(heading, pitch) * room;
        const bool fits =
            !subject || (GmPitch(feet - stand) - GmPitch(*subject - stand) < kWidest &&
                         std::fabs(GmTurnTo(GmHeading(feet - stand), GmHeading(*subject - stand))) < kWidest);
        const int worth =
            2 * (room >= needed) + 4 * fits + (!subject || giIsLineFree(stand, *subject, kObjNoObstacle));
        if (worth <= most)
            continue;
        most = worth;
        cam.wanted_lift = lift * kOneDegree;
        cam.wanted_aside = aside + turn * kOneDegree;
    }
}

// The projection's distance without zoom.
static float lens() {
    return 320 / std::tan(float(giGetEnvironment()->pers) / 2 * kOneDegree);
}

static float pixels(const _CTRL_CAMERA &cam, float down) {
    return std::atan(down / (cam.zoom * lens()));
}

static void ease(float &value, float to, float part, bool cut) {
    value += (to - value) * (cut ? 1 : part);
}

// Behind the unit, on the line to its subject, and so high that it sees it over the unit's head.
static void follow(_CTRL_CAMERA &cam, bool cut) {
    const _CTRL_WZ *const wz = cam.ctrlwz;
    const float height = 2 * wz->coll_height * (wz->status & (kWzDown | kWzRising) ? kLying : 1);
    // The unit hasn't moved yet in this frame, and will go on as in the last.
    const VECTOR feet = wz->wzparam.trans + wz->diff_vct;
    const float usual = GmWzInfo[wz->wztype].cam_radius;

    VECTOR subject = {}, pivot = feet - VECTOR{0, height, 0, 0};
    const bool shows = find_subject(cam, subject);
    float heading = GmWzHeading(wz), slope = wz->aim_pitch, near = 0, zoom = 1, level = 3000;
    if (shows) {
        const VECTOR way = subject - GmWzCentre(wz);
        level = GmLengthXZ(way);
        // Near and far above or below, the line swings wildly; the unit itself turns no faster than it can.
        if (level > 60)
            heading += GmTurnTo(heading, GmHeading(way), (level > 600 ? 75 : 40) * kOneDegree);
        near = std::clamp((650 - GmLength(way)) / 450, 0.f, 1.f);
        pivot += GmLevel(way) * (0.3f * near);
        zoom = std::lerp(1, kMostZoom,
                         std::clamp((GmLength(way) - kZoomsFrom) / (kZoomsUntil - kZoomsFrom), 0.f, 1.f));
    }
    cam.course = heading + cam.swing;

    const VECTOR way = pivot - cam.pivot;
    cam.pivot =
        cut ? pivot : cam.pivot + GmLevel(way) * kFollowsLevel + VECTOR{0, way.y * kFollowsHeight, 0, 0};
    // The point lags and leads, but stays on the unit's side of walls and roofs.
    const VECTOR from = GmWzCentre(wz);
    if (ISH_SENSOR sen = {{from, cam.pivot}}; giMapLineAtariMain(&sen, kObjNoObstacle, false))
        cam.pivot = GmApproach(sen.cp, from, kFromWalls / 2);

    cam.yaw = GmWrap(cam.yaw + GmTurnTo(cam.yaw, cam.course) * (cut ? 1 : kFollowsAngle));

    const float wanted = usual * cam.zoom;
    if (shows) {
        // Far below, the target has to be seen past the unit's head from where the arm is now, and so the arm
        // finds its pitch in a few frames.
        const float from_unit = std::atan2(subject.y - GmWzCentre(wz).y, level + usual / 2),
                    from_here = GmPitch(subject - cam.pivot + GmFacing(cam.yaw, cam.arm) * wanted);
        slope = std::lerp(from_unit, std::max(from_unit, from_here),
                          std::clamp((from_unit - kSteepFrom) / kSteepFrom, 0.f, 1.f));
    }
    float arm = slope + pixels(cam, kHeadDown + kTargetUp) + 2 * kOneDegree;
    if (wz->grav.flg & kGravStands)
        arm = std::max(arm, std::asin(std::clamp((kLeastHeight - height) / wanted, -1.f, 1.f)));
    arm = std::clamp(arm, -kMostPitch, kMostArm);
    ease(cam.arm, arm, kFollowsAngle, cut);
    if (const VECTOR head = subject - VECTOR{0, kHeadOfTarget, 0, 0}; cut || cam.frames++ % 4 == 0)
        find_room(cam, near * 42 * kOneDegree, wanted, feet, shows ? &head : nullptr);
    ease(cam.lift, cam.wanted_lift, 0.12f, cut);
    ease(cam.aside, cam.wanted_aside, 0.12f, cut);
    const float arm_heading = cam.yaw - cam.aside;
    const float pitch = std::min(cam.arm + cam.lift, kMostArm);
    cam.radius =
        std::min(std::max(free_arm(cam, arm_heading, pitch, wanted), kLeastRoom * 2 * wz->coll_height),
                 cut ? wanted : cam.radius + kBacksOut);
    cam.mode = cam.radius != usual ? kCamKeepsRadius : 0;

    // From there it looks at the subject, but never so high that the unit's feet leave the picture.
    const VECTOR stand = cam.pivot - GmFacing(arm_heading, pitch) * cam.radius;
    const VECTOR seen = shows ? subject : GmWzCentre(wz) + GmFacing(cam.course, wz->aim_pitch) * level;
    const float to_subject = GmPitch(seen - stand), to_feet = GmPitch(feet - stand);
    const float to_head = GmPitch(feet - VECTOR{0, height, 0, 0} - stand);
    const float look =
        std::clamp(std::min(std::max(to_subject + pixels(cam, kTargetUp), to_feet - pixels(cam, kFeetDown)),
                            to_head + pixels(cam, kHeadUp)),
                   -kMostPitch, kMostArm);
    ease(cam.pitch, look, 0.3f, cut);
    // What is high above takes a wider picture, so that both are in it.
    const float both = std::max(to_feet - to_subject, 0.1f);
    zoom = std::clamp((kFeetDown + kTargetAtMostUp) / (2 * std::tan(both / 2) * lens()), kLeastZoom, zoom);
    ease(cam.zoom, zoom, kFollowsZoom, cut);

    // Sideways it looks between the two.
    const float to_unit = GmHeading(feet - stand), aside = pixels(cam, kAside);
    const float turn = std::clamp(GmTurnTo(to_unit, GmHeading(seen - stand)) / 2, -aside, aside);
    cam.local_pos = GmFacing(to_unit + turn, cam.pitch) * -cam.radius;
    cam.target = stand - cam.local_pos;
}

static void circle_wreck(_CTRL_CAMERA &cam) {
    const float usual = GmWzInfo[cam.ctrlwz->wztype].cam_radius;
    cam.target = cam.pivot = cam.pivot + (GmWzCentre(cam.ctrlwz) - cam.pivot) * kFollowsHeight;
    cam.yaw = GmWrap(cam.yaw + 0.8f * kOneDegree);
    ease(cam.pitch, 20 * kOneDegree, kFollowsAngle, false);
    ease(cam.zoom, 1, kFollowsZoom, false);
    cam.radius = std::min(free_arm(cam, cam.yaw, cam.pitch, usual), cam.radius + kBacksOut);
    cam.mode = cam.radius < usual ? kCamKeepsRadius : 0;
    cam.local_pos = GmFacing(cam.yaw, cam.pitch) * -cam.radius;
}

static void GmChangeSphereRadius(VECTOR &vec, float radius) {
    vec = GmLength(vec) > 0 ? GmUnit(vec) * radius : VECTOR{0, 0, radius, 0};
}

static void GmSetCameraDir(_CTRL_CAMERA *cam, const VECTOR &target) {
    cam->world_pos = target + cam->local_pos;
    const VECTOR view = cam->local_pos * -1;
    cam->world_ang = cam->local_ang = {-GmPitch(view), GmHeading(view), 0, 0};
}

static void GmCheckTrespassCamera(_CTRL_CAMERA *cam, const VECTOR &target) {
    bool on_water = false;
    const float below = cam->world_pos.y - (giGetCameraBase(cam->world_pos, &on_water) - kCameraMargin);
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
    cam->local_pos.y -=
        std::max(cam->world_pos.y - (giGetCameraBase(cam->world_pos, &on_water) - kCameraMargin), 0.f);
    GmSetCameraDir(cam, target);
}

static void GmCtrlCamera() {
    _CTRL_CAMERA &cam = *GmCtrlCameraWork;
    if (!cam.ctrlwz || !(GmStageFlg & (STG_IN_PLAY | STG_GAME_OVER)))
        return;
    cam.objective_view = cam.objective_view_mode = (cam.ctrlwz->status & kWzDead) != 0;
    if (cam.objective_view)
        circle_wreck(cam);
    else
        follow(cam, cam.mode & kCamCut);
    GmSetCameraDir(&cam, cam.target);
    GmCheckTrespassCamera(&cam, cam.target);

    giSetCamera(cam.paxcam_no, cam.world_pos, cam.world_ang);
    paxCamAngle(cam.paxcam_no, 2 * pixels(cam, 320) / kOneDegree);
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
    GmCtrlCameraWork->zoom = 1;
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
    cam.zoom = 1;
    cam.course = GmWzHeading(wz);
}
