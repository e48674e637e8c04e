#include "disc/units/roster.h"
#include "prg/gm/machines/records.h"
#include <string_view>

// It is made while this is compiled, so the recipes run again for another name, and not for another number.
static constexpr auto kArms = [] {
    struct Arms {
        std::string_view machine;
        std::array<const char *, 8> names;
    };
    std::array<Arms, kMachines> all = {};
    for (size_t i = 0; i < kMachines; i++) {
        const WZ_RECORD &machine = *kRecords[i];
        all[i].machine = machine.body.name;
        size_t count = 0;
        for (const WEAPON &weapon : machine.weapons)
            if (weapon.name && !(count && std::string_view(weapon.name) == all[i].names[count - 1]))
                all[i].names[count++] = weapon.name;
        constexpr const char *kMelee[] = {"Beam saber", "Heated blade", "Claws", "Its own weight"};
        all[i].names[count] =
            machine.melee == kMeleeArm && machine.side == kSideQuir ? "Fists" : kMelee[machine.melee];
    }
    return all;
}();

std::vector<const char *> arms_of(const RosterUnit &unit) {
    std::vector<const char *> arms;
    for (const auto &[machine, names] : kArms)
        if (machine.starts_with(unit.name))
            for (const char *name : names)
                if (name)
                    arms.push_back(name);
    return arms;
}
