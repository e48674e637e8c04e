#include "console/gs/gs.h"
#include "console/gs/packet.h"
#include "tests/picture.h"
#include <array>
#include <cmath>
#include <random>

using namespace gs;

alignas(64) static uint8_t local[kMemorySize];
static Picture picture;

// The frame buffer at page 0, 24 bits, as the display circuits read it.
static const Picture &shown(int w, int h) {
    finish();
    show(local,
         {2, 3 ^ 2, 0, 0, uint64_t((w + 63) / 64) << 9 | 1 << 15,
          uint64_t(w - 1) << 32 | uint64_t(h - 1) << 44, 0},
         picture);
    return picture;
}

TEST(Gs, Look) {
    gs::open(local);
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

// Anything goes: all registers with values that make sense, and primitives that hang out of the picture.
static std::vector<uint64_t> random_scene(unsigned seed) {
    std::minstd_rand random(seed);
    auto below = [&](int n) { return int(random() % n); };
    auto real = [&](float from, float to) { return from + (to - from) * float(below(1 << 20)) / (1 << 20); };
    Packet p;
    std::vector<uint32_t> noise(64 * 1024);
    for (uint32_t &n : noise)
        n = random() ^ random() << 16;
    load_image(p, 0x3000, 8, PSMCT32, 0, 0, 512, 128, noise.data());
    p.set(PRMODECONT, 1).set(XYOFFSET_1, 1024 * 16 | uint64_t(1024 * 16 + 8) << 32);
    const bool common = seed % 2;
    for (int i = 0; i < 200; i++) {
        const int target = below(3), psm = common ? target ? PSMCT24 : PSMCT32
                                                  : std::array{PSMCT24, PSMCT16, PSMCT16S, PSMCT32}[below(4)];
        p.set(FRAME_1, frame(target * 112, 8, psm, below(4) ? 0 : random()));
        p.set(ZBUF_1, frame(336, 0, common ? PSMZ16S : std::array{PSMZ16S, PSMZ16, PSMZ24, PSMZ32}[below(4)],
                            below(4) == 0));
        p.set(SCISSOR_1, below(3) ? scissor(0, 0, 512, 448) : scissor(13, 50, 300 + below(100), 301));
        p.set(TEST_1,
              common ? std::array{0x30000u, 0x5000fu, 0x3000fu, 0x7000fu, 0x30000u, 0u, 0x32001u}[below(7)]
                     : uint64_t(below(0x80000)));
        p.set(ALPHA_1, below(2) ? 0x44 : uint64_t(random() & 255) | uint64_t(below(256)) << 32);
        p.set(COLCLAMP, common || below(2))
            .set(DTHE, below(2))
            .set(DIMX, random() ^ uint64_t{random()} << 32);
        p.set(FBA_1, below(8) == 0)
            .set(FOGCOL, random() & 0xffffff)
            .set(TEXA, below(2) ? 0x8080 : uint64_t(below(256)) << 32 | 0x40);
        p.set(TEX1_1, below(3) ? 0x60 : 0);
        const int format =
            std::array{PSMCT32, PSMCT24, PSMCT16, PSMCT16S, PSMT8, PSMT4, PSMT8H, PSMT4HL, PSMT4HH}[below(9)];
        const int w = below(8) + 1, h = below(8) + 1;
        const uint32_t base = below(8) ? 0x3000 + below(64) * 4 : below(3) * 112 * 32;
        p.set(TEX0_1, tex0(base, 8, format, w, h, below(2), below(4) == 0, 0x3000 + below(8) * 4,
                           below(2) ? PSMCT32 : PSMCT16));
        p.set(CLAMP_1, below(2) ? 0
                                : uint64_t(below(16)) | uint64_t(below(1 << w)) << 4 |
                                      uint64_t(below(1 << w)) << 14 | uint64_t(below(1 << h)) << 24 |
                                      uint64_t(below(1 << h)) << 34);
        const int type = below(7);
        const bool uv_mode = below(4) == 0;
        p.set(PRIM, type | below(16) << 3 | uv_mode << 8);
        const float x = real(-50, 550), y = real(-50, 500), size = below(3) ? real(1, 60) : 600;
        for (int corner = 0; corner < 3 + below(4); corner++) {
            const float q = below(2) ? 1.f : real(.01f, 3), u = real(-3, 3), v = real(-3, 3);
            p.set(RGBAQ, rgbaq(random() ^ random() << 8, q))
                .set(ST, st(u * q, v * q))
                .set(UV, random() & 0x3fff3fff);
            const float snap = below(2) ? 1 : 1 / 16.f;
            const float cx = std::floor((x + real(-size, size)) * snap) / snap,
                        cy = std::floor((y + real(-size, size)) * snap) / snap;
            p.set(XYZF2, xyzf2(std::max(cx, -1000.f) + 1024, std::max(cy, -1000.f) + 1024, below(65536),
                               below(256)));
        }
    }
    return p.words;
}

TEST(Gs, SameWithAnyThreadsAndInstructions) {
#ifdef __SANITIZE_THREAD__
    constexpr unsigned kScenes = 4;
#else
    constexpr unsigned kScenes = 16;
#endif
    for (unsigned seed = 0; seed < kScenes; seed++) {
        const std::vector<uint64_t> scene = random_scene(seed);
        std::vector<uint8_t> first;
        for (const auto &[threads, plain] : {std::pair{1, true}, {1, false}, {7, false}, {3, true}}) {
            std::memset(local, 0, sizeof local);
            gs::open(local, threads, plain);
            gif(scene.data(), scene.size() / 2);
            finish();
            if (first.empty())
                first.assign(local, local + kMemorySize);
            size_t same = 0;
            while (same < kMemorySize && first[same] == local[same])
                same++;
            ASSERT_EQ(same, kMemorySize)
                << "scene " << seed << ", " << threads << " threads" << (plain ? ", plain" : "");
        }
    }
}
