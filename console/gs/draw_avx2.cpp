// The rasterizer for the game's common styles: 24- or 32-bit colour and PSMZ16S depth, eight pixels at a
// time. Step for step what draw.cpp does, and the same to the last bit.
//
// Colours are 16-bit numbers, four to a pixel; of eight pixels, `lo` holds 0 1 4 5 and `hi` 2 3 6 7, which is
// how unpacking leaves them.
#include "console/gs/draw.h"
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

// Two pixels' four neighbouring texels each, in `a` and `b`, filtered across: the upper ones' results in the
// lower half of each lane.
static inline ints across(const Texel *a, const Texel *b, ints weight, ints which) {
    const ints order =
        _mm256_broadcastsi128_si256(_mm_setr_epi8(0, 8, 1, 9, 2, 10, 3, 11, 4, 12, 5, 13, 6, 14, 7, 15));
    const ints t = _mm256_inserti128_si256(_mm256_castsi128_si256(_mm_loadu_si128((const __m128i *)a)),
                                           _mm_loadu_si128((const __m128i *)b), 1);
    return _mm256_maddubs_epi16(_mm256_shuffle_epi8(t, order), _mm256_shuffle_epi8(weight, which));
}

static inline ints down(ints above, ints below, ints weight) {
    return _mm256_srli_epi16(_mm256_add_epi16(_mm256_slli_epi16(above, 4),
                                              _mm256_mullo_epi16(_mm256_sub_epi16(below, above), weight)),
                             6);
}

// Everything that stays for a primitive.
struct Constants {
    ints step_lo, step_hi, fog_lo, fog_hi; // colours and fog from a group's first pixel on
};

enum Blend { kOpaque, kUsual, kAny }; // kUsual: (source - destination) * alpha + destination

