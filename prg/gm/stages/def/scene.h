// A stage's cut-scenes. The stage's record says who plays and from which files; what happens is in those
// files, which disc/scene makes.
#pragma once
#include "disc/files.h"
#include <cstdint>
#include <span>

// When a scene is played. The row of an end code is the code + 1.
enum SCENE_ROW {
    ROW_START,
    ROW_OTHER_START,
    ROW_FIRST_TURN,
    ROW_SECOND_TURN,
    ROW_THIRD_TURN,
    ROW_WON,
    ROW_WON_OTHERWISE,
};

// A machine of the battle that plays in a scene. It hangs on the dummy's joint 0, so its motions carry it
// over the ground.
struct SCENE_ACTOR {
    int slot;
    // The motion file; its patterns are the next file. The player may have one for each set of weapons.
    uint32_t motions[3];

    constexpr uint32_t motion(uint32_t variant) const {
        return variant < 3 && motions[variant] ? motions[variant] : motions[0];
    }
};

// An object of the field's building model that the dummy carries on one of its joints.
struct SCENE_PROP {
    int object, joint;
};

// The dummy's four files follow one another.
enum { kDummyCra, kDummyPtn, kDummyPx3, kDummyXts };

struct SCENE {
    const char *name;
    SCENE_ROW row;
    int stream;     // Voices, noises and music in one.
    uint32_t dummy; // The first file of the model whose joints carry camera and props.
    std::span<const SCENE_ACTOR> actors = {};
    std::span<const SCENE_PROP> props = {};
    uint32_t portraits = 0; // The cut-ins' texture set, if there is one.
    // The cut-ins' files follow one another, and are loaded with the stage.
    uint32_t first_cut_in = 0, cut_ins = 0;
    // Where its subject comes from, if that isn't on the field yet. The player faces it after a middle scene.
    struct PLACE {
        float x, z;
    } subject = {};
};
