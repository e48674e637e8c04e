// Controllers of single machines, by their codes: claws, eyes on tracks, limbs and hoses of several parts,
// wheels. Motions turn or move one joint as a dial, and these make the visible parts of it.
#include "prg/ima/cr_core.h"
#include <algorithm>
#include <iterator>

// Joints turned through here use the order kXZY. Many of the limbs further down are set with kXYZ
// instead, so the two calls can't be exchanged where more than one angle differs from 0.
static void turn(_paxPx3MDL *model, int joint, const VECTOR &rotate) {
    cr_set_rotate_rorder(model, joint, rotate, kXZY);
}

// Interpolates between the rows of a table; the fourth number of a row is the place that `at` is
// compared with, and the tables here list their rows by rising fourth number. N comes from the
// table, so rows can be added without a change here.
template <size_t N> static VECTOR look_up(const DATA_LINEAR32_3 (&table)[N], float at) {
    VECTOR value;
    cr_Animation_fcurves_linear32_3_interp(value, at, N, table);
    return value;
}

// ---- claws ----

static void claw(_paxPx3MDL *model, const int16_t *finger, int fingers, int dial) {
    // The dial's y turn, with its sign changed, becomes the x turn of all the fingers. Their own y
    // and z turns are read first and kept.
    const float closed = -cr_get_rotate(model, dial).y;
    for (int i = 0; i < fingers; i++) {
        VECTOR rotate = cr_get_rotate(model, finger[i]);
        rotate.x = closed;
        turn(model, finger[i], rotate);
    }
}
// In the four claws the number passed is how many entries of crd_no_model are turned, so it has to
// fit the record.
void cr_Animation_expressions_WUF_claw(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    claw(model, record.WUF_claw.crd_no_model, 3, record.WUF_claw.crd_no_target);
}
void cr_Animation_expressions_FIK_claw(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    claw(model, record.FIK_claw.crd_no_model, 5, record.FIK_claw.crd_no_target);
}
void cr_Animation_expressions_QOV_claw(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    claw(model, record.QOV_claw.crd_no_model, 6, record.QOV_claw.crd_no_target);
}
void cr_Animation_expressions_DWI_claw(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    claw(model, record.DWI_claw.crd_no_model, 4, record.DWI_claw.crd_no_target);
}

// ---- eyes, which slide along a track and turn with it ----
// Rows: x, y, z, and the dial's turn.

static const DATA_LINEAR32_3 kTrackQOV[] = {
    {-27.7681f, -14.8593f, 7.65522f, -1.5708f},   {-27.7681f, -14.8593f, -7.51103f, -1.48353f},
    {-20.0804f, -14.8593f, -20.4933f, -1.18682f}, {-7.38f, -14.8593f, -27.526f, -0.872665f},
    {0, -14.8593f, -27.526f, -0.785398f},         {0, -14.8593f, -27.526f, 0.785398f},
    {7.38f, -14.8593f, -27.526f, 0.872665f},      {20.0804f, -14.8593f, -20.4933f, 1.18682f},
    {27.7681f, -14.8593f, -7.51103f, 1.48353f},   {27.7681f, -14.8593f, 7.65522f, 1.5708f},
};
// Sideways turn against the dial: -1.0472 at 1.18682. Between -0.785398 and 0.785398 both the
// track and this table stay the same, so the eye rests in front for the middle quarter turn.
static const DATA_LINEAR32_3 kTurnQOV[] = {
    {0, 1.5708f, 0, -1.48353f}, {0, 1.0472f, 0, -1.18682f}, {0, 0.523599f, 0, -0.872665f},
    {0, 0, 0, -0.785398f},      {0, 0, 0, 0.785398f},       {0, -0.523599f, 0, 0.872665f},
    {0, -1.0472f, 0, 1.18682f}, {0, -1.5708f, 0, 1.48353f},
};

