// The memory card, as blocking calls with one small code each. The upper calls are one request to the card
// library; the lower ones work on the game's save: a directory named after the product, with the save file of
// the same name, its icons and their description.
//
//     mmr.cpp      the requests
//     rapmmr.cpp   the save
#pragma once
#include "console/card.h"
#include <cstdint>

// What went wrong. Other negative codes are the card library's own.
enum {
    MMR_SWAPPED = -1,     // another card since the last look
    MMR_UNFORMATTED = -2, // another card since the last look, and it isn't formatted
    MMR_FULL = -3,
    MMR_NO_ENTRY = -4, // no such file or directory, or no name
    MMR_BAD_FD = -5,
    MMR_FORMAT_FAILED = -8,
    MMR_NO_INFO = -10,
    MMR_DAMAGED = -250, // the file has another size than it should have
    MMR_BAD_ARGUMENT = -252,
    MMR_NO_CARD = -253,
    MMR_REFUSED = -254,
    MMR_BUSY = -255,
};

// ---- requests: 0 when done, or a negative code ----

int mmrInitialize();
int mmrGetCardType(int port, int slot);   // 2 for a memory card, 0 for none
int mmrGetCardFree(int port, int slot);   // clusters of 1 KB
int mmrGetCardFormat(int port, int slot); // 4 when it is formatted, 5 when not
int mmrFormat(int port, int slot);
int mmrChangeDirectory(int port, int slot, const char *dir); // null: the current one
int mmrMakeDirectory(int port, int slot, const char *name);

constexpr int MMR_READ = 0x1, MMR_CREATE = 0x202;
int mmrOpenFile(int port, int slot, const char *name, int mode); // the file's descriptor
int mmrCloseFile(int fd);
// `size` gives the number of bytes wanted, and returns the number moved.
int mmrReadFile(int fd, void *buffer, int *size);
int mmrWriteFile(int fd, const void *buffer, int *size);
// Returns the number of entries. Mode 0 starts a list; any other goes on with it.
int mmrGetEntryList(int port, int slot, const char *match, int mode, int maxEntry, McEntry *table);

// ---- the save: 1 for done or yes, 0 for no, or a negative code ----

struct MMR_ICON_FILE {
    void *Data;
    int32_t Size;
    char Filename[64];
};

// The icons' description, as it lies on the card. Only the names matter to the game.
struct MMR_ICON_SYS {
    uint8_t Look[192]; // colours and lights behind the icon
    char Title[68];
    char FnameView[64], FnameCopy[64], FnameDel[64]; // the icons while browsing, copying and deleting
    uint8_t Reserve[512];
};
static_assert(sizeof(MMR_ICON_SYS) == 964);

struct MMR_SAVE_INFO {
    MMR_ICON_SYS *IconSys;
    struct {
        MMR_ICON_FILE Browse, Copy, Delete; // without data, `Browse` takes the place of the others
    } SaveIcons;
};

int mmrInitializeRapper(const char *product);
// `Insert` and `Formatted` are 0 or 1; the result is 0 when there is no card.
int mmrCardCheck(int port, int slot, int *Insert, int *Formatted);
int mmrFileExist(int port, int slot, int size); // MMR_NO_ENTRY: no save; MMR_DAMAGED: one of another size
int mmrFreeArea(int port, int slot, const MMR_SAVE_INFO *info, int DataSize);
int mmrCardFormat(int port, int slot);
// This returns 1 once `data` is on the card, even if there is no room left for an icon.
int mmrSaveData(int port, int slot, MMR_SAVE_INFO *info, const void *data, int size);
// `data` holds the save only when this returns 1.
int mmrLoadData(int port, int slot, void *data, int size);
