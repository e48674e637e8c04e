// Windows: their settings, their set-up on a colour buffer, and their composition into the frame.
#include "console/gs/registers.h"
#include "console/vif.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_lgt.h"
#include <cmath>
#include <cstring>
#include <utility>

// The setters work on the window they are given, usually one of paxWinCtrl. The drawing code sorts
// by paxCrtWin, which _paxCrtRestoreWinParam fills from paxWinCtrl.
_paxCrtWIN paxWinCtrl[kWindows], paxCrtWin[kWindows];

namespace {

// Callers can neither see these flags through paxWinGetFlg nor set them through paxWinSetFlg.
constexpr uint32_t kNotForUsers = kWinHidden | kWinAccumulate;
constexpr uint64_t kTexAlpha = 0x8080; // 24-bit texels are opaque, but black ones transparent

void set(_paxCrtWIN *win, uint32_t flg, bool on) {
    if (on)
        win->flg |= flg;
    else
        win->flg &= ~flg;
}

// One register write takes a quadword: the data in the lower half, the register's number in the
// upper. The pointer moves on by both.
void put(uint64_t *&at, gs::Register reg, uint64_t data) {
    *at++ = data;
    *at++ = reg;
}

// Returns where the GS's coordinates start, in 1/16 pixel. The screen's centre is at (2048, 2048).
uint64_t offset_x() {
    // A width of 640 gives (2048 - 320) * 16 = 27648.
    return uint64_t(2048 - paxCrtSys.w / 2) * 16;
}
uint64_t offset_y() {
    return uint64_t(2048 - paxCrtSys.h / 2) * 16;
}

} // namespace

_paxCrtWIN *paxWinGetPointer(int window) {
    return &paxWinCtrl[window];
}
_paxCrtWIN *paxWinGetCurPointer() {
    return paxVif1Info.pWin;
}
COORDINATE *paxWinGetCRD(_paxCrtWIN *win) {
    return &win->coord;
}
_paxCVECTOR *paxWinGetRGBA(_paxCrtWIN *win) {
    return win->rgba;
}
uint32_t paxWinGetFlg(const _paxCrtWIN *win) {
    return win->flg & ~kNotForUsers;
}
// This only adds flags. Those already set stay, even if they are missing from the argument.
void paxWinSetFlg(_paxCrtWIN *win, uint32_t flg) {
    win->flg |= flg & ~kNotForUsers;
}
// The camera used until now is returned, so that a caller can put it back later.
int paxWinCamera(_paxCrtWIN *win, int cam) {
    return std::exchange(win->cam, cam);
}
int paxWinGetCamera(const _paxCrtWIN *win) {
    return win->cam;
}
// The matrices belong to the camera, so windows with the same camera get the same ones.
MATRIX *paxWinGetWvMatrix(const _paxCrtWIN *win) {
    return paxCam[win->cam].pCurrentWvMtx;
}
MATRIX *paxWinGetVwMatrix(const _paxCrtWIN *win) {
    return paxCam[win->cam].pCurrentVwMtx;
}
MATRIX *paxWinGetWsMatrix(const _paxCrtWIN *win) {
    return paxCam[win->cam].pCurrentWsMtx;
}
MATRIX *paxWinGetWcMatrix(const _paxCrtWIN *win) {
    return paxCam[win->cam].pCurrentWcMtx;
}
MATRIX *paxWinGetCsMatrix(const _paxCrtWIN *win) {
    return paxCam[win->cam].pCurrentCsMtx;
}

void paxWinFogDist(_paxCrtWIN *win, float near, float far) {
    win->fog_near = near;
    win->fog_far = far;
}

void paxWinGetFogDist(const _paxCrtWIN *win, float *near, float *far) {
    if (near)
        *near = win->fog_near;
    if (far)
        *far = win->fog_far;
}

