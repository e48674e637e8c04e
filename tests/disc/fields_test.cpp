// From a recipe to a field that the game takes; what the builder refuses; and what the twelve have to hold.
#include "disc/field/files.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/field/field.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "tests/frame.h"
#include <fstream>
#include <gtest/gtest.h>
#include <map>

namespace {

using namespace kit;

constexpr Surface kGrass = {{0x006000}, {0x009000}, Surface::kSoil},
                  kRoad = {{0x600000}, {0x900000}, Surface::kPaved};
constexpr Style kStyle = {};
constexpr Place kOnRoute = {13840, 15000}, kAside = {8000, 8000}; // of stage 1

void enter(const STAGE &stage, const Bytes &file) {
    pxMemInit(kHeap, kHeapSize);
    CmnInitProcMan();
    GmStage = &stage;
    giInitField(stage.field, "the field", file);
}

// Level ground, and the templates that a stage asks for.
Field bare(const STAGE &stage = kStage01) {
    Field f(stage, kGrass);
    f.shape([](Place) { return 0; });
    for (const ISH_MAPUNIT &unit : stage.field_units.mapunit_list)
        f.kind(fighter().known_as(unit.tag));
    return f;
}

int box_of(Field &f, double wide, double high) {
    return f.kind(
        building(Body().add(block({-wide / 2, 0, -wide / 2}, {wide / 2, high, wide / 2}, kSteel)), 10));
}

TEST(Fields, WhatIsDrawnIsWhatTheGameStandsOnAndTheRecipeMeant) {
    Field f = bare();
    f.shape([](Place p) { return 300 * swell(p, 2500); });
    const Places way = {{1000, 1000}, {9000, 20000}, {25000, 23000}};
    f.road(kRoad, way);
    FieldWriter tables;
    const Px3Model model = write_ground(f, tables);
    write_objects(f, tables);
    const Bytes file = tables.file();
    enter(kStage01, file);
    EXPECT_LT(tables.tiles.size(), tables.plates.size() / 3);

    const Region road = along(way, Field::kNarrowest);
    double paved = 0;
    for (int number = 0; const FIELD_PLATE &plate : tables.plates) {
        const auto [row, column] = std::div(number++, kStage01.field.plates_x);
        for (const Px3Triangle &t : model.objects[size_t(plate.ofs)].opaque) {
            const auto vec = [&](int i) { return Vec{t.corner[i].x, t.corner[i].y, t.corner[i].z}; };
            Vec v = (vec(0) + vec(1) + vec(2)) * (1. / 3);
            for (uint32_t turn = 0; turn < (plate.flg & kPlateTurns); turn++)
                v = {-v.z, v.y, v.x};
            const Place p = {(column + .5) * kPlateSize + v.x, (row + .5) * kPlateSize + v.z};
            if (std::max(std::abs(v.x), std::abs(v.z)) >= kPlateSize / 2)
                continue; // where neighbours overlap
            ASSERT_NEAR(giGetYGround(float(p.x), float(p.z)), v.y + plate.ypos, 1.5) << p.x << ", " << p.z;
            ASSERT_NEAR(-f.height(p), v.y + plate.ypos, 5) << p.x << ", " << p.z;
            const bool red = t.corner[0].rgba[0];
            ASSERT_LT(red ? road(p) : -road(p), 40) << p.x << ", " << p.z;
            paved -= red * cross(vec(1) - vec(0), vec(2) - vec(0)).y / 2;
        }
    }
    const double length = distance(way[0], way[1]) + distance(way[1], way[2]);
    EXPECT_NEAR(paved / Field::kNarrowest, length, .06 * length); // Plates overlap a little.
}

// A long house stands askew by a route: the builder's idea of its corners has to be the game's.
TEST(Fields, SceneryLeavesTheRoutesToTheMachines) {
    Field f = bare();
    f.squares(everywhere);
    Body off_centre = Body().add(block({5, 0, 10}, {60, 20, 22}, kSteel));
    f.scatter({f.kind(building(off_centre, 10))}, 330, within(Area{7000, 7000, 18000, 26000}));
    EXPECT_GT(f.objects.size(), 300u);
    f.cover({box_of(f, 14, 14)});
    const Bytes file = f.file("STG01_0.UNT");
    enter(kStage01, file);
    int blocked_aside = 0;
    for (const Places &route : f.routes)
        for (size_t i = 1; i < route.size(); i++)
            for (const double aside : {-600, -140, 0, 140}) {
                const auto at = [&](Place p) {
                    p = towards(p, heading(route[i - 1], route[i]) + 90, aside);
                    return VECTOR{float(p.x), -90, float(p.z), 1};
                };
                const bool free = giIsLineFree(at(route[i - 1]), at(route[i]));
                EXPECT_TRUE(free || aside == -600) << route[i].x << ", " << route[i].z;
                blocked_aside += !free;
            }
    EXPECT_GT(blocked_aside, 5);
}

TEST(Fields, GroundUnderALampIsDarkOnceItsMastIsDown) {
    Field f = bare();
    f.masts(kGrass, within(Area{7000, 7000, 18000, 26000}));
    FieldWriter tables;
    write_objects(f, tables);
    const Px3Model model = write_ground(f, tables);
    const auto lit = [&](int tile) {
        return std::ranges::any_of(model.objects[size_t(tile)].opaque,
                                   [](const Px3Triangle &t) { return t.image == 1 + kGroundLamplit; });
    };
    size_t masts = 0;
    for (int number = 0; const FIELD_PLATE &plate : tables.plates) {
        const auto [row, column] = std::div(number++, kStage01.field.plates_x);
        ASSERT_EQ(lit(plate.ofs), plate.lamp >= 0);
        if (plate.lamp < 0)
            continue;
        const FIELD_OBJECT &mast = tables.objects[size_t(plate.lamp)];
        EXPECT_FALSE(lit(plate.unlit));
        EXPECT_EQ(mast.pos[0], (float(column) + .5f) * kPlateSize);
        EXPECT_EQ(mast.pos[2], (float(row) + .5f) * kPlateSize);
        masts++;
    }
    EXPECT_EQ(masts, f.objects.size());
    EXPECT_GT(masts, 10u);
}

TEST(Fields, TheBuilderRefusesWhatWouldSpoilAMission) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const struct {
        const char *complaint;
        void (*spoil)(Field &);
    } kCases[] = {
        {"runs into the object",
         [](Field &f) {
             f.put(f.kind(town_hall(kStyle)), {kOnRoute.x + 330, kOnRoute.z});
         }},
        {"slope of", [](Field &f) { f.shape([](Place p) { return p.z > kOnRoute.z ? 400 : 0; }); }},
        {"floats", [](Field &f) { f.put(f.kind(silo(kStyle)), kAside, 0, 30); }},
        {"too near the ceiling", [](Field &f) { f.shape([](Place) { return 2600; }); }},
        {"out of reach",
         [](Field &f) {
             f.put(f.kind(jammer().known_as("LBQ", 77, kOfVorx)), {2000, 2000});
         }},
        {"given twice",
         [](Field &f) { f.kind(jammer().known_as("LBQ", 77)), f.kind(jammer().known_as("LDD", 78)); }},
        {"can't have 40000 hit points",
         [](Field &f) { f.put(f.kind(jammer().lasting({40000})), kAside), f.cover({box_of(f, 14, 14)}); }},
        {"have the serial 3",
         [](Field &f) {
             f.unit({3, "XBA", {kAside}}), f.unit({3, "XBB", {kAside}});
         }},
        {"has no template", [](Field &f) { f.all_kinds[0].tag = ""; }},
        {"too much is in view",
         [](Field &f) { f.scatter({f.kind(pole().seen(0))}, 110, around(kAside, 4000)); }},
        {"has no cover",
         [](Field &f) {
             f.scatter({box_of(f, 14, 8), f.kind(pylon())}, 900, everywhere);
         }},
        {"no room for a duel",
         [](Field &f) {
             f.scatter({box_of(f, 14, 14)}, 300, around(kOnRoute, 2600)), f.cover({box_of(f, 14, 14)});
         }},
    };
    Field sound = bare();
    sound.cover({box_of(sound, 14, 14)});
    EXPECT_FALSE(sound.file("STG01_0.UNT").empty());
    for (const auto &[complaint, spoil] : kCases) {
        Field f = bare();
        spoil(f);
        EXPECT_DEATH(f.file("STG01_0.UNT"), complaint);
    }
}

