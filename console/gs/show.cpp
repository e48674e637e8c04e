// The display circuits: the buffers they read become the picture on the screen.
#include "console/gs/gs.h"
#include <algorithm>
#include <cstring>
#include <emmintrin.h>
#include <optional>

namespace gs {

namespace {

// A read circuit shows a part of a buffer in a rectangle of the screen.
struct Circuit {
    uint32_t base, width, x, y, psm; // The buffer is shown from its pixel (x, y) on.
    int left, top, columns, rows;    // These count the circuit's own pixels, and the screen's lines.
    int magnify;                     // Each of the buffer's rows takes so many lines.
};

Circuit circuit(uint64_t dispfb, uint64_t display) {
    const int across = (display >> 23 & 15) + 1, down = (display >> 27 & 3) + 1;
    return {uint32_t(dispfb & 511) * 32,   uint32_t(dispfb >> 9 & 63),
            uint32_t(dispfb >> 32 & 2047), uint32_t(dispfb >> 43 & 2047),
            uint32_t(dispfb >> 15 & 31),   int(display & 4095) / across,
            int(display >> 12 & 2047),     int((display >> 32 & 4095) + 1) / across,
            int(display >> 44 & 2047) + 1, down};
}

// Read the pixels that a circuit shows on a line of the screen. This is false where it shows nothing.
bool line(const uint8_t *memory, const Circuit &c, int row, int width, uint32_t *to) {
    const Storage *s = storage(c.psm);
    if (row < 0 || !s || s->bits < 16)
        return false;
    const uint32_t y = c.y + row / c.magnify, last = c.x + std::max(0, std::min(c.columns, width - c.left));
    if (c.left || c.columns < width)
        std::fill_n(to, width, 0);
    to += c.left;
    for (uint32_t x = c.x; x < last;) {
        const uint8_t *from = memory + block_address(*s, c.base, c.width, x, y) + block_offset(*s, x, y) / 8;
        const uint32_t n = std::min(last, (x | ((1u << s->block_w) - 1)) + 1) - x; // The block ends there.
        __builtin_prefetch(from + kPage); // The line goes on there, which the processor can't foresee.
        if (s->bits == 32 && n == 8)      // A block's whole row has a fixed size, whose copy needs no call.
            std::memcpy(to, from, 8 * 4);
        else if (s->bits == 32)
            std::memcpy(to, from, n * 4);
        else
            for (uint32_t i = 0; i < n; i++) {
                const uint32_t p = reinterpret_cast<const uint16_t *>(from)[i];
                to[i] = (p & 31) << 3 | (p & 0x3e0) << 6 | (p & 0x7c00) << 9 | (p >> 15) << 31;
            }
        x += n, to += n;
    }
    return true;
}

// Merge four pixels at a time into `first`. Without a `fixed` alpha, each pixel of the first has its own.
void merge(uint32_t *first, const uint32_t *second, int width, std::optional<uint32_t> fixed) {
    const __m128i low = _mm_set1_epi16(255), whole = _mm_set1_epi16(256), rgb = _mm_set1_epi32(0xffffff);
    for (int x = 0; x < width; x += 4) {
        auto *const to = reinterpret_cast<__m128i *>(first + x);
        const __m128i p = _mm_loadu_si128(to),
                      q = _mm_loadu_si128(reinterpret_cast<const __m128i *>(second + x));
        __m128i alpha = fixed ? _mm_set1_epi32(int(*fixed)) : _mm_srli_epi32(_mm_adds_epu8(p, p), 24);
        alpha = _mm_add_epi32(alpha, _mm_srli_epi32(alpha, 7)); // Now 255 is all of it.
        alpha |= _mm_slli_epi32(alpha, 16);
        const auto mix = [&](__m128i a, __m128i b) {
            return _mm_add_epi16(_mm_mullo_epi16(a, alpha), _mm_mullo_epi16(b, _mm_sub_epi16(whole, alpha)));
        };
        const __m128i red_blue = _mm_srli_epi16(mix(p & low, q & low), 8);
        const __m128i green = _mm_andnot_si128(low, mix(_mm_srli_epi16(p, 8), _mm_srli_epi16(q, 8)));
        _mm_storeu_si128(to, (red_blue | green) & rgb);
    }
}

} // namespace

bool show(const uint8_t *memory, const Display &d, Picture &picture, int field) {
    const bool one = d.pmode & 1, two = d.pmode & 2;
    if (!one && !two) {
        picture.width = picture.height = 0;
        return true;
    }
    const Circuit a = circuit(d.dispfb1, d.display1), b = circuit(d.dispfb2, d.display2);
    int width = 0, height = 0;
    for (const Circuit *c : {one ? &a : nullptr, two ? &b : nullptr})
        if (c) {
            width = std::max(width, std::min(c->left + c->columns, kMaxWidth));
            height = std::max(height, std::min(c->top + c->rows, kMaxHeight));
        }
    // Of a picture of another size, no lines are left that the other field could join.
    if (picture.width != width || picture.height != height)
        std::fill_n(picture.pixel, width * height, 0);
    picture.width = width, picture.height = height;

    // Interlaced, a field takes every second line of the buffer (both together show all of it), or a buffer
    // of half the height is the field.
    const bool woven = (d.smode2 & 3) == 3;
    const uint32_t fixed = d.pmode >> 8 & 255, back = d.bgcolor & 0xffffff;
    uint32_t first[kMaxWidth] = {}, second[kMaxWidth] = {};
    for (int y = woven ? field : 0; y < height; y += woven ? 2 : 1) {
        auto shown = [&](const Circuit &c, uint32_t *to) {
            const int row = y - c.top;
            return row < c.rows && line(memory, c, woven && row >= 0 ? row / 2 : row, width, to);
        };
        uint32_t *to = picture.pixel + y * width;
        if (!two || (d.pmode >> 7 & 1) || !shown(b, second))
            std::fill_n(second, width, back);
        if (!one || !shown(a, first)) {
            std::copy_n(second, width, to);
            continue;
        }
        merge(first, second, width, d.pmode >> 5 & 1 ? std::optional(fixed) : std::nullopt);
        std::copy_n(first, width, to);
    }
    return !woven || field;
}

} // namespace gs
