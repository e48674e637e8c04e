/*
 * Runs the briefing menu as a process that loads its textures, serves the open screen while it is
 * switched on, and releases its primitives once the player has confirmed. The manager and the
 * process talk through global_state: the manager sets BRF_RUNNING, and the process answers with
 * BRF_REPLAY or BRF_CONFIRMED halfway through the closing change. Within a frame the open screen
 * is updated first, then CIRCLE is acted on, then a running change advances, and last the screens
 * are drawn. While shutter_move is set, CIRCLE is ignored.
 */
#include "prg/bf/btk_briefing.h"
#include "prg/bf/bfmanager.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_pad.h"
#include <cstdlib>
#include <iterator>

constexpr uint32_t kLayer = 2, kId = 0x051E0000;
constexpr uint32_t kSprite = kPriDrawn | kPriBlend | kPriBothFaces | kPriNearest;
constexpr int kMusic = 84;
constexpr int kChangeFrames = 30, kHalfway = 15; // of a change of screen

static int global_state; // between the manager and the process: BRF_RUNNING, ...

// ---- the final decision ----

static void TkInitFinalDecision(_tag_TK_BRF_FD *fd, uint32_t flg) {
    // Alpha 0x40 over black; 0x80 is opaque on this hardware, so the covered answer keeps half its
    // brightness.
    constexpr uint32_t kHalfDark = 0x40000000;
    fd->final_sel = BRF_YES;
    brf_sprite(&fd->graf, flg, brf_decision::kDialog);
    brf_quad(&fd->no_sel, flg, brf_decision::kNo, kHalfDark);
}

// The answer is frozen during a change and once the player has confirmed.
static void TkUpdateFinalDecision(_tag_TK_BRF_FD *fd) {
    if (!brf_work()->shutter_move && brf_work()->next_call != BRF_CONFIRMED) {
        if (brf_pressed(PAD_LEFT | PAD_RIGHT)) {
            brf_sound(SE_CURSOR);
            fd->final_sel = fd->final_sel == BRF_YES ? BRF_NO : BRF_YES;
        } else if (brf_pressed(PAD_CROSS) && !brf_pressed(PAD_CIRCLE) && fd->final_sel == BRF_YES) {
            brf_sound(SE_BACK);
            fd->final_sel = BRF_NO;
        }
    }
    // The cover lies on the answer that is not chosen.
    brf_move(&fd->no_sel, fd->final_sel == BRF_YES ? brf_decision::kNo : brf_decision::kYes);
}

static void TkAddFinalDecision(_tag_TK_BRF_FD *fd) {
    brf_add(fd->no_sel, fd->graf);
}

// The set of weapons is the unit's variant.
static void TkSaveWzId(const _tag_TK_BRIEFING *brf) {
    // The set goes into bits 8 and up: base 0x20000 with set 2 gives 0x20200. Where the weapon
    // set-up is barred, set 0 leaves the base as it is.
    const uint32_t set = brf->sel_weapon;
    BfPlayerWzId = set < kBrfSets ? BfBuild->id_base + (set << 8) : 0xFFFFFFFF;
}

// ---- the main menu goes in one of three ways, and comes back the same way ----

static int fade_type;
static const int kFadeKinds[] = {kFadeBombOver, kFadeRasterOver, kFadeSmallOver};

// The casts rely on fade_type still naming the kind that this fade was started with, so it has to
// be chosen before the fade starts.
static void set_up_fade(_paxFadeCTRL *fade) {
    if (!fade)
        return;
    switch (kFadeKinds[fade_type]) {
    case kFadeBombOver: {
        auto *const bomb = reinterpret_cast<_paxFadeBOMB *>(fade);
        bomb->flg = 0x2; // the pieces don't turn
        bomb->divX = 80;
        bomb->divY = 60;
        bomb->zrate = 0.1f;
        break;
    }
    case kFadeRasterOver:
        reinterpret_cast<_paxFadeRASTER *>(fade)->flg = 0;
        break;
    case kFadeSmallOver:
        reinterpret_cast<_paxFadeSMALL *>(fade)->flg = 0x2; // with a trail
        break;
    }
}

static void TkBrfRandomFadeOut() {
    fade_type = std::rand() % std::ssize(kFadeKinds);
    set_up_fade(
        paxWinAutoFadeOut(paxWinGetPointer(kBrfNearWindow), kFadeKinds[fade_type], 0, kChangeFrames, 0, 0));
}

static void TkBrfRandomFadeIn() {
    // The fade in reuses the kind of the last fade out. The new seed, which depends on how long
    // the player took, only affects later choices.
    std::srand(BfModeFrameCnt);
    set_up_fade(paxWinAutoFadeIn(paxWinGetPointer(kBrfNearWindow), kFadeKinds[fade_type], 0, kChangeFrames));
}

