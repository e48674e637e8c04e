/*
 * Runs the options screen and the card dialogs that belong to it. The rows change only a working
 * copy, ikgLocalSystemData, which is taken from the save data at BEGIN and goes back there when
 * the player saves or declines the question. Leaving compares the two: without a difference the
 * screen just fades, otherwise it saves to the card at once or asks first, depending on the
 * auto-save option. The background's pictures are in texture area 0, while rows and card dialogs
 * take turns in area 1, so the rows' sprites must go before a dialog opens.
 */
#include "prg/tl/tik_option.h"
#include "disc/files.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_mcard.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tree.h"
#include <algorithm>
#include <cstring>
#include <initializer_list>

// The first is the copy being edited, also by the key screen. The second holds the save data's
// former options, so that a failed save can put them back.
SYSTEM_DATA ikgLocalSystemData, ikgStockSystemData;
static SYSTEM_DATA &options = ikgLocalSystemData;

enum {
    BEGIN = 0,
    GROUND = 11,
    ROWS = 12, // also where the card's dialogs return to
    CHOOSE = 19,
    QUESTION_WAITS = 23, // for the disc
    QUESTION = 24,
    ASKED = 25,
    SAVE_WAITS = 31,
    SAVE = 32,
    SAVING = 33,
    SAVED = 34,
};

namespace {
struct Sprite {
    const char *id;
    int texture;
};
} // namespace
// Makes the sprites and, if lower is given, moves their primitives down by that much. The sprite's
// own y stays as it was; only what is drawn moves.
static void show(std::initializer_list<Sprite> sprites, float lower = 0) {
    for (const Sprite &s : sprites) {
        IK_Sprite3D_tag *spr = tik_setTextureSprite3D(s.id, s.texture);
        if (spr && lower)
            tik_setXYZGT4(spr->prim, spr->x, spr->y + lower, spr->z, spr->w, spr->h);
    }
}
static void release(std::initializer_list<const char *> names) {
    for (const char *name : names)
        tik_releaseSprite3Ds(name);
}

// ---- the rows ----

static const char *const kValue[kOptions] = {"keys", "vib_on", "mono", "bgm", "se", nullptr, "auto"};

// On and off are painted for the row of the vibration; these rows borrow them.
static float lower(int row) {
    return row == MUSIC ? 96 : row == AUTO_SAVE ? 240 : 0;
}

// Which of the row's choices holds.
static int choice_of(int row, int mc_select = 0) {
    // The result is a place from the left, 0 or 1, which is added to the first picture or used as
    // an index. On stands left of off, so vibration_on and autosave_on are turned round: a set
    // flag gives 0. For the card the choice is not an option at all and comes in from the
    // sequence.
    switch (row) {
    case VIBRATION:
        return !options.vibration_on;
    case SPEAKERS:
        return bool(options.mono);
    case MUSIC:
        return bool(options.bgm_off);
    case CARD:
        return mc_select;
    case AUTO_SAVE:
        return !options.autosave_on;
    }
    return 0;
}

// Shows the value of a row.
static void tik_T_option_tip01(IK_TitleSEQUENCE_tag *, int select) {
    const char *const id = kValue[select];
    // The row without an id has no value to show.
    if (!id)
        return;
    tik_releaseSprite3Ds(id);
    if (select == KEYS) {
        // With an unknown code the row stays without a value, whereas the bar below falls back on
        // the first set.
        const int type = tik_T_option_keyconfig_tip01(options.key_config_type);
        if (type != -1)
            show({{id, kKeyValue[type].word}, {id, kKeyValue[type].number}});
    } else if (select != EFFECTS) {
        show({{id, kOption[select].chosen.first + choice_of(select)}});
    } else if (IK_Sprite3D_tag *spr = tik_setTextureSprite3D(id, kOption[EFFECTS].chosen.first)) {
        // Volume 10 shows 0.125 + 0.75 = 0.875 of the picture and volume 1 shows 0.2. The width
        // and the right edge of the texture shrink by the same part, so the blocks are cut off and
        // not squeezed.
        const float part = 0.125f + 0.075f * float(options.se_volume); // a row of blocks, cut off
        tik_setXYZGT4(spr->prim, spr->x, spr->y, spr->z, spr->w * part, spr->h);
        tik_setSTGT4(spr->prim, 0, 0, part, 0, 0, 1, part, 1);
        spr->prim->flg &= ~kPriNearest;
    }
}

