// The options are changed in a copy, which becomes the save image's when the player leaves or saves.
#pragma once
#include "prg/cmn/cik_texinfo.h"
#include "prg/cmn/csave.h"

extern SYSTEM_DATA ikgLocalSystemData; // the copy
extern SYSTEM_DATA ikgStockSystemData; // what a save that fails puts back
constexpr int kKeySets = 6;

// ---- pictures: for the screen, for the table, and for the recipe that paints them ----

constexpr Pieces kOptionGround{119, 128};
// The question whether to save, and its yes and no: plain, and as the chosen one.
constexpr Pieces kSaveQuestion{129, 131}, kSaveAnswers[] = {{132, 133}, {134, 135}};

enum OPTION { KEYS, VIBRATION, SPEAKERS, MUSIC, EFFECTS, CARD, AUTO_SAVE, kOptions };
struct OPTION_ROW {
    Pieces name;
    Pieces choices;     // what can be chosen,
    Pieces chosen;      // and each of it as what is
    int bar, words;     // as the selected row: its name, and what the band says about it;
    Pieces on_bar;      // its choices on the bar,
    Pieces on_plate[2]; // and each as the chosen one there
};
// On and off are painted on the bar of VIBRATION, and the rows below borrow them. EFFECTS has a row of
// blocks.
constexpr OPTION_ROW kOption[kOptions] = {
    {{136, 137}, {}, {}, 149, 150, {}, {}},
    {{138, 139}, {177, 178}, {191, 192}, 151, 152, {204, 205}, {{208, 208}, {213, 213}}},
    {{140, 141}, {179, 181}, {193, 194}, 153, 154, {206, 207}, {{214, 215}, {216, 216}}},
    {{142, 142}, {182, 183}, {195, 196}, 155, 156, {204, 205}, {{208, 208}, {213, 213}}},
    {{143, 144}, {184, 185}, {197, 197}, 157, 158, {209, 210}, {{217, 218}}},
    {{145, 146}, {187, 188}, {}, 159, 160, {211, 212}, {{219, 219}, {220, 220}}},
    {{147, 148}, {189, 190}, {200, 201}, 161, 162, {204, 205}, {{208, 208}, {213, 213}}},
};
// Of each key set "type" and its number, as a value and on the selected row's bar. Some share the word.
struct KEY_TYPE {
    int word, number;
};
constexpr KEY_TYPE kKeyValue[kKeySets] = {{230, 231}, {230, 232}, {233, 234},
                                          {233, 235}, {236, 237}, {238, 239}};
constexpr KEY_TYPE kKeyBar[kKeySets] = {{221, 222}, {221, 223}, {224, 225},
                                        {224, 226}, {227, 228}, {227, 229}};

// The whole picture of the first key set, the rows in which others differ, and which of the six it is.
constexpr int kKeySheet = 901, kAttackBelow = 902, kTurnBehind[] = {903, 904}, kTwoSticks[] = {905, 906, 913},
              kKeyNumber = 907;

// ---- what the screens share ----

// Returns the picture of the key set with this stored number, or -1 when there is none.
int tik_T_option_keyconfig_tip01(uint32_t key_config_type);

// Put the copy into the save image, and open the memory card's dialogs over the screen.
void tik_storeOptions();
void tik_openCard(const char *id);
