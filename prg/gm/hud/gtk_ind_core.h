// The records of the battle's display, and what its process calls of each.
//
// An element is built once (Init), follows InfoIndicator in every frame of the battle (Update), and queues
// its packets (Add). Sprites and quads come from the toolkit's pools and go back with them. Only elements
// with runs of packets of their own have a Release, and an `init_flag`: without memory for those they don't
// appear.
#pragma once
#include "prg/gm/field_work.h"
#include "prg/gm/hud/gtk_result.h"
#include "prg/gm/hud/gtk_shapes.h"
#include "prg/gm/unit_work.h"

// Life, boost, clock and compass
// ------------------------------

struct _TK_LIFE {
    TK_GT4 waku, bur_waku; // The frames.
    TK_G4F meter;
    TK_G4F lost;   // the dark ground of what is missing, so that the bar's end is plain over any field
    TK_G4F zanzou; // The afterimage of what has just been lost,
    float ichi;    // and how far it reaches, from 0 to 1.
    TK_G4F burner;
    TK_G4F over; // The part of the boost gauge that can be spent before it overheats.
};
void TkInitLife(_TK_LIFE *lf);
void TkUpdateLife(_TK_LIFE *lf);
void TkAddLife(_TK_LIFE *lf);

struct _TK_TIMER {
    TK_COUNTER minute, second, milli_sec;
    TK_GT4 colon1, colon2;
};
void TkInitTimer(_TK_TIMER *timer);
void TkUpdateTimer(_TK_TIMER *timer);
void TkAddTimer(_TK_TIMER *timer);

struct _TK_DIRECTION {
    TK_GT4 d[4]; // The quarters of the tape.
    TK_GT4 back;
    TK_G4F hide[3];
};
void TkInitDirection(_TK_DIRECTION *di);
void TkUpdateDirection(_TK_DIRECTION *di);
void TkAddDirection(_TK_DIRECTION *di);

// The weapon panel
// ----------------

enum TK_BAR_CONDITION { BAR_READY, BAR_RELOADING, BAR_RELOADED, BAR_EMPTY };

struct TK_WEAPON_SLOT {
    TK_GT4 waku, circle, caption, icon;
    TK_COUNTER bullet, pack;
    TK_G4F chargemeter;
    TK_BAR_CONDITION bar_condition;
    int flash_counter;
};

struct _TK_WEAPON {
    TK_WEAPON_SLOT slot[3]; // The main, the fixed and the special weapon.
    TK_GT4 blade;           // Its icon, which takes the main weapon's place.
};
void TkInitWeapon(_TK_WEAPON *wp);
void TkInitWeaponForWZ(_TK_WEAPON *wp);
void TkUpdateWeapon(_TK_WEAPON *wp);
void TkAddWeapon(_TK_WEAPON *wp);

// The radar
// ---------

struct TK_BLIP {
    TK_G4F on_radar, on_tape;
    bool in_range, ahead;
};

struct _TK_RADAR {
    int init_flag, init_line;
    TK_GT4 waku, back;
    TK_G4F altitudemeter;
    TK_GT4 zq_waku, zq_back;
    TK_COUNTER qorel; // The interference.
    TK_BLIP allies[kWingmanSlots], vorx[kEnemySlots], unit[kTargets];
    int unit_num;
    _paxPriLINE_G3 *view;
    TK_AREA_LINES lines;

    // Masks, which keep the lines to the disc, and the red tint to the part of it that is outside the area.
    TK_G4F z_screen[2];
    _paxPriG3 *z_circle;
    _paxPriG4 *z_square;
    int square_num;
    TK_G4 area_screen;
};
void TkInitRadar(_TK_RADAR *rd);
void TkInitRadarLine(_TK_RADAR *rd); // Again whenever the area has changed.
void TkUpdateRadar(_TK_RADAR *rd);
void TkAddRadar(_TK_RADAR *rd);
void TkReleaseRadar(_TK_RADAR *rd);

