// The map that the pause lays over its view from above.
#pragma once
#include "prg/gm/field_work.h"
#include "prg/gm/hud/gtk_shapes.h"
#include "prg/gm/unit_work.h"

constexpr int kPauseCamera = 5;

// A machine or a target is shown twice: small on the plan of the whole area, and, if the camera sees it,
// large and with its name, where there is room for that.
struct TK_MAP_MARK {
    TK_G4F on_plan, in_view;
    TK_GT4 plate, name;
    TK_POINT at;   // In the view; the plate's line begins beside it.
    float plate_x; // So far beside it.
    bool seen, named;
};

struct _TK_FULLMAP {
    int init_flag, init_line;
    float reduction;      // Pixels of the plan to a unit of the world.
    VECTOR cam_limits[2]; // The camera stays between these.
    TK_G4 veil;           // Between the view and the plan, so that neither is taken for a part of the other.
    TK_AREA_LINES lines;
    TK_LINES view_area;

    TK_MAP_MARK fellow[1 + kWingmanSlots], enemy[kEnemySlots], unit[kTargets];
    TK_G4F u_lamp[kTargets]; // It pulses within the marker of an object.
    int unit_num;
    _paxPriG4 *edges;            // of the plan's small marks
    TK_G4F view_fan, view_fan_s; // Where the player looks: in the view, and on the plan.

    TK_G4 black_filter, black_frame[4];
    TK_GT4 caption[3], flash, direc[4];
    TK_LINES direc_line;
    int flash_counter;
};
extern _TK_FULLMAP FullMap;

void TkInitFullMap(_TK_FULLMAP *fm);
void TkUpdateFullMap(_TK_FULLMAP *fm);
void TkAddFullMap(_TK_FULLMAP *fm);
void TkReleaseFullMap(_TK_FULLMAP *fm);
