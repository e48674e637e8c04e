// Where a primitive lies and how its values change over it, the same for every version of the rasterizer.
// Each of them compiles this for its own instructions, so they must not share it: hence the nameless
// namespace.
#pragma once
#include "console/gs/draw.h"
#include <cstdlib>
#include <emmintrin.h>
#include <initializer_list>

namespace gs {
namespace {

inline int nearest(float f) {
    return _mm_cvtss_si32(_mm_set_ss(f));
}
inline int truncated(float f) {
    return _mm_cvttss_si32(_mm_set_ss(f));
}
inline int larger(int a, int b) {
    return a > b ? a : b;
}
inline int smaller(int a, int b) {
    return a < b ? a : b;
}

// These change evenly over a primitive, by so much for each pixel.
enum { S, T, Q, Z, R, G, B, A, F, kValues = 12 };
struct alignas(32) Slopes {
    alignas(32) float at[kValues], dx[kValues], dy[kValues];
    float x, y;       // They start from this corner.
    double z, zx, zy; // A deep buffer's depth needs more than a float has.
};

// This finds the first pixel whose centre is at or behind a coordinate in 1/16 pixels.
inline int first_pixel(int at) {
    return (at + 7) >> 4;
}

// A side of a triangle starts from its upper end. Neighbours work out the same line, so no pixel between them
// is missed or drawn twice.
struct Side {
    float x, y, slope;
    int at(int row, int left, int right) const { // This is the first pixel right of it.
        float v = x + (float(row) + .5f - y) * slope - .5f;
        v = v > float(left) ? v : float(left);
        v = v < float(right) ? v : float(right);
        const int i = truncated(v);
        return i + (float(i) < v);
    }
};

struct Spans {
    int top, bottom; // The bottom row is outside.
    bool triangle;
    int left, right;          // Only a sprite has these.
    Side whole, upper, lower; // A triangle has a long side, and two opposite it.
    int middle;               // The lower one begins in this row.
    bool mirrored;            // The long side is on the right.
    void at(const Style &s, int y, int &from, int &to) const {
        if (!triangle) {
            from = left, to = right;
            return;
        }
        const int a = whole.at(y, s.left, s.right), b = (y < middle ? upper : lower).at(y, s.left, s.right);
        from = mirrored ? b : a, to = mirrored ? a : b;
    }
};

// A corner's values come in fours.
struct Values {
    __m128 four[kValues / 4];
};
inline Values values(const Style &s, const Vertex &v) {
    const __m128 q = _mm_set1_ps(v.q), zero = _mm_setzero_ps();
    const __m128 st = _mm_loadl_pi(zero, reinterpret_cast<const __m64 *>(&v.s)) *
                          _mm_loadl_pi(zero, reinterpret_cast<const __m64 *>(&s.scale_s)) +
                      q * _mm_set1_ps(s.shift);
    const __m128i bytes = _mm_cvtsi32_si128(int((v.colour & s.colour_and) | s.colour_or)), none = {};
    return {{_mm_movelh_ps(st, _mm_unpacklo_ps(q, _mm_set1_ps(float(v.z)))),
             _mm_cvtepi32_ps(_mm_unpacklo_epi16(_mm_unpacklo_epi8(bytes, none), none)),
             _mm_cvtepi32_ps(_mm_cvtsi32_si128(int(v.fog)))}};
}
inline void values(const Style &s, const Vertex &v, float *to) {
    const Values all = values(s, v);
    for (int i = 0; i < kValues / 4; i++)
        _mm_storeu_ps(to + 4 * i, all.four[i]);
}

// A triangle's corners are sorted from the top down; of two at one height, the earlier comes first.
struct Triangle {
    const Vertex *v[3];
    int x[3], y[3]; // These count 1/16 pixels.
    int64_t area;

    Triangle(const Style &s, const Vertex *corners) {
        const int a = corners[0].y << 2, b = corners[1].y << 2 | 1, c = corners[2].y << 2 | 2;
        const int first = smaller(smaller(a, b), c), last = larger(larger(a, b), c);
        const auto take = [&](int i, int key) {
            v[i] = corners + (key & 3);
            x[i] = v[i]->x - s.offset_x, y[i] = (key >> 2) - s.offset_y;
        };
        take(0, first), take(1, a + b + c - first - last), take(2, last);
        area = int64_t(x[1] - x[0]) * (y[2] - y[0]) - int64_t(x[2] - x[0]) * (y[1] - y[0]);
    }

