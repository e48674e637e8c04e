// The score of a battle that has been won, and the records that it is held against.
#pragma once
#include "prg/cmn/csave.h"
#include "prg/gm/stages/def/flow.h"

constexpr int kBestRank = 24;

// The save keeps its records in pairs, and the pages have a column for each.
enum { LAST, BEST };

struct TK_RESULT_SCORE {
    uint32_t frame_time;
    float time_point;
    int durability, durab_percent; // The life that is left.
    float durab_point;
    float accomplishment, accomp_point; // The mission's rate, in percent.
    int wz_break;                       // Machines destroyed.
    float wz_break_point;
    int ship_break;
    float ship_break_point;
    int other_break;
    float other_break_point;
    float total_break_point, total_point;
    int veltrix_sense; // The rank, from 1 to 24; 0 where the stage has never been won.
};

// By stage, counted from 0: the last play, and the best. TkCalcResult fills those that the pages show.
extern TK_RESULT_SCORE score[kStageCount], best[kStageCount];
// The mean of the story's nine ranks.
extern int last_total_vxs;

// Scores the battle into GmResultData, with the wingmen's experience and the campaign's rank where they are
// due.
void TkCalcResult(int stage);

// To the nearest whole number.
int TkAmendmentCast(float value);

// Whether winning this stage completes the campaign that is being played.
bool TkEndsTheStory(int stage);
