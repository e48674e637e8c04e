#include "console/gs/gs.h"
#include "console/gs/packet.h"
#include "tests/picture.h"
#include <array>
#include <cmath>
#include <random>

using namespace gs;

alignas(64) static uint8_t local[kMemorySize];
static Picture picture;

// The frame buffer at page 0, 24 bits, as the display circuits read it.
static const Picture &shown(int w, int h) {
    finish();
    show(local, {2, 1, 0, 0, 8 << 9 | 1 << 15, uint64_t(w - 1) << 32 | uint64_t(h - 1) << 44, 0}, picture);
    return picture;
}

// A sheet of small pictures, 64 x 64 each and eight in a row, drawn with the window's usual settings.
constexpr int kCell = 64;
constexpr uint32_t kPicture = 0x3000, kTable = 0x3700,
                   kOther = 224 * 32; // blocks; kOther is another frame buffer

static void usual(Packet &p, int psm = PSMCT24, int zpsm = PSMZ16S, uint32_t page = 0) {
    p.set(FRAME_1, frame(page, 8, psm)).set(ZBUF_1, frame(336, 0, zpsm)).set(XYOFFSET_1, 0).set(CLAMP_1, 0);
    p.set(SCISSOR_1, scissor(0, 0, 512, 448)).set(TEST_1, 0x5000f).set(ALPHA_1, 0x44).set(TEX1_1, 0x60);
    p.set(PRMODECONT, 1).set(COLCLAMP, 1).set(TEXA, 0x8080).set(FBA_1, 0).set(DTHE, 0).set(TEXFLUSH, 0);
}
static void flat(Packet &p, float x0, float y0, float x1, float y1, uint32_t colour, uint32_t z = 0,
                 int more = 0) {
    p.set(PRIM, 6 | more).set(RGBAQ, rgbaq(colour)).set(XYZ2, xyz2(x0, y0, z)).set(XYZ2, xyz2(x1, y1, z));
}
// A strip of two triangles, with the corners' colours from top left to bottom right.
static void quad(Packet &p, float x, float y, float size, int more, std::array<uint32_t, 4> colour,
                 float from = 0, float to = 1, uint32_t z = 1, int fog = 0) {
    p.set(PRIM, 0xc | more);
    for (int i = 0; i < 4; i++) {
        const float across = i & 1, down = i >> 1;
        p.set(RGBAQ, rgbaq(colour[i])).set(ST, st(from + (to - from) * across, from + (to - from) * down));
        p.set(XYZF2, xyzf2(x + size * across, y + size * down, z, fog ? i * fog : 0));
    }
}
constexpr int kTextured = 0x10, kFogged = 0x20, kBlended = 0x40;
constexpr std::array<uint32_t, 4> kFull = {0x80808080, 0x80808080, 0x80808080, 0x80808080};

// The picture on most textures: it shows where right and left are, and has a hole and a thin part.
static uint32_t painted(int x, int y) {
    const int disc = (x - 20) * (x - 20) + (y - 24) * (y - 24);
    const uint32_t alpha = x + y > 108 ? 0 : y > 52 ? 0x40 : 0x80;
    return (disc < 200 ? 0x2020e0 : uint32_t(x * 4) << 16 | uint32_t(y * 4) << 8 | 0x40) | alpha << 24;
}

