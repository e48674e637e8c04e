// The list of live effects and the passes over it; the lights and the shared models.
#include "console/machine.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/pax_crt.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/px3.h"
#include "prg/gm/effect/gmkfiles.h"
#include "prg/gm/effect/gmkkinds.h"
#include <utility>

_MK_EFF_OBJ *eff_obj_array;
MK_DISPATCHER *gmk_eff_func_tbl[EFF_KINDS];
_MK_LIGHT gmkLight;
_paxPx3OBJ *gmkPx3Obj;
_MK_HOOKS gmkHooks;
bool gmk_eff_closing;

namespace {

constexpr _MK_HOOKS::Kind kOwnKinds[] = {
    {EFF_PARTICLE, mkEffParticle},
    {EFF_PTCL_ARRAY, mkEffPtclArray},
    {EFF_PARTICLE01, mkEffParticle01},
    {EFF_PARTICLE01_ARRAY, mkEffParticle01Array},
    {EFF_EVENT, mkEffEvent},
    {EFF_BREAK_FIELD_OBJECT, mkEffBreakFieldObject},
    {EFF_CUT_IN, mkEffCutIn},
    {EFF_TEX_ANIM, mkEffTexAnim},
    {EFF_BURNER, mkEffBurner},
    {EFF_VISLENT, mkEffVisLent},
    {EFF_WZ_DMG, mkEffWZDmg},
    {EFF_FLARE_BOMB, mkEffFlareBomb},
    {EFF_RING, mkEffRing},
    {EFF_LENS_FLARE, mkEffLensFlare},
    {EFF_SAND_SMOKE, mkEffSandSmoke},
    {EFF_SORENNA, mkEffSorenna},
    {EFF_DECORATE_WZ, mkEffDecorateWZ},
    {EFF_TERMEK, mkEffTermek},
    {EFF_TAV_EYE, mkEffTavEye},
    {EFF_VYRE, mkEffVYRE},
    {EFF_PIECE, mkEffPiece},
};

int eff_obj_index; // the next handle

// The step of one object may delete any other, so the pass keeps its place here, where unlinking sees to it.
_MK_EFF_OBJ *stepping, *next_to_step;

int send(_MK_EFF_OBJ *obj, MK_COMMAND proc) {
    return gmk_eff_func_tbl[obj->id](obj, proc);
}

void tell_all_kinds(MK_COMMAND proc) {
    for (MK_DISPATCHER *dispatcher : gmk_eff_func_tbl)
        if (dispatcher)
            dispatcher(nullptr, proc);
}

// Unlink and delete. The object whose step is running is only marked, and goes when that returns.
bool mkEffDeleteObject(_MK_EFF_OBJ **link) {
    _MK_EFF_OBJ *const obj = *link;
    if (obj == stepping) {
        obj->flg |= EFFF_FINISHED;
        return false;
    }
    *link = obj->next;
    if (next_to_step == obj)
        next_to_step = obj->next;
    send(obj, EFFP_DELETE);
    mkEffLetGo(obj, sizeof *obj);
    mkFree(obj);
    return true;
}

// A deletion may make and delete other objects, so the search starts again after each.
template <class WHICH> void delete_all(WHICH which) {
    for (_MK_EFF_OBJ **link = &eff_obj_array; *link;)
        link = which(**link) && mkEffDeleteObject(link) ? &eff_obj_array : &(*link)->next;
}

// Effects fog as the field does, whoever changes that.
void mkEffSetWinEnv() {
    const _paxCrtWIN *pWinMain = paxWinGetPointer(kMkMainWindow);
    _paxCrtWIN *pWinNear = paxWinGetPointer(kMkNearWindow);
    pWinNear->fog_near = pWinMain->fog_near;
    pWinNear->fog_far = pWinMain->fog_far;
    pWinNear->fog_col = pWinMain->fog_col;
    pWinNear->cls = pWinMain->cls;
}

void GmkInitEffectTable() {
    for (const auto kinds : {std::span<const _MK_HOOKS::Kind>(kOwnKinds), gmkHooks.kinds})
        for (const auto &[id, dispatcher] : kinds)
            gmk_eff_func_tbl[id] = dispatcher;
    tell_all_kinds(EFFP_PROC_INIT);
}

// The first two directional lights are the window's. All point lights start dark.
void mkInitEffectLight() {
    constexpr uint32_t kOwn = kPx3LightOwn << kMkOwnLight;
    gmkLight = {paxPx3CreateDLgt(kPx3LightWindow | kPx3LightWindow << 1 | kOwn),
                paxPx3CreatePLgt(kOwn),
                paxPx3CreateMultiPLgt(kMkLights),
                {}};
    if (!gmkLight.dlgt || !gmkLight.plgt_super || !gmkLight.mplgt)
        machine::stop("no memory for the effects' lights");
    paxPx3Bind(gmkLight.plgt_super, gmkLight.mplgt);
}

void init_models(uint32_t px3_eff_obj) {
    paxPx3MappingModel(px3_eff_obj, nullptr);
    gmkPx3Obj = paxPx3CreateObjs(px3_eff_obj, MODEL_COUNT, 1);
    if (!gmkPx3Obj)
        machine::stop("no memory for the effects' models");
    for (int i = 0; i < MODEL_COUNT; i++) {
        paxPx3InitObj(&gmkPx3Obj[i], i, kPx3Shown | kPx3Clip);
        gmkPx3Obj[i].abr = kMkAdd;
    }
    gmkPx3Obj[MODEL_FOOTPRINT].abr = gmkPx3Obj[MODEL_CLAW_PRINT].abr = kMkDarken;
    gmkPx3Obj[MODEL_HOLE].abr = gmkPx3Obj[MODEL_BURN_MARK].abr = kMkMix;
    gmkPx3Obj[MODEL_HOLE].flg |= kPx3Fog;
    gmkPx3Obj[MODEL_BURN_MARK].flg |= kPx3Fog | kPx3DLight;
}

const char *name_of(const _paxPx3MDL *model) {
    return reinterpret_cast<const PX3_HEADER *>(uintptr_t{model->mdl_addr})->name;
}

} // namespace

