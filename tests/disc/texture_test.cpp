// From a painting to the screen: the recipe's texture set, the game's loader, and the synthesizer.
#include "console/gs/packet.h"
#include "console/machine.h"
#include "console/panel.h"
#include "disc/paint/texture.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_mem.h"
#include <cstring>
#include <gtest/gtest.h>
#include <memory>

// Takes paintings all the way to visible pixels and compares them with what was painted. load
// packs them into a texture set, copies it to the load area and has the game's loader take it in;
// screen then finds a texture by its key, draws it over a ground colour and reads back the
// picture. load must come first, and each call of it starts again with a new heap, so only the
// latest set counts.
constexpr int kSide = 64;
constexpr uint32_t kGround = 0xFF00FF; // shows where a texture is absent
constexpr Colour kColours[] = {{0x000000}, kNight,    kFog,      kWhite,
                               kVorxLight, kVorxDark, kQuirDark, {0x0080FF}};

// Eight flat colours, and a hole.
static void flat(cairo_t *c) {
    // One unit is one pixel then, whatever matrix was set before.
    cairo_identity_matrix(c);
    for (int i = 0; i < 8; i++)
        box(c, 0, i * 8, kSide - 16, 8, kColours[i]);
}

// More colours than a table holds, beside a flat one.
static void rich(cairo_t *c) {
    cairo_identity_matrix(c);
    // Red follows the column and green the row, so all 2048 pixels differ, eight times what a
    // table of 256 holds.
    for (int i = 0; i < 32 * kSide; i++)
        box(c, i % 32, i / 32, 1, 1, {uint32_t(i % 32 * 8 << 16 | i / 32 * 4 << 8 | (i * 7 & 0x7F))});
    box(c, 32, 0, 32, kSide, kNight);
}

// What the screen shows of a texture: red in the low byte.
static std::vector<uint32_t> screen(const char *key) {
    static std::unique_ptr<gs::Picture> picture(new gs::Picture);
    const uint64_t tex0 = CmnGetXtsTex0(key, 1, 0);
    EXPECT_NE(tex0, 0u) << key;
    gs::Packet p;
    p.set(gs::FRAME_1, gs::frame(0, 1, gs::PSMCT24)).set(gs::XYOFFSET_1, 0);
    p.set(gs::SCISSOR_1, gs::scissor(0, 0, kSide, kSide))
        .set(gs::TEST_1, 0x30000)
        .set(gs::ZBUF_1, 1ull << 32 | 32);
    p.set(gs::PRMODECONT, 1)
        .set(gs::COLCLAMP, 1)
        .set(gs::TEXA, 0x8080)
        .set(gs::TEX1_1, 0x60)
        .set(gs::CLAMP_1, 0);
    // First the ground, without a texture, over the whole square. The test is changed before the
    // texture goes on top, so that its hole leaves the ground standing.
    p.set(gs::PRIM, 6).set(gs::RGBAQ, gs::rgbaq(0x80000000 | kGround));
    p.set(gs::XYZ2, gs::xyz2(0, 0, 0)).set(gs::XYZ2, gs::xyz2(kSide, kSide, 0));
    p.set(gs::TEST_1, 0x3000f).set(gs::TEXFLUSH, 0).set(gs::TEX0_1, tex0);
    p.set(gs::PRIM, 0x16).set(gs::RGBAQ, gs::rgbaq(0x80808080));
    p.set(gs::ST, gs::st(0, 0)).set(gs::XYZ2, gs::xyz2(0, 0, 0));
    p.set(gs::ST, gs::st(1, 1)).set(gs::XYZ2, gs::xyz2(kSide, kSide, 0));
    p.send();
    gs::finish();
    gs::Display display = {};
    // The display has to read the buffer as FRAME_1 drew it, in width and in depth. Its own size
    // is given less one.
    display.pmode = 2;
    display.dispfb2 = 1 << 9 | 1 << 15;
    display.display2 = uint64_t(kSide - 1) << 32 | uint64_t(kSide - 1) << 44;
    gs::show(machine::panel().gs_memory, display, *picture);
    // This is a copy, as the next call overwrites the one static picture.
    return {picture->pixel, picture->pixel + kSide * kSide};
}

