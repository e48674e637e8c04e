// What the pattern events keep for a model from one event to the next. gmkevents.cpp has those that make
// effects and shots, gmkevents_scene.cpp those for lights, fog, camera and screen.
#pragma once
#include "prg/cmn/pax_weff.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/weapon_work.h"
#include "prg/ima/ptn_game.h"

// A value on its way to another, one step in each update.
struct CR_RAMP {
    VECTOR from, to;
    int frames, done;
    int easing;
};

struct CR_SCENE_STATE {
    _paxCrtWIN *pwin; // null until an event chooses one
    int light_index;
    enum { kAmbient, kDirectional, kPoint } light_type;
    int plight_super;
    struct Light {
        VECTOR dlight_col, dlight_dir; // as they were last set
        CR_RAMP to_dlight_col, to_dlight_dir, to_plight_col;
    } light[3];
    int cam_index;
    float cam_ang; // as it was last set, or as a zoom has left it
    CR_RAMP zoom, fog;
    _paxCVECTOR fade_col;
    struct ScreenEffect {
        _paxWEffCTRL *work;
        int kind;
    } pwineff[8];
    int pwinid;
};

// KEPT: patterns may set the colours of a beam and of a saber, as they may a burner's. None of the three is
// drawn with them: each is a shared model, which has its own.
struct _MK_EFF_BEAMRIFLE {
    VECTOR col_body_base, col_body_inside, col_body_outside, col_mzl_inside, col_mzl_outside, col_ptcl;
};
struct _MK_EFF_BEAMSABER {
    int skip_start; // 1: it burns from the start
    VECTOR col_grip, col_top;
};

// Effects are kept by their handles, so one that has ended is harmless.
struct CR_EFFECT_BUF {
    static constexpr int kBurners = 32;

    // The records that are being prepared.
    _MK_EFF_BURNER burner;
    _MK_EFF_VISLENT eye;
    _MK_EFF_PARTICLE particles;
    _MK_EFF_TAVEYE glint;
    _MK_EFF_EVENTOBJECT object;
    _MK_EFF_SORENNA overlay;
    _MK_BUL_DATA data_bul;
    _MK_EFF_BEAMRIFLE beam;
    _MK_EFF_BEAMSABER saber;

    // Where they are made. A joint of -1 is the world.
    int bjoint1 = -1, bjoint2 = -1, rfjoint = -1, gjoint = -1;
    COORDPARAM param1 = kMkIdentity;
    COORDPARAM foot_l = kMkIdentity, foot_r = kMkIdentity;
    COORDPARAM cmn_param1 = kMkIdentity; // of the numbered burners
    int cmn_skip_start;
    VECTOR target_pos = {0, 0, 0, 1};

    int burner1, burner2, beamsaber, pyrehook, vislent, pcutin;
    int huv_burner[kBurners][2], single_burner[kBurners];
    struct {
        int plensflare;
        VECTOR pos = {420, -1550, 2000, 1}, scale = {1, 1, 1, 1};
        float bright = 160;
        int level = 2;
    } lensflare;

    CR_SCENE_STATE scene;
};

// One event, as its handlers read it.
struct CR_EVENT {
    _paxPx3MDL *model;
    const CR_PTN_EVENT &record;
    CR_EFFECT_BUF &buf;
    int type = record.type, id = record.id, end = record.endframe;

    const int32_t *i() const { return cr_get_pat_ptr_extra(model, record).i; }
    VECTOR x() const {
        const float *const f = cr_get_pat_ptr_extra(model, record).f;
        return {f[0], f[1], f[2], f[3]};
    }
    COORDINATE *joint(int number) const { return number == -1 ? nullptr : mkJoint(model, number); }
};

// False when the event isn't one of these.
bool mkSceneEvent(const CR_EVENT &event);
void mkSceneUpdate(_paxPx3MDL *model);
void mkSceneClean(_paxPx3MDL *model);