// In the middle the eye dips: from y -5 at either side to -11.8 at 0, while x stays 0. It moves
// sideways only beyond 0.785398.
static const DATA_LINEAR32_3 kTrackFIK[] = {
    {-8.3f, -5.6f, -11.5f, -1.5708f},
    {-6.6f, -5.2f, -12.8f, -1.22173f},
    {-4, -5.1f, -14.5f, -0.959931f},
    {0, -5, -15, -0.785398f},
    {0, -11.8f, -10, 0},
    {0, -5, -15, 0.785398f},
    {4, -5.1f, -14.5f, 0.959931f},
    {6.6f, -5.2f, -12.8f, 1.22173f},
    {8.3f, -5.6f, -11.5f, 1.5708f},
};
// The angle stands in z here, but FIK_eye uses it as a y turn with the sign changed. In the middle
// range, where the eye dips, it stays 0.
static const DATA_LINEAR32_3 kTurnFIK[] = {
    {0, 0, -0.785398f, -1.5708f}, {0, 0, -0.610865f, -1.22173f}, {0, 0, 0, -0.785398f},
    {0, 0, 0, 0.785398f},         {0, 0, 0.610865f, 1.22173f},   {0, 0, 0.785398f, 1.5708f},
};

static const DATA_LINEAR32_3 kTrackDWI[] = {
    {-10.585f, -38.5099f, -25.0084f, -1.5708f}, {-4.81644f, -37.3736f, -30.688f, -0.785398f},
    {0.000001f, -36.4802f, -33.532f, 0},        {4.81644f, -37.3736f, -30.688f, 0.785398f},
    {10.585f, -38.5099f, -25.0084f, 1.5708f},
};
// DWI_eye takes y alone from this table; the eye's x and z turns stay as they were.
static const DATA_LINEAR32_3 kTurnDWI[] = {
    {0, 0.759218f, 0, -1.5708f},   {0, 0.575959f, 0, -0.785398f}, {0, 0, 0, 0},
    {0, -0.575959f, 0, 0.785398f}, {0, -0.759218f, 0, 1.5708f},
};

static const DATA_LINEAR32_3 kTrackHEB[] = {
    {-51.092f, -97.397f, -14.4983f, -1.5708f},    {-39.9326f, -93.5101f, -44.768f, -1.1781f},
    {-27.6138f, -89.7893f, -59.553f, -0.785398f}, {-13.8739f, -86.543f, -70.2854f, -0.392699f},
    {0.000003f, -86.4071f, -70.5802f, 0},         {13.8739f, -86.543f, -70.2854f, 0.392699f},
    {27.6138f, -89.7893f, -59.553f, 0.785398f},   {39.9326f, -93.5101f, -44.768f, 1.16937f},
    {51.092f, -97.397f, -14.4983f, 1.5708f},
};
// Both x and y count here: the eye tilts as well as turns while it goes round.
static const DATA_LINEAR32_3 kTurnHEB[] = {
    {-0.715585f, 1.37881f, 0, -1.5708f},
    {-0.532325f, 0.986111f, 0, -1.1781f},
    {-0.488692f, 0.654499f, 0, -0.785398f},
    {-0.548404f, 0.282062f, 0, -0.392699f},
    {-0.584685f, 0, 0, 0},
    {-0.548404f, -0.282062f, 0, 0.392699f},
    {-0.488692f, -0.654499f, 0, 0.785398f},
    {-0.532325f, -0.986111f, 0, 1.1781f},
    {-0.715585f, -1.37881f, 0, 1.5708f},
};

// There is no table of turns to go with this one, because WUF_eye takes its roll straight from the
// dial.
static const DATA_LINEAR32_3 kTrackWUF[] = {
    {-19.9f, -42.9f, -5, -1.5708f},    {-18.5f, -42, -12, -1.22173f},
    {-13.3f, -38.1f, -21, -0.785398f}, {0, -36.5f, -27, 0},
    {13.2f, -38.1f, -21, 0.785398f},   {18.5f, -42, -12, 1.22173f},
    {19.9f, -42.9f, -5, 1.5708f},
};

