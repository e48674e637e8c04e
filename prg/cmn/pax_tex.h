// How the model code asks for its textures.
#pragma once
#include "prg/cmn/cfbman.h"

// The texture's colour and alpha are multiplied by the vertices'.
inline uint64_t paxTexGetFlameTexture(const char *name) {
    return CmnGetXtsTex0(name, 1, 0);
}
