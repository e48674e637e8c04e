// The battle's display, the pause and the continue screen. hud_radio.cpp and hud_result.cpp are parts of this
// program too.
#include "prg/cmn/pax_cam.h"
#include "prg/gm/hud/gtk_fullmap.h"
#include "tests/gm/display.h"
#include <gtest/gtest.h>

namespace {

// The middle of stage 1's area, and of stage 3's.
constexpr float kTownX = 13828, kTownZ = 16500, kBaseX = 19500, kBaseZ = 24000;

NAME shown_name(const TK_GT4 &sprite) {
    return NAME(std::lround(sprite.grf->s0 * 4) + 4 * std::lround(sprite.grf->t0 * 256 / 22));
}

// The pools are fullest in the story's last stage, and every machine has pictures of its own.
TEST(Hud, EverySpriteGetsAPacketAndAPicture) {
    for (const STAGE *stage : {&kStage09, &kStage10}) {
        Display display(*stage, 12000, 13000);
        EXPECT_NE(Indi.result.cursor.grf, nullptr);
        EXPECT_NE(Indi.result.selector[1].grf, nullptr); // The last that is taken.
        for (int i = 0; i < TkPrim.gt4_num; i++) {
            const _paxPriGT4 *const packet = &TkPrim.gt4_pool[i];
            const bool comes_later =
                packet == Indi.result.selector[0].grf || packet == Indi.result.selector[1].grf;
            ASSERT_TRUE(packet->tex || comes_later) << "sprite " << i << " of stage " << stage->number;
        }
        const int taken = TkPrim.gt4_num;
        for (int type = 0; type < kWzTypes; type++) {
            display.player.wztype = type;
            TkPrim.gt4_num = taken;
            TkInitWeaponForWZ(&Indi.weapon);
            for (const TK_WEAPON_SLOT &slot : Indi.weapon.slot)
                EXPECT_NE(slot.icon.grf->tex, 0u) << GmWzInfo[type].name;
            EXPECT_NE(Indi.weapon.blade.grf->tex, 0u) << GmWzInfo[type].name;
        }
        display.player.wztype = kWzTAVC1;
    }
}

TEST(Hud, TheBarsFollowLifeAndReloading) {
    Display display(kStage03, kBaseX, kBaseZ);
    const auto length = [](const TK_G4F &bar) { return bar.pos.x1 - bar.pos.x0; };
    display.player.life -= 100;
    display.run();
    EXPECT_NEAR(length(Indi.life.meter), 146.7, .01);
    EXPECT_EQ(display.until(99, [&] { return length(Indi.life.zanzou) == 0; }), 32);

    const TK_WEAPON_SLOT &rifle = Indi.weapon.slot[0];
    display.player.far.bullet = 1;
    display.tap(PAD_CIRCLE);
    ASSERT_GE(display.until(30, [&] { return length(rifle.chargemeter) < 2; }), 0);
    display.run(int(display.player.far.charge_max) / 2);
    EXPECT_NEAR(length(rifle.chargemeter), 24, 2);
    int white = 0;
    display.run(200, [&] { white += rifle.chargemeter.grf->c0.b == 0xFF; });
    EXPECT_EQ(white, 30);
    EXPECT_EQ(length(rifle.chargemeter), 48);
    EXPECT_EQ(rifle.bullet.now_num, display.player.far.bullet_max);
}

TEST(Hud, RadarAndTapeTurnWithTheCamera) {
    Display display(kStage03, kBaseX, kBaseZ);
    const struct {
        float yaw, dx, dz;
        bool in_range, ahead;
        float x, y, bearing; // On the radar from its middle, and on the tape.
    } cases[] = {
        {0, 0, 2500, true, true, 0, -19.54f, 0},  {0, 2500, 0, true, true, 16.75f, 0, 90},
        {90, 2500, 0, true, true, 0, -19.54f, 0}, {90, 0, 2500, true, true, -16.75f, 0, -90},
        {-170, 0, 0, true, true, 0, 0, 0},        {180, 0, 2500, true, false, 0, 19.54f, 0},
        {0, 0, 5000, false, false, 0, 0, 0},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(&c - cases);
        constexpr float kNeverQuiteStill = .999999f;
        InfoIndicator.camang.y = c.yaw * kOneDegree * kNeverQuiteStill;
        InfoIndicator.radar_mode = 0; // near, with large markers
        InfoIndicator.radar_range = 5000;
        InfoIndicator.pos_enemy[0] = InfoIndicator.pos_own + VECTOR{c.dx, 0, c.dz, 0};
        TkUpdateRadar(&Indi.radar);
        TkUpdateDirection(&Indi.direction);
        const int north = int(Indi.direction.d[0].x) + 10;
        EXPECT_NEAR(GmWrap(float(north) * kOneDegree + InfoIndicator.camang.y), 0, .001);

        const TK_BLIP &blip = Indi.radar.vorx[0];
        ASSERT_EQ(blip.in_range, c.in_range);
        if (!c.in_range)
            continue;
        EXPECT_NEAR(blip.on_radar.pos.x0 - tk::kRadarX, c.x, .01);
        EXPECT_NEAR(blip.on_radar.pos.y0 + 4.5 - tk::kRadarY, c.y, .01); // The triangle's tip.
        ASSERT_EQ(blip.ahead, c.ahead);
        if (c.ahead) {
            EXPECT_NEAR(blip.on_tape.pos.x0, c.bearing, .01);
        }
    }
}

TEST(Hud, InterferenceCreepsUpUnlessItIsReset) {
    const INTERFERENCE &peak = kStage02.radio.lvNormal[0];
    Display display(kStage02, peak.x, peak.z);
    const auto hidden_frames = [] {
        int hidden = 0;
        for (GmModeFrameCnt = 0; GmModeFrameCnt < 60; GmModeFrameCnt++)
            hidden += !GmPaxIsDispQorel();
        return hidden;
    };
    EXPECT_LE(Indi.radar.qorel.now_num, 2);
    EXPECT_EQ(hidden_frames(), 0);
    GmPaxResetQorel();
    display.run();
    EXPECT_NEAR(Indi.radar.qorel.now_num, 77, 6);
    EXPECT_GE(hidden_frames(), 50);
    display.run(60, [&] { display.player.wzparam.trans.x = 29000; });
    EXPECT_NEAR(Indi.radar.qorel.now_num, 77 * .82, 6); // Outside the haze, by 0.32 % a frame.
}

TEST(Hud, TheHazeClearsRoundABrokenJammer) {
    const INTERFERENCE &source = kStage01.radio.lvNormal[0];
    Display display(kStage01, source.x, source.z);
    const auto level = [&] {
        GmPaxResetQorel();
        display.run();
        return Indi.radar.qorel.now_num;
    };
    EXPECT_NEAR(level(), source.centerPow, 6);
    const std::span<ISH_OBJECT> objects = giGetObjects();
    const auto jammer = std::ranges::find_if(objects, [&](const ISH_OBJECT &object) {
        return giGetDisp0Object(&object) == source.jammer && !(object.attr & kObjTemplate);
    });
    ASSERT_NE(jammer, objects.end());
    giNextStatus(&*jammer);
    EXPECT_LE(level(), 6);
}

TEST(Hud, BannersTellTheMostUrgentNews) {
    Display display(kStage03, kBaseX, kBaseZ);
    constexpr int kNone = -1;
    const struct {
        uint32_t flags;
        bool outside;
        int frames, banner;
    } steps[] = {
        {kInfoGuarding, false, 1, tk::GUARDING},
        {0, false, 1, kNone},
        {kInfoWalkChosen, false, 151, tk::WALKING},
        {kInfoWalkChosen, false, 1, kNone},
        {0, false, 1, tk::RUNNING},
        {kInfoGuarding, true, 1, tk::OUT_OF_AREA},
        {0, true, 1, tk::OUT_OF_AREA},
        {0, false, 1, kNone},
        {kInfoSensorBroken | kInfoLegsBroken, false, 2, tk::NO_SENSOR},
    };
    for (const auto &step : steps) {
        InfoIndicator.flag = step.flags;
        display.player.grav.flg = step.outside ? uint32_t{kGravWarned} : 0;
        for (int i = 0; i < step.frames; i++)
            TkUpdateEnemyinfo(&Indi.enemyinfo);
        EXPECT_EQ(Indi.enemyinfo.message_on ? Indi.enemyinfo.message_no : kNone, step.banner)
            << &step - steps;
    }
}

TEST(Hud, ArrowsPointToANewTargetBesideTheScreen) {
    Display display(kStage03, kBaseX, kBaseZ);
    const struct {
        float degrees; // From straight ahead to the right.
        int side;
    } cases[] = {{20, 0}, {50, 1}, {-50, -1}, {140, 1}, {-170, -1}};
    for (const auto &[degrees, side] : cases) {
        SCOPED_TRACE(degrees);
        InfoIndicator.lockon_wz = -1;
        TkUpdateEnemyinfo(&Indi.enemyinfo);
        InfoIndicator.lockon_wz = kFirstEnemySlot;
        InfoIndicator.bns_pos = InfoIndicator.pos_own + VECTOR{3000 * std::sin(degrees * kOneDegree), 0,
                                                               3000 * std::cos(degrees * kOneDegree), 0};
        int frames = 0;
        for (int i = 0; i < 60; i++) {
            TkUpdateEnemyinfo(&Indi.enemyinfo);
            frames += Indi.enemyinfo.g_arrow_counter != 0;
        }
        EXPECT_EQ(frames, side ? 29 : 0);
        if (side) {
            EXPECT_EQ(Indi.enemyinfo.g_arrow[0].pos.x1, 215 * side); // The tip.
        }
    }
}

TEST(Hud, AnArrowPointsToWhoeverStrikesFromOutsideThePicture) {
    Display display(kStage03, kBaseX, kBaseZ);
    const TK_G4F &arrow = Indi.enemyinfo.struck;
    const auto hit_from = [&](float degrees) {
        const float way = degrees * kOneDegree;
        display.player.attack_wz =
            &display.place(kFirstEnemySlot, kBaseX + 1500 * std::sin(way), kBaseZ + 1500 * std::cos(way));
        display.player.hit_pow = 10;
        display.player.status |= kWzHit;
        TkUpdateEnemyinfo(&Indi.enemyinfo);
        display.player.status &= ~kWzHit;
    };
    for (const auto &[degrees, side] : {std::pair{0.f, 0}, {100.f, 1}, {-170.f, -1}}) {
        hit_from(degrees);
        int frames = 0;
        float x = 0;
        for (; Indi.enemyinfo.struck_counter; frames++, TkUpdateEnemyinfo(&Indi.enemyinfo))
            x = arrow.grf->c0.a ? arrow.pos.x1 : 0; // the tip
        EXPECT_EQ(frames, side ? 44 : 0);
        EXPECT_NEAR(x, 180 * side, 3) << degrees;
    }
    hit_from(100);
    hit_from(0); // He is seen, and takes it from nobody.
    EXPECT_GT(arrow.grf->c0.a, 0);
}

TEST(Hud, NamesDependOnStageSideAndStory) {
    Display display(kStage03, kBaseX, kBaseZ);
    const STAGE *const arena = GmStage;
    const struct {
        const STAGE &stage;
        int side;
        bool completed;
        int type, slot, target; // A machine, or with type -1 a target.
        NAME name;
    } cases[] = {
        {kStage04, kSideQuir, false, kWzVEQB1, 4, 0, NAME::unknown},
        {kStage04, kSideQuir, true, kWzVEQB1, 4, 0, NAME::veq_st},
        {kStage06, kSideQuir, false, kWzVEQB1, 4, 0, NAME::veq_st},
        {kStage10, kSideQuir, false, kWzVEQA1, 4, 0, NAME::toz_st},
        {kStage09, kSideQuir, false, kWzJOWC1, 1, 0, NAME::c108_st},
        {kStage09, kSideQuir, false, kWzJOWC1, 2, 0, NAME::c109_st},
        {kStage09, kSideQuir, false, kWzTypes, 4, 0, NAME::unknown},
        {kStage05, kSideQuir, false, -1, 0, 62, NAME::unknown},
        {kStage05, kSideQuir, true, -1, 0, 62, NAME::kib_st},
        {kStage10, kSideQuir, false, -1, 0, 27, NAME::defend},
        {kStage10, kSideVorx, false, -1, 0, 27, NAME::target},
        {kStage11, kSideQuir, false, -1, 0, 14, NAME::sov_st},
        {kStage11, kSideVorx, false, -1, 0, 14, NAME::friendry},
        {kStage11, kSideVorx, false, -1, 0, 0, NAME::enemy},
    };
    for (const auto &c : cases) {
        GmStage = &c.stage;
        InfoIndicator.belong = c.side;
        CmnSaveData->story.flg = c.completed ? uint32_t{STORY_COMPLETED} : 0;
        TK_GT4 *const name = &Indi.enemyinfo.name;
        c.type < 0 ? TkSetUnitNameST(name, c.target) : TkSetNameST(name, c.type, c.slot);
        EXPECT_EQ(shown_name(*name), c.name) << &c - cases;
    }
    GmStage = arena;
}

TEST(Pause, TheCameraClimbsAndStaysInTheArea) {
    Display display(kStage01, kTownX, kTownZ);
    _paxCrtWIN *const world = paxWinGetPointer(kWorldWindow);
    const _paxCrtWIN before = *world;
    EXPECT_FLOAT_EQ(FullMap.reduction, 1.f / 72);

    display.pause(true);
    for (const float height : {1, 900, 2000, 2900, 3600, 4100, 4400, 4500, 4500}) {
        display.run();
        EXPECT_EQ(-Pause.pcam_pos.y, height);
    }
    EXPECT_EQ(world->cam, kPauseCamera);
    const VECTOR from = Pause.pcam_pos;
    display.hold(PAD_RIGHT | PAD_UP | PAD_R1 | PAD_SQUARE, -1, 1);
    display.run();
    EXPECT_EQ(Pause.pcam_pos.x - from.x, 200);
    EXPECT_EQ(Pause.pcam_pos.z - from.z, 200);
    display.hold(0, -1, -1);
    display.run(100);
    EXPECT_EQ(Pause.pcam_pos.x, 6000);
    EXPECT_EQ(Pause.pcam_pos.z, 26000);

    display.hold(0);
    display.pause(false);
    display.run();
    EXPECT_EQ(world->cam, before.cam);
    EXPECT_EQ(world->fog_far, before.fog_far);
    EXPECT_EQ(world->cls.b, before.cls.b);
}

// A shot is in the air when the pause begins, and the player runs.
TEST(Pause, TheBattleGoesOnFromTheFrameBefore) {
    const auto fight = [](int paused_frames) {
        Display display(kStage03, kBaseX, kBaseZ);
        const _CTRL_WZ &enemy = display.place(kFirstEnemySlot, kBaseX, kBaseZ + 2500, kHalfTurn);
        display.run(5);
        display.tap(PAD_L2);
        display.run(10);
        display.tap(PAD_CIRCLE);
        const int64_t rounds = display.player.far.bullet_max;
        EXPECT_GE(display.until(30, [&] { return display.player.far.bullet < rounds; }), 0);
        display.hold(0, 0, -1);
        display.run(2);
        EXPECT_EQ(enemy.life, enemy.life_max);
        if (paused_frames) {
            const uint32_t time = GmBattleTimeCnt;
            display.pause(true);
            display.run(paused_frames);
            display.pause(false);
            GmBattleTimeCnt = time; // The arena's clock knows no pause.
        }
        const int until_hit = display.until(30, [&] { return enemy.life < enemy.life_max; });
        EXPECT_GT(until_hit, 0);
        return std::tuple(until_hit, enemy.life, display.player.worldpos.z, GmCtrlCameraWork->world_pos.z);
    };
    EXPECT_EQ(fight(40), fight(0));
}

TEST(Pause, MapAndRadarFollowTheArea) {
    TkRenewalLine(); // Before the screens exist.
    Display display(kStage09, 11900, 13000);
    const float tunnel = FullMap.cam_limits[1].z;
    const _paxPriLINE_G2 *const old = Indi.radar.lines.boundary.line;
    giSetAreaPoint(1);
    EXPECT_GT(FullMap.cam_limits[1].z, tunnel);
    EXPECT_EQ(FullMap.lines.boundary.num, area_point_cnt);
    EXPECT_EQ(Indi.radar.lines.boundary.num, area_point_cnt);
    EXPECT_EQ(Indi.radar.square_num, int(ish_area_work.size()));
    EXPECT_NE(Indi.radar.lines.boundary.line, old);
}

TEST(Pause, NamesGiveWayToOneAnotherAndToTheEdge) {
    Display display(kStage01, kTownX, kTownZ);
    display.place(1, kTownX + 300, kTownZ);
    display.place(2, kTownX - 300, kTownZ);
    display.place(4, kTownX, kTownZ + 1500);
    display.run();
    display.pause(true);
    display.run(10);
    const auto place = [](const TK_MAP_MARK &mark) {
        return !mark.named ? std::string("nowhere")
                           : std::string(mark.name.y < mark.at.y ? "above" : "below") +
                                 (mark.name.x > mark.at.x ? " right" : " left");
    };
    EXPECT_EQ(place(FullMap.fellow[0]), "above right");
    EXPECT_EQ(place(FullMap.fellow[1]), "below right");
    EXPECT_EQ(place(FullMap.fellow[2]), "above left");
    EXPECT_EQ(place(FullMap.enemy[0]), "above right");

    // At the right edge, the enemy's name would be cut.
    Pause.pcam_pos.x -= 2100;
    display.run(3);
    EXPECT_EQ(place(FullMap.enemy[0]), "above left") << FullMap.enemy[0].at.x;
    Pause.pcam_pos.x -= 1400;
    display.run(3);
    EXPECT_EQ(place(FullMap.enemy[0]), "nowhere");
}

TEST(Continue, CountsDownOrTakesAnAnswer) {
    Display display(kStage01, kTownX, kTownZ);
    const auto frames_until = [&](int state, const std::function<void()> &pilot = {}) {
        return display.until(
            999, [=] { return TkReturnDecision() == state; }, pilot);
    };
    TkFinalOn();
    display.tap(PAD_START); // It is too early for an answer.
    EXPECT_EQ(frames_until(FINAL_COUNTING), 63 - 2);
    EXPECT_EQ(frames_until(FINAL_RAN_OUT), 373 - 63);
    EXPECT_EQ(frames_until(FINAL_FADING), 404 - 373);
    EXPECT_EQ(frames_until(FINAL_GAME_OVER), 468 - 404);
    EXPECT_EQ(frames_until(FINAL_IDLE), 1);

    TkFinalOn();
    frames_until(FINAL_COUNTING);
    for (int i = 0; i < 9; i++)
        display.tap(PAD_CROSS);
    EXPECT_EQ(TkReturnDecision(), FINAL_COUNTING);
    display.hold(PAD_CIRCLE);
    EXPECT_EQ(frames_until(FINAL_CONTINUE), 1);
    EXPECT_EQ(frames_until(FINAL_IDLE), 1);
    display.hold(0);

    // Whoever dies attacking hammers on, and has half a second in which to stop.
    const auto hammer = [&] { display.hold(GmBattleTimeCnt % 2 ? uint32_t{PAD_CIRCLE} : 0); };
    TkFinalOn();
    EXPECT_EQ(frames_until(FINAL_COUNTING, hammer), 63);
    EXPECT_NEAR(frames_until(FINAL_CONTINUE, hammer), 15, 2);
}

} // namespace
