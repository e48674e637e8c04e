// Map objects and the parts of field units: their trees and places, and how they break.
#include "prg/gm/field/field_core.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include <cmath>
#include <numeric>

// Places.

MATRIX giMakeMatrix(const VECTOR &ang, const VECTOR &pos) {
    const float sy = std::sin(ang.y), cy = std::cos(ang.y);
    const VECTOR right = {cy, 0, -sy, 0}, ahead = {sy, 0, cy, 0}, origin = {pos.x, pos.y, pos.z, 1};
    if (ang.x == 0 && ang.z == 0) // as nearly all of the map stands
        return {{right, {0, 1, 0, 0}, ahead, origin}};
    const float sx = std::sin(ang.x), cx = std::cos(ang.x), sz = std::sin(ang.z), cz = std::cos(ang.z);
    const VECTOR down = {sy * sx, cx, cy * sx, 0};
    return {{right * cz + down * sz, down * cz - right * sz, {sy * cx, -sx, cy * cx, 0}, origin}};
}

VECTOR giGetMatrixAngles(const MATRIX &m) {
    const float level = GmLengthXZ(m[2]), pitch = std::atan2(-m[2].y, level);
    if (level < 1e-4f) // Straight up or down, heading and roll turn about the same axis.
        return {pitch, std::atan2(-m[0].z, m[0].x), 0, 0};
    return {pitch, std::atan2(m[2].x, m[2].z), std::atan2(m[0].y, m[1].y), 0};
}

MATRIX giGetWorldMatrix(const ISH_OBJECT *object) {
    MATRIX m = giMakeMatrix(object->ang, object->pos);
    while ((object = object->parent))
        sceVu0MulMatrix(m, giMakeMatrix(object->ang, object->pos), m);
    return m;
}

void giGetWorldPos(VECTOR &pos, VECTOR &ang, const ISH_OBJECT *object) {
    const MATRIX m = giGetWorldMatrix(object);
    pos = m[3];
    ang = object->parent ? giGetMatrixAngles(m) : object->ang;
}

VECTOR giGetObjectCenterPos(const ISH_OBJECT *object) {
    const FIELD_MESH *mesh = giGetColTblfromAdd(*object);
    return GmPlace(giGetWorldMatrix(object), giPoint(mesh ? mesh->c : FIELD_POINT{}));
}

float giGetObjectRadius(const ISH_OBJECT *object) {
    const FIELD_MESH *mesh = giGetColTblfromAdd(*object);
    return mesh ? mesh->r : 0;
}

// Trees.

std::span<ISH_OBJECT> giGetObjects() {
    return ish_map.build_unit_list;
}

ISH_OBJECT *giGetTopObject(ISH_OBJECT *object) {
    while (object->parent)
        object = object->parent;
    return object;
}

ISH_OBJECT *giTraceChildUnit(const ISH_OBJECT *object, const ISH_OBJECT *top) {
    if (object->child)
        return object->child;
    for (; object != top; object = object->parent)
        if (object->sibling)
            return object->sibling;
    return nullptr;
}

// Damage states.

int giGetDispObject(const ISH_OBJECT *object) {
    return giGetKind(*object).disp[object->attr & kObjState];
}

int giGetDisp0Object(const ISH_OBJECT *object) {
    return giGetKind(*object).disp[0];
}

int giGetDispObjectUnit(const ISH_OBJECT &object, int step) {
    const FIELD_KIND &kind = giGetKind(object);
    if (step < kDamageStates)
        return kind.disp[step];
    return step < 2 * kDamageStates && object.attr & kObjGhost ? kind.coll[step - kDamageStates] : -1;
}

int giGetPicture(const ISH_OBJECT &part) {
    if (part.think && !part.parent && part.think->status & kThinkStrides)
        return giGetDispObjectUnit(part, part.think->stride);
    const int carriage = giGetKind(part).carriage;
    return carriage >= 0 && !(part.attr & kObjState) ? carriage : giGetDispObject(&part);
}

const FIELD_MESH *giGetColTblfromAdd(const ISH_OBJECT &object) {
    if (object.attr & (kObjGhost | kObjNoHit) || object.effect & kObjEffFalling)
        return nullptr;
    const int mesh = giGetKind(object).coll[object.attr & kObjState];
    return mesh < 0 ? nullptr : &ish_map.ish_coll_list[mesh];
}

namespace {

bool has_next_state(const ISH_OBJECT &object) {
    const uint32_t next = (object.attr & kObjState) + 1;
    return next < kDamageStates && giGetKind(object).disp[next] >= 0;
}

int hit_points(const ISH_OBJECT &object) {
    return object.attr & kObjGhost ? 0 : std::accumulate(object.arm, object.arm + kDamageStates, 0);
}

// A wreck has nothing left to lose, and an object whose next state is on its way has lost it already.
bool is_done(const ISH_OBJECT &object) {
    return object.attr & kObjDestroyed ||
           (object.effect & (kObjEffBreaking | kObjEffSwitched)) == kObjEffBreaking;
}

void break_state(ISH_OBJECT &object) {
    object.arm[object.attr & kObjState] = 0;
    if (!hit_points(object))
        object.attr |= kObjSpent;
    if (!has_next_state(object))
        object.attr |= kObjBroken | kObjDestroyed | (object.think ? kObjHidden | kObjNoHit : 0);
    else if (ish_hooks.object_broke)
        ish_hooks.object_broke(&object, giGetTopObject(&object));
    else
        giNextStatus(&object);
}

} // namespace

