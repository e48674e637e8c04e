// What machines can do, apart from close combat. In these recipes `k` stretches the frames for a slow
// machine.
#include "disc/motion/blows.h"
#include "disc/motion/body.h"
#include "prg/ima/wzptn.h"
#include <cmath>

// A motion has an even number of frames, so that its halves are whole ones.
static double even(double frames) {
    return 2 * std::round(frames / 2);
}

// ---- standing ----

static Motion stand(const Manner &m) {
    Motion s = {.name = "stand", .frames = even(72 * m.slowness), .cycle = true};
    s.at(0, {{"@hips", {0, -.010, 0}}, {"torso", {}}, {"arm.l", {}}, {"arm.r", {}}});
    s.at(0, {{"gaze", {0, -50, 0}}}).at(s.frames / 2, {{"gaze", {0, 50, 0}}});
    s.at(s.frames / 2, {{"@hips", {0, m.gait == WZG_HOVER ? -.07 : -.018, 0}},
                        {"torso", {1.5, 0, 0}},
                        {"arm.l", {1.5, 0, 1}},
                        {"arm.r", {1, 0, -1}}});
    return s;
}

// It shifts its weight from one leg to the other, and looks about.
static Motion show(const Manner &m) {
    const double T = 240;
    Motion s = {.name = "show", .frames = T, .cycle = true, .aims = false};
    const Pose right = {{"@hips", {-m.sway, -.015, .01}}, {"hips", {0, 4, 3}}};
    const Pose left = {{"@hips", {m.sway, -.015, .01}}, {"hips", {0, -4, -3}}};
    s.at(0, right + Pose{{"torso", {0, -6, -4}}, {"arm.l", {}}, {"elbow.l", {}}});
    s.at(T * .28, right + Pose{{"torso", {2, 18, -4}}, {"arm.l", {6, 0, 2}}, {"elbow.l", {-8, 0, 0}}});
    s.at(T * .42, right + Pose{{"torso", {2, 18, -4}}, {"arm.r", {}}, {"elbow.r", {}}});
    s.at(T * .56, left + Pose{{"torso", {0, 4, 4}}, {"arm.l", {}}, {"elbow.l", {}}});
    s.at(T * .72, left + Pose{{"torso", {1, -20, 4}}, {"arm.r", {-8, 0, 0}}, {"elbow.r", {6, 0, 0}}});
    s.at(T * .86, left + Pose{{"torso", {1, -20, 4}}, {"arm.r", {-8, 0, 0}}, {"elbow.r", {6, 0, 0}}});
    // It tries its rigs out.
    const Pose shut = {{"claw.l", {0, 15, 0}}, {"claw.r", {0, 15, 0}}, {"barrels", {}}, {"stretch.r", {}}};
    const Pose open = {{"claw.l", {0, -30, 0}},
                       {"claw.r", {0, -30, 0}},
                       {"barrels", {0, 90, 0}},
                       {"stretch.r", {0, -20, 0}}};
    s.at(T * .5, shut).at(T * .66, open).at(T * .82, open).at(T * .96, shut);
    s.at(T * .2, {{"gaze", {0, 85, 0}}}).at(T * .4, {{"gaze", {0, 85, 0}}});
    s.at(T * .64, {{"gaze", {0, -85, 0}}}).at(T * .84, {{"gaze", {0, -85, 0}}});
    return s.late(4, {"torso"}).late(8, {"arm.l", "arm.r", "elbow.l", "elbow.r"});
}

// ---- walking ----

static Motion walk(const Manner &m, double T, double s) { // Two steps of length `s` take T frames.
    const double reach = .5 * s;
    Motion w = {.name = "walk", .frames = T, .cycle = true};
    // The left foot swings, and the hips go over the right one. They turn with the foot that goes ahead.
    w.at(0, {{"@base", {}},
             {"=@foot.r", {-m.spread, 0, reach}},
             {"foot.r", {-m.toes / 2, 0, 0}},
             {"=@foot.l", {m.spread, 0, reach - s}},
             {"foot.l", {m.toes * .6, 0, 0}},
             {"@hips", {0, -.02, 0}},
             {"hips", {3, m.twist, 0}},
             {"torso", {2, -1.7 * m.twist, 0}}});
    w.at(T * .06, {{"foot.r", {}}, {"=@foot.l", {m.spread, 0, reach - s}}, {"foot.l", {m.toes, 0, 0}}});
    w.at(T * .10, {{"@hips", {-m.sway * .6, -.05, .01}}, {"hips", {5, m.twist * .5, m.roll * .7}}});
    w.at(T * .13,
         {{"=@foot.l", {m.spread, m.lift * .6, reach - .85 * s}}}); // It goes up before it goes ahead.
    w.at(T * .25, {{"=@foot.l", {m.spread * 1.2, m.lift, reach - .1 * s}},
                   {"foot.l", {m.toes * .4, 0, 0}},
                   {"@hips", {-m.sway, 0, 0}},
                   {"hips", {3, 0, m.roll}},
                   {"torso", {1, 0, -m.roll * .5}}});
    w.at(T * .38, {{"foot.r", {}}});
    w.at(T * .42, {{"=@foot.l", {m.spread, m.lift * .35, reach + s}}, {"foot.l", {-m.toes * .6, 0, 0}}});
    w.at(T * .5, {{"@base", {0, 0, s}}});
    w.hit(0, {{"=@foot.r", {-m.spread, 0, reach}}});
    w.mirror();
    w.at(0, {{"arm.l", {-15, 0, 0}}, {"elbow.l", {-12, 0, 0}}, {"arm.r", {4, 0, 0}}, {"elbow.r", {}}});
    w.at(T / 2, {{"arm.l", {14, 0, 0}}, {"elbow.l", {}}, {"arm.r", {-4, 0, 0}}, {"elbow.r", {-3, 0, 0}}});
    return w.late(T * .04, {"torso", "arm.l", "arm.r"}).late(T * .09, {"elbow.l", "elbow.r"});
}

