/*
 * Takes the player through the briefing in small steps: BfStep picks a function from stepFuncTbl,
 * and the work area's job number picks the part of that step to run. The steps lead from the
 * choice of mission through the stage film and the briefing film to the menu, which goes either
 * back to the briefing film or on to the close. The menu runs as a process of its own, added
 * before the films, then switched on and polled from here.
 */
#include "prg/bf/bfmanager.h"
#include "console/clock.h"
#include "console/graph.h"
#include "prg/bf/bfbuild.h"
#include "prg/bf/btk_briefing.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_pad.h"
#include <cstdlib>

uint16_t BfStep, BfModeFrameCnt, BfRtc;
uint32_t BfPlayerWzId;

using BRIEFING_MANAGER = FRONT_MANAGER;

// Job numbers start at 0 in each step, so job has to be cleared along with the change, or the new
// step would begin in its middle.
static void go_to(BRIEFING_MANAGER *bm, uint16_t step) {
    BfStep = step;
    bm->job = 0;
}

static bool disc_idle() {
    return !(CmnCdFlg & kCdBusy);
}

// The story gives the other mission to those who have fought well. Once it has been cleared, a single stage
// is the one or the other by chance.
static bool other_mission() {
    const STORY_GAME_DATA &story = CmnSaveData->story;
    if (CmnGlobalData->flg & GLB_STORY)
        return story.wz_destroy_total_for_qh >= kManyDestroyed;
    return story.flg & STORY_ALTERNATIVE_CLEARED && std::rand() % 2;
}

static void stepBeginning(BRIEFING_MANAGER *bm) {
    front_begin();
    // Cleared first, so that an earlier choice can't carry over; a stage whose other_stage_movie
    // is 0 keeps it clear.
    CmnGlobalData->flg &= ~GLB_ALTERNATIVE;
    if (BfBuild->other_stage_movie && other_mission())
        CmnGlobalData->flg |= GLB_ALTERNATIVE;
    BfTkInitBriefing();
    go_to(bm, BF_STAGE_MOVIE);
    BfModeFrameCnt = 0;
}

static void setupStageMovie(MOVIE_PARAM *request) {
    const bool other = CmnGlobalData->flg & GLB_ALTERNATIVE;
    front_film(request, other ? BfBuild->other_stage_movie : BfBuild->stage_movie);
}

static void setupBriefingMovie(MOVIE_PARAM *request) {
    front_film(request, BfBuild->briefing_movie);
}

// Plays a film. Returns true when the player has skipped it.
static bool play_movie(void (*setup)(MOVIE_PARAM *)) {
    MOVIE_PARAM request;
    setup(&request);
    sceGsSyncPath(0, 0);
    const int buttons = mooPlayMovie(&request);
    CmnSetVSyncCntCallback();
    // -1 has every bit set and would pass the PAD_START test, so it is ruled out first.
    return buttons != -1 && buttons & PAD_START;
}

static void stepStageMovie(BRIEFING_MANAGER *bm) {
    enum { RESET, PLAY, LEAVE };
    constexpr int kPause = 60; // vertical blanks between the two films
    BfModeFrameCnt++;
    switch (bm->job) {
    case RESET:
        BfResetDrawEnv();
        bm->job = PLAY;
        break;
    case PLAY:
        // A skipped film goes on without the pause. The wait runs inside this one call, so
        // BfModeFrameCnt doesn't count its 60 blanks.
        if (!play_movie(setupStageMovie))
            for (int i = 0; i < kPause; i++)
                sceGsSyncV(0);
        bm->job = LEAVE;
        break;
    case LEAVE:
        go_to(bm, BF_DEMO);
        break;
    }
}

static void stepDemo(BRIEFING_MANAGER *bm) {
    enum { RESET, WAIT_FOR_DISC, PLAY, LEAVE };
    BfModeFrameCnt++;
    switch (bm->job) {
    case RESET:
        BfResetDrawEnv();
        bm->job = WAIT_FOR_DISC;
        break;
    case WAIT_FOR_DISC:
        if (disc_idle()) // The menu's music has to let go of the disc first.
            bm->job = PLAY;
        break;
    case PLAY:
        play_movie(setupBriefingMovie);
        bm->job = LEAVE;
        break;
    case LEAVE:
        go_to(bm, BF_MENU);
        break;
    }
}

static void stepMenu(BRIEFING_MANAGER *bm) {
    enum { OPEN, RUN, WAIT_FOR_DISC };
    BfModeFrameCnt++;
    switch (bm->job) {
    case OPEN:
        BfResetDrawEnv();
        TkBriefingMenuOn();
        bm->job = RUN;
        break;
    case RUN:
        // The report is kept in a local because reading it also resets it: a second call would
        // return BRF_IDLE.
        if (const int report = TkBriefingMenuState(); report == BRF_REPLAY) {
            go_to(bm, BF_DEMO);
        } else if (report == BRF_CONFIRMED) {
            BfRtc = 1;
            bm->job = WAIT_FOR_DISC;
        }
        break;
    case WAIT_FOR_DISC:
        if (disc_idle())
            go_to(bm, BF_CLOSE);
        break;
    }
}

static void stepClose(BRIEFING_MANAGER *) {
    front_close(BfTkCloseBriefing);
}

// BfStep is the index, so the order has to be that of the BF_ constants.
static void (*const stepFuncTbl[])(BRIEFING_MANAGER *) = {stepBeginning, stepStageMovie, stepDemo, stepMenu,
                                                          stepClose};

void BfInitBriefingManager() {
    CmnAddProc(0, kFrontManagerId, "BfBriefingManager", BfBriefingManager, sizeof(BRIEFING_MANAGER));
    // job needs no value yet: stepBeginning doesn't read it and ends in go_to, which clears it.
    BfStep = BF_BEGINNING;
}

void BfBriefingManager() {
    stepFuncTbl[BfStep](static_cast<BRIEFING_MANAGER *>(CmnCurProc->wk_adr));
}

void BfInitDraw() {
    front_display();

    _paxCrtWIN *const win = paxWinGetPointer(kBrfNearWindow);
    win->flg = kWinOn | kWinNoClear;
    paxWinBackColor(win, 0, 0, 0);
    paxWinPrio(win, 3);
    paxWinOtBit(win, 10);
    paxWinAlpha(win, 1, kUsualBlend);
    paxWinA(win, 0x80, 0x80, 0x80, 0x80);
    paxWinTexSampling(win, 1);
}

void BfResetDrawEnv() {
    BfInitDraw();
}
