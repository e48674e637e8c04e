#include "disc/scene/location.h"
#include "disc/shape/model.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>

Bytes made_file(const std::string &path) {
    std::ifstream file(DISC_FOLDER "/" + path, std::ios::binary | std::ios::ate);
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

Vec Location::over_ground(Vec place) const {
    const auto [across, apart] = scenery.grid[0];
    const int rows = int(scenery.heights.size()) / across;
    const double x = std::clamp(place.x / kUnitsPerMetre / apart, 0., across - 1.001);
    const double z = std::clamp(place.z / kUnitsPerMetre / apart, 0., rows - 1.001);
    const auto row = [&](int n) {
        const float *const corner = &scenery.heights[size_t(n * across + int(x))];
        return std::lerp(double(corner[0]), double(corner[1]), x - int(x));
    };
    return place + Vec{0, std::lerp(row(int(z)), row(int(z) + 1), z - int(z)) * kUnitsPerMetre, 0};
}

static bool crosses(const Scenery::Triangle &triangle, Vec from, Vec way) {
    const auto corner = [&](int i) {
        return Vec{triangle.corner[i].x, triangle.corner[i].y, triangle.corner[i].z};
    };
    const Vec a = corner(1) - corner(0), b = corner(2) - corner(0), start = from - corner(0);
    const Vec p = cross(way, b), q = cross(start, a);
    const double whole = dot(a, p);
    if (std::abs(whole) < 1e-9)
        return false;
    const double u = dot(start, p) / whole, v = dot(way, q) / whole, along = dot(b, q) / whole;
    return u >= 0 && v >= 0 && u + v <= 1 && along >= 0 && along <= 1;
}

bool Location::is_free(Vec from, Vec to) const {
    const Vec start = from * (1 / kUnitsPerMetre), way = (to - from) * (1 / kUnitsPerMetre);
    const double half = std::hypot(way.x, way.z) / 2;
    for (const Scenery::Piece &piece : scenery.pieces) {
        const Vec off = start - Vec{piece.x, piece.y, piece.z}, middle = off + way * .5;
        if (middle.x * middle.x + middle.z * middle.z > (half + piece.reach) * (half + piece.reach))
            continue;
        const double back = -piece.heading / kDegree;
        const Vec own_start = headed(off, back), own_way = headed(way, back);
        for (uint32_t i = 0; i < piece.triangles; i++)
            if (crosses(scenery.triangles[piece.first + i], own_start, own_way))
                return false;
    }
    return true;
}
