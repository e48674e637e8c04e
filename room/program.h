// The running program, seen from outside: its process stays the same through every change of program.
#pragma once
#include "console/panel.h"
#include <string>

// Start `name` from the panel's folder, and watch for its end on a thread: then the panel's `wanted` is
// kGone.
void start_program(Panel *panel, int panel_descriptor, const std::string &name);

// Once the program has ended, this returns the status for `play` to exit with. If something killed it, one
// line says what.
int program_status(const Panel &panel);

void kill_program();
