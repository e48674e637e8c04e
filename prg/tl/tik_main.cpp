/*
 * Drives the title program's screens from one process function. tikTitleInit loads the common
 * textures and registers tikTitleMain, which has no screen to run until tikTitleStart sets
 * ikpSEQNow; from then on each call replaces that pointer with what tik_runSequence returns. The
 * rest are services that the screens share: texture uploads from two load lists, films, the
 * closing fade and the menu music.
 */
#include "prg/tl/tik_main.h"
#include "disc/files.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/pax_pad.h"
#include "prg/tl/tik_model.h"
#include "prg/tl/tik_tex.h"
#include "prg/tl/tik_tree.h"

IK_TitleSEQUENCE_tag *ikpSEQNow;
int ikgGalleryTEX_LoadOK;

constexpr uint32_t kLayer = 15, kId = 0x07020000;

static LOAD_ITEM iktlLoadList[] = {
    {LOAD_FILE, FILE_SALOGO15_XTS, 0},                                      // the title
    {LOAD_FILE, FILE_SA_TOP01_XTS, 0},                                      // top menu
    {LOAD_FILE, FILE_SA_TOP02_XTS, 0},    {LOAD_FILE, FILE_SA_OP01_XTS, 0}, // options
    {LOAD_FILE, FILE_SA_OP02_XTS, 0},     {LOAD_FILE, FILE_SA_MC15_XTS, 0}, // the memory card's dialogs
    {LOAD_FILE, FILE_SA_REC_XTS, 0},                                        // records
    {LOAD_FILE, FILE_SA_SS01_XTS, 0},                                       // stage select
    {LOAD_FILE, FILE_SA_SS02_XTS, 0},     {LOAD_FILE, FILE_SA_OPKC_XTS, 0}, // key sets
    {LOAD_END, kLoadUnused, kLoadUnused},
};

// A separate list, so that tikTitleInit does not wait for sets that only the gallery uses. Upload
// from it with tik_FbLoadGalleryXts, as tik_FbLoadXts looks in the other list.
static LOAD_ITEM iktlLoadList_gallery[] = {
    {LOAD_FILE, FILE_SA_MV115_XTS, 0},                                     // films
    {LOAD_FILE, FILE_SA_MV215_XTS, 0},    {LOAD_FILE, FILE_SA_WZV_XTS, 0}, // models
    {LOAD_FILE, FILE_SA_BGM_XTS, 0},                                       // music
    {LOAD_END, kLoadUnused, kLoadUnused},
};

void tikTitleInit() {
    CmnQuickListLoadB(iktlLoadList);
    // Marks the gallery's sets as not loaded, for tik_T_galleryTextureLoad.
    ikgGalleryTEX_LoadOK = 0;
    tik_initSprite3D(ikstTexInfo.data());
    tik_titleWorkInit();
    CmnAddProc(kLayer, kId, "tikTitleMain", tikTitleMain, 0);
}

void tik_titleWorkInit() {
    tik_allReleaseSprite3D();
    tik_allReleaseWZModel();
    ikpSEQNow = nullptr;
    tik_setPadRepeat();
}

void tikTitleStart() {
    ikpSEQNow = &ikgSEQ_titleScreen;
    tik_startSequence(ikpSEQNow);
}

// The screen runs before the sprites and the model, so what it changes is already in force when
// they are executed in the same call. A null pointer stops only the screen.
void tikTitleMain() {
    if (ikpSEQNow)
        ikpSEQNow = tik_runSequence(ikpSEQNow);
    tik_sprite3DExecute();
    tik_wzModelExecute();
}

int tikTitleCheck() {
    return ikgSEQ_topMenu.localStep != kTopMenuEnd;
}

void tikTitleClose() {
    tik_titleWorkInit();
    tik_closeSprite3D();
    CmnDelProc(1, kLayer, kId);
}

void tik_FbLoadXts(uint32_t area, uint32_t load_num) {
    tik_FbLoadXts_2(iktlLoadList, area, load_num);
}

int tik_T_galleryTextureLoad() {
    return tik_afterTextureLoad(iktlLoadList_gallery, &ikgGalleryTEX_LoadOK);
}

void tik_FbLoadGalleryXts(uint32_t area, uint32_t load_num) {
    tik_FbLoadXts_2(iktlLoadList_gallery, area, load_num);
}

int tik_moviePlay(uint32_t movie_file_id) {
    front_play_film(movie_file_id, PAD_START);
    return 1;
}

// The first call starts the fade and the later ones wait for it. Releasing comes last, because the
// sprites must stay visible while the picture darkens.
int tik_fadeAndLeave(IK_TitleSEQUENCE_tag *seq) {
    if (seq->localStep == kFadeStep) {
        tik_fadeOut(5);
        seq->localStep = kLeaveStep;
        return SEQ_STAY;
    }
    if (tik_isFadingOut())
        return SEQ_STAY;
    tik_allReleaseSprite3D();
    tik_allReleaseWZModel();
    return SEQ_BACK;
}

void tik_menuMusic() {
    if (!CikSDStream_check(-1))
        CikSDStream_start(MUSIC_MENU, 0);
}
