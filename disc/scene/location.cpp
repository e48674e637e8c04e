#include "disc/scene/location.h"
#include "disc/shape/model.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <span>

Bytes made_file(const std::string &path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file)
        refuse("%s hasn't been made", path.c_str());
    Bytes bytes(size_t(file.tellg()));
    file.seekg(0).read(reinterpret_cast<char *>(bytes.data()), std::streamsize(bytes.size()));
    return bytes;
}

Vec headed(Vec v, double degrees) {
    const double s = std::sin(degrees * kDegree), c = std::cos(degrees * kDegree);
    return {v.x * c + v.z * s, v.y, v.z * c - v.x * s};
}

double heading_of(Vec way) {
    return std::atan2(way.x, way.z) / kDegree;
}

const Location &Location::of(int stage) {
    static std::map<int, Location> known;
    if (!known.contains(stage))
        known.emplace(stage, Location(stage));
    return known.at(stage);
}

Location::Location(int stage) {
    const Bytes file = made_file("scenery/SCENERY" + std::to_string(stage));
    const uint8_t *next = file.data();
    scenery.each_table([&]<class T>(std::vector<T> &table) {
        uint64_t count;
        std::memcpy(&count, next, sizeof count);
        table.resize(count);
        std::copy_n(next + sizeof count, count * sizeof(T), reinterpret_cast<uint8_t *>(table.data()));
        next += sizeof count + count * sizeof(T);
    });
}

double Location::ground(double east, double north) const {
    const auto [across, apart] = scenery.grid[0];
    const int rows = int(scenery.heights.size()) / across;
    const double x = std::clamp(east / kUnitsPerMetre / apart, 0., across - 1.001);
    const double z = std::clamp(north / kUnitsPerMetre / apart, 0., rows - 1.001);
    const auto row = [&](int n) {
        const float *const corner = &scenery.heights[size_t(n * across + int(x))];
        return std::lerp(double(corner[0]), double(corner[1]), x - int(x));
    };
    return std::lerp(row(int(z)), row(int(z) + 1), z - int(z)) * kUnitsPerMetre;
}

Vec Location::over_ground(Vec place) const {
    return place + Vec{0, ground(place.x, place.z), 0};
}

// By what part of the way.
static std::optional<double> crosses(const Scenery::Triangle &triangle, Vec from, Vec way) {
    const auto corner = [&](int i) {
        return Vec{triangle.corner[i].x, triangle.corner[i].y, triangle.corner[i].z};
    };
    const Vec a = corner(1) - corner(0), b = corner(2) - corner(0), start = from - corner(0);
    const Vec p = cross(way, b), q = cross(start, a);
    const double whole = dot(a, p);
    if (std::abs(whole) < 1e-9)
        return {};
    const double u = dot(start, p) / whole, v = dot(way, q) / whole, along = dot(b, q) / whole;
    return u >= 0 && v >= 0 && u + v <= 1 && along >= 0 && along <= 1 ? std::optional(along) : std::nullopt;
}

std::optional<double> Location::meets(const Scenery::Piece &piece, Vec from, Vec to) const {
    const Vec start = from * (1 / kUnitsPerMetre) - Vec{piece.x, piece.y, piece.z};
    const Vec way = (to - from) * (1 / kUnitsPerMetre), middle = start + way * .5;
    const double reach = std::hypot(way.x, way.z) / 2 + piece.reach;
    if (middle.x * middle.x + middle.z * middle.z > reach * reach)
        return {};
    const double back = -piece.heading / kDegree;
    const Vec own_start = headed(start, back), own_way = headed(way, back);
    for (const auto &triangle : std::span(scenery.triangles).subspan(piece.first, piece.triangles))
        if (const auto part = crosses(triangle, own_start, own_way))
            return part;
    return {};
}

bool Location::is_free(Vec from, Vec to) const {
    return std::ranges::none_of(scenery.pieces,
                                [&](const auto &piece) { return meets(piece, from, to).has_value(); });
}

// Of all that doesn't stand, only water can lie above the ground.
std::optional<double> Location::water(Vec place) const {
    constexpr double kPuddle = 12, kDeepest = 400;
    const Vec bed = {place.x, ground(place.x, place.z) + kPuddle, place.z};
    for (const auto &piece : scenery.pieces)
        if (const auto part = piece.stands ? std::nullopt : meets(piece, bed, bed + Vec{0, kDeepest, 0}))
            return bed.y + *part * kDeepest;
    return {};
}
