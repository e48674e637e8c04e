// Packet chains: as the game writes them and the console executes them, and chains written by hand.
#include "console/clock.h"
#include "console/dma.h"
#include "console/graph.h"
#include "console/gs/packet.h"
#include "console/machine.h"
#include "console/memory.h"
#include "console/panel.h"
#include "console/vif.h"
#include "console/vu.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_mem.h"
#include <algorithm>
#include <cstring>
#include <gtest/gtest.h>
#include <iterator>
#include <random>
#include <vector>

// What the vector units' programs were given, in the order in which they ran.
static std::vector<uint32_t> ran;
// Notes the number in quadword 0, where put and put_sorted unpack theirs, so ran tells the order
// in which the chain got to them.
static void note(VectorUnit &vu) {
    ran.push_back(vu.memory[0].u[0]);
}
static const VuEntry program[] = {{note}};

// A frame as the game's loop builds it, with three windows.
struct Frame : testing::Test {
    static void SetUpTestSuite() {
        pxMemInit(kHeap, kHeapSize);
        paxDmaInit();
        paxCrtSys.zpsm = gs::PSMZ16S;
        paxCrtSys.zbp = 336;
    }
    // Starts a frame: empty lists, the program at address 0, an ordering table for each window,
    // and the main list as the current one. Tests with several frames call this again after send.
    void SetUp() override {
        ran.clear();
        paxVif1ResetList(&paxVif1Super, kMainWindow);
        for (int i = 0; i < 3; ++i)
            paxVif1ResetList(&paxVif1Plane[i], i);
        paxVif1StartList(&paxVif1Super);
        paxVif1LoadMpg(program, std::end(program), 0);
        for (int i = 0; i < 3; ++i) {
            paxVif1DrawPlane(i);
            _paxVif1ClearOT(10);
        }
        paxVif1CurrentList(&paxVif1Super);
    }
    static void put(uint32_t number) {
        const uint32_t data[4] = {number};
        paxVif1CpyUnpackV4_32(0, data, 1);
        paxVif1DmaN(kDmaCNT, nullptr, 0);
        paxVif1Codes(kVifITOP, kVifMSCAL);
    }
    // The UNPACK stands in the tag's own codes and its data follows: one quadword for the number,
    // one with MSCAL and three zeros, which are NOPs. pCurrent is moved by hand over these eight
    // words, so the packet ends on a whole quadword.
    static void put_sorted(int z, uint32_t number) {
        paxVif1DmaBeginAddOT(z);
        paxVif1Codes(kVifNOP, kVifV4_32 | 1 << 16);
        const uint32_t rest[8] = {number, 0, 0, 0, kVifMSCAL};
        memcpy(paxVif1Info.pCurrent, rest, sizeof rest);
        paxVif1Info.pCurrent += std::size(rest);
        paxVif1DmaEndAddOT();
    }
    // The main list leads to the others, so it is made current before the end is written. The
    // first wait lets an earlier chain finish; the last one makes ran complete when this returns.
    static void send() {
        paxVif1CurrentList(&paxVif1Super);
        paxVif1EndList();
        paxVif1Wait();
        paxVif1Go();
        _paxVif1ChgBuf();
        paxVif1Wait();
    }
};

TEST_F(Frame, RunsItsListsInTheOrderOfTheirJumps) {
    paxVif1DrawPlane(0);
    put(10);
    paxVif1DrawPlane(1);
    put(20);
    paxVif1CurrentList(&paxVif1Plane[1]);
    put(21);
    paxVif1DrawPlane(2);
    put(30);
    paxVif1DrawPlane(0);
    put(11);
    paxVif1CurrentList(&paxVif1Super);
    put(1);
    // The jumps count, not the order of writing: 1, then window 1 with 20 and 21 although they
    // were written apart, 2, and window 0 with 10 and 11. The 30 stays out.
    _paxVif1JmpListTop(&paxVif1Plane[1]);
    put(2);
    _paxVif1JmpListTop(&paxVif1Plane[0]);
    send(); // nobody jumped to window 2
    EXPECT_EQ(ran, (std::vector<uint32_t>{1, 20, 21, 2, 10, 11}));
}

