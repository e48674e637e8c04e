// The disc drive. It reads the disc's image by sectors of 2,048 bytes, one command at a time, while the game
// goes on.
#pragma once
#include <cstdint>

// 2 when the drive is ready for a command, 6 while it is at work. Mode 0 waits until it is ready, 1 doesn't.
int sceCdDiskReady(int mode);

// 1 when the command was taken, 0 while another is at work.
int sceCdSeek(uint32_t sector);
int sceCdRead(uint32_t sector, uint32_t sectors, void *to);

// 0 once the last command is over, 1 while it is at work, or when it has failed. Mode 0 waits for its end, 1
// doesn't; then the end shows from the next vertical blank on.
int sceCdSync(int mode);

// Of the last command: 0 for none, else a code. A sector that can't be read time after time ends the program.
int sceCdGetError();

// ---- for the machine's devices ----

// Put a disc in. At power-on it is the one that `play` has chosen; tests bring their own.
void disc_insert(const char *image);

// Read now, on the calling thread, whatever the drive does for the game. Ends the program when it can't.
void disc_read(uint32_t sector, uint32_t sectors, void *to);

// Where a file lies: a path such as "cdrom0:\\ELF\\OPENER.ELF;1"; device and version may be missing, / will
// do for \.
struct DiscFile {
    uint32_t sector, size; // in bytes
};
bool disc_find(const char *path, DiscFile *file);
