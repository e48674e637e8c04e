// Films of the disc.
#include "console/graph.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_pad.h"
#include "prg/ima/moo_tgs/moo.h"
#include "prg/show/show.h"
#include <unistd.h>

void show_film(int) {
    MOVIE_PARAM request = {};
    request.FP = CmnGetCdlFile(file_number(shown_file));
    request.AbortButton = PAD_START;
    request.PauseButton = PAD_SELECT;
    request.BufferAddress = CmnGetMovieBufAddr();
    sceGsSyncPath(0, 0);
    mooPlayMovie(&request);
    _exit(0);
}
