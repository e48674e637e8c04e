// The pilots, in the arena and on the stages' fields. With SHEETS set, every stage's routes are drawn as they
// were walked.
#include "console/png.h"
#include "prg/gm/ai/gmyu_ai.h"
#include "prg/gm/field/field.h"
#include "prg/gm/stages/pilots.h"
#include "prg/gm/weapon/gmkweapon.h"
#include "prg/ima/wzptn.h"
#include "tests/gm/arena.h"
#include <gtest/gtest.h>
#include <random>
#include <set>
#include <utility>

using namespace pilots;

namespace {

constexpr int kNone = kNoMachine, kEnemy = kFirstEnemySlot, kSecond = 30;

struct Battle : Arena {
    template <class Where = std::vector<House>>
    explicit Battle(const std::vector<int> &types, const Where &where = {}) : Arena(types, where) {
        GmAI_Init();
    }
    ~Battle() { GmAI_Close(); }

    // It defends the place where it enters.
    _CTRL_WZ &enter(int slot, float x, float z, const WZCHAR &character,
                    const AI_PRESET &preset = kTakesAnyFoe, float radius = 0) {
        _CTRL_WZ &wz = place(slot, x, z, slot < kEnemy ? 0 : kHalfTurn);
        wz.paxpad = nullptr;
        wz.belong = slot < kEnemy ? kSideQuir : kSideVorx;
        GmAI_SetPattern(slot);
        GmAI_SetTypeParam(slot, &character);
        GmAI_SetDeffenceBattle(slot, radius);
        GmAI_SetStageWZPattern(slot, &preset);
        return wz;
    }
    // Nobody flies it, and nothing kills it.
    _CTRL_WZ &dummy(int slot, float x, float z) {
        _CTRL_WZ &wz = place(slot, x, z, slot < kEnemy ? 0 : kHalfTurn);
        wz.flag = kWzUndying;
        wz.life = wz.life_max = 1000000;
        return wz;
    }
};

float apart(const _CTRL_WZ &wz, const VECTOR &point) {
    return GmLengthXZ(wz.wzparam.trans - point);
}

// Blocks 500 wide, with streets of 400 between them; the middle is a crossing.
std::vector<Arena::House> town() {
    std::vector<Arena::House> houses;
    for (int x = -4; x < 4; ++x)
        for (int z = -4; z < 4; ++z)
            houses.push_back(
                {900.f * float(x) + 450, 900.f * float(z) + 450, 250, 250, (x + z) % 2 ? 200.f : 420.f});
    return houses;
}

// ---- Whom, and how hard ----

TEST(Pilots, ChooseTargetAndBattleTypeByTheirPreset) {
    // The wingman is a little nearer than the player.
    const struct {
        const char *name;
        const AI_PRESET &preset;
        float players_distance;
        int damage; // that the player deals it
        int target;
        AI_BATTLE_TYPE type;
    } cases[] = {
        {"the nearest", kTakesAnyFoe, 3000, 0, 1, AI_CHASES},
        {"far away it only fires", kTakesAnyFoe, 6000, 0, 1, AI_FIRES},
        {"the player first", kPrefersPlayer, 3000, 0, 0, AI_CHASES},
        {"but only when he is near", kPrefersPlayer, 6000, 0, 1, AI_FIRES},
        {"the player alone, also from afar", kHuntsPlayer, 6000, 0, 0, AI_FIRES},
        {"beyond a guard's radius", kGuardsAndChases, 3400, 0, 1, AI_AT_EASE},
        {"within it", kGuardsAndChases, 3200, 0, 1, AI_CHASES},
        {"a guard that was hurt", kGuardsInPlace, 4500, 10, 1, AI_FIRES},
        {"a raider that is scratched", kRaidsCarrier, 2000, 50, -1, AI_AT_EASE},
        {"a raider that is hit hard", kRaidsCarrier, 2000, 51, 1, AI_CHASES},
    };
    Battle b({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1});
    for (const auto &c : cases) {
        b.dummy(0, 0, 0), b.dummy(1, 300, 300);
        _CTRL_WZ &wz = b.enter(kEnemy, 0, c.players_distance, kSoldier, c.preset, 3000);
        gm_WzAIData[kEnemy].type.search.level = 100;
        const auto stays = [&] { // Hits would push them about.
            GmSetWzTrans(&wz, b.at(0, c.players_distance));
            GmSetWzTrans(GmCtrlWzWork[0], b.at(0, 0)), GmSetWzTrans(GmCtrlWzWork[1], b.at(300, 300));
        };
        b.run(5 * kSecond, stays);
        wz.life -= c.damage;
        b.run(5 * kSecond - 10, stays);
        EXPECT_EQ(gm_WzAIData[kEnemy].combo.target.slot, c.target) << c.name;
        EXPECT_EQ(gm_WzAIData[kEnemy].combo.battletype, c.type) << c.name;
    }
}

TEST(Pilots, KnowWhatTheyOrTheirFriendsSee) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1},
             std::vector<Arena::House>{{0, 1000, 600, 100, 600}});
    b.dummy(0, 0, 0);
    b.enter(kEnemy, 0, 2000, kSoldier, kGuardsInPlace);
    const auto knows = [] { return bool(gm_WzAIData[kEnemy].search.defID[kPlayerSlot] & AI_DETECTED); };
    EXPECT_EQ(b.until(20 * kSecond, knows), -1);
    _CTRL_WZ &lookout = b.enter(kEnemy + 1, 3000, 0, kSoldier, kGuardsInPlace);
    EXPECT_GT(b.until(20 * kSecond, knows), 0);
    lookout.status |= kWzStopped;
    EXPECT_NEAR(b.until(40 * kSecond, [&] { return !knows(); }), kSoldier.search.stop_search, 100);
}

