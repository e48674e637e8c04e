// The field units' lives: made from their placement, woken by the mission, moved once a frame, and ended.
#include "prg/gm/fieldunit/think.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cprocman.h"
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/effect/gmkparticle.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/unit_work.h"
#include <cstdlib>
#include <string_view>

const FIELD_UNITS *ish_units;

namespace {

constexpr uint32_t kThinkLayer = 7, kThinkId = 0x06050000;
constexpr int kFreeDelay = 2; // frames; sounds and the frame being drawn still point at the units

std::span<ISH_OBJECT> parts; // of all units

const ISH_MAPUNIT &kind_of(const FIELD_PLACEMENT &placement) {
    if (placement.kind >= ish_units->mapunit_list.size())
        machine::stop("%s: field unit %d is of no kind that the stage has", ish_map.name, placement.id);
    return ish_units->mapunit_list[placement.kind];
}

const ISH_OBJECT &template_of(const FIELD_PLACEMENT &placement) {
    const std::string_view tag = kind_of(placement).tag;
    for (const ISH_OBJECT &object : ish_map.build_unit_list)
        if (!object.parent && std::string_view(giGetKind(object).name, tag.size()) == tag)
            return object;
    machine::stop("%s: there is no template %s for field unit %d", ish_map.name, tag.data(), placement.id);
}

// Copy a tree to `next` and what follows it.
ISH_OBJECT *copy_tree(const ISH_OBJECT &from, ISH_OBJECT *parent, THINK &think, ISH_OBJECT *&next) {
    ISH_OBJECT &copy = *next++ = from;
    copy.parent = parent;
    copy.think = &think;
    // A unit goes on moving while a part of it breaks.
    copy.effect |= kObjEffStays;
    ISH_OBJECT **link = &copy.child;
    for (const ISH_OBJECT *child = from.child; child; child = child->sibling) {
        *link = copy_tree(*child, &copy, think, next);
        link = &(*link)->sibling;
    }
    return &copy;
}

void update_coordinate(THINK &think) {
    think.param.trans = think.unit->pos;
    think.param.rotate = think.unit->ang;
    paxCrdSetYXZ(&think.crd);
}

void giSetUnitObject(THINK &think, const FIELD_PLACEMENT &placement, ISH_OBJECT *&next_part) {
    const ISH_MAPUNIT &kind = kind_of(placement);
    think.id = placement.id;
    think.kind = placement.kind;
    think.num = kind.num;
    think.side = kind.side;
    think.step = kThinkAsleep;
    think.status = placement.status &
                   (kThinkChases | kThinkHalt | kThinkOnShow | (placement.parent < 0 ? 0u : kThinkRides));
    think.placement = &placement;
    think.point = placement.points > 1;
    think.sca = placement.speed;
    think.cur_sca = think.status & kThinkHalt ? 0 : think.sca;

    ISH_OBJECT &unit = *(think.unit = copy_tree(template_of(placement), nullptr, think, next_part));
    unit.pos = think.target_pos = giPoint(ish_map.points[placement.route]);
    unit.ang = {placement.ang[0], placement.ang[1], placement.ang[2], 0};
    const UNIT_CLASS unit_class = kUnitTypes[think.num].unit_class;
    if (unit_class == kClassAir && !(think.status & kThinkRides))
        unit.attr |= kObjFlying;
    else if (unit_class != kClassAir && unit_class != kClassBattery)
        giSetOnGround(think);
    giGetUnitVitality(&think, &think.vitality_max);
    giGetUnitVitalityBody(&think, &think.vitality_max_body);
    if (think.status & kThinkOnShow) // Scenes show it themselves.
        for (ISH_OBJECT *part = &unit; part; part = giTraceChildUnit(part, &unit))
            part->attr |= kObjUnbreakable | kObjNotInScenes;
    paxCrdParamInit(&think.param);
    paxCrdInit(nullptr, &think.crd, &think.param);
    update_coordinate(think);
}

// Its seat is where its first point lies from its parent's.
void bind_to_parent(THINK &think) {
    think.parent = giGetSerialUnitAdd(think.placement->parent);
    if (!think.parent)
        return;
    const FIELD_PLACEMENT &parent = *think.parent->placement;
    MATRIX to_parent;
    sceVu0InversMatrix(to_parent, giMakeMatrix({parent.ang[0], parent.ang[1], parent.ang[2], 0},
                                               giPoint(ish_map.points[parent.route])));
    think.seat = GmPlace(to_parent, giPoint(ish_map.points[think.placement->route]));
}

// What can be seen or heard of it besides its body.
void put_out_effects(THINK &think) {
    giDelBurner(think);
    mkEffDeleteObject3(&think);
    GikAutoSE_kill(think.unit);
}

void set_step(THINK *think, int step) {
    if (!think || (think->step == kThinkAsleep && think->status & kThinkDestroyed))
        return;
    // One that is launched sets out from where its parent has got to.
    if (think->step == kThinkAsleep && think->parent && giIsResident(*think->parent) &&
        !(think->status & kThinkTimed)) {
        giFollowParent(*think);
        if (!(think->status & kThinkRides))
            think->unit->ang = {
                0, think->unit->ang.y + think->placement->ang[1] - think->parent->placement->ang[1], 0, 0};
        update_coordinate(*think);
    }
    if (think->status & kThinkOnShow)
        for (ISH_OBJECT *part = think->unit; part; part = giTraceChildUnit(part, think->unit))
            part->attr &= ~(kObjUnbreakable | kObjNotInScenes);
    if (think->status & kThinkOnShow && !(think->status & kThinkRides)) {
        think->unit->pos.y = ish_map.points[think->placement->route + think->point].y;
        update_coordinate(*think);
    }
    think->status &= ~kThinkOnShow;
    think->step = step;
    think->vec = {};
    if (step != kThinkActive)
        put_out_effects(*think);
    for (THINK &rider : ish_map.units)
        if (rider.parent == think && rider.status & kThinkRides)
            set_step(&rider, step);
}

// Somewhere on its upper side.
VECTOR deck_point(const THINK &think) {
    constexpr float kAside = .4f;
    const auto aside = [&] { return think.unit->size * kAside * (float(std::rand() % 200) / 100 - 1); };
    const VECTOR middle = giGetObjectCenterPos(think.unit) + VECTOR{aside(), 0, aside(), 0};
    ISH_SENSOR sensor{{middle - VECTOR{0, think.unit->size, 0, 0}, middle}};
    return giMapLineAtari(&sensor) ? sensor.cp : middle;
}

// The more life a ship has lost, the thicker it smokes: whoever guards or hunts it sees how it is. Towards
// its end it burns as well, which is seen at night, too. Its wreck smokes on where it lies, but so thinly
// that it hides nobody who fights there. Smoke would blind whoever stands on its deck, so there only fires
// break out, at some distance from him.
void show_wounds(const THINK &think) {
    constexpr float kSmokesFrom = .2f, kBurnsFrom = .45f, kThickest = .5f, kLeast = 3, kGrows = 5,
                    kWreck = .12f;
    const _CTRL_WZ *player = GmCtrlWzWork[kPlayerSlot];
    const bool boarded = player && player->grav.floor && giGetTopObject(player->grav.floor) == think.unit;
    int left = 0;
    if (think.unit->attr & kObjHidden || think.vitality_max <= 0)
        return;
    if (!(think.status & kThinkLost) && !giGetUnitVitality(&think, &left))
        return;
    const float lost = 1 - float(left) / float(think.vitality_max),
                wound = think.status & kThinkLost ? kWreck : (lost - kSmokesFrom) / (1 - kSmokesFrom);
    if (wound <= 0 || float(std::rand() % 1000) >= 1000 * kThickest * wound)
        return;
    constexpr float kClear = 200;
    constexpr int kHeard = 12; // one fire of so many bursts
    const float size = kLeast + kGrows * wound;
    const COORDPARAM prm =
        mkPlace(boarded ? deck_point(think) : giGetHullPoint(think), {size, size, size, 0});
    if (boarded && GmLength(prm.trans - player->worldpos) <= kClear)
        return;
    const bool burns = boarded || (wound >= kBurnsFrom && std::rand() % 3 == 0);
    mkMakeParticle(nullptr, &prm, {}, burns ? PTCL_BLAST_FIRE : PTCL_DAMAGE_SMOKE, PTCLF_BURST);
    if (boarded && std::rand() % kHeard == 0)
        mkPlaySound(SE_BLAST, nullptr, prm.trans);
}

void giActObject(THINK &think) {
    // One that has been stopped still goes down when it is shot, or when what it rides on is.
    const bool falls = giIsBroken(think) || (think.status & kThinkRides && think.parent->status & kThinkLost);
    if (think.step == kThinkStopped && falls && think.num == kTypeZuv)
        think.step = kThinkActive;
    if (!giIsResident(think))
        return;
    if (giIsShip(think))
        show_wounds(think);
    if (think.status & kThinkDestroyed || (think.step == kThinkStopped && !falls))
        return;
    const VECTOR from = think.unit->pos;
    giActType(think);
    think.vec = think.status & kThinkDestroyed ? VECTOR{} : think.unit->pos - from;
    think.vec.w = 0;
    update_coordinate(think);
}

} // namespace

