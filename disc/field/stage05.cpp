// The works, with a low sun on blue-grey snow: a walled yard in a pit, with gates where the routes pass. Four
// halls and four stacks stand round the dock of the great aircraft.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0x8490A8}, {0xAAB4CC}}, {{0x647090}, {0xDCE8FF}}, {{0x3C545C}, {0xB4C8F0}}, {{0x586284}, {0xDCE8FF}}};
constexpr Surface kSnow = {{0x8CA0D4}, {0xA8BAEC}, Surface::kSoftSand, 1.5},
                  kYard = {{0x7E8CB8}, {0x9AA8D8}, Surface::kFirm},
                  kSlush = {{0x8A98C4}, {0xA4B2E0}, Surface::kPaved},
                  kDock = {{0x4A5478}, {0x5C688E}, Surface::kFirm};
constexpr Place kDockAt = {18700, 13900};
constexpr double kFloor = -256;

static void field_units(Field &f) {
    f.kind(scout().known_as("XAD", 42).lasting({400, 1}));
    f.kind(small_aircraft().known_as("XAF", 57).lasting({250, 1}));
    f.kind(great_aircraft().known_as("YEA", 62).lasting({17000}));
    f.kind(tank_top().known_as("XAE", 69));
    f.kind(tank_base().known_as("XBC", 72));
    f.kind(beam_gun().known_as("XCQ", 74, kOfVorx).lasting({500}));
    f.kind(lorry(kSteel).known_as("XCE"));
    f.kind(digger().known_as("XCF"));
    f.kind(tanker().known_as("XCG"));

    // It stands in its dock, with all that it carries, until it starts its engines.
    Unit great = {0, "YEA", circle(kDockAt, 2200, 8), 5, true, {kFloor + 290, 1150}, 0, -1, kThinkOnShow};
    great.way.insert(great.way.begin(), kDockAt);
    f.unit(great);
    for (int i = 0; i < 4; i++) { // small aircraft on its shoulders
        Places way = great.way;
        way[0] = towards(kDockAt, 45 + 90 * i, 330);
        f.unit({1 + i, "XAF", way, 12, true, great.heights, 0, 0, kThinkRides | kThinkOnShow});
    }
    const Places sites = f.goals("guns");
    for (int i = 0; i < 8; i++) {
        const Place at = towards(sites[size_t(i % 3)], 120 * (i / 3), 480);
        f.unit({10 + i, "XCQ", {at}, 0, false, {}, heading(kDockAt, at)});
        f.keep_clear({at}, 700);
    }
    // One stands on the hill before the gate. It looks west at first, and sweeps round to where the player
    // starts after some ten seconds.
    constexpr Place kHill = {25500, 17500}, kStart = {29300, 18680};
    f.unit({18, "XCQ", {kHill}, 0, false, {}, heading(kStart, kHill)});
    f.keep_clear({kHill}, 700);
    f.keep_clear({kHill, kStart}, 250);
    // The scouts' round leads over the place where the player comes in, so the guns fire at whoever stays
    // there.
    f.patrol(20, 4, {"XAD"}, circle({21500, 16000}, 7000, 8), 12, {1700});
    // Two small aircraft come home when the alarm is old, one after the other, and look over the yard and the
    // road.
    for (int i = 0; i < 2; i++) {
        Places way = {{2000, 9000},   {16500, 13000}, {20500, 16500}, {25500, 17600},
                      {29300, 18680}, {25500, 17600}, {20500, 12000}};
        for (Place &p : way)
            p = towards(p, 0, i * 700);
        f.unit({24 + i, "XAF", way, 12. - 4 * i, true, {1150}});
    }
    // The first tanks stand at the gate. The next come back from the road when the alarm is old, and go up
    // and down by the place where the player came in.
    f.group({30, "XBC", {{22500, 19200}, {24000, 19000}}, 2}, 2, 400, 40);
    f.group({33, "XBC", {{38000, 19500}, {30000, 18740}, {27800, 18650}}, 4, true}, 2, 400, 43);
    // The last have a long way. They reach the halls when the garrison has fallen.
    f.group({60, "XBC", {{38000, 20800}, {29000, 20300}, {24500, 18600}, {21500, 17000}, {18700, 12600}}, 3},
            1, 400, 70);
    f.group({63, "XBC", {{1800, 8400}, {9894, 9817}, {15027, 12741}, {19500, 14900}}, 2.7}, 1, 400, 73);
    f.patrol(50, 10, {"XCE", "XCG", "XCE", "XCF"},
             {{15500, 10300}, {21500, 10300}, {21500, 17000}, {15500, 17000}}, 2.5);
}

