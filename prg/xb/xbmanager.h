// The manager process of the extra mode's briefing: it sets the program up, runs its screens, and closes it.
#pragma once
#include "prg/cmn/cfront.h"
#include <cstdint>

// What the player chose. XbRtc says which program comes next: 0 the title, 1 to 6 the three stages, each for
// QUIR and then for VORX, 7 and 8 QUIR's duels.
extern int XbRtc;
extern uint32_t XbFlg;                  // the weather's flag, 0 until a unit has been chosen
extern uint32_t XbExWzNo, XbPlayerWzId; // the unit's number, and its id with its paint

enum { WEATHER_CLEAR, WEATHER_HAZY, WEATHER_EVENING, kWeathers };
constexpr uint32_t weather_flag(int weather) { // of GLB_WEATHER
    return 0x1000u << weather;
}

using XBRIEFING_MANAGER = FRONT_MANAGER;
extern uint16_t XbStep, XbModeFrameCnt;

void XbInitExtraBriefingManager();
void XbExtraBriefingManager();

// Sets the program's display mode, lights and window.
void XbInitDraw();
void XbResetDrawEnv();
