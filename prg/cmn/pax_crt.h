// The display and its windows: GS memory with three colour buffers whose roles rotate at every swap, and ten
// render layers that are drawn and composed into each frame.
//
// Game code edits the control copy of a window (paxWinGetPointer) at any time. Each frame begin copies it to
// the drawn copy (paxCrtWin), which everything that draws reads.
#pragma once
#include "prg/cmn/pax_crd.h"
#include "prg/cmn/pax_pri.h"
#include <cstdint>

struct _paxCrtWIN;
struct _paxWinEFFECT;

constexpr int kWindows = 10;
constexpr int kSystemWindow = 8; // 2D, drawn last
constexpr int kMainWindow = 9;   // carries the frame's main list, never drawn as a layer

struct _paxCrtSYS {
    int init;
    int psm, zpsm;
    int fbp[3], zbp; // in pages of 8 KiB
    int iFbpDisp;    // chosen for display by the last swap
    int iFbpDraw;    // windows draw into it
    int iFbpTex;     // the work buffer: rendered into, then read back as a texture
    int iOldDisp;    // handed to the display circuits at the next swap
    int iLastDraw;   // last made the drawing target
    int w, h;
    int fbw; // in units of 64 pixels
    int tv_dx, tv_dy;
    int nw, nh;           // a buffer's size as a texture: 2^nw x 2^nh
    float sasp, tasp;     // the part of that texture which the picture fills
    float cofs_x, cofs_y; // one pixel
    int dbf;              // 0, 1: flips at every swap
    int tbf;              // 0, 1, 2: advances at every swap
    int stat;             // kDisp...
    int i_mode;           // kProgressive, kFieldMode, kFrameMode
    int chg_disp_mode;    // a mode change waits for the next frame begin
    int chg_cnt;          // swaps left with nothing shown
    int v_wait;           // lines from one swap to the blank that ends the frame
    int x_res, y_res;     // as requested
    int odev;             // field parity
    int hofs;             // half a line down, in 1/16 pixel
    float lastVCnt;       // vertical blanks per frame
    uint32_t user_top;    // first free byte above the Z buffer
    // 24-bit buffers leave every fourth byte free. These are the start and end of that range, and the number
    // of free bytes.
    uint32_t user_s256, user_e256, user_256;
    _paxCrtWIN *pSysWin;
    _paxCrtWIN *pCallbackWin; // its effect callback may draw now
    void *pCallbackPriCrd;
    int fFinalDraw; // the window's own composite is being drawn
    int16_t sort[32];
};
extern _paxCrtSYS paxCrtSys;

enum { kDispOff, kDispOn, kDispFreeze, kDispFrozen };
enum { kProgressive, kFieldMode, kFrameMode };

struct _paxCrtFINFO {
    int fbp[2], tbp, zbp;
    int w, h;
    uint32_t user_top, user_s256, user_e256, user_256;
};
extern _paxCrtFINFO paxCrtFinfo;

enum : uint32_t {
    kWinOn = 0x1,
    kWinDirect = 0x2, // straight into the draw buffer; what is below stays
    kWinNoZTest = 0x4,
    kWinNoClear = 0x8, // not cleared, unless kWinClearZ is set and kWinDirect is not
    kWinClearZ = 0x10, // clear only the Z buffer
    kWinFilter = 0x20,
    kWinTexAlpha = 0x40, // the composite takes the picture's alpha
    kWinBlend = 0x80,    // the composite is blended with `abr`
    kWin3D = 0x100,      // the composite goes through the window's coordinate and camera 8
    kWinMirrorS = 0x200,
    kWinMirrorT = 0x400,
    // With any of these the window is rendered into the work buffer, and then put onto the frame as a quad.
    kWinComposite = 0x1fc0,
    kWinHidden = 0x2000,    // not drawn; its effects still run
    kWinOver = 0x4000,      // composite without clearing the target
    kWinAccumulate = 0x8000 // into the work buffer as it is
};

struct _paxCrtWIN {
    uint32_t flg;
    int cam;
    int pri;
    int ot_bit;
    uint8_t use_dlight[8], use_dindex[8]; // ended by 0xFF
    _paxCVECTOR rgba[4];
    MATRIX *pCurrentNLM, *pCurrentLCM;
    VECTOR *pCurrentPlgtPos, *pCurrentPlgtCol;
    VECTOR plgtPos[3]; // w: distance
    VECTOR plgtCol[3]; // w: the integer NS
    COORDINATE *pPlgtSuper[4];
    _paxCrtWIN *pPlgtAwe[4]; // borrows the point light of the same slot
    float fog_near, fog_far;
    _paxCVECTOR fog_col, cls;
    int dlight_num, ambient_idx;
    uint32_t fbmsk, ztest_mode;
    float fadeRate;
    int fadeType;
    void *pFadeWork;
    _paxWinEFFECT *pAddEffect;
    int tex1_mmag, tex1_mmin;
    uint64_t abr, test;
    float draw_xy[4]; // pixels from the screen's centre
    float draw_st[4];
    float d_scissor[4]; // parts of the screen
    float clip[4];
    COORDPARAM param;
    COORDINATE coord;
    struct {                    // From here on, everything belongs to the drawn copy alone.
        COORDINATE *pLastCoord; // last set by an effect's drawing
    } sub;
    struct {
        _paxPriCRD effCrd;
        _paxPriGT4 effGt4; // the composite quad
    } subPrim;
};
extern _paxCrtWIN paxWinCtrl[kWindows], paxCrtWin[kWindows];

