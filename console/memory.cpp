/*
 * Maps the machine's fixed address ranges and the memory for game stacks as anonymous pages, so
 * that what lies there has addresses a ptr32 can hold.
 */
#include "console/memory.h"
#include "console/machine.h"
#include <sys/mman.h>

// MAP_FIXED_NOREPLACE makes mmap fail where something is mapped already, instead of silently
// replacing it.
static bool map_at(uintptr_t address, size_t size) {
    void *wanted = reinterpret_cast<void *>(address);
    void *at = mmap(wanted, size, PROT_READ | PROT_WRITE,
                    MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_FIXED_NOREPLACE, -1, 0);
    if (at != wanted && at != MAP_FAILED) // Some kernels take the address for a hint.
        munmap(at, size);
    return at == wanted;
}

bool map_memory() {
    return map_at(kMainMemory, kMainMemoryEnd - kMainMemory) && map_at(kScratchpad, kScratchpadSize);
}

void *map_low(size_t size) {
    void *at = mmap(nullptr, size, PROT_READ | PROT_WRITE,
                    MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE | MAP_32BIT, -1, 0);
    return at == MAP_FAILED ? nullptr : at;
}

void ptr32_too_high(const void *p) {
    machine::stop("address %p doesn't fit the machine's 32 bits", p);
}
