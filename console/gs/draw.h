// What the side that takes packets hands to the side that draws.
#pragma once
#include "console/gs/storage.h"
#include <algorithm>
#include <emmintrin.h>

namespace gs {

extern uint8_t *memory;

// A corner as the packets give it. Texel coordinates (UV) come as s and t with q 1.
struct alignas(16) Vertex {
    float s, t, q;
    uint32_t colour, z;
    uint16_t x, y; // in 1/16 of a pixel
    uint32_t fog, unused;
};

// It is written in halves, since it is read again at once: from single words that would take ten times as
// long.
inline Vertex make_vertex(uint64_t st, uint64_t q_colour, uint64_t zxy, uint64_t fog) {
    Vertex v;
    _mm_store_si128(reinterpret_cast<__m128i *>(&v), _mm_set_epi64x(int64_t(q_colour), int64_t(st)));
    _mm_store_si128(reinterpret_cast<__m128i *>(&v) + 1, _mm_set_epi64x(int64_t(fog), int64_t(zxy)));
    return v;
}

// The least and the greatest coordinates of some corners.
struct Bounds {
    uint16_t left, top, right, bottom;
};
inline Bounds bounds_of(const Vertex &a, const Vertex &b, const Vertex &c) {
    return {std::min(std::min(a.x, b.x), c.x), std::min(std::min(a.y, b.y), c.y),
            std::max(std::max(a.x, b.x), c.x), std::max(std::max(a.y, b.y), c.y)};
}

// The triangles of models lie on shelves. Their bounds are kept so that eight can be looked at in one step,
// from any place on.
constexpr int kShelfPlaces = 128, kLongestRun = 32;
struct alignas(64) Shelf {
    uint16_t left[kShelfPlaces + 8], top[kShelfPlaces + 8], right[kShelfPlaces + 8], bottom[kShelfPlaces + 8];
    alignas(64) Vertex corners[kShelfPlaces][3];
};
// Triangles that follow one another on a shelf, and have one style.
struct Run {
    const Shelf *shelf;
    uint8_t first, count;
};

enum class Shape : uint8_t { point, line, triangle, sprite, run, job };

// A texture as it is sampled: colour tables looked up, alpha completed. Each entry holds a texel and the one
// below it, so that four neighbours lie together; rows are wider than the texture by kTextureMargin, whose
// first entry repeats the row's first.
struct Texel {
    uint32_t here, below;
};
constexpr int kTextureMargin = 8;
struct Texture {
    int w, h; // powers of two, as exponents
    const Texel *texel;
};

// Everything about a primitive but its corners, worked out once for as long as the registers stay.
struct Style {
    uint8_t *memory; // The global one shares its cache line with what the packets' thread keeps writing.

    // The buffers: from which block, how many times 64 pixels wide, and which bits may be written.
    const Storage *frame, *depth;
    uint32_t frame_base, depth_base, width;
    uint32_t frame_mask, depth_bits; // depth_bits: all that a depth has
    bool frame24;                    // no alpha in the frame: it counts as 0x80

    int offset_x, offset_y;       // 1/16 pixels
    int left, top, right, bottom; // the scissor; right and bottom are outside

    // Texture coordinates are in 1/16 texels: kept between low and high, then cut to the mask.
    bool textured, uv;
    Texture texture;
    float scale_s, scale_t, shift; // from s and t to 1/16 texels; the filter starts half a texel earlier
    int low_u, high_u, mask_u, low_v, high_v, mask_v;
    uint32_t colour_and, colour_or; // a decal takes nothing from the corners: 0x80

    bool fogged;
    uint32_t fog_colour;

    // By the numbers of TEST: alpha_fail is AFAIL, the others ATST and ZTST.
    uint8_t alpha_test, alpha_reference, alpha_fail, depth_test;
    bool depth_write, uses_depth; // without either, the depth buffer isn't even looked at
    int destination_test;         // the top bit that the destination's alpha must have, or -1

    bool blended;
    uint8_t a, b, c, d, fixed_alpha; // (a - b) * c / 128 + d, by the numbers of ALPHA
    uint8_t force_alpha;             // or'ed into what is written
    bool clamped, dithered;          // colours that run over are cut off, or wrap
    int8_t dither[16];               // by the place in 4 x 4 pixels

    bool common; // the fast versions know all of this
};

// These draw what lies in the rows from top to bottom, which is excluded.
void draw_plain(const Style &s, Shape shape, const Vertex *v, int top, int bottom);
// This one needs AVX2, a common style, a triangle or a sprite, and one band of eight rows.
void draw_avx2(const Style &s, Shape shape, const Vertex *v, int top, int bottom);

} // namespace gs
