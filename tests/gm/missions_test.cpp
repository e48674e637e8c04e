// Every mission's script, run by the real interpreter against a made-up course of battle. Machines, field, AI
// and sound are stand-ins that only keep what the interpreter tells them.
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/ai/gmyu_ai.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/field/field.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/flow/gmevent.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/stages/script.h"
#include "prg/gm/unit/unit.h"
#include <gtest/gtest.h>
#include <map>
#include <memory>
#include <set>

// A failed test would print an end code as the character with that number.
void PrintTo(END_CODE code, std::ostream *out) {
    *out << int{code};
}

namespace {

constexpr int kWhole = 1000; // the life of every field unit and building
constexpr int kVoiceFrames = 60;

struct Battle {
    CMN_SAVE_DATA save = {};
    CMN_GLOBAL_DATA global = {};
    _CTRL_WZ machines[kWzSlots] = {};
    const WZCHAR *characters[kWzSlots] = {};
    _ISH_THINKOBJ units[256] = {};
    ISH_OBJECT bodies[256] = {}, building = {};
    _ISH_UNIT_LIST watched = {};
    _ISH_TARGET_INF targets[2] = {};
    std::vector<int> said;
    int speaking = 0, music = -1;
    bool mute = false; // no voice can be started

    Battle(int stage, uint32_t chosen_by, int type = kWzTAVC1);
    ~Battle() { GmCloseGameEvent(); }

    // The end code of this frame.
    int frame() {
        ++GmBattleTimeCnt;
        speaking -= speaking > 0;
        GmGameEventMain();
        for (_CTRL_WZ &wz : machines) {
            wz.status &= ~(kWzHit | kWzHitOnGuard | kWzHitByBlow);
            if (wz.status & kWzDead && !(wz.flag & kWzWreckStays))
                wz.status |= kWzDestroyed | kWzStopped;
        }
        return GetGmEventStatus();
    }
    void wait(int seconds) {
        for (int i = 0; i < seconds * 30; ++i)
            ASSERT_EQ(frame(), END_NONE) << "at " << GmBattleTimeCnt / 30 << " s";
    }
    // It comes within five seconds, when nobody speaks any more. A scene's battle goes on. A victory holds,
    // whatever is lost before it has been announced.
    void ends(END_CODE expected) {
        int code = END_NONE;
        for (int i = 0; i < 150 && code == END_NONE; ++i) {
            code = frame();
            if (GetGmEventWait() && (expected == END_WON || expected == END_WON_OTHERWISE))
                lose_everything();
        }
        ASSERT_EQ(code, expected) << "at " << GmBattleTimeCnt / 30 << " s";
        EXPECT_EQ(speaking, 0);
        EXPECT_EQ(music, -1);
        EXPECT_TRUE(GetGmEventWait());
        reached[&GmMission->script].insert(code);
        if (code < END_WON) {
            wait(1);
            EXPECT_FALSE(GetGmEventWait());
            EXPECT_NE(music, -1);
        }
    }
    static inline std::map<const SCRIPT *, std::set<int>> reached;

