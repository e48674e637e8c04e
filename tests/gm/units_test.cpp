// Units, flown with the pad or by their request word in the arena.
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/pax_cam.h"
#include "prg/gm/ai_work.h"
#include "prg/gm/field/field.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "prg/ima/wzptn.h"
#include "tests/gm/arena.h"
#include <gtest/gtest.h>
#include <random>
#include <set>

namespace {

constexpr int kNone = kNoMachine, kEnemy = kFirstEnemySlot;
constexpr uint32_t kLock = PAD_L2, kAttack = PAD_CIRCLE, kJump = PAD_CROSS, kGuard = PAD_SQUARE,
                   kFixed = PAD_R2, kChange = PAD_TRIANGLE;

// The player faces +z, and an enemy who does nothing faces him.
struct Duel : Arena {
    _CTRL_WZ &player, &enemy;

    explicit Duel(float distance, int own = kWzTAVC1, int other = kWzYW2A1,
                  const std::vector<House> &houses = {})
        : Arena({own, kNone, kNone, kNone, other}, houses), player(*GmCtrlWzWork[0]),
          enemy(*GmCtrlWzWork[kEnemy]) {
        reset(distance);
    }
    void reset(float distance) {
        hold(0);
        GmkResetBullet();
        place(0, 0, 0);
        place(kEnemy, 0, distance, kHalfTurn).belong = 1 - player.belong;
        run(2);
    }
    void draw_blade() {
        tap(kChange);
        run(32);
    }
    void charge() {
        hold(kAttack);
        run(kWzChargeFrames + 20);
        hold(0);
    }
    bool hurt() const { return enemy.life < enemy.life_max; }
};

// The unit takes it in the next frame.
void hit(_CTRL_WZ &wz, int pow, int stagger = 0, int part = kPartFirstTrunk, float from = 0,
         _CTRL_WZ *by = nullptr, int kind = WP_YW2_GUN) {
    bul_hit_array.add({&wz,
                       part,
                       pow,
                       stagger,
                       GmFacing(wz.wzparam.rotate.y + from) * -1,
                       {kind},
                       by,
                       nullptr,
                       0,
                       0,
                       nullptr});
}

// One type of each machine, and of each set of weapons.
std::vector<int> distinct_types() {
    std::vector<int> types;
    for (int type = 0; type < kWzTypes; type++)
        if (std::ranges::none_of(
                types, [&](int other) { return GmWzInfo[other].far.kind == GmWzInfo[type].far.kind; }))
            types.push_back(type);
    return types;
}

// Someone who presses anything, for a while each.
struct Monkey {
    std::mt19937 dice{7};
    int left = 0;

    void play(Arena &arena) {
        if (--left > 0)
            return;
        left = 2 + int(dice() % 25);
        uint32_t buttons = 0;
        for (const uint32_t button :
             {kLock, kAttack, kAttack, kJump, kGuard, kFixed, kChange, uint32_t{PAD_L1}, uint32_t{PAD_R3}})
            buttons |= dice() % 7 == 0 ? button : 0;
        const auto axis = [&] { return float(int(dice() % 3) - 1); };
        arena.hold(buttons, axis(), axis(), dice() % 4 ? 0 : axis(), dice() % 4 ? 0 : axis());
    }
};

} // namespace

TEST(Types, AreFoundByTheirIdsAndHaveTheirOwnFiles) {
    const Arena arena({kWzTAVC1});
    for (int type = 0; type < kWzTypes; type++) {
        const _WZ_INFO &info = GmWzInfo[type];
        EXPECT_EQ(GmGetWzTypeFromWzID(info.wzid), type);
        EXPECT_TRUE(std::string(info.name).starts_with(info.machine->name)) << info.name;
        const char *const endings[] = {".XTS", ".PX3", ".CRA", ".PTN"};
        for (size_t i = 0; i < 4; i++)
            EXPECT_NE(
                std::string(CmnGetCdlFile(info.fileno[i])->name).find(info.name + std::string(endings[i])),
                std::string::npos)
                << info.name << endings[i];
    }
    EXPECT_EQ(GmGetWzTypeFromWzID(0x20100), kWzTAVC2);
    EXPECT_EQ(GmGetWzTypeFromWzID(5), -1);
}

// ---- the pad ----

TEST(Pad, EveryKeySetDoesWhatItsPictureSays) {
    constexpr struct {
        uint32_t attack, jump, lock, fixed, turn_left, step_left;
    } kSets[] = {
        {PAD_CIRCLE, PAD_CROSS, PAD_L2, PAD_R2, PAD_L1, 0},
        {PAD_CROSS, PAD_CIRCLE, PAD_L2, PAD_R2, PAD_L1, 0},
        {PAD_CIRCLE, PAD_CROSS, PAD_L1, PAD_R1, PAD_L2, 0},
        {PAD_CROSS, PAD_CIRCLE, PAD_L1, PAD_R1, PAD_L2, 0},
        {PAD_CIRCLE, PAD_CROSS, PAD_L2, PAD_R2, 0, PAD_L1},
        {PAD_CROSS, PAD_CIRCLE, PAD_L2, PAD_R2, 0, PAD_L1},
    };
    Duel duel(3000);
    const _CTRL_WZ &wz = duel.player;
    for (uint32_t set = 0; set < std::size(kSets); set++) {
        SCOPED_TRACE(set + 1);
        CmnSaveData->system.key_config_type = set;
        const auto press = [&](uint32_t button, int frames, float right_stick = 0) {
            duel.reset(3000);
            duel.hold(button, 0, 0, right_stick);
            duel.run(frames);
        };
        press(kSets[set].attack, 10);
        EXPECT_EQ(wz.far.bullet, wz.far.bullet_max - 1);
        press(kSets[set].jump, 1);
        EXPECT_TRUE(wz.status & kWzJumping);
        press(kSets[set].lock, 1);
        EXPECT_EQ(wz.bns.lockno_wz, kEnemy);
        press(kSets[set].fixed, 1);
        EXPECT_EQ(wz.fix.bullet, wz.fix.bullet_max - 1);
        press(kSets[set].turn_left, 10, kSets[set].turn_left ? 0 : -1);
        EXPECT_NEAR(wz.wzparam.rotate.y, -30 * kOneDegree, 0.01);
        if (kSets[set].step_left) {
            press(kSets[set].step_left, 30);
            EXPECT_NEAR(wz.worldpos.x - duel.at(0, 0).x, -kStepLength, 15);
        }
    }
}

TEST(Pad, APressInTheRiflesPauseIsOneMoreShot) {
    Duel duel(3000);
    const _WEAPON &rifle = duel.player.far;
    for (const int later : {2, 6, 12, 20}) {
        duel.reset(3000);
        duel.run(60);
        const int64_t rounds = rifle.bullet;
        duel.tap(kAttack);
        duel.run(later);
        duel.tap(kAttack);
        duel.run(90);
        EXPECT_EQ(rifle.bullet, rounds - 2) << later;
    }
}

// The special weapon holds it in its place, and by the time it may go the stick has long been let go.
TEST(Pad, AStepGoesWhereTheStickPointedWhenItWasAskedFor) {
    Duel duel(3000);
    const _CTRL_WZ &wz = duel.player;
    duel.run(60);
    duel.hold(kAttack);
    duel.run(kWzChargeFrames + 2);
    duel.hold(0);
    ASSERT_GE(duel.until(30, [&] { return wz.status & kWzSpecial; }), 0);
    ASSERT_GE(duel.until(90, [&] { return wz.act.frames >= 12; }), 0);
    duel.hold(kJump, 1, 0);
    duel.run(2);
    duel.hold(0);
    EXPECT_GE(duel.until(60, [&] { return wz.status & (kWzStepping | kWzJumping); }), 3);
    EXPECT_TRUE(wz.status & kWzStepping);
}

TEST(Pad, ATapAtALandingIsALeapUnlessTheBoostersAreHot) {
    Duel duel(3000);
    _CTRL_WZ &wz = duel.player;
    for (const bool hot : {false, true}) {
        duel.reset(3000);
        duel.tap(kJump);
        ASSERT_GE(duel.until(120, [&] { return wz.status & kWzLanding; }), 0);
        if (hot)
            wz.vernier = wz.vernier_overheat + 30;
        duel.hold(kJump, 0, -1);
        duel.run(2);
        duel.hold(0, 0, -1); // It walks on, and cools.
        EXPECT_EQ(duel.until(40, [&] { return wz.status & kWzJumping; }) < 0, hot);
    }
}

TEST(Pad, WhoeverFiresCalmlyIsAsFastAsWhoeverHammers) {
    Duel duel(3000);
    const auto shots = [&](int apart) {
        duel.reset(3000);
        for (int frame = 0; frame < 240; frame++) {
            duel.hold(frame % apart ? 0 : kAttack);
            duel.run();
        }
        return 16 - duel.player.far.bullet;
    };
    const int most = shots(2);
    for (const int apart : {12, 18, 23})
        EXPECT_EQ(shots(apart), most) << apart;
}

