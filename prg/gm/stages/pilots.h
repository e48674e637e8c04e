// The pilots that the missions hire: presets (whom they attack, and when) and characters (how they fight).
#pragma once
#include "prg/gm/stages/def/ai.h"
#include "prg/gm/stages/def/fieldunit.h"
#include <algorithm>

namespace pilots {

// ---- Presets ----

constexpr int kAceSlot = 4;

// clang-format off
// They choose differently.
inline constexpr AI_PRESET kTakesAnyFoe = {};
inline constexpr AI_PRESET kPrefersPlayer = {.priotgt = 0};
inline constexpr AI_PRESET kPrefersFirstAlly = {.priotgt = 1};
inline constexpr AI_PRESET kPrefersSecondAlly = {.priotgt = 2};
inline constexpr AI_PRESET kHuntsPlayer = {.target = AI_TARGET_SLOT(0)};
inline constexpr AI_PRESET kHuntsPlayerAndTargets = {.target = AI_TARGET_SLOT(0) | AI_TARGET_OPPOSING};
inline constexpr AI_PRESET kHuntsWingmen = {.target = AI_TARGET_WINGMEN | AI_TARGET_OPPOSING};
inline constexpr AI_PRESET kHuntsMachines = {.target = AI_TARGET_EVERY_SLOT};
inline constexpr AI_PRESET kIgnoresMachines = {.target = AI_TARGET_KIND(kVorxObject) | AI_TARGET_OPPOSING};
inline constexpr AI_PRESET kSparesAce = {.target = AI_TARGET_OTHER_SLOTS | AI_TARGET_SLOT(kAceSlot) | AI_TARGET_OPPOSING};

// Raiders take no notice of machines until one of them hits hard.
constexpr std::array kRaiding = {AI_CHASES, AI_FIRES, AI_AT_EASE, AI_CARRIES_ON};
inline constexpr AI_PRESET kRaidsCarrier = {.target = AI_TARGET_UNIT_TYPE(kTypeFod) | AI_TARGET_OPPOSING, .attacktrig = kRaiding};
inline constexpr AI_PRESET kRaidsBuildings = {.target = AI_TARGET_KIND(kQuirObject), .attacktrig = kRaiding};
inline constexpr AI_PRESET kRaidsTargets = {.target = AI_TARGET_KIND(kQuirObject) | AI_TARGET_OPPOSING, .attacktrig = kRaiding};
// What flies on has to be followed.
inline constexpr AI_PRESET kRaidsBomber = {.target = AI_TARGET_UNIT_TYPE(kTypeRux), .attacktrig = {AI_CHASES, AI_CHASES, AI_AT_EASE, AI_CARRIES_ON}};

// Guards wait until the enemy comes within their radius, or hurts them.
constexpr std::array<AI_BATTLE_TYPE, kAiTriggers> on_guard(AI_BATTLE_TYPE then) { return {AI_AT_EASE, AI_AT_EASE, then, then}; }
inline constexpr AI_PRESET kGuardsInPlace = {.attacktrig = on_guard(AI_FIRES)};
inline constexpr AI_PRESET kGuardsAndSallies = {.attacktrig = on_guard(AI_SALLIES)};
inline constexpr AI_PRESET kGuardsAndChases = {.attacktrig = on_guard(AI_CHASES)};
inline constexpr AI_PRESET kGuardsBesideAce = {.attacktrig = on_guard(AI_SALLIES), .mode = AI_MODE_LEAVES_ACE};
inline constexpr AI_PRESET kGuardsAgainstBombers = {.target = AI_TARGET_EVERY_SLOT | AI_TARGET_UNIT_TYPE(kTypeRux), .attacktrig = on_guard(AI_FIRES)};
inline constexpr AI_PRESET kFightsNoMore = {.attacktrig = on_guard(AI_AT_EASE)};

// Other tempers.
constexpr std::array kNeverChasing = {AI_FIRES, AI_FIRES, AI_AT_EASE, AI_FIRES};
inline constexpr AI_PRESET kNeverChases = {.attacktrig = kNeverChasing};
inline constexpr AI_PRESET kWaitsForPartner = {.attacktrig = kNeverChasing, .mode = AI_MODE_HOLDS_BACK};
inline constexpr AI_PRESET kKeepsItsHead = {.attacktrig = {AI_CHASES, AI_FIRES, AI_AT_EASE, AI_FIRES}};
inline constexpr AI_PRESET kSalliesOnSight = {.attacktrig = {AI_SALLIES, AI_AT_EASE, AI_AT_EASE, AI_SALLIES}};
constexpr std::array kAnywhere = {AI_CHASES, AI_CHASES, AI_AT_EASE, AI_CHASES};
inline constexpr AI_PRESET kChasesPlayerAnywhere = {.priotgt = 0, .attacktrig = kAnywhere};
inline constexpr AI_PRESET kHuntsPlayerAnywhere = {.target = AI_TARGET_SLOT(0), .attacktrig = kAnywhere};
inline constexpr AI_PRESET kStaysAtRoutesEnd = {.last_post = 5000};
// clang-format on

// ---- How one character is made from another ----

constexpr WZCHAR like(WZCHAR character, auto change) {
    change(character);
    return character;
}

// One value of each band, nearest first.
template <class Band, class Value>
constexpr void column(std::array<Band, 5> &bands, Value Band::*field, const std::array<Value, 5> &values) {
    for (size_t i = 0; i < bands.size(); ++i)
        bands[i].*field = values[i];
}
template <class Band, class Value>
constexpr void everywhere(std::array<Band, 5> &bands, Value Band::*field, std::type_identity_t<Value> value) {
    for (Band &band : bands)
        band.*field = value;
}
constexpr void ways(AI_MOVE &band, uint8_t front, uint8_t back, uint8_t slide, uint8_t stop) {
    band.front = front, band.back = back, band.slide = slide, band.stop = stop;
}
constexpr void weapons(AI_BATTLE &band, std::array<uint8_t, 4> select, std::array<uint8_t, 4> level) {
    band.wp_select = select, band.wp_atklevel = level;
}

struct Defence {
    uint8_t guard, step, jump, level, jw;
};
constexpr void defence(AI_BATTLE &band, Defence how) {
    band.def_guard = how.guard, band.def_step = how.step, band.def_jump = how.jump;
    band.def_level = how.level, band.def_jw = how.jw;
}

constexpr AI_SEARCH kCommonEyes = {40, 100, 1000, 200, 60}, kWingmansEyes = {40, 80, 900, 200, 80},
                    kAcesEyes = {20, 50, 1000, 100, 100};

// The same manner of moving and attacking, with another defence at all distances.
constexpr WZCHAR drilled(WZCHAR character, Defence how, AI_SEARCH eyes = kCommonEyes) {
    for (AI_BATTLE &band : character.battle)
        defence(band, how);
    character.search = eyes;
    return character;
}

constexpr WZCHAR unseasoned(WZCHAR character) {
    character.beginner = true;
    return character;
}

// ---- The rows from which all others come ----

// clang-format off
//    move:   min    max  front back slide stop turn step walk jump avoidjump cont
//    battle: min    max  guard step jump level jw leave cont  wp_select  wp_atklevel  wp_interval  atk_normal

// A VORX soldier: walks up, circles, and takes the blade when it is close.
inline constexpr WZCHAR kSoldier = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  30,  30,  40,   0,   0,   5,   0,   2,   0,  30},
      { 500,  1000,  10,   5,  80,   5,  30,   5,   0,   2,   0,  20},
      {1000,  5000,  70,   5,  20,   5,  20,   5,   0,   2,  10,  20},
      {5000, 10000,  85,   0,  10,   5,  20,   5,   0,   2,  10,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,   2,  20,  20}}},
    {{{   0,   500,  80, 10, 10,  5,  0, 20, 50, { 80,  20,   0,   0}, { 80,  80,   0,   0}, {60, 60, 60, 60}, {100,   0,   0,   0,   0}},
      { 500,  1000,  80, 10, 10,  5,  0, 20, 50, {  0, 100,   0,   0}, {  0,  80,   0,   0}, {60, 60, 60, 60}, {100,   0,   0,   0,   0}},
      {1000,  3000, 100,  0,  0,  5,  0, 20, 50, {  0, 100,   0,   0}, {  0,  80,   0,   0}, {60, 60, 60, 60}, {100,   0,   0,   0,   0}},
      {3000,  5000, 100,  0,  0,  8,  0, 10, 50, {  0, 100,   0,   0}, {  0,  80,   0,   0}, {60, 60, 60, 60}, { 60,  30,   0,  10,   0}},
      {5000, 10000, 100,  0,  0,  8,  0,  0, 50, {  0, 100,   0,   0}, {  0,  80,   0,   0}, {60, 60, 60, 60}, {  0,  50,   0,  50,   0}}}},
    {200},
    kCommonEyes,
};

