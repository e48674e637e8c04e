// Particles: smoke, fire, dust and spray, as textured quads that face the camera.
//
// A list of the particle file is started as one object, which makes a group of particles for each of its
// packs and lives as long as any of them. All groups share one budget of quads to draw.
#pragma once
#include "prg/gm/effect/gmkeff.h"

// Flags of a group.
enum : uint32_t {
    PTCLF_FROZEN = 0x1,
    PTCLF_NO_CHANGES = 0x2,
    PTCLF_UPRIGHT = 0x4,           // the whole group turns to the camera, about the vertical
    PTCLF_FACING = 0x8,            // each quad turns to the camera where it is
    PTCLF_CARRIED = 0x10,          // particles move with the emitter; otherwise they stay behind
    PTCLF_THIN_NEAR = 0x20,        // some are left out once the camera has come near
    PTCLF_STAYS = 0x40,            // the emitter no longer follows its object
    PTCLF_DRAWN_BEHIND = 0x80,     // even when the emitter is behind the camera
    PTCLF_KEEPS_FOLLOWING = 0x100, // after it was asked to finish
    PTCLF_ALWAYS = 0x200,          // it is made and drawn wherever the camera looks, and has no time limit
    PTCLF_FOG = 0x800,
    PTCLF_RATE = 0x1000,      // its number of particles is multiplied by `rate`
    PTCLF_THIN_FAR = 0x2000,  // fewer are drawn with the distance
    PTCLF_IMPORTANT = 0x4000, // a stage that halves its particles leaves these alone
    PTCLF_TUMBLED = 0x8000,
    PTCLF_BURST = PTCLF_UPRIGHT | PTCLF_CARRIED, // what hits and explosions use
};

// List `index` (MK_PARTICLES) at `prm` under `super`; `ofs` is added to every particle's place. Null when
// there is no such list, and in the battle when it would be out of sight.
_MK_EFF_OBJ *mkMakeParticle(COORDINATE *super, const COORDPARAM *prm, const VECTOR &ofs, int index,
                            uint32_t flg, float rate = 0, const void *addr = nullptr);
// By its id, which is one more, upright at a place in the world.
_MK_EFF_OBJ *GmkMakeParticle(const VECTOR &pos, float scl, int id);

// Of an object that one of these made; null is passed over.
int mkEffParticle01Array_ChangeColor(_MK_EFF_OBJ *obj, const VECTOR &col);
int mkEffParticle01Array_OffsetColor(_MK_EFF_OBJ *obj, const VECTOR &col);

// For pattern events. The first can be taken back, all at once; the others stay in the world and end by
// themselves.
_MK_EFF_OBJ *GmkEvent_Particle(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_PARTICLE *data);
void GmkEvent_ResetParticle();
_MK_EFF_OBJ *GmkMakeExplosion(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_EXPLOSION *data);
_MK_EFF_OBJ *GmkMakeSmoke(COORDINATE *super, const COORDPARAM *prm, const _MK_EFF_SMOKE *data);

extern VECTOR gmk_particle_amb;            // added to every particle's colour, times 128
extern float gmk_ptcl_clip_max;            // in the battle, lists farther away aren't made
extern int gmk_particle_max;               // the budget of this frame
extern uint64_t gmk_mkEffParticle01_nPtcl; // particles of all live groups
