// The radio: which lines a course of battle brings, and the faces that go with a voice.
#include "prg/gm/ai_work.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/hud/gtk_radio.h"
#include "tests/gm/display.h"
#include <gtest/gtest.h>

namespace {

using Voices = std::vector<int>;

// The battle stands still, and only the radio runs. Gives the lines that it asks for.
Voices listen(int frames = 1) {
    // Each pass ends the streams before the radio runs, so a voice is found only in the frame that
    // starts it, and a line spoken twice is listed twice. The list goes by frame, then by number
    // within a frame. Voices outside 300 to 420 are not seen.
    Voices heard;
    for (int i = 0; i < frames; i++) {
        CikSDStream_allend(0);
        GmBattleTimeCnt++;
        TkCommunicationBase();
        for (int voice = 300; voice <= 420; voice++)
            if (CikSDStream_check(voice))
                heard.push_back(voice);
    }
    return heard;
}

// The wingmen are there, and the enemy in slot 4 is beside the player.
void gather(Display &display) {
    const VECTOR at = display.player.worldpos;
    for (const int slot : {1, 2, kFirstEnemySlot})
        display.place(slot, at.x + 200 * float(slot), at.z).pilot = slot;
    display.run();
}

TEST(Radio, EachEventIsSpokenOnceByItsOwnPilot) {
    struct Step {
        void (*happens)();
        Voices heard;
    };
    // The steps are plain function pointers, to which only lambdas without captures convert. Being
    // static, this reference can be used in them without a capture.
    static auto &info = InfoIndicator;
    const struct {
        const STAGE &stage;
        // The steps of a battle share one display, so each builds on those before it: a life of
        // 500 is silent, 499 brings 312, and 200 under GmEventWait is held back until the flag
        // falls, when 315 comes.
        std::vector<Step> steps;
    } battles[] = {
        {kStage04,
         {{[] {}, {}}, // Neither heat nor reloading in the first frame.
          {[] { info.vernier = info.vernier_overheat; }, {368}},
          {[] { info.far.bullet = 0, info.far.charge = info.far.charge_max; }, {369}},
          {[] { info.support_life[0] = 500; }, {}},
          {[] { info.support_life[0] = 499; }, {312}},
          {[] { CmnSaveData->story.pelnor_skill.level = 2, info.support_life[1] = 400; }, {347}},
          {[] { GmEventWait = true, info.support_life[0] = 200; }, {}},
          {[] { GmEventWait = false; }, {315}},
          {[] {
               _CTRL_WZ &player = *GmCtrlWzWork[kPlayerSlot];
               player.status |= kWzHit, player.hit_pow = 150;
               player.attack_wz = GmCtrlWzWork[kFirstEnemySlot];
           },
           {}},
          {[] { gm_WzAIData[kFirstEnemySlot].battle.persists = true; }, {}}, // They are fencing.
          {[] { GmCtrlWzWork[kFirstEnemySlot]->worldpos.x += 1000; }, {394}},
          {[] {
               _CTRL_WZ &enemy = *GmCtrlWzWork[kFirstEnemySlot];
               enemy.life = 0, enemy.status |= kWzHit, enemy.attack_wz = GmCtrlWzWork[2];
           },
           {365}}}},
        {kStage01, {{[] { info.support_life[0] = 0, info.vernier = info.vernier_max; }, {}}}},
        {kStage08,
         {{[] { info.support_life[0] = info.support_life[1] = 400; }, {345}},
          {[] { GmStageFlg |= STG_FIRST_TURN_PLAYED; }, {312}}}},
        {kStage09, {{[] { GmStageFlg |= STG_FIRST_TURN_PLAYED, info.support_life[0] = 400; }, {}}}},
    };
    for (const auto &[stage, steps] : battles) {
        Display display(stage, 12000, 13000);
        gather(display);
        for (size_t i = 0; i < steps.size(); i++) {
            steps[i].happens();
            // Three frames with one expected line also prove that it isn't repeated in the frames
            // that follow.
            EXPECT_EQ(listen(3), steps[i].heard) << "stage " << stage.number << ", step " << i;
        }
    }
}

TEST(Radio, TheCarrierCallsAsEnemiesComeCloser) {
    Display display(kStage03, 12000, 13000);
    gather(display);
    const VECTOR hangar = giGetBuildInf(nullptr)->unit->pos;
    // One limit lies between 5100 and 4900, another between 4900 and 2400. Going out to 9000 is
    // silent but lets 393 come again, and the leap from there to 100 skips 392.
    const std::pair<float, Voices> way[] = {
        {5100, {}}, {4900, {392}}, {2400, {393}}, {9000, {}}, {100, {393}}};
    for (const auto &[distance, heard] : way) {
        InfoIndicator.pos_enemy[0] = hangar + VECTOR{distance, 0, 0, 0};
        EXPECT_EQ(listen(3), heard) << distance;
    }
}

TEST(Radio, TimePassesAndLocksLast) {
    Display display(kStage04, 12000, 13000);
    gather(display);
    GmCtrlWzWork[1]->bns.flag = kLockedOn;
    // The display has already run in gather, so the clock is set back to make the sums exact: the
    // calls below end at frames 750, 1050, 1340, 2250, 4450 and 6350.
    GmBattleTimeCnt = 0;
    EXPECT_EQ(listen(750), Voices{});
    EXPECT_EQ(listen(300), Voices{367});
    EXPECT_EQ(listen(290), Voices{});
    Voices heard = listen(910);
    // The lines come in the order of their frames, while the pairs below are written in ascending
    // order. Either 327 or 387 may accompany 366.
    std::ranges::sort(heard);
    EXPECT_TRUE(heard == (Voices{327, 366}) || heard == (Voices{366, 387})) << testing::PrintToString(heard);
    EXPECT_EQ(listen(2200), Voices{});
    EXPECT_EQ(listen(1900), Voices{357}); // Wox hasn't had a lock in all this time.
}

TEST(Radio, HitsOnTiqInQuickSuccessionAreOneEvent) {
    Display display(kStage07, 12000, 13000);
    gather(display);
    _ISH_THINKOBJ &jet = *giGetSerialUnitAdd(0);
    jet.status |= kThinkTimed;
    const auto hit_and_listen = [&](int frames) {
        // The mark is set once per call, before the first frame. So the hits come at frames 0, 100
        // and 700: the second stays silent for all its 600 frames, and the third is spoken again.
        jet.status |= kThinkStruck;
        return listen(frames);
    };
    EXPECT_EQ(hit_and_listen(100), Voices{378});
    EXPECT_EQ(hit_and_listen(600), Voices{});
    EXPECT_EQ(hit_and_listen(2), Voices{378});
}

TEST(Radio, WingmenAnswerCalls) {
    const struct {
        const STAGE &stage;
        int place, answer, voice, zud_attacks, wox_attacks;
    } cases[] = {
        {kStage04, 0, SPT_ATTACKS, 301, 1, 0}, {kStage04, 1, SPT_RELOADING, 342, 0, 0},
        {kStage04, 1, SPT_DEAD, 383, 0, 0},    {kStage09, 0, SPT_DEAD, 401, 0, 0},
        {kStage08, 0, SPT_ATTACKS, 333, 0, 1},
    };
    for (const auto &c : cases) {
        Display display(c.stage, 12000, 13000);
        CmnSaveData->story.zud_skill.level = 1;
        GmAI_IndicatorStatus[c.place].spt = c.answer;
        EXPECT_EQ(listen(), Voices{c.voice});
        GmAI_IndicatorStatus[c.place].spt = SPT_NONE;
        // The counters follow the wingman, not his place: an attack from place 0 counts in entry 0
        // on kStage04, but in entry 1 on kStage08.
        EXPECT_EQ(sien_hatudou[0], c.zud_attacks);
        EXPECT_EQ(sien_hatudou[1], c.wox_attacks);
    }
}

TEST(Radio, FacesShowWhileTheirVoicePlays) {
    Display display(kStage01, 12000, 13000);
    const _TK_COMM_DATA(&window)[2] = Indi.communication.data;
    const struct { int voice, left, right; } cases[] = {{151, 10, 6}, {131, 0, 0}, {314, 1, 0}};
    for (const auto &[voice, left, right] : cases) {
        CikSDStream_start(voice, 0);
        ASSERT_GE(display.until(60, [&] { return CikVOICE_getplay(1) == voice; }), 0);
        display.run();
        // A closed window counts as 0, so the face it showed last isn't taken for a present one.
        // Face 0 and a closed window therefore look alike here.
        EXPECT_EQ(window[0].win_on ? window[0].prev_face_no : 0, left) << voice;
        EXPECT_EQ(window[1].win_on ? window[1].prev_face_no : 0, right) << voice;
        ASSERT_GE(display.until(900, [] { return CikVOICE_getplay(1) < 0; }), 0);
        display.run();
        EXPECT_FALSE(window[0].win_on || window[1].win_on);
    }
}

} // namespace
