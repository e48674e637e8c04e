// Frames of the graphics library in tests and benchmarks, and their picture.
#pragma once
#include "console/gs/gs.h"
#include "console/machine.h"
#include "console/panel.h"
#include "prg/cmn/pax_cam.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_mem.h"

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
