// PLANS1 to PLANS9, the briefings: two films and a menu, and then the stage, with the unit that the player
// chose.
#include "prg/bf/bfbuild.h"
#include "prg/bf/bfmanager.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_main.h"

static void set_up() {
    front_start(1);
    BfInitBriefingManager();
    BfInitDraw();
    CmnInitFbMan(1);
    CmnEntryFbArea(0, 1000, paxCrtGetFrameInfo()->user_top, 0x400000, 0, 0);
    CmnSetCurrentFbArea(0);
    front_first_frame();
}

int main() {
    set_up();
    while (CmnProcMan())
        ;
    paxRelease();
    CmnCloseFbMan();
    CmnGlobalData->player_wzid = BfPlayerWzId;
    CmnExecElf(BfBuild->stage_program);
}