TEST(Pilots, OneWhoSalliesStaysNearItsPost) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1});
    _CTRL_WZ &player = b.dummy(0, 0, 0), &guard = b.enter(kEnemy, 0, 3000, kBrawler, kSalliesOnSight, 800);
    float furthest = 0;
    b.run(40 * kSecond, [&] { furthest = std::max(furthest, apart(guard, b.at(0, 3000))); });
    EXPECT_GT(furthest, 800);
    EXPECT_LT(furthest, 1600);
    player.status |= kWzStopped;
    b.run(15 * kSecond);
    EXPECT_LT(apart(guard, b.at(0, 3000)), 250);
}

// ---- Fighting ----

// A weapon by its id, or a blow, below 0. A whip strikes under the same id whether it is charged or not.
int what_struck(const _MK_BUL_HIT_STATUS &hit) {
    const _CTRL_WZ &wz = *hit.user_wz;
    return hit.bUseSaber                                   ? -hit.act_kind
           : wz.special.type < 0 && wz.status & kWzSpecial ? wz.special.kind
                                                           : hit.bul_kind;
}

TEST(Pilots, EveryTypeUsesAllItsArmsAndEndsItsFights) {
    const WZCHAR shooter = like(kSoldier, [](WZCHAR &c) {
        for (AI_BATTLE &band : c.battle)
            weapons(band, {0, 30, 40, 30}, {0, 100, 100, 100});
    });
    const WZCHAR swordsman = like(kBrawler, [](WZCHAR &c) {
        for (AI_BATTLE &band : c.battle)
            weapons(band, {100, 0, 0, 0}, {100, 0, 0, 0});
        c.direct = {50, 50, 0, 50, 0, 0, 0, 0, 0, 50};
    });
    for (int type = 0; type < kWzTypes; ++type) {
        const _WZ_INFO &info = GmWzInfo[type];
        SCOPED_TRACE(info.name);
        // The town lies round the middle, and the open ground to its east.
        Battle b({type, kNone, kNone, kNone, kWzYW2A1}, town());
        std::set<int> missing;
        const auto fight = [&](const WZCHAR &character, float x, float z) {
            _CTRL_WZ &wz = b.enter(0, x, -z, character), &enemy = b.enter(kEnemy, x, z, kSoldier);
            GmWzFootMissileDispOnOff(&wz, 1);
            const auto note = [&] {
                for (const _MK_BUL_HIT_STATUS &hit : bul_hit_array)
                    if (hit.wz == &enemy && hit.user_wz == &wz)
                        missing.erase(what_struck(hit));
            };
            EXPECT_GT(b.until(
                          240 * kSecond, [&] { return !GmWzIsAlive(&wz) || !GmWzIsAlive(&enemy); }, note),
                      0);
        };
        const auto fight_in_the_open = [&](const WZCHAR &character) {
            for (int round = 0; round < 30 && !missing.empty(); ++round)
                fight(character, 7000, 500);
            EXPECT_EQ(std::exchange(missing, {}), std::set<int>{});
        };
        for (const WZ_ARMS *arms : {&info.far, &info.fix, &info.special})
            if (arms->kinds && arms->kind[0] != WP_KUX_BLIND && arms->kind[0] != WP_HUW_BLIND)
                missing.insert(arms->kind[0]);
        fight_in_the_open(shooter);
        for (const int blow : {kBlowCont1, kBlowDashV, kBlowDashStab, kBlowJump2})
            if (GmkGetMeleeWindow(*GmWzInfo[type].machine, blow).pow >= 0)
                missing.insert(-blow);
        fight_in_the_open(swordsman);
        fight(kBrawler, 0, 1350);
    }
}

