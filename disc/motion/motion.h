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
//     "elbow.l"   a joint's degrees, added to those it stands with
//     "=elbow.l"  the joint's degrees themselves
//     "torso"     shared out among the joints between hips and arms
//     "hips"      degrees, and
//     "@hips"     place, as seen from the machine
//     "foot.l"    the sole's: a foot that is tilted stands on its toe or on its heel
//     "@foot.l"   where it stands on the ground, as seen from where the machine was when the motion began
//     "=@foot.l"  the same, from under its hip joint
//     "@base"     how far the whole machine has come, and
//     "base"      turned; the game moves it by these
//
// Names of joints that a machine hasn't got are passed over. Among them are the dials of its rigs: "claw.l"
// and "claw.r" close, "gaze" moves a lamp along its track, "stretch.r" and "barrels" push something out, all
// by their turn about y.
//
// Legs follow from hips and feet. Where they would be too short, the hips come down.
using Pose = std::map<std::string, Vec>;
Pose operator+(Pose a, const Pose &b);  // values for the same name are added up
bool is_joint(const std::string &name); // rather than one of the others
bool moves_on(const std::string &name); // when the whole machine does

struct Key {
    double frame = 0;
    Vec value = {};
    bool fixed = false; // not added to how the machine stands
    bool hard = false;  // y arrives at full speed, and stops dead
};

struct Mark {
    int flag; // WZ_FLAG
    double from, to;
};

struct Motion {
    std::string name;
    double frames;
    bool cycle = false; // the end is the beginning, but for the way that machine and feet have come
    bool lies = false;  // the body touches the ground, and isn't below it
    bool aims = true;   // the upper body turns to the enemy
    bool rides = false; // the feet's places are seen from where the machine is, and not from where it began
    bool limp = false;  // the hips turn as far as it says, however stiff the machine is
    std::map<std::string, std::vector<Key>> keys = {};
    std::vector<Mark> marks = {};

    // Frames are rounded. Movements start and end softly, and pass through keys between without a stop.
    Motion &at(double frame, const Pose &pose, bool hard = false);
    Motion &hit(double frame, const Pose &pose) { return at(frame, pose, true); }
    // As it stands, but for the way that it has come.
    Motion &stand(double frame);
    Motion &mark(int flag, double from, double to);
    // Of a cycle whose first half has its keys: the second half is the same on the other side.
    Motion &mirror();
    // The whole of it on the other side, under another name.
    Motion mirrored(const std::string &other_name) const;
    // These joints follow the others with a delay.
    Motion &late(double frames, const std::vector<std::string> &names);
    Vec way() const; // how far the machine has come by the end
};