TEST(Pad, WhoeverAsksForHisBladeWhileHeFallsRisesWithIt) {
    Duel duel(3000);
    hit(duel.player, 100, 1200);
    duel.run(2);
    ASSERT_TRUE(duel.player.status & kWzDown);
    duel.tap(kChange);
    ASSERT_GE(duel.until(150, [&] { return GmWzIsFree(&duel.player); }), 0);
    duel.run(2);
    EXPECT_EQ(duel.player.weapon_type, kBladeInHand);
}

TEST(Pad, ABlowThatIsAskedForBeforeTheBladeIsOutFollowsIt) {
    Duel duel(200);
    const struct {
        const char *when;
        uint32_t before;
        float stick;
    } kCases[] = {{"standing", 0, 0},
                  {"running", 0, -1},
                  {"stepping", kJump, 1},
                  {"jumping", kJump, 0},
                  {"firing", kAttack, 0}};
    for (const auto &now : kCases)
        for (const int later : {1, 8, 20}) {
            duel.reset(200);
            duel.tap(kLock);
            duel.hold(now.before, now.stick);
            duel.run(2);
            duel.hold(0, now.stick);
            duel.run(2);
            duel.tap(kChange);
            const int64_t rounds = duel.player.far.bullet;
            duel.run(later);
            duel.tap(kAttack);
            EXPECT_GE(duel.until(90, [&] { return duel.player.status & kWzStriking; }), 0)
                << now.when << ' ' << later;
            EXPECT_EQ(duel.player.far.bullet, rounds) << now.when << ' ' << later;
        }
}

TEST(Pad, ABlowThatIsAskedForBeforeTheGunIsOutIsNoShot) {
    Duel duel(3000);
    const _CTRL_WZ &wz = duel.player;
    for (const int later : {2, 12, 24, 36, 48}) {
        duel.reset(3000);
        const int64_t rounds = wz.far.bullet;
        duel.tap(kChange);
        ASSERT_GE(duel.until(90, [&] { return wz.weapon_type == kBladeInHand && !wz.act.change; }), 0);
        duel.tap(kAttack);
        ASSERT_GE(duel.until(30, [&] { return wz.status & kWzStriking; }), 0);
        duel.run(later);
        duel.tap(kAttack);
        duel.tap(kChange);
        ASSERT_GE(duel.until(150, [&] { return wz.weapon_type == kGunInHand; }), 0) << later;
        duel.run(60);
        EXPECT_EQ(wz.far.bullet, rounds) << later;
    }
}

TEST(Pad, AKeyThatIsHeldCountsWhenTheUnitIsFreeAgain) {
    Duel duel(3000);
    const _CTRL_WZ &wz = duel.player;
    duel.tap(kJump);
    ASSERT_GE(duel.until(120, [&] { return wz.status & kWzInAir && wz.worldpos.y > -70 && wz.grav.vy > 0; }),
              0);
    duel.hold(kJump); // just before it touches the ground
    ASSERT_GE(duel.until(20, [&] { return wz.status & kWzLanding; }), 0);
    EXPECT_GE(duel.until(40, [&] { return wz.status & kWzJumping; }), 0);

    duel.reset(3000);
    hit(duel.player, 100, 1200);
    duel.run(2);
    ASSERT_TRUE(wz.status & kWzDown);
    duel.hold(kJump, 1);
    EXPECT_GE(duel.until(150, [&] { return wz.status & kWzStepping; }), 0);
}

TEST(Pad, AHitDelaysAShotButDoesNotSwallowIt) {
    Duel duel(3000);
    duel.tap(kAttack);
    hit(duel.player, 200);
    duel.run(2);
    ASSERT_TRUE(duel.player.status & kWzFlinching);
    EXPECT_GE(duel.until(24, [&] { return duel.player.far.bullet == 15; }), 0);
}

TEST(Pad, OutsideTheBattleNothingIsTaken) {
    Duel duel(3000);
    GmStageFlg = STG_BATTLE_TO_MIDDLE;
    duel.hold(kAttack | kJump, 1, -1);
    duel.run(20);
    EXPECT_TRUE(duel.player.status & kWzStanding);
    EXPECT_EQ(duel.player.far.bullet, duel.player.far.bullet_max);
}

TEST(Pad, CallsOnlyWingmenWhoAreThere) {
    Arena arena({kWzTAVC1, kWzJOWB1, kWzBUQB1});
    arena.place(0, 0, 0);
    arena.place(2, 500, 0);
    GmAI_SupportCall = 0;
    arena.tap(PAD_LEFT);
    arena.tap(PAD_RIGHT);
    EXPECT_EQ(std::exchange(GmAI_SupportCall, 0), 1u << 2);
}

TEST(Pad, InTheFirstStageThePlayerHasOnlyHisSaberAndHisVulcan) {
    Arena arena({kWzTAVA1}, kStage01);
    const _CTRL_WZ &wz = arena.place(0, 13000, 17000);
    arena.tap(kChange);
    arena.run(300);
    EXPECT_EQ(wz.weapon_type, kBladeInHand);
    EXPECT_EQ(wz.far.bullet + wz.far.pack + wz.special.bullet + wz.special.pack, 0);
    EXPECT_TRUE(GmWzWeaponReady(wz.fix));
}

// ---- moving ----

TEST(Moving, APlantedFootHoldsInEveryDirection) {
    for (const int type : {kWzTAVC1, kWzYW2A1}) {
        Duel duel(9000, type);
        const _CTRL_WZ &wz = duel.player;
        for (const float push : {1.f, 0.35f})
            for (int degrees = 0; degrees < 360; degrees += 45) {
                duel.reset(9000);
                const VECTOR way = GmFacing(float(degrees) * kOneDegree);
                duel.hold(0, way.x * push, -way.z * push);
                duel.run(20);
                // From heel to toe the sole's middle rises and falls. It is planted while it lies flat.
                float drift = 0;
                int planted = 0;
                VECTOR where[2] = {};
                duel.run(90, [&] {
                    for (int foot = 0; foot < 2; foot++)
                        if (wz.foot_worldpos[foot].y < -1) {
                            where[foot].w = 0;
                        } else if (where[foot].w == 0) {
                            where[foot] = wz.foot_worldpos[foot];
                        } else {
                            planted++;
                            drift = std::max(drift, GmLengthXZ(wz.foot_worldpos[foot] - where[foot]));
                        }
                });
                SCOPED_TRACE(testing::Message()
                             << GmWzInfo[type].name << " at " << degrees << ", push " << push);
                EXPECT_GT(planted, 8);
                EXPECT_LT(drift, 5);
                EXPECT_GT(sceVu0Dot(GmUnit(wz.diff_vct), way), 0.999);
            }
    }
}

TEST(Moving, FiveStepsOverheatAndStandingCools) {
    Duel duel(9000);
    const _CTRL_WZ &wz = duel.player;
    int steps = 0;
    duel.hold(0, 1, 0);
    for (; steps < 10 && wz.vernier < wz.vernier_overheat; steps++) {
        const int64_t before = wz.vernier;
        for (int tries = 0; tries < 30 && wz.vernier <= before; tries++)
            duel.tap(kJump);
    }
    EXPECT_EQ(steps, 5);
    duel.hold(0);
    duel.run(200);
    EXPECT_EQ(wz.vernier, 0);
    EXPECT_NEAR(wz.worldpos.x - duel.at(0, 0).x, 5 * kStepLength, 60);
}

TEST(Moving, AStepIsOutOfTheWayBeforeABeamHasComeTwoThousand) {
    for (const int type : {kWzTAVC1, kWzYW2A1}) {
        Duel duel(9000, type);
        duel.hold(kJump, -1, 0);
        duel.run(8);
        EXPECT_LT(duel.player.worldpos.x - duel.at(0, 0).x, -200) << GmWzInfo[type].name;
    }
}

TEST(Moving, AJumpClearsAHouseAndThrustEndsWithTheHeat) {
    Duel duel(9000, kWzTAVC1, kWzYW2A1, {{0, 520}});
    const _CTRL_WZ &wz = duel.player;
    duel.hold(0, 0, -1);
    duel.run(15);
    duel.hold(kJump, 0, -1);
    bool touched = false;
    duel.run(50, [&] { touched |= (wz.grav.flg & (kGravBlocked | kGravOnObject)) != 0; });
    EXPECT_FALSE(touched);
    EXPECT_GT(wz.worldpos.z, duel.at(0, 720).z);

    duel.reset(9000);
    duel.hold(kJump);
    float highest = 0;
    EXPECT_GT(duel.until(
                  400, [&] { return wz.status & kWzLanding; },
                  [&] { highest = std::max(highest, -wz.worldpos.y); }),
              0);
    EXPECT_NEAR(highest, 1900, 250);
}

// Where a part is, without the turns of the whole unit and of its legs.
static VECTOR on_body(const _CTRL_WZ &wz, int part) {
    const VECTOR from = wz.part_sphere[part] - wz.worldpos;
    const float turned = wz.wzparam.rotate.y + (part >= kPartFirstLeg ? wz.motion.twist : 0);
    return GmFacing(GmHeading(from) - turned, GmPitch(from)) * GmLength(from);
}

