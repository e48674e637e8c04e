// Light on particles: smoke, dust and debris take the field's light, a flare's, and that of beams, burners
// and flames near them.
#pragma once
#include "prg/cmn/pax_pri.h"

// What lights one group. It is queued before the group's quads, and has to last as long as they.
struct MK_GLOW {
    _paxPriPLGT packet;
    _paxPLIGHT light[kPriPLights];
};
void mkQueueGlow(MK_GLOW &glow, const VECTOR &at);

void mkStepGlow(); // once in each frame, before anything is drawn
// For this frame and the next: a flame of this size at `at`, from 0 to 1 strong.
void mkAddFlame(const VECTOR &at, float size, float strength);
