// The machines in the extra mode, by their numbers there. The rows stand in their records.
#pragma once
#include "prg/cmn/cik_texinfo.h"
#include "prg/gm/names.h"
#include <array>

// How strong it is.
struct TB_PRM {
    int16_t rank;      // 0 for the best machines, of which the missions ask more
    int16_t liferate;  // tenths of its type's life
    int16_t hprate[4]; // and of the durability of its parts
};
extern const std::array<TB_PRM, kExtraUnits> tb_prm;

inline long GetPlayerWzLifeMaxTB(int exwz) {
    return tb_prm[size_t(exwz)].liferate * 100L;
}

// Its pictures.
struct EXTRA_WZ {
    uint32_t id = 0; // as the stages know it
    uint32_t file;   // the side's common set, and the unit's data sheet behind it
    // Its name: in the list of units, in a ranking, and over its results.
    Pieces listed, selected, ranked, ranked_selected, heading;
    uint32_t paints[3] = {}; // ids of its other paints, if it has any
};
extern const std::array<EXTRA_WZ, kExtraUnits> ikgXB_WZ;
