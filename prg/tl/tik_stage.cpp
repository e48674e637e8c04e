// Stage select: the stages that the story has been through. The choice goes to the top menu's
// selectChildNumber, as a value of TlRtc, or -1.
#include "disc/files.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_main.h"
#include "prg/tl/tik_tree.h"

enum { BEGIN = 0, TILES = 11, CHOOSE = 19 };

// Pictures of each stage: its tile's first, the chosen tile, and the pieces of what the band says.
static const int ikgSSNotSelect[9] = {749, 753, 757, 761, 765, 769, 773, 777, 781};
static const int ikgSSNowSelect[9] = {785, 786, 787, 788, 789, 790, 791, 792, 793};
static const int ikgSSStageNames[9][3] = {
    {718, 719, 720}, {721, 722, -1}, {723, 724, -1},  {725, 726, 727}, {728, 729, -1},
    {730, 731, 732}, {733, 734, -1}, {735, 736, 737}, {738, 739, 740},
};

static int tik_T_stageSelect_selectedButton(int select) {
    tik_releaseSprite3Ds("slcts");
    tik_setTextureSprite3D("slcts", 717);
    for (const int piece : ikgSSStageNames[select])
        if (piece != -1)
            tik_setTextureSprite3D("slcts", piece);
    tik_setTextureSprite3D("slcts", ikgSSNowSelect[select]);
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
        for (int i = 706; i <= 715; i++)
            tik_setTextureSprite3D("cmns", i);
        for (int stage = 0; stage <= CmnSaveData->story.clear_stage; stage++)
            for (int i = 0; i < 4; i++)
                tik_setTextureSprite3D("sstgs", ikgSSNotSelect[stage] + i);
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
