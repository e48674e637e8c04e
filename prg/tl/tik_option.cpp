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
enum { KEYS, VIBRATION, SPEAKERS, MUSIC, EFFECTS, CARD, AUTO_SAVE, kRows };

namespace {
struct Sprite {
    const char *id;
    int texture;
};
} // namespace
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

// Pictures of the key sets: "type" and its number, as a value and on the selected row's bar.
static const int kKeyValue[kKeySets][2] = {{230, 231}, {230, 232}, {233, 234},
                                           {233, 235}, {236, 237}, {238, 239}};
static const int kKeyBar[kKeySets][2] = {{221, 222}, {221, 223}, {224, 225},
                                         {224, 226}, {227, 228}, {227, 229}};

static const char *const kValue[kRows] = {"keys", "vib_on", "mono", "bgm", "se", nullptr, "auto"};

// On and off are painted for the row of the vibration; these rows borrow them.
static float lower(int row) {
    return row == MUSIC ? 96 : row == AUTO_SAVE ? 240 : 0;
}

// Shows the value of a row.
static void tik_T_option_tip01(IK_TitleSEQUENCE_tag *, int select) {
    const char *const id = kValue[select];
    if (!id)
        return;
    tik_releaseSprite3Ds(id);
    switch (select) {
    case KEYS: {
        const int type = tik_T_option_keyconfig_tip01(options.key_config_type);
        if (type != -1)
            show({{id, kKeyValue[type][0]}, {id, kKeyValue[type][1]}});
        break;
    }
    case VIBRATION:
        show({{id, options.vibration_on ? 191 : 192}});
        break;
    case SPEAKERS:
        show({{id, options.mono ? 194 : 193}});
        break;
    case MUSIC:
        show({{id, options.bgm_off ? 196 : 195}});
        break;
    case EFFECTS: // a bar, cut off
        if (IK_Sprite3D_tag *spr = tik_setTextureSprite3D(id, 197)) {
            const float part = 0.125f + 0.075f * float(options.se_volume);
            tik_setXYZGT4(spr->prim, spr->x, spr->y, spr->z, spr->w * part, spr->h);
            tik_setSTGT4(spr->prim, 0, 0, part, 0, 0, 1, part, 1);
            spr->prim->flg &= ~kPriNearest;
        }
        break;
    case AUTO_SAVE:
        show({{id, options.autosave_on ? 200 : 201}});
        break;
    }
}

// Shows the selected row's bar.
static void tik_T_option_tip02(IK_TitleSEQUENCE_tag *, int select) {
    release({"slct_0", "slct_0B", "slct_1", "slct_1B"});
    show({{"slct_0", 149 + 2 * select}, {"slct_0B", 150 + 2 * select}});
    static const int kFrames[kRows][2] = {{},         {204, 205}, {206, 207}, {204, 205},
                                          {209, 210}, {211, 212}, {204, 205}};
    const int *frame = kFrames[select];
    if (select == KEYS)
        frame = kKeyBar[std::max(tik_T_option_keyconfig_tip01(options.key_config_type), 0)];
    show({{"slct_1", frame[0]}, {"slct_1B", frame[1]}}, lower(select));
}

// Shows on that bar which value is chosen.
static void tik_T_option_tip03(IK_TitleSEQUENCE_tag *seq, int select, int mc_select) {
    release({"btn_0", "btn_0B"});
    const auto on_off = [&](bool on) { show({{"btn_0", on ? 208 : 213}}, lower(select)); };
    switch (select) {
    case VIBRATION:
        on_off(options.vibration_on);
        break;
    case SPEAKERS:
        if (options.mono)
            show({{"btn_0", 216}});
        else
            show({{"btn_0", 214}, {"btn_0B", 215}});
        break;
    case MUSIC:
        on_off(!options.bgm_off);
        break;
    case EFFECTS:
        show({{"btn_0", 217}, {"btn_0B", 218}});
        tik_T_option_tip01(seq, EFFECTS);
        break;
    case CARD:
        show({{"btn_0", mc_select ? 220 : 219}});
        break;
    case AUTO_SAVE:
        on_off(options.autosave_on);
        break;
    }
}

// Changes a row's value by a press to the left (-1) or right (1).
static void tik_T_option_tip04(IK_TitleSEQUENCE_tag *seq, int select, int pad_stat) {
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
        options.se_volume = std::clamp(options.se_volume + uint32_t(pad_stat), 1u, 10u);
        if (options.se_volume != before.se_volume)
            CikSE_volume(float(options.se_volume) * 0.2f);
        break;
    case CARD:
        seq->selectLocalNumber = right;
        break;
    case AUTO_SAVE:
        options.autosave_on = !right;
        break;
    }
    if (std::memcmp(&before, &options, sizeof before) != 0 || seq->selectLocalNumber != card_before)
        tik_sound(SE_CURSOR);
}

