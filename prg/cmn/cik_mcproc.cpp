// The four dialogs, one step a frame. Saving and loading each have two forms: asked for by the player, and
// automatic, which asks only when something is wrong.
#include "prg/cmn/cik_mccore.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/csave.h"
#include <cstring>

// The values of IK_MCEnv_tag::procStep. A step whose name ends in SHOWN is the frame in which a message
// appears, before the card's work holds up the next frame.
enum {
    BEGIN,
    ASK,
    ASKED,
    CHECK,
    CHECKING,

    // What is found on the card, and what is asked and told about it, up to TOLD.
    FIND,
    NEED_ROOM,
    ASK_FORMAT,
    ASKED_FORMAT,
    ASK_REPLACE,
    ASKED_REPLACE,
    NO_SAVE,
    DAMAGED,
    NOT_LOADED,
    TOLD, // A message says why it can't be done.

    FORMAT_SHOWN,
    FORMAT,
    WORK,
    WORK_SHOWN,
    WORK_NOW,
    FAILED,
    RECHECK,
    RECHECK_SHOWN,
    RECHECKING,
    NO_CARD,
    NO_CARD_TOLD,
    GO_WITHOUT,
    GO_WITHOUT_ASKED,
    DONE,
    DONE_SOON,
    DONE_BY_ITSELF,
    END
};

static void sound(int number) {
    CikSE_on2(number, 0, nullptr, nullptr);
}

static bool opened_as(const IK_MCEnv_tag *env, const char *id) {
    return std::strcmp(env->id, id) == 0;
}

// ---- what is shown ----

static void open_sheet() {
    _ik_mcAllReleaseSprite3D();
    _ik_mcShow("bkwin1", MSG_SHEET);
}

static void say(MC_MESSAGE message) {
    _ik_mcReleaseWindow();
    _ik_mcShow("mswin1", message);
}

static void say_below(MC_MESSAGE message) {
    _ik_mcShow("mswin2", message);
}

enum { YES, NO };
static void offer(IK_MCEnv_tag *env, int chosen) {
    env->keySelect = chosen;
    _ik_mcSetTextureSprite3D("mswin2", chosen == YES ? MSG_CHOSEN_YES : MSG_PLAIN_YES);
    _ik_mcSetTextureSprite3D("mswin2B", chosen == YES ? MSG_PLAIN_NO : MSG_CHOSEN_NO);
}

static int answered(IK_MCEnv_tag *env) {
    return _ik_mcKeyYesNo(env, MSG_CHOSEN_YES, MSG_CHOSEN_NO, MSG_PLAIN_YES, MSG_PLAIN_NO);
}

// ---- the card ----

static int card_there() {
    int card_exist = 0, formatted = 0;
    mmrCardCheck(0, 0, &card_exist, &formatted);
    return card_exist;
}

// The live image stays as it is until the card's has been found whole and sound.
static int load_image() {
    static CMN_SAVE_DATA image;
    const int code = mmrLoadData(0, 0, &image, sizeof image);
    // A file that can't be read counts as damaged, or the dialog would try again and again.
    const bool unreadable = code == MMR_REFUSED || code == kMcFailed;
    if (unreadable || (code == 1 && !CmnCheckSaveData(&image)))
        return MMR_DAMAGED;
    if (code == 1)
        *CmnSaveData = *CmnCardData = image;
    return code;
}

static int save_image() {
    const int code = mmrSaveData(0, 0, &ikstIconSys, CmnSaveData, sizeof *CmnSaveData);
    if (code == 1)
        *CmnCardData = *CmnSaveData;
    return code;
}

// Tells whether the story on the card has come further: a new one has been begun, and not saved yet. One that
// has been played to its end is back at 0.
static bool takes_story_back() {
    const int stage = CmnSaveData->story.current_stage;
    return stage > 0 && stage < CmnCardData->story.current_stage;
}

// Tells whether the card has the save that this game has come from, or has written itself. To replace that
// one loses nothing, unless the player has kept its story from the new one. Any other may be a campaign that
// was never loaded: the card was put in late, or is another.
static bool has_own_save() {
    static CMN_SAVE_DATA image;
    return !(CmnCardData->padding == kKeptStory && takes_story_back()) &&
           mmrLoadData(0, 0, &image, sizeof image) == 1 &&
           std::memcmp(&image, CmnCardData, offsetof(CMN_SAVE_DATA, padding)) == 0;
}

// ---- steps that the dialogs share; each gives the next one ----

static int check(IK_MCEnv_tag *env) {
    _ik_mcCardCheckMessage();
    env->timeCount = 0;
    return CHECKING;
}

// Both dialogs first ask whether to do it at all, but for one that runs by itself.
static int begin(IK_MCEnv_tag *env, bool automatic, MC_MESSAGE question, int chosen) {
    switch (env->procStep) {
    case BEGIN:
        env->endStatus = 0;
        if (automatic) {
            open_sheet();
            return check(env);
        }
        sound(SE_OPEN);
        return ASK;
    case ASK:
        open_sheet();
        say(question);
        offer(env, chosen);
        return ASKED;
    }
    return !answered(env) ? ASKED : env->keySelect == YES ? CHECK : END;
}

