// The carrier's steppe, with mesas and the widest view. A road leads from the yard in the north-east over a
// dry river to a row of pylons.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0xA8A294}, {0xC4BEAE}}, {{0x74706A}, {0x8C867C}}, {{0x6A7048}, {0x909462}}, {{0x72706A}, {0xB4B0A0}}};
constexpr Surface kSteppe = {{0x939468}, {0xB2AE7C}, Surface::kSoil},
                  kRoad = {{0x7E7A70}, {0x8E897C}, Surface::kPaved},
                  kScrub = {{0x7C8660}, {0x98A070}, Surface::kSoil},
                  kPebbles = {{0xB4B2A0}, {0xCCC8B4}, Surface::kSand},
                  kField = {{0xA8A46C}, {0xBCB67C}, Surface::kSoil};
constexpr double kLine = 5000;

// The dry river parts the steppe into north and south. What stands at the other places is seen from afar, and
// stands only once, so that it tells one where one is.
const Places kDryRiver = {{0, 15900},     {6500, 17000},  {10500, 18900}, {14500, 18300},
                          {18300, 17600}, {21000, 15000}, {24500, 14200}, {30080, 15500}};
constexpr Place kWreck = {14550, 15300}, kHamlet = {11100, 12300}, kBarrow = {8850, 9150},
                kNeedles = {21900, 11850}, kArch = {19800, 20900};

static void field_units(Field &f, const Places &road) {
    f.kind(vorx_carrier().known_as("YCA", 0, kOfVorx));
    f.kind(jet().known_as("XAG", 41).lasting({600}));
    f.kind(fighter().known_as("XAA", 43));
    // It hangs over its yard until it starts, and flies on until it is out of sight.
    Places carriers_way = road;
    carriers_way.push_back({13000, -16000});
    f.unit({1, "YCA", carriers_way, 3.6, false, {1000}, {}, -1, kThinkOnShow});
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

// Several rocks that have come down together: from each side another shape, and cover for more than one.
static Kind outcrop(Dice &d) {
    Body body = boulder(kStyle, d, d(13, 18), d(18, 30)).states[0];
    for (int i = 0; i < 2; i++) {
        const double a = d(0, 2 * M_PI), out = d(14, 19);
        body.add(
            boulder(kStyle, d, d(7, 11), d(7, 14)).states[0].move(out * std::sin(a), 0, out * std::cos(a)));
    }
    return fixture(body);
}

// The carrier that came before this one. It has dug itself in with one wing.
static Kind old_carrier() {
    return fixture(burnt(bomber().states[0]).turn('z', 4).turn('x', 4).move(0, 2, 0));
}

Bytes make(const std::string &name) {
    Field f(kStage12, kSteppe);
    Dice &d = f.dice;
    f.skies = {{{0x4C7CC0}, {0xBCD8DE}, kWhite, 9, Sky::kTables, 4, {0x7496CC}, 1},
               {{0x44484F}, {0x80868A}, {0x9CA0A4}, 30, Sky::kTables, 4, {0x3A3C46}},
               {{0x585470}, {0xD8A468}, {0xF0C088}, 12, Sky::kTables, 4, {0x625C66}, 1}};
    const Places &way = f.land.roads[0];
    const Region by_road = along(way, 0), yard = any(f.land.houses), river = along(smooth(kDryRiver), 700),
                 hamlet = around(kHamlet, 1500), barrow = around(kBarrow, 500),
                 green = [&](Place p) { return river(p) - 1100 - 900 * swell(p, 2900); };
    f.shape([&](Place p) {
        const double land = 140 + .35 * f.rises(p) + 110 * swell(p, 2300) + 480 * f.rim(p);
        const double steppe = land * ease(400, 3000, std::min(by_road(p), yard(p))) +
                              240 * ease(2000, 6500, f.beyond(p)) + 130 * (1 - ease(0, 900, barrow(p)));
        return std::lerp(-110, steppe, ease(0, 1300, river(p)));
    });
    f.paint(kScrub, green);
    f.paint(kPebbles, river);
    f.paint(kField, within(Area{kHamlet.x - 1500, kHamlet.z - 1300, kHamlet.x + 300, kHamlet.z - 300}));
    f.paint(kRoad, yard);
    f.road(kRoad, smooth(way), 320);
    field_units(f, way);

    f.put(f.kind(old_carrier()), kWreck, 60);
    f.fit(f.kind(water_tower(kStyle)), kHamlet, 0);
    f.row(f.kinds(5, [&] { return standing_stone(kStyle, d); }), closed(circle(kBarrow, 620, 12)), 0, 170);
    const auto needles = f.kinds(4, [&] { return needle_rock(kStyle, d, d(13, 19), d(60, 95)); });
    f.scatter(needles, 420, around(kNeedles, 800));
    f.fit(f.kind(rock_arch(kStyle, d).scaled(1.5)), kArch, 45);

    f.row({f.kind(pylon())}, {{500, kLine}, {29500, kLine}}, 0, 1100);
    f.squares(everywhere);
    f.scatter({f.kind(shed(kStyle, 30, 50)), f.kind(shed(kStyle, 44, 60)), f.kind(fuel_tank(kStyle, 13, 17)),
               f.kind(crates(kStyle, d)), f.kind(crane()), f.kind(watchtower(kStyle))},
              620, yard, Field::kSquare);
    f.scatter(f.kinds(3, [&] { return barn(kStyle, d, d(16, 20), d(28, 38)); }) +
                  f.kinds(3, [&] { return house(kStyle, d, d(20, 28), d(13, 16), 2); }) +
                  Field::Kinds{f.kind(silo(kStyle))},
              620, hamlet, Field::kSquare);
    f.row({f.kind(pole())}, smooth(way), 250, 700);
    f.scatter(f.kinds(5, [&] { return mesa(kStyle, d, d(110, 190), d(90, 150)); }), 1500,
              [&](Place p) { return 2200 - f.beyond(p); });
    const Region inside = [&](Place p) { return std::max(f.beyond(p) - 500, 250 - river(p)); };
    f.scatter(f.kinds(4, [&] { return mesa(kStyle, d, d(36, 60), d(30, 48)); }), 2600, inside);
    const auto rocks = f.kinds(6, [&] { return outcrop(d); });
    f.scatter(rocks, 1100, [&](Place p) { return std::max(inside(p), .1 - swell(p, 3100)); });
    f.cover(rocks, f.kind(needle_rock(kStyle, d, 6.8, 22)));
    f.grows_on_routes = true;
    f.scatter(f.kinds(4, [&] { return poplar(kStyle, d); }), 300,
              [&](Place p) { return std::abs(river(p) - 330) - 90; });
    const auto bushes = f.kinds(3, [&] { return hedge(kStyle, d, d(8, 13)); });
    f.scatter(bushes, 480, [&](Place p) { return std::max(inside(p), green(p)); });
    f.scatter(bushes, 850, inside);
    return f.file(name);
}
