// The field's tables: checking the file, making the map objects from it, and sorting them into the area
// cells.
#include "prg/gm/field/field_core.h"
#include <cstring>
#include <numeric>
#include <ranges>

ISH_MAP ish_map;
ISH_HOOKS ish_hooks;

namespace {

constexpr int kDeepestTree = 16;
constexpr float kFarthest = 1e6; // no coordinate, radius or angle that makes sense is larger
constexpr uint32_t kScenery = kObjNotOnMap | kObjBearsLanding | kObjBearsContact;

void require(bool sound, const char *table, size_t row, const char *fault) {
    if (!sound)
        machine::stop("%s: %s %zu %s", ish_map.name, table, row, fault);
}

bool within(int64_t index, size_t count) {
    return index >= 0 && uint64_t(index) < count;
}
bool within_or_none(int64_t index, size_t count) {
    return index == -1 || within(index, count);
}
bool modest(std::initializer_list<float> numbers) {
    return std::ranges::all_of(numbers, [](float n) { return std::fabs(n) <= kFarthest; });
}

template <class T>
std::span<const T> table(std::span<const uint8_t> file, FIELD_TABLE where, const char *what) {
    if (where.offset % 4 || where.offset + uint64_t{where.count} * sizeof(T) > file.size())
        machine::stop("%s: its %s lie outside the file", ish_map.name, what);
    return {reinterpret_cast<const T *>(file.data() + where.offset), where.count};
}

void check_ground(size_t objects) {
    const FIELD &stage = *ish_map.stage;
    if (ish_map.map_table_list.size() != size_t(stage.plates_x * stage.plates_z))
        machine::stop("%s: %zu plates aren't the stage's %d x %d", ish_map.name,
                      ish_map.map_table_list.size(), stage.plates_x, stage.plates_z);
    for (size_t i = 0; const FIELD_PLATE &plate : ish_map.map_table_list)
        require(plate.flg & kPlateNoGround || within(plate.ofs, ish_map.tiles.size()), "plate", i++,
                "has no tile");
    for (size_t i = 0; const FIELD_PLATE &plate : ish_map.map_table_list)
        require(plate.lamp == -1 ||
                    (within(plate.lamp, objects) && within(plate.unlit, ish_map.tiles.size())),
                "plate", i++, "has a lamp that is nowhere");
    for (size_t i = 0; const FIELD_TILE &tile : ish_map.tiles) {
        require(std::ranges::all_of(tile.pal, [](int kind) { return within_or_none(kind, kGroundKinds); }),
                "tile", i, "has an unknown kind of ground");
        require(tile.top == std::ranges::min(tile.vert) && tile.bottom == std::ranges::max(tile.vert), "tile",
                i++, "has the wrong top or bottom");
    }
}

void check_meshes() {
    for (size_t i = 0; const FIELD_POINT &p : ish_map.vertices)
        require(modest({p.x, p.y, p.z}), "vertex", i++, "is nowhere");
    for (size_t i = 0; const FIELD_MESH &mesh : ish_map.ish_coll_list) {
        require(mesh.vert <= kMeshVertices &&
                    uint64_t{mesh.vert_list} + mesh.vert <= ish_map.vertices.size() && mesh.face &&
                    uint64_t{mesh.face_list} + mesh.face <= ish_map.faces.size() &&
                    modest({mesh.r, mesh.c.x, mesh.c.y, mesh.c.z}),
                "mesh", i, "is out of range");
        for (const FIELD_FACE &face : ish_map.faces.subspan(mesh.face_list, mesh.face))
            require(std::ranges::max(face.corner) < mesh.vert, "mesh", i, "has a corner that is no vertex");
        i++;
    }
}

void check_objects(std::span<const FIELD_OBJECT> objects, size_t displays) {
    for (size_t i = 0; const FIELD_KIND &kind : ish_map.build_obj_list)
        require(kind.disp[0] >= 0 && kind.muzzles <= kKindPlaces && kind.nozzles <= kKindPlaces &&
                    within_or_none(kind.carriage, displays) &&
                    modest({kind.mount.rest, kind.mount.traverse, kind.mount.elevation}) &&
                    std::ranges::all_of(kind.disp, [=](int disp) { return within_or_none(disp, displays); }),
                "kind", i++, "is out of range");
    for (size_t i = 0; const FIELD_OBJECT &o : objects) {
        require(o.id < ish_map.build_obj_list.size(), "object", i, "has no kind");
        const FIELD_KIND &kind = ish_map.build_obj_list[o.id];
        require(kind.disp[o.attr & kObjState] >= 0, "object", i, "is in a state that its kind hasn't");
        for (const int coll : kind.coll)
            require(within_or_none(coll, o.attr & kObjGhost ? displays : ish_map.ish_coll_list.size()),
                    "object", i, "is of a kind whose mesh doesn't exist");
        for (const int link : {o.parent, o.child, o.sibling})
            require(within_or_none(link, objects.size()), "object", i, "is linked to none that exists");
        require(modest({o.pos[0], o.pos[1], o.pos[2], o.ang[0], o.ang[1], o.ang[2]}), "object", i++,
                "is nowhere");
    }
    // With these, the links that lead down from a root meet every object below it once.
    for (size_t i = 0; const FIELD_OBJECT &o : objects) {
        int depth = 0;
        for (int up = o.parent; up >= 0; up = objects[up].parent)
            require(++depth <= kDeepestTree, "object", i, "is in a circle, or too deep in its tree");
        size_t children = 0;
        for (int child = o.child; child >= 0; child = objects[child].sibling)
            require(objects[child].parent == int(i) && ++children < objects.size(), "object", i,
                    "has a child that isn't its own, or a circle of them");
        i++;
    }
}

void check_placements() {
    for (size_t i = 0; const FIELD_POINT &p : ish_map.points)
        require(modest({p.x, p.y, p.z}), "route point", i++, "is nowhere");
    const FIELD_PLACEMENT *by_serial[kSerials] = {};
    for (const FIELD_PLACEMENT &p : ish_map.placements) {
        require(!std::exchange(by_serial[p.id], &p), "field unit", p.id, "is placed twice");
        require(p.points && uint64_t{p.route} + p.points <= ish_map.points.size() &&
                    within_or_none(p.loop, p.points) && modest({p.speed, p.ang[0], p.ang[1], p.ang[2]}),
                "field unit", p.id, "has a route that is out of range");
    }
    for (const FIELD_PLACEMENT &p : ish_map.placements) {
        int depth = 0;
        for (int up = p.parent; up != -1; up = by_serial[up]->parent)
            require(within(up, kSerials) && by_serial[up] && ++depth <= kDeepestTree, "field unit", p.id,
                    "has a parent that doesn't exist, or a circle of them");
    }
}

MATRIX world_matrix(const FIELD_OBJECT &o) {
    return giMakeMatrix({o.ang[0], o.ang[1], o.ang[2], 0}, {o.pos[0], o.pos[1], o.pos[2], 1});
}

// The file has a child's place in the world; the game keeps it in its parent's frame.
void giInitBuildParam(ISH_OBJECT &child, const FIELD_OBJECT &record, const FIELD_OBJECT &parent) {
    MATRIX m;
    sceVu0InversMatrix(m, world_matrix(parent));
    sceVu0MulMatrix(m, m, world_matrix(record));
    child.ang = giGetMatrixAngles(m);
    child.pos = m[3];
}

void make_objects(std::span<const FIELD_OBJECT> objects) {
    ish_map.build_unit_list = giAllocate<ISH_OBJECT>(objects.size());
    const auto link = [](int number) { return number < 0 ? nullptr : &ish_map.build_unit_list[number]; };
    for (size_t i = 0; const FIELD_OBJECT &from : objects) {
        ISH_OBJECT &o = ish_map.build_unit_list[i++];
        o.ang = {from.ang[0], from.ang[1], from.ang[2], 0};
        o.pos = {from.pos[0], from.pos[1], from.pos[2], 1};
        o.attr = from.attr;
        o.effect = from.effect;
        o.depth = from.depth;
        o.id = from.id;
        std::ranges::copy(from.arm, o.arm);
        o.parent = link(from.parent);
        o.child = link(from.child);
        o.sibling = o.parent ? link(from.sibling) : nullptr;
        if (o.parent)
            giInitBuildParam(o, from, objects[from.parent]);
    }
}

// Parts may turn about their origins, so the distances along the tree are added up.
void measure(ISH_OBJECT &object) {
    const FIELD_KIND &kind = giGetKind(object);
    for (int state = 0; state < kDamageStates; state++) {
        if (kind.coll[state] >= 0 && !(object.attr & kObjGhost)) {
            const FIELD_MESH &mesh = ish_map.ish_coll_list[kind.coll[state]];
            for (const FIELD_POINT &vertex : ish_map.vertices.subspan(mesh.vert_list, mesh.vert))
                object.reach = std::max(object.reach, GmLength(giPoint(vertex)) + 1);
        }
        if (kind.disp[state] >= 0 && !ish_map.drawn_size.empty())
            object.size = std::max(object.size, ish_map.drawn_size[kind.disp[state]]);
    }
    for (ISH_OBJECT *child = object.child; child; child = child->sibling) {
        measure(*child);
        object.reach = std::max(object.reach, GmLength(child->pos) + child->reach);
        object.size = std::max(object.size, GmLength(child->pos) + child->size);
    }
}

// Call f(cell, root) for every area cell into which a tree of the map reaches, the last tree first.
template <class F> void each_listing(F f) {
    const ISH_GRID grid = giAreaGrid();
    for (ISH_OBJECT &root : std::views::reverse(ish_map.build_unit_list)) {
        if (root.parent || root.attr & kObjTemplate)
            continue;
        const float r = std::max(root.reach, root.size);
        for (int z = grid.row(root.pos.z - r); z <= grid.row(root.pos.z + r); z++)
            for (int x = grid.column(root.pos.x - r); x <= grid.column(root.pos.x + r); x++)
                f(z * grid.nx + x, root);
    }
}

void giSetWaterFlg(ISH_OBJECT &object) {
    if (std::ranges::count(ish_map.stage->water, giGetDisp0Object(&object), &ISH_WATER::disp))
        object.attr |= kObjWater | kScenery;
}

void sort_into_cells() {
    const auto starts = giAllocate<uint32_t>(ish_map.stage->areas_x * ish_map.stage->areas_z + 1);
    each_listing([&](int cell, ISH_OBJECT &) { starts[cell]++; });
    std::partial_sum(starts.begin(), starts.end(), starts.begin());
    const auto links = giAllocate<ISH_OBJECT *>(starts.back());
    each_listing([&](int cell, ISH_OBJECT &root) { links[--starts[cell]] = &root; });
    ish_map.build_area_list = starts;
    ish_map.build_link_list = links;
}

} // namespace

