#include "disc/units/remains.h"
#include "disc/motion/walker.h"
#include "disc/units/machines.h"

constexpr Colour kSoot{0x2A2622};

static Solid burnt(Solid solid) {
    for (int i = 0; Face & face : solid.faces) {
        face.colour = mix(face.colour, kSoot, .62 + .06 * (i++ * 5 % 6));
        face.lamp = false;
        face.body = 0; // Torn bodies have holes.
    }
    return solid;
}

// The keep is torn open, the hull has sunk on to its belly, and the turrets lie where they have fallen.
Remains remains_of_heb() {
    const Model whole = machine_type("HEBA1").model;
    const auto parts = [&](auto... names) {
        Model some = whole;
        std::erase_if(some.parts, [&](const Part &part) { return ((part.name != names) && ...); });
        return some.posed();
    };
    const auto sunk = [](const Solid &solid) { return solid.turn('z', 13).turn('x', 7).move(0, -4, 0); };
    const Solid keep = parts("hips", "chest", "shield", "greave.l", "greave.r", "axle.r", "pauldron.r")
                           .torn({0, 12.9, 0}, unit({.45, 1, -.3}), 1.8, kSoot);
    const Solid lamp = parts("lamp").move(0, -13.65, -5).scale(1.5, 1.5, 1.5).move(0, 13.5, 5.4);
    const Solid turret = burnt(parts("turret.l").move(-11.5, -11.6, 0));
    return {sunk(burnt(keep))
                .add(turret.turn('x', 12).turn('z', 74).turn('y', 35).move(14, 1.3, 6))
                .add(turret.turn('x', 62).turn('y', -60).move(-12, 1.5, -5)),
            sunk(lamp)};
}
