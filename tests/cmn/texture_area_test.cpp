// Texture sets: where their pictures go in the synthesizer's memory, and how they are found there.
#include "console/graph.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cdwhere.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/xts.h"
#include <cstring>
#include <gtest/gtest.h>
#include <vector>

struct Clut {
    const char *key;
    int bits, w, h;
};
struct Image {
    const char *key;
    int bits, w, h;
    // The name is looked up among the set's own colour tables. SKY names "NONE", which matches no
    // table, and its TEX0 then carries no table address.
    const char *clut = "";
};

// A texture set in main memory, as if loaded from the disc. Every byte of the data is different from its
// neighbours.
static CDFILE file = {0, 0, "TEST.XTS", {}};
// Lays out header, colour table records, picture records and data at kLoadArea and returns that
// address. Each call overwrites the set before it and the shared file record, so only the latest
// set can be used.
static uintptr_t make(const std::vector<Clut> &cluts, const std::vector<Image> &images) {
    auto *const top = reinterpret_cast<uint8_t *>(kLoadArea);
    memset(top, 0, 1 << 20);
    auto *const header = reinterpret_cast<XTS_HEADER *>(top);
    header->clut_total = cluts.size();
    header->img_total = images.size();
    // Offsets count from the start of the set. This first one isn't rounded, so the records
    // themselves have to end at a quadword.
    uint32_t end = reinterpret_cast<uintptr_t>(xts_images(header) + images.size()) - kLoadArea;
    const auto fill = [&end](const auto &from, auto &to) {
        strcpy(to.key_name, from.key);
        to.width = from.w, to.height = from.h, to.bit_mode = from.bits;
        to.data_addr = end;
        to.data_size = from.w * from.h * from.bits / 8;
        // Data has to start at a quadword: an 8 x 9 picture of 24 bits has 216 bytes, and the next
        // one starts 224 bytes after it.
        end = (end + to.data_size + 15) & ~15;
    };
    for (size_t i = 0; i < cluts.size(); ++i)
        fill(cluts[i], const_cast<XTS_CLUTINFO &>(xts_cluts(header)[i]));
    for (size_t i = 0; i < images.size(); ++i) {
        auto &to = const_cast<XTS_IMAGEINFO &>(xts_images(header)[i]);
        fill(images[i], to);
        strcpy(to.use_clut_name, images[i].clut);
    }
    // Only picture data gets the pattern; colour tables stay zero, and without pictures the loop
    // doesn't run. i * 5 alone would repeat every 256 bytes, but i >> 7 adds 2 over that distance,
    // so data moved by a whole block is noticed too.
    for (uint32_t i = images.empty() ? end : xts_images(header)->data_addr; i < end; ++i)
        top[i] = i * 5 + (i >> 7);
    // The loader checks the records against this size, and finds the name for its messages through
    // the file noted at the address.
    file.size = end;
    CmnNoteCdFile(&file, kLoadArea);
    return kLoadArea;
}

struct Textures : testing::Test {
    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        CmnInitFbMan(3);
        // Bounds are drawn in to whole blocks of 256 bytes, so area 0 runs from 0x310100 to
        // 0x3C0000. Its last two numbers are a second range, used for pictures of 4 and 8 bits.
        // Area 1 has no such range and holds two pictures at most.
        CmnEntryFbArea(0, 20, 0x310010, 0x3C0001, 0, 0x2A0000);
        CmnEntryFbArea(1, 2, 0x3C0000, 0x400000, 0, 0);
    }
    void TearDown() override { CmnCloseFbMan(); }
};

// Pictures are placed upwards from the start of the area and colour tables downwards from its end,
// both in the order of their records.
TEST_F(Textures, FillTheirAreaFromBothEnds) {
    CmnFbLoadXts(make({{"A", 32, 16, 1}, {"B", 32, 8, 2}, {"C", 16, 16, 16}},
                      {{"ONE", 32, 64, 64}, {"TWO", 32, 64, 64}, {"THREE", 24, 8, 9}, {"FOUR", 16, 64, 64}}),
                 0);
    const AREA_INFO &area = areaInfo[0];
    ASSERT_EQ(area.clut_info_total, 3u);
    EXPECT_EQ(area.clut_info[0].fb_addr, 0x3C0000u - 512); // reaches into a second block
    // A and B have 64 bytes each, but space is counted in the blocks they touch, 8 x 8 pixels at
    // 32 bits: 16 x 1 touches two, 8 x 2 only one.
    EXPECT_EQ(area.clut_info[1].fb_addr, 0x3C0000u - 512 - 256);
    EXPECT_EQ(area.clut_cur, 0x3C0000u - 512 - 256 - 512);
    ASSERT_EQ(area.image_info_total, 4u);
    const uint32_t top = 0x310100;
    EXPECT_EQ(area.image_info[0].fb_addr, top);
    EXPECT_EQ(area.image_info[1].fb_addr, top + 16384);
    EXPECT_EQ(area.image_info[2].fb_addr, top + 2 * 16384);
    // The ninth row of THREE falls into block 2 of the page, while block 1 lies to its right.
    // Three blocks are taken for 216 bytes.
    EXPECT_EQ(area.image_info[3].fb_addr, top + 2 * 16384 + 3 * 256);
    CmnResetFbArea(0);
    EXPECT_EQ(CmnGetXtsTex0("ONE", 1, 0), 0u);
    EXPECT_EQ(area.image_cur, top);
}

