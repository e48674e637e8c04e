/*
 * Turns a walker's motion recipes into the game's joint curves and event timelines. animate()
 * measures the machine as a Body and builds a Played for each step of a pattern, whose Tracks
 * blend the recipe's keys. Played::at() works out the joints at one instant: upper body, then hips
 * as high as the feet allow, then legs bent to their feet and forearms kept out of the ground.
 * Writer samples this four times a frame, fits a few keys and appends two actions, lower body
 * before upper. Writer::upper has to be complete before the first motion is added.
 */
#include "disc/walker.h"
#include "prg/ima/wzptn.h"
#include <algorithm>
#include <cmath>

namespace {

// ---- turns ----

struct Axes { // where x, y and z point
    Vec x = {1, 0, 0}, y = {0, 1, 0}, z = {0, 0, 1};
    Vec operator*(Vec v) const { return x * v.x + y * v.y + z * v.z; }
    // The right-hand side turns first: (a * b) * v is a * (b * v).
    Axes operator*(const Axes &a) const { return {*this * a.x, *this * a.y, *this * a.z}; }
    // The transpose. It undoes the turn because the three vectors are perpendicular and of unit
    // length.
    Axes back() const { return {{x.x, y.x, z.x}, {x.y, y.y, z.y}, {x.z, y.z, z.z}}; }
};

constexpr double kDegree = M_PI / 180;

// degrees() takes the angles apart by this same order and Body::place() reads poses in it, so the
// order can't be changed here alone.
Axes turned(Vec degrees) { // about x, then z, then y
    const double a = degrees.x * kDegree, b = degrees.y * kDegree, c = degrees.z * kDegree;
    const Axes x = {{1, 0, 0}, {0, std::cos(a), std::sin(a)}, {0, -std::sin(a), std::cos(a)}};
    const Axes y = {{std::cos(b), 0, -std::sin(b)}, {0, 1, 0}, {std::sin(b), 0, std::cos(b)}};
    const Axes z = {{std::cos(c), std::sin(c), 0}, {-std::sin(c), std::cos(c), 0}, {0, 0, 1}};
    return y * (z * x);
}
// Undoes turned(). In that order the x axis ends at (cos b cos c, sin c, -sin b cos c), which
// gives y and z; the heights of the other two axes give x. z comes out between -90 and 90, and at
// either end x and y can't be told apart. The clamp keeps asin from NaN when rounding takes a sine
// past 1.
Vec degrees(const Axes &a) {
    return Vec{std::atan2(-a.z.y, a.y.y), std::atan2(-a.x.z, a.x.x), std::asin(std::clamp(a.x.y, -1., 1.))} *
           (1 / kDegree);
}
double length(Vec v) {
    return std::sqrt(dot(v, v));
}

// ---- movements between keys ----

double &part(Vec &v, int i) {
    return i == 0 ? v.x : i == 1 ? v.y : v.z;
}

// A smooth way through the keys that never leaves the range of two neighbours, so that what doesn't change
// between them stands still.
class Track {
    struct Point {
        double frame;
        // In units per frame. They stay zero unless set_slopes() changes them, and with zero the
        // curve comes to rest at the point.
        Vec value, in, out; // slopes
        bool hard;
    };
    std::vector<Point> points;

public:
    // Needs at least one key and no two on the same frame, as steep() divides by their distance.
    // With a cycle the keys are laid out for five turns, so that the turn from 0 to `cycle` has
    // neighbours on both sides and its slopes match where it joins itself.
    Track(std::vector<Key> keys, double cycle, Vec way) {
        std::sort(keys.begin(), keys.end(), [](const Key &a, const Key &b) { return a.frame < b.frame; });
        if (cycle > 0) { // the turns before and after this one
            // A key one full cycle after the first is the first key of the next turn, and keeping
            // both would put two on one frame. With keys at 0, 15 and 30 and a cycle of 30, the
            // last one goes.
            while (keys.size() > 1 && keys.back().frame >= keys.front().frame + cycle)
                keys.pop_back();
            const std::vector<Key> one = keys;
            keys.clear();
            for (int turn = -2; turn <= 2; turn++)
                for (Key key : one) {
                    key.frame += turn * cycle;
                    // `way` is what one turn adds: a foot that gains 2 a turn has -4, -2, 0, 2 and
                    // 4 added.
                    key.value = key.value + way * turn;
                    keys.push_back(key);
                }
        }
        for (const Key &key : keys)
            points.push_back({key.frame, key.value, {}, {}, key.hard});
        for (size_t i = 1; i < points.size(); i++)
            for (int xyz = 0; xyz < 3; xyz++)
                set_slopes(i, xyz);
    }