// The share of the player's beams that strike. He fires as fast as he can, from 2000 away.
float share_that_hits(int type, const WZCHAR &character) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, type});
    _CTRL_WZ &player = b.dummy(0, 0, 0), &enemy = b.enter(kEnemy, 0, 2000, character);
    enemy.life = enemy.life_max = 1000000;
    int shots = 0, hits = 0;
    int64_t rounds = player.far.bullet;
    b.run(180 * kSecond, [&] {
        const bool locked = player.bns.flag & kLockedOn;
        if (player.bns.dist[kEnemy] < 700)
            GmSetWzTrans(&player, b.at(enemy.wzparam.trans.x > b.at(0, 0).x ? -1000 : 1000, 0));
        const bool fires = player.bns.flag & kLockInRange && !(enemy.status & (kWzDown | kWzRising));
        b.hold(GmBattleTimeCnt % 2 * (locked ? fires * PAD_CIRCLE : +PAD_L2));
        shots += player.far.bullet < std::exchange(rounds, player.far.bullet);
        hits += (enemy.status & (kWzHit | kWzHitOnGuard)) == kWzHit;
    });
    EXPECT_GT(shots, 50);
    std::printf("%s: %d of %d beams\n", GmWzInfo[type].name, hits, shots);
    return float(hits) / float(shots);
}

TEST(Pilots, SoldiersAreHitAndAcesDodgeMostButNotAll) {
    // In three minutes a soldier learns a little, and times a shooter who stands.
    EXPECT_GT(share_that_hits(kWzYW2A1, kSoldier), 0.25f);
    for (const auto &[type, ace] :
         {std::pair{kWzYUBA1, kCommander}, {kWzVEQB1, kShoreAce}, {kWzKUXA1, kEldestBrother}}) {
        const float share = share_that_hits(type, ace);
        EXPECT_TRUE(share > 0.05f && share < 0.5f) << share;
    }
}

// The commander is fired at from 6000, where nobody hits, so he has only to dodge. A soldier's gun reaches
// less far than the player's: he comes on his thrusters, before the shots have brought him down.
TEST(Pilots, ComeIntoTheRangeOfTheirGunUnderFire) {
    constexpr struct {
        int type;
        const WZCHAR &character;
        float from;
        int within;
    } kCases[] = {{kWzYUBA1, kCommander, 6000, 30 * kSecond}, {kWzYW2A1, kSoldier, 4900, 15 * kSecond}};
    for (const auto &[type, character, from, within] : kCases) {
        Battle b({kWzTAVC1, kNone, kNone, kNone, type});
        const _CTRL_WZ &player = b.dummy(0, 0, 0);
        _CTRL_WZ &enemy = b.enter(kEnemy, 0, from, character, kChasesPlayerAnywhere);
        enemy.life = enemy.life_max = 1000000;
        const auto fires = [&] {
            b.hold(GmBattleTimeCnt % 2 * (player.bns.flag & kLockedOn ? +PAD_CIRCLE : +PAD_L2));
        };
        const auto is_in_range = [&] { return apart(enemy, player.wzparam.trans) < enemy.bns_range; };
        EXPECT_GT(b.until(within, is_in_range, fires), 0) << from;
    }
}

// This one stays at its distance, where only luck guides its shots.
TEST(Pilots, SeldomHitFromBeyondThePlayersReach) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYUBA2});
    const _CTRL_WZ &player = b.dummy(0, 0, 0);
    const _CTRL_WZ &enemy = b.enter(kEnemy, 0, 5500, kSoldier, kNeverChases);
    int64_t rounds = enemy.far.bullet;
    int shots = 0, hits = 0;
    b.run(60 * kSecond, [&] {
        const bool beyond = apart(enemy, player.wzparam.trans) > player.bns_range;
        shots += beyond && enemy.far.bullet < std::exchange(rounds, enemy.far.bullet);
        hits += beyond && player.status & kWzHit;
    });
    EXPECT_GT(hits, 0);
    EXPECT_LT(hits, shots / 4);
}

// A round takes 8 frames or so from 2000 away, in which the player has gone on by more than his own width.
TEST(Pilots, OneOfTwoGunsHitsWhoeverRunsOnEvenly) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzFIKA1});
    _CTRL_WZ &player = b.dummy(0, 0, 0), &enemy = b.place(kEnemy, 0, 2000, kHalfTurn);
    enemy.paxpad = nullptr;
    b.tap(PAD_L2);
    b.hold(0, 1);
    int volleys = 0, hits = 0;
    int64_t rounds = enemy.far.bullet;
    b.run(20 * kSecond, [&] {
        enemy.want_wz = 0;
        enemy.req |= kReqNoLead;
        if (GmBattleTimeCnt % 45 == 0)
            enemy.req |= kReqAttack;
        volleys += enemy.far.bullet < std::exchange(rounds, enemy.far.bullet);
        hits += (player.status & kWzHit) != 0;
    });
    EXPECT_GT(volleys, 8);
    EXPECT_NEAR(hits, volleys, 3);
}

