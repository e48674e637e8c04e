// The effects, on the disc's own data: the runtime's rules, particles, machines' effects, breaking objects,
// pattern events and the stages' own effects; and the arithmetic and the checks of files.
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/cmn/cik_sdcore.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_weff.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/flow/gmsetup.h"
#include "prg/gm/weapon/gmkbul.h"
#include "prg/ima/ptn_game.h"
#include "tests/gm/effect_cases.h"
#include "tests/heap.h"
#include <fstream>
#include <gtest/gtest.h>
#include <numeric>

namespace {

constexpr int kEnemy = kFirstEnemySlot;

std::vector<_MK_EFF_OBJ *> all_of_kind(MK_KIND kind) {
    std::vector<_MK_EFF_OBJ *> found;
    for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        if (obj->id == kind)
            found.push_back(obj);
    return found;
}
int count(MK_KIND kind) {
    return int(all_of_kind(kind).size());
}

int screen_effects(int window = kMkNearWindow) {
    int running = 0;
    for (const _paxWinEFFECT *node = paxWinGetPointer(window)->pAddEffect; node; node = node->pNext)
        running++;
    return running;
}

// All that an effect can hold.
struct Held {
    int objects = 0, blocks = heap_in_use().blocks;
    int lights = std::accumulate(gmkLight.mp_stat, gmkLight.mp_stat + kMkLights, 0);
    int distortions = screen_effects();
    uint64_t particles = gmk_mkEffParticle01_nPtcl;

    Held() {
        for (const _MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
            objects++;
    }
    bool operator==(const Held &) const = default;
    friend std::ostream &operator<<(std::ostream &out, const Held &held) {
        return out << held.objects << " objects, " << held.blocks << " blocks, " << held.lights << " lights, "
                   << held.distortions << " distortions, " << held.particles << " particles";
    }
};

// The player looks along +z, over level ground.
struct Level : Arena {
    _CTRL_WZ &player = place(0, 0, 0);

    explicit Level(const std::vector<int> &types = {kWzTAVC1}) : Arena(types) {
        GmStageFlg = STG_START_SCENE; // Nothing draws this field, so in the battle all would be out of sight.
        mkEffDeleteObject2(all_of_kind(EFF_SAND_SMOKE).at(0));
        GmkResetEffect();
        run(2);
    }
    COORDPARAM ahead() const { return mkPlace(at(0, 600)); }
};

// The same in a stage's own field, which knows what the camera sees.
struct Town : Arena {
    static constexpr float kX = 13850, kZ = 19000;
    _CTRL_WZ &player = place(0, kX, kZ);

    explicit Town(const std::vector<int> &types = kEffectCast, const STAGE &stage = kStage01)
        : Arena(types, stage) {
        run(3);
    }
    _CTRL_WZ &before_player(int slot, float far = 600) { return place(slot, kX, kZ + far); }
};

// Sounds are played, and heard where the camera is, for as long as this lives.
struct Ears {
    static constexpr int kLayer = 38;

