// The pattern events that direct the scene around a model: lights, fog, the camera, fades and distortions.
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/gm/effect/gmkevents.h"
#include "prg/gm/field/field.h"

namespace {

// A count below 1 becomes 1, so step() never divides by zero and the value arrives in the next
// update. The upper limit is applied before the cast, because a float too large for an int has no
// defined conversion. Fractions are dropped: 2.7 gives 2 frames.
CR_RAMP ramp(const VECTOR &from, const VECTOR &to, float frames, int easing = 0) {
    constexpr float kLongest = 1e6;
    return {from, to, frames >= 1 ? int(std::min(frames, kLongest)) : 1, 0, easing};
}

// The next value, as long as there is one.
std::optional<VECTOR> step(CR_RAMP &ramp) {
    // Holds for a ramp that has arrived and for a zeroed one, where both counts are 0. Assigning
    // {} to a ramp therefore cancels it.
    if (ramp.done == ramp.frames)
        return {};
    // The count goes up before the division, so the first step already moves and the last is given
    // exactly 1. With 4 frames the curve gets .25, .5, .75 and 1, and the fifth call returns
    // nothing. All four components are blended, including any that carried the frame count;
    // callers read only those they need.
    const float way = interp_curve(ramp.easing, float(++ramp.done) / float(ramp.frames));
    return ramp.from + (ramp.to - ramp.from) * way;
}

// Until a pattern chooses a window, its lights and fog are the field's.
_paxCrtWIN *window(const CR_SCENE_STATE &s) {
    return s.pwin ? s.pwin : paxWinGetPointer(kMkMainWindow);
}

// Red is in the top byte and the lowest byte is ignored: 0xFF804000 gives 255, 128, 64. A negative
// id works too, as each cast keeps only the low eight bits of the shifted value.
_paxCVECTOR colour_in(int id) {
    return {uint8_t(id >> 24), uint8_t(id >> 16), uint8_t(id >> 8), 0};
}

// ---- lights ----

void set_directional_colour(CR_SCENE_STATE &s, int i, const VECTOR &col) {
    // Recorded so that a later ramp can start from it. The steps of a ramp come through here as
    // well, so a new ramp that interrupts one goes on from the colour reached.
    s.light[i].dlight_col = col;
    paxLgtSetColDLGT(pWinDLGT, i, col.x, col.y, col.z);
}

// Only x and y reach the light. For an animated turn z is the frame count, which is blended along
// with the rest and not used here.
void set_directional_angles(CR_SCENE_STATE &s, int i, const VECTOR &angles) {
    s.light[i].dlight_dir = angles;
    paxLgtSetDir2DLGT(pWinDLGT, i, angles.x, angles.y);
}

// Takes a vector, not angles, and leaves dlight_dir as it was.
void set_direction(int i, const VECTOR &way) {
    paxLgtSetDirDLGT(pWinDLGT, i, way.x, way.y, way.z);
}

// Goes by the type and index that the last light selection stored, so a pattern has to select a
// light before it colours it. Only the directional colour is recorded here.
void cr_Animation_pattern_light_col(CR_SCENE_STATE &s, const VECTOR &col) {
    if (s.light_type == s.kAmbient)
        paxLgtSetColAMBI(pWinAMBI, s.light_index, col.x, col.y, col.z);
    else if (s.light_type == s.kDirectional)
        set_directional_colour(s, s.light_index, col);
    else
        paxWinPLightCol(window(s), s.light_index, col.x, col.y, col.z);
}

// A directional light shines from there to the origin.
void cr_Animation_pattern_light_pos(const CR_EVENT &e, const VECTOR &pos) {
    const CR_SCENE_STATE &s = e.buf.scene;
    // A light placed at {1, -1, -1} shines along {-1, 1, 1}. An ambient light has no place, so for
    // it the event does nothing.
    if (s.light_type == s.kDirectional)
        set_direction(s.light_index, pos * -1);
    else if (s.light_type == s.kPoint)
        paxWinPLightPos(window(s), s.light_index, e.joint(std::max(s.plight_super, -1)), pos.x, pos.y, pos.z);
}

void cr_Animation_pattern_light_dist(const CR_SCENE_STATE &s, float dist, int ns) {
    if (s.light_type == s.kPoint)
        paxWinPLightDist(window(s), s.light_index, dist, ns);
}

void cr_Animation_pattern_light_set(const CR_EVENT &e) {
    constexpr float kEverywhere = 100000;
    CR_SCENE_STATE &s = e.buf.scene;
    // Keeps light_index within the array, which the other light events index without a check. An
    // id of 3 leaves the earlier selection in force.
    if (e.id < 0 || e.id >= std::ssize(s.light))
        return;
    s.light_type = e.type == PTN_LIGHT_AMBIENT ? s.kAmbient
                   : e.type == PTN_LIGHT_POINT ? s.kPoint
                                               : s.kDirectional;
    s.light_index = e.id;
    // For these events the end frame field carries the number of the joint that a point light
    // hangs on. It is kept because later position events need it again; anything below -1 counts
    // as -1, no joint.
    s.plight_super = e.end;
    // The three helpers read the type, index and joint, so those must be stored first. The light
    // starts black and shows only once a colour event follows.
    cr_Animation_pattern_light_col(s, {});
    cr_Animation_pattern_light_pos(e, s.light_type == s.kPoint ? VECTOR{} : VECTOR{1, -1, -1, 0});
    cr_Animation_pattern_light_dist(s, kEverywhere, 1);
}

void cr_Animation_pattern_light_col_anim(CR_SCENE_STATE &s, const VECTOR &to) {
    CR_SCENE_STATE::Light &light = s.light[s.light_index];
    if (s.light_type == s.kDirectional) {
        // The w of the target is the duration: {1, 0, 0, 30} turns the light red over 30 updates.
        // Ambient light has no ramp and ignores the event.
        light.to_dlight_col = ramp(light.dlight_col, to, to.w);
    } else if (s.light_type == s.kPoint) {
        VECTOR from{};
        // The colour of a point light isn't recorded in the scene state, so the start is read back
        // from the window.
        paxWinGetPLightCol(window(s), s.light_index, &from.x, &from.y, &from.z);
        light.to_plight_col = ramp(from, to, to.w);
    }
}

void cr_Animation_pattern_light_init(CR_SCENE_STATE &s) {
    _paxCrtWIN *const win = window(s);
    paxWinClearDLight(win);
    for (int i = 0; i < std::ssize(s.light); i++) {
        // Light 0 gets the direction that a light placed at {1, -1, -1} would have, and is white.
        // The other two are added to the window as well, but black, so they give nothing until a
        // pattern colours them.
        set_direction(i, i ? VECTOR{1, 0, 0, 0} : VECTOR{-1, 1, 1, 0});
        set_directional_colour(s, i, i ? VECTOR{} : VECTOR{1, 1, 1, 0});
        paxWinAddDLight(win, i);
        paxWinClearPLight(win, i);
        paxWinUseAwePLight(win, i, nullptr);
    }
    paxLgtSetColAMBI(pWinAMBI, 0, .15f, .15f, .15f);
    paxWinDLightAmbient(win, paxLgtGetAbsAMBI(pWinAMBI, 0));
}

bool light_event(const CR_EVENT &e) {
    CR_SCENE_STATE &s = e.buf.scene;
    CR_SCENE_STATE::Light &light = s.light[s.light_index];
    switch (e.type) { // clang-format off
    case PTN_LIGHT_AMBIENT:
    case PTN_LIGHT_DIRECTIONAL:
    case PTN_LIGHT_POINT:     cr_Animation_pattern_light_set(e); break;
    case PTN_LIGHT_COL:       cr_Animation_pattern_light_col(s, e.x()); break;
    case PTN_LIGHT_DIR:       set_direction(s.light_index, e.x()); break;
    // The running turn is dropped, or the next update would overwrite the angles just set.
    case PTN_LIGHT_DIR2:      set_directional_angles(s, s.light_index, e.x()); light.to_dlight_dir = {}; break;
    case PTN_LIGHT_POS:       cr_Animation_pattern_light_pos(e, e.x()); break;
    case PTN_LIGHT_COL_ANIM:  cr_Animation_pattern_light_col_anim(s, e.x()); break;
    case PTN_LIGHT_DIR2_ANIM: light.to_dlight_dir = ramp(light.dlight_dir, e.x(), e.x().z); break;
    case PTN_LIGHT_DIST:      cr_Animation_pattern_light_dist(s, e.x().x, int(e.x().y)); break;
    case PTN_LIGHT_INIT:      cr_Animation_pattern_light_init(s); break;
    default:                  return false;
    } // clang-format on
    return true;
}

// ---- window, fog, sky and camera ----

void tie_camera(void (*hook)(int joint), int joint) {
    // Without a hook the event does nothing, but still counts as handled.
    if (hook)
        hook(joint);
}

bool view_event(const CR_EVENT &e) {
    CR_SCENE_STATE &s = e.buf.scene;
    _paxCrtWIN *const win = window(s);
    const _paxCVECTOR c = colour_in(e.id);
    switch (e.type) { // clang-format off
    case PTN_WIN_SET:           if (e.id >= 0 && e.id < kWindows) s.pwin = paxWinGetPointer(e.id); break;
    case PTN_FOG_DIST:          paxWinFogDist(win, e.x().x, e.x().y); break;
    case PTN_FOG_COLOR:         paxWinFogColor(win, c.r, c.g, c.b); break;
    case PTN_BACK_COLOR:        paxWinBackColor(win, c.r, c.g, c.b); break;
    // Starts from the fog the window has now, so no copy is kept. In the event x and y are the new
    // distances and z the frames.
    case PTN_FOG_DIST_ANIM:     s.fog = ramp({win->fog_near, win->fog_far, 0, 0}, e.x(), e.x().z); break;
    case PTN_FIELD_SKY_HEIGHT:  giChangeSkyHeight(e.id); break;
    case PTN_CAMERA_SET:        if (e.id >= 0 && e.id < kCameras) s.cam_index = e.id; break;
    // Cancels a running zoom, which would otherwise move the angle again in the next update.
    case PTN_CAMERA_ANGLE:      paxCamAngle(s.cam_index, s.cam_ang = e.x().x); s.zoom = {}; break;
    // x is the angle to reach, y the frames and z the number of the easing curve. It starts from
    // cam_ang, which each zoom step updates, so a zoom that replaces another continues without a
    // jump.
    case PTN_CAMERA_ZOOM:       s.zoom = ramp({s.cam_ang, 0, 0, 0}, e.x(), e.x().y, int(e.x().z)); break;
    case PTN_CAMERA_DMY_SUPER:  tie_camera(gmkHooks.camera_super, e.id); break;
    case PTN_CAMERA_DMY_TARGET: tie_camera(gmkHooks.camera_target, e.id); break;
    default:                    return false;
    } // clang-format on
    return true;
}

// ---- fades, of the whole screen ----

constexpr _paxCVECTOR kBlackFade{}, kWhiteFade{255, 255, 255, 0};

// The cast holds only for fades of kind kFadeColor, which is what both callers ask for. A null
// fade is passed over.
void paint(_paxFadeCTRL *fade, _paxCVECTOR colour) {
    if (auto *const plain = reinterpret_cast<_paxFadeCOLOR *>(fade)) {
        plain->r = colour.r;
        plain->g = colour.g;
        plain->b = colour.b;
    }
}

void cr_Animation_pattern_fadein_start(const CR_SCENE_STATE &s, int frames) {
    paint(paxWinAutoFadeIn(nullptr, kFadeColor, 0, frames), s.fade_col);
}

void cr_Animation_pattern_fadeout_start(const CR_SCENE_STATE &s, int frames, int wait = 0, int hold = 0) {
    paint(paxWinAutoFadeOut(nullptr, kFadeColor, wait, frames, hold, 0), s.fade_col);
}

// The screen turns white, stays so, and turns black from there.
void flash(CR_SCENE_STATE &s, int rise, int stay, int fall) {
    s.fade_col = kWhiteFade;
    // The white is held until the black has covered it. With rise 5, stay 10 and fall 20, white
    // takes 5 frames and holds for 30; black waits 15 and takes 20, so both reach frame 35. Each
    // start paints with fade_col, so the colour must be set before it; black is what remains for
    // later fades.
    cr_Animation_pattern_fadeout_start(s, rise, 0, stay + fall);
    s.fade_col = kBlackFade;
    cr_Animation_pattern_fadeout_start(s, fall, rise + stay);
}

bool fade_event(const CR_EVENT &e) {
    CR_SCENE_STATE &s = e.buf.scene;
    switch (e.type) { // clang-format off
    case PTN_FADEIN_BLACK:  s.fade_col = kBlackFade; [[fallthrough]];
    case PTN_FADEIN:        cr_Animation_pattern_fadein_start(s, e.id); break;
    case PTN_FADEOUT_BLACK: s.fade_col = kBlackFade; [[fallthrough]];
    case PTN_FADEOUT:       cr_Animation_pattern_fadeout_start(s, e.id); break;
    case PTN_FADE_COLOR:    s.fade_col = colour_in(e.id); break;
    case PTN_FADE_FLASH:    flash(s, e.i()[0], e.i()[1], e.i()[2]); break;
    case PTN_FADEIN_SMALL: case PTN_FADEIN_BOMB: case PTN_FADEIN_KURU: case PTN_FADEIN_PAGE: case PTN_FADEIN_RASTER:
        // The kind is found by its distance from the first, so the PTN_FADEIN_ and PTN_FADEOUT_
        // types must keep the same order and spacing as the kinds from kFadeSmall on.
        paxWinAutoFadeIn(nullptr, kFadeSmall + e.type - PTN_FADEIN_SMALL, 0, e.id);
        break;
    case PTN_FADEOUT_SMALL: case PTN_FADEOUT_BOMB: case PTN_FADEOUT_KURU: case PTN_FADEOUT_PAGE: case PTN_FADEOUT_RASTER:
        paxWinAutoFadeOut(nullptr, kFadeSmall + e.type - PTN_FADEOUT_SMALL, 0, e.id, 0, 0);
        break;
    default:                return false;
    } // clang-format on
    return true;
}

// ---- heat waves and blurs ----

CR_SCENE_STATE::ScreenEffect *slot(CR_SCENE_STATE &s, int number) {
    // A number out of range gives null, which the callers and runs() accept.
    return number >= 0 && number < std::ssize(s.pwineff) ? &s.pwineff[number] : nullptr;
}

// Every update empties the slots of those that have ended, before another can come to have their address.
bool runs(const CR_SCENE_STATE::ScreenEffect *effect) {
    return effect && effect->work && paxWinEffectFind(effect->work);
}

void open_screen_effect(CR_SCENE_STATE &s, int number, int kind) {
    // pwinid takes the number even when no slot has it; the setting events that follow then reach
    // nothing.
    if (auto *const effect = slot(s, s.pwinid = number))
        *effect = {paxWinAutoEffectStart(s.pwin, kind, nullptr, 0), kind};
}

void stop_screen_effect(const CR_SCENE_STATE::ScreenEffect *effect, int frames) {
    // The slot keeps its pointer while the effect runs out; mkSceneUpdate empties it once the
    // effect is no longer found.
    if (runs(effect))
        paxWinAutoEffectEnd(effect->work, frames);
}

// The one that was opened last, if it is of this kind and still runs; otherwise one that nothing draws.
template <class WORK> WORK &last_opened(CR_SCENE_STATE &s, int kind) {
    static WORK unseen;
    const auto *const effect = slot(s, s.pwinid);
    // The kind is compared because the cast relies on it: a blur setting that comes after a heat
    // wave was opened must not be written into the heat wave's work. Returning a dummy spares the
    // events a null check.
    return runs(effect) && effect->kind == kind ? *reinterpret_cast<WORK *>(effect->work) : unseen;
}

bool distortion_event(const CR_EVENT &e) {
    CR_SCENE_STATE &s = e.buf.scene;
    const auto blur = [&]() -> auto & {
        return last_opened<_paxWEffBLUR>(s, kWEffBlur);
    };
    switch (e.type) { // clang-format off
    case PTN_HEATWAVE_OPEN:  open_screen_effect(s, e.id, kWEffHeatwave); break;
    case PTN_BLUR_OPEN:      open_screen_effect(s, e.id, kWEffBlur); break;
    // Closing is accepted but ends nothing; the effect runs on until a stop event or mkSceneClean.
    case PTN_HEATWAVE_CLOSE:
    case PTN_BLUR_CLOSE:     break;
    case PTN_HEATWAVE_STOP:
    // The id is the slot and the end frame field the number of frames to end in.
    case PTN_BLUR_STOP:      stop_screen_effect(slot(s, e.id), e.end); break;
    case PTN_HEATWAVE_POWER: last_opened<_paxWEffHEATWAVE>(s, kWEffHeatwave).pow = e.x().x; break;
    case PTN_BLUR_NBLUR:     blur().nBlur = e.id; break;
    case PTN_BLUR_MODE:      blur().mode = e.id; break;
    case PTN_BLUR_POWER:     blur().pow = e.x().x; break;
    case PTN_BLUR_ROTX:      blur().rotX = e.x().x; break;
    case PTN_BLUR_ROTY:      blur().rotY = e.x().x; break;
    default:                 return false;
    } // clang-format on
    return true;
}

} // namespace

