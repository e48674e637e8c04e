// Animation: motions pose the joints of a model, patterns play motions and tell the game what happens in
// them.
//
//     cra.h, ptn.h       the files
//     cr_motion.cpp      makes a motion file ready, and checks it against a model
//     cr_animation.cpp   a model's instance of it: poses, blends, targets to aim at
//     cr_fcurve.cpp      curves onto joints
//     cr_expression.cpp  the controllers that run after the curves: the list of all types, which are in
//                        cr_aim.cpp, cr_pilot.cpp and cr_rigs.cpp
//     cr_pattern.cpp     plays patterns: two play heads, cross-fades, the upper body by itself
//     cr_event.cpp       what the events of a pattern do
//     cr_model.cpp       the model as all of these see it
//
// The owner of a model stores the addresses of its files in `cr_animation.ptr_motion_data` and
// `cr_pattern.ptr_pattern`, initialises the pattern instance, starts patterns by number, and updates them
// once a frame. Files stay loaded as long as models use them. One that makes no sense ends the program, with
// its name: at the first use, and for joints, objects and motions when it first meets a model.
#pragma once
#include "console/libvu0.h"
#include "prg/ima/cra.h"
#include "prg/ima/ptn.h"

struct _paxPx3MDL;
struct CR_EFFECT_BUF;

// ---- motions ----

// Makes a loaded motion file ready; a second call does nothing. Load lists call it.
void cr_Animation_initialize(uint32_t addr);

// The indices of CR_ANIMATION::variable. The two targets are points in the world.
enum {
    CR_HEADON_TARGET,    // what the head looks at
    CR_SHOOT_TARGET,     // what the weapon aims at
    CR_GROUND_DIRECTION, // away from the ground
    CR_ROOT_TRANSLATE,   // where joint 0 stays in an action that has CR_EXP_ROOT
    CR_ROOT_ROTATE,      // how it is turned there
    CR_VARIABLES = 6
};

struct CR_ANIMATION {
    const CR_MOTION_HEADER *ptr_motion_data;
    VECTOR *ptr_attr_a; // captured poses, one of each half of the body
    VECTOR variable[CR_VARIABLES];
};

void cr_Animation_initialize_instance(_paxPx3MDL *model);
// Call this before the model gets another file, and before it is released.
void cr_Animation_clean_instance(_paxPx3MDL *model);

int cr_Animation_get_num_action(_paxPx3MDL *model);
int cr_Animation_action_get_range(_paxPx3MDL *model, int action); // its length in whole frames

// Pose the joints that the action names. Frames count from the action's start. A and B do the same: A is for
// what moves the lower body, B for the upper.
void cr_Animation_action_set_frame_A(_paxPx3MDL *model, int action, float frame);
void cr_Animation_action_set_frame_B(_paxPx3MDL *model, int action, float frame);
// These pose the joints between two actions. `ratio` is the share of the second.
void cr_Animation_action_set_frame_interp_A(_paxPx3MDL *model, int action0, float frame0, int action1,
                                            float frame1, float ratio);
void cr_Animation_action_set_frame_interp_B(_paxPx3MDL *model, int action0, float frame0, int action1,
                                            float frame1, float ratio);
// These capture a pose, and pose the joints between it and an action. Banks A and B keep one pose each.
enum { kBANK_A, kLAST_BANK };
void cr_Animation_action_push_params_A(int bank, _paxPx3MDL *model, int action);
void cr_Animation_action_push_params_B(int bank, _paxPx3MDL *model, int action);
void cr_Animation_action_set_frame_interp_pushed_A(_paxPx3MDL *model, int bank, int action, float frame,
                                                   float ratio);
void cr_Animation_action_set_frame_interp_pushed_B(_paxPx3MDL *model, int bank, int action, float frame,
                                                   float ratio);

// The owner sets once a frame what the controllers follow. They get there smoothly.
void cr_Animation_set_headOn_target_position(_paxPx3MDL *model, const VECTOR &position);
void cr_Animation_set_shoot_target_position(_paxPx3MDL *model, const VECTOR &position);
void cr_Animation_set_ground_direction(_paxPx3MDL *model, const VECTOR &direction);

