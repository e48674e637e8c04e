// What QUIR has besides its machines, as far as only pictures show it: the game has no models of these yet.
// All point forward.
#pragma once
#include "disc/shape/solid.h"

Solid carrier();
Solid trim_jet();
Solid q_wing();

Solid bazooka();
Solid chained_hammer();
Solid beam_saber();