// A wingman in the first battles.
inline constexpr WZCHAR kNovice = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  20,  50,  30,   0,   0,   5,   0,   5,   0,  30},
      { 500,  1000,  10,  45,  40,   5,  30,   5,   0,   5,   0,  20},
      {1000,  5000,   5,  15,  70,  10,  20,   5,   0,   5,  10,  20},
      {5000, 10000,  55,   0,  40,   5,  20,   5,   0,   5,  10,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,   5,  20,  20}}},
    {{{   0,   500,  80, 10, 10,  3,  0, 40, 50, { 80,  20,   0,   0}, { 15,  25,   0,   0}, {60, 60, 60, 60}, { 20,   0,   0,  80,   0}},
      { 500,  1000,  80, 10, 10,  3,  0, 30, 50, {  0,  80,  20,   0}, {  0,  35,  15,   0}, {60, 60, 60, 60}, { 20,   0,   0,  80,   0}},
      {1000,  3000,  70, 10, 20,  5,  0, 20, 50, {  0,  40,   0,  60}, {  0,  25,   0,  35}, {60, 60, 60, 60}, { 20,  20,   0,  60,   0}},
      {3000,  5000, 100,  0,  0,  8,  0, 10, 50, {  0,  30,   0,  70}, {  0,  15,   0,  35}, {60, 60, 60, 60}, {  0,  50,   0,  50,   0}},
      {5000, 10000, 100,  0,  0,  8,  0,  0, 50, {  0,  20,   0,  80}, {  0,  15,   0,  35}, {60, 60, 60, 60}, {  0,  30,   0,  70,   0}}}},
    {200},
    kWingmansEyes,
};

