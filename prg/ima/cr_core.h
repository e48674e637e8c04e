// What the files of the animation runtime share: the model as they see it, curves, controllers, and numbers.
#pragma once
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_px3.h"

// ---- files ----

// A table of a file that has been made ready.
template <class T> const T *cr_table(uint32_t addr) {
    return reinterpret_cast<const T *>(uintptr_t{addr});
}

// Ends the program, because the file at this address makes no sense.
[[noreturn]] void cr_refuse(const void *file, const char *format, ...) __attribute__((format(printf, 2, 3)));

inline const CR_EXPRESSION &cr_expression(const CR_ACTION &action, int i) {
    return *cr_table<CR_EXPRESSION>(action.ptr_offset_exp + uint32_t(i) * action.data_size_exp);
}

// All that the file's actions name must be there in the model.
void cr_check_motion(const _paxPx3MDL *model);

// ---- joints and objects, by number ----

inline VECTOR cr_get_translate(_paxPx3MDL *model, int joint) {
    return *paxPx3ModelGetTranslate(model, joint);
}
inline VECTOR cr_get_rotate(_paxPx3MDL *model, int joint) {
    return model->pJointPrm[joint].rotate;
}
inline VECTOR cr_get_scale(_paxPx3MDL *model, int joint) {
    return model->pJointPrm[joint].scale;
}
inline const MATRIX &cr_get_matrix_LW(_paxPx3MDL *model, int joint) {
    return *paxPx3ModelGetLw(model, joint);
}

void cr_set_translate(_paxPx3MDL *model, int joint, const VECTOR &translate);
void cr_set_rotate_rorder(_paxPx3MDL *model, int joint, const VECTOR &rotate, int rorder);
// Parts that come from the joint's parameters are built anew; the matrix gives only the others.
void cr_set_matrix(_paxPx3MDL *model, int joint, const MATRIX &matrix);
// These two only store. The joint's matrix follows when it is next built: when another of its numbers is set,
// or cr_get_matrix_LW asks for it. Joints have no scale: it is kept, and nothing more.
void cr_set_rotate(_paxPx3MDL *model, int joint, const VECTOR &rotate);
void cr_set_scale(_paxPx3MDL *model, int joint, const VECTOR &scale);

int cr_get_parent_crd_no(const _paxPx3MDL *model, int joint); // -1: the model itself

void cr_show_shape(_paxPx3MDL *model, int object);
void cr_hide_shape(_paxPx3MDL *model, int object);
inline void cr_set_offset_texture_s(_paxPx3MDL *model, int object, float offset) {
    model->pObj[object].s_ofs = offset;
}

// Puts every joint back as the model's file has it, and lets animation set its translation from now on.
void cr_mdl_initialize(_paxPx3MDL *model);

// These give a point of the world, or a joint's place, in the frame of the joint `from`. Joint -1 is the
// model itself.
VECTOR cr_world_in(_paxPx3MDL *model, const VECTOR &point, int from);
VECTOR cr_joint_in(_paxPx3MDL *model, int joint, int from);

// ---- curves ----

void cr_Animation_fcurves_linear32_3_interp(VECTOR &value, float frame, int key_num,
                                            const DATA_LINEAR32_3 *key);
void cr_Animation_fcurves_get_values(VECTOR &value, float frame, const CR_FCURVE &curve);
// These apply all attributes of one action, of a mix of two (`ratio` is the share of the second), or of a mix
// of a captured pose and an action.
void cr_Animation_transact_fcurves(_paxPx3MDL *model, const CR_ACTION &action, float frame);
void cr_Animation_transact_fcurves_blend(_paxPx3MDL *model, const CR_ACTION &action0, float frame0,
                                         const CR_ACTION &action1, float frame1, float ratio);
void cr_Animation_transact_fcurves_blend2(_paxPx3MDL *model, const VECTOR *pushed, const CR_ACTION &action,
                                          float frame, float ratio);
// Captures the present values of the joints that an action names, in the units of the file.
void cr_Animation_attr_push_params(_paxPx3MDL *model, const CR_ACTION &action, VECTOR *pushed);
void cr_Animation_attr_get_value3(VECTOR &value, const CR_ACTION &action, int attr, float frame);

// ---- controllers ----

void cr_Animation_transact_expressions(_paxPx3MDL *model, const CR_ACTION &action);
void cr_Animation_transact_expressions_blend(_paxPx3MDL *model, const CR_ACTION &action0,
                                             const CR_ACTION &action1, float ratio);
void cr_Animation_expressions_get_limit_headOn(CR_LIMIT &limit, const CR_ACTION &action);
void cr_Animation_expressions_get_limit_shoot(CR_LIMIT &limit, const CR_ACTION &action);

int cr_expression_size(int type);
bool cr_expression_fits(const _paxPx3MDL *model, const CR_EXPRESSION &record); // its joints and objects exist

