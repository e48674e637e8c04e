// Stands for the programs that OPENER starts: it says what it has been left.
#include "prg/cmn/csystem.h"
#include <cstdio>

int main(int, char **arguments) {
    CmnInit(0);
    const SYSTEM_DATA &options = CmnSaveData->system;
    std::printf("%s: mode %x, stage %d, keys %u, volume %u, music %d, mono %d, vibration %d, auto-save %d\n",
                arguments[0], CmnGlobalData->flg, CmnSaveData->story.current_stage, options.key_config_type,
                options.se_volume, !options.bgm_off, options.mono, options.vibration_on, options.autosave_on);
    std::fflush(stdout);
}
