// The map objects and field units of a field: their model, their meshes and their records.
#include "disc/field/files.h"
#include "disc/shape/model.h"
#include "prg/gm/effect_file.h"

namespace kit {
namespace {

// From the kit's space to the game's, in which it looks along z as well.
Vec game(Vec v) {
    return Vec{-v.x, -v.y, v.z} * kUnitsPerMetre;
}

float radians(double degrees) {
    return float(degrees * M_PI / 180);
}

FIELD_POINT point(Vec v) {
    return {float(v.x), float(v.y), float(v.z)};
}

bool is_underground(const Face &face, Nature nature) {
    return nature != kFlies && nature != kTurns && nature != kWater &&
           std::ranges::all_of(face.corners, [](Vec v) { return v.y < .01; });
}

// Where a corner of a face lies in its pattern. A wall has a whole number of bays.
Point in_pattern(const Face &face, Pattern pattern, Vec v) {
    constexpr double kRipplesApart = 64;
    if (pattern == kRipples)
        return {v.x / kRipplesApart + 1, v.z / kRipplesApart + 1};
    const Vec across = unit(cross({0, 1, 0}, face.normal()));
    const auto [left, right] = std::ranges::minmax(face.corners, {}, [&](Vec c) { return dot(c, across); });
    const double wide = dot(right - left, across);
    const Point bays = {dot(v - left, across) / wide * std::max(1., std::round(wide / kBay)),
                        32 - v.y / kStorey};
    if (pattern != kLitWindows)
        return bays;
    const int first = int(wide * 10 + 2 * (across.x + 1) + across.z + 1) % kLitAcross; // so that walls differ
    return {(bays.x + first) / kLitAcross, bays.y / kLitAcross};
}

Px3Object display_object(const Body &body, Nature nature, double lamp) {
    // Walls are lit by the sky too, which the game's two lights leave out: normals lean towards it. And what
    // stands on the ground is darker at its foot.
    constexpr double kFoot = .8, kFootHigh = 8;
    const bool stands = nature != kFlies && nature != kDrives && nature != kTurns && nature != kWater;
    const double kOwn = stands ? .48 : .36, kSky = stands ? .6 : .7;
    Px3Object object = {"", 0, {}, {}};
    for (const Body::Piece &piece : body.pieces)
        for (const Face &face : piece.solid.faces) {
            if (is_underground(face, nature))
                continue;
            const Vec n = face.normal();
            const bool patterned =
                piece.pattern == kRipples || (piece.pattern != kPlain && std::abs(n.y) < .5);
            const Vec lit =
                game(face.lamp ? Vec{0, 1, 0} : n * kOwn + Vec{0, kSky, 0}) * (1 / kUnitsPerMetre);
            const double full = !patterned ? 255 : piece.pattern == kLitWindows ? 145 / kLitWall : 145;
            const auto at = [&](Vec v) {
                const double shade = stands ? std::lerp(kFoot, 1, std::clamp(v.y / kFootHigh, 0., 1.)) : 1;
                Px3Corner c = corner(game(v), lit, face.colour, face.lamp ? lamp : shade * full);
                const Point st = patterned ? in_pattern(face, piece.pattern, v) : Point{.5, .5};
                c.s = float(st.x), c.t = float(st.y);
                return c;
            };
            const int image = face.lamp ? 1 + kPlain : patterned ? 1 + piece.pattern : 0;
            for (size_t i = 2; i < face.corners.size(); i++)
                (face.colour.alpha < 1 ? object.translucent : object.opaque)
                    .push_back({{at(face.corners[0]), at(face.corners[i - 1]), at(face.corners[i])}, image});
        }
    return object;
}

// -1 for a body that is all trimming.
int add_mesh(FieldWriter &tables, const Body &body, const Kind &kind) {
    std::vector<FIELD_POINT> corners;
    std::vector<FIELD_FACE> triangles;
    const auto number = [&](Vec v) {
        const FIELD_POINT p = point(game(v));
        const auto known = std::ranges::find_if(corners, [&](const FIELD_POINT &q) {
            return std::abs(p.x - q.x) + std::abs(p.y - q.y) + std::abs(p.z - q.z) < .1f;
        });
        const auto n = known - corners.begin();
        if (n == kMeshVertices)
            refuse("a mesh of kind %zu %s has more than %d vertices", tables.kinds.size(), kind.tag.c_str(),
                   kMeshVertices);
        if (known == corners.end())
            corners.push_back(p);
        return uint8_t(n);
    };
    for (const Body::Piece &piece : body.pieces) {
        if (!piece.main)
            continue;
        if (const char *fault = fault_of_bodies(piece.solid))
            refuse("a body of kind %zu %s %s", tables.kinds.size(), kind.tag.c_str(), fault);
        for (const Face &face : piece.solid.faces)
            if (!is_underground(face, kind.nature))
                for (size_t i = 2; i < face.corners.size(); i++)
                    triangles.push_back(
                        {{number(face.corners[0]), number(face.corners[i - 1]), number(face.corners[i])}});
    }
    return triangles.empty() ? -1 : tables.add_mesh(corners, triangles);
}

int32_t break_sequence(const Kind &kind, size_t state) {
    const auto [low, high] = kind.states[0].box();
    const double size = std::max({high.x - low.x, high.y - low.y, high.z - low.z});
    if (state + 1 == kind.states.size() || kind.nature == kWalks)
        return -1;
    if (kind.nature == kFalls)
        return BREAK_TOPPLE;
    if (kind.nature == kTopples)
        return BREAK_MAST;
    if (kind.nature == kCollapses && size <= 100)
        return state + 2 < kind.states.size() ? BREAK_BURST : high.y > 22 ? BREAK_TOWER : BREAK_HOUSE;
    if (kind.nature == kCollapses && state + 2 == kind.states.size()) // It sinks when only rubble is left.
        return BREAK_FORTRESS;
    if (size > 80)
        return BREAK_SHIP;
    if (kind.nature == kBursts)
        return BREAK_BURST;
    return kind.nature == kFlies && state == 0 ? BREAK_AIRCRAFT : BREAK_VEHICLE;
}

uint32_t attributes(const Kind &kind) {
    constexpr double kKnee = 5;
    constexpr uint32_t kBears = kObjBearsLanding | kObjBearsContact;
    const uint32_t side = kind.target == kOfQuir   ? kObjQuirTarget
                          : kind.target == kOfVorx ? kObjVorxTarget
                                                   : 0u;
    const int hit_points = kind.hit_points.empty() ? 0 : kind.hit_points[0];
    if (kind.nature == kFlies && !hit_points)
        return kObjUnbreakable | kBears;
    switch (kind.nature) {
    case kLasts: // What is lower than a machine's knees mustn't stop it, on a slope neither.
        return kObjUnbreakable | kBears | (kind.states[0].box().high.y < kKnee ? kObjPassable : 0u);
    case kWater:
        return kObjUnbreakable | kBears;
    case kFalls:
        return kObjTopples | kObjNotOnMap;
    case kWalks:
    case kTurns:
        return kObjGhost;
    default:
        return side | (side || hit_points > 100 || kind.nature == kFlies ? kBears : 0);
    }
}

// What a scene brings as a prop is missing from the field in all scenes of its stage, or it would be there
// twice.
uint32_t absence(const STAGE &stage, const Kind &kind) {
    const bool is_prop = std::ranges::any_of(stage.scenes, [&](const SCENE &scene) {
        return std::ranges::count(scene.props, kind.number, &SCENE_PROP::object);
    });
    return is_prop ? kObjNotInScenes : 0u;
}

class Writer {
public:
    Writer(const Field &of, FieldWriter &to) : field(of), tables(to) {
        // The numbers below are the game's: scenes hang them up as props, so they stay empty unless named.
        made.model.objects.resize(size_t(field.stage.field.building_models));
        made.breaks.resize(made.model.objects.size(), -1);
        const Vec light = daylight(field.stage.field.ish_stage_env[0]);
        lamp = 128 / std::min({light.x, light.y, light.z, 1.});
    }