// A bucket takes 16 depths, so 0 to 15 share the nearest and 16 begins the next. Far buckets come
// first, and within a bucket what was added last is drawn first: 100 before 15.
TEST_F(Frame, DrawsTheOrderingTableFromFarToNear) {
    paxVif1DrawPlane(0);
    put(1);
    put_sorted(15, 15);
    put_sorted(0, 100); // the same bucket: drawn before what is there
    put_sorted(16383, 16383);
    put_sorted(16, 16);
    for (const int z : {-5, 20000, 17}) { // models: any depth, and never the first bucket
        paxVif1DmaBeginAddOT2(z);
        put(1000 + z);
        paxVif1DmaEndAddOT2();
    }
    paxVif1DmaBeginAddOT2forFront();
    put(7);
    paxVif1DmaEndAddOT2();
    _paxVif1DrawOT();
    put(2);
    paxVif1CurrentList(&paxVif1Super);
    _paxVif1JmpListTop(&paxVif1Plane[0]);
    send();
    // 20000 counts as the farthest depth and, added later, comes before 16383. -5 is held to the
    // second bucket, beside 16 and 17, which gives 1017, 995, 16. The 7 put in front comes after
    // that bucket and before 100 and 15.
    EXPECT_EQ(ran, (std::vector<uint32_t>{1, 21000, 16383, 1017, 995, 16, 7, 100, 15, 2}));
}

TEST_F(Frame, AProgramIsUploadedOnlyWhenAnotherIsResident) {
    // The contents equal those of program, so the third answer shows that the table itself counts
    // and not what is in it. The first is 1 although SetUp has loaded program: that load isn't
    // noted as resident.
    static const VuEntry other[] = {{note}};
    EXPECT_EQ(paxVu1Chk(program), 1);
    EXPECT_EQ(paxVu1Chk(program), 0);
    EXPECT_EQ(paxVu1Chk(other), 1);
    send();
}

// More than one MPG, and an address behind the program before.
TEST_F(Frame, UploadsLongPrograms) {
    // 129 entries of two addresses each make 258, more than the 256 that one MPG can carry.
    // SetUp's single entry has 0 and 1, so this program starts at 2 and its last entry, which
    // notes ITOP, lies at 2 + 256. Landing on another entry would leave a 0 in ran.
    static VuEntry entries[129];
    std::fill(std::begin(entries), std::end(entries), VuEntry{[](VectorUnit &) { ran.push_back(0); }});
    entries[128].run = [](VectorUnit &vu) { ran.push_back(vu.itop); };
    EXPECT_EQ(paxVif1LoadMpg(entries, std::end(entries), -1), 2);
    EXPECT_EQ(paxVu1MpgAddr, 2 + 258);
    paxVif1DmaN(kDmaCNT, nullptr, 0);
    paxVif1Codes(kVifITOP | 33, kVifMSCAL | (2 + 256));
    send();
    EXPECT_EQ(ran, std::vector<uint32_t>{33});
}

// Images come back from the synthesizer's memory as they went, also when they take several packets and when
// they end inside a quadword.
TEST_F(Frame, LoadsImages) {
    // 508 x 258 at 4 bytes is 32766 quadwords, which one packet's count, at most 32767, still
    // holds; 512 x 256 is 32768 and needs a second. The 3 x 3 picture at 24 bits has 27 bytes and
    // ends inside its second quadword.
    const struct {
        int psm, w, h;
    } images[] = {{gs::PSMCT32, 508, 258},
                  {gs::PSMCT32, 512, 256},
                  {gs::PSMCT24, 3, 3},
                  {gs::PSMT4, 32, 1},
                  {gs::PSMT8H, 64, 64}};
    auto *const from = static_cast<uint8_t *>(_pxMalloc(1 << 20)), *const to = static_cast<uint8_t *>(
                                                                       _pxMalloc(1 << 20));
    for (int i = 0; i < 1 << 20; ++i)
        from[i] = i * 7 + (i >> 8);
    for (const auto &image : images) {
        paxVif1LoadImage(0x1000, image.psm, 8, from, 16, 8, image.w, image.h);
        send();
        GsImage back;
        sceGsSetDefStoreImage(&back, 0x1000, 8, image.psm, 16, 8, image.w, image.h);
        sceGsExecStoreImage(&back, to);
        const size_t size = image.w * image.h * gs::pixel_bits(image.psm) / 8;
        EXPECT_EQ(memcmp(from, to, size), 0) << image.w << " x " << image.h;
        SetUp();
    }
    _pxFree(from);
    _pxFree(to);
}

