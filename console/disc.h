// The disc drive. It reads the disc's image by sectors of 2,048 bytes, one command at a time, while the game
// goes on.
#pragma once
#include <cstdint>

// This is 2 when the drive is ready for a command, and 6 while it is at work. Mode 0 waits until it is ready,
// 1 doesn't.
int sceCdDiskReady(int mode);

// These return 1 when the command was taken, and 0 while another is at work.
int sceCdSeek(uint32_t sector);
int sceCdRead(uint32_t sector, uint32_t sectors, void *to);

// This is 0 once the last command is over, and 1 while it is at work or when it has failed. Mode 0 waits for
// its end, 1 doesn't; then the end shows from the next vertical blank on.
int sceCdSync(int mode);

// This is the code of the last command's error, or 0. A sector that can't be read time after time ends the
// program.
int sceCdGetError();

// ---- for the machine's devices ----

// Put a disc in. At power-on it is the one that `play` has chosen; tests bring their own.
void disc_insert(const char *image);

// Read now, on the calling thread, whatever the drive does for the game. A failure ends the program.
void disc_read(uint32_t sector, uint32_t sectors, void *to);

// Find where a file lies, by a path such as "cdrom0:\\ELF\\OPENER.ELF;1". Device and version may be missing,
// and either kind of slash will do.
struct DiscFile {
    uint32_t sector, size; // The size counts bytes.
};
bool disc_find(const char *path, DiscFile *file);
