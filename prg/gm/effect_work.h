// The effects' records: the live object, the lights, and what callers fill in to ask for an effect.
#pragma once
#include "prg/cmn/pax_px3.h"
#include "prg/gm/effect_file.h"
#include "prg/gm/weapon_id.h"

struct _CTRL_WZ;

// ---- objects ----

enum MK_KIND : uint32_t {
    EFF_BULLET_HIT,
    EFF_PARTICLE,
    EFF_PTCL_ARRAY,
    EFF_PARTICLE01,
    EFF_PARTICLE01_ARRAY,
    EFF_EVENT,
    EFF_BREAK_FIELD_OBJECT,
    EFF_CUT_IN,
    EFF_TEX_ANIM,
    EFF_BEAM_RIFLE,
    EFF_BEAM_RIFLE_MZL,
    EFF_BMR_HIT,
    EFF_VALCAN,
    EFF_MISSILE,
    EFF_BAZOOKA,
    EFF_MACHINE_GUN,
    EFF_MACHINE_GUN_MZL,
    EFF_BURNER,
    EFF_BEAM_SABER,
    EFF_VISLENT,
    EFF_VALCAN_HIT,
    EFF_VALCAN_MZL,
    EFF_MSLBAZ_HIT,
    EFF_MSLBAZ_MZL,
    EFF_SPARK,
    EFF_LIGHTNING,
    EFF_WZ_DMG,
    EFF_FLARE_BOMB,
    EFF_RING,
    EFF_MACHINE_GUN_HIT,
    EFF_LENS_FLARE,
    EFF_SAND_SMOKE,
    EFF_HEAT_WEAPON,
    EFF_SORENNA,
    EFF_DECORATE_WZ,
    EFF_BORVU_SPARK,
    EFF_EMBER_LASH,
    EFF_TAV_HMR,
    EFF_CRACKER,
    EFF_GRENADE,
    EFF_TERMEK,
    EFF_BLIND,
    EFF_CHAIN_MINE,
    EFF_ARM_ATTACK,
    EFF_SABER_HIT,
    EFF_TACKLE,
    EFF_TAV_EYE,
    EFF_CARTRIDGE,
    EFF_VYRE,
    EFF_PIECE,
    EFF_KINDS
};
static_assert(EFF_KINDS == 50);

// _MK_EFF_OBJ::flg.
enum : uint32_t {
    EFFF_MADE = 0x1,
    EFFF_FINISHED = 0x2, // it is deleted right after its next step
    EFFF_VISIBLE = 0x8,
    EFFF_PERSISTENT = 0x10, // it outlives the reset before and after a scene,
    EFFF_OF_SCENE = 0x20,   // unless it was made outside the battle
};

struct _MK_EFF_OBJ {
    uint32_t flg;
    uint32_t id; // MK_KIND
    int index;   // its handle, from 1 on and never used again: what an owner keeps from frame to frame
    int frm;     // steps that it has made
    COORDPARAM prm;
    COORDINATE crd;
    void *dat;         // the kind's work
    const void *addr;  // its owner, which is only ever compared
    _MK_EFF_OBJ *next; // the next older one
};

extern _MK_EFF_OBJ *eff_obj_array; // the newest

// ---- lights and models ----

struct _MK_PLGT_STAT {
    VECTOR pos; // in the coordinate that the light is bound to
    VECTOR col;
    float dist; // its range
    int ns;     // how it falls off
};

constexpr int kMkLights = 24;
constexpr int kMkOwnLight = 2; // of `dlgt` the flare bomb's, of `plgt_super` the player's burner's

// The field and every unit are lit by `dlgt` and `plgt_super`.
struct _MK_LIGHT {
    _paxPx3DLGT *dlgt;
    _paxPx3PLGT *plgt_super;
    _paxPx3PLGT *mplgt; // kMkLights of one light each, of which an object takes the nearest
    int mp_stat[kMkLights];
};
extern _MK_LIGHT gmkLight;

extern _paxPx3OBJ *gmkPx3Obj; // by MK_MODEL

// ---- rings and pieces ----

// A shared model that grows while it fades.
struct _MK_EFF_RING_SYS {
    int pxh;
    VECTOR sclinit, sclspd;
    VECTOR col, subcol; // `subcol` is added in every frame
    int dloop = 1;      // it is drawn this many times over
    int slctcol = 0;    // it ends when this component of `col` is 0
    int rotptn = 0;     // order of rotation: 0 YXZ, 1 ZXY
    int bFront = 0;     // 1: its x-z plane faces the camera
};

