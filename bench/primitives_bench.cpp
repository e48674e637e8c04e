// The worst frame that the queue's limits allow: 3,998 textured quads of 10 x 10 pixels in space, blended and
// sorted, in two windows; the frame's fog and a coordinate system come before them.
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_pri.h"
#include "tests/frame.h"
#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>

constexpr int kQuads = 3998, kAcross = 86;
static _paxPriGT4 *quads;

static double now() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

// Quads all over the screen, each at a depth of its own, and 10 pixels wide at that depth. Half a pixel off,
// so that rounding takes no row or column away.
static void make_quads() {
    const uint64_t texture = plain_texture();
    quads = _paxPriCreateGT4(kQuads, kPriDrawn | kPri3D | kPriBothFaces | kPriBlend);
    for (int i = 0; i < kQuads; i++) {
        _paxPriGT4 &q = quads[i];
        const float depth = 100 + i * 7919 % 16000, unit = depth / paxCam[0].prj;
        const float sx = unit * 640 / 512, sy = unit * 480 / 448, z = depth - paxCam[0].prj;
        const float x = i % kAcross * 5 - 220.5f, y = i / kAcross * 9 - 215.5f;
        q.v0 = {x * sx, y * sy, z, 1};
        q.v1 = {(x + 10) * sx, y * sy, z, 1};
        q.v2 = {x * sx, (y + 10) * sy, z, 1};
        q.v3 = {(x + 10) * sx, (y + 10) * sy, z, 1};
        q.tex = texture;
    }
}

static void queue() {
    static _paxPriCRD world;
    _paxPriInitCRD(&world, 1, 0);
    paxPriAdd(&world, 1);
    paxPriAdd(quads, kQuads);
}

// Every quad adds 1 to each of its pixels in each window.
static void check() {
    for (int i = 0; i < kQuads; i++) {
        quads[i].c0 = quads[i].c1 = quads[i].c2 = quads[i].c3 = {1, 1, 1, 128};
        quads[i].abr = 0x48;
    }
    const gs::Picture &picture = show_frame(queue);
    int sum = 0;
    for (int i = 0; i < picture.width * picture.height; i++)
        sum += picture.pixel[i] & 0xff;
    if (sum != kQuads * 100 * 2) {
        std::printf("primitives: %d pixels drawn instead of %d\n", sum, kQuads * 100 * 2);
        std::exit(1);
    }
    for (int i = 0; i < kQuads; i++) {
        quads[i].c0 = quads[i].c1 = quads[i].c2 = quads[i].c3 = {128, 128, 128, 64};
        quads[i].abr = 0;
    }
}

int main() {
    start_frames();
    paxWinGetPointer(0)->flg |= kWinOn;
    paxWinGetPointer(1)->flg |= kWinOn | kWinDirect;
    draw_frame([] {}); // cameras and windows
    make_quads();
    check();

    double build = 1e9, draw = 1e9, frame = 1e9;
    for (int run = 0; run < 20; run++) {
        draw_frame([&] {
            paxVif1Wait();
            const double from = now();
            queue();
            _paxPriAdd2Draw(paxSpadAddr);
            build = std::min(build, now() - from);
        });
        paxVif1Wait();
        const double from = now(); // the same chain again
        sceDmaSend(kDmaVif1, paxVif1Info.pWork[paxVif1Info.dbf ^ 1]);
        paxVif1Wait();
        draw = std::min(draw, now() - from);
    }
    constexpr int kFrames = 10;
    for (int run = 0; run < 30; run++) {
        const double from = now();
        for (int i = 0; i < kFrames; i++)
            draw_frame(queue);
        frame = std::min(frame, (now() - from) / kFrames);
    }
    std::printf("%-28s %8.2f ms\n", "worst primitives, built", build);
    std::printf("%-28s %8.2f ms\n", "worst primitives, drawn", draw);
    std::printf("%-28s %8.1f frames/s\n", "worst primitives", 1000 / frame);
}
