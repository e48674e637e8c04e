// The pilots' records: one for each unit slot, and what the wingmen tell the HUD.
#pragma once
#include "console/libvu0.h"
#include "prg/gm/stages/def/mission.h"
#include "prg/gm/unit_work.h"
#include <cstdint>

struct _CTRL_WZ;
struct _ISH_TARGET_INF;

// _tagGMYU_AIDATA::flag. An order from outside goes before the pilot's own choices.
enum : uint32_t {
    AI_ASSAULTS = 0x2,
    AI_IN_FILE = 0x4,    // of the attack of three
    AI_SUPPORTING = 0x8, // a wingman attacks the player's target, because it was called
    AI_UNDER_ORDERS = AI_ASSAULTS | AI_IN_FILE | AI_SUPPORTING,
};

// AI_SEARCH_WORK::defID: one of the last two, or any of the first three.
enum : uint32_t {
    AI_DETECTED = 0x1,
    AI_IN_SIGHTS = 0x2, // within the reach of the unit's lock
    AI_NEAR = 0x4,
    AI_FRIEND = 0x8,
    AI_ABSENT = 0x80000000,
};

// What the pilot knows.
struct AI_SEARCH_WORK {
    uint32_t defID[kWzSlots] = {};                         // by slot
    int unseen[kWzSlots] = {};                             // frames
    _ISH_TARGET_INF *cursor = nullptr, *nearest = nullptr; // its walk through the field's target list
};

// A machine, or else a target of the field, or nothing.
struct AI_TARGET {
    int slot = -1;
    _ISH_TARGET_INF *field = nullptr;

    explicit operator bool() const { return slot >= 0 || field; }
    bool operator==(const AI_TARGET &) const = default;
};

// What it is about: its base behaviour, and the fight that may take it from there.
struct AI_COMBO_WORK {
    AI_TYPE base = AI_NONE;
    VECTOR deffence_point = {};
    float deffence_range = 0;
    std::span<const POINT> route;
    size_t point = 0; // the next
    int parent = -1;
    POINT offset = {};

    uint32_t mode = 0;
    int priotgt = -1;
    std::array<AI_BATTLE_TYPE, kAiTriggers> attacktrig = AI_PRESET{}.attacktrig;
    float trig_range = 0;
    AI_TARGET target;
    AI_BATTLE_TYPE battletype = AI_AT_EASE;
    AI_BATTLE_TYPE conduct = AI_AT_EASE; // the last that wasn't AI_CARRIES_ON
    int order_frames = 0;                // since the last order from outside
    bool reached = false;                // the target that he was called to
};

// How it gets round what is in its way.
struct AI_STEER_WORK {
    float felt = 0;     // the heading that it last wanted when it felt ahead
    float detour = 0;   // radians from that to the way that was free
    int side = 1;       // to which it turns off: 1 right, -1 left
    int feel_wait = 0;  // frames
    int last_frame = 0; // in which it was on its way
    float headway = 0;  // since `stalled` was 0
    int stalled = 0;    // frames
    int patience = 0;   // the `stalled` at which it tries the other side
    int vault = 0;      // frames of a jump over an obstacle; 0: none
    int breach = 0;     // frames that are left of firing at one
    VECTOR trail_goal = {};
};

enum AI_WAY { AI_FRONT, AI_BACK, AI_SLIDE, AI_STOP, AI_HOMEWARD };
// The blows are in the order of their weights, WZCHAR::direct.
enum AI_ATTACK {
    AI_NO_ATTACK,
    AI_SHOT,
    AI_CHARGED_SHOT,
    AI_FIXED_GUN,
    AI_CHAIN,
    AI_DASH_V,
    AI_DASH_H,
    AI_STAB,
    AI_CUT_L,
    AI_CUT_L2,
    AI_CUT_R,
    AI_CUT_R2,
    AI_AIR_CUT,
    AI_PLUNGE,
    AI_AIR_DASH,
    AI_COUNTER,
    AI_ANTI_AIR,
    AI_ATTACKS
};

struct AI_BATTLE_WORK {
    int64_t oldlife = 0; // in the last frame
    int grudge = 0;      // frames for which it still counts as being under fire
    VECTOR threat = {};  // where an enemy last was; w is 0 before the first

    AI_WAY way = AI_FRONT;
    int side = 1; // of its sliding
    bool walks = false;
    int move_wait = 0; // frames until it chooses again
    int thrust = 0;    // frames that are left of a jump in the fight

    AI_ATTACK attack = AI_NO_ATTACK;
    int attack_frames = 0; // since it was chosen
    int presses = 0;       // of its key that are still to come
    int settle = 0;        // frames for which it is watched after the last of them
    bool stands = false, leads = false;
    bool persists = false; // for as long as the target is an easy mark
    int attack_wait = 0;
    int hesitated = 0;  // chances to attack that it has let pass, one after the other
    int even = 0;       // frames for which the target has stood, or run the same way
    VECTOR course = {}; // its speed, smoothed

    int guard = 0;         // frames that are left
    int slipped = 0;       // frames for which it doesn't dodge another blow
    int caught = 0;        // of its blows in a row, on its target's guard
    int wary = 0;          // frames for which it still expects the blade that has downed it
    int learnt[2] = {};    // per cent by which shots and blows have made it readier for the next
    uint32_t menacing = 0; // bit n: slot n was attacking it in the last frame
};

// Cleared whenever an entry takes the slot.
struct _tagGMYU_AIDATA {
    _CTRL_WZ *wz = nullptr; // null: nobody flies the slot
    uint32_t flag = 0;
    int frames = 0; // the pilots start at different counts, so that they don't all look round at once
    WZCHAR type = {};
    AI_SEARCH_WORK search;
    AI_COMBO_WORK combo;
    AI_STEER_WORK steer;
    AI_BATTLE_WORK battle;
};

inline _tagGMYU_AIDATA gm_WzAIData[kWzSlots];

// A wingman's answer to a call for support.
enum AI_SUPPORT_ANSWER {
    SPT_NONE,
    SPT_ATTACKS,
    SPT_BUSY,
    SPT_NO_TARGET, // the player has no lock, or the wingman is too far from it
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