// Shows the selected row's bar.
static void tik_T_option_tip02(IK_TitleSEQUENCE_tag *, int select) {
    release({"slct_0", "slct_0B", "slct_1", "slct_1B"});
    show({{"slct_0", kOption[select].bar}, {"slct_0B", kOption[select].words}});
    const KEY_TYPE &keys = kKeyBar[std::max(tik_T_option_keyconfig_tip01(options.key_config_type), 0)];
    // The key row's frame depends on the set that is stored, so its two pictures come from
    // kKeyBar; the other rows have fixed ones.
    const Pieces frame = select == KEYS ? Pieces{keys.word, keys.number} : kOption[select].on_bar;
    show({{"slct_1", frame.first}, {"slct_1B", frame.last}}, lower(select));
}

// Shows on that bar which value is chosen.
static void tik_T_option_tip03(IK_TitleSEQUENCE_tag *seq, int select, int mc_select) {
    // Released before the test, so that moving to the key row also takes away the previous row's
    // plate.
    release({"btn_0", "btn_0B"});
    if (select == KEYS)
        return;
    const Pieces &chosen = kOption[select].on_plate[choice_of(select, mc_select)];
    show({{"btn_0", chosen.first}}, lower(select));
    // Equal numbers mean that the plate is a single picture, which must not be set twice.
    if (chosen.last != chosen.first)
        show({{"btn_0B", chosen.last}});
    // The blocks are made anew so that they come after the plate just set.
    if (select == EFFECTS)
        tik_T_option_tip01(seq, EFFECTS);
}

// Changes a row's value by a press to the left (-1) or right (1).
static void tik_T_option_tip04(IK_TitleSEQUENCE_tag *seq, int select, int pad_stat) {
    // A press sets a value and does not toggle it: left takes the first choice, right the second.
    // Pressing towards the choice that already holds therefore changes nothing, and the comparison
    // with this copy keeps it silent. Speakers and effects take the new value at once, so the
    // player hears it before anything is saved.
    const SYSTEM_DATA before = options;
    const int card_before = seq->selectLocalNumber;
    const int right = pad_stat > 0;
    switch (select) {
    case VIBRATION:
        options.vibration_on = !right;
        if (options.vibration_on && !before.vibration_on)
            paxPadActDualShock(0, 1, 0, 15); // Let the player feel what has been switched on.
        break;
    case SPEAKERS:
        options.mono = right;
        if (options.mono != before.mono)
            CikSetPanMode(options.mono ? PAN_MONO : PAN_STEREO);
        break;
    case MUSIC:
        options.bgm_off = right;
        break;
    case EFFECTS: // heard at the new volume
        // The sum is unsigned, so adding -1 wraps round to one less: 5 becomes 4. From 1 it gives
        // 0, which the clamp lifts to 1 again.
        options.se_volume = std::clamp(options.se_volume + uint32_t(pad_stat), 1u, 10u);
        // Volume 5 gives a factor of 1 and volume 10 gives 2.
        if (options.se_volume != before.se_volume)
            CikSE_volume(float(options.se_volume) * 0.2f);
        break;
    case CARD:
        // Only remembers which of the two card dialogs circle will open.
        seq->selectLocalNumber = right;
        break;
    case AUTO_SAVE:
        options.autosave_on = !right;
        break;
    }
    if (std::memcmp(&before, &options, sizeof before) != 0 || seq->selectLocalNumber != card_before)
        tik_sound(SE_CURSOR);
}

