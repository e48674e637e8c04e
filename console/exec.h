// The change of program.
#pragma once

// Start the program with this path on the disc in place of the running one. What lies in GS memory stays; all
// else is gone. A program that isn't there is named in one line; then the program that the boot program
// starts begins again, or, without a player at the machine, the run ends.
[[noreturn]] void LoadExecPS2(const char *path);
