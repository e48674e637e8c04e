// An arena on a stage's field with the display, its screens and the sound.
#pragma once
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "tests/gm/arena.h"

class Display : public Arena {
public:
    // Slots 1, 2, 4 and 5.
    static inline const std::vector<int> kSquad = {kWzTAVC1,   kWzJOWB1, kWzBUQB1,
                                                   kNoMachine, kWzYW2A1, kWzYW2B1};

    // The player stands at (x, z) and faces north. `flg` is the mode of the game.
    Display(const STAGE &stage, float x, float z, const std::vector<int> &types = kSquad,
            uint32_t flg = GLB_STORY)
        : Arena(types, stage), player(place(kPlayerSlot, x, z)) {
        CmnGlobalData->flg = flg;
        GmResultData = {};
        GmEventWait = false;
        CikSetTimeCounter(&CmnVSyncCnt);
        CmnAddProc(kSoundLayer, kProcAlsoPaused, "CikSoundMain", CikSoundMain, 0);
        GmTkInitIndicator();
        GmTkInitPause();
        GmTkInitFinalDecision();
        GmPaxInitProcess();
        ish_hooks.area_changed = TkRenewalLine;
        run(2);
    }
    ~Display() {
        pause(false);
        GmTkCloseFinalDecision();
        GmTkClosePause();
        GmTkCloseIndicator();
        GmPaxCloseProcess();
        CmnDelProc(0, kSoundLayer, kProcAlsoPaused);
    }

    // As the game manager does it.
    static void pause(bool on) {
        on ? TkPauseOn() : TkPauseOff();
        CmnSysFlg = on ? CmnSysFlg | kSysPaused : CmnSysFlg & ~kSysPaused;
    }

    // Answers the card dialog's question with no. False if the save step doesn't end.
    bool decline_to_save() {
        run(10); // Until the question stands.
        const auto say_no = [this] {
            tap(PAD_RIGHT);
            tap(PAD_CIRCLE);
        };
        return until(
                   100, [] { return TkSaveState() == NOT_RESULT; }, say_no) > 0;
    }

    _CTRL_WZ &player;

private:
    static constexpr uint32_t kSoundLayer = 38;
};
