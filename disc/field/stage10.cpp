// Three masts on a terrace, at the head of a green valley with broad-leaved woods, farms, and a forked river
// that can be waded.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0xA4A490}, {0xD0CEB4}}, {{0x606A6E}, {0x84726A}}, {{0x41603F}, {0x7C9A5C}}, {{0x7E8682}, {0xA2A8A0}}};
constexpr Surface kMeadow = {{0x6E8C58}, {0x98AC6C}, Surface::kSoil},
                  kCorn = {{0xA0A268}, {0xB6B47C}, Surface::kSoil},
                  kLane = {{0x9A9888}, {0xACA996}, Surface::kPaved},
                  kShingle = {{0x969C8C}, {0xA8AC9A}, Surface::kBed};
constexpr Area kTerrace = {11500, 34200, 21500, 37000};
constexpr double kTerraceHigh = 150, kRiver = -70;

static void field_units(Field &f) {
    f.kind(quir_tank().known_as("XBD", 93));
    f.kind(jet().known_as("XAG", 99).lasting({100}));
    f.kind(post_gun().known_as("XCW", 105, kOfQuir));
    f.kind(lorry({0x6A7462}).known_as("XCI"));
    f.kind(tanker().known_as("XCJ"));
    f.kind(car({0x76846F}).known_as("XCK"));
    for (int serial = 10; const Place at : f.goals("guns"))
        f.unit({serial++, "XCW", {at}, 0, false, {}, 180});
    // Machines go after jets that are near, so these keep away from the way on which VORX's first come.
    f.patrol(12, 2, {"XAG"}, circle({26200, 19800}, 5600, 8), 18, {1700}); // as far as the southern edge
    // Two more pass over QUIR's player as he sets out, and show him the way.
    f.group({14,
             "XAG",
             {{16000, 42900}, {15300, 34000}, {18500, 30500}, {24000, 33500}, {19000, 39500}},
             18,
             true,
             {620}},
            2, 420);
    // In the fourth and the fifth minute another pair arrives and circles over the masts, where machines come
    // only in waves.
    const Places by_west = {{34000, 1500}, {1200, 1500}, {1200, 48500}, {16000, 35500}},
                 by_east = {{1200, 49000}, {1200, 1500}, {34000, 1500}, {34000, 48500}, {16000, 35500}};
    f.group({16, "XAG", by_west, 17, false, {1100}}, 2, 420);
    f.group({18, "XAG", by_east, 17, false, {1100}}, 2, 420);
    // Tanks stand at the masts, with the gun on the way up, and where VORX comes into the valley.
    for (int serial = 20; const Place post : Places{{12800, 31800}, {22700, 21400}, {27200, 17600}}) {
        f.group({serial, "XBD", {{post.x, post.z + 600}, post}, 1.5}, 5, 300);
        serial += 5;
    }
    // VORX's fighters raid the terrace. The second flight takes a minute and a half to get there, and comes
    // again and again.
    f.kind(fighter().known_as("XAA", 101).lasting({60}));
    f.group({60,
             "XAA",
             {{15500, 25000}, {15500, 34500}, {20500, 38000}, {22500, 30000}, {17000, 24000}},
             16,
             true,
             {1500}},
            4, 300);
    f.group({64,
             "XAA",
             {{1000, 1500}, {1500, 48000}, {13500, 38000}, {20500, 35500}, {24500, 25000}, {15000, 22000}},
             17,
             true,
             {1500}},
            4, 300);
    // A third flies ahead of VORX's second wave, over the middle of the valley: there QUIR's player is on his
    // way to meet that.
    f.group({100, "XAA", {{3000, 17000}, {13500, 27000}, {20500, 30000}}, 24, false, {1500}}, 4, 300);
    // And a fourth, in the fourth minute.
    f.group({82, "XAA", {{1000, 1500}, {1500, 48500}, {34000, 48500}, {20500, 30000}}, 15, false, {1500}}, 4,
            300);
    // QUIR's relief comes down the road to the masts.
    f.group({70, "XBD", {{15600, 49500}, {15600, 39000}, {15000, 36600}}, 1.8}, 4, 300);
    const Places &ring = f.land.roads[0];
    f.patrol(35, 5, {"XCI", "XCJ"}, ring, 2.5);
    f.patrol(50, 10, {"XCK", "XCK", "XCI"}, Places(ring.rbegin(), ring.rend()), 3.5);
}

