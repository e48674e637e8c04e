// Field units on a made-up field. No weapons are set up, so shots are counted and go nowhere.
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/weapon_work.h"
#include "tests/gm/made_field.h"
#include <gtest/gtest.h>

namespace {

constexpr int kQuir = 0, kVorx = 1; // a machine's `belong`
constexpr int kWithTurret[] = {kTypeWmc, kTypeWib, kTypeQiv, kTypeFba,
                               kTypeHix, kTypeFbb, kTypeFbc, kTypeKib};

// The kinds and rules of a stage's field units, with boxes for bodies.
struct Battle : MadeField {
    const FIELD_UNITS &units;

    explicit Battle(const STAGE &stage) : MadeField(48), units(stage.field_units) {
        for (const ISH_MAPUNIT &kind : units.mapunit_list) {
            const bool falls = kind.num == kTypeHuv || kind.num == kTypeVux, ship = kind.num == kTypeRux;
            const int root =
                put(box_kind({ship ? 600.f : 80, 30, ship ? 600.f : 80}, falls ? 3 : 2, 1, kind.tag), {},
                    kObjTemplate | kObjBearsLanding, 10);
            objects[root].arm[1] = falls;
            if (kind.num == kTypeVok) {
                add_turret(root, 400, {0, 2.2f, 0});
                add_turret(root, -400, {kHalfTurn, 2.2f, 0});
            } else if (std::ranges::count(kWithTurret, kind.num)) {
                add_turret(root, 0, {0, kHalfTurn, 0});
            }
        }
    }

    void add_turret(int root, float z, FIELD_MOUNT mount) {
        const auto part = [&](int parent, FIELD_MOUNT how) {
            const int kind = box_kind({1, 1, 1}, 1);
            kinds[kind].mount = how;
            return put(kind, {0, -30, z}, kObjTemplate | kObjGhost, 0, parent, {0, mount.rest, 0});
        };
        part(part(root, mount), {0, 0, 0.5f});
        kinds.back().muzzles = 1;
        kinds.back().muzzle[0] = {0, 0, 100};
    }

