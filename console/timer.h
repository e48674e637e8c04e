// The timer that counts horizontal blanks: what frame pacing goes by.
#pragma once
#include <cstdint>

void timer_reset();

// Lines since the reset. The clock knows only fields, of 262.5 lines: the count is that of the field's last
// line, so that a wait for a line ends when its field begins.
uint32_t timer_lines();
