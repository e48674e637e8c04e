// The weapons' share of the effects' models, textures and particle lists.
//
// Light is added to the picture, and is lost against a pale sky. So whatever a player has to see coming has a
// solid heart: QUIR's shots are thin straight streaks, VORX's round beads.
#include "disc/effect/kit.h"
#include "disc/units/equipment.h"
#include <cmath>
#include <numbers>
#include <random>

namespace {

constexpr Colour kSteel{0x4E5658}, kScorch{0x24262A}, kVorxBeam{0xE4F26A};

Px3Object glowing(const Solid &heart, const Solid &halo) {
    Px3Object object = body(heart);
    object.translucent = light(halo).translucent;
    return object;
}

// Along z. It shines, and every other face is paler, so that it keeps its facets.
Solid lamp(int sides, const std::vector<Radius> &profile, Colour colour) {
    Solid made = sleeve(sides, profile, colour).lamp();
    for (size_t i = 0; i < made.faces.size(); i += 2)
        made.faces[i].colour = mix(colour, kFlash, .55);
    return made;
}

Solid bead(double radius, double z, Colour colour) {
    return lamp(8,
                {{0, z - radius},
                 {.8 * radius, z - .55 * radius},
                 {radius, z},
                 {.8 * radius, z + .55 * radius},
                 {0, z + radius}},
                colour);
}

// Thickest near its head, which is at `to`.
std::vector<Radius> streak(double radius, double from, double to) {
    return {{0, from}, {radius, from + .85 * (to - from)}, {0, to}};
}

// ---- in flight ----

// Its pilot sees it from behind, where a bar as thick as its head would look like a blade in his hand.
Px3Object cold_beam(double radius) {
    return glowing(lamp(4, streak(radius, 0, 1), kQuirBeam),
                   sleeve(4, streak(1.8 * radius, 0, 1), faint(kQuirBeam, .2)));
}

Px3Object warm_beam(double radius) {
    constexpr int kBeads = 9;
    std::vector<Radius> beads{{0, 0}};
    for (int i = 0; i < kBeads; i++) {
        const double size = radius * (.55 + .45 * i / (kBeads - 1));
        for (const Radius ring : {Radius{.35, .3}, {1, .6}, {1, .8}, {.35, .99}})
            beads.push_back({ring.r * size, (i + ring.y) / kBeads});
    }
    beads.push_back({0, 1});
    return glowing(lamp(8, beads, kVorxBeam), sleeve(8, streak(1.6 * radius, 0, 1), faint(kVorxBeam, .25)));
}

// A shell or a missile, and the flame behind it, in a glow of its own shape. The flame is thicker than the
// body, so that the target sees it too, from far enough to step aside.
Px3Object burning(const Solid &shell, double radius) {
    const auto flame = [=](double r, double length) {
        return std::vector<Radius>{
            {0, -7}, {.8 * r, -11}, {r, -18}, {.55 * r, -18 - .35 * length}, {0, -18 - length}};
    };
    return glowing(Solid(shell).add(lamp(8, flame(.36 * radius, 2.6 * radius), kFire)),
                   sleeve(8, flame(.62 * radius, 3 * radius), faint(kVorxLight, .3)));
}

void add_shots(Models &models) {
    models[MODEL_BEAM] = cold_beam(4.5);
    models[MODEL_BEAM + 1] = cold_beam(16);
    models[MODEL_BEAM + 2] = warm_beam(8);
    models[MODEL_BEAM + 3] = warm_beam(26);

    // A round is drawn at the start of its step, and reaches ahead from there.
    models[MODEL_ROUND] =
        glowing(bead(7, 110, kVorxLamp).add(bead(4.6, 80, kVorxLight)).add(bead(3, 52, kVorxLight)),
                sleeve(4, streak(4, 0, 118), faint(kVorxLight, .45)));
    models[MODEL_TRACER] = body(lamp(4, streak(3, 0, 100), kFlash));

    // It glows: a dark shell in its flame would look like an eye to whom it comes at.
    models[MODEL_SHELL] = burning(sleeve(8, {{0, -10}, {6.5, -10}, {6.5, 8}}, kFire)
                                      .add(lamp(8, {{6.5, 8}, {4, 15}, {0, 19}}, kVorxLamp)),
                                  34);
    const Solid fins = Solid{}.add({{-17, 0, -36}, {17, 0, -36}, {0, 0, -6}}, kVorxDark);
    models[MODEL_SMALL_SHELL] = body(sleeve(8, {{0, -32}, {8, -14}, {15, 4}, {13, 20}, {0, 30}}, kVorxJoint)
                                         .add(fins)
                                         .add(fins.turn('z', 90)));
    const Solid vanes = Solid{}.add({{-9, 0, -15}, {9, 0, -15}, {0, 0, -1}}, kSteel);
    models[MODEL_MISSILE] = body(sleeve(6, {{0, -14}, {3.6, -14}, {3.6, 8}}, kSteel)
                                     .add(sleeve(6, {{3.6, 8}, {0, 19}}, kWhite))
                                     .add(vanes)
                                     .add(vanes.turn('z', 90)));
    models[MODEL_MISSILE_FLAME] = burning({}, 22);
    models[MODEL_CASE] = body(sleeve(5, {{0, -2.6}, {1.3, -2.6}, {1.3, 2.6}, {0, 2.6}}, kVorxLight));
}

// ---- at the muzzle ----

// A star across the barrel, and a tongue along +z.
Px3Object flash(int points, double radius, double length, Colour colour) {
    return glowing(lamp(4, {{0, 0}, {.36 * radius, .25 * length}, {0, length}}, colour)
                       .add(star(points, .25 * radius, .5 * radius, kFlash).lamp().move(0, 0, .1 * length)),
                   star(points, .45 * radius, radius, faint(colour, .45)).move(0, 0, .06 * length));
}

Px3Object backwards(Px3Object object) {
    for (auto *triangles : {&object.opaque, &object.translucent})
        for (Px3Triangle &triangle : *triangles)
            for (Px3Corner &corner : triangle.corner)
                corner.z = -corner.z;
    return object;
}

void add_flashes(Models &models) {
    for (int i = 0; i < 4; i++) {
        models[MODEL_GUN_FLASH + i] = flash(5 + i, 17 - 2 * (i % 2), 34 + 12 * (i % 2), kVorxLamp);
        models[MODEL_VALCAN_FLASH + i] = backwards(flash(3 + i, 10, 26, kVorxLamp));
    }
    models[MODEL_CANNON_FLASH] = flash(8, 17, 34, kFire);
    models[MODEL_BEAM_DOME] = flash(4, 13, 50, kQuirBeam);
    models[MODEL_BEAM_DOME + 1] = flash(4, 42, 130, kQuirBeam);
    models[MODEL_BEAM_DOME + 2] = flash(8, 22, 34, kVorxBeam);
    models[MODEL_BEAM_DOME + 3] = flash(8, 64, 100, kVorxBeam);
}

// ---- where they strike ----

// An uneven spot in a paler one: a regular mark would look like a star that has been stuck on.
Solid scorch(double radius, double strength, Colour colour = kScorch) {
    constexpr double kReach[] = {1, .82, .9, .72, .97, .86, .76, .94, .8, .9, .74};
    constexpr int kCorners = std::size(kReach);
    const auto spot = [=](double size, int first, double alpha) {
        Solid made;
        const auto corner = [=](int i) {
            const double angle = 2 * std::numbers::pi * i / kCorners,
                         r = size * kReach[(first + i) % kCorners];
            return Vec{r * std::cos(angle), r * std::sin(angle), 0};
        };
        for (int i = 0; i < kCorners; i++)
            made.add({{}, corner(i), corner(i + 1)}, faint(colour, alpha));
        return made;
    };
    return spot(radius, 0, .4 * strength).add(spot(.6 * radius, 4, .75 * strength));
}

void add_marks(Models &models) {
    Solid crown;
    for (int i = 0; i < 7; i++)
        crown.add(sleeve(3, streak(1.5, 5, i % 2 ? 17 : 25), faint(kFlash, .4))
                      .turn('x', 52)
                      .turn('z', i * 360. / 7));
    models[MODEL_BEAM_SPLASH] = light(crown);
    models[MODEL_SLASH] = light(sleeve(4, {{0, -42}, {3.6, 0}, {0, 42}}, faint(kFlash, .8)));
    models[MODEL_HOLE] = light(scorch(16, .85));
    models[MODEL_BURN_MARK] = light(scorch(16, .7));
    models[MODEL_EMBER] = light(scorch(9, .8, kVorxDark));
}

// ---- blades and chains ----

// From one point to another of the hand's space.
Solid along(const Solid &solid, Vec from, Vec to) {
    return solid.turn('x', std::atan2(from.y - to.y, to.z - from.z) * 180 / std::numbers::pi).move(from);
}

Px3Object hot_blade(Vec from, Vec to, double width) {
    const double length = std::sqrt(dot(to - from, to - from));
    const auto blade = [&](double r) {
        return std::vector<Radius>{{.6 * r, 0}, {r, .8 * length}, {0, length + r}};
    };
    return glowing(along(lamp(4, blade(width), kVorxLamp).scale(.55, 1, 1), from, to),
                   along(sleeve(4, blade(1.7 * width), faint(kVorxDark, .4)), from, to));
}

void add_blades(Models &models) {
    const auto saber = [](double r) {
        return std::vector<Radius>{{0, -6}, {r, -22}, {.7 * r, -118}, {0, -140 - r}};
    };
    models[MODEL_SABER] = glowing(lamp(4, saber(4), kQuirBeam), sleeve(4, saber(7), faint(kQuirBeam, .2)));
    models[MODEL_HEAT_AXE] = hot_blade({0, 14, -24}, {0, 24, -68}, 8);
    models[MODEL_HEAT_SWORD] = hot_blade({2.6, 18.1, -17.9}, {2.6, -10, -144}, 6);
    models[MODEL_HEAT_ROD] = hot_blade({3, 5.1, -12.9}, {3, 5.1, -154}, 4);

    // A link ends at its origin.
    models[MODEL_CHAIN_LINK] = body(sleeve(4, {{1, -18}, {3.2, -9}, {1, 0}}, kQuirJoint));
    const std::vector<Radius> joint{{1.6, -20}, {3.8, -14}, {3.8, -6}, {1.6, 0}};
    models[MODEL_WHIP_LINK] =
        body(sleeve(6, joint, kVorxDark).add(lamp(6, {{2.4, -2}, {2.4, 2}}, kVorxLamp)));
    models[MODEL_HOT_WHIP_LINK] = body(lamp(6, joint, kVorxLamp).scale(1.5, 1.5, 1));
}

// ---- current ----

// A bolt from the top of a ball down its side.
Px3Object arc(unsigned seed) {
    constexpr int kBends = 9;
    constexpr double kRadius = 165;
    std::minstd_rand random(seed);
    const auto jitter = [&] { return int(random() % 45) - 22.; };
    Solid bolt;
    Vec last{};
    for (int i = 1; i <= kBends; i++) {
        const double angle = (2.1 + .3 * seed) * i / kBends, width = .7 - .05 * i;
        const Vec next{jitter(), kRadius * (1 - std::cos(angle)), kRadius * std::sin(angle) * .9 + jitter()};
        for (const Vec aside : {Vec{width, 0, 0}, Vec{0, width, -width}})
            bolt.add({last - aside, last + aside, next + aside, next - aside}, faint(kVorxLamp, .55));
        last = next;
    }
    return light(bolt);
}

// A bolt's tiles join at the middles of their sides. The first leads straight from the bottom to the top, the
// others from the bottom round to the left.
Texture bolt_tile(int number, const Points &way) {
    return sprite("ESPARK0" + std::to_string(number), 32, [&](cairo_t *c) {
        line(c, way, faint(kWhite, .45), .5);
        line(c, way, {0xFFFFFF}, .22);
    });
}

} // namespace

