#include "prg/cmn/pax_mem.h"
#include <cstring>
#include <gtest/gtest.h>
#include <vector>

struct Heap : testing::Test {
    const uint32_t whole = pxMemInit(kHeap, kHeapSize);

    // The sizes of the free blocks, by address, after a check of all links.
    __attribute__((no_sanitize_address)) static std::vector<uint32_t> free_blocks() {
        std::vector<uint32_t> sizes;
        size_t listed = 0;
        for (const _pxMemHEADER_F *f = MI.pFirstFree; f; f = f->pFreeNext, listed++)
            EXPECT_TRUE(!f->pFreeNext || f->pFreeNext->pFreePrev == f);
        for (const _pxMemHEADER *b = MI.pMemTop; b->pNext; b = b->pNext) {
            const auto *end = reinterpret_cast<const char *>(b + 1) + (b->size & ~1u);
            EXPECT_TRUE(b->pNext->pPrev == b && reinterpret_cast<const char *>(b->pNext) == end);
            if (b->size & 1)
                sizes.push_back(b->size & ~1u);
        }
        EXPECT_EQ(listed, sizes.size());
        return sizes;
    }
};

using Sizes = std::vector<uint32_t>;
constexpr uint32_t kWhole = kHeapSize - 80;

TEST_F(Heap, StartsAsOneBlock) {
    EXPECT_EQ(whole, kWhole | 1);
    EXPECT_EQ(free_blocks(), Sizes{kWhole});
}

// A block of 0 bytes would lose the links that it holds once it is free.
TEST_F(Heap, SmallestBlockKeepsTheLinks) {
    void *a = _pxMalloc(0), *b = _pxMalloc(1), *c = _pxMalloc(100);
    std::memset(a, 0xFF, 16);
    std::memset(b, 0xFF, 16);
    std::memset(c, 0xFF, 100);
    _pxFree(a);
    _pxFree(c);
    _pxFree(b);
    EXPECT_EQ(free_blocks(), Sizes{kWhole});
}

TEST_F(Heap, NeighboursMergeInAnyOrder) {
    const int orders[][3] = {{0, 1, 2}, {0, 2, 1}, {1, 0, 2}, {1, 2, 0}, {2, 0, 1}, {2, 1, 0}};
    for (auto &order : orders) {
        void *block[3] = {_pxMalloc(64), _pxMalloc(64), _pxMalloc(64)}, *fence = _pxMalloc(64);
        for (int i : order)
            _pxFree(block[i]);
        EXPECT_EQ(free_blocks(), (Sizes{3 * 64 + 2 * 32, kWhole - 4 * 96}));
        _pxFree(fence);
        EXPECT_EQ(free_blocks(), Sizes{kWhole});
    }
}

TEST_F(Heap, FirstFitLeavesARemainder) {
    void *hole = _pxMalloc(160), *fence = _pxMalloc(16);
    _pxFree(hole);
    EXPECT_NE(_pxMalloc(160), hole) << "a block of exactly the size is passed over";
    EXPECT_EQ(_pxMalloc(160 - 48), hole);
    _pxFree(fence);
}

TEST_F(Heap, FullGivesNull) {
    EXPECT_EQ(_pxMalloc(kWhole - 32), nullptr);
    EXPECT_EQ(_pxMalloc(0xFFFFFFFF), nullptr);
    void *all = _pxMalloc(kWhole - 48);
    ASSERT_NE(all, nullptr);
    EXPECT_EQ(_pxMalloc(0), nullptr);
    _pxFree(all);
    EXPECT_EQ(free_blocks(), Sizes{kWhole});
}

TEST_F(Heap, DelayedFrees) {
    _pxFreeDelay(_pxMalloc(16), 0);
    _pxFreeDelay(_pxMalloc(16), -3);
    EXPECT_EQ(free_blocks(), Sizes{kWhole});

    void *two = _pxMalloc(16), *one = _pxMalloc(16), *five = _pxMalloc(16);
    _pxFreeDelay(two, 2);
    _pxFreeDelay(one, 1);
    _pxFreeDelay(five, 5);
    _pxFreeDelayMain(0);
    EXPECT_EQ(free_blocks(), (Sizes{16, kWhole - 3 * 48}));
    _pxFreeDelayMain(0);
    EXPECT_EQ(free_blocks(), (Sizes{16 + 48, kWhole - 3 * 48}));
    _pxFreeDelayMain(1);
    EXPECT_EQ(free_blocks(), Sizes{kWhole});
}

TEST_F(Heap, FromTheLibrary) {
    EXPECT_EQ(pxMemInit(0, 1 << 20) & ~15u, (1u << 20) - 80);
    ASSERT_NE(_pxMalloc(1000), nullptr);
    EXPECT_GT(pxMemInit(0, 0), 8u << 20);
}

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
TEST_F(Heap, SanitizerKnowsItsBlocks) {
    char *a = static_cast<char *>(_pxMalloc(20)), *b = static_cast<char *>(_pxMalloc(20));
    EXPECT_FALSE(__asan_region_is_poisoned(a, 20));
    EXPECT_TRUE(__asan_address_is_poisoned(a + 20));
    EXPECT_TRUE(__asan_address_is_poisoned(b - 1));
    _pxFree(a);
    EXPECT_TRUE(__asan_address_is_poisoned(a));
}
#endif