// With rounds in the gun, the same player would be fired at from there.
TEST(Pilots, AcesTakeTheBladeToWhoeverReloadsNearThem) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYUBA1});
    for (const bool reloads : {true, false}) {
        int struck = 0;
        for (int round = 0; round < 10; ++round) {
            _CTRL_WZ &player = b.dummy(0, 0, 0);
            const _CTRL_WZ &enemy = b.enter(kEnemy, 0, 850, kCommander);
            const auto strikes = [&] { return (enemy.status & kWzStriking) != 0; };
            struck += b.until(4 * kSecond, strikes, [&] { player.far.charge = reloads ? 90 : 0; }) > 0;
        }
        EXPECT_EQ(struck > 7, reloads) << struck;
    }
}

TEST(Pilots, SoldiersReloadBehindTheirShield) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1});
    b.dummy(0, 0, 0);
    const _CTRL_WZ &enemy = b.enter(kEnemy, 0, 1500, kSoldier);
    int reloads = 0, guards = 0;
    b.run(300 * kSecond, [&] {
        const bool reloading = enemy.far.charge > 0 && enemy.weapon_type == kGunInHand;
        reloads += reloading;
        guards += reloading && enemy.status & kWzGuarding;
    });
    EXPECT_GT(reloads, 3 * kSecond);
    EXPECT_GT(guards, reloads / 4); // It finishes an attack first.
}

// The player does nothing but strike. A soldier mostly falls to his first chain, and makes him pay for the
// next.
TEST(Pilots, ASoldierSurvivesAChainAndAnswersTheNext) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1});
    constexpr int kFights = 60;
    int fell = 0, parried = 0, answered = 0;
    for (int round = 0; round < kFights; ++round) {
        _CTRL_WZ &player = b.dummy(0, 0, 0), &enemy = b.enter(kEnemy, 0, 800, kSoldier);
        b.tap(PAD_TRIANGLE), b.tap(PAD_L2);
        bool downed = false, guarded = false, struck = false;
        int frame = 0;
        const auto strikes = [&] {
            b.hold(++frame % 2 * PAD_CIRCLE, 0, -1);
            downed |= (enemy.status & kWzDown) != 0;
            guarded |= downed && enemy.status & kWzHitOnGuard;
            struck |= downed && player.status & kWzHitByBlow;
        };
        ASSERT_GT(b.until(
                      60 * kSecond, [&] { return !GmWzIsAlive(&enemy); }, strikes),
                  0);
        b.hold(0);
        fell += downed, parried += guarded, answered += struck;
    }
    EXPECT_GE(fell, kFights * 3 / 4);
    EXPECT_GE(parried, kFights / 2);
    EXPECT_GE(answered, kFights * 3 / 4);
}

// Soldiers come at a wingman one after the other, until it falls: it holds its own, and no front.
TEST(Pilots, WingmenHoldTheirOwnButNoFront) {
    const struct {
        int type;
        const WZCHAR &character;
        int lives;
    } cases[] = {
        {kWzJOWB1, kJowPilot[0], 10},
        {kWzJOWB1, kJowPilot[2], 3},
        {kWzBUQB1, kBuqPilot[2], 6}, // He loses three of ten first fights.
    };
    constexpr int kFront = 12;
    for (const auto &c : cases) {
        Battle b({kNone, c.type, kNone, kNone, kWzYW2B1});
        std::multiset<int> beaten; // in each life
        for (int life = 0; life < c.lives; ++life) {
            _CTRL_WZ &wingman = b.enter(1, 0, -1500, c.character);
            wingman.pilot = kPilotZud;
            wingman.strength = kUsual;
            int count = -1;
            while (GmWzIsAlive(&wingman) && ++count < kFront) {
                GmSetWzTrans(&wingman, b.at(0, -1500));
                _CTRL_WZ &enemy = b.enter(kEnemy, 0, 1500, kSoldier);
                enemy.strength = kUsual;
                ASSERT_GT(
                    b.until(600 * kSecond, [&] { return !GmWzIsAlive(&wingman) || !GmWzIsAlive(&enemy); }),
                    0);
            }
            beaten.insert(count);
        }
        SCOPED_TRACE(testing::PrintToString(beaten));
        EXPECT_GT(*beaten.rbegin(), 0);
        EXPECT_LT(*beaten.rbegin(), kFront);
    }
}

