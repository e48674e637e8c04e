// The records of the units, the machines that pilots fly, and of the player's camera.
//
// A slot's record is made when the stage is set up and stays where it is until the stage closes; an entry of
// the mission only fills it anew. So pointers to it, and to its position, stay good for the whole stage.
//
// The y axis points down. A unit's position is between its feet. With the heading h it faces
// (sin h, 0, cos h), and (cos h, 0, -sin h) is to its right.
#pragma once
#include "prg/cmn/pax_px3.h"
#include "prg/gm/field_work.h"
#include "prg/gm/strength.h"
#include "prg/gm/unit_types.h"
#include "prg/gm/weapon_id.h"

struct _paxCAM;
struct _paxPAD;

constexpr int kWzSlots = 12;
constexpr int kPlayerSlot = 0, kFirstWingmanSlot = 1, kWingmanSlots = 3, kFirstEnemySlot = 4, kEnemySlots = 7;

// Parts of the body, as hit records name them: the head, 1-3 the trunk, 4-9 the arms, 10-15 the legs.
constexpr int kWzParts = kWzSpheres;
constexpr int kPartHead = 0, kPartFirstTrunk = 1, kPartFirstArm = 4, kPartFirstLeg = 10;

// _CTRL_WZ::req: the keys that the pilot, pad or AI, holds in this frame. The unit takes them and clears
// them, all but the last; a bit that wasn't there a frame ago is a press, and waits for up to 8 frames until
// its action is possible.
enum : uint64_t {
    kReqJump = 1ull << 0,    // with `move` aside or back, a step; held in the air, thrust
    kReqAttack = 1ull << 1,  // held for kWzChargeFrames and let go: the special weapon, or the ram
    kReqFixed = 1ull << 2,   // the fixed gun
    kReqLock = 1ull << 3,    // the next target; held, none. The AI has `want_wz` and `want_target` for this
    kReqWalk = 1ull << 4,    // between walking and running
    kReqAbout = 1ull << 5,   // turn about
    kReqRadar = 1ull << 6,   // the other range
    kReqStepL = 1ull << 7,   //
    kReqStepR = 1ull << 8,   //
    kReqNoLead = 1ull << 9,  // shots go to where the target is, not to where it will be
    kReqChange = 1ull << 14, // between gun and blade
    kReqGuard = 1ull << 15,  //
    kReqLocked = 1ull << 63, // outside the battle: nothing is taken
};
constexpr int kWzChargeFrames = 30;
constexpr int kWzGuardFrames = 3;         // until a guard holds
constexpr float kWzTurnRate = 0.0523599f; // radians in a frame at a `turn` of 1: 3 degrees

// _CTRL_WZ::status
enum : uint64_t {
    kWzStickAtRest = 1ull << 0,
    kWzInAir = 1ull << 1,
    kWzOnGround = 1ull << 3,

    // The action: exactly one of these is set.
    kWzLanding = 1ull << 12,
    kWzStanding = 1ull << 13,
    kWzMoving = 1ull << 14,
    kWzStepping = 1ull << 15,
    kWzJumping = 1ull << 16,
    kWzDown = 1ull << 17,
    kWzRising = 1ull << 18,
    kWzSpecial = 1ull << 19, // fires its special weapon
    kWzFlinching = 1ull << 20,
    kWzDead = 1ull << 23,
    kWzStriking = 1ull << 54, // `weapon_status` says which blow
    kWzActions = kWzLanding | kWzStanding | kWzMoving | kWzStepping | kWzJumping | kWzDown | kWzRising |
                 kWzSpecial | kWzFlinching | kWzDead | kWzStriking,
    kWzArmsFree = kWzStanding | kWzMoving | kWzStepping | kWzJumping | kWzLanding, // it can fire in these

    // Beside the action.
    kWzTurning = 1ull << 24,
    kWzFiring = 1ull << 25, // from the moment the gun is raised
    kWzGuarding = 1ull << 26,
    kWzChanging = 1ull << 27,
    kWzBladeInHand = 1ull << 28,
    kWzWalkChosen = 1ull << 29,
    kWzVyre = 1ull << 40,

    // Of this frame. A friend's hit counts.
    kWzHit = 1ull << 32,
    kWzHitOnGuard = 1ull << 33,
    kWzHitByBlow = 1ull << 34,

    // Where it goes, seen from its heading.
    kWzAhead = 1ull << 44,
    kWzBack = 1ull << 45,
    kWzLeft = 1ull << 46,
    kWzRight = 1ull << 47,

    kWzSensorBroken = 1ull << 48, // these four in the order of WZ_BREAKABLE
    kWzArmsBroken = 1ull << 49,
    kWzLegsBroken = 1ull << 50,
    kWzShieldBroken = 1ull << 51,

