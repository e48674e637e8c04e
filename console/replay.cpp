// replay FRAME [PICTURE.png]: draw a captured frame again, alone, say how long it takes and save its picture.
#include "console/capture.h"
#include "console/machine.h"
#include "console/panel.h"
#include "console/png.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

static double now() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

int main(int count, char **arguments) {
    static Capture frame;
    if (count < 2)
        machine::stop("replay FRAME [PICTURE.png]");
    if (!load_capture(frame, arguments[1]))
        machine::stop("%s is no captured frame", arguments[1]);

    // Drawn over its own result it takes as long as in the run, where textures stay from frame to frame.
    uint8_t *const memory = machine::panel().gs_memory;
    rewind_capture(frame, memory);
    draw_capture(frame);
    double best = 1e9;
    for (int i = 0; i < 50; ++i) {
        const double start = now();
        draw_capture(frame);
        best = std::min(best, now() - start);
    }
    std::printf("%s: %zu KB of packets, %.2f ms\n", arguments[1], frame.packets.size() / 128, best);

    rewind_capture(frame, memory);
    draw_capture(frame);
    static gs::Picture picture;
    for (int field = 0; field < 2; ++field)
        gs::show(memory, frame.state.display, picture, field);
    if (count > 2 && !write_png(arguments[2], picture.width, picture.height, picture.pixel))
        machine::stop("%s can't be written", arguments[2]);
}
