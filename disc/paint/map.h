// Maps of battlefields, and the signs on them.
#pragma once
#include "disc/paint/look.h"

// Fills the clip with the land's heights as tints, with a line on every second step.
void map_ground(cairo_t *c, const std::vector<Hill> &hills);
void map_water(cairo_t *c, const Points &river, double wide);
// Marks the land within these corners as held by VORX.
void map_held(cairo_t *c, const Points &corners);
void map_way(cairo_t *c, const Points &way); // with a point at its end

void map_player(cairo_t *c, double x, double y);
void map_wingman(cairo_t *c, double x, double y);
void map_carrier(cairo_t *c, double x, double y);
void map_enemy(cairo_t *c, double x, double y, Side side); // of VORX a half-round, of QUIR a lozenge
// Theirs is to be reached or destroyed, and ours to be kept: in the colours that the radar has for them.
enum Goal { kTheirs, kOurs };
void map_goal(cairo_t *c, double x, double y, char letter, Goal whose);
void map_lesser_goal(cairo_t *c, double x, double y, Goal whose);