// ---- changes of screen ----

static void start_change(_tag_TK_BRIEFING *brf, int screen, int report) {
    brf->state = screen;
    brf->next_call = report;
    brf->shutter_move = 1;
    brf->shut_counter = kChangeFrames + 1; // this frame counts, too
}

static void go_on_changing(_tag_TK_BRIEFING *brf) {
    const int left = --brf->shut_counter;
    // For a mere change of screen next_call is BRF_RUNNING, so this alters nothing; any other
    // report ends the menu here, before the count reaches 0.
    if (left == kHalfway)
        brf->call_state = brf->next_call;
    if (left == 0)
        brf->shutter_move = 0;
    if (brf->state == BRF_DECISION) { // the dialog darkens, and brightens again
        // Grey falls from 120 at 30 frames left to 8 at 16, stays at 8 at 15, then climbs to 0x80
        // at 0. The multiplication copies it into red, green and blue.
        const uint32_t grey = left > kHalfway ? 8 * (left - kHalfway) : 0x80 - 8 * left;
        TkSetColor1GT4(&brf->fd.graf, 0x80000000 | grey * 0x010101);
    }
}

static void update_screen(_tag_TK_BRIEFING *brf) {
    switch (brf->state) {
    case BRF_MAIN_MENU:
        return TkUpdateBrfMainMenu(&brf->mm);
    case BRF_POWER:
        return TkUpdateMilitaryPower(&brf->mp);
    case BRF_WEAPONS:
        return TkUpdateSetupWeapons(&brf->sw);
    case BRF_DECISION:
        return TkUpdateFinalDecision(&brf->fd);
    }
}

// This frame's update has already gone to the main menu, so the new screen gets one of its own
// before it is first drawn. The change is started ahead of it, so that it takes no input.
static void open_screen(_tag_TK_BRIEFING *brf, int screen) {
    start_change(brf, screen, BRF_RUNNING);
    update_screen(brf);
    brf->draw_state = 1 << screen;
    TkBrfRandomFadeOut();
}

// draw_state is left alone, so the old screen is still drawn underneath while the menu fades in.
static void back_to_menu(_tag_TK_BRIEFING *brf) {
    TkBrfRandomFadeIn();
    start_change(brf, BRF_MAIN_MENU, BRF_RUNNING);
}

static void leave_menu(_tag_TK_BRIEFING *brf, int report) {
    start_change(brf, brf->state, report);
    CikSDStream_end(kMusic, 1);
}

static void confirm_entry(_tag_TK_BRIEFING *brf) {
    // The entry numbers double as screen numbers, which is why the entry can be passed to
    // open_screen.
    const int entry = brf->mm.sel_num;
    if (entry == BRF_WEAPONS && !BfBuild->weapon_setup)
        return brf_sound(SE_BACK);
    brf_sound(SE_DECIDE);
    switch (entry) {
    case BRF_ORDERS:
        return leave_menu(brf, BRF_REPLAY);
    case BRF_POWER:
        brf->mp.sel_num = 0;
        brf->mp.flash_counter = 0;
        break;
    case BRF_WEAPONS:
        // The cursor returns to the set chosen before, whereas the force comparison starts again
        // at its first unit.
        brf->sw.sel_num = brf->sel_weapon;
        brf->sw.flash_counter = 0;
        break;
    case BRF_DECISION:
        brf->fd.final_sel = BRF_YES;
        break;
    }
    open_screen(brf, entry);
}

// Acts on a press of CIRCLE.
static void confirm(_tag_TK_BRIEFING *brf) {
    switch (brf->state) {
    case BRF_MAIN_MENU:
        confirm_entry(brf);
        break;
    case BRF_POWER:
        // On a unit CIRCLE does nothing; only the exit entry leaves.
        if (brf->mp.sel_num == brf->mp.sel_max) {
            brf_sound(SE_DECIDE);
            back_to_menu(brf);
        }
        break;
    case BRF_WEAPONS:
        brf_sound(SE_DECIDE);
        // CIRCLE on a set moves the cursor to the exit, and a second press there leaves.
        if (brf->sw.sel_num == kBrfWeaponsExit)
            back_to_menu(brf);
        else
            brf->sw.sel_num = kBrfWeaponsExit;
        break;
    case BRF_DECISION:
        brf_sound(SE_DECIDE);
        if (brf->fd.final_sel == BRF_YES) {
            leave_menu(brf, BRF_CONFIRMED);
            // The report is still 15 frames away, so the id is in place before the manager can see
            // BRF_CONFIRMED.
            TkSaveWzId(brf);
        } else {
            back_to_menu(brf);
        }
        break;
    }
}