void giLoadUnit(const FIELD_UNITS &units) {
    ish_units = &units;
    size_t count = 0;
    for (const FIELD_PLACEMENT &placement : ish_map.placements) {
        const ISH_OBJECT *root = &template_of(placement);
        for (const ISH_OBJECT *part = root; part; part = giTraceChildUnit(part, root))
            count++;
    }
    parts = giAllocate<ISH_OBJECT>(count);
    ish_map.units = giAllocate<THINK>(ish_map.placements.size());
    ISH_OBJECT *next_part = parts.data();
    for (size_t i = 0; THINK & think : ish_map.units) {
        giSetUnitObject(think, ish_map.placements[i++], next_part);
        ish_map.by_serial[think.id] = &think;
    }
    for (THINK &think : ish_map.units)
        bind_to_parent(think);
    giInitTargetInf();
    if (!CmnAddProc(kThinkLayer, kThinkId, "giExecPreProc", giExecPreProc, 0))
        machine::stop("no memory for the field units");
}

void giDelObjectAll() {
    CmnDelProc(1, kThinkLayer, kThinkId);
    for (THINK &think : ish_map.units)
        put_out_effects(think);
    mkEffLetGo(ish_map.units.data(), ish_map.units.size_bytes());
    _pxFreeDelay(std::exchange(ish_map.units, {}).data(), kFreeDelay);
    _pxFreeDelay(std::exchange(parts, {}).data(), kFreeDelay);
    std::ranges::fill(ish_map.by_serial, nullptr);
    giInitTargetInf();
}

