// The town, on a bright morning: a green hollow with houses, poplars and a water tower. The machines' routes
// are its streets.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0x98A09A}, {0xC6C8BA}}, {{0x66737A}, {0x8A8078}}, {{0x4C6150}, {0x7C9068}}, {{0x7E8682}, {0xA2A8A0}}};
constexpr Surface kGrass = {{0x6A7C64}, {0x909D82}, Surface::kSoil},
                  kCorn = {{0x949A74}, {0xAAAB85}, Surface::kSoil},
                  kStreet = {{0x919794}, {0xA2A7A2}, Surface::kPaved};
constexpr Area kMarket = {14800, 18950, 16500, 20400};

static void field_units(Field &f) {
    f.kind(rack_car().known_as("XBA", 84));
    f.kind(gun_car().known_as("XBB", 86));
    f.kind(car({0xB4B9B6}).known_as("XCB", 88));
    f.kind(person().known_as("XDA", 92));
    // One troop leaves the square for the south, the other waits by the northern street.
    f.group({0, "XBA", {{15700, 19500}, {15700, 19300}}, 1.5}, 5, 130);
    f.group({5, "XBA", {{13100, 22300}, {13000, 22500}}, 1.5}, 5, 130);
    f.group({10, "XBB", {{15700, 20100}, {15700, 19950}}, 1.5}, 3, 150);
    f.group({13, "XBB", {{13300, 21800}, {13230, 21950}}, 1.5}, 2, 150);
    f.patrol(20, 16, {"XCB"}, {{12400, 19900}, {18400, 19900}, {18400, 13000}, {12400, 13000}}, 3.5);
    f.patrol(36, 12, {"XCB"}, {{12400, 23430}, {12400, 19960}, {16880, 19960}, {16930, 23430}}, 3);
    f.patrol(48, 12, {"XCB"}, {{6500, 19850}, {21500, 19850}, {21500, 19950}, {6500, 19950}}, 4);
    f.patrol(60, 20, {"XDA"}, {{14900, 19050}, {16400, 19050}, {16400, 20330}, {14900, 20330}}, .7);
}

Bytes make(const std::string &name) {
    Field f(kStage01, kGrass);
    Dice &d = f.dice;
    f.skies = {{{0x6F8799}, {0xCBD3D2}, kWhite, 12, Sky::kHills, 6.5, {0x8FA3A4}, 1}};
    const Region town = any(f.land.houses);
    f.shape([&](Place p) {
        return ease(700, 6000, town(p)) * (f.rises(p) * .3 + 140 + 90 * swell(p, 2600)) + 120 * f.rim(p);
    });

    for (const Area corn : {Area{7000, 7000, 10200, 9600},
                            {17000, 7700, 20500, 11500},
                            {6400, 15800, 8300, 19300},
                            {17900, 21100, 21100, 24300}})
        f.paint(kCorn, within(corn));
    std::vector<Places> streets = f.land.roads;
    for (const Places &route : f.routes)
        if (route.size() > 1)
            streets.push_back(route);
    for (const Places &street : streets)
        f.road(kStreet, street);
    f.paint(kStreet, within(kMarket));
    field_units(f);

    const Places jammers = f.goals("jammers");
    f.put(f.kind(jammer().lasting({2500}).known_as("LBQ", 77, kOfVorx)), jammers[0]);
    f.put(f.kind(jammer().lasting({2500}).known_as("LDD", 81, kOfVorx)), jammers[1]);
    for (const Place at : jammers)
        f.keep_clear({at}, 1100);
    f.put(f.kind(town_hall(kStyle)), {15700, 20680}, 180);
    f.put(f.kind(water_tower(kStyle)), {11700, 22400});
    f.put(f.kind(water_tower(kStyle)), {17500, 14000});
    f.keep_clear({{15100, 19680}, {16000, 19680}}, 1450);
    f.squares(town, jammers);

    const auto blocks =
        f.kinds(8, [&] { return tower_block(kStyle, d, d(20, 32), d(18, 24), 4 + d.below(4)); });
    auto houses = f.kinds(12, [&] { return house(kStyle, d, d(22, 36), d(14, 19), 2 + d.below(2)); });
    houses =
        houses + f.kinds(6, [&] { return gabled_house(kStyle, d, d(14, 19), d(20, 28), 2 + d.below(2)); });
    const auto poplars = f.kinds(5, [&] { return poplar(kStyle, d); });
    const auto trees = f.kinds(6, [&] { return broadleaf(kStyle, d); });
    const Field::Kinds poles = {f.kind(pole())};
    for (const Places &street : streets)
        for (const double side : {-1, 1}) {
            f.row(blocks + blocks + houses, street, side * 290, 130, around({14700, 19000}, 2700));
            f.row(houses + houses + blocks, street, side * 290, 230, town);
        }
    for (const Places &street : streets) {
        f.row(poles, street, 240, 620, [&](Place p) { return f.beyond(p) - 2000; });
        f.row(poplars, street, -270, 130, [&](Place p) { return std::max(-town(p), swell(p, 1800) - .3); });
    }
    f.scatter(houses, 950, town, Field::kSquare);
    f.scatter(trees + trees + poplars, 520, town);

    const Region country = [&](Place p) { return 500 - town(p); };
    const auto farms = f.kinds(3, [&] { return barn(kStyle, d, d(16, 20), d(28, 40)); }) +
                       Field::Kinds{f.kind(silo(kStyle)), houses[0], houses[1]};
    f.scatter(farms, 2300, country, Field::kSquare);
    f.scatter(trees + f.kinds(3, [&] { return grove(broadleaf, kStyle, d); }), 430,
              [&](Place p) { return std::max(country(p), .42 - swell(p, 1700)); });
    f.scatter(f.kinds(2, [&] { return hedge(kStyle, d, d(30, 45)); }), 1100, country, Field::kSquare);
    f.cover(houses);
    return f.file(name);
}