TEST(Pilots, StabWhoeverOnlyWaitsBehindHisGuard) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzVEQB1});
    const _CTRL_WZ &player = b.dummy(0, 0, 0), &ace = b.enter(kEnemy, 0, 300, kShoreAce, kHuntsPlayer);
    b.tap(PAD_L2);
    int caught = 0, most = 0, stabs = 0;
    const auto watch = [&] {
        if (!(player.status & kWzHitByBlow) || player.attack_wz != &ace)
            return;
        caught = player.status & kWzHitOnGuard ? caught + 1 : 0;
        most = std::max(most, caught);
        stabs += !caught && ace.act.blow == kBlowDashStab;
    };
    b.hold(PAD_SQUARE);
    for (int i = 0; i < 90 * kSecond; ++i) {
        b.run();
        watch();
    }
    EXPECT_LE(most, 4);
    EXPECT_GE(stabs, 3);
}

// ---- Orders ----

TEST(Pilots, AWingmanAnswersTheCall) {
    Battle b({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1});
    b.dummy(0, 0, 0);
    _CTRL_WZ &wingman = b.enter(1, 1000, 0, kJowPilot[0], kGuardsInPlace);
    const auto call = [&] {
        GmAI_SupportCall = 1 << 1;
        b.run();
        return GmAI_IndicatorStatus[0].spt;
    };
    EXPECT_EQ(call(), SPT_NO_ENEMY);
    const _CTRL_WZ &enemy = b.dummy(kEnemy, 0, 3000);
    b.run(10 * kSecond);
    // He needs no lock to be sent at the one that his wingman has found.
    wingman.far.charge = wingman.special.charge = 5;
    EXPECT_EQ(call(), SPT_RELOADING);
    b.run(10);
    EXPECT_EQ(GmAI_IndicatorStatus[0].spt, SPT_NONE);
    EXPECT_EQ(enemy.life, enemy.life_max);

    EXPECT_EQ(call(), SPT_ATTACKS);
    EXPECT_EQ(call(), SPT_BUSY);
    b.run(7 * kSecond);
    EXPECT_LT(wingman.special.bullet, wingman.special.bullet_max);
    EXPECT_LT(enemy.life, enemy.life_max);
    EXPECT_FALSE(gm_WzAIData[1].flag & AI_SUPPORTING);
    GmCallWzDeadMotion(&wingman);
    EXPECT_EQ(call(), SPT_DEAD);
}

TEST(Pilots, WingmenLeaveThePlayersLineFree) {
    Battle b({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1});
    const _CTRL_WZ &player = b.dummy(0, 0, 0), &wingman = b.enter(1, 0, 1000, kJowPilot[0], kGuardsInPlace);
    b.dummy(kEnemy, 0, 3000);
    b.tap(PAD_L2);
    const auto aside = [&] { return std::fabs(wingman.wzparam.trans.x - player.wzparam.trans.x) > 100; };
    EXPECT_GE(b.until(2 * kSecond, aside), 0);
}

TEST(Pilots, AWingmanWhoIsCalledGoesToWhereHeSeesTheTarget) {
    Battle b({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1}, town());
    b.dummy(0, 2700, 1000);
    // What the player fights far from him is out of his reach, and no proof that all is quiet.
    b.enter(1, 1800, -7000, kJowPilot[0], kGuardsInPlace);
    _CTRL_WZ &enemy = b.dummy(kEnemy, 2700, 3150);
    b.tap(PAD_L2);
    GmAI_SupportCall = 1 << 1;
    b.run();
    EXPECT_EQ(GmAI_IndicatorStatus[0].spt, SPT_NO_TARGET);

    const _CTRL_WZ &wingman = b.enter(1, 1800, 1800, kJowPilot[0], kGuardsInPlace);
    ASSERT_FALSE(GmWzSees(&wingman, &enemy, nullptr));
    GmAI_SupportCall = 1 << 1;
    b.run();
    EXPECT_EQ(GmAI_IndicatorStatus[0].spt, SPT_ATTACKS);
    EXPECT_GT(b.until(10 * kSecond, [&] { return enemy.attack_wz == &wingman; }), 0);
}

TEST(Pilots, AWingmanWhoIsCalledFromAfarComesUntilHeReachesTheTarget) {
    Battle b({kWzTAVC1, kWzJOWB1, kNone, kNone, kWzYW2A1});
    b.dummy(0, 0, 1000);
    b.dummy(kEnemy, 0, 3000);
    const _CTRL_WZ &wingman = b.enter(1, 0, -4000, kJowPilot[0], kGuardsInPlace);
    b.tap(PAD_L2);
    GmAI_SupportCall = 1 << 1;
    b.run();
    EXPECT_EQ(GmAI_IndicatorStatus[0].spt, SPT_ATTACKS);
    b.until(30 * kSecond, [] { return !(gm_WzAIData[1].flag & AI_SUPPORTING); });
    EXPECT_LT(apart(wingman, GmCtrlWzWork[kEnemy]->wzparam.trans), wingman.bns_range);
}

