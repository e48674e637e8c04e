#include "console/timer.h"
#include "console/machine.h"

static uint32_t start;

void timer_reset() {
    start = machine::tick();
}

uint32_t timer_lines() {
    return (machine::tick() - start + 1) * 525 / 2 - 1;
}
