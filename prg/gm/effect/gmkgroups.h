// The records from which the four kinds of the particle engine are made, and the engine's two measures. The
// game itself makes particles through gmkparticle.h.
#pragma once
#include "prg/gm/effect_file.h"

// The quads that all groups together may draw in a frame.
constexpr int kMkParticlesOfBattle = 1000, kMkParticlesOfScene = 1500;

// One group: EFF_PARTICLE01 with PTCLF_ flags, or the plain EFF_PARTICLE with those below.
struct _MK_EFF_PTCLGRP01 {
    const _MKPTCLGRP01_PACK *pack;
    uint32_t flg;
    VECTOR ofspos;
    float rmrate;
};

// The groups of a list: EFF_PARTICLE01_ARRAY, or EFF_PTCL_ARRAY for plain ones.
struct _MK_EFF_PTCLGRP01_ARRAY_SYS {
    int list; // MK_PARTICLES
    uint32_t flg_ptcl;
    VECTOR ofspos;
    float rmrate;
};

enum : uint32_t {
    PLAINF_WHOLE_FACING = 0x1, // the whole group turns to the camera
    PLAINF_FACING = 0x2,       // each quad does
    PLAINF_IN_WORLD = 0x4,     // the group doesn't turn with its parent
    PLAINF_LEFT_BEHIND = 0x8,  // particles don't move with the emitter
    PLAINF_UPRIGHT = 0x10,     // the group turns to the camera about the vertical, and each quad the rest
    PLAINF_STAYS_AT_END = 0x20 // when it is asked to finish, it leaves its parent
};

int mkParticle01_ReqPtclDispNum(int num);      // a group's share of the budget, at least 1
float mkParticle01_GetFarThinRate(float dist); // the part of a group that is drawn at this distance
