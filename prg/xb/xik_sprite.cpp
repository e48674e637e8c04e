/*
 * Puts pictures up at the places ikxbTexInfo gives them, and makes sprites fade and blink.
 * xik_blink installs one of two drawing functions, which then works through its states one call at
 * a time. Both leave the fading itself to fade(), which moves them on when it ends, and both count
 * their holds with has_held().
 */
#include "prg/xb/xik_sprite.h"

IK_Sprite3D_tag *xik_showAt(const char *id, int picture, float y) {
    return tik_placeSprite3D(id, picture, ikxbTexInfo[size_t(picture)].x, y);
}

void xik_showAt(const char *id, Pieces pieces, float y) {
    for (const int picture : pieces.all())
        xik_showAt(id, picture, y);
}

IK_Sprite3D_tag *xik_showBar(const char *id, int picture, float x, float y, float wide) {
    IK_Sprite3D_tag *const spr = tik_setTextureSprite3D(id, picture);
    tik_setXYZGT4(spr->prim, x, y, spr->z, wide, spr->h);
    return spr;
}

void xik_fadeIn(IK_Sprite3D_tag *spr, int step) {
    tik_fadeSprite3D(spr, 0, kSolid, step);
}

// ---- blinking: iw_b is the state, iw_c counts the frames of a hold ----

void xik_blink(IK_Sprite3D_tag *spr, SPRITE_FUNC *func, int step) {
    spr->func = func;
    spr->iw_a = step;
    spr->iw_b = 0;
}

// Draws one step of a fade; at its end the next state follows.
static void fade(IK_Sprite3D_tag *spr, SPRITE_FUNC *blink) {
    tik_func_AlphaStepGT4(spr);
    if (spr->nextStep == EFFECT_ENDED) {
        // Relies on the order of the callers' enums: the state after a fade must be the one that
        // follows it, as AWAY follows FADE.
        spr->iw_b++;
        spr->iw_c = 0;
    }
    spr->func = blink;
    spr->nextStep = EFFECT_RUNNING;
}

static bool has_held(IK_Sprite3D_tag *spr) {
    constexpr int kFrames = 15;
    // True on the fifteenth call, because fade() cleared the count when the hold began.
    return ++spr->iw_c >= kFrames;
}

void xik_func_BlinkDrawGT4(IK_Sprite3D_tag *spr) {
    enum { FLASH, FADE, AWAY };
    switch (spr->iw_b) {
    case FLASH:
        // Starts at 0xFF, well above kSolid, which makes the flash.
        tik_fadeSprite3D(spr, 0xFF, 0, spr->iw_a);
        spr->iw_b = FADE;
        [[fallthrough]];
    case FADE:
        fade(spr, xik_func_BlinkDrawGT4);
        break;
    case AWAY:
        if (has_held(spr))
            spr->iw_b = FLASH;
        break;
    }
}

void xik_func_BlinkDraw2GT4(IK_Sprite3D_tag *spr) {
    enum { BEGIN, RISE, THERE, TURN, FALL, AWAY };
    switch (spr->iw_b) {
    case BEGIN:
        xik_fadeIn(spr, spr->iw_a);
        spr->iw_b = RISE;
        fade(spr, xik_func_BlinkDraw2GT4);
        break;
    case TURN:
        // The step is positive for the rise, so the way down needs it negated.
        tik_fadeSprite3D(spr, kSolid, 0, -spr->iw_a);
        spr->iw_b = FALL;
        [[fallthrough]];
    case RISE:
    case FALL:
        fade(spr, xik_func_BlinkDraw2GT4);
        break;
    case THERE:
        tik_func_NormalDrawGT4(spr);
        if (has_held(spr))
            spr->iw_b = TURN;
        break;
    case AWAY:
        tik_func_NormalDrawGT4(spr);
        if (has_held(spr)) {
            spr->iw_a = -spr->iw_a;
            spr->iw_b = BEGIN;
        }
        break;
    }
}