// On the run, too, where the legs fall into a walk at the same time.
TEST(Moving, TheArmsAreUpWhenAGuardHolds) {
    for (const int type : {kWzTAVC1, kWzYW2A1}) {
        Duel duel(9000, type);
        duel.hold(0, 0, -1);
        duel.run(40);
        const _CTRL_WZ before = duel.player;
        duel.hold(kGuard, 0, -1);
        duel.run(kWzGuardFrames + 1);
        const _CTRL_WZ guarding = duel.player;
        duel.run(4);
        float way = 0, left = 0;
        for (int part = kPartFirstArm; part < kPartFirstLeg; part++) {
            const VECTOR up = on_body(duel.player, part);
            way = std::max(way, GmLength(up - on_body(before, part)));
            left = std::max(left, GmLength(up - on_body(guarding, part)));
        }
        EXPECT_LT(left, way / 3) << GmWzInfo[type].name;
    }
}

TEST(Moving, TheWaistTurnsToATargetThatPassesBehindAndDoesNotLeap) {
    Duel duel(2000);
    duel.tap(kLock);
    duel.hold(0, 0, -1);
    duel.run(30);
    float leap = 0;
    for (const float side : {2000.f, -2000.f}) {
        GmSetWzTrans(&duel.enemy, duel.at(side, -500));
        for (int frame = 0; frame < 12; frame++) {
            const _CTRL_WZ before = duel.player;
            duel.run();
            for (int part = kPartFirstArm; part < kPartFirstLeg; part++)
                leap = std::max(leap, GmLength(on_body(duel.player, part) - on_body(before, part)));
        }
    }
    EXPECT_LT(leap, 40);
}

TEST(Moving, ToATargetAtItsBackTheWaistTurnsAsTheMachineDoes) {
    for (const float side : {600.f, -600.f}) {
        Duel duel(2000);
        duel.tap(kLock);
        duel.run(10);
        GmSetWzTrans(&duel.enemy, duel.at(side, -1200));
        duel.run(3);
        EXPECT_GT(duel.player.wzparam.rotate.y * side, 0);
        EXPECT_GT(duel.player.motion.waist * side, 0);
    }
}

// A VEQ's waist is another joint.
TEST(Moving, TheLegsTurnUnderABodyThatKeepsItsAim) {
    for (const int type : {kWzTAVC1, kWzVEQA1}) {
        Duel duel(2000, type);
        duel.tap(kLock);
        duel.run(30);
        float leap = 0;
        for (const float stick : {1.f, 0.f, -1.f}) {
            duel.hold(0, stick);
            for (int frame = 0; frame < 12; frame++) {
                const _CTRL_WZ before = duel.player;
                duel.run();
                for (int part = kPartFirstArm; part < kPartFirstLeg; part++)
                    leap = std::max(leap, GmLength(on_body(duel.player, part) - on_body(before, part)));
            }
        }
        EXPECT_LT(leap, 12) << GmWzInfo[type].name;
    }
}

TEST(Moving, ABodyThatAHitHoldsDoesNotTurnWithItsLegs) {
    Duel duel(2000);
    duel.tap(kLock);
    duel.hold(0, 0, -1);
    duel.run(30);
    const _CTRL_WZ before = duel.player;
    duel.player.act.stop = 3;
    duel.hold(0, 1);
    duel.run(3);
    for (int part = kPartFirstArm; part < kPartFirstLeg; part++)
        EXPECT_LT(GmLength(on_body(duel.player, part) - on_body(before, part)), 5);
}

// Of the player's picture.
bool shows(const VECTOR &point) {
    const _paxCAM &cam = *GmCtrlCameraWork->paxcam;
    const VECTOR at = GmPlace(*cam.pCurrentWvMtx, point);
    return at.z > 64 && std::fabs(at.x) * cam.prj < 320 * at.z && std::fabs(at.y) * cam.prj < 240 * at.z;
}

// A snap is a part that leaps, in the very frame of a change, by more than any motion moves it. The camera
// follows smoothly, whatever stands in its way.
TEST(Moving, WhateverIsPressedNoPoseSnapsAndThePictureHoldsTheWholeMachine) {
    std::vector<Arena::House> houses;
    for (float x = -1500; x <= 1500; x += 600)
        for (float z = -1500; z <= 1500; z += 600)
            houses.push_back({x, z, 170, 170, x < 0 ? 150.f : 500.f});
    Duel duel(600, kWzTAVC1, kWzYW2A1, houses);
    const _CTRL_WZ &wz = duel.player;
    const _CTRL_CAMERA &cam = *GmCtrlCameraWork;
    duel.enemy.flag |= kWzUndying;
    Monkey monkey;
    float leap = 0, jump = 0;
    int cut_off = 0;
    for (int frame = 0; frame < 6000; frame++) {
        if (GmLengthXZ(wz.worldpos - duel.at(0, 0)) > 1900)
            duel.reset(600), duel.enemy.flag |= kWzUndying;
        if (frame % 170 == 0)
            hit(duel.player, 100, 700, kPartFirstTrunk, float(frame));
        duel.player.life = wz.life_max;
        const _CTRL_WZ before = wz;
        const VECTOR arm = cam.world_pos - wz.worldpos;
        monkey.play(duel);
        duel.run();

        ASSERT_EQ(std::popcount(wz.status & kWzActions), 1) << frame;
        if (wz.motion.legs != before.motion.legs || wz.motion.layer != before.motion.layer)
            for (int part = 0; part < kWzParts; part++)
                leap = std::max(leap, GmLength(on_body(wz, part) - on_body(before, part)));
        jump = std::max(jump, GmLength(cam.world_pos - wz.worldpos - arm));
        ASSERT_LE(cam.world_pos.y, -kCameraMargin + 0.01f) << frame;
        cut_off += !std::ranges::all_of(wz.part_sphere, shows);
    }
    EXPECT_LE(cut_off, 6); // one frame in a thousand
    EXPECT_LT(leap, 50);   // a running foot makes 30, and a pose that is cut to 100
    EXPECT_LT(jump, 130);  // a dash is as fast as that
}

// To nod is to turn up or down, and back in the next frame.
TEST(Moving, ThePictureDoesNotNodWhenTheMachineComesDownALedge) {
    constexpr float kLedge = 36;
    for (const bool steps : {false, true}) {
        Duel duel(2500, kWzTAVC1, kWzYW2A1, {{0, 300, 100, 100, kLedge}});
        duel.tap(kLock);
        duel.run(30);
        duel.hold(0, 0, -1);
        float highest = 0, last = GmCtrlCameraWork->world_ang.x, turn = 0, nod = 0;
        duel.run(60, [&] {
            const float pitch = GmCtrlCameraWork->world_ang.x, before = std::exchange(turn, pitch - last);
            last = pitch;
            highest = std::min(highest, duel.player.worldpos.y);
            if (before * turn < 0)
                nod = std::max(nod, std::min(std::fabs(before), std::fabs(turn)));
            if (steps && highest < 0)
                duel.hold(kJump, 1);
        });
        EXPECT_NEAR(highest, -kLedge, 1);
        EXPECT_NEAR(duel.player.worldpos.y, 0, 1);
        EXPECT_LT(nod, 2 * kOneDegree) << (steps ? "in a step" : "at a run");
    }
}

// However little is left of its last frame in the air.
TEST(Moving, ThePictureDoesNotHopWhenTheMachineLands) {
    for (const float height : {307.f, 328.f, 356.f}) {
        Duel duel(2500);
        duel.tap(kLock);
        duel.run(30);
        GmSetWzTrans(&duel.player, duel.at(0, 0) - VECTOR{0, height, 0, 0});
        duel.run(3);
        float last = GmCtrlCameraWork->world_ang.x, turn = 0;
        const auto look = [&] {
            const float pitch = GmCtrlCameraWork->world_ang.x;
            turn = std::max(turn, std::fabs(pitch - std::exchange(last, pitch)));
        };
        EXPECT_GT(duel.until(
                      60, [&] { return duel.player.status & kWzOnGround; }, look),
                  0);
        duel.run(3, look);
        EXPECT_LT(turn, 1.8f * kOneDegree);
    }
}

// ---- lock-on ----

TEST(Lock, TakesWhatIsNearestTheViewsMiddleThenGoesRoundAndLetsGo) {
    Arena arena({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1, kWzYW2A1, kWzYW2A1, kWzYW2A1, kWzYW2A1},
                {{-350, 1500, 300, 150, 400}});
    arena.place(0, 0, 0);
    arena.place(1, 0, 1000);     // a friend
    arena.place(4, 0, -1000);    // behind
    arena.place(5, 1200, 3000);  //
    arena.place(6, 300, 3000);   //
    arena.place(7, -600, 3000);  // hidden
    arena.place(8, 6000, -3000); // out of view, and too far for that
    arena.run(2);
    for (const int slot : {6, 5, 6}) {
        arena.tap(kLock);
        EXPECT_EQ(InfoIndicator.lockon_wz, slot);
    }
    arena.hold(kLock);
    arena.run(15);
    EXPECT_EQ(InfoIndicator.lockon_wz, -1);
}