// ---- memory ----

void *mkMalloc(size_t size) {
    return _pxMalloc(uint32_t(size));
}

void mkFree(void *buf) {
    if (buf)
        _pxFree(buf);
}

void mkFreeDelay(void *buf, int frame) {
    _pxFreeDelay(buf, frame);
}

void **mkMalloc2D(int y, int x, int size) {
    auto **const mem = static_cast<void **>(mkMalloc(size_t(y) * sizeof(void *)));
    for (int row = 0; mem && row < y; row++)
        if (mem[row] = mkMalloc(size_t(x) * size_t(size)); !mem[row]) {
            mkFree2D(mem, y);
            return nullptr;
        }
    return mem;
}

void mkFree2D(void **mem, int y) {
    for (int row = 0; mem && row < y && mem[row]; row++)
        mkFree(std::exchange(mem[row], nullptr));
    mkFree(mem);
}

// ---- set-up, and the passes of a frame ----

int GmkInitEffect() {
    const uint32_t models = mkReadEffectFiles(GmStage->number);
    eff_obj_index = 1;
    eff_obj_array = nullptr;
    mkInitEffectLight();
    init_models(models);
    GmkInitEffectTable();
    mkRegisterPatternEvents(true);
    return 0;
}

int GmkReleaseEffect() {
    mkRegisterPatternEvents(false);
    gmk_eff_closing = true;
    GmkEffectAllDelete();
    gmk_eff_closing = false;
    tell_all_kinds(EFFP_PROC_RELEASE);
    std::ranges::fill(gmk_eff_func_tbl, nullptr);
    mkForgetEffectFiles();
    paxPx3Release(gmkPx3Obj);
    paxPx3Release(gmkLight.dlgt);
    paxPx3Release(gmkLight.plgt_super);
    paxPx3Release(gmkLight.mplgt);
    gmkPx3Obj = nullptr;
    gmkLight = {};
    return 0;
}

