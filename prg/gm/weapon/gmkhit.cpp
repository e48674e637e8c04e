// What is seen where a bullet has struck: rings, smoke and sparks, and the marks that stay on map objects.
#include "prg/gm/weapon/gmkhit.h"
#include "prg/gm/weapon/gmkkinds.h"
#include <algorithm>

namespace {

// A hit is shown if it lies within the camera's view, widened by `margin`, and no deeper in it than any gun
// reaches, so that one sees every hit that counts.
bool is_in_sight(const VECTOR &pos, float margin) {
    constexpr float kDepth = 6000;
    return giClipEffectCalc(pos, margin, kDepth);
}
constexpr float kRingsMargin = 100, kBlastsMargin = 1000;

constexpr int kMostBurns = 8, kMostHoles = 16;
constexpr float kLargestBlast = 30;
constexpr VECTOR kOutOfWater{0, 20, 0}; // a splash starts a little below the surface

constexpr _MK_EFF_RING_SYS ripple(float size) {
    return {MODEL_RING, {size, size, 0.5}, {0.5, 0.5}, {1, 1, 1, 1}, {-0.1, -0.1, -0.1, -0.1}, 2};
}

// A place whose z axis lies along the surface's normal.
COORDPARAM on_surface(const VECTOR &pos, const VECTOR &nml) {
    return mkPlace(pos, mkUniform(1), mkAnglesOf(nml));
}

// ---- marks ----

// Marks are numbered, and in every frame the oldest is dropped while more than `limit` have been made since.
struct MARKS {
    int limit;
    int next_index = 1, del_index = 0;

    void drop_oldest() { del_index += next_index - del_index > limit + 1; }
};
MARKS burns, holes;

struct MARK {
    ISH_OBJECT *unit; // null: there is none
    uint32_t unit_stat;
    int unit_index;

