// What the effects' models, textures and particle lists are made with. All is in the game's own units and
// axes: ten to a metre, y down. A machine is about 140 high, and there are 30 frames to a second.
#pragma once
#include "disc/paint/texture.h"
#include "disc/shape/px3file.h"
#include "disc/shape/solid.h"
#include "prg/gm/effect_file.h"

constexpr Colour kFlash{0xFFF3DC}, kFire = kVorxLight, kSmoke{0xA3A8A1}, kSoot{0x555A5A};
constexpr Colour kDust{0xB4B6A8}, kSand{0xD0C7B0}, kEarth{0x6B6A58}, kFoam{0xE4EEF0};

// ---- models ----

using Models = std::array<Px3Object, MODEL_COUNT>;

// Light: its faces show from both sides, and are blended as MK_MODEL says, each by the alpha of its colour.
Px3Object light(const Solid &solid);
// A body that hides what is behind it. Nothing lights it, so its faces are shaded here, as if from above.
Px3Object body(const Solid &solid);

// In the x-y plane, around the origin. A ring with no `inner` radius is a plate.
Solid star(int points, double inner, double outer, Colour colour);
Solid annulus(int sides, double inner, double outer, Colour colour);
// An open skin around the z axis, through radii (`r`) at places along it (`y`).
Solid sleeve(int sides, const std::vector<Radius> &profile, Colour colour);

// ---- textures ----

// The one texture of all shared models: white.
constexpr char kPlainTexture[] = "EFFOBJ";

// A square picture of up to 16 colours. `draw` paints between -1 and 1.
Texture sprite(const std::string &key, int pixels, const Draw &draw);

// ---- particles ----

// Anything from `mid - half` to `mid + half`.
struct Spread {
    double mid, half;
    Spread(double middle = 0, double either_way = 0) : mid(middle), half(either_way) {}
};
struct Spread3 {
    Spread x = {}, y = {}, z = {};
};

// So many pictures, from one of MK_PARTICLE_TEXTURE on.
constexpr uint32_t textures(int first, int count = 1) {
    return ((1u << count) - 1) << first;
}
constexpr uint32_t kPuffs = textures(TEX_PUFF, 4), kFlames = textures(TEX_FLAME, 4),
                   kStars = textures(TEX_STAR, 2), kShards = textures(TEX_SHARD, 4),
                   kSparks = textures(TEX_SPARK, 2), kDrops = textures(TEX_DROP, 2),
                   kJets = textures(TEX_JET, 2), kWisps = textures(TEX_WISP, 2);

// One group of a list. A particle's alpha goes from `first_alpha` to that of its colour in `rise` frames, and
// from there to nothing in `fall` more; meanwhile its colour changes evenly to `last_colour`.
struct Pack {
    uint32_t pictures;
    int count;
    int per_frame = 0;    // births; 0: all at once
    int every = 1;        // so many frames; above 1, a particle is born again as soon as it has faded,
    int until = 0;        // up to this frame
    int delay = 0;        // frames before the first
    bool endless = false; // particles are born again until the owner ends the list
    Colour colour;
    Colour last_colour = colour;
    double first_alpha = .9 * colour.alpha;
    int rise, fall;
    Spread size;      // its width at birth,
    Spread grow = {}; // and what that gains in a frame; it is gone once it has shrunk to nothing
    double tall = 1;  // its height over its width
    Spread3 place = {}, speed = {};
    double gravity = 0;
    uint64_t blend = kMkMix;
    bool of_ground = false;
};
// What is thrown up from the ground where the list starts: it has a shade of that ground's own dust.
Pack of_ground(Pack pack, double shade = .85);
using ParticleLists = std::array<std::vector<Pack>, PTCL_COUNT>;

Bytes particle_file(const ParticleLists &lists);

// ---- for writers of files ----

template <class T> void append(Bytes &file, const T &record) {
    const auto *bytes = reinterpret_cast<const uint8_t *>(&record);
    file.insert(file.end(), bytes, bytes + sizeof record);
}
constexpr _MKCHDAT kNoMoreChanges{-1, 0, 0, 0, 0, 0, {}, {}};

// ---- the weapons' share of the three common files (weapons.cpp) ----

void add_weapon_models(Models &models);
void add_weapon_textures(std::vector<Texture> &set);
void add_weapon_particles(ParticleLists &lists);
