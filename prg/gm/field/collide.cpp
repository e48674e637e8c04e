// What segments and blasts meet among map objects, field units and machines.
//
// A query is taken into each object's own frame, so meshes are tested as they lie in the file.
#include "prg/gm/field/field_core.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon_work.h"

namespace {

// By this part of their size triangles overlap, so that no segment slips between two.
constexpr float kSeam = 1e-4f;
// No part of a machine is further from its middle than this many times `coll_height`.
constexpr float kMachineReach = 3;

struct Triangle {
    VECTOR a, ab, ac;
};

template <class F> void each_triangle(const FIELD_MESH &mesh, F f) {
    const FIELD_POINT *vertex = &ish_map.vertices[mesh.vert_list];
    for (const FIELD_FACE &face : ish_map.faces.subspan(mesh.face_list, mesh.face)) {
        const VECTOR a = giPoint(vertex[face.corner[0]]);
        f(Triangle{a, giPoint(vertex[face.corner[1]]) - a, giPoint(vertex[face.corner[2]]) - a});
    }
}

VECTOR into(const MATRIX &world, const VECTOR &direction) {
    return {sceVu0Dot(direction, world[0]), sceVu0Dot(direction, world[1]), sceVu0Dot(direction, world[2]),
            0};
}

VECTOR nearest_on_segment(const VECTOR &from, const VECTOR &way, const VECTOR &to) {
    const float length2 = sceVu0Dot(way, way);
    return from + way * (length2 > 0 ? std::clamp(sceVu0Dot(to - from, way) / length2, 0.0f, 1.0f) : 0);
}

float distance2(const VECTOR &a, const VECTOR &b) {
    return sceVu0Dot(a - b, a - b);
}

bool passes(const VECTOR &from, const VECTOR &way, const VECTOR &centre, float radius) {
    return distance2(nearest_on_segment(from, way, centre), centre) <= radius * radius;
}

// The t at which from + t * way passes through the triangle, or -1.
float giSenMenHitCheck(const Triangle &tri, const VECTOR &from, const VECTOR &way) {
    const VECTOR across = GmCross(way, tri.ac), start = from - tri.a;
    const float volume = sceVu0Dot(tri.ab, across);
    if (volume == 0)
        return -1;
    const float u = sceVu0Dot(start, across) / volume;
    if (u < -kSeam || u > 1 + kSeam)
        return -1;
    const VECTOR up = GmCross(start, tri.ab);
    const float v = sceVu0Dot(way, up) / volume;
    return v < -kSeam || u + v > 1 + kSeam ? -1 : sceVu0Dot(tri.ac, up) / volume;
}

// A segment on its way through the objects.
struct Probe {
    ISH_SENSOR &sen;
    const ISH_FILTER &filter;
    const VECTOR from = sen.line[0], way = sen.line[1] - from;
    float nearest = std::nextafter(1.0f, 2.0f); // as a part of the way

    bool has_hit() const { return nearest <= 1; }

    bool giCalcModelLM(const FIELD_MESH &mesh, const MATRIX &world) {
        const VECTOR start = into(world, from - world[3]), along = into(world, way);
        if (!passes(start, along, giPoint(mesh.c), mesh.r + 1))
            return false;
        bool nearer = false;
        each_triangle(mesh, [&](const Triangle &tri) {
            const float t = giSenMenHitCheck(tri, start, along);
            if (!(t >= 0 && t < nearest))
                return;
            const VECTOR normal = GmUnit(GmTurn(world, GmCross(tri.ab, tri.ac)));
            if (-normal.y < filter.upright)
                return;
            nearest = t;
            nearer = true;
            sen.vh = sceVu0Dot(normal, way) > 0 ? normal * -1 : normal;
        });
        return nearer;
    }

