// The play area: a set of boxes, and the outlines that radar and map draw of it.
#include "prg/gm/field/field_core.h"

ISH_AREA_POINT area_point_list[kAreaPoints], warn_point_list[kAreaPoints];
int area_point_cnt, warn_point_cnt;
ISH_AREA_SET ish_area_work;

namespace {

const ISH_AREA *box_around(float x, float z, float inset) {
    const auto box = std::ranges::find_if(ish_area_work, [=](const ISH_AREA &b) {
        return x >= b.x_min + inset && x <= b.x_max - inset && z >= b.z_min + inset && z <= b.z_max - inset;
    });
    return box == ish_area_work.end() ? nullptr : &*box;
}

// The nearest line beyond `at`, in the direction of `sign`, on which an edge of any box lies.
float next_edge(float at, float sign, float ISH_AREA::*low, float ISH_AREA::*high, float inset) {
    float nearest = INFINITY;
    for (const ISH_AREA &box : ish_area_work)
        for (const float edge : {box.*low + inset, box.*high - inset})
            if ((edge - at) * sign > 0)
                nearest = std::min(nearest, (edge - at) * sign);
    return at + nearest * sign;
}

// Walk round the union of the boxes, each made smaller by `inset`, and note its corners. The walk sets out
// down the left edge of the leftmost box, and keeps the area at the same hand.
int outline(ISH_AREA_POINT (&points)[kAreaPoints], float inset) {
    const ISH_AREA &leftmost = *std::ranges::min_element(
        ish_area_work, {}, [](const ISH_AREA &box) { return std::pair(box.x_min, -box.z_max); });
    const VECTOR start = {leftmost.x_min + inset, 0, leftmost.z_max - inset, 1};
    VECTOR at = start, way = {0, 0, -1, 0};
    int count = 0;
    points[count++].pos = start;
    for (;;) {
        if (way.x != 0)
            at.x = next_edge(at.x, way.x, &ISH_AREA::x_min, &ISH_AREA::x_max, inset);
        else
            at.z = next_edge(at.z, way.z, &ISH_AREA::z_min, &ISH_AREA::z_max, inset);
        if (at.x == start.x && at.z == start.z)
            return count;
        const VECTOR inwards = {-way.z, 0, way.x, 0};
        const auto holds = [&](const VECTOR &p) { return box_around(p.x, p.z, inset); };
        if (!holds(at + way + inwards))
            way = inwards;
        else if (holds(at + way - inwards))
            way = inwards * -1;
        else
            continue;
        if (count == kAreaPoints)
            machine::stop("the play area has no outline of up to %d points", kAreaPoints);
        points[count++].pos = at;
    }
}

} // namespace

void giSetAreaPoint(int area) {
    if (!ish_map.stage || size_t(area) >= ish_map.stage->ish_area_work_tbl.size())
        return;
    ish_area_work = ish_map.stage->ish_area_work_tbl[area];
    area_point_cnt = outline(area_point_list, 0);
    warn_point_cnt = ish_map.stage->has_warning_zone ? outline(warn_point_list, kWarningBand) : 0;
    if (ish_hooks.area_changed)
        ish_hooks.area_changed();
}

const ISH_AREA *giFindArea(const VECTOR &pos) {
    return box_around(pos.x, pos.z, 0);
}

int giCheckArea(const VECTOR &pos) {
    return box_around(pos.x, pos.z, kWarningBand) ? kWithinArea
           : giFindArea(pos)                      ? kNearAreaEdge
                                                  : kOutsideArea;
}
