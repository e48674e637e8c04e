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