TEST(Fields, AircraftPassOverEverything) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    Field f = bare(kStage12);
    f.cover({box_of(f, 14, 14)});
    f.unit({1, "XAA", {{1000, 1000}, {5000, 1000}}, 10, false, {900}});
    const int tall = f.kind(mast());
    EXPECT_FALSE(f.fit(tall, {3000, 1000}, 0));
    EXPECT_TRUE(f.fit(f.kind(silo(kStyle)), {3000, 1000}, 0));
    EXPECT_FALSE(f.file("STG12_0.UNT").empty());
    f.put(tall, {4000, 1000});
    EXPECT_DEATH(f.file("STG12_0.UNT"), "unit 1 flies too low");
}

// Scripts ask for serials, and scores count targets by their display numbers: full marks have to be possible.
TEST(Fields, EveryStageHasWhatItsMissionsAndScoresCount) {
    const std::map<int, int> kTargetsByNumber[kStageCount] = {
        {{77, 1}, {81, 1}, {84, 10}, {86, 5}},
        {{31, 21}, {34, 1}, {37, 1}, {92, 12}, {95, 12}},
        {{126, 44}, {129, 5}, {168, 1}},
        {{7, 2}, {11, 1}, {34, 25}, {36, 4}, {38, 12}, {40, 12}, {46, 9}, {48, 12}},
        {{14, 4}, {18, 4}, {42, 4}, {57, 6}, {62, 1}, {69, 6}, {72, 6}, {74, 9}},
        {{23, 1}, {43, 1}, {65, 8}},
        {{0, 1}, {59, 1}, {85, 1}},
        {{0, 1}, {81, 1}, {153, 8}, {159, 1}, {161, 4}},
        {{60, 4}, {64, 6}, {66, 6}, {68, 2}, {126, 10}},
        {{27, 3}, {93, 19}, {99, 8}, {101, 16}, {105, 2}},
        {{0, 19}, {11, 19}, {14, 13}},
        {{0, 1}, {41, 6}, {43, 14}},
    };
    for (const STAGE *stage : GmStages) {
        char name[16];
        std::snprintf(name, sizeof name, "STG%02d_0.UNT", stage->number);
        SCOPED_TRACE(name);
        std::ifstream in(std::string(DISC_FOLDER "/files/") + name, std::ios::binary);
        const Bytes file(std::istreambuf_iterator<char>(in), {});
        enter(*stage, file);
        giLoadUnit(stage->field_units);
        std::map<int, int> targets;
        for (const _ISH_TARGET_INF *target = nullptr; (target = giGetTargetInfAll(target));)
            targets[target->id]++;
        EXPECT_EQ(targets, kTargetsByNumber[stage->number - 1]);
        for (const MISSION &mission : stage->missions)
            for (const EVE_CMD &command : mission.script.tbl)
                if (command.cmd == EVE_CHK_UNIT_LIFE || command.cmd == EVE_CHK_UNIT_DOA ||
                    command.cmd == EVE_CHK_UNIT_LINE) {
                    EXPECT_TRUE(giGetSerialUnitAdd(command.prm[0])) << "serial " << int(command.prm[0]);
                }
        for (const int jammer : {77, 81}) {
            int all = 0, broken = 0;
            giSearchUnitBreak(jammer, &all, &broken);
            EXPECT_TRUE(stage != &kStage01 || all == 1) << jammer;
        }
    }
}

} // namespace
