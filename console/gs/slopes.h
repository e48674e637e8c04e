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

// What changes evenly over a primitive, per pixel.
enum { S, T, Q, Z, R, G, B, A, F, kValues = 16 };
struct alignas(32) Slopes {
    float at[kValues], dx[kValues], dy[kValues];
    float x, y;       // the corner that they start from
    double z, zx, zy; // depth for deep buffers, which needs more than a float has
};

// The first pixel whose centre is at or behind this coordinate, in 1/16 pixels.
inline int first_pixel(int at) {
    return (at + 7) >> 4;
}

// A side of a triangle, from its upper end. Neighbours work out the same line, so no pixel between them is
// missed or drawn twice.
struct Side {
    float x, y, slope;
    int at(int row, int left, int right) const { // the first pixel right of it
        float v = x + (float(row) + .5f - y) * slope - .5f;
        v = v > float(left) ? v : float(left);
        v = v < float(right) ? v : float(right);
        const int i = truncated(v);
        return i + (float(i) < v);
    }
};

struct Spans {
    int top, bottom; // rows; the bottom one is outside
    bool triangle;
    int left, right;          // of a sprite
    Side whole, upper, lower; // of a triangle: the long side, and the two opposite it
    int middle;               // the lower one's first row
    bool mirrored;            // the long side is on the right
    void at(const Style &s, int y, int &from, int &to) const {
        if (!triangle) {
            from = left, to = right;
            return;
        }
        const int a = whole.at(y, s.left, s.right), b = (y < middle ? upper : lower).at(y, s.left, s.right);
        from = mirrored ? b : a, to = mirrored ? a : b;
    }
};

inline void values(const Style &s, const Vertex &v, float *to) {
    to[S] = v.s * s.scale_s + v.q * s.shift;
    to[T] = v.t * s.scale_t + v.q * s.shift;
    to[Q] = v.q;
    to[Z] = float(v.z);
    const uint32_t colour = (v.colour & s.colour_and) | s.colour_or;
    for (int c = 0; c < 4; c++)
        to[R + c] = float(int(colour >> 8 * c & 255));
    to[F] = float(int(v.fog));
    for (int i = F + 1; i < kValues; i++)
        to[i] = 0;
}

// False: it covers nothing between the rows top..bottom.
inline bool triangle(const Style &s, const Vertex *v, int top, int bottom, Spans &spans, Slopes &p) {
    int order[3] = {0, 1, 2};
    auto swap = [&](int a, int b) {
        if (v[order[b]].y < v[order[a]].y) {
            const int o = order[a];
            order[a] = order[b], order[b] = o;
        }
    };
    swap(0, 1), swap(1, 2), swap(0, 1);
    int x[3], y[3]; // 1/16 pixels
    for (int i = 0; i < 3; i++)
        x[i] = v[order[i]].x - s.offset_x, y[i] = v[order[i]].y - s.offset_y;
    const int64_t area = int64_t(x[1] - x[0]) * (y[2] - y[0]) - int64_t(x[2] - x[0]) * (y[1] - y[0]);
    spans.top = larger(first_pixel(y[0]), top), spans.bottom = smaller(first_pixel(y[2]), bottom);
    if (!area || spans.top >= spans.bottom)
        return false;

    auto side = [&](int from, int to) {
        const int dy = y[to] - y[from];
        return Side{float(x[from]) / 16.f, float(y[from]) / 16.f,
                    dy ? float(x[to] - x[from]) / float(dy) : 0};
    };
    spans.triangle = true;
    spans.whole = side(0, 2), spans.upper = side(0, 1), spans.lower = side(1, 2);
    spans.middle = first_pixel(y[1]);
    spans.mirrored = area < 0;

    alignas(32) float a1[kValues], a2[kValues];
    values(s, v[order[0]], p.at);
    values(s, v[order[1]], a1);
    values(s, v[order[2]], a2);
    p.x = float(x[0]) / 16.f, p.y = float(y[0]) / 16.f;
    const float x1 = float(x[1] - x[0]) / 16.f, y1 = float(y[1] - y[0]) / 16.f,
                x2 = float(x[2] - x[0]) / 16.f, y2 = float(y[2] - y[0]) / 16.f;
    // Thinner than 1/16 pixel, it has no slopes worth the name.
    const float k = std::llabs(area) >= y[2] - y[0] ? 256.f / float(area) : 0;
    for (int i = 0; i < kValues; i++) {
        const float d1 = a1[i] - p.at[i], d2 = a2[i] - p.at[i];
        p.dx[i] = (d1 * y2 - d2 * y1) * k;
        p.dy[i] = (d2 * x1 - d1 * x2) * k;
    }
    if (s.depth->bits == 32) {
        const double z0 = v[order[0]].z, z1 = v[order[1]].z - z0, z2 = v[order[2]].z - z0;
        p.z = z0, p.zx = (z1 * y2 - z2 * y1) * k, p.zy = (z2 * x1 - z1 * x2) * k;
    }
    if (s.uv) // texel coordinates are those of the pixel's corner
        for (int i : {S, T})
            p.at[i] -= .5f * (p.dx[i] + p.dy[i]);
    return true;
}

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
    values(s, v[1], p.at); // depth, colour and fog are the second corner's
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
