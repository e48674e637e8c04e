// Under the mountain, in a brown dark without sky or roof: one floor between walls of rock. From the gate's
// tunnel one comes into a hall with pillars, houses and a pond; the corridor, with its ribs and lamps, leads
// to the machine hall. Four bulkheads bar it, and have to be broken.
#include "disc/field/field.h"

using namespace kit;

constexpr Style kStyle = {
    {{0xB0A09A}, {0xDCCCC2}}, {{0x746A70}, {0xA89CA4}}, {{0x56644A}, {0x7C885E}}, {{0x7C665C}, {0xB89E8E}}};
// The floor is pale, so that machines stand out from it before walls of warm dark rock.
constexpr Surface kFloor = {{0x9C9696}, {0xBCB4B2}, Surface::kSand, 1, kGroundSlabs},
                  kPlates = {{0x9494A0}, {0xB4B4C2}, Surface::kFirm},
                  kRoad = {{0x78727A}, {0x8C868E}, Surface::kPaved},
                  kRock = {{0x765C54}, {0xC0A08C}, Surface::kFirm, 1, kGroundTufts},
                  kSilt = {{0x565248}, {0x625E52}, Surface::kBed};
constexpr double kLevel = -1400, kTop = 1600;
constexpr Area kTunnel = {10460, 1300, 13230, 13030}, kHall = {4000, 13030, 33000, 30000},
               kCorridor = {41760, 40700, 42740, 57200};
constexpr Place kPond = {22500, 17500};
constexpr double kCorridorMiddle = (kCorridor.west + kCorridor.east) / 2, kRibsApart = 800;
constexpr double kBulkheads[] = {47600, 50000, 52400, 54800}; // each behind a rib, with a guard between two

static void field_units(Field &f) {
    f.kind(person().known_as("XDA", 0));
    f.kind(quir_tank().known_as("XBD", 126));
    f.kind(car({0xA8A090}).known_as("XCB"));
    f.kind(car({0x8C9AA6}).known_as("XCZ"));
    f.kind(lorry({0x6A7462}).known_as("XCK"));
    for (int i = 0; i < 10; i++) // they hold the tunnel's inner end
        f.unit({10 + i,
                "XBD",
                {{10850. + i % 5 * 500, 14300. + i / 5 * 400}, {10850. + i % 5 * 500, 13100. + i / 5 * 400}},
                1.5});
    // VORX's tanks roll against them from both ends of the hall.
    f.kind(tank_base().known_as("XBC", 64));
    f.kind(tank_top().known_as("XAE", 66));
    f.group({80, "XBC", {{19500, 20140}, {13500, 19600}, {12200, 15800}}, 2}, 3, 300, 85);
    f.group({110, "XBC", {{6500, 27500}, {9500, 21000}, {11400, 15800}}, 2}, 3, 300, 115);
    f.kind(coast_gun().known_as("XCN", 68));
    for (const int i : {0, 1})
        f.unit(
            {20 + i, "XCN", {{kCorridorMiddle + (i ? 380 : -380), kBulkheads[0] - 300}}, 0, false, {}, 180});
    f.patrol(50, 10, {"XCK", "XCB", "XCZ"}, {{11720, 7000}, {11960, 7000}, {11960, 19000}, {11720, 19000}},
             3.5);
    f.patrol(60, 20, {"XCB", "XCZ", "XCB", "XCK"},
             {{5880, 20020}, {30620, 20020}, {30620, 26570}, {5880, 26570}}, 3.5);
    f.patrol(90, 20, {"XDA"}, {{12300, 19500}, {15500, 19500}, {15500, 19800}, {12300, 19800}}, .7);
}

