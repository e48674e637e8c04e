// The units: twelve slots of machines that walk, fly, shoot and strike, and the camera that follows one.
//
//     unit.cpp       the slots, and a unit's frame
//     pad.cpp        the key sets; the pad becomes requests
//     lock.cpp       what a unit sees, locks on and aims at
//     action.cpp     what it does about its requests, and how it moves
//     blow.cpp       close combat
//     motion.cpp     what that looks like
//     body.cpp       hit spheres and pieces
//     weapon.cpp     the three weapon slots
//     damage.cpp     hits, broken pieces, death
//     indicator.cpp  the player's state for the HUD
//     camera.cpp
//
// There is one road into a unit: its pilot, pad or AI, writes `req`, `move` and `turn`, and the AI what it
// wants locked. All else is the unit's own doing, so both fly by the same rules.
#pragma once
#include "prg/gm/unit_work.h"

// ---- with the stage ----

void GmInitWz();  // after the effects and the field; no slot has a unit yet
void GmCloseWz(); // every unit that there is
void GmInitCamera();
void GmCloseCamera();

// ---- slots ----

// Make a slot's unit, with its processes and effects, from the files of the stage's main load list. It runs.
void GmInitWzWork(int workno, int wztype, int pilot, const VECTOR &initpos);
// Make it as good as new, standing at `initpos` with the heading 0. The type has to be the slot's.
void GmInitWzWorkParam(int workno, int wztype, int pilot, const VECTOR &initpos);
void GmCloseWzWork(int workno);
// Clear and set kWzStopped. An empty slot is passed over.
void GmEnableWzProcess(int workno);
void GmDisableWzProcess(int workno);

// ---- for the mission ----

// Put it somewhere else, at once; the camera follows without a sweep.
void GmSetWzTrans(_CTRL_WZ *wz, const VECTOR &position);
void GmSetWzRotate(_CTRL_WZ *wz, const VECTOR &angles);
// Whatever it was doing, it stands, with the weapon that it has in hand. A dead one stays dead.
void GmSetWzNeutral(_CTRL_WZ *wz);
// After a scene: whoever is locked on to a target that is still there stays with it. Anybody else faces the
// scene's subject, if that is a place (w = 1), or the nearest machine of the other side.
void GmWzFaceBattle(_CTRL_WZ *wz, const VECTOR &subject = {});
void GmWzUnlock(_CTRL_WZ *wz);
void GmCallWzDeadMotion(_CTRL_WZ *wz);
void GmWzVyreSystemOnOff(_CTRL_WZ *wz, int on);
void GmWzFootMissileDispOnOff(_CTRL_WZ *wz, int on); // nothing for types without them

// ---- for cut-scenes ----

// Hang the model, whole, under `parent`, and start pattern 0 of other files. The caller updates and draws
// `px3model` until GmWzLeaveScene, after which the unit is where and what it was.
void GmWzEnterScene(_CTRL_WZ *wz, COORDINATE *parent, uint32_t cra_addr, uint32_t ptn_addr);
void GmWzLeaveScene(_CTRL_WZ *wz);

// ---- for pilots ----

// It stands, or flies, and can be locked on.
bool GmWzTargetIsThere(_ISH_TARGET_INF *target);
// Nothing lies between its eye and a unit; or, if that is null, a target of the field.
bool GmWzSees(const _CTRL_WZ *wz, _CTRL_WZ *other, _ISH_TARGET_INF *target);
// A press would fire it now: it has a round, and is neither reloading, overheated nor between presses.
bool GmWzWeaponReady(const _WEAPON &weapon);
// How far its shots are of any use.
float GmWzWeaponReach(const _WEAPON &weapon);
// From how far it can aim at a unit, or with null at a target of the field. Against the player that is never
// further than he himself can.
float GmWzAimsWithin(const _CTRL_WZ *wz, const _CTRL_WZ *target);
// Nothing but standing, moving or the end of another action is in the way of a new one.
bool GmWzIsFree(const _CTRL_WZ *wz);

// ---- the camera ----

// Follow this unit, from behind it.
void GmSetCamUseWz(_CTRL_WZ *wz);
