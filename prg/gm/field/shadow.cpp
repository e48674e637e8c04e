// Shadows. A machine has a patch on the ground under it, and the player's one for every part of it, cast
// along the sunlight. What stands in the field casts its outline.
#include "prg/cmn/pax_pri.h"
#include "prg/gm/field/field_core.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include <vector>

namespace {

constexpr float kRay = 300;         // a part casts its shadow no further
constexpr float kFarthest = 4000;   // from the camera; a shadow has faded away here
constexpr float kHighest = 2500;    // and so has a plain one, of a machine this far above the ground
constexpr float kPatchSize = 0.75f; // a plain shadow's radius, by half the machine's height
constexpr float kPartSize = 0.8f;   // a part's, by its ball's
// Shadows are moved towards the camera, so that they aren't lost in the ground: by this much, and by this
// part of their distance, since depth is coarser there.
constexpr float kLift = 6, kLiftByDistance = 0.01f;
constexpr float kLayer = 0.3f;     // between two outlines
constexpr float kPartLayer = 1.5f; // between two parts' shadows, which bend with the ground by as much

constexpr float kOverlaps = 2.5f; // so many parts' shadows a plain one stands for
constexpr int kPatchQuads = 3;    // make an octagon
constexpr int kFrameAlpha = 1;    // as the blend's selector C

_paxPriG4 quads[(2 * kWzSlots + kWzParts) * kPatchQuads];
int quads_used;

// A faint shadow gets its weight where the patches of a machine's parts overlap.
bool adds_up() {
    return ish_map.stage->db_shadow.blend[2] != kFrameAlpha;
}

// The stage's shadow is a colour that the light loses. It mixes what it falls on with what is left, so that
// nothing gets black, neither at night nor on a wreck, nor where shadows overlap.
_paxCVECTOR mixed_shade(float strength) {
    const ISH_SHADOW &shade = ish_map.stage->db_shadow;
    const auto left = [](int lost) { return uint8_t(128 - lost); };
    return {left(shade.r), left(shade.g), left(shade.b), uint8_t(strength)};
}

VECTOR lifted(const VECTOR &p, const VECTOR &eye, float layer = 0) {
    const VECTOR way = eye - p;
    const float distance = GmLength(way);
    return p + way * ((kLift + layer) / distance + kLiftByDistance);
}

// An octagon about `middle` with these two half axes, whose corners may be put onto the ground.
void add_patch(const VECTOR &middle, const VECTOR &along, const VECTOR &across, const VECTOR &eye,
               float layer, float strength, bool on_ground = false) {
    const float distance = GmLength(middle - eye);
    strength *= std::min(2 - 2 * distance / kFarthest, 1.0f);
    if (strength <= 0)
        return;
    const auto corner = [&](int row, float side) {
        constexpr float kNear = 0.383f, kFar = 0.924f, kAlong[] = {-kFar, -kNear, kNear, kFar},
                        kAcross[] = {kNear, kFar, kFar, kNear};
        VECTOR p = middle + along * kAlong[row] + across * (kAcross[row] * side);
        if (on_ground)
            p.y = giGetYGround(p.x, p.z);
        return lifted(p, eye, layer);
    };

    const _paxCVECTOR colour = mixed_shade(float(ish_map.stage->db_shadow.a) * strength);
    _paxPriG4 *quad = &quads[quads_used];
    quads_used += kPatchQuads;
    _paxPriInitG4(quad, kPatchQuads, kPriDrawn | kPri3D | kPriBothFaces | kPriBlend | kPriUnsorted);
    for (int row = 0; row < kPatchQuads; row++, quad++) {
        quad->v0 = corner(row, -1);
        quad->v1 = corner(row, 1);
        quad->v2 = corner(row + 1, -1);
        quad->v3 = corner(row + 1, 1);
        quad->c0 = quad->c1 = quad->c2 = quad->c3 = colour;
        quad->abr = kUsualBlend;
    }
}

void giDispWzShadowEasy(const _CTRL_WZ &wz, const VECTOR &eye) {
    const VECTOR &pos = wz.wzparam.trans, ground = {pos.x, giGetYGround(pos.x, pos.z), pos.z, 1};
    const VECTOR normal = giGetGroundNormal(pos.x, pos.z);
    const VECTOR along = GmUnit(GmCross(normal, {1, 0, 0, 0})) * (kPatchSize * wz.coll_height);
    const float strength = (adds_up() ? kOverlaps : 1) * (1 - (ground.y - pos.y) / kHighest);
    constexpr float kRim = 1.2f, kHeart = 0.9f; // of its size: it is fainter towards its edge
    add_patch(ground, along * kRim, GmCross(normal, along) * kRim, eye, 0, strength / 2);
    add_patch(ground, along * kHeart, GmCross(normal, along) * kHeart, eye, kLayer, strength / 2);
}

bool giGetWzShadowGroundPos(ISH_SENSOR &sen, const VECTOR &pos, const VECTOR &light) {
    const ISH_SHADOW_FALLS falls = ish_map.stage->shadow;
    sen = {.line = {pos, pos + light * kRay}};
    ISH_SENSOR map = sen;
    giGroundLineAtari(&sen);
    // What is seen through catches none: it would be brighter there than the rest.
    if (falls != kShadowOnGround &&
        giMapLineAtariMain(&map, kObjNoObstacle | kObjHidden | kObjSeeThrough,
                           falls == kShadowOnFieldUnits) &&
        map.dis < sen.dis)
        sen = map;
    return sen.dis < kNoHit;
}

// The patches are laid each under the last, so that the depth test lets only one of them darken a pixel.
void giDispWzShadow(const _CTRL_WZ &wz, const VECTOR &eye) {
    constexpr float kLongest = 3; // times its width, where the light grazes
    constexpr float kTaller = 1;  // Limbs stand up beyond their balls by so much, which a low sun shows.
    const VECTOR light = giGetSunlight();
    for (int part = 0; part < kWzParts; part++) {
        const VECTOR &ball = wz.part_sphere[part];
        ISH_SENSOR sen;
        if (!giGetWzShadowGroundPos(sen, ball, light))
            continue;
        const float facing = std::max(-sceVu0Dot(light, sen.vh), 1 / kLongest);
        const VECTOR across = GmUnit(GmCross(sen.vh, light)) * (ball.w * kPartSize);
        const float length = (1 + kTaller * std::sqrt(1 - facing * facing)) / facing;
        add_patch(sen.cp, GmCross(across, sen.vh) * length, across, eye, kPartLayer * float(kWzParts - part),
                  adds_up() ? kOverlaps : 1, !sen.object);
    }
}

// ---- what stands ----
//
// It casts the outline of its mesh, laid along the sunlight onto the ground. For an object of the map that is
// worked out once, when it first comes near, and again when it has broken; what drives casts anew each frame.

constexpr float kFarthestOutline = 6000;
constexpr int kOutlineQuads = 1200;                   // in a frame; the nearest objects get them
constexpr int kOutlineCorners = 8, kMostCorners = 16; // of a whole outline, and of one that has been cut

// A convex region, seen from above, with its corners in turn.
struct Outline {
    int corners = 0;
    VECTOR corner[kMostCorners];

