#include "prg/gm/flow/gmdraw.h"
#include "console/graph.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_pad.h"
#include "prg/gm/flow/gmload.h"
#include "prg/gm/flow/gmscene.h"
#include <utility>

static void initDraw(bool init) {
    constexpr struct {
        int no;
        uint32_t flg;
        int priority, ot_bits, sampling;
    } kLayout[] = {
        {kSkyWindow, kWinOn, 1, 4, 1},
        {kWorldWindow, kWinOn | kWinDirect | kWinClearZ, 2, 10, 1},
        {kOverlayWindow, kWinOn | kWinDirect | kWinNoClear, 3, 10, 1},
        {kHudWindow, kWinOn | kWinDirect, 4, 4, 0},
    };
    paxCrtDispMode(512, 448, kFramesPerSecond, kFrameMode);
    for (const auto &row : kLayout) {
        _paxCrtWIN *const win = paxWinGetPointer(row.no);
        win->flg = row.flg;
        paxWinPrio(win, row.priority);
        paxWinOtBit(win, row.ot_bits);
        paxWinTexSampling(win, row.sampling);
        if (init)
            paxWinBackColor(win, 0, 0, 0);
    }
    if (!init)
        return;

    const FIRST_LIGHTS &lights = GmStage->flow.lights;
    _paxCrtWIN *const world = paxWinGetPointer(kWorldWindow);
    paxWinClearDLight(world);
    for (int i = 0; i < 3; i++) {
        paxLgtSetDir2DLGT(pWinDLGT, i, 0, 0);
        paxLgtSetColDLGT(pWinDLGT, i, 0, 0, 0);
        paxWinAddDLight(world, i);
    }
    paxLgtSetDir2DLGT(pWinDLGT, 0, lights.pitch, lights.yaw);
    paxLgtSetColDLGT(pWinDLGT, 0, lights.colour[0], lights.colour[1], lights.colour[2]);
    paxLgtSetColAMBI(pWinAMBI, 0, lights.ambient[0], lights.ambient[1], lights.ambient[2]);
    paxWinDLightAmbient(world, 0);
    paxWinBackColor(world, lights.sky[0], lights.sky[1], lights.sky[2]);
    for (const int no : {kWorldWindow, kSkyWindow}) {
        paxWinFogColor(paxWinGetPointer(no), lights.sky[0], lights.sky[1], lights.sky[2]);
        paxWinFogDist(paxWinGetPointer(no), 0, 8000);
    }
}

void GmInitDraw() {
    initDraw(true);
}

void GmResetDrawEnv() {
    initDraw(false);
}

static _paxFadeCTRL *cover; // The fade that holds the screen black.

void GmCoverScreen(int frames) {
    if (!cover)
        cover = paxWinAutoFadeOut(nullptr, kFadeColor, 0, frames, 0, 1);
}

void GmUncoverScreen(int frames) {
    if (cover) {
        cover->fIO = 1; // A fade-out that ends would hide the windows.
        paxWinEffectDelCallback(std::exchange(cover, nullptr));
    }
    paxWinAutoFadeIn(nullptr, kFadeColor, 0, frames);
}

void GmHideWorld() {
    for (const int no : {kSkyWindow, kWorldWindow, kOverlayWindow})
        paxWinGetPointer(no)->flg = 0;
}

bool GmSkipPressed() {
    return paxPad[0].trig & PAD_START && paxPad[0].data == PAD_START;
}

