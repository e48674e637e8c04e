#include "prg/gm/flow/gmanager.h"
#include "console/clock.h"
#include "console/graph.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_pad.h"
#include "prg/gm/flow/gmdraw.h"
#include "prg/gm/flow/gmevent.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/flow/gmsave.h"
#include "prg/gm/flow/gmscene.h"
#include "prg/gm/flow/gmsetup.h"
#include "prg/gm/hud/gtk.h"
#include "prg/gm/stages/voices.h"
#include "prg/gm/unit/unit.h"
#include <cstdlib>

GM_STEP GmStep;
GM_RTC GmRtc;

namespace {

struct GAME_MANAGER {
    END_CODE end_code;
    uint8_t job;       // How far the step is. Each step names its own jobs, from 0.
    uint32_t time_cnt; // Frames left of a fade.
    int ev_no;         // The row of the scene that is loaded or played.
};

constexpr int kFadeFrames = 8;
constexpr uint32_t kAgain = 0x2; // in CMN_GLOBAL_DATA::flg: a stage begins again after it was lost

void go_to(GAME_MANAGER *gm, GM_STEP step, uint32_t phase) {
    GmStep = step;
    GmStageFlg = (GmStageFlg & ~STG_ANY_PHASE) | phase;
    GmModeFrameCnt = 0;
    gm->job = 0;
}

void close_with(GAME_MANAGER *gm, GM_RTC rtc) {
    GmRtc = rtc;
    go_to(gm, GM_CLOSE, GmStageFlg & (STG_RESULT | STG_GAME_OVER));
}

GM_RTC back_to_menus() {
    return GmStage->is_extra() ? RTC_EXTRA_BRIEFING : RTC_TITLE;
}

bool disc_idle() {
    return !(CmnCdFlg & kCdBusy);
}

void begin_fade_out(GAME_MANAGER *gm) {
    GmCoverScreen(kFadeFrames);
    gm->time_cnt = kFadeFrames + 1;
}

bool faded_out(GAME_MANAGER *gm) {
    return gm->time_cnt == 0 || --gm->time_cnt == 0;
}

// After the battle, until the screen stops all streams.
void play_quiet_music(voices::Music piece) {
    if (!CmnSaveData->system.bgm_off)
        CikSDStream_start(piece.stream, 1);
}

void be_still() {
    paxPadActDualShock(0, 0, 0, 0);
    CikSE_alloff();
}

// The extra mode lets a second pass before each film, unless the player has skipped the one before.
void play_movies(const std::vector<uint32_t> &files) {
    constexpr int kPause = 60; // vertical blanks
    bool skipped = false;
    for (const uint32_t file : files) {
        for (int i = 0; i < kPause && GmStage->is_extra() && !skipped; i++)
            sceGsSyncV(0);
        MOVIE_PARAM film;
        front_film(&film, file);
        sceGsSyncPath(0, 0);
        const int buttons = mooPlayMovie(&film);
        CmnSetVSyncCntCallback();
        skipped = buttons != -1 && buttons & PAD_START;
    }
    if (!files.empty()) {
        GmResetDrawEnv();
        GmHideWorld();
    }
}

void stepBeginning(GAME_MANAGER *gm) {
    std::srand(CmnGlobalData->random_seed);
    paxPadSetMode(0, PAD_ANALOGUE, 0);
    CikSetTimeCounter(&CmnVSyncCnt);
    gm->ev_no = GmMission->flow.start_scene;
    const bool again = CmnGlobalData->flg & kAgain;
    CmnGlobalData->flg &= ~kAgain;
    const bool shown = initDataLoad(GmFindScene(gm->ev_no), again);
    entryInitSysProc(kStageProcesses);
    initUser();
    if (shown)
        return go_to(gm, GM_START_EVENT, STG_START_SCENE);
    if (GmFindScene(gm->ev_no)) // What it would have left behind: the radar knows the haze at once.
        GmPaxResetQorel();
    GmStageFlg |= STG_SCENE_PLAYED << gm->ev_no;
    go_to(gm, GM_START_TO_GAME, STG_SCENE_TO_BATTLE);
}

// Plays the scene of row `ev_no`, whose loading has begun, from a black screen to a black screen. True when
// it is over, or if there is none.
bool play_scene(GAME_MANAGER *gm) {
    enum { LOAD, WAIT_FOR_STREAM, PLAY, FADE };
    const SCENE *const scene = GmFindScene(gm->ev_no);
    if (!scene)
        return true;
    switch (gm->job) {
    case LOAD:
        if (GmEndChkEventDataLoad() == 0) {
            GmStartEventStream();
            gm->job = WAIT_FOR_STREAM;
        }
        break;
    case WAIT_FOR_STREAM:
        if (GmRunChkEventStream() == 0) {
            GmResetDrawEnv();
            resetSection();
            enterScene();
            CikNatureBGM_stop(); // It has been heard since the loading screen.
            GmStartEvent();
            GmUncoverScreen(kFadeFrames);
            gm->job = PLAY;
        }
        break;
    case PLAY:
        if (CmnEvDmyCheckPatternEnd() || GmSkipPressed()) {
            begin_fade_out(gm);
            GmStopEventStream(); // Nobody speaks on over what comes next.
            gm->job = FADE;
        }
        break;
    case FADE:
        if (!faded_out(gm))
            break;
        resetSection(); // first, since effects may hang on the scene's models
        GmStopEvent();
        CikSE_alloff();
        GmResetDrawEnv();
        leaveScene();
        return true;
    }
    return false;
}

void play_scene_then(GAME_MANAGER *gm, GM_STEP step, uint32_t phase) {
    if (!play_scene(gm))
        return;
    GmStageFlg |= STG_SCENE_PLAYED << gm->ev_no;
    go_to(gm, step, phase);
}

void stepStartEvent(GAME_MANAGER *gm) {
    play_scene_then(gm, GM_START_TO_GAME, STG_SCENE_TO_BATTLE);
}

void stepMiddleEvent(GAME_MANAGER *gm) {
    play_scene_then(gm, GM_MIDDLE_TO_GAME, STG_SCENE_TO_BATTLE);
}

void stepClearEvent(GAME_MANAGER *gm) {
    play_scene_then(gm, GM_RESULT, STG_RESULT);
}

void stepEventToGame(GAME_MANAGER *gm) {
    GmLog(GmStep == GM_START_TO_GAME ? "battle begins" : "battle goes on");
    if (GmStep == GM_MIDDLE_TO_GAME) { // The mission may still put him somewhere else.
        _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
        const SCENE::PLACE subject = GmFindScene(gm->ev_no)->subject;
        GmWzFaceBattle(player, {subject.x, 0, subject.z, float(subject.x != 0)});
    }
    front_sound(CmnSaveData->system);
    CikNatureBGM_stop(); // A stage without a first scene comes from the loading screen.
    GmUncoverScreen(kFadeFrames);
    go_to(gm, GM_GAME, STG_BATTLE);
}

// An end code for which the stage has no scene is dropped. The extra stages have none at all, and are won
// without one.
END_CODE judgeGameEnd() {
    constexpr uint32_t kSoftReset = PAD_L1 | PAD_L2 | PAD_R1 | PAD_R2 | PAD_SELECT | PAD_START;
    if ((paxPad[0].data & kSoftReset) == kSoftReset)
        return END_SOFT_RESET;
    const int code = GetGmEventStatus();
    const bool known = code == END_WON || code == END_LOST || (code != END_NONE && GmFindScene(code + 1));
    return known ? END_CODE(code) : END_NONE;
}

void end_pause() {
    if (!(CmnSysFlg & kSysPaused))
        return;
    TkPauseOff();
    CikReleaseSoundPause();
    CmnSysFlg &= ~kSysPaused;
}

// In the first half second, START was meant for the scene before.
void ctrlPause() {
    constexpr int kFirstFrames = kFramesPerSecond / 2;
    if (!(paxPad[0].trig & PAD_START) || GmModeFrameCnt < kFirstFrames)
        return;
    if (CmnSysFlg & kSysPaused) {
        end_pause();
    } else if (!(GmCtrlWzWork[0]->status & kWzDead)) {
        TkPauseOn();
        CikSoundPause();
        CmnSysFlg |= kSysPaused;
    }
}

void stepGame(GAME_MANAGER *gm) {
    gm->end_code = judgeGameEnd();
    if (gm->end_code == END_NONE) {
        ctrlPause();
        if (!(CmnSysFlg & kSysPaused) && GmBattleTimeCnt != UINT32_MAX)
            GmBattleTimeCnt++;
        return;
    }
    const uint32_t seconds = GmBattleTimeCnt / kFramesPerSecond;
    GmLog("end code %d at %02u:%02u", gm->end_code, seconds / 60, seconds % 60);
    end_pause();
    gm->ev_no = gm->end_code + 1;
    if (gm->end_code == END_WON ||
        gm->end_code == END_WON_OTHERWISE) // The last fall is still to be seen and heard.
        return go_to(gm, GM_GAME_TO_CLEAR, STG_BATTLE_TO_CLEAR);
    be_still();
    if (gm->end_code == END_LOST)
        return go_to(gm, GM_GAME_OVER, STG_GAME_OVER);
    CikSE_volume(0);
    if (gm->end_code == END_SOFT_RESET)
        close_with(gm, back_to_menus());
    else
        go_to(gm, GM_GAME_TO_MIDDLE, STG_BATTLE_TO_MIDDLE);
}

// The player sees what he has won by: the last fall runs on until that machine has burst. Behind the smoke
// nothing is left of it to look at.
bool last_fall_runs() {
    constexpr uint32_t kMost = 130; // frames
    const bool falls = std::ranges::any_of(GmCtrlWzWork, [](const _CTRL_WZ *wz) {
        return wz && wz->status & kWzDead && !(wz->status & kWzStopped) && !(wz->flag & kWzWreckStays);
    });
    return falls && GmModeFrameCnt < kMost;
}

// No scene cuts the player off in the middle of a blow, but neither does it wait for a whole chain of them.
bool blow_runs() {
    constexpr uint32_t kMost = 45; // frames
    return GmCtrlWzWork[kPlayerSlot]->status & kWzStriking && GmModeFrameCnt < kMost;
}

// The scene is loaded while the battle still shows its end. It fades when the last files come in, so that the
// screen is black only for a moment.
void stepGameToEvent(GAME_MANAGER *gm) {
    enum { BEGIN, LOAD, FADE };
    CmnFrameListLoad();
    if (gm->job == BEGIN) {
        CikSDStream_allend(0); // A wingman's line would keep the disc busy.
        if (const SCENE *const scene = GmFindScene(gm->ev_no))
            GmStartEventDataLoad(*scene);
        gm->job = LOAD;
    } else if (gm->job == LOAD) {
        if (!GmNearlyLoaded() || (GmStep == GM_GAME_TO_CLEAR ? last_fall_runs() : blow_runs()))
            return;
        begin_fade_out(gm);
        gm->job = FADE;
    } else if (!faded_out(gm)) {
        if (GmStep == GM_GAME_TO_CLEAR) // What is still heard fades with the picture.
            front_sound(CmnSaveData->system, float(gm->time_cnt) / kFadeFrames);
    } else {
        be_still();
        CikSE_volume(0);
        if (GmStep == GM_GAME_TO_CLEAR)
            go_to(gm, GM_CLEAR_EVENT, STG_CLEAR_SCENE);
        else
            go_to(gm, GM_MIDDLE_EVENT, STG_MIDDLE_SCENE);
    }
}

void stepGameOver(GAME_MANAGER *gm) {
    enum { ASK, WAIT_FOR_ANSWER, RETRY, GIVE_UP };
    switch (gm->job) {
    case ASK:
        TkFinalOn();
        play_quiet_music(voices::kNightWatch);
        gm->job = WAIT_FOR_ANSWER;
        break;
    case WAIT_FOR_ANSWER:
        if (const int answer = TkReturnDecision(); answer == FINAL_CONTINUE || answer == FINAL_GAME_OVER) {
            GmCoverScreen(0);
            CikAllSoundStop();
            gm->job = answer == FINAL_CONTINUE ? RETRY : GIVE_UP;
        }
        break;
    case RETRY:
        CmnGlobalData->flg |= kAgain;
        close_with(gm, RTC_RETRY);
        break;
    case GIVE_UP:
        if (!disc_idle())
            break;
        setSaveAndGlobalData_AfterGameOver();
        play_movies(GmGameOverMovies());
        close_with(gm, back_to_menus());
        break;
    }
}

void stepResult(GAME_MANAGER *gm) {
    enum { OPEN, SHOW, MERGE, SAVE, FILMS, ASK };
    static std::vector<uint32_t> films;
    switch (gm->job) {
    case OPEN:
        GmHideWorld();
        GmUncoverScreen(0);
        CikSE_alloff();
        front_sound(CmnSaveData->system);
        if (CmnGlobalData->flg & GLB_SHAM) {
            gm->job = MERGE;
            break;
        }
        TkResultOn();
        play_quiet_music(voices::kAfterTheStorm);
        GmLog("rank %u", GmResultData.record.veltrix_sense_rank);
        gm->job = SHOW;
        break;
    case SHOW:
        if (TkResultState() == NOT_RESULT)
            gm->job = MERGE;
        break;
    case MERGE:
        if (disc_idle()) {
            const CMN_SAVE_DATA old_savedata = *CmnSaveData;
            setSaveAndGlobalData_AfterStageClear();
            films = GmClearMovies(old_savedata);
            TkSaveOn();
            gm->job = SAVE;
        }
        break;
    case SAVE:
        if (TkSaveState() == NOT_RESULT)
            gm->job = FILMS;
        break;
    case FILMS: // after the save, since many switch off during the last one
        if (!disc_idle())
            break;
        play_movies(films);
        if (CmnGlobalData->flg & GLB_STORY && !GmStage->flow.ending) {
            TkHereafterOn();
            play_quiet_music(voices::kAfterTheStorm);
            gm->job = ASK;
        } else {
            close_with(gm, back_to_menus());
        }
        break;
    case ASK:
        if (const int answer = TkHereafterState(); answer == GO_TO_NEXTSTAGE || answer == BACK_TO_TITLE)
            close_with(gm, answer == GO_TO_NEXTSTAGE ? RTC_NEXT_STAGE : RTC_TITLE);
        break;
    }
}

void stepClose(GAME_MANAGER *gm) {
    enum { CLOSE_GAME, WAIT_FOR_DISC };
    if (gm->job == CLOSE_GAME) {
        GmCoverScreen(0);
        CikAllSoundStop();
        closeUser();
        gm->job = WAIT_FOR_DISC;
    } else if (disc_idle()) {
        cutSysProc(kStageProcesses);
        CmnGlobalData->random_seed = uint32_t(std::rand());
        CmnDelCurProc(1);
    }
}

void GmGameManager() {
    // By GM_STEP.
    constexpr void (*kSteps[])(GAME_MANAGER *) = {
        stepBeginning,   stepStartEvent,  stepEventToGame, stepGame,     stepGameToEvent, stepMiddleEvent,
        stepEventToGame, stepGameToEvent, stepClearEvent,  stepGameOver, stepResult,      stepClose,
    };
    static_assert(std::size(kSteps) == GM_CLOSE + 1);
    GmModeFrameCnt++;
    kSteps[GmStep](static_cast<GAME_MANAGER *>(CmnCurProc->wk_adr));
}

void GmInitGameManager() {
    constexpr uint32_t kLayer = 5, kId = kProcAlsoPaused | 0x01010000;
    CmnAddProc(kLayer, kId, "GmGameManager", GmGameManager, sizeof(GAME_MANAGER));
    GmStep = GM_BEGINNING;
}

} // namespace