// A texture in any mode at kPicture. Those with a table have 16 x 16 or 4 x 4 squares, one for each entry.
static uint64_t texture(Packet &p, int psm, int table_psm = PSMCT32) {
    std::vector<uint32_t> image(kCell * kCell), table(256);
    uint8_t *const bytes = reinterpret_cast<uint8_t *>(image.data());
    const int bits = pixel_bits(psm);
    for (int i = 0; i < kCell * kCell; i++) {
        const int x = i % kCell, y = i / kCell;
        const uint32_t c = painted(x, y),
                       c16 = (c >> 3 & 31) | (c >> 6 & 0x3e0) | (c >> 9 & 0x7c00) | (c >> 24 ? 0 : 0x8000);
        if (bits == 32)
            image[i] = c;
        else if (bits == 24)
            std::memcpy(bytes + i * 3, &c, 3);
        else if (bits == 16)
            std::memcpy(bytes + i * 2, &c16, 2);
        else if (bits == 8)
            bytes[i] = uint8_t(x / 4 + y / 4 * 16);
        else
            bytes[i / 2] |= uint8_t((x / 16 + y / 16 * 4) << i % 2 * 4);
    }
    const int entries = bits == 8 ? 256 : 16, side = bits == 8 ? 16 : 4;
    for (int i = 0; i < entries; i++) {
        const int entry =
            bits == 8 ? (i & ~24) | (i & 8) << 1 | (i & 16) >> 1 : i; // 8-15 and 16-23 change places
        const uint32_t c = painted(entry % side * 64 / side, entry / side * 64 / side);
        if (table_psm == PSMCT32)
            table[i] = c;
        else
            reinterpret_cast<uint16_t *>(table.data())[i] =
                uint16_t((c >> 3 & 31) | (c >> 6 & 0x3e0) | (c >> 9 & 0x7c00));
    }
    load_image(p, kPicture, 2, psm, 0, 0, kCell, kCell, bytes);
    if (bits <= 8)
        load_image(p, kTable, 1, table_psm, 0, 0, bits == 8 ? 16 : 8, bits == 8 ? 16 : 2, table.data());
    const uint64_t value =
        tex0(kPicture, 2, psm, 6, 6, true, 0, bits <= 8 ? kTable : 0, bits <= 8 ? table_psm : 0);
    p.set(TEX0_1, value);
    return value;
}

static bool textures(Packet &p, int i, float x, float y) {
    static constexpr int modes[] = {PSMCT32, PSMCT24, PSMCT16, PSMCT16S, PSMT8,  PSMT4,  PSMT8H,
                                    PSMT4HL, PSMT4HH, PSMZ32,  PSMZ24,   PSMZ16, PSMZ16S};
    if (i == std::ssize(modes) + 2)
        return false;
    if (i < std::ssize(modes))
        texture(p, modes[i]);
    else
        texture(p, i == std::ssize(modes) ? PSMT8 : PSMT4, PSMCT16);
    quad(p, x, y, kCell, kTextured, kFull);
    return true;
}

// Two planes that cross, in every colour and depth mode, then shown as a texture.
static bool buffers(Packet &p, int i, float x, float y) {
    static constexpr int modes[][2] = {
        {PSMCT32, PSMZ16S}, {PSMCT24, PSMZ32},  {PSMCT16, PSMZ16},
        {PSMCT16S, PSMZ24}, {PSMCT24, PSMZ16S}, {PSMCT16, PSMZ16S},
    };
    if (i == std::ssize(modes))
        return false;
    const auto [psm, zpsm] = modes[i];
    usual(p, psm, zpsm, kOther / 32);
    p.set(TEST_1, 0x30000).set(DTHE, i == 5).set(DIMX, 0xfffffffffffffffc).set(FBA_1, psm == PSMCT32);
    flat(p, 0, 0, 64, 64, 0x80402010);
    p.set(TEST_1, 0x5000f).set(PRIM, 0xb);
    const uint32_t most = zpsm == PSMZ32 ? 0xfff00000 : zpsm == PSMZ24 ? 0xfff000 : 0xfff0;
    const float corners[][2] = {{4, 4}, {60, 10}, {8, 60}, {60, 4}, {60, 60}, {2, 30}};
    for (int c = 0; c < 6; c++)
        p.set(RGBAQ, rgbaq(0x80000000 | 0xff << c % 3 * 8 | (c / 3 ? 0x606060 : 0)))
            .set(XYZ2, xyz2(corners[c][0], corners[c][1], c % 3 ? most / 2 : most));
    usual(p);
    p.set(TEX0_1, tex0(kOther, 8, psm, 6, 6)).set(TEST_1, 0x3000f).set(TEXA, 0x80ull << 32 | 0x80);
    quad(p, x, y, kCell, kTextured, kFull);
    return true;
}

static bool wrapping(Packet &p, int i, float x, float y) {
    static constexpr uint64_t region = 24ull << 4 | 55ull << 14 | 8ull << 24 | 47ull << 34,
                              repeat = 15ull << 4 | 16ull << 14 | 7ull << 24 | 24ull << 34;
    static constexpr uint64_t clamps[] = {0, 5, 1, 4, 10 | region, 15 | repeat, 2 | region, 0};
    if (i == 2 * std::ssize(clamps))
        return false;
    texture(p, PSMCT32);
    p.set(CLAMP_1, clamps[i % std::ssize(clamps)]).set(TEX1_1, i < std::ssize(clamps) ? 0x60 : 0);
    quad(p, x, y, kCell, kTextured, kFull, -.7f, i % std::ssize(clamps) == 7 ? .1f : 1.9f);
    return true;
}