// Forward, or backwards with `s` below 0. Each foot is down for the part `down` of a turn; between the two
// the machine flies.
static Motion run(const char *name, const Manner &m, double T, double s, double down) {
    const double ahead = s > 0 ? 1 : -1, travel = 2 * s * down, reach = .44 * travel, back = reach - travel;
    const double high = m.lift * (s > 0 ? .5 + .5 * m.tuck : .5), lean = s > 0 ? 1 : -.1, air = 1 - down;
    Motion r = {.name = name, .frames = T, .cycle = true};
    // The right foot through a whole turn, by where it is under the machine.
    const auto foot = [&](double when, double y, double z, double tilt, bool hard = false) {
        const double frame = std::round(when * T);
        r.at(frame, {{"=@foot.r", {-m.spread, y, z + 2 * s * frame / T}}, {"foot.r", {tilt, 0, 0}}}, hard);
    };
    r.at(0, {{"=@foot.r", {-m.spread, 0, reach}}}, true).at(0, {{"foot.r", {-m.toes / 4 * ahead, 0, 0}}});
    r.at(T * .05, {{"foot.r", {}}}).at(T * down * .55, {{"foot.r", {}}});
    r.at(std::floor(T * down),
         {{"=@foot.r", {-m.spread, 0, reach}}, {"foot.r", {m.toes * (s > 0 ? 1.3 : -.3), 0, 0}}});
    foot(down + air * .16, high * 1.6, back - .12 * ahead, m.toes * (s > 0 ? 2 : 0));
    foot(down + air * .40, high * 2, back * .85, m.toes * (s > 0 ? 2 : .5));
    foot(down + air * .66, high * 1.1, reach * .1, m.toes * .6);
    foot(down + air * .86, high * .7, reach + .08 * ahead, -m.toes * .3 * ahead);
    r.at(0, {{"@base", {}},
             {"@hips", {0, -.02 - .02 * m.tuck, 0}},
             {"hips", {10 * lean, m.twist * 1.2 * ahead, 0}},
             {"torso", {6 * lean, -2.2 * m.twist * ahead, 0}}});
    r.at(T * down / 2, {{"@hips", {-m.sway * .6, -.04 - .03 * m.tuck, 0}}, {"hips", {14 * lean, 0, m.roll}}});
    r.at(T * (down + .5) / 2, {{"@hips", {0, s > 0 ? .01 : -.03, 0}}});
    r.at(T / 2, {{"@base", {0, 0, s}}});
    r.mirror();
    const double k = s > 0 ? .4 + .6 * m.across : .3; // Heavy arms swing less.
    r.at(0, {{"arm.l", {-34 * k, 0, 4}},
             {"elbow.l", {-50 * k, 0, 0}},
             {"arm.r", {2, 0, -4}},
             {"elbow.r", {-22, 0, 0}}});
    r.at(T / 2, {{"arm.l", {26 * k, 0, 8}},
                 {"elbow.l", {-52 * k, 0, 0}},
                 {"arm.r", {-14, 0, -2}},
                 {"elbow.r", {-14, 0, 0}}});
    return r.late(T * .04, {"torso", "arm.l", "arm.r"}).late(T * .09, {"elbow.l", "elbow.r"});
}

// It marks time.
static Motion turn(const Manner &m) {
    const double T = even(20 * m.slowness);
    Motion t = {.name = "turn", .frames = T, .cycle = true};
    t.hit(0, {{"@foot.r", {}}}).at(0, {{"@foot.l", {}}, {"@hips", {0, -.03, 0}}, {"hips", {}}});
    t.at(
        T / 4,
        {{"@foot.l", {0, m.lift * .7, 0}}, {"@hips", {-m.sway * .6, -.01, 0}}, {"hips", {0, 0, m.roll / 2}}});
    t.at(T * .4, {{"@foot.r", {}}});
    t.mirror();
    return t.hit(0, {{"@foot.r", {}}}).hit(T / 2, {{"@foot.l", {}}});
}

// On tracks or on air, at this part of its full speed. It leans into the way.
static Motion glide(const char *name, const Manner &m, Size size, double part) {
    constexpr double T = 32, kWheel = 1; // The large wheels' radius.
    Motion g = {.name = name, .frames = T, .cycle = true};
    const double speed = m.speed * part, lean = m.gait == WZG_HOVER ? 22 * part : 0;
    g.at(0, {{"@base", {}}}).at(T, {{"@base", {0, 0, speed * T / size.leg}}});
    // The dial of the tracks goes to the next row of the rig's table, in which the links take turns.
    g.at(0, {{"wheels", {speed / kWheel / kDegree, 0, 0}}, {"@tracks", {0, 1, 0}}});
    g.at(0, {{"@hips", {0, .03, 0}}, {"hips", {lean, 0, 2}}, {"torso", {4 * part, 0, 0}}});
    g.at(T / 2, {{"@hips", {0, .06, 0}}, {"hips", {lean, 0, -2}}, {"torso", {6 * part, 0, 0}}});
    return g.at(0, {{"arm.l", {10 * part, 0, 4}}}).at(T / 2, {{"arm.l", {14 * part, 0, 6}}});
}

