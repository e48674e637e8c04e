// What the rest of the engine reads of the display and its screens: whether the game is paused.
#pragma once
#include "prg/cmn/pax_lgt.h"

// The pause screen's work area. It is zero when the program starts, and only the pause screen writes it.
struct _TK_PAUSE {
    int step;
    int pause_state;           // 1 while the game is paused. The field then draws itself as a map.
    int prev_state, prev_prev; // The same, one and two frames ago.
    int map_shown;             // 1 while the map is drawn: for two frames longer than the pause.
    int pause_counter;         // Runs from 7 to 0 while the camera climbs.
    VECTOR pcam_pos, pcam_ang;
    float zoom; // How far the camera is still below its height.

    // What the field's window had before the pause.
    uint8_t save_fog_col[3], save_cls[3];
    float save_fog_near, save_fog_far;
    _paxDLIGHT save_Dlgt[3];
    VECTOR save_Ambient;
};
inline _TK_PAUSE Pause;

inline int TkPauseState() {
    return Pause.pause_state;
}