    _CTRL_WZ &player() { return machines[kPlayerSlot]; }
    std::vector<_CTRL_WZ *> enemies() {
        std::vector<_CTRL_WZ *> all;
        for (int slot = kFirstEnemySlot; slot < kWzSlots; ++slot)
            if (GmWzIsAlive(GmCtrlWzWork[slot]))
                all.push_back(&machines[slot]);
        return all;
    }
    _CTRL_WZ &enemy(int type) {
        for (_CTRL_WZ *wz : enemies())
            if (wz->wztype == type)
                return *wz;
        throw std::runtime_error(std::string("no ") + GmWzInfo[type].name + " is on the field");
    }
    // The player's shot leaves so much life.
    void hit(_CTRL_WZ &wz, int percent, uint64_t how = 0) {
        wz.life = std::max<int64_t>(wz.life_max * percent / 100, bool(wz.flag & kWzUndying));
        wz.status |= kWzHit | how | (wz.life == 0) * kWzDead;
        wz.attack_wz = &player();
    }
    void kill(_CTRL_WZ &wz) { hit(wz, 0); }
    // An undying one. It takes several hits, since one may be spent on a word from its pilot.
    void beat(int type) {
        for (int i = 0; i < 6 && !GetGmEventWait(); ++i)
            kill(enemy(type)), frame();
    }
    void kill_wave() {
        for (_CTRL_WZ *wz : enemies())
            kill(*wz);
    }
    // Kill whoever comes, for so long. It gives their number.
    size_t fight(int seconds) {
        size_t count = 0;
        for (int i = 0; i < seconds; ++i) {
            count += enemies().size();
            kill_wave();
            wait(1);
        }
        return count;
    }
    void wreck(int first, int count = 1) {
        for (int serial = first; serial < first + count; ++serial)
            units[serial].status |= kThinkDestroyed, bodies[serial].arm[0] = 0;
    }
    void raze(int kind) { targets[kind - kQuirObject].status |= kTargetGone; }
    void lose_everything() {
        constexpr int kHalfAnHour = 30 * 60 * kFramesPerSecond;
        kill(player());
        for (int serial = 0; serial < 256; ++serial)
            if (!(bodies[serial].attr & kObjSurvives))
                wreck(serial);
        building.arm[0] = 0;
        raze(kQuirObject);
        GmBattleTimeCnt += kHalfAnHour;
    }
    bool has_said(int voice) const { return std::ranges::count(said, voice) == 1; }
};

Battle *battle;

Battle::Battle(int stage, uint32_t chosen_by, int type) {
    battle = this;
    CmnSaveData = &save, CmnGlobalData = &global;
    global.player_wzid = GmWzInfo[type].wzid;
    GmStage = GmStages[stage - 1];
    GmMission = &*std::ranges::find(GmStage->missions, chosen_by, &MISSION::chosen_by);
    GmResultData = {};
    GmStageFlg = GmBattleTimeCnt = 0;
    std::ranges::fill(GmCtrlWzWork, nullptr);
    for (int serial = 0; serial < 256; ++serial) {
        bodies[serial].pos.z = 10000;
        units[serial].vitality_max = bodies[serial].arm[0] = kWhole;
        units[serial].step = kThinkAsleep;
        units[serial].unit = &bodies[serial];
    }
    building.arm[0] = kWhole;
    watched = {std::map<int, int>{{3, 168}, {4, 11}, {7, 59}, {8, 81}}[stage], &building, nullptr};
    targets[0].kind = kQuirObject, targets[1].kind = kVorxObject;
    GmInitGameEvent();
    GmStageFlg = STG_BATTLE;
}

} // namespace

// ---- The stand-ins ----

// clang-format off
CMN_SAVE_DATA *CmnSaveData;
CMN_GLOBAL_DATA *CmnGlobalData;
const STAGE *GmStage;
const MISSION *GmMission;
uint32_t GmStageFlg, GmBattleTimeCnt, ish_global_event;
bool GmEventWait;
GM_RESULT_DATA GmResultData;

_PROC_HEADER *CmnAddProc(uint32_t, uint32_t, const char *, void (*)(), uint32_t) { static _PROC_HEADER one; return &one; }
int CmnDelProc(int, uint32_t, uint32_t) { return 0; }

