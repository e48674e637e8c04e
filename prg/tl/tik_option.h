// The options are changed in a copy, which becomes the save image's when the player leaves or saves.
#pragma once
#include "prg/cmn/csave.h"

extern SYSTEM_DATA ikgLocalSystemData; // the copy
extern SYSTEM_DATA ikgStockSystemData; // what a save that fails puts back
constexpr int kKeySets = 6;

// Returns the picture of the key set with this stored number, or -1 when there is none.
int tik_T_option_keyconfig_tip01(uint32_t key_config_type);

// Put the copy into the save image, and open the memory card's dialogs over the screen.
void tik_storeOptions();
void tik_openCard(const char *id);
