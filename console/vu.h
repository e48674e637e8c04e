// The two vector units: data memory, registers, and programs, which are C++ functions over both.
//
// Unit 0 runs on the game's thread, inside the transfer that starts it; unit 1 on the thread that executes
// the frame's chain, so its programs touch nothing but the unit.
#pragma once
#include <cstdint>

union alignas(16) VuQuad {
    float f[4];
    int32_t i[4];
    uint32_t u[4];
    uint64_t d[2];
};

struct VectorUnit {
    VuQuad memory[1024];        // unit 0 has the first 256
    VuQuad vf[32];              // what programs are given and leave here
    uint32_t itop, top;         // set by the packet that starts a program
    void (*next)(VectorUnit &); // a program that has more to do leaves here what MSCNT runs
};
extern VectorUnit vu0, vu1;

// A microprogram is an array of these. MPG uploads it like any other, and MSCAL runs the entry that lies at
// its address; addresses count 8 bytes, so entry k of a program loaded at 0 has the address 2 k.
constexpr uint64_t kVuEntry = 0x7972746e45755600;
struct alignas(16) VuEntry {
    void (*run)(VectorUnit &);
    uint64_t mark = kVuEntry;
};

// XGKICK: the GIF packet at this quadword of unit 1's memory, up to its end of packet.
void vu1_xgkick(uint32_t address);