    // With its parts, which follow it.
    int add_kind(const Kind &kind) {
        FIELD_KIND record = {{}, {-1, -1, -1, -1}, {-1, -1, -1, -1}};
        (kind.tag.empty() ? "---" : kind.tag).copy(record.name, 3);
        for (size_t state = 0; state < kind.states.size(); state++) {
            // The game may ask for the whole and the broken one by number, never for a later state.
            const size_t shown =
                kind.number >= 0 && state < 2 ? size_t(kind.number) + state : made.model.objects.size();
            made.model.objects.resize(std::max(made.model.objects.size(), shown + 1));
            made.breaks.resize(made.model.objects.size(), -1);
            Px3Object &object = made.model.objects[shown];
            if (!object.opaque.empty())
                refuse("display number %zu is given twice", shown);
            object = display_object(kind.states[state], kind.nature, lamp);
            made.breaks[shown] = break_sequence(kind, state);
            auto &numbers = state < kDamageStates ? record.disp : record.coll;
            numbers[state % kDamageStates] = int(shown);
            if (kind.nature != kWalks)
                record.coll[state] = add_mesh(tables, kind.states[state], kind);
        }
        if (std::ranges::count(kind.parts, kTurns, &Kind::nature) && kind.nature != kTurns) {
            record.carriage = int(made.model.objects.size());
            made.model.objects.push_back(display_object(kind.carriage, kind.nature, lamp));
            made.breaks.push_back(-1);
        }
        record.mount = {radians(kind.mount.rest), radians(kind.mount.traverse),
                        radians(kind.mount.elevation)};
        record.muzzles = twins(kind.muzzle, record.muzzle);
        for (const Vec nozzle : kind.nozzles)
            record.nozzles += twins(nozzle, record.nozzle + record.nozzles);
        const int number = int(tables.kinds.size());
        tables.kinds.push_back(record);
        for (const Kind &part : kind.parts)
            add_kind(part);
        return number;
    }

