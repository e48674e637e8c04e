// Stage select: the stages that the story has been through. The choice goes to the top menu's
// selectChildNumber, as a value of TlRtc, or -1.
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_stages.h"
#include "prg/tl/tik_tree.h"

enum { BEGIN = 0, TILES = 11, CHOOSE = 19 };

// Hints, sentence and chosen tile go by one name, so a single release clears the old choice. The
// chosen tile has the place of the plain one and a lower z, and so covers it.
static int tik_T_stageSelect_selectedButton(int select) {
    tik_releaseSprite3Ds("slcts");
    tik_setTextureSprite3D("slcts", kStageHints);
    tik_show("slcts", kStageSentence[select]);
    tik_setTextureSprite3D("slcts", kChosenTiles.first + select);
    return 1;
}

static int choose(IK_TitleSEQUENCE_tag *seq) {
    const int last = CmnSaveData->story.clear_stage;
    const _paxPAD &pad = paxPad[0];
    static const struct {
        uint32_t button;
        int by;
    } kMoves[] = {{PAD_LEFT, -1}, {PAD_RIGHT, 1}, {PAD_UP, -3}, {PAD_DOWN, 3}};

    tik_menuMusic();
    int &stage = seq->selectChildNumber;
    // Three tiles make a row. With last at 4, down from stage 2 would give 5 and is refused, while
    // right gives 3, the first tile of the next row.
    for (const auto &move : kMoves)
        if (pad.rep & move.button && stage + move.by >= 0 && stage + move.by <= last) {
            stage += move.by;
            tik_sound(SE_CURSOR);
            tik_T_stageSelect_selectedButton(stage);
        }
    if (pad.trig & PAD_CIRCLE) {
        CikSDStream_allend(0);
        tik_releaseSprite3Ds("sstgs");
        tik_sound(SE_DECIDE);
        // Stage 0 is handed over as 2 and stage 8 as 10.
        seq->parentMenu->selectChildNumber = stage + 2;
        return SEQ_BACK;
    }
    if (pad.trig & PAD_CROSS) {
        tik_sound(SE_BACK);
        seq->parentMenu->selectChildNumber = -1;
        seq->localStep = kFadeStep;
    }
    return SEQ_STAY;
}

int tik_T_stageSelect(IK_TitleSEQUENCE_tag *seq) {
    switch (seq->localStep) {
    case BEGIN:
        tik_FbLoadXts(0, FILE_SA_SS01_XTS);
        tik_FbLoadXts(1, FILE_SA_SS02_XTS);
        tik_fadeIn(10);
        [[fallthrough]];
    case TILES:
        tik_show("cmns", kStageGround);
        // The loop includes clear_stage, which is also the cursor's limit in choose, so the cursor
        // stays on tiles that are drawn.
        for (int stage = 0; stage <= CmnSaveData->story.clear_stage; stage++)
            tik_show("sstgs", stage_tile(stage));
        // selectChildNumber must already be a stage from 0 to clear_stage, because it picks the
        // sentence and the tile.
        tik_T_stageSelect_selectedButton(seq->selectChildNumber);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        return choose(seq);
    case kFadeStep:
    case kLeaveStep:
        return tik_fadeAndLeave(seq);
    }
    return SEQ_STAY;
}