    void leave(MARKS &marks) {
        unit_stat = unit->attr & kObjState;
        unit_index = marks.next_index++;
    }
    float alpha(float usual) const { return unit->attr & kObjSeeThrough ? 0.1f : usual; }
    // A mark goes when its object breaks, or is buried with what it stood in.
    bool stays(const MARKS &marks) const {
        return unit && (unit->attr & (kObjState | kObjNoHit)) == unit_stat &&
               !(unit->effect & kObjEffBreaking) && unit_index > marks.del_index;
    }
};

// ---- beams ----

struct _MK_EFF_BMRHIT_SYS {
    MK_HIT_KIND kind;
    MARK mark;
    uint32_t hit_sen_id;
    float ember = 1; // the mark's glow, which fades
};

// A burn mark mustn't stick out beyond the top of a wall.
bool mkEffBmrHit_IsEnableMakeBulHit(const MATRIX &surface, uint32_t sen_id) {
    return std::ranges::all_of(std::array{-30.f, 30.f}, [&](float x) {
        ISH_SENSOR sensor{{GmPlace(surface, {x, -30, 10}), GmPlace(surface, {x, -30, -10})}, sen_id};
        return giMapLineAtari(&sensor);
    });
}

bool mkEffBmrHit_Make(_MK_EFF_OBJ *obj, _MK_EFF_BMRHIT_SYS &work) {
    constexpr _MK_EFF_RING_SYS kSplash{
        MODEL_BEAM_SPLASH, mkUniform(1), mkUniform(0.1), {1, 1, 1, 2}, {-0.05, -0.05, -0.05, -0.1}, 2};
    const VECTOR pos = obj->prm.trans = mkPointIn(&obj->crd, {0, 0, 1});
    paxCrdSetYXZ(&obj->crd);
    if (work.kind != kHitSolid ||
        (work.mark.unit && !mkEffBmrHit_IsEnableMakeBulHit(mkFrame(pos, obj->prm.rotate), work.hit_sen_id)))
        work.mark.unit = nullptr;
    if (work.mark.unit)
        work.mark.leave(burns);

    if (work.kind == kHitGuard) {
        mkBurst(PTCL_SPARKS, pos, mkUniform(5.5));
        return true;
    }
    mkMakeRing(obj->prm, mkHitRing(MODEL_RING, mkUniform(10), 0.5));
    mkBurst(PTCL_HIT_FLASH, pos, work.kind == kHitGround ? VECTOR{4.5, 4.5, 2.5} : mkUniform(3.5));
    if (work.kind == kHitGround)
        mkBurst(PTCL_GROUND_HIT, pos, mkUniform(4), PTCLF_IMPORTANT);
    else if (work.kind == kHitWater)
        mkBurst(PTCL_SPLASH, pos, {2, 1.4, 4}, 0, kOutOfWater);
    else
        mkMakeRing(obj->prm, kSplash);
    return true;
}

void mkEffBmrHit_Main(_MK_EFF_OBJ *obj, _MK_EFF_BMRHIT_SYS &work) {
    if (!work.mark.stays(burns))
        obj->flg |= EFFF_FINISHED;
    work.ember -= 0.02f;
}

void mkEffBmrHit_Draw(_MK_EFF_OBJ *obj, _MK_EFF_BMRHIT_SYS &work) {
    if (!work.mark.unit)
        return;
    mkDrawModel(MODEL_BURN_MARK, &obj->crd, {1, 1, 1, work.mark.alpha(1)});
    if (work.ember > 0)
        mkDrawModel(MODEL_EMBER, mkFrame(mkPointIn(&obj->crd, {0, 0, 1}), obj->prm.rotate),
                    {1, 1, 1, work.ember});
}

// ---- machine guns ----

struct _MK_EFF_MACHINE_GUN_HIT_SYS {
    MK_HIT_KIND kind;
    MARK mark;
    bool dull;
};

bool mkEffMachineGunHit_Make(_MK_EFF_OBJ *obj, _MK_EFF_MACHINE_GUN_HIT_SYS &work) {
    const COORDPARAM place = obj->prm;
    if (work.kind == kHitWater) {
        work.mark.unit = nullptr;
        mkMakeRing(place, ripple(4));
        mkBurst(PTCL_SPRAY, place.trans, mkUniform(1.3));
        return true;
    }
    if (work.mark.unit) {
        work.mark.leave(holes);
        obj->prm = mkPlace(mkPointIn(&obj->crd, {0, 0, 1}), mkUniform(0.2), place.rotate);
    }
    if (work.kind == kHitGround && mkGroundHitKind(place.trans) == kHitGround)
        mkBurst(PTCL_SAND_HIT, place.trans, mkUniform(2));
    else
        mkBurst(work.dull ? PTCL_DARK_HIT_SMOKE : PTCL_HIT_SMOKE, place.trans, mkUniform(1.4));
    if (!work.dull) {
        constexpr _MK_EFF_RING_SYS kOnUnit{
            MODEL_RING, mkUniform(0.2), {0.2, 0.2}, {1, 0.8, 0.5, 2}, {-0.1, -0.08, -0.05, 0}};
        mkMakeRing(place, work.kind == kHitUnit ? kOnUnit : mkHitRing(MODEL_RING, mkUniform(1), 0.5));
        mkBurst(PTCL_HIT_FLASH, place.trans, mkUniform(0.4));
    }
    // They fly back out of the surface, along whose normal the place's z axis lies.
    const VECTOR back{-place.rotate.x, mkWrapAngle(place.rotate.y + kMkPi)};
    GmkMakeSpark(nullptr, mkPlace(place.trans, mkUniform(1), back),
                 {.num = 16, .col = kHitSparks, .spd_scl = 1.4, .sub_alpha = 40, .maxlen = 20, .minlen = 0});
    return true;
}

void mkEffMachineGunHit_Main(_MK_EFF_OBJ *obj, _MK_EFF_MACHINE_GUN_HIT_SYS &work) {
    if (!work.mark.stays(holes))
        obj->flg |= EFFF_FINISHED;
}

void mkEffMachineGunHit_Draw(_MK_EFF_OBJ *obj, _MK_EFF_MACHINE_GUN_HIT_SYS &work) {
    if (work.mark.unit)
        mkDrawModel(MODEL_HOLE, &obj->crd, {1, 1, 1, work.mark.alpha(0.8)});
}

// ---- shells and missiles ----

struct _MK_EFF_MSLBAZ_HIT_SYS {
    MK_HIT_KIND kind;
    float size;
};

bool mkEffMslBazHit_Make(_MK_EFF_OBJ *obj, _MK_EFF_MSLBAZ_HIT_SYS &work) {
    const VECTOR &pos = obj->prm.trans;
    switch (work.kind) {
    case kHitGround:
        mkBurst(PTCL_GROUND_HIT, pos, mkUniform(6), PTCLF_IMPORTANT);
        break;
    case kHitWater:
        mkBurst(PTCL_WATER_COLUMN, pos, {3, 1, 6}, PTCLF_IMPORTANT, kOutOfWater);
        break;
    case kHitCannon:
        mkMakeRing(obj->prm, {MODEL_RING, mkUniform(5), {1.2, 1.2}, {1, 1, 1, 1}, {-0.1, -0.1, -0.1, 0}});
        mkBurst(PTCL_DARK_HIT_SMOKE, pos, mkUniform(2.4));
        mkBurst(PTCL_HIT_FLASH, pos, mkUniform(1.5));
        GmkMakeSpark(
            nullptr, obj->prm,
            {.num = 32, .col = kHitSparks, .spd_scl = -1.5, .sub_alpha = 40, .maxlen = 30, .minlen = 10});
        break;
    default:
        mkBurst(PTCL_FIREBALL, pos, mkUniform(work.size), PTCLF_IMPORTANT);
    }
    obj->flg |= EFFF_FINISHED;
    return true;
}

// ---- streaks ----

constexpr int kMostStreaks = 32;

struct _MK_EFF_SPARK_SYS {
    _MK_EFF_SPARK data;
    _paxPriG4 *g4;
    VECTOR spd[kMostStreaks];
};

// Each streak is a kite, bright at its root and dark at one side.
bool mkEffSpark_MakePrimitive(_MK_EFF_OBJ *, _MK_EFF_SPARK_SYS &work) {
    _MK_EFF_SPARK &data = work.data;
    data.num = std::clamp(data.num, 1, kMostStreaks);
    work.g4 = _paxPriCreateG4(data.num, kMkPri3D);
    if (!work.g4)
        return false;
    const auto tilt = [&] { return 0.005f * (rand() % data.tilt_steps) - data.tilt_ofs; };
    const auto half_width = [] { return 0.01f * (rand() % 200) - 0.1f; };
    for (int i = 0; i < data.num; i++) {
        MATRIX turn;
        sceVu0UnitMatrix(turn);
        const float roll = 0.01f * (rand() % 314), yaw = tilt(), pitch = tilt();
        sceVu0RotMatrix(turn, turn, {pitch, yaw, roll});
        const float length = data.minlen + rand() % data.maxlen, a = half_width(), b = half_width();

        _paxPriG4 &quad = work.g4[i];
        quad.v0 = {0, 0, 0, 1};
        quad.v1 = GmPlace(turn, {a, b, -length / 2});
        quad.v2 = GmPlace(turn, {0, 0, -length});
        quad.v3 = GmPlace(turn, {-a, -b, -length / 2});
        quad.abr = kMkAdd;
        quad.c0 = data.col;
        quad.c1 = quad.c2 =
            mkColour({data.col.r / 2.f, data.col.g / 2.f, data.col.b / 2.f, data.col.a / 2.f});
        quad.c3 = {};
        work.spd[i] = quad.v2 * data.spd_scl;
    }
    return true;
}

void mkEffSpark_Main(_MK_EFF_OBJ *obj, _MK_EFF_SPARK_SYS &work) {
    uint8_t &alpha = work.data.col.a;
    if (alpha == 0) {
        obj->flg |= EFFF_FINISHED;
        return;
    }
    alpha = std::max(alpha - work.data.sub_alpha, 0);
    for (int i = 0; i < work.data.num; i++) {
        _paxPriG4 &quad = work.g4[i];
        quad.c0.a = alpha;
        quad.c1.a = quad.c2.a = alpha / 2;
        for (VECTOR *corner : {&quad.v0, &quad.v1, &quad.v2, &quad.v3})
            *corner = *corner + work.spd[i];
    }
}

void mkEffSpark_Draw(_MK_EFF_OBJ *obj, _MK_EFF_SPARK_SYS &work) {
    paxPriCoord(&obj->crd);
    paxPriAdd(work.g4, work.data.num);
}

template <class RECORD> void make_at(MK_KIND kind, const COORDPARAM &prm, const RECORD &record) {
    GmkMakeEffect(kind, &prm, nullptr, &record, nullptr);
}

} // namespace

