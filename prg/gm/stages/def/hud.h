// What a stage tells the display, the radio and the pause map, and how a mission is scored.
#pragma once
#include "prg/gm/gmstate.h"
#include "prg/gm/names.h"
#include "prg/gm/unit_types.h"
#include <array>
#include <cstdint>
#include <initializer_list>
#include <span>

// A set of unit types, as one bit for each.
constexpr uint64_t wz_types(int first, int last) {
    return (2ull << last) - (1ull << first);
}
constexpr uint64_t wz_type(int type) {
    return wz_types(type, type);
}
constexpr uint64_t kYW2Types = wz_types(kWzYW2A1, kWzYW2D2);

// The allied carrier, whose life the panel shows and the score counts.
struct CARRIER {
    enum { NONE, FIELD_UNIT, BUILDING } kind = NONE;
    int number = 0; // A field unit's serial, or the display number of a watched building.
};

// The display and the radio
// -------------------------

// A circle of the haze that jams the radar. Powers run from 0 to 100. Once the map object with the display
// number `jammer` is broken, it has no power.
struct INTERFERENCE {
    float x, z, rad;
    float centerPow, outPow;
    float powOffset; // How far the power jitters.
    float chgSpd;    // How fast the shown level follows it.
    int jammer = -1;
};

// RADIO::checks: whose circumstances the radio watches.
enum : uint32_t {
    RADIO_OWN = 0x1,
    RADIO_WINGMEN = 0x2, // They also answer the player's calls for support.
    RADIO_UNIT = 0x4,    // The allied aircraft: serial 0, and serial 1 in the alternative mission.
    RADIO_CARRIER = 0x8,
    RADIO_CLOCK = 0x10,
};

// RADIO::talkers: who talks to the player besides those who are watched, and of what.
enum : uint32_t {
    TALKS_BEK = 0x1, // of boosters and gun
    TALKS_TIQ = 0x2, // of him, of the wingmen, and of enemies near the carrier, where she is
    TALKS_QIB = 0x4, // of him and of the wingmen, once Tiq flies herself
    TALKS_QIB_OF_KILLS = 0x8,
    TALKS_QIB_OF_CARRIER = 0x10,
};

struct RADIO {
    std::span<const INTERFERENCE> lvNormal = {};
    uint32_t checks = 0, talkers = 0;
    int carrier_target = -1; // The display number by which the radio finds the carrier among the targets.

    // Wox flies in the first wingman's slot, and Zud in the second.
    bool pilots_swapped = false;
    // Bits of GmStageFlg. If the first has any, the second wingman is watched only once one of them is set.
    // With one of the second nobody watches the wingmen, and with one of the third the player's kills pass
    // unremarked.
    uint32_t second_wingman_after = 0, wingmen_silent_after = 0, kills_silent_after = 0;

    bool shows_wingmen = true;
    CARRIER carrier = {}; // It takes the third wingman's place in the panel.
};

// The pause map
// -------------

struct TARGET_NAME {
    int id; // The target's display number.
    NAME name;
};

struct PAUSE_MAP {
    float radius = 180; // Pixels from the middle of the field to the farthest corner of its area.
    float camera_height = 4500;
    std::span<const TARGET_NAME> targets = {}; // All others are unknown.
    // The name of VEQ, where the pilots know it before the story has been completed.
    NAME veq_known_as = NAME::unknown;
    bool jow_by_slot = false; // Each JOW is shown with a number of its own.
};

// The score
// ---------

// A few display numbers.
struct DISPLAY_NUMBERS {
    int count = 0;
    int number[4] = {};

    constexpr DISPLAY_NUMBERS() = default;
    constexpr DISPLAY_NUMBERS(std::initializer_list<int> numbers) {
        for (const int n : numbers)
            number[count++] = n;
    }
    constexpr const int *begin() const { return number; }
    constexpr const int *end() const { return number + count; }
};

// Things that are counted together: how many there are, and how many of them have been destroyed.
struct SCORE_GROUP {
    DISPLAY_NUMBERS targets = {}; // Entries of the target list.
    DISPLAY_NUMBERS objects = {}; // Objects of the map.
    uint64_t types = 0;           // Machines of these types count as lost,
    int machines = 0;             // and so many of them take part.
};

// One part of the mission's rate, which is worth up to `percent`.
struct RATE_TERM {
    enum {
        NONE,
        KILLS,       // Machines, ships and others destroyed, up to `cap`.
        KEY_TARGETS, // What is destroyed of the group, up to `cap`.
        DESTROYED,   // The share of the group that is destroyed.
        KEPT,        // The share of it that is left.
        WINGMEN,     // What is left of a wingman's life, once for each of the two.
        CARRIER,     // What is left of the carrier's.
    } kind = NONE;
    float percent = 0;
    int cap = 0;
    SCORE_GROUP group = {};
    bool adds_to_others = false; // What it has counted as destroyed joins the other targets afterwards.
};

constexpr bool kAddsToOthers = true;

// Fewer other targets than `below` earn these points. The first band that fits counts.
struct SCORE_BAND {
    int below, points;
};

struct SCORING {
    uint32_t par = 0; // In frames. Each second under it is a point, and each second over it costs one.
    int base = 0;     // Life and rate of this percentage earn nothing; each percent more earns two points.

    uint64_t machines = 0;  // The unit types that count as machines destroyed.
    int bonus_machines = 0; // An ace who is beaten without being destroyed.
    DISPLAY_NUMBERS ships = {}, others = {};
    bool ships_always_count = false; // The mission ends before its ship has broken up.
    bool shows_others = false;       // Ships are shown wherever there are any to count.

    std::array<RATE_TERM, 5> rate = {};

    // Points by the number destroyed. KEPT: a table ends in zeros, so more kills than the mission has
    // enemies for would earn nothing.
    std::array<int, 21> basis_br_wz = {};
    std::array<int, 11> basis_br_bs = {};
    std::array<SCORE_BAND, 10> bands = {};

    bool experience = false; // The wingmen earn some.
    int experience_bonus = 0;
    uint32_t experience_bonus_bits = 0; // If there are any, the bonus needs one of them in `story_flg`.

    std::array<int, 8> voices = {}; // What is said of each grade, from the lowest up.
};

// The duels have no result page.
inline constexpr SCORING kNoScoring;
