// What a stage makes of the shared block that it is given, and what it leaves there.
#include "prg/gm/flow/gmanager.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/flow/gmsave.h"
#include "prg/gm/tb_prm.h"
#include "prg/mf/defaults.h"
#include <cstring>
#include <gtest/gtest.h>

namespace {

using Films = std::vector<uint32_t>;

struct Merge : testing::Test {
    CMN_SAVE_DATA save;
    CMN_GLOBAL_DATA shared = {};

    Merge() {
        setDefaultSaveData(&save);
        CmnSaveData = &save;
        CmnGlobalData = &shared;
    }

    void begin(int stage, uint32_t flg) {
        shared.flg = flg;
        GmChooseMission(*GmStages[stage - 1], &shared);
        setSaveAndGlobalData_BeforeStage();
        GmResultData = {};
    }

    Films win(uint32_t rank, uint32_t kills = 0) {
        GmResultData.record = {9000, kills, 0, 0, 500, 80, rank, 0};
        const CMN_SAVE_DATA before = save;
        setSaveAndGlobalData_AfterStageClear();
        EXPECT_TRUE(CmnCheckSaveData(&save));
        return GmClearMovies(before);
    }

    Films win_extra(int stage, int unit, uint32_t rank, uint32_t kills = 0) {
        shared.extra_player_wzno = uint32_t(unit);
        begin(stage, GLB_EXTRA | (unit < EX_YW2 ? GLB_QUIR : GLB_VORX));
        return win(rank, kills);
    }

