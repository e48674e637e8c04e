// What the behaviours of the field units are made of: searching, steering, firing and crashing.
#pragma once
#include "prg/gm/field/field_core.h"
#include "prg/gm/fieldunit/fieldunit.h"
#include "prg/gm/weapon_id.h"

using THINK = _ISH_THINKOBJ;

void giActType(THINK &think); // one frame of what its type does

extern const FIELD_UNITS *ish_units; // the stage's, from giLoadUnit on

// think.cpp

inline bool giIsBroken(const THINK &think) {
    return think.unit->attr & (kObjBroken | kObjSpent);
}
// PART_..._BURNER at its nozzles, unless they burn already. Flames point backwards, and down by `tilt`.
void giSetBurner(THINK &think, int part, float tilt = 0);
void giDelBurner(THINK &think);
void giStopObjectWork(THINK &think); // it is destroyed, and does nothing any more
// Any point of a ship's hull, to smoke or burst at, on the side of the camera: the hull would hide the
// others.
VECTOR giGetHullPoint(const THINK &think);
void giFollowParent(THINK &think); // to its seat

// search.cpp. Searches lock on what they find, and say whether they have; `mask` is of kSeek... bits.

void giSetUnitSearchTiming(THINK &think, int time); // raises kThinkSearchDue every so many frames
bool giSearchEnemy2D(THINK &think, float rad, float ang, uint32_t mask); // within `ang` of its heading
bool giSearchEnemy3D(THINK &think, uint32_t mask);                       // in its type's sight
// The first, all round. With kAvoidMachines it steers round all machines there, and finds none.
bool giSearchEnemyCircle(THINK &think, float rad, uint32_t mask);
bool giSearchNearestEnemy(THINK &think, float rad, uint32_t mask); // all round
void giLockOn(THINK &think, _CTRL_WZ *wz);
void giDropLock(THINK &think);
// Hand its lock to the units of this type that have none and stand within `dist` of the target.
void giLeakEnemyInfo(const THINK &think, int type, float dist);
// While it is locked on: renew `aim_pos` and `dist`, and return the target's size. A target that is gone ends
// the lock.
float giFollowLock(THINK &think);

// steer.cpp

struct LOCK_REACH {
    float machine, field_unit, object; // it has arrived within this many times its target's size
};
void giCheckArriveLockONXZ(THINK &think, const LOCK_REACH &reach);
void giCheckArriveLockONXYZ(THINK &think, const LOCK_REACH &reach);
// Speed while it is locked on; the lock ends when it has arrived.
void giArrangeLockMode(THINK &think, float area, float inc_a, float del_a);
// Head for the route's next point at the usual speed. An escort stays within `area` of its parent.
void giFollowRoute(THINK &think, float area);
void giGoRound(THINK &think, const _CTRL_WZ &wz); // if it stands between here and `target_pos`
void giCalcUnitAngAir(THINK &think);              // turn to `target_pos`, and fly
void giCalcUnitAngFixG(THINK &think);             // the same on the ground
void giSetOnGround(THINK &think);
bool giZuvSeparate(THINK &think); // one frame of a top's leap from its tank; true when it is over

// attack.cpp

// Turrets turn to the target; without one a battery's sweeps round, and the others come back to rest. True
// when a gun bears on the target. Without a turret, ships and rotors fire to any side, and the others ahead.
bool giTrainGuns(THINK &think);
const ISH_OBJECT &giGetLookout(const THINK &think); // what its sight turns with: its first turret, or itself
struct BURST {
    int inter, shots; // so many frames pass between two
    int first = 0;    // and before the first
};
void giStartBurst(THINK &think, const BURST &burst);
void giSetUnitDefAttack(THINK &think, WEAPON_ID weapon); // one frame of the burst, if one runs
bool giCanReach(const THINK &think, WEAPON_ID weapon);   // whether a shot would get to `aim_pos`

struct EXPLOSION {
    float rad = 0;
    int dam = 0;
};
struct CRASH {
    int contact = 0;           // the damage to the first thing that it meets; 0: it meets only the ground
    EXPLOSION on_contact = {}; // which follows there
    EXPLOSION on_ground = {};  // and this too, if that is the ground
};
// One frame of a broken aircraft's fall. When it has come down it is gone; a ship stays as a wreck.
void giDestroyUnitAir(THINK &think, const CRASH &crash);
// The same frame for one that stays on its course. It harms what it touches, and goes on through it.
void giFlyOnBroken(THINK &think, const CRASH &crash);
void giBlowUp(THINK &think, const EXPLOSION &explosion); // the same end, here and now
