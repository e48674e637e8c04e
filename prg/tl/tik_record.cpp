// The story's records: a list of the stages, a page for each with its last and its best result, and a page
// with the ranks of all. selectLocalNumber is the row.
#include "prg/tl/tik_record.h"
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_tree.h"
#include <initializer_list>

// The steps come in pairs: one that draws and runs once, then one that waits for buttons (LIST and
// CHOOSE, VALUES and AT_STAGE, TOTAL and AT_TOTAL). STAGE draws the frame of a page and runs on
// into VALUES, so turning a page can enter at VALUES and leave the frame alone.
enum {
    BEGIN = 0,
    HEADER = 11,
    LIST = 12,
    CHOOSE = 13,
    STAGE = 14,
    VALUES = 15,
    AT_STAGE = 16,
    TOTAL = 19,
    AT_TOTAL = 20
};

constexpr int kStages = 9, kTotal = kStages; // the row below the stages

// Columns: the last result and the best one.
constexpr float kColumn[2] = {248, 364}, kHead[2] = {281, 417}, kRank[2] = {317, 433};
constexpr float kTotalHead[2] = {300, 395}, kTotalRank[2] = {317, 402};
constexpr float kRankRow = 365;

// Which pages count destroyed units, battleships and other targets.
static const int ikgREC_enemyNumbers[kStages][3] = {{1, 0, 0}, {1, 0, 1}, {1, 1, 1}, {1, 0, 1}, {1, 0, 1},
                                                    {1, 1, 1}, {1, 0, 0}, {1, 0, 0}, {1, 0, 0}};

// The table in tik_tex.cpp places the pieces of fixed rows by the same formula, so a change here
// must be made there too. Row kTotal comes out one row below the last stage.
static float row_y(int row) {
    return float(kRecordTop + kRecordRows * row);
}

static bool is_won() {
    return CmnSaveData->story.flg & STORY_COMPLETED;
}
// With clear_stage at 3, stages 0 to 3 show their results and 4 to 8 are drawn blank, until
// STORY_COMPLETED opens all nine.
static bool is_shown(int stage) {
    return stage <= CmnSaveData->story.clear_stage || is_won();
}

// A name can hold many sprites, and placing one adds to them. What is drawn anew has to be
// released by name first, or the old pieces would stay with the new.
static void release(std::initializer_list<const char *> names) {
    for (const char *name : names)
        tik_releaseSprite3Ds(name);
}
// The cell is 64 wide, so eight copies fill a row of 512. The ten rows of the list make 80 sprites
// under one name.
static void show_cells(const char *name, int rows) {
    for (int row = 0; row < rows; row++)
        for (int x = 0; x < 512; x += 64)
            tik_placeSprite3D(name, kRecordCell, float(x), row_y(row));
}

// ---- the list ----

static int tik_T_record_stageChoose(int select) {
    release({"sg_sl1", "sg_sl2", "sg_sl3", "sg_sl4", "sg_sl5"});
    const float y = row_y(select);
    // The table has the point and the end in row 0, so x is taken from there and y from the chosen
    // row.
    tik_placeSprite3D("sg_sl1", kChosenPoint, ikstTexInfo[kChosenPoint].x, y);
    tik_placeSprite3D("sg_sl5", kChosenEnd, ikstTexInfo[kChosenEnd].x, y);
    if (select == kTotal) {
        // These three already have the last row's place in the table and need none here.
        tik_setTextureSprite3D("sg_sl2", kChosenTotal.first);
        tik_setTextureSprite3D("sg_sl3", kChosenTotal.first + 1);
        tik_setTextureSprite3D("sg_sl4", kChosenTotal.last);
    } else {
        tik_placeSprite3D("sg_sl2", kChosenWord.first, ikstTexInfo[kChosenWord.first].x, y);
        tik_placeSprite3D("sg_sl3", kChosenWord.last, ikstTexInfo[kChosenWord.last].x, y);
        tik_setTextureSprite3D("sg_sl4", chosen_name(select));
    }
    return 1;
}

