// Motions' recipes: poses at frames, by the names of joints. One recipe serves every machine that walks on
// two legs; walker.h turns it into the motions of each.
#pragma once
#include "disc/shape/solid.h"
#include <map>
#include <string>
#include <vector>

// What differs from how the machine stands; names that aren't there keep on doing what they did. Degrees are
// about x, then z, then y, as in a model's recipe. Places are in legs, the height of the hip joint of a
// machine that stands, so that they fit machines of any size.
//
//     "elbow.l"   The joint's degrees, added to those that it stands with.
//     "=elbow.l"  The joint's degrees themselves.
//     "torso"     Degrees that are shared out among the joints between hips and arms.
//     "hips"      The degrees of the hips, as seen from the machine.
//     "@hips"     Their place.
//     "foot.l"    The sole's degrees. A foot that is tilted stands on its toe or on its heel.
//     "@foot.l"   Its place on the ground, as seen from where the machine was when the motion began.
//     "=@foot.l"  The same, measured from under its hip joint.
//     "@base"     How far the whole machine has come. The game moves it by this.
//     "base"      How far the whole machine has turned.
//
// Names of joints that a machine hasn't got are passed over. Among them are the dials of its rigs: "claw.l"
// and "claw.r" close, "gaze" moves a lamp along its track, "stretch.r" and "barrels" push something out, all
// by their turn about y.
//
// Legs follow from hips and feet. Where they would be too short, the hips come down.
using Pose = std::map<std::string, Vec>;
Pose operator+(Pose a, const Pose &b);  // Values of the same name are added up.
bool is_joint(const std::string &name); // It is false for torso, hips, feet, base and all places.
bool moves_on(const std::string &name); // It is true for places that advance with the machine.

struct Key {
    double frame = 0;
    Vec value = {};
    bool fixed = false; // The value isn't added to how the machine stands.
    bool hard = false;  // Its y arrives at full speed, and stops dead.
};

// The frames in which a WZ_FLAG is up.
struct Mark {
    int flag;
    double from, to;
};

struct Motion {
    std::string name;
    double frames;
    bool cycle = false; // The end is the beginning, but for the way that machine and feet have come.
    bool lies = false;  // Body and knees rest on the ground where the keys would put them below it.
    bool aims = true;   // The upper body turns to the enemy.
    bool rides = false; // The feet's places are seen from where the machine is, not from where it began.
    bool limp = false;  // The hips turn as far as the keys say, however stiff the machine is.
    std::map<std::string, std::vector<Key>> keys = {};
    std::vector<Mark> marks = {};

    // Frames are rounded. Movements start and end softly, and pass through keys between without a stop.
    Motion &at(double frame, const Pose &pose, bool hard = false);
    Motion &hit(double frame, const Pose &pose) { return at(frame, pose, true); }
    // In this frame the machine stands again, wherever it has come to.
    Motion &stand(double frame);
    Motion &mark(int flag, double from, double to);
    // The first half of a cycle has its keys, and the second half gets the same on the other side.
    Motion &mirror();
    // It returns the whole motion on the other side, under another name.
    Motion mirrored(const std::string &other_name) const;
    // These joints follow the others with a delay.
    Motion &late(double frames, const std::vector<std::string> &names);
    // How far the machine has come by the end.
    Vec way() const;
};
