// Close combat. A saber, a heat weapon, a limb or a body attack is an effect that lives as long as its unit
// and watches it: in the window of an action it tests a line on the unit's model, and strikes at most once.
#include "prg/gm/weapon/gmkmelee.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/weapon/gmkhit.h"
#include "prg/gm/weapon/gmkkinds.h"
#include <algorithm>

namespace {

constexpr int kTrailFrames = 6, kMostTrailPoints = 64;
constexpr int kIgnitionFrames = 30, kHeatingFrames = 20;

enum SABER_STATE { kPutAway, kWaiting, kIgniting, kDrawn, kRetracting };

struct _MK_EFF_MELEE_SYS {
    struct REQUEST {
        const _MK_EFF_MELEE_PRIM *prim;
        _CTRL_WZ *wz; // null: it is only seen
        bool skip_start;
    } data;

    // The action that runs.
    struct {
        int act = kBlowNone;
        int sfrm, hitfrm; // frames since it began, and those when it struck
        bool bAlreadyHit, bHitEffect;
        MK_CONTACT contact;
        float hitlen; // where the slash ends, from the line's root
    } blow;

    VECTOR tip[kTrailFrames]; // where it has been, newest first
    _paxPriG3 *spl_prim;

    // A blade's.
    int mplgt_idx = -1;
    int waitcnt;
    SABER_STATE stat;
    VECTOR size, growth;
};
using MELEE = _MK_EFF_MELEE_SYS;

bool is_striking(const _CTRL_WZ *wz) {
    return wz && wz->weapon_type == kBladeInHand && (wz->status & kWzStriking) && !(wz->status & kWzStopped);
}

// ---- where it has struck ----

// A slash between two points, which flares up and fades.
struct _MK_EFF_SABERHIT_SYS {
    bool on_unit;
};

void mkMakeSaberHit(_CTRL_WZ *wz, const VECTOR &startpos, const VECTOR &endpos, bool on_unit) {
    constexpr int kBolts = 16; // crackle where a blade has cut a unit
    const VECTOR ang = mkAnglesOf(endpos - startpos);
    const COORDPARAM prm = mkPlace((startpos + endpos) * 0.5f, mkUniform(2), ang);
    const _MK_EFF_SABERHIT_SYS slash{on_unit};
    GmkMakeEffect(EFF_SABER_HIT, &prm, nullptr, &slash, wz);
    GmkMakeValcanHit(endpos, ang,
                     {.num = 24,
                      .col = {255, 224, 160, 240},
                      .spd_scl = 0.1,
                      .sub_alpha = 60,
                      .maxlen = 100,
                      .minlen = 40},
                     kHitSolid);

    const auto scatter = [](int mask, int less) {
        return VECTOR{float((rand() & mask) - less), float((rand() & mask) - less),
                      float((rand() & mask) - less)};
    };
    for (int i = 0; on_unit && i < kBolts; i++) {
        const COORDPARAM place = mkPlace(endpos + scatter(31, 16));
        const float tile = 3 + (rand() & 3);
        const _MK_EFF_LIGHTNING bolt{rand() % kLightningPatterns, 30, tile,          tile,
                                     {130, 66, 40, 100},          -1, scatter(15, 7)};
        GmkMakeEffect(EFF_LIGHTNING, &place, nullptr, &bolt, nullptr);
    }
}

constexpr float kSlashAlpha[] = {0, 0.4, 0.8, 1.2, 0.9, 0.6, 0.3};

void mkEffSaberHit_Main(_MK_EFF_OBJ *obj, _MK_EFF_SABERHIT_SYS &) {
    if (obj->frm + 1 >= int(std::size(kSlashAlpha)))
        obj->flg |= EFFF_FINISHED;
}

void mkEffSaberHit_Draw(_MK_EFF_OBJ *obj, _MK_EFF_SABERHIT_SYS &work) {
    mkDrawModel(MODEL_SLASH, &obj->crd, {1, 1, 1, kSlashAlpha[obj->frm]});
    if (work.on_unit && obj->frm < 3) {
        MATRIX back = mkFrame(obj->prm.trans, {-obj->prm.rotate.x, obj->prm.rotate.y + kMkPi});
        paxVu0ScaleMatrix(back, back, obj->prm.scale);
        mkDrawModel(MODEL_CANNON_FLASH, back);
    }
}

void make_punch_rings(const MK_CONTACT &contact, float glow, float ring) {
    const COORDPARAM prm = mkPlace(contact.cp, mkUniform(1), mkAnglesOf(contact.vh));
    mkMakeRing(prm, mkHitRing(MODEL_GLOW, {glow, glow, 0.1}, 0.1));
    mkMakeRing(prm, mkHitRing(MODEL_RING, mkUniform(ring), 0.2));
}

void mkMakeTackleHit(const MK_CONTACT &contact) {
    make_punch_rings(contact, 1.6, 4);
}

// A fist leaves rings, and a claw a slash as far as it has gone since.
void mkMakeArmHit(_CTRL_WZ *wz, bool bPunch, const MK_CONTACT &contact, const VECTOR &tip) {
    if (bPunch)
        make_punch_rings(contact, 0.6, 2);
    else
        mkMakeSaberHit(wz, contact.cp, tip, false);
}

void mkEffBeamSaber_WaterHit(const VECTOR &pos) {
    for (int i = 0; i < 2; i++)
        mkBurst(PTCL_SPLASH, pos, {0.4, 0.8, 0.8});
}

// ---- striking ----

bool joins_plain_blow(const _MK_EFF_MELEE_PRIM &prim, uint64_t status) {
    const uint64_t way = status & (kWzAhead | kWzBack | kWzLeft | kWzRight);
    const int going = way == kWzRight  ? kGoingRight
                      : way == kWzLeft ? kGoingLeft
                      : way == kWzBack ? kGoingBack
                                       : kGoingAhead;
    return (status & kWzWalkChosen ? prim.walk_stat : prim.run_stat) & going;
}

bool in_window(const _MK_EFF_MELEE_PRIM &prim, const _CTRL_WZ *wz, int act, int sfrm) {
    float start = prim.blows->hitstart[act], end = prim.blows->hitend[act];
    if (prim.effect == EFF_ARM_ATTACK && act == kBlowNormal) {
        if (prim.model == WZM_DWI && (wz->status & kWzStickAtRest)) // both claws at once
            start = 16, end = 24;
        else if (!joins_plain_blow(prim, wz->status))
            return false;
    }
    const float rate = wz->updateframe.blow[act];
    // KEPT: from twice the speed on, a window without an end rounds to an empty one. No blow is that fast.
    const float opens = 0.5f + start / rate, closes = 0.5f + end / rate;
    return prim.blows->pow[act] >= 0 && (closes < 0 || (sfrm >= int(opens) && sfrm < int(closes)));
}

// Blows glance off it then.
bool lies(const _CTRL_WZ *wz) {
    return wz->status & (kWzDown | kWzRising);
}

// It is locked on one, and no arm comes down so low.
bool faces_vehicle(const _CTRL_WZ *wz) {
    return wz->bns.target && wz->bns.target->think && wz->bns.pos.y > GmWzCentre(wz).y;
}

void strike(MELEE &work, const VECTOR &root, const VECTOR &tip) {
    const _MK_EFF_MELEE_PRIM &prim = *work.data.prim;
    _CTRL_WZ *wz = work.data.wz;
    const int act = work.blow.act;
    const MK_POWER power{prim.kind, prim.blows->pow[act], prim.blows->pow_accm[act], {wz}};

    // A limb strikes the ground only below its unit's feet.
    MK_CONTACT contact = mkFindContact(root, tip, power.by);
    if (prim.effect == EFF_ARM_ATTACK && contact.what == kStruckGround && contact.cp.y <= wz->worldpos.y)
        contact = mkFindContact(root, tip, power.by, kBulNoGround);
    // A hand that has gone into a wall has struck it too.
    if (contact.what == kStruckNothing)
        contact = mkFindContact({wz->worldpos.x, root.y, wz->worldpos.z, 1}, tip, power.by,
                                kBulNoUnits | kBulNoGround);
    // It swings over whom it has brought down, and scratches him all the same.
    if (contact.what == kStruckNothing) {
        contact = mkFindContact(tip, tip + VECTOR{0, 1.5f * wz->coll_height, 0, 0}, power.by,
                                kBulNoMap | kBulNoGround);
        if (!contact.wz() || !lies(contact.wz()))
            contact = {};
    }
    // A vehicle is struck as far ahead as the tip reaches.
    if (contact.what == kStruckNothing && faces_vehicle(wz)) {
        const VECTOR from = GmWzCentre(wz);
        contact = mkFindContact(from, from + mkDirection(from, wz->bns.pos) * mkGetDistance(from, tip),
                                power.by, kBulNoUnits | kBulNoGround);
    }
    if (contact.what == kStruckNothing)
        return;
    if (contact.on_water())
        mkEffBeamSaber_WaterHit(contact.cp);
    mkDamageMap(contact, power);

    _MK_SABER_HIT_STATUS hit = mkHitRecord(contact, power, mkHeadingOf(wz->wzparam.rotate));
    hit.act_kind = act;
    if (prim.effect == EFF_BEAM_SABER && (wz->status & kWzVyre))
        hit.pow *= 2;
    GmkMakeHitSaberStatus(hit);
    work.blow.bAlreadyHit = true;
    work.blow.hitfrm = work.blow.sfrm;
    work.blow.contact = contact;
    work.blow.hitlen = 0.8f * mkGetDistance(root, contact.cp);
}

// By now a unit has taken it. If its guard has caught the blow, that rings by itself, and nothing else is
// seen.
void show_hit(_MK_EFF_OBJ *obj, MELEE &work, const VECTOR &root, const VECTOR &tip) {
    const _MK_EFF_MELEE_PRIM &prim = *work.data.prim;
    const MK_CONTACT &contact = work.blow.contact;
    work.blow.bHitEffect = true;
    if (contact.wz() && contact.wz()->status & kWzHitOnGuard)
        return;
    if (prim.effect == EFF_TACKLE)
        mkMakeTackleHit(contact);
    else if (prim.effect == EFF_ARM_ATTACK)
        mkMakeArmHit(work.data.wz, prim.bPunch, contact, tip);
    else
        mkMakeSaberHit(work.data.wz, contact.cp, root + mkDirection(root, tip) * work.blow.hitlen,
                       contact.wz() || contact.psm);
    mkPlaySound(contact.wz() && lies(contact.wz()) ? SE_GUARD : SE_BLOW, obj, work.data.wz->worldpos);
}

// The first frame of an action only starts the count. KEPT: a hit in its very last frame isn't shown.
void step_blow(_MK_EFF_OBJ *obj, MELEE &work) {
    constexpr int kTaken = 2; // frames until a unit has taken a blow; meanwhile the slash follows the blade
    const _MK_EFF_MELEE_PRIM &prim = *work.data.prim;
    const _CTRL_WZ *wz = work.data.wz;
    const int act = is_striking(wz) ? wz->weapon_status : int16_t{kBlowNone};
    auto &blow = work.blow;
    const bool over = act == kBlowNone || act != blow.act;
    blow.sfrm += !over;

    const bool pending = blow.bAlreadyHit && !blow.bHitEffect;
    const bool shows =
        pending && (over ? blow.sfrm > blow.hitfrm
                         : blow.sfrm >= std::max<int>(blow.hitfrm + kTaken, prim.blows->hitstart[act]));
    if (shows || (!over && !blow.bAlreadyHit && in_window(prim, wz, act, blow.sfrm))) {
        COORDINATE *joint = obj->crd.super;
        const VECTOR tip = mkPointIn(joint, prim.hitofs);
        const VECTOR root =
            prim.root < 0 ? mkPointIn(joint, prim.place) : mkWorldPos(mkWzJoint(wz, prim.root));
        (shows ? show_hit(obj, work, root, tip) : strike(work, root, tip));
    }
    if (over)
        blow = {act};
}

// ---- the trail ----

int trail_triangles(const MELEE_TRAIL &trail) {
    return (trail.ndiv + kTrailFrames) * trail.ofsnum;
}

void follow_tip(_MK_EFF_OBJ *obj, MELEE &work) {
    const _MK_EFF_MELEE_PRIM &prim = *work.data.prim;
    if (!work.spl_prim || (work.data.wz->status & kWzStopped))
        return;
    std::shift_right(std::begin(work.tip), std::end(work.tip), 1);
    work.tip[0] = mkPointIn(obj->crd.super, prim.place + prim.trail.spl_top);
}

void draw_trail(_MK_EFF_OBJ *obj, MELEE &work) {
    constexpr float kNear = 800, kClawSpacing = 6.2;
    const _MK_EFF_MELEE_PRIM &prim = *work.data.prim;
    const _CTRL_WZ *wz = work.data.wz;
    if (!work.spl_prim || !is_striking(wz) || !mkCheckCamArea(Cmn_Cam_Pos, wz->worldpos))
        return;
    VECTOR path[kMostTrailPoints];
    const int ntotal = mkGetDistanceXZ(wz->worldpos, Cmn_Cam_Pos) < kNear
                           ? mkCalcSpline(work.tip, path, kTrailFrames, prim.trail.ndiv)
                           : mkCalcSpline(work.tip, path, 3, 12);
    const VECTOR grip = mkPointIn(obj->crd.super, prim.place + prim.trail.spl_btm);
    const VECTOR spacing = GmUnit(obj->crd.super->workm[2]) * kClawSpacing;
    const auto faded = [&](int point) {
        VECTOR colour;
        sceVu0ScaleVector(colour, prim.trail.spl_col, 1 - float(point) / ntotal);
        return mkColour(colour);
    };
    _paxPriG3 *fan = work.spl_prim;
    for (int claw = 0; claw < prim.trail.ofsnum; claw++) {
        for (int i = 0; i + 1 < ntotal; i++, fan++) {
            fan->v0 = grip + spacing * claw;
            fan->v1 = path[i] + spacing * claw;
            fan->v2 = path[i + 1] + spacing * claw;
            fan->c0 = fan->c1 = faded(i);
            fan->c2 = faded(i + 1);
            fan->abr = kMkAdd;
        }
    }
    paxPriCoord(nullptr);
    paxPriAdd(work.spl_prim, int(fan - work.spl_prim));
}

// ---- what all four do ----

bool make(_MK_EFF_OBJ *obj, MELEE &work) {
    const _MK_EFF_MELEE_PRIM &prim = *work.data.prim;
    const _CTRL_WZ *wz = work.data.wz;
    if (wz && prim.trail.ndiv) {
        work.spl_prim = _paxPriCreateG3(trail_triangles(prim.trail), kMkPri3D);
        std::ranges::fill(work.tip, mkPointIn(obj->crd.super, prim.place + prim.trail.spl_top));
    }
    if (wz && wz->workno == kPlayerSlot && prim.blade.plgt_stat.dist > 0) {
        work.mplgt_idx = GmkGetMPLgtIndex();
        mkSetMPLgt(work.mplgt_idx, prim.blade.plgt_stat, obj->crd.super);
        mkColourLight(work.mplgt_idx, {});
    }
    if (work.data.skip_start) {
        work.stat = kDrawn;
        work.size = mkUniform(1);
    }
    work.waitcnt = wz ? kHeatingFrames : 0;
    return true;
}

void step(_MK_EFF_OBJ *obj, MELEE &work) {
    step_blow(obj, work);
    follow_tip(obj, work);
}

void remove(_MK_EFF_OBJ *obj, MELEE &work) {
    CikSE_breakoff(mkSoundKey(obj));
    GmkReleaseMPLgtIndex(work.mplgt_idx);
    paxPriRelease(work.spl_prim);
}

int dispatch(_MK_EFF_OBJ *obj, uint32_t proc, _MK_EFF_KIND<MELEE>::Step *main,
             _MK_EFF_KIND<MELEE>::Step *draw) {
    return mkEffDispatch<MELEE, MELEE::REQUEST>(
        obj, proc, {.persistent = true, .make = make, .main = main, .draw = draw, .remove = remove});
}

// ---- the saber ----

// A request waits in the unit's flags until the blade is in a state to take it.
bool takes(_CTRL_WZ *wz, uint32_t request, int weapon_type) {
    if (!wz || wz->weapon_type != weapon_type || !(wz->effect_flag & request))
        return false;
    wz->effect_flag &= ~request;
    return true;
}

// True when all three sides have got there.
bool grow(MELEE &work, const VECTOR &quicker, float until) {
    bool there = true;
    for (int axis = 0; axis < 3; axis++) {
        work.size[axis] = std::clamp(work.size[axis] + work.growth[axis], 0.f, 1.f);
        work.growth[axis] += quicker[axis];
        there &= work.size[axis] == until;
    }
    return there;
}

void mkEffBeamSaber_Main(_MK_EFF_OBJ *obj, MELEE &work) {
    _CTRL_WZ *wz = work.data.wz;
    switch (work.stat) {
    case kPutAway:
        work.waitcnt = kIgnitionFrames;
        if (!wz || takes(wz, kWzEffSaberOn, kBladeInHand))
            work.stat = kWaiting;
        break;
    case kWaiting:
        work.growth = {0.1, 0.1, 0};
        if (--work.waitcnt <= 0)
            work.stat = kIgniting;
        break;
    case kIgniting:
        if (grow(work, {0.02, 0.02, 0.1}, 1))
            work.stat = kDrawn;
        break;
    case kDrawn:
        break;
    case kRetracting:
        if (grow(work, mkUniform(-0.02), 0))
            work.stat = kPutAway;
        break;
    }
    if (work.stat != kPutAway && work.stat != kRetracting && takes(wz, kWzEffSaberOff, kGunInHand)) {
        work.stat = kRetracting;
        work.growth = work.data.prim->blade.retract;
    }
    step(obj, work);
}

void mkEffBeamSaber_Draw(_MK_EFF_OBJ *obj, MELEE &work) {
    const MELEE_BLADE &blade = work.data.prim->blade;
    const _CTRL_WZ *wz = work.data.wz;
    const bool burns = work.stat >= kIgniting && !(wz && (wz->status & kWzStopped));
    mkColourLight(work.mplgt_idx, burns && work.stat != kIgniting ? blade.plgt_stat.col : VECTOR{});
    if (!burns)
        return;
    obj->prm.scale = work.size + VECTOR{rand() % 100 * 0.002f, rand() % 100 * 0.002f, rand() % 100 * 0.001f};
    mkDrawModel(blade.pxh, &obj->crd, blade.col);
    if (work.stat == kDrawn)
        draw_trail(obj, work);
}

// ---- the heat weapon: its unit's model has the blade, and this is the glow on it ----

void mkEffHeatWeapon_Draw(_MK_EFF_OBJ *obj, MELEE &work) {
    const MELEE_BLADE &blade = work.data.prim->blade;
    const _CTRL_WZ *wz = work.data.wz;
    mkColourLight(work.mplgt_idx, {});
    if (wz && (wz->weapon_type != kBladeInHand || (wz->status & kWzStopped))) {
        work.waitcnt = kHeatingFrames;
    } else if (work.waitcnt > 0) {
        work.waitcnt--;
    } else {
        for (int axis = 0; axis < 3; axis++)
            obj->prm.scale[axis] = 1 + rand() % 100 * 0.0001f;
        mkColourLight(work.mplgt_idx, blade.plgt_stat.col);
        mkDrawModel(blade.pxh, &obj->crd);
        draw_trail(obj, work);
    }
}

bool belongs_to(const _MK_EFF_MELEE_PRIM &prim, int wztype) {
    return prim.model == GmWzMachine(GmWzInfo[wztype].wzid).model;
}

} // namespace