template <size_t N, size_t M>
static void eye(_paxPx3MDL *model, const CR_EXPRESSION &record, const DATA_LINEAR32_3 (&track)[N],
                const DATA_LINEAR32_3 (&angles)[M]) {
    // Both QOV and HEB come through here, so a HEB record is read as QOV_eye too and must have the
    // same layout. The bindings follow the order of its members.
    const auto &[type, valid, joint, target] = record.QOV_eye;
    const float dial = -cr_get_rotate(model, target).y;
    // The joint's own rotation is read for its z, which no table gives; x and y are replaced on
    // every call.
    const VECTOR to = look_up(angles, dial), now = cr_get_rotate(model, joint);
    cr_set_translate(model, joint, look_up(track, dial));
    turn(model, joint, {to.x, to.y, now.z, 1});
}
void cr_Animation_expressions_QOV_eye(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    eye(model, record, kTrackQOV, kTurnQOV);
}
void cr_Animation_expressions_HEB_eye(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    eye(model, record, kTrackHEB, kTurnHEB);
}
void cr_Animation_expressions_FIK_eye(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &eye = record.FIK_eye;
    // The dial does two things: its y turn moves the eye along the track and picks its sideways
    // turn, and its x turn goes to the eye directly.
    const VECTOR dial = cr_get_rotate(model, eye.crd_no_target), now = cr_get_rotate(model, eye.crd_no_model);
    cr_set_translate(model, eye.crd_no_model, look_up(kTrackFIK, -dial.y));
    turn(model, eye.crd_no_model, {dial.x, -look_up(kTurnFIK, -dial.y).z, now.z, 1});
}
void cr_Animation_expressions_DWI_eye(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &eye = record.DWI_eye;
    const float dial = -cr_get_rotate(model, eye.crd_no_target).y;
    const VECTOR now = cr_get_rotate(model, eye.crd_no_model);
    cr_set_translate(model, eye.crd_no_model, look_up(kTrackDWI, dial));
    turn(model, eye.crd_no_model, {now.x, look_up(kTurnDWI, dial).y, now.z, 1});
}
void cr_Animation_expressions_WUF_eye(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &eye = record.WUF_eye;
    const VECTOR dial = cr_get_rotate(model, eye.crd_no_target), now = cr_get_rotate(model, eye.crd_no_model);
    cr_set_translate(model, eye.crd_no_model, look_up(kTrackWUF, -dial.y));
    // Sliding and rolling are independent: the dial's y gave the place above, and its z, at 92
    // percent, gives the roll. The eye's x and y turns are kept.
    turn(model, eye.crd_no_model, {now.x, now.y, 0.92f * dial.z, 1});
}

// Looks at the enemy, by at most 10 degrees in a frame, along a cross: it turns sideways or up and down, and
// changes from one to the other in the middle.
void cr_Animation_expressions_KUX_eye(_paxPx3MDL *model, const CR_EXPRESSION &record, float) {
    constexpr float kMiddle = 4 * kRadians, kStep = 10 * kRadians;
    const auto &eye = record.AIM;
    if (!eye.valid || eye.aim_axis >= kLAST_AXIS)
        return;
    const int joint = eye.crd_no_model;
    // The target is brought into the space of the eye's parent, where the eye's translation is
    // given too. Their difference is then the line of sight from the eye itself.
    VECTOR direction = cr_world_in(model, model->cr_animation.variable[CR_HEADON_TARGET],
                                   cr_get_parent_crd_no(model, joint));
    sceVu0SubVector(direction, direction, cr_get_translate(model, joint));
    VECTOR to, step;
    cr_Animation_resolve_aim_limited(to, direction, 0, eye.aim_axis, nullptr);
    const VECTOR now = cr_get_rotate(model, joint);
    // More than one arm of the cross can't be used at once. Within 4 degrees of the middle the eye
    // counts as being there, and may change over.
    const bool raised = std::fabs(now.x) >= kMiddle, aside = std::fabs(now.y) >= kMiddle;
    // Sideways wins when the target is at least twice as far aside as up or down: 10 degrees up
    // and 30 aside do, 20 up and 30 aside don't. An eye 8 degrees up is sent to the middle first,
    // and starts sideways in the next frame.
    if (to.y != 0 && std::fabs(to.x) <= 0.5f * std::fabs(to.y))
        to = {0, raised ? 0 : to.y, 0, 1};
    else
        to = {aside && !raised ? 0 : to.x, 0, 0, 1};
    sceVu0SubVector(step, to, now);
    const float way = norm3(step);
    // The step is shortened as a whole, so the direction stays: 25 degrees to go are scaled by
    // 0.4. A shorter way is done at once, and `to` is left as it is.
    if (way > kStep) {
        sceVu0ScaleVector(step, step, kStep / way);
        sceVu0AddVector(to, now, step);
    }
    // The sums above ran over w as well, so it is set to 1 again.
    cr_Animation_set_rotate_aim(model, joint, eye.aim_axis, {to.x, to.y, to.z, 1});
}

