// The vector unit's program: batches of vertices to the screen, and triangles between them, lit and clipped,
// to the synthesizer.
#include "prg/cmn/pax_px3_vu1.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "prg/cmn/pax_px3.h"
#include <algorithm>
#include <bit>
#include <iterator>

uint32_t _mpg_addr_tbl[PX3_COMMANDS];

namespace {

// A vertex has its marks above the eight bits of fog that start at bit 4.
constexpr uint32_t kDrop = 4096, kClip = 8192;

_paxPx3VUMEM &memory(VectorUnit &vu) {
    return *reinterpret_cast<_paxPx3VUMEM *>(vu.memory);
}

uint32_t flags(const _paxPx3VUMEM &m) {
    return uint16_t(m.object.mFLG[0]) | uint32_t(m.object.mFLG[1]) << 16;
}

template <int i> __m128 all(__m128 v) {
    return _mm_shuffle_ps(v, v, i * 0x55);
}
// This sums v.x, v.y and v.z times three rows.
__m128 turn(const VECTOR *rows, __m128 v) {
    return vu0Load(rows[0]) * all<0>(v) + vu0Load(rows[1]) * all<1>(v) + vu0Load(rows[2]) * all<2>(v);
}
// This gives the image of the point (x, y, z, 1).
__m128 place(const MATRIX &m, __m128 v) {
    return turn(m.row, v) + vu0Load(m[3]);
}
__m128i load(const int32_t *at) {
    return _mm_load_si128(reinterpret_cast<const __m128i *>(at));
}
void store(VuQuad &to, __m128 v) {
    _mm_store_ps(to.f, v);
}
void store(VuQuad &to, __m128i v) {
    _mm_store_si128(reinterpret_cast<__m128i *>(to.i), v);
}
void copy(VuQuad &to, const Px3GifTag &tag) {
    to = {.d = {tag[0], tag[1]}};
}

// This takes x and y of the first, z of the second, and w of the third.
__m128 with_zw(__m128 xy, __m128 z, __m128 w) {
    return _mm_shuffle_ps(xy, _mm_unpackhi_ps(z, w), _MM_SHUFFLE(3, 0, 1, 0));
}

// The synthesizer takes a corner's x and y in 1/16 pixels, and its z and the fog at its distance from bit 4
// on.
__m128i packed(const _paxPx3VUMEM &m, __m128 screen, __m128 w) {
    const __m128 fog = _mm_set1_ps(m.mGS_MAX.z) + _mm_set1_ps(m.mGS_MIN.z) * w;
    const __m128 clamped = _mm_min_ps(_mm_max_ps(fog, _mm_setzero_ps()), _mm_set1_ps(255));
    return _mm_cvttps_epi32(with_zw(screen, screen, clamped) * _mm_set1_ps(16));
}

void choose_tag(_paxPx3VUMEM &m, bool textured) {
    auto &s = m.mMPRIM;
    s.textured = textured;
    const Px3GifTag *tags =
        textured ? (s.fog ? m.mGIF_GT3_FON : m.mGIF_GT3_FOFF) : (s.fog ? m.mGIF_G3_FON : m.mGIF_G3_FOFF);
    std::copy_n(tags[s.blend], 2, m.mGIF_GT3);
}

// Normals are integers, 0x8000 for 1; what they are multiplied with makes up for it.
constexpr float kNormal = 1.0f / 0x8000;

void paxVu1Px3_ObjectInitialize(VectorUnit &vu) {
    _paxPx3VUMEM &m = memory(vu);
    Px3ObjectMemory &o = m.object;
    const uint32_t flg = flags(m);
    if (flg & kPx3Adjust)
        sceVu0MulMatrix(o.mLW_MTX, o.mLW_MTX, o.mUSER_MTX);
    sceVu0InversMatrix(m.mWL_MTX, o.mLW_MTX);
    sceVu0MulMatrix(m.mLS_MTX, m.mWS_MTX, o.mLW_MTX);
    sceVu0MulMatrix(m.mLC_MTX, m.mWC_MTX, o.mLW_MTX);

    const bool own_dlight = flg & kPx3OwnDLight, own_plight = flg & kPx3OwnPLight;
    VECTOR llm[3];
    std::copy_n(own_dlight ? o.mLLM : m.mWIN_LLM, 3, llm);
    for (int i = 0; i < 3; i++) {
        const __m128 products = flg & kPx3DLight ? turn(llm, vu0Load(o.mLW_MTX[i])) : _mm_setzero_ps();
        vu0Store(o.mLLM[i], products * _mm_set1_ps(kNormal));
        if (!own_dlight)
            o.mLCM[i] = m.mWIN_LCM[i];
        o.mLCM[i].w = 0;
        if (flg & kPx3PLight) {
            const VECTOR at = own_plight ? o.mPLGT_POS[i] : m.mWIN_PLGT_POS[i];
            vu0Store(o.mPLGT_POS[i], place(m.mWL_MTX, vu0Load(at)));
            o.mPLGT_POS[i].w = at.w;
            if (!own_plight)
                o.mPLGT_COL[i] = m.mWIN_PLGT_COL[i];
        }
    }
    if (!(flg & kPx3OwnAmbient))
        o.mAMBI = m.mWIN_AMBI;
    o.mAMBI.w = 1; // Light leaves alpha alone.

    m.mMPRIM = {};
    m.mMPRIM.fog = bool(flg & kPx3Fog);
    m.mMPRIM.blend = flg & (kPx3Translucent | kPx3Fades) || vu.itop;
    choose_tag(m, true);
}

// Work out where the point lights are as seen from each vertex.
void place_lights(_paxPx3VUMEM &m, uint32_t count) {
    for (int i = 0; i < 3; i++) {
        if (!(m.object.mSPEC._pjIdx & 1 << i))
            continue;
        const __m128 light = vu0Load(m.object.mPLGT_POS[i]), range = all<3>(light);
        for (uint32_t k = 0; k < count; k++) {
            const __m128 way = light - _mm_load_ps(m.vertex[k].f), squares = way * way;
            const __m128 distance = _mm_sqrt_ps(
                _mm_max_ps(all<0>(squares) + all<1>(squares) + all<2>(squares), _mm_set1_ps(1e-12f)));
            const __m128 strength = _mm_min_ps(_mm_set1_ps(1), range / distance) * _mm_set1_ps(kNormal);
            vu0Store(m.toLight[i][k], way / distance * strength);
        }
    }
}

void run_commands(VectorUnit &vu);

void paxVu1Px3_Vertices(VectorUnit &vu) {
    _paxPx3VUMEM &m = memory(vu);
    const uint32_t count = std::min<uint32_t>(vu.itop, kPx3BatchVertices);
    const uint32_t flg = flags(m), mark = flg & kPx3Clip ? kClip : kDrop;
    constexpr int kBounded = 1 | 2 | 8; // The bits stand for x, y and w.
    if (flg & kPx3PLight)
        place_lights(m, count);
    for (uint32_t i = 0; i < count; i++) {
        const __m128 p = place(m.mLS_MTX, _mm_load_ps(m.vertex[i].f)), w = all<3>(p);
        const __m128 q = _mm_set1_ps(1) / w, screen = p * q;
        const __m128 seen = with_zw(screen, screen, p);
        const __m128 inside =
            _mm_and_ps(_mm_cmpge_ps(seen, vu0Load(m.mGS_MIN)), _mm_cmple_ps(seen, vu0Load(m.mGS_MAX)));
        vu0Store(m.screen[i], with_zw(screen, screen, q));
        store(m.xyzf[i], packed(m, screen, w));
        m.vertex[i].u[3] = m.xyzf[i].u[3] | ((_mm_movemask_ps(inside) & kBounded) == kBounded ? 0 : mark);
    }
    vu.next = run_commands;
}

// This is what a triangle's record says, worked out for the synthesizer.
struct Triangle {
    uint32_t vertex[3];
    __m128 st[3];     // Each holds s, t and 1.
    __m128 colour[3]; // They go from 0 to 255.
};

// This adds the point lights' share, and exists for every combination of them. vf01 to vf03 are the corners'
// light so far, vf04 to vf06 their normals; vf07 holds the numbers of their vertices.
template <int lights> void paxVu1Px3_dpp(VectorUnit &vu) {
    const _paxPx3VUMEM &m = memory(vu);
    for (int i = 0; i < 3; i++) {
        if (!(lights & 1 << i))
            continue;
        const VECTOR &colour = m.object.mPLGT_COL[i];
        const __m128 rgb = _mm_set_ps(0, colour.z, colour.y, colour.x);
        const int ns = std::bit_cast<int>(colour.w);
        for (int k = 0; k < 3; k++) {
            const __m128 products = _mm_load_ps(vu.vf[4 + k].f) * vu0Load(m.toLight[i][vu.vf[7].u[k]]);
            float term = std::max(products[0] + products[1] + products[2], 0.0f);
            for (int s = 0; s < ns; s++)
                term *= term;
            store(vu.vf[1 + k], _mm_load_ps(vu.vf[1 + k].f) + rgb * _mm_set1_ps(term));
        }
    }
}

__m128 own_colour(const PX3_TRIANGLE &record, int corner) {
    return _mm_cvtepi32_ps(load(record.rgba[corner]));
}

float sum(__m128 rgb) {
    return rgb[0] + rgb[1] + rgb[2];
}
float most(__m128 rgb) {
    return std::max({rgb[0], rgb[1], rgb[2]});
}

// This gives a corner's colour after point lights have added to the light that it had before. The plain clamp
// would bleach it, or turn it into another hue: so they add less and less, nearly white, and nothing gets
// brighter than white. In an evening's yellow light, a blast shows what colour the ground has by day.
__m128 keep_hue(__m128 own, __m128 before, __m128 now, float white) {
    constexpr float kDay = 3, kRoom = 1.8f; // sums: what a bright day gives, and the most that comes on top
    constexpr float kTint = .3f;
    const float was = sum(before), is = sum(now), beyond = std::max(is - kDay, 0.0f);
    if (!(is > was))
        return own * now;
    const float bright = std::max(was, is - beyond + beyond * kRoom / (beyond + kRoom));
    const float tint = was > 0 ? kTint : 1;
    const __m128 white_share = _mm_set1_ps((1 - tint) * (is - was) / 3);
    const __m128 hue = (before + (now - before) * _mm_set1_ps(tint) + white_share) / _mm_set1_ps(is);
    const __m128 lit = own * hue * _mm_set1_ps(bright);
    const float fits = std::min(std::max(white, most(own * before)) / most(lit), 1.0f);
    return with_zw(lit * _mm_set1_ps(fits), lit * _mm_set1_ps(fits), own * now);
}

void light(VectorUnit &vu, const _paxPx3VUMEM &m, const PX3_TRIANGLE &record, Triangle &t) {
    const Px3ObjectMemory &o = m.object;
    __m128 light[3], normal[3];
    for (int k = 0; k < 3; k++) {
        normal[k] = _mm_cvtepi32_ps(load(record.normal[k]));
        if (k && _mm_movemask_ps(_mm_cmpneq_ps(normal[k], normal[k - 1])) == 0) { // The face is flat.
            light[k] = light[k - 1];
            continue;
        }
        __m128 products = _mm_max_ps(turn(o.mLLM, normal[k]), _mm_setzero_ps());
        for (int s = 0; s < o.mSPEC.dlgt_ns; s++)
            products *= products;
        light[k] = vu0Load(o.mAMBI) + turn(o.mLCM, products);
    }
    const int lights = o.mSPEC._pjIdx & 7;
    if (lights) {
        for (int k = 0; k < 3; k++) {
            store(vu.vf[1 + k], light[k]);
            store(vu.vf[4 + k], normal[k]);
            vu.vf[7].u[k] = t.vertex[k];
        }
        paxVu1Px3[m.mPLGT_JMP[lights][3] / 2].run(vu);
    }
    if (lights && o.mFLG[0] & kPx3KeepHue) {
        constexpr float kWhite = 255, kTexturesWhite = 140; // A texture's pattern darkens it a little.
        const __m128 colour = vu0Load(o.mCOLOR);
        for (int k = 0; k < 3; k++)
            t.colour[k] =
                keep_hue(own_colour(record, k), light[k] * colour, _mm_load_ps(vu.vf[1 + k].f) * colour,
                         m.mMPRIM.textured ? kTexturesWhite : kWhite);
        return;
    }
    for (int k = 0; k < 3; k++)
        t.colour[k] *= lights ? _mm_load_ps(vu.vf[1 + k].f) : light[k];
}

void shade(VectorUnit &vu, const _paxPx3VUMEM &m, const PX3_TRIANGLE &record, Triangle &t) {
    const Px3ObjectMemory &o = m.object;
    const __m128 offset = _mm_set_ps(0, 1, o.mSPEC.t_ofs, o.mSPEC.s_ofs);
    for (int k = 0; k < 3; k++) {
        t.st[k] = _mm_load_ps(record.st[k]) + offset;
        t.colour[k] = own_colour(record, k) * vu0Load(o.mCOLOR);
    }
    if (o.mFLG[0] & (kPx3DLight | kPx3PLight))
        light(vu, m, record, t);
    for (__m128 &colour : t.colour)
        colour = _mm_min_ps(_mm_max_ps(colour, _mm_setzero_ps()), _mm_set1_ps(255));
}

const PX3_TRIANGLE &record_at(const VectorUnit &vu, int at) {
    return reinterpret_cast<const PX3_TRIANGLE &>(vu.memory[at]);
}

// Write one corner for the synthesizer.
VuQuad *put(VuQuad *out, __m128 st, float q, __m128 colour, __m128i xyzf) {
    store(out[0], st * _mm_set1_ps(q));
    store(out[1], _mm_cvttps_epi32(colour));
    store(out[2], xyzf);
    return out + 3;
}

// Seen from the front, corners run counter-clockwise.
bool faces_away(const VECTOR &a, const VECTOR &b, const VECTOR &c) {
    return (c.x - b.x) * (b.y - a.y) - (c.y - b.y) * (b.x - a.x) < 0;
}

template <bool both_sides> void draw_triangle(VectorUnit &vu) {
    _paxPx3VUMEM &m = memory(vu);
    auto &s = m.mMPRIM;
    const PX3_TRIANGLE &record = record_at(vu, s.in);
    Triangle t;
    uint32_t marks = 0;
    for (int k = 0; k < 3; k++) {
        t.vertex[k] = uint32_t(record.corner[k][0]) % kPx3BatchVertices;
        marks |= m.vertex[t.vertex[k]].u[3];
    }
    const bool both = both_sides || m.object.mFLG[0] & kPx3Translucent;
    s.clip = marks & kClip ? s.in : 0;
    s.bothSides = both;
    s.in += sizeof record / sizeof(VuQuad);
    const VECTOR &a = m.screen[t.vertex[0]], &b = m.screen[t.vertex[1]], &c = m.screen[t.vertex[2]];
    if (marks & (kClip | kDrop) || (!both && faces_away(a, b, c)))
        return;
    // What is drawn may take the record's own place: all of it has been read by now.
    shade(vu, m, record, t);
    VuQuad *out = &vu.memory[s.out];
    copy(*out++, m.mGIF_GT3);
    for (int k = 0; k < 3; k++)
        out = put(out, t.st[k], m.screen[t.vertex[k]].w, t.colour[k], load(m.xyzf[t.vertex[k]].i));
    s.out = uint16_t(out - vu.memory);
}
constexpr auto paxVu1Px3_DrawPrim = draw_triangle<false>;
constexpr auto paxVu1Px3_DrawPrimDbl = draw_triangle<true>;

void paxVu1Px3_Tex0(VectorUnit &vu) {
    _paxPx3VUMEM &m = memory(vu);
    auto &s = m.mMPRIM;
    const uint64_t tex0 = vu.memory[s.in++].d[0];
    choose_tag(m, tex0);
    if (!tex0) // No texture set has it, so the vertices' colours are drawn alone.
        return;
    copy(vu.memory[s.out++], m.mGIF_TEX0);
    vu.memory[s.out++].d[0] = tex0;
}

void send(VectorUnit &vu) {
    _paxPx3VUMEM &m = memory(vu);
    const int from = kPx3Buffer[m.mMPRIM.buffer];
    copy(vu.memory[m.mMPRIM.out], m.mXG_DUMMY);
    vu1_xgkick(vu, from);
    m.mMPRIM.out = from;
}

void paxVu1Px3_Xgkick(VectorUnit &vu) {
    send(vu);
    auto &s = memory(vu).mMPRIM;
    s.buffer = (s.buffer + 1) % 3;
}

// Clipping.

struct Point {
    __m128 at; // It is in clip space, inside which x, y and z lie between -w and w.
    __m128 colour, st;
    int vertex; // It is this vertex, or a new point on an edge if this is -1.
};
constexpr int kMostPoints = 16;

// Keep what lies on the inner side of a plane. Two triangles that share an edge find the same point on it.
int cut(const Point *from, int count, Point *to, int axis, float side) {
    int n = 0;
    const auto depth = [=](const Point &p) { return p.at[3] + side * p.at[axis]; };
    for (int i = 0; i < count && n + 2 <= kMostPoints; i++) {
        const Point &a = from[i], &b = from[i + 1 == count ? 0 : i + 1];
        const float da = depth(a), db = depth(b);
        if (da >= 0)
            to[n++] = a;
        if ((da >= 0) == (db >= 0))
            continue;
        const Point &in = da >= 0 ? a : b, &out = da >= 0 ? b : a;
        const float inner = std::max(da, db), outer = std::min(da, db);
        const __m128 part = _mm_set1_ps(inner / (inner - outer));
        to[n++] = {in.at + (out.at - in.at) * part, in.colour + (out.colour - in.colour) * part,
                   in.st + (out.st - in.st) * part, -1};
    }
    return n;
}

// This is faces_away() for corners that may lie behind the eye.
bool clip_faces_away(__m128 a, __m128 b, __m128 c) {
    return a[0] * (b[1] * c[3] - b[3] * c[1]) - a[1] * (b[0] * c[3] - b[3] * c[0]) +
               a[3] * (b[0] * c[1] - b[1] * c[0]) >
           0;
}

// This has a bit for each plane that a point lies outside of.
int outside(__m128 p) {
    const __m128 w = all<3>(p);
    return (_mm_movemask_ps(_mm_cmpgt_ps(p, w)) & 7) |
           (_mm_movemask_ps(_mm_cmplt_ps(p, _mm_setzero_ps() - w)) & 7) << 3;
}

void paxVu1Px3_DrawScis(VectorUnit &vu) {
    _paxPx3VUMEM &m = memory(vu);
    auto &s = m.mMPRIM;
    if (!s.clip)
        return;
    const PX3_TRIANGLE &record = record_at(vu, s.clip);
    s.clip = 0;
    Triangle t;
    Point points[2][kMostPoints];
    int beyond = ~0;
    for (int k = 0; k < 3; k++) {
        t.vertex[k] = uint32_t(record.corner[k][0]) % kPx3BatchVertices;
        points[0][k].at = place(m.mLC_MTX, _mm_load_ps(m.vertex[t.vertex[k]].f));
        beyond &= outside(points[0][k].at);
    }
    if (beyond || (!s.bothSides && clip_faces_away(points[0][0].at, points[0][1].at, points[0][2].at)))
        return;
    shade(vu, m, record, t);
    for (int k = 0; k < 3; k++) {
        points[0][k].colour = t.colour[k];
        points[0][k].st = t.st[k];
        points[0][k].vertex = int(t.vertex[k]);
    }
    int count = 3;
    for (int plane = 0; plane < 6; plane++) // Near and far come first, since beyond them w may be 0.
        count = cut(points[plane & 1], count, points[~plane & 1], 2 - plane / 2, plane & 1 ? -1 : 1);
    if (count < 3)
        return;

    if (s.out != kPx3Buffer[s.buffer]) // What comes before it is drawn before it.
        send(vu);
    VuQuad *out = m.scissored;
    copy(*out, m.mGIF_GT3);
    out->d[0] = (out->d[0] & ~0x7fffull) | 0x8000 | uint64_t(count);
    out++;
    for (int i = 0; i < count; i++) {
        const Point &p = points[0][i];
        if (p.vertex >= 0) {
            out = put(out, p.st, m.screen[p.vertex].w, p.colour, load(m.xyzf[p.vertex].i));
            continue;
        }
        const __m128 screen = vu0Apply(m.mCS_MTX, p.at), q = _mm_set1_ps(1) / all<3>(screen);
        out = put(out, p.st, q[0], p.colour, packed(m, screen * q, all<3>(p.at)));
    }
    vu1_xgkick(vu, uint32_t(m.scissored - reinterpret_cast<VuQuad *>(&m)));
}

void paxVu1Px3_Nothing(VectorUnit &) {}

// The routines of these two kinds start at these addresses.
constexpr uint32_t kCommands = 4, kPointLights = 16;

void run_commands(VectorUnit &vu) {
    auto &s = memory(vu).mMPRIM;
    const int buffer = kPx3Buffer[s.buffer];
    const uint32_t *word = vu.memory[buffer + kPx3Commands].u;
    s.in = uint16_t(buffer + int(*word));
    s.out = uint16_t(buffer);
    s.clip = 0;
    uint32_t address;
    do {
        address = *++word;
        if (address < kCommands || address >= kPointLights)
            machine::stop("VU1: buffer %u holds no list of triangles", s.buffer);
        paxVu1Px3[address / 2].run(vu);
    } while (address != kCommands);
    vu.next = run_commands;
}

} // namespace

