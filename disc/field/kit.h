// What fields are dressed with: houses, trees, rocks, works and vehicles, each whole and broken.
//
// In metres, as all solids: y up, z forward. What stands has its foot at the origin, what flies its middle.
#pragma once
#include "disc/shape/solid.h"

namespace kit {

// Numbers by chance that are the same in every run.
class Dice {
public:
    explicit Dice(uint32_t seed) : state(seed * 0x9E3779B1 + 1) {}
    double operator()(double from = 0, double to = 1);
    int below(size_t count) { return int((*this)() * double(count)); }

private:
    uint32_t state;
};

// A picture on upright faces, repeated once for every bay and storey. It takes the face's colour. Windows
// that were faces of their own would flicker in the distance, where a step of depth is more than a metre.
enum Pattern {
    kPlain,
    kWindows,
    kRibbons,
    kArcades,
    kSheeting,
    kMasonry,
    kRipples,
    kLitWindows,
    // On the ground, every 32 metres; lamplight is as wide as a plate.
    kGroundTufts,
    kGroundDrifts,
    kGroundSlabs,
    kGroundMended,
    kGroundLamplit,
    kPatterns
};
constexpr double kStorey = 3.8, kBay = 4.4;
// The tag of what bars a route until it is broken.
constexpr const char *kBarrier = "BAR";

// One state of an object. Its main pieces are its collision mesh too; trimmings are only seen.
struct Body {
    struct Piece {
        Solid solid;
        Pattern pattern;
        bool main;
    };
    std::vector<Piece> pieces;

    Body &add(const Solid &solid, Pattern pattern = kPlain);
    Body &trim(const Solid &solid, Pattern pattern = kPlain);
    Body &add(const Body &other);
    Body move(double x, double y, double z) const;
    Body turn(char axis, double degrees) const;
    Body scale(double x, double y, double z) const;
    Body scale(double k) const { return scale(k, k, k); }
    Body both() const;     // and its mirror image
    Body passable() const; // all of it is trimming

    struct Box {
        Vec low, high;
        double reach() const; // from the origin, seen from above
    };
    Box box() const; // around the main pieces; without any, around all
};

// How an object takes a blow, and what is seen when it breaks.
enum Nature {
    kLasts,     // rock
    kCollapses, // a building sinks into its dust
    kTopples,   // a mast: slowly, and its wreck lies where it has come down
    kFalls,     // a tree or a pole, as soon as it is touched
    kBursts,    // fuel, or a machine
    kWater,
    kDrives,
    kFlies,
    kTurns, // a turret or its barrel: what carries it takes its hits
    kWalks  // its states are the steps of its walk; nothing hits it
};
enum Target { kNoTarget, kOfQuir, kOfVorx };

struct Kind {
    Nature nature;
    std::vector<Body> states;
    std::vector<int> hit_points = {}; // of each state but the last
    int seen_to = 0;                  // in the game's units; 0: as far as the view goes
    Vec muzzle = {};                  // of a field unit; one that is off the middle has a twin
    Ring nozzles = {};                // likewise; two at most
    std::vector<Kind> parts = {};     // that break by themselves, or turn
    Vec seat = {};                    // of such a part
    struct Mount {                    // of a part that turns, in degrees: as FIELD_MOUNT
        double rest, traverse, elevation;
    } mount = {};
    Body carriage = {}; // its first state without such parts

    // Where the game knows it by name or by number: three letters, and its first object in the model file.
    std::string tag = {};
    int number = -1;
    Target target = kNoTarget;

