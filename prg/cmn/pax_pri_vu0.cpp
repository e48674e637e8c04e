// The vector unit's program: one uploaded packet, or four vertices of a strip, to what the GS takes.
//
// A packet is drawn whole or not at all: one that reaches beyond the near or far distance or the GS's
// coordinate space is dropped. The GS itself cuts off what lies beside the screen.
#include "prg/cmn/pax_pri_vu0.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <emmintrin.h>

namespace {

template <int i> __m128 all(__m128 v) {
    return _mm_shuffle_ps(v, v, i * 0x55);
}

// Transforms the point (x, y, z, 1).
__m128 place(const MATRIX &m, __m128 v) {
    return (vu0Load(m[0]) * all<0>(v) + vu0Load(m[1]) * all<1>(v)) +
           (vu0Load(m[2]) * all<2>(v) + vu0Load(m[3]));
}
// Transforms the direction (x, y, z).
__m128 turn(const MATRIX &m, __m128 v) {
    return vu0Load(m[0]) * all<0>(v) + vu0Load(m[1]) * all<1>(v) + vu0Load(m[2]) * all<2>(v);
}

// Takes x, y and z from the first vector, and w from the second.
__m128 with_w(__m128 xyz, __m128 w) {
    return _mm_shuffle_ps(xyz, _mm_unpackhi_ps(xyz, w), _MM_SHUFFLE(3, 0, 1, 0));
}

void store(VuQuad &to, __m128 v) {
    _mm_store_ps(to.f, v);
}
void store(VuQuad &to, __m128i v) {
    _mm_store_si128(reinterpret_cast<__m128i *>(to.i), v);
}

enum { kX = 1, kY = 2, kW = 8 }; // lanes

// Tells whether these lanes of (X, Y, -, w) lie strictly within the bounds.
bool inside(__m128 v, const _paxPriVUMEM &m, int lanes) {
    const __m128 in = _mm_and_ps(_mm_cmpgt_ps(v, vu0Load(m.min)), _mm_cmplt_ps(v, vu0Load(m.max)));
    return (_mm_movemask_ps(in) & lanes) == lanes;
}

// Transforms a packet given in screen pixels, all of whose vertices take the depth of the first. Returns the
// depth to sort by.
int flat(_paxPriRES &res, const _paxPriVUMEM &m, int n) {
    const __m128 ofs = m.flg & kPriOffset ? vu0Load(m.pofs) : _mm_setzero_ps();
    const __m128 scale = m.flg & kPriAspect ? vu0Load(m.aspect) : _mm_set1_ps(1);
    const float z = m.vert[0].z + ofs[2];
    if (!(z > -1 && z + m.nz < m.fz))
        return -1;
    const float Z = m.cz + m.az / (z + m.nz);
    for (int i = 0; i < n; i++) {
        const __m128 v = (vu0Load(m.vert[i]) + ofs) * scale + _mm_set1_ps(2048);
        if (!inside(v, m, kX | kY))
            return -1;
        store(res.vert[i], _mm_cvttps_epi32(_mm_set_ps(0, Z, v[1], v[0]) * _mm_set1_ps(16)));
        store(res.stq[i], _mm_set_ps(1, 0, m.stq[i].y, m.stq[i].x));
    }
    return int(z + m.nz);
}

// Takes the vertices into view space.
void to_view(__m128 *view, const _paxPriVUMEM &m, int n) {
    const __m128 ofs = m.flg & kPriOffset ? vu0Load(m.pofs) : _mm_setzero_ps();
    if (!(m.flg & (kPriRotate | kPriFace))) {
        for (int i = 0; i < n; i++)
            view[i] = place(m.lv_mat, vu0Load(m.vert[i]) + ofs);
        return;
    }
    __m128 middle = vu0Load(m.vert[0]);
    for (int i = 1; i < n; i++)
        middle += vu0Load(m.vert[i]);
    middle /= _mm_set1_ps(n);
    const MATRIX &rotate = m.rotate_mat[std::min(m.rmat_idx, 4u)];
    for (int i = 0; i < n; i++) {
        __m128 v = vu0Load(m.vert[i]) - middle;
        if (m.flg & kPriRotate)
            v = turn(rotate, v);
        v += middle + ofs;
        view[i] = m.flg & kPriFace ? place(m.fmat1, v) + vu0Load(m.lv_mat[3]) : place(m.lv_mat, v);
    }
}

// What the point lights give to a vertex. They are in the world.
__m128 shine(const _paxPriVUMEM &m, __m128 at, __m128 normal) {
    __m128 sum = _mm_setzero_ps();
    for (int j = 0; j < m.plight_num; j++) {
        const VECTOR &light = m.plight[j], &colour = m.pcolor[j];
        const __m128 way = vu0Load(light) - at, squares = way * way, products = way * normal;
        const float distance2 = squares[0] + squares[1] + squares[2];
        float q = (products[0] + products[1] + products[2]) / std::sqrt(distance2);
        if (!(q > 0)) // from behind, or in the light's own place
            continue;
        for (int s = std::bit_cast<int>(colour.w); s > 0; s--)
            q *= q;
        sum += _mm_set_ps(0, colour.z, colour.y, colour.x) *
               _mm_set1_ps(q * std::min(light.w * light.w / distance2, 1.0f));
    }
    return sum;
}

// Applies the lights to the packet's colours. `view` is where its vertices are.
void light(_paxPriRES &res, const _paxPriVUMEM &m, const __m128 *view, int n) {
    const MATRIX &rotate = m.rotate_mat[std::min(m.rmat_idx, 4u)];
    for (int i = 0; i < n; i++) {
        __m128 normal = vu0Load(m.norm[i]);
        if (m.flg & kPriRotate)
            normal = turn(rotate, normal);
        normal = turn(m.flg & kPriFace ? m.fmat2 : m.lw_mat, normal);
        __m128 sum = vu0Load(m.color_mat[0][3]);
        for (int k = 0; m.flg & kPriDLight && k < m.dlight_mat_num; k++) {
            __m128 q = _mm_max_ps(turn(m.light_mat[k], normal), _mm_setzero_ps());
            for (int s = 0; s < m.d_ns; s++)
                q *= q;
            sum += turn(m.color_mat[k], q);
        }
        if (m.flg & kPriPLight)
            sum += shine(m, place(m.vw_mat, view[i]), normal);
        const __m128i colour = _mm_load_si128(reinterpret_cast<const __m128i *>(m.rgba[i]));
        store(res.rgba[i], _mm_cvttps_epi32(_mm_min_ps(_mm_cvtepi32_ps(colour) * sum, _mm_set1_ps(255))));
        res.rgba[i].i[3] = m.rgba[i][3];
    }
}

// Transforms a packet given in space through the camera. Returns the depth to sort by.
int solid(_paxPriVUREG &r, const _paxPriVUMEM &m, int n) {
    __m128 view[4] = {};
    to_view(view, m, n);
    float depth = view[0][2];
    for (int i = 1; i < n; i++)
        depth += view[i][2];
    depth /= n;

    const bool points = m.pset_f && n == 4;
    if (!points && !(m.flg & kPriBothFaces)) {
        if (n < 3)
            return -1;
        const __m128 a = view[1] - view[0], b = view[2] - view[1];
        if (!(a[0] * b[1] - a[1] * b[0] < 0))
            return -1;
    }

    for (int i = 0; i < n; i++) {
        const __m128 v = place(r.screen, view[i]), w = all<3>(v), xyz = v / w;
        const bool in = inside(with_w(xyz, w), m, kX | kY | kW);
        if (!in && !points)
            return -1;
        r.clip[i] = in ? kClipInside : 0;
        __m128 fog = _mm_set1_ps(m.fog_fb) + _mm_set1_ps(m.fog_fa) * w;
        if (m.flg & kPriFog)
            fog = _mm_min_ps(_mm_max_ps(fog, _mm_setzero_ps()), _mm_set1_ps(255));
        store(r.res.vert[i], _mm_cvttps_epi32(with_w(xyz * _mm_set1_ps(16), fog)));
        store(r.res.stq[i], _mm_set_ps(1, 0, m.stq[i].y, m.stq[i].x) / w);
    }
    if (!points && m.flg & (kPriDLight | kPriPLight))
        light(r.res, m, view, n);
    // In a group of points some may lie out of bounds, so the depth is clamped.
    return int(std::min(16383.0f, std::max(0.0f, depth)));
}

void calc_prim(VectorUnit &vu) {
    const auto &m = *reinterpret_cast<const _paxPriVUMEM *>(vu.memory);
    auto &r = *reinterpret_cast<_paxPriVUREG *>(vu.vf);
    const int n = m.id & 15;
    for (int i = 0; i < n; i++) {
        store(r.res.rgba[i], _mm_load_si128(reinterpret_cast<const __m128i *>(m.rgba[i])));
        r.clip[i] = kClipInside;
    }
    r.depth = m.flg & kPri3D ? solid(r, m, n) : flat(r.res, m, n);
}

} // namespace

const VuEntry paxVu0_CALC_PRIM[1] = {{calc_prim}};
const VuEntry *const paxVu0_CALC_PRIM_end = paxVu0_CALC_PRIM + 1;
