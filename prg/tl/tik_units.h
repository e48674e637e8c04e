// The gallery's units, by their places there, as the machines' records have them.
#pragma once
#include "prg/gm/machines/records.h"
#include <bit>

constexpr std::array<GALLERY_WZ, kUnits> ikgWZ = [] {
    std::array<GALLERY_WZ, kUnits> rows = {};
    for (const WZ_RECORD *machine : kRecords)
        rows[size_t(std::countr_zero(machine->gallery.view))] = machine->gallery.pictures;
    return rows;
}();
