// The top menu. Story mode and the gallery open a choice within it; other rows lead to screens of their own.
// Whoever chooses a game here ends the program: TlRtc says what comes next.
#include "prg/tl/tik_topmenu.h"
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_tree.h"
#include "prg/tl/tlmanager.h"
#include <cstdio>
#include <initializer_list>

// BEGIN, GROUND, ROWS and CHOOSE follow one another, a frame or more each. STORY and GALLERY
// return to CHOOSE on their own, and everything that ends the menu's turn passes through FADE and
// LEAVE.
enum {
    BEGIN = 0,
    GROUND = 11,
    ROWS = 12,
    CHOOSE = 19,
    STORY = 20,
    TO_STAGES = 21,
    GALLERY = 22,
    TO_CHILD = 23,
    IDLE = 24,
    FROM_STAGES = 25,
    FADE = 28, // the one way out: see leave()
    LEAVE = 29,
    END = kTopMenuEnd,
};

// The row's child, or what it does instead.
enum { OPENS_STORY = -1, OPENS_STAGES = -2, OPENS_GALLERY = -3 };
// Numbers that tik_topMenu returns to open a child, except kTactics, which TO_CHILD turns into the
// start of a game.
constexpr int kTactics = 2, kRecords = 3, kOptions = 7;
// Indexed by row, so the order must match the rows on screen. Negative entries are handled in
// decide(); the others go into selectChildNumber as they are.
constexpr int kActions[kMenuRowCount] = {OPENS_STORY, OPENS_STAGES,  kTactics,
                                         kRecords,    OPENS_GALLERY, kOptions};

// Both the look of a row and the refusal in decide() rest on this test, so they can't disagree. A
// locked row can still be selected and shows its own words.
static bool is_locked(int row) {
    const STORY_GAME_DATA &story = CmnSaveData->story;
    return (row == 1 && story.clear_stage < 0) || (row == 2 && !(story.flg & STORY_COMPLETED));
}
static const MENU_ROW &look_of(int row) {
    return is_locked(row) ? kLockedRow[row] : kMenuRow[row];
}

// Callers may pass names that have no sprite at the moment, such as "no_story" when the second
// story choice is open.
static void release(std::initializer_list<const char *> names) {
    for (const char *name : names)
        tik_releaseSprite3D(name);
}

// Numbers the sprites in the order they are made: the rest of the ground, then the rows. The name
// buffer has room for "menu", three digits and the closing zero.
static void show_rows() {
    int number = 0;
    const auto show = [&](int texture) {
        char name[8];
        std::snprintf(name, sizeof name, "menu%02d", number++);
        tik_setTextureSprite3D(name, texture);
    };
    // The first two pieces are already up as "m00" and "m01", from the step GROUND.
    for (int i = kMenuGround.first + 2; i <= kMenuGround.last; i++)
        show(i);
    // Goes through the rows twice: the first piece of every row's name, then the last piece of
    // every row's name.
    for (const auto half : {&Pieces::first, &Pieces::last})
        for (int row = 0; row < kMenuRowCount; row++)
            show(look_of(row).name.*half);
}

// Shows the selected row.
static void tik_topMenu_tip01(IK_TitleSEQUENCE_tag *seq) {
    // The names are used again for each selection, so the old sprites go first. "mes_win" is
    // shared with the story and gallery choices, which is why coming back from them needs no extra
    // clearing for it.
    release({"select", "selectB", "slct_e", "slctB_e", "mes_win"});
    const MENU_ROW &row = look_of(seq->selectChildNumber);
    tik_setFadingSprite3D("select", row.bar.first, 0, 0x80, 20);
    tik_setFadingSprite3D("selectB", row.bar.last, 0, 0x80, 20);
    for (int i = 0; i < 2; i++) {
        IK_Sprite3D_tag *spr =
            tik_setFadingSprite3D(i ? "slctB_e" : "slct_e", row.point.first + i, 0, 0x80, 0);
        if (!spr)
            continue;
        spr->func = tik_func_BtnSelectGT4;
        spr->iw_b = 10;
        spr->iw_c = -10;
        spr->tc1.a = 0;
    }
    tik_setTextureSprite3D("mes_win", row.words);
}

