// The desert road at noon, in a pale haze: grey dunes between table mountains, and a slab road with poles. It
// leads through a basin that is ringed by rock needles, and out by a notch in the north.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0x827E75}, {0x979288}}, {{0x5F5B56}, {0x6E6A63}}, {{0x595E4D}, {0x6E725D}}, {{0x5D5B5E}, {0x8E8A85}}};
constexpr Surface kDunes = {{0x8C8886}, {0xA8A29C}, Surface::kSoftSand},
                  kPan = {{0xA4A3A2}, {0xB8B5B0}, Surface::kSand},
                  kSlabs = {{0x565A5D}, {0x6E7273}, Surface::kPaved};
constexpr Place kBasin = {15000, 46500};

static void field_units(Field &f) {
    f.kind(fighter().known_as("XAA", 31).lasting({300, 1}));
    f.kind(lead_fighter().known_as("XAB", 34).lasting({12000, 1}));
    f.kind(quir_carrier()
               .known_as("YBE", 37, kOfQuir)
               .lasting({1000})); // Her armour is thin enough for fighters.
    f.kind(tank_top().known_as("XAE", 92).lasting({300, 1}));
    f.kind(tank_base().known_as("XBC", 95).lasting({500}));
    f.unit({0, "YBE", {{16000, 7000}, {16000, 58000}}, 4.2, false, {900}});

    // Each wave rings the carrier where it is in its time, at its own height, so that it has the carrier in
    // its sights.
    const auto ring = [](Place from, double side, double north) {
        return Places{from,
                      {16000 + side * 3300, north + 2000},
                      {16000, north - 1500},
                      {16000 - side * 3300, north + 1500},
                      {16000, north + 5000}};
    };
    f.group({10, "XAA", ring({15000, 17500}, -1, 11500), 16, true, {1000}}, 8, 260);
    f.group({20, "XAA", ring({19500, 34000}, 1, 18500), 9, true, {1100}}, 8, 260);
    const auto sweep = [](Place from, double south, double north) {
        return Places{from, {16000, north}, {14500, south}, {17500, south - 1500}, {18500, north + 1500}};
    };
    f.unit({1, "XAB", sweep({15000, 37000}, 30000, 35500), 19, true, {1300}});
    f.group({30, "XAA", sweep({15000, 37600}, 30000, 35500), 9, true, {1500}}, 5, 300);
    // Tanks send their tops up against what has come within a hundred metres, so they wait under the
    // carrier's way.
    f.group({40, "XBC", {{15700, 20500}, {15700, 18000}}, 2}, 3, 330, 50);
    f.group({44, "XBC", {{16300, 23000}, {16300, 20500}}, 2}, 3, 330, 54);
    f.group({60, "XBC", {{15700, 29500}, {15700, 27000}}, 2}, 3, 330, 70);
    f.group({64, "XBC", {{16300, 33500}, {16300, 31000}}, 2}, 3, 330, 74);
}

Bytes make(const std::string &name) {
    Field f(kStage02, kDunes);
    Dice &d = f.dice;
    f.skies = {{{0x7C92B4}, {0xE6E0E0}, kWhite, 3, Sky::kTables, 5, {0xD4C4CE}, 1}};
    const Places &road = f.land.roads[0];
    const Region basin = around(kBasin, 5200), by_road = along(road, 0);
    f.shape([&](Place p) {
        const double dunes = 170 + 190 * swell({p.x + .4 * p.z, p.z * 1.5}, 1900);
        return (dunes + std::max(0., f.rises(p)) * .3 + 450 * f.rim(p)) * ease(500, 2200, by_road(p)) *
               ease(0, 2500, basin(p));
    });
    f.paint(kPan, [&](Place p) { return basin(p) + 500 * swell(p, 1500); });
    f.road(kSlabs, road, 300);
    field_units(f);

    const auto mesas = f.kinds(5, [&] { return mesa(kStyle, d, d(150, 230), d(110, 170)); });
    const auto needles = f.kinds(6, [&] { return needle_rock(kStyle, d, d(20, 34), d(55, 120)); });
    for (const double x : {13100, 18900}) // the notch
        f.put(mesas[x < 16000], {x, 57500}, 90);
    f.row(needles, closed(circle(kBasin, 6300, 24)), 0, 260);
    f.scatter(mesas, 1500, [&](Place p) { return 1900 - f.beyond(p); });
    f.scatter(needles, 3600, [&](Place p) { return std::max(-basin(p), 2500 - by_road(p)); });
    f.row({f.kind(pole())}, road, 230, 650);
    for (const Place at : Places{{15250, 15500}, {16750, 28000}, {15250, 38000}}) { // halts
        f.fit(f.kind(tower_block(kStyle, d, 26, 18, 2)), at, 90);
        f.fit(f.kind(water_tower(kStyle)), {at.x, at.z + 450}, 0);
    }
    const auto boulders = f.kinds(6, [&] { return boulder(kStyle, d, d(13, 24), d(14, 24)); });
    f.scatter(boulders, 1350, [&](Place p) { return -basin(p) - 2600; });
    f.cover(boulders);
    f.scatter(f.kinds(4, [&] { return boulder(kStyle, d, d(3, 6), d(2, 3.6)); }), 650,
              [&](Place p) { return f.beyond(p) - 1000; });
    return f.file(name);
}