// The interference, from 0 to 100. It follows the haze at the place that is asked for first in each frame.
int GmPaxGetQorel(float x, float z);
// 0 in the frames in which it blanks the radar's markers.
int GmPaxIsDispQorel();

// Sights, lock and banners
// ------------------------

struct _TK_ENEMYINFO {
    int init_flag;
    bool prev_lock_state;
    int slide; // Steps that the frame's moving pieces have made inwards.

    // The box that names the target.
    TK_GT4 back, name, over;
    TK_COUNTER distance;
    float dist;
    _paxPriLINE_G3 *guide;
    TK_G4F dist_sign[2];

    // Arrows towards a new target beside the screen.
    TK_G4F g_arrow[3];
    int g_arrow_counter;
    float outer_pos; // -1 to the left, 1 to the right.

    // The arrow towards whoever has just hit the player from outside the picture.
    TK_G4F struck;
    VECTOR struck_from;
    int struck_counter;

    TK_GT4 lock_center, main_center, sub_center, rail[2];
    // The lock's frame three times: outer, inner and moving.
    struct {
        TK_GT4 slide_frame[4], h_arrow[2], w_arrow[2];
    } frame[3];
    // The ring round the middle of the view.
    TK_GT4 h_circle[4], w_circle[4], ac_arrow[4], hc_arrow[2], wc_arrow[2];

    TK_GT4 message;
    bool message_on;
    tk::MESSAGE message_no;
    int message_counter;
    uint32_t message_flag; // InfoIndicator's flags in the frame before.
    bool area_out;
};
void TkInitEnemyinfo(_TK_ENEMYINFO *ei);
void TkUpdateEnemyinfo(_TK_ENEMYINFO *ei);
void TkAddEnemyinfo(_TK_ENEMYINFO *ei);
void TkReleaseEnemyinfo(_TK_ENEMYINFO *ei);

// The wingmen and the carrier
// ---------------------------

struct _TK_COMRADE {
    TK_GT4 waku, name[kWingmanSlots];
    TK_G4F meter[kWingmanSlots];
};
void TkInitComrade(_TK_COMRADE *cm);
void TkUpdateComrade(_TK_COMRADE *cm);
void TkAddComrade(_TK_COMRADE *cm);

// Notes the life of a carrier that is a building, which doesn't know how much it began with.
void TkSaveVkVitality();
// What is left of the carrier, from 0 to 1: of its hull, which the panel shows, and of all of it, which is
// scored. Without a carrier, 0.
float TkCarrierHull();
float TkCarrierLife();

// The radio
// ---------

struct _TK_COMM_DATA {
    float x; // Of the face's left edge.
    bool win_on;
    int prev_face_no;
    TK_GT4 face, distort[6], basis;
    TK_LINES noise_w, noise_b; // The scan line, and the dark lines of the interference.
};

struct _TK_COMMUNICATION {
    int init_flag;
    int prev_voice_no;
    _TK_COMM_DATA data[2]; // The left and the right window.
};
void TkInitCommunication(_TK_COMMUNICATION *cm);
void TkUpdateCommunication(_TK_COMMUNICATION *cm); // It runs the radio's rules too.
void TkAddCommunication(_TK_COMMUNICATION *cm);
void TkReleaseCommunication(_TK_COMMUNICATION *cm);

// The whole
// ---------

// It is cleared when the display's process is registered.
struct _TK_INDICATOR {
    int step;
    int cam_no; // The camera that the field is seen through.
    _TK_WEAPON weapon;
    _TK_TIMER timer;
    _TK_LIFE life;
    _TK_DIRECTION direction;
    _TK_RADAR radar;
    _TK_COMRADE comrade;
    _TK_ENEMYINFO enemyinfo;
    _TK_COMMUNICATION communication;
    _TK_RESULT result;
};
extern _TK_INDICATOR Indi;

// The steps of the display's, the pause's and the continue screen's process.
enum { TK_STEP_INIT, TK_STEP_RUN };