    // With its parts. Returns the last kind's number that they use.
    int add_object(const Kind &kind, int id, Vec at, double heading, uint32_t attr, int parent = -1) {
        const double turn = std::remainder(heading, 360) * M_PI / 180;
        FIELD_OBJECT record = {attr | attributes(kind),
                               0,
                               int16_t(kind.seen_to),
                               uint16_t(id),
                               -1,
                               -1,
                               -1,
                               {},
                               {0, float(turn), 0},
                               {float(at.x), float(at.y), float(at.z)}};
        std::ranges::transform(kind.hit_points, record.arm, [&](int points) {
            if (points > INT16_MAX)
                refuse("a %s can't have %d hit points", kind.tag.c_str(), points);
            return int16_t(points);
        });
        const int number = tables.add_object(record, parent);
        for (const Kind &part : kind.parts) {
            const Vec seat = game(part.seat), east = {std::cos(turn), 0, -std::sin(turn)};
            id = add_object(part, id + 1, at + east * seat.x + Vec{-east.z * seat.z, seat.y, east.x * seat.z},
                            heading + part.mount.rest, attr | absence(field.stage, part), number);
        }
        return id;
    }

    void add_unit(const Unit &unit) {
        const auto kinds = field.stage.field_units.mapunit_list;
        const auto kind = std::ranges::find(kinds, std::string(unit.tag), &ISH_MAPUNIT::tag);
        if (kind == kinds.end())
            refuse("field unit %d is a %s, which the stage doesn't have", unit.serial, unit.tag);
        std::vector<FIELD_POINT> route;
        for (size_t i = 0; i < unit.way.size(); i++) {
            const Place p = unit.way[i];
            const double height =
                unit.heights.empty() ? field.height(p) : unit.heights[std::min(i, unit.heights.size() - 1)];
            route.push_back(point({p.x, -height, p.z}));
        }
        const double way = unit.heading       ? *unit.heading
                           : route.size() > 1 ? heading(unit.way[0], unit.way[1])
                                              : 0;
        const int16_t loop = unit.loops ? 1 : -1;
        tables.add_placement({uint8_t(unit.serial),
                              uint8_t(kind - kinds.begin()),
                              int16_t(unit.parent),
                              unit.status,
                              float(unit.speed),
                              {0, radians(std::remainder(way, 360)), 0},
                              0,
                              0,
                              loop},
                             route);
    }

    Buildings made = {flat_model("BMAP", pattern_keys()), {}};

private:
    static uint32_t twins(Vec at, FIELD_POINT *places) {
        places[0] = point(game(at));
        places[1] = point(game({-at.x, at.y, at.z}));
        return dot(at, at) == 0 ? 0 : at.x == 0 ? 1 : 2;
    }

    const Field &field;
    FieldWriter &tables;
    double lamp; // the full colour of what shines
};

} // namespace

Buildings write_objects(const Field &field, FieldWriter &tables) {
    Writer writer(field, tables);
    std::vector<int> ids;
    for (const Kind &kind : field.all_kinds) {
        ids.push_back(writer.add_kind(kind));
        if (std::ranges::count(field.stage.field_units.mapunit_list, kind.tag, &ISH_MAPUNIT::tag))
            writer.add_object(kind, ids.back(), {}, 0, kObjTemplate | absence(field.stage, kind));
    }
    for (const Field::Object &object : field.objects) {
        const Kind &kind = field.all_kinds[size_t(object.kind)];
        writer.add_object(kind, ids[size_t(object.kind)], {object.at.x, -object.height, object.at.z},
                          object.heading, absence(field.stage, kind));
    }
    for (const Unit &unit : field.units)
        writer.add_unit(unit);
    return std::move(writer.made);
}

} // namespace kit
