/*
 * Holds an image's label against the file itself, the cheap tests first: the identity, the length,
 * the time of writing, and only then a checksum over all the data.
 */
#include "console/disclabel.h"
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

constexpr uint64_t kFirstSector = 2048;

uint32_t disc_checksum(int file, uint64_t size) {
    constexpr size_t kPiece = 1 << 20;
    const auto piece = std::make_unique<uint8_t[]>(kPiece);
    uLong sum = crc32(0, nullptr, 0);
    for (uint64_t at = kFirstSector; at < size;) {
        const ssize_t got = pread(file, piece.get(), kPiece, off_t(at));
        // An error and a file that ends too early both give 0. That is no code of its own; the
        // caller merely compares it with the label's checksum.
        if (got <= 0)
            return 0;
        sum = crc32(sum, piece.get(), uInt(got));
        at += uint64_t(got);
    }
    return uint32_t(sum);
}

static const char *fault(int file) {
    struct stat now;
    DiscLabel label;
    if (fstat(file, &now) != 0 || pread(file, &label, sizeof label, 0) != sizeof label ||
        std::memcmp(label.id, DiscLabel::kId, sizeof label.id) != 0)
        return "it is no disc image of this game";
    if (uint64_t(now.st_size) != label.size)
        return "it is damaged: it has the wrong length";
    // Both parts of the time must match to spare the long reading. A copied image with a new time
    // goes on to the checksum and can still pass.
    if (now.st_mtim.tv_sec == label.written && now.st_mtim.tv_nsec == label.written_ns)
        return nullptr;
    return disc_checksum(file, label.size) == label.checksum ? nullptr
                                                             : "it is damaged: its checksum is wrong";
}

const char *disc_fault(const char *path) {
    const int file = open(path, O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return "it can't be read";
    const char *wrong = fault(file);
    close(file);
    return wrong;
}