// Over a depth of 100 on the left and 300 on the right, and alphas from 0 to 0xff downward.
static bool tests(Packet &p, int i, float x, float y) {
    static constexpr uint64_t values[] = {
        0x30000, 0x50000,          0x70000,          0x10000, 0,       0x5000f, 0x5000f | 0x1000,
        0x32001, 0x5000f | 0x2000, 0x5000f | 0x3000, 0x50803, 0x50805, 0x50807, 0x50809,
        0x5080b, 0x5080d,          0x3000f,          0x34000, 0x3c000, 0x51801};
    if (i == std::ssize(values))
        return false;
    usual(p, PSMCT32, PSMZ16S, kOther / 32);
    p.set(TEST_1, 0x30000);
    flat(p, 0, 0, 32, 64, 0x00402010, 100);
    flat(p, 32, 0, 64, 64, 0xff104020, 300);
    p.set(TEST_1, values[i]);
    quad(p, 4, 4, 56, 0, {0x00ff0000, 0x00ff0000, 0xff00ffff, 0xff00ffff}, 0, 1, 200);
    p.set(TEST_1, 0x50001 | 1 << 1); // what depth was written
    flat(p, 24, 24, 40, 40, 0x80ffffff, 150);
    usual(p);
    p.set(TEX0_1, tex0(kOther, 8, PSMCT32, 6, 6, false)).set(TEST_1, 0x30000);
    quad(p, x, y, kCell, kTextured, kFull);
    return true;
}

// (a - b) * c + d with all that a, b, c and d can be, in quarters.
static bool blending(Packet &p, int i, float x, float y) {
    if (i == 21)
        return false;
    for (int part = 0; part < 4; part++) {
        const int k = i * 4 + part;
        if (k == 81)
            return true;
        const uint64_t alpha = uint64_t(k % 3 | k / 3 % 3 << 2 | k / 9 % 3 << 4 | k / 27 << 6) | 0x60ull
                                                                                                     << 32;
        const float left = x + part % 2 * 32, top = y + part / 2 * 32;
        usual(p);
        flat(p, left, top, left + 16, top + 30, 0x80c08040);
        flat(p, left + 16, top, left + 30, top + 30, 0x80204060);
        p.set(ALPHA_1, alpha);
        quad(p, left + 2, top + 2, 26, kBlended, {0x20ff4000, 0x2000ff40, 0xc0ff4000, 0xc000ff40});
    }
    return true;
}

