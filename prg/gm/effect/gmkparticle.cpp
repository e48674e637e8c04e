// The particle engine: the life of a particle and of a group, the two kinds that draw a group, and the two
// that hold the groups of a list together.
#include "prg/cmn/pax_tex.h"
#include "prg/gm/effect/gmkfiles.h"
#include "prg/gm/effect/gmkglow.h"
#include "prg/gm/effect/gmkgroups.h"
#include "prg/gm/effect/gmkkinds.h"
#include "prg/gm/field/field.h"
#include "prg/gm/unit_work.h"
#include <bit>

VECTOR gmk_particle_amb;
float gmk_ptcl_clip_max = 8000;
int gmk_particle_max;
uint64_t gmk_mkEffParticle01_nPtcl;

struct _MKPTCL01 {
    VECTOR pos, spd;
    VECTOR scl, sclspd; // half its width and height
    VECTOR col, csub;
    VECTOR alph;
    float grv, addgrv;
    uint32_t stat;
    bool kept, chosen; // thinning hasn't left it out of this frame; and the budget hasn't either
};

namespace {

// _MKPTCL01::stat. A particle with neither ALIVE nor SPENT waits to be born.
enum : uint32_t { ALIVE = 0x2, FADING = 0x4, SPENT = 0x8, LAST_LIFE = 0x10 };

constexpr int kLongestLife = 3 * 60 * kFramesPerSecond;

uint64_t ptcl_tex0[TEX_COUNT];
const char event_ptcl_reset = 0; // its address owns the particles of pattern events

// ---- a particle, and a group ----

std::span<_MKPTCL01> particles(const _MKPTCLGRP01 &grp) {
    return {static_cast<_MKPTCL01 *>(grp.ptcl), grp.ptcl ? size_t(grp.nptcl) : 0};
}

VECTOR draw_from(const _MKRANDFVECTOR &range) {
    VECTOR value;
    mkSetRandamFVector(value, &range);
    return value;
}

void clamp_rgb(VECTOR &col) {
    for (int c = 0; c < 3; c++)
        col[c] = std::clamp(col[c], 0.f, 255.f);
}

void mkPtcl01_Init(const _MKPTCLGRP01 &grp, _MKPTCL01 &p) {
    p.spd = draw_from(grp.ptcl_spd);
    p.pos = draw_from(grp.ptcl_pos);
    p.pos += grp.pos;
    p.pos.w = 1;
    p.scl = draw_from(grp.ptcl_scl) * .5f;
    p.sclspd = draw_from(grp.ptcl_sclspd) * .5f;
    p.col = draw_from(grp.ptcl_col);
    clamp_rgb(p.col);
    p.alph = draw_from(grp.ptcl_alph);
    p.col.w = p.alph[0];
    p.csub = draw_from(grp.ptcl_subcol);
    p.grv = draw_from(grp.ptcl_grv).y;
    p.addgrv = draw_from(grp.ptcl_addgrv).y;
    p.stat = grp.init_func == PTCL_BORN_ONCE ? ALIVE | LAST_LIFE : ALIVE;
}

void mkPtcl01_Main(const _MKPTCLGRP01 &grp, _MKPTCL01 &p) {
    if (grp.main_func == PTCL_GROUP_COLOUR)
        sceVu0CopyVectorXYZ(p.col, grp.ptcl_col.min);
    for (int c = 0; c < 3; c++) {
        p.pos[c] += p.spd[c] - grp.pos[c];
        p.col[c] -= p.csub[c];
    }
    clamp_rgb(p.col);
    p.scl.x += 3 * p.sclspd.x;
    p.scl.y += 3 * p.sclspd.y;
    p.pos.y += p.grv;
    p.grv += p.addgrv;

    float &alpha = p.col.w;
    if (!(p.stat & FADING)) {
        alpha += p.alph[2];
        if (alpha >= p.alph[1])
            p.stat |= FADING;
    } else if ((alpha -= p.alph[3]) <= 0) {
        alpha = 0;
        p.stat = p.stat & LAST_LIFE ? uint32_t{SPENT} : 0;
    }
}

void mkPtclGrp01_Init(_MKPTCLGRP01 &grp) {
    grp.ptcl_ofs = std::clamp(grp.ptcl_ofs, 0, grp.nptcl);
    grp.count = 0;
    for (_MKPTCL01 &p : particles(grp).first(grp.ptcl_ofs))
        mkPtcl01_Init(grp, p);
}

void mkPtclGrp01_Main(_MKPTCLGRP01 &grp) {
    int born = 0;
    for (_MKPTCL01 &p : particles(grp)) {
        if (p.stat & SPENT)
            continue;
        if (p.stat & ALIVE)
            mkPtcl01_Main(grp, p);
        else if (born++ < grp.ptcl_ofs)
            mkPtcl01_Init(grp, p);
    }
    grp.count++;
}

// ---- what both kinds of group have ----

struct Group {
    _MK_EFF_PTCLGRP01 data;
    _MKPTCLGRP01 grp;
    _paxPriGT4L *prim; // one for each particle
    bool lit;          // its quads take light
    MK_GLOW glow;
    // It has the emitter's place, scale and first rotation, and no parent.
    COORDPARAM prm_tmp;
    COORDINATE crd_tmp;
    // What is queued before the quads: their coordinate, and how each is turned to the camera.
    _paxPriCRD pCRD;
    _paxPriIROT pIRot;
    MATRIX mat_irot;
    int thin_cnt; // every one of so many particles is left out; 0: none
};

void change(Group &g) {
    mkChangeStructParam(&g.grp, mkPackChanges(g.data.pack), mkStructOfs_MKPTCLGRP01.data(), int(g.grp.count));
}

uint64_t any_texture(uint32_t xt) {
    for (int skip = std::rand() % std::popcount(xt); skip; skip--)
        xt &= xt - 1;
    return ptcl_tex0[std::countr_zero(xt)];
}

bool start(_MK_EFF_OBJ *obj, Group &g, int nptcl, bool changes, uint32_t quad_flags) {
    const _MKPTCLGRP01_PACK &pack = *g.data.pack;
    g.grp = pack.grp;
    g.grp.nptcl = nptcl;
    g.grp.ptcl = static_cast<_MKPTCL01 *>(nptcl > 0 ? mkMalloc(nptcl * sizeof(_MKPTCL01)) : nullptr);
    g.lit = pack.abr == kMkMix && !(pack.xt & kMkShining);
    if (g.lit)
        quad_flags |= kPriDLight | kPriPLight;
    g.prim = g.grp.ptcl ? _paxPriCreateGT4L(nptcl, quad_flags) : nullptr;
    if (!g.prim)
        return false;
    std::ranges::fill(particles(g.grp), _MKPTCL01{});
    g.grp.ptcl_pos.min += g.data.ofspos;
    if (pack.tcnt == 1) {
        const VECTOR at = mkWorldPos(&obj->crd), dust = giGetGroundDust(at.x, at.z);
        for (int c = 0; c < 3; c++)
            g.grp.ptcl_col.min[c] *= dust[c] / 128;
    }
    if (changes)
        change(g);
    mkPtclGrp01_Init(g.grp);
    for (_paxPriGT4L &quad : std::span(g.prim, nptcl)) {
        mkSetTexture(quad, any_texture(pack.xt), uint64_t{pack.abr_fix} << 32 | pack.abr);
        quad.rmat_idx = 0;
    }
    g.prm_tmp = obj->prm;
    g.prm_tmp.trans = g.grp.last_pos = mkWorldPos(&obj->crd);
    paxCrdInit(nullptr, &g.crd_tmp, &g.prm_tmp);
    paxCrdSetYXZ(&g.crd_tmp);
    _paxPriInitCRD(&g.pCRD, 1, 0);
    _paxPriInitIROT(&g.pIRot, 1, 0);
    sceVu0UnitMatrix(g.mat_irot);
    g.pIRot.num = 1;
    g.pIRot.pMat = &g.mat_irot;
    return true;
}

void free_group(_MK_EFF_OBJ *, Group &g) {
    mkFree(g.grp.ptcl);
    paxPriRelease(g.prim);
}

// Particles are kept in the emitter's own space: to stay behind, they go back by what it has moved.
void note_movement(Group &g, const VECTOR &emitter, const VECTOR &scale) {
    for (int c = 0; c < 3; c++)
        g.grp.pos[c] = scale[c] != 0 ? (emitter[c] - g.grp.last_pos[c]) / scale[c] : 0;
}

bool all_spent(const Group &g) {
    return std::ranges::all_of(particles(g.grp), [](const _MKPTCL01 &p) { return p.stat & SPENT; });
}

void last_lives(Group &g) {
    g.grp.init_func = PTCL_BORN_ONCE;
    for (_MKPTCL01 &p : particles(g.grp))
        p.stat |= LAST_LIFE;
}

// The player looks past his machine at his target. What drifts on that line, up to a little beyond the
// machine, is thin there; a wide puff turns thin by degrees as it drifts in.
float thin_in_view(const VECTOR &at, float size) {
    constexpr float kBeyond = 350, kHalfWidth = 70, kEdge = 120, kThin = 0.25f;
    const _CTRL_CAMERA *cam = mkInPlay() ? GmCtrlCameraWork : nullptr;
    if (!cam || !cam->ctrlwz)
        return 1;
    const WZ_LOCK &bns = cam->ctrlwz->bns;
    const VECTOR way = at - cam->world_pos, ahead = bns.flag & kLockedOn
                                                        ? GmUnit(bns.pos - cam->world_pos)
                                                        : GmFacing(cam->world_ang.y, -cam->world_ang.x);
    const float along = sceVu0Dot(way, ahead), beyond = along - cam->radius - kBeyond;
    if (along < 0 || beyond >= size)
        return 1;
    const float aside = GmLength(way - ahead * along) - size - kHalfWidth;
    const float outside = std::max(aside / std::max(kEdge, size), (beyond / size + 1) / 2);
    return std::lerp(kThin, 1.f, std::clamp(outside, 0.f, 1.f));
}

// A puff is round: towards its corners it looks away from the middle. `length` makes up for the group's
// scale.
void set_normals(_paxPriGT4L &quad, float length) {
    const float aside = .62f * length, ahead = -.48f * length;
    quad.n0 = {-aside, -aside, ahead, 0};
    quad.n1 = {aside, -aside, ahead, 0};
    quad.n2 = {-aside, aside, ahead, 0};
    quad.n3 = {aside, aside, ahead, 0};
}

// The light of all its flames together.
void shine(const Group &g, const MATRIX &world) {
    VECTOR middle = {};
    float alpha = 0, widest = 0;
    for (const _MKPTCL01 &p : particles(g.grp))
        if (p.chosen && p.stat & ALIVE) {
            middle += p.pos * p.col.w;
            alpha += p.col.w;
            widest = std::max(widest, p.scl.x);
        }
    constexpr float kFull = 256; // two flames that hide what is behind them
    if (alpha > 0)
        mkAddFlame(GmPlace(world, middle * (1 / alpha)), widest * GmLength(world[0]),
                   std::min(alpha / kFull, 1.f));
}

void queue(Group &g, COORDINATE *crd, const VECTOR &tint) {
    _paxPriGT4L *quad = g.prim;
    MATRIX world;
    paxCrdGetLw(crd, &world);
    const float size = GmLength(world[0]);
    for (const _MKPTCL01 &p : particles(g.grp)) {
        if (!p.chosen || !(p.stat & ALIVE) || p.scl.x <= 0 || p.scl.y <= 0) {
            quad++->flg &= ~kPriDrawn;
            continue;
        }
        VECTOR col;
        sceVu0AddVector(col, p.col, tint);
        col.w *= thin_in_view(GmPlace(world, p.pos), p.scl.x * size);
        mkSetColour(*quad, col);
        mkSetCorners(*quad, p.scl.x, p.scl.y);
        if (g.lit)
            set_normals(*quad, 1 / size);
        quad->pos = p.pos;
        quad++->flg |= kPriDrawn;
    }
    if (g.data.pack->xt & kMkFlames)
        shine(g, world);
    if (g.lit)
        mkQueueGlow(g.glow, world[3]);
    g.pCRD.pCrd = crd;
    paxPriAdd(&g.pCRD, 1);
    paxPriAdd(&g.pIRot, 1);
    paxPriAdd(g.prim, g.grp.nptcl);
}

constexpr uint32_t kQuadFlags = kMkPri3D | kPriOffset | kPriRotate;

// ---- the group that the game uses: it shares the budget, and is thinned and culled ----

// Of a row of things, takes a share that is spread evenly along it.
struct Share {
    float rate, sum = 0;
    bool takes_next() {
        const bool takes = (sum += rate) >= 1;
        sum -= takes;
        return takes;
    }
};

void mkParticle01_ProcInit() {
    for (int i = 0; i < TEX_COUNT; i++) {
        char key[16];
        std::snprintf(key, sizeof key, "EPTCL%02d", i);
        ptcl_tex0[i] = paxTexGetFlameTexture(key);
    }
    gmk_mkEffParticle01_nPtcl = 0;
    gmk_particle_max = kMkParticlesOfScene;
    mkStepGlow(); // A scene may draw before the first step.
}

void mkParticle01_ProcMain() {
    mkStepGlow();
    const int in_battle = GmStage->effects.few_particles ? kMkParticlesOfBattle / 2 : kMkParticlesOfBattle;
    gmk_particle_max = mkInPlay() ? in_battle : kMkParticlesOfScene;
}

bool mkParticle01_Make(_MK_EFF_OBJ *obj, Group &g) {
    const uint32_t flg = g.data.flg;
    int nptcl = g.data.pack->grp.nptcl;
    if (flg & PTCLF_RATE)
        nptcl = int(float(nptcl) * g.data.rmrate);
    if (gmk_mkEffParticle01_nPtcl >= uint64_t(gmk_particle_max))
        nptcl = 1;
    if (GmStage->effects.few_particles && !(flg & PTCLF_IMPORTANT))
        nptcl /= 2;
    const bool made =
        start(obj, g, nptcl, !(flg & PTCLF_NO_CHANGES), flg & PTCLF_FOG ? kQuadFlags | kPriFog : kQuadFlags);
    gmk_mkEffParticle01_nPtcl += particles(g.grp).size();
    return made;
}

void mkParticle01_Delete(_MK_EFF_OBJ *obj, Group &g) {
    gmk_mkEffParticle01_nPtcl -= particles(g.grp).size();
    free_group(obj, g);
}

void mkParticle01_DemandFinish(_MK_EFF_OBJ *, Group &g) {
    last_lives(g);
    for (_MKPTCL01 &p : particles(g.grp))
        if (!p.chosen)
            p.stat = SPENT;
    if (!(g.data.flg & PTCLF_KEEPS_FOLLOWING))
        g.data.flg |= PTCLF_STAYS;
}

void face_camera(Group &g) {
    const uint32_t flg = g.data.flg;
    const VECTOR &cam = Cmn_Cam_Ang;
    MATRIX &m = g.mat_irot;
    sceVu0UnitMatrix(m);
    if (flg & PTCLF_UPRIGHT) {
        g.prm_tmp.rotate.y = cam.y;
        sceVu0RotMatrixX(m, m, cam.x);
    } else if (flg & PTCLF_FACING) {
        sceVu0RotMatrixX(m, m, cam.x);
        sceVu0RotMatrixY(m, m, cam.y);
    } else if (flg & PTCLF_TUMBLED) {
        sceVu0RotMatrixX(m, m, cam.y + cam.x);
        sceVu0RotMatrixY(m, m, cam.z);
    }
    if (flg & PTCLF_TUMBLED)
        paxCrdSetZXY(&g.crd_tmp);
    else
        paxCrdSetYXZ(&g.crd_tmp);
}

void thin_out(Group &g) {
    constexpr float kNear = 1000;
    const float distance = mkGetDistanceXZ(g.grp.last_pos, Cmn_Cam_Pos);
    if (g.data.flg & PTCLF_THIN_NEAR && !g.thin_cnt && distance <= kNear)
        g.thin_cnt = std::max(2, int(distance) / 32);
    Share far{g.data.flg & PTCLF_THIN_FAR ? mkParticle01_GetFarThinRate(distance) : 1};
    for (int i = 0; _MKPTCL01 & p : particles(g.grp)) {
        const bool too_near = g.thin_cnt && i++ % g.thin_cnt == 0;
        p.chosen = p.kept = far.takes_next() && !too_near && !(p.stat & SPENT);
    }
}

void mkParticle01_Main(_MK_EFF_OBJ *obj, Group &g) {
    if (obj->flg & EFFF_FINISHED)
        return;
    const uint32_t flg = g.data.flg;
    const VECTOR emitter = flg & PTCLF_STAYS ? g.grp.last_pos : mkWorldPos(&obj->crd);
    g.prm_tmp.trans = emitter;
    g.prm_tmp.scale = obj->prm.scale;
    face_camera(g);
    if (!(flg & PTCLF_CARRIED))
        note_movement(g, emitter, obj->prm.scale);
    if (!(flg & PTCLF_FROZEN)) {
        if (!(flg & PTCLF_NO_CHANGES))
            change(g);
        mkPtclGrp01_Main(g.grp);
    }
    g.grp.last_pos = emitter;
    thin_out(g);
    if (all_spent(g))
        obj->flg |= EFFF_FINISHED;
    else if (obj->frm >= kLongestLife && !(flg & PTCLF_ALWAYS))
        mkParticle01_DemandFinish(obj, g);
}

void mkParticle01_Draw(_MK_EFF_OBJ *obj, Group &g) {
    const uint32_t flg = g.data.flg;
    if (!(flg & (PTCLF_DRAWN_BEHIND | PTCLF_ALWAYS)) && !mkCheckCamArea(Cmn_Cam_Pos, g.grp.last_pos))
        return;
    Share budget{float(mkParticle01_ReqPtclDispNum(g.grp.nptcl)) / float(g.grp.nptcl)};
    for (_MKPTCL01 &p : particles(g.grp))
        p.chosen = p.kept && budget.takes_next();
    VECTOR tint;
    sceVu0ScaleVector(tint, gmk_particle_amb, 128);
    queue(g, flg & (PTCLF_UPRIGHT | PTCLF_FACING | PTCLF_TUMBLED) ? &g.crd_tmp : &obj->crd, tint);
}

// ---- the plain group: all of it is drawn, always ----

constexpr uint32_t kPlainInWorld = PLAINF_WHOLE_FACING | PLAINF_IN_WORLD | PLAINF_UPRIGHT;

void mkEffParticle_Main(_MK_EFF_OBJ *obj, Group &g) {
    const VECTOR emitter = g.prm_tmp.trans = mkWorldPos(&obj->crd);
    change(g);
    mkPtclGrp01_Main(g.grp);
    if (g.data.flg & PLAINF_LEFT_BEHIND)
        note_movement(g, emitter, obj->prm.scale);
    g.grp.last_pos = emitter;
    if (all_spent(g))
        obj->flg |= EFFF_FINISHED;
}

void mkEffParticle_Draw(_MK_EFF_OBJ *obj, Group &g) {
    const uint32_t flg = g.data.flg;
    const VECTOR &cam = Cmn_Cam_Ang;
    if (flg & PLAINF_WHOLE_FACING)
        g.prm_tmp.rotate = cam;
    else if (flg & PLAINF_UPRIGHT)
        g.prm_tmp.rotate.y = cam.y;
    paxCrdSetYXZ(&g.crd_tmp);
    COORDINATE *const crd = flg & kPlainInWorld ? &g.crd_tmp : &obj->crd;
    if (flg & (PLAINF_FACING | PLAINF_UPRIGHT)) {
        VECTOR own;
        paxCrdGetLw(crd, nullptr);
        MATRIX &m = g.mat_irot = crd->workm;
        for (int axis = 0; axis < 3; axis++)
            sceVu0Normalize(m[axis], m[axis]);
        mkCalcMat2AngYXZ(own, m);
        sceVu0UnitMatrix(m);
        sceVu0RotMatrixZ(m, m, cam.z);
        sceVu0RotMatrixX(m, m, cam.x);
        sceVu0RotMatrixY(m, m, cam.y - own.y);
        sceVu0RotMatrixX(m, m, -own.x);
        sceVu0RotMatrixZ(m, m, -own.z);
    }
    for (_MKPTCL01 &p : particles(g.grp))
        p.chosen = true;
    queue(g, crd, {});
}

void mkEffParticle_DemandFinish(_MK_EFF_OBJ *obj, Group &g) {
    last_lives(g);
    if (g.data.flg & PLAINF_STAYS_AT_END) {
        obj->crd.super = nullptr;
        obj->prm.trans = g.grp.last_pos;
        paxCrdUpdate(&obj->crd);
    }
}

// ---- a list: one group for each pack, beside it under the same parent and owner ----

struct List {
    _MK_EFF_PTCLGRP01_ARRAY_SYS data;
    int nptn;
    int ref_index[kMkPacksOfList];