void paxWinFogColor(_paxCrtWIN *win, int r, int g, int b) {
    win->fog_col = {uint8_t(r), uint8_t(g), uint8_t(b), 0};
}
void paxWinGetFogColor(const _paxCrtWIN *win, uint8_t *rgb) {
    // Three bytes are written, red first, and the fourth is left out, so the caller needs room for
    // just three.
    std::memcpy(rgb, &win->fog_col, 3);
}
void paxWinBackColor(_paxCrtWIN *win, int r, int g, int b) {
    win->cls = {uint8_t(r), uint8_t(g), uint8_t(b), 0};
}
void paxWinGetBackColor(const _paxCrtWIN *win, uint8_t *rgb) {
    std::memcpy(rgb, &win->cls, 3);
}

// The four values belong to v0 to v3 of the composite: 0 and 2 share its first x, 0 and 1 its
// first y.
void paxWinA(_paxCrtWIN *win, int a0, int a1, int a2, int a3) {
    win->rgba[0].a = uint8_t(a0);
    win->rgba[1].a = uint8_t(a1);
    win->rgba[2].a = uint8_t(a2);
    win->rgba[3].a = uint8_t(a3);
}

void paxWinZTestMode(_paxCrtWIN *win, int mode) {
    win->ztest_mode = mode;
}

void paxWinTexSampling(_paxCrtWIN *win, int mode) {
    set(win, kWinFilter, mode);
    // Magnifying knows just nearest or linear, so any mode but 0 becomes 1. The field for reducing
    // takes the mode as it is.
    win->tex1_mmag = mode != 0;
    win->tex1_mmin = mode;
}

void paxWinFBMSK(_paxCrtWIN *win, uint32_t mask) {
    win->fbmsk = mask;
}

void paxWinAlpha(_paxCrtWIN *win, int on, uint64_t abr) {
    set(win, kWinBlend, on);
    // Switching blending off keeps the old equation, but switching it on always replaces it.
    if (on)
        win->abr = abr;
}

void paxWinOtBit(_paxCrtWIN *win, int bit) {
    win->ot_bit = bit;
}
void paxWinPrio(_paxCrtWIN *win, int pri) {
    win->pri = pri;
}

void paxWinReverseTex(_paxCrtWIN *win, int s, int t) {
    set(win, kWinMirrorS, s);
    set(win, kWinMirrorT, t);
}

void paxWinST(_paxCrtWIN *win, float ss, float st, float es, float et) {
    win->draw_st[0] = ss;
    win->draw_st[1] = st;
    win->draw_st[2] = paxCrtSys.sasp * (es - paxCrtSys.cofs_x);
    win->draw_st[3] = paxCrtSys.tasp * (et - paxCrtSys.cofs_y);
}

void paxWinSize(_paxCrtWIN *win, float xs, float ys) {
    const int w = paxCrtSys.w / 2, h = paxCrtSys.h / 2;
    // The first edges reach a little too far: a 640 by 448 screen at full size gives x from -321
    // to 320 and y from -226 to 224. _draw_win_get_gt4 takes the excess off again.
    win->draw_xy[0] = -(w + 1) * xs;
    win->draw_xy[1] = -(h + 2) * ys;
    win->draw_xy[2] = w * xs;
    win->draw_xy[3] = h * ys;
}

void paxWinCenter(_paxCrtWIN *win, float x, float y, float z, int auto_size, int auto_st) {
    win->param.trans.x = x;
    win->param.trans.y = y;
    win->param.trans.z = z;
    // A moved window shrinks so that it still ends at the screen's edge. With x = 160 the scale is
    // (640 - 320) / 640 = 0.5, so it reaches from 0 to 320 and shows the picture from 0.25 to
    // 0.75, which keeps its pixels the same size.
    const float sx = (640 - 2 * std::fabs(x)) / 640, sy = (480 - 2 * std::fabs(y)) / 480;
    if (auto_size)
        paxWinSize(win, sx, sy);
    if (auto_st)
        paxWinST(win, 0.5f - sx / 2, 0.5f - sy / 2, 0.5f + sx / 2, 0.5f + sy / 2);
}