    kWzExploding = 1ull << 61, // its dying is over
    kWzDestroyed = 1ull << 62, // or removed: the slot waits for an entry of its type
    kWzStopped = 1ull << 63,   // it isn't run, drawn or struck
};

// _CTRL_WZ::flag, which the mission writes.
enum : uint32_t {
    kWzWreckStays = 0x10, // after its dying it doesn't explode, and never counts as destroyed
    kWzUndying = 0x40,    // damage leaves it 1 of life
};

// _CTRL_WZ::effect_flag: signals between a unit and its effects.
enum : uint32_t {
    kWzEffExplode = 0x1,
    kWzEffFootR = 0x4, // the foot is on the ground
    kWzEffFootL = 0x8,
    kWzEffLanding = 0x20,
    kWzEffSaberOn = 0x40, // the blade's effect clears these two when it takes them
    kWzEffSaberOff = 0x80,
    kWzEffExploded = 0x1000,
    kWzEffShocked = 0x4000,
    kWzEffWhipped = 0x8000,
    kWzEffWhipBack = 1 << 16, // the unit clears this one
    kWzEffWhipOut = 1 << 17,
    kWzEffWhipHit = 1 << 18,
    kWzEffWhipReturns = 1 << 19,
    kWzEffHammerBack = 1 << 20, // and this one
    kWzEffHammerOut = 1 << 21,
    kWzEffHammerHit = 1 << 22,
    kWzEffHammerReturns = 1 << 23,
};

// _CTRL_WZ::vernier_status
enum : uint32_t { kVernierHeld = 0x08, kVernierFiring = 0x40 };

// _CTRL_WZ::weapon_type
enum : uint16_t { kGunInHand, kBladeInHand };

// How fast the motion of each action plays.
struct UPDATE_FRAME {
    float blow[kWzBlows]; // by WZ_BLOW
    float damage, chargeshot, fixweapon;
};

// _WEAPON::flag
enum : uint64_t { kWeaponNoRounds = 0x40, kWeaponEmpty = 0x80 };

// A weapon slot. One without a weapon has `kind` -1 and is empty.
struct _WEAPON {
    uint64_t flag;
    int type;       // the family of its bullets; -1 for what is thrown or swung
    int kind;       // the weapon id of its first gun, or of the one whose turn it is
    int crddata[2]; // joints of its muzzle or grip: right, left or -1
    int turn;       // of its guns, when they fire one at a press
    int64_t bullet, bullet_max;
    int64_t pack;                 // spare magazines
    int64_t charge, charge_max;   // frames of reloading that are left
    int16_t contcnt, contcnt_max; // rounds of rapid fire, which overheat it at their most
    int16_t contwait_max;         // frames between those rounds; 0: it has no rapid fire
    int16_t overheat, overheat_max;
    int16_t burst, burst_max; // rounds of the press that have yet to leave
    int16_t burst_wait;       // frames between them
    int16_t wait, interval;   // frames until the next round; after the last of a press
};

// WZ_LOCK::flag. Bit n is up while the unit in slot n is seen within `bns_range` and 60 degrees.
constexpr uint32_t kLockedOn = 0x8000;
constexpr uint32_t kLockInRange = 0x4000; // the target is seen there: missiles home and shots lead

struct WZ_LOCK {
    uint32_t flag;
    int lockno_wz;           // the slot that is locked, or -1
    _ISH_TARGET_INF *target; // or the field's target, or null
    VECTOR pos;              // the middle of it, or else the part that the player's machine sees
    VECTOR part;             // from the middle to there
    VECTOR speed;            // what shots lead by
    float dist[kWzSlots];    // to each slot's unit; FLT_MAX without a living one
    int unseen;              // frames since the target was seen
    int frames;              // it takes turns in looking at the slots
    int held;                // frames for which the lock's key has been held,
    bool asked;              // while there was a target,
    int rested;              // and since it was last obeyed
    const void *passed[16];  // targets that presses in quick succession have gone past
    int passes;
    const void *attacker; // the machine or field unit that last hurt the player's, `struck` frames ago
    int struck;
};

// A key set: the buttons of each request, 0 where it has none.
struct _WZPAD_KEY {
    uint16_t bnslock, attack, shield, jump;
    uint16_t lturn, rturn, lstep, rstep;
    uint16_t turn; // about
    uint16_t walkchange, command, chgweapon, mapchange_trig;
    uint16_t support1, support2;
    bool stick_turns; // the right stick turns the unit, not the view alone
};

