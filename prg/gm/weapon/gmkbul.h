// Bullets from within: the object, and the effects that it makes and steers.
//
//     gmkbul.cpp        the list, the frame's pass, the published hits
//     gmkbul_table.cpp  the weapons' rows, and which tube a shot leaves from
//     gmkbul_kinds.cpp  how the five kinds fly and strike
//     gmktrail.cpp, gmkmuzzle.cpp, gmkhit.cpp   what is seen in flight, at the muzzle, and where they strike
#pragma once
#include "prg/gm/weapon/gmkstrike.h"
#include "prg/gm/weapon_look.h"

// ---- the bullet ----

// _MK_BUL_OBJ::flg
enum : uint32_t {
    kBulRemove = 0x002,     // at the end of this pass
    kBulEnded = 0x008,      // it strikes nothing any more, and waits for its trail to end
    kBulPublished = 0x010,  // its hit has been, or it ended without one
    kBulFullLength = 0x020, // a beam that has left the muzzle
    kBulExpired = 0x080,    // it was out of view for too long
    kBulSplashed = 0x200,   // it has passed a water surface
};

// What a shot is made from.
struct _MK_BUL_SHOT {
    _MK_BUL_DATA buldat; // its speed and fuse change in flight
    MK_ATTACKER user;
    COORDINATE *mzlcrd; // or null
    VECTOR mzlpos;      // where it starts in that
    VECTOR target;
};

// A bullet lives exactly as long as its trail, which hangs on `crd`.
struct _MK_BUL_OBJ : _MK_BUL_SHOT {
    uint32_t flg;
    int frm;                // steps that it has made
    int lmtfrm = 120;       // frames that it may yet spend out of view
    int eff_index, mzl_idx; // handles of its trail and its flash
    COORDPARAM prm = kMkIdentity;
    COORDINATE crd;
    VECTOR dir; // of length 1. A missile's is that of its launch, and `prm.rotate` its heading.
    VECTOR lastpos;
    float length; // that a Valcan's round has flown, or that a beam has grown to
    _MK_BUL_HIT_STATUS hit_stat;
    _MK_BUL_WZINFO info;
    _MK_BUL_OBJ *next; // the next older one

    MK_POWER power() const { return {buldat.kind, buldat.pow, buldat.pow_accm, user}; }
};
extern _MK_BUL_OBJ *bul_obj_array; // the newest

struct _MK_BUL_KIND {
    MK_KIND trail;
    void (*aim)(_MK_BUL_OBJ &obj); // changes the direction in which it starts; or null
    void (*main)(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail);
    void (*hit_check)(_MK_BUL_OBJ &obj, _MK_EFF_OBJ *trail); // in the battle, until it has ended
};
extern const _MK_BUL_KIND gmk_bul_func_tbl[5]; // by BULLET_TYPE

_MK_BUL_OBJ *GmkMakeBullet(const _MK_BUL_SHOT &shot);
const _WEAPON &mkSlotOf(const _CTRL_WZ &wz, int kind); // in which the machine carries this weapon
bool mkBulOutOfCamera(const _MK_BUL_OBJ &obj);

// ---- trails ----

// The work of all five kinds.
struct _MK_EFF_TRAIL_SYS {
    const _MK_BUL_LOOK *prim;
    float thick; // how much thicker than its model
    bool bSE;
    bool ending; // a beam ends once it has shrunk to nothing, the others once their smoke is gone
    int obj_smk_idx = -1;
    // A beam's.
    float len, width = 2;
    int mplgt_idx = -1;
};
void mkEffTrail_Finish(_MK_EFF_OBJ *trail);

// ---- flashes ----

// The flash of the bullet's family, at its muzzle. Gives its handle.
int mkMakeMuzzleFlash(const _MK_BUL_OBJ &bullet);
bool mkEffBeamRifleMzl_Gathers(_MK_EFF_OBJ *flash);
void mkEffBeamRifleMzl_Aim(_MK_EFF_OBJ *flash, const VECTOR &ang);
