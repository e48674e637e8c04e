// Circles, spheres and pipes: their vertices, and textured primitives over them.
#include "prg/cmn/pax_tex.h"
#include "prg/gm/effect/gmkkinds.h"

void mkSetTexture(_paxPriGT4 &quad, uint64_t tex0, uint64_t abr) {
    quad.tex = tex0;
    quad.abr = abr;
    quad.s0 = quad.t0 = quad.t1 = quad.s2 = .01f;
    quad.s1 = quad.t2 = quad.s3 = quad.t3 = .99f;
}

_paxCVECTOR mkColour(const VECTOR &col) {
    const auto byte = [](float c) { return uint8_t(c > 0 ? std::min(c, 255.f) : 0); };
    return {byte(col.x), byte(col.y), byte(col.z), byte(col.w)};
}

_paxPriG4 *mkCreateScreenQuad(uint64_t abr) {
    _paxPriG4 *const quad = _paxPriCreateG4(1, kMkPri2D);
    if (quad) {
        mkSetCorners(*quad, 256, 224);
        quad->abr = abr;
    }
    return quad;
}

// ---- vertices ----

int mkCalcCircle(int ver_num, float r, VECTOR *res) {
    if (ver_num < 3 || r < 0)
        return -1;
    for (int j = 0; j < ver_num; j++) {
        const float angle = 2 * kMkPi * float(j) / float(ver_num);
        res[j] = {-r * std::sin(angle), r * std::cos(angle), 0, 1};
    }
    return 0;
}

int mkCalcSphere(int ver_num, float r, float h, int ring_num, VECTOR *res) {
    if (ver_num < 3 || r < 0 || ring_num <= 0)
        return -1;
    const float step = kMkPi / float(ring_num + 1);
    *res++ = {0, 0, h, 1};
    for (int k = 1; k <= ring_num; k++, res += ver_num) {
        mkCalcCircle(ver_num, r * std::sin(step * float(k)), res);
        for (VECTOR &vertex : std::span(res, ver_num))
            vertex.z = h * std::cos(step * float(k));
    }
    *res = {0, 0, -h, 1};
    return 0;
}

int mkCalcPipe(int ver_num, float rt, float rb, float h, VECTOR *res) {
    if (rb < 0 || mkCalcCircle(ver_num, rt, res) < 0)
        return -1;
    mkCalcCircle(ver_num, rb, res + ver_num);
    for (int j = 0; j < 2 * ver_num; j++)
        res[j].z = j < ver_num ? h / 2 : -h / 2;
    return 0;
}

// ---- primitives ----

namespace {

int bands(const _MK_SPHERE &dat) {
    return dat.ver_num * (dat.ring_num - 1);
}

// With primitives that have yet to be filled.
_MK_SPHERE_SYS *new_sphere(const _MK_SPHERE &dat) {
    auto *sys = static_cast<_MK_SPHERE_SYS *>(mkMalloc(sizeof(_MK_SPHERE_SYS)));
    if (!sys)
        return nullptr;
    *sys = {_paxPriCreateGT3(dat.ver_num, kMkPri3D), _paxPriCreateGT3(dat.ver_num, kMkPri3D),
            _paxPriCreateGT4(bands(dat), kMkPri3D), dat};
    if (sys->top && sys->btm && sys->center)
        return sys;
    mkReleasePrimSphereGT_Copy(sys);
    return nullptr;
}

_MK_PIPE_SYS *new_pipe(const _MK_PIPE &dat) {
    auto *sys = static_cast<_MK_PIPE_SYS *>(mkMalloc(sizeof(_MK_PIPE_SYS)));
    if (!sys)
        return nullptr;
    *sys = {_paxPriCreateGT4(dat.ver_num, kMkPri3D), dat};
    if (sys->prim)
        return sys;
    mkFree(sys);
    return nullptr;
}

struct Texel {
    float s, t;
};

// The picture goes once round the sphere, and from pole to pole. A cap takes half an ellipse at its edge.
Texel sphere_texel(const _MK_SPHERE &dat, int ring, int j) {
    const auto height = [&](int k) { return (1 - std::cos(kMkPi * float(k) / float(dat.ring_num + 1))) / 2; };
    const float round = float(j) / float(dat.ver_num);
    if (ring > 1 && ring < dat.ring_num)
        return {round, height(ring)};
    const Texel cap{std::min(.5f - std::cos(kMkPi * round) / 2, .9999f), height(1) * std::sin(kMkPi * round)};
    return ring == 1 ? cap : Texel{cap.s, .99f - cap.t};
}

void fill_sphere(_MK_SPHERE_SYS &sys, uint64_t tex0) {
    const _MK_SPHERE &dat = sys.dat;
    const int n = dat.ver_num, rings = dat.ring_num;
    const auto corner = [&](VECTOR &vertex, float &s, float &t, int ring, int j) {
        const Texel texel = sphere_texel(dat, ring, j);
        vertex = dat.ver[1 + (ring - 1) * n + j % n];
        s = texel.s;
        t = texel.t;
    };
    const auto cap = [&](_paxPriGT3 &p, const VECTOR &pole, float t, int ring, int j) {
        p.v0 = pole;
        p.s0 = .5f;
        p.t0 = t;
        corner(p.v1, p.s1, p.t1, ring, j);
        corner(p.v2, p.s2, p.t2, ring, j + 1);
        p.c0 = p.c1 = p.c2 = {128, 128, 128, 200};
        p.tex = tex0;
        p.abr = kMkAdd;
    };
    for (int j = 0; j < n; j++) {
        cap(sys.top[j], dat.ver[0], 0, 1, j);
        cap(sys.btm[j], dat.ver[n * rings + 1], .99f, rings, j);
        for (int ring = 1; ring < rings; ring++) {
            _paxPriGT4 &p = sys.center[(ring - 1) * n + j];
            mkSetTexture(p, tex0, kMkAdd);
            mkSetColour(p, {128, 128, 128, 128});
            corner(p.v0, p.s0, p.t0, ring, j);
            corner(p.v1, p.s1, p.t1, ring + 1, j);
            corner(p.v2, p.s2, p.t2, ring, j + 1);
            corner(p.v3, p.s3, p.t3, ring + 1, j + 1);
        }
    }
}

} // namespace