static int checking(IK_MCEnv_tag *env, int unformatted) {
    constexpr uint32_t kFrames = 30;
    if (++env->timeCount < kFrames)
        return CHECKING;
    int card_exist = 0, formatted = 0;
    mmrCardCheck(0, 0, &card_exist, &formatted);
    return !card_exist ? NO_CARD : formatted ? FIND : unformatted;
}

static int left_without_card(bool audibly) {
    if (card_there())
        return CHECK;
    if (!_ik_mcSkipKeyWait())
        return GO_WITHOUT_ASKED;
    if (audibly)
        sound(SE_BACK);
    return END;
}

static int done_by_itself(IK_MCEnv_tag *env, uint32_t frames) {
    return ++env->timeCount < frames ? DONE_BY_ITSELF : END;
}

static int common(IK_MCEnv_tag *env) {
    switch (env->procStep) {
    case CHECK:
        return check(env);
    case WORK_SHOWN:
        return WORK_NOW;
    case NO_CARD_TOLD:
        return card_there() ? CHECK : _ik_mcKeyWait() ? GO_WITHOUT : NO_CARD_TOLD;
    case DONE:
        if (!_ik_mcKeyWait())
            return DONE;
        sound(SE_CLOSE);
        return END;
    case DONE_SOON:
        env->timeCount = 0;
        return DONE_BY_ITSELF;
    case END:
        _ik_mcAllReleaseSprite3D();
        env->process = MC_NONE;
        return BEGIN;
    }
    return env->procStep;
}

// ---- saving ----

// Goes back to the question whether to save at all. An automatic save turns into an ordinary one there, so
// that the player can see to the card. Who has just said no finds the cursor on NO, or whoever goes on
// pressing circle would be asked the same two questions for ever.
static int ask_again(IK_MCEnv_tag *env) {
    if (env->process == MC_SAVE)
        return ASK;
    env->process = MC_SAVE;
    return BEGIN;
}

static int no_room() {
    say(MSG_NO_ROOM);
    say_below(MSG_NEXT);
    return TOLD;
}

static int save(IK_MCEnv_tag *env) {
    const bool automatic = env->process == MC_AUTOSAVE,
               only_options = automatic && (opened_as(env, "option") || opened_as(env, "op_auto"));
    switch (env->procStep) {
    case BEGIN:
    case ASK:
    case ASKED: {
        const int next = begin(env, automatic, MSG_SAVE_IT, env->keySelect);
        if (next == END && takes_story_back()) // Whoever doesn't save a new story keeps the one on the card.
            CmnCardData->padding = kKeptStory;
        return next;
    }
    case CHECKING:
        return checking(env, ASK_FORMAT);

    case ASK_FORMAT:
        say(MSG_FORMAT_IT);
        offer(env, NO);
        return ASKED_FORMAT;
    case ASKED_FORMAT:
        if (!answered(env))
            return ASKED_FORMAT;
        if (env->keySelect == NO)
            return ask_again(env);
        say(MSG_FORMATTING);
        _ik_mcNoTouchMessage();
        return FORMAT_SHOWN;
    case FORMAT_SHOWN:
        return FORMAT;
    case FORMAT:
        if (mmrCardFormat(0, 0) == 1)
            return CHECK;
        say(MSG_NOT_FORMATTED);
        return FAILED;

    case FIND:
        switch (mmrFileExist(0, 0, sizeof *CmnSaveData)) {
        case 1:
        case MMR_DAMAGED:
            return automatic && has_own_save() && !(only_options && takes_story_back()) ? WORK : ASK_REPLACE;
        case MMR_NO_ENTRY:
            return NEED_ROOM;
        }
        return NO_CARD;
    case NEED_ROOM:
        if (mmrFreeArea(0, 0, &ikstIconSys, sizeof *CmnSaveData))
            return WORK;
        return no_room();
    case TOLD:
        return _ik_mcKeyWait() ? ask_again(env) : TOLD;
    case ASK_REPLACE:
        say(MSG_REPLACE_IT);
        offer(env, has_own_save() && !automatic ? YES : NO); // an automatic save asks only before a loss
        return ASKED_REPLACE;
    case ASKED_REPLACE:
        if (!answered(env))
            return ASKED_REPLACE;
        if (env->keySelect == YES)
            return WORK;
        if (has_own_save() && takes_story_back()) // Whoever keeps it is asked again before it is replaced.
            CmnCardData->padding = kKeptStory;
        return ask_again(env);

    case WORK:
        say(MSG_SAVING);
        _ik_mcNoTouchMessage();
        return WORK_SHOWN;
    case WORK_NOW:
        if (const int code = save_image(); code != 1) {
            if (code == MMR_FULL)
                return no_room();
            say(MSG_NOT_SAVED);
            return FAILED;
        }
        env->endStatus = 1;
        if (automatic && !opened_as(env, "option")) {
            say(MSG_AUTO_SAVED);
            return DONE_SOON;
        }
        sound(SE_DECIDE);
        say(MSG_SAVED);
        return DONE;
    case DONE_BY_ITSELF:
        return done_by_itself(env, 45);

    case FAILED:
        return _ik_mcKeyWait() ? RECHECK : FAILED;
    case RECHECK:
        check(env);
        return RECHECK_SHOWN;
    case RECHECK_SHOWN:
        return RECHECKING;
    case RECHECKING:
        if (!card_there())
            return ++env->timeCount < 30 ? RECHECKING : NO_CARD;
        // Where no question comes before the next try, it would try the same card for ever.
        return automatic || mmrFileExist(0, 0, sizeof *CmnSaveData) == MMR_NO_ENTRY ? ask_again(env) : CHECK;

    case NO_CARD:
        _ik_mcNoCardMessage();
        say_below(MSG_NEXT);
        return NO_CARD_TOLD;
    case GO_WITHOUT:
        say(MSG_GO_WITHOUT);
        if (opened_as(env, "option") || (automatic && opened_as(env, "op_auto")))
            say_below(MSG_TO_OPTIONS);
        else
            say_below(MSG_WITHOUT_SAVING);
        return GO_WITHOUT_ASKED;
    case GO_WITHOUT_ASKED:
        return left_without_card(!automatic);
    }
    return common(env);
}