static void show_list(int select) {
    // These are left from the page of all stages, and rec04s is the foot of either page. A stage's
    // other sprites have been released in turn_pages.
    release({"totals", "values", "tot02Cs", "rec04s", "rec05s"});
    tik_show("rec04s", kListFoot);
    show_cells("rec05s", kStages + 1);
    for (int stage = 0; stage < kStages; stage++) {
        const float y = row_y(stage);
        tik_placeSprite3D("rec05Bs", kListWord.first, 192, y);
        tik_placeSprite3D("rec05Cs", kListWord.last, 224, y);
        tik_placeSprite3D("rec05Ds", kListName + stage, 288, y);
    }
    tik_setTextureSprite3D("rec03", kListMachine.first);
    tik_setTextureSprite3D("rec03B", kListMachine.last);
    tik_setTextureSprite3D("rec14", kListTotal.first);
    tik_setTextureSprite3D("rec14B", kListTotal.last);
    // The row follows the pages as they are turned, so leaving the page of stage 5 puts the bar on
    // row 5.
    tik_T_record_stageChoose(select);
}

static void choose(IK_TitleSEQUENCE_tag *seq) {
    const _paxPAD &pad = paxPad[0];
    int &row = seq->selectLocalNumber;
    for (const uint32_t button : {PAD_UP, PAD_DOWN})
        if (tik_moveCursor(button, &row, 0, kTotal))
            tik_T_record_stageChoose(row);

    if (pad.trig & PAD_CIRCLE) {
        tik_sound(SE_DECIDE);
        // The strip and the ground from HEADER stay. So does rec04s, because the page that comes
        // next releases it and shows its own foot.
        release({"rec05s", "rec05Bs", "rec05Cs", "rec05Ds", "rec03", "rec03B", "rec14", "rec14B", "sg_sl1",
                 "sg_sl2", "sg_sl3", "sg_sl4", "sg_sl5"});
        seq->localStep = row == kTotal ? TOTAL : STAGE;
    } else if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->localStep = kFadeStep;
    }
}

// ---- a stage ----

static void show_stage() {
    // totals and tot02Cs are there when the player comes left from the page of all stages. sta01B
    // and times are left to show_values, which runs right after.
    release({"stcmns", "totals", "values", "tot02Cs", "rec04s"});
    tik_show("rec04s", kPageFoot);
    tik_setTextureSprite3D("stcmns", kPageWord);
    show_cells("stcmns", kStages);
    tik_show("stcmns", {kPageLabel, kPageLabel + kRecordLabels - 1});
    tik_show("stcmns", kPageRankWord);
    tik_placeSprite3D("stcmns", kLast, kHead[0], 102);
    tik_placeSprite3D("stcmns", kBest, kHead[1], 102);
}

// Draws what differs from stage to stage, in two columns: index 0 is the last result and 1 the
// best.
static void show_values(int stage) {
    release({"sta01B", "values", "times"});
    tik_setTextureSprite3D("sta01B", kPageStage + stage);
    for (int i = 0; i < 2; i++) {
        if (is_shown(stage)) {
            const RECORD_DATA &record = CmnSaveData->story.record[stage][i];
            ik_recordColumn(kTitleResults, "values", "times", kColumn[i], record, ikgREC_enemyNumbers[stage],
                            record.life_remain / 10);
            continue;
        }
        // No record is read for a stage that is not reached. The rows of numbers are 26 apart, and
        // the one at 251 gets none here.
        ik_recordTime(kTitleResults, "times", kColumn[i], 0);
        for (const float y : {173, 199, 225, 277, 303})
            ik_recordNumber(kTitleResults, "values", kColumn[i] + 68, y, 0, 2, -1);
        tik_placeSprite3D("values", kNoRank, kRank[i], kRankRow);
    }
}

static void turn_pages(IK_TitleSEQUENCE_tag *seq) {
    const _paxPAD &pad = paxPad[0];
    int &stage = seq->selectLocalNumber;
    if (pad.rep & PAD_LEFT) {
        // Left on the first page does nothing: no sound, no redrawing.
        if (stage == 0)
            return;
        stage--;
        tik_sound(SE_DECIDE);
        seq->localStep = VALUES;
    } else if (pad.rep & PAD_RIGHT) {
        tik_sound(SE_DECIDE);
        if (stage == kStages - 1) {
            // The stage stays at 8 here, since leave_total sets the row itself for either way out.
            seq->localStep = TOTAL;
        } else {
            stage++;
            seq->localStep = VALUES;
        }
    } else if (pad.rep & PAD_CROSS) {
        tik_sound(SE_BACK);
        // show_list does not release stcmns, sta01B and times, so they have to go before the step
        // changes.
        release({"stcmns", "sta01B", "values", "times"});
        seq->localStep = LIST;
    }
}

