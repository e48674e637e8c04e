// A look into the game's heap.
#pragma once
#include "prg/cmn/pax_mem.h"
#include <cstddef>

struct HeapUse {
    int blocks = 0;
    size_t bytes = 0;
};

// Under the address sanitizer the blocks' headers are closed to all but the heap.
[[gnu::no_sanitize_address]] inline HeapUse heap_in_use() {
    HeapUse use;
    for (const _pxMemHEADER *block = MI.pMemTop; block; block = block->pNext)
        if (!(block->size & 1)) {
            use.blocks++;
            use.bytes += block->size;
        }
    return use;
}
