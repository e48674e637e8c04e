// The shared block: what the boot program leaves, and how it is carried to the next program.
#include "prg/cmn/csystem.h"
#include "prg/mf/defaults.h"
#include <cstring>
#include <gtest/gtest.h>
#include <vector>

// The save image is the file on the memory card: its bytes are looked at by their places, not by the record.
TEST(SharedBlock, Defaults) {
    CmnInitSaveData();
    CmnInitGlobalData();
    auto *const block = reinterpret_cast<uint8_t *>(uintptr_t{0x1FFC000});
    std::memset(block, 0xEE, 0x4000);
    CmnSetDefaultSaveData();
    CmnSetDefaultGlobalData();

    std::vector<uint8_t> want(6128);
    const auto put = [&](size_t at, uint64_t value, size_t size) { std::memcpy(&want[at], &value, size); };
    put(4, 5, 4);
    put(24, 0x3, 8);
    put(32, 0x207, 8);
    put(40, 0x109, 4);
    put(54, 0xFFFF, 2);
    for (size_t i = 0; i < 18; i++)
        put(72 + 32 * i, 0xFFFFFFFF, 4);
    for (size_t i = 0; i < 126; i++)
        put(664 + 32 * i, 0xFFFFFFFF, 4);
    for (size_t i = 0; i < 30; i++)
        put(4696 + 4 * i, 0xFFFFFFFF, 4);
    for (size_t i = 0; i < want.size(); i++)
        ASSERT_EQ(block[i], want[i]) << "byte " << i;
    EXPECT_EQ(block[6128], 0xEE);

    EXPECT_EQ(CmnGlobalData->flg, GLB_FIRST_START);
    EXPECT_EQ(CmnGlobalData->random_seed, 25020u);
    EXPECT_STREQ(reinterpret_cast<const char *>(block) + 0x2010, "cdrom0:\\OLM\\OPENER.OLM;1");
    EXPECT_EQ(block[0x2000 + 271], 0);
    EXPECT_EQ(block[0x2000 + 272], 0xEE);
}

TEST(SharedBlock, SurvivesInGsMemory) {
    auto *const block = reinterpret_cast<uint32_t *>(kSharedBlock);
    for (uint32_t i = 0; i < kSharedBlockSize / 4; i++)
        block[i] = i * 2654435761u;
    CmnSaveAndGlobalDataToFb();
    std::memset(block, 0, kSharedBlockSize);
    CmnSaveAndGlobalDataFromFb();
    for (uint32_t i = 0; i < kSharedBlockSize / 4; i++)
        ASSERT_EQ(block[i], i * 2654435761u) << i;
}

TEST(VSyncCounter, StaysAtItsHighestValue) {
    CmnVSyncCnt = 0xFFFFFFFD;
    for (int i = 0; i < 4; i++)
        cbVSyncCnt();
    EXPECT_EQ(CmnVSyncCnt, 0xFFFFFFFF);
}