Bytes make(const std::string &name) {
    Field f(kStage09, kFloor);
    Dice &d = f.dice;
    const Region plan = within(f.land.field), tunnel = within(kTunnel), corridor = within(kCorridor),
                 pond = around(kPond, 1700);
    // Side caves open where routes come out of the rock.
    const Region open = [&](Place p) {
        return std::min({plan(p), tunnel(p), corridor(p),
                         plan(p) > 400 && corridor(p) > 2000 ? f.off_route(p) - 500 : 1e9});
    };
    f.shape([&](Place p) {
        if (open(p) < 600)
            return pond(p) < 0 ? kLevel - 80 : kLevel;
        return open(p) > 1500 ? kTop : 200 * std::round(2 + 3 * swell(p, 700));
    });
    f.cut_away([&](Place p) { return 1900 - open(p); });
    f.cliffs(kRock, 20);
    f.paint(kRock, [&](Place p) { return 1000 - open(p); });
    const Region machine_hall = [&](Place p) { return std::max(open(p), 33300 - p.x); };
    f.paint(kPlates, [](Place p) { return 33300 - p.x; });
    for (const Places &road : f.land.roads)
        f.road(kRoad, road, 320);
    f.flood(kLevel - 20, {0x6484A0}, kSilt, [&](Place p) { return pond(p) - 900; });
    field_units(f);

    f.masts(kFloor, [&](Place p) { return std::max(within(kHall)(p) + 300, 1500 - pond(p)); });
    f.masts(kPlates, [&](Place p) { return machine_hall(p) + 300; });

    const int gate = f.kind(rib(kStyle, 296, 150)), ribs = f.kind(rib(kStyle, 112, 70));
    for (double z = 3200; z < kTunnel.north; z += 1550)
        f.put(gate, {11840, z}, 0, kLevel);
    for (double z = 42000; z < 56400; z += kRibsApart)
        f.put(ribs, {kCorridorMiddle, z}, 0, kLevel);
    const int bulkheads = f.kind(bulkhead(150, 66).known_as(kBarrier, 60, kOfVorx));
    for (const double z : kBulkheads)
        f.put(bulkheads, {kCorridorMiddle, z + 60}, 0, kLevel);
    const Field::Kinds depots = {f.kind(fuel_tank(kStyle, 11, 20)), f.kind(shed(kStyle, 24, 30))};
    for (const double x : {kTunnel.west + 330, kTunnel.east - 330})
        f.row(depots, {{x, 4200}, {x, kTunnel.north}}, 0, 1100);
    const Region hall = within(kHall);
    f.scatter(
        {f.kind(pillar(kStyle, 300))}, 3100, [&](Place p) { return std::max(open(p) + 700, 13500 - p.z); },
        Field::kSquare);

    const auto houses =
        f.kinds(10, [&] { return tower_block(kStyle, d, d(20, 34), d(18, 26), 2 + d.below(5)).lit(); });
    const Field::Kinds lamps = {f.kind(lamp_post(22, 1.6))};
    for (const Places &road : f.land.roads)
        f.row(lamps, road, 260, 900,
              [&](Place p) { return std::min(hall(p), std::max(machine_hall(p), p.z - kCorridor.south)); });
    for (const Places &road : f.land.roads)
        for (const double side : {-1, 1})
            f.row(houses, road, side * 340, 200, any(f.land.houses));
    f.scatter(houses, 640, any(f.land.houses), Field::kSquare);
    f.scatter(f.kinds(4, [&] { return broadleaf(kStyle, d); }), 380, [&](Place p) { return pond(p) - 1500; });
    const auto needles = f.kinds(4, [&] { return needle_rock(kStyle, d, d(12, 20), d(25, 60)); });
    f.scatter(needles, 1900, hall);

    const Region among_machines = [&](Place p) {
        return std::max(machine_hall(p) + 300, p.z - kCorridor.south + 600);
    };
    const Field::Kinds lines = {f.kind(pipes(40))};
    for (const double z : {21500, 24500, 29000, 31500, 35600, 37800})
        f.row(lines, {{33500, z}, {60000, z}}, 0, 0, among_machines);
    f.scatter(
        {f.kind(turbine(kStyle)), f.kind(turbine(kStyle).scaled(1.6)), f.kind(fuel_tank(kStyle, 18, 52))},
        1150, among_machines, Field::kSquare);
    f.scatter(
        f.kinds(3, [&] { return crates(kStyle, d); }), 1500,
        [&](Place p) { return std::min(among_machines(p), open(p) + 300); }, Field::kSquare);
    f.cover(needles);
    return f.file(name);
}
