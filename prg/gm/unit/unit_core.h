// Between the files of the units, in the order of a unit's frame.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit/unit.h"
#include "prg/ima/wzptn.h"

// ---- unit.cpp ----

// A process of the units' layer, and its work area. The program ends when there is no memory for it.
constexpr uint32_t kUnitLayer = 15;
void *GmAddUnitProc(uint32_t id, const char *name, void (*func)(), uint32_t wk_size);

// At the unit, and only while the battle runs.
void GmWzSound(_CTRL_WZ *wz, SE_NUMBER number);
// The pad that flies it, if any.
constexpr int kShakeLight = 140, kShakeHard = 200;
void GmWzShake(const _CTRL_WZ *wz, int strength, int frames);

inline const WZ_MACHINE &GmWzBody(const _CTRL_WZ *wz) {
    return *GmWzInfo[wz->wztype].machine;
}
inline float GmWzHeading(const _CTRL_WZ *wz) {
    return wz->wzparam.rotate.y;
}
inline void GmWzSetStatus(_CTRL_WZ *wz, uint64_t bits, bool on) {
    wz->status = on ? wz->status | bits : wz->status & ~bits;
}

// ---- rules.cpp ----

// The rules for any pilot's machine. The player's and a colossus have rows that name what differs.
struct WZ_RULES {
    // What a hit costs.
    float reeling = 0.75f; // the part of a blow that counts while it reels: a chain is to bring it down, and
                           // in full it would destroy most
    float most = 1;        // the part of its whole life that a hit of another machine takes at most
    float spared = 0;      // the part that it doesn't lose of what would kill it soon after other losses
    bool finds_openings = false;  // Its own answers, and its strikes from aside, weigh more.
    bool outlives_wrecks = false; // Their blasts leave it a last bit of life.

    // What it does about one.
    int stunned = 18;             // frames of a flinch from a blow
    int thrown_from = 0;          // damage
    int stroke_ends_from = 0;     // damage by a shot
    bool strikes_on = false;      // Of blows, only one that finds it open ends its stroke.
    bool guards_late = false;     // A guard ends its stroke as long as the blade is only being raised.
    bool fires_after_all = false; // A flinch only delays the shot that was about to come.

    int remembers = 60;            // frames until it gives up a machine that it doesn't see
    bool evens_range = false;      // From where it can't aim at others, they can't aim at it.
    bool counts_magazines = false; // They run out.
};
const WZ_RULES &GmWzRules(const _CTRL_WZ *wz);

// ---- pad.cpp ----

const _WZPAD_KEY *GmGetKeySet(uint32_t key_config_type);
void GmCheckKeyData(_CTRL_WZ *wz, const _paxPAD *paxpad);

// The unit makes this request itself, when a charged attack is let go.
constexpr uint64_t kReqCharged = 1ull << 10;
// `req` becomes `act.held` and `act.press`.
void GmWzReadRequests(_CTRL_WZ *wz);
// Whether a press of this request waits. Taking it uses it up.
bool GmWzPressed(const _CTRL_WZ *wz, uint64_t request);
bool GmWzTakePress(_CTRL_WZ *wz, uint64_t request);
void GmWzPressAgain(_CTRL_WZ *wz, uint64_t request);

// ---- damage.cpp ----

void GmSetWzDamage(_CTRL_WZ *wz);
// From its death to the end of its explosion.
void GmWzExplode(_CTRL_WZ *wz);

// ---- lock.cpp ----

void GmWzLock(_CTRL_WZ *wz);
void GmWzSetSight(_CTRL_WZ *wz);
// Where a shot of this speed is sent; 0 for one that isn't led.
VECTOR GmWzAimPoint(const _CTRL_WZ *wz, float speed);

// ---- action.cpp, blow.cpp ----

// Leaves `act.velocity` and `act.lift` for the field to move the unit by.
void GmWzAct(_CTRL_WZ *wz);
// The one way into an action.
void GmWzBegin(_CTRL_WZ *wz, uint64_t action, int pattern, float rate = 1);
// What hits do; `away` is level and of length 1.
void GmWzFlinch(_CTRL_WZ *wz, const VECTOR &away);
void GmWzRecoil(_CTRL_WZ *wz, const VECTOR &away);
void GmWzKnockDown(_CTRL_WZ *wz, const VECTOR &away);
void GmWzLand(_CTRL_WZ *wz);
void GmWzDie(_CTRL_WZ *wz, const VECTOR &push); // 0, or the way in which a hard hit has pushed it
void GmWzFaceTarget(_CTRL_WZ *wz, float most);
// Thrusters that aren't too hot to start.
bool GmWzCanBoost(const _CTRL_WZ *wz);
void GmWzBoost(_CTRL_WZ *wz); // a step's worth of heat, and its noise

// The blow that a waiting press asks for, if any. False: none has begun.
bool GmWzStartBlow(_CTRL_WZ *wz);
void GmWzStrike(_CTRL_WZ *wz);

// ---- motion.cpp ----

// Patterns are those of the weapon in hand. The legs' starts at once, and the pose eases into it.
void GmWzPlay(_CTRL_WZ *wz, int pattern, float rate = 1);
// The same unless it plays already; from one gait to another it stays in step.
void GmWzKeepPlaying(_CTRL_WZ *wz, int pattern);
// The upper body plays the pattern's first motion in so many frames and rests there; each kick plays the
// second.
void GmWzRaiseLayer(_CTRL_WZ *wz, int pattern, int frames);
void GmWzKickLayer(_CTRL_WZ *wz);
void GmWzDropLayer(_CTRL_WZ *wz);

bool GmWzFlag(const _CTRL_WZ *wz, WZ_FLAG flag);
bool GmWzPatternEnded(const _CTRL_WZ *wz);
int GmWzPatternFrame(const _CTRL_WZ *wz);
float GmWzMotionSpeed(_CTRL_WZ *wz);    // how far the legs' motion leads in a frame, on average
VECTOR GmWzRootWay(const _CTRL_WZ *wz); // `motion.root` in the world

// Hang the model under the unit with its type's own files; it stands.
void GmWzStartMotion(_CTRL_WZ *wz);
void GmWzUseMotionFiles(_CTRL_WZ *wz, COORDINATE *parent, uint32_t cra_addr, uint32_t ptn_addr);
// Pose the model where the unit is now, and advance its patterns.
void GmWzPose(_CTRL_WZ *wz);

// ---- body.cpp ----

// Feet and hit spheres follow the pose.
void GmWzPlaceParts(_CTRL_WZ *wz);
// Show the pieces as whole or broken as `status` says, or all of them whole.
void GmWzShowPieces(_CTRL_WZ *wz, bool whole = false);
void GmWzBreakPiece(_CTRL_WZ *wz, WZ_BREAKABLE what);

// ---- weapon.cpp ----

void GmWzInitWeapons(_CTRL_WZ *wz);
void GmWzEmptyWeapon(_WEAPON &weapon);
void GmChangeWeaponWz(_CTRL_WZ *wz);
void GmWzStartSpecial(_CTRL_WZ *wz);
// What hasn't left the barrels stays there, and the gun comes down.
void GmWzHoldFire(_CTRL_WZ *wz);
// Its hammer or whip is out.
bool GmWzIsTethered(const _CTRL_WZ *wz);
void GmWzPullTriggers(_CTRL_WZ *wz); // before the pose, which they change
void GmWzFire(_CTRL_WZ *wz);         // after it, from where the muzzles are

// ---- indicator.cpp ----

void GmSetInfoIndicator(const _CTRL_WZ *wz);
