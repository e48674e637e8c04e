// The two vector units: data memory, registers, and programs, which are C++ functions over both.
//
// Unit 0 runs on the game's thread, inside the transfer that starts it. Unit 1 runs on other threads while
// the game goes on, so its programs touch nothing but the unit that they are given.
#pragma once
#include <cstdint>

namespace gs {
class Prepared;
}

union alignas(16) VuQuad {
    float f[4];
    int32_t i[4];
    uint32_t u[4];
    uint64_t d[2];
};

struct VectorUnit {
    VuQuad memory[1024];        // Unit 0 has only the first 256.
    VuQuad vf[32];              // Programs find and leave values here.
    uint32_t itop, top;         // The packet that starts a program sets these.
    void (*next)(VectorUnit &); // A program that has more to do leaves here what MSCNT runs.
    gs::Prepared *prepared;     // In a copy of unit 1, packets wait here for their turn.
};
extern VectorUnit vu0, vu1;

// A microprogram is an array of these. MPG uploads it like any other, and MSCAL runs the entry that lies at
// its address; addresses count 8 bytes, so entry k of a program loaded at 0 has the address 2 k.
//
// A self-contained program of unit 1 may run on a copy of the unit, beside others. It is started by ITOP and
// MSCAL as the first two codes of a tag's data. From there until the next such start, programs promise to use
// nothing that earlier programs, or the data of earlier such tags, have left in the unit. The tag's data
// leave the interface's registers as they found them, and don't use its two buffers.
struct alignas(16) VuEntry {
    enum Kind : uint64_t { kOrdinary = 0x7972746e45755600, kSelfContained }; // No data look like these.
    void (*run)(VectorUnit &);
    Kind kind = kOrdinary;
};

// XGKICK sends the GIF packet at this quadword of unit 1's memory, up to its end of packet.
void vu1_xgkick(VectorUnit &vu, uint32_t address);