// Out of the river, straight at its goal.
inline constexpr WZCHAR kDiver = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  30,  30,  40,   0,   0,   5,   0,   2,   0,  30},
      { 500,  1000,  50,  15,  30,   5,  30,   5,   0,   2,   0,  20},
      {1000,  5000,  75,   0,  15,  10,  20,   5,   0,   2,  10,  20},
      {5000, 10000,  80,   0,  10,  10,  20,   5,   0,   2,  10,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,   2,  20,  20}}},
    {{{   0,   500,  80, 10, 10,  5,  0, 20, 50, { 80,  20,   0,   0}, { 80,  40,   0,   0}, {60, 60, 60, 60}, {100,   0,   0,   0,   0}},
      { 500,  1000,  80, 10, 10,  5,  0, 20, 50, { 40,  20,  40,   0}, { 20,  40,  40,   0}, {60, 60, 60, 60}, {100,   0,   0,   0,   0}},
      {1000,  3000, 100,  0,  0,  8,  0, 20, 50, {  0,  30,  70,   0}, {  0,  20,  30,   0}, {60, 60, 60, 60}, {100,   0,   0,   0,   0}},
      {3000,  5000, 100,  0,  0, 10,  0, 10, 50, {  0,  50,  50,   0}, {  0,  10,  20,   0}, {60, 60, 60, 60}, { 60,  30,  10,   0,   0}},
      {5000, 10000, 100,  0,  0, 10,  0,  0, 50, {  0,  60,  40,   0}, {  0,  10,  20,   0}, {60, 60, 60, 60}, {  0,  50,  50,   0,   0}}}},
    {180, 0, 0, 20},
    kCommonEyes,
};

// The rank and file of the extra mode: keeps its distance.
inline constexpr WZCHAR kTrooper = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  30,  30,  40,   0,   0,   5,   0,   2,   0,  30},
      { 500,  1000,  10,  35,  50,   5,  30,   5,   0,   2,   0,  20},
      {1000,  5000,  10,   5,  80,   5,  20,   5,   0,   2,  10,  20},
      {5000, 10000,  60,   0,  35,   5,  20,   5,   0,   2,  10,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,   2,  20,  20}}},
    {{{   0,   500,  80, 10, 10,  5,  0, 40, 50, { 80,  20,   0,   0}, { 80,  95,   0,   0}, {105, 105, 105, 105}, {100,   0,   0,   0,   0}},
      { 500,  1000,  80, 10, 10,  5,  0, 40, 50, {  0,  85,  15,   0}, {  0,  95,  90,   0}, {105, 105, 105, 105}, {100,   0,   0,   0,   0}},
      {1000,  3000,  60, 30, 10,  8,  0, 20, 50, {  0,  85,  15,   0}, {  0,  95,  90,   0}, {105, 105, 105, 105}, {100,   0,   0,   0,   0}},
      {3000,  5000, 100,  0,  0, 10,  0, 10, 50, {  0, 100,   0,   0}, {  0,  90,   0,   0}, {105, 105, 105, 105}, { 60,  30,   0,  10,   0}},
      {5000, 10000, 100,  0,  0, 10,  0,  0, 50, {  0, 100,   0,   0}, {  0,  90,   0,   0}, {105, 105, 105, 105}, {  0,  50,   0,  50,   0}}}},
    {200},
    kCommonEyes,
};

// The first of the three in the forest.
inline constexpr WZCHAR kEldestBrother = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  30,  10,  60,   0,  30,  25,   0,  10,  20,  20},
      { 500,  1000,  40,  10,  50,   0,  40,  35,   0,  10,  20,  20},
      {1000,  5000,  40,  10,  50,   0,  40,  40,   0,  20,  20,  20},
      {5000, 10000,  60,   0,  40,   0,  30,  40,   0,  10,  20,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,   5,  20,  20}}},
    {{{   0,   500,   5, 90,  5, 80, 80, 10, 20, { 90,   0,  10,   0}, {100,   0, 100,   0}, {45, 45, 60, 60}, {100,   0,   0,   0,   0}},
      { 500,  1000,   5, 90,  5, 80, 80, 10, 25, { 50,  35,  15,   0}, {100, 100, 100,   0}, {45, 45, 60, 60}, {100,   0,   0,   0,   0}},
      {1000,  3000,   5, 90,  5, 80, 80, 10, 30, {  0, 100,   0,   0}, {  0, 100,   0,   0}, {45, 45, 60, 60}, {100,   0,   0,   0,   0}},
      {3000,  5000,   5, 85, 10, 80, 80,  0, 30, {  0, 100,   0,   0}, {  0,  50,   0,   0}, {45, 45, 60, 60}, { 65,  30,   0,   0,   5}},
      {5000, 10000,   5, 85, 10, 80, 80,  0, 30, {  0, 100,   0,   0}, {  0,   5,   0,   0}, {45, 45, 60, 60}, {  0,  60,  30,   0,  10}}}},
    {60, 30, 20, 10, 30, 10, 0, 0, 0, 0, 10, 10, 20},
    kAcesEyes,
};

