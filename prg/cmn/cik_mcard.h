// The memory-card dialogs: small windows over whatever screen calls them.
//
//     cik_mcard.cpp   their environment: icons, sprites, messages, keys
//     cik_mcproc.cpp  the four dialogs, step by step
//     cik_mctex.cpp   the pictures of their words
//
// A caller loads SA_MC15.XTS, opens the environment, starts one dialog, calls CikMCARD_main() in every frame
// until CikMCARD_check() gives 1, and closes it.
#pragma once
#include <cstdint>

// `id` has at most 7 letters. "option" and "op_auto" change some messages: there the player goes back to the
// options. `draw_window` is the plane that the dialog is drawn on.
void CikMCARD_open(const char *id, uint32_t draw_window);
// Each starts a dialog and returns 1, or returns 0 while another dialog runs.
int CikMCARD_save();
int CikMCARD_load(); // replaces the live save image, when the card's is sound
int CikMCARD_autosave();
int CikMCARD_autoload();
void CikMCARD_main();
int CikMCARD_check();    // 1 when no dialog runs
int8_t CikMCARD_close(); // 1 when the last dialog has saved or loaded
