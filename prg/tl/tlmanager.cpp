#include "prg/tl/tlmanager.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include <cstdlib>

int TlRtc;
uint16_t TlStep, TlModeFrameCnt;

struct TITLE_MANAGER {
    uint8_t end_code;
    uint8_t job; // how far the step is
    uint16_t time_cnt;
};
enum { BEGINNING, TITLE, CLOSE };

static void stepBeginning(TITLE_MANAGER *manager) {
    std::srand(CmnGlobalData->random_seed);
    paxPadSetMode(0, PAD_ANALOGUE, 0);
    entryInitSysProc();
    tikTitleInit();
    TlStep = TITLE;
    manager->job = 0;
    TlModeFrameCnt = 0;
}

static void stepTitle(TITLE_MANAGER *manager) {
    TlModeFrameCnt++;
    switch (manager->job) {
    case 0:
        TlResetDrawEnv();
        manager->job = 1;
        break;
    case 1:
        tikTitleStart();
        manager->job = 2;
        break;
    case 2:
        if (!tikTitleCheck())
            manager->job = 3;
        break;
    case 3:
        TlStep = CLOSE;
        manager->job = 0;
        break;
    }
}

static void stepClose(TITLE_MANAGER *) {
    CmnSysFlg &= ~kSysPaused;
    tikTitleClose();
    cutSysProc();
    CmnGlobalData->random_seed = static_cast<uint32_t>(std::rand());
    CmnDelCurProc(1);
}

static void (*const stepFuncTbl[])(TITLE_MANAGER *) = {stepBeginning, stepTitle, stepClose};

void TlInitTitleManager() {
    CmnAddProc(0, 0x11000000, "TlTitleManager", TlTitleManager, sizeof(TITLE_MANAGER));
    TlStep = BEGINNING;
}

void TlTitleManager() {
    stepFuncTbl[TlStep](static_cast<TITLE_MANAGER *>(CmnCurProc->wk_adr));
}

void TlInitDraw() {
    front_display();
}

void TlResetDrawEnv() {
    TlInitDraw();
}