    std::vector<int> ranking() const {
        return {std::begin(save.extra.rankin_wzno[0][0]), std::end(save.extra.rankin_wzno[0][0])};
    }
};

TEST_F(Merge, MissingAndDoubledBitsAreDecidedOnce) {
    const struct {
        int stage;
        uint32_t given, decided;
        size_t mission;
        int weather;
    } kCases[] = {
        {1, 0, 0x20, 0, 0},          {1, 0x30, 0x10, 0, 0},      {2, 0x12510, 0x10, 0, 0},
        {7, 0x10010, 0x10010, 1, 0}, {10, 0, 0x1140, 0, 0},      {10, 0x6640, 0x2240, 1, 1},
        {11, 0x4350, 0x4140, 0, 2},  {12, 0x1540, 0x1540, 2, 0}, {12, 0x1A40, 0x1940, 3, 0},
        {12, 0x1D40, 0x1540, 2, 0},
    };
    for (const auto &c : kCases) {
        SCOPED_TRACE(testing::Message() << "stage " << c.stage << " with " << std::hex << c.given);
        begin(c.stage, c.given);
        EXPECT_EQ(shared.flg, c.decided);
        EXPECT_EQ(GmMission, &GmStage->missions[c.mission]);
        EXPECT_EQ(GmWeather, c.weather);
    }
    shared.player_wzid = 0x20100;
    begin(5, GLB_STORY);
    EXPECT_EQ(shared.player_wzid, 0x30000u);
}

TEST_F(Merge, AStoryStageUnlocksByItsMode) {
    const struct {
        int stage;
        uint32_t flg;
        uint64_t models, films;
        uint32_t story_flg;
        int current, cleared;
        const char *next;
    } kCases[] = {
        {1, GLB_STORY, 0, 0x4, 0, 1, 0, "PLANS2"},
        {2, GLB_STORY, 0x400, 0x8, 0, 2, 1, "PLANS3"},
        {2, GLB_SINGLE_STAGE, 0, 0x8, 0, 0, -1, "PLANS3"},
        {3, GLB_STORY, 0, 0x10, 0, 3, 2, "PLANS4"},
        {4, GLB_STORY, 0x100, 0x20, 0, 4, 3, "PLANS5"},
        {5, GLB_STORY, 0, 0x40, 0, 5, 4, "PLANS6"},
        {6, GLB_STORY, 0x1000, 0x80, 0, 6, 5, "PLANS7"},
        {7, GLB_STORY, 0x2000, 0x100, 0, 7, 6, "PLANS8"},
        {7, GLB_STORY | GLB_ALTERNATIVE, 0x2000, 0x200, 0x2000, 7, 6, "PLANS8"},
        {8, GLB_SINGLE_STAGE | GLB_ALTERNATIVE, 0, 0x400, 0, 0, -1, "PLANS9"},
        {8, GLB_STORY | GLB_ALTERNATIVE, 0xC000, 0x400, 0x2000, 8, 7, "PLANS9"},
        {9, GLB_SINGLE_STAGE, 0, 0x3800, 0, 0, -1, "OPENER"},
        {9, GLB_STORY, 0x70008, 0x3800, 0x1, 0, 8, "OPENER"},
    };
    for (const auto &c : kCases) {
        SCOPED_TRACE(testing::Message() << "stage " << c.stage << " with " << std::hex << c.flg);
        setDefaultSaveData(&save);
        const SYSTEM_DATA before = save.system;
        begin(c.stage, c.flg);
        const Films films = win(12);
        EXPECT_EQ(films, c.story_flg & STORY_COMPLETED ? (Films{0x664, 0x666}) : Films{});
        EXPECT_EQ(save.system.wz_view_flg ^ before.wz_view_flg, c.models);
        EXPECT_EQ(save.system.movie_view_flg ^ before.movie_view_flg, c.films);
        EXPECT_EQ(save.story.flg, c.story_flg);
        EXPECT_EQ(save.story.current_stage, c.current);
        EXPECT_EQ(save.story.clear_stage, c.cleared);
        EXPECT_EQ(save.story.record[c.stage - 1][1].veltrix_sense_rank, 12u);
        GmRtc = RTC_NEXT_STAGE;
        EXPECT_EQ(GmNextProgram(), std::string("cdrom0:\\ELF\\") + c.next + ".ELF;1");
        GmRtc = RTC_RETRY;
        EXPECT_EQ(GmNextProgram(), "cdrom0:\\ELF\\CAMPN" + std::to_string(c.stage) + ".ELF;1");
    }
}

TEST_F(Merge, KillsCountFromStage1ToStage6) {
    for (const uint32_t last : {7u, 8u}) {
        save.story.flg = 0;
        begin(1, GLB_STORY), win(1, 10);
        begin(3, GLB_SINGLE_STAGE), win(1, 50);
        begin(6, GLB_STORY), win(1, last);
        begin(7, GLB_STORY), win(1, 50);
        EXPECT_EQ(save.story.wz_destroy_total_for_qh, 10 + last);
        EXPECT_EQ(save.story.flg, last == 8 ? 0x1000u : 0);
    }
}

TEST_F(Merge, AFallenWingmanLearnsNothingAndTheBestRecordStays) {
    begin(2, GLB_STORY);
    GmResultData.zud_exp_point = GmResultData.pelnor_exp_point = 2500;
    GmResultData.flg = RESULT_WOX_LOST;
    win(20, 3);
    EXPECT_EQ(save.story.zud_skill.level, 1u);
    EXPECT_EQ(save.story.pelnor_skill.exp_point, 0u);
    win(5, 4);
    EXPECT_EQ(save.story.zud_skill.level, 2u);
    EXPECT_EQ(save.story.record[1][0].veltrix_sense_rank, 5u);
    EXPECT_EQ(save.story.record[1][1].veltrix_sense_rank, 20u);
    EXPECT_EQ(save.story.record[1][1].wz_destroy_cnt, 4u);
}

TEST_F(Merge, TheRankingHoldsEachMachineOnce) {
    const struct {
        int unit;
        uint32_t rank;
        std::vector<int> places;
    } kClears[] = {
        {2, 12, {2, -1, -1, -1, -1}}, {3, 10, {2, 3, -1, -1, -1}}, {3, 15, {3, 2, -1, -1, -1}},
        {3, 1, {3, 2, -1, -1, -1}},   {0, 9, {3, 2, 0, -1, -1}},   {1, 8, {3, 2, 0, 1, -1}},
        {4, 7, {3, 2, 0, 1, 4}},      {5, 6, {3, 2, 0, 1, 4}},     {6, 8, {3, 2, 0, 6, 1}},
    };
    for (const auto &c : kClears) {
        win_extra(10, c.unit, c.rank);
        EXPECT_EQ(ranking(), c.places) << "after unit " << c.unit << " with rank " << c.rank;
    }
    EXPECT_EQ(save.extra.force_skill[0].point, 5u + 5 + 8 + 0 + 3 + 3 + 3 + 1 + 3);
    EXPECT_EQ(save.extra.force_skill[0].rank, 2u);
}

TEST_F(Merge, FilmsTellWhatIsNew) {
    EXPECT_EQ(win_extra(10, EX_TAV, 9), Films{0x635});
    EXPECT_EQ(win_extra(11, EX_TAV, 22, 10), (Films{0x637, 0x632}));       // BUQ
    EXPECT_EQ(win_extra(10, EX_YW2, 9, 30), (Films{0x63B, 0x63F, 0x639})); // VEQ and YUB
    EXPECT_EQ(win_extra(10, EX_YW2, 10), Films{0x63A});

    const EXTRA_GAME_DATA before = save.extra;
    begin(12, GLB_EXTRA | GLB_QUIR | GLB_SHAM_XO1);
    EXPECT_EQ(win(0), (Films{0x637, 0x654, 0x632}));
    EXPECT_EQ(win(0), Films{0x637});
    EXPECT_EQ(std::memcmp(&before, &save.extra, sizeof before), 0);

    begin(11, GLB_EXTRA | GLB_VORX);
    setSaveAndGlobalData_AfterGameOver();
    EXPECT_EQ(GmGameOverMovies(), Films{0x63C});
    EXPECT_EQ(save.system.movie_view_flg & 0x88000000, 0x80000000u);
}

// Only machines that are licensed are flown, and only duels that are open are fought.
TEST_F(Merge, EveryLicenceCanBeEarned) {
    save.story.flg = STORY_COMPLETED | STORY_PUX_BEATEN;
    for (int round = 0; round < 6; round++) {
        for (int unit = 0; unit < kExtraUnits; unit++)
            for (int stage = 10; stage <= 12 && save.system.wz_license_flg >> unit & 1; stage++)
                win_extra(stage, unit, 16, 5);
        if (save.extra.flg & FIRST_DUEL_OPEN)
            begin(12, GLB_SHAM_XO1), win(0);
        if (save.extra.flg & BOTH_DUELS_OPEN)
            begin(12, GLB_SHAM_QU1), win(0);
    }
    EXPECT_EQ(save.system.wz_license_flg, 0x1FFFFFu);
    EXPECT_EQ(save.system.wz_view_flg, 0x180AF7u);
    EXPECT_EQ(save.system.movie_view_flg, 0x7E36FF8003u);
}

} // namespace
