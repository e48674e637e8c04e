// Painted views: a stage's field from one place, with machines and vehicles set up before it. The painter has
// more time for a picture than the game has, so edges are smooth and everything near casts a shadow.
#pragma once
#include "disc/paint/look.h"
#include "disc/shape/solid.h"
#include "disc/stages/stages.h"

// An instant of one of the machines' motions.
struct Act {
    const char *motion;
    double part;                               // So much of it is done.
    enum { kGun, kHilt, kBlade } holds = kGun; // A saber has a blade only while it is lit.
};
constexpr Act kStands = {"stand", 0}, kWalks = {"walk", .1}, kRuns = {"run", .15}, kFlies = {"flight", 0},
              kAims = {"fire", 0}, kGuards = {"guard", 0}, kKneels = {"crouched", 0},
              kDraws = {"stand", 0, Act::kBlade}, kStrikes = {"strike 1", .4, Act::kBlade},
              kReels = {"hit in front", .35}, kLies = {"die", 1},
              kKneelsUnarmed = {"crouched", 0, Act::kHilt};

// A machine by its name in the roster, or one of the props in view.cpp. In metres from the eye.
struct Figure {
    const char *what;
    double right, ahead;
    double turn = 0; // At 0 degrees it faces the eye, and at 90 the picture's right side.
    Act act = kStands;
    double up = 0; // It is so high over the ground.
};

// The eye always looks level, as a painter's does.
struct Eye {
    double height;  // Metres over the ground on which the first figure stands.
    double horizon; // At 0 it lies at the top of the picture, and at 1 at its foot.
};
constexpr Eye kLow = {4, .76}, kLevel = {11, .52}, kHigh = {42, .26}, kAloft = {105, .24};

enum Weather { kFine, kOvercast, kEvening }; // The story's stages have only the first, whatever it is.

struct View {
    int stage;
    Place from;
    double heading; // degrees from north to east
    Eye eye;
    std::vector<Figure> cast = {};
    Weather weather = kFine;
};

// As it stands at the origin.
Solid solid_of(const Figure &figure);
// Red, green and blue, from 0 to 1.
Vec channels(uint32_t rgb);
inline Vec times(Vec colour, Vec light) {
    return {colour.x * light.x, colour.y * light.y, colour.z * light.z};
}
// What reaches so many metres from its middle is what a picture is about, and is never cleared out of the
// way.
constexpr double kLandmark = 42;

// Whatever would hide a figure from the eye is left out. The lens takes in `degrees` from side to side.
Painting painted(const View &view, int width, int height, double degrees = 54);