// How the unit's own code keeps track of what it is doing.
struct WZ_ACTION {
    int frames;      // since the action began
    VECTOR velocity; // level
    float lift;      // thrust against gravity, of this frame
    bool crouches;   // for a jump
    VECTOR way;      // of a step: level, of length 1
    VECTOR asked;    // where the stick pointed when a step or a jump was asked for
    float about;     // radians that are left of a turn about
    int blow;        // WZ_BLOW: the one that it is striking, or is about to
    int swing;       // frames since that began to count; below 0 while the unit still closes in
    int guard;       // frames since the guard was raised
    bool landed;     // its blow has hit
    bool stunned;    // it flinches from a blow
    int caught;      // frames for which it can still answer a blow that it has caught on its guard
    int stop;        // frames for which a blow that has landed holds it
    int firm;        // frames for which no hit throws it again
    int change;      // frames that are left of a change of weapon
    int linger;      // frames until the gun is lowered

    uint64_t held;    // the requests of this frame
    int8_t press[16]; // by request bit: frames for which its press still waits
    int charge;       // frames for which the attack has been held
};

struct WZ_MOTION {
    int legs, layer;  // the patterns that play, by WZ_PATTERN; -1: no layer
    float rate;       // of the legs' pattern
    float layer_rate; // of the layer's first motion,
    float layer_rest; // and where that ends
    bool layer_runs;  // through its second motion, once
    int ease;         // frames until the pose has caught up with a change of pattern
    bool changed;     // since the last pose
    float twist;      // radians by which the legs are turned from the heading,
    float waist;      // and the waist from the legs
    VECTOR root;      // the way that the pattern has made since the last pose, in the model's space
};

// What a hit does to a unit, and why: `hit_pow` times all the factors is what it deals.
struct WZ_HARM {
    float armour, endurance; // of its type, and by the mission
    float part;              // of the body
    float reeling, opening;  // the occasion
    float force;             // the attacker's, by the mission
    int dealt;               // the product
    int damage;              // what comes through the guard
    int lost;                // and isn't spared
    int stagger;
    bool guarded;
    WZ_BREAKABLE piece; // that wears
    VECTOR away;        // level, and of length 1
};

struct _CTRL_WZ {
    int workno; // its slot
    int wztype;
    int pilot;
    int belong; // WZ_SIDE
    uint32_t flag;
    uint64_t status;

    // What the pilot asks for. `req`, `move` and `turn` are cleared when they have been taken.
    uint64_t req;
    VECTOR move;                  // where to go, in the world: level, up to length 1
    float turn;                   // -1 left to 1 right; while it is locked on it faces its target instead
    int want_wz;                  // the AI's lock: a slot, or -1
    _ISH_TARGET_INF *want_target; // or a target of the field, or null
    _paxPAD *paxpad;              // the pad that flies it; null: the AI does
    const _WZPAD_KEY *assignment;

    // Where it is.
    COORDINATE wzcoord;
    COORDPARAM wzparam; // `trans` is the position, `rotate.y` the heading
    VECTOR worldpos;    // the position, once more
    VECTOR diff_vct;    // its way in the last frame
    VECTOR foot_worldpos[2];
    float coll_height;            // half its height: so far above its position is its middle
    float coll_radius;            // to other machines
    VECTOR part_sphere[kWzParts]; // what shots can strike, in the world; w is the radius
    ISH_GRAV grav;
    int grd_info;      // the kind of ground under it
    _CTRL_WZ *coll_wz; // the unit that it touches, or null

    // What it looks like.
    _paxPx3MDL *px3model;
    uint32_t px3_addr, cra_addr, ptn_addr; // its type's files
    uint32_t ptn_flag[4];                  // the pattern's flags, WZ_FLAG
    UPDATE_FRAME updateframe;
    bool foot_missiles;
    uint32_t effect_flag;
    int effect_count;

    // Thrusters, and their heat.
    uint32_t vernier_status;
    bool roars; // their sound is on
    int64_t vernier, vernier_max;
    int64_t vernier_overheat; // from here on nothing new starts
    int vernier_use, vernier_use_step, vernier_use_hover;

    // Arms.
    uint16_t weapon_type;
    int16_t weapon_status; // WZ_BLOW
    _WEAPON far, fix, special;
    WZ_LOCK bns;
    float bns_range;
    float aim_pitch;           // of its guns while nothing is locked; above 0 is down
    VECTOR mainsight_worldpos; // where they point, `bns_range` away
    int radar_mode;            // 0 near, 1 far
    float radar_near, radar_far;

    // Damage.
    int64_t life, life_max;
    STRENGTH strength;
    int64_t durability[WZ_BREAKABLES], durability_max[WZ_BREAKABLES];
    int stagger;
    int damage_wait; // frames in which nothing hurts it
    int dazzled;     // frames for which the AI's eyes see nothing: it has looked into a flash
    // The last blow that it took.
    _CTRL_WZ *attack_wz;
    _ISH_THINKOBJ *attack_unit; // or the field unit that dealt it
    int hit_bul_kind;           // the weapon id
    int hit_pow, hit_pow_accm;
    VECTOR hit_dir;
    WZ_HARM harm;
    float shock; // what it has lost of late