    // Blends the two keys around the frame with a cubic Hermite curve; slopes are per frame, hence
    // the factor d. Outside the keys the nearest end value holds.
    Vec at(double frame) const {
        size_t i = 0;
        while (i < points.size() && points[i].frame <= frame)
            i++;
        if (i == 0)
            return points.front().value;
        if (i == points.size())
            return points.back().value;
        const Point &a = points[i - 1], &b = points[i];
        const double d = b.frame - a.frame, s = (frame - a.frame) / d;
        return a.value * (1 + 2 * s * s * s - 3 * s * s) + b.value * (3 * s * s - 2 * s * s * s) +
               a.out * (d * s * (1 - s) * (1 - s)) + b.in * (d * s * s * (s - 1));
    }

private:
    double steep(size_t i, int xyz) { // the way to point i
        return (part(points[i].value, xyz) - part(points[i - 1].value, xyz)) /
               (points[i].frame - points[i - 1].frame);
    }
    // Neighbouring slopes of one sign are joined by a weighted harmonic mean, low enough that the
    // curve can't overshoot: at equal distances, 1 before and 3 after give 1.5. At a peak, a
    // valley, a flat stretch or the last point the slopes stay zero.
    void set_slopes(size_t i, int xyz) {
        const double before = steep(i, xyz);
        if (points[i].hard && xyz == 1) {
            // If the point before has slope zero, the blend becomes a + (b - a) * s * s, a
            // constant acceleration: half the time makes a quarter of the drop. The slope out
            // stays zero, so the fall ends dead.
            points[i].in.y = 2 * before; // as a stone falls
            return;
        }
        // Zero for the last point, so that the test below returns before points[i + 1] is read.
        const double after = i + 1 < points.size() ? steep(i + 1, xyz) : 0;
        if (before * after <= 0)
            return;
        const double h = points[i].frame - points[i - 1].frame, next = points[i + 1].frame - points[i].frame;
        part(points[i].in, xyz) = part(points[i].out, xyz) =
            3 * (h + next) / ((2 * next + h) / before + (next + 2 * h) / after);
    }
};

// ---- a machine ----

struct Place {
    Axes axes;
    Vec at = {};
    // Takes a point from this place's own space into the one the place is given in. Products chain
    // such steps, with the parent on the left.
    Vec operator*(Vec v) const { return at + axes * v; }
    Place operator*(const Place &p) const { return {axes * p.axes, *this * p.at}; }
};

// Joints that motions move, with what they have at one instant.
using Joints = std::map<std::string, Vec>; // degrees; places begin with @

// A foot rolls over the corners of its sole, first those in front of the ankle, or those behind.
struct Edge {
    double tilt; // from this many degrees on it stands on this corner,
    Vec corner;
    double at; // which is then so far ahead of where the ankle was
};

struct Leg {
    std::string side;
    Vec hip;            // on the hips
    double thigh, shin; //
    std::vector<Edge> front, back;
    Vec place;      // where it stands
    double heading; //
};

// Points that reach farthest out, by the bone that they are on.
using Shell = std::map<std::string, Ring>;

// Measurements of the model at rest, taken once and shared by the motions. It keeps references, so
// the walker and the model have to outlive it.
class Body {
public:
    const Walker &walker;
    const Model &model;
    std::vector<std::string> torso; // from the hips up
    std::vector<Leg> legs;
    Vec hips;         // where they are when it stands
    double leg;       // how long
    Shell trunk;      // what the machine lies on
    Shell forearm[2]; // right and left, with what they hold

    Body(const Walker &w, const Model &m) : walker(w), model(m) {
        // Climbs from the left arm and puts each bone in front of the last, which leaves them
        // ordered from the hips up. Of a chain arm.l, shoulder.l, body, hips just body stays.
        for (std::string at = model.bone("arm.l").parent; at != "hips"; at = model.bone(at).parent)
            if (!at.ends_with(".l") && at != "aim")
                torso.insert(torso.begin(), at);
        hips = place("hips").at;
        // Right first: leg_of() and the loops over two sides count on 0 being right and 1 left, as
        // in `forearm`.
        for (const char *side : {".r", ".l"})
            legs.push_back(measure(side));
        // The height of the hip joint above the ground. Places in the recipes are in this length,
        // so that they scale with the machine.
        leg = hips.y + model.bone("hip.l").at.y;
        for (const Part &p : model.parts) {
            if (p.broken())
                continue;
            // Upper arms and legs go into no shell, so they neither raise a lying machine nor bend
            // an elbow when they touch the ground.
            if (hangs_on(p.bone, "elbow.r"))
                add_farthest(forearm[0][p.bone], p.solid);
            else if (hangs_on(p.bone, "elbow.l"))
                add_farthest(forearm[1][p.bone], p.solid);
            else if (!hangs_on(p.bone, "arm.r") && !hangs_on(p.bone, "arm.l") && !hangs_on(p.bone, "hip.r") &&
                     !hangs_on(p.bone, "hip.l"))
                add_farthest(trunk[p.bone], p.solid);
        }
    }

