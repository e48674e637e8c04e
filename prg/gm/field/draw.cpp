// The field's picture: plates, map objects and field units; and the same as the pause map, which shows only
// what the player's side has been near.
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_px3.h"
#include "prg/cmn/px3.h"
#include "prg/gm/field/field_core.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud_work.h"
#include "prg/gm/unit_work.h"

namespace {

constexpr uint32_t kInstanceFlags = kPx3Shown | kPx3Clip | kPx3Fog | kPx3PLight | kPx3DLight | kPx3KeepHue;
constexpr float kFadeDistance = 1000, kFadeAtTheEnd = 600, kFaint = 0.2f;
constexpr float kPictureShape = 0.75f;            // its height by its width
constexpr float kPlateReach = kPlateSize * 0.71f; // from its middle to a corner

struct ISH_CAMERA {
    MATRIX to_world, to_view;
    float sitaw, sitah;       // half the view's width and height at the distance 1
    float secant_w, secant_h; // by so much a ball's radius counts more, across the view's slanting sides
    float far;                // where the view ends
    float x_min, x_max, z_min, z_max; // the ground that the view reaches
};

// From giMakeFieldModel to giReleaseDisplay.
struct ISH_FIELD {
    uint32_t bmap;
    std::span<_paxPx3OBJ> gobj, bobj; // one for each tile, and for each display number
    std::span<float> drawn_size;
    std::span<float> ish_field_disp; // by plate: how opaque it is on the pause map
    int search_timer;                // the slot whose turn it is to uncover the map
    float exposure;                  // the colour of all instances
    bool pause_flg;                  // the pause map is shown
    ISH_CAMERA cam;                  // of the last frame that was drawn
    ISH_SIGHT sight;
} field;

// How far the view reaches to each side, at a depth of 1.
float view_spread(const _paxCrtWIN *win) {
    return 320 / paxCam[paxWinGetCamera(win)].prj;
}

void giGetScreenClip(ISH_CAMERA &cam) {
    const _paxCrtWIN *win = &paxCrtWin[kWorldWindow];
    cam.to_world = *paxWinGetVwMatrix(win);
    cam.to_view = *paxWinGetWvMatrix(win);
    cam.sitaw = view_spread(win);
    cam.sitah = cam.sitaw * kPictureShape;
    cam.secant_w = std::hypot(1.0f, cam.sitaw);
    cam.secant_h = std::hypot(1.0f, cam.sitah);

    const float far = cam.far = giGetViewEnd();
    cam.x_min = cam.x_max = cam.to_world[3].x;
    cam.z_min = cam.z_max = cam.to_world[3].z;
    for (const float right : {-far, far})
        for (const float down : {-far, far}) {
            const VECTOR corner = GmPlace(cam.to_world, {right * cam.sitaw, down * cam.sitah, far, 1});
            cam.x_min = std::min(cam.x_min, corner.x);
            cam.x_max = std::max(cam.x_max, corner.x);
            cam.z_min = std::min(cam.z_min, corner.z);
            cam.z_max = std::max(cam.z_max, corner.z);
        }
}

bool in_view(const VECTOR &centre, float radius) {
    const ISH_CAMERA &cam = field.cam;
    const VECTOR p = GmPlace(cam.to_view, centre);
    return std::fabs(p.x) - radius * cam.secant_w <= p.z * cam.sitaw &&
           std::fabs(p.y) - radius * cam.secant_h <= p.z * cam.sitah;
}

float depth_of(const VECTOR &at) {
    return GmPlace(field.cam.to_view, at).z;
}

// How far a point lies before the view's end. The pause map has none.
float before_the_end(const VECTOR &at) {
    return field.pause_flg ? INFINITY : field.cam.far - depth_of(at);
}

// Call f(number, middle) for the plates that the view reaches.
template <class F> void each_plate_in_range(F f) {
    const ISH_GRID grid = giPlateGrid();
    const ISH_CAMERA &cam = field.cam;
    for (int z = grid.row(cam.z_min), last_z = grid.row(cam.z_max); z <= last_z; z++)
        for (int x = grid.column(cam.x_min), last_x = grid.column(cam.x_max); x <= last_x; x++)
            f(z * grid.nx + x, VECTOR{(float(x) + 0.5f) * kPlateSize, 0, (float(z) + 0.5f) * kPlateSize, 1});
}

void draw(_paxPx3OBJ &instance, const MATRIX &world, float alpha, float shade = 1,
          uint32_t blend = kPx3Translucent) {
    constexpr int kSolid = 1, kFading = 2; // what fades comes after all that it could cover
    if (alpha <= 0)
        return;
    const float light = field.exposure * shade;
    instance.flg = kInstanceFlags | (alpha < 1 ? blend : 0u);
    instance.addIndex = instance.flg & kPx3Fades ? kFading : kSolid;
    instance.color = {light, light, light, alpha};
    paxPx3AddLw(&instance, &world);
}

MATRIX giMakeFieldMatrix(const FIELD_PLATE &plate, const VECTOR &middle) {
    constexpr VECTOR kTileX[] = {{1, 0, 0, 0}, {0, 0, 1, 0}, {-1, 0, 0, 0}, {0, 0, -1, 0}}; // by turns
    return {{kTileX[plate.flg & kPlateTurns], {0, 1, 0, 0}, kTileX[(plate.flg + 1) & kPlateTurns], middle}};
}

// Whether a plate is in view.
bool giClipField(const FIELD_PLATE &plate, const VECTOR &middle) {
    const FIELD_TILE &tile = ish_map.tiles[plate.ofs];
    const float half_height = float(tile.bottom - tile.top) / 2;
    const VECTOR centre = middle + VECTOR{0, float(tile.top) + half_height, 0, 0};
    return in_view(centre, kPlateReach + half_height) && before_the_end(centre) > -kPlateSize / 2;
}

int giGetShownTile(const FIELD_PLATE &plate) {
    const bool dark = plate.lamp >= 0 && ish_map.build_unit_list[plate.lamp].attr & kObjBroken;
    return dark ? plate.unlit : plate.ofs;
}

void giDrawField() {
    each_plate_in_range([&](int number, VECTOR middle) {
        const FIELD_PLATE &plate = ish_map.map_table_list[number];
        middle.y = float(plate.ypos);
        if (!(plate.flg & (kPlateNoGround | kPlateHidden)) && giClipField(plate, middle))
            draw(field.gobj[giGetShownTile(plate)], giMakeFieldMatrix(plate, middle),
                 field.pause_flg ? field.ish_field_disp[number] : 1);
    });
}

// How much of an object the distance leaves: 0 to 1. Buildings and rocks fade in at the view's end, and field
// units, which are seen farther, where the depth ends. The larger, the slower: nothing jumps into view.
float giClipBuild(const ISH_OBJECT &object, const VECTOR &at, float radius) {
    if (object.attr & kObjAlwaysDrawn || field.pause_flg)
        return 1;
    const float room =
        radius + (object.think ? float(giGetEnvironment()->depth) - depth_of(at) : before_the_end(at));
    const float left = object.depth ? object.depth + radius - GmLength(at - field.cam.to_world[3]) : INFINITY;
    if (room < 0 || left < 0)
        return 0;
    const float entered =
        object.attr & (kObjTopples | kObjWater) ? 1 : std::min(room / (kFadeAtTheEnd + 2 * radius), 1.0f);
    return entered * std::lerp(kFaint, 1.0f, std::min(left / kFadeDistance, 1.0f));
}

// How opaque the pause map is there.
float how_explored(const VECTOR &at) {
    const ISH_GRID grid = giPlateGrid();
    return field.ish_field_disp[grid.row(at.z) * grid.nx + grid.column(at.x)];
}

void giDrawBuildChain(ISH_OBJECT &root) {
    // Water has a shade of its own on the map, where its bed isn't drawn either.
    constexpr float kWaterOnMap = 0.07f;
    const bool is_map_water = field.pause_flg && root.attr & kObjWater;
    const uint32_t absent = kObjHidden | (field.pause_flg && !is_map_water ? kObjNotOnMap : 0u) |
                            (GmStageFlg & STG_SCENE ? kObjNotInScenes | kObjFlying : 0u);
    if (root.attr & absent || !in_view(root.pos, root.size) ||
        (!root.child && giClipBuild(root, root.pos, root.size) == 0))
        return;
    const _ISH_THINKOBJ *think = root.think;
    giEachPart(root, [&](ISH_OBJECT &part, const MATRIX &world) {
        if (part.attr & (think ? kObjHidden : absent | kObjGhost | kObjTemplate))
            return;
        _paxPx3OBJ &instance = field.bobj[size_t(giGetPicture(part))];
        if (!instance.nPoly)
            return;
        if (field.pause_flg)
            return draw(instance, world, how_explored(world[3]), is_map_water ? kWaterOnMap : 1);
        const ISH_FAINT faint = giGetSeenThrough(field.sight, part, world, instance.baseRad);
        draw(instance, world, faint.left * giClipBuild(part, world[3], instance.baseRad), 1,
             faint.hollow ? kPx3Translucent : kPx3Fades);
    });
}

void giDrawBuild() {
    const ISH_CAMERA &cam = field.cam;
    giEachTreeOver(cam.x_min, cam.x_max, cam.z_min, cam.z_max, giDrawBuildChain);
    for (const _ISH_THINKOBJ &think : ish_map.units) {
        ISH_OBJECT &root = *think.unit;
        if (giIsThere(think) && depth_of(root.pos) - root.size < float(giGetEnvironment()->depth))
            giDrawBuildChain(root);
    }
}

void giScrollWater() {
    const auto moved = [](float offset, float by) { return offset + by - std::floor(offset + by); };
    for (const ISH_WATER &water : ish_map.stage->water) {
        if (size_t(water.disp) >= field.bobj.size())
            continue;
        _paxPx3OBJ &instance = field.bobj[water.disp];
        instance.s_ofs = moved(instance.s_ofs, water.s);
        instance.t_ofs = moved(instance.t_ofs, water.t);
    }
}

void giFillPauseMap() {
    if (GmStageFlg & STG_SCENE)
        return;
    // One machine takes its turn in each frame; while the map is shown, only the player's or all of them.
    field.search_timer = field.pause_flg ? kPlayerSlot : (field.search_timer + 1) % kWzSlots;
    const bool all = field.pause_flg && ish_map.stage->explored_by_side;
    const _CTRL_WZ *player = GmCtrlWzWork[kPlayerSlot];
    for (const _CTRL_WZ *wz : GmCtrlWzWork) {
        if (!wz || !player || wz->status & kWzStopped || wz->belong != player->belong ||
            (!all && wz->workno != field.search_timer))
            continue;
        each_plate_in_range([&](int number, const VECTOR &middle) {
            float &seen = field.ish_field_disp[number];
            seen = std::max(seen, 1 - GmLengthXZ(middle - wz->wzparam.trans) / ish_map.stage->explored);
        });
    }
}

} // namespace

