// OPENER, the title program: it sets the system up, runs its frames until its manager ends them, and starts
// the program that the player chose.
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_main.h"
#include "prg/tl/tlmanager.h"

static const char *const kBriefings[] = {
    "cdrom0:\\ELF\\PLANS1.ELF;1", "cdrom0:\\ELF\\PLANS2.ELF;1", "cdrom0:\\ELF\\PLANS3.ELF;1",
    "cdrom0:\\ELF\\PLANS4.ELF;1", "cdrom0:\\ELF\\PLANS5.ELF;1", "cdrom0:\\ELF\\PLANS6.ELF;1",
    "cdrom0:\\ELF\\PLANS7.ELF;1", "cdrom0:\\ELF\\PLANS8.ELF;1", "cdrom0:\\ELF\\PLANS9.ELF;1",
};

static void set_up() {
    front_start(0);
    TlInitTitleManager();
    TlInitDraw();
    front_texture_areas(300);
    front_first_frame();
}

// The path of the program that TlRtc asks for; the shared block tells it the mode.
static const char *next_program() {
    uint32_t mode = GLB_STORY;
    const char *path;
    if (TlRtc == 11) {
        mode = GLB_EXTRA;
        path = "cdrom0:\\ELF\\BN_PLN.ELF;1";
    } else if (TlRtc >= 2) {
        mode = GLB_SINGLE_STAGE;
        path = kBriefings[TlRtc - 2];
    } else {
        // A new game takes the old one's place once its first stage has been won.
        path = kBriefings[TlRtc == 0 ? 0 : CmnSaveData->story.current_stage];
    }
    uint32_t &flg = CmnGlobalData->flg;
    flg = (flg & ~(GLB_FIRST_START | GLB_STORY | GLB_SINGLE_STAGE | GLB_EXTRA)) | mode;
    return path;
}

int main() {
    set_up();
    while (CmnProcMan())
        ;
    paxRelease();
    CmnCloseFbMan();
    CmnExecElf(next_program());
}
