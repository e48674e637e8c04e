/*
 * Manages one range of memory, given by address or got from malloc, as blocks with a header in
 * front of each. pNext and pPrev join all blocks in address order, while a second list from
 * MI.pFirstFree joins the free ones. _pxMalloc splits the first free block that fits, and _pxFree
 * merges neighbours again. _pxFreeDelay puts a block on a third list that _pxFreeDelayMain counts
 * down. pxMemInit has to run first, and running it again ends all earlier blocks.
 */
#include "prg/cmn/pax_mem.h"
#include "console/graph.h"
#include <cstdio>
#include <cstdlib>

// Under the address sanitizer all of the heap but the blocks in use is out of bounds, headers included, for
// everybody except the functions marked here.
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
#define HEAP_CODE __attribute__((no_sanitize_address))
#else
#define HEAP_CODE
#define ASAN_POISON_MEMORY_REGION(at, size) ((void)(at), (void)(size))
#define ASAN_UNPOISON_MEMORY_REGION(at, size) ((void)(at), (void)(size))
#endif

_pxMemINFO MI;

static int firstExec = 1;

// The lowest bit of a size marks a free block, so the sizes themselves must stay even.
constexpr uint32_t kFree = 1, kHeader = sizeof(_pxMemHEADER), kLeast = 16;

static char *data(_pxMemHEADER *block) {
    return reinterpret_cast<char *>(block + 1);
}

HEAP_CODE static bool is_free(const _pxMemHEADER *block) {
    return block && block->size & kFree;
}

HEAP_CODE static void link_free(_pxMemHEADER_F *block, _pxMemHEADER_F *prev, _pxMemHEADER_F *next) {
    block->pFreePrev = prev;
    block->pFreeNext = next;
    (prev ? prev->pFreeNext : MI.pFirstFree) = block;
    if (next)
        next->pFreePrev = block;
}

HEAP_CODE static void unlink_free(_pxMemHEADER_F *block) {
    (block->pFreePrev ? block->pFreePrev->pFreeNext : MI.pFirstFree) = block->pFreeNext;
    if (block->pFreeNext)
        block->pFreeNext->pFreePrev = block->pFreePrev;
}

// Merges a free block into its free neighbour.
HEAP_CODE static void fold(_pxMemHEADER *block, _pxMemHEADER *into) {
    // Only `into` may stay in the free list, as this header becomes part of its data.
    unlink_free(static_cast<_pxMemHEADER_F *>(block));
    _pxMemHEADER *const next = block->pNext; // the end block is never free
    into->size = static_cast<uint32_t>(reinterpret_cast<char *>(next) - data(into)) | kFree;
    into->pNext = next;
    next->pPrev = into;
}

// Finds the largest range that malloc gives, by halving steps.
static void *largest_malloc(uint32_t &size) {
    void *range = nullptr;
    size = 16 << 20;
    uint32_t step = 8 << 20;
    do {
        // The old range goes back before the next try, so that both can use the same memory. If 8
        // MB is given, 12 MB is tried next; if not, 4 MB.
        size = range ? size + step : size - step;
        std::free(range);
        range = std::malloc(size);
        if (step > 16)
            step /= 2;
    } while (step > 16 || !range);
    return range;
}

HEAP_CODE uint32_t pxMemInit(uintptr_t ADDR, uint32_t WORK_SIZE) {
    if (!firstExec) {
        // The graphics chip may still read from the heap, so its work is waited for before
        // anything is released.
        sceGsSyncPath(0, 0);
        _pxFreeDelayMain(1);
        ASAN_UNPOISON_MEMORY_REGION(MI.pMallocTop, MI.sizeMalloc);
        if (MI.lastMemoryType == 1)
            std::free(MI.pMallocTop);
    }
    firstExec = 0;

    MI.lastMemoryType = ADDR == 0;
    MI.pMallocTop = reinterpret_cast<void *>(ADDR);
    MI.sizeMalloc = WORK_SIZE;
    if (ADDR == 0 && WORK_SIZE != 0)
        MI.pMallocTop = std::malloc(WORK_SIZE);
    if (!MI.pMallocTop)
        MI.pMallocTop = largest_malloc(MI.sizeMalloc);
    MI.version++;

    const uintptr_t start = reinterpret_cast<uintptr_t>(MI.pMallocTop), top = (start + 15) & ~uintptr_t{15};
    MI.sizePxMem = (MI.sizeMalloc - static_cast<uint32_t>(top - start)) & ~15u;
    auto *const first = reinterpret_cast<_pxMemHEADER_F *>(top);
    MI.pMemTop = first;
    MI.pFirstFree = nullptr;
    MI.pFirstDelay = nullptr;

    // An end block that is never freed stops every merge.
    const uint32_t size = MI.sizePxMem - 2 * kHeader - kLeast;
    auto *const end = reinterpret_cast<_pxMemHEADER *>(data(first) + size);
    *end = {first, nullptr, nullptr, kLeast, 0};
    first->pPrev = nullptr;
    first->pNext = end;
    first->size = size | kFree;
    link_free(first, nullptr, nullptr);
    ASAN_POISON_MEMORY_REGION(MI.pMallocTop, MI.sizeMalloc);
    return first->size;
}

