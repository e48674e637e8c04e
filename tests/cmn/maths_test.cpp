/*
 * Checks the vector, matrix, angle and coordinate functions against double-precision trigonometry
 * or results worked out by hand. Rotations are compared with turned, which knows nothing of
 * matrices, and expect_near judges the vectors. The coordinate tests fill a COORDPARAM, pass it to
 * an init function and read the matrices around paxCrdUpdate and paxCrdGetLw, because those calls
 * decide when a changed parameter or matrix takes effect.
 */
#include "prg/cmn/pax_crd.h"
#include <gtest/gtest.h>

constexpr float kPi = 3.14159274f;

// The tolerance is absolute near zero and grows with the expected value: 2e-6 for 0, about 2e-4
// for 100. w is compared too.
static void expect_near(const VECTOR &got, const VECTOR &want, const char *what) {
    for (int i = 0; i < 4; i++)
        EXPECT_NEAR(got[i], want[i], 2e-6 * (1 + std::fabs(want[i]))) << what << ", component " << i;
}

// A turn about each axis, applied to a point, as ordinary trigonometry has it.
static VECTOR turned(VECTOR p, char axis, float angle) {
    const double s = std::sin(double(angle)), c = std::cos(double(angle));
    // a and b follow each other cyclically: X turns y towards z, Y turns z towards x, Z turns x
    // towards y.
    const int a = axis == 'X' ? 1 : axis == 'Y' ? 2 : 0, b = (a + 1) % 3;
    // Both are read before the first write, since p[b] needs the old p[a].
    const double pa = p[a], pb = p[b];
    p[a] = float(pa * c - pb * s);
    p[b] = float(pa * s + pb * c);
    return p;
}

TEST(Maths, RotationOrders) {
    const char *const orders[] = {"X",  "XY",  "XYZ", "XZ", "XZY", "Y",  "YX", "YXZ",
                                  "YZ", "YZX", "Z",   "ZX", "ZXY", "ZY", "ZYX"};
    // The index into orders is the value of rotType, so the names must keep this sequence.
    for (int type = 0; type < 15; type++) {
        COORDPARAM param = {{10, 20, 30, 1}, {0.3f, -1.1f, 2.2f, 0}, {2, 3, 4, 1}};
        COORDINATE crd;
        paxCrdInit(nullptr, &crd, &param);
        crd.rotType = type;
        paxCrdUpdate(&crd);
        VECTOR want = {1 * 2, 2 * 3, 3 * 4, 1}, got;
        // Runs from the last letter to the first: for XYZ the scaled point is turned about Z, then
        // Y, then X. The translation follows after the turns.
        for (const char *axis = orders[type] + strlen(orders[type]); axis-- != orders[type];)
            want = turned(want, *axis, param.rotate[*axis - 'X']);
        sceVu0AddVector(want, want, {10, 20, 30, 0});
        sceVu0ApplyMatrix(got, crd.coord, {1, 2, 3, 1});
        expect_near(got, want, orders[type]);
    }
}

TEST(Maths, LibraryTurnsAfterTheMatrix) {
    MATRIX m;
    sceVu0UnitMatrix(m);
    m[3] = {5, 6, 7, 1};
    sceVu0RotMatrix(m, m, {0.5f, 1.5f, 2.5f, 0});
    VECTOR got;
    sceVu0ApplyMatrix(got, m, {1, 2, 3, 1});
    // The translation is turned as well: (1, 2, 3) is moved by (5, 6, 7) to (6, 8, 10) before the
    // first turn.
    expect_near(got, turned(turned(turned({6, 8, 10, 1}, 'Z', 2.5f), 'Y', 1.5f), 'X', 0.5f), "zyx");

    MATRIX back;
    sceVu0InversMatrix(back, m);
    sceVu0ApplyMatrix(got, back, got);
    expect_near(got, {1, 2, 3, 1}, "inverse");
}

TEST(Maths, WhatTheVectorUnitsDontKnow) {
    VECTOR v = {0, 0, 0, 1};
    sceVu0Normalize(v, v);
    expect_near(v, {0, 0, 0, 0}, "zero vector");
    // Instead of infinity or NaN, a division by zero or an overflow yields the largest float,
    // signed like the numerator.
    EXPECT_EQ(vu0Div(1, 0), FLT_MAX);
    EXPECT_EQ(vu0Div(-1, 0), -FLT_MAX);
    EXPECT_EQ(vu0Div(0, 0), FLT_MAX);
    EXPECT_EQ(vu0Div(1e30f, 1e-30f), FLT_MAX);
    EXPECT_EQ(paxVu0Sqrt(-4), 2);
}

TEST(Maths, Interpolation) {
    VECTOR v;
    // The factor weighs the first vector, 0.25 * 10 = 2.5; w is copied from it, not blended.
    sceVu0InterVectorXYZ(v, {10, 20, 30, 5}, {0, 0, 0, 9}, 0.25f);
    expect_near(v, {2.5f, 5, 7.5f, 5}, "a quarter of the first");
}