void add_weapon_models(Models &models) {
    add_shots(models);
    add_flashes(models);
    add_marks(models);
    add_blades(models);
    for (unsigned i = 0; i < 3; i++)
        models[MODEL_ELECTRIC_FIELD + i] = arc(i + 1);
}

void add_weapon_textures(std::vector<Texture> &set) {
    set.push_back(bolt_tile(0, {{0, 1.1}, {-.4, .35}, {.45, -.2}, {0, -1.1}}));
    set.push_back(bolt_tile(1, {{0, 1.1}, {.3, .5}, {-.2, .25}, {-.05, -.3}, {-1.1, 0}}));
    set.push_back(bolt_tile(2, {{0, 1.1}, {.25, .2}, {-.45, .35}, {-1.1, 0}}));
    set.push_back(bolt_tile(3, {{0, 1.1}, {-.3, .5}, {.1, -.3}, {-.6, -.25}, {-1.1, 0}}));
    set.push_back(sprite("ELIGHT00", 32, [](cairo_t *c) {
        shape(c, {{0, -1}, {.4, 0}, {0, 1}, {-.4, 0}}, {0xB0B0B0}); // each beam brings its colour
    }));
    set.push_back(sprite("ERING00", 16, [](cairo_t *c) { box(c, -2, -.7, 4, 1.4, faint(kFlash, .5)); }));
    set.push_back(sprite("EEXPLD03", 16, [](cairo_t *c) { box(c, -2, -2, 4, 4, faint(kFlash, .4)); }));
}