// A leap, low over the ground: to the left, or backwards.
static Motion step(const char *name, const Manner &m, Size size, Vec way) {
    const double k = (1 + m.slowness) / 2, off = 3, on = std::round(17 * k), x = way.x, z = way.z;
    const Pose stands = {{"@foot.l", {}}, {"@foot.r", {}}, {"foot.l", {}}, {"foot.r", {}}};
    const auto leaning = [&](double by) { return Vec{6 + by * z, 0, -by * x}; };
    Motion s = {.name = name, .frames = even(28 * k), .rides = true};
    s.at(2, stands + Pose{{"@hips", {0, -.45 * m.sink, 0}}, {"hips", leaning(6)}, {"torso", {6, 0, 0}}});
    s.at(off, {{"@base", {}}, {"@foot.l", {0, .012, 0}}, {"@foot.r", {0, .012, 0}}});
    s.at(off + 4, {{"@hips", way * .12 + Vec{0, .06 * (1 - m.tuck), 0}},
                   {"hips", leaning(16)},
                   {"torso", leaning(-5)},
                   {"@foot.l", Vec{0, .06 + .06 * m.tuck, 0} - way * (x ? -.12 : .14)},
                   {"foot.l", {16 * m.tuck, 0, 0}},
                   {"@foot.r", Vec{0, .06 + .04 * m.tuck, 0} - way * (.12 + .16 * m.tuck)},
                   {"foot.r", {26 * m.tuck, 0, 0}},
                   {"arm.l", {20 * z, 0, 24}},
                   {"arm.r", {10 * z, 0, -16}}});
    s.at(on - 4, {{"@hips", way * -.04 + Vec{0, -.02, 0}},
                  {"hips", leaning(-8)},
                  {"@foot.l", Vec{0, .07, 0} + way * .14},
                  {"@foot.r", {0, .08, 0}}});
    s.at(on, {{"@base", way * (kStepLength / kUnitsPerMetre / size.leg)}}).hit(on, stands);
    s.at(on + 3, {{"hips", leaning(4)},
                  {"@hips", way * .05 + Vec{0, -.6 * m.sink, 0}},
                  {"torso", leaning(8)},
                  {"arm.l", {0, 0, 12}},
                  {"arm.r", {0, 0, -10}}});
    s.mark(WZF_THRUST, 1, on - 3).mark(WZF_FREE, on + 3, s.frames);
    return s.stand(s.frames);
}

// ---- in the air ----

Pose airborne(const Manner &m) {
    return {{"@hips", {}},
            {"hips", {6, 0, 0}},
            {"torso", {4, 0, 0}},
            {"=@foot.l", {.02, .10 * m.tuck, .04}},
            {"foot.l", {26 * m.tuck, 0, 0}},
            {"=@foot.r", {-.02, .17 * m.tuck, -.14}},
            {"foot.r", {38 * m.tuck, 0, 0}},
            {"arm.l", {8, 0, 16}},
            {"elbow.l", {-14, 0, 0}},
            {"arm.r", {0, 0, -8}},
            {"elbow.r", {}}};
}

static Motion jump(const Manner &m) {
    const double k = m.slowness;
    Motion j = {.name = "jump", .frames = even(17 * k)};
    j.at(8 * k, {{"@hips", {0, -.7 * m.sink, -.03}},
                 {"hips", {14, 0, 0}},
                 {"torso", {14, 0, 0}},
                 {"@foot.l", {}},
                 {"@foot.r", {}},
                 {"foot.l", {}},
                 {"foot.r", {}},
                 {"arm.l", {26, 0, 6}},
                 {"elbow.l", {-10, 0, 0}},
                 {"arm.r", {12, 0, -4}},
                 {"elbow.r", {}}});
    j.at(12 * k, {{"@hips", {0, .05, .02}},
                  {"hips", {}},
                  {"torso", {-4, 0, 0}},
                  {"@foot.l", {}},
                  {"@foot.r", {}},
                  {"foot.l", {m.toes, 0, 0}},
                  {"foot.r", {m.toes, 0, 0}},
                  {"arm.l", {-30, 0, 8}}});
    j.at(14 * k, {{"@foot.l", {0, .02, 0}}, {"@foot.r", {0, .03, 0}}}); // They go up before they swing.
    return j.at(17 * k, airborne(m)).mark(WZF_THRUST, 11 * k, 17 * k);
}

static Motion flight(const Manner &m) {
    Motion f = {.name = "flight", .frames = even(40 * m.slowness), .cycle = true};
    const Pose other =
        airborne(m) + Pose{{"@hips", {0, .012, 0}},       {"hips", {2, 1, 0}},         {"torso", {-2, 0, 0}},
                           {"=@foot.l", {0, -.02, -.02}}, {"=@foot.r", {0, .02, .02}}, {"arm.l", {4, 0, 4}}};
    f.at(0, airborne(m)).at(f.frames / 2, other);
    return f.mark(WZF_THRUST, 0, f.frames).late(4, {"arm.l"});
}