int giCountObjects(uint32_t model) {
    return reinterpret_cast<const PX3_HEADER *>(uintptr_t{model})->nObj;
}

std::span<_paxPx3OBJ> giMakeInstances(uint32_t model, int count, uint32_t flags) {
    paxPx3MappingModel(model, nullptr);
    _paxPx3OBJ *instances = paxPx3CreateObjs(model, count, 1);
    if (!instances)
        machine::stop("no memory for the field's models");
    for (int i = 0; i < count; i++)
        paxPx3InitObj(&instances[i], i, flags);
    return {instances, size_t(count)};
}

void giMakeFieldModel(const ISH_FILES &files) {
    field = {};
    field.bmap = files.bmap;
    field.gobj = giMakeInstances(files.gmap, int(ish_map.tiles.size()), kInstanceFlags);
    field.bobj = giMakeInstances(files.bmap, giCountObjects(files.bmap), kInstanceFlags);
    giAttachLights(true);
    field.drawn_size = giAllocate<float>(field.bobj.size());
    std::ranges::transform(field.bobj, field.drawn_size.begin(), &_paxPx3OBJ::baseRad);
    ish_map.drawn_size = field.drawn_size;
    field.ish_field_disp = giAllocate<float>(ish_map.map_table_list.size());
    giInitSky(files.sky);
}

