#include "prg/gm/effect/gmkkinds.h"
void mkRegisterPatternEvents(bool) {}
