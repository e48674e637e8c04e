#include "disc/motion/body.h"
#include <algorithm>

Axes turned(Vec degrees) {
    const double a = degrees.x * kDegree, b = degrees.y * kDegree, c = degrees.z * kDegree;
    const Axes x = {{1, 0, 0}, {0, std::cos(a), std::sin(a)}, {0, -std::sin(a), std::cos(a)}};
    const Axes y = {{std::cos(b), 0, -std::sin(b)}, {0, 1, 0}, {std::sin(b), 0, std::cos(b)}};
    const Axes z = {{std::cos(c), std::sin(c), 0}, {-std::sin(c), std::cos(c), 0}, {0, 0, 1}};
    return y * (z * x);
}
Vec degrees(const Axes &a) {
    return Vec{std::atan2(-a.z.y, a.y.y), std::atan2(-a.x.z, a.x.x), std::asin(std::clamp(a.x.y, -1., 1.))} *
           (1 / kDegree);
}
double length(Vec v) {
    return std::sqrt(dot(v, v));
}

// ---- how it is built ----

// It looks along the solid's own axes, where flat ones have their ridges, and evenly all round.
static void add_farthest(Ring &points, const Solid &solid) {
    constexpr int kWays = 80;
    constexpr double kGoldenAngle = 2.4;
    Ring ways = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
    for (int i = 0; i < kWays; i++) {
        const double y = 1 - (2 * i + 1.) / kWays, r = std::sqrt(1 - y * y);
        ways.push_back({r * std::cos(i * kGoldenAngle), y, r * std::sin(i * kGoldenAngle)});
    }
    for (const Vec way : ways) {
        const Vec *far = nullptr;
        for (const Face &face : solid.faces)
            for (const Vec &v : face.corners)
                if (!far || dot(v, way) > dot(*far, way))
                    far = &v;
        if (far && std::none_of(points.begin(), points.end(), [&](Vec p) { return length(p - *far) < 1e-6; }))
            points.push_back(*far);
    }
}

// The corners that come to the ground when a foot tilts forward (1) or back (-1).
static std::vector<Edge> edges(const Ring &corners, int way) {
    Vec first = {0, 1e9, 0};
    for (const Vec v : corners)
        if (v.y < first.y - 1e-6 || (v.y < first.y + 1e-6 && way * v.z > way * first.z))
            first = {0, v.y, v.z};
    std::vector<Edge> edges = {{0, first, first.z}};
    for (;;) {
        const Edge last = edges.back();
        Edge next = {90, {}, 0};
        for (const Vec v : corners) {
            const double ahead = way * (v.z - last.corner.z), up = v.y - last.corner.y;
            const double tilt = std::atan2(up, ahead) / kDegree;
            if (ahead > 1e-6 && tilt < next.tilt)
                next = {tilt, {0, v.y, v.z}, last.at + way * std::hypot(ahead, up)};
        }
        if (next.tilt >= 90)
            return edges;
        edges.push_back(next);
    }
}

Body::Body(const Walker &w)
    : walker(w), model(w.model), hips(place("hips").at), leg(hips.y + place("hip.l", "hips").at.y) {
    if (w.manner.gait == WZG_LEGS)
        legs = {measure(".r"), measure(".l")};
    else
        leg = hips.y;
    for (std::string at = model.bone("arm.l").parent; at != "hips"; at = model.bone(at).parent)
        if (!at.ends_with(".l") && at != "aim" && at != "swivel")
            torso.insert(torso.begin(), at);
    for (const Part &p : model.parts) {
        const auto on = [&](const char *bone) { return hangs_on(p.bone, bone); };
        if (p.broken())
            continue;
        if (on("elbow.r") || on("elbow.l")) {
            for (int set = 0; set < 2; set++)
                if (!std::ranges::count(w.held[1 - set], p.name))
                    add_farthest(forearm[set][on("elbow.l")][p.bone], p.solid);
        } else if (p.bone.starts_with("knee")) {
            add_farthest(shins[p.bone], p.solid);
        } else if (!on("arm.r") && !on("arm.l") && !on("hip.r") && !on("hip.l")) {
            add_farthest(trunk[p.bone], p.solid);
        }
    }
}

const std::string &Body::parent(const std::string &bone) const {
    const std::string &own = model.bone(bone).parent;
    const auto other = walker.stand_ins.find(own);
    return other == walker.stand_ins.end() ? own : other->second;
}

bool Body::hangs_on(std::string bone, const std::string &other) const {
    while (!bone.empty() && bone != other)
        bone = parent(bone);
    return !bone.empty();
}