// Fade out and return `result`; when the menu goes on, it does so at `step`, with `row` selected.
static void leave(IK_TitleSEQUENCE_tag *seq, int result, uint32_t step, int row) {
    // Until LEAVE has run, these fields change their meaning: selectChildNumber holds the result,
    // localTime a step instead of a time, and selectLocalNumber the row. For the films, leave(seq,
    // 4, BEGIN, 4) makes the menu return 4 and later start at BEGIN with the gallery's row
    // selected.
    seq->selectChildNumber = result;
    seq->localTime = step;
    seq->selectLocalNumber = row;
    seq->localStep = FADE;
}
// The menu never hands control on after this: it fades out, then rests in END and keeps returning
// SEQ_STAY.
static void start_game(IK_TitleSEQUENCE_tag *seq, int code) {
    TlRtc = code;
    leave(seq, SEQ_STAY, END, 0);
}

// Tells whether nobody has touched the pad for a minute and the music has just ended. It starts again in the
// next frame.
static bool idle(IK_TitleSEQUENCE_tag *seq, uint32_t now) {
    // The subtraction is unsigned, so it stays right when the frame counter wraps round.
    if (CikSDStream_check(-1) || now - seq->startTime < 3600)
        return false;
    seq->localStep = IDLE;
    return true;
}

// ---- the choices within the menu; selectChildNumber is the button ----

static bool can_continue() {
    return CmnSaveData->story.current_stage > 0;
}

static void show_story_bar() {
    tik_setTextureSprite3D("sto2", kStoryBar.first);
    tik_setTextureSprite3D("sto2B", kStoryBar.last);
    if (can_continue())
        return;
    // The bar's end has no words on it. It hides the choice that there isn't.
    const IK_TextureINFO_tag &choice = ikstTexInfo[size_t(kStoryChoice[1].first)];
    // Keeps the cover's own y, height and func, and takes x and z from the hidden choice. The
    // width is twice that of the choice's first piece, to reach over both pieces.
    if (IK_Sprite3D_tag *cover = tik_setTextureSprite3D("no_story", kStoryBar.last))
        tik_setInfoSprite3D(cover, choice.x, cover->y, choice.z, 2 * choice.w, cover->h, cover->func);
}

static void show_story_choice(int button) {
    release({"slc_st", "slcB_st", "mes_win"});
    tik_setTextureSprite3D("slc_st", kStoryChoice[button].first);
    tik_setTextureSprite3D("slcB_st", kStoryChoice[button].last);
    tik_setTextureSprite3D("mes_win", kStoryWords + button);
}

static void choose_story(IK_TitleSEQUENCE_tag *seq, uint32_t now) {
    const _paxPAD &pad = paxPad[0];
    int &button = seq->selectChildNumber;
    const int before = button;
    if (pad.trig & PAD_LEFT) {
        tik_sound(button ? SE_CURSOR : SE_REFUSED);
        button = 0;
    }
    if (pad.trig & PAD_RIGHT) {
        // The same test that put up the cover, so the button can't move under it.
        const bool can = button == 0 && can_continue();
        tik_sound(can ? SE_CURSOR : SE_REFUSED);
        button = can ? 1 : button;
    }
    // With left and right pressed together on button 1, it goes to 0 and back to 1, and nothing is
    // redrawn.
    if (button != before)
        show_story_choice(button);
    // Kept because the cross branch sets selectChildNumber, and so button, back to 0. With cross
    // and circle together on button 1, the game still starts with code 1.
    const int chosen = button;
    if (pad.rep & PAD_CROSS) {
        seq->startTime = seq->localTime = now;
        tik_sound(SE_BACK);
        release({"sto2", "sto2B", "no_story", "slc_st", "slcB_st"});
        // From a button back to a row: story mode is row 0. tik_topMenu_tip01 reads it, so it must
        // be set first.
        seq->selectChildNumber = 0;
        tik_topMenu_tip01(seq);
        seq->localStep = CHOOSE;
    }
    if (pad.rep & PAD_CIRCLE) { // also when both are pressed
        seq->startTime = now;
        tik_sound(SE_DECIDE);
        CikSDStream_allend(0);
        start_game(seq, chosen);
    }
}

