// What a stage program plays, and which files it loads for that. The disc's build checks the same lists.
#pragma once
#include "prg/gm/field/field.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include <vector>

// Sets GmStage, GmMission and GmWeather by what the program before has left in `shared`. Afterwards that has
// exactly one mode, in an extra stage one side and one weather, and a unit that exists and that the stage
// allows.
void GmChooseMission(const STAGE &stage, CMN_GLOBAL_DATA *shared);

// The stage's scene of that row, or null.
const SCENE *GmFindScene(int row);

// Texture area 0 holds the stage's own sets; area 1 those of the loading screen, and then of one scene after
// another. The load area's two ends are used in the same way.
enum { kStageArea, kSceneArea };
constexpr uint32_t kStageTextures = 0x310000, kSceneTextures = 0x3C0000, kTexturesEnd = 0x400000;
void GmEntryTextureAreas();

// The lists of GmMission. `wzid` is the player's unit.
using LOAD_LIST = std::vector<LOAD_ITEM>;
LOAD_LIST GmLoadingList();
LOAD_LIST GmStageList(uint32_t wzid);
LOAD_LIST GmSceneList(const SCENE &scene, uint32_t wzid);
LOAD_LIST GmSceneTextureList(const SCENE &scene);
// Where the stage's list has put the files of its field.
ISH_FILES GmFieldFiles();

constexpr uint32_t weapon_set_of(uint32_t wzid) {
    return wzid >> 8 & 0xFF;
}
