// The units of the extra mode, by their numbers.
#pragma once
#include "disc/files.h"
#include "prg/xb/xik_tex.h"

// The units and the texture set of each side, indexed by its kind.
struct EXTRA_FORCE {
    int first, count; // its units
    uint32_t file;    // what all of their sets begin with
};
constexpr EXTRA_FORCE kForces[2] = {{8, 13, FILE_TBWZ_Z01_XTS}, {0, 8, FILE_TBWZ_E01_XTS}};

constexpr int kind_of(int wzno) {
    return wzno < kForces[KIND_VORX].first ? KIND_QUIR : KIND_VORX;
}
constexpr int spec_picture(int wzno) {
    return kUnitSpec[kind_of(wzno)] + wzno - kForces[kind_of(wzno)].first;
}