    // A bone, seen from one of its ancestors, or from the machine: as it stands, or with these joints.
    Place place(std::string bone, const std::string &from = "", const Joints &joints = {}) const {
        // Works from the bone upwards, putting each parent on the left. Angles in `joints` replace
        // a bone's pose and aren't added to it. The turn and offset of `from` are left out, and
        // `from` has to be an ancestor, or the climb goes past the root without meeting it.
        Place p;
        for (; bone != from; bone = model.bone(bone).parent) {
            const Bone &b = model.bone(bone);
            const auto turn = joints.find(bone);
            p = Place{turned(turn == joints.end() ? b.pose : turn->second), b.at} * p;
        }
        return p;
    }
    // An empty shell gives 1e9, which both callers take as clear of the ground.
    double lowest(const Shell &shell, const Place &hips, const Joints &joints) const {
        double low = 1e9;
        for (const auto &[bone, points] : shell) {
            const Place on = hips * place(bone, "hips", joints);
            for (const Vec v : points)
                low = std::min(low, (on * v).y);
        }
        return low;
    }

private:
    bool hangs_on(std::string bone, const std::string &other) const {
        while (!bone.empty() && bone != other)
            bone = model.bone(bone).parent;
        return !bone.empty();
    }

    // Keeps the corners that reach farthest in one of 80 directions, because lowest() goes through
    // them again for each sample and each step of lift(). It is an approximation: a corner that
    // wins in no direction is left out.
    static void add_farthest(Ring &points, const Solid &solid) {
        constexpr int kWays = 80;
        for (int i = 0; i < kWays; i++) { // all around, evenly
            // Heights go evenly from .9875 to -.9875 while the angle advances by 2.4 radians,
            // close to the golden angle, so the directions don't bunch at the poles.
            const double y = 1 - (2 * i + 1.) / kWays, r = std::sqrt(1 - y * y), a = i * 2.4;
            const Vec way = {r * std::cos(a), y, r * std::sin(a)};
            const Vec *far = nullptr;
            for (const Face &face : solid.faces)
                for (const Vec &v : face.corners)
                    if (!far || dot(v, way) > dot(*far, way))
                        far = &v;
            // Several directions can find the same corner, which goes in once. A solid without
            // faces adds nothing.
            if (far &&
                std::none_of(points.begin(), points.end(), [&](Vec p) { return length(p - *far) < 1e-6; }))
                points.push_back(*far);
        }
    }

    Leg measure(const std::string &side) const {
        const Place ankle = place("ankle" + side);
        Leg l = {side,
                 model.bone("hip" + side).at,
                 length(model.bone("knee" + side).at),
                 length(model.bone("ankle" + side).at),
                 {},
                 {},
                 ankle.at,
                 degrees(ankle.axes).y};
        Ring corners;
        for (const Part &p : model.parts)
            if (p.bone == "ankle" + side)
                for (const Face &face : p.solid.faces)
                    corners.insert(corners.end(), face.corners.begin(), face.corners.end());
        l.front = edges(corners, 1);
        l.back = edges(corners, -1);
        return l;
    }

