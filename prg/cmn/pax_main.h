// The graphics library's start-up, and the two processes that bracket every frame.
#pragma once
#include <cstdint>

// The 16 KB scratchpad. At its top lie two constants: a unit matrix, and the point (0, 0, 0, 1).
extern uint8_t *paxSpadAddr;
constexpr int kSpadUnitMatrix = 0x3FB0, kSpadOrigin = 0x3FF0;

void paxInit();      // once per program, after CmnInitProcMan
void paxMainInit();  // after the program's own drawing set-up, before the first frame
void paxMainBegin(); // Empties the display lists for a new frame.
void paxMainDraw();  // Sends all that was queued as one chain, and waits for the frame's vertical blank.
void paxRelease();
