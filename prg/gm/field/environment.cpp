// Light, fog and sky.
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_px3.h"
#include "prg/gm/effect_work.h"
#include "prg/gm/field/field_core.h"
#include "prg/gm/gmstate.h"

namespace {

constexpr float kBrightest = 1.1f; // that a face may be lit before its colour washes out
constexpr float kWaterReach = 300; // above and below the camera
constexpr int kCeilingTiles = 6;   // along each side

_paxPx3OBJ *obj_sky; // null: the stage has none
float sky_height;

// A flat band that stands before the camera. As the camera turns, the picture slides along it the other way.
void draw_band(const ISH_SKY &sky, const MATRIX &camera) {
    const float heading = std::atan2(-camera[0].z, camera[0].x), width = kHalfTurn * sky.depth / sky.loop;
    const float slide = heading * sky.depth / width;
    const MATRIX around = giMakeMatrix({0, heading, 0, 0}, {camera[3].x, 0, camera[3].z, 1});
    for (int i = 0; i < kSkyPanels; i++) {
        MATRIX m = giMakeMatrix({sky.deg * kOneDegree, 0, 0, 0},
                                {width * float(i - kSkyPanels / 2), sky_height, sky.depth, 1});
        m[0] = m[0] * (width / kSkyPanelWidth);
        m[2] = m[2] * sky.dy;
        sceVu0MulMatrix(m, around, m);
        obj_sky[i].s_ofs = slide - std::floor(slide);
        paxPx3AddLw(&obj_sky[i], &m);
    }
}

// Tiles that go with the camera, and dip towards the horizon before it.
void draw_ceiling(const ISH_SKY &sky, const MATRIX &camera) {
    constexpr float kOverlap = 1.002f; // Tiles that only met would show cracks.
    const float heading = std::atan2(-camera[0].z, camera[0].x);
    MATRIX above =
        giMakeMatrix({-sky.deg * kOneDegree, heading, 0, 0}, camera[3] - VECTOR{0, sky_height, 0, 0});
    sceVu0MulMatrix(above, above, giMakeMatrix({0, -heading, 0, 0}, {}));
    const auto place = [](int n) { return (float(n) - (kCeilingTiles - 1) / 2.0f) * kSkyTileSize; };
    for (int i = 0; i < kSkyObjects; i++) {
        MATRIX m = {{above[0] * kOverlap, above[1], above[2] * kOverlap, {}}};
        m[3] = GmPlace(above, {place(i % kCeilingTiles), 0, place(i / kCeilingTiles), 1});
        paxPx3AddLw(&obj_sky[i], &m);
    }
}

void giSetEnvFogBack(const ISH_ENV &env, int window) {
    _paxCrtWIN *win = paxWinGetPointer(window);
    paxWinBackColor(win, env.back_col[0], env.back_col[1], env.back_col[2]);
    paxWinFogDist(win, float(env.fog_nf[0]), float(env.fog_nf[1]));
    paxWinFogColor(win, env.fog_col[0], env.fog_col[1], env.fog_col[2]);
}

} // namespace

const ISH_ENV *giGetEnvironment() {
    const auto &by_weather = ish_map.stage->ish_stage_env;
    return &by_weather[size_t(GmWeather) < by_weather.size() ? GmWeather : 0];
}

float giGetViewEnd() {
    const ISH_ENV &env = *giGetEnvironment();
    return float(env.depth) * std::cos(float(env.pers) / 2 * kOneDegree);
}

