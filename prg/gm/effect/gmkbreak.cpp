// Map objects that break. One kind plays a sequence of the stage's table: particles, sounds and a movement.
// The other owns it, moves the object by it, and sees to it that the object ends in its next damage state.
#include "prg/gm/effect/gmkfiles.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"

// ---- a sequence ----

namespace {

struct _MK_EFF_EVENT {
    const _MK_SEQUENCE *sequence;
    const ISH_OBJECT *objunit;
    float scale; // of its particles: how large the object is, beside that for which the sequence is written
};

struct _MK_EFF_EVENT_SYS {
    _MK_EFF_EVENT data;
    int frmcnt;
    bool flgEnd;
    int ref_index[kMkListsOfSequence], nref; // the particle lists that it has started
    int last_ptcl_array_index;
    // The sequence's own movement, under the place where it started; and where the object is.
    COORDPARAM eveprm, mvprm;
    COORDINATE evecrd, mvcrd;
    // For the owner.
    VECTOR addpos, addang; // the movement of the last frame
    bool broken;           // the time has come for the next damage state

    std::span<int> lists() { return {ref_index, size_t(nref)}; }
};

bool mkEventEffect_Make(_MK_EFF_OBJ *obj, _MK_EFF_EVENT_SYS &event) {
    event.eveprm = kMkIdentity;
    event.mvprm = obj->prm;
    paxCrdInit(&obj->crd, &event.evecrd, &event.eveprm);
    paxCrdInit(obj->crd.super, &event.mvcrd, &event.mvprm);
    paxCrdSetYXZ(&event.evecrd);
    paxCrdSetYXZ(&event.mvcrd);
    return true;
}

void mkEventEffect_DemandFinish(_MK_EFF_OBJ *, _MK_EFF_EVENT_SYS &event) {
    std::ranges::for_each(event.lists(), mkEffDemandFinish);
}

// A great thing is seen from one side, and would hide a blast in its middle or behind it. A place that lies
// beside it gives way to its middle.
VECTOR on_surface(const ISH_OBJECT &object, const VECTOR &place) {
    for (const VECTOR &inside : {place, giGetObjectCenterPos(&object)}) {
        const VECTOR outside = inside + GmUnit(Cmn_Cam_Pos - inside) * (2 * giGetObjectRadius(&object));
        if (ISH_SENSOR sensor{{outside, inside}}; giObjectLineAtari(object, &sensor))
            return sensor.cp;
    }
    return place;
}

void mkEventEffect_MakeParticle(_MK_EFF_OBJ *obj, _MK_EFF_EVENT_SYS &event, const _MKEVEEFF_TBLUN &entry) {
    const _MKEVEEFF_TBLUNWRK_PTCL &ptcl = entry.wrk.ptcl;
    const int list = int(ptcl.id - 1);
    const uint32_t attr = event.data.objunit->attr;
    const bool spared = GmStage->effects.few_particles && attr & kObjTopples;
    if (attr & kObjHidden || (spared && list != PTCL_TREE_DUST && list != PTCL_LEAVES))
        return;

    const struct {
        COORDINATE *super;
        uint32_t flg;
    } links[] = {
        {obj->crd.super, PTCLF_BURST},                                // LINK_WORLD
        {&event.evecrd, PTCLF_BURST},  {&event.evecrd, PTCLF_FACING}, // LINK_SCRIPT_CARRIED, LINK_SCRIPT
        {&obj->crd, PTCLF_BURST},      {&obj->crd, PTCLF_FACING},     // LINK_START_CARRIED, LINK_START
        {&event.mvcrd, PTCLF_BURST},   {&event.mvcrd, PTCLF_FACING},  // LINK_OBJECT_CARRIED, LINK_OBJECT
        {nullptr, PTCLF_UPRIGHT},                                     // any other
    };
    const auto [super, flg] = links[std::min<size_t>(ptcl.link, std::size(links) - 1)];
    const VECTOR ofs{ptcl.ofspos[0], ptcl.ofspos[1], ptcl.ofspos[2], 0};
    COORDPARAM prm = entry.base.prm;
    prm.trans = prm.trans * event.data.scale;
    prm.scale = prm.scale * event.data.scale;
    if (ptcl.flg & EVEP_ON_SURFACE && super) {
        MATRIX world, back;
        paxCrdGetLw(super, &world);
        sceVu0InversMatrix(back, world);
        prm.trans = GmPlace(back, on_surface(*event.data.objunit, GmPlace(world, prm.trans)));
    }
    if (const _MK_EFF_OBJ *made = mkMakeParticle(super, &prm, ofs, list, flg | PTCLF_THIN_NEAR)) {
        event.last_ptcl_array_index = made->index;
        if (uint32_t(event.nref) < event.data.sequence->ntbl)
            event.ref_index[event.nref++] = made->index;
    }
}

void fire(_MK_EFF_OBJ *obj, _MK_EFF_EVENT_SYS &event, const _MKEVEEFF_TBLUN &entry) {
    switch (entry.base.id) {
    case EVE_END:
        event.flgEnd = true;
        mkEventEffect_DemandFinish(obj, event);
        break;
    case EVE_PARTICLE:
        mkEventEffect_MakeParticle(obj, event, entry);
        break;
    case EVE_BREAK:
        event.broken = true;
        if (event.data.sequence == &eve_array[BREAK_SHIP]) // It is the last of its blasts.
            GmkMakePressureWave(obj->prm.trans, 1.5f * giGetObjectRadius(event.data.objunit));
        break;
    case EVE_COLOUR:
        mkEffParticle01Array_ChangeColor(mkEffFindObject2(event.last_ptcl_array_index),
                                         entry.wrk.col.base_col);
        break;
    case EVE_SOUND:
        mkPlaySound(entry.wrk.se.se_id, nullptr, obj->prm.trans);
        break;
    }
}

// Fires the entries of this frame, in their order. None fires after the one that ends the sequence.
void mkEventEffect_Translate(_MK_EFF_OBJ *obj, _MK_EFF_EVENT_SYS &event) {
    for (const _MKEVEEFF_TBLUN &entry : event.data.sequence->evetbl)
        if (entry.base.actfrm == event.frmcnt && !event.flgEnd)
            fire(obj, event, entry);
}

void mkEventEffect_Main(_MK_EFF_OBJ *obj, _MK_EFF_EVENT_SYS &event) {
    paxCrdSetYXZ(&event.mvcrd);
    paxCrdSetYXZ(&event.evecrd);
    if (!(GmStageFlg & STG_BATTLE))
        return;
    if (event.flgEnd && std::ranges::none_of(event.lists(), mkEffFindObject2)) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    mkEventEffect_Translate(obj, event);

    const COORDPARAM last_eveprm = event.eveprm;
    mkChangeStructParam(&event.eveprm, event.data.sequence->chprm, mkStructOfs_COORDPARAM.data(),
                        event.frmcnt++);
    event.addpos = event.eveprm.trans - last_eveprm.trans;
    event.addang = event.eveprm.rotate - last_eveprm.rotate;
}

void mkEventEffect_Show(_MK_EFF_OBJ *, _MK_EFF_EVENT_SYS &event, bool on) {
    for (const int index : event.lists())
        mkEffShow(index, on);
}

} // namespace

