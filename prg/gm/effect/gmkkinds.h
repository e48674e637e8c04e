// What the files of this folder share: the effects' own kinds, their records, and the loaded files.
#pragma once
#include "prg/cmn/cik_number.h"
#include "prg/gm/effect/gmkmain.h"
#include "prg/gm/effect/gmkmakers.h"
#include "prg/gm/effect/gmkmath.h"
#include "prg/gm/effect/gmkparticle.h"
#include "prg/gm/gmstage.h"
#include "prg/gm/gmstate.h"
#include "prg/gm/gmvector.h"
#include <algorithm>
#include <cstdlib>

MK_DISPATCHER mkEffParticle, mkEffPtclArray, mkEffParticle01, mkEffParticle01Array; // gmkparticle.cpp
MK_DISPATCHER mkEffRing, mkEffPiece, mkEffTavEye, mkEffVYRE;                        // gmkmodels.cpp
MK_DISPATCHER mkEffEvent, mkEffBreakFieldObject;                                    // gmkbreak.cpp
MK_DISPATCHER mkEffLensFlare, mkEffFlareBomb, mkEffSandSmoke;                       // gmksky.cpp
MK_DISPATCHER mkEffCutIn, mkEffTexAnim, mkEffSorenna;                               // gmkcutin.cpp
MK_DISPATCHER mkEffBurner, mkEffVisLent;                                            // gmkunit.cpp
MK_DISPATCHER mkEffWZDmg;                                                           // gmkdamage.cpp
MK_DISPATCHER mkEffDecorateWZ, mkEffTermek;                                         // gmkground.cpp

// The field is drawn in the first window, and the effects over it in the second.
constexpr int kMkMainWindow = 0, kMkNearWindow = 2;

inline bool mkInPlay() {
    return GmStageFlg & STG_IN_PLAY;
}
// Effects that belong to the battle hold still in a scene; those that the scene has made don't.
inline bool mkIsOnStage(const _MK_EFF_OBJ *obj) {
    return mkInPlay() || obj->flg & EFFF_OF_SCENE;
}

// The work of an object, if that lives and is of this kind.
template <class WORK> WORK *mkEffLiveWork(_MK_EFF_OBJ *obj, MK_KIND id) {
    return mkEffFindObject(obj) && obj->id == id ? &mkEffWork<WORK>(obj) : nullptr;
}
inline void mkEffShow(int index, bool on) {
    GmkEffSetDispState(mkEffFindObject2(index), on);
}

// True while the runtime is released: the field and the units have gone by then.
extern bool gmk_eff_closing;

// As mkJoint.
_paxPx3OBJ *mkObject(_paxPx3MDL *model, int object);

// A fragment that tumbles away.
struct _MK_EFF_PIECE_SYS {
    int delfrm; // frames left
    VECTOR col;
    VECTOR spdaccl, spdwrk; // its acceleration, and its speed
    int bSmoke = 0;         // it trails this list, at this scale
    int ptcl_idx = 0;
    VECTOR ptcl_scl = {};
    int refPtcl = -1;
};

int mkPartEffect(uint32_t kind); // WZEFF_..., or -1 for no such part
int GmkMakeVYRE(_CTRL_WZ *wz);
_MK_EFF_OBJ *mkMakeWZDamage(_CTRL_WZ *wz);

// What a machine throws up from one class of ground.
int GmkMakeDecorateWZ(_CTRL_WZ *wz, const _MK_EFF_DECORATEWZ *data);

// The surface of the water between two points, if there is any.
bool mkFindWater(VECTOR &surface, const VECTOR &from, const VECTOR &to);

// The stage's own effects (gmksky.cpp), from its record.
void mkInitStageEffect();
void mkStageEffectMain();
void mkEffBeforeEvent();
void mkEffAfterEvent();
void mkEffPause();
void mkCloseStageEffect();

// Let patterns start effects, shots, fades and lights; or no longer.
void mkRegisterPatternEvents(bool on);
