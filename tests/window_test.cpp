// The display, its windows and their effects, drawn through the whole road to the synthesizer's memory.
#include "console/clock.h"
#include "console/gs/registers.h"
#include "console/panel.h"
#include "console/machine.h"
#include "console/graph.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_eff.h"
#include "prg/cmn/pax_fade.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_weff.h"
#include <gtest/gtest.h>
#include <vector>

namespace {

// Each test gets a display set up on a newly initialised heap, and released at its end. frame()
// runs one frame from begin to draw, with draw() as the hook for a derived fixture, and pixel()
// reads the result back. The tests here call the layout and sorting code directly and check the
// numbers it leaves in paxCrtSys and the frame info.
struct Window : testing::Test {
    Window() {
        pxMemInit(kHeap, kHeapSize);
        sceGsResetGraph(0, 0, 2, 1);
        paxInit();
        paxMainInit();
    }
    ~Window() {
        sceGsSyncPath(0, 0);
        paxRelease();
    }

    void frame() {
        paxMainBegin();
        paxCamCalc();
        draw();
        paxMainDraw();
    }
    virtual void draw() {}

    // A pixel of the picture that the last frame() has sent.
    uint32_t pixel(int x, int y) {
        sceGsSyncPath(0, 0);
        static uint32_t all[512 * 448];
        GsImage image;
        // The frame base counts pages and the transfer counts blocks, 32 to a page, so base 112
        // becomes block 3584. The width 8 is in units of 64 pixels.
        sceGsSetDefStoreImage(&image, paxCrtSys.fbp[paxCrtSys.iFbpDisp] * 32, 8, gs::PSMCT32, 0, 0, 512, 448);
        sceGsExecStoreImage(&image, all);
        return all[y * 512 + x] & 0xFFFFFF;
    }
};

TEST_F(Window, MemoryLayout) {
    // First row: a 512 by 448 buffer takes 8 * 14 = 112 pages, depth starts after three of these
    // at 336 and takes 56, and 392 pages of 8192 bytes end at 0x310000.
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
        // Set before the call, which is not passed the formats.
        paxCrtSys.psm = c.psm;
        paxCrtSys.zpsm = c.zpsm;
        EXPECT_EQ(paxCrtDispMode(c.w, c.h, 30, c.mode), c.user_top);
        EXPECT_EQ(paxCrtGetFrameInfo()->fbp[1], c.fbp1);
        EXPECT_EQ(paxCrtGetFrameInfo()->zbp, c.zbp);
        EXPECT_EQ(paxCrtGetFrameInfo()->user_256, c.user_256);
    }
}

TEST_F(Window, DrawOrder) {
    struct {
        std::vector<int> on; // with the priorities below
        std::vector<int> order;
    } const cases[] = {
        {{0, 2, 8}, {0, 2, 8}},
        {{0, 1, 2, 3, 4, 5, 6, 7, 8}, {4, 0, 1, 2, 7, 5, 6, 3, 8}},
        {{3, 4, 5}, {4, 5, 3}},
        {{}, {}},
    };
    // Lower priorities come first: 4 leads with -1, 3 follows the zeros with 9. Equal ones keep
    // number order, except that 7 goes before 5 and 6.
    const int pri[] = {0, 0, 0, 9, -1, 0, 0, 0, 0x7FFFFFFF};
    for (const auto &c : cases) {
        for (int i = 0; i <= kSystemWindow; i++) {
            paxCrtWin[i].flg = 0;
            paxCrtWin[i].pri = pri[i];
        }
        for (int i : c.on)
            paxCrtWin[i].flg = kWinOn;
        _paxCrtSortWin();
        EXPECT_EQ(std::vector<int>(paxCrtSys.sort, paxCrtSys.sort + c.order.size()), c.order);
    }
}

} // namespace