void paxWinRotate(_paxCrtWIN *win, float x, float y, float z) {
    win->param.rotate = {x, y, z, 0};
}

// These are fractions of the screen, from 0 to 1. They become pixels only in _paxCrtSetWinMode.
void paxWinScissor(_paxCrtWIN *win, float x0, float y0, float x1, float y1) {
    win->d_scissor[0] = x0;
    win->d_scissor[1] = y0;
    win->d_scissor[2] = x1;
    win->d_scissor[3] = y1;
}

void _paxWinClip(_paxCrtWIN *win, float a, float b, float c, float d) {
    win->clip[0] = a;
    win->clip[1] = b;
    win->clip[2] = c;
    win->clip[3] = d;
}

void _paxWinReset(_paxCrtWIN *win) {
    // The flags must be cleared before the setters run, because some of those add to them:
    // paxWinTexSampling leaves kWinFilter on.
    win->flg = 0;
    paxWinZTestMode(win, 2);
    paxWinTexSampling(win, 1);
    paxWinFBMSK(win, 0);
    paxWinCamera(win, 0);
    paxWinPrio(win, 0);
    paxWinOtBit(win, 10);
    paxWinBackColor(win, 0, 0, 0);
    paxWinST(win, 0, 0, 1, 1);
    paxWinSize(win, 1, 1);
    paxWinScissor(win, 0, 0, 1, 1);
    _paxWinClip(win, 2048, 2048, 64, 16384);
    paxWinClearDLight(win);
    for (int i = 0; i < 3; i++) {
        paxWinClearPLight(win, i);
        paxWinUseAwePLight(win, i, nullptr);
    }
    paxWinFogDist(win, 2500, 5500);
    paxWinFogColor(win, 0x20, 0x20, 0xA0);
    for (_paxCVECTOR &color : win->rgba)
        color = {0x80, 0x80, 0x80, 0x80};

    paxCrdParamInit(&win->param);
    // The coordinate points at the parameters in the same window, so whoever copies a window has
    // to set that pointer again.
    paxCrdInit(nullptr, &win->coord, &win->param);
    paxCrdSetYXZ(&win->coord);
    _paxPriCRD &crd = win->subPrim.effCrd;
    _paxPriInitCRD(&crd, 1, 0x80000000);
    // The composite moves with the window's own coordinate, but is seen through the system camera,
    // whatever camera the window's contents use.
    crd.pCrd = &win->coord;
    crd.cam = kSystemCamera;
    _paxPriGT4 &quad = win->subPrim.effGt4;
    _paxPriInitGT4(&quad, 1, kPriDrawn);
    // The picture lies in the plane z = 0. Its x and y are filled in for each drawing by
    // _draw_win_get_gt4.
    quad.v0.z = quad.v1.z = quad.v2.z = quad.v3.z = 0;

    win->pAddEffect = nullptr;
    win->pFadeWork = nullptr;
    win->fadeType = -1;
}

void _paxCrtRestoreWinParam(int all) {
    for (int i = 0; i < kWindows; i++) {
        const _paxCrtWIN &from = paxWinCtrl[i];
        _paxCrtWIN &to = paxCrtWin[i];
        if (all || from.flg & kWinOn) {
            // The assignment below overwrites the whole record, so what the drawing copy keeps for
            // itself is saved first. The primitives are put back in both cases, sub only when not
            // everything is to be restored.
            const auto sub = to.sub;
            const auto prims = to.subPrim;
            to = from;
            // The copied pointer still leads to the parameters in paxWinCtrl.
            to.coord.param = &to.param;
            to.subPrim = prims;
            if (!all)
                to.sub = sub;
        } else {
            to.flg = from.flg;
            to.pAddEffect = from.pAddEffect; // effects run on, and end, while their window is off
        }
        if (all) {
            _paxPriInitGT4(&to.subPrim.effGt4, 1, kPriDrawn);
            paxPriCopy(&to.subPrim.effCrd, &from.subPrim.effCrd, 1);
            paxPriCopy(&to.subPrim.effGt4, &from.subPrim.effGt4, 1);
        }
    }
}

