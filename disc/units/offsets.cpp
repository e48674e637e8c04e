// What the machines' records say of places on a joint. The table is made while this is compiled, so the
// recipes run again for another place, and not for another number.
#include "disc/units/kit.h"
#include "prg/gm/machines/records.h"
#include <algorithm>
#include <cmath>
#include <ranges>

namespace {

enum KIND { kMuzzle, kTube, kHilt, kBlow, kLamp, kFlame };
struct Place {
    KIND kind;
    int id, number; // A weapon has several tubes, and some parts two burners.
    VECTOR at;
    float pitch = 0, yaw = 0;
};

constexpr std::vector<Place> all_places() {
    std::vector<Place> places;
    for (const WZ_RECORD *machine : kRecords) {
        for (const WEAPON &weapon : machine->weapons) {
            places.push_back({kMuzzle, weapon.id, 0, weapon.shot.prm.trans});
            for (int i = 0; i < weapon.tubes.count; i++)
                places.push_back({kTube, weapon.id, i, weapon.tubes.place[i]});
        }
        // The tackle is last, and some machines' left arm strikes under its number.
        for (const _MK_EFF_MELEE_PRIM &blade : machine->blades | std::views::reverse)
            if (blade.root < 0)
                places.push_back({kHilt, blade.kind, 0, blade.place});
            else
                places.push_back({kBlow, blade.kind, 0, blade.hitofs});
        if (machine->lamp.joint >= 0)
            places.push_back({kLamp, machine->lamp.part, 0, machine->lamp.trans});
        for (int number = 0; const FLAME &flame : machine->flames) {
            number = places.back().kind == kFlame && places.back().id == flame.part ? number + 1 : 0;
            places.push_back({kFlame, flame.part, number, flame.trans, flame.rotate.x, flame.rotate.y});
        }
    }
    return places;
}
constexpr auto kPlaces = [] {
    std::array<Place, all_places().size()> places;
    std::ranges::copy(all_places(), places.begin());
    return places;
}();

const Place &find(KIND kind, int id, int number = 0) {
    for (const Place &place : kPlaces)
        if (place.kind == kind && place.id == id && place.number == number)
            return place;
    refuse("no machine's record has the place %d of %d", number, id);
}

// As the record has it, without what a float adds to it.
double written(float number) {
    return std::round(double(number) * 1e4) / 1e4;
}
Vec written(const VECTOR &at) {
    return {written(at.x), written(at.y), written(at.z)};
}

} // namespace

Vec muzzle(WEAPON_ID weapon) {
    return written(find(kMuzzle, weapon).at);
}
Vec tube_of(WEAPON_ID weapon, int tube) {
    return written(find(kTube, weapon, tube).at);
}
Vec hilt(MELEE_ID blade) {
    return written(find(kHilt, blade).at);
}
Vec blow(MELEE_ID limb) {
    return written(find(kBlow, limb).at);
}
Vec lamp(MK_PART part) {
    return written(find(kLamp, part).at);
}
Burner burner(MK_PART part, int number) {
    const Place &flame = find(kFlame, part, number);
    return {written(flame.at), written(flame.pitch), written(flame.yaw)};
}
