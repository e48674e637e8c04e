// The frame that QUIR's machines share: wedges and kites of four corners, light above the hips and dark
// below. A recipe asks for a frame of its own proportions, hangs needle, thrusters and weapons on it, and
// stands it up.
#pragma once
#include "disc/units/kit.h"
#include "disc/units/recipes.h"

namespace quir {

constexpr Colour kL = kQuirLight, kD = kQuirDark, kJ = kQuirJoint;
extern const Colour kM, kDeep; // Armour from within, and holes.

constexpr double kArmOut = 10; // Degrees by which the arms stand off, and the shoulder plates with them.

// Factors are of TAV's measures, and the rest are metres.
struct Build {
    double leg = 1, calf = 1; // The legs' length and thickness.
    double stance = 1;        // The width of the hips.
    double arm = 1, brawn = 1, fist = 1;
    Shape chest = {2.3, 2.45, 1.2};   // Its section where it is widest.
    double breast = 2.1, top = 2.95;  // The heights at which it is widest, and at which it ends.
    double waist = .28, collar = .56; // Its size at the lower and at the upper end.
    double shoulder = 2.95;           // From the middle to an arm's joint.
    Vec pauldron = {1, 1, 1};
    double shield = 1;
    bool bird = false; // The knees bend backwards.
    bool legs = true;
};
// The left side and the middle. What a recipe adds on the left before stand_up is mirrored too.
Walker frame(const Build &build);
void stand_up(Walker &w, const Build &build);
void paint(Walker &w, Colour above, Colour below); // instead of white and slate

Solid rod(Vec from, Vec to, double from_radius, double to_radius);
// A double pyramid between two points, which is widest at the part `belly` of the way.
Solid wedge(Vec from, Vec to, double wide, double deep, Colour colour, double belly = .3);
// Upright and flat, white above its pivot and slate below.
Solid needle(double up, double down, double wide = 1.3);
Solid nozzle();

// Guns point along -y and have their mouths at the origin. A rifle's grip lies `length` behind it.
double length_of(WEAPON_ID gun); // from the fist
Solid rifle(double length, double bulk = 1);
Solid cannon(double length, double bore);
// The right hand holds the gun so that its mouth lies at the weapon's own offset.
void hold_in_fist(Walker &w, Vec offset, const Solid &gun);
// The hilt at `grip` on a bone, and the bone "blade" from which the game's saber stands out of it.
void hold_saber(Walker &w, const std::string &hand, Vec grip, Vec offset);
constexpr Vec kGrip = {.2, -.5, 0}; // Within the fist.

} // namespace quir
