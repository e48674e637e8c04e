// One vector unit's interface: it takes codes with their data, and executes them in order.
#pragma once
#include "console/vu.h"
#include <cstddef>

// This is all that codes leave for the codes after them, apart from the unit's memories.
struct VifRegisters {
    uint32_t cl = 1, wl = 1; // These come from STCYCL.
    uint32_t mask = 0, mode = 0;
    VuQuad row = {}, col = {};
    uint32_t itops = 0, tops = 0, base = 0, offset = 0;
    bool second = false; // Of the two buffers at base and base + offset, it is the second's turn.

    // From these on, nothing has ever been unpacked or loaded. They count quadwords and bytes.
    uint32_t memory_used = 0, micro_used = 0;
};

struct Vif : VifRegisters {
    constexpr Vif(int number, VectorUnit &vu) : number(number), vu(vu), size(number ? 16384 : 4096) {}

    void take(const uint32_t *words, size_t count);
    void end() const; // The chain ends here.

    // This tells whether these words, taken next, would begin by starting a self-contained program (vu.h).
    bool starts_self_contained(const uint32_t *words, size_t count) const;

    const int number;
    VectorUnit &vu;
    const uint32_t size; // Data memory and micro memory each have so many bytes.
    uint8_t micro[sizeof vu.memory] = {};
    bool blind = false; // It runs no programs.
    bool mute = false;  // It hands nothing on to the GIF.

    // The data of this code are still to come. What arrives in pieces is gathered here, except for the GIF's.
    uint32_t code = 0;
    const uint32_t *at = nullptr;
    uint32_t missing = 0, held = 0;
    uint32_t hold[1024] = {};
};
