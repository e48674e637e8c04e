// A machine is one record, with all that belongs to it. Only who makes a table while it is compiled reads the
// machines' own files (records.h), so that another number compiles a few files. All others read kWzRecords.
#pragma once
#include "disc/files.h"
#include "prg/gm/machines/weapon.h"
#include "prg/gm/tb_prm.h"
#include "prg/gm/unit_types.h"
#include "prg/gm/weapon_look.h"
#include "prg/tl/tik_gallery.h"
#include <span>

// What a machine holds.
struct ARMS {
    WZ_ARMS far, fix, special;
};

// The types of a machine are its paints, and differ in what they hold. Four files of a type follow one
// another on the disc: motions, patterns, model, texture set.
struct TYPE {
    WZ_TYPE type;
    const char *name; // of its files
    uint32_t first_file;
    ARMS arms;
    VECTOR debris = {};    // a colour of its own
    uint32_t textures = 0; // a texture set that lies elsewhere
};

// ---- close combat ----

// By WZ_BLOW. The frames are those of the action at rate 1.
struct MELEE_BLOWS {
    int16_t pow[kWzBlows]; // -1: it doesn't strike in that action
    int16_t pow_accm[kWzBlows];
    int8_t hitstart[kWzBlows];
    int8_t hitend[kWzBlows]; // the first frame after the window; -1: all of the action is the window
};

// A fan from the lower end of a blade to the way that its tip has come.
struct MELEE_TRAIL {
    int ndiv;                // 0: none
    VECTOR spl_top, spl_btm; // from the weapon's place
    VECTOR spl_col;          // 128 is full
    int ofsnum = 1;          // so many side by side, for claws
};

// What is seen of a saber or a heat weapon.
struct MELEE_BLADE {
    int pxh;
    _MK_PLGT_STAT plgt_stat; // only the player's gives light
    VECTOR col = {1, 1, 1, 1};
    VECTOR retract = {0, 0, -0.1, 0}; // how a saber starts to shrink
};

// The directions in which a limb joins in a plain blow: bits, for a unit that walks and for one that runs.
enum : uint8_t { kGoingAhead = 1, kGoingBack = 2, kGoingLeft = 4, kGoingRight = 8, kGoingAnywhere = 15 };

struct _MK_EFF_MELEE_PRIM {
    MK_KIND effect;
    int kind;       // MELEE_ID
    WZ_MODEL model; // gmkmelee_table.cpp fills it in
    const MELEE_BLOWS *blows;
    int joint;     // that it hangs on,
    VECTOR place;  // and where
    int root;      // It strikes on a line from this joint, or with -1 from its place,
    VECTOR hitofs; // to this point of its own joint.
    WZ_LIMB limb;
    bool bPunch; // its hit shows as rings, not as a slash
    bool bFoot;  // They would lie flat, but no blow has such.
    MELEE_TRAIL trail;
    MELEE_BLADE blade;
    uint8_t walk_stat = kGoingAnywhere, run_stat = kGoingAnywhere;
};

// ---- burners and lamp ----

// How a burner differs from its row, on one joint or another.
enum : uint32_t {
    kLit = 0x1,
    kOtherSide = 0x2, // its x is negated,
    kTurned = 0x4,    // and so are its turns about y and z
    kOtherEnd = 0x8,  // its z is negated
    kMirrored = kOtherSide | kTurned,
};
struct FLAME {
    MK_PART part;
    VECTOR trans, rotate, scale;
    struct {
        int joint = -1;
        uint32_t how = 0;
    } on[4] = {};
    int model = -1; // if it isn't its side's
};

// The sliding sensor lamp of VORX's machines.
struct LAMP {
    MK_PART part = {};
    int joint = -1;
    VECTOR trans = {};
    float radius = 2, pitch = 0;
    VECTOR colour = {255, 8, 8, 255};
};

struct WZ_RECORD {
    WZ_MACHINE body; // its muzzles are the weapons'
    WZ_SIDE side;
    WZ_MELEE melee;
    float armour;
    std::span<const TYPE> types;
    std::span<const WEAPON> weapons;
    std::span<const _MK_EFF_MELEE_PRIM> blades;
    std::span<const FLAME> flames;
    LAMP lamp = {};
    // The pattern event that prepares the lamp, counted from PTN_VISLENT_MACHINE_OPEN, and its joint there.
    struct {
        int event = -1, joint = -1;
    } lamp_event = {};
    _MK_EFF_DECORATEWZ dust; // that it raises, and its footprints
    VECTOR debris;           // the colour of its pieces

    // In menus. The first paint is the plain one, and pairs of shoulder buttons choose the others, if there
    // are any.
    std::array<int16_t, 4> paints;
    struct {
        uint64_t view; // its bit in the save
        GALLERY_WZ pictures;
        uint32_t words; // the texture set with its name and its text
        int voice;
    } gallery;
    EXTRA_WZ extra; // without the ids, which follow from the paints
    TB_PRM strength;
};

extern const std::array<const WZ_RECORD *, kMachines> kWzRecords;
const WZ_RECORD &GmWzRecord(int wztype);

constexpr uint32_t GmWzIdOf(const WZ_RECORD &machine, const TYPE &type) {
    return uint32_t(machine.body.model) | uint32_t(type.name[4] - '1') << 8 |
           uint32_t(type.name[3] - 'A') << 16;
}
