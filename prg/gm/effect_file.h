// The effects' files, and the names of what is in them. disc/effect writes them.
//
//     EFFOBJ.PX3     the 64 shared models (MODEL_...)
//     EFFECT00.XTS   the textures, of which particles use "EPTCL00" to "EPTCL31"
//     PTCLPACK.DAT   the particle lists (PTCL_...)
//     STAGEnn.EVP    a stage's sequences: what happens, frame by frame, when a map object breaks
//     EVP_STnn.DAT   which sequence belongs to which display object
//     STnnsscc.CUT   how a cut-in's face blinks and talks
#pragma once
#include "console/memory.h"
#include "prg/cmn/pax_crd.h"
#include <array>
#include <cstdio>

// GS ALPHA values.
constexpr uint64_t kMkAdd = 0x48, kMkMix = 0x44, kMkDarken = 0x42;

// ---- shared models ----

// Translucent triangles are added to the picture, but for footprints, which darken it, and the hole and the
// burn mark, which are mixed in. Opaque triangles are drawn as they are.
enum MK_MODEL {
    MODEL_ELECTRIC_FIELD = 0, // three of them
    MODEL_SHELL = 3,
    MODEL_SMALL_SHELL = 4,
    MODEL_CANNON_FLASH = 5,
    MODEL_BEAM = 6,       // four, along +z and 1 long: two of QUIR, two of VORX
    MODEL_BEAM_DOME = 10, // four, likewise
    // Flames lie along -z.
    MODEL_FLAME_QUIR = 14,
    MODEL_FLAME_FOD = 15,
    MODEL_FLAME_JOW = 16,
    MODEL_FLAME_BUQ = 17,
    MODEL_FLAME_HAMMER = 18,
    MODEL_FLAME_VORX = 19,
    MODEL_FLAME_RUX = 20,
    MODEL_FLAME_JET = 21,
    MODEL_SABER = 22, // along -z, about 144 long
    MODEL_EYE_FLASH = 23,
    MODEL_FOOTPRINT = 24, // in the x-z plane, as the next
    MODEL_CLAW_PRINT = 25,
    MODEL_SLASH = 26,
    MODEL_CHAIN_LINK = 27, // along z, as the next two
    MODEL_WHIP_LINK = 28,
    MODEL_HOT_WHIP_LINK = 29,
    MODEL_HEAT_AXE = 30,
    MODEL_HEAT_SWORD = 31,
    MODEL_HEAT_ROD = 32,
    MODEL_GLOW = 33, // in the x-y plane, about 25 from its middle to its points
    MODEL_SUN = 34,
    MODEL_ROUND = 35,
    MODEL_GUN_FLASH = 36, // four
    MODEL_MISSILE = 40,
    MODEL_MISSILE_FLAME = 41,
    MODEL_RING = 42,       // in the x-y plane, with a radius of 6
    MODEL_SHOCK_RING = 43, // in the x-z plane, with a radius of 4
    MODEL_RIPPLE = 44,     // in the x-z plane, with a radius of 40
    MODEL_LENS_SPOT = 45,  // five
    MODEL_BEAM_SPLASH = 50,
    MODEL_TRACER = 51,
    MODEL_VALCAN_FLASH = 52, // four
    MODEL_CASE = 56,
    MODEL_VYRE = 57,
    MODEL_HOLE = 58, // in the x-y plane, as the next two
    MODEL_EMBER = 59,
    MODEL_BURN_MARK = 60,
    MODEL_DEBRIS = 61,
    MODEL_FIREBALL = 62, // for scenes, as the next
    MODEL_SHARD = 63,
    MODEL_COUNT
};

// ---- particle lists ----