static Motion land(const Manner &m) {
    const double k = m.slowness;
    Motion l = {.name = "land", .frames = even(30 * k)};
    l.at(0, airborne(m));
    l.hit(2, {{"@foot.l", {}}, {"foot.l", {}}, {"@foot.r", {}}, {"foot.r", {}}});
    l.at(7 * k, {{"@hips", {0, -m.sink, -.02}},
                 {"hips", {12, 0, 0}},
                 {"torso", {10, 0, 0}},
                 {"arm.l", {-4, 0, 22}},
                 {"arm.r", {-4, 0, -14}},
                 {"elbow.l", {-24, 0, 0}}});
    l.at(11 * k, {{"torso", {20, 0, 0}}, {"arm.l", {-16, 0, 6}}, {"arm.r", {-8, 0, 0}}});
    l.at(22 * k, {{"@hips", {0, .004, 0}}, {"hips", {-1, 0, 0}}, {"torso", {-3, 0, 0}}});
    l.mark(WZF_LAND, 2, 5).mark(WZF_FREE, 14 * k, 30 * k);
    return l.stand(30 * k);
}

// ---- at rest for a while ----

// A motion that leads from one pose to another.
static Motion from(const std::string &name, double frames, const Pose &a, const Pose &b) {
    Motion m = {.name = name, .frames = even(frames)};
    return m.at(0, a).at(frames, b);
}
// The same joints as they are when the machine stands.
static Pose none(const Pose &pose) {
    Pose other;
    for (const auto &[name, value] : pose)
        other[name.substr(name[0] == '=')] = {};
    return other;
}
// A loop that keeps a pose, and sways a little by `breath`.
static Motion hold(const std::string &name, const Pose &pose, const Pose &breath, double frames) {
    Motion m = {.name = name, .frames = even(frames), .cycle = true};
    return m.at(0, pose).at(frames / 2, pose + breath);
}

static Pose crouched(const Manner &m) {
    return {
        {"@hips", {0, -m.sink, -.04}}, {"hips", {12, 0, 0}},   {"torso", {10, 0, 0}}, {"arm.l", {-20, 0, 4}},
        {"elbow.l", {-50, 0, 0}},      {"arm.r", {-10, 0, 0}}, {"elbow.r", {}}};
}
static Pose guarding(const Manner &m) {
    return {{"@hips", {0, -.4 * m.sink, -.02}},
            {"hips", {4, -14, 0}},
            {"torso", {8, -16, 0}},
            {"=arm.l", {-62, -30 * m.across, 0}},
            {"=elbow.l", {-98, 0, 0}},
            {"arm.r", {18, 0, -6}},
            {"elbow.r", {-24, 0, 0}}};
}
// In close combat the right hand comes up too. It holds a saber slanting across the body.
static Pose guarding_with_blade(const Manner &m) {
    Pose pose = guarding(m);
    pose.erase("arm.r"), pose.erase("elbow.r");
    return pose + (m.wrist
                       ? Pose{{"=arm.r", {-84, 8, -14}}, {"=elbow.r", {-56, 0, 0}}, {"=hand.r", {22, 58, 0}}}
                       : Pose{{"=arm.r", {-50, 0, -6}}, {"=elbow.r", {-80, 0, 0}}});
}

static std::vector<Motion> guard(const std::string &name, const Manner &m, const Pose &pose) {
    const double k = m.slowness;
    return {
        from("raise the " + name, 4, none(pose), pose),
        hold(name, pose, {{"@hips", {0, -.008, 0}}, {"torso", {1, 0, 0}}}, 40 * k).mark(WZF_GUARD, 0, 40 * k),
        from("lower the " + name, 12 * k, pose, none(pose))};
}

// ---- shots and throws ----

static Pose aiming(const Manner &m) {
    const double side = m.square || m.two_guns ? 0 : 1;
    const Pose body = {{"@hips", {0, -.03, 0}},     {"hips", {2, 10 * side, 0}},
                       {"torso", {2, 4 * side, 0}}, {"=arm.r", {-62, -14 * side, 0}},
                       {"=elbow.r", {-32, 0, 0}},   {"=hand.r", {}},
                       {"claw.r", {0, -30, 0}},     {"barrels", {0, 90, 0}}};
    return body + (m.two_guns
                       ? Pose{{"=arm.l", {-62, 0, 0}}, {"=elbow.l", {-32, 0, 0}}, {"claw.l", {0, -30, 0}}}
                       : Pose{{"arm.l", {10, 0, 10}}, {"elbow.l", {-26, 0, 0}}});
}

static Motion fire(const Manner &m) {
    Motion f = {.name = "fire", .frames = even(12 * m.slowness), .cycle = true};
    Pose kick = {{"@hips", {0, -.01, -.012}},
                 {"torso", {-5, m.two_guns ? 0. : -7., 0}},
                 {"=arm.r", {16, 0, 0}},
                 {"=elbow.r", {-22, 0, 0}}};
    if (m.two_guns)
        kick = kick + Pose{{"=arm.l", {16, 0, 0}}, {"=elbow.l", {-22, 0, 0}}};
    f.at(0, aiming(m)).at(2, aiming(m) + kick);
    return f.at(f.frames * .7, aiming(m)).mark(WZF_SHOT, 1, 2);
}

