// What the side that takes packets hands to the side that draws.
#pragma once
#include "console/gs/storage.h"
#include <algorithm>
#include <emmintrin.h>

namespace gs {

extern uint8_t *memory;

// A corner is kept as the packets give it. Texel coordinates (UV) come as s and t with q 1.
struct alignas(16) Vertex {
    float s, t, q;
    uint32_t colour, z;
    uint16_t x, y; // These count 1/16 pixels.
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

// These are the least and the greatest coordinates of some corners.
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
// The triangles of a run follow one another on a shelf, and have one style.
struct Run {
    const Shelf *shelf;
    uint8_t first, count;
};

enum class Shape : uint8_t { point, line, triangle, sprite, run, job };

// When a texture is sampled, its colour table has been looked up and its alpha completed. Each entry holds a
// texel and the one below it, so that four neighbours lie together; rows are wider than the texture by
// kTextureMargin, whose first entry repeats the row's first.
struct Texel {
    uint32_t here, below;
};
constexpr int kTextureMargin = 8;
struct Texture {
    int w, h; // These are exponents of two.
    const Texel *texel;
};

// A style is everything about a primitive but its corners. It is worked out once for as long as the registers
// stay.
struct Style {
    uint8_t *memory; // The global one shares its cache line with what the packets' thread keeps writing.

    // Each buffer starts at a block and is so many times 64 pixels wide.
    const Storage *frame, *depth;
    uint32_t frame_base, depth_base, width;
    uint32_t frame_mask, depth_bits; // Only these bits of a colour and of a depth are written.
    bool frame24;                    // The frame has no alpha, which then counts as 0x80.

    int offset_x, offset_y;       // These count 1/16 pixels.
    int left, top, right, bottom; // This is the scissor. Right and bottom are outside.

    // Texture coordinates are in 1/16 texels: kept between low and high, then cut to the mask.
    bool textured, uv;
    Texture texture;
    float scale_s, scale_t, shift; // These lead to 1/16 texels. The filter starts half a texel earlier.
    int low_u, high_u, mask_u, low_v, high_v, mask_v;
    uint32_t colour_and, colour_or; // For a decal these turn the corners' colours into 0x80.

    bool fogged;
    uint32_t fog_colour;

    // These have the numbers of TEST's fields ATST, AREF, AFAIL and ZTST.
    uint8_t alpha_test, alpha_reference, alpha_fail, depth_test;
    bool depth_write, uses_depth; // A depth buffer that isn't used isn't even looked at.
    int destination_test;         // Unless it is -1, the destination's alpha must have this top bit.

    bool blended;
    uint8_t a, b, c, d, fixed_alpha; // The blend is (a - b) * c / 128 + d, by the numbers of ALPHA.
    uint8_t force_alpha;             // It is or'ed into the alpha that is written.
    bool clamped, dithered;          // Colours that run over wrap, unless they are clamped.
    int8_t dither[16];               // It goes by the place in 4 x 4 pixels.

    bool common; // The fast rasterizer can draw this style.
};

// These draw what lies in the rows from top to bottom, which is excluded.
void draw_plain(const Style &s, Shape shape, const Vertex *v, int top, int bottom);
// This one needs AVX2, a common style, a triangle or a sprite, and one band of eight rows.
void draw_avx2(const Style &s, Shape shape, const Vertex *v, int top, int bottom);

} // namespace gs
