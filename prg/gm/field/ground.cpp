// The ground: its height, kind and slope at a point, and where a segment meets it.
#include "prg/gm/field/field_core.h"
#include <optional>

namespace {

constexpr ISH_GRID kTileGrid = {kCellSize, kPlateCells, kPlateCells};

// A direction of the world in the frame of a tile that is turned so many times; and, with -turns, back.
VECTOR turned(const VECTOR &v, uint32_t turns) {
    switch (turns & kPlateTurns) {
    case 1:
        return {v.z, v.y, -v.x, v.w};
    case 2:
        return {-v.x, v.y, -v.z, v.w};
    case 3:
        return {-v.z, v.y, v.x, v.w};
    }
    return v;
}

// A point of the world in the frame of the tile of plate (x, z).
VECTOR in_tile(const VECTOR &p, const FIELD_PLATE &plate, int x, int z) {
    constexpr float kHalf = kPlateSize / 2;
    const VECTOR middle = {float(x * kPlateSize) + kHalf, float(plate.ypos), float(z * kPlateSize) + kHalf,
                           0};
    return turned(p - middle, plate.flg) + VECTOR{kHalf, 0, kHalf, 0};
}

// One of the two triangles of a cell, in its tile's frame: y = base + slope_x * x + slope_z * z.
struct Facet {
    float base, slope_x, slope_z;

    float y(const VECTOR &p) const { return base + slope_x * p.x + slope_z * p.z; }
    VECTOR normal(const FIELD_PLATE &plate) const {
        return turned(GmUnit({slope_x, -1, slope_z, 0}), -plate.flg);
    }
};

// Below 0 in the cell's first triangle.
float past_diagonal(int m, int n, const VECTOR &p) {
    return p.x + p.z - float((m + n + 1) * kCellSize);
}

Facet facet(const FIELD_TILE &tile, int m, int n, bool first) {
    const int32_t *near = &tile.vert[n * 5 + m], *far = near + 5;
    const float slope_x = float(first ? near[1] - near[0] : far[1] - far[0]) / kCellSize;
    const float slope_z = float(first ? far[0] - near[0] : far[1] - near[1]) / kCellSize;
    // Both triangles have the corner (m + 1, n).
    return {float(near[1]) - slope_x * float((m + 1) * kCellSize) - slope_z * float(n * kCellSize), slope_x,
            slope_z};
}

struct Spot {
    const FIELD_PLATE &plate;
    const FIELD_TILE &tile;
    VECTOR at; // in the tile's frame
    int m, n;

    Facet under() const { return facet(tile, m, n, past_diagonal(m, n, at) < 0); }
};

const FIELD_PLATE &plate_at(int x, int z) {
    return ish_map.map_table_list[z * ish_map.stage->plates_x + x];
}

std::optional<Spot> giGetYGroundOffset(float x, float z) {
    if (!ish_map.stage)
        return {};
    const ISH_GRID grid = giPlateGrid();
    if (!(x >= 0 && z >= 0 && x < grid.size * float(grid.nx) && z < grid.size * float(grid.nz)))
        return {};
    const int cell_x = int(x) / kCellSize, cell_z = int(z) / kCellSize;
    const int px = cell_x / kPlateCells, pz = cell_z / kPlateCells;
    const FIELD_PLATE &plate = plate_at(px, pz);
    if (plate.flg & kPlateNoGround)
        return {};
    // The cell is turned by its middle, so that a point on its edge stays in it.
    const VECTOR middle = in_tile(
        {(float(cell_x) + 0.5f) * kCellSize, 0, (float(cell_z) + 0.5f) * kCellSize, 1}, plate, px, pz);
    return Spot{plate, ish_map.tiles[plate.ofs], in_tile({x, 0, z, 1}, plate, px, pz),
                int(middle.x) / kCellSize, int(middle.z) / kCellSize};
}

// Narrow t0 to t1 down to where start + t * speed lies between 0 and `end`.
void clip(float start, float speed, float end, float &t0, float &t1) {
    if (speed != 0) {
        const float a = -start / speed, b = (end - start) / speed;
        t0 = std::max(t0, std::min(a, b));
        t1 = std::min(t1, std::max(a, b));
    } else if (start < 0 || start >= end) {
        t1 = -1;
    }
}

} // namespace

