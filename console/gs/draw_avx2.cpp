// The rasterizer for the game's common styles: 24- or 32-bit colour and PSMZ16S depth, eight pixels at a
// time. Each pixel goes through the steps of draw.cpp, and comes out the same to the last bit.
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

namespace {

using ints = __m256i;
using floats = __m256;

inline ints all(int v) {
    return _mm256_set1_epi32(v);
}
inline ints all16(int v) {
    return _mm256_set1_epi16(int16_t(v));
}
inline floats all(float v) {
    return _mm256_set1_ps(v);
}

// These tell where each eight pixels of a row of blocks lie, by the row in the page and then by x / 8.
struct Groups {
    uint32_t frame[4][256], depth[8][256];
};
constexpr Groups kGroups = [] {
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

// This keeps the compiler from making a constant again from nothing in every round of a loop.
inline ints constant(ints v) {
    asm("" : "+x"(v));
    return v;
}

// This filters two pixels' neighbouring texels across. Each half holds the upper colour and the lower one.
inline ints across(const Texel *a, const Texel *b, ints weights, ints order) {
    const ints t = _mm256_inserti128_si256(_mm256_castsi128_si256(_mm_loadu_si128((const __m128i *)a)),
                                           _mm_loadu_si128((const __m128i *)b), 1);
    return _mm256_maddubs_epi16(_mm256_shuffle_epi8(t, order), weights);
}

inline ints both_halves(__m128i v) {
    return _mm256_broadcastsi128_si256(v);
}
inline ints load(const int *at) {
    return _mm256_load_si256(reinterpret_cast<const ints *>(at));
}
inline ints zero_to_seven() {
    return _mm256_setr_epi32(0, 1, 2, 3, 4, 5, 6, 7);
}
inline unsigned signs(ints v) {
    return unsigned(_mm256_movemask_ps(_mm256_castsi256_ps(v)));
}

// This has a bit for each of eight masks that isn't empty.
inline unsigned rows_with_any(const ints *masks) {
    const auto four = [&](int i) {
        return _mm256_packs_epi16(_mm256_packs_epi32(masks[i], masks[i + 1]),
                                  _mm256_packs_epi32(masks[i + 2], masks[i + 3]));
    };
    const ints upper = four(0), lower = four(4);
    const ints any =
        _mm256_permute2x128_si256(upper, lower, 0x20) | _mm256_permute2x128_si256(upper, lower, 0x31);
    return signs(_mm256_cmpeq_epi32(any, _mm256_setzero_si256())) ^ 255;
}

// Of eight pixels' 16-bit numbers, one in each 32 bits, these make colours without alpha for `lo` and `hi`.
inline ints spread_lo(ints v) {
    return _mm256_shuffle_epi8(
        v, both_halves(_mm_setr_epi8(0, 1, 0, 1, 0, 1, -1, -1, 4, 5, 4, 5, 4, 5, -1, -1)));
}
inline ints spread_hi(ints v) {
    return _mm256_shuffle_epi8(
        v, both_halves(_mm_setr_epi8(8, 9, 8, 9, 8, 9, -1, -1, 12, 13, 12, 13, 12, 13, -1, -1)));
}

// This tells what a primitive covers of a band of eight rows.
struct Band {
    alignas(32) int left[8], right[8]; // A row that isn't covered has INT_MAX and 0.
    int top;
    int from, to; // These hold all rows' pixels between them, and `from` is a multiple of 8.

    // This is false if no pixel is covered.
    [[gnu::always_inline]] bool cover(const Style &s, const Spans &spans) {
        top = spans.top & ~7;
        const ints y = _mm256_add_epi32(all(top), zero_to_seven());
        ints l, r;
        if (spans.triangle) {
            const floats centre = _mm256_cvtepi32_ps(y) + .5f;
            const auto at = [&](const Side &side) { return side.x + (centre - side.y) * side.slope - .5f; };
            const auto pixel = [&](floats v) {
                v = _mm256_min_ps(_mm256_max_ps(v, all(float(s.left))), all(float(s.right)));
                return _mm256_cvttps_epi32(_mm256_ceil_ps(v));
            };
            const floats above = _mm256_castsi256_ps(_mm256_cmpgt_epi32(all(spans.middle), y));
            const ints a = pixel(at(spans.whole)),
                       b = pixel(_mm256_blendv_ps(at(spans.lower), at(spans.upper), above));
            const ints mirrored = all(-int(spans.mirrored));
            l = _mm256_blendv_epi8(a, b, mirrored), r = _mm256_blendv_epi8(b, a, mirrored);
        } else {
            l = all(spans.left), r = all(spans.right);
        }
        const ints covered = _mm256_andnot_si256(_mm256_cmpgt_epi32(all(spans.top), y),
                                                 _mm256_cmpgt_epi32(all(spans.bottom), y)) &
                             _mm256_cmpgt_epi32(r, l);
        if (!signs(covered))
            return false;
        l = _mm256_blendv_epi8(all(INT_MAX), l, covered), r &= covered;
        _mm256_store_si256(reinterpret_cast<ints *>(left), l);
        _mm256_store_si256(reinterpret_cast<ints *>(right), r);
        const auto least = [&](ints v) {
            const __m128i narrow =
                _mm_packus_epi32(_mm256_castsi256_si128(v), _mm256_extracti128_si256(v, 1));
            return _mm_cvtsi128_si32(_mm_minpos_epu16(narrow)) & 0xffff;
        };
        from = least(l) & ~7, to = 0xffff - least(r ^ all(0xffff));
        return true;
    }

    // This tells whether all of the block from x on is covered.
    bool is_whole_at(int x) const {
        return !signs(_mm256_cmpgt_epi32(load(left), all(x)) | _mm256_cmpgt_epi32(all(x + 8), load(right)));
    }
    ints inside(int row, ints x) const {
        return _mm256_andnot_si256(_mm256_cmpgt_epi32(all(left[row]), x),
                                   _mm256_cmpgt_epi32(all(right[row]), x));
    }
};

constexpr int kAhead = 48; // Blocks are fetched so many pixels before they are drawn.

// This tells where a band lies in the two buffers. In each, the rows of eight pixels follow one another every
// 32 bytes.
struct Buffers {
    const uint32_t *frame_at, *depth_at;
    uint32_t frame_base, depth_base;
    uint8_t *local;

    Buffers(const Style &s, int top) : local(s.memory) {
        const uint32_t band = top >> 3, pages = s.width * kPage;
        frame_at = kGroups.frame[band & 3], depth_at = kGroups.depth[band & 7];
        frame_base = s.frame_base * kBlock + (band >> 2) * pages;
        depth_base = s.depth_base * kBlock + (band >> 3) * pages;
    }
    ints *frame(int x) const {
        return reinterpret_cast<ints *>(local + ((frame_base + frame_at[x >> 3]) & (kMemorySize - 1)));
    }
    __m128i *depth(int x) const { // Its rows are every second one of these.
        return reinterpret_cast<__m128i *>(local + ((depth_base + depth_at[x >> 3]) & (kMemorySize - 1)));
    }
    // Blocks that are neighbours in the picture aren't in memory, so the processor can't foresee the next.
    static void fetch(const void *block) {
#pragma GCC unroll 4
        for (uint32_t line = 0; line < kBlock; line += 64)
            __builtin_prefetch(static_cast<const char *>(block) + line);
    }
};

enum Blend { kOpaque, kUsual, kAny }; // kUsual is (source - destination) * alpha + destination.

// The band is drawn in blocks of 8 x 8 pixels. What depends only on the row or only on the column is worked
// out once, and a block's depths are all tested before any of its rows is shaded.
template <bool kTextured, bool kFogged, Blend kBlend>
void draw_band(const Style &s, const Band &band, const Slopes &p) {
    const ints zero = _mm256_setzero_si256();
    const ints alpha = constant(all(int(0xff000000))), fifteen = constant(all16(15));
    const ints to_weight = constant(all16(255)), sixteen = constant(all16(16));
    const ints neighbours =
        constant(both_halves(_mm_setr_epi8(0, 8, 1, 9, 2, 10, 3, 11, 4, 12, 5, 13, 6, 14, 7, 15)));
    const ints alpha_of =
        constant(both_halves(_mm_setr_epi8(6, 7, 6, 7, 6, 7, 6, 7, 14, 15, 14, 15, 14, 15, 14, 15)));
    const ints weights[4] = {// These tell which of `w` belong to which pixels.
                             constant(all16(0x0100)), constant(all16(0x0504)), constant(all16(0x0908)),
                             constant(all16(0x0d0c))};
    const ints below_lo =
                   constant(both_halves(_mm_setr_epi8(2, 3, 2, 3, 2, 3, 2, 3, 6, 7, 6, 7, 6, 7, 6, 7))),
               below_hi = constant(both_halves(
                   _mm_setr_epi8(10, 11, 10, 11, 10, 11, 10, 11, 14, 15, 14, 15, 14, 15, 14, 15)));
    const floats pixels = _mm256_setr_ps(0, 1, 2, 3, 4, 5, 6, 7);
    const ints frame_mask = all(int(s.frame_mask));
    const bool limited = s.low_u != INT_MIN || s.low_v != INT_MIN;
    const ints mask_uv = all(s.mask_u | s.mask_v << 16);
    const ints pitch = all(1 | ((1 << s.texture.w) + kTextureMargin) << 16);
    const Texel *const texel = s.texture.texel;
    const ints fog_colour = _mm256_cvtepu8_epi16(_mm_set1_epi32(int(s.fog_colour)));
    // To pass, a pixel's depth must exceed the old one by `deeper`, and its alpha must reach `least_alpha`.
    const ints deeper = all(s.depth_test == 3), least_alpha = all(s.alpha_test == 7);
    const bool depth_tested = s.depth_test != 1, depth_write = s.depth_write;

    // These are the values in each row, at the corner's column. Colours are 32 times as large.
    const floats dy = all(float(band.top) + .5f - p.y) + pixels;
    alignas(32) float row_s[8], row_t[8], row_q[8], row_z[8], row_fog[8], row_colour[8][4];
    const auto rows_of = [&](int value, float *to) { _mm256_store_ps(to, p.at[value] + dy * p.dy[value]); };
    rows_of(Z, row_z);
    if (kTextured)
        rows_of(S, row_s), rows_of(T, row_t), rows_of(Q, row_q);
    if (kFogged)
        rows_of(F, row_fog);
    const auto twice = [&](const float *four) {
        return _mm256_broadcast_ps(reinterpret_cast<const __m128 *>(four));
    };
#pragma GCC unroll 4
    for (int i = 0; i < 8; i += 2) {
        const floats two =
            _mm256_permutevar8x32_ps(dy, _mm256_setr_epi32(i, i, i, i, i + 1, i + 1, i + 1, i + 1));
        _mm256_store_ps(row_colour[i], (twice(p.at + R) + two * twice(p.dy + R)) * 32.f);
    }

    // Colours and fog start from the first of eight pixels, and go on by whole steps.
    const floats colour_dx = twice(p.dx + R) * 32.f;
    const auto steps = [&](float i) { // They are those of the pixels i, i + 1, i + 4 and i + 5.
        const auto at = [&](float a) {
            return _mm256_cvtps_epi32(colour_dx * _mm256_setr_ps(a, a, a, a, a + 4, a + 4, a + 4, a + 4)) &
                   all(0xffff);
        };
        return _mm256_packus_epi32(at(i), at(i + 1));
    };
    const ints step_lo = steps(0), step_hi = steps(2), fog_step = _mm256_cvtps_epi32(p.dx[F] * 32.f * pixels);

    const Buffers buffers(s, band.top);
    for (int g = band.from; g < band.to; g += 8) {
        const ints x = _mm256_add_epi32(all(g), zero_to_seven());
        const floats dx = _mm256_cvtepi32_ps(x) + .5f - p.x, z_dx = dx * p.dx[Z];
        __m128i *const depth = buffers.depth(g);
        if (g + kAhead < band.to)
            Buffers::fetch(buffers.frame(g + kAhead));
        if (g + kAhead < band.to && depth_tested && !(g & 8))
            Buffers::fetch(buffers.depth(g + kAhead));
        ints z[8], passed[8];
        const auto test_rows = [&](auto inside) {
#pragma GCC unroll 8
            for (int row = 0; row < 8; row++) {
                z[row] = _mm256_cvttps_epi32(row_z[row] + z_dx);
                passed[row] = inside(row);
                if (depth_tested) {
                    const ints least = _mm256_add_epi32(_mm256_cvtepu16_epi32(depth[2 * row]), deeper);
                    passed[row] = _mm256_andnot_si256(_mm256_cmpgt_epi32(least, z[row]), passed[row]);
                }
            }
        };
        if (band.is_whole_at(g))
            test_rows([&](int) { return all(-1); });
        else
            test_rows([&](int row) { return band.inside(row, x); });
        unsigned rows = rows_with_any(passed);

        ints *const frame = buffers.frame(g);
        const floats s_dx = dx * p.dx[S], t_dx = dx * p.dx[T], q_dx = dx * p.dx[Q];
        const floats first_dx = _mm256_broadcastss_ps(_mm256_castps256_ps128(dx));
        const floats rgba_dx = first_dx * colour_dx, fog_dx = first_dx * p.dx[F];
        // The texels' places are found for all rows first, since the way to them is long and has to be waited
        // for.
        alignas(32) uint32_t places[8][8];
        ints parts[8];
        for (unsigned left = kTextured ? rows : 0; left; left &= left - 1) {
            const int row = __builtin_ctz(left);
            const floats r = 1.f / (row_q[row] + q_dx);
            ints u = _mm256_cvtps_epi32((row_s[row] + s_dx) * r),
                 v = _mm256_cvtps_epi32((row_t[row] + t_dx) * r);
            if (limited) {
                u = _mm256_min_epi32(_mm256_max_epi32(u, all(s.low_u)), all(s.high_u));
                v = _mm256_min_epi32(_mm256_max_epi32(v, all(s.low_v)), all(s.high_v));
            }
            const ints uv = _mm256_blend_epi16(u, _mm256_slli_epi32(v, 16), 0xaa) & mask_uv;
            _mm256_store_si256(reinterpret_cast<ints *>(places[row]),
                               _mm256_madd_epi16(_mm256_srli_epi16(uv, 4), pitch));
            parts[row] = uv & fifteen;
        }
        for (; rows; rows &= rows - 1) {
            const int row = __builtin_ctz(rows);
            const ints base = _mm256_shuffle_epi8(
                _mm256_cvtps_epi32(twice(row_colour[row]) + rgba_dx),
                both_halves(_mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 0, 1, 4, 5, 8, 9, 12, 13)));
            ints lo = _mm256_add_epi16(base, step_lo), hi = _mm256_add_epi16(base, step_hi);

            if (kTextured) {
                const uint32_t *const at = places[row];
                const ints part = parts[row];
                // Its bytes are 16 - part and part.
                const ints w = _mm256_add_epi16(_mm256_mullo_epi16(part, to_weight), sixteen);
                const ints f = _mm256_slli_epi16(part, 11);
                auto two = [&](int i, ints which) {
                    return across(texel + at[i], texel + at[i + 4], _mm256_shuffle_epi8(w, which),
                                  neighbours);
                };
                auto down = [&](ints a, ints b, ints f) {
                    const ints above = _mm256_unpacklo_epi64(a, b), below = _mm256_unpackhi_epi64(a, b);
                    return _mm256_add_epi16(above, _mm256_mulhrs_epi16(_mm256_sub_epi16(below, above), f));
                };
                lo = _mm256_mulhi_epi16(
                    down(two(0, weights[0]), two(1, weights[1]), _mm256_shuffle_epi8(f, below_lo)), lo);
                hi = _mm256_mulhi_epi16(
                    down(two(2, weights[2]), two(3, weights[3]), _mm256_shuffle_epi8(f, below_hi)), hi);
                if (kBlend != kOpaque || kFogged)
                    lo = _mm256_min_epi16(lo, to_weight), hi = _mm256_min_epi16(hi, to_weight);
            } else {
                lo = _mm256_srai_epi16(lo, 5), hi = _mm256_srai_epi16(hi, 5);
            }

            if (kFogged) {
                const ints fog =
                    _mm256_add_epi16(_mm256_cvtps_epi32((row_fog[row] + fog_dx) * 32.f), fog_step);
                const ints k = _mm256_sub_epi16(all16(255 * 32), _mm256_max_epi16(fog, zero));
                const ints rate = _mm256_add_epi16(_mm256_slli_epi16(k, 2), _mm256_srai_epi16(k, 6));
                auto mix = [&](ints c, ints rate) {
                    return _mm256_add_epi16(c, _mm256_mulhrs_epi16(_mm256_sub_epi16(fog_colour, c), rate));
                };
                lo = mix(lo, spread_lo(rate)), hi = mix(hi, spread_hi(rate));
            }

            const ints source = _mm256_packus_epi16(lo, hi), old = frame[row];
            const ints pass = _mm256_andnot_si256(
                _mm256_cmpgt_epi32(least_alpha, _mm256_srli_epi32(source, 24)), passed[row]);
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
            frame[row] = _mm256_blendv_epi8(old, out, pass & frame_mask);
            if (depth_write) {
                const ints both = _mm256_blendv_epi8(_mm256_cvtepu16_epi32(depth[2 * row]), z[row], pass);
                depth[2 * row] =
                    _mm_packus_epi32(_mm256_castsi256_si128(both), _mm256_extracti128_si256(both, 1));
            }
        }
    }
}

// This fills with one colour and one depth without any test, as every window is cleared.
void fill_band(const Style &s, const Band &band, const Slopes &p) {
    uint32_t rgba = 0;
    for (int c = 0; c < 4; c++)
        rgba |= uint32_t(p.at[R + c]) << 8 * c;
    if (s.alpha_test == 7 && !(rgba >> 24))
        return;
    const ints colour = all(int(rgba)), mask = all(int(s.frame_mask));
    const __m128i z = _mm_set1_epi16(int16_t(smaller(larger(truncated(p.at[Z]), 0), 65535)));
    const bool frame_write = s.frame_mask, depth_write = s.depth_write;
    const Buffers buffers(s, band.top);
    for (int g = band.from; g < band.to; g += 8) {
        const ints x = _mm256_add_epi32(all(g), zero_to_seven());
        ints *const frame = buffers.frame(g);
        __m128i *const depth = buffers.depth(g);
        if (g + kAhead < band.to && frame_write)
            Buffers::fetch(buffers.frame(g + kAhead));
        if (g + kAhead < band.to && depth_write)
            Buffers::fetch(buffers.depth(g + kAhead));
        const auto fill = [&](int row, ints inside) {
            if (frame_write)
                frame[row] = _mm256_blendv_epi8(frame[row], colour, inside & mask);
            if (depth_write)
                depth[2 * row] = _mm_blendv_epi8(
                    depth[2 * row], z,
                    _mm_packs_epi32(_mm256_castsi256_si128(inside), _mm256_extracti128_si256(inside, 1)));
        };
        if (band.is_whole_at(g)) {
#pragma GCC unroll 8
            for (int row = 0; row < 8; row++)
                fill(row, all(-1));
        } else {
            for (int row = 0; row < 8; row++)
                fill(row, band.inside(row, x));
        }
    }
}

template <bool kTextured, bool kFogged>
constexpr void (*kByBlend[3])(const Style &, const Band &, const Slopes &) = {
    draw_band<kTextured, kFogged, kOpaque>, draw_band<kTextured, kFogged, kUsual>,
    draw_band<kTextured, kFogged, kAny>};

} // namespace

