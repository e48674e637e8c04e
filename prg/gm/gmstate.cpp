#include "prg/gm/gmstate.h"
#include "console/machine.h"
#include "prg/cmn/ccdload.h"
#include "prg/gm/gmstage.h"
#include <cstdarg>
#include <cstdio>

const STAGE *GmStage;
const MISSION *GmMission;

uint32_t GmStageFlg;
uint32_t GmBattleTimeCnt;
uint16_t GmModeFrameCnt;
bool GmEventWait;
GM_RESULT_DATA GmResultData;
VECTOR Cmn_Cam_Pos;
VECTOR Cmn_Cam_Ang;
int GmWeather;
LOAD_ITEM *GmLoadList_StageMain;

void *GmListFile(const LOAD_ITEM *list, uint32_t file_no) {
    const uintptr_t address = list ? CmnGetListLoadDataAddr(list, file_no) : kNotLoaded;
    if (address == kNotLoaded || address == 0)
        machine::stop("%s is needed, but hasn't been loaded", CmnGetCdlFile(file_no)->name);
    return reinterpret_cast<void *>(address);
}

void *GmStageFile(uint32_t file_no) {
    return GmListFile(GmLoadList_StageMain, file_no);
}

void GmLog(const char *format, ...) {
    char line[256];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(line, sizeof line, format, arguments);
    va_end(arguments);
    machine::trace(line);
}