static bool shapes(Packet &p, int i, float x, float y) {
    auto corner = [&](float u, float v, uint32_t colour) {
        p.set(RGBAQ, rgbaq(colour))
            .set(UV, uv(u, v))
            .set(ST, st(u / 64, v / 64))
            .set(XYZ2, xyz2(x + u, y + v, 1));
    };
    p.set(FOGCOL, 0xff8040);
    switch (i) {
    case 0: // points, lines, strips of lines
        for (int k = 0; k < 12; k++)
            p.set(PRIM, 0), corner(float(4 + k * 5), 4, 0x80ffffff - 20 * k);
        p.set(PRIM, 9);
        for (int k = 0; k < 12; k++)
            corner(32, 36, 0x80ffffff),
                corner(32 + 26 * std::sin(k * .5236f), 36 - 26 * std::cos(k * .5236f), 0x800040ff);
        return true;
    case 1: // a fan, and one flat
        for (int k = 0; k < 2; k++) {
            p.set(PRIM, k ? 5 : 13), corner(32, k ? 48.f : 16.f, 0x80ffffff);
            for (int c = 0; c < 7; c++)
                corner(32 + 28 * std::cos(c * .5f), (k ? 48 : 16) + 14 * std::sin(c * 1.f),
                       0x80000000 | 0xff << c % 3 * 8);
        }
        return true;
    case 2: // texels, mirrored
        texture(p, PSMCT32);
        p.set(PRIM, 0x116)
            .set(RGBAQ, rgbaq(0x80808080))
            .set(UV, uv(64, 0))
            .set(XYZ2, xyz2(x, y, 1))
            .set(UV, uv(0, 64))
            .set(XYZ2, xyz2(x + 64, y + 64, 1));
        return true;
    case 3: // perspective
        texture(p, PSMCT32);
        p.set(PRIM, 0x1c);
        for (int k = 0; k < 4; k++) {
            const float q = k & 2 ? 1.f : .25f, half = k & 2 ? 32.f : 8.f;
            p.set(RGBAQ, rgbaq(0x80808080, q))
                .set(ST, st((k & 1) * q, (k >> 1) * q))
                .set(XYZ2, xyz2(x + 32 + (k & 1 ? half : -half), y + 64 * (k >> 1), 1));
        }
        return true;
    case 4: // fog
        texture(p, PSMCT32);
        quad(p, x, y, kCell, kTextured | kFogged, kFull, 0, 1, 1, 85);
        return true;
    case 5:
        quad(p, x, y, kCell, kFogged, {0x80000000, 0x80ffffff, 0x800000ff, 0x80ff0000}, 0, 1, 1, 85);
        return true;
    case 6: // coloured corners, alpha from both
        texture(p, PSMCT32);
        quad(p, x, y, kCell, kTextured | kBlended, {0x80ffffff, 0x80808080, 0x00808080, 0x800080ff});
        return true;
    case 7: // a decal
        p.set(TEX0_1, texture(p, PSMCT32) | 1ull << 35);
        quad(p, x, y, kCell, kTextured, {0, 0, 0, 0});
        return true;
    case 8: // seen through a mask, and cut off
        p.set(FRAME_1, frame(0, 8, PSMCT24, 0xff0f00))
            .set(SCISSOR_1, scissor(int(x) + 5, int(y) + 9, int(x) + 50, int(y) + 55));
        quad(p, x, y, kCell, 0, {0x80ffffff, 0x80ffffff, 0x80ffffff, 0x80ffffff});
        return true;
    default:
        return false;
    }
}

TEST(Gs, Pictures) {
    static constexpr struct {
        const char *name;
        bool (*draw)(Packet &, int cell, float x, float y); // false behind the last cell
    } sheets[] = {{"gs_textures", textures}, {"gs_buffers", buffers},   {"gs_wrapping", wrapping},
                  {"gs_tests", tests},       {"gs_blending", blending}, {"gs_shapes", shapes}};
    for (const auto &sheet : sheets) {
        gs::open(local);
        Packet p;
        usual(p);
        p.set(TEST_1, 0x30000);
        flat(p, 0, 0, 512, 448, 0x80605850);
        int cells = 0;
        for (;; cells++) {
            usual(p);
            if (!sheet.draw(p, cells, float(cells % 8 * kCell), float(cells / 8 * kCell)))
                break;
            p.send();
        }
        const Picture &is = shown(std::min(cells, 8) * kCell, (cells + 7) / 8 * kCell);
        expect_picture(sheet.name, is.width, is.height, is.pixel);
    }
}

static uint32_t pixel(uint32_t x, uint32_t y, int psm = PSMCT24, uint32_t base = 0, uint32_t width = 8) {
    const Storage &s = *storage(psm);
    uint32_t word;
    std::memcpy(&word, local + block_address(s, base, width, x, y) + block_offset(s, x, y) / 8, 4);
    return word;
}

// Menus and pictures are drawn at their own size, films in two steps from rows 0.5 and 1.5 on.
TEST(Gs, TexelsStayAsTheyAre) {
    gs::open(local);
    Packet p;
    usual(p);
    p.set(TEST_1, 0x30000);
    texture(p, PSMCT32);
    quad(p, 100, 37, kCell, kTextured, kFull);
    p.set(PRIM, 0x116)
        .set(RGBAQ, rgbaq(0x80808080))
        .set(UV, uv(.5f, .5f))
        .set(XYZ2, xyz2(200, 37, 1))
        .set(UV, uv(64.5f, 64.5f))
        .set(XYZ2, xyz2(264, 101, 1));
    p.set(TEX1_1, 0); // every second row
    for (int odd = 0; odd < 2; odd++)
        p.set(UV, uv(.5f, .5f + odd))
            .set(XYZ2, xyz2(300, 50 + odd * 100, 1))
            .set(UV, uv(64.5f, 64.5f + odd))
            .set(XYZ2, xyz2(364, 82 + odd * 100, 1));
    p.send();
    finish();
    for (int y = 0; y < kCell; y++)
        for (int x = 0; x < kCell; x++) {
            const uint32_t should = painted(x, y) & 0xffffff;
            ASSERT_EQ(pixel(100 + x, 37 + y) & 0xffffff, should) << x << ", " << y;
            ASSERT_EQ(pixel(200 + x, 37 + y) & 0xffffff, should) << x << ", " << y;
            ASSERT_EQ(pixel(300 + x, 50 + y / 2 + y % 2 * 100) & 0xffffff, should) << x << ", " << y;
        }
}

