#include "prg/gm/flow/gmsave.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk_score.h"
#include "prg/gm/tb_prm.h"
#include <algorithm>
#include <span>

namespace {

bool mode(uint32_t bits) {
    return CmnGlobalData->flg & bits;
}

void add_saturating(uint32_t &sum, uint32_t more) {
    sum = sum > UINT32_MAX - more ? UINT32_MAX : sum + more;
}

// The place of the highest threshold that the value has reached. The first threshold is 0.
uint32_t level_of(std::span<const uint32_t> thresholds, uint32_t value) {
    return uint32_t(std::ranges::upper_bound(thresholds, value) - thresholds.begin() - 1);
}

void updateBestRecord(RECORD_DATA *best, const RECORD_DATA *cur) {
    using R = RECORD_DATA;
    best->stage_clear_time = std::min(best->stage_clear_time, cur->stage_clear_time);
    for (const auto count : {&R::wz_destroy_cnt, &R::battleship_destroy_cnt, &R::komono_destroy_cnt,
                             &R::life_remain, &R::mission_achieve_rate, &R::veltrix_sense_rank})
        best->*count = std::max(best->*count, cur->*count);
}

void keep_record(RECORD_DATA (&pair)[2]) {
    pair[LAST] = GmResultData.record;
    updateBestRecord(&pair[BEST], &pair[LAST]);
}

// The story.

uint32_t expPointToPilotLevel_ZUD(uint32_t exp) {
    return level_of({{0, 2500, 4000}}, exp);
}

uint32_t expPointToPilotLevel_WOX(uint32_t exp) {
    return level_of({{0, 2000, 3800}}, exp);
}

void advance_story(STORY_GAME_DATA &story) {
    const FLOW &flow = GmStage->flow;
    if (flow.kill_total == KILLS_STARTED)
        story.wz_destroy_total_for_qh = 0;
    if (flow.kill_total != KILLS_IGNORED)
        add_saturating(story.wz_destroy_total_for_qh, GmResultData.record.wz_destroy_cnt);
    story.flg |= GmResultData.story_flg;
    if (flow.kill_total == KILLS_JUDGED && story.wz_destroy_total_for_qh >= kManyDestroyed)
        story.flg |= STORY_MANY_DESTROYED;
    if (mode(GLB_ALTERNATIVE))
        story.flg |= STORY_ALTERNATIVE_CLEARED;
    if (flow.ending)
        story.flg |= STORY_COMPLETED;
    story.current_stage = uint16_t(flow.ending ? 0 : GmStage->number);
    story.clear_stage = std::max(story.clear_stage, int16_t(GmStage->number - 1));
}

void merge_story(STORY_GAME_DATA &story) {
    const GM_RESULT_DATA &result = GmResultData;
    if (mode(GLB_STORY))
        advance_story(story);
    if (!(result.flg & RESULT_ZUD_LOST)) {
        add_saturating(story.zud_skill.exp_point, result.zud_exp_point);
        story.zud_skill.level = expPointToPilotLevel_ZUD(story.zud_skill.exp_point);
    }
    if (!(result.flg & RESULT_WOX_LOST)) {
        add_saturating(story.pelnor_skill.exp_point, result.pelnor_exp_point);
        story.pelnor_skill.level = expPointToPilotLevel_WOX(story.pelnor_skill.exp_point);
    }
    keep_record(story.record[GmStage->number - 1]);

    uint32_t(&total)[2] = story.total_veltrix_sense;
    const bool completed = story.flg & STORY_COMPLETED;
    total[LAST] = completed ? result.total_veltrix_sense : 0;
    total[BEST] = completed ? std::max(total[BEST], total[LAST]) : 0;
}

// The extra mode.

static_assert(kExtraUnits == kSavedUnits, "the save has no room for another machine's records");

constexpr uint32_t licence(EXTRA_UNIT unit) {
    return uint32_t{1} << unit;
}

struct FORCE {
    int index; // in the save's tables
    EXTRA_UNIT first, last;
    uint32_t earned; // The licences that a new save doesn't have.
    std::span<const uint32_t> point_table;
    uint32_t evaluation[3], game_over; // Films; the evaluations are for a low, a middle and a high rank.
    uint32_t any_licence;
    struct {
        EXTRA_UNIT unit;
        uint32_t film;
    } new_machine[4];
    // For a rank, and for so many of the side's machines that have cleared all three stages.
    struct {
        int machines;
        uint32_t rank, film;
    } honours[2];
};

constexpr uint32_t point_table_quir[] = {0, 10, 20, 37, 62, 87, 125, 175, 225, 300, 375, 500};
constexpr uint32_t point_table_vorx[] = {0, 6, 15, 50, 100, 162, 237, 325, 437, 625};

// clang-format off
constexpr FORCE kQuirForce = {
    0, EX_ZN, EX_QU1, 0xF6, point_table_quir,
    {FILE_AEX04_PSS, FILE_AEX05_PSS, FILE_AEX06_PSS}, FILE_AEX07_PSS, FILE_AEX01_PSS,
    {{EX_QU1, FILE_IFMOV01_PSS}, {EX_XO1, FILE_IFMOV02_PSS}, {EX_HUW, FILE_IFMOV03_PSS}, {EX_JE2, FILE_IFMOV04_PSS}},
    {{5, 7, FILE_AEX18_PSS}, {8, 11, FILE_IFMOV05_PSS}}};
constexpr FORCE kVorxForce = {
    1, EX_YW2, EX_YAZ, 0x1FFE00, point_table_vorx,
    {FILE_AEX10_PSS, FILE_AEX09_PSS, FILE_AEX12_PSS}, FILE_AEX11_PSS, FILE_AEX08_PSS,
    {{EX_HEB, FILE_AEX13_PSS}, {EX_YUB, FILE_AEX14_PSS}, {EX_JIP, FILE_AEX15_PSS}, {EX_PUX, FILE_AEX16_PSS}},
    {{5, 5, FILE_AEX17_PSS}, {13, 9, FILE_IFMOV06_PSS}}};
// clang-format on

// Only QUIR has duels.
constexpr struct {
    uint32_t flag, film;
} kDuelNews[] = {{BOTH_DUELS_OPEN, FILE_AEX02_PSS}, {FIRST_DUEL_OPEN, FILE_AEX03_PSS}};

const FORCE &own_force() {
    return mode(GLB_QUIR) ? kQuirForce : kVorxForce;
}

uint32_t veltrixSenseToForceSkillPoint(uint32_t sense) {
    constexpr uint32_t kByGrade[] = {0, 1, 3, 5, 8, 11, 16, 25}; // three ranks to a grade
    return sense >= 1 && sense <= kBestRank ? kByGrade[(sense - 1) / 3] : 0;
}

uint32_t pointToForceRank(const FORCE &force, uint32_t point) {
    return level_of(force.point_table, point);
}

int stages_cleared(int unit) {
    return int(
        std::ranges::count_if(CmnSaveData->extra.stage_clear_total[unit], [](uint32_t n) { return n; }));
}

bool cleared_all(int unit) {
    return stages_cleared(unit) == kStageCount - kLastStoryStage;
}

uint64_t clears_of(const FORCE &force) {
    uint64_t sum = 0;
    for (int unit = force.first; unit <= force.last; unit++)
        for (const uint32_t n : CmnSaveData->extra.stage_clear_total[unit])
            sum += n;
    return sum;
}

void enter_ranking(std::span<int32_t> places, int32_t unit, int stage) {
    const auto place = std::ranges::find_if(places, [&](int32_t other) {
        return other < 0 || GmResultData.record.veltrix_sense_rank >=
                                CmnSaveData->extra.record[other][stage][BEST].veltrix_sense_rank;
    });
    if (place == places.end() || std::find(places.begin(), place, unit) != place)
        return;
    const auto leaving = std::find(place, places.end() - 1, unit); // its old place, or the last
    std::move_backward(place, leaving, leaving + 1);
    *place = unit;
}

void merge_extra(EXTRA_GAME_DATA &extra) {
    if (mode(GLB_SHAM)) {
        GmResultData.record.veltrix_sense_rank = kBestRank;
        return;
    }
    const RECORD_DATA &record = GmResultData.record;
    const FORCE &force = own_force();
    const uint32_t unit = CmnGlobalData->extra_player_wzno;
    const int stage = GmStage->number - kLastStoryStage - 1;
    keep_record(extra.record[unit][stage]);
    enter_ranking(extra.rankin_wzno[force.index][stage], int32_t(unit), stage);

    FORCE_SKILL &skill = extra.force_skill[force.index];
    add_saturating(skill.point, veltrixSenseToForceSkillPoint(record.veltrix_sense_rank));
    skill.rank = pointToForceRank(force, skill.point);
    add_saturating(skill.wz_destroy_total, record.wz_destroy_cnt);
    add_saturating(extra.stage_clear_total[unit][stage], 1);

    const FORCE_SKILL &quir = extra.force_skill[kQuirForce.index];
    if (cleared_all(EX_HUW) && quir.wz_destroy_total >= 30)
        extra.flg |= FIRST_DUEL_OPEN;
    if (cleared_all(EX_TAV) && cleared_all(EX_HUW) && cleared_all(EX_XO1) && quir.wz_destroy_total >= 50 &&
        quir.rank >= 7)
        extra.flg |= BOTH_DUELS_OPEN;
}

// What is unlocked.

void updateWzLicenseFlg_AfterStageClear() {
    if (!mode(GLB_EXTRA))
        return;
    uint32_t &licences = CmnSaveData->system.wz_license_flg;
    const auto grant = [&](EXTRA_UNIT unit, bool earned) { licences |= earned ? licence(unit) : 0; };
    const auto has = [&](EXTRA_UNIT unit) { return licences & licence(unit); };
    const FORCE_SKILL &skill = CmnSaveData->extra.force_skill[own_force().index];
    const uint32_t kills = skill.wz_destroy_total, story = CmnSaveData->story.flg;
    if (mode(GLB_SHAM)) {
        grant(EX_XO1, mode(GLB_SHAM_XO1));
        grant(EX_QU1, mode(GLB_SHAM_QU1));
    } else if (mode(GLB_QUIR)) {
        grant(EX_BUQ, kills >= 10 && skill.rank >= 2);
        grant(EX_JOW, kills >= 20 && skill.rank >= 6);
        grant(EX_JE2, cleared_all(EX_ZN) && kills >= 20);
        grant(EX_HUW, clears_of(kQuirForce) >= 10);
    } else {
        grant(EX_VEQ, stages_cleared(EX_YW2));
        grant(EX_KUX, cleared_all(EX_VEQ));
        grant(EX_FIK, skill.rank >= 2);
        grant(EX_WUF, cleared_all(EX_FIK));
        grant(EX_QOV, stages_cleared(EX_FIK));
        grant(EX_YW1, cleared_all(EX_YW2));
        grant(EX_YUB, kills >= 30 || (story & STORY_YUB_BEATEN_ON_ROAD && story & STORY_YUB_BEATEN_AT_BASE));
        grant(EX_JIP, cleared_all(EX_YUB));
        grant(EX_PUX, story & STORY_PUX_BEATEN && skill.rank >= 7);
        grant(EX_DWI, cleared_all(EX_FIK) && cleared_all(EX_WUF) && cleared_all(EX_QOV));
        grant(EX_HEB, clears_of(kVorxForce) >= 10 && has(EX_FIK) && has(EX_WUF) && has(EX_QOV));
        grant(EX_YAZ, kills >= 50 && has(EX_QU1));
    }
}

void updateWzViewerFlg_AfterStageClear() {
    constexpr std::pair<EXTRA_UNIT, uint64_t> kByLicence[] = {
        {EX_JE2, VIEW_JE2}, {EX_HUW, VIEW_HUW}, {EX_XO1, VIEW_XO1},
        {EX_QU1, VIEW_QU1}, {EX_DWI, VIEW_DWI}, {EX_YAZ, VIEW_YAZ},
    };
    SYSTEM_DATA &system = CmnSaveData->system;
    for (const auto &[unit, model] : kByLicence)
        if (system.wz_license_flg & licence(unit))
            system.wz_view_flg |= model;
    if (CmnSaveData->story.flg & STORY_PUX_BEATEN)
        system.wz_view_flg |= VIEW_PUX;
    if (mode(GLB_STORY))
        system.wz_view_flg |= GmStage->flow.models_unlocked;
}

// The extra mode's films.

using FILMS = std::vector<uint32_t>;

void addEvaluationMovie(FILMS &films) {
    films.push_back(own_force().evaluation[level_of({{0, 10, 19}}, GmResultData.record.veltrix_sense_rank)]);
}

void addInformationMovie(FILMS &films, uint32_t licences) {
    const FORCE &force = own_force();
    for (const auto &[unit, film] : force.new_machine)
        if (licences & licence(unit))
            films.push_back(film);
    if (licences & force.earned)
        films.push_back(force.any_licence);
}

void addSpecialInformationMovie(FILMS &films, uint32_t duels) {
    for (const auto &[flag, film] : kDuelNews)
        if (mode(GLB_QUIR) && duels & flag)
            films.push_back(film);
}

void addSpecialMovie(FILMS &films, uint64_t film_bits) {
    for (const auto &honour : own_force().honours)
        if (film_bits & film_bit(honour.film))
            films.push_back(honour.film);
}

// The evaluation of a clear, and the films that announce these licences and duels.
FILMS news(uint32_t licences, uint32_t duels) {
    FILMS films;
    addEvaluationMovie(films);
    addInformationMovie(films, licences);
    addSpecialInformationMovie(films, duels);
    return films;
}

void updateMovieViewerFlg_AfterStageClear() {
    CMN_SAVE_DATA &save = *CmnSaveData;
    uint64_t &films = save.system.movie_view_flg;
    films |= GmMission->flow.films_unlocked;
    if (!mode(GLB_EXTRA))
        return;
    const FORCE &force = own_force();
    for (const uint32_t film : news(save.system.wz_license_flg, save.extra.flg))
        if (film != force.any_licence || clears_of(force))
            films |= film_bit(film);
    int veterans = 0;
    for (int unit = force.first; unit <= force.last; unit++)
        veterans += cleared_all(unit);
    for (const auto &[machines, rank, film] : force.honours)
        if (veterans >= machines && save.extra.force_skill[force.index].rank >= rank)
            films |= film_bit(film);
}

} // namespace

