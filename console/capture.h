// A frame kept with all that its picture depends on, so that it can be drawn again alone: `play --capture`
// takes one from a run, and `replay` draws it, saves its picture and times it.
#pragma once
#include "console/gs/gs.h"
#include <string>
#include <vector>

struct Capture {
    struct {
        gs::Display display; // It shows the result.
        uint64_t registers[gs::kRegisters];
        uint8_t memory[gs::kMemorySize]; // Both are as they were before the frame.
    } state;
    std::vector<uint64_t> packets;
};

// This is false when the file isn't a captured frame.
bool load_capture(Capture &capture, const std::string &file);

// Put the synthesizer back to before the frame, with `memory` for its own; then draw the frame.
void rewind_capture(const Capture &capture, uint8_t *memory);
void draw_capture(const Capture &capture);

// These are for the devices. The first tells whether the frame that is sent now is the one that `play` asked
// for. Then its thread brackets it with the next two, and it is saved when the display shows it.
bool capture_begins();
void capture_start();
void capture_end();
void capture_shown(const gs::Display &display);
