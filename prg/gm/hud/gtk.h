// The display and the screens of a stage, as the game flow drives them.
//
//     gtk_ind_core   the display's process, which also runs the result screen
//     gtk_gauges     life, boost, clock, compass      gtk_weapon    the weapon panel
//     gtk_radar      radar and altimeter              gtk_qorel     the interference that jams it
//     gtk_enemyinfo  sights, lock and banners         gtk_comrade   the wingmen's and the carrier's bars
//     gtk_radio      who says what, and when          gtk_faces     the speakers' windows
//     gtk_pause      the pause and its camera         gtk_fullmap   the map that it shows
//     gtk_final      continue and game over           gtk_result    result pages, save, next stage
//     gtk_score      points, rank and records         gtk_layout.h  where pictures lie, shared with the disc
//
// Everything is drawn in window 1, in pixels from the middle of the screen. The stage's main load list must
// hold IND_ST.XTS, the stage's COMnn.XTS and, after these, CNTNO00.PX3 to GAMEOVER.PX3.
#pragma once
#include "prg/gm/hud_work.h"

// A stage's set-up calls these four in this order, after the machines have been created. Each screen builds
// itself in the first frame of its process.
void GmTkInitIndicator();
void GmTkInitPause();
void GmTkInitFinalDecision();
void GmPaxInitProcess();

// The stage's close calls these four in this order.
void GmTkCloseFinalDecision();
void GmTkClosePause();
void GmTkCloseIndicator();
void GmPaxCloseProcess();

// After a cut-scene the interference jumps to the strength of the player's new place.
void GmPaxResetQorel();

// The field calls this when its area has changed. It does nothing before the screens are built.
void TkRenewalLine();

// The pause. The caller pauses the processes and the sound.
void TkPauseOn();
void TkPauseOff();

// The continue screen. Only the last two states are answers, and each stands for one frame.
enum _TK_FINAL_STATE {
    FINAL_IDLE = -1,
    FINAL_DARKENING,
    FINAL_COUNTING,
    FINAL_RAN_OUT,
    FINAL_FADING,
    FINAL_CONTINUE,
    FINAL_GAME_OVER,
};
void TkFinalOn();
int TkReturnDecision();

// The end of a stage that is won has three steps. The caller hides the world, starts each step, and polls its
// state once a frame.
enum _TK_RESULT_STATE {
    NOT_RESULT,
    RESULT_OPENING,
    RESULT_ON,
    RESULT_CLOSING,
    LAST_RES_OPENING,
    LAST_RES_ON,
    LAST_RES_CLOSING,
    SAVE_STEP_01,
    SAVE_STEP_02,
    SAVE_STEP_03,
    HEREAFTER_SELECT,
    GO_TO_NEXTSTAGE,
    BACK_TO_TITLE,
    WAIT_DECISION,
};
// Scores the battle into GmResultData and shows the pages, until NOT_RESULT. It leaves window 1 faded out.
void TkResultOn();
int TkResultState();
// Saves the game, until NOT_RESULT. It first empties texture area 0 and loads its own pictures there, so
// nothing else of the stage can be drawn from then on.
void TkSaveOn();
int TkSaveState();
// Asks what comes next, with the pictures of the save step. GO_TO_NEXTSTAGE or BACK_TO_TITLE stands for one
// frame.
void TkHereafterOn();
int TkHereafterState();
