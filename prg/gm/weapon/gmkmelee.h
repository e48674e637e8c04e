// The weapons of close combat: blades, limbs and body attacks, as one table describes them.
#pragma once
#include "prg/gm/machines.h"
#include "prg/gm/weapon/gmkstrike.h"

// By WZ_BLOW. The frames are those of the action at rate 1.
struct MELEE_BLOWS {
    int16_t pow[kWzBlows]; // -1: it doesn't strike in that action
    int16_t pow_accm[kWzBlows];
    int8_t hitstart[kWzBlows];
    int8_t hitend[kWzBlows]; // the first frame after the window; -1: all of the action is the window
};

// A fan from the lower end of a blade to the way that its tip has come.
struct MELEE_TRAIL {
    int ndiv;                // 0: none
    VECTOR spl_top, spl_btm; // from the weapon's place
    VECTOR spl_col;          // 128 is full
    int ofsnum = 1;          // so many side by side, for claws
};

// What is seen of a saber or a heat weapon.
struct MELEE_BLADE {
    int pxh;
    _MK_PLGT_STAT plgt_stat; // only the player's gives light
    VECTOR col = {1, 1, 1, 1};
    VECTOR retract = {0, 0, -0.1}; // how a saber starts to shrink
};

// The directions in which a limb joins in a plain blow: bits, for a unit that walks and for one that runs.
enum : uint8_t { kGoingAhead = 1, kGoingBack = 2, kGoingLeft = 4, kGoingRight = 8, kGoingAnywhere = 15 };

struct _MK_EFF_MELEE_PRIM {
    MK_KIND effect;
    int kind; // MELEE_ID
    WZ_MODEL model;
    const MELEE_BLOWS *blows;
    int joint;     // that it hangs on,
    VECTOR place;  // and where
    int root;      // It strikes on a line from this joint, or with -1 from its place,
    VECTOR hitofs; // to this point of its own joint.
    WZ_LIMB limb;
    bool bPunch; // its hit shows as rings, not as a slash
    MELEE_TRAIL trail;
    MELEE_BLADE blade;
    uint8_t walk_stat = kGoingAnywhere, run_stat = kGoingAnywhere;
};
extern const std::span<const _MK_EFF_MELEE_PRIM> kMeleeWeapons;
