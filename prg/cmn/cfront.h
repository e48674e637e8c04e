// What the programs between battles share, the title program and the briefings: how they start, the processes
// that every frame needs, and their display.
#pragma once
#include "prg/cmn/cprocman.h"
#include "prg/cmn/csave.h"
#include "prg/ima/moo_tgs/moo.h"
#include <cstdint>

// Everything that comes before the program's manager: heap, shared block, sound, graphics, loading.
void front_start(int sound_pattern);
// With the manager and the texture areas there: an empty picture, so that frames can go on from one.
void front_first_frame();

// The processes that every frame needs. In a stage the frame begins after the manager has run, and the
// cameras go on in a pause.
enum SYS_PROCESSES { kFrontProcesses, kStageProcesses };
void entryInitSysProc(SYS_PROCESSES kind = kFrontProcesses);
void cutSysProc(SYS_PROCESSES kind = kFrontProcesses);

// A manager's first step, up to the program's own processes; and its last one, which ends the frames. The
// random numbers go on from the program before, and to the next.
void front_begin();
void front_close(void (*close_user)());

constexpr uint32_t kFrontManagerId = kProcAlsoPaused | 0x01000000;

// The manager process of a program whose only work is its menus: in every frame, one step of their life.
struct FRONT_MENUS {
    void (*reset_draw)();
    void (*init)(), (*start)(), (*close)();
    int (*check)(); // 0 once the player has chosen
};
struct FRONT_MANAGER { // its work area
    uint8_t end_code;
    uint8_t job; // how far the step is
    uint16_t time_cnt;
};
enum { FRONT_BEGINNING, FRONT_MENU, FRONT_CLOSE };
void front_manager(const FRONT_MENUS &menus, uint16_t *step, uint16_t *frame_cnt);

// The texture areas of such a program: two for its screens, each for so many pictures, and one that is spare.
// These are the addresses between them.
constexpr uint32_t kFrontAreas[] = {0x310000, 0x374000, 0x3F1000, 0x400000};
void front_texture_areas(uint32_t pictures);

// Display mode, lights and window 0; again after a film or a model.
void front_display();

// Speakers and the effects' volume as the options say.
void front_sound(const SYSTEM_DATA &options);

// A film of the disc, which START ends.
void front_film(MOVIE_PARAM *film, uint32_t file_no);
// Play it from within a frame, until it ends or one of these buttons is pressed. Then frames go on.
void front_play_film(uint32_t file_no, uint32_t buttons);
