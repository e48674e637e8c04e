// Films of the disc.
#include "console/graph.h"
#include "prg/cmn/cfront.h"
#include "prg/cmn/pax_pad.h"
#include "prg/show/show.h"
#include <unistd.h>

// Plays the chosen film, which SELECT pauses, and then ends the program without returning to the
// frame loop.
void show_film(int) {
    MOVIE_PARAM film;
    front_film(&film, file_number(shown_file));
    film.PauseButton = PAD_SELECT;
    sceGsSyncPath(0, 0);
    mooPlayMovie(&film);
    _exit(0);
}
