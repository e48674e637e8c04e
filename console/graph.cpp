/*
 * Turns the libraries' calls into register values for the panel's display and into packets for the
 * GIF. sceGsResetGraph keeps the video mode in `param`, from which sceGsSetDefDispEnv works out
 * its lines, so the reset has to come first. Image transfers feed the synthesizer from the calling
 * thread and so wait until both DMA paths are idle.
 */
#include "console/graph.h"
#include "console/capture.h"
#include "console/dma.h"
#include "console/gs/gs.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "console/panel.h"
#include <algorithm>

namespace {

GsGParam param;
struct {
    uint64_t dispfb, display;
} circuit1;

// A television shows so many lines of a frame.
constexpr int kLines = 448;

// Change the display circuits' registers, for a reader that may look at any time.
template <class F> void change_display(F change) {
    Panel &panel = machine::panel();
    // The count goes up before and after the change. A reader that finds it different after
    // copying knows that its copy may be mixed.
    ++panel.display_turn;
    change(panel.display);
    ++panel.display_turn;
}

} // namespace

GsGParam *sceGsGetGParam() {
    return &param;
}

void sceGsResetGraph(int, int interlace, int omode, int ffmode) {
    sceGsSyncPath(0, 0);
    gs::reset();
    change_display([](gs::Display &display) { display = {}; });
    param = {int16_t(interlace), int16_t(omode), int16_t(ffmode)};
    SetGsCrt(interlace, omode, ffmode);
}

void SetGsCrt(int interlace, int, int ffmode) {
    change_display([=](gs::Display &display) { display.smode2 = interlace | ffmode << 1; });
}

void gs_threads(int count) {
    sceGsSyncPath(0, 0);
    gs::open(machine::panel().gs_memory, count);
}

int sceGsSyncPath(int mode, int) {
    // VIF0 needn't be asked, since its chains are over when their send returns.
    const auto busy = [] { return dma_busy(kDmaVif1) || dma_busy(kDmaGif); };
    if (mode == 0 && busy())
        machine::wait([=] { return !busy(); });
    return busy();
}

void sceGsSetDefDispEnv(GsDispEnv *env, int psm, int w, int h, int dx, int dy) {
    // A buffer 640 pixels wide is magnified 4 times and one of 512 pixels 5 times, so that both
    // fill the 2560 units as nearly as whole steps allow.
    const uint64_t magnify = std::clamp(2560 / w, 1, 16);
    // With ffmode 1 each field shows all lines of the buffer, so 224 lines cover 448 of the full
    // picture. A buffer of 448 lines is held to 448 too.
    const uint64_t lines = param.interlace && param.ffmode ? std::min(2 * h, kLines) : h;
    env->pmode = 1 << 1 | 1 << 2; // This switches circuit 2 on.
    env->smode2 = param.interlace | param.ffmode << 1;
    // The width counts 64 pixels and is rounded up: 640 gives 10. The base stays 0.
    env->dispfb = uint64_t((w + 63) / 64) << 9 | uint64_t(psm) << 15;
    env->display =
        dx * magnify | uint64_t(dy) << 12 | (magnify - 1) << 23 | (w * magnify - 1) << 32 | (lines - 1) << 44;
    env->bgcolor = 0;
}

// These stay until the next call here, so every later sceGsPutDispEnv puts them again.
void gs_put_circuit1(uint64_t dispfb, uint64_t display1) {
    circuit1 = {dispfb, display1};
}

void sceGsPutDispEnv(const GsDispEnv *env) {
    change_display([=](gs::Display &display) {
        display = {env->pmode,  env->smode2,  circuit1.dispfb, circuit1.display,
                   env->dispfb, env->display, env->bgcolor};
    });
    capture_shown(machine::panel().display);
}

void sceGsSetDefLoadImage(GsImage *image, int dbp, int dbw, int dpsm, int dx, int dy, int w, int h) {
    image->bitbltbuf = uint64_t(dbp) << 32 | uint64_t(dbw) << 48 | uint64_t(dpsm) << 56;
    image->trxpos = uint64_t(dx) << 32 | uint64_t(dy) << 48;
    image->trxreg = uint64_t(w) | uint64_t(h) << 32;
}

// A store describes its source in the low halves of the registers, where a load describes its
// destination in the high ones.
void sceGsSetDefStoreImage(GsImage *image, int sbp, int sbw, int spsm, int sx, int sy, int w, int h) {
    image->bitbltbuf = uint64_t(sbp) | uint64_t(sbw) << 16 | uint64_t(spsm) << 24;
    image->trxpos = uint64_t(sx) | uint64_t(sy) << 16;
    image->trxreg = uint64_t(w) | uint64_t(h) << 32;
}

// This returns the number of quadwords that the image has.
static size_t begin_transfer(const GsImage &image, uint64_t direction) {
    sceGsSyncPath(0, 0);
    // TRXDIR comes last because writing it starts the transfer, which goes by the three registers
    // before it.
    alignas(16) const uint64_t packet[][2] = {{gs::gif_tag(4, true, gs::kPacked, 1), gs::AD},
                                              {image.bitbltbuf, gs::BITBLTBUF},
                                              {image.trxpos, gs::TRXPOS},
                                              {image.trxreg, gs::TRXREG},
                                              {direction, gs::TRXDIR}};
    gs::gif(packet, std::size(packet));
    const int psm = image.bitbltbuf >> (direction ? 24 : 56) & 0x3f;
    const size_t pixels = (image.trxreg & 0xffff) * (image.trxreg >> 32);
    // This rounds up to whole quadwords: 10 x 10 pixels of 16 bits are 1,600 bits, which take 13.
    return (pixels * gs::pixel_bits(psm) + 127) / 128;
}

void sceGsExecLoadImage(const GsImage *image, const void *from) {
    auto *at = static_cast<const uint8_t *>(from);
    for (size_t rest = begin_transfer(*image, 0), part; rest; rest -= part, at += 16 * part) {
        // A GIF tag's count has 15 bits, so a large image goes in several packets and only the
        // last is marked as the end. For 76,800 quadwords the parts are 32,767, 32,767 and 11,266.
        part = std::min<size_t>(rest, 0x7fff);
        alignas(16) const uint64_t tag[2] = {gs::gif_tag(part, part == rest, gs::kImage, 0), 0};
        gs::gif(tag, 1);
        gs::gif(at, part);
    }
    gs::finish();
}

void sceGsExecStoreImage(const GsImage *image, void *to) {
    // The argument is worked out first, so the transfer has begun before anything is read.
    gs::read_image(to, begin_transfer(*image, 1));
}
