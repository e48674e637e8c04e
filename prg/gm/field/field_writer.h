// Puts a field's tables together into a file (field_file.h): for the disc's recipes, and for tests.
#pragma once
#include "prg/gm/field/field_file.h"
#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>
#include <vector>

struct FieldWriter {
    std::vector<FIELD_PLACEMENT> placements;
    std::vector<FIELD_POINT> points;
    std::vector<FIELD_TILE> tiles;
    std::vector<FIELD_PLATE> plates;
    std::vector<FIELD_KIND> kinds;
    std::vector<FIELD_OBJECT> objects;
    std::vector<FIELD_MESH> meshes;
    std::vector<FIELD_POINT> vertices;
    std::vector<FIELD_FACE> faces;

    // These fill in what follows from the rest, and return the new entry's number.

    int add_tile(FIELD_TILE tile) {
        tile.top = std::ranges::min(tile.vert);
        tile.bottom = std::ranges::max(tile.vert);
        tiles.push_back(tile);
        return int(tiles.size()) - 1;
    }

    int add_mesh(std::span<const FIELD_POINT> corners, std::span<const FIELD_FACE> triangles) {
        const auto middle = [&](float FIELD_POINT::*axis) {
            const auto [low, high] = std::ranges::minmax(corners, {}, axis);
            return (low.*axis + high.*axis) / 2;
        };
        const FIELD_POINT c = {middle(&FIELD_POINT::x), middle(&FIELD_POINT::y), middle(&FIELD_POINT::z)};
        float r = 0;
        for (const FIELD_POINT &p : corners)
            r = std::max(r, std::hypot(p.x - c.x, p.y - c.y, p.z - c.z));
        meshes.push_back({uint32_t(corners.size()), uint32_t(triangles.size()), uint32_t(vertices.size()),
                          uint32_t(faces.size()), r, c});
        vertices.insert(vertices.end(), corners.begin(), corners.end());
        faces.insert(faces.end(), triangles.begin(), triangles.end());
        return int(meshes.size()) - 1;
    }

    // It becomes the last child of `parent`, or a root.
    int add_object(FIELD_OBJECT object, int parent = -1) {
        const int number = int(objects.size());
        object.parent = parent;
        object.child = object.sibling = -1;
        if (parent >= 0) {
            int32_t *link = &objects[parent].child;
            while (*link >= 0)
                link = &objects[*link].sibling;
            *link = number;
        }
        objects.push_back(object);
        return number;
    }

    int add_placement(FIELD_PLACEMENT placement, std::span<const FIELD_POINT> route) {
        placement.route = uint32_t(points.size());
        placement.points = uint16_t(route.size());
        points.insert(points.end(), route.begin(), route.end());
        placements.push_back(placement);
        return int(placements.size()) - 1;
    }

    std::vector<uint8_t> file() const {
        std::vector<uint8_t> bytes(sizeof(FIELD_HEADER));
        const auto table = [&]<class T>(const std::vector<T> &rows) {
            const FIELD_TABLE where = {uint32_t(bytes.size()), uint32_t(rows.size())};
            const auto *first = reinterpret_cast<const uint8_t *>(rows.data());
            bytes.insert(bytes.end(), first, first + rows.size() * sizeof(T));
            bytes.resize((bytes.size() + 3) / 4 * 4);
            return where;
        };
        const FIELD_HEADER header = {kFieldVersion,   table(placements), table(points),  table(tiles),
                                     table(plates),   table(kinds),      table(objects), table(meshes),
                                     table(vertices), table(faces)};
        std::memcpy(bytes.data(), &header, sizeof header);
        return bytes;
    }
};
