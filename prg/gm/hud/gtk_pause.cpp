// The pause. The field goes on being drawn, in green and from a camera that climbs above the player, and the
// player can move that camera over the area.
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csave.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_pad.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_fullmap.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include <algorithm>

namespace {

// Runs the pause as one process, which compares the wanted state with that of its last run. On
// entering, it saves the world window's fog, back colour and lights and overwrites them; on
// leaving, it puts them back. In between, each run moves the camera and updates the map. TkPauseOn
// and TkPauseOff set the flag that the next run acts on.
constexpr uint32_t kLayer = 21, kId = kProcAlsoPaused | 0x05140000;
constexpr int kClimbFrames = 7;

void TkInitPauseCamera() {
    paxCamSet(kPauseCamera, nullptr);
    Pause.pcam_pos = {0, -GmStage->map.camera_height, 0, 1};
    // A quarter turn of pitch and no yaw: the camera looks straight down, with x to the right and
    // z to the top, as TkPauseGetControl takes them.
    Pause.pcam_ang = {-kHalfTurn / 2, 0, 0, 0};
}

// The lights keep their directions, so the ground keeps its relief.
void TkSaveLightState(_paxCrtWIN *win) {
    for (int i = 0; i < 3; i++) {
        paxWinGetDLight(win, i, &Pause.save_Dlgt[i], nullptr);
        // The colours change in a copy, so that save_Dlgt keeps the old ones for TkLoadLightState.
        _paxDLIGHT light = Pause.save_Dlgt[i];
        light.color = i == 0 ? VECTOR{.2f, 8, .2f, 0} : VECTOR{};
        paxWinSetDLight(win, i, &light);
    }
    paxPx3PlgtUse(0);
    paxWinGetAmbient(win, &Pause.save_Ambient);
    const VECTOR green = {0, 1, 0, Pause.save_Ambient.w};
    paxWinSetAmbient(win, &green);
}

void TkLoadLightState(_paxCrtWIN *win) {
    for (int i = 0; i < 3; i++)
        paxWinSetDLight(win, i, &Pause.save_Dlgt[i]);
    paxPx3PlgtUse(1);
    paxWinSetAmbient(win, &Pause.save_Ambient);
}

void begin_pause(_paxCrtWIN *win) {
    Pause.pause_counter = kClimbFrames;
    Pause.pcam_pos.x = InfoIndicator.pos_own.x;
    Pause.pcam_pos.z = InfoIndicator.pos_own.z;

    // Everything is read before it is overwritten. A second call without end_pause in between
    // would save the pause's own black and green.
    paxWinGetFogDist(win, &Pause.save_fog_near, &Pause.save_fog_far);
    paxWinGetFogColor(win, Pause.save_fog_col);
    paxWinGetBackColor(win, Pause.save_cls);
    paxWinFogDist(win, 1, 0);
    paxWinFogColor(win, 0, 0, 0);
    paxWinBackColor(win, 0, 0, 0);
    TkSaveLightState(win);
    if (CmnSaveData->system.vibration_on)
        paxPadActDualShock(0, 0, 0, 0);
}

void end_pause(_paxCrtWIN *win) {
    const uint8_t *const fog = Pause.save_fog_col, *const back = Pause.save_cls;
    paxWinFogDist(win, Pause.save_fog_near, Pause.save_fog_far);
    paxWinFogColor(win, fog[0], fog[1], fog[2]);
    paxWinBackColor(win, back[0], back[1], back[2]);
    TkLoadLightState(win);
    // It takes two frames until the window has the player's camera and its light again. They stay black.
    TkSetColor1G4(&FullMap.black_filter, TkAlpha(kTkBlack, 0x80));
}

void TkUpdatePauseEnvironment() {
    // prev_state follows only at the end of TkPauseMain, so a change is acted on once. On and off
    // between two runs cancel out.
    if (Pause.pause_state != Pause.prev_state)
        (Pause.pause_state ? begin_pause : end_pause)(paxWinGetPointer(kWorldWindow));
}

// The direction buttons have three speeds. The stick counts only while none of them is held.
void TkPauseGetControl() {
    constexpr float kSlow = 20, kUsual = 100, kFast = 200;
    const _paxPAD &pad = paxPad[0];
    const auto held = [&](uint32_t buttons) { return float((pad.data & buttons) != 0); };
    float east = kFast * pad.dxL, north = -kFast * pad.dyL;
    // Up and down together give 0 but still shut out the stick. Square wins over R1.
    if (held(PAD_UP | PAD_DOWN | PAD_LEFT | PAD_RIGHT)) {
        const float speed = held(PAD_SQUARE) ? kFast : held(PAD_R1) ? kSlow : kUsual;
        east = speed * (held(PAD_RIGHT) - held(PAD_LEFT));
        north = speed * (held(PAD_UP) - held(PAD_DOWN));
    }
    const VECTOR &low = FullMap.cam_limits[0], &high = FullMap.cam_limits[1];
    Pause.pcam_pos.x = std::clamp(Pause.pcam_pos.x + east, low.x, high.x);
    Pause.pcam_pos.z = std::clamp(Pause.pcam_pos.z + north, low.z, high.z);
}

void TkUpdatePauseCamera() {
    const float height = GmStage->map.camera_height;
    // As the counter falls from 7 to 0, zoom goes 4900, 3600, 2500 and so on to 0, so the climb
    // slows towards its end. Up is negative: with a height of 10000, y runs from -5100 to -10000.
    // With a height of 3000 the limit of 2999 keeps y at -1, still above zero.
    Pause.zoom = std::min(100.f * float(Pause.pause_counter * Pause.pause_counter), height - 1);
    Pause.pcam_pos.y = Pause.zoom - height;
    giSetCamera(kPauseCamera, Pause.pcam_pos, Pause.pcam_ang);
    paxWinCamera(paxWinGetPointer(kWorldWindow), kPauseCamera);
}

void TkPauseUpdate() {
    TkUpdatePauseEnvironment();
    // Returning here leaves FullMap untouched, so the black that end_pause has set stays.
    if (!Pause.pause_state)
        return;
    TkPauseGetControl();
    TkUpdatePauseCamera();
    TkUpdateFullMap(&FullMap);
    if (Pause.pause_counter > 0)
        Pause.pause_counter--;
}

void TkPauseInit() {
    TkInitFullMap(&FullMap);
    TkInitPauseCamera();
}

void TkPauseRelease() {
    paxCamReset(kPauseCamera);
    TkReleaseFullMap(&FullMap);
}

void TkPauseMain() {
    if (Pause.step == TK_STEP_INIT) {
        TkPauseInit();
        Pause.step = TK_STEP_RUN;
        return;
    }
    TkPauseUpdate();
    // Once the pause is off, the three states read 0, 1, 1, then 0, 0, 1, then all 0, which gives
    // the two black frames.
    Pause.map_shown = Pause.pause_state || Pause.prev_state || Pause.prev_prev;
    if (Pause.map_shown) {
        paxPriPlane(kHudPlane);
        TkAddFullMap(&FullMap);
    }
    Pause.prev_prev = Pause.prev_state;
    Pause.prev_state = Pause.pause_state;
}

} // namespace

void GmTkInitPause() {
    Pause = {};
    CmnAddProc(kLayer, kId, "TkPauseMain", TkPauseMain, 0);
}

void GmTkClosePause() {
    TkPauseRelease();
    CmnDelProc(1, kLayer, kId);
}

void TkPauseOn() {
    Pause.pause_state = 1;
}

void TkPauseOff() {
    Pause.pause_state = 0;
    giSetEnvironment();
}
