// The mission's interpreter. It makes the stage's machines at set-up, and walks the script of GmMission once
// in every frame of the battle, until the script hands an end code to the manager.
#pragma once
#include "prg/gm/stages/def/mission.h"

// Needs the field and the units' subsystem. Starts the AI, makes a machine in every slot of the mission, runs
// the script's first block, and gives the camera to the player.
void GmInitGameEvent();
void GmCloseGameEvent();

// The process (layer 15).
void GmGameEventMain();

// The end code that the script has set, or END_NONE. Reading clears it, and the script rests until then.
int GetGmEventStatus();