void GmkMakeBmrHit(const VECTOR &pos, const VECTOR &nml, MK_HIT_KIND kind, ISH_OBJECT *unit,
                   uint32_t sen_id) {
    if (is_in_sight(pos, kRingsMargin))
        make_at(EFF_BMR_HIT, on_surface(pos, nml), _MK_EFF_BMRHIT_SYS{kind, {unit}, sen_id});
}

void GmkMakeMachineGunHit(const VECTOR &pos, const VECTOR &nml, MK_HIT_KIND kind, ISH_OBJECT *unit,
                          bool dull) {
    if (is_in_sight(pos, kRingsMargin))
        make_at(EFF_MACHINE_GUN_HIT, on_surface(pos, nml), _MK_EFF_MACHINE_GUN_HIT_SYS{kind, {unit}, dull});
}

void GmkMakeMslBazHit(const VECTOR &pos, float expscl, MK_HIT_KIND kind, float inflen, const VECTOR &nml) {
    if (is_in_sight(pos, kBlastsMargin))
        make_at(EFF_MSLBAZ_HIT, on_surface(pos, nml),
                _MK_EFF_MSLBAZ_HIT_SYS{kind, std::min(inflen, kLargestBlast) * expscl});
}

void GmkMakeFireball(const VECTOR &pos, float radius) {
    constexpr float kRadiusAtSizeOne = 40;
    make_at(EFF_MSLBAZ_HIT, on_surface(pos, {}),
            _MK_EFF_MSLBAZ_HIT_SYS{kHitSolid, radius / kRadiusAtSizeOne});
}

