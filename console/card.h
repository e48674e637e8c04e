// The memory-card library. The card in port 0, slot 0 is an ordinary folder; the other places are empty.
// Whether it is there, formatted or full is what the front panel says, whatever the folder holds. When
// the folder can't be read or written, one line names it and the reason, and the card counts as taken out.
//
// A request returns 0 when it was taken; sceMcSync() waits for its end. There is one request at a time, and
// one open file.
#pragma once
#include <cstdint>

// How a request can end, other than with 0 or a count.
enum {
    kMcSwapped = -1,     // sceMcGetInfo: another card is there since the last look
    kMcUnformatted = -2, // the card isn't formatted; from sceMcGetInfo: and another one since the last look
    kMcFull = -3,
    kMcNoEntry = -4, // no such file or directory
    kMcFailed = -5   // the card is gone, or the folder can't be read or written
};

enum McCommand {
    kMcNone,
    kMcGetInfo,
    kMcFormat,
    kMcChdir,
    kMcMkdir,
    kMcOpen,
    kMcClose,
    kMcRead,
    kMcWrite,
    kMcGetDir
};

int sceMcInit();
// Mode is always 0: wait for the request's end. Returns 1 with what it was and how it ended, -1 when there
// was none.
int sceMcSync(int mode, int *command, int *result);

// `type`: 2 for a memory card, 0 for none; `free` in clusters of 1 KB; `format`: 1 when it is formatted.
int sceMcGetInfo(int port, int slot, int *type, int *free, int *format);
int sceMcFormat(int port, int slot);

// Names are relative to the current directory or start with /.
constexpr int kMcPath = 256;
int sceMcChdir(int port, int slot, const char *name, char *old); // `old`: room for kMcPath, or null
int sceMcMkdir(int port, int slot, const char *name);

// A file that is written takes the place of the old one when it is closed: whole, and safe on the disk.
enum { kMcForReading = 0x1, kMcForWriting = 0x2, kMcCreate = 0x200 };
int sceMcOpen(int port, int slot, const char *name, int mode); // ends with its descriptor
int sceMcClose(int fd);
int sceMcRead(int fd, void *buffer, int size); // ends with the number of bytes
int sceMcWrite(int fd, const void *buffer, int size);

struct McEntry {
    uint8_t Create[8], Modify[8]; // not kept: 0
    uint32_t FileSizeByte;
    uint16_t AttrFile;
    uint16_t Reserve1;
    uint32_t Reserve2, PdaAplNo;
    char EntryName[32];
};
static_assert(sizeof(McEntry) == 64);
// The files whose names match, which may hold *. Mode 0 starts a list, another goes on with it. Ends with the
// number of entries.
int sceMcGetDir(int port, int slot, const char *name, unsigned mode, int max, McEntry *table);

// The folder belongs to the player, who may keep other things in it: formatting removes this directory alone.
void card_format_removes(const char *directory);
