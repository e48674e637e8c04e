/*
 * Runs the title program through the shared front_manager. kMenus gives it the functions to call,
 * and TlStep and TlModeFrameCnt, passed by address, hold its progress; adding the process sets the
 * step to FRONT_BEGINNING.
 */
#include "prg/tl/tlmanager.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cprocman.h"
#include "prg/tl/tik_main.h"

int TlRtc;
uint16_t TlStep, TlModeFrameCnt;

static const FRONT_MENUS kMenus = {
    .reset_draw = TlResetDrawEnv,
    .init = tikTitleInit,
    .start = tikTitleStart,
    .close = tikTitleClose,
    .check = tikTitleCheck,
};

void TlInitTitleManager() {
    CmnAddProc(0, kFrontManagerId, "TlTitleManager", TlTitleManager, sizeof(FRONT_MANAGER));
    TlStep = FRONT_BEGINNING;
}

void TlTitleManager() {
    front_manager(kMenus, &TlStep, &TlModeFrameCnt);
}

void TlInitDraw() {
    front_display();
}

void TlResetDrawEnv() {
    TlInitDraw();
}
