// Which file of the disc lies where in main memory, for checks against its size and for messages that name
// it.
#pragma once
#include "prg/cmn/cdfile.h"

// A load to `addr` has ended.
void CmnNoteCdFile(const CDFILE *file, uintptr_t addr);

// The file that was last loaded to this address, unless another load has overwritten it; null for none.
const CDFILE *CmnGetCdFileAt(uintptr_t addr);
