// The test pilot, who proves that a stage can be won with the pad alone.
//
//     flights.cpp  the program `pilot`: takes a mission from power-on through the menus, and reports
//     courses.h    the missions, and the other ways through them
//     seat.cpp     the stage programs once more, with the pilot's hand on the pad
//     sight.cpp    what the pilot sees of a battle
//     way.cpp      how it finds its way
//     foresight.cpp  where its keys will take it, and what would hit it there
//     fight.cpp    what it does
//     random.cpp   another hand, which presses anything
//     habits.cpp   hands that only ever do one thing
//     duel.cpp     the program `duel`: every enemy's own pilot against one manner of play
//     watch.cpp    what has to hold in every frame
//     tension.cpp  what a mission's designer wants to see of a flight
//
// It reads the game's state and never writes it. All that it knows of a battle, its own machine and the lie
// of the land included, is kReaction frames old, as it is for a person.
#pragma once
#include "prg/gm/unit_work.h"
#include "room/hand.h"
#include <functional>
#include <string_view>
#include <vector>

constexpr int kReaction = 8;

enum Manner {
    kGood,
    kReckless, // It only attacks, and neither steps aside nor guards.
    kIdle,
    kRandom,  // Anything is pressed at any time, between spells of good flying that take it further.
    kEndless, // As kGood, in a battle in which nobody falls. Here alone the game's state is written.
    // Habits (habits.cpp), for measuring what the enemies make of them.
    kStill,    // It locks on, fires and uses its special weapon, and never moves.
    kCircling, // It runs round its target, always to the same side, and fires.
    kFencing,  // It runs at its target with the blade, and strikes.
    kManners
};
inline constexpr std::string_view kMannerNames[kManners] = {
    "good", "reckless", "idle", "random", "endless", "still", "circling", "fencing",
};

// What to go for in a mission. The pilot attacks the enemy whose distance, times its weight, is the least;
// the weight 0 leaves a kind alone.
struct Orders {
    const char *mission;
    float machines = 1, field_units = 3, buildings = 2;
    // Of the field units it fights only those that hunt it, and those that count as buildings.
    bool thrifty = false;
    // It leaves an undying machine alone once that is nearly beaten.
    bool spares_aces = false;
    // Field units with serials in this range come first, with a weight of their own.
    struct {
        int from = 0, to = -1;
        float weight = 1;
    } chief = {};
    // A field unit of its own side, by its serial: machines near it come first once it has set out.
    int ward = -1;
    // Map objects, by their display numbers. They come before all else that is far.
    std::vector<int> marks = {};
    // Where it goes while there is nothing to attack; without any, it stays.
    struct {
        float x = 0, z = 0;
    } post = {};
};
// As the battle stands now.
const Orders &orders_for(std::string_view course);

// Once before the battle, and then once in each of its frames.
void begin_battle(Manner manner, unsigned seed, const Orders &orders);
Hand fly_frame();

// Once in each vertical blank. `sensible` is what the good pilot would hold.
void seed_random_hand(unsigned seed);
Hand random_hand(const Hand &sensible);
// In a frame of the battle.
Hand habitual_hand(Manner manner, int frame);
Hand soft_reset_hand();

// Once in each frame of the battle. It ends the program if a place isn't a number, or if the heap or a
// pool isn't given back.
void watch_frame();

// Points that lead from `from` to a place for which `arrived` holds, searching towards `goal`. If there is no
// such place, they lead as near to the goal as the search has come.
std::vector<VECTOR> find_way(const VECTOR &from, const VECTOR &goal,
                             const std::function<bool(const VECTOR &)> &arrived);
// Whether a machine can run straight from one point on the ground to another.
bool can_walk(const VECTOR &from, const VECTOR &to);