TEST_F(Frame, IsNotDrawnWhileThePictureIsFrozen) {
    // Frame 1 is still drawn while the picture is being frozen, 2 and 3 are built and sent without
    // running, and 4 shows that drawing comes back.
    const struct {
        int stat;
        std::vector<uint32_t> ran;
    } frames[] = {{kDispOn, {0}}, {kDispFreeze, {1}}, {kDispFrozen, {}}, {kDispFrozen, {}}, {kDispOn, {4}}};
    uint32_t number = 0;
    for (const auto &frame : frames) {
        if (frame.stat != kDispFrozen) // which follows by itself
            paxCrtSys.stat = frame.stat;
        put(number++);
        send();
        EXPECT_EQ(ran, frame.ran);
        SetUp();
    }
}

using FrameDeathTest = Frame;

TEST_F(FrameDeathTest, StaysInItsHalf) {
    EXPECT_EQ(paxVif1Info.wsize, 259008u);
    // Leaves this many quadwords of the half being written; the pointers count words, hence the
    // 4s. EXPECT_EXIT runs its statement in another process, so the two fills that leave nothing
    // don't move pCurrent here, and the last one starts from the same place.
    const auto fill = [](size_t left) {
        const uint32_t *const end = paxVif1Info.pWork[paxVif1Info.dbf] + 4 * paxVif1Info.wsize;
        paxVif1ReserveBuffer((end - paxVif1Info.pCurrent) / 4 - left);
    };
    EXPECT_EXIT((fill(0), paxVif1EndList()), testing::ExitedWithCode(1), "more than 259008 quadwords");
    EXPECT_EXIT((fill(0), paxVif1ReserveBuffer(1)), testing::ExitedWithCode(1), "more than 259008 quadwords");
    fill(kPacketRoom);
    paxVif1EndList();
}

// Vector unit 0: uploads, a program and its results, all there when the call returns.
TEST(VectorUnit0, RunsAProgramOnWhatWasUnpacked) {
    // Field by field, twice quadword 5 plus quadword 6. With position and colour unpacked there,
    // the first field is 2 * 1 + 10 = 12 and the last 2 * 4 + 255 = 263, so the colour's bytes are
    // taken as unsigned.
    static const VuEntry twice[] = {{[](VectorUnit &vu) {
        for (int f = 0; f < 4; ++f)
            vu.vf[7].f[f] = 2 * vu.memory[5].f[f] + vu.memory[6].i[f];
    }}};
    alignas(16) static const float position[4] = {1, 2, 3, 4};
    alignas(16) static const uint8_t colour[16] = {10, 20, 30, 255}; // the rest are codes: NOP
    alignas(16) static uint32_t unpack[3][4];
    _paxUpkPACKET packet;
    paxUpkBegin(&packet, unpack, 5);
    paxUpkCode(&packet, position, kUpkV4_32, 1, 1);
    paxUpkCode(&packet, colour, kUpkV4_8, 1, 0);
    paxUpkEnd(&packet);
    const int address = paxVu0LoadMpg(twice, std::end(twice), -1);
    paxVu0RunMpg(address, unpack);
    EXPECT_EQ(vu0.vf[7].f[0], 12);
    EXPECT_EQ(vu0.vf[7].f[3], 263);
    vu0.memory[5].f[0] = 100;
    paxVu0RunMpg(address, nullptr);
    EXPECT_EQ(vu0.vf[7].f[0], 210);
}

