// What moving things do to the ground under them: a machine's footsteps, prints, ripples and dust, with their
// sounds, and the land battleship's smoke and dust.
#include "prg/cmn/cik_sdee.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field_core.h"
#include "prg/gm/unit_work.h"
#include <utility>

bool mkFindWater(VECTOR &surface, const VECTOR &from, const VECTOR &to) {
    ISH_SENSOR sensor{{from, to}};
    const bool found = giMapLineAtariWater(&sensor);
    surface = sensor.cp;
    return found;
}

// ---- a machine ----

namespace {

enum Ground { kNone, kFirm, kSand, kWater };
Ground class_of(int kind) {
    return giIsWaterGround(kind)              ? kWater
           : giIsSoftGround(kind)             ? kSand
           : kind >= 0 && kind < kGroundKinds ? kFirm
                                              : kNone;
}

constexpr uint64_t kOffItsFeet = kWzInAir | kWzDown | kWzRising;
constexpr int kQuickPaddle = 8, kSlowPaddle = 10; // frames between the sounds of a legless machine in water

struct _MK_EFF_DECORATEWZ_SYS {
    _MK_EFF_DECORATEWZ data;
    _CTRL_WZ *wz;
    struct Foot {
        VECTOR lastfoot;
        bool bLastTouch;
        int woutfrm;     // frames for which it is still wet
        Ground lastattr; // where it came down last
    } foot[2] = {};
    bool placed = false;         // `lastfoot` is the last frame's
    int wrplfrm = 0;             // feet that have to pass before the next ripple
    int hvr = -1;                // the cloud under a machine that has no legs
    Ground cloud_ground = kNone; // what that cloud was raised from
    bool humming = false, clattering = false;
};
using Work = _MK_EFF_DECORATEWZ_SYS;

bool water_over(VECTOR &surface, const VECTOR &foot) {
    constexpr VECTOR kDeepest{0, 200, 0, 0};
    return mkFindWater(surface, foot - kDeepest, foot);
}

int wading_sound(const _CTRL_WZ *wz) {
    constexpr int kDeepWater = 7;
    return wz->grd_info == kDeepWater ? SE_PADDLE : SE_WADE;
}

// Only a machine that comes down from the air makes a splash. True if it has.
bool splash(const _CTRL_WZ *wz, const VECTOR &foot) {
    VECTOR surface;
    if (!(wz->effect_flag & kWzEffLanding) || wz->status & kWzStepping || !water_over(surface, foot))
        return false;
    const COORDPARAM prm = mkPlace(surface, {.7f, 1.1f, 1.1f, 0}, {0, wz->wzparam.rotate.y, 0, 0});
    mkMakeParticle(nullptr, &prm, {}, PTCL_SPLASH, PTCLF_BURST);
    return true;
}

void puff(const _CTRL_WZ *wz, const VECTOR &foot, const _MK_EFF_DECORATEWZ_FOOT &dust) {
    COORDPARAM prm = mkPlace(foot, dust.scl);
    mkMakeParticle(nullptr, &prm, dust.ofs, dust.ptcl, PTCLF_BURST);
    prm.scale = dust.scl * 1.5f;
    if (wz->effect_flag & kWzEffLanding)
        mkMakeParticle(nullptr, &prm, dust.ofs, dust.ptcl, PTCLF_BURST);
}

void footprint(const Work &w, int side) {
    const _CTRL_WZ *const wz = w.wz;
    const bool wet = w.foot[side].woutfrm > 0;
    if (w.foot[side].lastattr == kWater || giIsWaterGround(wz->grd_info) ||
        (!wet && wz->grd_info != kGroundPrints))
        return;
    COORDINATE *const joint = mkJoint(wz->px3model, GmWzInfo[wz->wztype].crd_foot[side]);
    paxCrdGetLw(joint, nullptr);
    COORDPARAM prm = mkPlace(wz->foot_worldpos[side]);
    giGetFootAngle(prm.rotate, prm.trans.x, prm.trans.z, GmHeading(joint->workm[2]));
    prm.trans.y = giGetYGround(prm.trans.x, prm.trans.z);
    mkMakeRing(prm, {wz->wztype == kWzDWIA1 ? MODEL_CLAW_PRINT : MODEL_FOOTPRINT,
                     w.data.fpriscl,
                     {},
                     {1, 1, 1, wet ? 1 : .6f},
                     {-.01f, -.01f, -.01f, 0}});
}

void foot_lands(_MK_EFF_OBJ *obj, Work &w, int side) {
    constexpr int kWetFrames = 150;
    const _CTRL_WZ *const wz = w.wz;
    const VECTOR &pos = wz->foot_worldpos[side];
    const Ground ground = class_of(wz->grd_info);
    if (wz->grav.flg & kGravOnObject) {
        mkPlaySound(SE_STEP, obj, pos);
    } else if (ground == kWater) {
        mkPlaySound(wading_sound(wz), obj, pos);
        splash(wz, pos);
        w.foot[side].woutfrm = kWetFrames;
    } else if (ground != kNone) {
        mkPlaySound(wz->grd_info == kGroundPrints ? SE_SAND_STEP : SE_STEP, obj, pos);
        puff(wz, pos, ground == kSand ? w.data.foot_sand : w.data.foot_normal);
        footprint(w, side);
    }
    w.foot[side].lastattr = ground;
}

void footsteps(_MK_EFF_OBJ *obj, Work &w) {
    _CTRL_WZ *const wz = w.wz;
    if (wz->effect_flag & kWzEffLanding)
        wz->effect_flag |= kWzEffFootR | kWzEffFootL;
    else if (wz->status & (kOffItsFeet | kWzJumping)) {
        w.foot[0].bLastTouch = w.foot[1].bLastTouch = false;
        return;
    }
    for (int side = 0; side < 2; side++) {
        Work::Foot &foot = w.foot[side];
        const bool touches = wz->effect_flag & (side ? kWzEffFootL : kWzEffFootR);
        if (!std::exchange(foot.bLastTouch, touches) && touches)
            foot_lands(obj, w, side);
        else if (foot.woutfrm > 0)
            foot.woutfrm--;
    }
}

// The faster the foot, the faster its ring grows; a fast one rocks it.
void mkEffDecorateWZ_WaterRipple_Create(const VECTOR &waterpos, const VECTOR &way) {
    constexpr float kFast = 10, kSize = .6f, kGrowth = .004f;
    const float wdist = GmLength(way), growth = kGrowth * wdist;
    const auto tilt = [=] { return wdist < kFast ? 0 : float(std::rand() % 100) * .002f - .1f; };
    mkMakeRing(
        mkPlace(waterpos - VECTOR{0, 1, 0, 0}, {}, {tilt(), mkWrapAngle(GmHeading(way) + kMkPi), tilt(), 0}),
        {MODEL_RIPPLE,
         {kSize, kSize, kSize, 0},
         {growth, growth, growth, 0},
         {.5f, .5f, .5f, wdist < kFast ? .5f : .8f},
         {-.015f, -.015f, -.015f, 0},
         2});
}

bool mkEffDecorateWZ_WaterRipple_HitCheck(VECTOR &waterpos, const _CTRL_WZ *wz, int side) {
    constexpr float kHighestFoot = -100;
    const std::optional<float> level = GmStage->effects.ripple_level;
    if (!level)
        return water_over(waterpos, wz->foot_worldpos[side]);
    waterpos = {wz->worldpos.x, *level, wz->worldpos.z, 1};
    return wz->foot_worldpos[0].y >= kHighestFoot;
}

void mkEffDecorateWZ_WaterRipple(Work &w) {
    for (int side = 0; side < 2; side++) {
        const VECTOR way = w.wz->foot_worldpos[side] - w.foot[side].lastfoot;
        VECTOR waterpos;
        if (w.wrplfrm > 0) {
            w.wrplfrm--;
        } else if (GmLength(way) >= 1 && mkEffDecorateWZ_WaterRipple_HitCheck(waterpos, w.wz, side)) {
            mkEffDecorateWZ_WaterRipple_Create(waterpos, way);
            w.wrplfrm = 2;
        }
    }
}

void end_cloud(Work &w) {
    mkEffDemandFinish(std::exchange(w.hvr, -1));
}

// A cloud belongs to one class of ground, and ends when the machine comes onto another.
void follow_ground(Work &w, Ground ground) {
    if (std::exchange(w.cloud_ground, ground) != ground)
        end_cloud(w);
}

// It follows the joint, and lies where the machine stands, however high the joint is.
void raise_cloud(Work &w, int joint, VECTOR scale, MK_PARTICLES list) {
    const COORDPARAM prm = mkPlace({}, scale);
    COORDINATE *const hull = mkJoint(w.wz->px3model, joint);
    const float height = w.wz->wzparam.trans.y - mkWorldPos(hull).y;
    w.hvr = mkEffHandle(
        mkMakeParticle(hull, &prm, {0, height / scale.y, 0, 0}, list, PTCLF_FACING | PTCLF_THIN_FAR));
}

// A cloud takes the colour of whatever ground the machine passes.
void colour_cloud(const Work &w) {
    const VECTOR &pos = w.wz->wzparam.trans;
    mkEffParticle01Array_ChangeColor(mkEffFindObject2(w.hvr), giGetGroundDust(pos.x, pos.z));
}

void keep_sound(_MK_EFF_OBJ *obj, bool &playing, bool wanted, SE_NUMBER sound, const VECTOR &pos) {
    if (wanted && !playing && GmStageFlg & STG_BATTLE) {
        mkPlaySound(sound, obj, pos);
        playing = true;
    } else if (!wanted && std::exchange(playing, false)) {
        CikSE_off(sound, mkSoundKey(obj));
    }
}

// It paddles in time with the frames, and splashes where it comes down.
void hover_over_water(_MK_EFF_OBJ *obj, const _CTRL_WZ *wz) {
    const int beat = wz->status & kWzStepping ? kQuickPaddle : kSlowPaddle;
    if (wz->status & (kWzMoving | kWzStepping | kWzTurning) && obj->frm % beat == 0)
        mkPlaySound(SE_PADDLE, nullptr, wz->foot_worldpos[0]);
    for (const VECTOR &foot : wz->foot_worldpos)
        if (splash(wz, foot))
            mkPlaySound(wading_sound(wz), obj, foot);
}

// It hums everywhere but on water. On a building it keeps the cloud that it had.
void hover(_MK_EFF_OBJ *obj, Work &w) {
    constexpr int kSkirt = 62, kGiantsSkirt = 34; // joints
    const _CTRL_WZ *const wz = w.wz;
    const bool on_object = wz->grav.flg & kGravOnObject;
    const Ground ground = class_of(wz->grd_info);
    keep_sound(obj, w.humming, on_object || ground != kWater, SE_HOVER, wz->wzparam.trans);
    if (on_object)
        return;
    follow_ground(w, ground);
    if (ground == kWater)
        hover_over_water(obj, wz);

    if (wz->effect_flag & kWzEffFootR || wz->status & kOffItsFeet)
        return end_cloud(w);
    if (ground == kNone || wz->status & kWzJumping || mkEffFindObject2(w.hvr))
        return;
    raise_cloud(w, wz->wztype == kWzHEBA1 ? kGiantsSkirt : kSkirt, w.data.foot_sand.scl,
                ground == kSand ? PTCL_HOVER_SAND : PTCL_HOVER_DUST);
}

// Tracks clatter on land while they drive or turn, and raise dust only while they drive.
void drive(_MK_EFF_OBJ *obj, Work &w) {
    constexpr int kHull = 4; // joint
    const _CTRL_WZ *const wz = w.wz;
    const VECTOR &track = wz->foot_worldpos[0];
    const Ground ground = class_of(wz->grd_info);
    const bool rolls = wz->status & (kWzMoving | kWzTurning);
    const bool halted = wz->status & (kOffItsFeet | kWzStanding);
    follow_ground(w, ground);
    if (ground == kWater && rolls && obj->frm % kQuickPaddle == 0)
        mkPlaySound(SE_PADDLE, nullptr, track);

    const bool dusty = mkEffFindObject2(w.hvr);
    const bool settles = dusty && (halted || wz->effect_flag & kWzEffFootR);
    const bool quiet =
        settles || ground == kWater || wz->status & kWzStepping || (halted && !(wz->status & kWzTurning));
    // KEPT: tracks that a step has silenced stay so for as long as their cloud lasts.
    const bool starts = wz->status & kWzMoving ? !dusty : rolls;
    keep_sound(obj, w.clattering, !quiet && (starts || w.clattering), SE_TRACKS, track);
    if (settles)
        end_cloud(w);
    else if (!dusty && !halted && wz->status & kWzMoving)
        raise_cloud(w, kHull, w.data.foot_sand.scl, ground == kSand ? PTCL_EXHAUST : PTCL_HOVER_DUST);
}

void rest(_MK_EFF_OBJ *obj, Work &w) {
    end_cloud(w);
    keep_sound(obj, w.humming, false, SE_HOVER, {});
    keep_sound(obj, w.clattering, false, SE_TRACKS, {});
    w.placed = false;
}

// A machine that enters, or comes back from a scene, is somewhere else: its feet haven't come all that way.
void mkEffDecorateWZ_Main(_MK_EFF_OBJ *obj, Work &w) {
    const _CTRL_WZ *const wz = w.wz;
    if (!mkInPlay() || wz->status & (kWzStopped | kWzExploding | kWzDead))
        return rest(obj, w);
    const WZ_GAIT gait = GmWzInfo[wz->wztype].machine->gait;
    if (gait == WZG_LEGS)
        footsteps(obj, w);
    if (w.placed && giIsWaterGround(wz->grd_info))
        mkEffDecorateWZ_WaterRipple(w);
    if (gait == WZG_HOVER)
        hover(obj, w);
    if (gait == WZG_TRACKS)
        drive(obj, w);
    colour_cloud(w);
    for (int side = 0; side < 2; side++)
        w.foot[side].lastfoot = wz->foot_worldpos[side];
    w.placed = true;
}

void mkEffDecorateWZ_Delete(_MK_EFF_OBJ *obj, Work &w) {
    rest(obj, w);
    CikSE_breakoff(mkSoundKey(obj));
}

} // namespace

