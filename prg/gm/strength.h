// By what a machine of a mission differs from others of its type.
#pragma once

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
