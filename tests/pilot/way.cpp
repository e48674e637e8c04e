// The pilot's way over the field: a search through a grid that is felt out as far as it is needed.
#include "prg/gm/field/field.h"
#include "prg/gm/gmvector.h"
#include "tests/pilot/pilot.h"
#include <map>
#include <queue>

namespace {

constexpr float kCell = 200;
constexpr size_t kMostCells = 12000;
using Cell = std::pair<int, int>;

VECTOR on_ground(float x, float z) {
    return {x, giGetYGround(x, z), z, 1};
}

VECTOR place_of(Cell cell) {
    return on_ground(float(cell.first) * kCell, float(cell.second) * kCell);
}

// Ships and their wrecks are in the way, too.
bool is_free(const VECTOR &from, const VECTOR &to) {
    ISH_SENSOR ground = {{from, to}}, map = ground;
    return !giGroundLineAtari(&ground) && !giMapLineAtariMain(&map, kObjNoObstacle | kObjWater, true);
}

bool can_step(const VECTOR &from, const VECTOR &to) {
    if (giGetGroundInfoXZ(to.x, to.z) == kNoGround ||
        (giCheckArea(to) == kOutsideArea && giCheckArea(from) != kOutsideArea))
        return false;
    if (to.y < from.y && -giGetGroundNormal(to.x, to.z).y < kWalkableSlope + 0.02f)
        return false;
    const VECTOR ahead = GmUnit(GmLevel(to - from)),
                 aside = VECTOR{ahead.z, 0, -ahead.x, 0} * (kBodyRadius + 10);
    const VECTOR up = {0, -80, 0, 0};
    for (const float side : {0.f, -1.f, 1.f})
        if (!is_free(from + up + aside * side, to + up + aside * side))
            return false;
    return true;
}

} // namespace

bool can_walk(const VECTOR &from, const VECTOR &to) {
    const int pieces = 1 + int(GmLengthXZ(to - from) / kCell);
    VECTOR last = from;
    for (int i = 1; i <= pieces; i++) {
        const VECTOR between = from + (to - from) * (float(i) / float(pieces));
        const VECTOR next = on_ground(between.x, between.z);
        if (!can_step(last, next))
            return false;
        last = next;
    }
    return true;
}

std::vector<VECTOR> find_way(const VECTOR &from, const VECTOR &goal,
                             const std::function<bool(const VECTOR &)> &arrived) {
    constexpr float kHaste = 1.5f; // It takes a fair way that is quickly found over the best one.
    struct Reached {
        float cost;
        Cell before;
    };
    const Cell start = {int(std::lround(from.x / kCell)), int(std::lround(from.z / kCell))};
    std::map<Cell, Reached> reached = {{start, {0, start}}};
    std::priority_queue<std::pair<float, Cell>> open;
    open.push({0, start});
    Cell best = start;
    float best_rest = GmLengthXZ(goal - from);
    while (!open.empty() && reached.size() < kMostCells) {
        const Cell cell = open.top().second;
        open.pop();
        const VECTOR here = cell == start ? from : place_of(cell);
        const bool there = cell != start && arrived(here);
        if (const float rest = GmLengthXZ(goal - here); rest < best_rest || there) {
            best = cell;
            best_rest = rest;
        }
        if (there)
            break;
        for (int dx = -1; dx <= 1; dx++)
            for (int dz = -1; dz <= 1; dz++) {
                const Cell next = {cell.first + dx, cell.second + dz};
                const VECTOR place = place_of(next);
                if (reached.contains(next) || !can_step(here, place))
                    continue;
                const float cost = reached[cell].cost + GmLengthXZ(place - here);
                reached[next] = {cost, cell};
                open.push({-(cost + kHaste * GmLengthXZ(goal - place)), next});
            }
    }
    std::vector<VECTOR> way;
    for (Cell cell = best; cell != start; cell = reached[cell].before)
        way.push_back(place_of(cell));
    std::ranges::reverse(way);
    return way;
}
