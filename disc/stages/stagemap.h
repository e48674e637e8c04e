// The map of a stage's mission.
#pragma once
#include "disc/paint/look.h"
#include "disc/stages/stages.h"

// All of it, in a rectangle.
void stage_map(cairo_t *c, const Stage &stage, double x, double y, double w, double h);

// Layer by layer, for films. What the stage wants shown fits into the rectangle, and the map goes on beyond
// it, up to the clip. Forces go by their number in the stage's list.
class StageMap {
public:
    StageMap(const Stage &stage, double x, double y, double w, double h);

    void land(cairo_t *c) const;
    void front(cairo_t *c, double back = 0) const; // with held land and water; `back` towards VORX
    void way(cairo_t *c, size_t force, double grown = 1) const;
    void sign(cairo_t *c, size_t force, double size = 1) const;
    void legend(cairo_t *c, double right, double bottom) const; // the scale, and north

    Point place(size_t force) const { return signs[force]; }
    double radius(size_t force) const; // of the room that its sign takes
    Points way(size_t force) const;

private:
    Point at(Place place) const;
    Points at(const Places &places) const;
    void houses(cairo_t *c, Area area) const;
    void wood(cairo_t *c, Area area) const;
    void spread_signs();

    const Stage &stage;
    Point middle;
    double scale; // units to one of the game's
    Points signs;
};
