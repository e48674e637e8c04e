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
#include <string>
#include <unistd.h>

namespace {

enum Window { kGround, kShadows, kStanding };

// The location has the props that all takes share, and is the set of those that have no other.
_paxPx3MDL *location, *set;
struct {
    VECTOR haze = {.725f, .765f, .769f, 0}, light = {1, 1, 1, 0};
    // The haze begins x metres away, and hides everything from y on. A shadow has the part z of its colour.
    VECTOR sight = {50, 600, .487f, 0};
} air;
Metres sun; // The way towards it.
Exposure exposure;
struct {
    Metres eye, ahead;
    float angle;
    float shake; // degrees
} camera;

// ---- light and air ----

// A set has these values as the places of three joints.
void read_air() {
    for (const auto &[name, value] :
         {std::pair{"haze", &air.haze}, {"light", &air.light}, {"sight", &air.sight}})
        *value = set->pJointCrd[joint_number(set, name)].coord[3];
}

void set_up_windows() {
    const auto level = [](float part) { return uint8_t(std::lround(part * 255)); };
    const _paxCVECTOR haze = {level(air.haze.x), level(air.haze.y), level(air.haze.z), 0};
    _paxCrtWIN *const ground = paxWinGetPointer(kGround), *const shadows = paxWinGetPointer(kShadows),
                      *const standing = paxWinGetPointer(kStanding);
    ground->flg = kWinOn | kWinNoZTest;
    paxWinBackColor(ground, haze.r, haze.g, haze.b);
    shadows->flg = kWinOn | kWinDirect | kWinNoClear | kWinNoZTest;
    standing->flg = kWinOn | kWinDirect;
    for (_paxCrtWIN *win : {ground, shadows, standing})
        paxWinFogColor(win, haze.r, haze.g, haze.b);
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

// Gives the camera to the renderer, turned by so many pixels to the side and down.
void aim_camera(float pixels) {
    const float turn = pixels / paxCamAngle(0, camera.angle);
    const VECTOR eye = in_game(camera.eye), ahead = in_game(camera.ahead);
    paxCamPos(0, eye.x, eye.y, eye.z);
    paxCamRot(0, -std::atan2(ahead.y, std::hypot(ahead.x, ahead.z)), std::atan2(ahead.x, ahead.z), 0);
    paxCamAdjust(0, turn, turn + camera.shake * kRadiansInDegree, 0);
    set_light_direction(0, sun);
    set_light_direction(1, camera.ahead * -1 + Metres{0, -.3f, 0});
    // A window takes its lights over two frames later. At a cut they have to change with the picture.
    const _paxCrtWIN &drawn = paxCrtWin[kStanding];
    paxLgtGetNLM(drawn.pCurrentNLM, drawn.use_dlight);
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
void draw_set() {
    for (int i = set->nObj - 1; i >= 0; i--) {
        const std::string_view name = object_name(set, i);
        const _paxPx3OBJ &object = set->pObj[i];
        MATRIX lw;
        paxCrdGetLw(object.pCrd, &lw);
        if (name.starts_with("far ")) {
            lw[3] = in_game(camera.eye);
            draw_in(kGround, object, kPx3NoCull, lw);
        } else if (name.starts_with("lying ")) {
            draw_in(kGround, object, kPx3Fog, lw);
        } else if (name.starts_with("rising ")) {
            draw_in(kStanding, object, kPx3Fog | kPx3DLight, lw);
        } else if (name.starts_with("standing ")) {
            draw_with_shadow(object, lw);
        }
    }
}

MATRIX standing(Metres at, float degrees) {
    MATRIX lw;
    sceVu0UnitMatrix(lw);
    sceVu0RotMatrixY(lw, lw, degrees * kRadiansInDegree);
    lw[3] = in_game(at);
    return lw;
}

void draw(const Prop &p) {
    const float heading = p.heading.value_or(std::atan2(p.speed.x, p.speed.z) / kRadiansInDegree);
    draw_with_shadow(set->pObj[object_number(set, p.name)], standing(p.at, -heading));
}

// ---- a take ----

void save(const void *data, size_t size) {
    if (std::fwrite(data, size, 1, stdout) != 1 || std::fflush(stdout) != 0)
        machine::stop("the footage can't be written");
}

const NamedTake *find_take(std::string_view name) {
    for (const std::span<const NamedTake> takes : {films_takes(), passages_takes()})
        if (const auto found = std::ranges::find(takes, name, &NamedTake::name); found != takes.end())
            return &*found;
    return nullptr;
}

void start(const Take &take) {
    const auto put_up = [](const std::string &name) {
        _paxPx3MDL *const model = load_model((name + ".PX3").c_str()).model;
        model->baseParam.trans = in_game({});
        paxCrdUpdate(&model->baseCoord);
        return model;
    };
    set = location = put_up("LOCATION");
    if (take.set) {
        set = put_up(take.set);
        read_air();
    }
    for (Actor *actor : take.cast)
        actor->enter();
    if (saves_footage) {
        gs_threads(1); // Films are shot side by side.
        save(&take.frames, sizeof take.frames);
    }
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
    for (Prop *prop : take.props)
        if (now >= 0)
            prop->act();
    move_sparks();
    place_camera(take, std::max(now, 0));
}

void draw(const Take &take, int now) {
    draw_set();
    for (const Prop *prop : take.props)
        draw(*prop);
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
    save(&exposure, sizeof exposure);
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

void draw_prop(const char *name, Metres at, Metres way, float width, uint32_t rgb, float solid) {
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
    object.color = {float(rgb >> 16) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, solid};
    draw_in(kStanding, object, kPx3Fog | (solid < 1 ? kPx3Translucent : kPx3NoCull), lw);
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
    draw_with_shadow(prop("mast"), standing(kGauge, 0));
    draw_with_shadow(prop("cups"), standing(kGauge, degrees));
}

static uint32_t packed(float r, float g, float b) {
    const auto level = [](float part) { return uint32_t(std::lround(std::min(part, 1.f) * 255)); };
    return level(r) << 16 | level(g) << 8 | level(b);
}

uint32_t lit(uint32_t rgb) {
    const auto part = [=](int shift) { return float(rgb >> shift & 255) / 255; };
    return packed(part(16) * air.light.x, part(8) * air.light.y, part(0) * air.light.z);
}

uint32_t dust_colour() {
    constexpr float kDarker = .87f;
    return packed(air.haze.x * kDarker, air.haze.y * kDarker, air.haze.z * kDarker);
}

void thicken_haze(float part) {
    const float clear = 1 - part, near = air.sight.x * kUnitsInMetre, far = air.sight.y * kUnitsInMetre;
    const float seen = far * clear * clear * clear + 1;
    paxWinFogDist(paxWinGetPointer(kGround), near * seen / far, seen);
    // Shadows are solid, so that two are no darker than one: black, in a haze that is partly there from the
    // start.
    paxWinFogDist(paxWinGetPointer(kShadows), -air.sight.z / (1 - air.sight.z) * seen, seen);
    paxWinFogDist(paxWinGetPointer(kStanding), near, far);
    const auto [r, g, b, unused] = air.light;
    paxLgtSetColDLGT(pWinDLGT, 0, .70f * clear * r, .67f * clear * g, .60f * clear * b);
    paxLgtSetColDLGT(pWinDLGT, 1, .20f * clear, .20f * clear, .20f * clear);
    paxLgtSetColAMBI(pWinAMBI, 0, (1 - .60f * clear) * r, (1 - .58f * clear) * g, (1 - .52f * clear) * b);
}

bool is_a_take(const char *name) {
    return find_take(name);
}

void show_take(int frame) {
    static const Take take = find_take(shown_file)->make();
    constexpr int kRehearsal = -kBar; // A script can begin as early as this.
    if (frame == 0) {                 // Its windows are there from the next frame on.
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