// These sprites never change: the rows' names, and what can be chosen.
static constexpr const char *kNameIds[] = {"op09",  "op09b",  "op010", "op010b", "op011", "op011b", "op012",
                                           "op013", "op013b", "op014", "op014b", "op015", "op015b"};
static constexpr const char *kChoiceIds[] = {"op30", "op30b", "op31", "op32", "op33", "op34", "op35",
                                             "op36", "op37",  "op38", "op39", "op40", "op41"};

static void show_rows(IK_TitleSEQUENCE_tag *seq) {
    // The pointer moves through the names in step with the pictures of the table. Both lists must
    // have one name for each picture in the same order, or the loop would run past their end.
    const char *const *id = kNameIds;
    for (const OPTION_ROW &row : kOption)
        for (const int picture : row.name.all())
            tik_setTextureSprite3D(*id++, picture);
    id = kChoiceIds;
    // The key row is left out, as its value is drawn from kKeyValue.
    for (int row = VIBRATION; row < kOptions; row++)
        for (const int picture : kOption[row].choices.all())
            tik_setTextureSprite3D(*id++, picture);
    for (int row = 0; row < kOptions; row++)
        tik_T_option_tip01(seq, row);
    tik_T_option_tip02(seq, seq->selectChildNumber);
    tik_T_option_tip03(seq, seq->selectChildNumber, seq->selectLocalNumber);
}

// Releases the rows' sprites, because something else needs their texture area.
static void tik_T_option_tip05() {
    // The background's ids are not among these: its pictures are in area 0 and stay on the screen
    // behind the dialogs.
    for (const char *id : kValue)
        if (id)
            tik_releaseSprite3Ds(id);
    release({"slct_0", "slct_0B", "slct_1", "slct_1B", "btn_0", "btn_0B"});
    for (const char *id : kNameIds)
        tik_releaseSprite3Ds(id);
    for (const char *id : kChoiceIds)
        tik_releaseSprite3Ds(id);
}

static void choose(IK_TitleSEQUENCE_tag *seq, int *result) {
    const _paxPAD &pad = paxPad[0];
    int &row = seq->selectChildNumber;
    // A held button stops at the first and last row. A fresh press goes on from there: up from row
    // 0 leads to kOptions - 1.
    const auto move = [&](uint32_t button, int by) {
        if (!(pad.rep & button))
            return;
        const int before = row, next = row + by;
        if (next >= 0 && next < kOptions)
            row = next;
        else if (pad.trig & button) // Only a fresh press wraps round.
            row = next < 0 ? kOptions - 1 : 0;
        if (row == before)
            return;
        tik_sound(SE_CURSOR);
        tik_T_option_tip01(seq, row);
        tik_T_option_tip02(seq, row);
        tik_T_option_tip03(seq, row, seq->selectLocalNumber);
    };
    tik_menuMusic();
    move(PAD_UP, -1);
    move(PAD_DOWN, 1);
    if (pad.rep & (PAD_LEFT | PAD_RIGHT)) {
        if (pad.rep & PAD_LEFT)
            tik_T_option_tip04(seq, row, -1);
        if (pad.rep & PAD_RIGHT)
            tik_T_option_tip04(seq, row, 1);
        tik_T_option_tip01(seq, row);
        tik_T_option_tip03(seq, row, seq->selectLocalNumber);
    }
    if (pad.trig & PAD_CIRCLE) {
        // Circle answers on two rows only. The step set here is where this screen goes on when the
        // other one has returned.
        if (row == KEYS) {
            tik_sound(SE_DECIDE);
            // The key screen releases all sprites and loads its own set into area 1, so background
            // and rows both have to be made again.
            seq->localStep = GROUND;
            *result = 0;
        } else if (row == CARD) {
            // The stream must end first; the card dialogs wait for it before they open.
            CikSDStream_allend(0);
            tik_T_option_tip05();
            // Only the rows were given up, so the background is not loaded again. ROWS also keeps
            // selectLocalNumber, and the card row still shows the same choice.
            seq->localStep = ROWS;
            *result = seq->selectLocalNumber ? 2 : 1;
        }
    } else if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        // After a successful save or load from the card row both sides are equal, so leaving then
        // asks nothing.
        if (std::memcmp(&options, &CmnSaveData->system, sizeof options) == 0) {
            seq->localStep = kFadeStep;
            return;
        }
        CikSDStream_allend(0);
        // Auto-save goes straight to the dialog, which needs the rows' texture area. On the other
        // way QUESTION releases the rows itself, so they stay visible during the wait.
        if (options.autosave_on)
            tik_T_option_tip05();
        seq->localStep = options.autosave_on ? SAVE_WAITS : QUESTION_WAITS;
    }
}

