#include "prg/gm/flow/gmscene.h"
#include "console/machine.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_px3.h"
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/field/field.h"
#include "prg/gm/flow/gmdraw.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/unit/unit.h"
#include <cmath>
#include <utility>

namespace {

constexpr int kSceneCamera = 0;
constexpr int kFilmedWindows[] = {kWorldWindow, kOverlayWindow};
constexpr uint32_t kLit = kPx3Shown | kPx3DLight | kPx3PLight | kPx3Fog | kPx3Clip | kPx3KeepHue;

struct {
    const SCENE *scene; // It is set from the start of its loading.
    LOAD_LIST list, textures;
    bool textures_begun;
    _paxPx3MDL *dummy; // It is there while the scene is played.
    bool begun;        // The dummy's pattern has been started.
    _paxPx3OBJ *props;
    int cameras_before[std::size(kFilmedWindows)];
} ev;

uint32_t loaded(uint32_t file) {
    return address32(GmListFile(ev.list.data(), file));
}

COORDINATE *joint(uint32_t no) {
    return ev.dummy && no < uint32_t(ev.dummy->nJoint) ? &ev.dummy->pJointCrd[no] : nullptr;
}

_CTRL_WZ *unit_of(const SCENE_ACTOR &actor) {
    _CTRL_WZ *const wz = GmCtrlWzWork[actor.slot];
    if (!wz)
        machine::stop("scene %s has no machine in slot %d", ev.scene->name, actor.slot);
    return wz;
}

void start_dummy() {
    const uint32_t model = loaded(ev.scene->dummy + kDummyPx3);
    paxPx3MappingModel(model, nullptr);
    ev.dummy = paxPx3CreateModel(model, kLit);
    if (!ev.dummy || !joint(0))
        machine::stop("scene %s has no dummy", ev.scene->name);
    ev.dummy->cr_animation.ptr_motion_data =
        static_cast<const CR_MOTION_HEADER *>(GmListFile(ev.list.data(), ev.scene->dummy + kDummyCra));
    ev.dummy->cr_pattern.ptr_pattern =
        static_cast<const int32_t *>(GmListFile(ev.list.data(), ev.scene->dummy + kDummyPtn));
    cr_Animation_pattern_initialize_instance2(ev.dummy);
    ev.begun = false;
}

void GmStartEvFieldObj() {
    const std::span<const SCENE_PROP> props = ev.scene->props;
    if (props.empty())
        return;
    ev.props = paxPx3CreateObjs(giGetBmapPx3Addr(), int(props.size()), 1);
    if (!ev.props)
        machine::stop("no memory for the props of scene %s", ev.scene->name);
    const float light = giGetLightScale();
    for (size_t i = 0; i < props.size(); i++) {
        COORDINATE *const carrier = joint(uint32_t(props[i].joint));
        if (!carrier)
            machine::stop("the dummy of scene %s has no joint %d", ev.scene->name, props[i].joint);
        paxPx3InitObj(&ev.props[i], props[i].object, kLit);
        ev.props[i].color = {light, light, light, 1};
        paxPx3Bind(carrier, &ev.props[i]);
    }
}

void GmStartEvWz() {
    for (const SCENE_ACTOR &actor : ev.scene->actors) {
        const uint32_t motion = actor.motion(weapon_set_of(CmnGlobalData->player_wzid));
        GmWzEnterScene(unit_of(actor), joint(0), loaded(motion), loaded(motion + 1));
    }
}

void CmnUpdateEvDummy() {
    if (ev.begun)
        cr_Animation_pattern_update_frame(ev.dummy, 1);
    else
        cr_Animation_pattern_start(ev.dummy, 0, 1);
}

// Effects and sounds have to know where the camera has turned to, before they take their step.
void follow_camera() {
    paxCamRecalc(0);
    const MATRIX &view = *paxCam[kSceneCamera].pCurrentVwMtx;
    const VECTOR ahead = view[2];
    Cmn_Cam_Pos = view[3];
    Cmn_Cam_Ang = {std::atan2(-ahead.y, std::hypot(ahead.x, ahead.z)), std::atan2(ahead.x, ahead.z), 0, 0};
}

void update() {
    if (!ev.dummy)
        return;
    CmnUpdateEvDummy();
    if (ev.begun)
        for (const SCENE_ACTOR &actor : ev.scene->actors)
            cr_Animation_pattern_update_frame(unit_of(actor)->px3model, 1);
    ev.begun = true;
    follow_camera();
}

void draw() {
    if (!ev.dummy)
        return;
    paxPx3Plane(1 << kWorldWindow);
    paxPx3Add(ev.dummy, 1);
    if (ev.props)
        paxPx3Add(ev.props, int(ev.scene->props.size()));
    for (const SCENE_ACTOR &actor : ev.scene->actors)
        paxPx3Add(unit_of(actor)->px3model, 1);
}

int look_at(COORDINATE *target) {
    paxCamTarget(kSceneCamera, target, 0);
    paxCamAdjust(kSceneCamera, 0, 0, 0);
    if (!target)
        paxCamRot(kSceneCamera, 0, 0, 0);
    paxCamRecalc(0);
    return 0;
}

constexpr struct {
    uint32_t layer, id;
    const char *name;
    void (*func)();
} kProcesses[] = {
    {10, 0x01020000, "GmEventUpdate", update},
    {38, 0x01040000, "GmEventDraw", draw},
};

} // namespace

