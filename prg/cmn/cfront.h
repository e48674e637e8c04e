// What the programs between battles share, the title program and the briefings: how they start, the processes
// that every frame needs, and their display.
#pragma once
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csave.h"
#include "prg/ima/moo_tgs/moo.h"
#include <cstdint>

// Sets up all that comes before the program's manager: heap, shared block, sound, graphics and loading.
void front_start(int sound_pattern);
// Draws an empty first picture for the following frames to go on from. The manager and the texture areas must
// exist.
void front_first_frame();

// Chooses the set of processes that every frame needs. In a stage the frame begins after the manager has run,
// and the cameras go on in a pause.
enum SYS_PROCESSES { kFrontProcesses, kStageProcesses };
void entryInitSysProc(SYS_PROCESSES kind = kFrontProcesses);
void cutSysProc(SYS_PROCESSES kind = kFrontProcesses);

// A manager calls the first of these before it adds the program's own processes, and the second to end the
// frames. They take the random numbers over from the program before, and hand them on to the next.
void front_begin();
void front_close(void (*close_user)());

constexpr uint32_t kFrontManagerId = kProcAlsoPaused | 0x01000000;

// A program whose only work is its menus hands these functions to the shared manager, which calls one of them
// in every frame.
struct FRONT_MENUS {
    void (*reset_draw)();
    void (*init)(), (*start)(), (*close)();
    int (*check)(); // 0 once the player has chosen
};
struct FRONT_MANAGER { // its work area
    uint8_t end_code;
    uint8_t job; // the progress within the step
    uint16_t time_cnt;
};
enum { FRONT_BEGINNING, FRONT_MENU, FRONT_CLOSE };
void front_manager(const FRONT_MENUS &menus, uint16_t *step, uint16_t *frame_cnt);

// Such a program has three texture areas: two for its screens, and a spare one. These are their boundaries.
constexpr uint32_t kFrontAreas[] = {0x310000, 0x374000, 0x3F1000, 0x400000};
void front_texture_areas(uint32_t pictures);

// Sets the display mode, the lights and window 0. It has to be called again after a film or a model was
// shown.
void front_display();

// Sets the speakers and the effects' volume as the options say, or only that part of it.
void front_sound(const SYSTEM_DATA &options, float part = 1);

// Fills in the request for a film of the disc, which START can end.
void front_film(MOVIE_PARAM *film, uint32_t file_no);
// Plays a film from within a frame, until it ends or one of these buttons is pressed. Then frames go on.
void front_play_film(uint32_t file_no, uint32_t buttons);
