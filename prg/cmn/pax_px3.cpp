#include "prg/cmn/pax_px3.h"

COORDINATE *paxPx3GetCoord(void *record) {
    // Every record starts with the word that says its kind.
    return record && *static_cast<uint32_t *>(record) == kCrdId ? static_cast<COORDINATE *>(record) : nullptr;
}