static void show_gallery_choice(int button) {
    release({"slc_g", "slcB_g", "mes_win"});
    const Pieces &word = kGalleryChoice[button];
    tik_setTextureSprite3D("slc_g", word.first);
    // A word of a single piece has the same first and last. The second sprite of the word before
    // it was released above, so none is left over.
    if (word.last != word.first)
        tik_setTextureSprite3D("slcB_g", word.last);
    tik_setTextureSprite3D("mes_win", kGalleryWords + button);
}

static void choose_gallery(IK_TitleSEQUENCE_tag *seq, uint32_t now) {
    const _paxPAD &pad = paxPad[0];
    int &button = seq->selectChildNumber;
    if (pad.rep & (PAD_LEFT | PAD_RIGHT)) {
        seq->startTime = now;
        // The button stays within 0 to 2 and stops silently at either end, without wrapping round.
        if (pad.rep & PAD_LEFT && button > 0) {
            button--;
            tik_sound(SE_CURSOR);
        }
        if (pad.rep & PAD_RIGHT && button < 2) {
            button++;
            tik_sound(SE_CURSOR);
        }
        show_gallery_choice(button);
    } else if (pad.trig & PAD_CROSS) {
        seq->startTime = seq->localTime = now;
        tik_sound(SE_BACK);
        release({"gal2", "gal2B", "slc_g", "slcB_g", "mes_win"});
        // The gallery's row in kActions.
        seq->selectChildNumber = 4;
        tik_topMenu_tip01(seq);
        seq->localStep = CHOOSE;
    } else if (pad.trig & PAD_CIRCLE) {
        static const int kViewers[] = {5, 4, 6}; // models, films, music
        seq->startTime = now;
        tik_sound(SE_DECIDE);
        leave(seq, kViewers[button], BEGIN, 4);
    }
}

// ---- the menu itself ----

static void decide(IK_TitleSEQUENCE_tag *seq, uint32_t now) {
    if (is_locked(seq->selectChildNumber)) {
        tik_sound(SE_REFUSED);
        return;
    }
    seq->startTime = seq->localTime = now;
    // Read before the cases below use selectChildNumber for a button or a child.
    const int action = kActions[seq->selectChildNumber];
    if (action < 0)
        release({"slct_e", "slctB_e", "mes_win"});
    switch (action) {
    case OPENS_STORY:
        tik_sound(SE_OPEN);
        show_story_bar();
        seq->selectChildNumber = 0;
        show_story_choice(0);
        seq->localStep = STORY;
        break;
    case OPENS_STAGES:
        tik_sound(SE_DECIDE);
        seq->localStep = TO_STAGES;
        break;
    case OPENS_GALLERY:
        tik_sound(SE_OPEN);
        tik_setTextureSprite3D("gal2", kGalleryBar.first);
        tik_setTextureSprite3D("gal2B", kGalleryBar.last);
        seq->selectChildNumber = 0;
        show_gallery_choice(0);
        seq->localStep = GALLERY;
        break;
    default:
        tik_sound(SE_DECIDE);
        seq->selectChildNumber = action;
        seq->localStep = TO_CHILD;
    }
}

