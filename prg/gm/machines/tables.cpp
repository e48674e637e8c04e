// The tables of bodies and types, which the game and the disc's recipes read. What is wrong with a record
// stops the compiler at the sentence that says so.
#include "prg/gm/machines/records.h"

namespace {

constexpr void check_weapons(const WZ_RECORD &machine) {
    for (const WEAPON &weapon : machine.weapons) {
        if (!weapon.trigger.reach)
            throw "a weapon has no trigger";
        if ((weapon.trigger.type == kThrown) != (weapon.thrown != THROWN::nothing) ||
            (weapon.trigger.type == kThrown) == bool(weapon.shot.look))
            throw "a weapon is neither thrown nor does it shoot";
        if (weapon.thrown != THROWN::nothing && weapon.thrown != THROWN::lamp && !weapon.flight &&
            !weapon.chain)
            throw "a thrown weapon has no flight";
        if (std::ranges::count(machine.weapons, weapon.id, &WEAPON::id) != 1)
            throw "a machine has the same weapon twice";
        if (weapon.id / 100 != machine.weapons[0].id / 100)
            throw "a weapon's id is another machine's";
    }
    for (const TYPE &type : machine.types)
        for (const WZ_ARMS *arms : {&type.arms.far, &type.arms.fix, &type.arms.special})
            for (const int id : *arms)
                if (std::ranges::find(machine.weapons, id, &WEAPON::id) == machine.weapons.end())
                    throw "a type holds a weapon that its machine doesn't have";
}

constexpr std::array<WZ_MACHINE, kMachines> all_bodies() {
    std::array<WZ_MACHINE, kMachines> bodies = {};
    for (size_t i = 0; i < kMachines; i++) {
        check_weapons(*kRecords[i]);
        WZ_MACHINE &body = bodies[i] = kRecords[i]->body;
        for (const WEAPON &weapon : kRecords[i]->weapons)
            body.muzzle[weapon.id % 100] = weapon.muzzle;
        if (!body.shown.icons)
            throw "the display doesn't know a machine";
        for (size_t other = 0; other < i; other++) {
            if (bodies[other].model == body.model || bodies[other].extra == body.extra)
                throw "two machines have the same model, or the same number in the extra mode";
            if (kRecords[other]->gallery.view == kRecords[i]->gallery.view)
                throw "two machines have the same place in the gallery";
        }
    }
    return bodies;
}

} // namespace

constexpr std::array<WZ_MACHINE, kMachines> kWzMachines = all_bodies();

namespace {

constexpr _WZ_INFO info_of(const WZ_RECORD &machine, const WZ_MACHINE &body, const TYPE &type) {
    _WZ_INFO info = {.name = type.name,
                     .wzid = GmWzIdOf(machine, type),
                     .fileno = {type.textures ? type.textures : type.first_file + 3, type.first_file + 2,
                                type.first_file, type.first_file + 1},
                     .machine = &body,
                     .belong = machine.side,
                     .far = type.arms.far,
                     .fix = type.arms.fix,
                     .special = type.arms.special,
                     .melee = machine.melee,
                     .armour = machine.armour};
    constexpr float kHeightsAway = 2.85f; // From there a tall machine is still seen down to its feet.
    info.cam_radius = std::max(info.cam_radius, kHeightsAway * body.height);
    return info;
}

constexpr std::array<_WZ_INFO, kWzTypes> all_types() {
    std::array<_WZ_INFO, kWzTypes> types = {};
    for (size_t i = 0; i < kMachines; i++)
        for (const TYPE &type : kRecords[i]->types) {
            if (types[type.type].name)
                throw "a type belongs to two machines";
            if (kRecords[i]->side != GmWzSide(type.type))
                throw "a type is on the wrong side";
            types[type.type] = info_of(*kRecords[i], kWzMachines[i], type);
        }
    for (const _WZ_INFO &type : types)
        if (!type.name)
            throw "a type belongs to no machine";
    return types;
}

} // namespace

constexpr std::array<_WZ_INFO, kWzTypes> GmWzInfo = all_types();
