// The vertical blank, 60 times a second, and timer 0, which counts horizontal blanks.
#pragma once
#include <cstdint>

// Wait for the next vertical blank. The result is 1 when an odd field begins with it, and 0 for an even one.
// The argument is always 0.
int sceGsSyncV(int mode);

// Call `handler`, unless it is null, at every vertical blank from now on. The one before it is returned. It
// runs inside the game's waits, once for each blank that has passed.
using VSyncHandler = int (*)();
VSyncHandler sceGsSyncVCallback(VSyncHandler handler);
// This tells such a handler which field began with its blank: 1 is an odd one.
int gs_field();

// Timer 0 stands on the last line of the running field: wait_hsync() returns as soon as the field that
// holds the line has begun. Counted any other way, a frame that has to wait for line 500 would miss the
// second vertical blank, and 30 pictures a second would become 20.
uint32_t hsync_count();
void restart_hsync();
void wait_hsync(uint32_t count);