// ---- limbs along a curve from c0 to c2, which c1 pulls aside ----

namespace {
struct Curve {
    VECTOR c0, c1, c2;
};
} // namespace

// The curve starts in c0 and ends in c2 but passes c1 by: at t = 0.5 it takes a quarter of c0,
// half of c1 and a quarter of c2. slope is the derivative there, not of length 1; halfway it is
// just c2 - c0.
static void spline3(VECTOR &point, VECTOR &slope, float t, const Curve &c) {
    const float s = 1 - t;
    for (int i = 0; i < 3; i++) {
        point[i] = s * s * c.c0[i] + 2 * t * s * c.c1[i] + t * t * c.c2[i];
        slope[i] = -2 * s * c.c0[i] + (2 - 4 * t) * c.c1[i] + 2 * t * c.c2[i];
    }
    point.w = slope.w = 1;
}

// Places one part for each number in `at`, which are values of t and not shares of the length. A
// point becomes the part's translation unchanged, so the curve has to be given in the space of the
// parts' parent. The y axis follows the slope, forward and back only; a lean to the side is left
// out.
template <size_t N>
static void lay_out(_paxPx3MDL *model, const int16_t *part, const float (&at)[N], const Curve &curve) {
    for (size_t i = 0; i < N; i++) {
        VECTOR point, slope;
        spline3(point, slope, at[i], curve);
        cr_set_translate(model, part[i], point);
        cr_set_rotate_rorder(model, part[i], {std::atan2(slope.z, slope.y), 0, 0, 1}, kXYZ);
    }
}

// Through three joints, as the first part's parent sees them.
static Curve through(_paxPx3MDL *model, const int16_t *joint, int part) {
    // The parts of a limb are taken to share one parent: the first part's parent is used for the
    // whole curve.
    const int from = cr_get_parent_crd_no(model, part);
    return {cr_joint_in(model, joint[0], from), cr_joint_in(model, joint[1], from),
            cr_joint_in(model, joint[2], from)};
}
// The four places have to match the first four entries of crd_no_model. They leave out the ends of
// the curve, where the joints of crd_no_target are.
void cr_Animation_expressions_FIK_arm(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &arm = record.FIK_arm;
    lay_out(model, arm.crd_no_model, {0.2f, 0.45f, 0.7f, 0.92f},
            through(model, arm.crd_no_target, arm.crd_no_model[0]));
}
void cr_Animation_expressions_DWI_arm(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &arm = record.DWI_arm;
    lay_out(model, arm.crd_no_model, {0.12f, 0.22f, 0.32f, 0.42f, 0.52f, 0.62f, 0.72f, 0.98f},
            through(model, arm.crd_no_target, arm.crd_no_model[0]));
}

