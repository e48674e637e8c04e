// A battle's worth of models in one window: 12 robots of 4,000 triangles and 400 field objects of 60, all in
// view, textured, in fog, under two lights and a point light.
#include "console/png.h"
#include "disc/paint/texture.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/pax_dma.h"
#include "prg/cmn/pax_lgt.h"
#include "prg/cmn/px3.h"
#include "tests/cmn/models.h"
#include "tests/frame.h"
#include <algorithm>
#include <chrono>
#include <cstdio>

// Sets up a lit, fogged window full of robots and field pieces, shows it once, and then times it
// in parts. One loop measures building the chain and executing it again, recording the packets of
// its first run; a second replays just those packets into the synthesizer; a third takes whole
// frames. Each result is the shortest of its runs, in milliseconds, and the rates at the end come
// from the whole frames.
constexpr int kRobots = 12, kParts = 20, kPart = 200, kField = 400, kPiece = 60;
// 12 x 20 x 200 + 400 x 60 = 72,000. The balls aren't made from these counts: 10 x 10 cells of two
// triangles give 200 and 6 x 5 give 60, so a change to either must be made in both places.
constexpr int kTriangles = kRobots * kParts * kPart + kField * kPiece;

static double now() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

// Open at the poles, where triangles would have no area.
static std::vector<Px3Triangle> ball(float radius, int columns, int rows) {
    return surface(columns, rows, [=](float u, float v) {
        // v is squeezed into 5 % to 95 % of the half circle, which leaves the holes at both ends.
        const float a = u * 2 * float(M_PI), b = (.05f + .9f * v) * float(M_PI);
        return VECTOR{radius * std::sin(b) * std::cos(a), -radius * std::cos(b),
                      radius * std::sin(b) * std::sin(a), 1};
    });
}

// Balls in a grid of 4 x 5, each on a joint of its own.
static Px3Model robot() {
    Px3Model m = {"robot", {"metal"}, {}, {}};
    for (int i = 0; i < kParts; i++) {
        // All the other joints hang directly on joint 0. Steps of 24 are twice the radius, so
        // neighbouring balls touch; joint 7 sits at (72, 24).
        m.joints.push_back({"joint", i ? 0 : -1, moved(float(i % 4 * 24), float(i / 4 * 24), 0)});
        m.objects.push_back({"part", i, ball(12, 10, 10), {}});
    }
    return m;
}

static void set_up() {
    const Painting metal = paint(64, 64, [](cairo_t *c) {
        ground(c, {{{30, 20, 40, 1}}, kColdLow, kColdHigh, 0, 1, kWhite});
    });
    const Bytes set = texture_set({{"metal", 8, metal}});
    CmnInitFbMan(1);
    CmnEntryFbArea(0, 10, paxCrtGetFrameInfo()->user_top, 0x400000, 0, 0);
    // The set has to be in the load area before CmnFbLoadXts is given that address.
    std::memcpy(reinterpret_cast<void *>(kLoadArea), set.data(), set.size());
    CmnFbLoadXts(kLoadArea, 0);

    _paxCrtWIN *win = paxWinGetPointer(0);
    win->flg |= kWinOn;
    paxWinFogDist(win, 500, 4000);
    paxLgtSetDirDLGT(pWinDLGT, 0, .5f, .7f, .5f);
    paxLgtSetColDLGT(pWinDLGT, 0, .5f, .5f, .4f);
    paxLgtSetDirDLGT(pWinDLGT, 1, -.2f, -.4f, .9f);
    paxLgtSetColDLGT(pWinDLGT, 1, .2f, .2f, .2f);
    paxLgtSetColAMBI(pWinAMBI, 0, .2f, .2f, .3f);
    paxWinAddDLight(win, 0);
    paxWinAddDLight(win, 1);
    paxWinPLightPos(win, 0, nullptr, 0, 0, -200);
    paxWinPLightCol(win, 0, .5f, .3f, .1f);
    paxWinPLightDist(win, 0, 500, 0);
}

