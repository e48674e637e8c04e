// What the console's devices share: the clock, the turn of the game's threads, and the way to stop.
// Programs need only trace() and stop() of this; else they call the headers named after the devices.
//
// Threads of the game take strict turns: one runs, and it gives its turn up only inside a wait. Devices
// (a chain being drawn, a stream being read) have threads of their own and never take the turn.
//
// Without `play`'s real time the clock is virtual: a vertical blank comes as soon as nothing else can happen.
// Then a run is the same every time, since whatever devices do in the background shows only at fixed points:
// when no thread of the game can go on, the devices finish their work, then interrupt handlers run, then the
// blank comes. A device keeps that promise when the answers it gives without waiting are those of the last
// blank.
#pragma once
#include <cstdint>

struct Panel;

namespace machine {

// This is the block shared with `play`. A program started without it has one of its own, with a virtual
// clock.
Panel &panel();

// This counts vertical blanks since power-on, as far as the game has seen them: it moves on only inside a
// wait.
uint32_t tick();

// Give up the game's turn until `ready(what)` is true. It is asked again after every signal(), interrupt
// handler and vertical blank, always with the turn held, so it may look at whatever the game's threads
// change; it may run on another thread of the game. Interrupt handlers run in here: the vertical blank's,
// once for every blank that has passed, and those raised below.
void wait(bool (*ready)(void *what), void *what);
template <class F> void wait(F ready) {
    wait([](void *f) { return bool((*static_cast<F *>(f))()); }, &ready);
}

// Let every other thread that can go on take its turn first.
void yield();

// A device has changed something that a wait may be looking at. Any thread may call this.
void signal();

// Run `handler(argument)` as an interrupt, in the next wait of a game thread. Any thread may call this.
// Handlers can't wait.
void interrupt(void (*handler)(void *argument), void *argument);

// These bracket work that must be over before the next vertical blank of a virtual clock; it can't depend on
// what the game does meanwhile. Every busy() has its idle(), which is a signal() as well. Any thread may call
// them.
void busy();
void idle();

// The device is called once for every vertical blank, before any interrupt handler, in the order of
// registration. In real time it runs on the clock's own thread, on time, while the game goes on.
void at_tick(void (*device)(uint32_t tick));

// A thread of the game first runs in some later wait of the others, on a stack below 4 GB.
struct Thread;
Thread *start(const char *name, void (*entry)(void *argument), void *argument);
// Take a thread out of the game, wherever it waits, or clear up after one that has returned.
void end(Thread *thread);

// Write a line to the developer's console, which `play --log` shows.
void trace(const char *line);

// End the program with one line that says what is wrong, and a status that `play` reports.
[[noreturn]] void stop(const char *format, ...) __attribute__((format(printf, 1, 2)));

} // namespace machine
