// The arithmetic that bullets and effects share: directions and angles, curves through points, and two
// textured shapes. Angles are radians; x is the pitch, positive upwards (towards -y), and y the yaw.
#pragma once
#include "prg/cmn/pax_pri.h"
#include "prg/gm/effect_file.h"
#include <numbers>

constexpr float kMkPi = std::numbers::pi_v<float>, kMkRadians = kMkPi / 180;

// An angle that has been stepped past half a turn, back within it.
constexpr float mkWrapAngle(float angle) {
    return angle > kMkPi ? angle - 2 * kMkPi : angle < -kMkPi ? angle + 2 * kMkPi : angle;
}

float mkGetDistanceXZ(const VECTOR &from, const VECTOR &at);
float mkGetDistance(const VECTOR &from, const VECTOR &at);
float mkCalcAngleXY(const VECTOR &from, const VECTOR &at);

// From angles to a direction of length 1, and back.
void mkCalcAng2VecYXZ(VECTOR &vec, const VECTOR &ang);
void mkCalcVec2Ang(VECTOR &ang, const VECTOR &vec);
void mkCalcMat2AngYXZ(VECTOR &ang, const MATRIX &m);

void mkSetRandamFVector(VECTOR &dst, const _MKRANDFVECTOR *param);

// Where the camera looks, at length 1; mkEtcMain brings it up to date once a frame.
extern VECTOR gmkCamDir;
void mkEtcMain();
// 0 when the target is behind a camera at `cpos`.
int mkCheckCamArea(const VECTOR &cpos, const VECTOR &target);

// ---- splines ----

constexpr int kMkSplinePoints = 1024, kMkSplineBase = 64; // the most on a curve, and to lead it through

// A curve with room of its own: `nbase` points that it is led through, and `pos_buf` for kMkSplinePoints.
struct _MK_SPLINE {
    int nbase, ndiv; // `ndiv` is how many points are wanted
    VECTOR *pos_base, *pos_buf;
    int ntotal; // how many there are
};
// -1 without memory, or when either number is below 3. Releasing empty ones does nothing.
int mkCreateSpline(_MK_SPLINE *spline);
int mkReleaseSpline(_MK_SPLINE *spline);

// A smooth curve through `count` points, some of which may coincide. It has the same number of points between
// each two, and from `lagstep` to `lagstep + count - 1` in all. Gives that number, or -1 unless count >= 3
// and lagstep >= 3 * count.
int mkCalcSpline(const VECTOR *points, VECTOR *buffer, int count, int lagstep);

// ---- shapes, around the z axis ----

// These give -1 for fewer than three vertices to a ring, no ring, or a negative radius.
int mkCalcCircle(int ver_num, float r, VECTOR *res);
int mkCalcHalfSphere(int ver_num, float r, float h, int ring_num, VECTOR *res); // a pole, and the rings
int mkCalcSphere(int ver_num, float r, float h, int ring_num, VECTOR *res);     // then the other pole
int mkCalcPipe(int ver_num, float rt, float rb, float h, VECTOR *res);

// The cap round a pole as a fan, whose `ver_num` is a ring's and two more, and the band behind ring
// `ofs_ring` as a closed strip of 2 * ver_num + 2. A sphere's lower cap is the mirror of its upper one.
int mkSetVerFanTop_HalfSphere(VECTOR *dst, const VECTOR *src, int ver_num);
int mkSetVerFanBtm_Sphere(VECTOR *dst, const VECTOR *src, int ver_num);
int mkSetVerStrip_HalfSphere(VECTOR *dst, const VECTOR *src, int ver_num, int ofs_ring);
int mkSetVerStrip_Pipe(VECTOR *dst, const VECTOR *src, int ver_num);
constexpr auto mkSetVerFanTop_Sphere = mkSetVerFanTop_HalfSphere;
constexpr auto mkSetVerStrip_Sphere = mkSetVerStrip_HalfSphere;

// How a picture lies on a cone, as s and t: for its tip and round its foot, and from that for each triangle
// of the fan. -1 for fewer than three vertices.
int mkCalcTexPos_Cone(int ver_num, VECTOR *dst, float ttop, float tbtm);
int mkSetTexPos_Cone(int ver_num, VECTOR *dst, const VECTOR *src);

