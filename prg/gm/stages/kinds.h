// Every kind of field unit. A stage lists those that its field places or asks for; the tag names the map
// object that is a kind's template there.
#pragma once
#include "prg/gm/stages/def/fieldunit.h"

namespace kind {

// VORX
constexpr ISH_MAPUNIT kFighter{"XAA", kTypeHuv, kVorxUnit}, kLeadFighter{"XAB", kTypeHuv, kVorxUnit};
constexpr ISH_MAPUNIT kRotor{"XAC", kTypeYoz, kVorxUnit}, kScout{"XAD", kTypeVux, kVorxUnit};
constexpr ISH_MAPUNIT kBomber{"YCA", kTypeRux, kVorxUnit};
constexpr ISH_MAPUNIT kTankTop{"XAE", kTypeZuv, kVorxUnit}, kTankBase{"XBC", kTypeSov, kVorxUnit};
constexpr ISH_MAPUNIT kGreatAircraft{"YEA", kTypeKib, kVorxUnit}, kSmallAircraft{"XAF", kTypeJom, kVorxUnit};
constexpr ISH_MAPUNIT kLandship{"YGA", kTypeVok, kVorxUnit};
constexpr ISH_MAPUNIT kCoastGun{"XCN", kTypeFba, kVorxUnit}, kBeamCannon{"XCQ", kTypeHix, kVorxUnit};

// QUIR
constexpr ISH_MAPUNIT kJet{"XAG", kTypeYud, kQuirUnit}, kWing{"XAJ", kTypeNuz, kQuirUnit};
constexpr ISH_MAPUNIT kMothership{"YBE", kTypeFod, kQuirUnit};
constexpr ISH_MAPUNIT kMissileCar{"XBA", kTypeWmc, kQuirUnit}, kGunCar{"XBB", kTypeWib, kQuirUnit};
constexpr ISH_MAPUNIT kTank{"XBD", kTypeQiv, kQuirUnit}, kPostGun{"XCW", kTypeFbc, kQuirUnit};
constexpr ISH_MAPUNIT kMissileBoat{"XCV", kTypeFbb, kQuirUnit}, kLandingBoat{"XCV", kTypeCar, kQuirUnit};

// Nobody's
constexpr ISH_MAPUNIT kPerson{"XDA", kTypePerson, kCivilian}, kBalloon{"XAN", kTypeBalloon, kCivilian};
constexpr ISH_MAPUNIT kBus{"XCA", kTypeCar, kCivilian}, kBike{"XCH", kTypeCar, kCivilian};
constexpr ISH_MAPUNIT kCar{"XCB", kTypeCar, kCivilian}, kSecondCar{"XCC", kTypeCar, kCivilian},
    kThirdCar{"XCD", kTypeCar, kCivilian}, kFourthCar{"XCY", kTypeCar, kCivilian},
    kFifthCar{"XCZ", kTypeCar, kCivilian};
constexpr ISH_MAPUNIT kLorry{"XCE", kTypeCar, kCivilian}, kDigger{"XCF", kTypeCar, kCivilian},
    kTanker{"XCG", kTypeCar, kCivilian};
constexpr ISH_MAPUNIT kArmyLorry{"XCI", kTypeCar, kCivilian}, kArmyTanker{"XCJ", kTypeCar, kCivilian},
    kArmyCar{"XCK", kTypeCar, kCivilian};

} // namespace kind
