// The two pages of the result screen. Each has a column for this play and one for the best.
#include "prg/gm/gmstage.h"
#include "prg/gm/hud/gtk_result.h"
#include "prg/gm/hud/gtk_score.h"
#include "prg/gm/unit_work.h"
#include <algorithm>

namespace {

// Words and numbers get darker downwards.
using SHADE = std::array<uint32_t, 4>;
constexpr SHADE shade(uint32_t top, uint32_t bottom) {
    return {top, top, bottom, bottom};
}
constexpr SHADE kPlain = shade(kTkSolid, TkRgba(0x40, 0x40, 0x40, 0x80));
constexpr SHADE kNewRecord = shade(TkRgba(0xFF, 0xFF, 0, 0x80), TkRgba(0x30, 0x30, 0, 0x80));
constexpr SHADE kGrey = shade(TkRgba(0x45, 0x45, 0x45, 0x80), TkRgba(0x45, 0x45, 0x45, 0x80));

constexpr float kLeft = -237, kWide = 472, kBarHigh = 9;
constexpr int kStageBars = 9, kBlinkFrames = 15;

void init_word(TK_GT4 *sprite, const TK_PIECE &piece, const SHADE &colour = kPlain) {
    const bool extra = GmStage->is_extra() && piece.sheet == &tk::kResult;
    TkInitPiece(sprite, extra ? piece.on(tk::kExtraResult) : piece);
    TkSetColor4GT4(sprite, colour.data());
}

// Ranks
// -----

void init_rank(TK_RANK *rank, float dx, float dy) {
    init_word(&rank->vxs, tk::kGrade.shifted(dx, dy));
    init_word(&rank->sign, tk::kPlus.shifted(dx, dy));
}

void TkSetVxsForGT4(TK_RANK *rank, int veltrix_sense) {
    const int third = (veltrix_sense - 1) % 3;
    rank->has_sign = third == 0 || third == 2;
    TkSetPieceST(&rank->vxs, tk::grade(veltrix_sense));
    TkSetPieceST(&rank->sign, third == 0 ? tk::kMinus : tk::kPlus);
}

void tint_rank(TK_RANK *rank, const SHADE &colour) {
    TkSetColor4GT4(&rank->vxs, colour.data());
    TkSetColor4GT4(&rank->sign, colour.data());
}

void add_rank(TK_RANK *rank) {
    TkAddGT4(&rank->vxs);
    if (rank->has_sign)
        TkAddGT4(&rank->sign);
}

// What both pages have
// --------------------

void place_bar(_TK_RESULT *re, int i, float y, float x = kLeft) {
    TkSetPosSizeG4(&re->back[i], x, y, kLeft + kWide - x, kBarHigh);
}

bool make_lines(_TK_RESULT *re, int num) {
    return TkMakeLines(&re->line, num, TkAlpha(kTkWhite, 0x80));
}

void place_line(_TK_RESULT *re, int i, float y, float x = kLeft) {
    TkSetLine(&re->line, i, {x, y}, {kLeft + kWide, y});
}

// Goes on with the blinking, and gives the colour of a new record in this frame.
const SHADE &blink(_TK_RESULT *re) {
    if (++re->new_flasher == kBlinkFrames)
        re->new_flasher = -kBlinkFrames;
    return re->new_flasher > 0 ? kNewRecord : kPlain;
}

void add_table(_TK_RESULT *re) {
    TkAddG4(&re->black_filter);
    for (int i = 0; i < re->num; i++)
        TkAddG4(&re->back[i]);
    TkAddLines(&re->line);
    TkAddGT4(&re->present);
    TkAddGT4(&re->best);
    TkAddSprites(re->hint);
}

// The stage's page
// ----------------

void init_column(TK_RESULT_COLUMN *c, float dx) {
    const auto number = [&](TK_COUNTER *counter, int max, float x, int row) {
        TkInitNumber(counter, max, GmStage->is_extra() ? kFontExtraResult : kFontResult,
                     {x + dx, tk::kResultRows[row], 14, 22});
        TkSetColor4Counter(counter, kPlain.data());
        if (row != tk::ROW_TIME)
            counter->mode = kNoLeadingZeros;
    };
    number(&c->minute, 99, -38, tk::ROW_TIME);
    number(&c->second, 59, 3, tk::ROW_TIME);
    number(&c->milisec, 99, 44, tk::ROW_TIME);
    number(&c->shoot_m, 999, 30, tk::ROW_MACHINES);
    number(&c->shoot_b, 999, 30, tk::ROW_SHIPS);
    number(&c->shoot_o, 999, 30, tk::ROW_OTHERS);
    number(&c->durability, 100, 14, tk::ROW_LIFE);
    number(&c->accomplishment, 100, 14, tk::ROW_RATE);

    constexpr float kNextRow = tk::kResultRows[1] - tk::kResultRows[0];
    for (int i = 0; i < 2; i++) {
        init_word(&c->quotation[i], (i ? tk::kSecondsSign : tk::kMinutesSign).shifted(dx, 0));
        init_word(&c->percent[i], tk::kPercent.shifted(dx, kNextRow * float(i)));
        init_word(&c->hyphen[i], tk::kHyphen.shifted(dx, kNextRow * float(i)));
    }
    init_rank(&c->rank, dx, 0);
}

// One for each digit of the best time, and one for the last digit of every other row.
void init_all_hyphens(_TK_RESULT *re) {
    const TK_RESULT_COLUMN &c = re->common.column[BEST];
    TK_GT4 *hyphen = re->common.all_hyphens;
    const auto over = [&](const TK_COUNTER &counter, int digit) {
        init_word(hyphen, tk::kHyphen);
        TkPlace(hyphen++,
                {counter.x + counter.w * float(counter.keta - digit), counter.y, counter.w, counter.h});
    };
    for (const TK_COUNTER *counter : {&c.minute, &c.second, &c.milisec})
        for (const int digit : {0, 1})
            over(*counter, digit);
    for (const TK_COUNTER *counter : {&c.shoot_m, &c.shoot_b, &c.shoot_o, &c.durability, &c.accomplishment})
        over(*counter, 0);
}

void TkInitResultForExtra(_TK_RESULT *re) {
    init_word(&re->common.title, tk::kExtraTitle);
    init_word(&re->common.stg_num, tk::title_number(tk::kExtraNumber, GmStage->number - 1 - kLastStoryStage));
    const _CTRL_WZ *const player = GmCtrlWzWork[kPlayerSlot];
    for (int i = 0; i < 3; i++) {
        init_word(&re->common.wz_name[i], tk::name_plate(i));
        TkSetTexGT4(&re->common.wz_name[i], tk::machine(player ? player->wztype : 0).plate);
    }
}

void TkInitResultForStory(_TK_RESULT *re) {
    init_word(&re->common.title, tk::kResultTitle);
    init_word(&re->common.stg_num, tk::title_number(tk::kStageNumber, GmStage->number - 1));
}

void TkInitResultForCommon(_TK_RESULT *re) {
    for (int i = 0; i < 5; i++)
        init_word(&re->common.heading[i], tk::kResultHeadings[i]);
    for (int i = 0; i < 3; i++)
        init_word(&re->common.char_type[i], tk::kResultKinds[i], kGrey);
    init_column(&re->common.column[LAST], 0);
    init_column(&re->common.column[BEST], tk::kBestColumn);
    init_all_hyphens(re);
}

// The bars lie together as one band under the rank. The first is where the campaign's page can use it too.
void TkInitPosColorforCommon(_TK_RESULT *re) {
    constexpr float kBand = 119, kLines[] = {-102, -65, -28, 9, 46, 83, kBand, kBand + kStageBars * kBarHigh};
    re->num = kStageBars;
    for (int i = 0; i < kStageBars; i++)
        place_bar(re, i, kBand + kBarHigh * float((i + 5) % kStageBars));
    if (make_lines(re, std::size(kLines)))
        for (int i = 0; i < re->line.num; i++)
            place_line(re, i, kLines[i]);
}

void TkSetResultForScreen(TK_RESULT_COLUMN *c, const TK_RESULT_SCORE &scr) {
    int minute, second, hundredths;
    TkFrameToTime(scr.frame_time, &minute, &second, &hundredths);
    TkSetCounter(&c->minute, minute);
    TkSetCounter(&c->second, second);
    TkSetCounter(&c->milisec, hundredths);
    TkSetCounter(&c->shoot_m, scr.wz_break);
    TkSetCounter(&c->shoot_b, scr.ship_break);
    TkSetCounter(&c->shoot_o, scr.other_break);
    TkSetCounter(&c->durability, scr.durab_percent);
    TkSetCounter(&c->accomplishment, TkAmendmentCast(scr.accomplishment));
    TkSetVxsForGT4(&c->rank, scr.veltrix_sense);
}

// A record holds the rate as a whole number, so that is what has to be beaten.
void TkNewRecordSeeker(_TK_RESULT *re, int stage) {
    const TK_RESULT_SCORE &now = score[stage], &old = best[stage];
    bool *const is_new = re->common.new_record;
    is_new[RECORD_TIME] = now.frame_time < old.frame_time;
    is_new[RECORD_MACHINES] = now.wz_break > old.wz_break;
    is_new[RECORD_SHIPS] = now.ship_break > old.ship_break;
    is_new[RECORD_OTHERS] = now.other_break > old.other_break;
    is_new[RECORD_LIFE] = now.durability > old.durability;
    is_new[RECORD_RATE] = TkAmendmentCast(now.accomplishment) > TkAmendmentCast(old.accomplishment);
    is_new[RECORD_RANK] = now.veltrix_sense > old.veltrix_sense;
}

void add_numbers(TK_RESULT_COLUMN *c) {
    for (TK_COUNTER *counter :
         {&c->minute, &c->second, &c->milisec, &c->shoot_m, &c->durability, &c->accomplishment})
        TkAddCounter(counter);
    const SCORING &rules = GmMission->scoring;
    rules.ships.count ? TkAddCounter(&c->shoot_b) : TkAddGT4(&c->hyphen[0]);
    rules.shows_others ? TkAddCounter(&c->shoot_o) : TkAddGT4(&c->hyphen[1]);
}

// The campaign's page
// -------------------

void init_campaign_page(_TK_RESULT *re) {
    auto &page = re->story;
    for (int i = 0; i < 2; i++)
        init_word(&page.vxsr_title[i], tk::kCampaignTitle[i]);
    for (int i = 0; i < kLastStoryStage; i++) {
        const float down = tk::kCampaignRowsApart * float(i);
        init_word(&page.stage[i], tk::kCampaignStage.shifted(0, down), kGrey);
        init_word(&page.stg_num_lst[i], tk::title_number(tk::kCampaignDigit, i).shifted(0, down));
    }
    init_word(&page.tvxs, tk::kCampaignRank);
    for (int i = 0; i < kCampaignRows; i++) {
        const float y = i < kLastStoryStage ? -129 + tk::kCampaignRowsApart * float(i) : 152;
        init_rank(&page.rslt_vxs[i], 0, y - tk::kGrade.at.y);
        init_rank(&page.best_vxs[i], tk::kBestColumn, y - tk::kGrade.at.y);
    }
}

// The two ranks in a row of the page.
struct RANKS {
    int now, old;
};
RANKS campaign_row(int i) {
    return i < kLastStoryStage ? RANKS{score[i].veltrix_sense, best[i].veltrix_sense}
                               : RANKS{last_total_vxs, int(CmnSaveData->story.total_veltrix_sense[BEST])};
}

void TkNewRecordSeekerTotal(_TK_RESULT *re) {
    for (int i = 0; i < kCampaignRows; i++)
        re->story.new_vxs[i] = campaign_row(i).now > campaign_row(i).old;
}

// The best column already holds what this stage has added to the records, which are saved only afterwards.
void TkSetLastResultForScreen(_TK_RESULT *re) {
    for (int i = 0; i < kCampaignRows; i++) {
        const auto [now, old] = campaign_row(i);
        TkSetVxsForGT4(&re->story.rslt_vxs[i], now);
        TkSetVxsForGT4(&re->story.best_vxs[i], std::max(now, old));
    }
}

// Here each row stands on a bar and a line of its own.
void TkInitPosColorforLast(_TK_RESULT *re) {
    TkPlace(&re->present, tk::kPresent.at, {0, -31});
    TkPlace(&re->best, tk::kBest.at, {0, -31});
    re->num = std::size(re->back);
    const bool has_lines = make_lines(re, re->num - 1);
    for (int i = 0; i < re->num - 1; i++) {
        const float x = i == 0 ? -6 : kLeft;
        const float y = i == 0                 ? -140
                        : i <= kLastStoryStage ? -107 + tk::kCampaignRowsApart * float(i - 1)
                                               : 173;
        place_bar(re, i + 1, y, x);
        if (has_lines)
            place_line(re, i, y + (i <= kLastStoryStage ? 6 : 7), x);
    }
}

} // namespace

