// How fast the synthesizer fills and how many triangles it takes, from packets as the game sends them: quads
// as the 2D drawers write them, triangles as the model renderer does. Each line is the best of several runs.
#include "console/gs/packet.h"
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <functional>

using namespace gs;

// Builds whole packets beforehand and times how long the synthesizer takes to work through them.
// quads() makes 1,000 fills of the full screen and triangles() 200,000 small textured triangles;
// measure() sends either one seven times. prepare() restores registers, screen, depth and textures
// before each run, and drawn() checks after the last that something reached the screen.
constexpr uint32_t kTexture = 0x3100, kDepth = 336; // a block, and a page
alignas(64) static uint8_t local[kMemorySize];

static void prepare() {
    Packet p;
    p.set(PRMODECONT, 1)
        .set(COLCLAMP, 1)
        .set(TEXA, 0x8080)
        .set(XYOFFSET_1, 0)
        .set(SCISSOR_1, scissor(0, 0, 512, 448));
    // Colour starts at page 0. The 16-bit depth takes 8 x 7 pages from 336 and so ends at page
    // 392, which is block 0x3100, where the textures begin.
    p.set(FRAME_1, frame(0, 8, PSMCT24))
        .set(ZBUF_1, frame(kDepth, 0, PSMZ16S))
        .set(ALPHA_1, 0x44)
        .set(CLAMP_1, 0);
    // Wipes colour and depth to 0 over 512 x 448. Without it the pixels of the run before would
    // satisfy drawn().
    p.set(TEX1_1, 0x60)
        .set(TEST_1, 0x30000)
        .set(PRIM, 6)
        .set(RGBAQ, rgbaq(0))
        .set(XYZ2, 0)
        .set(XYZ2, xyz2(512, 448, 0));
    p.set(TEST_1, 0x5000f);
    std::vector<uint32_t> texel(256 * 256), table(256);
    for (uint32_t &t : texel)
        t = rand() | 0x80000000;
    // The texture takes 0x400 blocks and its table follows directly. The 8-bit one shares page 0
    // with the picture: PSMT8H lives in the top byte of each word, which PSMCT24 leaves alone.
    load_image(p, kTexture, 4, PSMCT32, 0, 0, 256, 256, texel.data());
    load_image(p, kTexture + 0x400, 1, PSMCT32, 0, 0, 16, 16, texel.data());
    load_image(p, 0, 4, PSMT8H, 0, 0, 256, 256, texel.data());
    p.send();
}

static Packet quads(bool blended, uint64_t texture) {
    Packet p;
    for (uint32_t i = 0; i < 1000; i++) {
        // Register lists put two values in a quadword; 2 and 12 are both even, so no padding is
        // needed.
        p.raw({gif_tag(1, true, kReglist, 2), PRIM | TEX0_1 << 4, blended ? 0x5cu : 0x1cu, texture});
        p.raw({gif_tag(4, true, kReglist, 3), ST | RGBAQ << 4 | XYZF2 << 8});
        for (int c = 0; c < 4; c++) {
            const float x = c & 1, y = c / 2;
            p.raw({st(x, y), rgbaq(0x80000000 | (0x406080u << c)), xyzf2(x * 512, y * 448, i + 1, 0)});
        }
    }
    return p;
}

static Packet triangles(int side) {
    Packet p;
    p.set(TEX0_1, tex0(kTexture, 4, PSMCT32, 8, 8));
    auto vertex = [&](float x, float y, int side_x, int side_y, uint32_t z) {
        // Texture coordinates are multiplied by q, as the synthesizer divides by it again for each
        // pixel.
        const float q = 1 - float(side_x) / 1024; // in perspective, as a model's are
        const uint64_t x16 = uint64_t((x + side_x) * 16), y16 = uint64_t((y + side_y) * 16);
        p.raw({st((x + side_x) / 256 * q, (y + side_y) / 256 * q), std::bit_cast<uint32_t>(q)});
        p.raw({0x80ull << 32 | (0x60 + side_x), 0x80ull << 32 | (0x70 + side_y)});
        p.raw({x16 | y16 << 32, uint64_t{z} << 4});
    };
    for (uint32_t i = 0; i < 200000; i++) {
        const float x = rand() % ((512 - side) * 16) / 16.f, y = rand() % ((448 - side) * 16) / 16.f;
        p.raw({gif_tag(3, true, kPacked, 3) | 1ull << 46 | 0x1bull << 47, ST | RGBAQ << 4 | XYZF2 << 8});
        // Half of a square: side 10 gives 50 pixels and side 32 gives 512. Depth i / 4 ends at
        // 49,999 and so fits in 16 bits.
        vertex(x, y, 0, 0, i / 4);
        vertex(x, y, side, 0, i / 4);
        vertex(x, y, 0, side, i / 4);
    }
    return p;
}

// Every benchmark leaves the middle of the screen painted, and nearer than it was.
static bool drawn() {
    const auto at = [](const Storage &s, uint32_t page) {
        return local + block_address(s, page * 32, 8, 256, 224) + block_offset(s, 256, 224) / 8;
    };
    // The mask leaves out the top byte, which holds texture data even when nothing was drawn. The
    // last quad has depth 999 + 1 = 1000, just enough.
    return *reinterpret_cast<uint32_t *>(at(kStorageCT32, 0)) & 0xffffff &&
           *reinterpret_cast<uint16_t *>(at(kStorageZ16S, kDepth)) >= 1000;
}

static void measure(const char *name, double amount, const char *unit, const Packet &packet) {
    double best = 1e9;
    for (int i = 0; i < 7; i++) {
        prepare();
        // Waits for the preparation to end, so that it isn't counted; the second wait takes in the
        // drawing itself.
        finish();
        const auto from = std::chrono::steady_clock::now();
        gif(packet.words.data(), packet.words.size() / 2);
        finish();
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - from).count());
    }
    if (!drawn()) {
        std::printf("%s: nothing was drawn\n", name);
        std::exit(1);
    }
    std::printf("%-28s %8.2f %s\n", name, amount / best / 1e6, unit);
}

int main() {
    open(local);
    const uint64_t texture = tex0(kTexture, 4, PSMCT32, 8, 8),
                   high = tex0(0, 4, PSMT8H, 8, 8, true, 0, kTexture + 0x400);
    const double fill = 1000. * 512 * 448;
    measure("opaque textured fill", fill, "Mpixel/s", quads(false, texture));
    measure("blended textured fill", fill, "Mpixel/s", quads(true, texture));
    measure("high-range textured fill", fill, "Mpixel/s", quads(false, high));
    measure("50-pixel triangles", 200000, "Mtri/s", triangles(10));
    measure("512-pixel triangles", 200000, "Mtri/s", triangles(32));
    close();
}
