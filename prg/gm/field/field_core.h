// What the files of the field, and of the field units, share: the tables in use, and the walks through them.
#pragma once
#include "console/machine.h"
#include "prg/cmn/pax_mem.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmvector.h"
#include <algorithm>
#include <map>
#include <memory>
#include <utility>

struct _paxPx3OBJ;

// Filled by giInitField, and emptied by GmIshClose.
struct ISH_MAP {
    const FIELD *stage;
    const char *name; // of the file

    // Where they lie in the file, which has been checked: every number in them can be followed.
    std::span<const FIELD_PLACEMENT> placements;
    std::span<const FIELD_POINT> points, vertices;
    std::span<const FIELD_TILE> tiles;
    std::span<const FIELD_PLATE> map_table_list;
    std::span<const FIELD_KIND> build_obj_list;
    std::span<const FIELD_MESH> ish_coll_list;
    std::span<const FIELD_FACE> faces;

    // On the heap.
    std::span<ISH_OBJECT> build_unit_list;
    // The roots whose trees reach into area cell n are the links from build_area_list[n] up to the next
    // cell's.
    std::span<uint32_t> build_area_list;
    std::span<ISH_OBJECT *> build_link_list;
    uint32_t visit; // counts the walks through the cells

    std::span<const float> drawn_size; // by display number: how far it reaches; empty without graphics

    std::span<_ISH_THINKOBJ> units; // giLoadUnit's
    _ISH_THINKOBJ *by_serial[kSerials];
};
extern ISH_MAP ish_map;

// Zeroed records from the heap; _pxFree takes their data().
template <class T> std::span<T> giAllocate(size_t count) {
    auto *first = static_cast<T *>(_pxMalloc(uint32_t(count * sizeof(T))));
    if (!first)
        machine::stop("no memory for the field");
    std::uninitialized_value_construct_n(first, count);
    return {first, count};
}

// The steps of the set-up, in their order.
void giLoadTables(const FIELD &field, const char *name, std::span<const uint8_t> file, size_t displays);
void giInitBuildTable();
void giSetBuildObjectList();
void giInitTargetInf(); // again whenever `units` has changed
void giReleaseTables();

inline VECTOR giPoint(const FIELD_POINT &p) {
    return {p.x, p.y, p.z, 1};
}

MATRIX giMakeMatrix(const VECTOR &ang, const VECTOR &pos);
VECTOR giGetMatrixAngles(const MATRIX &m);

// Objects.

inline const FIELD_KIND &giGetKind(const ISH_OBJECT &object) {
    return ish_map.build_obj_list[object.id];
}
// Its mesh as it is now; null when nothing can strike it.
const FIELD_MESH *giGetColTblfromAdd(const ISH_OBJECT &object);
// Picture `step` of a stride, or -1 beyond the last.
int giGetDispObjectUnit(const ISH_OBJECT &object, int step);
// The display number that is drawn for it.
int giGetPicture(const ISH_OBJECT &part);

// kQuirUnit or kVorxUnit for what takes a side; else kCivilian.
int giGetSideOf(const ISH_OBJECT &object);
int giGetSideOf(uint32_t who); // as in ISH_SENSOR::id
// Damage from a side, by the rules of giUnitBreakRec. What keeps its last hit point is the player's to beat:
// others only wear it down to a half.
void giDamageObject(ISH_OBJECT &object, int side, int damage, const _CTRL_WZ *attacker = nullptr);

// Call f(part, its matrix) for an object and all below it, in the order of giTraceChildUnit.
template <class F> void giEachPart(ISH_OBJECT &object, const MATRIX &world, F &&f) {
    f(object, world);
    for (ISH_OBJECT *child = object.child; child; child = child->sibling) {
        MATRIX m;
        sceVu0MulMatrix(m, world, giMakeMatrix(child->ang, child->pos));
        giEachPart(*child, m, f);
    }
}
template <class F> void giEachPart(ISH_OBJECT &root, F &&f) {
    giEachPart(root, giMakeMatrix(root.ang, root.pos), f);
}

// Grids. What lies beyond one counts as lying in the cell at its edge.

struct ISH_GRID {
    float size; // of a cell
    int nx, nz;

    int column(float x) const { return cell(x, nx); }
    int row(float z) const { return cell(z, nz); }
    int cell(float at, int count) const { return at > 0 ? int(std::min(at / size, float(count - 1))) : 0; }
};
inline ISH_GRID giAreaGrid() {
    return {float(ish_map.stage->area_cell), ish_map.stage->areas_x, ish_map.stage->areas_z};
}
inline ISH_GRID giPlateGrid() {
    return {kPlateSize, ish_map.stage->plates_x, ish_map.stage->plates_z};
}

