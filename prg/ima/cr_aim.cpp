// Controllers for any machine: joints that stay, follow another, point at it, or reach for it with two bones.
#include "prg/ima/cr_core.h"
#include <algorithm>

// ---- fixed, or as another joint is ----

void cr_Animation_LockScale(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &lock = record.LOCK;
    cr_set_scale(model, lock.crd_no_model, {lock.value0, lock.value1, lock.value2, 1});
}
void cr_Animation_LockRotate(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &lock = record.LOCK;
    cr_set_rotate_rorder(model, lock.crd_no_model, {lock.value0, lock.value1, lock.value2, 1}, kXZY);
}
void cr_Animation_LockTranslate(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &lock = record.LOCK;
    cr_set_translate(model, lock.crd_no_model, {lock.value0, lock.value1, lock.value2, 1});
}

void cr_Animation_CnsScale(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    cr_set_scale(model, record.CNS.crd_no_model, cr_get_scale(model, record.CNS.crd_no_target));
}
// The copy takes the target's angles as they stand now, so whatever turns the target must run
// before this controller. The joint is then built in XZY order, whatever order the target was
// built in.
void cr_Animation_CnsRotate(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    cr_set_rotate_rorder(model, record.CNS.crd_no_model, cr_get_rotate(model, record.CNS.crd_no_target),
                         kXZY);
}
void cr_Animation_CnsTranslate(_paxPx3MDL *model, const CR_EXPRESSION &record, float weight) {
    const auto &cns = record.CNS;
    if (weight == 0)
        return;
    // With type_coord 1 the target may hang anywhere in the model, so its place is first brought
    // into the frame of the joint's parent, where the joint's own translation is given. Otherwise
    // the target's translation is taken as it is.
    VECTOR place = cns.type_coord == 1
                       ? cr_joint_in(model, cns.crd_no_target, cr_get_parent_crd_no(model, cns.crd_no_model))
                       : cr_get_translate(model, cns.crd_no_target);
    // The weight is the share of the target's place: a joint at y 10 whose target is at y 30 goes
    // to y 15 at weight 0.25.
    sceVu0InterVectorXYZ(place, place, cr_get_translate(model, cns.crd_no_model), weight);
    place.w = 1;
    cr_set_translate(model, cns.crd_no_model, place);
}

// ---- aims ----

int cr_Animation_resolve_aim_limited(VECTOR &angles, VECTOR direction, float roll, int aim_axis,
                                     const CR_LIMIT *limit) {
    // For such an axis `angles` stays unwritten. cr_Animation_set_rotate_aim makes the same test,
    // so the unset angles are not used there.
    if (aim_axis >= kLAST_AXIS)
        return 0;
    // atan2(0, -0) is half a turn, so a negative zero, or a zero negated below, would turn the
    // joint round.
    if (norm3(direction) == 0) // the joint looks straight ahead, whatever the signs of the zeros
        direction = {};
    else if (aim_axis >= kNX)
        sceVu0ScaleVector(direction, direction, -1);
    const int axis = aim_axis % kNX;
    // The joint first tilts up or down from its axis, and then turns round.
    const float up[] = {direction.y, -direction.x, -direction.y};
    // Aiming kZ along (1, -1, 0) gives a slope of 1 / 1.414, so 45 degrees of elevation, and
    // atan2(1, 0), so 90 degrees of azimuth.
    float elevation = cr_slope(up[axis], norm3(direction));
    float azimuth = axis == kX   ? std::atan2(-direction.z, direction.x)
                    : axis == kY ? std::atan2(direction.z, direction.y)
                                 : std::atan2(direction.x, direction.z);
    bool limited = false;
    if (limit) {
        const float free_elevation = elevation, free_azimuth = azimuth;
        // The limits are radians, and `down` and `left` are sizes without a sign: with `down` 0.2,
        // an elevation of -0.4 becomes -0.2.
        elevation = std::max(std::min(elevation, limit->up), -limit->down);
        azimuth = std::max(std::min(azimuth, limit->right), -limit->left);
        limited = axis == kZ && (elevation != free_elevation || azimuth != free_azimuth);
    }
    roll = normalize_angle(roll);
    // The roll goes to the aim axis itself. The tilt is about Z when X or Y aims, and about X when
    // Z aims.
    angles = axis == kX   ? VECTOR{roll, azimuth, elevation, 1}
             : axis == kY ? VECTOR{azimuth, roll, elevation, 1}
                          : VECTOR{elevation, azimuth, roll, 1};
    return limited;
}

void cr_Animation_set_rotate_aim(_paxPx3MDL *model, int joint, int aim_axis, const VECTOR &angles) {
    // Each order names the roll axis first, then the tilt axis, then the turning axis, to match
    // how cr_Animation_resolve_aim_limited fills the angles. Change one only together with the
    // other.
    constexpr CR_RORDER order[] = {kXZY, kYZX, kZXY};
    if (aim_axis < kLAST_AXIS)
        cr_set_rotate_rorder(model, joint, angles, order[aim_axis % kNX]);
}

