/*
 * Runs the briefing's screens as one process. xikExtraInit loads the texture sets and adds the
 * process, which has no screen and only handles sprites until xikExtraStart sets the top menu.
 * From then on the result of tik_runSequence in each frame becomes the current screen.
 * xikExtraCheck looks at that screen's step, so it needs xikExtraStart to have run; xikExtraClose
 * clears the screen and removes the process.
 */
#include "prg/xb/xik_main.h"
#include "disc/files.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_pad.h"
#include "prg/xb/xik_tex.h"

IK_TitleSEQUENCE_tag *ikpXB_SEQNow;
int ikgXB_Weather;
int ikgXB_wzQuirTEX_LoadOK, ikgXB_wzVorxTEX_LoadOK, ikgXB_recordTEX_LoadOK;

// ---- the tree ----

extern IK_TitleSEQUENCE_tag ikxbSEQ_topMenu, ikxbSEQ_quirMission, ikxbSEQ_vorxMission;

static IK_TitleSEQUENCE_tag ikxbSEQ_quirWZSelect = {.menuFunc = xik_quirWZSelect,
                                                    .parentMenu = &ikxbSEQ_quirMission};
static IK_TitleSEQUENCE_tag ikxbSEQ_vorxWZSelect = {.menuFunc = xik_vorxWZSelect,
                                                    .parentMenu = &ikxbSEQ_vorxMission};
static IK_TitleSEQUENCE_tag ikxbSEQ_record = {.menuFunc = xik_record, .parentMenu = &ikxbSEQ_topMenu};

static IK_TitleSEQUENCE_tag *const ikxbTBL_quirMissionTable[] = {&ikxbSEQ_quirWZSelect};
static IK_TitleSEQUENCE_tag *const ikxbTBL_vorxMissionTable[] = {&ikxbSEQ_vorxWZSelect};
static IK_TitleSEQUENCE_tag *const ikxbTBL_topMenuTable[] = {&ikxbSEQ_quirMission, &ikxbSEQ_vorxMission,
                                                             &ikxbSEQ_record};

// maxChildNumber is left at 0, the place of the only child, that side's units.
IK_TitleSEQUENCE_tag ikxbSEQ_quirMission = {
    .menuFunc = xik_quirMission, .parentMenu = &ikxbSEQ_topMenu, .childMenuTable = ikxbTBL_quirMissionTable};
IK_TitleSEQUENCE_tag ikxbSEQ_vorxMission = {
    .menuFunc = xik_vorxMission, .parentMenu = &ikxbSEQ_topMenu, .childMenuTable = ikxbTBL_vorxMissionTable};
// The root of the tree: it has no parent to go back to. Its last child is at place 2.
IK_TitleSEQUENCE_tag ikxbSEQ_topMenu = {
    .menuFunc = xik_topMenu, .maxChildNumber = 2, .childMenuTable = ikxbTBL_topMenuTable};

// ---- the process ----

constexpr uint32_t kLayer = 15, kId = 0x07020000;

// xik_FbLoadXts also gets this list, so a set that a screen uploads through it has to have a row
// here.
static LOAD_ITEM ikxbLoadList[] = {
    {LOAD_FILE, FILE_SA_TBM01_XTS, 0}, // the top menu
    {LOAD_FILE, FILE_SA_TBM02_XTS, 0}, //
    {LOAD_FILE, FILE_SA_QUIR_XTS, 0},  // QUIR's missions, and their outlines
    {LOAD_FILE, FILE_SS_QUIR0_XTS, 0}, //
    {LOAD_FILE, FILE_SS_QUIR1_XTS, 0}, //
    {LOAD_FILE, FILE_SS_QUIR2_XTS, 0}, //
    {LOAD_FILE, FILE_SS_WZ_XTS, 0},    //
    {LOAD_FILE, FILE_SA_VORX_XTS, 0},  // VORX's
    {LOAD_FILE, FILE_SS_VORX0_XTS, 0}, //
    {LOAD_FILE, FILE_SS_VORX1_XTS, 0}, //
    {LOAD_FILE, FILE_SS_VORX2_XTS, 0}, //
    {LOAD_END, kLoadUnused, kLoadUnused},
};

void xikExtraInit() {
    CmnQuickListLoadB(ikxbLoadList);
    // Only the sets in the list above are in memory now. The units' and records' screens load
    // theirs later, and these flags must start at 0 for that to happen.
    ikgXB_wzQuirTEX_LoadOK = ikgXB_wzVorxTEX_LoadOK = ikgXB_recordTEX_LoadOK = 0;
    tik_initSprite3D(ikxbTexInfo.data());
    xik_extraWorkInit();
    CmnAddProc(kLayer, kId, "xikExtraMain", xikExtraMain, 0);
}

// Shared by start and end: both need the sprites gone and no current screen.
void xik_extraWorkInit() {
    tik_allReleaseSprite3D();
    ikpXB_SEQNow = nullptr;
    tik_setPadRepeat();
}

void xikExtraStart() {
    ikpXB_SEQNow = &ikxbSEQ_topMenu;
    tik_startSequence(ikpXB_SEQNow);
}

void xikExtraMain() {
    // A screen that hands over is replaced here, and the new one first runs in the next frame.
    if (ikpXB_SEQNow)
        ikpXB_SEQNow = tik_runSequence(ikpXB_SEQNow);
    tik_sprite3DExecute();
}

int xikExtraCheck() {
    return ikpXB_SEQNow->localStep != STEP_FINISHED;
}

void xikExtraClose() {
    xik_extraWorkInit();
    // The sprites have been released by the call above, before their system is closed.
    tik_closeSprite3D();
    CmnDelProc(1, kLayer, kId);
}

// ---- for the screens ----

void xik_FbLoadXts(uint32_t area, uint32_t load_num) {
    tik_FbLoadXts_2(ikxbLoadList, area, load_num);
}

bool xik_hasLoaded(LOAD_ITEM *list, int *loaded) {
    // The streams are ended on every call, also when the sets are in memory already.
    CikSDStream_allend(0);
    return tik_afterTextureLoad(list, loaded);
}

bool xik_moveCursor(int *cursor, int first, int last) {
    // Both directions are run before the results are joined. Writing the calls straight into the
    // || would skip down whenever up had moved.
    const bool up = tik_moveCursor(PAD_UP, cursor, first, last);
    const bool down = tik_moveCursor(PAD_DOWN, cursor, first, last);
    return up || down;
}

void xik_goBack(IK_TitleSEQUENCE_tag *seq, int frames) {
    tik_sound(SE_BACK);
    tik_fadeOut(frames);
    // The fade has been started by now, so xik_goingBack can wait for its end in the following
    // frames.
    seq->localStep = STEP_BACK;
}

int xik_goingBack() {
    return xik_hasFadedOut() ? SEQ_BACK : SEQ_STAY;
}

bool xik_hasFadedOut() {
    // While the picture is still fading the sprites must stay, or they would vanish before it is
    // dark.
    if (tik_isFadingOut())
        return false;
    tik_allReleaseSprite3D();
    return true;
}