    WZ_ACTION act;
    WZ_MOTION motion;
};

inline _CTRL_WZ *GmCtrlWzWork[kWzSlots];  // null: an empty slot
inline uint8_t GmBrokenWzCount[kWzTypes]; // destroyed in this stage

// It is on the field, and can be hit and locked on.
inline bool GmWzIsAlive(const _CTRL_WZ *wz) {
    return wz && !(wz->status & (kWzDead | kWzDestroyed | kWzStopped));
}

// Its explosion has hidden what is left of it.
inline bool GmWzIsGone(const _CTRL_WZ *wz) {
    return wz->status & kWzStopped || (wz->effect_flag & kWzEffExplode && wz->effect_count == 0);
}

inline VECTOR GmWzCentre(const _CTRL_WZ *wz) {
    const VECTOR &at = wz->wzparam.trans;
    return {at.x, at.y - wz->coll_height, at.z, 1};
}

// The joint that carries a part of its body; null when there is no such part.
inline COORDINATE *GmGetWzCoordinate(const _CTRL_WZ *wz, int part) {
    if (part < 0 || part >= kWzParts)
        return nullptr;
    return &wz->px3model->pJointCrd[GmWzSphere(*GmWzInfo[wz->wztype].machine, part).joint];
}

// _CTRL_CAMERA::mode
constexpr uint32_t kCamCut = 0x1;          // in its next frame it is where it wants to be at once
constexpr uint32_t kCamKeepsRadius = 0x20; // ground that raises it leaves its distance as it is

struct _CTRL_CAMERA {
    uint32_t mode;
    _paxCAM *paxcam;
    int paxcam_no;
    _CTRL_WZ *ctrlwz; // the unit that it follows
    VECTOR target;    // the point that it looks at
    VECTOR local_pos; // from there
    VECTOR local_ang;
    VECTOR world_pos, world_ang; // angles: pitch, yaw, roll
    float radius;
    float course;                            // the heading that the left stick's up means
    float swing;                             // by hand, from the unit's heading
    int cammove;                             // it is being turned by hand
    int objective_view, objective_view_mode; // 1 while it circles a wreck

    // What it eases: the unit's middle, and the line from there to what it shows.
    VECTOR pivot;
    float heading, slope, length;
    float arm;   // how far behind the unit's head it stands
    VECTOR kick; // what a blow or a blast moves it by
    // The target, and for some frames what is left of it.
    const _CTRL_WZ *subject_wz;
    _ISH_TARGET_INF *subject_field;
    int farewell;
};

inline _CTRL_CAMERA *GmCtrlCameraWork; // null: there is none

// The player's picture jolts this way, and comes back at once.
inline void GmKickCamera(const VECTOR &by) {
    if (GmCtrlCameraWork)
        GmCtrlCameraWork->kick = by;
}

// _INFO_INDICATOR::flag
enum : uint32_t {
    kInfoPlayer = 0x1,
    kInfoSupport = 0x2, // and the next two: slots 1 to 3 are on the field
    kInfoEnemy = 0x10,  // and the next six: slots 4 to 10
    kInfoAlive = 0x800,
    kInfoWalkChosen = 0x1000,
    kInfoGuarding = 0x2000,
    kInfoSensorBroken = 0x4000,
    kInfoArmsBroken = 0x8000,
    kInfoLegsBroken = 0x10000,
    kInfoShieldBroken = 0x20000,
};

// _INFO_INDICATOR::support_status. All but the first are 1 more while the wingman gives support.
enum { kSupportDown = 0, kSupportHurt = 1, kSupportLockedOn = 3, kSupportFoundEnemy = 5, kSupportCalm = 7 };

// What the HUD shows, filled by the player's unit in every frame in which it runs.
struct _INFO_INDICATOR {
    uint32_t flag;
    int belong, own; // the player's side and type
    int64_t life, lifemax;
    int64_t vernier, vernier_max, vernier_overheat;
    VECTOR pos_own, pos_support[kWingmanSlots], pos_enemy[kEnemySlots];
    VECTOR world_ang, camang;
    int support[kWingmanSlots], enemy[kEnemySlots]; // their types
    int support_status[kWingmanSlots];
    int64_t support_life[kWingmanSlots], support_life_max[kWingmanSlots];
    int weapon_type;
    _WEAPON far, fix, special;
    int radar_mode;
    float radar_range;
    int lockon_wz;   // the slot that is locked, or -1
    int lockon_unit; // the `id` of the field's target that is, or -1
    VECTOR bns_pos;
    float bns_range;
    int cammove;
    VECTOR camtarget_worldpos, mainsight_worldpos, subsight_worldpos;
};

inline _INFO_INDICATOR InfoIndicator;