// A leg, whose knee bows out as the foot turns.
static Curve bowed(const VECTOR &hip, const VECTOR &foot, float turn) {
    Curve leg = {hip, {}, foot};
    sceVu0InterVectorXYZ(leg.c1, foot, hip, 0.65f);
    // A quarter turn of the foot moves c1 by 20 along z. The curve itself goes about half as far
    // at its middle, because c1 counts for half there.
    leg.c1.z -= 40 / kPi * turn;
    return leg;
}
void cr_Animation_expressions_WUF_leg(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &leg = record.WUF_leg;
    const int hip = leg.crd_no_target[0], foot = leg.crd_no_target[1];
    // Hip and foot give their translations as they are, without a change of space, so they have to
    // hang from the same joint as the parts. The first part, at 0, sits right on the hip.
    lay_out(model, leg.crd_no_model, {0, 0.18f, 0.42f, 0.96f},
            bowed(cr_get_translate(model, hip), cr_get_translate(model, foot), cr_get_rotate(model, foot).x));
}
void cr_Animation_expressions_DWI_leg(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    constexpr float at[] = {0.02f, 0.25f, 0.5f};
    const auto &leg = record.DWI_leg;
    const int foot = leg.crd_no_target[1];
    const float foot_turn = cr_get_rotate(model, foot).x;
    // The hip is the origin here, so the parts' parent has to be the hip joint or stand in its
    // place. The foot is brought into the same space.
    Curve curve = bowed(
        {0, 0, 0, 1}, cr_joint_in(model, foot, cr_get_parent_crd_no(model, leg.crd_no_model[0])), foot_turn);
    // wise picks the side to which the leg bows; at the middle of the curve, 5 of these 10 remain.
    curve.c1.x -= 10 * leg.wise;
    // Not done by `lay_out`, since this leg also bends sideways: the parts get a z turn from the
    // slope's x besides the x turn. There are three places for four parts, as the last part is the
    // ankle below.
    for (size_t i = 0; i < std::size(at); i++) {
        VECTOR point, slope;
        spline3(point, slope, at[i], curve);
        cr_set_translate(model, leg.crd_no_model[i], point);
        cr_set_rotate_rorder(model, leg.crd_no_model[i],
                             {cr_slope(slope.z, norm3(slope)), 0, std::atan2(-slope.x, slope.y), 1}, kXYZ);
    }
    VECTOR ankle = cr_get_rotate(model, leg.crd_no_model[3]);
    // The ankle makes up for a part of the foot's turn: 20 degrees with the foot at 0, none at 36,
    // and -30 at 90. Its y and z turns are kept.
    ankle.x = 20 * kRadians - 5.f / 9 * foot_turn;
    turn(model, leg.crd_no_model[3], ankle);
}

// ---- other limbs ----

// Two plates that open as the arm rises.
void cr_Animation_expressions_WUF_arm(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &arm = record.WUF_arm;
    // Raising is a negative x turn, and what goes beyond 90 degrees is ignored. There the plates
    // stand 25 degrees to either side, which is 5/18 of it.
    const float raised = std::min(-cr_get_rotate(model, arm.crd_no_target[1]).x, kPi / 2);
    const float open = 5.f / 18 * raised;
    cr_set_rotate_rorder(model, arm.crd_no_model[1], {-open, 0, 0, 1}, kXYZ);
    cr_set_rotate_rorder(model, arm.crd_no_model[2], {open, 0, 0, 1}, kXYZ);
}