    Ears() {
        CmnAddProc(kLayer, 1, "CikSoundMain", CikSoundMain, 0);
        CikSetListenPosition(&Cmn_Cam_Pos.x);
    }
    ~Ears() { CmnDelProc(0, kLayer, 1); }
};

bool a_loop_sounds() {
    return std::ranges::any_of(std::span(ikgSEWork, ikgSEWorkMax), [](const IK_SEWORK_tag &sound) {
        return sound.flag != SE_FREE && _ik_getSEInfo(sound.call_num)->loopFlag;
    });
}

// ---- the runtime ----

TEST(EffectRuntime, MakersMakeNothingWithoutIt) {
    const _MK_EFF_PARTICLE particles{};
    EXPECT_FALSE(mkMakeParticle(nullptr, &kMkIdentity, {}, PTCL_SMOKE, 0));
    EXPECT_FALSE(GmkMakeExplosion(nullptr, &kMkIdentity, &particles));
    EXPECT_FALSE(GmkMakeCutIn(1, 1, 1));
    EXPECT_EQ(GmkGetMPLgtIndex(), -1);
}

// A kind whose step is whatever the test says.
using Act = void (*)(_MK_EFF_OBJ *);
int probe(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<Act>(obj, proc,
                              {.make = [](_MK_EFF_OBJ *, Act &act) { return act != nullptr; },
                               .main = [](_MK_EFF_OBJ *obj, Act &act) { act(obj); }});
}
_MK_EFF_OBJ *make_probe(Act act, const void *owner = nullptr, COORDINATE *parent = nullptr) {
    gmk_eff_func_tbl[EFF_BLIND] = probe;
    return GmkMakeEffect(EFF_BLIND, &kMkIdentity, parent, &act, owner);
}
void idle(_MK_EFF_OBJ *) {}

TEST(EffectRuntime, AStepMayMakeAndDeleteOthers) {
    Level level;
    static int made;
    const int oldest = make_probe(idle)->index;
    make_probe(idle, &made);
    make_probe(idle, &made);
    EXPECT_FALSE(make_probe(nullptr));
    const int busy = make_probe(
                         [](_MK_EFF_OBJ *obj) {
                             mkEffDeleteObject3(&made); // the two that would be stepped next, and itself
                             made = make_probe(idle)->index;
                             EXPECT_TRUE(mkEffFindObject(obj));
                         },
                         &made)
                         ->index;
    EXPECT_EQ(busy, oldest + 4) << "a refused make uses up a handle";

    level.run();
    ASSERT_EQ(count(EFF_BLIND), 2);
    EXPECT_EQ(mkEffFindObject2(oldest)->frm, 1);
    EXPECT_EQ(mkEffFindObject2(made)->frm, 0) << "its first step is in the next frame";
}

TEST(EffectRuntime, RowsThatDontAllFitAreGivenBack) {
    Level level;
    constexpr int kHuge = 5 << 20;
    const HeapUse before = heap_in_use();
    EXPECT_FALSE(mkMalloc2D(8, kHuge, 1));
    EXPECT_EQ(heap_in_use().blocks, before.blocks);
    void **const rows = mkMalloc2D(3, 4, sizeof(VECTOR));
    ASSERT_TRUE(rows);
    mkFree(std::exchange(rows[2], nullptr)); // The table ends there.
    mkFree2D(rows, 3);
    EXPECT_EQ(heap_in_use().blocks, before.blocks);
}

TEST(EffectRuntime, PhasesDecideWhatStepsAndWhatOutlivesAScene) {
    Level level;
    const auto sun = [] { return GmkEvent_MakeLensFlare({0, -9, 9, 1}, {1, 1, 1, 0}, 160, 2)->index; };
    const int of_scene = sun();
    GmStageFlg = STG_BATTLE;
    const int of_battle = sun();
    const _MK_EFF_OBJ *const passing = make_probe(idle);
    for (const auto &[phase, paused, steps] : {std::tuple{STG_BATTLE, false, 1},
                                               {STG_BATTLE, true, 0},
                                               {STG_MIDDLE_SCENE, false, 1},
                                               {STG_BATTLE_TO_MIDDLE, false, 0},
                                               {STG_RESULT, false, 0}}) {
        const int before = passing->frm;
        GmStageFlg = phase;
        CmnSysFlg = paused ? kSysPaused : 0;
        level.run();
        EXPECT_EQ(passing->frm - before, steps) << phase << (paused ? ", paused" : "");
    }
    GmkEffAfterEvent();
    EXPECT_TRUE(mkEffFindObject2(of_battle));
    EXPECT_FALSE(mkEffFindObject2(of_scene));
    EXPECT_EQ(count(EFF_BLIND), 0);
}

TEST(EffectRuntime, WhatHungOnADeletedObjectStaysInItsPlace) {
    Level level;
    _MK_EFF_OBJ *const parent = make_probe(idle), *const child = make_probe(idle, nullptr, &parent->crd);
    const int light = GmkGetMPLgtIndex();
    mkSetMPLgt(light, {{0, 5, 0, 1}, {1, 1, 1, 0}, 100, 1}, &parent->crd);
    parent->prm.trans = {70, 0, 0, 1};
    paxCrdUpdate(&parent->crd);
    ASSERT_EQ(mkWorldPos(&child->crd).x, 70);
    mkEffDeleteObject2(parent);
    EXPECT_FALSE(child->crd.super || gmkLight.mplgt[light].pSuper[0]);
    EXPECT_EQ(mkWorldPos(&child->crd).x, 70);
    EXPECT_EQ(gmkLight.mplgt[light].pos[0].x, 70);
}

// Each is run to its end, and once more cut short by a reset; both times with a pause in the middle.
TEST(EffectRuntime, NoKindLeavesAnythingBehind) {
    Town town;
    const auto settle = [&] {
        for (_CTRL_WZ *wz : GmCtrlWzWork)
            if (wz && wz != &town.player)
                wz->status |= kWzStopped;
        town.run(160);
        return Held();
    };
    const Ears ears;
    bool heard_a_loop = false;
    const Held before = settle();
    for (const EffectCase &effect : kEffectCases)
        for (const bool cut_short : {false, true}) {
            SCOPED_TRACE(std::string(effect.name) + (cut_short ? ", cut short" : ""));
            const int newest = make_probe([](_MK_EFF_OBJ *obj) { obj->flg |= EFFF_FINISHED; })->index;
            effect.make(town.before_player(effect.slot));
            ASSERT_NE(town.until(300, [&] { return count(effect.kind) > 0; }), -1);
            town.run(4);
            heard_a_loop |= a_loop_sounds();
            CmnSysFlg = kSysPaused;
            town.run(3);
            CmnSysFlg = 0;
            if (cut_short)
                GmkResetEffect();
            town.run(effect.frames);
            for (const MK_KIND endless : {EFF_LENS_FLARE, EFF_SAND_SMOKE, EFF_TERMEK})
                for (_MK_EFF_OBJ *obj : all_of_kind(endless))
                    if (obj->index > newest)
                        mkEffDeleteObject2(obj);
            EXPECT_EQ(settle(), before);
            EXPECT_EQ(GmLength(gmkLight.dlgt->col[kMkOwnLight]), 0);
            EXPECT_FALSE(a_loop_sounds());
        }
    EXPECT_TRUE(heard_a_loop);
}

// ---- particles ----

TEST(Particles, OnlyListsWithAnOwnerGoOnUntilTheyAreEnded) {
    constexpr std::array kEndless = {PTCL_SAND_DRIFT, PTCL_MISSILE_TRAIL, PTCL_EXHAUST,
                                     PTCL_HOVER_DUST, PTCL_LAUNCH_SMOKE,  PTCL_MUZZLE_SMOKE,
                                     PTCL_BACKBLAST,  PTCL_HOVER_SAND,    PTCL_CHIMNEY};
    Level level;
    const COORDPARAM prm = level.ahead();
    ASSERT_EQ(gmk_particle_list.size(), PTCL_COUNT);
    for (const int list : make_explosion_table)
        EXPECT_FALSE(gmk_particle_list[list].empty()) << list;
    for (int list = 0; list < PTCL_COUNT; list++) {
        const int handle = mkMakeParticle(nullptr, &prm, {}, list, PTCLF_BURST)->index;
        const auto over = [=] { return !mkEffFindObject2(handle); };
        if (std::ranges::count(kEndless, list)) {
            level.run(100);
            mkEffDemandFinish(handle);
        }
        const int most = list == PTCL_SMOKE_COLUMN ? 1200 : 130; // It smoulders for half a minute.
        EXPECT_NE(level.until(most, over), -1) << "list " << list;
    }
    EXPECT_EQ(gmk_mkEffParticle01_nPtcl, 0u);
    EXPECT_FALSE(mkMakeParticle(nullptr, &prm, {}, PTCL_COUNT, 0));
    EXPECT_FALSE(GmkMakeParticle(prm.trans, 1, 0));
}

// One still particle after another, from a pack that the test can change.
struct OwnPack {
    _MKPTCLGRP01_PACK pack{};
    _MKCHDAT changes{-1, 0, 0, 0, 0, 0, {}, {}};

