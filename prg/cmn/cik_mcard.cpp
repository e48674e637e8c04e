#include "console/machine.h"
#include "disc/files.h"
#include "prg/cmn/ccdload.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_mccore.h"
#include "prg/cmn/cik_mctex.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/cik_sdee.h"
#include "prg/cmn/pax_mem.h"
#include "prg/cmn/pax_pad.h"
#include <cstdio>
#include <cstring>
#include <initializer_list>
#include <string>

IK_MCEnv_tag ikstMCEnv;
IK_MCSprite3D_tag ikstMCSprite3D[kMCSprites];
MMR_SAVE_INFO ikstIconSys;

constexpr uint32_t kDrawn = kPriDrawn | kPriOffset | kPriNearest;

// ---- the environment ----

static void *allocated(void *memory) {
    if (!memory)
        machine::stop("no memory for the memory-card dialogs");
    return memory;
}

static void *load(uint32_t file_no) {
    void *const buffer = allocated(_pxMalloc(CmnGetCdFileSize(file_no)));
    while (CmnCdLoadB(file_no, buffer) != 0) // a stream may still play
        load_wait();
    return buffer;
}

static void load_icon(MMR_ICON_FILE *icon, uint32_t file_no, const char *name) {
    icon->Data = load(file_no);
    icon->Size = int32_t(CmnGetCdFileRealSize(file_no));
    std::strcpy(icon->Filename, name);
}

void CikMCARD_open(const char *id, uint32_t draw_window) {
    ikstIconSys = {};
    ikstIconSys.IconSys = static_cast<MMR_ICON_SYS *>(load(FILE_ICON15_SYS));
    load_icon(&ikstIconSys.SaveIcons.Browse, FILE_TYVO_DEF_ICO, "tyvo_def.ico");
    load_icon(&ikstIconSys.SaveIcons.Copy, FILE_TYVO_CPY_ICO, "tyvo_cpy.ico");
    load_icon(&ikstIconSys.SaveIcons.Delete, FILE_TYVO_DLI_ICO, "tyvo_del.ico");
    mmrInitializeRapper("BISLPS-48217");

    ikstMCEnv = {};
    ikstMCEnv.pGT4Top = static_cast<_paxPriGT4 *>(allocated(_paxPriCreateGT4(kMCSprites, kDrawn)));
    ikstMCEnv.drawPlaneNumber = draw_window;
    std::snprintf(ikstMCEnv.id, sizeof ikstMCEnv.id, "%s", id);
    _ik_mcAllReleaseSprite3D();
}

int8_t CikMCARD_close() {
    _ik_mcAllReleaseSprite3D();
    paxPriRelease(ikstMCEnv.pGT4Top);
    ikstMCEnv.pGT4Top = nullptr;
    _pxFree(ikstIconSys.IconSys);
    ikstIconSys.IconSys = nullptr;
    auto &[Browse, Copy, Delete] = ikstIconSys.SaveIcons;
    for (MMR_ICON_FILE *icon : {&Browse, &Copy, &Delete}) {
        _pxFree(icon->Data);
        icon->Data = nullptr;
    }
    return ikstMCEnv.endStatus;
}

static int start(int process) {
    if (ikstMCEnv.process != MC_NONE)
        return 0;
    ikstMCEnv.process = process;
    ikstMCEnv.procStep = 0;
    ikstMCEnv.keySelect = 0;
    return 1;
}

int CikMCARD_save() {
    return start(MC_SAVE);
}
int CikMCARD_load() {
    return start(MC_LOAD);
}
int CikMCARD_autosave() {
    return start(MC_AUTOSAVE);
}
int CikMCARD_autoload() {
    return start(MC_AUTOLOAD);
}

void CikMCARD_main() {
    switch (ikstMCEnv.process) {
    case MC_SAVE:
        _ik_mcSave(&ikstMCEnv);
        break;
    case MC_LOAD:
        _ik_mcLoad(&ikstMCEnv);
        break;
    case MC_AUTOSAVE:
        _ik_mcAutoSave(&ikstMCEnv);
        break;
    case MC_AUTOLOAD:
        _ik_mcAutoLoad(&ikstMCEnv);
        break;
    }
    _ik_mcSprite3DDraw();
}

int CikMCARD_check() {
    return ikstMCEnv.process == MC_NONE;
}

// ---- sprites ----

int _ik_mcAllReleaseSprite3D() {
    for (int i = 0; i < kMCSprites; i++) {
        _paxPriGT4 *const prim = ikstMCEnv.pGT4Top + i;
        prim->pos = {-256, -224, 1000, 0}; // so places count from the screen's top left corner
        ikstMCSprite3D[i] = {0, {}, prim};
    }
    return 1;
}

