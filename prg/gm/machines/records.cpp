// The records for the programs. The disc's recipes do without them, or they would run again for every number.
#include "prg/gm/machines/records.h"

constexpr std::array<const WZ_RECORD *, kMachines> kWzRecords = kRecords;

const WZ_RECORD &GmWzRecord(int wztype) {
    return *kRecords[size_t(GmWzInfo[size_t(wztype)].machine - kWzMachines.data())];
}
