// What a stage and its missions tell the game manager.
#pragma once
#include "prg/gm/unit_types.h"
#include "prg/tl/tik_gallery.h"
#include <cstdint>

constexpr int kLastStoryStage = 9, kStageCount = 12;

// A film's bit of the save's movie_view_flg.
constexpr uint64_t film_bit(uint32_t file) {
    for (const GALLERY_MOVIE &movie : ikgMovie)
        if (movie.file == file)
            return uint64_t{1} << movie.flag;
    return 0;
}

// How the windows are lit until the field's environment takes over.
struct FIRST_LIGHTS {
    float pitch = -0.7853982f, yaw = 0.7853982f;
    float colour[3] = {1, 1, 1};
    float ambient[3] = {0.01f, 0.01f, 0.01f};
    uint8_t sky[3] = {0, 10, 40}; // and fog
};

// The story counts the machines that the player destroys. Enough of them bring the other missions of stages 7
// and 8.
enum KILL_TOTAL {
    KILLS_IGNORED,
    KILLS_ADDED,
    KILLS_STARTED, // The count begins anew with this stage.
    KILLS_JUDGED,  // It is complete with this stage.
};

// Vertical blanks for which the loading screen stays, unless START ends it.
constexpr uint32_t kShortLoading = 391, kLongLoading = 421;

struct FLOW {
    uint32_t loading_wait = kShortLoading;
    int fixed_unit = -1; // The WZ_TYPE that the player flies, where the briefing offers no choice.
    KILL_TOTAL kill_total = KILLS_IGNORED;
    uint64_t models_unlocked = 0; // by a clear in story mode
    bool ending = false;          // A clear completes the story.
    FIRST_LIGHTS lights = {};
};

struct MISSION_FLOW {
    uint32_t title = 0;          // The loading screen's texture set.
    uint64_t films_unlocked = 0; // by a clear in any mode
    int start_scene = 0;         // its row
};
