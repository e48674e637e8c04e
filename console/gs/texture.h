// Textures as they are sampled, made from local memory when they are first used and kept until that part of
// the memory is written again.
#pragma once
#include "console/gs/draw.h"

namespace gs {

// This gives the texture of these registers. Region modes of CLAMP are worked into it.
const Texture &texture(uint64_t tex0, uint64_t clamp, uint64_t texa);

// What has been written to memory since the last lookup counts from the next epoch on: after TEXFLUSH, a
// change of the buffers, a transfer. A picture that is drawn over its own texture samples it as it was.
extern uint32_t texture_epoch;

void forget_textures();

// A little of the memory for textures to come is made ready with each call, so that no frame has to wait for
// much.
void prepare_texture_memory();

} // namespace gs