    // The corners that come to the ground one after the other when the foot tilts forward (1) or back (-1).
    static std::vector<Edge> edges(const Ring &corners, int way) {
        // The lowest corner comes first and, among those equally low, the one farthest in the
        // direction of the roll, since the foot pivots there. x is dropped, as the foot rolls in
        // one plane.
        Vec at = {0, 1e9, 0};
        for (const Vec v : corners)
            if (v.y < at.y - 1e-6 || (v.y < at.y + 1e-6 && way * v.z > way * at.z))
                at = {0, v.y, v.z};
        std::vector<Edge> edges = {{0, at, at.z}};
        for (;;) {
            const Edge last = edges.back();
            Edge next = {90, {}, 0};
            for (const Vec v : corners) {
                // The next corner to touch is the one whose line from the last rises least.
                // Nothing slips, so it lands as far along the ground as the two are apart: from z
                // 1 to a corner .3 ahead and .1 up, the tilt is 18.4 degrees and `at` becomes
                // 1.316.
                const double ahead = way * (v.z - last.corner.z), up = v.y - last.corner.y;
                const double tilt = std::atan2(up, ahead) / kDegree;
                if (ahead > 1e-6 && tilt < next.tilt)
                    next = {tilt, {0, v.y, v.z}, last.at + way * std::hypot(ahead, up)};
            }
            // No corner lies farther ahead, so the roll is complete.
            if (next.tilt >= 90)
                return edges;
            edges.push_back(next);
        }
    }
};

// ---- a motion of it ----

class Played {
    const Body &body;
    const Motion &motion;
    // By channel: names with @ are places in leg lengths, the others are angles in degrees.
    std::map<std::string, Track> tracks;

public:
    // Turns the offsets of a recipe into values. A fixed key of a foot's place counts from below
    // its hip and other fixed keys from zero; keys that aren't fixed count from how the machine
    // stands or carries. Joints named by `carry` alone get a single key and so hold still.
    Played(const Body &b, const Motion &m, const Pose &carry) : body(b), motion(m) {
        for (const auto &[name, keys] : m.keys) {
            std::vector<Key> track = keys;
            const Vec rest = standing(name, carry), under = under_the_hip(name);
            // A motion that runs once and has its first key later begins at rest: the added key is
            // an offset of zero.
            if (!m.cycle && track.front().frame > 0)
                track.insert(track.begin(), Key{0, {}, false, false});
            for (Key &key : track)
                key.value = (key.fixed ? under : rest) + key.value;
            // These channels travel over the ground and gain way() with each cycle. @hips counts
            // from the base, so it must not.
            const bool moves = name.starts_with("@foot") || name == "@base";
            tracks.emplace(name, Track(track, m.cycle ? m.frames : 0, moves ? way() : Vec{}));
        }
        for (const auto &[name, value] : carry)
            if (!tracks.count(name))
                tracks.emplace(name, Track({{0, value, true, false}}, 0, {}));
    }

    // Reads the last @base key as listed, in leg lengths, so the recipe has to list that channel
    // in order of time.
    Vec way() const { // how far it comes
        const auto base = motion.keys.find("@base");
        return base == motion.keys.end() ? Vec{} : base->second.back().value;
    }

    // Whether a foot touches the ground.
    bool on_ground(const Leg &leg, double frame) const { return value("@foot" + leg.side, frame).y < .002; }

    // `upper`: the joints that motions turn by themselves.
    Joints at(double frame, const std::vector<std::string> &upper) const {
        // The order counts. Followers and lowest() read the torso and arms, the feet decide how
        // high the hips can be, and legs and forearms can be settled once the hips are in place.
        Joints joints;
        joints["hips"] = value("hips", frame);
        Vec torso = value("torso", frame);
        if (motion.aims) // "aim" takes back how the hips are turned
            torso = torso + Vec{joints["hips"].x, joints["hips"].y, 0};
        // Each torso bone takes an equal share on top of its pose: 30 degrees over two bones are
        // 15 each.
        for (const std::string &name : body.torso)
            joints[name] = body.model.bone(name).pose + torso * (1. / double(body.torso.size()));
        for (const std::string &name : upper)
            joints[name] = value(name, frame);
        for (const Walker::Follower &f : body.walker.followers) {
            // How far the leader is from its pose, scaled axis by axis: 20 degrees about x with a
            // part of .5 turn the follower by 10. The leader has to be in `joints` already, so leg
            // joints can't lead, and a follower that leads another has to come before it.
            const Vec by = joints[f.leader] - body.model.bone(f.leader).pose;
            joints[f.joint] =
                body.model.bone(f.joint).pose + Vec{by.x * f.part.x, by.y * f.part.y, by.z * f.part.z};
        }

        const Vec base = value("@base", frame) * body.leg, heading = value("base", frame);
        joints["@base"] = base;
        joints["base"] = heading;
        // Feet are given on the ground the machine walks over, but the skeleton hangs on the base,
        // so they are shifted and turned into its space.
        const Axes to_base = turned(heading).back();
        std::vector<Place> ankles;
        for (const Leg &leg : body.legs) {
            // turn.x is handed over apart from the heading, as stand_on() needs the tilt to find
            // the corner the foot has rolled to.
            const Vec turn = value("foot" + leg.side, frame);
            const Vec at = value("@foot" + leg.side, frame) * body.leg;
            ankles.push_back(
                stand_on(leg, {to_base * turned({0, turn.y, turn.z}), to_base * (at - base)}, turn.x));
        }

        Place hips = {turned(joints["hips"]), value("@hips", frame) * body.leg + body.hips};
        hips.at.y -= too_high(hips, ankles);
        // lowest() is negative when the trunk is in the ground, and taking it away raises the hips
        // by as much. This follows the lowering for the legs, so here the ground wins over the
        // reach of the feet.
        if (motion.lies)
            hips.at.y -= std::min(0., body.lowest(body.trunk, hips, joints));
        joints["@hips"] = hips.at;
        for (size_t i = 0; i < 2; i++) {
            bend(joints, body.legs[i], hips, ankles[i], frame);
            // The elbow is a reference into the same `joints` that lift() measures with, so each
            // change shows in its next measurement.
            lift(joints["elbow" + body.legs[i].side], body.forearm[i], hips, joints);
        }
        return joints;
    }

private:
    Vec value(const std::string &name, double frame) const {
        // A channel without a track stands still. `carry` can be empty here because the
        // constructor gave each of its joints a track.
        const auto track = tracks.find(name);
        return track == tracks.end() ? standing(name, {}) : track->second.at(frame);
    }