// Over the left shoulder: the swing, the arm held out, and the way back.
static std::vector<Motion> throwing(const Manner &m) {
    const Pose back = {{"torso", {-6, 16, 0}}, {"=arm.l", {-112, 22, 10}}, {"=elbow.l", {-50, 0, 0}}};
    const Pose out = {{"torso", {8, -22, 0}}, {"=arm.l", {-92, 22, 0}}, {"=elbow.l", {-8, 0, 0}}};
    std::vector<Motion> all = {
        from("throw", kThrowFrame, none(out), out).at(4, back).mark(WZF_SHOT, kThrowFrame - 1, kThrowFrame),
        hold("thrown", out, {{"torso", {2, 0, 0}}}, 8),
        from("take the arm back", 12 * m.slowness, out, none(out))};
    if (m.throws_right)
        for (Motion &motion : all)
            motion = motion.mirrored(motion.name);
    return all;
}

// ---- hit ----

// After a hit it stands again, and its upper body and arms come last.
static Motion recovered(Motion &hit, const Manner &m) {
    const double k = m.slowness;
    hit.stand(24 * k).mark(WZF_FREE, 14 * k, 24 * k);
    return hit.late(1, {"torso"}).late(2, {"arm.l", "arm.r", "elbow.l"});
}

static Motion hit_front(const Manner &m) {
    const double k = m.slowness;
    Motion h = {.name = "hit in front", .frames = even(24 * k)};
    h.at(3, {{"@hips", {0, -.04, -.08}},
             {"hips", {-8, 0, 0}},
             {"torso", {-20, 6, 0}},
             {"foot.l", {-8, 0, 0}},
             {"foot.r", {-8, 0, 0}},
             {"arm.l", {-30, 0, 14}},
             {"arm.r", {-14, 0, -8}},
             {"elbow.l", {-20, 0, 0}}});
    h.at(9 * k, {{"@hips", {0, -.10, -.05}},
                 {"hips", {4, 0, 0}},
                 {"torso", {10, 0, 0}},
                 {"foot.l", {}},
                 {"foot.r", {}},
                 {"arm.l", {12, 0, 4}},
                 {"arm.r", {8, 0, 0}}});
    return recovered(h, m);
}

static Motion hit_back(const Manner &m) {
    const double k = m.slowness;
    Motion h = {.name = "hit in the back", .frames = even(24 * k)};
    h.at(3, {{"@hips", {0, -.03, .10}},
             {"hips", {10, 0, 0}},
             {"torso", {18, -6, 0}},
             {"foot.l", {12, 0, 0}},
             {"foot.r", {12, 0, 0}},
             {"arm.l", {30, 0, 18}},
             {"arm.r", {16, 0, -8}},
             {"elbow.l", {-20, 0, 0}}});
    h.at(10 * k, {{"@hips", {0, -.10, .02}},
                  {"hips", {-2, 0, 0}},
                  {"torso", {-8, 0, 0}},
                  {"foot.l", {}},
                  {"foot.r", {}},
                  {"arm.l", {-14, 0, 4}},
                  {"arm.r", {-8, 0, 0}}});
    return recovered(h, m);
}

// A hit on the left pushes it to the right.
static Motion hit_left(const Manner &m) {
    const double k = m.slowness;
    Motion h = {.name = "hit on the left", .frames = even(24 * k)};
    h.at(3, {{"@hips", {-.09, -.04, 0}},
             {"hips", {0, 0, 8}},
             {"torso", {2, -8, 16}},
             {"@foot.l", {-.01, .03, 0}},
             {"foot.l", {6, 0, 0}},
             {"arm.l", {-8, 0, 26}},
             {"arm.r", {0, 0, -14}},
             {"elbow.l", {-20, 0, 0}}});
    h.hit(8 * k, {{"@foot.l", {}}, {"foot.l", {}}});
    h.at(11 * k, {{"@hips", {.02, -.10, 0}},
                  {"hips", {4, 0, -3}},
                  {"torso", {8, 0, -8}},
                  {"arm.l", {4, 0, -4}},
                  {"arm.r", {0, 0, -2}}});
    return recovered(h, m);
}

// ---- down ----

static const Pose kLying = {
    {"@hips", {0, -1, -.45}},    {"hips", {-86, 0, 0}},    {"torso", {}},
    {"=@foot.l", {.12, 0, .42}}, {"foot.l", {-50, 14, 0}}, {"=@foot.r", {-.08, 0, .36}},
    {"foot.r", {-44, -16, 0}},   {"=arm.l", {24, 0, 52}},  {"=elbow.l", {-6, 0, 0}},
    {"=arm.r", {26, 0, -46}},    {"=elbow.r", {-4, 0, 0}}};

