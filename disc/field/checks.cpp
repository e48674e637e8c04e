#include "disc/field/checks.h"
#include <set>
#include <utility>

namespace kit {
namespace {

constexpr double kShortStep = 50;
constexpr double kWalkable = 40; // degrees

size_t triangles(const Px3Object &object) {
    return object.opaque.size() + object.translucent.size();
}

// A map object as it stands, whole.
struct Standing {
    const FIELD_OBJECT *record;
    Place at;
    double reach = 0, low = 1e9, high = -1e9; // around `at`; heights
    std::vector<Places> faces = {};           // seen from above; only those that a machine could run into
};

class Check {
public:
    Check(const STAGE &of, const FieldWriter &written) : stage(of), field(of.field), tables(written) {
        for (const FIELD_OBJECT &object : tables.objects)
            if (!(object.attr & kObjTemplate) && !is_water(object))
                standing.push_back(stand(object));
    }

    void seams() const {
        for (int z = 0; z < field.plates_z; z++)
            for (int x = 0; x < field.plates_x; x++)
                for (int i = 0; i <= kPlateCells; i++) {
                    const auto differ = [](std::optional<int> a, std::optional<int> b) {
                        return a && b && a != b;
                    };
                    if (differ(corner(x, z, kPlateCells, i), corner(x + 1, z, 0, i)) ||
                        differ(corner(x, z, i, kPlateCells), corner(x, z + 1, i, 0)))
                        refuse("plate (%d, %d) doesn't meet its neighbour", x, z);
                }
    }

    void route(const Places &route) const {
        constexpr double kClear = 150, kSlender = 90; // machines slide round what is slender
        walk(route, kShortStep, [&](Place p, size_t, double) {
            if (!(slope(p) < 30))
                refuse("a route at (%.0f, %.0f) lies on a slope of %.0f degrees", p.x, p.z, slope(p));
        });
        const Region near = along(route, 0);
        for (const Standing &s : standing)
            if (s.reach > kSlender && near(s.at) < s.reach + kClear)
                walk(route, kShortStep, [&](Place p, size_t, double) {
                    if (comes_within(s, p, kClear))
                        refuse("a route at (%.0f, %.0f) runs into the object at (%.0f, %.0f)", p.x, p.z,
                               s.at.x, s.at.z);
                });
    }

    void battlefield(const Places &route) const {
        constexpr double kApart = 250; // the places that are tried
        Place room = {-kNearRoute, -kNearRoute};
        walk(route, kApart, [&](Place p, size_t, double) {
            if (!in_area(p))
                return;
            if (!has_cover(p))
                refuse("a route at (%.0f, %.0f) has no cover", p.x, p.z);
            if (distance(p, room) < kNearRoute)
                return;
            const std::optional<Place> found = find_near(p, [&](Place at) { return is_duel_room(at); });
            if (!found)
                refuse("a route at (%.0f, %.0f) has no room for a duel", p.x, p.z);
            room = *found;
        });
    }

    void flight(const FIELD_PLACEMENT &unit) const {
        constexpr double kOver = 200, kTakesOff = 600;
        const FIELD_OBJECT &body = model(stage.field_units.mapunit_list[unit.kind].tag);
        if (unit.speed == 0 || !is_aircraft(unit))
            return;
        std::vector<FIELD_POINT> points(&tables.points[unit.route], &tables.points[unit.route] + unit.points);
        if (unit.loop >= 0)
            points.push_back(points[size_t(unit.loop)]);
        if (-points[0].y < height({points[0].x, points[0].z}) + kTakesOff)
            points.erase(points.begin());
        Places way;
        for (const FIELD_POINT &p : points)
            way.push_back({p.x, p.z});
        const Standing shape = stand(body);
        const double lowest = -std::ranges::max(points, {}, &FIELD_POINT::y).y + shape.low;
        std::vector<const Standing *> tall;
        for (const Standing &s : standing)
            if (s.high + kOver > lowest && along(way, 0)(s.at) < s.reach + shape.reach)
                tall.push_back(&s);
        walk(way, kShortStep, [&](Place p, size_t leg, double t) {
            const double keel =
                -std::lerp(points[leg].y, points[std::min(leg + 1, points.size() - 1)].y, t) + shape.low;
            if (keel < height(p) + kOver || std::ranges::any_of(tall, [&](const Standing *s) {
                    return keel < s->high + kOver && distance(p, s->at) < s->reach + shape.reach / 2;
                }))
                refuse("field unit %d flies too low at (%.0f, %.0f)", unit.id, p.x, p.z);
        });
    }

    void footing() const {
        for (const Standing &s : standing)
            if (!(s.record->attr & kObjNotInScenes) && s.low > height(s.at) + 15)
                refuse("the object at (%.0f, %.0f) floats", s.at.x, s.at.z);
        each_place(kCellSize, [&](Place p, const ISH_AREA &box) {
            if (height(p) > box.limit_max - 500 && slope(p) < kWalkable)
                refuse("the ground at (%.0f, %.0f) is too near the ceiling", p.x, p.z);
        });
    }

