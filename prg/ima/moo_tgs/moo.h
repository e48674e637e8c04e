// Films: one at a time, over the whole screen and with its sound, while the game stands still.
#pragma once
#include "prg/cmn/cdfile.h"
#include <cstdint>

struct MOVIE_PARAM {
    CDFILE *FP;                  // the film on the disc (CmnGetCdlFile); null: `File` names it
    char File[256];              // "cdrom0:dir/name", or a path on the host that the game is developed on
    int32_t Mode, Width, Height; // not looked at: the film knows its size
    uint32_t PauseButton;        // masks of buttons (pax_pad.h)
    uint32_t AbortButton;
    uint32_t ReplayButton;
    uint8_t *BufferAddress; // work memory (CmnGetMovieBufAddr); null: taken from the heap
    // These are ignored too: the machine is always set up.
    int32_t LoadModule, PadInitialize, CDInitialize, SpuInitialize, GSInitialize;
};

// Play it to its end, or until a button of `AbortButton` is pressed, from the eleventh picture on. Gives the
// buttons of `AbortButton` that ended it or were held at its end, 0 for none, and -1 when there is no such
// film.
//
// Before it, wait for the graphics path (sceGsSyncPath); after it, call CmnSetVSyncCntCallback and set the
// display mode again. Programs that show films link with `films`.
int mooPlayMovie(MOVIE_PARAM *mp);