static void TkUpdateBriefing(_tag_TK_BRIEFING *brf) {
    update_screen(brf);
    if (!brf->shutter_move && brf_pressed(PAD_CIRCLE))
        confirm(brf);
    if (brf->shutter_move)
        go_on_changing(brf);
}

// ---- the process ----

static void TkAddBriefingForMain(_tag_TK_BRIEFING *brf) {
    paxPriPlane(1 << kBrfMainWindow);
    // open_screen sets a single bit, so one screen at most is drawn under the menu.
    if (brf->draw_state & 1 << BRF_POWER)
        TkAddMilitaryPowerForMain(&brf->mp);
    if (brf->draw_state & 1 << BRF_WEAPONS)
        TkAddSetupWeaponsForMain(&brf->sw);
    if (brf->draw_state & 1 << BRF_DECISION)
        TkAddFinalDecision(&brf->fd);
}

static void TkAddBriefingForNear(_tag_TK_BRIEFING *brf) {
    paxPriPlane(1 << kBrfNearWindow);
    TkAddBrfMainMenuForNear(&brf->mm);
}

// Shows the main menu alone, as it was left.
static void reset_screens(_tag_TK_BRIEFING *brf) {
    brf->next_call = -1;
    brf->state = BRF_MAIN_MENU;
    brf->draw_state = 0;
    brf->shut_counter = 0;
    brf->shutter_move = 0;
}

static void TkInitBriefing(_tag_TK_BRIEFING *brf) {
    brf->call_state = BRF_RUNNING;
    brf->sel_weapon = BRF_RIFLE;
    reset_screens(brf);
    TkInitBrfMainMenu(&brf->mm, kSprite, 0);
    TkInitMilitaryPower(&brf->mp, kSprite);
    TkInitSetupWeapons(&brf->sw, kSprite);
    TkInitFinalDecision(&brf->fd, kSprite);
    paxPadSetRepeatButton(0, PAD_UP | PAD_RIGHT | PAD_DOWN | PAD_LEFT);
    paxPadSetRepeat(0, 15, 3);
}

static void TkInitBriefingForStages(_tag_TK_BRIEFING *brf) {
    TkInitMilitaryPowerForStages(&brf->mp, kSprite);
}

static void TkInitBriefingForWZ(_tag_TK_BRIEFING *brf) {
    TkInitMilitaryPowerForWZ(&brf->mp, kSprite);
}

static void TkReleaseBriefing() {
    TkReleasePrimSystem();
}

static void load_textures() {
    LOAD_ITEM TkBrfLoadList[] = {
        {LOAD_TEXTURES, FILE_BRF00_XTS, 0},
        {LOAD_TEXTURES, BfBuild->textures, 0},
        {LOAD_END, 0, 0},
    };
    CmnQuickListLoadB(TkBrfLoadList);
}

enum { STEP_LOAD, STEP_RUN, STEP_RELEASE, STEP_FINISHED };

static void TkBriefingMain() {
    _tag_TK_BRIEFING *const brf = brf_work();
    // Nothing sets step before this first reads it, so the process relies on its new work area
    // holding 0, which is STEP_LOAD.
    switch (brf->step) {
    case STEP_LOAD:
        load_textures();
        TkInitBriefing(brf);
        TkInitBriefingForStages(brf);
        TkInitBriefingForWZ(brf);
        brf->step = STEP_RUN;
        break;
    case STEP_RUN:
        brf->call_state = global_state;
        if (brf->call_state == BRF_RUNNING) {
            TkUpdateBriefing(brf);
            TkAddBriefingForMain(brf);
            TkAddBriefingForNear(brf);
        } else {
            reset_screens(brf);
        }
        // The release waits for the next call, as this frame's primitives have just been added.
        // After it, STEP_FINISHED has no case, and the process idles until it is deleted.
        if (brf->call_state == BRF_CONFIRMED)
            brf->step = STEP_RELEASE;
        global_state = brf->call_state;
        break;
    case STEP_RELEASE:
        TkReleaseBriefing();
        brf->step = STEP_FINISHED;
        break;
    }
}

void BfTkInitBriefing() {
    global_state = BRF_IDLE;
    CmnAddProc(kLayer, kId, "TkBriefingMain", TkBriefingMain, sizeof(_tag_TK_BRIEFING));
}

void BfTkCloseBriefing() {
    CmnDelProc(1, kLayer, kId);
}

void TkBriefingMenuOn() {
    global_state = BRF_RUNNING;
    CikSDStream_start(kMusic, 1);
}

int TkBriefingMenuState() {
    const int state = global_state;
    // BRF_RUNNING is left standing, because the process needs it to carry on.
    if (state != BRF_RUNNING)
        global_state = BRF_IDLE;
    return state;
}
