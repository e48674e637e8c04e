// GIF packets put together in memory, for tests, benchmarks and tools.
#pragma once
#include "console/gs/gs.h"
#include <algorithm>
#include <cstring>
#include <vector>

namespace gs {

struct Packet {
    std::vector<uint64_t> words;

    // Write a register by its number. Consecutive ones share a tag.
    Packet &set(Register reg, uint64_t value) {
        if (!open) {
            open = words.size() + 1;
            words.insert(words.end(), {gif_tag(0, true, kPacked, 1), AD});
        }
        words[open - 1]++;
        words.insert(words.end(), {value, reg});
        return *this;
    }
    // Add words as they are, such as tags, lists and images.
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
    size_t open = 0; // set() adds to the tag at this word, counted from 1.
};

// Add the transfer of an image into local memory.
inline Packet &load_image(Packet &p, uint32_t base, uint32_t width, int psm, int x, int y, int w, int h,
                          const void *data) {
    p.set(BITBLTBUF, uint64_t{base} << 32 | uint64_t{width} << 48 | uint64_t(psm) << 56)
        .set(TRXPOS, uint64_t(x) << 32 | uint64_t(y) << 48)
        .set(TRXREG, uint64_t(w) | uint64_t(h) << 32)
        .set(TRXDIR, 0);
    return p.image(data, (size_t(w) * h * pixel_bits(psm) + 7) / 8);
}

} // namespace gs
