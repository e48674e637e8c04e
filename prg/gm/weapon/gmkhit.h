// What is seen where a weapon has struck. The makers leave out a hit that the camera can't see, and play no
// sound. `unit` is a map object that is to keep a mark, or null.
#pragma once
#include "prg/gm/weapon/gmkstrike.h"

void GmkMakeBmrHit(const VECTOR &pos, const VECTOR &nml, MK_HIT_KIND kind, ISH_OBJECT *unit, uint32_t sen_id);
void GmkMakeMachineGunHit(const VECTOR &pos, const VECTOR &nml, MK_HIT_KIND kind, ISH_OBJECT *unit,
                          bool dull);

// An explosion of `inflen` (30 at most) times `expscl`. Only a cannon's hit needs the surface's normal.
void GmkMakeMslBazHit(const VECTOR &pos, float expscl, MK_HIT_KIND kind, float inflen,
                      const VECTOR &nml = {});

constexpr _paxCVECTOR kHitSparks{255, 255, 64, 240}; // of rounds and shells

// Streaks that fly out along -z, fanned at random, and fade.
struct _MK_EFF_SPARK {
    int num;
    _paxCVECTOR col;
    float spd_scl; // the part of its own length that a streak moves in a frame
    int sub_alpha;
    int maxlen, minlen; // it is `minlen` long, and less than `maxlen` more
    // It is tilted about x and y by so many steps of 0.005 radians at most, less `tilt_ofs`.
    int tilt_steps = 100;
    float tilt_ofs = 0.02;
};
_MK_EFF_OBJ *GmkMakeSpark(COORDINATE *super, const COORDPARAM &prm, const _MK_EFF_SPARK &data);
// Such streaks, closer together, back along a round's angles `rot`.
void GmkMakeValcanHit(const VECTOR &pos, const VECTOR &rot, _MK_EFF_SPARK streaks, MK_HIT_KIND kind);
