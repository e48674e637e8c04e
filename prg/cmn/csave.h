// The shared block: the save image and the data handed from program to program. It lies at the end of main
// memory, survives every change of program, and its save image is the file on the memory card, byte for byte.
#pragma once
#include <cstddef>
#include <cstdint>

constexpr uintptr_t kSharedBlock = 0x1FFC000;
constexpr size_t kSharedBlockSize = 0x4000;

struct SYSTEM_DATA {
    uint32_t key_config_type;
    uint32_t se_volume;
    int32_t bgm_off;
    int32_t mono;
    int32_t vibration_on;
    int32_t autosave_on;
    uint64_t movie_view_flg; // a bit per film that the gallery shows
    uint64_t wz_view_flg;    // a bit per unit that the model viewer shows
    uint32_t wz_license_flg; // a bit per unit that may be flown in extra mode
    uint32_t reserved;
};

struct PILOT_SKILL {
    uint32_t level, exp_point;
};

struct RECORD_DATA {
    uint32_t stage_clear_time; // frames, at least 1; all ones: never cleared
    uint32_t wz_destroy_cnt;
    uint32_t battleship_destroy_cnt;
    uint32_t komono_destroy_cnt;
    uint32_t life_remain;
    uint32_t mission_achieve_rate;
    uint32_t veltrix_sense_rank; // 1 to 24, 0 for none
    uint32_t reserved;
};

// The bits of STORY_GAME_DATA::flg. Those from 0x10 to 0x100 are set by the missions' scripts.
enum : uint32_t {
    STORY_COMPLETED = 0x1,
    STORY_YUB_BEATEN_ON_ROAD = 0x10, // in stage 2
    STORY_YUB_BEATEN_AT_BASE = 0x20, // in stage 3
    STORY_PUX_BEATEN = 0x40,
    STORY_THIRD_YW2_BEATEN = 0x80,
    STORY_LEAD_FIGHTER_BEATEN = 0x100,
    STORY_MANY_DESTROYED = 0x1000,      // kManyDestroyed machines, by the end of stage 6
    STORY_ALTERNATIVE_CLEARED = 0x2000, // the other mission of stage 7 or 8
};
constexpr uint32_t kManyDestroyed = 18;

struct STORY_GAME_DATA {
    uint32_t flg;
    uint16_t current_stage; // what continuing the story plays, 0 to 8
    int16_t clear_stage;    // the highest cleared, -1 for none
    PILOT_SKILL zud_skill, pelnor_skill;
    RECORD_DATA record[9][2];        // by stage; the last and the best
    uint32_t total_veltrix_sense[2]; // the last and the best
    uint32_t wz_destroy_total_for_qh;
};

struct FORCE_SKILL {
    uint32_t point, rank, wz_destroy_total, reserved;
};

// The bits of EXTRA_GAME_DATA::flg. Opening the second duel opens the first as well.
enum : uint32_t { FIRST_DUEL_OPEN = 0x1, BOTH_DUELS_OPEN = 0x2 };

// The image has room for the records of so many machines.
constexpr int kSavedUnits = 21;

struct EXTRA_GAME_DATA {
    uint32_t flg;
    RECORD_DATA record[kSavedUnits][3][2]; // by unit number and extra stage; the last and the best
    int32_t rankin_wzno[2][3][5];          // by side, extra stage and place; -1: empty
    FORCE_SKILL force_skill[2];            // by side
    uint32_t stage_clear_total[kSavedUnits][3];
};

struct CMN_SAVE_DATA {
    SYSTEM_DATA system;
    STORY_GAME_DATA story;
    EXTRA_GAME_DATA extra;
    uint8_t reserved[1024];
    uint32_t padding;
};
static_assert(sizeof(RECORD_DATA) == 32);
static_assert(offsetof(SYSTEM_DATA, movie_view_flg) == 24 && offsetof(SYSTEM_DATA, wz_license_flg) == 40);
static_assert(offsetof(CMN_SAVE_DATA, story) == 48 && offsetof(STORY_GAME_DATA, record) == 72 - 48);
static_assert(offsetof(STORY_GAME_DATA, total_veltrix_sense) == 648 - 48);
static_assert(offsetof(CMN_SAVE_DATA, extra) == 660 && offsetof(EXTRA_GAME_DATA, record) == 664 - 660);
static_assert(offsetof(EXTRA_GAME_DATA, rankin_wzno) == 4696 - 660);
static_assert(offsetof(EXTRA_GAME_DATA, force_skill) == 4816 - 660);
static_assert(offsetof(EXTRA_GAME_DATA, stage_clear_total) == 4848 - 660);
static_assert(offsetof(CMN_SAVE_DATA, reserved) == 5100 && sizeof(CMN_SAVE_DATA) == 6128);

// Tells whether every value that the programs use as an index, a rank or a level is within its range. They
// rely on that, so an image from a card becomes the live one only after this check. A file that a crashed
// disk has filled with zeros doesn't pass it, since no record's time is 0.
bool CmnCheckSaveData(const CMN_SAVE_DATA *sdp);

// The bits of CMN_GLOBAL_DATA::flg.
enum : uint32_t {
    GLB_FIRST_START = 0x1,
    GLB_STORY = 0x10,
    GLB_SINGLE_STAGE = 0x20,
    GLB_EXTRA = 0x40,
    GLB_QUIR = 0x100, // the side in extra mode
    GLB_VORX = 0x200,
    GLB_SHAM_XO1 = 0x400, // the two simulation missions of the QUIR side
    GLB_SHAM_QU1 = 0x800,
    GLB_SHAM = GLB_SHAM_XO1 | GLB_SHAM_QU1,
    GLB_FIRST_WEATHER = 0x1000,
    GLB_WEATHER = 0x7000,      // one of three bits
    GLB_ALTERNATIVE = 0x10000, // the other mission of story stage 7 or 8
};

struct CMN_GLOBAL_DATA {
    uint32_t flg;
    uint32_t player_wzid;       // bits 0-7 model, 8-15 variant, 16-23 letter
    uint32_t extra_player_wzno; // 0 to 20
    uint32_t random_seed;       // Each program seeds its generator from this, and leaves the next value here.
    char olm_filename[256];
};
static_assert(sizeof(CMN_GLOBAL_DATA) == 272);

extern CMN_SAVE_DATA *CmnSaveData;
extern CMN_GLOBAL_DATA *CmnGlobalData;
// The save that this game was last loaded from or written to, as it then lay on the card; until then it is
// all zeros. A save that differs from it is replaced only after a question. So is this one while a new story
// is behind it, once the player has kept it from that: then its padding is kKeptStory.
extern CMN_SAVE_DATA *CmnCardData;
constexpr uint32_t kKeptStory = 1;
