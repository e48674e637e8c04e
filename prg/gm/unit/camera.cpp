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

constexpr float kAboveHead = 36; // the point that it looks at
constexpr float kLooksDown = 9 * kOneDegree, kMostPitch = 50 * kOneDegree;
// The part of what is left that it makes up in a frame.
constexpr float kFollowsLevel = 0.35f, kFollowsHeight = 0.2f, kFollowsAngle = 0.2f;
constexpr float kBacksOut = 15; // in a frame, once a wall is out of the way
constexpr float kFromWalls = 30;

// The movement of the unit that it follows. This is a copy, since the sound outlasts the unit.
static VECTOR listener_move;

// Where it would look, were it free to go there at once.
struct SHOT {
    VECTOR target;
    float yaw, pitch;
};

static SHOT circle_wreck(const _CTRL_CAMERA &cam) {
    return {GmWzCentre(cam.ctrlwz), cam.yaw + 4 * kOneDegree, 20 * kOneDegree};
}

static SHOT follow(_CTRL_CAMERA &cam) {
    const _CTRL_WZ *const wz = cam.ctrlwz;
    // The unit hasn't moved yet in this frame, and will go on as in the last.
    const VECTOR feet = wz->wzparam.trans + wz->diff_vct;
    SHOT shot = {feet - VECTOR{0, 2 * wz->coll_height + kAboveHead, 0, 0}, GmWzHeading(wz), wz->aim_pitch};
    float aside = 0;
    if (wz->bns.flag & kLockedOn) {
        const VECTOR way = wz->bns.pos - GmWzCentre(wz);
        const float distance = GmLength(GmLevel(way));
        // Near and far above or below, the line swings wildly; the unit itself turns no faster than it can.
        if (distance > 60)
            shot.yaw += GmTurnTo(shot.yaw, GmHeading(way), 40 * kOneDegree);
        shot.pitch = std::atan2(way.y, distance + cam.radius / 2);
        // From straight behind, the unit would hide a target that is near. So it looks over its shoulder.
        const float near = std::clamp((600 - GmLength(way)) / 400, 0.f, 1.f);
        aside = near * -32 * kOneDegree;
        shot.target = shot.target + GmLevel(way) * (0.3f * near) + VECTOR{0, 40 * near, 0, 0};
        shot.pitch += near * 6 * kOneDegree;
    }
    // Looking down or up, it keeps the unit under the middle of the picture.
    const float slope = std::sin(std::clamp(shot.pitch, -kMostPitch, kMostPitch));
    shot.target += slope > 0 ? GmFacing(shot.yaw) * (150 * slope) : VECTOR{0, 110 * slope, 0, 0};
    cam.course = shot.yaw + cam.swing;
    shot.yaw = cam.course + aside;
    shot.pitch = std::clamp(shot.pitch + kLooksDown, -kMostPitch, kMostPitch);
    return shot;
}

// The point that it looks at lags and leads, but stays on the unit's side of walls and roofs.
static void keep_target_near(_CTRL_CAMERA &cam) {
    const VECTOR from = GmWzCentre(cam.ctrlwz);
    ISH_SENSOR sen = {{from, cam.target}};
    if (giMapLineAtariMain(&sen, kObjNoObstacle, false))
        cam.target = GmApproach(sen.cp, from, kFromWalls / 2);
}

// How far back from its target it can stand: its picture begins ahead of it, and is as wide as a machine
// there.
static float free_radius(const _CTRL_CAMERA &cam, const VECTOR &back, float wanted) {
    const VECTOR right = GmFacing(cam.yaw + kHalfTurn / 2) * kFromWalls;
    float radius = wanted;
    for (const float side : {0.f, -1.f, 1.f}) {
        ISH_SENSOR sen = {{cam.target, cam.target + back * (wanted + kFromWalls) + right * side}};
        if (giMapLineAtariMain(&sen, kObjNoObstacle, false))
            radius = std::min(radius, std::max(sen.dis - kFromWalls, sen.dis / 2));
    }
    // Looking up, it comes nearer rather than be lifted off its line.
    const float room = cam.ctrlwz->wzparam.trans.y - cam.target.y - 2 * kCameraMargin;
    return back.y > 0 && cam.ctrlwz->grav.flg & kGravStands
               ? std::min(radius, std::max(room / back.y, wanted / 2))
               : radius;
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
    const SHOT shot = cam.objective_view ? circle_wreck(cam) : follow(cam);
    const bool cut = cam.mode & kCamCut;
    const VECTOR way = shot.target - cam.target;
    cam.target = cut ? shot.target
                     : cam.target + GmLevel(way) * kFollowsLevel + VECTOR{0, way.y * kFollowsHeight, 0, 0};
    cam.yaw = GmWrap(cam.yaw + GmTurnTo(cam.yaw, shot.yaw) * (cut ? 1 : kFollowsAngle));
    cam.pitch += (shot.pitch - cam.pitch) * (cut ? 1 : kFollowsAngle);

    keep_target_near(cam);

    const VECTOR back = GmFacing(cam.yaw, cam.pitch) * -1;
    const float usual = GmWzInfo[cam.ctrlwz->wztype].cam_radius;
    cam.radius = std::min(free_radius(cam, back, usual), cut ? usual : cam.radius + kBacksOut);
    cam.mode = cam.radius < usual ? kCamKeepsRadius : 0;
    cam.local_pos = back * cam.radius;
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
    cam.course = GmWzHeading(wz);
}
