// The weapons in the arena: what each strikes, how hard and when, and that it leaves nothing behind.
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/weapon/gmkbul.h"
#include "tests/gm/arena.h"
#include "tests/heap.h"
#include <gtest/gtest.h>
#include <ranges>

namespace {

constexpr int kEnemy = kFirstEnemySlot;
constexpr float kChest = -95;

struct Hit : _MK_BUL_HIT_STATUS {
    int frame; // from 1
};

int effects(MK_KIND kind = EFF_KINDS) {
    int count = 0;
    for (const _MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        count += kind == EFF_KINDS || obj->id == kind;
    return count;
}

// The arena's comes and goes, and would spoil the counts.
void end_sand_storm() {
    for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        if (obj->id == EFF_SAND_SMOKE)
            obj->flg &= ~EFFF_PERSISTENT;
    GmkResetEffect();
}

int lights() {
    return int(std::ranges::count(gmkLight.mp_stat, 1));
}

// Shots go from the origin, just before the player, along z to an enemy 1000 away. Neither heeds a hit.
struct Range : Arena {
    _CTRL_WZ &player, &enemy;
    _ISH_THINKOBJ battery = {};

    explicit Range(int own = kWzTAVC1, const std::vector<House> &houses = {})
        : Arena({own, kNoMachine, kNoMachine, kNoMachine, GmWzInfo[own].belong ? kWzTAVC1 : kWzYW2B1},
                houses),
          player(place(kPlayerSlot, 0, -120)), enemy(place(kEnemy, 0, 1000, kHalfTurn)) {
        battery.side = kQuirUnit;
        end_sand_storm();
        log(20);
    }

    VECTOR point(float x, float y, float z) const { return at(x, z) + VECTOR{0, y, 0}; }

    _MK_BUL_OBJ *fire(int kind, const VECTOR &from, const VECTOR &to) {
        _MK_BUL_DATA data;
        EXPECT_EQ(GmkSetBulletBaseData(&data, kind), 0);
        const COORDPARAM start = mkPlace(from);
        return GmkUserMakeBullet(nullptr, &start, to, data,
                                 kind < WP_FIELD_UNITS ? (void *)&player : &battery);
    }
    _MK_BUL_OBJ *fire(int kind) { return fire(kind, point(0, kChest, 0), point(0, kChest, 1000)); }

    // A hand that stands still.
    COORDINATE *hand(float y = kChest) {
        hand_prm = mkPlace(point(0, y, 0));
        paxCrdInit(nullptr, &hand_crd, &hand_prm);
        paxCrdSetYXZ(&hand_crd);
        return &hand_crd;
    }

    // All that is published in so many frames.
    std::vector<Hit> log(int frames, const std::function<void()> &pilot = {}) {
        std::vector<Hit> hits;
        for (int frame = 1; frame <= frames; frame++) {
            player.damage_wait = enemy.damage_wait = 2;
            run(1, pilot);
            for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array)
                hits.push_back({hit, frame});
        }
        return hits;
    }

private:
    COORDPARAM hand_prm;
    COORDINATE hand_crd;
};

std::vector<_MK_BUL_DATA> all_weapons() {
    std::vector<_MK_BUL_DATA> weapons;
    for (int kind = 0; kind < WP_NO_ATTACKER; kind++)
        if (_MK_BUL_DATA data; GmkSetBulletBaseData(&data, kind) == 0)
            weapons.push_back(data);
    return weapons;
}

// These go their own way: they fall.
bool goes_astray(const _MK_BUL_DATA &weapon) {
    return weapon.kind == WP_RUX_BOMB || weapon.bLobbed;
}

std::vector<int> column(const std::vector<Hit> &hits, auto field) {
    std::vector<int> values;
    for (const Hit &hit : hits)
        values.push_back(std::invoke(field, hit));
    return values;
}
using Ints = std::vector<int>;

ISH_OBJECT &breakable_house(int points) {
    ISH_OBJECT &house = giGetObjects()[0];
    house.attr &= ~kObjUnbreakable;
    house.arm[0] = int16_t(points);
    return house;
}

TEST(Bullets, EveryWeaponStrikesWhatItIsFiredAtOnceAndLeavesNothing) {
    Range range(kWzTAVC1, {{600, 650, 300, 150, 400}});
    range.place(kEnemy, 0, 500, kHalfTurn);
    range.log(20);
    const int standing = effects(), lit = lights(), blocks = heap_in_use().blocks;
    const std::vector<_MK_BUL_DATA> weapons = all_weapons();
    ASSERT_FALSE(weapons.empty());

    enum { kUnit, kHouse, kGround, kAir };
    const VECTOR muzzle = range.point(0, kChest, 0);
    const VECTOR aim[] = {range.point(0, kChest, 500), range.point(600, -200, 500), range.point(-300, 0, 0),
                          range.point(-500, -600, 0)};
    for (const _MK_BUL_DATA &weapon : weapons) {
        for (const int at : {kUnit, kHouse, kGround, kAir}) {
            SCOPED_TRACE(testing::Message() << "weapon " << weapon.kind << " at " << at);
            ISH_OBJECT &house = breakable_house(30000);
            ASSERT_TRUE(range.fire(weapon.kind, muzzle, aim[at]));
            std::vector<Hit> hits;
            for (int frames = 0; bul_obj_array && frames < 3200; frames += 50)
                std::ranges::copy(range.log(50), std::back_inserter(hits));
            EXPECT_FALSE(bul_obj_array);
            range.log(60);
            const int marks = effects(EFF_BMR_HIT) + effects(EFF_MACHINE_GUN_HIT);
            EXPECT_EQ(effects() - marks, standing);
            EXPECT_EQ(heap_in_use().blocks - 2 * marks, blocks);
            EXPECT_EQ(lights(), lit);
            if (goes_astray(weapon))
                continue;

            // In the air only a fuse ends in a record, unless the shell has been out of view for too long.
            const auto own =
                std::ranges::count_if(hits, [](const Hit &hit) { return hit.wz_obj_no != kWholeUnit; });
            EXPECT_EQ(own, at != kAir || (weapon.timer > 0 && weapon.timer <= 120));
            EXPECT_LE(std::ssize(hits) - own, at == kUnit && weapon.inflen > 0);
            EXPECT_EQ(std::ranges::count(hits, &range.enemy, &Hit::wz) > 0, at == kUnit);
            EXPECT_EQ(30000 - house.arm[0], at == kHouse ? weapon.pow : 0);
            for (const Hit &hit : hits) {
                EXPECT_EQ(std::tuple(hit.bul_kind, hit.pow, hit.pow_accm),
                          std::tuple(weapon.kind, weapon.pow, weapon.pow_accm));
                EXPECT_EQ(hit.user_wz, weapon.kind < WP_FIELD_UNITS ? &range.player : nullptr);
                EXPECT_EQ(hit.user_unit, weapon.kind < WP_FIELD_UNITS ? nullptr : &range.battery);
            }
        }
    }
}

TEST(Bullets, FlightsTakeTheirTime) {
    Range range;
    const struct {
        int kind;
        float aside, reach; // of the line of fire, from the enemy
        Ints frames, parts; // of the records: 1 a part of the enemy, kWholeUnit, 0 nobody
    } kCases[] = {
        {WP_TAV_RIFLE, 0, 1000, {4}, {1}},
        {WP_TAV_RIFLE, 0, 3000, {12}, {1}},
        {WP_YW2_CANNON, 0, 1000, {3}, {1}},
        {WP_YW2_CANNON, 150, 1000, {100}, {0}},
        {WP_TAV_BAZOOKA, 0, 300, {3, 3}, {1, kWholeUnit}},    // not armed yet
        {WP_TAV_BAZOOKA, 280, 1000, {9, 9}, {0, kWholeUnit}}, // the proximity fuse
        {WP_TAV_BAZOOKA, 340, 1000, {100}, {0}},              // a step aside escapes it
        {WP_UNIT_COLD_MEGA_BEAM, 0, 1000, {86}, {1}},         // it gathers first
        {WP_UNIT_VALCAN, 0, 2200, {}, {}},                    // beyond its range
    };
    for (const auto &c : kCases) {
        SCOPED_TRACE(testing::Message() << c.kind << " " << c.aside << " " << c.reach);
        range.place(kEnemy, c.aside, c.reach, kHalfTurn);
        range.log(2);
        range.fire(c.kind);
        const std::vector<Hit> hits = range.log(130);
        EXPECT_EQ(column(hits, &Hit::frame), c.frames);
        EXPECT_EQ(
            column(hits, [](const Hit &hit) { return hit.wz ? hit.wz_obj_no < 0 ? kWholeUnit : 1 : 0; }),
            c.parts);
    }
}

TEST(Bullets, WaterStopsOnlyAValcansRound) {
    for (const float surface : {200, 625}) { // far before the enemy, and in one step with it
        Range range(kWzTAVC1, {{0, surface, 300, 5, 400}});
        giGetObjects()[0].attr |= kObjWater;
        range.place(kEnemy, 0, 700, kHalfTurn);
        range.log(2);
        for (const int kind : {WP_TAV_RIFLE, WP_YW2_GUN, WP_YW2_CANNON, WP_YW1_MISSILE, WP_TAV_VALCAN}) {
            range.fire(kind);
            const std::vector<Hit> hits = range.log(30);
            ASSERT_FALSE(hits.empty()) << kind;
            EXPECT_EQ(hits.back().wz, kind == WP_TAV_VALCAN ? nullptr : &range.enemy) << kind;
        }
    }
}

TEST(Muzzles, AFieldUnitsFlashFollowsItsShotWhereverTheUnitLooks) {
    Range range;
    for (const auto &[weapon, flash, along] : {std::tuple{WP_UNIT_SHELL, EFF_MSLBAZ_MZL, 1},
                                               {WP_UNIT_GUN, EFF_MACHINE_GUN_MZL, 1},
                                               {WP_UNIT_VALCAN, EFF_VALCAN_MZL, -1}}) {
        _MK_BUL_DATA data;
        GmkSetBulletBaseData(&data, weapon);
        COORDINATE *const tank = range.hand();
        tank->param->rotate = {0.2f, 2, 0, 0};
        paxCrdSetYXZ(tank);
        const VECTOR dir =
            GmkUserMakeBullet(tank, &data.prm, range.point(-500, -300, 900), data, &range.battery)->dir;
        const auto *made = eff_obj_array;
        while (made->id != flash)
            made = made->next;
        MATRIX lw;
        paxCrdGetLw(const_cast<COORDINATE *>(&made->crd), &lw);
        EXPECT_NEAR(sceVu0Dot(GmUnit(lw[2]), dir), along, 0.001) << weapon;
        range.log(60);
    }
}

TEST(Bullets, AMissileTurnsTheShorterWayAtItsRate) {
    Range range;
    const struct {
        int kind;
        float yaw, wanted;
        int steps;
        float then;
    } kCases[] = {
        {WP_YW2_MISSILE, 0, 1, 1, 0},       {WP_YW2_MISSILE, 0, 1, 2, 0.05},
        {WP_YW2_MISSILE, 0, 0.03, 3, 0.03}, {WP_YW2_MISSILE, 3, -3, 5, 3.2f - 2 * kHalfTurn},
        {WP_YW2_MISSILE, 0, 3, 20, 0.25}, // its target is behind it when its first five frames are over
        {WP_XO1_MISSILE, 0, -1, 11, 0},     {WP_XO1_MISSILE, 0, -1, 13, -0.12},
        {WP_UNIT_MISSILE, 0, 1, 60, 0},
    };
    for (const auto &c : kCases) {
        const VECTOR from = range.point(0, -2000, 0);
        _MK_BUL_OBJ *missile = range.fire(c.kind, from, from + GmFacing(c.yaw) * 1000);
        missile->target = from + GmFacing(c.wanted) * 1e6;
        range.log(c.steps);
        EXPECT_NEAR(missile->prm.rotate.y, c.then, 1e-3) << c.kind << " after " << c.steps;
        GmkResetBullet();
    }
}

TEST(Bullets, AMissileFollowsAUnitUntilItIsDead) {
    Range range;
    for (const bool dead : {false, true}) {
        range.place(kEnemy, 900, 2500, kHalfTurn);
        if (dead)
            GmCallWzDeadMotion(&range.enemy);
        range.fire(WP_FIK_MISSILE, range.point(0, -600, 0), range.point(0, -600, 2500))->buldat.target_wz =
            &range.enemy;
        EXPECT_EQ(std::ranges::count(range.log(110), &range.enemy, &Hit::wz) > 0, !dead);
    }
}

TEST(Bullets, TubesTakeTurnsAndAMissileWithoutOneLeavesForItsAim) {
    Range range(kWzWUFA1);
    const auto launch = [&](int kind) {
        _MK_BUL_DATA data;
        GmkSetBulletBaseData(&data, kind);
        return GmkUserMakeBullet(range.hand(), &data.prm, range.point(5000, kChest, 0), data, &range.player);
    };
    for (const auto &[rounds, z] : {std::pair{6, -17.6f}, {5, -9.7f}, {3, 11.2f}}) {
        range.player.fix.bullet = rounds;
        const _MK_BUL_OBJ *missile = launch(WP_WUF_MISSILE);
        EXPECT_NEAR(missile->prm.trans.z - range.at(0, 0).z, z, 0.01);
        EXPECT_NEAR(missile->dir.y, -1, 0.001);
    }
    EXPECT_NEAR(launch(WP_YW1_MISSILE)->dir.x, 1, 0.001);
}

TEST(Bullets, NobodysShotStrikesNothingAndNorDoesOneInAScene) {
    Range range;
    range.fire(WP_TAV_BAZOOKA)->user = {};
    EXPECT_TRUE(range.log(30).empty());
    GmStageFlg = STG_MIDDLE_SCENE;
    range.fire(WP_TAV_RIFLE);
    EXPECT_TRUE(range.log(30).empty());
}

TEST(Bullets, AGatheringBeamGoesWithItsShooter) {
    Range range;
    const int standing = effects();
    range.fire(WP_FOD_MEGA_BEAM);
    range.log(40);
    EXPECT_TRUE(GmkIsFiringMegaBeam(range.battery)) << "its guns hold still for that long";
    range.battery.status |= kThinkDestroyed;
    EXPECT_TRUE(range.log(1).empty());
    EXPECT_FALSE(bul_obj_array);
    EXPECT_FALSE(GmkIsFiringMegaBeam(range.battery));
    EXPECT_EQ(effects(), standing);
}

TEST(Bullets, WhatIsTroddenDownStopsNoShot) {
    for (const int kind : {WP_TAV_RIFLE, WP_TAV_BAZOOKA, WP_YW2_GUN, WP_TAV_VALCAN}) {
        Range range(kWzTAVC1, {{0, 400, 10, 10, 400}});
        ISH_OBJECT &post = breakable_house(1);
        post.attr |= kObjTopples;
        range.fire(kind);
        EXPECT_EQ(std::ranges::count(range.log(30), &range.enemy, &Hit::wz), 1) << kind;
        EXPECT_TRUE(post.attr & kObjBroken) << kind;
    }
}

TEST(Bullets, OnlyTheNewestMarksStayAndOnlyWhileTheirWallDoes) {
    Range range(kWzTAVC1, {{0, 700, 300, 100, 400}});
    for (int i = 0; i < 20; i++) {
        range.fire(WP_YW2_GUN);
        range.fire(WP_TAV_RIFLE);
        range.log(10);
    }
    EXPECT_EQ(effects(EFF_MACHINE_GUN_HIT), 16);
    EXPECT_EQ(effects(EFF_BMR_HIT), 8);
    giGetObjects()[0].effect |= kObjEffBreaking;
    range.log(2);
    EXPECT_EQ(effects(EFF_MACHINE_GUN_HIT) + effects(EFF_BMR_HIT), 0);
}

TEST(HitTable, ARecordIsPublishedOnceAndNeverInAPassage) {
    Range range;
    GmkMakeHitSaberStatus({.pow = 1});
    GmkMakeHitBulletStatus({.pow = 2, .bul_kind = WP_NO_ATTACKER, .user_wz = &range.player});
    range.log(1);
    EXPECT_EQ(GmkGetSaberStatus(1)->pow, 1);
    EXPECT_FALSE(GmkGetSaberStatus(0));
    EXPECT_FALSE(GmkGetBulletStatus(1)->user_wz);
    GmStageFlg = STG_BATTLE_TO_CLEAR;
    EXPECT_TRUE(range.log(1).empty());

    GmStageFlg = STG_BATTLE;
    GmkMakeHitBulletStatus({});
    GmkResetBullet();
    for (int i = 0; i < 130; i++)
        range.fire(WP_YW2_CANNON);
    EXPECT_EQ(column(range.log(10), &Hit::frame), Ints(127, 3));
}

TEST(HitTable, TheAiSeesAUnitsBulletsFromAnAgeOn) {
    Range range;
    range.fire(WP_TAV_BAZOOKA);
    range.fire(WP_UNIT_SHELL);
    range.log(2);
    range.fire(WP_TAV_RIFLE);
    for (const auto &[age, expected] :
         {std::pair{0, Ints{WP_TAV_RIFLE, WP_TAV_BAZOOKA}}, {2, {WP_TAV_BAZOOKA}}}) {
        Ints seen;
        GmkGetWZBulInfo_StandBy();
        while (const _MK_BUL_WZINFO *info = GmkGetWZBulInfo(&range.player, age))
            seen.push_back(info->kind);
        EXPECT_EQ(seen, expected);
    }
}

TEST(HitTable, StageTwoCountsEachFighterOnce) {
    Range range;
    const STAGE *arena_stage = std::exchange(GmStage, &kStage02);
    GmEveHuvCount = 0;
    for (const auto &[kind, points, count] :
         {std::tuple{WP_TAV_BAZOOKA, 0, 0}, {WP_TAV_RIFLE, 5, 0}, {WP_TAV_VALCAN, 0, 1}}) {
        ISH_OBJECT body = {.arm = {int16_t(points)}};
        _ISH_THINKOBJ fighter = {.num = kTypeHuv, .unit = &body};
        for (int i = 0; i < 2; i++)
            GmkMakeHitBulletStatus({.bul_kind = kind, .unit = &fighter});
        GmkBulletMain();
        EXPECT_EQ(GmEveHuvCount, count) << kind;
    }
    GmkResetBullet();
    GmStage = arena_stage;
}

// The blows of one chain at an enemy that stands within reach.
std::vector<Hit> chain(Range &range) {
    range.place(kEnemy, 0, 10, kHalfTurn);
    range.tap(PAD_TRIANGLE);
    range.tap(PAD_L2);
    range.log(45);
    int frame = 0;
    std::vector<Hit> hits = range.log(150, [&] {
        range.hold(frame++ % 4 || range.player.weapon_status == kBlowCont3 ? 0 : uint32_t{PAD_CIRCLE});
    });
    hits.resize(std::min<size_t>(hits.size(), 4));
    return hits;
}

TEST(CloseCombat, EachBlowOfAChainStrikesOnceWithItsOwnPower) {
    const struct {
        int type;
        bool vyre;
        int kind, third;
        Ints pow;
    } kCases[] = {
        {kWzTAVC1, false, ML_TAV_SABER, ML_TAV_SABER, {550, 440, 520, 600}},
        {kWzXO1A1, true, ML_XO1_SABER, ML_XO1_SABER, {1040, 840, 1000, 1160}},
        {kWzYW2B1, true, ML_YW2_HEAT, ML_YW2_HEAT, {330, 260, 310, 360}},
        {kWzQOVA1, false, ML_QOV_RIGHT, ML_QOV_LEFT, {460, 460, 460, 690}},
    };
    for (const auto &c : kCases) {
        SCOPED_TRACE(GmWzInfo[c.type].name);
        Range range(c.type);
        GmWzVyreSystemOnOff(&range.player, c.vyre);
        const std::vector<Hit> hits = chain(range);
        EXPECT_EQ(column(hits, &Hit::pow), c.pow);
        EXPECT_EQ(column(hits, &Hit::act_kind), (Ints{kBlowNormal, kBlowCont1, kBlowCont2, kBlowCont3}));
        EXPECT_EQ(column(hits, &Hit::saber_kind), (Ints{c.kind, c.kind, c.third, c.kind}));
        for (const Hit &hit : hits)
            EXPECT_EQ(std::tuple(hit.wz, hit.bUseSaber), std::tuple(&range.enemy, 1));
    }
}

TEST(CloseCombat, ABlowThatLandsCutsAndOneThatIsCaughtOnlyRings) {
    for (const bool guards : {false, true}) {
        Range range;
        range.place(kEnemy, 0, 20, kHalfTurn);
        const auto guard = [&] { range.enemy.req |= guards ? uint64_t{kReqGuard} : 0; };
        range.tap(PAD_TRIANGLE);
        range.run(45, guard);
        range.tap(PAD_CIRCLE);
        int cuts = 0, rings = 0;
        range.run(30, [&] {
            guard();
            cuts += effects(EFF_SABER_HIT) > 0;
            rings += effects(EFF_RING) > 0;
        });
        EXPECT_EQ(std::pair(cuts > 0, rings > 0), std::pair(!guards, guards));
    }
}

TEST(CloseCombat, ThePlayersSaberGivesLightFromItsIgnitionUntilItIsPutAway) {
    Range range;
    const auto shines = [] {
        return std::ranges::any_of(std::span(gmkLight.mplgt, kMkLights), [](const _paxPx3PLGT &light) {
            return light.col[0].x == 2 && light.col[0].y == 1.6f;
        });
    };
    range.tap(PAD_TRIANGLE);
    EXPECT_NEAR(range.until(60, shines), 30 + 7, 1);
    range.tap(PAD_TRIANGLE);
    EXPECT_TRUE(shines());
    range.run(10);
    EXPECT_FALSE(shines());
}

TEST(Chains, AnEmptyThrowFliesRestsAndComesBack) {
    const struct {
        int kind;
        uint32_t out, returns;
        int frames_out, frames_back;
    } kCases[] = {
        {WP_TAV_HAMMER, kWzEffHammerOut, kWzEffHammerReturns, 13 + 7, 14},
        {WP_VEQ_WHIP, kWzEffWhipOut, kWzEffWhipReturns, 19 + 7, 13},
        {WP_VEQ_WHIP_CHARGED, kWzEffWhipOut, kWzEffWhipReturns, 23 + 11, 14},
    };
    Range range(kWzTAVC3);
    for (const auto &c : kCases) {
        const VECTOR sky = range.point(0, -1000, 500);
        ASSERT_EQ(c.kind == WP_TAV_HAMMER ? GmkMakeHalvekHammer(&range.player, range.hand(), sky)
                                          : GmkMakeEmberLash(&range.player, range.hand(), sky, c.kind),
                  0);
        int out = 0, back = 0;
        EXPECT_TRUE(range
                        .log(60,
                             [&] {
                                 out += bool(range.player.effect_flag & c.out);
                                 back += bool(range.player.effect_flag & c.returns);
                             })
                        .empty());
        EXPECT_EQ(std::pair(out, back), std::pair(c.frames_out, c.frames_back)) << c.kind;
        EXPECT_EQ(effects(EFF_TAV_HMR) + effects(EFF_EMBER_LASH), 0);
    }
    EXPECT_EQ(GmkMakeEmberLash(&range.player, range.hand(), {}, WP_VEQ_GUN), -1);

    // A scene doesn't leave the unit waiting for it.
    GmkMakeHalvekHammer(&range.player, range.hand(), {});
    GmkResetEffect();
    EXPECT_EQ(range.player.effect_flag & (kWzEffHammerOut | kWzEffHammerBack), kWzEffHammerBack);
}

TEST(Chains, TheHammerBreaksThroughAWallAndLosesPower) {
    Range range(kWzTAVC3, {{0, 300, 300, 20, 400}});
    const ISH_OBJECT &house = breakable_house(30000);
    GmkMakeHalvekHammer(&range.player, range.hand(), range.point(0, kChest, 1000));
    std::vector<Hit> hits = range.log(5);
    EXPECT_EQ(30000 - house.arm[0], 330 + 323 + 316);
    giGetObjects()[0].attr |= kObjNoHit;
    std::ranges::copy(range.log(40), std::back_inserter(hits));
    EXPECT_EQ(column(hits, &Hit::pow), (Ints{323, 316, 309, 309}));
    EXPECT_EQ(hits.back().wz, &range.enemy);
}

TEST(Chains, TheWhipWritesARecordInEveryFrameFromItsHitOn) {
    Range range(kWzVEQB1);
    GmkMakeEmberLash(&range.player, range.hand(), range.point(0, kChest, 1000), WP_VEQ_WHIP_CHARGED);
    const std::vector<Hit> hits = range.log(40);
    ASSERT_EQ(column(hits, &Hit::frame), (Ints{11, 12, 13, 14, 15, 16, 17, 18, 19, 20}));
    EXPECT_EQ(std::tuple(hits[0].wz, hits[0].pow, hits[0].bul_kind),
              std::tuple(&range.enemy, 620, WP_VEQ_WHIP));
    EXPECT_FALSE(hits.back().wz);
}

TEST(Thrown, ACrackerBlastsFourTimesAndAGrenadeOnce) {
    Range range(kWzYW1A1);
    range.place(kEnemy, 0, 1200, kHalfTurn);
    ASSERT_EQ(GmkMakeCracker(&range.player, range.hand(), range.point(0, kChest, 1200)), 0);
    std::vector<Hit> hits = range.log(60);
    ASSERT_FALSE(hits.empty());
    EXPECT_EQ(std::tuple(hits[0].frame, hits[0].wz, hits[0].bul_kind),
              std::tuple(31, &range.enemy, WP_YW1_CRACKER));

    // Its blasts lie from 100 to 300 above, where they can't miss a unit that is as big as this.
    GmkMakeCracker(&range.player, range.hand(), range.point(0, kChest, 1200));
    const float height = std::exchange(range.enemy.coll_height, 250);
    hits = range.log(60);
    std::erase_if(hits, [](const Hit &hit) { return hit.wz_obj_no != kWholeUnit; });
    EXPECT_EQ(column(hits, &Hit::frame), (Ints{32, 35, 38, 41}));
    range.enemy.coll_height = height;

    range.place(kEnemy, 0, 1760, kHalfTurn);
    GmkMakeGrenade(&range.player, range.hand(-50), range.point(0, -90, 1760));
    hits = range.log(60);
    EXPECT_EQ(column(hits, &Hit::frame), (Ints{19, 19}));
    EXPECT_EQ(column(hits, &Hit::pow), (Ints{215, 215}));
    GmkMakeGrenade(&range.player, range.hand(), range.point(0, -2000, 1760));
    EXPECT_TRUE(range.log(22).empty());
    EXPECT_EQ(effects(EFF_CRACKER) + effects(EFF_GRENADE), 0);
}

TEST(Thrown, AMineThatTouchesSetsTheChainOffAndNoneLiesAtTheOrigin) {
    for (const int thrower : {kWzYAZA1, kWzYW2B1}) {
        Range range(thrower);
        ASSERT_EQ(GmkMakeChainMine(&range.player, range.hand(-150), range.point(0, kChest, 1000)), 0);
        const std::vector<Hit> hits = range.log(90);
        ASSERT_GT(hits.size(), 3u);
        EXPECT_EQ(hits[0].pow, 500);
        for (const Hit &hit : hits | std::views::drop(1))
            EXPECT_EQ(std::pair(hit.pow, (hit.frame - hits[0].frame) % 3), std::pair(55, 0));
        EXPECT_EQ(effects(EFF_CHAIN_MINE), 1);
        EXPECT_TRUE(range.log(1000).empty()) << "a spent chain is harmless";
        EXPECT_EQ(effects(EFF_CHAIN_MINE), 0);
    }
}

TEST(Shocks, TheElectricFieldShocksInEveryFrameAndLeavesOtherHitsAlone) {
    Range range;
    range.place(kEnemy, 150, 0);
    const int lit = lights();
    ASSERT_EQ(GmkMakeBorvuSpark(range.hand(-400), &range.battery), 0);
    std::vector<Hit> hits = range.log(60);
    GmkMakeHitBulletStatus({.wz = &range.enemy, .pow = 99, .bul_kind = WP_TAV_HAMMER});
    GmkEffectMain();
    std::ranges::copy(range.log(100), std::back_inserter(hits));
    EXPECT_EQ(
        std::erase_if(hits, [](const Hit &hit) { return hit.pow == 99 && hit.bul_kind == WP_TAV_HAMMER; }),
        1u);
    EXPECT_EQ(column(hits, &Hit::pow), Ints(119, 6));
    EXPECT_EQ(lights(), lit);
}

TEST(Shocks, TheBlindLastsTheLongerTheNearerItFacesTheCamera) {
    Range range(kWzTAVC1);
    EXPECT_EQ(GmkMakeBlind(&range.player), -1);
    range.enemy.wztype = kWzKUXA1;
    const auto lasts = [&](float distance, float heading) {
        range.enemy.wzparam.trans = Cmn_Cam_Pos + VECTOR{0, 0, distance};
        range.enemy.wzparam.rotate.y = heading;
        gmkCamDir = {0, 0, 1};
        EXPECT_EQ(GmkMakeBlind(&range.enemy), 0);
        int frames = 0;
        for (; effects(EFF_BLIND) && frames < 1000; frames++)
            GmkEffectMain();
        return frames;
    };
    EXPECT_EQ(lasts(1500, kHalfTurn), 30 + 20 + 1);
    EXPECT_EQ(lasts(1500, 0), 30 + 2 + 1);
    EXPECT_LT(lasts(0, kHalfTurn), 5 * 30);
    range.enemy.wztype = kWzYW2B1;
}

TEST(Shocks, TheBlindTakesTheSightOfWhoeverFacesIt) {
    Range range(kWzHUWA1);
    for (const auto &[distance, heading, dazzled] :
         {std::tuple{1000.f, kHalfTurn, true}, {1000, 0, false}, {6000, kHalfTurn, false}}) {
        range.place(kEnemy, 0, distance, heading);
        range.log(10);
        EXPECT_TRUE(GmWzSees(&range.enemy, &range.player, nullptr));
        ASSERT_EQ(GmkMakeBlind(&range.player), 0);
        EXPECT_EQ(GmWzSees(&range.enemy, &range.player, nullptr), !dazzled) << distance << " " << heading;
        range.log(150);
    }
}

TEST(Weapons, AChargedShotStrikesWithAFlashThatFadesInFifteenSteps) {
    Range range;
    const auto flashes = [&](int weapon) {
        range.fire(weapon);
        return range.until(20, [] { return effects(EFF_BULLET_HIT) > 0; }) >= 0;
    };
    EXPECT_FALSE(flashes(WP_TAV_RIFLE));
    ASSERT_TRUE(flashes(WP_TAV_RIFLE_CHARGED));
    EXPECT_EQ(range.until(30, [] { return !effects(EFF_BULLET_HIT); }), 15);
    range.enemy.status |= kWzGuarding;
    EXPECT_FALSE(flashes(WP_TAV_RIFLE_CHARGED)) << "a guard catches it";
}

TEST(Weapons, NothingIsMadeWithoutTheRuntime) {
    _MK_BUL_DATA data;
    _CTRL_WZ wz = {};
    EXPECT_EQ(GmkSetBulletBaseData(&data, WP_TAV_HAMMER), -1);
    ASSERT_EQ(GmkSetBulletBaseData(&data, WP_TAV_RIFLE), 0);
    EXPECT_FALSE(GmkUserMakeBullet(nullptr, &data.prm, {}, data, nullptr));
    EXPECT_EQ(GmkMakeCracker(&wz, nullptr, {}), -1);
    EXPECT_EQ(GmkMakeHalvekHammer(&wz, nullptr, {}), -1);
    EXPECT_FALSE(GmkMakeBlade(nullptr, nullptr, ML_TAV_SABER, true));
}

} // namespace
