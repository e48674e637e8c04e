// What a stage leaves in the save: records, progress, ranks, licences, and what the gallery shows. All of it
// works on CmnSaveData, by GmStage, GmMission, GmResultData and the mode in CmnGlobalData.
#pragma once
#include "prg/cmn/csave.h"
#include <vector>

void setSaveAndGlobalData_AfterStageClear();
void setSaveAndGlobalData_AfterGameOver(); // when the player gives up

// The files of the films that follow a clear, in their order. `old_save` is the save from before the merge.
std::vector<uint32_t> GmClearMovies(const CMN_SAVE_DATA &old_save);
// And those that follow giving up.
std::vector<uint32_t> GmGameOverMovies();
