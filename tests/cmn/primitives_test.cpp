// Packets through the vector unit's program, and the queue's limits.
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pri.h"
#include "prg/cmn/pax_pri_vu0.h"
#include "tests/frame.h"
#include <gtest/gtest.h>
#include <initializer_list>
#include <tuple>
#include <vector>

namespace {

struct Primitives : testing::Test {
    _paxPriVUMEM &m = paxPriVuMem();
    _paxPriVUREG &r = paxPriVuReg();

    // The camera stands at the origin and looks along z, with a screen 512 pixels away.
    void SetUp() override {
        pxMemInit(kHeap, kHeapSize);
        paxPriInit();
        paxCrtSys.w = 512;
        paxCrtSys.h = 448;
        _paxPriVu0SetConst();
        paxVu0LoadMpg(paxVu0_CALC_PRIM, paxVu0_CALC_PRIM_end, 0);
        sceVu0UnitMatrix(m.lv_mat);
        sceVu0UnitMatrix(m.lw_mat);
        r.screen = {{{512, 0, 0, 0}, {0, 512, 0, 0}, {2048, 2048, 0, 1}, {0, 0, 64, 0}}};
    }

    int run(const void *uploads) {
        paxVu0RunMpg(0, uploads);
        return r.depth;
    }

    // A rectangle from (x0, y0) to (x1, y1).
    _paxPriGT4 *quad(uint32_t flg, float x0, float y0, float x1, float y1, float z) {
        _paxPriGT4 *p = _paxPriCreateGT4(1, kPriDrawn | flg);
        p->v0 = {x0, y0, z, 1};
        p->v1 = {x1, y0, z, 1};
        p->v2 = {x0, y1, z, 1};
        p->v3 = {x1, y1, z, 1};
        return p;
    }
};

TEST_F(Primitives, UploadsAreTheFixedOnes) {
    struct {
        void *packet;
        int cmd;
        uint32_t tags[4], codes[4];
    } cases[] = {
        {_paxPriCreateLINE_G2(1, 0), 96, {0x30000004, 0x30000001, 0x60000000}, {0x6c044000, 0x6e02400e, 0}},
        {_paxPriCreateLINE_G3(1, 0), 112, {0x30000005, 0x30000001, 0x60000000}, {0x6c054000, 0x6e03400e, 0}},
        {_paxPriCreateLINE_G4(1, 0), 128, {0x30000006, 0x30000001, 0x60000000}, {0x6c064000, 0x6e04400e, 0}},
        {_paxPriCreateG3(1, 0), 112, {0x30000005, 0x30000001, 0x60000000}, {0x6c054000, 0x6e03400e, 0}},
        {_paxPriCreateG4(1, 0), 128, {0x30000006, 0x30000001, 0x60000000}, {0x6c064000, 0x6e04400e, 0}},
        {_paxPriCreateGT3(1, 0),
         160,
         {0x30000005, 0x30000002, 0x30000001, 0x60000000},
         {0x6c054000, 0x6403400a, 0x6e03400e, 0}},
        {_paxPriCreateGT4(1, 0),
         176,
         {0x30000006, 0x30000002, 0x30000001, 0x60000000},
         {0x6c064000, 0x6404400a, 0x6e04400e, 0}},
    };
    for (auto &c : cases) {
        SCOPED_TRACE(*static_cast<uint32_t *>(c.packet) >> 16 & 0xff);
        auto *tag = reinterpret_cast<uint32_t(*)[4]>(static_cast<uint8_t *>(c.packet) + c.cmd);
        EXPECT_EQ(tag[0][1], address32(c.packet));
        for (int i = 0; i == 0 || c.tags[i - 1] != 0x60000000; i++) {
            EXPECT_EQ(tag[i][0], c.tags[i]);
            EXPECT_EQ(tag[i][2], 0u);
            EXPECT_EQ(tag[i][3], c.codes[i]);
        }
    }
}

TEST_F(Primitives, ScreenPackets) {
    struct {
        const char *what;
        uint32_t flg;
        float x0, y0, x1, y1, z;
        int depth, X0 = 0, Y0 = 0, X1 = 0, Y1 = 0, Z = 0;
    } cases[] = {
        {"in front", 0, -100, -100, 100, 100, 0, 64, 1948, 1948, 2148, 2148, 65534},
        {"z 100", 0, -100, -100, 100, 100, 100, 164, 1948, 1948, 2148, 2148, 25418},
        {"z 1000", 0, -100, -100, 100, 100, 1000, 1064, 1948, 1948, 2148, 2148, 3701},
        {"farthest", 0, -100, -100, 100, 100, 16319, 16383, 1948, 1948, 2148, 2148, 1},
        {"too far", 0, -100, -100, 100, 100, 16320, -1},
        {"before the front", 0, -100, -100, 100, 100, -1, -1},
        {"beside the screen", 0, -2047, -100, 100, 100, 0, 64, 1, 1948, 2148, 2148, 65534},
        {"beyond the GS's space", 0, -2048, -100, 100, 100, 0, -1},
        {"in a corner of it", 0, -100, -100, 2047, 100, 0, -1},
        {"for 640 x 480", kPriAspect, -320, -240, 320, 240, 0, 64, 1792, 1824, 2304, 2272, 65534},
        {"moved", kPriOffset, -100, -100, 100, 100, 90, 164, 1958, 1968, 2158, 2168, 25418},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        _paxPriGT4 *p = quad(c.flg, c.x0, c.y0, c.x1, c.y1, c.z);
        p->pos = {10, 20, 10, 0};
        EXPECT_EQ(run(p->dma_cmd), c.depth);
        if (c.depth < 0)
            continue;
        const int corner[4][2] = {{c.X0, c.Y0}, {c.X1, c.Y0}, {c.X0, c.Y1}, {c.X1, c.Y1}};
        for (int i = 0; i < 4; i++) {
            EXPECT_EQ(r.res.vert[i].i[0], corner[i][0] * 16) << i;
            EXPECT_EQ(r.res.vert[i].i[1], corner[i][1] * 16) << i;
            EXPECT_EQ(r.res.vert[i].i[2] >> 4, c.Z) << i;
            EXPECT_EQ(r.res.stq[i].f[0], i & 1) << i;
            EXPECT_EQ(r.res.stq[i].f[1], i >> 1) << i;
            EXPECT_EQ(r.res.stq[i].f[3], 1) << i;
            EXPECT_EQ(r.res.rgba[i].i[3], 0x80) << i;
        }
    }
}

TEST_F(Primitives, PacketsInSpace) {
    // A quarter turn, x to y.
    static MATRIX turns[3] = {{}, {}, {{{0, 1, 0, 0}, {-1, 0, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}}};
    _paxPriIROT *const rotation = _paxPriCreateIROT(1, 0);
    rotation->num = 3;
    rotation->pMat = turns;
    _paxPriDraw(rotation, 1);
    struct {
        const char *what;
        uint32_t flg;
        float x0, y0, x1, y1, z;
        int depth, X = 0, Y = 0; // of the first corner, in 1/16 pixel
    } cases[] = {
        {"both faces", kPriBothFaces, -100, -50, 100, 50, 512, 512, 1948 * 16, 1998 * 16},
        {"half as far", kPriBothFaces, -100, -50, 100, 50, 256, 256, 1848 * 16, 1948 * 16},
        {"front", 0, 100, -50, -100, 50, 512, 512, 2148 * 16, 1998 * 16},
        {"back", 0, -100, -50, 100, 50, 512, -1},
        {"near", kPriBothFaces, -1, -1, 1, 1, 64.5, 64, 32640, 32640},
        {"too near", kPriBothFaces, -1, -1, 1, 1, 64, -1},
        {"behind", kPriBothFaces, -100, -50, 100, 50, -512, -1},
        {"far", kPriBothFaces, -32, -32, 32, 32, 16383.5, 16383, 32752, 32752},
        {"too far", kPriBothFaces, -32, -32, 32, 32, 16384, -1},
        {"beyond the GS's space", kPriBothFaces, -2048, 0, 0, 50, 512, -1},
        {"turned about its centre", kPriBothFaces | kPriRotate, 100, 0, 300, 100, 512, 512, (2048 + 250) * 16,
         (2048 - 50) * 16},
        {"turned, then moved", kPriBothFaces | kPriRotate | kPriOffset, -100, -50, 100, 50, 502, 512,
         (2048 + 50 + 10) * 16, (2048 - 100 + 20) * 16},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.what);
        _paxPriGT4 *p = quad(kPri3D | c.flg, c.x0, c.y0, c.x1, c.y1, c.z);
        p->pos = {10, 20, 10, 0};
        p->rmat_idx = 2;
        EXPECT_EQ(run(p->dma_cmd), c.depth);
        if (c.depth < 0)
            continue;
        EXPECT_EQ(r.res.vert[0].i[0], c.X);
        EXPECT_EQ(r.res.vert[0].i[1], c.Y);
        EXPECT_FLOAT_EQ(r.res.stq[3].f[0] / r.res.stq[3].f[3], 1); // s/w over 1/w
    }

    // One corner too near takes the whole packet away.
    _paxPriGT4 *p = quad(kPri3D | kPriBothFaces, -10, -10, 10, 10, 100);
    p->v3.z = 60;
    EXPECT_EQ(run(p->dma_cmd), -1);
}

TEST_F(Primitives, FacesTheViewer) {
    // The coordinate system is turned and moved; the packet only moves.
    m.lv_mat = {{{0, 1, 0, 0}, {-1, 0, 0, 0}, {0, 0, 1, 0}, {100, 50, 512, 1}}};
    _paxPriGT4 *p = quad(kPri3D | kPriBothFaces | kPriFace, -10, -20, 10, 20, 0);
    EXPECT_EQ(run(p->dma_cmd), 512);
    EXPECT_EQ(r.res.vert[0].i[0], (2048 + 90) * 16);
    EXPECT_EQ(r.res.vert[0].i[1], (2048 + 30) * 16);
}

TEST_F(Primitives, Fog) {
    // 255 at 100, 0 at 1100
    _paxPriFOG fog_packet;
    _paxPriInitFOG(&fog_packet, 1, 0x80000000);
    fog_packet.near = 100;
    fog_packet.far = 1100;
    _paxPriDraw(&fog_packet, 1);
    const int cases[][2] = {{80, 255}, {600, 127}, {2000, 0}};
    for (const auto &[w, fog] : cases) {
        ASSERT_GE(run(quad(kPri3D | kPriBothFaces | kPriFog, -1, -1, 1, 1, w)->dma_cmd), 0);
        EXPECT_EQ(r.res.vert[0].i[3], fog) << w;
    }
}

TEST_F(Primitives, CopiesKeepTheirOwnUploads) {
    _paxPriGT4 *from = quad(0, 1, 2, 3, 4, 5), *to = _paxPriCreateGT4(3, 0);
    from->tex = 77;
    paxPriCopy1toN(to, from, 3);
    for (int i = 0; i < 3; i++) {
        EXPECT_EQ(memcmp(&to[i], from, 176), 0) << i;
        EXPECT_EQ(to[i].dma_cmd[0][1], address32(&to[i])) << i;
        EXPECT_EQ(to[i].dma_cmd[2][1], address32(&to[i].c0)) << i;
    }
}

// More of everything than a frame takes: nothing is written past an end, and the next frame starts afresh.
TEST_F(Primitives, FullQueue) {
    const _paxPriINFO &info = paxPriInfo;
    _paxPriG4 *p = _paxPriCreateG4(2, 0); // not drawn
    paxPriAdd(p, 0);
    EXPECT_EQ(info.nTotalAdd, 0);
    paxPriAdd(p, 3999);
    paxPriAdd(p, 1);
    EXPECT_EQ(info.pQueCurrent - info.pQueBase, 2);
    paxPriAdd(p, 1);
    EXPECT_EQ(info.pQueCurrent - info.pQueBase, 2);
    info.pQueBase[0].num = 1;

    paxVif1Info = {};
    _paxPriAdd2Draw(reinterpret_cast<void *>(kScratchpad));
    EXPECT_EQ(info.nTotalAdd, 0);
    for (int i = 0; i < 3500; i++)
        paxPriAdd(p, 1);
    EXPECT_EQ(info.pQueCurrent - info.pQueBase, 3000);

    _paxPriAdd2Draw(reinterpret_cast<void *>(kScratchpad));
    for (int i = 0; i < 1200; i++) {
        paxPriPlane(i);
        paxPriAdd(p, 1);
    }
    paxPriPlane(0);
    EXPECT_EQ(info.pEntryCurrent - info.pEntryBase, 1000);
    EXPECT_EQ(info.pEntryBase[999].plane, 999u);
    EXPECT_EQ(info.pQueCurrent - info.pQueBase, 1000);

    // Everything released comes back to the heap.
    void *const next = _pxMalloc(16);
    _pxFree(next);
    std::vector<void *> arrays(3100);
    for (void *&a : arrays)
        a = _paxPriCreateG4(1, 0);
    for (void *a : arrays)
        paxPriRelease(a);
    _paxPriAdd2Draw(reinterpret_cast<void *>(kScratchpad));
    _pxFreeDelayMain(0);
    EXPECT_EQ(_pxMalloc(16), next);
}

// Whole frames, down to the pixel.
struct Frames : testing::Test {
    void SetUp() override {
        start_frames();
        paxWinGetPointer(0)->flg |= kWinOn;
    }