    std::span<int> groups() { return {ref_index, size_t(nptn)}; }
};

bool make_groups(_MK_EFF_OBJ *obj, List &list, MK_KIND kind) {
    const _MK_EFF_PTCLGRP01_ARRAY_SYS &data = list.data;
    if (size_t(data.list) >= gmk_particle_list.size())
        return false;
    for (const _MKPTCLGRP01_PACK *pack : gmk_particle_list[data.list]) {
        const _MK_EFF_PTCLGRP01 group{pack, data.flg_ptcl, data.ofspos, data.rmrate};
        list.ref_index[list.nptn++] =
            mkEffHandle(GmkMakeEffect(kind, &obj->prm, obj->crd.super, &group, obj->addr));
    }
    return true;
}

template <class ACT> void for_live_groups(List &list, ACT act) {
    for (const int index : list.groups())
        if (_MK_EFF_OBJ *group = mkEffFindObject2(index))
            act(group);
}

void wait_for_groups(_MK_EFF_OBJ *obj, List &list) {
    while (list.nptn && !mkEffFindObject2(list.groups().back()))
        list.nptn--;
    if (!list.nptn)
        obj->flg |= EFFF_FINISHED;
}

void finish_groups(_MK_EFF_OBJ *, List &list) {
    std::ranges::for_each(list.groups(), mkEffDemandFinish);
}

bool mkParticle01Array_Make(_MK_EFF_OBJ *obj, List &list) {
    constexpr float kMargin = 100;
    if (mkInPlay() && !(list.data.flg_ptcl & PTCLF_ALWAYS)) {
        const VECTOR pos = mkWorldPos(obj->crd.super ? obj->crd.super : &obj->crd);
        if (!giClipEffectCalc(pos, kMargin, gmk_ptcl_clip_max))
            return false;
    }
    return make_groups(obj, list, EFF_PARTICLE01);
}

template <class RECOLOUR> int recolour(_MK_EFF_OBJ *obj, RECOLOUR recolour) {
    if (List *list = mkEffLiveWork<List>(obj, EFF_PARTICLE01_ARRAY))
        for_live_groups(*list, [&](_MK_EFF_OBJ *group) {
            _MKPTCLGRP01 &grp = mkEffWork<Group>(group).grp;
            recolour(grp.ptcl_col.min);
            for (_MKPTCL01 &p : particles(grp)) {
                recolour(p.col);
                clamp_rgb(p.col);
            }
        });
    return 0;
}

_MK_EFF_OBJ *coloured(_MK_EFF_OBJ *obj, const _MK_EFF_PARTICLE &data) {
    if (data.bChangeColor == 1)
        mkEffParticle01Array_ChangeColor(obj, data.chgcol);
    if (data.bOffsetColor == 1)
        mkEffParticle01Array_OffsetColor(obj, data.ofscol);
    return obj;
}

_MK_EFF_OBJ *make_in_world(COORDINATE *super, COORDPARAM prm, const _MK_EFF_PARTICLE &data, uint32_t flg) {
    if (size_t(data.num) >= std::size(make_explosion_table))
        return nullptr;
    if (super) {
        prm.trans += mkWorldPos(super);
        prm.rotate = {};
    }
    return coloured(mkMakeParticle(nullptr, &prm, {}, make_explosion_table[data.num], flg), data);
}

} // namespace

