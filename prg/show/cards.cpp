// The memory-card dialogs.
#include "disc/files.h"
#include "prg/cmn/cik_mcard.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/show/show.h"
#include <unistd.h>

// Opens a memory-card dialog on frame 0, runs it with the sound in every frame, and exits once
// CikMCARD_check gives true.
void show_card(int (*start)(), int frame) {
    if (frame == 0) {
        CikStageSetting(0);
        load_textures(FILE_SA_MC15_XTS);
        CikMCARD_open("option", 1);
        start();
    }
    CikMCARD_main();
    CikSoundMain();
    if (CikMCARD_check())
        _exit(0);
}
