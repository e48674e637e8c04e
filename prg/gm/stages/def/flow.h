// What a stage tells the game manager.
#pragma once

constexpr int kLastStoryStage = 9, kStageCount = 12;

struct FLOW {};
struct MISSION_FLOW {};
