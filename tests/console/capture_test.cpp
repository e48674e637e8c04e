// A frame captured from a run, drawn again alone, gives the picture of the run.
#include "console/capture.h"
#include "console/graph.h"
#include "tests/frame.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <unistd.h>

TEST(Capture, DrawsTheSamePicture) {
    start_frames();
    paxWinGetPointer(0)->flg |= kWinOn;
    _paxPriG4 *const quad = _paxPriCreateG4(1, kPriDrawn);
    int frame = 0;
    const auto move = [&] {
        const float x = 10.f * frame++ - 200;
        quad->v0 = {x, -100, 0, 1};
        quad->v1 = {x + 50, -90, 0, 1};
        quad->v2 = {x, 0, 0, 1};
        quad->v3 = {x + 60, 10, 0, 1};
        paxPriAdd(quad, 1);
    };
    for (int i = 0; i < 4; ++i)
        draw_frame(move);

    Panel &panel = machine::panel();
    const std::string file = testing::TempDir() + "capture_test" + std::to_string(getpid());
    std::snprintf(panel.capture, sizeof panel.capture, "%s", file.c_str());
    panel.capture_at = machine::tick() + 2;
    const auto capture = std::make_unique<Capture>();
    while (!load_capture(*capture, file)) {
        ASSERT_LT(frame, 20);
        draw_frame(move);
    }
    const auto shown = std::make_unique<gs::Picture>(), again = std::make_unique<gs::Picture>();
    gs::show(panel.gs_memory, panel.display, *shown);
    sceGsSyncPath(0, 0);

    const std::unique_ptr<void, void (*)(void *)> memory(std::aligned_alloc(4096, gs::kMemorySize),
                                                         std::free);
    rewind_capture(*capture, static_cast<uint8_t *>(memory.get()));
    draw_capture(*capture);
    gs::show(static_cast<uint8_t *>(memory.get()), capture->state.display, *again);
    gs::open(panel.gs_memory);
    const size_t pixels = 512 * 448;
    EXPECT_EQ(again->width * again->height, int(pixels));
    EXPECT_NE(std::count(again->pixel, again->pixel + pixels, again->pixel[0]), ptrdiff_t(pixels));
    EXPECT_TRUE(std::equal(again->pixel, again->pixel + pixels, shown->pixel));
    std::remove(file.c_str());
}
