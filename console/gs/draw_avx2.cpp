// The rasterizer for the game's common styles: 24- or 32-bit colour and PSMZ16S depth, eight pixels at a
// time. Step for step what draw.cpp does, and the same to the last bit.
//
// Colours are 16-bit numbers, four to a pixel; of eight pixels, `lo` holds 0 1 4 5 and `hi` 2 3 6 7, which is
// how unpacking leaves them.
#include "console/gs/draw.h"
#include <climits>
#include <cstdlib>
#include <immintrin.h>
#include <initializer_list>

#pragma GCC target("avx2")
#include "console/gs/slopes.h"

namespace gs {

using ints = __m256i;
using floats = __m256;

static inline ints all(int v) {
    return _mm256_set1_epi32(v);
}
static inline ints all16(int v) {
    return _mm256_set1_epi16(int16_t(v));
}
static inline floats all(float v) {
    return _mm256_set1_ps(v);
}

// Where the groups of eight pixels of a row of blocks lie: by the row in the page, then by x / 8.
struct Groups {
    uint32_t frame[4][256], depth[8][256];
};
static constexpr Groups kGroups = [] {
    Groups g = {};
    for (uint32_t x = 0; x < 256; x++) {
        for (uint32_t y = 0; y < 4; y++)
            g.frame[y][x] = (x >> 3) * kPage + kArrangeA.block[y << 3 | (x & 7)] * kBlock;
        for (uint32_t y = 0; y < 8; y++)
            g.depth[y][x] =
                (x >> 3) * kPage + kArrangeZS.block[y << 2 | (x >> 1 & 3)] * kBlock + (x & 1) * 16;
    }
    return g;
}();

// A number in all places that the compiler can't make again from nothing in every round of a loop.
static inline ints constant(ints v) {
    asm("" : "+x"(v));
    return v;
}

// Two pixels' neighbouring texels, filtered across: each lane holds the upper colour and the lower one.
static inline ints across(const Texel *a, const Texel *b, ints weights, ints order) {
    const ints t = _mm256_inserti128_si256(_mm256_castsi128_si256(_mm_loadu_si128((const __m128i *)a)),
                                           _mm_loadu_si128((const __m128i *)b), 1);
    return _mm256_maddubs_epi16(_mm256_shuffle_epi8(t, order), weights);
}

enum Blend { kOpaque, kUsual, kAny }; // kUsual: (source - destination) * alpha + destination

template <bool kTextured, Blend kBlend>
static void draw_rows(const Style &s, const Spans &spans, const Slopes &p) {
    const ints zero = _mm256_setzero_si256();
    const ints alpha = constant(all(int(0xff000000))), fifteen = constant(all16(15));
    const ints to_weight = constant(all16(255)), sixteen = constant(all16(16));
    const ints neighbours = constant(
        _mm256_broadcastsi128_si256(_mm_setr_epi8(0, 8, 1, 9, 2, 10, 3, 11, 4, 12, 5, 13, 6, 14, 7, 15)));
    const ints alpha_of = constant(
        _mm256_broadcastsi128_si256(_mm_setr_epi8(6, 7, 6, 7, 6, 7, 6, 7, 14, 15, 14, 15, 14, 15, 14, 15)));
    const ints pixels = _mm256_setr_epi32(0, 1, 2, 3, 4, 5, 6, 7);
    const ints weights[4] = {// which of `w` belong to which pixels
                             constant(all16(0x0100)), constant(all16(0x0504)), constant(all16(0x0908)),
                             constant(all16(0x0d0c))};
    const ints below_lo = constant(_mm256_broadcastsi128_si256(
                   _mm_setr_epi8(2, 3, 2, 3, 2, 3, 2, 3, 6, 7, 6, 7, 6, 7, 6, 7))),
               below_hi = constant(_mm256_broadcastsi128_si256(
                   _mm_setr_epi8(10, 11, 10, 11, 10, 11, 10, 11, 14, 15, 14, 15, 14, 15, 14, 15)));
    const floats dz = all(p.dx[Z]), ds = all(p.dx[S]), dt = all(p.dx[T]), dq = all(p.dx[Q]);
    const ints frame_mask = all(int(s.frame_mask));
    const bool even = p.dx[Q] == 0, limited = s.low_u != INT_MIN || s.low_v != INT_MIN;
    const ints mask_uv = all(s.mask_u | s.mask_v << 16);
    const ints pitch = all(1 | ((1 << s.texture.w) + kTextureMargin) << 16);

    // Colours are 32 times as large, and start from a group's first pixel.
    const __m128 colour_dx = _mm_mul_ps(_mm_load_ps(p.dx + R), _mm_set1_ps(32));
    ints step_lo = zero, step_hi = zero, fog_lo = zero, fog_hi = zero;
    if (!_mm_testz_si128(_mm_castps_si128(colour_dx), _mm_set1_epi32(0x7fffffff))) {
        const floats d = _mm256_broadcast_ps(&colour_dx);
        auto steps = [&](float i) { // of the pixels i, i + 1, i + 4, i + 5
            auto at = [&](float a) {
                const floats pixel = _mm256_set_m128(_mm_set1_ps(a + 4), _mm_set1_ps(a));
                return _mm256_and_si256(_mm256_cvtps_epi32(_mm256_mul_ps(d, pixel)), all(0xffff));
            };
            return _mm256_packus_epi32(at(i), at(i + 1));
        };
        step_lo = steps(0), step_hi = steps(2);
    }
    if (s.fogged && p.dx[F] != 0) {
        alignas(32) int16_t step[2][16];
        for (int i = 0; i < 8; i++)
            for (int c = 0; c < 4; c++)
                step[i >> 1 & 1][(i >> 2) * 8 + (i & 1) * 4 + c] =
                    int16_t(nearest(p.dx[F] * 32.f * float(i)));
        fog_lo = _mm256_load_si256((const ints *)step[0]), fog_hi = _mm256_load_si256((const ints *)step[1]);
    }

    const uint32_t row_in_page = spans.top >> 3, pages = s.width * kPage;
    const uint32_t *const frame_at = kGroups.frame[row_in_page & 3];
    const uint32_t *const depth_at = kGroups.depth[row_in_page & 7];
    const uint32_t frame_base = s.frame_base * kBlock + (row_in_page >> 2) * pages,
                   depth_base = s.depth_base * kBlock + (row_in_page >> 3) * pages;

    alignas(16) uint8_t nothing[16] = {};
    for (int y = spans.top; y < spans.bottom; y++) {
        int left, right;
        spans.at(s, y, left, right);
        if (left >= right)
            continue;
        const float dy = float(y) + .5f - p.y;
        alignas(32) float row[8];
        _mm256_store_ps(row,
                        _mm256_add_ps(_mm256_load_ps(p.at), _mm256_mul_ps(all(dy), _mm256_load_ps(p.dy))));
        const float row_fog = p.at[F] + dy * p.dy[F];
        const floats row_z = all(row[Z]), row_s = all(row[S]), row_t = all(row[T]), row_q = all(row[Q]);
        const floats even_r = _mm256_div_ps(all(1.f), row_q);
        const __m128 row_colour = _mm_mul_ps(_mm_load_ps(row + R), _mm_set1_ps(32));
        const ints first = all(left), end = all(right);
        const uint32_t line = (y & 7) * 32;

        const int start = left & ~7;
        ints x = _mm256_add_epi32(all(start), pixels);
        floats dx = _mm256_sub_ps(_mm256_add_ps(_mm256_cvtepi32_ps(x), all(.5f)), all(p.x));
        for (int g = start; g < right;
             g += 8, x = _mm256_add_epi32(x, all(8)), dx = _mm256_add_ps(dx, all(8.f))) {
            uint8_t *const at_depth =
                s.uses_depth ? memory + ((depth_base + depth_at[g >> 3]) & (kMemorySize - 1)) + line
                             : nothing;
            const ints z = _mm256_cvttps_epi32(_mm256_add_ps(row_z, _mm256_mul_ps(dx, dz)));
            const ints old_z = _mm256_cvtepu16_epi32(_mm_load_si128((const __m128i *)at_depth));
            const ints inside = _mm256_andnot_si256(_mm256_cmpgt_epi32(first, x), _mm256_cmpgt_epi32(end, x));
            ints pass = inside;
            if (s.depth_test == 2)
                pass = _mm256_andnot_si256(_mm256_cmpgt_epi32(old_z, z), inside);
            else if (s.depth_test == 3)
                pass = _mm256_and_si256(_mm256_cmpgt_epi32(z, old_z), inside);
            if (_mm256_testz_si256(pass, pass))
                continue;

            // The corners' colours.
            const __m128 dx0 = _mm_broadcastss_ps(_mm256_castps256_ps128(dx));
            const __m128i corners = _mm_cvtps_epi32(_mm_add_ps(row_colour, _mm_mul_ps(dx0, colour_dx)));
            const ints base = _mm256_broadcastsi128_si256(
                _mm_shuffle_epi8(corners, _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 0, 1, 4, 5, 8, 9, 12, 13)));
            ints lo = _mm256_add_epi16(base, step_lo), hi = _mm256_add_epi16(base, step_hi);

            if (kTextured) {
                const floats r =
                    even ? even_r : _mm256_div_ps(all(1.f), _mm256_add_ps(row_q, _mm256_mul_ps(dx, dq)));
                auto coordinate = [&](floats row, floats d) {
                    return _mm256_cvtps_epi32(_mm256_mul_ps(_mm256_add_ps(row, _mm256_mul_ps(dx, d)), r));
                };
                ints u = coordinate(row_s, ds), v = coordinate(row_t, dt);
                if (limited) {
                    u = _mm256_min_epi32(_mm256_max_epi32(u, all(s.low_u)), all(s.high_u));
                    v = _mm256_min_epi32(_mm256_max_epi32(v, all(s.low_v)), all(s.high_v));
                }
                const ints uv =
                    _mm256_and_si256(_mm256_blend_epi16(u, _mm256_slli_epi32(v, 16), 0xaa), mask_uv);
                alignas(32) uint32_t at[8];
                _mm256_store_si256((ints *)at, _mm256_madd_epi16(_mm256_srli_epi16(uv, 4), pitch));
                asm("" : "+m"(at)); // eight loads are faster than as many extractions
                const ints part = _mm256_and_si256(uv, fifteen);
                const ints w =
                    _mm256_add_epi16(_mm256_mullo_epi16(part, to_weight), sixteen); // part : 16 - part
                const ints f = _mm256_slli_epi16(part, 11);
                const Texel *const t = s.texture.texel;
                auto two = [&](int i, ints which) {
                    return across(t + at[i], t + at[i + 4], _mm256_shuffle_epi8(w, which), neighbours);
                };
                auto down = [&](ints a, ints b, ints f) {
                    const ints above = _mm256_unpacklo_epi64(a, b), below = _mm256_unpackhi_epi64(a, b);
                    return _mm256_add_epi16(above, _mm256_mulhrs_epi16(_mm256_sub_epi16(below, above), f));
                };
                lo = _mm256_mulhi_epi16(
                    down(two(0, weights[0]), two(1, weights[1]), _mm256_shuffle_epi8(f, below_lo)), lo);
                hi = _mm256_mulhi_epi16(
                    down(two(2, weights[2]), two(3, weights[3]), _mm256_shuffle_epi8(f, below_hi)), hi);
                if (kBlend != kOpaque || s.fogged)
                    lo = _mm256_min_epi16(lo, to_weight), hi = _mm256_min_epi16(hi, to_weight);
            } else {
                lo = _mm256_srai_epi16(lo, 5), hi = _mm256_srai_epi16(hi, 5);
            }

            if (s.fogged) {
                const ints base = all16(nearest((row_fog + _mm_cvtss_f32(dx0) * p.dx[F]) * 32.f));
                const ints rgb = _mm256_set1_epi64x(0xffffffffffff);
                const ints colour = _mm256_cvtepu8_epi16(_mm_set1_epi32(int(s.fog_colour)));
                auto mix = [&](ints c, ints step) {
                    const ints fog = _mm256_max_epi16(_mm256_add_epi16(base, step), zero);
                    const ints k = _mm256_sub_epi16(all16(255 * 32), fog);
                    const ints rate = _mm256_add_epi16(_mm256_slli_epi16(k, 2), _mm256_srai_epi16(k, 6));
                    return _mm256_add_epi16(
                        c, _mm256_mulhrs_epi16(_mm256_sub_epi16(colour, c), _mm256_and_si256(rate, rgb)));
                };
                lo = mix(lo, fog_lo), hi = mix(hi, fog_hi);
            }

            const ints source = _mm256_packus_epi16(lo, hi);
            if (s.alpha_test == 7)
                pass = _mm256_andnot_si256(_mm256_cmpeq_epi32(_mm256_srli_epi32(source, 24), zero), pass);

            ints *const at_frame =
                (ints *)(memory + ((frame_base + frame_at[g >> 3]) & (kMemorySize - 1)) + line);
            if (g + 64 < right) // the row goes on in the next page
                __builtin_prefetch((const char *)at_frame + kPage, 1);
            const ints old = _mm256_load_si256(at_frame);
            ints out = source;
            if (kBlend != kOpaque) {
                ints behind = old;
                if (kBlend == kAny && s.frame24)
                    behind = _mm256_or_si256(_mm256_andnot_si256(alpha, old), all(int(0x80000000)));
                auto blend = [&](ints c, ints d) {
                    ints a = c, b = d, f = c, e = d;
                    if (kBlend == kAny) {
                        const ints choice[4] = {c, d, zero, zero};
                        a = choice[s.a], b = choice[s.b], e = choice[s.d];
                        f = s.c == 0 ? c : d;
                    }
                    f = kBlend == kAny && s.c >= 2 ? all16(s.fixed_alpha) : _mm256_shuffle_epi8(f, alpha_of);
                    return _mm256_add_epi16(_mm256_mulhi_epi16(_mm256_slli_epi16(_mm256_sub_epi16(a, b), 7),
                                                               _mm256_slli_epi16(f, 2)),
                                            e);
                };
                out = _mm256_packus_epi16(blend(lo, _mm256_unpacklo_epi8(behind, zero)),
                                          blend(hi, _mm256_unpackhi_epi8(behind, zero)));
                if (!s.frame24)
                    out = _mm256_blendv_epi8(out, source, alpha);
            }
            _mm256_store_si256(at_frame, _mm256_blendv_epi8(old, out, _mm256_and_si256(pass, frame_mask)));
            if (s.depth_write) {
                const ints new_z = _mm256_blendv_epi8(old_z, z, pass);
                _mm_store_si128((__m128i *)at_depth, _mm_packus_epi32(_mm256_castsi256_si128(new_z),
                                                                      _mm256_extracti128_si256(new_z, 1)));
            }
        }
    }
}

