// The effects that machines, the field and pattern events ask for. Makers give null, or -1, when nothing was
// made; calls that take an object pass over null and over one that has ended.
#pragma once
#include "prg/gm/effect/gmkeff.h"

struct ISH_OBJECT;
struct _ISH_THINKOBJ;

// ---- machines ----

// All that a machine carries: burners, sensor lamp, footsteps, and its damage and explosion.
// The machine's model must exist. They talk to it through its `effect_flag`.
int GmkCreateWZEffect(_CTRL_WZ *wz);
int GmkReleaseWZEffect(_CTRL_WZ *wz); // and everything else that the machine owns

// Sparks and debris where an object of the machine's model has broken off.
int GmkMakeWzBrokenParts(_CTRL_WZ *wz, int objno);

// Fill the record of a burner or a lamp, whichever the part is; -1 for no such part.
int GmkSetEffectBaseData(void *eff_data, uint32_t kind);
// Make it (WZEFF_...), at `prm` under `super`.
_MK_EFF_OBJ *GmkUserMakeWZEffect(COORDINATE *super, const COORDPARAM *prm, const void *eff_data, int id);

// A burner without a machine is lit by the first call, and put out by the next.
void GmkEvent_BurnerNextStatus(_MK_EFF_OBJ *obj);
void GmkEvent_DeleteBurner(_MK_EFF_OBJ *obj);
void GmkEvent_VisLent_PauseBlar(_MK_EFF_OBJ *obj, int frame);

// ---- the field ----

// A damage state of a map object has broken: play its sequence, in which it passes to the next state. Nothing
// happens outside the battle, or while it is breaking already. The second call cuts the sequence short.
int GmkBreakFieldObject(ISH_OBJECT *unit);
int GmkBreakFieldObject_ToNext(ISH_OBJECT *unit);

// The pressure wave of a great blast. It stands on the ground below, and grows to this radius.
void GmkMakePressureWave(const VECTOR &pos, float radius);

// The land battleship's plume of smoke. It has one, however often it asks.
void GmkMakeTermekEffect(_ISH_THINKOBJ *unit);

// ---- scenes ----

_MK_EFF_OBJ *GmkEvent_MakePX3Object(COORDINATE *super, const COORDPARAM *prm,
                                    const _MK_EFF_EVENTOBJECT *data);
_MK_EFF_OBJ *GmkEvent_MakeHalvekEye(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_TAVEYE *data);
_MK_EFF_OBJ *GmkEvent_MakeSorennaProc(const _MK_EFF_SORENNA *data);

// The sun stands at `camofs` from the camera. Its spots are drawn `collv` times over.
_MK_EFF_OBJ *GmkEvent_MakeLensFlare(const VECTOR &camofs, const VECTOR &scl, float bright, int collv);
void GmkEvent_ChangeLensFlareParam(_MK_EFF_OBJ *obj, const VECTOR &camofs, const VECTOR &scl, float bright,
                                   int collv);

// A speaker's portrait over the screen. Its pictures must have been loaded, as the scene does.
_MK_EFF_OBJ *GmkMakeCutIn(int stage, int scene, int cutnum);
int GmkEvent_SetCutInScale(_MK_EFF_OBJ *obj, const VECTOR &scl);
int GmkEvent_SetCutInPos(_MK_EFF_OBJ *obj, const VECTOR &pos);
int GmkEvent_SetCutInOffset(_MK_EFF_OBJ *obj, const VECTOR &ofs);
