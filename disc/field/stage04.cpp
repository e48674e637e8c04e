// The landing, under an overcast sky: a knee-deep sea, a beach with obstacles, and a valley between two bare
// hills with guns and bunkers. It climbs to the round fort and its two stores.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0xA8A694}, {0xC2C0AA}}, {{0x666E70}, {0x7C8280}}, {{0x56644E}, {0x7C8664}}, {{0x6E7066}, {0xACAA98}}};
// The light is blue, so the shallows are greener than they look.
constexpr Surface kHeath = {{0x828C64}, {0xB0B07C}, Surface::kSoil},
                  kBeach = {{0xDCD2A4}, {0xF0E4B4}, Surface::kSoftSand},
                  kShallows = {{0xCED8BE}, {0xDEE6CC}, Surface::kBed},
                  kTrack = {{0xB4AC8A}, {0xC8BE98}, Surface::kFirm, 1, kGroundTufts};
constexpr double kSea = -13;

static void field_units(Field &f) {
    f.kind(rotor().known_as("XAC", 34).lasting({120, 1}));
    f.kind(scout().known_as("XAD", 36));
    f.kind(tank_base().known_as("XBC", 38).lasting({120}));
    f.kind(tank_top().known_as("XAE", 40).lasting({40, 1}));
    f.kind(coast_gun().known_as("XCN", 46, kOfVorx).lasting({290}));
    for (int serial = 0; const Place at : f.goals("guns")) {
        f.unit({serial++, "XCN", {at}, 0, false, {}, heading(at, {22500, 16000})});
        f.keep_clear({at}, 900);
    }
    f.patrol(10, 4, {"XAD"}, circle({22500, 24000}, 7000, 8), 12, {2700});
    // Three lines. The first follows the player ashore, and the others take a minute longer each.
    constexpr double kSpeeds[] = {5, 4, 3.5};
    f.kind(missile_boat().known_as("XCV", 48).lasting({420}));
    for (int i = 0; i < 12; i++) {
        const double x = 19800 + 1800 * (i % 4), line = 5000 * (i / 4);
        f.unit({80 + i,
                "XCV",
                {{x, 12500 - line}, {x, 19500}, {(x + 22300) / 2, 26300 - .2 * line}},
                kSpeeds[i / 4]});
    }
    const Place posts[] = {{19500, 24500}, {26000, 25000}, {22500, 32000}};
    for (int i = 0; i < 3; i++) {
        f.patrol(14 + 4 * i, 4, {"XAC"}, circle(posts[i], 1900, 6), 7, {f.height(posts[i]) + 1050});
        f.group({30 + 5 * i, "XBC", {towards(posts[i], 0, 500), towards(posts[i], 180, 1200)}, 2}, 3, 380,
                50 + 5 * i);
    }
    // The fort's last reserve goes round by the upper guns.
    const Places by_the_guns = {{27800, 37500}, {24500, 34500}, {26500, 29500}, {22500, 26500},
                                {18800, 29500}, {20300, 33000}, {24500, 34500}};
    f.group({100, "XAC", by_the_guns, 14, true, {f.height(posts[2]) + 1250}}, 5, 700);
    f.group({110, "XBC", by_the_guns, 5, true}, 3, 380, 115);
    // The fort's own guns stand on both sides of its gate.
    const Place fort_at = f.goals("fort")[0];
    for (int i = 0; i < 4; i++)
        f.unit({130 + i, "XCN", {towards(fort_at, 120 + 40 * i, 1300)}, 0, false, {}, 180});
    // Half of its guard rises when it is shot at before the last gun is silent, the rest when the ace has
    // gone.
    for (const int first : {120, 125})
        f.group({first, "XAC", circle({23500, 38500}, 5200, 8, 180), 12, true, {f.height(fort_at) + 1300}}, 4,
                800);
}

Bytes make(const std::string &name) {
    Field f(kStage04, kHeath);
    Dice &d = f.dice;
    f.skies = {{{0x737E8A}, {0xB8C2CA}, {0xCDD2D6}, 30, Sky::kHills, 2.5, {0x7F98AC}, 2}};
    const Region sea = f.waters();
    const Place fort_at = f.goals("fort")[0];
    const auto ashore = [&](Place p) { return sea(p) + 350 * swell(p, 2500); };
    const auto beach = [&](Place p) { return std::clamp(ashore(p) * .04, -40., 80.); };
    f.shape([&](Place p) {
        const double land = (std::max(0., f.rises(p)) * 1.25 + 110 + 110 * swell(p, 2100) + 250 * f.rim(p)) *
                            ease(1500, 7500, ashore(p));
        return std::lerp(1080, land + beach(p), ease(2600, 5000, distance(p, fort_at)));
    });
    // Rounded heights would make the water's edge a stair.
    f.carve([&](Place p, double height) {
        return std::lerp(beach(p), height, ease(250, 550, std::abs(ashore(p) + 300)));
    });
    f.paint(kBeach, [&](Place p) { return sea(p) - 2300 + 600 * swell(p, 1700); });
    f.road(kTrack, smooth(f.land.roads[0]), 260);
    f.flood(kSea, {0x94A6A4}, kShallows, [&](Place p) { return sea(p) - 2000; });
    field_units(f);

    f.put(f.kind(fort(kStyle).known_as("SBF", 11, kOfVorx)), fort_at, 180);
    const int stores = f.kind(store(kStyle).known_as("SBE", 7, kOfVorx));
    for (const double side : {-1, 1})
        f.put(stores, {fort_at.x + side * 1700, fort_at.z + 500}, 180);
    f.keep_clear({{fort_at.x - 1700, fort_at.z + 500}, {fort_at.x + 1700, fort_at.z + 500}}, 1100);
    f.keep_clear({fort_at}, 3000);
    f.row({f.kind(wall(kStyle, 36, 2 * kStorey))}, closed(circle(fort_at, 2700, 16)), 0, 0,
          [&](Place p) { return fort_at.z - 1200 - p.z; });
    f.scatter({f.kind(shed(kStyle, 22, 36)), f.kind(crates(kStyle, d))}, 900, any(f.land.houses),
              Field::kSquare);

    const int obstacles = f.kind(obstacle()), bunkers = f.kind(bunker(kStyle));
    f.scatter({obstacles}, 230,
              [&](Place p) { return std::max(std::abs(sea(p) - 1350) - 650, f.beyond(p) - 2000); });
    f.scatter({bunkers}, 1100, [&](Place p) { return std::abs(sea(p) - 3200) - 500; });
    for (const Place gun : f.goals("guns"))
        f.scatter({bunkers}, 900, around(gun, 1200));
    const Region inland = [&](Place p) { return 2600 - sea(p); };
    const auto boulders = f.kinds(6, [&] { return boulder(kStyle, d, d(12, 24), d(12, 22)); });
    f.scatter(boulders, 1500, inland);
    f.cover(boulders);
    f.scatter(f.kinds(3, [&] { return boulder(kStyle, d, d(3, 6), d(2, 3.6)); }) +
                  f.kinds(3, [&] { return hedge(kStyle, d, d(9, 16)); }),
              600, [&](Place p) { return std::max(inland(p), f.beyond(p) - 1000); });
    const auto stacks =
        f.kinds(3, [&] { return needle_rock(kStyle, d, d(22, 30), d(40, 70)); }); // out at sea
    for (const Place at :
         Places{{8500, 14500}, {9400, 13400}, {7600, 12000}, {37500, 15500}, {38300, 13800}, {30000, 8500}})
        f.put(stacks[size_t(d.below(3))], at, d(0, 360));
    return f.file(name);
}