    static _paxPriG4 *rect(uint32_t flg, float x0, float y0, float x1, float y1, float z,
                           _paxCVECTOR colour) {
        _paxPriG4 *p = _paxPriCreateG4(1, kPriDrawn | flg);
        p->v0 = {x0, y0, z, 1};
        p->v1 = {x1, y0, z, 1};
        p->v2 = {x0, y1, z, 1};
        p->v3 = {x1, y1, z, 1};
        p->c0 = p->c1 = p->c2 = p->c3 = colour;
        return p;
    }

    // The colour at a place counted from the middle.
    static uint32_t at(const gs::Picture &picture, int x, int y) {
        return picture.pixel[(y + 224) * picture.width + x + 256] & 0xffffff;
    }
};

TEST_F(Frames, ARectangleCoversItsPixels) {
    _paxPriG4 *p = rect(0, -10, -20, 30, 40, 0, {255, 128, 1, 128});
    const gs::Picture &picture = show_frame([&] { paxPriAdd(p, 1); });
    ASSERT_EQ(picture.width, 512);
    int covered = 0;
    for (int i = 0; i < 512 * 448; i++)
        covered += (picture.pixel[i] & 0xffffff) == 0x0180ff;
    EXPECT_EQ(covered, 40 * 60);
    EXPECT_EQ(at(picture, -10, -20), 0x0180ffu);
    EXPECT_EQ(at(picture, 29, 39), 0x0180ffu);
}

// Blended packets come far to near whatever order they are queued in, those without sorting in queue order;
// opaque ones go by the depth buffer.
TEST_F(Frames, Order) {
    constexpr _paxCVECTOR kRed{255, 0, 0, 128}, kGreen{0, 255, 0, 128};
    const struct {
        const char *what;
        uint32_t flg;
        float first, second; // depths
        uint32_t colour;     // the first is red, the second green
    } cases[] = {
        {"sorted, near first", kPriBlend, 100, 900, 0x0000ff},
        {"sorted, far first", kPriBlend, 900, 100, 0x00ff00},
        {"in queue order, near first", kPriBlend | kPriUnsorted, 100, 100, 0x00ff00},
        {"opaque, near first", 0, 100, 900, 0x0000ff},
        {"opaque, far first", 0, 900, 100, 0x00ff00},
    };
    for (const auto &c : cases) {
        _paxPriG4 *red = rect(c.flg, -50, -50, 50, 50, c.first, kRed),
                  *green = rect(c.flg, -50, -50, 50, 50, c.second, kGreen);
        const gs::Picture &picture = show_frame([&] {
            paxPriAdd(red, 1);
            paxPriAdd(green, 1);
        });
        EXPECT_EQ(at(picture, 0, 0), c.colour) << c.what;
    }
}

// Each window of the mask gets the packet once, if it is on.
TEST_F(Frames, WindowsOfTheMask) {
    for (int i : {1, 2})
        paxWinSetFlg(paxWinGetPointer(i), kWinOn | kWinDirect);
    _paxPriG4 *p = rect(kPriBlend, -50, -50, 50, 50, 0, {16, 0, 0, 128});
    p->abr = 0x48; // adds to what is there
    for (const auto &[plane, red] : {std::pair{1u, 16u}, {3u, 32u}, {7u, 48u}, {0x209u, 16u}}) {
        const gs::Picture &picture = show_frame([&, plane = plane] {
            paxPriPlane(plane);
            paxPriAdd(p, 1);
        });
        EXPECT_EQ(at(picture, 0, 0), red) << plane;
    }
}

// Some types have a drawer but nothing that builds them. Their uploads are put together here.
void put_uploads(std::initializer_list<std::tuple<void *, int, int, int>> from_format_count_row,
                 void *block) {
    _paxUpkPACKET upload;
    paxUpkBegin(&upload, block, 0);
    for (const auto &[from, format, count, row] : from_format_count_row) {
        upload.vu_addr = row;
        paxUpkCode(&upload, from, format, count, 0);
    }
    paxUpkEnd(&upload);
}

// Copies a picture, since the next one takes its place.
template <class F> std::vector<uint32_t> pixels(F queue) {
    const gs::Picture &picture = show_frame(queue);
    return {picture.pixel, picture.pixel + picture.width * picture.height};
}

// A strip looks like the lines, triangles or points that it is made of.
TEST_F(Frames, Strips) {
    constexpr int kPoints = 6;
    static VECTOR vec[kPoints + 2], st[kPoints + 2]; // the unit is given four at a time
    static int32_t colour[kPoints + 2][4];
    static uint8_t shown[kPoints] = {1, 1, 0, 1, 1, 1};
    for (int i = 0; i < kPoints + 2; i++) {
        vec[i] = {i * 30.0f - 80, (i & 1 ? 50.0f : -50.0f) + i, 100, 1};
        st[i] = {i * 0.1f, i & 1 ? 0.1f : 0, 0, 0};
        for (int c = 0; c < 4; c++)
            colour[i][c] = c < 3 ? 250 - 13 * i * (c + 1) : 128;
    }
    static _paxPriPSET pset;
    static _paxPriLINE_GN lines;
    static _paxPriGN flat;
    static _paxPriGTN textured;
    pset.id = 0x08160044;
    pset.pDisp = shown;
    lines.id = 0x08170022;
    flat.id = 0x08180033;
    textured.id = 0x0a190133;
    textured.tex = plain_texture();
    put_uploads({{&pset, kUpkV4_32, 2, 0}, {vec, kUpkV4_32, 4, 2}, {colour, kUpkV4_32, 4, 14}}, pset.dma_cmd);
    put_uploads({{&lines, kUpkV4_32, 2, 0}, {vec, kUpkV4_32, 4, 2}, {colour, kUpkV4_32, 4, 14}},
                lines.dma_cmd);
    put_uploads({{&flat, kUpkV4_32, 2, 0}, {vec, kUpkV4_32, 4, 2}, {colour, kUpkV4_32, 4, 14}}, flat.dma_cmd);
    put_uploads({{&textured, kUpkV4_32, 2, 0},
                 {vec, kUpkV4_32, 4, 2},
                 {st, kUpkV4_32, 4, 10},
                 {colour, kUpkV4_32, 4, 14}},
                textured.dma_cmd);

    for (const uint32_t flg : {kPriDrawn | 0, kPriDrawn | kPriBlend}) {
        const auto compare = [&](_paxPriHEAD *strip, auto *pieces, int count) {
            for (int i = 0; i < count; i++) {
                auto &p = pieces[i];
                for (uint32_t v = 0; v < (p.id & 15); v++) {
                    const int32_t *c = colour[i + v];
                    (&p.v0)[v] = vec[i + v];
                    (&p.c0)[v] = {uint8_t(c[0]), uint8_t(c[1]), uint8_t(c[2]), uint8_t(c[3])};
                }
            }
            strip->flg = flg;
            const auto is = pixels([&] { paxPriAdd(strip, kPoints); });
            const auto should = pixels([&] { paxPriAdd(pieces, count); });
            EXPECT_NE(should, std::vector<uint32_t>(512 * 448));
            EXPECT_EQ(is, should) << std::hex << strip->id << " " << flg;
        };
        compare(&lines, _paxPriCreateLINE_G2(5, flg), 5);
        compare(&flat, _paxPriCreateG3(4, flg), 4);
        _paxPriGT3 *triangles = _paxPriCreateGT3(4, flg);
        for (int i = 0; i < 4; i++)
            triangles[i].tex = textured.tex;
        compare(&textured, triangles, 4);

        pset.flg = flg;
        const auto points = pixels([&] { paxPriAdd(&pset, kPoints); });
        EXPECT_EQ(std::count_if(points.begin(), points.end(), [](uint32_t p) { return p & 0xffffff; }), 5);
        for (int i = 0; i < kPoints; i++)
            EXPECT_EQ(points[int(vec[i].y + 224) * 512 + int(vec[i].x + 256)] & 0xff,
                      shown[i] ? colour[i][0] : 0)
                << i;
    }
    EXPECT_EQ(flat.dma_cmd[1][1], address32(vec));

    // In space, a point behind the viewer takes none of its group along.
    vec[1].z = -10000;
    pset.flg = kPriDrawn | kPri3D;
    const auto points = pixels([&] {
        paxPriCoord(nullptr);
        paxPriAdd(&pset, kPoints);
    });
    EXPECT_EQ(std::count_if(points.begin(), points.end(), [](uint32_t p) { return p & 0xffffff; }), 4);
}

// One light from behind the viewer, half as bright as the packet's colours, and a quarter from everywhere.
TEST_F(Frames, LitPackets) {
    paxLgtSetDirDLGT(pWinDLGT, 0, 0, 0, 1);
    paxLgtSetColDLGT(pWinDLGT, 0, 0.5f, 0.25f, 0);
    paxLgtSetColAMBI(pWinAMBI, 0, 0.25f, 0.25f, 0.25f);
    paxWinAddDLight(paxWinGetPointer(0), 0);
    static _paxPriDLGT lights;
    _paxPriInitDLGT(&lights, 1, 0);

    // And a blue one before the packet, twice as far away as its range: a little less than a quarter arrives.
    static _paxPLIGHT blue = {{0, 0, -20000, 10000}, {0, 0, 1, 0}};
    static _paxPriPLGT points;
    _paxPriInitPLGT(&points, 1, 0);
    points.num = 1;
    points.pLgt = &blue;

    static _paxPriG3L g3;
    static _paxPriG4L g4;
    static _paxPriGT3L gt3;
    static _paxPriGT4L gt4;
    _paxPriInitG3L(&g3, 1, 0);
    _paxPriInitG4L(&g4, 1, 0);
    _paxPriInitGT3L(&gt3, 1, 0);
    _paxPriInitGT4L(&gt4, 1, 0);
    gt3.tex = gt4.tex = plain_texture();

    const auto check = [&](auto &p) {
        for (uint32_t i = 0; i < (p.id & 15); i++) {
            (&p.v0)[i] = {i & 1 ? 50.0f : -50, i & 2 ? 50.0f : -50, 0, 1};
            (&p.c0)[i] = {128, 128, 128, 128};
        }
        for (const auto &[flg, towards, should] : {std::tuple{kPriDLight | 0, -1, 0x204060u},
                                                   {kPriPLight | 0, -1, 0x3f2020u},
                                                   {kPriDLight | kPriPLight, -1, 0x3f4060u},
                                                   {kPriPLight | 0, 1, 0x202020u},
                                                   {kPriDLight | 0, 1, 0x202020u},
                                                   {0u, -1, 0x808080u}}) {
            for (uint32_t i = 0; i < (p.id & 15); i++)
                (&p.n0)[i] = {0, 0, float(towards), 0};
            p.flg = kPriDrawn | kPri3D | kPriBothFaces | flg;
            const gs::Picture &picture = show_frame([&] {
                paxPriCoord(nullptr);
                paxPriAdd(&lights, 1);
                paxPriAdd(&points, 1);
                paxPriAdd(&p, 1);
            });
            EXPECT_EQ(at(picture, -20, -20), should) << std::hex << p.id << " " << flg << " " << towards;
        }
    };
    check(g3);
    check(g4);
    check(gt3);
    check(gt4);
}

// A rectangle from two corners, in one colour.
TEST_F(Frames, Box) {
    static _paxPriBOX box;
    put_uploads({{&box, kUpkV4_32, 4, 0}, {&box.c0, kUpkV4_8, 1, 14}}, box.dma_cmd);
    box.id = 0x090a0022;
    box.flg = kPriDrawn;
    box.v0 = {-10, -20, 0, 1};
    box.v1 = {30, 40, 0, 1};
    box.c0 = {255, 128, 1, 128};
    EXPECT_EQ(pixels([&] { paxPriAdd(&box, 1); }), pixels([&] {
                  paxPriAdd(rect(0, -10, -20, 30, 40, 0, {255, 128, 1, 128}), 1);
              }));
}

} // namespace