struct _MK_SPHERE {
    int ver_num;
    float r, h;
    int ring_num;
    VECTOR *ver = nullptr;
};
using _MK_HALFSPHERE = _MK_SPHERE;
struct _MK_SPHERE_SYS {
    _paxPriGT3 *top, *btm; // ver_num each; half a sphere has no `btm`
    _paxPriGT4 *center;    // ver_num * (ring_num - 1)
    _MK_SPHERE dat;
};
struct _MK_PIPE {
    int ver_num;
    float rtop, rbtm, h;
    VECTOR *ver = nullptr;
    VECTOR ctop, cbtm;
};
struct _MK_PIPE_SYS {
    _paxPriGT4 *prim; // ver_num
    _MK_PIPE dat;
};

// Null without memory. A copy has primitives of its own and shares the vertices. Releasing null does nothing.
int mkCreateSphere(_MK_SPHERE *wrk, int ver_num, float r, float h, int ring_num);
_MK_SPHERE_SYS *mkCreatePrimSphereGT(const _MK_SPHERE *dat, const char *fn_bmp); // of two rings or more,
_MK_SPHERE_SYS *mkCreatePrimHalfSphereGT(const _MK_HALFSPHERE *dat, const char *fn_bmp); // as this
_MK_SPHERE_SYS *mkCreatePrimSphereGT_Copy(const _MK_SPHERE_SYS *src);
void mkReleasePrimSphereGT(_MK_SPHERE_SYS *sys);
void mkReleasePrimSphereGT_Copy(_MK_SPHERE_SYS *sys);
_MK_PIPE_SYS *mkCreatePrimPipeGT(const _MK_PIPE *dat, const char *fn_bmp);
_MK_PIPE_SYS *mkCreatePrimPipeGT_Copy(const _MK_PIPE_SYS *src);
void mkReleasePrimPipeGT(_MK_PIPE_SYS *sys);
void mkReleasePrimPipeGT_Copy(_MK_PIPE_SYS *sys);

// ---- quads ----

// The flags of a blended packet in the world, and of one on the screen.
constexpr uint32_t kMkPri2D = kPriDrawn | kPriBlend | kPriBothFaces, kMkPri3D = kMkPri2D | kPri3D;

// A texture on a quad: all of it but a rim of one per cent, which the filter would mix with the other side.
template <class QUAD> void mkSetTexture(QUAD &quad, uint64_t tex0, uint64_t abr) {
    quad.tex = tex0;
    quad.abr = abr;
    quad.s0 = quad.t0 = quad.t1 = quad.s2 = .01f;
    quad.s1 = quad.t2 = quad.s3 = quad.t3 = .99f;
}
// A flat quad over the whole screen, still without a colour; null without memory.
_paxPriG4 *mkCreateScreenQuad(uint64_t abr);
// From floats, each held to 0 to 255.
_paxCVECTOR mkColour(const VECTOR &col);

template <class QUAD> void mkSetColour(QUAD &quad, const VECTOR &col) {
    quad.c0 = quad.c1 = quad.c2 = quad.c3 = mkColour(col);
}
// A rectangle around the origin of the x-y plane.
template <class QUAD> void mkSetCorners(QUAD &quad, float half_width, float half_height) {
    quad.v0 = {-half_width, -half_height, 0, 1};
    quad.v1 = {half_width, -half_height, 0, 1};
    quad.v2 = {-half_width, half_height, 0, 1};
    quad.v3 = {half_width, half_height, 0, 1};
}

// ---- timed changes ----

// Make the changes that are due in this frame. `ofsenum` says at which byte of `str` each member lies.
void mkChangeStructParam(void *str, const _MKCHDAT *dat, const int *ofsenum, int frame);
extern const std::array<int, CH_COORDPARAM_MEMBERS> mkStructOfs_COORDPARAM;
extern const std::array<int, CH_GROUP_MEMBERS> mkStructOfs_MKPTCLGRP01;
