/*
 * Lays out GS memory, applies display modes and exchanges the buffers at a swap. paxCrtDispMode
 * records a request, resets the buffer roles and computes the layout; _paxCrtCDMS later copies
 * both into the values in use and programs the video mode. _paxCrtSwapDispEnv then trades the
 * display and draw roles, while the third buffer stays the work buffer. All of them work on
 * paxCrtSys, whose `psm` and `zpsm` must be set before a layout is computed.
 */
#include "prg/cmn/pax_crt.h"
#include "console/clock.h"
#include "console/graph.h"
#include "console/gs/registers.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_lgt.h"
#include <utility>

_paxCrtSYS paxCrtSys;
_paxCrtFINFO paxCrtFinfo;

namespace {

constexpr uint32_t kPage = 8192;

// A page holds 2048 pixels of 32 bits, and 24-bit ones take the same room: 640 x 224 needs 70
// pages. For 16 bits the height is first rounded up to a multiple of 64, so 640 x 224 counts as
// 640 x 256, or 80, and is halved to 40.
int pages(int psm, int w, int h) {
    const bool half = psm == gs::PSMCT16 || psm == gs::PSMCT16S || psm == gs::PSMZ16 || psm == gs::PSMZ16S;
    if (!half)
        return (w * h + 2047) >> 11;
    return (((w * ((h + 63) & ~63) + 2047) >> 11) + 1) >> 1;
}

void first_roles() {
    paxCrtSys.iFbpDisp = paxCrtSys.iOldDisp = 0;
    paxCrtSys.iFbpDraw = paxCrtSys.iLastDraw = 1;
    paxCrtSys.iFbpTex = 2;
}

} // namespace

void paxCrtInit(int psm, int zpsm, int w, int h, int i_mode) {
    _paxCrtSYS &s = paxCrtSys;
    s.init = 1;
    s.stat = kDispOn;
    s.psm = psm;
    s.zpsm = zpsm;
    s.tv_dx = s.tv_dy = 0;
    paxCrtDispMode(w, h, 60, i_mode);
    // Applies the mode just requested at once, without waiting for a frame begin. It also writes
    // to the control windows, so they are reset after it.
    _paxCrtCDMS();

    pWinDLGT = paxLgtCreateDLGT(16);
    pWinAMBI = paxLgtCreateAMBI(16);
    for (int i = 0; i < kWindows; i++) {
        _paxWinReset(&paxWinCtrl[i]);
        paxWinPrio(&paxWinCtrl[i], i);
    }
    _paxCrtLightCalc();

    _paxCrtWIN &system = paxWinCtrl[kSystemWindow];
    paxWinPrio(&system, 0x7FFFFFFF);
    paxWinCamera(&paxWinCtrl[kMainWindow], kSystemCamera);
    paxWinCamera(&system, kSystemCamera);
    system.flg |= kWinOn | kWinDirect | kWinClearZ;
    system.ot_bit = 4;
    s.pSysWin = &system;
    _paxCrtRestoreWinParam(1);
}

// The effect nodes are not freed here; they are marked as ended and unlinked. The copy that
// follows carries the cleared pointers into the drawn windows too.
void paxCrtRelease() {
    for (_paxCrtWIN &win : paxWinCtrl) {
        for (_paxWinEFFECT *node = win.pAddEffect; node; node = node->pNext)
            node->step = kEffEnd;
        win.pAddEffect = nullptr;
        win.pFadeWork = nullptr;
        win.fadeType = -1;
    }
    _paxCrtRestoreWinParam(1);
    paxCrtSys.init = 0;
}

uint32_t paxCrtDispMode(int w, int h, int rate, int i_mode) {
    _paxCrtSYS &s = paxCrtSys;
    s.chg_disp_mode = 1;
    s.chg_cnt = 2;
    first_roles();
    // A field has 262.5 lines: the line waited for lies shortly before the frame's last blank.
    if (rate == 15 || rate == 20 || rate == 30 || rate == 60) {
        s.lastVCnt = 60.0f / rate;
        // At rate 30 this is 500 of the frame's 525 lines. A rate other than these four keeps the
        // earlier pacing.
        s.v_wait = 250 * 60 / rate;
    }
    s.x_res = w;
    s.y_res = i_mode == kFieldMode ? h >> 1 : h;
    if (i_mode == kProgressive || i_mode == kFieldMode || i_mode == kFrameMode)
        s.i_mode = i_mode;
    _paxCrtGetFrameAddr();
    return paxCrtFinfo.user_top;
}

void paxCrtDisp(int stat) {
    // kDispFrozen can't be requested: _paxVif1ChgBuf moves on to it from kDispFreeze. Asking for a
    // freeze again while frozen changes nothing.
    if (stat == kDispOff || stat == kDispOn || (stat == kDispFreeze && paxCrtSys.stat != kDispFrozen))
        paxCrtSys.stat = stat;
}

_paxCrtFINFO *paxCrtGetFrameInfo() {
    return &paxCrtFinfo;
}