// Images of odd sizes go in, across and out again in pieces, and touch nothing beside them.
TEST(Gs, Images) {
    static constexpr struct {
        int psm, w, h;
    } images[] = {{PSMCT32, 5, 3}, {PSMCT24, 7, 9}, {PSMCT24, 64, 448}, {PSMCT16, 33, 5},  {PSMCT16S, 8, 70},
                  {PSMT8, 17, 65}, {PSMT4, 34, 17}, {PSMT8H, 9, 40},    {PSMT4HL, 16, 33}, {PSMT4HH, 66, 2},
                  {PSMZ32, 3, 40}, {PSMZ24, 65, 3}, {PSMZ16, 16, 65},   {PSMZ16S, 9, 9}};
    for (const auto &[psm, w, h] : images) {
        std::memset(local, 0x55, sizeof local);
        gs::open(local);
        const size_t bits = size_t(w) * h * pixel_bits(psm), quadwords = (bits + 127) / 128;
        std::vector<uint8_t> sent(quadwords * 16), back(quadwords * 16);
        for (size_t i = 0; i < bits / 8; i++)
            sent[i] = uint8_t(i * 37 + i / 256 + 1);
        if (bits % 8)
            sent[bits / 8] = 5;
        Packet p;
        load_image(p, 100, 2, psm, 3, 2, w, h, sent.data());
        for (size_t i = 0; i < p.words.size(); i += 2) // the GIF may get it bit by bit
            gif(&p.words[i], 1);
        auto move = [&, psm = psm, w = w, h = h](uint32_t from, uint32_t to, int x, int y, int direction) {
            Packet p;
            p.set(BITBLTBUF, from | 2 << 16 | uint64_t(psm) << 24 | uint64_t{to} << 32 | 2ull << 48 |
                                 uint64_t(psm) << 56);
            p.set(TRXPOS, uint64_t(x) | uint64_t(y) << 16 | 9ull << 32 | 1ull << 48)
                .set(TRXREG, uint64_t(w) | uint64_t(h) << 32)
                .set(TRXDIR, direction)
                .send();
        };
        move(100, 5000, 3, 2, 2);
        move(5000, 0, 9, 1, 1);
        const size_t half = quadwords / 2;
        read_image(back.data(), half);
        read_image(back.data() + half * 16, quadwords - half);
        ASSERT_EQ(sent, back) << "mode " << psm;

        std::fill(sent.begin(), sent.end(), 0x55);
        Packet clear;
        load_image(clear, 100, 2, psm, 3, 2, w, h, sent.data());
        load_image(clear, 5000, 2, psm, 9, 1, w, h, sent.data());
        clear.send();
        ASSERT_EQ(std::count(local, local + kMemorySize, 0x55), kMemorySize) << "mode " << psm;
    }
}

