/*
 * Reads sectors from a disc image, for the game as one command at a time and for other callers
 * directly. sceCdRead() works on a detached thread that reports through the atomic `command`,
 * while `end_is_known` decides when the game may see the end. disc_read() and disc_find() leave
 * this state alone and read on the calling thread. An image has to be inserted before any read.
 */
#include "console/disc.h"
#include "console/machine.h"
#include <atomic>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <strings.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr uint32_t kSector = 2048;
enum { kNoError, kAtWork = -1, kReadError = 0x30 };

int image = -1;

// These describe the game's last command.
std::atomic<int> command; // It is kAtWork, or tells how the command ended.
uint32_t command_tick;
bool end_is_known = true;

// A sector may fail now and then; one that always does would keep the game trying for ever.
bool read_image(uint32_t sector, uint32_t sectors, void *to) {
    static std::atomic<int> failures;
    if (image < 0)
        machine::stop("there is no disc in the drive");
    auto *at = static_cast<char *>(to);
    const off_t start = off_t(sector) * kSector, end = start + off_t(sectors) * kSector;
    for (off_t next = start; next < end;) {
        // pread() doesn't set `errno` at the end of the image, so an old EINTR left there would be
        // taken for an interruption, and the loop would never end.
        errno = 0;
        const ssize_t got = pread(image, at + (next - start), size_t(end - next), next);
        if (got <= 0 && errno != EINTR) {
            // The count goes on from call to call: two failures in a row return false, the third
            // stops the machine, and a success sets it back to 0.
            if (got == 0 || ++failures == 3)
                machine::stop("the disc can't be read at sector %u: %s", uint32_t(next / kSector),
                              got == 0 ? "it ends before" : std::strerror(errno));
            return false;
        }
        next += got > 0 ? got : 0;
    }
    failures = 0;
    return true;
}

void start_command() {
    command_tick = machine::tick();
    end_is_known = false;
}

// Between two blanks the answer stays the same, so that it doesn't depend on the host's speed.
bool at_work() {
    // Once known, the end stays known until the next start_command(). A read that finishes within
    // the tick it began in still counts as at work until the tick changes.
    if (!end_is_known)
        end_is_known = command != kAtWork && machine::tick() != command_tick;
    return !end_is_known;
}

void wait_for_end() {
    machine::wait([] { return command != kAtWork; });
    end_is_known = true;
}

uint32_t word(const uint8_t *at) {
    return at[0] | at[1] << 8 | at[2] << 16 | uint32_t(at[3]) << 24;
}

// Look for a name of this length in a directory.
bool find_in(DiscFile directory, const char *name, size_t length, DiscFile *file, bool *is_directory) {
    uint8_t sector[kSector];
    for (uint32_t i = 0; i * kSector < directory.size; ++i) {
        disc_read(directory.sector + i, 1, sector);
        // An entry starts with its own length, and its name follows 33 fixed bytes. A length of 0
        // ends the entries of this sector, and the search goes on with the next one.
        for (uint32_t at = 0; at + 34 <= kSector && sector[at] >= 34; at += sector[at]) {
            const uint8_t *entry = sector + at;
            if (at + 33 + entry[32] > kSector)
                break;
            const char *entry_name = reinterpret_cast<const char *>(entry + 33);
            const auto *version = static_cast<const char *>(std::memchr(entry_name, ';', entry[32]));
            if ((version ? size_t(version - entry_name) : entry[32]) != length ||
                strncasecmp(entry_name, name, length) != 0)
                continue;
            *file = {word(entry + 2), word(entry + 10)};
            *is_directory = entry[25] & 2;
            return true;
        }
    }
    return false;
}

} // namespace

int sceCdDiskReady(int mode) {
    if (mode == 0)
        wait_for_end();
    return at_work() ? 6 : 2;
}

int sceCdSeek(uint32_t) {
    if (at_work())
        return 0;
    start_command();
    command = kNoError;
    return 1;
}

int sceCdRead(uint32_t sector, uint32_t sectors, void *to) {
    if (at_work())
        return 0;
    start_command();
    command = kAtWork;
    machine::busy();
    // The thread fills `to` after this function has returned, so the buffer has to live until the
    // command ends.
    std::thread([=] {
        command = read_image(sector, sectors, to) ? kNoError : kReadError;
        machine::idle();
    }).detach();
    return 1;
}

int sceCdSync(int mode) {
    if (mode == 0)
        wait_for_end();
    // The result is 1 during the work and also after a failed read; sceCdGetError() tells the two
    // apart.
    return at_work() || command != kNoError;
}

int sceCdGetError() {
    return at_work() ? kNoError : command.load();
}

void disc_insert(const char *path) {
    if (image >= 0)
        close(image);
    image = open(path, O_RDONLY | O_CLOEXEC);
    if (image < 0)
        machine::stop("there is no disc: %s: %s", path, std::strerror(errno));
}

void disc_read(uint32_t sector, uint32_t sectors, void *to) {
    while (!read_image(sector, sectors, to))
        ;
}

bool disc_find(const char *path, DiscFile *file) {
    // The root's entry lies there in the volume's description.
    constexpr uint32_t kVolume = 16, kRoot = 156;
    uint8_t volume[kSector];
    disc_read(kVolume, 1, volume);
    *file = {word(volume + kRoot + 2), word(volume + kRoot + 10)};
    bool is_directory = true;
    if (const char *device = std::strchr(path, ':'))
        path = device + 1;
    // With `cdrom0:\DIR\FILE.BIN;1` the device is gone by now. The rounds look up `DIR`, then
    // `FILE.BIN`, and the third finds length 0 at the `;` and ends the search.
    for (;;) {
        path += std::strspn(path, "\\/");
        const size_t length = std::strcspn(path, "\\/;");
        if (length == 0)
            return !is_directory;
        // find_in() takes the directory by value, so it can write its find to the same `file`.
        if (!is_directory || !find_in(*file, path, length, file, &is_directory))
            return false;
        path += length;
    }
}
