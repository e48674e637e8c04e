// The heap that all of a program's dynamic memory comes from: first fit, with frees that can be put off by a
// number of frames, for memory that a transfer still reads. Main thread only.
#pragma once
#include <cstdint>

// Every program hands this range to pxMemInit.
constexpr uintptr_t kHeap = 0x500000;
constexpr uint32_t kHeapSize = 0xD00000;

// This header lies before every block. `size` is that of the data behind it, with bit 0 set while the block
// is free.
struct _pxMemHEADER {
    _pxMemHEADER *pPrev, *pNext; // in the order of addresses
    _pxMemHEADER *pDelayNext;
    uint32_t size;
    int delayTime;
};
struct _pxMemHEADER_F : _pxMemHEADER {
    _pxMemHEADER_F *pFreePrev, *pFreeNext; // in the data of a free block
};
static_assert(sizeof(_pxMemHEADER) == 32 && sizeof(_pxMemHEADER_F) == 48);

struct _pxMemINFO {
    void *pMallocTop;
    uint32_t sizeMalloc;
    _pxMemHEADER *pMemTop;
    uint32_t sizePxMem;
    _pxMemHEADER_F *pFirstFree;
    _pxMemHEADER *pFirstDelay;
    int version;        // counts initialisations
    int lastMemoryType; // 1: the range came from malloc
};
extern _pxMemINFO MI;

// Lays the heap over WORK_SIZE bytes at ADDR. With ADDR 0 the range comes from malloc, and with WORK_SIZE 0
// too it is the largest there is. Whatever an earlier heap held is gone. Returns the first free block's
// `size`.
uint32_t pxMemInit(uintptr_t ADDR, uint32_t WORK_SIZE);

// Returns at least 16 bytes, aligned to 16 and not cleared, or null when nothing fits.
void *_pxMalloc(uint32_t SIZE);
void _pxFree(void *pWORK);

// Frees a block at the start of the DELAY_CNT-th frame from now, or at once for 0 or less.
void _pxFreeDelay(void *pWORK, int DELAY_CNT);
// This is called at the start of every frame. With FORCE_FREE, all that was put off is freed now.
void _pxFreeDelayMain(int FORCE_FREE);
