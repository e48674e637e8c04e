// What all weapons share: finding what lies on a line, what follows from striking it, and a little geometry.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/gm/effect/gmkmath.h"
#include "prg/gm/effect/gmkparticle.h"
#include "prg/gm/field/field.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include "prg/gm/unit_work.h"
#include "prg/gm/weapon/gmkweapon.h"
#include <cstdlib>

// ---- geometry ----

constexpr VECTOR mkUniform(float size) {
    return {size, size, size, 0};
}

VECTOR mkDirection(const VECTOR &from, const VECTOR &to); // of length 1, or 0 when they are the same
VECTOR mkAnglesOf(const VECTOR &dir);
VECTOR mkHeadingOf(const VECTOR &ang);

MATRIX mkFrame(const VECTOR &origin, const VECTOR &ang);          // turned in the order YXZ
MATRIX mkFrameTowards(const VECTOR &origin, const VECTOR &point); // its z axis goes through the point
VECTOR mkPointIn(COORDINATE *crd, const VECTOR &local);           // null: the world
COORDINATE *mkWzJoint(const _CTRL_WZ *wz, int joint);

// ---- striking ----

// At most one of the two.
struct MK_ATTACKER {
    _CTRL_WZ *wz;
    _ISH_THINKOBJ *unit;

    explicit operator bool() const { return wz || unit; }
    const void *owner() const { return wz ? static_cast<const void *>(wz) : unit; }
    uint32_t sensor_id() const { return wz ? wz->workno : unit->id | kByFieldUnit; }
};

// What a hit does, and whose it is.
struct MK_POWER {
    int kind, pow, pow_accm;
    MK_ATTACKER by;
};

enum MK_STRUCK { kStruckNothing, kStruckUnit, kStruckMap, kStruckGround };

struct MK_CONTACT : ISH_SENSOR {
    MK_STRUCK what = kStruckNothing;

    _CTRL_WZ *wz() const { return what == kStruckUnit ? GmCtrlWzWork[id] : nullptr; }
    bool on_water() const { return what == kStruckMap && (object->attr & kObjWater); } // a surface to pass
    bool topples() const { return what == kStruckMap && (object->attr & kObjTopples); }
    // The map object that can keep a mark: none of a field unit.
    ISH_OBJECT *markable() const { return what == kStruckMap && !psm ? object : nullptr; }
};

// The nearest thing between two points, but for the attacker and what `attr` (kBulNo...) leaves out.
// KEPT: a unit comes before the ground, even behind it.
MK_CONTACT mkFindContact(const VECTOR &from, const VECTOR &to, const MK_ATTACKER &by, uint32_t attr = 0);

// The three things that can come of a hit: damage to a map object or field unit that it has met, its record
// for the hit table, and a blast, which writes its own records and tells whether it reached anything.
void mkDamageMap(MK_CONTACT contact, const MK_POWER &power);
_MK_BUL_HIT_STATUS mkHitRecord(const MK_CONTACT &contact, const MK_POWER &power, const VECTOR &dir);
enum MK_BLAST_REACH : uint32_t { kSparesMap, kBreaksMap };
bool mkBlast(const VECTOR &pos, float radius, const MK_POWER &power, MK_BLAST_REACH reach);

// What a hit looks like.
enum MK_HIT_KIND { kHitNone = -1, kHitSolid, kHitUnit, kHitGuard, kHitGround, kHitWater, kHitCannon };
// kHitSolid on firm ground, kHitGround on soft, kHitWater, or kHitNone off the map.
MK_HIT_KIND mkGroundHitKind(const VECTOR &pos);

// ---- showing ----

// A particle list that stays where it is, and ends by itself.
void mkBurst(int list, const VECTOR &pos, const VECTOR &scale, uint32_t flg = 0, const VECTOR &ofs = {});

// The warm ring of a hit, which has faded after ten frames.
constexpr _MK_EFF_RING_SYS mkHitRing(int model, const VECTOR &size, float growth, int times = 2) {
    return {model, size, {growth, growth}, {1, 0.8, 0.5, 2}, {-0.1, -0.08, -0.05, -0.2}, times};
}

void mkDrawModel(int model, const MATRIX &lw, const VECTOR &colour = {1, 1, 1, 1});
// An object of a unit's model, lit as the unit is, in another place.
void mkDrawWzObject(const _CTRL_WZ *wz, int objno, const MATRIX &lw);
void mkColourLight(int mplgt_idx, const VECTOR &colour); // -1: no light
