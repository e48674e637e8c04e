// The field's records: map objects, field units, targets, the play area, what the collision queries take, and
// a machine's footing. All are set up by GmIshInit and last until GmIshClose.
#pragma once
#include "prg/cmn/pax_crd.h"
#include "prg/gm/field/field_file.h"
#include "prg/gm/stages/def/field.h"
#include "prg/gm/stages/def/fieldunit.h"
#include <cstdint>

struct _CTRL_WZ;
struct _ISH_THINKOBJ;

// A map object, or a part of a field unit. field_file.h tells its fields and their bits. Whoever moves one
// just writes `ang` and `pos`; a map object is found only near the place where it started.
struct ISH_OBJECT {
    VECTOR ang, pos; // a root's are the world's, a child's its parent's; pos.w is 1
    uint32_t attr, effect;
    int16_t depth;
    uint16_t id;
    int16_t arm[kDamageStates];
    ISH_OBJECT *parent, *child, *sibling;
    _ISH_THINKOBJ *think; // the field unit that it is a part of, or null
    // The field's own, in roots.
    float reach;    // of the whole tree's meshes from `pos`, in any state
    float size;     // the same of what is drawn
    uint32_t visit; // the last walk through the area cells that has come by
};

// _ISH_THINKOBJ::step.
enum : int { kThinkAsleep = 1, kThinkActive, kThinkStopped, kThinkDeleted };

// _ISH_THINKOBJ::status, beside what the placement may set.
enum : uint32_t {
    kThinkCrashing = 0x10,
    kThinkDestroyed = 0x20,
    kThinkArrived = 0x40, // at what it is locked on
    kThinkSearchDue = 0x80,
    kThinkLocked = 0x100,
    kThinkFiring = 0x200,  // a burst runs
    kThinkStrides = 0x800, // it shows picture `stride` of its kind instead of a damage state
    kThinkBurners = 0x1000,
    kThinkShown = 0x8000,     // the player's camera has turned to it
    kThinkTimed = 0x40000,    // its search timing has started
    kThinkNoRuns = 0x80000,   // a bomber makes no timed run
    kThinkParting = 0x100000, // a tank has had its target in reach, and its top leaves it; a top is leaving
    kThinkOnFieldUnit = 0x200000, // what it is locked on
    kThinkOnMachine = 0x400000,
    kThinkOnObject = 0x800000,
    kThinkBeam = 0x1000000,    // the burst is the second weapon's
    kThinkStruck = 0x20000000, // by a line of a machine of the other side; whoever reads it clears it

    kThinkLockBits = kThinkLocked | kThinkOnFieldUnit | kThinkOnMachine | kThinkOnObject,
    kThinkLost = kThinkCrashing | kThinkDestroyed,
};

// A field unit: a vehicle, an aircraft, a battery or a person.
struct _ISH_THINKOBJ {
    int id;        // serial
    int kind;      // in the stage's `mapunit_list`
    int num, side; // of that kind
    int step;
    uint32_t status;
    ISH_OBJECT *unit; // the root of its own tree: `pos` and `ang` are its place
    _ISH_THINKOBJ *parent;
    int vitality_max, vitality_max_body;
    VECTOR vec;     // its movement in the last frame
    COORDINATE crd; // follows `unit`, for effects to hang on
    COORDPARAM param;

    // What it is locked on: the one that its status names.
    struct {
        _CTRL_WZ *wz;
        _ISH_THINKOBJ *think;
        ISH_OBJECT *object;
    } lock_target;
    VECTOR aim_pos;    // the middle of that, when it last looked
    float dist;        // to there
    VECTOR target_pos; // where it is heading: its target, or a point of its route
    bool on_route;

    const FIELD_PLACEMENT *placement;
    int point;          // of its route, the next; -1 beyond its end
    float sca, cur_sca; // speed: usual, and now
    VECTOR seat;        // of a rider, in its parent's frame
    int search_cnt;     // frames to the next search
    int ext_cnt;        // its behaviour's own
    int stride;
    int boarded;   // frames for which an enemy's machine has stood on it, where it minds
    int fuse;      // frames until the charge on its deck bursts; 0: there is none
    VECTOR charge; // where that lies, in its own frame
    int burner[8]; // handles of effects, while it has kThinkBurners
    int shots;     // so far; they take turns among its muzzles
    struct {
        int inter, inter_cnt, bull_max, bull_cnt; // frames between shots, to the next; shots in all, left
    } bull;
};