    Kind known_as(const char *tag, int number = -1, Target target = kNoTarget) const;
    Kind lasting(std::vector<int> hit_points) const;
    Kind unbreakable() const { return lasting({}); }
    Kind seen(int to) const;
    Kind lit() const; // there is light in some of its windows
    Kind scaled(double by) const;
};

// What is left of things.
Body rubble(const Body &building); // a heap that can be walked over
Body burnt(const Body &machine);
Body wreck(const Body &machine); // burnt and crushed
Kind building(const Body &whole, int hit_points);
Kind falling(const Body &whole, int seen_to);
Kind fixture(const Body &whole, int seen_to = 0);

// The glow of a VORX furnace in the belt of a hull, which is this far from the middle. It is one thin line
// all round: a row of lamps looks like teeth, and two or three like eyes.
Solid furnace_glow(double radius, int sides, double from, double to);

// The colours of a place. Every building mixes its own between the two walls and the two roofs.
struct Style {
    Colour wall[2], roof[2], leaves[2], rock[2];
};
constexpr Colour kDark{0x4E585E}, kSteel{0x6E787A}, kConcrete{0x9AA09B}, kBark{0x55524A}, kLamp{0xFFE9B8};

// buildings.cpp. Fronts look along z.
Kind house(const Style &, Dice &, double wide, double deep, int storeys); // its ridge lies along the street
Kind gabled_house(const Style &, Dice &, double wide, double deep, int storeys); // its gable faces it
Kind tower_block(const Style &, Dice &, double wide, double deep, int storeys);
Kind barn(const Style &, Dice &, double wide, double deep);
Kind shed(const Style &, double wide, double deep); // under a barrel roof
Kind works_hall(const Style &, double wide, double deep, double high);
Kind town_hall(const Style &);
Kind water_tower(const Style &);
Kind silo(const Style &, int bins = 2);
Kind fuel_tank(const Style &, double radius, double high);
Kind stack(const Style &);
Kind crane();
Kind pipes(double long_);
Kind crates(const Style &, Dice &);
Kind wall(const Style &, double long_, double high);
Kind fence(double long_);
Kind pole();
Kind lamp_post(double high, double wide = 1);
Kind pylon();
Kind watchtower(const Style &);
Kind bunker(const Style &);
Kind parked(const Kind &vehicle);
Kind shelter(const Style &);
Kind kiosk(const Style &);
Kind barricade(const Style &, Dice &);
Kind monument(const Style &);
Kind obstacle();
Kind pier(const Style &); // of a bridge that is gone

// nature.cpp
Kind poplar(const Style &, Dice &);
Kind broadleaf(const Style &, Dice &);
Kind fir(const Style &, Dice &);
Kind grove(Kind (*tree)(const Style &, Dice &), const Style &, Dice &); // three trees that fall as one
Kind hedge(const Style &, Dice &, double long_);
Kind trunk(Dice &);
Kind boulder(const Style &, Dice &, double radius, double high);
Kind needle_rock(const Style &, Dice &, double radius, double high);
Kind mesa(const Style &, Dice &, double radius, double high);
Kind rock_arch(const Style &, Dice &);
Kind standing_stone(const Style &, Dice &);

// landmarks.cpp: what the missions are about.
Kind jammer();
Kind hangar(const Style &);
Kind fort(const Style &);
Kind store(const Style &);
Kind lock(const Style &);
Kind mast();
Kind pillar(const Style &, double high);
Kind rib(const Style &, double wide, double high); // an arch across a passage, with lamps
Kind bulkhead(double wide, double high);           // fills such an arch until it is broken
Kind turbine(const Style &);

// vehicles.cpp
Kind fighter();
Kind lead_fighter();
Kind bomber();
Kind vorx_carrier(); // a bomber whose engines are parts of their own
Kind rotor();
Kind scout();
Kind tank_base();
Kind tank_top(); // rides on the base, at the same place
Kind great_aircraft();
Kind small_aircraft(); // rides on the great one
Kind landship();
Kind coast_gun();
Kind beam_gun();

Kind quir_carrier();
Kind jet();
Kind wing();
Kind rack_car();
Kind gun_car();
Kind quir_tank();
Kind missile_boat();
Kind post_gun();

Kind car(Colour colour);
Kind bus();
Kind lorry(Colour load);
Kind tanker();
Kind digger();
Kind bike();
Kind balloon();
Kind person();

} // namespace kit