// Only these come before the one that he looks at. The machine close behind him is nearer than all.
TEST(Lock, TakesFirstWhoIsCloseInThePictureOrHitsFromCloseBy) {
    Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1});
    const struct {
        float x, z;
        bool strikes;
        int first;
    } kCases[] = {{150, 300, false, 4}, {300, 1000, false, 5}, {100, -150, false, 5}, {-130, -40, false, 4},
                  {0, -330, false, 5},  {0, -330, true, 4},    {0, -1000, true, 5}};
    for (const auto &c : kCases) {
        _CTRL_WZ &wz = arena.place(0, 0, 0);
        _CTRL_WZ &other = arena.place(4, c.x, c.z);
        arena.place(5, 0, 3000);
        arena.run(50);
        if (c.strikes)
            hit(wz, 90, 0, kPartFirstTrunk, kHalfTurn, &other);
        arena.run(2);
        arena.tap(kLock);
        EXPECT_EQ(InfoIndicator.lockon_wz, c.first) << c.x << ", " << c.z << ", " << c.strikes;
        arena.hold(kLock);
        arena.run(15);
        arena.hold(0);
    }
}

// A hunter behind him counts only while there is nobody else.
TEST(Lock, TurnsThePlayerRoundOnlyToWhoeverHurtsHimAndBackAgain) {
    Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1, kWzYW2A1, kWzYW2A1});
    const struct {
        float ahead;
        bool strikes;
        std::vector<int> taken;
    } kCases[] = {{3000, false, {4, 4}},
                  {3000, true, {4, 6, 5, 4}},
                  {7000, false, {4, 7, 4}},
                  {7000, true, {4, 6, 5, 6}},
                  {-3000, false, {5, 6, 4}}};
    for (const auto &c : kCases) {
        arena.place(0, 0, 0);
        arena.place(4, 0, c.ahead);
        arena.place(7, 900, 7500);             // too far
        arena.place(5, 300, -800).want_wz = 0; // He is nearer, and hunts him,
        arena.place(6, 0, -1300);              // but this one shoots.
        if (c.ahead < 5000)
            GmCtrlWzWork[7]->status |= kWzStopped | kWzDestroyed;
        arena.run(50);
        if (c.strikes)
            hit(*GmCtrlWzWork[0], 90, 0, kPartFirstTrunk, kHalfTurn, GmCtrlWzWork[6]);
        arena.run(2);
        for (const int slot : c.taken) {
            arena.tap(kLock);
            EXPECT_EQ(InfoIndicator.lockon_wz, slot) << c.ahead << ", " << c.strikes;
            arena.run(40); // The view turns to him.
        }
        arena.hold(kLock);
        arena.run(15);
        arena.hold(0);
    }
}

// Whoever misses his shot at one of those before him soon finds him again, however many there are beyond.
TEST(Lock, GoesRoundAmongThoseInReach) {
    Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1, kWzYW2A1, kWzYW2A1});
    arena.place(0, 0, 0);
    arena.place(4, 800, 3000);
    arena.place(5, -900, 3000);
    arena.place(6, 0, 7000); // nearest the middle, but too far
    arena.place(7, -900, 7500);
    arena.run(2);
    for (const int slot : {4, 5, 4, 5}) {
        arena.tap(kLock);
        EXPECT_EQ(InfoIndicator.lockon_wz, slot);
    }
}

// Of the one before him only the head shows, and of the other nothing.
TEST(Lock, APressThatFindsNobodyElseLeavesTheAimWhereItIs) {
    Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1},
                {{0, 1700, 300, 50, 100}, {-900, 1700, 300, 50, 600}});
    const _CTRL_WZ &wz = arena.place(0, 0, 0);
    arena.place(4, 0, 2000);
    arena.place(5, -1050, 2000);
    arena.run(2);
    arena.tap(kLock);
    arena.run(10);
    const VECTOR head = wz.bns.pos;
    ASSERT_LT(head.y, GmWzCentre(GmCtrlWzWork[4]).y - 10);
    for (int frame = 0; frame < 12; frame++) {
        arena.hold(frame % 4 ? 0 : kLock);
        arena.run();
        EXPECT_EQ(InfoIndicator.lockon_wz, 4);
        EXPECT_NEAR(wz.bns.pos.y, head.y, 1) << frame;
    }
}

TEST(Lock, ReachesEveryoneInThePictureByPressesTwoSecondsApart) {
    Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1, kWzYW2A1});
    arena.place(0, 0, 0);
    arena.place(4, 0, 2500);
    arena.place(5, 300, 3000);
    arena.place(6, -500, 2000);
    arena.run(2);
    std::set<int> reached;
    for (int press = 0; press < 3; press++) {
        arena.tap(kLock);
        reached.insert(InfoIndicator.lockon_wz);
        arena.run(2 * kFramesPerSecond);
    }
    EXPECT_EQ(reached, (std::set{4, 5, 6}));
}

// Whoever has found him by turning the view has him there.
TEST(Lock, TheViewGoesTheShortWayToTheTarget) {
    Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1});
    arena.place(0, 0, 0);
    arena.place(4, 1000, -1700);
    arena.hold(0, 0, 0, 1, 0);
    arena.run(36);
    arena.tap(kLock);
    arena.hold(0);
    ASSERT_EQ(InfoIndicator.lockon_wz, 4);
    float turned = 0, heading = Cmn_Cam_Ang.y;
    arena.run(60, [&] {
        turned += std::fabs(GmTurnTo(heading, Cmn_Cam_Ang.y));
        heading = Cmn_Cam_Ang.y;
    });
    EXPECT_LT(turned, 45 * kOneDegree);
}

TEST(Lock, SeesNoAircraftThroughTheLandship) {
    constexpr int kShip = 0, kTops[] = {2, 3, 4, 5}; // on its corners
    Arena arena({kWzTAVD1}, kStage06);
    giStopFlgOn(giGetSerialUnitAdd(kShip)); // or they would take off
    const VECTOR ship = giGetSerialUnitAdd(kShip)->unit->pos;
    const _CTRL_WZ &wz = arena.place(0, ship.x - 850, ship.z, kHalfTurn / 2);
    std::set<int> locked;
    for (int press = 0; press < 12; press++) {
        arena.run(2);
        arena.tap(kLock);
        if (wz.bns.target && wz.bns.target->think)
            locked.insert(wz.bns.target->think->id);
    }
    for (const int top : kTops) {
        const bool beyond = giGetSerialUnitAdd(top)->unit->pos.x > ship.x;
        EXPECT_EQ(locked.count(top), beyond ? 0u : 1u) << top;
    }
}

TEST(Lock, TakesATankWithItsTopAsOne) {
    Arena arena({kWzTAVC1}, kStage11);
    const auto rides = [](const _ISH_TARGET_INF *target) {
        return target && target->think && target->think->status & kThinkRides;
    };
    const _ISH_TARGET_INF *top = giGetTargetInfAll(nullptr);
    while (top && !rides(top))
        top = giGetTargetInfAll(top);
    ASSERT_TRUE(top);
    giActFlgOn(top->think->parent);
    const _CTRL_WZ &wz = arena.place(0, top->pos.x, top->pos.z - 1000);
    arena.run(2);
    arena.tap(kLock);
    ASSERT_TRUE(wz.bns.target);
    EXPECT_EQ(wz.bns.target->think, top->think->parent);
    arena.tap(kLock);
    EXPECT_FALSE(rides(wz.bns.target));
}

TEST(Lock, GoesOnToTheNextAircraftOfAFlock) {
    Arena arena({kWzTAVC1}, kStage02);
    constexpr int kFirst = 10, kFlock = 3, kTank = 40;
    for (int serial = kFirst; serial < kFirst + kFlock; serial++)
        giActFlgOn(giGetSerialUnitAdd(serial));
    const VECTOR &leader = giGetSerialUnitAdd(kFirst)->unit->pos;
    const _CTRL_WZ &wz = arena.place(0, leader.x, leader.z - 1500);
    arena.run(2);
    arena.tap(kLock);
    const _ISH_TARGET_INF *const first = wz.bns.target;
    ASSERT_TRUE(first && first->think);
    _ISH_THINKOBJ *const tank = giGetSerialUnitAdd(kTank); // It is nearer than any of them.
    giActFlgOn(tank);
    tank->unit->pos = wz.worldpos + VECTOR{0, 0, 800, 0};
    arena.run(2);
    giDeclineStatus(first->unit, -1);
    arena.run(3);
    ASSERT_TRUE(wz.bns.target && wz.bns.target->think);
    EXPECT_NE(wz.bns.target, first);
    EXPECT_EQ(wz.bns.target->think->num, first->think->num);
}