int mkEffEvent(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_EVENT_SYS, _MK_EFF_EVENT>(obj, proc,
                                                           {.persistent = true,
                                                            .make = mkEventEffect_Make,
                                                            .main = mkEventEffect_Main,
                                                            .remove = mkEventEffect_DemandFinish,
                                                            .finish = mkEventEffect_DemandFinish,
                                                            .show = mkEventEffect_Show});
}

// ---- the object ----

namespace {

struct _MK_EFF_BFO_SYS {
    ISH_OBJECT *unit;
    int ref_index = -1; // its sequence
    bool moved = false; // by the sequence, from here:
    VECTOR savepos = {}, saveang = {};
};

void next_state(ISH_OBJECT *unit) {
    if (unit->effect & kObjEffSwitched)
        return;
    unit->effect |= kObjEffSwitched;
    giNextStatus(unit);
}

bool mkBreakFieldObject_Make(_MK_EFF_OBJ *obj, _MK_EFF_BFO_SYS &w) {
    const size_t display = size_t(giGetDispObject(w.unit));
    w.unit->effect |= kObjEffBreaking | (w.unit->attr & kObjTopples ? kObjEffFalling : 0u);
    if (display < bfo.size() && bfo[display] != BREAK_NONE) {
        COORDPARAM prm = kMkIdentity;
        giGetWorldPos(prm.trans, prm.rotate, w.unit);
        const _MK_SEQUENCE &sequence = eve_array[bfo[display]];
        constexpr float kLeast = 0.5f; // even a pole raises some dust
        const float radius = giGetObjectRadius(w.unit);
        const _MK_EFF_EVENT event{&sequence, w.unit,
                                  radius > 0 ? std::max(radius / sequence.radius, kLeast) : 1};
        w.ref_index = mkEffHandle(GmkMakeEffect(EFF_EVENT, &prm, nullptr, &event, obj->addr));
    }
    if (w.ref_index == -1)
        next_state(w.unit);
    return true;
}

// The sequence's turn is about the object's own axes; its way is the world's.
void move(_MK_EFF_BFO_SYS &w, const VECTOR &addpos, const VECTOR &addang) {
    ISH_OBJECT &unit = *w.unit;
    if (GmLength(addpos) + GmLength(addang) == 0)
        return;
    if (!w.moved) {
        w.moved = true;
        w.savepos = unit.pos;
        w.saveang = unit.ang;
    }
    if (addang.x != 0) // A mast falls as a tree does. What sinks only rolls a little.
        unit.effect |= kObjEffFalling;
    unit.pos += addpos;
    for (int axis = 0; axis < 3; axis++)
        unit.ang[axis] = mkWrapAngle(unit.ang[axis] + addang[axis]);
}

void mkBreakFieldObject_Main(_MK_EFF_OBJ *obj, _MK_EFF_BFO_SYS &w) {
    if (!(GmStageFlg & STG_BATTLE))
        return;
    _MK_EFF_OBJ *const playing = mkEffFindObject2(w.ref_index);
    if (!playing) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    auto &event = mkEffWork<_MK_EFF_EVENT_SYS>(playing);
    giGetWorldPos(event.mvprm.trans, event.mvprm.rotate, w.unit);
    if (event.broken)
        next_state(w.unit);
    else
        move(w, event.addpos, event.addang);
}

// However the sequence has ended, the object is in its next state afterwards, and can break again. It
// goes back to where it stood only if the sequence has moved it: a vehicle may have gone on by itself.
void mkBreakFieldObject_Delete(_MK_EFF_OBJ *, _MK_EFF_BFO_SYS &w) {
    if (gmk_eff_closing)
        return;
    if (w.moved && !(w.unit->effect & kObjEffStays)) {
        w.unit->pos = w.savepos;
        w.unit->ang = w.saveang;
    }
    next_state(w.unit);
    w.unit->effect &= ~(kObjEffBreaking | kObjEffSwitched | kObjEffFalling);
}

} // namespace

int mkEffBreakFieldObject(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BFO_SYS>(obj, proc,
                                          {.persistent = true,
                                           .make = mkBreakFieldObject_Make,
                                           .main = mkBreakFieldObject_Main,
                                           .remove = mkBreakFieldObject_Delete});
}

int GmkBreakFieldObject(ISH_OBJECT *unit) {
    if (!mkInPlay() || unit->effect & kObjEffBreaking)
        return -1;
    const COORDPARAM prm = mkPlace(unit->pos);
    const _MK_EFF_BFO_SYS work{unit};
    return GmkMakeEffect(EFF_BREAK_FIELD_OBJECT, &prm, nullptr, &work, unit) ? 0 : -1;
}

int GmkBreakFieldObject_ToNext(ISH_OBJECT *unit) {
    return mkEffDeleteObject3(unit);
}