    FIELD_PLACEMENT &add(int serial, int type, std::vector<FIELD_POINT> route, float speed = 0,
                         float heading = 0) {
        const auto kind =
            std::ranges::find(units.mapunit_list, type, &ISH_MAPUNIT::num) - units.mapunit_list.begin();
        return placements[add_placement({uint8_t(serial), uint8_t(kind), -1, 0, speed, {0, heading, 0}, 0, 0},
                                        route)];
    }
    void begin(bool wake = true) {
        start();
        giLoadUnit(units);
        for (_ISH_THINKOBJ &think : giGetFieldUnits())
            if (wake)
                giActFlgOn(&think);
    }
};

_ISH_THINKOBJ &unit(int serial) {
    return *giGetSerialUnitAdd(serial);
}

void run(int frames) {
    for (int i = 0; i < frames; i++)
        CmnProcMan();
}

// The frames at which it fires, from its first shot on.
std::vector<int> shots(const _ISH_THINKOBJ &think, int frames) {
    std::vector<int> at;
    for (int frame = 0, first = 0; frame < frames; frame++) {
        const int before = think.shots;
        run(1);
        if (think.shots == before)
            continue;
        if (at.empty())
            first = frame;
        at.push_back(frame - first);
    }
    return at;
}

TEST(FieldUnits, OfEveryKindOfEveryStageFollowTheirRouteAndCanBeDestroyed) {
    for (const STAGE *stage : GmStages)
        for (const ISH_MAPUNIT &kind : stage->field_units.mapunit_list) {
            SCOPED_TRACE(kind.tag);
            const std::vector<FIELD_POINT> route = {
                {9000, -900, 9000}, {9000, -900, 14000}, {14000, -1500, 14000}, {14000, -1500, 9000}};
            const bool fixed =
                kind.num == kTypeFba || kind.num == kTypeHix || kind.num == kTypeFbb || kind.num == kTypeFbc;
            Battle battle(*stage);
            battle.shape([](int m, int n) { return 100 * std::sin(m * 0.3) * std::cos(n * 0.2); });
            battle.add(5, kind.num, route, 6).loop = 0;
            battle.begin();
            const ISH_OBJECT &body = *unit(5).unit;
            size_t reached = 1;
            for (int frame = 0; frame < 5000; frame++, run(1)) {
                const FIELD_POINT &p = route[reached % route.size()];
                const VECTOR way = VECTOR{p.x, p.y, p.z, 1} - body.pos;
                reached += (body.attr & kObjFlying ? GmLength(way) : GmLengthXZ(way)) < 1200;
                ASSERT_LT(GmLength(unit(5).vec), 6.5f * 1.1f);
                if (!fixed && !(body.attr & kObjFlying)) {
                    ASSERT_EQ(body.pos.y, giGetYGround(body.pos.x, body.pos.z));
                }
            }
            EXPECT_TRUE(fixed ? reached == 1 : reached > route.size() + 1) << reached;

            giDeclineStatus(unit(5).unit, -1);
            run(300);
            EXPECT_TRUE(unit(5).status & kThinkDestroyed);
            EXPECT_EQ(GmLength(unit(5).vec), 0);
            const _ISH_TARGET_INF *target = giGetTargetInfAll(nullptr);
            EXPECT_TRUE(kind.side == kCivilian ? !target : target->status & kTargetGone);
        }
}

TEST(FieldUnits, CiviliansGoRoundTheMachinesOnTheirWay) {
    for (const int type : {kTypeCar, kTypePerson}) {
        Battle battle(kStage01);
        battle.add(0, type, {{15000, 0, 15000}, {15000, 0, 17000}, {17000, 0, 17000}}, 3);
        battle.begin();
        const _CTRL_WZ *const machines[] = {
            &battle.machine(0, kQuir, {15000, 0, 16000}),  // in the middle of the road,
            &battle.machine(4, kVorx, {15010, 0, 17020})}; // and on a corner
        float nearest = 1e9f;
        for (int frame = 0; frame < 1500; frame++, run(1))
            for (const _CTRL_WZ *wz : machines)
                nearest = std::min(nearest, GmLengthXZ(unit(0).unit->pos - wz->wzparam.trans));
        EXPECT_GT(nearest, kBodyRadius + 40) << type; // half a car
        EXPECT_NEAR(GmLengthXZ(unit(0).unit->pos - VECTOR{17000, 0, 17000, 1}), 0, 20) << type;
    }
}

TEST(FieldUnits, ObeyTheMissionAndAreStruckOnlyByOthersWhileTheyAreThere) {
    Battle battle(kStage11);
    battle.add(1, kTypeQiv, {{9000, 0, 9000}, {9000, 0, 10000}}, 5);
    battle.add(2, kTypeQiv, {{20000, 0, 9000}});
    battle.begin(false);
    battle.machine(0, kQuir, {700, 0, 700});
    battle.machine(4, kVorx, {800, 0, 800});
    const auto shoot = [](uint32_t who) {
        const VECTOR &at = unit(1).unit->pos;
        ISH_SENSOR sen = {.line = {at - VECTOR{0, 100, 0, 0}, at}, .id = who, .own = int(who), .wk1 = 4};
        const bool hit = giMapLineAtari(&sen);
        giUnitBreakRec(&sen);
        return hit && sen.psm == &unit(1);
    };
    EXPECT_FALSE(shoot(4) || giGetTargetInf(nullptr));

    giStopFlgOn(&unit(1));
    run(20);
    EXPECT_EQ(giGetTargetInf(nullptr)->pos.z, 9000);
    EXPECT_FALSE(shoot(kByFieldUnit + 2));
    EXPECT_TRUE(shoot(0));
    EXPECT_EQ(unit(1).unit->arm[0], 10);
    EXPECT_FALSE(unit(1).status & kThinkStruck);
    EXPECT_TRUE(shoot(4));
    EXPECT_EQ(unit(1).unit->arm[0], 6);
    EXPECT_EQ(unit(2).unit->arm[0], 10) << "it has a body of its own";
    EXPECT_TRUE(unit(1).status & kThinkStruck);

    giActFlgOn(&unit(1));
    GmStageFlg = STG_MIDDLE_SCENE;
    run(20);
    EXPECT_EQ(unit(1).unit->pos.z, 9000);
    GmStageFlg = STG_BATTLE;
    run(400);
    EXPECT_NEAR(giGetTargetInf(nullptr)->pos.z, 10000, 10) << "it halts at the end of its route";

    giStopFlgOn(&unit(1));
    unit(1).unit->attr |= kObjSurvives;
    shoot(4), shoot(4);
    EXPECT_EQ(unit(1).unit->arm[0], 5) << "the rest is the player's";
    unit(1).unit->attr &= ~kObjSurvives;
    shoot(4), shoot(4);
    run(1);
    EXPECT_TRUE(unit(1).status & kThinkDestroyed);
    EXPECT_TRUE(giIsResident(unit(1))) << "the mission has to see the wreck";
}

TEST(FieldUnits, FireTheirBurstsAtWhatTheyMayLookFor) {
    // A machine or a field unit of the other side is `ahead` of the shooter, which hardly moves.
    // clang-format off
    const struct { const STAGE &stage; int type; float height, ahead; int victim; uint32_t played; std::vector<int> at; } cases[] = {
        {kStage03, kTypeHuv, 400, 2900, 0,        0, {0, 8, 16, 24, 32, 40, 48}},
        {kStage03, kTypeHuv, 400, 3500, 0,        0, {}},
        {kStage02, kTypeHuv, 400, 2900, kTypeFod, 0, {0, 8, 16, 24, 32, 40, 48}},
        {kStage11, kTypeZuv, 400, 2900, 0,        0, {0, 151}},
        {kStage11, kTypeZuv, 400, 2900, kTypeQiv, 0, {}},
        {kStage05, kTypeSov, 0,   900,  0,        0, {0, 21, 42}},
        {kStage05, kTypeSov, 0,   2500, 0,        0, {}},
        {kStage06, kTypeFod, 400, 1900, kTypeVok, 0, {0, 4, 8, 12, 16, 20}},
        {kStage06, kTypeFod, 400, 1900, 0,        0, {}},
        {kStage03, kTypeRux, 900, 5000, 0,        0, {0, 11, 22, 33, 44, 55, 66, 77}},
        {kStage03, kTypeRux, 900, 5000, 0,        STG_FIRST_TURN_PLAYED, {0, 61}},
        {kStage03, kTypeRux, 900, -900, 0,        STG_FIRST_TURN_PLAYED, {}},
        {kStage12, kTypeRux, 900, 1500, kTypeYud, 0, {0, 11, 22, 33, 44, 55, 66, 77}},
        {kStage12, kTypeRux, 900, 5000, kTypeYud, 0, {}},
        {kStage05, kTypeVux, 400, 1000, 0,        0, {}},
        {kStage04, kTypeFba, 0,   -3000, 0,       0, {0, 20, 40}},
        {kStage04, kTypeYoz, 700, 2500, 0,        0, {}}, // too far to lob a shell
        {kStage04, kTypeYoz, 700, 1100, 0,        0, {0}},
        {kStage01, kTypeWib, 0,   -3000, 0,       0, {0, 20, 40}},
        {kStage06, kTypeVok, 0,   3000, kTypeFod, 0, {0}},
        {kStage05, kTypeKib, 900, -3000, 0,       0, {0}},
        {kStage07, kTypeYud, 600, 3000, 0,        0, {0, 20, 40}},
    };
    // clang-format on
    for (int row = 0; const auto &c : cases) {
        SCOPED_TRACE(row++);
        Battle battle(c.stage);
        battle.add(3, c.type, {{15000, -c.height, 15000}, {15000, -c.height, 25000}}, 0.01f);
        if (c.victim)
            battle.add(4, c.victim, {{15000, -c.height, 15000 + c.ahead}});
        battle.begin();
        if (c.victim)
            giStopFlgOn(&unit(4));
        else
            battle.machine(0, unit(3).side == kQuirUnit ? kVorx : kQuir, {15000, 0, 15000 + c.ahead});
        GmStageFlg |= c.played;
        std::vector<int> at = shots(unit(3), 600);
        at.resize(std::min(at.size(), c.at.empty() ? at.size() : c.at.size()));
        EXPECT_EQ(at, c.at);
    }
}

// How far a barrel points past the middle of a machine, in degrees.
float misses_by(const ISH_OBJECT &turret, const _CTRL_WZ &wz) {
    const MATRIX barrel = giGetWorldMatrix(turret.child);
    return std::acos(std::min(sceVu0Dot(barrel[2], GmUnit(GmWzCentre(&wz) - barrel[3])), 1.0f)) / kOneDegree;
}

TEST(FieldUnits, ATankOnASlopeTurnsOnlyItsTurretAndLosesItWhenItBreaks) {
    Battle battle(kStage10);
    battle.shape([](int m, int) { return -30 * m; });
    battle.add(0, kTypeQiv, {{15000, 0, 15000}}, 0, 1);
    battle.begin();
    _CTRL_WZ &enemy = battle.machine(0, kVorx, {14000, -3300, 13500});
    const ISH_OBJECT &hull = *unit(0).unit, &turret = *hull.child;
    const float heading = hull.ang.y;
    for (int frame = 0; frame < 200 && !unit(0).shots; frame++)
        run(1);
    EXPECT_EQ(unit(0).shots, 1);
    EXPECT_LT(misses_by(turret, enemy), 12) << "it fires only when it bears";
    run(20);
    EXPECT_LT(misses_by(turret, enemy), 0.5);
    EXPECT_EQ(hull.ang.y, heading);

    enemy.status = kWzDead;
    run(100);
    EXPECT_NEAR(GmLength(turret.ang) + GmLength(turret.child->ang), 0, 0.001) << "back at rest";
    giDeclineStatus(unit(0).unit, -1);
    EXPECT_TRUE(turret.attr & turret.child->attr & kObjHidden);
}

TEST(FieldUnits, ALauncherBreaksWithItsCar) {
    Battle battle(kStage01);
    battle.add(0, kTypeWmc, {{15000, 0, 15000}}, 0, 1);
    battle.begin();
    const ISH_OBJECT &pivot = *unit(0).unit->child;
    giDeclineStatus(unit(0).unit, -1);
    EXPECT_TRUE(pivot.attr & pivot.child->attr & kObjHidden);
}

TEST(FieldUnits, TheLandshipsTurretsNeverPointThroughIt) {
    Battle battle(kStage06);
    battle.add(0, kTypeVok, {{15000, 0, 15000}});
    battle.begin();
    _CTRL_WZ &enemy = battle.machine(0, kQuir, {});
    const ISH_OBJECT &fore = *unit(0).unit->child, &aft = *fore.sibling;
    for (int frame = 0; frame < 1500; frame++, run(1)) { // It goes round the ship, and a little more.
        enemy.wzparam.trans = unit(0).unit->pos + GmFacing(float(frame) * 0.005f) * 2500;
        ASSERT_LE(std::max(std::fabs(fore.ang.y), std::fabs(GmWrap(aft.ang.y - kHalfTurn))), 2.2001f);
        ASSERT_TRUE(frame < 60 || std::min(misses_by(fore, enemy), misses_by(aft, enemy)) < 1) << frame;
    }
    EXPECT_GE(unit(0).shots, 4);
}

TEST(FieldUnits, HoldTheirFireBehindAWall) {
    Battle battle(kStage10);
    battle.put(battle.box_kind({1000, 300, 50}), {15000, 0, 16000}, 0, 1);
    battle.add(0, kTypeQiv, {{15000, 0, 15000}});
    battle.begin();
    battle.machine(0, kVorx, {15000, 0, 17000});
    EXPECT_TRUE(shots(unit(0), 200).empty());
    giDeclineStatus(&giGetObjects().back(), -1);
    EXPECT_FALSE(shots(unit(0), 60).empty());
}

TEST(FieldUnits, ATankBacksAwayLetsItsTopFlyAndDrivesOnWhenItsTargetIsGone) {
    Battle battle(kStage02);
    FIELD_PLACEMENT &top = battle.add(50, kTypeZuv, {{15000, -30, 15000}}, 10);
    top.parent = 40;
    top.status = kThinkRides;
    battle.add(40, kTypeSov, {{15000, 0, 15000}, {15000, 0, 25000}}, 4);
    battle.begin(false);
    giActFlgOn(&unit(40));
    run(100);
    const VECTOR &tank = unit(40).unit->pos, &rider = unit(50).unit->pos;
    EXPECT_NEAR(GmLength(rider - tank - VECTOR{0, -30, 0, 0}), 0, 0.01);

    _CTRL_WZ &player = battle.machine(0, kQuir, {15000, 0, tank.z + 1900});
    run(250);
    EXPECT_TRUE(unit(50).status & kThinkRides);
    player.wzparam.trans.z = tank.z + 900;
    run(200);
    EXPECT_NEAR(unit(40).vec.z, -2, 0.1);
    EXPECT_LT(rider.y, -200);
    EXPECT_GT(GmLengthXZ(rider - tank), 500);

    run(600);
    EXPECT_TRUE(unit(40).status & kThinkHalt);
    player.status = kWzDead;
    run(100);
    EXPECT_NEAR(unit(40).vec.z, 4, 0.1);
}

TEST(FieldUnits, AScoutHandsItsFindToTheGunsNearIt) {
    Battle battle(kStage05);
    battle.add(0, kTypeVux, {{15000, -900, 14000}}, 1);
    battle.add(10, kTypeHix, {{15000, 0, 24000}});
    battle.add(11, kTypeHix, {{15000, 0, 26000}});
    battle.add(12, kTypeSov, {{15000, 0, 23000}});
    battle.begin();
    _CTRL_WZ &player = battle.machine(0, kQuir, {15000, 0, 15000});
    run(60);
    EXPECT_EQ(unit(10).lock_target.wz, &player);
    EXPECT_EQ(unit(10).shots, 0) << "it loads first";
    run(150);
    EXPECT_EQ(unit(10).shots, 1);
    for (const int serial : {0, 11, 12})
        EXPECT_FALSE(unit(serial).status & kThinkLocked) << serial;
}

TEST(FieldUnits, StandOnShowUnharmedUntilTheyAreWoken) {
    Battle battle(kStage05);
    battle.add(0, kTypeKib, {{15000, -30, 15000}, {15000, -900, 20000}}, 5).status = kThinkOnShow;
    battle.begin(false);
    const auto hit = [] { return giDeclineStatus(unit(0).unit, 5); };
    const auto stops_shots = [](float y) {
        ISH_SENSOR line = {{{15000, y, 13000, 1}, {15000, y, 17000, 1}}};
        return giMapLineAtariMain(&line, 0, true);
    };
    run(60);
    EXPECT_TRUE(stops_shots(-30));
    EXPECT_LT(hit(), 0);
    EXPECT_EQ(giGetTargetInf(nullptr), nullptr);

    giActFlgOn(&unit(0));
    run(1);
    EXPECT_FALSE(stops_shots(-30));
    EXPECT_TRUE(stops_shots(-900)) << "a scene has shown how it rises";
    EXPECT_EQ(hit(), 5);
    EXPECT_NE(giGetTargetInf(nullptr), nullptr);
    giSleepFlgOn(&unit(0));
    EXPECT_FALSE(stops_shots(-900));
}

TEST(FieldUnits, TheLandshipsCrewThrowsChargesAtWhoeverStaysOnItsDeck) {
    Battle battle(kStage06);
    battle.add(0, kTypeVok, {{15000, 0, 15000}, {15000, 0, 28000}}, 12);
    battle.begin();
    _CTRL_WZ &player = battle.machine(0, kQuir, {});
    float aside = 0;
    // The ship carries him, and he steps away from each charge.
    const auto hits = [&](float step) {
        constexpr int kThreeCharges = 330; // frames
        bul_hit_array_tmp.num = 0;
        for (int frame = 0; frame < kThreeCharges; frame++) {
            player.wzparam.trans = unit(0).unit->pos + VECTOR{aside, -100, 0, 0};
            ish_global_event = 0;
            run(1);
            aside += ish_global_event & kChargeThrown ? step : 0;
        }
        return bul_hit_array_tmp.num;
    };
    EXPECT_EQ(hits(0), 0) << "he isn't on it";
    player.grav.flg |= kGravOnObject;
    player.grav.floor = unit(0).unit;
    EXPECT_EQ(hits(0), 3);
    EXPECT_EQ(hits(300), 0);
}

TEST(FieldUnits, ASmallAircraftTakesOffAndHangsStillOverWhomItShocks) {
    constexpr int kFieldBurns = 150;
    Battle battle(kStage05);
    FIELD_PLACEMENT &small = battle.add(1, kTypeJom, {{15000, -1200, 15300}, {15000, -1200, 20000}}, 12);
    small.parent = 0;
    small.status = kThinkRides;
    battle.add(0, kTypeKib, {{15000, -1150, 15000}, {15000, -1150, 20000}}, 5);
    battle.begin(false);
    giActFlgOn(&unit(0));
    run(60);
    EXPECT_TRUE(unit(1).status & kThinkRides) << "nobody is there";

    const _CTRL_WZ &player = battle.machine(0, kQuir, {17000, 0, 17000});
    int still = 0, longest = 0;
    for (int frame = 0; frame < 900; frame++) {
        run(1);
        still = GmLength(unit(1).vec) == 0 ? still + 1 : 0;
        longest = std::max(longest, still);
        if (still > 2) {
            const VECTOR way = GmWzCentre(&player) - unit(1).unit->pos;
            ASSERT_LT(GmLengthXZ(way), 150);
            ASSERT_LT(way.y, 450);
        }
    }
    EXPECT_GE(longest, kFieldBurns); // It may have waited there before.
}

TEST(FieldUnits, AFighterComesRoundAgainAndFallsOnWhatIsBelowIt) {
    Battle battle(kStage03);
    const int roof = battle.put(battle.box_kind({30000, 50, 30000}), {15000, 0, 15000}, 0, 1000);
    battle.add(0, kTypeHuv, {{15000, -900, 9000}, {15000, -900, 21000}}, 15).loop = 0;
    battle.begin();
    battle.machine(0, kQuir, {15000, -50, 15000});
    int halts = 0;
    for (int frame = 0; frame < 3000; frame++) {
        const VECTOR before = unit(0).unit->pos;
        const bool was_locked = unit(0).status & kThinkLocked;
        run(1);
        ASSERT_LT(unit(0).unit->pos.y, -99);
        if (GmLength(unit(0).unit->pos - before) == 0) {
            halts++;
            EXPECT_TRUE(was_locked && !(unit(0).status & kThinkLocked)) << frame;
        }
    }
    EXPECT_GT(halts, 0) << "it stands for the frame in which it gives a dive up";
    EXPECT_GE(unit(0).shots, 3 * 7);

    giDeclineStatus(unit(0).unit, -1);
    run(2);
    EXPECT_EQ(unit(0).status & kThinkLost, kThinkCrashing);
    run(200);
    EXPECT_EQ(giGetObjects()[roof].arm[0], 1000 - 30 - 20);
    giActFlgOn(&unit(0));
    EXPECT_FALSE(giIsResident(unit(0)));
}

TEST(FieldUnits, AFighterThatDivesAtAMachineFliesOverTheHouseBehindIt) {
    constexpr float kWide = 1200, kHigh = 600, kDeep = 600;
    Battle battle(kStage03);
    battle.put(battle.box_kind({kWide, kHigh, kDeep}), {15000, 0, 15000}, 0, 1000);
    battle.add(0, kTypeHuv, {{15000, -900, 9000}, {15000, -900, 21000}}, 15).loop = 0;
    battle.begin();
    battle.machine(0, kQuir, {15000, 0, 15000 - kDeep});
    int over = 0;
    for (int frame = 0; frame < 3000; frame++) {
        run(1);
        const VECTOR &at = unit(0).unit->pos;
        const bool above = std::fabs(at.x - 15000) < kWide / 2 && std::fabs(at.z - 15000) < kDeep / 2;
        ASSERT_FALSE(above && at.y > -kHigh) << frame << ": " << at.y;
        over += above;
    }
    EXPECT_GT(over, 0);
}

TEST(FieldUnits, AScoutThatFallsOnOpenGroundBlastsFurtherThanOnARoof) {
    for (const float roof : {0.f, 50.f}) {
        Battle battle(kStage05);
        if (roof > 0)
            battle.put(battle.box_kind({200, roof, 200}), {15000, 0, 15000});
        const int near = battle.put(battle.box_kind({20, 100, 20}), {15130, 0, 15000}, 0, 100);
        const int far = battle.put(battle.box_kind({20, 100, 20}), {15250, 0, 15000}, 0, 100);
        battle.add(0, kTypeVux, {{15000, -900, 15000}});
        battle.begin();
        giDeclineStatus(unit(0).unit, -1);
        run(200);
        EXPECT_EQ(giGetObjects()[near].arm[0], roof > 0 ? 80 : 50);
        EXPECT_EQ(giGetObjects()[far].arm[0], roof > 0 ? 100 : 70);
    }
}

TEST(FieldUnits, ABrokenBomberThatChasesCountsAsLostAndFliesOn) {
    Battle battle(kStage03);
    battle.add(0, kTypeRux, {{15000, -900, 3000}, {15000, -900, 9000}}, 4).status = kThinkChases;
    battle.begin();
    battle.machine(0, kQuir, {15000, 0, 25000});
    giDeclineStatus(unit(0).unit, -1);
    run(600);
    EXPECT_EQ(unit(0).status & kThinkLost, kThinkCrashing);
    EXPECT_NEAR(unit(0).unit->pos.y, -900, 1);
    EXPECT_GT(unit(0).unit->pos.z, 5000);
}

TEST(FieldUnits, AShipPressesDownWhoeverHoversBeneathItAndAJetCarriesNobody) {
    Battle battle(kStage12);
    battle.add(0, kTypeRux, {{15000, -1500, 9000}, {15000, 0, 9600}}, 4);
    battle.add(1, kTypeYud, {{20000, -900, 9000}, {20000, -900, 15000}}, 40);
    battle.begin();
    _CTRL_WZ &hovers = battle.machine(0, kQuir, {15000, -1000, 9300});
    _CTRL_WZ &stands = battle.machine(1, kQuir, {20000, -930, 9000});
    for (int frame = 0; frame < 250; frame++, run(1)) {
        giMoveWz(&hovers, {}, 1);
        giMoveWz(&stands, {}, 0);
    }
    EXPECT_GT(hovers.wzparam.trans.y, unit(0).unit->pos.y + kBodyRadius);
    EXPECT_EQ(stands.wzparam.trans.y, 0);
    EXPECT_LT(GmLengthXZ(stands.wzparam.trans - VECTOR{20000, 0, 9000, 1}), 200);
}

TEST(FieldUnits, AShipCarriesAMachineAndCrashesOnce) {
    Battle battle(kStage03);
    battle.add(0, kTypeRux, {{15000, -900, 9000}, {15000, -1500, 15000}}, 4);
    const int house = battle.put(battle.box_kind({100, 100, 100}), {15500, 0, 10500}, 0, 1000);
    battle.begin();
    _CTRL_WZ &wz = battle.machine(0, kQuir, {15000, -930, 9000});
    for (int frame = 0; frame < 300; frame++, run(1))
        giMoveWz(&wz, {}, 0);
    EXPECT_LT(GmLength(wz.wzparam.trans - unit(0).unit->pos - VECTOR{0, -30, 0, 0}), 10);

    giDeclineStatus(unit(0).unit, -1);
    run(600);
    EXPECT_EQ(giGetObjects()[house].arm[0], 950);
    EXPECT_EQ(unit(0).step, kThinkActive);
    EXPECT_TRUE(unit(0).status & kThinkDestroyed);
}

} // namespace