// The VORX commander in his last fight.
inline constexpr WZCHAR kCommanderAtBay = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  50,  10,  35,   5,  20,  30,   0,  30,  20,  20},
      { 500,  1000,  40,  10,  45,   5,  30,  30,   0,  30,  20,  20},
      {1000,  5000,  30,   5,  60,   5,  30,  20,   0,  50,  20,  20},
      {5000, 10000,  65,   0,  30,   5,  20,  20,   0,  30,  20,  20},
      {   0,     0, 100,   0,   0,   0,  20,  20,   0,  30,  20,  20}}},
    {{{   0,   500,   5, 90,  5, 90, 90, 10, 20, { 80,  20,   0,   0}, {100, 100,   0,   0}, {40, 40, 60, 60}, {100,   0,   0,   0,   0}},
      { 500,  1000,   5, 90,  5, 90, 90, 10, 25, { 40,  50,  10,   0}, {100, 100, 100,   0}, {40, 40, 60, 60}, {100,   0,   0,   0,   0}},
      {1000,  3000,   5, 90,  5, 90, 90, 10, 30, {  0,  70,  10,  20}, {  0, 100, 100, 100}, {40, 40, 60, 60}, {100,   0,   0,   0,   0}},
      {3000,  5000,   5, 90,  5, 90, 90,  0, 30, {  0,  80,   0,  20}, {  0, 100,   0, 100}, {40, 40, 60, 60}, { 70,  30,   0,   0,   0}},
      {5000, 10000,   5, 90,  5, 90, 90,  0, 30, {  0, 100,   0,   0}, {  0, 100,   0,   0}, {40, 40, 60, 60}, {  0,  70,  30,   0,   0}}}},
    {50, 25, 20, 10, 15, 40, 0, 0, 0, 0, 5, 5, 30},
    kAcesEyes,
};

// In VORX's newest machine, against those who have won the QU1.
inline constexpr WZCHAR kVorxChampion = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  30,  30,  40,   0,  30,  25,   0,  20,  20,  20},
      { 500,  1000,  20,  20,  60,   0,  40,  35,   0,  10,  20,  20},
      {1000,  5000,  20,  10,  70,   0,  40,  40,   0,  10,  20,  20},
      {5000, 10000,  60,   0,  40,   0,  30,  40,   0,  10,  20,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,   5,  20,  20}}},
    {{{   0,   500,   5, 90,  5, 80, 80, 10, 20, {100,   0,   0,   0}, {100,   0,   0,   0}, {45, 45, 60, 60}, {100,   0,   0,   0,   0}},
      { 500,  1000,   5, 90,  5, 80, 80, 10, 20, { 55,  20,   5,  20}, {100, 100, 100, 100}, {45, 45, 60, 60}, {100,   0,   0,   0,   0}},
      {1000,  3000,   5, 90,  5, 80, 80, 10, 20, {  0,  80,   5,  15}, {  0, 100, 100, 100}, {45, 45, 60, 60}, {100,   0,   0,   0,   0}},
      {3000,  5000,   5, 85, 10, 80, 80,  0, 30, {  0, 100,   0,   0}, {  0,  80,   0,   0}, {45, 45, 60, 60}, { 65,  35,   0,   0,   0}},
      {5000, 10000,   5, 85, 10, 80, 80,  0, 30, {  0, 100,   0,   0}, {  0,  50,   0,   0}, {45, 45, 60, 60}, {  0,  65,  35,   0,   0}}}},
    {50, 25, 15, 15, 45, 20, 0, 0, 0, 0, 5, 5, 20},
    kAcesEyes,
};

// The duellist in the XO1.
inline constexpr WZCHAR kOldHand = {
    AI_TARGET_EVERY_SLOT,
    {{{   0,   500,  60,   0,  40,   0,  10,  20,   0,  35,  20,  30},
      { 500,  1000,  50,  10,  40,   0,  30,  20,   0,  35,  20,  20},
      {1000,  5000,  50,   5,  45,   0,  35,  20,   0,  35,  25,  20},
      {5000, 10000,  75,   0,  25,   0,  15,  20,   0,  35,  25,  20},
      {   0,     0, 100,   0,   0,   0,   0,   0,   0,  35,  30,  20}}},
    {{{   0,   500,  10, 85,  5, 90, 90, 10, 50, { 80,  15,   5,   0}, {100,  95, 100,   0}, {40, 40, 45, 45}, {100,   0,   0,   0,   0}},
      { 500,  1000,  10, 85,  5, 90, 90, 10, 50, { 35,  45,   5,  15}, {100,  85, 100,  95}, {40, 40, 45, 45}, {100,   0,   0,   0,   0}},
      {1000,  3000,  10, 85,  5, 90, 90, 10, 50, {  0,  70,  10,  20}, {  0, 100, 100,  95}, {40, 40, 45, 45}, {100,   0,   0,   0,   0}},
      {3000,  5000,  10, 85,  5, 90, 95,  0, 50, {  0,  85,   0,  15}, {  0,  80,   0,  80}, {40, 40, 45, 45}, { 60,  30,  10,   0,   0}},
      {5000, 10000,  10, 85,  5, 90, 95,  0, 50, {  0,  85,   0,  15}, {  0,  70,   0,  70}, {40, 40, 45, 45}, {  0,  50,  50,   0,   0}}}},
    {40, 25, 15, 20, 30, 20, 5, 5, 15, 0, 5, 5, 15},
    kAcesEyes,
};
// clang-format on

// ---- The wingmen, by their level of skill ----