int mkParticle01_ReqPtclDispNum(int num) {
    const float share =
        float(num) * float(gmk_particle_max) / float(std::max<uint64_t>(gmk_mkEffParticle01_nPtcl, 1));
    return std::max(1, int(std::min(share, float(num))));
}

float mkParticle01_GetFarThinRate(float dist) {
    constexpr float kAll = 5000, kNone = 10500;
    return std::clamp((kNone - dist) / (kNone - kAll), 0.f, 1.f);
}

int mkEffParticle01(_MK_EFF_OBJ *obj, uint32_t proc) {
    return mkEffDispatch<Group, _MK_EFF_PTCLGRP01>(obj, proc,
                                                   {.init = mkParticle01_ProcInit,
                                                    .proc_main = mkParticle01_ProcMain,
                                                    .make = mkParticle01_Make,
                                                    .main = mkParticle01_Main,
                                                    .draw = mkParticle01_Draw,
                                                    .remove = mkParticle01_Delete,
                                                    .finish = mkParticle01_DemandFinish});
}

int mkEffParticle01Array(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto remove = [](_MK_EFF_OBJ *, List &list) {
        for_live_groups(list, [](_MK_EFF_OBJ *group) { group->flg |= EFFF_FINISHED; });
    };
    constexpr auto show = [](_MK_EFF_OBJ *, List &list, bool on) {
        for (const int index : list.groups())
            mkEffShow(index, on);
    };
    return mkEffDispatch<List, _MK_EFF_PTCLGRP01_ARRAY_SYS>(obj, proc,
                                                            {.make = mkParticle01Array_Make,
                                                             .main = wait_for_groups,
                                                             .remove = remove,
                                                             .finish = finish_groups,
                                                             .show = show});
}

