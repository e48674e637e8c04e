#include "console/memory.h"
#include <cstdio>
#include <cstdlib>

void ptr32_too_high(const void *p) {
    std::fprintf(stderr, "address %p doesn't fit the machine's 32 bits\n", p);
    std::abort();
}