    void targets() const {
        constexpr double kRange = 2000; // of a shot from the area's edge
        for (const ISH_MAPUNIT &kind : stage.field_units.mapunit_list)
            model(kind.tag);
        for (const int number : field.watched)
            if (std::ranges::none_of(standing, [&](const Standing &s) { return shows(*s.record) == number; }))
                refuse("no building has the watched display number %d", number);
        int count = 0;
        const auto target = [&](Place at, bool stays) {
            const bool reached = !stays || in_area(at, kRange);
            if (!reached || ++count > kTargets)
                refuse("the target at (%.0f, %.0f) is %s", at.x, at.z,
                       reached ? "one too many" : "out of reach");
        };
        for (const Standing &s : standing)
            if (s.record->attr & (kObjQuirTarget | kObjVorxTarget))
                target(s.at, true);
        std::set<int> serials;
        for (const FIELD_PLACEMENT &unit : tables.placements) {
            const FIELD_POINT &last = tables.points[unit.route + unit.points - 1];
            if (!serials.insert(unit.id).second)
                refuse("two field units have the serial %d", unit.id);
            if (stage.field_units.mapunit_list[unit.kind].side != kCivilian)
                target({last.x, last.z}, !is_aircraft(unit));
        }
    }

    void size(const Px3Model &ground, const Px3Model &buildings) const {
        size_t all = 0;
        for (const Px3Model *model : {&ground, &buildings})
            for (const Px3Object &object : model->objects)
                all += triangles(object);
        if (tables.tiles.size() > kMostTiles || tables.objects.size() > kMostObjects || all > kMostTriangles)
            refuse("%zu tiles, %zu objects and %zu triangles are too much", tables.tiles.size(),
                   tables.objects.size(), all);

        // A view is a wedge of 60 degrees.
        const double depth = field.ish_stage_env[0].depth;
        const auto of_ground = size_t(depth * depth * .5 / (kCellSize * kCellSize) * 2);
        each_place(4000, [&](Place eye, const ISH_AREA &) {
            size_t objects[12] = {}, drawn[12] = {};
            for (const Standing &s : standing)
                if (distance(eye, s.at) < (s.record->depth ? s.record->depth : depth))
                    for (const int next : {0, 1}) {
                        const int wedge = (int((heading(eye, s.at) + 180) / 30) + next) % 12;
                        drawn[wedge] += triangles(buildings.objects[size_t(shows(*s.record))]);
                        if (++objects[wedge] > kMostInView || drawn[wedge] + of_ground > kMostTrianglesInView)
                            refuse("too much is in view from (%.0f, %.0f)", eye.x, eye.z);
                    }
        });
    }

private:
    int shows(const FIELD_OBJECT &object) const { return tables.kinds[object.id].disp[0]; }
    bool opens(const FIELD_OBJECT &object) const {
        return object.attr & kObjTopples || std::string(kBarrier) == tables.kinds[object.id].name;
    }
    bool is_water(const FIELD_OBJECT &object) const {
        return std::ranges::count(field.water, shows(object), &ISH_WATER::disp);
    }

    bool in_area(Place p, double give = 0) const {
        for (const ISH_AREA_SET set : field.ish_area_work_tbl)
            for (const ISH_AREA &box : set)
                if (within(Area{box.x_min, box.z_min, box.x_max, box.z_max})(p) <= give)
                    return true;
        return false;
    }

    // A place within kNearRoute for which something holds; near ones are tried first.
    static std::optional<Place> find_near(Place middle, auto holds) {
        constexpr double kApart = 60;
        for (double far = 0; far <= kNearRoute; far += kApart)
            for (const Place p : circle(middle, far, 1 + int(2 * M_PI * far / kApart)))
                if (holds(p))
                    return p;
        return {};
    }

    static bool comes_within(const Standing &s, Place p, double far) {
        return distance(p, s.at) < s.reach + far &&
               std::ranges::any_of(s.faces, [&](const Places &face) { return within(face)(p) < far; });
    }

    bool has_cover(Place p) const {
        return std::ranges::any_of(standing,
                                   [&](const Standing &s) {
                                       return comes_within(s, p, kNearRoute) && 2 * s.reach >= kCoverWide &&
                                              s.high - s.low >= kCoverHigh;
                                   }) ||
               find_near(
                   p, [&](Place at) { return slope(at) > kWalkable && height(at) > height(p) + kCoverHigh; });
    }

    bool is_duel_room(Place p) const {
        const auto can_be_walked = [&](Place at) { return in_area(at) && slope(at) < kWalkable; };
        return can_be_walked(p) && std::ranges::all_of(circle(p, kDuelRadius, 12), can_be_walked) &&
               std::ranges::none_of(standing,
                                    [&](const Standing &s) { return comes_within(s, p, kDuelRadius); });
    }

    bool is_aircraft(const FIELD_PLACEMENT &unit) const {
        const int type = stage.field_units.mapunit_list[unit.kind].num;
        return kUnitTypes[size_t(type)].unit_class == kClassAir;
    }

