// Texture sets: a header, colour tables, images and their pixels. Also the rule for the room that an image
// takes in the synthesizer's memory.
#pragma once
#include "console/gs/registers.h"
#include <cstdint>

struct XTS_HEADER {
    uint32_t id;
    float ver;
    uint32_t flg;
    uint16_t clut_total, img_total;
    // the colour tables' records follow, then the images'
};

struct XTS_CLUTINFO {
    char key_name[32];
    uint32_t data_addr; // from the start of the file, a multiple of 16
    uint32_t data_size;
    uint16_t width, height;
    uint8_t bit_mode; // 16 or 32
    uint8_t pad[3];
};

struct XTS_IMAGEINFO {
    char key_name[32]; // found without regard to case
    char use_clut_name[32];
    uint32_t data_addr; // as above
    uint32_t data_size;
    uint16_t width, height;
    uint8_t bit_mode; // 4, 8, 16, 24 or 32
    uint8_t pad[3];
};
static_assert(sizeof(XTS_HEADER) == 16 && sizeof(XTS_CLUTINFO) == 48 && sizeof(XTS_IMAGEINFO) == 80);

inline const XTS_CLUTINFO *xts_cluts(const XTS_HEADER *xts) {
    return reinterpret_cast<const XTS_CLUTINFO *>(xts + 1);
}
inline const XTS_IMAGEINFO *xts_images(const XTS_HEADER *xts) {
    return reinterpret_cast<const XTS_IMAGEINFO *>(xts_cluts(xts) + xts->clut_total);
}

// Bytes from the start of a buffer to the end of the last block of 256 that a picture touches. Pages of 8 KB
// follow one another; within a page, the blocks' numbers interleave the bits of their column and row.
constexpr uint32_t gs_footprint(int psm, uint32_t w, uint32_t h) {
    if (!w || !h)
        return 0;
    const bool wide = psm != gs::PSMCT16 && psm != gs::PSMT4; // 8 x 4 blocks in a page, else 4 x 8
    const uint32_t block_w = psm == gs::PSMT4 ? 32 : psm == gs::PSMT8 || psm == gs::PSMCT16 ? 16 : 8;
    const uint32_t block_h = psm == gs::PSMT4 || psm == gs::PSMT8 ? 16 : 8;
    const uint32_t page_w = block_w * (wide ? 8 : 4), page_h = block_h * (wide ? 4 : 8);
    const uint32_t pages = (w + page_w - 1) / page_w * ((h + page_h - 1) / page_h);
    const uint32_t x = (w - 1) % page_w / block_w, y = (h - 1) % page_h / block_h;
    const uint32_t last = wide ? (x & 1) | (y & 1) << 1 | (x & 2) << 1 | (y & 2) << 2 | (x & 4) << 2
                               : (y & 1) | (x & 1) << 1 | (y & 2) << 1 | (x & 2) << 2 | (y & 4) << 2;
    return 256 * (32 * (pages - 1) + last + 1);
}