// Counted from 0; a list's id is one more. Those marked * go on until their owner ends them. All others use
// each particle once and end by themselves. Numbers without a name are empty lists.
enum MK_PARTICLES {
    PTCL_FLASH = 0,
    PTCL_EXPLOSION = 1, // flash, fire, debris and smoke in one
    PTCL_BILLOW = 2,    // fire that turns into slow smoke
    PTCL_SMALL_EXPLOSION = 3,
    PTCL_SAND_DRIFT = 4, // *
    PTCL_DAMAGE_SMOKE = 5,
    PTCL_RUBBLE = 6,
    PTCL_SMOKE = 7,
    PTCL_FOOT_DUST = 8,
    PTCL_DUST_CLOUD = 9,
    PTCL_WATER_BLAST = 10,
    PTCL_SMOKE_COLUMN = 11,
    PTCL_HIT_FLASH = 12,
    PTCL_GLASS = 13,
    PTCL_SPARKS = 14,
    PTCL_FIRE = 15,
    PTCL_SCRAP = 16,
    PTCL_DUST_RING = 20,
    PTCL_STEAM = 22,
    PTCL_SMOKE_TRAIL = 23,
    PTCL_MISSILE_TRAIL = 24, // *
    PTCL_EMBERS = 26,
    PTCL_BURNING_TRAIL = 27,
    PTCL_HIT_SMOKE = 28,
    PTCL_WATER_COLUMN = 29,
    PTCL_SPLASH = 30,
    PTCL_SPRAY = 31,
    PTCL_FIREBALL = 33, // about 40 across at scale 1
    PTCL_FOOT_SAND = 34,
    PTCL_EXHAUST = 35,   // *
    PTCL_CHIMNEY = 36,   // *
    PTCL_TREE_DUST = 38, // this and PTCL_LEAVES are all that a stage with few particles gives what topples
    PTCL_BLAST = 39,
    PTCL_BLAST_FIRE = 40,
    PTCL_BLAST_SPARKS = 41,
    PTCL_HULL_BLAST = 42, // PTCL_BLAST high above the ground, without its dust
    PTCL_GROUND_HIT = 43,
    PTCL_DARK_HIT_SMOKE = 45,
    PTCL_SAND_HIT = 46,
    PTCL_HOVER_DUST = 51,   // *
    PTCL_LAUNCH_SMOKE = 53, // *
    PTCL_ELECTRIC_BURST = 56,
    PTCL_LEAVES = 59,
    PTCL_MUZZLE_SMOKE = 60, // *
    PTCL_BACKBLAST = 62,    // *
    PTCL_HOVER_SAND = 63,   // *
    PTCL_COUNT
};

// The pictures "EPTCL00" to "EPTCL31". They are white or grey, and take their colour from the particle.
enum MK_PARTICLE_TEXTURE {
    TEX_PUFF = 0,   // four faceted clouds
    TEX_FLAME = 4,  // four
    TEX_STAR = 8,   // two
    TEX_SHARD = 10, // four
    TEX_SPARK = 14, // two small lozenges
    TEX_DROP = 16,  // two
    TEX_JET = 18,   // two upright sheaves, of water or earth
    TEX_LEAF = 20,  // two
    TEX_WISP = 22,  // two flat clouds
    TEX_RING = 24,
    TEX_BEAD = 25,
    TEX_BLOCK = 26, // two
    TEX_LAMP = 28,
    TEX_STREAK = 29, // three
    TEX_COUNT = 32
};
// Bits of _MKPTCLGRP01_PACK::xt: flames, and all that shines by itself. Light falls on the others.
constexpr uint32_t kMkFlames = 0xFu << TEX_FLAME, kMkShining = kMkFlames | 3u << TEX_STAR | 3u << TEX_SPARK |
                                                               3u << TEX_RING | 0xFu << TEX_LAMP;

// ---- timed changes ----

// _MKCHDAT::actid[0]. CH_ANGLE turns an angle in radians by a step in degrees.
enum : uint8_t { CH_ADD, CH_EQU, CH_MUL, CH_SHFT, CH_ANGLE };
// _MKCHDAT::actid[1]: the type of the member.
enum : uint8_t { CH_S8, CH_S16, CH_S32, CH_U8, CH_U16, CH_U32, CH_FLOAT };