// A hall of the works, under its owner's colours.
static Kind assembly_hall() {
    Body body = works_hall(kStyle, 64, 46, 6 * kStorey).states[0];
    body.trim(block({-32.8, 17.5, -23.8}, {32.8, 20.5, 23.8}, kVorxDark));
    body.trim(block({-33, 20.5, -24}, {33, 22, 24}, kVorxLight));
    return building(body, 1000).known_as("SAP", 14, kOfVorx);
}

Bytes make(const std::string &name) {
    Field f(kStage05, kSnow);
    Dice &d = f.dice;
    f.skies = {{{0x5B6FA0}, {0xE0C2A2}, {0xF2D8BE}, 10, Sky::kPeaks, 8, {0xB4A098}, 1}};
    const Area a = f.land.houses[0];
    const Region yard = within(a);
    f.shape([&](Place p) {
        return ease(900, 4200, yard(p)) * (380 + .4 * f.rises(p) + 80 * swell(p, 2000) + 200 * f.rim(p));
    });
    f.carve([](Place, double height) { return height + kFloor; });
    f.paint(kYard, yard);
    for (const Places &road : f.land.roads)
        f.road(kSlush, smooth(road), 260);
    f.paint(kDock, around(kDockAt, 850));
    f.keep_clear({kDockAt}, 1700);
    f.keep_clear({kDockAt, {18890, 16330}}, 900); // where the player stands when it rises
    field_units(f);

    const int halls = f.kind(assembly_hall()), stacks = f.kind(stack(kStyle).known_as("SAF", 18, kOfVorx));
    for (const Place at : Places{f.goals("works")[0], {16500, 14900}, {16700, 11400}, {20000, 12200}})
        f.put(halls, at);
    for (const Place at : Places{{17500, 15500}, {20900, 15000}, {15900, 11200}, {18400, 11800}})
        f.put(stacks, at);
    f.row({f.kind(wall(kStyle, 40, 3 * kStorey))},
          closed({{a.west, a.south - 500},
                  {a.east + 200, a.south - 500},
                  {a.east + 200, a.north},
                  {a.west, a.north}}),
          0, 0);
    f.row({f.kind(crane())}, closed(circle(kDockAt, 1150, 10)), 0, 900);
    const Field::Kinds lines = {f.kind(pipes(36))};
    for (const double z : {11900, 12700, 15400})
        f.row(lines, {{15800, z}, {21200, z}}, 0, 0);
    f.scatter(
        Field::Kinds{f.kind(fuel_tank(kStyle, 12, 18)), f.kind(shed(kStyle, 24, 38)), f.kind(silo(kStyle))} +
            f.kinds(3, [&] { return crates(kStyle, d); }),
        620, [&](Place p) { return yard(p) + 200; }, Field::kSquare);
    f.row({f.kind(pylon())}, {{22800, 14000}, {38000, 9500}}, 0, 1500);

    const Region outside = [&](Place p) { return 900 - yard(p); };
    const auto boulders = f.kinds(6, [&] { return boulder(kStyle, d, d(12, 22), d(12, 20)); });
    f.scatter(boulders, 1500, outside);
    f.cover(boulders);
    f.scatter(f.kinds(5, [&] { return fir(kStyle, d).scaled(.65); }), 400,
              [&](Place p) { return std::max(outside(p) + 900, .35 - swell(p, 1900)); });
    return f.file(name);
}
