// The controllers that run after an action's curves: their types, and the list.
#include "prg/ima/cr_core.h"
#include <algorithm>
#include <iterator>

namespace {

// Runs the controllers that an action stores as a list of records, and checks such records against
// a model. One table, indexed by the record's type, says how large a record is, where its joint
// numbers lie and which function carries it out. Both transact functions walk the list and go
// through run, which picks the function; the blending one first works out a weight from the two
// actions. When a motion file is loaded and checked, the same table answers for the size and the
// joints through cr_expression_size and cr_expression_fits.
struct Type {
    size_t size; // of the record
    struct {
        // `at` counts from the record's type field, and a count of 0 leaves the range unused.
        uint8_t at, count;
    } joints[2]; // 16-bit numbers from this byte on
    CR_EXPRESSION_RUN *run;
    CR_EXPRESSION_WEIGHTED *weighted = nullptr; // used in place of the plain function, if there is one
    bool always = false;                        // even when the record is switched off
};

void root(_paxPx3MDL *model, const CR_EXPRESSION &) {
    cr_Animation_set_params_root_prg(model);
}

using E = CR_EXPRESSION;

// The index is the record's type, so each row has to stay at its constant. {2, 5} means five joint
// numbers, in bytes 2 to 11. A size taken with offsetof belongs to a shorter record, which ends
// before the named member. An empty row has size 0 and runs nothing.
const Type kTypes[] = {
    [CR_EXP_LOCK_SCALE] = {sizeof(E::LOCK), {{2, 1}}, cr_Animation_LockScale},
    [CR_EXP_LOCK_ROTATE] = {sizeof(E::LOCK), {{2, 1}}, cr_Animation_LockRotate},
    [CR_EXP_LOCK_TRANSLATE] = {sizeof(E::LOCK), {{2, 1}}, cr_Animation_LockTranslate},
    [CR_EXP_CNS_SCALE] = {sizeof(E::CNS), {{2, 2}}, cr_Animation_CnsScale},
    [CR_EXP_CNS_ROTATE] = {sizeof(E::CNS), {{2, 2}}, cr_Animation_CnsRotate},
    [CR_EXP_CNS_TRANSLATE] = {sizeof(E::CNS), {{2, 2}}, nullptr, cr_Animation_CnsTranslate},
    [CR_EXP_SKELETON] = {offsetof(E, SIK.crd_no_w), {{2, 5}}, cr_Animation_skeleton},
    [CR_EXP_SKELETON_VARIABLE] = {sizeof(E::SIK), {{2, 5}, {24, 1}}, cr_Animation_skeleton_variable},
    [CR_EXP_AIM] = {offsetof(E, AIM.limit), {{4, 2}}, cr_Animation_AimConstraints, nullptr, true},
    [9] = {},
    [10] = {},
    [CR_EXP_ROOT] = {2, {}, root},
    [CR_EXP_WZ_HEADON] = {sizeof(E::LOCKON), {{2, 1}, {48, 2}}, nullptr, cr_Animation_expressions_WZ_HEADON},
    [CR_EXP_WZ_SHOOT] = {sizeof(E::LOCKON), {{2, 1}, {48, 2}}, nullptr, cr_Animation_expressions_WZ_SHOOT},
    [CR_EXP_WZ_STEP] = {sizeof(E::WZ_STEP), {{2, 4}}, nullptr, cr_Animation_expressions_WZ_STEP},
    [15] = {},
    [16] = {},
    [CR_EXP_WZ_ARM01] = {sizeof(E::WZ_ARM01), {{2, 4}}, cr_Animation_expressions_WZ_ARM01},
    [CR_EXP_WZ_SHOULDER] = {sizeof(E::WZ_SHOULDER), {{2, 4}}, cr_Animation_expressions_WZ_SHOULDER},
    [CR_EXP_YW2_PIPE] = {sizeof(E::YW2_pipe), {{2, 7}}, cr_Animation_expressions_YW2_pipe},
    [CR_EXP_WUF_CLAW] = {sizeof(E::WUF_claw), {{2, 4}}, cr_Animation_expressions_WUF_claw},
    [CR_EXP_WUF_ARM] = {sizeof(E::WUF_arm), {{2, 6}}, cr_Animation_expressions_WUF_arm},
    [CR_EXP_WUF_LEG] = {sizeof(E::WUF_leg), {{2, 6}}, cr_Animation_expressions_WUF_leg},
    [CR_EXP_WUF_EYE] = {sizeof(E::WUF_eye), {{2, 2}}, cr_Animation_expressions_WUF_eye},
    [CR_EXP_BUQ_TIRE] = {sizeof(E::BUQ_tire), {{2, 8}}, cr_Animation_expressions_BUQ_tire},
    [CR_EXP_BUQ_CATERPILLAR] = {sizeof(E::BUQ_caterpillar),
                                {{22, 2}},
                                cr_Animation_expressions_BUQ_caterpillar},
    [CR_EXP_BUQ_STEP] = {sizeof(E::BUQ_STEP), {{2, 1}}, nullptr, cr_Animation_expressions_BUQ_STEP},
    [CR_EXP_FIK_CLAW] = {sizeof(E::FIK_claw), {{2, 6}}, cr_Animation_expressions_FIK_claw},
    [CR_EXP_FIK_ARM] = {sizeof(E::FIK_arm), {{2, 7}}, cr_Animation_expressions_FIK_arm},
    [CR_EXP_FIK_EYE] = {sizeof(E::FIK_eye), {{2, 2}}, cr_Animation_expressions_FIK_eye},
    [CR_EXP_KUX_EYE] = {offsetof(E, AIM.limit), {{4, 1}}, nullptr, cr_Animation_expressions_KUX_eye},
    [CR_EXP_SKELETON_SIMILAR] = {sizeof(E::SIK), {{2, 5}, {24, 1}}, cr_Animation_skeleton_similar},
    [CR_EXP_QOV_CLAW] = {sizeof(E::QOV_claw), {{2, 7}}, cr_Animation_expressions_QOV_claw},
    [CR_EXP_QOV_ARM] = {sizeof(E::QOV_arm), {{2, 5}, {24, 6}}, cr_Animation_expressions_QOV_arm},
    [CR_EXP_QOV_EYE] = {sizeof(E::QOV_eye), {{2, 2}}, cr_Animation_expressions_QOV_eye},
    [CR_EXP_WZ_WAIST] = {sizeof(E::LOCKON), {{2, 1}, {48, 2}}, nullptr, cr_Animation_expressions_WZ_WAIST},
    [CR_EXP_HEB_SHOULDER] =
        {sizeof(E::HEB_shoulder), {{2, 4}}, cr_Animation_expressions_HEB_shoulder, nullptr, true},
    [CR_EXP_HEB_EYE] = {sizeof(E::HEB_eye), {{2, 2}}, cr_Animation_expressions_HEB_eye},
    [CR_EXP_QU1_GAT] = {sizeof(E::QU1_gat), {{2, 5}}, cr_Animation_expressions_QU1_gat},
    [CR_EXP_DWI_CLAW] = {sizeof(E::DWI_claw), {{2, 5}}, cr_Animation_expressions_DWI_claw},
    [CR_EXP_DWI_ARM] = {sizeof(E::DWI_arm), {{2, 11}}, cr_Animation_expressions_DWI_arm},
    [CR_EXP_DWI_LEG] = {sizeof(E::DWI_leg), {{2, 8}}, cr_Animation_expressions_DWI_leg},
    [CR_EXP_DWI_EYE] = {sizeof(E::DWI_eye), {{2, 2}}, cr_Animation_expressions_DWI_eye},
    [CR_EXP_AIM_LIMITED] = {sizeof(E::AIM), {{4, 2}}, cr_Animation_AimConstraints_limited, nullptr, true},
};
// The range tests on a record's type use CR_EXP_TYPES, so the table has to be exactly that long.
static_assert(std::size(kTypes) == CR_EXP_TYPES);

// Returns a controller's weight while two actions are mixed. It comes and goes with the action that has it.
float blending_weight(const E &record0, const E *record1, float ratio) {
    // At a ratio of 0.25, a controller that is on only in the second action gets 0.25, one that is
    // on only in the first gets 0.75, and one that is on in both stays at 1. A null record1 counts
    // as off.
    if (record1 && record1->valid)
        return record0.valid ? 1 : ratio;
    return record0.valid ? 1 - ratio : 0;
}

void run(_paxPx3MDL *model, const E &record, float weight) {
    if (record.type >= CR_EXP_TYPES)
        return;
    const Type &type = kTypes[record.type];
    // A weighted function is called even at weight 0. A plain one never sees the weight, so in a
    // mix it works in full whenever the first action's record is on.
    if (type.weighted)
        type.weighted(model, record, weight);
    else if (type.run && (record.valid || type.always))
        type.run(model, record);
}

} // namespace