TEST(Coordinates, PartsOfTheCaller) {
    COORDINATE crd;
    paxCrdInit(nullptr, &crd, nullptr);
    crd.coord[0].x = 7;
    paxCrdUpdate(&crd);
    EXPECT_EQ(crd.coord[0].x, 7) << "without a block nothing is built";

    COORDPARAM param;
    paxCrdParamInit(&param);
    param.trans = {1, 2, 3, 1};
    param.scale = {2, 2, 2, 1};
    // The first flag stands for the rotation. With it off the axes aren't rebuilt, so every update
    // multiplies the scale in once more, while the translation is simply set.
    paxCrdInit2(nullptr, &crd, &param, 0, 1, 1);
    EXPECT_EQ(crd.coord[0].x, 2);
    paxCrdUpdate(&crd);
    EXPECT_EQ(crd.coord[0].x, 4) << "the scale is applied again";
    EXPECT_EQ(crd.coord[3].y, 2);

    // With rotation alone, the block's scale of 2 is ignored and a translation written into the
    // matrix stays.
    paxCrdInit2(nullptr, &crd, &param, 1, 0, 0);
    crd.coord[3] = {9, 9, 9, 1};
    param.rotate.z = kPi / 2;
    paxCrdUpdate(&crd);
    expect_near(crd.coord[0], {0, 1, 0, 0}, "x axis");
    expect_near(crd.coord[3], {9, 9, 9, 1}, "own translation");
}

TEST(Coordinates, World) {
    COORDPARAM param[3];
    COORDINATE crd[3];
    for (int i = 0; i < 3; i++) {
        paxCrdParamInit(&param[i]);
        param[i].trans = {1, 0, 0, 1};
        param[i].rotate.z = i == 0 ? kPi / 2 : 0;
        paxCrdInit(i ? &crd[i - 1] : nullptr, &crd[i], &param[i]);
    }
    MATRIX lw;
    // Two steps of 1 along x are turned to y by the root, then moved by its own 1 along x: (1, 2,
    // 0).
    paxCrdGetLw(&crd[2], &lw);
    expect_near(lw[3], {1, 2, 0, 1}, "chain");

    crd[1].coord[3].x = 5;
    crd[0].coord[3].x = 100;
    paxCrdGetLw(&crd[2], &lw);
    expect_near(lw[3], {1, 6, 0, 1}, "a write is seen below the root, not in it");
    // While this bit is set the root's stored world matrix is used, so a direct write to its coord
    // needs the bit cleared.
    crd[0].flg &= ~kCrdWorldValid;
    paxCrdGetLw(&crd[2], nullptr);
    expect_near(crd[2].workm[3], {100, 6, 0, 1}, "the root's write after its bit was cleared");
}

TEST(Maths, AxisRotation) {
    VECTOR out;
    // The axis needn't have unit length, and the w of the point, here 3, passes through.
    paxCrdAxisRot(out, {0, 0, 9, 1}, {1, 0, 5, 3}, kPi / 2);
    expect_near(out, {0, 1, 5, 3}, "about z");
    paxCrdAxisRot(out, {1, 1, 1, 0}, {1, 2, 4, 1}, 2 * kPi / 3);
    expect_near(out, {4, 1, 2, 1}, "a third of a turn about the diagonal");
    paxCrdAxisRot(out, {0, 2, 0, 0}, {0, 4, 0, 1}, 1);
    expect_near(out, {0, 4, 0, 1}, "a point on the axis");
}

TEST(Maths, ArcTangent) {
    for (int i = 0; i < 3600; i++) {
        // Steps of a tenth of a degree, taken at their middles, cover the full circle without
        // touching 0 or a full turn.
        const double angle = (i + 0.5) * kPi / 1800;
        EXPECT_NEAR(paxVu0Atan(float(std::sin(angle)), float(std::cos(angle))), angle, 1e-6);
    }
    EXPECT_NEAR(paxVu0Atan(0, 1), 0, 1e-6);
    EXPECT_FLOAT_EQ(paxVu0Atan(1, 0), kPi / 2);
    EXPECT_FLOAT_EQ(paxVu0Atan(0, -1), kPi);
    EXPECT_FLOAT_EQ(paxVu0Atan(-1, 0), 3 * kPi / 2);
    // Just below the x axis the angle is nearly a full turn, not a small negative number.
    EXPECT_GT(paxVu0Atan(-0.001f, 1), 6.28f);
    EXPECT_EQ(paxVu0Atan(0, 0), 0);
}

TEST(Maths, SmallOnes) {
    // The second number is the smallest n with 2^n >= num; 0 and 1 both give 0.
    const int cases[][2] = {{0, 0}, {1, 0}, {2, 1}, {3, 2}, {4, 2}, {5, 3}, {448, 9}, {512, 9}, {513, 10}};
    for (auto &[num, n] : cases)
        EXPECT_EQ(paxGet2N(num), n) << num;
    _paxCVECTOR c;
    // Fractions are cut off and the low eight bits kept, without clamping: 256 becomes 0 and -1
    // becomes 255.
    paxVu0FtoI_CVECTOR(&c, {128.9f, 256, -1, 255});
    EXPECT_EQ(c.r, 128);
    EXPECT_EQ(c.g, 0);
    EXPECT_EQ(c.b, 255);
    EXPECT_EQ(c.a, 255);
}
