// The front programs' films. They stand apart from cfront.cpp so that a program without films needn't link
// the player.
#include "console/graph.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_main.h"
#include "prg/cmn/pax_pad.h"

void front_film(MOVIE_PARAM *film, uint32_t file_no) {
    *film = {};
    film->FP = CmnGetCdlFile(file_no);
    film->Width = 640;
    film->Height = 480;
    film->AbortButton = PAD_START;
    film->BufferAddress = CmnGetMovieBufAddr();
}

void front_play_film(uint32_t file_no, uint32_t buttons) {
    paxMainDraw();
    sceGsSyncPath(0, 0);
    MOVIE_PARAM film;
    front_film(&film, file_no);
    film.AbortButton = buttons;
    mooPlayMovie(&film);
    CmnSetVSyncCntCallback();
    paxMainBegin();
    front_display();
}
