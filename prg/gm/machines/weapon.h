// One weapon is one row, with all that belongs to it: how often it fires, how it sounds, from where, and what
// leaves it. A machine's weapons stand in its own file, and all others in weapon/gmkbul_table.cpp.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/gm/machines.h"
#include "prg/gm/weapon_work.h"

constexpr int kThrown = -1; // in place of a bullet's type

// What a press of the trigger does. A unit's special slot has magazines of its own.
struct TRIGGER {
    int type;              // BULLET_TYPE, or kThrown
    int rounds, magazines; // Without any rounds it is never empty.
    int burst, burst_wait; // The rounds of a press, and the frames between them.
    int interval, reload;
    SE_NUMBER sound;
    float reach;

    constexpr TRIGGER with_burst(int rounds_of_a_press) const {
        TRIGGER trigger = *this;
        trigger.burst = rounds_of_a_press;
        return trigger;
    }
};
// clang-format off
//                         type             rounds magazines burst apart interval reload sound      reach
constexpr TRIGGER kBeamGun    {BUL_BEAMRIFLE,    16, 24,       1,    0,    24,       90, SE_BEAM,    5000},
                  kVulcanGun  {BUL_VALCAN,      400,  6,       1,    0,     2,       90, SE_VULCAN,  2500},
                  kBazooka    {BUL_BAZOOKA,       8, 30,       1,    0,    45,      120, SE_BAZOOKA, 5000},
                  kCannon     {BUL_BAZOOKA,       8, 30,       1,    0,    45,      120, SE_CANNON,  5000},
                  kMachineGun {BUL_MACHINE_GUN,  90, 30,      10,    2,     6,       90, SE_GUN,     4000},
                  kLauncher   {BUL_MISSILE,      12, 20,       1,    4,    45,      120, SE_MISSILE, 4000},
                  kBombs      {kThrown,           3,  6,       1,    0,    60,      150, SE_THROW,   1500},
                  kTether     {kThrown,           0,  0,       1,    0,    15,        0, SE_THROW,   1500},
                  kWhip       {kThrown,           0,  0,       1,    0,    15,        0, SE_WHIP,    1500};
// clang-format on

constexpr WZ_MUZZLE kRightGun{WZJ_GUN_R}, kLeftGun{WZJ_GUN_L}, kBothGuns{WZJ_GUN_R, WZJ_GUN_L},
    kHeadGuns{WZJ_VULCAN, WZJ_VULCAN}, kMount{WZJ_MOUNT}, kBothMounts{WZJ_MOUNT_2, WZJ_MOUNT_2};

// Where a round leaves, if not at the muzzle of `shot`. Several places take turns by the rounds that are
// left.
struct TUBES {
    VECTOR place[6] = {};
    int count = 0;
    VECTOR way = {};         // A missile leaves in this direction, even from the only muzzle.
    bool flash_only = false; // the round itself leaves from the muzzle
    bool mirrored = false;   // The places change sides with the muzzle.
    bool on_parent = false;  // They lie in the joint above the weapon's, but in scenes.
};

enum class THROWN { nothing, hammer, lash, cracker, grenade, mines, lamp };

struct _MK_EFF_THROWN_PRIM {
    int pow, pow_accm;
    float dist, spd;
    int lmtfrm;             // frames of flight until it goes off by itself
    float inflen;           // radius of its blast
    float slanty1, slanty2; // it has fallen by slanty1 * z^2 + slanty2 * dist * z
    VECTOR start;           // in the hand
};

// A hammer or a whip. It flies out and is pulled back, in a bow: this is how far its tip is from the straight
// line halfway out, in parts of a quarter of the reach's square.
struct BOW {
    float aside, up;
};
struct RETURN {
    float spd; // in parts of the throw's
    BOW bow;
};
struct _MK_EFF_CHAIN_PRIM {
    int kind; // under which it reports its hits
    int pow, pow_accm;
    float dist, spd, accl;
    int wait;    // frames of rest at full reach
    VECTOR root; // in the hand
    BOW bow;
    RETURN empty, after_hit;
};

struct WEAPON {
    int id;                     // WEAPON_ID
    const char *name = nullptr; // in the gallery; one that is only another way to fire has none
    TRIGGER trigger = {};
    WZ_MUZZLE muzzle = {};
    _MK_BUL_DATA shot = {}; // without `kind` and `type`, which are the weapon's id and its trigger's
    TUBES tubes = {};
    THROWN thrown = THROWN::nothing;
    int object = -1; // of the machine's model: what is thrown
    const _MK_EFF_THROWN_PRIM *flight = nullptr;
    const _MK_EFF_CHAIN_PRIM *chain = nullptr;
};
