// What machines on two legs can do.
#include "disc/motion/walker.h"
#include "prg/ima/wzptn.h"
#include <cmath>

static double even(double frames) { // halves of a motion are whole frames
    return 2 * std::round(frames / 2);
}

// ---- standing ----

static Motion stand(const Manner &m) {
    Motion s = {.name = "stand", .frames = even(72 * m.slowness), .cycle = true};
    s.at(0, {{"@hips", {0, -.010, 0}}, {"torso", {}}, {"arm.l", {}}, {"arm.r", {}}});
    s.at(s.frames / 2,
         {{"@hips", {0, -.018, 0}}, {"torso", {1.5, 0, 0}}, {"arm.l", {1.5, 0, 1}}, {"arm.r", {1, 0, -1}}});
    return s;
}

// Shifts its weight from one leg to the other, and looks about.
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
    return s.late(4, {"torso"}).late(8, {"arm.l", "arm.r", "elbow.l", "elbow.r"});
}

// ---- walking ----

static Motion walk(const Manner &m) {
    const double T = m.cycle, s = m.step, reach = .56 * s;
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
         {{"=@foot.l", {m.spread, m.lift * .6, reach - .85 * s}}}); // it goes up before it goes ahead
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

static Motion run(const Manner &m) {
    const double T = m.cycle, s = m.run, down = .36,
                 reach = down * s; // a foot is down for that part of a turn
    Motion r = {.name = "run", .frames = T, .cycle = true};
    r.at(0, {{"@base", {}},
             {"=@foot.r", {-m.spread / 2, 0, reach}},
             {"foot.r", {-m.toes / 4, 0, 0}},
             {"=@foot.l", {m.spread, m.lift * 1.3, .35 * s - s}},
             {"foot.l", {m.toes * 1.6, 0, 0}},
             {"@hips", {0, -.03, 0}},
             {"hips", {8, m.twist * 1.2, 0}},
             {"torso", {6, -2.2 * m.twist, 0}}});
    r.at(T * .05, {{"foot.r", {}}});
    r.at(T * .14, {{"@hips", {-m.sway * .7, -.12, 0}}, {"hips", {12, 0, m.roll}}});
    r.at(T * .18,
         {{"=@foot.l", {m.spread, m.lift * 1.6, .36 * s}}, {"foot.l", {m.toes, 0, 0}}, {"foot.r", {}}});
    r.at(T * .36, {{"=@foot.r", {-m.spread / 2, 0, reach}},
                   {"foot.r", {m.toes * 1.3, 0, 0}},
                   {"=@foot.l", {m.spread, m.lift * .9, .72 * s + .42 * s}},
                   {"foot.l", {-m.toes * .3, 0, 0}},
                   {"@hips", {-m.sway * .3, -.02, 0}}});
    r.at(T * .43, {{"@hips", {0, .01, 0}}});
    r.at(T * .5, {{"@base", {0, 0, s}}});
    r.hit(0, {{"=@foot.r", {-m.spread / 2, 0, reach}}});
    r.mirror();
    r.at(
        0,
        {{"arm.l", {-34, 0, 4}}, {"elbow.l", {-50, 0, 0}}, {"arm.r", {10, 0, -4}}, {"elbow.r", {-10, 0, 0}}});
    r.at(T / 2,
         {{"arm.l", {26, 0, 8}}, {"elbow.l", {-34, 0, 0}}, {"arm.r", {-10, 0, 0}}, {"elbow.r", {-14, 0, 0}}});
    return r.late(T * .04, {"torso", "arm.l", "arm.r"}).late(T * .09, {"elbow.l", "elbow.r"});
}