    void test(ISH_OBJECT &root) {
        if (!passes(from, way, root.pos, root.reach))
            return;
        uint32_t count = 0;
        giEachPart(root, [&](ISH_OBJECT &part, const MATRIX &world) {
            const bool counts = !(part.attr & filter.skip) && (part.attr & filter.need) == filter.need;
            if (const FIELD_MESH *mesh = giGetColTblfromAdd(part);
                counts && mesh && giCalcModelLM(*mesh, world)) {
                sen.object = &part;
                sen.psm = part.think;
                sen.user = count;
            }
            count++;
        });
    }
};

bool can_be_struck(const _CTRL_WZ *wz) {
    return wz && !(wz->status & kWzStopped);
}

// kCivilian stands for a blast that has no attacker, or two.
int side_of(const ISH_BLAST &blast) {
    return !blast.wz_id == !blast.unit_id ? kCivilian
           : blast.wz_id                  ? giGetSideOf(*blast.wz_id)
                                          : blast.unit_id->side;
}

} // namespace

bool giLineAtari(ISH_SENSOR *sen, const ISH_FILTER &filter) {
    sen->dis = kNoHit;
    sen->object = nullptr;
    sen->psm = nullptr;
    if (!ish_map.stage)
        return false;
    Probe probe = {*sen, filter};
    ish_map.visit++;
    giEachCellAlong(giAreaGrid(), probe.from, probe.way, 0, 1, [&](int x, int z, float, float leaves) {
        giEachTreeIn(x, z, [&](ISH_OBJECT &root) { probe.test(root); });
        return probe.nearest < leaves;
    });
    if (filter.field_units) {
        const _ISH_THINKOBJ *asker = giGetSerialUnitAdd(int(sen->id - kByFieldUnit));
        for (_ISH_THINKOBJ &think : ish_map.units)
            if (giIsThere(think) && !(asker && asker->side == think.side))
                probe.test(*think.unit);
    }
    if (!probe.has_hit())
        return false;
    sen->dis = probe.nearest * GmLength(probe.way);
    sen->cp = probe.from + probe.way * probe.nearest;
    sen->cp.w = 1;
    return true;
}

bool giObjectLineAtari(const ISH_OBJECT &object, ISH_SENSOR *sen) {
    const ISH_FILTER everything;
    Probe probe = {*sen, everything};
    const FIELD_MESH *mesh = giGetColTblfromAdd(object);
    if (!mesh || !probe.giCalcModelLM(*mesh, giGetWorldMatrix(&object)))
        return false;
    sen->cp = probe.from + probe.way * probe.nearest;
    return true;
}

bool giMapLineAtariMain(ISH_SENSOR *sen, uint32_t skip, bool field_units) {
    return giLineAtari(sen, {.skip = skip, .field_units = field_units});
}

bool giMapLineAtari(ISH_SENSOR *sen) {
    if (!giMapLineAtariMain(sen, 0, true))
        return false;
    if (sen->psm && sen->id < kByFieldUnit) {
        const int side = giGetSideOf(sen->id), struck = sen->psm->side;
        if (side != kCivilian && struck != kCivilian && side != struck)
            sen->psm->status |= kThinkStruck;
    }
    return true;
}

bool giMapLineAtariWater(ISH_SENSOR *sen) {
    return giLineAtari(sen, {.need = kObjWater});
}

bool giIsLineFree(const VECTOR &from, const VECTOR &to, uint32_t skip) {
    ISH_SENSOR sen = {.line = {from, to}};
    return !giGroundLineAtari(&sen) && !giLineAtari(&sen, {.skip = skip | kObjWater});
}

bool giWzLineAtari(ISH_SENSOR *sen) {
    const VECTOR from = sen->line[0], way = sen->line[1] - from, ahead = GmUnit(way);
    const float length = GmLength(way);
    const uint32_t asker = sen->id;
    sen->dis = kNoHit;
    for (uint32_t slot = 0; slot < kWzSlots; slot++) {
        const _CTRL_WZ *wz = GmCtrlWzWork[slot];
        if (slot == asker || !can_be_struck(wz) ||
            !passes(from, way, GmWzCentre(wz), kMachineReach * wz->coll_height))
            continue;
        for (uint32_t part = 0; part < kWzParts; part++) {
            const VECTOR &ball = wz->part_sphere[part];
            const float beside = sceVu0Dot(ball - from, ahead);
            const float half_chord2 = ball.w * ball.w - distance2(from + ahead * beside, ball);
            if (half_chord2 <= 0)
                continue;
            const float half_chord = std::sqrt(half_chord2), enters = std::max(beside - half_chord, 0.0f);
            if (beside + half_chord < 0 || enters > length || enters >= sen->dis)
                continue;
            sen->dis = enters;
            sen->id = slot;
            sen->user = part;
            sen->cp = from + ahead * enters;
            sen->cp.w = 1;
            sen->vh = GmUnit(sen->cp - ball);
        }
    }
    return sen->dis < kNoHit;
}

