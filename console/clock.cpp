#include "console/clock.h"
#include "console/machine.h"

static VSyncHandler vsync_handler;
static int field; // It began with the blank whose handler runs.
static uint32_t timer_start;

int sceGsSyncV(int) {
    // A blank that came while the game was at work is over; its handler runs before the first question.
    bool asked = false;
    uint32_t start = 0;
    machine::wait([&] {
        if (!asked)
            start = machine::tick();
        asked = true;
        return machine::tick() != start;
    });
    return machine::tick() & 1;
}

VSyncHandler sceGsSyncVCallback(VSyncHandler handler) {
    static bool raised;
    if (!raised)
        machine::at_tick([](uint32_t tick) {
            machine::interrupt(
                [](void *odd) {
                    field = odd != nullptr;
                    vsync_handler ? vsync_handler() : 0;
                },
                reinterpret_cast<void *>(uintptr_t{tick & 1}));
        });
    raised = true;
    const VSyncHandler old = vsync_handler;
    vsync_handler = handler;
    return old;
}

int gs_field() {
    return field;
}

// A frame of two fields has 525 lines.
uint32_t hsync_count() {
    return (machine::tick() - timer_start + 1) * 525 / 2;
}
void restart_hsync() {
    timer_start = machine::tick();
}
void wait_hsync(uint32_t count) {
    machine::wait([=] { return hsync_count() >= count; });
}