// The groups are asked in turn until one knows the type. Their types don't overlap, so the order
// makes no difference to the result.
bool mkSceneEvent(const CR_EVENT &event) {
    return light_event(event) || view_event(event) || fade_event(event) || distortion_event(event);
}

void mkSceneUpdate(_paxPx3MDL *model) {
    CR_SCENE_STATE &s = model->cr_pattern.buf_effect->scene;
    for (auto &effect : s.pwineff)
        if (!runs(&effect))
            effect = {};
    // A zoom acts on the camera selected now, so selecting another during a zoom hands the rest of
    // it to that one.
    if (const auto angle = step(s.zoom))
        paxCamAngle(s.cam_index, s.cam_ang = angle->x);
    // Ramps belong to a light's index, not to the selection, so they go on after a pattern has
    // selected another light or type.
    for (int i = 0; i < std::ssize(s.light); i++) {
        if (const auto col = step(s.light[i].to_plight_col))
            paxWinPLightCol(window(s), i, col->x, col->y, col->z);
        if (const auto col = step(s.light[i].to_dlight_col))
            set_directional_colour(s, i, *col);
        if (const auto angles = step(s.light[i].to_dlight_dir))
            set_directional_angles(s, i, *angles);
    }
    if (const auto fog = step(s.fog))
        paxWinFogDist(window(s), fog->x, fog->y);
}

// A scene that is cut short hasn't stopped its distortions, or put out the lights on its joints.
void mkSceneClean(_paxPx3MDL *model) {
    const CR_SCENE_STATE &s = model->cr_pattern.buf_effect->scene;
    for (const auto &effect : s.pwineff)
        stop_screen_effect(&effect, 0);
    // Only lights whose joint lies within this model's own array are cleared, as the window would
    // go on pointing at those joints. Lights without a joint, or on another model's, stay.
    for (int i = 0; i < std::ssize(s.light); i++)
        if (const COORDINATE *on = window(s)->pPlgtSuper[i];
            on >= model->pJointCrd && on < model->pJointCrd + model->nJoint)
            paxWinClearPLight(window(s), i);
}