int mkCreateSphere(_MK_SPHERE *wrk, int ver_num, float r, float h, int ring_num) {
    *wrk = {ver_num, r, h, ring_num};
    if (ver_num < 3 || r < 0 || ring_num <= 0)
        return -1;
    wrk->ver = static_cast<VECTOR *>(mkMalloc((ver_num * ring_num + 2) * sizeof(VECTOR)));
    return wrk->ver ? mkCalcSphere(ver_num, r, h, ring_num, wrk->ver) : -1;
}

_MK_SPHERE_SYS *mkCreatePrimSphereGT(const _MK_SPHERE *dat, const char *fn_bmp) {
    _MK_SPHERE shape;
    if (dat->ring_num < 2 || mkCreateSphere(&shape, dat->ver_num, dat->r, dat->h, dat->ring_num) < 0)
        return nullptr;
    _MK_SPHERE_SYS *sys = new_sphere(shape);
    if (sys)
        fill_sphere(*sys, paxTexGetFlameTexture(fn_bmp));
    else
        mkFree(shape.ver);
    return sys;
}

_MK_SPHERE_SYS *mkCreatePrimSphereGT_Copy(const _MK_SPHERE_SYS *src) {
    _MK_SPHERE_SYS *sys = src ? new_sphere(src->dat) : nullptr;
    if (sys) {
        paxPriCopy(sys->top, src->top, src->dat.ver_num);
        paxPriCopy(sys->btm, src->btm, src->dat.ver_num);
        paxPriCopy(sys->center, src->center, bands(src->dat));
    }
    return sys;
}

void mkReleasePrimSphereGT(_MK_SPHERE_SYS *sys) {
    if (sys)
        mkFree(sys->dat.ver);
    mkReleasePrimSphereGT_Copy(sys);
}

void mkReleasePrimSphereGT_Copy(_MK_SPHERE_SYS *sys) {
    if (!sys)
        return;
    paxPriRelease(sys->top);
    paxPriRelease(sys->btm);
    paxPriRelease(sys->center);
    mkFree(sys);
}

_MK_PIPE_SYS *mkCreatePrimPipeGT(const _MK_PIPE *dat, const char *fn_bmp) {
    const int n = dat->ver_num;
    _MK_PIPE_SYS *sys = n >= 3 ? new_pipe(*dat) : nullptr;
    if (!sys)
        return nullptr;
    VECTOR *const ver = sys->dat.ver = static_cast<VECTOR *>(mkMalloc(2 * n * sizeof(VECTOR)));
    if (!ver || mkCalcPipe(n, dat->rtop, dat->rbtm, dat->h, ver) < 0) {
        mkReleasePrimPipeGT(sys);
        return nullptr;
    }
    const uint64_t tex0 = paxTexGetFlameTexture(fn_bmp);
    for (int j = 0; j < n; j++) {
        _paxPriGT4 &p = sys->prim[j];
        mkSetTexture(p, tex0, kMkAdd);
        p.v0 = ver[j];
        p.v1 = ver[(j + 1) % n];
        p.v2 = ver[n + j];
        p.v3 = ver[n + (j + 1) % n];
        p.c0 = p.c1 = mkColour(dat->ctop);
        p.c2 = p.c3 = mkColour(dat->cbtm);
    }
    return sys;
}

_MK_PIPE_SYS *mkCreatePrimPipeGT_Copy(const _MK_PIPE_SYS *src) {
    _MK_PIPE_SYS *sys = src ? new_pipe(src->dat) : nullptr;
    if (sys)
        paxPriCopy(sys->prim, src->prim, src->dat.ver_num);
    return sys;
}

void mkReleasePrimPipeGT(_MK_PIPE_SYS *sys) {
    if (sys)
        mkFree(sys->dat.ver);
    mkReleasePrimPipeGT_Copy(sys);
}

void mkReleasePrimPipeGT_Copy(_MK_PIPE_SYS *sys) {
    if (sys)
        paxPriRelease(sys->prim);
    mkFree(sys);
}
