#include "console/gs/gs.h"

namespace gs {

void show(const uint8_t *, const Display &, Picture &picture) { picture.width = picture.height = 0; }

} // namespace gs
