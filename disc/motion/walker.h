// A machine as the recipes of motions see it: how it moves, and its motion and pattern files.
#pragma once
#include "disc/motion/crafile.h"
#include "disc/motion/motion.h"
#include "disc/shape/model.h"
#include "prg/gm/machines.h"
#include "prg/gm/weapon_id.h"
#include <functional>

// A blow of close combat, as the game's tables want it.
struct Blow {
    double frame = 0; // in which it lands. The last one of its charge, when the whole machine is the weapon.
    WZ_LIMB limb = kLimbRight;
    explicit operator bool() const { return frame > 0; } // The machine has it.
};

// What the recipes of motions ask about a machine. Lengths are in legs.
struct Manner {
    WZ_GAIT gait = WZG_LEGS;
    double speed = 0;      // Metres a frame when it runs.
    double run;            // About how long a running step is. It is fitted to the speed and to whole frames.
    double lift;           // How high the feet go.
    double sway;           // How far the hips go over the standing leg.
    double spread;         // How far outside the hip joints the feet stand when it walks.
    double twist;          // Degrees by which the hips turn with a step.
    double roll;           // Degrees by which they lean over the standing leg. Below 0, they lean away.
    double toes;           // Degrees by which a foot rolls over its toe. It rolls half as far over its heel.
    double sink;           // How far the hips can come down between the legs.
    double kneel = 0;      // How far they come down when it kneels.
    double wrist;          // How far the right hand turns with a blade: 1, or 0 when it can't.
    double across;         // How far an arm comes across the body: 1 when that is slim.
    double slowness;       // How much longer its other moves take than those of a light machine.
    double pitch;          // Degrees by which the upper body can lean back to aim.
    double tuck = 1;       // How far it draws its feet up in the air: 1 when its legs are long and thin.
    double fold = 120;     // Degrees by which an elbow can bend.
    double prone = 0;      // Degrees by which it topples when it is destroyed. With 0, it sinks to its knees.
    double sits = .68;     // How far ahead its feet lie when it can't kneel, and sits down.
    double knees = 1;      // With -1 they bend backwards.
    bool square = false;   // It faces what it shoots at, because its body carries guns too.
    bool two_guns = false; // It shoots with both hands.
    bool throws_right = false; // Otherwise it throws with the left hand.
    std::array<Blow, kWzBlows> blows = {};
    Pose stiff = {}; // These channels do only this part of what a recipe asks.
};

// The controllers that run with a motion, after its curves.
struct Rigs {
    std::function<int16_t(const std::string &)> joint, object; // Their numbers, by their names.
    const Motion &motion;
    std::vector<CR_EXPRESSION> lower = {}, upper = {};
};

// Its model has the bones base, root, hips, swivel, aim, and on both sides arm, elbow and hand, and with legs
// hip, knee and ankle: each on the one before, arms and hips with others between. All that turns to the enemy
// hangs on "aim", and nothing but the ground turns "root". One on tracks has the dials "wheels" and "tracks".
// In the game legs reach for their feet, which stand on "root" while the body stays upright (kit.cpp).
struct Walker {
    Model model;
    Manner manner;
    Pose carry[2] = {};                    // How the upper joints hold the weapon of each set.
    std::vector<std::string> held[2] = {}; // The parts that are seen with only one of the sets.
    // A joint that turns by a part of what its leader turns.
    struct Follower {
        std::string joint, leader;
        Vec part;
    };
    std::vector<Follower> followers = {};
    std::vector<std::function<void(Rigs &)>> rigs = {};
    // Bones that a rig brings to where another one is, which motions move.
    std::map<std::string, std::string> stand_ins = {};
    Numbers numbers = {};
};

// What the recipes take from a machine's model, in metres.
struct Size {
    double leg;
    double shoulder; // From the middle of the body to the joint of an arm.
};
// The recipes of all motions, fitted to a manner.
std::vector<Motion> motions(const Manner &manner, Size size);

// A timeline of motions, by their names.
struct Step {
    const char *motion;
    enum { kOnce, kForever, kUntilExit } how = kOnce;
};
struct Pattern {
    int number; // It is a WZ_PATTERN.
    std::vector<Step> steps;
    int sets = 3;       // With bit 0 the first weapon set has it, and with bit 1 the second.
    bool layer = false; // It is made for the upper body, while the legs do something else.
};
std::vector<Pattern> patterns(const Manner &manner);

// For pictures: the machine when `part` of a motion is done, with the weapon of a set. Its rigs don't run.
Solid posed(const Walker &walker, const std::string &motion, double part, int set);

// The files of a machine, whose joints and objects have their numbers in `game`. The model viewer turns a
// machine about its origin, so in WZ_SHOW it stands `sunk` metres lower.
struct Animation {
    Bytes motions, patterns;
};
Animation animate(const Walker &walker, const Px3Model &game, double sunk = 0);
