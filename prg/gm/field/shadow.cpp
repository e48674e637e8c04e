// The machines' shadows: a patch on the ground under each, and for the player's, one for every part of it,
// cast along the sunlight.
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
constexpr float kLayer = 0.3f; // between two parts' shadows

constexpr float kOverlaps = 2.5f; // so many parts' shadows a plain one stands for
constexpr int kPatchQuads = 3;    // make an octagon
constexpr int kFrameAlpha = 1;    // as the blend's selector C

_paxPriG4 quads[(kWzSlots + kWzParts) * kPatchQuads];
int quads_used;

// A faint shadow gets its weight where the patches of a machine's parts overlap.
bool adds_up() {
    return ish_map.stage->db_shadow.blend[2] != kFrameAlpha;
}

// An octagon about `middle` with these two half axes.
void add_patch(const VECTOR &middle, const VECTOR &along, const VECTOR &across, const VECTOR &eye,
               float layer, float strength) {
    const float distance = GmLength(middle - eye);
    strength *= std::min(2 - 2 * distance / kFarthest, 1.0f);
    if (strength <= 0)
        return;
    const auto corner = [&](int row, float side) {
        constexpr float kNear = 0.383f, kFar = 0.924f, kAlong[] = {-kFar, -kNear, kNear, kFar},
                        kAcross[] = {kNear, kFar, kFar, kNear};
        const VECTOR p = middle + along * kAlong[row] + across * (kAcross[row] * side);
        return p + GmUnit(eye - p) * (kLift + distance * kLiftByDistance + layer);
    };

    // The frame's alpha is full wherever the field has been drawn; a blend that goes by it would leave black.
    // So there the shadow's own alpha is put into its colour.
    const ISH_SHADOW &shade = ish_map.stage->db_shadow;
    const float alpha = float(shade.a) * strength;
    const auto scaled = [=](int channel) {
        return uint8_t(adds_up() ? channel : float(channel) * alpha / 128);
    };
    const _paxCVECTOR colour = {scaled(shade.r), scaled(shade.g), scaled(shade.b), uint8_t(alpha)};
    const uint64_t abr =
        shade.blend[0] | shade.blend[1] << 2 | shade.blend[2] << 4 | shade.blend[3] << 6 | 16ull << 32;

    _paxPriG4 *quad = &quads[quads_used];
    quads_used += kPatchQuads;
    _paxPriInitG4(quad, kPatchQuads, kPriDrawn | kPri3D | kPriBothFaces | kPriBlend | kPriUnsorted);
    for (int row = 0; row < kPatchQuads; row++, quad++) {
        quad->v0 = corner(row, -1);
        quad->v1 = corner(row, 1);
        quad->v2 = corner(row + 1, -1);
        quad->v3 = corner(row + 1, 1);
        quad->c0 = quad->c1 = quad->c2 = quad->c3 = colour;
        quad->abr = abr;
    }
}

void giDispWzShadowEasy(const _CTRL_WZ &wz, const VECTOR &eye) {
    const VECTOR &pos = wz.wzparam.trans, ground = {pos.x, giGetYGround(pos.x, pos.z), pos.z, 1};
    const VECTOR normal = giGetGroundNormal(pos.x, pos.z);
    const VECTOR along = GmUnit(GmCross(normal, {1, 0, 0, 0})) * (kPatchSize * wz.coll_height);
    const float strength = (adds_up() ? kOverlaps : 1) * (1 - (ground.y - pos.y) / kHighest);
    add_patch(ground, along, GmCross(normal, along), eye, 0, strength);
}

bool giGetWzShadowGroundPos(ISH_SENSOR &sen, const VECTOR &pos, const VECTOR &light) {
    const ISH_SHADOW_FALLS falls = ish_map.stage->shadow;
    sen = {.line = {pos, pos + light * kRay}};
    ISH_SENSOR map = sen;
    giGroundLineAtari(&sen);
    if (falls != kShadowOnGround &&
        giMapLineAtariMain(&map, kObjNoObstacle | kObjHidden, falls == kShadowOnFieldUnits) &&
        map.dis < sen.dis)
        sen = map;
    return sen.dis < kNoHit;
}

// The patches of a strong shadow are laid each under the last, so that the depth test lets only one of them
// darken a pixel.
void giDispWzShadow(const _CTRL_WZ &wz, const VECTOR &eye) {
    constexpr float kLongest = 3; // times its width, where the light grazes
    const VECTOR light = giGetSunlight();
    for (int part = 0; part < kWzParts; part++) {
        const VECTOR &ball = wz.part_sphere[part];
        ISH_SENSOR sen;
        if (!giGetWzShadowGroundPos(sen, ball, light))
            continue;
        const float facing = std::max(-sceVu0Dot(light, sen.vh), 1 / kLongest);
        const VECTOR across = GmUnit(GmCross(sen.vh, light)) * (ball.w * kPartSize);
        add_patch(sen.cp, GmCross(across, sen.vh) * (1 / facing), across, eye,
                  kLayer * float(adds_up() ? part : kWzParts - part), 1);
    }
}

} // namespace

