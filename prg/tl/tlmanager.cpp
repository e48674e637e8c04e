#include "prg/tl/tlmanager.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_main.h"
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

static const struct {
    uint32_t layer, id;
    const char *name;
    void (*func)();
} kSysProc[] = {
    {1, 0x13800000, "paxMainBegin", paxMainBegin},
    {1, 0x13820000, "paxPadRead", paxPadRead},
    {20, 0x03830000, "paxCamCalc", paxCamCalc},
    {39, 0x13810000, "paxMainDraw", paxMainDraw},
    {38, 0x17840000, "CikSoundMain", CikSoundMain},
    {39, 0x11850000, "CmnCheckSoundStream", CmnCheckSoundStream},
};

static void entryInitSysProc() {
    for (const auto &proc : kSysProc)
        CmnAddProc(proc.layer, proc.id, proc.name, proc.func, 0);
}

static void cutSysProc() {
    for (const auto &proc : kSysProc)
        CmnDelProc(0, proc.layer, proc.id);
}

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
    paxCrtDispMode(512, 448, 30, kFrameMode);
    paxLgtSetDirDLGT(pWinDLGT, 0, 0, 0, 1);
    paxLgtSetColDLGT(pWinDLGT, 0, 1, 1, 1);
    for (int i = 1; i <= 2; i++) {
        paxLgtSetDirDLGT(pWinDLGT, i, 0, 0, 0);
        paxLgtSetColDLGT(pWinDLGT, i, 0, 0, 0);
    }
    paxLgtSetColAMBI(pWinAMBI, 0, 0, 0, 0.05f);

    _paxCrtWIN *const win = paxWinGetPointer(0);
    win->flg = kWinOn;
    paxWinBackColor(win, 0, 0, 0);
    paxWinPrio(win, 1);
    paxWinOtBit(win, 10);
    paxWinAlpha(win, 1, 0x44);
    paxWinA(win, 0x80, 0x80, 0x80, 0x80);
    paxWinClearDLight(win);
    for (int i = 0; i <= 2; i++)
        paxWinAddDLight(win, i);
    paxWinDLightAmbient(win, 0);
    paxWinTexSampling(win, 1);
}

void TlResetDrawEnv() {
    TlInitDraw();
}
