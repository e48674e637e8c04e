// Names for what goes into GIF packets: the synthesizer's registers by their A+D numbers, the storage modes,
// and GIF tags.
#pragma once
#include <bit>
#include <cstdint>

namespace gs {

enum Register : uint8_t {
    PRIM = 0x00,
    RGBAQ = 0x01,
    ST = 0x02,
    UV = 0x03,
    XYZF2 = 0x04,
    XYZ2 = 0x05,
    TEX0_1 = 0x06,
    TEX0_2 = 0x07,
    CLAMP_1 = 0x08,
    CLAMP_2 = 0x09,
    FOG = 0x0a,
    XYZF3 = 0x0c,
    XYZ3 = 0x0d,
    AD = 0x0e, // In a tag's list this means that the quadword names its register itself.
    NOP = 0x0f,
    TEX1_1 = 0x14,
    TEX1_2 = 0x15,
    TEX2_1 = 0x16,
    TEX2_2 = 0x17,
    XYOFFSET_1 = 0x18,
    XYOFFSET_2 = 0x19,
    PRMODECONT = 0x1a,
    PRMODE = 0x1b,
    TEXCLUT = 0x1c,
    SCANMSK = 0x22,
    MIPTBP1_1 = 0x34,
    MIPTBP1_2 = 0x35,
    MIPTBP2_1 = 0x36,
    MIPTBP2_2 = 0x37,
    TEXA = 0x3b,
    FOGCOL = 0x3d,
    TEXFLUSH = 0x3f,
    SCISSOR_1 = 0x40,
    SCISSOR_2 = 0x41,
    ALPHA_1 = 0x42,
    ALPHA_2 = 0x43,
    DIMX = 0x44,
    DTHE = 0x45,
    COLCLAMP = 0x46,
    TEST_1 = 0x47,
    TEST_2 = 0x48,
    PABE = 0x49,
    FBA_1 = 0x4a,
    FBA_2 = 0x4b,
    FRAME_1 = 0x4c,
    FRAME_2 = 0x4d,
    ZBUF_1 = 0x4e,
    ZBUF_2 = 0x4f,
    BITBLTBUF = 0x50,
    TRXPOS = 0x51,
    TRXREG = 0x52,
    TRXDIR = 0x53,
};

enum StorageMode : uint8_t {
    PSMCT32 = 0x00,
    PSMCT24 = 0x01,
    PSMCT16 = 0x02,
    PSMCT16S = 0x0a,
    PSMT8 = 0x13,
    PSMT4 = 0x14,
    PSMT8H = 0x1b, // It lies in the top byte of 32-bit words.
    PSMT4HL = 0x24,
    PSMT4HH = 0x2c,
    PSMZ32 = 0x30,
    PSMZ24 = 0x31,
    PSMZ16 = 0x32,
    PSMZ16S = 0x3a,
};

// A pixel has so many bits in an image transfer, or 0 in an unknown mode.
constexpr int pixel_bits(int psm) {
    switch (psm) {
    case PSMCT32:
    case PSMZ32:
        return 32;
    case PSMCT24:
    case PSMZ24:
        return 24;
    case PSMCT16:
    case PSMCT16S:
    case PSMZ16:
    case PSMZ16S:
        return 16;
    case PSMT8:
    case PSMT8H:
        return 8;
    case PSMT4:
    case PSMT4HL:
    case PSMT4HH:
        return 4;
    default:
        return 0;
    }
}

// This makes the low half of a GIF tag. The high half lists up to 16 registers, four bits each.
constexpr uint64_t kPacked = 0, kReglist = 1, kImage = 2;
constexpr uint64_t gif_tag(uint64_t loops, bool last, uint64_t format, uint64_t registers) {
    return loops | uint64_t{last} << 15 | format << 58 | (registers & 15) << 60;
}
// A packed tag may also write PRIM.
constexpr uint64_t tag_prim(uint64_t prim) {
    return 1ull << 46 | prim << 47;
}
constexpr uint64_t kModelRegisters = ST | RGBAQ << 4 | XYZF2 << 8; // Most packets have this list.
constexpr uint64_t kNoKick = 1ull << 47; // In the high half of a packed corner: it completes no primitive.

// These make values for registers.
constexpr uint32_t kPrimFan = 5, kPrimShaded = 8, kPrimTextured = 0x10, kPrimFogged = 0x20,
                   kPrimBlended = 0x40;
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
constexpr uint64_t scissor(int left, int top, int right, int bottom) { // Right and bottom are excluded.
    return uint64_t(left) | uint64_t(right - 1) << 16 | uint64_t(top) << 32 | uint64_t(bottom - 1) << 48;
}
constexpr uint64_t tex0(uint32_t base, uint32_t width, int psm, int w, int h, bool alpha = true,
                        int function = 0, uint32_t table = 0, int table_psm = PSMCT32) {
    return base | width << 14 | uint64_t(psm) << 20 | uint64_t(w) << 26 | uint64_t(h) << 30 |
           uint64_t{alpha} << 34 | uint64_t(function) << 35 | uint64_t{table} << 37 |
           uint64_t(table_psm) << 51 | 1ull << 61;
}

} // namespace gs
