// Stands for a program that is started in a played test (player.h): it says what it has been left.
#include "prg/cmn/csystem.h"
#include <cstdio>

int main(int, char **arguments) {
    CmnInit(0);
    const CMN_GLOBAL_DATA &global = *CmnGlobalData;
    const SYSTEM_DATA &options = CmnSaveData->system;
    std::printf("%s: flg %x, stage %d, unit %x, extra unit %u, ", arguments[0], global.flg,
                CmnSaveData->story.current_stage, global.player_wzid, global.extra_player_wzno);
    std::printf("keys %u, volume %u, music %d, mono %d, vibration %d, auto-save %d\n",
                options.key_config_type, options.se_volume, !options.bgm_off, options.mono,
                options.vibration_on, options.autosave_on);
    std::fflush(stdout);
}
