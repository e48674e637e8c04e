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
// What 1 means there, for all but the player (unit/rules.cpp).
extern const STRENGTH kUsual;
