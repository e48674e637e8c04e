// Threads for programs. Threads take strict turns and switch only inside calls into the
// console.
#pragma once

namespace machine {
struct Thread;
}
using Thread = machine::Thread;

// The new thread first runs when the caller waits for something.
Thread *StartThread(const char *name, void (*entry)(void *argument), void *argument);
// End it wherever it waits, and free it. One that has returned has to be freed in this way as well.
void TerminateThread(Thread *thread);

// Give the other threads that can go on their turns first. A thread that calls this again and again until
// another has got on with its work doesn't keep time from passing: after some rounds it waits for the next
// vertical blank.
void RotateThreadReadyQueue(int priority);