    const FIELD_OBJECT &model(const std::string &tag) const {
        for (const FIELD_OBJECT &object : tables.objects)
            if (tables.kinds[object.id].name == tag && object.attr & kObjTemplate)
                return object;
        refuse("the field unit %s has no template", tag.c_str());
    }

    Standing stand(const FIELD_OBJECT &object) const {
        constexpr double kStep = 40, kMachine = 200; // what lies below the one or above the other is passed
        Standing s = {&object, {object.pos[0], object.pos[2]}};
        const int number = tables.kinds[object.id].coll[0];
        if (number < 0 || object.attr & kObjGhost)
            return s.low = s.high = -object.pos[1], s;
        const FIELD_MESH &mesh = tables.meshes[size_t(number)];
        const double sin = std::sin(object.ang[1]), cos = std::cos(object.ang[1]), ground = height(s.at);
        for (const FIELD_FACE &face : std::span(&tables.faces[mesh.face_list], mesh.face)) {
            Places corners;
            double low = 1e9, high = -1e9;
            for (const uint8_t corner : face.corner) {
                const FIELD_POINT &v = tables.vertices[mesh.vert_list + corner];
                corners.push_back({s.at.x + v.x * cos + v.z * sin, s.at.z + v.z * cos - v.x * sin});
                s.reach = std::max(s.reach, distance(corners.back(), s.at));
                low = std::min<double>(low, -object.pos[1] - v.y),
                high = std::max<double>(high, -object.pos[1] - v.y);
            }
            s.low = std::min(s.low, low), s.high = std::max(s.high, high);
            if (!opens(object) && high > ground + kStep && low < ground + kMachine)
                s.faces.push_back(corners);
        }
        return s;
    }

    // The height at lattice point (m, n) of a plate, as the game finds it.
    std::optional<int> corner(int x, int z, int m, int n) const {
        if (x < 0 || z < 0 || x >= field.plates_x || z >= field.plates_z)
            return {};
        const FIELD_PLATE &plate = tables.plates[size_t(z * field.plates_x + x)];
        if (plate.flg & kPlateNoGround)
            return {};
        for (uint32_t turn = 0; turn < (plate.flg & kPlateTurns); turn++)
            m = std::exchange(n, kPlateCells - m);
        return -plate.ypos - tables.tiles[size_t(plate.ofs)].vert[n * 5 + m];
    }

    // At a corner of the cell that a place lies in. Where there is no ground it isn't a number.
    double cell(Place p, int east, int north) const {
        const int m = int(std::floor(p.x / kCellSize)), n = int(std::floor(p.z / kCellSize));
        const std::optional<int> there = corner(m >> 2, n >> 2, (m & 3) + east, (n & 3) + north);
        return there ? *there : NAN;
    }

    double height(Place p) const {
        const double u = std::fmod(p.x, kCellSize) / kCellSize, v = std::fmod(p.z, kCellSize) / kCellSize;
        return std::lerp(std::lerp(cell(p, 0, 0), cell(p, 1, 0), u),
                         std::lerp(cell(p, 0, 1), cell(p, 1, 1), u), v);
    }

    double slope(Place p) const {
        const double east = cell(p, 1, 0) + cell(p, 1, 1) - cell(p, 0, 0) - cell(p, 0, 1);
        const double north = cell(p, 0, 1) + cell(p, 1, 1) - cell(p, 0, 0) - cell(p, 1, 0);
        return std::atan(std::hypot(east, north) / (2 * kCellSize)) * 180 / M_PI;
    }

    // Step by step: the place, the leg that it lies on, and how much of that is done.
    static void walk(const Places &line, double step, auto visit) {
        for (size_t leg = 0; leg + 1 < line.size(); leg++) {
            const Place a = line[leg], b = line[leg + 1];
            for (double t = 0; t < 1; t += step / std::max(distance(a, b), step))
                visit(Place{std::lerp(a.x, b.x, t), std::lerp(a.z, b.z, t)}, leg, t);
        }
        visit(line.back(), line.size() - 1, 0);
    }

    void each_place(double apart, auto visit) const {
        for (const ISH_AREA_SET set : field.ish_area_work_tbl)
            for (const ISH_AREA &box : set)
                for (double z = box.z_min; z <= box.z_max; z += apart)
                    for (double x = box.x_min; x <= box.x_max; x += apart)
                        visit(Place{x, z}, box);
    }

    const STAGE &stage;
    const FIELD &field;
    const FieldWriter &tables;
    std::vector<Standing> standing;
};

} // namespace

void check_field(const STAGE &stage, const std::vector<Places> &routes, const FieldWriter &tables,
                 const Px3Model &ground, const Px3Model &buildings) {
    const Check check(stage, tables);
    check.seams();
    check.targets();
    for (const Places &route : routes)
        check.route(route);
    for (const FIELD_PLACEMENT &unit : tables.placements)
        check.flight(unit);
    check.footing();
    check.size(ground, buildings);
    for (const Places &route : routes)
        check.battlefield(route);
}

} // namespace kit
