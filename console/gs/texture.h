// Textures as they are sampled, made from local memory when they are first used and kept until that part of
// the memory is written again.
#pragma once
#include "console/gs/draw.h"

namespace gs {

// The texture of these registers. Region modes of CLAMP are worked into it.
const Texture &texture(uint64_t tex0, uint64_t clamp, uint64_t texa);

// Pixels left..right, top..bottom (excluded) of a buffer are being written, in these bits of their words.
void wrote(const Storage &s, uint32_t base, uint32_t width, int left, int top, int right, int bottom,
           uint32_t bits);

void forget_textures();

} // namespace gs
