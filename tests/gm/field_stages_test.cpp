// The disc's fields in the engine: what is drawn of them, and what their field units make of their routes.
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/gm/field/field_core.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/hud_work.h"
#include "tests/gm/arena.h"
#include "tests/gm/roam.h"

namespace {

TEST(Stages, FieldUnitsKeepToTheMapAndAboveTheGroundThroughTwoMinutesOfBattle) {
    for (const STAGE *stage : GmStages) {
        Arena arena({kWzTAVC1}, *stage);
        const ISH_AREA &area = stage->field.ish_area_work_tbl[0][0];
        // Undying, so that the battle lasts the full two minutes with a player in the middle of
        // the field.
        arena.place(0, (area.x_min + area.x_max) / 2, (area.z_min + area.z_max) / 2).flag |= kWzUndying;
        for (_ISH_THINKOBJ &think : giGetFieldUnits())
            giActFlgOn(&think);
        for (int second = 0; second < 120; second++) {
            arena.run(kFramesPerSecond);
            for (const _ISH_THINKOBJ &think : giGetFieldUnits()) {
                const VECTOR &pos = think.unit->pos;
                // y grows downwards: a unit may sink at most kStepHeight below the ground, and
                // must stay less than 6000 above y 0, not above the ground. This is looked at once
                // a second, not every frame.
                ASSERT_TRUE(giIsOnMap(pos) && pos.y <= giGetYGround(pos.x, pos.z) + kStepHeight &&
                            pos.y > -6000)
                    << "stage " << stage->number << ", unit " << think.id << " after " << second << " s at "
                    << pos.x << ", " << pos.y << ", " << pos.z;
            }
        }
    }
}

TEST(Stages, AMachineCanRoamEveryAreaOfThemForAnHour) {
    for (const STAGE *stage : GmStages) {
        Arena arena({kWzTAVC1}, *stage);
        // Each set of areas is made the current one by its index before the machine is placed, and
        // the last box of the set gives the middle to start from.
        for (int set = 0; const ISH_AREA_SET &boxes : stage->field.ish_area_work_tbl) {
            SCOPED_TRACE(testing::Message() << "stage " << stage->number << ", area " << set);
            giSetAreaPoint(set++);
            const ISH_AREA &box = boxes.back();
            _CTRL_WZ &wz = arena.place(0, (box.x_min + box.x_max) / 2, (box.z_min + box.z_max) / 2);
            // place takes only x and z, so the height is set afterwards, at the box's upper limit,
            // and the machine is placed again with it.
            wz.wzparam.trans.y = -box.limit_max;
            giPlaceWz(&wz);
            GmStageFlg = 0; // Nothing breaks to let it through.
            // Also fails when nothing ever blocked the machine, since such a run would prove
            // little about obstacles.
            EXPECT_GT(roam(wz, 60).blocked, 0);
        }
    }
}

// The town of stage 1, seen straight from above through a camera of the test's own.
struct FromAbove : testing::Test {
    static constexpr int kCamera = 5;
    // Static because the procedure below captures nothing and reads it whenever it runs. It keeps
    // its value from one test to the next, so set it before running frames.
    static inline VECTOR eye;

    // A changed copy, which leaves kStage01 as it is. The pause map test counts on the 2000.
    // Members are built in the order they stand: field, then stage, then the arena that uses it.
    FIELD field = [] {
        FIELD near_sighted = kStage01.field;
        near_sighted.explored = 2000;
        return near_sighted;
    }();
    const STAGE &s = kStage01;
    const STAGE stage = {s.number,      s.flow,    s.missions, s.scenes, field,
                         s.field_units, s.effects, s.ai,       s.radio,  s.map};
    Arena arena{{kWzTAVC1, kWzTAVC1, kNoMachine, kNoMachine, kWzYW2A1}, stage};

    FromAbove() {
        // Sets the camera and the window anew each time it runs, so a changed eye takes effect
        // without further calls. The quarter turn down makes the picture's middle the point right
        // below the eye.
        CmnAddProc(
            19, 1, "from above",
            [] {
                paxCam[kCamera].flg |= kCamOn;
                giSetCamera(kCamera, eye, {-kHalfTurn / 2, 0, 0, 0});
                paxWinCamera(paxWinGetPointer(0), kCamera);
            },
            0);
    }
    // Runs before the arena is destroyed. The pause state is global and would otherwise carry over
    // into the next test, even after a failed one.
    ~FromAbove() override {
        CmnDelProc(0, 19, 1);
        Pause.pause_state = 0;
    }