// One colour and one depth without any test, as every window is cleared.
static void fill_rows(const Style &s, const Spans &spans, const Slopes &p) {
    uint32_t colour = 0;
    for (int c = 0; c < 4; c++)
        colour |= uint32_t(p.at[R + c]) << 8 * c;
    if (s.alpha_test == 7 && !(colour >> 24))
        return;
    const int z = smaller(larger(truncated(p.at[Z]), 0), 65535);
    const ints mask = all(int(s.frame_mask)), pixels = _mm256_setr_epi32(0, 1, 2, 3, 4, 5, 6, 7);
    const uint32_t row_in_page = spans.top >> 3, pages = s.width * kPage;
    const uint32_t frame_base = s.frame_base * kBlock + (row_in_page >> 2) * pages,
                   depth_base = s.depth_base * kBlock + (row_in_page >> 3) * pages;
    for (int y = spans.top; y < spans.bottom; y++) {
        int left, right;
        spans.at(s, y, left, right);
        for (int g = left & ~7; g < right; g += 8) {
            const ints inside = _mm256_andnot_si256(_mm256_cmpgt_epi32(all(left - g), pixels),
                                                    _mm256_cmpgt_epi32(all(right - g), pixels));
            const uint32_t line = (y & 7) * 32;
            if (s.frame_mask) {
                const uint32_t at = frame_base + kGroups.frame[row_in_page & 3][g >> 3];
                ints *const to = (ints *)(memory + (at & (kMemorySize - 1)) + line);
                _mm256_store_si256(to, _mm256_blendv_epi8(_mm256_load_si256(to), all(int(colour)),
                                                          _mm256_and_si256(inside, mask)));
            }
            if (s.depth_write) {
                const uint32_t at = depth_base + kGroups.depth[row_in_page & 7][g >> 3];
                __m128i *const to = (__m128i *)(memory + (at & (kMemorySize - 1)) + line);
                const __m128i those =
                    _mm_packs_epi32(_mm256_castsi256_si128(inside), _mm256_extracti128_si256(inside, 1));
                _mm_store_si128(to, _mm_blendv_epi8(_mm_load_si128(to), _mm_set1_epi16(int16_t(z)), those));
            }
        }
    }
}

