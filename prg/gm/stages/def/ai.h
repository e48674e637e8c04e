// What a stage tells the AI about a pilot: a character, which says how it fights, and a preset, which says
// whom and when. The rows themselves are in stages/pilots.h.
#pragma once
#include "prg/gm/stages/def/voice.h"
#include <array>
#include <cstdint>

// Whom a pilot takes for a target. Without one of the three bits for slots, it takes the marked slots only.
constexpr uint64_t AI_TARGET_EVERY_SLOT = 1ull << 16, AI_TARGET_WINGMEN = 1ull << 17,
                   AI_TARGET_OTHER_SLOTS = 1ull << 18; // all but the marked ones
constexpr uint64_t AI_TARGET_OPPOSING = 1ull << 59;    // the other side's field units and buildings
constexpr uint64_t AI_TARGET_SLOT(int slot) {
    return 1ull << slot;
}
constexpr uint64_t AI_TARGET_UNIT_TYPE(int num) { // field units, by the `num` of their kind
    return 1ull << (20 + num);
}
constexpr uint64_t AI_TARGET_KIND(int kind) { // of the field's target list
    return 1ull << (52 + kind);
}
constexpr uint64_t AI_TARGET_ANY_FOE = AI_TARGET_EVERY_SLOT | AI_TARGET_OPPOSING;

// How a pilot moves while its target is between `min` and `max` away. All values are per cent.
struct AI_MOVE {
    int min, max;
    uint8_t front, back, slide, stop; // the ways to choose from
    uint8_t turn;                     // it slides to the other side
    uint8_t step, walk, jump;         // on top of the way
    uint8_t avoidjump;                // over an obstacle, in place of going round
    uint8_t cont;                     // it keeps the last choice
};

enum AI_WEAPON { AI_BLADE, AI_FAR, AI_FIX, AI_SPECIAL, kAiWeapons };

// How it fights there. Per cent, but for the intervals.
struct AI_BATTLE {
    int min, max;
    uint8_t def_guard, def_step, def_jump;       // the defences to choose from
    uint8_t def_level;                           // it reacts to a shot or a blow on its way
    uint8_t def_jw;                              // it reacts to a gun that is only being raised
    uint8_t leave, cont;                         // after an attack it steps back, or attacks again
    std::array<uint8_t, kAiWeapons> wp_select;   // the weapons to choose from
    std::array<uint8_t, kAiWeapons> wp_atklevel; // it uses the one that it has chosen
    std::array<uint8_t, kAiWeapons> wp_interval; // frames until the next choice
    std::array<uint8_t, 5> atk_normal; // it fires on the move (0), standing (1, 3), or charged (2, 4)
};

struct AI_SEARCH {
    int16_t near_radar, far_radar; // frames between two looks
    int16_t stop_search;           // frames until it forgets an enemy that it doesn't see
    int16_t friend_data;           // frames between two exchanges with its friends
    uint8_t level;                 // per cent: it notices what it sees, and leads a moving target
};

struct WZCHAR {
    uint64_t target;
    std::array<AI_MOVE, 5> move; // the last serves beyond all others
    std::array<AI_BATTLE, 5> battle;
    std::array<uint8_t, 16> direct; // weights of the blows, from AI_CHAIN on

    AI_SEARCH search;
    bool beginner = false; // It takes longer between two attacks, and seldom sees what its enemy always does.
};

// How far a pilot lets a fight take it from its base behaviour.
enum AI_BATTLE_TYPE {
    AI_AT_EASE,    // no fight
    AI_FIRES,      // it fights from its post, route or place in the formation
    AI_SALLIES,    // it chases, but not far from its post
    AI_CHASES,     //
    AI_CARRIES_ON, // movement and fight stay as they are
};

// When a battle type applies. The highest of those that hold counts.
enum AI_TRIGGER { AI_WHEN_CLOSE, AI_WHEN_FAR, AI_WHEN_IN_RANGE, AI_WHEN_HURT, kAiTriggers };

enum : uint32_t {
    AI_MODE_LOOP = 0x4,         // its route begins again at the end
    AI_MODE_HOLDS_BACK = 0x200, // until its partner has fallen
    AI_MODE_LEAVES_ACE = 0x400, // alone, while that one is after the player
};

struct AI_PRESET {
    uint64_t target = AI_TARGET_ANY_FOE;
    int priotgt = -1; // the slot that goes before all others once it is close
    // AI_WHEN_IN_RANGE means the radius of its post. With AI_CARRIES_ON for AI_WHEN_HURT, a pilot that is hit
    // hard takes every machine for a target from then on.
    std::array<AI_BATTLE_TYPE, kAiTriggers> attacktrig = {AI_CHASES, AI_FIRES, AI_AT_EASE, AI_CHASES};
    float last_post = 0; // not 0: it stays at the end of its route, and defends this radius there
    uint32_t mode = 0;
};

// What a stage changes for the player's own machine.
struct AI {
    bool saber_only = false; // it starts with the saber drawn and without rounds, and can't change weapons
    // The voices that call it back into the area, by its side.
    std::array<voices::Voice, 2> warning_voice;
};