// The shadow of a building, a rock or a tree: the outline of its mesh, laid along the light onto the ground's
// slope at its foot.
namespace {
constexpr float kSceneryFarthest = 6000;
constexpr int kSceneryQuads = 1200;
_paxPriG4 scenery_quads[kSceneryQuads];
int scenery_used;

void add_scenery_shadow(const FIELD_MESH &mesh, const MATRIX &world, const VECTOR &eye, const VECTOR &light,
                        float layer) {
    const VECTOR foot = {world[3].x, giGetYGround(world[3].x, world[3].z), world[3].z, 1};
    const float distance = GmLength(foot - eye);
    if (distance > kSceneryFarthest + mesh.r)
        return;
    const VECTOR normal = giGetGroundNormal(foot.x, foot.z);
    const float slant = sceVu0Dot(normal, light);
    if (std::fabs(slant) < .2f)
        return;
    std::vector<VECTOR> points;
    for (const FIELD_POINT &corner : ish_map.vertices.subspan(mesh.vert_list, mesh.vert)) {
        const VECTOR p = GmPlace(world, giPoint(corner));
        points.push_back(p - light * (sceVu0Dot(normal, p - foot) / slant));
    }
    std::ranges::sort(
        points, [](const VECTOR &a, const VECTOR &b) { return a.x < b.x || (a.x == b.x && a.z < b.z); });
    std::vector<VECTOR> hull;
    for (int half = 0; half < 2; half++) {
        const size_t first = hull.size();
        for (const VECTOR &p : points) {
            while (hull.size() >= first + 2) {
                const VECTOR a = hull[hull.size() - 2], b = hull.back();
                if ((b.x - a.x) * (p.z - a.z) - (b.z - a.z) * (p.x - a.x) > 1)
                    break;
                hull.pop_back();
            }
            hull.push_back(p);
        }
        hull.pop_back();
        std::ranges::reverse(points);
    }
    const int n = int(hull.size());
    if (n < 3)
        return;
    const ISH_SHADOW &shade = ish_map.stage->db_shadow;
    const float near = std::min(2 - 2 * distance / kSceneryFarthest, 1.0f);
    if (near <= 0)
        return;
    const float alpha = float(shade.a) * near * (adds_up() ? kOverlaps : 1);
    const auto scaled = [=](int channel) {
        return uint8_t(adds_up() ? channel : float(channel) * alpha / 128);
    };
    const _paxCVECTOR colour = {scaled(shade.r), scaled(shade.g), scaled(shade.b), uint8_t(alpha)};
    const uint64_t abr =
        shade.blend[0] | shade.blend[1] << 2 | shade.blend[2] << 4 | shade.blend[3] << 6 | 16ull << 32;
    const auto at = [&](int i) {
        const VECTOR p = hull[size_t((i + n) % n)];
        const float far = GmLength(p - eye);
        return p + GmUnit(eye - p) * (kLift + far * kLiftByDistance - layer);
    };
    for (int low = 0, high = n - 1; low < high && scenery_used < kSceneryQuads; low++, high--) {
        _paxPriG4 *quad = &scenery_quads[scenery_used++];
        _paxPriInitG4(quad, 1, kPriDrawn | kPri3D | kPriBothFaces | kPriBlend | kPriUnsorted);
        quad->v0 = at(low), quad->v1 = at(high);
        quad->v2 = at(low + 1), quad->v3 = at(std::max(high - 1, low + 1));
        quad->c0 = quad->c1 = quad->c2 = quad->c3 = colour;
        quad->abr = abr;
        if (high - low <= 2)
            break;
    }
}

} // namespace

void giDispSceneryShadows(const VECTOR &eye) {
    scenery_used = 0;
    if (!ish_map.stage->has_sky)
        return;
    const VECTOR light = giGetSunlight();
    float layer = 0;
    giEachMeshNear(eye, kSceneryFarthest,
                   [&](const ISH_OBJECT &object, const FIELD_MESH &mesh, const MATRIX &world) {
                       if (object.attr & (kObjHidden | kObjFlying | kObjSeeThrough |
                                          (object.think ? 0u : kObjGhost | kObjTemplate)) ||
                           object.parent)
                           return;
                       add_scenery_shadow(mesh, world, eye, light, layer);
                       layer += .02f;
                   });
    if (!scenery_used)
        return;
    paxPriPlane(1 << kWorldWindow);
    paxPriCoord(nullptr);
    paxPriAdd(scenery_quads, scenery_used);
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