static Motion fall(const Manner &m) {
    const double k = m.slowness;
    Motion f = {.name = "fall", .frames = even(44 * k), .lies = true, .aims = false, .limp = true};
    f.at(4, {{"@hips", {0, -.06, -.10}},
             {"hips", {-14, 0, 0}},
             {"torso", {-22, 0, 0}},
             {"foot.l", {-12, 0, 0}},
             {"foot.r", {-10, 0, 0}},
             {"@foot.l", {}},
             {"@foot.r", {}}});
    f.at(12 * k, {{"@hips", {0, -.8 * m.sink, -.34}}, {"hips", {-46, 0, 0}}});
    f.hit(17 * k, {{"@hips", {0, -1, -.42}},
                   {"hips", {-70, 0, 0}},
                   {"=@foot.l", {.08, .16 * m.tuck, .50}},
                   {"=@foot.r", {-.06, .10 * m.tuck, .44}},
                   {"foot.l", {-40, 10, 0}},
                   {"foot.r", {-36, -10, 0}},
                   {"=arm.l", {-70, 0, 40}},
                   {"=arm.r", {-50, 0, -30}},
                   {"=elbow.l", {-30, 0, 0}},
                   {"=elbow.r", {-40, 0, 0}}});
    f.at(23 * k, {{"hips", {-88, 0, 0}}, {"torso", {6, 0, 0}}});
    f.hit(27 * k, {{"=@foot.l", {.12, 0, .42}}, {"=@foot.r", {-.08, 0, .36}}});
    f.at(30 * k, {{"hips", {-83, 0, 0}}});
    return f.at(36 * k, kLying).mark(WZF_DOWN, 5, f.frames);
}

// The thrusters push it up, and it draws its feet in under it.
static Motion rise(const Manner &m) {
    const double k = m.slowness;
    Motion r = {.name = "rise", .frames = even(64 * k), .lies = true, .aims = false, .limp = true};
    r.at(0, kLying);
    r.at(14 * k, {{"hips", {-60, 0, 0}},
                  {"torso", {20, 0, 0}},
                  {"@hips", {0, -1.6 * m.sink, -.42}},
                  {"=@foot.l", {.06, 0, .26}},
                  {"=@foot.r", {-.06, 0, .20}},
                  {"foot.l", {-10, 8, 0}},
                  {"foot.r", {-8, -8, 0}},
                  {"=arm.l", {34, 0, 26}},
                  {"=arm.r", {30, 0, -26}},
                  {"=elbow.l", {-14, 0, 0}},
                  {"=elbow.r", {-30, 0, 0}}});
    r.at(22 * k, {{"@foot.l", {0, m.lift * .5, .1}}, {"@foot.r", {0, m.lift * .5, .1}}});
    r.at(30 * k, {{"hips", {-4, 0, 0}},
                  {"torso", {20, 0, 0}},
                  {"@hips", {0, -.7 * m.sink, -.12}},
                  {"@foot.l", {}},
                  {"@foot.r", {}},
                  {"foot.l", {}},
                  {"foot.r", {}},
                  {"arm.l", {-20, 0, 8}},
                  {"arm.r", {-10, 0, -6}},
                  {"elbow.l", {-30, 0, 0}},
                  {"elbow.r", {}}});
    r.at(40 * k, {{"hips", {7, 0, 0}}, {"torso", {16, 0, 0}}, {"@hips", {0, -.9 * m.sink, -.03}}});
    r.mark(WZF_DOWN, 0, 40 * k).mark(WZF_THRUST, 16 * k, 34 * k).mark(WZF_FREE, 54 * k, r.frames);
    return r.stand(r.frames).late(2 * k, {"torso"});
}

// How a machine without legs lies: on its hull, with its body slumped.
static const Pose kSitting = {{"@hips", {0, -1, 0}}, {"torso", {30, 0, 12}}};

// It rocks back first.
static Motion drop(const Manner &m) {
    const double k = m.slowness;
    Motion d = {.name = "fall", .frames = even(44 * k), .lies = true, .aims = false};
    d.at(4, {{"hips", {-14, 0, 0}}, {"torso", {-22, 0, 0}}});
    d.at(15 * k, {{"@hips", {0, -.3, -.1}}, {"hips", {-70, 0, 0}}, {"torso", {-6, 0, 0}}});
    d.hit(27 * k, {{"@hips", {0, -1, 0}}, {"hips", {}}});
    return d.at(36 * k, kSitting).mark(WZF_DOWN, 5, d.frames);
}

static Motion lift(const Manner &m) {
    const double k = m.slowness;
    Motion l = {.name = "rise", .frames = even(64 * k), .lies = true, .aims = false};
    l.at(0, kSitting).at(16 * k, kSitting);
    l.at(40 * k, {{"@hips", {0, .1, 0}}, {"torso", {8, 0, 0}}});
    l.mark(WZF_DOWN, 0, 40 * k).mark(WZF_THRUST, 16 * k, 34 * k).mark(WZF_FREE, 54 * k, l.frames);
    return l.stand(l.frames);
}

// How the end of a machine with legs begins.
static Motion reel(const Manner &m) {
    const double k = m.slowness;
    Motion d = {.name = "die", .frames = even(76 * k), .lies = true, .aims = false, .limp = true};
    d.at(4, {{"@hips", {.02, -.05, -.05}},
             {"hips", {-6, 8, 0}},
             {"torso", {-16, 14, 6}},
             {"arm.l", {-24, 0, 20}},
             {"arm.r", {-10, 0, -14}}});
    d.at(12 * k, {{"@hips", {-.02, -.08, 0}},
                  {"hips", {4, -6, 4}},
                  {"torso", {6, -14, -8}},
                  {"arm.l", {10, 0, 6}},
                  {"arm.r", {6, 0, -4}}});
    d.at(22 * k, {{"@hips", {.01, -.05, .02}},
                  {"hips", {2, 0, 0}},
                  {"torso", {-10, 0, 4}},
                  {"foot.l", {}},
                  {"foot.r", {}}});
    return d.mark(WZF_DOWN, 30 * k, d.frames);
}

