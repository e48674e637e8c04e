// Runs a take, and draws it in three windows: what lies flat, painted back to front; the shadows on it; and
// what stands.
#include "prg/show/studio.h"
#include "console/graph.h"
#include "console/machine.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/show/show.h"
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <string_view>
#include <unistd.h>

namespace {

enum Window { kGround, kShadows, kStanding };
constexpr _paxCVECTOR kHaze = {0xB9, 0xC3, 0xC4, 0};
constexpr float kHazeNear = 50, kHazeFar = 600;

_paxPx3MDL *location;
Metres sun; // towards it
Exposure exposure;
struct {
    Metres eye, ahead;
    float angle;
    float shake; // degrees
} camera;

// ---- light and air ----

void set_up_windows() {
    _paxCrtWIN *const ground = paxWinGetPointer(kGround), *const shadows = paxWinGetPointer(kShadows),
                      *const standing = paxWinGetPointer(kStanding);
    ground->flg = kWinOn | kWinNoZTest;
    paxWinBackColor(ground, kHaze.r, kHaze.g, kHaze.b);
    shadows->flg = kWinOn | kWinDirect | kWinNoClear | kWinNoZTest;
    standing->flg = kWinOn | kWinDirect;
    for (_paxCrtWIN *win : {ground, shadows, standing})
        paxWinFogColor(win, kHaze.r, kHaze.g, kHaze.b);
    paxWinClearDLight(standing);
    paxWinAddDLight(standing, 0);
    paxWinAddDLight(standing, 1);
}

void set_light_direction(int light, Metres towards) {
    VECTOR v;
    sceVu0Normalize(v, in_game(towards));
    paxLgtSetDirDLGT(pWinDLGT, light, -v.x, -v.y, -v.z);
}

// ---- the camera ----

void place_camera(const Take &take, int now) {
    const auto next = std::ranges::find_if(take.shots, [=](const Shot &s) { return s.from > now; });
    const Shot &shot = next[-1];
    const int end = next == take.shots.end() ? take.frames : next->from;
    float t = float(now - shot.from) / float(end - shot.from);
    if (shot.eases)
        t = t * t * (3 - 2 * t);

    static Metres at_the_cut;
    const Metres subject = shot.subject ? shot.subject->steady : Metres{};
    if (now == shot.from)
        at_the_cut = subject;
    const auto between = [=](auto a, auto b) { return a + (b - a) * t; };
    const Metres eye = between(shot.first.eye, shot.last.eye),
                 look = between(shot.first.look, shot.last.look);
    camera.eye = eye + (shot.camera == Shot::kFollows ? subject : at_the_cut);
    camera.ahead = look + (shot.camera == Shot::kStands ? at_the_cut : subject) - camera.eye;
    camera.ahead = camera.ahead * (1 / camera.ahead.length());
    camera.angle = between(shot.first.angle, shot.last.angle);
    camera.shake *= -.72f;
}

// And turn it by so many pixels, to the side and down.
void aim_camera(float pixels) {
    const float turn = pixels / paxCamAngle(0, camera.angle);
    const VECTOR eye = in_game(camera.eye), ahead = in_game(camera.ahead);
    paxCamPos(0, eye.x, eye.y, eye.z);
    paxCamRot(0, -std::atan2(ahead.y, std::hypot(ahead.x, ahead.z)), std::atan2(ahead.x, ahead.z), 0);
    paxCamAdjust(0, turn, turn + camera.shake * kRadiansInDegree, 0);
    set_light_direction(0, sun);
    set_light_direction(1, camera.ahead * -1 + Metres{0, -.3f, 0});
}

// ---- the location ----

_paxPx3OBJ &prop(const char *name) {
    return location->pObj[object_number(location, name)];
}

void draw_in(Window window, _paxPx3OBJ object, uint32_t flags, const MATRIX &lw) {
    object.flg = kPx3Shown | kPx3Clip | flags;
    paxPx3Plane(1u << window);
    paxPx3AddLw(&object, &lw);
}

// What is queued last is drawn first, and the recipe has the things that lie in the order of painting.
void draw_location() {
    for (int i = location->nObj - 1; i >= 0; i--) {
        const std::string_view name = object_name(location, i);
        MATRIX lw;
        paxCrdGetLw(location->pObj[i].pCrd, &lw);
        if (name.starts_with("far ")) {
            lw[3] = in_game(camera.eye);
            draw_in(kGround, location->pObj[i], kPx3NoCull, lw);
        } else if (name.starts_with("lying ")) {
            draw_in(kGround, location->pObj[i], kPx3Fog, lw);
        } else if (name.starts_with("standing ")) {
            draw_with_shadow(location->pObj[i], lw);
        }
    }
}

// ---- a take ----

void start(const Take &take) {
    location = load_model("LOCATION.PX3").model;
    location->baseParam.trans = in_game({});
    paxCrdUpdate(&location->baseCoord);
    for (Actor *actor : take.cast)
        actor->enter();
    if (saves_footage) // takes are shot side by side
        gs_threads(1);
    sun = take.sun;
    set_up_windows();
    thicken_haze(0);
}

void advance(const Take &take, int now) {
    exposure.noises = 0;
    for (const auto &[when, what] : take.script)
        if (when == now)
            what();
    for (Actor *actor : take.cast)
        actor->act();
    move_sparks();
    place_camera(take, std::max(now, 0));
}

void draw(const Take &take, int now) {
    draw_location();
    for (const Actor *actor : take.cast)
        actor->draw();
    draw_sparks();
    if (take.draw_more)
        take.draw_more(now);
}

// ---- footage ----

// The synthesizer has one sample for each pixel. A saved picture is the mean of two frames, between which the
// camera turns by half a pixel, so that edges are smoother.
constexpr int kPasses = 2;
constexpr float kTurn[kPasses] = {-.25f, .25f};

void save_pass(bool last) {
    static std::vector<uint32_t> first;
    if (!last) {
        first = drawn_picture();
        return;
    }
    const std::vector<uint32_t> second = drawn_picture();
    for (size_t i = 0; i < first.size(); i++) {
        const uint32_t mean = (first[i] & second[i]) + ((first[i] ^ second[i]) >> 1 & 0x7F7F7F);
        exposure.pixel[i] = __builtin_bswap32(mean) >> 8;
    }
    if (std::fwrite(&exposure, sizeof exposure, 1, stdout) != 1 || std::fflush(stdout) != 0)
        machine::stop("the footage can't be written");
}

} // namespace

