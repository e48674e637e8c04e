// The types of field units, and what a stage says about its own: which kinds it has, and how they differ from
// the usual ones.
#pragma once
#include <array>
#include <cstdint>
#include <span>

// A unit's type number chooses its row in kUnitTypes, and its behaviour.
enum : int {
    kTypeCar = 1,
    kTypeBalloon = 3,
    kTypeRux = 6,  // VORX: bomber and carrier
    kTypeHuv = 7,  // fighter
    kTypeFod = 8,  // QUIR: the mothership
    kTypeYoz = 9,  // VORX: helicopter
    kTypeVux = 10, // scout
    kTypeZuv = 11, // the flying top of a tank
    kTypeSov = 12, // that tank
    kTypeKib = 13, // the great aircraft
    kTypeJom = 14, // a small one that it carries
    kTypeVok = 15, // landship
    kTypeWmc = 16, // QUIR: missile car
    kTypeWib = 17, // gun car
    kTypePerson = 18,
    kTypeFba = 19, // VORX: fixed gun
    kTypeHix = 20, // heavy beam cannon
    kTypeFbb = 21, // QUIR: missile boat
    kTypeYud = 22, // jet
    kTypeNuz = 23, // wing
    kTypeQiv = 24, // tank
    kTypeFbc = 25, // fixed gun
    kFieldUnitTypes
};

enum UNIT_CLASS { kClassCar, kClassTank, kClassWalker, kClassAir, kClassBattery };

// How a type gets about.
enum UNIT_BUILD {
    kBuildGround, // wheels, tracks, feet, or a foundation
    kBuildPlane,  // flies where its nose points, and banks
    kBuildRotor,  // stays level
    kBuildShip,   // stays level, turns very slowly, and remains as a wreck
};

struct UNIT_SIGHT {
    float w, h, d; // it sees `d` ahead, and there `w` and `h` to each side; all 0: it has no such sight
};

struct UNIT_TYPE {
    UNIT_CLASS unit_class;
    UNIT_BUILD build;
    UNIT_SIGHT sight;
};

inline constexpr auto kUnitTypes = [] {
    std::array<UNIT_TYPE, kFieldUnitTypes> t = {};
    // clang-format off
    t[kTypeCar]     = {kClassCar,     kBuildGround, {}};
    t[kTypeBalloon] = {kClassAir,     kBuildRotor,  {}};
    t[kTypeRux]     = {kClassAir,     kBuildShip,   {4000, 4000, 10000}};
    t[kTypeHuv]     = {kClassAir,     kBuildPlane,  {2000, 2000, 10000}};
    t[kTypeFod]     = {kClassAir,     kBuildShip,   {}};
    t[kTypeYoz]     = {kClassAir,     kBuildRotor,  {2000, 2000, 3000}};
    t[kTypeVux]     = {kClassAir,     kBuildPlane,  {800, 800, 3000}};
    t[kTypeZuv]     = {kClassAir,     kBuildPlane,  {1800, 1800, 8000}};
    t[kTypeSov]     = {kClassTank,    kBuildGround, {880, 880, 4000}};
    t[kTypeKib]     = {kClassAir,     kBuildShip,   {}};
    t[kTypeJom]     = {kClassAir,     kBuildRotor,  {}};
    t[kTypeVok]     = {kClassCar,     kBuildShip,   {}};
    t[kTypeWmc]     = {kClassCar,     kBuildGround, {}};
    t[kTypeWib]     = {kClassCar,     kBuildGround, {}};
    t[kTypePerson]  = {kClassWalker,  kBuildGround, {}};
    t[kTypeFba]     = {kClassBattery, kBuildGround, {10000, 10000, 5000}};
    t[kTypeHix]     = {kClassBattery, kBuildGround, {5000, 5000, 5000}};
    t[kTypeFbb]     = {kClassBattery, kBuildGround, {}};
    t[kTypeYud]     = {kClassAir,     kBuildPlane,  {2000, 2000, 8000}};
    t[kTypeNuz]     = {kClassAir,     kBuildPlane,  {2000, 2000, 8000}};
    t[kTypeQiv]     = {kClassTank,    kBuildGround, {800, 800, 4000}};
    t[kTypeFbc]     = {kClassBattery, kBuildGround, {5000, 5000, 5000}};
    // clang-format on
    return t;
}();

// The side of a field unit, and the kind of an entry in the target list. Machines of `belong` 0 are QUIR's.
enum : int { kQuirUnit = 1, kVorxUnit, kQuirObject, kVorxObject, kCivilian };

struct ISH_MAPUNIT {
    const char *tag; // the kind of map object that is its template
    int num;         // type number
    int side;        // kQuirUnit, kVorxUnit or kCivilian
};

// What a search looks for, on the other side; or, in place of that, that it keeps clear of any machine.
enum : uint32_t { kAvoidMachines = 0x1, kSeekFieldUnits = 0x2, kSeekMachines = 0x4, kSeekObjects = 0x8 };

// When a bomber lets its bombs go without a target, and when it uses its beam.
enum ISH_BOMBER {
    kBomberFree,      // both from the start
    kBomberTwoPhases, // bombing runs until a middle cut-scene has been played, the beam from then on
    kBomberNoRuns,    // the beam from the start, and never a run
};

struct FIELD_UNITS {
    std::span<const ISH_MAPUNIT> mapunit_list;
    int scouts_aim_for = 0;                // the type to which scouts hand what they find; 0: none
    uint32_t hunters_seek = kSeekMachines; // fighters, tanks and their tops
    bool brake_by_target = false;          // fighters and tops slow down earlier and harder for field units
    uint32_t bombs_seek = kSeekMachines;
    ISH_BOMBER bomber = kBomberFree;
    bool mothership_burns = true; // it shows its burners
    bool counts_fighters = false; // those that are shot down, in GmEveHuvCount
};
