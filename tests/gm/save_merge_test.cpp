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

// Each test gets a fresh fixture, whose save and shared blocks are what the global pointers lead
// to. The stage code writes through those pointers, so a test reads the outcome straight from the
// members.
struct Merge : testing::Test {
    CMN_SAVE_DATA save;
    CMN_GLOBAL_DATA shared = {};

    Merge() {
        setDefaultSaveData(&save);
        CmnSaveData = &save;
        CmnGlobalData = &shared;
    }

    // The stage counts from 1. The flags replace the old ones whole and must be set before
    // GmChooseMission, which decides them in place. Clearing the result keeps an earlier stage's
    // experience and loss flag out of this one.
    void begin(int stage, uint32_t flg) {
        shared.flg = flg;
        GmChooseMission(*GmStages[stage - 1], &shared);
        GmResultData = {};
    }

    // Only the record is replaced, so flags or experience that a test puts in GmResultData stay
    // set. The save is copied before the merge because GmClearMovies finds what is new by
    // comparing that copy with the merged save.
    Films win(uint32_t rank, uint32_t kills = 0) {
        GmResultData.record = {9000, kills, 0, 0, 500, 80, rank, 0};
        const CMN_SAVE_DATA before = save;
        setSaveAndGlobalData_AfterStageClear();
        EXPECT_TRUE(CmnCheckSaveData(&save));
        return GmClearMovies(before);
    }

    // Units numbered below EX_YW2 fly for QUIR and the rest for VORX. begin() leaves
    // extra_player_wzno alone, so it can be set first.
    Films win_extra(int stage, int unit, uint32_t rank, uint32_t kills = 0) {
        shared.extra_player_wzno = uint32_t(unit);
        begin(stage, GLB_EXTRA | (unit < EX_YW2 ? GLB_QUIR : GLB_VORX));
        return win(rank, kills);
    }

    // Best machine first; -1 is an empty place.
    std::vector<int> ranking() const {
        return {std::begin(save.extra.rankin_wzno[0][0]), std::end(save.extra.rankin_wzno[0][0])};
    }
};

// A missing choice is filled in, and of two rival bits one stays: stage 1 turns 0 into 0x20, but
// 0x30 into 0x10. A bit may also count at one stage and not at another: 0x10000 survives at stage
// 7, where it picks mission 1, and is dropped at stage 2.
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
        // Compares addresses, so the mission must be the entry in the stage's own table.
        EXPECT_EQ(GmMission, &GmStage->missions[c.mission]);
        EXPECT_EQ(GmWeather, c.weather);
    }
    // In story mode stage 5 replaces the machine it was given.
    shared.player_wzid = 0x20100;
    begin(5, GLB_STORY);
    EXPECT_EQ(shared.player_wzid, 0x30000u);
}

// The models and films columns hold the bits that the clear changes, not the whole masks. Stages
// in the save count from 0: clearing stage 2 in story mode leaves clear_stage 1 and current_stage
// 2, and stage 9 sets current_stage back to 0. A single stage leaves them at -1 and 0 and unlocks
// films but no models.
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
        // Every row starts from defaults, so that no unlock carries over to the next row.
        setDefaultSaveData(&save);
        const SYSTEM_DATA before = save.system;
        begin(c.stage, c.flg);
        const Films films = win(12);
        EXPECT_EQ(films, c.story_flg & STORY_COMPLETED ? (Films{0x664, 0x666}) : Films{});
        // The exclusive or also catches a default bit that gets lost.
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

// Only story clears count, and stage 7 no longer does: 10 + 7 = 17 earns nothing, while 10 + 8 =
// 18 sets 0x1000. The 50 kills of the single stage and of stage 7 would pass that mark at once if
// they counted.
TEST_F(Merge, KillsCountFromStage1ToStage6) {
    for (const uint32_t last : {7u, 8u}) {
        // The total of 17 is left over from the first round, so the second also shows that stage 1
        // starts the count afresh.
        save.story.flg = 0;
        begin(1, GLB_STORY), win(1, 10);
        begin(3, GLB_SINGLE_STAGE), win(1, 50);
        begin(6, GLB_STORY), win(1, last);
        begin(7, GLB_STORY), win(1, 50);
        EXPECT_EQ(save.story.wz_destroy_total_for_qh, 10 + last);
        EXPECT_EQ(save.story.flg, last == 8 ? 0x1000u : 0);
    }
}

// Both wingmen are given 2500 points, but with the loss flag set Pelnor's stay at 0.
TEST_F(Merge, AFallenWingmanLearnsNothingAndTheBestRecordStays) {
    begin(2, GLB_STORY);
    GmResultData.zud_exp_point = GmResultData.pelnor_exp_point = 2500;
    GmResultData.flg = RESULT_WOX_LOST;
    win(20, 3);
    EXPECT_EQ(save.story.zud_skill.level, 1u);
    EXPECT_EQ(save.story.pelnor_skill.exp_point, 0u);
    // A worse rank with more kills. Slot 0 holds the latest record and slot 1 the best, which is
    // kept field by field: rank 20 from the first clear, 4 kills from this one.
    win(5, 4);
    EXPECT_EQ(save.story.zud_skill.level, 2u);
    EXPECT_EQ(save.story.record[1][0].veltrix_sense_rank, 5u);
    EXPECT_EQ(save.story.record[1][1].veltrix_sense_rank, 20u);
    EXPECT_EQ(save.story.record[1][1].wz_destroy_cnt, 4u);
}

