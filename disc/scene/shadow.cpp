// The game draws no shadows of machines in a scene, so the dummy brings them: the outline of each as it
// stands, laid along the sunlight on level ground.
#include "disc/scene/staging.h"
#include "disc/units/machines.h"
#include <algorithm>

namespace {

struct Span {
    double from, to; // from west to east
};

// Where the line of this z runs through the faces.
std::vector<Span> spans(const std::vector<Ring> &faces, double z) {
    constexpr double kJoined = 8; // narrower gaps close
    std::vector<Span> all;
    for (const Ring &face : faces) {
        Span span = {1e9, -1e9};
        for (size_t i = 0; i < face.size(); i++) {
            const Vec a = face[i], b = face[(i + 1) % face.size()];
            if ((a.z < z) == (b.z < z))
                continue;
            const double x = std::lerp(a.x, b.x, (z - a.z) / (b.z - a.z));
            span = {std::min(span.from, x), std::max(span.to, x)};
        }
        if (span.from < span.to)
            all.push_back(span);
    }
    std::ranges::sort(all, {}, &Span::from);
    std::vector<Span> joined;
    for (const Span span : all)
        if (!joined.empty() && span.from < joined.back().to + kJoined)
            joined.back().to = std::max(joined.back().to, span.to);
        else
            joined.push_back(span);
    return joined;
}

} // namespace

Vec sunlight(const Staging &staging) {
    const int *const degrees = staging.stage.field.ish_stage_env[0].light_dir[0];
    return headed({0, std::sin(degrees[0] * kDegree), std::cos(degrees[0] * kDegree)}, degrees[1]);
}

std::vector<Ring> shadow_of(const Staging &staging, int slot) {
    constexpr double kStrip = 6;
    const Vec light = sunlight(staging);
    const double heading = staging.actings.at(slot).way[size_t(staging.frames / 2)].heading;
    std::vector<Ring> faces;
    Span reach = {1e9, -1e9};
    for (const Face &face : machine_standing(staging.type_of(slot).name).faces) {
        Ring &fallen = faces.emplace_back();
        for (const Vec corner : face.corners) {
            const Vec v = headed(Vec{-corner.x, corner.y, corner.z} * kUnitsPerMetre, heading);
            fallen.push_back(v - light * (v.y / light.y));
            reach = {std::min(reach.from, fallen.back().z), std::max(reach.to, fallen.back().z)};
        }
    }
    std::vector<Ring> strips;
    for (double z = reach.from; z < reach.to; z += kStrip) {
        std::vector<Span> south = spans(faces, z), north = spans(faces, z + kStrip);
        if (south.size() != north.size()) // An arm or a leg ends here.
            south = north = spans(faces, z + kStrip / 2);
        for (size_t i = 0; i < south.size(); i++)
            strips.push_back({{south[i].from, 0, z},
                              {south[i].to, 0, z},
                              {north[i].to, 0, z + kStrip},
                              {north[i].from, 0, z + kStrip}});
    }
    return strips;
}
