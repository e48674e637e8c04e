// The drive, with a small disc of the test's own.
#include "console/clock.h"
#include "console/disc.h"
#include <cstdio>
#include <cstring>
#include <gtest/gtest.h>
#include <string>
#include <vector>

constexpr uint32_t kSector = 2048;

static void put_word(uint8_t *at, uint32_t value) {
    std::memcpy(at, &value, 4);
}

struct Disc {
    std::vector<uint8_t> bytes = std::vector<uint8_t>(22 * kSector);
    std::string path = testing::TempDir() + "drive_test.iso";

    void entry(uint32_t directory, uint32_t *at, const char *name, uint32_t sector, uint32_t size,
               bool is_directory) {
        uint8_t *entry = &bytes[directory * kSector + *at];
        const size_t length = std::strlen(name);
        entry[0] = uint8_t(33 + length + !(length & 1));
        put_word(entry + 2, sector);
        put_word(entry + 10, size);
        entry[25] = is_directory ? 2 : 0;
        entry[32] = uint8_t(length);
        std::memcpy(entry + 33, name, length);
        *at += entry[0];
    }

    Disc() {
        uint32_t at = 156;
        entry(16, &at, "", 17, 2 * kSector, true); // a root of two sectors
        at = 0;
        entry(17, &at, "ELF", 19, kSector, true);
        at = 0;
        entry(18, &at, "SYSTEM.CNF;1", 20, 5, false);
        at = 0;
        entry(19, &at, "OPENER.ELF;1", 21, 7, false);
        std::memcpy(&bytes[20 * kSector], "start", 5);
        std::memcpy(&bytes[21 * kSector], "opener\n", 7);
        std::FILE *file = std::fopen(path.c_str(), "wb");
        std::fwrite(bytes.data(), 1, bytes.size(), file);
        std::fclose(file);
        disc_insert(path.c_str());
    }
    ~Disc() { std::remove(path.c_str()); }
};

TEST(Drive, FindsFilesByTheirPaths) {
    Disc disc;
    const struct {
        const char *path;
        uint32_t sector, size; // 0: there is no such file
    } paths[] = {
        {"cdrom0:\\ELF\\OPENER.ELF;1", 21, 7},
        {"/elf/opener.elf", 21, 7},
        {"SYSTEM.CNF;1", 20, 5},
        {"\\ELF\\OPENER", 0, 0},
        {"\\ELF", 0, 0},
        {"\\SYSTEM.CNF\\OPENER.ELF", 0, 0},
        {"\\ELF\\OPENER.ELFE", 0, 0},
        {"", 0, 0},
    };
    for (const auto &wanted : paths) {
        DiscFile found = {};
        ASSERT_EQ(disc_find(wanted.path, &found), wanted.sector != 0) << wanted.path;
        if (wanted.sector) {
            EXPECT_EQ(found.sector, wanted.sector);
            EXPECT_EQ(found.size, wanted.size);
        }
    }
}

// The way of the game's loader: a step per vertical blank.
TEST(Drive, ReadsWhileTheGameGoesOn) {
    Disc disc;
    static uint8_t memory[3 * kSector];
    std::memset(memory, 0xee, sizeof memory);
    sceGsSyncV(0);
    ASSERT_EQ(sceCdDiskReady(1), 2);
    ASSERT_EQ(sceCdSeek(20), 1);
    EXPECT_EQ(sceCdRead(20, 1, memory), 0) << "one command at a time";
    EXPECT_EQ(sceCdSync(1), 1);
    sceGsSyncV(0);
    EXPECT_EQ(sceCdSync(1), 0);
    ASSERT_EQ(sceCdRead(20, 2, memory), 1);
    EXPECT_EQ(sceCdDiskReady(1), 6);
    EXPECT_EQ(sceCdGetError(), 0);
    sceGsSyncV(0);
    ASSERT_EQ(sceCdSync(1), 0);
    EXPECT_EQ(std::memcmp(memory, &disc.bytes[20 * kSector], 2 * kSector), 0);
    EXPECT_EQ(memory[2 * kSector], 0xee);

    ASSERT_EQ(sceCdRead(16, 3, memory), 1);
    EXPECT_EQ(sceCdSync(0), 0);
    EXPECT_EQ(std::memcmp(memory, &disc.bytes[16 * kSector], 3 * kSector), 0);
    EXPECT_EQ(sceCdDiskReady(1), 2);
}

TEST(DriveDeathTest, NamesASectorThatTheDiscDoesntHave) {
    Disc disc;
    static uint8_t memory[2 * kSector];
    EXPECT_EXIT(disc_read(21, 2, memory), testing::ExitedWithCode(1), "at sector 22: it ends before");
    EXPECT_EXIT(disc_insert("/none.iso"), testing::ExitedWithCode(1), "no disc: /none.iso: No such file");
}