// What UNPACK makes of its data, by format, sign and the interface's registers.
TEST(Vif, Unpacks) {
    // In 0x65010001 the 65 is the format, 01 the number of quadwords and the last 1 the address.
    // The mask 0xe4 has two bits a field: x takes the data, y the row's second value, z the column
    // and w stays 9. The column gives 5, its first value, because it goes by the write and not by
    // the field.
    const struct {
        const char *name;
        std::vector<uint32_t> codes; // with their data
        VuQuad at[3];                // quadwords 1 to 3, which hold 9s before
    } cases[] = {
        {"S-32", {0x60010001, 5}, {{.i = {5, 5, 5, 5}}}},
        {"V2-16", {0x65010001, 0xffff0003}, {{.i = {3, -1, 0, 0}}}},
        {"V2-16 unsigned", {0x65014001, 0xffff0003}, {{.i = {3, 65535, 0, 0}}}},
        {"V3-8, two", {0x6a020001, 0x04030201, 0x0605}, {{.i = {1, 2, 3, 0}}, {.i = {4, 5, 6, 0}}}},
        {"V4-5", {0x6f010001, 0x8000 | 3 << 10 | 2 << 5 | 1}, {{.i = {8, 16, 24, 128}}}},
        {"with a gap",
         {0x01000102, 0x60020001, 1, 2},
         {{.i = {1, 1, 1, 1}}, {.i = {9, 9, 9, 9}}, {.i = {2, 2, 2, 2}}}},
        {"row added",
         {0x30000000, 1, 2, 3, 4, 0x05000001, 0x60010001, 10, 0x05000000},
         {{.i = {11, 12, 13, 14}}}},
        {"masked: data, row, column, kept",
         {0x30000000, 1, 2, 3, 4, 0x31000000, 5, 6, 7, 8, 0x20000000, 0xe4, 0x70010001, 10},
         {{.i = {10, 2, 5, 9}}}},
        {"filled up from the row",
         {0x01000201, 0x30000000, 1, 2, 3, 4, 0x20000000, 0x5500, 0x70020001, 10},
         {{.i = {10, 10, 10, 10}}, {.i = {1, 2, 3, 4}}}},
    };
    for (const auto &c : cases) {
        std::fill_n(&vu0.memory[1], 3, VuQuad{.i = {9, 9, 9, 9}});
        vif_take(0, c.codes.data(), c.codes.size());
        vif_end(0);
        // STCYCL outlasts the case that sets it. Without this, the gap or the filling up would
        // carry over to the next case.
        const uint32_t usual = kVifSTCYCL | 0x101;
        vif_take(0, &usual, 1);
        // A quadword that a case doesn't list is zero in the table. It is recognized by its first
        // two fields and must still hold the 9s.
        for (int i = 0; i < 3; ++i)
            for (int f = 0; f < 4; ++f)
                EXPECT_EQ(vu0.memory[1 + i].i[f], c.at[i].i[0] || c.at[i].i[1] ? c.at[i].i[f] : 9)
                    << c.name << ", quadword " << i << ", field " << f;
    }
}

// Unit 1's two buffers, a program that goes on where it stopped, and its packets to the synthesizer.
TEST(Vif, DoubleBuffersAndContinues) {
    // BASE 100 and OFFSET 50 make the buffers 100 and 150, which change places with every start.
    // The first MSCAL sees 100; MSCNT goes on at vu.next and sees 150, noted as 1150; the last
    // MSCAL begins at the first entry again, with 100.
    static const VuEntry steps[] = {{[](VectorUnit &vu) {
        ran.push_back(vu.top);
        vu.next = [](VectorUnit &vu) { ran.push_back(1000 + vu.top); };
    }}};
    ran.clear();
    uint32_t codes[] = {kVifMPG | 2 << 16, 0,         0,         0,        0, kVifBASE | 100,
                        kVifOFFSET | 50,   kVifMSCAL, kVifMSCNT, kVifMSCAL};
    memcpy(&codes[1], steps, sizeof steps);
    vif_take(1, codes, std::size(codes));
    EXPECT_EQ(ran, (std::vector<uint32_t>{100, 1150, 100}));
}