// Objects that are made during the pass stand before its start: they are drawn first, and stepped next frame.
int GmkEffectMain() {
    next_to_step = eff_obj_array;
    mkEffSetWinEnv();
    tell_all_kinds(EFFP_PROC_MAIN);
    while (_MK_EFF_OBJ *const obj = next_to_step) {
        next_to_step = obj->next;
        stepping = obj;
        send(obj, EFFP_MAIN);
        stepping = nullptr;
        obj->frm++;
        if (obj->flg & EFFF_FINISHED)
            mkEffDeleteObject2(obj);
    }
    return 0;
}

// `frm` stands still: kinds that wait for one of its values would miss that otherwise.
int GmkEffectPause() {
    for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        send(obj, EFFP_PAUSE);
    return 0;
}

int mkDrawEffect() {
    paxPriPlane(1 << kMkNearWindow);
    paxPx3Plane(1 << kMkNearWindow);
    for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        if (obj->flg & EFFF_VISIBLE)
            send(obj, EFFP_DRAW);
    return 0;
}

// ---- objects ----

_MK_EFF_OBJ *GmkMakeEffect(uint32_t id, const COORDPARAM *param, COORDINATE *parent, const void *data,
                           const void *addr) {
    if (id >= EFF_KINDS || !gmk_eff_func_tbl[id])
        return nullptr;
    auto *obj = static_cast<_MK_EFF_OBJ *>(mkMalloc(sizeof(_MK_EFF_OBJ)));
    if (!obj)
        return nullptr;
    *obj = {EFFF_VISIBLE, id, eff_obj_index++, 0, *param, {}, const_cast<void *>(data), addr, eff_obj_array};
    eff_obj_array = obj;
    paxCrdInit(parent, &obj->crd, &obj->prm);
    paxCrdSetYXZ(&obj->crd);
    if (GmStageFlg & STG_ANY_PHASE && !mkInPlay())
        obj->flg |= EFFF_OF_SCENE;
    if (send(obj, EFFP_MAKE) == -1) {
        mkEffDeleteObject2(obj);
        return nullptr;
    }
    obj->flg |= EFFF_MADE;
    return obj;
}

// Handles fall along the list.
_MK_EFF_OBJ *mkEffFindObject2(int index) {
    if (index <= 0)
        return nullptr;
    _MK_EFF_OBJ *obj = eff_obj_array;
    while (obj && obj->index > index)
        obj = obj->next;
    return obj && obj->index == index ? obj : nullptr;
}

int mkEffFindObject(const _MK_EFF_OBJ *obj) {
    for (const _MK_EFF_OBJ *live = obj ? eff_obj_array : nullptr; live; live = live->next)
        if (live == obj)
            return 1;
    return 0;
}

void mkEffDemandFinish(int index) {
    if (_MK_EFF_OBJ *obj = mkEffFindObject2(index))
        send(obj, EFFP_DEMAND_FINISH);
}

int GmkEffSetDispState(_MK_EFF_OBJ *obj, int flg) {
    if (!mkEffFindObject(obj))
        return -1;
    send(obj, flg == 1 ? EFFP_DISP_ON : EFFP_DISP_OFF);
    return 0;
}

int mkEffDeleteObject2(_MK_EFF_OBJ *obj) {
    _MK_EFF_OBJ **link = &eff_obj_array;
    while (*link && *link != obj)
        link = &(*link)->next;
    if (*link)
        mkEffDeleteObject(link);
    return 0;
}

int mkEffDeleteObject3(const void *addr) {
    if (!addr)
        return -1;
    delete_all([=](const _MK_EFF_OBJ &obj) { return obj.addr == addr; });
    return 0;
}

int GmkResetEffect() {
    delete_all(
        [](const _MK_EFF_OBJ &obj) { return !(obj.flg & EFFF_PERSISTENT) || obj.flg & EFFF_OF_SCENE; });
    return 0;
}

