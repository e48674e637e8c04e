// What happens in a cut-scene, as scenes.cpp writes it down. Cast, props, cut-ins and stream are those of the
// stage's record.
//
// Places are in the game's units, ten to the metre: x to the east, y upwards from the ground, z to the north.
// Headings are degrees from north to east, and times are seconds.
#pragma once
#include "disc/make/recipe.h"
#include "disc/shape/solid.h"
#include "prg/ima/wzptn.h"
#include <span>

// One of the machine's own patterns. It goes as far as its motions take it, so that feet don't slide.
struct Move {
    WZ_PATTERN pattern;
    double seconds = 0;         // for which its loop goes on, in whole turns
    double turn = 0;            // degrees to the right
    double ahead = 0, rise = 0; // on top of what the motions do
};

// After its moves a machine stands, unless they leave it in the air or on the ground.
struct Role {
    int slot;
    enum { kFrom, kTo } when; // It is at its place when it begins, or when its moves are done.
    Vec at;
    double heading;
    std::vector<Move> moves = {};
};

// All the props that show one object: a wedge, whose point goes evenly from one place to another.
struct Group {
    int object;
    Vec from, to;
    double apart = 300;
};

struct Subject {
    enum { kMachine, kGroup, kPlace } kind;
    int number; // its slot, or its object
    Vec at = {};
};

// The camera travels with its subject, and from one stand to another. Where something is in the way, the
// director moves both round the subject.
struct Stand {
    double bearing; // 0 is in front of the subject, 90 on its right; a place faces north
    double far, high;
};
struct Shot {
    double seconds; // The last one also waits for the end of the spoken line.
    Subject subject;
    Stand from, to;
    double aim = 110; // how far above the subject's feet the middle of the picture is
};

struct Blast {
    double second;
    Subject subject;
    Vec off;
    enum { kFire, kWater, kDust } kind = kFire;
};

enum Mood { kSetOut, kThreat, kRelief }; // the chord under it all

struct Screenplay {
    const char *name;
    Mood mood;
    std::vector<Role> roles;
    std::vector<Group> groups;
    std::vector<Shot> shots;
    std::vector<Blast> blasts = {};
};

// The file `name` of whichever scene has it: one of a dummy's, an actor's motions or patterns, or a stream.
Bytes direct(std::span<const Screenplay> screenplays, const std::string &name);
