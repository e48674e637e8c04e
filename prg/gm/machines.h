// What the game has to know about the bodies of the 21 machines: joints, muzzles, hit spheres, pieces that
// break, and speeds. The recipes in disc/units build the models by this table, so the two can't drift apart.
//
// Lengths are in the game's units and in the space of a joint: x to the machine's left, y down, z backwards.
#pragma once
#include "prg/gm/names.h"
#include <array>
#include <cstdint>

// Joints that every machine has under the same number. They lie between the numbers to which a machine's own
// effects are bound.
enum WZ_JOINT : int8_t {
    WZJ_NONE = -1,
    WZJ_BASE = 0, // The ground under the machine.
    WZJ_HIPS = 2,
    WZJ_AIM = 7, // The waist: it and all above it turn to the shooting target by themselves.
    WZJ_CHEST = 8,
    WZJ_ARM_R = 10,
    WZJ_ELBOW_R = 11,
    WZJ_HAND_R = 14,
    WZJ_ARM_L = 17,
    WZJ_ELBOW_L = 23,
    WZJ_HAND_L = 25,
    WZJ_HIP_R = 26,
    WZJ_KNEE_R = 27,
    WZJ_FOOT_R = 29, // The middle of the sole, or of a track's underside.
    WZJ_HIP_L = 42,
    WZJ_KNEE_L = 43,
    WZJ_FOOT_L = 45,
    // These carry weapons. Each lies where the weapon's own muzzle offset leads to the barrel's mouth.
    WZJ_GUN_R = 50,
    WZJ_GUN_L = 60,
    WZJ_VULCAN = 61,
    WZJ_MOUNT = 63,
    WZJ_MOUNT_2 = 65
};

// Where a weapon is fired or thrown from. One with a `twin` has a second muzzle on that joint, for which the
// x of the weapon's offset is negated.
struct WZ_MUZZLE {
    WZ_JOINT joint = WZJ_NONE, twin = WZJ_NONE;
};
constexpr int kWzWeapons = 8; // A weapon's number within its machine is its id modulo 100.

// What can break, in the order of a unit's `durability`.
enum WZ_BREAKABLE { WZB_SENSOR, WZB_ARMS, WZB_LEGS, WZB_SHIELD, WZ_BREAKABLES };

// The objects that are hidden when something breaks. Every machine has them under these numbers.
struct WZ_PIECE {
    WZ_BREAKABLE of;
    int object;
    const char *name; // The object's name in the model.
};
constexpr int kWzPieces = 6;
constexpr WZ_PIECE kWzPiece[kWzPieces] = {
    {WZB_SENSOR, 0, "sensor"}, {WZB_ARMS, 1, "pauldron.r"}, {WZB_ARMS, 2, "pauldron.l"},
    {WZB_LEGS, 3, "greave.r"}, {WZB_LEGS, 6, "greave.l"},   {WZB_SHIELD, 8, "shield"},
};
// The objects of the missile pods on the legs of YW2 and YUB, right and left. A model is loaded with all its
// objects shown.
constexpr int kWzFootMissile[2] = {13, 4};

enum WZ_GAIT { WZG_LEGS, WZG_TRACKS, WZG_HOVER };
// At rate 1 the root of WZ_RUN moves at the machine's `run`, and those of WZ_WALK and WZ_BACK at these parts
// of it.
constexpr float kWzWalkPart = 0.4f, kWzBackPart = 0.6f;

struct WZ_BALL {
    float y, z, radius;
};
// What the display calls a machine. Its weapons' icons are "ico_", the set, and "_a01" for the main weapon,
// "_b01" for the blade, "_c01" for the fixed and "_d01" for the special weapon.
struct WZ_SHOWN {
    NAME name = NAME::unknown;
    const char *icons = nullptr, *plate = nullptr;
    bool secret = false; // Its name is unknown until the story has been completed.
};
struct WZ_MACHINE {
    WZ_MODEL model;
    const char *name; // The names of its types' files begin with it.
    WZ_GAIT gait;
    float run;    // Units a frame.
    float height; // Up to the top of the body, without needles and chimneys.
    WZ_MUZZLE muzzle[kWzWeapons];
    // For each of kWzPiece, the object that takes its place, or -1 if nothing is left of it. A unit hides
    // these when it is set up.
    int8_t broken[kWzPieces];
    WZ_BALL ball[10];      // Read them through GmWzSphere.
    EXTRA_UNIT extra = {}; // its number in the extra mode
    WZ_SHOWN shown = {};
    float radius = 0; // to other machines, where it is broader than all others
};

extern const std::array<WZ_MACHINE, kMachines> kWzMachines;

// The machine of a unit type, by its `wzid`.
inline const WZ_MACHINE &GmWzMachine(uint32_t wzid) {
    for (const WZ_MACHINE &machine : kWzMachines)
        if (machine.model == int(wzid & 0xff))
            return machine;
    return kWzMachines[0];
}

// By the id of a weapon, or the kind of a thrown one.
constexpr WZ_MUZZLE GmWzMuzzle(const WZ_MACHINE &machine, int weapon) {
    return machine.muzzle[weapon % 100];
}

// The parts that can be hit: 0 is the top, 1 to 3 are the body, 4 to 9 the arms and 10 to 15 the legs, each
// time the right one first.
constexpr int kWzSpheres = 16;
struct WZ_SPHERE {
    WZ_JOINT joint;
    float y, z; // Its centre on that joint, where x is 0.
    float radius;
};
constexpr WZ_SPHERE GmWzSphere(const WZ_MACHINE &machine, int part) {
    // clang-format off
    constexpr struct { WZ_JOINT joint; int ball; } kOn[kWzSpheres] = {
        {WZJ_CHEST, 0}, {WZJ_CHEST, 1},   {WZJ_CHEST, 2},   {WZJ_HIPS, 3},
        {WZJ_ARM_R, 4}, {WZJ_ELBOW_R, 5}, {WZJ_ELBOW_R, 6}, {WZJ_ARM_L, 4}, {WZJ_ELBOW_L, 5}, {WZJ_ELBOW_L, 6},
        {WZJ_HIP_R, 7}, {WZJ_KNEE_R, 8},  {WZJ_FOOT_R, 9},  {WZJ_HIP_L, 7}, {WZJ_KNEE_L, 8},  {WZJ_FOOT_L, 9},
    };
    // clang-format on
    const WZ_BALL &ball = machine.ball[kOn[part].ball];
    return {kOn[part].joint, ball.y, ball.z, ball.radius};
}