// Call f(x, z, t_in, t_out) for the cells that from + t * way passes while t goes from t0 to t1, in that
// order, until it returns true; and say whether it has.
template <class F>
bool giEachCellAlong(const ISH_GRID &grid, const VECTOR &from, const VECTOR &way, float t0, float t1, F &&f) {
    int x = grid.column(from.x + way.x * t0), z = grid.row(from.z + way.z * t0);
    const int last_x = grid.column(from.x + way.x * t1), last_z = grid.row(from.z + way.z * t1);
    const auto leaves = [&](int cell, int last, float start, float speed) {
        return cell == last ? INFINITY : (float(cell + (last > cell)) * grid.size - start) / speed;
    };
    for (float t = t0;;) {
        const float tx = leaves(x, last_x, from.x, way.x), tz = leaves(z, last_z, from.z, way.z);
        const float out = std::max(t, std::min({tx, tz, t1}));
        if (f(x, z, t, out))
            return true;
        if (x == last_x && z == last_z)
            return false;
        if (z == last_z || (x != last_x && tx < tz))
            x += last_x > x ? 1 : -1;
        else
            z += last_z > z ? 1 : -1;
        t = out;
    }
}

// Call f(root) for the trees of an area cell that the present walk hasn't met yet. A walk begins with
// `ish_map.visit++`; one that begins within another makes that meet some trees again.
template <class F> void giEachTreeIn(int x, int z, F &&f) {
    const uint32_t *run = &ish_map.build_area_list[z * ish_map.stage->areas_x + x];
    for (ISH_OBJECT *root : ish_map.build_link_list.subspan(run[0], run[1] - run[0]))
        if (std::exchange(root->visit, ish_map.visit) != ish_map.visit)
            f(*root);
}
template <class F> void giEachTreeOver(float x_min, float x_max, float z_min, float z_max, F &&f) {
    const ISH_GRID grid = giAreaGrid();
    ish_map.visit++;
    for (int z = grid.row(z_min), last_z = grid.row(z_max); z <= last_z; z++)
        for (int x = grid.column(x_min), last_x = grid.column(x_max); x <= last_x; x++)
            giEachTreeIn(x, z, f);
}

// Balls and meshes.

// Call f(part, its mesh, its matrix) for the map objects and parts of field units that may reach into a ball,
// but for water.
template <class F> void giEachMeshNear(const VECTOR &centre, float radius, F &&f) {
    const auto near = [&](const VECTOR &to, float reach) {
        const VECTOR way = to - centre;
        return sceVu0Dot(way, way) <= (radius + reach) * (radius + reach);
    };
    const auto tree = [&](ISH_OBJECT &root) {
        if (!near(root.pos, root.reach))
            return;
        giEachPart(root, [&](ISH_OBJECT &part, const MATRIX &world) {
            const FIELD_MESH *mesh = giGetColTblfromAdd(part);
            if (mesh && !(part.attr & kObjWater) && near(GmPlace(world, giPoint(mesh->c)), mesh->r))
                f(part, *mesh, world);
        });
    };
    giEachTreeOver(centre.x - radius, centre.x + radius, centre.z - radius, centre.z + radius, tree);
    for (_ISH_THINKOBJ &think : ish_map.units)
        if (giIsThere(think))
            tree(*think.unit);
}

// The point of a placed mesh that is nearest to `to`. With `from`, only the faces count whose front is seen
// from there; if there is none, the point is infinitely far away.
VECTOR giGetNearestOnMesh(const FIELD_MESH &mesh, const MATRIX &world, const VECTOR &to,
                          const VECTOR *from = nullptr);

// What a segment is tested against.
struct ISH_FILTER {
    uint32_t skip = 0, need = 0; // attributes
    bool field_units = false;
    float upright = -1; // only faces whose front looks up at least this much
};
bool giLineAtari(ISH_SENSOR *sen, const ISH_FILTER &filter);

// The play area.

const ISH_AREA *giFindArea(const VECTOR &pos); // the first box that holds it, or null

// Drawing.

int giCountObjects(uint32_t model);
// Of the first `count` objects of a model file.
std::span<_paxPx3OBJ> giMakeInstances(uint32_t model, int count, uint32_t flags);
void giMakeFieldModel(const ISH_FILES &files); // before giInitBuildTable
void giReleaseDisplay();
void giDispFieldMap(); // the process
void giAttachLights(bool effects);

// A part that hides the player's machine, or has done so.
struct ISH_FAINT {
    float left = 1;      // how much of it is drawn
    bool hollow = false; // its far walls are seen, too
};
// How the player is looked for, from the camera to his machine.
struct ISH_SIGHT {
    const _CTRL_WZ *player = nullptr; // null: nobody is looked for
    VECTOR from = {}, at = {}, way = {};
    float distance = 0;
    const ISH_OBJECT *first = nullptr,       // that stands between them, or null
        *hall = nullptr, *deck = nullptr;    // in and on which he stands, or null
    const _ISH_TARGET_INF *target = nullptr; // on which he is locked; null for a machine
    std::map<ISH_OBJECT *, ISH_FAINT> faint; // what hides him or it, and what comes back
};
void giLookForPlayer(ISH_SIGHT &sight, const VECTOR &camera, const _CTRL_WZ *player);
ISH_FAINT giGetSeenThrough(const ISH_SIGHT &sight, ISH_OBJECT &part, const MATRIX &world, float radius);

void giInitSky(uint32_t model);
void giReleaseSky();
void giDispSky(const MATRIX &camera);
void giDispSceneryShadows(const VECTOR &eye); // of what stands and drives
void giReleaseShadows();                      // what has been worked out for the field
void giDispWzShadowMain(const VECTOR &eye);
VECTOR giGetSunlight(); // the way in which the first light shines
