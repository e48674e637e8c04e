// Solids of flat faces: what machines and buildings are made of, and pictures of them.
//
// In metres: x to the machine's left, y up, z forward.
#pragma once
#include "disc/paint/look.h"

struct Vec {
    double x, y, z;
};
inline Vec operator+(Vec a, Vec b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline Vec operator-(Vec a, Vec b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline Vec operator*(Vec a, double k) {
    return {a.x * k, a.y * k, a.z * k};
}
double dot(Vec a, Vec b);
Vec cross(Vec a, Vec b);
Vec unit(Vec a);

struct Face {
    std::vector<Vec> corners; // convex, counter-clockwise from outside
    Colour colour;
    bool lamp = false; // shines by itself
    int body = 0;      // faces with the same number close one body; 0: it is only a surface
    Vec normal() const;
};
using Ring = std::vector<Vec>;
using Colours = std::vector<Colour>; // from the lowest band up; the last goes on to the top

struct Solid {
    std::vector<Face> faces;

    Solid &add(const Solid &other);
    Solid &add(Ring corners, Colour colour, bool lamp = false);
    Solid move(double x, double y, double z) const;
    Solid move(Vec way) const { return move(way.x, way.y, way.z); }
    Solid turn(char axis, double degrees) const; // about the origin
    Solid scale(double x, double y, double z) const;
    Solid mirror() const; // left becomes right
    Solid lamp() const;   // shines by itself
    Solid both() const;   // and its mirror image

    // Cuts convex bodies with the plane through `on`. What lies beyond it is gone, and the cut has this
    // colour.
    Solid cut(Vec on, Vec normal, Colour colour) const;
    // Cuts likewise, but with teeth of this width, for damaged pieces.
    Solid torn(Vec on, Vec normal, double width, Colour colour) const;
    // Cuts off those edges of a convex body that are sharper than `degrees`, `width` wide on either side. The
    // new faces are a little lighter.
    Solid bevel(double width, double degrees = 40) const;
};
Colour lighter(Colour colour); // by as much

// A body that is open, or inside out, shows its backs: pieces of it would be missing, and nobody would run
// against them. This says so ("has a hole"), or is null.
const char *fault_of_bodies(const Solid &solid);

// The convex body around some points.
Solid hull(const Ring &points, Colour colour);
Solid hull(const std::vector<Ring> &rings, Colour colour);
// A skin over rings that lie above one another, each counter-clockwise from above; closed at both ends.
Solid loft(const std::vector<Ring> &rings, const Colours &colours);
Solid block(Vec low, Vec high, Colour colour);
// A profile is given from the bottom up, and turned about the y axis.
struct Radius {
    double r, y;
};
struct Band { // the colour from its first point to the next band's
    Colour colour;
    std::vector<Radius> points;
};
Solid lathe(const std::vector<Band> &profile, int sides);
Solid lathe(const std::vector<Radius> &profile, int sides, const Colours &colours, double wide = 1,
            double deep = 1);
// A turned body in one colour. Where the profile bends sharply, the edge is cut off, `width` wide on either
// side.
Solid drum(const std::vector<Radius> &profile, int sides, Colour colour, double width = .06);
Solid dome(double radius, double height, int sides, int steps, Colour colour);
// A tapered prism from one joint to another.
Solid limb(Vec from, Vec to, double from_radius, double to_radius, Colour colour, double phase = 0,
           int sides = 4);
// A spindle with four edges. Its sections are alike, each so many times the shape, and so its sides are flat.
struct Shape {
    double half_width, front, back;
};
struct Section {
    double y, size, z = 0, x = 0;
};
Solid spindle(Shape shape, const std::vector<Section> &sections, Colour colour);

// Machine parts. Joints: a hinge along x, and a ball in the space between two drums.
Solid hinge(double radius, double half_width, Colour colour);
Solid ball(double radius, Colour colour);
Solid piston(Vec from, Vec to, double radius, Colour cylinder, Colour rod);
Solid vent(const Ring &side, int slats, Colour slat, Colour hole); // on a face with four corners

// Returns a part of a face with four corners: from `u0` to `u1` of the way from its first corner to its
// second, and from `v0` to `v1` of the way to the third and fourth.
Ring part_of(const Ring &side, double u0, double v0, double u1, double v1);
Ring lifted(const Ring &side, double by); // off the body that it lies on
// A ring of four corners: a ridge in front, a corner at either side, a spine behind.
Ring kite(double y, double x, double z, double half_width, double front, double back);

struct Light {
    double key[3], fill[3], ambient[3];
};
constexpr Light kStudio{{.74, .72, .66}, {.36, .36, .36}, {.36, .37, .42}};
constexpr Light kShade{{.30, .30, .28}, {.10, .10, .10}, {.74, .73, .74}}; // facets only just told apart

// Paints the solid with its origin at (x, y), at `scale` units to the metre, turned by `yaw` and seen from
// above by `pitch` degrees. With a tint, all but the lamps takes that colour.
void portrait(cairo_t *c, const Solid &solid, double x, double y, double scale, double yaw, double pitch,
              const Light &light = kStudio, const Colour *tint = nullptr);
