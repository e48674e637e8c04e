// Machines that walk on two legs: how each of them moves, and its motion and pattern files.
#pragma once
#include "disc/motion/crafile.h"
#include "disc/motion/motion.h"
#include "disc/units/machines.h"
#include <functional>

// What the recipes of motions ask about a machine.
struct Manner {
    double cycle;    // frames of two steps
    double step;     // length of a step, and of one that runs, in legs
    double run;      //
    double lift;     // how high the feet go, in legs
    double sway;     // how far the hips go over the standing leg, in legs
    double spread;   // how far outside the hip joints the feet stand when it walks, in legs
    double twist;    // degrees by which the hips turn with a step,
    double roll;     // and lean over the standing leg; below 0, they drop on the other side
    double toes;     // degrees by which a foot rolls over its toe; half of it before, over the heel
    double sink;     // how far the hips can come down between the legs, in legs
    double kneel;    // and when it kneels
    double wrist;    // how far the right hand turns with a blade: 1, or 0 when it can't
    double across;   // how far an arm comes across the body: 1 when that is slim
    double slowness; // of everything else: 1 is a light machine
};

// Controllers that run with every motion.
struct Rigs {
    std::vector<CR_EXPRESSION> lower, upper;
};
using JointNumber = std::function<int16_t(const std::string &)>;

// Its model has the bones base, root, hips, aim, and on both sides arm, elbow, hand, hip, knee and ankle:
// each on the one before, arms and hips with others between. All that turns to the enemy hangs on "aim", and
// nothing but the ground turns "root".
struct Walker {
    Model (*model)();
    Manner manner;
    Pose carry[2];                 // how the upper joints hold the weapon of each set
    std::vector<std::string> guns; // parts of the first weapon, hidden with the second
    // Joints that turn with another one, and how much.
    struct Follower {
        std::string joint, leader;
        Vec part;
    };
    std::vector<Follower> followers;
    Rigs (*rigs)(const JointNumber &joint);
};
extern const Walker kTav, kYw2;

std::vector<Motion> motions(const Manner &manner); // the recipes

// A timeline of motions, by their names.
struct Step {
    const char *motion;
    enum { kOnce, kForever, kUntilExit } how = kOnce;
};
struct Pattern {
    int number; // WZ_PATTERN
    std::vector<Step> steps;
    int sets = 3;       // bit 0: with the first weapon set, bit 1: with the second
    bool layer = false; // made for the upper body, while the legs do something else; says nothing about them
};
const std::vector<Pattern> &patterns();

// The files of a machine: `model` is the walker's or one like it, and `game` has the numbers of its joints
// and objects. The model viewer turns a machine about its origin, so in WZ_SHOW it stands `sunk` metres
// lower.
struct Animation {
    Bytes motions, patterns;
};
Animation animate(const Walker &walker, const Model &model, const Px3Model &game, double sunk = 0);
