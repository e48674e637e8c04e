// What the programs between battles share, the title program and the briefings: how they start, the processes
// that every frame needs, and their display.
#pragma once
#include "prg/cmn/csave.h"
#include "prg/ima/moo_tgs/moo.h"
#include <cstdint>

// Everything that comes before the program's manager: heap, shared block, sound, graphics, loading.
void front_start(int sound_pattern);
// With the manager and the texture areas there: an empty picture, so that frames can go on from one.
void front_first_frame();

void entryInitSysProc();
void cutSysProc();

// Display mode, lights and window 0; again after a film or a model.
void front_display();

// Speakers and the effects' volume as the options say.
void front_sound(const SYSTEM_DATA &options);

// A film of the disc, which START ends.
void front_film(MOVIE_PARAM *film, uint32_t file_no);
