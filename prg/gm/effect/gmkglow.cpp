#include "prg/gm/effect/gmkglow.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/gm/effect/gmkkinds.h"
#include <vector>

namespace {

// Of the windows' lights and ambient colours, which no window uses so far up.
constexpr int kFirstLight = 13, kAmbient = 15;
constexpr uint32_t kOwnTable = 0x20000000, kOwnAmbient = 0x80000000; // _paxPriDLGT::flg

_paxPriDLGT field_light;
// Flames are known only once they are drawn, so they light the smoke of the next frame.
std::vector<_paxPLIGHT> flames, last_flames;

float grey(const VECTOR &light) {
    return .3f * light.x + .59f * light.y + .11f * light.z;
}

// Smoke scatters what falls on it: on every side it has the light of the air all round, and only some of the
// shade and the hue that a wall would have. A bright haze leaves it its own colour, and a dark one means
// night.
void set_field_light() {
    constexpr float kNight = .55f, kBrightHaze = 150;
    constexpr float kOneSide = .25f; // what a ball gets of a light that comes from one side
    constexpr float kShade = .45f;
    const _paxCrtWIN *const world = paxWinGetPointer(kMkMainWindow);
    const _paxCVECTOR &haze = world->fog_col;
    const float level = std::lerp(
        kNight, 1.f, std::min(grey({float(haze.r), float(haze.g), float(haze.b), 0}) / kBrightHaze, 1.f));
    VECTOR ambient;
    paxWinGetAmbient(world, &ambient);
    _paxDLIGHT light[3] = {};
    for (int i = 0; i < 2; i++)
        paxWinGetDLight(world, i, &light[i], nullptr);
    light[2].dir = gmkLight.dlgt->vec[kMkOwnLight] * -1; // a flare
    light[2].color = gmkLight.dlgt->col[kMkOwnLight];
    VECTOR all = ambient;
    for (const _paxDLIGHT &one : light)
        all += one.color * kOneSide;

    const float scale = kShade * level / std::max(grey(all), .01f);
    _paxPriInitDLGT(&field_light, 1, kOwnTable | kOwnAmbient);
    field_light.lnum = 3;
    for (int i = 0; i < 3; i++) {
        const VECTOR &dir = light[i].dir, col = light[i].color * scale;
        paxLgtSetDirDLGT(pWinDLGT, kFirstLight + i, dir.x, dir.y, dir.z);
        paxLgtSetColDLGT(pWinDLGT, kFirstLight + i, col.x, col.y, col.z);
        field_light.tbl[i] = uint8_t(paxLgtGetAbsDLGT(pWinDLGT, kFirstLight + i));
    }
    const VECTOR rest = ambient * scale + VECTOR{1, 1, 1, 0} * ((1 - kShade) * level);
    paxLgtSetColAMBI(pWinAMBI, kAmbient, rest.x, rest.y, rest.z);
    field_light.ambient = paxLgtGetAbsAMBI(pWinAMBI, kAmbient);
}

// Of all lights, those that give most at one place.
class Brightest {
public:
    Brightest(_paxPLIGHT *list, const VECTOR &place) : lights(list), at(place) {}

    void add(const _paxPLIGHT &light) {
        constexpr float kLeast = .05f;
        const VECTOR way = light.pos - at;
        const float range = light.pos.w, given = (light.col.x + light.col.y + light.col.z) *
                                                 std::min(range * range / sceVu0Dot(way, way), 1.f);
        if (!(given > kLeast) || (count == kPriPLights && given <= gives[count - 1]))
            return;
        count = std::min(count + 1, kPriPLights);
        int rank = count - 1;
        for (; rank && gives[rank - 1] < given; rank--) {
            gives[rank] = gives[rank - 1];
            lights[rank] = lights[rank - 1];
        }
        gives[rank] = given;
        lights[rank] = light;
    }
    // A light of the effects, which may hang on something.
    void add(const _paxPx3PLGT &light, int i) {
        constexpr float kSoft = .5f;
        VECTOR pos = light.pos[i];
        if (light.pSuper[i]) {
            paxCrdGetLw(light.pSuper[i], nullptr);
            pos = GmPlace(light.pSuper[i]->workm, pos);
            pos.w = light.pos[i].w;
        }
        add({pos, light.col[i] * kSoft});
    }

    int count = 0;

private:
    _paxPLIGHT *lights;
    VECTOR at;
    float gives[kPriPLights];
};

} // namespace

void mkStepGlow() {
    set_field_light();
    last_flames.swap(flames);
    flames.clear();
}

void mkAddFlame(const VECTOR &at, float size, float strength) {
    constexpr float kReach = 4;
    constexpr VECTOR kColour{.7f, .35f, .1f, 0};
    flames.push_back({{at.x, at.y, at.z, kReach * size}, kColour * strength});
}

void mkQueueGlow(MK_GLOW &glow, const VECTOR &at) {
    Brightest brightest(glow.light, at);
    for (const _paxPLIGHT &flame : last_flames)
        brightest.add(flame);
    for (int i = 0; i < kMkLights; i++)
        if (gmkLight.mp_stat[i])
            brightest.add(gmkLight.mplgt[i], 0);
    brightest.add(*gmkLight.plgt_super, kMkOwnLight);
    _paxPriInitPLGT(&glow.packet, 1, 0);
    glow.packet.num = brightest.count;
    glow.packet.pLgt = glow.light;
    paxPriAdd(&field_light, 1);
    paxPriAdd(&glow.packet, 1);
}
