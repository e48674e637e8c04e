// The front panel: one block of shared memory between `play` and the running program. It outlives the
// programs, which replace one another by exec. It holds atomics and no locks, since a program may vanish at
// any instruction; each field has one side that writes it.
#pragma once
#include "console/gs/gs.h"
#include <atomic>
#include <cstdint>

// A pad as the machine reads it: two button bytes with pressed as 0, four stick bytes, twelve pressures.
struct PadReport {
    uint8_t connected, analogue_button; // the pad's own switch: counts presses
    uint8_t sticks_only, pad_;
    uint8_t data[20]; // byte 2 and 3 the buttons, 4 to 7 the sticks, 8 to 19 the pressures
};

struct Panel {
    static constexpr uint32_t kVersion = 1;
    static constexpr uint32_t kSoundFrames = 16384; // stereo pairs in the ring, 48,000 a second
    uint32_t version;

    // Written by `play` before power-on.
    char disc[1024];     // the disc's image
    char programs[1024]; // the folder of the programs' binaries
    char card[1024];     // the folder that is the memory card
    char first[32];      // what the boot program starts in place of OPENER; empty for OPENER
    uint32_t real_time;  // 0: a tick comes as soon as nothing else can happen
    uint32_t log;        // a line for each program started

    // The clock, written by `play`; both words are futexes.
    std::atomic<uint32_t> tick;
    std::atomic<uint32_t> done; // written by the program: the tick after which nothing more can happen

    // Written by the program: what runs, and since when.
    char running[32];
    std::atomic<uint32_t> started;

    // Pads: `play` writes the report between two steps of `turn` (odd: being written).
    std::atomic<uint32_t> pad_turn;
    PadReport pad[2];
    std::atomic<uint32_t> motors[2]; // byte 0 the small one, byte 1 the large one

    // The display circuits, written by the program between two steps of `turn`.
    std::atomic<uint32_t> display_turn;
    gs::Display display;

    // Sound, written by the program; the counts run on and never wrap back to 0.
    std::atomic<uint64_t> sound_written, sound_read;
    int16_t sound[kSoundFrames][2];

    alignas(4096) uint8_t gs_memory[gs::kMemorySize];
};
