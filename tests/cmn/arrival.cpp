// Started by the boot program in place of OPENER: the shared block has to have arrived byte for byte.
#include "console/machine.h"
#include "prg/cmn/csystem.h"
#include "prg/mf/defaults.h"

alignas(8) static uint8_t left[kSharedBlockSize];

int main() {
    CmnInit(0);
    setDefaultSaveData(reinterpret_cast<CMN_SAVE_DATA *>(left));
    setDefaultGlobalData(reinterpret_cast<CMN_GLOBAL_DATA *>(left + 0x2000));
    const auto *arrived = reinterpret_cast<const uint8_t *>(kSharedBlock);
    for (size_t i = 0; i < sizeof left; i++)
        if (arrived[i] != left[i])
            machine::stop("byte %zu of the shared block is %u in place of %u", i, arrived[i], left[i]);
    return 0;
}
