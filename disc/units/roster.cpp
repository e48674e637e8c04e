#include "disc/units/roster.h"
#include "prg/gm/machines/records.h"
#include <string_view>

struct Arm {
    const char *name;
    bool lent; // A machine in its plain paint holds it.
};

static constexpr bool is_lent(const WZ_RECORD &machine, int weapon) {
    const ARMS &arms = std::ranges::find(machine.types, machine.paints[0], &TYPE::type)->arms;
    for (const WZ_ARMS &slot : {arms.far, arms.fix, arms.special})
        if (std::ranges::count(slot.kind.begin(), slot.kind.begin() + slot.kinds, weapon))
            return true;
    return false;
}

// It is made while this is compiled, so the recipes run again for another name, and not for another number.
static constexpr auto kArms = [] {
    struct Arms {
        std::string_view machine;
        std::array<Arm, 8> arms;
    };
    std::array<Arms, kMachines> all = {};
    for (size_t i = 0; i < kMachines; i++) {
        const WZ_RECORD &machine = *kRecords[i];
        all[i].machine = machine.body.name;
        size_t count = 0;
        for (const WEAPON &weapon : machine.weapons)
            if (weapon.name && !(count && std::string_view(weapon.name) == all[i].arms[count - 1].name))
                all[i].arms[count++] = {weapon.name, is_lent(machine, weapon.id)};
        constexpr const char *kMelee[] = {"Beam saber", "Heated blade", "Claws", "Its own weight"};
        all[i].arms[count] = {
            machine.melee == kMeleeArm && machine.side == kSideQuir ? "Fists" : kMelee[machine.melee], true};
    }
    return all;
}();

std::vector<const char *> arms_of(const RosterUnit &unit, bool lent) {
    std::vector<const char *> names;
    for (const auto &[machine, arms] : kArms)
        if (machine.starts_with(unit.name))
            for (const Arm &arm : arms)
                if (arm.name && (arm.lent || !lent))
                    names.push_back(arm.name);
    return names;
}