// The display.
void paxCrtInit(int psm, int zpsm, int w, int h, int i_mode);
void paxCrtRelease();
uint32_t paxCrtDispMode(int w, int h, int rate, int i_mode); // from the next frame begin; returns user_top
void paxCrtDisp(int stat);
_paxCrtFINFO *paxCrtGetFrameInfo();

void _paxCrtCDMS();
void _paxCrtGetFrameAddr();
void _paxCrtSwapDispEnv();
void _crisis_guard();
void _paxCrtCls(int buffer, int r, int g, int b);

// Windows. The setters act on the record given, normally a control copy.
_paxCrtWIN *paxWinGetPointer(int window);
_paxCrtWIN *paxWinGetCurPointer(); // the drawn window of the current display list
COORDINATE *paxWinGetCRD(_paxCrtWIN *win);
_paxCVECTOR *paxWinGetRGBA(_paxCrtWIN *win);
uint32_t paxWinGetFlg(const _paxCrtWIN *win);
void paxWinSetFlg(_paxCrtWIN *win, uint32_t flg);
int paxWinCamera(_paxCrtWIN *win, int cam); // returns the camera before
int paxWinGetCamera(const _paxCrtWIN *win);
MATRIX *paxWinGetWvMatrix(const _paxCrtWIN *win);
MATRIX *paxWinGetVwMatrix(const _paxCrtWIN *win);
MATRIX *paxWinGetWsMatrix(const _paxCrtWIN *win);
MATRIX *paxWinGetWcMatrix(const _paxCrtWIN *win);
MATRIX *paxWinGetCsMatrix(const _paxCrtWIN *win);
void paxWinFogDist(_paxCrtWIN *win, float near, float far);
void paxWinGetFogDist(const _paxCrtWIN *win, float *near, float *far); // Either pointer may be null.
void paxWinFogColor(_paxCrtWIN *win, int r, int g, int b);
void paxWinGetFogColor(const _paxCrtWIN *win, uint8_t *rgb);
void paxWinBackColor(_paxCrtWIN *win, int r, int g, int b);
void paxWinGetBackColor(const _paxCrtWIN *win, uint8_t *rgb);
void paxWinA(_paxCrtWIN *win, int a0, int a1, int a2, int a3); // alpha of the composite's corners
void paxWinZTestMode(_paxCrtWIN *win, int mode);
void paxWinTexSampling(_paxCrtWIN *win, int mode);
void paxWinFBMSK(_paxCrtWIN *win, uint32_t mask);
void paxWinAlpha(_paxCrtWIN *win, int on, uint64_t abr);
void paxWinOtBit(_paxCrtWIN *win, int bit); // from the next frame begin
void paxWinPrio(_paxCrtWIN *win, int pri);
void paxWinReverseTex(_paxCrtWIN *win, int s, int t);
void paxWinST(_paxCrtWIN *win, float ss, float st, float es, float et);
void paxWinSize(_paxCrtWIN *win, float xs, float ys);
void paxWinCenter(_paxCrtWIN *win, float x, float y, float z, int auto_size, int auto_st);
void paxWinRotate(_paxCrtWIN *win, float x, float y, float z);
void paxWinScissor(_paxCrtWIN *win, float x0, float y0, float x1, float y1);
void _paxWinClip(_paxCrtWIN *win, float a, float b, float c, float d);

void _paxWinReset(_paxCrtWIN *win);
void _paxCrtRestoreWinParam(int all); // control to drawn copies
void _paxCrtDefaultSetting();         // Writes the default registers into the current list.
void _paxCrtSortWin();
void _paxCrtSetWinMode(_paxCrtWIN *win, int buffer);
void _paxCrtSetTarget(int buffer, uint32_t flg); // for a window with these flags and nothing else of its own
void _paxCrtDrawWin(_paxCrtWIN *win);
void _draw_win_get_gt4(_paxCrtWIN *win, _paxPriGT4 *quad, int in_3d, int texture_setup);