void GmInitEventManager() {
    for (const auto &process : kProcesses)
        CmnAddProc(process.layer, process.id, process.name, process.func, 0);
    gmkHooks.camera_super = [](int no) { CmnEvDmySetCameraSuper(uint32_t(no)); };
    gmkHooks.camera_target = [](int no) {
        no < 0 ? CmnEvDmyReleaseCameraTarget() : CmnEvDmySetCameraTarget(uint32_t(no));
    };
}

void GmCloseEventManager() {
    for (const auto &process : kProcesses)
        CmnDelProc(0, process.layer, process.id);
}

void GmStartEventDataLoad(const SCENE &scene) {
    ev.scene = &scene;
    ev.list = GmSceneList(scene, CmnGlobalData->player_wzid);
    ev.textures = GmSceneTextureList(scene);
    ev.textures_begun = false;
    CmnStartListLoad(ev.list.data());
}

bool GmNearlyLoaded() {
    constexpr int kFilesPerFade = 2;
    return CmnListLoadLeft() <= kFilesPerFade;
}

int GmEndChkEventDataLoad() {
    if (CmnFrameListLoad() != 0)
        return -1;
    if (std::exchange(ev.textures_begun, true))
        return 0;
    CmnStartListLoad(ev.textures.data());
    return CmnFrameListLoad();
}

void GmStartEventStream() {
    CikSDStream_start(ev.scene->stream, 0);
}

int GmRunChkEventStream() {
    constexpr int kWaiting = 1;
    return CikSDStream_check(ev.scene->stream) == kWaiting ? -1 : 0;
}

void GmStopEventStream() {
    CikSDStream_end(ev.scene->stream, 1);
}

void GmStartEvent() {
    GmLog("scene %s", ev.scene->name);
    for (size_t i = 0; i < std::size(kFilmedWindows); i++)
        ev.cameras_before[i] = paxWinCamera(paxWinGetPointer(kFilmedWindows[i]), kSceneCamera);
    start_dummy();
    GmStartEvFieldObj();
    GmStartEvWz();
}

int CmnEvDmyCheckPatternEnd() {
    return ev.begun && cr_Animation_pattern_get_stat(ev.dummy) <= CR_ENDED;
}

void GmStopEvent() {
    for (const SCENE_ACTOR &actor : ev.scene->actors)
        GmWzLeaveScene(unit_of(actor));
    paxCamTarget(kSceneCamera, nullptr, 0);
    paxCamSet(kSceneCamera, nullptr);
    for (size_t i = 0; i < std::size(kFilmedWindows); i++)
        paxWinCamera(paxWinGetPointer(kFilmedWindows[i]), ev.cameras_before[i]);
    if (ev.props)
        paxPx3Release(ev.props);
    cr_Animation_clean_instance(ev.dummy);
    mkEffLetGo(ev.dummy->pJointCrd, ev.dummy->nJoint * sizeof(COORDINATE));
    paxPx3Release(ev.dummy);
    ev.dummy = nullptr;
    ev.props = nullptr;
}

int CmnEvDmySetCameraSuper(uint32_t no) {
    if (!joint(no))
        return -1;
    paxCamSet(kSceneCamera, joint(no));
    paxCamRecalc(0);
    return 0;
}

int CmnEvDmySetCameraTarget(uint32_t no) {
    return joint(no) ? look_at(joint(no)) : -1;
}

int CmnEvDmyReleaseCameraTarget() {
    return ev.dummy ? look_at(nullptr) : -1;
}
