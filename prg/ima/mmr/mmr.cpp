/*
 * Turns the card library's requests, which are sent and then waited for, into calls that return
 * when the work is done. Those that name a port and slot first look at the card, and they stop
 * with its code if it was swapped or isn't a memory card. Those on an open file skip that look and
 * go by the descriptor. Each request that the library takes is followed by one wait, which yields
 * its result: a count, a descriptor, 0 or a negative code.
 */
#include "prg/ima/mmr/mmr.h"

constexpr int kMemoryCard = 2;

// Returns the error code for a request that the library hasn't taken, or 0.
static int refused(int answer) {
    return answer > 0 ? MMR_BUSY : answer < 0 ? MMR_REFUSED : 0;
}

// Wait for the request's end.
static int result(int *command = nullptr) {
    // The 0 makes sceMcSync block until the request has ended, so this may follow only a request
    // that was taken.
    int ended = 0, result = 0;
    sceMcSync(0, &ended, &result);
    if (command)
        *command = ended;
    return result;
}

// A result above 0 passes through unchanged; ReadFile, WriteFile and GetEntryList return their
// counts this way.
static int finish(int answer) {
    const int code = refused(answer);
    return code ? code : result();
}

static int GetCardInfo(int port, int slot, int *type, int *free, int *format) {
    int now_type = 0, now_free = 0, now_format = 0;
    if (const int code = refused(sceMcGetInfo(port, slot, &now_type, &now_free, &now_format)))
        return code;
    const int code = result();
    if (code == MMR_SWAPPED || code == MMR_UNFORMATTED)
        return code;
    // Codes from -3 to -9 become MMR_NO_INFO. One of -10 or below goes on as done, and the caller
    // judges by the type, which starts at 0.
    if (code < 0 && code > -10)
        return MMR_NO_INFO;
    // The outputs are written only when 0 is returned, so callers check the code before they read
    // them.
    if (type)
        *type = now_type;
    if (free)
        *free = now_free;
    if (format)
        *format = now_format;
    return 0;
}

// Returns 0 when there is a memory card, and it is the same as at the last look.
static int find_card(int port, int slot) {
    int type;
    const int code = GetCardInfo(port, slot, &type, nullptr, nullptr);
    return code ? code : type == kMemoryCard ? 0 : MMR_NO_CARD;
}

static int Format(int port, int slot) {
    if (const int code = find_card(port, slot))
        return code;
    if (const int code = refused(sceMcFormat(port, slot)))
        return code;
    int command;
    // The wait has to stand left of &&, since it is what fills `command`.
    return result(&command) == 0 && command == kMcFormat ? 0 : MMR_FORMAT_FAILED;
}

static int Chdir(int port, int slot, const char *dir, char *old) {
    if (const int code = find_card(port, slot))
        return code;
    return finish(sceMcChdir(port, slot, dir ? dir : ".", old));
}

static int Mkdir(int port, int slot, const char *name) {
    if (!name || !*name)
        return MMR_NO_ENTRY;
    if (const int code = find_card(port, slot))
        return code;
    return finish(sceMcMkdir(port, slot, name));
}

static int OpenFile(int port, int slot, const char *name, int mode) {
    if (!name || !*name)
        return MMR_NO_ENTRY;
    if (mode < 1 || mode > 0x203)
        return MMR_BAD_ARGUMENT;
    if (const int code = find_card(port, slot))
        return code;
    if (const int code = refused(sceMcOpen(port, slot, name, mode)))
        return code;
    int command;
    const int fd = result(&command);
    // All failures become MMR_REFUSED, a missing file's too. Descriptor 0 is a good one.
    return fd < 0 || command != kMcOpen ? MMR_REFUSED : fd;
}

static int CloseFile(int fd) {
    if (fd < 0)
        return MMR_BAD_FD;
    return finish(sceMcClose(fd));
}

static int ReadFile(int fd, void *buffer, int size) {
    if (fd < 0)
        return MMR_BAD_FD;
    if (size <= 0)
        return MMR_BAD_ARGUMENT;
    return finish(sceMcRead(fd, buffer, size));
}

static int WriteFile(int fd, const void *buffer, int size) {
    if (fd < 0)
        return MMR_BAD_FD;
    if (size <= 0)
        return MMR_BAD_ARGUMENT;
    return finish(sceMcWrite(fd, buffer, size));
}

static int GetEntryList(int port, int slot, const char *match, int mode, int maxEntry, McEntry *table) {
    if (!match || !*match || maxEntry <= 0 || !table)
        return MMR_BAD_ARGUMENT;
    if (const int code = find_card(port, slot))
        return code;
    return finish(sceMcGetDir(port, slot, match, unsigned(mode), maxEntry, table));
}

int mmrInitialize() {
    sceMcInit();
    return 0;
}

int mmrGetCardType(int port, int slot) {
    int type;
    const int code = GetCardInfo(port, slot, &type, nullptr, nullptr);
    return code ? code : type;
}

int mmrGetCardFree(int port, int slot) {
    int free;
    const int code = GetCardInfo(port, slot, nullptr, &free, nullptr);
    return code ? code : free;
}

int mmrGetCardFormat(int port, int slot) {
    int format;
    const int code = GetCardInfo(port, slot, nullptr, nullptr, &format);
    // A card that was just changed gives MMR_SWAPPED or MMR_UNFORMATTED here; 4 or 5 comes from a
    // later look.
    return code ? code : format ? 4 : 5;
}

int mmrFormat(int port, int slot) {
    return Format(port, slot);
}

int mmrChangeDirectory(int port, int slot, const char *dir) {
    return Chdir(port, slot, dir, nullptr);
}

int mmrMakeDirectory(int port, int slot, const char *name) {
    return Mkdir(port, slot, name);
}

int mmrOpenFile(int port, int slot, const char *name, int mode) {
    return OpenFile(port, slot, name, mode);
}

int mmrCloseFile(int fd) {
    return CloseFile(fd);
}

// A short transfer counts as done: with 1024 bytes wanted and 1000 moved, this returns 0 and
// `size` becomes 1000, so the caller has to compare. On failure `size` keeps the number wanted.
static int moved(int count, int *size) {
    if (count < 0)
        return count;
    *size = count;
    return 0;
}

int mmrReadFile(int fd, void *buffer, int *size) {
    return moved(ReadFile(fd, buffer, *size), size);
}

int mmrWriteFile(int fd, const void *buffer, int *size) {
    return moved(WriteFile(fd, buffer, *size), size);
}

int mmrGetEntryList(int port, int slot, const char *match, int mode, int maxEntry, McEntry *table) {
    return GetEntryList(port, slot, match, mode, maxEntry, table);
}