Leg Body::measure(const std::string &side) const {
    Ring foot;
    for (const Part &p : model.parts)
        if (p.bone == "ankle" + side)
            for (const Face &face : p.solid.faces)
                foot.insert(foot.end(), face.corners.begin(), face.corners.end());
    const Placement ankle = place("ankle" + side);
    return {.side = side,
            .hip = place("hip" + side, "hips").at,
            .thigh = length(model.bone("knee" + side).at),
            .shin = length(model.bone("ankle" + side).at),
            .front = edges(foot, 1),
            .back = edges(foot, -1),
            .place = ankle.at,
            .heading = degrees(ankle.axes).y};
}

Placement Body::place(std::string bone, const std::string &from, const Joints &joints) const {
    Placement p;
    for (; bone != from; bone = parent(bone)) {
        const Bone &b = model.bone(bone);
        const auto turn = joints.find(bone);
        p = Placement{turned(turn == joints.end() ? b.pose : turn->second), b.at} * p;
    }
    return p;
}

double Body::lowest(const Shell &shell, const Placement &hips, const Joints &joints) const {
    double low = 1e9;
    for (const auto &[bone, points] : shell) {
        const Placement on = hips * place(bone, "hips", joints);
        for (const Vec v : points)
            low = std::min(low, (on * v).y);
    }
    return low;
}

// ---- what it does ----

Played::Played(const Body &b, const Motion &m, int weapon_set) : body(b), motion(m), set(weapon_set) {
    for (const auto &[name, keys] : m.keys) {
        std::vector<Key> track = keys;
        const Vec rest = standing(name), under = under_the_hip(name);
        if (!m.cycle && track.front().frame > 0)
            track.insert(track.begin(), Key{});
        for (Key &key : track) {
            key.value = (key.fixed ? under : rest) + key.value;
            if (name.starts_with("elbow"))
                key.value.x = std::max(key.value.x, -body.walker.manner.fold);
        }
        tracks.emplace(name, Track(track, m.cycle ? m.frames : 0, moves_on(name) ? m.way() : Vec{}));
    }
}

Vec Played::value(const std::string &name, double frame) const {
    const auto track = tracks.find(name);
    return track == tracks.end() ? standing(name) : track->second.at(frame);
}

const Leg *Played::leg_of(const std::string &name) const {
    return name.find("foot.") == std::string::npos ? nullptr : &body.legs[name.ends_with(".l")];
}

// What a channel has while the machine stands.
Vec Played::standing(const std::string &name) const {
    if (const Leg *leg = leg_of(name))
        return name[0] == '@' ? Vec{leg->place.x, 0, leg->place.z} * (1 / body.leg) : Vec{0, leg->heading, 0};
    const Pose &carry = body.walker.carry[set];
    if (const auto held = carry.find(name); held != carry.end())
        return held->second;
    if (name == "@tracks")
        return body.model.bone("tracks").at;
    return is_joint(name) ? body.model.bone(name).pose : Vec{};
}

Vec Played::under_the_hip(const std::string &name) const {
    const Leg *leg = leg_of(name);
    return leg && name[0] == '@' ? Vec{leg->hip.x, 0, body.hips.z + leg->hip.z} * (1 / body.leg) : Vec{};
}

bool Played::on_ground(const Leg &leg, double frame) const {
    return value("@foot" + leg.side, frame).y < .002;
}

// The ankle over a sole that is tilted.
static Placement ankle_over(const Leg &leg, const Placement &sole, double tilt) {
    const Edge *stands_on = nullptr;
    for (const Edge &edge : tilt > 0 ? leg.front : leg.back)
        if (edge.tilt <= std::abs(tilt))
            stands_on = &edge;
    const Axes axes = sole.axes * turned({tilt, 0, 0});
    return {axes, sole * Vec{0, 0, stands_on->at} - axes * stands_on->corner};
}