void cr_Animation_expressions_QOV_arm(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &arm = record.QOV_arm;
    // The turn of crd_no_w pushes the four parts out along y, by 2/9 for each degree: a quarter
    // turn gives 20.
    const float out = 2.f / 9 * kDegrees * cr_get_rotate(model, arm.crd_no_w).y;
    for (int i = 0; i < 4; i++)
        cr_set_translate(model, arm.crd_no_model[i], {0, out, 0, 1});
    // The two joints are put back to their initial places before `cr_reach` is called, so whatever
    // it reads of them is the same each time.
    cr_set_translate(model, arm.crd_no_jnt2, {0, arm.init_j2, 0, 1});
    cr_set_translate(model, arm.crd_no_jnt3, {0, arm.init_j3, 0, 1});
    const auto [hip, knee] = cr_reach(model, record, 3 * kRadians);
    cr_set_rotate_rorder(model, arm.crd_no_jnt1, {arm.side * hip, 0, 0, 1}, kXZY);
    // knee is the angle inside the joint: a straight limb has kPi and isn't bent at all, while 120
    // degrees give a bend of 60, to the side opposite to the hip's turn.
    cr_set_rotate_rorder(model, arm.crd_no_jnt2, {normalize_angle(-arm.side * (kPi - knee)), 0, 0, 1}, kXYZ);
    cr_set_rotate_rorder(model, arm.crd_no_jnt3, {0, 0, 0, 1}, kXYZ);
}

// Five stiff parts from the base up along y to the target's distance, the middle one upright, in a bow that
// is as deep as their lengths of 10 allow.
void cr_Animation_expressions_YW2_pipe(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &pipe = record.YW2_pipe;
    const float half = norm3(cr_joint_in(model, pipe.crd_no_target, pipe.crd_no_base)) / 2;
    // The upright middle part takes 5 on either side of the half-way point. The two parts below it
    // therefore have to climb a, and to reach out sideways by b.
    const float a = half - 5;
    // The bow deepens as the ends come closer: 12.675 deep at a half distance of 19.5, and never
    // less than 11. Two parts of 10 span at most 20, so b is also held 1 below the reach: at 15
    // the formula gives 16.48, but the limit is 16.32.
    const float depth = 12.675f * 19.5f / half, most = std::sqrt(std::max(400 - a * a, 1.f)) - 1;
    const float b = depth <= 11 ? 11 : std::min(depth, most);
    // The two lower parts and the line to the middle part's lower end make a triangle with two
    // sides of 10. bend is the angle by which each part leaves that line, one to each side: the
    // first leans by atan(b / a) + bend, the second by atan(b / a) - bend.
    const float bend = safe_acosf(std::sqrt(a * a + b * b) / 20);
    const float first = normalize_angle(pipe.wise * (bend + std::atan(b / a)));
    const float second = normalize_angle(pipe.wise * (kPi / 2 - (bend + std::atan(a / b))));
    const float x1 = 10 * std::sin(first), y1 = 10 * std::cos(first), x3 = pipe.wise * b;
    // Each part is placed by its middle point, between the ends worked out above. The last two
    // mirror the first two about the half-way height, hence 2 * half minus their y. A lean to
    // positive x is a negative turn about z, so the signs change over in the mirror.
    const struct {
        float x, y, turn;
    } part[] = {{x1 / 2, y1 / 2, -first},
                {(x3 + x1) / 2, (a + y1) / 2, -second},
                {x3, half, 0},
                {(x3 + x1) / 2, 2 * half - (a + y1) / 2, second},
                {x1 / 2, 2 * half - y1 / 2, first}};
    for (size_t i = 0; i < std::size(part); i++) {
        cr_set_translate(model, pipe.crd_no_pipe[i], {part[i].x, part[i].y, 0, 1});
        cr_set_rotate_rorder(model, pipe.crd_no_pipe[i], {0, 0, normalize_angle(part[i].turn), 1}, kXYZ);
    }
}

