// This turns the recipes into a machine's motion and pattern files.
#include "disc/motion/body.h"
#include "prg/ima/wzptn.h"
#include <algorithm>

namespace {

// ---- curves ----

constexpr int kFine = 4; // A motion is sampled so many times in a frame.
using Samples = std::vector<Vec>;

// It takes the jumps of a full turn out of the angles, and returns false if another jump remains.
bool unwind(Samples &angles) {
    bool smooth = true;
    for (size_t i = 1; i < angles.size(); i++)
        for (int xyz = 0; xyz < 3; xyz++) {
            double &a = part(angles[i], xyz);
            const double before = part(angles[i - 1], xyz);
            a -= 360 * std::round((a - before) / 360);
            smooth = smooth && std::abs(a - before) < 25;
        }
    return smooth;
}

// Elbows bend as far as they must, but at their own pace: so they begin before they have to.
void bend(Samples &elbow, const Samples &by, bool cycle) {
    constexpr double kPace = 12. / kFine; // An elbow bends by so many degrees in a sample.
    const int last = int(by.size()) - 1;
    for (int i = 0; i <= last; i++) {
        double most = 0;
        for (int other = 0; other <= last; other++) {
            const int apart = std::abs(i - other), near = cycle ? std::min(apart, last - apart) : apart;
            most = std::max(most, by[size_t(other)].x - kPace * near);
        }
        elbow[size_t(i)].x -= most;
    }
}

// It returns as few keys as it takes to stay `near` the samples.
std::vector<DATA_BEZIER32_3> fit(const Samples &samples, double near) {
    const auto slope = [&](size_t i, int way) { // `way` is 1 as it leaves a sample, and -1 as it arrives.
        const size_t room = way > 0 ? samples.size() - 1 - i : i, a = i + size_t(way), b = a + size_t(way);
        return room < 2 ? Vec{} : (samples[i] * -3 + samples[a] * 4 - samples[b]) * (way * .5 * kFine);
    };
    const auto key = [&](size_t i) {
        const Vec v = samples[i], in = slope(i, -1), out = slope(i, 1);
        return DATA_BEZIER32_3{float(v.x),   float(v.y),   float(v.z),   float(i) / kFine,
                               float(in.x),  float(in.y),  float(in.z),  0,
                               float(out.x), float(out.y), float(out.z), 0};
    };
    const auto fits = [&](size_t from, size_t to) {
        const Vec out = slope(from, 1), in = slope(to, -1);
        const double n = double(to - from);
        for (size_t i = from + 1; i < to; i++)
            if (length(bend_between(samples[from], out, in, samples[to], n / kFine, double(i - from) / n) -
                       samples[i]) > near)
                return false;
        return true;
    };
    std::vector<DATA_BEZIER32_3> keys = {key(0)};
    if (std::all_of(samples.begin(), samples.end(), [&](Vec v) { return length(v - samples[0]) < near; }))
        return keys;
    for (size_t from = 0, to; from + 1 < samples.size(); from = to) {
        to = from + kFine;
        while (to + kFine < samples.size() && fits(from, to + kFine))
            to += kFine;
        keys.push_back(key(to));
    }
    return keys;
}

// ---- actions ----

constexpr double kMostTwist = 110; // Degrees by which the waist turns to either side.
constexpr double kSteepest = 20;   // Degrees of the slope on which soles still lie flat.

struct Writer {
    const Body &body;
    const Px3Model &game;
    const std::vector<std::string> arms; // These are the upper_joints.
    std::vector<Action> actions = {};

    template <class T> int number(const std::vector<T> &all, const std::string &name) const {
        for (size_t i = 0; i < all.size(); i++)
            if (all[i].name == name)
                return int(i);
        refuse("%s has no %s", game.name.c_str(), name.c_str());
    }
    int16_t joint(const std::string &name) const { return int16_t(number(game.joints, name)); }