const VuEntry paxVu1Px3[] = {
    {paxVu1Px3_Vertices}, {paxVu1Px3_ObjectInitialize, VuEntry::kSelfContained},
    {paxVu1Px3_Xgkick},   {paxVu1Px3_Tex0},
    {paxVu1Px3_DrawPrim}, {paxVu1Px3_DrawPrimDbl},
    {paxVu1Px3_DrawScis}, {paxVu1Px3_Nothing},
    {paxVu1Px3_dpp<0>},   {paxVu1Px3_dpp<1>},
    {paxVu1Px3_dpp<2>},   {paxVu1Px3_dpp<3>},
    {paxVu1Px3_dpp<4>},   {paxVu1Px3_dpp<5>},
    {paxVu1Px3_dpp<6>},   {paxVu1Px3_dpp<7>},
};
const VuEntry *const paxVu1Px3_end = std::end(paxVu1Px3);

// A triangle is drawn as a fan, which clipping may turn into a longer one.
static void set_tag(Px3GifTag &tag, uint64_t prim) {
    tag[0] = gs::gif_tag(3, false, gs::kPacked, 3) | gs::tag_prim(gs::kPrimFan | gs::kPrimShaded | prim);
    tag[1] = gs::kModelRegisters;
}

void _paxPx3Vu1Init(_paxPx3VUMEM &m) {
    for (uint32_t i = 0; i < PX3_COMMANDS; i++)
        _mpg_addr_tbl[i] = kCommands + 2 * std::min<uint32_t>(i, PX3_DRAW_PRIM_NO_TEX);
    for (uint32_t i = 0; i < 8; i++)
        m.mPLGT_JMP[i][3] = kPointLights + 2 * i;
    m.mGS_MIN = {0, 0, 0, 64};
    m.mGS_MAX = {4095, 4095, 0, 16384};
    m.mGIF_TEX0[0] = gs::gif_tag(1, false, gs::kPacked, 1);
    m.mGIF_TEX0[1] = gs::TEX0_1;
    m.mXG_DUMMY[0] = gs::gif_tag(0, true, gs::kPacked, 0);
    for (int blend = 0; blend < 2; blend++) {
        const uint64_t bit = blend ? gs::kPrimBlended : 0;
        set_tag(m.mGIF_GT3_FON[blend], gs::kPrimTextured | gs::kPrimFogged | bit);
        set_tag(m.mGIF_GT3_FOFF[blend], gs::kPrimTextured | bit);
        set_tag(m.mGIF_G3_FON[blend], gs::kPrimFogged | bit);
        set_tag(m.mGIF_G3_FOFF[blend], bit);
    }
}
