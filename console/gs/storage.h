// How pictures lie in the synthesizer's memory. Memory is pages of 8 KB, a page is 32 blocks of 256 bytes,
// and each storage mode has its own arrangement of blocks in a page. A block of one mode is a block of every
// mode at the same address. Inside a block, pixels lie row by row.
#pragma once
#include "console/gs/registers.h"
#include <cstddef>
#include <cstdint>

namespace gs {

constexpr size_t kMemorySize = 4 << 20;
constexpr uint32_t kPage = 8192, kBlock = 256;

// This lists the blocks of a page in the order of their rows.
struct Arrangement {
    uint8_t columns; // A row has two to the power of this.
    uint8_t block[32];
};
inline constexpr Arrangement kArrangeA = {3, {0, 1, 4,  5,  16, 17, 20, 21, 2,  3,  6,  7,  18, 19, 22, 23,
                                              8, 9, 12, 13, 24, 25, 28, 29, 10, 11, 14, 15, 26, 27, 30, 31}};
inline constexpr Arrangement kArrangeB = {2,
                                          {0,  2,  8,  10, 1,  3,  9,  11, 4,  6,  12, 14, 5,  7,  13, 15,
                                           16, 18, 24, 26, 17, 19, 25, 27, 20, 22, 28, 30, 21, 23, 29, 31}};
inline constexpr Arrangement kArrangeS = {2, {0, 2, 16, 18, 1, 3, 17, 19, 8,  10, 24, 26, 9,  11, 25, 27,
                                              4, 6, 20, 22, 5, 7, 21, 23, 12, 14, 28, 30, 13, 15, 29, 31}};
// Depth lies as colour does, with the page's quarters in the opposite order.
constexpr Arrangement depth(Arrangement a) {
    for (uint8_t &block : a.block)
        block ^= 24;
    return a;
}
inline constexpr Arrangement kArrangeZ = depth(kArrangeA), kArrangeZB = depth(kArrangeB),
                             kArrangeZS = depth(kArrangeS);

// A storage mode's sizes count pixels, as exponents of two. `bits` is the size of the word that holds a
// pixel, and `shift` the pixel's place in it when it has only a part of it. Modes are compared by their
// addresses.
struct Storage {
    uint8_t page_w, page_h, block_w, block_h, bits, shift;
    const Arrangement *arrangement;
};
inline constexpr Storage kStorageCT32 = {6, 5, 3, 3, 32, 0, &kArrangeA},
                         kStorageZ32 = {6, 5, 3, 3, 32, 0, &kArrangeZ},
                         kStorageCT16 = {6, 6, 4, 3, 16, 0, &kArrangeB},
                         kStorageZ16 = {6, 6, 4, 3, 16, 0, &kArrangeZB},
                         kStorageCT16S = {6, 6, 4, 3, 16, 0, &kArrangeS},
                         kStorageZ16S = {6, 6, 4, 3, 16, 0, &kArrangeZS},
                         kStorageT8 = {7, 6, 4, 4, 8, 0, &kArrangeA},
                         kStorageT4 = {7, 7, 5, 4, 4, 0, &kArrangeB},
                         kStorageT8H = {6, 5, 3, 3, 32, 24, &kArrangeA},
                         kStorageT4HH = {6, 5, 3, 3, 32, 28, &kArrangeA};

// This is null when there is no such mode.
constexpr const Storage *storage(int psm) {
    switch (psm) {
    case PSMCT32:
    case PSMCT24:
        return &kStorageCT32;
    case PSMZ32:
    case PSMZ24:
        return &kStorageZ32;
    case PSMCT16:
        return &kStorageCT16;
    case PSMCT16S:
        return &kStorageCT16S;
    case PSMZ16:
        return &kStorageZ16;
    case PSMZ16S:
        return &kStorageZ16S;
    case PSMT8:
        return &kStorageT8;
    case PSMT4:
        return &kStorageT4;
    case PSMT8H:
    case PSMT4HL:
        return &kStorageT8H;
    case PSMT4HH:
        return &kStorageT4HH;
    default:
        return nullptr;
    }
}

// This finds the byte address of the block that holds pixel (x, y) of a buffer, which starts at block `base`
// and is `width` times 64 pixels wide. Addresses wrap at the end of the memory.
inline uint32_t block_address(const Storage &s, uint32_t base, uint32_t width, uint32_t x, uint32_t y) {
    const Arrangement &a = *s.arrangement;
    const uint32_t page = (y >> s.page_h) * (width >> (s.page_w - 6)) + (x >> s.page_w);
    const uint32_t row = y >> s.block_h & ((32u >> a.columns) - 1),
                   column = x >> s.block_w & ((1u << a.columns) - 1);
    return (base + page * 32 + a.block[row << a.columns | column]) * kBlock & (kMemorySize - 1);
}

// This finds the pixel's offset in its block, in bits.
inline uint32_t block_offset(const Storage &s, uint32_t x, uint32_t y) {
    const uint32_t row = y & ((1u << s.block_h) - 1), column = x & ((1u << s.block_w) - 1);
    return (row << s.block_w | column) * s.bits;
}

} // namespace gs
