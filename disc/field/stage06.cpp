// The landship's plain, in olive dust: dark gravel in long swells to duck behind, and fields of standing
// stones. The landship rolls down their avenue, to the hollow over which the carrier hangs.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {{}, {}, {{0x54583E}, {0x767850}}, {{0x606E80}, {0xB0C0CC}}};
constexpr Surface kGravel = {{0x687470}, {0x8A948E}, Surface::kSand},
                  kDust = {{0xB0AE88}, {0xC8C49C}, Surface::kSoftSand},
                  kRuts = {{0x3C4444}, {0x48504E}, Surface::kSand};

struct Ends {
    Place ship, carrier; // of the landship's way
};
static Ends ship_and_carrier(const Field &f) {
    return {f.goals("landship")[0], f.goals("carrier")[0]};
}

static void field_units(Field &f) {
    f.kind(landship().known_as("YGA", 23, kOfVorx).lasting({32000}));
    f.kind(quir_carrier().known_as("YBE", 43, kOfQuir).lasting({18000}));
    f.kind(tank_top().known_as("XAE", 65).lasting({600, 1}));
    const auto [start, carrier] = ship_and_carrier(f);
    const double way = heading(start, carrier);
    const Place halt = towards(carrier, way + 180, 3000);
    f.unit({0, "YGA", {start, halt}, 2});
    f.unit({1, "YBE", {carrier}, 0, false, {f.height(carrier) + 720}, way + 180});
    // Four tops stand on its corners. They fly to and fro over it, and hunt whoever attacks it. Four more are
    // inside, and make for the carrier.
    constexpr double kFender = 94, kOverDeck = 600;
    const Place guarded = towards(start, way, 2500);
    for (int i = 0; i < 4; i++) {
        Unit top = {10 + i, "XAE", circle(carrier, 3200, 6, 90 * i),
                    16,     true,  {f.height(halt) + 1000. + 100 * i}};
        top.way.insert(top.way.begin(), towards(start, 90 * i, 300));
        top.parent = 0; // it takes off from wherever the ship has got to
        f.unit(top);
        top.serial = 2 + i;
        top.way = {towards(start, way + (i < 2 ? 33 : 147) * (i % 2 ? -1 : 1), 550)};
        for (int corner = 0; corner < 5; corner++) // of a star
            top.way.push_back(towards(guarded, way + 72 * i + 144 * corner, 3500));
        top.heights = {f.height(start) + kFender, f.height(guarded) + kOverDeck};
        top.heading = way;
        top.status = kThinkRides;
        f.unit(top);
    }
    // Its tracks show where it has come from.
    for (const double side : {-300, 300}) {
        const Place at = towards(start, way + 90, side);
        f.road(kRuts, {at, towards(at, way + 180, 14000)});
    }
}

Bytes make(const std::string &name) {
    Field f(kStage06, kGravel);
    Dice &d = f.dice;
    f.skies = {{{0x66705F}, {0xA6A88C}, {0xB9B89A}, 16, Sky::kHills, 3, {0x7A8072}, 2}};
    const auto [start, carrier] = ship_and_carrier(f);
    const Region hollow = along({carrier, start}, 2400);
    f.shape([&](Place p) {
        const double swells = 190 * swell({p.x * .45 + p.z * .2, p.z - p.x * .3}, 1300);
        return ease(0, 3200, hollow(p)) * (260 + swells + .3 * f.rises(p) + 300 * f.rim(p));
    });
    f.paint(kDust, [&](Place p) { return distance(p, carrier) - 2900 + 500 * swell(p, 1300); });
    field_units(f);

    const auto stones = f.kinds(8, [&] { return standing_stone(kStyle, d); });
    for (const Place ring :
         Places{{15500, 33500}, {23500, 24500}, {11500, 12000}, {27500, 33000}, {11500, 26500}})
        f.row(stones, closed(circle(ring, 1300, 12)), 0, 300);
    const double way = heading(start, carrier);
    for (const double side : {-1000, 1000}) { // and their avenue, down which the landship rolls
        const Place at = towards(start, way + 90, side);
        f.row(stones, {at, towards(at, way, 10000)}, 0, 520);
    }
    f.scatter(stones, 720, [](Place p) { return .5 - swell(p, 2300); });
    f.scatter(f.kinds(5, [&] { return boulder(kStyle, d, d(14, 26), d(11, 19)); }), 1900, everywhere);
    f.cover(stones);
    f.scatter(f.kinds(4, [&] { return boulder(kStyle, d, d(3, 6), d(2, 3.6)); }), 620,
              [&](Place p) { return f.beyond(p) - 1000; });
    return f.file(name);
}