// In the JOW: keeps some distance, and learns to jump.
inline constexpr std::array kJowPilot = {
    kNovice,
    like(kNovice,
         [](WZCHAR &c) {
             everywhere(c.move, &AI_MOVE::jump, 10);
             defence(c.battle[0], {70, 10, 20, 5, 0}), defence(c.battle[1], {70, 10, 20, 5, 0});
             column(c.battle, &AI_BATTLE::def_level, {5, 5, 8, 10, 10});
             column(c.battle, &AI_BATTLE::wp_atklevel,
                    {{{35, 25, 0, 0}, {0, 45, 25, 0}, {0, 35, 0, 45}, {0, 25, 0, 45}, {0, 20, 0, 40}}});
             c.battle[0].atk_normal = c.battle[1].atk_normal = {35, 0, 0, 65, 0};
         }),
    like(kNovice,
         [](WZCHAR &c) {
             ways(c.move[0], 20, 30, 50, 0);
             everywhere(c.move, &AI_MOVE::jump, 15);
             defence(c.battle[0], {70, 10, 20, 8, 0}), defence(c.battle[1], {70, 10, 20, 8, 0});
             column(c.battle, &AI_BATTLE::def_level, {8, 8, 10, 12, 12});
             column(c.battle, &AI_BATTLE::wp_atklevel,
                    {{{45, 45, 0, 0}, {0, 60, 35, 0}, {0, 50, 0, 55}, {0, 35, 0, 55}, {0, 25, 0, 45}}});
             c.battle[0].atk_normal = c.battle[1].atk_normal = {50, 0, 0, 50, 0};
         }),
};

// In the BUQ, on tracks: backs away from whatever comes close.
constexpr WZCHAR on_tracks(WZCHAR c, uint8_t near, uint8_t far, uint8_t ram, uint8_t gun, uint8_t moving) {
    ways(c.move[0], 0, 100, 0, 0);
    everywhere(c.move, &AI_MOVE::jump, 0);
    defence(c.battle[0], {70, 10, 20, near, 0}), defence(c.battle[1], {70, 10, 20, near, 0});
    c.battle[3].def_level = c.battle[4].def_level = far;
    c.battle[0].wp_atklevel = {ram, gun, 0, 0};
    c.battle[0].atk_normal = c.battle[1].atk_normal = {moving, 0, 0, uint8_t(100 - moving), 0};
    return c;
}
inline constexpr std::array kBuqPilot = {
    on_tracks(kJowPilot[0], 5, 10, 15, 35, 20),
    on_tracks(kJowPilot[1], 8, 12, 30, 45, 40),
    on_tracks(kJowPilot[2], 10, 15, 35, 50, 55),
};
inline constexpr std::array kBuqPilotAtTheLock = {
    kBuqPilot[0],
    kBuqPilot[1],
    like(kBuqPilot[2],
         [](WZCHAR &c) {
             weapons(c.battle[1], {0, 65, 15, 0}, {0, 80, 30, 0});
         }),
};

// Beside the ace of the landship, a wingman of any skill leaves most of the work to the player.
inline constexpr WZCHAR kHesitant = like(kNovice, [](WZCHAR &c) {
    everywhere(c.battle, &AI_BATTLE::wp_interval, {105, 105, 105, 105});
    weapons(c.battle[2], {0, 90, 0, 10}, {0, 25, 0, 15});
    weapons(c.battle[3], {0, 90, 0, 10}, {0, 15, 0, 15});
    weapons(c.battle[4], {0, 90, 0, 10}, {0, 15, 0, 15});
});

// ---- The story's rank and file ----

inline constexpr WZCHAR kCarefulSoldier = like(kSoldier, [](WZCHAR &c) {
    defence(c.battle[0], {90, 5, 5, 5, 0}), defence(c.battle[1], {90, 5, 5, 5, 0});
});
inline constexpr WZCHAR kFirstSoldier = unseasoned(kSoldier),
                        kFirstCarefulSoldier = unseasoned(kCarefulSoldier);
inline constexpr WZCHAR kTimidSoldier = like(kSoldier, [](WZCHAR &c) {
    column(c.battle, &AI_BATTLE::def_level, {8, 8, 10, 10, 10});
    column(c.battle, &AI_BATTLE::wp_atklevel,
           {{{20, 20, 0, 0}, {0, 20, 0, 0}, {0, 20, 0, 0}, {0, 10, 0, 0}, {0, 5, 0, 0}}});
});
inline constexpr WZCHAR kRecruit = like(kSoldier, [](WZCHAR &c) {
    column(c.battle, &AI_BATTLE::def_level, {3, 3, 3, 5, 5});
});

constexpr void eager(WZCHAR &c) {
    for (AI_BATTLE &band : c.battle)
        std::ranges::replace(band.wp_atklevel, 80, 90);
}
inline constexpr WZCHAR kRaider = like(kSoldier, [](WZCHAR &c) {
    ways(c.move[0], 45, 15, 40, 0);
    column(c.move, &AI_MOVE::turn, {0, 20, 10, 10, 0});
    eager(c);
});
inline constexpr WZCHAR kPlodder = like(kSoldier, [](WZCHAR &c) {
    everywhere(c.move, &AI_MOVE::step, 3);
    everywhere(c.move, &AI_MOVE::jump, 1);
});
inline constexpr WZCHAR kFlanker = like(kSoldier, [](WZCHAR &c) {
    ways(c.move[2], 40, 5, 50, 5);
    eager(c);
});
inline constexpr WZCHAR kBrawler = like(kSoldier, [](WZCHAR &c) {
    ways(c.move[0], 45, 15, 40, 0);
    ways(c.move[1], 50, 5, 40, 5);
    c.move[1].turn = 25;
    weapons(c.battle[0], {90, 10, 0, 0}, {100, 80, 0, 0});
    column(c.battle, &AI_BATTLE::def_level, {5, 5, 8, 10, 10});
    c.battle[3].wp_atklevel = {0, 50, 0, 0};
    c.battle[4].wp_atklevel = {0, 30, 0, 0};
    c.direct = {110, 0, 0, 5, 5, 60, 0, 0, 0, 0, 10, 10};
});

