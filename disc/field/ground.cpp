// The ground's tiles. Nothing lies on the ground, where it would flicker: its triangles are cut along the
// edges of roads and shores, and neighbours cut a side that they share at the same point, so no crack opens.
#include "disc/field/files.h"
#include <array>
#include <map>

namespace kit {
namespace {

constexpr int kSide = kPlateCells + 1;
constexpr double kOverlap = 4, kDip = .6;
constexpr double kPatterned = 140; // the full colour of a corner, whose pattern darkens it a little
constexpr int kCuts = 32;          // places on a triangle's side where it can be cut; none is at an end

// All that a tile's looks depend on. Plates that agree in it share the tile.
struct Tile {
    std::array<int, kSide * kSide> height, surface;
    std::vector<int> cuts; // of the sides whose ends differ in surface, in the order of each_triangle()
    int variant = 0;
    auto operator<=>(const Tile &) const = default;
};

// By their corners' numbers, each counter-clockwise from above.
void each_triangle(auto visit) {
    for (int n = 0; n < kPlateCells; n++)
        for (int m = 0; m < kPlateCells; m++) {
            const int first = n * kSide + m;
            visit(m, n, std::array{first, first + 1, first + kSide});
            visit(m, n, std::array{first + kSide + 1, first + kSide, first + 1});
        }
}

// What a plate shows of a tile without cuts after one more quarter turn.
Tile turned(const Tile &tile) {
    Tile other;
    for (int i = 0; i < kSide * kSide; i++) {
        const auto to = size_t((kPlateCells - i % kSide) * kSide + i / kSide);
        other.height[to] = tile.height[size_t(i)];
        other.surface[to] = tile.surface[size_t(i)];
    }
    return other;
}

// With its lamp, if one stands there, or without.
Tile survey(const Field &field, int x, int z, bool lamp) {
    const auto place = [&](int i) {
        return Place{1. * x * kPlateSize + i % kSide * kCellSize,
                     1. * z * kPlateSize + i / kSide * kCellSize};
    };
    Tile tile;
    for (int i = 0; i < kSide * kSide; i++) {
        tile.height[size_t(i)] = field.corner(x * kPlateCells + i % kSide, z * kPlateCells + i / kSide);
        tile.surface[size_t(i)] = field.surface(place(i), lamp);
    }
    each_triangle([&](int, int, std::array<int, 3> corners) {
        for (size_t k = 0; k < 3; k++) {
            const auto [from, to] = std::minmax(corners[k], corners[(k + 1) % 3]);
            if (tile.surface[size_t(from)] == tile.surface[size_t(to)])
                continue;
            const Place a = place(from), b = place(to);
            int cut = 0;
            for (int step = kCuts / 2; step; step /= 2) {
                const double t = double(cut + step) / kCuts;
                if (field.surface({std::lerp(a.x, b.x, t), std::lerp(a.z, b.z, t)}, lamp) ==
                    tile.surface[size_t(from)])
                    cut += step;
            }
            tile.cuts.push_back(cut);
        }
    });
    return tile;
}

Px3Object tile_model(const Field &field, const Tile &tile, uint32_t seed) {
    // Patches of two cells by two, in which every cell and facet differs a little. The pattern says more.
    Dice dice(seed);
    double patch[4], cell[kPlateCells * kPlateCells];
    for (double &tint : patch)
        tint = .15 + dice(0, .35);
    for (double &tint : cell)
        tint = dice(0, .25);

    Px3Object object = {"", 0, {}, {}};
    const int *cut = tile.cuts.data();
    const auto point = [&](int i) {
        // Each plate is placed with a rounding of its own, so neighbours that only met would show the sky
        // between. They go on along their slopes, and a little down, under one another.
        const auto out = [](int line) { return line == 0 ? -1 : line == kPlateCells ? 1 : 0; };
        const int m = i % kSide, n = i / kSide;
        const auto rise = [&](int to_edge, int step) {
            return to_edge ? tile.height[size_t(i)] - tile.height[size_t(i - to_edge * step)] : 0;
        };
        const double height = tile.height[size_t(i)] +
                              (rise(out(m), 1) + rise(out(n), kSide)) * kOverlap / kCellSize -
                              (out(m) || out(n) ? kDip : 0);
        return Vec{m * kCellSize - kPlateSize / 2. + out(m) * kOverlap, -height,
                   n * kCellSize - kPlateSize / 2. + out(n) * kOverlap};
    };
    each_triangle([&](int m, int n, std::array<int, 3> corners) {
        const Vec normal = Face{{point(corners[0]), point(corners[1]), point(corners[2])}, {}}.normal();
        const double tint = patch[n / 2 * 2 + m / 2] + cell[n * kPlateCells + m] + dice(0, .12);
        const bool steep = -normal.y < std::cos(field.cliff_degrees * M_PI / 180);
        const auto add = [&](const Ring &piece, int surface) {
            const Surface &s = field.surfaces[size_t(steep ? field.cliff : surface)];
            const Vec lit = steep ? normal * .6 + Vec{0, -.4, 0} : normal;
            const double wide = s.pattern == kGroundLamplit ? kPlateSize : kPlateSize / 2;
            const auto at = [&](Vec v) {
                Px3Corner c = corner(v, lit, mix(s.dark, s.light, tint), kPatterned * s.glare);
                // On a cliff the pattern goes up.
                const double across = steep && std::abs(normal.x) > std::abs(normal.z) ? v.z : v.x;
                c.s = float(across / wide + .5), c.t = float((steep ? v.y : v.z) / wide + .5);
                return c;
            };
            for (size_t i = 2; i < piece.size(); i++)
                if (const Vec area = cross(piece[i - 1] - piece[0], piece[i] - piece[0]); dot(area, area) > 0)
                    object.opaque.push_back({{at(piece[0]), at(piece[i - 1]), at(piece[i])}, 1 + s.pattern});
        };

        // Going round, each piece runs from one cut to the next. Three pieces meet in the middle.
        std::vector<std::pair<Ring, int>> pieces(1);
        Vec middle = {};
        for (size_t k = 0; k < 3; k++) {
            const int here = corners[k], next = corners[(k + 1) % 3];
            pieces.back().first.push_back(point(here));
            pieces.back().second = tile.surface[size_t(here)];
            if (tile.surface[size_t(here)] == tile.surface[size_t(next)])
                continue;
            const auto [from, to] = std::minmax(here, next);
            const Vec edge = point(from) + (point(to) - point(from)) * ((*cut++ + .5) / kCuts);
            pieces.back().first.push_back(edge);
            pieces.push_back({{edge}, 0});
            middle = middle + edge * (1. / 3);
        }
        if (pieces.size() > 1) { // the last goes on in the first
            pieces[0].first.insert(pieces[0].first.begin(), pieces.back().first.begin(),
                                   pieces.back().first.end());
            pieces.pop_back();
        }
        for (auto &[piece, surface] : pieces) {
            if (pieces.size() == 3)
                piece.push_back(middle);
            add(piece, surface);
        }
    });
    return object;
}

// Fine and dry, it is a little paler than the ground that it comes from.
uint32_t dust_of(const Surface &surface) {
    constexpr Colour kSpray{0xE4EEF0};
    constexpr double kPaler = 155;
    const bool wet = surface.kind == Surface::kBed;
    const auto [r, g, b, a] = corner({}, {}, wet ? kSpray : surface.light, kPaler * surface.glare).rgba;
    return uint32_t(r) << 16 | uint32_t(g) << 8 | b;
}

FIELD_TILE tile_record(const Field &field, const Tile &tile) {
    FIELD_TILE record = {};
    for (size_t i = 0; i < tile.height.size(); i++)
        record.vert[i] = -tile.height[i];
    each_triangle(
        [&](int m, int n, std::array<int, 3> corners) { // water counts only where all of a cell has it
            const int cell = n * kPlateCells + m;
            for (const int i : corners)
                if (i == n * kSide + m || giIsWaterGround(record.pal[cell])) {
                    const Surface &surface = field.surfaces[size_t(tile.surface[size_t(i)])];
                    record.pal[cell] = surface.kind;
                    record.dust[cell] = dust_of(surface);
                }
        });
    return record;
}

// The map object whose foot is there, or -1.
int standing_at(const FieldWriter &tables, Place place) {
    const auto found = std::ranges::find_if(tables.objects, [&](const FIELD_OBJECT &o) {
        return !(o.attr & kObjTemplate) && distance({o.pos[0], o.pos[2]}, place) < 1;
    });
    return found == tables.objects.end() ? -1 : int(found - tables.objects.begin());
}

} // namespace

Px3Model write_ground(const Field &field, FieldWriter &tables) {
    constexpr int kLevelVariants = 6;
    Px3Model model = flat_model("GMAP", pattern_keys());
    std::map<Tile, int> numbers;
    const auto number = [&](const Tile &tile) {
        const auto [known, is_new] = numbers.try_emplace(tile, int(numbers.size()));
        if (is_new) {
            tables.add_tile(tile_record(field, tile));
            model.objects.push_back(tile_model(field, tile, uint32_t(known->second)));
        }
        return known->second;
    };
    Dice dice(1);
    for (int z = 0; z < field.stage.field.plates_z; z++)
        for (int x = 0; x < field.stage.field.plates_x; x++) {
            FIELD_PLATE plate = {field.plate_flags[tables.plates.size()], 0, 0};
            if (plate.flg & kPlateNoGround) {
                tables.plates.push_back(plate);
                continue;
            }
            Tile tile = survey(field, x, z, true);
            const auto [lowest, highest] = std::ranges::minmax(tile.height);
            plate.ypos = -lowest;
            for (int &height : tile.height)
                height -= lowest;
            if (tile.cuts.empty() && lowest == highest) {
                tile.variant = dice.below(kLevelVariants);
                plate.flg |= uint32_t(dice.below(4));
            } else if (tile.cuts.empty()) {
                Tile other = turned(tile);
                for (uint32_t turns = 1; turns < 4; turns++, other = turned(other))
                    if (other < tile)
                        tile = other, plate.flg = (plate.flg & ~kPlateTurns) | turns;
            }
            plate.ofs = number(tile);
            if (std::ranges::any_of(tile.surface, [&](int s) { return field.is_lamplit(s); })) {
                Tile dark = survey(field, x, z, false);
                dark.height = tile.height;
                plate.unlit = number(dark);
                plate.lamp = standing_at(tables, {(x + .5) * kPlateSize, (z + .5) * kPlateSize});
            }
            tables.plates.push_back(plate);
        }
    return model;
}

} // namespace kit