// These formats use the top eight bits of 32-bit pixels, in pages of 64 x 32 pixels and 0x2000
// bytes. Pictures of 8 bits go up from 0, those of 4 bits down from 0x2A0000. E takes 8 x 41
// pages, so F starts at 0x292000 and ends at 0x29A000; the one page left below D is too small for
// G.
TEST_F(Textures, TakeTheHighRangeFirst) {
    const struct {
        Image image;
        int psm;
        uint32_t at;
        int tbw_width;
    } cases[] = {
        // Two pictures of 4 bits share the addresses at the end.
        {{"A", 4, 64, 32}, gs::PSMT4HH, 0x29E000, 64},
        {{"B", 4, 64, 32}, gs::PSMT4HL, 0x29E000, 64},
        {{"C", 8, 64, 32}, gs::PSMT8H, 0, 64},
        {{"D", 4, 64, 32}, gs::PSMT4HH, 0x29C000, 64},
        {{"E", 8, 512, 1312}, gs::PSMT8H, 0x2000, 512},
        {{"F", 8, 64, 128}, gs::PSMT8H, 0x292000, 64},
        // No more room there. Buffers of more than one row of pages are whole pages wide.
        {{"G", 8, 100, 65}, gs::PSMT8, 0x310100, 128},
        {{"H", 8, 100, 64}, gs::PSMT8, 0x313700, 100},
        {{"I", 4, 100, 129}, gs::PSMT4, 0x315600, 128},
        {{"J", 4, 100, 128}, gs::PSMT4, 0x318100, 100},
    };
    std::vector<Image> images;
    for (const auto &c : cases)
        images.push_back(c.image);
    CmnFbLoadXts(make({}, images), 0);
    for (size_t i = 0; i < images.size(); ++i) {
        const IMAGE_INFO &info = areaInfo[0].image_info[i];
        EXPECT_EQ(info.pmode, cases[i].psm) << images[i].key;
        EXPECT_EQ(info.fb_addr, cases[i].at) << images[i].key;
        EXPECT_EQ(info.tbw_width, cases[i].tbw_width) << images[i].key;
        // The pixels are there.
        const size_t size = images[i].w * images[i].h * images[i].bits / 8;
        // The transfer moves whole quadwords: the 6500 bytes of G arrive as 6512. Only the first
        // size bytes are compared.
        std::vector<uint8_t> back(size + 15);
        GsImage image;
        // Reading starts after the whole set is loaded, so it also shows that A and B, at one
        // address, left each other's bits alone.
        sceGsSetDefStoreImage(&image, info.fb_addr / 256, (info.tbw_width + 63) / 64, info.pmode, 0, 0,
                              info.width, info.height);
        sceGsExecStoreImage(&image, back.data());
        const uint32_t from = xts_images(reinterpret_cast<XTS_HEADER *>(kLoadArea))[i].data_addr;
        EXPECT_EQ(memcmp(back.data(), reinterpret_cast<void *>(kLoadArea + from), size), 0) << images[i].key;
    }
}

TEST_F(Textures, AreFoundByName) {
    // "colours" and, further down, "face" differ from their records in case, which the search
    // ignores.
    const uintptr_t xts =
        make({{"COLOURS", 32, 16, 16}}, {{"FACE", 8, 200, 64, "colours"}, {"SKY", 16, 64, 32, "NONE"}});
    // The result is the area that was current before.
    EXPECT_EQ(CmnSetCurrentFbArea(1), 0u);
    CmnFbLoadXts(xts, 0);
    EXPECT_EQ(CmnSetCurrentFbArea(2), 0u); // not entered: area 1 stays
    EXPECT_EQ(CmnSetCurrentFbArea(0), 1u);
    // TEX0 counts addresses in blocks of 256 bytes. The table of 16 x 16 colours at 32 bits has
    // 1024 bytes, hence the last four blocks of area 1.
    const uint64_t base = 0x3C0000 / 256, table = 0x400000 / 256 - 4;
    // Area 0 is current here and the set lies in area 1, so the search isn't limited to the
    // current area. The second argument becomes bit 34, the third the field from bit 35.
    EXPECT_EQ(CmnGetXtsTex0("face", 1, 0), base | 4 << 14 | gs::PSMT8 << 20 | 7 << 26 | uint64_t{6} << 30 |
                                               uint64_t{1} << 34 | table << 37 | uint64_t{1} << 61);
    const uint64_t sky = CmnGetXtsTex0("SKY", 0, 1);
    EXPECT_EQ(sky >> 34, uint64_t{1} << 1 | uint64_t{1} << 27);
    EXPECT_EQ(CmnGetXtsTex0("SEA", 1, 0), 0u);
    CmnFbAreaLoadXts(0, xts, 0); // lower areas come first
    EXPECT_NE(CmnGetXtsTex0("SKY", 0, 1), sky);

    EXPECT_EQ(CmnGetXtsImageTotal(xts), 2u);
    EXPECT_STREQ(CmnGetXtsImageKeyName(xts, 1), "SKY");
    EXPECT_EQ(CmnGetXtsImageKeyName(xts, 2), nullptr);
    EXPECT_EQ(CmnGetXtsImageWidth(xts, 0), 200u);
    EXPECT_EQ(CmnGetXtsImageHeight(xts, 1), 32u);
    EXPECT_EQ(CmnGetXtsImageHeight(xts, 2), 0u);
}

