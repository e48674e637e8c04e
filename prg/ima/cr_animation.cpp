// A model's motion file: poses from its actions, and the targets that the controllers follow.
#include "prg/ima/cr_core.h"

static const CR_ACTION &action(const _paxPx3MDL *model, int no) {
    const CR_MOTION_HEADER *file = model->cr_animation.ptr_motion_data;
    // The number comes straight from callers, and cr_refuse does not return, so the reference
    // given back is always to an entry of the table.
    if (no < 0 || no >= file->num_action)
        cr_refuse(file, "there is no action %d", no);
    return cr_table<CR_ACTION>(file->ptr_offset_action)[no];
}

void cr_Animation_initialize_instance(_paxPx3MDL *model) {
    CR_ANIMATION &a = model->cr_animation;
    // The check comes first because the lines below rely on the motion file, beginning with the
    // size of the pose buffer.
    cr_check_motion(model);
    // There is room for two captured poses, each as long as the largest action needs. pushed()
    // divides the buffer.
    a.ptr_attr_a = static_cast<VECTOR *>(_pxMalloc(a.ptr_motion_data->max_num_attr_a * 2 * sizeof(VECTOR)));
    if (!a.ptr_attr_a)
        cr_refuse(a.ptr_motion_data, "no memory for poses of %d attributes",
                  a.ptr_motion_data->max_num_attr_a);
    // The targets start straight ahead along -Z, so the controllers have a place to aim at before
    // the game sets one.
    a.variable[CR_HEADON_TARGET] = a.variable[CR_SHOOT_TARGET] = {0, 0, -200, 1};
    a.variable[CR_GROUND_DIRECTION] = {0, -1, 0, 1};
    a.variable[CR_ROOT_TRANSLATE] = a.variable[CR_ROOT_ROTATE] = a.variable[5] = {0, 0, 0, 1};
    cr_mdl_initialize(model);
    // This must follow cr_mdl_initialize, which puts every joint back and would undo the root's
    // place.
    cr_Animation_set_params_root_prg(model);
}

void cr_Animation_clean_instance(_paxPx3MDL *model) {
    if (model->cr_animation.ptr_attr_a)
        _pxFree(model->cr_animation.ptr_attr_a);
    // The cleared pointer lets this function be called again without freeing the buffer twice.
    model->cr_animation.ptr_attr_a = nullptr;
    if (!model->cr_pattern.buf_effect)
        return;
    // The game is told while the effect buffer still exists, and only if there was one.
    if (cr_game_events.clean)
        cr_game_events.clean(model);
    _pxFree(model->cr_pattern.buf_effect);
    model->cr_pattern.buf_effect = nullptr;
}

int cr_Animation_get_num_action(_paxPx3MDL *model) {
    return model->cr_animation.ptr_motion_data->num_action;
}

int cr_Animation_action_get_range(_paxPx3MDL *model, int no) {
    const CR_ACTION &a = action(model, no);
    // Frames given to this file's functions count from the action's start: an action from 100 to
    // 160 has a range of 60, and its frame 5 is read from the curves at 105.
    return int(a.frame_end - a.frame_start);
}

// ---- poses ----

void cr_Animation_action_set_frame_A(_paxPx3MDL *model, int no, float frame) {
    const CR_ACTION &a = action(model, no);
    // The curves go first, because the controllers work from the joints that the curves have just
    // set.
    cr_Animation_transact_fcurves(model, a, a.frame_start + frame);
    cr_Animation_transact_expressions(model, a);
}
void cr_Animation_action_set_frame_B(_paxPx3MDL *model, int no, float frame) {
    cr_Animation_action_set_frame_A(model, no, frame);
}

void cr_Animation_action_set_frame_interp_A(_paxPx3MDL *model, int no0, float frame0, int no1, float frame1,
                                            float ratio) {
    // At either end only one action is read, and the number of the other is not even checked.
    if (ratio == 0)
        return cr_Animation_action_set_frame_A(model, no0, frame0);
    if (ratio == 1)
        return cr_Animation_action_set_frame_A(model, no1, frame1);
    const CR_ACTION &a0 = action(model, no0), &a1 = action(model, no1);
    // Each action keeps its own frame, so the two need not be equally long or in step.
    cr_Animation_transact_fcurves_blend(model, a0, a0.frame_start + frame0, a1, a1.frame_start + frame1,
                                        ratio);
    cr_Animation_transact_expressions_blend(model, a0, a1, ratio);
}
void cr_Animation_action_set_frame_interp_B(_paxPx3MDL *model, int no0, float frame0, int no1, float frame1,
                                            float ratio) {
    cr_Animation_action_set_frame_interp_A(model, no0, frame0, no1, frame1, ratio);
}

enum { kPART_A, kPART_B, kLAST_PART };

static VECTOR *pushed(const _paxPx3MDL *model, int bank, int part) {
    const CR_ANIMATION &a = model->cr_animation;
    // Poses lie one after another, A before B in each bank. With 40 attributes, part B of bank 0
    // starts at vector 40 of the 80 allocated, so bank 0 is the one that fits.
    return a.ptr_attr_a + a.ptr_motion_data->max_num_attr_a * (kLAST_PART * bank + part);
}

