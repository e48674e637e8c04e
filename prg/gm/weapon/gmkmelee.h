// The weapons of close combat: blades, limbs and body attacks, as one table describes them.
#pragma once
#include "prg/gm/machines/machine.h"
#include "prg/gm/weapon/gmkstrike.h"

extern const std::span<const _MK_EFF_MELEE_PRIM> kMeleeWeapons;
