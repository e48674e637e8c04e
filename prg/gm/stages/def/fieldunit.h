// What a stage says about its field units: which kinds it has, and how they differ from the usual ones.
#pragma once
#include <cstdint>
#include <span>

// A unit's type number chooses its class, its behaviour and its sight.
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
