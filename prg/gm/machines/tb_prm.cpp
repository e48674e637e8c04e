// The table of strengths in the extra mode, apart from the others because only its screens need it.
#include "prg/gm/machines/records.h"

constexpr std::array<TB_PRM, kExtraUnits> tb_prm = [] {
    std::array<TB_PRM, kExtraUnits> rows = {};
    for (const WZ_RECORD *machine : kRecords)
        rows[machine->body.extra] = machine->strength;
    return rows;
}();