// A change of one member of a structure, made in each of `nloop` frames from `frame` on.
struct _MKCHDAT {
    int32_t frame; // -1 ends the list
    int32_t nloop;
    int32_t chenum; // the member's number
    uint32_t dat_uint32;
    int32_t dat_int32;
    float dat_float;
    uint8_t actid[4];
    ptr32<const _MKCHDAT> next; // null, as always in a file: the record that follows
};

// The numbers of the members of a COORDPARAM; y, z and w follow each.
enum { CH_TRANS = 0, CH_ROTATE = 4, CH_SCALE = 8, CH_COORDPARAM_MEMBERS = 12 };

// ---- the particle file ----

// Each component is min + rdmul * (rdlv / 2 - (rand() & rdlv)).
struct _MKRANDFVECTOR {
    VECTOR min, rdmul;
    uint16_t rdlv[4];
};

struct _MKPTCL01;

// A group of particles: how many there are, and the ranges from which each draws its values at birth.
struct _MKPTCLGRP01 {
    int32_t nptcl;
    uint32_t stat;
    uint32_t count;             // steps since its start: the clock of its changes
    int32_t ptcl_ofs;           // the most that are born in one frame
    _MKRANDFVECTOR ptcl_col;    // 128 is the texture's own colour
    _MKRANDFVECTOR ptcl_subcol; // lost in each frame
    _MKRANDFVECTOR ptcl_spd, ptcl_pos;
    _MKRANDFVECTOR ptcl_scl;    // width and height
    _MKRANDFVECTOR ptcl_sclspd; // a third of what they grow by in a frame
    _MKRANDFVECTOR ptcl_alph;   // at birth, at most, gained in a frame, lost in a frame
    _MKRANDFVECTOR ptcl_grv;    // y: a second, downward speed
    _MKRANDFVECTOR ptcl_addgrv; // y: what that grows by
    VECTOR pos;                 // how far the emitter moved in the last frame
    VECTOR last_pos;
    uint32_t init_func, main_func;
    ptr32<_MKPTCL01> ptcl;
};

// _MKPTCLGRP01::init_func: a particle is born again when it has faded, or is used once.
enum : uint32_t { PTCL_BORN_AGAIN, PTCL_BORN_ONCE, PTCL_BORN_AGAIN_TOO };
// _MKPTCLGRP01::main_func: a particle keeps a colour of its own, or takes the group's in every frame.
enum : uint32_t { PTCL_OWN_COLOUR, PTCL_GROUP_COLOUR };

// The numbers of the members of a group. A range has twelve: four of `min`, of `rdmul` and of `rdlv`.
enum {
    CH_NPTCL,
    CH_STAT,
    CH_COUNT,
    CH_PTCL_OFS,
    CH_PTCL_COL,
    CH_PTCL_SUBCOL = CH_PTCL_COL + 12,
    CH_PTCL_SPD = CH_PTCL_SUBCOL + 12,
    CH_PTCL_POS = CH_PTCL_SPD + 12,
    CH_PTCL_SCL = CH_PTCL_POS + 12,
    CH_PTCL_SCLSPD = CH_PTCL_SCL + 12,
    CH_PTCL_ALPH = CH_PTCL_SCLSPD + 12,
    CH_PTCL_GRV = CH_PTCL_ALPH + 12,
    CH_PTCL_ADDGRV = CH_PTCL_GRV + 12,
    CH_POS = CH_PTCL_ADDGRV + 12,
    CH_LAST_POS = CH_POS + 4,
    CH_INIT_FUNC = CH_LAST_POS + 4,
    CH_MAIN_FUNC,
    CH_GROUP_MEMBERS
};

// The file is a _MK_FILE_HEADER and its lists. A list is a _MK_BLOCK_HEADER with the number of its packs, and
// those. A pack is a _MK_BLOCK_HEADER with the bytes that follow it, this record, and the group's changes.
struct _MKPTCLGRP01_PACK {
    _MKPTCLGRP01 grp;
    uint32_t xt, xt2;      // bit i of `xt`: texture i may be used
    uint32_t abr, abr_fix; // the halves of a GS ALPHA value
    uint32_t tcnt;         // 1: its colour is a shade of the dust of the ground where it starts
};

