#include "console/gs/gs.h"
#include "console/gs/packet.h"
#include "tests/picture.h"
#include <cmath>
#include <memory>

using namespace gs;

static std::unique_ptr<uint8_t[]> local(new uint8_t[kMemorySize]);
static Picture picture;

// The frame buffer at page 0, 24 bits, as the display circuits read it.
static const Picture &shown(int w, int h) {
    finish();
    show(local.get(),
         {2, 3 ^ 2, 0, 0, uint64_t((w + 63) / 64) << 9 | 1 << 15,
          uint64_t(w - 1) << 32 | uint64_t(h - 1) << 44, 0},
         picture);
    return picture;
}

TEST(Gs, Look) {
    gs::open(local.get());
    Packet p;
    p.set(FRAME_1, frame(0, 8, PSMCT24)).set(ZBUF_1, 336 | uint64_t{PSMZ16S & 15} << 24).set(XYOFFSET_1, 0);
    p.set(SCISSOR_1, scissor(0, 0, 512, 448))
        .set(TEST_1, 0x30000)
        .set(PRMODECONT, 1)
        .set(COLCLAMP, 1)
        .set(TEXA, 0x8080);
    p.set(PRIM, 6)
        .set(RGBAQ, rgbaq(0x80402010))
        .set(XYZ2, xyz2(0, 0, 0))
        .set(XYZ2, xyz2(512, 448, 0))
        .set(TEST_1, 0x5000f);
    p.set(PRIM, 0xc)
        .set(RGBAQ, rgbaq(0x800000ff))
        .set(XYZ2, xyz2(10, 10, 100))
        .set(RGBAQ, rgbaq(0x8000ff00))
        .set(XYZ2, xyz2(200, 30, 100));
    p.set(RGBAQ, rgbaq(0x80ff0000))
        .set(XYZ2, xyz2(30, 200, 100))
        .set(RGBAQ, rgbaq(0x80ffffff))
        .set(XYZ2, xyz2(220, 220, 100));
    std::vector<uint32_t> t(64 * 64);
    for (int i = 0; i < 64 * 64; i++)
        t[i] = 0x80000000 | ((i ^ i >> 6) & 8 ? 0xffffff : (i & 63) * 4 | (i >> 6) * 4 << 8);
    load_image(p, 0x3000, 1, PSMCT32, 0, 0, 64, 64, t.data());
    p.set(TEX0_1, tex0(0x3000, 1, PSMCT32, 6, 6)).set(TEX1_1, 0x60);
    p.set(PRIM, 0x1c);
    for (int i = 0; i < 4; i++) {
        const float q = i & 2 ? 1.f : .3f, x = i & 1, y = i / 2;
        p.set(RGBAQ, rgbaq(0x80808080, q))
            .set(ST, st(x * 2 * q, y * 2 * q))
            .set(XYZ2, xyz2(i == 0   ? 300
                            : i == 1 ? 400
                            : i == 2 ? 240
                                     : 500,
                            20 + 200 * y, 200));
    }
    p.set(PRIM, 0x1c);
    for (int i = 0; i < 4; i++) {
        const float x = i & 1, y = i / 2;
        p.set(RGBAQ, rgbaq(0x80808080)).set(ST, st(x, y)).set(XYZ2, xyz2(20 + 64 * x, 300 + 64 * y, 200));
    }
    p.set(PRIM, 0xa);
    for (int i = 0; i < 40; i++)
        p.set(RGBAQ, rgbaq(0x80000000 | i * 6 | (255 - i * 6) << 8))
            .set(XYZ2, xyz2(300 + 100 * std::sin(i * .8f), 330 + 80 * std::cos(i * .8f), 300));
    p.send();
    const Picture &is = shown(512, 448);
    expect_picture("gs_look", is.width, is.height, is.pixel);
}