void cr_Animation_action_push_params_A(int bank, _paxPx3MDL *model, int no) {
    // Capture a pose before mixing from it with the same bank and part, since initialization
    // allocates the buffer without filling it.
    cr_Animation_attr_push_params(model, action(model, no), pushed(model, bank, kPART_A));
}
void cr_Animation_action_push_params_B(int bank, _paxPx3MDL *model, int no) {
    cr_Animation_attr_push_params(model, action(model, no), pushed(model, bank, kPART_B));
}

static void set_frame_interp_pushed(_paxPx3MDL *model, const VECTOR *from, int no, float frame, float ratio) {
    const CR_ACTION &a = action(model, no);
    cr_Animation_transact_fcurves_blend2(model, from, a, a.frame_start + frame, ratio);
    // Only the curves are mixed with the captured pose. The controllers run without a ratio, at
    // full strength from the start of the mix.
    cr_Animation_transact_expressions(model, a);
}
void cr_Animation_action_set_frame_interp_pushed_A(_paxPx3MDL *model, int bank, int no, float frame,
                                                   float ratio) {
    set_frame_interp_pushed(model, pushed(model, bank, kPART_A), no, frame, ratio);
}
void cr_Animation_action_set_frame_interp_pushed_B(_paxPx3MDL *model, int bank, int no, float frame,
                                                   float ratio) {
    set_frame_interp_pushed(model, pushed(model, bank, kPART_B), no, frame, ratio);
}

// ---- what the controllers follow ----

void cr_Animation_set_headOn_target_position(_paxPx3MDL *model, const VECTOR &position) {
    VECTOR &target = model->cr_animation.variable[CR_HEADON_TARGET];
    // Each call goes 80 percent of the way that is left: from 0 towards 100 the target passes 80,
    // 96 and 99.2. The pace thus depends on how often this is called.
    sceVu0InterVectorXYZ(target, position, target, 0.8f);
    target.w = 1;
}
void cr_Animation_set_shoot_target_position(_paxPx3MDL *model, const VECTOR &position) {
    VECTOR &target = model->cr_animation.variable[CR_SHOOT_TARGET];
    // This follows more slowly than the head's target: from 0 towards 100 it passes 70, 91 and
    // 97.3.
    sceVu0InterVectorXYZ(target, position, target, 0.7f);
    target.w = 1;
}

// The farther the new direction is from the old one, the slower the change.
void cr_Animation_set_ground_direction(_paxPx3MDL *model, const VECTOR &direction) {
    VECTOR &ground = model->cr_animation.variable[CR_GROUND_DIRECTION];
    VECTOR to = direction;
    normalize3(to);
    // Up is -Y here, so a direction that is level or points down is replaced by straight up. The
    // stored direction thus keeps a negative y.
    if (to.y >= 0)
        to = {0, -1, 0, 1};
    // Both vectors have length 1, so the dot product runs from 1 to -1. The step is about 0.091
    // for equal directions, 0.046 at a right angle and 0.0001 for opposite ones, so it does not
    // reach 0.
    const float step = 0.0001f + (1 + sceVu0Dot(to, ground)) / 22;
    sceVu0InterVectorXYZ(ground, to, ground, step);
    ground.w = 1;
    // A mix of two unit vectors is shorter than 1, and the next call's dot product needs the full
    // length.
    normalize3(ground);
}

// ---- the root ----

static void difference(VECTOR &to, const _paxPx3MDL *model, int no, int attr, float frame0, float frame1) {
    const CR_ACTION &a = action(model, no);
    VECTOR from;
    to = from = {0, 0, 0, 1};
    // An action without this attribute leaves both values equal, so the root does not move.
    if (attr < a.num_attr_a) {
        cr_Animation_attr_get_value3(from, a, attr, a.frame_start + frame0);
        cr_Animation_attr_get_value3(to, a, attr, a.frame_start + frame1);
    }
    // The result is the value at frame1 less the value at frame0. The subtraction takes w as well,
    // which is why the callers set it to 1 again.
    sceVu0SubVector(to, to, from);
}
void cr_Animation_get_root_prg_translate_difference(VECTOR &to, _paxPx3MDL *model, int no, float frame0,
                                                    float frame1) {
    difference(to, model, no, 0, frame0, frame1);
    to.w = 1;
}
void cr_Animation_get_root_prg_rotate_difference(VECTOR &to, _paxPx3MDL *model, int no, float frame0,
                                                 float frame1) {
    difference(to, model, no, 1, frame0, frame1);
    // The curves hold degrees: a turn from 30 to 75 comes out as about 0.785.
    sceVu0ScaleVector(to, to, kRadians);
    to.w = 1;
}

void cr_Animation_set_params_root_prg(_paxPx3MDL *model) {
    if (!model->nJoint) // the disc hasn't got this model yet
        return;
    // Changing the root variables moves nothing until this function copies them to joint 0.
    cr_set_translate(model, 0, model->cr_animation.variable[CR_ROOT_TRANSLATE]);
    cr_set_rotate_rorder(model, 0, model->cr_animation.variable[CR_ROOT_ROTATE], kXYZ);
}

void cr_Animation_action_get_headOn_limit(CR_LIMIT &limit, _paxPx3MDL *model, int no) {
    cr_Animation_expressions_get_limit_headOn(limit, action(model, no));
}
void cr_Animation_action_get_shoot_limit(CR_LIMIT &limit, _paxPx3MDL *model, int no) {
    cr_Animation_expressions_get_limit_shoot(limit, action(model, no));
}