// The dial's first 30 degrees turn the barrel by half a turn, the others push its parts out.
void cr_Animation_expressions_QU1_gat(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    static const DATA_LINEAR32_3 kBarrel[] = {{0, 0, 0, 0}, {0, -3.14159f, 0, 0.523599f}};
    // Each part has a range of its own: the first two are fully out at 60 degrees, the third at
    // 90. With the dial at 45 degrees the first stands at z 15.5 and the third at y 11.9917.
    static const DATA_LINEAR32_3 kSlide[3][2] = {
        {{0, 0, 11.5f, 0.523599f}, {0, 0, 19.5f, 1.0472f}},
        {{0, -5.8f, 7.04f, 0.523599f}, {0, -5.8f, 10.04f, 1.0472f}},
        {{0, 10.4917f, 0, 0.523599f}, {0, 16.4917f, 0, 1.5708f}},
    };
    const auto &gat = record.QU1_gat;
    const float dial = -cr_get_rotate(model, gat.crd_no_target).y;
    VECTOR barrel = cr_get_rotate(model, gat.crd_no_model[0]);
    // The barrel's x and z turns stay; look_up just supplies the y turn.
    barrel.y = look_up(kBarrel, dial).y;
    turn(model, gat.crd_no_model[0], barrel);
    for (int i = 0; i < 3; i++)
        cr_set_translate(model, gat.crd_no_model[1 + i], look_up(kSlide[i], dial));
}

// ---- wheels and tracks ----

void cr_Animation_expressions_BUQ_tire(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    const auto &tire = record.BUQ_tire;
    // The target's x turn is not an angle to show but the turn to add in this call. The wheels
    // hold the running sum in their own rotation, so they turn faster if this is called more
    // often, and start again if something resets those joints.
    const float speed = cr_get_rotate(model, tire.crd_no_target).x;
    for (int i = 0; i < 7; i++) {
        VECTOR rotate = cr_get_rotate(model, tire.crd_no_model[i]);
        rotate.x = normalize_angle(rotate.x + speed * (i < 3 ? 1 : 1.2f)); // the others are smaller
        turn(model, tire.crd_no_model[i], rotate);
    }
}

// One of several tracks shows at a time. The dial's place, in tens down, is a row of the table, whose tracks
// take turns; its turn counts the frames. Rows from 10 on go through the same at half the speed.
void cr_Animation_expressions_BUQ_caterpillar(_paxPx3MDL *model, const CR_EXPRESSION &record) {
    static const struct {
        uint8_t count, track[5];
    } kRows[10] = {{1, {3}},    {2, {3, 2}}, {2, {3, 1}}, {2, {4, 0}},          {1, {2}},
                   {2, {2, 1}}, {2, {2, 0}}, {1, {0}},    {5, {0, 1, 2, 3, 4}}, {3, {0, 1, 2}}};
    const auto &cat = record.BUQ_caterpillar;
    // Rounds to the nearest ten: y -26 gives row 3, and y -24 gives row 2. The clamp comes before
    // the conversion to int, so a dial far outside still names a row.
    const float place = std::floor(0.5f - cr_get_translate(model, cat.crd_no_target).y / 10);
    const int row = int(std::clamp(place, 0.f, 19.f)), frames = row < 10 ? 1 : 2;
    VECTOR count = cr_get_rotate(model, cat.crd_no_target);
    int at = int(std::max(count.x, 0.f));
    // Also catches a count left over from a longer row. In row 11, with two tracks and two frames
    // for each, counts 0 and 1 show the first track, 2 and 3 the second, and 4 starts again.
    if (at >= kRows[row % 10].count * frames)
        at = 0;
    // A model with fewer tracks than the table names shows its last one instead.
    const int shown = std::min<int>(kRows[row % 10].track[at / frames], cat.obj_num - 1);
    // The count is kept in the dial's x rotation from one call to the next, as a plain number and
    // not as an angle. It is stored after use, so that it says which frame comes next.
    count.x = float(at + 1);
    cr_set_rotate(model, cat.crd_no_target, count);

    // The texture follows the tire's x turn, which BUQ_tire adds up.
    const float run = cr_get_rotate(model, cat.crd_no_tire).x * cat.tex_offset;
    for (int i = 0; i < cat.obj_num; i++)
        if (i == shown) {
            cr_show_shape(model, cat.obj_no[i]);
            // The offset stays from 0 to below 1, also when driving backwards: -0.25 becomes 0.75.
            cr_set_offset_texture_s(model, cat.obj_no[i], run - std::floor(run));
        } else {
            cr_hide_shape(model, cat.obj_no[i]);
        }
}
