// What the game has to know about the bodies of the 21 machines: joints, muzzles, hit spheres, pieces that
// break, and speeds. The recipes in disc/units build the models by this table, so the two can't drift apart.
//
// Lengths are in the game's units and in the space of a joint: x to the machine's left, y down, z backwards.
#pragma once
#include <cstdint>

// The low byte of a unit type's `wzid`. There is no model 5.
// clang-format off
enum WZ_MODEL {
    WZM_TAV, WZM_JOW, WZM_BUQ, WZM_YW2, WZM_YUB, WZM_PUX = 6, WZM_VEQ, WZM_KUX, WZM_FIK, WZM_WUF, WZM_JIP,
    WZM_QOV, WZM_HEB, WZM_YW1, WZM_ZN, WZM_QU1, WZM_HUW, WZM_XO1, WZM_JE2, WZM_YAZ, WZM_DWI
};
// clang-format on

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
    WZ_BALL ball[10]; // Read them through GmWzSphere.
};

namespace wz_muzzles {
constexpr WZ_MUZZLE kRight = {WZJ_GUN_R}, kLeft = {WZJ_GUN_L}, kBoth = {WZJ_GUN_R, WZJ_GUN_L},
                    kVulcan = {WZJ_VULCAN, WZJ_VULCAN}, kMount = {WZJ_MOUNT},
                    kPair = {WZJ_MOUNT_2, WZJ_MOUNT_2};

// The balls are top, chest, belly, hips; shoulder, elbow, forearm; thigh, shin, foot.
// clang-format off
inline constexpr WZ_MACHINE kMachines[] = {
    {WZM_TAV, "TAV", WZG_LEGS, 11, 145, {kRight, kRight, kRight, kRight, kVulcan, kRight}, {9, 11, 13, 15, 17, -1},
     {{-33, 2, 14}, {-16, 0, 24}, {0, 3, 21}, {4, -1, 14}, {-3, 0, 19}, {-4, 0, 15}, {18, 0, 20}, {17, 0, 19}, {14, 0, 25}, {-8, -5, 14}}},
    {WZM_JOW, "JOW", WZG_LEGS, 9, 136, {kRight, kVulcan, kMount}, {21, 24, 26, -1, -1, -1},
     {{-37, 2, 14}, {-18, 2, 34}, {-1, 5, 31}, {4, -1, 18}, {-3, 0, 18}, {-4, 0, 15}, {26, -1, 27}, {14, 0, 16}, {11, -1, 21}, {-8, -6, 18}}},
    {WZM_BUQ, "BUQ", WZG_TRACKS, 6, 116, {kRight, kMount}, {55, -1, -1, -1, -1, -1},
     {{-33, 2, 14}, {-16, 2, 29}, {0, 4, 26}, {6, -12, 45}, {-3, 0, 15}, {-4, 0, 15}, {17, 0, 19}, {6, 28, 24}, {-6, -32, 22}, {-16, 0, 22}}},
    {WZM_ZN, "ZN_", WZG_LEGS, 9, 123, {kRight, kRight, kVulcan}, {9, 12, 13, 15, 17, -1},
     {{-27, 1, 14}, {-12, 3, 20}, {1, 5, 14}, {4, -1, 14}, {-3, 0, 14}, {-4, 0, 15}, {16, 0, 18}, {14, 0, 16}, {11, 0, 20}, {-8, -4, 14}}},
    {WZM_JE2, "JE2", WZG_LEGS, 11, 139, {kRight, kRight, kVulcan}, {17, 19, 21, 25, 26, -1},
     {{-30, 5, 14}, {-14, -8, 28}, {1, -2, 23}, {4, -1, 14}, {-3, 0, 15}, {-4, 0, 15}, {18, 0, 20}, {18, 0, 19}, {14, 0, 26}, {-8, -5, 14}}},
    {WZM_HUW, "HUW", WZG_LEGS, 9, 156, {kRight, kVulcan, kMount, kMount}, {9, 11, 14, -1, -1, 16},
     {{-34, 2, 14}, {-16, 4, 23}, {0, 5, 14}, {4, -1, 14}, {-3, 0, 14}, {-4, 0, 15}, {20, 0, 22}, {19, 0, 21}, {16, 0, 28}, {-8, -5, 14}}},
    {WZM_XO1, "XO1", WZG_LEGS, 11, 142, {kRight, kMount, kVulcan, kPair}, {7, 9, 11, 13, 16, -1},
     {{-32, 3, 14}, {-15, 1, 28}, {0, 4, 24}, {4, -1, 14}, {-3, 0, 14}, {-4, 0, 15}, {19, 1, 21}, {17, 0, 18}, {13, 0, 24}, {-8, -5, 15}}},
    {WZM_QU1, "QU1", WZG_LEGS, 11, 148, {kRight, kVulcan, kMount}, {11, 13, 16, 19, 20, 22},
     {{-33, 3, 14}, {-16, 2, 24}, {0, 4, 21}, {4, -1, 14}, {-4, 0, 19}, {-4, 0, 15}, {18, 0, 20}, {18, 0, 20}, {14, 0, 26}, {-8, -5, 14}}},
    {WZM_YW1, "YW1", WZG_LEGS, 7.5f, 141, {kRight, kRight, kLeft, kLeft}, {20, 26, 32, -1, -1, -1},
     {{-62, 0, 17}, {-34, -1, 31}, {-8, 0, 28}, {0, 0, 23}, {0, 0, 15}, {-4, 0, 15}, {28, 0, 20}, {12, 0, 16}, {9, 0, 15}, {-10, 0, 16}}},
    {WZM_YW2, "YW2", WZG_LEGS, 7.5f, 134, {kRight, kRight, kRight, kMount, kLeft}, {44, 26, 32, -1, -1, -1},
     {{-55, 0, 18}, {-29, 0, 41}, {-6, 0, 38}, {2, 0, 31}, {0, 0, 23}, {-4, 0, 15}, {27, 0, 19}, {12, 0, 16}, {7, 0, 22}, {-10, 0, 23}}},
    {WZM_YUB, "YUB", WZG_LEGS, 9, 161, {kRight, kRight, kLeft, kRight, kRight}, {44, 26, 32, -1, -1, -1},
     {{-71, 0, 14}, {-39, 0, 38}, {-10, 0, 35}, {2, 0, 29}, {0, 0, 28}, {-4, 0, 15}, {29, 0, 20}, {14, 0, 16}, {10, 0, 20}, {-10, 0, 21}}},
    {WZM_PUX, "PUX", WZG_LEGS, 9, 144, {kRight, kRight, kVulcan}, {42, 24, 31, -1, -1, -1},
     {{-44, -3, 16}, {-24, -3, 32}, {-4, -3, 30}, {0, 0, 22}, {0, 0, 17}, {-4, 0, 15}, {28, 0, 20}, {17, 0, 19}, {15, 0, 17}, {-10, 0, 15}}},
    {WZM_VEQ, "VEQ", WZG_LEGS, 9, 119, {kRight, kLeft, kLeft}, {7, 9, 11, 14, 16, -1},
     {{-34, 0, 24}, {-18, 0, 53}, {-3, 0, 45}, {0, 0, 32}, {0, 0, 16}, {-4, 0, 15}, {27, -8, 19}, {14, 0, 16}, {11, 0, 14}, {-10, 0, 25}}},
    {WZM_KUX, "KUX", WZG_HOVER, 7.5f, 122, {kRight, kRight, kMount}, {18, 21, 23, -1, -1, -1},
     {{-45, -2, 20}, {-25, 0, 40}, {-5, 0, 36}, {23, 0, 56}, {0, 0, 32}, {-4, 0, 15}, {26, 0, 19}, {10, 0, 24}, {6, 0, 30}, {-12, 0, 32}}},
    {WZM_FIK, "FIK", WZG_LEGS, 7.5f, 145, {kBoth, kBoth, kPair}, {13, 15, 17, 19, 21, 23},
     {{-68, -22, 14}, {-38, -4, 46}, {-10, -4, 44}, {1, 0, 28}, {0, 0, 18}, {-6, 0, 20}, {38, 0, 22}, {11, 0, 16}, {7, 0, 16}, {-10, 0, 22}}},
    {WZM_WUF, "WUF", WZG_LEGS, 7.5f, 155, {kBoth, kBoth, kMount}, {7, 9, 12, 14, 16, 18},
     {{-73, 0, 14}, {-41, 0, 39}, {-11, 0, 40}, {2, 0, 29}, {0, 0, 18}, {-4, 0, 15}, {23, 0, 16}, {11, 0, 16}, {10, 0, 19}, {-10, 0, 21}}},
    {WZM_JIP, "JIP", WZG_LEGS, 9, 169, {kBoth, kBoth, kMount}, {7, 9, 12, 14, 16, 18},
     {{-73, 0, 14}, {-41, 0, 39}, {-11, 0, 40}, {1, 0, 28}, {0, 0, 18}, {-4, 0, 15}, {24, 0, 17}, {14, 0, 16}, {13, 0, 19}, {-10, 0, 18}}},
    {WZM_QOV, "QOV", WZG_LEGS, 7.5f, 144, {kRight, kVulcan, kLeft}, {15, 17, 19, -1, -1, 21},
     {{-53, 1, 18}, {-29, 0, 35}, {-6, 0, 30}, {0, 0, 23}, {0, 0, 21}, {-6, 0, 20}, {34, 0, 22}, {15, 0, 16}, {12, 0, 15}, {-10, 0, 15}}},
    {WZM_HEB, "HEB", WZG_HOVER, 6, 205, {kBoth, kMount, kBoth, kMount, kBoth, kBoth, kBoth, kBoth}, {30, 32, 34, 36, 39, -1},
     {{-126, 0, 16}, {-72, 0, 70}, {-22, 0, 70}, {12, 0, 83}, {-1, 0, 48}, {0, -36, 26}, {0, 36, 26}, {4, 0, 30}, {4, 0, 30}, {-22, 0, 26}}},
    {WZM_DWI, "DWI", WZG_LEGS, 7.5f, 161, {kBoth, kBoth, kPair}, {37, 38, 40, 42, 44, 46},
     {{-62, -5, 19}, {-34, -1, 36}, {-8, 0, 33}, {0, 0, 21}, {0, 0, 14}, {-6, 0, 20}, {46, 0, 22}, {16, 0, 18}, {14, 0, 16}, {-10, 0, 14}}},
    {WZM_YAZ, "YAZ", WZG_LEGS, 9, 158, {kRight, kVulcan, kLeft}, {15, 17, 36, 39, 41, -1},
     {{-61, 0, 21}, {-34, 0, 35}, {-8, 0, 21}, {1, 0, 25}, {0, 0, 19}, {-4, 0, 15}, {30, 0, 21}, {16, 0, 18}, {13, 0, 17}, {-10, 0, 18}}},
};
// clang-format on
} // namespace wz_muzzles
inline constexpr auto &kWzMachines = wz_muzzles::kMachines;

// The machine of a unit type, by its `wzid`.
constexpr const WZ_MACHINE &GmWzMachine(uint32_t wzid) {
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