static void choose(IK_TitleSEQUENCE_tag *seq, uint32_t now) {
    const _paxPAD &pad = paxPad[0];
    // Up wins when both directions are held.
    const int move = pad.rep & PAD_UP ? -1 : pad.rep & PAD_DOWN ? 1 : 0;
    if (move) {
        seq->startTime = now;
        int row = seq->selectChildNumber + move;
        // Holding down on the last row stops there, as a repeat isn't in trig; pressing down anew
        // goes to row 0.
        if (row < 0 || row >= kMenuRowCount) { // Only a fresh press wraps round.
            if (!(pad.trig & (move < 0 ? PAD_UP : PAD_DOWN)))
                return;
            row = row < 0 ? kMenuRowCount - 1 : 0;
        }
        seq->selectChildNumber = row;
        tik_sound(SE_CURSOR);
        tik_topMenu_tip01(seq);
    } else if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        CikSDStream_allend(0);
        leave(seq, SEQ_BACK, BEGIN, 0);
    } else if (pad.trig & PAD_CIRCLE) {
        decide(seq, now);
    }
}

int tik_topMenu(IK_TitleSEQUENCE_tag *seq) {
    const uint32_t now = tik_getSystemTime();
    switch (seq->localStep) {
    case BEGIN:
        tik_FbLoadXts(0, FILE_SA_TOP01_XTS);
        tik_FbLoadXts(1, FILE_SA_TOP02_XTS);
        tik_fadeIn(10);
        seq->startTime = now;
        seq->localStep = GROUND;
        break;
    case GROUND:
        tik_setTextureSprite3D("m00", kMenuGround.first);
        tik_setTextureSprite3D("m01", kMenuGround.first + 1);
        seq->localStep = ROWS;
        break;
    case ROWS:
        show_rows();
        // BEGIN sets no row, so the selection is the one that leave() or FROM_STAGES left in
        // selectChildNumber.
        tik_topMenu_tip01(seq);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
    case STORY:
    case GALLERY:
        // Asked before tik_menuMusic, which would otherwise start the music again and hide that it
        // had ended.
        if (idle(seq, now))
            break;
        tik_menuMusic();
        (seq->localStep == CHOOSE  ? choose
         : seq->localStep == STORY ? choose_story
                                   : choose_gallery)(seq, now);
        break;
    case TO_STAGES:
        // Returns 1 to open the stage screen, and comes back at FROM_STAGES instead of BEGIN to
        // read the choice.
        leave(seq, 1, FROM_STAGES, 1);
        break;
    case TO_CHILD:
        if (seq->selectChildNumber == kTactics) {
            CikSDStream_allend(0);
            start_game(seq, 11);
        } else {
            // Only records and options get here, as children 3 and 7; their rows are 3 and 5.
            leave(seq, seq->selectChildNumber, BEGIN, seq->selectChildNumber == kRecords ? 3 : 5);
        }
        break;
    case IDLE:
        leave(seq, SEQ_BACK, BEGIN, 0);
        break;
    case FROM_STAGES: // which has left its choice here
        // With -1 no stage was chosen, and the menu is built again on its row. Other values become
        // the code in TlRtc.
        if (seq->selectChildNumber == -1) {
            seq->selectChildNumber = seq->selectLocalNumber = 1;
            seq->localStep = BEGIN;
        } else {
            start_game(seq, seq->selectChildNumber);
        }
        break;
    case FADE:
        tik_fadeOut(5);
        seq->localStep = LEAVE;
        // The fade is asked for once; LEAVE then waits for its end, frame by frame.
        [[fallthrough]];
    case LEAVE: {
        if (tik_isFadingOut())
            break;
        tik_allReleaseSprite3D();
        // Taken out before the next line puts the row in its place.
        const int result = seq->selectChildNumber;
        seq->selectChildNumber = seq->selectLocalNumber;
        seq->localStep = int(seq->localTime);
        return result;
    }
    case END:
        break;
    }
    return SEQ_STAY;
}

// These two screens are empty, since the top menu does their work itself.
int tik_T_storyMode(IK_TitleSEQUENCE_tag *) {
    return SEQ_STAY;
}
int tik_T_tacticsBattle(IK_TitleSEQUENCE_tag *) {
    return SEQ_STAY;
}
