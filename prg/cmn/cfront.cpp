#include "prg/cmn/cfront.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/cmn/pax_weff.h"
#include <array>
#include <cstdlib>

void front_start(int sound_pattern) {
    pxMemInit(kHeap, kHeapSize);
    CmnInit(0);

    CikMusicFlagOff();
    CikStageSetting(sound_pattern);
    front_sound(CmnSaveData->system);

    CmnInitProcMan();
    paxInit();
    CmnInitMmAutoAllocLoad(kLoadArea, kLoadAreaEnd);
    CmnInitListLoad();
}

void front_first_frame() {
    paxWinAutoFadeOutAllEnd();
    paxWinAutoFadeInAllEnd();
    paxWinAutoFadeOut(nullptr, kFadeColor, 0, 0, 0, 0);
    paxWinAutoEffectEnd(nullptr, 0);

    paxMainInit();
    paxMainBegin();
    paxMainDraw();
}

namespace {
struct SYS_PROC {
    uint32_t layer, id;
    const char *name;
    void (*func)();
};

std::array<SYS_PROC, 6> system_processes(SYS_PROCESSES kind) {
    const bool stage = kind == kStageProcesses;
    return {{
        {stage ? 6u : 1u, kProcAlsoPaused | 0x03800000, "paxMainBegin", paxMainBegin},
        {1, kProcAlsoPaused | 0x03820000, "paxPadRead", paxPadRead},
        {20, (stage ? kProcAlsoPaused : 0) | 0x03830000, "paxCamCalc", paxCamCalc},
        {39, kProcAlsoPaused | 0x03810000, "paxMainDraw", paxMainDraw},
        {38, kProcAlsoPaused | 0x07840000, "CikSoundMain", CikSoundMain},
        {39, kProcAlsoPaused | 0x01850000, "CmnCheckSoundStream", CmnCheckSoundStream},
    }};
}
} // namespace

void entryInitSysProc(SYS_PROCESSES kind) {
    for (const SYS_PROC &proc : system_processes(kind))
        CmnAddProc(proc.layer, proc.id, proc.name, proc.func, 0);
}

void cutSysProc(SYS_PROCESSES kind) {
    for (const SYS_PROC &proc : system_processes(kind))
        CmnDelProc(0, proc.layer, proc.id);
}

void front_begin() {
    std::srand(CmnGlobalData->random_seed);
    paxPadSetMode(0, PAD_ANALOGUE, 0);
    entryInitSysProc();
}

void front_close(void (*close_user)()) {
    CmnSysFlg &= ~kSysPaused;
    close_user();
    cutSysProc();
    CmnGlobalData->random_seed = static_cast<uint32_t>(std::rand());
    CmnDelCurProc(1);
}

void front_manager(const FRONT_MENUS &menus, uint16_t *step, uint16_t *frame_cnt) {
    enum { RESET, START, RUN, LEAVE }; // the jobs of FRONT_MENU
    uint8_t &job = static_cast<FRONT_MANAGER *>(CmnCurProc->wk_adr)->job;
    switch (*step) {
    case FRONT_BEGINNING:
        front_begin();
        menus.init();
        *step = FRONT_MENU;
        job = 0;
        *frame_cnt = 0;
        break;
    case FRONT_MENU:
        ++*frame_cnt;
        switch (job) {
        case RESET:
            menus.reset_draw();
            job = START;
            break;
        case START:
            menus.start();
            job = RUN;
            break;
        case RUN:
            if (!menus.check())
                job = LEAVE;
            break;
        case LEAVE:
            *step = FRONT_CLOSE;
            job = 0;
            break;
        }
        break;
    case FRONT_CLOSE:
        front_close(menus.close);
        break;
    }
}

void front_texture_areas(uint32_t pictures) {
    const _paxCrtFINFO &frame = *paxCrtGetFrameInfo();
    CmnInitFbMan(3);
    CmnEntryFbArea(0, pictures, kFrontAreas[0], kFrontAreas[1], 0, 0);
    CmnEntryFbArea(1, pictures, kFrontAreas[1], kFrontAreas[2], 0, 0);
    CmnEntryFbArea(2, 200, kFrontAreas[2], kFrontAreas[3], frame.user_s256, frame.user_e256);
    CmnSetCurrentFbArea(0);
}

void front_display() {
    paxCrtDispMode(512, 448, 30, kFrameMode);
    paxLgtSetDirDLGT(pWinDLGT, 0, 0, 0, 1);
    paxLgtSetColDLGT(pWinDLGT, 0, 1, 1, 1);
    for (int i = 1; i <= 2; i++) {
        paxLgtSetDirDLGT(pWinDLGT, i, 0, 0, 0);
        paxLgtSetColDLGT(pWinDLGT, i, 0, 0, 0);
    }
    paxLgtSetColAMBI(pWinAMBI, 0, 0, 0, 0.05f);

    _paxCrtWIN *const win = paxWinGetPointer(0);
    win->flg = kWinOn;
    paxWinBackColor(win, 0, 0, 0);
    paxWinPrio(win, 1);
    paxWinOtBit(win, 10);
    paxWinAlpha(win, 1, kUsualBlend);
    paxWinA(win, 0x80, 0x80, 0x80, 0x80);
    paxWinClearDLight(win);
    for (int i = 0; i <= 2; i++)
        paxWinAddDLight(win, i);
    paxWinDLightAmbient(win, 0);
    paxWinTexSampling(win, 1);
}

void front_sound(const SYSTEM_DATA &options, float part) {
    CikSE_volume(float(options.se_volume) * 0.2f * part);
    CikSetPanMode(options.mono ? PAN_MONO : PAN_STEREO);
}