int main() {
    start_frames();
    set_up();
    constexpr uint32_t kFlags = kPx3Shown | kPx3DLight | kPx3PLight | kPx3Fog | kPx3Clip;
    _paxPx3MDL *robots[kRobots];
    const uint32_t robot_image = load_model(px3_file(robot()));
    for (int i = 0; i < kRobots; i++) {
        robots[i] = paxPx3CreateModel(robot_image, kFlags | kPx3Override);
        // Two rows of six: robot 7 stands at x = -192, y = -80. A robot is 96 wide and 120 high,
        // so the spacing of 103 and 120 keeps them from overlapping.
        robots[i]->baseParam.trans = {-295 + float(i % 6) * 103, -200 + float(i / 6) * 120, 0, 1};
        paxCrdUpdate(&robots[i]->baseCoord);
    }
    const uint32_t piece_image = load_model(
        px3_file({"piece", {"metal"}, {{"base", -1, moved(0, 0, 0)}}, {{"piece", 0, ball(8, 6, 5), {}}}}));
    _paxPx3OBJ *pieces = paxPx3CreateObjs(piece_image, kField, 1);
    for (int i = 0; i < kField; i++) {
        paxPx3InitObj(&pieces[i], 0, kFlags);
        // Ten rows of 40, one diameter apart.
        pieces[i].pPrm->trans = {-312 + float(i % 40) * 16, 70 + float(i / 40) * 16, 0, 1};
        paxCrdUpdate(pieces[i].pCrd);
    }
    // Shared by the shown picture, the build timing and the whole frames, so that they measure the
    // same scene.
    const auto queue = [&] {
        paxPx3Plane(1);
        for (_paxPx3MDL *model : robots)
            paxPx3Add(model, 1);
        for (int i = 0; i < kField; i++)
            paxPx3Add(&pieces[i], 1);
    };
    const gs::Picture &picture = show_frame(queue);
    // With PICTURE set, the scene is also written to that path as a PNG, to be looked at.
    if (const char *path = std::getenv("PICTURE"))
        write_png(path, picture.width, picture.height, picture.pixel);

    double build = 1e9, draw = 1e9, frame = 1e9, paint = 1e9;
    std::vector<uint64_t> packets;
    for (int run = 0; run < 30; run++) {
        paxMainBegin();
        // An earlier chain must have finished, or its work would be counted as building.
        paxVif1Wait();
        double from = now();
        queue();
        _paxPx3Add2Draw();
        build = std::min(build, now() - from);
        paxPx3FrameInit(); // drawn already
        paxCamCalc();
        // One run's packets are enough for the replay. Recording stops after the wait below, when
        // the whole chain has been through.
        if (run == 0)
            gs::keep_packets(&packets);
        paxMainDraw();
        paxVif1Wait();
        gs::keep_packets(nullptr);
        from = now(); // the same chain again
        // dbf ^ 1 picks the other of the two work buffers, which holds the chain just drawn.
        sceDmaSend(kDmaVif1, paxVif1Info.pWork[paxVif1Info.dbf ^ 1]);
        paxVif1Wait();
        draw = std::min(draw, now() - from);
    }
    for (int run = 0; run < 10; run++) {
        const double from = now();
        // Words are 64 bits and gif() counts in pairs of them. No chain is executed here, so this
        // is the synthesizer's share alone.
        gs::gif(packets.data(), packets.size() / 2);
        gs::finish();
        paint = std::min(paint, now() - from);
    }
    constexpr int kFrames = 20;
    for (int run = 0; run < 5; run++) {
        const double from = now();
        // Twenty frames at a time, divided again, even out the differences between single frames.
        for (int i = 0; i < kFrames; i++)
            draw_frame(queue);
        frame = std::min(frame, (now() - from) / kFrames);
    }
    std::printf("%-28s %8.2f ms\n", "models, chain built", build);
    std::printf("%-28s %8.2f ms\n", "models, chain executed", draw);
    std::printf("%-28s %8.2f ms\n", "models, only their packets", paint);
    std::printf("%-28s %8.1f frames/s\n", "models", 1000 / frame);
    const auto vertices = [](uint32_t image) {
        return reinterpret_cast<const PX3_HEADER *>(uintptr_t{image})->uni_vnum;
    };
    // Vertices are counted from the loaded images, once for each robot and piece.
    const int all = kRobots * vertices(robot_image) + kField * vertices(piece_image);
    // Items per millisecond divided by 1,000 are millions per second: 72,000 triangles in 10 ms
    // make 7.2.
    std::printf("%-28s %8.2f million/s\n", "models, triangles", kTriangles / frame / 1000);
    std::printf("%-28s %8.2f million/s\n", "models, vertices", all / frame / 1000);
}