static const Pose kKneesGiveWay = {{"@hips", {0, -.12, .26}},
                                   {"@foot.l", {}},
                                   {"foot.l", {30, 0, 0}},
                                   {"@foot.r", {}},
                                   {"foot.r", {28, 0, 0}}};
static Pose on_knees(const Manner &m) {
    const Vec slide = {0, 0, m.knees > 0 ? -.4 : 0};
    return {{"@hips", {0, -m.kneel, .38}},
            {"@foot.l", slide},
            {"foot.l", {76, -6, 0}},
            {"@foot.r", slide},
            {"foot.r", {70, 8, 0}}};
}
static const Pose kHanging = {{"hips", {8, 0, 4}},      {"torso", {36, 0, 8}},    {"=arm.l", {-46, 0, 4}},
                              {"=arm.r", {-46, 0, -4}}, {"=elbow.l", {-4, 0, 0}}, {"=elbow.r", {-10, 0, 0}}};

// Its knees give way, and it stays there.
static Motion kneel(const Manner &m) {
    const double k = m.slowness;
    Motion d = reel(m);
    d.at(30 * k, kKneesGiveWay);
    d.hit(38 * k, on_knees(m) + Pose{{"hips", {4, 0, 0}},
                                     {"arm.l", {-20, 0, 16}},
                                     {"arm.r", {-20, 0, -10}},
                                     {"torso", {4, 0, 2}}});
    d.at(50 * k, kHanging);
    d.at(58 * k, {{"torso", {30, 0, 7}}, {"=arm.l", {-34, 0, 4}}, {"=arm.r", {-36, 0, -4}}});
    d.at(68 * k, kHanging);
    return d.late(2, {"arm.l", "arm.r"});
}

// Its legs are too stout to kneel on. It tips over its toes with its arms ahead, and bounces.
static Motion topple(const Manner &m) {
    const double k = m.slowness;
    const auto tipped = [&](double part, double drop) {
        const double by = m.prone * part, arm = -66 - 1.1 * by;
        const Vec slide = {0, 0, -.9 * part * part};
        return Pose{{"hips", {by, 0, 0}},
                    {"@hips", {0, -drop, .62 * std::sin(by * kDegree) + slide.z / 3}},
                    {"foot.l", {.8 * by, 0, 0}},
                    {"foot.r", {.75 * by, 0, 0}},
                    {"@foot.l", slide},
                    {"@foot.r", slide},
                    {"=arm.l", {arm, 14, -12 * part}},
                    {"=arm.r", {arm, -14, 12 * part}},
                    {"=elbow.l", {-14, 0, 0}},
                    {"=elbow.r", {-18, 0, 0}}};
    };
    Motion d = reel(m);
    d.at(30 * k, {{"@foot.l", {}}, {"@foot.r", {}}});
    d.at(32 * k, tipped(.3, .03)).at(38 * k, tipped(.68, .15)).hit(42 * k, tipped(1, 1));
    return d.at(47 * k, tipped(.92, 1) + Pose{{"torso", {}}}).at(54 * k, tipped(1, 1));
}

// Without legs to kneel on, it lurches, drops onto its hull, and slumps.
static Motion crash(const Manner &m) {
    const double k = m.slowness, tilt = m.gait == WZG_HOVER ? 1 : .3;
    Motion c = {.name = "die", .frames = even(64 * k), .lies = true, .aims = false, .limp = true};
    c.at(5, {{"@hips", {0, .1, 0}},
             {"hips", Vec{-9, 8, 5} * tilt},
             {"torso", {-20, 16, 6}},
             {"arm.l", {-24, 0, 20}},
             {"arm.r", {-10, 0, -14}}});
    c.at(16 * k, {{"@hips", {0, .14, 0}}, {"hips", Vec{4, -14, -11} * tilt}, {"torso", {8, -24, -10}}});
    c.at(25 * k, {{"@hips", {0, .06, 0}}, {"hips", Vec{-4, -24, 7} * tilt}, {"torso", {-10, 10, 6}}});
    c.hit(34 * k, {{"@hips", {0, -1, 0}}, {"hips", {0, -30, 0}}});
    c.at(48 * k, {{"torso", {42, 34, 10}}, {"arm.l", {-10, 0, 10}}, {"arm.r", {-10, 0, -10}}});
    return c.mark(WZF_DOWN, 32 * k, c.frames);
}

