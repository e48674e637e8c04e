// The flash with which a charged shot strikes, a ring and a ball, and the pressure wave of the greatest
// blasts, half a ball. They are shapes of primitives, which swell and fade.
#include "prg/gm/weapon/gmkhit.h"
#include "prg/gm/weapon/gmkkinds.h"
#include <algorithm>
#include <utility>

namespace {

constexpr _MK_PIPE kRing{33, 0.2, 0.1, 0};
constexpr _MK_SPHERE kBall{12, 1.5, 1.5, 6};
constexpr _MK_HALFSPHERE kDome{16, 1.5, 1.5, 5};

_MK_PIPE_SYS *bullet_hit_ring_sys;
_MK_SPHERE_SYS *bullet_hit_sphere_sys, *pressure_wave_sys;

struct _MK_EFF_BULLET_HIT_SYS {
    _MK_EFF_BULLET_HIT data;
    _MK_PIPE_SYS *ring;
    _MK_SPHERE_SYS *sphere;
    float ring_spd = 12, sphere_spd = 1.4, alpha = 240;
    COORDPARAM prm_ring = mkPlace({}, {}), prm_sphere = mkPlace({}, {});
    COORDINATE crd_ring, crd_sphere;
};

void GmkBulletHit_Init() {
    bullet_hit_ring_sys = mkCreatePrimPipeGT(&kRing, "ERING00");
    bullet_hit_sphere_sys = mkCreatePrimSphereGT(&kBall, "EEXPLD03");
    pressure_wave_sys = mkCreatePrimHalfSphereGT(&kDome, "EEXPLD03");
}

void GmkBulletHit_Release() {
    mkReleasePrimPipeGT(std::exchange(bullet_hit_ring_sys, nullptr));
    mkReleasePrimSphereGT(std::exchange(bullet_hit_sphere_sys, nullptr));
    mkReleasePrimSphereGT(std::exchange(pressure_wave_sys, nullptr));
}

bool GmkBulletHit_Make(_MK_EFF_OBJ *obj, _MK_EFF_BULLET_HIT_SYS &work) {
    work.sphere = mkCreatePrimSphereGT_Copy(work.data.wave ? pressure_wave_sys : bullet_hit_sphere_sys);
    work.ring = work.data.wave ? nullptr : mkCreatePrimPipeGT_Copy(bullet_hit_ring_sys);
    if (!work.sphere || !(work.ring || work.data.wave))
        return false;
    paxCrdInit(&obj->crd, &work.crd_ring, &work.prm_ring);
    paxCrdInit(&obj->crd, &work.crd_sphere, &work.prm_sphere);
    obj->prm.scale = obj->prm.scale * 2;
    if (!work.data.wave)
        GmkMakeParticle(obj->prm.trans, 2.4, PTCL_HIT_FLASH + 1);
    return true;
}

void GmkBulletHit_Main(_MK_EFF_OBJ *obj, _MK_EFF_BULLET_HIT_SYS &work) {
    if (work.alpha <= 0)
        obj->flg |= EFFF_FINISHED;
    work.alpha -= 16;
    work.prm_ring.scale = work.prm_ring.scale + mkUniform(work.ring_spd);
    work.ring_spd += 1.4f;
    work.prm_sphere.scale = work.prm_sphere.scale + mkUniform(work.sphere_spd);
    work.sphere_spd = std::max(work.sphere_spd - 0.1f, 0.f);
    if (!work.data.wave)
        work.prm_sphere.trans.z += 0.2f;
}

// Where the camera is, in an object that is as large along all its axes.
VECTOR eye_in(const COORDINATE &crd) {
    const MATRIX &lw = crd.workm;
    const VECTOR way = Cmn_Cam_Pos - lw[3];
    const float square = sceVu0Dot(lw[0], lw[0]);
    return VECTOR{sceVu0Dot(lw[0], way), sceVu0Dot(lw[1], way), sceVu0Dot(lw[2], way)} * (1 / square);
}

template <class PRIMITIVE> void add(std::span<PRIMITIVE> shape, auto colour_at) {
    for (PRIMITIVE &p : shape) {
        p.c0 = colour_at(p.v0), p.c1 = colour_at(p.v1), p.c2 = colour_at(p.v2);
        if constexpr (requires { p.c3; })
            p.c3 = colour_at(p.v3);
    }
    paxPriAdd(shape.data(), int(shape.size()));
}

void GmkBulletHit_Draw(_MK_EFF_OBJ *obj, _MK_EFF_BULLET_HIT_SYS &work) {
    const auto place = [](COORDINATE *crd) {
        paxCrdSet(crd);
        paxPriCoord(crd);
    };
    const auto even = [&](float red, float green, float blue) {
        return [colour = mkColour({red, green, blue, work.alpha})](const VECTOR &) { return colour; };
    };
    const _MK_SPHERE &ball = work.sphere->dat;
    const std::span top(work.sphere->top, ball.ver_num);
    const std::span center(work.sphere->center, ball.ver_num * (ball.ring_num - 1));
    paxCrdSetYXZ(&obj->crd);
    if (!work.data.wave) {
        place(&work.crd_ring);
        add(std::span(work.ring->prim, work.ring->dat.ver_num), even(240, 200, 140));
        place(&work.crd_sphere);
        add(top, even(240, 140, 140));
        add(std::span(work.sphere->btm, ball.ver_num), even(240, 140, 140));
        return add(center, even(240, 100, 100));
    }
    // A wave is clear, and shows where one looks along it.
    place(&work.crd_sphere);
    paxCrdGetLw(&work.crd_sphere, nullptr);
    const auto along = [&, eye = eye_in(work.crd_sphere)](const VECTOR &corner) {
        const float facing = std::fabs(sceVu0Dot(GmUnit(corner), GmUnit(corner - eye)));
        return mkColour({200, 215, 225, work.alpha * (1 - facing) * (1 - facing)});
    };
    add(top, along);
    add(center, along);
}

void GmkBulletHit_Delete(_MK_EFF_OBJ *, _MK_EFF_BULLET_HIT_SYS &work) {
    mkReleasePrimPipeGT_Copy(work.ring);
    mkReleasePrimSphereGT_Copy(work.sphere);
}

} // namespace

void GmkMakeBulletHit(const VECTOR &pos, const VECTOR &dir) {
    const COORDPARAM prm = mkPlace(pos, mkUniform(1.3), mkAnglesOf(dir * -1));
    const _MK_EFF_BULLET_HIT flash{false};
    GmkMakeEffect(EFF_BULLET_HIT, &prm, nullptr, &flash, nullptr);
}

int GmkBulletHit(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<_MK_EFF_BULLET_HIT_SYS, _MK_EFF_BULLET_HIT>(obj, proc,
                                                                     {.init = GmkBulletHit_Init,
                                                                      .release = GmkBulletHit_Release,
                                                                      .make = GmkBulletHit_Make,
                                                                      .main = GmkBulletHit_Main,
                                                                      .draw = GmkBulletHit_Draw,
                                                                      .remove = GmkBulletHit_Delete});
}
