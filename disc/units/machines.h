// The 21 machines, in their 41 types.
#pragma once
#include "disc/shape/solid.h"
#include <string>

struct Walker;

// A type by the name of its files, such as "TAVC2". The name of a machine alone, such as "TAV" or "ZN", gives
// the type that pictures show.
Walker machine_type(const std::string &name);
// The same as it stands, with its first weapon.
Solid machine_standing(const std::string &name);

// The same for a picture with a frame: one that is higher or wider than so many metres is made smaller.
Solid machine_within(const std::string &name, double height, double width);
// The gun of its first weapon set, pointing along -y.
Solid machine_weapon(const std::string &name);