void GmInitWzWork(int slot, int type, int pilot, const VECTOR &at) {
    GmCtrlWzWork[slot] = &battle->machines[slot];
    GmInitWzWorkParam(slot, type, pilot, at);
}
void GmInitWzWorkParam(int slot, int type, int pilot, const VECTOR &at) {
    _CTRL_WZ &wz = battle->machines[slot] = {};
    wz.workno = slot, wz.wztype = type, wz.pilot = pilot, wz.belong = GmWzInfo[type].belong;
    wz.status = kWzOnGround, wz.life = wz.life_max = 1000, wz.bns.lockno_wz = -1, wz.wzparam.trans = at;
}
void GmEnableWzProcess(int slot) { battle->machines[slot].status &= ~kWzStopped; }
void GmDisableWzProcess(int slot) { battle->machines[slot].status |= kWzStopped; }
void GmWzUnlock(_CTRL_WZ *) {}
void GmSetWzTrans(_CTRL_WZ *wz, const VECTOR &at) { wz->wzparam.trans = at; }
void GmSetWzRotate(_CTRL_WZ *wz, const VECTOR &angles) { wz->wzparam.rotate = angles; }
void GmSetWzNeutral(_CTRL_WZ *) {}
void GmCallWzDeadMotion(_CTRL_WZ *wz) { wz->status |= kWzDead; }
void GmWzVyreSystemOnOff(_CTRL_WZ *wz, int) { wz->status |= kWzVyre; }
void GmWzFootMissileDispOnOff(_CTRL_WZ *, int) {}
void GmSetCamUseWz(_CTRL_WZ *) {}

void GmAI_Init() {}
void GmAI_Close() {}
void GmAI_SetPattern(int) {}
void GmAI_SetTypeParam(int slot, const WZCHAR *character) { battle->characters[slot] = character; }
void GmAI_SetDeffenceBattle(int, float) {}
void GmAI_SetRouteMove(int, std::span<const POINT>) {}
void GmAI_SetFormation(int, int, POINT) {}
void GmAI_SetStageWZPattern(int, const AI_PRESET *) {}
void GmAI_Assult(int, int) {}
void GmAI_SetupTVY(int, int, int) {}
void GmAI_TriVolleyAttack(int) {}

float giGetYGround(float, float) { return 0; }
void giSetAreaPoint(int) {}
_ISH_THINKOBJ *giGetSerialUnitAdd(int serial) { return &battle->units[serial]; }
void giActFlgOn(_ISH_THINKOBJ *think) { think->step = kThinkActive; }
void giStopFlgOn(_ISH_THINKOBJ *think) { think->step = kThinkStopped; }
void giSleepFlgOn(_ISH_THINKOBJ *think) { think->step = kThinkAsleep; }
int giDeclineStatus(ISH_OBJECT *object, int) { return object->arm[0] = 0; }
int GmkBreakFieldObject_ToNext(ISH_OBJECT *) { return 0; }
uint16_t GmModeFrameCnt;
bool giGetObjectVitality(const ISH_OBJECT *object, int *vital) { return *vital = object->arm[0], true; }
bool giGetObjectVitalityBody(const ISH_OBJECT *object, int *vital) { return giGetObjectVitality(object, vital); }
bool giGetUnitVitality(const _ISH_THINKOBJ *think, int *vital) { return giGetObjectVitality(think->unit, vital); }
bool giGetUnitVitalityBody(const _ISH_THINKOBJ *think, int *vital) { return giGetUnitVitality(think, vital); }
_ISH_UNIT_LIST *giGetBuildInf(const _ISH_UNIT_LIST *prev) { return prev ? nullptr : &battle->watched; }
_ISH_TARGET_INF *giGetTargetInf(const _ISH_TARGET_INF *prev) {
    return !prev ? battle->targets : prev == battle->targets ? battle->targets + 1 : nullptr;
}

int CikVOICE_start(int number, int) {
    battle->said.push_back(number);
    return battle->speaking = battle->mute ? 0 : kVoiceFrames;
}
int CikVOICE_getplay(int) { return battle->speaking ? battle->said.back() : -1; }
int CikSDStream_start(int number, int) { return battle->music = number; }
int CikSDStream_end(int, int) { return battle->music = -1; }
int CikSDStream_check(int) { return GmBattleTimeCnt < 60 * 30 ? 2 : 0; } // a piece lasts a minute
int CikSDStream_reqclear(int) { return 0; }
int CikSDStream_waitnumber() { return 0; }
int CikSE_on2(int, int, const float *, const float *) { return 1; }
int CikSE_off(int, int, const void *) { return 1; }
int CikMUSIC_volume(float) { return 1; }
int CikNatureBGM_play() { return 1; }
int CikNatureBGM_stop() { return 1; }
void CikAllSoundStop() {}
// clang-format on