IK_MCSprite3D_tag *_ik_mcGetSprite3D() {
    for (IK_MCSprite3D_tag &sprite : ikstMCSprite3D)
        if (!sprite.flag) {
            sprite.flag = 1;
            _paxPriGT4 *const prim = sprite.prim;
            prim->flg = kDrawn;
            prim->c0 = prim->c1 = prim->c2 = prim->c3 = {0x80, 0x80, 0x80, 0x80};
            return &sprite;
        }
    return nullptr;
}

void _ik_mcSetXYZGT4(_paxPriGT4 *prim, float x, float y, float z, float w, float h) {
    prim->v0 = {x, y, z, 0};
    prim->v1 = {x + w, y, z, 0};
    prim->v2 = {x, y + h, z, 0};
    prim->v3 = {x + w, y + h, z, 0};
}

IK_MCSprite3D_tag *_ik_mcSetTextureSprite3D(const char *name, int index) {
    IK_MCSprite3D_tag *const sprite = _ik_mcGetSprite3D();
    if (!sprite)
        return nullptr;
    std::snprintf(sprite->id, sizeof sprite->id, "%s", name);
    const IK_MCTextureINFO_tag &t = ikstMCTexInfo[index];
    _ik_mcSetXYZGT4(sprite->prim, t.x, t.y, t.z, t.w, t.h);
    sprite->prim->tex = CmnGetXtsTex0(t.bmpName, 1, 0);
    sprite->prim->abr = 0;
    return sprite;
}

IK_MCSprite3D_tag *_ik_mcSearchSprite3D(const char *name) {
    for (IK_MCSprite3D_tag &sprite : ikstMCSprite3D)
        if (sprite.flag && std::strcmp(sprite.id, name) == 0)
            return &sprite;
    return nullptr;
}

void _ik_core_mcReleaseSprite3D(IK_MCSprite3D_tag *sprite) {
    sprite->flag = 0;
}

int _ik_mcReleaseSprite3D(const char *name) {
    IK_MCSprite3D_tag *const sprite = _ik_mcSearchSprite3D(name);
    if (!sprite)
        return 0;
    _ik_core_mcReleaseSprite3D(sprite);
    return 1;
}

void _ik_mcSprite3DDraw() {
    paxPriPlane(ikstMCEnv.drawPlaneNumber);
    for (const IK_MCSprite3D_tag &sprite : ikstMCSprite3D)
        if (sprite.flag)
            paxPriAdd(sprite.prim, 1);
}

// ---- messages ----

void _ik_mcShow(const char *name, MC_MESSAGE message) {
    const char *const kEndings[] = {"", "B", "C"};
    for (int piece = 0; piece < mc_pieces(message); piece++)
        _ik_mcSetTextureSprite3D((std::string(name) + kEndings[piece]).c_str(), message + piece);
}

int _ik_mcReleaseWindow() {
    for (const char *name : {"mswin1", "mswin1B", "mswin1C", "mswin2", "mswin2B", "mswin2C"})
        _ik_mcReleaseSprite3D(name);
    return 1;
}

int _ik_mcNoTouchMessage() {
    _ik_mcShow("mswin2", MSG_LEAVE_IT_IN);
    return 1;
}

int _ik_mcCardCheckMessage() {
    _ik_mcReleaseWindow();
    _ik_mcShow("mswin1", MSG_CHECKING);
    return _ik_mcNoTouchMessage();
}

int _ik_mcNoCardMessage() {
    _ik_mcReleaseWindow();
    _ik_mcShow("mswin1", MSG_NO_CARD);
    return 1;
}

// ---- keys ----

int _ik_mcKeyYesNo(IK_MCEnv_tag *env, int yes, int yesB, int no, int noB) {
    const uint32_t trig = paxPad[0].trig;
    if (trig & (PAD_LEFT | PAD_RIGHT)) {
        env->keySelect = trig & PAD_LEFT ? 0 : 1;
        CikSE_on2(SE_CURSOR, 0, nullptr, nullptr);
        _ik_mcReleaseSprite3D("mswin2");
        _ik_mcReleaseSprite3D("mswin2B");
        _ik_mcSetTextureSprite3D("mswin2", env->keySelect ? no : yes);
        _ik_mcSetTextureSprite3D("mswin2B", env->keySelect ? yesB : noB);
    }
    return bool(trig & PAD_CIRCLE);
}

int _ik_mcKeyWait() {
    return bool(paxPad[0].trig & (PAD_CIRCLE | PAD_START));
}

int _ik_mcSkipKeyWait() {
    return bool(paxPad[0].trig & PAD_START);
}
