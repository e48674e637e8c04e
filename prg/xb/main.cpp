// BN_PLN, the extra mode's briefing: it sets the system up, runs its frames until its manager ends them,
// leaves the player's choice in the shared block, and starts the stage.
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_main.h"
#include "prg/xb/xbmanager.h"
#include <cstdlib>

// This table is indexed by XbRtc.
static const struct {
    const char *path;
    uint32_t flg;
} kNext[] = {
    {"cdrom0:\\ELF\\OPENER.ELF;1", 0},
    {"cdrom0:\\ELF\\BONUS1.ELF;1", GLB_QUIR},
    {"cdrom0:\\ELF\\BONUS1.ELF;1", GLB_VORX},
    {"cdrom0:\\ELF\\BONUS2.ELF;1", GLB_QUIR},
    {"cdrom0:\\ELF\\BONUS2.ELF;1", GLB_VORX},
    {"cdrom0:\\ELF\\BONUS3.ELF;1", GLB_QUIR},
    {"cdrom0:\\ELF\\BONUS3.ELF;1", GLB_VORX},
    {"cdrom0:\\ELF\\BONUS3.ELF;1", GLB_QUIR | GLB_SHAM_XO1},
    {"cdrom0:\\ELF\\BONUS3.ELF;1", GLB_QUIR | GLB_SHAM_QU1},
};

static void set_up() {
    front_start(0);
    XbInitExtraBriefingManager();
    XbInitDraw();
    front_texture_areas(200);
    front_first_frame();
}

// KEPT: a weather is also stored on the way back to the title, where none has been chosen.
static uint32_t weather() {
    if (XbFlg & GLB_WEATHER)
        return XbFlg & GLB_WEATHER;
    const int percent = std::rand() % 100;
    return weather_flag(percent >= 80 ? WEATHER_EVENING : percent >= 50 ? WEATHER_HAZY : WEATHER_CLEAR);
}

static void leave_choice(CMN_GLOBAL_DATA *global) {
    constexpr uint32_t kOurs = GLB_QUIR | GLB_VORX | GLB_SHAM_XO1 | GLB_SHAM_QU1 | GLB_WEATHER;
    global->flg = (global->flg & ~kOurs) | kNext[XbRtc].flg | weather();
    global->extra_player_wzno = XbExWzNo;
    global->player_wzid = XbPlayerWzId;
}

int main() {
    set_up();
    while (CmnProcMan())
        ;
    paxRelease();
    CmnCloseFbMan();
    leave_choice(CmnGlobalData);
    CmnExecElf(kNext[XbRtc].path);
}