// ---- loading ----

static int load(IK_MCEnv_tag *env) {
    const bool automatic = env->process == MC_AUTOLOAD;
    switch (env->procStep) {
    case BEGIN:
    case ASK:
    case ASKED:
        return begin(env, automatic, MSG_LOAD_IT, YES);
    case CHECKING:
        return checking(env, automatic ? END : NO_SAVE);

    case FIND:
        switch (mmrFileExist(0, 0, sizeof *CmnSaveData)) {
        case 1:
            return WORK;
        case MMR_NO_ENTRY:
            return automatic ? NEED_ROOM : NO_SAVE;
        case MMR_DAMAGED:
            say(MSG_IS_DAMAGED);
            if (automatic)
                say_below(MSG_WITHOUT_LOADING);
            return TOLD;
        }
        return NO_CARD;
    case NO_SAVE:
        say(MSG_NO_SAVE);
        return TOLD;
    case NEED_ROOM: // The card has no room for a later save.
        if (mmrFreeArea(0, 0, &ikstIconSys, sizeof *CmnSaveData))
            return END;
        say(MSG_NO_ROOM_LATER);
        say_below(MSG_WITHOUT_LOADING);
        return TOLD;
    case TOLD:
        if (automatic)
            return _ik_mcSkipKeyWait() ? END : TOLD;
        return _ik_mcKeyWait() ? ASK : TOLD;

    case WORK:
        say(MSG_LOADING);
        _ik_mcNoTouchMessage();
        return WORK_SHOWN;
    case WORK_NOW:
        switch (load_image()) {
        case 1:
            env->endStatus = 1;
            if (automatic) {
                say(MSG_AUTO_LOADED);
                return DONE_SOON;
            }
            sound(SE_DECIDE);
            say(MSG_LOADED);
            return DONE;
        case MMR_DAMAGED:
            say(MSG_IS_DAMAGED);
            return DAMAGED;
        }
        return NO_CARD;
    case DAMAGED:
        return _ik_mcKeyWait() ? NOT_LOADED : DAMAGED;
    case NOT_LOADED:
        say(MSG_NOT_LOADED);
        if (automatic)
            say_below(MSG_WITHOUT_LOADING);
        return TOLD;
    case DONE_BY_ITSELF:
        return done_by_itself(env, 30);

    case NO_CARD:
        _ik_mcNoCardMessage();
        if (automatic)
            say_below(MSG_NEXT);
        return NO_CARD_TOLD;
    case GO_WITHOUT:
        say(MSG_GO_WITHOUT);
        automatic ? say_below(MSG_WITHOUT_LOADING) : say_below(MSG_TO_OPTIONS);
        return GO_WITHOUT_ASKED;
    case GO_WITHOUT_ASKED:
        return left_without_card(!automatic);
    }
    return common(env);
}

// What was found, asked and told about a card holds for that card alone. With another one in, the check comes
// next, even if the player answers in the same frame. From there on, the access layer refuses another card.
static int step(IK_MCEnv_tag *env, int (*dialog)(IK_MCEnv_tag *)) {
    if (env->procStep >= FIND && env->procStep <= TOLD) {
        const int type = mmrGetCardType(0, 0);
        if (type == MMR_SWAPPED || type == MMR_UNFORMATTED)
            env->procStep = CHECK;
        else if (type <= 0)
            env->procStep = NO_CARD;
    }
    env->procStep = dialog(env);
    return 0;
}

int _ik_mcSave(IK_MCEnv_tag *env) {
    return step(env, save);
}
int _ik_mcAutoSave(IK_MCEnv_tag *env) {
    return step(env, save);
}
int _ik_mcLoad(IK_MCEnv_tag *env) {
    return step(env, load);
}
int _ik_mcAutoLoad(IK_MCEnv_tag *env) {
    return step(env, load);
}
