// The base at night: level concrete inside a fence, rows of sheds, fuel tanks and lamp masts. The vaulted
// hangar in its middle is open to the north, and shows the carrier inside.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0xB0AEA4}, {0xCFCBBE}}, {{0x7C7E7C}, {0x9A9A92}}, {{0x66705C}, {0x8A9070}}, {{0x80807A}, {0xA09E94}}};
constexpr Surface kHeath = {{0x8A9272}, {0xA8AE8A}, Surface::kSoil},
                  kApron = {{0xB2AEA2}, {0xCAC6B6}, Surface::kFirm},
                  kTarmac = {{0x6A6862}, {0x78756C}, Surface::kPaved};
constexpr Area kBase = {8400, 9700, 31000, 39600};
constexpr Place kHangar = {19521, 19191};

static void field_units(Field &f) {
    f.kind(fighter().known_as("XAA", 126));
    f.kind(bomber().known_as("YCA", 129).lasting({6500}));
    constexpr double kFrom[] = {23500, 14500, 19400, 25500, 13000}; // where each crosses the southern edge
    for (int i = 0; i < 5; i++) {
        const double side = i % 2 ? -1 : 1, high = 1600 + 200 * i;
        // The bombers cross the hangar, the last two on either side of the one that leads them. Their
        // fighters pass beside it: they come down to shoot, and would fly out of its gate.
        const auto way = [&](double aside) {
            return Places{{kFrom[i], 1500},
                          {kHangar.x + side * aside, 12000},
                          {kHangar.x + side * aside, 27000},
                          {kHangar.x + side * 7000, 29000},
                          {kHangar.x + side * 7000, 11000}};
        };
        f.unit({i, "YCA", way(i < 3 ? 0 : 1000), 9, true, {high}, {}, -1, i == 2 ? kThinkChases : 0u});
        f.group({10 + 10 * i, "XAA", way(1800), 14, true, {high - 300}, {}, i}, i < 4 ? 9 : 8, 300);
    }
}

Bytes make(const std::string &name) {
    Field f(kStage03, kHeath);
    Dice &d = f.dice;
    // The fog blackens aircraft, so they are seen against a sky that is lighter than they.
    f.skies = {{{0x1C2444}, {0x3A4468}, {0x566088}, 8, Sky::kHills, 4, {0x0A0810}, 1, true}};
    const Region base = within(kBase);
    f.shape(
        [&](Place p) { return ease(1200, 7000, base(p)) * (200 + .4 * f.rises(p) + 120 * swell(p, 2400)); });
    f.paint(kApron, base);
    for (const Places &route : f.routes)
        if (route.size() > 1)
            f.road(kTarmac, route, 320);
    f.road(kTarmac, f.land.roads[0], 900);
    field_units(f);

    Kind hall = hangar(kStyle).known_as("ABH", 168, kOfQuir).lasting({4500, 4500});
    hall.parts = {quir_carrier().known_as("YAA", 84).unbreakable()};
    hall.parts[0].seat = {-.1, 39.2, 50.3};
    f.put(f.kind(hall), kHangar);
    f.keep_clear({kHangar, {kHangar.x, 21000}}, 2200);
    const Field::Kinds runway_lights = {f.kind(lamp_post(2, 1.8).seen(0))};
    for (const double side : {-1, 1})
        f.row(runway_lights, f.land.roads[0], side * 520, 380);

    f.masts(kApron, [&](Place p) { return base(p) + 400; });
    const Places fence_line = {{kBase.west, kBase.south},
                               {kBase.east, kBase.south},
                               {kBase.east, kBase.north},
                               {kBase.west, kBase.north}};
    const int tower = f.kind(watchtower(kStyle));
    f.row({tower}, closed(fence_line), -200, 5200);
    f.row({f.kind(fence(40))}, closed(fence_line), 0, 0);
    f.fit(tower, {21300, 20400}, 0);

    f.squares(everywhere);
    const Field::Kinds quarters[] = {
        {f.kind(fuel_tank(kStyle, 15, 17)), f.kind(fuel_tank(kStyle, 11, 22))},
        {f.kind(shed(kStyle, 34, 58)), f.kind(shed(kStyle, 28, 44))},
        {f.kind(shed(kStyle, 44, 60)), f.kind(works_hall(kStyle, 50, 36, 15))},
        f.kinds(4, [&] { return tower_block(kStyle, d, d(40, 52), 18, 2 + d.below(3)).lit(); })};
    for (size_t i = 0; i < std::size(quarters); i++) {
        const Area a = f.land.houses[i];
        for (double z = a.south; z < a.north; z += 1050)
            f.row(quarters[i], {{a.west, z}, {a.east, z}}, -100, 200,
                  [](Place p) { return swell(p, 1700) - .35; });
    }
    f.scatter(quarters[1] + quarters[2] + quarters[3], 1150, around({kHangar.x, 22500}, 7500),
              Field::kSquare);
    f.cover(quarters[0] + quarters[1]);
    f.scatter(
        f.kinds(4, [&] { return crates(kStyle, d); }), 950, [&](Place p) { return base(p) + 500; },
        Field::kSquare);
    f.scatter(f.kinds(4, [&] { return broadleaf(kStyle, d); }), 700, [&](Place p) { return 600 - base(p); });
    return f.file(name);
}
