// How a machine is built, and where its joints are while it does a motion.
#pragma once
#include "disc/motion/track.h"
#include "disc/motion/walker.h"
#include <cmath>

constexpr double kDegree = M_PI / 180;

// A rotation, as the directions in which x, y and z point after it.
struct Axes {
    Vec x = {1, 0, 0}, y = {0, 1, 0}, z = {0, 0, 1};
    Vec operator*(Vec v) const { return x * v.x + y * v.y + z * v.z; }
    Axes operator*(const Axes &a) const { return {*this * a.x, *this * a.y, *this * a.z}; }
    Axes back() const { return {{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}}; }
};
struct Placement {
    Axes axes;
    Vec at = {};
    Vec operator*(Vec v) const { return at + axes * v; }
    Placement operator*(const Placement &p) const { return {axes * p.axes, *this * p.at}; }
    Placement back() const { return {axes.back(), axes.back() * at * -1}; }
};
Axes turned(Vec degrees); // It turns about x, then z, then y.
Vec degrees(const Axes &axes);
double length(Vec v);

// The degrees of the joints that motions move, at one instant. Names that begin with @ are places.
using Joints = std::map<std::string, Vec>;

// A foot rolls over the corners of its sole, one after the other.
struct Edge {
    double tilt; // From this many degrees on, the foot stands on this corner.
    Vec corner;
    double at; // The corner then lies so far ahead of where the ankle was.
};

struct Leg {
    std::string side;
    Vec hip;                       // Where its joint lies on the hips.
    double thigh, shin;            // Their lengths.
    std::vector<Edge> front, back; // What the foot rolls over when it tilts forward, and when it tilts back.
    Vec place;                     // Where the ankle is when the machine stands.
    double heading;                // Degrees by which the toe then points aside.
};

// Points that reach farthest out, by the bone that they are on.
using Shell = std::map<std::string, Ring>;

class Body {
public:
    const Walker &walker;
    const Model &model;
    std::vector<std::string> torso; // The joints that share the torso's turns, from the hips up.
    std::vector<Leg> legs;          // The right and the left one, or none.
    Vec hips;                       // Where they are when it stands.
    double leg;                     // The length of a leg. Without legs, it is the height of the hips.
    Shell trunk;                    // What the machine lies on.
    Shell shins;                    // What it kneels on.
    Shell forearm[2][2];            // By weapon set, the right and the left one with what they hold.

    explicit Body(const Walker &walker);
    // A bone, seen from one of its ancestors, or from the machine: as it stands, or with these joints.
    Placement place(std::string bone, const std::string &from = "", const Joints &joints = {}) const;
    double lowest(const Shell &shell, const Placement &hips, const Joints &joints) const;

private:
    const std::string &parent(const std::string &bone) const;
    bool hangs_on(std::string bone, const std::string &other) const;
    Leg measure(const std::string &side) const;
};

// A motion as a machine does it, with the weapon of a set in its hands.
class Played {
public:
    Played(const Body &body, const Motion &motion, int set);
    // It returns legs and torso, and the joints named in `arms`.
    Joints at(double frame, const std::vector<std::string> &arms) const;
    bool on_ground(const Leg &leg, double frame) const;

private:
    const Body &body;
    const Motion &motion;
    const int set;
    std::map<std::string, Track> tracks;

    Vec value(const std::string &name, double frame) const;
    const Leg *leg_of(const std::string &name) const;
    Vec standing(const std::string &name) const;
    Vec under_the_hip(const std::string &name) const;
    double too_high(const Placement &hips, const Placement ankles[2]) const;
    void bend(Joints &joints, const Leg &leg, const Placement &hips, const Placement &ankle,
              double frame) const;
    double to_bend(const std::string &elbow, const Shell &forearm, const Placement &hips,
                   const Joints &joints) const;
};