// A leap to the left, low over the ground.
static Motion step(const Manner &m) {
    const double k = m.slowness, far = 1.5;
    Motion s = {.name = "step left", .frames = even(26 * k)};
    s.at(4 * k, {{"@hips", {-.02, -.16, 0}},
                 {"hips", {4, 0, 6}},
                 {"torso", {8, 0, 6}},
                 {"@base", {}},
                 {"@foot.l", {}},
                 {"@foot.r", {}},
                 {"foot.l", {}},
                 {"foot.r", {}}});
    s.at(8 * k, {{"@hips", {.10, -.02, 0}},
                 {"hips", {4, 0, -10}},
                 {"@foot.l", {.25, .10, 0}},
                 {"foot.l", {16, 0, 0}},
                 {"@foot.r", {}},
                 {"foot.r", {14, 0, 0}}});
    s.at(11 * k, {{"@foot.r", {far * .45, .12, -.05}},
                  {"foot.r", {24, 0, 0}},
                  {"torso", {4, 0, -12}},
                  {"arm.l", {0, 0, 22}},
                  {"arm.r", {0, 0, -8}}});
    s.hit(15 * k, {{"@base", {far, 0, 0}}, {"@foot.l", {far, 0, 0}}, {"foot.l", {}}});
    s.hit(17 * k, {{"@foot.r", {far, 0, 0}},
                   {"foot.r", {}},
                   {"hips", {6, 0, 6}},
                   {"@hips", {.04, -.17, 0}},
                   {"torso", {12, 0, 8}},
                   {"arm.l", {0, 0, 4}}});
    s.mark(WZF_THRUST, 6 * k, 14 * k).mark(WZF_FREE, 20 * k, 26 * k);
    return s.stand(26 * k).late(1 * k, {"torso"}).late(2 * k, {"arm.l", "arm.r"});
}

// ---- in the air ----

static const Pose kAir = {{"@hips", {}},
                          {"hips", {6, 0, 0}},
                          {"torso", {4, 0, 0}},
                          {"=@foot.l", {.02, .10, .04}},
                          {"foot.l", {26, 0, 0}},
                          {"=@foot.r", {-.02, .17, -.14}},
                          {"foot.r", {38, 0, 0}},
                          {"arm.l", {8, 0, 16}},
                          {"elbow.l", {-14, 0, 0}},
                          {"arm.r", {0, 0, -8}},
                          {"elbow.r", {}}};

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
    return j.at(17 * k, kAir).mark(WZF_THRUST, 11 * k, 17 * k);
}

static Motion flight(const Manner &m) {
    Motion f = {.name = "flight", .frames = even(40 * m.slowness), .cycle = true};
    const Pose other =
        kAir + Pose{{"@hips", {0, .012, 0}},       {"hips", {2, 1, 0}},         {"torso", {-2, 0, 0}},
                    {"=@foot.l", {0, -.02, -.02}}, {"=@foot.r", {0, .02, .02}}, {"arm.l", {4, 0, 4}}};
    f.at(0, kAir).at(f.frames / 2, other);
    return f.mark(WZF_THRUST, 0, f.frames).late(4, {"arm.l"});
}

