// The frame that VORX's machines share: drums and bells of 8 to 16 sides, ochre above the belt and rust
// below. A recipe asks for a frame of its own proportions, sets a furnace on it, arms it, and stands it up.
#pragma once
#include "disc/units/kit.h"
#include "disc/units/recipes.h"

namespace vorx {

constexpr Colour kO = kVorxLight, kR = kVorxDark, kB = kVorxJoint;
extern const Colour kDeep, kEdge, kRim; // Holes and seams; the lighter edges of ochre and of rust.

// Factors are of YW2's measures, and the rest are metres.
struct Build {
    double leg = 1, girth = 1, foot = 1; // The legs' length and thickness, and the feet's size.
    double stance = 2.5;                 // From the middle to a hip joint.
    double neck = 0;                     // How much higher the body stands above the pelvis.
    Vec shoulder = {5.75, 2.85, -.1};    // On the chest.
    double drum = 1;                     // The size of the shoulder drums.
    double arm = 1, brawn = 1;
    double out = 17, elbow = 48; // Degrees by which the arms stand off, and are bent.
    // These say which of the common limbs it has. Its recipe brings the others.
    bool thighs = true, shins = true, arms = true, hands = true;
    double hovers = 0; // A machine without legs has its hips so many metres above the ground.
};
// The left side and the middle, without a body. What a recipe adds on the left before stand_up is mirrored
// too.
Walker frame(const Build &build);
void stand_up(Walker &w, const Build &build);
void paint(Walker &w, Colour above, Colour below); // instead of ochre and rust

// A body round the y axis: a belt of this radius from 0 up to kBelt, with louvres before the fire. The
// profile `under` leads up to it, in rust and with ribs, and `over` on from it, in ochre.
constexpr double kBelt = .62;
Solid furnace(double radius, const std::vector<Radius> &under, const std::vector<Radius> &over,
              double depth = 1, int sides = 16);
Solid boiler(double radius, double height, double chimney); // It stands on the origin.
Solid chimney(double radius, double height);
// A gallery of lit panes between bars, as a lighthouse has it. It stands on the origin.
Solid lantern(double radius, double height, int sides);
Solid cupola(double radius, double height);
Solid nozzle();
Solid tube(double radius, double length); // An open mouth at the origin, which looks along -y.
Solid bead(double radius);                // A lamp.
Solid talon(double length, double thick);
Solid bellows(double radius, double length); // One ring of a flexible limb, round the origin.
Solid palm(double radius);                   // A bell with a gun in it, whose mouth is 0.5 below the origin.

// Guns point along -y, have their mouths at the origin, and reach back by `length`.
Solid machine_gun(double length);
Solid bazooka(double length, double bore);
Solid long_gun(double length);
// The gun takes the place of the right hand, which comes back with the blade.
void hold_in_arm(Walker &w, double length, Vec offset, const Solid &gun, Vec pose = {});
// The bone "blade" lets its +z go on from the right forearm, with the edge on its -y.
void hold_blade(Walker &w, const Solid &blade);
// The heated axe, and with it the shoulder's tackle.
void hold_axe(Walker &w, MELEE_ID tackle);
Solid bomb();

// The numbers that the game binds to on YW2, and on the machines that were developed from it.
inline const std::map<int, std::string> kStandardJoints = {
    {38, "aim"}, {48, "blade"}, {52, "ram"}, {66, "lamp"}, {68, "lamp"}, {70, "burner.r"}, {71, "burner.l"}};

// The lamp that runs round the belt towards the enemy: `ahead` from the middle, at this height on the chest.
void add_belt_lamp(Walker &w, double y, double ahead, Vec offset, uint8_t rig = CR_EXP_WZ_HEADON);
void add_hoses(Walker &w);                             // Behind both elbows of a machine that stands.
void add_foot_missiles(Walker &w, const Build &build); // On both feet of a machine that stands.
// Guns in both palms of a machine that stands, and the bones "fist.l" and "fist.r" for its claws' blows.
void arm_palms(Walker &w, Vec gun_offset, Vec gun_pose, double reach, Vec blow_offset);

} // namespace vorx
