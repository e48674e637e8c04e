// The display's process. It runs after the machines, so it shows the frame's own values.
#include "prg/gm/hud/gtk_ind_core.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_radio.h"

_TK_INDICATOR Indi;

constexpr uint32_t kLayer = 30, kId = 0x05070000;

static void TkInitIndicatorCore() {
    TkSaveVkVitality();
    TkInitTimer(&Indi.timer);
    TkInitWeapon(&Indi.weapon);
    TkInitRadar(&Indi.radar);
    TkInitDirection(&Indi.direction);
    TkInitLife(&Indi.life);
    TkInitComrade(&Indi.comrade);
    TkInitEnemyinfo(&Indi.enemyinfo);
    TkInitCommunication(&Indi.communication);
    TkInitWeaponForWZ(&Indi.weapon);
    TkInitResult(&Indi.result);
}

static void TkUpdateIndicator() {
    if (!(GmStageFlg & STG_BATTLE))
        return;
    TkUpdateTimer(&Indi.timer);
    TkUpdateWeapon(&Indi.weapon);
    TkUpdateRadar(&Indi.radar);
    TkUpdateDirection(&Indi.direction);
    TkUpdateLife(&Indi.life);
    TkUpdateComrade(&Indi.comrade);
    TkUpdateEnemyinfo(&Indi.enemyinfo);
    TkUpdateCommunication(&Indi.communication);
}

// Later elements lie over earlier ones.
static void TkAddIndicator() {
    if (!(GmStageFlg & STG_BATTLE) || !(InfoIndicator.flag & kInfoAlive))
        return;
    TkAddComrade(&Indi.comrade);
    TkAddWeapon(&Indi.weapon);
    TkAddDirection(&Indi.direction);
    TkAddRadar(&Indi.radar);
    TkAddTimer(&Indi.timer);
    TkAddLife(&Indi.life);
    TkAddEnemyinfo(&Indi.enemyinfo);
    TkAddCommunication(&Indi.communication);
}

static void TkDrawIndicator() {
    // The continue screen's models are drawn in this window too.
    Indi.cam_no = paxWinGetCamera(paxWinGetPointer(kWorldWindow));
    paxWinCamera(paxWinGetPointer(kHudWindow), Indi.cam_no);

    TkUpdateIndicator();
    if (Indi.result.state != NOT_RESULT)
        TkUpdateResult(&Indi.result);

    if (Pause.map_shown)
        return;
    paxPriPlane(kHudPlane);
    if (Indi.result.state != NOT_RESULT)
        TkAddResult(&Indi.result);
    else
        TkAddIndicator();
}

static void TkIndicatorMain() {
    if (Indi.step == TK_STEP_RUN)
        return TkDrawIndicator();
    TkInitIndicatorCore();
    Indi.step = TK_STEP_RUN;
}

static void TkReleaseAll() {
    TkReleaseRadar(&Indi.radar);
    TkReleaseEnemyinfo(&Indi.enemyinfo);
    TkReleaseCommunication(&Indi.communication);
    TkReleaseResult(&Indi.result);
    TkReleasePrimSystem();
}

void GmTkInitIndicator() {
    Indi = {};
    TkResetRadio();
    CmnAddProc(kLayer, kId, "TkIndicatorMain", TkIndicatorMain, 0);
}

void GmTkCloseIndicator() {
    TkReleaseAll();
    CmnDelProc(1, kLayer, kId);
}
