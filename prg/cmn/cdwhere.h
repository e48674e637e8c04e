// Remembers which file of the disc lies where in main memory, so that readers can check its size and name it
// in their messages.
#pragma once
#include "prg/cmn/cdfile.h"

// The loader calls this when a load to `addr` has ended.
void CmnNoteCdFile(const CDFILE *file, uintptr_t addr);

// Returns the file that was last loaded to this address, or null if there is none or another load has
// overwritten it.
const CDFILE *CmnGetCdFileAt(uintptr_t addr);
