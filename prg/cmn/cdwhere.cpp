#include "prg/cmn/cdwhere.h"
#include <vector>

namespace {
struct Place {
    const CDFILE *file;
    uintptr_t addr;
};
} // namespace
static std::vector<Place> places;

void CmnNoteCdFile(const CDFILE *file, uintptr_t addr) {
    std::erase_if(places, [=](const Place &p) {
        return p.addr == addr || (p.addr < addr + file->size && addr < p.addr + p.file->size);
    });
    places.push_back({file, addr});
}

const CDFILE *CmnGetCdFileAt(uintptr_t addr) {
    for (const Place &p : places)
        if (p.addr == addr)
            return p.file;
    return nullptr;
}
