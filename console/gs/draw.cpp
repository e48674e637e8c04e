// The rasterizer, one pixel after the other: every storage mode, test and blend. It defines the picture; the
// fast version does the same steps for eight pixels at a time and must agree bit for bit. So values are
// functions of the pixel's place, never sums carried along a row, and rounding happens at the same points.
#include "console/gs/slopes.h"
#include <algorithm>

namespace gs {

// 16-bit pixels are widened to the 32-bit layout with zeros below, so 31 becomes 248, and the
// single alpha bit becomes 0 or 128.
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
    // The mask is narrowed just like the colour. Mask bits that stand for the lowest three bits of
    // a channel thus have no effect in a 16-bit buffer, and of alpha only the top bit counts.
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

// This gives the texture's colour at (u, v) in 1/16 texels. It is 16 times as large, to keep the fraction.
static void sample(const Style &s, int u, int v, int *colour) {
    u = std::min(std::max(u, s.low_u), s.high_u) & s.mask_u;
    v = std::min(std::max(v, s.low_v), s.high_v) & s.mask_v;
    // A row holds the texture's width and a margin. Only u itself is clamped and wrapped, so for
    // the last column the right neighbour `t[1]` comes from the margin; the row below is stored in
    // each texel.
    const Texel *t = s.texture.texel + ((v >> 4) << s.texture.w) + (v >> 4) * kTextureMargin + (u >> 4);
    const int fu = u & 15, fv = v & 15;
    for (int c = 0; c < 4; c++) {
        auto channel = [c](uint32_t texel) { return int(texel >> 8 * c & 255); };
        const int above = channel(t[0].here) * (16 - fu) + channel(t[1].here) * fu;
        const int below = channel(t[0].below) * (16 - fu) + channel(t[1].below) * fu;
        // Halfway down (fv 8) between 1600 and 3200 the term is 1600 * 16384, which after rounding
        // and the shift is 800; the result 2400 stands for 150.
        colour[c] = above + (((below - above) * (fv << 11) + 0x4000) >> 15);
    }
}

// `vertex` is the corners' colour, 32 times as large, and may be rounded to just below 0. So may the result.
static void shade(const Style &s, const Slopes &p, const float *row, float x, const int *vertex, int *c) {
    if (s.textured) {
        // S, T and Q change evenly across the screen, but the quotients don't, so the division has
        // to be done anew at each pixel.
        const float r = 1.f / (row[Q] + x * p.dx[Q]);
        int t[4];
        sample(s, nearest((row[S] + x * p.dx[S]) * r), nearest((row[T] + x * p.dx[T]) * r), t);
        // A vertex colour of 128 leaves the texel as it is: 200 arrives as 3200, and 3200 * 4096
        // >> 16 is 200 again. Only the upper end is limited here.
        for (int i = 0; i < 4; i++)
            c[i] = std::min(t[i] * vertex[i] >> 16, 255);
    } else {
        for (int i = 0; i < 4; i++)
            c[i] = vertex[i] >> 5;
    }
    if (s.fogged) {
        // A fog value of 255 gives rate 0. A value of 0 gives k = 8160 and 32640 + 127 = 32767.
        // Values just below 0 are raised first, or the rate would pass that limit.
        const int k = 255 * 32 - std::max(vertex[4], 0), rate = k * 4 + (k >> 6); // 32767 is all fog.
        for (int i = 0; i < 3; i++)
            c[i] += ((int(s.fog_colour >> 8 * i & 255) - c[i]) * rate + 0x4000) >> 15;
    }
}

static void blend(const Style &s, int *c, uint32_t old) {
    int d[4];
    for (int i = 0; i < 4; i++)
        d[i] = old >> 8 * i & 255;
    // A factor of 128 counts as one. With new 200, old 100 and factor 64, (200 - 100) * 64 >> 7
    // added to the old colour gives 150. The result may leave 0 to 255; draw_row deals with that
    // when it packs the colour.
    const int factor = s.c == 0 ? c[3] : s.c == 1 ? d[3] : s.fixed_alpha;
    for (int i = 0; i < 3; i++) {
        const int choice[4] = {c[i], d[i], 0, 0};
        c[i] = ((choice[s.a] - choice[s.b]) * factor >> 7) + choice[s.d];
    }
}

// This draws the pixels from x0 up to but not including x1. Lines and points come here too, one
// pixel at a time, so all shapes share the same tests and rounding.
static void draw_row(const Style &s, const Slopes &p, int y, int x0, int x1) {
    const float dy = float(y) + .5f - p.y;
    float row[kValues];
    for (int i = 0; i < kValues; i++)
        row[i] = p.at[i] + dy * p.dy[i];
    const double row_z = p.z + double(dy) * p.zy;
    const bool deep = s.depth->bits == 32;
    uint8_t *frame = nullptr, *depth = nullptr;
    int base[5];
    for (int x = x0; x < x1; x++) {
        const int lane = x & 7;
        if (x == x0 || lane == 0) { // Eight pixels lie together, and their colours start from the first.
            // The group begins at a multiple of eight even when the row doesn't: x0 = 13 gives g =
            // 8 and lane 5. So a pixel's colour doesn't depend on where its row starts.
            const int g = x & ~7;
            frame = s.memory + block_address(*s.frame, s.frame_base, s.width, g, y) +
                    block_offset(*s.frame, g, y) / 8;
            depth = s.memory + block_address(*s.depth, s.depth_base, s.width, g, y) +
                    block_offset(*s.depth, g, y) / 8;
            const float dx = float(g) + .5f - p.x;
            for (int i = 0; i < 5; i++)
                base[i] = nearest((row[R + i] + dx * p.dx[R + i]) * 32.f);
        }
        const float dx = float(x) + .5f - p.x;

        uint32_t nothing = 0;
        // Without depth the code below works on a zero on the stack, and the depth buffer isn't
        // touched.
        uint8_t *const at_depth =
            s.uses_depth ? depth + lane * (s.depth->bits / 8) : reinterpret_cast<uint8_t *>(&nothing);
        int64_t z, old_z;
        if (deep) {
            // A float has too few bits for 32-bit depths, so these are worked out in double. The
            // limits also keep z within depth_bits, which the packing further down relies on.
            z = int64_t(std::min(std::max(row_z + double(dx) * p.zx, 0.), double(s.depth_bits)));
            old_z = *reinterpret_cast<uint32_t *>(at_depth) & s.depth_bits;
        } else {
            // This value isn't limited before the test; only the write below holds it to 16 bits.
            z = truncated(row[Z] + dx * p.dx[Z]);
            old_z = *reinterpret_cast<uint16_t *>(at_depth);
        }
        if (s.depth_test == 0 || (s.depth_test == 2 && z < old_z) || (s.depth_test == 3 && z <= old_z))
            continue;

        int vertex[5], c[4];
        for (int i = 0; i < 5; i++) {
            // The step within the group is rounded apart from the base, and the sum is cut to 16
            // bits. Rounding the exact value once instead could differ in the last bit from the
            // fast version.
            const int step = nearest(p.dx[R + i] * 32.f * float(lane));
            vertex[i] = int16_t(uint32_t(base[i]) + uint32_t(step));
        }
        shade(s, p, row, dx, vertex, c);
        const int alpha = std::max(c[3], 0);

        uint32_t mask = s.frame_mask;
        bool write_depth = s.depth_write;
        // A pixel that fails the alpha test may still write something: nothing with alpha_fail 0,
        // the colour alone with 1, the depth alone with 2, and the colour without its alpha with
        // 3.
        if (!compare(s.alpha_test, alpha, s.alpha_reference)) {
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
        // The top byte isn't alpha here, so the old alpha reads as 128, which is one to the blend
        // and passes a destination test for 1.
        if (s.frame24)
            old = (old & 0xffffff) | 0x80000000;
        // A negative value switches this test off; otherwise the old alpha's top bit must equal
        // it.
        if (s.destination_test >= 0 && int(old >> 31) != s.destination_test)
            continue;
        if (s.blended)
            blend(s, c, old);
        uint32_t colour = uint32_t(alpha | s.force_alpha) << 24;
        for (int i = 0; i < 3; i++) {
            // The dither value depends on the place within 4 x 4 pixels. It is added before the
            // limits; without clamping only the low eight bits stay, so 260 becomes 4.
            int v = c[i] + (s.dithered ? s.dither[(y & 3) * 4 + (x & 3)] : 0);
            if (s.clamped)
                v = std::min(std::max(v, 0), 255);
            colour |= uint32_t(v & 255) << 8 * i;
        }
        write_frame(s, at_frame, colour, mask);
        if (write_depth) {
            if (deep) {
                uint32_t &word = *reinterpret_cast<uint32_t *>(at_depth);
                // Bits outside depth_bits keep what they held.
                word = (word & ~s.depth_bits) | uint32_t(z);
            } else {
                *reinterpret_cast<uint16_t *>(at_depth) =
                    uint16_t(std::min<int64_t>(std::max<int64_t>(z, 0), 65535));
            }
        }
    }
}

// A line has a pixel for each step along the longer way.
static void draw_line(const Style &s, const Vertex *v, int top, int bottom) {
    const Vertex *a = &v[0], *b = &v[1];
    // After the swap the line runs from a to b with growing y if steep, else with growing x, so
    // `length` can't be negative. A line at exactly 45 degrees counts as not steep.
    const bool steep = std::abs(b->y - a->y) > std::abs(b->x - a->x);
    if (steep ? b->y < a->y : b->x < a->x)
        std::swap(a, b);
    const float x0 = float(a->x - s.offset_x) / 16.f, y0 = float(a->y - s.offset_y) / 16.f;
    const float w = float(b->x - a->x) / 16.f, h = float(b->y - a->y) / 16.f, length = steep ? h : w;
    // Both ends are the same point then; nothing is drawn, and the divisions by the length below
    // never meet a 0.
    if (length == 0)
        return;
    Slopes p = {};
    p.x = x0, p.y = y0, p.z = a->z;
    float to[kValues];
    values(s, *a, p.at);
    values(s, *b, to);
    // Values change along the longer way only; the slopes across it stay 0.
    for (int i = 0; i < kValues; i++)
        (steep ? p.dy : p.dx)[i] = (to[i] - p.at[i]) / length;
    (steep ? p.zy : p.zx) = (double(b->z) - a->z) / length;
    if (steep) {
        const int end = std::min(first_pixel(b->y - s.offset_y), bottom);
        for (int y = std::max(first_pixel(a->y - s.offset_y), top); y < end; y++) {
            const float x = x0 + (float(y) + .5f - y0) * (w / h);
            if (x >= float(s.left) && x < float(s.right))
                draw_row(s, p, y, truncated(x), truncated(x) + 1);
        }
        return;
    }
    int begin = std::max(first_pixel(a->x - s.offset_x), s.left),
        end = std::min(first_pixel(b->x - s.offset_x), s.right);
    if (h != 0) { // Only the part near these rows matters.
        // These are the places where the line crosses the first and the last edge of the rows. The
        // two pixels added on either side take up rounding, as the test in the loop decides for
        // each pixel. Comparing as floats first keeps the far-off crossings of a nearly level line
        // from being turned into an int.
        const float from = x0 + (float(h > 0 ? top : bottom) - y0) * (w / h),
                    to = x0 + (float(h > 0 ? bottom : top) - y0) * (w / h);
        if (from > float(begin) + 2)
            begin = from < float(end) ? truncated(from) - 2 : end;
        if (to < float(end) - 2)
            end = to > float(begin) ? truncated(to) + 2 : begin;
    }
    for (int x = begin; x < end; x++) {
        const float y = y0 + (float(x) + .5f - x0) * (h / w);
        if (y >= float(top) && y < float(bottom))
            draw_row(s, p, truncated(y), x, x + 1);
    }
}

static void draw_point(const Style &s, const Vertex *v, int top, int bottom) {
    // The shift rounds down to the pixel that holds the point: 39 sixteenths lie in pixel 2.
    const int x = (v->x - s.offset_x) >> 4, y = (v->y - s.offset_y) >> 4;
    if (x < s.left || x >= s.right || y < top || y >= bottom)
        return;
    // All slopes are 0, so it doesn't matter that p.x and p.y are left at 0 too.
    Slopes p = {};
    values(s, *v, p.at);
    p.z = v->z;
    draw_row(s, p, y, x, x + 1);
}

void draw_plain(const Style &s, Shape shape, const Vertex *v, int top, int bottom) {
    // The caller may ask for any band of rows. As each pixel is worked out from its own place, a
    // shape drawn band by band comes out the same as in one go.
    top = std::max(top, s.top), bottom = std::min(bottom, s.bottom);
    if (shape == Shape::point)
        return draw_point(s, v, top, bottom);
    if (shape == Shape::line)
        return draw_line(s, v, top, bottom);
    Spans spans;
    Slopes slopes;
    if (shape == Shape::triangle) {
        const Triangle triangle(s, v);
        if (!triangle.find_spans(top, bottom, spans))
            return;
        triangle.find_slopes(s, slopes);
    } else if (!sprite(s, v, top, bottom, spans, slopes)) {
        return;
    }
    for (int y = spans.top; y < spans.bottom; y++) {
        int left, right;
        spans.at(s, y, left, right);
        draw_row(s, slopes, y, left, right);
    }
}

} // namespace gs