HEAP_CODE void *_pxMalloc(uint32_t SIZE) {
    // The links of a free block lie in its data, so a block of 0 bytes would have them written over.
    const uint64_t size = SIZE < kLeast ? kLeast : (uint64_t{SIZE} + 15) & ~uint64_t{15};
    _pxMemHEADER_F *block = MI.pFirstFree;
    // A fit includes another header and 16 bytes, so the split below always leaves a rest big
    // enough for its free links.
    while (block && block->size < size + kHeader + kLeast)
        block = block->pFreeNext;
    if (!block) {
        std::fprintf(stderr, "heap: no room for %u bytes\n", SIZE);
        return nullptr;
    }

    // The rest stays free, and takes the block's place in both lists.
    auto *const rest = reinterpret_cast<_pxMemHEADER_F *>(data(block) + size);
    rest->pPrev = block;
    rest->pNext = block->pNext;
    rest->pNext->pPrev = rest;
    // The block's mark bit survives the subtraction, so the rest comes out marked as free.
    rest->size = block->size - static_cast<uint32_t>(size) - kHeader;
    link_free(rest, block->pFreePrev, block->pFreeNext);
    block->pNext = rest;
    block->size = static_cast<uint32_t>(size);
    // From 16 bytes up only what was asked for is opened, so the sanitizer also reports a write
    // into the rounding.
    ASAN_UNPOISON_MEMORY_REGION(data(block), SIZE < kLeast ? kLeast : SIZE);
    return data(block);
}

HEAP_CODE void _pxFree(void *pWORK) {
    if (!pWORK)
        return;
    auto *block = static_cast<_pxMemHEADER_F *>(static_cast<_pxMemHEADER *>(pWORK) - 1);
    ASAN_POISON_MEMORY_REGION(pWORK, block->size);
    block->size |= kFree;
    link_free(block, nullptr, MI.pFirstFree);
    _pxMemHEADER *merged = block;
    // Backwards first, so `merged` ends as the lowest free block, which then takes in what
    // follows. The null pPrev of the first block ends the walk.
    while (is_free(merged->pPrev)) {
        merged = merged->pPrev;
        fold(merged->pNext, merged);
    }
    while (is_free(merged->pNext))
        fold(merged->pNext, merged);
}

HEAP_CODE void _pxFreeDelay(void *pWORK, int DELAY_CNT) {
    if (!pWORK)
        return;
    if (DELAY_CNT <= 0) {
        _pxFree(pWORK);
        return;
    }
    _pxMemHEADER *const block = static_cast<_pxMemHEADER *>(pWORK) - 1;
    // A count of 2 frees the block in the second _pxFreeDelayMain(0) from now. Until then it stays
    // in use and must not be freed again.
    block->delayTime = DELAY_CNT;
    block->pDelayNext = MI.pFirstDelay;
    MI.pFirstDelay = block;
}

HEAP_CODE void _pxFreeDelayMain(int FORCE_FREE) {
    _pxMemHEADER **link = &MI.pFirstDelay;
    while (_pxMemHEADER *const block = *link) {
        // The block leaves the delay list before _pxFree, which may fold its header into a
        // neighbour. `link` then stays where it is, so the next block gets its turn.
        if (FORCE_FREE || --block->delayTime <= 0) {
            *link = block->pDelayNext;
            _pxFree(data(block));
        } else {
            link = &block->pDelayNext;
        }
    }
}
