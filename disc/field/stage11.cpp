// The pass: a level city between two mountain sides, with blocks as high as one to three machines, avenues
// along the routes, and a square at every crossing.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0x8E969A}, {0xCACAC2}}, {{0x58626A}, {0x7C8286}}, {{0x4A6250}, {0x7A9268}}, {{0x6A7072}, {0xA0A4A0}}};
constexpr Surface kPaving = {{0x8C918E}, {0x9EA29C}, Surface::kFirm},
                  kAsphalt = {{0x5A6064}, {0x666C6E}, Surface::kPaved},
                  kAlp = {{0x66785E}, {0x808E70}, Surface::kSoil},
                  kScree = {{0x70767A}, {0x969A98}, Surface::kFirm, 1, kGroundTufts};

static void field_units(Field &f) {
    f.kind(quir_tank().known_as("XBD", 0).lasting({100}));
    f.kind(tank_top().known_as("XAE", 11).seen(5000));
    f.kind(tank_base().known_as("XBC", 14).seen(5000));
    f.kind(bus().known_as("XCA"));
    f.kind(car({0xB4B9B6}).known_as("XCC"));
    f.kind(car({0x7C8A98}).known_as("XCD"));
    f.kind(bike().known_as("XCH"));
    f.kind(car({0x8A8478}).known_as("XCY"));
    // Each side's tanks roll out ahead of its player, on both avenues, and bar them.
    f.group({10, "XBD", {{22300, 12470}, {25800, 12470}}, 3}, 5, 130);
    f.group({15, "XBD", {{22300, 20140}, {25800, 20140}}, 3}, 5, 130);
    f.group({20, "XBC", {{18000, 12470}, {14600, 12470}}, 3}, 5, 130, 30);
    f.group({25, "XBC", {{18000, 20140}, {14600, 20140}}, 3}, 5, 130, 35);
    // Those that both missions have come through the pass from its two ends, and set out inside the area, so
    // that a blade can follow them wherever they fire from: one on the northern avenue, which is there with
    // the second wave, and then two down the middle, past the town hall. They are few, because whoever duels
    // can't guard against them, and each adds to what a mission has secured.
    const struct {
        int tank, top, other;
        double behind, avenue, speed;
    } pairs[] = {{40, 50, 60, 0, 20140, 2.1}, {43, 53, 63, 0, 15680, 1.2}, {46, 56, 66, 700, 15680, 1.2}};
    for (const auto &[tank, top, other, behind, avenue, speed] : pairs) {
        f.group({tank, "XBC", {{29000 + behind, avenue}, {18000 + behind, avenue}}, speed}, 1, 0, top);
        f.unit({other, "XBD", {{9800 - behind, avenue}, {20400 - behind, avenue}}, speed});
    }
    // Whoever has beaten a wave sooner than the next one comes has these to fight meanwhile: against QUIR's
    // player turrets that have left their tanks behind, and against VORX's tanks. Three come on each avenue,
    // and round the city where they find nobody.
    const Places by_north = {{13760, 20140}, {13760, 12470}, {24000, 12470}, {24000, 20140}},
                 by_south = {{13760, 12470}, {13760, 20140}, {24000, 20140}, {24000, 12470}};
    for (int serial = 0; const Places &round : {by_north, by_south}) {
        const auto coming_from = [&](double x) {
            Places way = round;
            way.insert(way.begin(), {x, way[0].z});
            return way;
        };
        f.group({90 + serial, "XAE", coming_from(35000), 15, true, {900}}, 3, 260);
        f.group({100 + serial, "XBD", coming_from(8700), 6, true}, 3, 130);
        serial += 3;
    }
    f.patrol(72, 18, {"XCC", "XCD", "XCA", "XCY", "XCH"},
             {{13870, 12570}, {23900, 12570}, {23900, 20040}, {13870, 20040}}, 3.5);
}