// The guards of the works.
inline constexpr WZCHAR kReliefGuard = like(kSoldier, [](WZCHAR &c) {
    ways(c.move[1], 30, 15, 50, 5);
    c.battle[0].wp_atklevel = {100, 80, 0, 0};
    weapons(c.battle[1], {10, 90, 0, 0}, {10, 80, 0, 0});
    c.direct = {130, 0, 0, 10, 10, 50};
});
inline constexpr WZCHAR kGuard = like(kReliefGuard, [](WZCHAR &c) {
    ways(c.move[1], 40, 5, 50, 5), ways(c.move[2], 60, 5, 20, 15), ways(c.move[3], 65, 0, 10, 25);
    c.battle[1].wp_select = {20, 80, 0, 0};
});
inline constexpr WZCHAR kGunner = like(kSoldier, [](WZCHAR &c) {
    ways(c.move[2], 55, 5, 20, 20), ways(c.move[3], 40, 0, 25, 35);
    weapons(c.battle[1], {0, 80, 0, 20}, {0, 80, 0, 90});
    weapons(c.battle[2], {0, 80, 0, 20}, {0, 80, 0, 90});
    weapons(c.battle[3], {0, 60, 0, 40}, {0, 80, 0, 90});
    column(c.battle, &AI_BATTLE::def_level, {5, 5, 8, 10, 10});
    c.battle[3].atk_normal = {60, 30, 10, 0, 0};
    c.battle[4].atk_normal = {0, 50, 50, 0, 0};
});

// The forest.
inline constexpr WZCHAR kVeteranGunner = drilled(kGunner, {80, 10, 10, 8, 0});
inline constexpr WZCHAR kVeteranBrawler = drilled(kBrawler, {80, 10, 10, 8, 0});

// The river.
inline constexpr WZCHAR kBoldDiver = unseasoned(like(kDiver, [](WZCHAR &c) {
    ways(c.move[1], 60, 10, 25, 5), ways(c.move[2], 85, 0, 10, 5), ways(c.move[3], 90, 0, 5, 5);
    defence(c.battle[0], {85, 10, 5, 5, 0}), defence(c.battle[1], {85, 10, 5, 5, 0});
    everywhere(c.battle, &AI_BATTLE::wp_interval, {50, 50, 50, 60});
    c.battle[0].wp_select = {60, 10, 30, 0};
    c.battle[0].wp_atklevel[AI_FIX] = 40;
}));
inline constexpr WZCHAR kCarefulDiver = unseasoned(drilled(kDiver, {85, 10, 5, 5, 0}));
inline constexpr WZCHAR kLeaper = like(kDiver, [](WZCHAR &c) {
    everywhere(c.move, &AI_MOVE::jump, 15);
    ways(c.move[1], 10, 5, 80, 5);
    defence(c.battle[0], {80, 15, 5, 5, 0}), defence(c.battle[1], {80, 15, 5, 5, 0});
    defence(c.battle[2], {65, 25, 10, 8, 0});
    everywhere(c.battle, &AI_BATTLE::wp_interval, {60, 60, 10, 60});
    weapons(c.battle[1], {20, 50, 30, 0}, {90, 70, 40, 0});
    // He comes down on whoever stays on the ground.
    c.direct = {30, 0, 0, 20, 0, 0, 0, 0, 0, 30, 120};
    defence(c.battle[1], {0, 15, 5, 30, 0}), defence(c.battle[2], {0, 25, 5, 30, 0});
    c.battle[3].def_step = c.battle[4].def_step = 80, c.battle[3].def_level = 20;
});
inline constexpr WZCHAR kYoungDiver = unseasoned(kDiver), kYoungLeaper = unseasoned(kLeaper);

// The mountain. In its tunnel and its hall, some count a target as far from 3000 on.
constexpr WZCHAR indoors(WZCHAR c) {
    c.move[2].max = c.move[3].min = 3000;
    return c;
}
constexpr AI_SEARCH kKeenEyes = {30, 80, 1000, 200, 95};
inline constexpr WZCHAR kHelper = drilled(kTrooper, {100, 0, 0, 3, 0});
inline constexpr WZCHAR kHallDiver = indoors(drilled(kGunner, {80, 10, 10, 8, 10}, kKeenEyes));
inline constexpr WZCHAR kDeepDiver = drilled(kDiver, {70, 10, 20, 8, 10}, kKeenEyes);
inline constexpr WZCHAR kHallSoldier = indoors(drilled(kSoldier, {80, 10, 10, 3, 20}));
inline constexpr WZCHAR kHallBrawler = indoors(drilled(kBrawler, {80, 10, 10, 8, 20}));
inline constexpr WZCHAR kBodyguard = drilled(kFlanker, {80, 10, 10, 8, 20});