// Objects as the models' program draws them: a set-up, which keeps the colour that was sent before it, and
// fans in that colour. Registers change between them, and some objects go on behind another tag.
static std::vector<std::vector<uint32_t>> random_objects(VuEntry::Kind kind) {
    using namespace gs;
    constexpr uint32_t kKept = 50, kFan = 100;
    const VuEntry entries[] = {{[](VectorUnit &vu) { vu.memory[kKept] = vu.memory[0]; }, kind},
                               {[](VectorUnit &vu) {
                                   // The tag lies at kFan and a corner takes three quadwords, the
                                   // colour in the second, hence kFan + 2 + 3 * i. Red, green and
                                   // blue take turns by corner; the fourth field keeps what was
                                   // sent.
                                   for (uint32_t i = 0; i < vu.itop; i++)
                                       vu.memory[kFan + 2 + 3 * i].u[i % 3] = vu.memory[kKept].u[0];
                                   vu1_xgkick(vu, kFan);
                               }}};
    // Starts from the same seed in every call, so both kinds of program get the same objects.
    std::minstd_rand random;
    const auto below = [&](uint64_t n) { return random() % n; };
    std::vector<std::vector<uint32_t>> tags;
    // The three NOPs put the code at the end of a quadword, so its data begins on the next one.
    const auto add = [&](uint32_t code, const auto &data) {
        const auto *const words = reinterpret_cast<const uint32_t *>(std::data(data));
        tags.back().insert(tags.back().end(), {kVifNOP, kVifNOP, kVifNOP, code});
        tags.back().insert(tags.back().end(), words, words + std::size(data) * sizeof data[0] / 4);
    };
    const auto direct = [&](const Packet &p) {
        tags.emplace_back();
        add(kVifDIRECT | uint32_t(p.words.size() / 2), p.words);
    };
    direct(Packet().set(FRAME_1, frame(0, 8, PSMCT32)).set(ALPHA_1, 0x44).set(COLCLAMP, 1).set(TEST_1, 0));
    add(kVifMPG | 4 << 16, entries);
    for (int object = 0; object < 300; object++) {
        if (object % 20 == 0)
            direct(Packet()
                       .set(XYOFFSET_1, (2000 + below(16)) | (2000 + below(16)) << 32)
                       .set(SCISSOR_1, scissor(below(50), below(50), 300, 300)));
        else if (object % 7 == 0) // This corner belongs to the fan before it.
            direct(Packet().set(XYZ2, xyz2(125 + below(300), 125 + below(300), 0)));
        // The colour goes to quadword 0, and the run at address 0 moves it to kKept. The fans that
        // follow read it there and don't send it again.
        tags.emplace_back();
        add(kVifV4_32 | 1 << 16, std::vector<uint32_t>(4, below(256)));
        tags.push_back({kVifITOP, kVifMSCAL, kVifNOP, kVifNOP});
        const uint64_t prim = kPrimFan | (below(8) ? kPrimShaded : 0) | (below(2) ? kPrimBlended : 0);
        for (uint64_t fans = 1 + below(50); fans; fans--) {
            const uint64_t corners = 3 + below(3), x = 1500 + below(5500), y = 1500 + below(5500);
            const uint64_t size = 8 << below(7), grid = below(2) ? ~0ull : ~7ull;
            Packet p;
            p.raw({gif_tag(corners, true, kPacked, 3) | tag_prim(prim), kModelRegisters});
            for (uint64_t i = 0; i < corners; i++)
                p.raw({0, 0, below(256), below(128) << 32,
                       ((x + below(size)) & grid) | ((y + below(size)) & grid) << 32,
                       below(40) ? 0 : kNoKick});
            // About one fan in 200 has its upload begun under a new tag, which the test hands to
            // vif_take in a separate call.
            if (below(200) == 0)
                tags.emplace_back();
            add(kVifV4_32 | uint32_t(p.words.size() / 2) << 16 | kFan, p.words);
            tags.back().insert(tags.back().end(),
                               {kVifITOP | uint32_t(corners), kVifMSCAL | 2, kVifNOP, kVifNOP});
        }
    }
    return tags;
}

TEST(Vif, SelfContainedProgramsDrawTheSameOnAnyThreads) {
    const auto picture = [](VuEntry::Kind kind, int threads) {
        uint8_t *const memory = machine::panel().gs_memory;
        gs_threads(threads);
        memset(memory, 0, gs::kMemorySize);
        const auto tags = random_objects(kind);
        for (const std::vector<uint32_t> &words : tags)
            vif_take(1, words.data(), words.size());
        vif_end(1);
        gs::finish();
        return std::vector<uint8_t>(memory, memory + 512 * 320 * 4);
    };
    const std::vector<uint8_t> in_order = picture(VuEntry::kOrdinary, 1);
    // Of 512 * 320 * 4 = 655360 bytes more than 200000 must differ from 0, or empty pictures would
    // pass as equal.
    EXPECT_LT(std::ranges::count(in_order, 0), ptrdiff_t(in_order.size()) - 200000);
    for (const int threads : {1, 2, 7})
        EXPECT_TRUE(picture(VuEntry::kSelfContained, threads) == in_order) << threads << " threads";
}