struct _MK_FILE_HEADER {
    uint32_t pad0, count, pad1[2];
};
struct _MK_BLOCK_HEADER {
    uint32_t size, pad[3];
};

// ---- a stage's sequences ----

// The file is a _MK_FILE_HEADER and its sequences. Each is this record, `changes` _MKCHDAT that move the
// object (the last ends the list), and its entries.
struct _MKEVEEFF_HEADER {
    uint32_t pad0[2];
    uint32_t size; // of all that follows `odd`
    uint32_t odd;  // size % 16; the next sequence starts at a multiple of 16
    float radius;  // of the object for which it is written: its particles grow and shrink with the object
    uint32_t pad1;
    uint32_t ntbl; // particle lists that it keeps track of
    uint32_t changes;
};

// _MKEVEEFF_TBLUN_BASE::id.
enum : uint32_t { EVE_END, EVE_PARTICLE, EVE_BREAK, EVE_COLOUR, EVE_SOUND };

// What a sequence's particles hang on. Those that are "carried" move with it; the others stay behind.
enum : uint32_t {
    LINK_WORLD,
    LINK_SCRIPT_CARRIED, // the sequence's own movement
    LINK_SCRIPT,
    LINK_START_CARRIED, // where the object stood
    LINK_START,
    LINK_OBJECT_CARRIED, // where the object is
    LINK_OBJECT,
};

// _MKEVEEFF_TBLUNWRK_PTCL::flg. The list starts where the line from the camera to its place meets the object.
constexpr uint32_t EVEP_ON_SURFACE = 0x1;

struct _MKEVEEFF_TBLUN;
struct _MKEVEEFF_TBLUN_BASE {
    uint32_t id, flg;
    int32_t actfrm; // -1 ends the entries
    ptr32<const _MKEVEEFF_TBLUN> next;
    COORDPARAM prm;
};
struct _MKEVEEFF_TBLUNWRK_PTCL {
    uint32_t id; // a list's id
    uint32_t flg, link;
    float ofspos[3];
    uint32_t wrk[2];
};
struct _MKEVEEFF_TBLUNWRK_PTCLCOL {
    VECTOR base_col; // for the list that was started last
    uint32_t wrk[4];
};
struct _MKEVEEFF_TBLUNWRK_SE {
    int32_t se_id;
    uint32_t wrk[7];
};
struct _MKEVEEFF_TBLUN {
    _MKEVEEFF_TBLUN_BASE base;
    union {
        _MKEVEEFF_TBLUNWRK_PTCL ptcl;
        _MKEVEEFF_TBLUNWRK_PTCLCOL col;
        _MKEVEEFF_TBLUNWRK_SE se;
    } wrk;
};

// The sequences, which are the same in all stages.
enum MK_SEQUENCE {
    BREAK_NONE = -1,
    BREAK_HOUSE,    // up to 20 m high: it sinks in a cloud of dust
    BREAK_TOWER,    // up to 90 m
    BREAK_FORTRESS, // 100 m or longer: blasts run over it, and then it sinks
    BREAK_MAST,     // 90 m high: it comes down slowly, towards its own +z, where its wreck lies
    BREAK_TOPPLE,   // a tree or a pole: likewise, but fast
    BREAK_BURST,    // fuel, or a great target: a fireball
    BREAK_VEHICLE,  // a small blast; like all that follow, it leaves the object where it is
    BREAK_AIRCRAFT, // it catches fire
    BREAK_SHIP,     // 80 m or longer: a chain of blasts along its z
    BREAK_SEQUENCES
};

// The break table is this record and `count` numbers of sequences, by display object; -1 is none.
struct _MK_BFO_HEADER {
    uint32_t count, pad;
};