    void add(const VECTOR &p) {
        if (corners < kMostCorners)
            corner[corners++] = p;
    }
    const VECTOR &operator[](int i) const { return corner[i % corners]; }
};

struct Quad {
    VECTOR corner[4]; // a strip
};

struct Cast {
    const FIELD_MESH *mesh; // that the object had; null: it hasn't been near
    uint32_t first, quads;  // of `quads` below
};
struct {
    std::vector<Cast> casts; // by the objects' places in `build_unit_list`
    std::vector<Quad> quads;
} laid; // Of this field, until giReleaseShadows.

_paxPriG4 outline_quads[kOutlineQuads];

// Twice the area of a triangle, seen from above. Its sign tells the side on which c lies.
float turn(const VECTOR &a, const VECTOR &b, const VECTOR &c) {
    return (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x);
}

// Around points, which it sorts. Of too many corners, it leaves out those that matter least.
Outline outline_of(std::span<VECTOR> points) {
    static VECTOR hull[2 * kMeshVertices + 1];
    int corners = 0, first = 0;
    const auto take = [&](const VECTOR &p) {
        while (corners >= first + 2 && turn(hull[corners - 2], hull[corners - 1], p) <= 0)
            corners--;
        hull[corners++] = p;
    };
    std::ranges::sort(points, {}, [](const VECTOR &p) { return std::pair(p.x, p.z); });
    std::for_each(points.begin(), points.end(), take);
    first = corners - 1;
    std::for_each(points.rbegin() + 1, points.rend(), take);
    corners--; // It has come back to the first point.

    while (corners > kOutlineCorners) {
        const auto loss = [&](int i) {
            return turn(hull[(i + corners - 1) % corners], hull[i], hull[(i + 1) % corners]);
        };
        int least = 0;
        for (int i = 1; i < corners; i++)
            if (loss(i) < loss(least))
                least = i;
        std::copy(hull + least + 1, hull + corners--, hull + least);
    }
    Outline outline;
    std::for_each(hull, hull + corners, [&](const VECTOR &p) { outline.add(p); });
    return outline;
}

float doubled_area(const Outline &o) {
    float sum = 0;
    for (int i = 2; i < o.corners; i++)
        sum += turn(o[0], o[i - 1], o[i]);
    return sum;
}

// What of it lies where `side` isn't above 0.
template <class F> Outline cut(const Outline &o, F side) {
    Outline left;
    for (int i = 0; i < o.corners; i++) {
        const float here = side(o[i]), next = side(o[i + 1]);
        if (here <= 0)
            left.add(o[i]);
        if (here * next < 0)
            left.add(o[i] + (o[i + 1] - o[i]) * (here / (here - next)));
    }
    return left;
}

// Puts an outline onto the ground. Where that bends below it, it is cut along the ground's triangles.
void lay_down(const Outline &o, std::vector<Quad> &to) {
    constexpr float kBend = 1.5f;
    const auto on_ground = [](const VECTOR &p) { return VECTOR{p.x, giGetYGround(p.x, p.z), p.z, 1}; };
    const auto add = [&](const Outline &piece) {
        for (int low = 0, high = piece.corners - 1; low + 1 < high; low++, high--)
            to.push_back({{on_ground(piece[low]), on_ground(piece[high]), on_ground(piece[low + 1]),
                           on_ground(piece[high - 1])}});
    };
    const auto bends = [&](const VECTOR &a, const VECTOR &b) {
        const float between = (on_ground(a).y + on_ground(b).y) / 2;
        return std::fabs(on_ground((a + b) * 0.5f).y - between) > kBend;
    };
    bool bent = false;
    for (int i = 0; i < o.corners; i++)
        bent = bent || bends(o[i], o[i + 1]) || bends(o[i], o[i + o.corners / 2]);
    if (!bent)
        return add(o);

    const std::span corners(o.corner, size_t(o.corners));
    const auto [west, east] = std::ranges::minmax(corners, {}, &VECTOR::x);
    const auto [south, north] = std::ranges::minmax(corners, {}, &VECTOR::z);
    // A mountain's would take too many: it is cut into larger squares, and follows the ground less closely.
    constexpr int kMostSquares = 8; // along a side
    const float size =
        kCellSize * std::ceil(std::max(east.x - west.x, north.z - south.z) / (kMostSquares * kCellSize));
    const ISH_GRID plates = giPlateGrid();
    const auto edge = [=](float at) { return std::floor(at / size) * size; };
    for (float z = edge(south.z); z < north.z; z += size) {
        const Outline row = cut(cut(o, [=](const VECTOR &p) { return z - p.z; }),
                                [=](const VECTOR &p) { return p.z - z - size; });
        for (float x = edge(west.x); x < east.x; x += size) {
            const Outline cell = cut(cut(row, [=](const VECTOR &p) { return x - p.x; }),
                                     [=](const VECTOR &p) { return p.x - x - size; });
            if (size > kCellSize) {
                add(cell);
                continue;
            }
            // A tile's cells are split from corner to corner; a quarter turn takes the other two corners.
            const int plate = plates.row(z + 1) * plates.nx + plates.column(x + 1);
            const bool turned = ish_map.map_table_list[plate].flg & 1;
            for (const float side : {-1.f, 1.f})
                add(cut(cell, [=](const VECTOR &p) {
                    return side * (turned ? p.x - x - (p.z - z) : p.x - x + p.z - z - kCellSize);
                }));
        }
    }
}

// The shadow of some faces, whose corners have fallen to these points. One outline would fill an arch, or the
// gap between two legs: faces that cover too little of it are halved, as neighbours follow each other in a
// mesh.
void cast_faces(std::span<const FIELD_FACE> faces, std::span<const VECTOR> fallen, int halvings,
                std::vector<Quad> &to) {
    constexpr float kFilled = 0.6f;
    static VECTOR points[kMeshVertices];
    bool used[kMeshVertices] = {};
    size_t count = 0;
    float lit = 0, unlit = 0; // the areas of both sides
    for (const auto &[corner] : faces) {
        const float area = turn(fallen[corner[0]], fallen[corner[1]], fallen[corner[2]]);
        (area > 0 ? lit : unlit) += std::fabs(area);
        for (const uint8_t i : corner)
            if (!std::exchange(used[i], true))
                points[count++] = fallen[i];
    }
    const Outline outline = outline_of({points, count});
    if (halvings && faces.size() > 1 && std::max(lit, unlit) < kFilled * doubled_area(outline)) {
        cast_faces(faces.first(faces.size() / 2), fallen, halvings - 1, to);
        cast_faces(faces.subspan(faces.size() / 2), fallen, halvings - 1, to);
    } else if (outline.corners > 2) {
        lay_down(outline, to);
    }
}

void cast_mesh(const FIELD_MESH &mesh, const MATRIX &world, int halvings, std::vector<Quad> &to) {
    constexpr float kLeastFacing = 0.35f; // Where the light grazes the ground, shadows would have no end.
    const VECTOR foot = {world[3].x, giGetYGround(world[3].x, world[3].z), world[3].z, 1};
    const VECTOR normal = giGetGroundNormal(foot.x, foot.z), light = giGetSunlight();
    const float facing = std::max(-sceVu0Dot(normal, light), kLeastFacing);
    static VECTOR fallen[kMeshVertices];
    std::ranges::transform(ish_map.vertices.subspan(mesh.vert_list, mesh.vert), fallen,
                           [&](const FIELD_POINT &p) {
                               const VECTOR at = GmPlace(world, giPoint(p));
                               return at + light * (std::max(sceVu0Dot(normal, at - foot), 0.f) / facing);
                           });
    cast_faces(ish_map.faces.subspan(mesh.face_list, mesh.face), {fallen, mesh.vert}, halvings, to);
}

// Where its quads are.
Cast cast_object(const ISH_OBJECT &object, const FIELD_MESH &mesh, const MATRIX &world) {
    constexpr int kHalvings = 2;
    const auto lay = [&](int halvings) {
        const size_t first = laid.quads.size();
        cast_mesh(mesh, world, halvings, laid.quads);
        return Cast{&mesh, uint32_t(first), uint32_t(laid.quads.size() - first)};
    };
    if (object.think)
        return lay(0);
    laid.casts.resize(ish_map.build_unit_list.size());
    Cast &cast = laid.casts[size_t(&object - ish_map.build_unit_list.data())];
    if (cast.mesh != &mesh)
        cast = lay(kHalvings);
    return cast;
}

} // namespace

