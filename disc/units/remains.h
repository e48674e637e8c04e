// What is left of HEB, the last enemy, when it has burst. Scenes and films show it.
#pragma once
#include "disc/shape/solid.h"

struct Remains {
    Solid hull, lamp; // The lamp still shines.
};
Remains remains_of_heb();