// ---- the question whether to save ----

enum { YES, NO };

// Entry 1 of the table has the answers as chosen, entry 0 as not chosen. For YES the first sprite
// comes from entry 1 and the second from entry 0.
static void show_answers(int chosen) {
    release({"yesno", "yesnoB"});
    show({{"yesno", kSaveAnswers[chosen == YES].first}, {"yesnoB", kSaveAnswers[chosen == NO].last}});
}

// Returns 1 once circle confirms the answer that selectLocalNumber holds. Left and right name an
// answer directly, so repeating a press has no effect and no sound. Cross does nothing here.
static int tik_T_option_tip06(IK_TitleSEQUENCE_tag *seq) {
    const uint32_t trig = paxPad[0].trig;
    const int before = seq->selectLocalNumber;
    if (trig & PAD_LEFT)
        seq->selectLocalNumber = YES;
    if (trig & PAD_RIGHT)
        seq->selectLocalNumber = NO;
    if (seq->selectLocalNumber != before) {
        show_answers(seq->selectLocalNumber);
        tik_sound(SE_CURSOR);
    }
    return bool(trig & PAD_CIRCLE);
}

// ---- steps ----

int tik_T_option(IK_TitleSEQUENCE_tag *seq) {
    int result = SEQ_STAY;
    switch (seq->localStep) {
    case BEGIN:
        tik_fadeIn(10);
        // Only BEGIN takes this copy. Returning from another screen enters at GROUND or ROWS,
        // which keeps choices that are not stored yet.
        options = CmnSaveData->system;
        paxWinAlpha(paxWinGetPointer(0), 0, kUsualBlend);
        [[fallthrough]];
    case GROUND:
        tik_FbLoadXts(0, FILE_SA_OP01_XTS);
        // The ten names get ten pictures that follow one another from kOptionGround.first, so
        // their order matters.
        for (int piece = 0; const char *id : {"op01", "op02", "op05", "op05b", "op06", "op07", "op08",
                                              "op08b", "op08c", "op08d"})
            tik_setTextureSprite3D(id, kOptionGround.first + piece++);
        // From here on this is the card row's choice, until the question uses the same field for
        // its answer.
        seq->selectLocalNumber = 0;
        [[fallthrough]];
    case ROWS:
        tik_FbLoadXts(1, FILE_SA_OP02_XTS);
        show_rows(seq);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq, &result);
        break;
    case QUESTION_WAITS:
        // The step stays the same until the stream that choose has ended is really silent.
        if (CikSDStream_check(-1))
            break;
        [[fallthrough]];
    case QUESTION:
        tik_T_option_tip05();
        show({{"save1", kSaveQuestion.first},
              {"save1B", kSaveQuestion.first + 1},
              {"save1C", kSaveQuestion.last}});
        seq->selectLocalNumber = YES;
        show_answers(YES);
        seq->localStep = ASKED;
        break;
    case ASKED:
        if (!tik_T_option_tip06(seq))
            break;
        if (seq->selectLocalNumber == YES) {
            // The question must go before SAVE, which loads the dialogs' pictures into area 1.
            release({"save1", "save1B", "save1C", "yesno", "yesnoB"});
            seq->localStep = SAVE_WAITS;
        } else {
            tik_allReleaseSprite3D();
            // NO declines only the card: the choices still go into the save data in memory and
            // hold for this session.
            CmnSaveData->system = options;
            seq->localStep = BEGIN;
            result = SEQ_BACK;
        }
        break;
    case SAVE_WAITS:
        if (CikSDStream_check(-1))
            break;
        [[fallthrough]];
    case SAVE:
        // The save data take over the choices before the dialog starts saving.
        tik_storeOptions();
        tik_openCard(options.autosave_on ? "op_auto" : "option");
        CikMCARD_autosave();
        seq->localStep = SAVING;
        break;
    case SAVING:
        // The dialog needs this call in each frame to get on; it is finished when CikMCARD_check
        // no longer gives 0.
        CikMCARD_main();
        if (CikMCARD_check())
            seq->localStep = SAVED;
        break;
    case SAVED: // The choices hold even if saving has failed.
        CikMCARD_close();
        seq->localStep = kFadeStep;
        break;
    case kFadeStep:
    case kLeaveStep:
        return tik_fadeAndLeave(seq);
    }
    return result;
}