    const Leg *leg_of(const std::string &name) const {
        return name.find("foot.") == std::string::npos ? nullptr : &body.legs[name.ends_with(".l")];
    }
    // What a channel has while the machine stands.
    Vec standing(const std::string &name, const Pose &carry) const {
        // The height is 0, the ground, and not the ankle's own, because stand_on() adds the sole.
        if (const Leg *leg = leg_of(name))
            return name[0] == '@' ? Vec{leg->place.x, 0, leg->place.z} * (1 / body.leg)
                                  : Vec{0, leg->heading, 0};
        if (const auto c = carry.find(name); c != carry.end())
            return c->second;
        if (name[0] == '@' || name == "torso" || name == "base" || name == "hips")
            return {};
        return body.model.bone(name).pose;
    }
    Vec under_the_hip(const std::string &name) const {
        const Leg *leg = leg_of(name);
        return leg && name[0] == '@' ? Vec{leg->hip.x, 0, body.hips.z + leg->hip.z} * (1 / body.leg) : Vec{};
    }

    // The ankle over a sole that is tilted.
    static Place stand_on(const Leg &leg, const Place &flat, double tilt) {
        // Picks the last corner whose tilt is reached and puts the ankle where that corner rests
        // on its spot on the ground. Untilted, a corner at y -1 puts the ankle 1 above the ground.
        // The first edge has tilt 0, so one is found for any tilt.
        const std::vector<Edge> &edges = tilt > 0 ? leg.front : leg.back;
        const Edge *edge = &edges[0];
        for (const Edge &e : edges)
            if (e.tilt <= std::abs(tilt))
                edge = &e;
        const Axes axes = flat.axes * turned({tilt, 0, 0});
        return {axes, flat * Vec{0, 0, edge->at} - axes * edge->corner};
    }

    // How far the hips are above what both legs reach. Softly, so that no leg snaps straight.
    double too_high(const Place &hips, const std::vector<Place> &ankles) const {
        double down = 0;
        for (size_t i = 0; i < 2; i++) {
            const Leg &leg = body.legs[i];
            const Vec way = ankles[i].at - hips * leg.hip;
            const double reach = .995 * (leg.thigh + leg.shin), aside = way.x * way.x + way.z * way.z;
            // The hip's height over the ankle, less the most the leg allows that far aside, by
            // Pythagoras. The floor of .05 keeps the root real when the foot is farther aside than
            // the leg is long.
            const double over = -way.y - std::sqrt(std::max(.05 * reach * reach, reach * reach - aside)),
                         by = over - down, soft = .02 * body.leg;
            // A rounded maximum of `down` and `over`: half of `soft` above them where they are
            // equal, and hardly above the larger one where they are far apart.
            down += (by + std::sqrt(by * by + soft * soft)) / 2;
        }
        return down;
    }

    // Bend an elbow until the forearm and what it holds are out of the ground.
    void lift(Vec &elbow, const Shell &forearm, const Place &hips, const Joints &joints) const {
        constexpr double kStep = 4;
        const Vec was = elbow;
        double low = body.lowest(forearm, hips, joints), before = low;
        // At most 30 steps, 120 degrees in all. `before` keeps the last height below the ground
        // for the interpolation.
        for (int i = 0; low < 0 && i < 30; i++) {
            before = low;
            elbow.x -= kStep;
            low = body.lowest(forearm, hips, joints);
        }
        if (low < 0) // it's no use
            elbow = was;
        else if (before < 0)
            elbow.x += kStep * low / (low - before);
    }