int mkEffParticle(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto make = [](_MK_EFF_OBJ *obj, Group &g) {
        return start(obj, g, g.data.pack->grp.nptcl, true, kQuadFlags);
    };
    return mkEffDispatch<Group, _MK_EFF_PTCLGRP01>(obj, proc,
                                                   {.persistent = true,
                                                    .make = make,
                                                    .main = mkEffParticle_Main,
                                                    .draw = mkEffParticle_Draw,
                                                    .remove = free_group,
                                                    .finish = mkEffParticle_DemandFinish});
}

int mkEffPtclArray(_MK_EFF_OBJ *obj, uint32_t proc) {
    constexpr auto make = [](_MK_EFF_OBJ *obj, List &list) { return make_groups(obj, list, EFF_PARTICLE); };
    return mkEffDispatch<List, _MK_EFF_PTCLGRP01_ARRAY_SYS>(
        obj, proc, {.persistent = true, .make = make, .main = wait_for_groups, .finish = finish_groups});
}

// ---- makers ----

_MK_EFF_OBJ *mkMakeParticle(COORDINATE *super, const COORDPARAM *prm, const VECTOR &ofs, int index,
                            uint32_t flg, float rate, const void *addr) {
    const _MK_EFF_PTCLGRP01_ARRAY_SYS data{index, flg, ofs, rate};
    return GmkMakeEffect(EFF_PARTICLE01_ARRAY, prm, super, &data, addr);
}

