// Frames of the graphics library in tests and benchmarks, and their picture.
#pragma once
#include "console/graph.h"
#include "console/gs/gs.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"
#include <algorithm>
#include <iterator>

// The library as a program starts it, but with pixels shown as they are: the game's own mode mixes every two
// lines.
inline void start_frames() {
    pxMemInit(kHeap, kHeapSize);
    paxInit();
    paxCrtDispMode(512, 448, 60, kProgressive);
    paxMainInit();
}

// `queue` is called between a frame's begin and its draw.
template <class F> void draw_frame(F queue) {
    paxMainBegin();
    queue();
    paxCamCalc();
    paxMainDraw();
}

// The picture of a frame that `queue` makes, which is called for a few in a row: one is shown when the next
// has been sent, and nothing at first.
template <class F> const gs::Picture &show_frame(F queue) {
    for (int i = 0; i < 4; i++)
        draw_frame(queue);
    static gs::Picture picture;
    gs::show(machine::panel().gs_memory, machine::panel().display, picture);
    return picture;
}

// A texture of 64 x 64 texels that leave a colour as it is, behind the frame buffers. Returns its TEX0 value.
inline uint64_t plain_texture() {
    static uint32_t texel[64 * 64];
    std::fill(std::begin(texel), std::end(texel), 0x80808080);
    const uint32_t place = paxCrtGetFrameInfo()->user_top / 256;
    GsImage image;
    sceGsSetDefLoadImage(&image, place, 1, gs::PSMCT32, 0, 0, 64, 64);
    sceGsExecLoadImage(&image, texel);
    return place | 1ull << 14 | uint64_t{gs::PSMCT32} << 20 | 6ull << 26 | 6ull << 30 | 1ull << 34;
}