void setSaveAndGlobalData_AfterStageClear() {
    if (mode(GLB_EXTRA))
        merge_extra(CmnSaveData->extra);
    else
        merge_story(CmnSaveData->story);
    updateWzLicenseFlg_AfterStageClear();
    updateWzViewerFlg_AfterStageClear();
    updateMovieViewerFlg_AfterStageClear();
}

void setSaveAndGlobalData_AfterGameOver() {
    for (const uint32_t film : GmGameOverMovies())
        CmnSaveData->system.movie_view_flg |= film_bit(film);
}

std::vector<uint32_t> GmClearMovies(const CMN_SAVE_DATA &old_save) {
    if (mode(GLB_STORY) && GmStage->flow.ending)
        return {FILE_MOVIE10_PSS, FILE_PREVIEW_PSS};
    if (!mode(GLB_EXTRA))
        return {};
    const CMN_SAVE_DATA &save = *CmnSaveData;
    FILMS films = news(save.system.wz_license_flg & ~old_save.system.wz_license_flg,
                       save.extra.flg & ~old_save.extra.flg);
    addSpecialMovie(films, save.system.movie_view_flg & ~old_save.system.movie_view_flg);
    return films;
}

std::vector<uint32_t> GmGameOverMovies() {
    if (!mode(GLB_EXTRA))
        return {};
    return {own_force().game_over};
}
