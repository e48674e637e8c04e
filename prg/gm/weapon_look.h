// What is seen of a weapon: its round in flight, the flash at its muzzle, and where it strikes.
#pragma once
#include "prg/gm/effect_work.h"

// A spent case.
struct _MK_EFF_CARTRIDGE_SYS {
    int startfrm; // of the flash, at which it is thrown
    int delfrm;   // frames left to live
    VECTOR col;
    VECTOR localpos; // where it leaves the gun
    VECTOR scl = {1, 1, 1, 0};
    VECTOR spd, spdaccl = {0, 1, 0, 0};
};

// The flash of a machine gun or a Valcan.
struct _MK_EFF_GUN_MZL_PRIM {
    int pxh_no;              // the first of four models
    _MK_PLGT_STAT plgt_stat; // a `dist` of 0: no light
    bool bCtrg;
    _MK_EFF_CARTRIDGE_SYS cartridge;
};

// The flash of a bazooka, a cannon or a launcher.
struct _MK_EFF_MSLBAZ_MZL_PRIM {
    int pxh = -1;
    VECTOR scl_obj[6]; // its size from frame to frame
    bool bCannon;      // a shock ring, and sparks
    float scl_top;     // size of the smoke in front; 0: none
    int ptcl_top = PTCL_MUZZLE_SMOKE;
    float scl_btm;  // the same behind,
    VECTOR ofs_btm; // and its place in the joint
};

// The flash of a beam: sparks that gather, if the beam does, and then burst.
struct _MK_EFF_BEAMRIFLE_MZL_PRIM {
    int pxh_no; // the dome
    int nptcl;
    VECTOR col_root, ptcl_col; // as they burst, as they gather
};

struct _MK_BUL_LOOK {
    // In flight.
    int pxh_no;
    VECTOR scl = {1, 1, 1, 1};
    float smkscl;            // size of its smoke; 0: none
    _MK_PLGT_STAT plgt_stat; // a beam's light

    // Where it strikes.
    bool bCannon;  // a shell that pierces, and has no blast
    float expscl;  // its explosion, against the size that the record gives
    bool bDullHit; // a round without ring and flash, and with dark smoke
    int nm_maxlen; // of a Valcan's streaks

    // At the muzzle: the one of its family.
    _MK_EFF_GUN_MZL_PRIM gun;
    _MK_EFF_MSLBAZ_MZL_PRIM launcher;
    _MK_EFF_BEAMRIFLE_MZL_PRIM beam;
};