void _paxCrtDefaultSetting() {
    // The fog colour comes from the current window, so that one must be chosen before this call.
    const _paxCVECTOR &fog = paxVif1Info.pWin->fog_col;
    uint64_t *at = paxVif1OpenUserGifAD();
    // Alpha is stored as it is drawn, without its top bit being forced, and textures repeat in
    // both directions.
    put(at, gs::FBA_1, 0);
    put(at, gs::ALPHA_1, kUsualBlend);
    put(at, gs::CLAMP_1, 0);
    put(at, gs::FOGCOL, fog.r | fog.g << 8 | fog.b << 16);
    paxVif1CloseUserGifAD(at);
}

// Sorts the enabled windows by priority, and puts the others behind them. KEPT: the sort isn't stable, so
// windows of equal priority don't always keep their order.
void _paxCrtSortWin() {
    int16_t *sort = paxCrtSys.sort;
    // The sort looks at the drawing copies, so the settings must have been carried over before it.
    const auto on = [&](int k) { return paxCrtWin[sort[k]].flg & kWinOn; };
    const auto pri = [&](int k) { return paxCrtWin[sort[k]].pri; };
    for (int i = 0; i <= kSystemWindow; i++)
        sort[i] = int16_t(i);
    // Places are filled from the back. While a disabled window is left further down, it is swapped
    // in; after that, the highest priority left is. Take windows 0 to 3 with priority 5, disabled,
    // 1 and 3: the order goes from 0 1 2 3 to 0 3 2 1, then to 2 3 0 1, which is priority 1, 3, 5
    // and the disabled one.
    for (int k = kSystemWindow; k >= 0; k--) {
        if (!on(k))
            continue;
        int last = k;
        for (int j = k - 1; j >= 0; j--) {
            if (!on(j)) {
                last = j;
                break;
            }
            if (pri(j) > pri(last))
                last = j;
        }
        std::swap(sort[k], sort[last]);
    }
}

