// The fields' corners are those of the stages' areas, and machines start and walk as in their missions.
// Hills, water, houses, roads and goals are what disc/field builds; the front and all ways that are written
// here are drawn for the maps alone. Signs marked "field units" stand for groups that the field's recipe
// places.
#include "disc/stages/stages.h"
#include "disc/make/recipe.h"
#include "prg/gm/gmstage.h"

using enum Force::Role;

// A box of one of a field's areas.
static const ISH_AREA &box(const STAGE &stage, size_t area = 0, size_t number = 0) {
    return stage.field.ish_area_work_tbl[area][number];
}
static const ISH_AREA &kPlain = box(kStage02), &kRoad = box(kStage02, 0, 1);
static const ISH_AREA &kTown = box(kStage08), &kLock = box(kStage08, 0, 1);
static const ISH_AREA &kGate = box(kStage09, 1), &kHall = box(kStage09, 1, 1), &kCorridor = box(kStage09, 2),
                      &kMachineHall = box(kStage09, 3), &kSideHall = box(kStage09, 3, 1);

// The corners of an edge that goes along these lines, an x and a z in turn, and back to the first.
static Places edge(const std::vector<double> &lines) {
    Places corners;
    for (size_t i = 0; i < lines.size(); i += 2) {
        corners.push_back({lines[i], lines[i + 1]});
        corners.push_back({lines[(i + 2) % lines.size()], lines[i + 1]});
    }
    return corners;
}
// Of a field that is one box.
static Places corners(const STAGE &stage) {
    const ISH_AREA &all = box(stage);
    return edge({all.x_min, all.z_min, all.x_max, all.z_max});
}

// The first points of a machine's route. Of those of one type, `number` counts the ones before it in the
// script. The player has no type.
static Places way(const STAGE &stage, int points, int type = kNoMachine, int number = 0) {
    Places places;
    for (const ENTRY *entry : stage.missions[0].entries())
        if (entry->type == type && number-- == 0)
            for (const POINT &point : entry->root[0].points().first(size_t(points)))
                places.push_back({point.x, point.z});
    if (places.empty())
        refuse("stage %d has no such machine of type %d", stage.number, type);
    return places;
}
static Place start(const STAGE &stage, int type = kNoMachine, int number = 0) {
    return way(stage, 1, type, number).front();
}