    explicit OwnPack(int particles) {
        pack.grp.nptcl = pack.grp.ptcl_ofs = particles;
        pack.grp.ptcl_scl.min = {10, 10, 0, 0};
        pack.grp.ptcl_alph.min = {0, 128, 16, 8};
        pack.xt = 1;
    }
    _MK_EFF_OBJ *make(const COORDPARAM &prm, uint32_t flg) const {
        const _MK_EFF_PTCLGRP01 group{&pack, flg | PTCLF_ALWAYS, {}, 0};
        return GmkMakeEffect(EFF_PARTICLE01, &prm, nullptr, &group, nullptr);
    }
};

// The particles that the effects queue now.
std::vector<_paxPriGT4L> drawn_quads() {
    std::vector<_paxPriGT4L> quads;
    paxMainBegin();
    const _paxPriQUE *item = paxPriInfo.pQueCurrent;
    for (mkDrawEffect(); item != paxPriInfo.pQueCurrent; item++)
        if (auto *first = static_cast<const _paxPriGT4L *>(item->pPrim); (first->id >> 16 & 0xff) == kPriGT4L)
            std::copy_if(first, first + item->num, back_inserter(quads),
                         [](auto &quad) { return quad.flg & kPriDrawn; });
    paxMainDraw();
    return quads;
}

TEST(Particles, GrowFadeAndStayBehindTheirEmitter) {
    Level level;
    OwnPack one(1);
    one.pack.grp.init_func = PTCL_BORN_ONCE;
    one.pack.grp.ptcl_sclspd.min = {2, 0, 0, 0};
    COORDPARAM prm = level.ahead();
    prm.scale = {2, 0, 1, 1}; // flat: there is nothing to divide by along y
    _MK_EFF_OBJ *const group = one.make(prm, PTCLF_FACING);
    level.run(8, [&] {
        group->prm.trans += {10, 10, 0, 0};
        paxCrdUpdate(&group->crd);
    });
    const _paxPriGT4L quad = drawn_quads().at(0);
    EXPECT_EQ(quad.c0.a, 128);
    EXPECT_EQ(quad.v3.x, 5 + 8 * 3);
    EXPECT_EQ(quad.pos.x, -80 / 2);
    EXPECT_EQ(quad.pos.y, 0);
    EXPECT_EQ(level.until(99, [handle = group->index] { return !mkEffFindObject2(handle); }), 24 - 8);
}

TEST(Particles, AWreckSmouldersInFewPuffsThatRiseOneByOne) {
    Level level;
    const COORDPARAM prm = level.ahead();
    mkMakeParticle(nullptr, &prm, {}, PTCL_SMOKE_COLUMN, PTCLF_BURST | PTCLF_ALWAYS);
    level.run(600);
    const std::vector<_paxPriGT4L> puffs = drawn_quads();
    EXPECT_GT(puffs.size(), 8u);
    EXPECT_LT(puffs.size(), 16u);
    const auto [low, high] = std::ranges::minmax(puffs, {}, [](auto &puff) { return puff.pos.y; });
    EXPECT_GT(high.pos.y - low.pos.y, 250) << "They don't rise together.";
}

TEST(Particles, DustIsAShadeOfItsGround) {
    Town town({kWzTAVC1});
    GmkResetEffect();
    OwnPack dust(1);
    dust.pack.tcnt = 1;
    dust.pack.grp.ptcl_col.min = {64, 64, 64, 0};
    const COORDPARAM prm = mkPlace(town.player.worldpos + VECTOR{0, -50, 600, 0});
    dust.make(prm, PTCLF_FACING);
    town.run(2);
    const VECTOR ground = giGetGroundDust(prm.trans.x, prm.trans.z);
    const auto [r, g, b, a] = drawn_quads().at(0).c0;
    EXPECT_NEAR(r, ground.x / 2, 1);
    EXPECT_NEAR(g, ground.y / 2, 1);
    EXPECT_NEAR(b, ground.z / 2, 1);
    EXPECT_GT(g, b) << "the meadow is green";
}

// The point lights that fall on what the effects queue now.
std::vector<_paxPLIGHT> lights_on_smoke() {
    std::vector<_paxPLIGHT> lights;
    paxMainBegin();
    const _paxPriQUE *item = paxPriInfo.pQueCurrent;
    for (mkDrawEffect(); item != paxPriInfo.pQueCurrent; item++)
        if (auto *packet = static_cast<const _paxPriPLGT *>(item->pPrim);
            (packet->id >> 16 & 0xff) == kPriPLGT)
            lights.insert(lights.end(), &packet->pLgt[0], &packet->pLgt[packet->num]);
    paxMainDraw();
    return lights;
}

TEST(Particles, FlamesAndTheEffectsLightsFallOnSmokeNearThem) {
    Level level;
    OwnPack smoke(1), fire(1);
    smoke.pack.abr = fire.pack.abr = kMkMix;
    fire.pack.xt = 1 << TEX_FLAME;
    const COORDPARAM here = level.ahead();
    smoke.make(here, PTCLF_FACING);
    level.run(3);
    EXPECT_TRUE(lights_on_smoke().empty());

    const VECTOR beside = here.trans + VECTOR{30, 0, 0, 0}, far = here.trans + VECTOR{0, 0, 5000, 0};
    fire.make(mkPlace(beside), PTCLF_FACING);
    fire.make(mkPlace(far), PTCLF_FACING);
    level.run(3);
    const std::vector<_paxPLIGHT> lights = lights_on_smoke();
    ASSERT_EQ(lights.size(), 1u) << "the far one gives nothing, and no light falls on fire";
    EXPECT_NEAR(lights[0].pos.x, beside.x, 1);
    EXPECT_GT(lights[0].col.x, lights[0].col.z);

    for (int i = 0; i < kPriPLights; i++)
        mkSetMPLgt(GmkGetMPLgtIndex(), {here.trans + VECTOR{0, -100, 0, 0}, {0, 0, 9, 0}, 100, 1}, nullptr);
    const std::vector<_paxPLIGHT> brighter = lights_on_smoke();
    EXPECT_EQ(brighter.size(), size_t(kPriPLights));
    EXPECT_TRUE(std::ranges::all_of(brighter, [](const _paxPLIGHT &light) { return light.col.z > 1; }));
    for (int i = 0; i < kPriPLights; i++)
        GmkReleaseMPLgtIndex(i);
}

TEST(Particles, GroupsShareTheBudget) {
    Level level;
    const OwnPack many(500);
    for (int i = 0; i < 4; i++)
        many.make(level.ahead(), PTCLF_BURST);
    EXPECT_EQ(gmk_mkEffParticle01_nPtcl, 1501u) << "the last finds a scene's budget used up";
    GmStageFlg = STG_BATTLE;
    level.run();
    EXPECT_NEAR(int(drawn_quads().size()), kMkParticlesOfBattle, 4);
}

TEST(Particles, AStageWithFewHalvesAllButTheImportant) {
    Town town({kWzTAVC1}, kStage10);
    GmkResetEffect();
    const OwnPack seven(7);
    seven.make(kMkIdentity, 0);
    seven.make(kMkIdentity, PTCLF_IMPORTANT);
    EXPECT_EQ(gmk_mkEffParticle01_nPtcl, 3u + 7u);
    EXPECT_EQ(gmk_particle_max, 500);
}

// ---- machines ----

TEST(MachineEffects, EveryTypeHasItsBurnersAndRaisesDustAsItGoes) {
    for (int type = 0; type < kWzTypes; type++) {
        SCOPED_TRACE(GmWzInfo[type].name);
        Town town({type});
        town.run(40);
        const auto lit = [] { return GmLength(gmkLight.plgt_super->col[kMkOwnLight]) > 0; };
        EXPECT_GE(count(EFF_BURNER), 2);
        EXPECT_FALSE(lit());
        town.hold(0, 0, -1);
        town.run(20);
        EXPECT_NE(town.until(40, [] { return count(EFF_PARTICLE01) > 0; }), -1);
        town.hold(PAD_CROSS);
        EXPECT_NE(town.until(30, lit), -1);
        town.hold(0);
        EXPECT_NE(town.until(90, [&] { return !lit(); }), -1);
    }
}

TEST(MachineEffects, TheLostPlayersWreckBurstsOnce) {
    Level level;
    GmStageFlg = STG_GAME_OVER;
    level.player.life = 0;
    GmCallWzDeadMotion(&level.player);
    int bursts = 0, latest = 0;
    level.run(700, [&] {
        for (const _MK_EFF_OBJ *wave : all_of_kind(EFF_BULLET_HIT))
            bursts += std::exchange(latest, std::max(latest, wave->index)) < wave->index;
    });
    EXPECT_EQ(bursts, 1);
}

// The test says what the machine does and what it stands on, so only the effects and the sounds run.
TEST(MachineEffects, SkirtsAndTracksSoundAndRaiseDustByGroundAndAction) {
    constexpr int kFirm = 0, kSand = 3, kWater = 5;
    struct Moment {
        uint64_t status;
        int ground;
        bool loop;
        int new_clouds;
    };
    // clang-format off
    const std::pair<int, std::vector<Moment>> machines[] = {
        {kWzBUQB1, {{kWzStanding, kFirm, false, 0}, {kWzStanding | kWzTurning, kFirm, true, 0}, {kWzMoving, kFirm, true, 1},
                    {kWzStepping, kFirm, false, 0}, {kWzMoving, kSand, true, 1}, {kWzMoving, kWater, false, 1},
                    {kWzStanding, kWater, false, 0}, {kWzMoving, kFirm, true, 1}, {kWzJumping | kWzInAir, kFirm, false, 0}}},
        {kWzKUXA1, {{kWzStanding, kSand, true, 1}, {kWzMoving, kWater, false, 1}, {kWzMoving, kFirm, true, 1},
                    {kWzJumping | kWzInAir, kFirm, true, 0}, {kWzLanding, kFirm, true, 1}, {kWzDead, kFirm, false, 0}}},
    };
    // clang-format on
    for (const auto &[type, moments] : machines) {
        Town town({type});
        const Ears ears;
        town.run(40);
        for (int row = 1; const auto &[status, ground, loop, new_clouds] : moments) {
            SCOPED_TRACE(testing::Message() << GmWzInfo[type].name << ", moment " << row++);
            const int newest = eff_obj_array->index;
            town.player.status = status;
            town.player.grd_info = ground;
            for (int frame = 0; frame < 30; frame++) { // a sound takes time to die away
                paxMainBegin();
                GmkEffectMain();
                CikSoundMain();
                paxMainDraw();
            }
            EXPECT_EQ(a_loop_sounds(), loop);
            EXPECT_EQ(std::ranges::count_if(all_of_kind(EFF_PARTICLE01_ARRAY),
                                            [=](auto *obj) { return obj->index > newest; }),
                      new_clouds);
        }
    }
}

TEST(MachineEffects, AnExplosionHurtsTheOtherSideAndLeavesOtherBlowsAlone) {
    Town town;
    _CTRL_WZ &wreck = town.before_player(kEnemy, 300),
             &comrade = town.place(kEnemy + 1, Town::kX + 200, Town::kZ + 300);
    town.run();
    wreck.effect_flag |= kWzEffExplode;
    town.run(82);
    GmkMakeHitBulletStatus({&comrade, 3, 77, 11, {}, {WP_TAV_RIFLE}, &town.player, nullptr, 0, 0, nullptr});
    GmkEffectMain();
    ASSERT_EQ(bul_hit_array_tmp.num, 2);
    const auto &shot = bul_hit_array_tmp.record[0], &blast = bul_hit_array_tmp.record[1];
    EXPECT_EQ(std::tuple(shot.pow, shot.bul_kind, shot.user_wz), std::tuple(77, WP_TAV_RIFLE, &town.player));
    EXPECT_EQ(std::tuple(blast.wz, blast.pow, blast.pow_accm), std::tuple(&town.player, 400, 100));
    EXPECT_EQ(std::tuple(blast.bul_kind, blast.user_wz), std::tuple(WP_NO_ATTACKER, nullptr));
    EXPECT_EQ(count(EFF_PIECE), 32);
    EXPECT_EQ(town.until(30, [&] { return wreck.effect_flag & kWzEffExploded; }), 100 - 82);
}

// A foot that has been put into the sea hasn't travelled there.
TEST(MachineEffects, RipplesLieOnTheWaterOrOnTheStagesOwnLevel) {
    for (const std::optional<float> level : {std::optional<float>(), {70}}) {
        const STAGE &s = kStage04;
        const EFFECTS effects{.ripple_level = level};
        Town town({kWzTAVC1}, {s.number, s.flow, s.missions, s.scenes, s.field, s.field_units, effects, s.ai,
                               s.radio, s.map});
        const auto landing = s.missions[0].script.entries()[0]->root[0].points()[0];
        town.player.status |= kWzStopped;
        town.run();
        GmkResetEffect();
        const VECTOR bed = town.place(0, landing.x, landing.z).worldpos;
        town.run();
        ASSERT_TRUE(giIsWaterGround(town.player.grd_info));
        EXPECT_EQ(count(EFF_RING), 0);
        town.hold(0, 0, -1);
        town.run(20);
        VECTOR surface;
        ASSERT_TRUE(mkFindWater(surface, bed - VECTOR{0, 500, 0, 0}, bed));
        ASSERT_GT(count(EFF_RING), 2);
        EXPECT_NEAR(all_of_kind(EFF_RING)[0]->prm.trans.y, level.value_or(surface.y) - 1, .1f);
    }
}

TEST(MachineEffects, AJointThatAModelLacksIsNamed) {
    Level level;
    EXPECT_DEATH(mkJoint(level.player.px3model, 500), "TAVC1.*joint 500");
    EXPECT_DEATH(GmkMakeWzBrokenParts(&level.player, -1), "TAVC1.*object -1");
}

// ---- the field ----

TEST(Breaking, AnObjectEndsOneStateOnAndWhereItStood) {
    Town town;
    ISH_OBJECT &house = *object_that(BREAK_HOUSE);
    const ISH_OBJECT whole = house;
    const std::span<const int32_t> table = bfo;
    for (int sequence = BREAK_NONE; sequence < BREAK_SEQUENCES; sequence++)
        for (const bool cut_short : {false, true}) {
            SCOPED_TRACE(testing::Message() << "sequence " << sequence << (cut_short ? ", cut short" : ""));
            const std::vector<int32_t> all(table.size(), sequence);
            bfo = all;
            ASSERT_EQ(GmkBreakFieldObject(&house), 0);
            EXPECT_EQ(GmkBreakFieldObject(&house), -1);
            const bool moves = sequence >= BREAK_HOUSE && sequence <= BREAK_TOPPLE;
            bool moved = false;
            town.run(23, [&] { // a fortress burns before it sinks, and a tree is down by then
                moved |= house.pos.y != whole.pos.y || house.ang.x != whole.ang.x;
            });
            EXPECT_EQ(moved, moves);
            if (cut_short)
                GmkBreakFieldObject_ToNext(&house);
            EXPECT_NE(town.until(90, [] { return !count(EFF_BREAK_FIELD_OBJECT) && !count(EFF_EVENT); }), -1);
            EXPECT_EQ(house.attr & kObjState, 1u);
            EXPECT_EQ(std::tuple(house.pos.y, house.ang.x, house.ang.z, house.effect),
                      std::tuple(whole.pos.y, whole.ang.x, whole.ang.z, whole.effect));
            house = whole;
            bfo = table;
        }
}

// Its wreck's smoke would stand there for half a minute.
TEST(Breaking, NothingIsLeftWhereAFallingAircraftIsBlownUp) {
    Town town({kWzTAVC1}, kStage02);
    _ISH_THINKOBJ &jet = *std::ranges::find(giGetFieldUnits(), kTypeHuv, &_ISH_THINKOBJ::num);
    giActFlgOn(&jet);
    for (const bool falls : {false, true}) {
        EXPECT_EQ(bool(jet.status & kThinkCrashing), falls);
        giDeclineStatus(jet.unit, -1);
        town.run(3);
    }
    EXPECT_TRUE(jet.status & kThinkDestroyed);
    EXPECT_EQ(count(EFF_EVENT), 0);
}

TEST(Breaking, AGreatThingBurnsOnTheSideThatIsSeen) {
    Town town;
    ISH_OBJECT &house = *object_that(BREAK_HOUSE);
    const std::span<const int32_t> table = bfo;
    const std::vector<int32_t> all(table.size(), BREAK_SHIP);
    bfo = all;
    Cmn_Cam_Pos = giGetObjectCenterPos(&house) + VECTOR{300, -200, -900, 0};
    const int newest = eff_obj_array->index;
    GmkBreakFieldObject(&house);
    GmkEffectMain();
    GmkEffectMain();
    const std::vector<_MK_EFF_OBJ *> blasts = all_of_kind(EFF_PARTICLE01_ARRAY);
    ASSERT_GT(blasts.at(0)->index, newest);
    const VECTOR at = mkWorldPos(&blasts[0]->crd), beyond = at + GmUnit(at - Cmn_Cam_Pos) * 5;
    ISH_SENSOR sight{{Cmn_Cam_Pos, beyond}};
    ASSERT_TRUE(giObjectLineAtari(house, &sight));
    EXPECT_LT(GmLength(sight.cp - at), 1);
    bfo = table;
}

TEST(Breaking, ASequenceWaitsOutAScene) {
    Town town;
    ISH_OBJECT &house = *object_that(BREAK_HOUSE);
    giDeclineStatus(&house, -1);
    town.run(10);
    const float sunk = house.pos.y;
    GmStageFlg = STG_MIDDLE_SCENE;
    GmkResetEffect();
    town.run(60);
    EXPECT_EQ(house.pos.y, sunk);
    GmStageFlg = STG_BATTLE;
    town.run(30);
    EXPECT_EQ(house.attr & kObjState, 1u);
}

TEST(Breaking, TheLandBattleshipHasOnePlume) {
    Town town;
    ISH_OBJECT hull{};
    _ISH_THINKOBJ ship{};
    ship.unit = &hull;
    town.run(3, [&] { GmkMakeTermekEffect(&ship); });
    EXPECT_EQ(count(EFF_TERMEK), 1);
    mkEffDeleteObject3(&ship);
}

// ---- the stages' own ----

TEST(StageEffects, TheDesertShimmersButNotInAPauseOrAScene) {
    Town town({kWzTAVC1}, kStage02);
    const auto strength = [] {
        return static_cast<_paxWEffHEATWAVE *>(
                   paxWinEffectGetWork(paxWinGetPointer(kMkNearWindow)->pAddEffect))
            ->pow;
    };
    const _MK_EFF_OBJ &sun = *all_of_kind(EFF_LENS_FLARE).at(0);
    CmnSysFlg = kSysPaused;
    town.run();
    EXPECT_EQ(strength(), 0);
    CmnSysFlg = 0;
    GmkEffBeforeEvent();
    town.run(3);
    EXPECT_EQ(screen_effects(), 0);
    EXPECT_FALSE(sun.flg & EFFF_VISIBLE);
    GmkEffAfterEvent();
    town.run(100);
    ASSERT_EQ(screen_effects(), 1);
    EXPECT_EQ(strength(), 1);
    EXPECT_TRUE(sun.flg & EFFF_VISIBLE);
    EXPECT_GT(count(EFF_PARTICLE01), 0) << "the sand blows again";
}

// The sum over the lower half of the picture, where the ground is.
uint64_t brightness_of_ground(Arena &arena) {
    static gs::Picture shown;
    arena.watch();
    arena.run(4);
    gs::show(machine::panel().gs_memory, machine::panel().display, shown);
    arena.watch(false);
    uint64_t sum = 0;
    for (const uint32_t pixel :
         std::span(shown.pixel, size_t(shown.width * shown.height)).subspan(shown.width * shown.height / 2))
        sum += (pixel & 0xFF) + (pixel >> 8 & 0xFF) + (pixel >> 16 & 0xFF);
    return sum;
}

TEST(StageEffects, FlareBombsFollowOneAnotherAndLightTheNight) {
    Town town({kWzTAVC1}, kStage03);
    town.run(6);
    const uint64_t lit = brightness_of_ground(town);
    const VECTOR bomb = all_of_kind(EFF_FLARE_BOMB).at(0)->prm.trans;
    EXPECT_NEAR(mkGetDistanceXZ(bomb, town.player.worldpos), 3700, 710);
    EXPECT_GT(gmkLight.dlgt->col[kMkOwnLight].x, .5f);
    EXPECT_NEAR(sceVu0Dot(gmkLight.dlgt->vec[kMkOwnLight], GmUnit(bomb - town.player.worldpos)), 1, 1e-3);
    EXPECT_NEAR(town.until(300, [] { return !count(EFF_FLARE_BOMB); }), 240 + 24 - 12, 2);
    const uint64_t dark = brightness_of_ground(town);
    EXPECT_GT(double(lit), 1.1 * double(dark));
    EXPECT_EQ(town.until(300, [] { return count(EFF_FLARE_BOMB); }), 210 - 4);
}

// Each sound that a stage names belongs to a kind that its field has.
TEST(StageEffects, FieldUnitsSoundForAsLongAsTheyLive) {
    for (const STAGE *stage : GmStages) {
        SCOPED_TRACE(testing::Message() << "stage " << stage->number);
        Town town({kWzTAVC1}, *stage);
        GmIkInitAutoSE();
        const auto sound_of = [](const _ISH_THINKOBJ &think) {
            const auto *slot =
                std::ranges::find(ikgSEAutomatic, mkSoundKey(think.unit), &IK_SEAUTOMATIC_tag::objAddrID);
            return slot == std::end(ikgSEAutomatic) ? -1 : slot->call_num;
        };
        for (const STAGE_UNIT_SOUND &sound : stage->effects.unit_sounds) {
            const auto units = giGetFieldUnits();
            const auto unit =
                std::ranges::find(units, sound.id, [](auto &think) { return giGetDisp0Object(think.unit); });
            if (unit == units.end()) {
                ADD_FAILURE() << "no field unit shows " << sound.id;
                continue;
            }
            unit->step = kThinkActive;
            town.run();
            EXPECT_EQ(sound_of(*unit), sound.se);
            CikAllSoundStop();
            enterScene();
            leaveScene();
            town.run();
            EXPECT_EQ(sound_of(*unit), sound.se) << "after a scene";
            unit->status |= kThinkDestroyed;
            town.run();
            EXPECT_EQ(sound_of(*unit), -1);
        }
        GmIkCloseAutoSE();
    }
}

// ---- pattern events ----

struct Event {
    int type, id = 0, end = 0;
    CR_PTN_EXTRA extra = {};
};
Event with(int type, float x, float y = 0, float z = 0, float w = 0) {
    return {type, 0, 0, {.f = {x, y, z, w}}};
}

// Plays events on a machine with many joints, as if its pattern file had them.
struct Events : Level {
    _paxPx3MDL *const model = player.px3model;