    // Solves a triangle of thigh, shin and the line from hip to ankle. Just the lengths of the
    // bones count, so both are taken to run straight down their own y axis.
    void bend(Joints &joints, const Leg &leg, const Place &hips, const Place &ankle, double frame) const {
        const Vec way = ankle.at - hips * leg.hip;
        // Clamped to what two bones can span, so that the triangle exists. Up to 1 percent too far
        // is let pass with the ankle a little short of its place; beyond that the motion is
        // refused, unless it lies.
        const double least = std::abs(leg.thigh - leg.shin) + .05, most = (leg.thigh + leg.shin) * .9995;
        const double far = std::clamp(length(way), least, most);
        if (length(way) > most * 1.01 && !motion.lies)
            refuse("%s of %s: foot%s can't reach its place in frame %g", motion.name.c_str(),
                   body.model.name.c_str(), leg.side.c_str(), frame);
        // The knee points midway between where the hips and the foot face.
        const Vec up = unit(way) * -1, ahead = hips.axes.z + ankle.axes.z;
        const Vec left = unit(cross(up, ahead)), front = cross(left, up);
        // The law of cosines at the hip: thigh 3, shin 4 and distance 5 give (9 + 25 - 16) / 30 =
        // .6, so the knee is 1.8 along the line and 2.4 in front of it.
        const double cosine = std::clamp(
            (leg.thigh * leg.thigh + far * far - leg.shin * leg.shin) / (2 * leg.thigh * far), -1., 1.);
        const Vec thigh = up * -cosine + front * std::sqrt(1 - cosine * cosine);
        const Vec shin = unit(up * -far - thigh * leg.thigh);
        const Axes upper = {left, thigh * -1, cross(left, thigh * -1)};
        const Axes lower = {left, shin * -1, cross(left, shin * -1)};
        // A joint is turned relative to the bone above it, so each result is first taken back
        // through the axes of the hips, the thigh or the shin.
        joints["hip" + leg.side] = degrees(hips.axes.back() * upper);
        joints["knee" + leg.side] = degrees(upper.back() * lower);
        joints["ankle" + leg.side] = degrees(lower.back() * ankle.axes);
    }
};

// ---- curves ----

constexpr int kFine = 4; // samples of a frame

// As few keys as it takes to stay near the samples.
std::vector<DATA_BEZIER32_3> fit(const std::vector<Vec> &samples, double near) {
    const auto slope = [&](size_t i, int way) { // leaving (1) or arriving (-1)
        // A one-sided difference over three samples, so that a corner in the motion keeps its own
        // slope on either side. Samples that rise by 1 give 4 per frame. With fewer than two
        // samples on that side it is zero.
        const size_t last = samples.size() - 1, room = way > 0 ? last - i : i;
        if (room < 2)
            return Vec{};
        const size_t a = i + size_t(way), b = a + size_t(way);
        return (samples[i] * -3 + samples[a] * 4 - samples[b]) * (way * .5 * kFine);
    };
    const auto key = [&](size_t i) {
        const Vec v = samples[i], in = slope(i, -1), out = slope(i, 1);
        return DATA_BEZIER32_3{float(v.x),   float(v.y),   float(v.z),   float(i) / kFine,
                               float(in.x),  float(in.y),  float(in.z),  0,
                               float(out.x), float(out.y), float(out.z), 0};
    };
    // Tests a single Hermite piece, the curve of Track::at(), against each sample it would
    // replace.
    const auto fits = [&](size_t from, size_t to) {
        const Vec a = samples[from], b = samples[to], out = slope(from, 1), in = slope(to, -1);
        const double d = double(to - from) / kFine;
        for (size_t i = from + 1; i < to; i++) {
            const double s = double(i - from) / double(to - from);
            const Vec v = a * (1 + 2 * s * s * s - 3 * s * s) + b * (3 * s * s - 2 * s * s * s) +
                          out * (d * s * (1 - s) * (1 - s)) + in * (d * s * s * (s - 1));
            if (length(v - samples[i]) > near)
                return false;
        }
        return true;
    };
    std::vector<DATA_BEZIER32_3> keys = {key(0)};
    if (std::all_of(samples.begin(), samples.end(), [&](Vec v) { return length(v - samples[0]) < near; }))
        return keys;
    for (size_t from = 0, to; from + 1 < samples.size(); from = to) {
        // Grows a piece by whole frames until the next size doesn't fit; one frame is taken
        // untested. The number of samples has to be a multiple of kFine plus one, or `to` would
        // run past the end.
        to = from + kFine;
        while (to + kFine < samples.size() && fits(from, to + kFine))
            to += kFine;
        keys.push_back(key(to));
    }
    return keys;
}

// Angles that don't jump by a full turn.
void unwind(std::vector<Vec> &angles) {
    for (size_t i = 1; i < angles.size(); i++)
        for (int xyz = 0; xyz < 3; xyz++) {
            double &a = part(angles[i], xyz);
            // Adds the full turns that bring the angle within 180 degrees of the one before,
            // itself already corrected: 179 followed by -179 becomes 181.
            a -= 360 * std::round((a - part(angles[i - 1], xyz)) / 360);
        }
}

class Writer {
    const Body &body;
    const Px3Model &game;

public:
    std::vector<std::string> upper; // joints of the upper body that motions turn
    std::vector<Action> actions;

    Writer(const Body &b, const Px3Model &g) : body(b), game(g) {}

