// What the shared block holds when the game is switched on.
#pragma once
#include "prg/cmn/csave.h"

void setDefaultSaveData(CMN_SAVE_DATA *sdp);
void setDefaultGlobalData(CMN_GLOBAL_DATA *gdp);

void CmnSetDefaultSaveData();
void CmnSetDefaultGlobalData();
