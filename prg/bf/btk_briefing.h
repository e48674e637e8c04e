// The briefing's menu: a process that holds four screens, runs the one that is open and changes between them.
//
//     btk_briefing.cpp   the process, the changes of screen, the final decision
//     btk_menu.cpp       the main menu
//     btk_power.cpp      the force comparison
//     btk_weapons.cpp    the weapon set-up
//     btk_frame.cpp      what the screens have in common
#pragma once
#include "prg/bf/btk_prim.h"

// ---- for the manager ----

void BfTkInitBriefing();
void BfTkCloseBriefing();

// The menu is idle, and draws nothing, until it is switched on, and again once a report has been read.
enum { BRF_RUNNING, BRF_REPLAY, BRF_CONFIRMED, BRF_IDLE };
void TkBriefingMenuOn();
int TkBriefingMenuState();

// The main menu has the near window, which fades to uncover the other screens.
constexpr int kBrfMainWindow = 0, kBrfNearWindow = 1;

// ---- the screens ----

// The main menu's entries. All but the first open the screen of the same number.
enum { BRF_MAIN_MENU = 0, BRF_ORDERS = 0, BRF_POWER, BRF_WEAPONS, BRF_DECISION, BRF_ENTRIES };

struct _tag_TK_BRF_MM {
    int sel_max, sel_num;
    int flash_counter;   // of the last entry
    float slide_counter; // of the arrows
    float screw_ang[7];
    TK_GT4 menu[5]; // three entries, and the last one's plate and light
    TK_GT4 screw[7];
    TK_GT4 ya[2]; // arrows: down, up
    TK_GT4 caption, brf_caption, win_message, win_message_mb, win_caption, win_graf, win_waku;
    TK_GT4 plan, plan_map;
    TK_GT4 ornament[3], symbol;
    TK_G4 white[2], back[2];
    _paxPriLINE_G2 *line;
};
void TkInitBrfMainMenu(_tag_TK_BRF_MM *mm, uint32_t flg, int belong);
void TkUpdateBrfMainMenu(_tag_TK_BRF_MM *mm);
void TkAddBrfMainMenuForNear(_tag_TK_BRF_MM *mm);

// The frame of the next two screens: a row to choose from, with an exit sign at its end.
struct TK_BRF_FRAME {
    int flash_counter; // of the exit sign
    TK_GT4 title, ornament[2], guide_line[2], exit_sign, caption, symbol;
    TK_G4 white[2], back[2];
    _paxPriLINE_G2 *line;
};

struct _tag_TK_BRF_MP : TK_BRF_FRAME {
    int sel_max, sel_num; // the exit is entry `sel_max`
    int wz_no[kBrfSlots]; // BRF_UNIT
    int move;             // 1 while the cursor slides
    float destination;    // the x that it slides to
    TK_GT4 wz_waku, wz_mark[kBrfSlots], cursor;
    TK_GT4 name, arms_waku, arm_head, arm_name[brf_power::kArms];
    TK_GT4 data_item[3], data_meter[3];
    TK_G4 black_bar[3], lens;
};
void TkInitMilitaryPower(_tag_TK_BRF_MP *mp, uint32_t flg);
void TkInitMilitaryPowerForStages(_tag_TK_BRF_MP *mp, uint32_t flg);
void TkInitMilitaryPowerForWZ(_tag_TK_BRF_MP *mp, uint32_t flg);
void TkUpdateMilitaryPower(_tag_TK_BRF_MP *mp);
void TkAddMilitaryPowerForMain(_tag_TK_BRF_MP *mp);

constexpr int kBrfWeaponsExit = kBrfSets;
struct _tag_TK_BRF_SW : TK_BRF_FRAME {
    int sel_num;
    int sel_flash_counter; // frames that the chosen icon will still flash
    TK_GT4 wp_waku, wp_icon[kBrfSets], cursor;
    TK_GT4 name[kBrfSets], wp_graf[kBrfSets];
    TK_GT4 data_item[brf_weapons::kMeters], data_meter[brf_weapons::kMeters];
    TK_G4 black_bar[brf_weapons::kMeters];
};
void TkInitSetupWeapons(_tag_TK_BRF_SW *sw, uint32_t flg);
void TkUpdateSetupWeapons(_tag_TK_BRF_SW *sw);
void TkAddSetupWeaponsForMain(_tag_TK_BRF_SW *sw);

enum { BRF_YES, BRF_NO };
struct _tag_TK_BRF_FD {
    int final_sel;
    TK_GT4 graf;
    TK_G4 no_sel; // darkens the other answer
};

// The process's work area.
struct _tag_TK_BRIEFING {
    int call_state; // what it reports: BRF_RUNNING, ...
    int next_call;  // what it will report halfway through the change of screen; -1 before the first
    int step;
    int state;        // the open screen
    int draw_state;   // bit n: screen n is drawn, below the main menu
    int shut_counter; // frames left of the change of screen
    int shutter_move; // 1 during that change, when the screens take no input
    int sel_weapon;   // the chosen set
    _tag_TK_BRF_MM mm;
    _tag_TK_BRF_MP mp;
    _tag_TK_BRF_SW sw;
    _tag_TK_BRF_FD fd;
};

// ---- for the screens ----

_tag_TK_BRIEFING *brf_work(); // of the running process
bool brf_pressed(uint32_t buttons);
void brf_sound(int number); // The numbers are those of cik_number.h.

// Returns this frame's colour for a sign that pulses.
uint32_t brf_pulse(int *flash_counter);
constexpr uint32_t kBrfUnseen = 0x00808080;

// The bands at the head and the foot of every screen.
void brf_init_bands(TK_G4 white[2], TK_G4 *head, uint32_t flg);
void brf_init_frame(TK_BRF_FRAME *frame, uint32_t flg, const brf_frame::OWN &own);
void brf_add_frame_lines(TK_BRF_FRAME *frame);
// Returns the place of the cover over that part of a meter which `value` of `full` leaves empty.
BRF_PLACE brf_meter_cover(const BRF_PLACE &meter, float value, float full);
