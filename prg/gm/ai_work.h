// The pilots' records: one for each unit slot, and what the wingmen tell the HUD.
#pragma once
#include "console/libvu0.h"
#include "prg/gm/stages/def/ai.h"
#include <cstdint>

struct _CTRL_WZ;

// _tagGMYU_AIDATA::flag
enum : uint32_t {
    AI_SUPPORTING = 0x8, // a wingman attacks the player's target, because it was called
};

// Cleared whenever an entry takes the slot.
struct _tagGMYU_AIDATA {
    _CTRL_WZ **wz; // null: nobody flies the slot
    uint32_t flag;
    WZCHAR type;
};

inline _tagGMYU_AIDATA gm_WzAIData[12];

// A wingman's answer to a call for support.
enum AI_SUPPORT_ANSWER {
    SPT_NONE,
    SPT_ATTACKS,
    SPT_BUSY,
    SPT_NO_TARGET, // the player has no lock, or the wingman no line to it
    SPT_RELOADING,
    SPT_DEAD,
    SPT_NO_ENEMY, // it knows of none
};

struct AI_INDICATOR_STATUS {
    int spt;      // AI_SUPPORT_ANSWER, for one frame
    int searched; // 1 while it has found an enemy
};

// Of the slots 1 to 3.
inline AI_INDICATOR_STATUS GmAI_IndicatorStatus[3];

// Bit n: the player has called the wingman of slot n. The pad sets it; the AI answers in its next pass.
inline uint32_t GmAI_SupportCall;
