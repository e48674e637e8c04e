// The weapons, as the rest of the game uses them: firing, throwing, close combat, and reading what was
// struck.
//
// Bullets are objects of their own, in one list. Everything else here (trails, flashes, marks, blades,
// hammer, bombs) is a kind of effect, and lives and ends by the effect runtime's rules. All of them report
// through the hit tables of weapon_work.h. Makers answer null or -1 when nothing was made, as they do in a
// program that hasn't set the weapons up. The sound of firing is the shooter's to play; the sounds of hits
// are played here.
#pragma once
#include "prg/gm/machines/weapon.h"

struct _MK_BUL_OBJ;
struct _MK_EFF_OBJ;

// ---- the stage's life ----

// Before the effects are set up: hands them the weapons' kinds and the bullets' passes.
void GmkLinkWeapons();
void GmkInitBullet();
void GmkResetBullet(); // no bullet and no hit is left
void GmkReleaseBullet();
void GmkBulletMain(); // moves and tests every bullet, and publishes the frame's hits
void GmkBulletHold(); // in its place while nothing moves, so that no hit is taken twice
void mkDrawBullet();

// ---- firing ----

const WEAPON *GmkWeapon(int id); // null for an id that no weapon has

// The record of a weapon that fires bullets; -1, and nothing written, for any other id.
int GmkSetBulletBaseData(_MK_BUL_DATA *bul_data, int kind);

// One shot, from `prm` (usually the record's own) in the joint `super`, or in the world when that is null.
// `user` is the _CTRL_WZ, or from WP_FIELD_UNITS on the _ISH_THINKOBJ; a shot without one strikes nothing. A
// weapon with several tubes or barrels picks one by the rounds left in the unit's slot.
_MK_BUL_OBJ *GmkUserMakeBullet(COORDINATE *super, const COORDPARAM *prm, const VECTOR &world_target_pos,
                               const _MK_BUL_DATA &bul_data, void *user);

// Whether a mega beam gathers at the muzzle of this unit, or still grows out of it. Its guns hold still then.
bool GmkIsFiringMegaBeam(const _ISH_THINKOBJ &unit);

// ---- special weapons: `super` is the hand; 0 or -1 ----

// These two tell their phases in the unit's `effect_flag`, and are back when they have ended in any way.
int GmkMakeHalvekHammer(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos);
int GmkMakeEmberLash(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos, int kind);

int GmkMakeChainMine(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos);
int GmkMakeCracker(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos);
int GmkMakeGrenade(_CTRL_WZ *wz, COORDINATE *super, const VECTOR &world_target_pos);
int GmkMakeBlind(_CTRL_WZ *wz); // KUX and HUW have one

// The electric field under an aircraft. It ends after five seconds, or when the aircraft stops.
int GmkMakeBorvuSpark(COORDINATE *super, _ISH_THINKOBJ *unit);

// A shell's explosion without the shell, as large as a blast of this radius. It is only seen.
void GmkMakeFireball(const VECTOR &pos, float radius);

// ---- close combat ----

// Give a unit whose model stands the blade, limbs and body attacks of its type. They strike by themselves,
// once in each close-combat action. They go with the unit's other effects.
int GmkCreateWZWeapon(_CTRL_WZ *wz);

// A saber or a heat weapon that nobody wields, for scenes. `prm` null: where it sits in its own machine's
// hand. A saber ignites after a second, or with `skip_start` burns at once. Null for a `kind` that is
// neither.
_MK_EFF_OBJ *GmkMakeBlade(COORDINATE *super, const COORDPARAM *prm, int kind, bool skip_start);

// What is seen where something that goes along `dir` has struck home with all its force: a charged shot, or a
// blow that has found its enemy open.
void GmkMakeBulletHit(const VECTOR &pos, const VECTOR &dir);

// A cold ring and cold sparks where a guard has caught a blow that goes along `dir`.
void GmkMakeClash(const VECTOR &pos, const VECTOR &dir);

// What an action of close combat does, by its strongest blade or limb, or else by the machine's body: the
// damage, and the frames in which it strikes. `end` is -1 when that lasts to the action's end; `pow` is -1
// when nothing strikes.
struct MELEE_WINDOW {
    int pow = -1, start = -1, end = -1;
    int lands = 0; // the frame in which the motion has it at the enemy
    WZ_LIMB limb = kLimbRight;
};
MELEE_WINDOW GmkGetMeleeWindow(const WZ_MACHINE &machine, int action);

// ---- reading ----

// Walk the published table: `bFirst` starts again, null is the end. The two share their place.
_MK_BUL_HIT_STATUS *GmkGetBulletStatus(int bFirst);
_MK_SABER_HIT_STATUS *GmkGetSaberStatus(int bFirst);

// Walk the bullets of one unit that have lived `frame` frames or more; null is the end.
void GmkGetWZBulInfo_StandBy();
_MK_BUL_WZINFO *GmkGetWZBulInfo(const _CTRL_WZ *user, int frame);
