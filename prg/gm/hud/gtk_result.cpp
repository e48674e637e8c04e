// The steps of the result screen. Its pages are in gtk_pages.cpp.
#include "disc/files.h"
#include "prg/cmn/cik_mcard.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_pad.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "prg/gm/hud/gtk_score.h"

namespace {

constexpr int kPageFade = 60, kChoiceFade = 20;

int stage_index() {
    return GmStage->number - 1;
}

_paxCrtWIN *window() {
    return paxWinGetPointer(kHudWindow);
}

void fade_in(int frames) {
    paxWinAutoFadeIn(window(), kFadeColor, 0, frames);
}

void fade_out(int frames) {
    paxWinAutoFadeOut(window(), kFadeColor, 0, frames, 0, 0);
}

void end_fades() {
    paxWinAutoFadeInEnd(window());
    paxWinAutoFadeOutEnd(window());
}

void sound(_TK_RESULT *re, int number) {
    CikSE_on2(number, int(reinterpret_cast<uintptr_t>(re)), nullptr, nullptr);
}

// The pages
// ---------

void TkCallResultVoice() {
    const int rank = score[stage_index()].veltrix_sense;
    CikSDStream_start(GmMission->scoring.voices[size_t(rank - 1) / 3], 0);
}

void open_page(_TK_RESULT *re, _TK_RESULT_STATE opening) {
    re->state = opening;
    re->counter = kPageFade;
    fade_in(kPageFade);
}

void leave_pages(_TK_RESULT *re) {
    re->state = NOT_RESULT;
    end_fades();
    fade_out(0);
}

// One frame of a page's opening or closing, which circle cuts short. True when it is over.
bool faded(_TK_RESULT *re, bool hurried) {
    if (hurried)
        end_fades();
    return hurried || --re->counter == 0;
}

// Both pages go through the same three states.
void update_page(_TK_RESULT *re) {
    const bool last = re->state >= LAST_RES_OPENING;
    (last ? TkFlashRecordLast : TkFlashRecordCommon)(re);

    if (paxPad[0].trig & PAD_START) {
        sound(re, SE_BACK);
        CikSDStream_allend(0);
        return leave_pages(re);
    }
    const bool circle = paxPad[0].trig & PAD_CIRCLE;
    if (re->state == RESULT_OPENING || re->state == LAST_RES_OPENING) {
        if (!faded(re, circle))
            return;
        re->state = last ? LAST_RES_ON : RESULT_ON;
        if (!last)
            TkCallResultVoice();
    } else if (re->state == RESULT_ON || re->state == LAST_RES_ON) {
        if (!circle)
            return;
        sound(re, SE_DECIDE);
        CikSDStream_allend(0);
        re->state = last ? LAST_RES_CLOSING : RESULT_CLOSING;
        re->counter = kPageFade;
        fade_out(kPageFade);
    } else if (faded(re, circle)) {
        if (last || !TkEndsTheStory(stage_index()))
            return leave_pages(re);
        TkSetLastResult(re);
        open_page(re, LAST_RES_OPENING);
    }
}

// The save, and what comes next
// -----------------------------

void begin_save() {
    static LOAD_ITEM after_result_list[] = {
        {LOAD_RESET_FB, kLoadUnused, 0},
        {LOAD_SET_FB, kLoadUnused, 0},
        {LOAD_TEXTURES, FILE_AFTER_RS_XTS, 0},
        {LOAD_TEXTURES, FILE_SA_MC15_XTS, 0},
        {LOAD_END, kLoadUnused, 0},
    };
    CmnQuickListLoadB(after_result_list);
    fade_in(0);
    CikMCARD_open("result", kHudPlane);
    CmnSaveData->system.autosave_on ? CikMCARD_autosave() : CikMCARD_save();
}

void update_save(_TK_RESULT *re) {
    if (re->state == SAVE_STEP_01) {
        begin_save();
        re->state = SAVE_STEP_02;
    } else if (re->state == SAVE_STEP_03) {
        CikMCARD_close();
        re->state = NOT_RESULT;
    } else if (CikMCARD_check()) {
        re->state = SAVE_STEP_03;
    }
    CikMCARD_main();
}

// The cursor shades the one that isn't chosen.
void update_choice(_TK_RESULT *re) {
    if (paxPad[0].trig & (PAD_UP | PAD_DOWN)) {
        sound(re, SE_CURSOR);
        re->select_will = 1 - re->select_will;
    }
    const TK_RECT &other = tk::kChoices[1 - re->select_will].at;
    TkSetPosSizeG4(&re->cursor, other.x, other.y, other.w, other.h);
    if (paxPad[0].trig & PAD_CIRCLE) {
        sound(re, SE_DECIDE);
        re->state = WAIT_DECISION;
        fade_out(kChoiceFade);
    }
}

} // namespace

void TkInitResult(_TK_RESULT *re) {
    TkInitResultPages(re);
    for (int i = 0; i < 2; i++)
        TkInitPiece(&re->selector[i], tk::kChoices[i], kTkSolid);
    TkInitRect(&re->cursor, {}, TkAlpha(kTkBlack, 0x50));
}

void TkUpdateResult(_TK_RESULT *re) {
    if (re->state <= LAST_RES_CLOSING)
        update_page(re);
    else if (re->state <= SAVE_STEP_03)
        update_save(re);
    else if (re->state == HEREAFTER_SELECT)
        update_choice(re);
    else if (re->state != WAIT_DECISION)
        re->state = NOT_RESULT; // The game flow, which runs earlier in the frame, has seen the answer.
    else if (!paxWinGetAutoFadeOutStatus(window()))
        re->state = re->select_will ? BACK_TO_TITLE : GO_TO_NEXTSTAGE;
}

void TkAddResult(_TK_RESULT *re) {
    if (re->state <= RESULT_CLOSING) {
        TkAddResultForCommon(re, stage_index());
    } else if (re->state <= LAST_RES_CLOSING) {
        TkAddResultForLast(re);
    } else if (re->state == HEREAFTER_SELECT || re->state == WAIT_DECISION) {
        TkAddG4(&re->black_filter);
        TkAddSprites(re->selector);
        TkAddG4(&re->cursor);
    }
}

void TkReleaseResult(_TK_RESULT *re) {
    TkReleaseLines(&re->line);
}

void TkResultOn() {
    TkCalcResult(stage_index());
    TkSetStageResult(&Indi.result, stage_index());
    open_page(&Indi.result, RESULT_OPENING);
}

void TkSaveOn() {
    Indi.result.state = SAVE_STEP_01;
}

// The choices' pictures have come with the save step.
void TkHereafterOn() {
    for (int i = 0; i < 2; i++)
        TkSetTexGT4(&Indi.result.selector[i], tk::kChoices[i].sheet->key);
    Indi.result.state = HEREAFTER_SELECT;
}

int TkResultState() {
    return Indi.result.state;
}

int TkSaveState() {
    return Indi.result.state;
}

int TkHereafterState() {
    return Indi.result.state;
}
