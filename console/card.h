// The memory-card library. The card in port 0, slot 0 is an ordinary folder; the other places are empty.
// Whether it is there, formatted or full is what the front panel says, whatever the folder holds. When
// the folder can't be read or written, one line names it and the reason, and the panel has it too. One that
// can't be read counts as taken out, until it can be.
//
// Nothing is read, written or formatted on a card that was put in after the last sceMcGetInfo().
//
// A request returns 0 when it was taken; sceMcSync() waits for its end. There is one request at a time, and
// one open file.
#pragma once
#include <cstdint>

// A request ends with 0, with a count, or with one of these.
enum {
    kMcSwapped = -1,     // sceMcGetInfo has found another card than at its last look.
    kMcUnformatted = -2, // The card isn't formatted. From sceMcGetInfo it also means another card.
    kMcFull = -3,        // The card is full, or the disk that its folder is on.
    kMcNoEntry = -4,     // There is no such file or directory.
    kMcFailed = -5       // The card is gone, or the folder can't be read or written.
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
// The mode is always 0, which waits for the request's end. It returns 1 and tells what the request was and
// how it ended, or -1 when there was none.
int sceMcSync(int mode, int *command, int *result);

// `type` becomes 2 for a memory card and 0 for none, `free` counts clusters of 1 KB, and `format` becomes 1
// when the card is formatted.
int sceMcGetInfo(int port, int slot, int *type, int *free, int *format);
int sceMcFormat(int port, int slot);

// Names are relative to the current directory or start with /.
constexpr int kMcPath = 256;
int sceMcChdir(int port, int slot, const char *name, char *old); // `old` is null or has kMcPath bytes.
int sceMcMkdir(int port, int slot, const char *name);

// A file that is written takes the place of the old one when it is closed: whole, and safe on the disk.
enum { kMcForReading = 0x1, kMcForWriting = 0x2, kMcCreate = 0x200 };
int sceMcOpen(int port, int slot, const char *name, int mode); // It ends with the file's descriptor.
int sceMcClose(int fd);
int sceMcRead(int fd, void *buffer, int size); // It ends with the number of bytes.
int sceMcWrite(int fd, const void *buffer, int size);

struct McEntry {
    uint8_t Create[8], Modify[8]; // Times aren't kept, so these are 0.
    uint32_t FileSizeByte;
    uint16_t AttrFile;
    uint16_t Reserve1;
    uint32_t Reserve2, PdaAplNo;
    char EntryName[32];
};
static_assert(sizeof(McEntry) == 64);
// This lists the files that match a name, which may hold *. Mode 0 starts a list, and any other goes on with
// it. The request ends with the number of entries.
int sceMcGetDir(int port, int slot, const char *name, unsigned mode, int max, McEntry *table);

// The folder belongs to the player, who may keep other things in it: formatting removes this directory alone.
void card_format_removes(const char *directory);