void make_noise(int effect, Metres at) {
    constexpr float kFullWithin = 30;
    const Metres way = at - camera.eye;
    const float distance = way.length(), right = way.z * camera.ahead.x - way.x * camera.ahead.z;
    if (exposure.noises < Exposure::kMostNoises)
        exposure.noise[exposure.noises++] = {effect, std::min(1.f, kFullWithin / distance), right / distance};
}

void shake_camera(Metres from, float strength) {
    constexpr float kNearest = 20;
    const float degrees = strength / std::max((from - camera.eye).length(), kNearest);
    if (degrees > std::abs(camera.shake))
        camera.shake = degrees;
}

void draw_prop(const char *name, Metres at, Metres way, float width, uint32_t rgb) {
    MATRIX lw;
    lw[2] = in_game(way * (-1 / kUnitsInMetre), 0);
    sceVu0Cross(lw[0], {.001f, 1, 0, 0}, lw[2]);
    sceVu0Cross(lw[1], lw[2], lw[0]);
    for (VECTOR *across : {&lw[0], &lw[1]}) {
        sceVu0Normalize(*across, *across);
        sceVu0ScaleVector(*across, *across, width);
    }
    lw[3] = in_game(at);
    _paxPx3OBJ object = prop(name);
    object.color = {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, 1};
    draw_in(kStanding, object, kPx3Fog | kPx3NoCull, lw);
}

void draw_with_shadow(const _paxPx3OBJ &object, const MATRIX &lw) {
    if (!(object.flg & kPx3Shown))
        return;
    draw_in(kStanding, object, kPx3Fog | kPx3DLight, lw);

    const VECTOR up = in_game(sun);
    MATRIX flat;
    sceVu0UnitMatrix(flat);
    flat[1] = {-up.x / up.y, 0, -up.z / up.y, 0};
    sceVu0MulMatrix(flat, flat, lw);
    _paxPx3OBJ shadow = object;
    shadow.color = {0, 0, 0, 1};
    shadow.baseRad *= 1.5f;
    draw_in(kShadows, shadow, kPx3Fog, flat);
}

void draw_gauge(float degrees) {
    MATRIX lw;
    sceVu0UnitMatrix(lw);
    lw[3] = in_game(kGauge);
    draw_with_shadow(prop("mast"), lw);
    sceVu0UnitMatrix(lw);
    sceVu0RotMatrixY(lw, lw, degrees * kRadiansInDegree);
    lw[3] = in_game(kGauge);
    draw_with_shadow(prop("cups"), lw);
}

void thicken_haze(float part) {
    const float clear = 1 - part, near = kHazeNear * kUnitsInMetre, far = kHazeFar * kUnitsInMetre;
    const float seen = far * clear * clear * clear + 1;
    paxWinFogDist(paxWinGetPointer(kGround), near * seen / far, seen);
    // Shadows are solid, so that two are no darker than one: black, in a haze that is half there from the
    // start.
    paxWinFogDist(paxWinGetPointer(kShadows), -.95f * seen, seen);
    paxWinFogDist(paxWinGetPointer(kStanding), near, far);
    paxLgtSetColDLGT(pWinDLGT, 0, .70f * clear, .67f * clear, .60f * clear);
    paxLgtSetColDLGT(pWinDLGT, 1, .20f * clear, .20f * clear, .20f * clear);
    paxLgtSetColAMBI(pWinAMBI, 0, 1 - .60f * clear, 1 - .58f * clear, 1 - .52f * clear);
}

void show_take(const Take &take, int frame) {
    constexpr int kRehearsal = -kBar; // as early as a script can begin
    if (frame == 0) {                 // its windows are there from the next one on
        start(take);
        for (int now = kRehearsal; now < 0; now++)
            advance(take, now);
        return;
    }
    const int passes = saves_footage ? kPasses : 1, now = (frame - 1) / passes, pass = (frame - 1) % passes;
    if (saves_footage && frame > 1)
        save_pass(pass == 0);
    if (now == take.frames)
        _exit(0);
    if (pass == 0)
        advance(take, now);
    aim_camera(kTurn[pass]);
    draw(take, now);
}