_MK_EFF_OBJ *GmkMakeParticle(const VECTOR &pos, float scl, int id) {
    const COORDPARAM prm = mkPlace(pos, {scl, scl, scl, 1});
    return mkMakeParticle(nullptr, &prm, {}, id - 1, PTCLF_UPRIGHT);
}

int mkEffParticle01Array_ChangeColor(_MK_EFF_OBJ *obj, const VECTOR &col) {
    return recolour(obj, [&](VECTOR &old) {
        sceVu0CopyVectorXYZ(old, col);
        clamp_rgb(old);
    });
}

int mkEffParticle01Array_OffsetColor(_MK_EFF_OBJ *obj, const VECTOR &col) {
    return recolour(obj, [&](VECTOR &old) { old += col; });
}

_MK_EFF_OBJ *GmkEvent_Particle(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_PARTICLE *data) {
    const uint32_t flg =
        (data->bFrontAxis == 1 ? PTCLF_BURST : PTCLF_FACING) | (data->bFog == 1 ? uint32_t{PTCLF_FOG} : 0);
    return coloured(mkMakeParticle(super, prm, {}, data->num, flg, 0, &event_ptcl_reset), *data);
}

void GmkEvent_ResetParticle() {
    mkEffDeleteObject3(&event_ptcl_reset);
}

_MK_EFF_OBJ *GmkMakeExplosion(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_EXPLOSION *data) {
    return make_in_world(super, *prm, *data, PTCLF_BURST);
}

_MK_EFF_OBJ *GmkMakeSmoke(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_SMOKE *data) {
    return make_in_world(super, *prm, *data, PTCLF_FACING);
}