float giGetYGround(float x, float z) {
    const auto spot = giGetYGroundOffset(x, z);
    return spot ? float(spot->plate.ypos) + spot->under().y(spot->at) : 0;
}

int giGetGroundInfoXZ(float x, float z) {
    const auto spot = giGetYGroundOffset(x, z);
    return spot ? spot->tile.pal[spot->n * kPlateCells + spot->m] : kNoGround;
}

VECTOR giGetGroundDust(float x, float z) {
    const auto spot = giGetYGroundOffset(x, z);
    constexpr uint32_t kAnyDust = 0x5A5B54;
    const uint32_t own = spot ? spot->tile.dust[spot->n * kPlateCells + spot->m] : 0,
                   rgb = own ? own : kAnyDust;
    // Fine as it is, it has less of a hue than the ground.
    constexpr float kHue = .5f;
    VECTOR dust = {float(rgb >> 16), float(rgb >> 8 & 0xFF), float(rgb & 0xFF), 0};
    const float grey = (dust.x + dust.y + dust.z) / 3;
    for (int i = 0; i < 3; i++)
        dust[i] = std::lerp(grey, dust[i], kHue);
    return dust;
}

VECTOR giGetGroundNormal(float x, float z) {
    const auto spot = giGetYGroundOffset(x, z);
    return spot ? spot->under().normal(spot->plate) : VECTOR{0, -1, 0, 0};
}

void giGetFootAngle(VECTOR &ang, float x, float z, float heading) {
    const VECTOR normal = giGetGroundNormal(x, z), down = normal * -1;
    VECTOR ahead = {std::sin(heading), 0, std::cos(heading), 0};
    ahead.y = -sceVu0Dot(ahead, normal) / normal.y;
    ahead = GmUnit(ahead);
    ang = giGetMatrixAngles({{GmCross(down, ahead), down, ahead, {}}});
}

bool giIsOnMap(const VECTOR &pos) {
    return ish_map.stage && pos.x >= 0 && pos.z >= 0 &&
           pos.x <= float(ish_map.stage->plates_x * kPlateSize) &&
           pos.z <= float(ish_map.stage->plates_z * kPlateSize);
}

// The segment's depth under the ground is followed from facet to facet, so there is no crack between two to
// slip through.
bool giGroundLineAtari(ISH_SENSOR *sen) {
    sen->dis = kNoHit;
    if (!ish_map.stage)
        return false;
    const VECTOR from = sen->line[0], way = sen->line[1] - from;
    const ISH_GRID grid = giPlateGrid();
    float first = 0, last = 1;
    clip(from.x, way.x, grid.size * float(grid.nx), first, last);
    clip(from.z, way.z, grid.size * float(grid.nz), first, last);
    if (first > last)
        return false;

    return giEachCellAlong(grid, from, way, first, last, [&](int x, int z, float enters, float leaves) {
        const FIELD_PLATE &plate = plate_at(x, z);
        if (plate.flg & kPlateNoGround)
            return false;
        const FIELD_TILE &tile = ish_map.tiles[plate.ofs];
        if (from.y + way.y * (way.y > 0 ? leaves : enters) <= float(plate.ypos + tile.top))
            return false;
        const VECTOR start = in_tile(from, plate, x, z), along = turned(way, plate.flg);
        const auto meets = [&](const Facet &f, float t0, float t1) {
            const VECTOR a = start + along * t0, b = start + along * t1;
            const float under_a = a.y - f.y(a), under_b = b.y - f.y(b);
            if (!(under_a > 0 || under_b > 0))
                return false;
            const float t = under_a > 0 ? t0 : t0 + (t1 - t0) * under_a / (under_a - under_b);
            sen->dis = t * GmLength(way);
            sen->cp = from + way * t;
            sen->cp.w = 1;
            sen->vh = f.normal(plate);
            return true;
        };
        return giEachCellAlong(kTileGrid, start, along, enters, leaves,
                               [&](int m, int n, float t0, float t1) {
                                   const float a = past_diagonal(m, n, start + along * t0),
                                               b = past_diagonal(m, n, start + along * t1);
                                   if ((a < 0) == (b < 0))
                                       return meets(facet(tile, m, n, a < 0), t0, t1);
                                   const float crosses = t0 + (t1 - t0) * a / (a - b);
                                   return meets(facet(tile, m, n, a < 0), t0, crosses) ||
                                          meets(facet(tile, m, n, b < 0), crosses, t1);
                               });
    });
}
