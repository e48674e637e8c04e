/*
 * Runs the extra mode's briefing through the shared front_manager, with kMenus as its functions
 * and XbStep as its progress. The other globals carry the player's choice to main, which reads
 * them after the last frame.
 */
#include "prg/xb/xbmanager.h"
#include "prg/cmn/cprocman.h"
#include "prg/xb/xik_main.h"

int XbRtc;
uint32_t XbFlg, XbExWzNo, XbPlayerWzId;
uint16_t XbStep, XbModeFrameCnt;

static const FRONT_MENUS kMenus = {
    .reset_draw = XbResetDrawEnv,
    .init = xikExtraInit,
    .start = xikExtraStart,
    .close = xikExtraClose,
    .check = xikExtraCheck,
};

void XbInitExtraBriefingManager() {
    CmnAddProc(0, kFrontManagerId, "XbExtraBriefingManager", XbExtraBriefingManager,
               sizeof(XBRIEFING_MANAGER));
    XbStep = FRONT_BEGINNING;
}

void XbExtraBriefingManager() {
    front_manager(kMenus, &XbStep, &XbModeFrameCnt);
}

void XbInitDraw() {
    front_display();
}

void XbResetDrawEnv() {
    XbInitDraw();
}