Bytes make(const std::string &name) {
    Field f(kStage11, kAlp);
    Dice &d = f.dice;
    f.skies = {{{0x5F82AC}, {0xB4C2CC}, kWhite, 8, Sky::kPeaks, 15, {0x6E7E8A}, 1},
               {{0x55575A}, {0x7C7E80}, {0x94969A}, 30, Sky::kPeaks, 13, {0x565859}},
               {{0x454B68}, {0xD0987A}, {0xE8B08A}, 12, Sky::kPeaks, 15, {0x54566A}, 2}};
    const Region city = any(f.land.houses);
    f.shape([&](Place p) {
        const double up = std::max(std::abs(p.z - 16000) - 8700, 0.);
        return 80 * std::round(up * (.2 + .06 * swell(p, 1500)) / 80);
    });
    f.cliffs(kScree, 16);
    f.paint(kPaving, city);
    for (const Places &road : f.land.roads)
        f.road(kAsphalt, road, 420);
    Places crossings;
    for (const Places &one : f.land.roads)
        for (const Places &other : f.land.roads)
            if (one[0].x == one[1].x && other[0].z == other[1].z) {
                const Place crossing = crossings.emplace_back(Place{one[0].x, other[0].z});
                f.paint(kAsphalt, around(crossing, 480));
                f.keep_clear({crossing}, 1300);
            }
    field_units(f);

    const Area park = {20900, 16300, 23300, 19500};
    f.paint(kAlp, within(park));
    const auto trees = f.kinds(5, [&] { return broadleaf(kStyle, d).scaled(.8).seen(5000); });
    f.scatter(trees, 420, within(park));
    const Region built = [&](Place p) { return std::max(city(p) + 150, 250 - within(park)(p)); };
    f.fit(f.kind(town_hall(kStyle)), {18900, 16350}, 180);
    f.squares(city, crossings);
    const auto low =
        f.kinds(10, [&] { return tower_block(kStyle, d, d(28, 46), d(22, 30), 4 + d.below(4)); });
    const auto high =
        f.kinds(10, [&] { return tower_block(kStyle, d, d(28, 40), d(26, 34), 8 + d.below(8)); });
    for (const Places &road : f.land.roads)
        for (const double side : {-1, 1})
            f.row(high + low, road, side * 420, 110, built);

    // The city has been left in a hurry: vehicles fill its kerbs, and barricades its corners.
    const Field::Kinds vehicles = {f.kind(parked(car({0xB4B9B6}))), f.kind(parked(car({0x7C8A98}))),
                                   f.kind(parked(car({0x8A8478}))), f.kind(parked(lorry({0x6A7462}))),
                                   f.kind(parked(bus()))};
    const Field::Kinds lamps = {f.kind(lamp_post(12))},
                       stops = {f.kind(shelter(kStyle)), f.kind(kiosk(kStyle))};
    const auto barricades = f.kinds(3, [&] { return barricade(kStyle, d); });
    f.fit(f.kind(monument(kStyle)), {22100, 17900}, 0);
    const Region corners = [&](Place p) {
        double nearest = 1e9;
        for (const Place crossing : crossings)
            nearest = std::min(nearest, distance(p, crossing));
        return std::abs(nearest - 800) - 150;
    };
    for (const Places &road : f.land.roads)
        for (const double side : {-1, 1}) {
            f.row(barricades, road, side * 265, 8, [&](Place p) { return std::max(corners(p), built(p)); });
            f.row(lamps, road, side * 258, 400, city);
            f.row(stops, road, side * 330, 1300, built);
            f.row(trees, road, side * 300, 300, built);
            f.row(vehicles, road, side * 262, 14,
                  [&](Place p) { return std::max(built(p), swell(p, 420) - .3); });
        }
    f.scatter(low + low + high, 680, built, Field::kSquare);
    f.scatter(f.kinds(4, [&] { return fir(kStyle, d).scaled(.7); }), 520,
              [&](Place p) { return 300 - city(p); });
    return f.file(name);
}