inline bool giIsShip(const _ISH_THINKOBJ &think) {
    return kUnitTypes[think.num].build == kBuildShip;
}

// _ISH_TARGET_INF::status of a map object. A field unit's entry has the unit's status, where they mean the
// same.
enum : uint32_t { kTargetBroken = kThinkCrashing, kTargetGone = kThinkDestroyed };

// An entry of the target list: a field unit that takes a side, or a map object that belongs to one.
struct _ISH_TARGET_INF {
    int id;   // its display number in state 0
    int kind; // kQuirUnit to kVorxObject
    uint32_t status;
    _ISH_THINKOBJ *think; // null for a map object
    ISH_OBJECT *unit;
    _ISH_TARGET_INF *next;
    VECTOR pos; // of its origin; giGetObjectCenterPos is the point to aim at
};

// An entry of the building watch list.
struct _ISH_UNIT_LIST {
    int id; // its display number in state 0
    ISH_OBJECT *unit;
    _ISH_UNIT_LIST *next;
};

// The outlines of the play area, and of the part of it where nobody is warned; x and z count.
struct ISH_AREA_POINT {
    VECTOR pos;
};
constexpr int kAreaPoints = 100;
constexpr float kWarningBand = 1000;
extern ISH_AREA_POINT area_point_list[kAreaPoints], warn_point_list[kAreaPoints];
extern int area_point_cnt, warn_point_cnt;
extern ISH_AREA_SET ish_area_work; // the boxes that they enclose

// Who asks, in ISH_SENSOR::id and ::own: a machine's slot, kByFieldUnit + a serial, or kByNobody.
constexpr uint32_t kByFieldUnit = 0x100, kByNobody = 0x200;
constexpr float kNoHit = 50000; // ISH_SENSOR::dis of a query that has met nothing

// A segment, and the nearest thing that a query has found on it.
struct ISH_SENSOR {
    VECTOR line[2];          // start and end
    uint32_t id = kByNobody; // who asks; giWzLineAtari leaves the struck machine's slot here
    // Results.
    float dis = kNoHit;           // from the start
    VECTOR cp = {}, vh = {};      // the point, and the surface's normal on the side of the start
    uint32_t user = 0;            // the struck part of a machine or a field unit
    ISH_OBJECT *object = nullptr; // the struck map object, or part of a field unit
    _ISH_THINKOBJ *psm = nullptr; // that field unit
    // For giUnitBreakRec.
    int own = kByNobody; // the attacker
    int wk1 = 0;         // the damage
};

// A blast.
struct ISH_BLAST {
    VECTOR pos;
    float rad;
    int dam, accm;   // damage, and stagger
    int kind;        // the weapon's id
    uint32_t flg;    // 0 spares the map objects
    _CTRL_WZ *wz_id; // the attacker: exactly one of the two
    _ISH_THINKOBJ *unit_id;
};

// ISH_GRAV::flg. The first three are renewed by every step.
enum : uint32_t {
    kGravStands = 0x1,
    kGravLanded = 0x2,       // in this step
    kGravBlocked = 0x4,      // by a wall, a slope, a machine or the area's edge
    kGravBeenWithin = 0x8,   // the warning line; nobody is warned before that
    kGravOnObject = 0x40,    // it stands on a map object or a field unit
    kGravWarned = 0x800,     // it is beyond the warning line
    kGravOnMachine = 0x1000, // it stands on `coll_wz`
};

// A machine's footing. All zero is a machine in the air, at rest.
struct ISH_GRAV {
    uint32_t flg;
    float vy;                 // downwards; a jump sets it
    const ISH_AREA *cur_area; // the box that it is in, or null
    ISH_OBJECT *floor, *wall; // what it stands on, and what it last pushed against; or null
};

// The field's calls to the folders that build on it. The stage's set-up fills them in; null is left out.
struct ISH_HOOKS {
    // A damage state has lost its last hit point: see to it that giNextStatus is called, now or later.
    // Without this the field calls it at once.
    void (*object_broke)(ISH_OBJECT *object, ISH_OBJECT *top);
    void (*area_changed)(); // the outlines have
    void *lights[2]; // the effects' light records, which shine on ground and buildings outside of cut-scenes
};
extern ISH_HOOKS ish_hooks;

// Bits that field units raise for the mission script, which clears them every frame.
enum : uint32_t { kChargeThrown = 0x1 }; // at a machine that has boarded the landship
extern uint32_t ish_global_event;
