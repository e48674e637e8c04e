// The patterns of a unit's model: one for the legs and the whole body, and over it one for the arms.
//
// A pattern starts in the frame in which it is asked for, since weapons count on its timing. So that the pose
// doesn't snap, each joint takes a few frames to catch up with it.
#include "prg/gm/field/field.h"
#include "prg/gm/unit/unit_core.h"
#include <span>
#include <utility>

constexpr int kEaseFrames = 5, kLayerEaseFrames = 8;
constexpr int kMostJoints = 128; // that are eased

static int number(const _CTRL_WZ *wz, int pattern) {
    return pattern + wz->weapon_type * kWeaponSetPatterns;
}

static bool layer_plays(const _CTRL_WZ *wz) {
    const int status = wz->px3model->cr_pattern.status;
    return status == CR_UPPER_IN || status == CR_UPPER;
}

// The pose is about to change: it takes so many frames until it has caught up.
static void catch_up(_CTRL_WZ *wz, int frames) {
    wz->motion.ease = frames;
    wz->motion.changed = true;
}

// ---- the legs ----

void GmWzPlay(_CTRL_WZ *wz, int pattern, float rate) {
    cr_Animation_pattern_start_lower(wz->px3model, number(wz, pattern));
    cr_Animation_pattern_getflag_int4(wz->px3model, wz->ptn_flag);
    WZ_MOTION &motion = wz->motion;
    motion.legs = pattern;
    motion.rate = rate;
    motion.root = {};
    catch_up(wz, std::max(motion.ease, kEaseFrames));
}

static bool is_gait(int pattern) {
    return pattern == WZ_WALK || pattern == WZ_RUN || pattern == WZ_BACK;
}

void GmWzKeepPlaying(_CTRL_WZ *wz, int pattern) {
    WZ_MOTION &motion = wz->motion;
    if (pattern == motion.legs)
        return;
    if (!is_gait(pattern) || !is_gait(motion.legs))
        return GmWzPlay(wz, pattern);
    cr_Animation_pattern_switch_sync(wz->px3model, number(wz, pattern));
    motion.legs = pattern;
    catch_up(wz, std::max(motion.ease, kEaseFrames));
}

bool GmWzFlag(const _CTRL_WZ *wz, WZ_FLAG flag) {
    return wz->ptn_flag[flag / 32] >> flag % 32 & 1;
}

bool GmWzPatternEnded(const _CTRL_WZ *wz) {
    return wz->px3model->cr_pattern.regular.stat == CR_ENDED;
}

int GmWzPatternFrame(const _CTRL_WZ *wz) {
    return wz->px3model->cr_pattern.regular.iframe;
}

// Between two frames of the legs' motion.
static VECTOR root_way(_CTRL_WZ *wz, float from, float to) {
    const CR_PATTERN_HEAD &head = wz->px3model->cr_pattern.regular;
    VECTOR way;
    cr_Animation_get_root_prg_translate_difference(way, wz->px3model, 2 * head.actid, from,
                                                   std::min(to, head.mendframe));
    return GmLevel(way);
}

float GmWzMotionSpeed(_CTRL_WZ *wz) {
    const float frames = wz->px3model->cr_pattern.regular.mendframe;
    return std::max(GmLength(root_way(wz, 0, frames)) / frames, 0.5f);
}

VECTOR GmWzRootWay(const _CTRL_WZ *wz) {
    return GmTurn(wz->px3model->baseCoord.workm, wz->motion.root);
}

// ---- the arms ----

void GmWzRaiseLayer(_CTRL_WZ *wz, int pattern, int frames) {
    constexpr int kSoftly = 3; // the easing at both ends
    GmWzDropLayer(wz);
    cr_Animation_pattern_blend_nosync(wz->px3model, number(wz, pattern), float(frames), kSoftly,
                                      kLayerEaseFrames, kSoftly);
    if (!layer_plays(wz)) // the machine has no such move
        return;
    WZ_MOTION &motion = wz->motion;
    motion.layer = pattern;
    motion.layer_rest = wz->px3model->cr_pattern.blend.mendframe;
    motion.layer_rate = motion.layer_rest / float(frames);
    motion.layer_runs = false;
    catch_up(wz, std::min(motion.ease, frames));
}

void GmWzKickLayer(_CTRL_WZ *wz) {
    wz->motion.layer_runs = true;
}

void GmWzDropLayer(_CTRL_WZ *wz) {
    if (wz->motion.layer < 0)
        return;
    cr_Animation_pattern_end_upper(wz->px3model);
    wz->motion.layer = -1;
    catch_up(wz, wz->status & kWzArmsFree ? kLayerEaseFrames : kEaseFrames);
}

static float layer_frame(const _CTRL_WZ *wz) {
    const CR_PATTERN_HEAD &head = wz->px3model->cr_pattern.blend;
    return float(head.iframe) + head.subframe;
}

static void advance(_CTRL_WZ *wz) {
    WZ_MOTION &motion = wz->motion;
    if (wz->act.stop > 0) {
        wz->act.stop--;
        motion.root = {};
        return;
    }
    const float legs = wz->px3model->cr_pattern.regular.mframe, arms = layer_frame(wz);
    // A hair more than what is left, or rounding could keep it short of the second motion for ever.
    const float to_rest = motion.layer_rest - arms + 0.001f;
    const float arms_rate =
        arms < motion.layer_rest ? std::min(motion.layer_rate, to_rest) : motion.layer_runs;
    motion.root = root_way(wz, legs, legs + motion.rate);
    cr_Animation_pattern_update_halves(wz->px3model, motion.rate, arms_rate);
    cr_Animation_pattern_getflag_int4(wz->px3model, wz->ptn_flag);
    // A loop starts again at its very beginning. What it has overshot is made up for, or the feet would slip.
    CR_PATTERN_HEAD &head = wz->px3model->cr_pattern.regular;
    if (is_gait(motion.legs) && head.mframe < legs)
        head.mframe = head.subframe = std::max(legs + motion.rate - head.mendframe, 0.f);
    if (layer_frame(wz) < arms) // its loop has turned
        motion.layer_runs = false;
    if (!layer_plays(wz))
        motion.layer = -1;
}

