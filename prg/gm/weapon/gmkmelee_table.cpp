// The weapons of close combat, from the machines' records, and when they strike.
#include "prg/gm/machines/records.h"
#include "prg/gm/weapon/gmkmelee.h"
#include <algorithm>

namespace {

constexpr size_t kBlades = [] {
    size_t count = 0;
    for (const WZ_RECORD *machine : kRecords)
        count += machine->blades.size();
    return count;
}();
constexpr auto kRows = [] {
    std::array<_MK_EFF_MELEE_PRIM, kBlades> rows = {};
    size_t row = 0;
    for (const WZ_RECORD *machine : kRecords)
        for (const _MK_EFF_MELEE_PRIM &blade : machine->blades) {
            rows[row] = blade;
            rows[row++].model = machine->body.model;
        }
    return rows;
}();

} // namespace

const std::span<const _MK_EFF_MELEE_PRIM> kMeleeWeapons = kRows;

// An arm lands soon after its window has opened, but leaves itself time to wind up. A machine that throws
// itself at the enemy flies for as long as that may take.
static int landing(const MELEE_WINDOW &window) {
    constexpr int kWindUp = 10, kCharge = 16, kWithoutEnd = 14, kOpen = 2;
    const int start = std::max(window.start, 0), length = window.end - start;
    if (window.end < 0)
        return std::max(start + kOpen, kWithoutEnd);
    if (window.limb == kLimbBody)
        return std::min(window.end - 2, start + kCharge);
    return std::max(start + std::clamp(length / 3, 1, 3), std::min(kWindUp, window.end - 1));
}

MELEE_WINDOW GmkGetMeleeWindow(const WZ_MACHINE &machine, int action) {
    MELEE_WINDOW best;
    for (const auto &prim : kMeleeWeapons)
        if (const MELEE_BLOWS &blows = *prim.blows;
            prim.model == machine.model && blows.pow[action] > best.pow &&
            (prim.limb != kLimbBody || best.pow < 0 || best.limb == kLimbBody))
            best = {blows.pow[action], blows.hitstart[action], blows.hitend[action], 0, prim.limb};
    best.lands = landing(best);
    return best;
}
