// Sprites and counters: what they put into their packets, and pools that run out.
#include "prg/cmn/ctk_prim.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pri.h"
#include <cmath>
#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace {

struct Toolkit : testing::Test {
    // The sprite pools aren't made here: the first record that asks for a primitive makes them,
    // and TearDown releases them so that each test starts without any.
    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        paxPriInit();
    }
    void TearDown() override { TkReleasePrimSystem(); }

    // What was queued, as it reads from left to right, by the cells that the digits are cut from.
    static std::string queued(const TK_COUNTER &counter, float cell) {
        std::string text;
        // The units are stored first, so each entry is read from its last quad to its first. The
        // digit comes from the texture: s0 of 24 / 256 with cells 8 wide is 3.
        for (const _paxPriQUE *q = paxPriInfo.pQueBase; q != paxPriInfo.pQueCurrent; q++)
            for (int i = q->num; i--;)
                text += '0' + std::lround(static_cast<_paxPriGT4 *>(q->pPrim)[i].s0 * 256 / cell);
        // Empties the queue, so that the next call sees only what is added after this one.
        paxPriInfo.pQueCurrent = paxPriInfo.pQueBase;
        EXPECT_LE(text.size(), size_t(counter.keta));
        return text;
    }
};

// The number is held between min and max, and max sets how many digits there are: 99 gives two, 0
// none. A new counter shows leading zeros, mode 1 drops them but keeps a last 0, and mode 2 shows
// nothing.
TEST_F(Toolkit, CountersShowTheirNumber) {
    const struct {
        int min, max, font, num;
        const char *zeros, *plain;
    } cases[] = {
        {0, 999, 0, 7, "007", "7"},
        {0, 999, 1, 120, "120", "120"},
        {0, 99, 2, 123, "99", "99"},
        {0, 99, 3, -5, "00", "0"},
        {10, 99, 0, 3, "10", "10"},
        {0, 0, 0, 5, "", ""},
        {0, 2147483647, 0, 1234567890, "1234567890", "1234567890"},
    };
    // Widths of a digit's cell in the texture, by font.
    constexpr float kCell[] = {8, 12, 14, 14};
    for (const auto &c : cases) {
        TK_COUNTER counter;
        TkInitCounter(&counter, c.min, c.max, c.font, kPriDrawn);
        TkSetCounter(&counter, c.num);
        TkAddCounter(&counter);
        EXPECT_EQ(queued(counter, kCell[c.font]), c.zeros);
        counter.mode = 1;
        TkAddCounter(&counter);
        EXPECT_EQ(queued(counter, kCell[c.font]), c.plain);
        counter.mode = 2;
        TkAddCounter(&counter);
        EXPECT_EQ(queued(counter, kCell[c.font]), "");
    }
}

// With three digits, the cells start at 100, 108, 116 and 124. The units go in the last, 100 + 3 *
// 8.
TEST_F(Toolkit, DigitsLieInTheirCells) {
    TK_COUNTER counter;
    TkInitCounter(&counter, 0, 999, 0, kPriDrawn);
    TkSetPosSizeCounter(&counter, 100, 20, 8, 11);
    TkSetCounter(&counter, 123);
    const _paxPriGT4 &units = counter.grf[0], &hundreds = counter.grf[2];
    EXPECT_EQ(units.v0.x, 124);
    EXPECT_EQ(hundreds.v0.x, 108); // the first cell stays empty
    EXPECT_EQ(hundreds.v3.x, 116);
    EXPECT_EQ(hundreds.v3.y, 31);
    EXPECT_EQ(units.s0, 24 / 256.0f);
    EXPECT_EQ(units.s1, 33 / 256.0f);
    EXPECT_EQ(units.t0, 231 / 256.0f);
    EXPECT_EQ(units.t2, 241 / 256.0f);
}

TEST_F(Toolkit, FullPools) {
    testing::internal::CaptureStdout();
    // One sprite is left over. The counter needs two, gets none and must not use up that one,
    // which then goes to last.
    std::vector<TK_GT4> sprites(kTkGT4Pool - 1);
    std::vector<TK_G4> rects(kTkG4Pool + 5);
    for (TK_GT4 &s : sprites)
        TkInitGT4(&s, kPriDrawn, "");
    for (TK_G4 &r : rects)
        TkInitG4(&r, kPriDrawn);
    TK_COUNTER counter;
    TkInitCounter(&counter, 0, 99, 0, kPriDrawn);
    TK_GT4 last, none;
    TkInitGT4(&last, kPriDrawn, "");
    TkInitGT4(&none, kPriDrawn, "");
    // Seven requests fail, five of them for rectangles, but the message is printed once.
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "primitive alloc error in TK primitive\n");

    // Those that got nothing do nothing, and the others are whole.
    TkSetPosSizeGT4(&none, 1, 2, 3, 4);
    TkSetColor1GT4(&none, 0);
    TkSetCounter(&counter, 5);
    TkSetPosSizeG4(&rects.back(), 1, 2, 3, 4);
    TkAddGT4(&none);
    TkAddG4(&rects.back());
    TkAddCounter(&counter);
    EXPECT_EQ(paxPriInfo.nTotalAdd, 0);
    TkAddGT4(&last);
    EXPECT_EQ(paxPriInfo.nTotalAdd, 1);

    // A record from before a release is as harmless, also when there are new pools.
    TkReleasePrimSystem();
    // last still points into the released pool. Its address can't settle whether it is valid, as a
    // new pool may lie in the same place.
    TkAddGT4(&last);
    TkInitGT4(&none, kPriDrawn, "");
    EXPECT_EQ(none.grf, TkPrim.gt4_pool);
    TkAddGT4(&last);
    EXPECT_EQ(paxPriInfo.nTotalAdd, 1);
}

TEST_F(Toolkit, NoMemory) {
    // Leaves less than 400000 bytes, too little for the pools. The failure isn't final: once the
    // block is freed, the same call succeeds.
    void *rest = _pxMalloc(kHeapSize - 400000);
    testing::internal::CaptureStdout();
    TK_G4 rect;
    TkInitG4(&rect, kPriDrawn);
    EXPECT_EQ(TkInitPrimSystem(), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "primitive alloc error in TK primitive\n");
    TkAddG4(&rect);
    EXPECT_EQ(paxPriInfo.nTotalAdd, 0);
    _pxFree(rest);
    EXPECT_EQ(TkInitPrimSystem(), 1);
}

// There are 30 frames to a second, so 1800 make a minute and 180000 would be 100 minutes. From
// there on the time stays at 99:59.99, up to the largest unsigned count.
TEST(FrameToTime, KeepsBelow100Minutes) {
    const struct {
        uint32_t frames;
        int minute, second, hundredths;
    } cases[] = {{0, 0, 0, 0},         {1, 0, 0, 3},         {29, 0, 0, 98},          {1800, 1, 0, 0},
                 {179999, 99, 59, 98}, {180000, 99, 59, 99}, {0xffffffff, 99, 59, 99}};
    for (const auto &c : cases) {
        int minute, second, hundredths;
        TkFrameToTime(c.frames, &minute, &second, &hundredths);
        EXPECT_EQ(std::tuple(minute, second, hundredths), std::tuple(c.minute, c.second, c.hundredths))
            << c.frames;
    }
}

} // namespace
