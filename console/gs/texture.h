// Textures as they are sampled, made from local memory when they are first used and kept until that part of
// the memory is written again.
#pragma once
#include "console/gs/draw.h"

namespace gs {

// The texture of these registers. Region modes of CLAMP are worked into it.
const Texture &texture(uint64_t tex0, uint64_t clamp, uint64_t texa);

void forget_textures();

} // namespace gs
