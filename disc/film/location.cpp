// Where logo, opening and demonstration are shot: a road through fields into a small town, and the props.
// SHOW knows a part by the first word of its name: "far" ones go with the camera, "lying" ones are painted in
// their order here, "standing" ones cast shadows, and "rising" ones, which only sets have, don't.
#include "disc/shape/model.h"
#include <cmath>

namespace {

constexpr Colour kGrassDark{0x76846F}, kGrassLight{0x869280}, kRoad{0x9AA09B}, kWall{0x8E9694},
    kRoof{0x6E787A}, kWindow{0x4E585E}, kLeaves{0x62735F}, kHaze{0xB9C3C4}, kZenith{0x6F8799},
    kHorizon{0xCBD0CA};

// From 0 to 1, and always the same for the same numbers.
double noise(int a, int b = 0, int c = 0) {
    // Unsigned, so the products may overflow: they wrap, and negative places work too. Ten bits
    // are left, so both 0 and 1 can come out.
    uint32_t h = uint32_t(a) * 0x9E3779B1 ^ uint32_t(b) * 0x85EBCA77 ^ uint32_t(c) * 0xC2B2AE3D;
    h = (h ^ h >> 15) * 0x2C1B3C6D;
    return double((h ^ h >> 13) % 1024) / 1023;
}

// With a bone of its own, so that it is left out when it isn't in view.
void put(Model &m, const std::string &kind, const Solid &solid, Vec at = {}) {
    const std::string name = kind + " " + std::to_string(m.parts.size());
    m.bones.push_back({name, "", at});
    m.add(name, name, solid);
}

// ---- far away ----

constexpr double kFar = 1000;

Vec towards(double azimuth, double elevation) { // degrees
    // Azimuth 0 lies along z and 90 along x.
    const double a = azimuth * M_PI / 180, e = elevation * M_PI / 180;
    return Vec{std::sin(a) * std::cos(e), std::sin(e), std::cos(a) * std::cos(e)} * kFar;
}

// All around, between two elevations that change with the azimuth.
template <class Low, class High>
Solid belt(double from, double to, double step, Low low, High high, Colour colour) {
    Solid all;
    // A step that would pass `to` is left out, so the step has to divide the span. Going from b
    // back to a turns the faces inwards, to the camera.
    for (double a = from, b = a + step; b <= to; a = b, b += step)
        all.add({towards(b, low(b)), towards(a, low(a)), towards(a, high(a))}, colour)
            .add({towards(b, low(b)), towards(a, high(a)), towards(b, high(b))}, colour);
    return all;
}

Solid sky() {
    // The rings are closest near the horizon, where sky_at changes fastest. kHorizon only holds
    // the place until shade sets the colours.
    const double rings[] = {0, 5, 12, 22, 36, 60, 90};
    Solid all;
    for (size_t i = 1; i < std::size(rings); i++)
        all.add(belt(
            0, 360, 15, [&](double) { return rings[i - 1]; }, [&](double) { return rings[i]; }, kHorizon));
    return all;
}

Solid clouds() {
    Solid all;
    for (int i = 0; i < 44; i++) {
        // An even half width, 8 to 20, lets the steps of 2 degrees meet both ends and the middle,
        // where the cloud is thickest.
        const double middle = i * 137.5, half = 8 + 2 * std::round(6 * noise(i, 1));
        // The power gathers clouds low down: a noise of .5 gives a height of 15.9 degrees, not 21.
        const double height = 6 + 30 * std::pow(noise(i, 2), 1.6), thick = .2 + height * .035 * noise(i, 3);
        // Falls to 0 at both ends. The belt takes all of it upwards and half of it downwards, so
        // undersides are flatter.
        const auto lens = [=](double a) { return thick * (1 - std::pow((a - middle) / half, 2)); };
        all.add(belt(
            middle - half, middle + half, 2, [=](double a) { return height - lens(a) / 2; },
            [=](double a) { return height + lens(a); }, kHorizon));
    }
    return all;
}

Solid ridge(int seed, double height) {
    const auto top = [=](double a) {
        // The wrap makes 360 the same as 0, so the ring closes. Three whole waves and the noise
        // keep the top between .4 and 1 of `height`, 2 to 5 degrees for the first ridge.
        const int i = int(a) % 360;
        const double range = .5 + .5 * std::sin((3 * i + 100 * seed) * M_PI / 180);
        return height * (.4 + .35 * range + .25 * noise(i, seed));
    };
    return belt(
        0, 360, 6, [](double) { return 0.; }, top, kHaze);
}

// Solids have flat colours; these get theirs corner by corner, by the elevation.
template <class F> void shade(Px3Object &object, F colour_at) {
    for (Px3Triangle &triangle : object.opaque)
        for (Px3Corner &c : triangle.corner) {
            // The game's y points down, hence the minus. The far objects' bones stand at the
            // origin, so a corner's place is also its direction.
            const Colour colour = colour_at(std::atan2(-c.y, std::hypot(c.x, c.z)) * 180 / M_PI);
            for (int i = 0; i < 3; i++)
                c.rgba[i] = uint8_t(std::lround((colour.rgb >> (16 - 8 * i) & 255) * 128 / 255.));
        }
}

Colour sky_at(double elevation) {
    return mix(kHorizon, kZenith, 1 - std::exp(-elevation / 22));
}

// ---- on the ground ----

constexpr int kCell = 20, kCellsInTile = 6, kTiles = 12, kTile = kCell * kCellsInTile;

Vec corner(int x, int z) {
    // Moved by up to a quarter of a cell, 5 metres, either way. It depends on the indices alone,
    // so neighbouring tiles share their corners and leave no gap.
    return {(x + .5 * noise(x, z, 1) - .25) * kCell, 0, (z + .5 * noise(x, z, 2) - .25) * kCell};
}

// Fields of two cells by three; every facet differs a little.
Solid tile(int x0, int z0) {
    Solid all;
    for (int x = x0; x < x0 + kCellsInTile; x++)
        for (int z = z0; z < z0 + kCellsInTile; z++) {
            // 999 and 1000 keep the sums positive, because division rounds towards 0 and would
            // make a wider field there. Adding the row shifts fields by one cell from row to row,
            // like bricks.
            const int row = (z + 999) / 3;
            const double field = noise((x + 1000 + row) / 2, row);
            const auto tint = [&](int half) {
                return mix(kGrassDark, kGrassLight, .8 * field + .2 * noise(x, z, half));
            };
            all.add({corner(x, z), corner(x, z + 1), corner(x + 1, z + 1)}, tint(3));
            all.add({corner(x, z), corner(x + 1, z + 1), corner(x + 1, z)}, tint(4));
        }
    return all;
}

Ring patch(double x0, double z0, double x1, double z1) {
    return {{x0, 0, z0}, {x0, 0, z1}, {x1, 0, z1}, {x1, 0, z0}};
}

// Slabs, so that whatever moves over it is seen to move.
Solid road(int seed) {
    constexpr double kHalf = 8, kSlab = 10;
    Solid all;
    for (int i = 0; i < kTile / kSlab; i++)
        for (const int side : {0, 1})
            all.add(
                patch(kHalf * (side - 1), i * kSlab - kTile / 2, kHalf * side, (i + 1) * kSlab - kTile / 2),
                mix(kRoad, kWall, noise(seed, i, side)));
    return all;
}

void lay_ground(Model &m) {
    // All fields first: they lie at the same height as the roads, which would vanish under tiles
    // painted later.
    for (int i = -kTiles / 2; i < kTiles / 2; i++)
        for (int k = -kTiles / 2; k < kTiles / 2; k++) {
            const Vec middle = Vec{i + .5, 0, k + .5} * kTile;
            // Built at its place in the whole grid, so that corners and colours fit the
            // neighbours, then moved back round its own bone.
            put(m, "lying", tile(i * kCellsInTile, k * kCellsInTile).move(middle * -1), middle);
        }
    for (int k = -kTiles / 2; k < kTiles / 2; k++) {
        put(m, "lying", road(k), {0, 0, (k + .5) * kTile});
        // The crossroad is .6 of 16, so 9.6 wide, and runs along x at z = 135. Its seeds, 6 to 17,
        // follow the other road's, -6 to 5, so its slabs differ.
        put(m, "lying", road(k + kTiles).scale(.6, 1, 1).turn('y', 90), {(k + .5) * kTile, 0, 135});
    }
}

// ---- what stands ----

struct House {
    double x, z, wide, long_, storeys;
    bool gabled;
};
// No house stands on a road: those take up x from -8 to 8 and z from 130.2 to 139.8. New ones have
// to keep clear of that too.
constexpr House kHouses[] = {
    {52, 30, 16, 30, 2, true},    {84, -6, 18, 26, 1, true},    {48, 70, 18, 24, 5, false},
    {50, 108, 20, 30, 3, true},   {92, 56, 22, 34, 3, true},    {96, 104, 20, 20, 7, false},
    {134, 20, 20, 40, 2, true},   {140, 84, 24, 30, 4, false},  {44, 164, 20, 28, 6, false},
    {46, 204, 18, 34, 3, true},   {88, 170, 24, 30, 3, true},   {40, 252, 22, 26, 8, false},
    {96, 232, 20, 40, 4, false},  {-46, 162, 18, 30, 3, true},  {-44, 202, 20, 24, 6, false},
    {-84, 176, 22, 34, 2, true},  {-48, 250, 20, 36, 3, true},  {-92, 236, 24, 24, 5, false},
    {-38, 304, 20, 30, 4, false}, {42, 310, 18, 36, 2, true},   {150, 180, 26, 44, 2, true},
    {120, -150, 16, 34, 1, true}, {146, -176, 14, 20, 2, true}, {-130, 110, 16, 28, 2, true},
};

Solid house(const House &h) {
    constexpr double kStorey = 3.6, kBay = 4.4, kEaves = .7;
    const double x = h.wide / 2, z = h.long_ / 2, y = h.storeys * kStorey + 1.4;
    const Solid walls = block({-x, 0, -z}, {x, y, z}, mix(kWall, kHaze, .3 * noise(int(h.x), int(h.z))));
    Solid all = walls;
    for (const int turn : {0, 90, 180, 270}) {
        // Windows are made for the wall towards z and then turned, so at 90 and 270 width and
        // depth change places. The .3 keeps them in front of the wall.
        const double half = turn % 180 ? z : x, out = (turn % 180 ? x : z) + .3;
        // One bay fewer than fit leaves the corners free. A wall of 16 has room for 3 of 4.4, so
        // it gets 2, with windows starting at -3.08 and 1.32.
        const int bays = int(2 * half / kBay) - 1;
        Solid windows;
        for (int bay = 0; bay < bays; bay++)
            for (int storey = 0; storey < h.storeys; storey++) {
                const double left = (bay - bays / 2. + .3) * kBay, right = left + 1.7;
                const double sill = storey * kStorey + 1.6, top = sill + 1.8;
                windows.add({{left, sill, out}, {right, sill, out}, {right, top, out}, {left, top, out}},
                            kWindow);
            }
        all.add(windows.turn('y', turn));
    }
    const double ex = x + kEaves, ez = z + kEaves;
    // The hut on a flat roof starts inside the slab, and the chimney further down starts inside
    // the gable, so no gap shows under either.
    if (!h.gabled)
        return all.add(block({-ex, y, -ez}, {ex, y + .9, ez}, kRoof))
            .add(block({-3, y + .5, 0}, {2, y + 3.5, 5}, kWall));
    const double top = y + .62 * x;
    return all
        .add(hull({{-ex, y, -ez}, {ex, y, -ez}, {-ex, y, ez}, {ex, y, ez}, {0, top, -ez}, {0, top, ez}},
                  kRoof))
        .add(block({2, y + 1, z / 2}, {3.6, top + 1, z / 2 + 1.6}, kWall));
}

Solid pole() {
    return limb({}, {0, 22, 0}, .4, .28, kRoof)
        .add(block({-3.4, 18.4, -.2}, {3.4, 18.8, .2}, kRoof))
        .add(block({-2.4, 20.4, -.2}, {2.4, 20.8, .2}, kRoof));
}

Solid poplar(int seed) {
    // The seed decides height, 14 to 22, width, leaves and turn. A crown of five sides looks the
    // same after 72 degrees, so the turn needs no more.
    const double height = 14 + 8 * noise(seed, 5), r = 2.2 + noise(seed, 6);
    return limb({}, {0, 3, 0}, .4, .4, kWindow)
        .add(lathe({{0, 2}, {r, .32 * height}, {.75 * r, .66 * height}, {0, height}}, 5,
                   {mix(kLeaves, kGrassDark, noise(seed, 7))}))
        .turn('y', 72 * noise(seed, 8));
}

Solid water_tower() {
    return lathe({{2.6, 0}, {2, 28}, {7, 33}, {7, 39}, {0, 42}}, 10, {kWall, kWall, kWall, kRoof});
}

void build_town(Model &m) {
    for (const House &h : kHouses)
        put(m, "standing", house(h), {h.x, 0, h.z});
    put(m, "standing", water_tower(), {120, 0, 150});
    for (int z = -420; z < 340; z += 44)
        put(m, "standing", pole(), {z < 10 ? 10.5 : 31, 0, double(z)});

    struct Row {
        Vec first, step;
        int trees;
    };
    const Row rows[] = {{{70, 0, -300}, {.6, 0, 13}, 20}, {{110, 0, -60}, {13, 0, -2}, 12},
                        {{60, 0, -220}, {12, 0, -4}, 14}, {{-60, 0, -260}, {-12, 0, 3}, 12},
                        {{-90, 0, 124}, {-13, 0, 0}, 12}, {{210, 0, -200}, {2, 0, 15}, 22},
                        {{-110, 0, -70}, {-4, 0, 12}, 9}, {{-20, 0, -380}, {-1, 0, 14}, 10}};
    // The noise moves a tree by up to half a step, so gaps are .5 to 1.5 steps and the order
    // stays. The seed is the number of parts so far: one more house or pole changes every poplar.
    for (const Row &row : rows)
        for (int i = 0; i < row.trees; i++)
            put(m, "standing", poplar(int(m.parts.size())),
                row.first + row.step * (i + .5 * noise(i, row.trees)));
}

// ---- props ----

// White, a metre long and wide, along z. No light falls on them, so their facets bring their own.
Solid glowing(Solid solid, double shading) {
    // Faces turned to the light from (.4, 1, .2) stay white; those turned away go by `shading`
    // towards black.
    for (Face &face : solid.faces)
        face.colour = mix({0xFFFFFF}, {0x000000}, shading * (1 - dot(face.normal(), unit({.4, 1, .2}))) / 2);
    return solid;
}

Solid along_z(const std::vector<Radius> &profile) {
    return glowing(lathe(profile, 5, {kWhite}).turn('x', 90), .15);
}

// The maker's mark, from above: three cups on their arms.
Solid cups() {
    constexpr double kArm = 5.2, kCup = 2.7;
    const Solid arm =
        block({0, -.25, -.6}, {kArm, .25, 0}, kNight)
            .add(dome(kCup, kCup, 24, 8, kNight).turn('x', -90).move(kArm, 0, 0).move(0, 0, .02))
            .move(0, 0, .3);
    Solid all = lathe({{1.3, -.6}, {1.3, .6}, {0, 1.2}}, 24, {kNight});
    // `arm` is const, so each turn starts from the same arm instead of adding to the last.
    for (const int degrees : {0, 120, 240})
        all.add(arm.turn('y', degrees));
    return all;
}

void add_props(Model &m) {
    m.add(
        "ball", "origin",
        glowing(lathe({{0, -.5}, {.36, -.34}, {.5, 0}, {.36, .34}, {0, .5}}, 6, {kWhite}).turn('x', 25), .3));
    m.add("streak", "origin", along_z({{0, 0}, {.5, .8}, {0, 1}}));
    m.add("flame", "origin", along_z({{0, 0}, {.5, .15}, {0, 1}}));
    m.add("mast", "origin", lathe({{1, -26}, {.7, -6}, {.35, -5}, {.35, 0}}, 8, {kWall}));
    m.add("cups", "origin", cups());
}

// It fills the screen, and plain faces are drawn faster. Their colours are then full at 255, not at 128.
void without_texture(Px3Model &model) {
    // The limit matters: 2 * 128 is 256, which would become 0 in a byte.
    for (Px3Object &object : model.objects)
        for (Px3Triangle &triangle : object.opaque)
            for (Px3Corner &c : triangle.corner)
                for (int i = 0; i < 3; i++)
                    c.rgba[i] = uint8_t(std::min(2 * c.rgba[i], 255));
}

} // namespace

Bytes make(const std::string &) {
    Model m = {"LOCATION", {{"origin", "", {}}}, {}};
    // These have to be put first and in this order, because the shading below finds them as
    // objects 0 to 3.
    for (const Solid &far : {sky(), clouds(), ridge(1, 5), ridge(2, 2.8)})
        put(m, "far", far);
    lay_ground(m);
    build_town(m);
    add_props(m);

    Px3Model game = game_model(m);
    shade(game.objects[0], sky_at);
    shade(game.objects[1], [](double up) { return mix(sky_at(up), kWhite, .26); });
    shade(game.objects[2], [](double up) { return mix(kHaze, {0x93A3AB}, std::min(up / 5, 1.)); });
    shade(game.objects[3], [](double up) { return mix(kHaze, {0x8E9E9C}, std::min(up / 3, 1.)); });
    // Comes last, as shade writes colours that are full at 128.
    without_texture(game);
    return px3_file(game);
}
