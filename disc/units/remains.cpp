#include "disc/units/remains.h"
#include "disc/motion/walker.h"
#include "disc/units/machines.h"

constexpr Colour kSoot{0x2A2622};

static Solid burnt(Solid solid) {
    for (int i = 0; Face & face : solid.faces) {
        face.colour = mix(face.colour, kSoot, .84 + .02 * (i++ * 5 % 6));
        face.lamp = false;
        face.body = 0; // Torn bodies have holes.
    }
    return solid;
}

// The keep has burst over its belt. The hull has sunk on to its belly, with the chimneys deep in it, and the
// storeys above lie beside it, as the turrets do. The last lamp is one of the belt's.
Remains remains_of_heb() {
    const Model whole = machine_type("HEBA1").model;
    const auto parts = [&](auto... names) {
        Model some = whole;
        std::erase_if(some.parts, [&](const Part &part) { return ((part.name != names) && ...); });
        return some.posed();
    };
    const auto sunk = [](const Solid &solid) { return solid.turn('z', 6).turn('x', 5).move(0, -2.8, 0); };
    const Solid hull = parts("hips", "chest", "greave.l", "greave.r", "axle.r", "pauldron.r")
                           .torn({0, 11, 0}, unit({.35, 1, -.3}), 2.4, kSoot)
                           .add(parts("sensor").move(0, -4, 0));
    const Solid storeys = parts("chest").torn({0, 12.8, 0}, unit({.1, -1, .1}), 1.6, kSoot).move(0, -15, 0);
    const Solid turret = burnt(parts("turret.l").move(-11.5, -11.6, 0));
    return {sunk(burnt(hull))
                .add(burnt(storeys).turn('x', 112).turn('y', 62).move(13, 4.2, -5))
                .add(turret.turn('x', 12).turn('z', 74).turn('y', 15).move(0, 1.8, -14))
                .add(turret.turn('z', 82).turn('y', -60).move(-14, 1.8, 3)),
            sunk(parts("lamp").move(2.6, -4.8, 1.9))};
}
