// The briefing's manager process: the stage's film, the briefing's film, the menu, and the close.
#pragma once
#include <cstdint>

enum { BF_BEGINNING, BF_STAGE_MOVIE, BF_DEMO, BF_MENU, BF_CLOSE };
extern uint16_t BfStep;
extern uint16_t BfModeFrameCnt; // frames since the beginning
extern uint16_t BfRtc;          // 1 once the player has decided to go; there is no other way out
extern uint32_t BfPlayerWzId;   // for the stage

void BfInitBriefingManager();
void BfBriefingManager();

// Sets the display mode, the lights and the two windows. It has to be called again after a film.
void BfInitDraw();
void BfResetDrawEnv();