static void aim(_paxPx3MDL *model, const CR_EXPRESSION &record, const CR_LIMIT *limit) {
    const auto &aim = record.AIM;
    const VECTOR now = cr_get_rotate(model, aim.crd_no_model);
    if (!aim.valid) {
        // Of the joint's present turn, only the roll is kept.
        VECTOR rotate = now;
        if (aim.aim_axis < kLAST_AXIS) {
            rotate = {0, 0, 0, 1};
            rotate[aim.aim_axis % kNX] = normalize_angle(now[aim.aim_axis % kNX]);
        }
        cr_set_rotate_rorder(model, aim.crd_no_model, rotate, kXYZ);
        return;
    }
    // The direction is a plain difference of two places, so both must be in one frame. Without a
    // base, the target and the joint must share a parent; with one, the base must be the frame of
    // the joint's translation.
    const VECTOR target = aim.crd_no_base == kNoJoint
                              ? cr_get_translate(model, aim.crd_no_target)
                              : cr_joint_in(model, aim.crd_no_target, aim.crd_no_base);
    VECTOR direction, angles;
    sceVu0SubVector(direction, target, cr_get_translate(model, aim.crd_no_model));
    cr_Animation_resolve_aim_limited(angles, direction, now[aim.aim_axis % kNX], aim.aim_axis, limit);
    cr_Animation_set_rotate_aim(model, aim.crd_no_model, aim.aim_axis, angles);
}
void cr_Animation_AimConstraints(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    aim(model, record, nullptr);
}
void cr_Animation_AimConstraints_limited(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    // The shared code reads record.AIM for this type too, so both record layouts must agree on
    // those fields.
    aim(model, record, &record.AIM_limited.limit);
}

// ---- two bones ----

TWO_BONES cr_reach(_paxPx3MDL *model, const CR_EXPRESSION &record, float margin) {
    const auto &bones = record.SIK;
    const VECTOR from = cr_get_matrix_LW(model, bones.crd_no_jnt1)[3];
    const VECTOR to = cr_get_matrix_LW(model, bones.crd_no_handle)[3];
    VECTOR between;
    sceVu0SubVector(between, to, from);
    const float d = norm3(between), l1 = bones.init_j2, l2 = bones.init_j3;
    TWO_BONES angle;
    // Too near a handle folds the knee shut, and a longer second bone makes the first point away
    // from the handle. This case also catches a distance of 0, which would otherwise be a divisor
    // below.
    if (d <= std::fabs(l1 - l2))
        angle = {l1 < l2 ? kPi : 0, 0};
    else if (d >= l1 + l2)
        angle = {0, kPi};
    else
        angle = {safe_acosf((l2 * l2 - d * d - l1 * l1) / (-2 * d * l1)),
                 safe_acosf((d * d - l1 * l1 - l2 * l2) / (-2 * l1 * l2))};
    return {std::clamp(angle.hip, margin, kPi - margin), std::clamp(angle.knee, margin, kPi - margin)};
}

static void resolve_bone_single(_paxPx3MDL *model, float stretch, const CR_EXPRESSION &record) {
    const auto &bones = record.SIK;
    const auto [hip, knee] = cr_reach(model, record, kRadians);
    // The hip is measured from the line to the handle and turns about X alone, so the parent's Y
    // axis must already point at the handle. `side` chooses which way the knee bends.
    cr_set_rotate_rorder(model, bones.crd_no_jnt1, {bones.side * hip, 0, 0, 1}, kXZY);
    cr_set_translate(model, bones.crd_no_jnt2, {0, bones.init_j2 * stretch, 0, 1});
    // The knee is the inner angle between the bones, and the joint turns by what is left of half a
    // turn: a knee of 90 degrees gives -90 when `side` is 1.
    cr_set_rotate_rorder(model, bones.crd_no_jnt2, {normalize_angle(-bones.side * (kPi - knee)), 0, 0, 1},
                         kXYZ);
    cr_set_translate(model, bones.crd_no_jnt3, {0, bones.init_j3 * stretch, 0, 1});
    cr_set_rotate_rorder(model, bones.crd_no_jnt3, {0, 0, 0, 1}, kXYZ);
}
void cr_Animation_skeleton(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    resolve_bone_single(model, 1, record);
}
void cr_Animation_skeleton_variable(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    // The bones keep their length when the joint's y is -1. The stretch changes only the
    // translations, as cr_reach works from the unstretched lengths.
    resolve_bone_single(model, -cr_get_translate(model, record.SIK_variable.crd_no_w).y, record);
}
void cr_Animation_skeleton_similar(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const float dial = cr_get_rotate(model, record.SIK_similar.crd_no_w).y * kDegrees;
    // A dial of -4.5 degrees gives a stretch of 1, and -9 degrees gives 2.
    resolve_bone_single(model, -dial * (2.f / 9), record);
}