Bytes make(const std::string &name) {
    Field f(kStage10, kMeadow);
    Dice &d = f.dice;
    f.skies = {{{0x5580B8}, {0xCFE0DF}, kWhite, 12, Sky::kHills, 7, {0x7F9E92}},
               {{0x3F4C5C}, {0x66788C}, {0x8490A0}, 30, Sky::kHills, 6, {0x4C6076}},
               {{0x353C58}, {0xC08A6C}, {0xE0A47C}, 14, Sky::kHills, 7, {0x484A5A}, 1}};
    const Region river = f.waters(), terrace = within(kTerrace);
    f.shape([&](Place p) {
        const double hills = 60 + std::max(0., .45 * f.rises(p)) + 60 * swell(p, 2400) + 150 * f.rim(p);
        const double valley = river(p) < 0 ? -120 : hills * ease(300, 3000, river(p));
        return std::lerp(160, valley, ease(500, 2000, terrace(p)));
    });
    f.carve([](Place, double height) { return height - 160 + kTerraceHigh; });
    for (const Area farm : f.land.houses)
        f.paint(kCorn, within(Area{farm.west - 1900, farm.south, farm.west - 100, farm.north}));
    for (const Places &road : f.land.roads)
        f.road(kLane, road);
    f.flood(kRiver, {0x86A4A8}, kShingle, [&](Place p) { return river(p) - 900; });
    field_units(f);
    const int masts = f.kind(mast().known_as("LDE", 27, kOfQuir));
    for (const Place at : f.goals("masts")) {
        f.put(masts, at); // It falls away from whoever comes up the valley.
        f.keep_clear({at}, 1500);
        f.paint(kLane, around(at, 330));
        f.paint(kLane, along({at, {at.x, f.land.roads[0][0].z}}, Field::kNarrowest));
    }

    const auto farms = f.kinds(3, [&] { return barn(kStyle, d, d(16, 20), d(28, 38)); }) + f.kinds(5, [&] {
        return house(kStyle, d, d(20, 28), d(13, 16), 2);
    }) + Field::Kinds{f.kind(silo(kStyle))};
    f.scatter(farms, 480, any(f.land.houses), Field::kSquare);
    f.scatter(
        farms, 2100, [&](Place p) { return f.beyond(p); }, Field::kSquare);
    f.scatter(
        farms, 800, [&](Place p) { return terrace(p) - 3000; }, Field::kSquare); // cover between the routes
    f.cover(farms + f.kinds(3, [&] { return boulder(kStyle, d, d(10, 15), d(13, 18)); }),
            f.kind(silo(kStyle, 1)));
    f.grows_on_routes = true;
    const auto trees = f.kinds(6, [&] { return broadleaf(kStyle, d); });
    const Region woods = any(f.land.woods);
    f.scatter(f.kinds(4, [&] { return poplar(kStyle, d); }), 330,
              [&](Place p) { return std::abs(river(p) - 600) - 130; });
    f.scatter(f.kinds(5, [&] { return grove(broadleaf, kStyle, d); }) + trees, 340,
              [&](Place p) { return std::max(woods(p) + 900 * swell(p, 1500), 1500 - terrace(p)); });
    f.scatter(trees + f.kinds(3, [&] { return hedge(kStyle, d, d(25, 45)); }), 680,
              [&](Place p) { return -terrace(p); });
    return f.file(name);
}