static Motion land(const Manner &m) {
    const double k = m.slowness;
    Motion l = {.name = "land", .frames = even(30 * k)};
    l.at(0, kAir);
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

static Motion from(const char *name, double frames, const Pose &a, const Pose &b) {
    Motion m = {.name = name, .frames = even(frames)};
    return m.at(0, a).at(frames, b);
}
static Pose none(const Pose &pose) { // the same joints, as it stands
    Pose other;
    for (const auto &[name, value] : pose)
        other[name.substr(name[0] == '=')] = {};
    return other;
}
static Motion hold(const char *name, const Pose &pose, const Pose &breath, double frames) {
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
static const Pose kAim = {{"@hips", {0, -.03, 0}},   {"hips", {2, 10, 0}},      {"torso", {2, 14, 0}},
                          {"=arm.r", {-62, -24, 0}}, {"=elbow.r", {-32, 0, 0}}, {"=hand.r", {}},
                          {"arm.l", {10, 0, 10}},    {"elbow.l", {-26, 0, 0}}};

static Motion fire(const Manner &m) {
    Motion f = {.name = "fire", .frames = even(12 * m.slowness), .cycle = true};
    f.at(0, kAim);
    f.at(2, kAim + Pose{{"@hips", {0, -.01, -.012}},
                        {"torso", {-5, -7, 0}},
                        {"=arm.r", {16, 0, 0}},
                        {"=elbow.r", {-22, 0, 0}}});
    return f.at(f.frames * .7, kAim).mark(WZF_SHOT, 1, 2);
}

// ---- blows ----

// The blade stands off the forearm at a right angle, as a hatchet does. Each blow is a step ahead, and ends
// as the next one begins.
static Pose after_first(const Manner &m) { // low on the left, right foot ahead
    return {{"@foot.r", {0, 0, .18}},
            {"@foot.l", {0, 0, -.16}},
            {"foot.l", {m.toes * .7, 0, 0}},
            {"@hips", {.02, -.12, .06}},
            {"hips", {12, 20, 0}},
            {"torso", {20, 26, 0}},
            {"=arm.r", {-34, 34 * m.across, 0}},
            {"=elbow.r", {-14, 0, 0}},
            {"=hand.r", {56 * m.wrist, 0, 0}},
            {"arm.l", {24, 0, 24}},
            {"elbow.l", {-24, 0, 0}}};
}
static Pose after_second(const Manner &m) { // low on the right, left foot ahead
    return {{"@foot.l", {0, 0, .18}},     {"@foot.r", {0, 0, -.16}}, {"foot.r", {m.toes * .7, 0, 0}},
            {"@hips", {-.02, -.12, .06}}, {"hips", {10, -22, 0}},    {"torso", {14, -34, 0}},
            {"=arm.r", {-30, -44, 0}},    {"=elbow.r", {-10, 0, 0}}, {"=hand.r", {42 * m.wrist, 0, 0}},
            {"arm.l", {-26, 0, 12}},      {"elbow.l", {-50, 0, 0}}};
}
static Pose ahead(Pose pose, double way) { // the same, after the machine has come so far
    for (const char *name : {"@foot.l", "@foot.r", "@base"})
        pose[name].z += way;
    return pose;
}

// From above the right shoulder, down to the left.
static Motion strike1(const Manner &m) {
    Motion s = {.name = "strike 1", .frames = 40, .aims = false};
    const double way = .16;
    s.at(8, {{"@hips", {-.03, -.03, -.05}},
             {"hips", {-6, -20, 0}},
             {"torso", {-10, -30, 0}},
             {"=arm.r", {-150, -16, -20}},
             {"=elbow.r", {-60, 0, 0}},
             {"=hand.r", {}},
             {"arm.l", {-46, 0, 10}},
             {"elbow.l", {-40, 0, 0}},
             {"@base", {}},
             {"@foot.r", {}},
             {"@foot.l", {}},
             {"foot.l", {}}});
    s.at(11, {{"@foot.r", {0, m.lift * .7, .20}}});
    s.hit(14, {{"@foot.r", ahead(after_first(m), way)["@foot.r"]}});
    s.at(16, ahead(after_first(m), way));
    s.at(22, ahead(after_first(m), way) + Pose{{"torso", {2, 2, 0}}, {"@hips", {0, -.01, 0}}});
    s.at(29, {{"@foot.l", {0, m.lift * .7, .20}}});
    s.hit(35, {{"@foot.l", {0, 0, .34}}, {"foot.l", {}}, {"@base", {0, 0, .34}}});
    return s.stand(40).mark(WZF_FREE, 20, 40);
}

// Back, level.
static Motion strike2(const Manner &m) {
    Motion s = {.name = "strike 2", .frames = 48, .aims = false};
    const double way = .34;
    s.at(0, after_first(m));
    s.at(16, {{"hips", {10, 30, 0}},
              {"torso", {10, 42, 0}},
              {"=arm.r", {-40, 50 * m.across, 0}},
              {"=elbow.r", {-30, 0, 0}},
              {"@hips", {.03, -.08, .02}}});
    s.at(17, {{"@foot.l", {0, m.lift * .7, .16}}, {"@foot.r", {0, 0, .18}}});
    s.hit(21, {{"@foot.l", ahead(after_second(m), way)["@foot.l"]}});
    s.at(25, ahead(after_second(m), way));
    s.at(31, ahead(after_second(m), way) + Pose{{"torso", {0, -4, 0}}, {"=arm.r", {0, -4, 0}}});
    s.at(38, {{"@foot.r", {0, m.lift * .7, .40}}});
    s.hit(43, {{"@foot.r", {0, 0, .52}}, {"foot.r", {}}, {"@base", {0, 0, .52}}});
    return s.stand(48).mark(WZF_FREE, 28, 48);
}

// From above, with all its weight.
static Motion strike3(const Manner &m) {
    Motion s = {.name = "strike 3", .frames = 48, .aims = false};
    const double way = .36;
    s.at(0, ahead(after_second(m), 0));
    s.at(6, {{"@hips", {0, -.02, -.02}},
             {"hips", {-10, -6, 0}},
             {"torso", {-16, -8, 0}},
             {"=arm.r", {-172, 0, -8}},
             {"=elbow.r", {-40, 0, 0}},
             {"=hand.r", {}},
             {"arm.l", {-70, 0, 10}}});
    s.at(8, {{"@foot.r", {0, m.lift, .16}}, {"@foot.l", {0, 0, .18}}, {"foot.l", {}}});
    s.hit(12, {{"@foot.r", {0, 0, .56}}, {"foot.r", {}}, {"foot.l", {m.toes, 0, 0}}});
    s.at(13, {{"@base", {0, 0, way}},
              {"@hips", {0, -.8 * m.sink, .10}},
              {"hips", {20, 6, 0}},
              {"torso", {32, 6, 0}},
              {"=arm.r", {-30, 10 * m.across, 0}},
              {"=elbow.r", {-10, 0, 0}},
              {"=hand.r", {50 * m.wrist, 0, 0}},
              {"arm.l", {34, 0, 26}}});
    s.at(22, {{"@base", {0, 0, way}},
              {"@hips", {0, -.9 * m.sink, .10}},
              {"torso", {36, 6, 0}},
              {"=arm.r", {-30, 10 * m.across, 0}},
              {"@foot.l", {0, 0, .18}},
              {"foot.l", {m.toes, 0, 0}}});
    s.at(32, {{"@foot.l", {0, m.lift * .7, .40}}});
    s.hit(41, {{"@foot.l", {0, 0, .56}}, {"foot.l", {}}, {"@base", {0, 0, .56}}});
    return s.stand(48).mark(WZF_FREE, 30, 48);
}

// ---- hit ----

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
    return h.stand(24 * k)
        .late(1, {"torso"})
        .late(2, {"arm.l", "arm.r", "elbow.l"})
        .mark(WZF_FREE, 14 * k, 24 * k);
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
    return h.stand(24 * k)
        .late(1, {"torso"})
        .late(2, {"arm.l", "arm.r", "elbow.l"})
        .mark(WZF_FREE, 14 * k, 24 * k);
}
static Motion hit_left(const Manner &m) { // and pushed to the right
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
    return h.stand(24 * k)
        .late(1, {"torso"})
        .late(2, {"arm.l", "arm.r", "elbow.l"})
        .mark(WZF_FREE, 14 * k, 24 * k);
}

// ---- down ----

static const Pose kLying = {
    {"@hips", {0, -1, -.45}},    {"hips", {-86, 0, 0}},    {"torso", {}},
    {"=@foot.l", {.12, 0, .42}}, {"foot.l", {-50, 14, 0}}, {"=@foot.r", {-.08, 0, .36}},
    {"foot.r", {-44, -16, 0}},   {"=arm.l", {24, 0, 58}},  {"=elbow.l", {-6, 0, 0}},
    {"=arm.r", {26, 0, -46}},    {"=elbow.r", {-4, 0, 0}}};

static Motion fall(const Manner &m) {
    const double k = m.slowness;
    Motion f = {.name = "fall", .frames = even(44 * k), .lies = true, .aims = false};
    f.at(4, {{"@hips", {0, -.06, -.10}},
             {"hips", {-14, 0, 0}},
             {"torso", {-22, 0, 0}},
             {"foot.l", {-12, 0, 0}},
             {"foot.r", {-10, 0, 0}},
             {"@foot.l", {}},
             {"@foot.r", {}}});
    f.hit(17 * k, {{"@hips", {0, -1, -.42}},
                   {"hips", {-52, 0, 0}},
                   {"=@foot.l", {.08, .16, .50}},
                   {"=@foot.r", {-.06, .10, .44}},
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

static Motion rise(const Manner &m) {
    const double k = m.slowness;
    Motion r = {.name = "rise", .frames = even(64 * k), .lies = true, .aims = false};
    r.at(0, kLying);
    r.at(14 * k, {{"hips", {-50, 0, 0}},
                  {"torso", {24, 0, 0}},
                  {"@hips", {0, -1, -.42}},
                  {"=@foot.l", {.06, 0, .26}},
                  {"=@foot.r", {-.06, 0, .20}},
                  {"foot.l", {-10, 8, 0}},
                  {"foot.r", {-8, -8, 0}},
                  {"=arm.l", {34, 0, 26}},
                  {"=arm.r", {30, 0, -26}},
                  {"=elbow.l", {-14, 0, 0}},
                  {"=elbow.r", {-30, 0, 0}}});
    r.at(30 * k, {{"hips", {16, 0, 0}},
                  {"torso", {34, 0, 0}},
                  {"@hips", {0, -1.5 * m.sink, -.14}},
                  {"@foot.l", {0, 0, .04}},
                  {"@foot.r", {}},
                  {"foot.l", {}},
                  {"foot.r", {}},
                  {"arm.l", {-20, 0, 8}},
                  {"arm.r", {-10, 0, -6}},
                  {"elbow.l", {-30, 0, 0}},
                  {"elbow.r", {}}});
    r.at(40 * k, {{"hips", {14, 0, 0}},
                  {"torso", {24, 0, 0}},
                  {"@hips", {0, -1.1 * m.sink, -.04}},
                  {"@foot.l", {0, 0, .02}}});
    r.mark(WZF_DOWN, 0, 40 * k).mark(WZF_THRUST, 16 * k, 34 * k).mark(WZF_FREE, 54 * k, r.frames);
    return r.stand(r.frames).late(2 * k, {"torso"});
}

// Its knees give way, and it stays there.
static Motion die(const Manner &m) {
    const double k = m.slowness;
    Motion d = {.name = "die", .frames = even(76 * k), .lies = true, .aims = false};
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
    const Pose knees = {{"@hips", {0, -m.kneel, .38}}, {"foot.l", {76, 0, 0}}, {"foot.r", {70, 0, 0}}};
    d.hit(36 * k, knees + Pose{{"hips", {4, 0, 0}},
                               {"arm.l", {-20, 0, 16}},
                               {"arm.r", {-20, 0, -10}},
                               {"torso", {4, 0, 2}}});
    const Pose hangs = {{"hips", {10, 0, 4}},     {"torso", {42, 0, 8}},    {"=arm.l", {-46, 0, 4}},
                        {"=arm.r", {-46, 0, -4}}, {"=elbow.l", {-4, 0, 0}}, {"=elbow.r", {-10, 0, 0}}};
    d.at(50 * k, hangs);
    d.at(58 * k, {{"torso", {36, 0, 7}}, {"=arm.l", {-34, 0, 4}}, {"=arm.r", {-36, 0, -4}}});
    d.at(68 * k, hangs);
    return d.mark(WZF_DOWN, 30 * k, d.frames).late(2, {"arm.l", "arm.r"});
}

std::vector<Motion> motions(const Manner &m) {
    const Pose low = crouched(m), guard = guarding(m);
    const double k = m.slowness;
    const Motion left = step(m), side = hit_left(m);
    return {stand(m),
            show(m),
            walk(m),
            run(m),
            left,
            left.mirrored("step right"),
            jump(m),
            flight(m),
            land(m),
            from("crouch", 14 * k, none(low), low),
            hold("crouched", low, {{"@hips", {0, -.008, 0}}, {"torso", {1, 0, 0}}}, 50 * k),
            from("up again", 16 * k, low, none(low)),
            from("raise the guard", 8 * k, none(guard), guard),
            hold("guard", guard, {{"@hips", {0, -.008, 0}}, {"torso", {1, 0, 0}}}, 40 * k)
                .mark(WZF_GUARD, 0, 40 * k),
            from("lower the guard", 12 * k, guard, none(guard)),
            from("aim", 8 * k, none(kAim), kAim),
            fire(m),
            from("lower the weapon", 14 * k, kAim, none(kAim)),
            strike1(m),
            strike2(m),
            strike3(m),
            hit_front(m),
            hit_back(m),
            side,
            side.mirrored("hit on the right"),
            fall(m),
            rise(m),
            die(m)};
}

const std::vector<Pattern> &patterns() {
    static const std::vector<Pattern> all = {
        {WZ_STAND, {{"stand", Step::kForever}}},
        {WZ_WALK, {{"walk", Step::kForever}}},
        {WZ_RUN, {{"run", Step::kForever}}},
        {WZ_STEP_L, {{"step left"}}},
        {WZ_STEP_R, {{"step right"}}},
        {WZ_JUMP, {{"jump"}}},
        {WZ_FLIGHT, {{"flight", Step::kForever}}},
        {WZ_LAND, {{"land"}}},
        {WZ_CROUCH, {{"crouch"}, {"crouched", Step::kUntilExit}, {"up again"}}},
        {WZ_GUARD, {{"raise the guard"}, {"guard", Step::kUntilExit}, {"lower the guard"}}, 3, true},
        {WZ_FIRE, {{"aim"}, {"fire", Step::kUntilExit}, {"lower the weapon"}}, 1, true},
        {WZ_STRIKE_1, {{"strike 1"}}, 2},
        {WZ_STRIKE_2, {{"strike 2"}}, 2},
        {WZ_STRIKE_3, {{"strike 3"}}, 2},
        {WZ_FALL, {{"fall"}}},
        {WZ_RISE, {{"rise"}}},
        {WZ_DIE, {{"die"}}},
        {WZ_SHOW, {{"show", Step::kForever}}},
        {WZ_HIT_FRONT, {{"hit in front"}}},
        {WZ_HIT_BACK, {{"hit in the back"}}},
        {WZ_HIT_LEFT, {{"hit on the left"}}},
        {WZ_HIT_RIGHT, {{"hit on the right"}}},
    };
    return all;
}