void giLoadTables(const FIELD &field, const char *name, std::span<const uint8_t> file, size_t displays) {
    ish_map = {};
    ish_map.stage = &field;
    ish_map.name = name;
    FIELD_HEADER header = {};
    if (file.size() >= sizeof header)
        std::memcpy(&header, file.data(), sizeof header);
    if (header.version != kFieldVersion)
        machine::stop("%s: it is no field of version %u", name, kFieldVersion);
    ish_map.placements = table<FIELD_PLACEMENT>(file, header.placements, "field units");
    ish_map.points = table<FIELD_POINT>(file, header.points, "routes");
    ish_map.tiles = table<FIELD_TILE>(file, header.tiles, "tiles");
    ish_map.map_table_list = table<FIELD_PLATE>(file, header.plates, "plates");
    ish_map.build_obj_list = table<FIELD_KIND>(file, header.kinds, "kinds");
    ish_map.ish_coll_list = table<FIELD_MESH>(file, header.meshes, "meshes");
    ish_map.vertices = table<FIELD_POINT>(file, header.vertices, "vertices");
    ish_map.faces = table<FIELD_FACE>(file, header.faces, "faces");
    const auto objects = table<FIELD_OBJECT>(file, header.objects, "objects");
    check_ground(objects.size());
    check_meshes();
    check_objects(objects, displays);
    check_placements();
    make_objects(objects);
}

void giInitBuildTable() {
    for (ISH_OBJECT &object : ish_map.build_unit_list) {
        if (!object.parent)
            measure(object);
        giSetWaterFlg(object);
        if (object.attr & kObjTopples)
            object.attr = (object.attr & ~kObjPassable) | kScenery;
    }
    sort_into_cells();
    giSetBuildObjectList();
    giInitTargetInf();
}

void giReleaseTables() {
    _pxFree(ish_map.build_unit_list.data());
    _pxFree(ish_map.build_area_list.data());
    _pxFree(ish_map.build_link_list.data());
    ish_map = {};
    giSetBuildObjectList();
    giInitTargetInf();
}