void giReleaseDisplay() {
    giReleaseSky();
    giReleaseShadows();
    paxPx3Release(field.gobj.data());
    paxPx3Release(field.bobj.data());
    _pxFree(field.drawn_size.data());
    _pxFree(field.ish_field_disp.data());
    field = {};
}

void giAttachLights(bool effects) {
    for (const auto &instances : {field.gobj, field.bobj})
        for (_paxPx3OBJ &instance : instances) {
            paxPx3AsignLight(&instance, nullptr);
            for (void *light : ish_hooks.lights)
                if (effects && light)
                    paxPx3AsignLight(&instance, light);
        }
}

uint32_t giGetBmapPx3Addr() {
    return field.bmap;
}

bool giClipEffectCalc(const VECTOR &pos, float cent, float depth) {
    if (!ish_map.stage)
        return false;
    const _paxCrtWIN *win = &paxCrtWin[kWorldWindow];
    const VECTOR p = GmPlace(*paxWinGetWvMatrix(win), pos);
    const float half_width = p.z * view_spread(win);
    return p.z <= depth && std::fabs(p.x) - cent <= half_width &&
           std::fabs(p.y) - cent <= half_width * kPictureShape;
}

// The map's green light is far brighter than any day, so the field's colours are darkened until they show its
// relief.
static float map_exposure() {
    constexpr float kBrightest = 1.6f; // that a face may be lit: the field is made of greys
    const _paxCrtWIN *const win = paxWinGetPointer(kWorldWindow);
    _paxDLIGHT light;
    VECTOR ambient;
    paxWinGetDLight(win, 0, &light, nullptr);
    paxWinGetAmbient(win, &ambient);
    return kBrightest / (light.color.y + ambient.y);
}

void giDispFieldMap() {
    field.pause_flg = TkPauseState() == 1;
    _paxCrtWIN *sky_window = paxWinGetPointer(kSkyWindow);
    paxWinCamera(sky_window, paxWinGetCamera(paxWinGetPointer(kWorldWindow)));
    giGetScreenClip(field.cam);
    giScrollWater();
    field.exposure = field.pause_flg ? map_exposure() : giGetExposure();
    if (field.pause_flg)
        paxWinBackColor(sky_window, 0, 0, 0);
    else
        giDispSky(field.cam.to_world);

    paxPx3Plane(1 << kWorldWindow);
    const bool in_play = !field.pause_flg && GmStageFlg & (STG_IN_PLAY | STG_GAME_OVER);
    giLookForPlayer(field.sight, field.cam.to_world[3], in_play ? GmCtrlWzWork[kPlayerSlot] : nullptr);
    giDrawField();
    giDrawBuild();
    if (!field.pause_flg)
        giDispSceneryShadows(field.cam.to_world[3]);
    if (!field.pause_flg && !(GmStageFlg & STG_SCENE))
        giDispWzShadowMain(field.cam.to_world[3]);
    giFillPauseMap();
}