// ---- cut-ins ----

// The file is this record and, for each part of the face, a _MK_BLOCK_HEADER (whose size counts itself too)
// with the part's commands.
struct _MK_EFF_CUT_IN_BIN_HEADER {
    uint32_t filesize;
    int32_t nobj;
    uint32_t tex_anim_flg; // TEXANIM_..., of every part
    uint32_t dmy, flg;
    int32_t stage, scene, cutnum;
    float dispx, dispy; // from the middle of a screen of 640 x 480
    float width, height;
    float texpos[8]; // the part of the base picture that is shown
    VECTOR scale;
    uint32_t reserved[8];
};

enum : uint32_t { TEXANIM_OWN_TEXPOS = 0x1, TEXANIM_OUTER_FRAME = 0x2, TEXANIM_INNER_FRAME = 0x4 };

// _MK_EFF_CUT_IN_BUN::id. data[0] is how long the next picture stays, or a loop's passes (0: for ever).
enum : uint32_t { CUT_END, CUT_NEXT, CUT_LOOP, CUT_LOOP_END };

struct _MK_EFF_CUT_IN_BUN {
    uint32_t next, id, flg, dmy;
    uint32_t data[4];
};

// The pictures of cut-in (4, 2, 1) are "E42-01_a1", the whole face of 256 x 256, and for each moving part two
// of 64 x 64 that are laid over it: "E42-01_b1" and "E42-01_b2" for the first part, then "_c" and "_d".
enum { CUT_FACE, CUT_MOUTH, CUT_FAR_EYE, CUT_NEAR_EYE, CUT_PARTS };
constexpr int kCutInSize = 256, kCutInPartSize = 64, kCutInPartPictures = 2;
inline constexpr float kCutInPartOffsets[CUT_PARTS][2] = {{0, 0}, {140, 123}, {169, 48}, {97, 52}};

struct _MK_EFF_CUT_IN {
    int stage, scene, cutnum;
    uint32_t load_item; // its file
};
// clang-format off
inline constexpr _MK_EFF_CUT_IN cut_in[] = {
    {1, 1, 1, 650}, {1, 2, 1, 651},
    {2, 2, 1, 652}, {2, 3, 1, 653}, {2, 4, 1, 654}, {2, 5, 1, 655},
    {3, 1, 1, 656}, {3, 2, 1, 657}, {3, 2, 2, 658}, {3, 2, 3, 659},
    {4, 2, 1, 660}, {4, 3, 1, 661}, {4, 3, 2, 662},
    {5, 1, 1, 663}, {5, 2, 1, 664}, {5, 3, 1, 665}, {5, 3, 2, 666},
    {6, 3, 1, 667}, {6, 3, 2, 668},
    {8, 3, 1, 669}, {8, 4, 1, 670}, {8, 4, 2, 671},
    {9, 1, 1, 672}, {9, 1, 2, 673}, {9, 1, 3, 674}, {9, 2, 1, 675}, {9, 3, 1, 676}, {9, 4, 1, 677}, {9, 5, 1, 678},
};
// clang-format on

// The key of a part's picture, counted from 1.
inline std::array<char, 16> mkCutInKey(const _MK_EFF_CUT_IN &cut, int part, int picture) {
    std::array<char, 16> key;
    std::snprintf(key.data(), key.size(), "E%d%d-%02d_%c%d", cut.stage % 10, cut.scene % 10, cut.cutnum % 100,
                  'a' + part, picture % 10);
    return key;
}

// The two pictures of the white overlay.
inline constexpr char kOverlayPicture[] = "E73-01_a1", kOverlayHat[] = "E73-01_b1";

static_assert(sizeof(_MKCHDAT) == 32 && sizeof(_MKRANDFVECTOR) == 48 && sizeof(_MKPTCLGRP01_PACK) == 528);
static_assert(sizeof(_MKEVEEFF_TBLUN) == 96 && sizeof(_MK_EFF_CUT_IN_BIN_HEADER) == 128);
