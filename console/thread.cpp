#include "console/thread.h"
#include "console/clock.h"
#include "console/machine.h"

Thread *StartThread(const char *name, void (*entry)(void *), void *argument) {
    return machine::start(name, entry, argument);
}

void TerminateThread(Thread *thread) {
    machine::end(thread);
}

void RotateThreadReadyQueue(int) {
    constexpr int kRounds = 100;
    static uint32_t field;
    static int rounds;
    if (field != machine::tick()) {
        field = machine::tick();
        rounds = 0;
    }
    if (++rounds < kRounds)
        machine::yield();
    else
        sceGsSyncV(0);
}