// The GIF's own channel, with an interrupt at its end.
TEST(Gif, TakesChainsOfItsOwn) {
    alignas(16) static const uint32_t pixels[4] = {1, 2, 3, 4};
    GsImage image;
    sceGsSetDefLoadImage(&image, 0x3000, 1, gs::PSMCT32, 0, 0, 4, 1);
    // The first tag takes the six quadwords behind it: a packet's tag with four registers, and the
    // tag that announces one quadword of image. TRXDIR is the last register since it starts the
    // transfer. REF then fetches the four pixels, 16 bytes, from where they lie.
    alignas(16) static const uint64_t chain[][2] = {{kDmaCNT | 6},
                                                    {gs::gif_tag(4, true, gs::kPacked, 1), gs::AD},
                                                    {image.bitbltbuf, gs::BITBLTBUF},
                                                    {image.trxpos, gs::TRXPOS},
                                                    {image.trxreg, gs::TRXREG},
                                                    {0, gs::TRXDIR},
                                                    {gs::gif_tag(1, true, gs::kImage, 0)},
                                                    {kDmaREF | 1 | uint64_t{address32(pixels)} << 32},
                                                    {kDmaEND}};
    int ends = 0;
    dma_at_end(
        kDmaGif, [](void *count) { ++*static_cast<int *>(count); }, &ends);
    sceDmaSend(kDmaGif, chain);
    sceGsSyncPath(0, 0);
    EXPECT_EQ(sceGsSyncPath(1, 0), 0);
    sceGsSyncV(0);
    EXPECT_EQ(ends, 1);
    // ends is local, so the handler mustn't outlive this test.
    dma_at_end(kDmaGif, nullptr, nullptr);

    uint32_t back[4];
    sceGsSetDefStoreImage(&image, 0x3000, 1, gs::PSMCT32, 0, 0, 4, 1);
    sceGsExecStoreImage(&image, back);
    EXPECT_EQ(memcmp(back, pixels, sizeof back), 0);
}

// The default display shows the whole buffer, in every mode; a field of its own is half as high.
TEST(Display, ShowsTheBuffer) {
    const struct {
        int interlace, ffmode, w, h, height;
    } cases[] = {{0, 0, 512, 224, 224}, {1, 0, 512, 448, 448}, {1, 1, 512, 224, 448}, {1, 1, 640, 448, 448}};
    static gs::Picture picture;
    for (const auto &c : cases) {
        sceGsResetGraph(0, c.interlace, 2, c.ffmode);
        gs::show(machine::panel().gs_memory, machine::panel().display, picture);
        EXPECT_EQ(picture.width, 0); // dark after a reset
        GsDispEnv env;
        sceGsSetDefDispEnv(&env, gs::PSMCT24, c.w, c.h, 0, 0);
        sceGsPutDispEnv(&env);
        gs::show(machine::panel().gs_memory, machine::panel().display, picture);
        EXPECT_EQ(picture.width, c.w);
        EXPECT_EQ(picture.height, c.height);
    }
}

