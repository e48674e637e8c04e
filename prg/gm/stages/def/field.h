// What a stage says about its field: sizes, light and sky, and where machines may go. The ground and the map
// objects themselves are on the disc (field/field_file.h).
#pragma once
#include <span>

enum { kSkyCeiling, kSkyBand }; // ISH_SKY::type

struct ISH_SKY {
    int type;
    float height; // y of a band's upper edge; how far a ceiling is above the camera
    float deg;    // tilt about x
    float loop;   // how often a band's picture comes round in half a turn
    float dy;     // a band's panels are stretched by this from top to bottom
    float depth;  // and their upper edge is this far away
};

struct ISH_ENV {
    float light_col[2][3]; // two directional lights
    float light_amb[3];
    int pers;            // degrees of view
    int depth;           // the view ends at depth * cos(pers / 2)
    int light_dir[2][2]; // degrees about x and y
    int back_col[3];
    int fog_nf[2]; // where the fog begins, and where it hides everything
    int fog_col[3];
    ISH_SKY sky;
};

// A box of the play area. Its edges belong to it.
struct ISH_AREA {
    float limit_max; // the ceiling: y stays at -limit_max or more
    float x_min, x_max, z_min, z_max;
    float slack = 100; // this near to the ceiling a rise is slowed
};
using ISH_AREA_SET = std::span<const ISH_AREA>; // boxes that overlap or touch

struct ISH_WATER {
    int disp;   // map objects that show this display number in state 0 are water
    float s, t; // how far its texture moves in a frame
};

// What the shadow of the player's machine falls on. The others always have a plain one on the ground.
enum ISH_SHADOW_FALLS { kShadowPlain, kShadowOnGround, kShadowOnMap, kShadowOnFieldUnits };

struct ISH_SHADOW {
    int r, g, b, a;
    int blend[4]; // the synthesizer's selectors A, B, C and D; only C counts, for how patches add up
};
constexpr ISH_SHADOW kSunShadow = {128, 128, 100, 50, {2, 0, 1, 1}};
constexpr ISH_SHADOW kFaintShadow = {128, 128, 128, 10, {2, 0, 0, 1}};

struct FIELD {
    int plates_x, plates_z;
    int area_cell, areas_x, areas_z; // the grid by which map objects are found: a cell's edge, and how many
    int building_models;             // display numbers below this are named by scores, sounds or scenes
    float explored;                  // how far around a machine the pause map is uncovered
    // While that map is shown, it is uncovered around all machines of the player's side, not only around his.
    bool explored_by_side = false;
    std::span<const ISH_ENV> ish_stage_env; // one, or one for each weather
    bool has_sky = true;
    std::span<const ISH_AREA_SET> ish_area_work_tbl; // the first holds until the mission chooses another
    bool has_warning_zone = true;
    std::span<const ISH_WATER> water = {};
    bool camera_over_water = false;    // the player's camera stays above water as it does above ground
    std::span<const int> watched = {}; // display numbers of the buildings that mission and HUD ask for
    ISH_SHADOW_FALLS shadow = kShadowOnMap;
    ISH_SHADOW db_shadow = kSunShadow;
};