int mkEffDecorateWZ(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<Work>(
        obj, proc, {.persistent = true, .main = mkEffDecorateWZ_Main, .remove = mkEffDecorateWZ_Delete});
}

int GmkMakeDecorateWZ(_CTRL_WZ *wz, const _MK_EFF_DECORATEWZ *data) {
    const Work work{*data, wz};
    return GmkMakeEffect(EFF_DECORATE_WZ, &kMkIdentity, nullptr, &work, wz) ? 0 : -1;
}

// ---- the land battleship ----

namespace {

struct _MK_EFF_TERMEK_SYS {
    const _ISH_THINKOBJ *unit;
    int smkidx[kKindPlaces] = {-1, -1, -1, -1}; // from its chimneys
    int dust[2] = {-1, -1};                     // behind its tracks
};

void end_plumes(_MK_EFF_OBJ *, _MK_EFF_TERMEK_SYS &w) {
    for (const std::span<int> plumes : {std::span<int>(w.smkidx), std::span<int>(w.dust)})
        for (int &plume : plumes)
            mkEffDemandFinish(std::exchange(plume, -1));
}

void mkEffTermek_Main(_MK_EFF_OBJ *obj, _MK_EFF_TERMEK_SYS &w) {
    constexpr VECTOR kTrackEnds[] = {{-300, 0, -680, 1}, {300, 0, -680, 1}};
    constexpr float kDustSize = 8;
    const ISH_OBJECT &hull = *w.unit->unit;
    obj->prm = mkPlace(hull.pos, kMkIdentity.scale, hull.ang);
    paxCrdSetYXZ(&obj->crd);
    if (!(GmStageFlg & STG_BATTLE))
        return;
    if (w.unit->status & kThinkHalt)
        return end_plumes(obj, w);
    const auto keep = [&](int &plume, const VECTOR &at, float size, MK_PARTICLES list) {
        const COORDPARAM prm = mkPlace(at, {size, size, size, 0});
        if (!mkEffFindObject2(plume))
            plume = mkEffHandle(mkMakeParticle(&obj->crd, &prm, {}, list, PTCLF_FACING));
    };
    const FIELD_KIND &kind = giGetKind(hull);
    for (uint32_t i = 0; i < kind.nozzles; i++)
        keep(w.smkidx[i], giPoint(kind.nozzle[i]), 1, PTCL_CHIMNEY);
    for (int side = 0; side < 2; side++) {
        keep(w.dust[side], kTrackEnds[side], kDustSize, PTCL_EXHAUST);
        mkEffParticle01Array_ChangeColor(mkEffFindObject2(w.dust[side]),
                                         giGetGroundDust(hull.pos.x, hull.pos.z));
    }
}

} // namespace

int mkEffTermek(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_TERMEK_SYS>(
        obj, proc, {.persistent = true, .main = mkEffTermek_Main, .remove = end_plumes});
}

void GmkMakeTermekEffect(_ISH_THINKOBJ *unit) {
    for (const _MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        if (obj->id == EFF_TERMEK && obj->addr == unit)
            return;
    const _MK_EFF_TERMEK_SYS work{unit};
    if (unit)
        GmkMakeEffect(EFF_TERMEK, &kMkIdentity, nullptr, &work, unit);
}
