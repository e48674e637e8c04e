// A machine is one record, with all that belongs to it. Only tables.cpp reads the machines' own files, so
// that another number compiles one file.
#pragma once
#include "disc/files.h"
#include "prg/gm/machines/looks.h"
#include "prg/gm/unit_types.h"
#include <span>

// What a machine holds.
struct ARMS {
    WZ_ARMS far, fix, special;
};
constexpr WZ_ARMS in_both_hands(int16_t gun) {
    return WZ_ARMS({gun}, WZ_ARMS::kBothHands);
}
constexpr WZ_ARMS in_turn(int16_t first, int16_t then) {
    return WZ_ARMS({first, then}, WZ_ARMS::kInTurn);
}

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
#define MACHINE_TYPE(name) kWz##name, #name, FILE_##name##_CRA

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
constexpr float kDown = kQuarterCircle; // turns a flame towards the ground

// The sliding sensor lamp of VORX's machines.
struct LAMP {
    MK_PART part = {};
    int joint = -1;
    VECTOR trans = {};
    float radius = 2, pitch = 0;
    VECTOR colour = {255, 8, 8, 255};
};

constexpr _MK_EFF_DECORATEWZ walks(float depth, float dust, const VECTOR &print) {
    const VECTOR ofs{0, depth, 0, 1};
    return {{ofs, {dust, dust, dust}, PTCL_FOOT_DUST}, {ofs, {1.5, 1.5, 1.5}, PTCL_FOOT_SAND}, print};
}
constexpr _MK_EFF_DECORATEWZ glides(const VECTOR &on_land, const VECTOR &on_sand, float width) {
    const VECTOR scl{width, 1.5, width};
    return {{{on_land.x, on_land.y, on_land.z, 1}, scl, PTCL_HOVER_DUST},
            {{on_sand.x, on_sand.y, on_sand.z, 1}, scl, PTCL_HOVER_DUST},
            {1, 1, 1}};
}

constexpr float kHeavy = 1.f / 3, kMedium = kWzMediumArmour, kLight = 0.53f; // armour

struct MACHINE {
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
};

extern const std::array<const MACHINE *, kMachines> kWzRecords;
const MACHINE &GmWzRecord(int wztype);
