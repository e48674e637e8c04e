// The effects of a stage as the game manager sees them, and the calls that they make into the folders that
// are built on them.
#pragma once
#include "prg/gm/effect/gmkeff.h"
#include <span>

struct _MK_BUL_DATA;
struct _MK_BUL_OBJ;

// The first step of a stage's set-up, and one of the last of its close. Between them two processes step and
// draw bullets and effects. The first loads the effects' files, and sets the bullets up too.
void GmInitMuku();
void GmCloseMuku();

// Around every scene.
void GmkEffBeforeEvent();
void GmkEffAfterEvent();

// Engines and rotors of field units, heard while the listener is near.
void GmIkInitAutoSE();
void GmIkCloseAutoSE();
void GikAutoSE_kill(const void *unit); // a field unit has died; `unit` is its target's
void GikAutoSE_allkill();

// Set by whoever builds on the effects, before GmInitMuku. What is left null isn't called.
struct _MK_HOOKS {
    // The weapons'.
    struct Kind {
        MK_KIND id;
        MK_DISPATCHER *dispatcher;
    };
    std::span<const Kind> kinds;
    void (*init_bullets)(), (*release_bullets)(), (*step_bullets)(), (*draw_bullets)();
    void (*hold_bullets)(); // in place of their step, while they stand still in a passage or the result
    // For pattern events: GmkSetBulletBaseData, GmkUserMakeBullet and GmkMakeBlade.
    int (*bullet_data)(_MK_BUL_DATA *bul_data, int kind);
    _MK_BUL_OBJ *(*make_bullet)(COORDINATE *super, const COORDPARAM *prm, const VECTOR &world_target_pos,
                                const _MK_BUL_DATA &bul_data, void *user);
    _MK_EFF_OBJ *(*make_blade)(COORDINATE *super, const COORDPARAM *prm, int kind, bool skip_start);

    // The scene player's: the camera follows, or looks at, a joint of the scene's dummy; -1 lets the target
    // go.
    void (*camera_super)(int joint);
    void (*camera_target)(int joint);
};
extern _MK_HOOKS gmkHooks;

// ---- the steps that GmInitMuku, GmCloseMuku and the two processes are made of ----

int GmkInitEffect();
int GmkReleaseEffect();
int GmkEffectMain();
int GmkEffectPause();
int mkDrawEffect();