    // `near` is in degrees.
    KeyCurve curve(const std::string &name, Samples &samples, const Motion &motion, double near) const {
        constexpr double kNear = .04; // of places, in units
        const bool place = name[0] == '@';
        const std::string bone = name.substr(place);
        if (!place && !unwind(samples))
            refuse("%s of %s: %s jumps", motion.name.c_str(), game.name.c_str(), name.c_str());
        const Vec from = place && bone != "base" ? body.place(body.model.bone(bone).parent).at : Vec{};
        for (Vec &v : samples) // The game has y down and z backwards.
            v = place ? Vec{v.x - from.x, from.y - v.y, from.z - v.z} * kUnitsPerMetre : Vec{v.x, -v.y, -v.z};
        const uint8_t attr = place ? CR_ATTR_TRANSLATE : CR_ATTR_ROTATE;
        return {joint(bone), attr, {}, kXZY, 1, fit(samples, place ? kNear : near)};
    }

    // It writes a motion as two actions, for the legs and for the arms, and returns its number. All motions
    // have the same curves and controllers in the same order.
    int add(const Motion &motion, const Played &played, double sunk) {
        std::map<std::string, Samples> samples;
        std::vector<std::string> legs = {"@base", "base", "@hips", "hips"}, wanted = arms;
        for (const Leg &leg : body.legs)
            legs.insert(legs.end(),
                        {"@goal" + leg.side, "goal" + leg.side, "leg" + leg.side, "plumb" + leg.side});
        if (!body.legs.empty())
            legs.push_back("@upright");
        if (body.walker.manner.gait == WZG_TRACKS)
            for (auto *names : {&legs, &wanted})
                names->insert(names->end(), {"wheels", "@tracks"});
        for (int i = 0; i <= int(motion.frames) * kFine; i++) {
            Joints joints = played.at(double(i) / kFine, wanted);
            joints["@hips"].y -= sunk;
            for (const Leg &leg : body.legs)
                put_foot(joints, leg.side);
            if (!body.legs.empty())
                joints["@upright"] = upright(motion, joints);
            for (const auto &[name, value] : joints)
                samples[name].push_back(value);
        }
        for (const std::string elbow : {"elbow.r", "elbow.l"})
            bend(samples[elbow], samples["bend " + elbow], motion.cycle);
        Action lower = {0, float(motion.frames), {}, {}}, upper = lower;
        constexpr double kHolds = .08, kSwings = .25; // Degrees: feet have to hold the ground, arms don't.
        for (const std::string &name : legs)
            lower.curves.push_back(curve(name, samples[name], motion, kHolds));
        for (const auto &names : {body.torso, arms})
            for (const std::string &name : names)
                upper.curves.push_back(curve(name, samples[name], motion, kSwings));

        Rigs rigs = {
            .joint = [this](const std::string &name) { return joint(name); },
            .object = [this](const std::string &name) { return int16_t(number(game.objects, name)); },
            .motion = motion};
        for (const auto &rig : body.walker.rigs)
            rig(rigs);
        CR_EXPRESSION root = {}; // The root stays in its place, since the game moves the machine.
        root.type = CR_EXP_ROOT;
        root.valid = 1;
        lower.expressions = {root};
        stand(lower.expressions, motion.lies);
        upper.expressions = {swivel(motion.aims), aim(motion.aims)};
        lower.expressions.insert(lower.expressions.end(), rigs.lower.begin(), rigs.lower.end());
        upper.expressions.insert(upper.expressions.end(), rigs.upper.begin(), rigs.upper.end());
        actions.push_back(lower);
        actions.push_back(upper);
        return int(actions.size() / 2) - 1;
    }

    // What the game's controllers need to put the legs as the motion has them: where the foot is, and how leg
    // and foot are turned about their own lengths.
    void put_foot(Joints &joints, const std::string &side) const {
        const Placement hips = {turned(joints["hips"]), joints["@hips"]},
                        ankle = body.place("ankle" + side, "hips", joints), foot = hips * ankle;
        const Vec up = unit(body.place("hip" + side, "hips").at - ankle.at),
                  left = turned(joints["hip" + side]).x;
        joints["@goal" + side] = foot.at;
        joints["goal" + side] = degrees(foot.axes);
        joints["leg" + side].y = roll({left, up, cross(left, up)});
        joints["plumb" + side].y = roll(turned(joints["ankle" + side]));
    }
    // How far something is turned about its y axis before it tilts, first about z and then about x: the order
    // in which a controller aims that axis.
    static double roll(const Axes &axes) {
        const double z = std::asin(std::clamp(-axes.y.x, -1., 1.)), x = std::atan2(axes.y.z, axes.y.y);
        const Axes tilt = turned({x / kDegree, 0, 0}) * turned({0, 0, z / kDegree});
        const Vec ahead = tilt.back() * axes.x;
        return std::atan2(-ahead.z, ahead.x) / kDegree;
    }

