// The synthesizer as the game's libraries see it: video mode, display circuits, the way for packets, and
// images to and from its memory. Packets themselves go by DMA.
#pragma once
#include <cstdint>

// sceGsSetDefDispEnv goes by this mode. Interlaced, a field shows every second line of the buffer (ffmode
// 0) or all lines of one half as high (1).
struct GsGParam {
    int16_t interlace, omode, ffmode;
};
GsGParam *sceGsGetGParam();

// omode 2 is the only video standard, 60 fields a second.
void sceGsResetGraph(int mode, int interlace, int omode, int ffmode);
void SetGsCrt(int interlace, int omode, int ffmode);

// Draw on so many threads, or with 0 on one for each processor. The registers are reset. A program that draws
// little, but 60 times a second, needs half the processor time on one thread.
void gs_threads(int count);

// Wait until everything sent is drawn. Mode 1 doesn't wait and tells whether something isn't yet.
int sceGsSyncPath(int mode, int timeout);

// These are the display circuits' registers. DISPLAY counts from the picture's top left corner, in 1/2560 of
// its width and in lines of the full picture.
struct GsDispEnv {
    uint64_t pmode, smode2, dispfb, display, bgcolor;
};
void sceGsSetDefDispEnv(GsDispEnv *env, int psm, int w, int h, int dx, int dy); // It uses circuit 2 alone.
void sceGsPutDispEnv(const GsDispEnv *env);
// Circuit 1 changes together with what the next sceGsPutDispEnv puts.
void gs_put_circuit1(uint64_t dispfb, uint64_t display);

// These move an image of w x h pixels between main memory and the synthesizer's. The base counts 256 bytes,
// and the buffer's width 64 pixels. Both ways wait until the path is idle, and the image has arrived when
// they return.
struct GsImage {
    uint64_t bitbltbuf, trxpos, trxreg;
};
void sceGsSetDefLoadImage(GsImage *image, int dbp, int dbw, int dpsm, int dx, int dy, int w, int h);
void sceGsSetDefStoreImage(GsImage *image, int sbp, int sbw, int spsm, int sx, int sy, int w, int h);
void sceGsExecLoadImage(const GsImage *image, const void *from);
void sceGsExecStoreImage(const GsImage *image, void *to);