void TkInitResultPages(_TK_RESULT *re) {
    TkInitRect(&re->black_filter, kTkScreen, TkAlpha(kTkBlack, 0x80));
    for (TK_G4 &bar : re->back)
        TkInitRect(&bar, {}, TkRgba(0x24, 0x24, 0x50, 0x40));
    init_word(&re->present, tk::kPresent);
    init_word(&re->best, tk::kBest);
    init_word(&re->hint[0], tk::kRecordHint);
    init_word(&re->hint[1], tk::kNextHint);
    TkInitResultForCommon(re);
    (GmStage->is_extra() ? TkInitResultForExtra : TkInitResultForStory)(re);
    if (TkEndsTheStory(GmStage->number - 1))
        init_campaign_page(re);
}

void TkSetStageResult(_TK_RESULT *re, int stage) {
    TkInitPosColorforCommon(re);
    TkSetResultForScreen(&re->common.column[LAST], score[stage]);
    TkSetResultForScreen(&re->common.column[BEST], best[stage]);
    TkNewRecordSeeker(re, stage);
}

void TkFlashRecordCommon(_TK_RESULT *re) {
    TK_RESULT_COLUMN &c = re->common.column[LAST];
    const SHADE &colour = blink(re);
    const auto flash = [&](int row, std::initializer_list<TK_COUNTER *> counters,
                           std::span<TK_GT4> signs = {}) {
        if (!re->common.new_record[row])
            return;
        for (TK_COUNTER *counter : counters)
            TkSetColor4Counter(counter, colour.data());
        for (TK_GT4 &sign : signs)
            TkSetColor4GT4(&sign, colour.data());
    };
    flash(RECORD_TIME, {&c.minute, &c.second, &c.milisec}, c.quotation);
    flash(RECORD_MACHINES, {&c.shoot_m});
    flash(RECORD_SHIPS, {&c.shoot_b});
    flash(RECORD_OTHERS, {&c.shoot_o});
    flash(RECORD_LIFE, {&c.durability}, {&c.percent[0], 1});
    flash(RECORD_RATE, {&c.accomplishment}, {&c.percent[1], 1});
    if (re->common.new_record[RECORD_RANK])
        tint_rank(&c.rank, colour);
}