    Events() : Level({kWzDWIA1}) {}
    void happen(int type, int id = 0, int end = 0, CR_PTN_EXTRA extra = {}) {
        const int32_t file[] = {0, 8, 0, 0, 0, 0, extra.i[0], extra.i[1], extra.i[2], extra.i[3]};
        const int32_t *const own = std::exchange(model->cr_pattern.ptr_pattern, file);
        cr_game_events.happen(model, {0, type, id, end});
        model->cr_pattern.ptr_pattern = own;
    }
    void happen(int type, VECTOR x) { happen(type, 0, 0, {.f = {x.x, x.y, x.z, x.w}}); }
    void happen(const std::vector<Event> &events) {
        for (const auto &[type, id, end, extra] : events)
            happen(type, id, end, extra);
    }
    int joint_of(const COORDINATE *crd) const { return crd ? int(crd - model->pJointCrd) : -1; }
    void update() { cr_game_events.update(model); }
};

TEST(PatternEvents, EveryOneIsAnswered) {
    Events events;
    int answered = 0;
    for (const auto [first, last] : kGameEvents)
        for (int type = first; type <= last; type++, answered++) {
            events.happen(type);
            events.run();
        }
    EXPECT_EQ(answered, 222);
    for (const MK_KIND made : {EFF_BURNER, EFF_VISLENT, EFF_BEAM_SABER, EFF_HEAT_WEAPON, EFF_TAV_EYE,
                               EFF_RING, EFF_LENS_FLARE, EFF_SORENNA})
        EXPECT_TRUE(std::ranges::any_of(all_of_kind(made), [](auto *obj) {
            return obj->flg & EFFF_OF_SCENE;
        })) << made;
    EXPECT_DEATH(events.happen(PTN_EXPLOSION_START, 0, 999), "DWIA1.*joint 999");
    EXPECT_DEATH(cr_game_events.happen(events.model, {7, PTN_FOG_DIST, 99999, 0}),
                 "DWI.*no extra record 99999");
}

TEST(PatternEvents, FogLightAndCameraGoTheirWayInSteps) {
    Events events;
    events.happen(PTN_FOG_DIST, {100, 1000, 0, 0});
    events.happen(PTN_FOG_DIST_ANIM, {200, 2000, 4, 0});
    events.happen(PTN_LIGHT_DIRECTIONAL, 1);
    events.happen(PTN_LIGHT_COL_ANIM, {1, 0, 0, 2});
    events.happen(PTN_CAMERA_SET, 3);
    events.happen(PTN_CAMERA_ANGLE, {30, 0, 0, 0});
    events.happen(PTN_CAMERA_ZOOM, {60, 2, 2, 0});
    for (const auto &[far, red, degrees] :
         {std::tuple{1250, .5f, 37.5f}, {1500, 1, 60}, {1750, 1, 60}, {2000, 1, 60}, {2000, 1, 60}}) {
        events.update();
        EXPECT_EQ(paxWinGetPointer(0)->fog_far, far);
        EXPECT_EQ(paxDLight[paxLgtGetAbsDLGT(pWinDLGT, 1)].color.x, red);
        EXPECT_EQ(paxCam[3].prj, paxCamAngle(4, degrees));
    }
}

TEST(PatternEvents, EffectsAreMadeOnTheirJointsAtTheirOffsets) {
    struct Made {
        int joint;
        float x, z;
        bool operator==(const Made &) const = default;
    };
    const Event aside = with(PTN_EFF_ADJUST_TRANSLATE, 10, 0, 1), pair_aside = with(PTN_BURNER_TRANSLATE, 10);
    // clang-format off
    const struct {
        MK_KIND kind;
        std::vector<Event> events;
        std::vector<Made> made;
    } cases[] = {
        {EFF_BURNER, {{PTN_BURNER_SHOW}, {PTN_BURNER_HIDE}, {PTN_BURNER_NEXT}},    {{35, 0, 0}, {36, 0, 0}}},
        {EFF_BURNER, {{PTN_BURNER_YUB_OPEN}, aside, aside, {PTN_BURNER_CLOSE}},    {{70, 20, 2}, {71, 20, 2}}},
        {EFF_BURNER, {{PTN_BURNER_OPEN}, {PTN_BURNER_SUPER, 3, 9}, {PTN_BURNER_CLOSE}}, {{3, 0, 0}, {9, 0, 0}}},
        {EFF_BURNER, {pair_aside, {PTN_BURNER_FOD_START, 32, 4}, {PTN_BURNER_FOD_START, 31, 5}}, {{5, 10, 0}, {5, -10, 0}}},
        {EFF_BURNER, {pair_aside, {PTN_BURNER_SINGLE_START, 0, 0, {.i = {2, 7, BURNER_KUX}}}},   {{7, 10, 0}}},
        {EFF_BURNER, {{PTN_BURNER_RUX_START, 31, 5}},     {{5, 886.5f, -580}, {5, -886.5f, -580}}},
        {EFF_BURNER, {{PTN_BURNER_DOUBLE_JOW_START}},     {{20, 0, -7.50176f}, {13, 0, -7.50176f}}},
        {EFF_BURNER, {{PTN_BURNER_QUAD_BUQ_START}},       {{4, 19.1f, 30}, {4, -19.1f, 30}, {4, 19.1f, -10.3f}, {4, -19.1f, -10.3f}}},
        {EFF_VISLENT, {{PTN_VISLENT_MACHINE_OPEN + 2}, aside, {PTN_VISLENT_CLOSE}},        {{51, 10, -12.4f}}},
        {EFF_VISLENT, {{PTN_VISLENT_SHOW}, {PTN_VISLENT_HIDE}, {PTN_VISLENT_SHOW}}, {{66, .3f, -8.1f}}},
        {EFF_BEAM_SABER, {{PTN_BEAMSABER_SHOW}, {PTN_BEAMSABER_HIDE}, {PTN_BEAMSABER_SHOW}}, {{15, 2.3f, -.3f}}},
        {EFF_HEAT_WEAPON, {{PTN_PYREHOOK_OPEN}, {PTN_EFF_SUPER, 6}, {PTN_PYREHOOK_CLOSE}},   {{6, 0, 0}}},
        {EFF_TAV_EYE, {aside, {PTN_TAVEYES_OPEN}, {PTN_TAVEYES_CLOSE}},            {{32, 0, 0}}},
        {EFF_RING, {{PTN_EVENTOBJ_OPEN}, aside, {PTN_EVENTOBJ_CLOSE}},             {{-1, 10, 1}}},
        {EFF_PARTICLE01_ARRAY, {{PTN_PARTICLE_START, PTCL_SMOKE, 8}},              {{8, 0, 0}}},
        {EFF_PARTICLE01_ARRAY, {{PTN_PARTICLE_START, PTCL_SMOKE, 8}, {PTN_PARTICLE_RESET}}, {}},
        {EFF_PARTICLE01_ARRAY, {with(PTN_SMOKE_R_TRANSLATE, 3, 0, 4), {PTN_SMOKE_L_START, 0, -1},
                                {PTN_SMOKE_R_START, 0, -1}, {PTN_PARTICLE_RESET}}, {{-1, 0, 0}, {-1, 3, 4}}},
    };
    // clang-format on
    Events events;
    for (int row = 1; const auto &[kind, steps, expected] : cases) {
        GmkResetEffect();
        events.happen({{PTN_EFF_ADJUST_INIT}, {PTN_BURNER_INIT}});
        events.happen(steps);
        std::vector<Made> made;
        for (const _MK_EFF_OBJ *obj : all_of_kind(kind))
            if (obj->flg & EFFF_OF_SCENE && obj->flg & EFFF_VISIBLE)
                made.insert(made.begin(),
                            {events.joint_of(obj->crd.super), obj->prm.trans.x, obj->prm.trans.z});
        EXPECT_TRUE(made == expected) << "row " << row;
        row++;
    }
}

TEST(PatternEvents, ShotsLeaveTheirJointForTheTargetAndBelongToNobody) {
    const Event faster = with(PTN_BUL_BEAMRIFLE_SPD, 77), fire{PTN_BUL_BEAMRIFLE_CLOSE};
    // clang-format off
    const struct {
        std::vector<Event> events;
        int shots, weapon = 0, joint = 0;
        float speed = 0;
    } cases[] = {
        {{fire}, 0},
        {{{PTN_VALCAN_FIRE, 77, 3}}, 0},
        {{{PTN_EFF_BEAMRIFLE_OPEN}, faster, fire, fire}, 2, WP_TAV_RIFLE, 15, 77},
        {{faster, {PTN_BEAMRIFLE_JOW_START}},            1, WP_JOW_RIFLE, 34, 240},
        {{{PTN_BEAMRIFLE_FOD_START, 9}},                 1, WP_FOD_MEGA_BEAM, 9, 500},
        {{{PTN_BAZOOKA_FIRE, WP_KUX_BAZOOKA, 3}},        1, WP_KUX_BAZOOKA, 3, 110},
    };
    // clang-format on
    Events events;
    events.happen({with(PTN_EFF_TARGET_POS, 1, 2, 3)});
    for (const auto &[steps, shots, weapon, joint, speed] : cases) {
        GmkResetBullet();
        events.happen(steps);
        int fired = 0;
        for (const _MK_BUL_OBJ *shot = bul_obj_array; shot; shot = shot->next, fired++) {
            EXPECT_EQ(std::tuple(shot->buldat.kind, events.joint_of(shot->mzlcrd), shot->buldat.spd),
                      std::tuple(weapon, joint, speed));
            EXPECT_EQ(shot->target.z, 3);
            EXPECT_FALSE(shot->user);
        }
        EXPECT_EQ(fired, shots) << "of weapon " << weapon;
    }
}

TEST(PatternEvents, ParticlesTakeTheNewColourFirstAndThenTheOffset) {
    Events events;
    events.happen({{PTN_SMOKE_OPEN},
                   {PTN_SMOKE_ID, 3},
                   {PTN_EFF_SUPER, -1},
                   with(PTN_EFF_ADJUST_TRANSLATE, Cmn_Cam_Pos.x, Cmn_Cam_Pos.y, Cmn_Cam_Pos.z),
                   with(PTN_SMOKE_OFFCOL, 5, 0, -10),
                   with(PTN_SMOKE_CHGCOL, 100, 300, 4),
                   {PTN_SMOKE_CLOSE}});
    events.run();
    const _paxCVECTOR colour = drawn_quads().at(0).c0;
    EXPECT_EQ(std::tuple(colour.r, colour.g, colour.b), std::tuple(105, 255, 0));
}

// The heap gives the address of what has ended to the next that is made.
TEST(PatternEvents, TheyActOnlyOnWhatStillLives) {
    Events events;
    events.happen(PTN_CUTIN_START, 0, 0, {.i = {2, 2, 1}});
    events.happen(PTN_LENSFLARE_START);
    events.happen(PTN_WIN_SET, 0);
    events.happen(PTN_BLUR_OPEN, 2);
    events.happen(PTN_BLUR_STOP, 2, 0);
    ASSERT_EQ(count(EFF_CUT_IN), 1);
    const int suns = count(EFF_LENS_FLARE);
    GmkResetEffect();
    for (int frame = 0; frame < 4; frame++, events.update())
        events.run();
    ASSERT_EQ(screen_effects(0), 0);

    auto *const blur =
        reinterpret_cast<_paxWEffBLUR *>(paxWinAutoEffectStart(paxWinGetPointer(0), kWEffBlur, nullptr, 0));
    events.happen(PTN_BLUR_POWER, {9, 0, 0, 0});
    events.happen(PTN_BLUR_STOP, 2, 0);
    events.happen(PTN_BLUR_STOP, 5, 0);
    events.happen(PTN_CUTIN_POS, {1, 2, 0, 0});
    events.happen(PTN_LENSFLARE_START);
    EXPECT_EQ(std::pair(blur->pow, blur->ctrl.cntPrgDel), std::pair(1.f, -1));
    EXPECT_EQ(count(EFF_LENS_FLARE), suns);
    paxWinAutoEffectEnd(blur, 0);
}

// A pass through this loop takes three frames: two of its picture, and one for the jump back.
TEST(CutIns, LiveUntilTheirLastPartsCommandsHaveEnded) {
    Level level;
    for (const auto &[passes, frames] : {std::pair{1u, 6}, {3, 12}, {0, -1}}) {
        const _MK_EFF_CUT_IN_BUN commands[] = {{0, CUT_LOOP, 0, 0, {}},
                                               {0, CUT_NEXT, 0, 0, {2}},
                                               {0, CUT_LOOP_END, 0, 0, {passes}},
                                               {0, CUT_END, 0, 0, {}}};
        _MK_CUT_IN_FILE file = gmk_cut_ins.at(0);
        std::ranges::fill(file.bintbl, &commands[3]);
        file.bintbl[CUT_MOUTH] = commands;
        const int handle = GmkMakeEffect(EFF_CUT_IN, &kMkIdentity, nullptr, &file, nullptr)->index;
        EXPECT_EQ(level.until(100, [=] { return !mkEffFindObject2(handle); }), frames);
        GmkResetCutIn();
        EXPECT_EQ(count(EFF_CUT_IN) + count(EFF_TEX_ANIM), 0);
    }
}

// ---- arithmetic ----

TEST(EffectMaths, AnglesAndDirectionsAgreeAndASteepShotGoesOnDownwards) {
    VECTOR way, back;
    mkCalcAng2VecYXZ(way, {.4f, -2, 0, 0});
    mkCalcVec2Ang(back, way);
    EXPECT_NEAR(back.x, .4f, 1e-5);
    EXPECT_NEAR(back.y, -2, 1e-5);
    mkCalcAng2VecYXZ(way, {-kMkPi / 2 - .05f, 0, 0, 0});
    EXPECT_GT(way.y, .99f);
}

TEST(EffectMaths, ASplinePassesSmoothlyThroughItsPointsEvenWhereTheyCoincide) {
    VECTOR curve[kMkSplinePoints];
    const VECTOR arch[] = {{0, 0, 0, 1}, {3, 4, 0, 1}, {6, 0, 0, 1}};
    EXPECT_EQ(mkCalcSpline(arch, curve, 3, 8), -1);
    ASSERT_EQ(mkCalcSpline(arch, curve, 3, 12), 13);
    EXPECT_LT(mkGetDistance(curve[6], arch[1]) + mkGetDistance(curve[12], arch[2]), 1e-5);
    EXPECT_LT(mkGetDistance(curve[3], {1.5f, 2.75f, 0, 1}), 1e-5); // as with free ends
    EXPECT_LT(mkGetDistance(curve[9], {4.5f, 2.75f, 0, 1}), 1e-5);

    const VECTOR resting[] = {arch[0], arch[0], arch[0], arch[1], arch[1]};
    for (const VECTOR &point : std::span(curve, mkCalcSpline(resting, curve, 5, 20)))
        EXPECT_LE(GmLength(point), 5.01f);
}

TEST(EffectMaths, HalfASphereEndsInItsCircleAndItsBandsClose) {
    constexpr int kRound = 5, kRings = 3;
    VECTOR shape[1 + kRings * kRound], circle[kRound], strip[2 * kRound + 2], fan[kRound + 2];
    EXPECT_EQ(mkCalcHalfSphere(kRound, 2, 1, 0, shape), -1);
    ASSERT_EQ(mkCalcHalfSphere(kRound, 2, 1, kRings, shape), 0);
    mkCalcCircle(kRound, 2, circle);
    mkSetVerStrip_HalfSphere(strip, shape, kRound, kRings - 2);
    for (int j = 0; j <= kRound; j++)
        EXPECT_LT(mkGetDistance(strip[2 * j + 1], circle[j % kRound]), 1e-5) << j;
    EXPECT_NEAR(strip[0].z, .5f, 1e-5); // a third of the way up from the rim
    mkSetVerFanTop_HalfSphere(fan, shape, kRound + 2);
    EXPECT_EQ(fan[0].z, 1);
    EXPECT_EQ(mkGetDistance(fan[kRound + 1], fan[1]), 0);
}

TEST(EffectMaths, APictureLiesOnAConeFromItsTipToItsFoot) {
    VECTOR cone[6], fan[12];
    ASSERT_EQ(mkCalcTexPos_Cone(4, cone, 0, .5f), 0);
    mkSetTexPos_Cone(4, fan, cone);
    const float expected[][2] = {
        {.5f, 0}, {.5f - std::sqrt(.125f), std::sqrt(.125f)}, {.5f, .5f}}; // the second triangle
    for (int k = 0; k < 3; k++) {
        EXPECT_NEAR(fan[3 + k].x, expected[k][0], 1e-5);
        EXPECT_NEAR(fan[3 + k].y, expected[k][1], 1e-5);
    }
}

TEST(EffectMaths, ChangesActInTheirFramesAndInTheirMembersWidth) {
    const struct {
        uint8_t operation, type;
        int32_t operand;
        uint32_t before, after;
    } cases[] = {
        {CH_ADD, CH_U8, 2, 0x11ff, 0x1101},
        {CH_MUL, CH_S16, -2, 0x10003, 0x1fffa},
        {CH_SHFT, CH_S8, -1, 0x80, 0x40},
        {CH_SHFT, CH_S8, 1, 0x80, 0},
        {CH_SHFT, CH_U32, 1, 4, 4},
        {CH_EQU, CH_S32, -1, 5, ~0u},
        {CH_ANGLE, CH_FLOAT, 10, std::bit_cast<uint32_t>(3.1f),
         std::bit_cast<uint32_t>(3.1f + 10 * kMkRadians - 2 * kMkPi)},
    };
    const int offset = 0;
    for (const auto &[operation, type, operand, before, after] : cases) {
        const _MKCHDAT list[] = {{5, 1, 0, uint32_t(operand), operand, float(operand), {operation, type}, {}},
                                 {-1, 0, 0, 0, 0, 0, {}, {}}};
        uint32_t member = before;
        for (int frame = 4; frame <= 6; frame++)
            mkChangeStructParam(&member, list, &offset, frame);
        EXPECT_EQ(member, after) << int(operation) << " on type " << int(type);
    }
}

// ---- files ----

TEST(EffectFiles, OneThatLiesEndsTheProgramWithItsName) {
    constexpr size_t kPack = 48, kChange = kPack + sizeof(_MKPTCLGRP01_PACK),
                     kPart = sizeof(_MK_EFF_CUT_IN_BIN_HEADER);
    const struct {
        std::string name;
        size_t at;
        uint32_t word;
        const char *complaint;
    } cases[] = {
        {"PTCLPACK.DAT", 4, 1000, "ends within a list"},
        {"PTCLPACK.DAT", 16, 17, "too many packs"},
        {"PTCLPACK.DAT", 32, 1 << 30, "ends within a pack"},
        {"PTCLPACK.DAT", kPack, 0, "number of particles"},
        {"PTCLPACK.DAT", kPack + offsetof(_MKPTCLGRP01_PACK, xt), 0, "no texture"},
        {"PTCLPACK.DAT", kChange + offsetof(_MKCHDAT, chenum), CH_GROUP_MEMBERS, "no member"},
        {"PTCLPACK.DAT", kChange + offsetof(_MKCHDAT, chenum), CH_NPTCL, "no member"},
        {"PTCLPACK.DAT", kChange + offsetof(_MKCHDAT, next), 0x100000, "leads to an address"},
        {"STAGE01.EVP", 16 + offsetof(_MKEVEEFF_HEADER, ntbl), 65, "too many particle lists"},
        {"STAGE01.EVP", 16 + offsetof(_MKEVEEFF_HEADER, changes), 1, "ends within a list of changes"},
        {"EVP_ST01.DAT", 8, BREAK_SEQUENCES, "a sequence that there isn't"},
        {"ST010101.CUT", 0, 1 << 20, "its size"},
        {"ST010101.CUT", kPart + 16 + offsetof(_MK_EFF_CUT_IN_BUN, id), CUT_LOOP_END, "hasn't begun"},
        {"ST010101.CUT", kPart + 48 + offsetof(_MK_EFF_CUT_IN_BUN, id), CUT_NEXT,
         "ends within a part's commands"},
    };
    for (const auto &[name, at, word, complaint] : cases) {
        std::ifstream in(DISC_FOLDER "/files/" + name, std::ios::binary);
        std::vector<uint8_t> bytes(std::istreambuf_iterator<char>(in), {});
        ASSERT_GT(bytes.size(), at + sizeof word) << name;
        std::memcpy(&bytes[at], &word, sizeof word);
        const _MK_FILE file{name.c_str(), bytes};
        const auto read = [&] {
            if (name.ends_with(".EVP"))
                mkReadSequences(file);
            else if (name.ends_with(".CUT"))
                mkReadCutIn(file, cut_in[0]);
            else if (name.starts_with("EVP"))
                mkReadBreakTable(file, BREAK_SEQUENCES);
            else
                mkReadParticles(file);
        };
        EXPECT_DEATH(read(), name + ": .*" + complaint);
    }
}

} // namespace
