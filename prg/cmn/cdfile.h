// The disc's table of files. The programs know files by number, which is the place in this table; it lies on
// the disc as the file FILES.TBL, and the generator and the programs share its record.
#pragma once
#include <cstdint>

constexpr uint32_t kDiscFiles = 1640;
constexpr uint32_t kSector = 2048;

struct CDFILE {
    uint32_t lsn;  // first sector
    uint32_t size; // in bytes
    char name[16]; // for people; files are found by number
    uint8_t date[8];
};
static_assert(sizeof(CDFILE) == 32);

#define FILE_TABLE_NAME "FILES.TBL"
