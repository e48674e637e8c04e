// The game manager: the process that leads a stage program from its loading screen to its end.
#pragma once
#include <cstdint>

enum GM_STEP : uint16_t {
    GM_BEGINNING,
    GM_START_EVENT,
    GM_START_TO_GAME,
    GM_GAME,
    GM_GAME_TO_MIDDLE,
    GM_MIDDLE_EVENT,
    GM_MIDDLE_TO_GAME,
    GM_GAME_TO_CLEAR,
    GM_CLEAR_EVENT,
    GM_GAME_OVER,
    GM_RESULT,
    GM_CLOSE,
};
extern GM_STEP GmStep;

// Where the player goes from here. It is set when the manager closes.
enum GM_RTC : uint16_t { RTC_NEXT_STAGE = 0, RTC_TITLE = 2, RTC_EXTRA_BRIEFING, RTC_RETRY };
extern GM_RTC GmRtc;

// The whole life of a stage program, up to the start of the next one.
[[noreturn]] void GmPlayStage(const struct STAGE &stage);

// The disc path of the program that GmRtc stands for.
const char *GmNextProgram();