// ---- The story's aces ----

// He has come for the blade, in the desert and at the base.
inline constexpr WZCHAR kCommander = like(kCommanderAtBay, [](WZCHAR &c) {
    for (AI_BATTLE &band : c.battle)
        defence(band, {15, 80, 5, 90, 80});
    everywhere(c.battle, &AI_BATTLE::wp_interval, {50, 50, 60, 60});
    ways(c.move[2], 45, 5, 45, 5);
});
inline constexpr WZCHAR kCommanderAtNight = like(kCommander, [](WZCHAR &c) {
    everywhere(c.battle, &AI_BATTLE::wp_interval, {40, 40, 60, 60});
});

inline constexpr WZCHAR kDesertAce =
    like(drilled(kEldestBrother, {30, 60, 10, 70, 70}, {35, 70, 1000, 200, 70}), [](WZCHAR &c) {
        weapons(c.battle[2], {0, 70, 10, 20}, {0, 90, 90, 90});
        weapons(c.battle[3], {0, 70, 0, 30}, {0, 90, 0, 90}); // In the open his shells reach far.
        ways(c.move[1], 10, 50, 40, 0), ways(c.move[2], 25, 25, 50, 0);
        c.direct = {50, 25, 20, 5, 10, 40, 5, 5, 10, 0, 10, 10, 10};
    });

inline constexpr WZCHAR kShoreAce = like(kCommanderAtBay, [](WZCHAR &c) {
    everywhere(c.move, &AI_MOVE::step, 30);
    column(c.move, &AI_MOVE::jump, {40, 40, 45, 45, 40});
    ways(c.move[1], 60, 5, 35, 0), ways(c.move[2], 60, 0, 40, 0);
    for (AI_BATTLE &band : c.battle)
        defence(band, {10, 80, 10, 90, 85});
    defence(c.battle[0], {35, 60, 5, 90, 85});
    for (size_t far = 2; far < c.battle.size(); ++far) // On his way to you only a step keeps him whole.
        defence(c.battle[far], {5, 90, 5, 90, 85});
    // Where the whip reaches, he uses it.
    weapons(c.battle[1], {20, 0, 60, 20}, {100, 100, 100, 100});
    weapons(c.battle[2], {0, 20, 60, 20}, {100, 100, 100, 100});
    everywhere(c.battle, &AI_BATTLE::wp_interval, {45, 45, 50, 50});
});

inline constexpr WZCHAR kChargingBrother = like(kEldestBrother, [](WZCHAR &c) {
    ways(c.move[0], 40, 10, 50, 0), ways(c.move[1], 55, 5, 40, 0);
    ways(c.move[2], 80, 0, 20, 0), ways(c.move[3], 90, 0, 10, 0);
    c.battle[1].wp_select = {65, 25, 10, 0};
});
inline constexpr WZCHAR kCirclingBrother = like(kEldestBrother, [](WZCHAR &c) {
    ways(c.move[0], 10, 30, 60, 0), ways(c.move[1], 15, 25, 60, 0), ways(c.move[2], 25, 15, 60, 0);
    c.battle[0].leave = c.battle[1].leave = 30;
    c.battle[1].wp_select = {25, 60, 15, 0};
});

// The sleeper under the mountain hardly dodges. It guards, and comes nearer all the time. There it rams,
// fires all its guns at once, and now and then comes down on its enemy from above.
inline constexpr WZCHAR kSleeper =
    like(drilled(kCommanderAtBay, {100, 0, 0, 70, 80}, kAcesEyes), [](WZCHAR &c) {
        ways(c.move[2], 75, 0, 25, 0);
        ways(c.move[3], 100, 0, 0, 0);
        everywhere(c.move, &AI_MOVE::step, 5);
        everywhere(c.move, &AI_MOVE::jump, 5);
        column(c.battle, &AI_BATTLE::def_level, {70, 70, 30, 30, 30});
        column(c.battle, &AI_BATTLE::def_jw, {80, 70, 30, 30, 30});
        c.battle[0].wp_interval = {20, 20, 30, 30};
        c.direct = {135, 28, 29, 0, 0, 0, 0, 0, 0, 8, 0};
        weapons(c.battle[0], {70, 0, 30, 0}, {100, 0, 100, 0});
        weapons(c.battle[1], {40, 20, 40, 0}, {100, 100, 100, 0});
        for (size_t far = 2; far < c.battle.size(); ++far) {
            weapons(c.battle[far], {0, 80, 0, 20}, {0, 50, 0, 50});
            c.battle[far].wp_interval = {60, 60, 60, 60};
        }
    });

// ---- The extra mode ----

inline constexpr WZCHAR kQuirTrooper = like(kTrooper, [](WZCHAR &c) {
    ways(c.move[3], 40, 0, 55, 5);
    weapons(c.battle[1], {0, 100, 0, 0}, {0, 95, 0, 0});
    weapons(c.battle[2], {0, 100, 0, 0}, {0, 95, 0, 0});
    c.battle[3].atk_normal = {60, 30, 10, 0, 0};
    c.battle[4].atk_normal = {0, 50, 50, 0, 0};
});