// Keeps the old options before overwriting them. The order matters: the other way round the backup
// would equal the new values, and a failed save could not be undone.
void tik_storeOptions() {
    ikgStockSystemData = CmnSaveData->system;
    CmnSaveData->system = options;
}

// Overwrites texture area 1, so release sprites that use it before calling.
void tik_openCard(const char *id) {
    tik_FbLoadXts(1, FILE_SA_MC15_XTS);
    CikMCARD_open(id, 1);
}

// ---- the card's rows ----

// Saving and loading both run their dialog over the options' background.
static int run_card(IK_TitleSEQUENCE_tag *seq, void (*start)(), void (*end)(bool done)) {
    // Steps of the calling sequence's own localStep. WAIT is set again at the end, so that the
    // dialog can be opened another time.
    enum { WAIT = 0, OPEN = 11, RUN = 19, CLOSE = 23 };
    switch (seq->localStep) {
    case WAIT: // for the disc
        if (CikSDStream_check(-1))
            break;
        [[fallthrough]];
    case OPEN:
        start();
        seq->localStep = RUN;
        break;
    case RUN:
        if (CikMCARD_check())
            seq->localStep = CLOSE;
        break;
    case CLOSE:
        // Only a result of 1 counts as done; anything else is treated as failure or refusal by the
        // two functions below.
        end(CikMCARD_close() == 1);
        seq->localStep = WAIT;
        return SEQ_BACK;
    }
    // Reached in all steps but CLOSE, which returns above; the dialog is therefore already run in
    // the frame that opens it.
    CikMCARD_main();
    return SEQ_STAY;
}

int tik_TO_saveMemoryCard(IK_TitleSEQUENCE_tag *seq) {
    return run_card(
        seq,
        [] {
            tik_storeOptions();
            tik_openCard("option");
            CikMCARD_save();
        },
        [](bool done) {
            // The save data get their former options back, but the working copy keeps the player's
            // changes. Leaving the screen will then still find a difference and offer to save.
            if (!done)
                CmnSaveData->system = ikgStockSystemData;
        });
}

int tik_TO_loadMemoryCard(IK_TitleSEQUENCE_tag *seq) {
    return run_card(
        seq,
        [] {
            tik_openCard("option");
            CikMCARD_load();
        },
        [](bool done) {
            // Without a successful load neither the sound settings nor the working copy are
            // touched.
            if (!done)
                return;
            front_sound(CmnSaveData->system);
            // The rows read the working copy, so it must follow the loaded data; otherwise they
            // would show the old values, and leaving would write those back over what was loaded.
            options = CmnSaveData->system;
        });
}
