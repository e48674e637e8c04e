// The top menu: QUIR's missions, VORX's, or the records. selectChildNumber is the row.
#include "disc/files.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/pax_pad.h"
#include "prg/xb/xbmanager.h"
#include "prg/xb/xik_main.h"
#include "prg/xb/xik_sprite.h"

enum { OPEN = 4, GROUND = 7, NAMES = 8, CHOOSE = 9, FORWARD = 19 };

// The number that CikVOICE_start gets for this menu's music, once the fade-in has ended.
constexpr int kMusic = 88;
constexpr uint64_t kOpeningSeen = 0x4000; // of movie_view_flg

static void xik_moviePlay(uint32_t movie_file_id) {
    front_play_film(movie_file_id, PAD_START | PAD_CIRCLE);
}

// The opening film plays only while its bit in the save data is clear. When FORWARD leaves the
// step at OPEN, the next call thus skips the film, loads both texture sets again and fades in.
static void open() {
    uint64_t &seen = CmnSaveData->system.movie_view_flg;
    if (!(seen & kOpeningSeen)) {
        xik_moviePlay(FILE_IF_OP_PSS);
        seen |= kOpeningSeen;
    }
    xik_FbLoadXts(0, FILE_SA_TBM01_XTS);
    xik_FbLoadXts(1, FILE_SA_TBM02_XTS);
    tik_fadeIn(20);
}

// Builds the whole highlight anew for one row: bar, name, blinking effect and message. The release
// comes first, so a caller needn't know which row was lit before.
static void xik_topMenu_selected(int select) {
    tik_releaseSprite3Ds("slcts");
    xik_showAt("slcts", kTopBar, ikgXB_TMSelectedBar_Y[select]);
    tik_show("slcts", ikgXB_TMSelectedName[select]);
    for (const int picture : ikgXB_TMSelectedEffect[select].all())
        xik_blink(tik_setTextureSprite3D("slcts", picture), xik_func_BlinkDraw2GT4, 10);
    tik_setTextureSprite3D("slcts", ikgXB_TMSelectedMessage[select]);
}

static void choose(IK_TitleSEQUENCE_tag *seq) {
    if (paxPad[0].trig & PAD_CROSS) {
        CikSDStream_allend(0);
        xik_goBack(seq, 10);
    } else if (paxPad[0].trig & PAD_CIRCLE) {
        tik_sound(SE_DECIDE);
        CikSDStream_allend(0);
        tik_fadeOut(10);
        seq->localStep = FORWARD;
    } else if (xik_moveCursor(&seq->selectChildNumber, 0, kTopItems - 1)) {
        xik_topMenu_selected(seq->selectChildNumber);
    }
}

// Gives SEQ_STAY until the fade-out after a choice has ended, then the chosen row, 0 to 2. No
// button is read before CHOOSE.
int xik_topMenu(IK_TitleSEQUENCE_tag *seq) {
    switch (seq->localStep) {
    case STEP_ENTRY:
        XbFlg &= ~GLB_WEATHER;
        seq->selectChildNumber = 0;
        front_sound(CmnSaveData->system);
        seq->localStep = OPEN;
        break;
    case OPEN:
        open();
        seq->localStep = GROUND;
        break;
    case GROUND:
        tik_show("cmns", kTopGround);
        seq->localStep = NAMES;
        [[fallthrough]];
    case NAMES:
        // The ground is already up while the screen fades in; music, names and highlight wait for
        // the end of it.
        if (tik_isFadingIn())
            break;
        CikSDStream_allend(1);
        CikVOICE_start(kMusic, 1);
        for (const int picture : kTopNames.all())
            xik_fadeIn(tik_setTextureSprite3D("cmns", picture), 10);
        xik_topMenu_selected(seq->selectChildNumber);
        seq->localStep = CHOOSE;
        break;
    case CHOOSE:
        choose(seq);
        break;
    case FORWARD:
        if (!xik_hasFadedOut())
            break;
        // OPEN and not STEP_ENTRY, which would put the cursor back on row 0: whoever comes back
        // finds the row as it was.
        seq->localStep = OPEN;
        return seq->selectChildNumber;
    case STEP_BACK:
        // Both must be over, the sound stream and the fade-out, before the menu counts as
        // finished.
        if (CikSDStream_check(-1) || !xik_hasFadedOut())
            break;
        XbRtc = 0;
        seq->localStep = STEP_FINISHED;
        break;
    }
    return SEQ_STAY;
}