    // Of the picture's middle, from this far above a point: 0 to 255.
    int brightness(const VECTOR &at, float height) {
        static gs::Picture shown;
        eye = at - VECTOR{0, height, 0, 0};
        arena.watch();
        // Some frames must pass before the picture on display is the one from the new eye.
        arena.run(4);
        gs::show(machine::panel().gs_memory, machine::panel().display, shown);
        // Takes one colour channel, the second lowest byte: 0x804020 gives 0x40, or 64.
        return shown.pixel[shown.height / 2 * shown.width + shown.width / 2] >> 8 & 0xff;
    }
};

// Its wall is nearer to the camera than the middle, on which he is locked.
TEST(Stages, AHallStaysSolidForWhoeverStrikesIt) {
    Arena arena({kWzTAVC1}, *GmStages[4]);
    arena.watch();
    const _CTRL_WZ &player = arena.place(0, 16700, 10650);
    arena.hold(0, 0, -1);
    arena.run(100);
    arena.hold(0);
    arena.tap(PAD_L2);
    arena.run(60);
    // An assertion, because the next line follows the target's pointer.
    ASSERT_TRUE(player.bns.flag & kLockedOn && player.bns.target);
    EXPECT_FALSE(player.bns.target->unit->attr & kObjSeeThrough);
}

TEST(SeeThrough, WhatHidesHimVanishesAtOnceAndComesBackByDegrees) {
    Arena arena({kWzTAVC1}, {{.x = 0, .z = 0}});
    const _CTRL_WZ &player = arena.place(0, 0, 1000);
    ISH_OBJECT &house = giGetObjects()[0];
    ISH_SIGHT sight;
    // Each call is one step of the fading, so calling it again with the same place moves left on.
    const auto left_from = [&](float x, float z) {
        giLookForPlayer(sight, arena.at(x, z) - VECTOR{0, 100, 0, 0}, &player);
        return giGetSeenThrough(sight, house, giGetWorldMatrix(&house), 0).left;
    };
    // From here the line to the player runs along z = 1000, clear of the house at 0, 0. From (0,
    // -1000) it goes straight through the house.
    EXPECT_EQ(left_from(1000, 1000), 1);
    float left = left_from(0, -1000);
    EXPECT_LT(left, .2f);
    int frames = 0;
    // Rising from under 0.2 by less than 0.1 a step takes at least nine steps. A step that does
    // not rise ends the test, so the loop cannot hang.
    for (float now; left < 1; left = now, frames++) {
        now = left_from(1000, 1000);
        ASSERT_TRUE(now > left && now < left + .1f);
    }
    EXPECT_LT(frames, int(kFramesPerSecond));
}

TEST_F(FromAbove, ThePauseMapShowsWhereThePlayersSideHasBeen) {
    // first and second are 5120 apart, more than twice the 2000 explored around each, and the
    // enemy is about 4100 from both, so no circle reaches another point.
    const VECTOR first = arena.at(9920, 9920), second = arena.at(15040, 9920), enemy = arena.at(12480, 13120);
    // aside keeps the machine itself out of the measured pixel.
    const VECTOR aside = {200, 0, 0, 0}, halfway = {0, 0, 1280, 0};
    eye = arena.at(12480, 11000) - VECTOR{0, 4500, 0, 0};
    arena.place(4, enemy.x, enemy.z);
    for (const VECTOR &at : {first, second}) {
        arena.place(0, at.x, at.z);
        arena.run(2 * kWzSlots);
    }
    // Brightness with the pause map over that without it, which cancels the colour of the ground
    // at each point.
    const auto shown = [&](const VECTOR &at) {
        Pause.pause_state = 0;
        const int lit = brightness(at + aside, 3000);
        Pause.pause_state = 1;
        return float(brightness(at + aside, 3000)) / float(lit);
    };
    const float whole = shown(first); // The map has a light of its own.
    EXPECT_NEAR(shown(second) / whole, 1, 0.05) << "where it has been";
    // The light falls off evenly with distance: 1280 of 2000 leaves about 0.36.
    EXPECT_NEAR(shown(first + halfway) / whole, 1 - 1280 / 2000.f, 0.15);
    EXPECT_EQ(shown(enemy), 0);

    const VECTOR wingman = arena.at(9920, 16320);
    arena.place(1, wingman.x, wingman.z);
    EXPECT_GT(shown(wingman) / whole, 0.8) << "In this stage the map opens around the whole side.";
}

TEST_F(FromAbove, WhatStandsCastsItsShadowUntilItFalls) {
    const VECTOR foot = arena.at(11700, 22400);
    // Picks the object nearest to the foot; the radius check then makes sure that it is a big one.
    const auto tower = std::ranges::min_element(
        giGetObjects(), {}, [&](const ISH_OBJECT &object) { return GmLength(object.pos - foot); });
    ASSERT_GT(giGetObjectRadius(&*tower), 200);
    // The sun shines towards +z, 60 degrees down, so the tank's shadow lies beyond the foot.
    const VECTOR shade = arena.at(11700, 22400 + 250);
    // Must be measured before giNextStatus fells the tower. The same spot is then measured in full
    // light, and the shadow should have taken the share a / 128 of it.
    const int shaded = brightness(shade, 200);
    giNextStatus(&*tower);
    EXPECT_NEAR(shaded, brightness(shade, 200) * (1 - kSunShadow.a / 128.f), 8);
}

TEST_F(FromAbove, MachinesCastShadowsThatAreNeverBlack) {
    const VECTOR at = arena.at(14000, 12000);
    // The sun shines towards +z, so this is beside a machine's feet and in either kind of shadow.
    const VECTOR ground = at + VECTOR{0, 0, 40, 0};
    // Measured before either machine is placed there.
    const int lit = brightness(ground, 400);
    for (const int slot : {0, 4}) {
        _CTRL_WZ &wz = arena.place(slot, at.x, at.z);
        // Hides the model, so that only its shadow can change the pixel. Here the shadow takes off
        // a fixed amount, not a share.
        wz.px3model->flg &= ~kPx3Shown;
        EXPECT_NEAR(brightness(ground, 400), lit - kSunShadow.a, 6) << slot;
        // Stops this machine before the next one is placed on the same spot, where one shadow at a
        // time is to be measured.
        wz.status |= kWzStopped;
    }
}

} // namespace
