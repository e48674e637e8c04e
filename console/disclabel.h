// The label of a disc image, in its first sector, by which `play` notices a damaged image. Reading the whole
// image at every start would take longer than starting; so the label also holds the time at which the file
// was last written, and an image that nobody has written since then is taken to be as it was made.
#pragma once
#include <cstdint>

struct DiscLabel {
    static constexpr char kId[8] = {'G', 'A', 'M', 'E', 'D', 'I', 'S', 'C'};
    char id[8];
    uint64_t size;               // of the image, in bytes
    int64_t written, written_ns; // the file's modification time
    uint32_t checksum;           // CRC-32 of the sectors after the first
    uint32_t pad_;
};

// The checksum of the image that is open as `file`.
uint32_t disc_checksum(int file, uint64_t size);

// Null when the image is whole; else what is wrong with it, in a few words.
const char *disc_fault(const char *path);
