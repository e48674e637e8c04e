// The carrier's steppe, with mesas, rock arches and the widest view. A road leads from the yard in the
// north-east to a row of pylons.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0xA8A294}, {0xC4BEAE}}, {{0x74706A}, {0x8C867C}}, {{0x6A7048}, {0x909462}}, {{0x72706A}, {0xB4B0A0}}};
constexpr Surface kSteppe = {{0x939468}, {0xB2AE7C}, Surface::kSoil},
                  kRoad = {{0x7E7A70}, {0x8E897C}, Surface::kPaved};
constexpr double kLine = 5000;

static void field_units(Field &f, const Places &road) {
    f.kind(vorx_carrier().known_as("YCA", 0, kOfVorx));
    f.kind(jet().known_as("XAG", 41).lasting({200}));
    f.kind(fighter().known_as("XAA", 43).lasting({60}));
    // It hangs over its yard until it starts.
    f.unit({1, "YCA", road, 3.6, false, {1000}, {}, -1, kThinkOnShow});
    f.group({10,
             "XAA",
             {road[0], {20000, 19500}, {13000, 11000}, {16500, 8500}, {23000, 17000}},
             16,
             true,
             {1900}},
            6, 280);
    // They come for the carrier when it starts, and two more when it is half through.
    f.group({16,
             "XAG",
             {{13000, 1500}, {14500, 9500}, {19000, 17500}, {22500, 20500}, {17500, 12500}},
             11,
             true,
             {1100}},
            2, 400);
    f.unit({18,
            "XAG",
            {{1000, 13000}, {1500, 1200}, {9000, 1500}, {16500, 8500}, {19500, 15500}, {14500, 11000}},
            11,
            true,
            {1100}});
    f.unit({19,
            "XAG",
            {{1000, 1000}, {16600, 1200}, {1500, 1500}, {13500, 7500}, {17000, 14500}, {20000, 9000}},
            11,
            true,
            {1100}});
    // The second squadron has a longer way, and comes in two pairs when the first has been thinned out.
    f.group({60,
             "XAA",
             {{24000, 21000}, {15000, 20000}, {10000, 12000}, {17000, 9000}, {21000, 15000}},
             16,
             true,
             {2100}},
            4, 280);
    for (const auto &[serial, speed] : {std::pair{64, 16}, {66, 14}})
        f.group({serial,
                 "XAA",
                 {{1000, 1000}, {1500, 28500}, {14500, 17000}, {17500, 13500}, {9500, 12500}},
                 double(speed),
                 true,
                 {2100, 2100, 1100}},
                2, 280);
    f.group({50,
             "XAG",
             {{9000, 4000}, {11000, 12000}, {17000, 20000}, {21500, 16000}, {16000, 9000}},
             17,
             true,
             {1400}},
            2, 400);
}

Bytes make(const std::string &name) {
    Field f(kStage12, kSteppe);
    Dice &d = f.dice;
    f.skies = {{{0x4C7CC0}, {0xBCD8DE}, kWhite, 9, Sky::kTables, 4, {0x7496CC}, 1},
               {{0x44484F}, {0x80868A}, {0x9CA0A4}, 30, Sky::kTables, 4, {0x3A3C46}},
               {{0x585470}, {0xD8A468}, {0xF0C088}, 12, Sky::kTables, 4, {0x625C66}, 1}};
    const Places &way = f.land.roads[0];
    const Region by_road = along(way, 0), yard = any(f.land.houses);
    f.shape([&](Place p) {
        const double land = 140 + .35 * f.rises(p) + 110 * swell(p, 2300) + 480 * f.rim(p);
        return land * ease(400, 3000, std::min(by_road(p), yard(p))) + 240 * ease(2000, 6500, f.beyond(p));
    });
    f.paint(kRoad, yard);
    f.road(kRoad, smooth(way), 320);
    field_units(f, way);

    f.row({f.kind(pylon())}, {{500, kLine}, {29500, kLine}}, 0, 1100);
    f.scatter({f.kind(shed(kStyle, 30, 50)), f.kind(fuel_tank(kStyle, 13, 17)), f.kind(crates(kStyle, d))},
              700, yard, Field::kSquare);
    f.row({f.kind(pole())}, smooth(way), 250, 700);
    f.scatter(f.kinds(5, [&] { return mesa(kStyle, d, d(110, 190), d(90, 150)); }), 1500,
              [&](Place p) { return 2200 - f.beyond(p); });
    const Region inside = [&](Place p) { return f.beyond(p) - 500; };
    f.scatter(f.kinds(3, [&] { return rock_arch(kStyle, d); }), 2300, inside);
    f.scatter(f.kinds(4, [&] { return mesa(kStyle, d, d(36, 60), d(30, 48)); }), 2100, inside);
    const auto boulders = f.kinds(5, [&] { return boulder(kStyle, d, d(11, 20), d(12, 20)); });
    f.scatter(boulders, 1500, inside);
    f.cover(boulders, f.kind(needle_rock(kStyle, d, 6.8, 22)));
    f.scatter(f.kinds(3, [&] { return hedge(kStyle, d, d(8, 13)); }), 600, inside);
    return f.file(name);
}