void add_weapon_particles(ParticleLists &lists) {
    const auto hit_smoke = [](Colour colour) {
        return std::vector<Pack>{{.pictures = kPuffs,
                                  .count = 3,
                                  .colour = faint(colour, .85),
                                  .rise = 2,
                                  .fall = 8,
                                  .size = {11, 3},
                                  .grow = .6,
                                  .place = {{0, 4}, {0, 4}},
                                  .speed = {{0, .6}, {-1.1, .5}}}};
    };
    lists[PTCL_HIT_SMOKE] = hit_smoke(kSmoke);
    lists[PTCL_DARK_HIT_SMOKE] = hit_smoke(kSoot);

    // A sheaf that stands up, and clods or drops that fall back.
    const auto spout = [](Colour sheaf, Colour clods, uint32_t pictures, double size) {
        return std::vector<Pack>{{.pictures = kJets,
                                  .count = 2,
                                  .colour = faint(sheaf, .9),
                                  .rise = 4,
                                  .fall = 8,
                                  .size = {.5 * size, .1 * size},
                                  .grow = .05 * size,
                                  .tall = 1.8,
                                  .place = {{0, .15 * size}, -.35 * size},
                                  .speed = {0, -.05 * size}},
                                 {.pictures = pictures,
                                  .count = 5,
                                  .colour = clods,
                                  .rise = 8,
                                  .fall = 6,
                                  .size = {.16 * size, .05 * size},
                                  .speed = {{0, .06 * size}, {-.2 * size, .07 * size}, {0, 1}},
                                  .gravity = .028 * size}};
    };
    lists[PTCL_SPRAY] = spout(kFoam, kFoam, kDrops, 26);
    const auto earth = [&](double sheaf, double clods, double size) {
        const std::vector<Pack> packs = spout(kEarth, kEarth, kShards, size);
        return std::vector{of_ground(packs[0], sheaf), of_ground(packs[1], clods)};
    };
    lists[PTCL_SAND_HIT] = earth(.95, .6, 17);
    lists[PTCL_GROUND_HIT] = earth(.6, .55, 22);
    lists[PTCL_GROUND_HIT].push_back(of_ground({.pictures = kPuffs,
                                                .count = 7,
                                                .colour = faint(kSand, .85),
                                                .rise = 6,
                                                .fall = 16,
                                                .size = {10, 3},
                                                .grow = .35,
                                                .place = {{0, 5}, {-4, 2}, {0, 4}},
                                                .speed = {{0, .9}, {-.35, .25}, {0, .5}}}));
    lists[PTCL_GROUND_HIT].push_back({.pictures = kStars,
                                      .count = 1,
                                      .colour = kFlash,
                                      .last_colour = kFire,
                                      .rise = 1,
                                      .fall = 3,
                                      .size = 24,
                                      .grow = -3,
                                      .place = {0, -5}});

    lists[PTCL_MISSILE_TRAIL] = {{.pictures = kPuffs,
                                  .count = 18,
                                  .per_frame = 1,
                                  .endless = true,
                                  .colour = faint(kFog, .85),
                                  .last_colour = kSmoke,
                                  .first_alpha = 0,
                                  .rise = 2,
                                  .fall = 15,
                                  .size = {28, 5},
                                  .grow = 1.3,
                                  .speed = {{0, .6}, {-.4, .5}, {0, .6}}}};

    // These are shown at about half their size, and ended after ten frames.
    const auto gun_smoke = [](Colour colour, int count, double size, double speed) {
        return std::vector<Pack>{{.pictures = kPuffs,
                                  .count = count,
                                  .per_frame = 2,
                                  .endless = true,
                                  .colour = faint(colour, .7),
                                  .last_colour = kSmoke,
                                  .rise = 2,
                                  .fall = 10,
                                  .size = {size, size / 4},
                                  .grow = size / 14,
                                  .speed = {{0, speed}, {-speed / 2, speed / 2}, {0, speed}}}};
    };
    lists[PTCL_MUZZLE_SMOKE] = gun_smoke(kFog, 6, 52, 4.5);
    lists[PTCL_BACKBLAST] = gun_smoke(kDust, 6, 24, 3.5);
    lists[PTCL_LAUNCH_SMOKE] = gun_smoke(kFog, 4, 44, 4);

    lists[PTCL_ELECTRIC_BURST] = {{.pictures = kSparks,
                                   .count = 28,
                                   .per_frame = 1,
                                   .colour = kFlash,
                                   .last_colour = kVorxLamp,
                                   .rise = 4,
                                   .fall = 8,
                                   .size = {4, 1},
                                   .grow = -.2,
                                   .speed = {{0, 2.2}, {1, 1.6}, {0, 2.2}}}};
}
