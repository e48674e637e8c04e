// The stopwatch in the pilot's seat, with which bench/stages_bench.cpp times a stage program from within.
#pragma once
#include <cstdint>

// This variable of the environment starts it. It holds three numbers and a file's name: FROM TO EVERY FILE.
// Of the battle's frames from FROM to TO, each EVERY-th is drawn and timed, and no other is drawn. The file
// gets a Lap for all that comes before the battle, with the frame 0, and then one for each timed frame. In
// the first, the loading screen is drawn and the opening scene is not.
constexpr char kStopwatchVariable[] = "PILOT_STOPWATCH";

struct Lap {
    uint32_t frame;
    uint32_t peak_kilobytes;  // The most memory that the program has had so far.
    float seconds, processor; // By the clock on the wall, and as the sum over all threads.
};

// Has `pilot` called at every vertical blank. Its own time isn't counted.
void start_stopwatch(void (*pilot)(uint32_t tick));