// ---- the pose ----

// The joints have been set from the pattern. They follow its motion in full, and only how far they were from
// it when it changed is made up for by and by. If they lagged behind the motion, too, they would snap at the
// end.
static void ease(_CTRL_WZ *wz, std::span<const COORDPARAM> before, float part) {
    static COORDPARAM lags[kWzSlots][kMostJoints];
    const bool changed = std::exchange(wz->motion.changed, false);
    for (size_t joint = 0; joint < before.size(); joint++) {
        COORDPARAM &now = wz->px3model->pJointPrm[joint], &lag = lags[wz->workno][joint];
        if (changed) {
            const COORDPARAM &was = before[joint];
            lag.trans = was.trans - now.trans;
            for (int axis = 0; axis < 3; axis++)
                lag.rotate[axis] = GmTurnTo(now.rotate[axis], was.rotate[axis]);
        }
        lag.trans = lag.trans * (1 - part);
        lag.rotate = lag.rotate * (1 - part);
        now.trans = now.trans + lag.trans;
        now.rotate = now.rotate + lag.rotate;
        paxCrdUpdate(&wz->px3model->pJointCrd[joint]);
    }
}

// Returns the way along which the body aims. The waist turns to the target at a pace that can be followed,
// and always by the front: to one at its back it turns as the machine does, and once it is far round, it
// stays on that side.
static VECTOR turn_waist(_CTRL_WZ *wz, const VECTOR &way) {
    constexpr float kBehind = 135 * kOneDegree, kRate = 30 * kOneDegree;
    constexpr float kLevel = 0.5f; // right overhead there is no direction
    const float legs = GmWzHeading(wz) + wz->motion.twist, to = GmTurnTo(legs, GmHeading(way));
    float &waist = wz->motion.waist;
    const float side = std::fabs(waist) > kHalfTurn / 2 ? waist : GmTurnTo(GmWzHeading(wz), GmHeading(way));
    const float wanted = std::fabs(to) > kBehind ? std::copysign(kBehind, side) : to;
    waist += std::clamp(wanted - waist, -kRate, kRate);
    const VECTOR ahead = GmFacing(legs + waist) * std::max(GmLengthXZ(way), kLevel * std::fabs(way.y));
    return {ahead.x, way.y, ahead.z, 0};
}

void GmWzPose(_CTRL_WZ *wz) {
    _paxPx3MDL *const model = wz->px3model;
    const VECTOR &at = wz->wzparam.trans;
    paxCrdUpdate(&wz->wzcoord);
    const float base = kHalfTurn + wz->motion.twist; // models face -z
    const float turned = GmTurnTo(model->baseParam.rotate.y, base);
    model->baseParam.rotate.y = base;
    paxCrdUpdate(&model->baseCoord);

    const bool on_ground = (wz->grav.flg & (kGravStands | kGravOnObject | kGravOnMachine)) == kGravStands;
    cr_Animation_set_ground_direction(model, on_ground ? giGetGroundNormal(at.x, at.z) : VECTOR{0, -1, 0, 0});
    // The body aims along a line from its own middle, so that a target at arm's length doesn't bend it.
    const VECTOR way = (wz->bns.flag & kLockedOn ? wz->bns.pos : wz->mainsight_worldpos) - GmWzCentre(wz);
    const VECTOR aim = GmWzCentre(wz) + turn_waist(wz, GmUnit(way) * std::max(GmLength(way), 1000.f));
    cr_Animation_set_shoot_target_position(model, aim);
    cr_Animation_set_headOn_target_position(model, aim);

    if (wz->motion.ease > 1 && wz->act.stop == 0) {
        COORDPARAM before[kMostJoints];
        const size_t joints = size_t(std::min(model->nJoint, kMostJoints));
        std::copy_n(model->pJointPrm, joints, before);
        // The legs turn under the body, and don't take it along. The joint below WZJ_AIM is half of the
        // waist, or in a VEQ all of it.
        before[model->pJointCrd[WZJ_AIM].super - model->pJointCrd].rotate.y -= turned;
        advance(wz);
        ease(wz, {before, joints}, 1.f / float(wz->motion.ease--));
    } else {
        advance(wz);
    }
    paxCrdGetLw(&model->baseCoord, nullptr);
    GmWzPlaceParts(wz);
}

// ---- files ----

void GmWzUseMotionFiles(_CTRL_WZ *wz, COORDINATE *parent, uint32_t cra_addr, uint32_t ptn_addr) {
    _paxPx3MDL *const model = wz->px3model;
    paxPx3Bind(parent, model);
    model->baseParam.rotate.y = 0;
    paxCrdUpdate(&model->baseCoord);
    cr_Animation_clean_instance(model);
    cr_Animation_initialize(cra_addr);
    model->cr_animation.ptr_motion_data = reinterpret_cast<const CR_MOTION_HEADER *>(uintptr_t{cra_addr});
    model->cr_pattern.ptr_pattern = reinterpret_cast<const int32_t *>(uintptr_t{ptn_addr});
    cr_Animation_pattern_initialize_instance(model);
}

void GmWzStartMotion(_CTRL_WZ *wz) {
    GmWzUseMotionFiles(wz, &wz->wzcoord, wz->cra_addr, wz->ptn_addr);
    wz->motion = {};
    wz->motion.layer = -1;
    GmWzPlay(wz, WZ_STAND);
}