namespace {

struct PICTURE {
    float w, h;
    uint64_t tex;
};

// The title is one picture. The notice has one for each step of its animation, and a last one for when all is
// loaded. While they are shown, a scene's files take the place of theirs.
struct LOADING_DISPLAY {
    uint32_t time_cnt;
    PICTURE title;
    std::vector<PICTURE> notice;
    _paxPriGT4 st_prim, nl_prim;
} loadingDisplay;

PICTURE picture(uintptr_t set, uint32_t image) {
    return {float(CmnGetXtsImageWidth(set, image)), float(CmnGetXtsImageHeight(set, image)),
            CmnGetXtsTex0(CmnGetXtsImageKeyName(set, image), 1, 0)};
}

void show(_paxPriGT4 &prim, const PICTURE &picture, float x, float y, float z) {
    const float w = picture.w / 2, h = picture.h / 2;
    prim.v0 = {x - w, y - h, z, 1};
    prim.v1 = {x + w, y - h, z, 1};
    prim.v2 = {x - w, y + h, z, 1};
    prim.v3 = {x + w, y + h, z, 1};
    prim.s0 = prim.s2 = prim.t0 = prim.t1 = 0;
    prim.s1 = prim.s3 = prim.t2 = prim.t3 = 1;
    prim.c0 = prim.c1 = prim.c2 = prim.c3 = {0x80, 0x80, 0x80, 0x80};
    prim.tex = picture.tex;
    paxPriAdd(&prim, 1);
}

void initLoadingDisplay() {
    LOAD_LIST nlLoadList = GmLoadingList();
    while (CmnEndChkListLoad() != 0)
        load_wait();
    CmnQuickListLoadB(nlLoadList.data());
    const auto st_xts_addr = uintptr_t(GmListFile(nlLoadList.data(), GmMission->flow.title));
    const auto nl_xts_addr = uintptr_t(GmListFile(nlLoadList.data(), FILE_NL_XTS));
    CmnFbAreaLoadXts(kSceneArea, st_xts_addr, 0);
    CmnFbAreaLoadXts(kSceneArea, nl_xts_addr, 0);
    LOADING_DISPLAY &display = loadingDisplay;
    display.time_cnt = 0;
    display.title = picture(st_xts_addr, 0);
    display.notice.clear();
    for (uint32_t i = 0; i < CmnGetXtsImageTotal(nl_xts_addr); i++)
        display.notice.push_back(picture(nl_xts_addr, i));
    _paxPriInitGT4(&display.st_prim, 1, kPriDrawn);
    _paxPriInitGT4(&display.nl_prim, 1, kPriDrawn);
}

void ctrlLoadingDisplay(bool loaded) {
    constexpr uint32_t kFramesPerStep = 8;
    LOADING_DISPLAY &display = loadingDisplay;
    const size_t steps = display.notice.size() - 1;
    paxPriPlane(1 << kHudWindow);
    show(display.st_prim, display.title, 0, -30, 200);
    show(display.nl_prim, display.notice[loaded ? steps : display.time_cnt++ / kFramesPerStep % steps], 110,
         180, 100);
}

void GmStartDataLoad_BeforeStartEvent() {
    static LOAD_LIST stage_list;
    stage_list = GmStageList(CmnGlobalData->player_wzid);
    GmLoadList_StageMain = stage_list.data();
    CmnStartListLoad(GmLoadList_StageMain);
}

} // namespace

bool initDataLoad(const SCENE *next, bool next_is_known) {
    constexpr int kFadeIn = 4, kFadeOut = 4;
    _paxCrtWIN *const hud = paxWinGetPointer(kHudWindow);
    paxWinBackColor(hud, 0x18, 0x18, 0x40);
    hud->flg &= ~kWinDirect; // so that it is cleared to that colour
    GmUncoverScreen(kFadeIn);
    gs_threads(1); // This screen is too little work to share.
    initLoadingDisplay();
    GmStartDataLoad_BeforeStartEvent();
    CikSUBTITLE_call();
    CikNatureBGM_play(); // The place is heard before it is seen.

    // Whoever presses START while the stage is loaded needn't press it again. The title stays until the last
    // files come in, of the scene if one follows, since what follows it is black.
    const uint32_t began = CmnVSyncCnt;
    bool loaded = false, skipped = false;
    for (int closing = 0; !loaded || closing <= kFadeOut;) {
        paxPadRead();
        paxMainBegin();
        const bool idle = CmnFrameListLoad() == 0;
        skipped = skipped || GmSkipPressed();
        if (!loaded) {
            if (skipped && next_is_known)
                next = nullptr;
            loaded = idle;
            if (loaded && next)
                GmStartEventDataLoad(*next);
        }
        if (closing) {
            closing++;
        } else if ((loaded || !next) && GmNearlyLoaded() &&
                   (skipped || CmnVSyncCnt - began >= GmStage->flow.loading_wait)) {
            CikSUBTITLE_stop();
            GmCoverScreen(kFadeOut);
            closing = 1;
        }
        ctrlLoadingDisplay(loaded);
        paxCamCalc(); // The fades are drawn in space.
        CikSoundMain();
        paxMainDraw();
    }
    gs_threads(0);
    paxWinBackColor(hud, 0, 0, 0);
    GmResetDrawEnv();
    return next;
}