// Each function runs one type of controller; the tables in cr_expression.cpp say which. Those that can be
// blended take a `weight`.
using CR_EXPRESSION_RUN = void(_paxPx3MDL *model, const CR_EXPRESSION &record);
using CR_EXPRESSION_WEIGHTED = void(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight);
CR_EXPRESSION_RUN cr_Animation_LockScale, cr_Animation_LockRotate, cr_Animation_LockTranslate;
CR_EXPRESSION_RUN cr_Animation_CnsScale, cr_Animation_CnsRotate;
CR_EXPRESSION_WEIGHTED cr_Animation_CnsTranslate;
CR_EXPRESSION_RUN cr_Animation_skeleton, cr_Animation_skeleton_variable, cr_Animation_skeleton_similar;
CR_EXPRESSION_RUN cr_Animation_AimConstraints, cr_Animation_AimConstraints_limited;
CR_EXPRESSION_WEIGHTED cr_Animation_expressions_WZ_HEADON, cr_Animation_expressions_WZ_SHOOT;
CR_EXPRESSION_WEIGHTED cr_Animation_expressions_WZ_STEP, cr_Animation_expressions_WZ_WAIST;
CR_EXPRESSION_RUN cr_Animation_expressions_WZ_ARM01, cr_Animation_expressions_WZ_SHOULDER;
CR_EXPRESSION_RUN cr_Animation_expressions_YW2_pipe;
CR_EXPRESSION_RUN cr_Animation_expressions_WUF_claw, cr_Animation_expressions_WUF_arm;
CR_EXPRESSION_RUN cr_Animation_expressions_WUF_leg, cr_Animation_expressions_WUF_eye;
CR_EXPRESSION_RUN cr_Animation_expressions_BUQ_tire, cr_Animation_expressions_BUQ_caterpillar;
CR_EXPRESSION_WEIGHTED cr_Animation_expressions_BUQ_STEP, cr_Animation_expressions_KUX_eye;
CR_EXPRESSION_RUN cr_Animation_expressions_FIK_claw, cr_Animation_expressions_FIK_arm;
CR_EXPRESSION_RUN cr_Animation_expressions_FIK_eye;
CR_EXPRESSION_RUN cr_Animation_expressions_QOV_claw, cr_Animation_expressions_QOV_arm;
CR_EXPRESSION_RUN cr_Animation_expressions_QOV_eye;
CR_EXPRESSION_RUN cr_Animation_expressions_HEB_shoulder, cr_Animation_expressions_HEB_eye;
CR_EXPRESSION_RUN cr_Animation_expressions_QU1_gat;
CR_EXPRESSION_RUN cr_Animation_expressions_DWI_claw, cr_Animation_expressions_DWI_arm;
CR_EXPRESSION_RUN cr_Animation_expressions_DWI_leg, cr_Animation_expressions_DWI_eye;

// These find the angles at which a joint's `aim_axis` points along `direction`; `roll` is the angle about
// that axis. The limited form returns 1 when a limit changed something, but only for kZ and kNZ.
int cr_Animation_resolve_aim_limited(VECTOR &angles, VECTOR direction, float roll, int aim_axis,
                                     const CR_LIMIT *limit);
void cr_Animation_set_rotate_aim(_paxPx3MDL *model, int joint, int aim_axis, const VECTOR &angles);

// For two bones that reach from one joint to another: how far the first turns away from the straight line,
// and the angle between them. Neither comes nearer than `margin` to 0 or half a turn.
struct TWO_BONES {
    float hip, knee;
};
TWO_BONES cr_reach(_paxPx3MDL *model, const CR_EXPRESSION &record, float margin);

// ---- patterns ----

inline int cr_get_pat_total(const CR_PATTERN &p) {
    return p.ptr_pattern[0];
}
inline const CR_PTN_EVENT *cr_get_pat_ptr(const CR_PATTERN &p, int id) {
    return reinterpret_cast<const CR_PTN_EVENT *>(reinterpret_cast<const char *>(p.ptr_pattern) +
                                                  uint32_t(p.ptr_pattern[1 + id]));
}

// Lets the events happen up to the head's frame. Returns 0 when the pattern has ended, 1 when it goes on.
int read_pattern_set_motion(_paxPx3MDL *model, CR_PATTERN_HEAD &head);

// Finds the two actions of a motion. Returns false when there is no such motion.
bool translate_upper_lower(const _paxPx3MDL *model, int actid, int &upper, int &lower);
float get_endframe(_paxPx3MDL *model, int actid);        // its length
void cr_push_parameters(_paxPx3MDL *model, int actid);   // captures the pose of all its joints
void cr_push_parameters_A(_paxPx3MDL *model, int actid); // captures only the lower body
void cr_push_parameters_B(_paxPx3MDL *model, int actid); // captures only the upper body

// The pattern file must be sound, and what it names be there in the model and its motion file.
void cr_check_patterns(_paxPx3MDL *model);

// ---- numbers ----

constexpr float kPi = 3.14159265f;
// radians in a degree, and degrees in a radian
constexpr float kRadians = 0.017453292f, kDegrees = 57.295776f;

float normalize_angle(float v); // into (-pi, pi]
inline float clamp_11(float v) {
    return v <= -1 ? -1 : v < 1 ? v : 1;
}
inline float safe_acosf(float v) {
    return std::acos(clamp_11(v));
}
inline float safe_asinf(float v) {
    return std::asin(clamp_11(v));
}
inline float norm3(const VECTOR &v) {
    return std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
}
// Returns the angle whose sine is `part` / `length`, or 0 when the length is 0.
inline float cr_slope(float part, float length) {
    return length > 0 ? safe_asinf(part / length) : 0;
}
void normalize3(VECTOR &v); // too short a vector becomes (0, -1, 0)
