// The display, its windows and what happens to them, drawn by the synthesizer.
#include "console/gs/registers.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_weff.h"
#include "tests/frame.h"
#include "tests/picture.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <set>
#include <vector>

namespace {

struct Windows : testing::Test {
    _paxCrtWIN *win = paxWinCtrl;

    Windows() {
        start_frames();
        win[0].flg |= kWinOn;
    }
    ~Windows() { paxRelease(); }
    void frames(int count) {
        while (count--)
            draw_frame([] {});
    }
};

uint32_t shown() {
    static gs::Picture picture;
    gs::show(machine::panel().gs_memory, machine::panel().display, picture);
    return picture.width ? picture.pixel[0] & 0xFFFFFF : ~0u;
}

TEST_F(Windows, MemoryLayout) {
    struct {
        int psm, zpsm, w, h, mode;
        int fbp1, zbp;
        uint32_t user_top, user_256;
    } const cases[] = {
        {gs::PSMCT24, gs::PSMZ16S, 512, 448, kFrameMode, 112, 336, 0x310000, 688128},
        {gs::PSMCT24, gs::PSMZ16S, 512, 448, kFieldMode, 56, 168, 0x190000, 344064},
        {gs::PSMCT32, gs::PSMZ24, 640, 448, kProgressive, 140, 420, 0x460000, 0},
        {gs::PSMCT16S, gs::PSMZ16S, 640, 448, kFrameMode, 70, 210, 0x230000, 0},
    };
    for (const auto &c : cases) {
        paxCrtSys.psm = c.psm;
        paxCrtSys.zpsm = c.zpsm;
        EXPECT_EQ(paxCrtDispMode(c.w, c.h, 30, c.mode), c.user_top);
        EXPECT_EQ(paxCrtGetFrameInfo()->fbp[1], c.fbp1);
        EXPECT_EQ(paxCrtGetFrameInfo()->zbp, c.zbp);
        EXPECT_EQ(paxCrtGetFrameInfo()->user_256, c.user_256);
    }
}

TEST_F(Windows, FramesLastWholeFields) {
    for (const int rate : {60, 30, 20, 15}) {
        paxCrtDispMode(512, 448, rate, kFrameMode);
        frames(1);
        const uint32_t start = machine::tick();
        frames(4);
        EXPECT_EQ(machine::tick() - start, 4u * 60 / rate) << rate;
    }
}

// A picture is shown when the next one is sent, and the first two after a change of mode not at all.
TEST_F(Windows, PicturesInTurn) {
    for (int frame = 1; frame <= 7; frame++) {
        paxWinBackColor(&win[0], frame, 0, 0);
        frames(1);
        EXPECT_EQ(shown(), frame <= 2 ? ~0u : frame - 1) << frame;
        EXPECT_EQ(1 << paxCrtSys.iFbpDisp | 1 << paxCrtSys.iFbpDraw | 1 << paxCrtSys.iFbpTex, 7);
    }
    paxCrtDisp(kDispFreeze);
    frames(2);
    for (int frame = 8; frame <= 11; frame++) {
        paxWinBackColor(&win[0], frame, 0, 0);
        frames(1);
        EXPECT_EQ(shown(), 7u);
    }
    paxCrtDisp(kDispOn);
    frames(3);
    EXPECT_EQ(shown(), 11u);
    paxCrtDisp(kDispOff);
    frames(3);
    EXPECT_EQ(shown(), 0u);
}

TEST_F(Windows, DrawOrder) {
    const int pri[] = {0, 0, 0, 9, -1, 0, 0, 0, 0x7FFFFFFF};
    struct {
        std::vector<int> on, order;
    } const cases[] = {
        {{0, 2, 8}, {0, 2, 8, 1, 3, 4, 5, 6, 7}},
        {{3, 4, 5}, {4, 5, 3, 0, 1, 2, 6, 7, 8}},
        {{0, 1, 2, 3, 4, 5, 6, 7, 8}, {4, 0, 1, 2, 7, 5, 6, 3, 8}},
    };
    for (const auto &c : cases) {
        for (int i = 0; i <= kSystemWindow; i++) {
            paxCrtWin[i].flg = 0;
            paxCrtWin[i].pri = pri[i];
        }
        for (const int i : c.on)
            paxCrtWin[i].flg = kWinOn;
        _paxCrtSortWin();
        EXPECT_EQ(std::vector<int>(paxCrtSys.sort, paxCrtSys.sort + 9), c.order);
    }
}

TEST_F(Windows, DrawnCopiesFollowAtTheNextFrame) {
    frames(1);
    paxWinBackColor(&win[0], 1, 2, 3);
    paxWinCenter(&win[0], -160, 120, 7, 1, 1);
    EXPECT_EQ(paxCrtWin[0].cls.r, 0);
    frames(1);
    EXPECT_EQ(paxCrtWin[0].cls.r, 1);
    EXPECT_EQ(paxCrtWin[0].coord.coord[3].z, 7);
    EXPECT_FLOAT_EQ(paxCrtWin[0].draw_xy[0], -128.5f);
    EXPECT_FLOAT_EQ(paxCrtWin[0].draw_st[0], 0.25f);
    // A window that is off gives only its flags.
    win[0].flg = 0;
    paxWinBackColor(&win[0], 9, 9, 9);
    frames(1);
    EXPECT_EQ(paxCrtWin[0].flg, 0u);
    EXPECT_EQ(paxCrtWin[0].cls.r, 1);
}

// A picture that gives away every pixel that is moved, left out or shown twice.
void confetti() {
    static _paxPriG4 *quads;
    constexpr int kCount = 3000;
    quads = _paxPriCreateG4(kCount, kPriDrawn | kPriBothFaces);
    std::srand(1);
    for (int i = 0; i < kCount; i++) {
        _paxPriG4 &q = quads[i];
        const float x = std::rand() % 520 - 260, y = std::rand() % 456 - 228;
        const float w = 1 + std::rand() % 20, h = 1 + std::rand() % 20;
        q.v0 = {x, y, 100, 1};
        q.v1 = {x + w, y, 100, 1};
        q.v2 = {x, y + h, 100, 1};
        q.v3 = {x + w, y + h, 100, 1};
        q.c0 = q.c1 = q.c2 = q.c3 = {uint8_t(std::rand()), uint8_t(std::rand()), uint8_t(std::rand()), 0x80};
    }
    paxPriAdd(quads, kCount);
    paxPriRelease(quads);
}

int pixels_that_differ(const std::vector<uint32_t> &from) {
    const gs::Picture &now = show_frame(confetti);
    int count = 0;
    for (size_t i = 0; i < from.size(); i++)
        count += (now.pixel[i] ^ from[i]) & 0xFFFFFF ? 1 : 0;
    return count;
}

TEST_F(Windows, UnmovedPicturesKeepTheirPixels) {
    paxWinBackColor(&win[0], 90, 80, 70);
    const gs::Picture &plain = show_frame(confetti);
    const std::vector<uint32_t> picture(plain.pixel, plain.pixel + 512 * 448);

    paxWinAlpha(&win[0], 1, 0x44);
    EXPECT_EQ(pixels_that_differ(picture), 0) << "composite";
    paxWinSetFlg(&win[0], kWin3D);
    EXPECT_EQ(pixels_that_differ(picture), 0) << "composite in space";
    for (int mode = kFadeColor; mode < kFades; mode++) {
        paxWinAutoFadeOut(&win[0], mode, 100, 10, 0, 0);
        EXPECT_EQ(pixels_that_differ(picture), 0) << "fade " << mode << " before its ramp";
        paxWinAutoFadeOutEnd(&win[0]);
        frames(2);
        win[0].flg &= ~kWinHidden;
    }
    auto *heat =
        reinterpret_cast<_paxWEffHEATWAVE *>(paxWinAutoEffectStart(&win[0], kWEffHeatwave, nullptr, 0));
    heat->pow = 0;
    EXPECT_EQ(pixels_that_differ(picture), 0) << "heat wave without heat";
}

// A plain picture stays plain however it is bent: between its pieces nothing shows through, and no pixel is
// blended twice.
TEST_F(Windows, NoSeams) {
    paxWinBackColor(&win[0], 200, 150, 100);
    for (const int mode : {kFadeKuru1, kFadeRaster, kFadeKuru2, kFadeRasterOver, kFadePage}) {
        paxWinAutoFadeOut(&win[0], mode, 0, 24, 0, 0);
        for (int step = 0; step < 5; step++) {
            const gs::Picture &picture = show_frame([] {});
            for (int y = 0; y < 448; y++) {
                const uint32_t *row = picture.pixel + y * 512, edge = row[0] & 0xFFFFFF;
                int x = 0;
                while (x < 512 && (row[x] & 0xFFFFFF) == edge)
                    x++;
                while (mode == kFadePage && x < 512 && !(row[x] & 0xFFFFFF)) // where it has been turned away
                    x++;
                ASSERT_EQ(x, 512) << "fade " << mode << ", line " << y << ", step " << step;
            }
        }
        paxWinAutoFadeOutEnd(&win[0]);
        frames(2);
        win[0].flg &= ~kWinHidden;
    }
}

// Three windows over one another: plain; mirrored, half transparent and turned; and small, without its black.
TEST_F(Windows, Composition) {
    frames(1); // the mode is set, and with it every window's size
    paxWinBackColor(&win[0], 40, 60, 90);
    paxWinSetFlg(&win[1], kWinOn | kWin3D | kWinOver);
    paxWinBackColor(&win[1], 150, 90, 30);
    paxWinAlpha(&win[1], 1, 0x44);
    paxWinA(&win[1], 0x80, 0x80, 0x20, 0x20);
    paxWinReverseTex(&win[1], 1, 0);
    paxWinSize(&win[1], 0.5f, 0.5f);
    paxWinCenter(&win[1], -100, -60, 0, 0, 0);
    paxWinRotate(&win[1], 0, 0.5f, 0.3f);
    paxWinSetFlg(&win[2], kWinOn | kWinTexAlpha | kWinOver);
    paxWinCenter(&win[2], 160, 120, 0, 1, 0);
    const gs::Picture &picture = show_frame([] {
        static _paxPriG4 *quad;
        if (!quad) {
            quad = _paxPriCreateG4(1, kPriDrawn | kPriBothFaces);
            quad->v0 = {-200, -150, 100, 1};
            quad->v1 = {100, -150, 100, 1};
            quad->v2 = {-200, 150, 100, 1};
            quad->v3 = {0, 150, 100, 1};
            quad->c0 = {255, 255, 255, 0x80};
            quad->c3 = {200, 0, 0, 0x80};
        }
        paxPriPlane(7);
        paxPriAdd(quad, 1);
    });
    expect_picture("windows", picture.width, picture.height, picture.pixel);
}

// What the chain calls, as text: a letter for each effect, its step, and ! for a call without a picture.
std::string calls;
template <char NAME> void record(_paxPriGT4 *quad, void *, int step, void *) {
    calls += NAME;
    calls += char('0' + step);
    calls += quad ? " " : "! ";
}
__attribute__((no_sanitize_address)) uint32_t free_bytes() {
    uint32_t bytes = 0;
    for (const _pxMemHEADER *block = MI.pMemTop; block; block = block->pNext)
        bytes += block->size & 1 ? block->size : 0;
    return bytes;
}

TEST_F(Windows, EffectChain) {
    frames(3);
    const uint32_t before = free_bytes();
    calls.clear();
    paxWinEffectCallback(&win[0], record<'a'>, 100, 0, 1);
    void *b = paxWinEffectCallback(&win[0], record<'b'>, 0, 0, 1);
    void *c = paxWinEffectCallback(&win[0], record<'c'>, 0, 0, 0);
    frames(1);
    EXPECT_EQ(calls, "a0 b0 c0 c1 a1 b1 ");

    // One more frame call, then the end, once; the rest goes on.
    calls.clear();
    paxWinEffectDelCallback(c);
    paxWinEffectDelCallback(c);
    frames(2);
    EXPECT_EQ(calls, "c1 c2 a1 b1 a1 b1 ");

    // The same while the window is off.
    calls.clear();
    win[0].flg &= ~kWinOn;
    paxWinEffectDelCallback(b);
    frames(2);
    paxWinEffectDelCallback(b);
    paxWinEffectDelCallback(paxWinEffectGetWork(win[0].pAddEffect));
    frames(3);
    EXPECT_EQ(calls, "a1! b1! b2! a1! a1! a2! ");
    EXPECT_EQ(free_bytes(), before);
}

TEST_F(Windows, EffectsWithoutMemory) {
    while (_pxMalloc(4096)) {
    }
    EXPECT_EQ(paxWinEffectCallback(&win[0], record<'a'>, 5000, 0, 1), nullptr);
    EXPECT_EQ(win[0].pAddEffect, nullptr);
    // These can't make their pieces, and end.
    EXPECT_NE(paxWinAutoFadeOut(&win[0], kFadeBomb, 0, 10, 0, 0), nullptr);
    EXPECT_EQ(paxWinAutoEffectStart(&win[0], kWEffHeatwave, nullptr, 0), nullptr);
    frames(3);
    EXPECT_EQ(win[0].pAddEffect, nullptr);
}

TEST_F(Windows, FadesByFrame) {
    struct {
        int swait, time, wait, stop;
        std::vector<float> rates; // until it ends, or holds
    } const cases[] = {
        {0, 0, 0, 0, {1}},
        {0, 4, 0, 0, {0, 0.25f, 0.5f, 0.75f, 1}},
        {2, 2, 3, 0, {0, 0, 0, 0.5f, 1, 1, 1, 1}},
        {0, 2, 1, 1, {0, 0.5f, 1, 1}},
    };
    for (const auto &c : cases) {
        const _paxFadeCTRL *fade = paxWinAutoFadeOut(&win[0], kFadeColor, c.swait, c.time, c.wait, c.stop);
        for (const float rate : c.rates) {
            EXPECT_EQ(paxWinGetAutoFadeOutStatus(nullptr), 1u);
            frames(1);
            EXPECT_EQ(fade->rate, rate);
        }
        EXPECT_EQ(paxWinGetAutoFadeOutStatus(nullptr), 0u);
        EXPECT_EQ(win[0].flg & kWinHidden, c.stop ? 0u : uint32_t{kWinHidden});
        EXPECT_EQ(win[0].pAddEffect != nullptr, c.stop);
    }
}

TEST_F(Windows, FadesHideAndShowTheScreen) {
    paxWinBackColor(&win[0], 200, 100, 50);
    frames(3);
    // White at once, and dark from then on.
    auto *fade = reinterpret_cast<_paxFadeCOLOR *>(paxWinAutoFadeOut(nullptr, kFadeColor, 0, 0, 0, 0));
    fade->r = fade->g = fade->b = 255;
    frames(1);
    for (const uint32_t color : {0xFFFFFFu, 0u, 0u}) {
        frames(1);
        EXPECT_EQ(shown(), color);
    }
    for (int i = 0; i <= kSystemWindow; i++)
        EXPECT_TRUE(win[i].flg & kWinHidden);
    // A fade-in starts covered.
    paxWinAutoFadeIn(nullptr, kFadeColor, 0, 2);
    frames(1);
    for (const uint32_t color : {0u, 0x193264u, 0x3264C8u}) {
        frames(1);
        EXPECT_EQ(shown(), color);
    }

    // The first of two fade-outs doesn't hide the window, and a fade-in isn't ended with them.
    _paxFadeCTRL *first = paxWinAutoFadeOut(&win[0], kFadeColor, 0, 50, 0, 0);
    paxWinAutoFadeOut(&win[0], kFadePage, 0, 50, 0, 0);
    _paxFadeCTRL *in = paxWinAutoFadeIn(&win[0], kFadeColor, 0, 50);
    paxWinAutoFadeOutEnd(in);
    paxWinAutoFadeOutEnd(first);
    frames(1);
    EXPECT_EQ(paxWinGetAutoFadeOutStatus(&win[0]), 1u);
    EXPECT_FALSE(win[0].flg & kWinHidden);
    paxWinAutoFadeOutAllEnd();
    frames(1);
    EXPECT_EQ(paxWinGetAutoFadeOutStatus(&win[0]), 0u);
    EXPECT_EQ(paxWinGetAutoFadeInStatus(&win[0]), 1u);
}

TEST_F(Windows, ScreenEffectsEnd) {
    _paxWEffCTRL *blur = paxWinAutoEffectStart(&win[0], kWEffBlur, nullptr, 0);
    _paxWEffCTRL *heat = paxWinAutoEffectStart(nullptr, kWEffHeatwave, nullptr, 0);
    paxWinAutoFadeOut(&win[0], kFadeColor, 100, 10, 0, 0);
    paxWinAutoEffectEnd(blur, 3);
    frames(2);
    EXPECT_TRUE(paxWinEffectFind(blur));
    frames(1);
    EXPECT_FALSE(paxWinEffectFind(blur));
    EXPECT_TRUE(paxWinEffectFind(heat));
    frames(3);
    // The memory of one that has ended may be anybody's.
    _paxWEffCTRL other = {nullptr, nullptr, 7, 0};
    paxWinAutoEffectEnd(&other, 0);
    EXPECT_EQ(other.cntPrgDel, 7);
    paxWinAutoEffectEnd(nullptr, 0);
    frames(1);
    EXPECT_FALSE(paxWinEffectFind(heat));
    EXPECT_EQ(paxWinGetAutoFadeOutStatus(nullptr), 1u);
}

// A copy is larger than the picture. Unless it is filtered, its edges lie on whole pixels, which show as
// dots.
TEST_F(Windows, BlursMixWhatLiesBetweenPixels) {
    auto *blur = reinterpret_cast<_paxWEffBLUR *>(paxWinAutoEffectStart(&win[0], kWEffBlur, nullptr, 0));
    blur->nBlur = 1;
    const gs::Picture &picture = show_frame([] {
        static _paxPriG4 *bars = _paxPriCreateG4(16, kPriDrawn | kPriBothFaces);
        for (int i = 0; i < 16; i++) {
            const float x = float(32 * i - 256);
            bars[i].v0 = {x, -200, 100, 1};
            bars[i].v1 = {x + 16, -200, 100, 1};
            bars[i].v2 = {x, 200, 100, 1};
            bars[i].v3 = {x + 16, 200, 100, 1};
            bars[i].c0 = bars[i].c1 = bars[i].c2 = bars[i].c3 = {255, 255, 255, 0x80};
        }
        paxPriAdd(bars, 16);
    });
    std::set<uint32_t> shades;
    for (int x = 0; x < 512; x++)
        shades.insert(picture.pixel[224 * 512 + x] & 0xFF);
    EXPECT_GT(shades.size(), 10u); // Of whole pixels there are four: both, one, the other or none.
}

// Patterns take the numbers of copies and strips from their files.
TEST_F(Windows, EffectsOfNoPieces) {
    paxWinBackColor(&win[0], 200, 100, 50);
    auto *blur = reinterpret_cast<_paxWEffBLUR *>(paxWinAutoEffectStart(&win[0], kWEffBlur, nullptr, 0));
    blur->nBlur = 0;
    auto *small = reinterpret_cast<_paxFadeSMALL *>(paxWinAutoFadeOut(&win[0], kFadeSmall, 0, 100, 0, 0));
    small->nPrim = small->flg = 0;
    EXPECT_EQ(show_frame([] {}).pixel[224 * 512 + 256] & 0xFFFFFF, 0x3264C8u);
}

// A window without its black lies over another one, which its colour fade leaves to be seen.
TEST_F(Windows, ColourFadeKeepsTheComposite) {
    paxWinBackColor(&win[0], 200, 100, 50);
    paxWinSetFlg(&win[1], kWinOn | kWinTexAlpha | kWinOver);
    paxWinAutoFadeIn(&win[1], kFadeColor, 0, 20);
    EXPECT_EQ(show_frame([] {}).pixel[0] & 0xFFFFFF, 0x3264C8u);
}

TEST_F(Windows, Lights) {
    _paxLgtDLGT *more = paxLgtCreateDLGT(16);
    EXPECT_EQ(paxLgtGetAbsDLGT(more, 0), 16);
    EXPECT_EQ(paxLgtCreateAMBI(1)->num, 0u); // the pool has no more than the windows'

    MATRIX m;
    paxLgtSetColAMBI(pWinAMBI, 3, 0.1f, 0.2f, 0.3f);
    paxWinClearDLight(&win[0]);
    paxWinDLightAmbient(&win[0], paxLgtGetAbsAMBI(pWinAMBI, 3));
    EXPECT_EQ(paxLgtGetNLM(&m, win[0].use_dlight), 1);
    EXPECT_EQ(m[0].x, 0);
    paxLgtSetDirDLGT(pWinDLGT, 5, 0, -3, 4);
    paxLgtSetColDLGT(pWinDLGT, 5, 1, 0.5f, 0.25f);
    paxLgtSetDir2DLGT(pWinDLGT, 6, 0, 0);
    EXPECT_EQ(paxWinAddDLight(&win[0], 5), 1);
    EXPECT_EQ(paxWinAddDLight(&win[0], 6), 2);

    // The point light follows a node, and window 2 borrows it by way of window 1, which borrows in turn.
    COORDPARAM param;
    COORDINATE node;
    paxCrdParamInit(&param);
    param.trans = {10, 20, 30, 1};
    paxCrdInit(nullptr, &node, &param);
    paxWinPLightPos(&win[0], 1, &node, 1, 2, 3);
    paxWinPLightDist(&win[0], 1, 400, 2);
    paxWinPLightCol(&win[0], 1, 1, 0.5f, 0);
    paxWinPLightColOfs(&win[0], 1, 1, -0.75f, 0);
    paxWinUseAwePLight(&win[1], 1, &win[0]);
    paxWinUseAwePLight(&win[2], 1, &win[1]);
    win[2].flg |= kWinOn;
    frames(2);

    // A normal times the matrix is the light on it: full where it looks at the light.
    VECTOR lit;
    sceVu0ApplyMatrix(lit, *paxWinGetDLightNLM(&paxCrtWin[0]), {0, 0.6f, -0.8f, 0});
    EXPECT_FLOAT_EQ(lit.x, 1);
    EXPECT_FLOAT_EQ(lit.y, 0.8f);
    EXPECT_FLOAT_EQ(lit.z, 0);
    const MATRIX &color = *paxWinGetDLightLCM(&paxCrtWin[0]);
    EXPECT_EQ(color[0].y, 0.5f);
    EXPECT_EQ(color[3].z, 0.3f);
    const VECTOR &pos = paxWinGetCalcedPlgtPos(&paxCrtWin[2])[1],
                 &col = paxWinGetCalcedPlgtCol(&paxCrtWin[2])[1];
    EXPECT_EQ(pos.x, 11);
    EXPECT_EQ(pos.y, 22);
    EXPECT_EQ(pos.z, 33);
    EXPECT_EQ(pos.w, 400);
    EXPECT_EQ(col.x, 2);
    EXPECT_EQ(col.y, 0);
}

} // namespace