// Every one of these ends the program and says what is wrong where.
TEST(DmaDeathTest, BadChains) {
    alignas(16) static uint32_t chain[4][4];
    // Some cases name places in chain itself, so all are copied there before they run. at + 8 is
    // no quadword's address. In the last of those that never end, CALL goes to quadword 2, RET
    // returns to 1 and NEXT leads back to 0.
    const uint32_t at = address32(chain);
    const struct {
        const char *message;
        uint32_t words[4][4];
    } cases[] = {
        {"no known kind", {{0}}},
        {"leads out of memory", {{kDmaNEXT, 0x50}}},
        {"leads out of memory", {{kDmaNEXT, at + 8}}},
        {"leads out of memory", {{kDmaNEXT, 0x87654320}}},
        {"sends what isn't memory", {{kDmaREF | 2, kMainMemoryEnd - 16}}},
        {"never ends", {{kDmaNEXT, at}}},
        {"never ends", {{kDmaCNT}, {kDmaCNT}, {kDmaNEXT, at + 16}}},
        {"never ends", {{kDmaCALL, at + 32}, {kDmaNEXT, at}, {kDmaRET}}},
        {"calls from within two calls", {{kDmaCALL, at}}},
        {"returns from no call", {{kDmaRET}}},
        {"code 08000000 at .* makes no sense", {{kDmaEND, 0, kVifNOP, 0x08000000}}},
        {"code 50000001 at .* makes no sense", {{kDmaEND | 1, 0, kVifNOP, kVifDIRECT | 1}}},
        {"code 17000000 at .* makes no sense", {{kDmaEND, 0, kVifNOP, kVifMSCNT}}},
        {"where micro memory holds none", {{kDmaEND, 0, kVifNOP, kVifMSCAL | 0x1fe}}},
        {"more data than the chain", {{kDmaEND, 0, kVifNOP, kVifV4_32 | 1 << 16}}},
        {"past the end of the unit's memory", {{kDmaEND | 2, 0, kVifNOP, kVifV4_32 | 2 << 16 | 255}}},
        {"past the end of micro memory", {{kDmaEND | 1, 0, kVifNOP, kVifMPG | 2 << 16 | 511}}},
    };
    for (const auto &c : cases) {
        memcpy(chain, c.words, sizeof chain);
        EXPECT_EXIT(sceDmaSend(kDmaVif0, chain), testing::ExitedWithCode(1), c.message);
    }
    EXPECT_EXIT(sceDmaSend(kDmaVif0, nullptr), testing::ExitedWithCode(1), "isn't memory");
#ifndef __SANITIZE_THREAD__ // which can't start the chains' thread in a forked process
    const uint64_t cut[][2] = {{kDmaEND | 1}, {gs::gif_tag(2, true, gs::kPacked, 1), gs::AD}};
    memcpy(chain, cut, sizeof cut);
    // The tag promises two quadwords of registers and the chain ends right behind it. The chain
    // runs in a thread of its own, so the forked process waits in sceDmaSync for the failure to
    // come.
    EXPECT_EXIT((sceDmaSend(kDmaGif, chain), sceDmaSync(kDmaGif)), testing::ExitedWithCode(1),
                "inside a packet");
#endif
}

TEST(VifDeathTest, BadPackets) {
    alignas(16) static const uint32_t direct[] = {kVifDIRECT | 1, 0, 0, 0, 0};
    EXPECT_EXIT(vif_take(1, direct, std::size(direct)), testing::ExitedWithCode(1), "whole quadwords");
    // A tag in the last quadword promises one more. Further down, the 24 zero tags up to 1023 have
    // no end-of-packet bit, so reading goes from one to the next until memory ends.
    vu1.memory[1023].d[0] = gs::gif_tag(1, true, gs::kPacked, 1);
    EXPECT_EXIT(vu1_xgkick(vu1, 1023), testing::ExitedWithCode(1), "past the end");
    std::fill_n(&vu1.memory[1000], 24, VuQuad{});
    EXPECT_EXIT(vu1_xgkick(vu1, 1000), testing::ExitedWithCode(1), "past the end"); // no end of packet
}

TEST(VifSeek, WalksPackets) {
    // Each place follows from the code before: two quadwords from 1 lead to 10, STROW's four words
    // to 15, three V2-16 words to 19. STCYCL 0x401 gives one of four, so 8 S-32 take 2 words, from
    // 20 to 23. MPG's one instruction takes 2, to 26, and DIRECT's two quadwords 8, to 35. MSCAL
    // has no data, and 36 is a NOP.
    uint32_t packet[64] = {kVifSTCYCL | 0x102, kVifV4_32 | 2 << 16};
    packet[10] = 0x80000000 | kVifSTROW; // with the interrupt bit
    packet[15] = 0x65000000 | 3 << 16;   // V2-16
    packet[19] = kVifSTCYCL | 0x401;     // one of four is given
    packet[20] = 0x60000000 | 8 << 16;   // S-32
    packet[23] = kVifMPG | 1 << 16;
    packet[26] = kVifDIRECT | 2;
    packet[35] = kVifMSCAL;
    std::vector<int> codes;
    _paxVifSEEK seek;
    paxVifSetSeek(&seek, packet, 37 * 4);
    for (int more = 1; more;) {
        more = paxVifSeek(&seek);
        codes.push_back(seek.pVCode - packet);
    }
    EXPECT_EQ(codes, (std::vector<int>{0, 1, 10, 15, 19, 20, 23, 26, 35, 36}));
}
