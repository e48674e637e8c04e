// Main memory and the scratchpad, mapped at the machine's own addresses, and pointers that fit its words.
#pragma once
#include <cstddef>
#include <cstdint>

constexpr uintptr_t kMainMemory = 0x00100000, kMainMemoryEnd = 0x02000000;
constexpr uintptr_t kScratchpad = 0x70000000;
constexpr size_t kScratchpadSize = 16 * 1024;

// The machine calls this at power-on. It is false when something else lies there already.
bool map_memory();
// This maps memory below 4 GB, for the stacks of the game's threads.
void *map_low(size_t size);

[[noreturn]] void ptr32_too_high(const void *p);

inline uint32_t address32(const void *p) {
    const auto a = reinterpret_cast<uintptr_t>(p);
    if (a >> 32)
        ptr32_too_high(p);
    return static_cast<uint32_t>(a);
}

// This pointer has four bytes, for records whose layout a file or a DMA chain fixes. Every address the game
// stores fits: main memory, the programs and the game's stacks lie below 4 GB.
template <class T> class ptr32 {
public:
    ptr32() = default;
    ptr32(T *p) : at(address32(p)) {}
    operator T *() const { return reinterpret_cast<T *>(uintptr_t{at}); }
    T *operator->() const { return *this; }

private:
    uint32_t at;
};