TEST(Pilots, AnAssaultOutlastsASceneFindsItsTargetAndEndsWithABlow) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1}, town());
    const _CTRL_WZ &player = b.dummy(0, -900, -3150);
    b.enter(kEnemy, 2700, 3150, kSoldier, kGuardsInPlace);
    GmAI_Assult(kEnemy, kPlayerSlot);
    // A cut-scene stops all machines, and the mission lets them go on only after the AI's first pass.
    for (const auto set : {GmDisableWzProcess, GmEnableWzProcess}) {
        set(kPlayerSlot), set(kEnemy);
        b.run();
    }
    ASSERT_GT(b.until(60 * kSecond, [&] { return player.status & kWzHit; }), 0);
    EXPECT_TRUE(player.status & kWzHitByBlow);
    b.run();
    EXPECT_FALSE(gm_WzAIData[kEnemy].flag & AI_ASSAULTS);
}

TEST(Pilots, ThreeAttackInFile) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzKUXA1, kWzKUXA1, kWzKUXA1});
    b.dummy(0, 0, 0);
    const _CTRL_WZ &first = b.enter(4, 0, 5000, kEldestBrother),
                   &second = b.enter(5, 0, 5200, kEldestBrother),
                   &third = b.enter(6, 0, 5400, kEldestBrother);
    GmAI_SetupTVY(4, 5, 6);
    GmAI_TriVolleyAttack(kPlayerSlot);
    EXPECT_GT(b.until(20 * kSecond, [&] { return first.fix.bullet < first.fix.bullet_max; }), 0);
    EXPECT_LT(apart(third, first.wzparam.trans), 1000);
    EXPECT_EQ(second.far.bullet, second.far.bullet_max);
    // Whoever is knocked down behind the head doesn't end it.
    _MK_BUL_HIT_STATUS hit = {};
    hit.wz = GmCtrlWzWork[6];
    hit.pow_accm = 2000;
    bul_hit_array.add(hit);
    b.run();
    EXPECT_TRUE(third.status & kWzDown);
    EXPECT_GT(b.until(3 * kSecond, [&] { return second.far.bullet < second.far.bullet_max; }), 0);
    EXPECT_GT(b.until(10 * kSecond, [&] { return third.motion.legs == WZ_DASH; }), 0);
}

TEST(Pilots, TwoWatchAnother) {
    Battle b({kWzTAVC1, kWzJOWC1, kNone, kNone, kWzVEQB1, kWzYW1A1});
    b.dummy(0, 0, 0);
    b.enter(1, 2500, 0, kHesitant, kGuardsBesideAce, 9000);
    b.run(2);
    _CTRL_WZ &ace = b.enter(kEnemy, 0, 1500, kShoreAce, kPrefersPlayer);
    ace.pilot = kPilotPartner;
    b.enter(kEnemy + 1, 2500, 4500, kGunner, kWaitsForPartner);
    b.run(10 * kSecond);
    EXPECT_EQ(gm_WzAIData[1].combo.target.slot, kEnemy + 1);
    EXPECT_EQ(gm_WzAIData[kEnemy + 1].combo.battletype, AI_FIRES);
    GmCallWzDeadMotion(&ace);
    b.run(kSecond);
    EXPECT_EQ(gm_WzAIData[kEnemy + 1].combo.battletype, AI_CHASES);
}

// ---- Getting there ----

TEST(Pilots, GetPastWhatIsInTheirWay) {
    const struct {
        const char *name;
        std::vector<Arena::House> houses;
        int seconds;
    } cases[] = {
        {"a town, across its streets", town(), 60},
        {"a wall from edge to edge", {{0, 0, 9900, 60, 700}}, 55},
        {"a yard that opens towards it",
         {{0, 0, 1200, 60, 400}, {-1200, 900, 60, 900, 400}, {1200, 900, 60, 900, 400}},
         60},
        {"a wall too high to fly over", {{0, 0, 3000, 60, 4000}}, 150},
    };
    for (const auto &c : cases) {
        Battle b({kNone, kNone, kNone, kNone, kWzYW2A1}, c.houses);
        const _CTRL_WZ &wz = b.enter(kEnemy, 900, 3900, kSoldier);
        const VECTOR goal = b.at(-1800, -3900);
        const POINT route[] = {{goal.x, goal.z}};
        GmAI_SetRouteMove(kEnemy, route);
        const int frames = b.until(c.seconds * kSecond, [&] { return apart(wz, goal) < 250; });
        EXPECT_GT(frames, 0) << c.name;
    }
}

