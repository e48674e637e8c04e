// The records for the programs. The disc's recipes do without them, or they would run again for every number.
#include "prg/gm/machines/records.h"

constexpr std::array<const MACHINE *, kMachines> kWzRecords = kRecords;

const MACHINE &GmWzRecord(int wztype) {
    return *kRecords[size_t(GmWzInfo[size_t(wztype)].machine - kWzMachines.data())];
}