int GmkCreateWZWeapon(_CTRL_WZ *wz) {
    int result = 0;
    for (const _MK_EFF_MELEE_PRIM &prim : kMeleeWeapons) {
        if (!belongs_to(prim, wz->wztype))
            continue;
        const COORDPARAM prm = mkPlace(prim.place);
        const MELEE::REQUEST request{&prim, wz};
        if (!GmkMakeEffect(prim.effect, &prm, mkWzJoint(wz, prim.joint), &request, wz))
            result = -1;
    }
    return result;
}

_MK_EFF_OBJ *GmkMakeBlade(COORDINATE *super, const COORDPARAM *prm, int kind, bool skip_start) {
    for (const _MK_EFF_MELEE_PRIM &prim : kMeleeWeapons) {
        if (prim.kind == kind && prim.root < 0) {
            const COORDPARAM in_hand = mkPlace(prim.place);
            const MELEE::REQUEST request{&prim, nullptr, skip_start};
            return GmkMakeEffect(prim.effect, prm ? prm : &in_hand, super, &request, nullptr);
        }
    }
    return nullptr;
}

void GmkMakeClash(const VECTOR &pos, const VECTOR &dir) {
    constexpr _MK_EFF_RING_SYS ring{
        MODEL_RING, mkUniform(4), mkUniform(1.3), {0.6, 0.9, 1, 2}, {-0.06, -0.09, -0.1, -0.2}, 4};
    const COORDPARAM prm = mkPlace(pos, mkUniform(1), mkAnglesOf(dir));
    mkMakeRing(prm, ring);
    GmkMakeSpark(nullptr, prm,
                 {.num = 28,
                  .col = {150, 215, 255, 240},
                  .spd_scl = 0.35,
                  .sub_alpha = 24,
                  .maxlen = 50,
                  .minlen = 30,
                  .tilt_steps = 360,
                  .tilt_ofs = 0.9});
}

int mkEffBeamSaber(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, mkEffBeamSaber_Main, mkEffBeamSaber_Draw);
}

int mkEffHeatWeapon(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, step, mkEffHeatWeapon_Draw);
}

int mkEffArmAttack(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, step, draw_trail);
}

int mkEffTackle(_MK_EFF_OBJ *obj, uint32_t proc) {
    return dispatch(obj, proc, step, nullptr);
}

int mkEffSaberHit(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_SABERHIT_SYS>(obj, proc,
                                               {.main = mkEffSaberHit_Main, .draw = mkEffSaberHit_Draw});
}