// ---- The courses ----

namespace {

struct Course {
    const char *name;
    int stage;
    uint32_t chosen_by;
    int type; // the player's
    void (*play)(Battle &b);
};

void silence_the_works(Battle &b) {
    b.kill_wave(), b.wreck(10, 10), b.wait(5);
    b.raze(kVorxObject), b.ends(END_FIRST_TURN);
}
void hold_the_lock(Battle &b, END_CODE won, int aircraft) {
    EXPECT_EQ(b.units[aircraft].step, kThinkActive);
    EXPECT_EQ(b.units[1 - aircraft].step, kThinkAsleep);
    b.kill_wave(), b.ends(END_FIRST_TURN);
    EXPECT_EQ(b.fight(175), 4u);
    b.wait(3), b.ends(won);
}
void clear_both_waves(Battle &b, int seconds, size_t enemies) {
    EXPECT_EQ(b.fight(seconds), enemies);
    for (int i = 0; i < 300 && !GetGmEventWait(); ++i)
        b.kill_wave(), b.frame();
    b.ends(END_WON);
}

// clang-format off
const Course kCourses[] = {
    {"the western one falls first", 1, 0, kWzTAVC1, [](Battle &b) {
        b.machines[5].life = 0, b.wait(2); // It burns before it bursts.
        EXPECT_TRUE(b.has_said(559));
        b.kill(b.machines[5]), b.ends(END_FIRST_TURN), b.wait(10);
        EXPECT_TRUE(b.has_said(117));
        b.machines[4].life = b.machines[4].life_max / 2, b.wait(2);
        EXPECT_TRUE(b.has_said(558));
        b.kill_wave(), b.ends(END_WON);
        EXPECT_EQ(GmResultData.story_flg, 0u);
    }},
    {"the southern one falls first, in a completed story", 1, 0, kWzTAVC1, [](Battle &b) {
        b.save.story.flg = 1;
        b.kill(b.machines[4]), b.wait(70);
        EXPECT_EQ(b.enemies().size(), 2u);
        EXPECT_TRUE(b.has_said(422) && b.has_said(118));
        EXPECT_EQ(b.music, 85);
        b.kill_wave(), b.ends(END_WON);
        EXPECT_EQ(GmResultData.story_flg, 0x80u);
    }},
    {"the other one falls before the scene", 1, 0, kWzTAVC1, [](Battle &b) {
        b.wait(9), b.machines[5].life = 0, b.wait(1), b.kill(b.machines[5]), b.frame(), b.frame();
        EXPECT_TRUE(GetGmEventWait());
        b.kill(b.machines[4]), b.ends(END_WON);
    }},
    {"time runs out", 1, 0, kWzTAVC1, [](Battle &b) { b.wait(20 * 60 - 2), b.ends(END_LOST); }},
    {"the player falls with the last enemy", 1, 0, kWzTAVC1, [](Battle &b) {
        b.wait(10), b.kill_wave(), b.kill(b.player()), b.ends(END_LOST);
    }},
    {"the player is gone before the script has seen it", 1, 0, kWzTAVC1, [](Battle &b) {
        b.player().status |= kWzDestroyed | kWzStopped, b.mute = true, b.ends(END_LOST);
    }},

    {"the carrier just drives through", 2, 0, kWzTAVC1, [](Battle &b) {
        EXPECT_TRUE(GmWzIsAlive(&b.machines[8])); // the slots are taken from the top
        b.bodies[0].pos.z = 23999, b.wait(5);
        b.bodies[0].pos.z = 24000, b.ends(END_FIRST_TURN);
        b.bodies[0].pos.z = 39000, b.ends(END_THIRD_TURN);
        EXPECT_EQ(b.player().wzparam.trans.z, 42000);
        b.bodies[0].pos.z = 54900, b.ends(END_WON);
        EXPECT_EQ(GmResultData.story_flg, 0u);
    }},
    {"both aces are beaten", 2, 0, kWzTAVC1, [](Battle &b) {
        b.save.story.flg = 1, b.wreck(10, 20), b.wreck(40, 40), b.kill_wave(), b.kill(b.machines[2]), b.wait(5);
        b.player().wzparam.trans.z = 25500, b.ends(END_SECOND_TURN);
        b.hit(b.enemy(kWzPUXA1), 0, kWzHitOnGuard), b.wait(5);
        b.kill(b.enemy(kWzPUXA1)), b.ends(END_THIRD_TURN);
        b.kill(b.enemy(kWzYUBA1)), b.ends(END_WON);
        EXPECT_EQ(GmResultData.story_flg, 0x50u);
        EXPECT_EQ(GmResultData.flg, RESULT_WOX_LOST);
    }},
    {"the carrier is lost", 2, 0, kWzTAVC1, [](Battle &b) { b.wreck(0), b.ends(END_LOST); }},

    {"the commander is beaten, the bomber shot down", 3, 0, kWzTAVC1, [](Battle &b) {
        b.wait(120), b.kill(b.enemy(kWzYUBA2)), b.ends(END_FIRST_TURN), b.wait(10);
        b.wreck(2), b.ends(END_WON);
        EXPECT_EQ(GmResultData.story_flg, 0x20u);
    }},
    {"the commander and the bomber reach the base", 3, 0, kWzTAVC1, [](Battle &b) {
        b.wait(120), b.enemy(kWzYUBA2).wzparam.trans = {19500, 0, 25400, 1}, b.ends(END_FIRST_TURN), b.wait(10);
        b.bodies[2].pos = {19500, -3000, 21000, 1}, b.ends(END_WON);
    }},
    {"the player's machine bursts", 3, 0, kWzTAVC1, [](Battle &b) {
        b.kill(b.player()), b.player().effect_flag = kWzEffExplode, b.wait(4); // longer than the last words
        b.player().effect_flag = 0, b.ends(END_LOST);
    }},
    {"the hangar is lost", 3, 0, kWzTAVC1, [](Battle &b) { b.raze(kQuirObject), b.ends(END_LOST); }},

    {"guns, ace and fort", 4, 0, kWzTAVC1, [](Battle &b) {
        EXPECT_EQ(b.fight(5), 1u); // The other one comes with the first gun's loss, and a third some time after both.
        b.wreck(0);
        EXPECT_EQ(b.fight(5), 1u);
        EXPECT_EQ(b.fight(25), 1u);
        b.wreck(1, 3), b.wait(5), b.wreck(4), b.ends(END_FIRST_TURN), b.wait(5);
        EXPECT_EQ(b.enemies().size(), 2u); // The ace's companion leaves with him.
        b.kill(b.enemy(kWzVEQB1)), b.wait(30);
        EXPECT_TRUE(b.enemies().empty());
        b.building.arm[0] = 0, b.ends(END_WON);
    }},
    {"half of the boats are lost", 4, 0, kWzTAVC1, [](Battle &b) { b.wreck(80, 5), b.wait(5), b.wreck(85), b.ends(END_LOST); }},

    {"the great aircraft", 5, 0, kWzTAVD1, [](Battle &b) {
        b.hit(b.player(), 60), silence_the_works(b);
        EXPECT_EQ(b.enemies().size(), 2u);
        EXPECT_EQ(b.machines[5].wzparam.trans.x, 25247); // from the side where the player isn't
        b.bodies[0].arm[0] = 160, b.wait(5), b.bodies[0].arm[0] = 150, b.ends(END_WON);
    }},

    {"the ship first", 6, 0, kWzTAVD1, [](Battle &b) {
        ish_global_event = kChargeThrown, b.hit(b.player(), 70), b.wait(1); // both are spoken of
        EXPECT_TRUE(b.has_said(570));
        b.bodies[0].arm[0] = 1, b.ends(END_FIRST_TURN);
        b.beat(kWzVEQB1), b.ends(END_WON_OTHERWISE);
    }},
    {"the ace first", 6, 0, kWzTAVD1, [](Battle &b) {
        b.beat(kWzVEQB1), b.ends(END_SECOND_TURN);
        b.bodies[0].arm[0] = 0, b.ends(END_WON);
    }},
    {"the carrier is lost", 6, 0, kWzTAVD1, [](Battle &b) { b.wreck(1), b.ends(END_LOST); }},

    {"three brothers and four raiders", 7, GLB_ALTERNATIVE, kWzTAVC1, [](Battle &b) {
        b.hit(b.enemy(kWzKUXA1), 51), b.wait(5), b.hit(b.enemy(kWzKUXA1), 50), b.ends(END_FIRST_TURN);
        EXPECT_EQ(b.units[1].step, kThinkActive);
        b.kill_wave(), b.wait(1);
        EXPECT_EQ(b.enemies().size(), 3u);
        b.kill_wave(), b.ends(END_WON);
    }},
    {"the carrier is lost", 7, 0, kWzTAVC1, [](Battle &b) {
        b.building.arm[0] = 1, b.wait(5), b.building.arm[0] = 0, b.ends(END_LOST);
    }},

    {"the lock holds", 8, 0, kWzTAVC1, [](Battle &b) { hold_the_lock(b, END_WON, 0); }},
    {"the lock holds", 8, GLB_ALTERNATIVE, kWzTAVC1, [](Battle &b) { hold_the_lock(b, END_WON_OTHERWISE, 1); }},
    {"the lock is lost", 8, 0, kWzTAVC1, [](Battle &b) { b.building.arm[0] = 0, b.ends(END_LOST); }},

    {"all four rooms", 9, 0, kWzTAVA1, [](Battle &b) {
        EXPECT_EQ(b.fight(43), 5u);
        b.ends(END_FIRST_TURN), b.fight(2), b.wait(1);
        b.beat(kWzJIPA1), b.ends(END_SECOND_TURN);
        b.player().wzparam.trans.z = 55800, b.ends(END_THIRD_TURN);
        b.kill(b.enemy(kWzHEBA1)), b.ends(END_WON);
        EXPECT_TRUE(b.machines[5].status & kWzDestroyed);
    }},

    {"both waves", 10, 0, kWzTAVC1, [](Battle &b) { clear_both_waves(b, 59, 9); }},
    {"a lesser machine holds out", 10, 0, kWzZN_A1, [](Battle &b) {
        b.hit(b.player(), 49), b.kill_wave(), b.wait(10 * 60 - 2), b.ends(END_WON);
    }},
    {"it does well, and has to hold out for longer", 10, 0, kWzZN_A1, [](Battle &b) {
        b.kill_wave(), b.wait(15 * 60 - 2), b.ends(END_WON);
    }},
    {"the masts are lost", 10, 0, kWzTAVC1, [](Battle &b) { b.raze(kQuirObject), b.ends(END_LOST); }},
    {"the masts fall", 10, GLB_VORX, kWzYW2A1, [](Battle &b) {
        EXPECT_EQ(b.fight(120), 16u);
        b.raze(kQuirObject), b.ends(END_WON);
    }},
    {"time runs out", 10, GLB_VORX, kWzYW2A1, [](Battle &b) { b.wait(30 * 60 - 2), b.ends(END_LOST); }},

    {"both waves", 11, 0, kWzTAVC1, [](Battle &b) { clear_both_waves(b, 122, 15); }},
    {"both waves", 11, GLB_VORX, kWzYW2A1, [](Battle &b) { clear_both_waves(b, 121, 11); }},
    {"half an hour", 11, GLB_VORX, kWzYAZA1, [](Battle &b) { b.wait(30 * 60 - 2), b.ends(END_WON); }},

    {"a lesser machine stops the carrier", 12, 0, kWzZN_A1, [](Battle &b) { b.wait(301), b.wreck(1), b.ends(END_WON); }},
    {"the best machine has to clear the field", 12, 0, kWzTAVC1, [](Battle &b) {
        b.kill_wave(), b.wait(301), b.wreck(1), b.wait(10), b.hit(b.player(), 10), b.wait(5);
        b.kill_wave(), b.ends(END_WON);
    }},
    {"the carrier gets through", 12, 0, kWzTAVC1, [](Battle &b) { b.wait(301), b.bodies[1].pos.z = 5000, b.ends(END_LOST); }},
    {"the carrier gets through", 12, GLB_VORX, kWzYW2A1, [](Battle &b) { b.wait(301), b.bodies[1].pos.z = 5000, b.ends(END_WON); }},
    {"the best machine has to clear the field", 12, GLB_VORX, kWzYAZA1, [](Battle &b) {
        b.fight(310), b.bodies[1].pos.z = 5000, b.ends(END_WON);
    }},
    {"the carrier is lost", 12, GLB_VORX, kWzYW2A1, [](Battle &b) { b.wait(301), b.wreck(1), b.ends(END_LOST); }},

    {"she is beaten", 12, GLB_SHAM_XO1, kWzXO1A1, [](Battle &b) {
        b.kill(b.machines[4]), b.wait(5);
        EXPECT_TRUE(b.machines[4].status & kWzVyre);
        b.kill(b.machines[4]), b.ends(END_WON);
    }},
    {"her engine burns out", 12, GLB_SHAM_XO1, kWzTAVC1, [](Battle &b) {
        b.hit(b.machines[4], 40), b.wait(178), b.ends(END_WON);
        EXPECT_TRUE(b.machines[4].status & kWzDead);
    }},
    {"he is beaten", 12, GLB_SHAM_QU1, kWzTAVC1, [](Battle &b) {
        EXPECT_EQ(b.machines[4].belong, kSideVorx);
        b.kill(b.machines[4]), b.ends(END_WON);
    }},
};
// clang-format on

TEST(Missions, ReachEveryEndCode) {
    for (const Course &course : kCourses) {
        SCOPED_TRACE("stage " + std::to_string(course.stage) + ": " + course.name);
        const auto b = std::make_unique<Battle>(course.stage, course.chosen_by, course.type);
        b->wait(1);
        course.play(*b);
    }
    for (const STAGE *stage : GmStages)
        for (const MISSION &mission : stage->missions) {
            SCOPED_TRACE("stage " + std::to_string(stage->number) + ", " + std::to_string(mission.chosen_by));
            const auto b =
                std::make_unique<Battle>(stage->number, mission.chosen_by, mission.cast.slot[0].type);
            b->wait(1), b->kill(b->player()), b->ends(END_LOST);
            std::set<int> codes;
            for (const EVE_CMD &command : mission.script.tbl)
                if (command.cmd == EVE_SET_PROC)
                    codes.insert(command.prm[0]);
            EXPECT_EQ(Battle::reached[&mission.script], codes);
        }
}

TEST(Missions, EveryEntryHasASlot) {
    for (const STAGE *stage : GmStages)
        for (const MISSION &mission : stage->missions)
            for (const ENTRY *entry : mission.script.entries())
                EXPECT_TRUE(entry->type == kNoMachine ||
                            std::ranges::count(mission.cast.slot, entry->type, &SLOT::type))
                    << "stage " << stage->number << ": " << GmWzInfo[entry->type].name;
}

// A script with what no mission has asked for yet: each block says its number.
constexpr ENTRY kSomebody = script::place({0, 0});
constexpr SCRIPT kRarities = [] {
    using namespace script;
    return compile({
        once(enter(kSomebody), watch({.display_number = 11})),
        when(Condition{EVE_CHK_WZ_LOCK_UNIT, kSomebody, 3}).then(say({1})),
        when(Condition{EVE_CHK_WZ_LOCK_UNITTYPE, kSomebody, kTypeSov}).then(say({2})),
        when(Condition{EVE_CHK_RNG_WZ_UNIT, kSomebody, 3, Param::of({100})}).then(say({3})),
        when(Condition{EVE_CHK_RNG_UNIT_UNIT, 3, 4, Param::of({200})}).then(say({4})),
        when(Condition{EVE_CHK_UNIT_AREA, 4, Param::of({-500, 0, 10000, 600})}).then(say({5})),
        when(Condition{EVE_CHK_BUIL_DOA, 0, 0}).then(say({6})),
        when(Condition{EVE_CHK_FLAG, 3, 0, EVE_RESULT_FLAGS})
            .then(Action{EVE_SET_MASK, 0x9, 1, EVE_RESULT_FLAGS}, Action{EVE_SET_WZSTFLAG, kSomebody, 40}),
    });
}();

TEST(Missions, MayAskForWhatNoneHasAskedForYet) {
    const auto b = std::make_unique<Battle>(4, 0);
    const MISSION own = {0, kRarities, GmMission->cast, GmMission->scoring};
    GmCloseGameEvent();
    GmMission = &own;
    GmInitGameEvent();
    b->units[3].step = b->units[4].step = kThinkActive;
    b->bodies[4].pos.x = 1000;
    b->wait(1);
    EXPECT_EQ(b->said, std::vector<int>{});

    const auto then_says = [&](int voice) {
        b->wait(1);
        EXPECT_EQ(b->said.back(), voice);
        EXPECT_EQ(b->said.size(), size_t(voice));
    };
    b->targets[0].think = &b->units[3];
    b->player().bns.target = &b->targets[0];
    then_says(1);
    b->units[3].num = kTypeSov;
    then_says(2);
    b->player().wzparam.trans.z = 9900;
    then_says(3);
    b->bodies[4].pos.x = 200;
    then_says(4);
    b->bodies[4].pos.x = 100;
    then_says(5);
    b->building.arm[0] = 0;
    then_says(6);
    GmResultData.flg = 0xB;
    b->wait(1);
    EXPECT_EQ(GmResultData.flg, 0x2u);
    EXPECT_TRUE(b->player().status & kWzVyre);
}

TEST(Missions, TheExtraModeEvensTheMachinesOut) {
    const struct {
        uint32_t chosen_by;
        int type, life, enemys_life;
    } cases[] = {{0, kWzTAVC1, 1000, 800},
                 {0, kWzZN_A1, 1500, 500},
                 {GLB_VORX, kWzYW2A1, 2000, 500},
                 {GLB_SHAM_QU1, kWzZN_A1, 1000, 1000}};
    for (const auto &c : cases) {
        const auto b = std::make_unique<Battle>(12, c.chosen_by, c.type);
        b->wait(1);
        EXPECT_EQ(b->player().life, c.life);
        EXPECT_EQ(b->enemies().at(0)->life_max, c.enemys_life);
    }
}

TEST(Missions, AnEntrysStrengthIsItsMachines) {
    const auto b = std::make_unique<Battle>(9, 0);
    b->wait(11);
    const _CTRL_WZ &first = b->enemy(kWzYW2A1);
    const auto entries = GmMission->script.entries();
    const ENTRY &entry = **std::ranges::find(entries, int(kWzYW2A1), &ENTRY::type);
    EXPECT_EQ(first.strength.hurts, (entry.strength * GmMission->cast.enemies * kUsual).hurts);
}

TEST(Missions, AWingmanFliesByItsSavedSkill) {
    const auto b = std::make_unique<Battle>(2, 0);
    b->save.story.pelnor_skill.level = 7;
    b->wait(1);
    EXPECT_EQ(b->characters[1], &pilots::kJowPilot[0]);
    EXPECT_EQ(b->characters[2], &pilots::kBuqPilot[2]);
}

} // namespace