TEST(Gs, Display) {
    std::memset(local, 0, sizeof local);
    for (uint32_t y = 0; y < 100; y++) // each row has its number
        for (uint32_t x = 0; x < 64; x++)
            std::memset(local + block_address(kStorageCT32, 0, 1, x, y) +
                            block_offset(kStorageCT32, x, y) / 8,
                        int(y), 4);
    auto buffer = [](uint64_t row) { return 1 << 9 | 1 << 15 | row << 43; };
    auto screen = [](uint64_t w, uint64_t h) { return (w - 1) << 32 | (h - 1) << 44; };
    auto row = [](int y) { return picture.pixel[y * picture.width + 5] & 0xffffff; };

    EXPECT_TRUE(show(local, {0x7f60, 1, buffer(0), screen(64, 48), buffer(0), screen(64, 48), 0}, picture));
    EXPECT_EQ(picture.width * picture.height, 0); // both circuits are off

    // Two neighbouring lines in one; the last ones have no neighbour.
    EXPECT_TRUE(show(local, {0x7f67, 1, buffer(11), screen(64, 46), buffer(10), screen(64, 48), 0}, picture));
    EXPECT_EQ(picture.width, 64);
    EXPECT_EQ(picture.height, 48);
    EXPECT_EQ(row(0), 0x0a0a0au);
    EXPECT_EQ(row(45), 0x373737u);
    EXPECT_EQ(row(47), 0x393939u);

    // Fields from buffers of their own.
    EXPECT_FALSE(show(local, {2, 3, 0, 0, buffer(16), screen(64, 48), 0}, picture, 0));
    EXPECT_TRUE(show(local, {2, 3, 0, 0, buffer(60), screen(64, 48), 0}, picture, 1));
    EXPECT_EQ(row(0), 0x101010u);
    EXPECT_EQ(row(1), 0x3c3c3cu);
    EXPECT_EQ(row(46), 0x272727u);
    EXPECT_EQ(row(47), 0x535353u);

    // One that comes first after a change of size has nothing beside it.
    EXPECT_TRUE(show(local, {2, 3, 0, 0, buffer(60), screen(60, 48), 0}, picture, 1));
    EXPECT_EQ(row(0), 0u);
    EXPECT_EQ(row(1), 0x3c3c3cu);
}

TEST(Gs, WhatMakesNoSenseEndsTheProgram) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto sent = [](auto fill) {
        gs::open(local);
        Packet p;
        usual(p);
        fill(p);
        p.send();
    };
    static constexpr struct {
        void (*fill)(Packet &);
        const char *message;
    } cases[] = {
        {[](Packet &p) { p.set(Register(0x77), 5); }, "no register 77"},
        {[](Packet &p) { p.set(PRIM, 7).set(XYZ2, 0); }, "PRIM"},
        {[](Packet &p) {
             p.raw({gif_tag(1, true, kImage, 0), 0, 1, 2});
         },
         "nothing asked for"},
        {[](Packet &p) { p.set(BITBLTBUF, 0x3full << 56).set(TRXREG, 1 | 1ull << 32).set(TRXDIR, 0); },
         "storage mode"},
        {[](Packet &p) { p.set(FRAME_1, frame(0, 8, PSMT8)), flat(p, 0, 0, 9, 9, 0); }, "FRAME_1"},
        {[](Packet &p) { p.set(TEX0_1, tex0(0, 1, 0x3f, 3, 3)), quad(p, 0, 0, 9, kTextured, kFull); },
         "no such texture"},
        {[](Packet &p) {
             p.set(TEX0_1, tex0(0, 1, PSMT8, 3, 3) & ~(7ull << 61)), quad(p, 0, 0, 9, kTextured, kFull);
         },
         "no such colour table"},
        {[](Packet &p) {
             p.raw({gif_tag(1, true, kReglist, 1), AD, 0, 0});
         },
         "64-bit values"},
    };
    for (const auto &c : cases)
        EXPECT_EXIT(sent(c.fill), testing::ExitedWithCode(1), c.message);
}

