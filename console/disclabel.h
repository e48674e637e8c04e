// The label of a disc image, in its first sector, by which `play` notices a damaged image. Reading the whole
// image at every start would take longer than starting; so the label also holds the time at which the file
// was last written, and an image that nobody has written since then is taken to be as it was made.
#pragma once
#include <cstdint>

struct DiscLabel {
    static constexpr char kId[8] = {'G', 'A', 'M', 'E', 'D', 'I', 'S', 'C'};
    char id[8];
    uint64_t size;               // The image has so many bytes.
    int64_t written, written_ns; // The file was last written then.
    uint32_t checksum;           // This is the CRC-32 of the sectors after the first.
    uint32_t pad_;
};

// Work out the checksum of the image that is open as `file`.
uint32_t disc_checksum(int file, uint64_t size);

// This says in a few words what is wrong with the image, or is null when it is whole.
const char *disc_fault(const char *path);
