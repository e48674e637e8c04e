// The ways in which these screens put pictures of their table up, beyond those of cik_screen.h. `id` is the
// name by which the sprites are released.
#pragma once
#include "prg/cmn/cik_screen.h"
#include "prg/xb/xik_tex.h"

constexpr int kSolid = 0x80; // alpha

// Shows a picture in a row of a list, at its own x.
IK_Sprite3D_tag *xik_showAt(const char *id, int picture, float y);
void xik_showAt(const char *id, Pieces pieces, float y);
// Shows a plain picture, stretched to this width.
IK_Sprite3D_tag *xik_showBar(const char *id, int picture, float x, float y, float wide);

// Fades a sprite from nothing to solid, by `step` a frame.
void xik_fadeIn(IK_Sprite3D_tag *spr, int step);

// Flashes up, fades by iw_a (negative) a frame, stays away for half a second, and again.
SPRITE_FUNC xik_func_BlinkDrawGT4;
// Fades in and out by iw_a (positive) a frame, and holds for half a second after each.
SPRITE_FUNC xik_func_BlinkDraw2GT4;
void xik_blink(IK_Sprite3D_tag *spr, SPRITE_FUNC *func, int step);
