// Circles, whole and half spheres and pipes: their vertices, and textured primitives over them.
#include "prg/cmn/pax_tex.h"
#include "prg/gm/effect/gmkkinds.h"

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

// A pole, and rings that are `step` apart, as angles from the middle. Gives the place behind them.
static VECTOR *lay_rings(int ver_num, float r, float h, int ring_num, float step, VECTOR *res) {
    *res++ = {0, 0, h, 1};
    for (int k = 1; k <= ring_num; k++, res += ver_num) {
        mkCalcCircle(ver_num, r * std::sin(step * float(k)), res);
        for (VECTOR &vertex : std::span(res, ver_num))
            vertex.z = h * std::cos(step * float(k));
    }
    return res;
}

int mkCalcHalfSphere(int ver_num, float r, float h, int ring_num, VECTOR *res) {
    if (ver_num < 3 || r < 0 || ring_num <= 0)
        return -1;
    lay_rings(ver_num, r, h, ring_num, kMkPi / 2 / float(ring_num), res);
    return 0;
}

int mkCalcSphere(int ver_num, float r, float h, int ring_num, VECTOR *res) {
    if (ver_num < 3 || r < 0 || ring_num <= 0)
        return -1;
    *lay_rings(ver_num, r, h, ring_num, kMkPi / float(ring_num + 1), res) = {0, 0, -h, 1};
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

// ---- fans and strips ----

int mkSetVerFanTop_HalfSphere(VECTOR *dst, const VECTOR *src, int ver_num) {
    std::copy_n(src, ver_num - 1, dst);
    dst[ver_num - 1] = src[1];
    return 0;
}

int mkSetVerFanBtm_Sphere(VECTOR *dst, const VECTOR *src, int ver_num) {
    mkSetVerFanTop_Sphere(dst, src, ver_num);
    for (VECTOR &vertex : std::span(dst, ver_num))
        vertex.z = -vertex.z;
    return 0;
}

int mkSetVerStrip_Pipe(VECTOR *dst, const VECTOR *src, int ver_num) {
    for (int j = 0; j <= ver_num; j++) {
        *dst++ = src[j % ver_num];
        *dst++ = src[ver_num + j % ver_num];
    }
    return 0;
}

int mkSetVerStrip_HalfSphere(VECTOR *dst, const VECTOR *src, int ver_num, int ofs_ring) {
    return mkSetVerStrip_Pipe(dst, src + 1 + ver_num * ofs_ring, ver_num);
}

int mkCalcTexPos_Cone(int ver_num, VECTOR *dst, float ttop, float tbtm) {
    if (ver_num < 3)
        return -1;
    *dst++ = {.5f, ttop, 0, 0};
    for (int j = 0; j < ver_num; j++) {
        const float angle = kMkPi * float(j) / float(ver_num);
        *dst++ = {ttop + .5f - std::cos(angle) / 2, ttop + (tbtm - ttop) * std::sin(angle), 0, 0};
    }
    *dst = {.9999f, ttop, 0, 0};
    return 0;
}

int mkSetTexPos_Cone(int ver_num, VECTOR *dst, const VECTOR *src) {
    if (ver_num < 3)
        return -1;
    for (int i = 0; i < ver_num; i++)
        for (const int slot : {0, i + 1, i + 2})
            *dst++ = src[slot];
    return 0;
}

// ---- primitives ----

namespace {

int bands(const _MK_SPHERE &dat) {
    return dat.ver_num * (dat.ring_num - 1);
}

// With primitives that have yet to be filled.
_MK_SPHERE_SYS *new_sphere(const _MK_SPHERE &dat, bool whole) {
    auto *sys = static_cast<_MK_SPHERE_SYS *>(mkMalloc(sizeof(_MK_SPHERE_SYS)));
    if (!sys)
        return nullptr;
    *sys = {_paxPriCreateGT3(dat.ver_num, kMkPri3D),
            whole ? _paxPriCreateGT3(dat.ver_num, kMkPri3D) : nullptr, _paxPriCreateGT4(bands(dat), kMkPri3D),
            dat};
    if (sys->top && (sys->btm || !whole) && sys->center)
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

// The picture goes once round the shape, and from pole to pole, or to the rim of half a sphere. It lies on a
// cap as on a cone. False without memory for the lists that this takes.
bool fill_sphere(_MK_SPHERE_SYS &sys, uint64_t tex0) {
    enum { kCorners, kCone, kTexels, kLists };
    const _MK_SPHERE &dat = sys.dat;
    const int n = dat.ver_num, rings = dat.ring_num;
    const bool whole = sys.btm;
    void **const lists = mkMalloc2D(kLists, 3 * n, sizeof(VECTOR));
    if (!lists)
        return false;
    const auto list = [=](int which) { return static_cast<VECTOR *>(lists[which]); };
    const auto height = [=](int ring) {
        return whole ? (1 - std::cos(kMkPi * float(ring) / float(rings + 1))) / 2
                     : 1 - std::cos(kMkPi / 2 * float(ring) / float(rings));
    };
    const auto mirrored = [](const VECTOR &texel) { return VECTOR{texel.x, .99f - texel.y, 0, 0}; };
    const auto put = [](const VECTOR &texel, float &s, float &t) { s = texel.x, t = texel.y; };

    const VECTOR *const corner = list(kCorners), *const texel = list(kTexels);
    mkCalcTexPos_Cone(n, list(kCone), 0, height(1));
    mkSetTexPos_Cone(n, list(kTexels), list(kCone));
    for (_paxPriGT3 *const cap : {sys.top, sys.btm}) {
        const bool lower = cap != sys.top;
        (lower ? mkSetVerFanBtm_Sphere : mkSetVerFanTop_Sphere)(list(kCorners), dat.ver, n + 2);
        for (int i = 0; cap && i < n; i++) {
            _paxPriGT3 &p = cap[i];
            p.v0 = corner[0], p.v1 = corner[i + 1], p.v2 = corner[i + 2];
            const auto at = [&](int k) { return lower ? mirrored(texel[3 * i + k]) : texel[3 * i + k]; };
            put(at(0), p.s0, p.t0), put(at(1), p.s1, p.t1), put(at(2), p.s2, p.t2);
            p.c0 = p.c1 = p.c2 = {128, 128, 128, 200};
            p.tex = tex0;
            p.abr = kMkAdd;
        }
    }
    for (int band = 0; band < rings - 1; band++) {
        mkSetVerStrip_Sphere(list(kCorners), dat.ver, n, band);
        for (int i = 0; i < n; i++) {
            _paxPriGT4 &p = sys.center[band * n + i];
            p.v0 = corner[2 * i], p.v1 = corner[2 * i + 1], p.v2 = corner[2 * i + 2],
            p.v3 = corner[2 * i + 3];
            p.s0 = p.s1 = float(i) / float(n), p.s2 = p.s3 = float(i + 1) / float(n);
            p.t0 = p.t2 = height(band + 1), p.t1 = p.t3 = height(band + 2);
            if (band == 0) // The bands at the caps join their pictures.
                put(texel[3 * i + 1], p.s0, p.t0), put(texel[3 * i + 2], p.s2, p.t2);
            else if (whole && band == rings - 2)
                put(mirrored(texel[3 * i + 1]), p.s1, p.t1), put(mirrored(texel[3 * i + 2]), p.s3, p.t3);
            mkSetColour(p, {128, 128, 128, 128});
            p.tex = tex0;
            p.abr = kMkAdd;
        }
    }
    mkFree2D(lists, kLists);
    return true;
}

// Takes the vertices over, which may be null.
_MK_SPHERE_SYS *create(const _MK_SPHERE &shape, bool whole, const char *fn_bmp) {
    _MK_SPHERE_SYS *sys = shape.ver ? new_sphere(shape, whole) : nullptr;
    if (sys && fill_sphere(*sys, paxTexGetFlameTexture(fn_bmp)))
        return sys;
    mkReleasePrimSphereGT_Copy(sys);
    mkFree(shape.ver);
    return nullptr;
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
    return create(shape, true, fn_bmp);
}

_MK_SPHERE_SYS *mkCreatePrimHalfSphereGT(const _MK_HALFSPHERE *dat, const char *fn_bmp) {
    _MK_HALFSPHERE shape = *dat;
    if (dat->ver_num < 3 || dat->r < 0 || dat->ring_num < 2)
        return nullptr;
    shape.ver = static_cast<VECTOR *>(mkMalloc((dat->ver_num * dat->ring_num + 1) * sizeof(VECTOR)));
    if (shape.ver)
        mkCalcHalfSphere(dat->ver_num, dat->r, dat->h, dat->ring_num, shape.ver);
    return create(shape, false, fn_bmp);
}

_MK_SPHERE_SYS *mkCreatePrimSphereGT_Copy(const _MK_SPHERE_SYS *src) {
    _MK_SPHERE_SYS *sys = src ? new_sphere(src->dat, src->btm) : nullptr;
    if (sys) {
        paxPriCopy(sys->top, src->top, src->dat.ver_num);
        if (src->btm)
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
    sys->dat.ver = static_cast<VECTOR *>(mkMalloc(2 * n * sizeof(VECTOR)));
    auto *const strip = static_cast<VECTOR *>(mkMalloc((2 * n + 2) * sizeof(VECTOR)));
    if (!sys->dat.ver || !strip || mkCalcPipe(n, dat->rtop, dat->rbtm, dat->h, sys->dat.ver) < 0) {
        mkFree(strip);
        mkReleasePrimPipeGT(sys);
        return nullptr;
    }
    mkSetVerStrip_Pipe(strip, sys->dat.ver, n);
    const uint64_t tex0 = paxTexGetFlameTexture(fn_bmp);
    for (int j = 0; j < n; j++) {
        _paxPriGT4 &p = sys->prim[j];
        mkSetTexture(p, tex0, kMkAdd);
        p.v0 = strip[2 * j], p.v1 = strip[2 * j + 2]; // the top, along which the picture's upper edge lies
        p.v2 = strip[2 * j + 1], p.v3 = strip[2 * j + 3];
        p.c0 = p.c1 = mkColour(dat->ctop);
        p.c2 = p.c3 = mkColour(dat->cbtm);
    }
    mkFree(strip);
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