TEST(Lock, LeavesOutAircraftOverheadWhileTheBladeIsInHand) {
    constexpr int kFirst = 10, kFlock = 3, kNoSlot = -1;
    for (const uint16_t weapon : {kGunInHand, kBladeInHand}) {
        Arena arena({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1}, kStage02);
        for (int serial = kFirst; serial < kFirst + kFlock; serial++)
            giActFlgOn(giGetSerialUnitAdd(serial));
        const VECTOR leader = giGetSerialUnitAdd(kFirst)->unit->pos;
        arena.place(0, leader.x, leader.z - 1500).weapon_type = weapon;
        arena.place(4, leader.x, leader.z + 1000);
        arena.place(5, leader.x + 500, leader.z + 1000);
        arena.run(2);
        for (const int slot : {4, 5, weapon == kBladeInHand ? 4 : kNoSlot}) {
            arena.tap(kLock);
            EXPECT_EQ(InfoIndicator.lockon_wz, slot) << weapon;
            EXPECT_TRUE(GmCtrlWzWork[0]->bns.flag & kLockedOn);
        }
    }
}

TEST(Lock, TakesTheJammerThatThePlayerLooksAtHoweverLittleOfItShows) {
    Arena arena({kWzTAVC1}, kStage01);
    for (const _ISH_TARGET_INF *jammer = giGetTargetInf(nullptr); jammer; jammer = giGetTargetInf(jammer))
        for (int side = 0; jammer->kind == kVorxObject && side < 24; side++)
            for (const float away : {500.f, 1000.f, 1500.f, 2000.f}) {
                const float heading = float(side) * kHalfTurn / 12;
                const VECTOR at = jammer->pos - GmFacing(heading) * away;
                if (!giGetGroundInfoXZ(at.x, at.z))
                    continue;
                const _CTRL_WZ &wz = arena.place(0, at.x, at.z, heading);
                arena.run(12);
                arena.tap(kLock);
                EXPECT_EQ(wz.bns.target, jammer) << side << ", from " << away;
                arena.hold(kLock);
                arena.run(20); // lets go
                arena.hold(0);
            }
}

TEST(Lock, TakesABuildingOfTheEnemysAndHoldsItUntilItIsShotDown) {
    Arena arena({kWzTAVC1}, kStage05);
    const _ISH_TARGET_INF *hall = giGetTargetInf(nullptr);
    while (hall && hall->kind != kVorxObject)
        hall = giGetTargetInf(hall);
    ASSERT_TRUE(hall);
    const _CTRL_WZ &wz = arena.place(0, hall->pos.x, hall->pos.z - 1100);
    arena.run(2);
    arena.tap(kLock);
    hall = wz.bns.target; // or its neighbour
    ASSERT_TRUE(hall && hall->kind == kVorxObject);
    EXPECT_EQ(InfoIndicator.lockon_unit, hall->id);
    int frame = 0;
    EXPECT_GT(arena.until(
                  2000, [&] { return !wz.bns.target; }, [&] { arena.hold(frame++ % 2 ? kAttack : 0); }),
              0);
    EXPECT_TRUE(hall->unit->attr & kObjSpent);
}

TEST(Lock, EndsWithTheTargetOrFourSecondsAfterItWasSeen) {
    Duel duel(2000, kWzTAVC1, kWzYW2A1, {{1000, 1000, 200, 200, 500}});
    const auto unlocked = [&] { return !(duel.player.bns.flag & kLockedOn); };
    duel.tap(kLock);
    GmSetWzTrans(&duel.enemy, duel.at(2000, 2000));
    EXPECT_NEAR(duel.until(200, unlocked), 120, 3);
    duel.reset(2000);
    duel.tap(kLock);
    EXPECT_EQ(duel.until(100, unlocked), -1);
    GmCallWzDeadMotion(&duel.enemy);
    EXPECT_EQ(duel.until(5, unlocked), 1);
}

TEST(Lock, TheFixedGunsSightIsOnWhatItWouldHit) {
    Duel duel(2000, kWzTAVC1, kWzYW2A1, {{0, 1000, 200, 100, 500}});
    const auto ahead = [&] { return InfoIndicator.subsight_worldpos.z - duel.player.worldpos.z; };
    EXPECT_NEAR(ahead(), 900, 5);
    duel.reset(700);
    duel.tap(kLock);
    duel.run(20, [&] { duel.enemy.move = {1, 0, 0, 0}; });
    EXPECT_GT(InfoIndicator.subsight_worldpos.x, InfoIndicator.bns_pos.x + 10); // it leads
}

TEST(Lock, TheTargetAndAllOfThePlayersUnitAreInThePictureAndTheUnitNeverHidesIt) {
    constexpr struct {
        float distance, above;
    } kTargets[] = {{110, 0},     {200, 0},      {300, 0},    {450, 0},     {600, 0},    {1000, 0},
                    {3000, 0},    {400, 300},    {800, 1000}, {2000, 1000}, {300, -300}, {900, -1200},
                    {1600, -800}, {4000, -1500}, {100, -900}, {150, 600},   {150, 1800}};
    Duel duel(3000);
    for (const auto &[distance, above] : kTargets) {
        duel.reset(distance);
        duel.tap(kLock);
        _CTRL_WZ &higher = above > 0 ? duel.enemy : duel.player;
        int cut_off = 0;
        duel.run(40, [&] {
            higher.wzparam.trans.y = -std::fabs(above);
            higher.grav.vy = -1;
            cut_off += above >= 0 && !std::ranges::all_of(duel.player.part_sphere, shows);
        });
        EXPECT_EQ(cut_off, 0) << distance << ", " << above;
        const _CTRL_CAMERA &cam = *GmCtrlCameraWork;
        ISH_SENSOR sen = {{cam.world_pos, GmWzCentre(&duel.enemy)}, kEnemy};
        for (const _CTRL_WZ *wz : {&duel.player, &duel.enemy})
            EXPECT_TRUE(std::ranges::all_of(wz->part_sphere, shows)) << distance << ", " << above;
        EXPECT_FALSE(giWzLineAtari(&sen)) << distance << ", " << above;
    }
}

TEST(Lock, RockAtThePlayersBackDoesNotTakeTheTargetOutOfThePicture) {
    constexpr float kHall = 36000, kWall = 41000; // the north wall of the last hall
    Arena arena({kWzTAVA1, kNone, kNone, kNone, kWzHEBA1}, kStage09);
    for (const float back : {0.f, 200.f, 600.f})
        for (const float distance : {500.f, 900.f, 3000.f}) {
            arena.place(0, kHall, kWall - back, kHalfTurn);
            const _CTRL_WZ &enemy = arena.place(kEnemy, kHall, kWall - back - distance);
            arena.run(2);
            arena.tap(kLock);
            arena.run(45);
            EXPECT_TRUE(shows(GmWzCentre(&enemy))) << back << ", " << distance;
        }
}

TEST(Lock, ABankAtThePlayersBackDoesNotHideHim) {
    constexpr struct {
        float x, z, heading;
    } kUnderTheBank[] = {{16450, 8450, 0}, {22050, 8850, 0}, {22850, 12050, kHalfTurn}};
    Arena arena({kWzTAVC1}, kStage08);
    for (const auto &[x, z, heading] : kUnderTheBank) {
        const _CTRL_WZ &wz = arena.place(0, x, z, heading);
        arena.run(30);
        ISH_SENSOR sight = {{GmCtrlCameraWork->world_pos, GmWzCentre(&wz)}};
        EXPECT_FALSE(giGroundLineAtari(&sight)) << x << ", " << z;
    }
}

// ---- weapons ----

TEST(Weapons, EveryOneOfEveryTypeHitsAStandingTarget) {
    for (const int type : distinct_types()) {
        Duel duel(900, type, kWzYW2A1);
        _CTRL_WZ &wz = duel.player;
        for (_WEAPON *const weapon : {&wz.far, &wz.fix, &wz.special}) {
            duel.reset(900);
            GmWzFootMissileDispOnOff(&wz, true);
            const int kind = weapon->kind;
            if (kind < 0 || kind == WP_KUX_BLIND || kind == WP_HUW_BLIND)
                continue;
            duel.tap(kLock);
            if (weapon == &wz.special) {
                wz.far.wait = 100; // or the press would fire it
                duel.charge();
            } else {
                duel.hold(weapon == &wz.far ? kAttack : kFixed);
                duel.run(12);
                duel.hold(0);
            }
            EXPECT_GE(duel.until(150, [&] { return duel.hurt(); }), 0) << GmWzInfo[type].name << ": " << kind;
            EXPECT_GE(duel.until(150, [&] { return wz.status & kWzStanding && !(wz.effect_flag >> 16); }), 0)
                << kind;
            duel.run(100); // until all that it has thrown has gone off
        }
    }
}

TEST(Weapons, MagazinesAreReloadedUntilTheyRunOutButNeverForTheAI) {
    Duel duel(9000);
    for (_CTRL_WZ *const wz : {&duel.player, &duel.enemy}) {
        _WEAPON &gun = wz->far;
        const auto fire_last_round = [&] {
            gun.bullet = 1;
            wz->req |= kReqAttack;
            ASSERT_GE(duel.until(10, [&] { return gun.bullet == 0; }), 0);
        };
        gun.pack = 1;
        fire_last_round();
        EXPECT_EQ(duel.until(200, [&] { return gun.bullet == gun.bullet_max; }), gun.charge_max);
        fire_last_round();
        duel.run(200);
        EXPECT_EQ(bool(gun.flag & kWeaponEmpty), wz == &duel.player);
        EXPECT_EQ(gun.bullet, wz == &duel.player ? 0 : gun.bullet_max);
    }
}