void cr_Animation_transact_expressions(_paxPx3MDL *model, const CR_ACTION &action) {
    for (int i = 0; i < action.num_exp; i++) {
        const E &record = cr_expression(action, i);
        run(model, record, record.valid ? 1 : 0);
    }
}

void cr_Animation_transact_expressions_blend(_paxPx3MDL *model, const CR_ACTION &action0,
                                             const CR_ACTION &action1, float ratio) {
    // Records are paired by their place in the list, not by type. The second action only says
    // whether its record is on; the numbers come from the first, and records past the first one's
    // count don't run.
    for (int i = 0; i < action0.num_exp; i++) {
        const E &record = cr_expression(action0, i);
        run(model, record,
            blending_weight(record, i < action1.num_exp ? &cr_expression(action1, i) : nullptr, ratio));
    }
}

static void get_limit(CR_LIMIT &limit, const CR_ACTION &action, int type) {
    // The limit stays cleared when the action has no such record. Otherwise the first record of
    // the type counts, switched on or not.
    limit = {};
    for (int i = 0; i < action.num_exp; i++)
        if (cr_expression(action, i).type == type) {
            // Both types that are asked for keep a LOCKON record, so this is the member to read.
            limit = cr_expression(action, i).LOCKON.limit;
            return;
        }
}
void cr_Animation_expressions_get_limit_headOn(CR_LIMIT &limit, const CR_ACTION &action) {
    get_limit(limit, action, CR_EXP_WZ_HEADON);
}
void cr_Animation_expressions_get_limit_shoot(CR_LIMIT &limit, const CR_ACTION &action) {
    get_limit(limit, action, CR_EXP_WZ_SHOOT);
}