const Stage kStages[] = {
    {
        .name = "The town",
        .aim = "Two machines are walking into the town. Stop them.",
        .orders = "Cut down both jammers before the last machine falls. You have 20 minutes.",
        .land = {.field = corners(kStage01),
                 .rises = {{{-1000, 17000}, 7000, 1.2},
                           {{28000, 22000}, 7000, 1.1},
                           {{26000, 6000}, 6000, .7},
                           {{14000, 16000}, 8000, -.4}},
                 .houses = {{10500, 10500, 17500, 24500}, {17500, 13500, 19500, 19500}},
                 .roads = {{{0, 19000}, {6500, 19900}, {21500, 19900}, {26240, 21500}},
                           {{12400, 23490}, {12400, 13000}, {18400, 13000}, {18400, 19900}},
                           {{14785, 8001}, {15300, 4000}, {14500, 0}},
                           {{15122, 23489}, {15700, 28000}, {14800, 36480}}}},
        .front = {{24000, 6500},
                  {18000, 9000},
                  {13000, 9700},
                  {9500, 13500},
                  {9200, 19500},
                  {10800, 24000},
                  {10000, 31000},
                  {7000, 39000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage01)}},
                   {kEnemy, "YW2", "YW2", way(kStage01, 4, kWzYW2A1, 2)},
                   {kEnemy, "YW2", "YW2", way(kStage01, 3, kWzYW2A1, 1)},
                   {kGoal, "jammers", nullptr, {{19200, 18640}}},
                   {kGoal, "jammers", nullptr, {{9000, 22900}}}},
        .shown = {6800, 5500, 20800, 27500},
        .north = Stage::kToTheRight,
    },
    {
        .name = "Desert road",
        .aim = "Bring the carrier through the desert.",
        .orders = "Bring the carrier north to A. Keep fighters, tanks and machines away from it.",
        .land = {.field = edge({kRoad.x_min, kRoad.z_min, kRoad.x_max, kPlain.z_min, kPlain.x_max,
                                kPlain.z_max, kPlain.x_min, kPlain.z_min}),
                 .rises = {{{0, 14000}, 8000, 1.1},
                           {{1000, 30000}, 7000, 1.2},
                           {{28000, 12000}, 7000, .9},
                           {{28000, 28000}, 8000, 1.2},
                           {{15000, 47000}, 11000, -.45}},
                 .roads = {{{16000, 0}, {16000, 60800}}}},
        .front = {{-2000, 25000}, {7000, 21500}, {15000, 23000}, {23000, 19500}, {32000, 22000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage02)}},
                   {kWingman, "Zud", "JOW", {start(kStage02, kWzJOWB1)}},
                   {kWingman, "Wox", "BUQ", {start(kStage02, kWzBUQB1)}},
                   {kCarrier, "carrier", nullptr, {{16000, 7000}, {16000, 30000}, {16000, 54900}}},
                   {kEnemy, "YW2", "YW2", way(kStage02, 3, kWzYW2B1)},
                   {kEnemy, "fighters", nullptr, {{19000, 27000}, {17500, 20000}}}, // field units
                   {kEnemy, "tanks", nullptr, {{11000, 32000}}},                    // field units
                   {kEnemy, "YUB", "YUB", {start(kStage02, kWzYUBA1)}},
                   {kGoal, "pass", nullptr, {{16000, 54900}}, 'A'}}, // anywhere as far north
        .shown = {5000, 1000, 25000, 58500},
        .north = Stage::kToTheRight,
    },
    {
        .name = "Base at night",
        .aim = "Machines and bombers come for the carrier's hangar. Guard it.",
        .orders = "Guard hangar A. Stop the bombers, and drive off their commander.",
        .land = {.field = corners(kStage03),
                 .rises = {{{5000, 4000}, 12000, .6},
                           {{34000, 46000}, 14000, .7},
                           {{20000, 22000}, 14000, -.3}},
                 .houses = {{12500, 12000, 27500, 16000},
                            {9000, 17000, 16500, 30000},
                            {23000, 17000, 29500, 30000},
                            {12500, 31000, 27500, 36000}},
                 .roads = {{{19521, 20000}, {19521, 39000}}}},
        .front = {{2000, 37000}, {11000, 33500}, {20000, 35000}, {29000, 32500}, {38000, 35500}},
        .forces =
            {{kPlayer, "you", "TAV", {start(kStage03)}},
             {kWingman, "Zud", "JOW", {start(kStage03, kWzJOWB1)}},
             {kWingman, "Wox", "BUQ", {start(kStage03, kWzBUQB1)}},
             {kEnemy, "YW2", "YW2", {start(kStage03, kWzYW2B1), {17100, 28000}}},
             {kEnemy, "YW2", "YW2", {start(kStage03, kWzYW2B1, 1), {24000, 27000}}},
             {kEnemy, "YUB", "YUB", way(kStage03, 2, kWzYUBA2)},
             {kEnemy, "bombers", nullptr, {{21200, 7500}, {19521, 12000}, {19521, 14307}}}, // field units
             {kCharge, "hangar", nullptr, {{19521, 19191}}, 'A'}},
        .shown = {8000, 5000, 31000, 43500},
        .north = Stage::kToTheRight,
    },
    {
        .name = "The landing",
        .aim = "Cover the boats, silence the guns, and destroy the fort.",
        .orders = "Cover the boats. Silence the five guns on the shore, then destroy fort A.",
        .land = {.field = corners(kStage04),
                 .rises = {{{14500, 28000}, 6500, 1.1},
                           {{31000, 29000}, 7000, 1.2},
                           {{23000, 43000}, 8000, .9},
                           {{23000, 15000}, 10000, -.5}},
                 .waters = {{{{-12000, 9000}, {4000, 7500}, {22000, 5000}, {40000, 7000}, {58000, 6000}},
                             24000}},
                 .houses = {{20000, 38000, 27000, 43000}},
                 .roads = {{{22500, 19000}, {22000, 24000}, {23000, 30000}, {22300, 35000}, {23500, 39900}}}},
        .front = {{3000, 23500}, {13000, 21000}, {23000, 20000}, {33000, 22000}, {43000, 21000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage04), {22000, 24000}, {23500, 40500}}},
                   {kWingman, "Zud", "JOW", {start(kStage04, kWzJOWB1)}},
                   {kWingman, "Wox", "BUQ", {start(kStage04, kWzBUQB1)}},
                   {kWingman, "boats", nullptr, {{22500, 10500}}},
                   {kEnemy, "YW2", "YW2", {start(kStage04, kWzYW2B1)}},
                   {kEnemy, "YW2", "YW2", {start(kStage04, kWzYW2B1, 1)}},
                   {kGoal, "guns", nullptr, {{18500, 22000}}},
                   {kGoal, "guns", nullptr, {{26500, 22200}}},
                   {kGoal, "guns", nullptr, {{27000, 28000}}},
                   {kGoal, "guns", nullptr, {{18000, 28500}}},
                   {kGoal, "guns", nullptr, {{20000, 33500}}},
                   {kEnemy, "VEQ", "VEQ", {start(kStage04, kWzVEQB1)}},
                   {kGoal, "fort", nullptr, {{23500, 40500}}, 'A'}},
        .shown = {10000, 8000, 36000, 45500},
        .north = Stage::kToTheRight,
    },
    {
        .name = "The works",
        .aim = "Break in alone, and leave nothing of the works standing.",
        .orders = "You go alone. Destroy the works at A, the guns around them, and every guard.",
        .land = {.field = corners(kStage05),
                 .rises = {{{19500, 14500}, 6500, -.5},
                           {{8000, 24000}, 7000, 1},
                           {{31000, 7000}, 6000, .9},
                           {{33000, 24000}, 7000, .6}},
                 .houses = {{15000, 9800, 22000, 17500}},
                 .roads = {{{38400, 19500}, {29300, 18680}, {24500, 18600}, {21500, 17000}},
                           {{0, 8000}, {9894, 9817}, {15027, 12741}}}},
        .front = {{25000, 2000}, {27000, 9000}, {26000, 15000}, {26800, 21000}, {24500, 29000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage05), {24500, 18600}, {19959, 15680}}},
                   {kEnemy, "YW2", "YW2", {start(kStage05, kWzYW2D1)}},
                   {kEnemy, "YW2", "YW2", {start(kStage05, kWzYW2D1, 1)}},
                   {kEnemy, "YW2", "YW2", {start(kStage05, kWzYW2D2)}},
                   {kGoal, "guns", nullptr, {{23800, 11500}}}, // field units, all three
                   {kGoal, "guns", nullptr, {{19500, 20800}}},
                   {kGoal, "guns", nullptr, {{12500, 13000}}},
                   {kGoal, "works", nullptr, {{19959, 15680}}, 'A'}},
        .shown = {8000, 7500, 31500, 24000},
        .north = Stage::kUp,
    },
    {
        .name = "The landship",
        .aim = "Beat their landship and their ace. The carrier has to live.",
        .orders = "Beat landship A and the ace at B, in either order. The carrier has to survive.",
        .land = {.field = corners(kStage06),
                 .rises = {{{8000, 30000}, 7000, .9},
                           {{30000, 34000}, 9000, 1.1},
                           {{30000, 7000}, 7000, .6},
                           {{17000, 17000}, 9000, -.45}}},
        .front = {{38000, 27000},
                  {29000, 24500},
                  {23500, 21500},
                  {21500, 14500},
                  {15500, 12000},
                  {11200, 15000},
                  {10500, 22000},
                  {7000, 27000},
                  {0, 29000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage06), {16200, 33800}}},
                   {kWingman, "Zud", "JOW", {start(kStage06, kWzJOWC1)}},
                   {kWingman, "Wox", "BUQ", {start(kStage06, kWzBUQC1)}},
                   {kCarrier, "carrier", nullptr, {{16500, 16500}}},
                   {kEnemy, "YW2", "YW2", {start(kStage06, kWzYW2C3)}},
                   {kGoal, "landship", nullptr, {{18250, 33600}, {16800, 20500}}, 'A'},
                   {kGoal, "VEQ", "VEQ", {start(kStage06, kWzVEQB1)}, 'B'}},
        .shown = {5500, 6000, 31000, 41500},
        .north = Stage::kToTheRight,
    },
    {
        .name = "The forest",
        .aim = "Three heavy machines hunt the carrier. Destroy them all.",
        .orders = "The carrier lies at A. Keep it whole, and destroy all who come through the forest.",
        .land = {.field = corners(kStage07),
                 .rises = {{{24000, 13000}, 8000, .9},
                           {{33000, 32000}, 10000, 1.1},
                           {{10000, 24000}, 9000, -.4}},
                 .woods = {{4000, 21500, 16500, 42000},
                           {22000, 22000, 40000, 42000},
                           {4000, 9500, 18500, 19500},
                           {28500, 3000, 40000, 19000}}},
        .front = {{19000, 0},
                  {14500, 7000},
                  {12500, 15000},
                  {14500, 25000},
                  {21000, 30500},
                  {29000, 35000},
                  {33000, 45000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage07)}},
                   {kWingman, "Zud", "JOW", {start(kStage07, kWzJOWB1)}},
                   {kWingman, "Wox", "BUQ", {start(kStage07, kWzBUQB1)}},
                   {kEnemy, "KUX", "KUX", way(kStage07, 3, kWzKUXA1)},
                   {kEnemy, "KUX", "KUX", way(kStage07, 3, kWzKUXA1, 1)},
                   {kEnemy, "KUX", "KUX", way(kStage07, 3, kWzKUXA1, 2)},
                   {kCharge, "carrier", nullptr, {{22966, 14297}}, 'A'}},
        .shown = {8500, 4500, 30500, 38000},
        .north = Stage::kToTheRight,
    },
    {
        .name = "River lock",
        .aim = "They come up the river. Hold the lock.",
        .orders = "The carrier lies in lock A. Stop all that climbs out of the river and heads for it.",
        .land =
            {.field = edge({kTown.x_min, kTown.z_min, kTown.x_max, kLock.z_min, kLock.x_max, kTown.z_max}),
             .rises = {{{5000, 27000}, 9000, 1.1}, {{25000, 34000}, 8000, .8}, {{24000, 8000}, 12000, -.45}},
             .waters = {{{{6000, -4000},
                          {10500, 4000},
                          {15000, 9500},
                          {23000, 10500},
                          {30500, 15000},
                          {33920, 23680},
                          {35000, 36000}},
                         3000}},
             .houses = {{11000, 11500, 25500, 27500}, {25500, 15500, 32400, 27500}},
             .roads = {{{11000, 23700}, {33200, 23700}},
                       {{12500, 14500}, {22000, 14500}, {22000, 26500}, {12500, 26500}, {12500, 14500}}}},
        .front =
            {{48000, 7000}, {34000, 9000}, {26000, 10000}, {19000, 13800}, {10000, 13500}, {-6000, 9500}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage08)}},
                   {kWingman, "Wox", "JOW", {start(kStage08, kWzJOWB1)}},
                   {kEnemy, "FIK", "FIK", way(kStage08, 4, kWzFIKA1)},
                   {kEnemy, "FIK", "FIK", way(kStage08, 5, kWzFIKA1, 1)},
                   {kEnemy, "FIK", "FIK", {start(kStage08, kWzFIKA1, 2), {13000, 7500}}},
                   {kCharge, "lock", nullptr, {{33920, 23680}}, 'A'}},
        .shown = {6000, 1000, 37000, 28500},
        .north = Stage::kUp,
    },
    {
        .name = "The mountain",
        .aim = "Hold the gate behind us, then fight your way down.",
        .orders = "Hold the gate at A. Then clear the great hall at B, and search the corridor at C.",
        .land = {.field =
                     edge({kGate.x_min,        kGate.z_min,        kGate.x_max,        kHall.z_min,
                           kHall.x_max,        kMachineHall.z_min, kSideHall.x_min,    kSideHall.z_min,
                           kSideHall.x_max,    kSideHall.z_max,    kMachineHall.x_max, kMachineHall.z_max,
                           kCorridor.x_max,    kCorridor.z_max,    kCorridor.x_min,    kMachineHall.z_max,
                           kMachineHall.x_min, kHall.z_max,        kHall.x_min,        kHall.z_min}),
                 .underground = true,
                 .rises = {{{24000, 24000}, 20000, 1.2},
                           {{-2000, 14000}, 9000, .5},
                           {{16000, -2000}, 12000, -.6}},
                 .houses = {{4800, 14000, 10500, 19000},
                            {14000, 14000, 31500, 20000},
                            {5500, 24000, 15000, 29000}},
                 .roads = {{{11840, 1300}, {11840, 20140}},
                           {{6000, 20140}, {30500, 20140}, {30500, 26450}, {6000, 26450}, {6000, 20140}},
                           {{30500, 26450}, {42240, 26450}, {42240, 57000}}}},
        .front = {{48000, 6000}, {34000, 3000}, {21000, 5500}, {12000, 3700}, {4000, 5500}, {-12000, 3000}},
        .forces = {{kPlayer, "you", "TAV", {start(kStage09), {11857, 20136}, {18655, 23190}}},
                   {kWingman, "Zud", "JOW", {start(kStage09, kWzJOWB1)}},
                   {kWingman, "Wox", "JOW", {start(kStage09, kWzJOWB1, 1)}},
                   {kWingman, "ZN", "ZN", {start(kStage09, kWzZN_A1)}},
                   {kEnemy, "YW2", "YW2", {{15800, 0}}},
                   {kEnemy, "QOV", "QOV", {{8500, 0}}},
                   {kGoal, "gate", nullptr, {{11845, 4200}}, 'A'},
                   {kGoal, "hall", nullptr, {{18655, 23190}}, 'B'},
                   {kGoal, "corridor", nullptr, {{42240, 44000}}, 'C'}},
        .shown = {1500, -9000, 52000, 58000},
        .north = Stage::kToTheRight,
        .between_signs = 3,
    },
    {
        .name = "Three masts",
        .land = {.field = corners(kStage10),
                 .rises = {{{-5000, 30000}, 12000, 1.3},
                           {{39000, 30000}, 10000, 1.2},
                           {{1000, 10000}, 9000, .8},
                           {{16000, 50000}, 9000, .6},
                           {{20000, 20000}, 10000, -.4}},
                 .waters = {{{{26500, -3000},
                              {26300, 3000},
                              {25800, 13900},
                              {22300, 19300},
                              {16300, 21800},
                              {16000, 25600},
                              {20700, 30000}},
                             1300},
                            {{{16000, 25600}, {13000, 27800}, {11300, 30500}}, 1100}},
                 .houses = {{19000, 11000, 21000, 13000},
                            {9500, 17000, 11000, 19500},
                            {24500, 25500, 26500, 27500},
                            {15500, 40000, 18000, 41500}},
                 .woods = {{3000, 20000, 9500, 32000},
                           {9000, 5000, 16500, 12000},
                           {26500, 21000, 32000, 36000},
                           {4000, 39000, 12500, 47000},
                           {19500, 39500, 30000, 47000},
                           {18000, 23500, 22500, 27000}},
                 .roads = {{{11000, 33600}, {22000, 33600}, {22000, 37600}, {11000, 37600}},
                           {{11000, 33600}, {11000, 37600}, {15000, 41000}, {15500, 50560}}}},
        .forces = {{kGoal, "masts", nullptr, {{13120, 35520}}, 'A'},
                   {kGoal, "masts", nullptr, {{16960, 35520}}, 'B'},
                   {kGoal, "masts", nullptr, {{19840, 35520}}, 'C'},
                   {kGoal, "guns", nullptr, {{23700, 22600}}},  // on the way up
                   {kGoal, "guns", nullptr, {{19300, 39800}}}}, // behind the terrace
    },
    {
        .name = "The pass",
        .land = {.field = corners(kStage11),
                 .rises = {{{9000, 32000}, 7500, 1.1},
                           {{19000, 33000}, 7500, 1.1},
                           {{29000, 32000}, 7500, 1.1},
                           {{10000, 0}, 7500, 1.1},
                           {{20000, -1000}, 7500, 1.1},
                           {{30000, 0}, 7500, 1.1}},
                 .houses = {{3000, 7600, 35500, 24400}},
                 .roads = {{{0, 12470}, {38400, 12470}},
                           {{0, 20140}, {38400, 20140}},
                           {{3000, 15680}, {35500, 15680}},
                           {{9940, 7600}, {9940, 24400}},
                           {{13770, 7600}, {13770, 24400}},
                           {{17610, 7600}, {17610, 24400}},
                           {{20160, 7600}, {20160, 24400}},
                           {{24000, 7600}, {24000, 24400}},
                           {{27940, 7600}, {27940, 24400}}}},
    },
    {
        .name = "The carrier",
        .land = {.field = corners(kStage12),
                 .rises = {{{6000, 24000}, 7000, 1.1},
                           {{27000, 9000}, 6000, .9},
                           {{3000, 8000}, 5000, .6},
                           {{16000, 15000}, 7000, -.35}},
                 .houses = {{23000, 23000, 27000, 27000}},
                 .roads = {{{25000, 25000}, {22000, 19500}, {17000, 14500}, {13500, 9000}, {13000, 0}}}},
    },
};
