// The sound driver with all it can be asked for at once: 26 voices and two streams.
#include "console/clock.h"
#include "console/disc.h"
#include "console/machine.h"
#include "console/sound.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include <algorithm>
#include <cstdio>
#include <ctime>

// Fills the driver with work, lets it settle for ten blanks, then takes std::clock() around 600
// calls of CikSoundMain(), one for each vertical blank. The clock counts processor time, not time
// that is slept away. The load is checked after the timing, because voices or streams that ended
// early would make the figure too low.
int main() {
    disc_insert(DISC_FOLDER "/campaign.iso");
    CmnInitCdLoad();
    CikLoadSoundModule();
    CikInitSoundModule();
    CikStageSetting(2);
    CikSDStream_start(79, 0);
    CikVOICE_start(108, 1);

    uint8_t reply[64];
    const uint32_t none[4] = {};
    sound::call(0x80D0, none, sizeof none, reply);
    for (uint32_t buffer = 0; buffer < 2; ++buffer) {
        MSInBuffer messages = {sizeof messages, 0, {}};
        for (int i = 0; i < 13; ++i)
            sceMSIn_PutHsMsg(&messages,
                             {0xFD, 0x10, uint8_t(i), SE_JET + 1, uint8_t(buffer * 16 + i), 0x50, 0});
        // The reply begins with the address of the first buffer; the second lies 0x400 bytes
        // further on.
        sound::transfer(*reinterpret_cast<uint32_t *>(reply) + buffer * 0x400, &messages, sizeof messages);
    }
    for (int i = 0; i < 10; ++i) {
        CikSoundMain();
        sceGsSyncV(0);
    }

    constexpr int kBlanks = 600;
    const std::clock_t start = std::clock();
    for (int i = 0; i < kBlanks; ++i) {
        CikSoundMain();
        sceGsSyncV(0);
    }
    const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;

    long voices = 0;
    for (const uint32_t status : {0x80B1, 0x80B2}) {
        sound::call(status, none, sizeof none, reply);
        voices += std::count(reply, reply + 16, 1);
    }
    if (voices != 26 || !CikSDStream_check(79) || !CikSDStream_check(108))
        machine::stop("the load wasn't full to the end");
    // 600 blanks are 10 seconds, so 0.5 s of processor time prints as 5 %.
    std::printf("%-28s %8.2f %% of a core\n", "sound, 26 voices, 2 streams",
                seconds / (kBlanks / 60.0) * 100);
}
