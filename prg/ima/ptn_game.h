// The events of patterns that act on the game around the model: effects, shots, lights, camera and screen.
// Only the stage programs make them happen (cr_game_events); the others pass over them.
//
// After each stands what it takes: `id`; `id, end` with the event's `endframe`; or `x` and the values of the
// extra record that `id` names, which are floats unless marked `i`. Angles are degrees. A colour in `id` is
// 0xRRGGBB00.
//
// Most effects are made in three steps: ..._OPEN prepares a record, a joint and an offset; other events
// change them; and ..._CLOSE makes the effect.
#pragma once
#include <cstdint>

// clang-format off
enum PTN_GAME_EVENT : int32_t {
    // The machine's own two burners. Hiding and showing both step a flame: from off to lit, or from lit to off.
    PTN_BURNER_OPEN = 0x101, PTN_BURNER_CLOSE, PTN_BURNER_SKIP_START,       // the last: id 1 burns from the start
    PTN_BURNER_COL_MZL, PTN_BURNER_COL_TAIL,                                // x r g b
    PTN_BURNER_SUPER = 0x107,                                               // id, end: their joints
    PTN_BURNER_HIDE, PTN_BURNER_SHOW, PTN_BURNER_YW2_OPEN, PTN_BURNER_NEXT, PTN_BURNER_YUB_OPEN,

    // A beam, step by step. Its six colours (x r g b) are kept, as a burner's are, but not drawn with.
    PTN_EFF_BEAMRIFLE_OPEN = 0x110, PTN_EFF_BEAMRIFLE_CLOSE,
    PTN_BEAMRIFLE_COL_BODY_BASE, PTN_BEAMRIFLE_COL_BODY_INSIDE, PTN_BEAMRIFLE_COL_BODY_OUTSIDE,
    PTN_BEAMRIFLE_COL_MZL_INSIDE, PTN_BEAMRIFLE_COL_MZL_OUTSIDE, PTN_BEAMRIFLE_COL_PTCL,
    PTN_BUL_BEAMRIFLE_OPEN = 0x11a, PTN_BUL_BEAMRIFLE_CLOSE,                // the second fires
    PTN_BUL_BEAMRIFLE_SPD, PTN_BUL_BEAMRIFLE_LENGTH,                        // x value
    PTN_BEAMRIFLE_START, PTN_BEAMRIFLE_JOW_START,                           // all steps in one

    // Where the next effect is made, and what shots aim at.
    PTN_EFF_TARGET_POS = 0x120,                                             // x a place in the world
    PTN_EFF_SUPER,                                                          // id: the joint
    PTN_EFF_ADJUST_TRANSLATE, PTN_EFF_ADJUST_ROTATE, PTN_EFF_ADJUST_SCALE,  // x what is added to the offset
    PTN_EFF_ADJUST_INIT,

    // Explosions and smoke go by their place in make_explosion_table, particles by their list.
    PTN_EXPLOSION_OPEN = 0x130, PTN_EXPLOSION_CLOSE, PTN_EXPLOSION_ID,
    PTN_EXPLOSION_START,                                                    // id, end: which, and the joint
    PTN_EXPLOSION_OFFCOL, PTN_EXPLOSION_CHGCOL,                             // x r g b, added or set; 128 is full
    PTN_SMOKE_OPEN = 0x180, PTN_SMOKE_CLOSE, PTN_SMOKE_ID, PTN_SMOKE_START, PTN_SMOKE_OFFCOL, PTN_SMOKE_CHGCOL,
    PTN_SMOKE_L_TRANSLATE, PTN_SMOKE_R_TRANSLATE, PTN_SMOKE_L_ROTATE, PTN_SMOKE_R_ROTATE,
    PTN_SMOKE_L_SCALE, PTN_SMOKE_R_SCALE,                                   // x the offsets of the two feet
    PTN_SMOKE_L_START, PTN_SMOKE_R_START,                                   // id, end
    PTN_PARTICLE_OPEN = 0x1a0, PTN_PARTICLE_CLOSE, PTN_PARTICLE_ID, PTN_PARTICLE_START, PTN_PARTICLE_OFFCOL,
    PTN_PARTICLE_CHGCOL,
    PTN_PARTICLE_AXIS,                                                      // id 1: upright, and carried along
    PTN_PARTICLE_RESET,                                                     // those of every model