_MK_EFF_OBJ *GmkMakeSpark(COORDINATE *super, const COORDPARAM &prm, const _MK_EFF_SPARK &data) {
    return GmkMakeEffect(EFF_SPARK, &prm, super, &data, nullptr);
}

void GmkMakeValcanHit(const VECTOR &pos, const VECTOR &rot, _MK_EFF_SPARK streaks, MK_HIT_KIND kind) {
    if (!is_in_sight(pos, kRingsMargin))
        return;
    if (kind == kHitWater) {
        mkMakeRing(on_surface(pos, {0, -1, 0}), ripple(1));
        mkBurst(PTCL_SPRAY, pos, {0.4, 0.2, 0.4});
        return;
    }
    streaks.tilt_steps = 80;
    streaks.tilt_ofs = 0.2;
    make_at(EFF_VALCAN_HIT, mkPlace(pos, mkUniform(1), rot), streaks);
    if (kind == kHitUnit)
        mkBurst(PTCL_HIT_SMOKE, pos, mkUniform(1.2));
}

int mkEffBmrHit(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BMRHIT_SYS>(obj, proc,
                                             {.init = [] { burns = {kMostBurns}; },
                                              .proc_main = [] { burns.drop_oldest(); },
                                              .make = mkEffBmrHit_Make,
                                              .main = mkEffBmrHit_Main,
                                              .draw = mkEffBmrHit_Draw});
}

int mkEffMachineGunHit(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_MACHINE_GUN_HIT_SYS>(obj, proc,
                                                      {.init = [] { holes = {kMostHoles}; },
                                                       .proc_main = [] { holes.drop_oldest(); },
                                                       .make = mkEffMachineGunHit_Make,
                                                       .main = mkEffMachineGunHit_Main,
                                                       .draw = mkEffMachineGunHit_Draw});
}

int mkEffMslBazHit(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_MSLBAZ_HIT_SYS>(obj, proc, {.make = mkEffMslBazHit_Make});
}

int mkEffSpark(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_SPARK_SYS, _MK_EFF_SPARK>(
        obj, proc,
        {.make = mkEffSpark_MakePrimitive,
         .main = mkEffSpark_Main,
         .draw = mkEffSpark_Draw,
         .remove = [](_MK_EFF_OBJ *, _MK_EFF_SPARK_SYS &work) { paxPriRelease(work.g4); }});
}

int mkEffValcanHit(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffSpark(obj, proc);
}