    int16_t joint(const std::string &name) const {
        for (size_t i = 0; i < game.joints.size(); i++)
            if (game.joints[i].name == name)
                return int16_t(i);
        refuse("%s has no joint %s", game.name.c_str(), name.c_str());
    }
    int object(const std::string &name) const {
        for (size_t i = 0; i < game.objects.size(); i++)
            if (game.objects[i].name == name)
                return int(i);
        refuse("%s has no part %s", game.name.c_str(), name.c_str());
    }

    void add(const Played &played, const Motion &motion) {
        const double frames = motion.frames;
        std::map<std::string, std::vector<Vec>> samples;
        // Both ends are included, which makes the multiple of kFine plus one that fit() needs.
        for (int i = 0; i <= int(frames) * kFine; i++)
            for (const auto &[name, value] : played.at(double(i) / kFine, upper))
                samples[name].push_back(value);
        // Changes the samples in place, so asking twice for a name would convert it twice.
        const auto curve = [&](const std::string &name) {
            std::vector<Vec> &values = samples[name];
            const bool place = name[0] == '@';
            const std::string bone = name.substr(place);
            if (!place)
                unwind(values);
            const Vec from = place && bone != "base" ? body.place(body.model.bone(bone).parent).at : Vec{};
            // The game's y and z point the other way, which is a half turn about x. So angles
            // about x keep their sign, and those about y and z change it.
            for (Vec &v : values) // into the game's space
                v = place ? Vec{v.x - from.x, from.y - v.y, from.z - v.z} * kUnitsPerMetre
                          : Vec{v.x, -v.y, -v.z};
            return Curve{joint(bone), place ? CR_ATTR_TRANSLATE : CR_ATTR_ROTATE,
                         {},          kXZY,
                         1,           fit(values, place ? .02 : .03)};
        };
        Action lower = {0, float(frames), {}, {}}, half = lower;
        for (const char *name :
             {"@base", "base", "@hips", "hips", "hip.r", "knee.r", "ankle.r", "hip.l", "knee.l", "ankle.l"})
            lower.curves.push_back(curve(name));
        for (const std::string &name : body.torso)
            half.curves.push_back(curve(name));
        for (const std::string &name : upper)
            half.curves.push_back(curve(name));
        lower.expressions = on_the_ground();
        half.expressions = {towards_the_enemy(motion.aims)};
        const Rigs rigs = body.walker.rigs([this](const std::string &name) { return joint(name); });
        lower.expressions.insert(lower.expressions.end(), rigs.lower.begin(), rigs.lower.end());
        half.expressions.insert(half.expressions.end(), rigs.upper.begin(), rigs.upper.end());
        // animate() numbers a motion by half the count of actions, so they have to be added in
        // pairs.
        actions.push_back(lower);
        actions.push_back(half);
    }

private:
    // The game moves the machine, not the motion, and "root" tilts with the ground.
    std::vector<CR_EXPRESSION> on_the_ground() const {
        std::vector<CR_EXPRESSION> both(2);
        both[0].type = CR_EXP_ROOT;
        both[0].valid = 1;
        auto &step = both[1].WZ_STEP;
        step.type = CR_EXP_WZ_STEP;
        step.valid = 1;
        step.crd_no_feet_prg = step.crd_no_feet_prg_r = step.crd_no_feet_prg_l = joint("root");
        step.crd_no_root = joint("hips");
        // Radians, whereas the curves hold degrees.
        step.front_limit0 = step.rear_limit0 = step.side_limit0 = float(20 * kDegree);
        return both;
    }
    // What is above "aim" turns towards what the machine shoots at, wherever the hips are turned.
    CR_EXPRESSION towards_the_enemy(bool does) const {
        CR_EXPRESSION aim = {};
        aim.LOCKON.type = CR_EXP_WZ_SHOOT;
        // Each upper action has this expression, but it is valid just for motions that aim.
        aim.LOCKON.valid = does;
        aim.LOCKON.crd_no_model = joint("aim");
        aim.LOCKON.aim_axis = kNZ;
        aim.LOCKON.limit = {float(20 * kDegree), float(35 * kDegree), float(60 * kDegree),
                            float(60 * kDegree)};
        return aim;
    }
};

// ---- timelines ----

void sort_by_frame(Timeline &events) {
    // Stable, so that PTN_PLAY stays ahead of the flags on its own frame.
    std::stable_sort(events.begin(), events.end(),
                     [](const CR_PTN_EVENT &a, const CR_PTN_EVENT &b) { return a.frame < b.frame; });
}

// Flags that go up and down with the motion.
void add_flags(Timeline &events, const Played &played, const Body &body, const Motion &motion, int from,
               bool feet) {
    for (size_t i = 0; feet && i < 2; i++) {
        bool was = false;
        for (int frame = 0; frame < int(motion.frames); frame++) {
            const bool is = played.on_ground(body.legs[i], frame);
            // Frame 0 states the flag whatever it was before; after that changes alone are
            // written. A foot lifted at frame 5 of a step that begins at 20 is reset at 25.
            if (frame == 0 || is != was)
                events.push_back({from + frame, is ? PTN_SETFLAG : PTN_RESETFLAG,
                                  body.legs[i].side == ".r" ? WZF_FOOT_R : WZF_FOOT_L, 0});
            was = is;
        }
    }
    for (const Mark &mark : motion.marks) {
        events.push_back({from + int(mark.from), PTN_SETFLAG, mark.flag, 0});
        // A mark that lasts to the end of the motion isn't taken down here.
        if (mark.to < motion.frames)
            events.push_back({from + int(mark.to), PTN_RESETFLAG, mark.flag, 0});
    }
}

} // namespace