// Off their routes, between places drawn at random: it may take twice as long as the straight way, and 20
// seconds.
TEST(Pilots, CrossTheBuiltUpFields) {
    const struct {
        const STAGE &stage;
        int area;
        POINT from, to; // corners
    } quarters[] = {
        {kStage01, 0, {10500, 10500}, {17500, 24500}}, {kStage03, 0, {9000, 17000}, {16500, 30000}},
        {kStage05, 0, {13000, 8500}, {24000, 19500}},  {kStage08, 0, {11000, 13500}, {25500, 27500}},
        {kStage09, 1, {5000, 14500}, {20000, 29000}},  {kStage11, 0, {10000, 9000}, {22000, 22000}},
    };
    std::minstd_rand dice;
    for (const auto &[stage, area, from, to] : quarters) {
        Battle b({kNone, kNone, kNone, kNone, kWzYW2A1}, stage);
        giSetAreaPoint(area);
        const auto open_place = [&] {
            for (;;) {
                const VECTOR at = b.at(from.x + float(dice() % unsigned(to.x - from.x)),
                                       from.z + float(dice() % unsigned(to.z - from.z)));
                if (giCheckArea(at) != kOutsideArea &&
                    giIsLineFree(at - VECTOR{0, 5000, 0, 0}, at - VECTOR{0, 10, 0, 0}))
                    return at;
            }
        };
        for (int trip = 0; trip < 6; ++trip) {
            const VECTOR start = open_place(), goal = open_place();
            const _CTRL_WZ &wz = b.enter(kEnemy, start.x, start.z, kSoldier, {.target = 0});
            gm_WzAIData[kEnemy].combo.deffence_point = goal;
            const int frames = int(2 * apart(wz, goal) / GmWzInfo[kWzYW2A1].machine->run) + 20 * kSecond;
            EXPECT_GE(b.until(frames, [&] { return apart(wz, goal) < 250; }), 0)
                << "stage " << stage.number << ", from " << start.x << ", " << start.z << " to " << goal.x
                << ", " << goal.z << ": at " << wz.wzparam.trans.x << ", " << wz.wzparam.trans.z;
        }
    }
}

TEST(Pilots, StepOutFromUnderAnEnemy) {
    Battle b({kWzTAVC1, kNone, kNone, kNone, kWzYW2A1});
    _CTRL_WZ &player = b.dummy(0, 0, 0), &enemy = b.enter(kEnemy, 0, 0, kSoldier);
    player.wzparam.trans.y = enemy.wzparam.trans.y - 3 * enemy.coll_height;
    const auto rides = [&] { return player.grav.flg & kGravOnMachine && player.coll_wz == &enemy; };
    ASSERT_GT(b.until(kSecond, rides), 0);
    EXPECT_GE(b.until(kSecond, [&] { return !rides(); }), 0);
}

// In the mountain's gate they drop in beyond the edge, and find the player standing there.
TEST(Pilots, ComeIntoTheAreaBeforeTheyFight) {
    constexpr POINT kRoute[] = {{11351, 4765}, {11827, 8402}};
    Battle b({kWzTAVA1, kNone, kNone, kNone, kWzYW2A1}, *GmStages[8]);
    giSetAreaPoint(0);
    b.dummy(0, 11300, 3750);
    const _CTRL_WZ &enemy = b.enter(kEnemy, 10922, 2642, kHallSoldier);
    GmAI_SetRouteMove(kEnemy, kRoute);
    ASSERT_FALSE(enemy.grav.cur_area);
    EXPECT_GT(b.until(8 * kSecond, [&] { return enemy.grav.cur_area != nullptr; }), 0);
}

TEST(Pilots, KeepTheirPlaceInAFormation) {
    Battle b({kNone, kNone, kNone, kNone, kWzYW2A1, kWzYW2A1});
    _CTRL_WZ &leader = b.enter(kEnemy, 0, 8000, kSoldier), &follower = b.enter(kEnemy + 1, 0, 8600, kSoldier);
    const VECTOR goal = b.at(0, -8000);
    const POINT route[] = {{goal.x, goal.z}};
    GmAI_SetRouteMove(kEnemy, route);
    GmAI_SetFormation(kEnemy + 1, kEnemy, {500, -250});
    b.run(30 * kSecond);
    EXPECT_LT(apart(follower, leader.wzparam.trans + VECTOR{-500, 0, 250, 0}), 600);
    GmCallWzDeadMotion(&leader);
    EXPECT_GT(b.until(60 * kSecond, [&] { return apart(follower, goal) < 250; }), 0);
}