struct _MK_EFF_FLARE_BOMB {
    VECTOR world_pos;
    VECTOR max_pow, add_pow, sub_pow; // its light's colour, and what that gains and loses in a frame
    const VECTOR *target;             // what it shines on, for as long as it lives
    float length;                     // the light is 0 this far away, and full at half of it
    int finish;                       // the frame from which it fades
};

struct _MK_EFF_SANDSMOKE_SYS {
    VECTOR camofs; // x and z from the camera, y in the world
    VECTOR scale;
    int dispfrm, waitfrm; // how long a cloud blows, and the pause before the next
    int ptcl_no;
    int effidx = -1, frmcnt = 0;
};

// ---- effects that hang on a machine's joint ----

// What GmkUserMakeWZEffect makes, from the record of the same name. Blades and tackles are the weapons'.
enum { WZEFF_BURNER, WZEFF_VISLENT };

// `kind` is a MK_PART in both records. `wz` is null in scenes and on vehicles.

// How a flame flares up (phase 0), settles (phase 1) and dies.
struct _MK_EFF_BURNER_SCLCTRL {
    VECTOR bgn, tar[2], add_bgn[2], add_accl[2];
    int scldir[2][4]; // above 0: it grows towards `tar`
    VECTOR fin;
};
struct _MK_EFF_BURNER {
    _CTRL_WZ *wz;
    int kind;
    COORDPARAM prm;
    int skip_start; // 1: it burns from the start
    int use_plgt;   // 1: it gives light
    VECTOR col_mzl, col_tail;
    _MK_EFF_BURNER_SCLCTRL bd_sclctrl;
    _MK_PLGT_STAT plgt_stat;
};

// The sliding sensor lamp, and the streak that it leaves.
struct _MK_EFF_VISLENT {
    _CTRL_WZ *wz;
    int kind;
    COORDPARAM prm;
    int skip_start;
    VECTOR col, col_add; // from one edge of the streak to the next
    float r_core, r_mul, len_mul;
};

// What a machine's feet, or the air under it, do to the ground.
struct _MK_EFF_DECORATEWZ_FOOT {
    VECTOR ofs, scl;
    int ptcl;
};
struct _MK_EFF_DECORATEWZ {
    _MK_EFF_DECORATEWZ_FOOT foot_normal, foot_sand;
    VECTOR fpriscl; // the size of its footprints
};

// ---- what pattern events ask for ----

struct _MK_EFF_PARTICLE {
    uint32_t flg;
    int num; // a particle list; for explosions and smoke, a place in make_explosion_table
    int bOffsetColor, bChangeColor;
    VECTOR ofscol, chgcol;
    int bFrontAxis; // 1: upright, and carried by the emitter
    int bFog;
};
using _MK_EFF_EXPLOSION = _MK_EFF_PARTICLE;
using _MK_EFF_SMOKE = _MK_EFF_PARTICLE;

// clang-format off
inline constexpr int make_explosion_table[] = {
    PTCL_EXPLOSION, PTCL_BILLOW, PTCL_SMALL_EXPLOSION, PTCL_SMOKE, PTCL_FOOT_DUST,
    PTCL_DUST_CLOUD, PTCL_WATER_BLAST, PTCL_SMOKE_COLUMN, PTCL_HIT_FLASH, PTCL_SPARKS,
    PTCL_FIRE, PTCL_DUST_RING, PTCL_STEAM, PTCL_EMBERS, PTCL_BURNING_TRAIL,
    PTCL_FIREBALL, PTCL_BLAST, PTCL_BLAST_FIRE, PTCL_BLAST_SPARKS,
};
// clang-format on

// A glint: its alpha rises, stays, falls and stays again.
struct _MK_EFF_TAVEYE {
    float alphadd, alphmax;
    int maxfrm;
    float alphsub, alphmin;
    int minfrm;
};

// As _MK_EFF_RING_SYS.
struct _MK_EFF_EVENTOBJECT {
    int pxh;
    VECTOR sclinit, sclspd, col, subcol;
    int dloop, slctcol, bFront;
};

// A picture on a white screen. Speeds are alpha in a frame, of 128.
struct _MK_EFF_SORENNA {
    float scr_wout_spd, scr_fadein_spd;   // the white comes and goes
    float base_wout_spd, base_fadein_spd; // the picture goes and comes
    int base_wait_frm;
    COORDPARAM base_mov_prm; // how it moves in a frame
    VECTOR ofs_hat;          // a second, smaller picture
    float scl_hat;
};
