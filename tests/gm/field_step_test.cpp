// A machine's step through the field.
#include "prg/cmn/pax_pad.h"
#include "tests/gm/made_field.h"
#include "tests/gm/roam.h"

namespace {

const VECTOR &walk(_CTRL_WZ &wz, int frames, float x, float z, float lift = 0) {
    for (int i = 0; i < frames; i++)
        giMoveWz(&wz, {x, 0, z, 0}, lift);
    return wz.wzparam.trans;
}

TEST(Step, SlidesAlongAWallAtAnySpeedAndCountsTheContactOnce) {
    for (const float speed : {6, 45, 200}) {
        MadeField made(8);
        made.put(made.box_kind({2, 300, 4000}), {2000, 0, 2500}, 0, 10);
        made.start();
        _CTRL_WZ &wz = made.machine(0, 0, {1900, 0, 1000});
        const VECTOR &pos = walk(wz, int(1800 / speed), speed, speed);
        EXPECT_NEAR(pos.x, 2000 - 1 - kBodyRadius, 1) << speed;
        EXPECT_NEAR(pos.z, 2800, 1) << speed;
        EXPECT_EQ(wz.grav.flg & (kGravStands | kGravBlocked), kGravStands | kGravBlocked);
        EXPECT_EQ(giGetObjects()[0].arm[0], 9);
    }
}

TEST(Step, GoesOverThroughOrNotPastWhatIsInItsWay) {
    // clang-format off
    const struct { const char *what; float height, above; uint32_t attr; bool passes, breaks; } cases[] = {
        {"rubble",  35,  0,   kObjBearsLanding, true,  false},
        {"a car",   20,  0,   0,                true,  true},
        {"a wall",  60,  0,   kObjBearsContact, false, false},
        {"a bush",  200, 0,   kObjPassable,     true,  false},
        {"a fence", 15,  0,   kObjTopples,      true,  true},
        {"a beam",  20,  110, kObjBearsContact, false, false},
        {"an arch", 20,  145, 0,                true,  false},
    };
    // clang-format on
    for (const auto &c : cases) {
        MadeField made(8);
        made.put(made.box_kind({200, c.height, 1000}), {2000, -c.above, 2000}, c.attr,
                 c.attr & kObjTopples ? 50 : 1);
        made.start();
        _CTRL_WZ &wz = made.machine(0, 0, {1700, 0, 2000});
        EXPECT_EQ(walk(wz, 60, 10, 0).x > 2299, c.passes) << c.what;
        EXPECT_EQ(bool(giGetObjects()[0].attr & kObjBroken), c.breaks) << c.what;
    }
}

TEST(Step, LandsOnARoofFallsOffItAndRisesNoFurtherThanItMay) {
    MadeField made(8);
    made.put(made.box_kind({400, 20, 400}), {2000, -400, 2000});
    made.start();
    _CTRL_WZ &wz = made.machine(0, 0, {2000, -2900, 2000});
    int landings = 0;
    for (int i = 0; i < 120; i++) {
        walk(wz, 1, 0, 0);
        landings += bool(wz.grav.flg & kGravLanded);
    }
    EXPECT_EQ(landings, 1);
    EXPECT_NEAR(wz.wzparam.trans.y, -420, 0.01);
    EXPECT_TRUE(wz.grav.flg & kGravOnObject);

    walk(wz, 25, 10, 0);
    EXPECT_FALSE(wz.grav.flg & kGravStands);
    EXPECT_EQ(walk(wz, 60, 0, 0).y, 0);

    walk(wz, 25, -10, 0);
    EXPECT_NEAR(walk(wz, 100, 0, 0, 2).y, -400 + 140, 25) << "under the roof";
    walk(wz, 40, 10, 0, 2);
    EXPECT_EQ(walk(wz, 200, 0, 0, 2.5f).y, -made.box.limit_max);
}

TEST(Step, WhoeverAHullComesDownOnWalksOutOfItAndNotInAgain) {
    MadeField made(8);
    made.put(made.box_kind({500, 300, 500}), {2000, 0, 2000});
    made.start();
    _CTRL_WZ &wz = made.machine(0, 0, {1900, 0, 2050});
    EXPECT_GT(walk(wz, 60, 10, 0).x, 2250 + kBodyRadius);
    EXPECT_NEAR(walk(wz, 60, -10, 0).x, 2250 + kBodyRadius, 1);
}

TEST(Step, NobodyStandsInAHullThatFlies) {
    MadeField made(8);
    made.put(made.box_kind({500, 300, 500}), {2000, -500, 2000});
    made.start();
    EXPECT_EQ(walk(made.machine(0, 0, {2000, -530, 2000}), 90, 0, 0).y, 0);
}

// Between two walls that are closer than it is wide, with the ground a short step below its feet.
TEST(Step, WhoeverIsWedgedStepsDownIntoNoWall) {
    MadeField made(8);
    for (const float side : {-1.f, 1.f})
        made.put(made.box_kind({200, 80, 1000}), {2000 + side * 130, 0, 2000});
    made.start();
    _CTRL_WZ &wz = made.machine(0, 0, {2000, -200, 2000});
    const float wedged = walk(wz, 40, 0, 0).y;
    EXPECT_LT(wedged, -5);
    EXPECT_EQ(walk(wz, 60, 0, 0).y, wedged);
    EXPECT_GT(walk(wz, 90, 0, 10).z, 2500);
}

TEST(Step, ClimbsAndFollowsASlopeOnlyUpToFortyDegrees) {
    for (const auto &[rise, climbs] : {std::pair{130, true}, {140, false}}) { // a cell: 39 and 41 degrees
        MadeField made(8);
        made.shape([=](int m, int) { return -rise * std::max(m - 12, 0); });
        made.start();
        _CTRL_WZ &wz = made.machine(0, 0, {1800, 0, 1000});
        const VECTOR &pos = walk(wz, 100, 10, 5);
        EXPECT_NEAR(pos.x, climbs ? 2800 : 1920, 10);
        EXPECT_NEAR(pos.z, 1500, 10);

        wz.wzparam.trans.x = 2800;
        giPlaceWz(&wz);
        for (int i = 0; i < 40; i++) {
            walk(wz, 1, -11, 0);
            ASSERT_EQ(wz.grav.flg & (kGravStands | kGravLanded), kGravStands) << "on the way down";
        }
        EXPECT_NEAR(pos.x, climbs ? 2360 : 2040, 1);
    }
}

TEST(Step, EntersTheAreaButNeverLeavesItOrTheGround) {
    MadeField made(8);
    made.plates[4 * 8 + 4].flg = kPlateNoGround;
    made.start();
    _CTRL_WZ &wz = made.machine(0, 0, {100, 0, 1000});
    walk(wz, 70, 10, 0);
    EXPECT_EQ(wz.grav.cur_area, &made.box);
    EXPECT_FALSE(wz.grav.flg & kGravWarned) << "it hasn't been within the warning line yet";
    const VECTOR &pos = walk(wz, 180, 10, 10);
    EXPECT_LT(pos.x, 2560) << "the plate without ground";
    EXPECT_NEAR(pos.z, 2800, 1);
    EXPECT_FALSE(wz.grav.flg & kGravWarned);
    walk(wz, 300, -10, 2);
    EXPECT_NEAR(pos.x, 645, 5);
    EXPECT_NEAR(pos.z, 3400, 1);
    EXPECT_TRUE(wz.grav.flg & kGravWarned);
}

TEST(Step, PushesMachinesApartAndOnlyThePlayerStaysOnTopOfOne) {
    MadeField made(8);
    made.start();
    _CTRL_WZ &a = made.machine(0, 0, {2000, 0, 2000}), &b = made.machine(4, 1, {2000, 0, 2000});
    const auto both = [&](int frames) {
        for (int i = 0; i < frames; i++)
            walk(a, 1, 0, 0), walk(b, 1, 0, 0);
    };
    both(10);
    EXPECT_NEAR(GmLengthXZ(a.wzparam.trans - b.wzparam.trans), 2 * kBodyRadius, 0.1);
    b.coll_radius = 85;
    both(10);
    EXPECT_NEAR(GmLengthXZ(a.wzparam.trans - b.wzparam.trans), kBodyRadius + 85, 0.1);
    a.wzparam.trans = b.wzparam.trans + VECTOR{20, -1500, 0, 0};
    giPlaceWz(&a);
    a.paxpad = &paxPad[0];
    both(90);
    EXPECT_EQ(a.wzparam.trans.y, -140);
    EXPECT_TRUE(a.grav.flg & kGravOnMachine);
    EXPECT_EQ(a.coll_wz, &b);
    a.paxpad = nullptr;
    both(60);
    EXPECT_EQ(a.wzparam.trans.y, 0);
}

// Its head comes down 130 units ahead of its feet, where a house or another machine may stand.
TEST(Step, NobodyFallsIntoAWallOrAMachine) {
    for (const auto &[what, slides] : {std::pair{"a house", 81.f}, {"a machine", 81.f}, {"nothing", 0.f}}) {
        MadeField made(8);
        if (what[2] == 'h')
            made.put(made.box_kind({400, 300, 200}), {2000, 0, 2170});
        made.start();
        _CTRL_WZ &wz = made.machine(0, 0, {2000, 0, 2000});
        if (what[2] == 'm')
            made.machine(1, 0, {2000, 0, 2120});
        wz.status |= kWzDead;
        for (int frame = 0; frame < 60; frame++) {
            wz.part_sphere[0] = wz.wzparam.trans + VECTOR{0, -20, std::min(10.f * float(frame), 130.f), 0};
            wz.part_sphere[0].w = 20;
            walk(wz, 1, 0, 0);
        }
        EXPECT_NEAR(wz.wzparam.trans.z, 2000 - slides, 1) << what;
    }
}

TEST(Step, AnHourAtRandomNeverSticksSinksInOrLeavesTheArea) {
    MadeField made(10);
    made.make_country(260);
    const Roaming seen = roam(made.machine(0, 0, {3200, -1500, 3200}), 60);
    EXPECT_GT(seen.on_objects, kMinute);
    EXPECT_GT(seen.blocked, 10 * kMinute);
}

} // namespace
