// PTCLPACK.DAT: the particle lists. A blast is a flash, then fire that flies apart and shrinks, then smoke
// that rises and thins; each is a pack, made for a radius `r`. In a list that turns to the camera, +z is away
// from it.
#include "disc/effect/kit.h"

namespace {

constexpr Colour kEmber{0xD08C2C}, kFoliage{0x5F7358}, kWall{0x9AA19F};

Spread3 all_round(double half, double y = 0) {
    return {{0, half}, {y, half}, {0, half}};
}
Spread3 level(double half, Spread y = {}) {
    return {{0, half}, y, {0, half}};
}

Pack flash(double r) {
    return {.pictures = kStars,
            .count = 2,
            .colour = kFlash,
            .rise = 2,
            .fall = 2,
            .size = 1.6 * r,
            .grow = .45 * r,
            .place = {0, 0, -.4 * r}};
}

Pack fire(double r, int count, int delay = 0) {
    return {.pictures = kFlames,
            .count = count,
            .per_frame = (count + 3) / 4,
            .delay = delay,
            .colour = kFlash,
            .last_colour = kEmber,
            .first_alpha = .97,
            .rise = 8,
            .fall = 8,
            .size = {1.15 * r, .2 * r},
            .grow = -.035 * r,
            .place = all_round(.35 * r),
            .speed = all_round(.05 * r, -.025 * r)};
}

// It starts behind the fire, and comes out as that shrinks.
Pack smoke(double r, int count, int delay, int frames = 36, Colour from = kSoot) {
    return {.pictures = kPuffs,
            .count = count,
            .per_frame = (count + 3) / 4,
            .delay = delay,
            .colour = faint(from, .9),
            .last_colour = kSmoke,
            .first_alpha = .85,
            .rise = frames / 3,
            .fall = frames * 2 / 3,
            .size = {.8 * r, .2 * r},
            .grow = .25 * r / frames,
            .place = {{0, .5 * r}, {-.15 * r, .4 * r}, {.55 * r, .2 * r}},
            .speed = level(.45 * r / frames, {-1.1 * r / frames, .5 * r / frames})};
}

Pack sparks(double r, int count) {
    return {.pictures = kSparks,
            .count = count,
            .colour = kFlash,
            .last_colour = kFire,
            .rise = 11,
            .fall = 3,
            .size = {.2 * r, .05 * r},
            .grow = -.011 * r,
            .speed = all_round(.22 * r, -.1 * r),
            .gravity = .016 * r};
}

// Things that are thrown up, and have come down again when they vanish.
Pack thrown(uint32_t pictures, Colour colour, int count, double size, double height, double reach,
            int frames) {
    const double rising = 4 * height / frames;
    return {.pictures = pictures,
            .count = count,
            .colour = colour,
            .first_alpha = .97 * colour.alpha,
            .rise = frames,
            .fall = 4,
            .size = {size, size * .4},
            .place = level(reach * .2),
            .speed = level(reach / frames, {-.75 * rising, .3 * rising}),
            .gravity = 1.7 * rising / frames};
}

// Along the ground, away from the middle.
Pack dust(Colour colour, double r, int count, int frames) {
    return {.pictures = kPuffs,
            .count = count,
            .per_frame = (count + 2) / 3,
            .colour = colour,
            .first_alpha = .6 * colour.alpha,
            .rise = frames / 5,
            .fall = frames * 4 / 5,
            .size = {.6 * r, .15 * r},
            .grow = .45 * r / frames,
            .tall = .8,
            .place = level(.4 * r, -.15 * r),
            .speed = level(.9 * r / frames, {-.25 * r / frames, .15 * r / frames})};
}

// One puff in each frame, from the same place.
Pack stream(Colour from, Colour to, int count, double size, int frames, double rises) {
    return {.pictures = kPuffs,
            .count = count,
            .per_frame = 1,
            .colour = from,
            .last_colour = to,
            .first_alpha = 0,
            .rise = 2,
            .fall = frames,
            .size = {size, size * .25},
            .grow = 1.3 * size / frames,
            .place = all_round(size * .25),
            .speed = level(.7 * size / frames, {-rises, rises * .3})};
}

// A thin column over what has burnt out, whose puffs rise one by one.
Pack smouldering(double size, int frames) {
    constexpr int kLife = 170, kApart = 12;
    Pack pack = stream(faint(kSoot, .7), kSmoke, kLife / kApart, size, kLife, 2.4);
    pack.rise = kApart;
    pack.delay = 24;
    pack.every = kApart;
    pack.until = frames - kLife;
    return pack;
}

Pack flames(int count, double size, double rises) {
    return {.pictures = kFlames,
            .count = count,
            .per_frame = 1,
            .colour = kFlash,
            .last_colour = kEmber,
            .rise = 10,
            .fall = 2,
            .size = {size, size * .25},
            .grow = -size / 15,
            .tall = 1.2,
            .place = level(size * .4),
            .speed = level(size / 50, {-rises, rises * .3})};
}

// Sheaves of water that shoot up from the origin and sink back.
Pack jets(int count, double width, double height, int frames) {
    return {.pictures = kJets,
            .count = count,
            .per_frame = 1,
            .colour = faint(kFoam, .9),
            .rise = frames / 2,
            .fall = frames / 2,
            .size = {.55 * width, .1 * width},
            .grow = .6 * width / frames,
            .tall = height / width,
            .place = level(.25 * width, -.15 * height),
            .speed = level(.2 * width / frames, -1.2 * height / frames),
            .gravity = 2.2 * height / (frames * frames)};
}

// Spread out along the way up, as the stem under a great blast's cap.
Pack stem(Pack pack, double rises) {
    pack.speed.y = {-rises, rises * .8};
    return pack;
}

// Out to the walls or the skirt, where what raises it doesn't hide it.
Pack around_walls(Pack pack, double half_width) {
    pack.place = level(half_width, pack.place.y);
    return pack;
}

Pack endless(Pack pack) {
    pack.endless = true;
    return pack;
}

// clang-format off
ParticleLists effect_particles() {
    ParticleLists l;

    // Blasts. A machine's end uses the first five at scales from 7 to 24, and a shell uses the fireball at 5.
    l[PTCL_FIREBALL] = {flash(20), fire(20, 7), smoke(18, 5, 5, 27), sparks(20, 5)};
    l[PTCL_HULL_BLAST] = {flash(20), fire(13, 12), smoke(13, 6, 7, 54), stem(fire(14, 10, 1), 2),
                          stem(smoke(14, 12, 4, 48), 1.4)};
    l[PTCL_BLAST] = l[PTCL_HULL_BLAST];
    l[PTCL_BLAST].push_back(of_ground(dust(faint(kDust, .7), 16, 8, 40)));
    l[PTCL_BLAST_FIRE] = {flash(14), fire(19, 8), smoke(16, 4, 6)};
    l[PTCL_BLAST_SPARKS] = {flash(18), fire(16, 5), sparks(24, 14)};
    l[PTCL_BILLOW] = {fire(10, 4), smoke(11, 6, 2, 48)};
    l[PTCL_FLASH] = {flash(60)};
    l[PTCL_SMALL_EXPLOSION] = {flash(42), fire(42, 7), smoke(40, 5, 5), thrown(kShards, kSoot, 6, 11, 90, 130, 26)};
    l[PTCL_EXPLOSION] = {flash(100), fire(100, 12), smoke(100, 9, 6, 54), sparks(90, 10), thrown(kShards, kSoot, 10, 20, 240, 320, 38)};
    l[PTCL_HIT_FLASH] = {flash(12), fire(8, 3), sparks(13, 5)};
    l[PTCL_SPARKS] = {flash(12), sparks(22, 9)};
    l[PTCL_EMBERS] = {thrown(kSparks, kVorxLamp, 20, 8, 160, 160, 36)};

    // Fire and smoke.
    l[PTCL_FIRE] = {flames(45, 42, 4)};
    l[PTCL_SMOKE] = {smoke(50, 6, 0, 45, kSmoke)};
    l[PTCL_DAMAGE_SMOKE] = {stream(faint(kSoot, .9), kSmoke, 6, 34, 28, 3.6)};
    l[PTCL_SMOKE_COLUMN] = {stream(faint(kSoot, .75), kSmoke, 26, 36, 56, 4.5), smouldering(46, 900)};
    l[PTCL_STEAM] = {stream(faint(kFoam, .6), kFoam, 20, 30, 26, 4)};
    l[PTCL_SMOKE_TRAIL] = {stream(faint(kSoot, .8), kSmoke, 44, 24, 16, .5)};
    l[PTCL_BURNING_TRAIL] = {flames(50, 46, 1), stream(faint(kSoot, .85), kSmoke, 60, 40, 30, 1)};
    l[PTCL_EXHAUST] = {of_ground(endless(stream(faint(kDust, .6), kDust, 26, 11, 24, .9)))};
    l[PTCL_CHIMNEY] = {endless(stream(faint(kSoot, .85), kSmoke, 44, 62, 84, 6))};

    // What falls down.
    l[PTCL_DUST_CLOUD] = {of_ground(around_walls(dust(faint(kDust, .8), 140, 20, 60), 150), .72)};
    l[PTCL_DUST_RING] = {of_ground(dust(faint(kDust, .7), 70, 10, 30))};
    l[PTCL_TREE_DUST] = {of_ground(dust(faint(kDust, .6), 40, 6, 25))};
    l[PTCL_RUBBLE] = {thrown(textures(TEX_BLOCK, 2), kWall, 14, 24, 230, 280, 34)};
    l[PTCL_SCRAP] = {thrown(kShards, kSoot, 12, 15, 170, 220, 32)};
    l[PTCL_GLASS] = {thrown(kShards, faint(kFoam, .8), 14, 8, 60, 150, 26)};
    l[PTCL_LEAVES] = {thrown(textures(TEX_LEAF, 2), kFoliage, 12, 13, 35, 70, 26)};

    // Under machines.
    l[PTCL_FOOT_DUST] = {of_ground(dust(faint(kDust, .55), 19, 4, 16))};
    l[PTCL_FOOT_SAND] = {of_ground(dust(faint(kSand, .7), 24, 5, 20)), of_ground(thrown(kDrops, kSand, 4, 2.5, 16, 22, 11), .85)};
    Pack blown = of_ground(endless(around_walls(dust(faint(kDust, .65), 46, 18, 17), 42)));
    blown.per_frame = 1;
    l[PTCL_HOVER_DUST] = {blown};
    blown.colour.alpha = .7;
    l[PTCL_HOVER_SAND] = {blown};

    // Water.
    l[PTCL_SPLASH] = {jets(3, 56, 58, 18), thrown(kDrops, kFoam, 8, 5, 62, 45, 20)};
    l[PTCL_WATER_COLUMN] = {jets(4, 28, 105, 26), thrown(kDrops, kFoam, 10, 4, 115, 26, 27)};
    l[PTCL_WATER_BLAST] = {flash(20), fire(14, 6), dust(faint(kFoam, .85), 24, 10, 40)};

    // The desert's wind, at half this scale around the camera.
    l[PTCL_SAND_DRIFT] = {{.pictures = kWisps, .count = 20, .per_frame = 1, .endless = true,
                           .colour = faint(kSand, .3), .first_alpha = 0, .rise = 25, .fall = 35,
                           .size = {1100, 300}, .grow = 6, .tall = .4,
                           .place = {{-1200, 3600}, {-480, 380}, {0, 3600}}, .speed = {{44, 12}, {-1, 1}, {8, 6}}}};

    add_weapon_particles(l);
    return l;
}
// clang-format on

} // namespace

Bytes make(const std::string &) {
    return particle_file(effect_particles());
}
