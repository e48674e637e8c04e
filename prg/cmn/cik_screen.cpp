#include "prg/cmn/cik_screen.h"
#include "console/machine.h"
#include "prg/cmn/cfbman.h"
#include "prg/cmn/cik_number.h"
#include "prg/cmn/csystem.h"
#include "prg/cmn/pax_pad.h"
#include <algorithm>
#include <cstdio>
#include <cstring>

IK_Sprite3D_tag ikstSprite3D[kSprites];
_paxPriGT4 *ikpGT4Top;
static const IK_TextureINFO_tag *pictures;

// ---- screens ----

IK_TitleSEQUENCE_tag *tik_runSequence(IK_TitleSEQUENCE_tag *seq) {
    const int result = seq->menuFunc(seq);
    if (result == SEQ_BACK && seq->parentMenu) {
        seq = seq->parentMenu;
    } else if (result >= 0 && result <= seq->maxChildNumber && seq->childMenuTable) {
        seq = seq->childMenuTable[result];
        seq->localStep = seq->selectChildNumber = seq->selectLocalNumber = 0;
    } else {
        return seq;
    }
    seq->localTime = seq->startTime = tik_getSystemTime();
    return seq;
}

void tik_startSequence(IK_TitleSEQUENCE_tag *seq) {
    seq->localStep = 0;
    seq->localTime = seq->startTime = 0;
    seq->selectChildNumber = seq->selectLocalNumber = 0;
}

uint32_t tik_getSystemTime() {
    return CmnVSyncCnt;
}

void tik_setPadRepeat() {
    paxPadSetRepeatButton(0, PAD_UP | PAD_DOWN | PAD_LEFT | PAD_RIGHT);
    paxPadSetRepeat(0, 15, 3);
}

bool tik_moveCursor(uint32_t button, int *cursor, int first, int last) {
    const bool up = button == PAD_UP, at_end = *cursor == (up ? first : last);
    if (!(paxPad[0].rep & button) || (at_end && !(paxPad[0].trig & button)))
        return false;
    if (at_end)
        *cursor = up ? last : first;
    else
        *cursor += up ? -1 : 1;
    tik_sound(SE_CURSOR);
    return true;
}

// ---- textures ----

void tik_FbLoadXts_2(const LOAD_ITEM *list, uint32_t area, uint32_t load_num) {
    const uintptr_t file = CmnGetListLoadDataAddr(list, load_num);
    CmnResetFbArea(area);
    CmnFbAreaLoadXts(area, file, 1);
}

int tik_afterTextureLoad(LOAD_ITEM *list, int *loaded) {
    if (*loaded)
        return 1;
    if (CikSDStream_check(-1)) {
        CikSDStream_allend(0);
        return 0;
    }
    CmnListLoadB(list);
    *loaded = 1;
    return 1;
}

// ---- the pool ----

void tik_initSprite3D(const IK_TextureINFO_tag *table) {
    pictures = table;
    ikpGT4Top = _paxPriCreateGT4(kSprites, kPriDrawn | kPriOffset | kPriNearest);
    if (!ikpGT4Top)
        machine::stop("no memory for the screens' sprites");
    tik_allReleaseSprite3D();
}

void tik_closeSprite3D() {
    tik_allReleaseSprite3D();
    paxPriRelease(ikpGT4Top);
    ikpGT4Top = nullptr;
}

void tik_sprite3DExecute() {
    paxPriPlane(1);
    for (IK_Sprite3D_tag &spr : ikstSprite3D)
        if (spr.flag && spr.func)
            spr.func(&spr);
}

IK_Sprite3D_tag *tik_getSprite3D() {
    for (IK_Sprite3D_tag &spr : ikstSprite3D) {
        if (spr.flag)
            continue;
        spr.flag = 1;
        spr.iw_a = spr.iw_b = spr.iw_c = 0;
        spr.fw_a = spr.fw_b = 0;
        spr.nextStep = EFFECT_RUNNING;
        spr.prim->flg = kPriDrawn | kPriOffset | kPriNearest;
        spr.prim->c0 = spr.prim->c1 = spr.prim->c2 = spr.prim->c3 = {0x80, 0x80, 0x80, 0x80};
        return &spr;
    }
    return nullptr;
}

void tik_setInfoSprite3D(IK_Sprite3D_tag *spr, float x, float y, float z, float w, float h,
                         SPRITE_FUNC *func) {
    spr->status = SPRITE_SHOWN;
    spr->x = x, spr->y = y, spr->z = z, spr->w = w, spr->h = h;
    spr->anime = nullptr;
    spr->func = func;
    tik_setXYZGT4(spr->prim, x, y, z, w, h);
    tik_setSTGT4(spr->prim, 0, 0, 1, 0, 0, 1, 1, 1);
}