void TkAddResultForCommon(_TK_RESULT *re, int stage) {
    auto &page = re->common;
    add_table(re);
    TkAddGT4(&page.title);
    TkAddGT4(&page.stg_num);
    TkAddSprites(page.heading);
    TkAddSprites(page.char_type);
    TkAddSprites(page.wz_name);
    for (TK_RESULT_COLUMN &c : page.column) {
        TkAddSprites(c.quotation);
        TkAddSprites(c.percent);
        add_rank(&c.rank);
    }
    add_numbers(&page.column[LAST]);
    if (best[stage].veltrix_sense)
        add_numbers(&page.column[BEST]);
    else
        TkAddSprites(page.all_hyphens);
}

void TkSetLastResult(_TK_RESULT *re) {
    TkInitPosColorforLast(re);
    TkNewRecordSeekerTotal(re);
    TkSetLastResultForScreen(re);
}

void TkFlashRecordLast(_TK_RESULT *re) {
    const SHADE &colour = blink(re);
    for (int i = 0; i < kCampaignRows; i++)
        if (re->story.new_vxs[i])
            tint_rank(&re->story.rslt_vxs[i], colour);
}

void TkAddResultForLast(_TK_RESULT *re) {
    auto &page = re->story;
    add_table(re);
    TkAddSprites(page.vxsr_title);
    TkAddSprites(page.stage);
    TkAddSprites(page.stg_num_lst);
    TkAddGT4(&page.tvxs);
    for (int i = 0; i < kCampaignRows; i++) {
        add_rank(&page.rslt_vxs[i]);
        add_rank(&page.best_vxs[i]);
    }
}