// The buffers lie one after another from page 0. At 640 x 224 with 32-bit colour and Z, they start
// at pages 0, 70, 140 and 210, and user_top is 280 * 8192 = 2293760.
void _paxCrtGetFrameAddr() {
    const _paxCrtSYS &s = paxCrtSys;
    const int color = pages(s.psm, s.x_res, s.y_res);
    _paxCrtFINFO &f = paxCrtFinfo;
    f = {};
    f.fbp[1] = color;
    f.tbp = 2 * color;
    f.zbp = 3 * color;
    f.w = s.x_res;
    f.h = s.y_res;
    f.user_top = (f.zbp + pages(s.zpsm, s.x_res, s.y_res)) * kPage;
    if (s.psm == gs::PSMCT24) {
        f.user_e256 = f.zbp * kPage;
        f.user_256 = f.user_e256 / 4;
    }
}

void _paxCrtCDMS() {
    _paxCrtSYS &s = paxCrtSys;
    if (!s.chg_disp_mode)
        return;
    s.chg_disp_mode = 0;
    first_roles();
    s.dbf = s.tbf = 0;

    s.w = s.x_res;
    s.h = s.y_res;
    // A width of 640 gives nw = 10, a texture 1024 wide, and sasp = 0.625.
    s.nw = paxGet2N(s.w);
    s.nh = paxGet2N(s.h);
    s.fbw = (s.w + 63) >> 6;
    s.sasp = float(s.w) / (1 << s.nw);
    s.tasp = float(s.h) / (1 << s.nh);
    s.cofs_x = 1.0f / s.w;
    s.cofs_y = 1.0f / s.h;
    const _paxCrtFINFO &f = paxCrtFinfo;
    s.fbp[0] = f.fbp[0];
    s.fbp[1] = f.fbp[1];
    s.fbp[2] = f.tbp;
    s.zbp = f.zbp;
    s.user_top = f.user_top;
    s.user_s256 = f.user_s256;
    s.user_e256 = f.user_e256;
    s.user_256 = f.user_256;

    s.odev = sceGsSyncV(0);
    GsGParam *video = sceGsGetGParam();
    video->interlace = s.i_mode != kProgressive;
    video->ffmode = s.i_mode == kFieldMode;
    SetGsCrt(video->interlace, 2, video->ffmode);

    for (_paxCrtWIN &win : paxWinCtrl) {
        paxWinST(&win, 0, 0, 1, 1);
        paxWinSize(&win, 1, 1);
    }
}

void _paxCrtSwapDispEnv() {
    _paxCrtSYS &s = paxCrtSys;
    GsDispEnv env;
    sceGsSetDefDispEnv(&env, s.psm, s.w, s.h, s.tv_dx, s.tv_dy);

    if (s.stat != kDispFrozen) {
        s.dbf ^= 1;
        s.tbf = (s.tbf + 1) % 3;
        // From display 0 and draw 1, the first swap makes them 1 and 0 but still shows buffer 0
        // through iOldDisp. The second makes them 0 and 1 and shows buffer 1.
        const int shown = s.iFbpDisp;
        s.iFbpDisp = s.iLastDraw;
        s.iFbpDraw = s.iLastDraw = shown;
        if (s.iFbpDisp == s.iFbpDraw || s.iFbpDraw == s.iFbpTex || s.iFbpTex == s.iFbpDisp)
            _crisis_guard();
    }
    // The picture that the last transfer has finished is shown now. The one that this frame's transfer draws
    // is shown from the next swap on.
    env.dispfb = (env.dispfb & ~uint64_t{0x1FF}) | uint64_t(s.fbp[s.iOldDisp]);
    s.iOldDisp = s.iFbpDisp;

    const uint64_t blend = 1 << 2 | 1 << 5 | 0x7F << 8; // half of each circuit
    uint64_t circuits = 1 << 1;
    if (s.i_mode == kFrameMode) {
        // The second circuit shows the same buffer one line lower. So each line shown mixes two neighbours,
        // which keeps thin lines from flickering on an interlaced screen.
        gs_put_circuit1(env.dispfb | uint64_t{1} << 43, env.display - (uint64_t{2} << 44));
        circuits |= 1 << 0;
    }
    // After a mode change both circuits stay off for two swaps, which hides buffers not yet drawn
    // in the new layout.
    if (s.chg_cnt > 0) {
        s.chg_cnt--;
        circuits = 0;
    }
    env.pmode = blend | circuits;
    sceGsPutDispEnv(&env);
}

// Give the three roles to three different buffers.
void _crisis_guard() {
    _paxCrtSYS &s = paxCrtSys;
    if (s.iFbpDisp < 0 || s.iFbpDisp > 2)
        s.iFbpDisp = 0;
    // The display role is kept if it is valid and the others move: display 0 gives draw 1 and work
    // 2, display 2 gives draw 0 and work 1.
    s.iFbpDraw = s.iLastDraw = s.iFbpDisp == 0;
    s.iFbpTex = s.iFbpDisp == 2 ? 1 : 2;
}

void _paxCrtCls(int buffer, int r, int g, int b) {
    static _paxCrtWIN win;
    static bool ready;
    if (!ready) {
        // KEPT: the first call's colour holds for all.
        ready = true;
        _paxWinReset(&win);
        paxWinBackColor(&win, r, g, b);
        win.flg = kWinNoZTest;
    }
    _paxCrtSetWinMode(&win, buffer);
}