// Make a colour buffer the drawing target, with the window's settings; clear what its flags say.
void _paxCrtSetWinMode(_paxCrtWIN *win, int buffer) {
    _paxCrtSYS &sys = paxCrtSys;
    sys.iLastDraw = buffer;
    // The texture is thus the buffer that isn't drawn to. With 0 for drawing and 1 for the
    // texture, a call for buffer 1 exchanges them, and a call for 0 changes nothing.
    if (buffer != sys.iFbpDraw)
        std::swap(sys.iFbpDraw, sys.iFbpTex);

    const uint32_t flg = win->flg;
    // The extra hofs counts in 1/16 pixel as well. It shifts what is drawn into the window, but
    // _draw_win_get_gt4 sets the origin without it for the composite.
    const uint64_t w = sys.w, h = sys.h, x = offset_x(), y = offset_y() + sys.hofs;
    uint64_t *at = paxVif1OpenUserGifAD();
    put(at, gs::FRAME_1, sys.fbp[buffer] | sys.fbw << 16 | sys.psm << 24 | uint64_t{win->fbmsk} << 32);
    put(at, gs::ZBUF_1, sys.zbp | sys.zpsm << 24);
    put(at, gs::TEXA, kTexAlpha);
    put(at, gs::XYOFFSET_1, x | y << 32);
    // The drawing attributes are to come from PRIM, and colours that blending takes out of range
    // are to stop at the limit instead of wrapping round.
    put(at, gs::PRMODECONT, 1);
    put(at, gs::COLCLAMP, 1);
    put(at, gs::TEX1_1, flg & kWinFilter ? win->tex1_mmag << 5 | win->tex1_mmin << 6 : 0);
    // A buffer with 16-bit colours is dithered against visible steps. The other branch has to
    // switch this off, since the GS keeps its registers from one window to the next.
    if (sys.psm == gs::PSMCT16 || sys.psm == gs::PSMCT16S) {
        put(at, gs::DTHE, 1);
        put(at, gs::DIMX, 0xFFFFFFFFFFFFFFFC);
    } else {
        put(at, gs::DTHE, 0);
    }

    const bool direct = flg & kWinDirect, clear_z = flg & kWinClearZ;
    // A window that is direct or asks for kWinClearZ has only its depth cleared. With kWinNoClear
    // nothing is cleared, unless kWinClearZ is set and kWinDirect isn't.
    if (!(flg & kWinNoClear) || (clear_z && !direct)) {
        const bool only_z = direct || clear_z;
        // The first value lets the alpha test fail for every pixel and has failed pixels write
        // depth alone. The second writes colour and depth without any condition.
        put(at, gs::TEST_1, only_z ? 0x32001 : 0x30000);
        // The clear covers the whole buffer. The window's own scissor follows only afterwards.
        put(at, gs::SCISSOR_1, (w - 1) << 16 | (h - 1) << 48);
        put(at, gs::PRIM, 6); // a sprite
        put(at, gs::RGBAQ, win->cls.r | win->cls.g << 8 | win->cls.b << 16 | uint64_t{0x3F800000} << 32);
        // Both corners have z = 0, which is the farthest depth when greater values are nearer, as
        // with the reset's test mode 2.
        put(at, gs::XYZF2, x | y << 16);
        put(at, gs::XYZF2, (x + 16 * w) | (y + 16 * h) << 16);
    }

    // Transparent pixels leave the depth as it is.
    win->test = flg & kWinNoZTest ? 0x3000F : win->ztest_mode << 17 | 0x1000F;
    put(at, gs::TEST_1, win->test);
    // The GS includes the last pixel of a scissor, so 1 is taken off the end: fractions 0 and 1 of
    // a width of 640 give 0 to 639.
    const auto edge = [](float part, int size) { return uint64_t(std::fabs(part * size)); };
    put(at, gs::SCISSOR_1,
        edge(win->d_scissor[0], sys.w) | (edge(win->d_scissor[2], sys.w) - 1) << 16 |
            edge(win->d_scissor[1], sys.h) << 32 | (edge(win->d_scissor[3], sys.h) - 1) << 48);
    paxVif1CloseUserGifAD(at);
}

void _paxCrtSetTarget(int buffer, uint32_t flg) {
    static _paxCrtWIN win;
    static bool ready;
    if (!ready) {
        ready = true;
        _paxWinReset(&win);
    }
    // The flags are replaced as a whole, including the filter bit that the reset left on. The
    // remaining settings stay as reset: a black clear and a scissor of the full screen.
    win.flg = flg;
    _paxCrtSetWinMode(&win, buffer);
}

