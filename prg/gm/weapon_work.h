// The weapons' records: what a shot is made from, and the hit tables, which are the one road by which a blow
// of any weapon reaches the unit that it struck.
//
// Whoever strikes appends a record to the pending table. The bullets' pass publishes that table once a frame,
// behind the bullets' own hits, and in the next frame each unit takes the records that name it. A record that
// isn't taken then is gone. Field and effects strike too, and lie below the weapons: so appending is here.
#pragma once
#include "prg/cmn/pax_crd.h"
#include "prg/gm/weapon_id.h"

struct _CTRL_WZ;
struct _ISH_THINKOBJ;
struct _MK_BUL_LOOK;

constexpr int kWholeUnit = -1; // the `wz_obj_no` of a blast

struct _MK_BUL_HIT_STATUS {
    _CTRL_WZ *wz;  // the unit struck, or null
    int wz_obj_no; // its part, 0 to 15, or kWholeUnit
    int pow;       // damage, before part, shield and guard have their say
    int pow_accm;  // stagger
    VECTOR dir;    // in which the blow travels; of any length
    union {
        int bul_kind;   // WEAPON_ID
        int saber_kind; // MELEE_ID, when `bUseSaber` is set
    };
    _CTRL_WZ *user_wz;        // the attacker is a unit,
    _ISH_THINKOBJ *user_unit; // or a field unit, or nobody
    int act_kind;             // of a blow: the attacker's close-combat action
    int bUseSaber;
    _ISH_THINKOBJ *unit; // the field unit struck, or null
};
using _MK_SABER_HIT_STATUS = _MK_BUL_HIT_STATUS;

// `for (auto &hit : table)` walks the records of both sorts in their order.
struct _MK_HIT_TABLE {
    static constexpr int kRecords = 127; // what comes beyond them is dropped
    int num;
    _MK_BUL_HIT_STATUS record[kRecords];

    _MK_BUL_HIT_STATUS *begin() { return record; }
    _MK_BUL_HIT_STATUS *end() { return record + num; }
    void add(const _MK_BUL_HIT_STATUS &hit) {
        if (num < kRecords)
            record[num++] = hit;
    }
};

// Published. Empty while the bullets stand still in a passage or the result; a pause leaves it as it is.
inline _MK_HIT_TABLE bul_hit_array;
// Pending. To rewrite the records of a blast, note `num` before the blast's test: they are those from there
// on.
inline _MK_HIT_TABLE bul_hit_array_tmp;

inline void GmkMakeHitBulletStatus(_MK_BUL_HIT_STATUS hit) {
    if (hit.bul_kind == WP_NO_ATTACKER) {
        hit.user_wz = nullptr;
        hit.user_unit = nullptr;
    }
    hit.bUseSaber = 0;
    bul_hit_array_tmp.add(hit);
}

inline void GmkMakeHitSaberStatus(_MK_SABER_HIT_STATUS hit) {
    hit.bUseSaber = 1;
    bul_hit_array_tmp.add(hit);
}

// What the AI may know of a bullet in flight.
struct _MK_BUL_WZINFO {
    VECTOR dir;
    int pow, pow_accm;
    int kind;   // WEAPON_ID
    VECTOR pos; // where it is; of a beam, its tail
};

// _MK_BUL_DATA::attr
enum : uint32_t { kBulNoUnits = 0x1, kBulNoMap = 0x2, kBulNoGround = 0x4, kBulNoProximity = 0x8 };

// A weapon's record. The shooter may change its copy before it fires. Speeds are per frame.
struct _MK_BUL_DATA {
    int kind; // WEAPON_ID
    BULLET_TYPE type;
    const _MK_BUL_LOOK *look; // its trail, flash and hit
    COORDPARAM prm;           // the muzzle in the weapon's joint; negate trans.x for the other side's
    int pow, pow_accm;
    float spd;
    bool bCharged; // the shot of a held trigger: it is thicker, and strikes with a flash of its own

    // Machine gun and Valcan
    float randval; // the spread, in right angles to each side
    float lmtlen;  // a Valcan's range

    // Bazooka and missile
    uint32_t attr;
    float grav, grav_accl;    // speed downwards, and its growth
    float inflen, inflen_hit; // radius of the proximity fuse, and of the blast after a hit
    float sclhit;             // size of a shell's explosion
    int timer, noinf;         // frames until it bursts, and until the proximity fuse is armed
    bool bLobbed;             // a field unit aims it high, over whatever stands between

    // Missile
    float hmgX, hmgY; // radians that pitch and yaw turn in a frame
    float minspd, maxspd, accel;
    int offhmg, onhmg; // frames before it steers, and in which it steers even after it has passed the target
    VECTOR shtdir;     // a point in the joint towards which it leaves; with w 0, it leaves for the aim point

    // Beam
    float length;
    bool bMega; // it gathers before it fires

    // The shooter's to set
    _CTRL_WZ *target_wz; // what a missile follows
    _ISH_THINKOBJ *target_unit;
    int target_unit_parts;
    bool bSE; // a shell is heard in flight
};

// What an EFF_LIGHTNING is made from: a short discharge, a chain of tiles that light up one after another.
// The units' damage effects make them too.
constexpr int kLightningPatterns = 8;
struct _MK_EFF_LIGHTNING {
    int array;           // which of the patterns
    float dist;          // how far it is drawn in front of its point, towards the camera
    float width, height; // of a tile
    VECTOR col;          // 128 is full
    int se_no = -1;
    VECTOR spd = {};
};

// What an EFF_BULLET_HIT is made from: the flash with which a charged shot strikes, or the pressure wave of a
// great blast, half a ball on the ground. Both swell along z as they fade.
struct _MK_EFF_BULLET_HIT {
    bool wave;
};
