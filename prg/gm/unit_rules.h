// The rules of a fight that aren't the same for all machines.
#pragma once
#include <climits>

// By what a machine of a mission differs from others of its type.
struct STRENGTH {
    float lasts = 1; // so many times as long under the same hits
    float hurts = 1; // so much of the usual harm, to machines
    float razes = 1; // and to ships, vehicles and buildings

    constexpr STRENGTH operator*(const STRENGTH &by) const {
        return {lasts * by.lasts, hurts * by.hurts, razes * by.razes};
    }
};
// What 1 means there, for all but the player. The weapons are the same for all, but he is one against many
// and is to decide the battle: the others strike with less than half his force, and last a little longer.
constexpr STRENGTH kUsual = {.lasts = 1.3f, .hurts = 0.4f, .razes = 0.4f};

// These are the rules for any pilot's machine. The player's and a colossus have rows that name what differs.
struct WZ_RULES {
    // What a hit costs.
    float reeling = 0.75f; // the part of a blow that counts while it reels: a chain is to bring it down, and
                           // in full it would destroy most
    float most = 1;        // the part of its whole life that a hit of another machine takes at most
    float spared = 0;      // the part that it doesn't lose of what would kill it soon after other losses
    bool finds_openings = false; // Its own answers, and its strikes from aside, weigh more.

    // What it does about one.
    int stunned = 18;             // frames of a flinch from a blow
    int firm = 0;                 // frames on its feet again, before which no hit throws it
    int thrown_from = 0;          // damage
    int stroke_ends_from = 0;     // damage by a shot
    bool strikes_on = false;      // Of blows, only one that finds it open ends its stroke.
    bool guards_late = false;     // A guard ends its stroke as long as the blade is only being raised.
    bool fires_after_all = false; // A flinch only delays the shot that was about to come.

    int remembers = 60;            // frames until it gives up a machine that it doesn't see
    bool evens_range = false;      // From where it can't aim at others, they can't aim at it.
    bool counts_magazines = false; // They run out.
};

// A gun whose every hit throws would only keep it on the ground, where it takes no harm.
constexpr WZ_RULES kPilotsRules = {.firm = 90};
// A blow hardly stuns it, and single ones do more than a chain.
constexpr WZ_RULES kColossusRules = {
    .reeling = 0.4f, .stunned = 4, .stroke_ends_from = INT_MAX, .strikes_on = true};
// He is to see what hits him, to be ready before the one that he has struck, and to get where he wants to.
constexpr WZ_RULES kPlayersRules = {.reeling = 0.5f,
                                    .most = 0.25f,
                                    .spared = 0.8f,
                                    .finds_openings = true,
                                    .stunned = 14,
                                    .firm = 150,
                                    .thrown_from = 30,
                                    .stroke_ends_from = 80,
                                    .guards_late = true,
                                    .fires_after_all = true,
                                    .remembers = 120,
                                    .evens_range = true,
                                    .counts_magazines = true};