    // This is false if it covers nothing between the rows top and bottom.
    [[gnu::always_inline]] bool find_spans(int top, int bottom, Spans &spans) const {
        spans.top = larger(first_pixel(y[0]), top), spans.bottom = smaller(first_pixel(y[2]), bottom);
        if (!area || spans.top >= spans.bottom)
            return false;
        const auto side = [&](int from, int to) { // A level side has no rows, so its slope doesn't matter.
            return Side{float(x[from]) / 16.f, float(y[from]) / 16.f,
                        float(x[to] - x[from]) / float(larger(y[to] - y[from], 1))};
        };
        spans.triangle = true;
        spans.whole = side(0, 2), spans.upper = side(0, 1), spans.lower = side(1, 2);
        spans.middle = first_pixel(y[1]);
        spans.mirrored = area < 0;
        return true;
    }

    [[gnu::always_inline]] void find_slopes(const Style &s, Slopes &p) const {
        p.x = float(x[0]) / 16.f, p.y = float(y[0]) / 16.f;
        const float x1 = float(x[1] - x[0]) / 16.f, y1 = float(y[1] - y[0]) / 16.f,
                    x2 = float(x[2] - x[0]) / 16.f, y2 = float(y[2] - y[0]) / 16.f;
        // Thinner than 1/16 pixel, it has no slopes worth the name.
        const float k = std::llabs(area) >= y[2] - y[0] ? 256.f / float(area) : 0;
        const Values a0 = values(s, *v[0]), a1 = values(s, *v[1]), a2 = values(s, *v[2]);
#pragma GCC unroll 3
        for (int i = 0; i < kValues / 4; i++) {
            const __m128 d1 = a1.four[i] - a0.four[i], d2 = a2.four[i] - a0.four[i];
            _mm_store_ps(p.at + 4 * i, a0.four[i]);
            _mm_store_ps(p.dx + 4 * i, (d1 * y2 - d2 * y1) * k);
            _mm_store_ps(p.dy + 4 * i, (d2 * x1 - d1 * x2) * k);
        }
        if (s.depth->bits == 32) {
            const double z0 = v[0]->z, z1 = v[1]->z - z0, z2 = v[2]->z - z0;
            p.z = z0, p.zx = (z1 * y2 - z2 * y1) * k, p.zy = (z2 * x1 - z1 * x2) * k;
        }
        if (s.uv) // Texel coordinates are those of the pixel's corner.
            for (int i : {S, T})
                p.at[i] -= .5f * (p.dx[i] + p.dy[i]);
    }
};

inline bool sprite(const Style &s, const Vertex *v, int top, int bottom, Spans &spans, Slopes &p) {
    const int x0 = v[0].x - s.offset_x, y0 = v[0].y - s.offset_y, x1 = v[1].x - s.offset_x,
              y1 = v[1].y - s.offset_y;
    spans.triangle = false;
    spans.left = larger(first_pixel(smaller(x0, x1)), s.left);
    spans.right = smaller(first_pixel(larger(x0, x1)), s.right);
    spans.top = larger(first_pixel(smaller(y0, y1)), top);
    spans.bottom = smaller(first_pixel(larger(y0, y1)), bottom);
    if (spans.left >= spans.right || spans.top >= spans.bottom)
        return false;
    p = {};
    p.x = float(x0) / 16.f, p.y = float(y0) / 16.f, p.z = v[1].z;
    alignas(32) float first[kValues];
    values(s, v[0], first);
    values(s, v[1], p.at); // Depth, colour and fog are the second corner's.
    const float s1 = p.at[S] / p.at[Q], t1 = p.at[T] / p.at[Q];
    p.at[S] = first[S] / first[Q], p.at[T] = first[T] / first[Q], p.at[Q] = 1;
    p.dx[S] = (s1 - p.at[S]) * 16.f / float(x1 - x0);
    p.dy[T] = (t1 - p.at[T]) * 16.f / float(y1 - y0);
    if (s.uv)
        p.at[S] -= .5f * p.dx[S], p.at[T] -= .5f * p.dy[T];
    return true;
}

} // namespace
} // namespace gs