Joints Played::at(double frame, const std::vector<std::string> &arms) const {
    Joints joints;
    joints["hips"] = value("hips", frame);
    Vec torso = value("torso", frame);
    if (motion.aims) // The rig of "aim" undoes the turn of the hips, so the torso has to do it again.
        torso = torso + Vec{joints["hips"].x, joints["hips"].y, 0};
    for (const std::string &name : body.torso)
        joints[name] = body.model.bone(name).pose + torso * (1. / double(body.torso.size()));
    for (const std::string &name : arms)
        joints[name] = value(name, frame);
    for (const Walker::Follower &f : body.walker.followers) {
        const Vec by = joints[f.leader] - body.model.bone(f.leader).pose;
        joints[f.joint] =
            body.model.bone(f.joint).pose + Vec{by.x * f.part.x, by.y * f.part.y, by.z * f.part.z};
    }

    joints["base"] = value("base", frame);
    joints["@base"] = value("@base", frame) * body.leg;
    const Axes to_base = turned(joints["base"]).back();
    Placement ankles[2];
    const Vec origin = motion.rides ? Vec{} : joints["@base"];
    for (size_t i = 0; i < body.legs.size(); i++) {
        const Leg &leg = body.legs[i];
        const Vec turn = value("foot" + leg.side, frame), at = value("@foot" + leg.side, frame) * body.leg;
        const Placement sole = {to_base * turned({0, turn.y, turn.z}), to_base * (at - origin)};
        ankles[i] = ankle_over(leg, sole, turn.x);
    }

    Placement hips = {turned(joints["hips"]), value("@hips", frame) * body.leg + body.hips};
    hips.at.y -= too_high(hips, ankles);
    if (motion.lies)
        hips.at.y -= std::min(0., body.lowest(body.trunk, hips, joints));
    // Knees that come to the ground prop it up. They unfold as it rises, so that takes a few tries.
    for (int pass = motion.lies && !body.legs.empty() ? 4 : 0; pass > 0; pass--) {
        for (size_t i = 0; i < body.legs.size(); i++)
            bend(joints, body.legs[i], hips, ankles[i], frame);
        const double low = body.lowest(body.shins, hips, joints);
        if (low >= 0)
            break;
        hips.at.y -= low;
    }
    joints["@hips"] = hips.at;
    for (size_t i = 0; i < body.legs.size(); i++)
        bend(joints, body.legs[i], hips, ankles[i], frame);
    joints["bend elbow.r"].x = to_bend("elbow.r", body.forearm[set][0], hips, joints);
    joints["bend elbow.l"].x = to_bend("elbow.l", body.forearm[set][1], hips, joints);
    return joints;
}

// How far the hips are above what both legs reach. It sets in softly, so that no leg snaps straight.
double Played::too_high(const Placement &hips, const Placement ankles[2]) const {
    double down = 0;
    for (size_t i = 0; i < body.legs.size(); i++) {
        const Leg &leg = body.legs[i];
        const Vec way = ankles[i].at - hips * leg.hip;
        const double reach = .995 * (leg.thigh + leg.shin), aside = std::hypot(way.x, way.z);
        const double upright = std::sqrt(std::max(.05 * reach * reach, reach * reach - aside * aside));
        const double over = -way.y - upright - down, soft = .02 * body.leg;
        down += (over + std::sqrt(over * over + soft * soft)) / 2;
    }
    return down;
}

// It lets a leg reach from hip to ankle, with its knee in front, or behind as a bird has it.
void Played::bend(Joints &joints, const Leg &leg, const Placement &hips, const Placement &ankle,
                  double frame) const {
    const Vec way = ankle.at - hips * leg.hip;
    const double least = std::abs(leg.thigh - leg.shin) + .05, most = (leg.thigh + leg.shin) * .9995;
    if (length(way) > most * 1.01 && !motion.lies)
        refuse("%s of %s: foot%s can't reach its place in frame %g", motion.name.c_str(),
               body.model.name.c_str(), leg.side.c_str(), frame);
    const double far = std::clamp(length(way), least, most);
    const Vec up = unit(way) * -1, ahead = unit(cross(hips.axes.x + ankle.axes.x, up)),
              left = cross(up, ahead);
    const Vec front = ahead * body.walker.manner.knees;
    const double cosine = std::clamp(
        (leg.thigh * leg.thigh + far * far - leg.shin * leg.shin) / (2 * leg.thigh * far), -1., 1.);
    const Vec knee = (up * -cosine + front * std::sqrt(1 - cosine * cosine)) * leg.thigh;
    const auto bone = [&](Vec along) { return Axes{left, unit(along) * -1, cross(left, unit(along) * -1)}; };
    const Axes thigh = bone(knee), shin = bone(up * -far - knee);
    joints["hip" + leg.side] = degrees(hips.axes.back() * thigh);
    joints["knee" + leg.side] = degrees(thigh.back() * shin);
    joints["ankle" + leg.side] = degrees(shin.back() * ankle.axes);
}

// How many degrees an elbow has to bend until the forearm and what it holds are out of the ground, or as far
// out as they come.
double Played::to_bend(const std::string &elbow, const Shell &forearm, const Placement &hips,
                       const Joints &joints) const {
    constexpr double kStep = 4, kMost = 100;
    double before = body.lowest(forearm, hips, joints), highest = before, best = 0;
    if (before >= 0)
        return 0;
    Joints bent = joints;
    for (double by = kStep; by <= kMost; by += kStep) {
        bent[elbow].x -= kStep;
        const double low = body.lowest(forearm, hips, bent);
        if (low >= 0)
            return by - kStep * low / (low - before);
        if (low > highest) {
            highest = low;
            best = by;
        }
        before = low;
    }
    return best;
}
