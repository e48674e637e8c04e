// The pictures of the records: for their screen, for the table, and for the recipe that paints them.
#pragma once
#include "prg/cmn/cik_record.h"
#include "prg/cmn/cik_texinfo.h"

constexpr Pieces kRecordStrip{240, 243}, kListFoot{247, 250}, kPageFoot{251, 254};
// These two are repeated across the screen: the ground below the strip, and that of a table's row.
constexpr int kRecordGround = 244, kRecordCell = 255;

// The list: a machine beside it, and for each stage "stage" with a number, and its name. The last row is "all
// stages". The chosen row has a point and an end, and the same words.
constexpr Pieces kListMachine{245, 246}, kListWord{256, 257}, kListTotal{267, 268};
constexpr int kListName = 258;
constexpr int kChosenPoint = 269, kChosenEnd = 273;
constexpr Pieces kChosenWord{270, 271}, kChosenTotal{282, 284};
constexpr int chosen_name(int stage) {
    return stage == 0 ? 272 : 273 + stage;
}

// A stage's page: "stage", and which; what the rows are called, and the rank below them.
constexpr int kPageWord = 285, kPageStage = 286, kPageLabel = 295;
constexpr Pieces kPageRankWord{369, 371};
// The page of all stages: its title, and the words of a row. The rank has a word of its own before the same
// rest.
constexpr Pieces kTotalTitle{326, 327}, kTotalWord{328, 329}, kTotalRankWord{367, 368}, kRankRest{370, 371};
constexpr int kTotalStage = 330;

// What both have: the columns' heads, and what stands in place of a rank.
constexpr int kLast = 365, kBest = 366, kNoRank = 343, kNoRankInList = 359;
constexpr IK_RECORD_PICTURES kTitleResults = {
    .digits = 312,
    .dash = 322,
    .minutes = 324,
    .seconds = 325,
    .percent = 323,
    .rank = {{{358, 357, 356, 355, 354, 353, 352, 360}, 364, 363},
             {{350, 349, 348, 347, 346, 345, 344, 351}, 362, 361}},
};
