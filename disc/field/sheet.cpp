// A field from above, for its author: the play area in white, the machines' routes in yellow, the field
// units' in blue or, in the air, dashed, and the targets in red.
#include "disc/field/files.h"
#include "disc/paint/png.h"

namespace kit {

constexpr double kUnitsPerPixel = 40;

Bytes picture_from_above(const Field &field) {
    const FIELD &sizes = field.stage.field;
    const int wide = int(sizes.plates_x * kPlateSize / kUnitsPerPixel),
              high = int(sizes.plates_z * kPlateSize / kUnitsPerPixel);
    const auto at = [&](Place p) { return Point{p.x / kUnitsPerPixel, high - p.z / kUnitsPerPixel}; };
    const auto lit = [](Colour colour, double light) {
        return mix(colour, light > 0 ? kWhite : Colour{0}, std::min(std::abs(light), .6));
    };
    const auto draw_line = [&](cairo_t *c, const Places &places, Colour colour) {
        Points points;
        for (const Place p : places)
            points.push_back(at(p));
        line(c, points, colour, 1.2);
        disc(c, points[0].x, points[0].y, 3, colour);
    };

    const Painting picture = paint(wide, high, [&](cairo_t *c) {
        cairo_identity_matrix(c);
        for (int y = 0; y < high; y += 2)
            for (int x = 0; x < wide; x += 2) {
                const Place p = {(x + 1) * kUnitsPerPixel, (high - y - 1) * kUnitsPerPixel};
                const size_t plate = size_t(int(p.z / kPlateSize) * sizes.plates_x + int(p.x / kPlateSize));
                const double slope =
                    (field.height({p.x + 40, p.z - 40}) - field.height({p.x - 40, p.z + 40})) / 113;
                box(c, x, y, 2, 2,
                    field.plate_flags[plate] & kPlateNoGround
                        ? kNight
                        : lit(field.surfaces[size_t(field.surface(p))].light, slope));
            }
        for (const Field::Object &object : field.objects) {
            const Kind &kind = field.all_kinds[size_t(object.kind)];
            const double s = std::sin(object.heading * M_PI / 180), k = std::cos(object.heading * M_PI / 180);
            for (const Body::Piece &piece : kind.states[0].pieces)
                for (const Face &face : piece.solid.faces) {
                    Points corners;
                    for (const Vec v : face.corners)
                        corners.push_back(at({object.at.x + 10 * (v.z * s - v.x * k),
                                              object.at.z + 10 * (v.z * k + v.x * s)}));
                    const Vec n = face.normal();
                    if (n.y > .05)
                        shape(c, corners,
                              kind.nature == kWater ? faint(face.colour, .5)
                                                    : lit(face.colour, .2 * (n.x * k - n.z * s) - .2));
                }
            if (kind.target)
                disc(c, at(object.at).x, at(object.at).y, 4, kDamage);
        }
        for (const ISH_AREA_SET set : sizes.ish_area_work_tbl)
            for (const ISH_AREA &a : set)
                draw_line(c,
                          {{a.x_min, a.z_min},
                           {a.x_max, a.z_min},
                           {a.x_max, a.z_max},
                           {a.x_min, a.z_max},
                           {a.x_min, a.z_min}},
                          kWhite);
        for (const Places &route : field.routes)
            draw_line(c, route, kWarning);
        for (const Unit &unit : field.units) {
            const double dash = 5;
            cairo_set_dash(c, &dash, !unit.heights.empty(), 0);
            draw_line(c, unit.way, {0x0060D0, .6});
        }
    });
    return png_file(picture);
}

} // namespace kit