// An unknown type gets 0, which lets cr_Animation_initialize accept a record that run will pass
// over. The type must not be negative.
int cr_expression_size(int type) {
    return type < CR_EXP_TYPES ? int(kTypes[type].size) : 0;
}

bool cr_expression_fits(const _paxPx3MDL *model, const E &record) {
    if (record.type >= CR_EXP_TYPES)
        return true;
    const auto joint = [&](int16_t no) { return no >= 0 && no < model->nJoint; };
    for (const auto &[at, count] : kTypes[record.type].joints) {
        const auto *no = reinterpret_cast<const int16_t *>(&record.type + at);
        if (!std::all_of(no, no + count, joint))
            return false;
    }
    // The base joint may be absent, so it can't be listed in the table, where each number has to
    // be a real joint.
    if (record.type == CR_EXP_AIM || record.type == CR_EXP_AIM_LIMITED)
        return record.AIM.crd_no_base == kNoJoint || joint(record.AIM.crd_no_base);
    if (record.type == CR_EXP_BUQ_CATERPILLAR) {
        const auto &track = record.BUQ_caterpillar;
        // This type also names objects, 1 to 9 of them. obj_num is tested first because it is the
        // length of the list read next.
        return track.obj_num > 0 && track.obj_num <= 9 &&
               std::all_of(track.obj_no, track.obj_no + track.obj_num,
                           [&](int16_t no) { return no >= 0 && no < model->nObj; });
    }
    return true;
}
