#include "console/gs/texture.h"
#include "console/gs/lanes.h"
#include "console/gs/pages.h"
#include "console/machine.h"
#include <algorithm>
#include <climits>
#include <cstring>
#include <emmintrin.h>
#include <sanitizer/asan_interface.h>
#include <unordered_map>
#include <vector>

namespace gs {

uint32_t texture_epoch;

namespace {

// Textures lie one behind the other in a store, and are only forgotten all together. The address sanitizer is
// told of a gap behind each.
constexpr size_t kMostTexels = 16 << 20, kGap = 64;
alignas(64) Texel store[kMostTexels];
size_t texels;

struct Palette {
    uint32_t epoch, made = 0, version = 0;
    uint32_t colour[256];
};

struct Key {
    uint64_t tex0, clamp, texa, palette, columns;
    bool operator==(const Key &) const = default;
};
struct Hash {
    size_t operator()(const Key &k) const {
        uint64_t h = 0;
        for (uint64_t v : {k.tex0, k.clamp, k.texa, k.palette, k.columns})
            h = (h ^ v) * 0x9e3779b97f4a7c15, h ^= h >> 32;
        return h;
    }
};

// A texture is made in strips, each as high as the memory's pages.
struct Made {
    Texture texture;
    Texel *texel;
    uint32_t epoch;    // It was up to date then.
    uint32_t made[32]; // Each strip was made at this time, or never if it is 0.
    uint32_t colour[256];
};
std::unordered_map<Key, Made, Hash> made;
std::unordered_map<uint64_t, Palette> palettes;

} // namespace

// The system hands out a page of memory only when it is first written, which can take longer than drawing
// with it. An effect that samples the frame buffers needs 6 MB at once.
void prepare_texture_memory() {
    constexpr size_t kInPage = 4096 / sizeof(Texel), kReserve = (8 << 20) / sizeof(Texel), kPagesAtOnce = 16;
    static size_t ready;
    ready = std::max(ready, texels);
    for (size_t i = 0; i < kPagesAtOnce && ready < std::min(texels + kReserve, kMostTexels);
         i++, ready += kInPage)
        store[ready] = {};
}

void forget_textures() {
    settle();
    made.clear();
    palettes.clear();
    ASAN_UNPOISON_MEMORY_REGION(store, texels * sizeof(Texel));
    texels = 0;
    forget_pages();
}

namespace {

uint32_t from16(uint32_t c, uint64_t texa) {
    const uint32_t rgb = (c & 31) << 3 | (c & 0x3e0) << 6 | (c & 0x7c00) << 9;
    const uint32_t alpha = c >> 15 ? texa >> 32 & 255 : !rgb && texa >> 15 & 1 ? 0 : texa & 255;
    return rgb | alpha << 24;
}

uint32_t from24(uint32_t c, uint64_t texa) {
    const uint32_t rgb = c & 0xffffff;
    return rgb | uint32_t(!rgb && texa >> 15 & 1 ? 0 : texa & 255) << 24;
}

// A colour table is 16 x 16 or 8 x 2 pixels; of each 32 entries, 8 to 15 and 16 to 23 have changed places.
const Palette &palette(uint64_t tex0, uint64_t texa, int entries) {
    const uint32_t base = tex0 >> 37 & 0x3fff, psm = tex0 >> 51 & 15;
    if ((tex0 >> 55 & 0x3f) || (tex0 >> 61) != 1 || (psm != PSMCT32 && psm != PSMCT16 && psm != PSMCT16S))
        machine::stop("gs: TEX0 %016llx: no such colour table", (unsigned long long)tex0);
    const Storage &s = *storage(psm);
    const uint64_t which = base | psm << 14 | (entries == 256) << 20 | (psm ? texa & 0xff000080ff : 0) << 21;
    Palette &p = palettes[which];
    const int w = entries == 256 ? 16 : 8, h = entries / w;
    if (p.version && p.epoch == texture_epoch)
        return p;
    p.epoch = texture_epoch;
    const Area area = {&s, base, 1, 0, 0, w, h};
    if (!p.version || changed(area, p.made)) {
        when_drawn(area);
        uint32_t colour[256] = {};
        for (int i = 0; i < entries; i++) {
            const int x = (i & 7) | (i & 16) >> 1, y = i >> 5 << 1 | (i >> 3 & 1);
            const uint8_t *at = memory + block_address(s, base, 1, x, y) + block_offset(s, x, y) / 8;
            colour[i] = s.bits == 32 ? *reinterpret_cast<const uint32_t *>(at)
                                     : from16(*reinterpret_cast<const uint16_t *>(at), texa);
        }
        if (!p.version || std::memcmp(colour, p.colour, sizeof colour)) {
            static uint32_t versions;
            p.version = ++versions;
            std::memcpy(p.colour, colour, sizeof colour);
        }
        watch(area);
        p.made = now;
    }
    return p;
}

// Read some texels of row y as colours.
void read_row(uint64_t tex0, uint64_t texa, const uint32_t *colours, uint32_t from, uint32_t to, uint32_t y,
              uint32_t *out) {
    const uint32_t base = tex0 & 0x3fff, width = tex0 >> 14 & 63, psm = tex0 >> 20 & 63;
    const Storage &s = *storage(psm);
    for (uint32_t x = from; x < to;) {
        const uint32_t n = std::min(to, (x | ((1u << s.block_w) - 1)) + 1) - x; // The block ends there.
        const uint32_t offset = block_offset(s, x, y);
        const uint8_t *at = memory + block_address(s, base, width, x, y) + offset / 8;
        __builtin_prefetch(at + kPage); // The row goes on there, which the processor can't foresee.
        auto words = reinterpret_cast<const uint32_t *>(at);
        auto halves = reinterpret_cast<const uint16_t *>(at);
        switch (psm) {
        case PSMCT32:
        case PSMZ32:
            if (n == 8) // A block's whole row has a fixed size, whose copy needs no call.
                std::memcpy(out, words, 8 * 4);
            else
                std::memcpy(out, words, n * 4);
            break;
        case PSMCT24: // Fades and effects sample all of this in every frame.
        case PSMZ24: {
            uint32_t i = 0;
            const __m128i alpha = _mm_set1_epi32(int(texa << 24)), rgb = _mm_set1_epi32(0xffffff);
            const __m128i empty = _mm_set1_epi32(texa >> 15 & 1 ? -1 : 0); // Black may be transparent.
            for (; i + 4 <= n; i += 4) {
                const __m128i c = _mm_and_si128(_mm_loadu_si128((const __m128i *)(words + i)), rgb);
                const __m128i none = _mm_and_si128(_mm_cmpeq_epi32(c, _mm_setzero_si128()), empty);
                _mm_storeu_si128((__m128i *)(out + i), _mm_or_si128(c, _mm_andnot_si128(none, alpha)));
            }
            for (; i < n; i++)
                out[i] = from24(words[i], texa);
            break;
        }
        case PSMT8:
            for (uint32_t i = 0; i < n; i++)
                out[i] = colours[at[i]];
            break;
        case PSMT4:
            for (uint32_t i = 0; i < n; i++)
                out[i] = colours[at[((offset & 4) + i * 4) / 8] >> ((offset & 4) + i * 4) % 8 & 15];
            break;
        case PSMT8H:
            for (uint32_t i = 0; i < n; i++)
                out[i] = colours[words[i] >> 24];
            break;
        case PSMT4HL:
            for (uint32_t i = 0; i < n; i++)
                out[i] = colours[words[i] >> 24 & 15];
            break;
        case PSMT4HH:
            for (uint32_t i = 0; i < n; i++)
                out[i] = colours[words[i] >> 28];
            break;
        default:
            for (uint32_t i = 0; i < n; i++)
                out[i] = from16(halves[i], texa);
        }
        x += n, out += n;
    }
}

// Each way of CLAMP has a mode and two numbers. A texture that repeats a region is made with the region in
// place, and one that ends outside its size is made large enough.
struct Region {
    int mode, low, high;
    int size(int exponent) const {
        const int most = mode == 3 ? low | high : mode == 2 ? high : 0;
        while (most >> exponent)
            exponent++;
        return exponent;
    }
    // So many texels can be sampled at all, with the filter's neighbours, and rounded up to fours.
    int reach(int exponent) const {
        return std::min(1 << exponent, mode == 2 ? (std::max(low, high) + 5) & ~3 : INT_MAX);
    }
    uint32_t at(uint32_t i) const { return mode == 3 ? (i & low) | high : i; }
};

// Some strips of this texture are to be made.
struct Making {
    Made &m;
    uint64_t tex0, texa;
    Region across, down;
    int strip;       // A strip's height is two to the power of this.
    uint32_t strips; // Each strip to be made has its bit set.
};
void make_rows(const Making &k, int from, int to) {
    const int w = 1 << k.m.texture.w, h = 1 << k.m.texture.h;
    const int columns = k.across.reach(k.m.texture.w);
    const uint32_t *const colours = k.m.colour;
    uint32_t rows[2][1024 + 4];
    int ready = -1; // The last row had this one below it.
    auto read = [&](int y, uint32_t *row) {
        if (k.across.mode == 3)
            for (int x = 0; x < w; x++)
                read_row(k.tex0, k.texa, colours, k.across.at(x), k.across.at(x) + 1, k.down.at(y), row + x);
        else
            read_row(k.tex0, k.texa, colours, 0, columns, k.down.at(y), row);
        if (!(k.tex0 >> 34 & 1)) // Its alpha isn't used.
            for (int x = 0; x < columns; x += 4)
                for (int i = x; i < x + 4; i++) // The compiler makes one step of these four.
                    row[i] = (row[i] & 0xffffff) | 0x80000000;
        row[w] = row[0];
    };
    for (int y = from; y < to; y++) {
        const int next = (y + 1) & (h - 1);
        if (!(k.strips >> (y >> k.strip) & 1) && !(k.strips >> (next >> k.strip) & 1))
            continue;
        uint32_t *const here = rows[y & 1], *const below = rows[~y & 1];
        if (ready != y)
            read(y, here);
        read(next, below);
        ready = next;
        Texel *const t = &k.m.texel[y * (w + kTextureMargin)];
        for (int x = 0; x < columns; x += 4) { // Rows have room for more than their width.
            const __m128i a = _mm_loadu_si128((const __m128i *)(here + x)),
                          b = _mm_loadu_si128((const __m128i *)(below + x));
            _mm_storeu_si128((__m128i *)(t + x), _mm_unpacklo_epi32(a, b));
            _mm_storeu_si128((__m128i *)(t + x + 2), _mm_unpackhi_epi32(a, b));
        }
        t[w] = {here[w], below[w]};
    }
}

// What is large is made by all threads.
void make(Making &k) {
    const int h = 1 << k.m.texture.h;
    if (k.m.texture.w + k.m.texture.h < 15)
        return make_rows(k, 0, h);
    share(
        [](int part, int parts, void *data) {
            const Making &k = *static_cast<Making *>(data);
            const int h = 1 << k.m.texture.h;
            make_rows(k, h * part / parts, h * (part + 1) / parts);
        },
        &k);
}

} // namespace

const Texture &texture(uint64_t tex0, uint64_t clamp, uint64_t texa) {
    const int psm = tex0 >> 20 & 63, bits = pixel_bits(psm);
    const Region across = {int(clamp & 3), int(clamp >> 4 & 1023), int(clamp >> 14 & 1023)},
                 down = {int(clamp >> 2 & 3), int(clamp >> 24 & 1023), int(clamp >> 34 & 1023)};
    const int w = across.size(tex0 >> 26 & 15), h = down.size(tex0 >> 30 & 15);
    if (!bits || w > 10 || h > 10)
        machine::stop("gs: TEX0 %016llx: no such texture", (unsigned long long)tex0);

    const Palette *colours = bits <= 8 ? &palette(tex0, texa, 1 << bits) : nullptr;
    const bool regions = across.mode == 3 || down.mode == 3;
    const Key key = {(tex0 & 0x403ffffff) | uint64_t(w) << 26 | uint64_t(h) << 30, regions ? clamp : 0,
                     bits == 16 || bits == 24 ? texa : 0, colours ? colours->version : 0,
                     uint64_t(across.reach(w))};
    const Storage &s = *storage(psm);
    Area area = {&s,
                 uint32_t(tex0 & 0x3fff),
                 uint32_t(tex0 >> 14 & 63),
                 0,
                 0,
                 across.reach(w),
                 1 << h,
                 uint32_t((1ull << bits) - 1) << s.shift};
    auto found = made.find(key);
    if (found == made.end()) {
        const size_t size = ((size_t(1) << w) + kTextureMargin) << h;
        if (texels + size + kGap > kMostTexels) {
            forget_textures();
            return texture(tex0, clamp, texa);
        }
        found = made.try_emplace(key).first;
        Made &m = found->second;
        m.texel = store + texels;
        m.texture = {w, h, m.texel};
        ASAN_POISON_MEMORY_REGION(m.texel + size, kGap * sizeof(Texel));
        texels += size + kGap;
        if (colours)
            std::memcpy(m.colour, colours->colour, sizeof m.colour);
    } else if (found->second.epoch == texture_epoch) {
        return found->second.texture;
    }

    Made &m = found->second;
    m.epoch = texture_epoch;
    Making k = {m, tex0, texa, across, down, regions ? h : s.page_h, 0};
    bool used = false;
    for (int y = 0, i = 0; y < 1 << h; y += 1 << k.strip, i++) {
        area.top = y, area.bottom = std::min(y + (1 << k.strip), 1 << h);
        if (m.made[i] && !changed(area, m.made[i]))
            continue;
        used |= m.made[i];
        k.strips |= 1u << i;
        when_drawn(area);
        watch(area);
        m.made[i] = now;
    }
    if (used) // It may be in use as it is.
        settle();
    if (k.strips)
        make(k);
    return m.texture;
}

} // namespace gs
