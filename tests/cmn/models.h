// Small models for tests and benchmarks.
#pragma once
#include "disc/shape/px3file.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_px3.h"
#include <cmath>
#include <cstring>
#include <functional>

// A flat triangle, seen from where its corners run counter-clockwise.
inline Px3Triangle flat_triangle(const VECTOR &a, const VECTOR &b, const VECTOR &c, int image = 0) {
    VECTOR ab, ac, n;
    sceVu0SubVector(ab, b, a);
    sceVu0SubVector(ac, c, a);
    sceVu0Cross(n, ab, ac);
    sceVu0Normalize(n, n);
    const auto corner = [&](const VECTOR &v, float s, float t) {
        return Px3Corner{v.x, v.y, v.z, n.x, n.y, n.z, {128, 128, 128, 128}, s, t};
    };
    // The texture coordinates depend on the order of the corners alone. The second triangle of a
    // cell in surface starts at the opposite corner, so it shows the image turned by half a turn.
    return {{corner(a, 0, 0), corner(b, 0, 1), corner(c, 1, 1)}, image};
}

// A surface over u and v from 0 to 1. Seen from outside, v runs down and u to the right.
inline std::vector<Px3Triangle> surface(int columns, int rows,
                                        const std::function<VECTOR(float u, float v)> &at) {
    std::vector<Px3Triangle> triangles;
    for (int y = 0; y < rows; y++)
        for (int x = 0; x < columns; x++) {
            // The edges are computed from whole numbers, so neighbouring cells get exactly the
            // same u and v on a shared edge and no gap opens between them.
            const float u = float(x) / float(columns), v = float(y) / float(rows);
            const float u1 = float(x + 1) / float(columns), v1 = float(y + 1) / float(rows);
            triangles.push_back(flat_triangle(at(u, v), at(u, v1), at(u1, v1)));
            triangles.push_back(flat_triangle(at(u1, v1), at(u1, v), at(u, v)));
        }
    return triangles;
}

// The sizes are half extents: box(60, 60, 60) is 120 wide. Each side is a single cell, so there
// are 12 triangles.
inline std::vector<Px3Triangle> box(float x, float y, float z) {
    std::vector<Px3Triangle> triangles;
    const auto side = [&](VECTOR middle, VECTOR right, VECTOR down) {
        const auto quad = surface(1, 1, [&](float u, float v) {
            u = 2 * u - 1, v = 2 * v - 1;
            return VECTOR{middle.x + u * right.x + v * down.x, middle.y + u * right.y + v * down.y,
                          middle.z + u * right.z + v * down.z, 1};
        });
        triangles.insert(triangles.end(), quad.begin(), quad.end());
    };
    // For every side, down cross right points outwards. Flipping one of the two vectors would
    // reverse the corners and the normal.
    side({0, 0, -z, 0}, {x, 0, 0, 0}, {0, y, 0, 0});
    side({0, 0, z, 0}, {-x, 0, 0, 0}, {0, y, 0, 0});
    side({-x, 0, 0, 0}, {0, 0, -z, 0}, {0, y, 0, 0});
    side({x, 0, 0, 0}, {0, 0, z, 0}, {0, y, 0, 0});
    side({0, -y, 0, 0}, {x, 0, 0, 0}, {0, 0, -z, 0});
    side({0, y, 0, 0}, {x, 0, 0, 0}, {0, 0, z, 0});
    return triangles;
}

inline MATRIX moved(float x, float y, float z) {
    return {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {x, y, z, 1}}};
}

// In memory and mapped.
inline uint32_t load_model(const Bytes &file) {
    // The copy is needed because mapping rewrites the model in place. It stays allocated, and its
    // address has to fit in 32 bits.
    void *at = _pxMalloc(uint32_t(file.size()));
    std::memcpy(at, file.data(), file.size());
    const uint32_t addr = uint32_t(reinterpret_cast<uintptr_t>(at));
    paxPx3MappingModel(addr, nullptr);
    return addr;
}