TEST(Weapons, TheVulcanOverheatsAfterSixtyRounds) {
    Duel duel(9000);
    const _WEAPON &gun = duel.player.fix;
    duel.hold(kFixed);
    EXPECT_NEAR(duel.until(200, [&] { return gun.overheat > 0; }), 120, 1);
    duel.run(58);
    EXPECT_EQ(gun.bullet, gun.bullet_max - 60);
    duel.run(4);
    EXPECT_LT(gun.bullet, gun.bullet_max - 60);
}

TEST(Weapons, ACommonEnemyFallsToSixToNineBeams) {
    Duel duel(2000);
    duel.tap(kLock);
    int beams = 0;
    for (int frame = 0; frame < 1500 && duel.enemy.life > 0; frame++) {
        duel.hold(frame % 2 ? kAttack : 0);
        duel.run();
        beams += (duel.enemy.status & kWzHit) != 0;
    }
    EXPECT_EQ(duel.enemy.life, 0);
    EXPECT_GE(beams, 6);
    EXPECT_LE(beams, 9);
}

TEST(Weapons, AStepEscapesAShellThatRunningDoesNot) {
    Duel duel(2000, kWzTAVC1, kWzYW2D2);
    for (const bool steps : {false, true}) {
        duel.reset(2000);
        duel.enemy.want_wz = kPlayerSlot;
        duel.tap(kLock);
        duel.hold(0, 1, 0);
        duel.run(20);
        duel.enemy.req |= kReqAttack;
        duel.run(10);
        ASSERT_LT(duel.enemy.far.bullet, duel.enemy.far.bullet_max);
        if (steps) {
            duel.hold(0, -1, 0);
            duel.tap(kJump);
        }
        duel.run(40);
        EXPECT_EQ(duel.player.life == duel.player.life_max, steps);
    }
}

// ---- blows ----

TEST(Blows, EveryOneOfEveryTypeHitsAStandingTarget) {
    for (const int type : distinct_types())
        for (const int other : {kWzYW2A1, kWzTAVC1}) {
            Duel duel(200, type, other);
            SCOPED_TRACE(std::string(GmWzInfo[type].name) + " against " + GmWzInfo[other].name);
            const auto ready = [&](float distance) {
                duel.reset(distance);
                duel.draw_blade();
                duel.tap(kLock);
            };
            const auto lands = [&] {
                return duel.until(90, [&] { return duel.enemy.status & kWzHitByBlow; }) >= 0;
            };

            ready(180);
            for (int link = 0; link < (GmWzInfo[type].machine->gait == WZG_TRACKS ? 1 : 3); link++) {
                duel.tap(kAttack);
                duel.enemy.stagger = 0;
                duel.enemy.life = duel.enemy.life_max;
                EXPECT_TRUE(lands()) << "chain " << link;
            }
            for (const float distance : {300.f, 950.f}) {
                ready(distance);
                duel.tap(kAttack);
                EXPECT_TRUE(lands()) << "dash from " << distance;
            }
            if (GmkGetMeleeWindow(*GmWzInfo[type].machine, kBlowDashStab).pow >= 0) {
                ready(1300);
                duel.charge();
                EXPECT_TRUE(lands()) << "ram";
            }
            for (const float pace : {0.f, 0.6f}) {
                const auto strolls = [&] { duel.enemy.move = {pace, 0, 0, 0}; };
                ready(500);
                duel.tap(kJump);
                duel.run(25, strolls);
                duel.tap(kAttack);
                EXPECT_GE(duel.until(
                              90, [&] { return duel.enemy.status & kWzHitByBlow; }, strolls),
                          0)
                    << "plunge on a target at " << pace;
            }
            EXPECT_GE(duel.until(120, [&] { return duel.player.status & kWzStanding; }), 0);
        }
}

TEST(Blows, AChainDownsAndNobodyIsKeptHelplessForFourSeconds) {
    for (const auto &[own, other] : {std::pair{kWzTAVC1, kWzYW2A1}, {kWzYW2A1, kWzTAVC1}}) {
        Duel duel(180, own, other);
        SCOPED_TRACE(GmWzInfo[own].name);
        duel.draw_blade();
        duel.tap(kLock);
        int helpless = 0, longest = 0, blows = 0, first_down = 0;
        for (int frame = 0; frame < 900; frame++) {
            duel.hold(frame % 4 ? 0 : kAttack);
            duel.enemy.life = duel.enemy.life_max;
            duel.run();
            blows += (duel.enemy.status & kWzHit) != 0;
            if (duel.enemy.status & kWzDown && !first_down)
                first_down = blows;
            helpless = GmWzIsFree(&duel.enemy) ? 0 : helpless + 1;
            longest = std::max(longest, helpless);
        }
        EXPECT_EQ(first_down, 3);
        EXPECT_LE(longest, 120);
    }
}

TEST(Blows, AGuardIsRaisedAfterTheStrokeThatIsOnItsWay) {
    Duel duel(180);
    const _CTRL_WZ &player = duel.player;
    duel.enemy.flag |= kWzUndying;
    duel.draw_blade();
    duel.tap(kLock);
    for (int press = 0; press < 3; press++)
        duel.tap(kAttack);
    ASSERT_TRUE(player.status & kWzStriking);
    const int blow = player.act.blow;
    duel.hold(kGuard);
    ASSERT_GE(duel.until(60, [&] { return player.status & kWzGuarding; }), 0);
    EXPECT_EQ(player.act.blow, blow);
}

TEST(Blows, WhoeverHasHitCanGuardBeforeHisEnemyStrikesBack) {
    Duel duel(900);
    const _CTRL_WZ &player = duel.player;
    duel.enemy.flag |= kWzUndying;
    duel.draw_blade();
    duel.tap(kLock);
    duel.tap(kAttack);
    ASSERT_GE(duel.until(60, [&] { return duel.hurt(); }), 0);
    duel.hold(kGuard);
    EXPECT_GE(duel.until(8, [&] { return player.status & kWzGuarding; }), 0);
}

TEST(Blows, AGuardTakesBackTheStrokeThatAHitHasDelayed) {
    Duel duel(180);
    const _CTRL_WZ &player = duel.player;
    duel.draw_blade();
    duel.tap(kLock);
    hit(duel.player, 200);
    duel.run(2);
    ASSERT_TRUE(player.status & kWzFlinching);
    duel.tap(kAttack);
    duel.hold(kGuard);
    ASSERT_GE(duel.until(30, [&] { return player.status & (kWzGuarding | kWzStriking); }), 0);
    EXPECT_FALSE(player.status & kWzStriking);
}

TEST(Blows, AGuardEndsAStrokeWhileTheBladeIsRaisedAndAStrokeFollowsAGuard) {
    for (const float distance : {180.f, 900.f}) { // a stroke, and a dash
        Duel duel(distance);
        const _CTRL_WZ &player = duel.player;
        duel.draw_blade();
        duel.tap(kLock);
        duel.tap(kAttack);
        ASSERT_GE(duel.until(4, [&] { return player.status & kWzStriking; }), 0);
        duel.run(distance < 200 ? 0 : 10);
        duel.hold(kGuard);
        EXPECT_GE(duel.until(4, [&] { return player.status & kWzGuarding; }), 0);
        duel.hold(kGuard | kAttack);
        EXPECT_GE(duel.until(4, [&] { return player.status & kWzStriking; }), 0);
        duel.run(6);
        EXPECT_TRUE(player.status & kWzStriking);
    }
}

TEST(Blows, WhoeverHasStruckHisEnemyDownGetsAwayFromTheWreck) {
    for (const bool steps : {false, true}) {
        Duel duel(180);
        const _CTRL_WZ &player = duel.player;
        duel.draw_blade();
        duel.tap(kLock);
        duel.enemy.life = 1;
        int frame = 0;
        const auto hammers = [&] { duel.hold(frame++ % 4 ? 0 : kAttack); };
        ASSERT_GE(duel.until(
                      60, [&] { return duel.enemy.status & kWzDead; }, hammers),
                  0);
        ASSERT_TRUE(player.status & kWzStriking);
        duel.hold(steps ? kJump : 0, 0, 1);
        duel.run(5);
        EXPECT_TRUE(player.status & (steps ? kWzStepping : kWzMoving));
    }
}

// ---- damage ----

