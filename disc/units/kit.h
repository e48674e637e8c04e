// What the recipes of both sides' machines share: joints for the game's weapons and effects, and rigs.
//
// The game binds a shot, a flame or a blow to a joint, at an offset that the machine's record fixes. A recipe
// says where the thing is to be, and the kit puts a bone where that offset leads there. Offsets are as the
// game has them: in its units, with y down and z backwards. Where several things share a joint, the recipe
// has an offset of its own between theirs.
#pragma once
#include "disc/motion/body.h"
#include "prg/gm/weapon_id.h"

// ---- offsets, from the machines' records ----

Vec muzzle(WEAPON_ID weapon);
Vec tube_of(WEAPON_ID weapon, int tube);
Vec hilt(MELEE_ID blade);
Vec blow(MELEE_ID limb); // where an arm, a leg or a tackle strikes
Vec lamp(MK_PART part);

// A flame as the game hangs it on a joint. Angles are radians; without any, it points down.
struct Burner {
    Vec offset;
    double pitch = 1.5708, yaw = 0;
};
Burner burner(MK_PART part, int number = 0); // Some parts are two burners.

// An offset as a recipe has it.
Vec in_metres(Vec offset);

// ---- bones and parts ----

// A bone on `parent`, turned by `pose`, from which the offset leads to `place`.
void mark(Model &m, const std::string &name, const std::string &parent, Vec place, Vec offset = {},
          Vec pose = {});
// The bone "ram", from which the offset of the machine's tackle leads to the chest of an enemy ahead.
void mark_ram(Model &m, Vec offset, Vec pose = {});
// A nozzle is a solid around the y axis whose mouth lies kNozzleMouth below its origin, times its size.
constexpr double kNozzleMouth = .9;
// The nozzle "thruster.l" at `at`, and on it the bone "burner.l" for its flame.
void add_thruster(Model &m, const std::string &parent, Vec at, Vec pose, const Solid &nozzle, double size,
                  const Burner &burner);
// For flames that share a joint: a nozzle under this name wherever the flame starts. The left one of a pair
// is made, whichever the record has.
void add_nozzle(Model &m, const std::string &name, const std::string &joint, const Solid &nozzle, double size,
                const Burner &burner);

// A part that is seen only with the first weapon set (0) or with the second (1).
void hold(Walker &w, int set, const std::string &part, const std::string &bone, const Solid &solid);
// The first weapon: a solid along -y whose mouth is its origin. That comes to lie at `mouth` on the bone.
void hold_gun(Walker &w, const std::string &bone, Vec mouth, Vec offset, const Solid &gun, Vec pose = {});
// A part that the game draws by itself once it is thrown. It has to lie round its joint.
void add_thrown(Walker &w, int object, const std::string &name, const std::string &parent, Vec at,
                const Solid &solid);
// Two small barrels that point ahead from this height and depth on the chest, as far apart as the offset
// says. They belong low on the body: higher up they would look like eyes.
void add_vulcan(Model &m, double y, double z, Vec offset, Colour colour);

// Gives the left side its twin, sets the poses that differ on the right, and stands the machine up.
void assemble(Walker &w, const Pose &poses, double left_foot, double right_foot);

// Each colour of the first list gives way to the one at its place in the second.
void repaint(Walker &w, const Colours &from, const Colours &to);

// ---- rigs, for a machine that is assembled ----

// The same rig on the right and on the left.
void add_rigs(Walker &w, void (*rig)(Rigs &, const std::string &side));
// A ring of fingers round the axis of each hand, which the dial "claw" of that side closes. `finger` hangs
// down from its knuckle and bends towards -z.
void add_claws(Walker &w, uint8_t rig, int fingers, double radius, const Solid &finger);
// A lamp that the dial "gaze" moves round a circle about `middle` on the chest. The rig has the track
// compiled in: `centre` is where the circle's middle lies there, and `ahead` the lamp when it looks ahead.
void add_track_lamp(Walker &w, uint8_t rig, Vec middle, Vec centre, Vec ahead, const Solid &lamp);
// Pieces that follow a curve from the shoulder past the elbow to the hand, each at its part of the way.
struct Link {
    double at;
    Solid solid;
};
void add_rope_arms(Walker &w, uint8_t rig, const std::vector<Link> &links);
// Where a curve from the origin to `end`, which `pull` bends, is at this part of its way, as a bone there.
Bone along(const std::string &name, const std::string &parent, Vec pull, Vec end, double part);

// What every machine gets last: the numbers of the game's table, soles, and the broken pieces.
void finish(Walker &w, const WZ_MACHINE &machine);