void giReleaseShadows() {
    laid = {};
}

void giDispSceneryShadows(const VECTOR &eye) {
    struct Near {
        Cast cast;
        float distance, reach;
    };
    static std::vector<Near> all;
    all.clear();
    size_t lasting = laid.quads.size();
    const uint32_t absent = kObjHidden | kObjFlying | (GmStageFlg & STG_SCENE ? kObjNotInScenes : 0u);
    giEachMeshNear(eye, kFarthestOutline,
                   [&](const ISH_OBJECT &object, const FIELD_MESH &mesh, const MATRIX &world) {
                       constexpr float kLongest = 3; // a shadow, by its object's ball
                       if (object.attr & (object.think ? absent : absent | kObjGhost | kObjTemplate) ||
                           (object.think && object.parent) ||
                           !giClipEffectCalc(world[3], kLongest * mesh.r, kFarthestOutline))
                           return;
                       const float seen_to = object.depth ? object.depth : kFarthestOutline;
                       all.push_back({cast_object(object, mesh, world), GmLength(world[3] - eye),
                                      std::min(seen_to, kFarthestOutline)});
                       if (!object.think) // Field units come last.
                           lasting = laid.quads.size();
                   });

    // Where there are too many, they fade away before the first that doesn't fit in.
    std::ranges::sort(all, {}, &Near::distance);
    float end = kFarthestOutline;
    for (size_t quads = 0; const Near &near : all)
        if ((quads += near.cast.quads) > kOutlineQuads) {
            end = near.distance;
            break;
        }

    const ISH_ENV &env = *giGetEnvironment();
    const float full = float(ish_map.stage->db_shadow.a) * (adds_up() ? kOverlaps : 1);
    _paxPriInitG4(outline_quads, kOutlineQuads,
                  kPriDrawn | kPri3D | kPriBothFaces | kPriBlend | kPriUnsorted);
    // Two outlines in one plane would show through each other in stripes, as a tank's and its turret's.
    constexpr int kLayers = 8;
    int used = 0, number = 0;
    for (const auto &[cast, distance, reach] : all) {
        const float layer = kLayer * float(kLayers - number++ % kLayers);
        const float clear = 1 - (distance - float(env.fog_nf[0])) / float(env.fog_nf[1] - env.fog_nf[0]);
        const float strength = full * std::min({3 - 3 * distance / std::min(reach, end), clear, 1.f});
        if (strength < 1)
            continue;
        const _paxCVECTOR colour = mixed_shade(strength);
        for (const auto &[corner] : std::span(laid.quads).subspan(cast.first, cast.quads)) {
            _paxPriG4 &quad = outline_quads[used++];
            quad.v0 = lifted(corner[0], eye, layer), quad.v1 = lifted(corner[1], eye, layer);
            quad.v2 = lifted(corner[2], eye, layer), quad.v3 = lifted(corner[3], eye, layer);
            quad.c0 = quad.c1 = quad.c2 = quad.c3 = colour;
            quad.abr = kUsualBlend;
        }
    }
    laid.quads.resize(lasting);
    if (!used)
        return;
    paxPriPlane(1 << kWorldWindow);
    paxPriCoord(nullptr);
    paxPriAdd(outline_quads, used);
}

void giDispWzShadowMain(const VECTOR &eye) {
    quads_used = 0;
    for (const _CTRL_WZ *wz : GmCtrlWzWork) {
        if (!wz || GmWzIsGone(wz) || (giIsWaterGround(wz->grd_info) && !(wz->grav.flg & kGravOnObject)))
            continue;
        if (wz->workno == kPlayerSlot && ish_map.stage->shadow != kShadowPlain)
            giDispWzShadow(*wz, eye);
        else
            giDispWzShadowEasy(*wz, eye);
    }
    if (!quads_used)
        return;
    paxPriPlane(1 << kWorldWindow);
    paxPriCoord(nullptr);
    paxPriAdd(quads, quads_used);
}