TEST(Damage, DependsOnPartGuardAndSide) {
    enum { kOpen, kGuards, kShieldGone, kFriend };
    constexpr struct {
        const char *what;
        int pow, stagger, part, from_degrees, how;
        int damage;
        uint64_t status;
    } kCases[] = {
        {"the trunk", 300, 0, 2, 0, kOpen, 100, kWzFlinching},
        {"the head", 300, 0, kPartHead, 0, kOpen, 125, kWzFlinching},
        {"a leg", 300, 0, 15, 0, kOpen, 80, kWzFlinching},
        {"a blast", 300, 0, kWholeUnit, 0, kOpen, 100, kWzFlinching},
        {"too light to flinch", 87, 0, 2, 0, kOpen, 29, kWzStanding},
        {"the lightest", 1, 0, 2, 0, kOpen, 1, kWzStanding},
        {"too much stagger", 99, 1001, 2, 0, kOpen, 33, kWzDown},
        {"too much, but faint", 30, 1001, 2, 0, kOpen, 10, kWzFlinching},
        {"the guard", 300, 3000, kPartHead, 65, kGuards, 15, kWzStanding | kWzHitOnGuard},
        {"past the guard", 300, 0, 2, -75, kGuards, 100, kWzFlinching},
        {"a broken shield", 300, 0, 2, 0, kShieldGone, 50, kWzStanding | kWzHitOnGuard},
        {"a friend's", 3000, 3000, 2, 0, kFriend, 0, kWzStanding},
        {"the most at once", 9000, 0, 2, 0, kOpen, 250, kWzFlinching},
    };
    Duel duel(3000);
    _CTRL_WZ &wz = duel.player;
    for (const auto &c : kCases) {
        duel.reset(3000);
        duel.hold(c.how == kGuards || c.how == kShieldGone ? kGuard : 0);
        duel.run(kWzGuardFrames);
        if (c.how == kShieldGone)
            wz.status |= kWzShieldBroken;
        if (c.how == kFriend)
            duel.enemy.belong = wz.belong;
        hit(wz, c.pow, c.stagger, c.part, float(c.from_degrees) * kOneDegree, &duel.enemy);
        duel.run();
        EXPECT_EQ(wz.life_max - wz.life, c.damage) << c.what;
        EXPECT_EQ(wz.status & (kWzActions | kWzHitOnGuard | kWzHit), c.status | kWzHit) << c.what;
        EXPECT_EQ(wz.attack_wz, &duel.enemy) << c.what;
        duel.run();
        EXPECT_FALSE(wz.status & kWzHit) << c.what;
    }
}

TEST(Damage, ShotsOfItsOwnFieldUnitsDoNone) {
    Duel duel(3000);
    for (const int side : {kQuirUnit, kVorxUnit}) {
        _ISH_THINKOBJ car = {};
        car.side = side;
        bul_hit_array.add({&duel.player,
                           kPartFirstTrunk,
                           300,
                           0,
                           {0, 0, -1, 0},
                           {WP_UNIT_MISSILE},
                           nullptr,
                           &car,
                           0,
                           0,
                           nullptr});
        duel.run();
        EXPECT_EQ(duel.player.life_max - duel.player.life, side == kQuirUnit ? 0 : 100);
    }
}

TEST(Damage, KeepsNobodyOnTheGround) {
    constexpr int kFaint = 3, kHard = 150;
    Duel duel(3000);
    const auto falls_within = [&](_CTRL_WZ &wz, int frames, int pow) {
        return duel.until(
                   frames, [&] { return wz.status & kWzDown; },
                   [&] {
                       wz.life = wz.life_max;
                       hit(wz, pow, 1200);
                   }) >= 0;
    };
    EXPECT_FALSE(falls_within(duel.player, 20, kFaint)); // Nothing so faint throws the player.
    duel.run(30);
    for (_CTRL_WZ *wz : {&duel.player, &duel.enemy}) {
        ASSERT_TRUE(falls_within(*wz, 2, kHard));
        ASSERT_GE(duel.until(150, [&] { return wz->status & kWzStanding; }), 0);
        EXPECT_FALSE(falls_within(*wz, 140, kHard));
        EXPECT_TRUE(falls_within(*wz, 20, kHard));
    }
}

TEST(Damage, FollowsTheStrengthThatTheMissionGives) {
    Duel duel(3000);
    duel.player.strength.lasts = 2;
    duel.enemy.strength.hurts = .4f;
    hit(duel.player, 300, 0, 2, 0, &duel.enemy);
    duel.run();
    EXPECT_EQ(duel.player.life_max - duel.player.life, 20);
}

TEST(Damage, NoMachineTakesMoreThanAQuarterOfThePlayersLifeAtOnce) {
    Duel duel(3000);
    hit(duel.player, 1450, 0, kPartFirstTrunk, 0, &duel.enemy);
    hit(duel.enemy, 1450, 0, kPartFirstTrunk, 0, &duel.player);
    duel.run();
    EXPECT_EQ(duel.player.life, duel.player.life_max * 3 / 4);
    EXPECT_LT(duel.enemy.life, duel.enemy.life_max / 2);
}

TEST(Damage, LessCountsOfWhatComesAllAtOnceUnlessThePlayerStands) {
    Duel duel(3000);
    const auto frames_to_live = [&](float stick) {
        duel.reset(3000);
        duel.hold(0, 0, stick);
        duel.run(10);
        return duel.until(
            900, [&] { return duel.player.life == 0; }, [&] { hit(duel.player, 300); });
    };
    const int standing = frames_to_live(0), running = frames_to_live(-1);
    EXPECT_GT(standing, 0);
    EXPECT_GT(running, 2 * standing);
}

TEST(Damage, AWrecksBlastLeavesThePlayerHisLastBitOfLife) {
    Duel duel(3000);
    for (_CTRL_WZ *wz : {&duel.player, &duel.enemy}) {
        wz->life = 3;
        hit(*wz, 400, 100, kWholeUnit, 0, nullptr, WP_NO_ATTACKER);
    }
    duel.run();
    EXPECT_EQ(duel.player.life, 1);
    EXPECT_EQ(duel.enemy.life, 0);
    duel.run(kFramesPerSecond);
    hit(duel.player, 300);
    duel.run();
    EXPECT_EQ(duel.player.life, 0) << "by anything else";
}

TEST(Damage, SomeHitsEndTheFramesDamageAndAFlinchShieldsTheNextFrames) {
    Duel duel(3000);
    _CTRL_WZ &wz = duel.player;
    hit(wz, 3, 0, 2, 0, nullptr, WP_TAV_VALCAN);
    hit(wz, 300);
    duel.run();
    EXPECT_EQ(wz.life, 999);
    hit(wz, 300);
    hit(wz, 300);
    duel.run();
    EXPECT_EQ(wz.life, 799);
    EXPECT_EQ(duel.until(
                  20, [&] { return wz.life < 799; }, [&] { hit(wz, 99, 2000), hit(wz, 300); }),
              6);
    EXPECT_EQ(wz.life, 766);
    EXPECT_GT(duel.until(
                  200, [&] { return wz.life < 766; }, [&] { hit(wz, 3); }),
              30);
    EXPECT_TRUE(wz.status & kWzStanding);
}

TEST(Damage, BrokenPiecesShowAndHamperUntilTheNextEntry) {
    Duel duel(9000);
    _CTRL_WZ &wz = duel.player;
    const auto shown = [&](int object) { return (wz.px3model->pObj[object].flg & kPx3Shown) != 0; };
    const int whole = kWzPiece[0].object, broken = GmWzInfo[wz.wztype].machine->broken[0];
    hit(wz, 960, 0, kPartHead);
    hit(wz, 1500, 0, kPartFirstLeg);
    duel.hold(0, 0, -1);
    duel.run(60);
    EXPECT_EQ(InfoIndicator.flag & (kInfoSensorBroken | kInfoArmsBroken | kInfoLegsBroken),
              kInfoSensorBroken | kInfoLegsBroken);
    EXPECT_EQ(InfoIndicator.bns_range, 2500);
    EXPECT_NEAR(GmLength(wz.diff_vct), 11 * 0.8, 0.01);
    EXPECT_TRUE(!shown(whole) && shown(broken));
    duel.reset(9000);
    EXPECT_TRUE(shown(whole) && !shown(broken));
}

TEST(Damage, TheDeadExplodeAndAreCountedUnlessTheMissionKeepsThem) {
    Duel duel(3000);
    _CTRL_WZ &wz = duel.enemy;
    wz.flag = kWzUndying | kWzWreckStays;
    hit(wz, 9000, 0, kPartFirstTrunk, 0, &duel.player);
    duel.run(10);
    EXPECT_EQ(wz.life, 1);
    EXPECT_TRUE(wz.status & kWzDown);
    ASSERT_GE(duel.until(200, [&] { return wz.status & kWzStanding; }), 0);
    duel.run(30); // Nothing hurts it as it gets up.
    wz.flag = kWzWreckStays;
    hit(wz, 9000);
    duel.run(400);
    EXPECT_EQ(wz.status & (kWzDead | kWzExploding | kWzStopped), kWzDead);
    EXPECT_TRUE(InfoIndicator.flag & kInfoEnemy);
    const auto is_in_view = [&] { return GmLength(GmCtrlCameraWork->target - GmWzCentre(&wz)) < 10; };
    EXPECT_TRUE(is_in_view());
    wz.flag = 0;
    EXPECT_NEAR(duel.until(200, [&] { return wz.status & kWzDestroyed; }), 100, 5);
    duel.run(10);
    EXPECT_TRUE(is_in_view());
    EXPECT_EQ(GmBrokenWzCount[kWzYW2A1], 1);
    EXPECT_FALSE(InfoIndicator.flag & kInfoEnemy);

    GmBrokenWzCount[kWzYW2A1] = UINT8_MAX;
    duel.reset(3000);
    hit(wz, 9000);
    ASSERT_GE(duel.until(400, [&] { return wz.status & kWzDestroyed; }), 0);
    EXPECT_EQ(GmBrokenWzCount[kWzYW2A1], UINT8_MAX);
}

