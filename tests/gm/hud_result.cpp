// Scores of battles on the stages' own fields, and the steps of the result screen.
#include "prg/gm/flow/gmdraw.h"
#include "prg/gm/hud/gtk_radio.h"
#include "prg/gm/hud/gtk_score.h"
#include "tests/gm/display.h"
#include <gtest/gtest.h>

namespace {

struct Loss {
    int id, count; // Of the things with this display number.
};

// Field units, or where there are none, objects of the map.
void destroy(Loss loss) {
    // The search ends as soon as the count is used up. Units that are already marked are not
    // passed over, so an id should stand only once in a battle's list.
    for (_ISH_TARGET_INF *t = giGetTargetInfAll(nullptr); t && loss.count; t = giGetTargetInfAll(t))
        if (t->id == loss.id && t->think) {
            t->think->status |= kThinkDestroyed;
            loss.count--;
        }
    // Whatever is still owed is taken from the map. Objects with a parent and templates are left
    // out, so a thing built of several objects counts once.
    for (ISH_OBJECT &object : giGetObjects())
        if (loss.count && !object.parent && !(object.attr & kObjTemplate) &&
            giGetDisp0Object(&object) == loss.id) {
            object.attr |= kObjBroken;
            loss.count--;
        }
    // Without this check, a wrong number in the table would show up only as a wrong score.
    EXPECT_EQ(loss.count, 0) << "the field has too few of " << loss.id;
}

void wear_carrier(float left) {
    if (GmStage->radio.carrier.kind != CARRIER::FIELD_UNIT)
        return;
    _ISH_THINKOBJ &carrier = *giGetSerialUnitAdd(GmStage->radio.carrier.number);
    // The share falls because the maximum grows: with .5 left, a maximum of 1000 becomes 2000
    // while the vitality itself stays. So left must be above 0, and 1 means an unhurt carrier.
    carrier.vitality_max = int(float(carrier.vitality_max) / left);
}

TEST(Score, WorkedBattles) {
    struct Battle {
        const STAGE &stage;
        int mission;
        uint32_t frames;
        int life;
        std::vector<Loss> machines, targets; // The first by type.
        float carrier;
    };
    const struct {
        Battle battle;
        int others;
        float rate, points;
        // Points can fall below 0 while the rank stops at 1: both -378 and -150 give rank 1.
        int rank;
    } cases[] = {
        {{kStage01, 0, 4200, 800, {{kWzYW2A1, 3}}, {{77, 1}, {81, 1}}, 1}, 0, 100, 300, 23},
        {{kStage01, 0, 10800, 0, {}, {{84, 10}, {86, 5}}, 1}, 0, 0, -378, 1},
        {{kStage02, 0, 9300, 900, {{kWzYW2B1, 5}}, {{95, 10}, {31, 20}, {34, 1}}, .5f}, 30, 77.5f, 310, 23},
        {{kStage03, 0, 12000, 700, {{kWzYW2B1, 9}}, {{129, 3}, {126, 20}}, 1}, 20, 55.34f, 265.69f, 21},
        // The key targets join the others only after the kills have been counted.
        {{kStage04, 0, 9000, 600, {{kWzYW1A1, 1}}, {{34, 13}, {46, 5}, {11, 1}, {7, 2}}, 1},
         21,
         62.5f,
         50,
         10},
        {{kStage05,
          0,
          10000,
          750,
          {{kWzYW2D1, 4}},
          {{72, 6}, {69, 6}, {42, 4}, {57, 4}, {74, 2}, {14, 4}, {18, 4}},
          1},
         30,
         78.71f,
         319.08f,
         23},
        {{kStage06, 0, 9000, 1000, {}, {{65, 3}}, 1}, 3, 75, 235, 19},
        {{kStage07, 1, 9900, 600, {{kWzKUXA1, 3}, {kWzYW2C1, 4}}, {}, 1}, 0, 100, 240, 20},
        {{kStage08, 0, 9000, 650, {{kWzFIKA1, 7}}, {{161, 2}}, 1}, 0, 90, 210, 18},
        {{kStage09, 0, 25200, 650, {{kWzQOVA1, 17}, {kWzZN_A1, 4}}, {{126, 3}}, 1}, 0, 82.5f, 235, 19},
        // More kills than the table has entries.
        {{kStage11, 0, 18000, 750, {{kWzYW2A1, 30}}, {}, 1}, 0, 100, 350, 24},
        // The losses of the player's side would take the rate below 0.
        {{kStage10, 1, 12600, 750, {{kWzYW2A1, 9}}, {}, 1}, 0, 0, -150, 1},
        {{kStage10, 1, 12600, 750, {}, {{93, 15}, {105, 2}, {27, 3}}, 1}, 20, 69.82f, 139.64f, 14},
        {{kStage12, 0, 14400, 750, {}, {{0, 1}, {43, 7}}, 1}, 7, 40.38f, 30.77f, 9},
    };
    for (const auto &[b, others, rate, points, rank] : cases) {
        SCOPED_TRACE(testing::Message() << "stage " << b.stage.number << " in " << b.frames);
        Display display(b.stage, 12000, 13000);
        GmMission = &b.stage.missions[size_t(b.mission)];
        // With 1000 as the maximum here and for the player, the table's life reads in thousandths:
        // 800 is 80 percent. The wingmen are unhurt in all these battles.
        for (const int i : {0, 1})
            InfoIndicator.support_life[i] = InfoIndicator.support_life_max[i] = 1000;
        InfoIndicator.life = b.life;
        InfoIndicator.lifemax = 1000;
        GmBattleTimeCnt = b.frames;
        for (const auto &[type, count] : b.machines)
            GmBrokenWzCount[type] = uint8_t(count);
        std::ranges::for_each(b.targets, destroy);
        wear_carrier(b.carrier);

        // Stages are numbered from 1, but the scores start at index 0.
        TkCalcResult(b.stage.number - 1);
        const TK_RESULT_SCORE &is = score[b.stage.number - 1];
        EXPECT_EQ(is.other_break, others);
        EXPECT_NEAR(is.accomplishment, rate, .01);
        EXPECT_NEAR(is.total_point, points, .02);
        EXPECT_EQ(GmResultData.record.veltrix_sense_rank, uint32_t(rank));
        // Adding .5 before the cast rounds to the nearest whole number: 77.5 is stored as 78, and
        // 55.34 as 55.
        EXPECT_EQ(GmResultData.record.mission_achieve_rate, uint32_t(rate + .5f));
    }
}

TEST(Score, WingmenEarnExperience) {
    const struct {
        const STAGE &stage;
        uint32_t mode, story_flg, lost;
        // In the first case Zud gets 230, 9 for a life of 999 and 30 for his attacks, which is
        // 269; Wox gets 230 and 4 for a life of 400. The 999 shows that a fraction is dropped. On
        // kStage08 the lives are exchanged: 330 + 4 + 30 = 364 for Zud, and 330 + 9 = 339 for Wox.
        uint32_t zud, wox;
    } cases[] = {
        // 200 seconds saved and two machines are 230; then each one's life, and Zud's three attacks.
        {kStage02, GLB_STORY, 0, 0, 269, 234},
        {kStage02, GLB_STORY, STORY_PUX_BEATEN, RESULT_WOX_LOST, 369, 0},
        {kStage02, GLB_SINGLE_STAGE, 0, 0, 0, 0},
        {kStage08, GLB_STORY, 0, 0, 364, 339}, // They have changed places.
        {kStage05, GLB_STORY, 0, 0, 0, 0},
    };
    for (const auto &c : cases) {
        Display display(c.stage, 12000, 13000, Display::kSquad, c.mode);
        GmResultData.story_flg = c.story_flg;
        // The flags have to be in place before TkCalcResult, since the points depend on them: with
        // RESULT_WOX_LOST, Wox gets 0.
        GmResultData.flg = c.lost;
        GmBattleTimeCnt = 12000;
        GmBrokenWzCount[kWzYW2A1] = GmBrokenWzCount[kWzFIKA1] = 2;
        InfoIndicator.support_life[0] = 999;
        InfoIndicator.support_life[1] = 400;
        sien_hatudou[0] = 3;
        TkCalcResult(c.stage.number - 1);
        EXPECT_EQ(GmResultData.zud_exp_point, c.zud) << &c - cases;
        EXPECT_EQ(GmResultData.pelnor_exp_point, c.wox) << &c - cases;
    }
}

void open_result() {
    // This assignment also clears all other stage flags.
    GmStageFlg = STG_RESULT;
    GmHideWorld();
    TkResultOn();
}

int frames_until(Display &display, int state) {
    // The result is the number of frames waited, so that the tests can check the timing as well as
    // the state.
    return display.until(999, [=] { return TkResultState() == state; });
}

TEST(Result, FromThePageToTheNextStage) {
    Display display(kStage06, 12000, 13000);
    GmBattleTimeCnt = 9000;
    // Index 5 is the stage numbered 6. The old record must be there before the page opens, as the
    // marks for new ones are read straight after open_result, with no frame run between.
    CmnSaveData->story.record[5][1] = {9000, 0, 1, 0, 999, 100, 24, 0};
    open_result();
    const bool *const is_new = Indi.result.common.new_record;
    EXPECT_EQ(std::vector(is_new, is_new + kRecords),
              (std::vector{false, true, false, false, true, false, false}));

    EXPECT_EQ(frames_until(display, RESULT_ON), 60);
    // Three ranks share a voice through the whole-number division: 1 to 3 play 479, and 22 to 24
    // play 486.
    EXPECT_NE(CikSDStream_check(479 + (score[5].veltrix_sense - 1) / 3), 0);
    display.tap(PAD_CIRCLE);
    EXPECT_EQ(frames_until(display, NOT_RESULT), 59);

    TkSaveOn();
    ASSERT_TRUE(display.decline_to_save());
    EXPECT_FALSE(paxWinGetPointer(kHudWindow)->flg & kWinHidden);

    TkHereafterOn();
    EXPECT_NE(Indi.result.selector[1].grf->tex, 0u);
    display.tap(PAD_DOWN);
    display.tap(PAD_CIRCLE);
    EXPECT_NEAR(frames_until(display, BACK_TO_TITLE), 20, 2);
    EXPECT_EQ(frames_until(display, NOT_RESULT), 1);
}

// The eight earlier stages have rank 11, and the one that is played gets 24.
TEST(Result, TheCampaignsRank) {
    const struct {
        const STAGE &stage;
        // The total is a mean cut to a whole number: (8 * 11 + 24) / 9 is 12.4, which gives 12.
        // Once the story is completed, even a single stage yields a total, but the page for it
        // opens only in the story.
        uint32_t mode, story_flg, total;
        bool has_page;
    } cases[] = {
        {kStage09, GLB_STORY, 0, 12, true},
        {kStage09, GLB_SINGLE_STAGE, 0, 0, false},
        {kStage01, GLB_STORY, 0, 0, false},
        {kStage01, GLB_SINGLE_STAGE, STORY_COMPLETED, 12, false},
    };
    for (const auto &c : cases) {
        Display display(c.stage, 12000, 13000, Display::kSquad, c.mode);
        CmnSaveData->story.flg = c.story_flg;
        for (auto &record : CmnSaveData->story.record)
            record[0].veltrix_sense_rank = 11;
        GmBrokenWzCount[kWzYW2A1] = 3;
        open_result();
        EXPECT_EQ(GmResultData.total_veltrix_sense, c.total) << &c - cases;
        for (int i = 0; i < 3; i++)
            display.tap(PAD_CIRCLE);
        EXPECT_EQ(TkResultState(), c.has_page ? LAST_RES_OPENING : NOT_RESULT) << &c - cases;
        // Start closes the last page. Where there was none, the state is NOT_RESULT already, and
        // the tap must leave it so.
        display.tap(PAD_START);
        EXPECT_EQ(TkResultState(), NOT_RESULT);
    }
}

} // namespace
