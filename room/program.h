// The running program, seen from outside: its process stays the same through every change of program.
#pragma once
#include "console/panel.h"
#include <string>

// Start `name` from the panel's folder, and watch for its end on a thread: then the panel's `wanted` is
// kGone.
void start_program(Panel *panel, int panel_descriptor, const std::string &name);

// Once it has ended: 0 or `play`'s own status. What killed it is told in one line.
int program_status(const Panel &panel);

void kill_program();
