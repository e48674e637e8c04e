// The words in which screenplays are written: subjects, moves, kinds of shots, and series of blasts. The
// first argument of a move or a shot is the moment up to which it lasts.
#pragma once
#include "disc/scene/screenplay.h"
#include <cmath>

namespace phrases {

constexpr auto kFrom = Role::kFrom, kTo = Role::kTo;
constexpr double kItsLeft = -1, kItsRight = 1;

// ---- subjects ----

constexpr Subject machine(int slot) {
    return {Subject::kMachine, slot};
}
constexpr Subject chest(int slot) {
    return {Subject::kMachine, slot, {0, 100, 0}};
}
constexpr Subject group(int object) {
    return {Subject::kGroup, object};
}
constexpr Subject place(double x, double z, double high = 0) {
    return {Subject::kPlace, 0, {x, high, z}};
}

// ---- moves ----

constexpr Move kJumps = {WZ_JUMP}, kLands = {WZ_LAND};

constexpr Move wait(double until) {
    return {WZ_STAND, until};
}
constexpr Move walk(double until, double turn = 0) {
    return {WZ_WALK, until, turn};
}
constexpr Move run(double until) {
    return {WZ_RUN, until};
}
constexpr Move back(double until) {
    return {WZ_BACK, until};
}
constexpr Move turn(double until, double degrees) {
    return {WZ_TURN, until, degrees};
}
constexpr Move kneel(double until) {
    return {WZ_CROUCH, until};
}
// It sits there beaten, and takes a second to get up.
constexpr Move yield(double until) {
    return {WZ_YIELD, until};
}
constexpr Move guard(double until) {
    return {WZ_GUARD, until};
}
constexpr Move fly(double until, double ahead, double rise) {
    return {WZ_FLIGHT, until, 0, {0, rise, ahead}};
}
// It comes up out of the water or the floor, from so deep.
constexpr Move emerge(double until, double depth) {
    return {WZ_STAND, until, 0, {0, depth, 0}};
}
constexpr Move fire(double until, Subject target, double pitch = 0) {
    return {WZ_FIRE, until, 0, {}, target, pitch};
}

// A first role for a machine that comes later.
inline Role absent(int slot, double until) {
    return {slot, kFrom, {0, -5000, 0}, 0, {wait(until)}};
}

// ---- shots of a machine, from its right or its left ----

inline Shot from_below(double until, int slot, double side = kItsRight) {
    return {until, machine(slot), {40 * side, 380, 35}, {22 * side, 320, 30}, 95};
}
inline Shot close_up(double until, int slot, double side = kItsRight) {
    return {.until = until,
            .subject = machine(slot),
            .from = {28 * side, 280, 105},
            .to = {14 * side, 270, 110},
            .aim = 112,
            .zooms_to = 44};
}
inline Shot beside(double until, int slot, double side = kItsRight) {
    return {until, machine(slot), {85 * side, 460, 70}, {58 * side, 420, 80}, 85};
}
// It ends about where the battle's camera begins.
inline Shot from_behind(double until, int slot) {
    return {until, machine(slot), {150, 320, 130}, {178, 440, 190}, 120};
}
inline Shot parting(double until, int slot, double side = kItsLeft) {
    return {until, machine(slot), {20 * side, 360, 70}, {50 * side, 1100, 420}, 110};
}
// Past its shoulder, at something else. Seen from its left it stands at the right, clear of a scene's first
// cut-in.
inline Shot facing(double until, int slot, Subject other, double side = kItsRight) {
    return {until, machine(slot), {138 * side, 400, 110}, {146 * side, 370, 100}, 95, Shot::kTravels, other,
            56};
}

// ---- shots of anything ----

// The camera stands still, and turns after what goes by.
inline Shot watching(double until, Subject subject, Stand stand, double aim = 80) {
    return {until, subject, stand, stand, aim, Shot::kPans};
}
inline Shot survey(double until, Subject subject, double bearing, double far, double aim = 200) {
    return {until, subject, {bearing - 10, far * 1.08, far * .3}, {bearing + 10, far * .92, far * .22}, aim};
}

// ---- blasts ----

// All round the hull of something that reaches so far to its sides and ends, and so high.
inline Blasts breaking(Interval time, Subject subject, Vec reach, double size) {
    constexpr double kApart = .3, kGoldenAngle = 2.4; // seconds, radians
    Blasts blasts;
    for (int i = 0; time.from + i * kApart < time.until; i++)
        blasts.push_back({time.from + i * kApart,
                          subject + Vec{std::sin(i * kGoldenAngle) * reach.x, reach.y,
                                        std::cos(i * kGoldenAngle) * reach.z},
                          PTCL_EXPLOSION, size});
    return blasts;
}

// Particles that are made again and again, so that they seem to go on.
inline Blasts lasting(Interval time, Subject where, MK_PARTICLES list, double size, double apart) {
    Blasts blasts;
    for (double second = time.from; second < time.until; second += apart)
        blasts.push_back({second, where, list, size});
    return blasts;
}
inline Blasts smoking(double until, Subject where, double size = 2) {
    return lasting({0, until}, where, PTCL_SMOKE_COLUMN, size, .8);
}
inline Blasts burning(Interval time, Subject where, double size = 1) {
    return {lasting(time, where, PTCL_FIRE, size, .7),
            lasting(time, where + Vec{0, 30 * size, 0}, PTCL_SMOKE_COLUMN, 1.4 * size, .8)};
}
// A machine that has been beaten, until it is out of sight.
inline Blasts damaged(double until, int slot) {
    return {lasting({0, until}, machine(slot) + Vec{28, 62, -30}, PTCL_FIRE, .35, .6),
            lasting({0, until}, machine(slot) + Vec{-20, 100, -35}, PTCL_DAMAGE_SMOKE, 1.2, .2)};
}

// Water that a machine throws up as it breaks the surface.
inline Blasts surfacing(double second, Subject where) {
    Blasts blasts;
    for (int i = 0; i < 6; i++)
        blasts.push_back({second + .3 * i, where + Vec{i % 2 ? 45. : -45., 0, i % 3 * 30. - 30},
                          i < 2 ? PTCL_WATER_COLUMN : PTCL_SPLASH, 1.5});
    return blasts;
}

} // namespace phrases
