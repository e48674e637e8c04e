// The graphics synthesizer: GIF packets in, pixels in 4 MB of local memory.
//
// Packets are taken on one thread at a time; drawing goes on behind it on threads of the synthesizer's own.
// What no program here needs isn't built (the second drawing context, antialiasing, colour tables in a row);
// a packet that asks for it ends the program like one that makes no sense. Of mipmaps the largest is drawn.
//
// A pixel is sampled at its centre, so a texture that is drawn at its own size, at whole coordinates, shows
// its texels unchanged through the bilinear filter. Texel coordinates (UV) are those of the pixel's top left
// corner: there, a picture starts at 0.5.
#pragma once
#include "console/gs/storage.h"
#include <vector>

namespace gs {

// The memory starts at a multiple of 64. With 0 threads there is one for each processor. Neither their number
// nor `plain`, which does without the processor's wide instructions, makes a difference in any pixel.
void open(uint8_t *memory, int threads = 0, bool plain = false);
void close();
void reset(); // This clears all registers. The memory stays.

// The GIF takes whole quadwords. A packet may go on over several calls.
void gif(const void *data, size_t quadwords);
bool inside_packet(); // More of a packet has to come.

// Write one register, by its A+D number.
void write(unsigned reg, uint64_t value);

// While it is blind, primitives are dropped. Registers and transfers work as ever.
void set_blind(bool blind);

// Everything taken so far is in memory when this returns.
void finish();

// The drawing threads may work for others too. They are woken, and from now on call `errand` before they look
// for something to draw. It tells whether it has found anything to do.
void call_threads(bool (*errand)());
// The thread that takes packets calls this again and again while it waits for an errand.
void draw_meanwhile();

// A frame is kept as all registers, and everything that gif() takes until keep_packets() is given null.
constexpr int kRegisters = 0x64;
void get_registers(uint64_t *to);
void set_registers(const uint64_t *from);
void keep_packets(std::vector<uint64_t> *to);

// Fetch what a transfer from local memory to the host (TRXDIR 1) has asked for.
void read_image(void *to, size_t quadwords);

// These registers describe the two read circuits and how they are merged. Whoever shows the picture needs
// nothing else but the memory.
struct Display {
    uint64_t pmode, smode2, dispfb1, display1, dispfb2, display2, bgcolor;
};
constexpr int kMaxWidth = 720, kMaxHeight = 512;
struct Picture {
    int width = 0, height = 0;              // Both are 0 when nothing is shown.
    uint32_t pixel[kMaxWidth * kMaxHeight]; // They lie row by row, with r, g and b in the low three bytes.
};

// Read the picture of the even field (0) or the odd one (1). When fields have buffers of their own (SMODE2
// 3), each brings only its lines, and the result is false until the odd one has joined the even one.
bool show(const uint8_t *memory, const Display &display, Picture &picture, int field = 0);

} // namespace gs
