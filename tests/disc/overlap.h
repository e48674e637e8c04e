// How deep the parts of a machine reach into one another.
#pragma once
#include "disc/motion/body.h"
#include <algorithm>
#include <set>

// A part's solid as far as that question goes: convex lumps, and points all over its edges.
class Bulk {
public:
    explicit Bulk(const Solid &solid) {
        std::map<int, std::vector<const Face *>> bodies;
        for (const Face &face : solid.faces)
            if (face.body)
                bodies[face.body].push_back(&face);
        for (const auto &[number, faces] : bodies)
            lumps.push_back(lump_of(faces));
    }

    // How many metres the deepest point of `other` lies within this, where `place` puts it.
    double depth(const Bulk &other, const Placement &place) const {
        double most = 0;
        for (const Lump &theirs : other.lumps) {
            const Vec middle = place * theirs.middle;
            for (const Lump &ours : lumps)
                if (const Vec way = middle - ours.middle;
                    square(way) < (ours.radius + theirs.radius) * (ours.radius + theirs.radius) &&
                    ours.depth(middle, most - theirs.radius) > most - theirs.radius)
                    for (const Vec point : theirs.points)
                        most = std::max(most, ours.depth(place * point, most));
        }
        return most;
    }

private:
    static double square(Vec v) { return v.x * v.x + v.y * v.y + v.z * v.z; }

    // The convex body round a closed one, as the planes of its own faces bound it.
    struct Lump {
        std::vector<std::pair<Vec, double>> planes;
        Ring points;
        Vec middle;
        double radius;

        // It stops early when the point is no deeper than `least`.
        double depth(Vec v, double least) const {
            double depth = 1e9;
            for (const auto &[n, far] : planes)
                if ((depth = std::min(depth, far - n.x * v.x - n.y * v.y - n.z * v.z)) <= least)
                    break;
            return depth;
        }
    };
    std::vector<Lump> lumps;

    static Lump lump_of(const std::vector<const Face *> &faces) {
        constexpr double kApart = .3; // Metres between points.
        Lump lump = {};
        Ring corners;
        std::set<std::array<long, 3>> cells;
        for (const Face *face : faces)
            for (Vec from = face->corners.back(); const Vec to : face->corners) {
                for (double way = 0, whole = length(to - from); way < whole; way += kApart) {
                    const Vec v = from + (to - from) * (way / whole), cell = v * (1 / kApart);
                    if (cells.insert({std::lround(cell.x), std::lround(cell.y), std::lround(cell.z)}).second)
                        lump.points.push_back(v);
                }
                corners.push_back(from = to);
            }
        for (const Vec v : lump.points)
            lump.middle = lump.middle + v * (1. / double(lump.points.size()));
        for (const Vec v : corners)
            lump.radius = std::max(lump.radius, length(v - lump.middle));
        for (const Face *face : faces) {
            const Vec n = face->normal();
            if (std::ranges::any_of(lump.planes,
                                    [&](const auto &plane) { return dot(plane.first, n) > .999; }))
                continue;
            double far = -1e9;
            for (const Vec v : corners)
                far = std::max(far, dot(v, n));
            lump.planes.push_back({n, far});
        }
        return lump;
    }
};

using Places = std::map<const Part *, Placement>;

// The deepest that any two parts of a model have been in one another. Those that meet in a joint don't count.
class Overlaps {
public:
    struct Pair {
        const Part *a, *b;
        double allowed = 0, deepest = 0;
        std::string when = {};
    };
    std::vector<Pair> pairs;

    explicit Overlaps(const Model &model) {
        for (const Part &a : model.parts) {
            bulks.emplace(&a, Bulk(a.solid));
            for (const Part &b : model.parts)
                if (&a < &b && !joined(model, a, b) && !joined(model, b, a))
                    pairs.push_back({&a, &b});
        }
    }
    void measure(const Places &places, const std::string &when) {
        for (Pair &pair : pairs) {
            const auto a = places.find(pair.a), b = places.find(pair.b);
            if (a == places.end() || b == places.end())
                continue;
            const Placement between = a->second.back() * b->second;
            const Bulk &one = bulks.at(pair.a), &other = bulks.at(pair.b);
            const double depth = std::max(one.depth(other, between), other.depth(one, between.back()));
            if (depth > pair.deepest)
                pair.deepest = depth, pair.when = when;
        }
    }
    // What has been measured so far is meant.
    void allow() {
        for (Pair &pair : pairs)
            pair.allowed = pair.deepest;
    }

private:
    std::map<const Part *, Bulk> bulks;

    static bool joined(const Model &model, const Part &a, const Part &b) {
        std::string carrier = model.bone(a.bone).parent;
        while (!carrier.empty() && !std::ranges::count(model.parts, carrier, &Part::bone))
            carrier = model.bone(carrier).parent;
        if (b.bone == a.bone || b.bone == carrier)
            return true;
        // The numbered pieces of a rope, a bellows or a telescope slide into one another, and into the boot.
        const size_t digit = a.name.find_first_of("0123456789");
        const bool boot =
            a.name.starts_with("ring") && (b.name.starts_with("shin") || b.name.starts_with("foot"));
        return digit != a.name.npos && a.name.back() == b.name.back() &&
               (boot || b.name.starts_with(a.name.substr(0, digit)));
    }
};
