// Texture sets: a header, colour tables, images and their pixels. Also the rule for the room that an image
// takes in the synthesizer's memory.
#pragma once
#include "console/gs/storage.h"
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

// Bytes from the start of a buffer to the end of the last block that a picture touches.
constexpr uint32_t gs_footprint(int psm, uint32_t w, uint32_t h) {
    if (!w || !h)
        return 0;
    const gs::Storage &s = *gs::storage(psm);
    const uint32_t x = w - 1, y = h - 1; // the last pixel
    const uint32_t pages = ((x >> s.page_w) + 1) * ((y >> s.page_h) + 1);
    const uint32_t column = (x & ((1 << s.page_w) - 1)) >> s.block_w;
    const uint32_t row = (y & ((1 << s.page_h) - 1)) >> s.block_h;
    const uint32_t last = s.arrangement->block[row << s.arrangement->columns | column];
    return (pages - 1) * gs::kPage + (last + 1) * gs::kBlock;
}
