// The result screen: the stage's page, after the story the campaign's page, the save, and the question of
// what comes next. The display's process runs it in place of the gauges.
#pragma once
#include "prg/gm/hud/gtk.h"
#include "prg/gm/hud/gtk_shapes.h"
#include "prg/gm/stages/def/flow.h"

// A rank is a letter, with a minus or a plus for the lowest and the highest of its three.
struct TK_RANK {
    TK_GT4 vxs, sign;
    bool has_sign;
};

// The numbers of one play.
struct TK_RESULT_COLUMN {
    TK_COUNTER minute, second, milisec;
    TK_COUNTER shoot_m, shoot_b, shoot_o; // Machines, ships and others.
    TK_COUNTER durability, accomplishment;
    TK_GT4 quotation[2], percent[2], hyphen[2];
    TK_RANK rank;
};

// The rows of the stage's page.
enum {
    RECORD_TIME,
    RECORD_MACHINES,
    RECORD_SHIPS,
    RECORD_OTHERS,
    RECORD_LIFE,
    RECORD_RATE,
    RECORD_RANK,
    kRecords
};
constexpr int kCampaignRows = kLastStoryStage + 1; // The last is the whole campaign's.

struct _TK_RESULT {
    _TK_RESULT_STATE state;
    int counter;     // Frames that are left of a page's opening or closing.
    int new_flasher; // What beats the best blinks by this.

    // What both pages have.
    TK_G4 black_filter, back[12];
    int num; // Of those bars.
    TK_LINES line;
    TK_GT4 present, best, hint[2];

    struct {
        bool new_record[kRecords];
        TK_GT4 title, stg_num, heading[5], char_type[3];
        TK_RESULT_COLUMN column[2]; // This play, and the best.
        TK_GT4 all_hyphens[11];     // They stand for a best that there isn't.
        TK_GT4 wz_name[3];          // Only in the extra mode.
    } common;

    struct {
        bool new_vxs[kCampaignRows];
        TK_GT4 vxsr_title[2], stage[kLastStoryStage], stg_num_lst[kLastStoryStage], tvxs;
        TK_RANK rslt_vxs[kCampaignRows], best_vxs[kCampaignRows];
    } story;

    int select_will; // 0 the next stage, 1 the title.
    TK_GT4 selector[2];
    TK_G4 cursor;
};

void TkInitResult(_TK_RESULT *re);
void TkUpdateResult(_TK_RESULT *re);
void TkAddResult(_TK_RESULT *re);
void TkReleaseResult(_TK_RESULT *re);

// The pages (gtk_pages.cpp). Each is built once, filled when it opens, and blinks and is drawn in every
// frame.
void TkInitResultPages(_TK_RESULT *re);
void TkSetStageResult(_TK_RESULT *re, int stage);
void TkFlashRecordCommon(_TK_RESULT *re);
void TkAddResultForCommon(_TK_RESULT *re, int stage);
void TkSetLastResult(_TK_RESULT *re);
void TkFlashRecordLast(_TK_RESULT *re);
void TkAddResultForLast(_TK_RESULT *re);