// These tell how the action moves its root from one frame to another. The game moves the machine by that
// much.
void cr_Animation_get_root_prg_translate_difference(VECTOR &difference, _paxPx3MDL *model, int action,
                                                    float frame0, float frame1);
void cr_Animation_get_root_prg_rotate_difference(VECTOR &difference, _paxPx3MDL *model, int action,
                                                 float frame0, float frame1);
void cr_Animation_set_params_root_prg(_paxPx3MDL *model);

// These tell how far head and weapon may turn in this action. The limits are zero when they don't turn.
void cr_Animation_action_get_headOn_limit(CR_LIMIT &limit, _paxPx3MDL *model, int action);
void cr_Animation_action_get_shoot_limit(CR_LIMIT &limit, _paxPx3MDL *model, int action);

// ---- patterns ----

// The values of CR_PATTERN::status. CR_PATTERN_HEAD::stat uses four of them: ended, playing, waiting and
// blending.
enum {
    CR_IDLE,
    CR_ENDED,           // the last pose stays
    CR_PLAYING,         // the regular head
    CR_SYNC,            // cross-fade to the blend head, in step
    CR_UPPER_IN,        // the upper body goes over to the blend head
    CR_UPPER,           // the blend head has the upper body
    CR_UPPER_OUT,       // the upper body comes back to the regular head
    CR_INTERPOLATE = 8, // from the pose as it was into a new pattern, which waits for it
    CR_BLENDING,        // PTN_BLEND: from the pose as it was into the next motion
    CR_FADE             // cross-fade to the blend head, which starts from its beginning
};

// The bits of CR_PATTERN_HEAD::flag.
constexpr uint32_t kHeadExit = 0x1;        // PTN_EXIT jumps
constexpr uint32_t kHeadNoVisible = 0x100; // objects are shown and hidden by the other head

struct CR_PATTERN_HEAD {
    const CR_PTN_EVENT *ppat;      // the pattern
    const CR_PTN_EVENT *ppatframe; // next event; null: to be found from `iframe`
    int patid;
    int iframe; // where the pattern is, in whole frames
    float subframe;
    int actid;       // its motion
    float mframe;    // the frame that this motion has reached
    float mendframe; // the frame in which it ends
    float m0iframe;  // frame of the pattern in which it began
    int stat;
    uint32_t flag;
};

struct CR_PATTERN {
    int modeltype;              // 0: a motion is two actions, lower and upper body; 1: it is one
    const int32_t *ptr_pattern; // the file
    const CR_PTN_MTRANSLATE *ptr_mtranslate;
    int status;
    CR_PATTERN_HEAD regular, blend;
    // Weights go from 0 to 1 by their step in every update; types are easings (PTN_BLEND).
    int bl_type;
    float bl_weight, bl_dt;
    int bl_type2; // the easing of the upper body's way back
    float bl_dt2;
    int ibl_type; // the easing of its way out
    float ibl_weight, ibl_dt;
    int bl_blackout; // updates until the upper body can be taken over again
    uint32_t flag[4];
    int nloop;
    CR_EFFECT_BUF *buf_effect; // what cr_game_events keeps for this model, in one block of the heap; or null
    const int32_t *checked;    // ptr_pattern, once it has been found good for this model
};

// These initialise a model's motion and pattern instances. The second is for models whose motions are one
// action.
void cr_Animation_pattern_initialize_instance(_paxPx3MDL *model);
void cr_Animation_pattern_initialize_instance2(_paxPx3MDL *model);

// Advance by so many frames, and pose the model.
void cr_Animation_pattern_update_frame(_paxPx3MDL *model, float frame_diff);
// Advances likewise, but a pattern that has only the upper body goes at a pace of its own.
void cr_Animation_pattern_update_halves(_paxPx3MDL *model, float frame_diff, float upper_diff);

// The functions below return 0 when they refuse, because there is no such pattern or it can't start now. An
// empty pattern ends the one that plays (switch_sync) or the one on the upper body (blend_nosync); the others
// ignore it. Times `t` count updates, and `type` is an easing.