void draw_avx2(const Style &s, Shape shape, const Vertex *v, int top, int bottom) {
    top = larger(top, s.top), bottom = smaller(bottom, s.bottom);
    Spans spans;
    Band band;
    Slopes slopes;
    if (shape == Shape::triangle) {
        const Triangle triangle(s, v);
        if (!triangle.find_spans(top, bottom, spans) || !band.cover(s, spans))
            return;
        triangle.find_slopes(s, slopes);
    } else if (!sprite(s, v, top, bottom, spans, slopes) || !band.cover(s, spans)) {
        return;
    }
    const __m128i changes = _mm_or_si128(_mm_castps_si128(_mm_load_ps(slopes.dx + R)),
                                         _mm_castps_si128(_mm_load_ps(slopes.dy + R)));
    if (!s.textured && !s.blended && !s.fogged && s.depth_test == 1 && slopes.dx[Z] == 0 &&
        slopes.dy[Z] == 0 && _mm_testz_si128(changes, _mm_set1_epi32(0x7fffffff)))
        return fill_band(s, band, slopes);
    static constexpr decltype(&kByBlend<false, false>[0]) versions[2][2] = {
        {kByBlend<false, false>, kByBlend<false, true>}, {kByBlend<true, false>, kByBlend<true, true>}};
    const bool usual = s.a == 0 && s.b == 1 && s.c == 0 && s.d == 1;
    versions[s.textured][s.fogged][!s.blended ? kOpaque : usual ? kUsual : kAny](s, band, slopes);
}

} // namespace gs
