// What others look things up in: the field units, the target list and the building watch list.
#include "prg/gm/field/field_core.h"

uint32_t ish_global_event;

namespace {

// Entries are chained in the order in which they were added.
template <class ENTRY> struct List {
    const char *what;
    ENTRY entries[kTargets] = {};
    int count = 0;

    void add(const ENTRY &entry) {
        if (count == kTargets)
            machine::stop("%s: it has more than %d %s", ish_map.name, kTargets, what);
        entries[count] = entry;
        if (count++)
            entries[count - 2].next = &entries[count - 1];
    }
    ENTRY *after(const ENTRY *prev) { return prev ? prev->next : count ? entries : nullptr; }
};
List<_ISH_TARGET_INF> targets = {"targets"};
List<_ISH_UNIT_LIST> watched = {"watched buildings"};

void giSetTargetList(_ISH_THINKOBJ *think, ISH_OBJECT &object, int side) {
    const int kind = object.attr & kObjVorxTarget   ? kVorxObject
                     : object.attr & kObjQuirTarget ? kQuirObject
                                                    : side;
    if (kind != kCivilian)
        targets.add({giGetDisp0Object(&object), kind, 0, think, &object, nullptr, object.pos});
}

_ISH_TARGET_INF *renewed(_ISH_TARGET_INF *target) {
    if (!target)
        return nullptr;
    const ISH_OBJECT &object = *target->unit;
    if (target->think)
        target->status = target->think->status;
    else
        target->status =
            (object.attr & kObjDestroyed ? kTargetGone : 0u) | (object.attr & kObjSpent ? kTargetBroken : 0u);
    target->pos = object.parent ? giGetWorldMatrix(&object)[3] : object.pos;
    return target;
}

} // namespace

std::span<_ISH_THINKOBJ> giGetFieldUnits() {
    return ish_map.units;
}

_ISH_THINKOBJ *giGetSerialUnitAdd(int serial) {
    return serial >= 0 && serial < kSerials ? ish_map.by_serial[serial] : nullptr;
}

bool giGetUnitVitality(const _ISH_THINKOBJ *think, int *vital) {
    return think && giGetObjectVitality(think->unit, vital);
}

bool giGetUnitVitalityBody(const _ISH_THINKOBJ *think, int *vital) {
    return think && giGetObjectVitalityBody(think->unit, vital);
}

void giGetThinkCenterPos(VECTOR &out, const _ISH_THINKOBJ *think, int part) {
    const ISH_OBJECT *object = think->unit;
    for (; object && part > 0; part--)
        object = giTraceChildUnit(object, think->unit);
    out = giGetObjectCenterPos(object ? object : think->unit);
}

void giInitTargetInf() {
    targets.count = 0;
    for (_ISH_THINKOBJ &think : ish_map.units)
        giSetTargetList(&think, *think.unit, think.side);
    for (ISH_OBJECT &object : ish_map.build_unit_list)
        if (!(object.attr & kObjTemplate))
            giSetTargetList(nullptr, object, kCivilian);
}

// Entries that are passed over are renewed too: whoever holds one sees that its unit has gone.
_ISH_TARGET_INF *giGetTargetInf(const _ISH_TARGET_INF *prev) {
    _ISH_TARGET_INF *target = giGetTargetInfAll(prev);
    while (target && target->think && !giIsResident(*target->think))
        target = giGetTargetInfAll(target);
    return target;
}

_ISH_TARGET_INF *giGetTargetInfAll(const _ISH_TARGET_INF *prev) {
    return renewed(targets.after(prev));
}

void giSetBuildObjectList() {
    watched.count = 0;
    if (!ish_map.stage)
        return;
    for (const int id : ish_map.stage->watched)
        for (ISH_OBJECT &object : ish_map.build_unit_list)
            if (giGetDisp0Object(&object) == id && !(object.attr & kObjTemplate))
                watched.add({id, &object, nullptr});
}

_ISH_UNIT_LIST *giGetBuildInf(const _ISH_UNIT_LIST *prev) {
    return watched.after(prev);
}