    // "root" tilts with the ground, and with it the places of the feet. The body on its legs points at
    // "pole".
    void stand(std::vector<CR_EXPRESSION> &all, bool lies) const {
        if (body.walker.manner.gait == WZG_TRACKS) {
            const auto most = float(kSteepest * kDegree);
            return all.push_back({.BUQ_STEP = {CR_EXP_BUQ_STEP, 1, joint("root"), most, most, most, 0}});
        }
        all.push_back(step("root", lies));
        if (body.legs.empty())
            return;
        all.push_back(step("aside", lies));
        all.emplace_back().AIM = {CR_EXP_AIM, 1, joint("base"), joint("lean"), joint("pole"), kNY, {}};
        for (const Leg &leg : body.legs)
            reach(all, leg);
    }
    // The bone tilts, and the hips come down by how far the ground rises or falls ahead of it, so that the
    // lower foot is within reach.
    CR_EXPRESSION step(const char *bone, bool lies) const {
        constexpr double kDown = .3; // legs by a radian
        CR_EXPRESSION expression = {};
        auto &step = expression.WZ_STEP;
        step.type = CR_EXP_WZ_STEP;
        step.valid = 1;
        step.crd_no_feet_prg = step.crd_no_feet_prg_r = step.crd_no_feet_prg_l = joint(bone);
        step.crd_no_root = joint("hips");
        step.front_limit0 = step.rear_limit0 = step.side_limit0 = float(kSteepest * kDegree);
        if (!body.legs.empty() && !lies)
            step.front_root_y = step.rear_root_y = float(kDown * body.leg * kUnitsPerMetre);
        return expression;
    }
    // "pole" stands a metre over this place, square to the ground. So the higher this is, the less the body
    // tilts: on its feet it stays nearly upright, and as it comes down to lie or to kneel it turns with the
    // ground.
    Vec upright(const Motion &motion, const Joints &joints) const {
        constexpr double kStanding = .15, kTurnsBelow = .5; // the second of its usual height over the ground
        double upright = 1;
        if (motion.lies) {
            const Placement hips = {turned(joints.at("hips")), joints.at("@hips")}, usual = {{}, body.hips};
            for (const Shell &shell : {body.trunk, body.shins})
                upright = std::clamp(body.lowest(shell, hips, joints) /
                                         (kTurnsBelow * body.lowest(shell, usual, {})),
                                     0., upright);
        }
        const double tilts = 1 - (1 - kStanding) * upright;
        return body.place("root").at + Vec{0, (1 - tilts) / tilts, 0};
    }
    // The leg turns towards its foot and bends until it is there, and the foot lies flat on the ground again.
    void reach(std::vector<CR_EXPRESSION> &all, const Leg &leg) const {
        const auto no = [&](const char *name) { return joint(name + leg.side); };
        all.emplace_back().AIM = {CR_EXP_AIM, 1, joint("hips"), no("leg"), no("goal"), kY, {}};
        all.emplace_back().SIK = {CR_EXP_SKELETON,
                                  1,
                                  joint("hips"),
                                  no("hip"),
                                  no("knee"),
                                  no("ankle"),
                                  no("goal"),
                                  float(leg.thigh * kUnitsPerMetre),
                                  float(leg.shin * kUnitsPerMetre),
                                  float(-body.walker.manner.knees),
                                  0};
        all.emplace_back().CNS = {CR_EXP_CNS_ROTATE, 1, no("ankle"), no("plumb"), 0};
        all.emplace_back().AIM = {CR_EXP_AIM, 1, no("knee"), no("ankle"), no("plumb"), kY, {}};
    }
    // The waist turns to what the machine shoots at in two joints. "swivel" goes half of the way round.
    CR_EXPRESSION swivel(bool does) const {
        CR_EXPRESSION swivel = turn_to_target(CR_EXP_WZ_WAIST, "swivel", does, 0, kMostTwist);
        swivel.LOCKON.left_weight = swivel.LOCKON.right_weight = .5f;
        swivel.LOCKON.crd_no_koshi = joint("hips");
        return swivel;
    }
    // "aim" goes the rest, wherever the hips are turned, and leans back or forward.
    CR_EXPRESSION aim(bool does) const {
        constexpr double kSlack = 10; // Degrees for the hips' own turn.
        return turn_to_target(CR_EXP_WZ_SHOOT, "aim", does, body.walker.manner.pitch,
                              kMostTwist / 2 + kSlack);
    }
    CR_EXPRESSION turn_to_target(uint8_t type, const char *bone, bool does, double up, double round) const {
        constexpr double kDown = .7; // The body leans forward by this part of what it leans back.
        CR_EXPRESSION turn = {};
        auto &lock = turn.LOCKON;
        lock.type = type;
        lock.valid = does;
        lock.crd_no_model = joint(bone);
        lock.aim_axis = kNZ;
        lock.limit = {float(up * kDegree), float(kDown * up * kDegree), float(round * kDegree),
                      float(round * kDegree)};
        return turn;
    }
};

// ---- timelines ----

// Flags go up and down with the motion. Those that are up at its end stay so until the next one begins.
void add_flags(Timeline &events, const Motion &motion, const Played &played, const Body &body, int from) {
    events.push_back({from, PTN_RESETFLAG_ALL, 0, 0});
    // Tracks and skirts have no footfalls: for them the flag would mean that no dust is raised.
    for (size_t foot = 0; body.walker.manner.gait == WZG_LEGS && foot < body.legs.size(); foot++)
        for (int frame = 0; frame < int(motion.frames); frame++) {
            const bool is = played.on_ground(body.legs[foot], frame);
            if (frame == 0 || is != played.on_ground(body.legs[foot], frame - 1))
                events.push_back(
                    {from + frame, is ? PTN_SETFLAG : PTN_RESETFLAG, foot ? WZF_FOOT_L : WZF_FOOT_R, 0});
        }
    for (const Mark &mark : motion.marks) {
        events.push_back({from + int(mark.from), PTN_SETFLAG, mark.flag, 0});
        if (mark.to < motion.frames)
            events.push_back({from + int(mark.to), PTN_RESETFLAG, mark.flag, 0});
    }
}

// A layer leaves the legs' flags alone. It raises its own in every frame, because the legs' pattern takes all
// flags down whenever it begins a turn.
void add_layer_flags(Timeline &events, const Motion &motion, int from) {
    for (const int flag : {WZF_SHOT, WZF_GUARD})
        events.push_back({from, PTN_RESETFLAG, flag, 0});
    for (const Mark &mark : motion.marks) {
        for (int frame = int(mark.from); frame < std::min(mark.to, motion.frames); frame++)
            events.push_back({from + frame, PTN_SETFLAG, mark.flag, 0});
        if (mark.to < motion.frames)
            events.push_back({from + int(mark.to), PTN_RESETFLAG, mark.flag, 0});
    }
}

// A recipe for any machine, cut down to the joints that this one has, and to how far they turn.
Motion fitted(Motion motion, const Body &body) {
    const Manner &manner = body.walker.manner;
    std::erase_if(motion.keys, [&](const auto &channel) {
        const std::string &name = channel.first;
        if (name.find("foot.") != std::string::npos)
            return body.legs.empty();
        return name == "@tracks" ? manner.gait != WZG_TRACKS : is_joint(name) && !body.model.has(name);
    });
    for (auto &[name, keys] : motion.keys)
        if (const auto stiff = manner.stiff.find(name);
            stiff != manner.stiff.end() && !(motion.limp && name == "hips"))
            for (Key &key : keys)
                for (int xyz = 0; xyz < 3; xyz++) {
                    Vec by = stiff->second;
                    part(key.value, xyz) *= part(by, xyz);
                }
    motion.lies = motion.lies || body.legs.empty();
    return motion;
}

std::vector<Motion> recipes_of(const Body &body) {
    std::vector<Motion> all = motions(body.walker.manner, {body.leg, body.place("arm.l").at.x});
    for (Motion &motion : all)
        motion = fitted(motion, body);
    return all;
}

const Motion &named(const std::vector<Motion> &recipes, std::string_view name) {
    const auto motion = std::ranges::find(recipes, name, &Motion::name);
    if (motion == recipes.end())
        refuse("there is no motion %s", std::string(name).c_str());
    return *motion;
}

// The joints that some motion or some way to carry a weapon turns, apart from those of legs and torso.
std::vector<std::string> upper_joints(const Walker &walker, const std::vector<Motion> &recipes) {
    std::vector<std::string> all;
    const auto add = [&](const std::string &name) {
        if (is_joint(name) && name != "wheels" && !std::ranges::count(all, name))
            all.push_back(name);
    };
    for (const Motion &motion : recipes)
        for (const auto &[name, keys] : motion.keys)
            add(name);
    for (const Pose &carry : walker.carry)
        for (const auto &[name, value] : carry)
            add(name);
    for (const Walker::Follower &follower : walker.followers)
        add(follower.joint);
    return all;
}

// The events of a pattern. Its motions go to the writer.
Timeline timeline(Writer &writer, const std::vector<Motion> &recipes, const Pattern &pattern, int set,
                  double sunk) {
    const Body &body = writer.body;
    Timeline events;
    for (int other = 0; other < 2; other++)
        for (const std::string &weapon : body.walker.held[other])
            events.push_back(
                {0, other == set ? PTN_SHOW : PTN_HIDE, writer.number(writer.game.objects, weapon), 0});
    int frame = 0;
    for (const Step &step : pattern.steps) {
        const Motion &motion = named(recipes, step.motion);
        const Played played(body, motion, set);
        const int from = frame;
        frame += int(motion.frames);
        events.push_back({from, PTN_PLAY, writer.add(motion, played, sunk), 0});
        if (pattern.layer)
            add_layer_flags(events, motion, from);
        else
            add_flags(events, motion, played, body, from);
        if (step.how == Step::kForever)
            events.push_back({from, PTN_SETFLAG, WZF_FREE, 0});
        std::ranges::stable_sort(events, {}, &CR_PTN_EVENT::frame);
        if (step.how == Step::kUntilExit)
            events.push_back({frame, PTN_EXIT, frame + 1, 0});
        if (step.how != Step::kOnce)
            events.push_back({frame++, PTN_JUMP, from, 0});
    }
    events.push_back({frame, PTN_END, 0, 0});
    return events;
}

} // namespace