const char *GmNextProgram() {
    static constexpr const char *story_next_elf_table[kLastStoryStage] = {
        "cdrom0:\\ELF\\PLANS2.ELF;1", "cdrom0:\\ELF\\PLANS3.ELF;1", "cdrom0:\\ELF\\PLANS4.ELF;1",
        "cdrom0:\\ELF\\PLANS5.ELF;1", "cdrom0:\\ELF\\PLANS6.ELF;1", "cdrom0:\\ELF\\PLANS7.ELF;1",
        "cdrom0:\\ELF\\PLANS8.ELF;1", "cdrom0:\\ELF\\PLANS9.ELF;1", "cdrom0:\\ELF\\OPENER.ELF;1",
    };
    static constexpr const char *story_current_elf_table[kStageCount] = {
        "cdrom0:\\ELF\\CAMPN1.ELF;1", "cdrom0:\\ELF\\CAMPN2.ELF;1", "cdrom0:\\ELF\\CAMPN3.ELF;1",
        "cdrom0:\\ELF\\CAMPN4.ELF;1", "cdrom0:\\ELF\\CAMPN5.ELF;1", "cdrom0:\\ELF\\CAMPN6.ELF;1",
        "cdrom0:\\ELF\\CAMPN7.ELF;1", "cdrom0:\\ELF\\CAMPN8.ELF;1", "cdrom0:\\ELF\\CAMPN9.ELF;1",
        "cdrom0:\\ELF\\BONUS1.ELF;1", "cdrom0:\\ELF\\BONUS2.ELF;1", "cdrom0:\\ELF\\BONUS3.ELF;1",
    };
    switch (GmRtc) {
    case RTC_NEXT_STAGE:
        return story_next_elf_table[GmStage->number - 1];
    case RTC_RETRY:
        return story_current_elf_table[GmStage->number - 1];
    case RTC_EXTRA_BRIEFING:
        return "cdrom0:\\ELF\\BN_PLN.ELF;1";
    default:
        return "cdrom0:\\ELF\\OPENER.ELF;1";
    }
}

void GmPlayStage(const STAGE &stage) {
    front_start(stage.number + 1);
    GmChooseMission(stage, CmnGlobalData);
    GmInitGameManager();
    GmInitDraw();
    GmEntryTextureAreas();
    front_first_frame();
    while (CmnProcMan())
        ;
    paxRelease();
    CmnCloseFbMan();
    CmnExecElf(GmNextProgram());
}