void giActFlgOn(THINK *think) {
    set_step(think, kThinkActive);
}

void giStopFlgOn(THINK *think) {
    set_step(think, kThinkStopped);
}

void giSleepFlgOn(THINK *think) {
    set_step(think, kThinkAsleep);
}

void giExecPreProc() {
    if (!(GmStageFlg & (STG_IN_PLAY | STG_GAME_OVER))) {
        for (THINK &think : ish_map.units) { // Cut-scenes show neither aircraft nor what lies on a deck.
            giDelBurner(think);
            think.fuse = 0;
        }
        return;
    }
    for (const bool riders : {false, true}) // They go where their parents have gone in this frame.
        for (THINK &think : ish_map.units)
            if (bool(think.status & kThinkRides) == riders)
                giActObject(think);
}

VECTOR giGetHullPoint(const THINK &think) {
    constexpr float kHull = .4f, kAside = .3f; // of all that is drawn: the rest is wings and engines
    const auto aside = [&] { return think.unit->size * kAside * (float(std::rand() % 200) / 100 - 1); };
    const VECTOR middle = giGetObjectCenterPos(think.unit) + VECTOR{aside(), 0, aside(), 0};
    return middle + GmUnit(Cmn_Cam_Pos - middle) * (think.unit->size * kHull);
}

void giFollowParent(THINK &think) {
    const ISH_OBJECT &parent = *think.parent->unit;
    think.unit->pos = GmPlace(giGetWorldMatrix(&parent), think.seat);
    think.unit->ang = parent.ang;
    think.unit->attr |= parent.attr & kObjFlying;
}

void giStopObjectWork(THINK &think) {
    think.status = (think.status & ~(kThinkLockBits | kThinkFiring)) | kThinkDestroyed;
    think.cur_sca = 0;
    think.unit->attr &= ~kObjFlying;
    put_out_effects(think);
}

void giSetBurner(THINK &think, int part, float tilt) {
    if (think.status & kThinkBurners)
        return;
    think.status |= kThinkBurners;
    std::ranges::fill(think.burner, -1);
    _MK_EFF_BURNER burner;
    if (GmkSetEffectBaseData(&burner, uint32_t(part)) < 0)
        return;
    burner.prm.rotate.x = tilt;
    burner.skip_start = 1;
    burner.use_plgt = 0; // A squadron would use up the lights.
    size_t count = 0;
    MATRIX own;
    sceVu0UnitMatrix(own);
    giEachPart(*think.unit, own, [&](const ISH_OBJECT &object, const MATRIX &m) {
        const FIELD_KIND &kind = giGetKind(object);
        for (const FIELD_POINT &nozzle : std::span(kind.nozzle, kind.nozzles)) {
            burner.prm.trans = GmPlace(m, giPoint(nozzle));
            if (count < std::size(think.burner))
                think.burner[count++] =
                    mkEffHandle(GmkUserMakeWZEffect(&think.crd, &burner.prm, &burner, WZEFF_BURNER));
        }
    });
}

void giDelBurner(THINK &think) {
    if (!(think.status & kThinkBurners))
        return;
    think.status &= ~kThinkBurners;
    for (const int handle : think.burner)
        GmkEvent_DeleteBurner(mkEffFindObject2(handle));
}