Solid posed(const Walker &walker, const std::string &name, double part, int set) {
    const Body body(walker);
    const std::vector<Motion> recipes = recipes_of(body);
    const Motion &motion = named(recipes, name);
    Joints joints = Played(body, motion, set).at(part * motion.frames, upper_joints(walker, recipes));
    for (const std::string elbow : {"elbow.r", "elbow.l"})
        joints[elbow].x -= joints["bend " + elbow].x;

    Model model = walker.model;
    for (Bone &bone : model.bones)
        if (joints.contains(bone.name))
            bone.pose = joints[bone.name];
    Bone &hips = model.bone("hips");
    hips.at = joints["@hips"] - body.place(hips.parent).at;
    for (Part &piece : model.parts)
        for (int other = 0; other < 2; other++)
            if (std::ranges::count(walker.held[other], piece.name))
                piece.stowed = other != set;
    return model.posed();
}

Animation animate(const Walker &walker, const Px3Model &game, double sunk) {
    const Body body(walker);
    const std::vector<Motion> recipes = recipes_of(body);
    Writer writer{body, game, upper_joints(walker, recipes)};
    std::vector<Timeline> timelines(kWeaponSetPatterns + WZ_PATTERNS, {{0, PTN_END, 0, 0}});
    for (int set = 0; set < 2; set++)
        for (const Pattern &pattern : patterns(walker.manner))
            if (pattern.sets >> set & 1)
                timelines[size_t(set * kWeaponSetPatterns + pattern.number)] =
                    timeline(writer, recipes, pattern, set, pattern.number == WZ_SHOW ? sunk : 0);
    return {cra_file(writer.actions), ptn_file(timelines)};
}