Animation animate(const Walker &walker, const Model &model, const Px3Model &game) {
    const Body body(walker, model);
    Writer writer(body, game);
    const std::vector<Motion> recipes = motions(walker.manner);
    const auto find = [&](const std::string &name) -> const Motion & {
        for (const Motion &m : recipes)
            if (m.name == name)
                return m;
        refuse("there is no motion %s", name.c_str());
    };
    // Collects each upper joint once. The names left out are written by Writer::add() under fixed
    // names, shared out over the torso bones, or turned into leg joints.
    const auto carries = [&](const std::string &name) {
        if (name[0] != '@' && !name.ends_with("base") && name != "torso" && name != "hips" &&
            name.find("foot.") == std::string::npos &&
            std::count(writer.upper.begin(), writer.upper.end(), name) == 0)
            writer.upper.push_back(name);
    };
    // The names are gathered before anything is written, so that each upper action has a curve for
    // each joint, even where its motion leaves the joint at rest.
    for (const Motion &m : recipes)
        for (const auto &[name, keys] : m.keys)
            carries(name);
    for (const Pose &carry : walker.carry)
        for (const auto &[name, value] : carry)
            carries(name);
    for (const Walker::Follower &f : walker.followers)
        carries(f.joint);

    // Numbers that no pattern fills keep a timeline that ends at once.
    std::vector<Timeline> timelines(kWeaponSetPatterns + WZ_PATTERNS, {{0, PTN_END, 0, 0}});
    for (int set = 0; set < 2; set++) {
        const Pose &carry = walker.carry[set];
        // Kept apart for each set, since the same motion with another `carry` gives other curves.
        std::map<std::string, int> number;
        for (const Pattern &pattern : patterns()) {
            // Bit 0 is the first set and bit 1 the second, so 3 is both.
            if (!(pattern.sets >> set & 1))
                continue;
            Timeline events;
            if (!pattern.layer)
                events.push_back({0, PTN_RESETFLAG_ALL, 0, 0});
            // A layer resets the flags after WZF_FOOT_L and leaves the feet to the patterns that
            // aren't layers.
            for (int flag = WZF_FOOT_L + 1; pattern.layer && flag < WZ_FLAGS; flag++)
                events.push_back({0, PTN_RESETFLAG, flag, 0});
            for (const std::string &gun : walker.guns)
                events.push_back({0, set ? PTN_HIDE : PTN_SHOW, writer.object(gun), 0});
            int frame = 0;
            for (const Step &step : pattern.steps) {
                const Motion &motion = find(step.motion);
                const Played played(body, motion, carry);
                if (!number.count(step.motion)) {
                    number[step.motion] = int(writer.actions.size() / 2);
                    writer.add(played, motion);
                }
                const int from = frame;
                Timeline part = {{from, PTN_PLAY, number[step.motion], 0}};
                add_flags(part, played, body, motion, from, !pattern.layer);
                // Sorted step by step, so that the resets and the guns pushed earlier stay in
                // front.
                sort_by_frame(part);
                events.insert(events.end(), part.begin(), part.end());
                frame += int(motion.frames);
                if (step.how == Step::kOnce)
                    continue;
                // PTN_EXIT comes before the jump on the same frame and names the frame after it,
                // where the next step begins. A step of 30 frames from 0 has both at 30, jumps to
                // 0 and exits to 31.
                if (step.how == Step::kUntilExit)
                    events.push_back({frame, PTN_EXIT, frame + 1, 0});
                events.push_back({frame, PTN_JUMP, from, 0});
                frame++;
            }
            events.push_back({frame, PTN_END, 0, 0});
            timelines[size_t(set * kWeaponSetPatterns + pattern.number)] = events;
        }
    }
    return {cra_file(writer.actions), ptn_file(timelines)};
}
