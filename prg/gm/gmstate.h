// How the stage stands: its phase, its clocks and its result. The game flow writes these, and everyone reads
// them. All begin as zero and last as long as the program.
#pragma once
#include "console/libvu0.h"
#include "prg/cmn/cloadlst.h"
#include "prg/cmn/csave.h"
#include <cstdint>

constexpr uint32_t kFramesPerSecond = 30;

// The windows. From the bottom up they are the sky, the world, what lies over the world, and the HUD.
enum { kWorldWindow, kHudWindow, kOverlayWindow, kSkyWindow };

// GmStageFlg. One phase is set at a time, and none while the stage loads.
enum : uint32_t {
    STG_BATTLE = 0x1,
    STG_START_SCENE = 0x2,
    STG_MIDDLE_SCENE = 0x4,
    STG_CLEAR_SCENE = 0x8,
    STG_RESULT = 0x10,
    STG_SCENE_TO_BATTLE = 0x20,
    STG_BATTLE_TO_MIDDLE = 0x40,
    STG_BATTLE_TO_CLEAR = 0x100,
    STG_GAME_OVER = 0x200,

    STG_SCENE = STG_START_SCENE | STG_MIDDLE_SCENE | STG_CLEAR_SCENE,
    STG_PASSAGE = STG_SCENE_TO_BATTLE | STG_BATTLE_TO_MIDDLE | STG_BATTLE_TO_CLEAR,
    STG_IN_PLAY = STG_BATTLE | STG_PASSAGE,
    STG_HEARD = STG_BATTLE | STG_BATTLE_TO_CLEAR, // what happens on the field makes its noise
    STG_ANY_PHASE = STG_IN_PLAY | STG_SCENE | STG_RESULT | STG_GAME_OVER,

    // Shifted left by a scene's row, this says that the scene has been played. It stays set.
    STG_SCENE_PLAYED = 0x10000,
    STG_FIRST_TURN_PLAYED = STG_SCENE_PLAYED << 2,
    STG_SECOND_TURN_PLAYED = STG_SCENE_PLAYED << 3,
    STG_THIRD_TURN_PLAYED = STG_SCENE_PLAYED << 4,
    STG_ANY_TURN_PLAYED = STG_FIRST_TURN_PLAYED | STG_SECOND_TURN_PLAYED | STG_THIRD_TURN_PLAYED,
};
extern uint32_t GmStageFlg;

extern uint32_t GmBattleTimeCnt; // Frames of battle, without pauses and scenes.
extern uint16_t GmModeFrameCnt;  // Frames since the game manager's present step began.

// How a mission script ends the battle, or interrupts it for a scene.
enum END_CODE : uint8_t {
    END_NONE,
    END_FIRST_TURN,
    END_SECOND_TURN,
    END_THIRD_TURN,
    END_WON,
    END_WON_OTHERWISE,
    END_LOST,
    END_SOFT_RESET,
};

// Whether the mission script holds the radio back. The script keeps it current.
extern bool GmEventWait;
inline int GetGmEventWait() {
    return GmEventWait;
}

// Fighters that the player has shot down. The weapons count them for the mission script.
inline int GmEveHuvCount;

// GM_RESULT_DATA::flg. A wingman who has fallen earns no experience.
enum : uint32_t { RESULT_ZUD_LOST = 0x1, RESULT_WOX_LOST = 0x2 };

// The mission script and the result screen fill it, and the game flow merges it into the save.
struct GM_RESULT_DATA {
    uint32_t story_flg;
    uint32_t flg;
    RECORD_DATA record;
    uint32_t total_veltrix_sense;
    uint32_t zud_exp_point, pelnor_exp_point;
};
extern GM_RESULT_DATA GmResultData;

// Place and angles (pitch, yaw, roll) of the camera that the frame is drawn with. An object with these angles
// faces it.
extern VECTOR Cmn_Cam_Pos;
extern VECTOR Cmn_Cam_Ang;

// 0 to 2 in the extra stages, and 0 in the story.
extern int GmWeather;

// What the stage loads before it begins and keeps to its end.
extern LOAD_ITEM *GmLoadList_StageMain;
// Where that list has put a file. A file that it hasn't loaded ends the program with the file's name.
void *GmStageFile(uint32_t file_no);
// The same for any list.
void *GmListFile(const LOAD_ITEM *list, uint32_t file_no);

// One line for `play --log`.
void GmLog(const char *format, ...) __attribute__((format(printf, 1, 2)));