void draw_avx2(const Primitive &p, int top, int bottom) {
    const Style &s = *p.style;
    Spans spans;
    Slopes slopes;
    if (!(p.shape == Shape::triangle ? triangle : sprite)(s, p.v, larger(top, s.top),
                                                          smaller(bottom, s.bottom), spans, slopes))
        return;
    const __m128i changes = _mm_or_si128(_mm_castps_si128(_mm_load_ps(slopes.dx + R)),
                                         _mm_castps_si128(_mm_load_ps(slopes.dy + R)));
    if (!s.textured && !s.blended && !s.fogged && s.depth_test == 1 && slopes.dx[Z] == 0 &&
        slopes.dy[Z] == 0 && _mm_testz_si128(changes, _mm_set1_epi32(0x7fffffff)))
        return fill_rows(s, spans, slopes);
    static constexpr void (*versions[2][3])(const Style &, const Spans &, const Slopes &) = {
        {draw_rows<false, kOpaque>, draw_rows<false, kUsual>, draw_rows<false, kAny>},
        {draw_rows<true, kOpaque>, draw_rows<true, kUsual>, draw_rows<true, kAny>}};
    const bool usual = s.a == 0 && s.b == 1 && s.c == 0 && s.d == 1;
    versions[s.textured][!s.blended ? kOpaque : usual ? kUsual : kAny](s, spans, slopes);
}

} // namespace gs
