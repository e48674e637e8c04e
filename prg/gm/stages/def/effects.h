// What a stage tells the effects and the automatic sounds.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/gm/effect_work.h"
#include <optional>
#include <span>

// The sun, with its flare in the lens.
struct STAGE_SUN {
    VECTOR camofs = {}; // from the camera
    float scale = 0;    // 0: no sun is seen
};

// Flares that light the night, one after another, near the player.
struct STAGE_FLARE_BOMBS {
    bool shine_on_player; // or on the camera
    int pause = 210;      // frames from the end of one to the next
    float distance = 3700;
    _MK_EFF_FLARE_BOMB bomb = {
        .world_pos = {0, -3000, 0, 1},
        .max_pow = {4.6f, 4.6f, 4, 0},
        .add_pow = {.6f, .6f, .5f, 0},
        .sub_pow = {.2f, .2f, .173f, 0},
        .target = nullptr,
        .length = 5000,
        .finish = 240,
    };
};

// The sound that a kind of field unit makes for as long as it lives.
struct STAGE_UNIT_SOUND {
    int id; // the kind's display number
    SE_NUMBER se;
    float radius = 1; // it starts at this part of the distance to which it can be heard
};

struct EFFECTS {
    float particle_clip = 8000; // in the battle, particles farther away aren't made
    VECTOR particle_tint = {};
    bool few_particles = false; // half as many in the battle, and from what topples only dust and leaves

    STAGE_SUN sun[3] = {}; // by weather
    // Sand blows past the camera, at this y. The air shimmers then, and scenes have neither shimmer nor sun.
    std::optional<float> desert = {};
    std::optional<STAGE_FLARE_BOMBS> flare_bombs = {};
    std::optional<float> ripple_level = {}; // ripples lie at this y, wherever the water is

    std::span<const STAGE_UNIT_SOUND> unit_sounds = {};
};
