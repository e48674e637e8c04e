// What QUIR has besides its machines, for pictures and for the fields.
// All point forward.
#pragma once
#include "disc/shape/solid.h"

constexpr Colour kQuirBeam{0xFF8AC4}; // the light of its shots and sabers

Solid carrier();
Solid trim_jet();
Solid q_wing();

Solid chained_hammer();
Solid beam_saber();