// The field from above: what stands is light, routes are blue, the ways that were walked orange.
struct Plot {
    static constexpr int kSize = 1000;
    float scale;
    std::vector<uint32_t> pixel;

    explicit Plot(const FIELD &field)
        : scale(float(std::max(field.plates_x, field.plates_z)) * kPlateSize / kSize), pixel(kSize * kSize) {
        for (int i = 0; i < kSize * kSize && std::getenv("SHEETS"); ++i) {
            const float x = float(i % kSize) * scale, z = float(kSize - 1 - i / kSize) * scale,
                        ground = giGetYGround(x, z);
            pixel[size_t(i)] = giGetYFloor({x, ground - 4000, z, 1}) < ground - kStepHeight ? 0xA0A0A0
                               : giCheckArea({x, 0, z, 1}) == kOutsideArea                  ? 0x181818
                                                                                            : 0x303830;
        }
    }
    void dot(float x, float z, uint32_t colour) {
        const int column = int(x / scale), row = kSize - 1 - int(z / scale);
        if (column >= 0 && column < kSize && row >= 0 && row < kSize)
            pixel[size_t(row * kSize + column)] = colour;
    }
    void draw(const ROUTE &route) {
        for (int i = 1; i < route.num; ++i)
            for (float t = 0; t < 1; t += 0.002f)
                dot(std::lerp(route.pos[i - 1].x, route.pos[i].x, t),
                    std::lerp(route.pos[i - 1].z, route.pos[i].z, t), 0xFF9040);
    }
    void save(int stage) const {
        if (const char *folder = std::getenv("SHEETS"))
            write_png(std::string(folder) + "/routes" + std::to_string(stage) + ".png", kSize, kSize,
                      pixel.data());
    }
};

// A mission chooses the set of boxes that a route ends in.
void choose_area(const FIELD &field, const POINT &end) {
    for (size_t set = field.ish_area_work_tbl.size(); set-- > 0;) {
        giSetAreaPoint(int(set));
        if (giCheckArea({end.x, 0, end.z, 1}) != kOutsideArea)
            return;
    }
}

void walk_routes(std::span<const STAGE *const> stages) {
    for (const STAGE *stage : stages) {
        Battle b({kNone, kNone, kNone, kNone, kWzYW2A1}, *stage);
        Plot plot(stage->field);
        std::set<std::pair<float, float>> walked; // by start and end
        for (const MISSION &mission : stage->missions)
            for (const ENTRY *entry : mission.script.entries())
                for (const ROUTE &route : entry->root) {
                    if (entry->way(route).size() < 2 ||
                        !walked.emplace(route.pos[0].x + route.pos[0].z, route.pos[route.num - 1].x).second)
                        continue;
                    const POINT start = route.pos[0], end = route.pos[route.num - 1];
                    SCOPED_TRACE(testing::Message()
                                 << "stage " << stage->number << ", from " << start.x << ", " << start.z);
                    choose_area(stage->field, end);
                    plot.draw(route);
                    const _CTRL_WZ &wz = b.enter(kEnemy, start.x, start.z, kSoldier);
                    GmAI_SetRouteMove(kEnemy, route.points().subspan(1));
                    const AI_PRESET ends_there = {.target = 0, .last_post = 1};
                    GmAI_SetStageWZPattern(kEnemy, &ends_there);
                    // It has to come 100 nearer to its next point in every ten seconds.
                    const AI_COMBO_WORK &combo = gm_WzAIData[kEnemy].combo;
                    size_t point = 0;
                    float nearest = FLT_MAX;
                    for (int stuck = 0; combo.base == AI_WALKS && stuck < 10 * kSecond; ++stuck, b.run()) {
                        const float left =
                            apart(wz, {combo.route[combo.point].x, 0, combo.route[combo.point].z, 1});
                        if (std::exchange(point, combo.point) != combo.point || left < nearest - 100)
                            nearest = left, stuck = 0;
                        plot.dot(wz.wzparam.trans.x, wz.wzparam.trans.z, 0x30A0FF);
                    }
                    EXPECT_LT(apart(wz, {end.x, 0, end.z, 1}), 650)
                        << "at " << wz.wzparam.trans.x << ", " << wz.wzparam.trans.z;
                }
        plot.save(stage->number);
    }
}

TEST(Pilots, WalkEveryRouteOfTheStory) {
    walk_routes(std::span(GmStages).first(9));
}

// These are many and long, and take a minute. tools/sheets walks them.
TEST(Pilots, DISABLED_WalkEveryRouteOfTheExtraMode) {
    walk_routes(std::span(GmStages).subspan(9));
}

} // namespace
