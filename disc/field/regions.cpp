// Lines and regions on a plan.
#include "disc/field/field.h"
#include <algorithm>
#include <cmath>

namespace kit {

double distance(Place a, Place b) {
    return std::sqrt((a.x - b.x) * (a.x - b.x) + (a.z - b.z) * (a.z - b.z));
}

double heading(Place from, Place to) {
    return std::atan2(to.x - from.x, to.z - from.z) * 180 / M_PI;
}

Place towards(Place from, double heading, double far) {
    return {from.x + far * std::sin(heading * M_PI / 180), from.z + far * std::cos(heading * M_PI / 180)};
}

static double to_segment(Place p, Place a, Place b) {
    const double x = b.x - a.x, z = b.z - a.z;
    const double t = std::clamp(((p.x - a.x) * x + (p.z - a.z) * z) / std::max(x * x + z * z, 1.), 0., 1.);
    return distance(p, {a.x + t * x, a.z + t * z});
}

Region within(Area a) {
    return [=](Place p) {
        const double x = std::max(a.west - p.x, p.x - a.east), z = std::max(a.south - p.z, p.z - a.north);
        return x > 0 && z > 0 ? distance({x, z}, {}) : std::max(x, z);
    };
}

Region within(const Places &corners) {
    return [=](Place p) {
        double nearest = 1e9;
        bool inside = false;
        for (Place a = corners.back(); const Place b : corners) {
            nearest = std::min(nearest, to_segment(p, a, b));
            if ((a.z > p.z) != (b.z > p.z) && p.x < a.x + (p.z - a.z) / (b.z - a.z) * (b.x - a.x))
                inside = !inside;
            a = b;
        }
        return inside ? -nearest : nearest;
    };
}

Region around(Place middle, double radius) {
    return [=](Place p) { return distance(p, middle) - radius; };
}

Region along(const Places &line, double wide) {
    return [=](Place p) {
        double nearest = 1e9;
        for (Place a = line.front(); const Place b : line) {
            nearest = std::min(nearest, to_segment(p, a, b));
            a = b;
        }
        return nearest - wide / 2;
    };
}

Region any(const std::vector<Region> &regions) {
    return [=](Place p) {
        double nearest = 1e9;
        for (const Region &region : regions)
            nearest = std::min(nearest, region(p));
        return nearest;
    };
}

Region any(const std::vector<Area> &areas) {
    std::vector<Region> regions;
    for (const Area &area : areas)
        regions.push_back(within(area));
    return any(regions);
}

Places closed(Places corners) {
    corners.push_back(corners.front());
    return corners;
}

Places circle(Place middle, double radius, int corners, double first) {
    Places places;
    for (int i = 0; i < corners; i++)
        places.push_back(towards(middle, first + 360. * i / corners, radius));
    return places;
}

Places smooth(const Places &through) {
    constexpr double kShortest = 500;
    Points points;
    for (const Place p : through)
        points.push_back({p.x, p.z});
    Places line = {through.front()};
    for (const Point p : curve(points))
        if (distance({p.x, p.y}, line.back()) > kShortest && distance({p.x, p.y}, through.back()) > kShortest)
            line.push_back({p.x, p.y});
    line.push_back(through.back());
    return line;
}

double ease(double from, double to, double value) {
    const double t = std::clamp((value - from) / (to - from), 0., 1.);
    return t * t * (3 - 2 * t);
}

double swell(Place place, double size) {
    const double x = std::floor(place.x / size), z = std::floor(place.z / size);
    const auto at = [&](double east, double north) {
        return Dice(uint32_t(int(x + east) * 7919 + int(z + north) * 104729 + int(size)))(-1, 1);
    };
    const double u = ease(x, x + 1, place.x / size), v = ease(z, z + 1, place.z / size);
    return std::lerp(std::lerp(at(0, 0), at(1, 0), u), std::lerp(at(0, 1), at(1, 1), u), v);
}

} // namespace kit
