// The missions of the extra mode, and their outlines: pictures that are laid over one another while a voice
// speaks. The disc's recipes paint and speak by the same table.
#pragma once
#include "disc/files.h"
#include "prg/xb/xik_tex.h"
#include <span>

// At most one entry is taken in a frame, so one whose time has already passed comes right after the one
// before.
struct OUTLINE_ENTRY {
    int time = 0;     // frames from the outline's start
    int picture = -1; // none
    bool blinks = false;
    float z = 0; // 0 puts it in front of the entries before it
};
constexpr int kOutlineEntries = 10;
constexpr bool BLINKS = true;

struct EXTRA_MISSION {
    int rtc;       // XbRtc
    int voice;     // from the first entry on, and cut off after the last
    uint32_t file; // the outline's texture set
    OUTLINE_ENTRY outline[kOutlineEntries];
};

// clang-format off
inline constexpr EXTRA_MISSION ikgXB_QUIRMission[kMostMissions] = {
    {1, 108, FILE_SS_QUIR0_XTS,
     {{30, 448}, {53, 449, BLINKS}, {172, 449}, {0, 450, BLINKS}, {424, 451}, {460, 452, BLINKS}, {790}}},
    {3, 109, FILE_SS_QUIR1_XTS,
     {{30, 457}, {10, 458, BLINKS}, {141, 458}, {0, 460, BLINKS}, {611, 459}, {660, 461, BLINKS}, {950}}},
    {5, 110, FILE_SS_QUIR2_XTS,
     {{30, 468}, {115, 469, BLINKS}, {286, 471}, {296, 472, BLINKS}, {305, 473, BLINKS}, {496, 468}, {508, 469},
      {519, 470, BLINKS}, {710}}},
    {7, 112, FILE_SS_WZ_XTS,
     {{30, 474}, {101, 478}, {111, 479, BLINKS}, {115, 476, BLINKS}, {365}}},
    {8, 111, FILE_SS_WZ_XTS,
     {{30, 474}, {101, 475}, {111, 477, BLINKS}, {115, 476, BLINKS}, {385}}},
};
inline constexpr EXTRA_MISSION ikgXB_VORXMission[kExtraStages] = {
    {2, 113, FILE_SS_VORX0_XTS,
     {{30, 442}, {9, 443, BLINKS, -400}, {120, 443, false, -350}, {0, 445, BLINKS, -300}, {211, 445, false, -250},
      {0, 444, BLINKS}, {322, 446}, {340, 447, BLINKS}, {780}}},
    {4, 114, FILE_SS_VORX1_XTS,
     {{30, 453}, {60, 454, BLINKS}, {371, 454}, {0, 455, BLINKS}, {561, 456}, {575, 461, BLINKS}, {1025}}},
    {6, 115, FILE_SS_VORX2_XTS,
     {{30, 462}, {60, 463, BLINKS}, {211, 463}, {0, 464, BLINKS}, {441, 465}, {451, 466, BLINKS},
      {460, 467, BLINKS}, {780}}},
};
// clang-format on

// The missions of each side, indexed by its kind.
inline constexpr std::span<const EXTRA_MISSION> kMissions[2] = {ikgXB_VORXMission, ikgXB_QUIRMission};

// What plays while a side's mission and unit are chosen.
constexpr int kSideMusic[2] = {87, 84};