IK_Sprite3D_tag *tik_setTextureSprite3D(const char *id, int tex_num, int tcc, int tfx, uint64_t abr,
                                        SPRITE_FUNC *func) {
    IK_Sprite3D_tag *const spr = tik_getSprite3D();
    if (!spr)
        return nullptr;
    const IK_TextureINFO_tag &t = pictures[tex_num];
    std::snprintf(spr->id, sizeof spr->id, "%s", id);
    tik_setInfoSprite3D(spr, t.x, t.y, t.z, t.w, t.h, func);
    spr->prim->tex = CmnGetXtsTex0(t.bmpName, uint32_t(tcc), uint32_t(tfx));
    spr->prim->abr = abr;
    return spr;
}

void tik_show(const char *id, Pieces pieces) {
    for (const int picture : pieces.all())
        tik_setTextureSprite3D(id, picture);
}

IK_Sprite3D_tag *tik_setFadingSprite3D(const char *id, int tex_num, int from, int to, int step) {
    IK_Sprite3D_tag *const spr = tik_setTextureSprite3D(id, tex_num);
    if (spr)
        tik_fadeSprite3D(spr, from, to, step);
    return spr;
}

void tik_fadeSprite3D(IK_Sprite3D_tag *spr, int from, int to, int step) {
    for (_paxCVECTOR *colour : {&spr->prim->c0, &spr->prim->c1, &spr->prim->c2, &spr->prim->c3})
        colour->a = uint8_t(from);
    spr->tc0.a = spr->tc1.a = spr->tc2.a = spr->tc3.a = uint8_t(to);
    spr->iw_a = step;
    spr->nextStep = EFFECT_RUNNING;
    spr->func = tik_func_AlphaStepGT4;
}

IK_Sprite3D_tag *tik_placeSprite3D(const char *id, int tex_num, float x, float y) {
    IK_Sprite3D_tag *const spr = tik_setTextureSprite3D(id, tex_num);
    if (spr)
        tik_setInfoSprite3D(spr, x, y, spr->z, spr->w, spr->h, spr->func);
    return spr;
}

void tik_tintSprite3D(IK_Sprite3D_tag *spr, uint8_t level) {
    if (spr)
        spr->prim->c0 = spr->prim->c1 = spr->prim->c2 = spr->prim->c3 = {level, level, level, level};
}

void tik_setXYZGT4(_paxPriGT4 *prim, float x, float y, float z, float w, float h) {
    prim->v0 = {x, y, z, 0};
    prim->v1 = {x + w, y, z, 0};
    prim->v2 = {x, y + h, z, 0};
    prim->v3 = {x + w, y + h, z, 0};
}

void tik_setSTGT4(_paxPriGT4 *prim, float s0, float t0, float s1, float t1, float s2, float t2, float s3,
                  float t3) {
    prim->s0 = s0, prim->t0 = t0, prim->s1 = s1, prim->t1 = t1;
    prim->s2 = s2, prim->t2 = t2, prim->s3 = s3, prim->t3 = t3;
}

IK_Sprite3D_tag *tik_searchSprite3D(const char *id) {
    for (IK_Sprite3D_tag &spr : ikstSprite3D)
        if (spr.flag && std::strcmp(spr.id, id) == 0)
            return &spr;
    return nullptr;
}

void tik_releaseSprite3D(const char *id) {
    tik_core_releaseSprite3D(tik_searchSprite3D(id));
}

int tik_releaseSprite3Ds(const char *id) {
    for (IK_Sprite3D_tag &spr : ikstSprite3D)
        if (spr.flag && std::strcmp(spr.id, id) == 0)
            tik_core_releaseSprite3D(&spr);
    return 1;
}

int tik_core_releaseSprite3D(IK_Sprite3D_tag *spr) {
    if (!spr)
        return 0;
    spr->flag = 0;
    spr->status = SPRITE_RELEASED;
    if (spr->anime)
        spr->anime->flag = 0;
    spr->anime = nullptr;
    spr->func = nullptr;
    return 1;
}

void tik_allReleaseSprite3D() {
    for (int i = 0; i < kSprites; i++) {
        _paxPriGT4 *const prim = ikpGT4Top + i;
        prim->pos = {-256, -224, 1000, 0}; // so places count from the screen's top left corner
        ikstSprite3D[i] = {};
        ikstSprite3D[i].prim = prim;
        ikstSprite3D[i].status = SPRITE_RELEASED;
        ikstSprite3D[i].nextStep = EFFECT_RUNNING;
    }
}

