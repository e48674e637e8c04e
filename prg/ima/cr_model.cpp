// The joints and objects of a model, as animation moves them.
#include "prg/ima/cr_core.h"

// Animation names the axis that turns first at the front of an order; the coordinate hierarchy names it at
// the end.
static constexpr int rorder_pax[] = {
    [kXYZ] = ROT_ZYX, [kYZX] = ROT_XZY, [kZXY] = ROT_YXZ,  [kXZY] = ROT_YZX,
    [kYXZ] = ROT_ZXY, [kZYX] = ROT_XYZ, [kAUTO] = ROT_ZYX, [kLAST_RORDER] = ROT_ZYX,
};

void cr_set_translate(_paxPx3MDL *model, int joint, const VECTOR &translate) {
    paxPx3ModelSetTranslate(model, joint, &translate);
    paxCrdUpdate(&model->pJointCrd[joint]);
}

void cr_set_rotate_rorder(_paxPx3MDL *model, int joint, const VECTOR &rotate, int rorder) {
    // rorder is an index into the table above and must not go beyond kLAST_RORDER, which
    // cr_Animation_initialize checks for motion files.
    paxPx3ModelSetRotate(model, joint, &rotate, rorder_pax[rorder]);
    paxCrdUpdate(&model->pJointCrd[joint]);
}

void cr_set_matrix(_paxPx3MDL *model, int joint, const MATRIX &matrix) {
    model->pJointCrd[joint].coord = matrix;
    paxCrdUpdate(&model->pJointCrd[joint]);
}

void cr_set_rotate(_paxPx3MDL *model, int joint, const VECTOR &rotate) {
    paxPx3ModelSetRotate(model, joint, &rotate, rorder_pax[kXZY]);
}

void cr_set_scale(_paxPx3MDL *model, int joint, const VECTOR &scale) {
    model->pJointPrm[joint].scale = scale;
}

int cr_get_parent_crd_no(const _paxPx3MDL *model, int joint) {
    const COORDINATE *super = model->pJointCrd[joint].super;
    // A joint's number is its distance from the start of the array. One that hangs directly from
    // the base coordinate has no parent joint and gives -1.
    return super == &model->baseCoord ? -1 : int(super - model->pJointCrd);
}

void cr_show_shape(_paxPx3MDL *model, int object) {
    model->pObj[object].flg |= kPx3Shown;
}
void cr_hide_shape(_paxPx3MDL *model, int object) {
    model->pObj[object].flg &= ~kPx3Shown;
}

void cr_mdl_initialize(_paxPx3MDL *model) {
    paxPx3ModelInitMotion(model);
    for (int i = 0; i < model->nJoint; i++) {
        // Writing the same translation back through the setter also updates the joint's
        // coordinate.
        cr_set_translate(model, i, cr_get_translate(model, i));
        model->pJointPrm[i].rotate = {0, 0, 0, 1};
    }
}

VECTOR cr_world_in(_paxPx3MDL *model, const VECTOR &point, int from) {
    MATRIX inverse;
    // A negative `from` means the model's base, whose world matrix has to be brought up to date
    // before workm is inverted.
    if (from < 0)
        paxCrdGetLw(&model->baseCoord, nullptr);
    sceVu0InversMatrix(inverse, from < 0 ? model->baseCoord.workm : cr_get_matrix_LW(model, from));
    VECTOR seen;
    // Seen from an unturned frame at x = 10, a world point at x = 12 comes out at x = 2. The
    // point's w has to be 1 for the shift to count.
    sceVu0ApplyMatrix(seen, inverse, point);
    return seen;
}

VECTOR cr_joint_in(_paxPx3MDL *model, int joint, int from) {
    // Row 3 of a joint's world matrix is its position.
    return cr_world_in(model, cr_get_matrix_LW(model, joint)[3], from);
}