static void load(const std::vector<Texture> &textures, bool high_range) {
    pxMemInit(kHeap, kHeapSize);
    CmnInitFbMan(1);
    CmnEntryFbArea(0, 100, 0x200000, 0x300000, high_range ? 0x100000 : 0, high_range ? 0x200000 : 0);
    const Bytes set = texture_set(textures);
    std::memcpy(reinterpret_cast<void *>(kLoadArea), set.data(), set.size());
    CmnFbLoadXts(kLoadArea, 0);
}

// Painted colours have red in the high byte, the screen has it in the low one: 0x0080FF becomes
// 0xFF8000. Anything above 24 bits must be masked off before.
static uint32_t red_first(uint32_t rgb) {
    return (rgb & 0xFF) << 16 | (rgb & 0xFF00) | rgb >> 16;
}

TEST(textures, keep_their_colours_in_every_depth) {
    for (const bool high_range : {false, true}) {
        const Painting painting = paint(kSide, kSide, flat);
        load({{"four", 4, painting},
              {"eight", 8, painting},
              {"sixteen", 16, painting},
              {"twenty-four", 24, painting},
              {"thirty-two", 32, painting}},
             high_range);
        for (const char *key : {"FOUR", "EIGHT", "SIXTEEN", "TWENTY-FOUR", "THIRTY-TWO"}) {
            const std::vector<uint32_t> seen = screen(key);
            // Sixteen bits leave five for each colour, so the lowest three are lost: 0xFF becomes
            // 0xF8.
            const uint32_t mask = key[0] == 'S' ? 0xF8F8F8 : 0xFFFFFF;
            for (int i = 0; i < kSide * kSide; i++) {
                const int x = i % kSide, y = i / kSide;
                // The ground is the same with red and blue exchanged, so it needs no red_first.
                uint32_t expected = x < kSide - 16 ? red_first(kColours[y / 8].rgb) & mask : kGround;
                // Black becomes the faintest blue instead, one step in that depth: 8 where five
                // bits are kept, 1 where eight are.
                if (expected == 0) // black would be absent in these depths
                    expected = key[0] == 'S' ? 0x080000 : key[1] == 'W' ? 0x010000 : 0;
                ASSERT_EQ(seen[size_t(i)] & 0xFFFFFF, expected) << key << " at " << x << ", " << y;
            }
        }
    }
}

TEST(textures, share_a_table_that_comes_near_all_colours) {
    const Painting one = paint(kSide, kSide, rich), other = paint(kSide, kSide, flat);
    load({{"one", 8, one, "shared"}, {"other", 8, other, "shared"}}, true);
    const std::vector<uint32_t> seen = screen("one");
    const auto *pixels = reinterpret_cast<const uint32_t *>(cairo_image_surface_get_data(one.surface.get()));
    double error = 0;
    for (int i = 0; i < kSide * kSide; i++) {
        const uint32_t a = seen[size_t(i)], b = red_first(pixels[i] & 0xFFFFFF);
        if (i % kSide >= 32) {
            // The flat half must come out exactly, however much the rich one has to give up.
            ASSERT_EQ(a & 0xFFFFFF, b) << "the flat half";
        }
        for (int shift = 0; shift < 24; shift += 8)
            error += std::abs(int(a >> shift & 255) - int(b >> shift & 255));
    }
    // This is the mean error of one channel, out of 255, over the 32 rich columns.
    EXPECT_LT(error / (kSide * 32 * 3), 9);
    // Row 8 is where the second stripe starts, so the other texture must still find its own colour
    // in the shared table.
    EXPECT_EQ(screen("other")[8 * kSide] & 0xFFFFFF, red_first(kNight.rgb));
}
