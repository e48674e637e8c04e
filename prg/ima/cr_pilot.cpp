// Controllers of the piloted machines: head, weapon and waist towards the enemy, feet on sloping ground,
// plates that make way for arms and knees. And BUQ, which drives, and tilts as a whole.
#include "prg/ima/cr_core.h"
#include <algorithm>

constexpr float kEase = 0.875f; // of the angle that is left, when a joint turns back

// ---- towards the enemy ----

static void cr_Animation_exec_AimConstraints_WZ(_paxPx3MDL *model, const CR_EXPRESSION &record, int base,
                                                int target, float waist, float weight) {
    const auto &lock = record.LOCKON;
    VECTOR angles;
    if (weight == 0) {
        sceVu0ScaleVector(angles, cr_get_rotate(model, lock.crd_no_model), kEase);
    } else {
        VECTOR direction = cr_world_in(model, model->cr_animation.variable[target], base);
        sceVu0AddVector(direction, direction, {lock.offset_x, lock.offset_y, lock.offset_z, 0});
        sceVu0SubVector(direction, direction, cr_get_translate(model, lock.crd_no_model));
        const CR_LIMIT limit = {lock.limit.down, lock.limit.up, lock.limit.left + waist,
                                lock.limit.right - waist};
        angles = {0, 0, 0, 1};
        cr_Animation_resolve_aim_limited(angles, direction, 0, lock.aim_axis, &limit);
        if (lock.left_weight != 0 && lock.right_weight != 0)
            weight *= angles.y > 0 ? lock.right_weight : lock.left_weight;
        sceVu0ScaleVector(angles, angles, weight);
    }
    angles.w = 1;
    cr_Animation_set_rotate_aim(model, lock.crd_no_model, lock.aim_axis, angles);
}

void cr_Animation_expressions_WZ_HEADON(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight) {
    const int base = cr_get_parent_crd_no(model, record.LOCKON.crd_no_model);
    cr_Animation_exec_AimConstraints_WZ(model, record, base, CR_HEADON_TARGET, 0, weight);
}
void cr_Animation_expressions_WZ_SHOOT(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight) {
    const int base = cr_get_parent_crd_no(model, record.LOCKON.crd_no_model);
    cr_Animation_exec_AimConstraints_WZ(model, record, base, CR_SHOOT_TARGET, 0, weight);
}
// As seen from the root; how far the hips have turned already counts.
void cr_Animation_expressions_WZ_WAIST(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight) {
    const float waist = cr_get_rotate(model, record.LOCKON.crd_no_koshi).y;
    cr_Animation_exec_AimConstraints_WZ(model, record, 0, CR_SHOOT_TARGET, waist, weight);
}

// ---- on the ground ----

// Let the joint's y axis stand on the ground, as far as the limits allow. `base`: the joint that it is seen
// from.
static VECTOR cr_Animation_expressions_WZ_STEP2(_paxPx3MDL *model, int joint, int base, float front,
                                                float rear, float side) {
    VECTOR direction = model->cr_animation.variable[CR_GROUND_DIRECTION], angles;
    direction.w = 0; // a direction: where the machine is doesn't matter
    const CR_LIMIT limit = {side, side, rear, front};
    cr_Animation_resolve_aim_limited(angles, cr_world_in(model, direction, base), 0, kNY, &limit);
    cr_Animation_set_rotate_aim(model, joint, kNY, angles);
    return angles;
}

void cr_Animation_expressions_WZ_STEP(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight) {
    const auto &step = record.WZ_STEP;
    if (weight == 0) {
        MATRIX unit;
        sceVu0UnitMatrix(unit);
        cr_set_rotate_rorder(model, step.crd_no_feet_prg, {0, 0, 0, 1}, kXYZ);
        cr_set_matrix(model, step.crd_no_feet_prg_r, unit);
        cr_set_matrix(model, step.crd_no_feet_prg_l, unit);
        return;
    }
    const float tilt = cr_Animation_expressions_WZ_STEP2(
                           model, step.crd_no_feet_prg, cr_get_parent_crd_no(model, step.crd_no_feet_prg),
                           step.front_limit0, step.rear_limit0, step.side_limit0)
                           .x;
    // The body leans against the slope.
    VECTOR lean = tilt <= 0 ? VECTOR{step.front_root_x, step.front_root_y, step.front_root_z, 0}
                            : VECTOR{step.rear_root_x, step.rear_root_y, step.rear_root_z, 0};
    sceVu0ScaleVector(lean, lean, std::fabs(tilt));
    sceVu0AddVector(lean, lean, cr_get_translate(model, step.crd_no_root));
    cr_set_translate(model, step.crd_no_root, lean);
}

void cr_Animation_expressions_BUQ_STEP(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight) {
    const auto &step = record.BUQ_STEP;
    if (weight == 0)
        cr_set_rotate_rorder(model, step.crd_no_feet_prg, {0, 0, 0, 1}, kXYZ);
    else
        cr_Animation_expressions_WZ_STEP2(model, step.crd_no_feet_prg, 0, step.front_limit0, step.rear_limit0,
                                          step.side_limit0);
}

// ---- plates ----

// Lifts once the knee is more than 20 degrees in front, and comes down by 9 degrees at a time.
void cr_Animation_expressions_WZ_ARM01(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &arm = record.WZ_ARM01;
    VECTOR thigh;
    sceVu0SubVector(thigh, cr_joint_in(model, arm.crd_no_hiza, arm.crd_no_koshi),
                    cr_get_translate(model, arm.crd_no_ashi));
    const float swing = std::atan2(-thigh.z, thigh.y);
    const float lift = std::min(20 * kRadians - swing, 0.f);
    const float now = cr_get_rotate(model, arm.crd_no_arm01).x;
    cr_set_rotate_rorder(model, arm.crd_no_arm01, {std::min(lift, now + 9 * kRadians), 0, 0, 1}, kXYZ);
}

// From shoulder to elbow, as the chest sees it.
static VECTOR upper_arm(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &plate = record.WZ_SHOULDER;
    VECTOR arm;
    sceVu0SubVector(arm, cr_joint_in(model, plate.crd_no_hizi, plate.crd_no_kata),
                    cr_joint_in(model, plate.crd_no_ude, plate.crd_no_kata));
    return arm;
}

// Follows the arm to the side, up to 45 degrees.
void cr_Animation_expressions_WZ_SHOULDER(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &plate = record.WZ_SHOULDER;
    const VECTOR arm = upper_arm(model, record);
    const float turn = std::min(plate.wise * cr_slope(arm.x, norm3(arm)), 45 * kRadians);
    cr_set_rotate_rorder(model, plate.crd_no_sld, {0, 0, plate.wise * turn, 1}, kXYZ);
}
// Follows it forward and back.
void cr_Animation_expressions_HEB_shoulder(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const VECTOR arm = upper_arm(model, record);
    cr_set_rotate_rorder(model, record.HEB_shoulder.crd_no_sld, {std::atan2(arm.z, arm.y), 0, 0, 1}, kXYZ);
}
