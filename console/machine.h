// What the console's devices share: the clock, the turn of the game's threads, and the way to stop.
// Programs don't include this; they call the headers named after the devices.
//
// Threads of the game take strict turns: one runs, and it gives its turn up only inside a wait. Devices
// (a chain being drawn, a stream being read) have threads of their own and never take the turn.
#pragma once
#include <cstdint>

struct Panel;

namespace machine {

// The block shared with `play`; in a program started without it, a block of the program's own whose clock
// ticks whenever nothing else can happen.
Panel &panel();

// Vertical blanks since power-on.
uint32_t tick();

// Give up the game's turn until `ready(what)` is true. It is asked again after every signal() and every
// vertical blank, always with the turn held, so it may look at whatever the game's threads change. Interrupt
// handlers run in here: the vertical blank's, once for every blank that has passed, and those raised below.
void wait(bool (*ready)(void *what), void *what);
template <class F> void wait(F ready) {
    wait([](void *f) { return bool((*static_cast<F *>(f))()); }, &ready);
}

// A device has changed something that a wait may be looking at. From any thread.
void signal();

// Run `handler(argument)` as an interrupt, in the next wait of a game thread. From any thread.
void interrupt(void (*handler)(void *argument), void *argument);

// Work that must be over before the next vertical blank of a clock that doesn't run in real time. Every
// busy() has its idle(); from any thread.
void busy();
void idle();

// Called once for every vertical blank, before any interrupt handler, in the order of registration.
void at_tick(void (*device)(uint32_t tick));

// End the program with one line that says what is wrong, and a status that `play` reports.
[[noreturn]] void stop(const char *format, ...) __attribute__((format(printf, 1, 2)));

} // namespace machine