// They come many at a time, so all of them take a trooper's time between two attacks.
constexpr WZCHAR in_a_wave(WZCHAR c, Defence how) {
    everywhere(c.battle, &AI_BATTLE::wp_interval, kTrooper.battle[0].wp_interval);
    return drilled(c, how);
}
inline constexpr WZCHAR kChargingTrooper = in_a_wave(kBrawler, {80, 10, 10, 5, 0});
inline constexpr WZCHAR kSeasonedTrooper = in_a_wave(kFlanker, {80, 10, 10, 8, 0});
inline constexpr WZCHAR kAlertTrooper = in_a_wave(kTrooper, {80, 10, 10, 8, 15});
inline constexpr WZCHAR kAlertQuirTrooper = in_a_wave(kQuirTrooper, {75, 15, 10, 8, 15});
inline constexpr WZCHAR kShieldBearer = in_a_wave(kBrawler, {100, 0, 0, 10, 30});
inline constexpr WZCHAR kVorxShieldBearer = in_a_wave(kBrawler, {100, 0, 0, 10, 25});
inline constexpr WZCHAR kEscort = in_a_wave(kGunner, {80, 10, 10, 10, 0});
inline constexpr WZCHAR kEscortLeader = in_a_wave(kGunner, {80, 15, 5, 50, 65});
// As an enemy, he leaves his rock and comes to where he can be fought.
inline constexpr WZCHAR kLongGun = like(in_a_wave(kJowPilot[2], {80, 10, 10, 5, 0}), [](WZCHAR &c) {
    ways(c.move[0], 40, 20, 40, 0), ways(c.move[1], 40, 10, 50, 0);
    ways(c.move[2], 70, 0, 30, 0), ways(c.move[3], 90, 0, 10, 0);
    column(c.battle, &AI_BATTLE::wp_atklevel,
           {{{90, 80, 0, 0}, {90, 80, 50, 0}, {0, 80, 0, 80}, {0, 50, 0, 55}, {0, 25, 0, 45}}});
    c.battle[1].wp_select = {20, 60, 20, 0};
    everywhere(c.battle, &AI_BATTLE::wp_interval, {75, 75, 75, 75});
});
inline constexpr WZCHAR kTrackedGun = in_a_wave(kBuqPilot[2], {80, 10, 10, 5, 0});
inline constexpr WZCHAR kWader = in_a_wave(kGunner, {80, 10, 10, 8, 0});
inline constexpr WZCHAR kChargingWader = in_a_wave(kBrawler, {80, 10, 10, 8, 0});
inline constexpr WZCHAR kLeapingWader = in_a_wave(kLeaper, {80, 10, 10, 8, 0});
inline constexpr WZCHAR kTallGunner = in_a_wave(kGunner, {80, 10, 10, 8, 20});

inline constexpr WZCHAR kLancer = like(kBrawler, [](WZCHAR &c) {
    weapons(c.battle[1], {40, 30, 0, 30}, {90, 90, 0, 90});
    c.direct = kShoreAce.direct;
});
inline constexpr WZCHAR kValleyLancer = in_a_wave(kLancer, {60, 20, 20, 8, 15});
inline constexpr WZCHAR kPassLancer = in_a_wave(kLancer, {60, 20, 20, 8, 20});
inline constexpr WZCHAR kSteppeLancer = in_a_wave(kLancer, {50, 35, 15, 5, 10});

inline constexpr WZCHAR kHeavyGunner = in_a_wave(kGunner, {75, 10, 15, 8, 5});
inline constexpr WZCHAR kHeavyLancer = in_a_wave(kLancer, {60, 20, 20, 8, 5});
inline constexpr WZCHAR kHeavyFlanker = in_a_wave(kFlanker, {70, 15, 15, 8, 5});

inline constexpr WZCHAR kSkater = in_a_wave(kCirclingBrother, {5, 90, 5, 10, 20});
inline constexpr WZCHAR kQuickSkater = in_a_wave(kEldestBrother, {5, 90, 5, 10, 30});

inline constexpr WZCHAR kQuirChampion = drilled(kVorxChampion, {10, 80, 10, 80, 80}, kAcesEyes);
inline constexpr WZCHAR kSteppeChampion =
    like(kVorxChampion, [](WZCHAR &c) { ways(c.move[2], 10, 10, 80, 0); });

inline constexpr WZCHAR kFencer = like(kOldHand, [](WZCHAR &c) {
    ways(c.move[1], 60, 10, 30, 0), ways(c.move[2], 75, 5, 20, 0), ways(c.move[3], 85, 0, 15, 0);
    column(c.move, &AI_MOVE::turn, {10, 25, 30, 10, 0});
    everywhere(c.battle, &AI_BATTLE::def_jw, 95);
    column(c.battle, &AI_BATTLE::wp_select,
           {{{100, 0, 0, 0}, {50, 30, 5, 10}, {0, 80, 5, 15}, {0, 90, 0, 10}, {0, 90, 0, 10}}});
    c.battle[0].wp_atklevel = {100, 0, 0, 0};
});

// The two duellists, when they are met in the field.
inline constexpr WZCHAR kOldHandAfield =
    like(drilled(kOldHand, {10, 85, 5, 80, 80}, kAcesEyes), [](WZCHAR &c) {
        everywhere(c.battle, &AI_BATTLE::wp_interval, {45, 45, 50, 50});
    });
inline constexpr WZCHAR kFencerAfield = drilled(kFencer, {10, 85, 5, 80, 80}, kAcesEyes);

} // namespace pilots