// The rows build on each other. Machine 3 climbs with 15 and isn't lowered by its later 1. Machine
// 5 with 6 misses the full table, whose last place has 7. Machine 6 ties with machine 1 at 8, goes
// in ahead of it and pushes machine 4 out.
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
    // One term for each clear, in order. Clears that don't change the ranking still add their
    // points.
    EXPECT_EQ(save.extra.force_skill[0].point, 5u + 5 + 8 + 0 + 3 + 3 + 3 + 1 + 3);
    EXPECT_EQ(save.extra.force_skill[0].rank, 2u);
}

TEST_F(Merge, FilmsTellWhatIsNew) {
    EXPECT_EQ(win_extra(10, EX_TAV, 9), Films{0x635});
    EXPECT_EQ(win_extra(11, EX_TAV, 22, 10), (Films{0x637, 0x632}));       // BUQ
    EXPECT_EQ(win_extra(10, EX_YW2, 9, 30), (Films{0x63B, 0x63F, 0x639})); // VEQ and YUB
    // The same machine again earns no new licence, so only the film for the rank is left.
    EXPECT_EQ(win_extra(10, EX_YW2, 10), Films{0x63A});

    // A duel won for the first time brings two extra films, a second win none of them, and neither
    // touches the extra game's block.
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

// The film follows the sense rank and changes at 10 and 19 for EX_TAV. The force's rank follows
// the points after they are added: 170 + 5 = 175 gives rank 7, but 171 + 3 = 174 only 6. The last
// row stops at UINT32_MAX instead of wrapping round.
TEST_F(Merge, AResultGivesPointsARankAndAnEvaluation) {
    const struct {
        int unit;
        uint32_t points, sense, points_after, rank, film;
    } kCases[] = {
        {EX_TAV, 9, 3, 9, 0, FILE_AEX04_PSS},
        {EX_TAV, 9, 4, 10, 1, FILE_AEX04_PSS},
        {EX_TAV, 171, 9, 174, 6, FILE_AEX04_PSS},
        {EX_TAV, 170, 10, 175, 7, FILE_AEX05_PSS},
        {EX_TAV, 489, 18, 500, 11, FILE_AEX05_PSS},
        {EX_TAV, 483, 19, 499, 10, FILE_AEX06_PSS},
        {EX_YW2, 3, 7, 6, 1, FILE_AEX10_PSS},
        {EX_YW2, 6, 15, 14, 1, FILE_AEX09_PSS},
        {EX_YW2, 608, 21, 624, 8, FILE_AEX12_PSS},
        {EX_YW2, 600, 22, 625, 9, FILE_AEX12_PSS},
        {EX_YW2, UINT32_MAX - 1, 24, UINT32_MAX, 9, FILE_AEX12_PSS},
    };
    for (const auto &c : kCases) {
        SCOPED_TRACE(testing::Message() << c.points << " points and sense " << c.sense);
        FORCE_SKILL &skill = save.extra.force_skill[c.unit >= EX_YW2];
        skill.point = c.points;
        // Only the first film is compared, as points kept from row to row may earn licences that
        // add more.
        EXPECT_EQ(win_extra(10, c.unit, c.sense).at(0), c.film);
        EXPECT_EQ(skill.point, c.points_after);
        EXPECT_EQ(skill.rank, c.rank);
    }
}

// The least that earns each licence. With less of any one thing it isn't granted.
TEST_F(Merge, ALicenceHasItsPriceAndItsFilms) {
    // A zero or empty field means that the licence doesn't ask for it.
    struct Price {
        uint32_t kills = 0, points = 0, story_flg = 0;
        uint32_t clears = 0;            // of the side, in all
        std::vector<int> veterans = {}; // machines that have cleared all three stages
        std::vector<int> tried = {};    // or one of them
    };
    const struct {
        EXTRA_UNIT unit;
        Price price;
        uint32_t film = 0;
    } kCases[] = {
        {EX_BUQ, {.kills = 10, .points = 20}},
        {EX_JOW, {.kills = 20, .points = 125}},
        {EX_JE2, {.kills = 20, .veterans = {EX_ZN}}, FILE_IFMOV04_PSS},
        {EX_HUW, {.clears = 10}, FILE_IFMOV03_PSS},
        {EX_VEQ, {.tried = {EX_YW2}}},
        {EX_KUX, {.veterans = {EX_VEQ}}},
        {EX_FIK, {.points = 15}},
        {EX_WUF, {.veterans = {EX_FIK}}},
        {EX_QOV, {.tried = {EX_FIK}}},
        {EX_YW1, {.veterans = {EX_YW2}}},
        {EX_YUB, {.kills = 30}, FILE_AEX14_PSS},
        {EX_YUB, {.story_flg = STORY_YUB_BEATEN_ON_ROAD | STORY_YUB_BEATEN_AT_BASE}, FILE_AEX14_PSS},
        {EX_JIP, {.veterans = {EX_YUB}}, FILE_AEX15_PSS},
        {EX_PUX, {.points = 325, .story_flg = STORY_PUX_BEATEN}, FILE_AEX16_PSS},
        {EX_DWI, {.veterans = {EX_FIK, EX_WUF, EX_QOV}}},
        {EX_HEB, {.clears = 10}, FILE_AEX13_PSS},
        {EX_YAZ, {.kills = 50}},
    };
    // These are the indices into asked[], so both must keep the same order. kNothing meets the
    // closing 1 and thus always runs, as the case in which the licence is granted.
    enum { kKills, kPoints, kStory, kClears, kVeterans, kTried, kNothing };
    for (const auto &[unit, price, film] : kCases)
        for (int lacking = kKills; lacking <= kNothing; lacking++) {
            const size_t asked[] = {price.kills,
                                    price.points,
                                    price.story_flg,
                                    price.clears,
                                    price.veterans.size(),
                                    price.tried.size(),
                                    1};
            // Skipping what isn't asked for also keeps the subtractions of 1 below from wrapping
            // at zero.
            if (!asked[lacking])
                continue;
            SCOPED_TRACE(testing::Message() << "licence " << unit << " lacking " << lacking);
            const bool vorx = unit >= EX_YW2;
            // Neither machine is a veteran or tried one in any price, so the flight itself can't
            // pay for a licence. EX_YW2 would, for EX_VEQ.
            const int flown = vorx ? EX_KUX : EX_TAV;
            setDefaultSaveData(&save);
            // Every other licence is already held, so no other can add its films.
            save.system.wz_license_flg = (1u << kExtraUnits) - 1 - (1u << unit);
            // Takes away the lowest flag only, so where two are asked for, one alone must not do.
            save.story.flg = lacking == kStory ? price.story_flg & (price.story_flg - 1) : price.story_flg;
            save.extra.force_skill[vorx].point = price.points - (lacking == kPoints);
            auto &cleared = save.extra.stage_clear_total;
            // The win below adds the last clear: for a price of 10 the count starts at 9, or at 8
            // when it is to fall short.
            cleared[flown][0] = price.clears ? price.clears - 1 - (lacking == kClears) : 0;
            for (const int veteran : price.veterans)
                std::ranges::fill(cleared[veteran], 1);
            // One stage missing for the last veteran is enough to refuse.
            if (lacking == kVeterans)
                cleared[price.veterans.back()][1] = 0;
            for (const int tried : price.tried)
                cleared[tried][2] = lacking != kTried;

            // The order is fixed: the film for the rank, then the licence's own if it has one,
            // then the side's film for a new licence.
            Films films = {vorx ? FILE_AEX10_PSS : FILE_AEX04_PSS};
            if (lacking == kNothing && film)
                films.push_back(film);
            if (lacking == kNothing)
                films.push_back(vorx ? FILE_AEX08_PSS : FILE_AEX01_PSS);
            // Sense rank 1 adds no points, so the points set above are exactly what is judged.
            EXPECT_EQ(win_extra(10, flown, 1, price.kills - (lacking == kKills)), films);
            EXPECT_EQ(bool(save.system.wz_license_flg >> unit & 1), lacking == kNothing);
        }
}

// Only machines that are licensed are flown, and only duels that are open are fought.
TEST_F(Merge, EveryLicenceCanBeEarned) {
    save.story.flg = STORY_COMPLETED | STORY_PUX_BEATEN;
    // Some licences depend on machines with higher numbers, or on duels fought at the end of a
    // round, so one pass isn't enough. The licence is read anew before each flight, so one just
    // earned can be used in the same round.
    for (int round = 0; round < 6; round++) {
        for (int unit = 0; unit < kExtraUnits; unit++)
            for (int stage = 10; stage <= 12 && save.system.wz_license_flg >> unit & 1; stage++)
                win_extra(stage, unit, 16, 5);
        if (save.extra.flg & FIRST_DUEL_OPEN)
            begin(12, GLB_SHAM_XO1), win(0);
        if (save.extra.flg & BOTH_DUELS_OPEN)
            begin(12, GLB_SHAM_QU1), win(0);
    }
    // Exact masks, so a bit too many fails as well as one too few.
    EXPECT_EQ(save.system.wz_license_flg, 0x1FFFFFu);
    EXPECT_EQ(save.system.wz_view_flg, 0x180AF7u);
    EXPECT_EQ(save.system.movie_view_flg, 0x7E36FF8003u);
}

} // namespace
