// The programs of play_test: the boot program hands 16 KB over, the next one tells what arrived, and what its
// player does; then it does what ACT says.
#include "console/clock.h"
#include "console/exec.h"
#include "console/machine.h"
#include "console/pad.h"
#include "console/thread.h"
#include "prg/cmn/csystem.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

// One program plays both roles, told apart by arguments[0]. Under the boot name it fills the
// shared block with a computed pattern and starts OPENER; under another name it recomputes that
// pattern and counts the words that differ. It then sets up both pads, prints their changes, and
// lets ACT pick how it goes on.
static uint32_t *const kBlock = reinterpret_cast<uint32_t *>(kSharedBlock);
constexpr uint32_t kWords = kSharedBlockSize / 4;

static void tell_pads() {
    static uint8_t last[2][kPadReport];
    for (int port = 0; port < 2; ++port) {
        uint8_t now[kPadReport];
        // A failed read or an unchanged report prints nothing; last starts as zeros, so an
        // all-zero first report is silent too.
        if (!scePadRead(port, 0, now) || std::memcmp(now, last[port], sizeof now) == 0)
            continue;
        std::memcpy(last[port], now, sizeof now);
        std::printf("%u pad %d: %02x%02x %d\n", CmnVSyncCnt, port + 1, now[2], now[3], now[6]);
    }
}

int main(int, char **arguments) {
    const std::string act = std::getenv("ACT");
    if (std::strcmp(arguments[0], "RODA_482.17") == 0) {
        CmnInit(1);
        // The product wraps at 32 bits, so words 0, 1 and 2 hold 0, 0x9e3779b9 and 0x3c6ef372, and
        // a shifted block shows.
        for (uint32_t i = 0; i < kWords; ++i)
            kBlock[i] = i * 0x9e3779b9;
        CmnExecElf("cdrom0:\\ELF\\OPENER.ELF;1");
    }
    CmnInit(0);
    uint32_t wrong = 0;
    for (uint32_t i = 0; i < kWords; ++i)
        wrong += kBlock[i] != i * 0x9e3779b9;
    std::printf("%s: %u words differ\n", arguments[0], wrong);
    // Flushed now because an abort below may drop buffered output.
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
            "helper", [](void *) { std::abort(); }, nullptr);
        sceGsSyncV(0);
    }
    if (act == "next")
        CmnExecElf("cdrom0:\\ELF\\NOWHERE.ELF;1");
    if (act == "stop")
        machine::stop("something is wrong");
    while (act != "end") {
        sceGsSyncV(0);
        tell_pads();
        std::fflush(stdout);
    }
    std::fflush(stdout);
}
