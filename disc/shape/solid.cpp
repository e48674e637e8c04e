/*
 * Builds solids out of flat coloured faces, reshapes them and draws pictures of them. A face's
 * corners run counterclockwise as seen from outside; normals, cuts, the check of bodies and the
 * drawing rely on that order. Faces with the same body number enclose one body together, and 0
 * marks surfaces that enclose nothing. Shapes are made by loft() from rings or by hull() from
 * loose points, both of which use number 1, and add() renumbers bodies when solids are joined.
 * cut() closes what it opens, and torn() and bevel() are made of cuts.
 */
#include "disc/shape/solid.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

double dot(Vec a, Vec b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
Vec cross(Vec a, Vec b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
Vec unit(Vec a) {
    // The floor on the length keeps a zero vector zero instead of dividing by 0.
    return a * (1 / std::max(std::sqrt(dot(a, a)), 1e-12));
}

constexpr double kSame = 1e-4; // points nearer than this are one

static bool same(Vec a, Vec b) {
    return dot(a - b, a - b) < kSame * kSame;
}

Vec Face::normal() const {
    // Adds up a fan of triangles from the first corner, each weighted by its area, so a sliver
    // hardly tilts the result. Fewer than three corners give a zero vector.
    Vec sum = {};
    for (size_t i = 2; i < corners.size(); i++)
        sum = sum + cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
    return unit(sum);
}

// The highest body number in use, or 0 if there are only surfaces.
static int bodies(const Solid &solid) {
    int most = 0;
    for (const Face &face : solid.faces)
        most = std::max(most, face.body);
    return most;
}

Solid &Solid::add(const Solid &other) {
    // Must be read before the new faces go in. If this solid uses 1 and 2, the other's body 1
    // becomes 3, while its surfaces stay 0.
    const int first = bodies(*this);
    const size_t old = faces.size();
    faces.insert(faces.end(), other.faces.begin(), other.faces.end());
    for (size_t i = old; i < faces.size(); i++)
        if (faces[i].body)
            faces[i].body += first;
    return *this;
}

Solid &Solid::add(Ring corners, Colour colour, bool lamp) {
    faces.push_back({std::move(corners), colour, lamp});
    return *this;
}

template <class F> static Solid each_corner(Solid solid, F f) {
    for (Face &face : solid.faces)
        for (Vec &v : face.corners)
            v = f(v);
    return solid;
}

static Solid inside_out(Solid solid) {
    for (Face &face : solid.faces)
        std::reverse(face.corners.begin(), face.corners.end());
    return solid;
}

Solid Solid::move(double x, double y, double z) const {
    return each_corner(*this, [&](Vec v) { return v + Vec{x, y, z}; });
}

Solid Solid::turn(char axis, double degrees) const {
    // Right-handed: 90 degrees take y to z about x, z to x about y, and x to y about z. Any letter
    // but x and y counts as z.
    const double c = std::cos(degrees * M_PI / 180), s = std::sin(degrees * M_PI / 180);
    return each_corner(*this, [&](Vec v) {
        return axis == 'x'   ? Vec{v.x, c * v.y - s * v.z, s * v.y + c * v.z}
               : axis == 'y' ? Vec{c * v.x + s * v.z, v.y, c * v.z - s * v.x}
                             : Vec{c * v.x - s * v.y, s * v.x + c * v.y, v.z};
    });
}

Solid Solid::scale(double x, double y, double z) const {
    const Solid other = each_corner(*this, [&](Vec v) { return Vec{x * v.x, y * v.y, z * v.z}; });
    // One or three negative factors mirror the solid, which would leave its faces looking inwards,
    // so their corners are reversed. Two negative factors amount to a half turn and need nothing.
    return x * y * z < 0 ? inside_out(other) : other;
}

Solid Solid::mirror() const {
    return scale(-1, 1, 1);
}

Solid Solid::both() const {
    // add() gives the twin body numbers of its own, so the two stay separate bodies even where
    // they touch.
    return Solid(*this).add(mirror());
}

Solid Solid::lamp() const {
    Solid other = *this;
    for (Face &face : other.faces)
        face.lamp = true;
    return other;
}

// Puts the corners of a convex face in order, as seen from where `normal` points.
static Ring around(const Ring &all, Vec normal) {
    // Takes at least one point, all in one plane and in any order, and sorts them by angle about
    // their middle. Points on a single line give no corners at all, which is why callers test for
    // more than 2.
    Ring points;
    Vec middle = {};
    for (const Vec p : all)
        if (std::none_of(points.begin(), points.end(), [&](Vec q) { return same(p, q); })) {
            points.push_back(p);
            middle = middle + p;
        }
    middle = middle * (1 / double(points.size()));
    const Vec right = unit(points[0] - middle), up = cross(normal, right);
    const auto angle = [&](Vec p) { return std::atan2(dot(p - middle, up), dot(p - middle, right)); };
    std::sort(points.begin(), points.end(), [&](Vec a, Vec b) { return angle(a) < angle(b); });
    Ring corners;
    for (size_t i = 0, n = points.size(); i < n; i++) { // those in the middle of an edge aren't corners
        const Vec before = points[(i + n - 1) % n], p = points[i], after = points[(i + 1) % n];
        // This is the sine of the turn at p: 1 at a square's corner, 0 along a straight edge.
        if (dot(cross(unit(p - before), unit(after - p)), normal) > 1e-4)
            corners.push_back(p);
    }
    return corners;
}

// Tries the plane through every three points and keeps those that have all points on one side. A
// cube's 8 points make 56 triples; the four triples within a side find the same four points, and
// only the first of them makes a face. The work grows with the fourth power of the number of
// points.
Solid hull(const Ring &points, Colour colour) {
    Solid solid;
    std::set<std::vector<size_t>> found;
    const size_t n = points.size();
    for (size_t i = 0; i < n; i++)
        for (size_t k = i + 1; k < n; k++)
            for (size_t l = k + 1; l < n; l++) {
                const Vec way = cross(points[k] - points[i], points[l] - points[i]);
                // The three points lie on one line, or two coincide, so they give no plane.
                if (dot(way, way) < 1e-12)
                    continue;
                Vec normal = unit(way);
                double above = 0, below = 0;
                std::vector<size_t> on;
                for (size_t p = 0; p < n; p++) {
                    const double height = dot(points[p] - points[i], normal);
                    above = std::max(above, height), below = std::min(below, height);
                    if (std::abs(height) < kSame)
                        on.push_back(p);
                }
                // With points on both sides the plane runs through the inside. The insert fails if
                // an earlier triple has found the same face.
                if ((above > kSame && below < -kSame) || !found.insert(on).second)
                    continue;
                // The other points lie above, so outwards is the opposite way.
                if (above > kSame)
                    normal = normal * -1;
                Ring corners;
                for (const size_t p : on)
                    corners.push_back(points[p]);
                corners = around(corners, normal);
                if (corners.size() > 2)
                    solid.faces.push_back({corners, colour, false, 1});
            }
    return solid;
}

Solid hull(const std::vector<Ring> &rings, Colour colour) {
    Ring all;
    for (const Ring &ring : rings)
        all.insert(all.end(), ring.begin(), ring.end());
    return hull(all, colour);
}

// The area vectors of a closed body's faces add up to zero, and tetrahedra from one of its corners
// add up to a positive volume if the faces look outwards. Bodies are tested one by one, by number.
// Null means that neither test failed.
const char *fault_of_bodies(const Solid &solid) {
    struct Sums {
        Vec start, way = {};
        double area = 0, volume = 0;
    };
    std::map<int, Sums> all;
    for (const Face &face : solid.faces) {
        Sums &sums = all.try_emplace(face.body, Sums{face.corners[0]}).first->second;
        for (size_t i = 2; i < face.corners.size(); i++) {
            const Vec a = face.corners[0] - sums.start, b = face.corners[i - 1] - sums.start,
                      c = face.corners[i] - sums.start, way = cross(b - a, c - a);
            sums.way = sums.way + way;
            sums.area += std::sqrt(dot(way, way));
            sums.volume += dot(a, cross(b, c));
        }
    }
    all.erase(0); // surfaces
    for (const auto &[number, sums] : all) {
        // Both sums are twice the real area. A unit cube without its lid leaves 2 against 10, far
        // over the limit. The limit is relative, so that rounding in a large body doesn't count as
        // a hole.
        if (std::sqrt(dot(sums.way, sums.way)) > 1e-3 * sums.area)
            return "has a hole";
        if (sums.volume < 0)
            return "is inside out";
    }
    return nullptr;
}

// Keeps what lies on the side that `normal` points away from. The new side is made from the points
// where faces meet the plane, put in order by around(), so the section has to be convex.
static Solid cut_body(const Solid &whole, Vec on, Vec normal, Colour colour) {
    const std::vector<Face> &faces = whole.faces;
    const auto beyond = [&](Vec v) { return dot(v - on, normal) > kSame; };
    // A body that at most touches the plane comes back unchanged, so a side lying in the plane
    // keeps its own colour.
    if (std::none_of(faces.begin(), faces.end(), [&](const Face &face) {
            return std::any_of(face.corners.begin(), face.corners.end(), beyond);
        }))
        return whole;
    Solid rest;
    Ring edge;
    for (const Face &face : faces) {
        Face part = face;
        part.corners.clear();
        const auto keep = [&](Vec v) {
            if (part.corners.empty() || (!same(v, part.corners.back()) && !same(v, part.corners.front())))
                part.corners.push_back(v);
        };
        for (size_t i = 0; i < face.corners.size(); i++) {
            const Vec a = face.corners[i], b = face.corners[(i + 1) % face.corners.size()];
            const double da = dot(a - on, normal), db = dot(b - on, normal);
            if (da < kSame)
                keep(a);
            if (std::abs(da) < kSame)
                edge.push_back(a);
            if ((da < -kSame && db > kSame) || (da > kSame && db < -kSame)) {
                // The two distances have opposite signs: with da = -1 and db = 3, p is a quarter
                // of the way from a to b.
                const Vec p = a + (b - a) * (da / (da - db));
                keep(p);
                edge.push_back(p);
            }
        }
        // Drops faces shrunk to a line or a point, and those lying in the plane, which would
        // double the new side.
        if (part.corners.size() < 3 || std::all_of(part.corners.begin(), part.corners.end(),
                                                   [&](Vec v) { return dot(v - on, normal) > -kSame; }))
            continue;
        rest.faces.push_back(part);
    }
    // Surfaces have no inside, so they are left open.
    if (edge.size() > 2 && faces[0].body) {
        const Ring corners = around(edge, normal);
        if (corners.size() > 2)
            rest.faces.push_back({corners, colour, false, faces[0].body});
    }
    return rest;
}

Solid Solid::cut(Vec on, Vec normal, Colour colour) const {
    // Bodies are cut separately, because around() would stretch one side across the sections of
    // two. Slot 0 is for surfaces. The numbers come out distinct but with gaps: if all of 1, 2 and
    // 3 remain, they become 1, 3 and 6.
    std::vector<Solid> bodies(size_t(::bodies(*this)) + 1);
    for (const Face &face : faces)
        bodies[size_t(face.body)].faces.push_back(face);
    Solid rest;
    for (const Solid &body : bodies)
        if (!body.faces.empty())
            rest.add(cut_body(body, on, unit(normal), colour));
    return rest;
}

Solid Solid::torn(Vec on, Vec normal, double width, Colour colour) const {
    // Slices the solid along a direction in the plane and gives the slices slanted ends, by turns
    // rising and falling. The teeth stand `width` out beyond the plane and are twice as wide at
    // the base. `width` must be above 0, or the loop wouldn't advance.
    normal = unit(normal);
    // Normals near x use z instead, since their cross product with x would nearly vanish.
    const Vec along = unit(cross(normal, std::abs(normal.x) < .7 ? Vec{1, 0, 0} : Vec{0, 0, 1}));
    // With no faces, low stays above high and the result is empty.
    double low = 1e9, high = -1e9;
    for (const Face &face : faces)
        for (const Vec v : face.corners) {
            low = std::min(low, dot(v - on, along));
            high = std::max(high, dot(v - on, along));
        }
    Solid rest;
    for (double slope = 1; low < high; low += width, slope = -slope) {
        const Vec from = on + along * low, to = from + along * width;
        // Two cuts bound the slice. The third plane climbs from 0 at `from` to `width` at `to`, or
        // falls from `width` to 0 when slope is -1, so neighbouring slants meet.
        rest.add(cut(from, along * -1, colour)
                     .cut(to, along, colour)
                     .cut(slope > 0 ? from : to, normal - along * slope, colour));
    }
    return rest;
}

Colour lighter(Colour colour) {
    return mix(colour, kWhite, .16);
}

Solid Solid::bevel(double width, double degrees) const {
    // Edges are looked for among the original faces, so the new strips aren't bevelled in turn.
    // Each cut runs through the whole solid, which suits convex shapes: on others it also takes
    // off whatever else lies beyond the plane.
    Solid rest = *this;
    for (size_t f = 0; f < faces.size(); f++)
        for (size_t g = f + 1; g < faces.size(); g++) {
            const Vec n = faces[f].normal(), m = faces[g].normal();
            // Rounding can bring the product just past 1, where acos has no value.
            const double between = std::acos(std::clamp(dot(n, m), -1.0, 1.0));
            if (between < degrees * M_PI / 180)
                continue;
            Ring shared;
            for (const Vec a : faces[f].corners)
                for (const Vec b : faces[g].corners)
                    if (same(a, b))
                        shared.push_back(a);
            // Two shared corners make an edge. This also leaves out opposite sides, whose normals
            // add up to zero and give no direction to cut in.
            if (shared.size() != 2)
                continue;
            const Vec out = unit(n + m);
            // At this depth the cut takes `width` off both faces whatever their angle; at 90
            // degrees the plane lies .707 of `width` below the edge. The strip's colour comes from
            // the face that looks further up.
            rest = rest.cut(shared[0] - out * (width * std::sin(between / 2)), out,
                            lighter(faces[n.y > m.y ? f : g].colour));
        }
    return rest;
}

Solid loft(const std::vector<Ring> &rings, const Colours &colours) {
    // Rings are listed from bottom to top, each counterclockwise as seen from above and with the
    // same number of corners. `colours` goes by band, and its last entry serves the bands beyond
    // it, so it can't be empty.
    Solid solid;
    // Coinciding corners are dropped, so a ring that has shrunk to a point gives triangles along
    // its band and no end face.
    const auto face = [&](const Ring &all, Colour colour) {
        Ring corners;
        for (const Vec v : all)
            if (corners.empty() || (!same(v, corners.back()) && !same(v, corners.front())))
                corners.push_back(v);
        if (corners.size() > 2)
            solid.faces.push_back({corners, colour, false, 1});
    };
    for (size_t band = 0; band + 1 < rings.size(); band++) {
        const Ring &low = rings[band], &high = rings[band + 1];
        const Colour colour = colours[std::min(band, colours.size() - 1)];
        for (size_t i = 0; i < low.size(); i++) {
            const size_t next = (i + 1) % low.size();
            const Vec up = cross(low[next] - low[i], high[next] - low[i]);
            // One face will do if the fourth corner lies in the plane of the other three. A
            // twisted quad becomes two triangles, which are flat by nature.
            if (std::abs(dot(unit(up), high[i] - low[i])) < kSame) {
                face({low[i], low[next], high[next], high[i]}, colour);
            } else {
                face({low[i], low[next], high[next]}, colour);
                face({low[i], high[next], high[i]}, colour);
            }
        }
    }
    // The bottom looks down, so its ring is taken backwards.
    face(Ring(rings.front().rbegin(), rings.front().rend()), colours.front());
    face(rings.back(), colours.back());
    return solid;
}

Solid block(Vec low, Vec high, Colour colour) {
    const auto ring = [&](double y) {
        return Ring{{low.x, y, high.z}, {high.x, y, high.z}, {high.x, y, low.z}, {low.x, y, low.z}};
    };
    return loft({ring(low.y), ring(high.y)}, {colour});
}

Solid lathe(const std::vector<Radius> &profile, int sides, const Colours &colours, double wide, double deep) {
    // The corners are half a step off, so a flat side looks straight ahead. `r` reaches to the
    // corners: with 8 sides the flats are at .92 of it. The profile must run upwards, or the faces
    // would look inwards.
    std::vector<Ring> rings;
    for (const Radius &p : profile) {
        Ring ring;
        for (int i = 0; i < sides; i++) {
            const double a = 2 * M_PI * (i + .5) / sides;
            ring.push_back({wide * p.r * std::sin(a), p.y, deep * p.r * std::cos(a)});
        }
        rings.push_back(ring);
    }
    return loft(rings, colours);
}

Solid lathe(const std::vector<Band> &profile, int sides) {
    std::vector<Radius> points;
    Colours colours;
    for (const Band &band : profile) {
        points.insert(points.end(), band.points.begin(), band.points.end());
        // Filling up to the number of points so far gives a strip the colour of its lower point.
        // With bands of 2 and 3 points, the strip that joins them has the first one's colour.
        colours.resize(points.size(), band.colour);
    }
    return lathe(points, sides, colours);
}

Solid drum(const std::vector<Radius> &profile, int sides, Colour colour, double width) {
    // Starting on the axis makes the bottom a strip of its own; loft() closes the top.
    std::vector<Radius> cut = {{0, profile[0].y}};
    Colours colours = {colour};
    for (size_t i = 0; i < profile.size(); i++) {
        // Beyond both ends the profile goes on to the axis.
        const Radius p = profile[i], before = i ? profile[i - 1] : Radius{0, p.y},
                     after = i + 1 < profile.size() ? profile[i + 1] : Radius{0, p.y};
        const Vec in = {p.r - before.r, p.y - before.y, 0}, out = {after.r - p.r, after.y - p.y, 0};
        // The product is the sine of the turn, so outward corners between 30 and 150 degrees are
        // bevelled. At the top of an upright side, (1, 2) with a width of .2 becomes (1, 1.8) and
        // (.8, 2), with a lighter strip between them.
        if (p.r > width && cross(unit(in), unit(out)).z > .5) {
            const Vec a = unit(in) * -width, b = unit(out) * width;
            cut.push_back({p.r + a.x, p.y + a.y});
            cut.push_back({p.r + b.x, p.y + b.y});
            colours.push_back(lighter(colour));
        } else {
            cut.push_back(p);
        }
        colours.push_back(colour);
    }
    return lathe(cut, sides, colours);
}

Solid dome(double radius, double height, int sides, int steps, Colour colour) {
    std::vector<Radius> profile;
    for (int i = 0; i <= steps; i++) {
        const double a = M_PI / 2 * i / steps;
        // The radius at the top is set to exactly 0, so that the last ring is a single point.
        profile.push_back({i < steps ? radius * std::cos(a) : 0, height * std::sin(a)});
    }
    return lathe(profile, sides, {colour});
}

Solid limb(Vec from, Vec to, double from_radius, double to_radius, Colour colour, double phase, int sides) {
    const Vec along = unit(to - from);
    // For a limb along z the cross product would vanish, so x stands in. `from` and `to` must
    // differ, or there is no direction at all.
    const Vec aside = std::abs(along.z) > .999 ? Vec{1, 0, 0} : unit(cross({0, 0, 1}, along));
    const Vec ahead = cross(aside, along);
    const auto ring = [&](Vec at, double radius) {
        Ring corners;
        for (int i = 0; i < sides; i++) {
            // The minus makes the ring run counterclockwise as seen from `to`, as loft() needs it.
            // A phase of .5 turns it by half a side.
            const double a = -2 * M_PI * (i + phase) / sides;
            corners.push_back(at + aside * (radius * std::cos(a)) + ahead * (radius * std::sin(a)));
        }
        return corners;
    };
    return loft({ring(from, from_radius), ring(to, to_radius)}, {colour});
}

Ring part_of(const Ring &side, double u0, double v0, double u1, double v1) {
    // u runs from corner 0 to corner 1 and v from there towards corners 3 and 2, so 0, 0, 1, 1
    // gives back the whole side.
    const auto at = [&](double u, double v) {
        return (side[0] * (1 - u) + side[1] * u) * (1 - v) + (side[3] * (1 - u) + side[2] * u) * v;
    };
    return {at(u0, v0), at(u1, v0), at(u1, v1), at(u0, v1)};
}

Ring kite(double y, double x, double z, double half_width, double front, double back) {
    // `front` and `back` are positions on the z axis, while `half_width` is measured from x.
    return {{x, y, front}, {x + half_width, y, z}, {x, y, back}, {x - half_width, y, z}};
}

Ring lifted(const Ring &side, double by) {
    const Vec out = Face{side, {}}.normal();
    Ring other;
    for (const Vec v : side)
        other.push_back(v + out * by);
    return other;
}

Solid spindle(Shape shape, const std::vector<Section> &sections, Colour colour) {
    std::vector<Ring> rings;
    // `size` scales the outline about the section's own x and z. Sections must be listed upwards,
    // as loft() takes them in this order.
    for (const Section &s : sections)
        rings.push_back(kite(s.y, s.x, s.z, shape.half_width * s.size, s.z + shape.front * s.size,
                             s.z - shape.back * s.size));
    return loft(rings, {colour});
}

Solid hinge(double radius, double half_width, Colour colour) {
    // drum() stands along y, and the turn lays it along x.
    return drum({{radius, -half_width}, {radius, half_width}}, 8, colour, radius * .2).turn('z', 90);
}

Solid ball(double radius, Colour colour) {
    std::vector<Radius> profile;
    // The angles go from -1.1 to 1.1 radians, so the ball ends in flat caps at .89 of the radius.
    for (int i = -2; i <= 2; i++)
        profile.push_back({radius * std::cos(i * .55), radius * std::sin(i * .55)});
    return lathe(profile, 8, {colour});
}

Solid piston(Vec from, Vec to, double radius, Colour cylinder, Colour rod) {
    const Vec middle = from + (to - from) * .55;
    return limb(from, middle, radius, radius, cylinder, .5, 6)
        .add(limb(middle, to, radius * .5, radius * .5, rod, .5));
}

Solid vent(const Ring &side, int slats, Colour slat, Colour hole) {
    Solid s;
    s.add(lifted(side, .04), hole);
    for (int i = 0; i < slats; i++) {
        // A slat takes .15 to .7 of its share of the side: the first of two runs from .075 to .35.
        // It is a wedge, level with the side along one edge and .13 out along the other, and the
        // hole's colour shows between slats.
        const Ring back = part_of(side, .03, (i + .15) / slats, .97, (i + .7) / slats),
                   front = lifted(back, .13);
        s.add(hull({back[0], back[1], back[2], back[3], front[3], front[2]}, slat));
    }
    return s;
}

void portrait(cairo_t *c, const Solid &solid, double x, double y, double scale, double yaw, double pitch,
              const Light &light, const Colour *tint) {
    constexpr int kFine = 4;
    // These directions are in the model's space, as are the normals, so a face keeps its shade at
    // any yaw and pitch.
    const Vec key = unit({-.45, .75, .55}), fill = unit({.55, -.25, .8});
    const double turn = yaw * M_PI / 180, tilt = pitch * M_PI / 180;

    const Pixels pixels = clipped_pixels(c);
    const int wide = pixels.wide, high = pixels.high;

    struct Sample {
        float depth = 1e9f;
        uint8_t colour[4] = {}; // the last one says that there is something
    };
    std::vector<Sample> samples(size_t(wide) * size_t(high) * kFine * kFine);
    const auto seen = [&](Vec v) { // to samples, and how far away
        // A parallel view from in front, where a positive pitch looks down from above. The depth
        // is negated so that less means nearer.
        const double ahead = v.z * std::cos(turn) - v.x * std::sin(turn);
        double px = x + scale * (v.x * std::cos(turn) + v.z * std::sin(turn));
        double py = y - scale * (v.y * std::cos(tilt) - ahead * std::sin(tilt));
        cairo_user_to_device(c, &px, &py);
        return Vec{(px - pixels.left) * kFine, (py - pixels.top) * kFine,
                   -(v.y * std::sin(tilt) + ahead * std::cos(tilt))};
    };
    for (const Face &face : solid.faces) {
        const Vec n = face.normal();
        // Lamps keep their own colour, untouched by tint and light.
        const Colour own = tint && !face.lamp ? *tint : face.colour;
        Sample sample;
        for (int k = 0; k < 3; k++) {
            const double base = own.rgb >> (16 - 8 * k) & 255;
            const double lit = light.ambient[k] + light.key[k] * std::max(0.0, dot(n, key)) +
                               light.fill[k] * std::max(0.0, dot(n, fill));
            sample.colour[k] = uint8_t(std::min(255.0, face.lamp ? base : base * lit));
        }
        sample.colour[3] = 255;
        for (size_t i = 2; i < face.corners.size(); i++) {
            const Vec p = seen(face.corners[0]), q = seen(face.corners[i - 1]), r = seen(face.corners[i]);
            const double area = (q.x - p.x) * (r.y - p.y) - (q.y - p.y) * (r.x - p.x);
            if (area > -1e-9) // seen from behind: the picture's y runs downwards
                continue;
            // The triangle's box, kept within the picture. The 2 makes up for rounding down and
            // for the end being exclusive.
            const int x0 = std::max(0, int(std::min({p.x, q.x, r.x}))),
                      x1 = std::min(wide * kFine, int(std::max({p.x, q.x, r.x})) + 2);
            const int y0 = std::max(0, int(std::min({p.y, q.y, r.y}))),
                      y1 = std::min(high * kFine, int(std::max({p.y, q.y, r.y})) + 2);
            for (int sy = y0; sy < y1; sy++) {
                for (int sx = x0; sx < x1; sx++) {
                    const double mx = sx + .5, my = sy + .5;
                    // a, b and what is left to 1 are the weights of p, q and r at the sample's
                    // middle. The slack in the test keeps seams from opening between neighbours.
                    // Without perspective, depth can be mixed by the same weights.
                    const double a = ((q.x - mx) * (r.y - my) - (q.y - my) * (r.x - mx)) / area;
                    const double b = ((r.x - mx) * (p.y - my) - (r.y - my) * (p.x - mx)) / area;
                    if (a < -1e-6 || b < -1e-6 || a + b > 1 + 1e-6)
                        continue;
                    sample.depth = float(a * p.z + b * q.z + (1 - a - b) * r.z);
                    Sample &old = samples[size_t(sy) * size_t(wide * kFine) + size_t(sx)];
                    // At equal depth the face drawn first stays.
                    if (sample.depth < old.depth)
                        old = sample;
                }
            }
        }
    }

    // Empty samples add 0 to colour and alpha alike, so the mean is already premultiplied, as
    // cairo's ARGB pixels are. If 4 of 16 samples are covered, alpha is (1020 + 8) / 16 = 64.
    paint_pixels(c, pixels, [&](int column, int row) {
        uint32_t sum[4] = {};
        for (int i = 0; i < kFine * kFine; i++)
            for (int k = 0; k < 4; k++)
                sum[k] += samples[size_t(row * kFine + i / kFine) * size_t(wide * kFine) +
                                  size_t(column * kFine + i % kFine)]
                              .colour[k];
        const auto mean = [&](int k) { return (sum[k] + kFine * kFine / 2) / (kFine * kFine); };
        return mean(3) << 24 | mean(0) << 16 | mean(1) << 8 | mean(2);
    });
}