int giNextStatus(ISH_OBJECT *object) {
    if (object->attr & kObjUnbreakable || !has_next_state(*object))
        return -1;
    object->attr = (object->attr + 1) | kObjBroken;
    if (!has_next_state(*object))
        object->attr |= kObjDestroyed;
    // The wreck's picture has its turrets, and what is on them.
    const auto turns = [](const ISH_OBJECT &part) { return giGetKind(part).mount.turns(); };
    for (ISH_OBJECT *part = object; (part = giTraceChildUnit(part, object));)
        if (turns(*part) || turns(*part->parent))
            part->attr |= kObjHidden | kObjDestroyed;
        else if (!object->think && object->attr & kObjDestroyed && part->attr & kObjUnbreakable)
            part->attr |= kObjHidden | kObjNoHit; // It is buried under the building that it was in.
    return int(object->attr & kObjState);
}

int giDeclineStatus(ISH_OBJECT *object, int damage) {
    if (object->attr & kObjUnbreakable)
        return -1;
    if (is_done(*object))
        return 0;
    int16_t &arm = object->arm[object->attr & kObjState];
    arm = int16_t(std::max(damage < 0 ? 0 : arm - damage, object->attr & kObjSurvives ? 1 : 0));
    if (arm)
        return arm;

    break_state(*object);
    for (ISH_OBJECT *part = object; (part = giTraceChildUnit(part, object));) {
        if (giGetColTblfromAdd(*part) && !(part->attr & kObjUnbreakable) && !is_done(*part))
            break_state(*part);
        if (object->effect & kObjEffTakesParts && !(object->attr & kObjTemplate)) {
            part->attr |= kObjHidden | kObjNoHit;
            part->effect |= kObjEffTakesParts;
        }
    }
    return 0;
}

bool giGetObjectVitality(const ISH_OBJECT *object, int *vital) {
    if (!object)
        return false;
    *vital = 0;
    for (const ISH_OBJECT *part = object; part; part = giTraceChildUnit(part, object))
        *vital += hit_points(*part);
    return true;
}

bool giGetObjectVitalityBody(const ISH_OBJECT *object, int *vital) {
    if (object)
        *vital = hit_points(*object);
    return object;
}

void giSearchUnitBreak(int id, int *all_cnt, int *unit_break) {
    *all_cnt = *unit_break = 0;
    for (const ISH_OBJECT &object : ish_map.build_unit_list) {
        if (giGetDisp0Object(&object) != id || object.attr & kObjTemplate)
            continue;
        ++*all_cnt;
        if (object.attr & kObjBroken)
            ++*unit_break;
    }
}

// Sides.

int giGetSideOf(const _CTRL_WZ &wz) {
    return wz.belong == 0 ? kQuirUnit : kVorxUnit;
}

int giGetSideOf(const ISH_OBJECT &object) {
    if (object.think)
        return object.think->side;
    if (object.attr & (kObjVorxTarget | kObjQuirTarget))
        return object.attr & kObjVorxTarget ? kVorxUnit : kQuirUnit;
    return object.parent ? giGetSideOf(*object.parent) : kCivilian;
}

int giGetSideOf(uint32_t who) {
    if (who < kWzSlots && GmCtrlWzWork[who])
        return giGetSideOf(*GmCtrlWzWork[who]);
    const _ISH_THINKOBJ *think = giGetSerialUnitAdd(int(who - kByFieldUnit));
    return think ? think->side : kCivilian;
}

void giDamageObject(ISH_OBJECT &object, int side, int damage, const _CTRL_WZ *attacker) {
    const bool by_player = attacker && attacker == GmCtrlWzWork[kPlayerSlot];
    if (attacker)
        damage = int(std::lround(float(damage) * attacker->strength.razes));
    const bool own = side != kCivilian && side == giGetSideOf(object);
    if (object.attr & kObjSurvives && object.think && !by_player)
        damage = std::clamp(object.arm[object.attr & kObjState] - object.think->vitality_max_body / 2, 0,
                            std::max(damage, 0));
    if (GmStageFlg & STG_BATTLE && damage && !own && !(object.attr & kObjWater))
        giDeclineStatus(&object, damage);
}

void giUnitBreakRec(const ISH_SENSOR *sen) {
    const auto who = uint32_t(sen->own);
    if (sen->object)
        giDamageObject(*sen->object, giGetSideOf(who), std::max(sen->wk1, 0),
                       who < kWzSlots ? GmCtrlWzWork[who] : nullptr);
}