// ---- all stages ----

static void show_total() {
    // totals and tot02Cs need no release: whichever way led here, show_list or show_stage has run
    // before and cleared them.
    release({"stcmns", "sta01B", "values", "times", "rec04s"});
    tik_show("rec04s", kPageFoot);
    tik_show("totals", kTotalTitle);
    show_cells("totals", kStages);
    for (int stage = 0; stage < kStages; stage++) {
        const float y = row_y(stage);
        tik_placeSprite3D("totals", kTotalWord.first, 67, y);
        tik_placeSprite3D("totals", kTotalWord.last, 99, y);
        for (int i = 0; i < 2; i++)
            if (is_shown(stage))
                ik_recordRank(kTitleResults, "totals", kTotalRank[i], y,
                              CmnSaveData->story.record[stage][i].veltrix_sense_rank, 1);
            else
                tik_placeSprite3D("totals", kNoRankInList, kTotalRank[i], y);
    }
    tik_show("tot02Cs", {kTotalStage, kTotalStage + kStages - 1});
    // The table's places for the heads, 281 and 417, are those of a stage's page. Here the columns
    // are closer together, at 300 and 395.
    tik_placeSprite3D("totals", kLast, kTotalHead[0], 102);
    tik_placeSprite3D("totals", kBest, kTotalHead[1], 102);
    tik_show("totals", kTotalRankWord);
    tik_show("totals", kRankRest);
    // The rank of the whole story waits until it is completed, while a row above needs just its
    // stage to be reached.
    for (int i = 0; i < 2; i++)
        if (is_won())
            ik_recordRank(kTitleResults, "totals", kTotalRank[i], kRankRow,
                          CmnSaveData->story.total_veltrix_sense[i], 0);
        else
            tik_placeSprite3D("totals", kNoRank, kTotalRank[i], kRankRow);
}

// Releases nothing itself, as show_stage and show_list both begin by clearing this page.
static void leave_total(IK_TitleSEQUENCE_tag *seq) {
    if (paxPad[0].rep & PAD_LEFT) {
        tik_sound(SE_DECIDE);
        seq->selectLocalNumber = kStages - 1;
        seq->localStep = STAGE;
    } else if (paxPad[0].rep & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->selectLocalNumber = kTotal;
        seq->localStep = LIST;
    }
}

int tik_T_record(IK_TitleSEQUENCE_tag *seq) {
    tik_menuMusic();
    switch (seq->localStep) {
    case BEGIN:
        tik_FbLoadXts(0, FILE_SA_REC_XTS);
        tik_fadeIn(10);
        seq->localStep = HEADER;
        break;
    // Runs once per visit, so the strip and the ground lie under the list and the pages alike.
    case HEADER: {
        static const char *const kNames[] = {"rec01", "rec01B", "rec01C", "rec01D"};
        for (int i = 0; i < 4; i++)
            tik_setTextureSprite3D(kNames[i], kRecordStrip.first + i);
        for (int x = 0; x < 512; x += 64)
            tik_placeSprite3D("rec02s", kRecordGround, float(x), 64);
        seq->selectLocalNumber = 0;
        seq->localStep = LIST;
        break;
    }
    case LIST:
        show_list(seq->selectLocalNumber);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq);
        break;
    case STAGE:
        show_stage();
        [[fallthrough]];
    case VALUES:
        show_values(seq->selectLocalNumber);
        seq->localStep = AT_STAGE;
        break;
    case AT_STAGE:
        turn_pages(seq);
        break;
    case TOTAL:
        show_total();
        seq->localStep = AT_TOTAL;
        break;
    case AT_TOTAL:
        leave_total(seq);
        break;
    case kFadeStep:
    case kLeaveStep:
        return tik_fadeAndLeave(seq);
    }
    return SEQ_STAY;
}
