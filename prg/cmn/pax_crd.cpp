/*
 * Builds a node's matrix from its parameters and multiplies such matrices down the parent chain
 * into world space. The flag and order setters end in paxCrdUpdate, which rebuilds `coord` and
 * drops kCrdWorldValid; paxCrdGetLw then goes from the root down and refreshes `workm`. Beside
 * this stand numeric helpers and a reader of the horizontal blank counter, which keeps one sample
 * between calls.
 */
#include "prg/cmn/pax_crd.h"
#include "console/clock.h"
#include <bit>

void paxCrdParamInit(COORDPARAM *param) {
    *param = {{0, 0, 0, 1}, {0, 0, 0, 0}, {1, 1, 1, 1}};
}

// With a `param`, flg stays 0 and rotation, translation and scale all come from it. Without one,
// paxCrdSetUser marks all three as the caller's, so paxCrdUpdate never reads the null pointer.
void paxCrdInit(COORDINATE *super, COORDINATE *crd, COORDPARAM *param) {
    crd->id = kCrdId;
    crd->flg = 0;
    crd->rotType = ROT_XYZ;
    crd->super = super;
    crd->param = param;
    if (!param)
        paxCrdSetUser(crd, 0, 0, 0);
    paxCrdUpdate(crd);
}

void paxCrdInit2(COORDINATE *super, COORDINATE *crd, COORDPARAM *param, int F_ROT, int F_TRN, int F_SCL) {
    crd->id = kCrdId;
    crd->flg = 0;
    crd->rotType = ROT_XYZ;
    crd->super = super;
    crd->param = param;
    paxCrdSetUser(crd, F_ROT, F_TRN, F_SCL);
}

void paxCrdSetUser(COORDINATE *crd, int F_ROT, int F_TRN, int F_SCL) {
    crd->flg &= ~(kCrdOwnRotation | kCrdOwnTranslation | kCrdNoScale);
    // The arguments say what comes from `param` and the bits say what doesn't: (1, 0, 0) sets
    // kCrdOwnTranslation and kCrdNoScale.
    crd->flg |= (F_ROT ? 0 : kCrdOwnRotation) | (F_TRN ? 0 : kCrdOwnTranslation) | (F_SCL ? 0 : kCrdNoScale);
    sceVu0UnitMatrix(crd->coord);
    paxCrdUpdate(crd);
}

// The axes of each rotation order, beginning with the one that turns first.
static const char *const kTurns[] = {
    [ROT_X] = "X", [ROT_XY] = "YX", [ROT_XYZ] = "ZYX", [ROT_XZ] = "ZX", [ROT_XZY] = "YZX",
    [ROT_Y] = "Y", [ROT_YX] = "XY", [ROT_YXZ] = "ZXY", [ROT_YZ] = "ZY", [ROT_YZX] = "XZY",
    [ROT_Z] = "Z", [ROT_ZX] = "XZ", [ROT_ZXY] = "YXZ", [ROT_ZY] = "YZ", [ROT_ZYX] = "XYZ",
};

static void build_rotation(MATRIX &to, const VECTOR &angles, int order) {
    sceVu0UnitMatrix(to);
    for (const char *axis = kTurns[order]; *axis; axis++) {
        // 'X', 'Y' and 'Z' become the indices 0, 1 and 2 of the angle vector.
        const float angle = angles[*axis - 'X'];
        if (angle == 0)
            continue;
        switch (*axis) {
        case 'X':
            sceVu0RotMatrixX(to, to, angle);
            break;
        case 'Y':
            sceVu0RotMatrixY(to, to, angle);
            break;
        case 'Z':
            sceVu0RotMatrixZ(to, to, angle);
            break;
        }
    }
}

void paxCrdUpdate(COORDINATE *crd) {
    MATRIX &m = crd->coord;
    if (!(crd->flg & kCrdOwnRotation)) {
        // build_rotation overwrites all four rows, so the caller's own translation is saved here
        // and put back after it.
        const VECTOR own = m[3];
        build_rotation(m, crd->param->rotate, crd->rotType);
        if (crd->flg & kCrdOwnTranslation)
            m[3] = own;
        else
            sceVu0CopyVectorXYZ(m[3], crd->param->trans);
    } else if (!(crd->flg & kCrdOwnTranslation)) {
        // This copies w too, so `trans.w` has to be 1, as paxCrdParamInit leaves it. The branch
        // above keeps the unit matrix's 1 instead.
        m[3] = crd->param->trans;
    }
    if (!(crd->flg & kCrdNoScale))
        paxVu0ScaleMatrix(m, m, crd->param->scale);
    crd->flg &= ~kCrdWorldValid;
}

