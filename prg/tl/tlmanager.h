// The title program's manager process: it sets the program up, runs its screens, and closes it.
#pragma once
#include <cstdint>

// What the player chose, and so which program comes next: 0 a new story, 1 its continuation, 2 to 10 a single
// stage, 11 extra mode.
extern int TlRtc;

extern uint16_t TlStep, TlModeFrameCnt;

void TlInitTitleManager();
void TlTitleManager();

// Sets the program's display mode, lights and window. It has to be called again after a film or a model was
// shown.
void TlInitDraw();
void TlResetDrawEnv();