    // YW2's heat axe, TAV's saber, and the sensor lamp. Showing one that isn't there makes it.
    PTN_PYREHOOK_OPEN = 0x138, PTN_PYREHOOK_CLOSE, PTN_PYREHOOK_HIDE = 0x13b, PTN_PYREHOOK_SHOW,
    PTN_BEAMSABER_OPEN = 0x140, PTN_BEAMSABER_CLOSE, PTN_BEAMSABER_SKIP_START,
    PTN_BEAMSABER_HIDE = 0x144, PTN_BEAMSABER_SHOW,
    PTN_BEAMSABER_COL_GRIP, PTN_BEAMSABER_COL_TOP,                          // x r g b, likewise only kept
    PTN_VISLENT_OPEN = 0x150, PTN_VISLENT_CLOSE, PTN_VISLENT_SKIP_START,
    PTN_VISLENT_HIDE = 0x154, PTN_VISLENT_SHOW,
    PTN_VISLENT_PAUSE_BLUR,                                                 // id: frames without its streak
    PTN_VISLENT_MACHINE_OPEN = 0x350,                                       // to 0x35f: see a machine's record

    PTN_CUTIN_START = 0x160,                                                // x i stage, scene, cut
    PTN_CUTIN_SCALE, PTN_CUTIN_POS, PTN_CUTIN_OFFSET,                       // x x y

    // How the prepared burner's flame grows and dies: x three values, whole ones for the last three.
    PTN_BURNER_SCALE_BEGIN = 0x170, PTN_BURNER_SCALE_TAR1, PTN_BURNER_SCALE_TAR2, PTN_BURNER_SCALE_SPEED1,
    PTN_BURNER_SCALE_SPEED2, PTN_BURNER_SCALE_ACC1, PTN_BURNER_SCALE_ACC2, PTN_BURNER_SCALE_DIR1,
    PTN_BURNER_SCALE_DIR2, PTN_BURNER_SCALE_FINISH,

    // Numbered burners, 0 to 31, single or in mirrored pairs, at an offset of their own.
    PTN_BURNER_HUV_START = 0x190,                                           // id, end: the number, and the joint
    PTN_BURNER_HUV_SHOW, PTN_BURNER_HUV_HIDE,                               // id: steps that pair
    PTN_BURNER_HUV_INIT, PTN_BURNER_HUV_TRANSLATE, PTN_BURNER_HUV_ROTATE, PTN_BURNER_HUV_SCALE, // x that offset
    PTN_BURNER_HUV_SKIP_START,
    PTN_BURNER_RUX_START, PTN_BURNER_FOD_START,                             // id, end; the first makes two pairs
    PTN_BURNER_RUX_SHOW, PTN_BURNER_RUX_HIDE,
    PTN_BURNER_SINGLE_START = 0x380,                                        // x i number, joint, part
    PTN_BURNER_SINGLE_SHOW, PTN_BURNER_SINGLE_HIDE, PTN_BURNER_SINGLE_NEXT,
    PTN_BURNER_DOUBLE_START, PTN_BURNER_DOUBLE_SHOW, PTN_BURNER_DOUBLE_HIDE, PTN_BURNER_DOUBLE_NEXT,
    PTN_BURNER_TRANSLATE, PTN_BURNER_ROTATE, PTN_BURNER_SCALE, PTN_BURNER_INIT,
    PTN_BURNER_DOUBLE_JOW_START, PTN_BURNER_QUAD_BUQ_START,                 // id

    PTN_WIN_SET = 0x201,                                                    // id: the window of what follows
    PTN_FADEIN_BLACK, PTN_FADEOUT_BLACK,                                    // id: frames, as for all fades
    PTN_FADEIN = 0x206, PTN_FADEOUT, PTN_FADE_COLOR,
    PTN_FADE_FLASH,                                                         // x i frames to white, of it, to black
    PTN_FADEIN_SMALL = 0x270, PTN_FADEIN_BOMB, PTN_FADEIN_KURU, PTN_FADEIN_PAGE, PTN_FADEIN_RASTER,
    PTN_FADEOUT_SMALL, PTN_FADEOUT_BOMB, PTN_FADEOUT_KURU, PTN_FADEOUT_PAGE, PTN_FADEOUT_RASTER,

    // The first three choose a light, id 0 to 2, and darken it; a point light hangs on joint `end`, or -1.
    PTN_LIGHT_AMBIENT = 0x210, PTN_LIGHT_DIRECTIONAL, PTN_LIGHT_POINT,
    PTN_LIGHT_COL, PTN_LIGHT_DIR,                                           // x three values
    PTN_LIGHT_DIR2,                                                         // x two angles, in radians
    PTN_LIGHT_POS,                                                          // x a place
    PTN_LIGHT_COL_ANIM, PTN_LIGHT_DIR2_ANIM,                                // x the values, then frames
    PTN_LIGHT_DIST,                                                         // x range, fall-off
    PTN_LIGHT_INIT,
    PTN_FOG_DIST = 0x220,                                                   // x near, far
    PTN_FOG_COLOR, PTN_BACK_COLOR,
    PTN_FOG_DIST_ANIM,                                                      // x near, far, frames

