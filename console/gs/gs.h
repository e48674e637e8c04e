// The graphics synthesizer: GIF packets in, pixels in 4 MB of local memory.
//
// Packets are taken on one thread at a time; drawing goes on behind it on threads of the synthesizer's own.
#pragma once
#include <cstddef>
#include <cstdint>

namespace gs {

constexpr size_t kMemorySize = 4 << 20;

// Threads: 0 takes one per processor.
void open(uint8_t *memory, int threads = 0);
void close();
void reset();

// Bytes for the GIF, whole quadwords; a packet may go on over several calls.
void gif(const void *data, size_t quadwords);

// One register, by its A+D number.
void write(unsigned reg, uint64_t value);

// Everything taken so far is in memory when this returns.
void finish();

// The answer to a transfer from local memory to the host (TRXDIR 1), whole quadwords.
void read_image(void *to, size_t quadwords);

// The two read circuits and how they are merged. Whoever shows the picture needs nothing else but the memory.
struct Display {
    uint64_t pmode, smode2, dispfb1, display1, dispfb2, display2, bgcolor;
};
constexpr int kMaxWidth = 720, kMaxHeight = 512;
struct Picture {
    int width = 0, height = 0;      // 0 x 0: nothing is shown
    uint32_t pixel[kMaxWidth * kMaxHeight]; // r, g, b in the low three bytes
};
void show(const uint8_t *memory, const Display &display, Picture &picture);

} // namespace gs