// ---- sprites' functions ----

int tik_core_PlusMinus(int value, int plus, int aim) {
    return plus >= 0 ? std::min(value + plus, aim) : std::max(value + plus, aim);
}

float tik_core_fPlusMinus(float value, float plus, float aim) {
    return plus >= 0 ? std::min(value + plus, aim) : std::max(value + plus, aim);
}

int tik_core_Animation(IK_Sprite3D_tag *spr) {
    IK_AnimationCONTROL_tag *const anime = spr->anime;
    const uint32_t now = tik_getSystemTime();
    if (!anime || anime->flag != ANIME_RUNNING ||
        now - anime->startTime < uint32_t(anime->parts[anime->partNumber].interval))
        return 1;
    const int next = anime->partNumber + anime->partCounter;
    if (next >= 0)
        anime->startTime = now;
    if (next < 0 || anime->parts[next].texNumber == -1) {
        anime->flag = ANIME_ENDED;
        return 0;
    }
    anime->partNumber = next;
    const IK_AnimationPARTS_tag &part = anime->parts[next];
    spr->prim->tex = CmnGetXtsTex0(pictures[part.texNumber].bmpName, 0, 0);
    tik_setXYZGT4(spr->prim, spr->x + part.x, spr->y + part.y, spr->z + part.z, spr->w, spr->h);
    return 1;
}

void tik_func_NormalDrawGT4(IK_Sprite3D_tag *spr) {
    tik_core_Animation(spr);
    if (spr->status & SPRITE_SHOWN)
        paxPriAdd(spr->prim, 1);
}

// Moves the four alphas a step towards their aims. Returns true when all have arrived.
static bool step_alphas(_paxPriGT4 *prim, int step, const _paxCVECTOR (&to)[4]) {
    _paxCVECTOR *const colours[] = {&prim->c0, &prim->c1, &prim->c2, &prim->c3};
    bool there = true;
    for (int i = 0; i < 4; i++) {
        colours[i]->a = uint8_t(tik_core_PlusMinus(colours[i]->a, step, to[i].a));
        there = there && colours[i]->a == to[i].a;
    }
    return there;
}

void tik_func_AlphaStepGT4(IK_Sprite3D_tag *spr) {
    spr->prim->flg |= kPriBlend;
    if (step_alphas(spr->prim, spr->iw_a, {spr->tc0, spr->tc1, spr->tc2, spr->tc3})) {
        spr->func = tik_func_NormalDrawGT4;
        spr->nextStep = EFFECT_ENDED;
    }
    tik_func_NormalDrawGT4(spr);
}

void tik_func_RectGradeGT4(IK_Sprite3D_tag *spr) {
    _paxPriGT4 *const prim = spr->prim;
    prim->flg |= kPriBlend;
    float *const at[] = {&prim->s0, &prim->t0, &prim->s1, &prim->t1,
                         &prim->s2, &prim->t2, &prim->s3, &prim->t3};
    const float *const to[] = {spr->tst0, spr->tst1, spr->tst2, spr->tst3};
    bool there = true;
    for (int i = 0; i < 8; i++) {
        const float aim = to[i / 2][i % 2];
        *at[i] = tik_core_fPlusMinus(*at[i], spr->fw_a, aim);
        there = there && *at[i] == aim;
    }
    tik_setXYZGT4(prim, spr->x + spr->w * prim->s0, spr->y + spr->h * prim->t0, spr->z,
                  spr->w * (prim->s1 - prim->s0), spr->h * (prim->t2 - prim->t0));
    if (there && spr->iw_a) {
        spr->func = tik_func_AlphaStepGT4;
    } else if (there) {
        spr->func = tik_func_NormalDrawGT4;
        spr->nextStep = EFFECT_ENDED;
    }
    tik_func_NormalDrawGT4(spr);
}

void tik_func_BtnSelectGT4(IK_Sprite3D_tag *spr) {
    enum { MOVE, HOLD, TURN };
    spr->prim->flg |= kPriBlend;
    switch (spr->iw_a) {
    case MOVE:
        if (step_alphas(spr->prim, spr->iw_b, {spr->tc0, spr->tc0, spr->tc0, spr->tc0})) {
            spr->iw_a = HOLD;
            spr->fw_a = 0;
        }
        break;
    case HOLD:
        if (++spr->fw_a >= 10)
            spr->iw_a = TURN;
        break;
    case TURN:
        std::swap(spr->iw_b, spr->iw_c);
        std::swap(spr->tc0.a, spr->tc1.a);
        spr->iw_a = MOVE;
        break;
    }
    tik_func_NormalDrawGT4(spr);
}