    PTN_CAMERA_SET = 0x230,                                                 // id
    PTN_CAMERA_ANGLE,                                                       // x the angle of view
    PTN_CAMERA_ZOOM = 0x233,                                                // x angle, frames, easing
    PTN_CAMERA_DMY_SUPER, PTN_CAMERA_DMY_TARGET,                            // id: the dummy's joint; -1 no target

    // Opening takes a slot, id 0 to 7, which the others then change; stopping takes the slot and frames.
    PTN_HEATWAVE_OPEN = 0x250, PTN_HEATWAVE_CLOSE, PTN_HEATWAVE_STOP,
    PTN_HEATWAVE_POWER,                                                     // x value
    PTN_BLUR_OPEN = 0x260, PTN_BLUR_CLOSE, PTN_BLUR_STOP, PTN_BLUR_NBLUR, PTN_BLUR_MODE,
    PTN_BLUR_POWER, PTN_BLUR_ROTX, PTN_BLUR_ROTY,                           // x value; these angles in radians

    // Shots, which strike nothing.
    PTN_BEAMRIFLE_FOD_START = 0x300,                                        // id: the joint
    PTN_BEAMRIFLE_FIRE, PTN_VALCAN_FIRE, PTN_MISSILE_FIRE, PTN_BAZOOKA_FIRE,
    PTN_MACHINE_GUN_FIRE,                                                   // id, end: the weapon, and the joint

    // A glint: x a value of _MK_EFF_TAVEYE, or a whole one in `id`.
    PTN_TAVEYES_OPEN = 0x320, PTN_TAVEYES_CLOSE, PTN_TAVEYES_ADD, PTN_TAVEYES_MAX, PTN_TAVEYES_ADD_WHOLE,
    PTN_TAVEYES_SUB, PTN_TAVEYES_MIN, PTN_TAVEYES_MINFRM,

    // A shared model that grows and fades, as _MK_EFF_EVENTOBJECT: vectors in x, whole numbers in `id`.
    PTN_EVENTOBJ_OPEN = 0x330, PTN_EVENTOBJ_CLOSE, PTN_EVENTOBJ_ID, PTN_EVENTOBJ_SCLINIT, PTN_EVENTOBJ_SCLSPD,
    PTN_EVENTOBJ_COL, PTN_EVENTOBJ_SUBCOL, PTN_EVENTOBJ_LOOP, PTN_EVENTOBJ_END, PTN_EVENTOBJ_BFRONT,

    PTN_LENSFLARE_START = 0x340,                                            // makes it, or gives it these:
    PTN_LENSFLARE_POS, PTN_LENSFLARE_SCALE, PTN_LENSFLARE_BRIGHT,           // x
    PTN_LENSFLARE_LEVEL,                                                    // id

    // The white overlay: x values of _MK_EFF_SORENNA, but the wait in `id`.
    PTN_SORENNA_OPEN = 0x390, PTN_SORENNA_CLOSE, PTN_SORENNA_SCR_WOUT, PTN_SORENNA_SCR_FI, PTN_SORENNA_BASE_WOUT,
    PTN_SORENNA_BASE_FI, PTN_SORENNA_WAIT, PTN_SORENNA_MOV_TRANS, PTN_SORENNA_MOV_ROTATE, PTN_SORENNA_MOV_SCALE,
    PTN_SORENNA_HAT_OFFSET, PTN_SORENNA_HAT_SCALE,

    PTN_FIELD_SKY_HEIGHT = 0x500,                                           // id; 0 is the stage's own
};

// All of them, as runs without a gap.
inline constexpr struct { int32_t first, last; } kGameEvents[] = {
    {0x101, 0x105}, {0x107, 0x10c}, {0x110, 0x117}, {0x11a, 0x125}, {0x130, 0x135}, {0x138, 0x139},
    {0x13b, 0x13c}, {0x140, 0x142}, {0x144, 0x147}, {0x150, 0x152}, {0x154, 0x156}, {0x160, 0x163},
    {0x170, 0x179}, {0x180, 0x18d}, {0x190, 0x19b}, {0x1a0, 0x1a7}, {0x201, 0x203}, {0x206, 0x209},
    {0x210, 0x21a}, {0x220, 0x223}, {0x230, 0x231}, {0x233, 0x235}, {0x250, 0x253}, {0x260, 0x267},
    {0x270, 0x279}, {0x300, 0x305}, {0x320, 0x327}, {0x330, 0x339}, {0x340, 0x344}, {0x350, 0x35d},
    {0x35f, 0x35f}, {0x380, 0x38d}, {0x390, 0x39b}, {0x500, 0x500},
};
// clang-format on
