// The rasterizer, one pixel after the other: every storage mode, test and blend. It defines the picture; the
// fast version does the same steps for eight pixels at a time and must agree bit for bit. So values are
// functions of the pixel's place, never sums carried along a row, and rounding happens at the same points.
#include "console/gs/draw.h"
#include <algorithm>
#include <cstdlib>
#include <emmintrin.h>

namespace gs {

// What changes evenly over a primitive, per pixel.
enum { S, T, Q, Z, R, G, B, A, F, kValues };
struct Slopes {
    float x, y; // the corner that they start from
    float at[kValues], dx[kValues], dy[kValues];
    double z, zx, zy; // depth in the deep buffers needs more than a float's 24 bits
};

static int nearest(float f) {
    return _mm_cvtss_si32(_mm_set_ss(f));
}
static int truncated(float f) {
    return _mm_cvttss_si32(_mm_set_ss(f));
}

// The first pixel whose centre is at or behind this coordinate, in 1/16 pixels.
static int first_pixel(int at) {
    return (at + 7) >> 4;
}

static void values(const Style &style, const Vertex &v, float *to) {
    to[S] = v.s * style.scale_s;
    to[T] = v.t * style.scale_t;
    to[Q] = v.q;
    to[Z] = float(v.z);
    const uint32_t colour = (v.colour & style.colour_and) | style.colour_or;
    for (int c = 0; c < 4; c++)
        to[R + c] = float(colour >> 8 * c & 255);
    to[F] = float(v.fog);
}

static uint32_t read_frame(const Style &s, const uint8_t *p) {
    if (s.frame->bits == 32)
        return *reinterpret_cast<const uint32_t *>(p);
    const uint32_t c = *reinterpret_cast<const uint16_t *>(p);
    return (c & 31) << 3 | (c & 0x3e0) << 6 | (c & 0x7c00) << 9 | (c >> 15) << 31;
}

static void write_frame(const Style &s, uint8_t *p, uint32_t colour, uint32_t mask) {
    if (s.frame->bits == 32) {
        uint32_t &word = *reinterpret_cast<uint32_t *>(p);
        word = (word & ~mask) | (colour & mask);
        return;
    }
    auto narrow = [](uint32_t c) {
        return (c >> 3 & 31) | (c >> 6 & 0x3e0) | (c >> 9 & 0x7c00) | (c >> 16 & 0x8000);
    };
    uint16_t &word = *reinterpret_cast<uint16_t *>(p);
    word = uint16_t((word & ~narrow(mask)) | (narrow(colour) & narrow(mask)));
}

static bool compare(int how, int a, int b) {
    switch (how) {
    case 0:
        return false;
    case 2:
        return a < b;
    case 3:
        return a <= b;
    case 4:
        return a == b;
    case 5:
        return a >= b;
    case 6:
        return a > b;
    case 7:
        return a != b;
    default:
        return true;
    }
}

// The texture's colour at (u, v) in 1/16 texels, four times as large: two bits are left of the fraction.
static void sample(const Style &s, int u, int v, int *colour) {
    u = std::min(std::max(u, s.low_u), s.high_u) & s.mask_u;
    v = std::min(std::max(v, s.low_v), s.high_v) & s.mask_v;
    const Texel *t = s.texture.texel + ((v >> 4) << s.texture.w) + (v >> 4) * kTextureMargin + (u >> 4);
    const int fu = u & 15, fv = v & 15;
    for (int c = 0; c < 4; c++) {
        auto channel = [c](uint32_t texel) { return int(texel >> 8 * c & 255); };
        const int above = channel(t[0].here) * (16 - fu) + channel(t[1].here) * fu;
        const int below = channel(t[0].below) * (16 - fu) + channel(t[1].below) * fu;
        colour[c] = (above * 16 + (below - above) * fv) >> 6;
    }
}

static void shade(const Style &s, const Slopes &p, const float *row, float x, const int *vertex, int fog,
                  int *c) {
    if (s.textured) {
        const float r = 1.f / (row[Q] + x * p.dx[Q]);
        int t[4];
        sample(s, nearest((row[S] + x * p.dx[S]) * r + s.shift),
               nearest((row[T] + x * p.dx[T]) * r + s.shift), t);
        for (int i = 0; i < 4; i++)
            c[i] = std::min(t[i] * vertex[i] >> 16, 255);
    } else {
        for (int i = 0; i < 4; i++)
            c[i] = vertex[i] >> 7;
    }
    if (s.fogged) {
        const int k = 255 * 128 - fog, rate = k + (k >> 8);
        for (int i = 0; i < 3; i++)
            c[i] += ((int(s.fog_colour >> 8 * i & 255) - c[i]) * rate + 0x4000) >> 15;
    }
}

static void blend(const Style &s, int *c, uint32_t old) {
    int d[4];
    for (int i = 0; i < 4; i++)
        d[i] = old >> 8 * i & 255;
    const int factor = s.c == 0 ? c[3] : s.c == 1 ? d[3] : s.fixed_alpha;
    for (int i = 0; i < 3; i++) {
        const int choice[4] = {c[i], d[i], 0, 0};
        c[i] = ((choice[s.a] - choice[s.b]) * factor >> 7) + choice[s.d];
    }
}

static void draw_row(const Style &s, const Slopes &p, int y, int x0, int x1) {
    const float dy = float(y) + .5f - p.y;
    float row[kValues];
    for (int i = 0; i < kValues; i++)
        row[i] = p.at[i] + dy * p.dy[i];
    const double row_z = p.z + dy * p.zy;
    const bool deep = s.depth->bits == 32;
    uint8_t *frame = nullptr, *depth = nullptr;
    int base[5];
    for (int x = x0; x < x1; x++) {
        const int lane = x & 7;
        if (x == x0 || lane == 0) { // eight pixels lie together, and their colours start from the first
            const int g = x & ~7;
            frame = memory + block_address(*s.frame, s.frame_base, s.width, g, y) +
                    block_offset(*s.frame, g, y) / 8;
            depth = memory + block_address(*s.depth, s.depth_base, s.width, g, y) +
                    block_offset(*s.depth, g, y) / 8;
            const float dx = float(g) + .5f - p.x;
            for (int i = 0; i < 5; i++)
                base[i] = nearest((row[R + i] + dx * p.dx[R + i]) * 128.f);
        }
        const float dx = float(x) + .5f - p.x;

        uint8_t *const at_depth = depth + lane * (s.depth->bits / 8);
        uint32_t z, old_z;
        if (deep) {
            z = uint32_t(std::min(std::max(row_z + dx * p.zx, 0.), double(s.depth_bits)));
            old_z = *reinterpret_cast<uint32_t *>(at_depth) & s.depth_bits;
        } else {
            z = std::min(std::max(truncated(row[Z] + dx * p.dx[Z]), 0), 65535);
            old_z = *reinterpret_cast<uint16_t *>(at_depth);
        }
        if (s.depth_test == 0 || (s.depth_test == 2 && z < old_z) || (s.depth_test == 3 && z <= old_z))
            continue;

        int vertex[5], c[4];
        for (int i = 0; i < 5; i++) {
            const int step = nearest(p.dx[R + i] * 128.f * float(lane));
            vertex[i] = std::max<int>(int16_t(uint32_t(base[i]) + uint32_t(step)), 0);
        }
        shade(s, p, row, dx, vertex, vertex[4], c);

        uint32_t mask = s.frame_mask;
        bool write_depth = s.depth_write;
        if (!compare(s.alpha_test, c[3], s.alpha_reference)) {
            if (s.alpha_fail == 0)
                continue;
            if (s.alpha_fail == 2)
                mask = 0;
            else
                write_depth = false;
            if (s.alpha_fail == 3)
                mask &= 0xffffff;
        }
        uint8_t *const at_frame = frame + lane * (s.frame->bits / 8);
        uint32_t old = read_frame(s, at_frame);
        if (s.frame24)
            old = (old & 0xffffff) | 0x80000000;
        if (s.destination_test >= 0 && int(old >> 31) != s.destination_test)
            continue;
        if (s.blended)
            blend(s, c, old);
        uint32_t colour = uint32_t(c[3] | s.force_alpha) << 24;
        for (int i = 0; i < 3; i++) {
            int v = c[i] + (s.dithered ? s.dither[(y & 3) * 4 + (x & 3)] : 0);
            if (s.clamped)
                v = std::min(std::max(v, 0), 255);
            colour |= uint32_t(v & 255) << 8 * i;
        }
        write_frame(s, at_frame, colour, mask);
        if (write_depth) {
            if (deep) {
                uint32_t &word = *reinterpret_cast<uint32_t *>(at_depth);
                word = (word & ~s.depth_bits) | z;
            } else {
                *reinterpret_cast<uint16_t *>(at_depth) = uint16_t(z);
            }
        }
    }
}

// A side of a triangle, from its upper end. Neighbours work out the same line, so no pixel between them is
// missed or drawn twice.
struct Side {
    float x, y, slope;
    int at(int row, int left, int right) const { // the first pixel right of it
        const float v =
            std::min(std::max(x + (float(row) + .5f - y) * slope - .5f, float(left)), float(right));
        const int i = truncated(v);
        return i + (float(i) < v);
    }
};

static void draw_triangle(const Style &s, const Vertex *v) {
    struct Corner {
        int x, y; // 1/16 pixels
        const Vertex *v;
    } c[3];
    for (int i = 0; i < 3; i++)
        c[i] = {v[i].x - s.offset_x, v[i].y - s.offset_y, &v[i]};
    if (c[1].y < c[0].y)
        std::swap(c[0], c[1]);
    if (c[2].y < c[1].y)
        std::swap(c[1], c[2]);
    if (c[1].y < c[0].y)
        std::swap(c[0], c[1]);
    const int64_t area =
        int64_t(c[1].x - c[0].x) * (c[2].y - c[0].y) - int64_t(c[2].x - c[0].x) * (c[1].y - c[0].y);
    const int top = std::max(first_pixel(c[0].y), s.top), bottom = std::min(first_pixel(c[2].y), s.bottom);
    if (!area || top >= bottom)
        return;

    auto px = [](int at) { return float(at) / 16.f; };
    Slopes p = {};
    p.x = px(c[0].x), p.y = px(c[0].y);
    float a[3][kValues];
    for (int i = 0; i < 3; i++)
        values(s, *c[i].v, a[i]);
    std::copy_n(a[0], kValues, p.at);
    p.z = c[0].v->z;
    // Thinner than 1/16 pixel, it has no slopes worth the name.
    if (std::abs(area) >= c[2].y - c[0].y) {
        const float x1 = px(c[1].x - c[0].x), y1 = px(c[1].y - c[0].y), x2 = px(c[2].x - c[0].x),
                    y2 = px(c[2].y - c[0].y), k = 256.f / float(area);
        for (int i = 0; i < kValues; i++) {
            const float a1 = a[1][i] - a[0][i], a2 = a[2][i] - a[0][i];
            p.dx[i] = (a1 * y2 - a2 * y1) * k;
            p.dy[i] = (a2 * x1 - a1 * x2) * k;
        }
        const double z1 = double(c[1].v->z) - c[0].v->z, z2 = double(c[2].v->z) - c[0].v->z,
                     kz = 256. / double(area);
        p.zx = (z1 * y2 - z2 * y1) * kz;
        p.zy = (z2 * x1 - z1 * x2) * kz;
    }
    if (s.uv)
        for (int i : {S, T})
            p.at[i] -= .5f * (p.dx[i] + p.dy[i]);

    auto side = [&](const Corner &from, const Corner &to) {
        const int dy = to.y - from.y;
        return Side{px(from.x), px(from.y), dy ? float(to.x - from.x) / float(dy) : 0};
    };
    const Side whole = side(c[0], c[2]), upper = side(c[0], c[1]), lower = side(c[1], c[2]);
    const int middle = first_pixel(c[1].y);
    for (int y = top; y < bottom; y++) {
        int left = whole.at(y, s.left, s.right), right = (y < middle ? upper : lower).at(y, s.left, s.right);
        if (area < 0)
            std::swap(left, right);
        draw_row(s, p, y, left, right);
    }
}

static void draw_sprite(const Style &s, const Vertex *v) {
    const Vertex *a = &v[0], *b = &v[1];
    const int x0 = a->x - s.offset_x, y0 = a->y - s.offset_y, x1 = b->x - s.offset_x, y1 = b->y - s.offset_y;
    Slopes p = {};
    p.x = float(x0) / 16.f, p.y = float(y0) / 16.f;
    float from[kValues], to[kValues];
    values(s, *a, from);
    values(s, *b, p.at); // depth, colour and fog are the second corner's
    std::copy_n(p.at, kValues, to);
    p.z = b->z;
    p.at[Q] = 1;
    p.at[S] = from[S] / from[Q], p.at[T] = from[T] / from[Q];
    if (x1 != x0)
        p.dx[S] = (to[S] / to[Q] - p.at[S]) / (float(x1 - x0) / 16.f);
    if (y1 != y0)
        p.dy[T] = (to[T] / to[Q] - p.at[T]) / (float(y1 - y0) / 16.f);
    if (s.uv)
        p.at[S] -= .5f * p.dx[S], p.at[T] -= .5f * p.dy[T];
    const int left = std::max(first_pixel(std::min(x0, x1)), s.left),
              right = std::min(first_pixel(std::max(x0, x1)), s.right);
    for (int y = std::max(first_pixel(std::min(y0, y1)), s.top);
         y < std::min(first_pixel(std::max(y0, y1)), s.bottom); y++)
        draw_row(s, p, y, left, right);
}

// A pixel for each step along the longer way.
static void draw_line(const Style &s, const Vertex *v) {
    const Vertex *a = &v[0], *b = &v[1];
    const bool steep = std::abs(b->y - a->y) > std::abs(b->x - a->x);
    if (steep ? b->y < a->y : b->x < a->x)
        std::swap(a, b);
    const float x0 = float(a->x - s.offset_x) / 16.f, y0 = float(a->y - s.offset_y) / 16.f;
    const float w = float(b->x - a->x) / 16.f, h = float(b->y - a->y) / 16.f, length = steep ? h : w;
    if (length == 0)
        return;
    Slopes p = {};
    p.x = x0, p.y = y0, p.z = a->z;
    float to[kValues];
    values(s, *a, p.at);
    values(s, *b, to);
    for (int i = 0; i < kValues; i++)
        (steep ? p.dy : p.dx)[i] = (to[i] - p.at[i]) / length;
    (steep ? p.zy : p.zx) = (double(b->z) - a->z) / length;
    if (steep) {
        const int end = std::min(first_pixel(b->y - s.offset_y), s.bottom);
        for (int y = std::max(first_pixel(a->y - s.offset_y), s.top); y < end; y++) {
            const float x = x0 + (float(y) + .5f - y0) * (w / h);
            if (x >= float(s.left) && x < float(s.right))
                draw_row(s, p, y, truncated(x), truncated(x) + 1);
        }
    } else {
        const int end = std::min(first_pixel(b->x - s.offset_x), s.right);
        for (int x = std::max(first_pixel(a->x - s.offset_x), s.left); x < end; x++) {
            const float y = y0 + (float(x) + .5f - x0) * (h / w);
            if (y >= float(s.top) && y < float(s.bottom))
                draw_row(s, p, truncated(y), x, x + 1);
        }
    }
}

static void draw_point(const Style &s, const Vertex *v) {
    const int x = (v->x - s.offset_x) >> 4, y = (v->y - s.offset_y) >> 4;
    if (x < s.left || x >= s.right || y < s.top || y >= s.bottom)
        return;
    Slopes p = {};
    values(s, *v, p.at);
    p.z = v->z;
    draw_row(s, p, y, x, x + 1);
}

void draw(const Style &s, Shape shape, const Vertex *v) {
    switch (shape) {
    case Shape::point:
        return draw_point(s, v);
    case Shape::line:
        return draw_line(s, v);
    case Shape::triangle:
        return draw_triangle(s, v);
    case Shape::sprite:
        return draw_sprite(s, v);
    }
}

} // namespace gs
