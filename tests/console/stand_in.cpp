// The programs of play_test: the boot program hands 16 KB over, the next one tells what arrived, and what its
// player does; then it does what ACT says.
#include "console/card.h"
#include "console/clock.h"
#include "console/exec.h"
#include "console/graph.h"
#include "console/gs/registers.h"
#include "console/machine.h"
#include "console/pad.h"
#include "console/panel.h"
#include "console/thread.h"
#include "prg/cmn/csystem.h"
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

static uint32_t *const kBlock = reinterpret_cast<uint32_t *>(kSharedBlock);
constexpr uint32_t kWords = kSharedBlockSize / 4;

static void tell_pads() {
    static uint8_t last[2][kPadReport];
    for (int port = 0; port < 2; ++port) {
        uint8_t now[kPadReport];
        if (!scePadRead(port, 0, now) || std::memcmp(now, last[port], sizeof now) == 0)
            continue;
        std::memcpy(last[port], now, sizeof now);
        std::printf("%u pad %d: %02x%02x %d\n", CmnVSyncCnt, port + 1, now[2], now[3], now[6]);
    }
}

static int card_result() {
    int command, result;
    sceMcSync(0, &command, &result);
    return result;
}

static void tell_card() {
    static int last[4] = {-1};
    int type, free, format;
    sceMcGetInfo(0, 0, &type, &free, &format);
    const int now[4] = {card_result(), type, free > 0, format};
    if (std::memcmp(now, last, sizeof now) != 0)
        std::printf("%u card: %d %d %d %d\n", CmnVSyncCnt, now[0], now[1], now[2], now[3]);
    std::memcpy(last, now, sizeof now);
}

// One more file than there were.
static void leave_file() {
    int type, free, format;
    sceMcGetInfo(0, 0, &type, &free, &format); // No file is on a card that nobody has looked at.
    card_result();
    McEntry list[10];
    sceMcGetDir(0, 0, "/file*", 0, 10, list);
    const int count = card_result();
    sceMcOpen(0, 0, ("/file" + std::to_string(count)).c_str(), kMcForWriting | kMcCreate);
    card_result();
    sceMcClose(0);
    std::printf("files: %d, then %d\n", count, card_result());
}

// A picture with a value of its own for every pixel, and a round that shows the screen's shape.
static void show_picture() {
    constexpr int kWidth = 512, kHeight = 448;
    static uint32_t pixels[kHeight][kWidth];
    for (int y = 0; y < kHeight; ++y)
        for (int x = 0; x < kWidth; ++x) {
            const float dx = (x - 256) / 256.0f * 4 / 3, dy = (y - 224) / 224.0f;
            pixels[y][x] =
                uint32_t(x / 2 | y / 2 << 8) | (dx * dx + dy * dy < 0.8f ? 0xff0000 : 0) | 0x80000000;
        }
    GsImage image;
    sceGsSetDefLoadImage(&image, 0, kWidth / 64, gs::PSMCT32, 0, 0, kWidth, kHeight);
    sceGsExecLoadImage(&image, pixels);
    GsDispEnv screen;
    sceGsSetDefDispEnv(&screen, gs::PSMCT32, kWidth, kHeight, 0, 0);
    sceGsPutDispEnv(&screen);
}

int main(int, char **arguments) {
    const std::string act = std::getenv("ACT");
    if (std::strcmp(arguments[0], "RODA_482.17") == 0) {
        CmnInit(1);
        for (uint32_t i = 0; i < kWords; ++i)
            kBlock[i] = i * 0x9e3779b9;
        CmnExecElf("cdrom0:\\ELF\\OPENER.ELF;1");
    }
    CmnInit(0);
    uint32_t wrong = 0;
    for (uint32_t i = 0; i < kWords; ++i)
        wrong += kBlock[i] != i * 0x9e3779b9;
    std::printf("%s: %u words differ\n", arguments[0], wrong);
    std::fflush(stdout);

    for (int port = 0; port < 2; ++port) {
        scePadGetState(port, 0);
        sceGsSyncV(0);
        scePadSetMainMode(port, 0, 1, 1);
    }
    while (CmnVSyncCnt < 10) {
        sceGsSyncV(0);
        tell_pads();
    }
    if (act == "crash") {
        StartThread(
            "helper", [](void *) { std::raise(SIGABRT); }, nullptr);
        sceGsSyncV(0);
    }
    if (act == "next" && machine::panel().starts == 3) {
        std::puts("back again");
        return 0;
    }
    if (act == "next")
        CmnExecElf("cdrom0:\\ELF\\NOWHERE.ELF;1");
    if (act == "picture")
        show_picture();
    if (act == "stop")
        machine::stop("something is wrong");
    if (act == "card")
        leave_file();
    while (act != "end") {
        sceGsSyncV(0);
        tell_pads();
        if (act == "card")
            tell_card();
        std::fflush(stdout);
    }
    std::fflush(stdout);
}