int GmkResetCutIn() {
    delete_all([](const _MK_EFF_OBJ &obj) { return obj.id == EFF_CUT_IN; });
    return 0;
}

int GmkEffectAllDelete() {
    delete_all([](const _MK_EFF_OBJ &) { return true; });
    return 0;
}

// A coordinate's last world matrix is used as it stands: what lies above it may have gone already.
void mkEffLetGo(const void *record, size_t size) {
    const auto let_go = [=](COORDINATE *&super, VECTOR &pos) {
        if (reinterpret_cast<uintptr_t>(super) - reinterpret_cast<uintptr_t>(record) >= size)
            return false;
        sceVu0CopyVectorXYZ(pos, GmPlace(super->workm, pos));
        super = nullptr;
        return true;
    };
    for (_MK_EFF_OBJ *obj = eff_obj_array; obj; obj = obj->next)
        if (let_go(obj->crd.super, obj->prm.trans))
            paxCrdUpdate(&obj->crd);
    if (!gmkLight.mplgt)
        return;
    let_go(gmkLight.plgt_super->pSuper[kMkOwnLight], gmkLight.plgt_super->pos[kMkOwnLight]);
    for (_paxPx3PLGT &light : std::span(gmkLight.mplgt, kMkLights))
        let_go(light.pSuper[0], light.pos[0]);
}

// ---- what kinds draw and sound with ----

VECTOR mkWorldPos(COORDINATE *crd) {
    paxCrdGetLw(crd, nullptr);
    return crd->workm[3];
}

void mkDrawModel(int model, COORDINATE *crd, int times) {
    paxCrdSetYXZ(crd);
    paxCrdGetLw(crd, nullptr);
    while (times-- > 0)
        paxPx3AddLw(&gmkPx3Obj[model], &crd->workm);
}

void mkDrawModel(int model, COORDINATE *crd, const VECTOR &colour, int times) {
    gmkPx3Obj[model].color = colour;
    mkDrawModel(model, crd, times);
}

int GmkGetMPLgtIndex() {
    int *const free = std::ranges::find(gmkLight.mp_stat, 0);
    if (!gmkLight.mplgt || free == std::end(gmkLight.mp_stat))
        return -1;
    *free = 1;
    return int(free - gmkLight.mp_stat);
}

void GmkReleaseMPLgtIndex(int idx) {
    if (idx < 0)
        return;
    _paxPx3PLGT *const light = &gmkLight.mplgt[idx];
    gmkLight.mp_stat[idx] = 0;
    light->pSuper[0] = nullptr;
    paxPx3LightCol(light, 0, 0, 0, 0);
    paxPx3LightDisp(light, 0, 0);
}

void mkSetMPLgt(int idx, const _MK_PLGT_STAT &stat, COORDINATE *super) {
    if (idx < 0)
        return;
    _paxPx3PLGT *const light = &gmkLight.mplgt[idx];
    light->pSuper[0] = super;
    paxPx3LightPos(light, 0, stat.pos.x, stat.pos.y, stat.pos.z, stat.dist, stat.ns);
    paxPx3LightCol(light, 0, stat.col.x, stat.col.y, stat.col.z);
    paxPx3LightDisp(light, 0, 1);
}

void mkPlaySound(int number, const void *owner, const VECTOR &pos) {
    if (GmStageFlg & STG_HEARD)
        CikSE_on2(number, mkSoundKey(owner), &pos.x, nullptr);
}

COORDINATE *mkJoint(_paxPx3MDL *model, int joint) {
    if (joint < 0 || joint >= model->nJoint)
        machine::stop("%.32s: an effect needs its joint %d", name_of(model), joint);
    return &model->pJointCrd[joint];
}

_paxPx3OBJ *mkObject(_paxPx3MDL *model, int object) {
    if (object < 0 || object >= model->nObj)
        machine::stop("%.32s: an effect needs its object %d", name_of(model), object);
    return &model->pObj[object];
}
