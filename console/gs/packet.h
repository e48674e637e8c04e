// GIF packets put together in memory, for tests, benchmarks and tools.
#pragma once
#include "console/gs/gs.h"
#include <algorithm>
#include <bit>
#include <cstring>
#include <vector>

namespace gs {

struct Packet {
    std::vector<uint64_t> words;

    // A register written by its number. Consecutive ones share a tag.
    Packet &set(Register reg, uint64_t value) {
        if (!open) {
            open = words.size() + 1;
            words.insert(words.end(), {gif_tag(0, true, kPacked, 1), AD});
        }
        words[open - 1]++;
        words.insert(words.end(), {value, reg});
        return *this;
    }
    // Words as they are: tags, lists, images.
    Packet &raw(std::initializer_list<uint64_t> more) {
        open = 0;
        words.insert(words.end(), more);
        return *this;
    }
    Packet &image(const void *data, size_t bytes) {
        const size_t quadwords = (bytes + 15) / 16;
        for (size_t i = 0; i < quadwords; i += 0x7fff) {
            const size_t n = std::min<size_t>(quadwords - i, 0x7fff);
            raw({gif_tag(n, i + n == quadwords, kImage, 0), 0});
            const size_t at = words.size(), some = std::min(bytes - i * 16, n * 16);
            words.resize(at + n * 2);
            std::memcpy(&words[at], static_cast<const char *>(data) + i * 16, some);
        }
        return *this;
    }
    void send() {
        gif(words.data(), words.size() / 2);
        words.clear();
        open = 0;
    }

private:
    size_t open = 0; // the tag that set() adds to, counted from 1
};

// Values for registers.
constexpr uint64_t rgbaq(uint32_t rgba, float q = 1) {
    return rgba | uint64_t{std::bit_cast<uint32_t>(q)} << 32;
}
constexpr uint64_t st(float s, float t) {
    return std::bit_cast<uint32_t>(s) | uint64_t{std::bit_cast<uint32_t>(t)} << 32;
}
constexpr uint64_t uv(float u, float v) {
    return uint64_t(u * 16) | uint64_t(v * 16) << 16;
}
constexpr uint64_t xyz2(float x, float y, uint32_t z) {
    return uint64_t(x * 16) | uint64_t(y * 16) << 16 | uint64_t{z} << 32;
}
constexpr uint64_t xyzf2(float x, float y, uint32_t z, uint32_t fog) {
    return xyz2(x, y, z) | uint64_t{fog} << 56;
}
constexpr uint64_t frame(uint32_t page, uint32_t width, int psm, uint32_t mask = 0) {
    return page | width << 16 | uint64_t(psm) << 24 | uint64_t{mask} << 32;
}
constexpr uint64_t scissor(int left, int top, int right, int bottom) { // right and bottom excluded
    return uint64_t(left) | uint64_t(right - 1) << 16 | uint64_t(top) << 32 | uint64_t(bottom - 1) << 48;
}
constexpr uint64_t tex0(uint32_t base, uint32_t width, int psm, int w, int h, bool alpha = true,
                        int function = 0, uint32_t table = 0, int table_psm = PSMCT32) {
    return base | width << 14 | uint64_t(psm) << 20 | uint64_t(w) << 26 | uint64_t(h) << 30 |
           uint64_t{alpha} << 34 | uint64_t(function) << 35 | uint64_t{table} << 37 |
           uint64_t(table_psm) << 51 | 1ull << 61;
}

// An image into local memory.
inline Packet &load_image(Packet &p, uint32_t base, uint32_t width, int psm, int x, int y, int w, int h,
                          const void *data) {
    p.set(BITBLTBUF, uint64_t{base} << 32 | uint64_t{width} << 48 | uint64_t(psm) << 56)
        .set(TRXPOS, uint64_t(x) << 32 | uint64_t(y) << 48)
        .set(TRXREG, uint64_t(w) | uint64_t(h) << 32)
        .set(TRXDIR, 0);
    return p.image(data, (size_t(w) * h * pixel_bits(psm) + 7) / 8);
}

} // namespace gs