// These sprites come from SA_OP02.XTS and never change.
static constexpr Sprite kRowSprites[] = {
    {"op09", 136},   {"op09b", 137}, {"op010", 138},  {"op010b", 139}, {"op011", 140},  {"op011b", 141},
    {"op012", 142},  {"op013", 143}, {"op013b", 144}, {"op014", 145},  {"op014b", 146}, {"op015", 147},
    {"op015b", 148}, {"op30", 177},  {"op30b", 178},  {"op31", 179},   {"op32", 180},   {"op33", 181},
    {"op34", 182},   {"op35", 183},  {"op36", 184},   {"op37", 185},   {"op38", 187},   {"op39", 188},
    {"op40", 189},   {"op41", 190},
};

static void show_rows(IK_TitleSEQUENCE_tag *seq) {
    for (const Sprite &s : kRowSprites)
        tik_setTextureSprite3D(s.id, s.texture);
    for (int row = 0; row < kRows; row++)
        tik_T_option_tip01(seq, row);
    tik_T_option_tip02(seq, seq->selectChildNumber);
    tik_T_option_tip03(seq, seq->selectChildNumber, seq->selectLocalNumber);
}

// Releases the rows' sprites, because something else needs their texture area.
static void tik_T_option_tip05() {
    for (const char *id : kValue)
        if (id)
            tik_releaseSprite3Ds(id);
    release({"slct_0", "slct_0B", "slct_1", "slct_1B", "btn_0", "btn_0B"});
    for (const Sprite &s : kRowSprites)
        tik_releaseSprite3Ds(s.id);
}

static void choose(IK_TitleSEQUENCE_tag *seq, int *result) {
    const _paxPAD &pad = paxPad[0];
    int &row = seq->selectChildNumber;
    const auto move = [&](uint32_t button, int by) {
        if (!(pad.rep & button))
            return;
        const int before = row, next = row + by;
        if (next >= 0 && next < kRows)
            row = next;
        else if (pad.trig & button) // Only a fresh press wraps round.
            row = next < 0 ? kRows - 1 : 0;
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
        if (row == KEYS) {
            tik_sound(SE_DECIDE);
            seq->localStep = GROUND;
            *result = 0;
        } else if (row == CARD) {
            CikSDStream_allend(0);
            tik_T_option_tip05();
            seq->localStep = ROWS;
            *result = seq->selectLocalNumber ? 2 : 1;
        }
    } else if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        if (std::memcmp(&options, &CmnSaveData->system, sizeof options) == 0) {
            seq->localStep = kFadeStep;
            return;
        }
        CikSDStream_allend(0);
        if (options.autosave_on)
            tik_T_option_tip05();
        seq->localStep = options.autosave_on ? SAVE_WAITS : QUESTION_WAITS;
    }
}

// ---- the question whether to save ----

enum { YES, NO };

static void show_answers(int chosen) {
    release({"yesno", "yesnoB"});
    show({{"yesno", chosen == YES ? 134 : 132}, {"yesnoB", chosen == YES ? 133 : 135}});
}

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
        options = CmnSaveData->system;
        paxWinAlpha(paxWinGetPointer(0), 0, kUsualBlend);
        [[fallthrough]];
    case GROUND:
        tik_FbLoadXts(0, FILE_SA_OP01_XTS);
        show({{"op01", 119},
              {"op02", 120},
              {"op05", 121},
              {"op05b", 122},
              {"op06", 123},
              {"op07", 124},
              {"op08", 125},
              {"op08b", 126},
              {"op08c", 127},
              {"op08d", 128}});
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
        if (CikSDStream_check(-1))
            break;
        [[fallthrough]];
    case QUESTION:
        tik_T_option_tip05();
        show({{"save1", 129}, {"save1B", 130}, {"save1C", 131}});
        seq->selectLocalNumber = YES;
        show_answers(YES);
        seq->localStep = ASKED;
        break;
    case ASKED:
        if (!tik_T_option_tip06(seq))
            break;
        if (seq->selectLocalNumber == YES) {
            release({"save1", "save1B", "save1C", "yesno", "yesnoB"});
            seq->localStep = SAVE_WAITS;
        } else {
            tik_allReleaseSprite3D();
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
        tik_storeOptions();
        tik_openCard(options.autosave_on ? "op_auto" : "option");
        CikMCARD_autosave();
        seq->localStep = SAVING;
        break;
    case SAVING:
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

void tik_storeOptions() {
    ikgStockSystemData = CmnSaveData->system;
    CmnSaveData->system = options;
}

void tik_openCard(const char *id) {
    tik_FbLoadXts(1, FILE_SA_MC15_XTS);
    CikMCARD_open(id, 1);
}

// ---- the card's rows ----

// Saving and loading both run their dialog over the options' background.
static int run_card(IK_TitleSEQUENCE_tag *seq, void (*start)(), void (*end)(bool done)) {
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
        end(CikMCARD_close() == 1);
        seq->localStep = WAIT;
        return SEQ_BACK;
    }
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
            if (!done)
                return;
            front_sound(CmnSaveData->system);
            options = CmnSaveData->system;
        });
}