// Starts a pattern: with mode 0 only when nothing plays, with mode 1 at any time.
int cr_Animation_pattern_start(_paxPx3MDL *model, int patid, int mode);
// Takes the pose at the end of a pattern.
int cr_Animation_pattern_start_end(_paxPx3MDL *model, int patid);
// Go over into the pattern's first pose, and only then start it.
int cr_Animation_pattern_interpolate(_paxPx3MDL *model, int patid, float t_total, int interp_type);
// Cross-fades the upper body to another pattern at the same frame. When that is done the lower body changes
// too, so both patterns should move it alike. `_back` returns to the first pattern.
int cr_Animation_pattern_blend_sync(_paxPx3MDL *model, int patid, float t_total, int interp_type);
int cr_Animation_pattern_blend_sync_back(_paxPx3MDL *model);
// Goes on at once in another pattern, at the same frame.
int cr_Animation_pattern_switch_sync(_paxPx3MDL *model, int patid);
// Plays a pattern on the upper body alone. It takes t1 updates to blend in, and t2 to blend back at its end.
int cr_Animation_pattern_blend_nosync(_paxPx3MDL *model, int patid, float t1, int type1, float t2, int type2);
// Starts another pattern for the lower body while the upper one plays its own.
int cr_Animation_pattern_start_blend_nosync(_paxPx3MDL *model, int id_regular);
// These two change the pose without a blend, for an owner who eases it by itself. The first starts a pattern
// at any time and leaves the upper body to its own; the second ends the upper body's pattern.
int cr_Animation_pattern_start_lower(_paxPx3MDL *model, int patid);
void cr_Animation_pattern_end_upper(_paxPx3MDL *model);
// KEPT: a new pattern for the lower body during a cross-fade in step is always refused.
inline int cr_Animation_pattern_start_blend_sync(_paxPx3MDL *) {
    return 0;
}
// Cross-fades the whole body to the beginning of a pattern.
int cr_Animation_pattern_blend_nosync_all(_paxPx3MDL *model, int patid, float t1, int type1);
// Let loops that wait for it end (PTN_EXIT).
void cr_Animation_pattern_exit_loop(_paxPx3MDL *model);

int cr_Animation_pattern_get_stat(_paxPx3MDL *model);
int cr_Animation_pattern_get_stat_regular(_paxPx3MDL *model);
int cr_Animation_pattern_get_stat_blend(_paxPx3MDL *model);
int cr_Animation_pattern_total(_paxPx3MDL *model);
float cr_Animation_pattern_get_mframe(_paxPx3MDL *model);
void cr_Animation_pattern_get_headOn_limit(_paxPx3MDL *model, CR_LIMIT &limit);
void cr_Animation_pattern_get_shoot_limit(_paxPx3MDL *model, CR_LIMIT &limit);
// How far the root joint will move and turn in the next frame.
void cr_Animation_pattern_get_root_diff_current(VECTOR &diff, _paxPx3MDL *model);
void cr_Animation_pattern_get_root_rotate_diff_current(VECTOR &diff, _paxPx3MDL *model);

// Copies the 128 flags that patterns raise for the game.
void cr_Animation_pattern_getflag_int4(_paxPx3MDL *model, uint32_t buf[4]);

// ---- events that act on the game (ptn_game.h) ----

// A program that has effects sets all four before it initialises instances. The last three are called only
// for an instance that has its buffer.
struct CR_GAME_EVENTS {
    CR_EFFECT_BUF *(*alloc)();
    void (*happen)(_paxPx3MDL *model, const CR_PTN_EVENT &event);
    void (*update)(_paxPx3MDL *model); // at the start of every update
    void (*clean)(_paxPx3MDL *model);  // before the buffer is freed
};
extern CR_GAME_EVENTS cr_game_events;

// Returns the extra record that an event names. If the file doesn't have it, the program ends.
const CR_PTN_EXTRA &cr_get_pat_ptr_extra(const _paxPx3MDL *model, const CR_PTN_EVENT &event);

// The easings of PTN_BLEND, for t from 0 to 1.
float interp_curve(int type, float t);
