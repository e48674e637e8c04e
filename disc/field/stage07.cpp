// The forest on a black night: firs twice as high as a machine, with rides along the routes and fallen
// trunks. The carrier lies in a clearing on a hill.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {{}, {}, {{0x486A44}, {0x98B47C}}, {{0x7C7C70}, {0xB4B0A0}}};
constexpr Surface kMoss = {{0x9CAA80}, {0xC2CC9A}, Surface::kSoil},
                  kRide = {{0xCCC4A0}, {0xE4DAB4}, Surface::kSoil};
constexpr double kHill = 840;

Bytes make(const std::string &name) {
    Field f(kStage07, kMoss);
    Dice &d = f.dice;
    f.skies = {{{0x060B1A}, {0x223558}, {0x3C5078}, 6, Sky::kPeaks, 5, {0x03060A}, 0, true}};
    const Place carrier = f.goals("carrier")[0];
    f.shape([&](Place p) {
        return std::lerp(kHill, .85 * f.rises(p) + 90 * swell(p, 2200),
                         ease(1500, 4500, distance(p, carrier)));
    });
    for (const Places &route : f.routes)
        if (route.size() > 1) {
            f.paint(kRide, along(route, 260));
            f.keep_clear(route, 700);
        }
    f.keep_clear({carrier}, 4200);
    Kind ship = quir_carrier().known_as("YBE", 59, kOfQuir);
    ship.states[1] = ship.states[1].move(0, -22, 0); // Its wreck lies on the ground.
    f.put(f.kind(ship), carrier, -30, 1270);
    const int lamp = f.kind(lamp_post(12));
    for (const Place at : circle(carrier, 1300, 10))
        f.put(lamp, at);

    f.kind(wing().known_as("XAJ", 0));
    f.kind(jet().known_as("XAG", 85));
    f.patrol(0, 1, {"XAG"}, circle({23500, 17000}, 3800, 8), 16, {kHill + 1400});
    f.patrol(1, 1, {"XAJ"}, circle({23500, 17000}, 3800, 8), 16, {kHill + 1400});

    const auto boulders = f.kinds(5, [&] { return boulder(kStyle, d, d(11, 19), d(13, 19)); });
    f.scatter(boulders, 1700, everywhere);
    f.cover(boulders);
    const auto firs = f.kinds(6, [&] { return fir(kStyle, d); });
    const auto groves = f.kinds(5, [&] { return grove(fir, kStyle, d); });
    const Region woods = any(f.land.woods);
    // Glades leave room for a fight.
    const auto grown = [&](Place p, double open) {
        return std::max(f.beyond(p) - 4500, swell(p, 1600) - open);
    };
    f.scatter(groves + groves + firs, 320, [&](Place p) { return std::max(woods(p) - 1500, grown(p, .55)); });
    f.scatter(firs + groves, 420, [&](Place p) { return grown(p, .4); });
    f.scatter(f.kinds(3, [&] { return trunk(d); }), 1100, [&](Place p) { return f.beyond(p); });
    return f.file(name);
}
