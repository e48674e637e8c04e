// The nine briefing programs are one program; this table is all that tells them apart.
#pragma once
#include "disc/files.h"
#include <cstdint>

// What the force comparison can show.
enum BRF_UNIT {
    BRF_NOBODY = -1,
    BRF_TAV,
    BRF_JOW,
    BRF_BUQ,
    BRF_CARRIER,
    BRF_JET,
    BRF_WING, // flies in the jet's place in the other mission
    BRF_ZN,
    BRF_JOW_ZUD, // where both wingmen fly one
    BRF_JOW_WOX,
    BRF_UNITS
};
constexpr int kBrfSlots = 5;

// The rows of the TAV's picture of arms. The first three are also the sets of the weapon set-up.
enum BRF_ARM { BRF_RIFLE, BRF_BAZOOKA, BRF_HAMMER, BRF_VULCAN, BRF_SABER, BRF_NO_ARM };
constexpr int kBrfSets = 3;

struct BF_BUILD {
    const char *stage_program;
    uint32_t textures, briefing_movie, stage_movie;
    const char *map_key, *orders_key; // among its textures
    int units;
    BRF_UNIT roster[kBrfSlots];
    uint32_t id_base;               // the player's unit, with the first set of weapons
    bool weapon_setup = true;       // whether the player may choose the weapons
    BRF_ARM fixed_arm = BRF_RIFLE;  // what the TAV carries if not
    uint32_t other_stage_movie = 0; // the film before the other mission; 0 if there is only one
};

// clang-format off
inline constexpr BF_BUILD kBfBuilds[] = {
    {"cdrom0:\\ELF\\CAMPN1.ELF;1", FILE_BRF01_XTS, FILE_BRI01_PSS, FILE_MOVIE01_PSS, "bri_m_16_st1", "bri_m_16_st1a",
     1, {BRF_TAV}, 0x20000, false, BRF_NO_ARM},
    {"cdrom0:\\ELF\\CAMPN2.ELF;1", FILE_BRF02_XTS, FILE_BRI02_PSS, FILE_MOVIE02_PSS, "bri_m_16_st2", "bri_m_16_st2a",
     4, {BRF_TAV, BRF_JOW, BRF_BUQ, BRF_CARRIER}, 0x20000},
    {"cdrom0:\\ELF\\CAMPN3.ELF;1", FILE_BRF03_XTS, FILE_BRI03_PSS, FILE_MOVIE03_PSS, "bri_m_16_st3", "bri_m_16_st3a",
     4, {BRF_TAV, BRF_JOW, BRF_BUQ, BRF_CARRIER}, 0x20000},
    {"cdrom0:\\ELF\\CAMPN4.ELF;1", FILE_BRF04_XTS, FILE_BRI04_PSS, FILE_MOVIE04_PSS, "bri_m_16_st4", "bri_m_16_st4a",
     3, {BRF_TAV, BRF_JOW, BRF_BUQ}, 0x20000},
    {"cdrom0:\\ELF\\CAMPN5.ELF;1", FILE_BRF05_XTS, FILE_BRI05_PSS, FILE_MOVIE05_PSS, "bri_m_16_st5", "bri_m_16_st5a",
     1, {BRF_TAV}, 0x30000, false},
    {"cdrom0:\\ELF\\CAMPN6.ELF;1", FILE_BRF06_XTS, FILE_BRI06_PSS, FILE_MOVIE06_PSS, "bri_m_16_st6", "bri_m_16_st6a",
     4, {BRF_TAV, BRF_JOW, BRF_BUQ, BRF_CARRIER}, 0x30000, false},
    {"cdrom0:\\ELF\\CAMPN7.ELF;1", FILE_BRF07_XTS, FILE_BRI07_PSS, FILE_MOVIE07A_PSS, "bri_m_16_st7", "bri_m_16_st7a",
     5, {BRF_TAV, BRF_JOW, BRF_BUQ, BRF_JET, BRF_CARRIER}, 0x20000, true, BRF_RIFLE, FILE_MOVIE07B_PSS},
    {"cdrom0:\\ELF\\CAMPN8.ELF;1", FILE_BRF08_XTS, FILE_BRI08_PSS, FILE_MOVIE08_PSS, "bri_m_16_st8", "bri_m_16_st8a",
     4, {BRF_TAV, BRF_JOW, BRF_BUQ, BRF_JET}, 0x20000, true, BRF_RIFLE, FILE_MOVIE08_PSS},
    {"cdrom0:\\ELF\\CAMPN9.ELF;1", FILE_BRF09_XTS, FILE_BRI09_PSS, FILE_MOVIE09_PSS, "bri_m_16_st9", "bri_m_16_st9a",
     4, {BRF_TAV, BRF_JOW_ZUD, BRF_JOW_WOX, BRF_ZN}, 0x00000},
};
// clang-format on

extern const BF_BUILD *BfBuild; // this program's row