VECTOR giGetNearestOnMesh(const FIELD_MESH &mesh, const MATRIX &world, const VECTOR &to, const VECTOR *from) {
    const VECTOR p = into(world, to - world[3]), eye = from ? into(world, *from - world[3]) : VECTOR{};
    VECTOR nearest = {};
    float least = INFINITY;
    const auto offer = [&](const VECTOR &point) {
        if (const float d = distance2(point, p); d < least) {
            least = d;
            nearest = point;
        }
    };
    each_triangle(mesh, [&](const Triangle &tri) {
        const VECTOR normal = GmCross(tri.ab, tri.ac), ap = p - tri.a;
        const float area2 = sceVu0Dot(normal, normal), above = sceVu0Dot(ap, normal);
        if (area2 == 0 || above * above >= least * area2 || (from && sceVu0Dot(eye - tri.a, normal) < 0))
            return;
        const float u = sceVu0Dot(GmCross(ap, tri.ac), normal), v = sceVu0Dot(GmCross(tri.ab, ap), normal);
        if (u >= 0 && v >= 0 && u + v <= area2) {
            offer(p - normal * (above / area2));
        } else {
            offer(nearest_on_segment(tri.a, tri.ab, p));
            offer(nearest_on_segment(tri.a, tri.ac, p));
            offer(nearest_on_segment(tri.a + tri.ab, tri.ac - tri.ab, p));
        }
    });
    return least < INFINITY ? GmPlace(world, nearest) : VECTOR{INFINITY, 0, 0, 1};
}

bool giMapSphereAtari(const ISH_BLAST *blast) {
    if (!ish_map.stage)
        return false;
    const int side = side_of(*blast);
    bool reached = false;
    giEachMeshNear(
        blast->pos, blast->rad, [&](ISH_OBJECT &part, const FIELD_MESH &mesh, const MATRIX &world) {
            // Neither friends nor wrecks set a shell's proximity fuse off.
            if (part.think ? part.think->side == side || part.think->status & kThinkDestroyed : !blast->flg)
                return;
            if (distance2(giGetNearestOnMesh(mesh, world, blast->pos), blast->pos) > blast->rad * blast->rad)
                return;
            reached = true;
            giDamageObject(part, side, std::max(blast->dam, 0), blast->wz_id);
        });
    return reached;
}

bool giWzSphereAtari(const ISH_BLAST *blast) {
    const int side = side_of(*blast);
    bool struck = false;
    for (_CTRL_WZ *wz : GmCtrlWzWork) {
        if (!can_be_struck(wz) || giGetSideOf(*wz) == side)
            continue;
        const VECTOR way = GmWzCentre(wz) - blast->pos;
        if (GmLength(way) > blast->rad + wz->coll_height)
            continue;
        _MK_BUL_HIT_STATUS hit = {};
        hit.wz = wz;
        hit.wz_obj_no = kWholeUnit;
        hit.pow = blast->dam;
        hit.pow_accm = blast->accm;
        hit.dir = way;
        hit.bul_kind = blast->kind;
        hit.user_wz = blast->wz_id;
        hit.user_unit = blast->unit_id;
        GmkMakeHitBulletStatus(hit);
        struck = true;
    }
    return struck;
}

bool giBombWzMapSphereAtari(const ISH_BLAST *blast) {
    if (!blast->wz_id == !blast->unit_id)
        return false;
    const bool objects = giMapSphereAtari(blast), machines = giWzSphereAtari(blast);
    return objects || machines;
}
