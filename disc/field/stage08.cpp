// The river lock, in a blue fog of rain: a close town of tall gabled houses over its quays. Ramps lead out of
// the water where the routes do, and the lock's gate with its two towers ends the long street east.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {{{0x7C7C80}, {0xC4C6C4}}, {{0x38424E}, {0x645450}}, {{0x4A6052}, {0x728866}}, {}};
constexpr Surface kMeadow = {{0x62785F}, {0x7A8C6E}, Surface::kSoil},
                  kCobbles = {{0x6E787E}, {0x8C9498}, Surface::kFirm},
                  kStreet = {{0x48545F}, {0x5C6872}, Surface::kPaved},
                  kMud = {{0x6A706C}, {0x787C76}, Surface::kBed},
                  kQuay = {{0x8E928E}, {0xB0B2AA}, Surface::kFirm};
constexpr double kQuays = 320, kRiver = 200, kBed = 105; // A TAV wades with its shoulders dry.
constexpr int kFogEnds = 5800;

static void field_units(Field &f) {
    f.kind(wing().known_as("XAJ", 0));
    f.kind(quir_tank().known_as("XBD", 153).lasting({10}));
    f.kind(jet().known_as("XAG", 159));
    f.kind(missile_boat().known_as("XCV", 161));
    f.kind(car({0xB4B9B6}).known_as("XCB"));
    f.kind(bike().known_as("XCH"));
    f.kind(balloon().known_as("XAN"));
    // The enemies would stop in the river to fight an aircraft, so it keeps to the quay and the road east.
    f.patrol(0, 1, {"XAG"}, circle({20500, 23500}, 4500, 8), 16, {1600});
    f.patrol(1, 1, {"XAJ"}, circle({20500, 23500}, 4500, 8), 16, {1600});
    f.patrol(2, 1, {"XAN"}, circle({18000, 22500}, 1500, 6), 1.5, {1250});
    const Place posts[] = {{15930, 19800}, {18540, 21150}, {22500, 23700}, {28000, 23650}};
    for (int i = 0; i < 8; i++)
        f.unit({10 + i,
                "XBD",
                {towards(posts[i / 2], i % 2 ? 135 : 315, 110)},
                0,
                false,
                {},
                i < 4 ? 180 : 270});
    // One boat lies where the first wave comes by, and may be lost. The others lie above and below the lock.
    for (int serial = 30;
         const Place at : Places{{21000, 10500}, {32700, 20900}, {33500, 26300}, {33900, 28000}})
        f.unit({serial++, "XCV", {at}, 0, false, {kRiver}, 270});
    f.patrol(50, 25, {"XCB", "XCB", "XCH"}, {{12500, 14500}, {22000, 14500}, {22000, 26500}, {12500, 26500}},
             3.5);
    f.patrol(75, 25, {"XCB", "XCH"}, {{12500, 23585}, {30000, 23585}, {30000, 23815}, {12500, 23815}}, 4);
    // The townsfolk leave by the road east, and gather beside the lock under the carrier's guns.
    for (int i = 0; i < 30; i++) {
        const double aside = (i % 2 ? 1 : -1) * (320 + i / 2 % 3 * 130);
        f.unit({100 + i,
                i % 3 ? "XCB" : "XCH",
                {{25500. - i * 450, 23585}, {31300, 23585}, {32600. - i / 6 * 260, 23705 + aside}},
                4});
    }
}

Bytes make(const std::string &name) {
    Field f(kStage08, kMeadow);
    Dice &d = f.dice;
    f.skies = {{{0x3A4860}, {0x4D637E}, {0x66788E}, 26, Sky::kHills, 0, {0x495F7A}}};
    const Place lock_at = f.goals("lock")[0];
    const Region town = any(f.land.houses), waters = f.waters();
    // One long quay ends the field in the east, so that nobody attacks the gate from the water below it.
    const Region causeway =
        any({{30000, lock_at.z - 700, lock_at.x - 680, lock_at.z + 700}, {30000, 21700, 32900, 30000}});
    const Region river = [&](Place p) { return std::max(waters(p), -causeway(p)); };
    f.shape([&](Place p) {
        return kQuays + (std::max(0., .6 * f.rises(p)) + 60 + 60 * swell(p, 2000)) *
                            ease(1000, 5000, std::min(town(p), river(p)));
    });
    f.carve([&](Place p, double height) {
        if (river(p) > 200)
            return height;
        const double bank = std::lerp(1000, 120, ease(450, 900, f.off_route(p)));
        return std::lerp(kBed, height, std::clamp(1 + (river(p) - 100) / bank, 0., 1.));
    });
    f.cliffs(kQuay, 25);
    f.paint(kCobbles, [&](Place p) { return std::min(town(p) - 300, causeway(p)); });
    std::vector<Places> streets = f.land.roads;
    for (const Places &route : f.routes)
        if (route.size() > 1)
            streets.push_back(route);
    for (const Places &street : streets)
        f.road(kStreet, street, 300);
    f.flood(kRiver, {0x6E879E}, kMud, [&](Place p) { return river(p) - 400; });
    field_units(f);

    f.put(f.kind(lock(kStyle).known_as("LCU", 81, kOfQuir)), lock_at, 0, kRiver);
    f.put(f.kind(quir_carrier().known_as("YBE", 128).unbreakable()), {33935, 23564}, 0, 605);
    const Places markets = {{17200, 19200}, {19200, 23900}, {24500, 22600}};
    for (const Place market : markets)
        f.keep_clear({market}, 1900);
    f.keep_clear({{29700, lock_at.z}, lock_at}, 1700); // The raiders need a free line of fire.
    const int hall = f.kind(town_hall(kStyle));
    f.fit(hall, {17900, 25900}, 180), f.fit(hall, {22900, 16500}, 270);

    f.squares([&](Place p) { return std::max(town(p), 800 - waters(p)); }, markets);

    const auto houses = f.kinds(20, [&] {
        return gabled_house(kStyle, d, d(13, 19), d(20, 27), 4 + d.below(3)).lit().seen(kFogEnds);
    });
    const Field::Kinds lamps = {f.kind(lamp_post(11))};
    f.alleys = 110;
    for (const Places &street : streets)
        for (const double side : {-1, 1})
            f.row(houses, street, side * 340, 115, [&](Place p) { return town(p) - 200; });
    for (const Places &street : streets)
        f.row(lamps, street, 240, 500, town);
    f.scatter(
        houses, 420, [&](Place p) { return std::max(town(p), 500 - waters(p)); }, Field::kSquare);
    f.cover(Field::Kinds(houses.begin(), houses.begin() + 8) + Field::Kinds{f.kind(pier(kStyle))});
    const auto poplars = f.kinds(4, [&] { return poplar(kStyle, d).seen(kFogEnds); });
    f.scatter(poplars, 260, [&](Place p) { return std::abs(waters(p) - 450) - 110; });
    f.scatter(
        {f.kind(crane()), f.kind(shed(kStyle, 22, 36)), f.kind(crates(kStyle, d))}, 700,
        [&](Place p) { return std::max(std::abs(waters(p) - 1100) - 500, town(p) - 3000); }, Field::kSquare);
    f.scatter(f.kinds(4, [&] { return broadleaf(kStyle, d).seen(kFogEnds); }), 650,
              [&](Place p) { return std::max(f.beyond(p) - 4000, 400 - town(p)); });
    return f.file(name);
}