void giSetEnvironment() {
    const ISH_ENV &env = *giGetEnvironment();
    giSetEnvFogBack(env, kWorldWindow);
    // A fog that begins where no ground is seen any more would only turn machines and aircraft white.
    if (const auto depth = float(env.depth); float(env.fog_nf[0]) > giGetViewEnd())
        paxWinFogDist(paxWinGetPointer(kWorldWindow), depth, 2 * depth);
    giSetEnvFogBack(env, kSkyWindow);
    for (int cam = 0; cam < kSystemCamera; cam++)
        paxCamAngle(cam, float(env.pers));
    _paxCrtWIN *win = paxWinGetPointer(kWorldWindow);
    paxWinClearDLight(win);
    for (int i = 0; i < 2; i++) {
        const float *colour = env.light_col[i];
        paxLgtSetDir2DLGT(pWinDLGT, i, float(env.light_dir[i][0]) * kOneDegree,
                          float(env.light_dir[i][1]) * kOneDegree);
        paxLgtSetColDLGT(pWinDLGT, i, colour[0], colour[1], colour[2]);
        paxWinAddDLight(win, i);
    }
    const VECTOR ambient = {env.light_amb[0], env.light_amb[1], env.light_amb[2], 0};
    paxWinSetAmbient(win, &ambient);
    giChangeSkyHeight(0);
}

VECTOR giGetSunlight() {
    const int *degrees = giGetEnvironment()->light_dir[0];
    return giMakeMatrix({float(degrees[0]) * kOneDegree, float(degrees[1]) * kOneDegree, 0, 0}, {})[2];
}

// So that the colour of no face washes out that the sun and a flare of this colour light.
static float light_scale(const VECTOR &flare) {
    if (!ish_map.stage)
        return 1;
    const ISH_ENV &env = *giGetEnvironment();
    float brightest = kBrightest;
    for (int i = 0; i < 3; i++)
        brightest = std::max(brightest, env.light_col[0][i] + env.light_amb[i] + flare[i]);
    return kBrightest / brightest;
}

float giGetLightScale() {
    return light_scale({});
}

// A flare lights the night, but right under one its light has no bounds. So the eye gets used to it, and sees
// the ground no brighter than by day.
float giGetExposure() {
    constexpr float kAslant = 0.75f; // the part of its light that reaches ground from so low
    const auto *effects = static_cast<const _paxPx3DLGT *>(ish_hooks.lights[0]);
    return light_scale(effects ? effects->col[kMkOwnLight] * kAslant : VECTOR{});
}

void giSetCamera(int cam, const VECTOR &pos, const VECTOR &ang) {
    if (cam < 0 || cam >= kSystemCamera)
        return;
    paxCamPos(cam, pos.x, pos.y, pos.z);
    paxCamRot(cam, ang.x, ang.y, ang.z);
}

float giGetCameraBase(const VECTOR &pos, bool *on_water) {
    const float ground = giGetYGround(pos.x, pos.z);
    const VECTOR reach = {0, kWaterReach, 0, 0};
    ISH_SENSOR sen = {.line = {pos - reach, pos + reach}};
    *on_water =
        ish_map.stage && ish_map.stage->camera_over_water && giMapLineAtariWater(&sen) && sen.cp.y < ground;
    return *on_water ? sen.cp.y : ground;
}

void giInitSky(uint32_t model) {
    obj_sky = nullptr;
    if (!model)
        return;
    const int objects = giGetEnvironment()->sky.type == kSkyBand ? kSkyPanels : kSkyObjects;
    obj_sky = giMakeInstances(model, objects, kPx3Shown | kPx3NoCull | kPx3Clip).data();
}

void giReleaseSky() {
    if (obj_sky)
        paxPx3Release(std::exchange(obj_sky, nullptr));
}

void giChangeSkyHeight(int height) {
    if (!ish_map.stage)
        return;
    const ISH_SKY &sky = giGetEnvironment()->sky;
    sky_height = height == 0 ? sky.height : float(sky.type == kSkyBand ? -height : height);
}

void giDispSky(const MATRIX &camera) {
    if (!obj_sky)
        return;
    const ISH_SKY &sky = giGetEnvironment()->sky;
    paxPx3Plane(1 << kSkyWindow);
    (sky.type == kSkyBand ? draw_band : draw_ceiling)(sky, camera);
}