// Missions end a duel with the player's hit on whoever has 1 per cent left. Nothing hits him while he lies.
TEST(Damage, OnlyThePlayerThrowsWhoeverIsToBeLetLive) {
    Arena arena({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYUBA1});
    arena.place(0, 0, 0), arena.place(1, 500, 0);
    _CTRL_WZ &ace = arena.place(kEnemy, 0, 1000, kHalfTurn);
    ace.flag = kWzUndying;
    ace.life = 1;
    for (int i = 0; i < 300; i++) {
        hit(ace, 900, 900, kPartFirstTrunk, 0, GmCtrlWzWork[1]);
        arena.run();
        ASSERT_FALSE(ace.status & kWzDown) << i;
    }
    hit(ace, 30, 0, kPartFirstTrunk, 0, GmCtrlWzWork[0]);
    arena.run();
    EXPECT_TRUE(ace.status & kWzHit && ace.attack_wz == GmCtrlWzWork[0]);
    EXPECT_TRUE(ace.status & kWzDown);
}

TEST(Damage, WhoeverGivesUpStaysDownAndIsOffTheMap) {
    Duel duel(3000);
    duel.enemy.status |= kWzDestroyed;
    duel.run(200);
    EXPECT_EQ(duel.enemy.motion.legs, WZ_YIELD);
    EXPECT_FALSE(InfoIndicator.flag & kInfoEnemy);

    duel.reset(3000);
    duel.enemy.flag = kWzUndying;
    hit(duel.enemy, 9000, 0, kPartFirstTrunk, 0, &duel.player);
    duel.run(10);
    duel.enemy.status |= kWzDestroyed;
    duel.run(200);
    EXPECT_EQ(duel.enemy.motion.legs, WZ_FALL) << "he lies already";
}

TEST(Damage, AWreckStandsInTheWayUntilItBursts) {
    Duel duel(300);
    const _CTRL_WZ &player = duel.player, &wreck = duel.enemy;
    hit(duel.enemy, 9000);
    duel.hold(0, 0, -1);
    float nearest = FLT_MAX;
    const auto note = [&] { nearest = std::min(nearest, GmLengthXZ(player.worldpos - wreck.worldpos)); };
    EXPECT_NEAR(duel.until(
                    200, [&] { return wreck.status & kWzDestroyed; }, note),
                102, 3);
    EXPECT_GT(nearest, 60);
    const float stopped = player.worldpos.z;
    duel.run(60);
    EXPECT_GT(player.worldpos.z - stopped, 300);
}

TEST(Damage, WhoeverHasGivenUpStandsInTheWay) {
    Duel duel(300);
    duel.enemy.status |= kWzDestroyed;
    duel.hold(0, 0, -1);
    float nearest = FLT_MAX;
    duel.run(100,
             [&] { nearest = std::min(nearest, GmLengthXZ(duel.player.worldpos - duel.enemy.worldpos)); });
    EXPECT_GT(nearest, 60);
}

// ---- signals ----

TEST(Signals, TheAreaWarningRepeatsOnlyForFramesBeyondTheLine) {
    Duel duel(3000);
    const int voice = GmStage->ai.warning_voice[kSideQuir].stream;
    const auto speaks = [&] {
        const bool asked = CikSDStream_check(voice);
        CikSDStream_reqclear(-1);
        return asked;
    };
    const VECTOR beyond = duel.at(Arena::kReach - 200, 0);
    EXPECT_EQ(duel.until(10, speaks), -1);
    duel.player.wzparam.trans = beyond;
    GmEventWait = true;
    EXPECT_EQ(duel.until(10, speaks), -1);
    GmEventWait = false;
    ASSERT_GE(duel.until(3, speaks), 0);
    EXPECT_EQ(duel.until(499, speaks), -1);
    duel.player.wzparam.trans = duel.at(0, 0);
    EXPECT_EQ(duel.until(1000, speaks), -1);
    duel.player.wzparam.trans = beyond;
    EXPECT_NEAR(duel.until(1000, speaks), 402, 1);
}

TEST(Signals, ThePadShakesForThePlayerAloneAndOnlyIfHeWishes) {
    Duel duel(3000);
    for (const int wishes : {0, 1})
        for (_CTRL_WZ *const wz : {&duel.enemy, &duel.player}) {
            duel.reset(3000);
            CmnSaveData->system.vibration_on = wishes;
            paxPad[0].actTime = 0;
            hit(*wz, 300);
            duel.run();
            EXPECT_EQ(paxPad[0].actTime > 0, wishes && wz == &duel.player);
        }
}

TEST(Signals, TheFieldIsHeardFromTheCameraAndTurnsWithIt) {
    Duel duel(3000);
    const auto heard = [&](float x, float z) {
        const VECTOR at = duel.at(x, z);
        CikSE_alloff();
        const bool asked = CikSE_on2(SE_GUARD, 0, &at.x, nullptr);
        return asked ? int(ikgSEQuePrologue.next->point.pan) : -1;
    };
    duel.place(0, 5000, 5000);
    duel.run(2);
    EXPECT_GT(heard(7000, 5000), 80);
    EXPECT_EQ(heard(-9000, -9000), -1);
    duel.place(0, 5000, 5000, kHalfTurn);
    duel.run(2);
    EXPECT_NEAR(heard(7000, 5000), 8, 8);
    CikSE_alloff();
}

TEST(Signals, AWingmansPanelTellsHowHeIs) {
    Arena arena({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1});
    arena.place(0, 0, 0);
    arena.place(kEnemy, 0, 2000);
    _CTRL_WZ &wingman = arena.place(1, 500, 0);
    const auto status = [&] {
        arena.run(5);
        return InfoIndicator.support_status[0];
    };
    EXPECT_EQ(status(), 7);
    wingman.want_wz = kEnemy;
    EXPECT_EQ(status(), 3);
    gm_WzAIData[1].flag = AI_SUPPORTING;
    EXPECT_EQ(status(), 4);
    wingman.life = 400;
    EXPECT_EQ(status(), 2);
    GmCallWzDeadMotion(&wingman);
    EXPECT_EQ(status(), 0);
    gm_WzAIData[1] = {};
}

// ---- scenes ----

TEST(Scenes, ShowAUnitWholeAndLeaveItWhereAndWhatItWas) {
    Duel duel(3000);
    _CTRL_WZ &wz = duel.enemy;
    const auto sensor_shown = [&] { return (wz.px3model->pObj[kWzPiece[0].object].flg & kPx3Shown) != 0; };
    wz.flag = kWzWreckStays;
    hit(wz, 9000, 0, kPartHead);
    duel.run(200);
    const VECTOR head = wz.part_sphere[kPartHead];
    COORDINATE elsewhere;
    paxCrdInit(nullptr, &elsewhere, nullptr);

    GmWzEnterScene(&wz, &elsewhere, wz.cra_addr, wz.ptn_addr);
    cr_Animation_pattern_update_frame(wz.px3model, 1);
    EXPECT_TRUE(sensor_shown());
    EXPECT_LT(GmLength((*paxPx3ModelGetLw(wz.px3model, WZJ_HIPS))[3]), 100);
    GmWzLeaveScene(&wz);
    duel.run();
    EXPECT_FALSE(sensor_shown());
    EXPECT_LT(GmLength(wz.part_sphere[kPartHead] - head), 2);
}

TEST(Scenes, ThePlayerFacesWhoeverStaysInTheBattle) {
    Duel duel(3000);
    GmSetWzTrans(&duel.enemy, duel.at(-2000, 0));
    for (_CTRL_WZ *wz : {&duel.player, &duel.enemy})
        wz->status |= kWzStopped; // as the scene has left them
    GmWzFaceBattle(&duel.player);
    EXPECT_NEAR(duel.player.wzparam.rotate.y, -kHalfTurn / 2, .01);
    GmWzFaceBattle(&duel.player, duel.at(2000, 0));
    EXPECT_NEAR(duel.player.wzparam.rotate.y, kHalfTurn / 2, .01);

    duel.player.bns.lockno_wz = duel.enemy.workno; // He was fighting it when the scene began.
    duel.player.bns.flag |= kLockedOn;
    GmWzFaceBattle(&duel.player, duel.at(0, 2000));
    EXPECT_NEAR(duel.player.wzparam.rotate.y, kHalfTurn / 2, .01);
    EXPECT_EQ(duel.player.bns.lockno_wz, duel.enemy.workno);
}