// Beaten, but not destroyed. It sinks down and stays there, until a scene lets it get up again.
static std::vector<Motion> yield(const Manner &m) {
    const double k = m.slowness;
    // Legs too stout to kneel on lie ahead of it.
    const Pose sits = {
        {"@hips", {0, -1, -.45}},      {"hips", {-36, 0, 5}},    {"torso", {20, 0, 6}},
        {"=@foot.l", {.1, 0, m.sits}}, {"foot.l", {-50, 12, 0}}, {"=@foot.r", {-.08, 0, m.sits}},
        {"foot.r", {-50, -12, 0}},     {"=arm.l", {-38, 0, 14}}, {"=elbow.l", {-10, 0, 0}},
        {"=arm.r", {-38, 0, -14}},     {"=elbow.r", {-10, 0, 0}}};
    const Pose slumps = kSitting + Pose{{"arm.l", {-10, 0, 10}}, {"arm.r", {-10, 0, -10}}};
    const Pose leans_back = {{"@hips", {0, -.8 * m.sink, -.34}}, {"hips", {-36, 0, 0}}, {"torso", {}}};
    const bool legs = m.gait == WZG_LEGS;
    const Pose down = !legs ? slumps : m.prone ? sits : on_knees(m) + kHanging;
    const Pose halfway = !legs ? Pose{} : m.prone ? leans_back : kKneesGiveWay;
    std::vector<Motion> all = {from("sink down", 24 * k, none(down), down).at(12 * k, halfway),
                               hold("beaten", down, {{"torso", {3, 0, 0}}}, 60 * k),
                               from("pull itself up", 28 * k, down, none(down)).at(14 * k, halfway)};
    for (Motion &motion : all) {
        motion.lies = motion.limp = true, motion.aims = false;
        motion.mark(WZF_DOWN, 0, motion.frames);
    }
    return all;
}

std::vector<Motion> motions(const Manner &m, Size size) {
    const Pose low = crouched(m), aim = aiming(m);
    const double k = m.slowness, T = even(2 * m.run * size.leg / m.speed), s = m.speed * T / 2 / size.leg;
    const Motion left = step("step left", m, size, {1, 0, 0}), side = hit_left(m);
    const bool legs = m.gait == WZG_LEGS;
    std::vector<Motion> all = {
        stand(m),
        show(m),
        legs ? walk(m, T, s * kWzWalkPart) : glide("walk", m, size, kWzWalkPart),
        legs ? run("run", m, T, s, .25) : glide("run", m, size, 1),
        legs ? run("back", m, T, -s * kWzBackPart, .36) : glide("back", m, size, -kWzBackPart),
        turn(m),
        left,
        left.mirrored("step right"),
        step("step back", m, size, {0, 0, -1}),
        jump(m),
        flight(m),
        land(m),
        from("crouch", 14 * k, none(low), low),
        hold("crouched", low, {{"@hips", {0, -.008, 0}}, {"torso", {1, 0, 0}}}, 50 * k),
        from("up again", 16 * k, low, none(low)),
        from("aim", kAimFrames, none(aim), aim),
        fire(m),
        from("lower the weapon", 14 * k, aim, none(aim)),
        hit_front(m),
        hit_back(m),
        side,
        side.mirrored("hit on the right"),
        legs ? fall(m) : drop(m),
        legs ? rise(m) : lift(m),
        !legs     ? crash(m)
        : m.prone ? topple(m)
                  : kneel(m)};
    for (const std::vector<Motion> &more :
         {guard("guard", m, guarding(m)), guard("blade", m, guarding_with_blade(m)), throwing(m), yield(m),
          blows(m, size)})
        all.insert(all.end(), more.begin(), more.end());
    return all;
}

std::vector<Pattern> patterns(const Manner &m) {
    std::vector<Pattern> all = {
        {WZ_STAND, {{"stand", Step::kForever}}},
        {WZ_WALK, {{"walk", Step::kForever}}},
        {WZ_RUN, {{"run", Step::kForever}}},
        {WZ_STEP_L, {{"step left"}}},
        {WZ_STEP_R, {{"step right"}}},
        {WZ_JUMP, {{"jump"}}},
        {WZ_FLIGHT, {{"flight", Step::kForever}}},
        {WZ_LAND, {{"land"}}},
        {WZ_CROUCH, {{"crouch"}, {"crouched", Step::kUntilExit}, {"up again"}}},
        {WZ_GUARD, {{"raise the guard"}, {"guard", Step::kUntilExit}, {"lower the guard"}}, 1, true},
        {WZ_GUARD, {{"raise the blade"}, {"blade", Step::kUntilExit}, {"lower the blade"}}, 2, true},
        {WZ_FIRE, {{"aim"}, {"fire", Step::kUntilExit}, {"lower the weapon"}}, 1, true},
        {WZ_FALL, {{"fall"}}},
        {WZ_RISE, {{"rise"}}},
        {WZ_DIE, {{"die"}}},
        {WZ_SHOW, {{"show", Step::kForever}}},
        {WZ_HIT_FRONT, {{"hit in front"}}},
        {WZ_HIT_BACK, {{"hit in the back"}}},
        {WZ_HIT_LEFT, {{"hit on the left"}}},
        {WZ_HIT_RIGHT, {{"hit on the right"}}},
        {WZ_BACK, {{"back", Step::kForever}}},
        {WZ_TURN, {{"turn", Step::kForever}}},
        {WZ_STEP_B, {{"step back"}}},
        {WZ_THROW, {{"throw"}, {"thrown", Step::kUntilExit}, {"take the arm back"}}, 3, true},
        {WZ_YIELD, {{"sink down"}, {"beaten", Step::kUntilExit}, {"pull itself up"}}},
    };
    const std::vector<Pattern> more = blow_patterns(m);
    all.insert(all.end(), more.begin(), more.end());
    return all;
}