// Anything goes: all registers with values that make sense, and primitives that hang out of the picture.
static std::vector<uint64_t> random_scene(unsigned seed) {
    std::minstd_rand random(seed);
    auto below = [&](int n) { return int(random() % n); };
    auto real = [&](float from, float to) { return from + (to - from) * float(below(1 << 20)) / (1 << 20); };
    Packet p;
    std::vector<uint32_t> noise(64 * 1024);
    for (uint32_t &n : noise)
        n = random() ^ random() << 16;
    load_image(p, 0x3000, 8, PSMCT32, 0, 0, 512, 128, noise.data());
    p.set(PRMODECONT, 1).set(XYOFFSET_1, 1024 * 16 | uint64_t(1024 * 16 + 8) << 32);
    const bool common = seed % 2;
    for (int i = 0; i < 200; i++) {
        const int target = below(3),
                  psm = common ? std::array{PSMCT32, PSMCT24, seed == 1 ? PSMZ24 : PSMCT24}[target]
                               : std::array{PSMCT24, PSMCT16, PSMCT16S, PSMCT32}[below(4)];
        p.set(FRAME_1, frame(target * 112, 8, psm, below(4) ? 0 : random()));
        p.set(ZBUF_1, frame(336, 0, common ? PSMZ16S : std::array{PSMZ16S, PSMZ16, PSMZ24, PSMZ32}[below(4)],
                            below(4) == 0));
        p.set(SCISSOR_1, below(3) ? scissor(0, 0, 512, 448) : scissor(13, 50, 300 + below(100), 301));
        p.set(TEST_1,
              common ? std::array{0x30000u, 0x5000fu, 0x3000fu, 0x7000fu, 0x30000u, 0u, 0x32001u}[below(7)]
                     : uint64_t(below(0x80000)));
        p.set(ALPHA_1, below(2) ? 0x44 : uint64_t(random() & 255) | uint64_t(below(256)) << 32);
        p.set(COLCLAMP, common || below(2))
            .set(DTHE, below(2))
            .set(DIMX, random() ^ uint64_t{random()} << 32);
        p.set(FBA_1, below(8) == 0)
            .set(FOGCOL, random() & 0xffffff)
            .set(TEXA, below(2) ? 0x8080 : uint64_t(below(256)) << 32 | 0x40);
        p.set(TEX1_1, below(3) ? 0x60 : 0);
        const int format =
            std::array{PSMCT32, PSMCT24, PSMCT16, PSMCT16S, PSMT8, PSMT4, PSMT8H, PSMT4HL, PSMT4HH}[below(9)];
        const int w = below(8) + 1, h = below(8) + 1;
        const uint32_t base = below(8) ? 0x3000 + below(64) * 4 : below(3) * 112 * 32;
        p.set(TEX0_1, tex0(base, 8, format, w, h, below(2), below(4) == 0, 0x3000 + below(8) * 4,
                           below(2) ? PSMCT32 : PSMCT16));
        p.set(CLAMP_1, below(2) ? 0
                                : uint64_t(below(16)) | uint64_t(below(1 << w)) << 4 |
                                      uint64_t(below(1 << w)) << 14 | uint64_t(below(1 << h)) << 24 |
                                      uint64_t(below(1 << h)) << 34);
        const int type = below(7);
        const bool uv_mode = below(4) == 0;
        p.set(PRIM, type | below(16) << 3 | uv_mode << 8);
        const float x = real(-50, 550), y = real(-50, 500), size = below(3) ? real(1, 60) : 600;
        for (int corner = 0; corner < 3 + below(4); corner++) {
            const float q = below(2) ? 1.f : real(.01f, 3), u = real(-3, 3), v = real(-3, 3);
            p.set(RGBAQ, rgbaq(random() ^ random() << 8, q))
                .set(ST, st(u * q, v * q))
                .set(UV, random() & 0x3fff3fff);
            const float snap = below(2) ? 1 : 1 / 16.f;
            const float cx = std::floor((x + real(-size, size)) * snap) / snap,
                        cy = std::floor((y + real(-size, size)) * snap) / snap;
            p.set(XYZF2, xyzf2(std::max(cx, -1000.f) + 1024, std::max(cy, -1000.f) + 1024, below(65536),
                               below(256)));
        }
    }
    return p.words;
}

TEST(Gs, SameWithAnyThreadsAndInstructions) {
#ifdef __SANITIZE_THREAD__
    constexpr unsigned kScenes = 4;
#else
    constexpr unsigned kScenes = 16;
#endif
    for (unsigned seed = 0; seed < kScenes; seed++) {
        const std::vector<uint64_t> scene = random_scene(seed);
        std::vector<uint8_t> first;
        for (const auto &[threads, plain] : {std::pair{1, true}, {1, false}, {7, false}, {3, true}}) {
            std::memset(local, 0, sizeof local);
            gs::open(local, threads, plain);
            gif(scene.data(), scene.size() / 2);
            finish();
            if (first.empty())
                first.assign(local, local + kMemorySize);
            size_t same = 0;
            while (same < kMemorySize && first[same] == local[same])
                same++;
            ASSERT_EQ(same, kMemorySize)
                << "scene " << seed << ", " << threads << " threads" << (plain ? ", plain" : "");
        }
    }
}
