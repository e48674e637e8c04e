/*
 * Keeps a single animated model in ikstWZModel, whose flag says whether the place is taken.
 * tikInitWZModel fills it from loaded files and stores a draw function; tik_wzModelExecute then
 * calls that function, and tik_allReleaseWZModel frees the place for the next model. The files'
 * memory is only pointed to, so the list's data must stay loaded as long as the model lives.
 */
#include "prg/tl/tik_model.h"
#include "prg/cmn/cik_screen.h"
#include "prg/cmn/pax_lgt.h"
#include <cstdio>
#include <cstring>

IK_WZModel_tag ikstWZModel;

// The main light comes from the front and above, and a little warm light from behind.
static void set_lights() {
    paxLgtSetDirDLGT(pWinDLGT, 0, -0.5f, 0.5f, 1);
    paxLgtSetColDLGT(pWinDLGT, 0, 1, 1, 1);
    paxLgtSetDirDLGT(pWinDLGT, 1, 0.5f, -0.5f, -1);
    paxLgtSetColDLGT(pWinDLGT, 1, 0.5f, 0.5f, 0.2f);
    paxLgtSetDirDLGT(pWinDLGT, 2, 0, 0, 0);
    paxLgtSetColDLGT(pWinDLGT, 2, 0, 0, 0);
    paxLgtSetColAMBI(pWinAMBI, 0, 0.1f, 0.1f, 0.15f);
}

IK_WZModel_tag *tikInitWZModel(const char *id, const LOAD_ITEM *list, const WZ_FILES &files,
                               WZ_MODEL_FUNC *func) {
    IK_WZModel_tag &wz = ikstWZModel;
    if (wz.flag)
        return nullptr;
    set_lights();
    // Entries 0, 2 and 3 of files are used here: model, motions and patterns.
    const auto address = [&](int file) { return uint32_t(CmnGetListLoadDataAddr(list, files[file])); };
    wz.px3_addr = address(0);
    wz.cra_addr = address(2);
    wz.ptn_addr = address(3);
    paxPx3MappingModel(wz.px3_addr, nullptr);

    paxCrdParamInit(&wz.absprm);
    wz.absprm.trans = {75, -10, -200, 1};
    // In radians: 10 degrees.
    wz.absprm.rotate.y = 0.174533f;
    paxCrdInit(nullptr, &wz.abscrd, &wz.absprm);
    paxCrdParamInit(&wz.wzparam);
    // The model's coordinates hang on abscrd, so the viewer can turn wzcoord without touching the
    // place on the screen.
    paxCrdInit(&wz.abscrd, &wz.wzcoord, &wz.wzparam);

    wz.px3model =
        paxPx3CreateModel(wz.px3_addr, kPx3Override | kPx3Shown | kPx3DLight | kPx3PLight | kPx3Fog);
    // The flag is still 0 here, so the place stays free and a release does nothing.
    if (!wz.px3model)
        return nullptr;
    paxPx3Bind(&wz.wzcoord, wz.px3model);
    cr_Animation_initialize(wz.cra_addr);
    wz.px3model->cr_animation.ptr_motion_data =
        reinterpret_cast<const CR_MOTION_HEADER *>(uintptr_t{wz.cra_addr});
    wz.px3model->cr_pattern.ptr_pattern = reinterpret_cast<const int32_t *>(uintptr_t{wz.ptn_addr});
    wz.px3model->cr_pattern.ptr_mtranslate = nullptr;
    // This comes after the motion and pattern pointers have been set in the model.
    cr_Animation_pattern_initialize_instance(wz.px3model);

    wz.flag = 1;
    wz.status = SPRITE_SHOWN;
    std::memset(wz.rotate, 0, sizeof wz.rotate);
    // Only seven characters fit beside the closing zero. A longer id is cut, and tik_searchWZModel
    // would not find it by its full name.
    std::snprintf(wz.id, sizeof wz.id, "%s", id);
    wz.func = func;
    return &wz;
}

void tik_func_NormalDrawPX3(IK_WZModel_tag *wz) {
    if (wz->status != SPRITE_SHOWN)
        return;
    paxPx3Plane(1);
    // Parent before child, because wzcoord is placed relative to abscrd.
    paxCrdUpdate(&wz->abscrd);
    paxCrdUpdate(&wz->wzcoord);
    paxPx3Add(wz->px3model, 1);
}

void tik_hideObjects(_paxPx3MDL *model, std::span<const int8_t> objects) {
    for (const int object : objects)
        if (object >= 0 && object < model->nObj)
            model->pObj[object].flg &= ~kPx3Shown;
}

void tik_wzModelExecute() {
    if (ikstWZModel.flag && ikstWZModel.func)
        ikstWZModel.func(&ikstWZModel);
}

IK_WZModel_tag *tik_searchWZModel(const char *id) {
    return ikstWZModel.flag && std::strcmp(ikstWZModel.id, id) == 0 ? &ikstWZModel : nullptr;
}

void tik_allReleaseWZModel() {
    IK_WZModel_tag &wz = ikstWZModel;
    if (!wz.flag)
        return;
    wz.flag = 0;
    wz.status = SPRITE_RELEASED;
    wz.func = nullptr;
    // The animation instance is part of the model, so it has to be cleaned before the model is
    // released.
    cr_Animation_clean_instance(wz.px3model);
    paxPx3Release(wz.px3model);
}