static void set_order(COORDINATE *crd, int order) {
    crd->rotType = order;
    paxCrdUpdate(crd);
}
void paxCrdSet(COORDINATE *crd) {
    set_order(crd, ROT_XYZ);
}
void paxCrdSetXZY(COORDINATE *crd) {
    set_order(crd, ROT_XZY);
}
void paxCrdSetYXZ(COORDINATE *crd) {
    set_order(crd, ROT_YXZ);
}
void paxCrdSetZXY(COORDINATE *crd) {
    set_order(crd, ROT_ZXY);
}

// kCrdWorldValid saves work at a root alone. A node with a parent is multiplied again on each
// call, so it follows a moved ancestor without being told.
static void update_world(COORDINATE *crd) {
    if (crd->super) {
        update_world(crd->super);
        sceVu0MulMatrix(crd->workm, crd->super->workm, crd->coord);
    } else if (!(crd->flg & kCrdWorldValid)) {
        crd->workm = crd->coord;
    }
    crd->flg |= kCrdWorldValid;
}

void paxCrdGetLw(COORDINATE *crd, MATRIX *lw) {
    update_world(crd);
    if (lw)
        *lw = crd->workm;
}

void paxCrdAxisRot(VECTOR &out, const VECTOR &axis, const VECTOR &pos, float rz) {
    // The point is taken into a left-handed basis whose third axis is the one to turn about, and back.
    MATRIX basis, inverse;
    sceVu0Cross(basis[1], axis, pos);
    sceVu0Cross(basis[0], axis, basis[1]);
    sceVu0Normalize(basis[0], basis[0]);
    sceVu0Normalize(basis[1], basis[1]);
    sceVu0Normalize(basis[2], axis);
    basis[3] = {0, 0, 0, 1};
    sceVu0TransposeMatrix(inverse, basis);
    // The angle is negated because the basis is left-handed. For axis (0,0,1), pos (1,0,0) and a
    // quarter turn, pos is (-1,0,0) in the basis, turns to (0,1,0) there, and comes back as
    // (0,1,0).
    sceVu0RotMatrixZ(inverse, inverse, -rz);
    const float w = pos.w;
    sceVu0ApplyMatrix(out, inverse, pos);
    sceVu0ApplyMatrix(out, basis, out);
    out.w = w;
}

void paxVu0ScaleMatrix(MATRIX &to, const MATRIX &m, const VECTOR &scale) {
    const VECTOR by = scale;
    sceVu0ScaleVector(to[0], m[0], by.x);
    sceVu0ScaleVector(to[1], m[1], by.y);
    sceVu0ScaleVector(to[2], m[2], by.z);
}

float paxVu0Atan(float y, float x) {
    constexpr float kPi = 3.14159274f, kQuarter = 0.785398185f;
    constexpr float c[] = {0.999999344f,  -0.333298564f, 0.199465364f,  -0.139085338f,
                           0.0964200422f, -0.055909887f, 0.0218612291f, -0.00405405788f};
    const float base = x < 0 ? (y < 0 ? kPi : kPi / 2) : (y < 0 ? 4.71238899f : 0);
    const bool mirror = (x < 0) != (y < 0);
    const float a = std::fabs(y), b = std::fabs(x);
    if (a + b == 0)
        return 0;

    // This gives the angle of the smaller side over the larger, from a series for the arc tangent on [-1, 0].
    const float t = (a <= b ? a - b : b - a) / (a + b), t2 = t * t;
    float sum = c[7];
    for (int i = 6; i >= 0; i--)
        sum = sum * t2 + c[i];
    // q is the arc tangent of smaller over larger, 0 to pi/4. For y = 2, x = -1, base is pi/2 and
    // q is 0.464; a > b, but `mirror` is set too, so the result is base + q = 2.034.
    const float q = sum * t + kQuarter;
    return (a > b) != mirror ? base + kQuarter + (kQuarter - q) : base + q;
}

void paxVu0ItoF_CVECTOR(VECTOR &to, const _paxCVECTOR *c) {
    to = {float(c->r), float(c->g), float(c->b), float(c->a)};
}

void paxVu0FtoI_CVECTOR(_paxCVECTOR *to, const VECTOR &c) {
    alignas(16) int32_t i[4];
    _mm_store_si128(reinterpret_cast<__m128i *>(i), _mm_cvttps_epi32(vu0Load(c)));
    *to = {uint8_t(i[0]), uint8_t(i[1]), uint8_t(i[2]), uint8_t(i[3])};
}

// 640 gives 10, since 639 needs ten bits, and 512 gives 9. Values of 1 and below are caught before
// the cast could wrap them.
int paxGet2N(int num) {
    return num > 1 ? std::bit_width(static_cast<unsigned>(num - 1)) : 0;
}

static int hsyncSample;

void paxHSyncInit() {
    restart_hsync();
    hsyncSample = 0;
}

// The sample is renewed in every mode. With -1 the count is read before the restart, so the caller
// gets the old value.
int paxHSync(int mode) {
    const int count = static_cast<int>(hsync_count()), since = count - hsyncSample;
    hsyncSample = count;
    if (mode == -1)
        paxHSyncInit();
    return mode == 1 ? since : count;
}
