// The rules of a fight that aren't the same for all machines.
#include "prg/gm/unit/unit_core.h"
#include <climits>

static constexpr WZ_RULES kPilotsRules = {};
// A blow hardly stuns it, and single ones do more than a chain.
static constexpr WZ_RULES kColossusRules = {
    .reeling = 0.4f, .stunned = 4, .stroke_ends_from = INT_MAX, .strikes_on = true};
// He is to see what hits him, to be ready before the one that he has struck, and to get where he wants to.
static constexpr WZ_RULES kPlayersRules = {.reeling = 0.5f,
                                           .most = 0.25f,
                                           .spared = 0.8f,
                                           .finds_openings = true,
                                           .outlives_wrecks = true,
                                           .stunned = 14,
                                           .thrown_from = 30,
                                           .stroke_ends_from = 80,
                                           .guards_late = true,
                                           .fires_after_all = true,
                                           .remembers = 120,
                                           .evens_range = true,
                                           .counts_magazines = true};

const WZ_RULES &GmWzRules(const _CTRL_WZ *wz) {
    return wz->paxpad                                 ? kPlayersRules
           : GmWzInfo[wz->wztype].machine->radius > 0 ? kColossusRules
                                                      : kPilotsRules;
}
