// The effects' files as they lie in memory: loaded, checked and indexed once, when the stage is set up. A
// file that makes no sense ends the program with its name.
#pragma once
#include "prg/gm/effect_file.h"
#include <span>
#include <vector>

constexpr int kMkPacksOfList = 16, kMkParticlesOfPack = 1000, kMkListsOfSequence = 64;

struct _MK_FILE {
    const char *name;
    std::span<const uint8_t> bytes;
};

// Each pack is followed by its changes.
using _PARTICLE_LIST = std::vector<const _MKPTCLGRP01_PACK *>;
inline const _MKCHDAT *mkPackChanges(const _MKPTCLGRP01_PACK *pack) {
    return reinterpret_cast<const _MKCHDAT *>(pack + 1);
}

struct _MK_SEQUENCE {
    const _MKCHDAT *chprm;
    std::span<const _MKEVEEFF_TBLUN> evetbl;
    uint32_t ntbl;
    float radius;
};

struct _MK_CUT_IN_FILE {
    const _MK_EFF_CUT_IN *cut;
    const _MK_EFF_CUT_IN_BIN_HEADER *header;
    const _MK_EFF_CUT_IN_BUN *bintbl[CUT_PARTS]; // each part's first command
};

std::vector<_PARTICLE_LIST> mkReadParticles(const _MK_FILE &file);
std::vector<_MK_SEQUENCE> mkReadSequences(const _MK_FILE &file);
std::span<const int32_t> mkReadBreakTable(const _MK_FILE &file, size_t sequences);
_MK_CUT_IN_FILE mkReadCutIn(const _MK_FILE &file, const _MK_EFF_CUT_IN &cut);

// Those of the running stage; empty while the runtime isn't set up.
extern std::vector<_PARTICLE_LIST> gmk_particle_list;
extern std::vector<_MK_SEQUENCE> eve_array;
extern std::span<const int32_t> bfo; // sequences by display object
extern std::vector<_MK_CUT_IN_FILE> gmk_cut_ins;

// Read all of a stage, as its main list has loaded them, and give the address of the shared models.
uint32_t mkReadEffectFiles(int stage);
void mkForgetEffectFiles();