// With the frame's packets: not there before they are sent, and written to the main list whatever list is
// current.
TEST_F(Textures, GoWithTheFrame) {
    paxDmaInit();
    paxVif1ResetList(&paxVif1Super, kMainWindow);
    paxVif1ResetList(&paxVif1Plane[0], 0);
    paxVif1StartList(&paxVif1Super);
    paxVif1DrawPlane(0);
    const uintptr_t xts = make({}, {{"A", 32, 64, 1}});
    const uint8_t *const pixels =
        reinterpret_cast<uint8_t *>(xts + xts_images(reinterpret_cast<XTS_HEADER *>(xts))->data_addr);
    uint8_t back[256] = {};
    GsImage image;
    // Zeros are put where the picture will go; otherwise pixels left there earlier could spoil the
    // check before sending.
    sceGsSetDefLoadImage(&image, 0x310100 / 256, 1, gs::PSMCT32, 0, 0, 64, 1);
    sceGsExecLoadImage(&image, back);
    // With 1 the pixels wait for the frame's packets; with 0, as in the other tests, they are
    // there on return.
    CmnFbLoadXts(xts, 1);
    EXPECT_EQ(paxVif1Info.pCurrentList, &paxVif1Plane[0]);
    sceGsSetDefStoreImage(&image, 0x310100 / 256, 1, gs::PSMCT32, 0, 0, 64, 1);
    sceGsExecStoreImage(&image, back);
    EXPECT_NE(memcmp(back, pixels, sizeof back), 0);
    // The plane's list is still current, so the main one must be chosen again before it is ended
    // and sent.
    paxVif1CurrentList(&paxVif1Super);
    paxVif1EndList();
    paxVif1Go();
    sceGsExecStoreImage(&image, back);
    EXPECT_EQ(memcmp(back, pixels, sizeof back), 0);
}

using TexturesDeathTest = Textures;

TEST_F(TexturesDeathTest, BadSetsEndTheProgram) {
    const struct {
        const char *message;
        std::vector<Clut> cluts;
        std::vector<Image> images;
        // Damages a finished set, or is null where the records are bad as made. The address
        // 0xFFFFFFF0 plus 4096 bytes wraps to 0xFF0 in 32 bits, which would seem to lie inside the
        // file.
        void (*spoil)(XTS_HEADER *);
    } cases[] = {
        {"TEST.XTS: B reaches past the end",
         {},
         {{"A", 8, 64, 64}, {"B", 8, 64, 64}},
         [](XTS_HEADER *) { file.size -= 16; }},
        {"TEST.XTS: A reaches past the end",
         {},
         {{"A", 8, 64, 64}},
         [](XTS_HEADER *x) { const_cast<XTS_IMAGEINFO *>(xts_images(x))->data_addr = 0xFFFFFFF0; }},
        {"TEST.XTS: A doesn't start at a quadword",
         {},
         {{"A", 8, 64, 64}},
         [](XTS_HEADER *x) { const_cast<XTS_IMAGEINFO *>(xts_images(x))->data_addr = 98; }},
        {"TEST.XTS at .* no room for its records", {}, {}, [](XTS_HEADER *x) { x->img_total = 2; }},
        {"TEST.XTS: A has no pixels", {}, {{"A", 8, 0, 64}}, nullptr},
        {"TEST.XTS: A has pixels of an unknown kind", {}, {{"A", 2, 64, 64}}, nullptr},
        {"TEST.XTS: T has colours of an unknown kind", {{"T", 24, 16, 16}}, {}, nullptr},
        {"TEST.XTS: C doesn't fit",
         {},
         {{"A", 4, 8, 8}, {"B", 4, 8, 8}, {"C", 4, 8, 8}},
         nullptr},                                                                        // one too many
        {"TEST.XTS: A doesn't fit", {{"T", 32, 16, 16}}, {{"A", 16, 256, 512}}, nullptr}, // but for the table
    };
    for (const auto &c : cases) {
        // Built anew for each case, which also restores the file size that a spoiler has changed.
        const uintptr_t xts = make(c.cluts, c.images);
        if (c.spoil)
            c.spoil(reinterpret_cast<XTS_HEADER *>(xts));
        // The load runs in a child process, so area 1 is still empty here when the next case
        // begins.
        EXPECT_EXIT(CmnFbAreaLoadXts(1, xts, 0), testing::ExitedWithCode(1), c.message);
    }
    EXPECT_EXIT(CmnFbLoadXts(0x87654321, 0), testing::ExitedWithCode(1), "texture set");
}