template <bool kTextured, Blend kBlend>
static void draw_rows(const Style &s, const Spans &spans, const Slopes &p) {
    const ints zero = _mm256_setzero_si256(), pixels = _mm256_setr_epi32(0, 1, 2, 3, 4, 5, 6, 7);
    const floats dz = all(p.dx[Z]), ds = all(p.dx[S]), dt = all(p.dx[T]), dq = all(p.dx[Q]);
    const ints alpha = all(int(0xff000000));
    const ints alpha_of =
        _mm256_broadcastsi128_si256(_mm_setr_epi8(6, 7, 6, 7, 6, 7, 6, 7, 14, 15, 14, 15, 14, 15, 14, 15));
    const ints depth_tested = all(s.depth_test == 1 ? 0 : -1), depth_bias = all(s.depth_test == 3 ? 1 : 0);
    const ints alpha_tested = all(s.alpha_test == 7 ? -1 : 0);
    const ints frame_mask = all(int(s.frame_mask)), depth_mask = all(s.depth_write ? -1 : 0);
    const ints force_alpha = all(s.force_alpha << 24);

    // Colours start from a group's first pixel.
    const __m128 colour_dx = _mm_load_ps(p.dx + R);
    ints step_lo = zero, step_hi = zero, fog_lo = zero, fog_hi = zero;
    const bool shaded = !_mm_testz_si128(_mm_castps_si128(colour_dx), _mm_set1_epi32(0x7fffffff));
    if (shaded) {
        const floats d = _mm256_mul_ps(_mm256_broadcast_ps(&colour_dx), all(128.f));
        auto steps = [&](int i) { // of the pixels i, i + 1, i + 4, i + 5
            auto at = [&](float a) {
                const floats lane = _mm256_set_m128(_mm_set1_ps(a + 4), _mm_set1_ps(a));
                return _mm256_and_si256(_mm256_cvtps_epi32(_mm256_mul_ps(d, lane)), all(0xffff));
            };
            return _mm256_packus_epi32(at(float(i)), at(float(i + 1)));
        };
        step_lo = steps(0), step_hi = steps(2);
    }
    if (s.fogged && p.dx[F] != 0) {
        alignas(32) int16_t step[2][16];
        for (int i = 0; i < 8; i++)
            for (int c = 0; c < 4; c++)
                step[i >> 1 & 1][(i >> 2) * 8 + (i & 1) * 4 + c] =
                    int16_t(nearest(p.dx[F] * 128.f * float(i)));
        fog_lo = _mm256_load_si256((const ints *)step[0]), fog_hi = _mm256_load_si256((const ints *)step[1]);
    }

    const uint32_t row_in_page = spans.top >> 3, pages = s.width * kPage;
    const uint32_t *const frame_at = kGroups.frame[row_in_page & 3], *const depth_at =
                                                                         kGroups.depth[row_in_page & 7];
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
        const floats even = _mm256_div_ps(all(1.f), row_q); // of a row where q stays
        const ints first = all(left), end = all(right);
        const uint32_t line = (y & 7) * 32;

        for (int g = left & ~7; g < right; g += 8) {
            const ints x = _mm256_add_epi32(all(g), pixels);
            const floats dx = _mm256_sub_ps(_mm256_add_ps(_mm256_cvtepi32_ps(x), all(.5f)), all(p.x));
            uint8_t *const at_frame = memory + ((frame_base + frame_at[g >> 3]) & (kMemorySize - 1)) + line;
            uint8_t *const at_depth =
                s.uses_depth ? memory + ((depth_base + depth_at[g >> 3]) & (kMemorySize - 1)) + line
                             : nothing;
            const ints z = _mm256_cvttps_epi32(_mm256_add_ps(row_z, _mm256_mul_ps(dx, dz)));
            const ints old_z = _mm256_cvtepu16_epi32(_mm_load_si128((const __m128i *)at_depth));
            const ints inside = _mm256_andnot_si256(_mm256_cmpgt_epi32(first, x), _mm256_cmpgt_epi32(end, x));
            const ints behind = _mm256_cmpgt_epi32(old_z, _mm256_sub_epi32(z, depth_bias));
            ints pass = _mm256_andnot_si256(_mm256_and_si256(behind, depth_tested), inside);
            if (_mm256_testz_si256(pass, pass))
                continue;

            // The corners' colours.
            const float dx0 = float(g) + .5f - p.x;
            ints lo, hi;
            {
                const __m128 c =
                    _mm_mul_ps(_mm_add_ps(_mm_load_ps(row + R), _mm_mul_ps(_mm_set1_ps(dx0), colour_dx)),
                               _mm_set1_ps(128.f));
                const __m128i words = _mm_shuffle_epi8(
                    _mm_cvtps_epi32(c), _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 0, 1, 4, 5, 8, 9, 12, 13));
                const ints base = _mm256_broadcastsi128_si256(words);
                lo = _mm256_max_epi16(_mm256_add_epi16(base, step_lo), zero);
                hi = _mm256_max_epi16(_mm256_add_epi16(base, step_hi), zero);
            }

            if (kTextured) {
                const floats r = p.dx[Q] == 0
                                     ? even
                                     : _mm256_div_ps(all(1.f), _mm256_add_ps(row_q, _mm256_mul_ps(dx, dq)));
                auto coordinate = [&](floats row, floats d, int low, int high, int mask) {
                    const ints i = _mm256_cvtps_epi32(_mm256_add_ps(
                        _mm256_mul_ps(_mm256_add_ps(row, _mm256_mul_ps(dx, d)), r), all(s.shift)));
                    return _mm256_and_si256(_mm256_min_epi32(_mm256_max_epi32(i, all(low)), all(high)),
                                            all(mask));
                };
                const ints u = coordinate(row_s, ds, s.low_u, s.high_u, s.mask_u),
                           v = coordinate(row_t, dt, s.low_v, s.high_v, s.mask_v);
                const ints iv = _mm256_srli_epi32(v, 4);
                alignas(32) uint32_t at[8];
                _mm256_store_si256(
                    (ints *)at,
                    _mm256_add_epi32(_mm256_add_epi32(_mm256_sll_epi32(iv, _mm_cvtsi32_si128(s.texture.w)),
                                                      _mm256_slli_epi32(iv, 3)),
                                     _mm256_srli_epi32(u, 4)));
                const ints fu = _mm256_and_si256(u, all(15)), fv = _mm256_and_si256(v, all(15));
                const ints wu =
                    _mm256_add_epi32(_mm256_sub_epi32(_mm256_slli_epi32(fu, 8), fu), all(16)); // fu : 16 - fu
                const ints wv = _mm256_or_si256(fv, _mm256_slli_epi32(fv, 16));
                const Texel *const t = s.texture.texel;
                const ints m0 = across(t + at[0], t + at[4], wu, all16(0x0100)),
                           m1 = across(t + at[1], t + at[5], wu, all16(0x0504)),
                           m2 = across(t + at[2], t + at[6], wu, all16(0x0908)),
                           m3 = across(t + at[3], t + at[7], wu, all16(0x0d0c));
                const ints t_lo = down(_mm256_unpacklo_epi64(m0, m1), _mm256_unpackhi_epi64(m0, m1),
                                       _mm256_unpacklo_epi32(wv, wv)),
                           t_hi = down(_mm256_unpacklo_epi64(m2, m3), _mm256_unpackhi_epi64(m2, m3),
                                       _mm256_unpackhi_epi32(wv, wv));
                lo = _mm256_min_epi16(_mm256_mulhi_epi16(t_lo, lo), all16(255));
                hi = _mm256_min_epi16(_mm256_mulhi_epi16(t_hi, hi), all16(255));
            } else {
                lo = _mm256_srli_epi16(lo, 7);
                hi = _mm256_srli_epi16(hi, 7);
            }

            if (s.fogged) {
                const ints base = all16(nearest((row_fog + dx0 * p.dx[F]) * 128.f));
                const ints rgb = _mm256_set1_epi64x(0xffffffffffff);
                const ints colour = _mm256_cvtepu8_epi16(_mm_set1_epi32(int(s.fog_colour)));
                auto mix = [&](ints c, ints step) {
                    const ints fog = _mm256_max_epi16(_mm256_add_epi16(base, step), zero);
                    const ints k = _mm256_sub_epi16(all16(255 * 128), fog);
                    const ints rate = _mm256_and_si256(_mm256_add_epi16(k, _mm256_srai_epi16(k, 8)), rgb);
                    return _mm256_add_epi16(c, _mm256_mulhrs_epi16(_mm256_sub_epi16(colour, c), rate));
                };
                lo = mix(lo, fog_lo), hi = mix(hi, fog_hi);
            }

            const ints source = _mm256_packus_epi16(lo, hi);
            pass = _mm256_andnot_si256(
                _mm256_and_si256(_mm256_cmpeq_epi32(_mm256_and_si256(source, alpha), zero), alpha_tested),
                pass);

            const ints old = _mm256_load_si256((const ints *)at_frame);
            ints out = source;
            if (kBlend != kOpaque) {
                const ints behind =
                    kBlend == kAny && s.frame24
                        ? _mm256_or_si256(_mm256_andnot_si256(alpha, old), all(int(0x80000000)))
                        : old;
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
                out = _mm256_blendv_epi8(out, source, alpha);
            }
            out = _mm256_or_si256(out, force_alpha);
            _mm256_store_si256((ints *)at_frame,
                               _mm256_xor_si256(old, _mm256_and_si256(_mm256_xor_si256(old, out),
                                                                      _mm256_and_si256(pass, frame_mask))));
            ints new_z = _mm256_blendv_epi8(old_z, z, _mm256_and_si256(pass, depth_mask));
            new_z = _mm256_permute4x64_epi64(_mm256_packus_epi32(new_z, new_z), 0x08);
            _mm_store_si128((__m128i *)at_depth, _mm256_castsi256_si128(new_z));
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
    static constexpr void (*versions[2][3])(const Style &, const Spans &, const Slopes &) = {
        {draw_rows<false, kOpaque>, draw_rows<false, kUsual>, draw_rows<false, kAny>},
        {draw_rows<true, kOpaque>, draw_rows<true, kUsual>, draw_rows<true, kAny>}};
    const bool usual = s.a == 0 && s.b == 1 && s.c == 0 && s.d == 1;
    versions[s.textured][!s.blended ? kOpaque : usual ? kUsual : kAny](s, spans, slopes);
}

} // namespace gs