// Fills in the quad that shows a window's picture, which lies in the work buffer.
void _draw_win_get_gt4(_paxCrtWIN *win, _paxPriGT4 *quad, int in_3d, int texture_setup) {
    const _paxCrtSYS &sys = paxCrtSys;
    if (texture_setup) {
        uint64_t *at = paxVif1OpenUserGifAD();
        // The picture has only just been drawn, and the GS could otherwise still read older texels
        // from its texture buffer.
        put(at, gs::TEXFLUSH, 0);
        put(at, gs::TEXA, kTexAlpha);
        put(at, gs::ALPHA_1, kUsualBlend);
        put(at, gs::XYOFFSET_1, offset_x() | offset_y() << 32);
        paxVif1CloseUserGifAD(at);
    }
    quad->flg = kPriDrawn | kPriBothFaces | kPriUnsorted;
    if (win->flg & kWinBlend) {
        quad->flg |= kPriBlend;
        quad->abr = win->abr;
    }

    // The settings have the quad a pixel or two too large, and its picture a pixel too small. Here an unmoved
    // picture shows its pixels unchanged, so that it doesn't jump when an effect takes it over.
    const int w = sys.w / 2, h = sys.h / 2;
    // This undoes the excess from paxWinSize: -321 * 320 / 321 is -320, and -226 * 224 / 226 is
    // -224.
    float x0 = win->draw_xy[0] * w / (w + 1), y0 = win->draw_xy[1] * h / (h + 2);
    float x1 = win->draw_xy[2], y1 = win->draw_xy[3];
    if (in_3d) {
        quad->flg |= kPri3D;
        // The 3D space counts 640 by 480 units whatever the buffer's size. For a width of 512, an
        // edge at -256 moves to -320.
        const float sx = 640.0f / sys.w, sy = 480.0f / sys.h;
        x0 *= sx, x1 *= sx, y0 *= sy, y1 *= sy;
    }
    quad->v0.x = quad->v2.x = x0;
    quad->v1.x = quad->v3.x = x1;
    quad->v0.y = quad->v1.y = y0;
    quad->v2.y = quad->v3.y = y1;

    // FRAME counts its address in units 32 times as large as those of TEX0, so a frame address of
    // 70 becomes 2240.
    quad->tex = uint64_t(32 * sys.fbp[sys.iFbpTex]) | uint64_t(sys.fbw) << 14 | uint64_t(sys.psm) << 20 |
                uint64_t(sys.nw) << 26 | uint64_t(sys.nh) << 30 |
                uint64_t{(win->flg & kWinTexAlpha) != 0} << 34;
    // The picture is read a quarter of a pixel inside its edge, so that even a turned one doesn't show what
    // lies beside it.
    const float ds = sys.sasp * sys.cofs_x / 4, dt = sys.tasp * sys.cofs_y / 4;
    // paxWinST took all of cofs_x off the end, and three quarters of it come back here: for an end
    // of 1, sasp * (1 - cofs_x) + 3 * ds is sasp * (1 - cofs_x / 4).
    float s0 = win->draw_st[0] + ds, s1 = win->draw_st[2] + 3 * ds;
    float t0 = win->draw_st[1] + dt, t1 = win->draw_st[3] + 3 * dt;
    // The exchange comes after the edges were moved inwards, so a mirrored picture keeps the same
    // margin.
    if (win->flg & kWinMirrorS)
        std::swap(s0, s1);
    if (win->flg & kWinMirrorT)
        std::swap(t0, t1);
    quad->s0 = quad->s2 = s0;
    quad->s1 = quad->s3 = s1;
    quad->t0 = quad->t1 = t0;
    quad->t2 = quad->t3 = t1;
    quad->c0 = win->rgba[0];
    quad->c1 = win->rgba[1];
    quad->c2 = win->rgba[2];
    quad->c3 = win->rgba[3];
}

// When the window's list has run, this draws its effects and, unless one of them presents the picture, its
// composite. So a colour fade on a composed window doesn't take away what lies below the window.
void _paxCrtDrawWin(_paxCrtWIN *win) {
    _paxCrtSYS &sys = paxCrtSys;
    paxCrdSetYXZ(&win->coord);
    sys.fFinalDraw = 0;
    // The effects run first, since one of them may present the picture itself.
    if (_paxCrtEffectCall(win) || !(win->flg & kWinComposite))
        return;

    // Drawing to the texture's buffer exchanges the two, so the picture just finished becomes the
    // texture. The quad must therefore be filled in after this call.
    _paxCrtSetTarget(sys.iFbpTex,
                     win->flg & (kWinNoClear | kWinOver) ? kWinNoClear | kWinNoZTest : kWinNoZTest);
    _paxPriGT4 &quad = win->subPrim.effGt4;
    _draw_win_get_gt4(win, &quad, win->flg & kWin3D, 1);
    sys.fFinalDraw = 1;
    sys.pCallbackWin = win;
    paxWinEffectReadyToDraw(nullptr);
    paxWinEffectDraw(&quad, 1, nullptr);
}
