#include "disc/solid.h"
#include <algorithm>
#include <cmath>

static Vec operator+(Vec a, Vec b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
static Vec operator-(Vec a, Vec b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
static Vec operator*(Vec a, double k) {
    return {a.x * k, a.y * k, a.z * k};
}
static double dot(Vec a, Vec b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
static Vec cross(Vec a, Vec b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
static Vec unit(Vec a) {
    return a * (1 / std::max(std::sqrt(dot(a, a)), 1e-12));
}
static Vec normal(const Ring &corners) {
    return cross(corners[1] - corners[0], corners[2] - corners[0]);
}

Solid &Solid::add(const Solid &other) {
    faces.insert(faces.end(), other.faces.begin(), other.faces.end());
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

Solid Solid::move(double x, double y, double z) const {
    return each_corner(*this, [&](Vec v) { return v + Vec{x, y, z}; });
}

Solid Solid::turn(char axis, double degrees) const {
    const double c = std::cos(degrees * M_PI / 180), s = std::sin(degrees * M_PI / 180);
    return each_corner(*this, [&](Vec v) {
        return axis == 'x'   ? Vec{v.x, c * v.y - s * v.z, s * v.y + c * v.z}
               : axis == 'y' ? Vec{c * v.x + s * v.z, v.y, c * v.z - s * v.x}
                             : Vec{c * v.x - s * v.y, s * v.x + c * v.y, v.z};
    });
}

Solid Solid::mirror() const {
    Solid other = each_corner(*this, [](Vec v) { return Vec{-v.x, v.y, v.z}; });
    for (Face &face : other.faces)
        std::reverse(face.corners.begin(), face.corners.end());
    return other;
}

Solid loft(const std::vector<Ring> &rings, const Colours &colours) {
    Solid solid;
    for (size_t band = 0; band + 1 < rings.size(); band++) {
        const Ring &low = rings[band], &high = rings[band + 1];
        const Colour colour = colours[std::min(band, colours.size() - 1)];
        for (size_t i = 0; i < low.size(); i++) {
            const size_t next = (i + 1) % low.size();
            solid.add({low[i], low[next], high[next]}, colour);
            solid.add({low[i], high[next], high[i]}, colour);
        }
    }
    solid.add(Ring(rings.front().rbegin(), rings.front().rend()), colours.front());
    solid.add(rings.back(), colours.back());
    return solid;
}

Solid block(Vec low, Vec high, Colour colour) {
    const auto ring = [&](double y) {
        return Ring{{low.x, y, high.z}, {high.x, y, high.z}, {high.x, y, low.z}, {low.x, y, low.z}};
    };
    return loft({ring(low.y), ring(high.y)}, {colour});
}

Solid lathe(const std::vector<Radius> &profile, int sides, const Colours &colours, double wide, double deep) {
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

Solid dome(double radius, double height, int sides, int steps, Colour colour) {
    std::vector<Radius> profile;
    for (int i = 0; i <= steps; i++) {
        const double a = M_PI / 2 * i / steps;
        profile.push_back({std::max(radius * std::cos(a), .02), height * std::sin(a)});
    }
    return lathe(profile, sides, {colour});
}

Solid limb(Vec from, Vec to, double from_radius, double to_radius, Colour colour, double phase) {
    const Vec along = unit(to - from);
    const Vec aside = std::abs(along.z) > .999 ? Vec{1, 0, 0} : unit(cross({0, 0, 1}, along));
    const Vec ahead = cross(aside, along);
    const auto ring = [&](Vec at, double radius) {
        Ring corners;
        for (int i = 0; i < 4; i++) {
            const double a = -M_PI / 2 * (i + phase);
            corners.push_back(at + aside * (radius * std::cos(a)) + ahead * (radius * std::sin(a)));
        }
        return corners;
    };
    return loft({ring(from, from_radius), ring(to, to_radius)}, {colour});
}

Ring kite(double y, double x, double z, double half_width, double front, double back) {
    return {{x, y, front}, {x + half_width, y, z}, {x, y, back}, {x - half_width, y, z}};
}

void portrait(cairo_t *c, const Solid &solid, double x, double y, double scale, double yaw, double pitch,
              const Light &light, const Colour *tint) {
    constexpr int kFine = 4;
    const Vec key = unit({-.45, .75, .55}), fill = unit({.55, -.25, .8});
    const double turn = yaw * M_PI / 180, tilt = pitch * M_PI / 180;

    double left = 0, top = 0, right, bottom;
    cairo_clip_extents(c, &left, &top, &right, &bottom);
    cairo_user_to_device(c, &left, &top);
    cairo_user_to_device(c, &right, &bottom);
    left = std::floor(left), top = std::floor(top);
    const int wide = int(std::ceil(right - left)), high = int(std::ceil(bottom - top));

    struct Sample {
        float depth = 1e9f;
        uint8_t colour[4] = {}; // the last one says that there is something
    };
    std::vector<Sample> samples(size_t(wide) * size_t(high) * kFine * kFine);
    const auto seen = [&](Vec v) { // to samples, and how far away
        const double ahead = v.z * std::cos(turn) - v.x * std::sin(turn);
        double px = x + scale * (v.x * std::cos(turn) + v.z * std::sin(turn));
        double py = y - scale * (v.y * std::cos(tilt) - ahead * std::sin(tilt));
        cairo_user_to_device(c, &px, &py);
        return Vec{(px - left) * kFine, (py - top) * kFine, -(v.y * std::sin(tilt) + ahead * std::cos(tilt))};
    };
    for (const Face &face : solid.faces) {
        const Vec n = unit(normal(face.corners));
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
            const int x0 = std::max(0, int(std::min({p.x, q.x, r.x}))),
                      x1 = std::min(wide * kFine, int(std::max({p.x, q.x, r.x})) + 2);
            const int y0 = std::max(0, int(std::min({p.y, q.y, r.y}))),
                      y1 = std::min(high * kFine, int(std::max({p.y, q.y, r.y})) + 2);
            for (int sy = y0; sy < y1; sy++) {
                for (int sx = x0; sx < x1; sx++) {
                    const double mx = sx + .5, my = sy + .5;
                    const double a = ((q.x - mx) * (r.y - my) - (q.y - my) * (r.x - mx)) / area;
                    const double b = ((r.x - mx) * (p.y - my) - (r.y - my) * (p.x - mx)) / area;
                    if (a < -1e-6 || b < -1e-6 || a + b > 1 + 1e-6)
                        continue;
                    sample.depth = float(a * p.z + b * q.z + (1 - a - b) * r.z);
                    Sample &old = samples[size_t(sy) * size_t(wide * kFine) + size_t(sx)];
                    if (sample.depth < old.depth)
                        old = sample;
                }
            }
        }
    }

    cairo_surface_t *surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, wide, high);
    cairo_surface_flush(surface);
    for (int row = 0; row < high; row++) {
        auto *pixels = reinterpret_cast<uint32_t *>(cairo_image_surface_get_data(surface) +
                                                    row * cairo_image_surface_get_stride(surface));
        for (int column = 0; column < wide; column++) {
            uint32_t sum[4] = {};
            for (int i = 0; i < kFine * kFine; i++)
                for (int k = 0; k < 4; k++)
                    sum[k] += samples[size_t(row * kFine + i / kFine) * size_t(wide * kFine) +
                                      size_t(column * kFine + i % kFine)]
                                  .colour[k];
            const auto mean = [&](int k) { return (sum[k] + kFine * kFine / 2) / (kFine * kFine); };
            pixels[column] = mean(3) << 24 | mean(0) << 16 | mean(1) << 8 | mean(2);
        }
    }
    cairo_surface_mark_dirty(surface);
    cairo_save(c);
    cairo_identity_matrix(c);
    cairo_set_source_surface(c, surface, left, top);
    cairo_paint(c);
    cairo_restore(c);
    cairo_surface_destroy(surface);
}
