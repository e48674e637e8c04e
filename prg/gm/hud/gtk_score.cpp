#include "prg/gm/hud/gtk_score.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/hud/gtk_ind_core.h"
#include "prg/gm/hud/gtk_radio.h"
#include <algorithm>

TK_RESULT_SCORE score[kStageCount], best[kStageCount];
int last_total_vxs;

namespace {

// What has been destroyed
// -----------------------

struct TALLY {
    int all, destroyed;
};

int machines_destroyed(uint64_t types) {
    int count = 0;
    for (int type = 0; type < kWzTypes; type++)
        if (types & wz_type(type))
            count += GmBrokenWzCount[type];
    return count;
}

// Targets that never woke are counted too.
TALLY tally(const SCORE_GROUP &group) {
    TALLY sum = {group.machines, machines_destroyed(group.types)};
    for (const _ISH_TARGET_INF *t = giGetTargetInfAll(nullptr); t; t = giGetTargetInfAll(t))
        if (std::ranges::count(group.targets, t->id)) {
            sum.all++;
            sum.destroyed += (t->status & (kTargetBroken | kTargetGone)) != 0;
        }
    for (const int number : group.objects) {
        int all = 0, broken = 0;
        giSearchUnitBreak(number, &all, &broken);
        sum = {sum.all + all, sum.destroyed + broken};
    }
    return sum;
}

void TkCountStageUniqueFactor(TK_RESULT_SCORE *scr, const SCORING &rules) {
    const TALLY ships = tally({.targets = rules.ships});
    scr->wz_break = machines_destroyed(rules.machines) + rules.bonus_machines;
    scr->ship_break = rules.ships_always_count ? ships.all : ships.destroyed;
    scr->other_break = tally({.targets = rules.others}).destroyed;
    const int kills = scr->wz_break + scr->ship_break + scr->other_break;

    float rate = 0;
    for (const RATE_TERM &term : rules.rate) {
        TALLY group = tally(term.group);
        float met = 0;
        switch (term.kind) {
        case RATE_TERM::NONE:
            break;
        case RATE_TERM::KILLS:
            met = TkShare(std::min(kills, term.cap), term.cap);
            break;
        case RATE_TERM::KEY_TARGETS:
            group.destroyed = std::min(group.destroyed, term.cap);
            met = TkShare(group.destroyed, term.cap);
            break;
        case RATE_TERM::DESTROYED:
            met = TkShare(group.destroyed, group.all);
            break;
        case RATE_TERM::KEPT: // Below 0, if more machines are lost than the group counts on.
            met = TkShare(group.all - group.destroyed, group.all);
            break;
        case RATE_TERM::WINGMEN:
            for (int i = 0; i < 2; i++)
                met += TkShare(InfoIndicator.support_life[i], InfoIndicator.support_life_max[i]);
            break;
        case RATE_TERM::CARRIER:
            met = TkCarrierLife();
            break;
        }
        rate += term.percent * met;
        if (term.adds_to_others)
            scr->other_break += group.destroyed;
    }
    scr->accomplishment = std::clamp(rate, 0.f, 100.f);
}

// Points
// ------

// A count beyond a table, or beyond the bands, earns what the last entry does.
float table_points(std::span<const int> table, int count) {
    return float(table[std::min(size_t(count), table.size() - 1)]);
}

float band_points(std::span<const SCORE_BAND> bands, int count) {
    int points = 0;
    for (const SCORE_BAND &band : bands) {
        if (count == 0 || band.below == 0)
            break;
        points = band.points;
        if (count < band.below)
            break;
    }
    return float(points);
}

void TkGetResultPointAndVXS(TK_RESULT_SCORE *scr, const SCORING &rules) {
    scr->time_point = float(int32_t(rules.par - scr->frame_time)) / kFramesPerSecond;
    scr->durab_point = float(2 * (scr->durab_percent - rules.base));
    scr->accomp_point = 2 * (scr->accomplishment - float(rules.base));
    scr->wz_break_point = table_points(rules.basis_br_wz, scr->wz_break);
    scr->ship_break_point = table_points(rules.basis_br_bs, scr->ship_break);
    scr->other_break_point = band_points(rules.bands, scr->other_break);
    scr->total_break_point = scr->other_break_point + (scr->wz_break_point + scr->ship_break_point);
    scr->total_point = scr->total_break_point + (scr->accomp_point + (scr->time_point + scr->durab_point));

    constexpr int kRankOfNoPoints = 8, kPointsToARank = 20;
    scr->veltrix_sense =
        std::clamp(kRankOfNoPoints + int(std::floor(scr->total_point / kPointsToARank)), 1, kBestRank);
}

// Whoever has won has at least one percent left. A record's life is measured against the present machine's.
void set_life(TK_RESULT_SCORE *scr, int64_t life) {
    scr->durability = int(life);
    scr->durab_percent = InfoIndicator.lifemax ? std::max(int(life * 100 / InfoIndicator.lifemax), 1) : 1;
}

void TkGetStageResult(TK_RESULT_SCORE *scr) {
    scr->frame_time = GmBattleTimeCnt;
    set_life(scr, InfoIndicator.life);
    TkCountStageUniqueFactor(scr, GmMission->scoring);
    TkGetResultPointAndVXS(scr, GmMission->scoring);
}

// Records
// -------

void TkFellowExperience(const TK_RESULT_SCORE *scr, const SCORING &rules) {
    constexpr uint32_t kNothingAfter = 10 * 60 * kFramesPerSecond;
    const bool bonus = !rules.experience_bonus_bits || GmResultData.story_flg & rules.experience_bonus_bits;
    const uint32_t seconds_saved =
        (kNothingAfter - std::min(scr->frame_time, kNothingAfter)) / kFramesPerSecond;
    const int base = 15 * scr->wz_break + 50 * scr->ship_break + 3 * scr->other_break + int(seconds_saved) +
                     (bonus ? rules.experience_bonus : 0);
    const auto earned = [&](int pilot) {
        const int place = GmStage->radio.pilots_swapped ? 1 - pilot : pilot;
        return uint32_t(base + InfoIndicator.support_life[place] / 100 + 10 * sien_hatudou[pilot]);
    };
    if (!(GmResultData.flg & RESULT_ZUD_LOST))
        GmResultData.zud_exp_point = earned(0);
    if (!(GmResultData.flg & RESULT_WOX_LOST))
        GmResultData.pelnor_exp_point = earned(1);
}

void TkSaveResult(const TK_RESULT_SCORE *scr) {
    RECORD_DATA &record = GmResultData.record;
    record.stage_clear_time = scr->frame_time;
    record.wz_destroy_cnt = uint32_t(scr->wz_break);
    record.battleship_destroy_cnt = uint32_t(scr->ship_break);
    record.komono_destroy_cnt = uint32_t(scr->other_break);
    record.life_remain = uint32_t(scr->durability);
    record.mission_achieve_rate = uint32_t(TkAmendmentCast(scr->accomplishment));
    record.veltrix_sense_rank = uint32_t(scr->veltrix_sense);
    if (CmnGlobalData->flg & GLB_STORY && GmMission->scoring.experience)
        TkFellowExperience(scr, GmMission->scoring);
}

void TkLoadResult(TK_RESULT_SCORE *scr, const RECORD_DATA &record) {
    scr->frame_time = record.stage_clear_time;
    set_life(scr, record.life_remain);
    scr->accomplishment = float(record.mission_achieve_rate);
    scr->wz_break = int(record.wz_destroy_cnt);
    scr->ship_break = int(record.battleship_destroy_cnt);
    scr->other_break = int(record.komono_destroy_cnt);
    scr->veltrix_sense = int(record.veltrix_sense_rank);
}

// A stage that has never been won counts with rank 0.
void TkCalcTotalVxs(int stage) {
    int sum = 0;
    for (int i = 0; i < kLastStoryStage; i++) {
        if (i != stage)
            TkLoadResult(&score[i], CmnSaveData->story.record[i][LAST]);
        TkLoadResult(&best[i], CmnSaveData->story.record[i][BEST]);
        sum += score[i].veltrix_sense;
    }
    last_total_vxs = sum / kLastStoryStage;
    GmResultData.total_veltrix_sense = uint32_t(last_total_vxs);
}

} // namespace

int TkAmendmentCast(float value) {
    return int(std::lround(value));
}

void TkCalcResult(int stage) {
    TkGetStageResult(&score[stage]);
    TkSaveResult(&score[stage]);

    const CMN_SAVE_DATA &save = *CmnSaveData;
    TkLoadResult(&best[stage],
                 stage < kLastStoryStage
                     ? save.story.record[stage][BEST]
                     : save.extra.record[CmnGlobalData->extra_player_wzno][stage - kLastStoryStage][BEST]);
    if (TkEndsTheStory(stage) || save.story.flg & STORY_COMPLETED)
        TkCalcTotalVxs(stage);
}

bool TkEndsTheStory(int stage) {
    return stage == kLastStoryStage - 1 && CmnGlobalData->flg & GLB_STORY;
}
